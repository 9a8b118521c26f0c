/// The deck picker of the preparation screen: the player's units, filtered and sorted. A tap adds or removes one.
#pragma once

#include "engine/widget/Button.h"
#include "game/rules/DeckEditing.h"
#include "game/screens/FList.h"
#include "game/screens/FTab.h"

class UICharListSlot;

/// A long press in any list of units before a battle.
void OpenUnitScreen(const UICharListSlot& slot);

/// The filter and order switches above a list of units. Template: Widget/UnitListOrder.
class UnitListOrder : public FUnit
{
	FIELDS(UnitListOrder, kFilterToggle, kOrderToggle, isDescending)

public:
	/// `list` is a UISortFilterPopup::eType. The filter is edited in place, and must outlive this.
	void Connect(int list, FilterData& filter, std::function<void()> changed);
	void Refresh();

	bool isDescending = true;

private:
	FToggle *kFilterToggle = nullptr, *kOrderToggle = nullptr;
	FilterData* _filterData = nullptr;
};

class UIUnitSelectUnit : public FUnit
{
	FIELDS(UIUnitSelectUnit, kUnitFList, kUnitEmptyLabel, kAutoSetBtn, kSelectClearBtn, kOrder, kUnitCountLabel)
	OPERATIONS(UIUnitSelectUnit, OnClick_AutoTeamDispose, OnClick_SelectClear, OnClick_RelationBtn, OnClick_AddUnitSlot)

public:
	/// Once, before the first data.
	void Connect();
	/// Sorts anew and scrolls to the start. The callback gets the slot that was filled, or kNoSlot after any other change.
	void SetData(PlanRef plan, std::function<void(int slot)> unitChangeCallback);
	/// After the deck has changed: order and scroll position stay.
	void UpdateUnit();
	/// After the units have changed.
	void RefreshUnit();
	void OnClick_TutorialFirstUnitSelect(int index);

private:
	void InitUnit();
	void UpdateUnitList(UICharListSlot& row, int index);
	void OnCallBack_SelUnit(const UnitData& unit);
	void OnClick_AutoTeamDispose();
	void OnClick_SelectClear();
	void OnClick_RelationBtn();
	void OnClick_AddUnitSlot();

	FList* kUnitFList = nullptr;
	Object* kUnitEmptyLabel = nullptr;
	Button *kAutoSetBtn = nullptr, *kSelectClearBtn = nullptr;
	UnitListOrder* kOrder = nullptr;
	Label* kUnitCountLabel = nullptr;
	PlanRef _plan;
	std::function<void(int)> _unitChangeCallback;
	PickerList _units;
	std::vector<int> _recUnitTIDList;
};
