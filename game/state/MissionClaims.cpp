/*
 * Progress is kept in two forms, and claiming a reward has to pick the right one. Missions with a
 * ResetType below StepRepeat are entries in their group with a flag for the reward, while the
 * others share one step counter per group.
 */
#include "game/state/MissionClaims.h"

#include "game/state/AchieveData.h"
#include "game/state/GameInfo.h"

#include <algorithm>
#include <utility>

bool MarkClaimed(GameInfo& info, const AchieveRow& row)
{
	if (row.ResetType < eAchieveResetType::StepRepeat)
	{
		AchieveGroupInfo* group = info.AchieveGroupInfoList.Look(row.GroupID);
		if (!group)
			return false;
		const auto mission = std::ranges::find(group->AchieveGroupList, row.ID, &AchieveGroupData::TableID);
		// The exchange sets the flag and hands back its old value, so a first claim gives true and
		// a second one false.
		return mission != group->AchieveGroupList.end() && !std::exchange(mission->bReward, true);
	}
	AchieveStepData& chain = info.AddAchieveStepData(row.GroupID);
	// The step moves before the row is loaded, so that the checks below look at the row chosen
	// after the move.
	chain.Step++;
	chain.LoadTable(info);
	const AchieveRow& next = *chain.TableData; // the group has at least `row`
	if (next.ResetType == eAchieveResetType::StepRepeat && chain.Step >= next.AchieveSlot)
		chain.Step = chain.Value = 0;
	else if (next.ResetType == eAchieveResetType::StepChange)
		chain.Value = 0;
	return true;
}

int CountEarlierDeeds(const GameInfo& info, const AchieveRow& row)
{
	const AchieveGroupRef group = info.GetAchieveGroupInfo(row.GroupID);
	if (!group)
		return 0;
	const auto mission = std::ranges::find(group->AchieveGroupList, row.ID, &AchieveGroupData::TableID);
	// A negative value counts as nothing done, the same as a mission or group that is not held.
	return mission == group->AchieveGroupList.end() ? 0 : std::max(mission->CurrentValue, 0);
}
