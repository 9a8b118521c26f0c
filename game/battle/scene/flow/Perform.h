/// Keeps a fault of the presentation from stopping the battle.
#pragma once

#include "engine/task/Task.h"

/// Awaits something that is only shown. If it throws, or does not end in a time that no show needs, that is a logged error
/// which names `what`, and the battle goes on without it.
Task Perform(Task show, const char* what);
