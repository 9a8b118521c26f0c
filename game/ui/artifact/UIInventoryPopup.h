/// The inventory: owned units, artifacts (cores) and items. Units and artifacts are sorted and filtered here, and picked by the
/// dozen to be sold or locked.
#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/widget/Grid.h"
#include "game/rules/ArtifactPlans.h"
#include "game/screens/Screen.h"
#include "game/ui/common/SeenMarks.h"
#include "game/ui/common/TakesPreset.h"

class Button;
class UICharListSlot;
class UIItemListSlot;
class UITabListSlot;

class UIInventoryPopup : public FComponent, public TakesPreset
{
	FIELDS(UIInventoryPopup, kTabFList, kUnitFList, kItemFList, kCountObj, kCountLabel, kCenterBlockObj, kUnitEmptyObj,
		kCoreEmptyObj, kTopButtonTable, kOrderToggle, kSellToggle, kEquipToggle, kLockToggle, kFilterToggle, kGetHonorObj,
		kGetHonorLabel, kSellPanelAnim, kSellSelectLabel, kSellTotalGoldLabel, kSellBtn, kLockPanelAnim, kLockSelectLabel,
		kLockBtn)
	OPERATIONS(
		UIInventoryPopup, OnClick_SellAutoSelect, OnClick_SellConfirm, OnClick_LockConfirm, OnClick_Cancel, OnClick_AddCount)

public:
	enum class eUIModeType
	{
		None,
		Sell,
		Lock,
	};

	void SetData(eInventoryTabType tab) { _tabType = tab; }
	void SetPreset(int value) override;

	void InitData() override { _tabType = eInventoryTabType::Unit; }
	void InitComponent() override;
	void ReEnable() override;
	void Renewal() override;
	/// The key first ends selling or locking, with all that is marked.
	bool IsBackButton() override;
	void CloseUI() override;

protected:
	void OnAwake() override;
	void OnFrame() override;
	void OnDeactivated() override;

private:
	bool IsUnitTab() const { return _tabType == eInventoryTabType::Unit; }
	bool IsCoreTab() const { return _tabType == eInventoryTabType::Core; }
	FilterData& Filter() const;
	int SelectionLimit() const;

	void ClearNewMarks();
	void ChangeMode(eUIModeType mode);
	/// Lists anew, and scrolls to the row that was tapped last.
	void RenewalWithScroll();
	void BuildList();
	/// Without listing anew: for changes of the selection.
	void Redraw();
	void ShowHeader();
	void ShowPanels();
	void ShowTab(UITabListSlot& row, int index);
	void ShowUnit(UICharListSlot& row, int index);
	void ShowCore(UIItemListSlot& row, int index);
	void ShowItem(UIItemListSlot& row, int index);

	void OnTapUnit(int index);
	void OnTapCore(int index);
	void OpenFilter();
	void OnClick_SellAutoSelect();
	void OnClick_SellConfirm();
	Task OnClick_LockConfirm();
	void OnClick_Cancel();
	void OnClick_AddCount();

	FList *kTabFList = nullptr, *kUnitFList = nullptr, *kItemFList = nullptr;
	Object *kCountObj = nullptr, *kCenterBlockObj = nullptr, *kUnitEmptyObj = nullptr, *kCoreEmptyObj = nullptr,
		   *kGetHonorObj = nullptr;
	Label *kCountLabel = nullptr, *kGetHonorLabel = nullptr, *kSellSelectLabel = nullptr, *kSellTotalGoldLabel = nullptr;
	Label* kLockSelectLabel = nullptr;
	Button *kSellBtn = nullptr, *kLockBtn = nullptr;
	Table* kTopButtonTable = nullptr;
	FToggle *kOrderToggle = nullptr, *kSellToggle = nullptr, *kEquipToggle = nullptr, *kLockToggle = nullptr,
			*kFilterToggle = nullptr;
	ClipPlayer *kSellPanelAnim = nullptr, *kLockPanelAnim = nullptr;

	eInventoryTabType _tabType = eInventoryTabType::Unit;
	eUIModeType _modeType = eUIModeType::None;
	int _selIndex = 0;
	bool _isDescending = true;
	bool _isShowEquip = true;
	bool _isRefreshScroll = true;
	std::vector<UnitRef> _unitList;
	std::vector<ArtifactRef> _artifactList;
	std::vector<ItemRef> _itemList;
	SeenMarks _seenUnits, _seenCores, _seenItems;
	Selection<UnitData> _selectedUnits; // for the sale or the locks, as the mode says
	Selection<ArtifactData> _selectedCores;
};
