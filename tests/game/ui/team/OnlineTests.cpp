/*
 * Checks how the preparation and replay screens cope with a server that answers late, refuses or
 * stays silent. The fixture logs in against a scripted server and opens a cleared lesson with a
 * team already set; each of its tests then scripts the replies before tapping the button that
 * sends the request. Requests are counted to show that none was doubled or sent without the means
 * to pay. The last test does without the fixture and its server.
 */
#include "../../lobby/LobbyPlayer.h"
#include "engine/widget/UIEvents.h"
#include "game/protocol/StageMessages.h"
#include "game/screens/CommonUIManager.h"
#include "game/state/ReplayData.h"
#include "game/ui/lobby/main/UIMainPopup.h"
#include "game/ui/result/UIBattleSkipResultPopup.h"
#include "game/ui/result/UIBattleViewConfirmPopup.h"
#include "tests/support/game/OnlineSetup.h"
#include "tests/support/game/Rivals.h"
#include "tests/support/game/TeamPlayer.h"
#include "tests/support/server/ScriptedServer.h"

#include <gtest/gtest.h>

static constexpr int kWonLesson = 101002;
static constexpr uint64_t kRefusal = 110048;

struct OnlineStart : testing::Test
{
	OnlineStart()
	{
		player.Tap("kBtnStart");
		player.WaitFor<UIMainPopup>();
		GameInfo& info = player.Info();
		// Room for units and artifacts and a stock of tickets keep the start checks from stopping
		// a battle before its request is sent.
		info.UserData.MaxUnitSlot = info.UserData.MaxArtifactSlot = 50;
		info.UserData.Ticket.fill(50);
		// The UID has to match the 1 in the deck that the scripted start answer returns.
		info.UnitList.Add(UnitData(info, 7)).UnitUID = 1;
		info.StageClearList.Add(StageClearData(info, kWonLesson, 3));
		player.Prepare(kWonLesson);
		player.Tap("kAutoSetBtn");
	}

	/// Whatever explains the refusal is dismissed.
	void GoOn()
	{
		player.Wait(0.5f);
		// A refusal may show up in either window, so both are tried, and one that isn't there is
		// passed over.
		for (const char* button : { "SystemMessageUnit/kOkBtn", "MessagePopup/kOkBtn" })
			if (player.Sees(button))
				player.Tap(button);
		player.Settle();
		EXPECT_FALSE(CommonUIManager::Instance().IsBlocked());
	}

	// The server is declared before the player because the player's setup takes it: members are
	// built in this order and destroyed in reverse.
	ScriptedServer server;
	TeamPlayer player{ OnlineSetup(server) };
};

TEST_F(OnlineStart, ADoubleTapStartsOneBattle)
{
	server.Answer(StageC2S::ReqStageStart, "{'deck_': {'infos_': [{'id_': 11, 'units_': [1, 0, 0, 0, 0]}]}}", 1);
	player.Tap("kStageStartBtn");
	// Calling the handler directly gets the second press through even if the button can't be
	// tapped at that moment. It is repeated once the scene is loading, the other point at which a
	// second start could slip out.
	player.Screen<UIBattleDetailPopup>()->OnClick_StartBtn();
	player.WaitUntil([] { return Application::Instance().IsLoadingScene(); }, "the battle");
	player.Screen<UIBattleDetailPopup>()->OnClick_StartBtn();
	player.WaitForBattle();
	EXPECT_EQ(server.CountOf(StageC2S::ReqStageStart), 1);
}

TEST_F(OnlineStart, AnInstantClearThatIsRefusedAtEitherStepLeavesTheScreenUsable)
{
	for (const uint16_t request : { StageC2S::ReqStageStart, StageC2S::ReqStageEnd })
	{
		// The start is answered first and the refusal set after it. In the first round both
		// concern the start, and the refusal has to win; in the second the start succeeds and the
		// end is refused.
		server.Answer(StageC2S::ReqStageStart, "{}");
		server.Refuse(request, kRefusal);
		player.Tap("kAutoBattleBtn");
		player.Tap("MessagePopup/kYesBtn");
		GoOn();
		EXPECT_EQ(player.Screen<UIBattleSkipResultPopup>(), nullptr);
		EXPECT_TRUE(player.CanTap("kStageStartBtn"));
	}
	// One end request in two rounds: a refused start must not go on to ask for the end.
	EXPECT_EQ(server.CountOf(StageC2S::ReqStageEnd), 1);
}

TEST_F(OnlineStart, ARefusedRunIsUndone)
{
	server.Refuse(StageC2S::ReqStageStart, kRefusal);
	player.Tap("kAutoBattleBtn");
	player.Tap("MessagePopup/kNoBtn");
	player.Tap("AutoBattleDetailPopup/StartBtn");
	GoOn();
	EXPECT_FALSE(player.Info().AutoBattleData.RunAutoBattle);
	EXPECT_TRUE(player.CanTap("AutoBattleDetailPopup/StartBtn"));
}

TEST_F(OnlineStart, AnUnansweredStartLeadsToTheTitle)
{
	server.Ignore(StageC2S::ReqStageStart);
	// The message appears after the game has given up on the answer, so the player has to wait
	// longer than usual.
	player.patience = 120;
	player.Tap("kStageStartBtn");
	player.Tap("SystemMessageUnit/kOkBtn");
	player.WaitFor("kBtnStart");
}

TEST_F(OnlineStart, APaidReplayPlaysWhenItArrives)
{
	GameInfo& info = player.Info();
	DismissPopups(player);
	info.UserData.Goods[0] = info.GameConfig.TowerReplayCost;
	ReplayData recording;
	recording.StageTableID = 501001;
	std::string bytes;
	// Writes the recording as a list of decimal numbers, with a comma before each byte but the
	// first: bytes 5, 0 and 12 become 5,0,12.
	for (const uint8_t byte : recording.ToBytes())
		bytes += (bytes.empty() ? "" : ",") + std::to_string(byte);
	server.Answer(StageC2S::ReqGetTowerReplayInfo, "{'replayData_': {'bits_': [" + bytes + "]}}", 2);
	player.Open<UIBattleViewConfirmPopup>();
	player.Tap("YesBtn");
	player.WaitUntil([] { return Application::Instance().IsLoadingScene(); }, "the replay");
	EXPECT_TRUE(info.BattleOrder.IsReplay);
	EXPECT_EQ(info.BattleOrder.BattleType, eBattleType::QUEST_ARENA_TOWER);
}

TEST_F(OnlineStart, ARematchAmongTheBestAsksForItsOwnPrice)
{
	GameInfo& info = player.Info();
	const GameConfig& config = info.GameConfig;
	DismissPopups(player);
	ArenaInfoData& arena = *info.ArenaInfoData;
	arena.ArenaRankingList = MakeRivals(info, config.ArenaRankerUserCount);
	arena.MatchTeamInfo = arena.ArenaRankingList.front();
	arena.Tier = config.ArenaMaxTier;
	arena.Score = 1500;
	// One coin short of the price for the highest tier, so the tap below must not reach the
	// server. Adding a single coin later makes the sum exact, which has to be enough.
	info.UserData.Goods[0] = config.ArenaMaxTierMatchPrice - 1;
	server.Refuse(StageC2S::ReqArenaEnemySearch, kRefusal);
	player.Open<UIBattleDetailPopup>([](auto& screen) { screen.SetArenaData(eBattleSettingType::ARENA_ATTACK); });
	player.Tap("kMaxRankSearchToggle");
	player.WaitForText(Text("Arena_Matching_HighTierOnly_On"));
	player.TakePicture("preparation-rankers");
	player.Tap("kArenaRematchingBtn");
	// A request that should not be sent gives nothing to wait for, so a fixed time passes before
	// the count is read.
	player.Wait(4);
	EXPECT_EQ(server.CountOf(StageC2S::ReqArenaEnemySearch), 0);

	info.UserData.Goods[0]++;
	player.Tap("kArenaRematchingBtn");
	GoOn();
	EXPECT_EQ(server.CountOf(StageC2S::ReqArenaEnemySearch), 1);
	EXPECT_TRUE(player.CanTap("kArenaStartBtn"));
}

TEST(Replay, AnOldOneDoesNotPlayWhenNoneArrives)
{
	TeamPlayer player;
	// An earlier recording is left in place, to show that the popup doesn't fall back on it.
	player.Info().TowerReplayData = std::make_shared<ReplayData>();
	player.Open<UIBattleViewConfirmPopup>();
	player.Tap("YesBtn");
	player.WaitUntilGone<UIBattleViewConfirmPopup>();
	EXPECT_FALSE(player.Info().BattleOrder.IsReplay);
}
