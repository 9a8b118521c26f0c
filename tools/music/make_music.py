#!/usr/bin/env python3
"""
Plays a score on recorded instruments, as an Ogg Vorbis file.

	make_music.py scores/title.py SOUNDFONT OUT_FILE

All builds and clones share what has been played once, as ccache does for code: it is kept in ~/.cache/dravix/music.
"""
import glob
import hashlib
import os
import runpy
import shutil
import sys
import time
from pathlib import Path

os.environ.setdefault("OMP_NUM_THREADS", "1")
os.environ.setdefault("OPENBLAS_NUM_THREADS", "1")
sys.path.append(str(Path(__file__).resolve().parents[1]))

import orchestra
from slips import told

KEPT = 30 * 24 * 3600		# seconds since somebody last asked for it


def kept_file(score, soundfont):
	here = Path(__file__).parent
	sources = (score, *(here / name for name in ("score.py", "orchestra.py", "players.py", "make_soundfont.py")))
	digest = hashlib.sha256(b"".join(Path(source).read_bytes() for source in sources))
	digest.update(str(os.path.getsize(soundfont)).encode())		# another version of the instruments has another size
	folder = Path(os.environ.get("XDG_CACHE_HOME") or Path.home() / ".cache") / "dravix" / "music"
	return folder / f"{Path(score).stem}-{digest.hexdigest()[:20]}.ogg"


def main():
	if len(sys.argv) != 4:
		sys.exit(__doc__)
	score, orchestra.SOUNDFONT, out = sys.argv[1:]
	kept = kept_file(score, orchestra.SOUNDFONT)
	try:
		shutil.copyfile(kept, out)
		os.utime(kept)
		return
	except OSError:
		pass
	orchestra.write(out, runpy.run_path(score)["s"].samples())
	try:
		kept.parent.mkdir(parents=True, exist_ok=True)
		for old in glob.glob(f"{kept.parent}/*.ogg"):
			if os.path.getmtime(old) < time.time() - KEPT:
				os.remove(old)
		part = kept.with_suffix(f".{os.getpid()}")
		shutil.copyfile(out, part)
		os.replace(part, kept)
	except OSError as error:
		print(f"The music is not kept for other builds: {error}", file=sys.stderr)


if __name__ == "__main__":
	told(main)
