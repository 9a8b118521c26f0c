/// A handful of named values in tables, collected while the game runs and written out as one text for people and tools.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

using DataValue = std::variant<int64_t, double, std::string>;

struct DataColumn
{
	enum class eType
	{
		Whole,
		Decimal,
		Text,
	};
	std::string ColumnName;
	eType ColumnType = eType::Text; // that of the first value under this name
};

struct DataRow
{
	std::map<std::string, std::string, std::less<>> Datas; // by column
};

struct DataTable
{
	std::string TableName;
	bool bSingle = false; // holds one thing rather than a list
	std::vector<DataColumn> Columns;
	std::vector<DataRow> Rows;
};

struct DataSet
{
	std::vector<DataTable> Tables;

	struct Cell
	{
		std::string_view column;
		DataValue value;
	};
	/// Adds a row to the table of that name, and the table and its columns where they are missing.
	void Add(std::string_view table, const std::vector<Cell>& cells);

	/// { "Units":[{"id":"7"},{"id":"9"}],"Goods":{"gold":"5"}}. A set of one table leaves out its name and the braces
	/// around its rows.
	std::string Convert() const;
};
