/// Popups around the shop: the odds of a step-up package, the surprise package, and the offer that covers missing tokens.
#pragma once

#include "game/screens/FTab.h"
#include "game/ui/shop/BuyPopups.h"

/// What one box of a step-up package may hold.
class UIStepUpPackInfoListSlot : public FSlot
{
	FIELDS(UIStepUpPackInfoListSlot, kNameLabel, kBoxTex, kRewardList)

public:
	void UpdateSlot(int step, const std::vector<RewardInfoData>& rewards, bool isShowRate);

private:
	Label* kNameLabel = nullptr;
	Picture* kBoxTex = nullptr;
	std::vector<UIItemListSlot*> kRewardList;
};

class UIStepUpPackInfoPopup : public FComponent
{
	FIELDS(UIStepUpPackInfoPopup, kRateToggle, kSlotList)

public:
	void SetData(int groupId) { _groupId = groupId; }

	void InitComponent() override { kRateToggle->SetToggle(FToggle::ON); }
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	FToggle* kRateToggle = nullptr;
	std::vector<UIStepUpPackInfoListSlot*> kSlotList;
	int _groupId = 0;
};

/// Whether a surprise package is on offer that the player has not been shown yet.
bool IsSurpriseUnseen(const GameInfo& info);

/// Offers the player's surprise package until its deadline.
class UISurprisePackagePopup : public ProductPopup
{
	FIELDS(UISurprisePackagePopup, kRemainTimeLabel, kItemSlotArr, kMainTex, kDescLabel, kSaleLabel)

public:
	void InitComponent() override;
	void Renewal() override;
	void ReEnable() override;

protected:
	void OnDeactivated() override { _timer.Cancel(); }

private:
	Task TimerTask();
	void OnClick_YesBtn() override;

	Label *kRemainTimeLabel = nullptr, *kDescLabel = nullptr, *kSaleLabel = nullptr;
	std::vector<UIItemListSlot*> kItemSlotArr;
	Picture* kMainTex = nullptr;
	TaskSlot _timer;
};

/// The first product that covers so many missing tokens, or else the last one. Null if none is on sale.
const StoreRow* ProposeTokens(const GameInfo& info, int64_t lack);

class UITCashLackPopup : public ProductPopup
{
	FIELDS(UITCashLackPopup, kLackDescLabel, kProductObj, kIconTex, kNameLabel, kAmountLabel)
	OPERATIONS(UITCashLackPopup, OnClick_GoTCashShop)

public:
	void SetData(int64_t lack) { _lackValue = lack; }

	void InitComponent() override;
	void Renewal() override;

private:
	void OnClick_GoTCashShop();

	Label *kLackDescLabel = nullptr, *kNameLabel = nullptr, *kAmountLabel = nullptr;
	Object* kProductObj = nullptr;
	Picture* kIconTex = nullptr;
	int64_t _lackValue = 0;
};
