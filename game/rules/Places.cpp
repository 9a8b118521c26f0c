#include "game/rules/Places.h"

#include "engine/core/Text.h"
#include "game/rules/Store.h"
#include "game/state/GameInfo.h"
#include "game/state/ServerTime.h"
#include "game/state/ShopData.h"
#include "schema/ScreenNameEnums.h"

#include <algorithm>

bool IsOfferedToday(const GameInfo& info, const AcquisitionRow& place, eREWARDTYPE type, int index)
{
	int shelf = 0;
	if (place.Value1 != eScreen::MarketPopup || !TryParseInt(place.Value2.View(), shelf) ||
		shelf != static_cast<int>(eStoreSubType::Market_Gold))
		return true;
	const auto& offers = info.ServerData.RandomMarketList;
	if (offers.empty() || offers[0]->ResetTime <= GetCurrentServerTime(info)) // the next ones are not known yet
		return true;
	return std::ranges::any_of(offers, [&](const auto& offer) {
		return offer->RewardType == static_cast<int>(type) && offer->RewardIndex == index && offer->TableData &&
			!IsSoldOut(info, *offer->TableData);
	});
}
