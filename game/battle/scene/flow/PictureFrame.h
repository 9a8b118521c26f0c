/// Keeps figures in the part of the picture that the battle's panels leave free: right of the turn list, above the team's
/// bars, and below the switches or a boss's bar.
#pragma once

#include "engine/core/Math.h"

class BattleUnit;

struct Lens
{
	Vec3 position;
	Quat rotation;
	float fieldOfView; // from bottom to top, in degrees
	float aspect;      // width by height
};

/// How far the camera has to move, without turning, to show all of them from head to feet. It draws back only if they do not
/// fit otherwise. Whoever is behind the camera is not asked for.
Vec3 StepToFrame(const Lens& lens, const std::vector<const BattleUnit*>& units);

/// Whether neither a panel nor the picture's edge covers any of it, or comes as near as `margin`, in design units.
bool IsWhole(const Lens& lens, const BattleUnit& unit, float margin);
