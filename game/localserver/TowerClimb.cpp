/*
 * Simulates a tower season, in which the floors of made-up rivals are computed from the time that
 * has passed and the player's stored runs are mixed in. `GetLocalTowerRanking` builds the
 * climbers, asks each for his present floor, adds the player, then sorts and cuts the list, in
 * which `GetLocalTowerRank` looks him up. `WinTowerFloor` supplies his side through
 * `TowerData::BestRuns`. Everything in a ranking depends on `UserEndTime`, which fixes the season
 * and with it the climbers.
 */
#include "game/localserver/TowerClimb.h"

#include "engine/core/Codecs.h"
#include "game/localserver/Ledger.h"
#include "game/localserver/MadeUpCoaches.h"
#include "game/rules/Decks.h"
#include "game/rules/MadeUpTexts.h"
#include "game/state/GameInfo.h"
#include "game/state/ServerTime.h"

#include <cmath>

// Made-up climbers ----------------------------------------------------------------------------------------------------

namespace
{

/// Each climbs at a pace of his own, towards the floor that he reaches when the season ends.
struct Climber
{
	MadeUpCoach coach;
	float top = 0;
	float pace = 1;

	// A pace above 1 starts slowly and catches up late: with `top` 40 and half the season gone,
	// pace 1 gives floor 20, pace 1.2 only 17.
	int FloorAt(float progress) const { return TruncateToInt(top * std::pow(progress, pace)); }
	// The inverse of `FloorAt`, telling when a floor was reached. For floors up to his present one
	// that is, but for rounding, never later than now.
	float ProgressAt(int floor) const { return std::pow(static_cast<float>(floor) / top, 1 / pace); }
	// Computed, not drawn, so that each request shows the same number: person 3 on floor 5 takes
	// 10 + 76 % 16 = 22 turns.
	int TurnsFor(int floor) const { return 10 + (coach.person * 7 + floor * 11) % 16; }
};

// The month up to `endTime`. Times become a share of it from 0 to 1, and shares become times
// again.
struct Season
{
	explicit Season(const DateTime& endTime) : end(endTime), start(endTime.AddMonths(-1)) {}

	float ProgressAt(const DateTime& time) const
	{
		// Clamped, so that a season that is over keeps its last standing.
		return std::clamp(static_cast<float>((time - start).TotalSeconds() / (end - start).TotalSeconds()), 0.0f, 1.0f);
	}
	DateTime TimeAt(float progress) const { return start.AddSeconds(std::floor((end - start).TotalSeconds() * progress)); }

	DateTime end, start;
};

} // namespace

/// The strongest first. They follow from the season alone, so nobody has to store them.
static std::vector<Climber> GetClimbers(const GameInfo& info, const Season& season)
{
	constexpr float kHighest = 49.5f, kLowest = 4;
	// The order of the draws counts as much as the seed: shuffle, then pace, level and coach for
	// each person. Another order would exchange the climbers of a running season.
	Random random(static_cast<uint64_t>(season.end.Year() * 12 + season.end.Month()));
	const std::vector<int> people = ShuffleTexts(info, random, "Club_Member");

	std::vector<Climber> climbers;
	for (const int person : people)
	{
		// From 0 to just below 1. Of 100 people the first has a `top` of 49.5, the 51st 26.75, and
		// the last a little over 4.
		const float place = static_cast<float>(climbers.size()) / static_cast<float>(people.size());
		const float top = kHighest + (kLowest - kHighest) * place, pace = random.Float(0.8f, 1.2f);
		const int level = 15 + TruncateToInt(top / 2) + random.Range(0, 8);
		climbers.push_back({ .coach = MadeUpCoach(random, person, level, ListAllPupils(info)), .top = top, .pace = pace });
	}
	return climbers;
}

// `floor` may lie below the one he has reached: the ranking of a single floor shows when, how fast
// and with which team he passed it.
static TowerRankingData MakeEntry(const GameInfo& info, const Season& season, const Climber& climber, int floor)
{
	TowerRankingData entry;
	entry.UserInfo = climber.coach.GetUser(info);
	entry.ClearTime = season.TimeAt(climber.ProgressAt(floor));
	entry.TopFloor = floor;
	entry.ClearTurn = climber.TurnsFor(floor);
	entry.EnemyInfoList = climber.coach.GetTeamFor(info, floor);
	entry.MatchTeamPow = GetTeamPower(entry.EnemyInfoList);
	return entry;
}

// Rankings ------------------------------------------------------------------------------------------------------------

static void AddPlayer(const GameInfo& info, int floorGroup, std::vector<TowerRankingData>& ranking)
{
	// `WinTowerFloor` makes an entry for each configured group, even where the run does not
	// belong. Such an entry has no floor yet and must stay out.
	const auto run = info.TowerData->BestRuns.find(floorGroup);
	if (run == info.TowerData->BestRuns.end() || run->second.TopFloor < 1)
		return;
	// Stored runs carry no user, so the profile is filled in as it is now.
	ranking.emplace_back(run->second).UserInfo = GetOwnUser(info);
}

std::vector<TowerRankingData> GetLocalTowerRanking(const GameInfo& info, int floorGroup)
{
	const Season season(info.TowerData->UserEndTime);
	const float progress = season.ProgressAt(GetCurrentServerTime(info));
	std::vector<TowerRankingData> ranking;
	for (const Climber& climber : GetClimbers(info, season))
		if (const int floor = climber.FloorAt(progress); floor >= std::max(floorGroup, 1))
			ranking.push_back(MakeEntry(info, season, climber, floorGroup > 0 ? floorGroup : floor));
	AddPlayer(info, floorGroup, ranking);
	// The player was added last, so in a full tie the stable sort leaves him below the climber.
	std::ranges::stable_sort(ranking, [](const TowerRankingData& a, const TowerRankingData& b) {
		return b.IsCheckRankedLower(a.TopFloor, a.ClearTurn, a.ClearTime);
	});
	const int places = floorGroup > 0 ? info.GameConfig.TowerFloorRankCnt : info.GameConfig.TowerTopRankCnt;
	ranking.resize(std::min(ranking.size(), static_cast<size_t>(std::max(places, 0))));
	return ranking;
}

int GetLocalTowerRank(const GameInfo& info)
{
	const std::vector<TowerRankingData> ranking = GetLocalTowerRanking(info, 0);
	const auto own =
		std::ranges::find(ranking, info.UserData.UUID, [](const TowerRankingData& entry) { return entry.UserInfo.UID; });
	return own == ranking.end() ? 0 : static_cast<int>(own - ranking.begin()) + 1;
}

// The player's climb --------------------------------------------------------------------------------------------------

static TowerRankingData MakeRun(const GameInfo& info, const StageRow& floor, int turns)
{
	TowerRankingData run;
	run.ClearTime = GetCurrentServerTime(info);
	run.TopFloor = floor.Section;
	run.ClearTurn = turns;
	run.EnemyInfoList = GetOwnTeam(info, floor.DeckID);
	run.MatchTeamPow = GetTeamPower(run.EnemyInfoList);
	return run;
}

void WinTowerFloor(GameInfo& info, Ledger& ledger, const StageRow& floor, int turns, std::span<const uint8_t> replay)
{
	TowerData& tower = *info.TowerData;
	info.RewardList.clear();
	info.TowerResultData = { .bWinLose = true, .ClearTurn = turns, .ClearFloor = floor.Section, .StageID = floor.ID };
	// Only the next floor pays: with `Floor` at 12, a win on 13 does, while another on 12 can just
	// improve the best runs.
	if (floor.Section == tower.Floor + 1)
	{
		tower.Floor++;
		ledger.AddReward(eREWARDTYPE::PACKAGE, floor.FirstDropID, 1);
	}
	ledger.CheckAchieveClear(eAchieve_CON_TYPE::Ach_ClearStageByType, 1, static_cast<int>(floor.Type));

	const TowerRankingData run = MakeRun(info, floor, turns);
	for (const int group : info.GameConfig.TowerFloorRankList)
	{
		TowerRankingData& best = tower.BestRuns[group];
		// Group 0 takes runs of any floor, the others only those of their own. A win on floor 10
		// is thus tried for groups 0 and 10.
		if ((group > 0 && group != floor.Section) || !best.IsCheckRankedLower(run.TopFloor, run.ClearTurn, run.ClearTime))
			continue;
		best = run;
		// The one replay kept belongs to the best run of group 0, so both have to change together.
		if (group == 0)
			tower.BestReplay = Base64({ reinterpret_cast<const char*>(replay.data()), replay.size() });
	}
}
