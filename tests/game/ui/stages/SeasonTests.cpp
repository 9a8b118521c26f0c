/*
 * Plays the arena, the tower and the roguelite by tapping through their screens, partly offline
 * and partly against a scripted server. Plain tests build their own player, while the fixtures
 * based on Online sign in first and then fill the account by hand. Answers and refusals have to be
 * set before the tap that sends the request; afterwards the server's record of requests shows what
 * was sent, and how often. Battles run by themselves once Train has prepared the pupils, and
 * WaitForTheResult bridges the time until they end.
 */
#include "../../lobby/LobbyPlayer.h"
#include "game/base/FSaveData.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/protocol/StageMessages.h"
#include "game/protocol/UnitRecords.h"
#include "game/requests/ArenaRequests.h"
#include "game/requests/StageRequests.h"
#include "game/rules/Arena.h"
#include "game/rules/ArenaScore.h"
#include "game/rules/Notices.h"
#include "game/state/ReplayData.h"
#include "game/state/TowerData.h"
#include "game/ui/arena/ArenaMatching.h"
#include "game/ui/arena/ArenaPopups.h"
#include "game/ui/arena/UIArenaPopup.h"
#include "game/ui/arena/UIArenaSchoolBattleResultPopup.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/lobby/main/UIMainPopup.h"
#include "game/ui/stages/RoguelitePopups.h"
#include "game/ui/team/UIBattleDetailPopup.h"
#include "game/ui/tower/TowerPopups.h"
#include "game/ui/tower/UITowerPopup.h"
#include "tests/support/game/OnlineSetup.h"
#include "tests/support/game/Player.h"
#include "tests/support/game/Rivals.h"
#include "tests/support/server/ScriptedServer.h"

#include <gtest/gtest.h>

/// Strong pupils who fight by themselves.
static void Train(GameInfo& info)
{
	// Changes just the units that are already in the list, so it has to run after they are added,
	// as GiveTeam does.
	for (UnitData& unit : info.UnitList.Mutable())
		unit.Level = 40;
	info.Settings.SetValue(eSAVETYPE::ARENA_BATTLE_AUTO, static_cast<int>(eBattleAutoType::FULL)); // in the tower, too
	info.Settings.SetValue(eSAVETYPE::BATTLE_CUT_SCENE_SKIP, true);
}

static void WaitForTheResult(Player& player)
{
	// A battle lasts far longer than a change of screens, so the patience is raised to 600 for
	// this one wait. The old value is put back, or a later step that hangs would take as long to
	// fail.
	const float usual = std::exchange(player.patience, 600);
	player.WaitFor<UIArenaSchoolBattleResultPopup>();
	player.patience = usual;
	// The popup alone is not enough: callers read its labels and tap its buttons straight away, so
	// this also waits for the way back to the lobby and a moment more.
	player.WaitFor("kBackLobbyObj");
	player.Wait(0.5f);
}

TEST(Arena, FightsAndWatchesTheReplay)
{
	Player player({ .account = Account::Seasoned().With(Train), .scene = "Lobby" });
	player.Tap("ArenaBtn");
	player.Tap("RankingBtn");
	player.WaitFor<UIArenaRankingPopup>();
	player.PressBack();
	// Without a defence team the first search ends in a message and leads to the team's screen.
	// Once a team is saved, the same button further down really searches.
	player.Tap("SearchBtn");
	player.WaitForText(Text("Arena_DefenceTeam_Err_None"));
	player.Tap("kAutoSetBtn"); // on the team's own screen, which opens
	player.Tap("kArenaSaveBtn");
	player.WaitForText(Text("UserMark_ChangeSave"));
	player.PressBack();
	player.WaitUntilGone<UIBattleDetailPopup>();

	player.Tap("SearchBtn");
	player.WaitFor<UIArenaMatchingWaitPopup>();
	// Going back from the waiting popup does not call the search off; the preparation has to open
	// all the same.
	player.PressBack();
	player.WaitFor<UIBattleDetailPopup>();
	player.Tap("kAutoSetBtn");
	player.Info().BattleOrder.SelectMultipleIndex = 3; // chosen for the lessons, which go on with it
	player.Tap("kArenaStartBtn");
	WaitForTheResult(player);
	player.TakePicture("arena-result");
	// Kept as a copy, because the replay further down must leave the player's score exactly as the
	// real battle made it.
	const int score = player.Info().ArenaInfoData->Score;
	EXPECT_GT(score, 0);
	EXPECT_EQ(player.Read("kCurScoreLabel"), std::to_string(score));
	// Train has switched the arena to full Auto, so a match that followed by itself would replace
	// the result within this time.
	player.Wait(10);
	EXPECT_EQ(player.TopScreen(), eScreen::ArenaSchoolBattleResultPopup) << "also on Auto, no match follows by itself";

	player.Tap("kReplayBtnRoot");
	player.WaitFor<UIArenaMatchingPopup>();
	player.TakePicture("arena-matchup");
	EXPECT_TRUE(player.Sees("kMySide/kWinObj") && player.Sees("kEnemySide/kLoseObj"));
	player.Tap("WatchBtn");
	// The manager is looked up anew at each try, as there may be none yet while the scene changes.
	// Asking for the replay flag keeps an ordinary battle from passing for one.
	player.WaitUntil([] { return BattleManager::Find() && BattleManager::Find()->IsRePlay(); }, "the replay");
	WaitForTheResult(player);
	// Watching earns nothing and leads to no further match, so a replay's result shows neither the
	// rewards nor the button for the next search.
	EXPECT_FALSE(player.Sees("kMatchingBtn") || player.Sees("kRewardRoot"));
	player.Tap("ExitBtn");
	player.WaitFor<UIArenaPopup>();
	EXPECT_EQ(player.Info().ArenaInfoData->Score, score);
	// Set to 3 before the battle; both the battle and its replay have to leave the choice for
	// lessons alone.
	EXPECT_EQ(player.Info().BattleOrder.SelectMultipleIndex, 3);
	EXPECT_TRUE(player.CanTap("kReplayBtn"));
	player.Tap("MarketBtn");
	player.Settle();
	EXPECT_EQ(player.TopScreen(), eScreen::MarketPopup);
}

TEST(Arena, WhoeverHasNoDefenceTeamIsLedToIt)
{
	Player player({ .account = Account::Seasoned(), .scene = "Lobby" });
	player.Tap("ArenaBtn");
	player.WaitFor<UIArenaPopup>();
	player.Tap("NoTeamBtn");
	player.WaitFor<UIBattleDetailPopup>();
	player.Tap("kAutoSetBtn");
	player.Tap("kArenaSaveBtn");
	player.WaitForText(Text("UserMark_ChangeSave"));
	player.PressBack();
	player.WaitUntilGone<UIBattleDetailPopup>();
	// The button that led to the team's screen has to vanish as soon as a team is saved, without
	// the arena being opened again.
	EXPECT_FALSE(player.Sees("NoTeamBtn"));
	EXPECT_TRUE(player.SeesText(Text("Arena_NoAttacks")));
}

TEST(Arena, TheNextMatchIsSearchedAndPaidForOnce)
{
	Player player({ .account = Account::Seasoned(), .scene = "Lobby" });
	GameInfo& info = player.Info();
	FillDeck(info, info.GameConfig.ArenaDefDeckID);
	const ArenaPvPRow& tier = *GetCurrentArenaTier(info);
	// Reads the balance afresh at each call, in whichever goods this tier charges, so the
	// difference at the end is the price that was really taken.
	const auto money = [&] { return info.UserData.Goods.at(static_cast<size_t>(tier.MatchPriceType)); };
	const auto before = money();
	player.Open<UIArenaSchoolBattleResultPopup>();
	player.Tap("kMatchingBtn");
	player.WaitFor<UIBattleDetailPopup>();
	player.PressBack();
	player.WaitUntilGone<UIBattleDetailPopup>();
	// Gives a second search time to show itself. If the arena screen also acted on the wish for a
	// match, another popup would be on top and the price would be gone twice.
	player.Wait(2);
	EXPECT_EQ(player.TopScreen(), eScreen::ArenaPopup);
	EXPECT_EQ(before - money(), tier.MatchPriceValue);
}

TEST(Arena, ARivalWhoWasPaidForWaits)
{
	Player player({ .account = Account::Seasoned(), .scene = "Lobby" });
	GameInfo& info = player.Info();
	FillDeck(info, info.GameConfig.ArenaDefDeckID);
	player.Tap("ArenaBtn");
	player.Tap("SearchBtn");
	player.WaitFor<UIBattleDetailPopup>();
	// The first search has to be paid for completely before the goods are copied, or its own price
	// would look like a second payment.
	player.Settle();
	const auto goods = info.UserData.Goods;
	const std::string rival = info.ArenaInfoData->MatchTeamInfo->UserNickName;
	player.PressBack();
	player.WaitUntilGone<UIBattleDetailPopup>();
	player.Tap("SearchBtn");
	player.WaitFor<UIBattleDetailPopup>();
	EXPECT_EQ(info.UserData.Goods, goods);
	EXPECT_EQ(info.ArenaInfoData->MatchTeamInfo->UserNickName, rival);

	// An empty end time puts the player's season in the past, so that the request which follows
	// begins a new one and has to drop the open match.
	info.ArenaInfoData->UserEndTime = {};
	Send_ReqArenaSeasonStart();
	EXPECT_FALSE(info.ArenaInfoData->IsMatchOpen) << "but not into the next season";
}

TEST(Arena, WhoeverBeatTheDefenceAtNightCanBeBeatenInTurn)
{
	Player player({ .account = Account::Seasoned().With(Train), .scene = "Lobby" });
	FillDeck(player.Info(), player.Info().GameConfig.ArenaAtkDeckID); // rivals come that are as strong
	DeckData defence{ .DeckID = player.Info().GameConfig.ArenaDefDeckID };
	// One pupil in the first slot and nobody beside her, so that the defence loses overnight and
	// leaves a record that allows a rematch.
	defence.UnitUIDList[0] = player.Info().UnitList.Items().front()->UnitUID; // hopeless alone
	Send_ReqSetUnitDeck(defence);
	// The attacks belong to the time away: a day passes, and the restart brings the player back to
	// what happened meanwhile.
	player.Sleep(TimeSpan::FromDays(1));
	player.Restart();
	DismissPopups(player);
	player.Tap("ArenaBtn");
	player.Settle();
	player.TakePicture("arena-rematch");
	// A reference, taken after the restart, so that the last check sees the list as the rematch
	// has left it.
	const ArenaInfoData& arena = *player.Info().ArenaInfoData;
	const std::string rival = arena.ArenaLogDataList.front().UserInfoData.UserNickName;
	player.Tap("kRevengeObj");
	player.Tap("kLossBtn");
	player.WaitFor<UIBattleDetailPopup>();
	// The opponent has to be the one from the record, not somebody an ordinary search would bring.
	EXPECT_EQ(player.Read("kEnemyArenaNameLabel"), rival);
	player.Tap("kArenaStartBtn");
	WaitForTheResult(player);
	player.TakePicture("arena-rematch-result");
	EXPECT_EQ(arena.ArenaLogDataList.size(), 1u);
}

TEST(Arena, TheLobbyTellsOfWhatTheDefenceHasEarned)
{
	Player player({ .account = Account::Seasoned(), .scene = "Lobby" });
	FillDeck(player.Info(), player.Info().GameConfig.ArenaDefDeckID);
	// Checked before the night as well, or a notice that is lit all the time would pass the next
	// check.
	EXPECT_FALSE(player.Sees("MainPopup/kArenaNoticeObj"));
	player.Sleep(TimeSpan::FromDays(1));
	player.Restart();
	DismissPopups(player);
	EXPECT_TRUE(player.Sees("MainPopup/kArenaNoticeObj"));
	player.TakePicture("arena-notice");
	player.Tap("ArenaBtn");
	player.Tap("kCollectBtn");
	player.WaitFor<UIRewardGetPopup>();
	player.Wait(1.5f);
	DismissPopups(player);
	player.WaitFor("MainPopup");
	EXPECT_FALSE(player.Sees("MainPopup/kArenaNoticeObj"));

	// A lost defence that can be avenged for another hour, put in by hand after the earnings were
	// collected. The lobby is then redrawn and stepped once, so a notice caused by the record
	// alone would show.
	ArenaBattleLogInfoData lost;
	lost.RevengeUUID = 1;
	lost.RevengeTime = GetCurrentServerTime(player.Info()) + TimeSpan::FromHours(1);
	player.Info().ArenaInfoData->ArenaLogDataList.push_back(lost);
	FManager::Instance().Renewal();
	player.Step();
	EXPECT_FALSE(player.Sees("MainPopup/kArenaNoticeObj")) << "a rematch can wait";
}

TEST(Arena, NobodyFightsOnAfterTheSeasonsEnd)
{
	// Ten minutes before the season's end. The sleep of twenty minutes below brings the clock to
	// 5:10, with the opponent already found and the preparation still open.
	Player player({ .account = Account::Seasoned(), .scene = "Lobby", .now = DateTime(2026, 3, 9, 4, 50) });
	GameInfo& info = player.Info();
	FillDeck(info, info.GameConfig.ArenaDefDeckID);
	FillDeck(info, info.GameConfig.ArenaAtkDeckID);
	player.Tap("ArenaBtn");
	player.Tap("SearchBtn");
	player.WaitFor<UIBattleDetailPopup>();
	player.Sleep(TimeSpan::FromMinutes(20)); // it ends at five
	// Copied after the first search was paid for. The rematch button asks for another opponent,
	// and since the season is over, that must cost nothing.
	const auto goods = info.UserData.Goods;
	player.Tap("kArenaRematchingBtn");
	player.WaitForText(Text("OnAck_TimeRefreshDesc"));
	player.Tap("MessagePopup/kOkBtn");
	player.WaitUntilGone<UIArenaPopup>();
	EXPECT_EQ(info.UserData.Goods, goods);
}

TEST(Arena, TheResultAnnouncesATierThatTheScoreDecides)
{
	Player player({ .account = Account() });
	// Every row gives the tier and score before the match, the score after it, the change as shown
	// and the announcement, or null for none. In the first, 55 becomes 65 in tier 1, so the label
	// reads +10 and a rise is announced. The last two cross the top tier's threshold from either
	// side: 895 still belongs to tier 15, 903 already to tier 16.
	const struct
	{
		int tier, before, after;
		const char *change, *announced;
	} cases[] = {
		{ 1, 55, 65, "+10", "Arena_Ingame_TierUp" },
		{ 2, 62, 54, "-8", "Arena_Ingame_TierDown" },
		{ 2, 70, 70, "0", nullptr },
		{ 15, 895, 905, "+10", "Arena_Ingame_TierUp" },
		{ 16, 903, 895, "-8", "Arena_Ingame_TierDown" },
	};
	for (const auto& each : cases)
	{
		ArenaResultData& result = *player.Info().ArenaResultData;
		result.BeforeTier = each.tier;
		result.BeforeScore = each.before;
		result.AfterScore = each.after;
		player.Open<UIArenaSchoolBattleResultPopup>();
		player.Tap("kBlockBtn");
		player.Wait(0.3f);
		EXPECT_FALSE(player.CanTap("kMatchingBtn")) << "one tap too many pays for the next match";
		EXPECT_EQ(player.Read("kAddScoreLabel"), each.change);
		// Compares two yes-or-no answers, so that a missing announcement fails just as an unwanted
		// one does.
		EXPECT_EQ(player.Screen<UIArenaTierUpDownPopup>() != nullptr, each.announced != nullptr) << each.before;
		// The first half guards the second: without an announcement there is no text to look up.
		EXPECT_TRUE(!each.announced || player.SeesText(Text(each.announced)));
		FManager::Instance().HideAll(eScreen::None);
	}
	// Pretends to be online for a single question. With 895 to 905 the offline table above
	// announces a rise, but online the score must not decide. The flag is put back before the
	// player is torn down.
	player.Info().NetFlag = true;
	EXPECT_FALSE(DoesScoreDecideTier(player.Info(), 895, 905)) << "a server gives its top tier by rank";
	player.Info().NetFlag = false;
}

TEST(Arena, TheTopTierHasLimitedPlaces)
{
	Player player({ .account = Account() });
	GameInfo& info = player.Info();
	const ArenaPvPRow& top = *info.GameTable->FindArenaPvP(16);
	// One short of the 200 places, so the top tier is not yet full and its entry score is simply
	// the one in its row.
	info.ArenaInfoData->ArenaRankingList = MakeRivals(info, 199);
	EXPECT_FALSE(CanSearchRankersOnly(info, top));
	EXPECT_EQ(GetTierEntryScore(info, top), top.ReqScore);

	info.ArenaInfoData->ArenaRankingList = MakeRivals(info, 250);
	// Moves the first of the 250 rivals down a tier. That leaves 249 in the top tier, of whom the
	// ranking keeps 200, beginning with the second rival.
	info.ArenaInfoData->ArenaRankingList[0].UserArenaTierID = 15;
	EXPECT_TRUE(CanSearchRankersOnly(info, top));
	// With all places taken, the score needed comes from the ranking and no longer from the row.
	EXPECT_EQ(GetTierEntryScore(info, top), 1251);
	EXPECT_EQ(GetTopTierRanking(info).size(), 200u);
	EXPECT_EQ(GetTopTierRanking(info).front().UserUID, 1001);
}

// A reward of 240 in the form the server's replies use, to be put inside the larger answers below.
static const std::string kGems = "{'log_': [{'goods_': [{'tp_': 1, 'val_': 240}]}]}";

/// Signs in to the scripted server, and has there what a seasoned player has offline.
struct Online : testing::Test
{
	// Runs when the server and the player already exist, and before the constructor of a derived
	// fixture. The account's values are written straight into the client's state, and the renewal
	// at the end makes the lobby show them.
	Online()
	{
		player.Tap("kBtnStart");
		player.WaitFor<UIMainPopup>();
		DismissPopups(player);
		GameInfo& info = player.Info();
		info.UserData.Level = 24;
		info.UserData.TutorialStep = eTutorialStep::FirstTutorial_End;
		info.UserData.Goods.fill(100'000);
		info.UserData.Ticket.fill(5);
		info.UserData.LoginBonusRecentDate = GetCurrentServerTime(info); // a new day would drop the way back from a battle
		info.UserData.MaxUnitSlot = info.UserData.MaxArtifactSlot = 50;
		FManager::Instance().Renewal();
	}

	void GiveTeam(int deckId)
	{
		PktMsgUnit units;
		for (const int id : { 7, 19, 18, 54 })
		{
			auto& unit = units.infos_.emplace_back();
			// The same number serves for both, so a test can name a pupil by one id, as the ban of
			// number 7 does.
			unit.uid_ = unit.tid_ = id;
			unit.grade_ = 5;
			unit.sklLVs_ = 0x01010101;
		}
		player.Info().SetPktUnitList(units, false, false);
		// The order matters: the units have to be in the list before they are trained, and trained
		// before the deck is filled with them.
		Train(player.Info());
		FillDeck(player.Info(), deckId);
	}

	// Wraps a time the way the replies carry it, to be placed after a field such as endTM_.
	static std::string Packed(const DateTime& time) { return "{'tm_': " + std::to_string(ConvertDateTime(time)) + "}"; }

	// Declared before the player, whose setup needs it. It is therefore also destroyed after the
	// player.
	ScriptedServer server;
	Player player{ OnlineSetup(server) };
};

struct OnlineArena : Online
{
	OnlineArena()
	{
		GameInfo& info = player.Info();
		// The player's season ends together with the server's, so opening the arena finds it
		// current. The test of a new season moves the player's date back by a week.
		info.ServerData.ArenaSeasonEndTime = info.ArenaInfoData->UserEndTime = DateTime(2026, 3, 9);
		info.ServerData.ArenaNextSeasonStartTime = DateTime(2026, 3, 10);
		info.ArenaInfoData->IsSendSyncPkt = true;
		GiveTeam(info.GameConfig.ArenaDefDeckID);
	}
};

struct OnlineTower : Online
{
	// Not part of the setup, because a test has to open the season and prepare the server's
	// answers before the tower is entered.
	void Enter()
	{
		player.Tap("BattleBtn");
		player.TapText(Text("QUEST_ARENA_TOWER"));
	}
};

TEST_F(OnlineArena, ARefusedOpeningLeavesThePlayerInTheLobby)
{
	AllowErrors("112012");
	server.Refuse(StageC2S::ReqGetArenaRankingList, 112012);
	// Asks the arena to go straight on to a search. A refused opening has to forget this wish, or
	// the second visit would search unasked, which the last check would count.
	player.Info().LobbyOpenUI = eMoveToUI::ArenaMatching;
	player.Tap("ArenaBtn");
	DismissPopups(player);
	EXPECT_FALSE(player.Screen<UIArenaPopup>());
	EXPECT_EQ(server.CountOf(StageC2S::ReqGetArenaRankingList), 1);

	// Replaces the refusal. An empty answer is enough for the arena to open.
	server.Answer(StageC2S::ReqGetArenaRankingList, "{}");
	player.Tap("ArenaBtn");
	player.WaitFor<UIArenaPopup>();
	EXPECT_EQ(server.CountOf(StageC2S::ReqArenaEnemySearch), 0);
}

TEST_F(OnlineArena, ANewSeasonShowsTheOldRecordAndCannotBeSkipped)
{
	ArenaInfoData& arena = *player.Info().ArenaInfoData;
	// A week before the date the server gives, so that the arena asks for a new season. The answer
	// below moves the player's end to 9 March, which makes the season current again.
	arena.UserEndTime = DateTime(2026, 3, 2);
	arena.Score = 432;
	arena.Tier = 8;
	player.Info().ServerData.BanUnitIDList = { 7 };
	server.Answer(
		StageC2S::ReqArenaSeasonStart, "{'product_': " + kGems + ", 'rec_': {'endTM_': " + Packed(DateTime(2026, 3, 9)) + "}}");
	player.Tap("ArenaBtn");
	player.WaitFor<UIArenaNewSeasonPopup>();
	// Back must not close this popup; the label read next has to be there still, with the old
	// score of 432.
	player.PressBack();
	EXPECT_EQ(player.Read("kTierScoreLabel"), "432");
	player.Info().GameConfig.ArenaBanUnitTierMin = 0; // else no ban would concern him
	player.Tap("ArenaNewSeasonPopup/RewardBtn");
	player.WaitFor("ArenaNewSeasonPopup/kBanRoot");
	player.Wait(0.5f);
	player.TakePicture("arena-new-season");
	player.Tap("StartBtn");
	player.WaitUntilGone<UIArenaNewSeasonPopup>();
	EXPECT_TRUE(player.CanTap("SearchBtn"));
}

TEST_F(OnlineArena, CollectsRecordsAndTakesRevenge)
{
	AddDefenceRecords(player.Info());
	player.Tap("ArenaBtn");
	player.Tap("kRevengeObj");
	player.Tap("kLossBtn");
	player.WaitFor<UIBattleDetailPopup>();
	// The last request has to name the opponent from the record; an ordinary search would not.
	EXPECT_NE(server.received.back().arguments.find("1000"), std::string::npos);
	FManager::Instance().HideUI();

	// Deletes the three records and gives a balance of 101,000, which is 1,000 more than the
	// fixture put into the account.
	server.Answer(
		StageC2S::ReqArenaDefRecDelete, "{'dels_': {'vals_': [1, 2, 3]}, 'goods_': {'infos_': [{'type_': 0, 'val_': 101000}]}}");
	player.Tap("kCollectBtn");
	player.Tap("kLossBtn"); // of the rematch
	player.WaitFor<UIRewardGetPopup>();
	EXPECT_TRUE(player.Sees("ArenaPopup/kEmptyObj"));
}

TEST_F(OnlineArena, ARevengeOnSomebodyWhoIsGoneLeadsBackToTheLobby)
{
	AllowErrors("112012");
	AddDefenceRecords(player.Info());
	// Set up before the arena opens. The rematch asks for its opponent with the same request as an
	// ordinary search, so this is where it is refused.
	server.Refuse(StageC2S::ReqArenaEnemySearch, 112012);
	player.Tap("ArenaBtn");
	player.Tap("kRevengeObj");
	player.Tap("kLossBtn");
	player.WaitForText(Text("OnAck_TimeRefreshDesc"));
	player.Tap("MessagePopup/kOkBtn");
	player.WaitUntilGone<UIArenaPopup>();
	// Closing the message also closes the arena, and the lobby has to be usable again, with
	// nothing left lying over it.
	EXPECT_TRUE(player.CanTap("BattleBtn"));
}

TEST_F(OnlineArena, ASearchAmongRankersHasItsOwnPrice)
{
	GameInfo& info = player.Info();
	info.ArenaInfoData->Tier = info.GameConfig.ArenaMaxTier;
	info.ArenaInfoData->ArenaRankingList = MakeRivals(info, 200);
	// One less than a search among rankers costs, so that search cannot be paid. With the toggle
	// off, the same purse has to be enough for the ordinary one.
	info.UserData.Goods.fill(info.GameConfig.ArenaMaxTierMatchPrice - 1);
	info.ServerData.BanUnitIDList.clear();
	player.Tap("ArenaBtn");
	player.Tap("kRankerToggle");
	player.WaitForText(Text("Arena_Matching_HighTierOnly_On"));
	player.Wait(2);
	EXPECT_FALSE(player.Sees("kHintObj"));
	player.Tap("SearchBtn");
	// Time for a request that should not come; checking at once would prove little.
	player.Wait(4);
	EXPECT_EQ(server.CountOf(StageC2S::ReqArenaEnemySearch), 0);

	player.Tap("kRankerToggle");
	player.Tap("SearchBtn");
	player.WaitUntil([&] { return server.CountOf(StageC2S::ReqArenaEnemySearch) == 1; }, "the ordinary search");
}

TEST_F(OnlineTower, ClimbsAFloorAndGoesOnToTheNext)
{
	GameInfo& info = player.Info();
	OpenTowerSeason(info, 0);
	// The deck to fill is read from the floor's own row, so that the team stands where the
	// preparation will look for it.
	GiveTeam(info.GameTable->FindStage(501001)->DeckID);
	// Reports the first floor as cleared, with its reward. The season's end is the client's own,
	// so the answer does not start a new season by accident.
	server.Answer(StageC2S::ReqTowerStageEnd,
		"{'stageInfo_': {'tid_': 501001, 'rwd_': {'rwd_': " + kGems +
			"}}, 'clearTurn_': 9, 'info_': {'floor_': 1, 'endTM_': " + Packed(info.TowerData->UserEndTime) + "}}");
	Enter();
	// With no floor won yet the second is closed, and the message has to name the first as the one
	// still missing.
	player.TapText(Text("Option_TowerDesc", 2));
	player.WaitForText(Text("OnAck_TowerNoEntryFloor", 1));
	player.Tap("kLobbyUnit");
	const std::string line = player.Read("kCharVoiceDescLabel");
	player.Tap("kLobbyUnit");
	EXPECT_NE(player.Read("kCharVoiceDescLabel"), line);
	player.TakePicture("tower-boss");

	player.Tap("ReadyBtn");
	player.Tap("TowerStartBtn");
	WaitForTheResult(player);
	player.TakePicture("tower-result");
	EXPECT_EQ(player.Read("kTowerFloorLabel"), "01F");
	// Has to be read before leaving the result, while the battle still exists. The bytes become a
	// list of plain numbers, so 3, 0 and 7 would give 3,0,7, which fits between the brackets of
	// the answer below.
	std::string replay;
	for (const uint8_t byte : BattleManager::Find()->Model().GetTowerReplay().ToBytes())
		replay += (replay.empty() ? "" : ",") + std::to_string(byte);
	player.Tap("TowerExitBtn");
	player.WaitFor<UITowerPopup>();
	EXPECT_TRUE(player.SeesText(Text("Tower_BattleDetail", 2)));

	// The same battle, watched from the ranking
	server.Answer(StageC2S::ReqGetTowerRankingList,
		"{'ranking_': {'updateTM_': 5, 'infos_': [{'user_': {'nick_': {'str_': 'Kestrel'}}}]}}");
	// Hands back the very battle just fought, so the replay has to end in the same victory on the
	// same floor.
	server.Answer(StageC2S::ReqGetTowerReplayInfo, "{'replayData_': {'bits_': [" + replay + "]}}");
	for (const char* button : { "RankingBtn", "TowerRankingPopup/kViewObj", "BattleViewConfirmPopup/YesBtn" })
		player.Tap(button);
	WaitForTheResult(player);
	EXPECT_TRUE(player.SeesText(Text("UI_Victory")));
	EXPECT_EQ(player.Read("kTowerFloorLabel"), "01F");
	EXPECT_FALSE(player.Sees("kTowerReplayBtn"));
	player.Tap("TowerExitBtn");
	player.WaitFor<UITowerPopup>();
	// Still one: watching a battle must not report it to the server as another climb.
	EXPECT_EQ(server.CountOf(StageC2S::ReqTowerStageEnd), 1);
}

TEST_F(OnlineTower, AFloorThatGaveNothingIsOfferedAgain)
{
	GameInfo& info = player.Info();
	OpenTowerSeason(info, 3);
	GiveTeam(info.GameTable->FindStage(501002)->DeckID);
	// A won floor with no rewards filled in, although three floors are already behind the player.
	// The button has to start 501002 again and not the next floor.
	info.TowerResultData = { .bWinLose = true, .StageID = 501002 };
	player.Open<UIArenaSchoolBattleResultPopup>([](auto& result) { result.SetData(true, 2); });
	player.TapText(Text("IngameButton_1"));
	// The manager may exist before its stage is set, so both are awaited before the stage's number
	// is read.
	player.WaitUntil([] { return BattleManager::Find() && BattleManager::Find()->Stage(); }, "the battle");
	EXPECT_EQ(BattleManager::Find()->Stage()->ID, 501002);
	EXPECT_EQ(server.CountOf(StageC2S::ReqStageStart), 1);
}

TEST_F(OnlineTower, ANewSeasonsRewardsAreShownOnce)
{
	GameInfo& info = player.Info();
	OpenTowerSeason(info, 23);
	// Already over, so entering the tower has to ask for a reset. The first attempt is refused and
	// must not open the tower halfway; the second gets the new season.
	info.TowerData->UserEndTime = DateTime(2026, 3, 1);
	AllowErrors("112012");
	server.Refuse(StageC2S::ReqTowerReset, 112012);
	Enter();
	DismissPopups(player);
	EXPECT_FALSE(player.Screen<UITowerPopup>());

	server.Answer(StageC2S::ReqTowerReset,
		"{'product_': " + kGems + ", 'info_': {'endTM_': " + Packed(info.ServerData.TowerSeasonEndTime) + "}}");
	Enter();
	player.WaitFor<UITowerNewSeasonPopup>();
	// The popup tells of the season that is over, so it shows the 23 floors from before the reset.
	EXPECT_EQ(player.Read("TowerNewSeasonPopup/kScoreLabel"), Text("Option_TowerDesc", 23));
	player.PressBack();
	player.WaitUntilGone<UITowerNewSeasonPopup>();
	// The rewards shown have to leave the list, or the next popup that empties it would show them
	// again.
	EXPECT_TRUE(info.RewardList.empty());

	server.Answer(StageC2S::ReqGetTowerRankingList,
		"{'ranking_': {'updateTM_': 5, 'infos_': [{'user_': {'nick_': {'str_': 'Kestrel'}}}]}}");
	player.Tap("RankingBtn");
	player.WaitFor<UITowerRankingPopup>();
	EXPECT_TRUE(player.SeesText("Kestrel"));
	player.PressBack();
	player.Tap("TowerPopup/RewardBtn");
	player.WaitFor<UITowerRewardPopup>();
}

TEST(Tower, IsClimbedWithoutAServerAndPaysWhenTheMonthIsOver)
{
	// Seven days later the clock stands at 3 April, which is how the sleep below gets past the end
	// of the month.
	Player player({ .account = Account::Seasoned(), .scene = "Lobby", .now = DateTime(2027, 3, 27, 12) });
	GameInfo& info = player.Info();
	Train(info);
	player.Tap("BattleBtn");
	player.TapText(Text("QUEST_ARENA_TOWER"));
	player.Tap("TowerPopup/ReadyBtn");
	player.Tap("kAutoSetBtn");
	// Starts on the preparation and returns to it after every floor but the last, where the loop
	// ends on the result. A wrong floor stops the test, since the taps that follow depend on it.
	for (const std::string_view floor : { "01F", "02F", "03F", "04F" })
	{
		player.Tap("TowerStartBtn");
		WaitForTheResult(player);
		player.Wait(10);
		ASSERT_EQ(player.Read("kTowerFloorLabel"), floor) << "also on Auto, no floor follows by itself";
		EXPECT_TRUE(player.Sees("kRewardRoot"));
		if (floor != "04F")
			player.Tap("kTowerReplayBtn"); // to the next one's preparation
	}
	player.Tap("TowerExitBtn");

	player.Tap("RankingBtn"); // where he stands among others, with his battle
	player.Tap("TowerRankingPopup/kViewObj");
	WaitForTheResult(player);
	EXPECT_EQ(player.Read("kTowerFloorLabel"), "04F");
	player.Tap("TowerExitBtn");
	player.WaitFor<UITowerPopup>();
	EXPECT_TRUE(player.SeesText(Text("Tower_MyFloor", 4)));
	player.PressBack();
	player.WaitFor("BattleModePopup"); // as he came

	player.Sleep(TimeSpan::FromDays(7));
	player.Restart();
	DismissPopups(player);
	EXPECT_TRUE(IsShowTowerNotice(player.Info()));
	player.Tap("BattleBtn");
	player.WaitFor("BattleModePopup");
	player.Wait(0.5f);
	player.TakePicture("tower-notice");
	player.TapText(Text("QUEST_ARENA_TOWER"));
	player.WaitFor<UITowerNewSeasonPopup>();
	player.TakePicture("tower-season");
	player.Tap("TowerNewSeasonPopup/RewardBtn");
	player.WaitUntilGone<UITowerNewSeasonPopup>();
	EXPECT_TRUE(player.SeesText(Text("Tower_MyFloor", 2))) << "half of the last climb";
	EXPECT_FALSE(IsShowTowerNotice(player.Info()));
	// The notice has a second reason: a season that ends in two days without a single floor
	// climbed. The sleep is worked out from the season's end so that it lands on that moment, and
	// one floor is enough to silence the notice.
	player.Info().TowerData->Floor = 0;
	player.Sleep(player.Info().ServerData.TowerSeasonEndTime.AddDays(-2) - GetCurrentServerTime(player.Info()));
	EXPECT_TRUE(IsShowTowerNotice(player.Info())) << "a season almost missed";
	player.Info().TowerData->Floor = 1;
	EXPECT_FALSE(IsShowTowerNotice(player.Info()));
}

TEST(Tower, AFloorsRuleOpensAboveItsPreparation)
{
	// Three floors won lead to the fourth, where the preparation stays on top; four lead to the
	// fifth, whose rule opens over it.
	for (const int won : { 3, 4 }) // the fifth is the first that has one
	{
		Player player({ .account = Account::Seasoned(), .scene = "Lobby" });
		OpenTowerSeason(player.Info(), won);
		player.Tap("BattleBtn");
		player.TapText(Text("QUEST_ARENA_TOWER"));
		player.Tap("TowerPopup/ReadyBtn");
		player.WaitFor<UIBattleDetailPopup>();
		player.Settle();
		EXPECT_EQ(player.TopScreen(), won == 4 ? eScreen::TowerBattleInfoPopup : eScreen::BattleDetailPopup);
	}
}

TEST_F(Online, TheRogueliteIsToCome)
{
	player.Tap("BattleBtn");
	player.TapText(Text("Roguelite_Title"));
	player.WaitForText(Text("ReadyMsg"));
	player.Tap("PreviewBtn");
	player.WaitForText(Text("Roguelite_NoRun"));
	player.Tap("SelectBtn");
	player.WaitForText(Text("Roguelite_NoCards"));
}

TEST_F(Online, TheRogueliteOffersTheServersCards)
{
	// A run that waits for a choice between three cards. Without this answer, as in the test
	// above, the screen reports that there is no run.
	server.Answer(StageC2S::ReqGetRogueliteUserInfo, "{'info_': {'progression_': {'selections_': [1, 2, 3]}}}");
	player.Tap("BattleBtn");
	player.Tap("PreviewBtn");
	player.Tap("kResetBtn");
	player.Tap("kLossBtn");
	player.Tap("SelectBtn");
	player.WaitFor<UIRogueliteSelectCardPopup>();
	player.TakePicture("roguelite-cards");
	player.TapText(Text("Roguelite_Card_2"));
	player.WaitUntilGone<UIRogueliteSelectCardPopup>();
	EXPECT_EQ(server.CountOf(StageC2S::ReqRogueliteReset), 1);
	// What is sent is the number of the chosen card and nothing else.
	EXPECT_EQ(server.received.back().arguments, "2");
}
