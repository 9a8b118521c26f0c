/// How statistics grow, and the one formula for the power of a unit. UnitData puts them together for owned units.
///
/// A unit that nobody owns is shown with the grade of its rarity. Bosses have their statistics as their row says.
#pragma once

#include "game/state/ArtifactData.h"
#include "game/state/UnitData.h"
#include "schema/UnitEnums.h"

#include <optional>
#include <span>
#include <string>
#include <vector>

class GameInfo;
struct StageMonsterRow;
struct UnitDispositionStatRow;
struct UnitRow;

/// A base value at a level and grade. 0 for a grade that does not exist.
int GetUnitStats(const GameInfo& info, int base, int level, int grade);
/// What the evolutions so far add to a statistic.
int GetEvoStats(const GameInfo& info, eBattleStats stat, int evolution, int evolStatId);
/// The same for all nine.
BattleStats GetEvoStats(const GameInfo& info, int evolution, int evolStatId);
/// The statistics that this one evolution raises.
std::vector<eBattleStats> GetEvoUpStats(const GameInfo& info, int evolStatId, int evolution);

/// What a row gives at a level and grade, without any evolution.
BattleStats GetGrownStats(const GameInfo& info, const UnitRow& row, int level, int grade);
/// The same with all evolutions so far.
BattleStats GetStatsAt(const GameInfo& info, const UnitRow& row, int level, int grade, int evolution);
/// One of the nine; 0 for anything that is no statistic.
int StatOf(const BattleStats& stats, eBattleStats stat);

// Units that nobody owns ----------------------------------------------------------------------------------------------

int GetBaseStats(const GameInfo& info, eBattleStats stat, const UnitRow& row, int level, int evolution);
BattleStats GetUnitStat(const GameInfo& info, const UnitRow& row, int level, int evolution);
int GetEnemyStats(const GameInfo& info, eBattleStats stat, const UnitRow& row, const StageMonsterRow& monster);
BattleStats GetMonsterStat(const GameInfo& info, const UnitRow& row, const StageMonsterRow& monster);
std::optional<BattleStats> GetBossStat(const GameInfo& info, int bossId);

// Power ---------------------------------------------------------------------------------------------------------------

/// `stats` are totals; a rarity that does not exist gives 0.
float GetUnitPower(const GameInfo& info, const BattleStats& stats, int rarity, int skillLevelSum);

// Training ------------------------------------------------------------------------------------------------------------

/// What the training of a weekday adds, each kind once. 3 stands for all slots.
std::vector<ArtifactOptData> GetDispositionAllStats(const GameInfo& info, int disposition, int slot);
/// What these steps of it add together.
std::vector<ArtifactOptData> GetDispositionStats(std::span<const UnitDispositionStatRow* const> steps);
/// The statistic that a slot of the element training raises.
eArtifactsOptType GetConvertUnitAttriOptType(int slot);

// Texts ---------------------------------------------------------------------------------------------------------------

/// "1,200" points or "12.5%"; `isPlus` puts a sign before gains.
std::string GetStatString(eArtifactsOptType type, int value, bool isPlus);
std::string GetStatString(eBattleStats stat, int value, bool isPlus);
