/// Picks the units that wait to step into a run of repeated battles, in order. Only its save button changes
/// `AutoBattleData.WaitUnitDataList`.
#pragma once

#include "game/rules/RepeatRules.h"
#include "game/ui/team/UIUnitSelectUnit.h"

class UIAutoBattleUnitSelectPopup : public FComponent
{
	FIELDS(
		UIAutoBattleUnitSelectPopup, kSelectUnitCountLabel, kSelectUnitFList, kUnitFList, kUnitEmptyLabel, kAutoSetBtnObj, kOrder)
	OPERATIONS(UIAutoBattleUnitSelectPopup, OnClick_AutoSetBtn, OnClick_ResetUnitBtn, OnClick_SaveBtn)

public:
	/// `closed` runs however it closes.
	void SetData(PlanRef plan, std::function<void()> closed);

	void InitComponent() override { Rebuild(); }
	void Renewal() override;
	void ReEnable() override;
	void CloseUI() override;

protected:
	void OnAwake() override;

private:
	void Rebuild();
	void UpdateEntry(UICharListSlot& row, int index);
	void UpdateCandidate(UICharListSlot& row, int index);
	void OnCallback_UnitListClick(const UnitData& unit);
	void OnClick_AutoSetBtn();
	void OnClick_ResetUnitBtn();
	void OnClick_SaveBtn();

	Label* kSelectUnitCountLabel = nullptr;
	FList *kSelectUnitFList = nullptr, *kUnitFList = nullptr;
	Object* kUnitEmptyLabel = nullptr;
	Button* kAutoSetBtnObj = nullptr;
	UnitListOrder* kOrder = nullptr;
	PlanRef _plan;
	std::function<void()> _callback;
	WaitingUids _selUnitUIDArr{};
	PickerList _units;
};
