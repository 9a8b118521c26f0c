"""Weapons in their own space: the grip at the origin, the blade along +z, the cutting edge towards -y."""
from dataclasses import dataclass
import numpy as np
from curves import bend, smooth, through, unit
from kinds import methods, pick
from mesh import Mesh, closed_ends, tube
from paint import Atlas, dark, light


@dataclass
class WeaponLook:
	kind: str = "sabre"
	metal: str = "#dfe6f2"
	handle: str = "#3a2a3a"
	gold: str = "#e8b850"
	gem: str = "#4ad0ff"
	size: float = 1.0


class Weapon:
	"""Makes the mesh (and, for pairs and sheaths, more of them) of one kind of weapon."""

	def __init__(self, look, name="weapon"):
		self.look = look
		self.atlas = Atlas(256)
		self.mesh = Mesh(name, "Weapon")
		self.hold = np.ones(1)
		a = self.atlas
		self.metal = a.part(48, 120, self.paint_blade)
		self.dull = a.part(24, 24, lambda b: (b.fill(dark(look.metal, 0.35)), b.glow(0.5, 0.5, 0.3, 0.5, look.metal, 0.6)))
		self.handle = a.part(24, 48, self.paint_handle)
		self.gold = a.part(24, 24, lambda b: (b.fill(look.gold), b.glow(0.45, 0.5, 0.25, 0.6, light(look.gold, 0.6), 0.9)))
		self.gem = a.part(24, 24, lambda b: (b.fill(look.gem), b.glow(0.4, 0.4, 0.4, 0.5, "#ffffff", 0.8)))
		self.wood = a.part(24, 48, lambda b: (b.fill(look.handle), b.line([(0.3, 0), (0.35, 1)], light(look.handle, 0.3), 0.08, 0.6)))
		pick("weapon", look.kind, methods(self, "make_"))()

	def paint_blade(self, b):
		"""Across: edge, bevel, flat; along: from the guard to the tip."""
		look = self.look
		b.fill(look.metal)
		b.box(0.22, 0, 0.06, 1, dark(look.metal, 0.35))
		b.box(0.72, 0, 0.06, 1, dark(look.metal, 0.35))
		b.box(0.0, 0, 0.22, 1, "#ffffff")
		b.box(0.78, 0, 0.22, 1, "#ffffff")
		b.box(0.42, 0.03, 0.16, 0.62, look.gem, 0.75)
		b.fade(look.gem, 0.45, 0.0, 0, 0.35)

	def paint_handle(self, b):
		b.fill(self.look.handle)
		for y in np.linspace(0, 1, 7):
			b.line([(0, y), (0.5, y + 0.07), (1, y)], light(self.look.handle, 0.35), 0.05)

	def rod(self, points, width, area, depth=None, sides=8, up=(0, 1.0, 0), rows=None, power=2.0):
		path = np.asarray(points, float) if rows is None else bend(points, rows)
		w = np.interp(np.linspace(0, 1, len(path)), np.linspace(0, 1, np.size(width)), np.atleast_1d(width))
		d = w if depth is None else np.interp(np.linspace(0, 1, len(path)), np.linspace(0, 1, np.size(depth)), np.atleast_1d(depth))
		self.mesh.grid(closed_ends(tube(path, w, d, sides, up=up, power=power)), self.hold, area)

	def ball(self, centre, radius, area, stretch=(1, 1, 1), sides=10):
		q = np.linspace(0, np.pi, 7)
		a = np.linspace(0, 2 * np.pi, sides, endpoint=False)
		p = np.stack([np.sin(q)[:, None] * np.cos(a), np.sin(q)[:, None] * np.sin(a), np.cos(q)[:, None] + 0 * a], -1)
		self.mesh.grid(np.asarray(centre) + p * radius * np.asarray(stretch), self.hold, area)

	def blade(self, line, edge, back, thick, area=None):
		"""A blade along a line: `edge` and `back` are its reach to both sides, with bevels between."""
		line, edge, back, thick = (np.asarray(v, float) for v in (line, edge, back, thick))
		n = 12
		t, k = np.linspace(0, 1, n), np.linspace(0, 1, len(line))
		path, e, r, h = through(k, line, t), through(k, edge, t), through(k, back, t), through(k, thick, t)
		along = unit(np.gradient(path, axis=0))
		down = unit(np.cross([1.0, 0, 0], along))	# towards -y for a blade along +z
		down = np.where((down @ [0, -1.0, 0])[:, None] < 0, -down, down)
		x = np.array([1.0, 0, 0])
		ring = [path + down * e[:, None], path + down * (e * 0.55)[:, None] + x * h[:, None], path - down * (r * 0.55)[:, None] + x * h[:, None],
			path - down * r[:, None], path - down * (r * 0.55)[:, None] - x * h[:, None], path + down * (e * 0.55)[:, None] - x * h[:, None]]
		rows = np.stack(ring, axis=1)
		u = np.array([0.0, 0.25, 0.75, 1.0, 0.75, 0.25, 0.0])
		u0, v0, u1, v1 = area or self.metal
		rows = closed_ends(rows)
		v = np.concatenate([[0], t, [1]])
		uvs = np.stack(np.broadcast_arrays((u0 + (u1 - u0) * u)[None], (v0 + (v1 - v0) * v)[:, None]), -1)
		self.mesh.grid(rows, self.hold, uvs=uvs)

	# ---- the kinds --------------------------------------------------------------------------------------------

	def make_sabre(self):
		s = self.look.size
		self.rod([(0, 0, -0.085), (0, 0, 0.055)], [0.0125, 0.0135, 0.0125], self.handle, [0.016, 0.017, 0.016])
		self.ball((0, 0, -0.095), 0.018, self.gold)
		self.rod([(0, -0.046, 0.050), (0, -0.020, 0.062), (0, 0.020, 0.062), (0, 0.050, 0.070)], [0.008, 0.013, 0.013, 0.007], self.gold, 0.012, up=(1, 0, 0), rows=7)
		self.rod([(0, -0.046, 0.050), (0, -0.058, 0.010), (0, -0.046, -0.055), (0, -0.008, -0.095)], 0.0055, self.gold, up=(1, 0, 0), rows=9)
		self.ball((0, 0, 0.064), 0.013, self.gem, (1.5, 1, 1))
		self.blade([(0, 0, 0.068), (0, 0.004, 0.30 * s), (0, 0.020, 0.56 * s), (0, 0.060, 0.80 * s)], [0.017, 0.018, 0.018, 0.001], [0.014, 0.013, 0.012, 0.001], [0.0055, 0.005, 0.004, 0.001])

	def make_greatsword(self):
		s = self.look.size
		self.rod([(0, 0, -0.20), (0, 0, 0.085)], [0.015, 0.0165, 0.015], self.handle)
		self.ball((0, 0, -0.215), 0.026, self.gold)
		self.ball((0, 0, -0.215), 0.016, self.gem, (1.9, 1, 1))
		for m in (1, -1):
			self.rod([(0, 0, 0.100), (0, m * 0.07, 0.095), (0, m * 0.125, 0.125), (0, m * 0.150, 0.170)], [0.024, 0.020, 0.015, 0.003], self.gold, 0.018, up=(1, 0, 0), rows=8)
		self.ball((0, 0, 0.105), 0.026, self.gem, (1.1, 1, 1))
		self.blade([(0, 0, 0.11), (0, 0, 0.30 * s), (0, 0, 0.75 * s), (0, 0, 1.02 * s), (0, 0, 1.16 * s)], [0.050, 0.056, 0.062, 0.058, 0.001], [0.050, 0.056, 0.062, 0.050, 0.001], [0.012, 0.011, 0.010, 0.008, 0.001])

	def make_dagger(self):
		self.rod([(0, 0, -0.055), (0, 0, 0.045)], [0.0115, 0.0130, 0.0115], self.handle)
		self.ball((0, 0, -0.066), 0.015, self.gold)
		self.rod([(0, -0.038, 0.062), (0, -0.015, 0.050), (0, 0.015, 0.050), (0, 0.038, 0.062)], [0.004, 0.011, 0.011, 0.004], self.gold, 0.010, up=(1, 0, 0), rows=7)
		self.blade([(0, 0, 0.050), (0, -0.006, 0.14), (0, 0.004, 0.24), (0, 0.030, 0.345)], [0.016, 0.021, 0.018, 0.001], [0.012, 0.012, 0.010, 0.001], [0.005, 0.005, 0.004, 0.001])

	def make_staff(self):
		s = self.look.size
		self.rod([(0, 0, -0.92), (0, 0, -0.3), (0, 0, 0.30), (0, 0, 0.52 * s)], [0.010, 0.012, 0.013, 0.014], self.wood, rows=8)
		for z, r in ((-0.92, 0.018), (-0.08, 0.017), (0.08, 0.017), (0.50 * s, 0.024)):
			self.ball((0, 0, z), r, self.gold, (1, 1, 0.7))
		top = 0.52 * s
		for k in range(3):
			a = 2 * np.pi * k / 3 + 0.5
			d = np.array([np.cos(a), np.sin(a), 0])
			self.rod([(0, 0, top), tuple(d * 0.062 + [0, 0, top + 0.035]), tuple(d * 0.070 + [0, 0, top + 0.110]), tuple(d * 0.022 + [0, 0, top + 0.175])], [0.011, 0.013, 0.010, 0.002], self.gold, up=tuple(d), rows=9)
		self.ball((0, 0, top + 0.090), 0.036, self.gem, (1, 1, 1.55), sides=6)
		a = np.linspace(0, 2 * np.pi, 19)
		ring = np.stack([0.098 * np.cos(a), 0.098 * np.sin(a), top + 0.09 + 0.02 * np.sin(a)], -1)
		self.mesh.grid(tube(ring, 0.0065, None, 6, up=(0, 0, 1)), self.hold, self.gold)

	def make_ladle(self):
		"""Its bowl opens to the side that strikes."""
		s = self.look.size
		self.rod([(0, 0, -0.26), (0, 0, 0.20), (0, 0, 0.52 * s)], [0.017, 0.015, 0.012], self.wood, rows=7)
		self.ball((0, 0, -0.27), 0.024, self.gold)
		self.rod([(0, 0, 0.20), (0, 0, 0.25)], 0.021, self.gold)
		a, r = np.linspace(0, 2 * np.pi, 20, endpoint=False), 0.115 * s
		bowl = [(q, 1.0) for q in np.linspace(0, np.pi / 2, 6)] + [(q, 0.92) for q in np.linspace(np.pi / 2, 0, 6)]
		rows = np.array([np.stack([r * k * np.sin(q) * np.cos(a), r * k * np.cos(q) + 0 * a, 0.52 * s + r + r * k * np.sin(q) * np.sin(a)], -1) for q, k in bowl])
		self.mesh.grid(rows[:6], self.hold, self.dull)
		self.mesh.grid(rows[6:], self.hold, self.dull, inside=True)
		self.mesh.grid(np.stack([rows[5], rows[6]]), self.hold, self.gold, out=(0, -1, 0))

	def make_baton(self):
		"""The mace of who leads a band: a globe with a crown on a long shaft, round which a cord winds."""
		s = self.look.size
		self.rod([(0, 0, -0.34 * s), (0, 0, -0.10), (0, 0, 0.10), (0, 0, 0.44 * s)], [0.0085, 0.0115, 0.0125, 0.0135], self.metal, rows=8)
		t = np.linspace(0, 1, 40)
		for turn in (0, np.pi):
			cord = np.stack([0.0165 * np.cos(turn + 9 * t), 0.0165 * np.sin(turn + 9 * t), 0.10 + (0.42 * s - 0.10) * t], -1)
			self.mesh.grid(closed_ends(tube(cord, 0.0045, None, 5, up=(0, 0, 1))), self.hold, self.gem)
		self.rod([(0, 0, -0.07), (0, 0, 0.07)], 0.0165, self.handle)
		for z, r in ((-0.085, 0.021), (0.085, 0.021), (-0.34 * s, 0.024), (0.44 * s, 0.026)):
			self.ball((0, 0, z), r, self.gold, (1, 1, 0.8))
		top = 0.44 * s + 0.075
		self.ball((0, 0, top), 0.066, self.gold, sides=14)
		a = np.linspace(0, 2 * np.pi, 25)
		self.mesh.grid(tube(np.stack([0.064 * np.cos(a), 0.064 * np.sin(a), top + 0 * a], -1), 0.0085, None, 6, up=(0, 0, 1)), self.hold, self.gem)
		for k in range(4):
			d = np.array([np.cos(np.pi / 2 * k), np.sin(np.pi / 2 * k), 0])
			self.rod([tuple(d * 0.030 + [0, 0, top + 0.052]), tuple(d * 0.046 + [0, 0, top + 0.085]), tuple(d * 0.020 + [0, 0, top + 0.118]), (0, 0, top + 0.122)], [0.010, 0.010, 0.007], self.gold, up=tuple(d), rows=7)
		self.ball((0, 0, top + 0.130), 0.016, self.gem)

	def make_hammer(self):
		s = self.look.size
		self.rod([(0, 0, -0.30), (0, 0, 0.60)], [0.014, 0.015, 0.016], self.wood, rows=6)
		self.ball((0, 0, -0.31), 0.024, self.gold)
		head = 0.66
		for m in (1, -1):
			y = np.array([0.0, 0.10, 0.105, 0.150, 0.165, 0.172]) * s * m
			r = np.array([0.088, 0.090, 0.108, 0.112, 0.100, 0.055]) * s
			path = np.stack([0 * y, y, head + 0 * y], -1)
			self.mesh.grid(closed_ends(tube(path, r, None, 12, up=(1, 0, 0), power=3.0)), self.hold, self.metal)
			band = np.array([[0, m * 0.092 * s, head], [0, m * 0.095 * s, head], [0, m * 0.110 * s, head], [0, m * 0.113 * s, head]])
			self.mesh.grid(closed_ends(tube(band, np.array([0.094, 0.117, 0.117, 0.094]) * s, None, 12, up=(1, 0, 0), power=3.0)), self.hold, self.gold)
			self.ball((m * 0.090 * s, 0, head), 0.042 * s, self.gem, (0.45, 1, 1), sides=8)
		self.rod([(0, 0, head + 0.07 * s), (0, 0, head + 0.15 * s)], [0.032, 0.020, 0.004], self.gold, rows=5)

	def make_stamp(self):
		"""A rubber stamp for large offences: the pad is at the far end."""
		s = self.look.size
		self.rod([(0, 0, -0.12), (0, 0, -0.04), (0, 0, 0.08), (0, 0, 0.20 * s), (0, 0, 0.27 * s)], [0.026, 0.019, 0.020, 0.030, 0.052], self.wood, sides=10)
		self.ball((0, 0, -0.15), 0.044, self.wood)
		self.rod([(0, 0, 0.255 * s), (0, 0, 0.275 * s)], [0.060, 0.060], self.gold, sides=12)
		for z, width, area in (((0.27, 0.275, 0.355, 0.36), (0.100, 0.112, 0.112, 0.104), self.wood), ((0.36, 0.362, 0.388, 0.39), (0.100, 0.106, 0.106, 0.100), self.gem)):
			w = np.array(width) * s
			self.rod([(0, 0, q * s) for q in z], w, area, w * 0.72, sides=16, power=6)

	def make_pencil(self):
		"""As long as an arm, for somebody with a lot to write down; the rubber has never been used."""
		s = self.look.size
		self.rod([(0, 0, -0.20), (0, 0, -0.19), (0, 0, -0.145), (0, 0, -0.14)], [0.022, 0.030, 0.030, 0.026], self.gem, sides=12)
		self.rod([(0, 0, -0.145), (0, 0, -0.10)], 0.032, self.metal, sides=12)
		self.rod([(0, 0, -0.10), (0, 0, 0.52 * s)], 0.030, self.gold, sides=6)
		self.rod([(0, 0, 0.52 * s), (0, 0, 0.61 * s)], [0.030, 0.011], self.wood, sides=6)
		self.rod([(0, 0, 0.605 * s), (0, 0, 0.645 * s)], [0.012, 0.001], self.dull, sides=6)

	def make_umbrella(self):
		"""A rolled umbrella with a crook, whose tip is of steel."""
		look, s = self.look, self.look.size
		self.rod([(0, 0, -0.070), (0, 0, 0.13)], 0.0125, self.wood, rows=4)
		self.rod([(0, 0, -0.068), (0, 0.004, -0.110), (0, 0.032, -0.140), (0, 0.064, -0.118), (0, 0.068, -0.080)], [0.0125, 0.0125, 0.0125, 0.0125, 0.010], self.wood, up=(1, 0, 0), rows=13)
		self.ball((0, 0, -0.066), 0.0165, self.gold, (1, 1, 0.6))
		gores = 8
		a = np.linspace(0, 2 * np.pi, gores * 4, endpoint=False)
		rows = []
		for z, r, fold in ((0.125, 0.016, 0), (0.105, 0.046, 0.30), (0.125, 0.060, 0.26), (0.20, 0.056, 0.18), (0.30, 0.042, 0.06), (0.325, 0.042, 0.06), (0.42, 0.046, 0.14), (0.58, 0.032, 0.14), (0.72, 0.014, 0.05), (0.745, 0.008, 0)):
			turn = a + 0.9 * z	# rolled up, the folds wind round the stick
			ring = r * (1 + fold * np.cos(gores * a))
			rows.append(np.stack([ring * np.sin(turn), ring * np.cos(turn), z * s + 0 * a], -1))
		def paint(b):
			b.fill(look.metal)
			for k in range(gores):
				b.box((k + 0.80) / gores, 0, 0.40 / gores, 1, dark(look.metal, 0.30))
			b.box(0, 0.09, 1, 0.15, "#ffffff")
			b.box(0, 0.42, 1, 0.15, look.gem)
		self.mesh.grid(closed_ends(np.array(rows)), self.hold, self.atlas.part(96, 96, paint))
		self.ball((0, 0.046, 0.312 * s), 0.011, self.gold)
		self.rod([(0, 0, 0.73 * s), (0, 0, 0.78 * s), (0, 0, 0.785 * s), (0, 0, 0.90 * s)], [0.012, 0.010, 0.006, 0.001], self.dull)

	def make_pan(self):
		"""A frying pan for a whole canteen. It strikes with its bottom, and the egg in it has never fallen out."""
		s = self.look.size
		self.rod([(0, 0, -0.24), (0, 0, -0.10), (0, 0, 0.16)], [0.017, 0.0145, 0.015], self.wood, [0.020, 0.016, 0.014], rows=7)
		self.ball((0, 0, -0.245), 0.019, self.gold, (0.9, 1.1, 0.8))
		self.ball((0, 0, 0.165), 0.021, self.gold, (1.1, 0.9, 0.7))
		self.rod([(0, 0, 0.16), (0, -0.004, 0.25), (0, -0.004, 0.34)], [0.013, 0.018, 0.036], self.dull, [0.012, 0.010, 0.010], up=(0, 1, 0), rows=6)
		a = np.linspace(0, 2 * np.pi, 28, endpoint=False)

		def round_about(centre, profile, area, shape=1.0):
			"""profile: (radius, height over the bottom)"""
			rows = [np.stack([r * shape * np.sin(a), y + 0 * a, r * shape * np.cos(a)], -1) + centre for r, y in profile]
			self.mesh.grid(closed_ends(np.array(rows)), self.hold, area)

		def iron(b):
			"""From the middle of the bottom over the rim to the inside."""
			look = self.look
			b.fill(look.metal)
			b.fade(look.gem, 0.34, 0.02, 0, 0.85)		# still hot
			b.box(0, 0.30, 1, 0.05, dark(look.metal, 0.4))
			b.box(0, 0.50, 1, 0.12, light(look.metal, 0.45))
			b.box(0, 0.62, 1, 0.38, dark(look.metal, 0.25))

		middle = np.array([0, 0, 0.32 + 0.215 * s])
		round_about(middle, np.array([(0.03, -0.026), (0.12, -0.026), (0.175, -0.026), (0.192, -0.020), (0.212, 0.012), (0.218, 0.022), (0.212, 0.026), (0.202, 0.018), (0.180, -0.010), (0.10, -0.013), (0.03, -0.013)]) * s, self.atlas.part(48, 96, iron))
		wobble = 1 + 0.13 * np.sin(3 * a + 0.6) + 0.07 * np.sin(5 * a)
		white = self.atlas.part(24, 24, lambda b: (b.fill("#fffaf0"), b.fade("#f2c98a", 0.55, 0.15, 0, 0.8)))
		round_about(middle + [0.015, 0, -0.010], np.array([(0.125, -0.014), (0.128, -0.006), (0.112, 0.000), (0.05, 0.003)]) * s, white, wobble)
		yolk = self.atlas.part(24, 24, lambda b: (b.fill("#ffb41e"), b.glow(0.4, 0.4, 0.3, 0.4, "#fff0a0", 0.9)))
		self.ball(middle + [0.022, 0.004, 0.004], 0.048 * s, yolk, (1, 0.62, 1), sides=14)

	def make_spear(self):
		s = self.look.size
		self.rod([(0, 0, -0.90), (0, 0, 0.70 * s)], [0.009, 0.0125, 0.0125], self.wood, rows=6)
		self.ball((0, 0, -0.91), 0.016, self.gold, (1, 1, 2.0))
		z = 0.70 * s
		self.ball((0, 0, z), 0.024, self.gold, (1, 1, 1.2))
		self.ball((0, 0, z + 0.02), 0.018, self.gem, (1.3, 1, 1))
		self.blade([(0, 0, z + 0.01), (0, 0, z + 0.09), (0, 0, z + 0.20), (0, 0, z + 0.36)], [0.012, 0.040, 0.030, 0.001], [0.012, 0.040, 0.030, 0.001], [0.009, 0.009, 0.006, 0.001])
		for m in (1, -1):
			self.rod([(0, m * 0.010, z + 0.015), (0, m * 0.060, z + 0.030), (0, m * 0.085, z + 0.090)], [0.010, 0.010, 0.002], self.gold, 0.006, up=(1, 0, 0), rows=7)
		for k in range(5):
			a = 2 * np.pi * k / 5
			self.rod([(0.010 * np.cos(a), 0.010 * np.sin(a), z - 0.02), (0.045 * np.cos(a), 0.045 * np.sin(a), z - 0.05), (0.040 * np.cos(a), 0.040 * np.sin(a), z - 0.13)], [0.008, 0.013, 0.002], self.gem, rows=6)

	def make_minutehand(self):
		"""The spare minute hand of the tower clock, held by the short end behind its hub."""
		look, s = self.look, self.look.size
		turn = np.linspace(0, 2 * np.pi, 25)
		brass = self.atlas.part(48, 96, lambda b: (b.fill(look.metal), b.box(0, 0, 0.20, 1, light(look.metal, 0.5)), b.box(0.80, 0, 0.20, 1, light(look.metal, 0.5)), b.box(0.36, 0.04, 0.28, 0.90, look.gem)))

		def ring(z, radius, width, area):
			self.mesh.grid(tube(np.stack([0 * turn, radius * np.cos(turn), z + radius * np.sin(turn)], -1), width, width * 0.8, 6, up=(1, 0, 0)), self.hold, area)

		self.rod([(0, 0, -0.44), (0, 0, 0.17)], [0.0120, 0.0135, 0.0135], self.handle, rows=6)
		self.rod([(0, 0, -0.42), (0, 0, -0.46), (0, 0, -0.52), (0, 0, -0.56)], [0.014, 0.050, 0.060, 0.032], self.dull, [0.012, 0.013, 0.013, 0.010], up=(1, 0, 0), rows=9)	# the counterweight
		ring(0.225, 0.050, 0.0165, self.gold)
		self.ball((0, 0, 0.225), 0.034, self.gem, (0.5, 1, 1))
		self.blade([(0, 0, 0.27), (0, 0, 0.42 * s), (0, 0, 0.70 * s), (0, 0, 0.93 * s)], [0.034, 0.064, 0.044, 0.021], [0.034, 0.064, 0.044, 0.021], [0.011, 0.011, 0.009, 0.008], brass)
		ring(0.990 * s, 0.070, 0.0175, self.gold)
		self.blade([(0, 0, 1.050 * s), (0, 0, 1.11 * s), (0, 0, 1.19 * s), (0, 0, 1.31 * s)], [0.018, 0.058, 0.038, 0.001], [0.018, 0.058, 0.038, 0.001], [0.009, 0.010, 0.007, 0.001], brass)

	def make_cogwheel(self):
		"""Out of the same clock, on the left arm: it looks to +x there. A dial sits on its hub, for it has to be good for something."""
		look, size, teeth = self.look, 0.270 * self.look.size, 10
		pitch = np.array([0.0, 0.20, 0.29, 0.71, 0.80])
		a = 2 * np.pi * (np.arange(teeth)[:, None] + pitch).ravel() / teeth
		tooth = np.tile([0.0, 0.0, 1.0, 1.0, 0.0], teeth)
		even = np.linspace(0, 2 * np.pi, 24, endpoint=False)

		def round_about(profile, area, angles=a, cogs=tooth):
			"""profile: (radius, how much of it the teeth add, x)"""
			rows = np.array([np.stack([x + 0 * angles, 0.05 + (r + more * cogs) * size * np.cos(angles), (r + more * cogs) * size * np.sin(angles)], -1) for r, more, x in profile])
			self.mesh.grid(rows, self.hold, area)

		rim = self.atlas.part(24, 96, lambda b: (b.fill(look.metal), b.box(0, 0.02, 1, 0.13, light(look.metal, 0.5)), b.box(0, 0.15, 1, 0.10, dark(look.metal, 0.30)), b.box(0, 0.50, 1, 0.50, dark(look.metal, 0.25))))
		round_about(((0.62, 0, 0.064), (0.67, 0, 0.070), (0.74, 0, 0.064), (0.84, 0.15, 0.062), (0.86, 0.17, 0.056), (0.86, 0.17, 0.034), (0.84, 0.15, 0.028), (0.62, 0, 0.028), (0.62, 0, 0.064)), rim)
		for k in range(5):
			q = 2 * np.pi * (k + 0.5) / 5
			d = np.array([0, np.cos(q), np.sin(q)])
			self.rod([tuple(d * r * size + [0.046, 0.05, 0]) for r in (0.30, 0.46, 0.66)], [0.034, 0.022, 0.034], self.gold, 0.011, up=(1, 0, 0), rows=6)

		def dial(b):
			b.fill("#fff6dc")
			for k in range(12):
				q = np.pi / 6 * k
				b.line([(0.5 + r * np.sin(q), 0.5 - r * np.cos(q)) for r in ((0.34, 0.43) if k % 3 else (0.30, 0.43))], look.gem, 0.030 if k % 3 else 0.055)
			b.line([(0.5, 0.5), (0.30, 0.40)], look.handle, 0.065)		# five to ten, or so it says
			b.line([(0.5, 0.5), (0.33, 0.20)], look.handle, 0.040)
			b.dot(0.5, 0.5, 0.05, 0.05, look.handle)

		round_about(((0.44, 0, 0.028), (0.46, 0, 0.070), (0.43, 0, 0.080), (0.37, 0, 0.079), (0.36, 0, 0.072)), self.dull, even, 0 * even)
		flat = np.array([np.stack([0.074 + 0.004 * (1 - r) + 0 * even, 0.05 + 0.38 * r * size * np.cos(even), 0.38 * r * size * np.sin(even)], -1) for r in (0.0, 0.5, 1.0)])
		flat = np.concatenate([flat, flat[:, :1]], axis=1)
		u0, v0, u1, v1 = self.atlas.part(88, 88, dial)
		across, down = 0.5 - flat[..., 2] / size / 0.78, 0.5 - (flat[..., 1] - 0.05) / size / 0.78
		self.mesh.grid(flat, self.hold, closed=False, out=(1, 0, 0), uvs=np.stack([u0 + (u1 - u0) * across, v0 + (v1 - v0) * down], -1))

	def make_brush(self):
		"""Meant for walls. What it has painted lately is still wet, and the shaft has had its share."""
		look, s = self.look, self.look.size
		pots = (look.gem, "#ffc21a", "#14c4d2")
		def smeared(b):
			b.fill(look.handle)
			b.line([(0.3, 0), (0.35, 1)], light(look.handle, 0.3), 0.08, 0.6)
			for k, y in enumerate((0.16, 0.33, 0.44, 0.70, 0.80, 0.90, 0.95)):
				b.dot(0.5 + 0.34 * (-1) ** k, y, 0.24, 0.014 + 0.006 * (k % 3), pots[k % 3])
		self.rod([(0, 0, -0.78), (0, 0, -0.28), (0, 0, 0.34), (0, 0, 0.60 * s)], [0.0095, 0.0125, 0.0125, 0.0185], self.atlas.part(24, 118, smeared), rows=9)
		self.ball((0, 0, -0.79), 0.017, self.gold, (1, 1, 1.7))
		z = 0.58 * s
		self.rod([(0, 0, z), (0, 0, z + 0.012), (0, 0, z + 0.055), (0, 0, z + 0.060), (0, 0, z + 0.115), (0, 0, z + 0.122)], [0.022, 0.028, 0.034, 0.030, 0.048, 0.044], self.gold, sides=14)
		a = np.linspace(0, 2 * np.pi, 32, endpoint=False)
		def bristles(b):
			b.fill(look.metal)
			for k in range(16):
				b.line([(k / 16, 0), (k / 16 + 0.01, 0.5)], dark(look.metal, 0.35), 0.014, 0.7)
			for pot, top, deep in ((pots[2], 0.30, 0.070), (pots[1], 0.47, 0.060), (pots[0], 0.64, 0.055)):	# one colour after the other, each with an edge that has run
				edge = [(k / 24, top + deep * np.sin(2.1 * k + 9 * top) * (1 if k % 2 else 0.3)) for k in range(25)]
				edge[-1] = (1, edge[0][1])
				b.poly([*edge, (1, 1.02), (0, 1.02)], pot)
			b.fade("#ffffff", 0.80, 1.0, 0, 0.30)
		rows = []
		for h, r, lean in ((0.0, 0.040, 0), (0.02, 0.047, 0), (0.09, 0.066, 0), (0.17, 0.076, 0.001), (0.25, 0.070, 0.004), (0.32, 0.050, 0.012), (0.375, 0.027, 0.024), (0.41, 0.008, 0.036)):
			wide = r * (1 + 0.05 * np.cos(16 * a) * (h < 0.30))
			rows.append(np.stack([wide * np.sin(a), wide * np.cos(a) - lean, z + 0.115 + h * s + 0 * a], -1))
		self.mesh.grid(closed_ends(np.array(rows)), self.hold, self.atlas.part(112, 112, bristles))

	def make_skate(self):
		"""The runner of a giant's skate on a shaft: its edge cuts, its toe picks catch, its tip thrusts."""
		s = self.look.size
		self.rod([(0, 0, -0.90), (0, 0, 0.20), (0, 0, 0.66 * s)], [0.0095, 0.0130, 0.0130], self.wood, rows=8)
		for z, r in ((-0.90, 0.019), (0.10, 0.018), (0.20 * s, 0.021), (0.66 * s, 0.024)):
			self.ball((0, 0, z), r, self.gold, (1, 1, 1.3))
		self.rod([(0, 0, 0.66 * s), (0, 0, 0.75 * s), (0, 0, 0.79 * s)], [0.020, 0.014, 0.002], self.gem, sides=6)
		line = [(0, -0.078, 0.06 * s), (0, -0.098, 0.22 * s), (0, -0.102, 0.46 * s), (0, -0.088, 0.72 * s), (0, -0.040, 0.92 * s), (0, 0.034, 1.02 * s)]
		self.blade(line, [0.004, 0.034, 0.038, 0.038, 0.034, 0.001], [0.004, 0.020, 0.020, 0.022, 0.022, 0.001], [0.004, 0.0085, 0.0085, 0.0085, 0.0075, 0.001])
		for k in range(5):	# the picks, with which a skater stops
			z = (0.760 + 0.042 * k) * s
			y = -0.118 + 0.0080 * k + 0.0030 * k * k
			self.rod([(0, y + 0.014, z - 0.010), (0, y - 0.020, z + 0.010)], [0.012, 0.001], self.gold, 0.006, up=(1, 0, 0), sides=6)
		for low, high in ((0.20, 0.25), (0.60, 0.64)):	# where the sole would be
			self.rod([(0, 0, low * s), (0, -0.040, (low + high) / 2 * s), (0, -0.086, high * s)], [0.030, 0.014, 0.034], self.gold, 0.009, up=(1, 0, 0), rows=7)
		self.ball((0, -0.002, 0.225 * s), 0.019, self.gem, (1.3, 1, 1.4), sides=6)
		fur = self.atlas.part(24, 24, lambda b: (b.fill("#ffffff"), b.fade("#a9c8f0", 0.45, 1.0, 0, 0.7)))
		for x, z in ((0.030, 0.060), (-0.026, 0.020)):	# laces with a pompom each
			self.rod([(0, 0.010, 0.10), (x * 0.8, 0.028, 0.085), (x, 0.034, z + 0.020)], 0.0032, self.gold, up=(1, 0, 0), rows=6)
			self.ball((x, 0.036, z), 0.023, fur)

	def make_scythe(self):
		s = self.look.size
		self.rod([(0, 0.040, -0.62), (0, 0.004, -0.16), (0, 0, 0.08), (0, 0.022, 0.42), (0, 0, 0.74 * s)], [0.011, 0.013, 0.014], self.wood, rows=11)	# bowed, but straight in the hand
		self.ball((0, 0.040, -0.63), 0.020, self.gold)
		z = 0.74 * s
		self.ball((0, 0, z), 0.030, self.gold, (1, 1, 1.2))
		self.ball((0, 0, z), 0.020, self.gem, (1.8, 1, 1))
		# The blade leaves the shaft sideways and bows back towards the grip.
		points = bend([(0, 0.05, z + 0.01), (0, -0.14, z + 0.075), (0, -0.36, z + 0.02), (0, -0.54, z - 0.16)], 12)
		width = through([0, 0.15, 0.5, 1], [0.020, 0.052, 0.046, 0.001], np.linspace(0, 1, 12))
		rows = tube(points, 0.006, width, 6, up=(0, 0, 1))
		self.mesh.grid(closed_ends(rows), self.hold, self.metal)
		self.rod([(0, 0.02, z + 0.02), (0, 0.09, z + 0.08), (0, 0.12, z + 0.16)], [0.014, 0.010, 0.002], self.gold, rows=6)

	def make_bow(self):
		s = self.look.size
		self.rod([(0, 0, -0.055), (0, 0, 0.055)], 0.015, self.handle)
		# One colour all round: a blade's bright edge would be a whole side of it.
		limb = self.atlas.part(24, 96, lambda b: (b.fill(self.look.metal), [b.line([(x, 0), (x, 1)], light(self.look.metal, 0.35), 0.10, 0.7) for x in (0.25, 0.75)], b.fade(self.look.gem, 0.35, 0.55, 0, 1)))
		for m in (1, -1):
			self.rod([(0, 0, m * 0.050), (0, -0.045, m * 0.17 * s), (0, -0.005, m * 0.36 * s), (0, 0.100, m * 0.50 * s), (0, 0.105, m * 0.57 * s)], [0.015, 0.018, 0.014, 0.009, 0.004], limb, [0.011, 0.011, 0.009, 0.007, 0.004], up=(1, 0, 0), rows=13)
			self.rod([(0, -0.050, m * 0.13 * s), (0, -0.085, m * 0.22 * s), (0, -0.070, m * 0.31 * s)], [0.004, 0.012, 0.001], self.gold, 0.006, up=(1, 0, 0), rows=7)
			self.ball((0, -0.010, m * 0.062), 0.017, self.gold, (1, 1.2, 0.7))
		self.rod([(0, 0.100, -0.50 * s), (0, 0.100, 0.50 * s)], 0.0018, self.gem, sides=4)
		self.ball((0, -0.020, 0), 0.012, self.gem)

	def make_pistol(self):
		self.rod([(0, 0.012, -0.030), (0, -0.002, 0.045)], [0.013, 0.015, 0.014], self.handle, [0.019, 0.020, 0.018])
		# The barrel points away from the knuckles while the grip lies in the hand.
		self.rod([(0, 0.045, 0.058), (0, -0.05, 0.058), (0, -0.17, 0.058)], [0.014, 0.015, 0.0135], self.metal, [0.020, 0.020, 0.017], up=(0, 0, 1), rows=6, power=3.0)
		self.rod([(0, -0.165, 0.062), (0, -0.225, 0.062)], [0.0085, 0.0085], self.dull, up=(0, 0, 1))
		self.rod([(0, -0.045, 0.036), (0, -0.130, 0.036)], [0.008, 0.006], self.gold, up=(0, 0, 1))
		self.rod([(0, -0.022, 0.040), (0, -0.045, 0.015), (0, -0.020, -0.002)], 0.0035, self.gold, up=(1, 0, 0), rows=7)
		self.ball((0, -0.02, 0.060), 0.011, self.gem, (1.7, 1, 1))

	def make_book(self):
		"""An open book whose spine lies in the hand."""
		c = np.array([0, -0.03, 0.045])
		paper = self.atlas.plain(self.look.metal)
		for m in (1, -1):
			a = np.linspace(0, 1, 7)
			x = m * a * 0.105
			lift = 0.030 * np.sin(np.pi * a * 0.8) + 0.018 * a
			for thick, grow, area in ((0.006, 1.12, self.handle), (0.018, 1.0, paper)):
				path = np.stack([x * grow, 0 * a + c[1], c[2] + lift + (0.010 if thick > 0.01 else 0)], -1)
				self.mesh.grid(closed_ends(tube(path, 0.075 * grow, thick / 2, 8, up=(0, 0, 1), power=5)), self.hold, area)
		self.ball(c + [0, 0, 0.10], 0.020, self.gem, (1, 1, 1.4), sides=6)

	def make_fan(self):
		"""An open folding fan with steel ribs."""
		ribs = 13
		a = np.radians(np.linspace(-72, 72, ribs * 2 - 1))
		rows = []
		for r in (0.09, 0.16, 0.24, 0.30, 0.305):
			fold = 0.006 * (np.arange(len(a)) % 2)
			rows.append(np.stack([fold, r * np.sin(a), 0.02 + r * np.cos(a)], -1))
		from mesh import in_area, slab
		ring, uvs = slab(np.array(rows), np.array([1.0, 0, 0]), 0.003)
		self.mesh.grid(ring, self.hold, uvs=in_area(self.metal, uvs[..., ::-1]))
		for q in np.radians(np.linspace(-72, 72, 7)):
			d = np.array([0, np.sin(q), np.cos(q)])
			middle = [0.0015, 0, 0.02]	# of the folds, as the ribs show on both sides
			self.rod([(0.0015, 0, 0.0), tuple(d * 0.12 + middle), tuple(d * 0.306 + middle)], [0.007, 0.006, 0.0035], self.gold, 0.0065, up=(1, 0, 0))
		self.ball((0, 0, 0.0), 0.013, self.gem, (1.2, 1, 1))

	def make_sparkler(self):
		"""For whoever finds the usual ones too short. It burns from the far end, and has never been seen to go out."""
		s, white = self.look.size, self.atlas.plain("#fffbe4")
		a = np.linspace(0, 2 * np.pi, 17)
		self.mesh.grid(tube(np.stack([0 * a, 0.034 * np.sin(a), -0.47 * s - 0.034 * np.cos(a)], -1), 0.0075, None, 6, up=(1, 0, 0)), self.hold, self.dull)
		self.rod([(0, 0, -0.44 * s), (0, 0, 0.24)], 0.0085, self.dull)
		self.rod([(0, 0, -0.16), (0, 0, -0.15), (0, 0, 0.10), (0, 0, 0.11)], [0.013, 0.0175, 0.0175, 0.013], self.handle)
		for z in (-0.165, 0.115):
			self.ball((0, 0, z), 0.022, self.gold, (1, 1, 0.7))
		burnt = self.atlas.part(24, 96, lambda b: (b.fill(self.look.metal), [b.dot(x, y, 0.07, 0.014, light(self.look.metal, 0.35)) for x, y in ((0.2, 0.1), (0.6, 0.17), (0.35, 0.27), (0.8, 0.34), (0.15, 0.44), (0.55, 0.5))],
			b.fade(self.look.handle, 0.55, 0.74, 0, 1), b.fade(self.look.gem, 0.72, 0.90, 0, 1)))
		self.rod([(0, 0, 0.20 * s), (0, 0, 0.24 * s), (0, 0, 0.40 * s), (0, 0, 0.58 * s), (0, 0, 0.66 * s)], [0.012, 0.023, 0.025, 0.024, 0.014], burnt, rows=12)
		self.ball((0, 0, 0.66 * s), 0.036, white)
		count = 22	# of sparks, on a spiral over the ball
		for k in range(count):
			z = 1 - 1.72 * (k + 0.5) / count
			turn = 2.39996 * k
			d = np.array([np.sqrt(1 - z * z) * np.cos(turn), np.sqrt(1 - z * z) * np.sin(turn), z])
			reach = (0.210, 0.135, 0.172)[k % 3] * s
			start = np.array([0, 0, 0.66 * s])
			self.rod([start + d * reach * q for q in (0.15, 0.72, 0.88, 1.0)], [0.0095, 0.0040, 0.0140, 0.0010], (self.gem, white, self.gem, white, self.handle)[k % 5], sides=5, up=(0.3, 0.5, 0.81))

	def make_shield(self):
		"""Carried on the left arm; it looks away from the back of the hand, which is +x there."""
		def place(x, y, z):
			return np.stack([-y + 0 * x, z + 0 * x, x], -1)
		rows = []
		a = np.linspace(0, 2 * np.pi, 24, endpoint=False)
		shape = 1 - 0.16 * np.cos(2 * a) + 0.10 * np.cos(a) ** 3
		for r, y in ((0.0, -0.075), (0.35, -0.070), (0.72, -0.052), (0.92, -0.035), (1.0, -0.040), (1.03, -0.028), (0.97, -0.015), (0.0, -0.020)):
			rows.append(place(r * 0.20 * np.sin(a) * shape, y + 0 * a, 0.06 + r * 0.27 * np.cos(a) * (1 + 0.05 * np.cos(a))))
		def paint(b):
			look = self.look
			b.fill(look.handle)
			b.box(0, 0, 1, 0.28, look.metal)
			b.box(0, 0.27, 1, 0.03, look.gold)
			b.box(0, 0.40, 1, 0.30, look.gold)
		self.mesh.grid(np.array(rows), self.hold, self.atlas.part(96, 64, paint))
		self.ball((0.078, 0.06, 0), 0.034, self.gem, (0.5, 1.25, 1))

	def make_spade(self):
		"""Short enough for one hand; whoever is hit with it is planted."""
		s = self.look.size
		self.rod([(0, 0, -0.150), (0, 0, 0.44 * s)], [0.0125, 0.0140, 0.0140], self.wood, rows=6)
		self.rod([(0, -0.052, -0.165), (0, 0.052, -0.165)], [0.011, 0.0125, 0.011], self.wood, up=(1, 0, 0), rows=5)
		for m in (1, -1):
			self.rod([(0, m * 0.044, -0.165), (0, m * 0.038, -0.130), (0, 0, -0.085)], [0.008, 0.009, 0.011], self.dull, up=(1, 0, 0), rows=7)
		z = 0.42 * s
		self.rod([(0, 0, z - 0.05), (0, 0, z + 0.10)], [0.0175, 0.0190, 0.010], self.dull, rows=6)
		self.ball((0, 0, z - 0.05), 0.021, self.gold, (1, 1, 0.6))
		for m in (1, -1):	# where a foot would push
			self.rod([(0, m * 0.016, z + 0.030), (0, m * 0.082, z + 0.030)], [0.010, 0.009], self.gold, 0.011, up=(1, 0, 0))
		self.blade([(0, 0, z + 0.028), (0, 0, z + 0.12), (0, 0, z + 0.22), (0, 0, z + 0.29), (0, 0, z + 0.335)], [0.080, 0.084, 0.078, 0.052, 0.001], [0.080, 0.084, 0.078, 0.052, 0.001], [0.008, 0.008, 0.007, 0.005, 0.001])

	def make_lid(self):
		"""A barrel's lid on the left arm, which looks to +x there. Somebody has painted a sprout on it."""
		look, size = self.look, 0.265 * self.look.size
		a = np.linspace(0, 2 * np.pi, 28, endpoint=False)
		def ring(r, x):
			return np.stack([x + 0 * a, 0.05 + r * size * np.cos(a), r * size * np.sin(a)], -1)
		def paint(b):
			b.fill(look.handle)
			for k in range(7):
				b.box(k / 7, 0, 1 / 7, 1, light(look.handle, 0.16) if k % 2 else dark(look.handle, 0.10))
				b.box(k / 7 - 0.006, 0, 0.012, 1, dark(look.handle, 0.55))
				b.line([(k / 7 + 0.05, 0.1 * (k % 3)), (k / 7 + 0.07, 0.5), (k / 7 + 0.05, 0.95)], dark(look.handle, 0.28), 0.010, 0.7)
			b.line([(0.5, 0.80), (0.5, 0.50)], look.gem, 0.045)
			for m in (1, -1):
				b.poly([(0.5, 0.54), (0.5 + m * 0.09, 0.36), (0.5 + m * 0.27, 0.26), (0.5 + m * 0.24, 0.42), (0.5 + m * 0.12, 0.53)], look.gem)
				b.line([(0.5 + m * 0.03, 0.51), (0.5 + m * 0.20, 0.34)], light(look.gem, 0.5), 0.014)
		rows = np.array([ring(r, x) for r, x in ((0.0, 0.070), (0.5, 0.069), (0.96, 0.064), (0.97, 0.026), (0.5, 0.024), (0.0, 0.024))])
		flat = np.concatenate([rows, rows[:, :1]], axis=1)
		u0, v0, u1, v1 = self.atlas.part(112, 112, paint)
		across, down = 0.5 + flat[..., 2] / size * 0.49, 0.5 - (flat[..., 1] - 0.05) / size * 0.49
		self.mesh.grid(rows, self.hold, uvs=np.stack([u0 + (u1 - u0) * across, v0 + (v1 - v0) * down], -1))
		self.mesh.grid(np.array([ring(r, x) for r, x in ((0.93, 0.062), (0.94, 0.074), (1.02, 0.072), (1.035, 0.045), (1.02, 0.018), (0.94, 0.016), (0.93, 0.028))]), self.hold, self.dull)
		for k in range(6):
			q = 2 * np.pi * (k + 0.5) / 6
			self.ball((0.074, 0.05 + 0.98 * size * np.cos(q), 0.98 * size * np.sin(q)), 0.010, self.gold, (0.6, 1, 1), sides=6)
