/*
 * Copies a fighter's changing state into a snapshot, and works out which hit of an action shows an
 * applied record.
 */
#include "game/battle/model/BattleStep.h"

#include "game/battle/model/Fighter.h"

#include <algorithm>

UnitStatus::UnitStatus(const Fighter& unit)
	: HP(unit.GetHP()), MaxHp(unit.MaxHp), Turn(unit.Turn), raidLevel(unit.RaidLevel), CurrentSpd(unit.CurrentSpd),
	  RelationGauge(unit.RelationGauge), weakPoint(unit.WeakNessPoint), IsDead(unit.IsDead), BuffMgr(unit.BuffMgr)
{
	// Skills beyond the eighth are left out; slots without a skill stay 0.
	for (size_t slot = 0; slot < std::min(coolTimes.size(), unit.SkillParList.size()); slot++)
		coolTimes[slot] = unit.SkillParList[slot].Skill_Cur_CoolTime;
}

int AppliedGroup::GetMaxActionID() const
{
	int highest = -1;
	for (const AppliedRecord& hit : hits)
		highest = std::max(highest, hit.record.ActionID);
	return highest;
}

int AppliedGroup::HitOf(const AppliedRecord& hit) const
{
	// With ActionIDs 0, 1 and 2, an ActionLast record shows at 2.
	return hit.record.CheckTimingType == eBOCheckTimingType::eBOTiming_ActionLast ? GetMaxActionID() : hit.record.ActionID;
}
