/*
 * Turns the device's rotation or a hovering pointer into a drift of layers or camera, and eases it
 * back to the origin. Each frame, OnFrame takes a filtered rate from ReadRate and moves the
 * camera, if SetEnable found one, or else the layers; either way GyroReturn decides between
 * drifting and returning. The origin is taken once, so the first SetEnable(true) must come while
 * the scene is in its rest pose.
 */
#include "game/ui/lobby/scenery/GyroController.h"

#include "engine/device/Input.h"
#include "engine/render/Renderer.h"
#include "game/ui/lobby/LobbyUIManager.h"

static constexpr float kDeadZone = 0.04f; // radians a second
static constexpr float kSmallestPush = 0.01f;
static constexpr float kFilterSmoothness = 6;
static constexpr float kReturnDelay = 0.8f;
static constexpr float kBoundaryGap = 0.03f;  // share of an axis that counts as its edge
static constexpr float kRadiansPerScreen = 1; // the tilt that a mouse stands for when it crosses the screen's height

// The view returns in two cases: nothing has moved for kReturnDelay, or a push against a bound has
// lasted that long and became the lock. A locked return goes on while the tilt continues the same
// way.
bool GyroReturn::IsReadyToReturn(const Vec2& rate, const Vec2& push, float seconds)
{
	constexpr Vec2 kNone{ 0 };
	const bool isMoving = rate != kNone, isPushing = push != kNone;
	// A new push drops the old lock and starts the full wait. A push that merely ends does not:
	// the returning view leaves its bound while the device may still be turning.
	if (std::exchange(_lastPush, push) != push && isPushing)
	{
		_lock = kNone;
		_delay = kReturnDelay;
	}
	if (_lock != kNone)
	{
		// A product is positive while the rate runs towards the locked bound. With _lock (-1, 0),
		// a rate.x of -0.5 gives 0.5 and the lock holds; a rate.x of 0.5 gives -0.5, so the lock
		// ends and a new wait begins.
		if (rate.x * _lock.x <= kSmallestPush && rate.y * _lock.y <= kSmallestPush)
		{
			_lock = kNone;
			_delay = kReturnDelay;
		}
	}
	else if (isMoving && !isPushing)
		_delay = kReturnDelay;
	else if ((_delay = std::max(_delay - seconds, 0.0f)) == 0)
		_lock = push;
	return _lock != kNone || (!isMoving && _delay == 0);
}

void GyroController::SetEnable(bool isEnabled)
{
	_isEnabled = isEnabled;
	if (!isEnabled)
		return ResetPosition();
	Owner().SetActive(true);
	// Later switch-ons stop here and keep the first origin.
	if (std::exchange(_hasOrigin, true))
		return;
	for (Gyro2DTargetData& layer : layers)
		if (layer.target)
			layer.origin = layer.target->LocalPosition();
	if (const LobbyUIManager* lobby = LobbyUIManager::Instance(); lobby && gyroType == eGyroType::CameraRotation)
	{
		_camera = lobby->GetLobbyBGCam().Owner();
		_originPos = _camera->Position();
		_originRot = ToEuler(_camera->Rotation());
	}
}

void GyroController::ResetPosition()
{
	_target = _offset = _filteredRate = Vec2(0);
	_lastPointer.reset();
	// Before the first switch-on the origins are still zero, and restoring them would move
	// everything there.
	if (!_hasOrigin)
		return;
	for (const Gyro2DTargetData& layer : layers)
		if (layer.target)
			layer.target->SetLocalPosition(layer.origin);
	if (_camera)
	{
		_camera->SetPosition(_originPos);
		_camera->SetRotation(FromEuler(_originRot));
	}
}

void GyroController::OnFrame()
{
	const float seconds = GetWorld().FrameTime();
	// ReadRate divides by the frame time, so a frame of zero length must not reach it.
	if (!_isEnabled || seconds <= 0)
		return;
	const Vec2 rate = ReadRate(seconds);
	if (_camera)
		MoveCamera(rate, seconds);
	else if (!layers.empty() && layers.front().target)
		MoveLayers({ -rate.x, rate.y }, seconds);
}

Vec2 GyroController::ReadRate(float seconds)
{
	const Input& input = GetWorld().Get<Input>();
	Vec2 rate{ input.Rotation().y, input.Rotation().x };
	// A finger jumps from tap to tap, and a drag means something else: only hovering counts.
	const bool isHovering = !input.IsPointerDown() && !input.PointerWentUp();
	// The pointer is stored even while pressed, so the first hover after a tap does not count the
	// jump. Moving 54 pixels in 1/60 second on a screen 1080 high adds 54 / 1080 * 60 = 3 radians
	// a second.
	if (const auto last = std::exchange(_lastPointer, input.PointerPosition()); last && isHovering)
		rate += (input.PointerPosition() - *last) * (kRadiansPerScreen / GetWorld().Get<Renderer>().ScreenSize().y / seconds);
	for (const int axis : { 0, 1 })
		if (std::abs(rate[axis]) < kDeadZone)
			rate[axis] = 0;
	_filteredRate = Blend(_filteredRate, rate, seconds * kFilterSmoothness);
	// Blending only approaches zero, but GyroReturn compares with exactly zero to tell that the
	// device is still.
	if (glm::length(_filteredRate) < kSmallestPush)
		_filteredRate = Vec2(0);
	return _filteredRate;
}

Vec2 GyroController::Clamped(const Vec2& value) const
{
	// The two bounds of an axis may be given in either order.
	const Vec2 first{ maxHorizontalPos.x, maxVerticalPos.x }, second{ maxHorizontalPos.y, maxVerticalPos.y };
	return glm::clamp(value, glm::min(first, second), glm::max(first, second));
}

Vec2 GyroController::PushAt(const Vec2& value, const Vec2& rate) const
{
	Vec2 push{ 0 };
	for (const int axis : { 0, 1 })
	{
		const Vec2& bounds = axis == 0 ? maxHorizontalPos : maxVerticalPos;
		const auto [low, high] = std::minmax(bounds.x, bounds.y);
		// Bounds of -10 and 10 give a margin of 0.6, so moving on at 9.4 or beyond already counts
		// as a push.
		const float margin = (high - low) * kBoundaryGap;
		if (rate[axis] > kSmallestPush && value[axis] >= high - margin)
			push[axis] = 1;
		else if (rate[axis] < -kSmallestPush && value[axis] <= low + margin)
			push[axis] = -1;
	}
	return push;
}

void GyroController::MoveLayers(const Vec2& rate, float seconds)
{
	Object& main = *layers.front().target;
	const Vec2 position(main.LocalPosition());
	const bool isReturning = _return.IsReadyToReturn(rate, PushAt(position, rate), seconds);
	// The two differ only on an axis that overruns its bound. The mask in `step` is 0 there and 1
	// on the other axis, so layers can still slide along an edge.
	const Vec2 wanted = position + layers.front().movementSpeed * rate * seconds, allowed = Clamped(wanted);
	// At a bound the other layers stay where they are.
	const Vec2 step = rate * seconds * Vec2(glm::equal(wanted, allowed));
	for (const Gyro2DTargetData& layer : layers)
		if (layer.target)
		{
			const Vec3& at = layer.target->LocalPosition();
			layer.target->SetLocalPosition(
				isReturning ? Blend(at, layer.origin, seconds * layer.returnSpeed) : at + Vec3(layer.movementSpeed * step, 0));
		}
	// With `step` at 0 the loop leaves the first layer short of its bound; this puts it exactly
	// there and keeps its depth.
	if (!isReturning)
		main.SetLocalPosition(Vec3(allowed, main.LocalPosition().z));
}

void GyroController::MoveCamera(const Vec2& rate, float seconds)
{
	const bool isReturning = _return.IsReadyToReturn(rate, PushAt(_target, rate), seconds);
	// The target jumps to zero on a return; the smooth way back comes from blending _offset
	// towards it.
	_target = isReturning ? Vec2(0) : Clamped(_target + cameraSpeed * rate * seconds);
	for (const int axis : { 0, 1 })
		_offset[axis] = Blend(_offset[axis], _target[axis], seconds * (isReturning ? cameraReturnSpeed[axis] : baseCameraSpeed));
	// Each axis either turns or slides: an offset of (2, 3) with only horizontalRotEnable gives a
	// turn of (2, 0) and a slide of (0, 3). Horizontal turning is an angle about y, hence the swap
	// below.
	const Vec2 turn = _offset * Vec2(horizontalRotEnable, verticalRotEnable);
	_camera->SetRotation(FromEuler(_originRot + Vec3(turn.y, turn.x, 0)));
	_camera->SetPosition(_originPos + Vec3(_offset - turn, 0));
}
