/// Keeps figures in the part of the picture that the battle's panels leave free: right of the turn list, above the team's
/// bars, and below the switches or a boss's bar.
#pragma once

#include "engine/core/Math.h"

class BattleUnit;
class Camera;

struct Lens
{
	Vec3 position;
	Quat rotation;
	float fieldOfView; // from bottom to top, in degrees
	float aspect;      // width by height

	static Lens Of(const Camera& camera);
};

/// The room that somebody takes up in the world.
struct FramedFigure
{
	Vec3 feet; // on the ground, also of somebody who hangs in the air
	float height;
	float halfWidth;
	bool isUnderBossBar;
};
FramedFigure FigureOf(const BattleUnit& unit);
/// The same one, as it will stand there.
FramedFigure FigureOf(const BattleUnit& unit, const Vec3& feet);

/// What is covered at each edge of the picture, in units of a screen that is 1280 by 720.
struct Margins
{
	float left, right, bottom, top;
};

/// How far the camera has to move, without turning, to show all of them from head to feet. It draws back only if they do not
/// fit otherwise. Whoever is behind the camera is not asked for.
Vec3 StepToFrame(const Lens& lens, const std::vector<FramedFigure>& figures);
/// The same beside other panels than the battle's.
Vec3 StepToFrame(const Lens& lens, const std::vector<FramedFigure>& figures, const Margins& covered);

/// Whether neither a panel nor the picture's edge covers any of it.
bool IsWhole(const Lens& lens, const FramedFigure& figure);

/// Whether the one in front stands before any part of the other.
bool Covers(const Lens& lens, const FramedFigure& front, const FramedFigure& other);
