/// Whether there are tower seasons, and what one pays for a rank and for the highest floor.
#pragma once

#include "game/state/RewardData.h"
#include "schema/StageEnums.h"

#include <optional>
#include <vector>

class GameInfo;
struct RankRewardRow;

/// The offline server holds no tower season, so offline nothing may promise the tower.
bool IsTowerUnserved(const GameInfo& info);

struct TowerReward
{
	const RankRewardRow* row = nullptr; // null only without any rows of that kind
	int position = 0;                   // among them
};

/// The bracket of a rank or floor; the first one where none fits.
TowerReward GetTowerReward(const GameInfo& info, eContentIdx kind, int rankOrFloor);
std::vector<RewardData> GetTowerRankRewardList(const GameInfo& info, eContentIdx kind, int rankOrFloor);
/// The profile frame that exactly this rank earns.
std::optional<RewardData> GetTowerMarkReward(const GameInfo& info, int rank);
