/*
 * Turns a side's line-up into records of bonus HP and attack. Both checks collect one field from
 * the whole side, let the battle rules turn it into a share, and pass that to GiveHpAndAttack,
 * which writes two records per fighter or none if the share is not positive.
 */
#include "game/battle/model/engine/LineUp.h"

#include "game/battle/model/engine/Rolls.h"
#include "game/rules/BattleRules.h"

/// Of everybody on that side.
template <class Value>
static std::vector<Value> Collect(const FighterList& side, Value Fighter::*field)
{
	std::vector<Value> values;
	for (const Fighter* unit : side)
		values.push_back(unit->*field);
	return values;
}

static void GiveHpAndAttack(BOContext& context, const FighterList& side, float share)
{
	// GetCalcAddStats expects a percentage, so a share of 0.1 becomes 10.
	const float percent = share * 100;
	if (percent <= 0)
		return;
	for (const Fighter* unit : side)
	{
		const auto give = [&](eBattleActionType type, eBattleStats stat, int before, int base) {
			const int bonus = TruncateToInt(GetCalcAddStats(context.config, stat, AsFloat(base), percent));
			context.answer.AddActionData(
				{ 0, 0, 0, unit->BattleUnitID, eBOCheckTimingType::eBOTiming_CalcStat, type, before, bonus });
		};
		// Attack is read with its current buffs, so buffs already in the store raise the bonus.
		const int attack = GetBOStats(context, *unit, eBattleStats::ATK);
		give(eBattleActionType::HpUp, eBattleStats::HP, unit->GetMaxHp(), unit->GetHP());
		give(eBattleActionType::AtkUp, eBattleStats::ATK, attack, attack);
	}
}

void CheckDispositionSkill(BOContext& context, const FighterList& side, int maxCnt)
{
	GiveHpAndAttack(context, side, GetWeekdayBonus(context.config, Collect(side, &Fighter::UnitDispositionType), maxCnt));
}

void CheckAttributeUnit(BOContext& context, const FighterList& side, int maxCnt)
{
	GiveHpAndAttack(context, side, GetElementBonus(context.config, Collect(side, &Fighter::UnitAttributeType), maxCnt));
}
