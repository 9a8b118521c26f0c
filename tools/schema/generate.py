#!/usr/bin/env python3
"""Makes the C++ of the declared data.

	generate.py FOLDER          writes everything below FOLDER; files that stay the same are left alone
	generate.py --list NAME     lists what is made for the library NAME: schema, game/tables, game/tables/binary or game/protocol

See docs/data.md.
"""

import sys
from pathlib import Path

import enums
import messages
import records
import settings
import tables
import wire
from source import Faults, write_if_changed

ROOT = Path(__file__).resolve().parents[2]


def main():
	faults = Faults(ROOT)
	enum_groups = enums.load(ROOT, faults)
	row_groups, table_classes = tables.load(ROOT, enum_groups, faults)
	record_groups, all_records = records.load(ROOT, enum_groups, faults)
	services = messages.load(ROOT, all_records, faults)
	setting_groups = settings.load(ROOT, enum_groups, faults)
	faults.stop_if_any()

	if sys.argv[1] == "--list":
		outputs = {
			"schema": enums.outputs(enum_groups),
			"game/tables": tables.outputs(row_groups, table_classes) + settings.outputs(setting_groups),
			"game/tables/binary": tables.binary_outputs(table_classes),
			"game/protocol": records.outputs(record_groups) + messages.outputs(services) + [wire.OUTPUT],
		}
		print(";".join(outputs[sys.argv[2]]), end="")
		return
	made = {
		**enums.generate(enum_groups),
		**tables.generate(row_groups, table_classes),
		**tables.generate_binary(table_classes),
		**records.generate(record_groups),
		**messages.generate(services, all_records),
		**settings.generate(setting_groups),
		**wire.generate(services, all_records, enum_groups),
	}
	folder = Path(sys.argv[1])
	files = set()
	for name, text in made.items():
		# Each library has its own include folder: what a library does not link it cannot include.
		file = folder / name.rpartition("/")[0].replace("/", "_") / name
		write_if_changed(file, text)
		files.add(file)
	for file in set(folder.rglob("*.h")) | set(folder.rglob("*.cpp")):
		if file not in files:
			file.unlink()	# of something that the schema no longer has


if __name__ == "__main__":
	main()
