/// Vectors and colours as story scripts write them: "1.5,2,0". A part that is no number counts as 0.
#pragma once

#include "engine/core/Math.h"

#include <string_view>

/// The zero vector for fewer than three parts.
Vec3 ChangeStringToVector3(std::string_view text);
/// Red, green, blue and perhaps alpha. White for fewer than three parts.
Color ChangeStringToColor(std::string_view text);
