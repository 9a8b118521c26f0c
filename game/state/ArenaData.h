/// The arena: the player's season, opponents with the teams that they field, and who attacked.
#pragma once

#include "engine/core/DateTime.h"
#include "game/state/DeckData.h"
#include "game/state/UnitData.h"
#include "schema/StageEnums.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class GameInfo;
class SaveForm;
struct PktMsgArenaDefRec;
struct PktMsgArenaDefRec_Piece;
struct PktMsgArenaInitInfo;
struct PktMsgComUser_Piece;
struct PktMsgRankUserUnitStatus;
struct PktMsgUnitStat;
struct PktMsgUnitStat_Piece;
struct PktMsgUserArenaRec;

/// Arena and tower have the same seasons. `userEnd` is the end of the one that the player last took part in, and `hasReward`
/// tells whether that one earned something.
eArenaState GetSeasonState(const GameInfo& info, const DateTime& seasonEnd, const DateTime& userEnd, bool hasReward);

/// A unit as it was fielded, with the statistics that it had then.
struct ArenaUnitInfoData
{
	ArenaUnitInfoData() = default;
	ArenaUnitInfoData(const GameInfo& info, const UnitData& unit, int position);

	int UnitTableID = 0;
	int64_t UnitUID = 0; // 0 for units of others
	int Level = 0;
	int Grade = 0;
	int Evol = 0;
	std::vector<int> SkillLevelList;
	int Pos = 0; // from 1
	::BattleStats BattleStats{};
	int EquipWeaponTID = 0;
	std::vector<int> AddBOIDs; // battle options that complete sets of cores give
	int BattlePower = 0;

	void SetPktData(const GameInfo& info, int index, const PktMsgUnitStat_Piece& unit);
	void SetArenaUnitInfoData(const GameInfo& info, int64_t uid, int tableId, int level, int grade, int evolution,
		int weaponTableId, std::vector<int> skillLevels, int position, std::span<const int> stats);
	/// Counts the skills that the unit has, not their levels: an own unit shows another power in its own screen.
	void SetBattlePower(const GameInfo& info);
	void Keep(SaveForm& form, std::string_view owner, int index);
};

/// Fills the list from what the server tells, without empty places, and gives the power of the whole team.
int SetFieldedUnits(const GameInfo& info, const PktMsgUnitStat& units, std::vector<ArenaUnitInfoData>& out);

/// Another player with a team: an opponent, an attacker, or a place in the ranking.
struct ArenaMatchUserInfoData
{
	int64_t UserUID = 0;
	int UserLevel = 0;
	std::string UserNickName;
	std::string UserSchoolName;
	std::string UserSchoolTag;
	int UserMarkFrm = 0;
	int UserMainUnitIcon = 0;
	int UserArenaTierID = 0;
	int UserArenaScore = 0;
	std::vector<ArenaUnitInfoData> EnemyInfoList;
	DeckAutoSkillData DeckAutoSkill;
	int MatchTeamPow = 0;
	bool bWinFlag = false; // of an attack on the player: it failed
	bool bIsDummy = false; // made up by this device because the server found nobody

	/// For a battle or a replay: without the school, and no longer marked as made up.
	ArenaMatchUserInfoData CopyForBattle() const;
	/// Name, level, marks and school.
	void SetPktUser(const GameInfo& info, const PktMsgComUser_Piece& user);
	/// The opponent that a search found.
	void SetPktSearchEnemeyData(const GameInfo& info, const PktMsgRankUserUnitStatus& found);
	void Keep(SaveForm& form, int index);
};

/// An attack on the player's defence.
struct ArenaBattleLogInfoData
{
	int ScoreFlag = 0;    // score won or lost by it
	uint64_t EndTime = 0; // as the server packs it
	int SlotIdx = 0;
	int64_t RevengeUUID = 0; // 0 when no revenge is offered
	DateTime RevengeTime;    // until then
	ArenaMatchUserInfoData UserInfoData;

	void SetPktData(const GameInfo& info, const PktMsgArenaDefRec_Piece& attack);
	void Keep(SaveForm& form, int index);
};

class ArenaInfoData
{
public:
	bool IsSendSyncPkt = false; // the server has told everything since the login
	DateTime UserEndTime;       // end of the season that the player last took part in
	int WinCount = 0;
	int LoseCount = 0;
	int TopRankCount = 0;
	int Score = 0;
	int SeasonRank = 0;
	int Tier = 0;
	std::optional<ArenaMatchUserInfoData> MatchTeamInfo;
	bool IsMatchOpen = false;                             // found by a paid search, and not fought yet
	std::vector<ArenaBattleLogInfoData> ArenaLogDataList; // the oldest first
	int RematchSlot = -1;                                 // of the record that a battle with its attacker will take
	uint64_t LastDefInfoUpdate = 0;                       // sent back, so that the server tells only what is new
	std::vector<ArenaMatchUserInfoData> ArenaRankingList;
	uint64_t LastRankInfoUpdate = 0;

	eArenaState GetArenaState(const GameInfo& info) const;
	void SetPktData(const PktMsgUserArenaRec& arena);
	void SetPktMsgArenaInitInfo(const GameInfo& info, const PktMsgArenaInitInfo& arena);
	void SetPktDefListData(const GameInfo& info, const PktMsgArenaDefRec& attacks);
	void SetPktRankingData(const GameInfo& info, const PktMsgRankUserUnitStatus& ranking);
	void Keep(SaveForm& form);
};

struct ArenaResultData
{
	bool bWinLose = false;
	int ClearTime = 0;
	int BeforeTier = 0;
	int BeforeScore = 0;
	int AfterTier = 0;
	int AfterScore = 0;
	std::optional<ArenaMatchUserInfoData> MatchUserData;

	void Init();
	/// The opponent, with what the result screen shows.
	void CloneMatchData(const ArenaMatchUserInfoData& opponent);
};
