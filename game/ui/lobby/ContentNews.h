/// Contents that open as the player rises, and are then announced in the lobby.
#pragma once

class GameInfo;
struct ContentOpenCondRow;

/// Open to this player, and served where he plays.
bool CanEnter(const GameInfo& info, const ContentOpenCondRow& content);
