/// What the arena's screens work out about scores, tiers and the ranking.
#pragma once

#include "game/state/ArenaData.h"
#include "game/state/GameInfo.h"

/// By the score where the id names no tier, as before a player's first season.
const ArenaPvPRow* GetArenaTierOrByScore(const GameInfo& info, int tierId, int score);
/// Null at the top.
const ArenaPvPRow* GetNextArenaTier(const GameInfo& info, const ArenaPvPRow& tier);
/// The way from this tier to the next, 0 to 1; 1 at the top.
float GetTierProgress(const GameInfo& info, const ArenaPvPRow& tier, float score);
/// "+1.5%"
std::string GetTierBonusText(const ArenaPvPRow& tier);
/// The score that the tier asks for. Once the places of a ranked tier are taken, it is that of the ranking's last player.
int GetTierEntryScore(const GameInfo& info, const ArenaPvPRow& tier);
/// Null for a tier without one.
const RankRewardRow* GetArenaSeasonReward(const GameInfo& info, int tierId);

/// The players of the highest tier, as many as it has places.
std::vector<ArenaMatchUserInfoData> GetTopTierRanking(const GameInfo& info);
bool CanSearchRankersOnly(const GameInfo& info, const ArenaPvPRow& tier);
/// Whether a result moves the player between tiers by score. A server gives its top tier by rank.
bool DoesScoreDecideTier(const GameInfo& info, int beforeScore, int afterScore);
