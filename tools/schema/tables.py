"""Tables: schema/tables/Unit.schema becomes game/tables/UnitRows.h, and each table a class such as GameTable.

	table GameTable

	# One skill.
	sheet Skill unique           # 'unique' when no two rows may share a key; 'row SkillRow' names the struct otherwise
		ID       int               # the first column is the key
		Name     text key          # a text key
		Element  int eElement      # a member of an enumeration: the field has that type
		Timing   text name eWhen   # the name of a member
		Screen   text name eScreen or Default   # or one of some other words
		Weapon   int -> Weapon     # the key of a row; 0 or less: none
		Effects  text list -> Effect pairs Powers   # several values with "/" between, as many as the column Powers has
		Powers   text list         # without further words a list holds numbers
		Start    text time yyyyMMddHH
		Base     text list of atk def       # only these words; one that ends in ":" has a number behind it
		Does     text calls eDeed eBuff     # "Strengthen/AtkUp&&Wait/2": the name of a deed, then a number or the name of a buff
		Prize    int eReward
		PrizeID  int by Prize               # what it is depends on the column beside it: the members of eReward say it (see enums.py)
		CostID   int by Cost eReward        # likewise, where that column is a plain number
		Foe      int -> Unit or Boss by IsBoss   # a row of Boss where IsBoss is above 0

	# Where rows are looked up by other columns than the key, name them: FindStage(type, chapter), FindAllStage(type, chapter).
	sheet Stage unique by Type Chapter

	# No two rows may share all columns behind 'once'. Rows of one key stand 'together': apart, they would be two groups that
	# were given the same number by mistake.
	sheet Foe by StageID once StageID FoeID together

A table has a twin that reads binary table files when one of its headings gives their schema hash: 'table GameTable binary
0x012FCE10'; 'spare 6' after it drops so many texts at the end of each row. Where those files differ, a column ends in 'binary none'
(they lack it), 'binary float' (another type) or 'binary OtherName'.
"""

import copy
import hashlib

from source import check_unique, quoted, read_folder

TYPES = {  # word: C++ type, member of eCellType, initial value
	"int": ("int32_t", "Int", " = 0"),
	"short": ("int16_t", "Short", " = 0"),
	"float": ("float", "Float", " = 0"),
	"bool": ("bool", "Bool", " = false"),
	"text": ("TableText", "Text", ""),
}


class Table(list):
	"""Its sheets."""
	binary_hash = None
	spare_cells = 0


def load(root, enum_groups, faults):
	"""The sheets of each file, and those of each table."""
	enums = {enum.name: enum for group in enum_groups.values() for enum in group}
	enum_homes = {enum.name: name for name, group in enum_groups.items() for enum in group}
	groups = {}
	tables = {}
	for group, items in read_folder(root / "schema/tables", faults).items():
		table = None
		groups[group] = []
		for item in items:
			if item.kind == "table":
				table = tables.setdefault(item.name, Table())
				options = dict(zip(item.words[::2], item.words[1::2]))
				table.binary_hash = options.get("binary", table.binary_hash)
				table.spare_cells = options.get("spare", table.spare_cells)
			elif item.kind != "sheet":
				faults.unknown(item.place, "heading", item.kind, ["table", "sheet"])
			elif table is None:
				faults.add(item.place, "This sheet belongs to no table. Write 'table GameTable' above it.")
			else:
				table.append(item)
				groups[group].append(item)
				_read_sheet(item, faults)
	for name, sheets in tables.items():
		check_unique(sheets, f"In {name}, the sheet", faults)
	sheets = {sheet.name: sheet for sheets in reversed(list(tables.values())) for sheet in sheets}
	for sheet in (sheet for group in groups.values() for sheet in group):
		for column in sheet.members:
			_check_target(column, sheet, sheets, enum_homes, faults)
			_read_choices(column, sheet, enums, faults)
	for enum in enums.values():
		for member in enum.members:
			if member.refers[:1] == ["->"]:
				_check_row(member.refers[1], member.place, sheets, faults)
			elif member.refers and member.refers[1] not in enums:
				faults.add(member.place, f"There is no enumeration '{member.refers[1]}' in schema/enums.")
	return groups, tables


def _read_sheet(sheet, faults):
	words = list(sheet.words)
	sheet.together = words[-1:] == ["together"]
	if sheet.together:
		words.pop()
	named = {"by": [], "once": []}
	for start in reversed([place for place, word in enumerate(words) if word in named]):
		named[words[start]].insert(0, words[start + 1:])
		del words[start:]
	sheet.unique = "unique" in words
	sheet.row = words[words.index("row") + 1] if "row" in words else sheet.name + "Row"
	check_unique(sheet.members, f"The column of {sheet.name}", faults)
	if not sheet.members:
		faults.add(sheet.place, f"The sheet {sheet.name} has no columns.")
	for column in sheet.members:
		_read_column(column, faults)
	columns = {column.name: column for column in sheet.members}
	for name in (name for lists in named.values() for names in lists for name in names if name not in columns):
		faults.unknown(sheet.place, "column", name, columns)
	sheet.look_ups = [[columns[name] for name in names if name in columns] for names in named["by"]]
	sheet.once = named["once"]


def _read_column(column, faults):
	words = list(column.words)
	column.field, column.binary = column.name, ""
	if words[-2:-1] == ["binary"]:
		column.binary = words[-1]
		del words[-2:]
	column.type = words.pop(0) if words else ""
	if column.type not in TYPES:
		faults.unknown(column.place, "type", column.type, TYPES)
		column.type = "int"
	column.list = bool(words) and words[0] == "list"
	if column.list:
		words.pop(0)
	column.pairs = ""
	if "pairs" in words:
		column.pairs = words[-1]
		del words[words.index("pairs"):]
	column.by, column.one_of = [], []
	if "by" in words:
		column.by = words[words.index("by") + 1:]
		column.one_of = [word for word in words[:words.index("by")] if word not in ("->", "or")]
		words = []
	column.meaning, column.target = "Plain", ""
	if words == ["key"]:
		column.meaning = "TextKey"
	elif len(words) == 2 and words[0] == "->":
		column.meaning, column.target = "RowKey", words[1]
	elif len(words) > 1 and words[0] == "name" and words[2:3] in ([], ["or"]):
		column.meaning, column.target = "MemberName", " ".join(words[1:2] + words[3:])
	elif len(words) == 2 and words[0] == "time":
		column.meaning, column.target = "Time", words[1]
	elif len(words) > 1 and words[0] in ("of", "calls"):
		column.meaning, column.target = "Words" if words[0] == "of" else "Calls", " ".join(words[1:])
	elif len(words) == 1:
		column.meaning, column.target = "Member", words[0]
	elif words:
		faults.add(column.place, f"'{' '.join(words)}' says nothing. Write 'key', '-> Sheet', 'eName', 'name eName', 'time yyyyMMdd', 'of words' or 'calls eName'.")


def _check_target(column, sheet, sheets, enum_homes, faults):
	if column.meaning in ("Member", "MemberName", "Calls"):
		for name in column.target.split()[:None if column.meaning == "Calls" else 1]:
			if name not in enum_homes:
				faults.add(column.place, f"There is no enumeration '{name}' in schema/enums.")
	column.enum_home = enum_homes.get(column.target) if _is_enum(column) else None
	if column.meaning == "Member" and column.type not in ("int", "text"):
		faults.add(column.place, f"A column of {column.target} is an 'int', or a 'text list'.")
	for target in [column.target] if column.meaning == "RowKey" else column.one_of:
		_check_row(target, column.place, sheets, faults)
	if column.pairs and column.pairs not in [member.name for member in sheet.members]:
		faults.add(column.place, f"The sheet {sheet.name} has no column '{column.pairs}'.")


def _check_row(target, place, sheets, faults):
	name, _, other = target.partition(".")
	if name not in sheets:
		faults.add(place, f"There is no sheet '{name}'.")
	elif other and other not in [member.name for member in sheets[name].members]:
		faults.add(place, f"The sheet {name} has no column '{other}'.")


def _read_choices(column, sheet, enums, faults):
	"""Of a column whose meaning depends on another: the enumeration that says it, unless the column itself does."""
	column.kinds = None
	if not column.by:
		return
	others = {other.name: other for other in sheet.members}
	if column.by[0] not in others:
		faults.unknown(column.place, "column", column.by[0], others)
	elif not column.one_of:
		name = column.by[1] if len(column.by) > 1 else others[column.by[0]].target
		column.kinds = enums.get(name)
		if column.kinds is None or not any(member.refers for member in column.kinds.members):
			faults.add(column.place, f"No member of '{name}' says what stands beside it. Write '-> Sheet' or 'of eName' behind them in schema/enums.")


def _is_enum(column):
	return column.meaning == "Member" and column.type == "int"


def _field_type(column):
	"""The C++ type and its initial value."""
	if _is_enum(column):
		return column.target.replace(".", "_"), "{}"
	kind, _, initial = TYPES[column.type]
	return kind, initial


def outputs(groups, tables):
	headers = [f"game/tables/{group}Rows.h" for group in groups] + [f"game/tables/{table}.h" for table in tables]
	return headers + [f"game/tables/{table}.cpp" for table in tables] + ["game/tables/TableRules.cpp"]


def generate(groups, tables):
	files = {f"game/tables/{group}Rows.h": _rows(group, sheets) for group, sheets in groups.items()}
	for table, sheets in tables.items():
		used = [group for group, members in groups.items() if any(sheet in members for sheet in sheets)]
		files[f"game/tables/{table}.h"] = _table_header(table, sheets, used)
		files[f"game/tables/{table}.cpp"] = _table_source(table, sheets)
	files["game/tables/TableRules.cpp"] = _rules(tables)
	return files


def _rows(group, sheets):
	lines = [f"// Made from schema/tables/{group}.schema.", "#pragma once", "", '#include "game/tables/TableText.h"']
	homes = {column.enum_home for sheet in sheets for column in sheet.members if column.enum_home}
	lines += [f'#include "schema/{home}Enums.h"' for home in sorted(homes)] + ["", "#include <cstdint>", ""]
	return "\n".join(lines + [line for sheet in sheets for line in _row(sheet)])


def _row(sheet):
	lines = [f"/// {sheet.comment}"] if sheet.comment else []
	lines += [f"struct {sheet.row}", "{"]
	for column in sheet.members:
		kind, initial = _field_type(column)
		note = "; ".join(filter(None, [_note(column), column.comment]))
		lines.append(f"\t{kind} {column.field}{initial};" + (f"\t// {note}" if note else ""))
	return lines + ["};", ""]


def _note(column):
	"""What an editor shows beside the field: the words of the schema."""
	if _is_enum(column):
		return ""
	many = "list of " if column.list and column.meaning != "Plain" else ""
	return {"Plain": "", "TextKey": "text key", "RowKey": f"{many}{column.target}", "Member": f"{many}{column.target}",
		"MemberName": f"{many}{column.target.partition(' ')[0]} by name", "Time": column.target, "Words": f"{many}{column.target}",
		"Calls": column.target.partition(" ")[0] + " by name"}[column.meaning]


def _key_type(sheet):
	return _argument_type(sheet.members[0])


def _argument_type(column):
	return "std::string_view" if column.type == "text" else _field_type(column)[0]


def _table_header(table, sheets, groups):
	lines = ["// Made from schema/tables.", "#pragma once", ""]
	lines += [f'#include "game/tables/{group}Rows.h"' for group in groups]
	lines += ['#include "game/tables/TableInfo.h"', '#include "game/tables/TableList.h"', "",
		"/// Each sheet has a list of its rows and three look-ups: the first row with a key, the first that passes a test, and",
		"/// all that pass it. Some are also looked up by other columns. What is not there is null or empty, never an error.",
		f"class {table}", "{", "public:"]
	return "\n".join(lines + _lists(sheets) + ["};", ""])


def _lists(sheets):
	lines = []
	for sheet in sheets:
		key = _key_type(sheet)
		lines.append(f"\tTableList<{sheet.row}{'' if key == 'int32_t' else ', ' + key}> {sheet.name}s;")
	for sheet in sheets:
		row, name = sheet.row, sheet.name
		lines += ["",
			f"\tconst {row}* Find{name}({_key_type(sheet)} key) const;",
			f"\tconst {row}* Find{name}(const RowTest<{row}> auto& test) const {{ return {name}s.First(test); }}",
			f"\tstd::vector<const {row}*> FindAll{name}(const RowTest<{row}> auto& test) const {{ return {name}s.All(test); }}"]
		lines += [f"\t{result} {function}({arguments}) const;" for result, function, arguments, _ in _column_look_ups(sheet)]
	return lines + ["", "\tstatic const TableInfo Info;"]


def _table_source(table, sheets):
	lines = ["// Made from schema/tables.", f'#include "game/tables/{table}.h"', "", "#include <cstddef>", ""]
	return "\n".join(lines + _info(table, sheets) + [""] + _look_ups(table, sheets) + [""])


def _look_ups(table, sheets):
	"""Not in the header, or every file that includes it would compile all of them."""
	lines = [f"const {sheet.row}* {table}::Find{sheet.name}({_key_type(sheet)} key) const {{ return {sheet.name}s.Find(key); }}"
		for sheet in sheets]
	return lines + [f"{result} {table}::{function}({arguments}) const {{ return {body}; }}"
		for sheet in sheets for result, function, arguments, body in _column_look_ups(sheet)]


def _column_look_ups(sheet):
	"""For each 'by': result, name, arguments and body of the look-up of one row and of that of all."""
	functions = []
	for columns in sheet.look_ups:
		names = [column.name[0].lower() + column.name[1:] for column in columns]
		types = [_argument_type(column) for column in columns]
		arguments = ", ".join(f"{kind} {name}" for kind, name in zip(types, names))
		test = " && ".join(f"row.{column.field} == {name}" for column, name in zip(columns, names))
		test = f"[&](const {sheet.row}& row) {{ return {test}; }}"
		if types != [_key_type(sheet)]:  # that one would be the look-up by key
			functions.append((f"const {sheet.row}*", f"Find{sheet.name}", arguments, f"{sheet.name}s.First({test})"))
		functions.append((f"std::vector<const {sheet.row}*>", f"FindAll{sheet.name}", arguments, f"{sheet.name}s.All({test})"))
	return functions


def _info(table, sheets):
	lines = []
	for sheet in sheets:
		lines.append(f"static constexpr ColumnInfo k{sheet.row}Columns[] = {{")
		for column in sheet.members:
			entry = [quoted(column.name), f"eCellType::{TYPES[column.type][1]}", f"offsetof({sheet.row}, {column.field})"]
			if column.meaning != "Plain" or column.list:
				entry += [f"eCellMeaning::{column.meaning}", str(column.list).lower(), quoted(column.target), quoted(column.pairs)]
			lines.append(f"\t{{ {', '.join(entry)} }},")
		lines += ["};", ""]
	lines.append(f"static constexpr SheetInfo k{table}Sheets[] = {{")
	for sheet in sheets:
		unique = str(sheet.unique).lower()
		lines.append(f"\t{{ {quoted(sheet.name)}, sizeof({sheet.row}), {unique}, k{sheet.row}Columns, offsetof({table}, {sheet.name}s) }},")
	return lines + ["};", "", f"const TableInfo {table}::Info{{ {quoted(table)}, k{table}Sheets, {_hash(sheets)}ull }};"]


def _rules(tables):
	"""What only checks need to know."""
	lines = ["// Made from schema/tables and schema/enums.", '#include "game/tables/TableRules.h"', ""]
	sheets = [(table, sheet) for table, sheets in tables.items() for sheet in sheets]
	kinds = {column.kinds.name: column.kinds for _, sheet in sheets for column in sheet.members if column.kinds}
	for name, enum in kinds.items():
		lines.append(f"static constexpr CellKind k{name.replace('.', '_')}[] = {{")
		for member in enum.members:
			word, target = member.refers or ("", "")
			row, members = (target, "") if word == "->" else ("", target)
			lines.append(f"\t{{ {quoted(member.name)}, {member.value}, {quoted(row)}, {quoted(members)}, {str(member.may_be_0).lower()} }},")
		lines += ["};", ""]
	rules = []
	for table, sheet in sheets:
		dependent = [column for column in sheet.members if column.by]
		if not (dependent or sheet.once or sheet.together):
			continue
		prefix = f"k{table}{sheet.name}"
		columns = []
		for column in dependent:
			choices = f"k{column.kinds.name.replace('.', '_')}" if column.kinds else prefix + column.name
			if column.one_of:
				rows = ", ".join(f'{{ "", {value}, {quoted(row)}, "", true }}' for value, row in enumerate(column.one_of))
				lines += [f"static constexpr CellKind {choices}[] = {{ {rows} }};"]
			columns.append(f"{{ {quoted(column.name)}, {quoted(column.by[0])}, {choices} }}")
		if columns:
			lines.append(f"static constexpr DependentColumn {prefix}Columns[] = {{ {', '.join(columns)} }};")
		if sheet.once:
			keys = ", ".join(quoted(" ".join(names)) for names in sheet.once)
			lines.append(f"static constexpr std::string_view {prefix}Once[] = {{ {keys} }};")
		rules.append(f"\t{{ {quoted(table)}, {quoted(sheet.name)}, {prefix + 'Columns' if columns else '{}'}, "
			f"{prefix + 'Once' if sheet.once else '{}'}, {str(sheet.together).lower()} }},")
	lines += ["", "static constexpr SheetRules kRules[] = {"] + rules + ["};", "", "std::span<const SheetRules> AllSheetRules() { return kRules; }", ""]
	return "\n".join(lines)


def _hash(sheets):
	"""A file packed before a column changed must not be read with the new rows."""
	shape = [(sheet.name, [(column.name, column.type) for column in sheet.members]) for sheet in sheets]
	return int.from_bytes(hashlib.sha256(repr(shape).encode()).digest()[:8], "little")


def binary_outputs(tables):
	return [f"game/tables/binary/{name}.{ending}" for name, table in tables.items() if table.binary_hash for ending in ("h", "cpp")]


def generate_binary(tables):
	files = {}
	opening, closing = ["namespace Qorbel::TableSystem::Generated", "{", ""], ["", "} // namespace Qorbel::TableSystem::Generated", ""]
	for name, table in tables.items():
		if not table.binary_hash:
			continue
		sheets = [_binary_sheet(sheet) for sheet in table]
		base = "IQblfLocalizable" if any(column.name == "Text_KOR" for column in sheets[0].members) else "TableBase"
		lines = ["// Made from schema/tables.", "#pragma once", "", f'#include "game/tables/{name}.h"', '#include "game/tables/binary/TableBase.h"', ""]
		lines += opening + [line for sheet, live in zip(sheets, table) if sheet is not live for line in _row(sheet)]
		lines += [f"/// The twin of ::{name} that reads binary table files.", f"class {name} : public {base}", "{", "public:", f"\t{name}();", ""]
		files[f"game/tables/binary/{name}.h"] = "\n".join(lines + _lists(sheets) + ["\tstatic const TwinInfo Twin;", "};"] + closing)
		lines = ["// Made from schema/tables.", f'#include "game/tables/binary/{name}.h"', ""] + opening + _info(name, sheets)
		lines += [f"const TwinInfo {name}::Twin{{ Info, {table.binary_hash}, {table.spare_cells} }};", "", f"{name}::{name}() : {base}(Twin, this) {{}}"] + _look_ups(name, sheets)
		files[f"game/tables/binary/{name}.cpp"] = "\n".join(lines + closing)
	return files


def _binary_sheet(live):
	"""The sheet as binary files have it; the live one itself where they agree."""
	if not any(column.binary for column in live.members):
		return live
	sheet = copy.copy(live)
	sheet.look_ups = []
	sheet.members = [copy.copy(column) for column in live.members if column.binary != "none"]
	for column in sheet.members:
		if column.binary in TYPES:
			column.type = column.binary
		elif column.binary:
			column.field = column.binary
	return sheet
