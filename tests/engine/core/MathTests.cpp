#include "engine/core/Math.h"

#include <gtest/gtest.h>

TEST(Math, Start) { EXPECT_EQ(TruncateToInt(2.9f), 2); }
