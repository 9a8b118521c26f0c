#pragma once

#include "engine/asset/Model.h"

#include <string_view>

/// Turns "STEP" and "CUBICSPLINE" keys into straight ones, so that the game knows only one kind.
void MakeLinear(ClipTrack& track, std::string_view interpolation);

/// Leaves out keys that lie on the line between their neighbours: most of a baked clip.
void DropNeedlessKeys(ClipTrack& track);
