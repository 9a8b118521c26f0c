/// Table lookups and draws that several families of answers need. Null or empty where the tables have nothing.
#pragma once

#include "game/rules/RandomPicks.h"
#include "game/state/GameInfo.h"

/// The row of a group that the player picked by its Value.
inline const RandomRow* FindPick(const GameInfo& info, int groupId, int pick)
{
	return info.GameTable->FindRandom([=](const RandomRow& row) { return row.GroupID == groupId && row.Value == pick; });
}

inline const AchieveRow* FindAchieve(const GameInfo& info, eAchieveType mainType, eAchieveSubType subType)
{
	return info.GameTable->FindAchieve(mainType, static_cast<int>(subType));
}

/// The id of a random stage of this mode, other than `except` unless there is no other. 0 without any.
inline int DrawStage(const GameInfo& info, eBattleType type, int except = 0)
{
	auto stages = info.GameTable->FindAllStage([type](const StageRow& row) { return row.Type == type; });
	if (stages.size() > 1)
		std::erase_if(stages, [except](const StageRow* row) { return row->ID == except; });
	const StageRow* stage = PickOne(info.Random, stages);
	return stage ? stage->ID : 0;
}
