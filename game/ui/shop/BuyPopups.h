/// The popups that confirm a purchase: a price alone, a product with a quantity, a package, and a package to fill.
#pragma once

#include "game/screens/FComponent.h"
#include "game/screens/FList.h"
#include "game/ui/common/widgets/CounterButtons.h"
#include "game/ui/common/widgets/PriceUnits.h"
#include "game/ui/shop/Products.h"
#include "game/ui/slots/UIItemListSlot.h"

/// Asks whether to spend goods on something that is no product.
class UIBuyConfirmPopup : public FComponent
{
	FIELDS(UIBuyConfirmPopup, kDescLabel, kPriceUnit)
	OPERATIONS(UIBuyConfirmPopup, OnClick_OkBtn)

public:
	void SetData(const std::string& desc, const RewardData& price, std::function<void()> callback);

private:
	void OnClick_OkBtn();

	Label* kDescLabel = nullptr;
	UIPriceUnit* kPriceUnit = nullptr;
	std::function<void()> _callback;
};

/// Base of the popups that sell one Store row; several at once if the popup has a counter and the row allows it. After a
/// purchase it closes and runs the opener's callback; after a failure it stays open.
class ProductPopup : public FComponent
{
	FIELDS(ProductPopup, kPriceUnit, kYesBtn, kLockObj, kLockLabel, kBuyLimitedLabel, kResetTimeLabel, kMultiBuyObj,
		kMultiCurCntLabel)
	OPERATIONS(ProductPopup, OnClick_YesBtn, OnClick_Count)

public:
	void SetData(const StoreRow& row, std::function<void()> callBack);

protected:
	/// Quantity, price, limit and period, and a lock in place of the button once it is sold out.
	void ShowTerms();
	virtual void OnClick_YesBtn() { Buy(_curCnt); }
	void Buy(int count, std::vector<int> picks = {});

	const StoreRow* _tableData = nullptr;
	Button* kYesBtn = nullptr;
	int _curCnt = 1;

private:
	void ShowQuantity();
	void OnClick_Count(int step);
	Task Purchase(int count, std::vector<int> picks);

	UIPriceUnit* kPriceUnit = nullptr;
	Optional<Object> kLockObj;
	Optional<Label> kLockLabel, kBuyLimitedLabel, kResetTimeLabel, kMultiCurCntLabel;
	Optional<CounterButtons> kMultiBuyObj;
	std::function<void()> _callBack;
	TaskSlot _buying;
};

class UIItemBuyPopup : public ProductPopup
{
	FIELDS(UIItemBuyPopup, kItemListSlot, kBoostTex, kDescLabel, kAboutLabel, kOwnedLabel)

public:
	void Renewal() override;

private:
	UIItemListSlot* kItemListSlot = nullptr;
	Picture* kBoostTex = nullptr; // a school's boost is no item, so the slot has no icon for it
	Label *kDescLabel = nullptr, *kAboutLabel = nullptr, *kOwnedLabel = nullptr;
};

/// A list of reward icons.
class RewardStrip : public FUnit
{
	COMPONENT(RewardStrip)

public:
	/// Gives the list, to refresh.
	FList& Set(std::vector<RewardData> rewards);

private:
	std::vector<RewardData> _rewards;
	bool _isConnected = false;
};

class UIPackageInfoPopup : public ProductPopup
{
	FIELDS(UIPackageInfoPopup, kPackageDescLabel, kContentsLabel, kPackageInfoFList, kIconTex, kBannerTex)

public:
	void Renewal() override;

private:
	Label *kPackageDescLabel = nullptr, *kContentsLabel = nullptr;
	RewardStrip* kPackageInfoFList = nullptr;
	Picture *kIconTex = nullptr, *kBannerTex = nullptr;
};

/// One place of a pick package: what is fixed or chosen there.
class UIPackageSelectSlot : public FSlot
{
	FIELDS(UIPackageSelectSlot, kItemListSlot, kNoneSpr, kPinSpr, kNumLabel)

public:
	void UpdateSlot(int index, const PackageSelectData& data);

private:
	UIItemListSlot* kItemListSlot = nullptr;
	Object *kNoneSpr = nullptr, *kPinSpr = nullptr;
	Label* kNumLabel = nullptr;
};

/// The candidates for one place.
class UIPackageSelectListSlot : public FSlot
{
	FIELDS(UIPackageSelectListSlot, kNumLabel, kRewardList)

public:
	using Callback = std::function<void(int num, const RandomRow& row)>;
	void UpdateSlot(int num, const RandomRow* chosen, const RandomRows& candidates, const Callback& callBack);

private:
	Label* kNumLabel = nullptr;
	std::vector<UIItemListSlot*> kRewardList;
};

/// A Random row's Prob names its place in the package, and its Value is what the server is told.
class UIPackageSelectPopup : public ProductPopup
{
	FIELDS(UIPackageSelectPopup, kPackageDescLabel, kSelectGrid, kSelectSlotList, kPackageInfoFList)

public:
	void InitComponent() override;
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	RandomRows Candidates(int num) const;
	PackageSelectData& Place(int num) { return _selectList[static_cast<size_t>(num - 1)]; }
	void OnClick_YesBtn() override;

	Label* kPackageDescLabel = nullptr;
	Grid* kSelectGrid = nullptr;
	std::vector<UIPackageSelectSlot*> kSelectSlotList;
	FList* kPackageInfoFList = nullptr;
	std::vector<PackageSelectData> _selectList;
	std::vector<int> _groupNumList; // the places that offer a choice
};
