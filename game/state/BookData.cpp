/*
 * Links the player's book entries, unit sets and top level rewards to their table rows, and works
 * out which rewards can be taken. Saves hold just the identifying numbers and the flag; rows and
 * whatever derives from them are found again by LoadTable after loading.
 */
#include "game/state/BookData.h"

#include "game/state/Cells.h"
#include "game/state/GameInfo.h"
#include "game/state/SaveForm.h"

BookData::BookData(const GameInfo& info, eREWARDTYPE group, int index, bool flag) : GroupType(group), Index(index), Flag(flag)
{
	LoadTable(info);
}

void BookData::LoadTable(const GameInfo& info)
{
	// Group and index together identify a row. Without one TableID becomes 0, and the entry keeps
	// its own numbers.
	TableData = info.GameTable->FindBook([this](const BookRow& row) { return row.GroupID == GroupType && row.Idx == Index; });
	TableID = TableData ? TableData->TableID : 0;
}

void BookData::Keep(SaveForm& form, int index)
{
	form.Number(Format("BookData_GroupType_{0}", index), GroupType);
	form.Number(Format("BookData_Index_{0}", index), Index);
	form.Flag(Format("BookData_Flag_{0}", index), Flag);
	if (form.IsLoading())
		LoadTable(form.Info);
}

// Relations -----------------------------------------------------------------------------------------------------------

RelationData::RelationData(const GameInfo& info, int id, bool flag) : Id(id), Flag(flag) { LoadTable(info); }

void RelationData::LoadTable(const GameInfo& info)
{
	TableData = info.GameTable->FindUnitRelation(Id);
	// Emptied first, so that loading again doesn't append the units a second time. A cell
	// "101/102" yields two units.
	CollectionUnitList.clear();
	if (TableData)
		ForEachNumber(TableData->UnitList, [this](int unit) { CollectionUnitList.push_back(unit); });
	// Progress starts over with the list, so Refresh has to follow before IsCanGetReward can say
	// yes.
	CollectUnitCount = 0;
	IsAllUnitCollect = false;
}

void RelationData::Refresh(const GameInfo& info)
{
	const auto isCollected = [&info](int unit) { return info.CheckBook(eREWARDTYPE::UNIT, unit); };
	CollectUnitCount = static_cast<int>(std::count_if(CollectionUnitList.begin(), CollectionUnitList.end(), isCollected));
	IsAllUnitCollect = CollectUnitCount >= static_cast<int>(CollectionUnitList.size());
}

void RelationData::Keep(SaveForm& form, int index)
{
	form.Number(Format("RelationData_Id_{0}", index), Id);
	form.Flag(Format("RelationData_Flag_{0}", index), Flag);
	if (form.IsLoading())
		LoadTable(form.Info);
}

// Units at the highest level ------------------------------------------------------------------------------------------

UnitMaxLvData::UnitMaxLvData(const GameInfo& info, int id, bool flag) : Id(id), Flag(flag) { LoadTable(info); }

void UnitMaxLvData::LoadTable(const GameInfo& info) { TableData = info.GameTable->FindUnitMaxLvReward(Id); }

UnitMaxLvData::eState UnitMaxLvData::State(const GameInfo& info) const
{
	// This comes before the flag: a reward without a row, or on a page that isn't enabled, reports
	// NotYet even if it was taken.
	if (!TableData || !info.IsEnableBookIndex(TableData->Order))
		return NotYet;
	if (Flag)
		return Taken;
	const std::vector<int>& highest = info.GameConfig.UnitMaxLevelByGrade;
	// The bar is the limit of the highest grade, whatever the unit's own grade. With limits 10,
	// 20, 30 and UnitMaxGrade 2, a unit needs level 30, so one at the limit of a lower grade
	// doesn't qualify.
	const auto grade = static_cast<size_t>(info.GameConfig.UnitMaxGrade);
	if (grade >= highest.size())
		return NotYet;
	for (const UnitRef& unit : info.UnitList)
		if (unit->TableID == TableData->TargetUnitID && unit->Level >= highest[grade])
			return CanGetReward;
	return NotYet;
}

void UnitMaxLvData::Keep(SaveForm& form, int index)
{
	form.Number(Format("MaxLvData_Id_{0}", index), Id);
	form.Flag(Format("MaxLvData_Flag_{0}", index), Flag);
	if (form.IsLoading())
		LoadTable(form.Info);
}
