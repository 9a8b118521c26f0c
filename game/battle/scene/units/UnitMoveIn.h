/// Before a skill's clip: the camera work begins, and the unit turns and moves to where its authored movement wants it.
#pragma once

#include "game/battle/model/Fighter.h"
#include "game/battle/scene/units/UnitCinematics.h"

class UnitMovement;

class UnitMoveIn
{
public:
	UnitMoveIn(BattleUnit& unit, UnitCinematics& cinematics) : _unit(unit), _cinematics(cinematics) {}

	/// `hasExtraHits`: the action has another number of hits than the skill's row.
	Task Unit_Move(const BattleUnitSkillParameter& skill, Ref<BattleUnit> mainTarget, bool bCamEffect, bool hasExtraHits);
	/// It has gone back, so the next move to the same target is a move again.
	void Forget() { _moveTargetID = 0; }
	const Vec3& Destination() const { return _destination; }

private:
	bool ChoosePath(const BattleUnitSkillParameter& skill, bool hasExtraHits);
	Task PlaySkillCamera(eSkillCameraType type, Ref<BattleUnit> mainTarget);
	Task ZoomOnTarget(eSkillCameraType type, const UnitMovement& movement, Ref<BattleUnit> target, bool moves) const;
	Vec3 CenterPoint(const UnitMovement& movement, const BattleUnit& target) const;
	Vec3 Destination(const UnitMovement& movement, const BattleUnit& target) const;
	void TurnBeforeMove(const UnitMovement& movement, const BattleUnit& target) const;
	void FaceAfterMove(const UnitMovement& movement, const BattleUnit* target) const;
	bool Shoots(eBattleAction action) const;

	BattleUnit& _unit;
	UnitCinematics& _cinematics;
	int64_t _moveTargetID = 0;
	Vec3 _destination{ 0 };
};

/// Whether the battle camera shows the action view.
bool IsSkillCameraEffect(const UnitStage& stage);
/// The state of a skill; with `extraHits` its variant. None for no skill.
eAnimation SkillAnimation(eBattleAction action, bool extraHits = false);
