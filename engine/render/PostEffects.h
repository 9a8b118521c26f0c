#pragma once

#include "engine/scene/Object.h"

/// The values of post-processing: bloom, colour grading, vignette.
struct PostLook
{
	float bloomIntensity = 0.40f;
	float bloomThreshold = 0.88f; // only what is brighter glows
	Color bloomTint;
	float saturation = 1.06f;
	float contrast = 1.03f;
	Color filter; // multiplies the picture
	float vignette = 0.15f;
};

/// Post-processing for cameras with post effects, while it is active. Where several do, the one with the highest
/// priority counts for each value that it overrides.
class PostEffects : public Component
{
public:
	FIELDS(PostEffects, priority, overridesIntensity, bloomIntensity, overridesThreshold, bloomThreshold, overridesTint,
		bloomTint, overridesSaturation, saturation, overridesContrast, contrast, overridesFilter, filter, overridesVignette,
		vignette)

	void ApplyTo(PostLook& look) const;

	int priority = 0;
	bool overridesIntensity = false;
	float bloomIntensity = 0.5f;
	bool overridesThreshold = false;
	float bloomThreshold = 0.8f;
	bool overridesTint = false;
	Color bloomTint;
	bool overridesSaturation = false;
	float saturation = 1;
	bool overridesContrast = false;
	float contrast = 1;
	bool overridesFilter = false;
	Color filter;
	bool overridesVignette = false;
	float vignette = 0;

protected:
	void OnActivated() override;
	void OnDeactivated() override;
};
