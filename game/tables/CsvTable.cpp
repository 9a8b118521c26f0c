/*
 * Turns folders of CSV text into typed rows laid out by the schema, collecting faults as it goes
 * instead of stopping at the first. The constructor picks the files of each sheet and hands them
 * to ReadSheet, which splits them into cells, sizes the row memory once and lets one CellReader
 * for each column write the cells in place. Columns with missing or unreadable cells are marked,
 * and CheckRows passes over a sheet that has one. Rows and CellText give the values back as text,
 * while Pack hands the same rows to PackedTable for the binary form.
 */
#include "game/tables/CsvTable.h"

#include "engine/core/DateTime.h"
#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/core/Suggest.h"
#include "engine/core/Text.h"
#include "game/tables/CsvCells.h"
#include "schema/Enumerations.h"

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <limits>
#include <new>
#include <set>
#include <stdexcept>

std::string TableFault::ToText() const { return Format("{0}:{1}: {2}", file, line, text); }

void TableFaults::Add(const std::string& file, int line, const std::string& text) { _all.push_back({ file, line, text }); }

static constexpr std::string_view kCure = "Write one of: ";

/// All but the marks in underscores that only close a range.
static std::vector<std::string> MembersToWrite(const EnumIndex& members)
{
	std::vector<std::string> names;
	for (const EnumEntry& entry : members.Entries())
		if (!entry.name.starts_with('_'))
			names.emplace_back(entry.name);
	return names;
}

// Splitting -----------------------------------------------------------------------------------------------------------

struct CsvLine
{
	int number;
	std::vector<std::string> cells;
};

/// Goes on behind the cell. One in quotes may hold commas, line ends and doubled quotes; where they do not pair up, the
/// quote is left out and the cell ends as any other, so that the lines below are still read.
static std::string ReadCell(std::string_view text, size_t& at, bool& isClosed)
{
	// On return `at` stands on what ended the cell: a comma, a line end or the end of the text.
	// SplitCsv tells from it whether another cell follows.
	const bool isQuoted = text.substr(at).starts_with('"');
	if (isQuoted)
	{
		std::string cell;
		for (size_t i = at + 1; i < text.size(); ++i)
		{
			// Of a doubled quote one is kept, so "say ""hi""" gives say "hi". A single one closes
			// the cell only if a comma, a line end or the end of the text comes right behind it;
			// "5" wide therefore counts as not paired up.
			if (text[i] != '"')
				cell += text[i];
			else if (text.substr(i + 1).starts_with('"'))
				cell += text[i++];
			else if (text.find_first_of(",\r\n", i + 1) <= i + 1 || i + 1 == text.size())
			{
				at = i + 1;
				return cell;
			}
			else
				break;
		}
		// What was gathered so far is dropped, and the cell is read again from its start, as `at`
		// has not moved yet.
		isClosed = false;
	}
	const size_t start = at + isQuoted;
	at = std::min(text.find_first_of(",\n", start), text.size());
	const std::string_view cell = text.substr(start, at - start);
	// Only a comma or line feed ends such a cell, so the carriage return of a Windows line end is
	// still attached and is cut off here.
	return std::string(cell.substr(0, cell.size() - cell.ends_with('\r')));
}

/// Lines without any cell are left out.
static std::vector<CsvLine> SplitCsv(std::string_view text, const std::string& file, TableFaults& faults)
{
	if (text.starts_with("\xEF\xBB\xBF")) // spreadsheets put this mark in front
		text.remove_prefix(3);
	std::vector<CsvLine> lines;
	int number = 1;
	for (size_t at = 0; at < text.size(); ++at)
	{
		const size_t start = at;
		CsvLine line{ number, {} };
		bool isClosed = true;
		line.cells.push_back(ReadCell(text, at, isClosed));
		while (text.substr(at).starts_with(','))
			line.cells.push_back(ReadCell(text, ++at, isClosed));
		at = std::min(text.find('\n', at), text.size());
		number += 1 + static_cast<int>(std::ranges::count(text.substr(start, at - start), '\n'));
		if (!isClosed)
			faults.Add(file, line.number, "A quotation mark opens a cell here that nothing closes.");
		if (line.cells.size() > 1 || !line.cells[0].empty())
			lines.push_back(std::move(line));
	}
	return lines;
}

// Cells ---------------------------------------------------------------------------------------------------------------

/// Writes one cell into its row, and says what is wrong with it.
class CellReader
{
public:
	// Keeps a reference to the column, so the schema has to outlive the reader. The enumerations
	// stay in the order of the target: names are looked up in the first, and for Calls the others
	// hold the values.
	explicit CellReader(const ColumnInfo& column) : _column(column)
	{
		if (column.meaning == eCellMeaning::Member || column.meaning == eCellMeaning::MemberName ||
			column.meaning == eCellMeaning::Calls)
			for (const std::string_view name : Split(column.target, ' '))
				_enumerations.push_back(FindEnumeration(name));
	}

	void Read(const std::string& cell, std::byte* row, std::vector<std::string>& faults) const
	{
		// ReadSheet hands over zeroed memory, in which each value is built in place. ReadWhole
		// writes nothing after a fault, so such a cell stays 0.
		std::byte* place = row + _column.offset;
		switch (_column.type)
		{
		case eCellType::Int:
			return ReadWhole<int32_t>(cell, place, faults);
		case eCellType::Short:
			return ReadWhole<int16_t>(cell, place, faults);
		case eCellType::Float:
		{
			float value = 0;
			if (!cell.empty() && !TryParseFloat(cell, value))
				faults.push_back(Format("'{0}' is no number.", cell));
			new (place) float(value);
			return;
		}
		case eCellType::Bool:
		{
			const bool yes = cell == "1" || EqualsIgnoreCase(cell, "true");
			if (!yes && !cell.empty() && cell != "0" && !EqualsIgnoreCase(cell, "false"))
				faults.push_back(Format("'{0}' is neither yes nor no. Write one of: 0, 1, true, false.", cell));
			new (place) bool(yes);
			return;
		}
		case eCellType::Text:
			// A wrong text is kept: the list that belongs to it can still be counted.
			new (place) TableText(ReadText(cell, faults));
			return;
		}
	}

private:
	std::string NoMember(std::string_view word) const
	{
		return Format("'{0}' is no member of {1}. {2}", word, Split(_column.target, ' ')[0],
			Suggest(word, MembersToWrite(*_enumerations[0]), kCure));
	}

	template <class T>
	void ReadWhole(std::string_view cell, std::byte* place, std::vector<std::string>& faults) const
	{
		// An empty cell passes as 0 without a look at the enumeration, even if no member has that
		// value. The number is read in 64 bits so that the range can be checked before the cast
		// would cut it: 40000 exceeds the 32767 of a Short.
		int64_t value = 0;
		if (std::string fault = cell.empty() ? std::string() : ReadNumber(cell, value); !fault.empty())
			faults.push_back(std::move(fault));
		else if (value < std::numeric_limits<T>::min() || value > std::numeric_limits<T>::max())
			faults.push_back(Format("'{0}' is too large for this column.", cell));
		else
			new (place) T(static_cast<T>(value));
	}

	/// A whole number, or the name of a member where the column holds one. Gives the fault, or nothing.
	std::string ReadNumber(std::string_view word, int64_t& value) const
	{
		const bool isMember = _column.meaning == eCellMeaning::Member;
		// A word is tried as a number first and as a name second. In a column of members the
		// number has to belong to one of them, so a mistyped value is reported and not stored.
		if (TryParseLong(word, value))
			return isMember && !_enumerations[0]->FindValue(value) ? NoMember(word) : std::string();
		if (!isMember)
			return Format("'{0}' is no whole number.", word);
		const EnumEntry* member = _enumerations[0]->FindName(word);
		if (!member)
			return NoMember(word);
		value = member->value;
		return {};
	}

	std::string ReadText(const std::string& cell, std::vector<std::string>& faults) const
	{
		// Built anew, since ReadWord may replace a word by its number: in a list of members where
		// Ally is 2 and 5 is also a member's value, "Ally / 5" becomes "2/5".
		std::string text;
		const auto read = [&](std::string word) {
			if (std::string fault = word.empty() ? std::string() : ReadWord(word); !fault.empty())
				faults.push_back(std::move(fault));
			text += word;
		};
		if (!_column.list)
			read(cell);
		else
			for (const std::string_view word : Split(cell, '/'))
			{
				// The words are views into the cell, so the one that starts where the cell starts
				// is the first and gets no slash before it.
				text += word.data() == cell.data() ? "" : "/";
				read(std::string(Trim(word)));
			}
		return text;
	}

	/// Lists of values hold numbers, so the name of a member becomes its number.
	std::string ReadWord(std::string& word) const
	{
		switch (_column.meaning)
		{
		case eCellMeaning::TextKey:
		case eCellMeaning::RowKey: // looked for when all sheets are there
			return {};
		case eCellMeaning::Plain:
		{
			float number = 0;
			return !_column.list || TryParseFloat(word, number) ? std::string() : Format("'{0}' is no number.", word);
		}
		case eCellMeaning::Member:
		{
			int64_t value = 0;
			std::string fault = ReadNumber(word, value);
			if (fault.empty())
				word = std::to_string(value);
			return fault;
		}
		case eCellMeaning::MemberName:
		{
			// The target names the enumeration first, then literal words that are allowed besides
			// its members. Unlike with Member, the cell keeps the name.
			const std::vector<std::string_view> others = Split(_column.target, ' ');
			const bool isOther = std::find(others.begin() + 1, others.end(), word) != others.end();
			return isOther || _enumerations[0]->FindName(word) ? std::string() : NoMember(word);
		}
		case eCellMeaning::Time:
		{
			DateTime time;
			const bool isTime = word == "0" || DateTime::TryParseExact(word, _column.target, time);
			return isTime ? std::string()
						  : Format("'{0}' is no time. Write it as {1}, such as {2}.", word, _column.target,
								DateTime(2027, 4, 30).ToText(_column.target));
		}
		case eCellMeaning::Words:
			return CheckWord(word);
		case eCellMeaning::Calls:
			return CheckCalls(word);
		}
		return {};
	}

	std::string CheckWord(std::string_view word) const
	{
		// An allowed word that ends in a colon wants a number behind it: with the target "None
		// Rate:" both None and Rate:0.5 pass, but Rate alone does not.
		const std::vector<std::string_view> allowed = Split(_column.target, ' ');
		const bool isAllowed = std::ranges::any_of(allowed, [&](std::string_view each) {
			float number = 0;
			return each.ends_with(':') ? word.starts_with(each) && TryParseFloat(word.substr(each.size()), number) : word == each;
		});
		return isAllowed
			? std::string()
			: Format("'{0}' does not belong here. {1}", word, Suggest(word, { allowed.begin(), allowed.end() }, kCure));
	}

	/// "eBOCond_HasBuff/Stun&&eBOCond_LessHP/50": each a name, and perhaps values behind it.
	std::string CheckCalls(std::string_view text) const
	{
		// Each turn takes one call. In the example above the first ends at 20, so the second
		// starts at 22; behind the last call `end + 2` lies past the text and ends the loop. The
		// check returns at the first fault, so a text reports one at most.
		for (size_t start = 0; start < text.size();)
		{
			const size_t end = std::min(text.find("&&", start), text.size());
			const std::vector<std::string_view> words = Split(text.substr(start, end - start), '/');
			if (!_enumerations[0]->FindName(words[0]))
				return NoMember(words[0]);
			for (const std::string_view value : std::span(words).subspan(1))
				if (!IsValue(value))
					return Format("'{0}' is neither a number nor a name that {1} takes. {2}", value, words[0],
						Suggest(value, NamesOfValues(), kCure));
			start = end + 2;
		}
		return {};
	}
	bool IsValue(std::string_view word) const
	{
		// Values are not matched to the name before them: a member of any value enumeration is
		// accepted behind any name.
		int64_t number = 0;
		return TryParseLong(word, number) || EqualsIgnoreCase(word, "all") ||
			std::any_of(
				_enumerations.begin() + 1, _enumerations.end(), [&](const EnumIndex* each) { return each->FindName(word); });
	}
	std::vector<std::string> NamesOfValues() const
	{
		// Offers the words that IsValue accepts, so the two have to change together.
		std::vector<std::string> names{ "all" };
		for (const EnumIndex* each : std::span(_enumerations).subspan(1))
			std::ranges::move(MembersToWrite(*each), std::back_inserter(names));
		return names;
	}

	const ColumnInfo& _column;
	std::vector<const EnumIndex*> _enumerations;
};

// Sheets --------------------------------------------------------------------------------------------------------------

static std::vector<std::string> CsvFilesIn(const std::filesystem::path& folder)
{
	// With an error code, a folder that does not exist gives no files instead of an exception.
	std::error_code missing;
	std::vector<std::string> files;
	for (const auto& entry : std::filesystem::directory_iterator(folder, missing))
		if (entry.path().extension() == ".csv")
			files.push_back(entry.path().string());
	// The order of a directory listing is not specified; sorting keeps the order of the rows the
	// same from run to run.
	std::ranges::sort(files);
	return files;
}

// One entry of _sheets is made for each sheet of the schema, in the same order, because the other
// methods match the two by index. `info` is kept as a pointer and has to outlive the table.
CsvTable::CsvTable(const TableInfo& info, const std::string& folder, TableFaults& faults)
	: _info(&info), _sheets(info.sheets.size())
{
	const std::filesystem::path tableFolder = std::filesystem::path(folder) / info.name;
	const std::vector<std::string> files = CsvFilesIn(tableFolder);
	if (info.sheets.size() == 1)
	{
		ReadSheet(info.sheets[0], files, _sheets[0], faults);
		return;
	}
	std::vector<std::string> names;
	for (size_t i = 0; i < info.sheets.size(); ++i)
	{
		names.emplace_back(info.sheets[i].name);
		const std::string file = (tableFolder / names.back()).string() + ".csv";
		ReadSheet(info.sheets[i], { &file, 1 }, _sheets[i], faults);
	}
	// A file whose name fits no sheet is reported, as its rows would otherwise be left out without
	// a word.
	for (const std::string& file : files)
		if (const std::string name = std::filesystem::path(file).stem().string(); std::ranges::find(names, name) == names.end())
			faults.Add(file, 1, Format("{0} has no such sheet. {1}", info.name, Suggest(name, names, kCure)));
}

/// For each column of the sheet its cell in a line; for one that is missing, the number of cells.
static std::vector<size_t> FindColumns(const SheetInfo& sheet, const CsvLine& first, const std::string& file, TableFaults& faults)
{
	const std::vector<std::string>& heads = first.cells;
	std::vector<std::string> names;
	std::vector<size_t> cells;
	for (const ColumnInfo& column : sheet.columns)
	{
		names.emplace_back(column.name);
		// A missing column gets the position past the last heading, which ReadSheet recognises by
		// comparing it with the width. For the columns ID and Name under the heading "Name,ID" the
		// result is 1, 0.
		cells.push_back(static_cast<size_t>(std::ranges::find(heads, column.name) - heads.begin()));
		if (cells.back() == heads.size())
			faults.Add(file, first.number, Format("The column '{0}' is missing.", column.name));
	}
	// The search above stops at the first of two equal headings, so that one supplies the cells
	// and only the later one is reported.
	for (auto head = heads.begin(); head != heads.end(); ++head)
	{
		if (std::ranges::find(names, *head) == names.end())
			faults.Add(file, first.number, Format("There is no column '{0}'. {1}", *head, Suggest(*head, names, kCure)));
		else if (std::find(heads.begin(), head, *head) != head)
			faults.Add(file, first.number, Format("The column '{0}' stands twice.", *head));
	}
	return cells;
}

using SheetPart = std::pair<std::string, std::vector<CsvLine>>; // a file with its lines

/// What a row may be called instead, if a number that is taken was to be its key.
static std::string NextFreeNumber(const std::string& key, std::string_view column, std::span<const SheetPart> parts)
{
	int64_t number = 0;
	if (!TryParseLong(key, number))
		return {};
	// Numbers from all files of the sheet count, and the column is sought in each heading anew,
	// since its position may differ. With 7, 8 and 10 taken, a second 7 is told that 9 is free.
	std::set<int64_t> taken;
	for (const auto& [file, lines] : parts)
	{
		const auto place = static_cast<size_t>(std::ranges::find(lines[0].cells, column) - lines[0].cells.begin());
		for (const CsvLine& line : lines)
			if (int64_t other = 0; place < line.cells.size() && TryParseLong(line.cells[place], other))
				taken.insert(other);
	}
	while (taken.contains(number))
		++number;
	return Format(" The next free number is {0}.", number);
}

void CsvTable::ReadSheet(const SheetInfo& sheet, std::span<const std::string> files, SheetRows& rows, TableFaults& faults)
{
	// All files are split first: the rows' memory must not move once texts are in it.
	std::vector<SheetPart> parts;
	// Counts the rows without the heading of each file. Files without lines are left out, so
	// lines[0] exists in every part below. The cells are strings of their own and do not need the
	// mapped file after its turn.
	size_t count = 0;
	for (const std::string& path : files)
		if (const std::optional<MappedFile> file = MappedFile::Open(path))
			if (std::vector<CsvLine> lines = SplitCsv(file->View(), path, faults); !lines.empty())
			{
				count += lines.size() - 1;
				parts.emplace_back(path, std::move(lines));
			}
	rows.isMissing.resize(sheet.columns.size());
	rows.isUncertain.resize(sheet.columns.size());
	// Rounds up to whole units, whose type also gives the memory its alignment. With units of 16
	// bytes, three rows of 20 bytes take (60 + 15) / 16 = 4 units.
	rows.memory.resize((count * sheet.rowSize + sizeof(std::max_align_t) - 1) / sizeof(std::max_align_t));
	// There are no key slots yet: IndexKeys builds them when the table is packed.
	rows.list = { rows.memory.data(), nullptr, static_cast<uint32_t>(count), 0 };

	const std::vector<CellReader> readers(sheet.columns.begin(), sheet.columns.end());
	auto* row = reinterpret_cast<std::byte*>(rows.memory.data());
	// Shared by all files of the sheet, so a key repeated in another file is found too. Keys are
	// compared as they are written in the cell.
	std::map<std::string, RowPlace> keys;
	for (const auto& [file, lines] : parts)
	{
		const size_t width = lines[0].cells.size();
		const std::vector<size_t> cells = FindColumns(sheet, lines[0], file, faults);
		for (size_t column = 0; column < cells.size(); ++column)
			if (cells[column] == width)
				rows.isMissing[column] = rows.isUncertain[column] = true;
		for (const CsvLine& line : std::span(lines).subspan(1))
		{
			// One place is added for each row in memory order, so places[i] belongs to row i.
			// CheckRows and Rows rely on this.
			rows.places.push_back({ file, line.number });
			// The row is read all the same: it was counted into the memory, and cells past its end
			// are taken as empty.
			if (line.cells.size() != width)
				faults.Add(file, line.number, Format("{0} cells stand under {1} columns.", line.cells.size(), width));
			const auto cell = [&](size_t column) {
				return cells[column] < line.cells.size() ? line.cells[cells[column]] : std::string();
			};
			for (size_t column = 0; column < cells.size(); ++column)
			{
				std::vector<std::string> found;
				readers[column].Read(cell(column), row, found);
				for (const std::string& fault : found)
					faults.Add(file, line.number, Format("{0}: {1}", sheet.columns[column].name, fault));
				if (!found.empty())
					rows.isUncertain[column] = true;
			}
			// emplace leaves an existing entry alone, so the fault points to the first line with
			// this key. Its file is named only when it is a different one.
			if (const auto [first, isNew] = keys.emplace(cell(0), rows.places.back()); !isNew && sheet.uniqueKeys)
			{
				const RowPlace& other = first->second;
				const std::string of = other.file == file ? "" : " of " + std::filesystem::path(other.file).filename().string();
				faults.Add(file, line.number,
					Format("{0}: '{1}' stands in line {2}{3} already.{4}", sheet.columns[0].name, cell(0), other.line, of,
						NextFreeNumber(cell(0), sheet.columns[0].name, parts)));
			}
			row += sheet.rowSize;
		}
	}
}

void CsvTable::CheckRows(
	std::string_view sheet, TableFaults& faults, const std::function<std::vector<std::string>(const void* row)>& check) const
{
	const auto info = std::ranges::find(_info->sheets, sheet, &SheetInfo::name);
	// An unknown name gives the index past the last sheet, so at() throws before `info` is
	// followed below.
	const SheetRows& rows = _sheets.at(static_cast<size_t>(info - _info->sheets.begin()));
	// A cell that could not be read has been reported already.
	if (std::ranges::count(rows.isUncertain, true) + std::ranges::count(rows.isMissing, true) > 0)
		return;
	for (size_t row = 0; row < rows.list.count; ++row)
		for (const std::string& fault : check(static_cast<const std::byte*>(rows.list.rows) + row * info->rowSize))
			faults.Add(rows.places[row].file, rows.places[row].line, fault);
}

std::vector<std::byte> CsvTable::Pack() const
{
	std::vector<RowList> lists;
	for (const SheetRows& rows : _sheets)
		lists.push_back(rows.list);
	return PackedTable::Pack(*_info, lists);
}

std::string CellText(const std::byte* row, const ColumnInfo& column)
{
	const std::byte* cell = row + column.offset;
	switch (column.type)
	{
	case eCellType::Int:
		return std::to_string(*reinterpret_cast<const int32_t*>(cell));
	case eCellType::Short:
		return std::to_string(*reinterpret_cast<const int16_t*>(cell));
	case eCellType::Text:
		return reinterpret_cast<const TableText*>(cell)->Str();
	case eCellType::Float:
	{
		// The float is widened first, so the digits are those of a double: 0.1 comes out as
		// 0.10000000149011612. The shortest form of a double takes at most 24 characters and fits.
		char digits[32];
		return { digits, std::to_chars(digits, std::end(digits), double(*reinterpret_cast<const float*>(cell))).ptr };
	}
	case eCellType::Bool:
		return *reinterpret_cast<const bool*>(cell) ? "1" : "0";
	}
	return {};
}

std::string CsvRow::Text(std::string_view column) const
{
	const auto found = std::ranges::find(_sheet->columns, column, &ColumnInfo::name);
	if (found == _sheet->columns.end())
		throw std::logic_error(Format("{0} has no column '{1}'.", _sheet->name, column));
	return CellText(_cells, *found);
}

std::vector<CsvRow> CsvTable::Rows(std::string_view sheet) const
{
	const auto found = std::ranges::find(_info->sheets, sheet, &SheetInfo::name);
	const SheetRows& rows = _sheets.at(static_cast<size_t>(found - _info->sheets.begin()));
	std::vector<CsvRow> all;
	// all.size() is the index of the row about to be added. `place` has to be a reference, because
	// CsvRow keeps a pointer to its file name.
	for (const RowPlace& place : rows.places)
		all.emplace_back(
			*found, static_cast<const std::byte*>(rows.list.rows) + all.size() * found->rowSize, place.file, place.line);
	return all;
}
