/*
 * Shows one of three lists, chosen by the tab, and lets units and cores be marked for selling or
 * locking. Renewal builds the current tab's list from GameInfo and then draws it, while Redraw
 * only draws what is already listed, which is enough when the mode or the selection changes. Row
 * callbacks keep an index into the list they were drawn from, so a rebuilt list has to be drawn
 * again before its rows are used. The mode outlives a change of tab, which is why much of the
 * drawing asks for both tab and mode.
 */
#include "game/ui/artifact/UIInventoryPopup.h"

#include "game/base/Formats.h"
#include "game/rules/Artifacts.h"
#include "game/rules/Locks.h"
#include "game/rules/Names.h"
#include "game/rules/UnitLists.h"
#include "game/rules/UnitValues.h"
#include "game/state/ItemData.h"
#include "game/ui/artifact/UICoreLevelUpPopup.h"
#include "game/ui/artifact/UISlotBuyPopup.h"
#include "game/ui/common/filter/UISortFilterPopup.h"
#include "game/ui/common/info/CoreInfoPopups.h"
#include "game/ui/common/widgets/Taps.h"
#include "game/ui/slots/UITabListSlot.h"
#include "game/ui/unit/UIUnitPopup.h"

using enum UIInventoryPopup::eUIModeType;

static constexpr int kTabCount = static_cast<int>(eInventoryTabType::MAX);

static bool IsNew(const std::vector<int64_t>& marks, int64_t id) { return std::ranges::find(marks, id) != marks.end(); }

// Gives the tracker of the current tab its list widget, the new ids and a way from row index to
// id. Units and cores are known by UID, items by TableID, just as in the New lists of GameInfo.
void UIInventoryPopup::OnFrame()
{
	const GameInfo& info = GameInfo::Instance();
	if (IsUnitTab())
		_seenUnits.Look(*kUnitFList, info.NewUnitList, [this](int i) { return _unitList[static_cast<size_t>(i)]->UnitUID; });
	else if (IsCoreTab())
		_seenCores.Look(
			*kItemFList, info.NewCoreList, [this](int i) { return _artifactList[static_cast<size_t>(i)]->ArtifactUID; });
	else
		_seenItems.Look(*kItemFList, info.NewItemList, [this](int i) { return _itemList[static_cast<size_t>(i)]->TableID; });
}

// Runs when the popup closes or is deactivated, not while rows are drawn, so the badges remain
// during the visit. Each lookup lets the tracker find the thing behind an id.
void UIInventoryPopup::ClearNewMarks()
{
	const GameInfo& info = GameInfo::Instance();
	ScreenNotes& notes = GameInfo::Notes();
	_seenUnits.TakeFrom(notes.NewUnitList, [&info](int64_t uid) { return info.UnitList.Look(uid); });
	_seenCores.TakeFrom(notes.NewCoreList, [&info](int64_t uid) { return info.ArtifactList.Look(uid); });
	_seenItems.TakeFrom(notes.NewItemList, [&info](int64_t id) { return info.ItemList.Look(static_cast<int>(id)); });
}

// Out of range values go to the nearest tab: -1 opens the first one, and kTabCount or more the
// last.
void UIInventoryPopup::SetPreset(int value) { SetData(static_cast<eInventoryTabType>(std::clamp(value, 0, kTabCount - 1))); }

// The lists ask for their size through lambdas, so BuildList can replace the vectors without
// connecting again. Cores and items share kItemFList, whose lambdas check the tab at each call.
void UIInventoryPopup::OnAwake()
{
	kTabFList->Connect([] { return size_t{ kTabCount }; }, [this](UITabListSlot& row, int index) { ShowTab(row, index); });
	kUnitFList->Connect([this] { return _unitList.size(); }, [this](UICharListSlot& row, int index) { ShowUnit(row, index); });
	kItemFList->Connect([this] { return IsCoreTab() ? _artifactList.size() : _itemList.size(); },
		[this](UIItemListSlot& row, int index) { IsCoreTab() ? ShowCore(row, index) : ShowItem(row, index); });

	// Order and worn cores change what is listed, so these two need a new list and not just a
	// redraw. Each lambda holds a pointer to its own flag in this popup.
	for (const auto& [toggle, setting] : { std::pair(kOrderToggle, &_isDescending), std::pair(kEquipToggle, &_isShowEquip) })
		OnToggleTap(*toggle, [this, flag = setting](bool isOn) {
			*flag = isOn;
			RenewalWithScroll();
			return true;
		});
	// Both toggles write the same mode, so turning one on ends the other, and ShowHeader then sets
	// both by _modeType. The list itself stays the same, hence only Redraw.
	for (const auto& [toggle, itsMode] : { std::pair(kSellToggle, Sell), std::pair(kLockToggle, Lock) })
		OnToggleTap(*toggle, [this, mode = itsMode](bool isOn) {
			ChangeMode(isOn ? mode : None);
			Redraw();
			return true;
		});
	// A tap only opens the filter window. Whether the toggle looks on is decided in ShowHeader, by
	// Filter().IsFiltered().
	OnToggleTap(*kFilterToggle, [this](bool) {
		OpenFilter();
		return false;
	});
}

// Leaves _tabType alone, as SetData or SetPreset may have chosen it.
void UIInventoryPopup::InitComponent()
{
	_selIndex = 0;
	_isDescending = _isShowEquip = _isRefreshScroll = true;
	ChangeMode(None);
}

void UIInventoryPopup::ReEnable()
{
	FComponent::ReEnable();
	ChangeMode(None);
	RenewalWithScroll();
}

// The mode may still be Sell or Lock on the item tab, where its panels are hidden. The key is not
// spent on ending it there.
bool UIInventoryPopup::IsBackButton()
{
	if (_modeType == None || !(IsUnitTab() || IsCoreTab()))
		return true;
	OnClick_Cancel();
	return false;
}

void UIInventoryPopup::CloseUI()
{
	ClearNewMarks();
	FComponent::CloseUI();
}

void UIInventoryPopup::OnDeactivated() { ClearNewMarks(); }

// Refers to the filter kept in the notes, so changes outlast this popup. The item tab falls
// through to the unit filter, which ShowHeader reads there as well.
FilterData& UIInventoryPopup::Filter() const
{
	return IsCoreTab() ? GameInfo::Notes().InvenCoreFilter : GameInfo::Notes().InvenUnitFilter;
}

int UIInventoryPopup::SelectionLimit() const
{
	const GameConfig& config = GameInfo::Instance().GameConfig;
	return _modeType == Sell ? config.MaxSelCnt : config.MaxLockUnLockCnt;
}

// Drops both selections, even if the mode stays the same, and leaves drawing to the caller.
void UIInventoryPopup::ChangeMode(eUIModeType mode)
{
	const eUIModeType before = std::exchange(_modeType, mode);
	_selectedUnits.Clear();
	_selectedCores.Clear();
	for (const auto& [panel, itsMode] : { std::pair(kSellPanelAnim, Sell), std::pair(kLockPanelAnim, Lock) })
	{
		panel->Play(mode == itsMode ? "InventoryBottomOpen" : "InventoryBottomClose");
		// A panel whose state does not change jumps to the end of its clip instead of moving
		// again. From None to Sell, the sell panel slides open while the lock panel, closed before
		// and after, is put at the end of its closing clip. From Sell to Lock both move.
		if ((mode == itsMode) == (before == itsMode))
			panel->SetNormalizedTime(1);
	}
}

// Drawing -------------------------------------------------------------------------------------------------------------

void UIInventoryPopup::RenewalWithScroll()
{
	// Redraw takes this flag and resets it, so one request scrolls once and a plain Renewal leaves
	// it unset.
	_isRefreshScroll = true;
	Renewal();
}

void UIInventoryPopup::Renewal()
{
	ClearMarksOfUsedThings();
	BuildList();
	Redraw();
}

// Builds only the current tab's list. The others may be out of date until ShowTab switches to them
// and lists anew.
void UIInventoryPopup::BuildList()
{
	const GameInfo& info = GameInfo::Instance();
	if (IsUnitTab())
	{
		_unitList = FilterUnitList(info.UnitList.Items(), Filter());
		SortUnitList(info, static_cast<eUnitSortType>(Filter().SortType), _unitList, !_isDescending);
		_selectedUnits.KeepListed(_unitList);
	}
	else if (IsCoreTab())
	{
		// The toggle stores descending while the option asks for ascending, hence the negation.
		_artifactList = ListArtifacts(info, Filter(), { .withWorn = _isShowEquip, .isAscending = !_isDescending });
		_selectedCores.KeepListed(_artifactList);
	}
	else
		_itemList = ListItems(info);
}

void UIInventoryPopup::Redraw()
{
	ShowHeader();
	ShowPanels();
	kUnitEmptyObj->SetActive(IsUnitTab() && _unitList.empty());
	kCoreEmptyObj->SetActive(IsCoreTab() && _artifactList.empty());
	SetActive(kUnitFList, IsUnitTab());
	SetActive(kItemFList, !IsUnitTab());
	FList& list = IsUnitTab() ? *kUnitFList : *kItemFList;
	// Reads and resets the flag in one step. It starts out true, so the first drawing also moves
	// to _selIndex.
	if (!std::exchange(_isRefreshScroll, false))
		return list.RefreshNotMoveAllItem();
	list.RefreshAllItem();
	list.SpringSetFocus(_selIndex, 0, true);
}

void UIInventoryPopup::ShowHeader()
{
	const GameInfo& info = GameInfo::Instance();
	const bool isStorage = IsUnitTab() || IsCoreTab();
	kTabFList->RefreshNotMoveAllItem();
	SetActive(kTopButtonTable, isStorage);
	kEquipToggle->SetActive(IsCoreTab());
	kOrderToggle->SetToggle(_isDescending);
	const std::string verb = Text(IsUnitTab() ? "UnitSell_SendHome" : "UI_Sell");
	// The toggle can hold more than one label, so the verb goes to each one in its tree.
	for (Label* label : kSellToggle->Owner().FindAllInTree<Label>(true))
		label->SetText(verb);
	SetButtonText(*kSellBtn, verb);
	kSellToggle->SetToggle(_modeType == Sell);
	kLockToggle->SetToggle(_modeType == Lock);
	kEquipToggle->SetToggle(_isShowEquip);
	kFilterToggle->SetToggle(Filter().IsFiltered());
	// Comes after the equip toggle was shown or hidden, so that the table is laid out for the
	// buttons now visible.
	kTopButtonTable->Reposition();

	// On the item tab these are the figures for cores, but kCountObj is hidden there.
	const int owned = static_cast<int>(IsUnitTab() ? info.UnitList.size() : info.ArtifactList.size());
	const int capacity = IsUnitTab() ? info.UserData.MaxUnitSlot : info.UserData.MaxArtifactSlot;
	kCountObj->SetActive(isStorage && _modeType == None);
	kCountLabel->SetText(GetCurrentMaxString(info, owned, capacity, owned >= capacity));
	kCenterBlockObj->SetActive(isStorage && _modeType != None);
	for (ClipPlayer* panel : { kSellPanelAnim, kLockPanelAnim }) // items are neither sold nor locked
		SetActive(panel, isStorage);
}

// Sums up only the current tab's selection, since switching tabs does not clear the other one.
// Both panels get the same text because SelectionLimit already follows the mode.
void UIInventoryPopup::ShowPanels()
{
	const GameInfo& info = GameInfo::Instance();
	size_t count = 0;
	int64_t gold = 0;
	if (IsUnitTab())
		for (const UnitRef& unit : _selectedUnits.Items())
			count++, gold += GetUnitSellPrice(info, *unit);
	if (IsCoreTab())
		for (const ArtifactRef& core : _selectedCores.Items())
			count++, gold += GetArtifactSellPrice(info, *core);
	const std::string selected = GetCurrentMaxString(info, static_cast<int>(count), SelectionLimit());
	kSellSelectLabel->SetText(selected);
	kLockSelectLabel->SetText(selected);
	kSellTotalGoldLabel->SetText(ToCount(gold));
	kSellBtn->SetEnabled(count > 0);
	kLockBtn->SetEnabled(count > 0);
	kGetHonorObj->SetActive(IsUnitTab() && _modeType == Sell);
	kGetHonorLabel->SetText(ToCount(GetUnitSellTotalHonor(info, _selectedUnits.Items())));
}

void UIInventoryPopup::ShowTab(UITabListSlot& row, int index)
{
	// Both discounts are joined into one mask, so a single SetCampaign call covers them.
	constexpr int kEquipmentDiscounts =
		static_cast<int>(eAccountOptionType::AODn_Equip_UnEquipPrice) | static_cast<int>(eAccountOptionType::AODn_Equip_LvUpCost);
	const GameInfo& info = GameInfo::Instance();
	// The order has to follow eInventoryTabType, as the row index serves both as tab and as place
	// in this array.
	const std::vector<int64_t>* marks[kTabCount] = { &info.NewUnitList, &info.NewCoreList, &info.NewItemList };
	const auto tab = static_cast<eInventoryTabType>(index);
	row.UpdateSlot_Inventory(index, tab == _tabType, [this, tab](UITabListSlot&) {
		// The exchange returns the former tab, so a tap on the open tab changes nothing. For
		// another tab _selIndex goes back to 0, because it pointed into the previous list.
		if (std::exchange(_tabType, tab) == tab)
			return;
		_selIndex = 0;
		RenewalWithScroll();
	});
	row.SetNotice(HasNews(*marks[index]));
	row.SetCampaign(tab == eInventoryTabType::Core ? kEquipmentDiscounts : 0, -1);
}

template <class Slot>
static void ShowNumber(Slot& row, int number)
{
	// A number of 0 means not picked. Both calls are made in that case too, so a row drawn earlier
	// as picked loses its mark.
	row.SetSelect(number > 0);
	row.SetNumber(number > 0, number);
}

// The badge for new units shows only outside the modes, the dimming and the warning only while
// selling. The lock icon follows IsLock, but the dimming follows LockState.
void UIInventoryPopup::ShowUnit(UICharListSlot& row, int index)
{
	const GameInfo& info = GameInfo::Instance();
	const UnitRef& unit = _unitList[static_cast<size_t>(index)];
	row.UpdateSlot_UnitData(index, unit);
	row.SetLock(unit->IsLock);
	row.SetNew(_modeType == None && IsNew(info.NewUnitList, unit->UnitUID));
	row.SetDimd(_modeType == Sell && unit->LockState(info) != eUnitLockFlag::None);
	row.SetWarning(_modeType == Sell && IsCheckValuableUnit(*unit));
	ShowNumber(row, _selectedUnits.NumberOf(unit));
	row.SetCallBack([this, index](UICharListSlot&) { OnTapUnit(index); });
	// Holding a row opens the unit only outside the modes. The tapped index is remembered so that
	// ReEnable can scroll back to it, while the window itself gets the UID, which does not depend
	// on the list's order.
	if (_modeType == None)
		row.SetPressCallBack([this, index, uid = unit->UnitUID](UICharListSlot&) {
			_selIndex = index;
			Manager().ShowUI<UIUnitPopup>([uid](UIUnitPopup& popup) { popup.SetData(uid, UIUnitPopup::eTabType::Information); });
		});
}

// Follows the same rules as ShowUnit, with the core's own lock state and warning.
void UIInventoryPopup::ShowCore(UIItemListSlot& row, int index)
{
	const ArtifactRef& core = _artifactList[static_cast<size_t>(index)];
	row.UpdateSlot_Artifact(index, core->TableData->Parts, core);
	row.SetEquipCharacterIcon(*core);
	row.SetLock(core->IsLock);
	row.SetNew(_modeType == None && IsNew(GameInfo::Instance().NewCoreList, core->ArtifactUID));
	row.SetDisable(_modeType == Sell && core->LockState() != eArtifactLockFlag::None);
	row.SetWarning(_modeType == Sell && IsCheckValuableArtifact(*core));
	ShowNumber(row, _selectedCores.NumberOf(core));
	row.SetCallBack([this, index](UIItemListSlot&) { OnTapCore(index); });
	if (_modeType == None)
		row.SetPressCallBack([this, index](UIItemListSlot& held) {
			_selIndex = index;
			UICoreLevelUpPopup::Open(held.Artifact);
		});
}

// Sets no tap or hold callback, and shows the new badge whatever the mode, which has no meaning
// for items.
void UIInventoryPopup::ShowItem(UIItemListSlot& row, int index)
{
	const ItemData& item = *_itemList[static_cast<size_t>(index)];
	row.UpdateSlot(index, eREWARDTYPE::ITEM, item.TableID, item.Count);
	row.SetNew(IsNew(GameInfo::Instance().NewItemList, item.TableID));
}
