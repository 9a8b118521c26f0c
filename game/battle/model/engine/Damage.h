/// The damage formula. Single precision, in the written order: regrouping a product changes what the player sees.
#pragma once

#include "game/battle/model/engine/BOContext.h"

/// The skill whose hit count and damage base an attack option uses: the action in progress, or, for a reaction outside any
/// action, the option's own skill if it deals damage, else the first. Null for a unit without skills.
const BattleUnitSkillParameter* GetAttackingSkill(const Fighter& attacker, const BattleOptionData& option);

/// The damage of one hit, 0 or more. Sets the record's type: plain, weak, strong, critical or evaded.
int CalcDamage(BOContext& context, const Fighter& attacker, const Fighter& defender, const BattleOptionData& option,
	QuestUnitActionData& record);
