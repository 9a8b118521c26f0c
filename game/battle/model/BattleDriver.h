/// Fights a battle to its end without a scene, or runs through a replay.
#pragma once

#include "game/battle/model/BattleModel.h"

#include <functional>

struct FightOptions
{
	eBattleAutoType autoType = eBattleAutoType::FULL;
	/// Most modes have no limit of their own, and two healers can keep each other alive for ever.
	int maxTurns = 1000;
	/// Plays the player's turns when `autoType` is NONE. Without it they are passed.
	std::function<TurnChoice(const BattleModel&)> ask{};
	/// After every step, with the timing that names it; BattleStart is CalcStat.
	std::function<void(eBOCheckTimingType, const BattleStep&)> onStep{};
};

/// BattleWin or BattleLose; NONE at `maxTurns`, or when a replay runs out. The model must be fresh.
eBattleEndFlag FightBattle(BattleModel& model, const FightOptions& options = {});
