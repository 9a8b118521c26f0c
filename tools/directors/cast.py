"""Who is filmed: each figure's colours and favoured side, and what its model file says about its clips."""
import json
import struct
from dataclasses import dataclass

import numpy as np


@dataclass
class Style:
	main: str		# of backdrop and effects
	light: str
	dark: str
	motif: str		# the picture of its particles
	side: int		# from which the cameras look: 1 or -1, where a guardian's hammer would hide whoever strikes from close by
	rise: float		# how high they stand: 0 on the floor, 1 above the head
	place: str		# around the cut-scene, drawn by theme/stages.py
	speaks: bool = True
	call: str = "bell"	# what a guardian sounds like when it comes and when it falls

	def colours(self):
		return dict(main=self.main, light=self.light, dark=self.dark, motif=self.motif)


STYLES = {
	"101_akane": Style("F0402E", "FFD08A", "3A0A1E", "flame", 1, 0.1, "sunset"),
	"120_vera": Style("6FB4FF", "FFFFFF", "101C5C", "flake", 1, 0.3, "rink"),
	"102_lumi": Style("8458F0", "FFE9A0", "140F45", "star", -1, 0.7, "starfall"),
	"103_ren": Style("14B4E0", "D0FAFF", "071A38", "hex", 1, 0.4, "gallery"),
	"104_mika": Style("FF8A14", "FFF0A0", "4A1A14", "star", -1, 0.0, "workshop"),
	"118_juno": Style("F53A92", "FFE96A", "2A1460", "blot", 1, 0.3, "mural"),
	"117_milo": Style("1F9468", "FFDC88", "06241C", "glint", -1, 0.3, "clockwork"),
	"105_sylva": Style("2FB457", "E8FFB0", "07291F", "glint", -1, 0.5, "wood"),
	"114_nina": Style("3F9CF5", "FFE066", "14296B", "glint", 1, 0.3, "post_round"),
	"106_kai": Style("2F6BF0", "FFE9A0", "0A1445", "glint", 1, 0.2, "castle"),
	"113_haru": Style("F2582A", "FFE48A", "4A160E", "flame", -1, 0.2, "kitchen"),
	"107_yoru": Style("D42E9A", "FFC4EA", "1A0A30", "glint", 1, 0.9, "rooftops"),
	"108_gin": Style("C01830", "E4E8F8", "12101C", "flame", 1, 0.0, "battlefield"),
	"109_momo": Style("FF6A9E", "FFF0F4", "5A1A52", "plus", 1, 0.6, "infirmary"),
	"116_suzu": Style("FFA81E", "FFF8D8", "5A1420", "note", 1, 0.2, "parade"),
	"110_toru": Style("D99A22", "FFF4C8", "2E2012", "hex", -1, 0.2, "gatehouse"),
	"115_otto": Style("58B04A", "FFF2B0", "12301E", "glint", -1, 0.2, "greenhouse"),
	"111_noir": Style("6A34C8", "FFE27A", "0E0818", "star", 1, 0.8, "library"),
	"112_hana": Style("18B8A8", "FFD0DE", "0A2A3E", "flake", -1, 0.5, "theatre"),
	"119_enzo": Style("FF7A2A", "FFE88A", "10204E", "spark", -1, 0.3, "fireworks"),
	"301_bellguard": Style("D8401E", "8FF0FF", "1A0A10", "glint", -1, 0.0, "bells", speaks=False),
	"302_catalogue": Style("1F8F68", "FFE6A0", "1C0F1A", "glint", 1, 0.6, "library", speaks=False, call="hit_302_catalogue"),
	"303_stove": Style("E8642A", "FFE2A0", "3A1420", "flame", -1, 0.0, "kitchen", speaks=False),
	"304_headdummy": Style("D84838", "FFE6A0", "2A1420", "glint", -1, 0.0, "sunset", speaks=False, call="hit_304_headdummy")}


def turned(q, v):
	return v + 2 * np.cross(q[:3], np.cross(q[:3], v) + q[3] * v)


class Figure:
	"""The clips of a binary glTF file."""

	def __init__(self, folder, name):
		with open(f"{folder}/{name}.glb", "rb") as file:
			data = file.read()
		size = struct.unpack_from("<I", data, 12)[0]
		self.name, self.style = name, STYLES[name]
		self.gltf, self.buffer = json.loads(data[20:20 + size]), data[28 + size:]
		self.clips = {clip["name"]: clip for clip in self.gltf["animations"]}
		self.parents = {child: k for k, node in enumerate(self.gltf["nodes"]) for child in node.get("children", ())}

	def length(self, clip):
		return self.clips[clip]["extras"]["length"]

	def events(self, clip, *kinds):
		return [event for event in self.clips[clip]["extras"]["events"] if event["kind"] in kinds]

	def hits(self, clip):
		return self.events(clip, "Attack", "Projectile")

	def manner(self, clip):
		"""How a skill reaches its targets: "melee", "ranged" or "support"."""
		hit = self.hits(clip)[0]
		return "ranged" if hit["kind"] == "Projectile" else "support" if hit["name"] == "support" else "melee"

	def numbers(self, index):
		accessor = self.gltf["accessors"][index]
		width = {"SCALAR": 1, "VEC3": 3, "VEC4": 4}[accessor["type"]]
		start = self.gltf["bufferViews"][accessor["bufferView"]].get("byteOffset", 0) + accessor.get("byteOffset", 0)
		return np.frombuffer(self.buffer, "<f4", accessor["count"] * width, start).reshape(-1, width)

	def posed(self, clip, time, node, path, rest):
		for channel in self.clips[clip]["channels"]:
			if channel["target"] == {"node": node, "path": path}:
				sampler = self.clips[clip]["samplers"][channel["sampler"]]
				times, values = self.numbers(sampler["input"])[:, 0], self.numbers(sampler["output"])
				return np.array([np.interp(time, times, column) for column in values.T])
		return np.array(self.gltf["nodes"][node].get(path, rest), float)

	def bone(self, name, clip, time, point=(0, 0, 0)):
		"""Where the bone is at that moment, or points in its space, in the game's space, whose x runs the other way."""
		node, point = next(k for k, node in enumerate(self.gltf["nodes"]) if node["name"] == name), np.array(point, float)
		while node is not None:
			point = turned(self.posed(clip, time, node, "rotation", (0, 0, 0, 1)), point * self.posed(clip, time, node, "scale", (1, 1, 1)))
			point, node = point + self.posed(clip, time, node, "translation", (0, 0, 0)), self.parents.get(node)
		return point * (-1, 1, 1)

	def weapon_side(self, clip, time):
		"""From where the body does not hide what both hands hold: 1 or -1, or 0 for somebody who holds it before the chest."""
		x = sum(self.bone(hand, clip, time)[0] for hand in ("Bip001 Prop1", "Bip001 Prop2")) / 2
		return 0 if abs(x) < 0.12 else 1 if x > 0 else -1

	def face(self, clip, time):
		return self.bone("Bip001 Head", clip, time) * (1, 1.055, 1)

	def weapons(self, clip, time):
		"""All their points."""
		held = [self.bone(node["name"], clip, time, self.numbers(primitive["attributes"]["POSITION"])) for node in self.gltf["nodes"]
			if node["name"].startswith("weapon") and "mesh" in node for primitive in self.gltf["meshes"][node["mesh"]]["primitives"]]
		return np.concatenate([np.empty((0, 3)), *held])

	def hides_face(self, clip, time, eye):
		"""Whether a weapon is before the face of who is seen from there."""
		ray = self.face(clip, time) - eye
		points = self.weapons(clip, time) - eye
		along = points @ ray / (ray @ ray)
		return any((along < 1) & (np.linalg.norm(points - along[:, None] * ray, axis=1) < 0.14))

	def reach(self, clip, time):
		"""How far its weapons reach beside and above heads, in metres: to the left of who looks at it, or below 0 to the right."""
		return max((x for x, y, _ in self.weapons(clip, time) if y > 1.2), key=abs, default=0)
