/// Buying in the store.
#pragma once

#include "game/ui/shop/Products.h"

#include <functional>
#include <string>
#include <vector>

/// As the app store states it.
std::string GetStoreRealMoneyPrice(const StoreRow& row);

/// Checks, buys, and lets new units introduce themselves. False if nothing was bought; the player has been told why.
/// `picks` are the Values of the Random rows that the player chose.
TaskOf<bool> BuyProduct_Shop(const StoreRow& row, int count, std::vector<int> picks = {});
/// Ends when the units among GameInfo::RewardList have introduced themselves. If there was nothing else, the list is empty then.
Task ItemPurchaseAsyncTask();
/// Buys in the way that the row's UiType names: at once, or through a popup. `onDone` runs after a purchase, which may be
/// after this task has ended, so it holds a Ref to its screen.
Task ShowShopBuyPopup(const StoreRow& row, std::function<void()> onDone);
/// What a shelf that restocks still has, to be bought in one go.
struct Remainder
{
	StoreRows rows; // none if one purchase would do, or if the player can't pay for all of them
	RewardData price;
};
Remainder GetRemainder(const GameInfo& info, const StoreRows& shelf);
/// Asks, buys, and shows everything together.
void OfferRemainder(const Remainder& remainder);
/// Opens the popup that sells more of a ticket; of some kinds none are sold.
void ShowTicketBuyPopup(eTICKETTYPE type);
