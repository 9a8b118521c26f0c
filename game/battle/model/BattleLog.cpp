/*
 * Turns the steps of a battle into indented text. DescribeBattle fights a battle of its own and
 * hangs DescribeStep on the step callback, so each step is written while round, turn and current
 * unit still belong to it. DescribeStep prints a heading for a round or turn, then the groups with
 * their records, then the verdict.
 */
#include "game/battle/model/BattleLog.h"

#include "engine/core/EnumNames.h"
#include "game/rules/BattleRules.h"

#include <sstream>

using enum eBOCheckTimingType;

/// "ally 7#10001": side, table row and battle id.
static std::string NameOf(const BattleModel& model, int64_t id)
{
	const Fighter* unit = model.FindFighter(id);
	if (!unit)
		return "nobody";
	return (unit->IsPlayer()      ? "ally "
				   : unit->IsBoss ? "boss "
								  : "enemy ") +
		std::to_string(unit->TableId) + "#" + std::to_string(id);
}

// The kind of action decides which values are printed. HP comes from the state kept with the
// record, not from the fighter, who has already been through the whole step: two blows in one step
// thus show two different HP values.
static void DescribeRecord(std::ostream& out, const BattleModel& model, const AppliedRecord& applied)
{
	using enum eBattleActionType;
	const QuestUnitActionData& record = applied.record;
	const eBattleActionType kind = record.ActionType;
	out << "      " << NameOf(model, record.ReceiverID) << ": " << EnumName(kind);
	if (kind == RemoveBuffDebuff)
		out << ' ' << EnumName(static_cast<eBuffType>(record.BuffType()));
	else if (kind == AddBuffDebuff || kind == BuffTurnValue || kind == BuffDataExecute || kind == BuffValueExcute)
		out << ' ' << EnumName(static_cast<eBuffType>(record.BuffType())) << ' ' << record.BuffValue() << ", "
			<< record.BuffTurn() << " turns";
	else if (kind == Resurrection || kind == SetHp || kind == SetMaxHp)
		out << ", HP " << applied.after.HP << '/' << applied.after.MaxHp;
	else if (IsHPVariation(kind) || IsShieldDamage(kind))
		out << ' ' << applied.toHp << ", HP " << applied.after.HP << '/' << applied.after.MaxHp;
	else
		out << ' ' << record.Value1 << ' ' << record.Value2 << ' ' << record.Value3;
	// Added to a record of whatever kind, since a blow can be split between shield and HP.
	if (applied.toShield > 0)
		out << ", shield takes " << applied.toShield << (applied.shieldBroke ? " and breaks" : "");
	out << (applied.after.IsDead ? ", dead\n" : "\n");
}

std::string DescribeStep(const BattleModel& model, eBOCheckTimingType timing, const BattleStep& step)
{
	const BattleField& field = model.Field();
	std::ostringstream out;
	if (timing == eBOTiming_RoundStart)
	{
		// The round index starts at 0: index 0 of 3 rounds prints "Round 1 of 3".
		out << "Round " << field.CurRoundIdx + 1 << " of " << field.LastRound << '\n';
		// The step has been applied by now, so these values include what the round's start did to
		// the units.
		for (const Fighter* unit : field.ActiveUnitList)
			out << "    " << NameOf(model, unit->BattleUnitID) << ": HP " << unit->GetHP() << '/' << unit->MaxHp << ", ATK "
				<< unit->GetAtk() << ", DEF " << unit->GetDef() << ", SPD " << unit->GetSpd() << '\n';
	}
	// A passed turn in a replay may have no current unit; id 0 then normally prints as "nobody".
	if (timing == eBOTiming_TurnStart)
		out << "  Turn " << field.BattleTurn << ": " << NameOf(model, field.CurrentUnit ? field.CurrentUnit->BattleUnitID : 0)
			<< '\n';
	for (const AppliedGroup& group : step.groups)
	{
		// A group without hits gets no heading, but its other records are still listed below.
		if (!group.hits.empty())
			out << "    " << NameOf(model, group.data.CurActionUnitID) << (group.data.bIsJoin ? " joins with " : " uses ")
				<< EnumName(group.data.BattleAction) << " on " << NameOf(model, group.data.MainTargetID) << '\n';
		for (const auto* records : { &group.before, &group.hits, &group.after })
			for (const AppliedRecord& applied : *records)
				DescribeRecord(out, model, applied);
	}
	// NextTurn is the ordinary outcome and would only add noise to every turn.
	if (step.endFlag != eBattleEndFlag::NONE && step.endFlag != eBattleEndFlag::NextTurn)
		out << "  " << EnumName(step.endFlag) << (step.isTurnLimit ? " at the turn limit\n" : "\n");
	return out.str();
}

std::string DescribeBattle(const BattleSetup& setup, uint64_t seed, FightOptions options)
{
	// The model fights with its own copy of the setup, so the caller's fighters stay as they were
	// and the same battle can be told again.
	BattleModel model(setup, seed);
	std::string log = "Battle with seed " + std::to_string(seed) + "\n";
	// Holds references to the model and the log, which both outlive the fight below.
	options.onStep = [&](eBOCheckTimingType timing, const BattleStep& step) { log += DescribeStep(model, timing, step); };
	FightBattle(model, options);
	return log;
}
