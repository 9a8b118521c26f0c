/// What screens and scenes do with objects again and again: moving them between layers, setting them back, and finding
/// places on the screen for what stands in the world.
#pragma once

#include "engine/render/Camera.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Object.h"
#include "engine/task/Task.h"

#include <functional>
#include <string_view>

// Layers -------------------------------------------------------------------------------------------------------------

/// With a layer to skip, whatever stands on that one or on the layer of transparent effects stays there; its children are
/// moved all the same.
void SetLayer(Object& object, int layer, bool recursively, int skipLayer = -1);
/// Moves only what stands on the layer of transparent effects.
void ForceChangeTransparentFXLayer(Object& object, int newLayer, bool recursively);
/// By name or number, with all that is below.
inline void ChangeLayersRecursively(Object& object, std::string_view layer) { ChangeLayer(object, ParseLayer(layer)); }
inline void ChangeLayersRecursively(Object& object, int layer) { ChangeLayer(object, layer); }

// Objects ------------------------------------------------------------------------------------------------------------

/// Back to the parent's own place; the scale stays if wanted.
void InitTransform(Object& object, bool keepScale = false);

/// The first component of the class on an object of that name, here or anywhere below; inactive ones count.
template <class T>
T* GetComponentInChildrenByName(const Object& parent, std::string_view name)
{
	for (T* component : parent.FindAllInTree<T>(true))
		if (component->Owner().Name() == name)
			return component;
	return nullptr;
}

/// Calls `set` with whole numbers on their way from one value to another, once every fixed step, and ends exactly on the
/// whole part of the last one. For counters that run up.
Task UpdateRoutineValue(std::function<void(float)> set, float from, float to, float duration);

// Places -------------------------------------------------------------------------------------------------------------

/// Where the camera of a layer of the 2D screens has to draw something that stands in the world. What the player does not
/// see gets a place far outside the screen.
Vec3 GetUIPosFrom3DPos(const Camera& camera, int uiLayer, const Vec3& position);
/// The point of the world under a pixel, so far before the camera.
inline Vec3 Get3DPos(const Camera& camera, const Vec2& pixel, float distance)
{
	return camera.ScreenToWorld({ pixel.x, pixel.y, distance });
}
/// A place of the 2D screens as seen from the camera that draws them.
Vec3 GetUIKitAbsoluteLocalPos(const World& world, const Vec3& position);
