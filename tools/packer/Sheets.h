/// The sheets as the game will see them, each row with the line in which it stands: for checks that join rows.
#pragma once

#include "tools/packer/Faults.h"

#include "game/tables/CsvTable.h"
#include "game/tables/GameClientTable.h"
#include "game/tables/GameTable.h"
#include "game/tables/StringTable.h"

#include <filesystem>
#include <list>

class Sheets
{
public:
	/// `tables` is the folder of all tables.
	explicit Sheets(const std::filesystem::path& tables);

	/// False if a cell could not be read. Its own fault tells; whoever joined its row with others would blame those.
	bool AreWhole() const { return _areWhole; }

	const GameTable& Game() const { return *_game; }
	const GameClientTable& Client() const { return *_client; }
	const StringTable& Texts() const { return *_texts; }
	/// For checks that go by the names of columns.
	const CsvTable& Csv(const TableInfo& table) const;

	/// `row` is one of the rows above.
	Place PlaceOf(const void* row) const;
	Place PlaceOf(const CsvRow& row) const;

private:
	struct Source
	{
		CsvTable csv;
		std::vector<std::byte> packed;
	};
	struct SheetRows
	{
		const void* first;
		size_t rowSize;
		std::vector<CsvRow> rows;
	};

	template <class Table>
	std::unique_ptr<Table> Open(TableFaults& faults);

	std::string _folder;
	std::list<Source> _sources;
	std::map<const void*, SheetRows> _rows; // by the place behind them in memory
	std::unique_ptr<GameTable> _game;
	std::unique_ptr<GameClientTable> _client;
	std::unique_ptr<StringTable> _texts;
	bool _areWhole = true;
};
