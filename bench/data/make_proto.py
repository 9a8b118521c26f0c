#!/usr/bin/env python3
"""Writes all wire records as protobuf messages with the same fields, so that both can be measured side by side."""

import sys
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]
sys.path.insert(0, str(ROOT / "tools/schema"))

import enums
import records
from source import Faults

TYPES = {"uint64_t": "uint64", "int16_t": "int32", "int32_t": "int32", "bool": "bool", "std::string": "string"}


def main():
	faults = Faults(ROOT)
	_, all_records = records.load(ROOT, enums.load(ROOT, faults), faults)
	lines = ['syntax = "proto3";', "package bench;"]
	for record in all_records.values():
		lines.append(f"message {record.name.replace('.', '_')} {{")
		for number, field in enumerate(record.members, 1):
			kind = field.record.name.replace(".", "_") if field.record else TYPES.get(field.item, "uint32")
			lines.append(f"\t{'repeated ' if field.shape else ''}{kind} {field.name.rstrip('_')} = {number};")
		lines.append("}")
	Path(sys.argv[1]).write_text("\n".join(lines) + "\n")


main()
