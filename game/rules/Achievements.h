/// How far missions have come, and where something waits to be claimed.
#pragma once

class GameInfo;
struct AchieveRow;

/// The player's progress towards a mission. Of missions done one after the other, earlier ones count as done and later
/// ones as not begun, unless `isTrueValue` asks for what was counted so far.
int GetAchieveCurrentValue(const GameInfo& info, const AchieveRow& row, bool isTrueValue);
