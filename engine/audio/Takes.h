#pragma once

#include <string_view>

/// What is heard a thousand times may have several takes: the file then holds them one after the other, all of one length, and
/// its comment says TAKES=3. Each time the clip plays, the next one is heard. 1 for all other files.
int CountTakes(std::string_view file);
