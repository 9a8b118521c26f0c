/*
 * Poses the battle camera rig and moves the camera that hangs below it. Views and glides write the
 * rig's own pose, while shakes and the sway write the main camera's local pose, so a shake can run
 * during a glide. Glide and Shake each have a task slot of their own, and switching the rig off
 * cancels both.
 */
#include "game/characters/camera/DravixCamera.h"

#include "engine/render/Renderer.h"
#include "engine/scene/Tween.h"
#include "game/characters/BattlePort.h"
#include "game/core/AppMgr.h"
#include "game/state/GameInfo.h"

using enum eDravixViewType;

static constexpr float kSwaySeconds = 3;

void DravixCamera::OnCreated()
{
	if (const Object* tagged = GetWorld().FindTagged("UICamera"))
		UICamera = tagged->Find<Camera>();
	for (auto [anchor, name] : { std::pair{ &topView, "TopView" }, std::pair{ &actionView, "ActionView" } })
		if (!*anchor)
		{
			*anchor = GetWorld().Create(name);
			(*anchor)->SetLocalPose(Owner().Position(), Owner().Rotation(), Vec3(1));
		}
}

void DravixCamera::OnDeactivated()
{
	_move.Cancel();
	if (_shake.IsRunning())
		StopShake();
}

// Views -----------------------------------------------------------------------------------------------------------------

void DravixCamera::StandOn(const Object& anchor) const
{
	Owner().SetPosition(anchor.Position());
	Owner().SetRotation(anchor.Rotation());
}

void DravixCamera::FollowBone() const
{
	if (!_followBone)
		return;
	actionView->SetPosition(_followBone->Position());
	actionView->SetRotation(_followBone->Rotation() * AxisAngle(kUp, 180));
}

void DravixCamera::OnLateFrame()
{
	if (_move.IsRunning() || _viewChange || _isSkillPath)
		return;
	// Every view but ActionView, NONE included, is shown as the top view. That one gets its field
	// of view anew each frame; the action view keeps the one last set.
	if (GetViewType() != ActionView)
	{
		TweenMove(TopView);
		return;
	}
	// The anchor must be moved first, or the rig would trail the bone by a frame.
	FollowBone();
	StandOn(*actionView);
}

eDravixViewType DravixCamera::SetReserveViewType()
{
	// From ActionView with nothing reserved, the first call reserves TopView; a second one finds
	// it reserved and goes back to NONE.
	const eDravixViewType other = ViewType == ActionView ? TopView : ActionView;
	return ReserveViewType = other == ReserveViewType ? NONE : other;
}

void DravixCamera::SetSkillPathViewType(eDravixViewType view)
{
	if (view != NONE)
		TweenMove(view);
}

void DravixCamera::TweenMove(eDravixViewType view)
{
	StandOn(view == ActionView ? *actionView : *topView);
	_viewChange = false;
	if (const BattlePort* battle = BattlePort::Find())
	{
		const AppMgr* app = AppMgr::Find();
		// A ratio below 1 counts as 1, so the action view is only ever widened: 40 degrees stay 40
		// at 0.8 and become 48 at 1.2.
		const float ratio = app != nullptr ? std::max(app->FieldOfViewRatio, 1.0f) : 1;
		SetCameraFOV(view == ActionView ? battle->ActionFOV() * ratio : battle->RoundFOV());
	}
}

TaskHandle DravixCamera::TweenMoveCr(Object& target, float duration) { return _move.Start(Glide(target, duration)); }

Task DravixCamera::Glide(Ref<Object> target, float duration) const
{
	const Vec3 position = Owner().Position();
	const Quat rotation = Owner().Rotation();
	// The target's pose is read anew each frame, so a moving target is still met, and it is tested
	// because it can go during a wait. A duration of 0 skips the loop and its division.
	for (float time = 0; time < duration && target; time += GetWorld().FrameTime())
	{
		Owner().SetPosition(Blend(position, target->Position(), time / duration));
		Owner().SetRotation(BlendNormalized(rotation, target->Rotation(), time / duration));
		co_await NextFrame();
	}
	// The last blend falls short of 1, so the exact pose is set here.
	if (target)
		StandOn(*target);
}

void DravixCamera::SetAllRootPosition(const Vec3& position) const
{
	SetTopViewPosition(position);
	SetActionViewPosition(position);
}

void DravixCamera::SetAllRootRotation(const Quat& rotation) const
{
	SetTopViewRotation(rotation);
	SetActionViewRotation(rotation);
}

void DravixCamera::SetFollowBone(Object* bone)
{
	_followBone = bone;
	FollowBone();
}

// Sway and shakes -------------------------------------------------------------------------------------------------------

void DravixCamera::SetCameraTween(bool enable) const
{
	Object& eye = kMainCamera->Owner();
	if (const TweenRotation* running = eye.Find<TweenRotation>(); enable && running != nullptr && running->IsPlaying())
		return;
	TweenRotation& sway = eye.GetOrAdd<TweenRotation>();
	if (!enable || GetWorld().Get<Renderer>().IsSoftware()) // which draws the scenery finer while the camera rests
	{
		sway.SetEnabled(false);
		eye.SetLocalRotation(Quat());
		return;
	}
	const BattleConfig& config = GameInfo::Instance().BattleConfig;
	sway.style = eTweenStyle::PingPong;
	sway.from = { config.CAM_TWEEN_X_ROT_FACTOR_FROM, 0, 0 };
	sway.to = { config.CAM_TWEEN_X_ROT_FACTOR_TO, 0, 0 };
	sway.duration = kSwaySeconds;
	sway.Restart();
}

Vec3 DravixCamera::AxisOf(eCameraShakeType type) const
{
	// In the rig's space, as the offset is: the shake is along the screen's axes wherever the rig looks.
	return type == eCameraShakeType::Axis_X ? kRight
		: type == eCameraShakeType::Axis_Y  ? kUp
		: type == eCameraShakeType::Axis_Z  ? kForward
											: Vec3(0);
}

void DravixCamera::PlayCamShake(eCameraShakeType type, float duration, float amount)
{
	StopShake();
	_shake.Start(Shake(duration, [this, type, amount, axis = AxisOf(type)](float) {
		return (type == eCameraShakeType::Default ? Vec3(_random.InUnitCircle(), 0) : axis * _random.Float(-1, 1)) * amount;
	}));
}

void DravixCamera::PlayCamShakeCurve(eCameraShakeType type, float duration, Curve curve)
{
	StopShake();
	// A type without an axis, such as Default, would multiply the curve by zero, so it shakes
	// sideways instead.
	const Vec3 axis = AxisOf(type) != Vec3(0) ? AxisOf(type) : kRight;
	_shake.Start(Shake(duration,
		[axis, duration, curve = std::move(curve)](float time) { return axis * curve.At(duration > 0 ? time / duration : 0); }));
}

Task DravixCamera::Shake(float duration, std::function<Vec3(float)> offset)
{
	// The end is included: a duration of 0.5 with frames of 0.25 gives offsets at 0, 0.25 and 0.5,
	// and a duration of 0 still gives one.
	for (float time = 0; time <= duration;)
	{
		kMainCamera->Owner().SetLocalPosition(offset(time));
		time += GetWorld().FrameTime();
		co_await NextFrame();
	}
	StopShake();
}

void DravixCamera::StopShake()
{
	kMainCamera->Owner().SetLocalPose(Vec3(0), Quat(), Vec3(1));
	// Last, because Shake ends by calling this method, so the task cancelled here can be the one
	// that is running.
	_shake.Cancel();
}
