#!/usr/bin/env python3
"""
Makes the sample figures, monsters, weapons and places as binary glTF 2.0 files.

	make_models.py OUT_FOLDER [name ...]

Everything is computed: no file is read, no chance is left open, so the same sources give the same files. The build
runs this program through the target `models`; the files then lie in the build tree under content/models/source.

Measures are metres, +y is up and a figure looks along +z. What a packer can read from each file:
- nodes "Bip001..." and "Bone_..." are the skeleton; meshes are called face, face_mouth, hair, skin, cloth, headwear,
  weapon_R, weapon_L; emotion_shy and em_... are signs of feeling that stay hidden until a story shows them;
- weapon_R and weapon_L hang on "Bip001 Prop1" and "Bip001 Prop2"; each weapon is also a file of its own;
- blend shapes are named in the mesh's extras.targetNames;
- materials name the toon shader's values in their extras;
- clips bear the names of the states that play them; their extras hold length, loop and events (time, kind, name).
"""
import os
import sys
import time
from concurrent.futures import ProcessPoolExecutor

os.environ.setdefault("OMP_NUM_THREADS", "1")
os.environ.setdefault("OPENBLAS_NUM_THREADS", "1")
sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))

from characters import CHARACTERS
from clips import all_clips
from figure import make_figure, make_weapon
from monsters import BellGuardian, Dummy, Pudding
from places import Terrace, TrainingYard


def figure(folder, name):
	"""A figure with its clips, the far model without them, and its weapons as pieces of their own."""
	who = CHARACTERS[name]
	size = make_figure(who, f"{folder}/{name}.glb", all_clips(who))
	far = make_figure(who, f"{folder}/{name}_LOD1.glb", coarse=True)
	for hand, look in (("R", who.weapon), ("L", who.second)):
		if look:
			make_weapon(look, f"{folder}/weapon_{name.split('_')[0]}_{hand}.glb", "weapon_" + hand, who.scale)
	return f"{size[1]} triangles, {far[1]} from afar"


def monster(kind, title):
	def make_it(folder, name):
		creature = kind(name, title)
		return f"{creature.make(f'{folder}/{name}.glb')} triangles, {creature.make(f'{folder}/{name}_LOD1.glb', True)} from afar"
	return make_it


def place(kind, title, seed):
	def make_it(folder, name):
		return f"{kind(name, title, seed).make(f'{folder}/{name}.glb')} triangles"
	return make_it


MODELS = {name: figure for name in CHARACTERS}
MODELS["201_pudding"] = monster(Pudding, "Escaped pudding")
MODELS["202_dummy"] = monster(Dummy, "Practice dummy")
MODELS["301_bellguard"] = monster(BellGuardian, "Guardian of the old bell")

MODELS["901_yard"] = place(TrainingYard, "Training yard of the academy", 7)
MODELS["902_terrace"] = place(Terrace, "Terrace over the town", 5)


def make(folder, name):
	start = time.time()
	return f"{name}: {MODELS[name](folder, name)}, {time.time() - start:.1f} s"


def main():
	if len(sys.argv) < 2:
		sys.exit(__doc__)
	folder, names = sys.argv[1], sys.argv[2:] or list(MODELS)
	unknown = [n for n in names if n not in MODELS]
	if unknown:
		sys.exit(f"Unknown model '{unknown[0]}'. Models: {', '.join(MODELS)}.")
	os.makedirs(folder, exist_ok=True)
	with ProcessPoolExecutor(min(len(names), os.cpu_count() or 1)) as pool:
		for line in pool.map(make, [folder] * len(names), names):
			print(line)


if __name__ == "__main__":
	main()
