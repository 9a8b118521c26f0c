/*
 * Finds the part of the path that a share falls into and blends its two end points there,
 * positions along a cubic curve and rotations directly. Without points, the object's own place and
 * rotation are given.
 */
#include "engine/animation/BezierPath.h"

#include <algorithm>

BezierPath::Part BezierPath::PartAt(float share) const
{
	if (points.size() == 1)
		return { points[0], points[0], 0 };
	const float way = Clamp01(share) * static_cast<float>(points.size() - 1);
	// Four points at 0.5 give way 1.5, the middle of part 1. At 1 the way is 3, held to part 2
	// with share 1.
	const std::size_t part = std::min(static_cast<std::size_t>(way), points.size() - 2);
	return { points[part], points[part + 1], way - static_cast<float>(part) };
}

Vec3 BezierPath::PositionAt(float share) const
{
	if (points.empty())
		return Owner().Position();
	const Part part = PartAt(share);
	const float t = part.share, u = 1 - t;
	const Vec3 a = part.from.position, b = a + part.from.handleAfter, d = part.to.position, c = d + part.to.handleBefore;
	return Owner().ToWorld(u * u * u * a + 3 * u * u * t * b + 3 * u * t * t * c + t * t * t * d);
}

Quat BezierPath::RotationAt(float share) const
{
	if (points.empty())
		return Owner().Rotation();
	const Part part = PartAt(share);
	return Owner().Rotation() * BlendNormalized(part.from.rotation, part.to.rotation, part.share);
}

void BezierPath::SetEnd(const Vec3& position)
{
	if (!points.empty())
		points.back().position = Owner().ToLocal(position);
}
