/// Finds what a player would see as a fault on a screen that stands still. The sweep does this with every screen; any test
/// may, for a state that the sweep does not reach:
///
///     EXPECT_EQ(Inspect(popup.Owner()), kNoFlaws);
#pragma once

#include <string>
#include <vector>

class Object;

using Flaws = std::vector<std::string>;
inline const Flaws kNoFlaws;

/// One line for each raw key or placeholder, each text that is cut off, shrunk too far, out of its box or printed on another,
/// and everything tappable that is off the screen, covered or lies on another.
Flaws Inspect(Object& screen);
