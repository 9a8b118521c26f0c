/// When a battle option works: one test for each `eBOConditionType`.
#pragma once

#include "game/battle/model/engine/BOContext.h"

/// Whether the option's self conditions hold for its owner and its target conditions for the other party. `record` is the one
/// that is being prepared, or the one that a reaction reacts to.
bool CondTypeCheck(BOContext& context, const BattleOptionData& option, const Fighter& owner, const Fighter& other,
	const QuestUnitActionData& record);

/// Whether the unit dealt (the Atk kinds) or took (the Hit kinds) a hit of that kind with this record.
bool IsCondDmgType(eBattleDmgCondiType kind, const Fighter& unit, const QuestUnitActionData& record);

/// Whether an immunity covers the debuff. A group of debuffs is judged by one member, drawn at random.
bool GetCondiCheckImmuneDebuff(Random& random, eBuffType debuff, eBuffType immunity);
