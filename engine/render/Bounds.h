#pragma once

#include "engine/core/Math.h"

#include <limits>

/// An axis-aligned bounding box (AABB). Made empty, it grows with every point that it is given.
struct Bounds
{
	Vec3 lowest{ std::numeric_limits<float>::max() };
	Vec3 highest{ std::numeric_limits<float>::lowest() };

	bool IsEmpty() const { return lowest.x > highest.x; }
	Vec3 Center() const { return IsEmpty() ? Vec3(0) : (lowest + highest) * 0.5f; }
	Vec3 Size() const { return IsEmpty() ? Vec3(0) : highest - lowest; }
	void Add(const Vec3& point)
	{
		lowest = glm::min(lowest, point);
		highest = glm::max(highest, point);
	}
	void Add(const Bounds& other)
	{
		lowest = glm::min(lowest, other.lowest);
		highest = glm::max(highest, other.highest);
	}
	/// Around the eight corners after they have moved with the matrix.
	Bounds Moved(const Mat4& matrix) const;
};
