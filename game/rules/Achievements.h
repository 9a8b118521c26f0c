/// How far missions have come, and what can be claimed for them.
///
/// The server counts most of them. What the client knows itself, such as stars and levels, it works out from the account.
#pragma once

#include "game/state/AchieveData.h"
#include "schema/ProgressEnums.h"

#include <string>
#include <vector>

class GameInfo;
struct AchieveGroupInfo;
struct AchieveRow;

/// The player's progress towards a mission. Of missions done one after the other, earlier ones count as done and later
/// ones as not begun, unless `isTrueValue` asks for what was counted so far.
int GetAchieveCurrentValue(const GameInfo& info, const AchieveRow& row, bool isTrueValue);
/// The same for a mission that no table knows.
int GetAchieveCurrentValue(
	const GameInfo& info, int groupId, int checkActionId, int clearValue, int achieveSlot, bool isTrueValue);
bool IsClearAchieve(const GameInfo& info, const AchieveRow& row);
std::string GetAchieveDesc(const GameInfo& info, const AchieveRow& row);

/// The missions of the group whose rewards one claim takes: all that wait, up to the first that has no place any more. The
/// player has been told which.
std::vector<int> GetAchieveRewardIdList(const GameInfo& info, int groupId);

// Whether a reward waits

/// `subType` is the chapter for the rewards of chapters, and 0 for any.
bool IsCheckAchieveProgressReward(const GameInfo& info, eAchieveType mainType, int subType);
bool IsCheckAchieveProgressReward(const GameInfo& info, int groupId);
bool IsCheckAchieveGroupReward(const GameInfo& info, const AchieveGroupInfo* group);

/// Homework stamps beyond a card that is full and paid out. The next card begins with them, and has no room for more.
struct SpareStamps
{
	int count = 0;
	bool earnReward = false; // on the next card, at once
};
SpareStamps CountSpareStamps(const GameInfo& info);
