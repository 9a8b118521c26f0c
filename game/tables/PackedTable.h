/// Tables as files that are used where they lie: mapped into memory, checked once, and never parsed.
///
/// A file holds the rows of each sheet as they stand in memory, an index of the keys, and all texts. It fits only the
/// schema that it was packed with; after a column changed, pack the tables again.
#pragma once

#include "game/tables/TableInfo.h"
#include "game/tables/TableList.h"

#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

class TableError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

class PackedTable
{
public:
	/// Packs rows that lie in memory, one list for each sheet of `info` in its order.
	static std::vector<std::byte> Pack(const TableInfo& info, std::span<const RowList> sheets);
	/// Lets the lists of `table` point into `file`, which must stay in place as long as any of its rows is in use.
	/// Throws a TableError, and leaves the table alone, for a file that is damaged or of another schema.
	static void Bind(const TableInfo& info, void* table, std::span<const std::byte> file, const std::string& name);
	static std::vector<RowList> ListsOf(const TableInfo& info, const void* table);
	/// Lets a cell point to a text that outlives it, without the copy that TableText itself would keep for ever.
	static void PointText(TableText& cell, std::string_view text)
	{
		cell.PointTo(text.data(), static_cast<uint32_t>(text.size()));
	}
	/// Maps a file for the rest of the run, for records keep rows of tables that were replaced long ago.
	static std::span<const std::byte> Map(const std::string& path);
};

template <class Table>
std::vector<std::byte> PackTable(const Table& table)
{
	return PackedTable::Pack(Table::Info, PackedTable::ListsOf(Table::Info, &table));
}

template <class Table>
std::unique_ptr<Table> OpenTable(std::span<const std::byte> file, const std::string& name)
{
	auto table = std::make_unique<Table>();
	PackedTable::Bind(Table::Info, table.get(), file, name);
	return table;
}

template <class Table>
std::unique_ptr<Table> OpenTable(const std::string& path)
{
	return OpenTable<Table>(PackedTable::Map(path), path);
}
