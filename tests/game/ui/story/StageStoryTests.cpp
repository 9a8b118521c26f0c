/*
 * Plays lesson stories where they meet a battle: the epilogue between the last blow and the
 * victory, and the prologue between the start button and the battle scene. Whether a story is
 * shown hangs on StageClearList, so the tests take a lesson out of it or add it before they start.
 * The prologue tests begin in the lobby and count the battle as reached once GameScene is the
 * current scene.
 */
#include "engine/widget/Image.h"
#include "engine/widget/UIRoot.h"
#include "game/ui/story/UIStoryPopup.h"
#include "game/ui/team/UIBattleDetailPopup.h"
#include "tests/support/game/BattlePlayer.h"

TEST(StoryAfterBattle, AFirstClearShowsTheEpilogueAndThenTheVictory)
{
	constexpr int kLastLesson = 101006;
	// Without this entry the coming win counts as the first clear, which is what brings up the
	// epilogue.
	BattlePlayer player({ .account = Account::Seasoned().With([](GameInfo& info) { info.StageClearList.Remove(kLastLesson); }) });
	player.Start(kLastLesson, { .level = 50, .skipsCutScenes = true });
	player.FightToTheEnd();
	const UIStoryPopup& story = player.WaitFor<UIStoryPopup>();
	player.WaitForText("one pudding short.");
	player.TakePicture("story-after-battle");
	for (const Sprite* sprite : FManager::Instance().UIKitRoot->Owner().FindAllInTree<Sprite>())
	{
		// Sprites of the battle may still exist at this point, but one outside the story popup
		// must have faded to an alpha of zero.
		const bool isOfBattle = sprite->Owner().FindAbove<UIStoryPopup>() != &story;
		EXPECT_FALSE(isOfBattle && sprite->FinalAlpha() > 0) << sprite->Owner().Path();
	}

	player.Tap("StoryPopup/SkipBtn");
	player.Tap("StorySkipPopup/ConfirmBtn");
	player.WaitUntilGone<UIStoryPopup>();
	player.Wait(1);
	player.TakePicture("story-then-victory");
	EXPECT_FALSE(player.Sees("kWaveLb")) << "The HUD stays away.";
	player.WaitForWhatFollows();
}

TEST(StoryBeforeBattle, AnUnclearedLessonBeginsWithItsPrologue)
{
	constexpr int kLesson = 103001;
	Player player({ .account = Account::Seasoned(), .scene = "Lobby" });
	const auto start = [&player] {
		player.Open<UIBattleDetailPopup>([](UIBattleDetailPopup& popup) { popup.SetStageData(kLesson); });
		if (player.CanTap("kAutoSetBtn")) // his team is kept for the second try
			player.Tap("kAutoSetBtn");
		player.Tap("kStageStartBtn");
	};
	const auto isInBattle = [&player] { return player.GetWorld().SceneName() == "GameScene"; };
	// The first round leaves the battle before it is won, so the lesson stays uncleared and its
	// prologue has to come again.
	for (int tries = 0; tries < 2; tries++)
	{
		start();
		player.WaitForText("dozed off");
		player.Tap("StoryPopup/SkipBtn");
		player.Tap("StorySkipPopup/ConfirmBtn");
		player.WaitUntil(isInBattle, "the battle");
		player.WaitFor("DravixPlayPopup/kAutoBtn");
		player.OpenScene("Lobby");
	}
	// With the lesson in the clear list, the same start must reach the battle without any tap on a
	// story.
	player.Info().StageClearList.Add(StageClearData(player.Info(), kLesson, 1));
	start();
	player.WaitUntil(isInBattle, "the battle without the story, since it is won");
}

TEST(StoryBeforeBattle, AFewWordsAreSkippedWithoutAQuestionButNotAGuardiansTrick)
{
	for (const auto& [lesson, words, isAsked] : { std::tuple(102002, "Doesn't it hurt?", false),
			 std::tuple(102006, "First year", true), std::tuple(104006, "Excuse.", true) })
	{
		SCOPED_TRACE(lesson);
		Player player({ .account = Account::Seasoned().With([id = lesson](GameInfo& info) { info.StageClearList.Remove(id); }),
			.scene = "Lobby" });
		player.Open<UIBattleDetailPopup>([id = lesson](UIBattleDetailPopup& popup) { popup.SetStageData(id); });
		player.Tap("kAutoSetBtn");
		player.Tap("kStageStartBtn");
		player.WaitForText(words);
		// The label tells beforehand what the button does: Story_ToBattle leads straight into the
		// battle, Story_Skip opens a popup with the summary first. For lesson 104006 that summary
		// is the text Story_104006_Start_Summary.
		EXPECT_EQ(player.Read("kSkipLabel"), Text(isAsked ? "Story_Skip" : "Story_ToBattle"));
		player.TakePicture("story-few-words");
		player.Tap("StoryPopup/SkipBtn");
		if (isAsked)
		{
			player.WaitForText(Text(Format("Story_{0}_Start_Summary", lesson)));
			player.TakePicture("story-skip-guardian");
			player.Tap("StorySkipPopup/ConfirmBtn");
		}
		player.WaitUntil([&] { return player.GetWorld().SceneName() == "GameScene"; }, "the battle");
	}
}
