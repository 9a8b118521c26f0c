/// What a cleared stage drops. The lists of possible rewards and the offline server both read it here.
#pragma once

#include "engine/core/DateTime.h"
#include "game/state/SelectionData.h"

#include <vector>

class GameInfo;
struct StageRow;
struct TacticsRewardRow;

/// A group of the Random sheet, from which a clear draws once.
struct StageDrop
{
	int group;
	int chance; // in percent
};

/// Either every group has 100, and each is drawn from, or a clear draws from one of them.
std::vector<StageDrop> GetStageDrops(const StageRow& stage, const DateTime& day);
/// The group for this clear, or all that have 100, on the day when the battle began.
std::vector<int> DrawStageDrops(const GameInfo& info, const StageRow& stage, const DateTime& day);
/// All that may drop, with the chance of each in percent.
std::vector<RewardInfoData> GetStageDropList(const GameInfo& info, const StageRow& stage);
/// Of the tactics analysis: how many draws its best rank brings in one period, after the account's bonuses.
int GetTacticsRewardLimit(const GameInfo& info, const TacticsRewardRow& rank);
