/// The unit screen's upgrade and skill tabs: the preview, the materials with their list, and the request with its celebration.
#pragma once

#include "engine/animation/ClipPlayer.h"
#include "game/screens/FList.h"
#include "game/screens/FTab.h"
#include "game/ui/common/UIGoodsUnit.h"
#include "game/ui/unit/GrowthPanels.h"

class UIUnitGrowthUnit : public FUnit
{
	FIELDS(UIUnitGrowthUnit, kLevelUpRoot, kGradeUpRoot, kEvoUpRoot, kSkillUpRoot, kLvUpEffectObj, kGradeUpEffectObj,
		kEvoUpEffectObj, kMatSlotList, kExpLabelList, kMaterialGrid, kAutoFillBtn, kIncreaseBtn, kIncreaseLabel,
		kNeedGoldGoodsUnit, kAutoSelectItemToggle, kMaterialSelectRoot, kMaterialSheet, kMaterialHead, kMaterialSelectFList,
		kMaterialFilterToggle, kMaterialEmptyLabel, kMaterialTitleLabel, kMaterialNameLabel, kMaterialDescLabel)
	OPERATIONS(UIUnitGrowthUnit, OnClick_AutoFillBtn, OnClick_HideMaterialPopup)

public:
	/// What the screen around it does.
	struct Hooks
	{
		std::function<void(int skillIndex)> skillTapped;
		std::function<void()> listToggled;
		std::function<void(const GrowthStep&)> grown; // the account has changed: redraw
		std::function<void(int before, int after)> powerChanged;
	};

	/// Once, when the screen is created.
	void Connect(Hooks hooks);
	/// An open material list is rebuilt for the step.
	void Show(GrowthStep step);
	bool IsCelebrating() const { return _isCelebrating && _operation.IsRunning(); }
	/// Checks, asks, pays and celebrates. Ignored while a step is under way.
	void Increase();

	bool IsMaterialListOpen() const { return _isListOpen; }
	/// How much of the figure the open list hides, from below.
	int MaterialListHeight() const { return _isListOpen ? kMaterialSheet->Height() : 0; }
	/// Also empties the choice.
	void HideMaterialSelectPopup(bool isAnim);
	void ClickFirstMaterialSlot() { kMatSlotList.front()->OnClick_Center(); }
	void ClickFirstListedMaterial();

private:
	void OnDeactivated() override { _operation.Cancel(); }

	void RefreshIncreaseInfo();
	void ShowPanel(const GrowthPreview& preview);
	void ShowMaterialSlots(const GrowthPreview& preview);
	void ShowRecipe(const GrowthPreview& preview);

	void ShowMaterialSelectPopup(bool isAnim);
	void FitMaterialSheet();
	void RefreshMaterialSelectPopup(bool fromStart);
	void OpenMaterialFilter();
	void OnCallBack_AddMaterial(const MaterialSlotData& material);
	void OnCallBack_RemoveMaterial(const MaterialSlotData& material);
	void OnClick_AutoFillBtn();
	void OnClick_HideMaterialPopup();

	Task Grow(GrowthStep step, GrowthPreview preview);
	Task CelebrateLevelUp(UnitData before, UnitRef unit);
	Task CelebrateStar(GrowthStep step);
	void Finish(const GrowthStep& step);

	UILevelUpPanel* kLevelUpRoot = nullptr;
	UIStarUpPanel *kGradeUpRoot = nullptr, *kEvoUpRoot = nullptr;
	UISkillUpPanel* kSkillUpRoot = nullptr;
	Object *kLvUpEffectObj = nullptr, *kGradeUpEffectObj = nullptr, *kEvoUpEffectObj = nullptr;

	std::vector<UIUnitMaterialSlot*> kMatSlotList;
	std::vector<Label*> kExpLabelList; // one inside each slot
	Grid* kMaterialGrid = nullptr;
	Button *kAutoFillBtn = nullptr, *kIncreaseBtn = nullptr;
	Label* kIncreaseLabel = nullptr;
	UIGoodsUnit* kNeedGoldGoodsUnit = nullptr;
	FToggle* kAutoSelectItemToggle = nullptr;

	ClipPlayer* kMaterialSelectRoot = nullptr;
	Sprite* kMaterialSheet = nullptr;
	Object* kMaterialHead = nullptr;
	FList* kMaterialSelectFList = nullptr;
	FToggle* kMaterialFilterToggle = nullptr;
	Object* kMaterialEmptyLabel = nullptr;
	Label *kMaterialTitleLabel = nullptr, *kMaterialNameLabel = nullptr, *kMaterialDescLabel = nullptr;

	Hooks _hooks;
	GrowthStep _step;
	MaterialChoice _choice; // empty while the list is closed
	bool _isListOpen = false;
	bool _isCelebrating = false; // the panel keeps showing the old unit until the result has closed
	TaskSlot _listClosing, _surpriseCheck, _operation;
};
