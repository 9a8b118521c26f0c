/*
 * Answers the arena's requests by changing the arena data in GameInfo and booking prices and
 * prizes through the ledger. A match runs through enemy search, game start and end: the search
 * stores the opponent in MatchTeamInfo, the start takes the ticket, and the end scores against
 * that stored opponent. Answers that change the account finish with Commit, while those that only
 * rank again do not. The checks for missing rows come before anything is paid or granted.
 */
#include "game/localserver/ArenaAnswers.h"

#include "game/localserver/ArenaRivals.h"
#include "game/localserver/Ledger.h"
#include "game/rules/Arena.h"
#include "game/rules/ArenaScore.h"
#include "game/state/GameInfo.h"
#include "game/state/ReplayData.h"

#include <climits>

int ArenaAnswers::Proc_ReqArenaSeasonStart()
{
	ArenaInfoData& arena = *_info.ArenaInfoData;
	_info.RewardList.clear(); // what a battle left there would pass for the season's reward
	// The same end time means that the player is already in this season, so a repeated request
	// pays nothing more.
	if (arena.UserEndTime == _info.ServerData.ArenaSeasonEndTime)
		return LocalResult::kSuccess;
	// Stays null if no battle was fought, which means no reward, and below also no steps to climb.
	// It has to be read before the counts are reset.
	const ArenaPvPRow* tier = arena.WinCount + arena.LoseCount > 0 ? GetCurrentArenaTier(_info) : nullptr;
	if (const RankRewardRow* reward = tier ? GetArenaSeasonReward(_info, tier->TierID) : nullptr)
		_ledger.AddReward(reward->RwdType, reward->RwdIdx, reward->RwdVal);
	arena.UserEndTime = _info.ServerData.ArenaSeasonEndTime;
	arena.WinCount = arena.LoseCount = 0;
	arena.IsMatchOpen = false;
	constexpr int kStepsToClimb = 3;
	// The highest possible score finds the top tier. If its ID is 20, someone who fought starts at
	// 17 at most, and someone who did not at 20 at most. A lower score is left as it is.
	const ArenaPvPRow* top = GetCurrentArenaTierData(_info, INT_MAX);
	const ArenaPvPRow* start = top ? _info.GameTable->FindArenaPvP(top->TierID - (tier ? kStepsToClimb : 0)) : nullptr;
	if (start && arena.Score > start->ReqScore) // or one match a week would keep the best reward
	{
		arena.Score = start->ReqScore;
		arena.Tier = start->TierID;
	}
	// Comes after the new end time and score, since the ranking is made from both.
	RankPlayers();
	return Commit();
}

void ArenaAnswers::RankPlayers()
{
	ArenaInfoData& arena = *_info.ArenaInfoData;
	arena.ArenaRankingList = GetLocalArenaRanking(_info);
	const auto own = std::ranges::find(arena.ArenaRankingList, _info.UserData.UUID, &ArenaMatchUserInfoData::UserUID);
	// Places count from 1, so the first in the list has rank 1. Rank 0 means that the player is
	// not in the ranking.
	arena.SeasonRank = own == arena.ArenaRankingList.end() ? 0 : static_cast<int>(own - arena.ArenaRankingList.begin()) + 1;
}

int ArenaAnswers::Proc_ReqGetArenaUserInfo()
{
	RankPlayers(); // others have won points since the player's last battle
	return LocalResult::kSuccess;
}

int ArenaAnswers::Proc_ReqGetArenaRankingList()
{
	RankPlayers();
	return LocalResult::kSuccess;
}

int ArenaAnswers::Proc_ReqArenaEnemySearch(const ArenaBattleLogInfoData* lost)
{
	ArenaInfoData& arena = *_info.ArenaInfoData;
	// Only remembered here; the attack leaves the log when the battle starts. -1 stands for no
	// rematch.
	arena.RematchSlot = lost ? lost->SlotIdx : -1;
	if (lost)
	{
		arena.MatchTeamInfo = lost->UserInfoData;
		// A rematch replaces the opponent that was searched for, so that match is no longer open.
		arena.IsMatchOpen = false;
		return Commit();
	}
	const ArenaPvPRow* tier = GetCurrentArenaTier(_info);
	ArenaMatchUserInfoData opponent = FindRival(_info);
	// Checked before the price is taken, so a failed search costs nothing.
	if (!tier || opponent.EnemyInfoList.empty())
		return LocalResult::kMissing;
	arena.MatchTeamInfo = std::move(opponent);
	arena.IsMatchOpen = true;
	_ledger.SubGoods(tier->MatchPriceType, tier->MatchPriceValue);
	return Commit();
}

int ArenaAnswers::Proc_ReqArenaDefRecDelete(const std::vector<int>& slots)
{
	_info.RewardList.clear();
	for (const int slot : slots)
	{
		std::vector<ArenaBattleLogInfoData>& log = _info.ArenaInfoData->ArenaLogDataList;
		const auto attack = std::ranges::find(log, slot, &ArenaBattleLogInfoData::SlotIdx);
		// A slot that is not in the log is passed over, so one that is named twice pays once.
		if (attack == log.end())
			continue;
		// Worked out before the erase, which ends the life of the entry.
		const RewardData prize = GetDefencePrize(_info, *attack);
		_ledger.AddReward(prize.Type, prize.Index, prize.Value);
		log.erase(attack);
	}
	return Commit();
}

int ArenaAnswers::Proc_ReqArenaGameStart()
{
	const ArenaPvPRow* tier = GetCurrentArenaTier(_info);
	if (!tier)
		return LocalResult::kMissing;
	_ledger.SubTicket(tier->CostTicketType, tier->CostTicketCnt);
	ArenaInfoData& arena = *_info.ArenaInfoData;
	arena.IsMatchOpen = false;
	// Slots are numbered from 1, so the -1 of an ordinary match removes nothing.
	std::erase_if(arena.ArenaLogDataList, [&arena](const auto& attack) { return attack.SlotIdx == arena.RematchSlot; });
	arena.RematchSlot = -1;
	_info.ArenaReplayData.reset();
	return Commit();
}

int ArenaAnswers::Proc_ReqArenaEnd(bool isWin, int clearTime, const ReplayData& recorded, std::span<const int64_t> allyUIDs)
{
	ArenaInfoData& arena = *_info.ArenaInfoData;
	ArenaResultData& result = *_info.ArenaResultData;
	_info.RewardList.clear();
	result.Init();
	result.bWinLose = isWin;
	result.ClearTime = clearTime;
	// Kept before the score moves, for the comparison of the tiers below.
	result.BeforeScore = arena.Score;
	// Read before the score changes, so the prizes are those of the tier in which the battle was
	// fought.
	const ArenaPvPRow* tier = GetCurrentArenaTier(_info);
	if (!arena.MatchTeamInfo || !tier)
		return LocalResult::kMissing;
	// Both as the preparation has promised
	const int change = GetArenaResultScore(_info, isWin, static_cast<float>(arena.MatchTeamInfo->UserArenaScore));

	_ledger.CheckAchieveClear(eAchieve_CON_TYPE::Ach_ClearArenaBattleByResult, 1, isWin ? 1 : 0);
	if (isWin)
	{
		arena.WinCount++;
		arena.MatchTeamInfo->bWinFlag = true;
		arena.Score += change;
		_ledger.AddReward(eREWARDTYPE::ITEM, tier->MedalID, tier->MedalValue);
		_ledger.AddReward(eREWARDTYPE::ITEM, tier->ItemID, _info.Random.IntInclusive(tier->ItemMin, tier->ItemMax));
	}
	else
	{
		arena.LoseCount++;
		arena.Score -= change;
		// Half the medals, but at least one: 5 gives 2, and 1 gives 1 instead of 0.
		_ledger.AddReward(eREWARDTYPE::ITEM, tier->MedalID, std::max(tier->MedalValue / 2, 1)); // for trying
	}
	arena.Tier = GetCurrentArenaTierData(_info, arena.Score)->TierID;
	result.BeforeTier = GetCurrentArenaTierData(_info, result.BeforeScore)->TierID;
	result.AfterTier = arena.Tier;
	result.AfterScore = arena.Score;
	RankPlayers();
	// Copied last, so that the result carries the win flag set above.
	result.CloneMatchData(*arena.MatchTeamInfo);
	_info.ArenaReplayData = MakeArenaReplay(_info, recorded, allyUIDs);
	return Commit();
}
