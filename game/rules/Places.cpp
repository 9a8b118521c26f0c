#include "game/rules/Places.h"

#include "engine/core/Text.h"
#include "game/rules/Store.h"
#include "game/rules/UnLock.h"
#include "game/state/GameInfo.h"
#include "game/state/ServerTime.h"
#include "game/state/ShopData.h"
#include "schema/ScreenNameEnums.h"

#include <algorithm>

static std::optional<eStoreSubType> StallOf(const AcquisitionRow& place)
{
	int stall = 0;
	if (place.Value1 != eScreen::MarketPopup || !TryParseInt(place.Value2.View(), stall))
		return std::nullopt;
	return static_cast<eStoreSubType>(stall);
}

bool IsOfferedToday(const GameInfo& info, const AcquisitionRow& place, eREWARDTYPE type, int index)
{
	if (StallOf(place) != eStoreSubType::Market_Gold)
		return true;
	const auto& offers = info.ServerData.RandomMarketList;
	if (offers.empty() || offers[0]->ResetTime <= GetCurrentServerTime(info)) // the next ones are not known yet
		return true;
	return std::ranges::any_of(offers, [&](const auto& offer) {
		return offer->RewardType == static_cast<int>(type) && offer->RewardIndex == index && offer->TableData &&
			!IsSoldOut(info, *offer->TableData);
	});
}

bool IsStallOpen(const GameInfo& info, eStoreSubType stall, bool showFail)
{
	const char* content = stall == eStoreSubType::Market_Medal ? "ArenaPopup"
		: stall == eStoreSubType::Market_School                ? "SchoolPopup"
															   : "MarketPopup";
	return IsCheckContentOpen(info, content, showFail);
}

bool IsPlaceOpen(const GameInfo& info, const AcquisitionRow& place, bool showFail)
{
	const auto stall = StallOf(place);
	return stall ? IsStallOpen(info, *stall, showFail) : IsCheckContentOpen(info, EnumName(place.Value1), showFail);
}
