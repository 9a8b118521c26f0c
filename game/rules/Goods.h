/// What the player owns of something, what it may be at most, and whether it suffices.
#pragma once

#include "schema/ItemEnums.h"

#include <cstdint>

class GameInfo;

/// Of units and cores, all of them. 0 for a kind that nobody owns.
int64_t GetHaveCount(const GameInfo& info, eREWARDTYPE type, int index);
/// Whether so many more still fit. A full storage of units or cores refuses even none. `showFail` tells the player.
bool IsCheckLimit(const GameInfo& info, eREWARDTYPE type, int index, int64_t add, bool showFail);
