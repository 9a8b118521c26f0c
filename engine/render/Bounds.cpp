/*
 * Finds the axis-aligned box around a moved box from its centre and half size.
 */
#include "engine/render/Bounds.h"

Bounds Bounds::Moved(const Mat4& matrix) const
{
	if (IsEmpty())
		return {};
	const Vec3 center(matrix * Vec4(Center(), 1));
	const Vec3 half = Size() * 0.5f;
	Vec3 reach(0);
	// Absolute values make each column widen the box, whichever way it turns.
	for (int axis = 0; axis < 3; ++axis)
		reach += glm::abs(Vec3(matrix[axis])) * half[axis];
	return { center - reach, center + reach };
}
