/// The line-up editor, of a department's work slot or of a cheering deck.
#pragma once

#include "game/requests/Request.h"
#include "game/screens/FList.h"
#include "game/screens/FTab.h"
#include "game/ui/school/departments/DepartmentSlots.h"
#include "game/ui/summon/RarityUnits.h"

// One of the SetData overloads has to run before InitComponent, and InitComponent before Renewal,
// as each uses what the previous one stored.
class UISchoolDepartmentDetailPopup : public FComponent
{
	FIELDS(UISchoolDepartmentDetailPopup, kInfoSpr, kNameLabel, kTimeLabel, kFigureTex, kStartBtn, kCondiObj, kCondiHeading,
		kCondiUnitList, kBuffObj, kBuffValueLabel, kLamps, kTeamGrid, kCharSlotList, kRareValueList, kUnitFList, kOrderToggle,
		kFilterToggle, kEmptyLabel, kSelectClearBtn, kAutoSetBtn)
	OPERATIONS(UISchoolDepartmentDetailPopup, OnClick_SelectClear, OnClick_AutoFill, OnClick_Start)

public:
	// Both overloads keep pointers to the rows, which have to outlive the popup.
	void SetData(const SchoolDepartmentSlotRow& slot, const SchoolDepartmentPlayRow& play);
	void SetData(const SchoolCheeringSlotRow& deck);

	void InitComponent() override;
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	// The type alone tells the two uses apart. The deck members count only while this is true, and
	// the slot and play rows only while it is false, so the others may hold old values.
	bool IsDeck() const { return _departmentType == eDepartmentType::Planning; }
	bool IsChosen(const UnitRef& unit) const { return std::ranges::count(_selUnitList, unit) > 0; }
	/// Whether it is busy somewhere else.
	bool IsDepartmentEquipUnit(const UnitData& unit) const;
	static std::string BusyReason(bool isDone);
	/// Names the busy members in a toast.
	bool IsCheckSelectUnit() const;
	// Null past the end of the line-up, which a seat draws as empty.
	UnitRef UnitAt(size_t seat) const { return seat < _selUnitList.size() ? _selUnitList[seat] : nullptr; }
	UICharListSlot::OnClickSlotCallBack SelectOnClick();
	void ShowDeck();
	void ShowWork();

	// Takes the unit by value, so it stays valid while the line-up is changed and the rows are
	// redrawn.
	void OnCallBack_SelUnit(UnitRef unit);
	bool OnCallBack_OrderToggle(int index, SelectEvent cause);
	bool OnCallBack_FilterToggle(SelectEvent cause);
	void OnClick_SelectClear();
	void OnClick_AutoFill();
	void OnClick_Start() { IsDeck() ? SaveDeck() : StartWork(); }
	void SaveDeck();
	void StartWork();
	// Closes the popup only on a successful reply.
	void CloseAfter(const Request& request);

	Label *kNameLabel = nullptr, *kTimeLabel = nullptr, *kBuffValueLabel = nullptr;
	Picture* kFigureTex = nullptr;
	Sprite* kInfoSpr = nullptr; // only as high as the conditions need
	Object *kCondiObj = nullptr, *kCondiHeading = nullptr, *kBuffObj = nullptr, *kEmptyLabel = nullptr;
	std::vector<UIDepartmentCondiUnit*> kCondiUnitList;
	UIAttributeLampsUnit* kLamps = nullptr;
	Grid* kTeamGrid = nullptr;
	std::vector<UIDepartmentUnitSlot*> kCharSlotList;
	std::vector<UIRareValueUnit*> kRareValueList;
	FList* kUnitFList = nullptr;
	FToggle *kOrderToggle = nullptr, *kFilterToggle = nullptr;
	Button *kStartBtn = nullptr, *kSelectClearBtn = nullptr, *kAutoSetBtn = nullptr;

	eDepartmentType _departmentType = eDepartmentType::NONE;
	const SchoolDepartmentSlotRow* _slotTableData = nullptr;
	const SchoolDepartmentPlayRow* _playTableData = nullptr;
	const SchoolCheeringSlotRow* _deckTableData = nullptr;
	DeckData _deckData; // as it is saved
	// How many units the line-up may hold now; renewed by ShowDeck or ShowWork.
	size_t _maxSlot = 0;
	// The first holds the units that suit the department, the second those of them that pass the
	// filter, in display order. The last is the line-up: its order is the seat order, with the
	// newest member at the end.
	std::vector<UnitRef> _unitList, _filterdUnitList, _selUnitList;
	FilterData _filterData;
	bool _isDescending = true;
	// Makes the next Renewal refresh the whole list instead of keeping its position.
	bool _isRefreshScroll = false;
};
