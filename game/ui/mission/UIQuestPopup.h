/// The daily quests, and the track of milestones that their claims fill. A full track takes no claim until it is reset.
#pragma once

#include "game/state/AchieveData.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/shop/BuyPopups.h"

/// One segment of the track, from the milestone before to its own.
class UIQuestAccrueRewardListSlot : public FSlot
{
	FIELDS(UIQuestAccrueRewardListSlot, kMainRoot, kResetRoot, kResetOnObj, kResetOffObj, kStartLabel, kEndLabel, kCurrentLabel,
		kGaugeUnit, kStartOnObj, kEndOnObj, kItemListSlot, kReceivedObj, kCanReceiveObj)

public:
	/// Without a `current` milestone it is the last segment, which holds only the reset button.
	void SetSlot(const AchieveRow* previous, const AchieveRow* current, const AchieveStepData& progress,
		const std::function<void(const AchieveRow&)>& onReward);

private:
	Object *kMainRoot = nullptr, *kResetRoot = nullptr, *kResetOnObj = nullptr, *kResetOffObj = nullptr;
	Object *kStartOnObj = nullptr, *kEndOnObj = nullptr, *kReceivedObj = nullptr, *kCanReceiveObj = nullptr;
	Label *kStartLabel = nullptr, *kEndLabel = nullptr, *kCurrentLabel = nullptr;
	UIGaugeUnit* kGaugeUnit = nullptr;
	UIItemListSlot* kItemListSlot = nullptr;
};

class UIQuestPopup : public FComponent
{
	FIELDS(
		UIQuestPopup, kDailyFList, kProgressFList, kRemainTimeLabel, kAllGetBtn, kReceiveObj, kEmptyObj, kStampsLabel, kEventBtn)
	OPERATIONS(UIQuestPopup, OnClick_AllGetBtn, OnCallBack_ProgressReset, OnClick_Event)

public:
	void InitComponent() override { kDailyFList->RefreshAllItem(); }
	void Renewal() override;
	void ReEnable() override;

protected:
	void OnAwake() override;

private:
	/// Those of the quests that can be claimed, as far as the track has room for their stamps.
	std::vector<int> ListClaims(std::span<const AchieveGroupData> quests) const;
	/// Null if no milestone's reward waits.
	const AchieveRow* LastReachedReward() const;
	Task ClaimAll();
	void OnClick_AllGetBtn() { _claiming.Start(ClaimAll()); }
	void OnClick_Quest(const AchieveGroupData& quest);
	void OnCallBack_GetProgressReward(const AchieveRow& row);
	void OnCallBack_ProgressReset();
	void OnClick_Event();

	FList *kDailyFList = nullptr, *kProgressFList = nullptr;
	Label *kRemainTimeLabel = nullptr, *kStampsLabel = nullptr;
	Button* kAllGetBtn = nullptr;
	Object *kReceiveObj = nullptr, *kEmptyObj = nullptr, *kEventBtn = nullptr;

	std::vector<AchieveGroupData> _dailyDataList;
	std::vector<const AchieveRow*> _progressTableDataList;
	AchieveStepData _progressStepData;
	TaskSlot _claiming;
};

/// Starts a new track: for free, or as a product that brings rewards.
class UIQuestProgressResetPopup : public ProductPopup
{
	FIELDS(UIQuestProgressResetPopup, kPremiumObj, kRewardFList)
	OPERATIONS(UIQuestProgressResetPopup, OnClick_Reset)

public:
	void Renewal() override;

private:
	void OnClick_Reset() { StartTask(OnCallBack_Reset()); }
	Task OnCallBack_Reset();

	Object* kPremiumObj = nullptr;
	RewardStrip* kRewardFList = nullptr;
};
