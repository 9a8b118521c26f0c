#!/usr/bin/env python3
"""
Plays a score on recorded instruments, as an Ogg Vorbis file.

	make_music.py scores/title.py SOUNDFONT OUT_FILE
"""
import os
import runpy
import sys

os.environ.setdefault("OMP_NUM_THREADS", "1")
os.environ.setdefault("OPENBLAS_NUM_THREADS", "1")
import orchestra

if __name__ == "__main__":
	if len(sys.argv) != 4:
		sys.exit(__doc__)
	score, orchestra.SOUNDFONT, out = sys.argv[1:]
	orchestra.write(out, runpy.run_path(score)["s"].samples())
