/*
 * Carries an option from its timing to BOEvent, which applies it to one receiver. Steps of an
 * action go through Execute and SetExecute, where a Volley turns the option into numbered hits and
 * tests its conditions for each target; reactions to a record go straight to BOEvent. All of them
 * share the context: its answer collects the records, from which hit numbers are read back, and
 * its guard stops runaway chains. ActionCycle::Before has to come first, because the later steps
 * rely on the group that it opens and the skill that it makes current.
 */
#include "game/battle/model/engine/Execution.h"

#include "game/battle/model/engine/Conditions.h"
#include "game/battle/model/engine/Damage.h"
#include "game/battle/model/engine/Functions.h"
#include "game/battle/model/engine/Targets.h"

using enum eBOCheckTimingType;

// Hits ----------------------------------------------------------------------------------------------------------------

namespace
{
/// One option on its way to its targets.
struct Volley
{
	BOContext& context;
	// Stamped on the records, and not necessarily the option's own timing: OnActionLast options
	// are recorded as ActionLast.
	eBOCheckTimingType timing;
	const BattleOptionData& option;
	Fighter& sender;
	// Only a view: the caller's list must stay alive and unchanged until the volley ends, nested
	// actions included.
	std::span<Fighter* const> targets;
	BOActionCause cause;

	bool GoesOn() const { return !context.guard.IsTripped(); }

	void Apply(int actionId, int flags) const
	{
		for (Fighter* target : targets)
		{
			// A fresh record for each target, since BOEvent and the option's function write to it.
			// The guard and the conditions are tested just before each target, so what happened to
			// the previous one can stop or alter the rest.
			QuestUnitActionData record;
			record.ActionID = actionId;
			record.AtkTypeBitFlag() = flags;
			if (GoesOn() && CondTypeCheck(context, option, sender, *target, record))
				BOEvent({ context, option, sender, *target, record, cause }, timing);
		}
	}

	void Hit(int actionId, int flags) const
	{
		// A hit whose conditions fail must count too, or a huge repeat count would spin unnoticed.
		if (!context.guard.Enter(option))
			return;
		// Left at once because the entry only counts the hit; BOEvent enters again for each
		// target.
		context.guard.Leave();
		const bool isForAll = option.BOTargetValue >= BattleOptionData::kAttackAll;
		Apply(actionId, flags | (isForAll ? RecordFlag(eBattleActionDmgType::AllAttack) : 0));
	}

	// Three hits from number 4 are numbered 4, 5 and 6; the first and last carry their flags, and
	// a single hit carries both. If the guard trips midway, no hit is marked as last.
	void Strike(int firstId, int hits) const
	{
		for (int hit = 0; hit < hits && GoesOn(); hit++)
			Hit(firstId + hit,
				(hit == 0 ? RecordFlag(eBattleActionDmgType::FirstAttack) : 0) |
					(hit == hits - 1 ? RecordFlag(eBattleActionDmgType::LastAttack) : 0));
	}

	/// The number after the last hit of the group. What merely follows from a hit does not count.
	int NextHitNumber() const
	{
		// Searched from the end, so the latest real hit decides. Reactions are told apart by
		// ExecuteIndex, which React sets to the index of their trigger. After hits 0 and 1 and a
		// reaction to 1, the result is 2; without any hit it is 0.
		for (const QuestUnitActionData& record : context.answer.CurrentGroup().QuestUnitActionList | std::views::reverse)
			if (record.ActionType != eBattleActionType::UseSkillFlag && record.CheckTimingType != eBOTiming_ActionBefore &&
				record.ExecuteIndex < 0)
				return record.ActionID + 1;
		return 0;
	}

	/// The function's value is a repeat count; without one the skill's own hits are numbered from 0.
	void Attack(const BattleUnitSkillParameter& skill) const
	{
		// With a value of 0 the loop below does not run, so the hits are not struck twice.
		if (option.BOFuncTypeValue == 0)
			Strike(0, skill.Skill_AttackCount);
		// With a repeat count of 3 and a skill of 2 hits, a Skill_ChangeTarget of 1 gives 3 rounds
		// of 2 hits; 0 gives 3 single hits, each both first and last of its round.
		const int hits = skill.Skill_ChangeTarget >= 1 ? skill.Skill_AttackCount : 1;
		// The test for hits matters: a skill with none would never reach the guard in Hit, and a
		// huge repeat count would run to its end.
		for (int repeat = 0; hits > 0 && repeat < option.BOFuncTypeValue && GoesOn(); repeat++)
			Strike(NextHitNumber(), hits);
	}

	void AddAttack(const BattleUnitSkillParameter& skill) const
	{
		const int hits = option.BOFuncTypeValue == 0 ? skill.Skill_AddAttackCount : option.BOFuncTypeValue;
		// Read once, before the loop, so the numbers move on even when a hit leaves no record.
		const int firstId = NextHitNumber();
		for (int hit = 0; hit < hits && GoesOn(); hit++)
			Hit(firstId + hit, RecordFlag(eBattleActionDmgType::AddAttack));
	}

	/// Everything but attacks is shown with the sender's last hit.
	void Effect() const
	{
		// Stays 0 if the sender has no record in this group yet.
		int lastHit = 0;
		for (const QuestUnitActionData& record : context.answer.CurrentGroup().QuestUnitActionList)
			if (record.SenderID == sender.BattleUnitID)
				lastHit = std::max(lastHit, record.ActionID);
		Apply(lastHit, 0);
	}
};
} // namespace

void SetExecute(BOContext& context, eBOCheckTimingType timing, const BattleOptionData& option, Fighter& sender,
	std::span<Fighter* const> targets, BOActionCause cause)
{
	if (targets.empty())
		return;
	const Volley volley{ context, timing, option, sender, targets, cause };
	// Attack options need a skill for their hit count, so a unit without one does nothing here;
	// other functions run without a skill.
	if (!IsCalcDamageFuncType(option.BOFuncType))
		volley.Effect();
	else if (const BattleUnitSkillParameter* skill = GetAttackingSkill(sender, option))
		option.BOFuncType == eBOFuncType::eBOFunc_Attack ? volley.Attack(*skill) : volley.AddAttack(*skill);
}

// Actions -------------------------------------------------------------------------------------------------------------

void Execute(BOContext& context, const BattleOptionData& option, Fighter& sender, Fighter* pickUnit, BOActionCause cause)
{
	const eBOCheckTimingType timing = option.BOCheckTimingType;
	if (timing == eBOTiming_ActionLast && option.BOFuncType == eBOFuncType::eBOFunc_AddAttack)
		return;
	// Only the main step of a counter is called off, because ExecuteStep clears isCounter for
	// other timings.
	if (cause.isCounter && pickUnit && context.UnitDeadCheck(*pickUnit))
		return;
	const BattleUnitSkillParameter* skill = sender.Current_ActionPar();
	const bool keepsTarget = skill && skill->Skill_ChangeTarget == 0 && !cause.isJoin;
	const FighterList targets = GetBOTarget(context, option, sender, { pickUnit, cause.isJoin, keepsTarget });
	if (targets.empty())
		return;
	// 0 means not yet set, so the first option of the main step that finds targets names the
	// group's main target and later ones leave it.
	if (ActionData& group = context.answer.CurrentGroup(); timing == eBOTiming_Action && group.MainTargetID == 0)
		group.MainTargetID = targets.front()->BattleUnitID;
	// A copy for later target choices. The volley keeps to the local list, because a nested action
	// may replace this one while the hits are still running.
	context.PrevTargetList = targets;
	SetExecute(context, timing, option, sender, targets, cause);
}

void Execute(BOContext& context, eBOCheckTimingType timing, int skillId, Fighter& sender, Fighter* pickUnit)
{
	for (const BattleOptionData& option : OptionsOf(sender))
		if (FiresAt(option, timing, skillId))
			Execute(context, option, sender, pickUnit);
}

/// Asks for the current skill anew in each step: a triggered skill takes the place of the one that triggered it.
static void ExecuteStep(const ActionCycle& cycle, eBOCheckTimingType timing, Fighter* pickUnit)
{
	const BattleUnitSkillParameter* skill = cycle.unit.Current_ActionPar();
	BOActionCause cause = cycle.cause;
	cause.isCounter &= timing == eBOTiming_Action;
	// The skill is looked up once per step: if an option changes the current skill midway, the
	// rest of this step still belongs to the old one.
	for (const BattleOptionData& option : OptionsOf(cycle.unit))
		if (skill && option.BOCheckTimingType == timing && option.SkillID == skill->Skill_ID)
			Execute(cycle.context, option, cycle.unit, pickUnit, cause);
}

// Marks the skill as used in this group. NextHitNumber passes over such marks, so they take up no
// hit number.
static void RecordSkillUse(BOContext& context, const Fighter& unit, int skillId, eBOCheckTimingType timing)
{
	context.answer.AddActionData({ 0, 0, unit.BattleUnitID, 0, timing, eBattleActionType::UseSkillFlag, skillId });
}

void ActionCycle::Before() const
{
	ActionData& group = context.answer.OpenGroup();
	context.answer.NextGroupID();
	group.CurActionUnitID = unit.BattleUnitID;
	group.BattleAction = action;
	group.bIsJoin = cause.isJoin;
	group.JoinSenderID = cause.isJoin ? cause.joinSenderID : 0;
	// Must precede the lookup below, which returns the skill of the current action.
	unit.SetCurrentAction(action);
	// The first skill gets neither a cool-time nor a mark.
	if (BattleUnitSkillParameter* skill = unit.Current_ActionPar(); skill && skill->ActionType != eBattleAction::Skill_1)
	{
		if (!cause.ignoreCoolTime)
			skill->Skill_Cur_CoolTime = skill->Skill_CoolTime;
		// Recorded even when the cool-time is ignored. CanTrigger accepts a skill used in this
		// action, so its other options can still fire once the cool-time is running.
		RecordSkillUse(context, unit, skill->Skill_ID, eBOTiming_ActionBefore);
	}
	ExecuteStep(*this, eBOTiming_ActionBefore, pickUnit);
}

void ActionCycle::Action() const
{
	context.answer.CurrentGroup().BattleAction = action;
	ExecuteStep(*this, eBOTiming_Action, pickUnit);
	// No picked unit is passed on, so these options find their targets without it.
	ExecuteStep(*this, eBOTiming_ActionLast, nullptr);
	PostSkillBOExecute(context, eBOTiming_OnActionLast, eBOTiming_ActionLast, unit);
}

void ActionCycle::JoinSkill() const { ExecuteStep(*this, eBOTiming_JoinSkill, nullptr); }

// Reactions -----------------------------------------------------------------------------------------------------------

/// Whether the option's skill lets it fire. A skill that began in this action fires all its options.
static bool CanTrigger(
	BOContext& context, const BattleOptionData& option, const Fighter& unit, const BattleUnitSkillParameter* skill)
{
	if (option.SkillID < 1)
		return true;
	// BOIgnoreCoolTime lifts only the cool-time: the skill must still exist and be active.
	return skill && context.ActiveSkill(*skill, unit) &&
		(option.BOIgnoreCoolTime || skill->IsReady() || context.answer.GetUseSkillFlagCheck(skill->Skill_ID, unit.BattleUnitID));
}

static void StartCoolTime(
	BOContext& context, const BattleOptionData& option, const Fighter& unit, BattleUnitSkillParameter* skill)
{
	// Call only after CanTrigger has agreed: it rules out a null skill for every option with a
	// SkillID of 1 or more, and the test of SkillID comes first for the rest.
	if (option.SkillID < 1 || option.BOIgnoreCoolTime || skill->ActionType == eBattleAction::Skill_1)
		return;
	skill->Skill_Cur_CoolTime = skill->Skill_CoolTime;
	RecordSkillUse(context, unit, skill->Skill_ID, option.BOCheckTimingType);
}

static BattleUnitSkillParameter* FindSkillOrRelation(Fighter& unit, int skillId)
{
	if (BattleUnitSkillParameter* skill = FindSkill(unit, skillId))
		return skill;
	// The relation skill is held apart from the unit's own skills, so FindSkill alone would miss
	// it.
	const bool isRelation = unit.RelationTableID >= 1 && unit.RelationSkillPar && unit.RelationSkillPar->Skill_ID == skillId;
	return isRelation ? &*unit.RelationSkillPar : nullptr;
}

static void React(BOContext& context, eBOCheckTimingType timing, Fighter& owner, Fighter& other,
	const QuestUnitActionData& trigger, int skillId)
{
	for (const BattleOptionData& option : OptionsOf(owner))
	{
		// An option that is still being applied is passed over, so it cannot set itself off again
		// through its own records. The conditions are judged once, against the trigger and its
		// other party, not for each target chosen later.
		if (!FiresAt(option, timing, skillId) || context.guard.IsTripped() || context.guard.IsApplying(option) ||
			!CondTypeCheck(context, option, owner, other, trigger))
			continue;
		BattleUnitSkillParameter* skill = FindSkillOrRelation(owner, option.SkillID);
		if (!CanTrigger(context, option, owner, skill))
			continue;
		StartCoolTime(context, option, owner, skill);
		for (Fighter* target : GetBOTarget(context, option, owner, { .pickUnit = &other, .nowActionData = &trigger }))
		{
			QuestUnitActionData record;
			record.ActionID = trigger.ActionID;
			record.ExecuteIndex = trigger.Index;
			// Bypasses SetExecute, so even an attack strikes each target just once, under the
			// trigger's hit number.
			BOEvent({ context, option, owner, *target, record, {} }, trigger.CheckTimingType);
		}
	}
}

void PostSkillBOExecute(BOContext& context, eBOCheckTimingType timing, Fighter& owner, Fighter& other,
	const QuestUnitActionData& trigger, int skillId)
{
	React(context, timing, owner, other, trigger, skillId);
	if (!IsUsingRelationSkill(owner))
		return;
	// Partners react with their own options and cool-times, but to the same record and the same
	// other party. The owner is left out, having reacted above.
	for (const int tableId : owner.RelationUnitIDList)
		if (Fighter* partner = context.FindRelationMember(owner, tableId); partner && partner != &owner)
			React(context, timing, *partner, other, trigger, skillId);
}

void PostSkillBOExecute(BOContext& context, eBOCheckTimingType timing, eBOCheckTimingType recordTiming, Fighter& unit)
{
	for (const BattleOptionData& option : OptionsOf(unit))
	{
		if (!FiresAt(option, timing))
			continue;
		BattleUnitSkillParameter* skill = FindSkill(unit, option.SkillID);
		if (!CanTrigger(context, option, unit, skill))
			continue;
		const FighterList targets = GetBOTarget(context, option, unit, {});
		// What would do nothing costs no cool-time.
		if (std::ranges::none_of(
				targets, [&](const Fighter* target) { return CondTypeCheck(context, option, unit, *target, {}); }))
			continue;
		StartCoolTime(context, option, unit, skill);
		SetExecute(context, recordTiming, option, unit, targets, {});
	}
}
