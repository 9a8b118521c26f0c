#pragma once

#include "engine/render/Bounds.h"
#include "engine/scene/Object.h"

/// An object's place in its parent.
Mat4 LocalPose(const Object& object);
/// From one object's space into another's. Exact to the last bit when `to` stands above `from`: whole numbers stay whole.
Mat4 PoseIn(const Object& from, const Object& to);
/// What they cover of the screen's plane.
Rect RectOf(const Bounds& bounds);
