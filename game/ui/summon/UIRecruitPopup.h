/// Turns collected pieces into their unit.
#pragma once

#include "game/characters/stage/LobbyUnitManager.h"
#include "game/screens/FList.h"
#include "game/screens/FTab.h"
#include "game/ui/common/TakesPreset.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/slots/UICharListSlot.h"
#include "game/ui/slots/UIItemListSlot.h"

// One row of the list. It keeps no unit, only the callback for its tap.
class UIRecruitUnitListSlot : public FSlot
{
	FIELDS(UIRecruitUnitListSlot, kRareSpr, kUnitTex, kNameLabel, kAttributeSpr, kAttributeLabel, kClassSpr, kClassLabel,
		kDispositionSpr, kDispositionLabel, kStatTable, kPieceGauge, kNeedLabel, kFullObj, kMetObj, kDimObj, kSelectObj)
	OPERATIONS(UIRecruitUnitListSlot, OnClick_Slot)

public:
	void UpdateSlot(const RecruitUnitData& data, bool isSelect, std::function<void()> callBack);

private:
	void OnClick_Slot() { Notify(_callBack); }

	Sprite *kRareSpr = nullptr, *kAttributeSpr = nullptr, *kClassSpr = nullptr, *kDispositionSpr = nullptr;
	Picture* kUnitTex = nullptr;
	Label *kNameLabel = nullptr, *kAttributeLabel = nullptr, *kClassLabel = nullptr, *kDispositionLabel = nullptr;
	Label* kNeedLabel = nullptr;
	Table* kStatTable = nullptr;
	UIGaugeUnit* kPieceGauge = nullptr;
	Object *kFullObj = nullptr, *kMetObj = nullptr, *kDimObj = nullptr, *kSelectObj = nullptr;
	// Replaced by each UpdateSlot, so a row reused for another unit selects that one.
	std::function<void()> _callBack;
};

// Needs OnAwake to have connected the list and the filter before Renewal can show anything.
class UIRecruitPopup : public FComponent, public TakesPreset
{
	FIELDS(UIRecruitPopup, kMainFList, kFilterToggle, kNoneObj, kUnitRoot, kLobbyUnit, kUnitPieceRoot, kItemListSlot,
		kPieceCountLabel, kCharListSlot, kRecruitBtn)
	OPERATIONS(UIRecruitPopup, OnClick_Recruit)

public:
	/// The unit to select first.
	void SetData(int unitId) { _selectId = unitId; }
	// The preset is the id of a unit.
	void SetPreset(int value) override { SetData(value); }

	// Zero stands for no choice, and Renewal then takes the first entry. This must run before
	// SetData, whose choice it would wipe out.
	void InitData() override { _selectId = 0; }
	Task WaitShowCheck() override;
	void InitComponent() override;
	void Renewal() override;
	void ReEnable() override;
	void CloseUI() override;

protected:
	void OnAwake() override;

private:
	/// Null if the selection is not listed.
	const RecruitUnitData* Selected() const;
	void Select(int unitId);
	void ShowSelected(const RecruitUnitData& data);
	void OnClick_Recruit();
	Task Recruit(int unitId);

	FList* kMainFList = nullptr;
	FToggle* kFilterToggle = nullptr; // on: only those that can be recruited now
	Object *kNoneObj = nullptr, *kUnitRoot = nullptr, *kUnitPieceRoot = nullptr;
	// Set up in WaitShowCheck, given its model by ShowSelected, and emptied in CloseUI.
	LobbyUnitController* kLobbyUnit = nullptr;
	UIItemListSlot* kItemListSlot = nullptr;
	Label* kPieceCountLabel = nullptr;
	UICharListSlot* kCharListSlot = nullptr;
	Button* kRecruitBtn = nullptr;

	// Replaced as a whole by each Renewal, so a pointer from Selected() must not be kept beyond
	// it.
	std::vector<RecruitUnitData> _filteredDataList;
	int _selectId = 0;
	// A single request to scroll to the selection, set on opening, filtering and recruiting.
	// Renewal clears it once it has scrolled.
	bool _isRefreshScroll = false;
};
