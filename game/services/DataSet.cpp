/*
 * Collects values row by row and writes them out as text in the manner of JSON. Add turns each
 * value into text at once, so Convert has only to quote: the number 5 comes out as "5". Columns
 * are written in the order in which they first appeared.
 */
#include "game/services/DataSet.h"

#include "engine/core/Format.h"

#include <algorithm>

// Compares one member of each item, given as a pointer to member, and returns the end of the list
// when none matches.
template <class List, class Name>
static auto FindNamed(List& list, Name name, std::string_view wanted)
{
	return std::find_if(list.begin(), list.end(), [&](const auto& item) { return item.*name == wanted; });
}

void DataSet::Add(std::string_view table, const std::vector<Cell>& cells)
{
	auto found = FindNamed(Tables, &DataTable::TableName, table);
	// A new table counts as holding one thing; whoever wants a list has to clear bSingle. The
	// iterator is taken anew because inserting may move the tables.
	if (found == Tables.end())
		found = Tables.insert(found, DataTable{ std::string(table), true, {}, {} });

	DataRow row;
	for (const Cell& cell : cells)
	{
		// The cast needs eType in the order of the alternatives in DataValue: int64_t is 0 and
		// Whole, double 1 and Decimal, std::string 2 and Text.
		if (FindNamed(found->Columns, &DataColumn::ColumnName, cell.column) == found->Columns.end())
			found->Columns.push_back({ std::string(cell.column), static_cast<DataColumn::eType>(cell.value.index()) });
		row.Datas[std::string(cell.column)] = std::visit([](const auto& value) { return Format("{0}", value); }, cell.value);
	}
	found->Rows.push_back(std::move(row));
}

static void WriteQuoted(std::string& out, std::string_view text)
{
	out += '"';
	for (const char c : text)
	{
		// Without this, a name with a quote in it would end its own value.
		if (c == '"' || c == '\\')
			out += '\\';
		out += c;
	}
	out += '"';
}

static void WriteRow(std::string& out, const DataTable& table, const DataRow& row)
{
	for (const DataColumn& column : table.Columns)
	{
		// The first item is known by its address, so commas stand only between items.
		if (&column != &table.Columns.front())
			out += ',';
		WriteQuoted(out, column.ColumnName);
		out += ':';
		const auto value = row.Datas.find(column.ColumnName);
		// A row without this column still writes it, with an empty text.
		WriteQuoted(out, value != row.Datas.end() ? std::string_view(value->second) : std::string_view());
	}
}

std::string DataSet::Convert() const
{
	const bool hasNames = Tables.size() > 1;
	std::string out = "{ ";
	for (const DataTable& table : Tables)
	{
		if (&table != &Tables.front())
			out += ',';
		if (hasNames)
		{
			WriteQuoted(out, table.TableName);
			out += ':';
		}
		if (!table.bSingle)
			out += '[';
		for (const DataRow& row : table.Rows)
		{
			if (&row != &table.Rows.front())
				out += ',';
			if (hasNames)
				out += '{';
			WriteRow(out, table, row);
			if (hasNames)
				out += '}';
		}
		if (!table.bSingle)
			out += ']';
		if (table.Rows.empty())
			out += "{ }";
	}
	return out + "}";
}
