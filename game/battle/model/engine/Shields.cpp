/*
 * Settles one hit on a fighter and writes the outcome into action records. DamageShieldCheck
 * leads: a block ends the hit at once, an ally may take part of the damage, and the rest wears the
 * shield down, breaks it or goes to HP. The ally's share runs through the same function, so that
 * ally's own blocks and shield count too.
 */
#include "game/battle/model/engine/Shields.h"

using enum eBattleActionType;

static void UseUpOneBlock(BOContext& context, const QuestUnitActionData& hit, const Fighter& receiver, UnitBuffData& block)
{
	const int count = TruncateToInt(block.BuffValue);
	QuestUnitActionData record = RemovalRecord(hit, block);
	// A count of 3 becomes 2 and is recorded as an update; at 1 or less the buff goes and the
	// record stays a removal.
	if (count > 1)
	{
		block.BuffValue = AsFloat(count - 1);
		record.ActionType = UpdateBuffValue;
		record.BeforeBuffValue() = count;
		record.AfterBuffValue() = count - 1;
	}
	else
		context.buffs.RemoveBuff(receiver, block.BuffID);
	context.answer.AddLinked(record, receiver.BattleUnitID);
}

static bool Block(BOContext& context, QuestUnitActionData& hit, const Fighter& receiver, eBattleActionType shieldType)
{
	// A full block comes before a counted one, so no count is used up while both are there.
	const bool blocksAll = context.buffs.HasBuff(receiver, eBuffType::DmgBlock);
	UnitBuffData* counted = context.buffs.GetBuffData(receiver, eBuffType::DmgBlockCount);
	if (!blocksAll && !counted)
		return false;
	hit.ActionType = shieldType == AllyProtectedShield ? DmgBlockAllyProtected : DmgBlock;
	hit.BeforeHP() = hit.AfterHP() = context.CurrentHp(receiver);
	context.answer.AddLinked(hit, receiver.BattleUnitID);
	if (!blocksAll)
		UseUpOneBlock(context, hit, receiver, *counted);
	return true;
}

/// Returns the share that the protector took.
static float Protect(
	BOContext& context, const QuestUnitActionData& hit, const Fighter& sender, const Fighter& receiver, float damage)
{
	const UnitBuffData* protection = context.buffs.GetBuffData(receiver, eBuffType::AllyProtection);
	const Fighter* protector = protection ? context.field.GetActiveUnit(protection->CasterID) : nullptr;
	if (!protector || protector == &receiver || context.CurrentHp(*protector) < 1)
		return 0;
	// Whole points only: a buff value of 30, a percent scale of 0.01 and 255 damage give 76.5, cut
	// to 76. Below 1 it becomes 0 and the receiver keeps all the damage.
	const float share = AsFloat(TruncateToInt(protection->BuffValue * context.Percent() * damage));
	if (share >= 1)
	{
		QuestUnitActionData record = hit;
		record.ReceiverID = protector->BattleUnitID;
		record.ActionType = AllyProtected;
		const int index = context.answer.NextIndex();
		// `allyProtectedCheck` stays false, so protection does not pass on to a third unit, and
		// `shieldPenetrate` stays 0, so the protector's shield counts even against a piercing hit.
		// The result is ignored: a share that the protector blocks still comes off the receiver's
		// damage.
		DamageShieldCheck(context, record, sender, *protector, { .amount = share, .shieldType = AllyProtectedShield });
		context.answer.RewindIndex(index);
	}
	return share;
}

// For a shield that outlasts the hit: 100 against 30.5 damage leaves 69.5, recorded and kept as
// 69. With damage off, only the record changes.
static void WearShield(BOContext& context, QuestUnitActionData& hit, UnitBuffData& shield, const IncomingDamage& damage)
{
	hit.ActionType = damage.shieldType;
	hit.BeforeBuffValue() = TruncateToInt(shield.BuffValue);
	hit.AfterBuffValue() = TruncateToInt(shield.BuffValue - damage.amount);
	hit.Damage() = damage.amount;
	if (!context.IsDamageOff())
		shield.BuffValue = AsFloat(hit.AfterBuffValue());
}

// The shield takes its own value and HP the rest: 40 against 100 damage gives an absorbed record
// of 40 and a hit of 60. An exact match breaks it too, with a hit of 0. Removal comes last because
// the shield's value is read until then.
static void BreakShield(BOContext& context, QuestUnitActionData& hit, const Fighter& receiver, const UnitBuffData& shield,
	const IncomingDamage& damage)
{
	hit.BeforeHP() = context.CurrentHp(receiver);
	hit.Damage() = damage.amount - shield.BuffValue;
	hit.AfterHP() = hit.BeforeHP() - TruncateToInt(hit.Damage());
	QuestUnitActionData absorbed = FollowUpRecord(hit, damage.shieldType, receiver.BattleUnitID);
	absorbed.BeforeHP() = hit.BeforeHP();
	absorbed.Damage() = shield.BuffValue;
	context.answer.AddActionData(absorbed);
	context.buffs.RemoveAndRecord(receiver, shield, hit);
}

static void TakeUnshielded(BOContext& context, QuestUnitActionData& hit, const Fighter& receiver, const IncomingDamage& damage)
{
	hit.BeforeHP() = context.CurrentHp(receiver);
	hit.Damage() = damage.amount;
	// The fraction counts against the receiver here: 100 HP less 30.5 is 69, while BreakShield
	// cuts the damage to 30 first.
	hit.AfterHP() = TruncateToInt(AsFloat(hit.BeforeHP()) - damage.amount);
	if (damage.shieldPenetrate > 0)
		hit.AtkTypeBitFlag() |= RecordFlag(eBattleActionDmgType::ShieldPenetrate);
}

int DamageShieldCheck(
	BOContext& context, QuestUnitActionData& record, const Fighter& sender, const Fighter& receiver, IncomingDamage damage)
{
	if (Block(context, record, receiver, damage.shieldType))
		return 0;
	if (damage.allyProtectedCheck)
		damage.amount -= Protect(context, record, sender, receiver, damage.amount);

	UnitBuffData* shield = damage.shieldPenetrate == 0 ? context.buffs.GetBuffData(receiver, eBuffType::Shield) : nullptr;
	if (!shield)
		TakeUnshielded(context, record, receiver, damage);
	else if (shield->BuffValue - damage.amount > 0)
		WearShield(context, record, *shield, damage);
	else
		BreakShield(context, record, receiver, *shield, damage);

	// Neither immortality nor a reflection raises the dead.
	if (IsLethalHit(record) && (record.ActionType == ReflectDamage || context.buffs.HasBuff(receiver, eBuffType::Athanasia)))
		record.AfterHP() = std::min(1, record.BeforeHP());
	if (context.IsDamageOff())
		record.AfterHP() = record.BeforeHP();
	context.answer.AddActionData(record);
	return TruncateToInt(damage.amount);
}
