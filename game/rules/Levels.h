/// Levels, experience, and what grows with the player's level.
///
/// Each group of the level table is a curve of its own: one for accounts, one for each grade of units, and so on. An
/// account stops at the highest level of the settings, whatever its curve still offers.
#pragma once

#include "schema/ItemEnums.h"

#include <cstdint>

class GameInfo;
class UnitData;
struct LevelUpTbLRow;

/// None when the curve has no such level.
const LevelUpTbLRow* GetLevelUpTblParam(const GameInfo& info, int group, int level);

// From all experience so far. `maxLevel` -1 stands for the whole curve.

int GetCurrentLevel(const GameInfo& info, int group, int exp, int maxLevel = -1);
/// What was gained since the current level began.
int GetCurrentExp(const GameInfo& info, int group, int exp);
/// How much of the level is done, 0 to 1; 1 at the last level. Experience of another level gives a value outside.
float GetExpGauge(const GameInfo& info, int group, int level, int exp);

/// The experience with which a level begins.
int GetExpFromLevel(const GameInfo& info, int group, int level);
int GetMaxExp(const GameInfo& info, int group, int maxLevel = -1);
/// 0 for a curve without an end.
int GetMaxLevel(const GameInfo& info, int group);

int GetCurrentUnitEXP(const GameInfo& info, const UnitData& unit);
float GetAccountLevelExpGauge(const GameInfo& info, int level, int exp);

/// The most tickets that come back by themselves.
int64_t GetMaxTicket(const GameInfo& info, eTICKETTYPE type);
