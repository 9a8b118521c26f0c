/*
 * Sells from the store and the market while offline. Proc_Purchase turns a row into an Order of
 * goods and price, refuses it as a whole if any part cannot be granted, and only then grants,
 * takes the price and counts the purchase. What an order holds depends on the kind of row: a
 * market slot, a donation, the player's picks or a plain product. StoreList keeps how much of each
 * row was bought in its current sale period, and the market reset works on the same counts.
 * Surprise offers are kept apart in UserData, one at a time.
 */
#include "game/localserver/StoreAnswers.h"

#include "game/localserver/Ledger.h"
#include "game/localserver/Market.h"
#include "game/localserver/NewAccount.h"
#include "game/localserver/Rows.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Donation.h"
#include "game/state/AchieveData.h"
#include "game/state/ServerTime.h"
#include "game/state/ShopData.h"

int StoreAnswers::Proc_ReqGetStoreList()
{
	InitRandomMarketStoreList(_info);
	return Commit();
}

int StoreAnswers::Proc_ReqStorePurchaseCntReset()
{
	InitRandomMarketStoreList(_info);
	// Only gold market rows are freed; counts and limits of the rest of the store stay. The price
	// is one fixed sum, however many rows were reset.
	for (StoreData& bought : _info.StoreList.Mutable())
		if (const StoreRow* row = _info.GameTable->FindStore(bought.TableID); row && IsGoldMarketRow(*row))
		{
			bought.TypeVal = 0;
			bought.ResetCount++;
		}
	_ledger.SubGoods(eGOODSTYPE::CASH, _info.GameConfig.MarketClearPurchaseGemValue);
	return Commit();
}

namespace
{

/// What one purchase gives and costs. No goods: it cannot be served.
struct Order
{
	std::vector<RewardData> goods;
	int64_t price = 0;
};

/// Drawn by the client, and then bought as the units that the player decided to keep.
bool IsTutorialSummon(const StoreRow& row)
{
	return row.StoreMainType == eStoreMainType::Etc && row.StoreSubType == eStoreSubType::Etc_TutoReGacha;
}

// Rows whose goods are settled by the picks in the request. Without picks, such a row yields no
// goods and the purchase is refused.
bool IsPicked(const StoreRow& row)
{
	return row.ProductType == eREWARDTYPE::SELECT || row.ProductType == eREWARDTYPE::PICKLISTPACK || IsTutorialSummon(row);
}

/// In a pick package, pick n belongs to slot n, which a row names in its Prob.
std::vector<RewardData> PickedGoods(const GameInfo& info, const StoreRow& row, std::span<const int> picks)
{
	// A ProductValue of 3 allows up to three picks, and 0 still allows one. Too many give an empty
	// list, which Proc_Purchase takes as a refusal.
	if (std::ssize(picks) > std::max(row.ProductValue, 1))
		return {};
	std::vector<RewardData> goods;
	for (const int pick : picks)
	{
		// Each pick before this one has added exactly one entry or ended the function, so the size
		// of the list gives the slot: the third pick finds two entries and looks for slot 3.
		const int slot = static_cast<int>(goods.size()) + 1;
		const RandomRow* picked = info.GameTable->FindRandom([&](const RandomRow& entry) {
			return entry.GroupID == row.ProductIndex && entry.Value == pick &&
				(row.ProductType != eREWARDTYPE::PICKLISTPACK || entry.Prob == slot);
		});
		// One unknown pick voids the whole order, so the player never pays for a part of it.
		if (!picked)
			return {};
		goods.emplace_back(picked->ProductType, picked->ProductIndex, picked->ProductValue);
	}
	return goods;
}

Order MakeOrder(const GameInfo& info, const StoreRow& row, int count, std::span<const int> picks)
{
	// Has to come before the plain product at the end: here the table row only says that something
	// is drawn, while the goods and the price stand in the market slot. They are copied, so
	// changes to the market after the sale do not touch the order.
	if (row.ProductType == eREWARDTYPE::RANDOM && IsGoldMarketRow(row))
	{
		const MarketSlotData* slot = info.ServerData.RandomMarketList.Look(row.ID);
		if (!slot)
			return {};
		return { { RewardData(static_cast<eREWARDTYPE>(slot->RewardType), slot->RewardIndex, slot->RewardValue) }, slot->Price };
	}
	if (IsDonation(row))
		return { GetDonationRewards(info, row), row.PurchaseValue };
	if (IsPicked(row))
		return { PickedGoods(info, row, picks), row.PurchaseValue };

	// These come once per grant, whatever the amount.
	const bool isSingle = row.ProductType == eREWARDTYPE::PACKAGE || row.ProductType == eREWARDTYPE::UNIT ||
		row.ProductType == eREWARDTYPE::ARTIFACTCREATE || row.ProductType == eREWARDTYPE::ARTIFACT;
	// Three packages with a ProductValue of 1 become three entries of 1, while three times 100
	// gold becomes one entry of 300. The price is three times PurchaseValue in both cases.
	const RewardData product(row.ProductType, row.ProductIndex, isSingle ? row.ProductValue : count * row.ProductValue);
	return { std::vector(static_cast<size_t>(isSingle ? count : 1), product), int64_t{ count } * row.PurchaseValue };
}

} // namespace

int StoreAnswers::Proc_Purchase(const StoreRow& row, int count, std::span<const int> picks)
{
	// A count below 1 gives an empty order and is refused by the same test as goods that could not
	// be worked out. All goods are tested before the first is granted, so a refusal leaves no
	// trace.
	const Order order = count < 1 ? Order() : MakeOrder(_info, row, count, picks);
	const auto canGrant = [this](const RewardData& goods) { return _ledger.CanGrant(goods.Type, goods.Index); };
	if (order.goods.empty() || !std::ranges::all_of(order.goods, canGrant))
		return LocalResult::kMissing;

	_info.RewardList.clear();
	for (const RewardData& goods : order.goods)
		_ledger.AddReward(goods.Type, goods.Index, goods.Value);
	if (IsTutorialSummon(row))
	{
		constexpr int kGate = 2; // whose gauge they fill like any others
		// One gauge item for each unit bought, so ten units add ten. Nothing happens if the gate
		// or its item is missing from the tables.
		if (const PortalSummonRow* gate = _info.GameTable->FindPortalSummon(kGate); gate && gate->PityItemID > 0)
			_ledger.AddItem(gate->PityItemID, std::ssize(order.goods));
		LetOthersWrite(_info);
	}
	Pay(row, order.price);
	InitRandomMarketStoreList(_info);
	CountPurchase(row, count);
	_ledger.CheckAchieveClear(eAchieve_CON_TYPE::Ach_PurchaseByMainType, count, static_cast<int>(row.StoreMainType));
	// Bringing the end of the offer forward to now closes it.
	if (row.StoreMainType == eStoreMainType::Surprise) // one to a surprise
		_info.UserData.SuddenPackageBuyEndTime = GetCurrentServerTime(_info);
	return Commit();
}

void StoreAnswers::Pay(const StoreRow& row, int64_t price)
{
	// The kind of payment decides what PurchaseIndex means: an item, a ticket type or a goods
	// type. Any other kind takes nothing here.
	if (row.PurchaseType == eREWARDTYPE::ITEM)
	{
		_ledger.RemoveItem(row.PurchaseIndex, price);
		// Spending 30 coins raises the value by 30 in each event set that uses this coin, so the
		// loop does not stop at the first match.
		for (const EventSetRow& event : _info.GameTable->EventSets)
			if (event.EvtItemID == row.PurchaseIndex) // whose rewards count the coins spent
				_info.AddAchieveStepData(event.AchieveID2).Value += static_cast<int>(price);
	}
	else if (row.PurchaseType == eREWARDTYPE::TICKET)
		_ledger.SubTicket(static_cast<eTICKETTYPE>(row.PurchaseIndex), price);
	else if (row.PurchaseType == eREWARDTYPE::GOODS)
		_ledger.SubGoods(static_cast<eGOODSTYPE>(row.PurchaseIndex), price); // real money is no kind that the ledger holds
}

void StoreAnswers::CountPurchase(const StoreRow& row, int count)
{
	StoreData& bought = _info.StoreList.FindOrAdd(row.ID);
	bought.TableID = row.ID;
	// Counts are not reset when a period ends but at the first purchase after it. If 3 were bought
	// in the last period and 2 are bought now, the count is 2 and not 5. LimitCnt rows have no
	// period and keep adding up.
	if (row.SaleType != eStoreSaleKind::LimitCnt && GetCurrentServerTime(_info) >= bought.ResetTime)
	{
		bought.TypeVal = 0;
		bought.ResetTime = GetSaleKindEndTime(_info, row.SaleType);
	}
	bought.TypeVal += count;
}

int StoreAnswers::Proc_StoreSuddenOpen(int storeId)
{
	const StoreRow* offer = _info.GameTable->FindStore(storeId);
	if (!offer || offer->StoreMainType != eStoreMainType::Surprise)
		return LocalResult::kMissing;
	const GameConfig& config = _info.GameConfig;
	const auto kind = static_cast<int>(offer->StoreSubType);
	const DateTime now = GetCurrentServerTime(_info);
	// The subtype of the offer serves as index into the waiting and buying times. The offer lasts
	// minutes, the wait for the next one hours.
	const int soonest = ValueAt(config.StoreSuddenNextTimeMin, kind), latest = ValueAt(config.StoreSuddenNextTimeMax, kind);
	_info.UserData.SuddenPackageTID = offer->ID;
	_info.UserData.SuddenPackageBuyEndTime = now.AddMinutes(ValueAt(config.StoreSuddenBuyTime, kind));
	// The larger of the two bounds is used as the upper one, so a table with 4 as minimum and 2 as
	// maximum gives 4 instead of a reversed range.
	_info.UserData.SuddenPackageNextTime = now.AddHours(_info.Random.IntInclusive(soonest, std::max(soonest, latest)));
	return Commit();
}
