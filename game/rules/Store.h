/// The store: what is on sale, purchase limits, banners, and the checks before a purchase. Buying is in game/ui/shop/Shopping.h.
#pragma once

#include "schema/ItemEnums.h"

#include <span>
#include <string>
#include <vector>

class GameInfo;
struct BannerRow;
struct StoreRow;

/// Such a product is bought through the app store, never with a request.
bool IsRealMoney(const StoreRow& row);
bool IsFree(const StoreRow& row);
/// Offline, for real money and for what a server grants day by day. Such a product is not listed.
bool IsOnlineOnly(const GameInfo& info, const StoreRow& row);
std::string GetIAPProductID(const StoreRow& row);

/// Purchases left in this period; may be negative. 0 for a product without a limit.
int GetLimitedCnt(const GameInfo& info, int storeId);
int GetLimitedMaxCnt(const GameInfo& info, int storeId);
bool IsLimitedSaleType(const GameInfo& info, int storeId);
/// Whether this period's purchases are used up. The product may still be listed.
bool IsSoldOut(const GameInfo& info, const StoreRow& row);
/// A text that says so: what was free has been claimed.
std::string_view GetSoldOutKey(const StoreRow& row);

/// Whether it is on sale now. With `isShowCondition`: whether it is listed, which a sold-out group head still is.
bool IsEnableStoreTableData(const GameInfo& info, const StoreRow* row, bool isShowCondition);
/// Those that are listed.
std::vector<const StoreRow*> GetEnableStoreTableList(const GameInfo& info, std::span<const StoreRow* const> rows);
/// Whether the shop lists anything there.
bool HasProducts(const GameInfo& info, eStoreSubType shelf);
eStoreLockType GetStoreLockType(const GameInfo& info, const StoreRow& row);

/// The product's own banner, or else its group's. Null for neither.
const BannerRow* GetShopBannerTable(const GameInfo& info, const StoreRow& row);
/// What the lobby advertises now, in the order in which it shows them: the rows of `type` while their time lasts, and others
/// while their product is listed.
std::vector<const BannerRow*> GetLobbyBannerList(const GameInfo& info, eBannerType type = eBannerType::Lobby_Popup);

// Checks before a purchase. Each refusal shows exactly one message.

/// Whether there is room for the goods, and the product is still on sale.
bool IsCheckStoreOffer(const GameInfo& info, const StoreRow& row, int count);
/// Whether the player may and can pay for it in the game's own currencies.
bool IsCheckStorePayment(const GameInfo& info, const StoreRow& row, int count);
/// True for anything that is no school boost.
bool IsCheckSchoolBoostBuy(const GameInfo& info, int storeId);
/// Tells the player that what is shown has expired, and then returns to the lobby's main screen.
void ShowTimeOutMessage(const GameInfo& info);
