#pragma once

#include "engine/scene/Object.h"

/// A smooth way through points, in the space of its object: for cameras and flying things.
class BezierPath : public Component
{
public:
	struct Point
	{
		FIELDS(Point, position, rotation, handleBefore, handleAfter)

		Vec3 position{ 0 };
		Quat rotation;
		Vec3 handleBefore{ 0, 0, -1 }; // offsets from the position
		Vec3 handleAfter{ 0, 0, 1 };
	};

	FIELDS(BezierPath, points)

	/// In the world, for 0 at the first point to 1 at the last. Every part between two points takes an equal share.
	Vec3 PositionAt(float share) const;
	Quat RotationAt(float share) const;
	/// Moves the last point to a place in the world.
	void SetEnd(const Vec3& position);

	std::vector<Point> points;

private:
	struct Part
	{
		const Point& from;
		const Point& to;
		float share;
	};
	Part PartAt(float share) const;
};
