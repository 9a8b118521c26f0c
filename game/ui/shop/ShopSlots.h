/// The product rows of shop, market and event shop.
#pragma once

#include "game/ui/common/widgets/PriceUnits.h"
#include "game/ui/lobby/bonus/UIDailyLoginBonusPopup.h"
#include "game/ui/shop/Products.h"

struct BannerRow;

/// What all of them show: name, price and terms. A template leaves out the terms that it has no room for.
class ProductSlot : public FSlot
{
	FIELDS(ProductSlot, kNameLabel, kPriceUnit, kBuyLimitedLabel, kResetTimeLabel, kSaleLabel, kLockObj, kLockLabel,
		kTimeLimitObj, kFreeObj)
	OPERATIONS(ProductSlot, OnClick_Slot)

public:
	using Callback = std::function<void(int index, const StoreRow& row)>;

protected:
	void ShowProduct(int index, const StoreRow& row, Callback callBack);
	virtual void OnClick_Slot();

	const StoreRow* _tableData = nullptr;
	Optional<Label> kNameLabel, kBuyLimitedLabel, kResetTimeLabel, kSaleLabel, kLockLabel;
	Optional<Object> kLockObj;

private:
	UIPriceUnit* kPriceUnit = nullptr;
	Optional<Object> kTimeLimitObj, kFreeObj;
	int _index = 0;
	Callback _callBack;
};

class UIShopLargeListSlot : public ProductSlot
{
	FIELDS(UIShopLargeListSlot, kIconTex, kRewardGrid, kRewardList)

public:
	void UpdateSlot(int index, const StoreRow& row, Callback callBack);

private:
	Picture* kIconTex = nullptr;
	Grid* kRewardGrid = nullptr;
	std::vector<UIItemListSlot*> kRewardList;
};

class UIShopSmallListSlot : public ProductSlot
{
	FIELDS(UIShopSmallListSlot, kItemListSlot)

public:
	void UpdateSlot(int index, const StoreRow& row, Callback callBack);

private:
	UIItemListSlot* kItemListSlot = nullptr;
};

class UIShopMonthlyListSlot : public ProductSlot
{
	FIELDS(UIShopMonthlyListSlot, kIconTex, kDescLabel, kPurchasedLabel)

public:
	void UpdateSlot(int index, const StoreRow& row, Callback callBack);

private:
	Picture* kIconTex = nullptr;
	Label *kDescLabel = nullptr, *kPurchasedLabel = nullptr;
};

/// Shows the offer of the random market, where the row has one. A locked product is not passed on to the callback.
class UIMarketListSlot : public UIShopSmallListSlot
{
	COMPONENT(UIMarketListSlot)

public:
	void UpdateSlot(int index, const StoreRow& row, Callback callBack);

private:
	void OnClick_Slot() override;

	eStoreLockType _lockType = eStoreLockType::None;
};

/// One step of a step-up package: a paid product, and a free one that follows it.
class UIShopStepUpListSlot : public FUnit
{
	FIELDS(UIShopStepUpListSlot, kNumSpr, kLockObj, kPriceUnit, kRewardList, kPayMarkObj, kPayStampObj, kFreeSlot, kFreeMarkObj,
		kFreeStampObj)

public:
	void UpdateSlot(int step, int nowStep, const StoreRow& freeStoreTable, const StoreRow& payStoreTable);

private:
	Sprite* kNumSpr = nullptr;
	UIPriceUnit* kPriceUnit = nullptr;
	std::vector<UIItemListSlot*> kRewardList;
	UIItemListSlot* kFreeSlot = nullptr;
	Object *kLockObj = nullptr, *kPayMarkObj = nullptr, *kPayStampObj = nullptr;
	Object *kFreeMarkObj = nullptr, *kFreeStampObj = nullptr;
};

/// A page of the shop's carousel: the product's banner, with what it holds.
class UIShopFullListSlot : public ProductSlot
{
	FIELDS(UIShopFullListSlot, kBannerTex, kTitleList, kDescLabel, kRemainTimeLabel, kPackageObj, kPackageTitleLabel,
		kPackageList, kStepUpRoot, kStepSpr, kStepList, kLoginRoot, kLoginList)

public:
	void UpdateSlot(int index, const StoreRow& row, Callback callBack);

private:
	void ShowWords(const BannerRow& banner, bool isInPicture);
	void ShowPackage(bool isSelect);
	void ShowSteps();
	void ShowLoginDays();

	Picture* kBannerTex = nullptr;
	std::vector<Label*> kTitleList;
	Label *kDescLabel = nullptr, *kRemainTimeLabel = nullptr, *kPackageTitleLabel = nullptr;
	Object *kPackageObj = nullptr, *kStepUpRoot = nullptr;
	Grid* kLoginRoot = nullptr;
	Sprite* kStepSpr = nullptr;
	std::vector<UIItemListSlot*> kPackageList;
	std::vector<UIShopStepUpListSlot*> kStepList;
	std::vector<UIGuerrillaLoginSlot*> kLoginList;
};

/// Fills fixed reward rows, and hides those that are left over.
void ShowRewards(const std::vector<UIItemListSlot*>& rows, std::span<const RewardData> rewards);
