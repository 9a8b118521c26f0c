#!/usr/bin/env python3
"""
Unpacks the players that the orchestra has, so that no piece has to decode their samples again.

	make_soundfont.py OUT_FILE

MuseScore General is an sf3 file: a SoundFont 2 whose samples are Ogg Vorbis. Out comes an sf2 with fewer presets.
"""
import ctypes
import os
import struct
import sys
import tempfile
from concurrent.futures import ThreadPoolExecutor

import numpy as np
from players import PLAYERS

SOUNDFONT = "/usr/share/sounds/sf3/MuseScore_General_Full.sf3"		# of the package musescore-general-soundfont
INSTRUMENT, SAMPLE = 41, 53		# the generators that lead on
VORBIS = 0x10		# in a sample's kind
PAUSE = bytes(2 * 46)		# which has to follow each sample


class Info(ctypes.Structure):
	_fields_ = [("frames", ctypes.c_int64), *((name, ctypes.c_int) for name in ("rate", "channels", "format", "sections", "seekable"))]


def chunks(data, at, end):
	while at < end:
		name, size = data[at:at + 4], struct.unpack("<I", data[at + 4:at + 8])[0]
		if name in (b"RIFF", b"LIST"):
			yield from chunks(data, at + 12, at + 8 + size)
		else:
			yield name, data[at + 8:at + 8 + size]
		at += 8 + size + size % 2


def records(data, form):
	return [list(r) for r in struct.iter_unpack("<" + form, data)]


class Layer:
	"""Presets or instruments: heads that own zones, which own generators and modulators."""

	def __init__(self, parts, head, letter, form, bag):
		self.form, self.bag, self.letter, self.head = form, bag, letter, head
		self.heads = records(parts[head], form)
		self.zones, self.mods, self.gens = (records(parts[letter + kind], f) for kind, f in ((b"bag", "HH"), (b"mod", "10s"), (b"gen", "HH")))

	def kept(self, numbers, link, renumber):
		"""The chunks with these heads alone; where their generators lead is renumbered."""
		heads, zones, mods, gens = [], [], [], []
		for number in [*numbers, -1]:
			head = list(self.heads[number])
			first = head[self.bag]
			head[self.bag] = len(zones)
			heads.append(head)
			for zone in range(first, self.heads[number + 1][self.bag] if number >= 0 else first):
				(gen, mod), (next_gen, next_mod) = self.zones[zone], self.zones[zone + 1]
				zones.append((len(gens), len(mods)))
				gens += [(kind, renumber(value) if kind == link else value) for kind, value in self.gens[gen:next_gen]]
				mods += self.mods[mod:next_mod]
		zones.append((len(gens), len(mods)))
		pack = lambda rows, form: b"".join(struct.pack("<" + form, *row) for row in rows)
		return [(self.head, pack(heads, self.form)), (self.letter + b"bag", pack(zones, "HH")), (self.letter + b"mod", pack([*mods, (bytes(10),)], "10s")), (self.letter + b"gen", pack([*gens, (0, 0)], "HH"))]


def decoded(ogg):
	library, info = ctypes.CDLL("libsndfile.so.1"), Info()
	library.sf_open.restype = ctypes.c_void_p
	library.sf_readf_short.argtypes = [ctypes.c_void_p, ctypes.c_void_p, ctypes.c_int64]
	library.sf_close.argtypes = [ctypes.c_void_p]
	with tempfile.NamedTemporaryFile(suffix=".ogg") as file:
		file.write(ogg)
		file.flush()
		sound = library.sf_open(file.name.encode(), 0x10, ctypes.byref(info))
	if not sound or info.channels != 1:
		sys.exit("A sample of the soundfont cannot be read.")
	samples = np.empty(info.frames, np.int16)
	library.sf_readf_short(sound, samples.ctypes.data, info.frames)
	library.sf_close(sound)
	return samples


def chunk(name, data):
	return name + struct.pack("<I", len(data)) + data + bytes(len(data) % 2)


def write(file, parts):
	presets = Layer(parts, b"phdr", b"p", "20sHHHIII", 3)
	instruments = Layer(parts, b"inst", b"i", "20sH", 1)
	samples = records(parts[b"shdr"], "20sIIIIIBbHH")
	wanted = {(player.bank, player.number) for player in PLAYERS.values()}
	seen = {INSTRUMENT: {}, SAMPLE: {}}
	number_of = lambda kind: lambda old: seen[kind].setdefault(old, len(seen[kind]))
	tables = presets.kept([k for k, head in enumerate(presets.heads[:-1]) if (head[2], head[1]) in wanted], INSTRUMENT, number_of(INSTRUMENT))
	tables += instruments.kept(list(seen[INSTRUMENT]), SAMPLE, number_of(SAMPLE))

	about = b"INFO" + chunk(b"ifil", struct.pack("<HH", 2, 1)) + chunk(b"isng", b"EMU8000\0") + chunk(b"INAM", b"Orchestra\0")
	file.write(b"RIFF    sfbk" + chunk(b"LIST", about) + b"LIST    sdtasmpl    ")
	start, at, heads = file.tell(), 0, b""
	with ThreadPoolExecutor(os.cpu_count()) as pool:
		for old, sound in zip(seen[SAMPLE], pool.map(lambda old: decoded(parts[b"smpl"][samples[old][1]:samples[old][2]]), seen[SAMPLE])):
			name, _, _, loop, loop_end, rate, pitch, correction, link, kind = samples[old]
			heads += struct.pack("<20sIIIIIBbHH", name, at, at + len(sound), at + loop, at + loop_end, rate, pitch, correction, seen[SAMPLE].get(link, 0), kind & ~VORBIS)
			file.write(sound)
			file.write(PAUSE)
			at += len(sound) + len(PAUSE) // 2
	tables.append((b"shdr", heads + struct.pack("<20sIIIIIBbHH", b"EOS", *[0] * 9)))
	file.write(chunk(b"LIST", b"pdta" + b"".join(chunk(*table) for table in tables)))
	for place, size in ((4, file.tell() - 8), (start - 4, 2 * at), (start - 16, 2 * at + 12)):
		file.seek(place)
		file.write(struct.pack("<I", size))


def main():
	if len(sys.argv) != 2:
		sys.exit(__doc__)
	try:
		with open(SOUNDFONT, "rb") as file:
			parts = dict(chunks(file.read(), 0, os.path.getsize(SOUNDFONT)))
	except FileNotFoundError:
		sys.exit(f"There is no '{SOUNDFONT}'. Install the package musescore-general-soundfont.")
	with open(sys.argv[1], "wb") as file:
		write(file, parts)


if __name__ == "__main__":
	main()
