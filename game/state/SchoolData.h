/// The player's school: members, missions, raid, boosts and chat. Also the schools that a search found.
#pragma once

#include "engine/core/DateTime.h"
#include "game/tables/GameTable.h"
#include "schema/AppEnums.h"
#include "schema/SchoolEnums.h"

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class GameInfo;
class SaveForm;
struct PktMsgActionTgt;
struct PktMsgChatClubEvtChkAck;
struct PktMsgChatClubPack;
struct PktMsgComChat;
struct PktMsgComChat_Piece;
struct PktMsgComSch_Club_Dtmt;
struct PktMsgComSch_Club_Raid;
struct PktMsgNotiSch_RaidInfo;
struct PktMsgSchAchv;
struct PktMsgSchActOpt;
struct PktMsgSchActOpt_Piece;
struct PktMsgSchRaidEndAck;
struct PktMsgSchRaidInfo;
struct PktMsgSchRaidRec_Piece;
struct PktMsgSchool;
struct PktMsgSchool_Club;
struct PktMsgSchool_Mem;
struct PktMsgStream;
struct PktMsgUIDVals;

/// The emblem: a frame, and in it a picture that its president moved, turned and scaled.
struct SchoolMarkData
{
	bool ShowCustom = false;
	int FrameID = 0;
	int CustomImageID = 0;
	float CustomPosX = 0;
	float CustomPosY = 0;
	float CustomRot = 0;
	float CustomScale = 0;

	void Copy(const SchoolMarkData& other) { *this = other; }
	void SetDefaultMark(const GameInfo& info);
	PktMsgStream GetPktData() const;
	/// Too few bytes give the default emblem.
	void SetPktData(const GameInfo& info, const PktMsgStream& emblem);
	void Keep(SaveForm& form);
	bool operator==(const SchoolMarkData&) const = default;
};

struct SchoolMemberData
{
	eSchoolMemberType MemberType = eSchoolMemberType::None;
	int SchoolExp = 0;
	int64_t UserUID = 0;
	int UserMarkID = 0;
	int UserMainCharID = 0;
	int UserLevel = 0;
	std::string UserName;
	DateTime JoinTime;
	DateTime LastLoginTime;
	std::array<int, 4> DepartmentLevels{};
	int SchoolAchvPT = 0;

	void SetPktMemberData(const GameInfo& info, const PktMsgSchool_Mem& member);
	void Keep(SaveForm& form, std::string_view owner, int index);
};

struct SchoolAchieveGroupData
{
	int GID = 0;
	int Index = 0;        // within the group
	int CurrentValue = 0; // -1 when closed
	bool bReward = false;
	const SchoolAchieveRow* TableData = nullptr;

	void SetPktData(int groupId, int index, const SchoolAchieveRow& row, int missing, bool taken);
};

struct SchoolRaidUserData
{
	SchoolRaidUserData() = default;
	explicit SchoolRaidUserData(const SchoolMemberData& member);

	int64_t UserUID = 0;
	int UserMarkID = 0;
	int UserMainCharID = 0;
	std::string UserName;
	int RaidDmg = 0;

	void SetPktRaidUserData(const GameInfo& info, const PktMsgSchRaidRec_Piece& record);
	void Keep(SaveForm& form, std::string_view owner, int index);
};

/// A boost that runs for some members.
struct SchoolAccountOptionData
{
	int TableID = 0;
	DateTime EndTime;
	std::vector<int64_t> MemberUIDList;
	const AccountOptionRow* TableData = nullptr;

	void SetPktMsgSchActOptData(const GameInfo& info, const PktMsgSchActOpt_Piece& option);
};

struct SchoolChatMemberData
{
	eSchoolMemberType MemberType = eSchoolMemberType::None;
	int64_t UserUID = 0;
	int UserMarkID = 0;
	int UserMainCharID = 0;
	std::string UserName;

	void GetMemberChatData(const SchoolMemberData& member);
	void Keep(SaveForm& form, std::string_view owner, int index);
};

struct SchoolChatData
{
	int ChatUID = 0;
	eSchoolChatType ChatType = eSchoolChatType::SYSTEM;
	SchoolChatMemberData MemberData;
	DateTime SendTime;
	std::string Text;
	eChatValueIDType ValueID = eChatValueIDType::NONE;
	std::vector<SchoolChatMemberData> HeartMemberList; // who liked an event

	void SetPktMsgComChatPiece(const GameInfo& info, const PktMsgComChat_Piece& line);
	void Keep(SaveForm& form, std::string_view owner, int index);
};

class SchoolData
{
public:
	int RefreshCount = 0;
	int64_t SchoolUID = 0; // 0 for no school
	DateTime CreateTime;
	int SchoolLevel = 0;
	int SchoolExp = 0;
	int64_t ManagementGoods = 0;
	std::string SchoolName;
	std::string SchoolTag;
	eLANGUAGE Language = eLANGUAGE::KOR;
	eJoinCondiType JoinType = eJoinCondiType::Invite;
	int RankLimit = 0;
	std::string IntroDesc;
	std::string NoticeDesc;
	std::array<int, 4> DepartmentTopLevel{}; // from eDepartmentType::Physical on
	std::array<int, 4> DepartmentTotalLevel{};
	SchoolMarkData SchoolMark;
	int RefreshMemberCount = 0;
	int NowMember = 0;
	std::vector<SchoolMemberData> MemberList;
	int JoinWaitMemberCount = 0;
	std::vector<SchoolMemberData> JoinWaitMemberList;
	int RefreshAchieveCount = 0;
	int AchiveScore = 0;
	std::vector<SchoolAchieveGroupData> SchoolAchieveGroupList;
	int RaidPrevTotalDmg = 0;
	std::vector<SchoolRaidUserData> RankingList; // the most damage first
	DateTime RaidRewardTime;
	int RaidNowTotalDmg = 0;
	int RefreshActOptCount = 0;
	std::vector<SchoolAccountOptionData> SchoolAccountOptionList;
	std::vector<SchoolChatData> SchoolChatList; // the oldest first

	int MaxMember(const GameInfo& info) const;
	SchoolMemberData* FindMember(int64_t userUid);
	const SchoolMemberData* FindMember(int64_t userUid) const { return const_cast<SchoolData*>(this)->FindMember(userUid); }
	/// The player, brought up to date first. None for somebody who is no member.
	SchoolMemberData* MyMemberData(const GameInfo& info);
	void SortSchoolChat(const GameInfo& info);
	void SetData(const SchoolData& other);
	/// The player has left: empties the school of `info`, whichever record this is.
	void ExitSchool(GameInfo& info);

	// The server counts its changes. A gap means that something was missed, and marks the school as out of date.

	void SetRefreshCount(GameInfo& info, int count, bool isForce);
	void SetRefreshMermberCount(GameInfo& info, int count, bool isForce);
	void SetRefreshAchieveCount(GameInfo& info, int count, bool isForce);
	void SetRefreshActOptCount(GameInfo& info, int count, bool isForce);

	void SetPktClubData(const GameInfo& info, const PktMsgSchool_Club& club);
	void SetPktDtmtInfoUpdate(const PktMsgComSch_Club_Dtmt& departments);
	void SetPktRaidScoreData(const PktMsgComSch_Club_Raid& raid);
	/// An empty list changes nothing.
	void SetPktMemberData(const GameInfo& info, const PktMsgSchool& school);
	void SetPktMemberGradeSet(const PktMsgUIDVals& grades);
	void SetPktSchoolAchiveData(const GameInfo& info, const PktMsgSchAchv& missions);
	void SetPktRaidEndData(const GameInfo& info, const PktMsgSchRaidEndAck& result);
	void SetPktRaidData(const GameInfo& info, const PktMsgNotiSch_RaidInfo& raid);
	void SetPktRaidInfoData(const GameInfo& info, const PktMsgSchRaidInfo& raid);
	void SetPktMsgSchActOpt(const GameInfo& info, const PktMsgSchActOpt& options, bool isUpdate);
	void SetPktSchoolChatPack(const GameInfo& info, const PktMsgChatClubPack& chat);
	void SetPktSchoolChatMessage(const GameInfo& info, const PktMsgComChat& chat);
	/// Somebody likes an event.
	void SetPktSchoolEventActionNoti(const PktMsgActionTgt& action);
	void SetPktSchoolChatEventAck(const PktMsgChatClubEvtChkAck& answer);
	void Keep(SaveForm& form);

private:
	void AddChat(SchoolChatData chat);
	void SortRanking();
};
