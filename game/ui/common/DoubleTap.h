#pragma once

#include "engine/task/Task.h"

/// Blocks the input for as long as a double tap takes: where the first tap puts another button under the finger.
Task IgnoreSecondTap();
