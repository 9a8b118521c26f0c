/// Moves a battle unit: the authored runs, back moves and teleports of its skills, its entrance into a round, and the push
/// of an animation's move event. Hit reactions move it by themselves.
#pragma once

#include "engine/core/Random.h"
#include "game/characters/model/UnitMovement.h"

#include <span>

class BattleUnit;

/// Like Seconds, but no time at all is no wait at all.
Task Pause(float seconds);
/// Moves the object to the point in that time, or at once. It must outlive the task.
Task Glide(Object& object, Vec3 point, float seconds, eEasing easing = eEasing::Linear);
float FramesToSeconds(float frames);
/// Awaits a task that runs in somebody's slot, and stops it if the awaiting task ends first.
Task Follow(TaskHandle task);

class UnitMotion
{
public:
	explicit UnitMotion(BattleUnit& unit) : _unit(unit) {}

	void LoadMovementComp();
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
	void Stop() { _move.Cancel(); }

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

	BattleUnit& _unit;
	std::vector<const UnitMovement*> _movementList; // on the unit's own object
	Random _random = Random::FromDevice();
	TaskSlot _move;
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
