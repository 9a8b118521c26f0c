/*
 * Plays the offline game through the requests its client would send and checks what they leave in
 * the account. A test sends requests through Server(), changes the stock directly through Stock()
 * or Info(), and reads the outcome from Info(), where RewardList and PortalResultData hold what a
 * request has just given. Time moves by clock.Advance() and luck comes from the shared random, so
 * tests about chance repeat their draws or allow a margin. Restart() and ExpectSurvivesCrash()
 * show whether a change was saved; tests that write by hand mostly call SaveLocalData() or send a
 * request first. The last section walks the sample tables and checks that their rows agree with
 * one another and with the rules.
 */
#include "game/localserver/Market.h"
#include "game/localserver/Rows.h"
#include "game/rules/Achievements.h"
#include "game/rules/Arena.h"
#include "game/rules/ArenaScore.h"
#include "game/rules/DummyOpponent.h"
#include "game/rules/Goods.h"
#include "game/rules/Levels.h"
#include "game/rules/Places.h"
#include "game/rules/Portal.h"
#include "game/rules/StageDrops.h"
#include "game/rules/Store.h"
#include "game/rules/SummonRules.h"
#include "game/state/AchieveData.h"
#include "game/state/Cells.h"
#include "game/state/MailData.h"
#include "game/state/ProgressData.h"
#include "game/state/ReplayData.h"
#include "game/state/SchoolData.h"
#include "tests/support/model/OfflineTest.h"

#include <map>
#include <set>

using Offline = OfflineTest;
using Ids = std::vector<int>;

// The account ---------------------------------------------------------------------------------------------------------

TEST_F(Offline, ANewAccountHasItsGiftsAndLeavesOtherSettingsAlone)
{
	// A second game in its own folder is needed because the fixture's account is already logged
	// in, while this test must plant its leftovers before the first login.
	TempFolder other;
	OfflineGame fresh(other.Path(), clock, random);
	fresh.settings.SetValue(eSAVETYPE::User_AccountUUID, "77");
	fresh.info.ArtifactList.Add(); // left over from an online account
	ASSERT_EQ(fresh.server.Proc_Login(), 0);

	// Login clears the account's lists but must not rewrite settings that belong to something
	// else, so the UUID stays as it was.
	EXPECT_EQ(fresh.settings.GetValueToString(eSAVETYPE::User_AccountUUID), "77");
	EXPECT_TRUE(fresh.info.ArtifactList.empty());
	EXPECT_EQ(fresh.info.UserData.MaxUnitSlot, 100);
	EXPECT_EQ(fresh.info.UserData.MaxArtifactSlot, 200);
	// The tests below use units and letters by position, so a new account has to start with the
	// same gifts in the same order.
	EXPECT_EQ(fresh.info.UnitList[0]->UnitUID, 100000);
	ASSERT_EQ(fresh.info.MailList.size(), 3u);
	EXPECT_EQ(fresh.info.MailList[2]->MailUID, 400002u);
}

// One grant of experience crosses several levels at once. The energy must be the sum over the
// levels gained, 62 + 63 + 64 + 65 = 254, and not only the share of the level reached.
TEST_F(Offline, ALevelUpBringsEnergyAndTheGiftsOfEachLevel)
{
	constexpr int kDust = 109001, kExpOfFifthLevel = 316;
	// A lambda, so that the ticket count is read afresh after the experience is added.
	const auto energy = [this] { return Info().UserData.Ticket[static_cast<size_t>(eTICKETTYPE::AP)]; };
	const int64_t before = energy();
	Stock().AddUserExp(kExpOfFifthLevel);
	EXPECT_EQ(Info().UserData.Level, 5);
	EXPECT_EQ(energy(), before + 62 + 63 + 64 + 65) << "whether they come at once or one by one";
	EXPECT_EQ(GetHaveCount(Info(), eREWARDTYPE::ITEM, kDust), 20) << "for a first core, since the workshop has opened";
	EXPECT_TRUE(Info().RewardList.empty()) << "the level-up names them, not what gave the experience";
}

// The stored experience is too little for level 30 under the present table. Adding 10 must neither
// work the level out again from the total nor pay the energy of a level-up that did not happen.
TEST_F(Offline, NobodyLosesALevelWhenLevelsGrowDearer)
{
	Info().UserData.Level = 30;
	Info().UserData.Exp = 12'510; // which was enough once
	const int64_t energy = Tickets(eTICKETTYPE::AP);
	Stock().AddUserExp(10);
	EXPECT_EQ(Info().UserData.Level, 30);
	EXPECT_EQ(Tickets(eTICKETTYPE::AP), energy);
}

// Letters are written after the tutorial's summon, so they can avoid the pupils it gave. The picks
// hold 12, 15 and 2, which cuts the usual three letters down to two.
TEST_F(Offline, TheFirstLettersBringPupilsWhomTheSummonDidNot)
{
	constexpr int kMomo = 2, kHana = 12, kMika = 15; // which leaves only two who could write
	ASSERT_EQ(Server().Proc_Purchase(*FindTutorialGachaStore(Info()), 1, Ids{ kHana, kMika, kMika, kMomo }), 0);
	EXPECT_EQ(Info().MailList.size(), 2u);
	// Begins with the pupils owned after the purchase. An insert that fails below then means that
	// a letter brings somebody already owned, or that two letters bring the same pupil.
	std::set<int> pupils;
	for (const UnitRef& unit : Info().UnitList)
		pupils.insert(unit->TableID);
	for (const auto& letter : Info().MailList)
	{
		EXPECT_TRUE(pupils.insert(static_cast<int>(letter->ProductIndex)).second) << letter->ProductIndex;
		EXPECT_EQ(letter->MailTypeValue, 1000 + static_cast<int>(letter->ProductIndex)) << "his own line";
	}
}

// Draws the tutorial's summon 200 times, since one lucky draw would prove nothing. With at most
// two of a face, ten draws show at least five different pupils.
TEST_F(Offline, TheTutorialsTenPupilsAreNotThreeFaces)
{
	for (int i = 0; i < 200; i++)
	{
		StartTutorialGacha(Info());
		std::map<int, int> faces;
		for (const RewardData& drawn : GameInfo::Notes().PortalResultData.RewardList)
			EXPECT_LE(++faces[drawn.Index], 2) << drawn.Index;
	}
}

// Takes 60 new accounts through login, tutorial, letters and a first full summon. A newcomer
// counts as disappointed when no reward of that summon is marked bNew. As this is chance, the test
// sets a bound: 60 / 5 = 12, so up to 11 may be disappointed.
TEST_F(Offline, TheFirstPaidSummonNearlyAlwaysBringsSomebodyNew)
{
	constexpr int kNewcomers = 60, kGates[] = { 2, 4 };
	int disappointed = 0;
	for (int i = 0; i < kNewcomers; i++)
	{
		TempFolder folder;
		OfflineGame newcomer(folder.Path(), clock, random);
		GameInfo& info = newcomer.info;
		ASSERT_EQ(newcomer.server.Proc_Login(), 0);
		StartTutorialGacha(info);
		// The picks are the UIDs of the drawn rewards, which the purchase takes as the pupils to
		// keep.
		Ids picks;
		for (const RewardData& drawn : GameInfo::Notes().PortalResultData.RewardList)
			picks.push_back(drawn.UID);
		ASSERT_EQ(newcomer.server.Proc_Purchase(*FindTutorialGachaStore(info), 1, picks), 0);
		// Walks a copy of the list, because taking a letter removes it from MailList and would
		// upset a loop over the list itself.
		for (const auto& letter : std::vector(info.MailList.Items()))
			ASSERT_EQ(newcomer.server.Proc_ReqMailTakeProduct(letter->MailUID, 1), 0);

		// The two gates take turns, so each serves 30 of the 60 newcomers.
		ASSERT_EQ(newcomer.server.Proc_ReqPortalSummon(kGates[i % 2], SUMMON_MAX, 1), 0);
		disappointed += std::ranges::none_of(info.PortalResultData.RewardList, &RewardData::bNew);
	}
	EXPECT_LT(disappointed, kNewcomers / 5);
}

TEST_F(Offline, EveryMailOfATestAccountCanBeTaken)
{
	TempFolder other;
	OfflineGame stocked(other.Path(), clock, random);
	// Has to be set before the login, which is when the account is stocked.
	stocked.info.GameConfig.TestMode = true;
	stocked.server.Proc_Login();
	ASSERT_EQ(stocked.info.MailList.size(), 21u);
	for (const auto& mail : std::vector(stocked.info.MailList.Items()))
		EXPECT_EQ(stocked.server.Proc_ReqMailTakeProduct(mail->MailUID, 1), 0) << mail->ProductIndex;
	EXPECT_EQ(stocked.info.ArtifactList.size(), 12u);
}

// Release() empties the records while the saved account still exists. Neither an explicit save nor
// a request sent in that state may write the empty records over it, so the restart must bring back
// the account described beforehand.
TEST_F(Offline, TheEmptyRecordsOfTheTitleAreNeverSaved)
{
	const std::string account = DescribeAccount(Info());
	Info().Release();
	Server().SaveLocalData();
	Server().Proc_ReqGetMailList();
	Restart();
	EXPECT_EQ(DescribeAccount(Info()), account);
}

// The flag is written straight into the user data, so SaveLocalData() is called by hand before the
// restart; what is tested is that the save includes this field.
TEST_F(Offline, AccountRewardsStayTakenSoThatTheReviewIsAskedForOnce)
{
	Info().UserData.AccountRwdFlag = 8;
	Server().SaveLocalData();
	Restart();
	EXPECT_EQ(Info().UserData.AccountRwdFlag, 8u);
}

// The save holds gold in 32 bits, while the game counts in 64. The amount here is 2147483647 +
// 4350 = 2147487997; merely cutting it to 32 bits would give -2147479299, a debt. It has to stop
// at INT32_MAX instead.
TEST_F(Offline, MoreGoldThanTheSaveHoldsIsNoDebtAfterARestart)
{
	// The int64_t operand makes the whole sum 64 bits wide; as a plain int it would overflow
	// before being stored.
	Info().UserData.Goods[0] = INT32_MAX + int64_t{ 4350 };
	Server().SaveLocalData();
	Restart();
	EXPECT_EQ(Info().UserData.Goods[0], INT32_MAX);
}

TEST_F(Offline, ASurpriseOfferOutlivesARestart)
{
	ASSERT_EQ(Server().Proc_StoreSuddenOpen(600002), LocalResult::kSuccess);
	EXPECT_EQ(Info().UserData.SuddenPackageTID, 600002);
	// A copy, not a reference, since the restart replaces the data it is compared with.
	const UserData before = Info().UserData;
	Restart();
	EXPECT_EQ(Info().UserData.SuddenPackageTID, before.SuddenPackageTID);
	EXPECT_EQ(Info().UserData.SuddenPackageBuyEndTime, before.SuddenPackageBuyEndTime);
	EXPECT_GE(Info().UserData.SuddenPackageNextTime, clock.LocalNow().AddDays(2)) << "and the next one takes its time";
}

// Thirty random rounds of adding, equipping, selling and disposing look for an order of removals
// that leaves the save out of step with memory. The answers of the requests are not checked, as
// some may rightly be refused; what counts is that the account survives.
TEST_F(Offline, UnitsAndArtifactsSurviveAnyOrderOfRemovals)
{
	for (int round = 0; round < 30; round++)
	{
		// Range() leaves out its upper bound, as its use as an index below requires, so a round
		// adds nought to three pairs and tries nought to three removals.
		for (int i = random.Range(0, 4); i > 0; i--)
			Stock().AddUnit(1, round + 1), Stock().AddArtifactData(2);
		for (int i = random.Range(0, 4); i > 0 && !Info().UnitList.empty() && !Info().ArtifactList.empty(); i--)
		{
			// Unit and core are held by value, because the sale and the disposal below take them
			// out of the lists they came from.
			const UnitRef unit = Info().UnitList[static_cast<size_t>(random.Range(0, static_cast<int>(Info().UnitList.size())))];
			const ArtifactRef core = Info().ArtifactList[0];
			// The unit puts on the newest artifact just before it is sold, so the sale has to deal
			// with something still worn. When only one artifact is left, it is also the one
			// disposed of below.
			Server().Proc_ReqArtifactEquip(unit->UnitUID, Info().ArtifactList.Items().back()->ArtifactUID);
			Server().Proc_ReqArtifactSetState(Info().ArtifactList.Items());
			Server().Proc_ReqUnitSell({ &unit, 1 });
			Server().Proc_ReqArtifactDispose({ &core, 1 });
		}
		Server().SaveLocalData();
		// A crash is tried in every third round, ten times in all, so that the changes of several
		// rounds pile up between two checks.
		if (round % 3 == 0)
			ExpectSurvivesCrash();
	}
}

TEST_F(Offline, DailyQuestsAndTheTacticsStageRenewAtTheFirstLoginAfterTheirTime)
{
	// Fetches the group anew each time, because a restart in between rebuilds the data.
	const auto clears = [this] {
		return Info().GetAchieveGroupDataList(Info().GetAchieveGroupInfo(10).get()).front().CurrentValue;
	};
	// The second argument is the amount and the third the mode. Two clears of mode 1 count for the
	// first daily quest, while the five of mode 3 must not, so the restart shows 2 and not 7.
	Stock().CheckAchieveClear(eAchieve_CON_TYPE::Ach_ClearStageByType, 2, 1);
	Stock().CheckAchieveClear(eAchieve_CON_TYPE::Ach_ClearStageByType, 5, 3); // another mode
	Server().SaveLocalData();
	const int tactics = Info().ServerData.TacticsAnalysisStageTableID;
	Restart();
	EXPECT_EQ(clears(), 2);
	EXPECT_EQ(Info().ServerData.TacticsAnalysisStageTableID, tactics);
	// The first restart, on the same day, changed nothing; only after a whole day may the login
	// set the quest to 0 and choose another tactics stage.
	clock.Advance(kDay);
	Restart();
	EXPECT_EQ(clears(), 0);
	EXPECT_NE(Info().ServerData.TacticsAnalysisStageTableID, tactics);
}

// Both groups are put on step 3 so that a reset reaching too far would show: the school's group
// returns to step 1, the quests keep 3.
TEST_F(Offline, StartingTheSchoolsRewardsAnewLeavesTheDailyQuests)
{
	const int school = FindAchieve(Info(), eAchieveType::School, eAchieveSubType::School_CooperationRwd)->GroupID;
	const int quests = FindAchieve(Info(), eAchieveType::Quest, eAchieveSubType::Quest_Progress)->GroupID;
	for (const int group : { school, quests })
		Info().AddAchieveStepData(group).Step = 3;
	EXPECT_EQ(Server().Proc_ResetProgressQuest(school), 0);
	EXPECT_EQ(Info().GetAchieveStepData(school).Step, 1);
	EXPECT_EQ(Info().GetAchieveStepData(quests).Step, 3);
}

// Requests that cannot be served --------------------------------------------------------------------------------------

TEST_F(Offline, TicketsComeBackByTheClockUpToTheirMaximum)
{
	using enum eTICKETTYPE;
	// One point of energy takes five minutes, given in seconds as clock.Advance() expects.
	constexpr double kPerAP = 5 * 60;
	const int64_t most = GetMaxTicket(Info(), AP);
	// Time spent at the maximum must not be stored up, or the first points after the next spending
	// would come too early.
	clock.Advance(10 * kPerAP); // full: this earns nothing
	Stock().SetTicket(AP, most - 10);
	Stock().SetTicket(DISPOSITION, 0);
	Stock().SetTicket(SCHOOL_RAID, 8);
	// A request after the hand-made changes lets the server take note of them and of the present
	// time before the steps begin.
	Server().Proc_ReqGetMailList();

	// The steps build on each other. 299 s earn nothing, and one more second completes the first
	// point. 750 s earn two and leave 150 s over, which the next 150 s complete to a third. A day
	// would bring 288 points, but only the 6 still missing are added. The daily tickets stay at 0
	// until that last step and then come back as 4.
	const struct
	{
		const char* name;
		double seconds;
		bool restarts;
		int64_t ap, daily;
	} steps[] = {
		{ "too early", kPerAP - 1, false, most - 10, 0 },
		{ "the first", 1, false, most - 9, 0 },
		{ "while the game was closed", 2.5 * kPerAP, true, most - 7, 0 },
		{ "the half is not lost", 0.5 * kPerAP, true, most - 6, 0 },
		{ "the next day", kDay, false, most, 4 },
	};
	for (const auto& step : steps)
	{
		clock.Advance(step.seconds);
		if (step.restarts)
			Restart();
		else
			Server().Proc_PassTime();
		EXPECT_EQ(Tickets(AP), step.ap) << step.name;
		EXPECT_EQ(Tickets(DISPOSITION), step.daily) << step.name;
	}
	// Eight raid tickets are more than the daily refill would give. A refill may raise a count to
	// its maximum but must not lower one that is already above it.
	EXPECT_EQ(Tickets(SCHOOL_RAID), 8); // what was bought on top stays
	ExpectSurvivesCrash();
}

// Sends requests that name something missing or impossible and expects kMissing from each, with
// the account unchanged. A request therefore has to check everything before it takes or grants
// anything.
TEST_F(Offline, WhatIsRefusedChangesNothing)
{
	Stock().AddMailData(eMailType::Event, 0, eREWARDTYPE::SELECT, 8, 1);
	const uint64_t choiceMail = Info().MailList.Items().back()->MailUID;
	const int64_t unit = Info().UnitList[0]->UnitUID;
	const std::vector<MaterialSlotData> itself{ MaterialSlotData(Info().UnitList[0]) };
	NetLocalSvr& s = Server();
	const std::pair<const char*, std::function<int()>> cases[] = {
		{ "no such stage", [&] { return s.Proc_ReqStageStart(-5, 1, Deck(3)); } },
		{ "stage never started", [&] { return s.Proc_ReqStageEnd(101001, true, 1, 3); } },
		{ "no such choice", [&] { return s.Proc_ReqMailTakeProduct(choiceMail, 99); } },
		{ "its own material", [&] { return s.Proc_ReqUnitGrowExpLv(unit, itself, 100); } },
		{ "no such skill", [&] { return s.Proc_ReqUnitSkillUp(unit, -1, {}, 100); } },
		{ "no such artifact", [&] { return s.Proc_ReqChangeArtifact(unit, 5, eGOODSTYPE::GOLD, 100); } },
		{ "more food than owned", [&] { return s.Proc_ReqItemUse(120001, 999); } },
		{ "negative summons", [&] { return s.Proc_ReqPortalSummon(2, -10, 1); } },
		{ "no pass", [&] { return s.Proc_ReqPassExpUp(9, 100); } },
		{ "a subscription", [&] { return s.Proc_Purchase(Product(100032), 1, {}); } },
		{ "a choice not made", [&] { return s.Proc_Purchase(Product(100020), 1, {}); } },
		{ "a choice made twice",
			[&] {
				// This product allows one pick, as the purchase test further down shows, so two
				// picks are refused as a whole and not cut down to the first.
				return s.Proc_Purchase(Product(100020), 1, Ids{ 1, 2 });
			} },
		{ "a donation without a school", [&] { return s.Proc_Purchase(Product(400001), 1, {}); } },
		{ "no opponent", [&] { return s.Proc_ReqArenaEnd(true, 1, {}, {}); } },
		{ "a school never found", [&] { return s.Proc_ReqSchoolJoinNow(4); } },
		{ "no such member", [&] { return s.Proc_ReqSchoolClubOut(4); } },
	};
	// Taken after the choice mail was added, so that the test's own preparation does not count as
	// a change.
	const std::string before = DescribeAccount(Info());
	for (const auto& [name, request] : cases)
	{
		EXPECT_EQ(request(), LocalResult::kMissing) << name;
		// An assertion that stops the test: once a request has changed the account, the
		// comparisons for the later cases would fail as well and hide which one was to blame.
		ASSERT_EQ(DescribeAccount(Info()), before) << name;
	}
}

// Rarity 5 has a chance of 10 in 1000 but no unit to give. With 2000 draws, the chance that none
// of them hits it is 0.99^2000, about two in a billion, so the request practically must fail. All
// draws have to be settled before the first is granted, or the 1980 or so good ones would remain
// in the account.
TEST_F(Offline, ASummonOfWhichOneDrawComesToNothingGrantsNothing)
{
	const auto tables = std::make_shared<GameTable>();
	tables->PortalSummons.Add({ .ID = 2, .SelectCostID = 200, .RewardType = eREWARDTYPE::UNIT, .Rarity3 = 990, .Rarity5 = 10 });
	tables->SelectCosts.Add({ .Group = 200, .Index = 2 });
	tables->Units.Add({ .ID = 7, .PortalSummonFlag = "2", .Rarity = eRarityType::Rarity_Rare }); // and none of rarity 5
	// The small table replaces the sample tables before the account is described, so both
	// descriptions are made with the same tables.
	Info().GameTable = tables;
	const std::string before = DescribeAccount(Info());
	EXPECT_EQ(Server().Proc_ReqPortalSummon(2, 2000, 0), LocalResult::kNoCandidate);
	EXPECT_EQ(DescribeAccount(Info()), before);
}

// Answers -------------------------------------------------------------------------------------------------------------

TEST_F(Offline, AWeaponIsNewBeforeItIsACopy)
{
	constexpr int kArmoury = 1;
	for (int summon = 0; summon < 5; summon++)
	{
		// Empties the last result and keeps a reference to the same object, which the request then
		// fills.
		PortalResultData& result = Info().PortalResultData = {};
		ASSERT_EQ(Server().Proc_ReqPortalSummon(kArmoury, SUMMON_MAX, 0), 0);
		for (size_t i = 0; i < result.RewardList.size(); i++)
		{
			// The two lists run in parallel: entry i holds the copy that came of draw i, or
			// nothing. at() throws if the second list is shorter, so a missing entry cannot pass
			// unnoticed.
			const std::optional<RewardData>& copy = result.RandomWeaponRewardList.at(i);
			// Once draw i gave a copy of a weapon, the weapon was already owned, so no later draw
			// of the same weapon may call itself new.
			for (size_t later = i + 1; copy && later < result.RewardList.size(); later++)
				EXPECT_FALSE(result.RewardList[later].bNew && result.RewardList[later].Index == copy->Index);
		}
	}
}

TEST_F(Offline, TakingAllMailsMarksOnlyTheFirstOfAKindNewAndKeepsChoices)
{
	// The first added mail asks for a choice, which a request for many mails cannot carry; it is
	// the one left at the end. The second brings pupil 15, who must still appear only once among
	// the new ones.
	Stock().AddMailData(eMailType::Event, 0, eREWARDTYPE::SELECT, 8, 1);
	Stock().AddMailData(eMailType::Event, 0, eREWARDTYPE::UNIT, 15, 1);
	std::vector<uint64_t> uids;
	for (const auto& mail : Info().MailList)
		uids.push_back(mail->MailUID);
	Server().Proc_ReqMailTakeProductList(uids);
	Ids firsts;
	for (const RewardData& reward : Info().RewardList)
		if (reward.bNew)
			firsts.push_back(reward.Index);
	EXPECT_EQ(firsts, (Ids{ 12, 15, 13 }));
	EXPECT_EQ(Info().MailList.size(), 1u);
}

// Follows one stage through a defeat, a first victory at three times the yield, and a self-study
// run. It separates what the multiple raises, such as experience and gold, from what comes once,
// such as the first-clear prize and the stars.
TEST_F(Offline, AStageCountsForItsMultipleAndKeepsTheBestStars)
{
	const StageRow& stage = *Tables().FindStage(101001);
	Server().Proc_ReqStageStart(stage.ID, 1, Deck(stage.DeckID));
	const std::string before = DescribeAccount(Info());
	// A defeat gives and takes nothing, and it leaves the stage begun: the victory below ends the
	// same start without another.
	Server().Proc_ReqStageEnd(stage.ID, false, 9, 0);
	EXPECT_EQ(DescribeAccount(Info()), before);

	const int64_t slips = Tickets(eTICKETTYPE::AUTO_BATTLE);
	// The multiple in force at the end is read from BattleOrder, so the 1 passed at the start does
	// not hold it back.
	Info().BattleOrder.SelectMultipleIndex = 3;
	Server().Proc_ReqStageEnd(stage.ID, true, 9, 3);
	EXPECT_TRUE(Info().BattleResultData.IsFirstClear);
	const RandomRow& first = *Tables().FindRandom(stage.FirstDropID);
	const RewardData prize(first.ProductType, first.ProductIndex, first.ProductValue);
	EXPECT_EQ(Info().RewardList.front(), prize) << "once, whatever the multiple";
	EXPECT_EQ(Info().UserData.Exp, 3 * stage.UserExp);
	// The order of the integer steps matters, since each division drops its remainder. With a
	// UnitExp of 15: 3 * 15 = 45, halved to 22, times 120 / 100 gives 26.
	EXPECT_EQ(Info().UnitList[1]->Exp, 3 * stage.UnitExp / 2 * 120 / 100); // a campaign adds a fifth, also to the gold
	EXPECT_EQ(Info().RewardList.back(), RewardData(eREWARDTYPE::GOODS, 0, 3 * stage.GoodsValue * 120 / 100));
	EXPECT_EQ(Tickets(eTICKETTYPE::AUTO_BATTLE), slips) << "they pay for self-study alone";
	Server().Proc_ReqStageStart(stage.ID, 3, Deck(stage.DeckID), true);
	Server().Proc_ReqStageEnd(stage.ID, true, 9, 1);
	EXPECT_EQ(Tickets(eTICKETTYPE::AUTO_BATTLE), slips - 3);
	// The bonuses are added, not multiplied: 20 for the campaign and 25 for the slips make 145,
	// not 150. With a GoodsValue of 100 the run pays 435 gold, against 360 before.
	EXPECT_EQ(Info().RewardList.back(), RewardData(eREWARDTYPE::GOODS, 0, 3 * stage.GoodsValue * 145 / 100))
		<< "a quarter for them";
	EXPECT_FALSE(Info().BattleResultData.IsFirstClear);
	EXPECT_EQ(std::ranges::count(Info().RewardList, prize), 0);
	// The second run earned one star, but the record keeps the better result of the first.
	EXPECT_EQ(Info().StageClearList.Look(stage.ID)->StarCnt, 3);
}

// The expected numbers are running totals, not gains. The challenge stage 601001 raises lessons
// from 1 to 2, 701001 raises storerooms from 1 to 2, and 301001 raises neither.
TEST_F(Offline, AChallengeCountsAsALessonOrStoreroomForMissions)
{
	const auto& homework = Info().GetAchieveGroupInfo(10)->AchieveGroupList;
	const struct
	{
		int stage, lessons, storerooms;
	} battles[] = { { 101001, 1, 0 }, { 601001, 2, 0 }, { 201001, 2, 1 }, { 701001, 2, 2 }, { 301001, 2, 2 } };
	for (const auto& battle : battles)
	{
		const StageRow& stage = *Tables().FindStage(battle.stage);
		Server().Proc_ReqStageStart(stage.ID, 1, Deck(stage.DeckID));
		ASSERT_EQ(Server().Proc_ReqStageEnd(stage.ID, true, 9, 3), 0);
		EXPECT_EQ(homework[0].CurrentValue, battle.lessons) << stage.ID;
		EXPECT_EQ(homework[1].CurrentValue, battle.storerooms) << stage.ID;
	}
}

// AddUnit() counts towards the summon quest only for real pupils; unit 903 joins the list without
// moving the counter.
TEST_F(Offline, APuddingIsNoSummonedPupil)
{
	constexpr int kPudding = 903, kRen = 13;
	const AchieveGroupData& summons = Info().GetAchieveGroupInfo(10)->AchieveGroupList[4];
	Stock().AddUnit(kPudding, 1);
	EXPECT_EQ(summons.CurrentValue, 0);
	Stock().AddUnit(kRen, 1);
	EXPECT_EQ(summons.CurrentValue, 1);
}

// Both artifacts come from the same table row and so compete for the same slot. Moving one from a
// to b has to change three places together: a's slot and the replaced artifact's wearer become 0,
// which means none, and b's slot names the moved artifact.
TEST_F(Offline, MovingAnArtifactFreesTheOneItReplacesAndItsOldSlot)
{
	const UnitRef a = Info().UnitList[0], b = Info().UnitList[1];
	ArtifactData &moved = *Stock().AddArtifactData(664401101), &replaced = *Stock().AddArtifactData(664401101);
	Server().Proc_ReqArtifactEquip(a->UnitUID, moved.ArtifactUID);
	Server().Proc_ReqArtifactEquip(b->UnitUID, replaced.ArtifactUID);
	Server().Proc_ReqChangeArtifact(b->UnitUID, moved.ArtifactUID, eGOODSTYPE::GOLD, 0);
	EXPECT_EQ(a->EquipArtifacts[0], 0);
	EXPECT_EQ(b->EquipArtifacts[0], moved.ArtifactUID);
	EXPECT_EQ(replaced.EquipUnitUID, 0);
}

TEST_F(Offline, AnArtifactGainsItsSubOptionsUpToTheTopLevel)
{
	ArtifactData& core = Stock().AddArtifactData(Tables().Artifactss[0].ID, 5, 1);
	// Raises the artifact until the server refuses. The assertion inside ends the test if a level
	// beyond 12 is ever granted, which would otherwise let the loop run on.
	while (Server().Proc_ReqArtifactLvUp(core.ArtifactUID, true) == 0)
		ASSERT_LE(core.Level, 12);
	EXPECT_EQ(core.Level, 12);
	EXPECT_EQ(core.SubOptList.size(), 4u);
}

// Picks mean different things for different products. For 100020 and 100021 they are the numbers
// of the choices offered, so 2 yields item 104004; for the tutorial's summon they are the pupils
// themselves, and repeats and order are kept.
TEST_F(Offline, APurchaseGrantsWhatWasPicked)
{
	const auto bought = [this](int product, const Ids& picks) {
		EXPECT_EQ(Server().Proc_Purchase(Product(product), 1, picks), 0) << product;
		Ids rows;
		for (const RewardData& reward : Info().RewardList)
			rows.push_back(reward.Index);
		return rows;
	};
	EXPECT_EQ(bought(100020, { 2 }), (Ids{ 104004 }));
	EXPECT_EQ(bought(100021, { 1, 3, 4 }), (Ids{ 117001, 109002, 115001 }));
	const Ids kept{ 7, 1, 1, 2, 3, 13, 12, 1, 2, 54 }; // the tutorial's summon
	EXPECT_EQ(bought(300004, kept), kept);
}

TEST_F(Offline, ADailyLimitReturnsAtMidnight)
{
	Server().Proc_Purchase(Product(100061), 1, {});
	Server().Proc_Purchase(Product(100061), 1, {});
	// Five a day less two bought leaves three.
	EXPECT_EQ(GetLimitedCnt(Info(), 100061), 3);
	clock.Advance(kDay);
	// The full count is back before any new purchase, so GetLimitedCnt() itself must compare the
	// time of the last purchase with the clock. The next purchase then counts down from 5, not
	// from the old 3.
	EXPECT_EQ(GetLimitedCnt(Info(), 100061), 5);
	Server().Proc_Purchase(Product(100061), 1, {});
	EXPECT_EQ(GetLimitedCnt(Info(), 100061), 4);
}

// A request pays all steps up to the one named that are still unpaid. Step 3 brings three rewards,
// steps 1 and 3 afterwards nothing, and 9999, far past the last step, the remaining 17.
TEST_F(Offline, APassPaysEachStepOnce)
{
	Server().Proc_ReqPassReset(Ids{ 1 });
	for (const auto& [step, rewards] : { std::pair{ 3, 3u }, { 1, 0u }, { 3, 0u }, { 9999, 17u } })
	{
		Server().Proc_ReqPassRwdTake(1, step, step);
		EXPECT_EQ(Info().RewardList.size(), rewards) << step;
	}
}

// Plays one battle more than the rank's cap. With at least one reward a battle, the uncapped sum
// would exceed RwdMaxCnt, so an equal sum shows that the last grants were cut.
TEST_F(Offline, TacticsRewardsStopAtTheCapOfTheBestRank)
{
	// The battle has to be for the tactics stage of the day, which changes with the date.
	Info().BattleOrder.SelectStageTableId = Info().ServerData.TacticsAnalysisStageTableID;
	const TacticsRewardRow& rank = Tables().TacticsRewards[1];
	int granted = 0;
	for (int battle = 0; battle <= rank.RwdMaxCnt; battle++)
	{
		ASSERT_EQ(Server().Proc_ReqRTacticsStageEnd(rank.RankScore), 0);
		for (const RewardData& reward : Info().RewardList)
			granted += reward.Value;
	}
	EXPECT_EQ(granted, rank.RwdMaxCnt);
}

TEST_F(Offline, TheArenaScoreStaysWithinTheTiersAndTheReplayEnds)
{
	// An opponent must have been found first, since ending a fight without one is refused. The
	// defeat at 0 points must not make the score negative.
	Server().Proc_ReqArenaEnemySearch();
	Server().Proc_ReqArenaEnd(false, 1, {}, {});
	EXPECT_EQ(Info().ArenaInfoData->Score, 0);
	const ReplayData& replay = *Info().ArenaReplayData;
	EXPECT_EQ(replay.listBattleActionData.back()->ActionList.back().QuestUnitActionList.back().BattleEndFlag,
		eBattleEndFlag::BattleLose);
	EXPECT_EQ(replay.AllyUnitInfo.size(), 4u);

	const ArenaPvPRow& top = *(Tables().ArenaPvPs.end() - 1);
	// One point below the last tier, so any victory crosses into it. The rows are taken to rise in
	// score, which makes the last one the top. The defeat above left the opponent in place, so no
	// new search is needed.
	Info().ArenaInfoData->Score = top.ReqScore - 1;
	Server().Proc_ReqArenaEnd(true, 1, {}, {});
	EXPECT_EQ(Info().ArenaInfoData->Tier, top.TierID);
	EXPECT_GT(Info().ArenaInfoData->SeasonRank, 1);
	// Twice the top requirement puts the player ahead of the made-up rivals. The rank and the list
	// of the best have to agree on this: rank 1, and the player's own entry in front.
	Info().ArenaInfoData->Score = 2 * top.ReqScore;
	Server().Proc_ReqArenaEnemySearch();
	Server().Proc_ReqArenaEnd(true, 1, {}, {});
	EXPECT_GT(Info().ArenaInfoData->Score, 2 * top.ReqScore) << "a victory still counts at the top";
	EXPECT_EQ(Info().ArenaInfoData->SeasonRank, 1);
	EXPECT_EQ(GetTopTierRanking(Info()).front().UserUID, Info().UserData.UUID);
	EXPECT_GT(GetTopTierRanking(Info()).back().MatchTeamPow, 0);

	clock.Advance(8 * kDay); // the next season
	Restart();
	Info().ArenaInfoData->Score = top.ReqScore + 100;
	Server().Proc_ReqGetArenaUserInfo();
	EXPECT_GT(Info().ArenaInfoData->SeasonRank, 1) << "the last season ends with the points that the others won until then";
	Server().Proc_ReqArenaSeasonStart();
	EXPECT_LT(Info().ArenaInfoData->Score, top.ReqScore) << "the best reward is to be won anew";
	// The lowered score and the tier are stored separately, so the new season must set both to
	// match.
	EXPECT_EQ(Info().ArenaInfoData->Tier, GetCurrentArenaTierData(Info(), Info().ArenaInfoData->Score)->TierID);
}

// Goes through a school's life in order: a full chat, a raid ended with no damage, with enough and
// once too often, then the payment on the next day. The later sums rest on the coins earned
// before.
TEST_F(Offline, ASchoolKeepsEventsWhenItsChatIsFullAndPaysForAFinishedRaid)
{
	Server().Proc_ReqSchoolCreate({}, "Bells", "B", eLANGUAGE::ENG, eJoinCondiType::Public, 1, "", "");
	SchoolData& school = *Info().SchoolData;
	// Founding the school may leave entries of its own, which would spoil the count below.
	school.SchoolChatList.clear();
	Server().Proc_ReqSendEventChatData(eChatValueIDType::ChatType_1);
	for (int i = 0; i < 120; i++)
		Server().Proc_ReqSendChatData(eSchoolChatType::CHAR, "hello", 0);
	// Of 120 messages only the latest 100 stay, and the event is kept beside them: 101 in all. The
	// event is the oldest entry and would be the first to go if both kinds shared one limit.
	EXPECT_EQ(school.SchoolChatList.size(), 101u);
	EXPECT_EQ(school.SchoolChatList.front().ChatType, eSchoolChatType::CLUB_EVENT);

	const int64_t raids = Tickets(eTICKETTYPE::SCHOOL_RAID);
	Server().Proc_ReqSendRaidGameStart();
	EXPECT_EQ(Tickets(eTICKETTYPE::SCHOOL_RAID), raids - 1);
	// Ending with no damage pays nothing and does not use up the raid that was started, so the
	// next call can still report its damage.
	Server().Proc_ReqSendRaidGameEnd(0);
	EXPECT_EQ(Goods(eGOODSTYPE::SCHOOL), 0) << "left before the first blow";
	Server().Proc_ReqSendRaidGameEnd(6e6f);
	const int64_t share = Goods(eGOODSTYPE::SCHOOL);
	EXPECT_GT(share, 0) << "for taking part";
	EXPECT_FALSE(Info().RewardList.empty()) << "the result shows it";
	Server().Proc_ReqSendRaidInfoData();
	EXPECT_TRUE(Info().RewardList.empty()) << "the raid's page would take it for the season's reward";
	const int total = school.RaidNowTotalDmg;
	// The raid is over by now, and a late report must not add to its total.
	Server().Proc_ReqSendRaidGameEnd(5);
	EXPECT_EQ(school.RaidNowTotalDmg, total);
	// One second past a full day, the raid's page settles the finished raid: the school's reward
	// comes on top of the share already paid, and a new raid stage is chosen.
	clock.Advance(kDay + 1);
	Server().Proc_ReqSendRaidInfoData();
	const int64_t coins = share + Tables().FindSchoolRaidRwd(10)->SchoolRwdVal;
	EXPECT_EQ(Goods(eGOODSTYPE::SCHOOL), coins);
	EXPECT_EQ(Tables().FindStage(Info().ServerData.SchoolRaidStageTableID)->Type, eBattleType::QUEST_SCHOOL_RAID);

	Server().Proc_ReqSchoolClubMemberAchvRwdTake(Ids{ 70167 });
	EXPECT_EQ(Goods(eGOODSTYPE::SCHOOL), coins + 100);
}

// The sample tables ---------------------------------------------------------------------------------------------------

TEST_F(Offline, EveryTierHasAFullOpponent)
{
	for (const ArenaPvPRow& tier : Tables().ArenaPvPs)
	{
		Info().ArenaInfoData->Score = tier.ReqScore;
		Info().ArenaInfoData->Tier = tier.TierID;
		const ArenaMatchUserInfoData opponent = CreateDummyMatchUserData(Info());
		// insert() reports a repeat, so the set checks that no unit stands twice in a team and
		// afterwards counts the members.
		std::set<int> kinds;
		for (const ArenaUnitInfoData& unit : opponent.EnemyInfoList)
		{
			EXPECT_TRUE(kinds.insert(unit.UnitTableID).second);
			EXPECT_FALSE(IsArenaBanFlag(Info()) && IsArenaBanUnit(Info(), unit.UnitTableID));
			EXPECT_GE(unit.Level, 1);
		}
		EXPECT_GE(kinds.size(), 2u) << tier.TierID;
		EXPECT_LT(opponent.UserArenaTierID, Info().GameConfig.ArenaMaxTier);
	}
}

// Each full gauge must bring a legend not yet in the book, so the number missing falls by one per
// pass. With three missing there are four passes: three fill the book, and the last, at 0, must
// still succeed.
TEST_F(Offline, AFullGaugeBringsALegendWhoIsMissingWhileThereIsOne)
{
	constexpr int kGauge = 111002;
	const auto missing = [this] {
		return std::ranges::count_if(Tables().Units, [this](const UnitRow& unit) {
			return unit.BookIdx > 0 && unit.Rarity == eRarityType::Rarity_Legend && !Info().CheckBook(eREWARDTYPE::UNIT, unit.ID);
		});
	};
	ASSERT_GT(missing(), 1);
	// count_if() returns a signed number, which lets the loop run through 0 and stop at -1.
	for (auto left = missing(); left >= 0; left--)
	{
		EXPECT_EQ(missing(), left);
		Stock().AddItem(kGauge, 100);
		EXPECT_EQ(Server().Proc_Send_ReqPityRwdTake(kGauge, 0), 0) << "also when nobody is missing";
	}
}

TEST_F(Offline, EveryRecipeDropAndPortalYieldsSomething)
{
	for (const ArtifactsCreateRow& recipe : Tables().ArtifactsCreates)
	{
		const ArtifactData* core = Stock().AddArtifactData(recipe.PTID);
		EXPECT_TRUE(core && core->MainOpt && core->Grade > 0 && core->Rarity > 0) << recipe.PTID;
	}
	for (const StageRow& stage : Tables().Stages)
		for (const int group : { stage.MainDropID, stage.SubDropID, stage.BonusDropID })
			EXPECT_TRUE(group < 1 || Stock().CanGrant(eREWARDTYPE::RANDOM, group)) << stage.ID;
	for (const PortalSummonRow& portal : Tables().PortalSummons)
	{
		if (portal.Order < 1) // whose draws only a full gauge gives
			continue;
		// The 300 draws must fill the portal's gauge far enough for the reward taken right after
		// them.
		EXPECT_EQ(Server().Proc_ReqPortalSummon(portal.ID, 300, 0), 0) << portal.ID;
		EXPECT_EQ(Server().Proc_Send_ReqPityRwdTake(portal.PityItemID, 7), 0) << portal.ID;
	}
	for (const ForgeRow& recipe : Tables().Forges)
		EXPECT_EQ(Server().Proc_ReqProductForge(&recipe, 0, 1, false) + Server().Proc_ReqProductForge(&recipe, 0, 1, true), 0)
			<< recipe.ID;
	for (const LoginRewardRow& day : Tables().LoginRewards)
		EXPECT_TRUE(Stock().CanGrant(day.RewardType, day.RewardIndex));
}

TEST_F(Offline, CoinsSpentAtAnEventEarnItsRewards)
{
	const EventSetRow& event = *Tables().FindEventSet(1);
	Stock().AddItem(event.EvtItemID, 320);
	EXPECT_TRUE(GetAchieveRewardIdList(Info(), event.AchieveID2).empty());
	EXPECT_EQ(Server().Proc_Purchase(Product(300012), 4, {}), 0);
	ExpectSurvivesCrash();
	const std::vector<int> earned = GetAchieveRewardIdList(Info(), event.AchieveID2);
	EXPECT_EQ(earned.size(), 2u) << "for the first 100 and 300";
	const int64_t gems = Goods(eGOODSTYPE::CASH);
	EXPECT_EQ(Server().Proc_ReqAchieveRwdTake(earned), 0);
	EXPECT_EQ(Goods(eGOODSTYPE::CASH), gems + 150);
	EXPECT_TRUE(GetAchieveRewardIdList(Info(), event.AchieveID2).empty());
}

TEST_F(Offline, WhatWasDoneBeforeAMissionsTurnCounts)
{
	const int group = FindAchieve(Info(), eAchieveType::Mission, eAchieveSubType::Mission_Step)->GroupID;
	auto missions = Tables().FindAllAchieve([group](const AchieveRow& row) { return row.GroupID == group; });
	std::ranges::sort(missions, {}, &AchieveRow::AchieveSlot);
	const auto now = [&] { return std::pair(Info().GetAchieveStepData(group).Step, Info().GetAchieveStepData(group).Value); };
	const auto shown = [&](size_t mission) { return AchieveClearData(Info(), *missions[mission]).CurrentValue; };
	Stock().CheckAchieveClear(eAchieve_CON_TYPE::Ach_ClearStageByType, 1, 1);
	Stock().CheckAchieveClear(eAchieve_CON_TYPE::Ach_UnitLevelUpByMinRarity, 7, 3);
	Server().SaveLocalData();
	Restart();
	EXPECT_EQ(shown(2), 1) << "six lessons, behind its lock";
	EXPECT_EQ(Info().GetAchieveGroupInfo(602)->AchieveGroupList[0].CurrentValue, 1) << "the pass has begun, too";
	Server().Proc_ReqAchieveRwdTake(std::vector{ missions[0]->ID });
	EXPECT_EQ(now(), std::pair(2, 7));
	Server().Proc_ReqAchieveRwdTake(std::vector{ missions[1]->ID });
	EXPECT_EQ(now(), std::pair(3, 1));
	Stock().CheckAchieveClear(eAchieve_CON_TYPE::Ach_ClearStageByType, 1, 5);
	Server().Proc_ReqAchieveRwdTake(std::vector{ missions[2]->ID });
	EXPECT_EQ(now(), std::pair(4, 0));
}

/// The level that a player has at least when he is shown the mission.
static int LowestLevel(const GameTable& tables, const AchieveRow& mission)
{
	int level = std::max(mission.LevelLimit, 1);
	for (const AchieveRow& earlier : tables.Achieves)
		if (earlier.GroupID == mission.GroupID && earlier.ResetType == eAchieveResetType::StepChange &&
			earlier.AchieveSlot < mission.AchieveSlot && earlier.Desc == "Achieve_ChkUserMinRank")
			level = std::max(level, earlier.ClearValue);
	return level;
}

TEST_F(Offline, MissionsLeadToPlacesThatAreOpen)
{
	const GameClientTable& places = *Info().GameClientTable;
	for (const AchieveRow& row : Tables().Achieves)
	{
		const bool hasButton = row.ResetType < eAchieveResetType::StepRepeat || row.ResetType == eAchieveResetType::StepChange;
		if (!hasButton)
			continue;
		const AcquisitionRow* place =
			places.FindAcquisition([&row](const AcquisitionRow& each) { return each.GroupID == row.AcquisitionID; });
		ASSERT_TRUE(place) << row.ID;
		const ContentOpenCondRow* condition = places.FindContentOpenCond(EnumName(place->Value1));
		EXPECT_LE(condition ? condition->UserRank : 1, LowestLevel(Tables(), row)) << row.ID;
	}
}

TEST_F(Offline, LessonsDropWhatIsSaidToBeThere)
{
	const GameClientTable& client = *Info().GameClientTable;
	const auto typeOf = [](eScreen screen) {
		return screen == eScreen::DispositionDungeonPopup ? eBattleType::QUEST_DISPOSITION
			: screen == eScreen::DungeonChapterPopup      ? eBattleType::QUEST_DUNGEON
			: screen == eScreen::CampaignStageListPopup   ? eBattleType::QUEST_CAMPAIGN
														  : eBattleType::QUEST_NONE;
	};
	for (const ItemTbLRow& item : Tables().ItemTbLs)
		for (const AcquisitionRow* place :
			client.FindAllAcquisition([&item](const AcquisitionRow& row) { return row.GroupID == item.AcquisitionID; }))
		{
			const eBattleType type = typeOf(place->Value1);
			if (type == eBattleType::QUEST_NONE)
				continue;
			const StageChapterRow* chapter =
				client.FindStageChapter([&](const StageChapterRow& row) { return row.Type == type && row.Name == place->Desc; });
			const bool drops = std::ranges::any_of(Tables().Stages, [&](const StageRow& stage) {
				return stage.Type == type && (!chapter || stage.Chapter == chapter->Chapter) &&
					std::ranges::any_of(GetStageDropList(Info(), stage), [&item](const RewardInfoData& drop) {
						return drop.Type == static_cast<int>(eREWARDTYPE::ITEM) && drop.Index == item.ID;
					});
			});
			EXPECT_TRUE(drops) << item.ID << " in " << place->Desc;
		}
}

TEST_F(Offline, TheGateThatFavoursAPupilIsNamedFirst)
{
	int favoured = 0;
	for (const PortalSummonRow& gate : Tables().PortalSummons)
		ForEachNumber(gate.PickIDList, [&](int pupil) {
			const auto places = GetPlaces(Info(), Tables().FindUnit(pupil)->AcquisitionID, eREWARDTYPE::UNIT, pupil);
			ASSERT_FALSE(places.empty()) << pupil;
			EXPECT_EQ(places.front().row->Value1, eScreen::PortalPopup) << pupil;
			EXPECT_EQ(places.front().row->Value2, std::to_string(gate.ID)) << pupil;
			favoured++;
		});
	EXPECT_GT(favoured, 0);
	constexpr int kMilo = 22;
	const auto places = GetPlaces(Info(), Tables().FindUnit(kMilo)->AcquisitionID, eREWARDTYPE::UNIT, kMilo);
	EXPECT_EQ(places.back().row->Value2, "4") << "it is open for a time, and gives everybody";
}

TEST_F(Offline, TheClassWhoseDayItIsIsNamedFirst)
{
	constexpr int kMightBadge = 50; // from Monday's class and from Friday's
	const auto first = [this] { return GetPlaces(Info(), kMightBadge, eREWARDTYPE::ITEM, 0).front().row->Desc; };
	EXPECT_EQ(first(), "CTbl_StageChapter_Name_301");
	clock.Advance(4 * kDay);
	EXPECT_EQ(first(), "CTbl_StageChapter_Name_305");
}

TEST_F(Offline, EveryStallIsNamedForWhatItAlwaysSellsAndSoIsTheEvent)
{
	Server().Proc_ReqEventReset(Ids{ 1 });
	for (const StoreRow& ware : Tables().Stores)
	{
		const ItemTbLRow* item = ware.ProductType == eREWARDTYPE::ITEM ? Tables().FindItemTbL(ware.ProductIndex) : nullptr;
		const bool isOfEvent = ware.StoreMainType == eStoreMainType::Etc && ware.StoreSubType == eStoreSubType::Etc_Event;
		if (!item || (ware.StoreMainType != eStoreMainType::Market && !isOfEvent))
			continue;
		const auto places = GetPlaces(Info(), item->AcquisitionID, ware.ProductType, ware.ProductIndex);
		const auto isThisStall = [&](const AcquisitionPlace& place) {
			return isOfEvent ? place.row->Value1 == eScreen::EventPopup
							 : place.row->Value1 == eScreen::MarketPopup &&
					place.row->Value2 == std::to_string(static_cast<int>(ware.StoreSubType));
		};
		EXPECT_EQ(std::ranges::count_if(places, isThisStall), 1) << Info().Texts.GetText(item->Name) << " in " << ware.ID;
	}
	constexpr int kOtto = 6; // whose fragments the club's stall sells, but no event
	for (const AcquisitionPlace& place : GetPlaces(Info(), -1, eREWARDTYPE::UNITFRAGMENT, kOtto))
		EXPECT_EQ(place.row->Value1, eScreen::MarketPopup);
}

TEST_F(Offline, TheGoldStallIsNamedOnlyForWhatItSellsToday)
{
	const AcquisitionRow* stall = Info().GameClientTable->FindAcquisition(
		[](const AcquisitionRow& row) { return row.Value1 == eScreen::MarketPopup && row.Value2 == "1"; });
	ASSERT_TRUE(stall);
	const MarketSlotData offer = *Info().ServerData.RandomMarketList[0];
	const auto type = static_cast<eREWARDTYPE>(offer.RewardType);
	EXPECT_TRUE(IsOfferedToday(Info(), *stall, type, offer.RewardIndex));
	EXPECT_FALSE(IsOfferedToday(Info(), *stall, eREWARDTYPE::ITEM, 112001)) << "never sold";
	for (const auto& slot : Info().ServerData.RandomMarketList)
		Info().StoreList.Add(StoreData(slot->TableID, 1, slot->ResetTime));
	EXPECT_FALSE(IsOfferedToday(Info(), *stall, type, offer.RewardIndex)) << "all are sold";
	clock.Advance(kDay);
	EXPECT_TRUE(IsOfferedToday(Info(), *stall, type, offer.RewardIndex)) << "nobody knows yet what it will sell";
}

TEST_F(Offline, TheGoldStallOffersNothingTwiceADay)
{
	for (int day = 0; day < 30; day++, clock.Advance(kDay))
	{
		InitRandomMarketStoreList(Info());
		std::set<std::pair<int, int>> goods;
		for (const auto& slot : Info().ServerData.RandomMarketList)
			EXPECT_TRUE(goods.emplace(slot->RewardType, slot->RewardIndex).second) << "day " << day << ": " << slot->RewardIndex;
	}
}

TEST_F(Offline, MissionsAskOnlyForWhatIsCountedOffline)
{
	using enum eAchieve_CON_TYPE;
	const std::set counted{ Ach_ClearStageByType, Ach_ClearCampaignByChapter, Ach_ClearArenaBattleByResult,
		Ach_UnitLevelUpByMinRarity, Ach_UnitSkillUpByMinRarity, Ach_UnitGetByMinRarity, Ach_UnitEvolUpByEvolValue,
		Ach_ArtiGetForgeByMinGrade, Ach_UseTicketByType, Ach_GachaByID, Ach_RwdCntByGroupID, Ach_ChkUserMinRank,
		Ach_UnitGradeUpByGradeValue, Ach_PurchaseByMainType, Ach_ArtiLevelUpByMinGrade };
	for (const AchieveRow& row : Tables().Achieves)
	{
		const bool isServed = row.MainType == eAchieveType::Quest || row.MainType == eAchieveType::Mission ||
			row.MainType == eAchieveType::Pass || row.MainType == eAchieveType::Event;
		EXPECT_TRUE(
			!isServed || counted.contains(EnumFromName<eAchieve_CON_TYPE>(Tables().FindCheckAction(row.CkActionID)->CAType)))
			<< row.ID;
	}
}
