/*
 * Holds the effects of a battle grouped by action, finds a group by its id and makes copies for
 * replays. A replay copy shares nothing with the original, so recording can go on or be cleared
 * without changing it.
 */
#include "game/state/BattleActionData.h"

#include <algorithm>

ActionData::ActionData(int groupId) : GroupID(groupId) {}

void ActionData::Clear()
{
	// Keeps the room of the list: steps are recorded into the same one all through a battle.
	std::vector<QuestUnitActionData> effects = std::move(QuestUnitActionList);
	// The list was moved out first because the assignment below replaces every member.
	effects.clear();
	*this = {};
	QuestUnitActionList = std::move(effects);
}

std::vector<int64_t> ActionData::GetTargetList() const
{
	std::vector<int64_t> targets;
	// Receivers 7, 3, 7 give 7, 3.
	for (const QuestUnitActionData& effect : QuestUnitActionList)
		if (std::find(targets.begin(), targets.end(), effect.ReceiverID) == targets.end())
			targets.push_back(effect.ReceiverID);
	return targets;
}

ActionData ActionData::CopyForReplay() const
{
	ActionData copy = *this;
	copy.IsUseRelationSkill = false;
	return copy;
}

void BattleActionData::Clear() { ActionList.clear(); }

// The pointer leads into ActionList, so adding groups or clearing the list can invalidate it.
ActionData* BattleActionData::FindActionData(int groupId)
{
	const auto found = std::find_if(
		ActionList.begin(), ActionList.end(), [groupId](const ActionData& group) { return group.GroupID == groupId; });
	return found == ActionList.end() ? nullptr : &*found;
}

BattleActionData BattleActionData::CopyForReplay() const
{
	BattleActionData copy;
	for (const ActionData& group : ActionList)
		copy.ActionList.push_back(group.CopyForReplay());
	return copy;
}
