/// Levels, experience, and what grows with the player's level.
#pragma once

#include "schema/ItemEnums.h"

#include <cstdint>

class GameInfo;

/// The most tickets that come back by themselves.
int64_t GetMaxTicket(const GameInfo& info, eTICKETTYPE type);
