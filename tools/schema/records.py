"""Records on the wire: schema/records/Unit.schema becomes game/protocol/UnitRecords.h.

	# One unit of the player.
	record PktMsgUnit.Piece      # the struct Piece inside PktMsgUnit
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
		groups[group] = _in_order([record for record in groups[group] if "." not in record.name])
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
		field.item, initial = field.record.name.replace(".", "::"), ""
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


def _family(record):
	return [record] + [member for child in record.children for member in _family(child)]


def _needs(record):
	"""What must be declared before this record and all inside it."""
	return [field.record for member in _family(record) for field in member.members if field.record]


def _in_order(siblings):
	done = []

	def add(record, above):
		if record in done or record in above:
			return
		needed = {need.name for need in _needs(record)}
		for other in siblings:
			if other is not record and any(member.name in needed for member in _family(other)):
				add(other, above + [record])
		done.append(record)

	for record in siblings:
		add(record, [])
	return done


def outputs(groups):
	return [f"game/protocol/{group}Records{ending}" for group in groups for ending in (".h", ".cpp")] + ["game/protocol/AnyRecord.cpp"]


def generate(groups):
	files = {}
	for group, outers in groups.items():
		files[f"game/protocol/{group}Records.h"] = _header(group, outers)
		files[f"game/protocol/{group}Records.cpp"] = _source(group, outers)
	files["game/protocol/AnyRecord.cpp"] = _all_types(groups)
	return files


def _all_types(groups):
	names = sorted(member.name for outers in groups.values() for outer in outers for member in _family(outer))
	lines = ["// Made from schema/records.", '#include "game/protocol/AnyRecord.h"', ""]
	lines += [f'#include "game/protocol/{group}Records.h"' for group in groups]
	lines += ["", "#include <algorithm>", "", "static constexpr const RecordType* kTypes[] = {"]
	lines += [f"\t&{name.replace('.', '::')}::Type," for name in names]
	return "\n".join(lines + ["};", "", "std::span<const RecordType* const> AllRecordTypes()", "{", "\treturn kTypes;", "}", "",
		"const RecordType* FindRecordType(std::string_view name)", "{",
		"\tconst auto found = std::ranges::lower_bound(kTypes, name, {}, [](const RecordType* type) { return type->name; });",
		"\treturn found != std::end(kTypes) && (*found)->name == name ? *found : nullptr;", "}", ""])


def _header(group, outers):
	members = [member for outer in outers for member in _family(outer)]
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
	for outer in outers:
		lines += _struct(outer, "") + [""]
	return "\n".join(lines)


def _struct(record, indent):
	name = record.name.rpartition(".")[2]
	lines = [f"{indent}/// {record.comment}"] if record.comment else []
	lines += [f"{indent}struct {name}", indent + "{"]
	inner = indent + "\t"
	for constants in record.constants:
		lines += [f"{inner}enum {constants.name.rpartition('.')[2]} : int32_t", inner + "{"]
		lines += [f"{inner}\t{member.name} = {member.value}," for member in constants.members] + [inner + "};"]
	for child in _in_order(record.children):
		lines += _struct(child, inner)
	if record.constants or record.children:
		lines.append("")
	for field in record.members:
		note = f"\t// {field.comment}" if field.comment else ""
		lines.append(f"{inner}{field.type} {field.name}{field.initial};{note}")
	if record.functions:
		lines.append("")
	for function in record.functions:
		note = f"\t// {function.comment}" if function.comment else ""
		lines.append(f"{inner}{' '.join(function.words)};{note}")
	unused = "" if record.members else "[[maybe_unused]] "
	lines += ["", f"{inner}static void Fields({unused}auto& use, {unused}auto& record)", inner + "{"]
	lines += [f'{inner}\tuse("{field.name}", record.{field.name});' for field in record.members]
	return lines + [inner + "}", inner + "bool Read(MessageBuffer& in);", inner + "void Write(MessageBuffer& out) const;",
		inner + "void Visit(FieldVisitor& visitor);",
		inner + "static const RecordType Type;", f"{inner}static constexpr size_t kLeastSize = {_least_size(record)};\t// on the wire",
		f"{inner}bool operator==(const {name}&) const = default;", indent + "};"]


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


def _source(group, outers):
	lines = [f"// Made from schema/records/{group}.schema.", f'#include "game/protocol/{group}Records.h"', "",
		'#include "game/protocol/WireFields.h"', ""]
	for outer in outers:
		lines += [f'RECORD_BODIES({member.name.replace(".", "::")}, "{member.name}")' for member in _family(outer)]
	return "\n".join(lines + [""])
