/// Asks before more units or artifacts arrive than the storage has room for.
#pragma once

#include "schema/ItemEnums.h"

#include <functional>

class GameInfo;

/// Runs `goOn` at once if all fit, else after a yes. Whatever comes stays the player's, but an overfull storage closes battles.
void AskForRoom(const GameInfo& info, eREWARDTYPE type, int count, std::function<void()> goOn);
