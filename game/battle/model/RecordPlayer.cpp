/*
 * Turns an answer into a BattleStep: its groups are copied, their records change the fighters, and
 * the step notes what came of them. An action takes two calls with the same answer. PlayAction
 * plays the first group's hits and those of units that join at once, and keeps the indices of the
 * joined groups in _join. PlayActionAfter reads them, so that nobody strikes twice, and plays what
 * is left. While a join is open, _join also counts the blows that its target has yet to take.
 */
#include "game/battle/model/RecordPlayer.h"

#include "game/rules/BattleRules.h"

#include <algorithm>

using Record = QuestUnitActionData;
using enum eBOCheckTimingType;

static bool IsHit(const Record& record)
{
	return record.CheckTimingType == eBOTiming_Action || record.CheckTimingType == eBOTiming_ActionLast;
}

/// A step with the answer's first group, whose records are still to be applied.
static BattleStep OpenStep(const BattleActionData& answer)
{
	// An empty answer still gives one empty group, so callers may take groups.front() without a
	// check.
	BattleStep step;
	step.groups.push_back({ answer.ActionList.empty() ? ActionData() : answer.ActionList.front() });
	return step;
}

// This forgets playedGroups, too: between PlayAction and PlayActionAfter it would make the latter
// play the joined groups' hits again.
void RecordPlayer::ResetJoinData() { _join = {}; }

void RecordPlayer::AllClearApplyData()
{
	// The target of a join keeps its records for its last-hit pass: the last joiner may miss, which records no HP.
	for (Fighter* unit : _field.ActiveUnitList)
		if (_join.blowsLeft <= 0 || unit->BattleUnitID != _join.targetId)
			unit->_activeActionList.clear();
}

/// An insertion sort: the list is short and nearly sorted, and a gauge from a replay may be no number.
void RecordPlayer::SortActiveUnits()
{
	// Even a comparison that contradicts itself does no more harm than an odd order here, as `at`
	// stops at 0 and each pass ends.
	FighterList& units = _field.ActiveUnitList;
	for (size_t next = 1; next < units.size(); next++)
		for (size_t at = next; at > 0 && SortBattleInfo(*units[at], *units[at - 1]); at--)
			std::swap(units[at], units[at - 1]);
}

void RecordPlayer::Apply(const Record& record, HitFlags flags, Records& out)
{
	// A record whose receiver is no longer active leaves no entry, so `out` may be shorter than
	// the group's list.
	Fighter* receiver = _field.GetActiveUnit(record.ReceiverID);
	if (!receiver)
		return;
	// The sort that follows moves entries of ActiveUnitList, so no caller may walk through that
	// list while it applies records.
	out.push_back(ApplyRecord(_info, _field, *receiver, record, flags));
	if (_field.CurrentUnit)
		SortActiveUnits();
}

// Both ends are included and compared by the enum's values, so the order of eBOCheckTimingType
// matters here.
void RecordPlayer::ApplyTimings(const ActionData& group, eBOCheckTimingType first, eBOCheckTimingType last, Records& out)
{
	for (const Record& record : group.QuestUnitActionList)
		if (first <= record.CheckTimingType && record.CheckTimingType <= last)
			Apply(record, {}, out);
}

// Steps without an action ---------------------------------------------------------------------------------------------

BattleStep RecordPlayer::PlayBattleStart(const BattleActionData& answer)
{
	BattleStep step = OpenStep(answer);
	AppliedGroup& group = step.groups.front();
	// Looks units up in the given list instead of the active one, as Apply would, so later waves
	// get their stats, too. Nothing is sorted meanwhile.
	const auto applyTo = [&](const FighterList& units, eBOCheckTimingType timing) {
		for (const Record& record : group.data.QuestUnitActionList)
			if (const auto unit = std::ranges::find(units, record.ReceiverID, &Fighter::BattleUnitID);
				record.CheckTimingType == timing && unit != units.end())
				group.before.push_back(SetActionData(_field, **unit, record));
	};
	// Auras reach only the first wave, stat options all of them.
	applyTo(_field.ActiveUnitList, eBOTiming_CalcAura);
	applyTo(_field.AllyUnitList, eBOTiming_CalcStat);
	applyTo(_field.EnemyUnitList, eBOTiming_CalcStat);
	return step;
}

BattleStep RecordPlayer::PlayTiming(const BattleActionData& answer, eBOCheckTimingType timing, size_t skip)
{
	BattleStep step = OpenStep(answer);
	AppliedGroup& group = step.groups.front();
	size_t seen = 0;
	// Only records of this timing count towards `skip`, even if their receiver is gone. With
	// timings A, B, A, A and a skip of 2 for A, only the fourth record is applied.
	for (const Record& record : group.data.QuestUnitActionList)
		if (record.CheckTimingType == timing && seen++ >= skip)
			Apply(record, {}, group.before);
	return step;
}

BattleStep RecordPlayer::PlayOn(const BattleActionData& answer, Fighter& receiver)
{
	BattleStep step = OpenStep(answer);
	AppliedGroup& group = step.groups.front();
	// A copy, so that the group's data in the step still names the original receivers.
	for (Record record : group.data.QuestUnitActionList)
	{
		record.ReceiverID = receiver.BattleUnitID;
		Apply(record, {}, group.before);
	}
	return step;
}

BattleStep RecordPlayer::PlayStart(const BattleActionData& answer, eBOCheckTimingType timing)
{
	BattleStep step = PlayTiming(answer, timing);
	for (size_t index = 1; index < answer.ActionList.size(); index++)
	{
		const ActionData& group = answer.ActionList[index];
		AppliedGroup& applied = step.groups.emplace_back(ApplyAction(group));
		// The hits' records must be gone before those of the start's own timing are applied.
		AllClearApplyData();
		ApplyTimings(group, timing, timing, applied.after);
	}
	return step;
}

// Actions -------------------------------------------------------------------------------------------------------------

void RecordPlayer::ApplyHits(const ActionData& group, Records& out)
{
	std::vector<const Record*> hits;
	hits.reserve(group.QuestUnitActionList.size());
	int finalHit = 0;
	for (const Record& record : group.QuestUnitActionList)
		if (IsHit(record))
		{
			hits.push_back(&record);
			finalHit = std::max(finalHit, record.ActionID);
		}
	const auto hitOf = [&](const Record* record) {
		return record->CheckTimingType == eBOTiming_Action ? record->ActionID : finalHit;
	};
	// ActionLast records go with the highest ActionID. Given Action records of hits 2, 1, 2 and an
	// ActionLast with ID 0, hit 1 comes first and the other three share hit 2. The pointers all
	// lead into one list, so comparing them keeps the recorded order among equals.
	std::ranges::sort(hits, {}, [&](const Record* record) { return std::tuple(hitOf(record), record->CheckTimingType, record); });

	out.reserve(out.size() + hits.size());
	const bool isJoin = _join.type != eJoinAttackType::NONE;
	bool isLast = false;
	for (size_t at = 0; at < hits.size(); at++)
	{
		const Record& record = *hits[at];
		const int hit = hitOf(&record);
		if (!_field.GetActiveUnit(record.ReceiverID))
			continue;
		// Within one hit the flag is carried from record to record.
		if (at == 0 || hitOf(hits[at - 1]) != hit)
			isLast = false;
		// Last means that no later hit strikes the same receiver. If hit 1 strikes A and then B,
		// and hit 3 strikes A again, B's record is last at hit 1, but A's only at hit 3.
		isLast = isLast || std::ranges::none_of(hits, [&](const Record* other) {
			return other->ActionID > hit && other->ReceiverID == record.ReceiverID;
		});
		// The count runs on across groups: with three blows left, the first two aren't last and
		// the third is, whoever deals it.
		if (isJoin && IsDamageActionDataWithUnitID(record, _join.targetId))
			isLast = --_join.blowsLeft <= 0;
		else if (isJoin && record.ReceiverID == _join.targetId)
			isLast = isLast && _join.blowsLeft <= 0; // a debuff after the first blows does not fell whom others still strike
		Apply(record, { .actionLast = isLast, .isJoin = isJoin }, out);
		// While blows are left, the flag isn't carried on, and the next record is judged by its
		// own receiver's later hits.
		isLast = isLast && _join.blowsLeft <= 0;
	}
}

void RecordPlayer::SpendRelationGauge(const ActionData& group)
{
	Fighter* actor = _field.GetActiveUnit(group.CurActionUnitID);
	if (!actor || group.BattleAction != eBattleAction::Skill_Relation)
		return;
	// This comes before the hits, as emptying the gauge after them would wipe out whatever their
	// records had put into it.
	SetRelationGauge(_field, *actor, 0);
	for (const int tableId : actor->RelationUnitIDList)
		if (Fighter* partner = _field.FindPartner(*actor, tableId))
			partner->CurrentAction = eBattleAction::Skill_Relation;
}

// Leaves `after` empty, for PlayStart and PlayActionAfter fill it with different timings.
AppliedGroup RecordPlayer::ApplyAction(const ActionData& group)
{
	AppliedGroup applied{ group };
	ApplyTimings(group, eBOTiming_ActionBefore, eBOTiming_ActionBefore, applied.before);
	SpendRelationGauge(group);
	ApplyHits(group, applied.hits);
	return applied;
}

// Needs a group in the answer and a fresh _join, since blowsLeft is added to. Without a call for
// at least one unit the type stays NONE, and ApplyHits then ignores the target.
void RecordPlayer::OpenJoin(const BattleActionData& answer)
{
	const ActionData& action = answer.ActionList.front();
	const auto call = std::ranges::find_if(action.QuestUnitActionList, [](const Record& record) {
		return record.CheckTimingType == eBOTiming_JoinSkill && record.ActionType == eBattleActionType::JoinSkill &&
			record.JoinSkillType() != -1;
	});
	if (call == action.QuestUnitActionList.end() || call->JoinSkillUnitCount() < 1 ||
		action.BattleAction == eBattleAction::Skill_Relation)
		return;
	_join.type = static_cast<eJoinAttackType>(call->JoinSkillType());
	_join.targetId = action.MainTargetID;
	// Only blows that ApplyHits will count off: with one more, the target would never die.
	for (const ActionData& group : answer.ActionList)
		for (const Record& record : group.QuestUnitActionList)
			_join.blowsLeft += IsHit(record) && IsDamageActionDataWithUnitID(record, _join.targetId);
}

BattleStep RecordPlayer::PlayAction(const BattleActionData& answer)
{
	if (answer.ActionList.empty())
		return {};
	BattleStep step = OpenStep(answer);
	const ActionData& action = answer.ActionList.front();
	ResetJoinData();
	OpenJoin(answer);
	step.joinType = _join.type;
	SpendRelationGauge(action);
	ApplyHits(action, step.groups.front().hits);

	// With other types of join the groups wait for PlayActionAfter, and blowsLeft stays open until
	// then.
	if (_join.type == eJoinAttackType::ActionLast || _join.type == eJoinAttackType::Action)
		for (size_t index = 1; index < answer.ActionList.size(); index++)
			if (const ActionData& group = answer.ActionList[index]; group.bIsJoin && group.JoinSenderID == action.CurActionUnitID)
			{
				// Noted even if the group has no records and so adds nothing to this step.
				_join.playedGroups.push_back(index);
				if (!group.QuestUnitActionList.empty())
					step.groups.push_back(ApplyAction(group));
			}
	AllClearApplyData();
	return step;
}

BattleStep RecordPlayer::PlayActionAfter(const BattleActionData& answer)
{
	BattleStep step;
	for (size_t index = 0; index < answer.ActionList.size(); index++)
	{
		const ActionData& group = answer.ActionList[index];
		// These had their hits in PlayAction and only get their after-records here. With four
		// groups and playedGroups { 1 }, groups 0 and 1 enter without hits, while 2 and 3 are
		// played in full.
		if (index == 0 || std::ranges::count(_join.playedGroups, index) > 0)
			step.groups.push_back({ group });
		else
		{
			step.groups.push_back(ApplyAction(group));
			AllClearApplyData();
		}
		ApplyTimings(group, eBOTiming_ActionAfter, eBOTiming_EtcActionAfter, step.groups.back().after);
	}
	return step;
}
