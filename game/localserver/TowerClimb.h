/// The tower's season without a server: the player's climb, and the people whom he meets in the rankings.
#pragma once

#include "game/state/TowerData.h"

class Ledger;
struct StageRow;

/// Of the season that the player last took part in, as it stands now or has ended. Floor group 0 is the whole tower, the others
/// have the best runs of one floor. The made-up climbers get higher from day to day, and are the same ones for a whole season.
std::vector<TowerRankingData> GetLocalTowerRanking(const GameInfo& info, int floorGroup);
/// From 1; 0 before his first floor, and below the last place.
int GetLocalTowerRank(const GameInfo& info);

/// Pays for a floor once a season, and remembers the player's best runs. The replay is from `ReplayData::ToBytes`, or empty.
void WinTowerFloor(GameInfo& info, Ledger& ledger, const StageRow& floor, int turns, std::span<const uint8_t> replay);
