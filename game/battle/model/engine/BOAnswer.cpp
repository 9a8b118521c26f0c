/*
 * Builds the answer of an engine step as groups of records that share one running number, and
 * searches them from the newest back. New records go to the current group, which is remembered by
 * its place in the list. Two answers are kept, the one being built and the one last handed over,
 * and they trade places at each hand-over. The record lists of discarded answers are reused for
 * new groups.
 */
#include "game/battle/model/engine/BOAnswer.h"

#include "game/rules/BattleRules.h"

QuestUnitActionData FollowUpRecord(const QuestUnitActionData& cause, eBattleActionType type, int64_t receiverId)
{
	return { 0, cause.ActionID, cause.SenderID, receiverId, cause.CheckTimingType, type };
}

int HpAfterRecord(const QuestUnitActionData& record)
{
	return record.ActionType == eBattleActionType::SetMaxHp ? record.Value1 : record.AfterHP();
}

void BOAnswer::Recycle(BattleActionData& answer)
{
	// The lists are moved out before the answer is cleared, so their memory goes to `OpenGroup`
	// instead of being released.
	for (ActionData& group : answer.ActionList)
	{
		group.QuestUnitActionList.clear();
		_spareLists.push_back(std::move(group.QuestUnitActionList));
	}
	answer.Clear();
}

void BOAnswer::ClearActionData()
{
	// `_curActionData` needs no reset: with no groups left, `CurrentGroup` opens one, and that
	// sets it.
	Recycle(ResultBattleData);
	_groupID = 0;
	_eventIdx = 0;
}

const BattleActionData& BOAnswer::HandOver()
{
	// The swap brings the previously handed-over answer back, and it is this one that gets
	// cleared. The returned reference always names the same object, whose content the next call
	// replaces.
	std::swap(ResultBattleData, _handedOver);
	ClearActionData();
	return _handedOver;
}

ActionData& BOAnswer::OpenGroup()
{
	// Taken before the group is added, the size is the new group's place: 2 if there were two. A
	// place stays valid when the list grows and moves its elements, which a pointer would not.
	_curActionData = ResultBattleData.ActionList.size();
	ActionData& group = ResultBattleData.ActionList.emplace_back(_groupID);
	if (!_spareLists.empty())
	{
		group.QuestUnitActionList = std::move(_spareLists.back());
		_spareLists.pop_back();
	}
	return group;
}

ActionData& BOAnswer::CurrentGroup()
{
	return ResultBattleData.ActionList.empty() ? OpenGroup() : ResultBattleData.ActionList[_curActionData];
}

void BOAnswer::ReturnToFirstGroup()
{
	// Group 0 is looked up by its number, and the pointer is then turned into a place in the list.
	if (const ActionData* first = ResultBattleData.FindActionData(0))
		_curActionData = static_cast<size_t>(first - ResultBattleData.ActionList.data());
	else
		OpenGroup();
}

void BOAnswer::AddActionData(QuestUnitActionData& record)
{
	// The number is written before the copy is made, so the caller can name this record as the
	// cause of later ones.
	record.Index = _eventIdx++;
	CurrentGroup().QuestUnitActionList.push_back(record);
}

void BOAnswer::AddLinked(QuestUnitActionData& record, int64_t unitId)
{
	const auto isCause = [&](const QuestUnitActionData& other) {
		return other.ReceiverID == unitId && other.ActionID == record.ActionID && other.CheckTimingType == record.CheckTimingType;
	};
	// A negative `ExecuteIndex` means that no cause is set; one given by the caller is kept. The
	// search runs before the record is added, so it cannot find itself. Without a match the index
	// stays negative.
	if (const QuestUnitActionData* cause = record.ExecuteIndex < 0 ? FindLast(isCause) : nullptr)
		record.ExecuteIndex = cause->Index;
	AddActionData(record);
}

void BOAnswer::AddTurnStartEnd(eBattleEndFlag flag)
{
	QuestUnitActionData& end = CurrentGroup().QuestUnitActionList.emplace_back();
	end.CheckTimingType = eBOCheckTimingType::eBOTiming_TurnStart;
	end.BattleEndFlag = flag;
}

const QuestUnitActionData* BOAnswer::GetLastHPVariation(int64_t receiverId) const
{
	return FindLast([=](const QuestUnitActionData& r) { return r.ReceiverID == receiverId && IsHPVariation(r.ActionType); });
}

const QuestUnitActionData* BOAnswer::GetLastActionData(int64_t receiverId, eBattleActionType type) const
{
	return FindLast([=](const QuestUnitActionData& r) { return r.ReceiverID == receiverId && r.ActionType == type; });
}

const QuestUnitActionData* BOAnswer::GetLastAddBuff(int64_t receiverId, int buffId) const
{
	return FindLast([=](const QuestUnitActionData& r) {
		return r.ReceiverID == receiverId && r.ActionType == eBattleActionType::AddBuffDebuff && r.BuffIdx() == buffId;
	});
}

const QuestUnitActionData* BOAnswer::GetLastWeakPoint(int64_t receiverId) const
{
	return GetLastActionData(receiverId, eBattleActionType::AddWeakPoint);
}

float BOAnswer::GetTurnGaugeVariation(int64_t receiverId) const
{
	float sum = 0;
	ForEach([&](const QuestUnitActionData& record) {
		if (record.ReceiverID == receiverId && IsTurnGaugeVariation(record.ActionType))
			sum += record.TurnGauge();
	});
	return sum;
}

bool BOAnswer::GetUseSkillFlagCheck(int skillId, int64_t unitId) const
{
	for (const ActionData& group : ResultBattleData.ActionList | std::views::reverse)
	{
		// An empty group is a boundary: a flag in the first group isn't seen if the second is
		// empty, whatever the third holds.
		if (group.QuestUnitActionList.empty())
			return false;
		for (const QuestUnitActionData& record : group.QuestUnitActionList)
			if (record.ActionType == eBattleActionType::UseSkillFlag && record.SkillId() == skillId && record.SenderID == unitId)
				return true;
	}
	return false;
}
