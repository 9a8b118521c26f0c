/*
 * Steps the manager of screens through a world whose clock the tests move, and checks in which
 * order a screen's steps run, what survives a fault, how screens stack and when the cover over
 * them goes away. The test popup reports its steps through Do and DoSlowly, which write to one
 * shared list and consult two shared switches, one to throw and one to wait. Those statics outlive
 * a test, so the fixture resets them, and templates must be added before the manager's Init is
 * awaited. The last test leaves the fixture aside and runs whole scene changes against a store of
 * its own.
 */
#include "UIWorld.h"

#include "game/core/AppMgr.h"
#include "game/core/SceneParts.h"
#include "game/state/AccountChanges.h"
#include "tests/support/Errors.h"

#include <gtest/gtest.h>

#include <stdexcept>

enum class eStep
{
	None,
	OnAwake,
	InitData,
	Opener,
	WaitShowCheck,
	OnActivated,
	InitComponent,
	Renewal,
	OpenAnimation,
	OnOpenAniEnd,
	CloseAnimation,
	OnDeactivated,
};

static std::vector<eStep> done;
static eStep failing = eStep::None;
static eStep hanging = eStep::None;

// The step is written down before it throws, so a failing step stands in the list too. No caller
// passes None, which is why that value switches both faults off.
static void Do(eStep step)
{
	done.push_back(step);
	if (step == failing)
		throw std::runtime_error("broken on purpose");
}

static Task DoSlowly(eStep step)
{
	Do(step);
	// The condition reads the switch afresh when it is asked, so a test lets a waiting screen go
	// on by setting hanging back to None.
	co_await Until([step] { return hanging != step; });
}

/// Writes down its steps; one of them can fail or hang.
class UITestPopup : public FComponent
{
	COMPONENT(UITestPopup)

public:
	void InitData() override { Do(eStep::InitData); }
	Task WaitShowCheck() override { return DoSlowly(eStep::WaitShowCheck); }
	void InitComponent() override { Do(eStep::InitComponent); }
	void Renewal() override { Do(eStep::Renewal); }
	void OnOpenAniEnd() override { Do(eStep::OnOpenAniEnd); }
	Task ShowAnimation(bool isOpen, bool isPlayAnim) override
	{
		co_await DoSlowly(isOpen ? eStep::OpenAnimation : eStep::CloseAnimation);
		co_await FComponent::ShowAnimation(isOpen, isPlayAnim);
	}
	void OnActivated() override { Do(eStep::OnActivated); }
	void OnDeactivated() override { Do(eStep::OnDeactivated); }

protected:
	void OnAwake() override { Do(eStep::OnAwake); }
};

struct UITestPagePanel : UITestPopup
{
	COMPONENT(UITestPagePanel)
	UITestPagePanel() { UIType = eUIType::Panel; }
};
struct UINextPopup : FComponent
{
	COMPONENT(UINextPopup)
};
struct UILostPopup : FComponent // has no template
{
	COMPONENT(UILostPopup)
};

/// Templates for the classes above, as the content would have them.
template <class T>
static void AddScreen(UIWorld& game)
{
	// The object carries the class name without its first two letters: UINextPopup becomes
	// NextPopup, the name by which a test below looks it up.
	Object& made = game.manager->Owner().AddChild(ClassInfo::Of<T>().Name().substr(2));
	made.SetActive(false);
	made.Add<Panel>();
	made.Add<T>().kHideHomeUnit = true;
}

struct Screens : testing::Test
{
	Screens()
	{
		done.clear();
		failing = hanging = eStep::None;
	}
	/// Screens that stand in the scene are taken in when the manager starts.
	template <class... T>
	void Open()
	{
		(AddScreen<T>(game), ...);
		game.Await(game.tasks.Start(manager.Init()));
		// Drops whatever was written down while the manager started, so that a test sees the steps
		// of its own calls.
		done.clear();
	}

	UIWorld game;
	FManager& manager = *game.manager;
};

TEST_F(Screens, RunTheirStepsInOrder)
{
	Open<UITestPopup>();
	manager.ShowUI<UITestPopup>([](UITestPopup&) { Do(eStep::Opener); });
	game.Run(0.5f);
	using enum eStep;
	EXPECT_EQ(
		done, (std::vector{ InitData, Opener, WaitShowCheck, OnActivated, InitComponent, Renewal, OpenAnimation, OnOpenAniEnd }));
	done.clear();
	manager.GetActiveUI<UITestPopup>()->OnClick_CloseBtn();
	game.Run(0.5f);
	EXPECT_EQ(done, (std::vector{ CloseAnimation, OnDeactivated }));
	EXPECT_FALSE(manager.IsActiveUI<UITestPopup>());
}

TEST_F(Screens, FollowTheAccountWhileTheyAreSeen)
{
	Open<UITestPopup, UITestPagePanel>();
	// Counts the redraws of both screens together over half a second, about 30 frames of 1/60 s.
	// The list is emptied first so that earlier redraws do not count.
	const auto redraws = [this](const auto& act) {
		done.clear();
		act();
		game.Run(0.5f);
		return std::ranges::count(done, eStep::Renewal);
	};
	// Three changes at once: the 1 expected below shows that they lead to one redraw, not three.
	const auto change = [] { accountChanges += 3; };
	EXPECT_EQ(redraws([&] { manager.ShowUI<UITestPopup>(); }), 1);
	EXPECT_EQ(redraws(change), 1);
	EXPECT_EQ(redraws([&] { manager.ShowUI<UITestPagePanel>(); }), 1);
	EXPECT_EQ(redraws(change), 1) << "The page hides the popup.";
	EXPECT_EQ(redraws([&] { manager.HideUI<UITestPagePanel>(); }), 1) << "The popup has missed a change.";

	manager.ShowUI<UITestPagePanel>();
	game.Run(0.5f);
	// Set once the page stands, so the first opening passes and the second one is held. While its
	// new data is awaited, a change of the account redraws nothing; the release then brings a
	// single redraw for both.
	hanging = eStep::WaitShowCheck;
	manager.ShowUI<UITestPagePanel>(); // with other data, which is on its way
	EXPECT_EQ(redraws(change), 0);
	EXPECT_EQ(redraws([] { hanging = eStep::None; }), 1);
}

/// Whatever goes wrong: afterwards touches work, no cover is left, and the next screen opens.
TEST_F(Screens, NobodyIsLockedOut)
{
	ExpectError("broken on purpose");
	ExpectError("LostPopup");
	// The defaults describe a screen without faults, so the last entry checks that the procedure
	// itself passes when nothing goes wrong.
	struct Case
	{
		const char* name;
		eStep failing = eStep::None;
		eStep hanging = eStep::None; // and the screen is destroyed meanwhile
		bool isLost = false;
	};
	const Case cases[] = {
		{ "its own state cannot be reset", eStep::InitData },
		{ "the opener has an error", eStep::Opener },
		{ "the server's answer is an error", eStep::WaitShowCheck },
		{ "a widget fails as it appears", eStep::OnActivated },
		{ "its lists cannot be set up", eStep::InitComponent },
		{ "it cannot be drawn", eStep::Renewal },
		{ "the opening clip is broken", eStep::OpenAnimation },
		{ "it fails once it stands", eStep::OnOpenAniEnd },
		{ "the closing clip is broken", eStep::CloseAnimation },
		{ "a widget fails as it goes", eStep::OnDeactivated },
		{ "destroyed while it waits for the server", eStep::None, eStep::WaitShowCheck },
		{ "destroyed while it opens", eStep::None, eStep::OpenAnimation },
		{ "destroyed while it closes", eStep::None, eStep::CloseAnimation },
		{ "without a template", eStep::None, eStep::None, true },
		{ "nothing at all" },
	};
	for (const Case& c : cases)
	{
		SCOPED_TRACE(c.name);
		UIWorld fresh;
		AddScreen<UITestPopup>(fresh);
		AddScreen<UINextPopup>(fresh);
		fresh.Await(fresh.tasks.Start(fresh.manager->Init()));
		// The switches are set after Init has ended, so that they meet the opening and the closing
		// of the screen and not the start of the manager.
		failing = c.failing;
		hanging = c.hanging;

		if (c.isLost)
			fresh.Await(fresh.manager->ShowUI<UILostPopup>());
		else
			fresh.manager->ShowUI<UITestPopup>([](UITestPopup&) { Do(eStep::Opener); });
		fresh.Run(0.3f);
		fresh.manager->HideUI<UITestPopup>();
		fresh.Run(0.3f);
		if (c.hanging != eStep::None)
		{
			EXPECT_FALSE(fresh.IsFree()) << "it should still be waiting";
			// The hanging step is not released but loses its screen, so the manager has to give up
			// the wait and lift the cover by itself.
			fresh.world.FindFirst<UITestPopup>(true)->Owner().Destroy();
			fresh.Run(0.1f);
		}
		failing = hanging = eStep::None;

		EXPECT_TRUE(fresh.IsFree());
		EXPECT_FALSE(fresh.manager->IsActiveUI<UITestPopup>());
		fresh.manager->ShowUI<UINextPopup>();
		fresh.Run(0.3f);
		EXPECT_TRUE(fresh.manager->IsActiveUI<UINextPopup>());
		EXPECT_TRUE(fresh.manager->GetActiveUI("NextPopup"));
		EXPECT_TRUE(fresh.IsFree());
	}
}

TEST_F(Screens, AnAnswerThatNeverComesEndsTheWaiting)
{
	ExpectError("has waited too long");
	Open<UITestPopup, UINextPopup>();
	hanging = eStep::WaitShowCheck;
	manager.ShowUI<UITestPopup>();
	// Still covered after 1 s and free after 32 s, so the limit for an answer lies in between.
	game.Run(1);
	EXPECT_FALSE(game.IsFree());
	game.Run(31);
	EXPECT_TRUE(game.IsFree());
	EXPECT_FALSE(manager.IsActiveUI<UITestPopup>());
}

TEST_F(Screens, OpenAlthoughTheProgramWasStoppedMeanwhile)
{
	Open<UITestPopup>();
	hanging = eStep::WaitShowCheck;
	manager.ShowUI<UITestPopup>();
	game.Run(1);
	// A single frame of 120 s, far beyond the 32 s within which the test above sees the wait given
	// up. The screen opens all the same, so the limit must not be charged with the whole frame.
	game.world.Step(120);
	hanging = eStep::None;
	game.Run(1);
	EXPECT_TRUE(manager.IsActiveUI<UITestPopup>());
}

TEST_F(Screens, ClosedWhileTheyWaitForTheServerTheyStayClosed)
{
	Open<UITestPopup>();
	hanging = eStep::WaitShowCheck;
	manager.ShowUI<UITestPopup>();
	game.Run(0.1f);
	// The screen is closed while its answer is outstanding, and then the answer comes. An opening
	// that simply went on after the wait would show a screen that was already dismissed.
	manager.HideAll({});
	hanging = eStep::None;
	game.Run(0.5f);
	EXPECT_FALSE(game.world.FindFirst<UITestPopup>(true)->Owner().IsActive());
	EXPECT_TRUE(game.IsFree());
}

TEST_F(Screens, StackInBandsOfDepth)
{
	Open<UITestPopup, UITestPagePanel, UINextPopup>();
	// The null pointer carries nothing but the type, from which the lambda deduces its template
	// parameter.
	const auto show = [&]<class T>(const T*) {
		manager.ShowUI<T>();
		game.Run(0.3f);
		return manager.GetActiveUI<T>();
	};
	const UITestPopup* window = show(static_cast<UITestPopup*>(nullptr));
	EXPECT_EQ(window->GetRootPanelDepth(), 110);
	UITestPagePanel* page = show(static_cast<UITestPagePanel*>(nullptr));
	EXPECT_EQ(page->GetRootPanelDepth(), 120);
	EXPECT_FALSE(window->Owner().IsActive()) << "a page hides what is below it";
	const UINextPopup* next = show(static_cast<UINextPopup*>(nullptr));
	EXPECT_TRUE(page->Owner().IsActive()) << "a window does not";

	show(static_cast<UITestPopup*>(nullptr));
	EXPECT_EQ(manager.GetLastActiveUI(), window) << "a window that is shown again comes to the top";
	// With three screens open the window gets 130 and not 140: it gives up its old place before it
	// goes on top.
	EXPECT_EQ(window->GetRootPanelDepth(), 130);
	show(static_cast<UITestPagePanel*>(nullptr));
	EXPECT_EQ(manager.GetLastActiveUI(), page) << "a page stays where it is, and what stood on it closes";
	EXPECT_FALSE(next->Owner().IsActive());

	show(static_cast<UITestPopup*>(nullptr));
	const auto pressBack = [&] {
		Input& input = game.world.Get<Input>();
		input.KeyDown(eKey::Back);
		input.KeyUp(eKey::Back);
		game.Run(0.5f);
	};
	game.app.ConfigData.TutorialFlag = true;
	game.info.LoadNewMarks(); // as at a login
	pressBack();
	EXPECT_EQ(manager.GetLastActiveUI(), window) << "the tutorial counts on the screens that it opened";
	game.app.ConfigData.TutorialFlag = false;
	pressBack();
	EXPECT_EQ(manager.GetLastActiveUI(), page) << "the back key closes the topmost";
	manager.HideAll(eScreen::MailPopup);
	EXPECT_EQ(manager.GetLastActiveUI(), nullptr);
}

TEST_F(Screens, TwoQuickOpeningsMakeOneScreen)
{
	ExpectError("UINone");
	game.app.IgnoreUIList = { "UIMessageToastPopup" };
	// No frame runs between the four calls, so the repeated request meets an opening that has only
	// just begun.
	const TaskHandle first = manager.ShowUI(eScreen::MessagePopup);
	manager.ShowUI(eScreen::MessagePopup);
	manager.ShowUI(eScreen::MessageToastPopup);
	manager.ShowUI(eScreen::None);
	game.Await(first);
	EXPECT_EQ(game.world.FindAll<FComponent>(true).size(), 1u);
	EXPECT_TRUE(manager.IsActiveUI(eScreen::MessagePopup));
	EXPECT_FALSE(manager.IsActiveUI(eScreen::MessageToastPopup)) << "the server has blocked it";
	EXPECT_TRUE(game.IsFree());
}

TEST_F(Screens, TheBlockStaysAsLongAsAnybodyNeedsIt)
{
	CommonUIManager& overlays = CommonUIManager::Instance();
	std::shared_ptr<void> first = overlays.HoldBlock();
	std::shared_ptr<void> second = overlays.HoldBlock(eBlockType::Black);
	// Showing and hiding the plain block must not touch the two holds. Releasing the first leaves
	// the cover up, releasing the second takes it away.
	overlays.ShowBlock(eBlockType::None);
	overlays.HideBlock();
	first.reset();
	EXPECT_TRUE(overlays.IsShowCommonUI()) << "somebody still holds it";
	second.reset();
	EXPECT_FALSE(overlays.IsShowCommonUI());
	overlays.ShowBlock(eBlockType::Wait);
	overlays.SetLockHideBlock(true);
	overlays.HideBlock();
	EXPECT_TRUE(overlays.IsShowCommonUI());
	overlays.SetLockHideBlock(false);
	overlays.HideBlock();
	EXPECT_FALSE(overlays.IsShowCommonUI());
}

/// The same for changes of scenes, with the covers that the player sees.
TEST(SceneChanges, LeaveNoCoverBehind)
{
	ExpectError("The change to the scene Lobby failed");
	ExpectError("broken on purpose");
	enum eFault
	{
		None,
		MissingScene,
		BrokenManager,
		CancelledManager,
	};
	// Static because the member functions of a local class cannot use the automatic variables of
	// the function around it.
	static eFault fault = None;
	struct BrokenPart : PreparesScene
	{
		Task Init() override
		{
			co_await NextFrame();
			if (fault == BrokenManager)
				throw std::runtime_error("broken on purpose");
			// The part goes while a wait still lies ahead of its Init, so the change must not
			// count on that Init reaching its end.
			if (fault == CancelledManager)
				Owner().Destroy();
			co_await Seconds(0.1f);
		}
	};
	struct Scenes : SceneStore
	{
		Task Open(std::string name) override
		{
			co_await NextFrame();
			if (fault == MissingScene)
				throw std::runtime_error("There is no scene '" + name + "'.");
			World& world = World::Current();
			world.OpenScene(name);
			UIRoot::Make(world).Owner().AddChild("Manager").Add<FManager>();
			world.Create("Part").Add<BrokenPart>();
		}
		void Keep(const std::string&, eResourceLoadType) override {}
		void Release(std::initializer_list<eResourceLoadType>) override {}
		void CloseBundles() override {}
	};
	for (const auto& [name, wrong] :
		{ std::pair{ "a scene that is missing", MissingScene }, std::pair{ "a part that fails", BrokenManager },
			std::pair{ "a part that is destroyed", CancelledManager }, std::pair{ "nothing", None } })
	{
		SCOPED_TRACE(name);
		fault = wrong;
		Scenes scenes;
		UIWorld game;
		AppMgr& app = AppMgr::Instance();
		app.SetSceneType(eSceneType::Lobby);
		app.LoadScene(eSceneType::Lobby);
		game.Run(0.1f);
		EXPECT_FALSE(game.IsFree()) << "the change is covered";
		game.Await(app.SceneChange());
		game.Run(0.5f);
		EXPECT_FALSE(app.IsLoadingScene());
		// A thrown error ends in a message that wants an OK; a destroyed part brings none, so
		// there is nothing to press.
		if (wrong == MissingScene || wrong == BrokenManager)
			game.world.Get<UIEvents>().Press("SystemMessageUnit/kOkBtn");
		game.Run(0.5f);
		EXPECT_TRUE(game.IsFree());
		// Goes through Instance and not game.manager, since opening a scene adds a new manager and
		// leaves that pointer with the old one.
		game.Await(FManager::Instance().ShowUI(eScreen::MessagePopup));
		EXPECT_TRUE(FManager::Instance().IsActiveUI(eScreen::MessagePopup));
		EXPECT_TRUE(game.IsFree());
	}
}
