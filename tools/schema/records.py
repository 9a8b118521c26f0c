"""Records on the wire: schema/records/Unit.schema becomes game/protocol/UnitRecords.h.

	# One unit of the player.
	record PktMsgUnit.Piece      # PktMsgUnit::Piece, which headers can declare as struct PktMsgUnit_Piece
		uid_    u64
		tid_    u32
		kind_   eUnitKind          # one byte on the wire
		ops_    array 5 Opt        # always five
		list_   list PktMsgTime    # any number up to 65535
		+ bool IsLocked() const    # written by hand in game/protocol/RecordHelpers.cpp

	enum PktMsgUnit.Piece.STATE  # constants inside a record

Fields travel in this order.
"""

import enums
from source import check_unique, read_folder

NUMBERS = {"u8": "uint8_t", "u16": "uint16_t", "u32": "uint32_t", "u64": "uint64_t", "i16": "int16_t", "i32": "int32_t",
	"bool": "bool"}


def load(root, enum_groups, faults):
	groups = {}
	records = {}
	for group, items in read_folder(root / "schema/records", faults).items():
		groups[group] = []
		for item in items:
			if item.kind == "record":
				item.group, item.children, item.constants = group, [], []
				item.functions = [member for member in item.members if member.name == "+"]
				item.members = [member for member in item.members if member.name != "+"]
				if item.name in records:
					faults.add(item.place, f"The record '{item.name}' stands twice.")
				records[item.name] = item
				groups[group].append(item)
			elif item.kind != "enum":
				faults.unknown(item.place, "heading", item.kind, ["record", "enum"])
		for item in items:
			if item.kind == "enum":
				_add_constants(item, records, faults)
	enum_files = {enum.name: (file, enum) for file, members in enum_groups.items() for enum in members}
	for record in records.values():
		outer = record.name.rpartition(".")[0]
		if outer and outer not in records:
			faults.add(record.place, f"There is no record '{outer}' to put this one into.")
		elif outer:
			records[outer].children.append(record)
		check_unique(record.members, f"The field of {record.name}", faults)
		for field in record.members:
			_read_field(field, record, records, enum_files, faults)
	faults.stop_if_any()
	for group in groups:
		groups[group] = _in_order(groups[group])
	return groups, records


def _add_constants(item, records, faults):
	enums._number(item, faults)
	outer = item.name.rpartition(".")[0]
	if outer in records:
		records[outer].constants.append(item)
	else:
		faults.add(item.place, f"There is no record '{outer}' for these constants. Those of their own stand in schema/enums.")


def _read_field(field, record, records, enum_files, faults):
	words = field.words
	field.shape = words[0] if words and words[0] in ("list", "array") else ""
	field.count = words[1] if field.shape == "array" and len(words) == 3 else ""
	item = words[-1] if words else ""
	field.enum_file = field.record = None
	if item in NUMBERS:
		field.item, initial = NUMBERS[item], " = false" if item == "bool" else " = 0"
	elif item == "text":
		field.item, initial = "std::string", ""
	elif item in enum_files:
		field.enum_file, enum = enum_files[item]
		field.item, initial, field.wide = item, "{}", bool(enum.words)
	else:
		field.record = _resolve(item, record, records)
		if not field.record:
			faults.add(field.place, f"Unknown type '{item}'. Write a record, an enumeration, text or one of: {', '.join(NUMBERS)}.")
			return
		field.item, initial = struct_name(field.record.name), ""
	if field.shape == "list":
		field.type, field.initial = f"std::vector<{field.item}>", ""
	elif field.shape == "array":
		field.type, field.initial = f"std::array<{field.item}, {field.count}>", "{}"
	else:
		field.type, field.initial = field.item, initial


def _resolve(name, record, records):
	"""A short name means the record inside this one first, then those around it."""
	scope = record.name
	while scope:
		if f"{scope}.{name}" in records:
			return records[f"{scope}.{name}"]
		scope = scope.rpartition(".")[0]
	return records.get(name)


def struct_name(name):
	"""Inner records are structs of their own, since C++ cannot declare a nested one without the whole outer one."""
	return name.replace(".", "_")


def _in_order(group):
	"""Each record after those that it holds."""
	done = []

	def add(record, above):
		if record in done or record in above or record not in group:
			return
		for needed in record.children + [field.record for field in record.members if field.record]:
			add(needed, above + [record])
		done.append(record)

	for record in group:
		add(record, [])
	return done


def outputs(groups):
	return [f"game/protocol/{group}Records{ending}" for group in groups for ending in (".h", ".cpp")] + ["game/protocol/AnyRecord.cpp"]


def generate(groups):
	files = {}
	for group, members in groups.items():
		files[f"game/protocol/{group}Records.h"] = _header(group, members)
		files[f"game/protocol/{group}Records.cpp"] = _source(group, members)
	files["game/protocol/AnyRecord.cpp"] = _all_types(groups)
	return files


def _all_types(groups):
	names = sorted(member.name for members in groups.values() for member in members)
	lines = ["// Made from schema/records.", '#include "game/protocol/AnyRecord.h"', ""]
	lines += [f'#include "game/protocol/{group}Records.h"' for group in groups]
	lines += ["", "#include <algorithm>", "", "static constexpr const RecordType* kTypes[] = {"]
	lines += [f"\t&{struct_name(name)}::Type," for name in names]
	return "\n".join(lines + ["};", "", "std::span<const RecordType* const> AllRecordTypes()", "{", "\treturn kTypes;", "}", "",
		"const RecordType* FindRecordType(std::string_view name)", "{",
		"\tconst auto found = std::ranges::lower_bound(kTypes, name, {}, [](const RecordType* type) { return type->name; });",
		"\treturn found != std::end(kTypes) && (*found)->name == name ? *found : nullptr;", "}", ""])


def _header(group, members):
	fields = [field for member in members for field in member.members]
	includes = {f"schema/{field.enum_file}Enums.h" for field in fields if field.enum_file}
	includes |= {f"game/protocol/{field.record.group}Records.h" for field in fields if field.record and field.record.group != group}
	functions = " ".join(" ".join(function.words) for member in members for function in member.functions)
	if "DateTime" in functions:
		includes.add("engine/core/DateTime.h")
	if "eArtifactsOptType" in functions:
		includes.add("schema/UnitEnums.h")
	lines = [f"// Made from schema/records/{group}.schema.", "//",
		"// Fields() names each field in the order of the wire. Reading, writing, JSON and logs all follow from it.",
		"#pragma once", ""]
	lines += [f'#include "{name}"' for name in sorted(includes)] + [""]
	lines += [f"#include <{name}>" for name in ("array", "cstdint", "span", "string", "vector")]
	lines += ["", "class FieldVisitor;", "class MessageBuffer;", "struct RecordType;", ""]
	for member in members:
		lines += _struct(member) + [""]
	return "\n".join(lines)


def _struct(record):
	name = struct_name(record.name)
	lines = [f"/// {record.comment}"] if record.comment else []
	lines += [f"struct {name}", "{"]
	for constants in record.constants:
		lines += [f"\tenum {constants.name.rpartition('.')[2]} : int32_t", "\t{"]
		lines += [f"\t\t{member.name} = {member.value}," for member in constants.members] + ["\t};"]
	lines += [f"\tusing {child.name.rpartition('.')[2]} = {struct_name(child.name)};" for child in record.children]
	if record.constants or record.children:
		lines.append("")
	for field in record.members:
		note = f"\t// {field.comment}" if field.comment else ""
		lines.append(f"\t{field.type} {field.name}{field.initial};{note}")
	if record.functions:
		lines.append("")
	for function in record.functions:
		note = f"\t// {function.comment}" if function.comment else ""
		lines.append(f"\t{' '.join(function.words)};{note}")
	unused = "" if record.members else "[[maybe_unused]] "
	lines += ["", f"\tstatic void Fields({unused}auto& use, {unused}auto& record)", "\t{"]
	lines += [f'\t\tuse("{field.name}", record.{field.name});' for field in record.members]
	return lines + ["\t}", "\tbool Read(MessageBuffer& in);", "\tvoid Write(MessageBuffer& out) const;",
		"\tvoid Visit(FieldVisitor& visitor);",
		"\tstatic const RecordType Type;", f"\tstatic constexpr size_t kLeastSize = {_least_size(record)};\t// on the wire",
		f"\tbool operator==(const {name}&) const = default;", "};"]


def _least_size(record):
	"""So that a list is never made longer than the bytes that a message still has."""
	return sum(_least_field_size(field) for field in record.members)


def _least_field_size(field):
	if field.shape == "list":
		return 2
	if field.record:
		size = _least_size(field.record)
	elif field.enum_file:
		size = 8 if field.wide else 1
	else:
		size = {"std::string": 1, "bool": 1}.get(field.item) or int("".join(c for c in field.item if c.isdigit())) // 8
	return size * int(field.count or 1)


def _source(group, members):
	lines = [f"// Made from schema/records/{group}.schema.", f'#include "game/protocol/{group}Records.h"', "",
		'#include "game/protocol/WireFields.h"', ""]
	lines += [f'RECORD_BODIES({struct_name(member.name)}, "{member.name}")' for member in members]
	return "\n".join(lines + [""])
