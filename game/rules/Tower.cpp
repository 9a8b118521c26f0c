/*
 * Looks up in the tables what a tower rank or floor pays, and decides whether an entry of the
 * ranking offers a replay. The reward list is put together from two sources: the mark for one
 * exact rank, and the contents of the bracket that GetTowerReward finds.
 */
#include "game/rules/Tower.h"

#include "game/state/GameInfo.h"
#include "game/state/TowerData.h"

TowerReward GetTowerReward(const GameInfo& info, eContentIdx kind, int rankOrFloor)
{
	constexpr int kTowerContent = 6;
	// The first match wins, so the order of the rows matters. With ranks 1, 10, 100, rank 7 stops
	// at 10, position 1; with floors 30, 20, 10, floor 25 stops at 20, also position 1.
	const auto rows = info.GameTable->FindAllRankReward(
		[kind](const RankRewardRow& row) { return row.ContType == kTowerContent && row.ContIdx == static_cast<int>(kind); });
	// Ranks are listed from the best, floors from the highest.
	for (size_t i = 0; i < rows.size(); i++)
		if (kind == eContentIdx::Tower_Rank ? rows[i]->ContVal >= rankOrFloor : rows[i]->ContVal <= rankOrFloor)
			return { rows[i], static_cast<int>(i) };
	// Position 0 also comes with a null row, so check the row before using the position.
	return { rows.empty() ? nullptr : rows.front(), 0 };
}

std::vector<RewardData> GetTowerRankRewardList(const GameInfo& info, eContentIdx kind, int rankOrFloor)
{
	std::vector<RewardData> rewards;
	// Floors have no mark. For ranks it goes in front of the bracket's rewards.
	if (const auto mark = kind == eContentIdx::Tower_Rank ? GetTowerMarkReward(info, rankOrFloor) : std::nullopt)
		rewards.push_back(*mark);
	// Nothing is drawn here: each row found under RwdIdx becomes a reward of its own.
	if (const RankRewardRow* bracket = GetTowerReward(info, kind, rankOrFloor).row)
		for (const RandomRow* row : info.GameTable->FindAllRandom(bracket->RwdIdx))
			rewards.emplace_back(row->ProductType, row->ProductIndex, row->ProductValue);
	return rewards;
}

std::optional<RewardData> GetTowerMarkReward(const GameInfo& info, int rank)
{
	const UserMarkRow* mark = info.GameTable->FindUserMark([rank](const UserMarkRow& row) {
		return row.GroupID == eREWARDTYPE::USERMARK && row.UnLockType == "UnLock_TowerPreRank" && row.UnLockValue == rank;
	});
	return mark ? std::optional(RewardData(eREWARDTYPE::USERMARK, mark->ID, 0)) : std::nullopt;
}

bool HasTowerReplay(const GameInfo& info, const TowerRankingData& entry, int rank)
{
	if (info.NetFlag)
		return rank <= info.GameConfig.TowerReplayRank;
	// Here the rank plays no part, just as the entry plays none with NetFlag set.
	return entry.UserInfo.UID == info.UserData.UUID && !info.TowerData->BestReplay.empty();
}
