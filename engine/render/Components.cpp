/*
 * Enters lights, shadow projectors and post effects into the renderer's lists as plain pointers on
 * activation and takes them out on deactivation. PostEffects can also lay its settings over a
 * PostLook.
 */
#include "engine/render/Light.h"
#include "engine/render/PostEffects.h"
#include "engine/render/Renderer.h"
#include "engine/render/ShadowProjector.h"

// Lights and the like only have to be known to the renderer while they are active.

void Light::OnActivated() { GetWorld().Get<Renderer>()._lights.push_back(this); }

void Light::OnDeactivated() { std::erase(GetWorld().Get<Renderer>()._lights, this); }

void ShadowProjector::OnActivated()
{
	_dirty = true;
	GetWorld().Get<Renderer>()._projectors.push_back(this);
}

void ShadowProjector::OnDeactivated() { std::erase(GetWorld().Get<Renderer>()._projectors, this); }

void PostEffects::OnActivated() { GetWorld().Get<Renderer>()._postEffects.push_back(this); }

void PostEffects::OnDeactivated() { std::erase(GetWorld().Get<Renderer>()._postEffects, this); }

// Fields whose override flag is off keep what `look` already held. When several are applied in
// turn, the last one that overrides a field wins.
void PostEffects::ApplyTo(PostLook& look) const
{
	if (overridesIntensity)
		look.bloomIntensity = bloomIntensity;
	if (overridesThreshold)
		look.bloomThreshold = bloomThreshold;
	if (overridesTint)
		look.bloomTint = bloomTint;
	if (overridesSaturation)
		look.saturation = saturation;
	if (overridesContrast)
		look.contrast = contrast;
	if (overridesFilter)
		look.filter = filter;
	if (overridesVignette)
		look.vignette = vignette;
}
