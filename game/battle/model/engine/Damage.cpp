/*
 * Turns one attack option into a damage number for one defender. CalcDamage takes the attribute
 * match-up and rolls for the hit, and only then builds the base damage and passes it through the
 * critical roll, defence, critical bonus, buffs, arena growth and spread. The modifiers return an
 * amount to add to the value that they are given, so each works on what the earlier ones left.
 * Rolls draw on the shared context, so moving a step can change later results too.
 */
#include "game/battle/model/engine/Damage.h"

#include "game/battle/model/engine/Modifiers.h"
#include "game/battle/model/engine/Rolls.h"
#include "game/tables/GameConfig.h"
#include "game/tables/GameTable.h"

using enum eBOFuncType;

const BattleUnitSkillParameter* GetAttackingSkill(const Fighter& attacker, const BattleOptionData& option)
{
	if (const BattleUnitSkillParameter* current = attacker.Current_ActionPar())
		return current;
	const BattleUnitSkillParameter* own = FindSkill(attacker, option.SkillID);
	// A skill whose main term is None counts as dealing no damage, so the first skill lends its
	// base and hit count instead.
	return own && own->DmgBase.main != eDamageTerm::None ? own : attacker.GetUnitSkillParameter(eBattleAction::Skill_1);
}

static int GetDmgBaseStats(BOContext& context, eDamageTerm term, const Fighter& attacker)
{
	switch (term)
	{
	case eDamageTerm::Atk:
		return GetActingStats(context, attacker, eBattleStats::ATK);
	case eDamageTerm::Def:
		return GetActingStats(context, attacker, eBattleStats::DEF);
	case eDamageTerm::Spd:
		return GetActingStats(context, attacker, eBattleStats::SPD);
	case eDamageTerm::Hp:
		return attacker.GetMaxHp();
	case eDamageTerm::CostHp:
		// The HP already lost: a maximum of 1000 with 300 left gives 700, so the damage grows as
		// the attacker weakens.
		return attacker.GetMaxHp() - context.CurrentHp(attacker);
	case eDamageTerm::NowHp:
		return context.CurrentHp(attacker);
	case eDamageTerm::None:
		break;
	}
	return 0;
}

// BOFuncValue3 scales the main term and BOFuncValue2 the additional one. If Percent() is 0.01, a
// BOFuncValue3 of 150 on an attack of 200 gives 300, before the skill level is applied to the sum.
static float BaseDamage(BOContext& context, const Fighter& attacker, const BattleOptionData& option, DamageBase base)
{
	const float main = option.BOFuncValue3 * context.Percent() * AsFloat(GetDmgBaseStats(context, base.main, attacker));
	const float additional =
		context.Percent() * AsFloat(option.BOFuncValue2) * AsFloat(GetDmgBaseStats(context, base.additional, attacker));
	return context.WithSkillLevel(main + additional, attacker, option, eSkillLevelUpType::Damage);
}

/// Who cannot move cannot evade.
static bool RollHit(BOContext& context, float rate, const Fighter& attacker, const Fighter& defender)
{
	// A defender who is already dead is hit as well, so the later hits of a series still land. In
	// both cases the accuracy check is skipped.
	return IsUnitNotControl(defender.BuffMgr) || context.UnitDeadCheck(defender) ||
		IsBOAccRate(context, rate, attacker, ActionInProgress(attacker), defender);
}

static bool RollCritical(const BOModifiers& modifiers)
{
	const auto rateFunctions = { eBOFunc_CriRate, eBOFunc_CriRateBySpdRate, eBOFunc_CriRateByCriRes };
	BOContext& context = modifiers.context;
	float rate = AsFloat(GetActingStats(context, modifiers.sender, eBattleStats::CRI_RATE));
	float resistance = AsFloat(GetBOStats(context, modifiers.receiver, eBattleStats::CRI_RES));
	rate += modifiers.OnAction(rate, rateFunctions);
	rate += modifiers.OnAttack(rate, rateFunctions);
	resistance += modifiers.OnHit(resistance, { eBOFunc_CriRes });
	// The check runs before the flag is read, so it is made even where the flag then forces a
	// critical.
	return IsBOCriRate(context, resistance, rate) || context.field.QA.isNotCalcCritical;
}

/// The modifiers of damage and defence take turns, which fixes the order of their rolls.
static float ThroughDefence(const BOModifiers& modifiers, float damage)
{
	const auto damageFunctions = { eBOFunc_DmgRate, eBOFunc_DmgRateDeBuffCnt, eBOFunc_DmgRateByTurn, eBOFunc_DmgRateByStatGap,
		eBOFunc_DmgRateDeBuffValue };
	const float constant = modifiers.context.config.DEFENCE_VALUE;
	// The share of damage that gets through: with a constant of 300, a defence of 100 gives 300 /
	// 400 = 0.75, and a defence of 0 gives 1. Penetration is added to this share, not taken off
	// the defence.
	float factor = constant / (constant + AsFloat(GetBOStats(modifiers.context, modifiers.receiver, eBattleStats::DEF)));
	damage += modifiers.OnAction(damage, damageFunctions);
	factor += modifiers.OnAction(factor, { eBOFunc_DefPenetrate });
	damage += modifiers.OnAttack(damage, damageFunctions);
	factor += modifiers.OnAttack(factor, { eBOFunc_DefPenetrate });
	damage += modifiers.OnHit(damage, damageFunctions);
	return factor * damage;
}

static float CriticalBonus(const BOModifiers& modifiers)
{
	float points = AsFloat(GetActingStats(modifiers.context, modifiers.sender, eBattleStats::CRI_DMG));
	points += modifiers.OnAction(points, { eBOFunc_CriDmg });
	points += modifiers.OnAttack(points, { eBOFunc_CriDmg });
	points += modifiers.OnHit(points, { eBOFunc_CriDmg });
	// The extra share only, since the caller adds it to the damage: 0.5 means one and a half times
	// the damage.
	return points * modifiers.context.field.GameConfig.BattleStatRateValue;
}

static float WithBuffs(
	BOContext& context, float damage, const Fighter& attacker, const Fighter& defender, const BattleOptionData& option)
{
	BuffStore& buffs = context.buffs;
	damage += buffs.CalcBuff(defender, damage, eBuffType::Weaken);
	// Works on the damage that Weaken has already raised, so the two do not simply cancel out.
	damage -= buffs.CalcBuff(defender, damage, eBuffType::Strengthen);
	// Freeze replaces the damage by a share of it, while the charge and the mark below add one. If
	// Percent() is 0.01, Freeze needs 130 for what they do with 30.
	if (const UnitBuffData* freeze = buffs.GetBuffData(defender, eBuffType::Freeze))
		damage *= freeze->BuffValue * context.Percent();
	if (const UnitBuffData* charge = buffs.GetBuffData(attacker, eBuffType::OverCharge))
		if (const BattleUnitSkillParameter* skill = FindSkill(attacker, option.SkillID);
			skill && skill->ActionType != eBattleAction::Skill_1 && context.ActiveSkill(*skill, attacker))
			damage += damage * (charge->BuffValue * context.Percent());
	if (const UnitBuffData* mark = buffs.GetBuffData(defender, eBuffType::Target))
		damage += damage * (mark->BuffValue * context.Percent());
	return damage;
}

int CalcDamage(BOContext& context, const Fighter& attacker, const Fighter& defender, const BattleOptionData& option,
	QuestUnitActionData& record)
{
	const BattleConfig& config = context.config;
	record.ActionType = eBattleActionType::Damage;
	float hitRate = AsFloat(option.BOFuncRate);
	float attributeFactor = 1;
	if (const UnitAttributeRow* matchUp = FindMatchUp(context, attacker, defender))
	{
		// Provisional: an evasion or a critical overwrites this type, but the attribute factor
		// still applies to a critical.
		record.ActionType = matchUp->AttrAccRate >= 1 ? eBattleActionType::StrongDamage : eBattleActionType::WeakDamage;
		hitRate = matchUp->AttrAccRate * hitRate;
		attributeFactor = matchUp->AttrAtkDmgRate;
	}
	if (!RollHit(context, hitRate, attacker, defender))
	{
		record.ActionType = eBattleActionType::DamageEVD;
		return 0;
	}

	const BattleUnitSkillParameter* skill = GetAttackingSkill(attacker, option);
	const BOModifiers modifiers{ context, attacker, defender, record, skill ? skill->Skill_ID : 0 };
	float damage = BaseDamage(context, attacker, option, skill ? skill->DmgBase : DamageBase{});
	// Rolled before the defence modifiers, though its bonus is applied after them. Keep the two
	// apart to keep the order of rolls.
	const bool isCritical = RollCritical(modifiers);
	if (isCritical)
		record.ActionType = eBattleActionType::CriticalDamage;
	damage = attributeFactor * ThroughDefence(modifiers, damage);
	if (isCritical)
		damage += damage * CriticalBonus(modifiers);
	damage = WithBuffs(context, damage, attacker, defender, option);
	// Grows by a fixed step each turn: a start of 0.5 and a step of 0.1 give 0.8 on turn 3.
	if (context.field.BattleType == eBattleType::QUEST_ARENA_BATTLE)
		damage *= config.ArenaStartDmgPer + config.ArenaTurnAddDmgPer * AsFloat(context.field.BattleTurn);
	// Drawn even when isRandomDmg is off, so that the flag does not shift the random numbers that
	// follow.
	const float spread = context.random.Float(config.MinDmgRndRatio, config.MaxDmgRndRatio);
	if (defender.GetWeakNessPoint() > 0)
		damage += damage * context.CurrentWeakPoint(defender) * context.Percent();
	// Rounds down before the limit at 0, so a hit worth 0.9 deals nothing.
	return std::max(0, FloorToInt((context.field.QA.isRandomDmg ? spread : 1) * damage));
}
