// What the player does in the storeroom: look at things, sell and lock them.
#include "game/ui/artifact/UIInventoryPopup.h"

#include "game/requests/ArtifactRequests.h"
#include "game/requests/UnitRequests.h"
#include "game/rules/Locks.h"
#include "game/rules/Precious.h"
#include "game/screens/CommonUIManager.h"
#include "game/ui/artifact/UICoreLevelUpPopup.h"
#include "game/ui/artifact/UISlotBuyPopup.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/filter/UISortFilterPopup.h"
#include "game/ui/common/info/CoreInfoPopups.h"
#include "game/ui/common/info/UISellConfirmPopup.h"
#include "game/ui/common/info/UIUnitInfoPopup.h"
#include "game/ui/unit/UIUnitPopup.h"

using enum UIInventoryPopup::eUIModeType;

// Outside the modes a tap opens the unit's details; in a mode it selects or deselects. The index
// is remembered even if the tap is then refused.
void UIInventoryPopup::OnTapUnit(int index)
{
	const GameInfo& info = GameInfo::Instance();
	const UnitRef unit = _unitList[static_cast<size_t>(_selIndex = index)];
	if (_modeType == None)
		Manager().ShowUI<UIUnitInfoPopup>([unit](UIUnitInfoPopup& popup) { popup.SetData_Unit(unit); });
	else if (_modeType == Sell && !IsCheckUnitLockState(info, unit->LockState(info), "Sales_Unavailable_Msg"))
		return;
	else if (_selectedUnits.Toggle(unit, SelectionLimit()))
		Redraw();
	else
		ShowToast(Text(_modeType == Sell ? "UnitSell_Error_Maximum_Selection_Count" : "UnitLock_Error_Maximum_Selection_Count"));
}

// Works like a tap on a unit, with the lock rules for the sale of cores.
void UIInventoryPopup::OnTapCore(int index)
{
	const GameInfo& info = GameInfo::Instance();
	const ArtifactRef core = _artifactList[static_cast<size_t>(_selIndex = index)];
	if (_modeType == None)
		Manager().ShowUI<UICoreInfoPopup>([core](UICoreInfoPopup& popup) { popup.SetData(core); });
	else if (_modeType == Sell && !IsCheckArtifactSellLockState(info, core->LockState()))
		return;
	else if (_selectedCores.Toggle(core, SelectionLimit()))
		Redraw();
	else
		ShowToast(
			Text(_modeType == Sell ? "EquipSell_Error_Maximum_Selection_Count" : "EquipLock_Error_Maximum_Selection_Count"));
}

void UIInventoryPopup::OpenFilter()
{
	const auto kind = IsCoreTab() ? UISortFilterPopup::eType::Inven_Core : UISortFilterPopup::eType::Inven_Unit;
	// The popup works on its own copy of the filter. The list's filter changes only when the
	// player applies it, and only if this screen still exists.
	const auto apply = [self = Ref<UIInventoryPopup>(this)](const FilterData& filter) {
		if (!self)
			return;
		self->Filter().Copy(filter);
		self->RenewalWithScroll();
	};
	Manager().ShowUI<UISortFilterPopup>(
		[kind, apply, filter = Filter()](UISortFilterPopup& popup) { popup.SetData(kind, filter, apply); });
}

void UIInventoryPopup::OnClick_SellAutoSelect()
{
	// The units already chosen are passed along, so that the search for spare ones can take them
	// into account.
	if (IsUnitTab())
		_selectedUnits.Fill(ListSpare(GameInfo::Instance(), _unitList, _selectedUnits.Items(), eUnitUse::Sale), SelectionLimit());
	if (IsCoreTab())
	{
		// A copy is thinned out, since the original is the list on the screen. A tap refuses only
		// locked cores; this choice also passes over precious ones, which the player can still
		// tap.
		std::vector<ArtifactRef> spare = _artifactList;
		std::erase_if(
			spare, [](const ArtifactRef& core) { return core->LockState() != eArtifactLockFlag::None || IsPrecious(*core); });
		_selectedCores.Fill(spare, SelectionLimit());
	}
	Redraw();
}

void UIInventoryPopup::OnClick_SellConfirm()
{
	const GameInfo& info = GameInfo::Instance();
	// Runs after the sale and leaves the mode before the list is rebuilt.
	const auto sold = [self = Ref<UIInventoryPopup>(this)] {
		if (!self)
			return;
		self->ChangeMode(None);
		self->RenewalWithScroll();
	};
	if (IsCoreTab() && _selectedCores.Count() > 0)
		Manager().ShowUI<UISellConfirmPopup>(
			[sold, cores = _selectedCores.Items()](UISellConfirmPopup& popup) { popup.SetData_Artifact(cores, sold); });
	// After a sale of cores the method ends here as well, since the tab is not that of the units.
	if (!IsUnitTab() || _selectedUnits.Count() == 0)
		return;
	// The last unit cannot be sold: of 5 units 4 may go, but not 5. Cores have no such limit.
	if (_selectedUnits.Count() >= info.UnitList.size())
		return ShowMessage(Text("NoticeTitle"), Text("UnitSell_Error_SlotEmpty"));
	Manager().ShowUI<UISellConfirmPopup>(
		[sold, units = _selectedUnits.Items()](UISellConfirmPopup& popup) { popup.SetData_Unit(units, sold); });
}

Task UIInventoryPopup::OnClick_LockConfirm()
{
	// On the unit tab only the units count; on any other, it must be the core tab with something
	// chosen.
	if (IsUnitTab() ? _selectedUnits.Count() == 0 : !IsCoreTab() || _selectedCores.Count() == 0)
		co_return;
	const auto block = CommonUIManager::Instance().HoldBlock();
	const Request request =
		IsUnitTab() ? Send_ReqUnitSetState(_selectedUnits.Items()) : Send_ReqArtifactSetState(_selectedCores.Items());
	const Reply reply = co_await request;
	// After a failure the mode and the selection stay, so the player can try again.
	if (!reply)
		co_return;
	ShowToast(Text("OnAck_LockChange"));
	OnClick_Cancel();
}

void UIInventoryPopup::OnClick_Cancel()
{
	ChangeMode(None);
	Redraw();
}

// Every tab but that of the units offers places for artifacts.
void UIInventoryPopup::OnClick_AddCount() { OfferMoreSlots(IsUnitTab() ? eSlotType::UNIT : eSlotType::ARTIFACT); }
