/// Requests of achievements, hot-time missions, passes, events and the tutorial step.
#pragma once

#include "game/requests/Request.h"
#include "game/state/AchieveData.h"
#include "game/state/ServerData.h"
#include "schema/ProgressEnums.h"

#include <vector>

Request Send_ReqGetAchieveInfo(const std::vector<int>& addGroupID);
/// `idList` are Achieve rows. Shares its message with `Send_ReqHotTimeRwdTake`.
Request Send_ReqAchieveRwdTake(const std::vector<int>& idList);
Request Send_ReqHotTimeRwdTake(const std::vector<HotTimeData>& hotTimeList);
Request Send_ReqAchieveReset(int groupID);

Request Send_ReqPassReset(const std::vector<int>& tableIDList);
/// Buys `value` points of experience.
Request Send_ReqPassExpUp(int passTID, int value);
/// Takes the rewards up to `step`, of both tracks if the premium one is open.
Request Send_ReqPassRwdTake(const PassData& data, int step);

Request Send_ReqEventReset(const std::vector<int>& tidList);
/// Draws from the event's reward box.
Request Send_ReqEventRwdTake(int eventId, int count);
/// Refills that box.
Request Send_ReqEventRwdReset(int eventId);

/// Stores the step at which the tutorial resumes.
Request Send_ReqSetTutorialVal(eTutorialStep type);
/// Where the tutorial stands at present. A restart resumes at the stored step.
void SetTutorialStep(eTutorialStep step);
/// The tutorial lines up its first team from nothing.
void ClearDecks();
