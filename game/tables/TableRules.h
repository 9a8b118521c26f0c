/// What the schema says of sheets beyond their columns, for those who check them: the game never reads it.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

/// What a cell is if the cell beside it holds this kind. With neither `row` nor `members` it may be anything.
struct CellKind
{
	std::string_view name; // of the kind; empty where it is only a flag
	int64_t value;
	std::string_view row;     // the sheet of whose rows it is a key, or one of its other columns: "Achieve.GroupID"
	std::string_view members; // the enumeration of which it is a member
	bool mayBe0;              // which stands for none, or for any
};

struct DependentColumn
{
	std::string_view name;
	std::string_view kindColumn;
	std::span<const CellKind> kinds; // where they have no names, a higher number counts as the last
};

struct SheetRules
{
	std::string_view table;
	std::string_view sheet;
	std::span<const DependentColumn> columns;
	std::span<const std::string_view> once; // "Group Index": no two rows share all of these columns
	bool together;                          // rows with one key follow each other
};

/// Of all sheets that have any.
std::span<const SheetRules> AllSheetRules();
