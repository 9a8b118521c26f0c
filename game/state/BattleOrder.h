/// Which battle is fought, or was fought last: mode, stage and the player's choices.
///
/// Whoever starts a battle assigns a whole new order, so nothing of the last battle is left. The battle is built from it, and
/// its result screens and repeats read it.
#pragma once

#include "schema/StageEnums.h"

#include <vector>

struct BattleOrder
{
	eBattleType BattleType = eBattleType::QUEST_NONE;
	int SelectStageTableId = 0;  // none in the arena and in replays
	int SelectMultipleIndex = 1; // runs that the battle counts for
	std::vector<int> SelectChallengeMissionList;
	bool IsArenaRevenge = false;
	bool IsReplay = false; // of ArenaReplayData or TowerReplayData
};
