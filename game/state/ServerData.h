/// What holds for every player at present: the server's clock, the seasons, the market and the campaigns.
#pragma once

#include "engine/core/DateTime.h"
#include "game/state/RecordList.h"
#include "schema/ItemEnums.h"

#include <cstdint>
#include <string>
#include <vector>

class GameInfo;
class SaveForm;
struct MarketSlotData;
struct PktMsgArenaUnitUse;
struct PktMsgSeasonTM;
struct PktMsgServerCommonInfo;
struct PktMsgStoreRndSlot;
struct PktMsgTIDSeasonTM;
struct PktMsgTIDTM;
struct PktMsgTblSvrHotMission;
struct PktMsgTblSvrHotMission_Piece;

/// A mission that the server offers for a while and that no table knows.
struct HotTimeData
{
	int GroupID = 0;
	DateTime StartTime;
	DateTime EndTime;
	int CkActionID = 0;
	int ClearValue = 0;
	int SlotIdx = 0;
	eREWARDTYPE RewardType = eREWARDTYPE::NONE;
	int RewardIndex = 0;
	int RewardValue = 0;

	void SetPktData(const PktMsgTblSvrHotMission_Piece& mission);
	bool IsEnable(const DateTime& now) const { return StartTime < now && now < EndTime; }
};

class ServerData
{
public:
	int MainVersion = 0;
	int SubVersion = 0;
	std::string StrVersion;
	DateTime ServerBaseTime;
	TimeSpan ClientToServerTimeGap; // left over after ServerTimeGap
	int ServerTimeGap = 0;          // seconds from universal time to the server's
	DateTime ArenaSeasonEndTime;
	DateTime ArenaNextSeasonStartTime;
	std::vector<int> BanUnitIDList; // units that this arena season does without
	DateTime SchoolRaidEndTime;
	int SchoolRaidStageTableID = 0;
	DateTime TacticsAnalysisEndTime;
	int TacticsAnalysisStageTableID = 0;
	DateTime TowerSeasonEndTime;
	DateTime TowerNextSeasonStartTime;
	int TowerChapter = 0;
	RecordList<MarketSlotData> RandomMarketList;
	std::vector<HotTimeData> HotTimeList;

	void SetPktLoginCommonInfo(const GameInfo& info, const PktMsgServerCommonInfo& common);
	void SetPktMsgArenaSeasonTM(const PktMsgSeasonTM& season);
	void SetPktMsgArenaUnitUse(const PktMsgArenaUnitUse& units);
	void SetPktSchoolRaid(const PktMsgTIDTM& raid);
	void SetPktTacticsAnalysis(const PktMsgTIDTM& tactics);
	void SetPktTowerSeason(const PktMsgTIDSeasonTM& tower);
	/// Updating keeps the places that the message does not name.
	void SetPktRndSlot(const GameInfo& info, const PktMsgStoreRndSlot& slots, bool bUpdate);
	void SetPktMsgTblSvrHotMission(const PktMsgTblSvrHotMission& missions);
	void Keep(SaveForm& form);
};
