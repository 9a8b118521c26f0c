/*
 * Takes over what the server announces for all players: version, clock, seasons, banned units,
 * market places and timed missions. A login message enters through SetPktLoginCommonInfo, which
 * sets the clock and hands each remaining part to its own setter. These setters replace what they
 * held before, except that the market can also be updated place by place. Keep stores only arena,
 * raid, tactics and market; the rest has to come from a message again.
 */
#include "game/state/ServerData.h"

#include "game/protocol/AccountRecords.h"
#include "game/protocol/ArenaRecords.h"
#include "game/protocol/ShopRecords.h"
#include "game/protocol/ValueRecords.h"
#include "game/state/GameInfo.h"
#include "game/state/SaveForm.h"
#include "game/state/ServerTime.h"
#include "game/state/ShopData.h"

void HotTimeData::SetPktData(const PktMsgTblSvrHotMission::Piece& mission)
{
	GroupID = mission.GroupID;
	StartTime = TimeParse(mission.StartTime.tm_);
	EndTime = TimeParse(mission.EndTime.tm_);
	CkActionID = static_cast<int>(mission.CkActionID);
	ClearValue = static_cast<int>(mission.ClearValue);
	SlotIdx = mission.SlotIdx;
	RewardType = mission.Reward.tp_;
	RewardIndex = static_cast<int>(mission.Reward.idx_);
	RewardValue = static_cast<int>(mission.Reward.val_);
}

void ServerData::SetPktLoginCommonInfo(const GameInfo& info, const PktMsgServerCommonInfo& common)
{
	// A message numbered 0 is skipped as a whole, so clock, seasons and lists stay as they were.
	if (common.verNum_ == 0)
		return;
	MainVersion = static_cast<int>(common.ver_.verMain_);
	SubVersion = static_cast<int>(common.ver_.verSub_);
	StrVersion = common.ver_.GetStr();
	// The message counts the gap the other way round, so its sign is turned: -32400 becomes 32400,
	// nine hours ahead of universal time. Unsigned arithmetic wraps instead of overflowing.
	ServerTimeGap = static_cast<int>(0 - static_cast<uint32_t>(common.gmTMGap_));
	ServerBaseTime = TimeParse(common.svrTM_.tm_);
	// Needs the two fields set just above. If the server says 12:00:05 and the device's shifted
	// clock 12:00:00, five seconds remain, which GetCurrentServerTime adds again.
	ClientToServerTimeGap = ServerBaseTime - info.Clock.UtcNow().AddSeconds(ServerTimeGap);
	SetPktMsgArenaSeasonTM(common.arenaTM_);
	SetPktMsgArenaUnitUse(common.unitBan_);
	SetPktSchoolRaid(common.schRaid_);
	SetPktTacticsAnalysis(common.tactics_);
	SetPktTowerSeason(common.tower_);
	SetPktRndSlot(info, common.rndSlot_, false);
	SetPktMsgTblSvrHotMission(common.reflash_.hotMission_);
}

void ServerData::SetPktMsgArenaSeasonTM(const PktMsgSeasonTM& season)
{
	ArenaSeasonEndTime = TimeParse(season.endTM_.tm_);
	ArenaNextSeasonStartTime = TimeParse(season.nextTM_.tm_);
}

void ServerData::SetPktMsgArenaUnitUse(const PktMsgArenaUnitUse& units)
{
	// The message holds the complete list, so an empty one lifts all bans.
	BanUnitIDList.clear();
	for (const PktMsgArenaUnitUse::Piece& piece : units.infos_)
		BanUnitIDList.push_back(static_cast<int>(piece.tid_));
}

void ServerData::SetPktSchoolRaid(const PktMsgTIDTM& raid)
{
	SchoolRaidEndTime = TimeParse(raid.tm_.tm_);
	SchoolRaidStageTableID = static_cast<int>(raid.tid_);
}

void ServerData::SetPktTacticsAnalysis(const PktMsgTIDTM& tactics)
{
	TacticsAnalysisEndTime = TimeParse(tactics.tm_.tm_);
	TacticsAnalysisStageTableID = static_cast<int>(tactics.tid_);
}

void ServerData::SetPktTowerSeason(const PktMsgTIDSeasonTM& tower)
{
	TowerSeasonEndTime = TimeParse(tower.seasonTM_.endTM_.tm_);
	TowerNextSeasonStartTime = TimeParse(tower.seasonTM_.nextTM_.tm_);
	TowerChapter = static_cast<int>(tower.tid_);
}

void ServerData::SetPktRndSlot(const GameInfo& info, const PktMsgStoreRndSlot& slots, bool bUpdate)
{
	// Without this a full list would keep places that the server has dropped. If a place is named
	// twice, the later piece overwrites the earlier.
	if (!bUpdate)
		RandomMarketList.clear();
	for (const PktMsgStoreRndSlot::Piece& piece : slots.infos_)
		RandomMarketList.FindOrAdd(piece.tid_).SetPktData(info, piece);
}

void ServerData::SetPktMsgTblSvrHotMission(const PktMsgTblSvrHotMission& missions)
{
	HotTimeList.assign(missions.infos_.size(), {});
	for (size_t i = 0; i < HotTimeList.size(); i++)
		HotTimeList[i].SetPktData(missions.infos_[i]);
}

void ServerData::Keep(SaveForm& form)
{
	form.Time("ServerData_ArenaSeasonEndTime", ArenaSeasonEndTime);
	form.Time("ServerData_ArenaNextSeasonStartTime", ArenaNextSeasonStartTime);
	// The count has to come before the loop, which runs over the size that the list has after this
	// call.
	form.Count("ServerData_BanUnitIDList_Count", BanUnitIDList);
	for (size_t i = 0; i < BanUnitIDList.size(); i++)
		form.Number(Format("ServerData_BanUnitIDList_{0}", i), BanUnitIDList[i]);
	form.Time("ServerData_SchoolRaidEndTime", SchoolRaidEndTime);
	form.Number("ServerData_SchoolRaidStageTableID", SchoolRaidStageTableID);
	form.Time("ServerData_TacticsAnalysisEndTime", TacticsAnalysisEndTime);
	form.Number("ServerData_TacticsAnalysisStageTableID", TacticsAnalysisStageTableID);
	form.Records("RandomMarket_Count", RandomMarketList);
}
