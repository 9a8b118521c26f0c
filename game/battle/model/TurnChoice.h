/// What a unit does with its turn when the player does not pick: forced actions, automatic play and the enemies' AI.
#pragma once

#include "game/battle/model/BattleField.h"

#include <span>

enum class eTurnChoice
{
	Act,  // commit `action` on `pickId`
	Pass, // straight to the turn's end
	Won,  // an arena opponent fields nobody
	Ask   // show the action buttons
};

struct TurnChoice
{
	eTurnChoice kind = eTurnChoice::Pass;
	eBattleAction action = eBattleAction::NONE;
	int64_t pickId = 0; // 0: the engine draws the targets

	bool operator==(const TurnChoice&) const = default;
};

/// Draws from the field's generator when it has to pick a target. `focus` may be null.
TurnChoice ChooseTurn(const BattleField& field, const Fighter& unit, eBattleAutoType autoType, const Fighter* focus);

/// The ready active skill of the highest slot, a revival only while somebody is down; else the basic attack.
eBattleAction GetUseAction(const BattleField& field, const Fighter& unit, std::span<const eBattleAction> excluded = {});
/// Those whom `unit` prefers; all of them if the preference keeps nobody.
FighterList AutoTargetFilter(
	const BattleField& field, const Fighter& unit, eAutoBattleTargetType preference, const FighterList& candidates);
