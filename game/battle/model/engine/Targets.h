/// Whom a battle option affects: one rule for each `eBOTargetType`, with confusion, stealth and aggro.
#pragma once

#include "game/battle/model/engine/BOContext.h"

/// What an action or a reaction says about its targets.
struct BOAim
{
	Fighter* pickUnit = nullptr;                        // chosen for the action, or the other party of a reaction
	bool isJoin = false;                                // a joiner may hit the picked unit though it is dead
	bool isNowAtkTarget = false;                        // a skill that keeps its target goes on hitting the dead
	const QuestUnitActionData* nowActionData = nullptr; // what a reaction reacts to
};

/// The first one is the action's main target.
FighterList GetBOTarget(BOContext& context, const BattleOptionData& option, Fighter& sender, const BOAim& aim);
