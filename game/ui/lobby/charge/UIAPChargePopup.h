/// Refills AP: buys the shop's refill, or uses recovery items.
#pragma once

#include "game/screens/FTab.h"
#include "game/ui/common/widgets/CounterButtons.h"
#include "game/ui/common/widgets/PriceUnits.h"
#include "game/ui/slots/UIItemListSlot.h"

// A popup whose _chargeMode decides between buying and using. InitComponent fetches the table rows
// for both modes, and Renewal draws the one chosen. The click operations change _curCnt or spend
// it in a request.
class UIAPChargePopup : public FComponent
{
	FIELDS(UIAPChargePopup, kChargeModeTab, kItemListSlot, kDescLabel, kAfterLabel, kPriceUnit, kUseConfirmBtn, kHaveLabel,
		kBuyYesBtn, kMultiBuyObj, kMultiCurCntLabel)
	OPERATIONS(UIAPChargePopup, OnClick_Count, OnClick_UseConfirmBtn, OnClick_BuyYesBtn)

public:
	// Must come after InitData, which puts the mode back to Buy, and before InitComponent, which
	// sets the tab from it.
	void SetData(eAPChargeMode mode) { _chargeMode = mode; }

	void InitData() override { _chargeMode = eAPChargeMode::Buy; }
	void InitComponent() override;
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	void ShowProduct(const StoreRow& product);
	void ShowItem(const ItemTbLRow& item);
	void SetMultiBtnEnableState(int maxCnt);
	void OnClick_Count(int step);
	Task OnClick_UseConfirmBtn();
	Task OnClick_BuyYesBtn();

	FTab* kChargeModeTab = nullptr;
	UIItemListSlot* kItemListSlot = nullptr;
	UIPriceUnit* kPriceUnit = nullptr;
	Label *kDescLabel = nullptr, *kHaveLabel = nullptr, *kAfterLabel = nullptr, *kMultiCurCntLabel = nullptr;
	Button *kUseConfirmBtn = nullptr, *kBuyYesBtn = nullptr;
	CounterButtons* kMultiBuyObj = nullptr;
	// These two rows belong to the game table and may be null, so Renewal checks them before
	// drawing.
	const ItemTbLRow* _itemTableData = nullptr;
	const StoreRow* _storeTableData = nullptr;
	eAPChargeMode _chargeMode = eAPChargeMode::Buy;
	int _curCnt = 1;
};
