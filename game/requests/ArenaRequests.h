/// Requests of the arena: season, ranking, defence records, the search for an opponent and the match.
#pragma once

#include "game/requests/Request.h"
#include "game/state/ArenaData.h"
#include "game/state/ReplayData.h"

#include <cstdint>
#include <vector>

Request Send_ReqGetArenaUserInfo();
/// Unserved offline.
Request Send_ReqGetArenaRankingList();
Request Send_ReqArenaSeasonStart();
/// Takes the rewards of the defence records in these slots and deletes them.
Request Send_ReqArenaDefRecDelete(const std::vector<int>& getIdList);
/// Fills `MatchTeamInfo`. `revengeUserData` is null for an ordinary search.
Request Send_ReqArenaEnemySearch(const ArenaBattleLogInfoData* revengeUserData, bool findRanker);
Request Send_ReqArenaGameStart();
/// Fills `ArenaResultData`, and `ArenaReplayData` from what the battle recorded. `allyUIDs` are the player's units by their
/// position in the deck, 0 for an empty one.
Request Send_ReqArenaEnd(bool winlose, int cleartime, const ReplayData& recorded, const std::vector<int64_t>& allyUIDs);
