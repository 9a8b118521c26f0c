/*
 * Answers the arena screens' questions from the tier table, the ranking list and the
 * configuration, without changing any of them. Tiers form a ladder by TierID, where the next tier
 * is the one whose id is higher by one, so a gap in the ids would look like the top.
 */
#include "game/rules/ArenaScore.h"

#include "game/base/Formats.h"
#include "game/base/Utility.h"
#include "game/rules/Arena.h"
#include "game/state/ArenaData.h"

static constexpr int kArenaContent = 5; // ContType of its season rewards

const ArenaPvPRow* GetArenaTierOrByScore(const GameInfo& info, int tierId, int score)
{
	const ArenaPvPRow* tier = info.GameTable->FindArenaPvP(tierId);
	return tier ? tier : GetCurrentArenaTierData(info, score);
}

const ArenaPvPRow* GetNextArenaTier(const GameInfo& info, const ArenaPvPRow& tier)
{
	return info.GameTable->FindArenaPvP(tier.TierID + 1);
}

float GetTierProgress(const GameInfo& info, const ArenaPvPRow& tier, float score)
{
	const ArenaPvPRow* next = GetNextArenaTier(info, tier);
	if (!next)
		return 1;
	// A score of 1050 between thresholds of 1000 and 1200 gives 0.25. The clamp covers a player
	// whose tier does not match his score.
	const float share = Division(score - static_cast<float>(tier.ReqScore), static_cast<float>(next->ReqScore - tier.ReqScore));
	return std::clamp(share, 0.0f, 1.0f);
}

// Stat counts tenths of a percent, so 15 becomes 1.5.
std::string GetTierBonusText(const ArenaPvPRow& tier) { return ToPercent(static_cast<float>(tier.Stat) * 0.1f, true); }

int GetTierEntryScore(const GameInfo& info, const ArenaPvPRow& tier)
{
	const std::vector<ArenaMatchUserInfoData>& ranking = info.ArenaInfoData->ArenaRankingList;
	const bool isFull =
		tier.ReqRank > 0 && std::ranges::count(ranking, tier.TierID, &ArenaMatchUserInfoData::UserArenaTierID) >= tier.ReqRank;
	// A full tier has at least one player in the ranking, so the list cannot be empty here.
	return isFull ? ranking.back().UserArenaScore : tier.ReqScore;
}

const RankRewardRow* GetArenaSeasonReward(const GameInfo& info, int tierId)
{
	return info.GameTable->FindRankReward(
		[tierId](const RankRewardRow& row) { return row.ContType == kArenaContent && row.ContIdx == tierId; });
}

std::vector<ArenaMatchUserInfoData> GetTopTierRanking(const GameInfo& info)
{
	// Without any tiers both stay 0 and the list comes out empty.
	int topTier = 0, places = 0;
	for (const ArenaPvPRow& tier : info.GameTable->ArenaPvPs)
	{
		topTier = std::max(topTier, tier.TierID);
		places = std::max(places, tier.ReqRank);
	}
	std::vector<ArenaMatchUserInfoData> players;
	for (const ArenaMatchUserInfoData& player : info.ArenaInfoData->ArenaRankingList)
		if (player.UserArenaTierID == topTier && std::ssize(players) < places)
			players.push_back(player);
	return players;
}

bool CanSearchRankersOnly(const GameInfo& info, const ArenaPvPRow& tier)
{
	return tier.TierID >= info.GameConfig.ArenaMaxTier &&
		std::ssize(info.ArenaInfoData->ArenaRankingList) >= info.GameConfig.ArenaRankerUserCount;
}

bool DoesScoreDecideTier(const GameInfo& info, int beforeScore, int afterScore)
{
	if (!info.NetFlag)
		return true;
	// A rise is measured against the tier below ArenaMaxTier and a fall against ArenaMaxTier
	// itself. If that is 10, a win looks at the threshold of tier 9 and a loss at that of tier 10.
	// A player who started below the threshold moves by score, as does one for whom the table has
	// no such tier.
	const ArenaPvPRow* threshold =
		info.GameTable->FindArenaPvP(info.GameConfig.ArenaMaxTier - (afterScore >= beforeScore ? 1 : 0));
	return !threshold || beforeScore < threshold->ReqScore;
}
