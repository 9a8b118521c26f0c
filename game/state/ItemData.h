/// What the player owns many of: items and pieces of units.
#pragma once

#include "game/tables/ItemRows.h"

#include <cstdint>
#include <memory>

class GameInfo;
class SaveForm;
struct PktMsgFrag_Piece;
struct PktMsgItem_Piece;

struct ItemData
{
	ItemData() = default;
	/// None of it yet.
	ItemData(const GameInfo& info, int tableId);

	int TableID = 0;
	int Count = 0;
	bool New = false;
	const ItemTbLRow* TableData = nullptr;

	int64_t Key() const { return TableID; }
	void SetPktData(const GameInfo& info, const PktMsgItem_Piece& item);
	void UpdatePktData(const PktMsgItem_Piece& item);
	void Keep(SaveForm& form, int index);
};

using ItemRef = std::shared_ptr<const ItemData>;

/// Enough pieces make a unit.
struct UnitPieceData
{
	int64_t PieceID = 0;
	int Count = 0;

	int64_t Key() const { return PieceID; }
	void SetPktData(const PktMsgFrag_Piece& piece);
	void UpdatePktData(const PktMsgFrag_Piece& piece) { SetPktData(piece); }
	void Keep(SaveForm& form, int index);
};
