/*
 * Works out what a Store row gives, costs and still allows, and turns it into the shop's texts,
 * price tags and reward popups. Contents, in-game prices and the amount on sale at once go through
 * GetOffer, so a random market slot overrides the row's own reward and price there. Text helpers
 * return an empty string where a term does not apply, which ShowChip takes as the sign to hide.
 * After a purchase, ShowPurchase takes the rewards out of the shared notes and shows them.
 */
#include "game/ui/shop/Products.h"

#include "game/requests/StoreRequests.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/rules/Rewards.h"
#include "game/rules/Store.h"
#include "game/rules/TimeTexts.h"
#include "game/state/ServerTime.h"
#include "game/state/ShopData.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/common/widgets/PriceUnits.h"
#include "game/ui/summon/GachaPlays.h"

Offer GetOffer(const GameInfo& info, const StoreRow& row)
{
	// A market slot replaces the reward and the price but not the currency, which callers still
	// read from the row.
	if (const MarketSlotData* slot = info.ServerData.RandomMarketList.Look(row.ID))
		return { RewardData(static_cast<eREWARDTYPE>(slot->RewardType), slot->RewardIndex, slot->RewardValue), slot->Price };
	return { RewardData(row.ProductType, row.ProductIndex, row.ProductValue), row.PurchaseValue };
}

int GetMostAtOnce(const GameInfo& info, const StoreRow& row)
{
	int64_t most = std::min(row.BuyMaxCnt, kMostAtOnce);
	// A free row skips this, which also avoids dividing by zero. At a price of 30, a player with
	// 100 can take 3, and one with 10 gets 10 / 30 = 0, raised to 1.
	if (const int price = GetOffer(info, row).price; price > 0)
		most = std::min(most, std::max<int64_t>(GetHaveCount(info, row.PurchaseType, row.PurchaseIndex) / price, 1));
	// Applied after the raise to one, so a row with no purchases left can still bring the result
	// below 1.
	if (IsLimitedSaleType(info, row.ID))
		most = std::min<int64_t>(most, GetLimitedCnt(info, row.ID));
	return static_cast<int>(most);
}

std::vector<RewardData> GetContents(const GameInfo& info, const RewardData& reward)
{
	const GuerrillaLoginRow* calendar =
		reward.Type == eREWARDTYPE::GRLLOGIN ? info.GameTable->FindGuerrillaLogin(reward.Index) : nullptr;
	// A login calendar that is not in the table falls through to the box test like any other
	// reward. A box without rows gives an empty list, so callers can't count on a first element.
	if (!calendar && !IsRewardBoxType(reward.Type))
		return { reward };
	std::vector<RewardData> contents;
	for (const RandomRow* row : info.GameTable->FindAllRandom(calendar ? calendar->RewardGroup : reward.Index))
		contents.emplace_back(row->ProductType, row->ProductIndex, row->ProductValue);
	return contents;
}

std::vector<RewardData> GetContents(const GameInfo& info, const StoreRow& row)
{
	return GetContents(info, GetOffer(info, row).reward);
}

StoreRows GetShelf(const GameInfo& info, eStoreMainType mainType, eStoreSubType subType)
{
	return GetEnableStoreTableList(info, info.GameTable->FindAllStore(mainType, subType));
}

// A row without a banner counts as Order 0, and equal Orders keep their places. Orders 2, none, 5,
// 2 become 5, 2, 2, none.
void SortByBanner(const GameInfo& info, StoreRows& rows)
{
	std::ranges::stable_sort(rows, std::greater(), [&info](const StoreRow* row) {
		const BannerRow* banner = GetShopBannerTable(info, *row);
		return banner ? banner->Order : 0;
	});
}

DateTime GetNextChange(const GameInfo& info, std::span<const StoreRow* const> rows)
{
	const DateTime now = GetCurrentServerTime(info);
	DateTime next;
	const auto consider = [&](const DateTime& time) {
		// Times that are past or exactly now are dropped, so a caller that waits for the result is
		// not sent back to the same moment. At 10:00, the times 9:00, 14:00 and 12:00 give 12:00.
		if (time > now && (!next.IsSet() || time < next))
			next = time;
	};
	for (const StoreRow* row : rows)
	{
		// Relies on the order of eStoreSaleKind: the kinds after LimitCnt are taken to reset. A
		// row the player has no purchase record for adds no reset time.
		if (const StoreData* bought = info.StoreList.Look(row->ID); bought && row->SaleType > eStoreSaleKind::LimitCnt)
			consider(bought->ResetTime);
		if (const MarketSlotData* slot = info.ServerData.RandomMarketList.Look(row->ID))
			consider(slot->ResetTime);
		if (const CheckTimeRow* period = info.GameTable->FindCheckTime(row->CkTimeID))
			consider(ParseTableTime(period->EndTime, false));
	}
	return next;
}

// Texts --------------------------------------------------------------------------------------------------------------

std::string GetProductName(const GameInfo& info, const StoreRow& row)
{
	const RewardData reward = GetOffer(info, row).reward;
	// A row without a name of its own is named after what it currently offers, so a market slot
	// shows the name of its present reward.
	return row.ProductName.empty() ? GetRewardName(info, reward.Type, reward.Index) : Text(row.ProductName);
}

std::string GetLimitText(const GameInfo& info, const StoreRow& row)
{
	if (!IsLimitedSaleType(info, row.ID))
		return {};
	return Text("Market_Remain_BuyCnt", std::max(GetLimitedCnt(info, row.ID), 0), GetLimitedMaxCnt(info, row.ID));
}

std::string GetResetText(const GameInfo& info, const StoreRow& row)
{
	// Also relies on the order of eStoreSaleKind: kinds before ResetHour get no reset text, even
	// when the sale is limited.
	if (!IsLimitedSaleType(info, row.ID) || row.SaleType < eStoreSaleKind::ResetHour)
		return {};
	const std::string_view key = row.SaleType == eStoreSaleKind::ResetWeekly ? "Store_Weekly"
		: row.SaleType == eStoreSaleKind::ResetMonthly                       ? "Store_Monthly"
																			 : "Store_NewIn";
	return Text(key, GetRemainTime(info, eTimeFormatStyle::MaxMinute, GetSaleKindEndTime(info, row.SaleType), false));
}

std::string GetTimeToRestock(const DateTime& time)
{
	return Text("Store_NewIn", GetRemainTime(GameInfo::Instance(), eTimeFormatStyle::MaxMinute, time, false));
}

std::string GetTimeLeft(const DateTime& end)
{
	return GetRemainTime(GameInfo::Instance(), eTimeFormatStyle::MaxMinute, end, true);
}

// Drawing ------------------------------------------------------------------------------------------------------------

void ShowChip(Label* label, std::string_view text)
{
	if (!label)
		return;
	label->SetText(text);
	// Switches the object above the label's own, so a chip's label needs a parent to itself;
	// anything else under that parent would vanish with it.
	label->Owner().Parent()->SetActive(!text.empty());
}

void ShowPrice(UIPriceUnit& unit, const StoreRow& row, int count)
{
	// The first match decides: online-only rows show no price, rows without an AOS_ID show the
	// in-game price times the count, and the rest show their store price, where the count plays no
	// part. The product is widened first, as 99 times 30,000,000 would overflow an int.
	if (const GameInfo& info = GameInfo::Instance(); IsOnlineOnly(info, row))
		unit.ShowOnlineOnly();
	else if (row.AOS_ID.empty())
		unit.UpdateSlot(row.PurchaseType, row.PurchaseIndex, int64_t{ count } * GetOffer(GameInfo::Instance(), row).price);
	else
		unit.UpdateSlot_Store(row);
}

void ShowShelfHead(Picture& picture, Label& name, eStoreMainType mainType, eStoreSubType subType)
{
	// The enum numbers become part of picture and text keys: main type 1 with sub type 2 gives
	// "shelf_1_2" and "Store_Name_1_2". Renumbering either enum would break these lookups.
	const std::string shelf = Format("{0}_{1}", static_cast<int>(mainType), static_cast<int>(subType));
	ShowTexture(&picture, GetStoreTexture("shelf_" + shelf));
	name.SetKey("Store_Name_" + shelf);
}

// Waiting ------------------------------------------------------------------------------------------------------------

Task UntilServerTime(DateTime time)
{
	// Goes on only once the server time is past the given time, which may be noticed about a
	// second late. A time already past returns without waiting.
	while (GetCurrentServerTime(GameInfo::Instance()) <= time)
		co_await RealSeconds(1);
}

Task PlayBoxOpening()
{
	const Answer<> opened;
	// The callback sets a copy of the answer while the task awaits the original, so this relies on
	// copies sharing one state.
	PlayBoxGacha([opened] { opened.Set(); });
	co_await opened;
}

void ShowPurchasedRewards()
{
	// The exchange empties the shared list while taking it, so the same rewards are not shown
	// again after the next purchase.
	const std::vector<RewardData> rewards = GetMergeRewardList(std::exchange(GameInfo::Notes().RewardList, {}));
	FManager::Instance().ShowUI<UIRewardGetPopup>(
		[rewards](UIRewardGetPopup& popup) { popup.SetRewards(Text("BuyEnd"), rewards); });
}

void ShowPurchase()
{
	if (!GameInfo::Instance().RewardList.empty()) // what real money buys has been confirmed by a toast
		ShowPurchasedRewards();
}

void CloseBuyPopups()
{
	// A new popup that sells a single row has to be added here to be closed along with these.
	for (const eScreen popup :
		{ eScreen::ItemBuyPopup, eScreen::PackageInfoPopup, eScreen::PackageSelectPopup, eScreen::RewardSelectPopup })
		FManager::Instance().HideUI(popup);
}
