/*
 * Sets the real camera in each frame from one virtual camera or a mix of two views. Active virtual
 * cameras and brains enter themselves in a service of their world; Move picks the camera, by a
 * timeline's choice or else by priority, and Follow writes place and lens. Follow runs once more
 * in the layout phase from what Move left behind, so it must not advance any time itself.
 */
#include "engine/animation/VirtualCamera.h"

#include "engine/render/Camera.h"

#include <algorithm>

/// All active virtual cameras of a world, and the brains that choose among them.
class VirtualCameras : public Service
{
public:
	explicit VirtualCameras(World& world) { world.Enter(ePhase::Layout, *this); }

	void Run(ePhase /*phase*/) override
	{
		for (std::size_t i = 0; i < brains.size(); ++i)
			brains[i]->Follow();
	}

	VirtualCamera* Highest() const
	{
		// Stays null when no virtual camera is active.
		VirtualCamera* highest = nullptr;
		for (VirtualCamera* camera : cameras)
			if (highest == nullptr || camera->priority >= highest->priority)
				highest = camera;
		return highest;
	}

	std::vector<VirtualCamera*> cameras; // in the order of their activation
	std::vector<CameraBrain*> brains;
};

void VirtualCamera::OnActivated() { GetWorld().Get<VirtualCameras>().cameras.push_back(this); }

void VirtualCamera::OnDeactivated() { std::erase(GetWorld().Get<VirtualCameras>().cameras, this); }

void CameraBrain::OnActivated()
{
	Mover::OnActivated();
	// The first view after an activation is cut to, not blended.
	_hasView = false;
	GetWorld().Get<VirtualCameras>().brains.push_back(this);
}

void CameraBrain::OnDeactivated()
{
	Mover::OnDeactivated();
	std::erase(GetWorld().Get<VirtualCameras>().brains, this);
}

CameraBrain::View CameraBrain::ViewOf(const VirtualCamera& camera, float aspect)
{
	constexpr float kWide = 16.0f / 9, kNarrow = 4.0f / 3; // from there on any camera keeps its width
	const Object& place = camera.Owner();
	// The tangent of half the angle grows in step with the picture, not the angle itself. At 4:3
	// `wider` is 1.33, and 60 degrees become about 75.
	const float wider = camera.keepsWidth ? kWide / std::clamp(aspect, kNarrow, kWide) : 1;
	const float fieldOfView =
		wider > 1 ? 2 * ToDegrees(std::atan(std::tan(ToRadians(camera.fieldOfView) / 2) * wider)) : camera.fieldOfView;
	return { place.Position(), place.Rotation(), fieldOfView, camera.nearClip, camera.farClip };
}

CameraBrain::View CameraBrain::Blend(const View& from, const View& to, float share)
{
	return { ::Blend(from.position, to.position, share), BlendSpherical(from.rotation, to.rotation, share),
		::Blend(from.fieldOfView, to.fieldOfView, share), ::Blend(from.nearClip, to.nearClip, share),
		::Blend(from.farClip, to.farClip, share) };
}

void CameraBrain::Choose(VirtualCamera* camera, VirtualCamera* next, float share)
{
	_chosen = camera;
	_next = next;
	_share = share;
	_isChosen = true;
}

void CameraBrain::Move(float seconds)
{
	// A choice lasts for one Move; a timeline has to repeat it in each frame.
	const bool isChosen = std::exchange(_isChosen, false);
	if (!isChosen)
	{
		_chosen = nullptr;
		_next = nullptr;
	}
	VirtualCamera* camera = isChosen ? _chosen.Get() : GetWorld().Get<VirtualCameras>().Highest();
	_blended += seconds;
	if (_current != camera)
	{
		const Camera* own = Owner().Find<Camera>();
		// A timeline says itself how its cameras follow each other.
		const bool blends = blendTime > 0 && !isChosen && _hasView && own != nullptr;
		// Taken from the camera as it stands, even amid another blend, so that a change of mind
		// does not jump.
		if (blends)
			_left = { Owner().Position(), Owner().Rotation(), own->fieldOfView, own->nearClip, own->farClip };
		// A full `_blended` makes Follow skip the blend, which is a cut.
		_blended = blends ? 0 : blendTime;
		_current = camera;
	}
	_hasView = camera != nullptr;
	Follow();
}

void CameraBrain::Follow()
{
	const VirtualCamera* camera = _current.Get();
	Camera* own = Owner().Find<Camera>();
	if (camera == nullptr || own == nullptr)
		return;
	View view = ViewOf(*camera, own->Aspect());
	if (_next)
		view = Blend(view, ViewOf(*_next, own->Aspect()), _share);
	else if (_blended < blendTime)
	{
		// blendTime is above 0 here, as `_blended` is below it. The curve starts and ends gently:
		// 0.25 becomes about 0.16, 0.5 stays.
		const float share = _blended / blendTime;
		view = Blend(_left, view, share * share * (3 - 2 * share));
	}
	Owner().SetPosition(view.position);
	Owner().SetRotation(view.rotation);
	own->fieldOfView = view.fieldOfView;
	own->nearClip = view.nearClip;
	own->farClip = view.farClip;
}
