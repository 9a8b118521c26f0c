"""The head of the practice dummies: a sack as wide as a door under a mortarboard, and in its back whatever was left there in a hundred years."""
import numpy as np
from curves import through, unit
from mesh import closed_ends
from monsters import Construct, GuardianMoves, ball, timber
from motion import Clip, pose
from paint import dark, light
from skeleton import SIDES
from stances import ON_HIP, UPRIGHT
from templates import Layout
from weapons import WeaponLook


class HeadDummyMoves(GuardianMoves):
	"""A post that has learnt to walk. It turns on the spot, as whatever is hung up to be hit does."""

	def __init__(self, style, mood, weight):
		super().__init__(style, mood, weight, {1: ("combo", "down"), 2: ("combo", "right", "left"), 3: ("whirl", 2, "right"), 4: ("combo", "thrust")})
		self.rest = pose(self.rest, **{**UPRIGHT, "right": (-0.78, -0.50, 0.36)}, **ON_HIP)
		self.guard = pose(self.guard, **{**UPRIGHT, "right": (-0.98, -0.36, 0.40), "right_grip": ((-0.42, 0.90, 0.10), (0.35, 0.0, 1.0))}, left=(0.80, -0.30, 0.40), left_elbow=(0.9, -0.5, -0.2), left_fist=0.9)

	def battle_idle(self, name="BattleIdle"):
		"""Sways like a sack on a rope."""
		return super().battle_idle(name).wave("hip_turn", (0, 0, 3.5), 1).wave("chest", (0, 0, 3.0), 1, 0.12).wave("head", (0, 0, -4.0), 1, 0.2)

	def run(self, name="Run", length=0.66, stride=0.8, lean=0.4):
		"""With stiff knees, from one leg to the other."""
		return super().run(name, length, stride, lean).wave("hip_turn", (0, 0, 9), 1, 0.25).wave("chest", (0, 0, -5), 1, 0.25)

	def stun(self):
		"""An arm that hung would put the pencil through the floor."""
		clip = super().stun()
		clip.keys = [(t, pose(p, both=0, **{k: v for k, v in self.guard.items() if k.startswith("right") and "foot" not in k})) for t, p in clip.keys]
		return clip

	def win_pose(self):
		"""The pencil goes up: noted."""
		return pose(self.rest, chest=(-6, 0, 0), head=(-2, 0, 0), right=(-0.84, 0.50, 0.22), right_grip=((-0.30, 0.94, 0.14), (-0.5, 0.1, 0.85)), right_elbow=(-0.9, -0.4, -0.2))

	def seated(self):
		"""Leans on its own back, as dummies do on the shelf."""
		return pose(self.sleep().keys[0][1], chest=(-4, 0, 3), head=(20, 0, 9), right=(-0.62, -0.76, 0.40), right_grip=((0.3, 0.1, 0.95), (0.1, -0.9, 0.2)), right_elbow=(-0.9, -0.3, -0.4), left=(0.62, -0.78, 0.36), left_fist=0.2)

	def die(self):
		g, down = self.guard, self.seated()
		clip = Clip("Die", 1.7).key(0, g).key(0.16, g, chest=(-14, 0, 0), head=(-14, 0, 0)).key(0.46, g, hip=(0, -0.24, -0.06), chest=(18, 0, 0)).key(0.80, down, chest=(8, 0, 0)).key(0.96, down, head=(6, 0, 0)).key(1.12, down)
		return clip.key(1.7, down).event(0.80, "Sound", "fall").event(0.80, "Effect", "dust")

	def die_idle(self):
		return Clip("DieIdle", 3.0, True).key(0, self.seated()).wave("chest", (2.5, 0, 0), 1).wave("head", (3, 0, 2), 1, 0.2)


class HeadDummy(Construct):
	style, mood, weight, scale, fine, moves = "sword", "proud", 1.4, 2.0, 2, HeadDummyMoves
	shape = dict(arms=1.18, legs=0.76, wide=0.185, apart=0.060)
	layout = Layout(3.05, 0.95, has_face=False)
	DROP = 0.72 * (1 - shape["legs"])

	@property
	def weapon(self):
		return WeaponLook("pencil", metal="#4a4658", handle="#f0cf9a", gold=self.look.pencil, gem="#ff8fa8", size=1.12)

	def ring(self, y, width, depth, z=0.0, sides=32):
		a = np.linspace(-np.pi, np.pi, sides, endpoint=False)
		return np.stack([width * np.sin(a), y + 0 * a, depth * np.cos(a) + z], -1)

	def parts(self):
		a, s, look = self.atlas, self.s, self.look
		self.wood, self.pale, self.rope, self.straw = timber(a, look, "#f0cc58")
		self.chest = s.blend(["Bip001 Spine2", "Bip001 Spine1", "Bip001 Spine"], np.array([0.5, 0.3, 0.2]))
		self.sack()
		self.target()
		self.keepsakes()
		first = len(self.m.points)
		centre = self.head()
		self.m.points[first:] = [centre + (p - centre) * 1.18 for p in self.m.points[first:]]	# a large head, for all that it has to remember
		for tag, side in SIDES:
			self.limbs(tag)

	def sack(self):
		a, m, look, low = self.atlas, self.m, self.look, self.DROP

		def cloth(b):
			b.fill(look.sack)
			b.fade(light(look.sack, 0.35), 0.45, 0.0, 0, 0.6)
			b.fade(dark(look.sack, 0.35), 0.65, 1.0, 0, 0.6)
			for y in np.linspace(0.05, 0.95, 16):
				b.line([(0, y), (1, y)], dark(look.sack, 0.2), 0.005, 0.5)
			for x, y, colour in ((0.27, 0.28, "#7fa8c8"), (0.70, 0.70, "#d8806a"), (0.33, 0.74, "#8fb88a"), (0.76, 0.30, "#c8a0d0"), (0.06, 0.80, "#7fa8c8")):
				b.box(x - 0.035, y - 0.075, 0.07, 0.15, colour)
				for k in range(5):
					for edge in (-0.095, 0.055):
						b.line([(x - 0.032 + 0.015 * k, y + edge), (x - 0.030 + 0.015 * k, y + edge + 0.04)], "#5a4a3a", 0.005)
			for row in range(4):	# every blow is counted
				for x in (0.015, 0.070, 0.885, 0.940):
					y = 0.20 + 0.15 * row
					for n in range(4):
						b.line([(x + 0.011 * n, y), (x + 0.011 * n, y + 0.09)], "#fffaf0", 0.004)
					b.line([(x - 0.006, y + 0.075), (x + 0.039, y + 0.015)], "#fffaf0", 0.004)
		y = np.array([1.345, 1.33, 1.29, 1.22, 1.12, 1.01, 0.91, 0.82, 0.76, 0.74]) - low
		w = np.array([0.07, 0.15, 0.235, 0.285, 0.298, 0.285, 0.255, 0.222, 0.165, 0.08])
		rows = closed_ends(np.array([self.ring(h, r, r * 0.78) for h, r in zip(y, w)]))
		m.grid(rows, self.chest, a.part(400, 170, cloth))
		for h, r in ((0.865, 0.243), (1.305, 0.215)):
			loop = self.ring(h - low, r, r * 0.79)
			q = np.linspace(0, 2 * np.pi, 7, endpoint=False)
			out = unit(loop * [1, 0, 1])
			tube = loop[:, None] + out[:, None] * (0.017 * np.cos(q))[None, :, None] + np.array([0, 1.0, 0]) * (0.019 * np.sin(q))[None, :, None]
			m.grid(np.concatenate([tube, tube[:1]]), self.chest, self.rope)
		hips = 0.7 * self.s.one("Bip001 Pelvis") + 0.3 * self.chest
		for k in range(26):
			q = 2 * np.pi * k / 26
			d = np.array([np.sin(q), 0, 0.8 * np.cos(q)])
			self.block(hips, [d * 0.15 + [0, 0.80 - low, 0], d * 0.235 + [0, 0.735 - low, 0], d * (0.262 + 0.016 * (k % 2)) + [0, 0.625 - low + 0.022 * (k % 3), 0]], [0.034, 0.038, 0.005], self.straw, 0.009, 5, up=d)

	def target(self):
		"""On its belly, where everybody was told to aim."""
		a, look, low = self.atlas, self.look, self.DROP

		def rings(b):
			for k, colour in enumerate(("#ffd84a", "#ffd84a", look.mark, "#fff8ea", look.mark, "#fff8ea")):
				b.box(0, k / 6, 1, 1 / 6 + 0.01, colour)
			for k in range(1, 6):
				b.box(0, k / 6 - 0.008, 1, 0.016, dark(look.mark, 0.5), 0.5)
		q = np.linspace(-np.pi, np.pi, 28, endpoint=False)
		centre = np.array([0, 1.075 - low, 0.200])
		disc = lambda r, z: centre + np.stack([r * np.sin(q), r * np.cos(q), z + 0 * q], -1)
		self.m.grid(np.array([disc(r, 0.060 - 0.25 * r * r) for r in np.linspace(0, 0.182, 7)]), self.chest, a.part(32, 144, rings), out=(0, 0, 1))
		rim = np.array([disc(0.182 + 0.020 * np.sin(t), 0.036 + 0.026 * np.cos(t)) for t in np.linspace(0, np.pi, 6)])
		self.m.grid(rim, self.chest, self.rope, out=None)

	def shaft(self, foot, tip, width, area, sides=8):
		self.block(self.chest, [foot, tip], width, area, sides=sides, rows=3)

	def keepsakes(self):
		"""Arrows, swords and a spoon that nobody came back for stand out of its back like a fan."""
		a, low = self.atlas, self.DROP
		iron = a.part(32, 32, lambda b: (b.fill("#aab4cc"), b.fade("#f0f4ff", 0.5, 0.1, 0, 0.8)))
		gold, grip = a.plain("#f0b93c"), a.plain("#7a3f52")
		foot = np.array([0, 1.17 - low, -0.13])
		for degrees, length, kind in ((-66, 0.50, "red"), (-44, 0.62, "sword"), (-21, 0.56, "white"), (22, 0.60, "blue"), (43, 0.66, "sword"), (64, 0.52, "red")):
			q = np.radians(degrees)
			d = unit([np.sin(q), np.cos(q), -0.42])
			side = unit(np.cross(d, [0, 0, 1.0]))
			start, tip = foot + d * 0.10, foot + d * length
			if kind == "sword":
				self.shaft(start, tip - d * 0.14, 0.024, iron, 4)
				self.shaft(tip - d * 0.15 - side * 0.085, tip - d * 0.15 + side * 0.085, 0.020, gold)
				self.shaft(tip - d * 0.15, tip, 0.019, grip)
				ball(self.m, tip + d * 0.015, (0.030, 0.030, 0.030), self.chest, gold, 10, 7)
			else:
				self.shaft(start, tip, 0.012, self.wood)
				vane = a.plain({"red": "#e8483c", "white": "#fffaf0", "blue": "#3f8fe0"}[kind])
				for out in (side, -side, np.cross(d, side)):
					self.block(self.chest, [tip - d * 0.16 + out * 0.012, tip - d * 0.13 + out * 0.036, tip - d * 0.02 + out * 0.042, tip + d * 0.02 + out * 0.030], [0.010, 0.036, 0.036, 0.014], vane, 0.006, 6, up=np.cross(d, out))

	def head(self):
		"""Button eyes, a straw moustache, and the mortarboard of whoever has sat in on every lesson."""
		a, m, look, low = self.atlas, self.m, self.look, self.DROP
		head, c = self.s.one("Bip001 Head"), np.array([0, 1.580 - low, 0.060])

		def face(b):
			b.fill("#f2dfb8")
			b.fade("#fff4d8", 0.5, 0.0, 0, 0.6)
			for side in (1, -1):
				b.glow(0.5 + 0.135 * side, 0.60, 0.045, 0.10, "#ff8a70", 0.7)
			for x in (0.18, 0.82):
				b.line([(x, 0.1), (x, 0.9)], "#a8895a", 0.008)
				for y in np.linspace(0.14, 0.86, 12):
					b.line([(x - 0.012, y), (x + 0.012, y + 0.02)], "#7a5a3a", 0.007)
		self.block("Bip001 Neck", [(0, 1.30 - low, 0.0), (0, 1.40 - low, 0.03)], [0.085, 0.075], self.rope, sides=14)
		ball(m, c, (0.178, 0.160, 0.165), head, a.part(256, 120, face), 26, 17)
		thread = a.plain("#fff4d8")
		for side, colour, size in ((1, "#2f4f8f", 0.041), (-1, "#3a2a34", 0.036)):
			place = c + [side * 0.066, 0.022, 0.150]
			button = a.part(32, 32, lambda b: (b.fill(colour), b.fade(light(colour, 0.5), 0.6, 0.0, 0, 0.7)))
			out = unit([side * 0.28, 0.05, 1.0])
			self.block("Bip001 Head", [place - out * 0.004, place + out * 0.002, place + out * 0.014, place + out * 0.017], [size * 0.9, size, size, size * 0.82], button, sides=16, up=(0, 1, 0))
			for x, y in ((1, 1), (-1, 1), (1, -1), (-1, -1)):
				ball(m, place + out * 0.018 + [0.011 * x, 0.011 * y, 0], (0.0055, 0.0055, 0.004), head, thread, 6, 5)
			# Brows and moustache of straw: it has seen better footwork.
			self.block("Bip001 Head", [c + [side * 0.020, 0.070, 0.162], c + [side * 0.070, 0.088, 0.158], c + [side * 0.135, 0.072, 0.120]], [0.012, 0.020, 0.004], self.straw, 0.014, 7, up=(0, 0, 1), rows=7)
			for k in range(3):
				end = c + [side * (0.175 - 0.035 * k), -0.085 - 0.032 * k, 0.130 + 0.012 * k]
				self.block("Bip001 Head", [c + [side * 0.006, -0.040 - 0.004 * k, 0.168], c + [side * 0.070, -0.055 - 0.012 * k, 0.180], end], [0.014, 0.024, 0.004], self.straw, 0.014, 7, up=(0, 0, 1), rows=7)
		ball(m, c + [0, -0.018, 0.172], (0.026, 0.023, 0.022), head, a.plain("#d8584a"), 12, 9)
		felt = a.part(48, 48, lambda b: (b.fill(look.cap), b.fade(light(look.cap, 0.4), 0.5, 0.0, 0, 0.7)))
		gold = a.part(24, 24, lambda b: (b.fill("#f6c23c"), b.fade("#fff0a8", 0.5, 0.0, 0, 0.8)))
		top = c + [0, 0.085, -0.010]
		m.grid(closed_ends(np.array([top + self.ring(y, r, r * 0.95) for y, r in ((0.085, 0.135), (0.080, 0.150), (0.0, 0.168), (-0.012, 0.160))])), head, felt)
		tilt = np.array([[np.cos(0.10), -np.sin(0.10), 0], [np.sin(0.10), np.cos(0.10), 0], [0, 0, 1]])
		corners = lambda y, r: top + [0, 0.098, 0] + np.array([(r, y, 0.0), (0, y, -r), (-r, y, 0.0), (0, y, r)]) @ tilt.T
		turned = np.array([corners(y, r) for y, r in ((0.013, 0.262), (0.008, 0.272), (-0.008, 0.272), (-0.013, 0.262))])
		m.grid(closed_ends(turned), head, felt)
		knob = top + tilt @ [0, 0.112, 0]
		ball(m, knob, (0.022, 0.014, 0.022), head, gold, 10, 7)
		corner = top + [0, 0.098, 0] + tilt @ [0.190, 0.018, 0.088]
		self.block("Bip001 Head", [knob, corner, corner + [0.012, -0.02, 0.012], corner + [0.012, -0.11, 0.012]], 0.007, gold, sides=6, rows=9)
		self.block("Bip001 Head", [corner + [0.012, -0.10, 0.012], corner + [0.012, -0.125, 0.012], corner + [0.012, -0.20, 0.012]], [0.012, 0.020, 0.026], gold, sides=8)
		return c

	def limbs(self, tag):
		"""Turned wood, tied with rope; the left hand has kept a boxing glove."""
		s, m, look, a = self.s, self.m, self.look, self.atlas
		bone = {n: f"Bip001 {tag} {n}" for n in ("Clavicle", "UpperArm", "Forearm", "Hand", "Thigh", "Calf", "Foot")}
		p = {n: s.at(b) for n, b in bone.items()}
		ball(m, p["UpperArm"], (0.088, 0.080, 0.080), 0.5 * s.one(bone["UpperArm"]) + 0.5 * s.one(bone["Clavicle"]), self.rope, 14, 9)
		for first, second, width in (("UpperArm", "Forearm", 0.050), ("Forearm", "Hand", 0.058), ("Thigh", "Calf", 0.066), ("Calf", "Foot", 0.060)):
			f, t = bone[first], bone[second]
			lower = first in ("Forearm", "Calf")
			self.block(f, self.along(f, t, 0.08, 0.94), [width * 0.8, width, width * 0.90, width * 1.05, width * 0.78], self.pale if lower else self.wood, sides=12, power=2.4)
			if lower:
				ball(m, p[first], [width * 1.1] * 3, s.one(f), self.wood, 12, 9)
				q = self.along(f, t, 0.42, 0.64)
				self.block(f, [q[0], q[0], q[4], q[4]], [width * 0.9, width * 1.18, width * 1.18, width * 0.9], self.rope, sides=12)
		d = unit(p["Hand"] - p["Forearm"])
		glove = a.part(48, 48, lambda b: (b.fill(look.mark), b.fade(light(look.mark, 0.5), 0.5, 0.0, 0, 0.7)))
		if tag == "L":
			self.block(bone["Hand"], [p["Hand"] + d * t for t in (-0.055, -0.045, 0.0, 0.01)], [0.060, 0.074, 0.074, 0.060], a.plain("#fff4e4"), sides=14)
			ball(m, p["Hand"] + d * 0.085, (0.098, 0.100, 0.098), s.one(bone["Hand"]), glove, 16, 11)
			ball(m, p["Hand"] + d * 0.060 + [0, 0, 0.085], (0.040, 0.052, 0.042), s.one(bone["Hand"]), glove, 10, 8)
		else:
			self.block(bone["Hand"], [p["Hand"] + d * t for t in (-0.01, 0.02, 0.085, 0.115)], [0.036, 0.058, 0.062, 0.036], self.wood, sides=12, power=2.6)
			self.block(bone["Hand"], [p["Hand"] + d * 0.03 + [0, 0, 0.03], p["Hand"] + d * 0.065 + [0, 0, 0.08]], [0.024, 0.018], self.wood)
		f = p["Foot"]
		self.block(bone["Foot"], [f + [0, -0.032, z] for z in (-0.085, -0.070, 0.02, 0.12, 0.150)], [0.034, 0.062, 0.070, 0.074, 0.044], self.wood, [0.030, 0.043, 0.043, 0.038, 0.022], up=(0, 1, 0), power=3)
