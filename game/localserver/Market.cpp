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
	if (!market.empty() && market[0]->ResetTime >= GetCurrentServerTime(info))
		return;
	market.clear();
	for (const StoreRow* row : info.GameTable->FindAllStore(IsGoldMarketRow))
	{
		market.Add(MarketSlotData(info, *row));
		if (StoreData* bought = info.StoreList.Look(row->ID))
			*bought = StoreData(row->ID, 0, GetSaleKindEndTime(info, row->SaleType));
	}
}
