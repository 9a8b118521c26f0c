/// The coaches whom an arena without a server makes up: whom the player meets, and who comes to him.
#pragma once

#include "game/state/ArenaData.h"
#include "game/state/RewardData.h"

class Ledger;

/// From the player's own step. The higher it is, the closer comes the rival to his strongest team, but nobody on a step has less
/// than its rows say. At the top it is somebody who stands next to him in the ranking.
ArenaMatchUserInfoData FindRival(const GameInfo& info);

/// The top tier's of the season that the player last took part in, as it stands now or has ended: the best first, and the player
/// as soon as he is one of them. The others are the same people for a whole season, and win more from day to day.
std::vector<ArenaMatchUserInfoData> GetLocalArenaRanking(const GameInfo& info);

/// Once a night some try the player's defence team, if he has one. The log has them with their prize, and what was held brings
/// points. A prize for which the log has no more room comes by mail.
void ReceiveRivals(GameInfo& info, Ledger& ledger);
/// What the player may take for an attack in the log, held or not.
RewardData GetDefencePrize(const GameInfo& info, const ArenaBattleLogInfoData& attack);
