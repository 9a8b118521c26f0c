/// What a battle option does to one receiver: the checks common to all, and the dispatch on `eBOFuncType`.
///
/// A function is a row in the table at the end of its family's file. Those that only change a number of a hit are in
/// Modifiers.cpp, and passives are read where they matter (search for `IsPassive`).
#pragma once

#include "game/battle/model/engine/Execution.h"
#include "game/battle/model/engine/Lookup.h"

/// One application of an option.
struct BOCall
{
	BOContext& context;
	const BattleOptionData& option;
	Fighter& sender;
	Fighter& receiver;
	QuestUnitActionData& record; // prepared with hit number, sender, receiver and timing
	BOActionCause cause;

	/// Adds the prepared record as one of this type.
	void Record(eBattleActionType type) const
	{
		record.ActionType = type;
		context.answer.AddActionData(record);
	}
	/// The receiver's options of a reaction timing answer the prepared record.
	void LetReceiverReact(eBOCheckTimingType timing) const { PostSkillBOExecute(context, timing, receiver, sender, record); }
};

/// The caller has tested the option's conditions.
void BOEvent(const BOCall& call, eBOCheckTimingType timing);

constexpr bool IsCalcDamageFuncType(eBOFuncType function)
{
	return function == eBOFuncType::eBOFunc_Attack || function == eBOFuncType::eBOFunc_AddAttack;
}

using BOFunctionLookup = Lookup<eBOFuncType::_MAX_, void(const BOCall&)>;
using BOFunctionRows = std::span<const BOFunctionLookup::Row>;

BOFunctionRows HpFunctions();
BOFunctionRows BuffFunctions();
BOFunctionRows TurnFunctions();
BOFunctionRows StatFunctions();
