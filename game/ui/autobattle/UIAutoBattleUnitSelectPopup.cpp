/*
 * Edits a working copy of the waiting list, `_selUnitUIDArr`, in which 0 marks a free place.
 * SetData fills the copy and has to come before InitComponent, whose Rebuild needs the plan.
 * Clicks change the copy and call Renewal, which redraws in place; Rebuild also lists the
 * candidates anew after a change of order, filter or units. Saving writes the copy back, then
 * closes.
 */
#include "game/ui/autobattle/UIAutoBattleUnitSelectPopup.h"

#include "game/ui/common/Messages.h"
#include "game/ui/common/filter/UISortFilterPopup.h"
#include "game/ui/slots/UICharListSlot.h"

void UIAutoBattleUnitSelectPopup::OnAwake()
{
	kSelectUnitFList->Connect(
		[this] { return _selUnitUIDArr.size(); }, [this](UICharListSlot& row, int i) { UpdateEntry(row, i); });
	kUnitFList->Connect([this] { return _units.shown.size(); }, [this](UICharListSlot& row, int i) { UpdateCandidate(row, i); });
	kOrder->Connect(static_cast<int>(UISortFilterPopup::eType::AutoBattle_Unit), GameInfo::Notes().AutoBattleUnitFilter,
		[this] { Rebuild(); });
}

void UIAutoBattleUnitSelectPopup::SetData(PlanRef plan, std::function<void()> closed)
{
	_plan = std::move(plan);
	_callback = std::move(closed);
	// Keeps the positions, empty ones included, because the order of the array is the order of
	// waiting.
	std::ranges::transform(GameInfo::Instance().AutoBattleData.WaitUnitDataList, _selUnitUIDArr.begin(),
		[](const UnitRef& unit) { return unit ? unit->UnitUID : 0; });
}

void UIAutoBattleUnitSelectPopup::Rebuild()
{
	const GameInfo& info = GameInfo::Instance();
	_units = ListWaitCandidates(info, *_plan, info.AutoBattleUnitFilter, kOrder->isDescending);
	kSelectUnitFList->RefreshAllItem();
	kUnitFList->RefreshAllItem();
	Renewal();
}

void UIAutoBattleUnitSelectPopup::Renewal()
{
	// Free places may lie anywhere in the array, so they are counted. With 2 free of 6, the label
	// gets 4 and 6.
	const auto free = std::ranges::count(_selUnitUIDArr, 0);
	kSelectUnitFList->RefreshNotMoveAllItem();
	kUnitFList->RefreshNotMoveAllItem();
	kUnitEmptyLabel->SetActive(_units.shown.empty());
	kAutoSetBtnObj->SetEnabled(free > 0);
	kOrder->Refresh();
	kSelectUnitCountLabel->SetText(Text("AUTO_BATTLE_SelectCharater", std::ssize(_selUnitUIDArr) - free, _selUnitUIDArr.size()));
}

void UIAutoBattleUnitSelectPopup::ReEnable()
{
	FComponent::ReEnable();
	for (int64_t& uid : _selUnitUIDArr)
		if (!GameInfo::Instance().GetUnitData(uid)) // sold or used up on the unit screen
			uid = 0;
	// Candidates may have changed on the unit screen as well, so redrawing alone is not enough.
	Rebuild();
}

void UIAutoBattleUnitSelectPopup::UpdateEntry(UICharListSlot& row, int index)
{
	const UnitRef unit = GameInfo::Instance().GetUnitData(_selUnitUIDArr[static_cast<size_t>(index)]);
	if (!unit)
		return row.UpdateNoneSlot(index, true);
	row.UpdateSlot_UnitData(index, unit);
	row.SetCallBack([this, unit](UICharListSlot&) { OnCallback_UnitListClick(*unit); });
	row.SetPressCallBack(OpenUnitScreen);
}

void UIAutoBattleUnitSelectPopup::UpdateCandidate(UICharListSlot& row, int index)
{
	const UnitRef& unit = _units.shown[static_cast<size_t>(index)];
	const auto entry = std::ranges::find(_selUnitUIDArr, unit->UnitUID);
	row.UpdateSlot_UnitData(index, unit, _plan->battleType);
	row.SetBan(_units.IsBarred(unit));
	row.SetSelect(entry != _selUnitUIDArr.end());
	// The number is the place in the queue, from 1: a unit at index 1 shows 2. For an unselected
	// unit the value means nothing, and the first argument is false.
	row.SetNumber(entry != _selUnitUIDArr.end(), static_cast<int>(entry - _selUnitUIDArr.begin()) + 1);
	row.SetCallBack([this, unit](UICharListSlot&) { OnCallback_UnitListClick(*unit); });
	row.SetPressCallBack(OpenUnitScreen);
}

void UIAutoBattleUnitSelectPopup::OnCallback_UnitListClick(const UnitData& unit)
{
	const GameInfo& info = GameInfo::Instance();
	// Tested before MayField, so a unit that may no longer be fielded can still be taken out.
	// Removal leaves a gap that the next pick fills: 5, 7, 9 without 7 becomes 5, 0, 9, and
	// picking 8 gives 5, 8, 9.
	if (const auto entry = std::ranges::find(_selUnitUIDArr, unit.UnitUID); entry != _selUnitUIDArr.end())
		*entry = 0;
	else if (!MayField(info, *_plan, unit, true))
		return;
	else if (const auto free = std::ranges::find(_selUnitUIDArr, 0); free != _selUnitUIDArr.end())
		*free = unit.UnitUID;
	else
		return ShowToast(Text("OnAck_TeamSetNotice"));
	Renewal();
}

void UIAutoBattleUnitSelectPopup::OnClick_AutoSetBtn()
{
	// Draws on the eligible units, not on the shown ones. If the array is still all zeros
	// afterwards, nothing suitable was found and a toast says so.
	AutoFillWaitList(_selUnitUIDArr, _units.eligible);
	if (_selUnitUIDArr == WaitingUids{})
		ShowToast(Text("UnitSell_FilterSetEmpty"));
	Rebuild();
}

void UIAutoBattleUnitSelectPopup::OnClick_ResetUnitBtn()
{
	// Empties the working copy only; the saved list stays until the save button is used.
	_selUnitUIDArr = {};
	Renewal();
}

void UIAutoBattleUnitSelectPopup::OnClick_SaveBtn()
{
	// Saved before closing, because the callback run by CloseUI reads the list.
	SaveWaitList(GameInfo::Instance(), *_plan, _selUnitUIDArr);
	CloseUI();
}

void UIAutoBattleUnitSelectPopup::CloseUI()
{
	// Closes first, so the callback refreshes its owner when this popup is already on its way out.
	FComponent::CloseUI();
	Notify(_callback);
}
