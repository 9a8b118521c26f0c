/// The seasons of tower and tactics analysis.
#pragma once

#include "engine/core/DateTime.h"
#include "game/state/ArenaData.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

class GameInfo;
class SaveForm;
struct PktMsgComUser_Piece;
struct PktMsgGetTowerRankingListAck;
struct PktMsgRankTowerUserUnitStatus_Piece;
struct PktMsgTacticsUserInfo;
struct PktMsgTowerResetAck;
struct PktMsgTowerUserInfo;
struct TacticsRewardRow;

/// Another player in a ranking.
struct UserInfoData
{
	int64_t UID = 0;
	int MarkID = 0;
	int MainCharID = 0;
	int Level = 0;
	std::string Name;
	std::string SchoolName;
	std::string SchoolTag;

	void SetPktMsg(const GameInfo& info, const PktMsgComUser_Piece& user);
};

struct TowerRankingData
{
	UserInfoData UserInfo;
	DateTime ClearTime;
	int TopFloor = 0;
	int ClearTurn = 0;
	int ViewCount = 0;
	std::vector<ArenaUnitInfoData> EnemyInfoList;
	int MatchTeamPow = 0;

	void SetPktMsg(const GameInfo& info, const PktMsgRankTowerUserUnitStatus_Piece& entry);
	/// Whether such a result would stand above this one: higher floor, then fewer turns, then earlier.
	bool IsCheckRankedLower(int floor, int turn, const DateTime& clearTime) const;
	/// The run alone, without the player and who has watched it.
	void Keep(SaveForm& form, int index);
};

class TowerData
{
public:
	DateTime UserEndTime; // end of the season that the player last took part in
	int Floor = 0;
	int TowerPrevRank = 0;
	int TowerRank = 0;
	int ViewRewardCount = 0;
	std::map<int, std::vector<TowerRankingData>> TowerRankingDic; // by floor
	std::map<int, uint64_t> RankingStamps;                        // of these lists, from the server
	int ViewCount = 0;
	// What the offline server remembers of the player's season
	std::map<int, TowerRankingData> BestRuns; // by floor, like the rankings
	std::string BestReplay;                   // of the highest floor, in Base64; empty if it was too long

	eArenaState GetTowerState(const GameInfo& info) const;
	/// Null for a floor without a ranking.
	const std::vector<TowerRankingData>* GetRankingList(const GameInfo& info, int floor) const;
	void SetPktMsgTowerUserInfo(const PktMsgTowerUserInfo& tower);
	void SetPktMsgTowerResetAck(const PktMsgTowerResetAck& tower);
	void SetPktMsgGetTowerRankingListAck(const GameInfo& info, const PktMsgGetTowerRankingListAck& rankings);
	void Keep(SaveForm& form);
};

class TacticsAnalysisData
{
public:
	DateTime EndTime;
	int RwdCnt = 0;
	int MaxRank = 0;
	int RwdRank = 0; // of the last battle

	/// The season is over, and with it this record.
	bool IsReset(const GameInfo& info) const;
	/// The best row that this damage reaches, or none.
	static const TacticsRewardRow* GetTacticsRewardData(const GameInfo& info, int64_t totalDamage);
	static int GetRank(const GameInfo& info, int64_t totalDamage);
	void SetPktMsgTacticsUserInfo(const PktMsgTacticsUserInfo& tactics);
	void Keep(SaveForm& form);
};
