/*
 * Decides whether the conditions attached to a battle option hold for its owner and its target.
 * `CondTypeCheck` goes through both condition lists, finds the test for each type in a constant
 * table and passes it a `Question` that bundles the battle context, the unit asked about and the
 * condition's number. The tests read the field, the buff store and the records in the answer, and
 * those that look at records differ in reach: a single hit, the current group or the whole answer.
 * `IsCondDmgType` and `GetCondiCheckImmuneDebuff` can also be called on their own.
 */
#include "game/battle/model/engine/Conditions.h"

#include "game/battle/model/engine/Lookup.h"
#include "game/rules/UnitSkills.h"

using enum eBOConditionType;

namespace
{
using Record = QuestUnitActionData;

// Sides are relative to the unit asked about, so `Own` means the enemy team when that unit is an
// enemy.
enum class eSide
{
	Own,
	Other
};

/// One condition, asked about one unit.
struct Question
{
	BOContext& context;
	const Fighter& unit;
	// Only the two stat comparisons look at this unit.
	const Fighter& other;
	// The hit being judged. Its `ActionID` separates this hit from earlier ones.
	const Record& record;
	// Its meaning depends on the condition: a buff type, an attribute, a count, a percentage, a
	// table id or a slot counted from 1.
	int value;

	template <class Enum>
	bool ValueIs(Enum member) const
	{
		return value == static_cast<int>(member);
	}
	eBuffType Buff() const { return static_cast<eBuffType>(value); }
	bool Sent(const Record& r) const { return r.SenderID == unit.BattleUnitID; }
	bool Received(const Record& r) const { return r.ReceiverID == unit.BattleUnitID; }
	bool IsOn(eSide side, const Fighter* someone) const
	{
		// Nobody is on neither side, so a null unit fails for `Own` and `Other` alike. This also
		// lets callers pass the result of a field lookup unchecked.
		return someone && (someone->IsPlayer() == unit.IsPlayer()) == (side == eSide::Own);
	}

	template <class Test>
	bool AnswerHolds(const Test& test) const
	{
		// Searches the whole answer, unlike `GroupHolds`, which stops at the current group.
		return context.answer.FindLast(test);
	}
	template <class Test>
	bool GroupHolds(const Test& test) const
	{
		return std::ranges::any_of(context.answer.CurrentGroup().QuestUnitActionList, test);
	}
	/// Adds up over the units of a side that are on the field and not flagged dead.
	template <class Count>
	int SumOver(eSide side, const Count& count) const
	{
		// `count` may return a bool, which adds 1 for each unit that passes, or a number such as a
		// stack count.
		int sum = 0;
		for (const Fighter* someone : context.field.ActiveUnitList)
			if (IsOn(side, someone) && IsStanding(*someone))
				sum += count(*someone);
		return sum;
	}
};

// Gives the exact opposite of a test, so it also holds where the test fails for lack of data.
// Tests for which missing data must fail both ways have a template parameter instead.
template <auto Test>
bool Not(const Question& q)
{
	return !Test(q);
}

// The battle, turns and skills ----------------------------------------------------------------------------------------

bool IsStageMode(const Question& q)
{
	return IsBOCondiAuraStageMode(q.context.field.GetStageType(), static_cast<eBattleType>(q.value));
}

/// Without a number: any skill but the first.
bool IsSkill(const Question& q)
{
	const eBattleAction action = q.context.answer.CurrentGroup().BattleAction;
	// The enum is one behind the skill numbers: an action with the value 1 answers to a condition
	// value of 2. Zero and negative values count as no number.
	return q.value <= 0 ? action != eBattleAction::Skill_1 : static_cast<int>(action) + 1 == q.value;
}

template <bool IsReady>
bool HasSlot(const Question& q)
{
	const BattleUnitSkillParameter* skill = FindSkillByNumber(q.unit, q.value);
	// A unit without this skill is neither ready nor cooling down, so both conditions fail for it.
	// `Not` would make one of them hold.
	return skill && skill->IsReady() == IsReady;
}

template <eActionBtnType Kind>
bool IsUsingSkill(const Question& q)
{
	const BattleUnitSkillParameter* skill = q.unit.Current_ActionPar();
	// While a relation skill is in use, the unit counts as using neither an active nor a passive
	// skill.
	return skill && skill->Skill_BtnType == Kind && !IsUsingRelationSkill(q.unit);
}

bool HasJoined(const Question& q)
{
	// Earlier groups of the answer count as well, not just the one being worked on.
	return std::ranges::any_of(q.context.answer.Result().ActionList,
		[&](const ActionData& group) { return group.bIsJoin && group.CurActionUnitID == q.unit.BattleUnitID; });
}

template <eSide Side>
bool IsTurnOf(const Question& q)
{
	return q.IsOn(Side, q.context.field.CurrentUnit);
}

// Between turns there may be no current unit, hence the null test before the flag is read.
bool IsBossTurn(const Question& q) { return q.context.field.CurrentUnit && q.context.field.CurrentUnit->IsBoss; }

// Hits and deaths -----------------------------------------------------------------------------------------------------

bool IsDamageOfKind(const Question& q, const Record& r)
{
	// The kind itself says whether the unit must have dealt or taken the damage. With the kind
	// `NONE`, any damage record passes, whoever was involved.
	return IsDamageActionData(r.ActionType, false) && IsCondDmgType(static_cast<eBattleDmgCondiType>(q.value), q.unit, r);
}

bool IsKindInAction(const Question& q)
{
	return q.GroupHolds([&](const Record& r) { return IsDamageOfKind(q, r); });
}

bool IsKindInTurn(const Question& q)
{
	return q.AnswerHolds([&](const Record& r) { return IsDamageOfKind(q, r); });
}

bool HasAttacked(const Question& q)
{
	return q.AnswerHolds([&](const Record& r) { return q.Sent(r) && IsDamageActionData(r.ActionType, true); });
}

bool WasHit(const Question& q)
{
	return q.AnswerHolds([&](const Record& r) { return q.Received(r) && IsDamageActionData(r.ActionType, true); });
}

bool WasFellowHit(const Question& q)
{
	return q.AnswerHolds([&](const Record& r) {
		const Fighter* hit = IsDamageActionData(r.ActionType, true) ? q.context.field.GetActiveUnit(r.ReceiverID) : nullptr;
		// Fellows are matched by `UnitType` here and not by `IsPlayer`, as the `eSide` tests do.
		// The unit itself is left out, so a hit on it alone does not count.
		return hit && hit != &q.unit && hit->UnitType == q.unit.UnitType;
	});
}

// An HP of 0 is fatal and 1 is not. The type test is needed because a record that changes no HP
// may also read as less than 1.
bool IsFatal(const Record& r) { return r.AfterHP() < 1 && IsHPVariation(r.ActionType); }

bool HasKilled(const Question& q)
{
	// Only a fatal damage record sent by the unit is a kill, while `HasFallen` accepts any fatal
	// change of HP.
	return q.AnswerHolds([&](const Record& r) { return q.Sent(r) && IsDamageActionData(r.ActionType, false) && IsFatal(r); });
}

bool HasFallen(const Question& q)
{
	// This asks about events, not the present state: a unit that fell and was revived later in the
	// same answer still counts as fallen.
	return q.AnswerHolds([&](const Record& r) { return q.Received(r) && IsFatal(r); });
}

template <eSide Side>
bool HasSomebodyFallen(const Question& q)
{
	return q.AnswerHolds(
		[&](const Record& r) { return IsFatal(r) && q.IsOn(Side, q.context.field.GetActiveUnit(r.ReceiverID)); });
}

template <eSide Side>
bool IsFallenCount(const Question& q)
{
	// `SumOver` skips units already flagged dead, so this counts those that the context considers
	// dead before the flag is set. The number must match exactly: with a value of 1, two fallen
	// units fail.
	return q.SumOver(Side, [&](const Fighter& unit) { return q.context.UnitDeadCheck(unit); }) == q.value;
}

bool HasCriticalHits(const Question& q)
{
	int count = 0;
	// Critical hits are added up over the whole answer, whichever unit they struck. With a value
	// of 2, the second one makes the condition hold.
	q.context.answer.ForEach([&](const Record& r) { count += q.Sent(r) && r.ActionType == eBattleActionType::CriticalDamage; });
	return count >= q.value;
}

// One action may leave several records, and the shared `ActionID` ties them together.
bool IsOfThisHit(const Question& q, const Record& r) { return q.Received(r) && r.ActionID == q.record.ActionID; }

bool HasReceivedType(const Question& q)
{
	return q.GroupHolds([&](const Record& r) { return IsOfThisHit(q, r) && q.ValueIs(r.ActionType); });
}

// Who the unit is, and with whom --------------------------------------------------------------------------------------

bool IsBoss(const Question& q) { return q.unit.IsBoss; }
bool IsOfAttribute(const Question& q) { return q.ValueIs(q.unit.UnitAttributeType); }
bool IsOfClass(const Question& q) { return q.ValueIs(q.unit.UnitClassType); }
bool IsOfDisposition(const Question& q) { return q.ValueIs(q.unit.UnitDispositionType); }

bool AreAlliesOfAttribute(const Question& q)
{
	// Counts the units that differ and expects none. The unit asked about belongs to its own side
	// and is tested too.
	return q.SumOver(eSide::Own, [&](const Fighter& ally) { return !q.ValueIs(ally.UnitAttributeType); }) == 0;
}

bool HasAlliesOfOwnAttribute(const Question& q)
{
	// The unit counts itself while it stands on the field, so a value of 3 asks for two others
	// with its attribute.
	return q.SumOver(eSide::Own, [&](const Fighter& ally) { return ally.UnitAttributeType == q.unit.UnitAttributeType; }) >=
		q.value;
}

bool HasTeamMate(const Question& q)
{
	// Dead units are not filtered out, so a fallen team mate still satisfies this.
	return std::ranges::any_of(q.context.field.ActiveUnitList,
		[&](const Fighter* unit) { return q.IsOn(eSide::Own, unit) && unit->TableId == q.value; });
}

auto SurvivorCount(const Question& q)
{
	// With no survivors, neither the solo nor the not-solo condition holds, since they ask for
	// exactly one and for more than one.
	return std::ranges::count_if(
		q.context.field.ActiveUnitList, [&](const Fighter* unit) { return q.IsOn(eSide::Own, unit) && !unit->IsDead; });
}

// HP, gauge and stats -------------------------------------------------------------------------------------------------

int PercentOf(const Question& q, int whole) { return TruncateToInt(static_cast<float>(int64_t{ q.value } * whole) / 100); }

// The mark is cut to a whole number and the comparison is strict: 30 percent of 999 is 299.7, so
// 299, and a unit at 299 is not below it. The opposite condition is `Not` of this one, so exactly
// one of the two holds. The product is taken in 64 bits because a percentage times a large HP
// could overflow an int.
bool IsHpBelow(const Question& q) { return q.context.CurrentHp(q.unit) < PercentOf(q, q.unit.GetMaxHp()); }

// Both gauge conditions include the mark itself, so a gauge exactly on it satisfies less and more
// alike, unlike HP.
float GaugeMark(const Question& q) { return AsFloat(PercentOf(q, q.context.config.TurnMaxGauge)); }

int PlainStat(const Question& q, const Fighter& unit)
{
	// HP means the maximum here, not what is left. The two comparisons are strict, so equal units
	// satisfy neither.
	return q.ValueIs(eBattleStats::HP) ? unit.GetMaxHp() : unit.GetStats(static_cast<eBattleStats>(q.value));
}

// Buffs ---------------------------------------------------------------------------------------------------------------

constexpr bool kBuff = false;
// Together with `kBuff` this names the `isDebuff` argument, so that the table rows are readable.
constexpr bool kDebuff = true;

template <eBattleActionType Change>
bool HasBuffChanged(const Question& q)
{
	// Needs an exact type, added or removed by the judged hit on this unit. `All` has no special
	// meaning here.
	return q.GroupHolds([&](const Record& r) { return IsOfThisHit(q, r) && r.ActionType == Change && r.BuffType() == q.value; });
}

template <bool IsDebuff>
bool HoldsNone(const Question& q)
{
	BuffStore& buffs = q.context.buffs;
	// For a named type the kind is not checked, so the buff and debuff versions differ only for
	// `All`.
	return q.Buff() == eBuffType::All ? buffs.CountOfKind(q.unit, IsDebuff) == 0 : !buffs.HasBuff(q.unit, q.Buff());
}

/// A hit does not profit from the entry that it has just given.
template <bool IsDebuff>
bool HeldBefore(const Question& q)
{
	// For `All` the whole list counts, including an entry that this very hit has given.
	if (q.Buff() == eBuffType::All)
		return !HoldsNone<IsDebuff>(q);
	const UnitBuffData* buff = q.context.buffs.GetBuffData(q.unit, q.Buff());
	const Record* added = buff ? q.context.answer.GetLastAddBuff(buff->UnitID, buff->BuffID) : nullptr;
	// No adding record means that the entry was there before this answer began. One added by
	// action 4 does not count for a hit of action 4, but does for one of action 5.
	return buff && (!added || added->ActionID < q.record.ActionID);
}

bool HoldsOneOfGroup(const Question& q) { return q.context.buffs.HasBuffGroup(q.unit, q.Buff()); }

bool HoldsAllOfGroup(const Question& q)
{
	const auto members = GetBuffListGroup(q.Buff());
	// `all_of` holds for an empty range, so without the first test a type that is no group would
	// always pass.
	return !members.empty() &&
		std::ranges::all_of(members, [&](eBuffType type) { return q.context.buffs.HasBuff(q.unit, type); });
}

template <bool IsDebuff>
bool HoldsAtMost(const Question& q)
{
	return q.context.buffs.CountOfKind(q.unit, IsDebuff) <= q.value;
}

template <bool IsDebuff>
bool HoldsAtLeast(const Question& q)
{
	// A value of 0 still asks for one entry, since otherwise the condition would hold for every
	// unit. `HoldsAtMost` has no such floor, and 0 there means none at all.
	return q.context.buffs.CountOfKind(q.unit, IsDebuff) >= std::max(1, q.value);
}

template <eSide Side, bool IsDebuff>
bool HasCast(const Question& q)
{
	return q.AnswerHolds([&](const Record& r) {
		const auto type = static_cast<eBuffType>(r.BuffType());
		// `All` accepts any type of the wanted kind; otherwise only the type itself counts,
		// whatever its kind.
		const bool isWanted = q.Buff() == eBuffType::All ? IsBuffOfKind(type, IsDebuff) : type == q.Buff();
		if (r.ActionType != eBattleActionType::AddBuffDebuff || !isWanted)
			return false;
		const Fighter* caster = q.context.field.GetActiveUnit(r.SenderID);
		// The caster must still be standing. `IsOn` has to come first, because it rejects a null
		// caster before the dereference.
		return q.IsOn(Side, caster) && IsStanding(*caster);
	});
}

/// Looks at the first value of records of any type, so removals and countdowns count as well.
template <bool IsDebuff>
bool HasReceived(const Question& q)
{
	return q.AnswerHolds([&](const Record& r) {
		const auto type = static_cast<eBuffType>(r.BuffType());
		// The kind is required even for a named type, so a debuff asked for through the buff
		// condition never matches.
		return q.Received(r) && IsBuffOfKind(type, IsDebuff) && (q.Buff() == eBuffType::All || type == q.Buff());
	});
}

bool HasReceivedOfGroup(const Question& q)
{
	// The group alone decides here, without a test of the kind. A type that is no group has no
	// members, so nothing matches.
	return q.AnswerHolds(
		[&](const Record& r) { return q.Received(r) && IsInBuffGroup(static_cast<eBuffType>(r.BuffType()), q.Buff()); });
}

int HolderCount(const Question& q, eSide side)
{
	// Counts units, not entries: one unit with three stacks is one holder.
	return q.SumOver(side, [&](const Fighter& unit) { return q.context.buffs.HasBuff(unit, q.Buff()); });
}

template <eSide Side, int Count>
bool HasExactHolders(const Question& q)
{
	// The count is exact, so with three holders the conditions for one and two fail.
	return HolderCount(q, Side) == Count;
}

template <eSide Side, int Count>
bool HasStacks(const Question& q)
{
	const auto stacks = [&](const Fighter& unit) {
		// Stacks are summed over the side: two on one unit and one on another make three. A unit
		// that has fallen during this answer may not be flagged yet, so its stacks are left out
		// explicitly.
		return q.context.UnitDeadCheck(unit) ? 0 : q.context.buffs.GetBuffCount(unit, q.Buff());
	};
	return q.SumOver(Side, stacks) >= Count;
}

using ConditionLookup = Lookup<static_cast<eBOConditionType>(static_cast<int>(eBOCond_IsDeckSlot) + 1), bool(const Question&)>;

// Each row ties a condition type to its test. The table's size comes from `eBOCond_IsDeckSlot`, so
// a type numbered beyond it needs a new bound as well as a row. The small tests are lambdas
// without captures, which convert to the same plain function type as the named ones.
constexpr ConditionLookup::Row kConditionRows[] = {
	{ eBOCond_StageMode, IsStageMode },
	{ eBOCond_IsSkill, IsSkill },
	{ eBOCond_IsCoolTime, HasSlot<false> },
	{ eBOCond_IsNotCoolTime, HasSlot<true> },
	{ eBOCond_IsDmgTypeByJudge, [](const Question& q) { return IsDamageOfKind(q, q.record); } },
	{ eBOCond_IsDmgTypeByAction, IsKindInAction },
	{ eBOCond_IsDmgTypeByTurn, IsKindInTurn },
	{ eBOCond_IsAttack, HasAttacked },
	{ eBOCond_IsHit, WasHit },
	{ eBOCond_IsNotHit, Not<WasHit> },
	{ eBOCond_IsHitOther, WasFellowHit },
	{ eBOCond_IsKill, HasKilled },
	{ eBOCond_IsDie, HasFallen },
	{ eBOCond_IsDead, [](const Question& q) { return q.unit.IsDead; } },
	{ eBOCond_IsAllyTeamDie, HasSomebodyFallen<eSide::Own> },
	{ eBOCond_IsEnemyTeamDie, HasSomebodyFallen<eSide::Other> },
	{ eBOCond_IsAllyUnitAttr, AreAlliesOfAttribute },
	{ eBOCond_IsBoss, IsBoss },
	{ eBOCond_IsNotBoss, Not<IsBoss> },
	{ eBOCond_IsUnitAttr, IsOfAttribute },
	{ eBOCond_IsNotUnitAttr, Not<IsOfAttribute> },
	{ eBOCond_IsUnitClass, IsOfClass },
	{ eBOCond_IsNotUnitClass, Not<IsOfClass> },
	{ eBOCond_IsUnitDisposition, IsOfDisposition },
	{ eBOCond_IsNotUnitDisposition, Not<IsOfDisposition> },
	{ eBOCond_IsBattleActionType, HasReceivedType },
	{ eBOCond_IsAddBuffDebuff, HasBuffChanged<eBattleActionType::AddBuffDebuff> },
	{ eBOCond_IsRemoveBuffDebuff, HasBuffChanged<eBattleActionType::RemoveBuffDebuff> },
	{ eBOCond_HasBuff, HeldBefore<kBuff> },
	{ eBOCond_HasDeBuff, HeldBefore<kDebuff> },
	{ eBOCond_HasNotBuff, HoldsNone<kBuff> },
	{ eBOCond_HasNotDeBuff, HoldsNone<kDebuff> },
	{ eBOCond_HasGroupBuff, HoldsOneOfGroup },
	{ eBOCond_HasNotGroupBuff, Not<HoldsOneOfGroup> },
	{ eBOCond_IsAllyUseBuff, HasCast<eSide::Own, kBuff> },
	{ eBOCond_IsEnemyUseBuff, HasCast<eSide::Other, kBuff> },
	{ eBOCond_IsAllyUseDeBuff, HasCast<eSide::Own, kDebuff> },
	{ eBOCond_IsEnemyUseDeBuff, HasCast<eSide::Other, kDebuff> },
	{ eBOCond_IsAllyHasBuff, [](const Question& q) { return HolderCount(q, eSide::Own) > 0; } },
	{ eBOCond_IsEnemyHasBuff, [](const Question& q) { return HolderCount(q, eSide::Other) > 0; } },
	{ eBOCond_HasUnitTID, HasTeamMate },
	{ eBOCond_IsUnitTID, [](const Question& q) { return q.unit.TableId == q.value; } },
	{ eBOCond_LessHP, IsHpBelow },
	{ eBOCond_MoreHP, Not<IsHpBelow> },
	{ eBOCond_LessTurnGauge, [](const Question& q) { return q.context.CurrentTurnGauge(q.unit) <= GaugeMark(q); } },
	{ eBOCond_MoreTurnGauge, [](const Question& q) { return q.context.CurrentTurnGauge(q.unit) >= GaugeMark(q); } },
	{ eBOCond_MoreTurn, [](const Question& q) { return q.unit.Turn >= q.value; } },
	{ eBOCond_IsJoinUseTarget, HasJoined },
	{ eBOCond_HasBuffLessCnt, HoldsAtMost<kBuff> },
	{ eBOCond_HasBuffMoreCnt, HoldsAtLeast<kBuff> },
	{ eBOCond_HasDeBuffLessCnt, HoldsAtMost<kDebuff> },
	{ eBOCond_HasDeBuffMoreCnt, HoldsAtLeast<kDebuff> },
	{ eBOCond_HasAllGroupBuff, HoldsAllOfGroup },
	{ eBOCond_IsSelfReceiveBuff, HasReceived<kBuff> },
	{ eBOCond_IsSelfReceiveDeBuff, HasReceived<kDebuff> },
	{ eBOCond_IsSelfReceiveGroupBuff, HasReceivedOfGroup },
	{ eBOCond_IsSolo, [](const Question& q) { return SurvivorCount(q) == 1; } },
	{ eBOCond_IsNotSolo, [](const Question& q) { return SurvivorCount(q) > 1; } },
	{ eBOCond_IsActiveSKill, IsUsingSkill<eActionBtnType::Active> },
	{ eBOCond_IsPassiveSKill, IsUsingSkill<eActionBtnType::Passive> },
	{ eBOCond_IsAllyTurn, IsTurnOf<eSide::Own> },
	{ eBOCond_IsEnemyTurn, IsTurnOf<eSide::Other> },
	{ eBOCond_IsBossTurn, IsBossTurn },
	{ eBOCond_AllyHasBuffUnitCnt1, HasExactHolders<eSide::Own, 1> },
	{ eBOCond_AllyHasBuffUnitCnt2, HasExactHolders<eSide::Own, 2> },
	{ eBOCond_AllyHasBuffUnitCnt3, HasExactHolders<eSide::Own, 3> },
	{ eBOCond_AllyHasBuffUnitCnt4, HasExactHolders<eSide::Own, 4> },
	{ eBOCond_EnemyHasBuffUnitCnt1, HasExactHolders<eSide::Other, 1> },
	{ eBOCond_EnemyHasBuffUnitCnt2, HasExactHolders<eSide::Other, 2> },
	{ eBOCond_EnemyHasBuffUnitCnt3, HasExactHolders<eSide::Other, 3> },
	{ eBOCond_EnemyHasBuffUnitCnt4, HasExactHolders<eSide::Other, 4> },
	{ eBOCond_IsAllySameAttrMoreCnt, HasAlliesOfOwnAttribute },
	{ eBOCond_IsAllyDeadCnt, IsFallenCount<eSide::Own> },
	{ eBOCond_IsEnemyDeadCnt, IsFallenCount<eSide::Other> },
	{ eBOCond_IsLessStatCompareUnit, [](const Question& q) { return PlainStat(q, q.unit) < PlainStat(q, q.other); } },
	{ eBOCond_IsMoreStatCompareUnit, [](const Question& q) { return PlainStat(q, q.unit) > PlainStat(q, q.other); } },
	{ eBOCond_IsCriAtkMoreCntByAction, HasCriticalHits },
	{ eBOCond_AllyHasBuffMoreCnt3, HasStacks<eSide::Own, 3> },
	{ eBOCond_AllyHasBuffMoreCnt4, HasStacks<eSide::Own, 4> },
	{ eBOCond_AllyHasBuffMoreCnt5, HasStacks<eSide::Own, 5> },
	{ eBOCond_EnemyHasBuffMoreCnt3, HasStacks<eSide::Other, 3> },
	{ eBOCond_EnemyHasBuffMoreCnt4, HasStacks<eSide::Other, 4> },
	{ eBOCond_EnemyHasBuffMoreCnt5, HasStacks<eSide::Other, 5> },
	{ eBOCond_IsDeckSlot, [](const Question& q) { return q.unit.DeckPos + 1 == q.value; } },
};
constexpr ConditionLookup kConditions(kConditionRows);
} // namespace

bool CondTypeCheck(
	BOContext& context, const BattleOptionData& option, const Fighter& owner, const Fighter& other, const Record& record)
{
	// All conditions of a list must hold, and an empty list passes. A type without a test fails
	// the whole option instead of being ignored.
	const auto allHold = [&](const std::vector<BOCondiTypeData>& conditions, const Fighter& unit, const Fighter& compareUnit) {
		for (const BOCondiTypeData& condition : conditions)
			if (const auto test = kConditions[condition.condiType];
				!test || !test({ context, unit, compareUnit, record, condition.condiValue }))
				return false;
		return true;
	};
	// The roles are swapped for the second list: the target is asked about and the owner is what
	// it is compared with. If the owner's conditions fail, the target's are not evaluated.
	return allHold(option.SelfCondiList, owner, other) && allHold(option.TargetCondiList, other, owner);
}

bool IsCondDmgType(eBattleDmgCondiType kind, const Fighter& unit, const Record& record)
{
	using Kind = eBattleDmgCondiType;
	const auto has = [&](eBattleActionDmgType bit) { return (record.AtkTypeBitFlag() & RecordFlag(bit)) != 0; };
	// Each row joins the two views of one property, as the dealer and as the receiver see it, so
	// the property is worked out in one place.
	const struct
	{
		Kind dealt;
		Kind taken;
		bool holds;
	} pairs[] = {
		{ Kind::NotAllAtk, Kind::NotAllHit, !has(eBattleActionDmgType::AllAttack) },
		{ Kind::AllAtk, Kind::AllHit, has(eBattleActionDmgType::AllAttack) },
		{ Kind::FirstAtk, Kind::FirstHit, has(eBattleActionDmgType::FirstAttack) },
		{ Kind::LastAtk, Kind::LastHit, has(eBattleActionDmgType::LastAttack) },
		{ Kind::AddAtk, Kind::AddHit, has(eBattleActionDmgType::AddAttack) },
		{ Kind::CriAtk, Kind::CriHit, record.ActionType == eBattleActionType::CriticalDamage },
		{ Kind::EvdAtk, Kind::EvdHit, record.ActionType == eBattleActionType::DamageEVD },
		{ Kind::WeakAtk, Kind::WeakHit, record.ActionType == eBattleActionType::WeakDamage },
		{ Kind::StrongAtk, Kind::StrongHit, record.ActionType == eBattleActionType::StrongDamage },
	};
	// The property must hold and the unit must be on the right end of the hit. `CriAtk` on a
	// critical record is true for its sender and false for its receiver, and `CriHit` the other
	// way round.
	for (const auto& pair : pairs)
		if (kind == pair.dealt || kind == pair.taken)
			return pair.holds && (kind == pair.dealt ? record.SenderID : record.ReceiverID) == unit.BattleUnitID;
	// No row contains `NONE`, so it ends here and accepts every record. A kind that is not listed
	// is refused.
	return kind == Kind::NONE;
}

bool GetCondiCheckImmuneDebuff(Random& random, eBuffType debuff, eBuffType immunity)
{
	// A group stands for one random member, and only a group uses up a draw. `debuff` is a copy,
	// so the caller does not learn which member was drawn.
	if (const eBuffType member = GetRndGroupBuff(random, debuff); member != eBuffType::NONE)
		debuff = member;
	// The immunity may be `All`, a single type or a group. If `GroupDotDmg` was asked for and the
	// immunity is `GroupPoisonBleeding`, the result is true when Poison or Bleeding was drawn and
	// false for Burn.
	return immunity == eBuffType::All ? IsDeBuffType(debuff) : debuff == immunity || IsInBuffGroup(debuff, immunity);
}
