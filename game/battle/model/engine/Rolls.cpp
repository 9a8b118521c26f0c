/*
 * Derives the stats that the engine fights with and the chances that depend on them. A stat is the
 * origin value plus added points and buffs, or the members' average for a relation skill. Accuracy
 * and evasion read this way scale a hit chance, which is then compared with a random number.
 * Landing rates of effects pass through the attribute chart, skill level, passives and the
 * damage-over-time factor in that order; GetBOBuffDebuffRate returns the rate and leaves the roll
 * to its caller.
 */
#include "game/battle/model/engine/Rolls.h"

#include "game/tables/GameConfig.h"
#include "game/tables/GameTable.h"

// Stats ---------------------------------------------------------------------------------------------------------------

/// Absent members count 0 and still divide.
static int GetRelationStats(BOContext& context, const Fighter& unit, eBattleStats stat)
{
	if (unit.RelationUnitIDList.empty())
		return 0;
	float sum = 0;
	// Members are read without an action, so this does not come back here through GetBOStats.
	for (const int tableId : unit.RelationUnitIDList)
		if (const Fighter* member = context.FindRelationMember(unit, tableId))
			sum += AsFloat(GetBOStats(context, *member, stat));
	return TruncateToInt(sum / static_cast<float>(unit.RelationUnitIDList.size()));
}

int GetBOStats(BOContext& context, const Fighter& unit, eBattleStats stat, eBattleAction action)
{
	using enum eBuffType;
	// Indexed by eBattleStats, so the pairs must stay in the order of that enumeration. The first
	// pair is a placeholder for HP, which returns before the lookup.
	static constexpr std::pair<eBuffType, eBuffType> kUpAndDown[] = { { NONE, NONE }, { AtkUp, AtkDown }, { DefUp, DefDown },
		{ SpdUp, SpdDown }, { CriRateUp, CriRateDown }, { CriDmgUp, CriDmgDown }, { CriResUp, CriResDown }, { AccUp, AccDown },
		{ EvdUp, EvdDown } };
	if (action == eBattleAction::Skill_Relation)
		return GetRelationStats(context, unit, stat);
	const auto index = static_cast<size_t>(stat);
	const int base = unit.OriginStats[index] + unit.AddStats[index];
	if (stat == eBattleStats::HP)
		return base;
	const auto [up, down] = kUpAndDown[index];
	// Both directions are worked out from the same base and added, so a raise and a cut do not
	// compound.
	const float change = context.buffs.CalcBuff(unit, AsFloat(base), up) + context.buffs.CalcBuff(unit, AsFloat(base), down);
	return TruncateToInt(AsFloat(base) + change);
}

int GetActingStats(BOContext& context, const Fighter& unit, eBattleStats stat)
{
	return GetBOStats(context, unit, stat, ActionInProgress(unit));
}

float GetCalcAddStats(const BattleConfig& config, eBattleStats stat, float base, float amount)
{
	// Relies on the enumeration placing the percentage stats up to SPD and the rate stats after
	// it.
	return stat <= eBattleStats::SPD ? config.BattleBOFuncRateValue * amount * base : config.BattleStatBuffValue * amount;
}

float GetFixBaseHpByHPBaseDmg(const BOContext& context, const Fighter& unit, eBODmgRateType type)
{
	int base = 0;
	if (type == eBODmgRateType::MaxHp)
		base = unit.GetMaxHp();
	else if (type == eBODmgRateType::NowHp)
		base = context.CurrentHp(unit);
	else if (type == eBODmgRateType::CostHp)
		base = unit.GetMaxHp() - context.CurrentHp(unit);
	// The first matching passive decides and later ones are ignored. With Percent() at 0.01, a
	// value of 10 turns 10000 HP into 1000.
	for (const BattleOptionData& passive : OptionsOf(unit))
		if (IsPassive(passive, eBOFuncType::eBOFunc_FixMaxHPByHPBaseDmg))
			return AsFloat(base) * passive.BOFuncValue3 * context.Percent();
	return AsFloat(base);
}

// Rolls ---------------------------------------------------------------------------------------------------------------

const UnitAttributeRow* FindMatchUp(const BOContext& context, const Fighter& sender, const Fighter& receiver)
{
	if (IsUsingRelationSkill(sender))
		return nullptr;
	const UnitAttributeRow* row = context.field.GameTable.FindUnitAttribute([&](const UnitAttributeRow& pair) {
		return pair.MyAttributeType == sender.UnitAttributeType && pair.OtherAttributeType == receiver.UnitAttributeType;
	});
	// A chart row with an accuracy rate of 0 counts as neutral, so callers can multiply by the
	// rate without wiping out a chance.
	return row && row->AttrAccRate != 0 ? row : nullptr;
}

float AccuracyFactor(BOContext& context, const Fighter& sender, eBattleAction senderAction, const Fighter& receiver)
{
	// The action applies to the sender alone. Accuracy above the evasion makes the gap negative
	// and the factor greater than 1.
	const int gap =
		GetBOStats(context, receiver, eBattleStats::EVD) - GetBOStats(context, sender, eBattleStats::ACC, senderAction);
	return 1 - context.field.GameConfig.BattleStatRateValue * AsFloat(gap);
}

bool IsBOAccRate(BOContext& context, float rate, const Fighter& sender, eBattleAction senderAction, const Fighter& receiver)
{
	if (rate == 0)
		return true;
	// A rate of 80 with a factor of 0.9 gives a chance of 0.72, while -80 stays at 0.8.
	float chance = std::abs(rate) * context.Percent();
	if (rate > 0)
		chance *= AccuracyFactor(context, sender, senderAction, receiver);
	return chance >= context.random.Float();
}

bool IsBOCriRate(BOContext& context, float receiverCriRes, float senderCriRate)
{
	// The comparison is strict, so equal rates do not pass even on a draw of 0.
	return (senderCriRate - receiverCriRes) * context.field.GameConfig.BattleStatRateValue > context.random.Float();
}

bool IsDebuffOption(const BattleOptionData& option)
{
	return option.BOFuncType == eBOFuncType::eBOFunc_AddDeBuff || option.BOFuncType == eBOFuncType::eBOFunc_RndAddGroupDeBuff;
}

// Tells whether the receiver carries the buff that amplifies this kind of damage over time; each
// kind has its own partner.
static bool IsAmplifiedDot(BOContext& context, eBuffType debuff, const Fighter& receiver)
{
	using enum eBuffType;
	const auto isPair = [&](eBuffType dot, eBuffType amplifier) {
		return debuff == dot && context.buffs.HasBuff(receiver, amplifier);
	};
	return isPair(Poison, PoisonDmg) || isPair(Bleeding, BleedingDmg) || isPair(Burn, BurnDmg);
}

float GetBOBuffDebuffRate(BOContext& context, const BattleOptionData& option, const Fighter& sender, const Fighter& receiver)
{
	float rate = AsFloat(option.BOFuncRate);
	// The chart applies to rates of 1 and above, so 0 and negative rates keep their special
	// meaning in the roll.
	if (const UnitAttributeRow* matchUp = option.BOFuncRate >= 1 ? FindMatchUp(context, sender, receiver) : nullptr)
		rate = matchUp->AttrAccRate * rate;
	rate = context.WithSkillLevel(rate, sender, option, eSkillLevelUpType::Per);
	// The passives below concern debuffs given to somebody else, so other effects and debuffs on
	// oneself stop here.
	if (!IsDebuffOption(option) || &sender == &receiver)
		return rate;
	// Several passives compound: two of 10 percent raise a rate of 50 to 55 and then 60.5.
	for (const BattleOptionData& passive : OptionsOf(sender))
		if (IsPassive(passive, eBOFuncType::eBOFunc_DeBuffGiveRateUp))
			rate += rate * passive.BOFuncValue3 * context.Percent();
	for (const BattleOptionData& passive : OptionsOf(receiver))
		if (IsPassive(passive, eBOFuncType::eBOFunc_DeBuffTakeRateDown))
		{
			// A full cut must not leave 0, which always hits.
			const float cut = rate * passive.BOFuncValue3 * context.Percent();
			// A cut of 20 percent takes 50 to 40. A full cut leaves the tiny positive rate
			// Percent() instead.
			rate = rate != 0 && std::abs(cut) >= std::abs(rate) ? context.Percent() : rate - cut;
		}
	const auto debuff = static_cast<eBuffType>(option.BOFuncTypeValue);
	return IsAmplifiedDot(context, debuff, receiver) ? rate * context.config.DotRateUP : rate;
}
