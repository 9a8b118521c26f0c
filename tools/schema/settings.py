"""Settings: schema/settings/GameConfig.schema becomes game/tables/GameConfig.h.

	settings GameConfig
		MaxLevel   int = 100                 # the value when the file says nothing
		Costs      list int = 0, 250, 500
		Camera     vec3 = 0 1.75 0
		Names      array 2 text = one, two
		Ease       curve = 0 0 0 1, 1 1 1 0  # keys: time, value, slope before, slope after

	record GameInitData                    # a small group of values, used as a type by the settings below it
		Scale      float = 1
		+ bool IsLarge() const             # written by hand in a file of game/tables
"""

from source import check_unique, quoted, read_folder

TYPES = {"int": "int32_t", "u16": "uint16_t", "u32": "uint32_t", "i64": "int64_t", "float": "float", "bool": "bool",
	"text": "std::string", "vec2": "Vec2", "vec3": "Vec3", "colour": "Color", "curve": "Curve"}
HEADERS = {"vec2": "engine/core/Math.h", "vec3": "engine/core/Math.h", "colour": "engine/core/Math.h", "curve": "engine/core/Curve.h"}


def load(root, enum_groups, faults):
	groups = read_folder(root / "schema/settings", faults)
	enum_files = {enum.name: (file, {member.name for member in enum.members}) for file, members in enum_groups.items() for enum in members}
	for items in groups.values():
		records = {item.name for item in items if item.kind == "record"}
		for item in items:
			if item.kind not in ("settings", "record"):
				faults.unknown(item.place, "heading", item.kind, ["settings", "record"])
			item.functions = [member for member in item.members if member.name == "+"]
			item.members = [member for member in item.members if member.name != "+"]
			check_unique(item.members, f"In {item.name}, the setting", faults)
			for member in item.members:
				_read_setting(member, records, enum_files, faults)
	return groups


def _read_setting(setting, records, enum_files, faults):
	text = " ".join(setting.words)
	kind, _, setting.value = text.partition(" = ")
	words = kind.split()
	setting.shape = words[0] if words and words[0] in ("list", "array") else ""
	setting.count = words[1] if setting.shape == "array" and len(words) == 3 else ""
	setting.kind = words[-1] if words else ""
	setting.enum_file = ""
	if setting.kind in enum_files:
		setting.enum_file, members = enum_files[setting.kind]
		for value in filter(None, setting.value.split(", ")):
			if value not in members:
				faults.unknown(setting.place, f"member of {setting.kind}", value, members)
	elif setting.kind not in TYPES and setting.kind not in records:
		faults.unknown(setting.place, "type", setting.kind, [*TYPES, "an enumeration"])


def outputs(groups):
	return [f"game/tables/{group}.h" for group in groups] + ["game/tables/Settings.cpp"]


def generate(groups):
	files = {f"game/tables/{group}.h": _header(group, items) for group, items in groups.items()}
	lines = ["// Made from schema/settings.", '#include "game/tables/SettingsReader.h"', ""]
	lines += [f'#include "game/tables/{group}.h"' for group in groups] + [""]
	for items in groups.values():
		for item in items:
			lists = [setting for setting in item.members if _begins_in_source(setting)]
			if lists:
				lines += [f"{item.name}::{item.name}()", "\t: " + ",\n\t  ".join(f"{setting.name}{_initial(setting)}" for setting in lists), "{", "}"]
			if item.kind == "settings":
				lines += [f"void {item.name}::Load(std::string_view json, const std::string& file)", "{", "\tReadSettings(json, file, *this);", "}"]
	files["game/tables/Settings.cpp"] = "\n".join(lines + [""])
	return files


def _header(group, items):
	settings = [setting for item in items for setting in item.members]
	includes = {HEADERS[setting.kind] for setting in settings if setting.kind in HEADERS}
	includes |= {f"schema/{setting.enum_file}Enums.h" for setting in settings if setting.enum_file}
	lines = [f"// Made from schema/settings/{group}.schema.", "#pragma once", ""]
	lines += [f'#include "{name}"' for name in sorted(includes)]
	lines += [""] + [f"#include <{name}>" for name in ("array", "cstdint", "string", "string_view", "vector")] + [""]
	for item in items:
		lines += [f"/// {item.comment}", f"struct {item.name}", "{"]
		if any(_begins_in_source(setting) for setting in item.members):
			lines += [f"\t{item.name}();", ""]
		for setting in item.members:
			lines += ["", f"\t// {setting.heading}"] if setting.heading else []
			note = f"\t// {setting.comment}" if setting.comment else ""
			lines.append(f"\t{_type(setting)} {setting.name}{'' if _begins_in_source(setting) else _initial(setting)};{note}")
		lines += [""] if item.functions else []
		for function in item.functions:
			lines += [f"\t/// {function.comment}"] if function.comment else []
			lines.append(f"\t{' '.join(function.words)};")
		if item.kind == "settings":
			lines += ["", "\t/// Changes only the settings that the file names. Throws a SettingsError that lists all its faults.",
				"\tvoid Load(std::string_view json, const std::string& file);"]
		lines += ["", "\tstatic void Fields(auto& use, auto& settings)", "\t{"]
		lines += [f'\t\tuse("{setting.name}", settings.{setting.name});' for setting in item.members]
		lines += ["\t}", "};", ""]
	return "\n".join(lines)


def _type(setting):
	item = TYPES.get(setting.kind, setting.kind)
	if setting.shape == "list":
		return f"std::vector<{item}>"
	return f"std::array<{item}, {setting.count}>" if setting.shape == "array" else item


def _begins_in_source(setting):
	"""Lists that are not empty at first: as part of the header, every file that includes it would compile how they are made."""
	return (setting.shape == "list" or setting.kind == "curve") and bool(_initial(setting))


def _initial(setting):
	if setting.shape or setting.kind == "curve":
		values = [_literal(setting, value) for value in setting.value.split(", ") if value]
		if setting.kind == "curve":
			return f"{{ std::vector<CurveKey>{{ {', '.join(values)} }} }}"
		return f"{{ {', '.join(values)} }}" if values else ""
	if setting.value:
		return " = " + _literal(setting, setting.value)
	return "" if setting.kind in ("text", "vec2", "vec3", "colour") else "{}"


def _literal(setting, value):
	if setting.kind == "text":
		return quoted(value)
	if setting.enum_file:
		return f"{setting.kind}::{value}"
	if setting.kind in HEADERS:
		return f"{{ {', '.join(_float(part) for part in value.split())} }}"
	return _float(value) if setting.kind == "float" else value


def _float(value):
	return value + "f" if "." in value else value
