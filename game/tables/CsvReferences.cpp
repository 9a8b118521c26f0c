// What cells say of other rows: those that they name exist, and no two rows claim to be the same.
#include "game/tables/CsvCells.h"
#include "game/tables/CsvTable.h"
#include "game/tables/TableRules.h"

#include "engine/core/Format.h"
#include "engine/core/Suggest.h"
#include "engine/core/Text.h"
#include "schema/Enumerations.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

// Goes through the sheets of all tables twice over: each column for itself, then the rules that
// tie columns together. Both passes compare cells as text and take the values of other sheets from
// WordsOf, which keeps each set for the next question. Tables and faults are borrowed and must
// outlive the check.
class ReferenceCheck
{
public:
	ReferenceCheck(std::span<const CsvTable* const> tables, TableFaults& faults) : _tables(tables), _faults(faults) {}

	void Run()
	{
		for (const CsvTable* table : _tables)
			for (size_t i = 0; i < table->_sheets.size(); ++i)
			{
				// The description and the rows of a sheet share one index, so both lists must have
				// the same order.
				const SheetInfo& sheet = table->_info->sheets[i];
				for (const ColumnInfo& column : sheet.columns)
					Check(sheet, table->_sheets[i], column);
				for (const SheetRules& rules : AllSheetRules())
					if (rules.table == table->_info->name && rules.sheet == sheet.name)
						CheckRules(rules, sheet, table->_sheets[i]);
			}
	}

private:
	using Words = std::unordered_set<std::string>; // all values of one column

	void Check(const SheetInfo& sheet, const CsvTable::SheetRows& rows, const ColumnInfo& column)
	{
		// Stays null for columns that refer to nothing and for targets that WordsOf can't answer
		// for. The number of values is still compared with the partner column then.
		const Words* known = nullptr;
		if (column.meaning == eCellMeaning::TextKey)
			known = WordsOf("String.ID");
		else if (column.meaning == eCellMeaning::RowKey)
			known = WordsOf(column.target);
		const auto isMissing = [&](const ColumnInfo& each) {
			// The position comes from the address, so `each` must be an element of sheet.columns
			// and not a copy.
			return rows.isMissing[static_cast<size_t>(&each - sheet.columns.data())];
		};
		const auto partner = std::ranges::find(sheet.columns, column.pairs, &ColumnInfo::name);
		for (uint32_t row = 0; row < rows.list.count; ++row)
		{
			const std::string cell = TextOf(sheet, rows, row, column);
			const std::vector<std::string_view> words = WordsIn(cell);
			if (partner != sheet.columns.end() && !isMissing(column) && !isMissing(*partner))
			{
				// "1/2/3" beside "5/6" is reported as 3 values against 2. Two empty cells agree,
				// as both count as no words.
				const size_t count = WordsIn(TextOf(sheet, rows, row, *partner)).size();
				if (count != words.size())
					Fault(rows, row, column, Format("{0} values, but {1} in {2}.", words.size(), count, partner->name));
			}
			if (!known)
				continue;
			// A text key is looked up as the whole cell, while row keys are split at "/" and
			// trimmed.
			if (column.meaning == eCellMeaning::TextKey && !cell.empty() && !known->contains(cell))
				Fault(rows, row, column,
					Format("There is no text '{0}' in StringTable. {1}", cell,
						Suggest(cell, { known->begin(), known->end() }, "There are: ")));
			if (column.meaning == eCellMeaning::RowKey)
				for (const std::string_view word : words)
					if (const std::string key(Trim(word)); !IsNone(key) && !known->contains(key))
						Fault(rows, row, column, NoRow(column.target, key, *known));
		}
	}

	static std::string NoRow(std::string_view target, const std::string& key, const Words& known)
	{
		return Format("There is no {0} '{1}'. {2}", target, key, Suggest(key, { known.begin(), known.end() }, "There are: "));
	}

	static std::vector<std::string_view> WordsIn(std::string_view cell)
	{
		return cell.empty() ? std::vector<std::string_view>() : Split(cell, '/');
	}

	static bool IsNone(const std::string& key)
	{
		// Empty, 0 and negative keys refer to nothing, so of "7/0/12" only 7 and 12 are looked up.
		// A key that is no number counts as a real one.
		int64_t number = 0;
		return key.empty() || (TryParseLong(key, number) && number <= 0);
	}

	// Cells whose meaning depends on the cell beside them

	void CheckRules(const SheetRules& rules, const SheetInfo& sheet, const CsvTable::SheetRows& rows)
	{
		// Rules may only name columns that this sheet has, as the result is used without a test
		// for a miss.
		const auto find = [&](std::string_view name) -> const ColumnInfo& {
			return *std::ranges::find(sheet.columns, name, &ColumnInfo::name);
		};
		const auto isReadable = [&](const ColumnInfo& column) {
			return !rows.isUncertain[static_cast<size_t>(&column - sheet.columns.data())];
		};
		for (const DependentColumn& dependent : rules.columns)
		{
			const ColumnInfo& column = find(dependent.name);
			const ColumnInfo& kindColumn = find(dependent.kindColumn);
			// Both columns must have been read in full, or a cell would be judged by a kind that
			// isn't what the sheet says.
			if (isReadable(column) && isReadable(kindColumn))
				for (uint32_t row = 0; row < rows.list.count; ++row)
					CheckDependent(dependent, sheet, rows, row, column, kindColumn);
		}
		for (const std::string_view names : rules.once)
		{
			std::vector<const ColumnInfo*> columns;
			// The order of the names matters: CheckOnce counts the last column up to find a free
			// number and only compares the others.
			for (const std::string_view name : Split(names, ' '))
				columns.push_back(&find(name));
			if (std::ranges::all_of(columns, [&](const ColumnInfo* column) { return isReadable(*column); }))
				CheckOnce(sheet, rows, columns);
		}
		if (rules.together && isReadable(sheet.columns[0]))
			CheckTogether(sheet, rows);
	}

	void CheckDependent(const DependentColumn& dependent, const SheetInfo& sheet, const CsvTable::SheetRows& rows, uint32_t row,
		const ColumnInfo& column, const ColumnInfo& kindColumn)
	{
		const std::string cell = TextOf(sheet, rows, row, column);
		const std::string kindCell = TextOf(sheet, rows, row, kindColumn);
		// The words are views into the two strings above, which therefore have to stay alive
		// through the loop.
		const std::vector<std::string_view> words = WordsIn(cell), kinds = WordsIn(kindCell);
		for (size_t i = 0; i < words.size() && !kinds.empty(); ++i)
		{
			// One kind may stand for a whole list; of two lists that differ in length another check tells.
			const std::string_view kindWord = Trim(kinds.size() == 1 ? kinds[0] : i < kinds.size() ? kinds[i] : "0");
			// An unknown kind is a fault of the kind column, all else one of the dependent column.
			// A kind with members is checked against an enumeration, otherwise against the rows of
			// its sheet. Nothing is reported if it names no sheet, if it allows 0 and the key is
			// none, or if the sheet's values aren't known.
			const CellKind* kind = FindKind(dependent.kinds, kindWord);
			const std::string key(Trim(words[i]));
			if (!kind)
				Fault(rows, row, kindColumn, NoKind(kindWord, dependent.kinds));
			else if (!kind->members.empty())
				CheckMember(*kind, key, rows, row, column);
			else if (const Words* known = kind->row.empty() || (kind->mayBe0 && IsNone(key)) ? nullptr : WordsOf(kind->row);
					 known && !known->contains(key))
				Fault(rows, row, column, NoRow(kind->row, key, *known) + OtherKind(dependent, *kind, key));
		}
	}

	static const CellKind* FindKind(std::span<const CellKind> kinds, std::string_view word)
	{
		int64_t value = 0;
		const bool isNumber = TryParseLong(word, value);
		// Kinds without names work as a flag, where too large or too small a number means the
		// nearest kind: with two of them, 5 counts as 1 and -3 as 0.
		if (kinds[0].name.empty())
			value = std::clamp<int64_t>(value, 0, std::ssize(kinds) - 1);
		const auto kind =
			std::ranges::find_if(kinds, [&](const CellKind& each) { return isNumber ? each.value == value : each.name == word; });
		return kind == kinds.end() ? nullptr : &*kind;
	}

	static std::string NoKind(std::string_view word, std::span<const CellKind> kinds)
	{
		std::vector<std::string> known;
		for (const CellKind& kind : kinds)
			known.push_back(Format("{0} ({1})", kind.value, kind.name));
		return Format("'{0}' is no kind. {1}", word, Suggest(word, known, "There are: "));
	}

	void CheckMember(
		const CellKind& kind, const std::string& key, const CsvTable::SheetRows& rows, uint32_t row, const ColumnInfo& column)
	{
		const EnumIndex& members = *FindEnumeration(kind.members);
		int64_t value = 0;
		// The parse has to come first, since it fills `value` for the other two tests. A key that
		// is no number passes without a fault.
		if (!TryParseLong(key, value) || members.FindValue(value) || (kind.mayBe0 && value <= 0))
			return;
		std::vector<std::string> known;
		for (const EnumEntry& member : members.Entries())
			if (!member.name.starts_with('_'))
				known.push_back(Format("{0} ({1})", member.value, member.name));
		Fault(rows, row, column, Format("{0} has no '{1}'. {2}", kind.members, key, Suggest(key, known, "There are: ")));
	}

	/// Where one flag decides between two sheets, the flag is forgotten more often than the number is wrong.
	std::string OtherKind(const DependentColumn& dependent, const CellKind& wrong, const std::string& key)
	{
		// The wrong kind can't suggest itself, as its own sheet has just turned out to lack the
		// key. The first other kind whose sheet has it wins.
		if (wrong.name.empty())
			for (const CellKind& kind : dependent.kinds)
				if (const Words* known = WordsOf(kind.row); known && known->contains(key))
					return Format(
						" There is a {0} '{1}': for that, write {2} into {3}.", kind.row, key, kind.value, dependent.kindColumn);
		return {};
	}

	// Rows that must differ, and rows that belong together

	void CheckOnce(const SheetInfo& sheet, const CsvTable::SheetRows& rows, std::span<const ColumnInfo* const> columns)
	{
		std::unordered_map<std::string, uint32_t> seen;
		// Joins the leading columns with "/" and adds `added` to the last one: a row with 3 and 2
		// gives "3/2", and "3/3" for an `added` of 1.
		const auto keyOf = [&](uint32_t row, int64_t added) {
			std::string key;
			for (const ColumnInfo* column : columns.first(columns.size() - 1))
				key += TextOf(sheet, rows, row, *column) + "/";
			int64_t last = 0;
			TryParseLong(TextOf(sheet, rows, row, *columns.back()), last);
			return key + std::to_string(last + added);
		};
		// Handled only after all rows are in `seen`, so that no number used further down is
		// offered as free. For 3/1, 3/1, 3/2 the second row is told 3, not 2. emplace keeps the
		// first row of a key, which is the one that the message points to.
		std::vector<uint32_t> doubles;
		for (uint32_t row = 0; row < rows.list.count; ++row)
			if (!seen.emplace(keyOf(row, 0), row).second)
				doubles.push_back(row);
		for (const uint32_t row : doubles)
		{
			int64_t added = 1;
			while (seen.contains(keyOf(row, added)))
				++added;
			std::string names;
			for (const ColumnInfo* column : columns)
				names += (names.empty() ? "" : column == columns.back() ? " and " : ", ") + std::string(column->name);
			const std::string free = keyOf(row, added);
			// With a single column there is no "/", and rfind gives npos; adding 1 wraps to 0, so
			// the whole key is taken.
			Fault(rows, row, *columns.back(),
				Format("Line {0} has the same {1}. The next free {2} is {3}.", rows.places[seen.at(keyOf(row, 0))].line, names,
					columns.back()->name, free.substr(free.rfind('/') + 1)));
		}
	}

	void CheckTogether(const SheetInfo& sheet, const CsvTable::SheetRows& rows)
	{
		const ColumnInfo& column = sheet.columns[0];
		std::map<int64_t, uint32_t> last; // row of each group
		int64_t before = 0;
		std::vector<std::pair<uint32_t, int64_t>> apart;
		for (uint32_t row = 0; row < rows.list.count; ++row)
		{
			int64_t group = 0;
			TryParseLong(TextOf(sheet, rows, row, column), group);
			// Only the row where a group resumes is a fault. For groups 1, 1, 2, 1, 1 that is row
			// 3, paired with row 1; row 4 follows its own group and just moves `last` on. The pair
			// holds a copy of the row number, so that doesn't change it.
			if (row > 0 && group != before && last.contains(group))
				apart.emplace_back(row, last[group]);
			else
				last[group] = row;
			before = group;
		}
		for (const auto& [row, end] : apart)
		{
			const std::string group = TextOf(sheet, rows, row, column);
			int64_t free = std::stoll(group);
			// `last` has every group of the sheet by now, so the number is free everywhere: with
			// groups 1, 2 and 4, a stray row of group 1 is offered 3.
			while (last.contains(free))
				++free;
			Fault(rows, row, column,
				Format("Group {0} ends in line {1}, so it would get this row as well. Move the row there, or take the next free "
					   "number, {2}.",
					group, rows.places[end].line, free));
		}
	}

	static std::string TextOf(const SheetInfo& sheet, const CsvTable::SheetRows& rows, uint32_t row, const ColumnInfo& column)
	{
		// The row is widened before the multiplication, so the offset doesn't wrap at 32 bits.
		return CellText(static_cast<const std::byte*>(rows.list.rows) + size_t(row) * sheet.rowSize, column);
	}

	/// All values of a column, "Unit" being short for the key of that sheet; none when no table here has it, or when some
	/// could not be read: whoever names those would be blamed for nothing. A sheet that two tables have means the one of the
	/// table that comes first.
	const Words* WordsOf(std::string_view target)
	{
		// Only sets that were built are kept; a target that gave null is searched for again each
		// time.
		if (const auto found = _words.find(target); found != _words.end())
			return &found->second;
		const std::vector<std::string_view> path = Split(target, '.');
		for (const CsvTable* table : _tables)
			for (size_t i = 0; i < table->_sheets.size(); ++i)
			{
				const SheetInfo& sheet = table->_info->sheets[i];
				if (sheet.name != path[0])
					continue;
				// "Unit.Name" would mean the column Name, and "Unit" alone the first column, which
				// serves as the key.
				const auto column =
					path.size() > 1 ? std::ranges::find(sheet.columns, path[1], &ColumnInfo::name) : sheet.columns.begin();
				const CsvTable::SheetRows& rows = table->_sheets[i];
				// This ends the search; a later table with a sheet of the same name isn't tried
				// instead.
				if (rows.isUncertain[static_cast<size_t>(column - sheet.columns.begin())])
					return nullptr;
				// A sheet without rows gives an empty set, not null, so keys that refer to it are
				// reported as missing.
				Words& words = _words[target];
				for (uint32_t row = 0; row < rows.list.count; ++row)
					words.insert(TextOf(sheet, rows, row, *column));
				return &words;
			}
		return nullptr;
	}

	void Fault(const CsvTable::SheetRows& rows, uint32_t row, const ColumnInfo& column, const std::string& text)
	{
		_faults.Add(rows.places[row].file, rows.places[row].line, Format("{0}: {1}", column.name, text));
	}

	std::span<const CsvTable* const> _tables;
	TableFaults& _faults;
	// The keys are views, so the targets' characters must outlive this object. A map leaves its
	// elements in place when others are added, which callers need: CheckDependent still holds one
	// set while OtherKind may add more.
	std::map<std::string_view, Words> _words;
};

// The collected values last for this one call, so all tables must have their rows before it, and
// changed rows need a new call.
void CsvTable::CheckReferences(std::span<const CsvTable* const> tables, TableFaults& faults)
{
	ReferenceCheck(tables, faults).Run();
}
