/*
 * Applies one option to one receiver. BOEvent fills in the record, raises the weak point, lets the
 * receiver's immunities and then the resistance roll stop the option, and finally calls the
 * function registered for its type. The order matters, because several of these steps draw random
 * numbers from the shared context.
 */
#include "game/battle/model/engine/Functions.h"

#include "game/battle/model/engine/Conditions.h"
#include "game/battle/model/engine/Rolls.h"

using enum eBOFuncType;

/// A debuff that a boss is weak to raises its weak point by the chance that it had, whether or not it lands.
static void AddWeakBuffCount(const BOCall& call)
{
	const auto debuff = static_cast<eBuffType>(call.option.BOFuncTypeValue);
	if (!IsDebuffOption(call.option) || std::ranges::count(call.receiver.WeakBuffList, debuff) == 0)
		return;
	BOContext& context = call.context;
	float rate = GetBOBuffDebuffRate(context, call.option, call.sender, call.receiver);
	// A positive rate is scaled by accuracy. Otherwise accuracy plays no part: 0 counts as 100,
	// and -40 as 40.
	if (rate > 0)
		rate *= AccuracyFactor(context, call.sender, eBattleAction::NONE, call.receiver);
	else
		rate = rate == 0 ? 100 : -rate;
	// A copy, so that the call's own record stays free for the result of the option itself.
	QuestUnitActionData record = call.record;
	record.ActionType = eBattleActionType::AddWeakPoint;
	record.LastWeakPoint() = context.CurrentWeakPoint(call.receiver) + rate * context.config.WeakDebuffPTByRate;
	context.answer.AddActionData(record);
}

template <class Covers>
static bool RollImmunity(const BOCall& call, eBOFuncType immunity, const Covers& covers)
{
	BOContext& context = call.context;
	return std::ranges::any_of(OptionsOf(call.receiver), [&](const BattleOptionData& passive) {
		// The roles are swapped: the receiver owns the passive, and the sender is the other party.
		// `covers` comes last because it may draw a random number.
		if (!IsPassive(passive, immunity) || !CondTypeCheck(context, passive, call.receiver, call.sender, call.record) ||
			!covers(passive.BOFuncTypeValue))
			return false;
		const float rate = context.WithSkillLevel(AsFloat(passive.BOFuncRate), call.receiver, passive, eSkillLevelUpType::Per);
		// Success here means immune. The first passive to succeed ends the search, so later ones
		// make no roll.
		return IsBOAccRate(context, rate, call.sender, call.sender.CurrentAction, call.receiver);
	});
}

static bool IsImmune(const BOCall& call)
{
	const auto coversFunction = [&](int function) { return function == static_cast<int>(call.option.BOFuncType); };
	const auto coversDebuff = [&](int immunity) {
		return GetCondiCheckImmuneDebuff(
			call.context.random, static_cast<eBuffType>(call.option.BOFuncTypeValue), static_cast<eBuffType>(immunity));
	};
	// A unit's immunities do not stop its own options. Debuff immunity is tried only if immunity
	// to the function has failed.
	return &call.sender != &call.receiver &&
		(RollImmunity(call, eBOFunc_ImmuneSkill, coversFunction) ||
			(IsDebuffOption(call.option) && RollImmunity(call, eBOFunc_ImmuneDeBuff, coversDebuff)));
}

/// A resisted option leaves a record, one that meets an immunity none. Attacks roll within the damage formula.
static bool Lands(const BOCall& call)
{
	if (IsImmune(call))
		return false;
	if (IsCalcDamageFuncType(call.option.BOFuncType))
		return true;
	const float rate = GetBOBuffDebuffRate(call.context, call.option, call.sender, call.receiver);
	if (IsBOAccRate(call.context, rate, call.sender, ActionInProgress(call.sender), call.receiver))
		return true;
	call.Record(eBattleActionType::AddDebuff_RES);
	return false;
}

void BOEvent(const BOCall& call, eBOCheckTimingType timing)
{
	static const BOFunctionLookup kFunctions(HpFunctions(), BuffFunctions(), TurnFunctions(), StatFunctions());
	// A refused entry must not be left, but once entered, every path has to reach Leave below; an
	// early return would keep the option marked as applying.
	if (!call.context.guard.Enter(call.option))
		return;
	call.record.SenderID = call.sender.BattleUnitID;
	call.record.ReceiverID = call.receiver.BattleUnitID;
	call.record.CheckTimingType = timing;
	AddWeakBuffCount(call);
	// Stat calculation skips immunity and resistance, so it makes no rolls here and leaves no
	// resisted record.
	if (timing == eBOCheckTimingType::eBOTiming_CalcStat || Lands(call))
		if (const auto function = kFunctions[call.option.BOFuncType])
			function(call);
	call.context.guard.Leave();
}
