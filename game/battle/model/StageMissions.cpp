/*
 * Counts the table rows of one mission group that the team's state fulfils, each judged on its
 * own, so an unmet one doesn't stop the rest.
 */
#include "game/battle/model/StageMissions.h"

#include "engine/core/EnumNames.h"
#include "game/rules/BattleRules.h"
#include "game/tables/GameClientTable.h"

#include <algorithm>

static bool IsMet(const StageMissionRow& mission, const FighterList& allies)
{
	const auto compare = EnumFromName<eCompareType>(mission.CompareType);
	switch (EnumFromName<eStageClearCondition>(mission.CondiType))
	{
	case eStageClearCondition::SM_Con_StageClear:
		return true;
	case eStageClearCondition::SM_Con_UnitDieCnt:
		return CheckUnitDieCount(mission.CondiValue, compare, allies);
	// Here CondiValue is held against the team's size, not against deaths: nobody may have fallen,
	// and the number of allies must pass the comparison.
	case eStageClearCondition::SM_Con_UnitNoDie:
		return CheckUnitDieCount(0, eCompareType::Equal, allies) &&
			CompareCheckWithValue(compare, static_cast<int>(allies.size()), mission.CondiValue);
	case eStageClearCondition::NONE:
		break;
	}
	return false;
}

int CheckQuestMission(const GameClientTable& table, int missionGroup, const FighterList& allies)
{
	return static_cast<int>(std::ranges::count_if(table.StageMissions,
		[&](const StageMissionRow& mission) { return mission.Group == missionGroup && IsMet(mission, allies); }));
}
