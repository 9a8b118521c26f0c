#include "game/localserver/ClubAnswers.h"

#include "game/base/Utility.h"
#include "game/localserver/Ledger.h"
#include "game/localserver/TestSchools.h"
#include "game/rules/Portal.h"
#include "game/state/GameInfo.h"
#include "game/state/ServerTime.h"

using enum eSchoolMemberType;

static void CountMembers(SchoolData& school)
{
	school.NowMember = static_cast<int>(school.MemberList.size());
	SetSchoolDtmt(school);
}

static auto FindUser(std::vector<SchoolMemberData>& members, int64_t userUID)
{
	return std::ranges::find(members, userUID, &SchoolMemberData::UserUID);
}

int ClubAnswers::Proc_ReqSchoolCreate(const SchoolMarkData& mark, const std::string& name, const std::string& tag,
	eLANGUAGE language, eJoinCondiType joinType, int rankLimit, const std::string& intro, const std::string& notice)
{
	SchoolData school;
	school.SchoolUID = _info.Random.Range(1, 10000); // 0 would be no school
	school.CreateTime = GetCurrentServerTime(_info);
	school.SchoolLevel = 1;
	school.SchoolMark = mark;
	school.SchoolName = name;
	school.SchoolTag = tag;
	school.Language = language;
	school.JoinType = joinType;
	school.RankLimit = rankLimit;
	school.IntroDesc = intro;
	school.NoticeDesc = notice;
	school.MemberList.push_back(MakeMySchoolMemberData(_info, President));
	for (const eSchoolChatType type : { eSchoolChatType::CHAR, eSchoolChatType::CLUB_EVENT, eSchoolChatType::SYSTEM })
		MakeTestSchoolChatData(_info, school, type);
	for (const eSchoolMemberType type : { VicePresident, Member })
		school.MemberList.push_back(MakeTestSchoolMemberData(_info, type));
	CountMembers(school);
	SetSchoolRaidInfo(_info, school);

	_ledger.SubGoods(eGOODSTYPE::CASH, _info.GameConfig.SchoolFoundGemValue);
	_info.UserData.SchoolUID = school.SchoolUID;
	*_info.SchoolData = std::move(school);
	return Commit();
}

int ClubAnswers::Proc_ReqSchoolClubSearch(eLANGUAGE language, const std::string& findString)
{
	_info.SearchSchoolList.clear();
	for (int i = 0; i < _info.GameConfig.SchoolSuggestRndNumber; i++)
		_info.SearchSchoolList.push_back(MakeTestSchoolData(_info, language, findString));
	return LocalResult::kSuccess;
}

int ClubAnswers::Proc_ReqGetSchoolClubJoinTryList()
{
	constexpr size_t kApplicants = 5;
	auto& applicants = _info.SchoolData->JoinWaitMemberList;
	while (applicants.size() < kApplicants)
		applicants.push_back(MakeTestSchoolMemberData(_info, Member));
	return Commit();
}

int ClubAnswers::Proc_ReqSchoolJoinNow(int64_t schoolUID)
{
	const auto found = std::ranges::find(_info.SearchSchoolList, schoolUID, &SchoolData::SchoolUID);
	if (found == _info.SearchSchoolList.end())
		return LocalResult::kMissing;
	SchoolData& school = *_info.SchoolData;
	school.SetData(*found);
	school.MemberList.push_back(MakeMySchoolMemberData(_info, Member));
	school.NowMember = static_cast<int>(school.MemberList.size());
	_info.UserData.SchoolUID = schoolUID;

	SchoolChatData& welcome = school.SchoolChatList.emplace_back();
	welcome.ChatUID = static_cast<int>(school.SchoolChatList.size());
	welcome.ChatType = eSchoolChatType::SYSTEM;
	welcome.ValueID = eChatValueIDType::ChatType_1;
	welcome.MemberData = MakeTestSchoolChatMemberData(school.MemberList.back());
	welcome.SendTime = GetCurrentServerTime(_info);
	return Commit();
}

int ClubAnswers::Proc_ReqSchoolJoin(int64_t schoolUID)
{
	AddUnique(_info.JoinReqSchoolUIDList, schoolUID);
	return LocalResult::kSuccess;
}

int ClubAnswers::Proc_ReqSchoolJoinCancel(int64_t schoolUID)
{
	std::erase(_info.JoinReqSchoolUIDList, schoolUID);
	return LocalResult::kSuccess;
}

int ClubAnswers::Proc_ReqSchoolJoinApply(int64_t userUID)
{
	SchoolData& school = *_info.SchoolData;
	const auto applicant = FindUser(school.JoinWaitMemberList, userUID);
	if (applicant == school.JoinWaitMemberList.end())
		return LocalResult::kMissing;
	SchoolMemberData& member = school.MemberList.emplace_back(std::move(*applicant));
	school.JoinWaitMemberList.erase(applicant);
	member.MemberType = Member;
	member.SchoolExp = 0;
	member.JoinTime = GetCurrentServerTime(_info);
	CountMembers(school);
	return Commit();
}

int ClubAnswers::Proc_ReqSchoolJoinRefuse(int64_t userUID)
{
	auto& applicants = _info.SchoolData->JoinWaitMemberList;
	if (const auto applicant = FindUser(applicants, userUID); applicant != applicants.end())
		applicants.erase(applicant);
	return Commit();
}

int ClubAnswers::Proc_ReqSchoolClubOut(int64_t userUID)
{
	SchoolData& school = *_info.SchoolData;
	if (userUID == _info.UserData.UUID)
		school.ExitSchool(_info);
	else if (const auto member = FindUser(school.MemberList, userUID); member != school.MemberList.end())
		school.MemberList.erase(member);
	else
		return LocalResult::kMissing;
	CountMembers(school);
	return Commit();
}

int ClubAnswers::Proc_ReqSchoolClubMemberGradeSet(int64_t userUID, eSchoolMemberType changeType)
{
	SchoolMemberData* member = _info.SchoolData->FindMember(userUID);
	if (!member)
		return LocalResult::kMissing;
	if (SchoolMemberData* me = _info.SchoolData->MyMemberData(_info); me && changeType == President)
		me->MemberType = VicePresident;
	member->MemberType = changeType;
	return Commit();
}

int ClubAnswers::Proc_ReqSchoolClubInfoUpdate(const SchoolMarkData& mark, eLANGUAGE language, eJoinCondiType joinType,
	int rankLimit, const std::string& intro, const std::string& notice)
{
	SchoolData& school = *_info.SchoolData;
	school.SchoolMark = mark;
	school.Language = language;
	school.JoinType = joinType;
	school.RankLimit = rankLimit;
	school.IntroDesc = intro;
	school.NoticeDesc = notice;
	return Commit();
}

int ClubAnswers::Proc_ReqSchoolClubNameChange(const std::string& name, const std::string& tag, int selectCostIndex)
{
	const SelectCostRow* cost = _info.GameTable->FindSelectCost(_info.GameConfig.SchoolNameEditSelectGroup);
	if (!cost)
		return LocalResult::kMissing;
	if (!name.empty())
		_info.SchoolData->SchoolName = name;
	if (!tag.empty())
		_info.SchoolData->SchoolTag = tag;
	_ledger.SubCost(GetSelectCostData(*cost, selectCostIndex, 1));
	return Commit();
}
