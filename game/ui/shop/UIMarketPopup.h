/// The market: stalls that sell for the game's own currencies. The offers of some are drawn by the server, and expire.
#pragma once

#include "game/screens/FComponent.h"
#include "game/screens/FList.h"
#include "game/ui/common/TakesPreset.h"
#include "game/ui/common/UIGoodsUnit.h"
#include "game/ui/shop/Products.h"

class UIMarketPopup : public FComponent, public TakesPreset
{
	FIELDS(UIMarketPopup, kTabFList, kShelfTex, kShelfLabel, kMarketFList, kEmptyObj, kResetRoot, kResetLabel, kTimerLabel,
		kBuyAllBtn)
	OPERATIONS(UIMarketPopup, OnClick_ResetBtn, OnClick_BuyAll)

public:
	void SetData(eStoreSubType tab) { _selMarketTab = tab; }
	void SetPreset(int tab) override { SetData(static_cast<eStoreSubType>(tab)); }

	void InitData() override { SetData(eStoreSubType::Market_Gold); }
	Task WaitShowCheck() override;
	void Renewal() override;
	void ReEnable() override;

protected:
	void OnAwake() override;
	void OnDeactivated() override { _refresh.Cancel(); }

private:
	Task CatchUp();
	Task OnClickTab(eStoreSubType tab);
	Task RefreshTimer(DateTime time);
	void Buy(const StoreRow& row);
	Task OnAck_BuyEnd(const StoreRow& row);
	void ShowReset();
	void OnClick_ResetBtn();
	void OnClick_BuyAll();

	FList *kTabFList = nullptr, *kMarketFList = nullptr;
	Picture* kShelfTex = nullptr;
	Label *kShelfLabel = nullptr, *kResetLabel = nullptr, *kTimerLabel = nullptr;
	Object *kEmptyObj = nullptr, *kResetRoot = nullptr, *kBuyAllBtn = nullptr;

	eStoreSubType _selMarketTab = eStoreSubType::Market_Gold;
	std::vector<eStoreSubType> _tabList;
	StoreRows _selStoreDataList;
	DateTime _nextChange;  // of what is shown
	int _resetCount = 0;   // resets of the gold stall in this period
	bool _isReset = false; // something was bought there
	TaskSlot _buying, _tabChange, _refresh;
};

/// Restocks the gold stall for gems.
class UIMarketBuyResetPopup : public FComponent
{
	FIELDS(UIMarketBuyResetPopup, kDescLabel, kGoodsUnit)
	OPERATIONS(UIMarketBuyResetPopup, OnClick_YesBtn)

public:
	void Renewal() override;

private:
	Task OnClick_YesBtn();

	Label* kDescLabel = nullptr;
	UIGoodsUnit* kGoodsUnit = nullptr;
};
