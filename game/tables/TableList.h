/// The rows of one sheet, in the order of the sheet.
///
/// The rows are those of a mapped file or, in tests and tools, rows that were added by hand. Rows never move once they
/// were handed out, and they stay readable while the table lives.
#pragma once

#include "game/tables/TableText.h"

#include <algorithm>
#include <bit>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string_view>
#include <type_traits>
#include <vector>

/// One place of the key index: open addressing, the next place is tried when one is taken.
struct KeySlot
{
	uint32_t tag = 0; // a number itself, or the hash of a text
	uint32_t row = 0; // counted from 1; 0 is an empty place
};

inline uint32_t KeyTag(int32_t key) { return static_cast<uint32_t>(key); }
template <class Enum>
requires std::is_enum_v<Enum> uint32_t KeyTag(Enum key) { return static_cast<uint32_t>(key); }
inline uint32_t KeyTag(std::string_view key)
{
	uint32_t hash = 2166136261u;
	for (const char c : key)
		hash = (hash ^ static_cast<unsigned char>(c)) * 16777619u;
	return hash;
}
/// The golden ratio spreads counted-up keys evenly, but only in the highest bits of the product.
inline uint32_t FirstSlot(uint32_t tag, uint32_t mask)
{
	return static_cast<uint32_t>((tag * 0x9E3779B97F4A7C15ull) >> std::countl_zero(uint64_t(mask)));
}

/// What a packed file fills in, whatever the row type.
struct RowList
{
	const void* rows = nullptr;
	const KeySlot* slots = nullptr;
	uint32_t count = 0;
	uint32_t slotMask = 0;
};

/// The key is the first column of every sheet.
template <class Key>
Key KeyAt(const void* row)
{
	if constexpr (std::is_scalar_v<Key>)
		return *static_cast<const Key*>(row);
	else
		return *static_cast<const TableText*>(row);
}

/// Knows only the size of the rows: a version for each type would be compiled in every file that includes the tables.
template <class Key>
const void* FindRow(const RowList& list, size_t rowSize, Key key)
{
	const auto at = [&](uint32_t index) { return static_cast<const std::byte*>(list.rows) + index * rowSize; };
	for (uint32_t i = 0; !list.slots && i < list.count; i++)
		if (KeyAt<Key>(at(i)) == key)
			return at(i);
	if (!list.slots)
		return nullptr;

	const uint32_t tag = KeyTag(key);
	for (uint32_t place = FirstSlot(tag, list.slotMask);; place = (place + 1) & list.slotMask)
	{
		const KeySlot& slot = list.slots[place];
		if (slot.row == 0)
			return nullptr;
		if (slot.tag == tag && (std::is_scalar_v<Key> || KeyAt<Key>(at(slot.row - 1)) == key))
			return at(slot.row - 1);
	}
}

template <class Test, class Row>
concept RowTest = std::predicate<const Test&, const Row&>;

template <class Row, class Key = int32_t>
class TableList : private RowList
{
public:
	TableList() = default;
	TableList(const TableList&) = delete;
	TableList& operator=(const TableList&) = delete;

	const Row* begin() const { return static_cast<const Row*>(rows); }
	const Row* end() const { return begin() + count; }
	size_t size() const { return count; }
	bool empty() const { return count == 0; }
	const Row& operator[](size_t index) const { return begin()[index]; }

	/// The first row with this key, or none.
	const Row* Find(Key key) const { return static_cast<const Row*>(FindRow(*this, sizeof(Row), key)); }

	template <RowTest<Row> Test>
	const Row* First(const Test& test) const
	{
		const Row* found = std::find_if(begin(), end(), test);
		return found == end() ? nullptr : found;
	}

	template <RowTest<Row> Test>
	std::vector<const Row*> All(const Test& test) const
	{
		std::vector<const Row*> found;
		for (const Row& row : *this)
			if (test(row))
				found.push_back(&row);
		return found;
	}

	/// For tests and tools. Rows found before stay where they are, also when the list outgrows its place.
	void Add(const Row& row)
	{
		auto* added = _added.empty() ? nullptr : static_cast<std::vector<Row>*>(_added.back().get());
		if (!added || added->size() == added->capacity())
		{
			const auto roomier = std::make_shared<std::vector<Row>>();
			roomier->reserve(std::max<size_t>(64, size() * 2));
			roomier->assign(begin(), end());
			_added.push_back(roomier);
			added = roomier.get();
		}
		added->push_back(row);
		static_cast<RowList&>(*this) = { added->data(), nullptr, count + 1, 0 };
	}

private:
	friend class PackedTable;

	/// Lists of rows, of which only the last is in use. Their type is left out because it would be compiled again for each of
	/// a hundred sheets, in every file that includes the tables.
	std::vector<std::shared_ptr<void>> _added;
};
