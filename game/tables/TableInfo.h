/// What the schema says about a table: its sheets, their columns, and what a cell may hold. Readers, the packer and the
/// checks all work from this description, so a new column needs no code.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>

enum class eCellType : uint8_t
{
	Int,
	Short,
	Float,
	Bool,
	Text
};

enum class eCellMeaning : uint8_t
{
	Plain,      // anything; in a list, numbers
	TextKey,    // the key of a text in StringTable
	Member,     // a value of the enumeration `target`
	MemberName, // the name of a member of the enumeration that `target` begins with, or one of its other words
	RowKey,     // the key of a row of the sheet `target`, or the value of another of its columns: "Achieve.GroupID"
	Time,       // digits in the order of `target`: "yyyyMMddHH"
	Words,      // one of the words in `target`; behind one that ends in ":" follows a number
	// "Name/value", several with "&&" between: a member of the first enumeration of `target`, and a number or a member of one
	// of the others
	Calls,
};

struct ColumnInfo
{
	std::string_view name;
	eCellType type;
	uint16_t offset; // in the row
	eCellMeaning meaning = eCellMeaning::Plain;
	bool list = false; // several values with "/" between them
	std::string_view target;
	std::string_view pairs; // a column whose list has as many values
};

struct SheetInfo
{
	std::string_view name;
	uint32_t rowSize;
	bool uniqueKeys;
	std::span<const ColumnInfo> columns;
	uint32_t listOffset; // of the sheet's list in the table class
};

struct TableInfo
{
	std::string_view name;
	std::span<const SheetInfo> sheets;
	uint64_t schemaHash; // changes with every change to a sheet's columns
};
