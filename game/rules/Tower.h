/// What a tower season pays for a rank and for the highest floor, and whose battles can be watched.
#pragma once

#include "game/state/RewardData.h"
#include "schema/StageEnums.h"

#include <optional>
#include <vector>

class GameInfo;
struct RankRewardRow;
struct TowerRankingData;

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

/// A server has the battles of the first places. Offline there is only the player's own, on this device.
bool HasTowerReplay(const GameInfo& info, const TowerRankingData& entry, int rank);
