/*
 * Tries out single parts of the interface: buttons, lists, tabs, popups and the overlays that lie
 * above the screens. Each test has its own UIWorld and makes its piece from XML with Build, from a
 * game prefab with Create, or by showing a screen through the manager. It then sends touches and
 * keys through Input or UIEvents, lets time pass with game.Run and reads the state of the piece.
 * Many checks depend on how long was waited, so the durations are part of what is tested.
 */
#include "UIWorld.h"

#include "engine/asset/Assets.h"
#include "engine/render/ParticleSystem.h"
#include "game/core/Host.h"
#include "game/screens/FTab.h"
#include "game/screens/ScreenFit.h"
#include "game/screens/UIAssets.h"
#include "game/screens/UIEffects.h"
#include "game/screens/UITutorialUnit.h"
#include "game/ui/common/Effects.h"
#include "game/ui/common/FListCustom.h"
#include "game/ui/common/UIBannerRollingUnit.h"
#include "game/ui/common/UIButtonPressing.h"
#include "game/ui/common/UIErrorMessagePopup.h"
#include "game/ui/common/UIInputFieldPopup.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/common/UITopBarUnit.h"
#include "game/ui/common/widgets/Fill.h"

#include <gtest/gtest.h>

/// The pieces of which screens are made, each on an empty screen.
struct Pieces : testing::Test
{
	// Waits until the common interface is loaded, since tests use its overlays from their first
	// line on.
	Pieces() { game.Await(game.tasks.Start(CommonUIManager::Instance().Init_LoadUI())); }

	/// From the text of a template, which may use the game's own.
	Object& Build(const std::string& xml)
	{
		// Creating "Piece" asks for "Piece.prefab", which is answered with the given text. Other
		// addresses go to the real assets, so the text can use templates such as Control/Switch.
		// The made object hangs below the manager's own object and stays after this loader is
		// gone.
		Templates templates([&](const std::string& address) {
			return address == "Piece.prefab" ? std::optional(xml) : game.world.Get<Assets>().ReadFile(address);
		});
		return templates.Create("Piece", game.world, &game.manager->Owner());
	}
	/// From the game's own.
	template <class T>
	T& Create(const char* address)
	{
		// A wrong address throws with its name, which ends the test before a null object is used.
		Object* made = CreateUIObject(address, eResourceLoadType::Lobby, game.manager->Owner());
		if (!made)
			throw std::runtime_error(std::string("There is no ") + address);
		made->SetActive(true);
		return *made->Find<T>();
	}
	// The object must have a widget in its tree, as the result of the search is used unchecked.
	Vec2 PixelOf(const Object& object) { return game.world.Get<UIEvents>().PixelsOf(*object.FindInTree<Widget>()).Center(); }
	static bool IsSeen(const char* name) { return World::Current().Get<UIEvents>().Find(name) != nullptr; }

	UIWorld game;
	// Refers into the world of the member above, so it has to be declared after it.
	Input& input = game.world.Get<Input>();
};

TEST_F(Pieces, AButtonKnowsTapsLongPressesChargesAndSwipes)
{
	// The expected text holds every event in the order heard, so one that is missing, repeated or
	// out of place fails the case. The durations show the limits: 0.1 seconds is a tap, 0.4 is
	// already a long press, and by 1 second the first charge is there. A charged press ends with
	// chargeEnd and has neither pressed nor pressEnd.
	struct Case
	{
		const char* name;
		float seconds;
		Vec2 way;
		int maxCharges;
		bool isLocked;
		const char* expected;
		// Stays 0 where chargeEnd is not expected, as the count is only read in that event.
		int charges = 0;
	};
	const Case cases[] = {
		{ "a tap clicks twice: as it goes down, and as a click", 0.1f, {}, 1, false,
			"click start click touchEnd pressed pressEnd " },
		{ "a long press", 0.4f, {}, 1, false, "click start pressing touchEnd pressed pressEnd " },
		{ "charged", 1, {}, 1, false, "click start pressing chargeStart touchEnd chargeEnd ", 1 },
		{ "charged twice", 2, {}, 3, false, "click start pressing chargeStart touchEnd chargeEnd ", 2 },
		{ "no more than it can take", 5, {}, 3, false, "click start pressing chargeStart touchEnd chargeEnd ", 3 },
		{ "charging is locked", 1, {}, 1, true, "click start pressing touchEnd " },
		{ "swiped to the side", 0.1f, { 300, 0 }, 1, false, "click start side touchEnd pressed pressEnd " },
		{ "swiped up", 0.1f, { 0, 300 }, 1, false, "click start up touchEnd pressed pressEnd " },
	};
	for (const Case& c : cases)
	{
		SCOPED_TRACE(c.name);
		Object& screen =
			Build("<panel name=\"Screen\"><object name=\"Btn\" class=\"TouchArea UIButtonPressing\" size=\"200 80\"/></panel>");
		UIButtonPressing& button = *screen.FindInTree<UIButtonPressing>();
		button.maxChargeCount = c.maxCharges;
		std::string heard;
		int charges = 0;
		// Each event adds its own word to one string. The word is copied into the handler, because
		// the loop variable is gone when the event comes.
		for (const auto& [name, list] : { std::pair{ "click ", &button.click }, { "start ", &button.pressStart },
				 { "pressing ", &button.pressing }, { "chargeStart ", &button.chargeStart }, { "chargeEnd ", &button.chargeEnd },
				 { "pressed ", &button.pressed }, { "pressEnd ", &button.pressEnd }, { "up ", &button.gestureUp },
				 { "side ", &button.gestureSide }, { "touchEnd ", &button.touchEnd } })
			list->Add([&heard, name = name] { heard += name; });
		// Reads the count at the moment the charge ends, not after the release has been dealt
		// with.
		button.chargeEnd.Add([&] { charges = button.pressingCount; });
		game.Run(0.1f);
		const Vec2 middle = PixelOf(button.Owner());
		input.Press(0, middle);
		game.Run(0.05f);
		// The finger is already down here, but charging has not begun: even the case of 0.4
		// seconds hears no chargeStart.
		button.lockCharge = c.isLocked;
		if (c.way != Vec2(0))
			input.Move(0, middle + c.way);
		// The 0.05 seconds since the press count too, so the finger is down for c.seconds in all.
		game.Run(c.seconds - 0.05f);
		input.Release(0, middle + c.way);
		game.Run(0.1f);
		EXPECT_EQ(heard, c.expected);
		EXPECT_EQ(charges, c.charges);
		// The handlers refer to the string and the count of this round, so the button must go
		// before they do.
		screen.DestroyNow();
	}
}

// The first round hides the button for a second, far longer than a long press takes, and nothing
// may be heard of it. The second is a plain tap, which shows that the button still works. With
// pressOnClick off there is no click as the finger goes down, so the tap gives exactly one.
TEST_F(Pieces, AButtonThatIsHiddenWhilePressedForgetsThePress)
{
	Object& screen = Build(R"(<panel><object class="TouchArea UIButtonPressing" size="200 80" pressOnClick="false"/></panel>)");
	UIButtonPressing& button = *screen.FindInTree<UIButtonPressing>();
	std::string heard;
	button.pressing.Add([&] { heard += "pressing "; });
	button.click.Add([&] { heard += "click "; });
	game.Run(0.1f);
	const Vec2 middle = PixelOf(button.Owner());
	for (const bool isHidden : { true, false })
	{
		input.Press(0, middle);
		game.Run(0.05f);
		button.Owner().SetActive(!isHidden);
		game.Run(isHidden ? 1.0f : 0.05f);
		input.Release(0, middle);
		game.Run(0.1f);
		button.Owner().SetActive(true);
		game.Run(0.1f);
	}
	EXPECT_EQ(heard, "click ");
}

TEST_F(Pieces, AToggleStartsOnAndZeroIsOn)
{
	FToggle& toggle = *Build(R"(<panel><use template="Control/Switch" class="FToggle"/></panel>)").FindInTree<FToggle>();
	EXPECT_EQ(toggle.State(), FToggle::ON);
	// The type of the argument decides: a bool says whether it is on, while a number is the state
	// itself, and state 0 is ON. So false and 0 have opposite results, and a change of type at a
	// call turns the toggle round.
	toggle.SetToggle(false);
	EXPECT_EQ(toggle.State(), FToggle::OFF);
	toggle.SetToggle(0);
	EXPECT_EQ(toggle.State(), FToggle::ON);
}

TEST_F(Pieces, DialogsKeepTheirDepthAndDropTheirTimer)
{
	FManager& manager = *game.manager;
	bool isCalled = false;
	game.Await(
		manager.ShowUI<UIMessagePopup>([&](UIMessagePopup& popup) { popup.SetDataTimer("", "", 5, [&] { isCalled = true; }); }));
	game.Await(manager.ShowUI<UIErrorMessagePopup>([](UIErrorMessagePopup& popup) { popup.SetData("Broken"); }));
	// The popup closes long before its 5 seconds are over. The 6 seconds that follow would be
	// enough for a timer left running to make the call.
	manager.HideUI(eScreen::MessagePopup);
	game.Run(6);
	EXPECT_FALSE(isCalled);
	EXPECT_EQ(manager.GetActiveUI(eScreen::ErrorMessagePopup)->GetRootPanelDepth(), 8000);
}

// True if HideUI can be called with such an argument. A pointer turns into a bool by itself in
// C++, so a screen's name in quotes could compile and mean something else. The check is made while
// compiling, so the tests do not build once such a call becomes possible.
template <class Name>
constexpr bool kHidesBy = requires(FManager& manager, Name name)
{
	manager.HideUI(name);
};
static_assert(kHidesBy<eScreen> && !kHidesBy<const char*>, "a string would be taken for isAnim, and close the top screen");

TEST_F(Pieces, RowsOfAListMayDifferInHeight)
{
	Object& list = Build(
		"<object name=\"List\" class=\"Panel ScrollView FListCustom\" clipping=\"Hard\" clipSize=\"400 300\" Spacing=\"10\" "
		"smallestHeight=\"40\"><touch name=\"kRow\" class=\"FSlot\" size=\"150 40\"/></object>");
	FListCustom& rows = *list.Find<FListCustom>();
	rows.RefreshAllItem();                                                           // too early, and harmless
	const auto heightOf = [](int index) { return index % 3 == 0 ? 100.0f : 40.0f; }; // three take 210 with their gaps
	// The list reckons with these heights, while the rows are all made from one template 40 high.
	// The handler below must therefore give each row the same height, or the rows would not fit
	// their places.
	rows.EventGetItemHeight = heightOf;
	// The list asks for the count through a reference, so the test can shorten the list later
	// without connecting it again.
	size_t count = 1000;
	rows.Connect([&] { return count; },
		[&](FSlot& row, int index) { row.Owner().Find<Widget>()->SetHeight(static_cast<int>(heightOf(index))); });
	rows.RefreshAllItem();
	game.Run(0.1f);
	// Both rows must exist, so this only works near the visible part. Rows are placed by their
	// middles: from a row of 100 to one of 40 it is 50 + 10 + 20 = 80, and between two of 40 it is
	// 20 + 10 + 20 = 50.
	const auto gap = [&](int index) {
		return rows.FindRow(index)->LocalPosition().y - rows.FindRow(index + 1)->LocalPosition().y;
	};
	EXPECT_FLOAT_EQ(gap(0), 80);
	EXPECT_FLOAT_EQ(gap(1), 50);
	EXPECT_EQ(rows.FindRow(20), nullptr) << "rows are only made for what can be seen";

	// Before row 600 lie 200 groups of three, each 100 + 40 + 40 and three gaps of 10, which is
	// 210. The list has to move by 42,000.
	rows.SpringSetFocus(600, 0, true);
	game.Run(0.1f);
	EXPECT_FLOAT_EQ(list.LocalPosition().y, 600 / 3 * 210);
	EXPECT_FLOAT_EQ(gap(600), 80);
	// Row 999 begins at 333 * 210 = 69,930. It takes 110 with its gap and the view shows 300, so
	// the list stops at 69,740 and the row is at the bottom.
	rows.SpringSetFocus(999, 0, true);
	game.Run(0.1f);
	EXPECT_FLOAT_EQ(list.LocalPosition().y, 333 * 210 + 110 - 300) << "not beyond the end";
	count = 2;
	rows.RefreshNotMoveAllItem();
	game.Run(0.1f);
	EXPECT_TRUE(rows.FindRow(1)) << "a list that has become short shows its start";
	EXPECT_FALSE(rows.FindRow(2));
}

TEST_F(Pieces, AListFitsAScreenThatChangedWhileItWasHidden)
{
	Object& list = Build("<list name=\"List\" clipping=\"Hard\" clipSize=\"400 300\" bottomFixing=\"true\"><touch name=\"kRow\" "
						 "size=\"400 40\"/></list>");
	list.Find<FList>()->Connect([] { return 100; }, [](FSlot&, int) {});
	const float before = list.Find<Panel>()->ViewSize().y;
	list.SetActive(false);
	// The new screen is 1024 wide for 1280 units, so its 768 pixels are 960 units high. The list
	// is hidden meanwhile and has to catch up as soon as it is shown, since the check follows with
	// no time in between.
	game.renderer.SetScreenSize(1024, 768);
	game.Run(0.1f);
	list.SetActive(true);
	EXPECT_FLOAT_EQ(list.Find<Panel>()->ViewSize().y, before + 120)
		<< "960 units high instead of 720, half of it below the middle";

	// Now the size changes while the list is visible and scrolled. The view becomes smaller again,
	// but the place and the row in focus have to stay.
	FList& rows = *list.Find<FList>();
	rows.RefreshAllItem();
	rows.SpringSetFocus(50, 0, true);
	const float place = list.LocalPosition().y;
	game.renderer.SetScreenSize(1280, 720);
	game.Run(0.1f);
	EXPECT_FLOAT_EQ(list.LocalPosition().y, place) << "the player has not scrolled";
	EXPECT_TRUE(rows.FindRow(50));
}

TEST_F(Pieces, RowsThatAppearLaterGetRoomInTheirGrid)
{
	const Object& screen = Build(R"(<panel><grid cell="100 30" perLine="1"><label/><label/><label/></grid></panel>)");
	const std::vector<Label*> rows = screen.FindAllInTree<Label>();
	// One row is filled first and three later, so two of them come in after the grid was laid out.
	// Each must then have its own cell of 30, at 0, -30 and -60, and not lie on top of another.
	for (const size_t count : { 1, 3 })
	{
		FillRows(rows, count, [](Label&, size_t) {});
		game.Run(0.1f);
	}
	for (size_t i = 0; i < rows.size(); i++)
		EXPECT_EQ(rows[i]->Owner().LocalPosition().y, -30 * static_cast<float>(i));
}

TEST_F(Pieces, TabsCanBeSetUpBeforeTheyAreSeen)
{
	Object& bar = Build("<panel name=\"Bar\" active=\"false\"><tabs name=\"Tabs\"><use template=\"Button/Tab\" pos=\"-200 0\"/>"
						"<use template=\"Button/Tab\"/><use template=\"Button/Tab\" pos=\"200 0\"/></tabs></panel>");
	// The bar is still inactive, so the search has to include hidden objects. The choice, the lock
	// and the label set here must last until the bar is shown.
	FTab& tabs = *bar.FindInTree<FTab>(true);
	tabs.SetTab(2);
	tabs.SetEnabled(1, false);
	tabs.SetTabLabel(0, "Units");
	bar.SetActive(true);
	game.Run(0.1f);
	const auto chosen = [&] {
		return std::vector{ tabs.GetTabButtonSelectCheck(0), tabs.GetTabButtonSelectCheck(1), tabs.GetTabButtonSelectCheck(2) };
	};
	EXPECT_EQ(chosen(), (std::vector{ false, false, true }));
	const auto click = [&](size_t index) {
		input.Press(0, PixelOf(tabs.Owner().Child(index)));
		game.Run(0.05f);
		input.Release(0, PixelOf(tabs.Owner().Child(index)));
		game.Run(0.05f);
	};
	EXPECT_TRUE(tabs.Owner().Child(1).FindChild("LockSpr")->IsActive());
	EXPECT_EQ(tabs.Owner().Child(0).FindChild("Spr/Label")->Find<Label>()->Text(), "Units");
	click(1);
	EXPECT_EQ(tabs.kSelectTab, 2) << "it is locked";
	// A handler that returns false refuses the change, and the tab chosen before stays marked.
	// Without a handler the same click is accepted.
	tabs.EventCallBack = [](int, SelectEvent) { return false; };
	click(0);
	EXPECT_EQ(chosen(), (std::vector{ false, false, true })) << "refused";
	tabs.EventCallBack = nullptr;
	click(0);
	EXPECT_EQ(chosen(), (std::vector{ true, false, false }));
}

TEST_F(Pieces, BannersFollowEachOther)
{
	UIBannerRollingUnit& banners = Create<UIBannerRollingUnit>("Widget/BannerRolling");
	const auto rows =
		game.info.GameClientTable->FindAllBanner([](const BannerRow& row) { return row.Type == eBannerType::Lobby_Rolling; });
	// The test stops here with any other number, since the times and the return to the first
	// banner below count on two.
	ASSERT_EQ(rows.size(), 2u);
	banners.Init(rows);
	// The change comes between 4.5 and 6 seconds. After 5 more seconds, 11 in all, there has been
	// a second change, which leads back to the first.
	game.Run(4.5f);
	EXPECT_EQ(banners.SelectedIndex(), 0);
	game.Run(1.5f);
	EXPECT_EQ(banners.SelectedIndex(), 1);
	const Object& cards = *banners.Owner().FindBelow("kGrid");
	EXPECT_NEAR(cards.Child(1).LocalScale().x, 1, 0.01f) << "the one in the middle is larger";
	EXPECT_NEAR(cards.Child(0).LocalScale().x, 0.9f, 0.01f);
	game.Run(5);
	EXPECT_EQ(banners.SelectedIndex(), 0) << "after the last comes the first";

	input.Press(0, PixelOf(banners.Owner().FindBelow("kIndicatorGrid")->Child(1)));
	game.Run(0.05f);
	input.Release(0, PixelOf(banners.Owner().FindBelow("kIndicatorGrid")->Child(1)));
	game.Run(1);
	EXPECT_EQ(banners.SelectedIndex(), 1) << "its dot was tapped";
	// The second banner was chosen and is now gone, so the index has to return to one that exists.
	banners.Init({ rows[0] });
	EXPECT_EQ(banners.SelectedIndex(), 0);
}

TEST_F(Pieces, LongContentsFollowTheFinger)
{
	std::string text;
	for (int i = 0; i < 60; i++)
		text += "Line " + std::to_string(i) + "\n";
	// Drags from the middle of the screen up by 150 in five moves, each with time to be noticed.
	// Returns how far the clip offset went down; the checks ask for more than 100, not for the
	// whole way.
	const auto drag = [&](const char* name) {
		const Panel& view = *game.world.Get<UIEvents>().Find(name)->Find<Panel>();
		const float before = view.ClipOffset().y;
		const Vec2 middle = game.world.Get<UIKit>().ScreenSize() / 2.0f;
		input.Press(0, middle);
		for (int i = 1; i <= 5; i++)
		{
			input.Move(0, middle + Vec2(0, 30 * i));
			game.Run(0.02f);
		}
		input.Release(0, middle + Vec2(0, 150));
		game.Run(0.1f);
		return before - view.ClipOffset().y;
	};
	game.Await(game.manager->ShowUI<UIErrorMessagePopup>([=](UIErrorMessagePopup& popup) { popup.SetData(text); }));
	EXPECT_GT(drag("ErrorMessagePopup/kScrollView"), 100);
	game.Await(game.manager->ShowUI(eScreen::GoodsListPopup));
	EXPECT_GT(drag("GoodsListPopup/kScrollView"), 100);
	CommonUIManager::Instance().ShowErrorMessage(text);
	game.Run(0.1f);
	EXPECT_GT(drag("ErrorMessageUnit/kScrollView"), 100);
}

TEST_F(Pieces, ANameHasOneLine)
{
	game.Await(game.manager->ShowUI<UIInputFieldPopup>(
		[](UIInputFieldPopup& popup) { popup.SetData({ .title = "Name", .maxLength = 16 }, {}); }));
	game.world.Get<UIEvents>().Press("InputFieldPopup/kInput");
	game.Run(0.1f);
	const InputField& field = *game.world.Get<UIEvents>().Find("InputFieldPopup/kInput")->Find<InputField>();
	const auto type = [&](const std::string& text) {
		input.Type(text);
		game.Run(0.05f);
	};
	// Both a real line break and a backslash followed by an n become one space. The break of two
	// characters, "\r\n", also gives only one.
	type("Sir\r\nMomo\\nof ");
	EXPECT_EQ(field.Value(), "Sir Momo of ");
	input.KeyDown(eKey::Home);
	input.KeyUp(eKey::Home);
	game.Run(0.05f);
	// Typed in two goes after Home, so the caret has to move on behind the T. If it stayed at the
	// start, "he " would come before it.
	type("T");
	type("he ");
	EXPECT_EQ(field.Value(), "The Sir Momo of ") << "letters go where the caret is";
	// The field already holds 16 characters, which is the limit given above. Of the 40 typed now
	// only 10 are taken, which makes 26.
	type(std::string(40, 'x'));
	EXPECT_EQ(field.Value().size(), 26u) << "a little more than allowed, so that the answer can name the limit";
}

TEST_F(Pieces, ALongPressCountsOnceTheRingIsFull)
{
	CommonUIManager& overlays = CommonUIManager::Instance();
	// The ring is not yet full after 0.2 seconds but is after 0.4. The count is checked again 0.4
	// seconds after letting go, so a late or second call would be noticed as well.
	for (const auto& [seconds, expected] : { std::pair{ 0.2f, 0 }, { 0.4f, 1 } })
	{
		int calls = 0;
		overlays.ShowHoldUnit(game.manager->Owner(), [&] { calls++; });
		game.Run(seconds);
		EXPECT_EQ(calls, expected) << seconds;
		overlays.StopHoldUnit();
		game.Run(0.4f);
		EXPECT_EQ(calls, expected) << "after " << seconds << " it was let go";
		EXPECT_TRUE(game.IsFree());
	}
}

TEST_F(Pieces, BubblesOfSkillPointsShineWhenASkillCanBeUsed)
{
	Object& screen =
		Build("<panel name=\"Bubble\" class=\"UIPlayerSpBubble\" sprNormal=\"Fill\" psOn=\"Flash\" psPossibleSkill=\"Glow\">"
			  "<sprite name=\"Fill\" type=\"Filled\" amount=\"0\"/>"
			  "<object name=\"Flash\" class=\"ParticleSystem\" duration=\"0.5\"/><object name=\"Glow\" "
			  "class=\"ParticleSystem\"/></panel>");
	UIPlayerSpBubble& bubble = *screen.Find<UIPlayerSpBubble>();
	// Lists the active parts in the order of the children, each by its own flag, so one string
	// shows the whole state of the bubble.
	const auto seen = [&] {
		std::string names;
		for (const Object* part : screen.Children())
			names += part->IsActiveSelf() ? part->Name() + " " : "";
		return names;
	};
	bubble.Init();
	EXPECT_EQ(seen(), "");
	bubble.Fill(0.5f, true);
	EXPECT_EQ(seen(), "Fill ");
	bubble.On(true, false);
	EXPECT_EQ(seen(), "Fill Flash Glow ");
	// The flash lasts 0.5 seconds and is over by now. Calling On again for a bubble that is
	// already on must not start it anew.
	game.Run(0.6f);
	bubble.On(true, false);
	EXPECT_EQ(seen(), "Fill Glow ") << "it flashes only once";
	bubble.Fill(0.2f, true);
	EXPECT_EQ(screen.FindInTree<Sprite>()->FillAmount(), 1) << "a full one stays full";
	bubble.On(true, true);
	EXPECT_EQ(seen(), "Fill ") << "the whole gauge is full";
	bubble.Off();
	EXPECT_EQ(seen(), "");
}

TEST_F(Pieces, EffectsArePlayedFromTheirStart)
{
	Object& screen =
		Build("<panel name=\"Screen\"><object name=\"Sparks\" class=\"ParticleSystem\" pos=\"5 5\" rot=\"0 0 90\"/></panel>");
	// The source is moved and turned on purpose: the effect made from it must start hidden, with
	// its position and rotation back at zero.
	Object& effect = CreateParticle(*screen.FindChild("Sparks"), game.manager->Owner());
	EXPECT_FALSE(effect.IsActiveSelf());
	EXPECT_EQ(effect.LocalPosition(), Vec3(0));
	EXPECT_EQ(effect.LocalEuler(), Vec3(0));

	ParticleSystem& sparks = *effect.Find<ParticleSystem>();
	PlayParticle(effect);
	game.Run(1);
	// Playing must begin anew, even from a pause. After half a second the time is near 0.5; had it
	// gone on from before it would be near 1.5, and still paused near 1.
	sparks.Pause();
	PlayParticle(effect);
	game.Run(0.5f);
	EXPECT_NEAR(sparks.Time(), 0.5f, 0.1f);
	StopParticle(effect);
	EXPECT_FALSE(effect.IsActiveSelf());
}

TEST_F(Pieces, CutScenesHaveTheirButtons)
{
	using enum eDirectorButtonType;
	struct Case
	{
		eDirectorButtonType type;
		bool canSkip, canConfirm, canTap;
	};
	CommonUIManager& overlays = CommonUIManager::Instance();
	int skips = 0;
	overlays.DirectorCommonUnit()->onSkip = [&] { skips++; };
	for (const Case& c :
		{ Case{ SKIP_TAPTONEXT, true, false, true }, { CONFIRM, false, true, false }, { SKIP, true, false, false },
			{ TAPTONEXT, false, false, true }, { eDirectorButtonType::NONE, false, false, false } })
	{
		SCOPED_TRACE(EnumName(c.type));
		// Puts up a caption before each scene, so every round shows that the next scene takes it
		// away.
		overlays.ShowCaption("Confirm");
		overlays.ShowDirectorCommonUI(c.type);
		EXPECT_FALSE(IsSeen("DirectorCommonUnit/kCaptionLabel")) << "of the scene before";
		EXPECT_EQ(IsSeen("DirectorCommonUnit/kSkipBtn"), c.canSkip);
		EXPECT_EQ(IsSeen("DirectorCommonUnit/kConfirmBtn"), c.canConfirm);
		EXPECT_EQ(IsSeen("DirectorCommonUnit/kTapToNextBtn"), c.canTap);
		game.Run(0.1f);
		if (c.canSkip)
			game.world.Get<UIEvents>().Press("DirectorCommonUnit/kSkipBtn");
	}
	game.Run(0.1f);
	// Only two of the five types have a skip button, and each was pressed once.
	EXPECT_EQ(skips, 2);
}

TEST_F(Pieces, CornersKeepClearOfACameraInThePicture)
{
	for (const auto& [model, expected] : { std::pair{ "iPhone10,3", 90.0f }, { "iPhone12,1", 0.0f } })
	{
		// The device is set before the screen is built, so that the new screen finds it. Inwards
		// means a positive offset on the left and a negative one on the right; the anchor at the
		// top keeps its x.
		game.world.Put<Host>(std::make_unique<Host>(game.world, Device{ .model = model }));
		Object& screen =
			Build("<panel name=\"Screen\" class=\"AnchorCtrlForNotch\" fitToNotch=\"true\" anchorList=\"Left, Right, Top\">"
				  "<object name=\"Left\" class=\"UIAnchor\" side=\"TopLeft\"/><object name=\"Right\" class=\"UIAnchor\" "
				  "side=\"Right\"/>"
				  "<object name=\"Top\" class=\"UIAnchor\" side=\"Top\"/></panel>");
		game.Run(0.1f);
		const auto offset = [&](const char* name) { return screen.FindChild(name)->Find<UIAnchor>()->pixelOffset.x; };
		EXPECT_EQ(offset("Left"), expected) << model;
		EXPECT_EQ(offset("Right"), -expected) << model;
		EXPECT_EQ(offset("Top"), 0) << model;
		screen.DestroyNow();
	}
}

/// Named like the market, whose bar depends on the open stall.
struct UIStallPopup : FComponent
{
	COMPONENT(UIStallPopup)
};

TEST_F(Pieces, TheTableSaysWhatTheTopBarShows)
{
	Object& made = game.manager->Owner().AddChild("MarketPopup");
	made.Add<Panel>();
	UIStallPopup& market = made.Add<UIStallPopup>();
	UITopBarUnit& bar = Create<UITopBarUnit>("UI/Prefab/Unit/TopBarUnit");
	// Joins the first label of each goods slot, so the number of slots is checked together with
	// their texts.
	const auto shown = [&] {
		std::string texts;
		for (const UITopGoodsUnit* goods : bar.Owner().FindAllInTree<UITopGoodsUnit>())
			texts += goods->Owner().FindInTree<Label>()->Text() + " ";
		return texts;
	};
	bar.ChangeTab(3, 0);
	bar.UpdateSlot(market, 150);
	EXPECT_EQ(shown(), "75 3,250 ");
	bar.ChangeTab(5, 0);
	EXPECT_EQ(shown(), "640 3,250 ");
	// Changes the amount behind the bar's back. Choosing the tab that is already open must read it
	// again.
	game.info.UserData.Goods[2] = 0;
	bar.ChangeTab(5, 0);
	EXPECT_EQ(shown(), "0 3,250 ") << "the same tab, after something was bought";
	bar.ChangeTab(99, 0);
	EXPECT_EQ(shown(), "128,400 3,250 ") << "an unknown tab has the first of its screen";
	EXPECT_FALSE(IsSeen("kMailBtn/kMailNotice"));
	// Lowers the limit and adds no mail. The notice depends on both, and shows after the bar has
	// been refreshed.
	game.info.MailMaxCount = 1;
	bar.RefreshUI();
	EXPECT_TRUE(IsSeen("kMailBtn/kMailNotice"));

	game.Run(0.1f);
	const Object& last = *bar.Owner().FindBelow("kOptionBtn");
	const float before = PixelOf(last).x;
	game.world.Get<UIKit>().SetSafeMargins({ 0, 0, 80, 0 });
	game.Run(0.1f);
	EXPECT_NEAR(PixelOf(last).x, before - 80, 1) << "a notch moves it, as it moves the buttons beside it";
}

TEST_F(Pieces, TheTutorialLeadsToWhatIsToBePressed)
{
	game.Await(game.manager->ShowUI(eScreen::MessagePopup));
	game.Run(0.3f);
	int done = 0;
	// Prep names the screen and PrepObject the path to the button inside it. The hole of 90 by 90
	// lies over that button, so a tap 200 pixels to the side and below is well outside.
	const TutorialRow step{ .TouchType = eTutorialTouchType::Mask_Click,
		.Mask = eTutorialMaskType::Circle,
		.Prep = "MessagePopup",
		.PrepObject = "Frame/CloseBtn",
		.MaskWidth = 90,
		.MaskHeight = 90,
		.Desc = "Confirm" };
	CommonUIManager::Instance().ShowTutorial(step, [&] { done++; });
	const auto tap = [&](const Vec2& pixel) {
		input.Press(0, pixel);
		game.Run(0.05f);
		input.Release(0, pixel);
		game.Run(0.05f);
	};
	const Vec2 target = PixelOf(*game.manager->GetActiveUI("MessagePopup")->Owner().FindChild("Frame/CloseBtn"));
	game.Run(0.1f);
	// Taps are ignored at first, so the player cannot pass a text unread. This one comes about 0.1
	// seconds after the tutorial appears; the next ones follow the wait of half a second.
	tap(target);
	EXPECT_EQ(done, 0) << "too early to have been read";
	game.Run(0.5f);
	tap(target + Vec2(-200, -200));
	EXPECT_EQ(done, 0) << "beside the hole";
	tap(target);
	EXPECT_EQ(done, 1);
	EXPECT_TRUE(game.IsFree());
	EXPECT_TRUE(game.manager->IsActiveUI(eScreen::MessagePopup)) << "the tap was the tutorial's";

	TutorialRow lost = step;
	lost.Prep = "GuidePopup"; // not open: the player must get on all the same
	CommonUIManager::Instance().ShowTutorial(lost, [&] { done++; });
	game.Run(0.6f);
	// The very place that was refused above is enough now, as there is no button to put the hole
	// over.
	tap(target + Vec2(-200, -200));
	EXPECT_EQ(done, 2);
}

TEST_F(Pieces, RulesKnowTheScreens)
{
	EXPECT_EQ(game.ports.TopScreen(), eScreen::None);
	game.Await(game.manager->ShowUI(eScreen::GoodsListPopup));
	game.Await(game.manager->ShowUI(eScreen::MessagePopup));
	EXPECT_EQ(game.ports.TopScreen(), eScreen::MessagePopup);
	const auto below = [this](
						   eScreen asker) { return game.manager->GetLastActiveUI(game.manager->GetActiveUI(asker))->Screen(); };
	EXPECT_EQ(below(eScreen::MessagePopup), eScreen::GoodsListPopup);
	// The guide is not open, so there is no screen to look below, and the answer is the topmost
	// one.
	EXPECT_EQ(below(eScreen::GuidePopup), eScreen::MessagePopup);
}
