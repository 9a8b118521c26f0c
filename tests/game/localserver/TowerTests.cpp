/*
 * Plays the tower against the local server across season ends, restarts and clock changes, and
 * checks floors, gems and rewards afterwards. The season tests move the clock by hand and then let
 * the server notice through Proc_PassTime, a restart or a new entry. A finished season waits in
 * the REWARD state until the player enters again; that entry pays for it and opens the next one.
 * Rankings are requested from the server and then read from the tower data.
 */
#include "game/localserver/TowerClimb.h"
#include "game/rules/Tower.h"
#include "game/rules/UnLock.h"
#include "game/state/ReplayData.h"
#include "game/state/ServerTime.h"
#include "tests/support/model/OfflineTest.h"

/// The account is made on 1 March 2027.
struct Tower : OfflineTest
{
	// Looked up on every call, so no test keeps a reference to tower data across a restart.
	TowerData& Climb() { return *Info().TowerData; }
	void Enter() { EXPECT_EQ(Server().Proc_ReqTowerReset(), 0); }
	void Win(int floor, int turns = 20, const std::vector<uint8_t>& replay = {})
	{
		EXPECT_EQ(Server().Proc_ReqTowerStageEnd(replay, floor, turns), 0);
	}
	void WinUpTo(int floor)
	{
		// Relies on each win raising the floor by one; a win that didn't count would keep this
		// loop running forever. A floor already reached needs no battle.
		while (Climb().Floor < floor)
			Win(Climb().Floor + 1);
	}
	std::vector<TowerRankingData> Ranking(int floorGroup)
	{
		EXPECT_EQ(Server().Proc_ReqTowerRankingList(floorGroup), 0);
		// Returns a copy, so an early ranking can still be compared after later requests and a
		// restart.
		return *Climb().GetRankingList(Info(), floorGroup);
	}
	int64_t Gems() { return Goods(eGOODSTYPE::CASH); }
};

TEST_F(Tower, AFloorPaysOnceASeason)
{
	Enter();
	const int64_t gems = Gems();
	Win(1);
	const int64_t prize = Gems() - gems;
	EXPECT_GT(prize, 0);
	Win(1);
	Restart();
	Enter();
	EXPECT_EQ(Climb().Floor, 1);
	Win(1);
	EXPECT_TRUE(Info().RewardList.empty());
	EXPECT_EQ(Gems(), gems + prize);

	// From 1 March, 31 days lead to 1 April, so the floor starts at zero and the first one pays
	// again.
	clock.Advance(31 * kDay);
	Restart();
	Enter();
	EXPECT_EQ(Climb().Floor, 0);
	Win(1);
	EXPECT_FALSE(Info().RewardList.empty());
}

TEST_F(Tower, TheLastSeasonIsPaidForAtTheNextVisitAndOnlyThen)
{
	// The second pass continues on the same account and stays away for months, to show that a long
	// absence still pays for one season.
	for (const int months : { 1, 5 })
	{
		SCOPED_TRACE(months);
		Enter();
		Climb().Floor = 0;
		const int64_t gemsBelow = Gems();
		WinUpTo(6);
		const int64_t paidBelow = Gems() - gemsBelow; // once more at the next season's start, in place of battles
		WinUpTo(12);
		const int64_t gems = Gems();
		// Stops one second before the boundary, and the two seconds added below step just past it.
		// In the first pass that is from the last second of March to the first of April; the
		// second pass adds four more months.
		clock.Advance((Info().ServerData.TowerSeasonEndTime.AddMonths(months - 1) - clock.LocalNow()).TotalSeconds() - 1);
		Server().Proc_PassTime();
		if (months == 1)
		{
			Enter();
			EXPECT_EQ(Climb().Floor, 12) << "the month is not over";
		}
		clock.Advance(2);
		months == 1 ? (void)Server().Proc_PassTime() : Restart();
		EXPECT_EQ(Climb().GetTowerState(Info()), eArenaState::REWARD);
		EXPECT_EQ(Gems(), gems);

		// The rank and its rewards must be read before entering, because entering closes the
		// season they belong to.
		const int rank = GetLocalTowerRank(Info());
		int64_t promised = 0;
		for (const auto& [kind, value] : { std::pair(eContentIdx::Tower_Rank, rank), { eContentIdx::Tower_Floor, 12 } })
			for (const RewardData& reward : GetTowerRankRewardList(Info(), kind, value))
				promised += reward.Type == eREWARDTYPE::GOODS ? reward.Value : 0;
		promised += paidBelow;
		Enter();
		EXPECT_EQ(Climb().TowerPrevRank, rank);
		// After floor 12 the new season starts at 6 without battles, so the entry also pays the
		// prizes of floors 1 to 6, measured above as paidBelow.
		EXPECT_EQ(Climb().Floor, 6);
		EXPECT_EQ(Gems(), gems + promised);
		EXPECT_FALSE(Info().RewardList.empty());
		Restart();
		Enter();
		EXPECT_TRUE(Info().RewardList.empty());
		EXPECT_EQ(Gems(), gems + promised);
	}
}

TEST_F(Tower, AClockThatGoesBackOpensNothing)
{
	clock.Advance(40 * kDay);
	Server().Proc_PassTime();
	Enter();
	WinUpTo(3);
	const int64_t gems = Gems();
	clock.Advance(-40 * kDay);
	Server().Proc_PassTime();
	// Going back 40 days from 10 April restores the March season's end, yet the entry below
	// neither resets floor 3 nor pays anything.
	EXPECT_EQ(Info().ServerData.TowerSeasonEndTime, DateTime(2027, 4, 1));
	Enter();
	EXPECT_EQ(Climb().Floor, 3);
	EXPECT_EQ(Gems(), gems);
}

TEST_F(Tower, AFirstBattleThatOutlastsTheMonthBelongsToTheNewOne)
{
	Enter();
	clock.Advance(31 * kDay);
	Server().Proc_PassTime();
	// No floor had been won in the old month, so there is nothing to settle and the win opens the
	// new season at floor 1.
	Win(1);
	Enter();
	EXPECT_EQ(Climb().Floor, 1);
}

TEST_F(Tower, ALaterBattleThatOutlastsTheMonthStillCountsForTheOld)
{
	Enter();
	WinUpTo(2);
	const StageRow& third =
		*Tables().FindStage([](const StageRow& row) { return row.Type == eBattleType::QUEST_ARENA_TOWER && row.Section == 3; });
	Server().Proc_ReqStageStart(third.ID, 1, Deck(third.DeckID));
	clock.Advance(31 * kDay);
	Server().Proc_PassTime();
	EXPECT_EQ(Server().Proc_ReqStageEnd(third.ID, true, 60, 0), 0);
	EXPECT_TRUE(Info().TowerResultData.bWinLose);
	EXPECT_FALSE(Info().RewardList.empty());
	// With two floors already won, the late win is added to the old season, which still waits for
	// its reward.
	EXPECT_EQ(Climb().Floor, 3);
	EXPECT_EQ(Climb().GetTowerState(Info()), eArenaState::REWARD);
	EXPECT_EQ(Server().Proc_ReqStageEnd(third.ID, false, 60, 0), 0);
	EXPECT_FALSE(Info().TowerResultData.bWinLose);
}

TEST_F(Tower, OthersClimbAllMonthAndThePlayerStandsAmongThem)
{
	Enter();
	clock.Advance(10 * kDay);
	const auto early = Ranking(0);
	ASSERT_GT(early.size(), 20u);
	WinUpTo(early[5].TopFloor);
	// One floor above the sixth entry, in a single turn, must put the player at index 5 or better.
	Win(Climb().Floor, 1); // nobody needs fewer turns
	const auto own = [&](const auto& ranking) {
		return std::ranges::find(ranking, Info().UserData.UUID, [](const auto& entry) { return entry.UserInfo.UID; });
	};
	const auto now = Ranking(0);
	EXPECT_LE(own(now) - now.begin(), 5);
	EXPECT_TRUE(std::ranges::is_sorted(now, std::greater(), &TowerRankingData::TopFloor));
	const auto tenth = Ranking(10);
	EXPECT_EQ(std::ssize(tenth), Info().GameConfig.TowerFloorRankCnt);
	EXPECT_TRUE(std::ranges::all_of(tenth, [](const auto& entry) { return entry.TopFloor == 10; }));

	// Day 28 is still in March, so the others have had time to overtake an idle player within the
	// same season.
	clock.Advance(18 * kDay);
	Restart();
	const auto late = Ranking(0);
	EXPECT_GT(own(late) - late.begin(), 10);
	EXPECT_GT(late.front().TopFloor, early.front().TopFloor + 10);
	for (const TowerRankingData& before : early)
		EXPECT_TRUE(std::ranges::any_of(late, [&](const TowerRankingData& entry) {
			return entry.UserInfo.Name == before.UserInfo.Name && entry.TopFloor >= before.TopFloor;
		})) << before.UserInfo.Name;
}

TEST_F(Tower, OnlyThePlayersHighestBattleCanBeWatched)
{
	Enter();
	ReplayData replay;
	replay.IsWinFlag = true;
	for (const int turns : { 11, 12 })
	{
		replay.ClearTurn = turns;
		Win(1, turns, replay.ToBytes());
	}
	Restart();
	const auto ranking = Ranking(0);
	ASSERT_FALSE(ranking.empty());
	for (size_t i = 0; i < ranking.size(); i++)
		EXPECT_EQ(HasTowerReplay(Info(), ranking[i], static_cast<int>(i) + 1), ranking[i].UserInfo.UID == Info().UserData.UUID);
	ASSERT_EQ(Server().Proc_ReqGetTowerReplayInfo(Info().UserData.UUID), 0);
	// Both wins are on floor 1, so the one with fewer turns is kept and the later 12-turn replay
	// doesn't replace it.
	EXPECT_EQ(Info().TowerReplayData->ClearTurn, 11);
}
