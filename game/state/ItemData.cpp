/*
 * Fills the records of items and unit pieces from server packets, and moves them to and from a
 * save through one Keep method for both directions. The caller's index is part of each key, which
 * keeps the records of one form apart.
 */
#include "game/state/ItemData.h"

#include "game/protocol/UnitRecords.h"
#include "game/protocol/ValueRecords.h"
#include "game/state/GameInfo.h"
#include "game/state/SaveForm.h"

ItemData::ItemData(const GameInfo& info, int tableId) : TableID(tableId), TableData(info.GameTable->FindItemTbL(tableId)) {}

void ItemData::SetPktData(const GameInfo& info, const PktMsgItem::Piece& item)
{
	TableID = static_cast<int>(item.tid_);
	Count = item.cnt_;
	TableData = info.GameTable->FindItemTbL(TableID);
}

// Leaves TableID and TableData alone, so the packet must be about the item that is already held
// here.
void ItemData::UpdatePktData(const PktMsgItem::Piece& item) { Count = item.cnt_; }

void ItemData::Keep(SaveForm& form, int index)
{
	form.Number(Format("ItemData_TableID_{0}", index), TableID);
	form.Number(Format("ItemData_Count_{0}", index), Count);
	// The row pointer is not saved. It is found again from the ID, which therefore has to be read
	// first.
	if (form.IsLoading())
		TableData = form.Info.GameTable->FindItemTbL(TableID);
}

void UnitPieceData::SetPktData(const PktMsgFrag::Piece& piece)
{
	PieceID = piece.tid_;
	Count = piece.cnt_;
}

void UnitPieceData::Keep(SaveForm& form, int index)
{
	form.Number(Format("UnitPieceData_PieceID{0}", index), PieceID);
	form.Number(Format("UnitPieceData_Count{0}", index), Count);
}
