/// What keeps the game from starting at all. These are told in a system message box, since the game's own screens and texts
/// may be what is missing.
#pragma once

#include "engine/core/Device.h"
#include "engine/core/FolderLock.h"

#include <filesystem>
#include <string>

/// For the player, in the device's language: what is wrong, what helps, and where. Empty if the game can start.
std::string FindStartFault(
	const FolderLock& lock, const std::filesystem::path& data, const std::filesystem::path& content, eSystemLanguage language);
