"""Enumerations: schema/enums/Battle.schema becomes schema/BattleEnums.h.

	enum eTarget
		Ally
		Enemy  5
		Self          # counts on from the member before it

	enum UISkillPopup.eTab   # known to other classes, too: UISkillPopup_eTab in C++

Where a number's meaning depends on the member that stands beside it, each member says what it is. Columns name the enumeration's
column with 'by': see tables.py.

	enum eReward
		Item   -> ItemTbL      # the key of a row
		Goods  7 of eGoods     # a member
		Clear  -> Stage or 0   # or 0, for any
"""

from source import check_unique, quoted, read_folder

WIDTHS = {"u64": "uint64_t"}


def load(root, faults):
	groups = read_folder(root / "schema/enums", faults)
	for enum in (enum for group in groups.values() for enum in group):
		if enum.kind != "enum":
			faults.unknown(enum.place, "heading", enum.kind, ["enum"])
		for width in enum.words:
			if width not in WIDTHS:
				faults.unknown(enum.place, "width", width, WIDTHS)
		_number(enum, faults)
	check_unique([enum for group in groups.values() for enum in group], "The enumeration", faults)
	return groups


def _number(enum, faults):
	check_unique(enum.members, f"The member of {enum.name}", faults)
	value = 0
	for member in enum.members:
		words = list(member.words)
		member.may_be_0 = words[-2:] == ["or", "0"]
		if member.may_be_0:
			del words[-2:]
		member.refers = words[-2:] if words[-2:-1] in (["->"], ["of"]) else []
		del words[len(words) - len(member.refers):]
		if words:
			try:
				value = int(words[0], 0)
			except ValueError:
				faults.add(member.place, f"'{words[0]}' is no number.")
		member.value = value
		value += 1


def declaration(enum, name, width):
	lines = []
	if enum.comment:
		lines.append(f"/// {enum.comment}")
	lines += [f"enum class {name} : {width}", "{"]
	for member in enum.members:
		comment = f"\t// {member.comment}" if member.comment else ""
		lines.append(f"\t{member.name} = {member.value},{comment}")
	return lines + ["};"]


def names(enum, name):
	lines = ["template <>", f"struct EnumNames<{name}>", "{", "\tstatic constexpr EnumEntry kEntries[] = {"]
	lines += [f"\t\t{{ {quoted(member.name)}, {member.value} }}," for member in enum.members]
	return lines + ["\t};", "};", ""]


def outputs(groups):
	return [f"schema/{group}Enums.h" for group in groups] + ["schema/Enumerations.cpp"]


def generate(groups):
	files = {}
	for group, enums in groups.items():
		lines = [f"// Made from schema/enums/{group}.schema.", "#pragma once", "", '#include "engine/core/EnumNames.h"', "",
			"#include <cstdint>", ""]
		for enum in enums:
			width = WIDTHS[enum.words[0]] if enum.words else "int32_t"
			name = enum.name.replace(".", "_")
			lines += declaration(enum, name, width) + names(enum, name)
		files[f"schema/{group}Enums.h"] = "\n".join(lines)
	files["schema/Enumerations.cpp"] = _list(groups)
	return files


def _list(groups):
	lines = ["// Made from schema/enums.", '#include "schema/Enumerations.h"', ""]
	lines += [f'#include "schema/{group}Enums.h"' for group in groups]
	lines += ["", "#include <map>", "", "const EnumIndex* FindEnumeration(std::string_view name)", "{",
		"\tstatic const std::map<std::string_view, const EnumIndex& (*)()> kAll = {"]
	lines += [f"\t\t{{ {quoted(enum.name)}, &IndexOf<{enum.name.replace('.', '_')}> }}," for group in groups.values() for enum in group]
	return "\n".join(lines + ["\t};", "\tconst auto found = kAll.find(name);",
		"\treturn found == kAll.end() ? nullptr : &found->second();", "}", ""])
