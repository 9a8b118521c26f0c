/// What a page opens with when nobody has chosen anything: for --open.
#pragma once

#include <string>

class LobbyUIManager;

/// `wish` is a name of eScreen; behind a colon stands what the page is about, "BookUnitDetailPopup:7", and without it that is
/// the newest. Returns nothing, or why the page is not opened: one that only answers something names the way there.
[[nodiscard]] std::string OpenScreen(LobbyUIManager& lobby, const std::string& wish);
