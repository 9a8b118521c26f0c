/// The hub of a running event: its box gacha, daily missions, rewards for spent coins, two story parts and its shop.
#pragma once

#include "game/screens/FTab.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/event/EventBox.h"

/// Why a story part is still closed; empty if it is open. It opens at its time, or before once all conditions hold.
std::string GetStoryLock(const GameInfo& info, std::string_view types, std::string_view values, std::string_view openTime);

class UIEventPopup : public FComponent
{
	FIELDS(UIEventPopup, kMainTab, kGachaTabObj, kPageList, kBGTex, kTabBGTex, kEventNameLabel, kRemainTimeLabel,
		kGachaCycleLabel, kUseNoticeObj, kMissionNoticeObj, kShopNoticeObj, kBoxTab, kMissionFList, kUseFList, kShopFList,
		kMissionCountLabel, kMissionRemainTimeLabel, kAllGetBtn, kReceiveObj, kUseWeaponTex, kUseGaugeUnit, kStoryTitleLabel,
		kStoryDescLabel, kStoryFirstTex, kStoryFirstLockObj, kStorySecondLockObj, kStoryFirstReadObj, kStorySecondReadObj,
		kShopEmptyObj, kBuyAllBtn)
	OPERATIONS(UIEventPopup, OnClick_MissionAllGet, OnClick_StoryFirst, OnClick_StorySecond, OnClick_BuyAll)

public:
	using eTabType = UIEventPopup_eTabType;

	/// The event needs its EventSet row.
	void SetData(EventRef event, eTabType tab);

	/// Who opens it by its name alone sees the event that runs.
	void InitData() override;
	Task WaitShowCheck() override;
	void InitComponent() override;
	void Renewal() override;
	void ReEnable() override;

protected:
	void OnAwake() override;

private:
	void ShowBoxTab(bool isShown);
	bool OnCallBack_MainTab(int index, SelectEvent cause);
	/// Gives the tab's list, if it has one.
	FList* ShowTab();
	void ShowShelf();
	void ShowMissions();
	void ShowStory();
	std::string StoryLock(bool isFirst) const;
	void PlayStory(bool isFirst);
	void ClaimMissions(std::span<const AchieveGroupData> missions);
	void OnClick_MissionAllGet() { ClaimMissions(_dailyDataList); }
	void OnClick_StoryFirst() { PlayStory(true); }
	void OnClick_StorySecond() { PlayStory(false); }
	void OnCallback_GetUseReward(const AchieveRow& row);
	void OnCallBack_BuyProduct(const StoreRow& row);
	void OnClick_BuyAll();

	FTab* kMainTab = nullptr;
	Object* kGachaTabObj = nullptr;
	std::vector<Object*> kPageList; // in the order of the tabs
	Picture *kBGTex = nullptr, *kUseWeaponTex = nullptr, *kStoryFirstTex = nullptr;
	std::vector<Picture*> kTabBGTex;
	Label *kEventNameLabel = nullptr, *kRemainTimeLabel = nullptr, *kGachaCycleLabel = nullptr, *kMissionCountLabel = nullptr;
	Label *kMissionRemainTimeLabel = nullptr, *kStoryTitleLabel = nullptr, *kStoryDescLabel = nullptr;
	Object *kUseNoticeObj = nullptr, *kMissionNoticeObj = nullptr, *kShopNoticeObj = nullptr, *kReceiveObj = nullptr,
		   *kShopEmptyObj = nullptr, *kBuyAllBtn = nullptr;
	Object *kStoryFirstLockObj = nullptr, *kStorySecondLockObj = nullptr;
	Object *kStoryFirstReadObj = nullptr, *kStorySecondReadObj = nullptr;
	EventBoxTab* kBoxTab = nullptr;
	FList *kMissionFList = nullptr, *kUseFList = nullptr, *kShopFList = nullptr;
	Button* kAllGetBtn = nullptr;
	UIGaugeUnit* kUseGaugeUnit = nullptr;

	EventRef _data;
	eTabType _tabType = eTabType::Gacha;
	bool _isRefreshScroll = false;
	std::vector<AchieveGroupData> _dailyDataList;
	std::vector<const AchieveRow*> _useAchieveList;
	StoreRows _showTableList;
	TaskSlot _buying;
};
