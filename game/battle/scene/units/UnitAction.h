/// A battle unit's action from the flow's call to its end: cut-scene, move-in, the skill's clip, projectiles, the way back.
/// A change-target skill repeats move-in and clip for each pass. Every wait is for a time, or has a limit.
#pragma once

#include "game/battle/scene/units/UnitFrameEvents.h"
#include "game/battle/scene/units/UnitMoveIn.h"

class UnitAction
{
public:
	explicit UnitAction(BattleUnit& unit) : _unit(unit), _events(unit), _cinematics(unit), _moveIn(unit, _cinematics) {}

	Task BO_Action(const AppliedGroup& group, bool waitBackMove, bool bCamEffect);
	Task BO_RelationSkillAction(const AppliedGroup& group, Ref<BattleUnit> mainTarget, bool bCamEffect);
	void Stop();
	/// Puts whoever is on the way back into place, where the picture cuts to something else.
	void EndBackMove();

	bool IsActing() const { return _action.IsRunning() || _backMove.IsRunning(); }
	/// Whether it has yet to come back from its action. Who is back in place still plays out a clip, for which nobody waits.
	bool IsAway() const;
	bool IsGoingBack() const { return !_action.IsRunning() && IsAway(); }
	/// NONE between actions.
	eBattleAction CurrentAction() const { return IsActing() && _skill != nullptr ? _skill->ActionType : eBattleAction::NONE; }
	/// Where the present pass takes the unit.
	const Vec3& Destination() const { return _moveIn.Destination(); }
	/// The opponents whom the present pass strikes.
	std::vector<BattleUnit*> Struck() const;
	const std::string& MapTriggerKeyword() const { return _mapTriggerKeyword; }
	UnitFrameEvents& Events() { return _events; }
	UnitCinematics& Cinematics() { return _cinematics; }

private:
	using Skill = BattleUnitSkillParameter;
	class Performance;

	Task Act(const AppliedGroup& group, bool waitBackMove, bool bCamEffect);
	Task ActInRelation(const AppliedGroup& group, Ref<BattleUnit> mainTarget, bool bCamEffect);
	Task WaitForReaction();
	Task Strike(const AppliedGroup& group, Ref<BattleUnit> mainTarget, bool bCamEffect);
	BattleUnit* TargetOfPass(const AppliedGroup& group, int firstHit) const;
	/// Ends with the clip, or kFollowThrough after the last hit: the way back begins with the rest of the clip.
	Task Unit_Action(int hitCount);
	Task EndClip();
	Task Unit_BackMove(eBattleAction action);
	void EnableWeaponCollider(bool enable) const;

	BattleUnit& _unit;
	UnitFrameEvents _events;
	UnitCinematics _cinematics;
	UnitMoveIn _moveIn;
	const Skill* _skill = nullptr; // the fighter's
	std::string _mapTriggerKeyword;
	float _restOfClip = 0; // in seconds
	TaskSlot _backMove;
	TaskSlot _action;
};
