/// A battle as text that a developer can read, for failing tests and for tuning.
#pragma once

#include "game/battle/model/BattleDriver.h"

#include <string>

/// The lines of one step. Call it right after the step: it takes the names, the round and the turn from the model.
std::string DescribeStep(const BattleModel& model, eBOCheckTimingType timing, const BattleStep& step);
/// Fights the battle once more and tells all of it. `options.onStep` is not called.
std::string DescribeBattle(const BattleSetup& setup, uint64_t seed, FightOptions options = {});
