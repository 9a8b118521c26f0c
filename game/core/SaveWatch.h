/// What keeps the player's saves safe while the game runs.
#pragma once

#include "engine/core/Settings.h"
#include "engine/task/Task.h"

/// After a failed save, tells the player what to do and holds him there until one succeeds. Never ends.
Task WatchSaves(Settings& store);
/// Copies the saves soon after the start and every few minutes: what a damaged disk takes away is no more than that. Never ends.
Task KeepCopies(Settings& store);
