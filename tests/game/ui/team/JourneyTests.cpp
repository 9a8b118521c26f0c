/*
 * Plays the campaign through its screens, from a newcomer's choice of language to the unlock
 * announced in the lobby. Taps drive the game, while the account and the battle manager are read
 * directly to see how far it has come. TapThroughTo bridges the stretches where stories and
 * rank-ups may cut in. The second test starts from a seasoned account and checks where the result
 * screen leads back to.
 */
#include "../../lobby/LobbyPlayer.h"
#include "game/rules/StageProgress.h"
#include "game/ui/lobby/main/UIMainPopup.h"
#include "game/ui/stages/CampaignPopups.h"
#include "tests/support/game/TeamPlayer.h"

#include <gtest/gtest.h>

/// Skips the stories and closes the rank-ups, until the button can be tapped.
static void TapThroughTo(TeamPlayer& player, const char* button)
{
	// The condition acts as well as looks: it taps one obstacle, gives it a second to go and
	// reports false, so that the next poll starts over and meets whatever popup came after it.
	const auto isThere = [&] {
		for (const char* inTheWay : { "StorySkipPopup/ConfirmBtn", "StoryPopup/SkipBtn", "UserRankUpPopup/CloseBtn" })
			if (player.CanTap(inTheWay))
			{
				player.Tap(inTheWay);
				player.Wait(1);
				return false;
			}
		return player.CanTap(button);
	};
	player.WaitUntil(isThere, button);
}

TEST(Journey, ANewcomerClearsTheFirstChapterByTaps)
{
	TeamPlayer player({ .servers = { .configure = [](Config& config) { config.TutorialFlag = false; } } });
	player.patience = 600;
	FSaveData::Instance().DeleteKey(eSAVETYPE::BATTLE_AUTO);
	player.Tap("LanguageSelectPopup/ApplyBtn");
	player.Tap("LawPopup/OkBtn");
	player.Tap("kBtnStart");
	player.WaitFor("DailyLoginBonusPopup");
	DismissPopups(player);
	player.Tap("BattleBtn");
	player.TapText(Text("QUEST_CAMPAIGN"));
	player.Tap("CampaignStageListPopup/StartBtn");
	player.Tap("kAutoSetBtn");
	player.Tap("kStageStartBtn");
	TapThroughTo(player, "kAutoBtn");
	player.WaitUntil([] { return BattleManager::Find()->IsWaitingForChoice(); }, "a pupil's turn");
	// The button steps from mode to mode, so it is tapped until full automatic play is reached,
	// from whichever mode the battle began in.
	while (BattleManager::Find()->AutoType() != eBattleAutoType::FULL)
		player.Tap("kAutoBtn");
	for (int lesson = 1; lesson <= 6; lesson++)
	{
		TapThroughTo(player, "BattleResultPopup/StatisticsBtn");
		// Lessons 1 to 6 are stages 101001 to 101006. The clear has to be on the account by the
		// time the result can be tapped.
		ASSERT_TRUE(IsStageClear(player.Info(), player.Info().GameTable->FindStage(101000 + lesson))) << lesson;
		if (lesson == 6)
			break;
		for (UnitData& unit : player.Info().UnitList.Mutable()) // two beginners don't get so far
			unit.Grade = 6, unit.Level = 60, unit.Evolution = 5;
		player.Tap("kNextBtn");
		TapThroughTo(player, "kAutoBtn"); // somebody has a word to say before the lesson
	}
	player.TakePicture("result-victory");
	player.Tap("StatisticsBtn");
	player.Settle();
	EXPECT_NE(player.Read("kPVEUnitList/kAtkGaugeUnit"), "0");
	player.TakePicture("result-statistics");
	player.Tap("BattleStatisticsPopup/CloseBtn");

	// The unlock is still waiting on the account here; its popup is due after the return home.
	EXPECT_FALSE(player.Info().ContentsOpenList.empty());
	player.Tap("BattleResultPopup/BackBtn");
	player.WaitFor<UICampaignStageListPopup>();
	player.Tap("kHomeBtnObj");
	player.WaitFor("ContentsOpenPopup");
}

TEST(Journey, TheWayBackLeadsToTheStageList)
{
	TeamPlayer player({ .account = Account::Seasoned(), .scene = "Lobby" });
	player.Info().BattleOrder.IsReplay = true; // one was watched before, and must not go on
	player.Prepare(101002);
	player.Tap("kAutoSetBtn");
	player.Tap("kStageStartBtn");
	player.Decide(true);
	player.Tap("BattleResultPopup/BackBtn");
	player.WaitFor<UICampaignStageListPopup>();
	EXPECT_EQ(player.Info().LastCampaignStageTableID, 101002);
}
