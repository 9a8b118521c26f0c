/*
 * Drives AppMgr through whole scene changes and checks the order of the steps and what is left on
 * the screen. A single Steps object plays both the scene store and the battle loader, logging the
 * steps and failing or hanging at a chosen one. The scenes it opens contain a Manager, which
 * reports its own start and farewell to the same object through Steps::current. The fixture then
 * steps frames until AppMgr says that the change is over.
 */
#include "GameWorld.h"
#include "engine/render/Camera.h"
#include "game/core/AppMgr.h"
#include "game/core/SceneParts.h"
#include "tests/support/Errors.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace
{

enum class eStep
{
	// As the value of failing or hanging, this means that no step is disturbed.
	None,
	Leave,
	Open,
	Release,
	Init,
	Battle
};

/// Everything that takes part in a change, with one step that can fail or hang.
struct Steps : SceneStore, BattleLoading
{
	// Managers are created inside the opened scene and have no other way to reach the test's
	// object.
	static inline Steps* current = nullptr;
	Steps() { current = this; }

	void Do(eStep step)
	{
		// Logged before the throw, so a step that fails is in the list, too.
		done.push_back(step);
		if (step == failing)
			throw std::runtime_error("broken on purpose");
	}
	Task DoSlowly(eStep step)
	{
		Do(step);
		if (step == hanging)
			co_await Until([this] { return hanging == eStep::None; });
	}

	Task Open(std::string name) override;
	void Release(std::initializer_list<eResourceLoadType> groups) override
	{
		Do(eStep::Release);
		released = groups;
	}
	void Keep(const std::string& name, eResourceLoadType group) override { kept = name + " " + std::string(EnumName(group)); }
	void CloseBundles() override {}
	void Begin() override
	{
		Do(eStep::Battle);
		battleFrames = 3;
	}
	// The count goes down with each question: 3, 2 and 1 answer yes, 0 answers no and leaves -1. A
	// negative count therefore proves that somebody asked until the loading was over.
	bool IsLoading() const override { return hanging == eStep::Battle || battleFrames-- > 0; }

	eStep failing = eStep::None;
	eStep hanging = eStep::None;
	std::vector<eStep> done;
	std::string opened, kept;
	std::vector<eResourceLoadType> released;
	mutable int battleFrames = 0;
};

struct Manager : PreparesScene, LeavesScene
{
	Task Init() override { return Steps::current->DoSlowly(eStep::Init); }
	void OnLeaveScene(eSceneType) override { Steps::current->Do(eStep::Leave); }
};

Task Steps::Open(std::string name)
{
	// A failure or a stop here leaves the old scene and the old name in place.
	co_await DoSlowly(eStep::Open);
	World::Current().OpenScene(name);
	opened = name;
	// Gives the next change somebody to say goodbye to.
	World::Current().Create("Manager").Add<Manager>();
	Object& eye = World::Current().Create("Eye");
	eye.SetTag("MainCamera");
	eye.Add<Camera>();
}

struct SceneChange : testing::Test
{
	void Finish()
	{
		// The limit of 50 frames, 2.5 s, turns a change that never ends into a failed expectation
		// instead of a test that hangs.
		for (int i = 0; i < 50 && app.IsLoadingScene(); i++)
			game.Step();
	}

	Steps steps;
	GameWorld game;
	AppMgr& app = AppMgr::Instance();
};

} // namespace

TEST_F(SceneChange, EachStepInItsOrder)
{
	app.LoadScene(eSceneType::Lobby);
	EXPECT_TRUE(app.IsLoadingScene());
	EXPECT_EQ(game.ui.covers, std::set<std::string>{ "scene change" });
	EXPECT_TRUE(steps.opened.empty()) << "not before everything is covered";
	app.LoadScene(eSceneType::Stage); // too late
	Finish();
	EXPECT_EQ(steps.opened, "Lobby");
	EXPECT_EQ(steps.kept, "Lobby Lobby");
	EXPECT_TRUE(Camera::FindMain(game.world)->hasPostEffects) << "the player's choice counts for new cameras, too";
	// There is no Leave, because nothing in the starting world listens for it, and no Battle,
	// because that belongs to the stage.
	EXPECT_EQ(steps.done, (std::vector{ eStep::Open, eStep::Release, eStep::Init }));
	EXPECT_EQ(game.session.lobbyResets, 0);
	EXPECT_TRUE(game.ui.covers.empty());

	steps.done.clear();
	app.LoadScene(eSceneType::Stage);
	Finish();
	EXPECT_EQ(steps.kept, "GameScene Game");
	EXPECT_EQ(steps.done, (std::vector{ eStep::Leave, eStep::Open, eStep::Release, eStep::Init, eStep::Battle }));
	EXPECT_LT(steps.battleFrames, 0) << "it waits for the battle";
	EXPECT_EQ(game.session.lobbyResets, 1);

	// With the game's time standing still, the change has to get through without it.
	game.world.SetTimeScale(0); // left from the pause screen
	app.LoadScene(eSceneType::Title, "ignored");
	EXPECT_EQ(game.ui.covers, std::set<std::string>{ "block" });
	Finish();
	EXPECT_EQ(steps.opened, "Title");
	EXPECT_EQ(steps.released.back(), eResourceLoadType::Any);
	EXPECT_EQ(app.SceneType, eSceneType::Title);
	EXPECT_EQ(app.BeforeSceneType, eSceneType::Stage);
	EXPECT_TRUE(game.ui.covers.empty());
}

/// Whatever goes wrong, and wherever: nothing covers the screen afterwards, and the next change works.
TEST_F(SceneChange, NothingLocksThePlayerOut)
{
	ExpectError("broken on purpose");
	ExpectError("could not start");
	// The first round needs somebody whose farewell can fail. Later rounds find the Manager of the
	// title scene.
	game.world.Create("Manager").Add<Manager>();
	for (const eStep step : { eStep::Leave, eStep::Open, eStep::Release, eStep::Init, eStep::Battle })
		for (const bool cancelled : { false, true })
		{
			SCOPED_TRACE(testing::Message() << "step " << static_cast<int>(step) << (cancelled ? ", cancelled" : ", failed"));
			game.ui.messages.clear();
			(cancelled ? steps.hanging : steps.failing) = step;
			app.LoadScene(eSceneType::Stage);
			if (cancelled)
			{
				// Ten frames bring the change to a step that waits. Leave and Release do not wait,
				// so in their rounds the stop comes wherever the change is by then.
				game.Step(10);
				app.SceneChange().Stop();
			}
			Finish();
			EXPECT_FALSE(app.IsLoadingScene());
			EXPECT_TRUE(game.ui.covers.empty());
			// Cleared before the way to the title, which uses the same steps.
			steps.hanging = steps.failing = eStep::None;

			// What only fails to say goodbye holds nobody up.
			const bool asks = !cancelled && step != eStep::Leave;
			ASSERT_EQ(game.ui.messages.size(), asks ? 1u : 0u);
			if (asks)
				game.ui.confirmed();
			else
				app.LoadScene(eSceneType::Title);
			Finish();
			EXPECT_EQ(steps.opened, "Title");
			EXPECT_TRUE(game.ui.covers.empty());
			// The log runs on through the rounds, so just its end is looked at: a change to the
			// title finishes with Init.
			EXPECT_EQ(steps.done.back(), eStep::Init);
		}
}
