/// The season pass: a track with a free and a premium reward for each level, and the missions that give its experience.
#pragma once

#include "engine/widget/Slider.h"
#include "game/screens/FTab.h"
#include "game/state/AchieveData.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/shop/BuyPopups.h"

using PassRef = std::shared_ptr<const PassData>;

/// Whether a reward waits at that step, counted from 0.
bool IsPassStepClaimable(const GameInfo& info, const PassData& pass, int index);

/// Red dots: what waits in one season pass. Nothing once it is over.
struct PassNotice
{
	bool hasStep = false; // of its track
	bool hasDailyMission = false;
	bool hasSeasonMission = false;

	bool IsAny() const { return hasStep || hasDailyMission || hasSeasonMission; }
};
PassNotice GetPassNotice(const GameInfo& info, const PassData& pass);
/// For the way there: of any pass that runs.
bool IsShowPassNotice(const GameInfo& info);

class UIPassListSlot : public FSlot
{
	FIELDS(UIPassListSlot, kNumLabel, kNumSpr, kNormalSlot, kPremiumSlot, kNormalGetObj, kPremiumGetObj, kPremiumLockObj,
		kNoticeSpr, onColor, offColor)

public:
	/// While a reward waits, a tap on either calls back.
	void UpdateSlot(const PassData& pass, int index, const RandomRow& normal, const RandomRow& premium,
		const std::function<void()>& callBack);
	/// 0 to 1: all rows pulse together.
	void SetAnimationTime(float time);

private:
	Label* kNumLabel = nullptr;
	Sprite *kNumSpr = nullptr, *kNoticeSpr = nullptr;
	UIItemListSlot *kNormalSlot = nullptr, *kPremiumSlot = nullptr;
	Object *kNormalGetObj = nullptr, *kPremiumGetObj = nullptr, *kPremiumLockObj = nullptr;
	Color onColor, offColor;
};

class UIPassPopup : public FComponent
{
	FIELDS(UIPassPopup, kBody, kEmptyObj, kMainTex, kPassNameLabel, kRemainTimeLabel, kPrevArrow, kNextArrow, kPassUpgradeObj,
		kAllGetBtn, kIndicatorGrid, kIndicatorObjList, kSelectIndicator, kLevelLabel, kExpGauge, kLVUPEff, kMainTab, kPassRoot,
		kPassFList, kPassPremiumLockObj, kMissionRoot, kMissionTab, kMissionFList, kPassNoticeObj, kMissionNoticeObj,
		kDailyNoticeObj, kSeasonNoticeObj, kLevelUpBtn, kTopLevelObj)
	OPERATIONS(UIPassPopup, OnClick_Prev, OnClick_Next, OnClick_PassUpgrade, OnClick_PassLevelUp, OnClick_AllGet)

public:
	enum class eTabType
	{
		Pass,
		Mission
	};
	enum class eMissionTabType
	{
		Daily,
		Season
	};

	void InitComponent() override;
	void Renewal() override;
	void ReEnable() override;

protected:
	void OnAwake() override;
	void OnFrame() override;

private:
	const PassRef& Pass() const { return _passList[static_cast<size_t>(_selIndex)]; }
	bool IsMissionTab() const { return static_cast<eTabType>(kMainTab->kSelectTab) == eTabType::Mission; }
	bool IsDailyTab() const { return static_cast<eMissionTabType>(kMissionTab->kSelectTab) == eMissionTabType::Daily; }
	void ShowHead();
	void ShowTrack();
	void ShowMissions();
	void ShowAnew(std::string_view clip);
	void TurnTo(int page);
	/// False, with the notice, once the season is over.
	bool CheckSeason() const;
	bool HasRoomForSteps(int step) const;
	Task ClaimSteps(int step);
	Task ClaimAll();
	Task ClaimMissions(std::vector<int> ids);
	void OnClick_Prev() { TurnTo(_selIndex - 1); }
	void OnClick_Next() { TurnTo(_selIndex + 1); }
	void OnClick_PassUpgrade();
	void OnClick_PassLevelUp();
	void OnClick_AllGet();

	Object *kBody = nullptr, *kEmptyObj = nullptr, *kPrevArrow = nullptr, *kNextArrow = nullptr, *kPassUpgradeObj = nullptr;
	Object *kSelectIndicator = nullptr, *kLVUPEff = nullptr, *kPassRoot = nullptr, *kPassPremiumLockObj = nullptr;
	Object *kMissionRoot = nullptr, *kLevelUpBtn = nullptr, *kTopLevelObj = nullptr;
	Object *kPassNoticeObj = nullptr, *kMissionNoticeObj = nullptr, *kDailyNoticeObj = nullptr, *kSeasonNoticeObj = nullptr;
	Picture* kMainTex = nullptr;
	Label *kPassNameLabel = nullptr, *kRemainTimeLabel = nullptr, *kLevelLabel = nullptr;
	Button* kAllGetBtn = nullptr;
	Grid* kIndicatorGrid = nullptr;
	std::vector<Sprite*> kIndicatorObjList;
	UIGaugeUnit* kExpGauge = nullptr;
	FTab *kMainTab = nullptr, *kMissionTab = nullptr;
	FList *kPassFList = nullptr, *kMissionFList = nullptr;

	std::vector<PassRef> _passList; // those that run
	int _selIndex = 0;
	bool _isRefreshScroll = false;
	RandomRows _normalList, _premiumList; // of the same length
	std::vector<AchieveGroupData> _missionDataList;
	float _kReciveAnimTime = 0;
	int _beforePassLevel = 0;
};

/// Shows the premium rewards, and sells their track.
class UIPassUpgradePopup : public ProductPopup
{
	FIELDS(UIPassUpgradePopup, kRewardFList)

public:
	void SetData(const PassData& pass, const StoreRow& product, std::function<void()> callBack = {});
	void Renewal() override;

private:
	RewardStrip* kRewardFList = nullptr;
	int _rewardGroup = 0;
};

/// Sells levels for gems.
class UIPassLevelUpPopup : public FComponent
{
	FIELDS(UIPassLevelUpPopup, kLevelTitleLabel, kLevelDescLabel, kBeforeLevelLabel, kAfterLevelLabel, kSlider, kPriceUnit)
	OPERATIONS(UIPassLevelUpPopup, OnValueChange, OnClick_Step, OnClick_Buy)

public:
	void SetData(PassRef pass);
	void Renewal() override;

private:
	void OnValueChange();
	void OnClick_Step(int step);
	Task OnClick_Buy();

	Label *kLevelTitleLabel = nullptr, *kLevelDescLabel = nullptr, *kBeforeLevelLabel = nullptr, *kAfterLevelLabel = nullptr;
	Slider* kSlider = nullptr;
	UIPriceUnit* kPriceUnit = nullptr;
	PassRef _passData;
	int _addLevel = 1;
	int _maxAddCount = 0;
	int64_t _price = 0;
};
