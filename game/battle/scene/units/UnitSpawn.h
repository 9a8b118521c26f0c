/// Spawns the figure of a fighter: a BossUnit, AllyUnit or EnemyUnit, initialized, active and at the origin.
///
/// Never null, for a battle must go on: without its model (a logged error) the unit has no body, but still has its place
/// and its widgets, and shows its records.
#pragma once

#include "game/battle/scene/units/BattleUnit.h"

TaskOf<BattleUnit*> CreateBattleUnitAsync(const Fighter& fighter, UnitStage& stage);
