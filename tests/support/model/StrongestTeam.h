/// The pupils whom a player takes along who looks at nothing but their power.
#pragma once

#include "game/rules/StageLimits.h"
#include "game/rules/Stages.h"
#include "game/rules/UnitLists.h"
#include "game/state/GameInfo.h"

/// The strongest who may enter, one of each kind.
inline std::vector<UnitRef> FindStrongestTeam(const GameInfo& info, const StageRow& stage)
{
	std::vector<UnitRef> units = info.UnitList.Items(), team;
	SortUnitList(info, eUnitSortType::BattlePower, units, false);
	const StageLimits limits = GetStageLimitCheckDic(stage);
	for (const UnitRef& unit : units)
		if (std::ssize(team) < stage.MaxNum && std::ranges::count(team, unit->TableID, &UnitData::TableID) == 0 &&
			IsCheckStageLimitSelect(info, *unit, limits, false))
			team.push_back(unit);
	return team;
}
