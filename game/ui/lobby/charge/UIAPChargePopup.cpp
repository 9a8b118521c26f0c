/*
 * Runs a popup with two modes: one buys an AP product, the other uses charge items. InitComponent
 * looks up the product and the item, and Renewal draws the current mode or falls back to a
 * sold-out text. Both modes share _curCnt, which ShowProduct and ShowItem bring into range before
 * showing it, so the buttons send the count on screen. After a success the popup closes; after a
 * failure it stays open.
 */
#include "game/ui/lobby/charge/UIAPChargePopup.h"

#include "game/base/Formats.h"
#include "game/requests/ItemRequests.h"
#include "game/requests/StoreRequests.h"
#include "game/rules/BattlePlan.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Goods.h"
#include "game/rules/Levels.h"
#include "game/rules/Store.h"
#include "game/screens/CommonUIManager.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/shop/Products.h"
#include "game/ui/shop/Shopping.h"

void UIAPChargePopup::OnAwake()
{
	kChargeModeTab->EventCallBack = [this](int index, SelectEvent cause) {
		const auto mode = static_cast<eAPChargeMode>(index);
		if (cause != SelectEvent::Click)
			return true;
		// A click is refused during an animation or on the mode already shown.
		if (IsPlayAnimtion() || mode == _chargeMode)
			return false;
		_chargeMode = mode;
		// The two modes have different limits, so the count starts over.
		_curCnt = 1;
		Renewal();
		return true;
	};
}

void UIAPChargePopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	// The setting names a group of products, or a single one.
	const int group = ValueAt(info.GameConfig.TicketStoreIDList, static_cast<int>(eTICKETTYPE::AP));
	const auto onSale = GetEnableStoreTableList(
		info, info.GameTable->FindAllStore([group](const StoreRow& row) { return row.UiGroup == group || row.ID == group; }));
	// Only the first product on sale is offered. Null leads Renewal to the sold-out text.
	_storeTableData = onSale.empty() ? nullptr : onSale.front();
	_itemTableData = info.GameTable->FindItemTbL(eITEMTYPE::TicketCharge);
	_curCnt = 1;
	kChargeModeTab->SetTab(static_cast<int>(_chargeMode));
}

void UIAPChargePopup::Renewal()
{
	// Each mode then shows only its own parts; without this the other mode's buttons would remain
	// after a switch.
	Hide(kHaveLabel, kAfterLabel, kUseConfirmBtn, kBuyYesBtn, kMultiBuyObj);
	if (_chargeMode == eAPChargeMode::Buy && _storeTableData && !IsSoldOut(GameInfo::Instance(), *_storeTableData))
		return ShowProduct(*_storeTableData);
	if (_chargeMode == eAPChargeMode::Use && _itemTableData)
		return ShowItem(*_itemTableData);
	kItemListSlot->UpdateSlot(0, eREWARDTYPE::TICKET, static_cast<int>(eTICKETTYPE::AP), 0);
	kItemListSlot->SetCounter(false);
	kDescLabel->SetText(Text("UI_SoldOut"));
}

void UIAPChargePopup::ShowProduct(const StoreRow& product)
{
	const GameInfo& info = GameInfo::Instance();
	const int most = GetMostAtOnce(info, product);
	// The inner max keeps the range valid, since std::clamp needs low <= high. With most = 0 the
	// count is 1.
	_curCnt = std::clamp(_curCnt, 1, std::max(most, 1));
	kItemListSlot->UpdateSlot(0, eREWARDTYPE::TICKET, product.ProductIndex, _curCnt * product.ProductValue);
	kDescLabel->SetText(Text("Ask_BuyItem", Text(product.ProductName)));
	SetActive(kBuyYesBtn, true);
	// Widened before multiplying, so that a large price does not overflow int.
	kPriceUnit->UpdateSlot(product.PurchaseType, product.PurchaseIndex, int64_t{ _curCnt } * product.PurchaseValue);
	// A product limited to one at a time passes 0, which hides the count buttons; the line below
	// then shows the AP before and after, such as 120 → 180 for a refill of 60.
	SetMultiBtnEnableState(product.BuyMaxCnt >= 2 ? most : 0);
	if (product.BuyMaxCnt < 2)
	{
		const int64_t energy = CountTickets(info, eTICKETTYPE::AP);
		ShowText(kAfterLabel, Format("{0} → {1}", ToCount(energy), ToCount(energy + product.ProductValue)));
	}
}

void UIAPChargePopup::ShowItem(const ItemTbLRow& item)
{
	const GameInfo& info = GameInfo::Instance();
	const auto owned = static_cast<int>(GetHaveCount(info, eREWARDTYPE::ITEM, item.ID));
	_curCnt = std::clamp(_curCnt, 1, std::max(owned, 1));
	kItemListSlot->UpdateSlot(0, eREWARDTYPE::ITEM, item.ID, owned);
	kItemListSlot->SetCounter(false);
	ShowText(kHaveLabel, Text("HaveCnt", owned));
	// Each item counts as one full maximum: 2 items at a maximum of 100 announce 200.
	kDescLabel->SetText(owned < 1 ? Text("CheckLackMsg", Text(item.Name))
								  : Text("Popup_APCharge_Txt", _curCnt * GetMaxTicket(info, eTICKETTYPE::AP)));
	SetActive(kUseConfirmBtn, true);
	// With no items the button stays visible but cannot be pressed.
	kUseConfirmBtn->SetEnabled(owned > 0);
	SetMultiBtnEnableState(owned);
}

void UIAPChargePopup::SetMultiBtnEnableState(int maxCnt)
{
	kMultiBuyObj->SetActive(maxCnt >= 1);
	kMultiCurCntLabel->SetText(Text("Common_PlusCnt", ToCount(_curCnt)));
	kMultiBuyObj->SetRange(_curCnt, maxCnt);
}

void UIAPChargePopup::OnClick_Count(int step)
{
	// May step out of range; Renewal clamps it. From 1, a step of -1 gives 0 and is shown as 1.
	_curCnt += step;
	Renewal();
}

// Needs _itemTableData, which holds because only ShowItem shows this button, and Renewal calls
// that with a row.
Task UIAPChargePopup::OnClick_UseConfirmBtn()
{
	// Held as a local, so it covers the wait and is released on every exit, the failed reply
	// included.
	const auto block = CommonUIManager::Instance().HoldBlock();
	const Reply reply = co_await Send_ReqItemUse(_itemTableData->ID, _curCnt);
	if (!reply)
		co_return;
	CloseUI();
	ShowToast(Text("OnAck_ApChargeMsg"));
}

// Needs _storeTableData; its button is shown only by ShowProduct.
Task UIAPChargePopup::OnClick_BuyYesBtn()
{
	const auto block = CommonUIManager::Instance().HoldBlock();
	const bool isBought = co_await BuyProduct_Shop(*_storeTableData, _curCnt, std::vector<int>());
	if (!isBought)
		co_return;
	CloseUI();
	Manager().ShowUI<UIRewardGetPopup>([](UIRewardGetPopup& popup) { popup.SetData("BuyEnd"); });
}
