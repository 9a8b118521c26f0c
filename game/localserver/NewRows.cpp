/*
 * Brings a saved account up to the present tables by adding records for rows it does not know yet.
 * Books, bonds, level rewards and departments go through AddMissing, which compares keys. Missions
 * need more care, as they live in groups: whole groups are added first, then AddMissions completes
 * each group.
 */
#include "game/localserver/NewRows.h"

#include "game/state/AchieveData.h"
#include "game/state/BookData.h"
#include "game/state/DepartmentData.h"
#include "game/state/GameInfo.h"

#include <algorithm>

// The key alone decides. A record that the account already holds is kept with its progress, and
// the new one is dropped.
template <class Record>
static void AddMissing(RecordList<Record>& list, Record record)
{
	if (!list.Look(record.Key()))
		list.Add(std::move(record));
}

/// Only one mission of each slot is open at a time.
static void AddMissions(const GameInfo& info, AchieveGroupInfo& group)
{
	std::vector<AchieveGroupData>& held = group.AchieveGroupList;
	// Serves as a template of what the tables now list for the group; only missions that `held`
	// lacks are copied from it.
	AchieveGroupInfo fresh;
	fresh.Init(info, group.GroupID);
	for (AchieveGroupData mission : fresh.AchieveGroupList)
	{
		if (std::ranges::count(held, mission.TableID, &AchieveGroupData::TableID) > 0)
			continue;
		// As `held` grows within the loop, two new missions for a free slot do not both open: the
		// first starts at 0, the second is closed. A held mission without a table row occupies no
		// slot.
		const bool isSlotTaken = std::ranges::any_of(held, [&mission](const AchieveGroupData& other) {
			return other.TableData && other.TableData->AchieveSlot == mission.TableData->AchieveSlot &&
				other.CurrentValue != AchieveGroupData::kClosed;
		});
		mission.CurrentValue = isSlotTaken ? AchieveGroupData::kClosed : 0;
		held.push_back(mission);
	}
}

void AddNewRows(GameInfo& info)
{
	const GameTable& tables = *info.GameTable;
	for (const BookRow& row : tables.Books)
		AddMissing(info.BookDataList, BookData(row));
	for (const UnitRelationRow& row : tables.UnitRelations)
		AddMissing(info.RelationList, RelationData(info, row.ID, false));
	for (const UnitMaxLvRewardRow& row : tables.UnitMaxLvRewards)
		AddMissing(info.UnitMaxLvList, UnitMaxLvData(info, row.Idx, false));
	for (const SchoolDepartmentRow& row : tables.SchoolDepartments)
		AddMissing(info.DepartmentList, DepartmentData(row));
	// Beside the step in progress, so that what was done before a mission's turn counts for it
	for (const AchieveRow& row : tables.Achieves)
		if (row.ResetType == eAchieveResetType::StepChange && !info.AchieveGroupInfoList.Look(row.GroupID))
			info.AchieveGroupInfoList.Add().Init(info, row.GroupID);
	// Also visits the groups just added, which already have their missions and so gain nothing.
	for (AchieveGroupInfo& group : info.AchieveGroupInfoList.Mutable())
		AddMissions(info, group);
}
