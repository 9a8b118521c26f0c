#include "game/tables/CsvTable.h"

#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "schema/Enumerations.h"

#include <algorithm>
#include <filesystem>
#include <limits>
#include <new>
#include <unordered_set>

void TableFaults::Add(const std::string& file, int line, const std::string& text)
{
	_all.push_back(Format("{0}:{1}: {2}", file, line, text));
}

/// The words that a designer may write instead. Long lists are cut, for the schema has them all.
static std::string OneOf(std::span<const std::string_view> names)
{
	constexpr size_t kMost = 40;
	std::string text = " Write one of: ";
	size_t count = 0;
	for (const std::string_view name : names)
	{
		if (count++ == kMost)
			return text + " and more; the schema lists them all.";
		text += (count == 1 ? "" : ", ") + std::string(name);
	}
	return text + ".";
}

/// All but the marks in underscores that only close a range.
static std::vector<std::string_view> MembersToWrite(const EnumIndex& members)
{
	std::vector<std::string_view> names;
	for (const EnumEntry& entry : members.Entries())
		if (!entry.name.starts_with('_'))
			names.push_back(entry.name);
	return names;
}

// Splitting -----------------------------------------------------------------------------------------------------------

struct CsvLine
{
	int number;
	std::vector<std::string> cells;
};

/// Cells in quotes may hold commas, line ends and doubled quotes. Lines without any cell are left out.
static std::vector<CsvLine> SplitCsv(std::string_view text, const std::string& file, TableFaults& faults)
{
	if (text.starts_with("\xEF\xBB\xBF")) // spreadsheets put this mark in front
		text.remove_prefix(3);
	std::vector<CsvLine> lines;
	int number = 1;
	for (size_t at = 0; at < text.size();)
	{
		CsvLine line{ number, { "" } };
		for (bool quoted = false; at < text.size(); ++at)
		{
			const char c = text[at];
			number += c == '\n';
			if (quoted && c == '"' && at + 1 < text.size() && text[at + 1] == '"')
				line.cells.back() += text[++at];
			else if (c == '"' && (quoted || line.cells.back().empty()))
				quoted = !quoted;
			else if (quoted)
				line.cells.back() += c;
			else if (c == ',')
				line.cells.emplace_back();
			else if (c == '\n')
			{
				++at;
				break;
			}
			else if (c != '\r')
				line.cells.back() += c;
			if (quoted && at + 1 == text.size())
				faults.Add(file, line.number, "A quotation mark opens a cell here that nothing closes.");
		}
		if (line.cells.size() > 1 || !line.cells[0].empty())
			lines.push_back(std::move(line));
	}
	return lines;
}

// Cells ---------------------------------------------------------------------------------------------------------------

/// Writes one cell into its row, or says what is wrong with it.
class CellReader
{
public:
	explicit CellReader(const ColumnInfo& column)
	    : _column(column), _members(column.meaning == eCellMeaning::Member || column.meaning == eCellMeaning::MemberName
	                                    ? FindEnumeration(column.target)
	                                    : nullptr)
	{
	}

	/// The fault, or nothing.
	std::string Read(const std::string& cell, std::byte* row) const
	{
		std::byte* place = row + _column.offset;
		switch (_column.type)
		{
		case eCellType::Int:
			return ReadWhole<int32_t>(cell, place);
		case eCellType::Short:
			return ReadWhole<int16_t>(cell, place);
		case eCellType::Float:
		{
			float value = 0;
			if (!cell.empty() && !TryParseFloat(cell, value))
				return Wrong(cell, "is no number.");
			new (place) float(value);
			return {};
		}
		case eCellType::Bool:
		{
			const bool yes = cell == "1" || EqualsIgnoreCase(cell, "true");
			if (!yes && !cell.empty() && cell != "0" && !EqualsIgnoreCase(cell, "false"))
				return Wrong(cell, "is neither yes nor no. Write one of: 0, 1, true, false.");
			new (place) bool(yes);
			return {};
		}
		case eCellType::Text:
			return ReadText(cell, place);
		}
		return {};
	}

private:
	static std::string Wrong(std::string_view word, std::string_view problem) { return Format("'{0}' {1}", word, problem); }
	std::string NoMember(std::string_view word) const
	{
		return Format("'{0}' is no member of {1}.{2}", word, _column.target, OneOf(MembersToWrite(*_members)));
	}

	template <class T>
	std::string ReadWhole(std::string_view cell, std::byte* place) const
	{
		int64_t value = 0;
		if (std::string fault = cell.empty() ? std::string() : ReadNumber(cell, value); !fault.empty())
			return fault;
		if (value < std::numeric_limits<T>::min() || value > std::numeric_limits<T>::max())
			return Wrong(cell, "is too large for this column.");
		new (place) T(static_cast<T>(value));
		return {};
	}

	/// A whole number, or the name of a member where the column holds one.
	std::string ReadNumber(std::string_view word, int64_t& value) const
	{
		if (TryParseLong(word, value))
		{
			if (_column.meaning == eCellMeaning::Member && !_members->FindValue(value))
				return NoMember(word);
			return {};
		}
		if (_column.meaning != eCellMeaning::Member)
			return Wrong(word, "is no whole number.");
		const EnumEntry* member = _members->FindName(word);
		if (!member)
			return NoMember(word);
		value = member->value;
		return {};
	}

	std::string ReadText(const std::string& cell, std::byte* place) const
	{
		std::string text = cell;
		if (_column.list && _members)
		{
			text.clear();
			for (const std::string_view word : cell.empty() ? std::vector<std::string_view>() : Split(cell, '/'))
			{
				std::string item(Trim(word));
				if (std::string fault = item.empty() ? std::string() : ReadMember(item); !fault.empty())
					return fault;
				text += (text.empty() && word.data() == cell.data() ? "" : "/") + item;
			}
		}
		else if (_members && !cell.empty())
			if (std::string fault = ReadMember(text); !fault.empty())
				return fault;
		new (place) TableText(text);
		return {};
	}

	/// Checks one word of a text cell. Lists of values hold numbers, so a name becomes its number.
	std::string ReadMember(std::string& word) const
	{
		if (_column.meaning == eCellMeaning::MemberName)
			return _members->FindName(word) ? std::string() : NoMember(word);
		int64_t value = 0;
		std::string fault = ReadNumber(word, value);
		word = std::to_string(value);
		return fault;
	}

	const ColumnInfo& _column;
	const EnumIndex* _members;
};

// Sheets --------------------------------------------------------------------------------------------------------------

CsvTable::CsvTable(const TableInfo& info, const std::string& folder, TableFaults& faults)
    : _info(&info), _sheets(info.sheets.size())
{
	const std::filesystem::path tableFolder = std::filesystem::path(folder) / info.name;
	for (size_t i = 0; i < info.sheets.size(); ++i)
	{
		_sheets[i].file = (tableFolder / info.sheets[i].name).string() + ".csv";
		ReadSheet(info.sheets[i], _sheets[i], faults);
	}
	std::error_code missing;
	std::vector<std::string> strangers;
	for (const auto& entry : std::filesystem::directory_iterator(tableFolder, missing))
		if (entry.path().extension() == ".csv" &&
		    std::ranges::none_of(info.sheets, [&](const SheetInfo& sheet) { return entry.path().stem() == sheet.name; }))
			strangers.push_back(entry.path().string());
	std::ranges::sort(strangers);
	for (const std::string& file : strangers)
	{
		std::vector<std::string_view> names;
		for (const SheetInfo& sheet : info.sheets)
			names.push_back(sheet.name);
		faults.Add(file, 1, Format("{0} has no such sheet.{1}", info.name, OneOf(names)));
	}
}

void CsvTable::ReadSheet(const SheetInfo& sheet, SheetRows& rows, TableFaults& faults)
{
	const std::optional<MappedFile> file = MappedFile::Open(rows.file);
	if (!file)
		return;
	const std::vector<CsvLine> lines = SplitCsv(file->View(), rows.file, faults);
	if (lines.empty())
		return;

	// Which cell of a line belongs to which column.
	const std::vector<std::string>& heads = lines[0].cells;
	std::vector<std::string_view> names;
	for (const ColumnInfo& column : sheet.columns)
		names.push_back(column.name);
	std::vector<size_t> cells;
	std::vector<CellReader> readers;
	for (const ColumnInfo& column : sheet.columns)
	{
		const size_t cell = static_cast<size_t>(std::ranges::find(heads, column.name) - heads.begin());
		if (cell == heads.size())
			faults.Add(rows.file, lines[0].number, Format("The column '{0}' is missing.", column.name));
		cells.push_back(cell);
		readers.emplace_back(column);
	}
	for (size_t i = 0; i < heads.size(); ++i)
	{
		if (std::ranges::find(names, heads[i]) == names.end())
			faults.Add(rows.file, lines[0].number, Format("There is no column '{0}'.{1}", heads[i], OneOf(names)));
		else if (std::find(heads.begin(), heads.begin() + static_cast<long>(i), heads[i]) != heads.begin() + static_cast<long>(i))
			faults.Add(rows.file, lines[0].number, Format("The column '{0}' stands twice.", heads[i]));
	}

	const size_t count = lines.size() - 1;
	rows.memory.resize((count * sheet.rowSize + sizeof(std::max_align_t) - 1) / sizeof(std::max_align_t));
	auto* row = reinterpret_cast<std::byte*>(rows.memory.data());
	std::map<std::string, int> keys;
	for (size_t i = 1; i < lines.size(); ++i, row += sheet.rowSize)
	{
		const CsvLine& line = lines[i];
		rows.lines.push_back(line.number);
		if (line.cells.size() != heads.size())
			faults.Add(rows.file, line.number, Format("{0} cells stand under {1} columns.", line.cells.size(), heads.size()));
		for (size_t column = 0; column < cells.size(); ++column)
		{
			const std::string fault =
			    readers[column].Read(cells[column] < line.cells.size() ? line.cells[cells[column]] : std::string(), row);
			if (!fault.empty())
				faults.Add(rows.file, line.number, Format("{0}: {1}", names[column], fault));
		}
		const std::string key = cells[0] < line.cells.size() ? line.cells[cells[0]] : std::string();
		const auto [first, isNew] = keys.emplace(key, line.number);
		if (!isNew && sheet.uniqueKeys)
			faults.Add(rows.file, line.number, Format("{0}: '{1}' stands in line {2} already.", names[0], key, first->second));
	}
	rows.list = { rows.memory.data(), nullptr, static_cast<uint32_t>(count), 0 };
}

std::vector<std::byte> CsvTable::Pack() const
{
	std::vector<RowList> lists;
	for (const SheetRows& rows : _sheets)
		lists.push_back(rows.list);
	return PackedTable::Pack(*_info, lists);
}

// References ----------------------------------------------------------------------------------------------------------

class ReferenceCheck
{
public:
	ReferenceCheck(std::span<const CsvTable* const> tables, TableFaults& faults) : _tables(tables), _faults(faults) {}

	void Run()
	{
		for (const CsvTable* table : _tables)
			for (size_t i = 0; i < table->_sheets.size(); ++i)
				for (const ColumnInfo& column : table->_info->sheets[i].columns)
					Check(table->_info->sheets[i], table->_sheets[i], column);
	}

private:
	using Words = std::unordered_set<std::string>;

	void Check(const SheetInfo& sheet, const CsvTable::SheetRows& rows, const ColumnInfo& column)
	{
		const Words* known = nullptr;
		if (column.meaning == eCellMeaning::TextKey)
			known = WordsOf("String.ID");
		else if (column.meaning == eCellMeaning::RowKey)
			known = WordsOf(column.target);
		const auto partner = std::ranges::find(sheet.columns, column.pairs, &ColumnInfo::name);
		for (uint32_t row = 0; row < rows.list.count; ++row)
		{
			const std::string cell = CellText(sheet, rows, row, column);
			const std::vector<std::string_view> words = cell.empty() ? std::vector<std::string_view>() : Split(cell, '/');
			if (partner != sheet.columns.end())
			{
				const std::string other = CellText(sheet, rows, row, *partner);
				const size_t count = other.empty() ? 0 : Split(other, '/').size();
				if (count != words.size())
					Fault(rows, row, column, Format("{0} values, but {1} in {2}.", words.size(), count, partner->name));
			}
			if (!known)
				continue;
			if (column.meaning == eCellMeaning::TextKey && !cell.empty() && !known->contains(cell))
				Fault(rows, row, column, Format("There is no text '{0}' in StringTable.", cell));
			if (column.meaning == eCellMeaning::RowKey)
				for (const std::string_view word : words)
					if (const std::string key(Trim(word)); !IsNone(key) && !known->contains(key))
						Fault(rows, row, column, Format("There is no {0} '{1}'.", column.target, key));
		}
	}

	static bool IsNone(const std::string& key)
	{
		int64_t number = 0;
		return key.empty() || (TryParseLong(key, number) && number <= 0);
	}

	static std::string CellText(const SheetInfo& sheet, const CsvTable::SheetRows& rows, uint32_t row, const ColumnInfo& column)
	{
		const auto* cell = static_cast<const std::byte*>(rows.list.rows) + size_t(row) * sheet.rowSize + column.offset;
		switch (column.type)
		{
		case eCellType::Int:
			return std::to_string(*reinterpret_cast<const int32_t*>(cell));
		case eCellType::Short:
			return std::to_string(*reinterpret_cast<const int16_t*>(cell));
		case eCellType::Text:
			return reinterpret_cast<const TableText*>(cell)->Str();
		case eCellType::Float:
		case eCellType::Bool:
			break;
		}
		return {};
	}

	/// All values of a column, "Unit" being short for the key of that sheet; none when no table here has it. A sheet that
	/// two tables have means the one of the table that comes first.
	const Words* WordsOf(std::string_view target)
	{
		if (const auto found = _words.find(target); found != _words.end())
			return &found->second;
		const std::vector<std::string_view> path = Split(target, '.');
		for (const CsvTable* table : _tables)
			for (size_t i = 0; i < table->_sheets.size(); ++i)
			{
				const SheetInfo& sheet = table->_info->sheets[i];
				if (sheet.name != path[0])
					continue;
				const ColumnInfo& column =
				    path.size() > 1 ? *std::ranges::find(sheet.columns, path[1], &ColumnInfo::name) : sheet.columns[0];
				Words& words = _words[target];
				for (uint32_t row = 0; row < table->_sheets[i].list.count; ++row)
					words.insert(CellText(sheet, table->_sheets[i], row, column));
				return &words;
			}
		return nullptr;
	}

	void Fault(const CsvTable::SheetRows& rows, uint32_t row, const ColumnInfo& column, const std::string& text)
	{
		_faults.Add(rows.file, rows.lines[row], Format("{0}: {1}", column.name, text));
	}

	std::span<const CsvTable* const> _tables;
	TableFaults& _faults;
	std::map<std::string_view, Words> _words;
};

void CsvTable::CheckReferences(std::span<const CsvTable* const> tables, TableFaults& faults)
{
	ReferenceCheck(tables, faults).Run();
}
