/// The school's departments, to which the player sends units for some hours.
#pragma once

#include "engine/core/DateTime.h"
#include "game/tables/SchoolRows.h"
#include "schema/SchoolEnums.h"

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

class GameInfo;
class SaveForm;
struct PktMsgDepartment_Info;
struct PktMsgDepartment_Slot;

struct DepartmentData
{
	DepartmentData() = default;
	/// As a new account has it.
	explicit DepartmentData(const SchoolDepartmentRow& row);

	eDepartmentType DepartmentType = eDepartmentType::NONE;
	int Level = 0;
	int Exp = 0;
	const SchoolDepartmentRow* TableData = nullptr;

	int64_t Key() const { return static_cast<int64_t>(DepartmentType); }
	void SetPktMsgDepartment(const GameInfo& info, const PktMsgDepartment_Info& department);
	void Keep(SaveForm& form, int index);
};

/// One place of a department. A place without a record is not open yet.
struct DepartmentSlotData
{
	eDepartmentType DepartmentType = eDepartmentType::NONE;
	int SlotNum = 0;
	std::vector<int64_t> UIDList; // by seat; 0 for an empty one
	DateTime EndTime;             // not set: nobody is sent
	int DepartmentPlayID = 0;
	int TableID = 0;        // 302 is the second place of the third department
	bool IsLongest = false; // the player took the longest work there was, and gets a longer one with the department's level

	static int64_t KeyOf(eDepartmentType type, int slot) { return static_cast<int64_t>(type) * 100 + slot; }
	int64_t Key() const { return KeyOf(DepartmentType, SlotNum); }
	void SetPktMsgDepartmentSlot(const PktMsgDepartment_Slot& slot);
	/// The end alone.
	void UpdatePktMsgDepartmentSlot(const PktMsgDepartment_Slot& slot);
	void Copy(const DepartmentSlotData& other);
	void Keep(SaveForm& form, int index);
};

using DepartmentSlotRef = std::shared_ptr<const DepartmentSlotData>;

/// What a task of a department asks of the units.
struct DepartmentConditionData
{
	DepartmentConditionData() = default;
	/// Cells that are no numbers give a condition that never holds.
	DepartmentConditionData(std::string_view type, std::string_view value);

	eDepartmentCondiType Type = eDepartmentCondiType::NONE;
	int Value = 0;
	bool IsOn = false; // a unit that was placed fulfils it
};
