#!/usr/bin/python3
"""
Makes the sample figures, monsters, weapons and places as binary glTF 2.0 files in OUT_FOLDER/source, and the templates
and event files by which the game spawns them in OUT_FOLDER/figures.

	make_models.py OUT_FOLDER [name ...]

Without names it makes those whose code or entries have changed since they were made there. Everything is computed: no file is read, no chance is left open, so the same sources give the same files. The build
runs this program through the target `models`; the files then lie in the build tree under content/models.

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
HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = HERE, os.path.dirname(HERE)

from changes import Code, make_changed
from slips import told
from characters import CHARACTERS
from clips import all_clips
from figure import make_figure, make_prop, make_weapon
from headdummy import HeadDummy
from kinds import pick
from kitchen import Kitchen
from monsters import BellGuardian, Catalogue, Dummy, Pudding
from places import EveningLights, Terrace, TrainingYard
from rings import Arena, Tower
from rooms import Classroom, Library, Storeroom
from skies import SKIES, make_sky
from stove import Stove
from templates import PUPIL_HEIGHT, Bundle, Layout
from variants import CATALOGUES, DUMMIES, GUARDIANS, HEAD_DUMMIES, PUDDINGS, STOVES


def figure(folder, name):
	"""A pupil with its clips, the far model without them, and its weapons and prop as pieces of their own."""
	who, number = CHARACTERS[name], name.split("_")[0]
	near = make_figure(who, f"{folder}/source/{name}.glb", all_clips(who))
	far = make_figure(who, f"{folder}/source/{name}_LOD1.glb", coarse=True)
	bundle, layout = Bundle(f"{folder}/figures", name), Layout(PUPIL_HEIGHT * who.scale, 0.35 * who.bulk)
	bundle.figure(name, layout)
	bundle.events(name, near.clips(), layout)
	for hand, look in (("R", who.weapon), ("L", who.second)):
		if look:
			make_weapon(look, f"{folder}/source/weapon_{number}_{hand}.glb", "weapon_" + hand, who.scale)
			bundle.piece("Weapon", f"prf_weapon_{number}_01_{hand}", f"weapon_{number}_{hand}", "weapon_" + hand, "WEAPON")
	if who.prop:
		prop, unit = who.prop
		make_prop(prop, f"{folder}/source/prop_{prop}.glb", who.scale)
		bundle.piece("Prop", f"prf_prop_{unit}_0_0", f"prop_{prop}", "Bip001 Pelvis", "PROP")
	return f"{near.triangles()} triangles, {far.triangles()} from afar"


def monster(kind, title, looks, more_event_names=()):
	def make_it(folder, name):
		bundle = Bundle(f"{folder}/figures", name)
		for look in looks:
			model = f"{name}_{look.name}" if look.name else name
			creature = kind(model, title, look)
			near = creature.make(f"{folder}/source/{model}.glb")
			far = creature.make(f"{folder}/source/{model}_LOD1.glb", True)
			bundle.figure(model, kind.layout, look.size)
			if model == name:
				for event_name in (name, *more_event_names):
					bundle.events(event_name, near.clips(), kind.layout)
		return f"{len(looks)} kinds, {near.triangles()} triangles, {far.triangles()} from afar"
	return make_it


def place(kind, title, seed):
	def make_it(folder, name):
		return f"{kind(name, title, seed).make(f'{folder}/source/{name}.glb')} triangles"
	return make_it


def sky(folder, name):
	return f"{make_sky(f'{folder}/source/{name}.glb', name)} triangles"


OTHERS = {
	"201_pudding": monster(Pudding, "Escaped pudding", PUDDINGS),
	"202_dummy": monster(Dummy, "Practice dummy", DUMMIES),
	"301_bellguard": monster(BellGuardian, "Guardian of the old bell", GUARDIANS, ["boss_301"]),
	"302_catalogue": monster(Catalogue, "The library's card catalogue", CATALOGUES, ["boss_310"]),
	"303_stove": monster(Stove, "The kitchen's old stove", STOVES, ["boss_303"]),
	"304_headdummy": monster(HeadDummy, "Head of the practice dummies", HEAD_DUMMIES, ["boss_312"]),
	"901_yard": place(TrainingYard, "Training yard of the academy", 7),
	"901_yard_lights": place(EveningLights, "Lamplight in the academy", 7),
	"902_terrace": place(Terrace, "Terrace over the town", 5),
	"903_storeroom": place(Storeroom, "Storeroom of the academy", 3),
	"904_classroom": place(Classroom, "The great classroom", 4),
	"905_arena": place(Arena, "Arena", 5),
	"906_tower": place(Tower, "Top of the bell tower", 6),
	"907_library": place(Library, "The library at night", 8),
	"908_kitchen": place(Kitchen, "The kitchen at midnight", 9)}
MODELS = {**dict.fromkeys(CHARACTERS, figure), **OTHERS, **dict.fromkeys(SKIES, sky)}


def make(folder, name):
	start = time.time()
	os.makedirs(f"{folder}/source", exist_ok=True)
	return f"{name}: {MODELS[name](folder, name)}, {time.time() - start:.1f} s"


def digest(code, name):
	return code.digest(name, "make_models." + ("figure" if name in CHARACTERS else "sky" if name in SKIES else "OTHERS"))


# Words that are compared where something is made: a misspelt one would only leave it out.
TRAITS = {"pupil": ("star", "slit"), "mark": ("star", "mole", "scar", "blush", "liner", "flour", "plaster", "freckles", "postmark", "cog", "frost", "paint", "soot"),
	"sleeves": ("long", "puff", "short", "wide", "rolled"), "bottom": ("pleats", "flare", "shorts", "trousers")}


def check_looks():
	for who in CHARACTERS.values():
		for look in who.face, who.outfit:
			for trait, words in TRAITS.items():
				if word := getattr(look, trait, ""):
					pick(trait, word, dict.fromkeys(words))


def main():
	if len(sys.argv) < 2:
		sys.exit(__doc__)
	folder, names = sys.argv[1], sys.argv[2:]
	unknown = [n for n in names if n not in MODELS]
	if unknown:
		sys.exit(f"Unknown model '{unknown[0]}'. Models: {', '.join(MODELS)}.")
	told(check_looks)
	with ProcessPoolExecutor() as pool:
		if names:
			for line in pool.map(told, [make] * len(names), [folder] * len(names), names):
				print(line)
		else:
			code = Code(HERE, MODELS)
			make_changed(folder, {name: digest(code, name) for name in MODELS}, make, pool)


if __name__ == "__main__":
	main()
