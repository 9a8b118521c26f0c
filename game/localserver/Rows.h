/// Table lookups that several families of answers need. Null where the tables have nothing.
#pragma once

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
