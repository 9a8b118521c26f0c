/// The option functions that change HP: attacks, heals, revival.
#include "game/battle/model/engine/BuffTicks.h"
#include "game/battle/model/engine/Damage.h"
#include "game/battle/model/engine/Functions.h"
#include "game/battle/model/engine/Modifiers.h"
#include "game/battle/model/engine/Shields.h"

using enum eBOFuncType;
using Timing = eBOCheckTimingType;

// Attacks -------------------------------------------------------------------------------------------------------------

/// What the QA switch, a counter and the receiver's cap make of the formula's damage.
static int AdjustDamage(const BOCall& call, const BOModifiers& modifiers, int damage)
{
	constexpr int kSuperDamage = 1000000;
	BOContext& context = call.context;
	// The order matters. The QA value replaces the formula's damage first, so a counter still
	// scales it, and the receiver's cap is applied last to whatever came out.
	if (context.field.QA.isSuperDmg)
		damage = kSuperDamage;
	// Only a counter looks up the sender's CountAttack buff. With Percent() at 0.01, a buff of 50
	// turns 1000 damage into 500; without the buff the counter keeps its full damage.
	if (const UnitBuffData* counter =
			call.cause.isCounter ? context.buffs.GetBuffData(call.sender, eBuffType::CountAttack) : nullptr)
		damage = TruncateToInt(counter->BuffValue * context.Percent() * AsFloat(damage));
	// OnHit gives 0 when no cap option fires, so 0 has to mean "no cap" here and not "no damage".
	const float cap = modifiers.OnHit(AsFloat(damage), { eBOFunc_FixMaxDmgByOneShot });
	return cap > 0 ? TruncateToInt(cap) : damage;
}

/// Takes all HP past blocks and shields. Returns how many; 0 if no such option fires.
static int ForceKill(const BOCall& call, const BOModifiers& modifiers)
{
	if (call.receiver.IsBoss)
		return 0;
	// The base is 0 because the ForceKill row ignores it and answers with the receiver's current
	// HP. The options of any skill are asked only if those of this skill gave nothing.
	float hp = modifiers.OnAction(0, { eBOFunc_ForceKill });
	if (hp <= 0)
		hp = modifiers.OnAttack(0, { eBOFunc_ForceKill });
	if (hp < 1)
		return 0;
	QuestUnitActionData& hit = call.record;
	hit.BeforeHP() = TruncateToInt(hp);
	// With damage off, the record still shows the full damage but leaves the HP as it was.
	hit.AfterHP() = call.context.IsDamageOff() ? hit.BeforeHP() : 0;
	hit.Damage() = AsFloat(hit.BeforeHP());
	hit.AtkTypeBitFlag() |= RecordFlag(eBattleActionDmgType::DeathDmg);
	call.context.answer.AddActionData(hit);
	return hit.BeforeHP();
}

/// Records the hit and returns the damage that it dealt.
static int Land(const BOCall& call, const BOModifiers& modifiers, int damage)
{
	const float amount = AsFloat(AdjustDamage(call, modifiers, damage));
	// The row for penetration does not use its base, so the two timings simply add up: 20 and 10
	// percent give 30.
	float penetration = modifiers.OnAction(0, { eBOFunc_ShieldPenetrate });
	penetration += modifiers.OnAttack(penetration, { eBOFunc_ShieldPenetrate });
	// ForceKill has already added the record when it returns a number, so the shield path must not
	// handle the same hit again.
	if (const int taken = ForceKill(call, modifiers))
		return taken;
	return DamageShieldCheck(call.context, call.record, call.sender, call.receiver,
		{ .amount = amount, .allyProtectedCheck = true, .shieldPenetrate = penetration });
}

// Heals the attacker by a share of the damage dealt, taken from the mark on the receiver. It works
// on a copy, because Attack still reads the hit's own record for the lethal check and the
// reactions. The amount is rounded up: 15 percent of 10 is 1.5 and heals 2.
static void HealByBloodMark(const BOCall& call, int dealt)
{
	const UnitBuffData* mark = call.context.buffs.GetBuffData(call.receiver, eBuffType::BloodMark);
	if (!mark)
		return;
	QuestUnitActionData heal = call.record;
	FillRecovery(call.context, heal, call.sender, AsFloat(CeilToInt(mark->BuffValue * call.context.Percent() * AsFloat(dealt))));
	heal.HealTypeBitFlag() = 0;
	heal.ExecuteIndex = call.record.Index;
	call.context.answer.AddActionData(heal);
}

// Links a follow-up record to the hit through the hit's Index. The record is taken by value, so
// neither argument of the caller changes.
static QuestUnitActionData CausedBy(const QuestUnitActionData& hit, QuestUnitActionData record)
{
	record.ExecuteIndex = hit.Index;
	return record;
}

// Runs after a lethal hit. A RaidBoss keeps its buffs and triggers no death reaction, and a
// TacticsRaidBoss moves to its next level instead.
static void SettleDeath(const BOCall& call)
{
	BOContext& context = call.context;
	const QuestUnitActionData& hit = call.record;
	Fighter& fallen = call.receiver;
	if (fallen.UnitType == eBattleUnitType::RaidBoss)
		return;
	if (fallen.UnitType == eBattleUnitType::TacticsRaidBoss)
		return context.TacticsRaidBossNextLevel(hit, call.sender, fallen);

	BuffList& buffs = context.buffs.GetBuffList(fallen);
	// The removal records are built from the list's entries, so they must be written before the
	// list is cleared. The OnDie options below then run without the buffs the fallen fighter had.
	for (const UnitBuffData& buff : buffs)
		context.answer.AddActionData(CausedBy(hit, RemovalRecord(hit, buff)));
	buffs.clear();
	// A hit on a fighter that was already below 1 HP does not set off the death reaction again.
	if (hit.BeforeHP() >= 1)
		call.LetReceiverReact(Timing::eBOTiming_OnDie);
	if (fallen.UnitType == eBattleUnitType::Boss && hit.AtkTypeBitFlag() & RecordFlag(eBattleActionDmgType::LastAttack))
		context.KillFollowers(fallen, CausedBy(hit, FollowUpRecord(hit, eBattleActionType::BossKill, 0)), fallen.BattleUnitID);
}

// Ends Sleep after a hit that did not kill, whatever damage got through. The removal record names
// the sleeper itself as sender, not the attacker.
static void WakeUp(const BOCall& call)
{
	const UnitBuffData* sleep = call.context.buffs.GetBuffData(call.receiver, eBuffType::Sleep);
	if (!sleep)
		return;
	// Everything the record needs is read before RemoveBuff, since the pointer cannot be relied on
	// afterwards.
	QuestUnitActionData removal = RemovalRecord(call.record, *sleep);
	removal.SenderID = call.receiver.BattleUnitID;
	removal.BuffValue() = sleep->BuffValue;
	call.context.answer.AddActionData(removal);
	call.context.buffs.RemoveBuff(call.receiver, sleep->BuffID);
}

/// The members of a relation skill share what comes back.
static void Reflect(const BOCall& call, int dealt)
{
	BOContext& context = call.context;
	const UnitBuffData* mirror = context.buffs.GetBuffData(call.receiver, eBuffType::DmgReflect);
	if (!mirror || dealt <= 0)
		return;
	// Makes a new record for each attacker, with the roles swapped: the fighter that was hit is
	// now the sender. It goes straight to DamageShieldCheck and not through Attack, so Attack's
	// follow-up steps are not repeated for reflected damage.
	const auto reflectTo = [&](const Fighter& attacker, float amount) {
		QuestUnitActionData record =
			CausedBy(call.record, FollowUpRecord(call.record, eBattleActionType::ReflectDamage, attacker.BattleUnitID));
		record.SenderID = call.receiver.BattleUnitID;
		DamageShieldCheck(
			context, record, call.receiver, attacker, { .amount = amount, .shieldType = eBattleActionType::ReflectShieldDamage });
	};
	// With Percent() at 0.01, a mirror of 30 returns 300 of 1000 dealt. Against a relation skill
	// with three listed members each one takes 100; the share of a member that is not found is
	// dropped, not spread over the others.
	const float amount = mirror->BuffValue * context.Percent() * AsFloat(dealt);
	if (!IsUsingRelationSkill(call.sender))
		return reflectTo(call.sender, amount);
	for (const int tableId : call.sender.RelationUnitIDList)
		if (const Fighter* member = context.FindRelationMember(call.sender, tableId))
			reflectTo(*member, amount / static_cast<float>(call.sender.RelationUnitIDList.size()));
}

// Resolves one attack from the damage formula to the reactions. CalcDamage reports an evasion
// through the record's type, so the record must be tested before anything lands. An evaded hit
// ends with OnEvade and gives no sender reactions, no blood mark heal and no reflection.
static void Attack(const BOCall& call)
{
	BOContext& context = call.context;
	if (context.UnitBossKillCheck(call.receiver))
		return call.Record(eBattleActionType::BossKill);
	const int damage = CalcDamage(context, call.sender, call.receiver, call.option, call.record);
	if (call.record.ActionType == eBattleActionType::DamageEVD)
	{
		context.answer.AddActionData(call.record);
		return call.LetReceiverReact(Timing::eBOTiming_OnEvade);
	}
	const BattleUnitSkillParameter* skill = GetAttackingSkill(call.sender, call.option);
	const int skillId = skill ? skill->Skill_ID : 0;
	const int dealt = Land(call, { context, call.sender, call.receiver, call.record, skillId }, damage);
	// The sender's reactions come before the lethal check, so they also run for a killing hit. A
	// killed receiver returns through SettleDeath and neither wakes, reacts with OnHit nor
	// reflects.
	PostSkillBOExecute(context, Timing::eBOTiming_OnAction, call.sender, call.receiver, call.record, skillId);
	PostSkillBOExecute(context, Timing::eBOTiming_OnAttack, call.sender, call.receiver, call.record);
	HealByBloodMark(call, dealt);
	if (IsLethalHit(call.record))
		return SettleDeath(call);
	// Sleep is removed first, so the OnHit options already see the receiver awake.
	WakeUp(call);
	call.LetReceiverReact(Timing::eBOTiming_OnHit);
	Reflect(call, dealt);
}

// Heals ---------------------------------------------------------------------------------------------------------------

/// `NowHp` is the HP before this step; `CostHp` is always the receiver's.
static int HealBase(const BOCall& call, const Fighter& measured)
{
	switch (static_cast<eBOHealType>(call.option.BOFuncTypeValue))
	{
	case eBOHealType::MaxHp:
		return measured.GetMaxHp();
	case eBOHealType::NowHp:
		return measured.GetHP();
	// A receiver with 1000 maximum and 400 current HP gives 600, even when the sender is the one
	// measured.
	case eBOHealType::CostHp:
		return call.receiver.GetMaxHp() - call.context.CurrentHp(call.receiver);
	case eBOHealType::NONE:
	case eBOHealType::_MAX_:
		break;
	}
	return 0;
}

/// A negative heal is a cost, which nothing raises or lowers.
static float HealAmount(const BOCall& call, int base)
{
	BOContext& context = call.context;
	// The sign decides the path. A cost of -10.5 is rounded up to -10 and returned at once; a gain
	// is rounded down before the reductions, the skill level and the modifiers.
	const float plain = call.option.BOFuncValue3 * AsFloat(base) * context.Percent();
	if (plain <= 0)
		return AsFloat(CeilToInt(plain));
	float amount = AsFloat(AfterHealRateDown(context, call.receiver, FloorToInt(plain)));
	amount = context.WithSkillLevel(amount, call.sender, call.option, eSkillLevelUpType::Heal);
	const int skillId = FindSkill(call.sender, call.option.SkillID) ? call.option.SkillID : 0;
	const BOModifiers modifiers{ context, call.sender, call.receiver, call.record, skillId };
	// Each timing works on the amount that the one before it left. Three bonuses of 10 percent,
	// one per timing, turn 1000 into 1100, 1210 and then 1331.
	amount += modifiers.OnAction(amount, { eBOFunc_HealRate });
	amount += modifiers.OnAttack(amount, { eBOFunc_HealRate });
	return amount + modifiers.OnHit(amount, { eBOFunc_HealRate });
}

// Turns the part of a heal that did not fit into a shield on the receiver: a surplus of 200 with a
// factor of 0.5 makes 100. If AddBuff refuses the shield, nothing is recorded.
static void ShieldFromOverHeal(const BOCall& call, int surplus)
{
	const BattleConfig& config = call.context.config;
	UnitBuffData shield =
		NewBuff(eBuffType::Shield, call.sender, config.BattleOverHealShield * AsFloat(surplus), config.BattleBuffTurn_CodeOnly);
	if (!call.context.buffs.AddBuff(call.receiver, shield, call.record))
		return;
	QuestUnitActionData record = CausedBy(call.record, BuffRecord(call.record, eBattleActionType::AddBuffDebuff, shield));
	record.ActionID = 0;
	call.context.answer.AddActionData(record);
}

// Heals the receiver in both heal functions; `measured` only supplies the HP that the amount is a
// share of.
static void Heal(const BOCall& call, const Fighter& measured)
{
	QuestUnitActionData& heal = call.record;
	FillRecovery(call.context, heal, call.receiver, HealAmount(call, HealBase(call, measured)));
	// The surplus is what the heal promised beyond the HP it reached. From 900 HP, a recovery of
	// 300 that ends at 1000 leaves 200.
	const int surplus = TruncateToInt(heal.RecoveryValue() + AsFloat(heal.BeforeHP())) - heal.AfterHP();
	heal.HealTypeBitFlag() = surplus > 0 ? RecordFlag(eBattleActionHealType::OverHeal) : 0;
	call.context.answer.AddActionData(heal);
	if (surplus > 0)
		ShieldFromOverHeal(call, surplus);
	call.LetReceiverReact(Timing::eBOTiming_OnHeal);
}

// Heals the receiver by a share of the sender's last recorded damage, so an attack must have been
// recorded earlier. Without one it does nothing. Unlike Heal, it makes no shield and triggers no
// OnHeal.
static void DrainHp(const BOCall& call)
{
	BOContext& context = call.context;
	const QuestUnitActionData* hit = context.GetLastDamageActionData(call.sender, true, false);
	if (!hit)
		return;
	const int amount = FloorToInt(hit->Damage() * call.option.BOFuncValue3 * context.Percent());
	FillRecovery(context, call.record, call.receiver, AsFloat(AfterHealRateDown(context, call.receiver, amount)));
	call.record.HealTypeBitFlag() |= RecordFlag(eBattleActionHealType::DrainHeal);
	context.answer.AddActionData(call.record);
}

// Strips debuffs, then buffs, before the revival is recorded. The loop walks a snapshot because
// each step removes an entry from the store.
static void Resurrect(const BOCall& call)
{
	BOContext& context = call.context;
	for (const bool isDebuff : { true, false })
		for (const UnitBuffData& buff : context.buffs.SnapshotOfKind(call.receiver, isDebuff))
			context.buffs.RemoveAndRecord(call.receiver, buff, call.record);
	// The result is a share of maximum HP, not an addition: 30 percent of 1000 gives 300, and the
	// same number is reported as the recovery.
	call.record.AfterHP() = TruncateToInt(call.option.BOFuncValue3 * context.Percent() * AsFloat(call.receiver.GetMaxHp()));
	call.record.RecoveryValue() = AsFloat(call.record.AfterHP());
	call.Record(eBattleActionType::Resurrection);
}

// Sets HP to a share of the maximum, whatever the receiver has now, without passing through
// shields or heal modifiers.
static void SetHp(const BOCall& call)
{
	call.record.AfterHP() = TruncateToInt(call.option.BOFuncValue3 * AsFloat(call.receiver.GetMaxHp()) * call.context.Percent());
	call.Record(eBattleActionType::SetHp);
}

BOFunctionRows HpFunctions()
{
	// The rows must be static, because the returned span only points at them.
	static constexpr BOFunctionLookup::Row kRows[] = {
		{ eBOFunc_Attack, Attack },
		{ eBOFunc_AddAttack, Attack },
		{ eBOFunc_Heal, [](const BOCall& call) { Heal(call, call.receiver); } },
		{ eBOFunc_HealSender, [](const BOCall& call) { Heal(call, call.sender); } },
		{ eBOFunc_DmgDrainHp, DrainHp },
		{ eBOFunc_Resurrection, Resurrect },
		{ eBOFunc_SetHp, SetHp },
	};
	return kRows;
}
