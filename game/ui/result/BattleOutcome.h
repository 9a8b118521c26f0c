/// What the result screens work out from a finished battle: its rewards, what a rank-up opens, the next stage, and who did what.
#pragma once

#include "game/state/RewardData.h"
#include "schema/StageEnums.h"

#include <span>
#include <vector>

class GameInfo;
class ReplayData;
struct RandomRow;
struct StageRow;

struct BattleRewards
{
	std::vector<RewardData> icons; // merged, without gold and AP
	int64_t gold = 0;
	size_t firstVictory = 0; // so many icons at the front don't come again
};
/// `once` are those that only a first victory brings. They may have been granted in one sum with others.
BattleRewards SortBattleRewards(std::span<const RewardData> granted, std::span<const RandomRow* const> once = {});

/// Leaves for the lobby the contents that the levels above `beforeLv` up to `afterLv` unlock.
void QueueRankUpNotices(const GameInfo& info, int beforeLv, int afterLv);
/// Null at the end of a mode, before a stage that is still locked, and before a chapter that the tables do not have yet.
const StageRow* FindNextStage(const GameInfo& info, const StageRow& stage);

/// One unit's totals in a battle, beside those of its team.
struct BattleResultStats
{
	int64_t UnitUID = 0;
	int TableID = 0;
	bool IsBoss = false;
	int Attack = 0;  // damage dealt
	int Defence = 0; // damage taken
	int Recovery = 0;
	int TotalAttack = 0;
	int TotalDefence = 0;
	int TotalRecovery = 0;
};
/// Fills in amounts and totals of one team, whose entries name their units.
void SumResultStats(std::span<BattleResultStats> team, const ReplayData& recording);
