/*
 * Packs the rows of a table into one block of bytes and binds such a block to a table without
 * copying its rows. Pack builds a hash index of the keys for each sheet through IndexKeys and
 * stores each distinct text once. Bind lets PackedReader check the header and then the sheets
 * before it points the table's row lists into the block. The bytes therefore have to outlive the
 * table; Map sees to this by keeping its files mapped until the program ends.
 */
#include "game/tables/PackedTable.h"

#include "engine/core/Files.h"

#include <bit>
#include <cstring>
#include <unordered_map>

// A file: Header, a Sheet for each sheet, then rows and key slots of each sheet, then all texts. Offsets count from the
// start of the file; all but the texts are multiples of 16.

struct Header
{
	char magic[8];
	uint64_t schemaHash;
	uint64_t fileSize;
	uint64_t textOffset;
};

struct Sheet
{
	uint64_t rowsOffset;
	uint64_t slotsOffset;
	uint32_t rowCount;
	uint32_t slotCount; // a power of two, and at least one slot is empty: that ends every search
};

static constexpr char kMagic[8] = { 'D', 'R', 'V', 'X', 'T', 'B', 'L', '1' };
static constexpr size_t kAlignment = 16;

// Rounds up: 56 becomes (56 + 15) / 16 * 16 = 64, and 64 stays 64.
static size_t Aligned(size_t size) { return (size + kAlignment - 1) / kAlignment * kAlignment; }

std::vector<RowList> PackedTable::ListsOf(const TableInfo& info, const void* table)
{
	std::vector<RowList> lists;
	// Each list is found by its offset alone, so `table` has to be of the type that `info`
	// describes.
	for (const SheetInfo& sheet : info.sheets)
		lists.push_back(*reinterpret_cast<const RowList*>(static_cast<const std::byte*>(table) + sheet.listOffset));
	return lists;
}

// Writing -------------------------------------------------------------------------------------------------------------

static std::string_view TextAt(const std::byte* row, const ColumnInfo& column)
{
	// The cell is read where it lies, because a text is found by its distance from its own cell.
	return *reinterpret_cast<const TableText*>(row + column.offset);
}

static int32_t NumberAt(const std::byte* row, const ColumnInfo& column)
{
	if (column.type == eCellType::Short)
		return *reinterpret_cast<const int16_t*>(row + column.offset);
	return *reinterpret_cast<const int32_t*>(row + column.offset);
}

static std::vector<KeySlot> IndexKeys(const SheetInfo& sheet, const RowList& list)
{
	const ColumnInfo& key = sheet.columns[0];
	const auto rowAt = [&](uint32_t row) { return static_cast<const std::byte*>(list.rows) + size_t(row) * sheet.rowSize; };
	// More than twice as many slots as rows: 5 rows ask for 12 and get 16, no rows get 2. Row 0
	// marks an empty slot, which is why row numbers are stored plus one.
	std::vector<KeySlot> slots(std::bit_ceil(list.count * 2 + 2));
	const uint32_t mask = static_cast<uint32_t>(slots.size()) - 1;
	for (uint32_t row = 0; row < list.count; ++row)
	{
		const bool text = key.type == eCellType::Text;
		const uint32_t tag = text ? KeyTag(TextAt(rowAt(row), key)) : KeyTag(NumberAt(rowAt(row), key));
		// Texts with equal tags are still compared in full. For numbers the tag alone decides, so
		// KeyTag has to keep different numbers apart.
		const auto isSame = [&](const KeySlot& slot) {
			return slot.tag == tag && (!text || TextAt(rowAt(slot.row - 1), key) == TextAt(rowAt(row), key));
		};
		// Goes on slot by slot and wraps at the end: with 8 slots, 7 is followed by 0. A look-up
		// has to take the same path to find a key that was pushed along.
		uint32_t place = FirstSlot(tag, mask);
		while (slots[place].row != 0 && !isSame(slots[place]))
			place = (place + 1) & mask;
		if (slots[place].row == 0) // otherwise an earlier row has this key: the first one is found
			slots[place] = { tag, row + 1 };
	}
	return slots;
}

static size_t SizeOf(eCellType type)
{
	switch (type)
	{
	case eCellType::Int:
	case eCellType::Float:
		return 4;
	case eCellType::Short:
		return 2;
	case eCellType::Bool:
		return 1;
	case eCellType::Text:
		return sizeof(TableText);
	}
	return 0;
}

std::vector<std::byte> PackedTable::Pack(const TableInfo& info, std::span<const RowList> sheets)
{
	// Leaves room for the header and the directory, which are filled in last, when all offsets are
	// known.
	std::vector<std::byte> file(Aligned(sizeof(Header) + sizeof(Sheet) * sheets.size()));
	std::string texts;
	std::unordered_map<std::string, uint32_t> places;
	struct TextCell
	{
		// An offset and not a pointer, since `file` may move while it grows.
		size_t cell;
		uint32_t text;
	};
	std::vector<TextCell> textCells;

	std::vector<Sheet> directory;
	for (size_t i = 0; i < sheets.size(); ++i)
	{
		const SheetInfo& sheet = info.sheets[i];
		const RowList& list = sheets[i];
		const std::vector<KeySlot> slots = IndexKeys(sheet, list);
		const size_t rowsOffset = file.size();
		const size_t slotsOffset = rowsOffset + Aligned(size_t(list.count) * sheet.rowSize);
		directory.push_back({ rowsOffset, slotsOffset, list.count, static_cast<uint32_t>(slots.size()) });
		file.resize(slotsOffset + Aligned(slots.size() * sizeof(KeySlot)));
		std::memcpy(file.data() + slotsOffset, slots.data(), slots.size() * sizeof(KeySlot));

		// Cell by cell, so that the gaps between them stay zero and equal tables make equal files.
		for (uint32_t row = 0; row < list.count; ++row)
			for (const ColumnInfo& column : sheet.columns)
			{
				const std::byte* from = static_cast<const std::byte*>(list.rows) + size_t(row) * sheet.rowSize;
				const size_t to = rowsOffset + size_t(row) * sheet.rowSize + column.offset;
				if (column.type != eCellType::Text)
				{
					std::memcpy(file.data() + to, from + column.offset, SizeOf(column.type));
					continue;
				}
				const std::string_view text = TextAt(from, column);
				// Equal texts share one place: once Ally lies at 0 and Skill at 4, another Ally
				// gets 0 again.
				const auto [place, isNew] = places.try_emplace(std::string(text), static_cast<uint32_t>(texts.size()));
				if (isNew)
					texts += text;
				// The distance has to wait until all sheets are laid out, as only then is the
				// start of the texts known.
				reinterpret_cast<TableText*>(file.data() + to)->_size = static_cast<uint32_t>(text.size());
				textCells.push_back({ to, place->second });
			}
	}

	// file.size() is the start of the texts only until they are appended below.
	const Header header{ { kMagic[0], kMagic[1], kMagic[2], kMagic[3], kMagic[4], kMagic[5], kMagic[6], kMagic[7] },
		info.schemaHash, file.size() + texts.size(), file.size() };
	// Counting from the cell makes the file independent of its address: a cell at 96 and a text 4
	// bytes into texts that start at 160 give 160 + 4 - 96 = 68.
	for (const TextCell& cell : textCells)
		reinterpret_cast<TableText*>(file.data() + cell.cell)->_distance =
			static_cast<int64_t>(header.textOffset + cell.text - cell.cell);
	std::memcpy(file.data(), &header, sizeof(header));
	std::memcpy(file.data() + sizeof(header), directory.data(), directory.size() * sizeof(Sheet));
	const auto* bytes = reinterpret_cast<const std::byte*>(texts.data());
	file.insert(file.end(), bytes, bytes + texts.size());
	return file;
}

// Reading -------------------------------------------------------------------------------------------------------------

/// Checks all that a look-up relies on, so that no damaged file can lead outside of itself.
class PackedReader
{
public:
	PackedReader(std::span<const std::byte> file, const std::string& name) : _file(file), _name(name) {}

	void CheckHeader(const TableInfo& info)
	{
		if (_file.size() < sizeof(Header) + sizeof(Sheet) * info.sheets.size())
			Fail("is cut short");
		// The offsets are multiples of 16, so rows and slots are aligned only if the start of the
		// file is.
		if (reinterpret_cast<uintptr_t>(_file.data()) % kAlignment != 0)
			Fail("does not lie at a multiple of 16 in memory");
		std::memcpy(&_header, _file.data(), sizeof(_header));
		if (std::memcmp(_header.magic, kMagic, sizeof(kMagic)) != 0)
			Fail("is no packed table");
		if (_header.schemaHash != info.schemaHash)
			Fail("was packed for other columns of " + std::string(info.name) + "; pack the tables again");
		if (_header.fileSize != _file.size() || _header.textOffset > _file.size())
			Fail("is cut short");
	}

	RowList CheckSheet(const SheetInfo& info, size_t index) const
	{
		Sheet sheet;
		std::memcpy(&sheet, _file.data() + sizeof(Header) + sizeof(Sheet) * index, sizeof(sheet));
		// The slot count has to be a power of two because the mask is made from it: 8 slots give
		// 7. Both ranges have to lie within the file before their contents are read.
		const bool fits = Holds(sheet.rowsOffset, size_t(sheet.rowCount) * info.rowSize) &&
			Holds(sheet.slotsOffset, size_t(sheet.slotCount) * sizeof(KeySlot)) && std::has_single_bit(sheet.slotCount);
		if (!fits)
			Fail("is damaged in the sheet " + std::string(info.name));
		const auto* rows = _file.data() + sheet.rowsOffset;
		const auto* slots = reinterpret_cast<const KeySlot*>(_file.data() + sheet.slotsOffset);
		if (!AreSlotsSound({ slots, sheet.slotCount }, sheet.rowCount) || !AreCellsSound(info, rows, sheet.rowCount))
			Fail("is damaged in the sheet " + std::string(info.name));
		return { rows, slots, sheet.rowCount, sheet.slotCount - 1 };
	}

private:
	bool Holds(uint64_t offset, size_t size) const
	{
		// Compares the size with what is left behind the offset, since the sum of the two could
		// overflow.
		return offset % kAlignment == 0 && offset <= _file.size() && size <= _file.size() - offset;
	}
	static bool AreSlotsSound(std::span<const KeySlot> slots, uint32_t rowCount)
	{
		bool sound = true;
		size_t empty = 0;
		for (const KeySlot& slot : slots)
		{
			sound &= slot.row <= rowCount;
			empty += slot.row == 0;
		}
		// Without an empty slot, the search for an absent key would go round for ever.
		return sound && empty != 0;
	}
	bool AreCellsSound(const SheetInfo& info, const std::byte* rows, uint32_t rowCount) const
	{
		const auto texts = reinterpret_cast<uintptr_t>(_file.data()) + _header.textOffset;
		// Cannot wrap, because CheckHeader has already refused a textOffset beyond the file; it
		// has to run first.
		const uint64_t textSize = _file.size() - _header.textOffset;
		std::vector<uint16_t> textColumns;
		std::vector<uint16_t> flagColumns;
		for (const ColumnInfo& column : info.columns)
			if (column.type == eCellType::Text)
				textColumns.push_back(column.offset);
			else if (column.type == eCellType::Bool)
				flagColumns.push_back(column.offset);
		bool sound = true;
		for (const std::byte* row = rows; row != rows + size_t(rowCount) * info.rowSize; row += info.rowSize)
		{
			for (const uint16_t column : textColumns)
			{
				const std::string_view text = *reinterpret_cast<const TableText*>(row + column);
				const uint64_t start = reinterpret_cast<uintptr_t>(text.data()) - texts; // huge when it lies before them
				// A start equal to textSize is allowed: an empty text may lie at the very end.
				sound &= start <= textSize && text.size() <= textSize - start;
			}
			// Looked at as a byte, since reading a bool that holds anything but 0 or 1 is
			// undefined behaviour.
			for (const uint16_t column : flagColumns)
				sound &= static_cast<uint8_t>(row[column]) <= 1;
		}
		return sound;
	}
	[[noreturn]] void Fail(const std::string& problem) const { throw TableError(_name + " " + problem + "."); }

	std::span<const std::byte> _file;
	const std::string& _name;
	Header _header{};
};

void PackedTable::Bind(const TableInfo& info, void* table, std::span<const std::byte> file, const std::string& name)
{
	PackedReader reader(file, name);
	reader.CheckHeader(info);
	// All sheets are checked before the first is bound, so a failure leaves the table as it was.
	std::vector<RowList> lists;
	for (size_t i = 0; i < info.sheets.size(); ++i)
		lists.push_back(reader.CheckSheet(info.sheets[i], i));
	for (size_t i = 0; i < lists.size(); ++i)
		*reinterpret_cast<RowList*>(static_cast<std::byte*>(table) + info.sheets[i].listOffset) = lists[i];
}

std::span<const std::byte> PackedTable::Map(const std::string& path)
{
	std::optional<MappedFile> file = MappedFile::Open(path);
	if (!file)
		throw TableError("There is no file " + path + ".");
	static auto& kept = *new std::vector<MappedFile>; // never destroyed, like the rows that records still hold
	const std::string_view bytes = kept.emplace_back(std::move(*file)).View();
	return std::as_bytes(std::span(bytes.data(), bytes.size()));
}
