/*
 * Plays battles through the game's own screens and checks what comes after them: the result
 * screen, instant clears and runs of repeated battles. A test sets up a TeamPlayer with an
 * account, brings up a stage with Prepare or Open, starts it by taps and then compares labels,
 * tickets and lists. Decide settles a battle and hands back its result screen, while WinLoseCheck
 * is called directly where the moments between battle and result matter. No player is shared
 * between tests, but loops inside a test may carry on with the same one, so their order counts. A
 * few tests skip the screens and call the rules directly.
 */
#include "game/base/Formats.h"
#include "game/requests/SchoolRequests.h"
#include "game/requests/StageRequests.h"
#include "game/rules/Decks.h"
#include "game/rules/Goods.h"
#include "game/rules/Growth.h"
#include "game/rules/Levels.h"
#include "game/rules/RepeatRules.h"
#include "game/rules/StageEnemies.h"
#include "game/rules/Stages.h"
#include "game/state/ItemData.h"
#include "game/state/ProgressData.h"
#include "game/state/ReplayData.h"
#include "game/state/ServerTime.h"
#include "game/ui/autobattle/UIAutoBattleDetailPopup.h"
#include "game/ui/autobattle/UIAutoBattleResultPopup.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/lobby/charge/UIAPChargePopup.h"
#include "game/ui/lobby/main/UIMainPopup.h"
#include "game/ui/lobby/profile/UIUserRankUpPopup.h"
#include "game/ui/result/UIBattleSkipResultPopup.h"
#include "game/ui/result/UIGuideStageFailedPopup.h"
#include "tests/support/game/Inspection.h"
#include "tests/support/game/TeamPlayer.h"

#include <gtest/gtest.h>

using enum eTICKETTYPE;

// One battle of kOpenLesson costs 7 energy, which is behind the sums of 14 further down. Counting
// from kOpenLesson up to but not including kLastLesson gives the five lessons 103001 to 103005.
static constexpr int kLesson = 101001, kOpenLesson = 103001, kLastLesson = 103006, kSnack = 120001;

// The finished lesson is fought at double, so its figures count twice: 2 x 7 = 14 energy, both as
// spent and as the price of a replay. The multiple doesn't carry over to the next lesson, whose
// button shows the single price of 7.
TEST(Result, ATapSkipsToTheFinalValuesAndNextBeginsTheNextLesson)
{
	constexpr int kDone = 103001, kNext = 103002;
	TeamPlayer player(
		{ .account = Account::Seasoned().With([](GameInfo& info) { info.StageClearList.Add(StageClearData(info, kDone, 3)); }) });
	const int64_t ap = player.Tickets(AP);
	player.Prepare(kDone);
	player.Tap("kAutoSetBtn");
	player.Tap("kMultiplePlusBtn");
	player.Tap("kStageStartBtn");
	const UIBattleResultPopup& result = player.Decide(true);
	// This tap cuts the counting short. After it the wait must stay brief: it shows that the
	// values are final at once, while the buttons still refuse a tap that was meant for the
	// skipping.
	player.Tap("kBlockBtn");
	player.Wait(0.1f);
	EXPECT_TRUE(result.IsResultFinished());
	EXPECT_FALSE(player.CanTap("kNextBtn")) << "one tap too many begins the next battle";
	EXPECT_EQ(player.Read("kUserGetExpLabel"), "+112");
	EXPECT_TRUE(player.Info().RewardList.empty());
	EXPECT_EQ(player.Tickets(AP), ap - 14);
	EXPECT_EQ(player.Read("kReplayTicketUnit"), "14");
	EXPECT_EQ(player.Read("kNextTicketUnit"), "7") << "a lesson that was never won is played once";

	// A reference into the account's own tickets, so that the balance can be lowered and put back
	// without leaving the result screen.
	int64_t& energy = player.Info().UserData.Ticket.at(static_cast<size_t>(AP));
	// Six is one less than the 7 that the next lesson costs. The first tap on the button therefore
	// has to offer a recharge instead of a battle, and the same button must still work once the
	// old balance is back.
	const int64_t held = std::exchange(energy, 6);
	player.Tap("kNextBtn");
	player.WaitFor<UIAPChargePopup>();
	player.PressBack();
	player.WaitUntilGone<UIAPChargePopup>();
	energy = held;
	player.Tap("kNextBtn");
	player.Tap("StoryPopup/SkipBtn");
	player.WaitForBattle();
	EXPECT_EQ(BattleManager::Find()->Stage()->ID, kNext);
}

// The team is one unit at grade and level 1, so a warning about a weak or incomplete team would
// stop the way to the next battle, and WaitForBattle would not be reached. The challenge cases
// also show that the chosen handicaps go along, both to the next stage and to a repeat of the same
// one.
TEST(Result, NextAndAgainBeginAtOnceWithAnyTeam)
{
	constexpr int kStoreroom = 201002, kChallenge = 701001;
	const struct
	{
		int stage;
		std::vector<int> handicaps;
		const char* button;
		int following;
	} cases[] = { { kStoreroom, {}, "kNextBtn", 201003 }, { kChallenge, { 1, 2, 3 }, "kNextBtn", 701002 },
		{ kChallenge, { 1, 2, 3 }, "kReplayBtn", kChallenge } };
	for (const auto& each : cases)
	{
		SCOPED_TRACE(each.following);
		TeamPlayer player({ .account = Account::Seasoned().With([](GameInfo& info) {
			for (const int stage : { 201003, 701001, 701002 })
				info.StageClearList.Add(StageClearData(info, stage, 3));
			for (UnitData& unit : info.UnitList.Mutable())
				unit.Grade = unit.Level = 1;
		}) });
		// Opens the setup screen with the handicaps already chosen, instead of tapping them one by
		// one. They have to arrive unchanged in BattleOrder after the second start.
		player.Open<UIBattleDetailPopup>([&](auto& screen) { screen.SetStageData(each.stage, each.handicaps); });
		player.Tap(player.Row("kUnitFList", 0));
		player.Tap("kStageStartBtn");
		player.Decide(true);
		player.Tap(each.button);
		player.WaitForBattle();
		EXPECT_EQ(BattleManager::Find()->Stage()->ID, each.following);
		EXPECT_EQ(player.Info().BattleOrder.SelectChallengeMissionList, each.handicaps);
	}
}

// Follows the result screen while its rows are still coming in. The gold and reward rows must be
// absent when the experience row appears and present when the screen is finished, so a row isn't
// shown before it has something to say.
TEST(Result, TheVerdictStandsThereOnceAndNoRowIsEmpty)
{
	TeamPlayer player;
	player.Prepare(102006);
	player.Tap("kAutoSetBtn");
	player.Tap("kStageStartBtn");
	player.WaitForBattle();
	player.WaitUntil([] { return BattleManager::Find()->CurrentUnit() != nullptr; }, "the first turn");
	// Ends the battle as won without going through Decide, because the early state of the result
	// screen is what this test looks at. A unit must have its turn first, which shows that the
	// battle is under way.
	BattleManager::Find()->WinLoseCheck(true);
	player.WaitUntil([&] { return player.Sees("BattleResultPopup/kUserExpRoot"); }, "the first rows");
	EXPECT_FALSE(player.Sees("DravixPlayPopup/kWinAnim"));
	EXPECT_FALSE(player.Sees("kGoldObjRoot/kLateObjList") || player.Sees("kRewardRoot/kLateObjList"));
	player.WaitUntil([&] { return player.Screen<UIBattleResultPopup>()->IsResultFinished(); }, "the last row");
	EXPECT_TRUE(player.Sees("kGoldObjRoot/kLateObjList") && player.Sees("kRewardRoot/kLateObjList"));
}

TEST(Result, WhatOnlyAFirstVictoryBringsIsMarkedAndStandsApart)
{
	using enum eREWARDTYPE;
	constexpr int kNotes = 101001;
	TeamPlayer player({ .account = Account().Level(20).Unit(2) });
	const RandomRow notes{ .ProductType = ITEM, .ProductIndex = kNotes, .ProductValue = 10 };
	const std::vector<const RandomRow*> once{ &notes };
	// A reward moves to the front if type, index and amount match an entry of the first-victory
	// list. The 10 notes match and come first, while the 2 notes stay behind the snack because
	// their amount differs. The 460 goods get no icon at all, so three icons are left and one of
	// them counts as first victory.
	const std::vector<RewardData> granted{ { GOODS, 0, 460 }, { ITEM, kSnack, 1 }, { ITEM, kNotes, 10 }, { ITEM, kNotes, 2 } };
	const BattleRewards rewards = SortBattleRewards(granted, once);
	EXPECT_EQ(rewards.firstVictory, 1);
	EXPECT_EQ(rewards.icons, (std::vector<RewardData>{ { ITEM, kNotes, 10 }, { ITEM, kSnack, 1 }, { ITEM, kNotes, 2 } }));

	// The order true, then false matters: the second pass taps the replay button on the result
	// screen that the first pass has left open. By then the lesson is won, so the mark must be
	// gone.
	for (const bool isFirst : { true, false })
	{
		if (isFirst)
		{
			player.Prepare(kLesson);
			player.Tap(player.Row("kUnitFList", 0));
			player.Tap("kStageStartBtn");
			player.Tap("StoryPopup/SkipBtn");
			player.Tap("StorySkipPopup/ConfirmBtn");
		}
		else
			player.Tap("kReplayBtn");
		const UIBattleResultPopup& result = player.Decide(true);
		player.WaitUntil([&] { return result.IsResultFinished(); }, "the last row");
		player.TakePicture(isFirst ? "result-first-victory" : "result-second-victory");
		EXPECT_EQ(player.Sees("kRewardItemList/kFirstObj"), isFirst);
	}
}

/// Nobody else could have come along.
static Account WithOnly(int unit, int level = 1)
{
	// The list is emptied before the unit is put in; the other way round the wanted unit would be
	// thrown out as well.
	return Account().ClearedChapters(2).With([](GameInfo& info) { info.UnitList.clear(); }).Unit(unit, level);
}

// A defeat is gone through twice on the same player, the second time in the battle that the replay
// button has started. Energy is compared with the balance from before the first battle, so a
// charge in either round would show.
TEST(Result, EveryDefeatOpensTheGuideAndCostsNothing)
{
	TeamPlayer player({ .account = WithOnly(2) });
	const int64_t ap = player.Tickets(AP);
	player.Prepare(kLastLesson);
	player.Tap(player.Row("kUnitFList", 0));
	player.Tap("kStageStartBtn");
	for (const bool isAgain : { false, true })
	{
		SCOPED_TRACE(isAgain);
		player.Decide(false);
		player.WaitFor<UIGuideStageFailedPopup>();
		player.TakePicture("result-advice");
		EXPECT_TRUE(player.SeesText(Text("Guide_1_2_1_Desc")));
		player.Tap("GuideStageFailedPopup/kNextBtn");
		EXPECT_EQ(player.Read("kPageLabel"), "2 / 3");
		// The guide is closed from its second page of three, so it doesn't have to be read to the
		// end.
		player.Tap("GuideStageFailedPopup/OkBtn");
		player.WaitUntilGone<UIGuideStageFailedPopup>();
		player.TakePicture("result-defeat");
		EXPECT_EQ(Inspect(player.Screen<UIBattleResultPopup>()->Owner()), kNoFlaws);
		// The guide has a kNextBtn of its own, so this is checked after the guide is gone. What
		// must be missing here is the result's way to the next lesson.
		EXPECT_FALSE(player.Sees("kNextBtn"));
		EXPECT_EQ(player.Tickets(AP), ap);
		player.Tap("kReplayBtn");
		player.WaitForBattle();
		EXPECT_EQ(BattleManager::Find()->Stage()->ID, kLastLesson);
	}
}

// The key is pressed at two moments. While the values are still counting it must not skip them as
// a tap on the screen does, and once the buttons can be tapped it must not leave the screen.
TEST(Result, TheBackKeyDoesNothing)
{
	TeamPlayer player;
	player.Prepare(kLesson);
	player.Tap("kAutoSetBtn");
	player.Tap("kStageStartBtn");
	const UIBattleResultPopup& result = player.Decide(true);
	player.PressBack();
	player.Wait(0.1f);
	EXPECT_FALSE(result.IsResultFinished());
	player.WaitUntil([&] { return player.CanTap("BattleResultPopup/LobbyBtn"); }, "the buttons");
	player.PressBack();
	player.Wait(1);
	EXPECT_EQ(player.TopScreen(), eScreen::BattleResultPopup);
}

// The battle runs to its own end here, since the damage shown has to equal the total that the
// battle model has added up. Starting goes through the button without a cost, and so does the
// repeat. No advice for defeats may appear.
TEST(Result, OfTacticsShowsDamageAndRankAndStartsAgainForFree)
{
	TeamPlayer player;
	player.Prepare(player.Info().ServerData.TacticsAnalysisStageTableID);
	player.Tap("kAutoSetBtn");
	player.Tap("kNoCostStartBtn");
	player.WaitForResult();
	player.WaitFor("kReplayBtn_Noitem");
	player.TakePicture("result-tactics");
	EXPECT_EQ(player.Read("kBossTotalDmgLabel"), ToCount(BattleManager::Find()->Model().Field().RaidTotalDamage));
	EXPECT_EQ(player.Screen<UIGuideStageFailedPopup>(), nullptr);
	player.Tap("kReplayBtn_Noitem");
	player.WaitForBattle();
}

TEST(Result, OfARaidShowsTheDamageAndStartsAgain)
{
	TeamPlayer player;
	GameInfo& info = player.Info();
	// A raid needs a school, an end that still lies ahead and tickets, so these lines provide them
	// before the stage is prepared. The end is a day away and is moved by hand later.
	Send_ReqSchoolCreate({}, "Bell", "BL", eLANGUAGE::ENG, {}, 0, "", "");
	info.ServerData.SchoolRaidEndTime = GetCurrentServerTime(info).AddDays(1);
	info.UserData.Ticket.at(static_cast<size_t>(eTICKETTYPE::SCHOOL_RAID)) = 3;
	player.Prepare(900001);
	player.Tap("kAutoSetBtn");
	player.Tap("kStageStartBtn");
	// A raid that ends as lost still shows its damage and offers another try, and it doesn't bring
	// up the guide that follows other defeats.
	player.Decide(false);
	player.WaitFor("kReplayBtn");
	player.TakePicture("result-raid");
	EXPECT_EQ(player.Read("kBossTotalDmgTitle"), Text("Hud_TotalDamage"));
	EXPECT_EQ(player.Read("kBossTotalDmgLabel"), ToCount(BattleManager::Find()->Model().Field().RaidTotalDamage));
	EXPECT_EQ(player.Screen<UIGuideStageFailedPopup>(), nullptr);
	player.Tap("kReplayBtn");
	player.WaitForBattle();
	// The second battle must have done real damage before the raid closes. Otherwise the late
	// title could be mistaken for the answer to an empty score.
	player.WaitUntil([] { return BattleManager::Find()->Model().Field().RaidTotalDamage > 1000; }, "some damage");
	// Moves the end of the raid to this very moment, in the middle of the battle. The second of
	// waiting lets the clock pass it, so the result arrives too late and a further start is
	// refused with a message.
	info.ServerData.SchoolRaidEndTime = GetCurrentServerTime(info);
	player.Wait(1);
	player.Decide(false);
	player.WaitFor("kReplayBtn");
	player.TakePicture("result-raid-late");
	EXPECT_EQ(player.Read("kBossTotalDmgTitle"), Text("Result_TooLate"));
	player.Tap("kReplayBtn");
	player.WaitForText(Text("Msg_ER_LimitDayOfWeek"));
}

// With every step chosen the gold bonus is 180 + 20 = 200 percent. The victory also has to make
// the stage fit for an instant clear, which IsStageSkip reports from the saved clear data rather
// than from the screen.
TEST(Challenge, AllStepsPayTheirBonusAndOpenTheInstantClear)
{
	TeamPlayer player;
	const StageRow& stage = *player.Info().GameTable->FindStage(701001);
	player.Prepare(stage.ID);
	player.Tap("kAutoSetBtn");
	player.Tap("RewardTab");
	player.Tap("kChallengeUnit/kEmblemUnitList");
	player.Tap("AllBtn");
	player.Tap("SaveBtn");
	player.Tap("kStageStartBtn");
	player.Decide(true);
	player.WaitFor("kReplayBtn");
	player.TakePicture("result-challenge");
	EXPECT_TRUE(IsStageSkip(player.Info(), stage));
	EXPECT_EQ(player.Read("kGoldBonusLabel"), "+200.0%") << "180 for the steps, and 20 for the campaign";
	EXPECT_EQ(player.Read("kGoldLabel"), "+4,500");
	const ExpData& gain = player.Info().BattleResultData.UnitExpDataList.at(0);
	EXPECT_EQ(gain.AfterExp - gain.BeforeExp, 450);
}

// Chapter 1 alone is not enough for 601001 to have a successor. Adding a clear of 102006, with a
// single star, makes FindNextStage return the row of 602001.
TEST(Challenge, TheNextIsOfferedOnceItsChapterIsCleared)
{
	TeamPlayer player({ .account = Account().ClearedChapters(1) });
	GameInfo& info = player.Info();
	const StageRow& first = *info.GameTable->FindStage(601001);
	EXPECT_EQ(FindNextStage(info, first), nullptr);
	info.StageClearList.Add(StageClearData(info, 102006, 1));
	EXPECT_EQ(FindNextStage(info, first), info.GameTable->FindStage(602001));
}

// Unit 1 attacks for 12 + 3 = 15: 12.9 loses its fraction, the negative amount counts as nothing
// and reflected damage is included. Its recovery of 40 comes from the resurrection. Unit 2 heals
// 80 - 50 = 30, the health really gained and not the 99 of the action, and its second heal on 80
// adds nothing. Shield damage and protection count as defence, 7 and 6.
TEST(Statistics, CountDamageAndHealingButNotWhatEndsARound)
{
	using enum eBattleActionType;
	const auto action = [](int64_t from, int64_t to, eBattleActionType type, int before, int after, float amount) {
		return QuestUnitActionData(0, 0, from, to, eBOCheckTimingType::None, type, before, after, amount);
	};
	BattleActionData step;
	auto& actions = step.ActionList.emplace_back().QuestUnitActionList;
	actions = { action(1, 9, Damage, 0, 0, 12.9f), action(2, 9, CriticalDamage, 0, 0, 30), action(1, 9, Damage, 0, 0, -5),
		action(9, 2, ShieldDamage, 0, 0, 7), action(2, 1, Recovery, 50, 80, 99), action(2, 1, Recovery, 80, 80, 99),
		action(1, 2, Resurrection, 40, 0, 0), action(9, 1, AllyProtected, 0, 0, 6), action(1, 9, ReflectDamage, 0, 0, 3),
		action(1, 9, Damage, 0, 0, 1000) };
	// The last action, with its amount of 1000, ends the round and must be left out of the sums.
	// The flag has to be set before the recording is built, because make_shared copies the step.
	actions.back().BattleEndFlag = eBattleEndFlag::NextRound;
	ReplayData recording;
	recording.listBattleActionData = { std::make_shared<const BattleActionData>(step) };
	std::vector<BattleResultStats> team = { { .UnitUID = 1 }, { .UnitUID = 2 } };
	SumResultStats(team, recording);
	EXPECT_EQ(std::tuple(team[0].Attack, team[0].Defence, team[0].Recovery), std::tuple(15, 6, 40));
	EXPECT_EQ(std::tuple(team[1].Attack, team[1].Defence, team[1].Recovery), std::tuple(30, 7, 30));
	// The totals are those of the whole team and stand in a member's own entry: 15 + 30 = 45, 6 +
	// 7 = 13 and 40 + 30 = 70.
	EXPECT_EQ(std::tuple(team[0].TotalAttack, team[0].TotalDefence, team[0].TotalRecovery), std::tuple(45, 13, 70));
}

// Two taps raise the multiple from 1 to 3, where the button stops working. Three times 5 energy
// gives the 15 shown, and the same 15 must appear as spent afterwards. The rank-up window comes
// when the clear's result is closed, and what the new rank opens is queued in ContentsOpenList.
TEST(InstantClear, ChargesTheChosenMultipleAndCelebratesARankUp)
{
	TeamPlayer player({ .account = Account().ClearedChapters(1) });
	GameInfo& info = player.Info();
	const int64_t slips = player.Tickets(AUTO_BATTLE);
	player.Prepare(kLesson);
	player.Tap("kAutoSetBtn");
	player.Tap("kMultiplePlusBtn");
	player.Tap("kMultiplePlusBtn");
	EXPECT_FALSE(player.CanTap("kMultiplePlusBtn"));
	EXPECT_EQ(player.Read("kTotalCostGoodsUnit"), "15");
	EXPECT_EQ(player.Read("kAutoBattleLabel"), Text("AUTO_BATTLE_COUNT", slips));
	player.Tap("kAutoBattleBtn");
	player.Tap("kYesBtn");
	player.WaitFor<UIBattleSkipResultPopup>();
	player.Wait(1);
	EXPECT_EQ(player.Read("kUserGetExpLabel"), "+120");
	EXPECT_LT(player.Tickets(AUTO_BATTLE), slips);
	EXPECT_EQ(info.AutoBattleData.TotalSpendTicket, 15);
	player.Tap("BattleSkipResultPopup/Shade");
	player.WaitFor<UIUserRankUpPopup>();
	EXPECT_EQ(info.ContentsOpenList.size(), 1u);
}

// One slip pays for a single clear, so the game asks, and answering no leads to the setup of a
// run. At double one slip is too few: the button changes its name and opens the setup without
// asking. The battles then count as 2 and the slip is still there.
TEST(InstantClear, IsBoughtWithSlipsOrElseTheBattlesAreFought)
{
	TeamPlayer player({ .account = Account::Seasoned().ClearedChapters(1).Tickets(AUTO_BATTLE, 1) });
	player.Prepare(kLesson);
	player.Tap("kAutoSetBtn");
	player.Tap("kAutoBattleBtn");
	player.Tap("MessagePopup/kNoBtn"); // rather the battles
	player.WaitFor<UIAutoBattleDetailPopup>();
	player.PressBack();
	player.Tap("kMultiplePlusBtn");
	EXPECT_EQ(player.Read("kAutoBattleLabel"), Text("AUTO_BATTLE_NAME"));
	player.Tap("kAutoBattleBtn");
	player.Tap("AutoBattleDetailPopup/StartBtn");
	player.WaitForResult();
	player.WaitFor<UIAutoBattleResultPopup>();
	EXPECT_EQ(player.Info().AutoBattleData.CurrentCount, 2);
	EXPECT_EQ(player.Tickets(AUTO_BATTLE), 1);
}

// Repeated battles --------------------------------------------------------------------------------------------------------

/// Up to the setup screen, for a lesson that has not all its stars.
static void SetUpRun(TeamPlayer& player, int battles)
{
	player.Prepare(kOpenLesson);
	player.Tap("kAutoSetBtn");
	player.Tap("kAutoBattleBtn");
	// The setup starts at one battle, so a run of three takes two taps.
	for (int more = 1; more < battles; more++)
		player.Tap("kAutoBattlePlusBtn");
}

// One battle counts for 3 here, and results stay between one battle and the limit. From 3 one step
// leads to 6, ten steps would give 33 and stop at 9, and ten steps back from 9 stop at 3. A count
// of 30 is cut to 9 even without a step, and a limit of 0 still leaves one battle.
TEST(Run, CountsInWholeBattles)
{
	const struct
	{
		int count, steps, limit, expected;
	} cases[] = { { 3, 1, 9, 6 }, { 9, 1, 9, 9 }, { 3, 10, 9, 9 }, { 9, -10, 9, 3 }, { 30, 0, 9, 9 }, { 3, 1, 0, 3 } };
	for (const auto& c : cases)
		EXPECT_EQ(StepRunCount(c.count, c.steps, 3, c.limit), c.expected) << c.count << " " << c.steps;
}

TEST(Run, LastsAsLongAsItsSlips)
{
	TeamPlayer player({ .account = Account::Seasoned().Tickets(AUTO_BATTLE, 4) });
	SetUpRun(player, 1);
	// The toggle is tapped after each reading, so the rounds go with slips, without, and with them
	// again. Four slips allow 4 battles; without them the maximum is 1,000.
	for (const char* most : { "4", "1,000", "4" })
	{
		player.Tap("AutoBattleDetailPopup/MaxBtn");
		EXPECT_EQ(player.Read("kAutoBattleCountLabel"), most);
		player.Tap("kTicketUseToggle");
	}
}

TEST(Run, PlaysItselfToItsCountAndSumsUp)
{
	TeamPlayer player({ .account = Account::Seasoned().With([](GameInfo& info) {
		for (UnitData& unit : info.UnitList.Mutable())
		{
			// Strong units let the team win by itself, since nothing settles these battles from
			// outside. Exp is set along with the level, so that the two agree when new experience
			// is added.
			unit.Grade = 6;
			unit.Level = 50;
			unit.Exp = GetExpFromLevel(info, info.GameConfig.UnitLevelUpIDByGrade[6], 50);
		}
	}) });
	const int64_t ap = player.Tickets(AP);
	SetUpRun(player, 2);
	player.Tap("AutoBattleDetailPopup/StartBtn");
	player.WaitForResult();
	player.WaitFor("kAutoBattleCountDownLabel");
	player.TakePicture("result-run");
	player.WaitForResult();
	player.WaitFor<UIAutoBattleResultPopup>();
	player.TakePicture("result-run-summary");
	EXPECT_EQ(player.Read("kCountLabel"), Text("DailyQuest_ClearCnt", 2));
	EXPECT_EQ(player.Read("kAPGoodsUnit"), "14");
	EXPECT_EQ(player.Tickets(AP), ap - 14);
	// The parts of one battle are 1260, a quarter of it, 315, and a fifth of it, 252. Both shares
	// are taken from the base and not from each other, which makes 1827 a battle and 3654 for the
	// run.
	EXPECT_EQ(player.Info().AutoBattleData.TotalGold, 2 * (1260 + 315 + 252)) << "Tickets add a quarter, the campaign a fifth.";
	player.Tap("AutoBattleResultPopup/OkBtn");
	player.WaitFor<UIMainPopup>();
	EXPECT_FALSE(player.Info().AutoBattleData.RunAutoBattle);
}

TEST(Run, WaitsForNoTapInAClosingStory)
{
	TeamPlayer player({ .account = Account::Seasoned().With([](GameInfo& info) {
		// Clears the lessons before the last one and leaves the last itself unwon, so that its
		// closing story is still to come.
		for (int stage = kOpenLesson; stage < kLastLesson; stage++)
			info.StageClearList.Add(StageClearData(info, stage, 3));
	}) });
	player.Prepare(kLastLesson);
	player.Tap("kAutoSetBtn");
	player.Tap("kAutoBattleBtn");
	player.Tap("kAutoBattlePlusBtn");
	player.Tap("AutoBattleDetailPopup/StartBtn");
	player.WaitForBattle();
	player.WaitUntil([] { return BattleManager::Find()->CurrentUnit() != nullptr; }, "the first turn");
	BattleManager::Find()->WinLoseCheck(true);
	player.WaitFor("StoryPopup");
	// Nobody taps the story away, so it has to play to its end by itself, and the waiting limit is
	// raised to allow for that. Decide afterwards needs a second battle, which proves that the run
	// went on.
	player.patience = 600;
	player.WaitFor<UIBattleResultPopup>();
	player.Decide(true);
}

// With 1 energy left, a lesson for 7 can't be paid. Without permission the run stops after the
// first victory for want of energy. With it one snack is eaten and a second battle begins, which
// is lost and stops the run for that reason. The count is 1 either way, because the lost battle
// isn't counted.
TEST(Run, EatsASnackOnlyIfAllowedAndSaysWhyItStops)
{
	for (const bool mayEat : { false, true })
	{
		TeamPlayer player;
		GameInfo& info = player.Info();
		const int64_t snacks = GetHaveCount(info, eREWARDTYPE::ITEM, kSnack);
		SetUpRun(player, 3);
		if (mayEat)
			player.Tap("APBtn");
		player.Tap("AutoBattleDetailPopup/StartBtn");
		player.WaitForBattle();
		info.UserData.Ticket.at(static_cast<size_t>(AP)) = 1; // the rest was spent on another device
		player.Decide(true);
		if (mayEat)
			player.Decide(false);
		player.WaitForText(GetStopMessage(info, mayEat ? eCanStartBattle::Fail_StageFail : eCanStartBattle::Fail_NeedTicket));
		player.Tap("MessagePopup/kOkBtn");
		player.WaitFor<UIAutoBattleResultPopup>();
		EXPECT_EQ(GetHaveCount(info, eREWARDTYPE::ITEM, kSnack), snacks - (mayEat ? 1 : 0));
		EXPECT_EQ(info.AutoBattleData.APItemCount, mayEat ? 1 : 0);
		EXPECT_EQ(info.AutoBattleData.CurrentCount, 1);
	}
}

TEST(Run, GoesOnWhenMidnightHasTakenTheBonus)
{
	TeamPlayer player({ .account = Account::Seasoned(), .now = DateTime(2026, 3, 6, 23, 40) }); // a Friday
	player.Prepare(201001);
	player.Tap("kAutoSetBtn");
	player.Tap("kAutoBattleBtn");
	player.Tap("kAutoBattlePlusBtn");
	player.Tap("AutoBattleDetailPopup/StartBtn");
	player.WaitForBattle();
	// From 23:40 half an hour leads to 00:10 on Saturday, so the battle begins on one day and ends
	// on the next. Its result keeps the bonus of Friday, and the second battle must still start
	// without it.
	player.Sleep(TimeSpan::FromMinutes(30));
	player.Decide(true);
	EXPECT_EQ(player.Read("kGoldBonusLabel"), "+95.0%") << "of the day when it began";
	player.Decide(true);
	player.WaitFor<UIAutoBattleResultPopup>();
}

TEST(Run, AWaitingUnitStepsInAndTheButtonEndsTheCountDown)
{
	TeamPlayer player;
	GameInfo& info = player.Info();
	SetUpRun(player, 3);
	const int64_t leaderUid = player.Screen<UIBattleDetailPopup>()->Plan().UnitAt(info, 0)->UnitUID;
	const std::shared_ptr<UnitData> leader = info.UnitList.Find(leaderUid);
	const auto grade = static_cast<size_t>(leader->Grade);
	// Puts the leader one point of experience below its highest level. The first victory then
	// lifts it to the limit, which is when the waiting unit is to take its place.
	leader->Level = info.GameConfig.UnitMaxLevelByGrade[grade] - 1;
	leader->Exp = GetExpFromLevel(info, info.GameConfig.UnitLevelUpIDByGrade[grade], leader->Level + 1) - 1;
	player.Tap(player.Row("AutoBattleDetailPopup/kUnitFList", 0));
	player.Tap("kAutoSetBtnObj");
	player.Tap("AutoBattleUnitSelectPopup/SaveBtn");
	EXPECT_NE(info.AutoBattleData.WaitUnitDataList[0], nullptr);
	player.Tap("AutoBattleDetailPopup/StartBtn");
	player.Decide(true);
	player.Decide(true);
	const DeckRef deck = info.GetDeckData(info.GameTable->FindStage(kOpenLesson)->DeckID);
	EXPECT_FALSE(deck->IsEquipUnitCheck(leader->UnitUID));
	// An empty place in a deck holds 0, so this checks that the leader was replaced and not just
	// taken out.
	EXPECT_FALSE(deck->IsEquipUnitCheck(0));

	player.WaitFor("kAutoBattleCountDownLabel");
	// Two of three battles are done. The button must end the run during the count-down, so after
	// the wait there is the summary and no third battle.
	player.Tap("kRepeatLoop/kAutoBattleBtn");
	player.Wait(6);
	EXPECT_NE(player.Screen<UIAutoBattleResultPopup>(), nullptr);
	EXPECT_EQ(player.Read("kMaxLevelUnitCount"), Text("AUTO_BATTLE_ResultMaxLvCnt", 1));
	player.Tap("AutoBattleResultPopup/OkBtn");
	player.WaitFor<UIMainPopup>();
	EXPECT_FALSE(deck->IsEquipUnitCheck(leader->UnitUID)) << "the team stays as the run has left it";
}

// Both values are set by hand as if a run and a notice were pending. Clearing the account must
// reset them, or they would reach whoever signs in next.
TEST(Run, EndsWithTheAccount)
{
	TeamPlayer player;
	GameInfo& info = player.Info();
	info.AutoBattleData.RunAutoBattle = true;
	info.ContentsOpenList.push_back(&info.GameClientTable->ContentOpenConds[0]);
	info.RemoveAccountData(false);
	info.ClearAccount();
	EXPECT_FALSE(info.AutoBattleData.RunAutoBattle);
	EXPECT_TRUE(info.ContentsOpenList.empty());
}

// A saved team is given back on entering the lobby, even though the server holds another one by
// then. After that the note is used up: the other team is sent again, and a restart must leave it
// in place.
TEST(Run, GivesATeamBackThatIsStillOwed)
{
	TeamPlayer player;
	const auto holds = [&player](const std::array<int64_t, 4>& team) {
		return player.Info().GetDeckData(player.Info().GameTable->FindStage(kLesson)->DeckID)->UnitUIDList == team;
	};
	DeckData deck = player.Prepare(kLesson).deck;
	const std::array<int64_t, 4> own = { player.Unit(7)->UnitUID, 0, player.Unit(3)->UnitUID, 0 };
	const std::array<int64_t, 4> others = { player.Unit(21)->UnitUID, 0, 0, 0 };
	deck.UnitUIDList = others;
	Send_ReqSetUnitDeck(deck);
	// The text starts with the deck's id, followed by its four places in order with 0 for an empty
	// one, which is the same arrangement as in own.
	FSaveData::Instance().Store().SetText("TeamBeforeRun", Format("{0} {1} 0 {2} 0 0 0", deck.DeckID, own[0], own[2]));
	player.OpenScene("Lobby");
	player.WaitUntil([&] { return holds(own); }, "the player's own team");

	Send_ReqSetUnitDeck(deck);
	player.Restart();
	player.OpenScene("Lobby");
	player.WaitFor<UIMainPopup>();
	EXPECT_TRUE(holds(others)) << "once is enough";
}

TEST(Run, AWaitingUnitThatWasUsedUpDoesNotStepIn)
{
	TeamPlayer player;
	GameInfo& info = player.Info();
	SetUpRun(player, 1);
	player.Tap(player.Row("AutoBattleDetailPopup/kUnitFList", 0));
	player.Tap("kAutoSetBtnObj");
	player.Tap("AutoBattleUnitSelectPopup/SaveBtn");
	player.Tap(player.Row("AutoBattleDetailPopup/kUnitFList", 0));
	// The chosen unit disappears from the account while the selection is open. Closing the window
	// without saving has to notice that and clear the waiting place, which would otherwise keep a
	// unit that no longer exists.
	info.UnitList.Remove(info.AutoBattleData.WaitUnitDataList[0]->UnitUID);
	player.Tap("AutoBattleUnitSelectPopup/CloseBtn");
	EXPECT_EQ(info.AutoBattleData.WaitUnitDataList[0], nullptr);
}

// The button in the battle lets the current battle finish, so one of three is counted and a
// message explains the end. Leaving through the pause menu breaks the battle off, and the summary
// appears with a count of 0.
TEST(Run, EndsFromTheBattleAfterItOrAtOnce)
{
	for (const bool isAtOnce : { false, true })
	{
		TeamPlayer player;
		SetUpRun(player, 3);
		player.Tap("AutoBattleDetailPopup/StartBtn");
		player.WaitUntil([] { return BattleManager::Find() && BattleManager::Find()->CurrentUnit(); }, "the first turn");
		player.Tap(isAtOnce ? "PauseBtn" : "kAutoStageBattleRoot");
		if (isAtOnce)
			player.Tap("LeaveBtn");
		player.Tap("MessagePopup/kYesBtn");
		if (!isAtOnce)
		{
			EXPECT_EQ(player.Read("kAutoStageBattleStateLabel"), Text("AUTO_BATTLE_Cnt_Stop", 1, 3));
			player.Decide(true);
			player.WaitForText(Text("AUTO_BATTLE_Msg_Stop"));
			player.Tap("MessagePopup/kOkBtn");
		}
		player.WaitFor<UIAutoBattleResultPopup>();
		EXPECT_EQ(player.Info().AutoBattleData.CurrentCount, isAtOnce ? 0 : 1);
		player.Tap("AutoBattleResultPopup/OkBtn");
		player.WaitFor<UIMainPopup>();
	}
}
