/// The stars that a won battle earns by its stage missions.
#pragma once

#include "game/battle/model/Fighter.h"

class GameClientTable;

/// How many missions of the group are met. `allies` are all who went into the battle, dead or alive.
int CheckQuestMission(const GameClientTable& table, int missionGroup, const FighterList& allies);
