/*
 * The curve's value at the time share, not the share itself, blends start into end.
 */
#include "game/characters/model/UnitMovement.h"

Vec3 UnitMovement::PointAt(const Vec3& start, const Vec3& end, float factor) const
{
	return Blend(start, end, kMovementCurve.At(factor));
}
