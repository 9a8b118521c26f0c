/// What the shop offers this player, and what was bought.
#pragma once

#include "engine/core/DateTime.h"
#include "game/tables/GameTable.h"

#include <cstdint>

class GameInfo;
class SaveForm;
struct PktMsgMonthlyFee_Piece;
struct PktMsgStoreRndSlot_Piece;
struct PktMsgStoreSale_Piece;

/// One place of the market, whose goods change at set times.
struct MarketSlotData
{
	MarketSlotData() = default;
	/// Draws what the place sells, as the server does. For the offline server.
	MarketSlotData(const GameInfo& info, const StoreRow& row);

	int TableID = 0;
	int RewardType = 0; // eREWARDTYPE
	int RewardIndex = 0;
	int RewardValue = 0; // of a core: its grade in the upper four bits, its rarity in the lower
	DateTime ResetTime;
	int Price = 0;
	const StoreRow* TableData = nullptr;

	int64_t Key() const { return TableID; }
	void SetPktData(const GameInfo& info, const PktMsgStoreRndSlot_Piece& slot);
	void Keep(SaveForm& form, int index);
};

/// How often a product was bought since its last reset.
struct StoreData
{
	StoreData() = default;
	StoreData(int tableId, int64_t count, const DateTime& resetTime) : ResetTime(resetTime), TableID(tableId), TypeVal(count) {}

	DateTime ResetTime;
	int TableID = -1;
	int64_t TypeVal = 0;
	int ResetCount = 0; // resets that the player paid for

	int64_t Key() const { return TableID; }
	void SetPktData(const PktMsgStoreSale_Piece& sale);
	void Keep(SaveForm& form, int index);
};

/// A running subscription.
struct MonthlyFeeData
{
	DateTime EndTime;
	int TableID = 0;
	int RewardRemainCount = 0; // days still to be paid out
	const MonthlyRow* TableData = nullptr;

	int64_t Key() const { return TableID; }
	void SetPktData(const GameInfo& info, const PktMsgMonthlyFee_Piece& fee);
};
