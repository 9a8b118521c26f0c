/// Tables as designers write them: a folder for each table, a CSV file for each sheet.
///
///     content/tables/GameTable/Skill.csv
///     ID,Name,Target,Effects
///     7,Skill_7_Name,Ally,12/13
///
/// The first line names the columns of the schema, in any order. A sheet without rows needs no file. Members of
/// enumerations may be written by name wherever the column holds their number. All faults are collected, each with file,
/// line and column, the word found and the words allowed.
///
/// A table of one sheet, such as StringTable, takes its rows from all files in its folder, so each feature may have its own.
#pragma once

#include "game/tables/PackedTable.h"

#include <functional>
#include <map>

struct TableFault
{
	std::string file;
	int line;
	std::string text; // the column, what is wrong, the word found, and those that would be right

	std::string ToText() const;
};

class TableFaults
{
public:
	void Add(const std::string& file, int line, const std::string& text);
	/// In the order in which they were found.
	const std::vector<TableFault>& All() const { return _all; }
	bool IsEmpty() const { return _all.empty(); }

private:
	std::vector<TableFault> _all;
};

/// One row with its place, for checks that go by the names of columns. Valid while its table lives.
class CsvRow
{
public:
	CsvRow(const SheetInfo& sheet, const std::byte* cells, const std::string& file, int line)
		: _sheet(&sheet), _cells(cells), _file(&file), _line(line)
	{
	}

	/// Both throw for a column that the sheet lacks. `Number` is for numbers, flags and enumerations.
	std::string Text(std::string_view column) const;
	template <class T>
	T Number(std::string_view column) const
	{
		return static_cast<T>(std::stod(Text(column)));
	}
	const std::string& File() const { return *_file; }
	int Line() const { return _line; }

private:
	const SheetInfo* _sheet;
	const std::byte* _cells;
	const std::string* _file;
	int _line;
};

class CsvTable
{
public:
	/// Reads the folder `folder`/GameTable for the table GameTable.
	CsvTable(const TableInfo& info, const std::string& folder, TableFaults& faults);

	const TableInfo& Info() const { return *_info; }
	std::vector<std::byte> Pack() const;
	/// Throws for a sheet that the table lacks.
	std::vector<CsvRow> Rows(std::string_view sheet) const;
	/// Looks for every row, text key and paired list that a cell speaks of, in all tables that belong together.
	static void CheckReferences(std::span<const CsvTable* const> tables, TableFaults& faults);
	/// Adds what `check` says of each row of the sheet, for rules that span cells or depend on what a cell names.
	void CheckRows(
		std::string_view sheet, TableFaults& faults, const std::function<std::vector<std::string>(const void* row)>& check) const;

private:
	friend class ReferenceCheck;

	struct RowPlace
	{
		std::string file;
		int line;
	};

	struct SheetRows
	{
		std::vector<RowPlace> places;         // where each row begins
		std::vector<bool> isMissing;          // for each column
		std::vector<bool> isUncertain;        // for each column: whether some of its cells could not be read
		std::vector<std::max_align_t> memory; // never moves once texts were put into it
		RowList list;
	};

	static void ReadSheet(const SheetInfo& sheet, std::span<const std::string> files, SheetRows& rows, TableFaults& faults);

	const TableInfo* _info;
	std::vector<SheetRows> _sheets; // as in the table's description
};
