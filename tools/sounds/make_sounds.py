#!/usr/bin/env python3
"""
Makes the sample sounds as Ogg Vorbis files.

	make_sounds.py OUT_FOLDER [name ...]

Names are those of the files without their ending: ui/click, battle/hit, voice/girl_attack1. The same sources give the
same files. The build runs this through the target `sounds`, and the files then lie in the build tree under
content/sounds/source. `oggenc` from the package vorbis-tools writes the format.
"""
import os
import subprocess
import sys
import zlib
from concurrent.futures import ProcessPoolExecutor

os.environ.setdefault("OMP_NUM_THREADS", "1")
os.environ.setdefault("OPENBLAS_NUM_THREADS", "1")
sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))

import numpy as np
import synth
from effects import EFFECTS

LOUDNESS = {"ui": -13.0, "battle": -12.0, "voice": -11.0}


def make(folder, name):
	kind = name.split("/")[0]
	amount = 0.10 if kind == "ui" else 0.16
	sound = synth.balanced(synth.room(np.array([EFFECTS[name]()]), 0.7, amount), LOUDNESS[kind])
	# The room's last whisper would only hold a player's channel.
	loud = np.flatnonzero(np.abs(sound[0]) > 0.004)
	sound = sound[:, :loud[-1] + 1]
	sound[:, -400:] *= np.linspace(1, 0, 400)
	path = f"{folder}/{name}.ogg"
	os.makedirs(os.path.dirname(path), exist_ok=True)
	raw = (np.clip(sound.T, -1, 1) * 32767).astype("<i2").tobytes()
	subprocess.run(["oggenc", "-Q", "-r", "-B", "16", "-C", str(len(sound)), "-R", str(synth.RATE), "-q", "3", "--serial", str(zlib.crc32(name.encode()) & 0x7FFFFFFF), "-o", path, "-"], input=raw, check=True)
	return f"{name}: {sound.shape[1] / synth.RATE:.2f} s"


def main():
	if len(sys.argv) < 2:
		sys.exit(__doc__)
	folder, names = sys.argv[1], sys.argv[2:] or list(EFFECTS)
	unknown = [n for n in names if n not in EFFECTS]
	if unknown:
		sys.exit(f"Unknown sound '{unknown[0]}'. Sounds: {', '.join(EFFECTS)}.")
	with ProcessPoolExecutor(min(len(names), os.cpu_count() or 1)) as pool:
		for line in pool.map(make, [folder] * len(names), names):
			print(line)


if __name__ == "__main__":
	main()
