// What the player does in the unit screen: tabs, list and figure.
#include "game/ui/unit/UIUnitPopup.h"

#include "game/requests/UnitRequests.h"
#include "game/rules/Locks.h"
#include "game/screens/Bars.h"
#include "game/ui/artifact/UISlotBuyPopup.h"
#include "game/ui/common/DoubleTap.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/filter/UISortFilterPopup.h"
#include "game/ui/common/info/UISellConfirmPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/lobby/LobbyUIManager.h"
#include "game/ui/slots/UICharListSlot.h"
#include "game/ui/unit/UIUnitGrowthUnit.h"

using enum UIUnitPopup::eTabType;

// Tabs ---------------------------------------------------------------------------------------------------------------

bool UIUnitPopup::OnCallBack_MainTab(eTabType tab)
{
	// Returning false refuses the change. The test for a selected unit has to stand before
	// IsCheckTabUnit, which gets it dereferenced.
	if (IsPlayAnimtion() || tab == _selectTab || !_selUnitData || !IsCheckTabUnit(tab, *_selUnitData))
		return false;
	const eTabType before = std::exchange(_selectTab, tab);
	// Entering or leaving Weapon, or leaving Relation, selects the same unit again and rebuilds
	// the figure. A change from Information to Upgrade, for instance, leaves the figure as it is.
	if (tab == Weapon || before == Weapon || before == Relation)
	{
		SetSelectUnit_Index(_selIndex);
		ChangeUnitModel();
	}
	// Each change of the main tab starts the upgrade tab at LevelUp again.
	_upgradeTab = eUpgradeTabType::LevelUp;
	Renewal();
	PlayAnimtion("TAP_UnitPopup");
	return true;
}

bool UIUnitPopup::OnCallBack_UpgradeTab(eUpgradeTabType tab)
{
	if (IsPlayAnimtion() || tab == _upgradeTab)
		return false;
	_upgradeTab = tab;
	kGrowthUnit->HideMaterialSelectPopup(true);
	Renewal();
	PlayAnimtion("TAP_UnitPopup_UpgradeTab");
	return true;
}

void UIUnitPopup::OnCallBack_SkillSlot(int index)
{
	if (IsPlayAnimtion())
		return;
	const GameInfo& info = GameInfo::Instance();
	// The toast only informs: a skill that needs a higher evolution is still selected below.
	if (const UnitSkillRow* skill = GetOwnSkill(info, *_selUnitData, index).TableData;
		skill && _selUnitData->Evolution < skill->NeedEvolLv)
		ShowToast(Text("OnAck_UnitSkillUpFailed", skill->NeedEvolLv));
	// exchange stores the new index and returns the old one, so a tap on the skill already
	// selected stops here.
	if (std::exchange(_selSkillIndex, index) == index)
		return;
	kGrowthUnit->HideMaterialSelectPopup(true);
	kGrowthUnit->Show(CurrentStep());
	PlayAnimtion("TAP_UnitPopup_SkillTab");
}

void UIUnitPopup::OnCallBack_Grown(const GrowthStep& step)
{
	// The list is rebuilt first, and the unit is then found again by its uid, because its index
	// may have changed.
	SetUnitList();
	SetSelectUnit_UID(step.unit->UnitUID);
	// The step may have taken the unit out of the filter.
	const bool isStillListed = _selUnitData == step.unit;
	// The skill index belongs to the unit that has grown and would mean nothing for another one
	// selected in its place.
	if (isStillListed)
		_selSkillIndex = step.skillIndex;
	// A skill step leaves the figure alone, unless the selection has passed to another unit.
	if (step.kind != eGrowth::Skill || !isStillListed)
		ChangeUnitModel();
	_isRefreshScroll = true;
	Renewal();
}

// The list's controls ------------------------------------------------------------------------------------------------

void UIUnitPopup::OnCallBack_CharListSlot(const UICharListSlot& slot)
{
	if (slot.Index == _selIndex || !IsCheckTabUnit(_selectTab, *slot.Unit))
		return;
	SetSelectUnit_Index(slot.Index);
	ChangeUnitModel();
	Renewal();
}

void UIUnitPopup::OpenFilter()
{
	// The filter popup can call back after this screen has gone; self is then empty and the filter
	// is dropped.
	const auto apply = [self = Ref(*this)](const FilterData& edited) {
		if (self)
			self->OnCallBack_ApplyFilter(edited);
	};
	Manager().ShowUI<UISortFilterPopup>([filter = _filterData, apply](UISortFilterPopup& popup) {
		popup.SetData(UISortFilterPopup::eType::Inven_Unit, filter, apply);
	});
}

void UIUnitPopup::OnCallBack_ApplyFilter(const FilterData& filter)
{
	_filterData.Copy(filter);
	// These two tabs fall back to Information before the new selection is made; other tabs stay
	// open.
	if (_selectTab == Weapon || _selectTab == Relation)
		_selectTab = Information;
	SetUnitList();
	SetSelectUnit_UID(SelectedUID());
	ShowSelection();
}

void UIUnitPopup::OnClick_WideUnitOpen()
{
	// Taps are ignored while the list is opening or closing, so it cannot be turned round halfway.
	if (kWideUnitAni->IsPlaying())
		return;
	kGrowthUnit->HideMaterialSelectPopup(false);
	PlayWideListAnimation(!_isUnitWideShow);
	Renewal();
}

// Moves one place in the given direction, going round at the ends, and skips units that the
// present tab refuses. Adding count keeps the remainder from being negative: from index 0 of 5, a
// step of -1 gives (0 - 1 + 5) % 5 = 4. The loop also stops on returning to the start, so if no
// other unit will do the same one is selected again. The list must not be empty, as its size is
// the divisor.
void UIUnitPopup::StepSelection(int direction)
{
	const int count = static_cast<int>(_filteredUnitList.size());
	int index = _selIndex;
	do
		index = (index + direction + count) % count;
	while (index != _selIndex && !GetTabRefusal(_selectTab, *_filteredUnitList[static_cast<size_t>(index)]).empty());
	SetSelectUnit_Index(index);
	ShowSelection();
}

void UIUnitPopup::OnClick_AddUnitSlot() { OfferMoreSlots(eSlotType::UNIT); }

// The figure's controls ----------------------------------------------------------------------------------------------

Task UIUnitPopup::OnClick_UnitLock()
{
	const Request request = Send_ReqUnitSetState({ _selUnitData });
	const Reply reply = co_await request;
	// If the request fails, the coroutine ends without the toast that announces the change.
	if (!reply)
		co_return;
	ShowToast(Text("OnAck_LockChange"));
	co_await IgnoreSecondTap(); // which would take the change back
}

void UIUnitPopup::OnClick_UnitSell()
{
	const GameInfo& info = GameInfo::Instance();
	if (!IsCheckUnitLockState(info, _selUnitData->LockState(info), "Sales_Unavailable_Msg"))
		return;
	// The last unit cannot be sold: with a single one the message appears instead of the
	// confirmation.
	if (info.UnitList.size() < 2)
		return ShowMessage(Text("NoticeTitle"), Text("UnitSell_Error_SlotEmpty"));
	// Runs after the confirmation, when this screen may already be gone, hence the test of self.
	const auto sold = [self = Ref(*this)] {
		if (self)
			self->OnCallBack_SellResult();
	};
	Manager().ShowUI<UISellConfirmPopup>(
		[unit = _selUnitData, sold](UISellConfirmPopup& popup) { popup.SetData_Unit({ unit }, sold); });
}

void UIUnitPopup::OnCallBack_SellResult()
{
	SetUnitList();
	// Goes by index and not by uid, since the sold unit can no longer be found.
	SetSelectUnit_Index(_selIndex);
	ShowSelection();
}

void UIUnitPopup::OnClick_ZoomIn() { LobbyUnitManager::Instance().ZoomIn(); }

void UIUnitPopup::OnClick_ZoomOut() { LobbyUnitManager::Instance().ZoomOut(); }

void UIUnitPopup::OnClick_Summon()
{
	if (LobbyUIManager* lobby = LobbyUIManager::Instance())
		lobby->DirectMoveUI(eScreen::PortalPopup);
}

void UIUnitPopup::OnClick_BulkGradeUp() { Manager().ShowUI(eScreen::BulkGradeUpPopup); }

void UIUnitPopup::OnClick_IcreaseBtn()
{
	// Put away before the next increase starts, so the change shown for the previous one does not
	// stay.
	kStatsChangeUnit->SetActive(false);
	kGrowthUnit->Increase();
}

// Tutorial -----------------------------------------------------------------------------------------------------------

void UIUnitPopup::OnClick_TutorialTraining() { kMenuTab->SetTab(static_cast<int>(Upgrade), SelectEvent::Click); }

void UIUnitPopup::OnClick_TutorialUnitMatSlot() { kGrowthUnit->ClickFirstMaterialSlot(); }

void UIUnitPopup::OnClick_TutorialSelectMatSlot() { kGrowthUnit->ClickFirstListedMaterial(); }

// The handler is called by its name as text, so renaming that operation has to be followed here;
// the compiler will not notice.
void UIUnitPopup::OnClick_TutorialHomeBtn() { CallNearest(Owner().FindInTree<UIBackHomeUnit>()->Owner(), "OnClick_LobbyBtn"); }
