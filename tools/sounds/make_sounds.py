#!/usr/bin/env python3
"""
Makes the sample sounds as Ogg Vorbis files.

	make_sounds.py OUT_FOLDER KIND [name ...]

Kinds are the folders below OUT_FOLDER, and names those of the files without their ending: `ui click open`,
`battle hit`, `voice 101_akane/attack1`, `ambience Yard`. Ambience loops without a seam. A file with several takes holds them
one after the other, all of one length, and says so in its comment TAKES; the game plays them in turn. The same sources give the same files. The build makes each kind in a step of its own, and the files then lie
in the build tree under content/sounds/source. `oggenc` and `oggdec` come from the package vorbis-tools.
"""
import importlib
import os
import subprocess
import sys
import zlib
from concurrent.futures import ProcessPoolExecutor

os.environ.setdefault("OMP_NUM_THREADS", "1")
os.environ.setdefault("OPENBLAS_NUM_THREADS", "1")
sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))

import numpy as np
from synth import RATE

# Each module has NAMES and make(name), which gives the samples of each channel and the number of takes; and the quality.
KINDS = {"ui": ("interface", 3), "battle": ("battle", 3), "voice": ("voices", 3), "ambience": ("ambience", 1)}


def write(folder, kind, name):
	module, quality = KINDS[kind]
	sound, takes = importlib.import_module(module).make(name)
	path = f"{folder}/{kind}/{name}.ogg"
	os.makedirs(os.path.dirname(path), exist_ok=True)
	raw = (np.clip(sound.T, -1, 1) * 32767).astype("<i2").tobytes()
	serial = zlib.crc32(f"{kind}/{name}".encode()) & 0x7FFFFFFF
	subprocess.run(["oggenc", "-Q", "-r", "-B", "16", "-C", str(len(sound)), "-R", str(RATE), "-q", str(quality), "--serial", str(serial), *(["-c", f"TAKES={takes}"] if takes > 1 else []), "-o", path, "-"], input=raw, check=True)
	return f"{kind}/{name}: {sound.shape[1] / takes / RATE:.2f} s"


def main():
	if len(sys.argv) < 3 or sys.argv[2] not in KINDS:
		sys.exit(__doc__)
	folder, kind = sys.argv[1:3]
	names = sys.argv[3:] or importlib.import_module(KINDS[kind][0]).NAMES	# imported here, so the processes share what it has loaded
	with ProcessPoolExecutor() as pool:
		for line in pool.map(write, [folder] * len(names), [kind] * len(names), names):
			print(line)


if __name__ == "__main__":
	main()
