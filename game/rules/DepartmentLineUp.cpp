#include "game/rules/DepartmentLineUp.h"

#include "game/rules/AccountOptions.h"
#include "game/rules/School.h"
#include "game/state/GameInfo.h"

using enum eDepartmentType;

DepartmentData GetDepartment(const GameInfo& info, eDepartmentType type)
{
	if (const DepartmentData* department = info.DepartmentList.Look(static_cast<int64_t>(type)))
		return *department;
	const SchoolDepartmentRow* row =
		info.GameTable->FindSchoolDepartment([type](const SchoolDepartmentRow& each) { return each.Type == type; });
	return row ? DepartmentData(*row) : DepartmentData();
}

int GetTotalDepartmentLevel(const GameInfo& info)
{
	return GetDepartment(info, Physical).Level + GetDepartment(info, Research).Level + GetDepartment(info, Cheering).Level;
}

const SchoolDepartmentPlayRow* FindDepartmentPlay(const GameInfo& info, eDepartmentType type, int slot, int level)
{
	return info.GameTable->FindSchoolDepartmentPlay([=](const SchoolDepartmentPlayRow& row) {
		return row.Type == static_cast<int>(type) && row.Slot == slot && row.DepartmentLv == level;
	});
}

int GetDepartmentUnitExp(const GameInfo& info, const SchoolDepartmentPlayRow& play)
{
	const float bonus = GetAccountOptionValue_School(info, eAccountOptionType::AOUp_School_DepartmentRewardValue, play.Type);
	return play.UnitExp + TruncateToInt(std::max(bonus, 0.0f) * static_cast<float>(play.UnitExp));
}

std::vector<UnitRef> GetOwnedUnits(const GameInfo& info, std::span<const int64_t> uids)
{
	std::vector<UnitRef> units;
	for (const int64_t uid : uids)
		if (UnitRef unit = uid != 0 ? info.GetUnitData(uid) : nullptr; unit && unit->TableData)
			units.push_back(std::move(unit));
	return units;
}

bool SuitsDepartment(const UnitData& unit, eDepartmentType type)
{
	constexpr int kLeast = 3;
	return unit.TableData && (type == Physical || (type == Planning ? unit.Rarity : unit.Grade) >= kLeast);
}

bool HasAttribute(std::span<const UnitRef> units, eUnitAttributeType attribute)
{
	return std::ranges::any_of(units, [attribute](const UnitRef& unit) { return unit->TableData->AttributeType == attribute; });
}

/// Removes it from `units`. Null if none meets the condition.
static UnitRef TakeFirstFor(const DepartmentConditionData& condition, std::vector<UnitRef>& units)
{
	const auto found = std::ranges::find_if(units, [&](const UnitRef& unit) { return unit->IsDepartmentCondiCheck(condition); });
	if (found == units.end())
		return nullptr;
	const UnitRef unit = *found;
	units.erase(found);
	return unit;
}

bool MatchConditions(std::span<DepartmentConditionData> conditions, std::vector<UnitRef> units)
{
	for (DepartmentConditionData& condition : conditions)
		condition.IsOn = TakeFirstFor(condition, units) != nullptr;
	return std::ranges::all_of(conditions, &DepartmentConditionData::IsOn);
}

bool CanStartWork(const SchoolDepartmentPlayRow& play, const std::vector<UnitRef>& units)
{
	if (units.empty() || play.Type == static_cast<int>(Physical))
		return !units.empty();
	std::vector<DepartmentConditionData> conditions = GetDepartmentCondiList(play);
	return std::ssize(units) >= play.ReqNum && MatchConditions(conditions, units);
}

void AutoFillWork(
	std::vector<UnitRef>& lineUp, std::vector<UnitRef> pool, std::vector<DepartmentConditionData> conditions, size_t seats)
{
	MatchConditions(conditions, lineUp);
	for (const DepartmentConditionData& condition : conditions)
		if (lineUp.size() < seats && !condition.IsOn)
			if (UnitRef unit = TakeFirstFor(condition, pool))
				lineUp.push_back(std::move(unit));
	for (const UnitRef& unit : pool)
		if (lineUp.size() < seats)
			lineUp.push_back(unit);
}

void AutoFillCheering(std::vector<UnitRef>& lineUp, std::span<const UnitRef> pool, size_t seats)
{
	for (const UnitRef& unit : pool)
		if (lineUp.size() < seats && !HasAttribute(lineUp, unit->TableData->AttributeType))
			lineUp.push_back(unit);
}

void FreeFromOtherSlots(GameInfo& info, const DepartmentSlotData& started)
{
	for (DepartmentSlotData& other : info.DepartmentSlotList.Mutable())
		for (const int64_t uid : started.UIDList)
			if (&other != &started && uid != 0) // empty seats stay
				std::erase(other.UIDList, uid);
}

std::vector<DepartmentSlotData> GetRestartableSlots(const GameInfo& info)
{
	std::vector<DepartmentSlotData> slots;
	for (const DepartmentSlotRef& slot : info.DepartmentSlotList)
	{
		const SchoolDepartmentPlayRow* play = info.GameTable->FindSchoolDepartmentPlay(slot->DepartmentPlayID);
		if (!play || GetDepartmentState(info, slot.get()) != eDepartmentState::Wait)
			continue;
		const std::vector<UnitRef> units = GetOwnedUnits(info, slot->UIDList);
		const bool isWhole = std::ssize(units) + std::ranges::count(slot->UIDList, 0) == std::ssize(slot->UIDList);
		const auto isBusy = [&info](const UnitRef& unit) { return unit->IsDepartmentEquipUnit(info); };
		if (isWhole && std::ranges::none_of(units, isBusy) && CanStartWork(*play, units))
			slots.push_back(*slot);
	}
	return slots;
}

bool SetIdleWorkLevel(GameInfo& info, int level)
{
	bool isAnySet = false;
	for (DepartmentSlotData& slot : info.DepartmentSlotList.Mutable())
	{
		const DepartmentData* department = info.DepartmentList.Look(static_cast<int64_t>(slot.DepartmentType));
		if (!department || GetDepartmentState(info, &slot) != eDepartmentState::Wait)
			continue;
		if (const auto* play = FindDepartmentPlay(info, slot.DepartmentType, slot.SlotNum, std::min(department->Level, level)))
		{
			slot.DepartmentPlayID = play->ID;
			isAnySet = true;
		}
	}
	return isAnySet;
}
