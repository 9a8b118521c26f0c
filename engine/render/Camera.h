#pragma once

#include "engine/render/Bounds.h"
#include "engine/render/Texture.h"
#include "engine/scene/Object.h"

#include <functional>
#include <vector>

enum class eClearMode
{
	Sky,
	Color,
	Depth, // draws over what is there, in front of all of it
	Nothing,
};
ENUM_NAMES(eClearMode, Sky, Color, Depth, Nothing)

/// A ray into the world, for raycasts.
struct ViewRay
{
	Vec3 origin{ 0 };
	Vec3 direction{ 0, 0, 1 };
};

/// Looks along its object's forward axis and draws what it sees: on the screen, or into a texture. Overlay cameras do
/// nothing by themselves; they draw on top of the camera in whose stack they stand.
class Camera : public Component
{
public:
	FIELDS(Camera, fieldOfView, isOrthographic, orthographicSize, nearClip, farClip, cullingMask, clearMode, background, order,
		isOverlay, hasPostEffects, effectLayers, viewport, firstQueue, lastQueue, fixedAspect)

	/// The active one whose object has the tag "MainCamera"; null when there is none.
	static Camera* FindMain(const World& world);
	/// The active one that comes last among those that draw a layer.
	static Camera* FindForLayer(const World& world, int layer);

	float fieldOfView = 60; // from bottom to top, in degrees
	bool isOrthographic = false;
	float orthographicSize = 5; // half the height that it sees, in units
	float nearClip = 0.1f;
	float farClip = 1000;
	LayerMask cullingMask = kAllLayers; // what it draws
	eClearMode clearMode = eClearMode::Sky;
	Color background{ 0, 0, 0, 1 };
	int order = 0; // low before high
	bool isOverlay = false;
	bool hasPostEffects = false;
	LayerMask effectLayers = kAllLayers; // PostEffects on other layers leave its picture alone
	Vec4 viewport{ 0, 0, 1, 1 };         // left, bottom, width and height as shares of the screen
	int firstQueue = 0;                  // draws only materials of these render queues
	int lastQueue = 100000;
	float fixedAspect = 0; // width by height; 0: that of the picture

	bool Draws(int layer) const { return (cullingMask >> layer & 1) != 0; }

	const RenderTargetPtr& Target() const { return _target; }
	void SetTarget(RenderTargetPtr target);

	// Drawn on top of this one, in this order. What was destroyed drops out by itself.

	std::vector<Camera*> Stack() const;
	void AddToStack(Camera& overlay);
	bool HasInStack(const Camera& overlay) const;

	// Where things are. Viewport: (0, 0) bottom left to (1, 1) top right. Screen: pixels, likewise upwards.
	// z is the distance along the view direction, negative behind the camera.

	float Aspect() const;
	Vec3 WorldToViewport(const Vec3& point) const;
	Vec3 ViewportToWorld(const Vec3& point) const;
	Vec3 WorldToScreen(const Vec3& point) const;
	Vec3 ScreenToWorld(const Vec3& point) const;
	Vec3 ScreenToViewport(const Vec3& point) const;
	ViewRay RayThroughScreen(const Vec2& pixel) const;
	ViewRay RayThroughViewport(const Vec2& point) const;
	bool Sees(const Bounds& bounds) const;

	/// From world to view space, where +z lies ahead.
	Mat4 ViewMatrix() const;
	/// From view to clip space, with z from -1 to 1.
	Mat4 ProjectionMatrix() const;
	/// Size of its render target in pixels.
	Vec2 PictureSize() const;

protected:
	void OnActivated() override;
	void OnDeactivated() override;

private:
	std::vector<Ref<Camera>> _stack;
	RenderTargetPtr _target;
};
