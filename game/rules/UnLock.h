/// What is open to this player.
#pragma once

#include <string_view>

class GameInfo;

/// `type` is a member of eUnLockType by name; an empty one is always fulfilled.
bool IsCheckUnLock(const GameInfo& info, std::string_view type, int value);
