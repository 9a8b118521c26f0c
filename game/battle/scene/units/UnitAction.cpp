/*
 * Carries a unit through one battle action as a coroutine. A Performance in the coroutine's frame
 * lends the group to the frame events and resets what the last action left behind. Strike then
 * moves in and plays the clip once, or once for each pass of a change-target skill, and
 * `_restOfClip` hands the unplayed end of a clip to the way back. That way back runs inside
 * `_action` when the caller waits for it, otherwise in `_backMove`, where the next action or
 * EndBackMove can cut it short.
 */
#include "game/battle/scene/units/UnitAction.h"

#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/units/UnitEffects.h"
#include "game/battle/scene/units/UnitMotion.h"
#include "game/characters/model/AwayWeapon.h"
#include "game/rules/BattleRules.h"
#include "game/state/GameInfo.h"

using enum eMovementType;

static constexpr eMovementType kBackKinds[] = { Move_Back, Tel_Back };
static constexpr eMovementType kRelationKinds[] = { Move_Target, Move_Center, Tel_Target, Tel_Center, Stop_Fix, Stop_Rot,
	Target_To_Move_Offet, Center_To_Move_Offet };
// In seconds. A unit that hangs in the air stays there until somebody lands it.
static constexpr float kReactionLimit = 2.5f;
static constexpr float kProjectileLimit = 10;
static constexpr float kFollowThrough = 0.5f;

/// Lends the flow's group to the frame events for as long as the action runs, however it ends.
class UnitAction::Performance
{
public:
	Performance(UnitAction& action, const AppliedGroup& group, const Skill& skill) : _events(action._events)
	{
		// The last action's way back may still be running; it would go on moving the unit and
		// using up the new `_restOfClip`.
		action._backMove.Cancel();
		action._moveIn.Forget();
		action._skill = &skill;
		// When a cut-scene replaces the strike, EndClip would otherwise wait for the remainder of
		// the previous clip.
		action._restOfClip = 0;
		action._mapTriggerKeyword = skill.Skill_TableData != nullptr ? skill.Skill_TableData->TriggerKeyword.Str() : "";
		_events.SetGroup(&group);
	}
	~Performance() { _events.SetGroup(nullptr); }
	Performance(const Performance&) = delete;
	Performance& operator=(const Performance&) = delete;

private:
	UnitFrameEvents& _events;
};

Task UnitAction::BO_Action(const AppliedGroup& group, bool waitBackMove, bool bCamEffect)
{
	co_await Follow(_action.Start(Act(group, waitBackMove, bCamEffect)));
}

Task UnitAction::BO_RelationSkillAction(const AppliedGroup& group, Ref<BattleUnit> mainTarget, bool bCamEffect)
{
	co_await Follow(_action.Start(ActInRelation(group, mainTarget, bCamEffect)));
}

void UnitAction::Stop()
{
	_action.Cancel();
	_backMove.Cancel();
	_cinematics.Abort();
}

void UnitAction::EndBackMove()
{
	// A way back that the caller waits for runs in `_action`, so this leaves it alone.
	if (!_backMove.IsRunning())
		return;
	_backMove.Cancel();
	// The cancelled coroutine never reaches its own clean-up, so its look-at target, collider and
	// skill path are settled here.
	if (AniEvent* model = _unit.GetAniEvent())
		model->SetBoneStopLookAtTarget(nullptr);
	EnableWeaponCollider(false);
	_cinematics.HideSkillPath();
	_unit.SetPosition(_unit.StartPos);
	_unit.LookAtOpponents();
	_unit.PlayIdleAni();
}

// Positions are compared exactly: a unit that struck from its place is back as soon as `_action`
// ends, even while `_backMove` plays out the clip.
bool UnitAction::IsAway() const { return _action.IsRunning() || (_backMove.IsRunning() && _unit.Position() != _unit.StartPos); }

std::vector<BattleUnit*> UnitAction::Struck() const
{
	const bool hasPasses = _skill != nullptr && _skill->Skill_ChangeTarget > 0;
	return _events.Struck(hasPasses ? _skill->Skill_AttackCount : 0);
}

Task UnitAction::WaitForReaction()
{
	UnitActionResponseCtrl& reactions = _unit.UnitResCtrl();
	for (float waited = 0; reactions.IsHitAniPlaying() && waited < kReactionLimit; waited += _unit.GetWorld().FrameTime())
		co_await NextFrame();
	reactions.Clear();
	// Clear may have started a wait that returns a cut-off flinch to idle; this cancels it before
	// the action plays its own clips.
	reactions.StopHitAni();
}

Task UnitAction::Act(const AppliedGroup& group, bool waitBackMove, bool bCamEffect)
{
	co_await WaitForReaction();
	const Ref<BattleUnit> mainTarget = _unit.Stage().GetActiveUnit(group.data.MainTargetID);
	const Skill* skill = _unit.GetFighter().GetUnitSkillParameter(group.data.BattleAction);
	if (!mainTarget || skill == nullptr)
		co_return;
	const Performance performance(*this, group, *skill);

	eCutSceneType cutScene = eCutSceneType::NONE;
	if (skill->Skill_CutScene && !group.data.bIsJoin) // several may join in at once, and there is one picture
		cutScene = co_await _cinematics.PlayCutScene(group, skill->ActionType);
	if (cutScene != eCutSceneType::OnlyCutScne)
		co_await Strike(group, mainTarget, bCamEffect);
	// Without the wait, `_action` ends here and the group is withdrawn, so the way back gets the
	// action by value and needs no group.
	if (waitBackMove)
		co_await Unit_BackMove(skill->ActionType);
	else
		_backMove.Start(Unit_BackMove(skill->ActionType));
}

Task UnitAction::ActInRelation(const AppliedGroup& group, Ref<BattleUnit> mainTarget, bool bCamEffect)
{
	const Skill* skill = _unit.GetFighter().GetUnitSkillParameter(eBattleAction::Skill_Relation);
	if (skill == nullptr)
		co_return;
	const Performance performance(*this, group, *skill);
	if (const UnitMovement* movement = _unit.Motion().GetMovement(skill->ActionType, kRelationKinds))
		co_await Pause(FramesToSeconds(static_cast<float>(movement->kRelationDelayFrame)));
	co_await Strike(group, mainTarget, bCamEffect);
	_backMove.Start(Unit_BackMove(skill->ActionType));
}

Task UnitAction::Strike(const AppliedGroup& group, Ref<BattleUnit> mainTarget, bool bCamEffect)
{
	// Hit numbers start at 0: a highest ID of 5 gives 6 hits, and with 2 hits to a pass the passes
	// start at 0, 2 and 4.
	const int hits = group.GetMaxActionID() + 1;
	const int hitsOfPass = _skill->Skill_AttackCount;
	if (_skill->Skill_ChangeTarget <= 0 || hitsOfPass <= 0)
	{
		co_await _moveIn.Unit_Move(*_skill, mainTarget, bCamEffect, hits != hitsOfPass);
		co_await Unit_Action(hits);
	}
	else
		for (int firstHit = 0; firstHit < hits; firstHit += hitsOfPass)
			if (const Ref<BattleUnit> target = TargetOfPass(group, firstHit))
			{
				_events.CatchUp(firstHit);
				co_await _moveIn.Unit_Move(*_skill, target, bCamEffect, false);
				co_await Unit_Action(hitsOfPass);
			}
	_events.CatchUp(hits);
}

BattleUnit* UnitAction::TargetOfPass(const AppliedGroup& group, int firstHit) const
{
	// The first fitting record decides. If another unit sent it, the pass has no target, even when
	// a later record would fit.
	for (const QuestUnitActionData& record : group.data.QuestUnitActionList)
		if (record.CheckTimingType == eBOCheckTimingType::eBOTiming_Action && record.ActionID == firstHit &&
			record.ActionType != eBattleActionType::AllyProtected &&
			record.ActionType != eBattleActionType::DmgBlockAllyProtected)
			return record.SenderID == _unit.BattleUnitID ? _unit.Stage().GetActiveUnit(record.ReceiverID) : nullptr;
	return nullptr;
}

void UnitAction::EnableWeaponCollider(bool enable) const
{
	if (const AwayWeapon* weapon = _unit.Owner().FindInTree<AwayWeapon>(true))
		weapon->SetColliderEnable(enable);
}

Task UnitAction::Unit_Action(int hitCount)
{
	const World& world = _unit.GetWorld();
	EnableWeaponCollider(true);
	_unit.UnitResCtrl().StopHitAni();
	// A hit count that differs from the skill's asks for the variant clip; a model without it
	// plays the plain one.
	const eAnimation variant = SkillAnimation(_skill->ActionType, hitCount != _skill->Skill_AttackCount);
	const float length = _unit.PlayAni(_unit.HasAni(variant) ? variant : SkillAnimation(_skill->ActionType));
	_restOfClip = length;
	// With a 2 s clip whose last hit lands at 1.2 s, and nothing in flight, the loop ends near 1.7
	// s and leaves 0.3 s in `_restOfClip`.
	for (float afterHits = 0; _restOfClip > 0 && afterHits < kFollowThrough;)
	{
		co_await NextFrame();
		// A hit stop holds the clip, and so this clock; it ends by a timer of its own.
		_restOfClip -= _unit.GetAniEvent()->isPauseFrame() ? 0 : world.FrameTime();
		if (_events.IsThrough() && !_unit.Effects().IsProjectileInFlight())
			afterHits += world.FrameTime();
	}
	// The remainder is left to the way back; a further pass overwrites it with its own clip.
	if (_restOfClip > 0)
		co_return;
	_unit.PlayIdleAni();
	for (float waited = 0; _unit.Effects().IsProjectileInFlight() && waited < kProjectileLimit; waited += world.FrameTime())
		co_await NextFrame();
	co_await EndClip();
}

Task UnitAction::EndClip()
{
	if (_restOfClip > 0)
	{
		// Set to 0 before the wait, so a second call, as when Unit_Action has already come here
		// itself, does not wait again.
		co_await Seconds(std::exchange(_restOfClip, 0));
		_unit.PlayIdleAni();
	}
	_cinematics.StopSkillPath();
	EnableWeaponCollider(false);
}

Task UnitAction::Unit_BackMove(eBattleAction action)
{
	co_await EndClip();
	if (AniEvent* model = _unit.GetAniEvent())
		model->SetBoneStopLookAtTarget(nullptr);
	if (const UnitMovement* movement = _unit.Motion().GetMovement(action, kBackKinds); movement != nullptr && !_unit.IsDead())
	{
		co_await _unit.Motion().PlayMovement(*movement, _unit.StartPos, nullptr);
		for (const BattleUnit* other : _unit.Stage().GetActiveUnits())
			if (!other->IsPlayer() && !other->IsDead())
				other->VisibleHpBar(true);
	}
	if (IsSkillCameraEffect(_unit.Stage()) || IsUnitBaseCamState(_unit.shown.BuffMgr))
		_unit.LookAtOpponents();
	if (_unit.CurrentAni() != _unit.GetIdleAnim())
		_unit.PlayIdleAni();
	_cinematics.HideSkillPath();
}
