/// The precompiled header of all tests that have a Player.
#pragma once

#include "game/ui/Precompiled.h"
#include "tests/support/game/Player.h"

#include <gtest/gtest.h>
