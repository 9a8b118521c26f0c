/// The sort and filter editor of every list of units, artifacts and weapons. It edits a copy, and only Confirm hands it back.
#pragma once

#include "engine/widget/ScrollView.h"
#include "game/screens/FTab.h"
#include "game/state/SelectionData.h"
#include "game/ui/common/filter/UIFilterUnit.h"

// Call SetData before Renewal runs, as the rows depend on the type and the copy. Renewal only
// switches tabs and rows on or off, and a hidden one leaves its part of the copy as it was.
class UISortFilterPopup : public FComponent
{
	FIELDS(UISortFilterPopup, kSheet, kButtonRoot, kScrollView, kTable, kUnitSortTab, kCoreSortTab, kGradeFilter, kRarityFilter,
		kUnitAttributeFilter, kUnitDispositionFilter, kUnitClassFilter, kCorePartTypeFilter, kCoreSetTypeFilter,
		kCoreSubOptionFilter, kWeaponSkillSlotFilter, kWeaponSubOptionFilter)
	OPERATIONS(UISortFilterPopup, OnClick_Reset, OnClick_Confirm)

public:
	/// The kind of list, which decides the rows.
	enum class eType
	{
		Inven_Unit,
		Inven_Core,
		BattleDetail_Unit,
		// This and AutoBattle_Unit have the rows for grade, rarity, attribute and disposition, but
		// no sorting.
		UpgradeMaterial_Unit,
		AutoBattle_Unit,
		// Rarity, attribute and class.
		Book_Unit,
		// Rarity alone.
		Book_Weapon,
		// Rarity, skill slot and sub-options.
		Create_Weapon,
		// As Inven_Core, but without the row of parts.
		DetailPopup_Core,
	};

	void SetData(eType type, const FilterData& filter, std::function<void(const FilterData&)> callback);

	void InitComponent() override { _isRefreshScroll = true; }
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	void ShowSort(FTab& tabs, bool isShown);
	// Binds the row to its slot, so that a tap is in the copy at once.
	void ShowRow(UIFilterUnit& row, bool isShown, UIFilterUnit::Choices (*choices)(), eFilter& slot);
	void FitWindow();
	void OnClick_Reset();
	void OnClick_Confirm();

	Widget* kSheet = nullptr;
	Object* kButtonRoot = nullptr;
	ScrollView* kScrollView = nullptr;
	Table* kTable = nullptr;
	FTab *kUnitSortTab = nullptr, *kCoreSortTab = nullptr;
	UIFilterUnit *kGradeFilter = nullptr, *kRarityFilter = nullptr;
	UIFilterUnit *kUnitAttributeFilter = nullptr, *kUnitDispositionFilter = nullptr, *kUnitClassFilter = nullptr;
	UIFilterUnit *kCorePartTypeFilter = nullptr, *kCoreSetTypeFilter = nullptr, *kCoreSubOptionFilter = nullptr;
	UIFilterUnit *kWeaponSkillSlotFilter = nullptr, *kWeaponSubOptionFilter = nullptr;
	eType _type = eType::Inven_Unit;
	FilterData _editData;
	std::function<void(const FilterData&)> _callBack;
	// Set by InitComponent and used up by the next Renewal.
	bool _isRefreshScroll = false;
};
