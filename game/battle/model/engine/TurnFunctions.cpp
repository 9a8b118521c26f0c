/// The option functions that decide who acts when: turn gauges, cool-times, joins and triggered skills.
#include "game/battle/model/engine/Functions.h"
#include "game/battle/model/engine/Targets.h"

using enum eBOFuncType;

// Turn gauges ---------------------------------------------------------------------------------------------------------

/// Ten full gauges: nobody else can be ahead.
static void AddTurn(const BOCall& call)
{
	call.record.SetSpd() = call.context.config.TurnMaxGauge * 10;
	call.Record(eBattleActionType::AddTurn);
}

static float GaugeAmount(const BOCall& call)
{
	return call.option.BOFuncValue3 * call.context.Percent() * AsFloat(call.context.config.TurnMaxGauge);
}

static void RecordGauge(const BOCall& call, eBattleActionType type, const Fighter& unit, float change)
{
	call.record.ReceiverID = unit.BattleUnitID;
	call.record.TurnGauge() = change;
	call.Record(type);
}

static void RaiseGauge(const BOCall& call) { RecordGauge(call, eBattleActionType::TurnSPDUp, call.receiver, GaugeAmount(call)); }
static void LowerGauge(const BOCall& call)
{
	RecordGauge(call, eBattleActionType::TurnSPDDown, call.receiver, -GaugeAmount(call));
}

static void DrainGauge(const BOCall& call)
{
	// Earlier records can add up to less than an empty gauge, which would turn the drain around.
	const float drained = std::min(std::max(0.f, call.context.CurrentTurnGauge(call.receiver)), GaugeAmount(call));
	RecordGauge(call, eBattleActionType::TurnSPDDown, call.receiver, 0 - drained);
	RecordGauge(call, eBattleActionType::TurnSPDUp, call.sender, drained);
}

// Cool-times ----------------------------------------------------------------------------------------------------------

/// Places in the receiver's list of skills. Only a number reaches the first skill.
static std::vector<int> SelectSlots(const BOCall& call)
{
	const int count = static_cast<int>(call.receiver.SkillParList.size());
	const int named = call.option.BOFuncTypeValue;
	std::vector<int> slots;
	if (count < 2)
		return slots;
	if (named == static_cast<int>(eBOCoolTime::Rnd))
	{
		while (std::ssize(slots) < std::min(TruncateToInt(call.option.BOFuncValue3), count - 1))
			if (const int slot = call.context.random.IntInclusive(1, count - 1); std::ranges::count(slots, slot) == 0)
				slots.push_back(slot);
	}
	else if (named == static_cast<int>(eBOCoolTime::All))
	{
		for (int slot = 1; slot < count; slot++)
			slots.push_back(slot);
	}
	else if (1 <= named && named <= count)
		slots.push_back(named - 1);
	return slots;
}

static void RecordCoolTime(const BOCall& call, eBattleActionType type, int slot, int change)
{
	QuestUnitActionData record = FollowUpRecord(call.record, type, call.receiver.BattleUnitID);
	// Only the record for a slot named by number stays linked to what triggered the option.
	if (call.option.BOFuncTypeValue == slot + 1)
		record.ExecuteIndex = call.record.ExecuteIndex;
	record.SkillSlotIdx() = slot;
	record.AddCoolTime() = change;
	call.context.answer.AddActionData(record);
}

static void ClearCoolTime(const BOCall& call)
{
	for (const int slot : SelectSlots(call))
		if (call.receiver.SkillParList[static_cast<size_t>(slot)].Skill_Cur_CoolTime != 0)
			RecordCoolTime(call, eBattleActionType::SkillCoolTimeClear, slot, 0);
}

static void ChangeCoolTime(const BOCall& call)
{
	const int wanted = call.option.BOFuncValue2;
	const auto type = wanted < 0 ? eBattleActionType::SkillCoolTimeDown : eBattleActionType::SkillCoolTimeUp;
	for (const int slot : SelectSlots(call))
	{
		const BattleUnitSkillParameter& skill = call.receiver.SkillParList[static_cast<size_t>(slot)];
		const QuestUnitActionData* earlier = call.context.answer.FindLast([&](const QuestUnitActionData& record) {
			return record.ReceiverID == call.receiver.BattleUnitID && record.ActionType == type && record.SkillSlotIdx() == slot;
		});
		const int left = skill.Skill_Cur_CoolTime + (earlier ? earlier->AddCoolTime() : 0);
		if (const int change = wanted < -left ? -left : std::min(wanted, skill.Skill_CoolTime - left))
			RecordCoolTime(call, type, slot, change);
	}
}

// Skills --------------------------------------------------------------------------------------------------------------

/// The function's value says who joins, the second value how many, the third with which skill, and the first when they are seen.
static void CallJoiners(const BOCall& call)
{
	BOContext& context = call.context;
	if (call.cause.isJoin || IsForcedTargetChange(call.sender.BuffMgr))
		return;
	const BattleOptionData join{ .BO_TableID = call.option.BO_TableID,
		.BOCheckTimingType = eBOCheckTimingType::eBOTiming_JoinSkill,
		.BOFuncType = eBOFunc_ActionSkill,
		.BOFuncTypeValue = TruncateToInt(call.option.BOFuncValue3),
		.BOTargetType = static_cast<eBOTargetType>(call.option.BOFuncTypeValue),
		.BOTargetValue = call.option.BOFuncValue2 };
	FighterList joiners = GetBOTarget(context, join, call.sender, { .pickUnit = context.GetMainTargetUnit() });
	std::erase_if(joiners, [&](const Fighter* unit) {
		return IsForcedTargetChange(unit->BuffMgr) || IsUnitNotControl(unit->BuffMgr) || context.UnitDeadCheck(*unit);
	});
	if (joiners.empty())
		return;
	call.record.JoinSkillType() = call.option.BOFuncValue1;
	call.record.JoinSkillUnitCount() = static_cast<int>(joiners.size());
	call.Record(eBattleActionType::JoinSkill);
	for (Fighter* joiner : joiners)
		SetExecute(context, call.record.CheckTimingType, join, *joiner, { &joiner, 1 },
			{ .isJoin = true, .joinSenderID = call.sender.BattleUnitID });
}

/// Always the sender's skill, against the main target, in a group of its own.
static void UseSkill(const BOCall& call)
{
	BOContext& context = call.context;
	Fighter& unit = call.sender;
	const BattleUnitSkillParameter* skill = FindSkillByNumber(unit, call.option.BOFuncTypeValue);
	if (!skill || IsUnitNotControl(unit.BuffMgr) || std::ranges::count(context.triggeredSkills, skill) > 0)
		return;
	if (skill->ActionType != eBattleAction::Skill_1 && !context.ActiveSkill(*skill, unit))
		return;
	const bool ignoresCoolTime = call.option.BOIgnoreCoolTime;
	if (!skill->IsReady() && !ignoresCoolTime && !context.answer.GetUseSkillFlagCheck(skill->Skill_ID, unit.BattleUnitID))
		return;
	const ActionCycle cycle{ context, skill->ActionType, unit, context.GetMainTargetUnit(),
		{ .isJoin = call.cause.isJoin, .joinSenderID = call.cause.joinSenderID, .ignoreCoolTime = ignoresCoolTime } };
	// Before an action it takes that action's place; later on, the last options of the interrupted skill are still to come.
	const bool isInterruption =
		unit.Current_ActionPar() != nullptr && call.record.CheckTimingType != eBOCheckTimingType::eBOTiming_ActionBefore;
	const eBattleAction interrupted = unit.CurrentAction;
	context.triggeredSkills.push_back(skill);
	cycle.Before();
	cycle.Action();
	context.triggeredSkills.pop_back();
	if (isInterruption)
		unit.SetCurrentAction(interrupted);
}

BOFunctionRows TurnFunctions()
{
	static constexpr BOFunctionLookup::Row kRows[] = {
		{ eBOFunc_AddTurn, AddTurn },
		{ eBOFunc_TurnGaugeUp, RaiseGauge },
		{ eBOFunc_TurnGaugeDown, LowerGauge },
		{ eBOFunc_TurnGaugeDrain, DrainGauge },
		{ eBOFunc_CoolTimeClear, ClearCoolTime },
		{ eBOFunc_CoolTimeTurn, ChangeCoolTime },
		{ eBOFunc_JoinUseSkill, CallJoiners },
		{ eBOFunc_ActionSkill, UseSkill },
	};
	return kRows;
}
