/*
 * Answers the tower requests from the player's own state: entering a new season, the rankings, a
 * won floor and a replay. The reset reads the old `UserEndTime` and `Floor` for rank and pay, and
 * only then overwrites them. What changes the climb ends in `Commit`; rankings and replays merely
 * fill fields of `_info`.
 */
#include "game/localserver/TowerAnswers.h"

#include "engine/core/Codecs.h"
#include "game/localserver/Ledger.h"
#include "game/localserver/TowerClimb.h"
#include "game/rules/Rewards.h"
#include "game/rules/StageChoice.h"
#include "game/rules/Tower.h"
#include "game/state/GameInfo.h"
#include "game/state/ReplayData.h"

int TowerAnswers::Proc_ReqTowerReset()
{
	TowerData& tower = *_info.TowerData;
	const DateTime end = _info.ServerData.TowerSeasonEndTime;
	_info.RewardList.clear(); // what a battle left there would pass for the season's reward
	if (tower.UserEndTime == end)
		return LocalResult::kSuccess;
	// Must come before `tower` is cleared, for the rank follows from the old `UserEndTime` and
	// best runs. Once that season is over, this is its final standing.
	const int rank = GetLocalTowerRank(_info);
	if (rank > 0) // he has been in the tower since
		for (const auto& [kind, value] : { std::pair(eContentIdx::Tower_Rank, rank), { eContentIdx::Tower_Floor, tower.Floor } })
			for (const RewardData& reward : GetTowerRankRewardList(_info, kind, value))
				if (reward.Type != eREWARDTYPE::USERMARK) // the rank itself unlocks it
					_ledger.AddReward(reward.Type, reward.Index, reward.Value);
	// From floor 25 he starts at 12: the packages of floors 1 to 12 are paid at once, and 13 is
	// the next floor that pays.
	const int start = tower.Floor / 2; // floors that he has long outgrown only pay
	for (const StageRow* floor : GetChapterStages(_info, eBattleType::QUEST_ARENA_TOWER, _info.ServerData.TowerChapter))
		if (floor->Section <= start)
			_ledger.AddReward(eREWARDTYPE::PACKAGE, floor->FirstDropID, 1);
	_info.RewardList = GetMergeRewardList(_info.RewardList);
	// Best runs and the replay go too. The new `UserEndTime` makes a repeated request return
	// early.
	tower = {};
	tower.UserEndTime = end;
	tower.TowerPrevRank = rank;
	tower.Floor = start;
	return Commit();
}

int TowerAnswers::Proc_ReqTowerRankingList(int floorGroup)
{
	// A group that is not configured matches nothing, which still succeeds.
	for (const int group : _info.GameConfig.TowerFloorRankList)
		if (floorGroup == 0 || group == floorGroup)
			_info.TowerData->TowerRankingDic[group] = GetLocalTowerRanking(_info, group);
	return LocalResult::kSuccess;
}

int TowerAnswers::Proc_ReqTowerStageEnd(std::span<const uint8_t> replay, int floor, int turns)
{
	const StageRow* stage = _info.GameTable->FindStage([&](const StageRow& row) {
		return row.Type == eBattleType::QUEST_ARENA_TOWER && row.Chapter == _info.ServerData.TowerChapter && row.Section == floor;
	});
	if (!stage)
		return LocalResult::kMissing;
	if (_info.TowerData->Floor == 0) // the month may have changed during his first battle
		_info.TowerData->UserEndTime = _info.ServerData.TowerSeasonEndTime;
	WinTowerFloor(_info, _ledger, *stage, turns, replay);
	return Commit();
}

int TowerAnswers::Proc_ReqGetTowerReplayInfo(int64_t userUID)
{
	if (userUID != _info.UserData.UUID)
		return LocalResult::kMissing;
	std::string bytes;
	try
	{
		// Text that does not decode and bytes that `FromBytes` rejects end alike, with the earlier
		// replay data untouched.
		bytes = FromBase64(_info.TowerData->BestReplay);
	}
	catch (const CodecError&)
	{
		return LocalResult::kMissing;
	}
	const auto replay = ReplayData::FromBytes(_info, { reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size() });
	if (!replay)
		return LocalResult::kMissing;
	_info.TowerReplayData = replay;
	_info.TowerResultData = { .bWinLose = replay->IsWinFlag, .ClearTurn = replay->ClearTurn, .StageID = replay->StageTableID };
	return LocalResult::kSuccess;
}
