/// The battle's camera rig. Every frame it stands on the anchor of the current view, unless a skill path, a view change or
/// a timed move has taken over. The main camera is its child, whose local pose is free for shakes and the sway.
#pragma once

#include "engine/core/Curve.h"
#include "engine/core/Random.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "schema/AnimationEnums.h"

class DravixCamera : public Component
{
public:
	FIELDS(DravixCamera, topView, actionView, kMainCamera, kWinLight, kBuffLight)

	// The two anchors must not hang below the rig, which follows them; missing ones are made beside it.
	Ref<Object> topView;
	Ref<Object> actionView;
	Camera* kMainCamera = nullptr;
	Optional<Light> kWinLight;
	Optional<Light> kBuffLight;
	Ref<Camera> UICamera; // found by its tag

	// Views

	eDravixViewType ViewType = eDravixViewType::ActionView;  // the player's choice
	eDravixViewType ReserveViewType = eDravixViewType::NONE; // for the next turn
	eDravixViewType TempViewType = eDravixViewType::NONE;    // the battle's override

	/// The effective view.
	eDravixViewType GetViewType() const { return TempViewType != eDravixViewType::NONE ? TempViewType : ViewType; }
	void SetViewType(eDravixViewType view) { ViewType = view; }
	/// Reserves the other view, or takes the reservation back; gives the new reservation.
	eDravixViewType SetReserveViewType();
	/// Applies the reservation.
	void ResetReserveViewType() { ViewType = std::exchange(ReserveViewType, eDravixViewType::NONE); }
	void SetViewChange(bool changing) { _viewChange = changing; }
	void SetSkillPath(bool driving) { _isSkillPath = driving; }
	/// Cuts to the view's anchor and field of view, and ends a view change. NONE does nothing.
	void SetSkillPathViewType(eDravixViewType view);
	void TweenMove(eDravixViewType view);
	/// Glides to the target's pose.
	TaskHandle TweenMoveCr(Object& target, float duration);
	void SetCameraFOV(float degrees) const { kMainCamera->fieldOfView = degrees; }

	// Anchors, in the world

	void SetTopViewPosition(const Vec3& position) const { topView->SetPosition(position); }
	void SetTopViewRotation(const Quat& rotation) const { topView->SetRotation(rotation); }
	void SetActionViewPosition(const Vec3& position) const { actionView->SetPosition(position); }
	void SetActionViewRotation(const Quat& rotation) const { actionView->SetRotation(rotation); }
	void SetActionViewLookAt(const Vec3& point) const { actionView->LookAt(point); }
	void SetAllRootPosition(const Vec3& position) const;
	void SetAllRootRotation(const Quat& rotation) const;
	/// The action view rides on the bone, looking backwards along it. Null leaves the anchor where it is.
	void SetFollowBone(Object* bone);

	// The main camera's own motion

	/// The slow nod of the action view, on a graphics card.
	void SetCameraTween(bool enable) const;
	void PlayCamShake(eCameraShakeType type, float duration, float amount);
	/// The curve runs from 0 to 1 over the duration.
	void PlayCamShakeCurve(eCameraShakeType type, float duration, Curve curve);
	void StopShake();

protected:
	void OnCreated() override;
	void OnLateFrame() override;
	void OnDeactivated() override;

private:
	void StandOn(const Object& anchor) const;
	void FollowBone() const;
	Vec3 AxisOf(eCameraShakeType type) const;
	Task Shake(float duration, std::function<Vec3(float time)> offset);
	Task Glide(Ref<Object> target, float duration) const;

	Ref<Object> _followBone;
	bool _isSkillPath = false;
	bool _viewChange = false;
	Random _random = Random::FromDevice(); // never the battle's: a shake must not change an outcome
	TaskSlot _shake;
	TaskSlot _move;
};
