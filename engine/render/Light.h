#pragma once

#include "engine/scene/Object.h"

enum class eLightKind
{
	Directional,
	Point,
	Spot,
};
ENUM_NAMES(eLightKind, Directional, Point, Spot)

/// A directional light along its object's forward axis, or a point light.
class Light : public Component
{
public:
	FIELDS(Light, kind, color, intensity, range, spotAngle, lightLayers, cullingMask, castsShadows, shadowStrength)

	eLightKind kind = eLightKind::Directional;
	Color color;
	float intensity = 1;
	float range = 10;
	float spotAngle = 30;
	unsigned lightLayers = 1;           // shines on renderers that share a bit
	LayerMask cullingMask = kAllLayers; // and whose objects stand on these layers
	bool castsShadows = false;          // the first directional light that does so fills the shadow map
	float shadowStrength = 0.6f;

protected:
	void OnActivated() override;
	void OnDeactivated() override;
};
