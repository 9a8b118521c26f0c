/*
 * Lets the player edit the sorting and the filters of a list. SetData takes the current values and
 * the kind of list, and Renewal shows the tabs and rows of that kind. Taps write straight into
 * _editData. Reset clears it and draws again, and Confirm closes the popup and passes the result
 * to the callback.
 */
#include "game/ui/common/filter/UISortFilterPopup.h"

void UISortFilterPopup::SetData(eType type, const FilterData& filter, std::function<void(const FilterData&)> callback)
{
	_type = type;
	_editData = filter;
	_callBack = std::move(callback);
}

void UISortFilterPopup::OnAwake()
{
	kUnitSortTab->EventCallBack = kCoreSortTab->EventCallBack = [this](int index, SelectEvent cause) {
		// A selection with any other cause leaves the copy as it is.
		if (cause == SelectEvent::Click)
			_editData.SortType = index;
		return true;
	};
}

void UISortFilterPopup::ShowSort(FTab& tabs, bool isShown)
{
	tabs.Owner().Parent()->SetActive(isShown);
	if (isShown)
		tabs.SetTab(_editData.SortType);
}

void UISortFilterPopup::ShowRow(UIFilterUnit& row, bool isShown, UIFilterUnit::Choices (*choices)(), eFilter& slot)
{
	if (!isShown)
		return row.SetActive(false);
	// Each slot comes from _editData, which lives as long as this popup, so the row can keep the
	// reference.
	row.EventCallBack = [&slot](eFilter mask) { slot = mask; };
	// The choices are built only for a row that is shown, which is why a function is passed and
	// not a list.
	row.SetFilter(choices(), slot);
}

void UISortFilterPopup::Renewal()
{
	using enum eType;
	const bool isRoster = _type == Inven_Unit || _type == BattleDetail_Unit;
	const bool isOwnedUnits = isRoster || _type == UpgradeMaterial_Unit || _type == AutoBattle_Unit;
	const bool isCores = _type == Inven_Core || _type == DetailPopup_Core;
	ShowSort(*kUnitSortTab, isRoster);
	ShowSort(*kCoreSortTab, isCores);
	ShowRow(*kGradeFilter, isOwnedUnits || isCores, UIFilterUnit::Grades, _editData.Grade());
	ShowRow(*kRarityFilter, true, UIFilterUnit::Rarities, _editData.Rarity());
	ShowRow(*kUnitAttributeFilter, isOwnedUnits || _type == Book_Unit, UIFilterUnit::Attributes, _editData.Attribute());
	ShowRow(*kUnitDispositionFilter, isOwnedUnits, UIFilterUnit::Dispositions, _editData.Disposition());
	ShowRow(*kUnitClassFilter, isRoster || _type == Book_Unit, UIFilterUnit::Classes, _editData.Class());
	ShowRow(*kCorePartTypeFilter, _type == Inven_Core, UIFilterUnit::CoreParts, _editData.CorePartType());
	ShowRow(*kCoreSetTypeFilter, isCores, UIFilterUnit::CoreSets, _editData.CoreSetType());
	ShowRow(*kCoreSubOptionFilter, isCores, UIFilterUnit::SubOptions, _editData.CoreSubOption());
	ShowRow(*kWeaponSkillSlotFilter, _type == Create_Weapon, UIFilterUnit::SkillSlots, _editData.WeaponSkillSlot());
	ShowRow(*kWeaponSubOptionFilter, _type == Create_Weapon, UIFilterUnit::SubOptions, _editData.WeaponSubOption());
	// Only the first pass after InitComponent lays out the window and scrolls to the start. Reset
	// redraws without moving anything.
	if (!std::exchange(_isRefreshScroll, false))
		return;
	// The table has to be laid out before the bounds are dropped, since FitWindow measures the
	// content anew.
	kTable->Reposition();
	kScrollView->InvalidateBounds();
	FitWindow();
	kScrollView->ResetPosition();
}

/// Only as high as its rows, of which some lists have few.
void UISortFilterPopup::FitWindow()
{
	constexpr int kWidth = 1100, kHeight = 664, kSheetWidth = 1052, kViewWidth = 1020, kViewHeight = 468, kMargin = 12;
	// Content 300 high gives 324 with both margins, so 144 are spared: the frame is 520 high, the
	// sheet 336, and the buttons shift by 72. Content above 444 gets the full 468 and has to
	// scroll.
	const int height = std::min(static_cast<int>(kScrollView->ContentBounds().Size().y) + 2 * kMargin, kViewHeight);
	const int spared = kViewHeight - height;
	Owner().FindChild("Frame")->Find<Widget>()->SetSize(kWidth, kHeight - spared);
	kSheet->SetSize(kSheetWidth, height + kMargin);
	kScrollView->GetPanel().SetBaseClipRegion({ 0, 0, kViewWidth, height });
	kButtonRoot->SetLocalPosition(Vec3(0, spared / 2, 0));
}

void UISortFilterPopup::OnClick_Reset()
{
	_editData.Reset();
	Renewal();
}

void UISortFilterPopup::OnClick_Confirm()
{
	CloseUI();
	Notify(_callBack, _editData);
}
