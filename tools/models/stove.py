"""The old stove of the academy's kitchen: a range on two feet, with a copper pot for a head and a fire for a heart."""
import numpy as np
from curves import bend, unit
from mesh import closed_ends, tube
from monsters import Construct, GuardianMoves, ball
from motion import Clip, pose
from paint import dark, light
from skeleton import SIDES
from stances import ON_HIP, UPRIGHT
from templates import Layout
from weapons import WeaponLook


class StoveMoves(GuardianMoves):
	"""She simmers: never still, from one slipper to the other, with a lid that trembles."""

	def __init__(self, style, mood, weight):
		super().__init__(style, mood, weight, {1: ("combo", "down"), 2: ("rally",), 3: ("slam", 2), 4: ("combo", "right", "left")})
		self.rest = pose(self.rest, **UPRIGHT)	# nobody lays a ladle on the floor
		self.guard = pose(self.guard, **{**UPRIGHT, "right": (-0.74, -0.34, 0.42), "right_grip": ((-0.20, 0.95, 0.20), (0.35, 0.0, 1.0))}, **ON_HIP)

	def breathe(self, clip, times, amount=1.0):
		super().breathe(clip, times, 1.6 * amount)
		return clip.wave("hip_turn", (0, 0, 3.0), times, 0.2).wave("chest", (0, 0, -4.0), times, 0.2).wave("head", (0, 0, 1.6), round(clip.length * 6))

	def battle_idle(self, name="BattleIdle"):
		"""Beats time with the ladle, as somebody who has been kept waiting."""
		clip = super().battle_idle(name).event(0.05, "Effect", "smoke")
		return clip.wave("right", (0, 0.07, 0.03), 2, 0.1).wave("hip_turn", (0, 0, 5), 1).wave("chest", (0, 0, -6), 1).wave("head", (0, 0, 2.0), 10)

	def all(self):
		"""Keeps her off the floor: around the hips she is thicker than anybody for whom these movements were made."""
		for clip in super().all():
			for _, p in clip.keys:
				x, y, z = p["hip"]
				lies = min(max(abs(p["hip_turn"][0]), abs(p["hip_turn"][2])) / 60, 1)
				p["hip"] = x, max(y, -0.44 + 0.12 * lies), z
			yield clip

	def rally(self, name, long=0.3):
		"""Calls everybody to the table."""
		clip = super().rally(name, long)
		served = next(e["time"] for e in clip.events if e["name"] == "rally")
		return clip.event(served, "Sound", "dinner").event(served - 0.2, "Effect", "steam")

	def slam(self, name, hits=1):
		"""Whatever is on the hob leaves it."""
		clip = super().slam(name, hits)
		landing = next(e["time"] for e in clip.events if e["name"] == "quake")
		return clip.event(landing, "Effect", "boil").event(landing, "Sound", "boil")

	def seated(self):
		"""On the floor, slippers first, with the ladle across the lap."""
		return pose(self.sleep().keys[0][1], chest=(10, 0, 4), head=(14, 0, 8), right=(-0.42, -0.72, 0.52), right_grip=((0.95, 0.15, 0.25), (0.1, -0.6, 0.8)), right_elbow=(-0.9, -0.3, -0.4), left=(0.44, -0.74, 0.46))

	def die(self):
		"""She is not beaten, she sits down at last."""
		g, down = self.guard, self.seated()
		clip = Clip("Die", 1.7).key(0, g).key(0.14, g, chest=(-12, 0, 0), head=(-10, 0, 0)).key(0.46, g, hip=(0, -0.24, -0.06), chest=(20, 0, 0)).key(0.78, down, chest=(-6, 0, 0)).key(0.92, down, hip=(0, -0.66, -0.10)).key(1.08, down)
		return clip.key(1.7, down).event(0.78, "Sound", "fall").event(0.78, "Effect", "dust")

	def die_idle(self):
		return Clip("DieIdle", 3.0, True).key(0, self.seated()).wave("chest", (2.5, 0, 0), 1).wave("head", (3, 0, 2), 1, 0.2)

	def wait(self, name, base, **more):
		return super().wait(name, base, **more).event(0.05, "Effect", "smoke")

	def run(self, name="Run", length=0.62, stride=0.8, lean=0.3):
		"""Waddles, upright: there is soup on her."""
		clip = super().run(name, length, stride, lean)
		return clip.wave("hip_turn", (0, 0, 11), 1, 0.25).wave("chest", (0, 0, -7), 1, 0.25)


def box_ring(width, depth, round_off, count=44):
	"""Evenly spaced points around a box with round corners, from the middle of its back over its right side."""
	a = np.linspace(-np.pi, np.pi, 721)
	corner = np.stack([np.sin(a), np.cos(a)], -1)
	inner = np.array([width - round_off, depth - round_off])
	dense = np.sign(corner) * inner * (np.abs(corner) > 1e-9) + corner * round_off
	length = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(dense, axis=0), axis=1))])
	at = np.linspace(0, length[-1], count, endpoint=False)
	return np.stack([np.interp(at, length, dense[:, k]) for k in (0, 1)], -1)


class Stove(Construct):
	style, mood, weight, scale, fine, moves = "sword", "proud", 1.45, 2.0, 2, StoveMoves
	shape = dict(arms=1.16, legs=0.52, wide=0.215, apart=0.070)
	layout = Layout(3.05, 0.95, has_face=False)
	DROP = 0.72 * (1 - shape["legs"])

	@property
	def weapon(self):
		return WeaponLook("ladle", metal="#e8dcc8", handle="#8a4a2a", gold=self.look.copper, gem=self.look.glow, size=1.3)

	def ring(self, height, width, depth, round_off):
		p = box_ring(width, depth, round_off)
		return np.stack([p[:, 0], height + 0 * p[:, 0], p[:, 1] - 0.01], -1)

	def sheet(self, mesh, weights, area, half, heights, depth, curve=0.0):
		"""A panel before the body, from its top down."""
		x = np.linspace(-1, 1, 13)
		half, depth = np.broadcast_to(half, len(heights)), np.broadcast_to(depth, len(heights))
		rows = np.stack([half[:, None] * x, np.asarray(heights, float)[:, None] + 0 * x, depth[:, None] - curve * x ** 2], -1)
		mesh.grid(rows, weights, area, closed=False, out=(0, 0, 1))

	def parts(self):
		a, s, m, look, low = self.atlas, self.s, self.m, self.look, self.DROP
		s.hip = np.array([0.345, 0.93 - low, 0.05])	# her own hip is as wide as her oven
		brass = a.part(48, 48, lambda b: (b.fill(look.copper), b.fade(light(look.copper, 0.7), 0.5, 0.15, 0, 0.7), b.fade(dark(look.copper, 0.6), 0.6, 1.0, 0, 0.6)))
		iron = a.part(48, 48, lambda b: (b.fill("#3c4156"), b.fade("#7f88a8", 0.4, 0.0, 0, 0.5)))
		white = a.part(24, 24, lambda b: (b.fill("#fff8ee"), b.fade("#e4dcf0", 0.5, 1.0, 0, 0.7)))
		chest = s.blend(["Bip001 Spine2", "Bip001 Spine1", "Bip001 Spine"], np.array([0.5, 0.3, 0.2]))
		self.oven(chest, brass, iron)
		self.apron(chest, white)
		self.pot(brass)
		self.chimney(chest, iron, brass)
		mitt = a.part(64, 64, lambda b: (b.fill("#fff4e4"), [b.box(x, 0, 0.10, 1, look.cloth, 0.55) for x in np.linspace(0, 0.8, 5)], [b.box(0, y, 1, 0.10, look.cloth, 0.55) for y in np.linspace(0, 0.8, 5)]))
		stocking = a.part(32, 64, lambda b: (b.fill("#fff4e4"), [b.box(0, y, 1, 0.10, look.cloth) for y in np.linspace(0.02, 0.82, 5)]))
		slipper, fluff = a.part(32, 32, lambda b: (b.fill("#ff9db8"), b.fade("#ffd0de", 0.5, 0.0, 0, 0.7))), a.plain("#fffaf4")
		for tag, side in SIDES:
			bone = {n: f"Bip001 {tag} {n}" for n in ("Clavicle", "UpperArm", "Forearm", "Hand", "Thigh", "Calf", "Foot")}
			p = {n: s.at(b) for n, b in bone.items()}
			# Arms of stove pipe, with a ring at each joint, that end in oven mitts.
			ball(m, p["UpperArm"], (0.080, 0.080, 0.080), 0.5 * s.one(bone["UpperArm"]) + 0.5 * s.one(bone["Clavicle"]), brass, 14, 9)
			self.block(bone["UpperArm"], self.along(bone["UpperArm"], bone["Forearm"], 0.05, 0.98), 0.056, iron, sides=14)
			ball(m, p["Forearm"], (0.066, 0.066, 0.066), s.one(bone["Forearm"]), brass, 14, 9)
			d = unit(p["Hand"] - p["Forearm"])
			self.block(bone["Forearm"], self.along(bone["Forearm"], bone["Hand"], 0.05, 0.80), 0.056, iron, sides=14)
			self.block(bone["Hand"], [p["Hand"] + d * t for t in (-0.085, -0.080, -0.045, -0.040)], [0.074, 0.088, 0.088, 0.074], white, sides=14)
			self.block(bone["Hand"], [p["Hand"] + d * t for t in (-0.05, 0.0, 0.06, 0.11, 0.145)], [0.066, 0.074, 0.084, 0.076, 0.040], mitt, [0.060, 0.062, 0.060, 0.052, 0.030], sides=14, up=np.cross(d, [0, 0, 1.0]))
			thumb = s.at(f"Bip001 {tag} Finger0")
			self.block(bone["Hand"], [thumb - d * 0.01, thumb + d * 0.03 + [0, 0, 0.035], thumb + d * 0.075 + [0, 0, 0.045]], [0.030, 0.034, 0.018], mitt)
			self.block(bone["Thigh"], self.along(bone["Thigh"], bone["Calf"], 0.0, 1.0), [0.090, 0.082, 0.076], stocking, sides=14)
			ball(m, p["Calf"], (0.078, 0.070, 0.078), s.one(bone["Calf"]), stocking, 14, 9)
			self.block(bone["Calf"], self.along(bone["Calf"], bone["Foot"], 0.0, 1.0), [0.076, 0.076, 0.066, 0.060], stocking, sides=14)
			f = p["Foot"]
			self.block(bone["Foot"], [f + [0, -0.026, z] for z in (-0.10, -0.085, -0.02, 0.08, 0.16, 0.185)], [0.050, 0.078, 0.088, 0.098, 0.078, 0.035], slipper, [0.030, 0.046, 0.052, 0.054, 0.044, 0.022], sides=14, up=(0, 1, 0))
			for k in range(6):
				q = 2 * np.pi * k / 6
				ball(m, f + [0.026 * np.cos(q), 0.034 + 0.010 * (k % 2), 0.115 + 0.026 * np.sin(q)], (0.026, 0.026, 0.026), s.one(bone["Foot"]), fluff, 8, 6)

	def oven(self, chest, brass, iron):
		a, m, look, low = self.atlas, self.m, self.look, self.DROP

		def enamel(b):
			b.fill(look.enamel)
			b.fade(light(look.enamel, 0.45), 0.5, 0.0, 0, 0.7)
			b.fade(dark(look.enamel, 0.45), 0.6, 1.0, 0, 0.7)
			for y in (0.06, 0.93):
				b.box(0, y, 1, 0.018, light(look.copper, 0.3))
			for x in (0.06, 0.20, 0.80, 0.94):	# a flower on each side, as on good crockery
				for k in range(6):
					b.dot(x + 0.013 * np.cos(k * np.pi / 3), 0.36 + 0.053 * np.sin(k * np.pi / 3), 0.009, 0.036, "#fff4e4")
				b.dot(x, 0.36, 0.008, 0.032, "#ffd25a")
		side = a.part(320, 130, enamel)
		top, foot = 1.335 - low, 0.800 - low
		rows = np.array([self.ring(y, x, x * 0.76, 0.07) for y, x in zip(np.linspace(top, foot, 9), (0.300, 0.310, 0.313, 0.313, 0.313, 0.313, 0.311, 0.305, 0.290))])
		m.grid(rows, chest, side)
		m.grid(closed_ends(np.array([rows[-1], self.ring(foot - 0.02, 0.24, 0.18, 0.07)]), False), chest, iron)
		# The hob overhangs, with a brass rail to keep the pans on.
		rows = np.array([self.ring(y, x, x * 0.78, 0.075) for y, x in ((top + 0.046, 0.315), (top + 0.040, 0.338), (top + 0.006, 0.338), (top, 0.31))])
		m.grid(closed_ends(rows), chest, iron)
		rail = self.ring(top + 0.018, 0.352, 0.352 * 0.79, 0.085)
		rail = np.concatenate([rail, rail[:1]])
		m.grid(tube(rail, 0.012, None, 6, up=(0, 1, 0)), chest, brass)

		# The oven's window: behind it burns what keeps her going.
		def fire(b):
			b.fill("#5a1408")
			b.fade("#ff5a1e", 0.2, 1.0, 0, 1)
			for k, x in enumerate(np.linspace(0.04, 0.96, 9)):
				tip = 0.16 + 0.20 * ((k * 5) % 4) / 3
				b.poly([(x - 0.10, 1), (x - 0.07, 0.65), (x, tip), (x + 0.07, 0.62), (x + 0.10, 1)], "#ff8a1e", 0.9)
			for k, x in enumerate(np.linspace(0.08, 0.92, 7)):
				tip = 0.46 + 0.16 * ((k * 3) % 4) / 3
				b.poly([(x - 0.07, 1), (x - 0.045, 0.8), (x, tip), (x + 0.045, 0.8), (x + 0.07, 1)], "#ffe27a")
		front = 0.312 * 0.76 - 0.01
		window = np.array([0.135, 0.02])
		heights = np.linspace(1.245 - low, 1.095 - low, 5)
		frame = a.part(64, 48, lambda b: (b.fill("#2c3044"), b.fade("#6a7290", 0.4, 0, 0, 0.6)))
		self.sheet(m, chest, frame, window[0] + 0.050, np.linspace(1.283 - low, 1.055 - low, 5), front + 0.010)
		self.sheet(self.light, chest, a.part(120, 80, fire), window[0] + 0.012, heights, front + 0.016)
		for y in (1.290 - low, 1.048 - low):
			self.block(chest, [(-0.19, y, front + 0.012), (0.19, y, front + 0.012)], 0.010, brass, up=(0, 1, 0), rows=3)
		for x in (-0.188, 0.188):
			self.block(chest, [(x, 1.290 - low, front + 0.012), (x, 1.048 - low, front + 0.012)], 0.010, brass, rows=3)
		for x in (-0.070, 0.0, 0.070):
			self.block(chest, [(x, 1.252 - low, front + 0.024), (x, 1.088 - low, front + 0.024)], 0.006, iron, rows=3)
		self.block(chest, [(-0.10, 1.068 - low, front + 0.012), (-0.10, 1.068 - low, front + 0.045), (0.10, 1.068 - low, front + 0.045), (0.10, 1.068 - low, front + 0.012)], 0.011, brass, up=(0, 1, 0), rows=12)

	def apron(self, chest, white):
		a, s, m, look, low = self.atlas, self.s, self.m, self.look, self.DROP

		def linen(b):
			b.fill("#fff8ee")
			b.fade("#d8cfe8", 0.55, 1.0, 0, 0.5)
			b.box(0, 0, 1, 0.09, look.cloth)
			b.box(0, 0.84, 1, 0.025, look.cloth)
			b.box(0.30, 0.30, 0.40, 0.36, "#fff8ee")
			for x, y, w, h in ((0.30, 0.30, 0.40, 0.02), (0.30, 0.30, 0.008, 0.36), (0.692, 0.30, 0.008, 0.36), (0.30, 0.64, 0.40, 0.02)):
				b.box(x, y, w, h, look.cloth)
			b.dot(0.5, 0.46, 0.045, 0.075, look.cloth)
			b.dot(0.47, 0.445, 0.018, 0.03, "#fff8ee", 0.7)
		hips = 0.7 * s.one("Bip001 Pelvis") + 0.3 * chest
		x = np.linspace(-1, 1, 25)
		rows = []
		for k, (y, half, z) in enumerate(((1.030, 0.262, 0.246), (0.98, 0.270, 0.258), (0.88, 0.282, 0.268), (0.78, 0.292, 0.272), (0.70, 0.300, 0.276), (0.665, 0.304, 0.284))):
			fold = (0.001 + 0.002 * k) * np.cos(x * 9 * np.pi / 2)
			rows.append(np.stack([half * x, y - low + 0 * x, z + fold - 0.10 * np.abs(x) ** 5], -1))
		rows = np.array(rows)
		area = a.part(160, 110, linen)
		m.grid(rows, hips, area, closed=False, out=(0, 0, 1))
		m.grid(rows - [0, 0, 0.004], hips, area, closed=False, out=(0, 0, -1))
		# Its band goes round her, and is tied behind.
		band = self.ring(1.028 - low, 0.318, 0.318 * 0.78, 0.075)
		band = np.concatenate([band, band[:1]])
		cloth = a.plain(look.cloth)
		m.grid(tube(band, 0.022, 0.007, 6, up=(0, 1, 0)), chest, cloth)
		back = np.array([0, 1.028 - low, -0.262])
		ball(m, back, (0.030, 0.030, 0.022), chest, cloth, 8, 6)
		for side in (1, -1):
			self.block(chest, [back, back + [side * 0.08, 0.055, -0.03], back + [side * 0.15, 0.02, -0.03], back + [side * 0.08, -0.03, -0.02], back], [0.010, 0.034, 0.040, 0.030, 0.010], cloth, 0.008, rows=11)
			self.block(chest, [back, back + [side * 0.05, -0.10, -0.025], back + [side * 0.09, -0.20, -0.03]], [0.014, 0.032, 0.040], cloth, 0.006, rows=7)

	def pot(self, brass):
		"""The head. Its lid is her hair, and the lid's knob the bun."""
		a, s, m, look, low = self.atlas, self.s, self.m, self.look, self.DROP
		head, c = s.one("Bip001 Head"), np.array([0, 1.530 - low, 0.050])

		def copper(b):
			b.fill(look.copper)
			b.fade(light(look.copper, 0.65, "#fff0d0"), 0.45, 0.0, 0, 0.7)
			b.fade(dark(look.copper, 0.5), 0.7, 1.0, 0, 0.6)
			for side in (1, -1):
				b.glow(0.5 + 0.100 * side, 0.66, 0.030, 0.10, "#ff5a44", 0.9, 0.2)
				b.line([(0.5 + 0.030 * side, 0.17), (0.5 + 0.058 * side, 0.09), (0.5 + 0.092 * side, 0.15)], "#5a2a1c", 0.011)
			b.poly([(0.470, 0.70), (0.485, 0.715), (0.515, 0.715), (0.530, 0.70), (0.518, 0.80), (0.5, 0.825), (0.482, 0.80)], "#6a1c18")
			b.dot(0.5, 0.79, 0.012, 0.024, "#ff8a80")
		angle = np.linspace(-np.pi, np.pi, 36, endpoint=False)
		turned = lambda profile: np.array([np.stack([r * np.sin(angle), y + 0 * angle, r * np.cos(angle)], -1) for r, y in profile])
		wall = turned(zip((0.222, 0.216, 0.220, 0.222, 0.222, 0.219, 0.212, 0.198, 0.172), np.linspace(0.105, -0.120, 9)))
		m.grid(c + wall, head, a.part(400, 130, copper))
		m.grid(closed_ends(c + np.array([wall[-1], wall[-1] * [0.7, 1, 0.7] - [0, 0.018, 0]]), False), head, brass)
		self.block("Bip001 Neck", [(0, 1.335 - low, 0.02), (0, 1.42 - low, 0.04)], [0.105, 0.090], brass, sides=14)
		tin = a.part(96, 48, lambda b: (b.fill("#dfe4f2"), b.fade("#ffffff", 0.6, 0.1, 0, 0.6), b.fade("#8a93b4", 0.6, 1.0, 0, 0.8)))
		lid = turned([(0.025, 0.098), (0.088, 0.090), (0.158, 0.060), (0.208, 0.016), (0.236, 0.005), (0.236, -0.010), (0.20, -0.012)])
		tilt = np.array([[np.cos(0.13), -np.sin(0.13), 0], [np.sin(0.13), np.cos(0.13), 0], [0, 0, 1]])
		top = c + [0, 0.125, 0]
		m.grid(closed_ends(top + lid @ tilt.T), head, tin)
		for y, r in ((0.110, 0.026), (0.163, 0.060)):
			ball(m, top + tilt @ [0, y, 0], (r, r * 0.9, r), head, brass, 14, 9)
		eye = a.part(64, 64, lambda b: (b.fill("#fff6dc"), b.dot(0.5, 0.52, 0.26, 0.34, "#c8641e"), b.dot(0.5, 0.54, 0.16, 0.23, "#3a1610"), b.dot(0.58, 0.42, 0.07, 0.09, "#ffffff")))
		lash = a.plain("#5a2a1c")
		for side in (1, -1):
			place = c + [side * 0.084, 0.012, 0.196]
			ball(self.light, place, (0.046, 0.052, 0.026), head, eye, 16, 11)
			self.block("Bip001 Head", [place + [-0.046 * side, 0.026, 0.020], place + [0, 0.052, 0.022], place + [0.050 * side, 0.020, -0.004]], [0.005, 0.009, 0.005], lash, up=(0, 0, 1), rows=9)
			handle = c + np.array([(side * 0.212, 0.055, 0), (side * 0.292, 0.060, 0), (side * 0.302, 0.005, 0), (side * 0.214, -0.015, 0)])
			self.block("Bip001 Head", handle, 0.017, brass, up=(0, 0, 1), rows=11)

	def chimney(self, chest, iron, brass):
		"""Behind her right shoulder, with a bend and a hat; on her other side a kettle keeps warm."""
		m, low = self.m, self.DROP
		pipe = bend([(-0.225, 1.30 - low, -0.18), (-0.225, 1.50 - low, -0.18), (-0.245, 1.60 - low, -0.19), (-0.300, 1.68 - low, -0.20), (-0.315, 1.80 - low, -0.20), (-0.315, 1.92 - low, -0.20)], 17)
		self.block(chest, pipe, 0.052, iron, sides=14)
		for k in (5, 10, 15):
			d = unit(pipe[k] - pipe[k - 1])
			self.block(chest, [pipe[k] - d * 0.013, pipe[k] - d * 0.011, pipe[k] + d * 0.011, pipe[k] + d * 0.013], [0.05, 0.063, 0.063, 0.05], brass, sides=14)
		end = pipe[-1]
		self.block(chest, [end + [0, 0.025, 0], end + [0, 0.030, 0], end + [0, 0.085, 0]], [0.03, 0.092, 0.006], iron, sides=14)
		for q in (0.5, 2.6, 4.7):
			self.block(chest, [end + [0.046 * np.cos(q), -0.01, 0.046 * np.sin(q)], end + [0.05 * np.cos(q), 0.035, 0.05 * np.sin(q)]], 0.008, iron, sides=6)
		k = np.array([0.245, 1.385 - low, -0.14])
		ball(m, k + [0, 0.055, 0], (0.072, 0.060, 0.072), chest, brass, 14, 9)
		ball(m, k + [0, 0.122, 0], (0.016, 0.016, 0.016), chest, iron, 8, 6)
		self.block(chest, [k + [0.055, 0.045, 0.02], k + [0.105, 0.075, 0.03], k + [0.125, 0.115, 0.035]], [0.022, 0.015, 0.010], brass, rows=7)
		self.block(chest, [k + [-0.055, 0.085, 0], k + [-0.045, 0.160, 0], k + [0.045, 0.160, 0], k + [0.055, 0.085, 0]], 0.008, iron, rows=11)
