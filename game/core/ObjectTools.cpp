/*
 * Moves objects between layers, resets their poses, runs counters and turns places in the world
 * into places for the 2D cameras. The functions share no state; those for places look up the
 * layer's camera at each call and have a fallback if there is none.
 */
#include "game/core/ObjectTools.h"

#include "engine/scene/World.h"

static constexpr int kEffects = static_cast<int>(eLayer::TransparentFX);

void SetLayer(Object& object, int layer, bool recursively, int skipLayer)
{
	// The shift binds tighter than the bar: skipLayer 5 gives bit 5 plus the bit of the effects. A
	// negative one spares nothing, not even the effects.
	const LayerMask spared = skipLayer < 0 ? 0 : LayerMask(1) << skipLayer | MaskOf(eLayer::TransparentFX);
	if (recursively)
		ChangeLayer(object, layer, spared);
	else if (!Contains(spared, object.Layer()))
		object.SetLayer(layer);
}

void ForceChangeTransparentFXLayer(Object& object, int newLayer, bool recursively)
{
	if (object.Layer() == kEffects)
		object.SetLayer(newLayer);
	// The children are visited even if this object stood on another layer.
	if (recursively)
		for (Object* child : object.Children())
			ForceChangeTransparentFXLayer(*child, newLayer, true);
}

void InitTransform(Object& object, bool keepScale)
{
	object.SetLocalPose(Vec3(0), Quat(1, 0, 0, 0), keepScale ? object.LocalScale() : Vec3(1));
}

Task UpdateRoutineValue(std::function<void(float)> set, float from, float to, float duration)
{
	for (float passed = 0; passed < 1; co_await FixedStep())
	{
		// The share grows before the call, so the first value is already one step on. Without a
		// positive duration there is a single call, at share 1.
		passed = duration > 0 ? passed + World::kFixedStep / duration : 1;
		set(std::trunc(Blend(from, to, passed)));
	}
}

Vec3 GetUIPosFrom3DPos(const Camera& camera, int uiLayer, const Vec3& position)
{
	const Vec3 view = camera.WorldToViewport(position);
	const Camera* screen = Camera::FindForLayer(camera.GetWorld(), uiLayer);
	// Something below the lower edge may still reach into the picture with its head.
	if (!screen || view.z <= 0 || view.y > 1 || view.x < 0 || view.x > 1)
		return { 4000, 4000, 0 };
	const Vec3 place = screen->ViewportToWorld(view);
	return { place.x, place.y, 0 };
}

Vec3 GetUIKitAbsoluteLocalPos(const World& world, const Vec3& position)
{
	const Camera* screen = Camera::FindForLayer(world, static_cast<int>(eLayer::UI));
	const Vec3 place = screen ? screen->Owner().ToLocal(position) : position;
	return { place.x, place.y, 0 };
}
