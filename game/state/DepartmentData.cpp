/*
 * Fills the records of departments and their places from server messages, and passes them through
 * a SaveForm, where one routine serves both saving and loading. The table row and the TableID are
 * not stored but worked out again from the type and the place number, so these must be filled in
 * first.
 */
#include "game/state/DepartmentData.h"

#include "engine/core/Text.h"
#include "game/protocol/SchoolRecords.h"
#include "game/state/GameInfo.h"
#include "game/state/SaveForm.h"
#include "game/state/ServerTime.h"

// Keeps the address of the row, so the table must outlive this record.
DepartmentData::DepartmentData(const SchoolDepartmentRow& row) : DepartmentType(row.Type), Level(1), TableData(&row) {}

void DepartmentData::SetPktMsgDepartment(const GameInfo& info, const PktMsgDepartment::Info& department)
{
	DepartmentType = static_cast<eDepartmentType>(department.tp_);
	Level = department.expLv_.lv_;
	Exp = static_cast<int>(department.expLv_.exp_);
	TableData = info.GameTable->FindSchoolDepartment(static_cast<eDepartmentType>(department.tp_));
}

void DepartmentData::Keep(SaveForm& form, int index)
{
	form.Number(Format("Department_Type_{0}", index), DepartmentType);
	form.Number(Format("Department_Level_{0}", index), Level);
	form.Number(Format("Department_Exp_{0}", index), Exp);
	// The type has been read by now, and the row is looked up from it, since an address means
	// nothing in a later run.
	if (form.IsLoading())
		TableData = form.Info.GameTable->FindSchoolDepartment(DepartmentType);
}

// Places --------------------------------------------------------------------------------------------------------------

void DepartmentSlotData::Copy(const DepartmentSlotData& other) { *this = other; }

// IsLongest is not part of the message and keeps its former value. Type 3 and place 2 give the
// TableID 3 * 100 + 2 = 302.
void DepartmentSlotData::SetPktMsgDepartmentSlot(const PktMsgDepartment::Slot& slot)
{
	DepartmentType = static_cast<eDepartmentType>(slot.info_.tp_);
	SlotNum = slot.info_.slot_;
	UIDList.assign(slot.units_.begin(), slot.units_.end());
	EndTime = TimeParse(slot.endTM_);
	DepartmentPlayID = slot.playID_;
	TableID = GameInfo::GetDepartmentSlotID(DepartmentType, SlotNum);
}

void DepartmentSlotData::UpdatePktMsgDepartmentSlot(const PktMsgDepartment::Slot& slot) { EndTime = TimeParse(slot.endTM_); }

void DepartmentSlotData::Keep(SaveForm& form, int index)
{
	form.Number(Format("DepartmentSlotData_DepartmentType_{0}", index), DepartmentType);
	form.Number(Format("DepartmentSlotData_SlotNum_{0}", index), SlotNum);
	form.Count(Format("DepartmentSlotData_UIDList_Count_{0}", index), UIDList);
	for (size_t seat = 0; seat < UIDList.size(); seat++)
	{
		// As text: these ids keep all their digits.
		std::string uid = std::to_string(UIDList[seat]);
		form.Text(Format("DepartmentSlotData_UIDList_{0}_{1}", index, seat), uid);
		// When saving, this reads back the number just written; when loading, text that is no
		// number leaves the seat empty.
		if (!TryParseLong(uid, UIDList[seat]))
			UIDList[seat] = 0;
	}
	form.Time(Format("DepartmentSlotData_EndTime_{0}", index), EndTime);
	form.Number(Format("DepartmentSlotData_DepartmentPlayID_{0}", index), DepartmentPlayID);
	form.Flag(Format("DepartmentSlotData_IsLongest_{0}", index), IsLongest);
	TableID = GameInfo::GetDepartmentSlotID(DepartmentType, SlotNum);
}

// Type is set last and only when both cells are numbers; otherwise it stays NONE.
DepartmentConditionData::DepartmentConditionData(std::string_view type, std::string_view value)
{
	int number = 0;
	if (TryParseInt(type, number) && TryParseInt(value, Value))
		Type = static_cast<eDepartmentCondiType>(number);
}
