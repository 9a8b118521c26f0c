/// Levels an artifact (core) up for gold: one step that may fail, a dearer one that cannot, or step after step up to a target.
#pragma once

#include "game/screens/Screen.h"
#include "game/ui/common/UIGuerrillaCampaignUnit.h"
#include "game/ui/common/widgets/PriceUnits.h"
#include "game/ui/common/widgets/StatUnits.h"
#include "game/ui/common/widgets/UIFlashUnit.h"
#include "game/ui/slots/CoreSlots.h"
#include "game/ui/slots/UIItemListSlot.h"

class UICoreLevelUpPopup : public FComponent
{
	FIELDS(UICoreLevelUpPopup, kItemSlot, kHaveGoldUnit, kBeforeLevelLabel, kAfterLevelLabel, kMainOpt, kAfterValueLabel, kSubOpt,
		kRateLabel, kPriceUnit, kFixToggle, kOthersToggle, kControlsObj, kMaxObj, kMaxLevelLabel, kNextLevelObj, kNextValueObj,
		kLevelUpBtn, kAutoBtn, kStopBtn, kStepBtn, kSelectLevelLabel, kAverageLabel, kMinusBtn, kPlusBtn, kBlockBGPanel,
		kProgressLabel, kSuccessEffect, kFailEffect, kSuccessText, kFailText, kCampaignUnit)
	OPERATIONS(UICoreLevelUpPopup, OnClick_LevelUp, OnClick_AutoLevelUp, OnClick_AutoLevelUpStop, OnClick_Step, OnClick_Count)

public:
	static TaskHandle Open(ArtifactRef artifact);

	void SetData(ArtifactRef artifact) { _selArtifact = std::move(artifact); }
	void InitComponent() override;
	void Renewal() override;
	bool IsRevealing() const override { return _run.IsRunning(); }
	/// The back key stops a run first.
	bool IsBackButton() override;

protected:
	void OnAwake() override;
	void OnDeactivated() override { _run.Cancel(); }

private:
	int Cost() const;
	std::string DescribeTarget() const;
	/// What a run levels: this core, and with the toggle all others that its wearer has on.
	std::vector<ArtifactRef> ListForRun() const;
	/// Of the whole way to the target.
	int64_t AverageCost() const;
	bool IsDearerThanAsked() const;
	/// Tells the player if not.
	bool CanPay() const;
	void SetButtons();
	void SetSelectLevel(int level);

	void OnClick_LevelUp() { Start(false); }
	void OnClick_AutoLevelUp();
	void OnClick_AutoLevelUpStop() { _isAutoCancel = true; }
	void OnClick_Step(int index);
	void OnClick_Count(int step) { SetSelectLevel(_autoTargetLevel + step); }

	void Start(bool isAuto);
	Task Run();
	Task AutoLevelUp();
	/// False if the run can't go on.
	TaskOf<bool> LevelUpTo(int target);
	/// False if the request failed; a failed roll is a step like any other.
	TaskOf<bool> LevelUp();

	UIItemListSlot* kItemSlot = nullptr;
	UIGoodsUnit* kHaveGoldUnit = nullptr;
	Label *kBeforeLevelLabel = nullptr, *kAfterLevelLabel = nullptr, *kAfterValueLabel = nullptr, *kRateLabel = nullptr;
	Label *kSelectLevelLabel = nullptr, *kAverageLabel = nullptr, *kProgressLabel = nullptr;
	UITwoLabelUnit* kMainOpt = nullptr;
	std::vector<UICoreSubOptionSlot*> kSubOpt;
	UIPriceUnit* kPriceUnit = nullptr;
	FToggle *kFixToggle = nullptr, *kOthersToggle = nullptr;
	Label* kMaxLevelLabel = nullptr;
	Object *kControlsObj = nullptr, *kMaxObj = nullptr, *kNextLevelObj = nullptr, *kNextValueObj = nullptr,
		   *kBlockBGPanel = nullptr;
	Object *kLevelUpBtn = nullptr, *kAutoBtn = nullptr, *kStopBtn = nullptr;
	std::vector<Button*> kStepBtn;
	Button *kMinusBtn = nullptr, *kPlusBtn = nullptr;
	UIFlashUnit *kSuccessEffect = nullptr, *kFailEffect = nullptr, *kSuccessText = nullptr, *kFailText = nullptr;
	UIGuerrillaCampaignUnit* kCampaignUnit = nullptr;

	ArtifactRef _selArtifact;
	int _autoTargetLevel = 1;
	int64_t _goldBefore = 0, _goldExpected = 0; // of the run
	bool _isAuto = false;
	bool _isAutoCancel = false;
	bool _isFixLevelUp = false;
	bool _withOthers = false;
	TaskSlot _run;
};
