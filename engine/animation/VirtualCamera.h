#pragma once

#include "engine/animation/Animation.h"

/// A place and a lens that the main camera can take. It draws nothing itself, so a scene may hold as many as it likes.
class VirtualCamera : public Component
{
public:
	FIELDS(VirtualCamera, fieldOfView, nearClip, farClip, priority, keepsWidth)

	float fieldOfView = 60;
	float nearClip = 0.1f;
	float farClip = 1000;
	int priority = 10;       // the highest active one counts; among equals the last activated
	bool keepsWidth = false; // on a screen between 4:3 and 16:9 it shows as much from left to right as at 16:9

protected:
	void OnActivated() override;
	void OnDeactivated() override;
};

/// Sits on the main camera and blends it to the virtual camera of the highest priority. Without one the camera stays in other
/// hands.
class CameraBrain : public Mover
{
public:
	FIELDS(CameraBrain, blendTime, ignoresTimeScale)

	CameraBrain() : Mover(eMoveStage::Cameras) {}

	/// Seconds from one virtual camera to the next; 0 cuts.
	float blendTime = 0;

	/// A timeline's choice for this frame, which comes before all priorities. With a share the second one is blended in.
	void Choose(VirtualCamera* camera, VirtualCamera* next = nullptr, float share = 0);
	VirtualCamera* Current() const { return _current.Get(); }

protected:
	void Move(float seconds) override;
	void OnActivated() override;
	void OnDeactivated() override;

private:
	friend class VirtualCameras;

	struct View
	{
		Vec3 position{ 0 };
		Quat rotation;
		float fieldOfView = 60;
		float nearClip = 0.1f;
		float farClip = 1000;
	};
	static View ViewOf(const VirtualCamera& camera, float aspect);
	static View Blend(const View& from, const View& to, float share);
	/// Takes the view; a second time before drawing, since screens may still have changed a lens.
	void Follow();

	Ref<VirtualCamera> _chosen;
	Ref<VirtualCamera> _next;
	float _share = 0;
	bool _isChosen = false;
	Ref<VirtualCamera> _current;
	View _left;         // where the blend began
	float _blended = 0; // seconds
	bool _hasView = false;
};
