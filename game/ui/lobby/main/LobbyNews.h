/// The notice board and the large banners, which open by themselves in the lobby when they have something new.
#pragma once

#include "engine/task/Task.h"

class GameInfo;

/// Plays the day's own windows, and then at most one of these; none if the player has seen it all. It is fetched meanwhile and
/// follows at once: whoever has closed the last window is about to tap something.
Task ShowNewsBehind(Task daily);
/// False once the player has gone on to somewhere else.
bool IsMainScreenOnTop();
/// For whoever opens the notice board himself.
Task MarkNoticesAsSeen(const GameInfo& info);
