/// Offline life within a school: missions, chat and raid. Department dispatches are not simulated.
#pragma once

#include "game/localserver/Answers.h"
#include "schema/SchoolEnums.h"

struct SchoolAchieveGroupData;
struct SchoolChatData;

class SchoolAnswers : protected Answers
{
public:
	explicit SchoolAnswers(const Answers& shared) : Answers(shared) {}

	int Proc_ReqDepartmentSlotOpen() { return LocalResult::kSuccess; }
	int Proc_ReqDepartmentStart() { return LocalResult::kSuccess; }
	int Proc_ReqDepartmentSlotEnd();

	int Proc_ReqSchoolAchiveInfo();
	int Proc_ReqSchoolClubAchvRwdTake(const SchoolAchieveGroupData& mission);
	int Proc_ReqSchoolClubMemberAchvRwdTake(std::span<const int> achieveIds);

	/// Finds the line by its ChatUID, so a copy will do.
	int Proc_ReqPressHeartBtn(const SchoolChatData& line);
	int Proc_ReqSendChatData(eSchoolChatType type, const std::string& text, int emoteId);
	int Proc_ReqSendEventChatData(eChatValueIDType event);

	/// Begins the next raid period when this one is over, and grants the reward of the old one.
	int Proc_ReqSendRaidInfoData();
	int Proc_ReqSendRaidGameStart();
	int Proc_ReqSendRaidGameEnd(float damage);
};
