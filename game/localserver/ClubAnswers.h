/// Offline school clubs: founding, finding, joining and managing them. All other players are made up.
#pragma once

#include "game/localserver/Answers.h"
#include "schema/AppEnums.h"
#include "schema/SchoolEnums.h"

struct SchoolMarkData;

class ClubAnswers : protected Answers
{
public:
	explicit ClubAnswers(const Answers& shared) : Answers(shared) {}

	/// An eZAVErr if another club has this name or tag.
	int Proc_ReqSchoolClubNameSameChk(const std::string& name, const std::string& tag) const;
	int Proc_ReqSchoolCreate(const SchoolMarkData& mark, const std::string& name, const std::string& tag, eLANGUAGE language,
		eJoinCondiType joinType, int rankLimit, const std::string& intro, const std::string& notice);
	int Proc_ReqSchoolClubSearch(eLANGUAGE language, const std::string& findString);
	int Proc_ReqGetSchoolClubJoinTryList();
	/// One of the last search.
	int Proc_ReqSchoolJoinNow(int64_t schoolUID);
	/// An application. The club answers after some minutes.
	int Proc_ReqSchoolJoin(int64_t schoolUID);
	int Proc_ReqSchoolJoinCancel(int64_t schoolUID);
	int Proc_ReqSchoolJoinApply(int64_t userUID);
	int Proc_ReqSchoolJoinRefuse(int64_t userUID);
	/// The player leaves, or expels somebody else.
	int Proc_ReqSchoolClubOut(int64_t userUID);
	int Proc_ReqSchoolClubMemberGradeSet(int64_t userUID, eSchoolMemberType changeType);
	int Proc_ReqSchoolClubInfoUpdate(const SchoolMarkData& mark, eLANGUAGE language, eJoinCondiType joinType, int rankLimit,
		const std::string& intro, const std::string& notice);
	/// An empty name or tag stays as it is.
	int Proc_ReqSchoolClubNameChange(const std::string& name, const std::string& tag, int selectCostIndex);
};
