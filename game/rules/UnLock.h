/// What is open to this player.
#pragma once

#include <string>
#include <string_view>

class GameInfo;

/// `type` is a member of eUnLockType by name; an empty one is always fulfilled.
bool IsCheckUnLock(const GameInfo& info, std::string_view type, int value);
/// What the condition asks for, or as a description the whole sentence about it.
std::string GetUnLockString(const GameInfo& info, std::string_view type, int value, bool isDescription);

/// The first tutorial is still running: it alone decides where the player goes.
bool IsTutorial(const GameInfo& info);

/// Whether a product that is sold only so often was bought since its last reset.
bool IsHaveStoreData(const GameInfo& info, int storeId);

/// Whether a screen may open, by its name without "UI", such as "ArenaPopup". `showPopup` tells the player why not.
bool IsCheckContentOpen(const GameInfo& info, std::string_view screen, bool showPopup);
/// The reason for the player, such as the level or the date that opens it. Empty while it is open.
std::string GetContentLockText(const GameInfo& info, std::string_view screen);
