// The base of the cut-scenes that play over the screens, and the control tracks.
#include "engine/render/PostEffects.h"
#include "game/screens/director/DirectorUIManager.h"
#include "game/ui/common/UIMessagePopup.h"
#include "tests/support/game/Player.h"

#include <gtest/gtest.h>

struct ScreenDirector : testing::Test
{
	// Builds a cut-scene of two seconds from the given tracks, with a "Look" child for the volume
	// tracks to target. The root stays inactive while it is put together, and Init is awaited so
	// that a test can play it at once.
	Director& Make(const std::string& tracks = "")
	{
		Object& root = player.GetWorld().Create("CutScene");
		root.SetActive(false);
		root.AddChild("Look").Add<PostEffects>();
		root.Add<TimelinePlayer>().SetTimeline(ReadTimeline("<timeline length='2'>" + tracks + "</timeline>"));
		Director& director = root.Add<Director>();
		player.Await(director.Init());
		return director;
	}

	Player player{ { .account = Account() } };
};

// After five seconds a timeline of two must still be looping between 0.5 and 1, and the back key
// must not reach the popup below.
TEST_F(ScreenDirector, LoopsUntilATapAndLocksTheBackKeyUntilItsEnd)
{
	player.Open<UIMessagePopup>([](UIMessagePopup& popup) { popup.SetData("Title", "Text"); });
	Director& director = Make();
	director.loopStartTime = 0.5f;
	director.loopEndTime = 1;
	int loops = 0, ends = 0;
	director.SetCallbackOnEndLoopOnce([&] { ++loops; });
	director.SetCallbackOnEnd([&] { ++ends; });
	director.Play();
	player.Wait(4);
	player.PressBack();
	player.Wait(1);
	EXPECT_FALSE(director.isEnd());
	EXPECT_NE(player.Screen<UIMessagePopup>(), nullptr);

	player.TapAt({ 0.5f, 0.5f });
	// From inside the loop at most 1.5 s remain, and from its end 1 s.
	player.Wait(1.2f);
	EXPECT_TRUE(director.isEnd());
	EXPECT_FALSE(director.Owner().IsActive());
	// Ending it once more must not call back again. The loop callback has come once too, however
	// often the loop ran.
	director.End();
	EXPECT_EQ(loops, 1);
	EXPECT_EQ(ends, 1);
	player.PressBack();
	player.WaitUntilGone<UIMessagePopup>();
}

TEST_F(ScreenDirector, TheSkipButtonEndsTheWait)
{
	Director& director =
		Make("<sound name='S'><clip start='0' length='2' SndType='SE' kAudioClip='Sound/Fx/Battle/Common/bell.ogg'/></sound>");
	// A loop of 0.01 s all but holds the picture until the button is tapped.
	director.loopEndTime = 1;
	director.loopStartTime = 0.99f;
	DirectorUIManager& manager = DirectorUIManager::Instance();
	const TaskHandle play = manager.StartTask(manager.PlayToEnd(director, eDirectorButtonType::SKIP));
	player.Tap("kSkipBtn");
	player.Step();
	// The skip ends the wait of the caller, not the director itself.
	EXPECT_FALSE(play.IsRunning());
	EXPECT_FALSE(director.isEnd());
	EXPECT_TRUE(player.HasHeard("bell"));
}

// The callback must come even though there is no story to play, or its caller would wait for ever.
TEST_F(ScreenDirector, AMissingScenarioLocksNobodyOut)
{
	ExpectError("The story 'Lost' cannot be read");
	bool wasCalledBack = false;
	DirectorUIManager& manager = DirectorUIManager::Instance();
	manager.StartTask(manager.PlayScenario("Lost", [&] { wasCalledBack = true; }));
	player.WaitFor<UIMessagePopup>();
	player.PressBack();
	player.WaitUntilGone<UIMessagePopup>();
	EXPECT_TRUE(wasCalledBack);
}

// The clips run from 0 to 1.5 and from 0.5 to 2. At 1 the overlap is half over, so each weighs one
// half: 0.5 * 2 + 0.5 * 4 = 3.
TEST_F(ScreenDirector, OverlappingBloomClipsBlend)
{
	Director& director = Make("<volume name='V' target='Look'><clip start='0' length='1.5' Intensity='2'/>"
							  "<clip start='0.5' length='1.5' Intensity='4'/></volume>");
	TimelinePlayer& timeline = *director.Owner().Find<TimelinePlayer>();
	timeline.SetTime(1);
	timeline.Show();
	EXPECT_NEAR(director.Owner().FindInTree<PostEffects>(true)->bloomIntensity, 3, 0.01f);
}
