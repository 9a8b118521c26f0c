/*
 * Brings a unit to where its skill's movement wants it before the clip starts, with the camera
 * work that goes with it. One task chooses between a camera path and a plain skill camera, draws a
 * movement, turns the unit, settles the destination, then runs the move and the target zoom side
 * by side and sets the final facing. The last target's ID is kept between calls, so that a second
 * action on the same target does not travel again. Targets are held as references and tested again
 * after waits, since they may vanish meanwhile.
 */
#include "game/battle/scene/units/UnitMoveIn.h"

#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/units/UnitMotion.h"
#include "game/characters/camera/DravixCamera.h"
#include "game/rules/BattleRules.h"
#include "game/state/GameInfo.h"

using enum eMovementType;

static constexpr eMovementType kMoveInKinds[] = { Move_Target, Move_Center, Tel_Target, Tel_Center, Stop_Fix, Stop_Rot,
	Move_Forward, Target_To_Move_Offet, Center_To_Move_Offet };
// World distance up to which the unit counts as already there: at 0.8 from its destination it
// makes no move, at 1.5 it does.
static constexpr float kNearEnough = 1;

static bool Stays(eMovementType kind) { return kind == Stop_Fix || kind == Stop_Rot; }
static bool GoesToCenter(eMovementType kind) { return kind == Move_Center || kind == Tel_Center; }

bool IsSkillCameraEffect(const UnitStage& stage) { return stage.GetDravixCamera().GetViewType() == eDravixViewType::ActionView; }

eAnimation SkillAnimation(eBattleAction action, bool extraHits)
{
	// This state has no variant, so extraHits is ignored here.
	if (action == eBattleAction::Skill_Relation)
		return eAnimation::RelationSkill;
	if (action < eBattleAction::Skill_1 || action > eBattleAction::Skill_8)
		return eAnimation::None;
	// Each skill owns two neighbouring states, the plain one and its variant. An action of value 3
	// gives QuestSkill1 + 6, or + 7 with extra hits, so reordering either enum breaks the mapping.
	return static_cast<eAnimation>(
		static_cast<int>(eAnimation::QuestSkill1) + 2 * static_cast<int>(action) + (extraHits ? 1 : 0));
}

Task UnitMoveIn::Unit_Move(const BattleUnitSkillParameter& skill, Ref<BattleUnit> mainTarget, bool bCamEffect, bool hasExtraHits)
{
	// bCamEffect must come first: ChoosePath also selects the path in the cinematics, which must
	// not happen when no camera effect is wanted.
	const bool playsPath = bCamEffect && ChoosePath(skill, hasExtraHits);
	if (bCamEffect && !playsPath && !_unit.IsActionEffect())
		co_await PlaySkillCamera(skill.Skill_CameraType, mainTarget);
	const UnitMovement* movement = _unit.Motion().GetMovement(skill.ActionType, kMoveInKinds);
	if (movement == nullptr || !mainTarget)
		co_return;

	const eMovementType kind = movement->kMovementType;
	TurnBeforeMove(*movement, *mainTarget);
	bool moves = false;
	if (!Stays(kind))
	{
		// Compares with the previous target and stores the new one in one step. The first action
		// on target 7 finds 0 and goes by distance; the second finds 7 and only Move_Forward still
		// moves, until Forget resets the ID. Kinds that stay leave the ID alone.
		const bool isThere = std::exchange(_moveTargetID, mainTarget->BattleUnitID) == mainTarget->BattleUnitID;
		moves =
			isThere ? kind == Move_Forward : glm::distance(_unit.Position(), Destination(*movement, *mainTarget)) > kNearEnough;
	}
	// Must be set before the tasks below are made, for the zoom reads it to work out the travel
	// time. A unit that stays has its own position as destination.
	_destination = moves ? Destination(*movement, *mainTarget) : _unit.Position();
	if (playsPath)
	{
		// Only a blow that is carried up to a boss asks for the boss path; a skill that stays in
		// place or shoots does not.
		if (mainTarget->IsBoss && !Stays(kind) && !Shoots(skill.ActionType))
			_cinematics.UseBossOnlyPath(*mainTarget, skill.ActionType);
		_cinematics.PlaySkillPath(skill, *mainTarget);
	}

	std::vector<Task> tasks;
	tasks.push_back(ZoomOnTarget(skill.Skill_CameraType, *movement, mainTarget, moves));
	if (moves)
		tasks.push_back(_unit.Motion().PlayMovement(*movement, _destination, mainTarget));
	// Facing waits for both tasks, so it is worked out from the place where the unit ended up. The
	// target may be gone by then, hence the pointer that may be null.
	co_await All(std::move(tasks));
	FaceAfterMove(*movement, mainTarget.Get());
}

// Camera ----------------------------------------------------------------------------------------------------------------

bool UnitMoveIn::ChoosePath(const BattleUnitSkillParameter& skill, bool hasExtraHits)
{
	// The player's choice, for an enemy's turn is seen in a temporary view.
	const bool isActionView = _unit.Stage().GetDravixCamera().ViewType == eDravixViewType::ActionView;
	const bool isAllowed = isActionView && !IsUnitBaseCamState(_unit.shown.BuffMgr) && !_unit.IsActionEffect();
	// SetSkillPath stands last because it changes the cinematics: it is reached only for a
	// player's unit or a boss, and only when a path is allowed.
	return isAllowed && (_unit.IsPlayer() || _unit.IsBoss) && _cinematics.SetSkillPath(skill.ActionType, hasExtraHits);
}

// Types without a branch here, the two target zooms among them, end at once; the zooms are left to
// ZoomOnTarget.
Task UnitMoveIn::PlaySkillCamera(eSkillCameraType type, Ref<BattleUnit> mainTarget)
{
	using enum eSkillCameraType;
	UnitStage& stage = _unit.Stage();
	if (type == LOOK_FRONT || type == LOOK_BACK || type == LOOK_ROUND || type == LOOK_FRONT_CENTER)
	{
		const float duration = stage.PlaySkillCameraEffect(&_unit, Vec3(0), type, 0, type == LOOK_FRONT_CENTER, _unit.TableId);
		// Holds the unit back for a configured share of the camera move: a move of 2 seconds at a
		// rate of 0.5 delays it by 1 second.
		co_await Pause(duration * GameInfo::Instance().BattleConfig.SKILL_CAM_ANI_DELAY_DUR_RATE);
	}
	else if (type == LOOK_ACTION_UNIT && _unit.IsPlayer())
		co_await stage.SetCameraActionUnit(&_unit, false);
	else if (type == LOOK_ACTION_UNIT)
		co_await stage.SetCameraEnemy(&_unit, mainTarget);
}

/// Until the unit's feet leave the ground.
static float TakeOffTime(const BattleUnit& unit, const UnitMovement& movement)
{
	const AniEvent* model = unit.GetAniEvent();
	if (model == nullptr)
		return 0;
	// With a cut frame the take-off is the part of the move clip before kStartFrame; otherwise it
	// is the whole of a separate start clip, or nothing without one.
	if (movement.kIsCutFrame)
		return model->GetFrameLength(movement.kPlayAni, movement.kStartFrame);
	return movement.kStartAni != eAnimation::None ? model->GetAniLength(movement.kStartAni) : 0;
}

Task UnitMoveIn::ZoomOnTarget(eSkillCameraType type, const UnitMovement& movement, Ref<BattleUnit> target, bool moves) const
{
	const bool zooms = type == eSkillCameraType::LOOK_TARGET_ZOOM_IN || type == eSkillCameraType::LOOK_TARGET_ZOOM_CUT;
	const bool involvesBoss = target->UnitType == eBattleUnitType::Boss || _unit.UnitType == eBattleUnitType::Boss;
	// A running skill path already owns the camera, and a boss on either side rules the zoom out.
	// The target must still exist when this task starts; it is tested again after the pause.
	if (!zooms || involvesBoss || _cinematics.CurSkillTimePath() != nullptr || _unit.IsActionEffect())
		co_return;
	// Taken before the pause, because the move runs beside this task and the unit may have left
	// its starting point afterwards.
	const float travelTime = moves ? _unit.Motion().TravelTime(movement, _destination) : 0;
	// It sets off with the unit, or it would overtake her and show an attack without its attacker.
	co_await Pause(moves ? TakeOffTime(_unit, movement) : 0);
	if (!target)
		co_return;
	const bool atCenter = GoesToCenter(movement.kMovementType);
	if (IsUnitBaseCamState(_unit.shown.BuffMgr))
		_unit.Stage().PlaySkillCameraEffect(&_unit, Vec3(0), eSkillCameraType::LOOK_ROUND, 0, false, -1);
	else
		_unit.Stage().PlaySkillCameraEffect(
			&*target, atCenter ? CenterPoint(movement, *target) : Vec3(0), type, travelTime, atCenter, _unit.TableId);
}

bool UnitMoveIn::Shoots(eBattleAction action) const
{
	// Looks only at the plain state, not the extra-hits variant, and never counts an action beyond
	// Skill_4 as shooting.
	const AniEvent* model = _unit.GetAniEvent();
	return model != nullptr && action <= eBattleAction::Skill_4 && !model->GetAllProjectile(SkillAnimation(action)).empty();
}

// Place and facing ------------------------------------------------------------------------------------------------------

Vec3 UnitMoveIn::CenterPoint(const UnitMovement& movement, const BattleUnit& target) const
{
	const Object& mark = _unit.Stage().GetRoundCenterPos(target.UnitType);
	// The mark faces its opponents, so a positive distance lies in front of the target's side. A
	// mark at z = 4 facing -z with a distance of 3 gives z = 1.
	return mark.Position() + mark.Forward() * movement.TargetToDistance;
}

Vec3 UnitMoveIn::Destination(const UnitMovement& movement, const BattleUnit& target) const
{
	const eMovementType kind = movement.kMovementType;
	if (GoesToCenter(kind))
		return CenterPoint(movement, target);
	if (kind == Center_To_Move_Offet)
	{
		const Object& mark = _unit.Stage().GetRoundCenterPos(_unit.UnitType);
		// Measured back from the field's center: if that is 6 from the mark and the distance is 2,
		// the unit goes 4 ahead of its own side's mark.
		const float ahead = glm::distance(_unit.Stage().GetRoundCenter(), mark.Position()) - movement.TargetToDistance;
		return mark.Position() + mark.Forward() * ahead + mark.Right() * movement.TargetToOffset;
	}
	// On the ground, also below a target that hangs in the air.
	const Vec3 feet(target.Position().x, target.StartPos.y, target.Position().z);
	const bool isOpponent = target.UnitType != _unit.UnitType;
	// Widens the gap only for an opposing boss; for other targets the authored distance holds as
	// it is.
	const float bulk = target.IsBoss && isOpponent ? target.UnitInfo()->Width : 0;
	if (kind == Target_To_Move_Offet)
		return feet + target.Owner().Forward() * (movement.TargetToDistance + bulk) +
			target.Owner().Right() * movement.TargetToOffset;
	if (!isOpponent)
		return feet + target.Owner().Forward() * movement.TargetToDistance;
	// Stops on the side from which the unit comes, with height left out of the direction. Distance
	// 2 and a boss of width 3 give 3.5 from its middle, while the offset kind above adds the full
	// width and gives 5.
	return feet + Normalized((_unit.Position() - feet) * Vec3(1, 0, 1)) * (movement.TargetToDistance + bulk * 0.5f);
}

void UnitMoveIn::TurnBeforeMove(const UnitMovement& movement, const BattleUnit& target) const
{
	const eMovementType kind = movement.kMovementType;
	AniEvent* model = _unit.GetAniEvent();
	// A model that can turn by a bone aims that at the target and leaves the body alone; other
	// Stop_Rot units turn as a whole. Stop_Fix and Move_Forward match no branch and keep their
	// facing.
	if (kind == Stop_Rot && model != nullptr && model->IsStopRot())
		model->SetBoneStopLookAtTarget(target.HitPosGo.Get());
	else if (kind == Stop_Rot || kind == Move_Target || kind == Tel_Target)
		_unit.LookAtCenterPos(target.Position());
	else if (kind == Target_To_Move_Offet)
		_unit.LookAtCenterPos(target.Position() + target.Owner().Right() * movement.TargetToOffset);
	else if (GoesToCenter(kind) || kind == Center_To_Move_Offet)
		_unit.LookAtCenterPos(Destination(movement, target));
}

void UnitMoveIn::FaceAfterMove(const UnitMovement& movement, const BattleUnit* target) const
{
	const eMovementType kind = movement.kMovementType;
	// The order decides: a center move without LookAtTarget faces the opponents even if
	// LookForward is set. Stop_Rot and Move_Forward keep their facing unless LookForward is set.
	if (kind == Stop_Fix || ((GoesToCenter(kind) || kind == Center_To_Move_Offet) && !movement.LookAtTarget))
		_unit.LookAtOpponents();
	else if (movement.LookForward)
		_unit.SetRotation(_unit.Stage().GetRoundCenterPos(_unit.UnitType).Forward());
	else if (target != nullptr && kind != Stop_Rot && kind != Move_Forward)
		_unit.LookAtCenterPos(target->Position());
}
