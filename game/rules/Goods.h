/// What the player owns of something, what it may be at most, and whether it suffices.
///
/// The checks named IsCheck... can tell the player themselves what is wrong: `showFail` asks for it.
#pragma once

#include "game/state/RewardData.h"
#include "schema/ItemEnums.h"
#include "schema/ScreenEnums.h"

#include <cstdint>

class GameInfo;
struct ItemReqListRow;

/// Of units and cores, all of them. 0 for a kind that nobody owns.
int64_t GetHaveCount(const GameInfo& info, eREWARDTYPE type, int index);

bool IsCheckGoods(const GameInfo& info, eGOODSTYPE type, int64_t need, bool showFail);
bool IsCheckTicket(const GameInfo& info, eTICKETTYPE type, int64_t need, bool showFail);
/// An item that the player has never had fails whatever is needed; item 0 is no item and passes.
bool IsCheckItem(const GameInfo& info, int tableId, int64_t need, bool showFail);
/// A price of goods, tickets or items. Nothing costs nothing, whatever its kind.
bool IsCheckCost(const GameInfo& info, eREWARDTYPE type, int index, int64_t value, bool showFail);
inline bool IsCheckCost(const GameInfo& info, const RewardData& cost, bool showFail)
{
	return IsCheckCost(info, cost.Type, cost.Index, cost.Value, showFail);
}
/// All that a recipe takes, so many times. Names only the first thing that is missing.
bool IsCheckReqItem(const GameInfo& info, const ItemReqListRow& recipe, int multiple, bool showFail);

/// -1 for no limit.
int64_t GetLimitCount(const GameInfo& info, eREWARDTYPE type, int index);
/// Whether so many more still fit. Of units and cores any number does until the storage is full; then not even none.
/// Whoever has no place left is offered more.
bool IsCheckLimit(const GameInfo& info, eREWARDTYPE type, int index, int64_t add, bool showFail);
inline bool IsCheckLimit(const GameInfo& info, int type, int index, int64_t add, bool showFail)
{
	return IsCheckLimit(info, static_cast<eREWARDTYPE>(type), index, add, showFail);
}

/// Opened, it gives several things.
constexpr bool IsRewardBoxType(eREWARDTYPE type)
{
	return type == eREWARDTYPE::RANDOM || type == eREWARDTYPE::PACKAGE || type == eREWARDTYPE::SELECT ||
		type == eREWARDTYPE::PICKLISTPACK;
}
