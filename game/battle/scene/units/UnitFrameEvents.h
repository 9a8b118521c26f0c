/// Ties the frame events of a skill's clip to the records of the action: each hit event shows the next hit, and the launch,
/// push and slam events throw the opponents about. Relation partners count their hits together.
#pragma once

#include "game/battle/scene/units/UnitStage.h"

class UnitFrameEvents
{
public:
	explicit UnitFrameEvents(BattleUnit& unit) : _unit(unit) {}

	/// Null ends the action: events then show nothing.
	void SetGroup(const AppliedGroup* group);
	const AppliedGroup* Group() const { return _group; }
	/// Whether every hit of the action has been asked for.
	bool IsThrough() const;
	/// Shows the hits below that number which no event has asked for.
	void CatchUp(int hit);
	void OnAniEvent(const sEvent& event);
	/// The opponents whom the next hits strike, each once; those of the whole action for 0, and nobody between actions.
	std::vector<BattleUnit*> Struck(int hits) const;

private:
	bool IsRelationSkill() const { return _group->data.BattleAction == eBattleAction::Skill_Relation; }
	bool IsPartner(const BattleUnit& other) const;
	void ShowHit(const sEvent& event);
	void Advance();
	Task HitStop(float seconds);
	/// The opponents that a hit strikes, each once; of the whole action without a number.
	std::vector<BattleUnit*> Targets(std::optional<int> hit) const;
	/// Those of the coming hit, else of the last one: the event may stand behind the hit event that it belongs to.
	std::vector<BattleUnit*> NearestTargets() const;

	BattleUnit& _unit;
	const AppliedGroup* _group = nullptr;
	int _actionID = 0; // the hit that the next event shows
	TaskSlot _hitStop;
};
