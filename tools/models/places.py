"""Where figures stand: the building blocks of all places, the academy's training yard and the terrace of the lobby."""
import numpy as np
from curves import bend, smooth, through, unit
from figure import toon
from glb import Glb
from mesh import Mesh, closed_ends, in_area, tube
from paint import Atlas, dark, light, mix, noise


class Place:
	"""A few meshes, one for each material, filled with building blocks."""
	# Light painted in: nothing casts shadows and the walls are unlit. A place small enough for the shadow map would else lie
	# in the shade of its own ceiling, and make the figures' shadows coarse.
	is_baked = False
	shade = (0.52, 0.56, 0.86)	# what turns away from the sun multiplies its colour with

	def __init__(self, name, title, seed):
		self.name, self.title = name, title
		self.random = np.random.default_rng(seed)
		self.atlas = Atlas(1024, "#c8c0b0")
		self.m = Mesh("scenery", "Scenery")
		self.pillars = Mesh("pillars", "Pillars")	# slender and pale, in the open: their shade is light, as dark sides would look like cracks
		self.leaves = Mesh("foliage", "Foliage")
		self.floor = Mesh("floor", "Floor")
		self.glow = Mesh("glow", "Glow")	# lamps and fires: they need no light
		self.walls = Mesh("walls", "Walls")
		self.hold = np.ones(1)

	def save(self, path, floor_paint, walls_paint=None, floor_size=1024):
		"""Under the open sky there are no walls: scenes add a sky of their hour."""
		glb = Glb({"name": self.name, "title": self.title})
		pictures = {"Scenery": self.atlas}
		for mesh, paint, size in ((self.floor, floor_paint, floor_size), (self.walls, walls_paint, 1024)):
			if mesh.count:
				atlas = pictures[mesh.material] = Atlas(size)
				area = atlas.part(size - 2 * Atlas.GAP, size - 2 * Atlas.GAP, paint)
				mesh.uvs = [in_area(area, uvs) for uvs in mesh.uvs]
		textures = {name: glb.picture(f"{self.name}_{name.lower()}", a.png()) for name, a in pictures.items()}
		# No ink lines: they break up at a distance, and only figures should have them.
		plain = dict(_EnableOutline=0, _UseRim=0, **({"_CastShadows": 0} if self.is_baked else {}))
		material = lambda name, **more: glb.material(name, textures.get(name, textures["Scenery"]), extras=toon(name, self.shade, (0.4, 0.4, 0.4), **plain, **more))
		materials = {name: material(name) for name in ("Scenery", "Foliage", "Floor")}
		materials["Pillars"] = material("Pillars", _SColor=[0.86, 0.84, 0.95, 1], _RampSmoothing=0.5)
		materials |= {name: material(name, _Glow=1, shader="Unlit") for name in ("Walls", "Glow")}
		count = 0
		for mesh in (self.walls, self.floor, self.m, self.pillars, self.leaves, self.glow):
			if mesh.count:
				glb.node(mesh.name, None, mesh=glb.mesh(mesh, materials[mesh.material]))
				count += sum(len(f) for f in mesh.faces)
		glb.save(path)
		return count

	# ---- building blocks --------------------------------------------------------------------------------------

	def quads(self, corners, areas, mesh=None):
		"""Flat pieces with hard edges. Each has four corners, seen from outside: below left, below right, above right, above left."""
		p = np.asarray(corners, float).reshape(-1, 4, 3)
		n = unit(np.cross(p[:, 1] - p[:, 0], p[:, 3] - p[:, 0]))
		areas = np.broadcast_to(np.asarray(areas, float), (len(p), 4))
		u0, v0, u1, v1 = areas.T
		uvs = np.stack([np.stack([u0, v1], -1), np.stack([u1, v1], -1), np.stack([u1, v0], -1), np.stack([u0, v0], -1)], 1)
		first = 4 * np.arange(len(p))[:, None]
		faces = (first + [0, 1, 2, 0, 2, 3]).reshape(-1, 3)
		(mesh or self.m).add(p, faces, uvs, self.hold, np.repeat(n[:, None], 4, 1))

	def box(self, centre, size, area, top=None, turn=0.0, front=None, mesh=None):
		"""centre of the base; sides, top and front may show different pictures."""
		x, y, z = np.asarray(size, float) / [2, 1, 2]
		c = {"a": (-x, 0, z), "b": (x, 0, z), "c": (x, 0, -z), "d": (-x, 0, -z), "e": (-x, y, z), "f": (x, y, z), "g": (x, y, -z), "h": (-x, y, -z)}
		sides = ["abfe", "bcgf", "cdhg", "daeh", "efgh"]
		p = np.array([[c[k] for k in s] for s in sides], float)
		self.quads(self.turned(p, turn) + centre, [front or area, area, area, area, top or area], mesh)

	@staticmethod
	def turned(p, degrees):
		a = np.radians(degrees)
		return np.asarray(p, float) @ np.array([[np.cos(a), 0, -np.sin(a)], [0, 1, 0], [np.sin(a), 0, np.cos(a)]])

	def roof(self, centre, size, area, end, turn=0.0, over=0.5):
		"""A gabled roof along x."""
		x, y, z = np.asarray(size, float) / [2, 1, 2]
		X, Z = x + over, z + over
		low = -y * over / z
		p = np.array([[(-X, low, Z), (X, low, Z), (X, y, 0), (-X, y, 0)], [(X, low, -Z), (-X, low, -Z), (-X, y, 0), (X, y, 0)],
			[(x, 0, z), (x, 0, -z), (x, y, 0), (x, y, 0)], [(-x, 0, -z), (-x, 0, z), (-x, y, 0), (-x, y, 0)],
			[(X, low, Z), (-X, low, Z), (-X, y - 0.12, 0), (X, y - 0.12, 0)], [(-X, low, -Z), (X, low, -Z), (X, y - 0.12, 0), (-X, y - 0.12, 0)]], float)
		self.quads(self.turned(p, turn) + centre, [area, area, end, end, end, end])
		# Boards along the gables: from the front the roof itself is thinner than a pixel, and would flicker.
		b = 0.26
		boards = [[(m * X, low - b, -m * s * Z), (m * X, low, -m * s * Z), (m * X, y, 0), (m * X, y - b, 0)][::s] for m in (1, -1) for s in (1, -1)]
		self.quads(self.turned(boards, turn) + centre, area)

	def spire(self, centre, radius, height, area, sides=8, turn=0.0, top=0.0):
		a = np.linspace(0, 2 * np.pi, sides + 1) + np.radians(turn)
		low = np.stack([radius * np.sin(a), 0 * a, radius * np.cos(a)], -1) + centre
		high = np.stack([top * np.sin(a), 0 * a + height, top * np.cos(a)], -1) + centre
		self.quads(np.stack([low[:-1], low[1:], high[1:], high[:-1]], 1), area)

	def round(self, centre, profile, area, sides=12, mesh=None, turn=0.0, wall=None):
		"""
		A turned body from (radius, height) pairs: columns, pots, posts. The middle of its picture looks south, or `turn` degrees east of it.
		Before a wall that looks `wall` degrees east of south it is lit much as that is: a thin dark side would look like a crack.
		"""
		r, h = np.array(profile, float).T
		a = np.linspace(-np.pi, np.pi, sides, endpoint=False) + np.radians(turn)
		rows = np.stack([r[:, None] * np.sin(a), h[:, None] + 0 * a, r[:, None] * np.cos(a)], -1) + centre
		normals = None
		if wall is not None:
			own = np.stack([np.sin(a), 0 * a, np.cos(a)], -1)
			own = unit(0.35 * own + self.turned([(0, 0, 1.0)], wall)[0])
			normals = np.broadcast_to(np.concatenate([own, own[:1]]), (len(r), sides + 1, 3))
		(mesh or self.m).grid(rows[::-1], self.hold, area, normals=normals)

	def plate(self, centre, radius, area, turn=0.0, mesh=None, sides=24):
		"""A round picture that stands upright."""
		a = np.linspace(0, 2 * np.pi, sides + 1)
		across, up = (np.stack([0 * a, f(a)]) for f in (np.sin, np.cos))
		uvs = in_area(area, np.stack([0.5 + 0.5 * across, 0.5 - 0.5 * up], -1))
		flat = self.turned(np.stack([radius * across, radius * up, 0 * up], -1), turn) + centre
		(mesh or self.m).grid(flat, self.hold, closed=False, out=self.turned([(0, 0, 1.0)], turn)[0], uvs=uvs)

	def puff(self, centre, radius, area, flat=0.8, sides=11, rows=7, heart=None):
		"""A tuft of leaves. The tufts of one crown are lit as one round body about its heart."""
		q = np.linspace(0, np.pi, rows)[:, None]
		a = np.linspace(-np.pi, np.pi, sides, endpoint=False)[None] + self.random.random() * 6
		p = np.stack([np.sin(q) * np.sin(a), flat * np.cos(q) + 0 * a, np.sin(q) * np.cos(a)], -1)
		p = p * (1 + 0.10 * np.sin(q) * np.sin(5 * a + 3 * q + self.random.random() * 6))[..., None]
		points = np.asarray(centre) + radius * p
		out = unit(p) if heart is None else unit(unit(p) * 0.35 + unit(points - np.asarray(heart)))
		self.leaves.grid(points, self.hold, area, normals=np.concatenate([out, out[:, :1]], axis=1))

	def tree(self, x, z, size, crown, trunk, base=0.0, far=False):
		lean = self.random.uniform(-0.15, 0.15, 2) * size
		top = np.array([x + lean[0], base + 1.9 * size, z + lean[1]])
		self.m.grid(tube(bend([(x, base - 0.1, z), (x + lean[0] * 0.2, base + 0.8 * size, z), top], 6), np.array([0.24, 0.16, 0.13, 0.12, 0.11, 0.08]) * size, None, 8, up=(0, 0, 1)), self.hold, trunk)
		for k in range(0 if far else 3):
			a = 2.1 * k + self.random.random()
			tip = top + np.array([np.cos(a) * 0.8, 0.45, np.sin(a) * 0.8]) * size
			self.m.grid(tube(bend([top - [0, 0.5 * size, 0], top + (tip - top) * 0.5 - [0, 0.1 * size, 0], tip], 4), np.array([0.09, 0.07, 0.05, 0.02]) * size, None, 5, up=(0, 0, 1)), self.hold, trunk)
		spots = [(0, 0.75, 0, 0.95)] + [(np.cos(q) * 0.85, 0.42 + 0.25 * (k % 2), np.sin(q) * 0.85, 0.70) for k, q in enumerate(np.linspace(0, 2 * np.pi, 6)[:-1])] + [(0.3, 1.30, 0.1, 0.62)]
		if far:	# three big tufts are enough at a distance
			spots = [(0, 0.9, 0, 1.15), (0.8, 0.5, 0.3, 0.85), (-0.75, 0.45, -0.2, 0.85)]
			crown = [crown[int(self.random.integers(len(crown)))]]	# of one colour: tufts this large would look like balls
		for dx, dy, dz, r in spots:
			jitter = self.random.uniform(-0.12, 0.12, 3)
			self.puff(top + (np.array([dx, dy, dz]) + jitter) * size, r * size, crown[int(self.random.integers(len(crown)))], sides=14, rows=8, heart=top + [0, 0.4 * size, 0])

	def paint_banner(self, colour):
		def draw(b):
			b.fill(colour)
			b.fade(dark(colour, 0.4), 0.55, 1.0, 0, 0.5)
			for x in (0.25, 0.55, 0.82):
				b.line([(x, 0), (x + 0.03, 1)], dark(colour, 0.35), 0.05, 0.5)
			b.line([(0.06, 0.0), (0.06, 0.97), (0.94, 0.97), (0.94, 0.0)], "#f0c868", 0.05)
			b.star(0.5, 0.40, 0.30, "#f0c868", 8, 0.55, 0.55)
			b.star(0.5, 0.40, 0.17, "#fff6e0", 4, 0.35, 0.55)
		return draw

	def flag(self, x, z, turn, cloth):
		self.round((x, -0.2, z), [(0.10, 0), (0.06, 0.1), (0.05, 4.3), (0.11, 4.4), (0.01, 4.65)], self.wood, 6)
		t = np.linspace(0, 1, 6)[:, None]
		u = np.linspace(-0.55, 0.55, 5)[None]
		p = np.stack([u + 0 * t, 4.0 - 2.5 * t - 0.25 * (t > 0.99) * (1 - np.abs(u) / 0.55), 0.10 + 0.10 * np.sin(3 * t + 4 * u)], -1)
		p = self.turned(p, turn) + [x, 0, z]
		toward = self.turned([(0, 0, 1.0)], turn)[0]
		self.m.grid(p, self.hold, cloth, closed=False, out=toward)
		self.m.grid(p - toward * 0.02, self.hold, cloth, closed=False, out=-toward)
		self.m.grid(closed_ends(tube(self.turned([(-0.62, 4.02, 0.1), (0.62, 4.02, 0.1)], turn) + [x, 0, z], 0.035, None, 6)), self.hold, self.wood)

	def disc(self, r0, r1, h0, h1, mesh, uv, rings=2, sides=48, wave=0.0):
		"""A ring of ground; `uv` turns x and z into the picture."""
		r, h = np.linspace(r0, r1, rings + 1), np.linspace(h0, h1, rings + 1)
		a = np.linspace(0, 2 * np.pi, sides + 1)
		p = np.stack([r[:, None] * np.sin(a), h[:, None] + wave * np.sin(a * 5 + r[:, None] * 0.2) * np.linspace(0, 1, rings + 1)[:, None], r[:, None] * np.cos(a)], -1)
		mesh.grid(p, self.hold, closed=False, out=(0, 1, 0), uvs=uv(p))


def leaf_shade(b, seed, crowns, size=768, leaves=34):
	"""Sunlight through leaves. crowns: (x, y, radius) of the shade that each tree throws."""
	y, x = np.meshgrid((np.arange(size) + 0.5) / size, (np.arange(size) + 0.5) / size, indexing="ij")
	random = np.random.default_rng(seed)
	leaf, edge = noise(random, size, size, leaves, 2), noise(random, size, size, 9, 3)
	cover = np.zeros_like(x)
	for cx, cy, r in crowns:
		cover = np.maximum(cover, smooth(1.0, 0.45, np.hypot(x - cx, y - cy) / r + (edge - 0.5) * 0.7))
	b.tint("#a09ade", lambda: b.stencil(cover * smooth(0.62, 0.54, leaf + 0.35 * (1 - cover))))


# The academy's fronts: x, width, height, depth, z and bays
FRONTS = [(0, 22, 9.5, 9, -34, 4)] + [(m * x, *rest) for m in (1, -1) for x, *rest in ((20, 18, 7.6, 8, -35.5, 4), (32.5, 7.5, 10.5, 9, -33, 1))]
LANTERNS = [2 * np.pi * (k + 0.5) / 8 for k in range(1, 7)]	# round the ring; the view from the south stays free


class TrainingYard(Place):
	"""Round paved ring on a lawn, the academy behind it, trees in bloom, hills beyond."""

	def make(self, path):
		part = self.atlas.part
		self.stone = part(64, 64, lambda b: (b.fill("#e9dfcd"), [b.line([(0, y), (1, y)], "#c9bca6", 0.03) for y in (0.0, 0.25, 0.5, 0.75)], [b.line([(x, y), (x, y + 0.25)], "#c9bca6", 0.03) for x, y in ((0.3, 0), (0.8, 0.25), (0.2, 0.5), (0.65, 0.75))]))
		self.pale = part(32, 32, lambda b: (b.fill("#f6efe2"), b.fade("#d9ccb8", 0.6, 1, 0, 0.6)))
		self.slate = part(96, 64, self.paint_slate)
		self.tiles = part(32, 32, lambda b: (b.fill("#c98f86"), [b.box(0, y, 1, 0.06, "#ad7470") for y in (0.2, 0.45, 0.7, 0.95)]))
		self.wood = part(32, 64, lambda b: (b.fill("#8a5a3c"), [b.line([(x, 0), (x + 0.06, 1)], "#6a4029", 0.05, 0.7) for x in (0.2, 0.5, 0.8)]))
		self.gold = part(16, 16, lambda b: b.fill("#e8b850"))
		self.glass = part(16, 16, lambda b: (b.fill("#fff0bc"), b.fade("#f0cc80", 0.4, 1.0)))
		self.straw = part(32, 32, lambda b: (b.fill("#e6c684"), [b.line([(0, y), (1, y)], "#c49c5c", 0.04, 0.7) for y in (0.2, 0.5, 0.8)]))
		self.rings = part(96, 96, lambda b: (b.fill("#e6c684"), [b.dot(0.5, 0.5, r, r, c) for r, c in ((0.46, "#f6eee0"), (0.36, "#7f9ad8"), (0.25, "#f6eee0"), (0.15, "#d8747c"))]))
		self.red = part(64, 128, self.paint_banner("#c8384a"))
		self.blue = part(64, 128, self.paint_banner("#3450a0"))
		self.bay = part(150, 170, self.paint_bay)
		self.arch = part(150, 150, self.paint_arch)
		self.clock = part(128, 128, self.paint_clock)
		self.gable = part(64, 48, lambda b: (b.fill("#f2e8d6"), b.dot(0.5, 0.62, 0.12, 0.18, "#5a7ab8"), b.dot(0.5, 0.62, 0.09, 0.14, "#9fd0f0")))
		blossom = [part(40, 40, lambda b, c=c: (b.fill(c), b.fade(light(c, 0.6), 0.5, 0, 0, 0.9), b.fade(dark(c, 0.3), 0.6, 1, 0, 0.6), [b.dot((k * 0.37) % 1, (k * 0.61) % 1, 0.05, 0.05, light(c, 0.5), 0.7) for k in range(14)])) for c in ("#ffb3c8", "#ff9dbb", "#ffc9d6")]
		green = [part(40, 40, lambda b, c=c: (b.fill(c), b.fade(light(c, 0.5), 0.5, 0, 0, 0.8), b.fade(dark(c, 0.35), 0.6, 1, 0, 0.6), [b.dot((k * 0.37) % 1, (k * 0.61) % 1, 0.05, 0.05, light(c, 0.35), 0.6) for k in range(14)])) for c in ("#7cc06a", "#62ad68", "#9ad078")]
		hill = [part(24, 48, lambda b, c=c: (b.fill(c), b.fade("#cfe6f2", 0.6, 1.0, 0, 0.8))) for c in ("#8fc09a", "#86aec0")]

		def ring(p):	# the paved ring and the near lawn share one picture of 32 m
			return 0.5 + p[..., [0, 2]] / 32.0

		self.disc(0, 11.8, 0.0, 0.0, self.floor, ring, 4)
		self.disc(12.4, 15.9, -0.16, -0.18, self.floor, ring, 1)
		grass = lambda p: np.stack([0.035 + 0.05 * (0.5 + 0.5 * np.sin(p[..., 0] * 0.3)), 0.035 + 0.05 * (0.5 + 0.5 * np.sin(p[..., 2] * 0.3))], -1)
		self.disc(15.9, 62, -0.18, -0.3, self.floor, grass, 4, wave=0.35)
		# Kerb with a step.
		a = np.linspace(0, 2 * np.pi, 49)
		for r0, h0, r1, h1 in ((11.8, 0.0, 11.8, 0.06), (11.8, 0.06, 12.2, 0.06), (12.2, 0.06, 12.2, -0.06), (12.2, -0.06, 12.5, -0.06), (12.5, -0.06, 12.5, -0.25)):
			p = lambda r, h: np.stack([r * np.sin(a), 0 * a + h, r * np.cos(a)], -1)
			inner, outer = p(r0, h0), p(r1, h1)
			self.quads(np.stack([outer[:-1], outer[1:], inner[1:], inner[:-1]], 1) if h1 <= h0 else np.stack([inner[1:], inner[:-1], outer[:-1], outer[1:]], 1), self.pale)

		self.academy()
		for x, z, turn in ((-25, -6, 90), (25, -6, -90)):
			self.arcade(x, z, turn)
		for k, q in enumerate(LANTERNS, 1):	# and banners
			self.lantern(14.0 * np.sin(q), 14.0 * np.cos(q))
			if abs(q - np.pi) < 0.5:
				continue	# and the way to the hall
			q += 0.28
			self.flag(15.2 * np.sin(q), 15.2 * np.cos(q), np.degrees(q) + 180, self.red if k % 2 else self.blue)
		in_bloom = ((-17.5, -14, 1.9), (17.5, -14, 2.0), (-20, 6, 2.1), (20.5, 5, 1.9), (-15, 17, 1.8), (16, 17, 2.0), (-30, -22, 2.4), (30, -22, 2.4), (-31, 14, 2.3), (31, 13, 2.5))
		for x, z, s in in_bloom:
			self.tree(x, z, s, blossom, self.wood, -0.2)
		for k in range(22):
			q = 2 * np.pi * k / 22 + 0.1
			r = 38 + 7 * self.random.random()
			if abs(np.sin(q)) < 0.85 and np.cos(q) < 0:	# before the academy
				continue
			if min(np.hypot(r * np.sin(q) - x, r * np.cos(q) - z) for x, z, _ in in_bloom) < 9:
				continue	# two crowns in one
			if k % 3 == 2:
				self.poplar(r * np.sin(q), r * np.cos(q), 7 + 2 * self.random.random(), green[1])
			else:
				self.tree(r * np.sin(q), r * np.cos(q), 2.0 + 1.4 * self.random.random(), green, self.wood, -0.3, True)
		self.south_side(green)
		for m in (1, -1):	# hedges and flower beds along the way to the hall
			for k in range(3):
				x, z = m * 4.6, -15.2 - 2.6 * k
				for dx in np.linspace(-0.8, 0.8, 4):
					self.puff((x + dx * 0.35, 0.15, z + dx * 1.25), 0.55, green[k % 3], 0.9, 8)
			self.target(m * 10.2, -12.8, m * -38)
			self.bench(m * 16.4, 0.5, m * -90)
		for tier, (r, h, area) in enumerate(((78, 13, hill[0]), (110, 26, hill[1]))):
			a = np.linspace(-2.0, 2.0, 41)	# the academy hides the rest
			top = h * (0.55 + 0.25 * np.sin(a * 3 + tier) + 0.20 * np.sin(a * 7 + 2 * tier)) * np.sqrt(1 - (a / 2) ** 4)
			low = np.stack([r * np.sin(a), 0 * a - 3, r * np.cos(a)], -1)
			high = np.stack([(r + h) * np.sin(a), top, (r + h) * np.cos(a)], -1)
			self.leaves.grid(np.stack([high, low]), self.hold, area, closed=False, inside=True, normals=np.stack([unit([0, 0.8, 0] - unit(low * [1, 0, 1]))] * 2), uvs=np.stack([np.stack([0 * a + (area[0] + area[2]) / 2, 0 * a + area[1]], -1), np.stack([0 * a + (area[0] + area[2]) / 2, 0 * a + area[3]], -1)]))
		return self.save(path, self.paint_floor, floor_size=2048)

	# ---- pictures ---------------------------------------------------------------------------------------------

	def paint_slate(self, b):
		b.fill("#4d6fb0")
		for row in range(6):
			for k in range(9):
				x = (k + 0.5 * (row % 2)) / 8 - 0.06
				b.box(x + 0.004, row / 6, 0.117, 0.155, mix("#5f84c8", "#3e5c98", (k * 7 + row * 3) % 5 / 4))
			b.box(0, row / 6 + 0.15, 1, 0.016, "#34508a")

	def paint_bay(self, b):
		"""One bay of the front: two floors of windows between pilasters."""
		b.fill("#f4ead8")
		b.fade("#e0d0ba", 0.5, 1.0, 0, 0.7)
		for x in (0.0, 0.92):
			b.box(x, 0, 0.08, 1, "#fffaf0")
			b.box(x + 0.065 if x == 0 else x, 0, 0.015, 1, "#cdbda4")
		for y, h in ((0.0, 0.045), (0.48, 0.04), (0.95, 0.05)):
			b.box(0, y, 1, h, "#fffaf0")
			b.box(0, y + h, 1, 0.010, "#c9b89e")
		for x in (0.30, 0.70):
			for y, h in ((0.13, 0.29), (0.60, 0.30)):
				b.box(x - 0.115, y, 0.23, h, "#fffaf0")
				b.dot(x, y, 0.115, 0.055, "#fffaf0")
				b.box(x - 0.085, y + 0.005, 0.17, h - 0.02, "#4f78b8")
				b.dot(x, y + 0.006, 0.085, 0.040, "#4f78b8")
				b.poly([(x - 0.085, y + 0.12), (x + 0.085, y + 0.01), (x + 0.085, y + 0.10), (x - 0.085, y + 0.21)], "#a8d8f4", 0.8)
				b.box(x - 0.006, y - 0.03, 0.012, h + 0.01, "#fffaf0")
				b.box(x - 0.085, y + h * 0.45, 0.17, 0.010, "#fffaf0")
				b.box(x - 0.13, y + h, 0.26, 0.016, "#cdbda4")
		b.line([(0.05, 0.52), (0.95, 0.52)], "#e8b850", 0.010)

	def paint_arch(self, b):
		b.fill("#f4ead8")
		b.dot(0.5, 0.42, 0.36, 0.34, "#fffaf0")
		b.box(0.14, 0.42, 0.72, 0.6, "#fffaf0")
		b.dot(0.5, 0.43, 0.30, 0.29, "#5b5578")
		b.box(0.20, 0.42, 0.60, 0.6, "#5b5578")
		b.fade("#8a86b0", 0.5, 1.0, 0, 0.0)
		b.box(0.44, 0.055, 0.12, 0.11, "#e8b850")
		b.box(0, 0, 1, 0.04, "#fffaf0")

	def paint_clock(self, b):
		b.fill("#f4ead8")
		b.dot(0.5, 0.5, 0.44, 0.44, "#e8b850")
		b.dot(0.5, 0.5, 0.38, 0.38, "#fffdf6")
		for k in range(12):
			q = np.pi * k / 6
			b.line([(0.5 + 0.30 * np.sin(q), 0.5 - 0.30 * np.cos(q)), (0.5 + 0.35 * np.sin(q), 0.5 - 0.35 * np.cos(q))], "#34508a", 0.022 if k % 3 else 0.035)
		b.line([(0.5, 0.5), (0.40, 0.33)], "#34508a", 0.035)
		b.line([(0.5, 0.5), (0.72, 0.40)], "#34508a", 0.025)
		b.dot(0.5, 0.5, 0.03, 0.03, "#c8384a")

	def paint_floor(self, b):
		"""32 m of lawn with the paved ring in the middle."""
		random = np.random.default_rng(9)
		b.fill("#8ccb6e")
		for k in range(900):
			x, y = random.random(2)
			b.glow(x, y, 0.012, 0.008, ("#7abf62", "#a2da7c", "#94d272")[k % 3], 0.8)
		m = 1 / 32
		for r, c in ((12.3, "#cdbfa8"), (11.8, "#efe5d2"), (10.9, "#d8c9ae"), (10.7, "#f2ead9")):
			b.dot(0.5, 0.5, r * m, r * m, c)
		step = 0.9
		for ring, r in enumerate(np.arange(10.7, 3.6, -step)):
			count = int(2 * np.pi * r / 1.5)
			for k in range(count):
				q0, q1 = 2 * np.pi * (k + 0.5 * (ring % 2)) / count, 2 * np.pi * (k + 1 + 0.5 * (ring % 2)) / count
				shade = mix("#f4ecdc", "#dccdb4", random.random() * 0.8)
				gap = 0.035
				points = [(0.5 + rr * m * np.sin(q), 0.5 + rr * m * np.cos(q)) for rr, q in ((r - gap, q0 + gap / r), (r - gap, (q0 + q1) / 2), (r - gap, q1 - gap / r), (r - step + gap, q1 - gap / r), (r - step + gap, (q0 + q1) / 2), (r - step + gap, q0 + gap / r))]
				b.poly(points, shade)
		# The emblem is laid in stone, paler than the figures that fight on it.
		inlay = lambda c: mix(c, "#f2e6dc", 0.34)
		for r, c in ((4.4, "#6288dc"), (4.2, "#e0b050"), (4.1, "#f6eee0"), (2.9, "#e0b050"), (2.8, "#7a9cec")):
			b.dot(0.5, 0.5, r * m, r * m, inlay(c))
		b.star(0.5, 0.5, 4.0 * m, inlay("#c8607a"), 8, 0.42)
		b.star(0.5, 0.5, 3.5 * m, inlay("#f0c868"), 8, 0.42)
		b.dot(0.5, 0.5, 1.75 * m, 1.75 * m, inlay("#5c80dc"))
		b.star(0.5, 0.5, 1.6 * m, "#f6eee0", 4, 0.32)
		for k in range(24):
			q = 2 * np.pi * k / 24
			b.line([(0.5 + 1.8 * m * np.sin(q), 0.5 + 1.8 * m * np.cos(q)), (0.5 + 4.1 * m * np.sin(q), 0.5 + 4.1 * m * np.cos(q))], "#b8aa92", 0.0007, 0.8)
		for r in (2.2, 3.4):
			b.colour("#b8aa92", 0.8)
			b.c.set_line_width(0.0007)
			b.c.arc(0.5, 0.5, r * m, 0, 2 * np.pi)
			b.c.stroke()
		for k in range(160):	# petals on the stones
			q, r = random.random() * 2 * np.pi, 12.0 * m * random.random() ** 0.4
			b.dot(0.5 + r * np.sin(q), 0.5 + r * np.cos(q), 0.0020, 0.0013, "#ffb3c8", 0.9)
		b.shine(lambda: b.glow(0.5, 0.5, 0.26, 0.26, "#ffe8a8", 0.35))
		shade = np.random.default_rng(21)	# trees stand all round, and the middle is free
		leaf_shade(b, 4, [(0.5 + 0.29 * np.sin(q), 0.5 + 0.29 * np.cos(q), shade.uniform(0.12, 0.17)) for q in np.arange(9) * 0.698 + 0.2], 1024)
		b.box(0.43, 0.0, 0.14, 0.115, "#e2d5be")	# the way to the hall
		for k in range(4):
			for j in range(4):
				b.box(0.433 + 0.034 * j, 0.003 + 0.028 * k, 0.031, 0.025, mix("#f4ecdc", "#dccdb4", random.random()))
		b.box(0, 0, 0.10, 0.10, "#8ccb6e")	# plain lawn for everything further out
		for k in range(60):
			b.glow(random.random() * 0.09, random.random() * 0.09, 0.010, 0.008, ("#80c466", "#98d476")[k % 2], 0.6)

	# ---- buildings --------------------------------------------------------------------------------------------

	def academy(self):
		"""Main hall with two wings and the clock tower."""
		z = -34.0
		for x, width, height, depth, zz, bays in FRONTS:
			w = width / bays
			for k in range(bays):
				left = x - width / 2 + k * w
				self.quads([(left, 0, zz), (left + w, 0, zz), (left + w, height, zz), (left, height, zz)], self.bay)
			for m in (1, -1):
				e = x + m * width / 2
				p = [(e, 0, zz), (e, 0, zz - depth), (e, height, zz - depth), (e, height, zz)]
				self.quads(p if m > 0 else [p[1], p[0], p[3], p[2]], self.bay)
			# The cornice closes the gap under the eaves, whose slivers would break up into dashes.
			self.box((x, height - (0.5 if bays > 1 else 0), zz - depth / 2), (width + 2.0, 0.5, depth + 2.0), self.pale)
		self.roof((0, 10.0, z - 4.5), (22.5, 5.5, 9.5), self.slate, self.gable)
		for m in (1, -1):
			self.roof((m * 20, 8.1, z - 5.5), (18.5, 4.2, 8.5), self.slate, self.gable)
			self.spire((m * 32.5, 11.0, z - 3.5), 6.6, 6.5, self.slate, 4, 45)
			self.round((m * 32.5, 17.2, z - 3.5), [(0.25, 0), (0.35, 0.3), (0.05, 1.4)], self.gold, 8)
			for x in (4.5, 8.5):	# dormers
				self.box((m * x, 10.6, z - 1.0), (1.8, 1.9, 2.6), self.pale, front=self.gable)
				self.roof((m * x, 12.5, z - 1.0), (2.7, 0.9, 1.9), self.slate, self.pale, 90, 0.15)
		# Porch with steps and columns.
		for k in range(4):
			self.box((0, -0.3 + 0.22 * k, z + 2.6 - 0.45 * k), (9.5 - 0.8 * k, 0.24, 5.2), self.pale)
		self.quads([(-2.2, 0.5, z + 0.06), (2.2, 0.5, z + 0.06), (2.2, 5.2, z + 0.06), (-2.2, 5.2, z + 0.06)], self.arch)
		for x in (-3.6, -1.9, 1.9, 3.6):
			self.round((x, 0.55, z + 2.6), [(0.42, 0), (0.42, 0.25), (0.30, 0.4), (0.27, 2.4), (0.26, 4.2), (0.40, 4.45), (0.42, 4.7)], self.pale, 10, wall=0)
		self.box((0, 5.2, z + 1.4), (8.8, 0.6, 3.4), self.pale)
		self.roof((0, 5.8, z + 1.4), (3.4, 1.9, 8.8), self.slate, self.pale, 90, 0.2)
		# The tower.
		self.box((0, 10, z - 4.5), (6.0, 13.0, 6.0), self.bay)
		self.box((0, 23, z - 4.5), (6.8, 0.6, 6.8), self.pale)
		self.box((0, 23.6, z - 4.5), (5.6, 5.0, 5.6), self.pale, front=self.clock)
		self.box((0, 28.6, z - 4.5), (6.4, 0.5, 6.4), self.pale)
		self.spire((0, 29.1, z - 4.5), 4.7, 9.0, self.slate, 4, 45)
		self.round((0, 37.6, z - 4.5), [(0.25, 0), (0.5, 0.5), (0.25, 1.0), (0.05, 3.0)], self.gold, 8)

	def arcade(self, x, z, turn):
		"""An open gallery along the side of the yard."""
		n = 7
		for k in range(n):
			p = self.turned([((k - n / 2) * 4.0, 0, 0), ((k - n / 2 + 1) * 4.0, 0, 0), ((k - n / 2 + 1) * 4.0, 4.2, 0), ((k - n / 2) * 4.0, 4.2, 0)], turn) + [x, -0.2, z]
			self.quads(p, self.arch)
		q = self.turned([(0, 0, -2.0)], turn)[0]
		self.box((x + q[0], 3.78, z + q[2]), (n * 4.0 + 1.1, 0.45, 5.4), self.pale, turn=turn)
		self.roof((x + q[0], 4.45, z + q[2]), (n * 4.0 + 0.4, 1.7, 4.4), self.slate, self.gable, turn, 0.3)
		for k in range(n + 1):
			p = self.turned([((k - n / 2) * 4.0, 0, 0.32)], turn)[0]
			self.round((x + p[0], -0.2, z + p[2]), [(0.34, 0), (0.34, 0.3), (0.24, 0.45), (0.22, 3.5), (0.34, 3.75), (0.36, 4.1)], self.pale, 10, wall=turn)

	def poplar(self, x, z, height, area):
		profile = [(0.12, 0.0), (0.12, 0.09), (0.62, 0.14), (0.85, 0.30), (0.72, 0.58), (0.42, 0.82), (0.0, 1.0)]
		self.round((x, -0.3, z), [(r * height / 7, h * height) for r, h in profile], area, 10, self.leaves)

	def south_side(self, green):
		"""A clipped hedge between posts, and the town's roofs behind it."""
		n, r = 48, 35.5
		a = np.linspace(-1.75, 1.75, n + 1)
		for k in range(n):
			across = np.stack([np.sin(a[k:k + 2]), 0 * a[k:k + 2], np.cos(a[k:k + 2])], -1)
			rows = np.stack([across * (r + d) + [0, h, 0] for d, h in ((0.9, 1.75), (0.25, 1.7), (0.0, 1.4), (-0.05, -0.7))])
			self.leaves.grid(rows, self.hold, green[(k // 6) % 2], closed=False, out=-across.mean(axis=0))
			if k % 6 == 0:
				x, z = across[0, [0, 2]] * (r - 0.1)
				self.box((x, -0.7, z), (0.9, 2.8, 0.9), self.stone, turn=np.degrees(a[k]), mesh=self.pillars)
				self.round((x, 2.1, z), [(0.55, 0), (0.55, 0.12), (0.2, 0.18), (0.34, 0.45), (0.0, 0.75)], self.pale, 8, self.pillars)
		for q, width, height in ((-78, 10, 6.5), (-58, 8, 8.0), (-41, 13, 6.0), (-20, 8, 7.5), (-4, 11, 6.0), (15, 9, 8.0), (33, 12, 6.5), (52, 8, 7.5), (72, 12, 6.0)):
			x, z = 57 * np.sin(np.radians(q)), 57 * np.cos(np.radians(q))
			turn = q + 180 + (12 if width > 9 else -14)
			self.box((x, -1, z), (width, height + 1, 6), self.bay, turn=turn)
			self.roof((x, height, z), (width, 3.4, 6), self.tiles if width > 9 else self.slate, self.gable, turn)

	def lantern(self, x, z):
		self.round((x, -0.2, z), [(0.26, 0), (0.26, 0.18), (0.10, 0.35), (0.06, 0.6), (0.055, 2.3), (0.14, 2.45), (0.05, 2.5)], self.slate, 8)
		self.round((x, 2.3, z), [(0.13, 0), (0.20, 0.06), (0.23, 0.42)], self.glass, 8)
		self.round((x, 2.3, z), [(0.32, 0.40), (0.20, 0.54), (0.06, 0.62), (0.06, 0.70), (0.0, 0.76)], self.slate, 8)

	def target(self, x, z, turn):
		"""Of straw, for practice."""
		at = lambda *points: self.turned(points, turn) + [x, -0.2, z]
		for foot, top in ((-0.75, -0.3), (0.75, 0.3)):
			self.m.grid(closed_ends(tube(at((foot, 0, 0.25), (top, 2.1, -0.12)), 0.07, None, 6, up=(0, 0, 1))), self.hold, self.wood)
		self.m.grid(closed_ends(tube(at((0, 0, -0.9), (0, 2.0, -0.15)), 0.07, None, 6, up=(1, 0, 0))), self.hold, self.wood)
		self.m.grid(closed_ends(tube(at((0, 1.25, -0.06), (0, 1.25, 0.2)), 0.86, None, 24, up=(0, 1, 0))), self.hold, self.straw)
		self.plate(at((0, 1.25, 0.21))[0], 0.84, self.rings, turn)

	def bench(self, x, z, turn):
		for h, d, w in ((0.42, 0.0, 0.5), (0.75, -0.26, 0.10)):
			p = self.turned([(0, 0, d)], turn)[0]
			self.box((x + p[0], h - 0.2, z + p[2]), (2.4, 0.08 if w > 0.2 else 0.3, w), self.wood, turn=turn)
		for m in (1, -1):
			p = self.turned([(m * 0.95, 0, 0)], turn)[0]
			self.box((x + p[0], -0.2, z + p[2]), (0.12, 0.42, 0.5), self.pale, turn=turn)


class EveningLights(Place):
	"""Lamplight behind the academy's windows and in the yard's lanterns, for hours when it shows."""

	def make(self, path):
		panes = [self.atlas.part(48, 96, lambda b, c=c: (b.fill(c), b.fade("#fff6cc", 0.9, 0.3), [b.box(x, y, w, h, "#b8682c") for x, y, w, h in ((0.46, 0, 0.08, 1), (0, 0.42, 1, 0.05))])) for c in ("#ffb44c", "#ffc464", "#ff9c40")]
		for x, width, height, _, z, bays in FRONTS:
			w = width / bays
			for bay in range(bays):
				for u in (0.30, 0.70):
					for v, h in ((0.13, 0.27), (0.60, 0.28)):
						if self.random.random() < 0.25:
							continue	# nobody is in
						at = lambda du, dv: (x - width / 2 + w * (bay + u + du), height * (1 - v - dv), z + 0.05)
						self.quads([at(-0.083, h), at(0.083, h), at(0.083, 0), at(-0.083, 0)], panes[self.random.integers(3)], self.glow)
						self.quads([at(-0.083, 0), at(0.083, 0), at(0.045, -0.032), at(-0.045, -0.032)], self.atlas.plain("#ffe8a8"), self.glow)
		for q in LANTERNS:
			self.round((14.0 * np.sin(q), 2.3, 14.0 * np.cos(q)), [(0.15, 0), (0.225, 0.06), (0.255, 0.41), (0.0, 0.41)], self.atlas.plain("#ffe08a"), 8, self.glow)
		return self.save(path, None)


class Terrace(Place):
	"""High over the town: chequered marble, a balustrade, wisteria, a table laid for tea, the sea behind."""

	def make(self, path):
		part = self.atlas.part
		self.marble = part(64, 64, lambda b: (b.fill("#fbf6ee"), [b.line([(x, 0), (x + 0.15, 0.4), (x + 0.05, 0.7), (x + 0.2, 1)], "#e2d8cc", 0.02, 0.8) for x in (0.1, 0.5, 0.8)], b.fade("#d8cfe0", 0.6, 1, 0, 0.4)))
		self.gold = part(16, 16, lambda b: b.fill("#e8bc5c"))
		self.wood = part(32, 64, lambda b: (b.fill("#a9744c"), [b.line([(x, 0), (x + 0.06, 1)], "#855536", 0.05, 0.7) for x in (0.2, 0.5, 0.8)]))
		self.clay = part(32, 32, lambda b: (b.fill("#d8845c"), b.fade("#f4b48c", 0.5, 0, 0, 0.8)))
		self.linen = part(32, 32, lambda b: (b.fill("#ffffff"), b.box(0, 0.82, 1, 0.10, "#f0a8b8")))
		self.navy = part(24, 24, lambda b: b.fill("#3c5590"))
		self.roofs = [part(24, 24, lambda b, c=c: (b.fill(c), [b.box(0, y, 1, 0.06, dark(c, 0.25)) for y in (0.3, 0.6, 0.9)])) for c in ("#e0765a", "#d8905c", "#5f84c8")]
		self.house = part(48, 48, lambda b: (b.fill("#fbf0dc"), [b.box(x, y, 0.14, 0.2, "#6a88b8") for x in (0.15, 0.43, 0.71) for y in (0.15, 0.58)]))
		self.sea = part(32, 96, lambda b: (b.fill("#4fa8d8"), b.fade("#bfe8f4", 0.65, 0.0, 0, 1), [b.line([(0.1, y), (0.6, y)], "#d8f4fb", 0.008, 0.7) for y in np.linspace(0.3, 0.95, 12)]))
		leaf = lambda c: part(40, 40, lambda b: (b.fill(c), b.fade(light(c, 0.5), 0.5, 0, 0, 0.8), b.fade(dark(c, 0.35), 0.6, 1, 0, 0.6), [b.dot((k * 0.37) % 1, (k * 0.61) % 1, 0.06, 0.06, light(c, 0.4), 0.6) for k in range(12)]))
		green, lilac, rose = [leaf("#7cc06a"), leaf("#62ad68")], [leaf("#b79af0"), leaf("#d0b8ff"), leaf("#9f86e0")], [leaf("#ff9dbb"), leaf("#fff0b8")]

		uv = lambda p: np.stack([(p[..., 0] + 6) / 12, (p[..., 2] + 6) / 12], -1)
		self.floor.grid(np.stack(np.broadcast_arrays(np.linspace(-6, 6, 5)[None], 0.0, np.linspace(-6, 6, 5)[:, None]), -1), self.hold, closed=False, out=(0, 1, 0), uvs=uv(np.stack(np.broadcast_arrays(np.linspace(-6, 6, 5)[None], 0.0, np.linspace(-6, 6, 5)[:, None]), -1)))
		# Two rows of tiles inside the house, for cameras that stand in it
		inside = np.stack(np.broadcast_arrays(np.linspace(-6, 6, 5)[None], 0.0, np.linspace(6, 8, 2)[:, None]), -1)
		self.floor.grid(inside, self.hold, closed=False, out=(0, 1, 0), uvs=uv(inside - (0, 0, 2)))
		self.quads([[(-6.2, -1.2, 6.2), (6.2, -1.2, 6.2), (6.2, 0.0, 6.2), (-6.2, 0.0, 6.2)], [(6.2, -1.2, -6.2), (-6.2, -1.2, -6.2), (-6.2, 0.0, -6.2), (6.2, 0.0, -6.2)]], self.marble)
		# The balustrade runs round three sides; the room lies behind the viewer.
		for start, end in (((-5.8, -5.8), (5.8, -5.8)), ((-5.8, -5.8), (-5.8, 5.8)), ((5.8, -5.8), (5.8, 5.8))):
			a, b = np.array(start, float), np.array(end, float)
			turn = 0 if a[1] == b[1] else 90
			middle = (a + b) / 2
			for h, w, y in ((0.16, 0.42, 0.0), (0.14, 0.40, 0.86)):
				self.box((middle[0], y, middle[1]), (11.9, h, w), self.marble, turn=turn, mesh=self.pillars)
			for k in range(25):
				x, z = a + (b - a) * (k + 0.5) / 25
				self.round((x, 0.16, z), [(0.09, 0), (0.05, 0.08), (0.10, 0.26), (0.045, 0.50), (0.045, 0.60), (0.09, 0.70)], self.marble, 8, self.pillars)
			for k in range(4):
				x, z = a + (b - a) * k / 3
				self.box((x, 0, z), (0.55, 1.08, 0.55), self.marble, mesh=self.pillars)
				if (turn == 0 and k in (0, 3)) or (turn == 90 and k in (1, 2)):
					self.round((x, 1.08, z), [(0.16, 0), (0.12, 0.06), (0.26, 0.34), (0.30, 0.44), (0.24, 0.44)], self.clay, 10)
					for j in range(5):
						q = 2 * np.pi * j / 5
						self.puff((x + 0.16 * np.sin(q), 1.62 + 0.06 * (j % 2), z + 0.16 * np.cos(q)), 0.17, (rose + green)[(j + k) % 4], 0.9, 7)
					self.puff((x, 1.76, z), 0.19, green[0], 0.9, 7)
		# A pergola with wisteria over the far side.
		for x in (-5.2, -2.6, 2.6, 5.2):
			for z in (-5.1, -3.6):
				self.round((x, 0, z), [(0.24, 0), (0.24, 0.20), (0.15, 0.32), (0.135, 1.8), (0.13, 3.05), (0.22, 3.22), (0.24, 3.36)], self.marble, 10, self.pillars)
		for z in (-5.1, -3.6):
			self.box((0, 3.36, z), (11.6, 0.22, 0.24), self.wood)
		for x in np.linspace(-5.6, 5.6, 15):
			self.box((x, 3.58, -4.35), (0.12, 0.16, 2.7), self.wood)
		for k in range(34):
			x, z = self.random.uniform(-5.6, 5.6), self.random.uniform(-5.6, -3.2)
			self.puff((x, 3.85, z), self.random.uniform(0.30, 0.5), green[k % 2], 0.5, 7)
		for k in range(46):
			x = -5.6 + 11.2 * k / 45
			z = (-5.3, -3.3, -4.3)[k % 3] + self.random.uniform(-0.15, 0.15)
			length = self.random.uniform(0.35, 0.95)
			for j, r in enumerate((0.17, 0.15, 0.125, 0.095, 0.06)):
				if 0.17 * j > length:
					break
				self.puff((x + self.random.uniform(-0.03, 0.03), 3.55 - 0.17 * j, z + self.random.uniform(-0.03, 0.03)), r, lilac[(k + j) % 3], 0.85, 6)
		self.tea(2.9, -1.7)
		self.palace()
		self.town()
		return self.save(path, self.paint_floor)

	def paint_floor(self, b):
		random = np.random.default_rng(3)
		b.fill("#f8f1e6")
		n = 12
		for x in range(n):
			for y in range(n):
				c = mix("#fbf6ee", "#f0e6da", random.random()) if (x + y) % 2 else mix("#c7b4d8", "#b8a4ce", random.random())
				b.box((x + 0.02) / n, (y + 0.02) / n, 0.96 / n, 0.96 / n, c)
				b.line([((x + 0.2) / n, (y + 0.1) / n), ((x + 0.5) / n, (y + 0.5) / n), ((x + 0.45) / n, (y + 0.9) / n)], "#ffffff", 0.0015, 0.5)
		# A carpet where the figure stands.
		woven = lambda c: mix(c, "#d8cce0", 0.42)
		for r, c in ((0.205, "#e8bc5c"), (0.198, "#34508a"), (0.165, "#e8bc5c"), (0.160, "#4a68b0"), (0.095, "#e8bc5c"), (0.090, "#fbf3e2")):
			b.dot(0.5, 0.5, r, r, woven(c))
		for k in range(24):
			q = 2 * np.pi * k / 24
			b.star(0.5 + 0.181 * np.sin(q), 0.5 + 0.181 * np.cos(q), 0.009, "#f6dc9a", 4, 0.4)
		b.star(0.5, 0.5, 0.150, woven("#f0c868"), 8, 0.52)
		b.dot(0.5, 0.5, 0.078, 0.078, "#f6eee4")
		b.star(0.5, 0.5, 0.070, woven("#c8607a"), 4, 0.34)
		b.shine(lambda: b.glow(0.5, 0.56, 0.42, 0.42, "#ffe0a0", 0.35))
		# The pergola's beams, and the wisteria on them
		b.tint("#a49cde", lambda: [b.box((k + 0.5) / 15 - 0.008, 0.0, 0.016, 0.40, "#ffffff") for k in range(15)])
		leaf_shade(b, 5, [(x, y, 0.17) for x in (0.08, 0.3, 0.52, 0.74, 0.95) for y in (0.02, 0.22)], leaves=26)

	def tea(self, x, z):
		self.round((x, 0, z), [(0.30, 0), (0.28, 0.05), (0.06, 0.12), (0.05, 0.66), (0.30, 0.70), (0.62, 0.71), (0.62, 0.75), (0.0, 0.75)], self.wood, 16)
		self.round((x, 0, z), [(0.66, 0.50), (0.65, 0.72), (0.62, 0.76), (0.0, 0.76)], self.linen, 20)
		self.round((x + 0.05, 0.76, z - 0.05), [(0.05, 0), (0.11, 0.04), (0.12, 0.11), (0.07, 0.17), (0.02, 0.19), (0.025, 0.22), (0.0, 0.23)], self.navy, 10)
		self.m.grid(closed_ends(tube(bend([(x + 0.15, 0.84, z - 0.05), (x + 0.23, 0.88, z - 0.05), (x + 0.27, 0.96, z - 0.05)], 5), [0.022, 0.018, 0.014, 0.012, 0.010], None, 6, up=(0, 0, 1))), self.hold, self.navy)
		for dx, dz in ((-0.30, 0.18), (0.22, 0.32), (-0.10, -0.36)):
			self.round((x + dx, 0.76, z + dz), [(0.09, 0), (0.10, 0.012), (0.03, 0.014), (0.045, 0.03), (0.060, 0.075), (0.052, 0.075), (0.0, 0.05)], self.marble, 10)
		self.round((x - 0.36, 0.76, z - 0.14), [(0.10, 0), (0.11, 0.02), (0.075, 0.022), (0.075, 0.09), (0.0, 0.095)], self.clay, 10)
		self.puff((x - 0.36, 0.88, z - 0.14), 0.03, self.roofs[0], 1, 6)
		for q in (25, 150):
			a = np.radians(q)
			c = np.array([x + 1.05 * np.sin(a), 0, z + 1.05 * np.cos(a)])
			self.round(c, [(0.02, 0.40), (0.26, 0.40), (0.28, 0.44), (0.26, 0.49), (0.0, 0.50)], self.navy, 12)
			for k in range(4):
				b = np.pi / 4 + k * np.pi / 2
				d = np.array([0.2 * np.sin(b), 0, 0.2 * np.cos(b)])
				self.m.grid(closed_ends(tube(np.array([c + d * 1.2, c + d + [0, 0.42, 0]]), 0.018, None, 6, up=(0, 0, 1))), self.hold, self.gold)
			out = np.array([np.sin(a), 0, np.cos(a)])
			side = np.array([np.cos(a), 0, -np.sin(a)])
			arch = bend([c + out * 0.24 - side * 0.22 + [0, 0.45, 0], c + out * 0.32 - side * 0.20 + [0, 0.85, 0], c + out * 0.34 + [0, 1.02, 0], c + out * 0.32 + side * 0.20 + [0, 0.85, 0], c + out * 0.24 + side * 0.22 + [0, 0.45, 0]], 13)
			self.m.grid(closed_ends(tube(arch, 0.018, None, 6, up=out)), self.hold, self.gold)
			for s in (-0.10, 0, 0.10):
				self.m.grid(closed_ends(tube(np.array([c + out * 0.25 + side * s + [0, 0.46, 0], c + out * 0.33 + side * s + [0, 0.95, 0]]), 0.010, None, 5, up=out)), self.hold, self.gold)

	def palace(self):
		"""The house to which the terrace belongs. It has no back, so that cameras may stand in it."""
		doors = self.atlas.part(170, 230, self.paint_doors)
		z, width = 6.2, 4.0
		for k in range(-4, 5):
			left, right = (k + 0.5) * width, (k - 0.5) * width
			self.quads([(left, -1.2 if abs(k) > 1 else 0, z), (right, -1.2 if abs(k) > 1 else 0, z), (right, 5.2, z), (left, 5.2, z)], doors, self.pillars)
		self.quads([(18, 5.1, z - 0.25), (-18, 5.1, z - 0.25), (-18, 5.5, z - 0.25), (18, 5.5, z - 0.25)], self.marble, self.pillars)
		self.quads([(18, 5.5, z - 0.25), (-18, 5.5, z - 0.25), (-18, 8.0, z + 4), (18, 8.0, z + 4)], self.roofs[2])

	def paint_doors(self, b):
		"""One bay: a glass door between curtains, under an arch."""
		b.fill("#fbeedd")
		b.fade("#ecd6cc", 0.4, 1.0, 0, 0.8)
		for x in (0.0, 0.90):
			b.box(x, 0, 0.10, 1, "#fffaf2")
			b.box(0.10 if x == 0 else 0.885, 0, 0.015, 1, "#dcc6bc")
		b.box(0, 0, 1, 0.05, "#fffaf2")
		b.box(0, 0.94, 1, 0.06, "#e6d2cc")
		for margin, colour in ((0.0, "#e8bc5c"), (0.018, "#fffaf2"), (0.05, "#7f93c8")):
			b.dot(0.5, 0.36, 0.29 - margin, 0.20 - margin * 0.7, colour)
			b.box(0.21 + margin, 0.36, 0.58 - 2 * margin, 0.60, colour)
		b.poly([(0.27, 0.62), (0.73, 0.36), (0.73, 0.50), (0.27, 0.76)], "#b9cdee", 0.7)
		for x, side in ((0.26, 1), (0.74, -1)):
			b.poly([(x, 0.37), (x + side * 0.06, 0.26), (x + side * 0.15, 0.22), (x + side * 0.05, 0.66), (x + side * 0.09, 0.96), (x, 0.96)], "#e9b6c4")
		for x in (0.26, 0.495, 0.73):
			b.box(x, 0.36, 0.012, 0.60, "#fffaf2")
		for y in (0.36, 0.60, 0.80):
			b.box(0.26, y, 0.48, 0.010, "#fffaf2")

	def headland(self, x, z, radius, height, areas):
		"""A wooded hill by the sea, in one of three tones."""
		q, a = np.linspace(0, 1, 9), np.linspace(-np.pi, np.pi, 28, endpoint=False)
		bumps = 1 + 0.10 * np.sin(3 * a + x) + 0.06 * np.sin(7 * a + z)
		r = radius * (1 - q[:, None] ** 1.6) * bumps
		p = np.stack([x + r * np.sin(a), -24 + height * np.sin(q[:, None] * np.pi / 2) + 0 * a, z + r * np.cos(a)], -1)
		self.leaves.grid(p[::-1], self.hold, areas[int(abs(x + z)) % len(areas)])

	def town(self):
		"""Roofs below the terrace, and a bay with headlands all round."""
		for k in range(90):
			x, z = self.random.uniform(-70, 70), self.random.uniform(-85, -22)
			y = -20 + 0.10 * abs(x) - 0.02 * (z + 85)
			w, h, d = self.random.uniform(3, 6), self.random.uniform(3, 7), self.random.uniform(3, 5)
			turn = self.random.uniform(-25, 25)
			self.box((x, y - 6, z), (w, h + 6, d), self.house, turn=turn)
			self.roof((x, y + h, z), (w, self.random.uniform(1.2, 2.4), d), self.roofs[k % 3 if k % 5 else 2], self.house, turn, 0.3)
		self.quads([(-230, -21, 60), (230, -21, 60), (230, -21, -185), (-230, -21, -185)], self.sea)
		woods = lambda c: lambda b: (b.fill(c), [b.dot((k * 0.37) % 1, (k * 0.23) % 0.7, 0.07, 0.05, light(c, 0.18) if k % 2 else dark(c, 0.12), 0.8) for k in range(30)], b.fade("#d8ecf0", 0.55, 1.0, 0, 0.8))
		hills = [self.atlas.part(96, 48, woods(c)) for c in ("#8fc0a0", "#7fb3a4", "#a3c99a")]
		for hill in ((-115, -135, 50, 26), (120, -140, 60, 32), (-70, -165, 40, 14), (-60, -50, 34, 8), (66, -55, 36, 9), (-150, -60, 55, 34), (-165, 15, 50, 30), (150, -50, 50, 36), (170, 20, 60, 31)):
			self.headland(*hill, hills)
