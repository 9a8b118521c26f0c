#pragma once

#include "engine/core/EnumNames.h"

enum class eUpscaling
{
	Linear,
	Sharp,
};
ENUM_NAMES(eUpscaling, Linear, Sharp)

/// What one level of picture quality costs and gives.
struct Quality
{
	bool hdr = false; // light may be brighter than white until the effects have seen it
	int samples = 1;  // 2: edges are smoothed
	eUpscaling upscaling = eUpscaling::Linear;
	float renderScale = 1; // 0.5 to 1.5, of the 3D picture only
	int lightsPerObject = 2;
	float shadowDistance = 20; // 0: no mapped shadows
	int shadowCascades = 1;
	bool postEffects = true;
};
