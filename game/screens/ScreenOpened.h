#pragma once

#include "schema/ScreenNameEnums.h"

#include <functional>

/// Called each time that a screen has opened and stands still, however the player got there. The tutorial puts itself here.
std::function<void(eScreen)>& ScreenOpened();
