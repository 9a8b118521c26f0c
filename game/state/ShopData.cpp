/*
 * Makes and stores the records of the shop: market places, purchase counts and subscriptions. A
 * market place is either filled from a server message or drawn here from its store row, in the
 * order reset time, goods, price. Random goods come from a group of table rows, and one that
 * stands for a core leads to further draws of part, rarity and grade. Records refer to table rows
 * by pointer; these are found again from the id and never saved.
 */
#include "game/state/ShopData.h"

#include "engine/core/Math.h"
#include "game/protocol/ShopRecords.h"
#include "game/rules/ByIndex.h"
#include "game/rules/RandomPicks.h"
#include "game/state/Cells.h"
#include "game/state/GameInfo.h"
#include "game/state/SaveForm.h"
#include "game/state/ServerTime.h"

// What a market place sells, drawn as the server does ------------------------------------------------------------------

/// The place, from 1, of one of the weights "60/30/10".
static int DrawPlace(const GameInfo& info, std::string_view weights)
{
	int all = 0;
	ForEachNumber(weights, [&](int weight) { all += weight; });
	// The weights need not add up to 100, since the draw runs up to their sum. For "60/30/10" a
	// draw of 75 passes 60 and is reached at 90, which is place 2.
	const int drawn = info.Random.IntInclusive(0, all);
	int place = 0;
	int found = 0;
	int passed = 0;
	ForEachNumber(weights, [&](int weight) {
		place++;
		passed += weight;
		// ForEachNumber goes on to the end, so only the first place that reaches the draw may be
		// noted. Without any weights the result stays 0.
		if (found == 0 && passed >= drawn)
			found = place;
	});
	return found;
}

/// False when the tables have no such core.
static bool DrawCore(const GameInfo& info, int createId, MarketSlotData& slot)
{
	static constexpr eArtifactType kLastSoldPart = eArtifactType::Boots; // rings and pendants are never sold
	const ArtifactsCreateRow* create = info.GameTable->FindArtifactsCreate(createId);
	// Compares parts by their order in eArtifactType, so a new part placed between weapon and
	// boots would be sold too.
	const auto cores = info.GameTable->FindAllArtifacts(
		[](const ArtifactsRow& row) { return row.Parts >= eArtifactType::Weapon && row.Parts <= kLastSoldPart; });
	// Checked before anything is written, so a failed draw leaves the slot untouched.
	if (!create || cores.empty())
		return false;
	const ArtifactsRow& core = *cores[static_cast<size_t>(info.Random.Range(0, static_cast<int>(cores.size())))];
	const int rarity = DrawPlace(info, create->RarityProb);
	const int grade = DrawPlace(info, create->GradeProb);
	slot.RewardType = static_cast<int>(eREWARDTYPE::ARTIFACT);
	slot.RewardIndex = core.ID;
	// PriceOfCore takes this apart again: grade 3 and rarity 2 give 50, then 50 >> 4 is 3 and 50 &
	// 15 is 2. Neither may exceed 15.
	slot.RewardValue = grade * 16 + rarity;
	return true;
}

static int PriceOfCore(const GameInfo& info, const ArtifactsRow& core, int worth)
{
	const int grade = worth >> 4 & 15;
	const int rarity = worth & 15;
	// The price to buy builds on the price for selling, and fractions are cut only at the end. A
	// base price of 100 with factors 2 for grade and 1.5 for rarity sells for 300; a buying factor
	// of 4 makes it 1200.
	const float selling = ClampedValueAt(info.GameConfig.ArtifactsSellPriceByGrade, grade) * static_cast<float>(core.BasePrice) *
		ClampedValueAt(info.GameConfig.ArtifactsSellPriceByRarity, rarity);
	return TruncateToInt(selling * ClampedValueAt(info.GameConfig.ArtifactsBuyPriceByGrade, grade));
}

// Goods of other types and goods without a table row cost 0. The value matters only for a core,
// where it holds grade and rarity.
static int PriceOf(const GameInfo& info, eREWARDTYPE type, int index, int value)
{
	if (type == eREWARDTYPE::ITEM)
	{
		const ItemTbLRow* item = info.GameTable->FindItemTbL(index);
		return item ? item->BuyPrice : 0;
	}
	if (type == eREWARDTYPE::UNIT)
	{
		const UnitRow* unit = info.GameTable->FindUnit(index);
		return unit ? unit->BuyPrice : 0;
	}
	const ArtifactsRow* core = type == eREWARDTYPE::ARTIFACT ? info.GameTable->FindArtifacts(index) : nullptr;
	return core ? PriceOfCore(info, *core, value) : 0;
}

MarketSlotData::MarketSlotData(const GameInfo& info, const StoreRow& row) : TableData(&row)
{
	ResetTime = GetSaleKindEndTime(info, row.SaleType);
	if (row.ProductType != eREWARDTYPE::RANDOM)
	{
		RewardType = static_cast<int>(row.ProductType);
		RewardIndex = row.ProductIndex;
		RewardValue = row.ProductValue;
	}
	else
	{
		// For a random product the index names a group of rows, not the goods themselves.
		const auto rows = info.GameTable->FindAllRandom(row.ProductIndex);
		const RandomRow* drawn = GetRandomDrop(info.Random, rows);
		if (!drawn)
			return;
		// Such a row names a recipe for a core in its ProductIndex, so it must not be copied as a
		// reward; DrawCore fills in the finished core.
		const bool isCore = drawn->ProductType == eREWARDTYPE::ARTIFACTCREATE;
		if (isCore && !DrawCore(info, drawn->ProductIndex, *this))
			return;
		if (!isCore)
		{
			RewardType = static_cast<int>(drawn->ProductType);
			RewardIndex = drawn->ProductIndex;
			RewardValue = drawn->ProductValue;
		}
	}
	// Reached only when there are goods. After an early return TableID and Price are still 0,
	// while ResetTime and TableData are set.
	TableID = row.ID;
	Price = PriceOf(info, static_cast<eREWARDTYPE>(RewardType), RewardIndex, RewardValue);
}

// Fills and saves -----------------------------------------------------------------------------------------------------

void MarketSlotData::SetPktData(const GameInfo& info, const PktMsgStoreRndSlot::Piece& slot)
{
	TableID = static_cast<int>(slot.tid_);
	ResetTime = TimeParse(slot.rstTM_);
	Price = static_cast<int>(slot.price_);
	RewardIndex = static_cast<int>(slot.prod_.idx_);
	RewardValue = static_cast<int>(slot.prod_.val_);
	RewardType = static_cast<int>(slot.prod_.tp_);
	TableData = info.GameTable->FindStore(TableID);
}

void MarketSlotData::Keep(SaveForm& form, int index)
{
	form.Number(Format("MarketSlotData_TableID_{0}", index), TableID);
	form.Number(Format("MarketSlotData_RewardType_{0}", index), RewardType);
	form.Number(Format("MarketSlotData_RewardIndex_{0}", index), RewardIndex);
	form.Number(Format("MarketSlotData_RewardValue_{0}", index), RewardValue);
	form.Time(Format("MarketSlotData_ResetTime_{0}", index), ResetTime);
	form.Number(Format("MarketSlotData_Price_{0}", index), Price);
	// The pointer is looked up only once TableID has been read above.
	if (form.IsLoading())
		TableData = form.Info.GameTable->FindStore(TableID);
}

void StoreData::SetPktData(const PktMsgStoreSale::Piece& sale)
{
	ResetTime = TimeParse(sale.rstTM_);
	TableID = static_cast<int>(sale.tid_);
	// Reads the lower 32 bits as a signed number before widening, so 4294967295 arrives as -1.
	TypeVal = static_cast<int32_t>(sale.val_);
	ResetCount = sale.rstCnt_;
}

void StoreData::Keep(SaveForm& form, int index)
{
	form.Time(Format("StoreData_ResetTime_{0}", index), ResetTime);
	form.Number(Format("StoreData_TableID_{0}", index), TableID);
	form.Number(Format("StoreData_TypeVal_{0}", index), TypeVal);
	form.Number(Format("StoreData_ResetCount_{0}", index), ResetCount);
}

void MonthlyFeeData::SetPktData(const GameInfo& info, const PktMsgMonthlyFee::Piece& fee)
{
	EndTime = TimeParse(fee.endTM_.tm_);
	TableID = static_cast<int>(fee.tid_);
	RewardRemainCount = fee.rwdRemainCnt_;
	TableData = info.GameTable->FindMonthly(TableID);
}
