/// Tells the server how an ordinary stage has ended.
#pragma once

#include "game/requests/Request.h"

/// A clear that the server has confirmed is logged for the analytics. `clearTime` is in milliseconds.
Request EndStage(int stageId, bool isCleared, int clearTime, int stars);
