/// Raises the grade of up to ten units with one request. Auto-fill chooses; the player can only take entries out again.
#pragma once

#include "game/rules/BulkGradeUp.h"
#include "game/screens/FList.h"
#include "game/screens/FTab.h"
#include "game/ui/common/UIGoodsUnit.h"
#include "game/ui/slots/UICharListSlot.h"

class Button;

/// A stepper for the highest rarity that an auto-fill takes. Template: UI/Growth/RarityCeiling.
class UIRarityCeilingUnit : public FUnit
{
	FIELDS(UIRarityCeilingUnit, kRareSpr, kRareLabel, kRarePrevBtn, kRareNextBtn)
	OPERATIONS(UIRarityCeilingUnit, OnClick_Step)

public:
	/// Edits the setting in place.
	void Show(eRarityType& ceiling);

private:
	void OnClick_Step(int step);

	Sprite* kRareSpr = nullptr;
	Label* kRareLabel = nullptr;
	Button *kRarePrevBtn = nullptr, *kRareNextBtn = nullptr;
	eRarityType* _ceiling = nullptr;
};

class UIBulkGradeUpPopup : public FComponent
{
	FIELDS(UIBulkGradeUpPopup, kGradeTab, kMaterialFList, kMaterialCountLabel, kMaterialNoneLabel, kMaterialCeiling,
		kAutoSelectItemToggle, kCharSlotList, kUnitCountLabel, kUnitNoneLabel, kUnitPlacesObj, kMaterialPlacesObj, kUnitCeiling,
		kStampTex, kRuleLabel, kNeedGoldGoodsUnit, kGradeUpBtn)
	OPERATIONS(UIBulkGradeUpPopup, OnClick_AutoFillMaterial, OnClick_AutoFillUnit, OnClick_GradeUp)

public:
	void InitComponent() override;
	void Renewal() override;

private:
	void OnAwake() override;
	void ClearChoice();
	/// Takes out what has been sold, locked or raised since it was chosen.
	void DropStaleEntries();
	bool OnCallBack_GradeTab(int grade);
	void OnClick_AutoFillMaterial();
	void OnClick_AutoFillUnit();
	void OnClick_GradeUp();
	Task GradeUp(std::vector<int64_t> uids, std::vector<MaterialSlotData> materials, int gold);

	FTab* kGradeTab = nullptr;
	FList* kMaterialFList = nullptr;
	Label *kMaterialCountLabel = nullptr, *kMaterialNoneLabel = nullptr, *kUnitCountLabel = nullptr, *kUnitNoneLabel = nullptr;
	Object *kUnitPlacesObj = nullptr, *kMaterialPlacesObj = nullptr; // empty slots, while all of them are in sight
	Picture* kStampTex = nullptr;
	Label* kRuleLabel = nullptr;
	UIRarityCeilingUnit *kMaterialCeiling = nullptr, *kUnitCeiling = nullptr;
	FToggle* kAutoSelectItemToggle = nullptr;
	std::vector<UICharListSlot*> kCharSlotList;
	UIGoodsUnit* kNeedGoldGoodsUnit = nullptr;
	Button* kGradeUpBtn = nullptr;

	std::vector<UnitRef> _selUnitList;
	std::vector<MaterialSlotData> _selMaterialList;
	BulkGradeUpPlan _plan;
	TaskSlot _request;
};
