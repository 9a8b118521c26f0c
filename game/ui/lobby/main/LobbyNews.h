/// The notice board and the large banners, which open by themselves in the lobby when they have something new.
#pragma once

#include "engine/task/Task.h"

class GameInfo;

/// At most one of them, and none if the player has seen it all.
Task ShowLobbyNews(const GameInfo& info);
/// For whoever opens the notice board himself.
Task MarkNoticesAsSeen(const GameInfo& info);
