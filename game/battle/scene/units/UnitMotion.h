/// Moves a battle unit: the authored runs, back moves and teleports of its skills, its entrance into a round, the push
/// of an animation's move event, and timed moves and turns. Hit reactions move it by themselves.
#pragma once

#include "engine/core/Random.h"
#include "game/characters/model/UnitMovement.h"

#include <functional>
#include <span>

class BattleUnit;

/// Like Seconds, but no time at all is no wait at all.
Task Pause(float seconds);
/// Moves the object to the point in that time, or at once. It must outlive the task.
Task Glide(Object& object, Vec3 point, float seconds, eEasing easing = eEasing::Linear);
float FramesToSeconds(float frames);
/// Awaits a task that runs in somebody's slot, and stops it if the awaiting task ends first.
Task Follow(TaskHandle task);
/// The yaw from one point to the other in degrees, negated: -90 along +x.
float GetAngle(const Vec3& start, const Vec3& end);

class UnitMotion
{
public:
	explicit UnitMotion(BattleUnit& unit) : _unit(unit) {}

	void LoadMovementComp() { _movementList = FindMovement(); }
	/// All that the unit's object carries now.
	std::vector<const UnitMovement*> FindMovement() const;
	/// The first for that skill and kind, or null.
	const UnitMovement* FindMovement(eBattleAction action, eMovementType kind) const;
	/// One of the unit's movements for that skill and these kinds, drawn at random; null without any.
	const UnitMovement* GetMovement(eBattleAction action, std::span<const eMovementType> kinds);
	/// Seconds that the move will take by its speed; 0 for a teleport.
	float TravelTime(const UnitMovement& movement, const Vec3& targetPos) const;
	/// Runs in the caller's task. Kinds that do not move end at once.
	Task PlayMovement(const UnitMovement& movement, Vec3 targetPos, Ref<BattleUnit> mainTarget);

	// Each of these cuts off the one before.

	Task RoundMoveUnit(Vec3 targetPos, Vec3 forward, float duration);
	Task RoundAppearUnit();
	void PlayAniMoveUnit(float remainTime, float moveDistance);
	/// In a straight line. An inactive unit stays, and does not call back.
	void MoveUnit(const Vec3& dest, float duration, std::function<void()> onMoveEnd = {});

	/// Brakes a run, then idles.
	void StopMove() const;
	/// Nothing shoves a unit off its place, so returning only restores its facing.
	void ReturnPosition(const Vec3& forward) const;

	// Turns, with pitch. Each cuts off the one before. The timed ones take one fixed step a frame, as pushes do.

	Task LookAtCenterPos(Vec3 centerPos, float duration);
	Task LookAtTargetUnitWithTime(const BattleUnit& target, float duration);
	void LookAtTargetUnit(const BattleUnit& target, float duration);
	/// Keeps facing the point, wherever the unit goes, until it is stopped.
	Task LookAtTarget(Vec3 targetPos);
	/// The same for where the target stands now, at this unit's own height.
	Task LookAtTarget(const BattleUnit& target);
	void StopLookAt() { _lookAt.Cancel(); }

	/// Whom the head should turn to; never the unit itself. In battle no head follows it.
	void SetNeckTarget(BattleUnit* target);
	BattleUnit* NeckTarget() const;

	/// Ends moves and turns.
	void Stop();

private:
	float PlayWithoutEvents(eAnimation aniType) const;
	float FrameLength(eAnimation aniType, float frame) const;
	Task Travel(const UnitMovement& movement, Vec3 targetPos);
	Task RunUnit(const UnitMovement& movement, Vec3 targetPos, Ref<BattleUnit> mainTarget);
	Task BackUnit(const UnitMovement& movement, Vec3 targetPos);
	Task TeleportUnit(const UnitMovement& movement, Vec3 targetPos);
	Task RunIn(Vec3 targetPos, Vec3 forward, float duration);
	Task Appear();
	Task AniMoveUnit(float remainTime, float moveDistance);
	Task MoveTo(Vec3 dest, float duration, std::function<void()> onMoveEnd);
	Task Turn(Vec3 point, float duration);
	Task KeepFacing(Vec3 point);

	BattleUnit& _unit;
	std::vector<const UnitMovement*> _movementList; // on the unit's own object
	Random _random = Random::FromDevice();
	Ref<Component> _neckRotTarget;
	TaskSlot _move;
	TaskSlot _lookAt;
};

/// Turns an object of a relation skill's timeline the way its unit faces, each time it is switched on.
class UnitSyncForward : public Component
{
public:
	COMPONENT(UnitSyncForward)

	void SyncForward(const BattleUnit& unit);

protected:
	void OnActivated() override;

private:
	Ref<Object> _unit;
};
