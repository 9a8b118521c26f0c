/*
 * Moves and turns one unit: authored skill movements, entrances, pushes and facing. PlayMovement
 * chooses a routine by the movement's kind; runs and retreats go through Travel, which times the
 * clips and shifts the unit each frame, while teleports set the position once. These run inside
 * the caller's task. Entrances, pushes and plain moves use the slot _move and turns use _lookAt,
 * where Follow ties a waiting caller to the task in the slot.
 */
#include "game/battle/scene/units/UnitMotion.h"

#include "game/base/Utility.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/state/GameInfo.h"

Task Pause(float seconds)
{
	// Zero and negative lengths return without a wait, so callers can pass the length of an absent
	// clip or a difference unchecked.
	if (seconds > 0)
		co_await Seconds(seconds);
}

Task Glide(Object& object, Vec3 point, float seconds, eEasing easing)
{
	const Vec3 start = object.Position();
	for (float elapsed = 0; elapsed < seconds; elapsed += object.GetWorld().FrameTime())
	{
		object.SetPosition(Ease(easing, start, point, elapsed / seconds));
		co_await NextFrame();
	}
	// Frame times rarely add up to the exact length, so the point itself is set last. For 0
	// seconds this is the whole move.
	object.SetPosition(point);
}

// With an AnimationFrame of 30, 15 frames give 0.5 seconds.
float FramesToSeconds(float frames) { return Division(frames, GameInfo::Instance().BattleConfig.AnimationFrame); }

Task Follow(TaskHandle task)
{
	// The destructor also runs when this coroutine is dropped during the wait, so ending the
	// caller stops the slot's task too. Without it the unit would go on moving with nobody
	// waiting. The reference is good because a parameter outlives the locals in the coroutine's
	// frame.
	struct Leash
	{
		const TaskHandle& task;
		~Leash() { task.Stop(); }
	} leash{ task };
	co_await task;
}

// Measured in the ground plane from the z axis, without regard to height: a point straight ahead
// on +z gives 0, one on +x gives -90.
float GetAngle(const Vec3& start, const Vec3& end) { return -ToDegrees(std::atan2(end.x - start.x, end.z - start.z)); }

void UnitMotion::Stop()
{
	_move.Cancel();
	StopLookAt();
}

// Authored moves --------------------------------------------------------------------------------------------------------

std::vector<const UnitMovement*> UnitMotion::FindMovement() const
{
	std::vector<const UnitMovement*> movements;
	for (const auto& component : _unit.Owner().Components())
		if (const auto* movement = dynamic_cast<const UnitMovement*>(component.get()))
			movements.push_back(movement);
	return movements;
}

const UnitMovement* UnitMotion::FindMovement(eBattleAction action, eMovementType kind) const
{
	const auto first = std::ranges::find_if(_movementList,
		[&](const UnitMovement* movement) { return movement->kActionType == action && movement->kMovementType == kind; });
	return first != _movementList.end() ? *first : nullptr;
}

const UnitMovement* UnitMotion::GetMovement(eBattleAction action, std::span<const eMovementType> kinds)
{
	// Each kind adds at most one candidate, and a kind that is listed twice counts twice in the
	// draw. With no candidate the result is null and no random number is drawn.
	std::vector<const UnitMovement*> found;
	for (const eMovementType kind : kinds)
		if (const UnitMovement* movement = FindMovement(action, kind))
			found.push_back(movement);
	return found.empty() ? nullptr : found[static_cast<size_t>(_random.Range(0, static_cast<int>(found.size())))];
}

float UnitMotion::TravelTime(const UnitMovement& movement, const Vec3& targetPos) const
{
	using enum eMovementType;
	const eMovementType kind = movement.kMovementType;
	// Teleports take no travel time, and a speed of 0 or less ends here before it could be a
	// divisor.
	if (kind == Tel_Target || kind == Tel_Center || kind == Tel_Back || movement.kSpeed <= 0)
		return 0;
	// A distance of 6 at speed 3 takes 2 seconds. Move_Forward uses its authored distance and
	// ignores targetPos.
	return (kind == Move_Forward ? movement.TargetToDistance : glm::distance(_unit.Position(), targetPos)) / movement.kSpeed;
}

Task UnitMotion::PlayMovement(const UnitMovement& movement, Vec3 targetPos, Ref<BattleUnit> mainTarget)
{
	using enum eMovementType;
	switch (movement.kMovementType)
	{
	case Move_Back:
		co_await BackUnit(movement, targetPos);
		break;
	case Tel_Target:
	case Tel_Center:
	case Tel_Back:
		co_await TeleportUnit(movement, targetPos);
		break;
	case Move_Forward:
		// The turn must come before Forward() is read, because the end point lies along the new
		// facing. The targetPos that was passed in is replaced.
		_unit.LookAtOpponents();
		targetPos = _unit.Position() + _unit.Owner().Forward() * movement.TargetToDistance;
		[[fallthrough]];
	case Move_Target:
	case Move_Center:
	case Target_To_Move_Offet:
	case Center_To_Move_Offet:
		co_await RunUnit(movement, targetPos, mainTarget);
		break;
	case NONE:
	case Stop_Fix:
	case Stop_Rot:
	case _MAX_:
		break;
	}
}

float UnitMotion::PlayWithoutEvents(eAnimation aniType) const
{
	return aniType != eAnimation::None ? _unit.PlayAni(aniType, { .ignoreEvent = true }) : 0;
}

float UnitMotion::FrameLength(eAnimation aniType, float frame) const
{
	return _unit.GetAniEvent() != nullptr ? _unit.GetAniEvent()->GetFrameLength(aniType, frame) : 0;
}

Task UnitMotion::Travel(const UnitMovement& movement, Vec3 targetPos)
{
	const Vec3 start = _unit.Position();
	float duration = TravelTime(movement, targetPos);
	float rest = 0;
	if (movement.kIsCutFrame)
	{
		// The clip's own frames set the timing here, not the speed. With take-off at 0.2, landing
		// at 0.7 and a clip of 1 second, the unit waits 0.2, moves for 0.5 and rests for 0.3.
		const float takeOff = FrameLength(movement.kPlayAni, movement.kStartFrame);
		const float landing = FrameLength(movement.kPlayAni, movement.kEndFrame);
		duration = landing - takeOff;
		rest = PlayWithoutEvents(movement.kPlayAni) - landing;
		co_await Pause(takeOff);
	}
	else
	{
		// The start clip plays out on the spot before the travel clip begins with the movement.
		co_await Pause(PlayWithoutEvents(movement.kStartAni));
		PlayWithoutEvents(movement.kPlayAni);
	}
	for (float elapsed = 0; elapsed < duration; elapsed += _unit.GetWorld().FrameTime())
	{
		_unit.SetPosition(movement.PointAt(start, targetPos, elapsed / duration));
		co_await NextFrame();
	}
	_unit.SetPosition(targetPos);
	// Unlike the start and travel clips, the end clip plays with its events. Without one, rest
	// stays 0 and the task ends on arrival.
	if (!movement.kIsCutFrame && movement.kEndAni != eAnimation::None)
		rest = _unit.PlayAni(movement.kEndAni);
	co_await Pause(rest);
	// Sets the end point again, so that a shift during the rest does not last.
	_unit.SetPosition(targetPos);
}

Task UnitMotion::RunUnit(const UnitMovement& movement, Vec3 targetPos, Ref<BattleUnit> mainTarget)
{
	// A unit that already stands there neither turns nor plays a clip.
	if (targetPos == _unit.Position())
		co_return;
	_unit.LookAtCenterPos(targetPos);
	_unit.UnitResCtrl().Clear();
	co_await Travel(movement, targetPos);
	// The Ref is tested after the travel, as the target may have gone in the meantime.
	if (!movement.LookAtTarget || !mainTarget)
		co_return;
	_unit.LookAtCenterPos(mainTarget->Position());
	// An end clip has already been played and waited for in Travel; otherwise the stop clip is
	// played here.
	if (movement.kEndAni == eAnimation::None)
		co_await Pause(_unit.PlayAni(eAnimation::RunStop));
	_unit.SetPosition(targetPos);
}

Task UnitMotion::BackUnit(const UnitMovement& movement, Vec3 targetPos)
{
	if (targetPos == _unit.Position())
		co_return;
	// Looks at the point mirrored through the unit, so that it moves with its back first: from x 1
	// to x 4 it faces x -2.
	_unit.LookAtCenterPos(2.0f * _unit.Position() - targetPos);
	co_await Travel(movement, targetPos);
}

Task UnitMotion::TeleportUnit(const UnitMovement& movement, Vec3 targetPos)
{
	const float length = PlayWithoutEvents(movement.kPlayAni);
	const float jump = FrameLength(movement.kPlayAni, movement.kTelStartFrame);
	// The jump happens inside the clip: for a clip of 1 second with the jump at 0.4, the position
	// changes after 0.4 and the other 0.6 plays at the new place.
	co_await Pause(jump);
	_unit.SetPosition(targetPos);
	if (movement.kMovementType == eMovementType::Tel_Back && movement.kPlayAni != eAnimation::None)
		_unit.LookAtOpponents();
	co_await Pause(length - jump);
}

// Entrances and pushes --------------------------------------------------------------------------------------------------

Task UnitMotion::RoundMoveUnit(Vec3 targetPos, Vec3 forward, float duration)
{
	co_await Follow(_move.Start(RunIn(targetPos, forward, duration)));
}

Task UnitMotion::RunIn(Vec3 targetPos, Vec3 forward, float duration)
{
	_unit.PlayAni(eAnimation::Run);
	// The run ends one forward vector short of the goal, and the stop clip covers the rest. For a
	// goal of (0, 0, 5) and a forward of (0, 0, 1), the run goes to (0, 0, 4) and the last unit
	// takes the length of RunStop.
	co_await Glide(_unit.Owner(), targetPos - forward, duration);
	co_await Glide(_unit.Owner(), targetPos, _unit.PlayAni(eAnimation::RunStop), eEasing::EaseOutCubic);
	_unit.PlayAni(eAnimation::Idle01);
}

Task UnitMotion::RoundAppearUnit() { co_await Follow(_move.Start(Appear())); }

Task UnitMotion::Appear()
{
	const float length = _unit.PlayAni(eAnimation::Appear, { .crossFade = false });
	co_await Pause(length);
	_unit.PlayAni(eAnimation::Idle01);
}

void UnitMotion::PlayAniMoveUnit(float remainTime, float moveDistance) { _move.Start(AniMoveUnit(remainTime, moveDistance)); }

/// Counts frames, not time: the clips' pushes were tuned that way.
Task UnitMotion::AniMoveUnit(float remainTime, float moveDistance)
{
	for (float elapsed = World::kFixedStep; elapsed < remainTime; elapsed += World::kFixedStep)
	{
		// Adds each step's share to the current position, so shifts from elsewhere are kept. With
		// a remainTime of one step or less the loop does not run at all.
		_unit.SetPosition(_unit.Position() + _unit.Owner().Forward() * (moveDistance * World::kFixedStep / remainTime));
		co_await NextFrame();
	}
}

void UnitMotion::MoveUnit(const Vec3& dest, float duration, std::function<void()> onMoveEnd)
{
	// For an inactive unit nothing starts, and onMoveEnd is not called either.
	if (_unit.IsActive())
		_move.Start(MoveTo(dest, duration, std::move(onMoveEnd)));
}

Task UnitMotion::MoveTo(Vec3 dest, float duration, std::function<void()> onMoveEnd)
{
	co_await Glide(_unit.Owner(), dest, duration);
	// Reached on arrival: a move that is stopped on its way does not call it.
	if (onMoveEnd)
		onMoveEnd();
}

void UnitMotion::StopMove() const { _unit.PlayAniEndAni(eAnimation::RunStop, eAnimation::Idle01); }

void UnitMotion::ReturnPosition(const Vec3& forward) const { _unit.SetRotation(forward); }

// Turns -----------------------------------------------------------------------------------------------------------------

/// A point where the unit stands gives no direction, and leaves the facing as it is.
static Quat RotationTowards(const Object& unit, const Vec3& point)
{
	const Vec3 direction = Normalized(point - unit.Position());
	return direction != Vec3(0) ? LookRotation(direction) : unit.Rotation();
}

Task UnitMotion::LookAtCenterPos(Vec3 centerPos, float duration) { co_await Follow(_lookAt.Start(Turn(centerPos, duration))); }

Task UnitMotion::LookAtTargetUnitWithTime(const BattleUnit& target, float duration)
{
	// The position is copied into the task, so the turn aims at where the target stands now and
	// does not follow it.
	return LookAtCenterPos(target.Position(), duration);
}

void UnitMotion::LookAtTargetUnit(const BattleUnit& target, float duration) { _lookAt.Start(Turn(target.Position(), duration)); }

Task UnitMotion::Turn(Vec3 point, float duration)
{
	const Quat start = _unit.Owner().Rotation();
	const Quat end = RotationTowards(_unit.Owner(), point);
	// Begins one step in, so a duration of 0 goes straight to the final facing. An inactive unit
	// leaves the loop early and gets that facing at once.
	for (float elapsed = World::kFixedStep; elapsed < duration && _unit.IsActive(); elapsed += World::kFixedStep)
	{
		_unit.SetRotation(BlendNormalized(start, end, elapsed / duration));
		co_await NextFrame();
	}
	_unit.SetRotation(end);
}

Task UnitMotion::LookAtTarget(Vec3 targetPos) { co_await Follow(_lookAt.Start(KeepFacing(targetPos))); }

Task UnitMotion::LookAtTarget(const BattleUnit& target)
{
	return LookAtTarget(target.Position() + kUp * _unit.UnitInfo()->Height);
}

Task UnitMotion::KeepFacing(Vec3 point)
{
	// Has no end of its own: it lasts until the slot's task is stopped or, through Follow, until
	// the caller ends.
	for (;;)
	{
		_unit.SetRotation(RotationTowards(_unit.Owner(), point));
		co_await NextFrame();
	}
}

void UnitMotion::SetNeckTarget(BattleUnit* target)
{
	// Null and the unit itself both clear the target, since a neck cannot turn towards its own
	// body.
	_neckRotTarget = target != nullptr && target->BattleUnitID != _unit.BattleUnitID ? target : nullptr;
}

// The cast relies on the Ref holding nothing but battle units, which is what SetNeckTarget stores.
BattleUnit* UnitMotion::NeckTarget() const { return static_cast<BattleUnit*>(_neckRotTarget.Get()); }

void UnitSyncForward::SyncForward(const BattleUnit& unit)
{
	_unit = unit.Owner();
	// Copies the facing now, as the object may already be active. Later activations copy it again,
	// but it is not followed in between.
	OnActivated();
}

void UnitSyncForward::OnActivated()
{
	if (_unit)
		Owner().SetForward(_unit->Forward());
}
