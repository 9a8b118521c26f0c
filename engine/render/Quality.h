#pragma once

#include "engine/core/EnumNames.h"

enum class eUpscaling
{
	Linear,
	Sharp,
};
ENUM_NAMES(eUpscaling, Linear, Sharp)

/// The settings of one quality level.
struct Quality
{
	bool hdr = false; // colours may be brighter than white until post-processing
	int samples = 1;  // of multisampling; 2: edges are smoothed
	eUpscaling upscaling = eUpscaling::Linear;
	float renderScale = 1; // 0.5 to 1.5, of the 3D picture only
	int lightsPerObject = 2;
	float shadowDistance = 20; // 0: no mapped shadows
	int shadowCascades = 1;
	bool postEffects = true;
};
