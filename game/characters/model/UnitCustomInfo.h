/// The authored layout of a character model: collider size, anchor offsets and hit flash strength, in metres.
#pragma once

#include "engine/scene/Object.h"

class UnitCustomInfo : public Component
{
public:
	FIELDS(UnitCustomInfo, Height, Width, OffSet, BackFactor, rimMinOnHit, rimMaxOnHit, HitPos, HpBar, BuffEffect)

	float Height = 1;
	float Width = 1;      // radius of the body collider
	Vec3 OffSet{ 0 };     // y: height of the collider's center
	float BackFactor = 0; // how far the body stands in front of the unit's own place
	float rimMinOnHit = 0.5f;
	float rimMaxOnHit = 1.2f;
	Vec3 HitPos{ 0 };
	Vec3 HpBar{ 0 };
	Vec3 BuffEffect{ 0 };
};
