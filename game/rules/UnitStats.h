/// How statistics grow, and the one formula for the power of a unit. UnitData puts them together for owned units.
#pragma once

#include "game/state/ArtifactData.h"
#include "game/state/UnitData.h"
#include "schema/UnitEnums.h"

#include <vector>

class GameInfo;
struct UnitRow;

/// A base value at a level and grade.
int GetUnitStats(const GameInfo& info, int base, int level, int grade);
/// What the evolutions so far add to a statistic.
int GetEvoStats(const GameInfo& info, eBattleStats stat, int evolution, int evolStatId);
/// `stats` are totals; a rarity that does not exist gives 0.
float GetUnitPower(const GameInfo& info, const BattleStats& stats, int rarity, int skillLevelSum);
/// The skills of a row, without empty places. Levels that are not given are 1.
std::vector<UnitSkillData> GetUnitSkillList(const GameInfo& info, const UnitRow& row, int weaponTableId, const std::vector<int>& levels);
/// What the training of a weekday adds, each kind once. 3 stands for all slots.
std::vector<ArtifactOptData> GetDispositionAllStats(const GameInfo& info, int disposition, int slot);
/// The statistic that a slot of the element training raises.
eArtifactsOptType GetConvertUnitAttriOptType(int slot);
