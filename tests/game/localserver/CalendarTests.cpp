/*
 * Checks what an account without a server does as time passes: daily and weekly resets, mails that
 * expire, seasons that pay, and clocks that are turned back. A test moves the fake clock and then
 * lets the account notice it, by Proc_PassTime as in a running game, by Restart as after loading
 * it again, or by the next request. The clock runs on through the cases of a loop, so each case
 * starts at the hour where the last one ended. Several expected rewards are read from the tables,
 * so that those tests hold when the tables are rebalanced.
 */
#include "game/localserver/Rows.h"
#include "game/rules/Arena.h"
#include "game/rules/ArenaScore.h"
#include "game/rules/Decks.h"
#include "game/rules/Store.h"
#include "game/state/BookData.h"
#include "game/state/DepartmentData.h"
#include "game/state/ReplayData.h"
#include "game/state/ServerTime.h"
#include "game/state/TowerData.h"
#include "tests/support/model/OfflineTest.h"

#include <set>

using Ids = std::vector<int>;

/// The account is made on Monday, 1 March 2027, at 9 o'clock.
struct Calendar : OfflineTest
{
	static constexpr double kHour = 3600;

	/// Of the homework that stands first today.
	int Clears()
	{
		for (const AchieveGroupData& mission : Info().GetAchieveGroupDataList(Info().GetAchieveGroupInfo(10).get()))
			if (mission.TableData->AchieveSlot == 1)
				return mission.CurrentValue;
		// No mission counts from 0 to -1, so a missing first place fails a check for 0 instead of
		// passing it.
		return -1;
	}
	eArenaState ArenaState() { return Info().ArenaInfoData->GetArenaState(Info()); }
	void WinInTheArena()
	{
		// A failed ASSERT leaves only this helper, not the test that called it; the test then goes
		// on with its own checks.
		ASSERT_EQ(Server().Proc_ReqArenaEnemySearch(), 0);
		ASSERT_EQ(Server().Proc_ReqArenaEnd(true, 1, {}, {}), 0);
	}
	void FoundASchool() { Server().Proc_ReqSchoolCreate({}, "Bells", "B", eLANGUAGE::ENG, eJoinCondiType::Public, 1, "", ""); }
};

TEST_F(Calendar, HomeworkIsAnotherEachDay)
{
	// Maps each place to the mission that stands in it. emplace reports false when the place is
	// taken already, which is how two missions in one place are noticed.
	const auto homework = [this] {
		std::map<int, int> open;
		for (const AchieveGroupData& mission : Info().GetAchieveGroupDataList(Info().GetAchieveGroupInfo(10).get()))
		{
			EXPECT_TRUE(open.emplace(mission.TableData->AchieveSlot, mission.TableID).second) << "two in one place";
		}
		return open;
	};
	const std::map<int, int> first = homework();
	// The first list was read at the level of a new account. At level 10 more places are open, and
	// the loop expects six of them.
	Info().UserData.Level = 10;
	for (int day = 0; day < 3; day++)
	{
		const std::map<int, int> before = homework();
		clock.Advance(kDay);
		Server().Proc_PassTime();
		const std::map<int, int> now = homework();
		EXPECT_EQ(now.size(), 6u);
		// One of the two places may keep its mission overnight, but not both. The first night is
		// exempt, since the list before it was still made for the lower level.
		const bool isSame = now.at(1) == before.at(1) && now.at(2) == before.at(2);
		EXPECT_FALSE(isSame && day > 0);
	}
	// Back at the low level there must be at least as many missions as on the first day. A mission
	// that is still closed must not use up a place, or the list would be shorter.
	Info().UserData.Level = 1;
	clock.Advance(kDay);
	Server().Proc_PassTime();
	EXPECT_GE(homework().size(), first.size()) << "nothing that opens later takes the place of what is open";
}

TEST_F(Calendar, RivalsTryTheDefenceTeamAtNight)
{
	// The return type is spelled out because a plain lambda would return a copy, and the address
	// of an entry is passed on below. Each call asks Info() again, so it also holds after Restart.
	const auto log = [this]() -> const std::vector<ArenaBattleLogInfoData>& { return Info().ArenaInfoData->ArenaLogDataList; };
	clock.Advance(kDay);
	Server().Proc_PassTime();
	EXPECT_TRUE(log().empty()) << "nobody defends";

	DeckData defence{ .DeckID = Info().GameConfig.ArenaDefDeckID };
	defence.UnitUIDList[0] = Info().UnitList.Items().front()->UnitUID;
	ASSERT_EQ(Server().Proc_ReqSetUnitDeck(defence), 0);
	clock.Advance(kDay);
	Restart();
	ASSERT_EQ(log().size(), 2u);
	EXPECT_GT(log().back().RevengeTime, GetCurrentServerTime(Info()));
	// From here until the next reading of the gold exactly one prize may come in, although a
	// search, a battle and a deletion lie between.
	const int64_t gold = Goods(eGOODSTYPE::GOLD);
	const int power = log().back().UserInfoData.MatchTeamPow;
	// Given an entry of the log, the search brings back that very rival, which the equal team
	// power shows. The entry goes only when the battle starts, not when he is looked at.
	ASSERT_EQ(Server().Proc_ReqArenaEnemySearch(&log().back()), 0);
	EXPECT_EQ(Info().ArenaInfoData->MatchTeamInfo->MatchTeamPow, power);
	EXPECT_EQ(Goods(eGOODSTYPE::GOLD), gold) << "a rematch is free";
	EXPECT_EQ(log().size(), 2u) << "he has only looked";
	ASSERT_EQ(Server().Proc_ReqArenaGameStart(), 0);
	EXPECT_EQ(log().size(), 1u);
	ASSERT_EQ(Server().Proc_ReqArenaDefRecDelete({ log().front().SlotIdx }), 0);
	EXPECT_TRUE(log().empty());
	const int prize = GetCurrentArenaTier(Info())->FightMoneyValue;
	EXPECT_EQ(Goods(eGOODSTYPE::GOLD), gold + prize);

	constexpr int kNights = 6;
	for (int night = 0; night < kNights; night++)
	{
		clock.Advance(kDay);
		Server().Proc_PassTime();
	}
	// If each night brings two rivals as the first one did, six nights bring 12 fights. The log
	// stops at its limit, and prizes for two entries in the mail mean that two had to make room.
	EXPECT_EQ(std::ssize(log()), Info().GameConfig.ArenaDefRecordMaxCnt);
	uint32_t mailed = 0;
	for (const auto& mail : Info().MailList)
		if (mail->MailType == eMailType::StringNumber && mail->MailTypeValue == 7)
			mailed += mail->ProductValue;
	EXPECT_EQ(mailed, static_cast<uint32_t>(2 * prize)) << "what the log had no more room for";
}

TEST_F(Calendar, AGrownDefenceTeamHoldsMostlyAgainstWeakerRivals)
{
	DeckData defence{ .DeckID = Info().GameConfig.ArenaDefDeckID };
	// AddReward puts the new pupil at the end of the list, so back() is the one just added. He is
	// entered in the deck and grown before the deck is handed in.
	for (size_t place = 0; place < 4; place++)
	{
		Stock().AddReward(eREWARDTYPE::UNIT, std::array{ 7, 19, 21, 49 }[place], 1);
		UnitData& unit = *Info().UnitList.Find(defence.UnitUIDList[place] = Info().UnitList.Items().back()->UnitUID);
		unit.Grade = 6, unit.Level = 60, unit.Evolution = 5;
	}
	ASSERT_EQ(Server().Proc_ReqSetUnitDeck(defence), 0);
	int held = 0;
	for (int night = 0; night < 10; night++)
	{
		clock.Advance(kDay);
		Server().Proc_PassTime();
		const auto& log = Info().ArenaInfoData->ArenaLogDataList;
		// Two rivals come each night, and the newest entries stand last. Only these two are
		// counted, because the log is limited and older entries would be counted again. Ten nights
		// give 20 fights, of which 12 must be held.
		held += log.back().UserInfoData.bWinFlag + log[log.size() - 2].UserInfoData.bWinFlag;
	}
	EXPECT_GE(held, 12);
}

TEST_F(Calendar, WhatIsOverBeginsAnewHoweverTheTimePasses)
{
	// The cases share one account and one clock. The first ends on the next day at 9:00; 15 hours
	// and a second later it is 00:00:01, so the second case crosses midnight by a single second.
	const struct
	{
		const char* name;
		double seconds;
		bool restarts;
	} cases[] = {
		{ "in a running game", kDay, false },
		{ "after a night's sleep", 15 * kHour + 1, false },
		{ "after a restart", kDay, true },
		{ "after a month away", 31 * kDay, true },
		{ "a month that the machine has slept", 31 * kDay, false },
	};
	for (const auto& [name, seconds, restarts] : cases)
	{
		SCOPED_TRACE(name);
		// Leaves traces of today in the homework and in the analysis, so that the zeros expected
		// below can only come from a reset.
		Stock().CheckAchieveClear(eAchieve_CON_TYPE::Ach_ClearStageByType, 2, 1);
		Info().TacticsAnalysisData->RwdCnt = 6;
		Server().SaveLocalData();
		// A copy, not a reference, because the stage of the old day has to outlive the change.
		const ServerData before = Info().ServerData;
		clock.Advance(seconds);
		// Both branches of the conditional must be void, hence the cast of the result that
		// Proc_PassTime returns.
		restarts ? Restart() : (void)Server().Proc_PassTime();

		const ServerData& server = Info().ServerData;
		const DateTime now = clock.LocalNow();
		EXPECT_EQ(Clears(), 0);
		EXPECT_EQ(Info().TacticsAnalysisData->RwdCnt, 0);
		EXPECT_NE(server.TacticsAnalysisStageTableID, before.TacticsAnalysisStageTableID);
		for (const DateTime& end : { server.TacticsAnalysisEndTime, server.SchoolRaidEndTime, server.ArenaSeasonEndTime })
			EXPECT_GT(end, now);
		// The result tells whether anything changed. With the clock standing still a second call
		// must find nothing left to do.
		EXPECT_FALSE(Server().Proc_PassTime()) << "once is enough";
	}
}

TEST_F(Calendar, WhatWasDoneAndNotCollectedComesByMail)
{
	const AchieveGroupInfo& homework = *Info().GetAchieveGroupInfo(10);
	// These refer to rows of the table, not to the missions themselves, so the reward can still be
	// read after the day has replaced the missions.
	const AchieveRow &done = *homework.AchieveGroupList[0].TableData, &taken = *homework.AchieveGroupList[1].TableData;
	// All other missions are set to 0; one that happened to be complete would send a mail and a
	// stamp of its own.
	for (AchieveGroupData& mission : Info().AchieveGroupInfoList.Look(10)->AchieveGroupList)
		mission.CurrentValue = mission.TableID == done.ID || mission.TableID == taken.ID ? mission.TableData->ClearValue : 0;
	Server().Proc_ReqAchieveRwdTake(Ids{ taken.ID });
	const size_t mails = Info().MailList.size();
	clock.Advance(kDay);
	Server().Proc_PassTime();
	ASSERT_EQ(Info().MailList.size(), mails + 1);
	// New mails are appended, so the old size is the index of the first new one.
	EXPECT_EQ(Info().MailList[mails]->ProductValue, static_cast<uint32_t>(done.RewardValue));
	EXPECT_EQ(Info().GetAchieveStepData(eAchieveType::Quest, eAchieveSubType::Quest_Progress).Value, 2) << "a stamp for each";
	AchieveStepData& card =
		Info().AddAchieveStepData(FindAchieve(Info(), eAchieveType::Quest, eAchieveSubType::Quest_Progress)->GroupID);
	card.Value = 8;
	// A card of 8 that keeps 2 has given up 6 for its reward; the rest is carried over, not
	// dropped.
	Server().Proc_ResetProgressQuest(card.GroupID);
	EXPECT_EQ(card.Value, 2) << "the next card begins with what the full one had no room for";
	EXPECT_EQ(Clears(), 0);
}

TEST_F(Calendar, AnArenaSeasonLastsAWeekAndPaysOnceForWhatWasFought)
{
	// Enters the season and returns what was paid for the last one. It uses EXPECT because ASSERT
	// cannot be used in a function that returns a value.
	const auto enter = [this] {
		EXPECT_EQ(Server().Proc_ReqArenaSeasonStart(), 0);
		return Info().RewardList;
	};
	EXPECT_EQ(ArenaState(), eArenaState::NONE);
	EXPECT_TRUE(enter().empty()) << "the first season";
	EXPECT_EQ(Info().ServerData.ArenaSeasonEndTime, DateTime(2027, 3, 8, 4, 59, 59));
	WinInTheArena();
	// The tier is read while the season still runs, as the reward must fit the rank that was
	// reached in it.
	const RankRewardRow& promised = *GetArenaSeasonReward(Info(), Info().ArenaInfoData->Tier);
	const int score = Info().ArenaInfoData->Score;

	// Six days lead to Sunday at 9:00, still inside the season. Entering again on each of them
	// must not pay.
	for (int day = 1; day <= 6; day++)
	{
		clock.Advance(kDay);
		Restart();
		EXPECT_EQ(ArenaState(), eArenaState::NOW) << day;
		EXPECT_TRUE(enter().empty()) << day;
	}
	// Sunday 9:00 and 20.5 hours make Monday 5:30, half an hour after the season's end at 4:59:59.
	// At 6:30 the arranging is over and the reward can be taken.
	clock.Advance(20.5 * kHour);
	Server().Proc_PassTime();
	EXPECT_EQ(ArenaState(), eArenaState::ARRANGE);
	clock.Advance(kHour);
	Server().Proc_PassTime();
	EXPECT_EQ(ArenaState(), eArenaState::REWARD);
	Restart();
	EXPECT_EQ(enter(), (std::vector{ RewardData(promised.RwdType, promised.RwdIdx, promised.RwdVal) }));
	EXPECT_EQ(Info().ArenaInfoData->Score, score);
	EXPECT_TRUE(enter().empty()) << "taken";
	for (const int banned : Info().ServerData.BanUnitIDList)
		EXPECT_TRUE(Tables().FindUnit(banned)) << banned;
	// A whole season goes by without a battle, so the mere fact that it ended must pay nothing.
	clock.Advance(7 * kDay);
	Restart();
	EXPECT_TRUE(enter().empty()) << "a season without a fight";
}

TEST_F(Calendar, AClubRaidPaysItsMembersAfterAnyNumberOfRestarts)
{
	FoundASchool();
	Server().Proc_ReqSendRaidGameEnd(6e6f);
	for (int start = 0; start < 4; start++)
	{
		// An hour more than a day, so that every start falls on another date: 10:00, 11:00, 12:00
		// and 13:00 on four days in a row.
		clock.Advance(25 * kHour);
		Restart();
	}
	// Read after the restarts, so the payment has to come from the visits. Two visits that bring
	// one payment show that the second does not pay again.
	const int64_t before = Goods(eGOODSTYPE::SCHOOL);
	for (int visit = 0; visit < 2; visit++)
		Server().Proc_ReqSendRaidInfoData();
	EXPECT_EQ(Goods(eGOODSTYPE::SCHOOL) - before, Tables().FindSchoolRaidRwd(10)->SchoolRwdVal);
	EXPECT_EQ(Info().ServerData.SchoolRaidEndTime, GetTomorrowTime(Info()));
}

TEST_F(Calendar, TheClubsGuardiansTakeTurns)
{
	FoundASchool();
	std::vector<int> raids;
	for (int day = 0; day < 8; day++)
	{
		Restart();
		// The second visit of a day must not move the turn on.
		for (int visit = 0; visit < 2; visit++)
			Server().Proc_ReqSendRaidInfoData();
		raids.push_back(Info().ServerData.SchoolRaidStageTableID);
		clock.Advance(kDay);
	}
	const auto week = std::span(raids);
	// Four different guardians in eight days, with the second four days equal to the first, means
	// a fixed round such as 1, 2, 3, 4, 1, 2, 3, 4.
	EXPECT_EQ(std::set(raids.begin(), raids.end()).size(), 4u);
	EXPECT_TRUE(std::ranges::equal(week.first(4), week.last(4)));
}

TEST_F(Calendar, APassEndsAfterThirtyDaysMailsWhatWasLeftAndIsSoldAgain)
{
	constexpr int kPremium = 500001;
	Server().Proc_ReqPassReset(std::vector{ 1 });
	Stock().SetGoods(eGOODSTYPE::TCOIN, 1800);
	ASSERT_EQ(Server().Proc_Purchase(Product(kPremium), 1, {}), 0);
	// 400 points reach the fourth step. Three steps of each track are taken by hand, which leaves
	// one in each for the mail.
	Server().Proc_ReqPassExpUp(1, 400);
	Server().Proc_ReqPassRwdTake(1, 3, 3);
	const size_t mails = Info().MailList.size();

	// On day 29 the pass must be untouched; one more day ends it.
	clock.Advance(29 * kDay);
	Restart();
	EXPECT_EQ(Info().PassList.Look(1)->Exp, 400);
	clock.Advance(kDay);
	Server().Proc_PassTime();
	const PassData& pass = *Info().PassList.Look(1);
	EXPECT_EQ(pass.Exp, 0);
	EXPECT_FALSE(pass.IsPremiumOpen);
	// More than 29 days to go means that a new season has begun, not that the old one was only
	// emptied.
	EXPECT_GT(pass.SeasonEndTime, clock.LocalNow().AddDays(29));
	ASSERT_EQ(Info().MailList.size(), mails + 2) << "the fourth step of both tracks";
	EXPECT_EQ(Info().MailList[mails]->ProductValue, 20000u);
	EXPECT_TRUE(IsEnableStoreTableData(Info(), &Product(kPremium), true));
	ExpectSurvivesCrash();
}

TEST_F(Calendar, AClockThatWasAheadOnceClosesNothing)
{
	// Uses up or starts whatever keeps a date or a limit, so that all of it is stamped with a time
	// a year ahead. The save makes sure that Restart reads these dates too.
	const auto useAll = [this] {
		Server().Proc_PassTime();
		Server().Proc_ReqReflashLoginBonus();
		for (const eTICKETTYPE kind : { eTICKETTYPE::DISPOSITION, eTICKETTYPE::SCHOOL_RAID, eTICKETTYPE::AP })
			Stock().SetTicket(kind, 0);
		// The limit is read once before the loop, as each purchase lowers it.
		for (int i = GetLimitedCnt(Info(), 100061); i > 0; i--)
			Server().Proc_Purchase(Product(100061), 1, {});
		Server().Proc_StoreSuddenOpen(600001);
		Server().Proc_ReqPassReset(std::vector{ 1 });
		Server().Proc_ReqArenaSeasonStart();
		Stock().CheckAchieveClear(eAchieve_CON_TYPE::Ach_ClearStageByType, 2, 1);
		Server().SaveLocalData();
	};
	for (const bool restarts : { true, false })
	{
		SCOPED_TRACE(restarts);
		clock.Advance(365 * kDay);
		FoundASchool();
		Server().Proc_ReqSendChatData(eSchoolChatType::CHAR, "Is it next year already?", 0);
		useAll();
		// Now every stored date lies in the future. A plain comparison with the clock would keep
		// resets, tickets and offers closed for a year.
		clock.Advance(-365 * kDay);
		restarts ? Restart() : (void)Server().Proc_PassTime();
		// The daily things are due only after one more ordinary day.
		clock.Advance(kDay);
		Server().Proc_PassTime();
		Server().Proc_ReqSendRaidInfoData();

		const DateTime now = clock.LocalNow(), midnight = GetTomorrowTime(now);
		const ServerData& server = Info().ServerData;
		EXPECT_EQ(Tickets(eTICKETTYPE::DISPOSITION), 4);
		EXPECT_EQ(Tickets(eTICKETTYPE::SCHOOL_RAID), 1);
		EXPECT_GT(Tickets(eTICKETTYPE::AP), 0);
		EXPECT_EQ(GetLimitedCnt(Info(), 100061), 5);
		EXPECT_EQ(Clears(), 0);
		EXPECT_LT(Info().UserData.LoginBonusRecentDate, now.Date()) << "the next bonus is due";
		EXPECT_LE(Info().UserData.SuddenPackageBuyEndTime, now);
		EXPECT_LE(Info().SchoolData->MyMemberData(Info())->JoinTime, now) << "or gifts to the club stay closed";
		for (const SchoolChatData& line : Info().SchoolData->SchoolChatList)
			EXPECT_LE(line.SendTime, now);
		EXPECT_EQ(server.TacticsAnalysisEndTime, midnight);
		EXPECT_EQ(server.SchoolRaidEndTime, midnight);
		// A season that had kept its end from the future would still be about a year away.
		EXPECT_LT(server.ArenaSeasonEndTime, now.AddDays(7));
		EXPECT_EQ(ArenaState(), eArenaState::NOW);
		EXPECT_LT(Info().PassList.Look(1)->SeasonEndTime, now.AddDays(30));
		for (const auto& slot : server.RandomMarketList)
			EXPECT_LE(slot->ResetTime, midnight.AddDays(1));
	}
}

TEST_F(Calendar, AClockThatWasAheadOnceLosesNothing)
{
	constexpr int kPremium = 500001;
	for (const bool restarts : { true, false })
	{
		SCOPED_TRACE(restarts);
		Server().Proc_ReqReflashLoginBonus();
		Server().Proc_ReqPassReset(std::vector{ 1 });
		Stock().SetGoods(eGOODSTYPE::TCOIN, 900);
		ASSERT_EQ(Server().Proc_Purchase(Product(kPremium), 1, {}), 0);
		Server().Proc_ReqPassExpUp(1, 400);
		// Mails are compared by UID, as another mail of equal content must not pass for the old
		// one. The set is sorted, which std::ranges::includes needs.
		const auto mails = [this] {
			std::set<uint64_t> uids;
			for (const auto& mail : Info().MailList)
				uids.insert(mail->MailUID);
			return uids;
		};
		const std::set<uint64_t> before = mails();
		const auto turnClock = [&](double days) {
			clock.Advance(days * kDay);
			restarts ? Restart() : (void)Server().Proc_PassTime();
			Server().Proc_ReqGetMailList();
		};
		// Forty days outlast both the pass and some of the mails.
		turnClock(40);
		EXPECT_FALSE(std::ranges::includes(mails(), before)) << "they have expired";
		EXPECT_EQ(Info().PassList.Look(1)->Exp, 0);
		const size_t paid = Info().MailList.size();
		// Turning back must restore the pass and the mails, yet the steps that were mailed in the
		// meantime count as taken. Otherwise the same rewards could be had twice.
		turnClock(-40);
		EXPECT_TRUE(std::ranges::includes(mails(), before));
		const PassData& pass = *Info().PassList.Look(1);
		EXPECT_EQ(pass.Exp, 400);
		EXPECT_TRUE(pass.IsPremiumOpen);
		EXPECT_FALSE(IsEnableStoreTableData(Info(), &Product(kPremium), true));
		EXPECT_EQ(pass.NormalRewardStep, pass.GetPassLevel(Info())) << "what the mails have paid is not paid again";
		EXPECT_GT(paid, 0u);
		ExpectSurvivesCrash();
	}
}

TEST_F(Calendar, ABattleThatOutlastsItsDayTakesNothingOfTheNext)
{
	// 9:00 and 14.9 hours make 23:54.
	clock.Advance(14.9 * kHour); // shortly before midnight
	const StageRow& weekday = *Tables().FindStage([this](const StageRow& row) {
		return row.Type == eBattleType::QUEST_DISPOSITION && IsTodayOnDayOFWeek(Info(), row.BonusValue);
	});
	const auto fight = [&](double seconds) {
		Server().Proc_ReqStageStart(weekday.ID, 1, Deck(weekday.DeckID));
		clock.Advance(seconds);
		Server().Proc_PassTime();
		Server().Proc_ReqStageEnd(weekday.ID, true, 9, 3);
		return Tickets(eTICKETTYPE::DISPOSITION);
	};
	// Picks the boss of this day as the running battle before midnight, for the last check of the
	// test.
	Info().BattleOrder.SelectStageTableId = Info().ServerData.TacticsAnalysisStageTableID;
	EXPECT_EQ(fight(60), 3);
	const size_t rewards = Info().RewardList.size();
	// From 23:55 to 00:10. The new day has filled the tickets up to 4, and the battle of the old
	// day must not take one of them.
	EXPECT_EQ(fight(900), 4);
	EXPECT_EQ(Info().RewardList.size(), rewards) << "the bonus of the day when it began";
	EXPECT_EQ(fight(60), 3);
	// One reward fewer: this battle began after midnight, when the weekday bonus no longer
	// applies.
	EXPECT_EQ(Info().RewardList.size(), rewards - 1);

	Server().Proc_ReqRTacticsStageEnd(Tables().TacticsRewards[1].RankScore); // yesterday's boss
	EXPECT_FALSE(Info().RewardList.empty());
	// The late result is paid, but it uses up none of the new day's rewards.
	EXPECT_EQ(Info().TacticsAnalysisData->RwdCnt, 0);
}

TEST_F(Calendar, ABattleThatOutlastsItsDayKeepsTheBonusUnderWhichItWasEntered)
{
	clock.Advance(14.9 * kHour); // shortly before midnight
	const StageRow& dungeon = *Tables().FindStage(201001);
	ASSERT_TRUE(IsTodayOnDayOFWeek(Info(), dungeon.BonusValue));
	const auto fight = [&](double seconds) {
		const int64_t gold = Goods(eGOODSTYPE::GOLD);
		Server().Proc_ReqStageStart(dungeon.ID, 1, Deck(dungeon.DeckID));
		clock.Advance(seconds);
		Server().Proc_ReqStageEnd(dungeon.ID, true, 9, 3);
		return Goods(eGOODSTYPE::GOLD) - gold;
	};
	const int64_t promised = fight(60);
	// This one is entered at 23:55 with the bonus and ends at 00:10, so it pays like the first.
	// The third is entered without the bonus and pays less.
	EXPECT_EQ(fight(900), promised);
	EXPECT_LT(fight(60), promised);
}

TEST_F(Calendar, AMailboxEmptiesItselfWhenItsMailsExpire)
{
	// The letters of a new account would spoil the count.
	Info().MailList.clear();
	Stock().AddMailData(eMailType::Event, 0, eREWARDTYPE::GOODS, 0, 100);
	clock.Advance(20 * kDay);
	Stock().AddMailData(eMailType::Event, 0, eREWARDTYPE::GOODS, 0, 200);
	clock.Advance(11 * kDay);
	// Day 31: the first mail is 31 days old and gone, the second only 11 days old and still there.
	EXPECT_TRUE(Server().Proc_PassTime());
	ASSERT_EQ(Info().MailList.size(), 1u);
	EXPECT_EQ(Info().MailList[0]->ProductValue, 200u);
	EXPECT_EQ(Info().MailMaxCount, 1);
}

TEST_F(Calendar, APupilWaitsInTheMailboxForAsLongAsItTakes)
{
	const size_t letters = Info().MailList.size();
	// A limit of three days, as found in old accounts, must not hold for these letters after
	// loading.
	for (MailData& mail : Info().MailList.Mutable())
		mail.RemainTime = clock.LocalNow().AddDays(3); // as accounts were made once
	Server().SaveLocalData();
	Restart();
	Server().Proc_ReqReflashLoginBonus();
	const size_t bonus = Info().MailList.size() - letters;
	clock.Advance(29 * kDay);
	Server().Proc_ReqGetMailList();
	EXPECT_EQ(Info().MailList.size(), letters + bonus);
	// The bonus mails do expire, so only the letters are left.
	clock.Advance(400 * kDay);
	Restart();
	Server().Proc_ReqGetMailList();
	EXPECT_EQ(Info().MailList.size(), letters);
}

TEST_F(Calendar, RowsThatTheTablesGainAppearInAnOldAccount)
{
	Server().Proc_ReqPassReset(std::vector{ 1 });
	// One size for each list in a fixed order, so two descriptions differ as soon as a single list
	// does.
	const auto describe = [this] {
		std::vector<size_t> sizes{ Info().BookDataList.size(), Info().RelationList.size(), Info().UnitMaxLvList.size(),
			Info().DepartmentList.size() };
		for (const auto& group : Info().AchieveGroupInfoList)
			sizes.push_back(Info().GetAchieveGroupDataList(group.get()).size());
		return sizes;
	};
	const auto complete = describe();
	const int bond = Info().RelationList[0]->Id;
	// The mark is put on the first row, while the last one is dropped below.
	Info().RelationList.Look(bond)->Flag = true;

	const auto dropLast = [](auto& list) { list.Remove(list.Items().back()->Key()); };
	dropLast(Info().BookDataList);
	dropLast(Info().RelationList);
	dropLast(Info().UnitMaxLvList);
	dropLast(Info().DepartmentList);
	for (AchieveGroupInfo& group : Info().AchieveGroupInfoList.Mutable())
		group.AchieveGroupList.pop_back();
	Server().SaveLocalData();
	// Makes sure that the rows are really gone, without which the check after the restart would
	// prove nothing.
	EXPECT_NE(describe(), complete);
	Restart();
	EXPECT_EQ(describe(), complete);
	EXPECT_TRUE(Info().RelationList.Look(bond)->Flag) << "what was taken stays so";
}
