/// Requests of what members do in a school: department dispatches, the raid and the chat.
#pragma once

#include "game/requests/Request.h"
#include "game/state/DepartmentData.h"
#include "game/state/SchoolData.h"

#include <string>
#include <vector>

struct SchoolDepartmentSlotRow;

Request Send_ReqDepartmentSlotOpen(const SchoolDepartmentSlotRow& tabledata);
/// `slotList` are the screen's copies, with the units and the activity that the player chose.
Request Send_ReqDepartmentStart(const std::vector<DepartmentSlotData>& slotList);
/// Fills `RewardList` and `ExpList`.
Request Send_ReqDepartmentSlotEnd(const std::vector<DepartmentSlotData>& slotList);
/// Empties an idle place of a department. A server hears of what is chosen there at the next start.
void ClearIdleLineUp(int slotTableId);
/// See SetIdleWorkLevel.
bool ChooseIdleWorkLevel(int level);

/// The reward of a period that has ended lands in `RewardList`.
Request Send_ReqSchoolRaidInfo(bool force);
Request Send_ReqRaidGameStart();
Request Send_ReqRaidGameEnd(int damage);

/// Reads the lines that `SchoolChatList` does not hold yet.
Request Send_ReqGetSchoolChatInfos();
Request Send_ReqSendChatData(eSchoolChatType type, const std::string& text, int emoteId);
/// Gives an event line a heart.
Request Send_ReqChatClubEvtChk(const SchoolChatData& data);
