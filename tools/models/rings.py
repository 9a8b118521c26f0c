"""Round places under the open sky: the arena and the top of the bell tower."""
import cairo
import numpy as np
from mesh import closed_ends, tube
from paint import mix
from places import Place


class Ring(Place):
	is_baked = True

	@staticmethod
	def around(radius, height, angle):
		"""Angle 0 is north, behind the fighters."""
		return np.stack(np.broadcast_arrays(radius * np.sin(angle), height, -radius * np.cos(angle)), -1)

	def band(self, low, high, area, pieces=32, mesh=None):
		"""A wall or step all round that faces the middle; low and high are (radius, height)."""
		a = np.linspace(0, 2 * np.pi, pieces + 1) + np.pi / pieces
		below, above = self.around(*low, a), self.around(*high, a)
		self.quads(np.stack([below[:-1], below[1:], above[1:], above[:-1]], 1), area, mesh)

	def ground(self, radius):
		self.disc(0, radius, 0, 0, self.floor, lambda p: 0.5 + p[..., [0, 2]] / (2 * radius), 4)

	def brazier(self, at, stone, gold, fire):
		self.round(at, [(0.42, 0), (0.42, 0.2), (0.24, 0.35), (0.2, 1.1)], stone, 8)
		self.round(at, [(0.2, 1.1), (0.52, 1.35), (0.56, 1.5), (0.0, 1.45)], gold, 8)
		# Only their heart. The flames around it are particles, with soft edges.
		self.round(at, [(0.38, 1.44), (0.35, 1.58), (0.21, 1.80), (0.08, 2.02), (0.0, 2.16)], fire, 10, self.glow)

	@staticmethod
	def circle(b, radius, width, colour, alpha=1.0):
		b.colour(colour, alpha)
		b.c.set_line_width(width)
		b.c.arc(0.5, 0.5, radius, 0, 2 * np.pi)
		b.c.stroke()


class Arena(Ring):
	"""A ring of sand inside full stands, under striped awnings in the late afternoon."""

	def make(self, path):
		part, plain = self.atlas.part, self.atlas.plain
		self.wood, pale, gold = plain("#9a7458"), plain("#f2e4cc"), plain("#e8bc64")
		fire = part(16, 32, lambda b: (b.fill("#ffe9a0"), b.fade("#ff9a5c", 0.8, 0.1)))
		banners = [part(64, 128, self.paint_banner(c)) for c in ("#cc6c74", "#6880bc")]
		awning = part(64, 32, lambda b: (b.fill("#fbf0dc"), [b.box(x, 0, 0.125, 1, "#dc8c88") for x in (0, 0.25, 0.5, 0.75)]))
		arches, gate = part(128, 160, self.paint_arch("#b4a0b4", 0.26)), part(160, 160, self.paint_arch("#7f7090", 0.34))
		self.ground(15.2)
		self.band((15, 0), (15, 2.2), part(160, 120, self.paint_barrier))
		self.band((15, 2.2), (16.2, 2.2), pale)
		for tier in range(4):
			r, h = 16.2 + 1.6 * tier, 2.2 + 1.15 * tier
			self.band((r, h), (r + 1.6, h + 1.15), part(240, 100, self.paint_crowd(tier)), mesh=self.leaves)
		self.band((22.6, 6.8), (22.6, 10.4), arches, mesh=self.leaves)
		self.band((22.6, 10.4), (19.8, 9.6), awning, mesh=self.leaves)
		self.band((19.8, 9.15), (19.8, 9.6), awning, mesh=self.leaves)
		for k in range(16):
			q = 2 * np.pi * (k + 0.5) / 16
			self.round(self.around(19.9, 4.6, q), [(0.11, 0), (0.09, 6.2), (0.2, 6.35), (0.0, 6.9)], gold, 5)
			x, _, z = self.around(14.6, 0, q)
			if k % 4 in (1, 2):
				self.flag(x, z, -np.degrees(q), banners[k // 4 % 2])
			else:
				self.brazier(self.around(14.1, 0, q + (0.04 if k % 4 == 0 else -0.04)), pale, gold, fire)
		for k in range(4):	# a gate on each side
			q, turn = np.pi / 2 * k, -90 * k
			self.box(self.around(15.8, 0, q), (4.6, 4.4, 2.2), pale, turn=turn, front=gate)
			self.box(self.around(15.8, 4.4, q), (5.1, 0.35, 2.7), gold, turn=turn)
			self.spire(self.around(15.8, 4.75, q), 2.6, 1.5, awning, 4, 45)
		return self.save(path, self.paint_floor)

	def paint_barrier(self, b):
		b.fill("#e2d8cc")
		b.box(0.07, 0.26, 0.86, 0.54, "#cbbcae")
		b.poly([(0.1, 0.1), (0.9, 0.1), (0.8, 0.62, 0.2, 0.62, 0.1, 0.1)], "#6484cc")
		b.star(0.5, 0.30, 0.07, "#f4e0a8", 4, 0.4, 1.5)
		b.box(0, 0, 1, 0.12, "#f6ecd8")
		b.fade("#a88c84", 0.8, 1.0, 0, 0.6)

	@staticmethod
	def paint_arch(inside, half):
		def draw(b):
			b.fill("#e8dfd6")
			for grow, colour in ((0.06, "#f8f2ea"), (0.0, inside)):
				b.dot(0.5, 0.48, half + grow, half * 0.9 + grow, colour)
				b.box(0.5 - half - grow, 0.48, 2 * (half + grow), 0.6, colour)
			b.glow(0.5, 1.0, half, 0.4, "#ffe2b0", 0.4)
			b.star(0.5, 0.12, 0.08, "#e0b058", 8, 0.55)
		return draw

	@staticmethod
	def paint_crowd(seed):
		"""Two rows of onlookers, pale with distance."""
		def draw(b):
			random = np.random.default_rng(seed)
			hazy = lambda colours: mix(colours[random.integers(len(colours))], "#d8c8bc", 0.42)
			b.fill("#c8b4a8")
			for y in (0.0, 0.5):
				for k in range(7):
					x, top = (k + 0.3 + 0.8 * y + random.uniform(-0.08, 0.08)) / 7.05, y + random.uniform(0.11, 0.16)
					if random.random() < 0.88:
						b.dot(x, top + 0.27, 0.048, 0.17, hazy(("#d8484f", "#3f60b0", "#ffffff", "#f0c040", "#58a070")))
						b.dot(x, top, 0.035, 0.10, hazy(("#5a3a2a", "#e8b050", "#30304a", "#d86a7a", "#b8bcd8")))
						b.dot(x, top + 0.035, 0.027, 0.068, "#f6dcc8")
				b.box(0, y + 0.42, 1, 0.08, "#e6d6c0")
			b.tint(("#8c80cc", "#9c90d0", "#ccc0dc", "#f6ecec")[seed])	# only the upper rows still have the sun
		return draw

	def paint_floor(self, b):
		random = np.random.default_rng(11)
		b.fill("#cbbfb2")
		b.dot(0.5, 0.5, 0.43, 0.43, "#e4dace")
		for k in range(700):
			b.glow(*random.random(2), 0.016, 0.009, ("#d6cabc", "#f0e8da")[k % 2], 0.5)
		for r in np.arange(0.27, 0.42, 0.008):	# raked sand
			self.circle(b, r, 0.0012, "#c8b8a4", 0.6)
		self.circle(b, 0.43, 0.012, "#f6ecd8")
		for start, colour in ((0.5 * np.pi, "#d86a6c"), (1.5 * np.pi, "#5c80cc")):
			b.colour(colour)
			b.c.set_line_width(0.026)
			b.c.arc(0.5, 0.5, 0.24, start, start + np.pi)
			b.c.stroke()
		for r in (0.256, 0.224):
			self.circle(b, r, 0.004, "#fdf8ee")
		for k in range(24):
			q = np.pi * k / 12
			b.star(0.5 + 0.24 * np.sin(q), 0.5 + 0.24 * np.cos(q), 0.009, "#fdf8ee", 4, 0.4, turn=q)
		b.dot(0.5, 0.5, 0.150, 0.150, "#fdf8ee")
		b.dot(0.5, 0.5, 0.145, 0.145, "#94a4cc")
		b.star(0.5, 0.5, 0.138, "#e4dccf", 8, 0.52)
		b.star(0.5, 0.5, 0.118, "#d8c09c", 8, 0.42, turn=np.pi / 8)
		b.star(0.5, 0.5, 0.078, "#f0e8dc", 4, 0.34)
		b.shine(lambda: b.glow(0.51, 0.49, 0.34, 0.34, "#ffe4b8", 0.2))
		def stands():	# the sun comes in over their awnings' scallops
			b.fill("#ffffff")
			b.c.set_operator(cairo.OPERATOR_CLEAR)
			b.dot(0.51, 0.49, 0.235, 0.235, "#ffffff")
			for q in np.arange(0, 2 * np.pi, np.pi / 18):
				b.dot(0.51 + 0.235 * np.sin(q), 0.49 + 0.235 * np.cos(q), 0.022, 0.022, "#ffffff")
			b.c.set_operator(cairo.OPERATOR_OVER)
		b.tint("#9680c8", stands)
		for k in range(300):	# confetti
			q, r = random.random() * 6.28, 0.48 * random.random() ** 0.3
			b.box(0.5 + r * np.sin(q), 0.5 + r * np.cos(q), 0.003, 0.002, ("#e89c9c", "#9cb4e0", "#ffffff")[k % 3])


class Tower(Ring):
	"""The belfry above the clouds by moonlight and firelight: a clock's face for a floor, an arcade around it, the great bell to the north."""

	def make(self, path):
		part, plain = self.atlas.part, self.atlas.plain
		def paint_stone(b, is_lit):
			b.fill("#c6cfdc")
			for y in np.linspace(0, 1, 9):
				b.box(0, y, 1, 0.008, "#a4b2c8")
			if is_lit:
				b.shine(lambda: b.glow(0.5, 0.72, 0.34, 0.30, "#ff9838", 0.9))
		stone, lit_stone = (part(64, 96, lambda b: paint_stone(b, is_lit)) for is_lit in (False, True))
		pale, gold, timber = plain("#dce5ee"), plain("#f0b860"), plain("#9c6c68")
		fire = part(16, 32, lambda b: (b.fill("#fff0b0"), b.fade("#ff9440", 0.8, 0.1)))
		cloud = [part(16, 32, lambda b, c=c: (b.fill(c), b.fade("#5f80be", 0.05, 0.75))) for c in ("#b4c6ee", "#a2b6e4")]
		self.ground(15.2)
		self.band((15, 0), (15, 0.95), part(128, 48, self.paint_parapet), 36)
		self.band((15, 0.95), (15.6, 0.95), pale, 36)
		self.band((15, 7.0), (15, 8.0), part(128, 48, self.paint_parapet), 36)
		step = 2 * np.pi / 12
		for k in range(12):
			q = step * (k + 0.5)
			self.round(self.around(14.8, 0, q), [(0.72, 0), (0.72, 1.0), (0.5, 1.25), (0.44, 4.3), (0.66, 4.6), (0.5, 4.8), (0.5, 8.2), (0.7, 8.4), (0.0, 10.2)], lit_stone if k % 3 != 1 else stone, 8, turn=-np.degrees(q))
			t = np.linspace(0, np.pi, 11)
			self.m.grid(tube(self.around(14.8, 4.6 + 2.3 * np.sin(t), q + step * (0.5 - 0.47 * np.cos(t))), 0.26, None, 5, up=self.around(1, 0, q + step / 2)), self.hold, pale)
			if k % 3 != 1:
				self.brazier(self.around(13.3, 0, q), stone, gold, fire)
		# The bell hangs in a frame of its own beyond the arcade, in the light of the fires, which is painted on it.
		def paint_bell(b):
			b.fill("#f0a448")
			b.fade("#7a4468", 0.34, 0.0, 0, 0.75)
			b.fade("#ffcf78", 0.45, 0.95, 0, 0.8)
			for y in (0.30, 0.62, 0.70, 0.88):
				b.box(0, y, 1, 0.024, "#ffe6a8")
				b.box(0, y + 0.024, 1, 0.010, "#a8603c", 0.7)
			for k in range(16):
				b.star((k + 0.5) / 16, 0.46, 0.024, "#ffe6a8", 4, 0.4, 2.4)
			b.glow(0.45, 0.5, 0.05, 0.6, "#fff2c8", 0.75)
			for x in (0, 1):
				b.glow(x, 0.5, 0.30, 1.5, "#5c3c80", 0.9, 0.5)
			b.glow(0.70, 0.5, 0.07, 1.2, "#5c3c80", 0.5)
		bell = np.array([(2.5, 0), (2.62, 0.12), (2.55, 0.3), (2.25, 0.7), (1.98, 1.2), (1.78, 1.8), (1.66, 2.4), (1.56, 3.0), (1.36, 3.5), (1.0, 3.85), (0.45, 4.0), (0.3, 4.1), (0.3, 4.6)])
		self.round((0, 1.9, -19.5), bell, part(192, 128, paint_bell), 28, self.glow)
		self.round((0, 1.9, -19.5), [(0.0, 0.3), (2.5, 0)], plain("#5c3c60"), 28, self.glow)
		self.round((0, 1.2, -19.5), [(0.0, 0), (0.28, 0.08), (0.42, 0.3), (0.38, 0.55), (0.12, 0.9)], gold, 14)
		self.box((0, 6.3, -19.5), (11, 0.8, 0.9), timber)
		for m in (1, -1):
			self.box((m * 4.6, -6, -19.5), (0.8, 12.3, 0.8), timber)
			self.gear(np.array([m * 7.0, 3.4, -18.6]), 2.2, 14, gold)
			self.gear(np.array([m * 9.9, 1.2, -17.4]), 1.4, 10, pale)
		for k in range(26):
			q, r = 2 * np.pi * k / 26, self.random.uniform(48, 80)
			for dq, size in ((0, 1.0), (0.09, 0.7), (-0.08, 0.6)):
				t = np.linspace(-0.3, np.pi / 2, 8)
				self.round(self.around(r, self.random.uniform(-4, -1), q + dq), size * r * 0.13 * np.stack([np.cos(t), 0.45 * np.sin(t)], -1), cloud[k % 2], 16, self.glow)
		return self.save(path, self.paint_floor)

	def gear(self, centre, radius, teeth, area):
		spoke = lambda q, r: centre + np.stack([r * np.cos(q), r * np.sin(q), 0 * q], -1)
		self.m.grid(tube(spoke(np.linspace(0, 2 * np.pi, 21), radius * 0.84), radius * 0.13, 0.18, 4, turn=np.pi / 4), self.hold, area)
		for k in range(teeth):
			q = np.full(2, 2 * np.pi * k / teeth)
			self.m.grid(closed_ends(tube(spoke(q, radius * np.array([0.0 if k % 2 else 0.85, 1.08])), radius * 0.09, 0.14, 4, turn=np.pi / 4)), self.hold, area)

	def paint_parapet(self, b):
		b.fill("#c6cfdc")
		b.box(0, 0, 1, 0.14, "#e0e9f2")
		for x in (0.125, 0.375, 0.625, 0.875):
			b.star(x, 0.56, 0.09, "#94a8c4", 4, 0.5, 3.2)

	@staticmethod
	def numeral(b, number, radius, angle, colour):
		"""Stands with its foot towards the middle."""
		widths = {"I": 0.008, "V": 0.017, "X": 0.017}
		x = -sum(widths[sign] for sign in number) / 2
		b.c.save()
		b.c.translate(0.5, 0.5)
		b.c.rotate(angle)
		for sign in number:
			w = widths[sign]
			for above, below in {"I": [(0.5, 0.5)], "V": [(0.12, 0.5), (0.88, 0.5)], "X": [(0.12, 0.88), (0.88, 0.12)]}[sign]:
				b.line([(x + w * above, -radius - 0.015), (x + w * below, -radius + 0.015)], colour, 0.0042)
			x += w
		b.c.restore()

	@staticmethod
	def clock_hand(b, angle, length, width):
		"""Slender, with a ring before its tip and a weight at its other end, so that it reads as a clock's from any side."""
		b.c.save()
		b.c.translate(0.5, 0.5)
		b.c.rotate(angle)
		ring = 0.70 * length
		for colour, more in (("#4c4a88", 0.0022), ("#f0b860", 0)):	# the dark rim keeps it apart from moonlit stone
			w = 0.0035 * width + more
			b.poly([(-w, 0.035), (-w * 0.8, -ring + 0.008), (w * 0.8, -ring + 0.008), (w, 0.035)], colour)
			b.dot(0, 0.040, 0.010 * width + more, 0.010 * width + more, colour)
			b.colour(colour)
			b.c.set_line_width(0.0045 * width + 2 * more)
			b.c.arc(0, -ring, 0.0095 * width, 0, 2 * np.pi)
			b.c.stroke()
			b.poly([(-0.0075 * width - more, -ring - 0.018 * width), (0, -length - more), (0.0075 * width + more, -ring - 0.018 * width), (0, -ring - 0.010 * width)], colour)
		b.c.restore()

	def paint_floor(self, b):
		random = np.random.default_rng(13)
		b.fill("#94a2b6")
		for ring, r in enumerate(np.arange(0.49, 0.27, -0.032)):
			count = int(r * 110)
			for k in range(count):
				b.colour(mix("#c6cfdb", "#aebccd", random.random()))
				b.c.set_line_width(0.030)
				b.c.arc(0.5, 0.5, r, 2 * np.pi * (k + 0.5 * ring + 0.02) / count, 2 * np.pi * (k + 0.5 * ring + 0.98) / count)
				b.c.stroke()
		for r, colour in ((0.285, "#ecc070"), (0.277, "#6c92dc"), (0.222, "#ecc070"), (0.216, "#d2dbe6")):
			b.dot(0.5, 0.5, r, r, colour)
		at = lambda r, q: (0.5 + r * np.sin(q), 0.5 - r * np.cos(q))
		for k in range(60):
			q = np.pi * k / 30
			if k % 5:
				b.line([at(0.242, q), at(0.258, q)], "#d2dbe6", 0.002)
		for r in (0.15, 0.085):
			self.circle(b, r, 0.002, "#b0bfd2")
		b.dot(0.5, 0.5, 0.150, 0.150, "#8caae0")
		b.star(0.5, 0.5, 0.146, "#dfe6f0", 12, 0.6)
		b.tint("#98a0d4")
		# Gold gleams at night, too: a tint would turn it into olive.
		for r in (0.281, 0.2195):
			self.circle(b, r, 0.006, "#e0a050")
		for k, number in enumerate(("XII", "I", "II", "III", "IIII", "V", "VI", "VII", "VIII", "IX", "X", "XI")):
			self.numeral(b, number, 0.25, np.pi * k / 6, "#f0b860")
		self.clock_hand(b, 4.22, 0.125, 1.3)
		self.clock_hand(b, 0.42, 0.205, 1.0)
		b.dot(0.5, 0.5, 0.012, 0.012, "#c87c48")
		def arcade():	# moonlight between its columns
			for k in range(-4, 5):
				x = 0.5 + 0.118 * k
				b.poly([(x - 0.045, 0), (x + 0.045, 0), (x + 0.135, 0.60), (x + 0.125, 0.70, x + 0.055, 0.70, x + 0.045, 0.60)], "#cfe0ff", 0.46)
		b.shine(arcade)
		for k in range(12):	# the fires' warmth
			q = 2 * np.pi * (k + 0.5) / 12
			if k % 3 != 1:
				b.shine(lambda: (b.glow(*at(0.437, q), 0.27, 0.27, "#ff7a28", 0.9), b.glow(*at(0.437, q), 0.10, 0.10, "#ffc070", 0.9)))
