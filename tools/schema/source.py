"""Reads schema files. All of them share one form:

	# What the thing is for.
	kind Name more words
		member  more words  # what the member means

Faults are collected, so that one run shows all of them.
"""

import re
import sys
from dataclasses import dataclass, field
from pathlib import Path


@dataclass
class Place:
	file: Path
	line: int


@dataclass
class Member:
	name: str
	words: list
	comment: str
	heading: str	# the comment on a line of its own above the member, which opens a group of members
	place: Place


@dataclass
class Item:
	kind: str
	name: str
	words: list
	comment: str
	place: Place
	members: list = field(default_factory=list)


class Faults:
	"""Every complaint names the file, the line and the cure."""

	def __init__(self, root):
		self._root = root
		self._lines = []

	def add(self, place, text):
		self._lines.append(f"{place.file.relative_to(self._root)}:{place.line}: {text}")

	def unknown(self, place, what, word, known):
		self.add(place, f"Unknown {what} '{word}'. Write one of: {', '.join(known)}.")

	def stop_if_any(self):
		if self._lines:
			sys.exit("\n".join(self._lines))


def read(file, faults):
	items = []
	notes = []
	for number, line in enumerate(file.read_text(encoding="utf-8").splitlines(), 1):
		place = Place(file, number)
		text, _, comment = line.partition("#")
		words = text.split()
		comment = comment.strip()
		if not words:
			notes = notes + [comment] if comment else []
		elif not line[0].isspace():
			if len(words) < 2:
				faults.add(place, f"'{words[0]}' needs a name.")
				continue
			items.append(Item(words[0], words[1], words[2:], " ".join(notes), place))
			notes = []
		elif items:
			items[-1].members.append(Member(words[0], words[1:], comment, " ".join(notes), place))
			notes = []
		else:
			faults.add(place, "A member stands before the first heading. Write 'kind Name' above it, without a tab.")
	return items


def read_folder(folder, faults):
	"""The items of each file, by the file's name without its ending."""
	return {file.stem: read(file, faults) for file in sorted(folder.glob("*.schema"))}


def check_unique(things, what, faults):
	seen = {}
	for thing in things:
		if thing.name in seen:
			other = seen[thing.name].place
			faults.add(thing.place, f"{what} '{thing.name}' stands twice, first in {other.file.name}:{other.line}.")
		else:
			seen[thing.name] = thing
	return seen


def write_if_changed(file, text):
	"""Files of which at most the comments have changed keep their time, so nothing that includes them is built again."""
	file.parent.mkdir(parents=True, exist_ok=True)
	if not file.exists() or _without_comments(file.read_text(encoding="utf-8")) != _without_comments(text):
		file.write_text(text, encoding="utf-8")


def _without_comments(text):
	return re.sub(r"(^|\s)//+ .*", "", text, flags=re.MULTILINE)


def quoted(text):
	return '"' + text.replace("\\", "\\\\").replace('"', '\\"') + '"'
