/*
 * Decides from the store tables, the purchase records and the server's clock which products are
 * listed, locked or sold out, and whether a purchase may go ahead. IsEnableStoreTableData is the
 * centre: it joins sale period, unlock conditions, limits and group order, and the product lists,
 * the lobby's banners and IsCheckStoreOffer rest on it. What is left of a limit comes from
 * GetLimitedCnt, whose 0 also stands for a product without a limit, so IsSoldOut asks
 * IsLimitedSaleType first. The checks before a purchase show their own message and return false.
 */
#include "game/rules/Store.h"

#include "game/base/Application.h"
#include "game/base/FLocalizeString.h"
#include "game/ports/ScreenPort.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Goods.h"
#include "game/rules/School.h"
#include "game/rules/StageProgress.h"
#include "game/rules/UnLock.h"
#include "game/state/Cells.h"
#include "game/state/GameInfo.h"
#include "game/state/SchoolData.h"
#include "game/state/ServerTime.h"
#include "game/state/ShopData.h"

bool IsRealMoney(const StoreRow& row)
{
	return row.PurchaseType == eREWARDTYPE::GOODS && row.PurchaseIndex == static_cast<int>(eGOODSTYPE::GOODS);
}

bool IsFree(const StoreRow& row) { return row.PurchaseValue == 0; }

bool IsOnlineOnly(const GameInfo& info, const StoreRow& row)
{
	using enum eREWARDTYPE;
	const auto needsServer = [](eREWARDTYPE type) { return type == MONTHLY || type == GRLLOGIN || type == SCHCLUBOPTION; };
	// A package counts as soon as one of its contents needs the server; a package inside it is not
	// opened.
	return !info.NetFlag &&
		(IsRealMoney(row) || needsServer(row.ProductType) ||
			(row.ProductType == PACKAGE &&
				std::ranges::any_of(info.GameTable->FindAllRandom(row.ProductIndex),
					[&](const RandomRow* content) { return needsServer(content->ProductType); })));
}

std::string GetIAPProductID(const StoreRow& row) { return row.AOS_ID.Str(); }

// Limits --------------------------------------------------------------------------------------------------------------

static bool IsPeriodic(eStoreSaleKind kind) { return kind >= eStoreSaleKind::ResetHour && kind <= eStoreSaleKind::ResetMonthly; }

int GetLimitedMaxCnt(const GameInfo& info, int storeId)
{
	const StoreSaleRow* limit = info.GameTable->FindStoreSale(storeId);
	if (!limit)
		return 0;
	// For CycleMinute the LimitValue is no count: one purchase is open per cycle.
	return limit->LimitType == eStoreSaleKind::CycleMinute ? 1 : limit->LimitValue;
}

int GetLimitedCnt(const GameInfo& info, int storeId)
{
	const StoreSaleRow* limit = info.GameTable->FindStoreSale(storeId);
	const StoreData* bought = info.StoreList.Look(storeId);
	if (!limit || !bought)
		return GetLimitedMaxCnt(info, storeId);
	const bool isExpired = bought->ResetTime <= GetCurrentServerTime(info);
	if (limit->LimitType == eStoreSaleKind::CycleMinute)
		return isExpired ? 1 : 0;
	// Once its ResetTime is reached, the record of a periodic limit counts as nothing bought. With
	// a LimitValue of 5 and a TypeVal of 2, 3 are left, and 5 again after the reset, while a limit
	// that is not periodic stays at 3. The result falls below 0 if the record holds more than the
	// table allows.
	return limit->LimitValue - (isExpired && IsPeriodic(limit->LimitType) ? 0 : static_cast<int>(bought->TypeVal));
}

bool IsLimitedSaleType(const GameInfo& info, int storeId) { return info.GameTable->FindStoreSale(storeId); }

bool IsSoldOut(const GameInfo& info, const StoreRow& row)
{
	return IsLimitedSaleType(info, row.ID) && GetLimitedCnt(info, row.ID) < 1;
}

std::string_view GetSoldOutKey(const StoreRow& row) { return IsFree(row) ? "UI_Claimed" : "UI_SoldOut"; }

// What is on sale -----------------------------------------------------------------------------------------------------

static bool IsUnlocked(const GameInfo& info, const StoreRow& row)
{
	const std::vector<int> values = NumbersIn(row.UnLockValue);
	int place = 0;
	// The first type takes the first value, the second type the second, so the walk must go in
	// order.
	return std::ranges::all_of(
		Split(row.UnLockType, '/'), [&](std::string_view type) { return IsCheckUnLock(info, type, ValueAt(values, place++)); });
}

/// Products that come back stay on the shelf, sold out.
static bool HasLeftShelf(const GameInfo& info, const StoreRow& row)
{
	// A CycleMinute product leaves by its store data alone; what GetLimitedCnt has left is not
	// asked.
	if (row.SaleType == eStoreSaleKind::CycleMinute)
		return IsHaveStoreData(info, row.ID);
	return row.SaleType == eStoreSaleKind::LimitCnt && GetLimitedCnt(info, row.ID) < 1;
}

/// The products of a group are offered one after the other.
static bool IsGroupsTurn(const GameInfo& info, const StoreRow& row, bool isShowCondition)
{
	if (row.NeedBuyStoreID >= 1 && !IsHaveStoreData(info, row.NeedBuyStoreID))
		return false;
	// A product holds its turn until it has been bought and nothing is left of its limit. If 102
	// needs 101, and 101 may be bought once, 102 is held back at first, and after that purchase
	// 101 gives way to it. Since GetLimitedCnt gives 0 without a limit, an unlimited product in a
	// group gives way after its first purchase.
	if (!IsHaveStoreData(info, row.ID) || GetLimitedCnt(info, row.ID) >= 1)
		return true;
	// With nothing left, only the group's head, whose UiGroup is its own ID, stays listed, and
	// only for sale types from ResetHour on. A purchase asks without isShowCondition and is
	// refused here.
	return isShowCondition && row.SaleType >= eStoreSaleKind::ResetHour && row.UiGroup == row.ID;
}

bool IsEnableStoreTableData(const GameInfo& info, const StoreRow* row, bool isShowCondition)
{
	// Without isShowCondition the unlock conditions and the offline rule are passed over. A null
	// row is never on sale.
	return row && IsServerTimeInRange(info, row->CkTimeID) &&
		(!isShowCondition || (IsUnlocked(info, *row) && !IsOnlineOnly(info, *row))) && !HasLeftShelf(info, *row) &&
		(row->UiGroup < 1 || IsGroupsTurn(info, *row, isShowCondition));
}

std::vector<const StoreRow*> GetEnableStoreTableList(const GameInfo& info, std::span<const StoreRow* const> rows)
{
	std::vector<const StoreRow*> listed(rows.begin(), rows.end());
	std::erase_if(listed, [&info](const StoreRow* row) { return !IsEnableStoreTableData(info, row, true); });
	return listed;
}

bool HasProducts(const GameInfo& info, eStoreSubType shelf)
{
	return std::ranges::any_of(info.GameTable->FindAllStore(eStoreMainType::Shop, shelf),
		[&info](const StoreRow* row) { return IsEnableStoreTableData(info, row, true); });
}

eStoreLockType GetStoreLockType(const GameInfo& info, const StoreRow& row)
{
	// The first reason that applies is the one reported, so the order of these tests ranks them. A
	// SlotOpenValue that names no stage keeps the product locked, since a missing stage is not
	// cleared.
	if (row.SlotOpenType == eStoreSlotOpenType::StageTableId && !IsStageClear(info, info.GameTable->FindStage(row.SlotOpenValue)))
		return eStoreLockType::StageClear;
	// IsJoin is asked first, so that SchoolData is read only for a player who is in a school.
	if (row.SlotOpenType == eStoreSlotOpenType::SchoolLevel &&
		(!info.UserData.IsJoin() || info.SchoolData->SchoolLevel < row.SlotOpenValue))
		return eStoreLockType::SchoolLevel;
	if (IsLimitedSaleType(info, row.ID) && GetLimitedCnt(info, row.ID) < 1)
		return eStoreLockType::LimitedCount;
	return eStoreLockType::None;
}

// Banners -------------------------------------------------------------------------------------------------------------

const BannerRow* GetShopBannerTable(const GameInfo& info, const StoreRow& row)
{
	// 0 is no group, and must not find the banners that advertise no product.
	const auto bannerOf = [&info](int storeId) {
		return info.GameClientTable->FindBanner(
			[storeId](const BannerRow& banner) { return storeId >= 1 && banner.StoreID == storeId; });
	};
	const BannerRow* own = bannerOf(row.ID);
	return own ? own : bannerOf(row.UiGroup);
}

std::vector<const BannerRow*> GetLobbyBannerList(const GameInfo& info, eBannerType type)
{
	// A banner may name a product or a whole group; one listed product of the group is enough.
	const auto isListed = [&info](int storeId) {
		return storeId >= 1 && info.GameTable->FindStore([&](const StoreRow& row) {
			return (row.ID == storeId || row.UiGroup == storeId) && IsEnableStoreTableData(info, &row, true);
		});
	};
	auto banners = info.GameClientTable->FindAllBanner([&](const BannerRow& banner) {
		if (banner.HideServicePlatform == static_cast<int>(Application::GetStoreType()))
			return false;
		if (const StoreRow* product = info.GameTable->FindStore(banner.StoreID); product && IsOnlineOnly(info, *product))
			return false;
		// A banner of the wanted type goes by its own period, where a CkTimeID of 0 or less sets
		// none. The others come in whatever their type, as long as their product is listed.
		if (banner.Type == type)
			return banner.CkTimeID <= 0 || IsServerTimeInRange(info, banner.CkTimeID);
		return isListed(banner.StoreID);
	});
	std::ranges::stable_sort(banners, std::greater(), &BannerRow::Order);
	return banners;
}

// Before a purchase ---------------------------------------------------------------------------------------------------

static bool RefuseAsExpired(const GameInfo& info)
{
	ShowTimeOutMessage(info);
	return false;
}

static bool RefuseWithToast(const GameInfo& info, std::string_view key)
{
	Screens().ShowToast(info.Texts.GetText(key));
	return false;
}

bool IsCheckStoreOffer(const GameInfo& info, const StoreRow& row, int count)
{
	// The whole count must be left: with 1 left, a purchase of 2 is refused.
	if (IsLimitedSaleType(info, row.ID) && GetLimitedCnt(info, row.ID) < count)
		return RefuseWithToast(info, GetSoldOutKey(row));
	// A refusal for lack of room ends the check here, so that the message about an expired offer
	// does not follow it.
	return IsCheckLimit(info, row.ProductType, row.ProductIndex, int64_t{ count } * row.ProductValue, true) &&
		(IsEnableStoreTableData(info, &row, false) || RefuseAsExpired(info));
}

bool IsCheckStorePayment(const GameInfo& info, const StoreRow& row, int count)
{
	if (!IsCheckSchoolBoostBuy(info, row.ID))
		return false;
	const MarketSlotData* slot = info.ServerData.RandomMarketList.Look(row.ID);
	if (slot && slot->ResetTime < GetCurrentServerTime(info))
		return RefuseAsExpired(info);
	// A market slot's price replaces the table's. The slot holds up to and including its
	// ResetTime.
	return IsCheckCost(
		info, row.PurchaseType, row.PurchaseIndex, int64_t{ count } * (slot ? slot->Price : row.PurchaseValue), true);
}

bool IsCheckSchoolBoostBuy(const GameInfo& info, int storeId)
{
	constexpr double kDaysPerPurchase = 15; // one purchase may wait behind the running one
	const int optionId = GetSchoolBoostOptionID(info, storeId);
	if (optionId < 1)
		return true;
	if (!info.UserData.IsJoin())
		return RefuseAsExpired(info);
	const SchoolMemberData* me = info.SchoolData->FindMember(info.UserData.UUID);
	if (!me || me->MemberType == eSchoolMemberType::Member)
		return RefuseWithToast(info, "OnAck_SchoolMembershipBuy");
	const SchoolAccountOptionData* running = GetSchoolAccountOption(info, optionId);
	// At 15 days or less another purchase is allowed: with 14 left it passes, with 16 it is
	// refused.
	if (running && (running->EndTime - GetCurrentServerTime(info)).TotalDays() > kDaysPerPurchase)
		return RefuseWithToast(info, "Sys_Msg_111404");
	return true;
}

void ShowTimeOutMessage(const GameInfo& info)
{
	Screens().ShowMessageThenLobby(info.Texts.GetText("NoticeTitle"), info.Texts.GetText("OnAck_TimeRefreshDesc"));
}
