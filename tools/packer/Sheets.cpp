/*
 * Loads the game's tables from CSV, packs them and opens them as the game does, while keeping the
 * CSV rows beside them. Open fills the sources, the opened tables and an index from memory to
 * lines, and PlaceOf uses that index to turn a row's address back into a file and line. The
 * sources lie in a list, so adding one never moves the bytes of another.
 */
#include "tools/packer/Sheets.h"

#include "game/tables/Scenario_TremTable.h"
#include "game/tables/SoundTable.h"

#include <algorithm>

Sheets::Sheets(const std::filesystem::path& tables) : _folder(tables.string())
{
	TableFaults faults; // named by the tables' own check
	_game = Open<GameTable>(faults);
	_client = Open<GameClientTable>(faults);
	_texts = Open<StringTable>(faults);
	for (const TableInfo* other : { &SoundTable::Info, &Scenario_TremTable::Info })
		_sources.push_back({ CsvTable(*other, _folder, faults), {} });
}

template <class Table>
std::unique_ptr<Table> Sheets::Open(TableFaults& faults)
{
	Source& source = _sources.emplace_back(Source{ CsvTable(Table::Info, _folder, faults), {} });
	source.packed = source.csv.Pack();
	auto table = OpenTable<Table>(source.packed, std::string(Table::Info.name));
	for (const SheetInfo& sheet : Table::Info.sheets)
	{
		// The callback below is never asked for a sheet without rows, so an empty sheet counts as
		// read from the start.
		bool isRead = source.csv.Rows(sheet.name).empty();
		source.csv.CheckRows(sheet.name, faults, [&isRead](const void*) { // is asked only where all cells could be read
			isRead = true;
			return std::vector<std::string>();
		});
		_areWhole &= isRead;
	}
	const std::vector<RowList> lists = PackedTable::ListsOf(Table::Info, table.get());
	// The key is the address just behind the last row. With 10 rows of 40 bytes at 1000 it is
	// 1400, so upper_bound(1360) finds this sheet, and offset 360 / 40 gives row 9.
	for (size_t i = 0; i < lists.size(); ++i)
		if (const SheetInfo& sheet = Table::Info.sheets[i]; lists[i].count > 0)
			_rows[static_cast<const std::byte*>(lists[i].rows) + size_t(lists[i].count) * sheet.rowSize] = { lists[i].rows,
				sheet.rowSize, source.csv.Rows(sheet.name) };
	return table;
}

const CsvTable& Sheets::Csv(const TableInfo& table) const
{
	// Compares addresses, so `table` has to be the Info of one of the five tables opened in the
	// constructor.
	return std::ranges::find(_sources, &table, [](const Source& source) { return &source.csv.Info(); })->csv;
}

Place Sheets::PlaceOf(const void* row) const
{
	const SheetRows& sheet = _rows.upper_bound(row)->second;
	const auto offset = static_cast<const std::byte*>(row) - static_cast<const std::byte*>(sheet.first);
	return PlaceOf(sheet.rows[static_cast<size_t>(offset) / sheet.rowSize]);
}

Place Sheets::PlaceOf(const CsvRow& row) const { return { "tables" + row.File().substr(_folder.size()), row.Line() }; }
