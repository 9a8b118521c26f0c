"""What the pupils train against: a pudding that escaped from the kitchen, a practice dummy, and the old bell's guardian."""
import numpy as np
import props
from clips import Moves
from curves import bend, smooth, through, unit
from figure import add_bones, add_weapon, hand_frame, toon
from glb import Glb
from mesh import Mesh, closed_ends, cloud, in_area, tube
from motion import RATE, Animator, Clip, pose, quat, thinned, turn
from paint import Atlas, dark, light, mix
from skeleton import SIDES, Build, Skeleton, make_skeleton, stretch
from templates import Layout
from weapons import Weapon, WeaponLook


def ball(mesh, centre, radii, weights, area, sides=14, rows=9, bump=None):
	"""An egg, or a stone when `bump` dents it."""
	q = np.linspace(0, np.pi, rows)[:, None]
	a = np.linspace(-np.pi, np.pi, sides, endpoint=False)[None]
	p = np.stack([np.sin(q) * np.sin(a), np.cos(q) + 0 * a, np.sin(q) * np.cos(a)], -1)
	if bump is not None:
		p = p * (1 + bump * (np.sin(7 * p[..., :1] + 3) * np.sin(6 * p[..., 1:2] + 1) + 0.6 * np.sin(9 * p[..., 2:] + 2 * p[..., :1])))
	mesh.grid(np.asarray(centre) + p * np.asarray(radii), weights, area)


def timber(atlas, look, straw):
	"""What practice dummies are made of: wood, pale wood, rope and straw."""
	def grain(colour):
		def draw(b):
			b.fill(colour)
			for k in range(7):
				x = (k + 0.5) / 7
				b.line([(x, 0), (x + 0.04, 0.35, x - 0.04, 0.65, x + 0.01, 1)], dark(colour, 0.35), 0.02, 0.6)
		return draw
	return (
		atlas.part(64, 96, grain(look.wood)),
		atlas.part(64, 96, grain(light(look.wood, 0.3, "#ffe0a8"))),
		atlas.part(64, 24, lambda b: (b.fill("#d8bd86"), [b.line([(x, 1), (x + 0.08, 0)], "#9a7c4c", 0.03) for x in np.linspace(-0.1, 1, 14)])),
		atlas.part(64, 48, lambda b: (b.fill(straw), [b.line([(x, 0), (x + 0.03 * (-1) ** int(x * 40), 1)], "#b8922e", 0.014, 0.8) for x in np.linspace(0, 1, 22)])),
	)


# ---- creatures on the figures' skeleton -------------------------------------------------------------------------

class Construct:
	"""Stiff parts, each on one bone. Subclasses say which parts."""
	build, style, mood, weight, scale = Build(), "sword", "calm", 1.0, 1.0
	weapon, shape, moves = None, {}, Moves
	fine = 1	# pixels of its picture, for somebody who is seen from close by

	def __init__(self, name, title, look):
		self.name, self.title, self.look = name, title, look

	def make(self, path, coarse=False):
		s = self.s = stretch(make_skeleton(self.build), **self.shape)
		self.atlas = Atlas(512, fine=1 if coarse else self.fine)
		self.m = Mesh("body", "Body", len(s.names), coarse)
		self.light = Mesh("face", "Light", len(s.names))
		self.parts()
		glb = Glb({"name": self.name, "title": self.title, "style": self.style}, self.scale)
		picture = glb.picture(self.name + "_base", self.atlas.png())
		body = glb.material("Body", picture, extras=toon("Body", (0.68, 0.66, 0.84), (0.30, 0.26, 0.34), 0.0026))
		shine = glb.material("Light", picture, extras=toon("Light", (1, 1, 1), (0.4, 0.4, 0.6), 0.0010, _Glow=1)) if self.light.count else None
		joints, skin = add_bones(glb, s)
		for mesh, material in ((self.m, body), (self.light, shine)):
			if mesh.count:
				glb.node(mesh.name, None, mesh=glb.mesh(mesh, material), skin=skin)
		# Not "weapon_R": a unit hides that one to make room for the weapon that it attaches.
		weapons = [add_weapon(glb, self.weapon, "weapon_own", joints[s.index("Bip001 Prop1")], hand_frame("R"))]
		glb.node("Bone_Weapon_Effect", weapons[0])
		if not coarse and not self.look.name:
			clips = [c for c in self.moves(self.style, self.mood, self.weight).all() if not c.name.startswith(("VN0", "Relation"))]
			for clip in clips:
				clip.faces = []
			Animator(s).write(clips, glb, joints, (), weapons, {"R": cloud(Weapon(self.weapon).mesh) @ hand_frame("R").T})
		glb.save(path)
		return glb

	def wear(self, bone, origin):
		getattr(props, self.look.prop)(props.Kit(self.m, self.atlas, self.s.one(bone), origin), self.look)

	def block(self, bone, path, width, area, depth=None, sides=10, power=2.0, up=(0, 0, 1), rows=None, mesh=None):
		path = np.asarray(path, float) if rows is None else bend(path, rows)
		w = np.interp(np.linspace(0, 1, len(path)), np.linspace(0, 1, np.size(width)), np.atleast_1d(width))
		d = w if depth is None else np.interp(np.linspace(0, 1, len(path)), np.linspace(0, 1, np.size(depth)), np.atleast_1d(depth))
		weights = self.s.one(bone) if isinstance(bone, str) else bone
		(mesh or self.m).grid(closed_ends(tube(path, w, d, sides, up=up, power=power, turn=np.pi)), weights, area)

	def along(self, first, second, a, b):
		p, q = self.s.at(first), self.s.at(second)
		return [p + (q - p) * t for t in np.linspace(a, b, 5)]


class Dummy(Construct):
	"""A practice dummy of wood, straw and sackcloth, with a bucket for a helmet."""
	style, mood = "sword", "lively"
	layout = Layout(1.70, 0.35, has_face=False)
	weapon = WeaponLook("sabre", metal="#d9a868", handle="#7a5030", gold="#b98048", gem="#d9a868", size=0.9)

	def parts(self):
		a, s, look = self.atlas, self.s, self.look
		wood, pale, rope, straw = timber(a, look, "#e8c860")
		tin = a.part(96, 64, lambda b: (b.fill(look.tin), b.fade("#d8f4f4", 0.5, 0.1, 0, 0.4), b.box(0, 0.06, 1, 0.10, "#3f7480"), b.box(0, 0.86, 1, 0.12, "#3f7480"), [b.dot(x, 0.92, 0.012, 0.02, "#d8e8e8") for x in np.linspace(0.03, 0.97, 12)]))
		red = a.plain("#d8483f")

		def sack(b):
			b.fill(look.sack)
			for y in np.linspace(0.05, 0.95, 14):
				b.line([(0, y), (1, y)], dark(look.sack, 0.2), 0.006, 0.6)
			for r, c in ((0.130, look.mark), (0.098, "#fbf3e2"), (0.066, look.mark), (0.034, "#fbf3e2")):
				b.dot(0.5, 0.40, r, r * 1.25, c)
			for x, y in ((0.20, 0.25), (0.80, 0.65), (0.10, 0.70)):
				b.box(x - 0.05, y - 0.06, 0.10, 0.12, "#8fb0a0")
				for k in range(4):
					b.line([(x - 0.06 + 0.04 * k, y - 0.075), (x - 0.055 + 0.04 * k, y - 0.045)], "#5a4a3a", 0.006)
		cloth = a.part(256, 160, sack)
		y = np.linspace(1.235, 0.78, 12)
		w = through([0.78, 0.86, 0.98, 1.10, 1.20, 1.235], [0.085, 0.118, 0.122, 0.132, 0.105, 0.050], y)
		angle = np.linspace(-np.pi, np.pi, 20, endpoint=False)
		rows = np.stack([w[:, None] * np.sin(angle), y[:, None] + 0 * angle, w[:, None] * 0.92 * np.cos(angle) - 0.005], -1)
		weights = s.along(["Bip001 Pelvis", "Bip001 Spine", "Bip001 Spine1", "Bip001 Spine2"], [0.83, 0.91, 1.0, 1.09], y, 0.7)
		self.m.grid(closed_ends(rows), np.vstack([weights[:1], weights, weights[-1:]]), cloth)
		for h, r, bone in ((0.925, 0.124, "Bip001 Spine"), (1.185, 0.118, "Bip001 Spine2")):
			ring = np.stack([r * np.sin(angle), h + 0 * angle, r * 0.92 * np.cos(angle) - 0.005], -1)
			q = np.linspace(0, 2 * np.pi, 6, endpoint=False)
			out = unit(ring * [1, 0, 1])
			loop = ring[:, None] + out[:, None] * (0.011 * np.cos(q))[None, :, None] + np.array([0, 1.0, 0]) * (0.013 * np.sin(q))[None, :, None]
			self.m.grid(np.concatenate([loop, loop[:1]]), s.one(bone), rope)
		for k in range(16):
			q = 2 * np.pi * k / 16
			d = np.array([np.sin(q), 0, np.cos(q)])
			self.block("Bip001 Pelvis", [d * 0.070 + [0, 0.80, 0], d * 0.105 + [0, 0.735, 0], d * (0.118 + 0.012 * (k % 2)) + [0, 0.655 + 0.02 * (k % 3), 0]], [0.022, 0.024, 0.004], straw, 0.006, 5, up=d)
		for k in range(11):
			q = 2 * np.pi * k / 11
			d = np.array([np.sin(q), 0, np.cos(q)])
			self.block("Bip001 Spine2", [d * 0.030 + [0, 1.225, 0], d * 0.075 + [0, 1.255, 0], d * 0.110 + [0, 1.215, 0]], [0.016, 0.018, 0.003], straw, 0.006, 5, up=d)
		for tag, m in SIDES:
			for first, second, width in (("UpperArm", "Forearm", 0.030), ("Forearm", "Hand", 0.033), ("Thigh", "Calf", 0.043), ("Calf", "Foot", 0.040)):
				f, t = f"Bip001 {tag} {first}", f"Bip001 {tag} {second}"
				self.block(f, self.along(f, t, 0.12, 0.90), [width * 0.8, width, width * 0.92, width, width * 0.75], pale if first in ("Forearm", "Calf") else wood, power=2.4)
				ball(self.m, s.at(f), [width * 1.15] * 3, s.one(f), wood, 10, 7)
				if first in ("Forearm", "Calf"):
					p = self.along(f, t, 0.46, 0.66)
					self.block(f, [p[0], p[0], p[4], p[4]], [width * 0.9, width * 1.12, width * 1.12, width * 0.9], rope)
			hand, fore = s.at(f"Bip001 {tag} Hand"), s.at(f"Bip001 {tag} Forearm")
			d = unit(hand - fore)
			self.block(f"Bip001 {tag} Hand", [hand, hand + d * 0.02, hand + d * 0.07, hand + d * 0.09], [0.020, 0.034, 0.036, 0.020], wood, power=2.6)
			self.block(f"Bip001 {tag} Hand", [hand + d * 0.03 + [0, 0, 0.02], hand + d * 0.055 + [0, 0, 0.05]], [0.014, 0.011], wood)
			foot = s.at(f"Bip001 {tag} Foot")
			self.block(f"Bip001 {tag} Foot", [foot + [0, -0.038, z] for z in (-0.06, -0.045, 0.02, 0.09, 0.115)], [0.022, 0.040, 0.044, 0.046, 0.026], wood, [0.026, 0.037, 0.037, 0.032, 0.018], up=(0, 1, 0), power=3)
		# The head: a stuffed ball with button eyes under a dented bucket.
		face = a.part(160, 120, lambda b: (b.fill("#efdcb6"), b.dot(0.40, 0.50, 0.038, 0.060, "#3a2a28"), b.dot(0.60, 0.50, 0.038, 0.060, "#3a2a28"), b.dot(0.392, 0.48, 0.012, 0.018, "#ffffff"), b.dot(0.592, 0.48, 0.012, 0.018, "#ffffff"),
			b.line([(0.42, 0.66), (0.46, 0.71, 0.54, 0.71, 0.58, 0.66)], "#5a3a30", 0.012), [b.line([(0.43 + 0.035 * k, 0.655 + 0.012 * (k % 4 > 0)), (0.43 + 0.035 * k, 0.70 + 0.012 * (k % 4 > 0))], "#5a3a30", 0.008) for k in range(5)],
			b.glow(0.33, 0.62, 0.05, 0.06, "#ff8a70", 0.6), b.glow(0.67, 0.62, 0.05, 0.06, "#ff8a70", 0.6)))
		head = s.one("Bip001 Head")
		self.block("Bip001 Neck", [(0, 1.20, 0), (0, 1.32, 0)], 0.026, wood)
		ball(self.m, (0, 1.435, 0.0), (0.135, 0.128, 0.130), head, face, 20, 13)
		if look.prop != "bucket":
			return self.wear("Bip001 Head", (0, 1.435, 0))
		rows = []
		for r, h in ((0.162, 1.470), (0.166, 1.474), (0.160, 1.480), (0.145, 1.56), (0.128, 1.645), (0.132, 1.652), (0.122, 1.660), (0.02, 1.655)):
			rows.append(np.stack([r * np.sin(angle), h + 0 * angle + 0.10 * r * np.sin(angle), r * np.cos(angle)], -1))
		self.m.grid(np.array(rows), head, tin)
		self.m.grid(np.array(rows[:1] + [rows[0] * [0.3, 1, 0.3] + [0, 0.02, 0]]), head, a.plain("#3f7480"), inside=False)
		handle = bend([(0.150, 1.545, 0.02), (0.205, 1.60, 0.06), (0.0, 1.70, 0.15), (-0.205, 1.57, 0.06), (-0.150, 1.515, 0.02)], 13)
		self.m.grid(closed_ends(tube(handle, 0.006, None, 6, up=(0, 0, 1))), head, red)


class GuardianMoves(Moves):
	"""Whoever strikes a guardian stands under the reach of its arms: a blow throws the hammer up, not forward through them."""
	THROWN_UP = dict(both=0, right=(-0.62, 0.10, 0.06), right_grip=((-0.25, 0.95, -0.20), (0.35, 0.0, 0.9)), right_elbow=(-0.9, -0.6, -0.3))

	def flinch(self, *name, **bearing):
		clip = super().flinch(*name, **bearing)
		clip.keys[:4] = [(t, pose(p, **self.THROWN_UP)) for t, p in clip.keys[:4]]
		return clip

	def pushed(self):
		return pose(super().pushed(), **self.THROWN_UP)


class BellGuardian(Construct):
	"""Stone limbs round the academy's cracked old bell; the blue light inside still keeps its hours."""
	style, mood, weight, scale, fine, moves = "heavy", "calm", 1.7, 2.05, 2, GuardianMoves
	shape = dict(arms=1.30, legs=0.74, wide=0.125, apart=0.055)
	layout = Layout(3.05, 0.95, has_face=False)

	@property
	def weapon(self):
		return WeaponLook("hammer", metal=light(self.look.stone, 0.1), handle="#5a4034", gold=self.look.brass, gem=self.look.glow, size=1.35)

	def parts(self):
		a, s, m, look = self.atlas, self.s, self.m, self.look
		trim = light(look.brass, 0.45, "#fff0b0")
		def rock(colour, moss=True):
			def draw(b):
				b.fill(colour)
				for k in range(26):
					x, y = (k * 0.618) % 1, (k * 0.377 + 0.1) % 1
					b.poly([(x, y), (x + 0.10, y + 0.03), (x + 0.08, y + 0.12), (x - 0.02, y + 0.09)], light(colour, 0.25) if k % 2 else dark(colour, 0.22), 0.45)
				for k in range(5):
					x = (k * 0.41 + 0.1) % 1
					b.line([(x, 0.2), (x + 0.06, 0.4), (x + 0.02, 0.55), (x + 0.09, 0.8)], dark(colour, 0.6), 0.012, 0.8)
				if moss:
					for k in range(12):
						b.dot((k / 12 + 0.02) % 1, 0.02 + 0.05 * (k % 3), 0.07, 0.07, look.moss if k % 2 else light(look.moss, 0.2))
			return draw
		stone, bare = a.part(96, 96, rock(look.stone)), a.part(96, 96, rock(light(look.stone, 0.18, "#ffffff"), False))
		brass = a.part(64, 48, lambda b: (b.fill(look.brass), b.fade(light(look.brass, 0.7), 0.5, 0.15, 0, 0.7), b.fade(dark(look.brass, 0.6), 0.6, 1.0, 0, 0.6)))
		blue = a.part(24, 24, lambda b: (b.fill(look.glow), b.glow(0.5, 0.5, 0.5, 0.5, "#ffffff", 0.9)))
		iris, pupil = dark(look.glow, 0.45), dark(look.glow, 0.85)
		eye = a.part(48, 32, lambda b: (b.fill(iris), b.dot(0.5, 0.5, 0.17, 0.36, look.glow), b.dot(0.5, 0.5, 0.075, 0.22, pupil), b.dot(0.545, 0.40, 0.026, 0.07, "#ffffff")))
		drop = 0.72 * (1 - self.shape["legs"])

		def bell(b):
			b.fill(look.brass)
			b.fade(light(look.brass, 0.7), 0.40, 0.20, 0, 0.55)
			b.fade(dark(look.brass, 0.65), 0.62, 1.0, 0, 0.6)
			for y, h in ((0.16, 0.02), (0.20, 0.012), (0.70, 0.02), (0.75, 0.045), (0.90, 0.03)):
				b.box(0, y, 1, h, trim)
			for k in range(16):
				b.dot((k + 0.5) / 16, 0.825, 0.012, 0.022, trim)
			b.dot(0.5, 0.46, 0.105, 0.165, "#5e3a28")
			b.dot(0.5, 0.46, 0.092, 0.145, look.glow)
			b.glow(0.5, 0.46, 0.09, 0.14, "#ffffff", 0.95, 0.2)
			b.star(0.5, 0.46, 0.080, dark(look.glow, 0.7), 4, 0.35, 1.6)
			for x, y in ((0.30, 0.45), (0.70, 0.45), (0.12, 0.45), (0.88, 0.45)):
				b.star(x, y, 0.040, trim, 8, 0.6, 1.6)
			crack = [(0.60, 0.98), (0.615, 0.86), (0.59, 0.78), (0.625, 0.66), (0.60, 0.58)]
			b.line(crack, "#4a2a20", 0.014)
			b.line(crack, look.glow, 0.005)
			for k in range(10):
				b.dot(0.02 + 0.035 * k, 0.02 + 0.02 * (k % 3), 0.05, 0.05, look.moss)
		h = np.array([1.31, 1.305, 1.28, 1.22, 1.12, 1.00, 0.90, 0.845, 0.825, 0.84]) - drop
		w = np.array([0.05, 0.13, 0.185, 0.215, 0.230, 0.245, 0.280, 0.315, 0.310, 0.27])
		angle = np.linspace(-np.pi, np.pi, 28, endpoint=False)
		rows = np.stack([w[:, None] * np.sin(angle), h[:, None] + 0 * angle, w[:, None] * 0.88 * np.cos(angle)], -1)
		chest = s.blend(["Bip001 Spine2", "Bip001 Spine1", "Bip001 Spine"], np.array([0.5, 0.3, 0.2]))
		m.grid(closed_ends(rows, True, True), chest, a.part(300, 150, bell))
		ball(m, (0, 0.86 - drop, 0), (0.185, 0.115, 0.16), s.one("Bip001 Pelvis"), stone, 14, 9, 0.05)
		# The head sits low between the shoulders: a stone mask under a crown of brass horns.
		head = s.one("Bip001 Head")
		c = np.array([0, 1.415 - drop, 0.055])
		horned = look.prop in ("garden", "flames", "wings", "halo")
		ball(m, c, (0.112, 0.105, 0.110), head, bare, 12, 9, 0.05)
		self.block("Bip001 Neck", [(0, 1.26 - drop, 0.01), (0, 1.36 - drop, 0.04)], [0.080, 0.072], bare)
		self.block("Bip001 Head", [c + [x, 0.046 - 0.25 * abs(x), 0.098 - abs(x) * 0.5] for x in (-0.10, -0.05, 0, 0.05, 0.10)], [0.014, 0.026, 0.030, 0.026, 0.014], bare, up=(0, 0, 1))
		self.block("Bip001 Head", [c + [0, -0.030, 0.085], c + [0, -0.075, 0.110], c + [0, -0.125, 0.090]], [0.062, 0.052, 0.020], stone, 0.03, up=(0, 0, 1), power=3)
		for side in (1, -1):
			ball(self.light, c + [side * 0.042, 0.008, 0.098], (0.022, 0.006 if look.prop == "nightcap" else 0.015, 0.016), head, eye, 10, 7)
			if horned:
				self.block("Bip001 Head", [c + [side * 0.075, 0.065, 0.02], c + [side * 0.165, 0.110, 0.02], c + [side * 0.205, 0.215, 0.03], c + [side * 0.165, 0.300, 0.05]], [0.036, 0.032, 0.022, 0.002], brass, rows=9)
		if horned:
			self.block("Bip001 Head", [c + [0, 0.085, 0.03], c + [0, 0.165, 0.02], c + [0, 0.225, 0.04]], [0.026, 0.020, 0.002], brass)
		for tag, side in SIDES:
			bone = {n: f"Bip001 {tag} {n}" for n in ("Clavicle", "UpperArm", "Forearm", "Hand", "Thigh", "Calf", "Foot", "Finger1", "Finger11", "Finger2", "Finger21", "Finger0", "Finger01")}
			p = {n: s.at(b) for n, b in bone.items()}
			shoulder = 0.5 * s.one(bone["UpperArm"]) + 0.5 * s.one(bone["Clavicle"])
			ball(m, p["UpperArm"] + [side * 0.010, 0.035, 0], (0.135, 0.112, 0.128), shoulder, stone, 14, 9, 0.06)
			ring = self.along(bone["UpperArm"], bone["Forearm"], 0.52, 0.66)
			self.block(bone["UpperArm"], self.along(bone["UpperArm"], bone["Forearm"], 0.1, 0.95), [0.070, 0.072, 0.066, 0.062, 0.055], bare)
			self.block(bone["UpperArm"], [ring[0], ring[0], ring[4], ring[4]], [0.066, 0.084, 0.084, 0.066], brass)
			d = unit(p["Hand"] - p["Forearm"])
			self.block(bone["Forearm"], [p["Forearm"] + d * t for t in (-0.05, -0.01, 0.08, 0.18, 0.255, 0.275)], [0.045, 0.076, 0.100, 0.122, 0.118, 0.080], stone, [0.045, 0.074, 0.094, 0.112, 0.110, 0.08], power=2.5)
			for t in (0.045, 0.225):
				r = 0.100 if t < 0.1 else 0.130
				self.block(bone["Forearm"], [p["Forearm"] + d * q for q in (t - 0.018, t - 0.016, t + 0.016, t + 0.018)], [r * 0.85, r, r, r * 0.85], brass, np.array([r * 0.85, r, r, r * 0.85]) * 0.94, power=2.5)
			ball(self.light, p["Forearm"] + d * 0.135 + np.array([side * 0.085, 0.075, 0]), (0.024, 0.024, 0.024), s.one(bone["Forearm"]), blue, 8, 6)
			self.block(bone["Hand"], [p["Hand"] + d * t for t in (-0.01, 0.02, 0.07, 0.10)], [0.050, 0.068, 0.070, 0.050], bare, [0.045, 0.050, 0.048, 0.035], up=np.cross(d, [0, 0, 1.0]), power=2.8)
			for first, second, z in (("Finger1", "Finger11", (0.022,)), ("Finger2", "Finger21", (-0.004, -0.034))):
				for dz in z:
					start = p[first] + [0, 0, dz - (0.018 if first == "Finger1" else -0.006) * 0]
					self.block(bone[first], [start, start + d * 0.034], 0.0185, bare, sides=7)
					self.block(bone[second], [start + d * 0.030, start + d * 0.072], [0.0185, 0.012], bare, sides=7)
			self.block(bone["Finger0"], [p["Finger0"], p["Finger01"]], [0.024, 0.020], bare, sides=7)
			self.block(bone["Finger01"], [p["Finger01"], p["Finger01"] + (p["Finger01"] - p["Finger0"]) * 0.9], [0.020, 0.012], bare, sides=7)
			ball(m, p["Thigh"] * 0.55 + p["Calf"] * 0.45 + [0, 0.02, 0], (0.088, 0.145, 0.092), s.one(bone["Thigh"]), stone, 12, 9, 0.05)
			self.block(bone["Calf"], self.along(bone["Calf"], bone["Foot"], -0.12, 0.95), [0.060, 0.088, 0.098, 0.104, 0.090], stone, power=2.5)
			knee = p["Calf"] + [0, 0, 0.066]
			ball(m, knee, (0.056, 0.062, 0.036), s.one(bone["Calf"]), brass, 10, 7)
			f = p["Foot"]
			self.block(bone["Foot"], [f + [0, -0.030, z] for z in (-0.10, -0.08, 0.02, 0.12, 0.165)], [0.060, 0.088, 0.100, 0.098, 0.060], bare, [0.030, 0.048, 0.048, 0.044, 0.028], up=(0, 1, 0), power=3)
			for x in (-0.055, 0.0, 0.055):
				ball(m, f + [x, -0.040, 0.165], (0.030, 0.032, 0.034), s.one(bone["Foot"]), bare, 8, 6)
		if look.prop != "garden":
			return self.wear("Bip001 Spine2" if horned else "Bip001 Head", c)
		# Somebody lives there: a little bush and flowers on one shoulder.
		top = s.at("Bip001 L UpperArm") + [0.02, 0.14, 0]
		w = 0.5 * s.one("Bip001 L UpperArm") + 0.5 * s.one("Bip001 L Clavicle")
		green = a.part(32, 32, lambda b: (b.fill("#7fae56"), b.glow(0.5, 0.2, 0.5, 0.4, "#c8e890", 0.8)))
		for k, (x, y, z, r) in enumerate(((0, 0, 0, 0.045), (0.045, -0.02, 0.03, 0.034), (-0.04, -0.015, 0.025, 0.036), (0.01, -0.015, -0.05, 0.036))):
			ball(m, top + [x, y, z], (r, r * 0.8, r), w, green, 8, 6, 0.08)
		pink, gold = a.plain("#ff9db8"), a.plain("#ffe27a")
		for x, y, z in ((0.0, 0.045, 0.01), (0.05, 0.012, 0.045), (-0.035, 0.02, 0.045)):
			for k in range(5):
				q = 2 * np.pi * k / 5
				ball(m, top + [x + 0.012 * np.cos(q), y, z + 0.012 * np.sin(q)], (0.009, 0.005, 0.009), w, pink, 6, 4)
			ball(m, top + [x, y + 0.004, z], (0.007, 0.006, 0.007), w, gold, 6, 4)


class CatalogueMoves(GuardianMoves):
	"""It walks as one walks a wardrobe, from one corner to the other, and throws what it keeps."""

	def __init__(self, style, mood, weight):
		super().__init__(style, mood, weight, {1: ("combo", "down"), 2: ("spell", 3), 3: ("slam", 1), 4: ("spell", 1)})
		self.rest = pose(self.rest, right=(-0.80, -0.34, 0.40), right_grip=((-0.18, 0.97, 0.12), (-0.5, -0.1, 0.85)), right_elbow=(-0.9, -0.6, -0.3), right_fist=1,	# as the stamp would reach the ground
			left_akimbo=(0,), left=(0.70, -0.62, 0.22), left_elbow=(0.9, -0.3, -0.4), left_fist=0.4)

	def rocking(self, clip, base, steps, tilt, lift):
		"""The weight goes to one foot, and the other corner swings ahead."""
		for k in range(8):
			side = np.sin(2 * np.pi * k / 8)
			right, left = max(0.0, side) * lift, max(0.0, -side) * lift
			stride = np.cos(2 * np.pi * k / 8) * steps
			clip.key(clip.length * k / 8, base, hip=(0.05 * side, -0.01 + 0.03 * abs(side), 0), hip_turn=(5, -16 * np.cos(2 * np.pi * k / 8), tilt * side), chest=(3, 0, -0.3 * tilt * side), head=(2, 8 * side, -0.6 * tilt * side),
				right_foot=(0, right, -stride), right_foot_turn=(0, 0, 0), left_foot=(0, left, stride), left_foot_turn=(0, 0, 0))
		return clip

	def run(self, name="Run", length=0.66, **_):
		arms = dict(both=0, right=(-0.62, -0.30, 0.42), right_grip=((-0.2, 0.95, 0.2), (0.2, -0.2, 0.9)), right_elbow=(-0.9, -0.5, -0.2), left=(0.66, -0.42, 0.36), left_elbow=(0.9, -0.5, -0.2), left_fist=0.3)
		clip = self.rocking(Clip(name, length, True), pose(self.guard, **arms), 0.13, 12, 0.10)
		return clip.event(0.02, "Foot", "R").event(0.02 + length / 2, "Foot", "L")

	def battle_idle(self, name="BattleIdle"):
		return self.rocking(Clip(name, 2.2, True), self.guard, 0.0, 3.5, 0.0)

	def slam(self, name, hits=1):
		clip = super().slam(name, hits)
		rise = [p["hip"][1] for _, p in clip.keys]
		for k, (t, p) in enumerate(clip.keys):
			if max(rise[k:k + 2]) > 0.2:	# short legs hang, or they would be drawn up through the drawers
				height = max(0.0, rise[k] - 0.03)
				clip.keys[k] = t, pose(p, right_foot=(0, height, -0.08), right_foot_turn=(20, 0, 0), left_foot=(0, height, -0.06), left_foot_turn=(15, 0, 0))
		return clip

	def all(self):
		"""Its legs are too short to crouch: knees would come out of the drawers."""
		for clip in super().all():
			if not clip.name.startswith(("Die", "Down", "AirBorne", "Sleep")):
				clip.keys = [(t, pose(p, hip=(p["hip"][0], max(p["hip"][1], -0.07 + 0.1 * p["hip"][1]), p["hip"][2]))) for t, p in clip.keys]
			yield clip

	def win_pose(self):
		"""The stamp goes up: somebody is late."""
		return pose(self.rest, chest=(-6, 0, 0), head=(-2, 0, 0), both=0, right=(-0.72, 0.66, 0.22), right_grip=((-0.22, 0.96, 0.14), (-0.5, 0.1, 0.85)), right_elbow=(-0.9, -0.3, -0.2),
			left_akimbo=(0,), left=(0.74, -0.50, 0.34), left_elbow=(0.9, -0.4, -0.3), left_fist=0.9)

	def spell(self, name, hits=1, *_):
		"""Cards from the top drawer, dealt one after the other."""
		g = self.guard
		clip = Clip(name, 9).key(0, g)
		fetch = pose(g, hip=(0, -0.02, 0), hip_turn=(-2, 14, 0), chest=(2, 10, 0), head=(16, 14, 0), both=0, left=(0.10, -0.28, 0.52), left_grip=((-0.6, 0.2, 0.7), (-0.2, -0.9, 0.1)), left_elbow=(1, -0.3, -0.2), left_fist=0.7)
		wind = pose(g, hip=(0, -0.04, -0.04), hip_turn=(-4, 26, 0), chest=(-6, 18, 0), head=(-2, -18, 0), both=0, left=(0.86, 0.30, -0.05), left_grip=((0.2, 0.9, 0.1), (0.3, 0.1, 0.9)), left_elbow=(0.7, -0.7, -0.4), left_fist=0.7)
		deal = pose(g, hip=(0, -0.08, 0.06), hip_turn=(10, -18, 0), chest=(10, -18, 0), head=(0, 16, 0), both=0, left=(0.20, 0.06, 0.98), left_grip=((-0.8, 0.3, 0.4), (0.1, -0.4, 0.9)), left_elbow=(0.8, -0.6, 0), left_fist=0.1)
		clip.key(0.32, fetch).key(0.52, fetch, head=(20, 10, 0)).event(0.30, "Sound", "draw")
		t = 0.52
		for _ in range(hits):
			clip.key(t + 0.20, wind).key(t + 0.32, deal).event(t + 0.27, "Projectile", "card").event(t + 0.24, "Sound", "swing")
			t += 0.36
		return self.finish(clip.key(t + 0.10, deal), t + 0.10, 0.5)


class Catalogue(Construct):
	"""The library's card catalogue on four short legs: rows of drawers, a stern reading lamp, and a stamp for whoever is late."""
	style, mood, weight, scale, fine, moves = "sword", "calm", 1.45, 2.25, 2, CatalogueMoves
	shape = dict(arms=1.22, legs=0.50, wide=0.205, apart=0.075)
	layout = Layout(3.05, 0.95, has_face=False)

	@property
	def weapon(self):
		return WeaponLook("stamp", handle=dark(self.look.wood, 0.25), gold=self.look.brass, gem="#d8384a", size=1.35)

	def crate(self, weights, low, high, area, bevel=0.010, mesh=None):
		"""A box with flat sides and edges that catch the light."""
		(x0, y0, z0), (x1, y1, z1) = low, high

		def ring(y, inset):
			a, b, c, d = x0 + inset, x1 - inset, z0 + inset, z1 - inset
			return [(a + bevel, y, c), (b - bevel, y, c), (b, y, c + bevel), (b, y, d - bevel), (b - bevel, y, d), (a + bevel, y, d), (a, y, d - bevel), (a, y, c + bevel)]
		rows = np.array([ring(y1, bevel), ring(y1 - bevel, 0), ring(y0 + bevel, 0), ring(y0, bevel)])
		(mesh or self.m).grid(closed_ends(rows), weights, area)

	def front(self, weights, low, high, z, area):
		(x0, y0), (x1, y1) = low, high
		self.m.grid([[(x0, y1, z), (x1, y1, z)], [(x0, y0, z), (x1, y0, z)]], weights, area, closed=False, out=(0, 0, 1))

	def parts(self):
		a, s, m, look = self.atlas, self.s, self.m, self.look
		deep, pale, paper = dark(look.wood, 0.35), look.front, "#fff4d8"

		def grain(colour):
			def draw(b):
				b.fill(colour)
				b.fade(light(colour, 0.25), 0.5, 0.0, 0, 0.5)
				for k in range(12):
					x = (k + 0.5) / 12
					b.line([(x, 0), (x + 0.02, 0.35, x - 0.03, 0.65, x + 0.01, 1)], dark(colour, 0.3), 0.010, 0.55)
			return draw

		def drawer(mark):
			def draw(b):
				b.fill(deep)
				b.box(0.035, 0.05, 0.93, 0.90, pale)
				b.fade(light(pale, 0.4), 0.55, 0.0, 0, 0.45)
				b.box(0.085, 0.12, 0.83, 0.76, dark(pale, 0.16))
				b.box(0.24, 0.18, 0.52, 0.34, dark(look.brass, 0.35))
				b.box(0.26, 0.20, 0.48, 0.30, look.brass)
				b.box(0.30, 0.245, 0.40, 0.21, paper)
				for k in range(2):
					b.line([(0.33, 0.31 + 0.075 * k), (0.45 + 0.07 * ((mark + k) % 4), 0.31 + 0.075 * k)], "#5a4a5a", 0.022)
				if mark == 2:	# overdue
					b.box(0.56, 0.29, 0.11, 0.10, "#d8384a")
			return draw
		def notices(b):
			b.fill(look.wood)
			for x in (0.02, 0.27, 0.52, 0.77):
				b.box(x, 0.02, 0.21, 0.96, light(look.wood, 0.12, pale))
			for x, y, turn, red in ((0.16, 0.20, 0.02, 1), (0.52, 0.14, -0.03, 0), (0.34, 0.46, 0.03, 1), (0.66, 0.52, -0.02, 1), (0.14, 0.70, -0.02, 0)):
				b.poly([(x, y), (x + 0.20, y + turn), (x + 0.20 - turn, y + 0.24 + turn), (x - turn, y + 0.24)], paper)
				b.line([(x + 0.04, y + 0.08), (x + 0.15, y + 0.08 + turn * 0.7)], "#5a4a5a", 0.014)
				b.line([(x + 0.04, y + 0.13), (x + 0.12, y + 0.13 + turn * 0.5)], "#5a4a5a", 0.014)
				if red:
					b.dot(x + 0.13, y + 0.18, 0.035, 0.035, "#d8384a")
		wood, dull, edge = a.part(128, 96, grain(look.wood)), a.part(64, 64, grain(deep)), a.part(96, 24, grain(pale))
		brass = a.part(32, 32, lambda b: (b.fill(look.brass), b.fade(light(look.brass, 0.7), 0.5, 0.1, 0, 0.8), b.fade(dark(look.brass, 0.5), 0.6, 1.0, 0, 0.6)))
		labels = [a.part(72, 56, drawer(k)) for k in range(3)]
		cards = a.part(48, 24, lambda b: (b.fill(paper), [b.line([(x, 0), (x, 1)], "#c8b48c", 0.012) for x in np.linspace(0.04, 0.96, 12)]))
		inside = a.plain(look.glow)
		drop = 0.72 * (1 - self.shape["legs"])
		chest = s.blend(["Bip001 Spine2", "Bip001 Spine1", "Bip001 Spine"], np.array([0.4, 0.3, 0.3]))
		bottom, top, w, d = 0.69 - drop, 1.335 - drop, 0.285, 0.150
		self.crate(chest, (-w, bottom, -d), (w, top, d), wood)
		for side in (1, -1):
			for y in (bottom + 0.05, top - 0.03):
				self.crate(chest, (side * w - 0.022, y - 0.030, -d - 0.006), (side * w + 0.022, y + 0.030, d + 0.008), brass, 0.004)
		# On its back the notices that nobody has answered.
		m.grid([[(w - 0.02, top - 0.03, -d - 0.002), (0.02 - w, top - 0.03, -d - 0.002)], [(w - 0.02, bottom + 0.04, -d - 0.002), (0.02 - w, bottom + 0.04, -d - 0.002)]], chest, a.part(128, 128, notices), closed=False, out=(0, 0, -1))
		self.crate(chest, (-w - 0.022, bottom - 0.022, -d - 0.018), (w + 0.022, bottom + 0.035, d + 0.030), dull)
		self.crate(chest, (-w - 0.030, top - 0.012, -d - 0.024), (w + 0.030, top + 0.024, d + 0.042), edge)
		# Four rows of three drawers. Some stand open, and light and cards look out.
		rows, columns, rim, gap = 4, 3, 0.018, 0.008
		height, width = (top - bottom - 0.075) / rows, (2 * w - 2 * rim) / columns
		for row in range(rows):
			for column in range(columns):
				out = {(0, 0): 0.105, (1, 2): 0.060, (2, 1): 0.135, (3, 0): 0.045}.get((row, column), 0.012)
				x0, y0 = -w + rim + width * column + gap / 2, bottom + 0.045 + height * (rows - 1 - row) + gap / 2
				x1, y1 = x0 + width - gap, y0 + height - gap
				self.crate(chest, (x0, y0, d - 0.02), (x1, y1, d + out), dull, 0.005)
				self.front(chest, (x0 + 0.002, y0 + 0.002), (x1 - 0.002, y1 - 0.002), d + out + 0.0015, labels[(row * columns + column + row) % 3])
				ball(m, ((x0 + x1) / 2, y0 + 0.26 * height, d + out + 0.012), (0.013, 0.013, 0.013), chest, brass, 7, 5)
				if out > 0.05:
					self.crate(chest, (x0 + 0.016, y1 - 0.01, d), (x1 - 0.016, y1 + 0.022, d + out - 0.022), cards, 0.003)
					self.crate(chest, (x0 + 0.008, y1 - 0.006, d), (x1 - 0.008, y1 + 0.002, d + out - 0.010), inside, 0.002, self.light)
		self.lamp(top, brass)
		for tag, side in SIDES:
			self.limbs(tag, side, wood, dull, brass, labels[2], cards, drop)

	def lamp(self, top, brass):
		"""The head: a brass neck, a bulb with a look of its own, spectacles, and a green shade as a hat."""
		a, s, look = self.atlas, self.s, self.look
		head = s.one("Bip001 Head")
		c = np.array([0, top + 0.165, 0.050])
		self.block("Bip001 Neck", [(0, top, -0.03), (0, top + 0.02, -0.03)], [0.085, 0.060], brass, sides=14)
		self.block("Bip001 Neck", [(0, top + 0.01, -0.03), (0, top + 0.06, -0.055), (0, top + 0.14, -0.045)], 0.020, brass, rows=7)

		def bulb(b):
			b.fill(look.glow)
			b.glow(0.5, 0.45, 0.25, 0.5, "#ffffff", 0.9)
			for x in (0.428, 0.572):
				b.dot(x, 0.54, 0.025, 0.085, "#4a2a18")
				b.dot(x + 0.008, 0.505, 0.009, 0.028, "#ffffff")
			b.line([(0.395, 0.385), (0.462, 0.425)], "#4a2a18", 0.022)	# it has seen this before
			b.line([(0.605, 0.385), (0.538, 0.425)], "#4a2a18", 0.022)
			b.line([(0.474, 0.755), (0.5, 0.725, 0.5, 0.725, 0.526, 0.755)], "#4a2a18", 0.020)
		ball(self.light, c, (0.135, 0.125, 0.125), head, a.part(192, 96, bulb), 20, 13)
		kit = props.Kit(self.m, a, head, c)
		for side in (1, -1):
			kit.ring((side * 0.057, -0.010, 0.122), 0.043, 0.0065, look.brass)
		kit.rod([(-0.015, -0.002, 0.132), (0.015, -0.002, 0.132)], 0.006, look.brass)
		# A trough of green glass, as on any reading desk.
		q = np.linspace(0, np.pi, 11)
		arc = np.stack([0 * q, np.sin(q), np.cos(q)], -1)
		trough = lambda size, ends: np.array([arc * [1, 0.130 * k * size, 0.165 * k * size] + [x, 0.050, -0.010] for x, k in ends]) + c
		ends = [(-0.232, 0.55), (-0.226, 0.82), (-0.200, 0.97), (-0.10, 1), (0.10, 1), (0.200, 0.97), (0.226, 0.82), (0.232, 0.55)]
		glass = a.part(64, 64, lambda b: (b.fill(look.shade), b.box(0.24, 0.10, 0.10, 0.80, light(look.shade, 0.6, "#e8ffe0"), 0.8), b.box(0, 0, 0.055, 1, look.brass), b.box(0.945, 0, 0.055, 1, look.brass)))
		self.m.grid(closed_ends(trough(1, ends)), head, glass)
		kit.rod([(0, 0.165, -0.010), (0, 0.200, -0.010)], [0.045, 0.026], look.brass, sides=10)
		kit.ball((0, 0.212, -0.010), 0.024, look.brass)
		kit.rod([(0.175, 0.055, 0.04), (0.175, -0.085, 0.04)], 0.0045, look.brass, sides=5)	# the chain that nobody dares to pull
		kit.ball((0.175, -0.10, 0.04), 0.017, look.brass)

	def limbs(self, tag, side, wood, dull, brass, label, cards, drop):
		"""Arms that end in a drawer each, and the turned legs of old furniture."""
		s, m = self.s, self.m
		bone = {n: f"Bip001 {tag} {n}" for n in ("Clavicle", "UpperArm", "Forearm", "Hand", "Thigh", "Calf", "Foot", "Finger1", "Finger11", "Finger2", "Finger21", "Finger0", "Finger01")}
		p = {n: s.at(b) for n, b in bone.items()}
		ball(m, p["UpperArm"], (0.062, 0.062, 0.062), 0.5 * s.one(bone["UpperArm"]) + 0.5 * s.one(bone["Clavicle"]), brass, 12, 9)
		self.block(bone["UpperArm"], self.along(bone["UpperArm"], bone["Forearm"], 0.1, 0.95), [0.030, 0.046, 0.030, 0.044, 0.030], wood, sides=10)
		ball(m, p["Forearm"], (0.046, 0.046, 0.046), s.one(bone["Forearm"]), brass, 10, 7)
		d = unit(p["Hand"] - p["Forearm"])
		self.block(bone["Forearm"], [p["Forearm"] + d * t for t in (0.03, 0.035, 0.235, 0.24)], [0.062, 0.070, 0.082, 0.076], wood, [0.050, 0.058, 0.068, 0.062], sides=16, power=7)
		self.block(bone["Forearm"], [p["Forearm"] + d * t for t in (0.205, 0.207, 0.228, 0.230)], [0.084, 0.090, 0.090, 0.084], brass, [0.070, 0.076, 0.076, 0.070], sides=16, power=7)
		self.block(bone["Hand"], [p["Hand"] + d * t for t in (-0.01, 0.02, 0.07, 0.10)], [0.038, 0.054, 0.058, 0.042], brass, [0.034, 0.040, 0.038, 0.030], up=np.cross(d, [0, 0, 1.0]), power=2.8)
		for first, second, places in (("Finger1", "Finger11", (0.020,)), ("Finger2", "Finger21", (-0.004, -0.030))):
			for z in places:
				start = p[first] + [0, 0, z - 0.018 if first == "Finger1" else z + 0.006]
				self.block(bone[first], [start, start + d * 0.036], 0.016, brass, sides=7)
				self.block(bone[second], [start + d * 0.032, start + d * 0.074], [0.016, 0.010], brass, sides=7)
		self.block(bone["Finger0"], [p["Finger0"], p["Finger01"]], [0.021, 0.018], brass, sides=7)
		self.block(bone["Finger01"], [p["Finger01"], p["Finger01"] + (p["Finger01"] - p["Finger0"]) * 0.9], [0.018, 0.010], brass, sides=7)
		self.block(bone["Thigh"], self.along(bone["Thigh"], bone["Calf"], 0.0, 1.0), [0.066, 0.074, 0.046], dull, sides=12)
		ball(m, p["Calf"], (0.056, 0.044, 0.056), s.one(bone["Calf"]), brass, 12, 7)
		self.block(bone["Calf"], self.along(bone["Calf"], bone["Foot"], 0.05, 1.0), [0.040, 0.062, 0.058, 0.036, 0.044], wood, sides=12)
		f = p["Foot"]
		ball(m, f + [0, -0.026, 0.010], (0.062, 0.052, 0.062), s.one(bone["Foot"]), brass, 12, 7)
		for x in (-0.042, 0.0, 0.042):	# a claw on a ball
			self.block(bone["Foot"], [f + [x * 0.6, 0.010, 0.045], f + [x, -0.006, 0.085], f + [x * 1.1, -0.062, 0.092]], [0.018, 0.019, 0.006], dull, sides=7, up=(1, 0, 0), rows=6)


# ---- the pudding ------------------------------------------------------------------------------------------------

class Pudding:
	"""
	A soft body has no limbs to pose. Each movement says how high it hops, how flat it is pressed and where it
	leans; a ring of bones carries the belly out when the top comes down, so that the volume seems to stay.
	"""
	RING = 8
	layout = Layout(0.72, 0.34)
	CHANNELS = dict(hop=0.0, tall=1.0, ahead=0.0, aside=0.0, turn=0.0, roll=0.0, pitch=0.0, wide=0.0)

	def __init__(self, name, title, look):
		self.name, self.title, self.look = name, title, look

	def skeleton(self):
		s = Skeleton()
		s.add("Bip001", None, (0, 0.02, 0))
		s.add("Bip001 Spine", "Bip001", (0, 0.22, 0))
		s.add("Bip001 Neck", "Bip001 Spine", (0, 0.42, 0))
		s.add("Bip001 Head", "Bip001 Neck", (0, 0.56, 0))
		for k in range(self.RING):
			a = 2 * np.pi * k / self.RING
			s.add(f"Bone_Belly{k}", "Bip001", (0.30 * np.sin(a), 0.16, 0.30 * np.cos(a)))
		s.add("Bone_cam", "Bip001", (0, 0.4, 0))
		s.add("Bone_BottomRoot", None, (0, 0, 0))
		return s

	def make(self, path, coarse=False):
		s = self.s = self.skeleton()
		a, look = Atlas(512), self.look
		n = len(s.names)
		body, face, worn = Mesh("body", "Body", n, coarse), Mesh("face", "Face", n), Mesh("hat", "Body", n, coarse)
		y = np.array([0.0, 0.012, 0.05, 0.12, 0.20, 0.28, 0.36, 0.44, 0.50, 0.545, 0.565, 0.572])
		w = np.array([0.22, 0.290, 0.330, 0.338, 0.325, 0.302, 0.275, 0.246, 0.215, 0.165, 0.09, 0.01])
		angle = np.linspace(-np.pi, np.pi, 32, endpoint=False)
		drip = 0.035 * np.sin(angle * 5 + 0.6) + 0.022 * np.sin(angle * 9)

		def weights(points):
			h = points[..., 1]
			up = [smooth(0.30, 0.05, h), np.exp(-((h - 0.24) / 0.10) ** 2), np.exp(-((h - 0.42) / 0.09) ** 2), smooth(0.44, 0.57, h)]
			names = ["Bip001", "Bip001 Spine", "Bip001 Neck", "Bip001 Head"]
			turn_ = np.arctan2(points[..., 0], points[..., 2]) / (2 * np.pi) * self.RING
			far = np.hypot(points[..., 0], points[..., 2]) / 0.33
			amounts = up
			for k in range(self.RING):
				gap = np.abs((turn_ - k + self.RING / 2) % self.RING - self.RING / 2)
				amounts.append(1.6 * np.clip(1 - gap, 0, 1) * np.exp(-((h - 0.15) / 0.13) ** 2) * smooth(0.2, 0.8, far))
				names.append(f"Bone_Belly{k}")
			return s.blend(names, np.stack(amounts, -1) + 1e-9)

		def custard(b):
			b.fill(look.body)
			b.fade(light(look.body, 0.6), 0.62, 0.50, 0, 0.6)
			b.fade(look.foot, 0.70, 1.0, 0, 0.7)
			b.box(0, 0, 1, 0.20, dark(look.sauce, 0.25))
			points = [(0, 0.0)] + [(x, 0.285 + 0.085 * np.sin((x * 2 - 1) * np.pi * 5 + 0.6) + 0.05 * np.sin((x * 2 - 1) * np.pi * 9)) for x in np.linspace(0, 1, 90)] + [(1, 0.0)]
			b.poly(points, dark(look.sauce, 0.25))
			b.poly([(x, v - 0.025 if 0 < k < 91 else v) for k, (x, v) in enumerate(points)], look.sauce)
			for x, v, r in ((0.42, 0.10, 0.035), (0.60, 0.14, 0.02), (0.15, 0.12, 0.03), (0.85, 0.09, 0.03)):
				b.dot(x, v, r, r * 0.8, "#ffd9a0", 0.8)
			for x, v in ((0.36, 0.47), (0.12, 0.5), (0.70, 0.5), (0.88, 0.46)):
				b.dot(x, v, 0.018, 0.055, "#fffbe0", 0.85)
		skin = a.part(440, 220, custard)
		rows = np.stack([w[:, None] * np.sin(angle), y[:, None] + 0 * angle, w[:, None] * np.cos(angle)], -1)
		rows = rows[::-1]
		body.grid(closed_ends(rows), weights(closed_ends(rows)), skin)

		def front(x, h, lift):
			r = np.interp(h, y, w)
			return np.stack([x, h + 0 * x, np.sqrt(np.maximum(r ** 2 - x ** 2, 0)) + lift], -1)

		def sign(x, h, rx, ry, area, lift, shapes=()):
			"""A round spot on the front; shapes press it flat or widen it."""
			q, t = np.linspace(0, 2 * np.pi, 17), np.linspace(0, 1, 4)[:, None]
			def lay(sx, sy, dy=0.0):
				return front(x + rx * sx * t * np.cos(q), h + dy + ry * sy * t * np.sin(q), lift)
			base = lay(1, 1)
			first = face.grid(base, weights(base), closed=False, out=(0, 0, 1), uvs=in_area(area, np.stack([0.5 + 0.5 * t * np.cos(q), 0.5 - 0.5 * t * np.sin(q)], -1)))
			for name, change in dict(shapes).items():
				face.shape(name, first, lay(*change) - base)

		eye = a.part(64, 80, lambda b: (b.fill("#4a2418"), b.glow(0.5, 0.85, 0.5, 0.35, "#c8743c", 0.9), b.dot(0.36, 0.27, 0.17, 0.15, "#ffffff"), b.dot(0.66, 0.70, 0.09, 0.08, "#ffffff", 0.9)))
		for m in (1, -1):
			sign(m * 0.095, 0.265, 0.034, 0.046, eye, 0.004, {"Blink": (1.15, 0.10), "FaceSmile": (1.1, 0.16, 0.006), "FaceAngry": (1, 0.62, -0.01), "FaceSurprise": (1.15, 1.2), "FaceSad": (0.9, 0.6, -0.008)})
			sign(m * 0.160, 0.215, 0.030, 0.017, a.part(24, 24, lambda b: (b.fill(mix(look.body, look.foot, 0.15)), b.glow(0.5, 0.5, 0.5, 0.5, "#ff7a5c", 0.95, 0.3))), 0.003)
		sign(0.0, 0.212, 0.030, 0.013, a.part(48, 32, lambda b: (b.fill("#7a2c24"), b.dot(0.5, 0.80, 0.34, 0.35, "#ff8a80"))), 0.004, {"MouthA": (1.1, 2.1, -0.010), "MouthSmile": (1.5, 1.9, -0.008), "MouthAngry": (1.2, 0.7), "MouthSad": (0.7, 0.5), "MouthO": (0.6, 1.6)})

		if look.prop == "cap":
			self.cap(worn, a, angle)
		else:
			getattr(props, look.prop)(props.Kit(worn, a, s.one("Bip001 Head"), (0, 0.565, 0)), look)

		glb = Glb({"name": self.name, "title": self.title, "style": "pudding"})
		picture = glb.picture(self.name + "_base", a.png())
		flesh = glb.material("Body", picture, extras=toon("Body", (0.86, 0.66, 0.62), (0.42, 0.22, 0.16), 0.0026))
		features = glb.material("Face", picture, extras=toon("Face", (1, 1, 1), (0.4, 0.2, 0.2), _EnableOutline=0))
		joints, skinned = add_bones(glb, s)
		nodes = [glb.node(m.name, None, mesh=glb.mesh(m, t), skin=skinned) for m, t in ((body, flesh), (worn, flesh), (face, features))]
		if not coarse and not look.name:
			for clip in self.clips():
				self.write(clip, glb, joints, nodes[2])
		glb.save(path)
		return glb

	def cap(self, worn, a, angle):
		"""A graduate's cap: it sat in on every lesson."""
		top = self.s.one("Bip001 Head")
		navy = a.part(32, 32, lambda b: (b.fill("#2c3768"), b.fade("#5a6ab0", 0.5, 0, 0, 0.5)))
		ring = lambda r, h: np.stack([r * np.sin(angle), h + 0 * angle, r * np.cos(angle)], -1)
		worn.grid(closed_ends(np.array([ring(0.120, 0.535), ring(0.124, 0.560), ring(0.118, 0.615)])), top, navy)
		corner = np.linspace(0, 2 * np.pi, 4, endpoint=False) + np.pi / 4 + 0.35
		plate = np.array([np.stack([r * np.sin(corner), h + 0 * corner, r * np.cos(corner)], -1) for r, h in ((0.02, 0.612), (0.225, 0.612), (0.232, 0.619), (0.225, 0.627), (0.02, 0.627))])
		for side in range(4):	# each edge on its own, or the soft normals would round the board
			q = np.array([side, (side + 1) % 4])
			worn.grid(plate[1:4][:, q], top, navy, closed=False, out=plate[2][q].mean(axis=0) * [1, 0, 1])
		for k, out in ((0, -1.0), (4, 1.0)):
			p = plate[k + (1 if k == 0 else -1)]
			worn.grid(np.array([[p[0], p[1]], [p[3], p[2]]]), top, navy, closed=False, out=(0, out, 0))
		gold = a.plain("#ffcf4a")
		cord = bend([(0, 0.632, 0), (0.10, 0.634, 0.10), (0.155, 0.620, 0.150), (0.162, 0.545, 0.158), (0.165, 0.500, 0.162)], 10)
		worn.grid(closed_ends(tube(cord, [0.007] * 8 + [0.016, 0.020], None, 6, up=(0, 0, 1))), top, gold)
		ball(worn, (0, 0.632, 0), (0.016, 0.010, 0.016), top, gold, 8, 6)

	def write(self, clip, glb, joints, face):
		"""name, length, loop, keys {time: channels}, faces {time: shapes}, events"""
		name, length, loop, keys, faces, events = clip
		frames = int(round(length * RATE)) + 1
		t = np.linspace(0, length, frames)
		times = np.array(sorted(keys))
		c = {}
		for channel, rest in self.CHANNELS.items():
			v = np.array([keys[k].get(channel, rest) for k in times], float)
			k = times
			if k[-1] < length:
				k, v = np.append(k, length), np.append(v, v[0] if loop else v[-1])
			c[channel] = through(k, v, t, loop)
		# The top follows the foot a little later and trembles on.
		late = np.interp((t - 0.05) % length if loop else np.maximum(t - 0.05, 0), t, c["tall"])
		s = self.s
		rest = dict(zip(s.names, s.points))
		q = quat(turn(np.stack([c["pitch"], c["turn"], c["roll"]], -1)))
		lean = quat(turn(np.stack([c["ahead"] * 26, 0 * t, -c["aside"] * 26], -1)))
		out = np.clip(1 / np.sqrt(np.maximum(c["tall"], 0.2)) - 1, -0.4, 0.9) + c["wide"]
		moved = {"Bip001": np.stack([0 * t, c["hop"] + 0.02, 0 * t], -1)}
		for bone, parent in (("Bip001 Spine", "Bip001"), ("Bip001 Neck", "Bip001 Spine"), ("Bip001 Head", "Bip001 Neck")):
			stretch_ = c["tall"] if bone.endswith("Spine") else late
			moved[bone] = (rest[bone] - rest[parent])[None] * stretch_[:, None]
		tracks = []
		for k in range(self.RING):
			p = rest[f"Bone_Belly{k}"] - rest["Bip001"]
			moved[f"Bone_Belly{k}"] = p * np.stack([1 + out, c["tall"], 1 + out], -1)
		for bone, values in moved.items():
			keep = thinned(values[:, None], 0.0008)[0]
			tracks.append((joints[s.index(bone)], "translation", t[keep], values[keep]))
		for bone, values in (("Bip001", q), ("Bip001 Spine", lean), ("Bip001 Neck", lean)):
			keep = thinned(values[:, None], 0.0016)[0]
			if len(keep) > 1 or values[0, 3] < 0.99999:
				tracks.append((joints[s.index(bone)], "rotation", t[keep], values[keep]))
		if faces:
			names = glb.json["meshes"][glb.json["nodes"][face]["mesh"]]["extras"]["targetNames"]
			k = sorted(faces)
			at, values = list(k), [[faces[x].get(n, 0.0) for n in names] for x in k]
			if at[0] > 0:
				at, values = [0.0] + at, [values[-1] if loop else values[0]] + values
			if at[-1] < length:
				at, values = at + [length], values + [values[0] if loop else values[-1]]
			tracks.append((face, "weights", np.array(at), np.array(values, float).reshape(-1)))
		glb.clip(name, tracks, {"length": round(length, 4), "loop": loop, "showWeapon": True, "frameRate": RATE, "events": [{"time": a, "kind": b, "name": d} for a, b, d in events]})

	def clips(self):
		flat, tall, rest = dict(tall=0.72), dict(tall=1.18), {}
		blink = lambda t: {t - 0.06: {}, t: {"Blink": 1}, t + 0.05: {"Blink": 1}, t + 0.14: {}}
		hurt, fierce, glad = {"FaceSad": 1, "MouthO": 1}, {"FaceAngry": 1, "MouthA": 1}, {"FaceSmile": 1, "MouthSmile": 1}
		yield "Idle01", 2.4, True, {0: rest, 0.6: dict(tall=1.05, aside=0.05), 1.2: dict(tall=0.97), 1.8: dict(tall=1.05, aside=-0.05)}, blink(1.5), []
		yield "BattleIdle", 1.2, True, {0: dict(tall=0.92), 0.3: dict(tall=1.08, hop=0.02), 0.6: dict(tall=0.92), 0.9: dict(tall=1.08, hop=0.02)}, {0: {"FaceAngry": 0.4}}, []
		yield "TurnStart", 0.9, False, {0: rest, 0.2: flat, 0.42: dict(tall=1.25, hop=0.10), 0.62: dict(tall=0.82), 0.9: rest}, {0.2: {}, 0.4: glad, 0.9: {}}, [(0.3, "Effect", "ready")]
		yield "BuffResponse", 0.8, False, {0: rest, 0.16: flat, 0.36: dict(tall=1.2, turn=180), 0.6: dict(tall=0.9, turn=360), 0.8: dict(turn=360)}, {0: {}, 0.3: glad, 0.8: {}}, []
		run = {0: dict(tall=0.72, ahead=0.1), 0.14: dict(tall=1.20, hop=0.16, ahead=0.35), 0.26: dict(tall=1.08, hop=0.20, ahead=0.1), 0.38: dict(tall=1.05, hop=0.08, ahead=-0.1)}
		yield "Run", 0.5, True, run, {0: {"FaceAngry": 0.4}}, [(0.0, "Foot", "")]
		yield "RunStop", 0.6, False, {0: dict(tall=1.05, hop=0.08), 0.10: dict(tall=0.62, ahead=0.3), 0.28: dict(tall=1.15, ahead=-0.12), 0.44: dict(tall=0.94), 0.6: rest}, {}, [(0.08, "Effect", "dust")]
		for name in ("Dash", "RelationDash", "BackDash", "RelationBackDash"):
			d = -0.4 if "Back" in name else 0.5
			yield name, 0.4, True, {0: dict(tall=0.85, hop=0.12, ahead=d), 0.2: dict(tall=0.88, hop=0.13, ahead=d)}, {0: {"FaceAngry": 0.6}}, []
		for name, d in (("Dash", 0.5), ("BackDash", -0.4)):
			yield name + "Start", 0.24, False, {0: rest, 0.12: flat, 0.24: dict(tall=0.85, hop=0.12, ahead=d)}, {}, []
			yield name + "End", 0.4, False, {0: dict(tall=0.85, hop=0.12, ahead=d), 0.12: dict(tall=0.65), 0.26: dict(tall=1.1), 0.4: rest}, {}, []
		for name, change in (("HitS01", dict(tall=0.80, ahead=-0.7)), ("HitS02", dict(tall=0.85, aside=0.7)), ("HitS03", dict(tall=0.85, aside=-0.7)), ("HitS04", dict(tall=0.55)), ("SlashL", dict(tall=0.9, aside=-0.9, turn=-35)), ("SlashR", dict(tall=0.9, aside=0.9, turn=35))):
			back = {k: v * -0.35 if k != "tall" else 1.12 for k, v in change.items()}
			yield name, 0.55, False, {0: {k: v * 0.8 if k != "tall" else v for k, v in change.items()}, 0.06: change, 0.22: back, 0.38: {k: v * -0.3 if k != "tall" else 0.96 for k, v in back.items()}, 0.55: rest}, {0: hurt, 0.3: hurt, 0.55: {}}, []
		pushed, float_ = dict(tall=0.78, ahead=-0.6), dict(hop=0.10, tall=1.05, pitch=-50)
		yield "KnockBackStart", 0.24, False, {0: dict(tall=0.7, ahead=-0.3), 0.1: dict(tall=0.72, ahead=-0.8), 0.24: pushed}, {0: hurt}, [(0.04, "Effect", "dust")]
		yield "KnockBackIdle", 0.4, True, {0: pushed, 0.2: dict(tall=0.84, ahead=-0.55)}, {0: hurt}, []
		yield "KnockBackHit", 0.3, False, {0: dict(tall=0.55, ahead=-0.9), 0.1: dict(tall=0.6, ahead=-0.95), 0.3: pushed}, {0: hurt}, []
		yield "KnockBackEnd", 0.6, False, {0: pushed, 0.16: dict(tall=0.75, ahead=0.3), 0.34: dict(tall=1.14, ahead=-0.1), 0.6: rest}, {0: hurt, 0.6: {}}, []
		yield "KnockBack", 0.9, False, {0: dict(tall=0.7, ahead=-0.5), 0.1: dict(tall=0.72, ahead=-0.8), 0.4: pushed, 0.56: dict(tall=0.78, ahead=0.3), 0.72: dict(tall=1.1), 0.9: rest}, {0: hurt, 0.9: {}}, []
		yield "AirBorneStart", 0.3, False, {0: dict(tall=0.6), 0.12: dict(tall=1.3, pitch=-25), 0.3: float_}, {0: hurt}, []
		yield "AirBorneIdle", 0.8, True, {0: float_, 0.4: dict(hop=0.12, tall=0.95, pitch=-58)}, {0: hurt}, []
		yield "AirBorneHit", 0.3, False, {0: dict(hop=0.14, tall=0.6, pitch=-30), 0.1: dict(hop=0.16, tall=0.65, pitch=-25), 0.3: float_}, {0: hurt}, []
		landing = {0.14: dict(tall=0.42), 0.30: dict(tall=1.15, hop=0.08), 0.46: dict(tall=0.66), 0.66: dict(tall=1.10), 0.84: dict(tall=0.94), 1.0: rest}
		yield "AirBorneEnd", 1.0, False, {0: float_, **landing}, {0: hurt, 1.0: {}}, [(0.13, "Effect", "dust"), (0.13, "Sound", "splat")]
		yield "AirBorne", 1.5, False, {0: dict(tall=0.6), 0.2: dict(tall=1.25, hop=0.5, pitch=-30), 0.34: dict(hop=0.6, pitch=-50), **{0.5 + k: v for k, v in landing.items()}}, {0: hurt, 1.5: {}}, [(0.63, "Effect", "dust")]
		yield "DownStart", 0.34, False, {0: dict(tall=0.7), 0.12: dict(tall=0.38), 0.34: float_}, {0: hurt}, [(0.12, "Effect", "dust")]
		yield "Down", 1.1, False, {0: dict(tall=0.7), 0.1: dict(tall=0.38), 0.5: dict(tall=0.45), 0.75: dict(tall=1.12), 0.9: dict(tall=0.95), 1.1: rest}, {0: hurt, 1.1: {}}, []
		yield "Evade", 0.6, False, {0: rest, 0.12: dict(tall=1.3, aside=0.9, wide=-0.15), 0.3: dict(tall=1.2, aside=0.8, wide=-0.1), 0.45: dict(tall=0.9, aside=-0.1), 0.6: rest}, {0: {}, 0.15: glad, 0.6: {}}, []
		yield "DmgBlock", 0.55, False, {0: dict(tall=0.85, wide=0.1), 0.08: dict(tall=0.80, wide=0.18), 0.3: dict(tall=0.9, wide=0.08), 0.55: rest}, {0: {"Blink": 1, "MouthAngry": 1}, 0.55: {}}, [(0.08, "Effect", "block")]
		puddle = dict(tall=0.24, wide=0.10)
		yield "Die", 1.3, False, {0: rest, 0.14: dict(tall=1.15, ahead=-0.3), 0.4: dict(tall=0.85, aside=0.2), 0.7: dict(tall=0.6, aside=-0.15), 1.0: puddle, 1.3: puddle}, {0: hurt, 0.9: {"Blink": 1, "MouthSad": 1}, 1.3: {"Blink": 1, "MouthSad": 1}}, [(0.95, "Sound", "splat")]
		yield "DieIdle", 2.0, True, {0: puddle, 1.0: dict(tall=0.26, wide=0.09)}, {0: {"Blink": 1, "MouthSad": 1}}, []
		yield "Stun", 1.6, True, {0: dict(tall=0.92, aside=0.35), 0.4: dict(tall=0.88, ahead=0.3), 0.8: dict(tall=0.92, aside=-0.35), 1.2: dict(tall=0.88, ahead=-0.3)}, {0: {"FaceSad": 1, "MouthO": 0.6}}, []
		yield "Sleep", 3.0, True, {0: dict(tall=0.70), 1.5: dict(tall=0.82)}, {0: {"Blink": 1, "MouthO": 0.2}, 1.5: {"Blink": 1, "MouthO": 0.8}}, []
		leap = lambda t, turn_=0: {t: dict(tall=0.60, ahead=-0.4), t + 0.16: dict(tall=1.32, hop=0.30, ahead=0.4), t + 0.28: dict(tall=1.05, hop=0.34, ahead=0.6, pitch=20), t + 0.38: dict(tall=0.50, ahead=0.6), t + 0.54: dict(tall=1.15, ahead=-0.1)}
		angry = {0: {"FaceAngry": 0.5}, 0.3: fierce}
		yield "QuestSkill1", 1.1, False, {0: rest, **leap(0.2), 1.1: rest}, {**angry, 1.1: {}}, [(0.57, "Attack", "slam"), (0.57, "Effect", "splash")]
		yield "QuestSkill1_1", 1.7, False, {0: rest, **leap(0.2), **leap(0.85), 1.7: rest}, {**angry, 1.7: {}}, [(0.57, "Attack", "slam"), (1.22, "Attack", "slam")]
		spin = {0: rest, 0.3: dict(tall=0.65, turn=-40), 0.7: dict(tall=1.1, turn=320, wide=0.1), 1.1: dict(tall=1.05, turn=680, wide=0.1), 1.4: dict(tall=0.8, turn=720), 1.7: dict(turn=720)}
		yield "QuestSkill2", 1.7, False, spin, {**angry, 1.7: {}}, [(t, *what) for t in (0.5, 0.75, 1.0) for what in (("Attack", "whirl"), ("Effect", "whirl"), ("Sound", "swing"))]
		yield "QuestSkill3", 1.5, False, {0: rest, 0.3: dict(tall=0.7, ahead=-0.5), 0.7: dict(tall=0.65, ahead=-0.6, wide=0.12), 0.82: dict(tall=1.15, ahead=0.7), 1.05: dict(tall=0.95, ahead=0.4), 1.5: rest}, {0: {}, 0.3: {"Blink": 1, "MouthAngry": 1}, 0.82: fierce, 1.5: {}}, [(0.82, "Projectile", "caramel"), (0.82, "Sound", "splat")]
		yield "QuestSkill4", 1.8, False, {0: rest, 0.35: dict(tall=0.45, wide=0.1), 0.55: dict(tall=1.4, hop=0.7), 0.85: dict(tall=1.1, hop=0.95), 1.05: dict(tall=0.34, wide=0.15), 1.3: dict(tall=1.2), 1.5: dict(tall=0.92), 1.8: rest}, {**angry, 1.8: {}}, [(1.03, "Attack", "quake"), (1.03, "CameraShakeing", "Axis_Y"), (1.03, "Effect", "quake")]
		yield "RelationSkill", 1.1, False, {0: rest, **leap(0.2), 1.1: rest}, {**angry, 1.1: {}}, [(0.57, "Attack", "slam")]
		yield "Appear", 1.1, False, {0: dict(hop=0.9, tall=1.2), 0.24: dict(tall=0.42, wide=0.1), 0.44: dict(tall=1.22, hop=0.08), 0.64: dict(tall=0.85), 0.85: dict(tall=1.06), 1.1: rest}, {0: {}, 0.4: glad, 1.1: {}}, [(0.23, "Effect", "dust"), (0.23, "Sound", "splat")]
		happy = {0: dict(tall=0.8), 0.2: dict(tall=1.2, hop=0.14, roll=8), 0.4: dict(tall=0.8), 0.6: dict(tall=1.2, hop=0.14, roll=-8)}
		yield "Win", 1.6, False, {**happy, 0.8: dict(tall=0.8), 1.0: dict(tall=1.25, hop=0.2, turn=180), 1.2: dict(tall=0.85, turn=360), 1.6: dict(turn=360)}, {0: glad}, []
		yield "WinIdle", 0.8, True, happy, {0: glad}, []
		yield "LobbyIdle01", 2.4, True, {0: rest, 0.6: dict(tall=1.05, aside=0.05), 1.2: dict(tall=0.97), 1.8: dict(tall=1.05, aside=-0.05)}, blink(1.5), []
