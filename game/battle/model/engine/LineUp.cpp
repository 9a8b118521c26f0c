#include "game/battle/model/engine/LineUp.h"

#include "game/battle/model/engine/Rolls.h"

/// How often each value occurs, in the order of first appearance.
template <class Value>
static std::vector<std::pair<Value, int>> Tally(const FighterList& side, Value Fighter::*field)
{
	std::vector<std::pair<Value, int>> tally;
	for (const Fighter* unit : side)
		if (const auto found = std::ranges::find(tally, unit->*field, &std::pair<Value, int>::first); found != tally.end())
			found->second++;
		else
			tally.emplace_back(unit->*field, 1);
	return tally;
}

static void GiveHpAndAttack(BOContext& context, const FighterList& side, float share)
{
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
		const int attack = GetBOStats(context, *unit, eBattleStats::ATK);
		give(eBattleActionType::HpUp, eBattleStats::HP, unit->GetMaxHp(), unit->GetHP());
		give(eBattleActionType::AtkUp, eBattleStats::ATK, attack, attack);
	}
}

void CheckDispositionSkill(BOContext& context, const FighterList& side, int maxCnt)
{
	if (std::ssize(side) < maxCnt)
		return;
	const auto kinds = std::ssize(Tally(side, &Fighter::UnitDispositionType));
	if (kinds == 1)
		GiveHpAndAttack(context, side, context.config.DpEqualStat);
	else if (kinds >= maxCnt)
		GiveHpAndAttack(context, side, context.config.DpNotEqualStat);
}

void CheckAttributeUnit(BOContext& context, const FighterList& side, int maxCnt)
{
	const BattleConfig& config = context.config;
	const auto tally = Tally(side, &Fighter::UnitAttributeType);
	if (tally.size() == side.size())
	{
		if (std::ssize(side) >= maxCnt)
			GiveHpAndAttack(context, side, config.Attr_NotEqual_All_Stats);
		return;
	}
	for (const auto& [attribute, count] : tally)
		if (attribute == eUnitAttributeType::Balance && count >= 2)
			GiveHpAndAttack(context, side, count == 2 ? config.Attr_Balance_Equal_2 : config.Attr_Balance_GreaterEqual_3);
		else if (attribute != eUnitAttributeType::Balance && count >= maxCnt)
			GiveHpAndAttack(context, side, config.Attr_Equal_All_Stats);
}
