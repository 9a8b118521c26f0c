/*
 * Answers three questions about the account: how much the player owns of something, whether that
 * covers a price, and whether more of it still fits. IsCheckCost picks the check for the kind of
 * price, and the goods and ticket checks compare the need with GetHaveCount. IsCheckLimit sets the
 * same count against GetLimitCount. Nothing here spends or grants anything; a failed check speaks
 * to the player through Screens() if showFail is set.
 */
#include "game/rules/Goods.h"

#include "game/base/FLocalizeString.h"
#include "game/base/Formats.h"
#include "game/ports/ScreenPort.h"
#include "game/rules/ArtifactPlans.h"
#include "game/rules/Names.h"
#include "game/state/GameInfo.h"
#include "game/state/ItemData.h"

// What there is -------------------------------------------------------------------------------------------------------

template <size_t N>
static int64_t At(const std::array<int64_t, N>& amounts, int index)
{
	// The cast turns a negative index into a huge one, so this single comparison rejects both
	// ends: -1 gives 0, and so does N.
	return static_cast<size_t>(index) < N ? amounts[static_cast<size_t>(index)] : 0;
}

template <class Record>
static int64_t CountOf(const Record* owned)
{
	return owned ? owned->Count : 0;
}

int64_t GetHaveCount(const GameInfo& info, eREWARDTYPE type, int index)
{
	switch (type)
	{
	case eREWARDTYPE::GOODS:
		return At(info.UserData.Goods, index);
	case eREWARDTYPE::TICKET:
		return At(info.UserData.Ticket, index);
	case eREWARDTYPE::ITEM:
		return CountOf(info.ItemList.Look(index));
	case eREWARDTYPE::UNITFRAGMENT:
		return CountOf(info.UnitPieceList.Look(index));
	case eREWARDTYPE::UNIT:
		// The index plays no part for units and cores: the result is the number of entries in the
		// storage, whichever one is asked for.
		return static_cast<int64_t>(info.UnitList.size());
	case eREWARDTYPE::ARTIFACTCREATE:
	case eREWARDTYPE::ARTIFACT:
		return static_cast<int64_t>(info.ArtifactList.size());
	default:
		return 0;
	}
}

// Prices --------------------------------------------------------------------------------------------------------------

static void ShowLack(const GameInfo& info, const std::string& name)
{
	Screens().ShowToast(info.Texts.GetText("CheckLackMsg", name));
}

bool IsCheckGoods(const GameInfo& info, eGOODSTYPE type, int64_t need, bool showFail)
{
	const int64_t owned = GetHaveCount(info, eREWARDTYPE::GOODS, static_cast<int>(type));
	if (owned >= need)
		return true;
	// Tokens get an offer for the exact gap instead of a message: with 120 owned and 500 needed it
	// is for 380.
	if (showFail && type == eGOODSTYPE::TCOIN)
		Screens().OfferTokens(need - owned);
	else if (showFail)
		ShowLack(info, GetGoodsName(info, type));
	return false;
}

bool IsCheckTicket(const GameInfo& info, eTICKETTYPE type, int64_t need, bool showFail)
{
	if (GetHaveCount(info, eREWARDTYPE::TICKET, static_cast<int>(type)) >= need)
		return true;
	if (showFail)
		ShowLack(info, GetTicketName(info, type));
	return false;
}

bool IsCheckItem(const GameInfo& info, int tableId, int64_t need, bool showFail)
{
	if (tableId == 0)
		return true;
	// The record is looked up directly because GetHaveCount gives 0 for a missing one, which would
	// pass a need of 0.
	const ItemData* item = info.ItemList.Look(tableId);
	if (item && item->Count >= need)
		return true;
	if (showFail)
		ShowLack(info, GetRewardName(info, eREWARDTYPE::ITEM, tableId));
	return false;
}

bool IsCheckCost(const GameInfo& info, eREWARDTYPE type, int index, int64_t value, bool showFail)
{
	// Tested before the kind, so that a price of 0 passes even for a kind that the switch below
	// refuses.
	if (value < 1)
		return true;
	switch (type)
	{
	case eREWARDTYPE::GOODS:
		return IsCheckGoods(info, static_cast<eGOODSTYPE>(index), value, showFail);
	case eREWARDTYPE::TICKET:
		return IsCheckTicket(info, static_cast<eTICKETTYPE>(index), value, showFail);
	case eREWARDTYPE::ITEM:
		return IsCheckItem(info, index, value, showFail);
	default:
		return false;
	}
}

bool IsCheckReqItem(const GameInfo& info, const ItemReqListRow& recipe, int multiple, bool showFail)
{
	// Widened before the multiplication: 3,000,000 taken 1,000 times is 3,000,000,000, more than a
	// 32-bit int holds.
	const auto times = [multiple](int count) { return static_cast<int64_t>(count) * multiple; };
	if (!IsCheckGoods(info, recipe.CostType, times(recipe.CostValue), showFail))
		return false;
	std::vector<std::string> missing;
	// Items are checked silently and their names collected, so that one message covers them; the
	// list also decides the result when showFail is off.
	for (const ItemNeed& need : GetItemNeeds(recipe))
		if (!IsCheckItem(info, need.id, times(need.count), false))
			missing.push_back(GetRewardName(info, eREWARDTYPE::ITEM, need.id));
	if (showFail && !missing.empty())
		ShowLack(info, ListNames(info, missing));
	return missing.empty();
}

// Limits --------------------------------------------------------------------------------------------------------------

static bool IsCore(eREWARDTYPE type) { return type == eREWARDTYPE::ARTIFACTCREATE || type == eREWARDTYPE::ARTIFACT; }

int64_t GetLimitCount(const GameInfo& info, eREWARDTYPE type, int index)
{
	if (type == eREWARDTYPE::UNIT)
		return info.UserData.MaxUnitSlot;
	if (IsCore(type))
		return info.UserData.MaxArtifactSlot;
	const GoodsRow* limit = info.GameTable->FindGoods([=](const GoodsRow& row) {
		// Index 0 stands for all of a kind, but of goods it is the gold.
		return row.ProductType == type && (row.ProductIndex == index || (row.ProductIndex == 0 && type != eREWARDTYPE::GOODS));
	});
	return limit ? limit->Limit : -1;
}

/// The storage is full: sells more places, while there are any.
static void OfferSlots(const GameInfo& info, eSlotType slots)
{
	const bool isUnit = slots == eSlotType::UNIT;
	const auto owned = static_cast<int>(isUnit ? info.UnitList.size() : info.ArtifactList.size());
	if (owned >= (isUnit ? info.HaveUnitMaxSlot : info.HaveArtifactMaxSlot))
		return Screens().ShowToast(info.Texts.GetText(isUnit ? "OnAck_CharSlotMax" : "OnAck_ArtifactSlotMax"));
	// The callback copies slots, so it does not depend on this call's locals when the player
	// answers.
	Screens().AskConfirm(info.Texts.GetText("NoticeTitle"),
		info.Texts.GetText(isUnit ? "Popup_CharSlotPlusNotice" : "Popup_ArtifactSlotPlusNotice"),
		[slots] { Screens().OfferSlots(slots); });
}

static void ShowLimit(const GameInfo& info, eREWARDTYPE type, int index, int64_t limit)
{
	switch (type)
	{
	case eREWARDTYPE::GOODS:
	case eREWARDTYPE::TICKET:
	case eREWARDTYPE::ITEM:
	case eREWARDTYPE::UNITFRAGMENT:
		return Screens().ShowToast(info.Texts.GetText("CheckLimitMsg", GetRewardName(info, type, index), ToCount(limit)));
	case eREWARDTYPE::UNIT:
		return OfferSlots(info, eSlotType::UNIT);
	case eREWARDTYPE::ARTIFACTCREATE:
	case eREWARDTYPE::ARTIFACT:
		return OfferSlots(info, eSlotType::ARTIFACT);
	default:
		return;
	}
}

bool IsCheckLimit(const GameInfo& info, eREWARDTYPE type, int index, int64_t add, bool showFail)
{
	const int64_t limit = GetLimitCount(info, type, index);
	if (limit == -1)
		return true;
	const int64_t owned = GetHaveCount(info, type, index);
	const bool isStorage = type == eREWARDTYPE::UNIT || IsCore(type);
	// Storage ignores add: 99 of 100 units pass with add 10, while 100 of 100 fail even with add
	// 0. Other kinds must fit whole: 95 of 100 take 5 more but not 6, and at the limit they too
	// fail with add 0.
	if (owned < limit && (isStorage || owned + add <= limit))
		return true;
	if (showFail)
		ShowLimit(info, type, index, limit);
	return false;
}
