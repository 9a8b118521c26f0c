/// Requests of the store: the random market, purchases, receipts of in-app purchases and the surprise package.
#pragma once

#include "game/requests/Request.h"
#include "game/state/ShopData.h"

#include <string>
#include <vector>

/// Renews those of the market's slots that are due.
Request Send_ReqGetStoreList(const std::vector<std::shared_ptr<const MarketSlotData>>& targetList);
/// Pays to buy these Store rows again.
Request Send_ReqStorePurchaseCntReset(const std::vector<int>& resetList);
/// Opens a surprise package.
Request ReqStoreSuddenOpen(int storeID);
/// So many of a product fit into one request.
constexpr int kMostAtOnce = 255;
/// `selIDList` are the player's picks from a package that offers a choice.
Request Send_ReqStorePurchase(const StoreRow& storeTable, int cnt, const std::vector<int>& selIDList = {});

// Receipts. Consume the order at the app store only after a success: offline they are unserved, and the order stays pending.

Request Send_ReqStorePurchaseInApp(const std::string& productID, const std::string& receipt);
Request Send_ReqStorePurchaseInAppDMM(const std::string& productID, const std::string& receipt);
