/// Requests of the tower: season reset, rankings, a cleared floor and replays.
#pragma once

#include "game/requests/Request.h"
#include "game/state/ResultData.h"
#include "game/state/TowerData.h"

#include <vector>

Request Send_ReqTowerReset();
/// Floor group 0 is the overall ranking.
Request Send_ReqTowerRankingList(int floorGroup);
/// In bytes. A longer one cannot travel.
int GetLargestTowerReplay(const GameInfo& info);
/// A floor that was won. `replayData` is from `ReplayData::ToBytes`, and travels only when the run places high enough.
Request Send_ReqTowerStageEnd(const std::vector<uint8_t>& replayData, int clearFloor, int clearTurn);
/// Fills `TowerReplayData` and `TowerResultData`. Ends as Broken for a damaged replay.
Request Send_ReqGetTowerReplayInfo(const TowerRankingData& rankData, int floor);
