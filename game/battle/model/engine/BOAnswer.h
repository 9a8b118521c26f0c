/// The engine's answer under construction: its groups of action records, their numbering, and the queries over them.
///
/// Fighters do not change while the engine works, so the records are also its memory: a unit's HP after the last hit is read
/// back from them. A pointer that a query returns is valid until the next record is added.
#pragma once

#include "game/state/BattleActionData.h"

#include <algorithm>
#include <ranges>

/// Sets or tests a bit of `AtkTypeBitFlag` or `HealTypeBitFlag`.
template <class Bit>
constexpr int RecordFlag(Bit bit)
{
	return 1 << static_cast<int>(bit);
}

/// A fresh record for the same hit, sender and timing as `cause`.
QuestUnitActionData FollowUpRecord(const QuestUnitActionData& cause, eBattleActionType type, int64_t receiverId);
/// The HP that an HP record leaves. A new level of the tactics boss keeps it in another field than the rest.
int HpAfterRecord(const QuestUnitActionData& record);

class BOAnswer
{
public:
	const BattleActionData& Result() const { return ResultBattleData; }
	void ClearActionData();
	/// Starts an empty answer. What was recorded stays readable through the result until the next hand-over.
	const BattleActionData& HandOver();

	// Groups. A reference to one is valid until the next is opened.

	/// Opens a group without using up its number.
	ActionData& OpenGroup();
	void NextGroupID() { _groupID++; }
	bool HasNumberedGroups() const { return _groupID > 0; }
	/// The group that takes new records; opens one if there is none.
	ActionData& CurrentGroup();
	/// Makes group 0, that of the unit whose turn it is, the current one again.
	void ReturnToFirstGroup();

	// Recording. The caller's record gets its `Index`, too.

	void AddActionData(QuestUnitActionData& record);
	void AddActionData(QuestUnitActionData&& record) { AddActionData(record); }
	/// Links a record without a cause to the last one that `unitId` received in the same hit.
	void AddLinked(QuestUnitActionData& record, int64_t unitId);
	/// Marks the end of a turn at its start; such a record has no number.
	void AddTurnStartEnd(eBattleEndFlag flag);
	int NextIndex() const { return _eventIdx; }
	/// Lets the next records share their numbers with earlier ones, so that they are shown together.
	void RewindIndex(int index) { _eventIdx = index; }

	// Queries. Each finds the newest record, or null.

	template <class Test>
	const QuestUnitActionData* FindLast(const Test& test) const
	{
		for (const ActionData& group : ResultBattleData.ActionList | std::views::reverse)
			for (auto record = group.QuestUnitActionList.rbegin(); record != group.QuestUnitActionList.rend(); ++record)
				if (test(*record))
					return &*record;
		return nullptr;
	}
	template <class Visit>
	void ForEach(const Visit& visit) const
	{
		for (const ActionData& group : ResultBattleData.ActionList)
			for (const QuestUnitActionData& record : group.QuestUnitActionList)
				visit(record);
	}

	const QuestUnitActionData* GetLastHPVariation(int64_t receiverId) const;
	const QuestUnitActionData* GetLastActionData(int64_t receiverId, eBattleActionType type) const;
	const QuestUnitActionData* GetLastAddBuff(int64_t receiverId, int buffId) const;
	const QuestUnitActionData* GetLastWeakPoint(int64_t receiverId) const;
	/// The sum of the recorded changes of a unit's turn gauge.
	float GetTurnGaugeVariation(int64_t receiverId) const;
	/// Whether the unit began this skill since the last group without records.
	bool GetUseSkillFlagCheck(int skillId, int64_t unitId) const;

private:
	void Recycle(BattleActionData& answer);

	BattleActionData ResultBattleData;
	BattleActionData _handedOver;
	std::vector<std::vector<QuestUnitActionData>> _spareLists; // emptied record lists keep their capacity
	size_t _curActionData = 0;                                 // place of the current group in the list
	int _groupID = 0;
	int _eventIdx = 0;
};
