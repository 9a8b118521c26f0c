/*
 * Converts points between the world, the viewport (0 to 1 across the camera's picture) and the
 * screen in pixels, and tests which boxes are in view. Active cameras enter themselves in the
 * renderer's list, which the two static searches go through. The matrices are worked out anew at
 * each call, so a change to the owner or the fields counts at once. The view looks along positive
 * z.
 */
#include "engine/render/Camera.h"

#include "engine/render/Renderer.h"

#include <glm/gtc/matrix_inverse.hpp>

#include <algorithm>
#include <cmath>

// A taller window shows as much from left to right as one of this shape, and more above and below.
static constexpr float kTallestAspect = 4 / 3.0f;

void Camera::SetTarget(RenderTargetPtr target) { _target = std::move(target); }

Camera* Camera::FindMain(const World& world)
{
	for (Camera* camera : const_cast<World&>(world).Get<Renderer>().Cameras())
		if (camera->Owner().Tag() == "MainCamera")
			return camera;
	return nullptr;
}

Camera* Camera::FindForLayer(const World& world, int layer)
{
	Camera* found = nullptr;
	// On equal order the later camera in the list wins: of orders 0, 5 and 5 it is the third.
	for (Camera* camera : const_cast<World&>(world).Get<Renderer>().Cameras())
		if (camera->Draws(layer) && (found == nullptr || camera->order >= found->order))
			found = camera;
	return found;
}

void Camera::OnActivated() { GetWorld().Get<Renderer>()._cameras.push_back(this); }

// Undoes OnActivated; the list holds plain pointers and must not keep a camera that is no longer
// active.
void Camera::OnDeactivated() { std::erase(GetWorld().Get<Renderer>()._cameras, this); }

std::vector<Camera*> Camera::Stack() const
{
	std::vector<Camera*> stack;
	// Overlays that are gone are skipped here; AddToStack removes their entries.
	for (const Ref<Camera>& overlay : _stack)
		if (overlay)
			stack.push_back(overlay.Get());
	return stack;
}

void Camera::AddToStack(Camera& overlay)
{
	std::erase_if(_stack, [](const Ref<Camera>& entry) { return !entry; });
	if (!HasInStack(overlay) && &overlay != this)
		_stack.emplace_back(overlay);
}

bool Camera::HasInStack(const Camera& overlay) const
{
	return std::any_of(_stack.begin(), _stack.end(), [&](const Ref<Camera>& entry) { return entry == &overlay; });
}

Vec2 Camera::PictureSize() const { return _target != nullptr ? _target->Size() : GetWorld().Get<Renderer>().ScreenSize(); }

float Camera::Aspect() const
{
	if (fixedAspect > 0)
		return fixedAspect;
	const Vec2 size = PictureSize();
	// The viewport's z and w are shares of the picture: half the width of 1920 by 1080 gives 960 /
	// 1080, or 0.89. The lower limits prevent a division by zero there.
	return size.x * std::max(viewport.z, 0.001f) / (size.y * std::max(viewport.w, 0.001f));
}

Mat4 Camera::ViewMatrix() const
{
	// Scale would bend the picture, and parents of cameras do have one: the 2D kit's root, for example.
	const Mat4 turn = glm::mat4_cast(glm::inverse(Owner().Rotation()));
	Mat4 move(1);
	move[3] = Vec4(-Owner().Position(), 1);
	return turn * move;
}

Mat4 Camera::ProjectionMatrix() const
{
	const float aspect = Aspect();
	const float depth = std::max(farClip - nearClip, 0.001f);
	Mat4 projection(0);
	if (isOrthographic)
	{
		const float half = std::max(orthographicSize, 0.0001f);
		projection[0][0] = 1 / (half * aspect);
		projection[1][1] = 1 / half;
		// Maps nearClip to -1 and farClip to 1, the depth range of OpenGL.
		projection[2][2] = 2 / depth;
		projection[3][2] = -(farClip + nearClip) / depth;
		projection[3][3] = 1;
		return projection;
	}
	// At an aspect of 0.75 this is 0.5625, and 0.5625 / 0.75 equals the 0.75 that a 4:3 window
	// gets, so the width shown stays the same.
	const float narrowing = _target == nullptr && fixedAspect <= 0 ? std::min(aspect / kTallestAspect, 1.0f) : 1;
	const float height = narrowing / std::tan(ToRadians(std::clamp(fieldOfView, 0.1f, 179.0f)) / 2);
	projection[0][0] = height / aspect;
	projection[1][1] = height;
	projection[2][2] = (farClip + nearClip) / depth;
	// Puts the distance into w, so the later division makes far things small.
	projection[2][3] = 1;
	projection[3][2] = -2 * farClip * nearClip / depth;
	return projection;
}

Vec3 Camera::WorldToViewport(const Vec3& point) const
{
	const Vec4 seen = ViewMatrix() * Vec4(point, 1);
	const Vec4 clip = ProjectionMatrix() * seen;
	// Points in the camera's plane have no projection; a tiny distance keeps the numbers finite.
	const float w = std::abs(clip.w) < 1e-6f ? 1e-6f : clip.w;
	// The third value is the distance in front of the camera, not a depth from 0 to 1;
	// ViewportToWorld expects the same.
	return { clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, seen.z };
}

Vec3 Camera::ViewportToWorld(const Vec3& point) const
{
	const Mat4 projection = ProjectionMatrix();
	// In perspective the offset from the middle grows with distance; without it, distance does not
	// matter.
	const float reach = isOrthographic ? 1 : point.z;
	const Vec4 seen((point.x * 2 - 1) * reach / projection[0][0], (point.y * 2 - 1) * reach / projection[1][1], point.z, 1);
	return Owner().Position() + Owner().Rotation() * Vec3(seen);
}

Vec3 Camera::WorldToScreen(const Vec3& point) const
{
	const Vec3 place = WorldToViewport(point);
	const Vec2 size = PictureSize();
	// With a viewport starting at 0.5 and 0.5 wide, its middle lies at 0.75 of the picture: pixel
	// 1440 of 1920.
	return { (viewport.x + place.x * viewport.z) * size.x, (viewport.y + place.y * viewport.w) * size.y, place.z };
}

Vec3 Camera::ScreenToViewport(const Vec3& point) const
{
	const Vec2 size = PictureSize();
	return { (point.x / size.x - viewport.x) / viewport.z, (point.y / size.y - viewport.y) / viewport.w, point.z };
}

Vec3 Camera::ScreenToWorld(const Vec3& point) const { return ViewportToWorld(ScreenToViewport(point)); }

ViewRay Camera::RayThroughScreen(const Vec2& pixel) const
{
	return RayThroughViewport(Vec2(ScreenToViewport({ pixel.x, pixel.y, 0 })));
}

ViewRay Camera::RayThroughViewport(const Vec2& point) const
{
	const Vec3 start = ViewportToWorld({ point.x, point.y, nearClip });
	if (isOrthographic)
		return { start, Owner().Forward() };
	// A second point one unit deeper gives the direction. Orthographic rays are all parallel,
	// hence the shortcut above.
	return { start, Normalized(ViewportToWorld({ point.x, point.y, nearClip + 1 }) - start) };
}

bool Camera::Sees(const Bounds& bounds) const
{
	if (bounds.IsEmpty())
		return false;
	const Mat4 clip = ProjectionMatrix() * ViewMatrix();
	const Vec3 center = bounds.Center();
	const Vec3 half = bounds.Size() * 0.5f;
	for (int side = 0; side < 6; ++side)
	{
		const int axis = side / 2;
		const float sign = side % 2 == 0 ? 1.0f : -1.0f;
		// The fourth row of the matrix plus or minus another gives one side of the view volume.
		// Only the sign is tested, so the plane needs no normalizing.
		const Vec4 plane(clip[0][3] + sign * clip[0][axis], clip[1][3] + sign * clip[1][axis], clip[2][3] + sign * clip[2][axis],
			clip[3][3] + sign * clip[3][axis]);
		// Adds the box's reach towards the plane, so it fails only if wholly outside that side. A
		// box near a corner may pass unseen.
		if (glm::dot(Vec3(plane), center) + plane.w + glm::dot(glm::abs(Vec3(plane)), half) < 0)
			return false;
	}
	return true;
}
