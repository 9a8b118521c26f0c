/*
 * Works out how much battle options change a number of a hit or heal. Each BOModifiers method
 * packs its timing, skill and base into a Request and picks whose options are asked. SumOwnOptions
 * filters that fighter's options by timing, function, conditions and a roll, then hands each one
 * left to its row in the table. The sum passes through the rows in option order, so a row that
 * replaces it discards what came earlier. The rolls can draw random numbers, so adding or
 * reordering calls shifts later draws.
 */
#include "game/battle/model/engine/Modifiers.h"

#include "game/battle/model/engine/Conditions.h"
#include "game/battle/model/engine/Lookup.h"
#include "game/battle/model/engine/Rolls.h"

using enum eBOFuncType;

namespace
{
/// One option's turn. Its function returns the new sum: most add to it, a few replace it.
struct Modifier
{
	BOContext& context;
	const BattleOptionData& option;
	const Fighter& owner;
	const Fighter& other;
	float base;
	float sum;

	float Amount() const { return option.BOFuncValue3; }
	float Percent() const { return context.Percent(); }
	eBuffType Buff() const { return static_cast<eBuffType>(option.BOFuncTypeValue); }
};

float DmgRate(const Modifier& m)
{
	const auto type = static_cast<eBODmgRateType>(m.option.BOFuncTypeValue);
	// Normal takes its share of the damage itself; the other types take it from the opponent's HP
	// and ignore the base.
	if (type == eBODmgRateType::Normal)
		return m.sum + m.Amount() * m.Percent() * m.base;
	return m.sum + GetFixBaseHpByHPBaseDmg(m.context, m.other, type) * m.Amount() * m.Percent();
}

float DmgRateByDebuffCount(const Modifier& m)
{
	// With a limit of 3, five matching debuffs count as three, so 10 percent each adds 300 to a
	// base of 1000. A limit of 0 or less means no limit.
	int count = m.context.buffs.GetBuffCount(m.other, m.Buff());
	if (m.option.BOFuncValue2 > 0)
		count = std::min(count, m.option.BOFuncValue2);
	return m.sum + m.Amount() * m.Percent() * AsFloat(count) * m.base;
}

/// Grows with every period since the first turn, and works only in the turns that complete one.
float DmgRateByTurn(const Modifier& m)
{
	const int period = m.option.BOFuncValue1;
	const int turns = m.context.field.BattleTurn - m.option.BOFuncValue2;
	// The period is tested for 0 before it divides. With period 3 and first turn 1, turn 7 counts
	// two periods, while turn 1 itself counts none and adds nothing.
	if (turns < 0 || period == 0 || turns % period != 0)
		return m.sum;
	return m.sum + m.Amount() * AsFloat(turns / period) / 100 * m.base;
}

float DmgRateByStatGap(const Modifier& m)
{
	const auto stat = static_cast<eBattleStats>(m.option.BOFuncTypeValue);
	// Counts only how far the opponent is ahead: a lead of the owner gives 0. The second value is
	// the upper limit, so 0 there turns the bonus off.
	const int gap = std::min(std::max(0, m.other.GetStatsWithBuff(stat) - m.owner.GetStatsWithBuff(stat)), m.option.BOFuncValue2);
	return m.sum + AsFloat(gap) * m.Amount() / 100 * m.base;
}

float DmgRateByDebuffValue(const Modifier& m)
{
	const UnitBuffData* debuff = m.context.buffs.GetBuffData(m.other, m.Buff());
	// Percent() appears twice because both the debuff's value and the option's amount are
	// percentages: 20 and 50 on a base of 1000 give 100. This replaces the sum.
	return debuff ? std::abs(debuff->BuffValue) * m.Percent() * m.Amount() * m.Percent() * m.base : m.sum;
}

template <eBattleStats Stat>
float AddStat(const Modifier& m)
{
	return m.sum + GetCalcAddStats(m.context.config, Stat, m.base, m.Amount());
}

float CriRateBySpeed(const Modifier& m)
{
	const int speed = GetActingStats(m.context, m.owner, eBattleStats::SPD);
	return m.sum + m.Amount() * m.Percent() * m.context.config.BattleStatBuffValue * AsFloat(speed);
}

float CriRateByResistance(const Modifier& m)
{
	return m.sum + m.Amount() * m.Percent() * AsFloat(GetActingStats(m.context, m.owner, eBattleStats::CRI_RES));
}

/// A second value of 1 makes the cap a number of HP, not a percentage of the maximum.
float OneHitCap(const Modifier& m)
{
	// The result is at most the base, so a cap above the damage changes nothing.
	return std::min(m.option.BOFuncValue2 == 1 ? m.Amount() : m.Amount() * AsFloat(m.owner.GetMaxHp()) * m.Percent(), m.base);
}

using ModifierLookup = Lookup<_MAX_, float(const Modifier&)>;

// DefPenetrate takes its share of what is still unpenetrated: with a base of 0.4, 50 percent adds
// 0.3. HealRate replaces the sum, so the last such option of a fighter counts.
constexpr ModifierLookup::Row kModifierRows[] = {
	{ eBOFunc_ForceKill, [](const Modifier& m) { return AsFloat(m.context.CurrentHp(m.other)); } },
	{ eBOFunc_DmgRate, DmgRate },
	{ eBOFunc_DmgRateDeBuffCnt, DmgRateByDebuffCount },
	{ eBOFunc_DmgRateByTurn, DmgRateByTurn },
	{ eBOFunc_DmgRateByStatGap, DmgRateByStatGap },
	{ eBOFunc_DmgRateDeBuffValue, DmgRateByDebuffValue },
	{ eBOFunc_DefPenetrate, [](const Modifier& m) { return m.sum + (1 - m.base) * m.Amount() * m.Percent(); } },
	{ eBOFunc_ShieldPenetrate, [](const Modifier& m) { return m.sum + m.Amount() * m.Percent(); } },
	{ eBOFunc_HealRate, [](const Modifier& m) { return m.Amount() * m.base * m.Percent(); } },
	{ eBOFunc_CriRate, AddStat<eBattleStats::CRI_RATE> },
	{ eBOFunc_CriDmg, AddStat<eBattleStats::CRI_DMG> },
	{ eBOFunc_CriRes, AddStat<eBattleStats::CRI_RES> },
	{ eBOFunc_CriRateBySpdRate, CriRateBySpeed },
	{ eBOFunc_CriRateByCriRes, CriRateByResistance },
	{ eBOFunc_FixMaxDmgByOneShot, OneHitCap },
};
// Being constexpr, the table fails to build if a row's key lies outside the enumeration.
constexpr ModifierLookup kModifiers(kModifierRows);

struct Request
{
	BOContext& context;
	const QuestUnitActionData& record;
	eBOCheckTimingType timing;
	int skillId;
	float base;
	BOModifiers::Functions functions;
};

float SumOwnOptions(const Request& request, const Fighter& owner, const Fighter& other)
{
	BOContext& context = request.context;
	float sum = 0;
	for (const BattleOptionData& option : OptionsOf(owner))
	{
		// Callers may ask only for functions that have a row above, since the lookup gives null
		// for others and the result is called untested.
		if (!FiresAt(option, request.timing, request.skillId) || std::ranges::count(request.functions, option.BOFuncType) == 0 ||
			!CondTypeCheck(context, option, owner, other, request.record))
			continue;
		const float rate = context.WithSkillLevel(AsFloat(option.BOFuncRate), owner, option, eSkillLevelUpType::Per);
		if (IsBOAccRate(context, rate, owner, eBattleAction::NONE, other))
			sum = kModifiers[option.BOFuncType]({ context, option, owner, other, request.base, sum });
	}
	return sum;
}

/// A relation skill takes the average over its members.
float PostStatsBOExecute(const Request& request, const Fighter& owner, const Fighter& other)
{
	float sum = SumOwnOptions(request, owner, other);
	if (!IsUsingRelationSkill(owner) || owner.RelationUnitIDList.empty())
		return sum;
	// The owner was counted already and is skipped. Members that are not found add 0 but still
	// divide: sums of 30, 15 and a missing third give 15.
	for (const int tableId : owner.RelationUnitIDList)
		if (const Fighter* partner = request.context.FindRelationMember(owner, tableId); partner && partner != &owner)
			sum += SumOwnOptions(request, *partner, other);
	return sum / static_cast<float>(owner.RelationUnitIDList.size());
}
} // namespace

float BOModifiers::OnAction(float base, Functions functions) const
{
	const Request request{ context, record, eBOCheckTimingType::eBOTiming_OnActionCalc, skillId, base, functions };
	return PostStatsBOExecute(request, sender, receiver);
}

float BOModifiers::OnAttack(float base, Functions functions) const
{
	// Skill 0 stands for no particular skill here.
	const Request request{ context, record, eBOCheckTimingType::eBOTiming_OnAttackCalc, 0, base, functions };
	return PostStatsBOExecute(request, sender, receiver);
}

float BOModifiers::OnHit(float base, Functions functions) const
{
	const Request request{ context, record, eBOCheckTimingType::eBOTiming_OnHitCalc, 0, base, functions };
	// The parties are swapped, so in the rows `owner` is the receiver and `other` the one who
	// acts.
	return PostStatsBOExecute(request, receiver, sender);
}
