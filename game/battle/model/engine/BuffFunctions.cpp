/// The option functions that add, clear, re-time, re-value, move and copy buffs and debuffs.
#include "game/battle/model/engine/BuffTicks.h"
#include "game/battle/model/engine/Functions.h"
#include "game/battle/model/engine/Rolls.h"

using enum eBuffType;

// Names for the `IsDebuff` arguments below, so that calls and table rows do not show a bare true
// or false.
static constexpr bool kBuffs = false;
static constexpr bool kDebuffs = true;

/// A buff type, a group, or one of the selectors `Rnd` and `All`.
static eBuffType NamedType(const BOCall& call) { return static_cast<eBuffType>(call.option.BOFuncTypeValue); }
static bool NamesSelector(const BOCall& call) { return NamedType(call) == Rnd || NamedType(call) == All; }

// Adding --------------------------------------------------------------------------------------------------------------

static float ShieldBase(const BOCall& call, eBuffType type)
{
	// Attack and defence shields are measured by the sender's acting stats and `ShieldHp` by the
	// sender's maximum HP. Any other shield takes the maximum HP of the receiver.
	if (type == ShieldAtk || type == ShieldDef)
		return AsFloat(GetActingStats(call.context, call.sender, type == ShieldAtk ? eBattleStats::ATK : eBattleStats::DEF));
	return AsFloat((type == ShieldHp ? call.sender : call.receiver).GetMaxHp());
}

/// Empty for bleeding that follows no hit of the sender's: it is a share of that hit.
static std::optional<float> NewBuffValue(const BOCall& call, eBuffType type, bool isDebuff)
{
	BOContext& context = call.context;
	float value = call.option.BOFuncValue3;
	// Turns a shield's percentage into an amount. With a factor of 0.01, a third value of 20 on a
	// base of 5000 gives 1000. The skill levels are applied afterwards, to the amount.
	if (!isDebuff && IsShieldTypeBuff(type))
		value = value * context.Percent() * ShieldBase(call, type);
	value = context.WithSkillLevel(value, call.sender, call.option, eSkillLevelUpType::Buff);
	if (!isDebuff || type != Bleeding)
		return value;
	// Looks for the newest damage on the receiving end, without counting shields. If that hit came
	// from somebody other than the sender, or took nothing, there is no bleeding.
	const QuestUnitActionData* hit = context.GetLastDamageActionData(call.receiver, false, false);
	if (!hit || hit->SenderID != call.sender.BattleUnitID || hit->Damage() <= 0)
		return std::nullopt;
	// The fraction is cut off: a hit of 1234 with a value of 30 and a factor of 0.01 gives 370.
	return AsFloat(TruncateToInt(hit->Damage() * value * context.Percent()));
}

/// A first value other than 0 passes the receiver's block.
template <bool IsDebuff, bool IsFromGroup = false>
static void AddBuff(const BOCall& call)
{
	BOContext& context = call.context;
	if (context.UnitDeadCheck(call.receiver))
		return;
	// A block ends the call with a record of its own, before a type is drawn from the group, so it
	// uses up no random number.
	if (call.option.BOFuncValue1 == 0 && context.buffs.HasBuff(call.receiver, IsDebuff ? DeBuffBlock : BuffBlock))
		return call.Record(IsDebuff ? eBattleActionType::DeBuffBlock : eBattleActionType::BuffBlock);
	// A draw of `NONE` leaves the value empty and ends the call without a record.
	const eBuffType type = IsFromGroup ? GetRndGroupBuff(context.random, NamedType(call)) : NamedType(call);
	const std::optional<float> value = type == NONE ? std::nullopt : NewBuffValue(call, type, IsDebuff);
	if (!value)
		return;
	UnitBuffData buff = NewBuff(type, call.sender, *value, call.option.BOFuncValue2);
	// If the store refuses the buff, nothing is recorded and the receiver does not react.
	if (!context.buffs.AddBuff(call.receiver, buff, call.record))
		return;
	// Overwrites the call's own record, so from here on it describes the new buff.
	call.record = BuffRecord(call.record, eBattleActionType::AddBuffDebuff, buff);
	context.answer.AddLinked(call.record, call.receiver.BattleUnitID);
	// Comes last, so that the options it triggers find the buff in both the store and the answer.
	call.LetReceiverReact(IsDebuff ? eBOCheckTimingType::eBOTiming_OnDeBuff : eBOCheckTimingType::eBOTiming_OnBuff);
}

// Selecting -----------------------------------------------------------------------------------------------------------

static BuffList DrawDistinct(Random& random, const BuffList& candidates, int count)
{
	BuffList drawn;
	const int size = static_cast<int>(candidates.size());
	// Draws again whenever it hits an entry it already has, so the `BuffID`s of the candidates
	// must differ or the loop would not end. The smaller number is the limit: 3 candidates and a
	// count of 5 give all 3, in random order. A count of 0 or less gives none.
	while (std::ssize(drawn) < std::min(size, count))
	{
		const UnitBuffData& buff = candidates[static_cast<size_t>(random.IntInclusive(0, size - 1))];
		if (std::ranges::count(drawn, buff.BuffID, &UnitBuffData::BuffID) == 0)
			drawn.push_back(buff);
	}
	return drawn;
}

/// The entries that the option names among those that pass: all of a kind, as many random ones as its third value says, or all of
/// one type, which may be of either kind.
template <class Test>
static BuffList Select(const BOCall& call, const Fighter& holder, bool isDebuff, const Test& passes)
{
	// Returns copies, so callers may change the store while they walk the result. The test is
	// applied before the draw, so an entry that fails it cannot take up one of the random places.
	const BuffList candidates = call.context.buffs.Snapshot(holder, [&](const UnitBuffData& buff) {
		return (NamesSelector(call) ? IsBuffOfKind(buff.BuffType, isDebuff) : buff.BuffType == NamedType(call)) && passes(buff);
	});
	// The count is truncated: a third value of 2.9 draws 2.
	return NamedType(call) == Rnd ? DrawDistinct(call.context.random, candidates, TruncateToInt(call.option.BOFuncValue3))
								  : candidates;
}

/// The receiver's entries of the named group that are not permanent, type by type.
static BuffList SelectGroup(const BOCall& call)
{
	// Copies as well, ordered by the group's list of types and, within a type, by the receiver's
	// list.
	BuffList selected;
	for (const eBuffType type : GetBuffListGroup(NamedType(call)))
		for (const UnitBuffData& buff : call.context.buffs.GetBuffList(call.receiver))
			if (buff.BuffType == type && !UnableReleaseBuff(buff))
				selected.push_back(buff);
	return selected;
}

/// These tie the holder to the caster, and make no sense on somebody else.
static bool IsBond(const UnitBuffData& buff)
{
	return buff.BuffType == AllyProtection || buff.BuffType == Provocation || buff.BuffType == BloodBond;
}

// `Dispositionboss` is held back even when it is not permanent. Clearing and copying by type or
// selector both go by this.
static bool IsReleasable(const UnitBuffData& buff) { return !UnableReleaseBuff(buff) && buff.BuffType != Dispositionboss; }

// Clearing, turns and values ------------------------------------------------------------------------------------------

static void RemoveAll(const BOCall& call, const BuffList& buffs)
{
	// `buffs` must be a copy and not the store's own list, because each step takes an entry out of
	// the store.
	for (const UnitBuffData& buff : buffs)
		call.context.buffs.RemoveAndRecord(call.receiver, buff, call.record);
}

template <bool IsDebuff>
static void Clear(const BOCall& call)
{
	RemoveAll(call, Select(call, call.receiver, IsDebuff, IsReleasable));
}

static void ClearGroup(const BOCall& call) { RemoveAll(call, SelectGroup(call)); }

// Adds the second value to the turns left and removes what drops below 1. An entry with 2 turns
// and a value of -2 gets a record with 0 turns and then its removal.
static void ShiftTurns(const BOCall& call, const BuffList& buffs, const QuestUnitActionData& pattern)
{
	for (const UnitBuffData& selected : buffs)
	{
		if (UnableReleaseBuff(selected))
			continue;
		// The selection holds copies, so the entry itself is fetched from the store; a change to
		// the copy would have no effect.
		UnitBuffData& buff = *call.context.buffs.GetBuffData(call.receiver, selected.BuffID);
		buff.BuffTurn += call.option.BOFuncValue2;
		call.context.answer.AddActionData(BuffRecord(pattern, eBattleActionType::BuffTurnValue, buff));
		// Passes the copy and not `buff`, which refers into the store and must not be used once
		// its entry is gone.
		if (buff.BuffTurn < 1)
			call.context.buffs.RemoveAndRecord(call.receiver, selected, call.record);
	}
}

/// A permanent entry can be drawn, and wastes the draw.
template <bool IsDebuff>
static void ChangeTurns(const BOCall& call)
{
	// With a selector the turn records start from a follow-up record, with a named type from the
	// call's own. Removals use the call's own record in both cases.
	ShiftTurns(call, Select(call, call.receiver, IsDebuff, [](const UnitBuffData&) { return true; }),
		NamesSelector(call) ? FollowUpRecord(call.record, eBattleActionType::BuffTurnValue, 0) : call.record);
}

static void ChangeGroupTurns(const BOCall& call) { ShiftTurns(call, SelectGroup(call), call.record); }

template <bool IsDebuff>
static void ChangeValues(const BOCall& call)
{
	BOContext& context = call.context;
	const BattleOptionData& option = call.option;
	const bool reachesPermanent = option.BOFuncValue1 == static_cast<int>(eBuffValueType::UNABLE_RELEASE_VALUE_UPDATE);
	const auto mode = static_cast<eBuffValueResultType>(option.BOFuncValue2);
	// Changes the store's entries in place, which works without a snapshot because none is added
	// or removed. Types are compared directly, so `Rnd` and `All` do not act as selectors here.
	for (UnitBuffData& buff : context.buffs.GetBuffList(call.receiver))
	{
		if (buff.BuffType != NamedType(call) || !IsBuffOfKind(buff.BuffType, IsDebuff) ||
			(UnableReleaseBuff(buff) && !reachesPermanent))
			continue;
		// With a value of 20, a third value of 50 and a factor of 0.01, `MUL` gives 30 and `ADD`
		// gives 70.
		if (mode == eBuffValueResultType::MUL)
			buff.BuffValue += buff.BuffValue * (option.BOFuncValue3 * context.Percent());
		else if (mode == eBuffValueResultType::ADD)
			buff.BuffValue += option.BOFuncValue3;
		// The limit applies in every mode, and the record then shows the limited value.
		buff.BuffValue = LimitBuffValue(context.config, buff.BuffType, buff.BuffValue);
		context.answer.AddActionData(BuffRecord(call.record, eBattleActionType::BuffValueExcute, buff));
	}
}

// Moving and copying --------------------------------------------------------------------------------------------------

/// The copy keeps its caster.
static void GiveCopy(const BOCall& call, const Fighter& holder, UnitBuffData buff)
{
	// `buff` is taken by value, so `AddBuff` works on an entry of its own and the record is made
	// from that one.
	if (call.context.buffs.AddBuff(holder, buff, call.record))
		call.context.answer.AddActionData(BuffRecord(call.record, eBattleActionType::AddBuffDebuff, buff));
}

/// What the sender cannot hold is lost.
static void Snatch(const BOCall& call)
{
	if (call.context.UnitDeadCheck(call.receiver))
		return;
	// A bond can be taken only when the option names its type. Permanent entries are not filtered
	// here but skipped in the loop, so with `Rnd` they can use up a draw.
	const auto canMove = [&](const UnitBuffData& buff) { return !NamesSelector(call) || !IsBond(buff); };
	for (const UnitBuffData& buff : Select(call, call.receiver, kBuffs, canMove))
		if (!UnableReleaseBuff(buff))
		{
			call.context.buffs.RemoveAndRecord(call.receiver, buff, call.record);
			GiveCopy(call, call.sender, buff);
		}
}

// Copies from one holder to the other, while the death check looks at the receiver of the call in
// either direction.
static void Copy(const BOCall& call, bool isDebuff, const Fighter& from, const Fighter& to)
{
	if (call.context.UnitDeadCheck(call.receiver))
		return;
	const auto canCopy = [=](const UnitBuffData& buff) {
		// Tests the kind even for a named type, so a buff copy that names a debuff type copies
		// nothing.
		return IsBuffOfKind(buff.BuffType, isDebuff) && IsReleasable(buff) && !IsBond(buff);
	};
	for (const UnitBuffData& buff : Select(call, from, isDebuff, canCopy))
		GiveCopy(call, to, buff);
}

// Damage over time ----------------------------------------------------------------------------------------------------

/// Runs as many turns as the second value says, or all that are left. The entries keep their turns.
static void Burst(const BOCall& call)
{
	BOContext& context = call.context;
	const BattleOptionData& option = call.option;
	if (context.UnitDeadCheck(call.receiver))
		return;
	// A snapshot, so the loop does not depend on what the effects do to the receiver's list.
	for (const UnitBuffData& buff : context.buffs.SnapshotOfType(call.receiver, NamedType(call)))
	{
		if (UnableReleaseBuff(buff))
			continue;
		// With 3 turns left, a second value of 2 runs 2 turns, 5 runs 3, and 0 runs all 3.
		const int turns = option.BOFuncValue2 >= 1 ? std::min(option.BOFuncValue2, buff.BuffTurn) : buff.BuffTurn;
		ExecuteBuff(context, FollowUpRecord(call.record, eBattleActionType::NONE, buff.UnitID), buff, call.receiver,
			{ option.BOFuncValue3, turns });
		// A boss that falls here takes its followers along. The sender of this call is named as
		// the cause, not the caster of the entry.
		if (call.receiver.UnitType == eBattleUnitType::Boss && context.UnitDeadCheck(call.receiver))
			context.KillFollowers(call.receiver,
				{ 0, 0, call.sender.BattleUnitID, 0, eBOCheckTimingType::eBOTiming_TurnStart, eBattleActionType::BossKill },
				call.sender.BattleUnitID);
	}
}

BOFunctionRows BuffFunctions()
{
	using Func = eBOFuncType;
	// The group rows for buffs and debuffs share one function, since the named group alone decides
	// which types are meant. The plain copy rows go from receiver to sender, the `Self` rows from
	// sender to receiver.
	static constexpr BOFunctionLookup::Row kRows[] = {
		{ Func::eBOFunc_AddBuff, AddBuff<kBuffs> },
		{ Func::eBOFunc_AddDeBuff, AddBuff<kDebuffs> },
		{ Func::eBOFunc_RndAddGroupBuff, AddBuff<kBuffs, true> },
		{ Func::eBOFunc_RndAddGroupDeBuff, AddBuff<kDebuffs, true> },
		{ Func::eBOFunc_BuffClear, Clear<kBuffs> },
		{ Func::eBOFunc_DeBuffClear, Clear<kDebuffs> },
		{ Func::eBOFunc_AllBuffGroupClear, ClearGroup },
		{ Func::eBOFunc_AllDeBuffGroupClear, ClearGroup },
		{ Func::eBOFunc_BuffTurn, ChangeTurns<kBuffs> },
		{ Func::eBOFunc_DeBuffTurn, ChangeTurns<kDebuffs> },
		{ Func::eBOFunc_AllBuffGroupTurn, ChangeGroupTurns },
		{ Func::eBOFunc_AllDeBuffGroupTurn, ChangeGroupTurns },
		{ Func::eBOFunc_BuffValue, ChangeValues<kBuffs> },
		{ Func::eBOFunc_DeBuffValue, ChangeValues<kDebuffs> },
		{ Func::eBOFunc_BuffSnatch, Snatch },
		{ Func::eBOFunc_BuffCopy, [](const BOCall& call) { Copy(call, kBuffs, call.receiver, call.sender); } },
		{ Func::eBOFunc_DeBuffCopy, [](const BOCall& call) { Copy(call, kDebuffs, call.receiver, call.sender); } },
		{ Func::eBOFunc_BuffCopySelf, [](const BOCall& call) { Copy(call, kBuffs, call.sender, call.receiver); } },
		{ Func::eBOFunc_DeBuffCopySelf, [](const BOCall& call) { Copy(call, kDebuffs, call.sender, call.receiver); } },
		{ Func::eBOFunc_DotBuffBurst, Burst },
	};
	return kRows;
}
