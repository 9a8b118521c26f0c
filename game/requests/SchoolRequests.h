/// Requests of the school (guild; a club on the wire): reading, finding, founding, joining and managing it, and its missions.
#pragma once

#include "game/requests/Request.h"
#include "game/state/SchoolData.h"

#include <cstdint>
#include <string>
#include <vector>

// Reads. The server answers with data only if its change counter differs from ours, or with `force`.

Request Send_ReqGetSchoolClubInfo(bool force);
Request Send_ReqGetSchoolClubMemberInfo(bool force);
Request Send_ReqSchoolAchiveInfo(bool force);
Request Send_ReqGetSchoolClubActOptInfo(bool force);

/// Fills `SearchSchoolList` and `JoinReqSchoolUIDList`.
Request Send_ReqSchoolClubSearch(eLANGUAGE lang, const std::string& findString);
/// Refused without a message for a name or tag that is taken. The record is a `PktMsgSchClubNameTagChk`.
Request Send_ReqSchoolClubNameSameChk(const std::string& name, const std::string& tag, int selCost);
Request Send_ReqSchoolCreate(const SchoolMarkData& markData, const std::string& name, const std::string& tag, eLANGUAGE lang,
	eJoinCondiType joinType, int rankLimit, const std::string& intro, const std::string& notice);

/// For whoever looks at the school's screens while his application is accepted.
void TellOfMembership();

/// Joins a public school.
Request Send_ReqSchoolJoinNow(int64_t schoolUID);
/// Applies to one that chooses its members.
Request Send_ReqSchoolJoin(int64_t schoolUID);
Request Send_ReqSchoolJoinCancel(int64_t schoolUID);
// When a refusal tells that the application is gone, take it off the list of the player's own, or of the school's
void ForgetApplication(int64_t schoolUID);
void ForgetApplicant(int64_t userUID);
/// Fills the school's `JoinWaitMemberList`.
Request Send_ReqGetSchoolClubJoinTryList();
Request Send_ReqSchoolJoinRefuse(int64_t schoolUID, int64_t joinUserUID);
Request Send_ReqSchoolClubJoinAccept(int64_t joinUserUID);
/// The player's own uid leaves or disbands the school; a member's expels that member.
Request Send_ReqSchoolClubOut(int64_t targetUserUID);

Request Send_ReqSchoolClubMemberGradeSet(int64_t userUID, eSchoolMemberType changeType);
Request Send_ReqSchoolClubInfoUpdate(const SchoolMarkData& markData, eLANGUAGE lang, eJoinCondiType joinType, int rankLimit,
	const std::string& intro, const std::string& notice);
Request Send_ReqSchoolClubNameChange(const std::string& changeName, const std::string& changeTag, int selectCostIndex);

/// The reward of a mission of the whole school.
Request Send_ReqSchoolClubAchvRwdTake(const SchoolAchieveGroupData& data);
/// Those of the member's own missions, by Achieve row.
Request Send_ReqSchoolClubMemberAchvRwdTake(const std::vector<int>& idList);
