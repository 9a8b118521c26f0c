/*
 * Carries a battle through its steps, from battle start over rounds and turns to the end flag, by
 * running battle options and collecting their records in one shared context. Battle start, round
 * start, turn start and the two QA calls begin with an empty answer and a fresh buff store; the
 * three action steps and the turn end add to what is there. Within the engine, deaths are mostly
 * judged by the records, because HP reaches a fighter only when the model applies them. The action
 * steps hand the real work to `ActionCycle`, which also runs the counters.
 */
#include "game/battle/model/engine/BOExecuteManager.h"

#include "game/battle/model/engine/BuffTicks.h"
#include "game/battle/model/engine/Execution.h"
#include "game/battle/model/engine/LineUp.h"
#include "game/tables/GameConfig.h"

using enum eBOCheckTimingType;

BOExecuteManager::BOExecuteManager(BattleField& field) : _context(std::make_unique<BOContext>(field)) {}
// Defined here because the header only declares `BOContext`, and `unique_ptr` needs the complete
// type to delete it.
BOExecuteManager::~BOExecuteManager() = default;

/// The store is rebuilt from the display lists, which have caught up with all records by now.
static ActionData& BeginAnswer(BOContext& context)
{
	// A tripped guard blocks all options, so it is reset before anything runs.
	context.guard.Reset();
	context.buffs.ClearDicBuffList();
	context.answer.ClearActionData();
	return context.answer.OpenGroup();
}

// Names the unit on both ends, for effects that no other unit causes.
static QuestUnitActionData OwnRecord(const Fighter& unit, eBOCheckTimingType timing)
{
	return { 0, 0, unit.BattleUnitID, unit.BattleUnitID, timing, eBattleActionType::NONE };
}

/// By the fighters as they are, not by the records.
static bool IsFighting(const Fighter* unit) { return IsStanding(*unit) && unit->IsAlive(); }

/// A fallen boss counts as the whole side down.
static bool AllDieUnitCheck(const FighterList& side)
{
	// The boss test needs the `IsDead` flag, so a boss at 0 HP that is not flagged yet does not
	// bring down its side while others fight. An empty side counts as down, since `none_of` is
	// true for it.
	const auto isFallenBoss = [](const Fighter* unit) { return unit->UnitType == eBattleUnitType::Boss && unit->IsDead; };
	return std::ranges::any_of(side, isFallenBoss) || std::ranges::none_of(side, IsFighting);
}

// Battle and round ----------------------------------------------------------------------------------------------------

static void ExecuteLeaderAura(BOContext& context, const FighterList& side)
{
	// The leader stands at deck position 0. A side without one, or whose leader has no aura skill,
	// gets no aura.
	const auto leader = std::ranges::find(side, 0, &Fighter::DeckPos);
	if (leader != side.end() && (*leader)->AuraSkillID > 0)
		Execute(context, eBOTiming_CalcAura, (*leader)->AuraSkillID, **leader, nullptr);
}

// Leader auras run before the stat options of the units, and the line-up checks come last.
const BattleActionData& BOExecuteManager::Proc_ReqBattleStart()
{
	BOContext& context = *_context;
	const BattleField& field = context.field;
	BeginAnswer(context);
	ExecuteLeaderAura(context, field.AllyUnitList);
	if (field.BattleType == eBattleType::QUEST_ARENA_BATTLE)
		ExecuteLeaderAura(context, field.EnemyUnitList);
	for (const FighterList* side : { &field.AllyUnitList, &field.EnemyUnitList })
		for (Fighter* unit : *side)
			Execute(context, eBOTiming_CalcStat, 0, *unit, nullptr);

	const bool isArena = field.GetStageType() == eBattleType::QUEST_ARENA_BATTLE;
	const int fullSide = isArena ? field.GameConfig.ArenaPvPUnitCnt : field.MaxNum();
	// The first check is done for both sides before the second one starts. Outside the arena only
	// the allies are checked.
	for (const auto check : { CheckDispositionSkill, CheckAttributeUnit })
	{
		check(context, field.AllyUnitList, fullSide);
		if (isArena)
			check(context, field.EnemyUnitList, fullSide);
	}
	return context.answer.Result();
}

const BattleActionData& BOExecuteManager::Proc_ReqRoundStart()
{
	BOContext& context = *_context;
	// Sorted first, because the round start options run in the order of this list.
	SortUnitWithSpeed(context.config, context.field.ActiveUnitList);
	BeginAnswer(context);
	for (Fighter* unit : context.field.ActiveUnitList)
		if (!unit->IsDead)
			PostSkillBOExecute(context, eBOTiming_RoundStart, eBOTiming_RoundStart, *unit);
	return context.answer.Result();
}

// Turn start ----------------------------------------------------------------------------------------------------------

static void CountDownCoolTimes(BOContext& context, Fighter& unit)
{
	// A unit that cannot act, or is under `Restraint`, keeps its cool-times as they are for this
	// turn. `Skill_1` is left out of the countdown below.
	if (IsUnitNotControl(unit.BuffMgr) || context.buffs.HasBuff(unit, eBuffType::Restraint))
		return;
	for (BattleUnitSkillParameter& skill : unit.SkillParList)
		if (skill.ActionType != eBattleAction::Skill_1)
			skill.ExecuteSkillCoolTime(context.field.HasCoolTimes());
}

// Closes the turn of a unit that the turn start effects killed. Its entries are recorded one by
// one and then cleared together, as taking them out inside the loop would change the list being
// walked.
static void DieAtTurnStart(BOContext& context, const Fighter& unit)
{
	const QuestUnitActionData own = OwnRecord(unit, eBOTiming_TurnStart);
	BuffList& buffs = context.buffs.GetBuffList(unit);
	for (const UnitBuffData& buff : buffs)
	{
		QuestUnitActionData removal = RemovalRecord(own, buff);
		context.answer.AddLinked(removal, unit.BattleUnitID);
	}
	buffs.clear();
	if (unit.UnitType == eBattleUnitType::Boss)
		context.KillFollowers(unit, own, unit.BattleUnitID);
	context.answer.AddTurnStartEnd(eBattleEndFlag::TurnStart_Die_To_End);
}

// True for a confused unit that has no other fighting unit on its side. Its turn then ends without
// the turn start options being run.
static bool IsConfusedAlone(BOContext& context, const Fighter& unit)
{
	return context.buffs.HasBuff(unit, eBuffType::Confuse) &&
		std::ranges::none_of(context.field.SideOf(unit), [&](const Fighter* ally) { return ally != &unit && IsFighting(ally); });
}

const BattleActionData& BOExecuteManager::Proc_ReqTurnStart(Fighter& sender)
{
	BOContext& context = *_context;
	BeginAnswer(context).CurActionUnitID = sender.BattleUnitID;
	sender.AddActionCount();
	// Comes before the buff effects, so the unit is judged by the buffs it brings into the turn.
	CountDownCoolTimes(context, sender);
	ExecuteBuff(context, eBuffExcuteType::eBOTiming_TurnStart, sender);
	// Sets the absorb effects apart from the buff effects. Without any records so far the current
	// group is still empty and is used on.
	if (!context.answer.CurrentGroup().QuestUnitActionList.empty())
		context.answer.NextGroupID();
	ExecuteAbsorb(context, sender);

	// Asks the records, not the fighter, whose HP does not yet show the damage just recorded.
	if (context.UnitDeadCheck(sender))
		DieAtTurnStart(context, sender);
	else if (IsConfusedAlone(context, sender))
		context.answer.AddTurnStartEnd(eBattleEndFlag::TurnStartToEnd);
	else
	{
		PostSkillBOExecute(context, eBOTiming_TurnStart, eBOTiming_TurnStart, sender);
		return context.answer.HandOver(); // the action begins with a group 0 of its own
	}
	return context.answer.Result();
}

// The action ----------------------------------------------------------------------------------------------------------

const BattleActionData& BOExecuteManager::Proc_ReqUnitActionBefore(eBattleAction action, Fighter& curUnit, Fighter* pickUnit)
{
	BOContext& context = *_context;
	context.guard.Reset();
	// Clears only while there are no numbered groups. With them, the records so far stay and this
	// step adds to them.
	if (!context.answer.HasNumberedGroups())
		context.answer.ClearActionData();
	ActionCycle{ context, action, curUnit, pickUnit }.Before();
	return context.answer.Result();
}

const BattleActionData& BOExecuteManager::Proc_ReqUnitAction(eBattleAction action, Fighter& curUnit, Fighter* pickUnit)
{
	static const BattleActionData kNothing;
	// Returns a shared empty answer and leaves the engine's own untouched, so the later steps of
	// the turn still build on their records.
	if (action == eBattleAction::NONE)
		return kNothing;
	BOContext& context = *_context;
	context.guard.Reset();
	if (action == eBattleAction::Skill_Relation)
		context.answer.CurrentGroup().IsUseRelationSkill = true;
	const ActionCycle cycle{ context, action, curUnit, pickUnit };
	cycle.Action();
	cycle.JoinSkill();
	return context.answer.Result();
}

/// Those of skills that are ready, or were used just now.
static void ExecuteAfterAction(BOContext& context, eBOCheckTimingType timing, Fighter& unit, Fighter* pickUnit)
{
	for (const BattleOptionData& option : OptionsOf(unit))
	{
		if (!FiresAt(option, timing))
			continue;
		const BattleUnitSkillParameter* skill = FindSkill(unit, option.SkillID);
		// An option without a skill passes at once, and one whose skill the unit lacks never does.
		// With a `Skill_CoolTime` of 3, a current cool-time of 3 passes as just used, while 2
		// passes only if the skill is ready or the option ignores cool-times.
		if (option.SkillID < 1 ||
			(skill && (skill->IsReady() || skill->Skill_Cur_CoolTime == skill->Skill_CoolTime || option.BOIgnoreCoolTime)))
			Execute(context, option, unit, pickUnit);
	}
}

/// The dead take part only if one of their options waits for their death.
static bool ReactsToAction(const BOContext& context, const Fighter& unit)
{
	bool hasOptions = false;
	for (const BattleOptionData& option : OptionsOf(unit))
		if (FiresAt(option, eBOTiming_EtcActionAfter))
		{
			hasOptions = true;
			for (const BOCondiTypeData& condition : option.SelfCondiList)
				if (condition.condiType == eBOConditionType::eBOCond_IsDie ||
					condition.condiType == eBOConditionType::eBOCond_IsDead)
					return true;
		}
	// No condition asked for death, so the unit must be alive by the records. A unit without an
	// option for this timing does not react at all.
	return hasOptions && !context.UnitDeadCheck(unit);
}

/// Nobody stays protected or provoked by the dead.
static void ReleaseBonds(BOContext& context, const Fighter& fallen)
{
	QuestUnitActionData cause;
	cause.CheckTimingType = eBOTiming_ActionAfter;
	for (Fighter* unit : context.field.ActiveUnitList)
	{
		if (unit == &fallen || unit->IsDead || context.UnitDeadCheck(*unit))
			continue;
		const bool isFellow = unit->UnitType == fallen.UnitType;
		const eBuffType bond = isFellow ? eBuffType::AllyProtection : eBuffType::Provocation;
		// A snapshot, because entries are taken from the store inside the loop. Only bonds cast by
		// the fallen unit are released.
		for (const UnitBuffData& buff : context.buffs.SnapshotOfType(*unit, bond))
		{
			if (buff.CasterID != fallen.BattleUnitID)
				continue;
			// A protection reaches the fighter through its removal record. A provocation gets no
			// record, so it is taken from the fighter directly. Both must also leave the store, or
			// later checks in this answer would still find them.
			if (isFellow)
				context.answer.AddActionData(RemovalRecord(cause, buff));
			else
				unit->BuffMgr.RemoveBuff(buff.BuffID);
			context.buffs.RemoveBuff(*unit, buff.BuffID);
		}
	}
}

// Reads `CountAttack` from the store, but loss of control and forced targets from the fighter's
// own buff manager.
static bool CanCounter(BOContext& context, const Fighter& unit, const Fighter& attacker)
{
	return unit.UnitType != attacker.UnitType && context.buffs.HasBuff(unit, eBuffType::CountAttack) &&
		!IsUnitNotControl(unit.BuffMgr) && !IsForcedTargetChange(unit.BuffMgr);
}

/// From the last hit back to the first. Counters add groups, which are not looked at: nobody counters a counter.
static void SettleDeathsAndCounters(BOContext& context, Fighter& attacker)
{
	// Collected before anything is settled, since the counters add records to the very answer that
	// is walked here.
	std::vector<std::pair<Fighter*, bool>> touched; // who, and whether by damage
	context.answer.ForEach([&](const QuestUnitActionData& record) {
		if (Fighter* unit = record.CheckTimingType == eBOTiming_Action ? context.field.GetActiveUnit(record.ReceiverID) : nullptr)
			touched.emplace_back(unit, IsDamageActionData(record.ActionType, true));
	});
	FighterList handled;
	for (const auto& [unit, isDamaged] : touched | std::views::reverse)
	{
		if (std::ranges::count(handled, unit) > 0)
			continue;
		if (context.UnitDeadCheck(*unit))
			ReleaseBonds(context, *unit);
		else if (isDamaged && CanCounter(context, *unit, attacker))
		{
			const ActionCycle counter{ context, eBattleAction::Skill_1, *unit, &attacker, { .isCounter = true } };
			counter.Before();
			counter.Action();
		}
		else
			continue;
		// Only a death or a counter marks a unit as handled. If its last record is a buff and an
		// earlier one is damage, the buff is passed over and the damage still brings the counter.
		handled.push_back(unit);
	}
}

const BattleActionData& BOExecuteManager::Proc_ReqUnitActionAfter(eBattleAction action, Fighter& curUnit, Fighter* pickUnit)
{
	BOContext& context = *_context;
	context.guard.Reset();
	if (const BattleUnitSkillParameter* skill = curUnit.Current_ActionPar(); skill && action != eBattleAction::NONE)
		Execute(context, eBOTiming_ActionAfter, skill->Skill_ID, curUnit, pickUnit);
	// With the enemies down by the fighters' own state, the later options, the releases and the
	// counters are left out.
	if (AllDieUnitCheck(context.field.EnemyUnitList))
		return context.answer.Result();
	ExecuteAfterAction(context, eBOTiming_PostActionAfter, curUnit, pickUnit);
	for (Fighter* unit : context.field.ActiveUnitList)
		if (ReactsToAction(context, *unit))
			ExecuteAfterAction(context, eBOTiming_EtcActionAfter, *unit, nullptr);
	// Last, so deaths caused by the options above are settled too.
	SettleDeathsAndCounters(context, curUnit);
	return context.answer.Result();
}

// Turn end ------------------------------------------------------------------------------------------------------------

static void RecoverBetweenRounds(BOContext& context)
{
	for (const Fighter* unit : context.field.ActiveUnitList)
	{
		if (!unit->IsAlive())
			continue;
		QuestUnitActionData record = OwnRecord(*unit, eBOTiming_TurnEnded);
		// With a percent factor of 0.01, a `RoundRecoveryHPPer` of 10 and a maximum of 5000 HP,
		// the amount handed over is 500.
		FillRecovery(
			context, record, *unit, context.Percent() * AsFloat(context.config.RoundRecoveryHPPer) * AsFloat(unit->GetMaxHp()));
		record.HealTypeBitFlag() = RecordFlag(eBattleActionHealType::RoundRecoveryHeal);
		record.BattleEndFlag = eBattleEndFlag::NextRound;
		context.answer.AddActionData(record);
	}
}

// Call it once per turn end: when the enemies are down it advances the round. The allies are
// checked first, so a turn that fells both sides is lost.
static eBattleEndFlag DecideWhatFollows(BOContext& context)
{
	BattleField& field = context.field;
	if (AllDieUnitCheck(field.AllyUnitList))
		return eBattleEndFlag::BattleLose;
	if (!AllDieUnitCheck(field.EnemyUnitList))
		return eBattleEndFlag::NextTurn;
	field.AddNextRound();
	// Compared after the advance. With a `LastRound` of 3, an index of 3 wins the battle, and 2
	// recovers the living and goes on.
	if (field.CurRoundIdx >= field.LastRound)
		return eBattleEndFlag::BattleWin;
	RecoverBetweenRounds(context);
	return eBattleEndFlag::NextRound;
}

const BattleActionData& BOExecuteManager::Proc_ReqTurnEnd(Fighter& curUnit)
{
	BOContext& context = *_context;
	const BattleField& field = context.field;
	context.guard.Reset();
	// The closing records belong to group 0, whatever group the action ended in.
	context.answer.ReturnToFirstGroup();
	ExecuteBuff(context, eBuffExcuteType::eBOTiming_TurnEnded, curUnit);
	const auto& records = context.answer.CurrentGroup().QuestUnitActionList;
	// An `AddTurn` record in group 0 keeps the order of the list as it is; otherwise the next turn
	// starts from a fresh sort by speed.
	if (std::ranges::count(records, eBattleActionType::AddTurn, &QuestUnitActionData::ActionType) == 0)
		SortUnitWithSpeed(context.config, field.ActiveUnitList);

	QuestUnitActionData end;
	end.CheckTimingType = eBOTiming_TurnEnded;
	end.BattleEndFlag = DecideWhatFollows(context);
	// A `MaxTurn` of 0 means no limit. With 30, the end of turn 30 is already out of turns.
	const bool isOutOfTurns = field.MaxTurn() > 0 && field.BattleTurn >= field.MaxTurn();
	// Out of turns, the tower turns both a next turn and a next round into a loss; only a win
	// reached in this very turn stands.
	if (field.BattleType == eBattleType::QUEST_ARENA_TOWER && isOutOfTurns && end.BattleEndFlag != eBattleEndFlag::BattleWin)
		end.BattleEndFlag = eBattleEndFlag::BattleLose;
	// Added after the recovery records, so that the end flag is on the last record of the group.
	context.answer.AddActionData(end);
	return context.answer.Result();
}

// QA ------------------------------------------------------------------------------------------------------------------

static const Fighter* FindQATarget(const BattleField& field, int64_t id)
{
	// Null unless a player's unit has the turn, which makes both QA calls answer without records.
	return field.CurrentUnit && field.CurrentUnit->IsPlayer() ? field.GetActiveUnit(id) : nullptr;
}

const BattleActionData& BOExecuteManager::QATestAddBuff(int64_t targetID, int64_t casterID, eBuffType type, float value, int turn)
{
	BOContext& context = *_context;
	BeginAnswer(context);
	const Fighter* target = FindQATarget(context.field, targetID);
	const Fighter* caster = context.field.GetActiveUnit(casterID);
	if (target && caster && (IsBuffType(type) || IsDeBuffType(type)))
	{
		const QuestUnitActionData record = OwnRecord(*caster, None);
		// The record is made only if the store takes the buff, and after `AddBuff` has had it.
		if (UnitBuffData buff = NewBuff(type, *caster, value, turn); context.buffs.AddBuff(*target, buff, record))
			context.answer.AddActionData(BuffRecord(record, eBattleActionType::AddBuffDebuff, buff));
	}
	return context.answer.HandOver();
}

const BattleActionData& BOExecuteManager::QATestClearBuff(int64_t targetID, bool isDeBuff)
{
	BOContext& context = *_context;
	BeginAnswer(context);
	// Walks a snapshot, as each pass takes an entry out of the store.
	if (const Fighter* target = FindQATarget(context.field, targetID))
		for (const UnitBuffData& buff : context.buffs.SnapshotOfKind(*target, isDeBuff))
		{
			context.answer.AddActionData(BuffRecord(OwnRecord(*target, None), eBattleActionType::RemoveBuffDebuff, buff));
			context.buffs.RemoveBuff(*target, buff.BuffID);
		}
	return context.answer.HandOver();
}
