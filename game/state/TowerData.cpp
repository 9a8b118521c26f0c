/*
 * Keeps the player's tower season, the rankings of its floors and the record of the tactics
 * analysis. TowerFloorRankList in the config decides which floors have a ranking; storing, reading
 * and saving all go by it. Ranking messages fill TowerRankingDic entry by entry, and
 * GetRankingList hands out pointers into it. Saves hold the player's own runs but not these lists.
 * Tactics ranks are worked out from damage by searching the reward table.
 */
#include "game/state/TowerData.h"

#include "game/protocol/RewardRecords.h"
#include "game/protocol/StageRecords.h"
#include "game/rules/Names.h"
#include "game/rules/Words.h"
#include "game/state/GameInfo.h"
#include "game/state/SaveForm.h"
#include "game/state/ServerTime.h"

#include <algorithm>
#include <tuple>

// Tower ---------------------------------------------------------------------------------------------------------------

void UserInfoData::SetPktMsg(const GameInfo& info, const PktMsgComUser::Piece& user)
{
	UID = static_cast<int64_t>(user.base_.uuid_);
	MarkID = GetUserMarkID(info, eREWARDTYPE::USERMARK, user.base_.GetMark2());
	MainCharID = GetUserMarkID(info, eREWARDTYPE::UNIT, user.base_.GetMark1());
	Level = user.base_.lv_;
	Name = ToPrintable(user.nick_.str_);
	SchoolName = ToPrintable(user.sch_.str_);
	SchoolTag = ToPrintable(user.schTag_.str_);
}

void TowerRankingData::SetPktMsg(const GameInfo& info, const PktMsgRankTowerUserUnitStatus::Piece& entry)
{
	UserInfo.SetPktMsg(info, entry.user_);
	ClearTime = TimeParse(entry.towerInfo_.clearTM_);
	TopFloor = entry.towerInfo_.topFloor_;
	ClearTurn = entry.towerInfo_.clearTurn_;
	ViewCount = static_cast<int>(entry.replayViewCnt_);
	// One call does both: it fills EnemyInfoList and returns the strength of the team.
	MatchTeamPow = SetFieldedUnits(info, entry.units_, EnemyInfoList);
}

bool TowerRankingData::IsCheckRankedLower(int floor, int turn, const DateTime& clearTime) const
{
	// Tuples compare from left to right, and the negated floor puts higher floors first. Floor 21
	// in 30 turns beats floor 20 in 9; on the same floor 9 turns beat 12. An equal result gives
	// false.
	return std::tuple(-floor, turn, clearTime.Ticks()) < std::tuple(-TopFloor, ClearTurn, ClearTime.Ticks());
}

void TowerRankingData::Keep(SaveForm& form, int index)
{
	form.Time(Format("TowerData_Run_ClearTime_{0}", index), ClearTime);
	form.Number(Format("TowerData_Run_TopFloor_{0}", index), TopFloor);
	form.Number(Format("TowerData_Run_ClearTurn_{0}", index), ClearTurn);
	form.Number(Format("TowerData_Run_MatchTeamPow_{0}", index), MatchTeamPow);
	form.Count(Format("TowerData_Run_EnemyInfoList_Count_{0}", index), EnemyInfoList);
	// The prefix carries the index of the run, which keeps the units of different runs under
	// different keys.
	for (size_t i = 0; i < EnemyInfoList.size(); i++)
		EnemyInfoList[i].Keep(form, Format("TowerData_Run_{0}", index), static_cast<int>(i));
}

eArenaState TowerData::GetTowerState(const GameInfo& info) const
{
	return GetSeasonState(info, info.ServerData.TowerSeasonEndTime, UserEndTime, Floor >= 1);
}

static bool IsRanked(const GameInfo& info, int floor)
{
	const std::vector<int>& floors = info.GameConfig.TowerFloorRankList;
	return std::find(floors.begin(), floors.end(), floor) != floors.end();
}

const std::vector<TowerRankingData>* TowerData::GetRankingList(const GameInfo& info, int floor) const
{
	// Static, so that the pointer outlives the call. It tells a ranked floor without entries from
	// an unranked one, which gets null.
	static const std::vector<TowerRankingData> kNobody;
	if (!IsRanked(info, floor))
		return nullptr;
	const auto found = TowerRankingDic.find(floor);
	return found != TowerRankingDic.end() ? &found->second : &kNobody;
}

void TowerData::SetPktMsgTowerUserInfo(const PktMsgTowerUserInfo& tower)
{
	UserEndTime = TimeParse(tower.endTM_.tm_);
	Floor = tower.floor_;
	TowerPrevRank = tower.preRank_;
	TowerRank = tower.rank_;
}

void TowerData::SetPktMsgTowerResetAck(const PktMsgTowerResetAck& tower)
{
	SetPktMsgTowerUserInfo(tower.info_);
	ViewRewardCount = static_cast<int>(tower.viewRwdCnt_);
}

void TowerData::SetPktMsgGetTowerRankingListAck(const GameInfo& info, const PktMsgGetTowerRankingListAck& rankings)
{
	ViewCount = static_cast<int>(rankings.viewCnt_);
	// Comes before any access with [], which would create entries for unranked floors. The view
	// count above is taken over in either case.
	if (!IsRanked(info, rankings.ranking_.floorGroup_))
		return;
	const int floor = rankings.ranking_.floorGroup_;
	// A server may leave out a list that has not changed since this stamp.
	const uint64_t held = std::exchange(RankingStamps[floor], rankings.ranking_.updateTM_);
	// If 500 is held, an empty list stamped 500 means no change and the old entries stay. An empty
	// list stamped 600 is a real one and clears them.
	if (rankings.ranking_.infos_.empty() && rankings.ranking_.updateTM_ == held)
		return;
	std::vector<TowerRankingData>& list = TowerRankingDic[floor];
	list.assign(rankings.ranking_.infos_.size(), {});
	for (size_t i = 0; i < list.size(); i++)
		list[i].SetPktMsg(info, rankings.ranking_.infos_[i]);
}

void TowerData::Keep(SaveForm& form)
{
	form.Time("TowerData_UserEndTime", UserEndTime);
	form.Number("TowerData_Floor", Floor);
	form.Number("TowerData_TowerPrevRank", TowerPrevRank);
	// Goes by the config and not by the map, which is still empty when a fresh object is loaded.
	// The floor serves as index in the keys, and a floor without a run is saved with default
	// values.
	for (const int floor : form.Info.GameConfig.TowerFloorRankList)
		BestRuns[floor].Keep(form, floor);
	form.Text("TowerData_BestReplay", BestReplay);
}

// Tactics analysis ----------------------------------------------------------------------------------------------------

bool TacticsAnalysisData::IsReset(const GameInfo& info) const { return EndTime < GetCurrentServerTime(info); }

const TacticsRewardRow* TacticsAnalysisData::GetTacticsRewardData(const GameInfo& info, int64_t totalDamage)
{
	const auto& ranks = info.GameTable->TacticsRewards;
	// Relies on rows that ascend by RankScore. With scores 100, 500 and 1000 a damage of 700 fails
	// at 1000 and stops at 500. Testing before the decrement lets the unsigned index end at 0 and
	// copes with an empty table.
	for (size_t i = ranks.size(); i-- > 0;)
		if (ranks[i].RankScore <= totalDamage)
			return &ranks[i];
	return nullptr;
}

int TacticsAnalysisData::GetRank(const GameInfo& info, int64_t totalDamage)
{
	const TacticsRewardRow* row = GetTacticsRewardData(info, totalDamage);
	// Damage below the lowest score has rank 0.
	return row ? row->RwdRank : 0;
}

// RwdRank is not in this message and keeps its value from the last battle.
void TacticsAnalysisData::SetPktMsgTacticsUserInfo(const PktMsgTacticsUserInfo& tactics)
{
	RwdCnt = tactics.rwdCnt_;
	MaxRank = tactics.maxRank_;
	EndTime = TimeParse(tactics.endTM_.tm_);
}

void TacticsAnalysisData::Keep(SaveForm& form)
{
	form.Time("Tactics_Local_EndTM", EndTime);
	form.Number("Tactics_Local_RwdCnt", RwdCnt);
	form.Number("Tactics_Local_MaxRank", MaxRank);
	form.Number("Tactics_Local_RwdRank", RwdRank);
}
