/// What the character stage and the weapon stage share.
#pragma once

#include "engine/device/Input.h"
#include "game/screens/FUnit.h"

/// A light layer of their own keeps the scene's sun off the stages, and their light off the scene.
inline constexpr int kStageLightLayer = 2;
inline constexpr int kRenderTargetLightLayer = 3;

/// Base of the widget units that mark where a stage stands in a screen. Put it on a <touch>, whose size is the area that
/// takes drags; on a plain object the stage only shows.
class StageController : public FUnit
{
public:
	FIELDS(StageController, Depth)

	int Depth = 0; // widget depth of the model's first renderer; leave about 20 free above it

	void SetColliderEnable(bool enable) const;
	/// The topmost widget at that pixel is its own, and input is not blocked.
	bool IsHit(const Vec2& pixel) const;

protected:
	/// The pivot that the template names, or else a new child.
	Object& PivotOr(Ref<Object>& pivot, const char* name) const;
};

/// The addresses that a stage has caused to load. Above 20, the 5 oldest are released.
class LoadedPaths
{
public:
	/// Ask before the load, with an address without ending: neither its full nor its reduced template is loaded.
	static bool IsNew(const std::string& path);
	void Add(const std::string& address);
	void ReleaseAll() { Release(_addresses.size()); }
	/// At a scene change, which releases them anyway.
	void Forget();

private:
	void Release(std::size_t count);

	std::vector<std::string> _addresses; // the oldest first
};

/// Fingers and the left mouse button; none while the window lacks the focus.
std::vector<Touch> StageTouches(World& world);
