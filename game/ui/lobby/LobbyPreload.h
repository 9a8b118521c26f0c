/// Preloads the lobby on worker threads while the cover of the scene change closes, so that it is built in a single frame.
#pragma once

#include "engine/task/Task.h"

/// For the signed-in account. Its owner has to outlast the scene change. Nobody waits for it: whatever has not arrived in time,
/// the lobby loads by itself.
Task PreloadLobby();
