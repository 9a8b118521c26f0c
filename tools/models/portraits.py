#!/usr/bin/python3
"""
Renders the portraits of pupils, monsters and bosses, and the pictures of weapons, from the made models.

	portraits.py MODEL_FOLDER CONTENT_FOLDER [icon ...]

MODEL_FOLDER is content/models/source of a build. The results are committed, so that building needs no GPU: run this
again after changing a figure.
"""
import needs
import colorsys
import csv
import io
import json
import os
import subprocess
import sys
import tempfile
import numpy as np
from PIL import Image, ImageChops, ImageDraw, ImageFilter

sys.path.append(os.path.dirname(os.path.dirname(os.path.abspath(__file__))))

from slips import told
from characters import CHARACTERS
from figure import make_figure
from kinds import pick
from look import Model
from motion import REST, Clip
from paint import rgb
from sittings import ARRIVALS, CHEERS, GLAD, GREETS, OFFERS, RESTS, SITTINGS, THOUGHTS
from studio import Studio, parts_of, rolled, turned
from variants import CATALOGUES, DUMMIES, GUARDIANS, HEAD_DUMMIES, PUDDINGS, STOVES

# Where the whole pictures have the face, in shares of their width and height; how many metres high they are; and how far
# hair or hat, and how far a weapon, rise above the face. The illustrations place pupils by it.
FACES = os.path.join(os.path.dirname(os.path.dirname(os.path.abspath(__file__))), "theme", "faces.json")

# In metres: from the head bone up to the middle of the face; the size of the head; (in heads) how far below the face
# a close-up aims; the height of the tall card and how far below the face it aims; the least height of the whole picture.
PUPIL_FRAME = (0.135, 0.40, 0.03, (1.48, 0.37), 1.86)
FRAMES = {
	"201_pudding": (-0.20, 0.84, -0.08, (1.80, 0.0), 1.0),
	"202_dummy": (0.15, 0.52, -0.06, (1.55, 0.32), 1.86),
	"301_bellguard": (0.27, 1.12, -0.06, (3.9, 0.85), 0),
	"302_catalogue": (0.38, 0.98, -0.04, (3.9, 1.0), 0),
	"303_stove": (0.36, 1.25, -0.06, (4.2, 0.85), 0),
	"304_headdummy": (0.42, 1.30, -0.10, (4.2, 0.85), 0)}


def rows(content, sheet):
	with open(f"{content}/tables/GameTable/{sheet}.csv", newline="") as file:
		return list(csv.DictReader(file))


def colour_of(model):
	"""The colour that somebody is known by."""
	if model in CHARACTERS:
		return CHARACTERS[model].face.eye[1]
	looks, trait = {"201": (PUDDINGS, "foot"), "202": (DUMMIES, "sack"), "301": (GUARDIANS, "brass"), "302": (CATALOGUES, "shade"), "303": (STOVES, "enamel"), "304": (HEAD_DUMMIES, "mark")}[model[:3]]
	return next(getattr(look, trait) for look in looks if look.name == "".join(model.split("_")[2:]))


def shade(colour, saturation, value):
	hue = colorsys.rgb_to_hsv(*rgb(colour))[0]
	return tuple(round(255 * v) for v in colorsys.hsv_to_rgb(hue, saturation, value))


def shard(face, colour):
	"""A face set in a cut crystal."""
	n = face.width * 4
	corners = np.array([(0.5, 0.02), (0.93, 0.26), (0.93, 0.74), (0.5, 0.98), (0.07, 0.74), (0.07, 0.26)])
	outline = lambda size: [tuple(p) for p in (0.5 + (corners - 0.5) * size) * n]
	out, mask = Image.new("RGBA", (n, n), (*shade(colour, 0.7, 0.3), 0)), Image.new("L", (n, n))
	pen = ImageDraw.Draw(out)
	pen.polygon(outline(1), shade(colour, 0.7, 0.3))
	rim, window = outline(0.96), outline(0.80)
	for k, (saturation, value) in enumerate(((0.35, 1), (0.6, 0.9), (0.7, 0.7), (0.65, 0.8), (0.45, 1), (0.12, 1))):
		pen.polygon([rim[k], rim[(k + 1) % 6], window[(k + 1) % 6], window[k]], shade(colour, saturation, value))
	ImageDraw.Draw(mask).polygon(window, 255)
	inside = Image.new("RGBA", (n, n), shade(colour, 0.5, 0.55))
	inside.alpha_composite(face.resize((n, n), Image.LANCZOS))
	out.paste(inside, mask=mask)
	return out.resize(face.size, Image.LANCZOS)


def faded(picture, sides=0, foot=0, top=0):
	"""Fades out so many pixels at an edge that no frame hides."""
	x, y = np.arange(picture.width), np.arange(picture.height)[::-1, None]
	share = np.clip((np.minimum(x, x[::-1]) + 1) / (sides + 1), 0, 1) * np.clip((y + 1) / (foot + 1), 0, 1) * np.clip((y[::-1] + 1) / (top + 1), 0, 1)
	mask = Image.fromarray((share * 255).astype("u1"))
	picture.putalpha(ImageChops.multiply(picture.getchannel("A"), mask))
	return picture


def is_weapon(part):
	return part.name.startswith("weapon")


def without_scraps(parts, middle, half):
	"""Leaves out weapons of which a narrow picture would show no more than an end."""
	return [p for p in parts if not is_weapon(p) or np.mean(np.abs(p.points[:, 0] - middle) < half) > 0.3]


def frame(parts, size, margin, least=0):
	"""
	The middle and the height in metres of a picture that shows all of the parts. With `least` metres of height, figures
	keep one size and one ground.
	"""
	points = np.concatenate([p.points for p in parts])
	low, high = points.min(axis=0), points.max(axis=0)
	high[1] = max(high[1], low[1] + least)
	return (low + high) / 2, max(high[1] - low[1], (high[0] - low[0]) * size[1] / size[0]) * (1 + 2 * margin)


def fitted(studio, parts, size, margin, colour, line):
	return studio.shoot(parts, size, *frame(parts, size, margin), colour, line)


def seated(folder, base, name):
	"""The model, and the matrices of its nodes in the pose of each sitting."""
	if base not in CHARACTERS:
		return Model(f"{folder}/{name}.glb"), [Model(f"{folder}/{base}.glb").pose(SITTINGS[base].pose)[0]]
	clips = [pick("sitting", base, sittings).clip(f"Portrait{k}") for k, sittings in enumerate((SITTINGS, CHEERS, RESTS, GLAD, OFFERS, {**SITTINGS, **ARRIVALS}, GREETS, THOUGHTS))]
	clips.append(Clip("PortraitHandsDown", 0.1, wind=SITTINGS[base].wind).key(0, SITTINGS[base].pose, right=REST["right"], left=REST["left"]))
	with tempfile.NamedTemporaryFile() as file:	# the game's model has no clips for them
		make_figure(CHARACTERS[base], file.name, clips)
		model = Model(file.name)
	return model, [model.pose(clip.name, 0.1)[0] for clip in clips]


def portraits(studio, folder, address, faces):
	"""Each form of one figure's portrait by its folder. Notes in `faces` where the whole pictures have the face."""
	base, name = address.split("/")
	(model, worlds), sitting, colour = seated(folder, base, name), SITTINGS[base], colour_of(name)
	world = worlds[0]
	rise, head, drop, card, full = FRAMES.get(base, PUPIL_FRAME)
	if base in CHARACTERS:	# all faces fill their frames alike
		size = CHARACTERS[base].head * CHARACTERS[base].scale / 1.18
		rise, head = rise * size, head * size
	view = turned(sitting.turn, 3)
	head_node = next(k for k, node in enumerate(model.nodes) if node["name"] == "Bip001 Head")
	face_in = lambda world: view @ (world[head_node] @ [0, rise, 0.03, 1])[:3]
	middle = face_in(world)
	sit = lambda face, world=world: parts_of(model, world, {"right_eyes": 0.55, **face}, view)	# heads are turned aside, eyes meet the player's

	def tilted(parts):
		"""A slight tilt, the way that the head leans already."""
		roll = rolled(np.sign(sitting.pose["head"][2]) * 5) if base in CHARACTERS else np.eye(3)
		for p in parts:
			p.points, p.normals = (p.points - middle) @ roll.T + middle, p.normals @ roll.T
		return parts

	armed = tilted(sit(sitting.face))
	unarmed = [p for p in armed if not is_weapon(p)]
	close = lambda parts, size, heads, lower, line: studio.shoot(parts, size, middle - [0, lower * head, 0], heads * head, colour, line)
	yield "MainSlot", close(unarmed, (192, 192), 1.14, drop, 1.0)
	yield "BattleUnit", close(unarmed, (128, 128), 0.90, 0.04, 0.9)
	yield "Piece", shard(close(unarmed, (128, 128), 1.12, 0.04, 0.8), colour)
	has_bust = base != "201_pudding"
	yield "ListSlot", close(without_scraps(armed, middle[0], 0.74 * head), (256, 320), 1.85, 0.24 + drop, 1.1) if has_bust else fitted(studio, armed, (256, 320), 0.04, colour, 1.1)
	lowered = [p for p in tilted(sit(sitting.face, worlds[-1])) if not is_weapon(p)]	# a raised hand would hang beside the face
	yield "Set", faded(close(lowered, (384, 128), 0.84, 0.05, 1.0), sides=24)

	def whole(form, parts, world):
		size = (672, 896)
		centre, height = frame(parts, size, 0.015, full)
		face = face_in(world)
		x, y = (face - centre)[:2] / height
		crown, top = (max(p.points[:, 1].max() for p in some) - face[1] for some in ([p for p in parts if not is_weapon(p)], parts))
		faces[form] = [round(float(value), 3) for value in (0.5 + x * size[1] / size[0], 0.5 - y, height, crown, top)]
		return form, studio.shoot(parts, size, centre, height, colour, 1.2)

	yield whole("Full", sit(sitting.glad or sitting.face), world)
	card_world, narrow = world, without_scraps(armed, middle[0], 0.2 * card[0])
	if base in CHARACTERS:	# hands that are busy with a weapon would be cut off at the sides
		card_world, narrow = worlds[2], [p for p in sit(RESTS[base].face, worlds[2]) if not is_weapon(p)]
	yield "Portal", faded(studio.shoot(narrow, (256, 640), face_in(card_world) - [0, card[1], 0], card[0], colour, 1.1), foot=170)
	if base not in CHARACTERS:
		return
	parts = sit(sitting.face, worlds[5])
	foot, top = middle[1] - 1.0, max(p.points[:, 1].max() for p in parts) + 0.06	# with the whole of a raised blade
	yield "Arrival", faded(studio.shoot(parts, (1152, 768), [middle[0], (foot + top) / 2, middle[2]], top - foot, colour, 1.2, backlit=True), sides=30, foot=150)
	yield whole("Cheer", sit(CHEERS[base].face, worlds[1]), worlds[1])
	for form, sittings, world in (("Rest", RESTS, worlds[2]), ("Glad", GLAD, worlds[3]), ("Offer", OFFERS, worlds[4]), ("Greet", GREETS, worlds[6]), ("Think", THOUGHTS, worlds[7])):
		yield whole(form, [p for p in sit(sittings[base].face, world) if not is_weapon(p)], world)


def weapon_pictures(studio, folder, row):
	"""The three pictures of a UnitWeapon row by their files. A pair is crossed, or in the long picture laid end to end."""
	number = row["AttachModel"].split("_")[2]
	who = next(c for name, c in CHARACTERS.items() if name.startswith(number))
	pieces = [(Model(f"{folder}/weapon_{number}_{hand}.glb"), look) for hand, look in (("L", who.second), ("R", who.weapon)) if look]

	def laid(k, degrees, shift):
		model, look = pieces[k]
		# From the weapon's own space: its flat side to the camera and its length along x.
		view = {"book": turned(0, -38), "pistol": np.array([[0, -1.0, 0], [0, 0, 1], [-1, 0, 0]]), "pan": np.array([[0, 0, 1.0], [1, 0, 0], [0, 1, 0]]), "cogwheel": np.array([[0, 0, -1.0], [0, 1, 0], [1, 0, 0]])}.get(look.kind, np.array([[0, 0, 1.0], [0, -1, 0], [1, 0, 0]]))
		degrees = {"book": 8, "shield": 0, "cogwheel": 0, "fan": 90 + (degrees - 90) * 0.5, "pistol": degrees * 0.5 if degrees < 90 else 180 - (180 - degrees) * 0.5}.get(look.kind, degrees)
		if degrees > 90 and look.kind != "fan":	# the second of a pair is the first seen from behind
			view, degrees = turned(180, 0) @ view, degrees - 180
		parts = parts_of(model, model.pose()[0], {}, turned(-14, 8) @ rolled(degrees) @ view)
		for p in parts:
			low, high = p.points.min(axis=0), p.points.max(axis=0)
			p.points += (high - low) * shift - (low + high) / 2 + [0, 0, 0.06 * k]
		return parts

	if len(pieces) == 1:
		square, long = laid(0, 45, 0), laid(0, 8, 0)
	else:
		apart = {"fan": 0.2, "pistol": 0.08}.get(who.weapon.kind, 0)
		square = laid(0, 135, [-apart, 0, 0]) + laid(1, 45, [apart, 0, 0])
		long = laid(0, 172, [-0.5, 0, 0]) + laid(1, 8, [0.5, 0, 0])
	gem = (who.weapon or who.second).gem
	for column, parts, size, line in (("Icon", square, (128, 128), 1.2), ("LargeIcon", square, (384, 384), 1.6), ("LongIcon", long, (384, 128), 1.3)):
		# A whole polearm would be a thin line in the small picture, so that one shows its head and lets the shaft run out.
		if column == "Icon" and (who.weapon or who.second).kind in ("staff", "spear", "scythe", "baton", "brush", "skate"):
			top = parts[0].points.max(axis=0)
			height = 0.9 if who.weapon.kind == "scythe" else 0.56
			yield row[column], with_glow(studio.shoot(parts, size, top - height * 0.42, height, gem, line), gem)
		else:
			yield row[column], with_glow(fitted(studio, parts, size, 0.09, gem, line), gem)


def with_glow(picture, colour):
	"""Thin dark shafts would vanish on a dark slot without it."""
	glow = Image.new("RGBA", picture.size, shade(colour, 0.45, 1))
	glow.putalpha(picture.getchannel("A").filter(ImageFilter.MaxFilter(3)).filter(ImageFilter.GaussianBlur(picture.height / 45)).point(lambda a: a * 0.7))
	glow.alpha_composite(picture)
	return glow


def save(picture, path):
	"""With a palette: a third of the size, and toon shading shows no loss."""
	os.makedirs(os.path.dirname(path), exist_ok=True)
	raw = io.BytesIO()
	picture.save(raw, "PNG", compress_level=1)
	subprocess.run(["pngquant", "--force", "--strip", "--nofs", "--output", path, "-"], input=raw.getvalue(), check=True)


def main():
	if len(sys.argv) < 3:
		sys.exit(__doc__)
	folder, content, only = sys.argv[1], sys.argv[2], sys.argv[3:]
	studio = Studio()
	with open(FACES) as file:
		faces = json.load(file)
	for row in rows(content, "Unit") + rows(content, "Boss"):
		if not only or row["Icon"] in only:
			for form, picture in portraits(studio, folder, row["Model"], faces.setdefault(row["Icon"], {})):
				save(picture, f"{content}/Icon/Char/{form}/{row['Icon']}.png")
	with open(FACES, "w") as file:
		file.write("{\n" + ",\n".join(f"{json.dumps(name)}: {json.dumps(places)}" for name, places in sorted(faces.items())) + "\n}\n")
	for row in rows(content, "UnitWeapon"):
		if not only or row["Icon"] in only:
			for file, picture in weapon_pictures(studio, folder, row):
				save(picture, f"{content}/Icon/Weapon/{file}")


if __name__ == "__main__":
	told(main)
