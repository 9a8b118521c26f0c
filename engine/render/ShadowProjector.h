#pragma once

#include "engine/render/Bounds.h"
#include "engine/scene/Object.h"

/// A projected shadow, on the ground under its target: the shape of the figure, soft at the edges.
/// Far cheaper than a shadow map, and the same in every light.
class ShadowProjector : public Component
{
public:
	FIELDS(ShadowProjector, target, euler, ignoredLayers, color, softness, groundHeight, followsTarget, updatesEveryFrame)

	Ref<Object> target;       // null: its own object
	Vec3 euler{ 62, 71, -3 }; // where the light comes from, in the world
	LayerMask ignoredLayers;  // what stands there throws none
	Color color{ 0.10f, 0.09f, 0.22f, 0.55f };
	float softness = 1;
	float groundHeight = 0;    // above the target's own place
	bool followsTarget = true; // else the ground lies at groundHeight in the world
	bool updatesEveryFrame = true;

	/// Draws the shadow anew in the next frame.
	void MarkDirty() { _dirty = true; }

	Object& Target() const { return target ? *target : Owner(); }
	bool TakeDirty() { return std::exchange(_dirty, false) || updatesEveryFrame; }

protected:
	void OnActivated() override;
	void OnDeactivated() override;

private:
	bool _dirty = true;
};
