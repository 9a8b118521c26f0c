/*
 * Keeps the offline gold market stocked, with one randomly drawn slot for each store row that
 * IsGoldMarketRow accepts. The list is redrawn as a whole once its period has ended, and left
 * alone until then.
 */
#include "game/localserver/Market.h"

#include "game/state/GameInfo.h"
#include "game/state/ServerTime.h"
#include "game/state/ShopData.h"

bool IsGoldMarketRow(const StoreRow& row)
{
	return row.StoreMainType == eStoreMainType::Market && row.StoreSubType == eStoreSubType::Market_Gold;
}

void InitRandomMarketStoreList(GameInfo& info)
{
	auto& market = info.ServerData.RandomMarketList;
	// The first slot's reset time speaks for the whole list, as all slots are drawn together.
	if (!market.empty() && market[0]->ResetTime >= GetCurrentServerTime(info))
		return;
	market.clear();
	const auto isOffered = [&market](const MarketSlotData& slot) {
		return std::ranges::any_of(market, [&slot](const auto& other) {
			return other->RewardType == slot.RewardType && other->RewardIndex == slot.RewardIndex &&
				other->RewardValue == slot.RewardValue;
		});
	};
	for (const StoreRow* row : info.GameTable->FindAllStore(IsGoldMarketRow))
	{
		constexpr int kMostDraws = 20; // a short list may have nothing else
		MarketSlotData slot(info, *row);
		// The first draw is made above, so up to 19 more follow; the twentieth is kept even if it
		// repeats an offer.
		for (int draws = 1; draws < kMostDraws && isOffered(slot); draws++)
			slot = MarketSlotData(info, *row);
		market.Add(std::move(slot));
		if (StoreData* bought = info.StoreList.Look(row->ID))
			*bought = StoreData(row->ID, 0, GetSaleKindEndTime(info, row->SaleType));
	}
}
