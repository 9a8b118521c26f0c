/*
 * Turns the entries a unit holds into heals, damage and expiry at a turn boundary, and writes each
 * outcome to the answer as a record. The boundary version of `ExecuteBuff` first runs and counts
 * down the due entries and then, in a second pass, removes those with no turns left. The version
 * for a single entry does the actual healing or damage and can also be called alone for several
 * turns at once. `ExecuteAbsorb` is separate and works for the casters instead of the holder.
 */
#include "game/battle/model/engine/BuffTicks.h"

#include "game/battle/model/engine/Execution.h"
#include "game/battle/model/engine/Rolls.h"
#include "game/battle/model/engine/Shields.h"

using enum eBuffType;

int AfterHealRateDown(BOContext& context, const Fighter& unit, int heal)
{
	// Without a `HealRateDown` entry nothing is subtracted. A heal of 200 with a reduction of 60
	// leaves 140.
	return heal - context.buffs.CalcBuffToInt(unit, AsFloat(heal), HealRateDown);
}

void FillRecovery(const BOContext& context, QuestUnitActionData& record, const Fighter& unit, float amount)
{
	record.ActionType = eBattleActionType::Recovery;
	record.ReceiverID = unit.BattleUnitID;
	record.BeforeHP() = context.CurrentHp(unit);
	record.RecoveryValue() = amount;
	// Only the resulting HP is capped, not the recorded value: 300 on a unit at 900 of 1000
	// records a recovery of 300 and an HP of 1000.
	record.AfterHP() = std::min(TruncateToInt(amount + AsFloat(record.BeforeHP())), unit.GetMaxHp());
}

// One entry -----------------------------------------------------------------------------------------------------------

static int ShareOf(const BOContext& context, float base, const UnitBuffData& buff, BuffTick tick)
{
	float share = buff.BuffValue * context.Percent();
	if (tick.percent > 0)
		share *= context.Percent() * tick.percent;
	// Rounding happens once, after the turns. If `Percent()` is 0.01, a value of 5 on a base of
	// 2030 gives 101 for one turn; at 50 percent for three turns it is 152.25, so 152, where
	// rounding each turn would give 150.
	return FloorToInt(share * base * AsFloat(tick.turns));
}

static float PoisonOrBurnDamage(BOContext& context, const UnitBuffData& buff, const Fighter& unit, BuffTick tick)
{
	const bool isPoison = buff.BuffType == Poison;
	// Poison is measured against maximum HP and burn against current HP, so burn weakens as the
	// unit loses health.
	const float base = GetFixBaseHpByHPBaseDmg(context, unit, isPoison ? eBODmgRateType::MaxHp : eBODmgRateType::NowHp);
	const int damage = ShareOf(context, base, buff, tick);
	// The bonus comes from an entry that the damaged unit itself holds, not from the caster.
	return AsFloat(damage + context.buffs.CalcBuffToInt(unit, AsFloat(damage), isPoison ? PoisonDmg : BurnDmg));
}

static float BleedingDamage(BOContext& context, const UnitBuffData& buff, const Fighter& unit, BuffTick tick)
{
	// A bleeding value is an amount of damage, not a percentage of HP, so no base enters here.
	const float perTurn = tick.percent > 0 ? buff.BuffValue * context.Percent() * tick.percent : buff.BuffValue;
	const float damage = perTurn * AsFloat(tick.turns);
	return damage + AsFloat(context.buffs.CalcBuffToInt(unit, damage, BleedingDmg));
}

static bool IsImmuneToTicks(const Fighter& unit, eBuffType type)
{
	// The passive's value names the one type it blocks. `HealTurn` passes through this test as
	// well.
	return std::ranges::any_of(OptionsOf(unit), [=](const BattleOptionData& passive) {
		return IsPassive(passive, eBOFuncType::eBOFunc_ImmuneDotDmg) && passive.BOFuncTypeValue == static_cast<int>(type);
	});
}

void ExecuteBuff(BOContext& context, QuestUnitActionData record, const UnitBuffData& buff, const Fighter& unit, BuffTick tick)
{
	using Flag = eBattleActionDmgType;
	const eBuffType type = buff.BuffType;
	// An earlier tick of the same boundary may have killed the unit, so death is checked again for
	// each entry.
	if ((type != HealTurn && !IsInBuffGroup(type, GroupDotDmg)) || IsImmuneToTicks(unit, type) || context.UnitDeadCheck(unit))
		return;
	if (type == HealTurn)
	{
		const int heal = ShareOf(context, AsFloat(unit.GetMaxHp()), buff, tick);
		FillRecovery(context, record, unit, AsFloat(AfterHealRateDown(context, unit, heal)));
		record.HealTypeBitFlag() |= RecordFlag(eBattleActionHealType::DotHeal);
		context.answer.AddActionData(record);
		return;
	}
	// The guard above has let through only Poison, Bleeding and Burn, so the last case can only be
	// Bleeding.
	const Flag kind = type == Poison ? Flag::DotDmg_Poison : type == Burn ? Flag::DotDmg_Burn : Flag::DotDmg_Bleeding;
	record.ActionType = eBattleActionType::Damage;
	record.AtkTypeBitFlag() |= RecordFlag(Flag::DotDmg) | RecordFlag(kind);
	// Only bleeding asks for shield penetration; poison and burn leave it at its default.
	if (type == Bleeding)
		DamageShieldCheck(
			context, record, unit, unit, { .amount = BleedingDamage(context, buff, unit, tick), .shieldPenetrate = 1 });
	else
		DamageShieldCheck(context, record, unit, unit, { .amount = PoisonOrBurnDamage(context, buff, unit, tick) });
	if (unit.UnitType == eBattleUnitType::TacticsRaidBoss && IsLethalHit(record))
		context.TacticsRaidBossNextLevel(record, unit, unit);
}

// A turn boundary -----------------------------------------------------------------------------------------------------

static QuestUnitActionData TurnEndRecord(const Fighter& sender, int64_t receiverId, eBattleActionType type)
{
	return { 0, 0, sender.BattleUnitID, receiverId, eBOCheckTimingType::eBOTiming_TurnEnded, type };
}

static void ShockAfterOverCharge(BOContext& context, Fighter& unit)
{
	QuestUnitActionData record = TurnEndRecord(unit, unit.BattleUnitID, eBattleActionType::AddBuffDebuff);
	UnitBuffData shock = NewBuff(ElecShock, unit, 0, context.config.BattleBuffTurn_CodeOnly);
	// A refused shock is neither recorded nor allowed to trigger anything. An accepted one has its
	// id only from here on, so its record must be built afterwards.
	if (!context.buffs.AddBuff(unit, shock, record))
		return;
	record = BuffRecord(record, eBattleActionType::AddBuffDebuff, shock);
	context.answer.AddActionData(record);
	PostSkillBOExecute(context, eBOCheckTimingType::eBOTiming_OnBuff, unit, unit, record);
	// A skill triggered here opens a group, but the rest of the turn's end is looked for in the first.
	context.answer.ReturnToFirstGroup();
}

/// The caster comes back as healthy as the holder is.
static void ReviveBloodBondCaster(BOContext& context, const Fighter& holder, const UnitBuffData& bond)
{
	const Fighter* caster = context.field.GetActiveUnit(bond.CasterID);
	// The bond acts only if the holder is alive and the caster is dead.
	if (!caster || context.UnitDeadCheck(holder) || !context.UnitDeadCheck(*caster))
		return;
	QuestUnitActionData record = TurnEndRecord(holder, caster->BattleUnitID, eBattleActionType::Resurrection);
	// The division is done in floats, since whole numbers would give 0 below full health. A holder
	// at 250 of 1000 brings back a caster with a maximum of 1600 at 400.
	record.AfterHP() = TruncateToInt(AsFloat(holder.GetHP()) / AsFloat(holder.GetMaxHp()) * AsFloat(caster->GetMaxHp()));
	record.RecoveryValue() = AsFloat(record.AfterHP());
	context.answer.AddActionData(record);
}

void ExecuteBuff(BOContext& context, eBuffExcuteType boundary, Fighter& unit)
{
	QuestUnitActionData blank;
	blank.ReceiverID = unit.BattleUnitID;
	blank.CheckTimingType = boundary == eBuffExcuteType::eBOTiming_TurnStart ? eBOCheckTimingType::eBOTiming_TurnStart
																			 : eBOCheckTimingType::eBOTiming_TurnEnded;
	// A copy, because ticks and their consequences may change the list during the loops. Entries
	// added meanwhile are not run at this boundary.
	const BuffList due = context.buffs.Snapshot(unit, [=](const UnitBuffData& buff) { return buff.ExecuteType == boundary; });
	for (const UnitBuffData& buff : due)
	{
		if (buff.BuffTurn < 1)
			continue;
		QuestUnitActionData record = blank;
		record.SenderID = buff.CasterID;
		ExecuteBuff(context, record, buff, unit, {});
		// The turn in which a buff was given is not one of its turns.
		UnitBuffData* held = context.buffs.GetBuffData(unit, buff.BuffID);
		// The tick may have removed the entry, so it is looked up anew. A fresh one has already
		// ticked above, but keeps its full turns.
		if (!held || context.answer.GetLastAddBuff(unit.BattleUnitID, buff.BuffID))
			continue;
		// Subtracts one turn, or none from a permanent entry, which still gets its record.
		held->BuffTurn -= !UnableReleaseBuff(*held);
		context.answer.AddActionData(BuffRecord(record, eBattleActionType::BuffDataExecute, *held));
	}
	// Expiry waits until all due entries have ticked, so one that ends now still influences the
	// others. An entry with one turn left ticks, drops to 0 and goes here.
	for (const UnitBuffData& buff : due)
	{
		// The copies hold the turns from before the countdown, so the stored entry decides.
		if (const UnitBuffData* held = context.buffs.GetBuffData(unit, buff.BuffID); !held || held->BuffTurn >= 1)
			continue;
		if (buff.BuffType == OverCharge)
			ShockAfterOverCharge(context, unit);
		else if (buff.BuffType == BloodBond)
			ReviveBloodBondCaster(context, unit, buff);
		context.buffs.RemoveAndRecord(unit, buff, blank);
	}
}

void ExecuteAbsorb(BOContext& context, const Fighter& unit)
{
	for (const UnitBuffData& absorb : context.buffs.SnapshotOfType(unit, Absorb))
	{
		const Fighter* caster = context.field.GetActiveUnit(absorb.CasterID);
		// The caster must be among the living on the opposite side; the dereference below relies
		// on this test.
		if (std::ranges::count(context.LivingSide(!unit.IsPlayer()), caster) == 0)
			continue;
		// The amount depends on the debuffed unit's maximum HP, but the caster's own
		// `HealRateDown` reduces it. The unit itself loses nothing here.
		const int heal = FloorToInt(absorb.BuffValue * AsFloat(unit.GetMaxHp()) * context.Percent());
		QuestUnitActionData record;
		record.SenderID = unit.BattleUnitID;
		record.CheckTimingType = eBOCheckTimingType::eBOTiming_TurnStart;
		FillRecovery(context, record, *caster, AsFloat(AfterHealRateDown(context, *caster, heal)));
		context.answer.AddActionData(record);
	}
}
