/*
 * Runs the player's club without a server: founding, searching, joining, applicants, ranks and
 * settings. The club itself is the one in _info.SchoolData, while strangers and other clubs are
 * made up by helpers. A search fills SearchSchoolList, from which Proc_ReqSchoolJoinNow takes its
 * club. Likewise Proc_ReqGetSchoolClubJoinTryList fills JoinWaitMemberList, from which an
 * applicant is either moved to the members or erased. Changes to the state are finished with
 * Commit, apart from a search.
 */
#include "game/localserver/ClubAnswers.h"

#include "engine/core/Text.h"
#include "game/base/FLocalizeString.h"
#include "game/base/Utility.h"
#include "game/localserver/ClubLife.h"
#include "game/localserver/Ledger.h"
#include "game/localserver/MadeUpClubs.h"
#include "game/rules/MadeUpTexts.h"
#include "game/rules/Portal.h"
#include "game/state/GameInfo.h"
#include "game/state/ServerTime.h"

using enum eSchoolMemberType;

static constexpr eChatValueIDType kHasJoined = eChatValueIDType::ChatType_1, kIsExpelled = eChatValueIDType::ChatType_3,
								  kIsPresident = eChatValueIDType::ChatType_4;

// NowMember is a copy of the list's size, so whoever adds or removes members has to call this
// afterwards.
static void CountMembers(SchoolData& school)
{
	school.NowMember = static_cast<int>(school.MemberList.size());
	SetSchoolDtmt(school);
}

static auto FindUser(std::vector<SchoolMemberData>& members, int64_t userUID)
{
	return std::ranges::find(members, userUID, &SchoolMemberData::UserUID);
}

// Compares with the numbered texts of the made-up clubs, in the current language and without
// regard to case. The player's own club is not among them. The name comes first, so if both are
// taken the answer speaks of the name.
int ClubAnswers::Proc_ReqSchoolClubNameSameChk(const std::string& name, const std::string& tag) const
{
	const auto isTaken = [this](std::string_view stem, const std::string& wanted) {
		for (int club = CountTexts(_info, stem); club > 0; club--)
			if (EqualsIgnoreCase(_info.Texts.GetText(NumberedKey(stem, club)), wanted))
				return true;
		return false;
	};
	if (isTaken("Club_Name", name))
		return static_cast<int>(eZAVErr::SVR_CLUB_CRE_ERR_EXIST_CLUB_NAME);
	return isTaken("Club_Tag", tag) ? static_cast<int>(eZAVErr::SVR_CLUB_CRE_ERR_EXIST_CLUB_TAG) : LocalResult::kSuccess;
}

// The club is put together in a local variable and moved into _info.SchoolData only when it is
// complete. What needs it there, such as the notices, follows after that.
int ClubAnswers::Proc_ReqSchoolCreate(const SchoolMarkData& mark, const std::string& name, const std::string& tag,
	eLANGUAGE language, eJoinCondiType joinType, int rankLimit, const std::string& intro, const std::string& notice)
{
	SchoolData school;
	school.SchoolUID = _info.Random.Range(1000, 10000); // below are those that others founded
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
	// Two made-up companions join at the founding. If none can be made up for a rank, the club
	// just starts smaller.
	for (const eSchoolMemberType type : { VicePresident, Member })
		if (auto friendOfMine = MakeUpMember(_info, _info.Random, school, type))
		{
			// Nobody can have joined a new club before it was founded, or have earned anything for
			// it.
			friendOfMine->JoinTime = school.CreateTime;
			friendOfMine->SchoolExp = 0;
			school.MemberList.push_back(*friendOfMine);
		}
	CountMembers(school);
	SetSchoolRaidInfo(_info, _info.Random, school);

	_ledger.SubGoods(eGOODSTYPE::CASH, _info.GameConfig.SchoolFoundGemValue);
	_info.UserData.SchoolUID = school.SchoolUID;
	// Whoever has a club of his own no longer waits for an answer from others.
	_info.JoinReqSchoolUIDList.clear();
	*_info.SchoolData = std::move(school);
	for (const SchoolMemberData& member : _info.SchoolData->MemberList)
		if (member.MemberType != President)
			PostClubNotice(_info, member, kHasJoined);
	GreetPlayer(_info);
	return Commit();
}

int ClubAnswers::Proc_ReqSchoolClubSearch(eLANGUAGE language, const std::string& findString)
{
	_info.SearchSchoolList = FindMadeUpClubs(_info, language, findString);
	return LocalResult::kSuccess;
}

int ClubAnswers::Proc_ReqGetSchoolClubJoinTryList()
{
	constexpr size_t kApplicants = 5;
	SchoolData& school = *_info.SchoolData;
	// Fills up to five, counting those who already wait: with three waiting, at most two are
	// added. The limit of 30 tries ends the loop when RankLimit turns down nearly everybody, or
	// when the club is private and nobody passes.
	for (int stranger = 0; stranger < 30 && school.JoinWaitMemberList.size() < kApplicants; stranger++)
		if (const auto applicant = MakeUpMember(_info, _info.Random, school, Member);
			applicant && applicant->UserLevel >= school.RankLimit && school.JoinType != eJoinCondiType::Private)
			school.JoinWaitMemberList.push_back(*applicant);
	return Commit();
}

int ClubAnswers::Proc_ReqSchoolJoinNow(int64_t schoolUID)
{
	const auto found = std::ranges::find(_info.SearchSchoolList, schoolUID, &SchoolData::SchoolUID);
	if (found == _info.SearchSchoolList.end())
		return LocalResult::kMissing;
	// Hands over a copy, so the entry in the search result stays whole.
	JoinClub(_info, SchoolData(*found));
	return Commit();
}

int ClubAnswers::Proc_ReqSchoolJoin(int64_t schoolUID)
{
	// Only notes the application, and only once per club. Joining itself is done by
	// Proc_ReqSchoolJoinNow.
	AddUnique(_info.JoinReqSchoolUIDList, schoolUID);
	return Commit();
}

int ClubAnswers::Proc_ReqSchoolJoinCancel(int64_t schoolUID)
{
	std::erase(_info.JoinReqSchoolUIDList, schoolUID);
	return Commit();
}

int ClubAnswers::Proc_ReqSchoolJoinApply(int64_t userUID)
{
	SchoolData& school = *_info.SchoolData;
	const auto applicant = FindUser(school.JoinWaitMemberList, userUID);
	if (applicant == school.JoinWaitMemberList.end())
		return LocalResult::kMissing;
	// Moved out before the entry is erased, as erasing invalidates the iterator. The two lists are
	// separate vectors, so growing one does not disturb the other.
	SchoolMemberData& member = school.MemberList.emplace_back(std::move(*applicant));
	school.JoinWaitMemberList.erase(applicant);
	member.MemberType = Member;
	member.SchoolExp = 0;
	member.JoinTime = GetCurrentServerTime(_info);
	PostClubNotice(_info, member, kHasJoined);
	CountMembers(school);
	return Commit();
}

int ClubAnswers::Proc_ReqSchoolJoinRefuse(int64_t userUID)
{
	auto& applicants = _info.SchoolData->JoinWaitMemberList;
	if (const auto applicant = FindUser(applicants, userUID); applicant != applicants.end())
		applicants.erase(applicant);
	// An applicant who is no longer there counts as refused, so this is no error.
	return Commit();
}

// Serves both for leaving and for expelling: the player's own id takes him out through ExitSchool,
// any other must belong to a member.
int ClubAnswers::Proc_ReqSchoolClubOut(int64_t userUID)
{
	SchoolData& school = *_info.SchoolData;
	if (userUID == _info.UserData.UUID)
		school.ExitSchool(_info);
	else if (const auto member = FindUser(school.MemberList, userUID); member != school.MemberList.end())
	{
		// Posted before the erase, after which the member's data is gone.
		PostClubNotice(_info, *member, kIsExpelled);
		school.MemberList.erase(member);
	}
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
	// The player steps down before the new rank is given. If he names himself president, both are
	// the same entry, and the next assignment makes him president again.
	if (SchoolMemberData* me = _info.SchoolData->MyMemberData(_info); me && changeType == President)
		me->MemberType = VicePresident;
	member->MemberType = changeType;
	if (changeType == President)
		PostClubNotice(_info, *member, kIsPresident);
	return Commit();
}

// Leaves out name and tag, which cost something and go through Proc_ReqSchoolClubNameChange.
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
	// Any answer but zero is an error and is passed on, which relies on kSuccess being 0. It is
	// asked before the first change, so a taken name costs nothing and leaves the tag alone too.
	if (const int taken = Proc_ReqSchoolClubNameSameChk(name, tag))
		return taken;
	// An empty name or tag means that the present one stays.
	if (!name.empty())
		_info.SchoolData->SchoolName = name;
	if (!tag.empty())
		_info.SchoolData->SchoolTag = tag;
	_ledger.SubCost(GetSelectCostData(*cost, selectCostIndex, 1));
	return Commit();
}
