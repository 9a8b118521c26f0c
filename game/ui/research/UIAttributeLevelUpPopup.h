/// Attribute research: eight stats for each element, raised in stages for all units of that element.
#pragma once

#include "game/screens/Screen.h"
#include "game/ui/common/TakesPreset.h"
#include "game/ui/common/widgets/AccountUnits.h"
#include "game/ui/common/widgets/StatUnits.h"
#include "game/ui/common/widgets/UIFlashUnit.h"
#include "game/ui/slots/CoreSlots.h"
#include "game/ui/slots/UIItemListSlot.h"

// Holds the widgets and the small state of the attribute popup, which has two faces: a summary of
// all stats of an element and a panel for raising one of them. _selectAttriType and _selectOptType
// decide together what Renewal draws, so a change to either takes effect on screen only with the
// next Renewal. _upgrade is shared by the single upgrade and the batch, which keeps them from
// overlapping.
class UIAttributeLevelUpPopup : public FComponent, public TakesPreset
{
	FIELDS(UIAttributeLevelUpPopup, kGradationTex, kGradationColorArr, kAttriBtnArr, kNoticeList, kAttriStatSlotArr, kSummaryObj,
		kPupilTex, kAttriStatIcon, kAttriStatLabel, kAttriStatLevelLabel, kAttriStatCntLabel, kAttrStatList, kNormalValueColor,
		kIncreaseValueColor, kLevelUpObj, kAttriLevelUpTitleLabel, kValueTable, kAttriLevelUpAfterStatSlot,
		kAttriLevelUpBeforeValLabel, kAttriLevelUpAfterValLabel, kNextObj, kMaterialItemRootObj, kMaterialItemSlotArr,
		kLevelUpBtn, kTrainAllBtn, kWarningDescObj, kMissingList, kAllCompleteDescObj, kSlotEffect, kPanelEffect)
	OPERATIONS(UIAttributeLevelUpPopup, OnClick_Type, OnClickUpgrade, OnClick_TrainAll)

public:
	// Only stores the element; it draws nothing and leaves the selected stat as it is.
	void SetData(eUnitAttributeType type) { _selectAttriType = type; }
	void SetPreset(int value) override;

	void InitData() override;
	void Renewal() override;
	// True from the sending of a request until its coroutine has ended, the flash and the redraw
	// included.
	bool IsRevealing() const override { return _upgrade.IsRunning(); }

private:
	// The mode is derived from the selection, so there is no second flag that could disagree with
	// it.
	bool IsShowStat() const { return _selectOptType == eAttributeOptSlot::_MAX_; }
	Color TypeColor() const;
	void SetStatusUI();
	void SetAttriStatSlotArr();
	void SetLevelUpUI();
	void ShowMissing(int cap);
	void ShowCosts(const UnitAttributeStatRow& next);

	void OnClick_Type(int type);
	void SelectSlot(eAttributeOptSlot slot);
	void OnClickUpgrade();
	Task Upgrade(int level);
	void OnClick_TrainAll();
	Task Train(std::vector<const UnitAttributeStatRow*> steps);

	Widget* kGradationTex = nullptr;
	// One colour for each element, in enum order from the first real element.
	std::vector<Color> kGradationColorArr;
	std::vector<UIAttributeLevelUpBtnUnit*> kAttriBtnArr;
	// Runs parallel to kAttriBtnArr: the same index means the same element.
	std::vector<Object*> kNoticeList;
	// Indexed by the value of eAttributeOptSlot.
	std::vector<UIAttributeStatSlot*> kAttriStatSlotArr;
	Object *kSummaryObj = nullptr, *kLevelUpObj = nullptr, *kMaterialItemRootObj = nullptr, *kAllCompleteDescObj = nullptr;
	Object* kNextObj = nullptr;
	Object *kLevelUpBtn = nullptr, *kTrainAllBtn = nullptr;
	Picture* kPupilTex = nullptr;
	Sprite* kAttriStatIcon = nullptr;
	Label *kAttriStatLabel = nullptr, *kAttriStatLevelLabel = nullptr, *kAttriStatCntLabel = nullptr, *kWarningDescObj = nullptr;
	Label *kAttriLevelUpTitleLabel = nullptr, *kAttriLevelUpBeforeValLabel = nullptr, *kAttriLevelUpAfterValLabel = nullptr;
	// The first list has a row for each stat; the second takes as many as are below the cap.
	std::vector<UITwoLabelUnit*> kAttrStatList, kMissingList;
	Color kNormalValueColor, kIncreaseValueColor;
	Table* kValueTable = nullptr;
	UIAttributeStatSlot* kAttriLevelUpAfterStatSlot = nullptr;
	std::vector<UIItemListSlot*> kMaterialItemSlotArr;
	UIFlashUnit *kSlotEffect = nullptr, *kPanelEffect = nullptr;

	eUnitAttributeType _selectAttriType = eUnitAttributeType::Destruction;
	eAttributeOptSlot _selectOptType = eAttributeOptSlot::_MAX_;
	TaskSlot _upgrade; // the request and its effect
};
