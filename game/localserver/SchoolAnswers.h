/// Offline life within a school: department work, missions, chat and raid.
#pragma once

#include "game/localserver/Answers.h"
#include "schema/SchoolEnums.h"

struct DepartmentSlotData;
struct SchoolAchieveGroupData;
struct SchoolChatData;
struct SchoolDepartmentSlotRow;

class SchoolAnswers : protected Answers
{
public:
	explicit SchoolAnswers(const Answers& shared) : Answers(shared) {}

	int Proc_ReqDepartmentSlotOpen(const SchoolDepartmentSlotRow& row);
	/// Each slot comes with its line-up and its work.
	int Proc_ReqDepartmentStart(std::span<const DepartmentSlotData> works);
	/// Whoever is called back before the end brings nothing.
	int Proc_ReqDepartmentSlotEnd(std::span<const DepartmentSlotData> works);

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
