/// The steps of a run of repeated battles: what each further battle needs, and a whole run without battles.
#pragma once

#include "engine/task/Task.h"
#include "game/rules/BattlePlan.h"

/// Uses the AP items that the next battle needs. False if they do not suffice or may not be used.
TaskOf<bool> PayAPItems();
/// Pays AP items and lets waiting units step in. Nothing if the run cannot go on.
TaskOf<std::optional<BattlePlan>> PrepareNextBattle();

/// Whether the run needs nobody to watch it: all its stars are won, and the player has nothing to choose.
bool IsDoneAtOnce(const GameInfo& info, const StageRow& stage, eBattleAutoType mode);
/// Finishes the run that has been set up without a battle, as three stars allow, and opens its summary. False if not even the
/// first lesson could start.
TaskOf<bool> FinishAtOnce(BattlePlan plan);
