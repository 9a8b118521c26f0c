/// How the answers of the server change a list of records. Only the Account*.cpp include this.
#pragma once

#include "game/state/RecordList.h"

/// Empties the list first unless it is updated, then calls `fill(record, piece, isNew)` for each piece.
template <class T, class Pieces, class KeyOf, class Fill>
void ApplyPieces(RecordList<T>& list, const Pieces& pieces, bool isUpdate, const KeyOf& keyOf, const Fill& fill)
{
	if (!isUpdate)
	{
		list.clear();
		list.reserve(pieces.size());
	}
	for (const auto& piece : pieces)
	{
		bool isNew = false;
		T& record = list.FindOrAdd(static_cast<int64_t>(keyOf(piece)), &isNew);
		fill(record, piece, isNew);
	}
}
