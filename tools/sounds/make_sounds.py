#!/usr/bin/python3
"""
Makes the sample sounds as Ogg Vorbis files.

	make_sounds.py OUT_FOLDER KIND [name ...]

Without names it makes those whose code has changed since they were made there.
Kinds are the folders below OUT_FOLDER, and names those of the files without their ending: `ui click open`,
`battle hit`, `voice 101_akane/attack1`, `ambience Yard`. Ambience loops without a seam. A file with several takes holds them
one after the other, all of one length, and says so in its comment TAKES; the game plays them in turn. The same sources give the same files. The build makes each kind in a step of its own, and the files then lie
in the build tree under content/sounds/source. `oggenc` and `oggdec` come from the package vorbis-tools.
"""
import functools
import importlib
import os
import subprocess
import sys
import zlib
from concurrent.futures import ProcessPoolExecutor

os.environ.setdefault("OMP_NUM_THREADS", "1")
os.environ.setdefault("OPENBLAS_NUM_THREADS", "1")
HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = HERE, os.path.dirname(HERE)

import numpy as np
from changes import Code, make_changed
from slips import told
from synth import RATE

# Each module has NAMES and make(name), which gives the samples of each channel and the number of takes; and the quality.
KINDS = {"ui": ("interface", 3), "battle": ("battle", 3), "voice": ("voices", 3), "ambience": ("ambience", 1)}


def write(kind, folder, name):
	module, quality = KINDS[kind]
	sound, takes = importlib.import_module(module).make(name)
	path = f"{folder}/{name}.ogg"
	os.makedirs(os.path.dirname(path), exist_ok=True)
	raw = (np.clip(sound.T, -1, 1) * 32767).astype("<i2").tobytes()
	serial = zlib.crc32(f"{kind}/{name}".encode()) & 0x7FFFFFFF
	subprocess.run(["oggenc", "-Q", "-r", "-B", "16", "-C", str(len(sound)), "-R", str(RATE), "-q", str(quality), "--serial", str(serial), *(["-c", f"TAKES={takes}"] if takes > 1 else []), "-o", path, "-"], input=raw, check=True)
	return f"{kind}/{name}: {sound.shape[1] / takes / RATE:.2f} s"


def words(name):
	"""By which tables tell it from others: the blow hit_101_akane by "101_akane"."""
	return {name, *name.split("/"), name.partition("_")[2]}


def main():
	if len(sys.argv) < 3 or sys.argv[2] not in KINDS:
		sys.exit(__doc__)
	folder, kind = f"{sys.argv[1]}/{sys.argv[2]}", sys.argv[2]
	module = KINDS[kind][0]
	all_names = importlib.import_module(module).NAMES	# imported here, so the processes share what it has loaded
	with ProcessPoolExecutor() as pool:
		if names := sys.argv[3:]:
			for line in pool.map(functools.partial(told, write, kind, folder), names):
				print(line)
		else:
			code = Code(HERE, set().union(*map(words, all_names)))
			digests = {name: code.digest(" ".join(words(name)), module + ".make", "make_sounds.write") for name in all_names}
			make_changed(folder, digests, functools.partial(write, kind), pool)


if __name__ == "__main__":
	main()
