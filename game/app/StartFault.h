/// What keeps the game from starting at all. These are told in a system message box, since the game's own screens and texts
/// may be what is missing.
#pragma once

#include "engine/core/Device.h"
#include "engine/core/FolderLock.h"

#include <filesystem>
#include <optional>
#include <string>

/// For the player, in the device's language: what is wrong, what helps, and where. Empty if the game can start.
std::string FindStartFault(
	const FolderLock& lock, const std::filesystem::path& data, const std::filesystem::path& content, eSystemLanguage language);

/// What the game does not do unasked.
struct StartQuestion
{
	std::string text, yes, no;
};
/// Whether to go on with the last good copy of a damaged save, or anew if there is none. The game does so when it starts; until
/// then, everything stays as it was. Empty if the save is sound.
std::optional<StartQuestion> AskAboutDamagedSave(const std::filesystem::path& data, eSystemLanguage language);
