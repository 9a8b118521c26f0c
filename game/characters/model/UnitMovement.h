/// One authored way for a battle unit to get into position for a skill, or back. A character's root carries any number of
/// them; the battle's UnitMotion plays them.
#pragma once

#include "engine/core/Curve.h"
#include "engine/scene/Object.h"
#include "schema/AnimationEnums.h"
#include "schema/BattleEnums.h"

class UnitMovement : public Component
{
public:
	FIELDS(UnitMovement, kMovementType, kActionType, TargetToDistance, TargetToOffset, kSpeed, LookAtTarget, LookForward,
		kMovementCurve, kStartAni, kEndAni, kPlayAni, kAfterAni, kIsCutFrame, kStartFrame, kEndFrame, kTelStartFrame,
		kRelationDelayFrame)

	eMovementType kMovementType = eMovementType::NONE;
	eBattleAction kActionType = eBattleAction::Skill_1;
	float TargetToDistance = 1; // in front of the target; for Move_Forward the distance walked
	float TargetToOffset = 0;   // to the target's right
	float kSpeed = 1;           // metres a second; 0 arrives at once
	bool LookAtTarget = false;  // after the move
	bool LookForward = false;
	Curve kMovementCurve = Curve::Linear(0, 0, 1, 1);
	eAnimation kStartAni = eAnimation::None;
	eAnimation kEndAni = eAnimation::None;
	eAnimation kPlayAni = eAnimation::None;  // while it travels
	eAnimation kAfterAni = eAnimation::None; // at the very end, in the developers' movement scene only
	bool kIsCutFrame = false;                // travels between two frames of kPlayAni, whatever the speed
	float kStartFrame = 0;
	float kEndFrame = 0;
	float kTelStartFrame = 0; // of kPlayAni: a teleport jumps
	int kRelationDelayFrame = 0;

	/// Where the unit is after that share of the travel time.
	Vec3 PointAt(const Vec3& start, const Vec3& end, float factor) const;
};
