/*
 * Sells a single store row or the rest of a shelf, and opens the popups in which the player
 * decides. ShowShopBuyPopup chooses by the row's UiType: it hands over to a popup, or goes on to
 * BuyProduct_Shop, which splits between real money and the game's own server. Rewards travel
 * through the shared GameInfo::RewardList, where ItemPurchaseAsyncTask introduces the units and
 * leaves other rewards for the screen to show. BuyRemainder sends its requests itself, so that the
 * rewards of several purchases are shown together.
 */
#include "game/ui/shop/Shopping.h"

#include "game/requests/LobbyChecks.h"
#include "game/requests/StoreRequests.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Goods.h"
#include "game/rules/Rewards.h"
#include "game/rules/Store.h"
#include "game/screens/ShowUntilClosed.h"
#include "game/screens/director/DirectorUIManager.h"
#include "game/ui/common/rewards/UIRewardSelectPopup.h"
#include "game/ui/lobby/charge/UIAPChargePopup.h"
#include "game/ui/shop/IAPManager.h"
#include "game/ui/shop/OfferPopups.h"
#include "game/ui/shop/Products.h"
#include "game/ui/summon/GachaPlays.h"

std::string GetStoreRealMoneyPrice(const StoreRow& row) { return IAPManager::Instance().GetProductPrice(GetIAPProductID(row)); }

TaskOf<bool> BuyProduct_Shop(const StoreRow& row, int count, std::vector<int> picks)
{
	const GameInfo& info = GameInfo::Instance();
	if (!IsCheckStoreOffer(info, row, count))
		co_return false;
	// Real money is not among the player's goods, so this branch comes before the payment check.
	// Neither `count` nor `picks` goes along with the product ID.
	if (IsRealMoney(row))
	{
		if (row.AOS_ID.empty())
			co_return false;
		co_return co_await IAPManager::Instance().BuyProductID(GetIAPProductID(row));
	}
	if (!IsCheckStorePayment(info, row, count))
		co_return false;
	const Reply reply = co_await Send_ReqStorePurchase(row, count, picks);
	if (!reply)
		co_return false;
	co_await ItemPurchaseAsyncTask();
	co_return true;
}

Task ItemPurchaseAsyncTask()
{
	const GameInfo& info = GameInfo::Instance();
	const std::vector<RewardData> units = GetUnitsToIntroduce(info, info.RewardList);
	if (units.empty())
		co_return;
	// PlayUnitIntro reports its end through a callback; the Answer turns that into something this
	// task can wait for.
	const Answer<> introduced;
	PlayUnitIntro(units, false, [introduced] { introduced.Set(); });
	co_await introduced;
	// With 2 units among 2 rewards the list is cleared; with 2 among 5 all 5 stay for the reward
	// display. A skipped intro clears nothing, since the player has not seen the units.
	if (units.size() == info.RewardList.size() && !DirectorUIManager::Instance().IsSkip()) // nothing is left to show
		GameInfo::Notes().RewardList.clear();
}

/// Null if the player closes the popup without a choice.
static TaskOf<std::optional<int>> AskPick(const StoreRow& row)
{
	// Shared by this task and the popup's callback, so neither depends on the other's lifetime.
	const auto pick = std::make_shared<std::optional<int>>();
	Task choice = ShowUntilClosed<UIRewardSelectPopup>([pick, &row](UIRewardSelectPopup& popup) {
		popup.SetData_Shop(row, [pick](const RewardData& chosen) { *pick = static_cast<int>(chosen.UID); });
	});
	co_await choice;
	co_return *pick;
}

template <class Popup>
static void Offer(const StoreRow& row, const std::function<void()>& onDone)
{
	FManager::Instance().ShowUI<Popup>([&row, onDone](Popup& popup) { popup.SetData(row, onDone); });
}

Task ShowShopBuyPopup(const StoreRow& row, std::function<void()> onDone)
{
	const bool isAsked = row.UiType == eStoreUIType::ItemBuyPopup || row.UiType == eStoreUIType::PackageBuyPopup;
	// Such a row is treated as None below and bought at once. The selection popups still open for
	// a free row, because the purchase needs their answer.
	const bool isGift = IsFree(row) && isAsked && !IsSoldOut(GameInfo::Instance(), row); // there is nothing to think over
	std::vector<int> picks;
	switch (isGift ? eStoreUIType::None : row.UiType)
	{
	case eStoreUIType::ItemBuyPopup:
		co_return Offer<UIItemBuyPopup>(row, onDone);
	case eStoreUIType::PackageBuyPopup:
		co_return Offer<UIPackageInfoPopup>(row, onDone);
	case eStoreUIType::PackageSelectPopup:
		co_return Offer<UIPackageSelectPopup>(row, onDone);
	case eStoreUIType::SelectPopup:
	{
		const std::optional<int> pick = co_await AskPick(row);
		if (!pick)
			co_return;
		// The pick also lets the row past the guard after the switch.
		picks.push_back(*pick);
		break;
	}
	case eStoreUIType::None:
		break;
	}
	if (row.UiType != eStoreUIType::None && !isGift && picks.empty()) // a popup of an unknown kind must not sell without asking
		co_return;
	const bool isBought = co_await BuyProduct_Shop(row, 1, picks);
	if (isBought && onDone)
		onDone();
}

// Adds up what is left of each restocking row. Two rows with 3 left at 100 and 2 left at 50 make
// 400, offered only if the player has that much.
Remainder GetRemainder(const GameInfo& info, const StoreRows& shelf)
{
	Remainder all;
	int64_t total = 0;
	for (const StoreRow* row : shelf)
	{
		const bool isPlain = row->UiType == eStoreUIType::ItemBuyPopup && !IsRealMoney(*row) && !IsOnlineOnly(info, *row);
		if (!isPlain || row->SaleType < eStoreSaleKind::ResetHour || IsSoldOut(info, *row))
			continue;
		// One price can name only one currency, so a mixed shelf gives no offer at all.
		if (!all.rows.empty() && (all.price.Type != row->PurchaseType || all.price.Index != row->PurchaseIndex))
			return {};
		all.rows.push_back(row);
		const int count = GetLimitedCnt(info, row->ID);
		total += int64_t{ count } * GetOffer(info, *row).price;
		all.price = RewardData(row->PurchaseType, row->PurchaseIndex, static_cast<int>(total));
	}
	const bool isWorthIt = all.rows.size() > 1 && total <= GetHaveCount(info, all.price.Type, all.price.Index);
	return isWorthIt ? all : Remainder();
}

// Takes the rows by value, as the task outlives the popup's callback that starts it.
static Task BuyRemainder(StoreRows rows)
{
	const auto block = CommonUIManager::Instance().HoldBlock();
	const GameInfo& info = GameInfo::Instance();
	std::vector<RewardData> bought;
	for (const StoreRow* row : rows)
		for (int left = GetLimitedCnt(info, row->ID), count = 0; left > 0; left -= count)
		{
			// Asked again on each turn, and at least 1, so that the loop ends: with 5 left and 3
			// at once, 2 remain.
			count = std::max(GetMostAtOnce(info, *row), 1);
			if (!IsCheckStoreOffer(info, *row, count) || !IsCheckStorePayment(info, *row, count))
				break;
			const Reply reply = co_await Send_ReqStorePurchase(*row, count, {});
			// Ends the purchases of this row only; the next row is still tried.
			if (!reply)
				break;
			// Moved out after each reply and put back after the last, so that the units are
			// introduced once.
			std::ranges::copy(std::exchange(GameInfo::Notes().RewardList, {}), std::back_inserter(bought));
		}
	GameInfo::Notes().RewardList = bought;
	co_await ItemPurchaseAsyncTask();
	ShowPurchase();
}

void OfferRemainder(const Remainder& remainder)
{
	FManager::Instance().ShowUI<UIBuyConfirmPopup>([remainder](UIBuyConfirmPopup& popup) {
		popup.SetData(Text("Store_AskAll"), remainder.price,
			[rows = remainder.rows] { FManager::Instance().StartTask(BuyRemainder(rows)); });
	});
}

void ShowTicketBuyPopup(eTICKETTYPE type)
{
	const GameInfo& info = GameInfo::Instance();
	if (type == eTICKETTYPE::AP)
	{
		const ItemTbLRow* food = info.GameTable->FindItemTbL(eITEMTYPE::TicketCharge);
		// Without such an item in the bag the popup opens on buying instead of using.
		const bool hasFood = food && GetHaveCount(info, eREWARDTYPE::ITEM, food->ID) > 0;
		FManager::Instance().ShowUI<UIAPChargePopup>(
			[hasFood](UIAPChargePopup& popup) { popup.SetData(hasFood ? eAPChargeMode::Use : eAPChargeMode::Buy); });
	}
	else if (const StoreRow* row = info.GameTable->FindStore(ValueAt(info.GameConfig.TicketStoreIDList, static_cast<int>(type))))
		Offer<UIItemBuyPopup>(*row, ShowPurchase);
}
