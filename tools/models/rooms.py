"""
Places indoors: the storeroom, the classroom and the library. Walls and ceiling are unlit pictures with their light painted in, which
is cheap to draw and stays soft behind the figures. They face inwards only, so a camera outside looks through them.
"""
import numpy as np
from curves import smooth
from paint import dark, light, mix
from places import Place

HALF, HEIGHT, BAYS = 15.0, 7.5, 5	# furniture keeps to the outer three metres, the rest is for fighting


def edge_of(start, end, size=256):
	"""A stencil that grows from 0 to 1 with the distance from the middle."""
	at = (np.arange(size) + 0.5) / size - 0.5
	return smooth(start, end, np.hypot(at[None], at[:, None]))


class Room(Place):
	is_baked = True

	def shell(self, walls):
		"""walls: for the north, west, south and east wall, which of the three painted bays each part of it shows."""
		cell = lambda k: (k % 2 / 2 + 0.003, k // 2 / 2 + 0.003, k % 2 / 2 + 0.497, k // 2 / 2 + 0.497)
		edges = np.linspace(-HALF, HALF, BAYS + 1)
		for side, bays in enumerate(walls):
			for a, b, bay in zip(edges, edges[1:], bays):
				self.quads(self.turned([(a, 0, -HALF), (b, 0, -HALF), (b, HEIGHT, -HALF), (a, HEIGHT, -HALF)], 90 * side), cell(bay), self.walls)
		for a, b in zip(edges, edges[1:]):
			for c, d in zip(edges, edges[1:]):
				self.quads([(a, HEIGHT, c), (b, HEIGHT, c), (b, HEIGHT, d), (a, HEIGHT, d)], cell(3), self.walls)
		p = np.stack(np.broadcast_arrays(edges[None], 0.0, edges[:, None]), -1)
		self.floor.grid(p, self.hold, closed=False, out=(0, 1, 0), uvs=0.5 + p[..., [0, 2]] / (2 * HALF))

	def at_wall(self, side, along, out, height=0.0):
		return self.turned([(along, height, out - HALF)], 90 * side)[0]

	def posts(self, area, width):
		for side in range(4):
			for along in np.linspace(-HALF, HALF, BAYS + 1)[:-1]:
				self.box(self.at_wall(side, along, 0.1), (width, HEIGHT, width), area, turn=90 * side)

	def lamp(self, x, z, height, glass, metal):
		self.round((x, height + 0.7, z), [(0.02, 0), (0.02, HEIGHT - height - 0.7)], metal, 4)
		self.round((x, height + 0.48, z), [(0.0, 0), (0.38, 0.0), (0.10, 0.22), (0.0, 0.26)], metal, 8)
		self.round((x, height, z), [(0.0, 0), (0.18, 0.04), (0.27, 0.26), (0.22, 0.48)], glass, 8, self.glow)

	@staticmethod
	def cells(*painters):
		"""One picture of three bays and a piece of ceiling."""
		def paint(b):
			for k, painter in enumerate(painters):
				b.c.save()
				b.c.translate(k % 2 / 2, k // 2 / 2)
				b.c.scale(0.5, 0.5)
				b.c.rectangle(0, 0, 1, 1)
				b.c.clip()
				painter(b)
				b.c.restore()
		return paint

	@staticmethod
	def shade_edges(b, colour, alpha):
		b.fade(colour, 0.13, 0.0, 0, alpha)
		b.fade(colour, 0.87, 1.0, 0, alpha)
		b.fade(colour, 0, 0, 0, alpha, 0.13, 0.0)
		b.fade(colour, 0, 0, 0, alpha, 0.87, 1.0)


class Storeroom(Room):
	"""A timbered hall of shelves, crates and barrels in lamplight."""

	def make(self, path):
		part = self.atlas.part
		timber = part(32, 64, lambda b: (b.fill("#8f6a52"), [b.line([(x, 0), (x + 0.05, 1)], "#7a5844", 0.05, 0.7) for x in (0.2, 0.5, 0.8)]))
		crates = [part(96, 96, self.paint_crate(c)) for c in ("#cfa470", "#b98c64", "#8fa8a4")]
		staves = part(96, 64, lambda b: (b.fill("#b8865a"), [b.box(x, 0, 0.008, 1, "#8f6444") for x in np.linspace(0, 1, 13)], [b.box(0, y, 1, 0.06, "#6f7484") for y in (0.30, 0.78)]))
		sack = part(32, 32, lambda b: (b.fill("#e2d0ac"), b.box(0, 0.55, 1, 0.10, "#c88a78"), b.box(0, 0.17, 1, 0.05, "#8f6a52")))
		fruit = [self.atlas.plain(c) for c in ("#e8806a", "#f0bc60", "#a8cc78")]
		glass, iron = self.atlas.plain("#fff0b8"), self.atlas.plain("#5f5868")
		self.shell([(0, 1, 2, 1, 0), (1, 0, 1, 0, 1), (0, 1, 2, 1, 0), (1, 0, 1, 0, 1)])
		self.posts(timber, 0.55)
		for side in range(4):
			self.box(self.at_wall(side, 0, 0.2, 5.0), (2 * HALF, 0.35, 0.4), timber, turn=90 * side)
			for k, along in enumerate((-12.6, -9.2, -5.6, 5.4, 9.0, 11.6)):
				at = lambda dx, out, y=0.0: self.at_wall(side, along + dx, out, y)
				kind = (k + side) % 3
				if kind == 0:
					for j, (dx, out, y, size) in enumerate(((-0.7, 1.2, 0, 1.4), (0.8, 1.3, 0, 1.2), (-0.5, 1.2, 1.4, 1.05), (0.3, 2.4, 0, 0.7))):
						self.box(at(dx, out, y), (size,) * 3, crates[(j + k) % 3], turn=90 * side + self.random.uniform(-14, 14))
				elif kind == 1:
					for dx, out, y in ((-0.6, 1.0, 0), (0.6, 1.0, 0), (0, 2.0, 0), (0, 1.0, 1.25)):
						self.round(at(dx, out, y), [(0.44, 0), (0.54, 0.3), (0.57, 0.62), (0.54, 0.95), (0.44, 1.25), (0.0, 1.25)], staves, 10)
				else:
					for dx, out in ((-0.9, 1.0), (-0.2, 1.3), (-0.8, 1.9)):
						self.round(at(dx, out), [(0.34, 0), (0.47, 0.2), (0.42, 0.6), (0.24, 0.85), (0.09, 0.95), (0.19, 1.1), (0.0, 1.08)], sack, 8)
					self.box(at(1.0, 1.5), (1.1, 0.7, 1.1), crates[0], turn=90 * side)
					for dx, out, y in ((0.78, 1.3, 0.78), (1.22, 1.3, 0.78), (0.78, 1.75, 0.78), (1.22, 1.75, 0.78), (1.0, 1.5, 1.0)):
						self.puff(at(dx, out, y), 0.22, fruit[(k + side // 2) % 3], 0.95, 6)
			for along in (-9, -3, 3, 9):
				x, _, z = self.at_wall(side, along, 2.0)
				self.lamp(x, z, 3.9, glass, iron)
		# There is one moon, so only one of the windows shows it.
		self.plate((6.3, 3.9, 0.03 - HALF), 0.2, self.atlas.plain("#f4f2ff"), mesh=self.glow)
		return self.save(path, self.paint_floor, self.cells(self.paint_shelves, self.paint_window, self.paint_gate, self.paint_ceiling))

	@staticmethod
	def paint_crate(colour):
		def draw(b):
			b.fill(colour)
			for y in (0.3, 0.5, 0.7):
				b.box(0, y, 1, 0.012, dark(colour, 0.4))
			for width, tone in ((0.17, dark(colour, 0.35)), (0.13, light(colour, 0.22))):
				b.line([(0.06, 0.06), (0.94, 0.06), (0.94, 0.94), (0.06, 0.94), (0.06, 0.06), (0.94, 0.94)], tone, width)
		return draw

	def paint_wall(self, b):
		random = np.random.default_rng(2)
		b.fill("#c4ab94")
		for row in range(22):
			for k in range(-1, 9):
				b.box((k + 0.5 * (row % 2)) / 8 + 0.003, row / 22 + 0.002, 0.119, 0.041, mix("#d8c2a6", "#c8ae98", random.random()))

	def dim(self, b):
		"""Night, and the two lamps at the edges of the bay."""
		b.tint("#8f78a8")
		b.tint("#6a5488", lambda: b.fade("#ffffff", 0.40, 0.0))
		b.tint("#8a6a90", lambda: b.fade("#ffffff", 0.80, 1.0))
		for x in (0, 1):
			b.shine(lambda: (b.glow(x, 0.46, 0.52, 0.42, "#ff9a3c", 0.55), b.glow(x, 0.46, 0.24, 0.20, "#ffd890", 0.6)))

	def paint_shelves(self, b):
		random = np.random.default_rng(4)
		self.paint_wall(b)
		b.box(0.09, 0.40, 0.82, 0.60, "#7c6058")
		for y in (0.52, 0.64, 0.76, 0.88, 0.995):
			x = 0.12
			while x < 0.82:
				w, h = random.uniform(0.04, 0.085), random.uniform(0.045, 0.085)
				colour = mix(("#e08a78", "#8fb8c8", "#e8c878", "#a0c088", "#b8a0d0", "#e8dcc4")[random.integers(6)], "#a88c78", 0.3)
				if random.random() < 0.6:	# a jar
					b.dot(x + w / 2, y - h * 0.42, w / 2, h * 0.46, colour)
					b.box(x + w * 0.3, y - h, w * 0.4, h * 0.25, "#c8b090")
					b.dot(x + w * 0.35, y - h * 0.55, w * 0.09, h * 0.14, "#ffffff", 0.45)
				else:
					b.box(x, y - h, w, h, colour)
					b.box(x + w * 0.25, y - h * 0.65, w * 0.5, h * 0.3, "#f0e4cc", 0.8)
				x += w + 0.012
			b.box(0.09, y, 0.82, 0.014, "#b08a64")
		b.line([(0.09, 1), (0.09, 0.40), (0.91, 0.40), (0.91, 1)], "#a07c5a", 0.024)
		self.dim(b)

	def paint_window(self, b):
		self.paint_wall(b)
		for x in (0.0, 1.0):
			b.line([(x, 0.58), (0.5 + (x - 0.5) * 0.5, 0.33)], "#9a7860", 0.035)
		self.dim(b)
		b.shine(lambda: b.glow(0.5, 0.52, 0.26, 0.21, "#5f7cff", 0.5))
		b.dot(0.5, 0.52, 0.145, 0.116, "#5a4468")
		b.dot(0.5, 0.52, 0.120, 0.096, "#3f58b8")
		for x, y, r in ((0.43, 0.49, 0.005), (0.46, 0.46, 0.003), (0.45, 0.56, 0.004), (0.55, 0.57, 0.005), (0.58, 0.54, 0.003), (0.47, 0.505, 0.003), (0.53, 0.59, 0.003)):
			b.dot(x, y, r, r * 0.8, "#d8e0ff")
		b.line([(0.38, 0.52), (0.62, 0.52)], "#5a4468", 0.010)
		b.line([(0.5, 0.42), (0.5, 0.62)], "#5a4468", 0.012)
		b.shine(lambda: b.poly([(0.39, 0.55), (0.61, 0.50), (0.95, 1), (0.50, 1)], "#5f7cff", 0.22))

	def paint_gate(self, b):
		self.paint_wall(b)
		for grow, colour in ((0.05, "#e4d6c0"), (0.0, "#9a7054")):
			b.dot(0.5, 0.62, 0.29 + grow, 0.20 + grow * 0.8, colour)
			b.box(0.21 - grow, 0.62, 0.58 + 2 * grow, 0.4, colour)
		for x in np.linspace(0.28, 0.72, 7):
			b.line([(x, 0.62 - 0.195 * np.sqrt(1 - ((x - 0.5) / 0.29) ** 2)), (x, 1)], "#7c5844", 0.010 if abs(x - 0.5) < 0.01 else 0.004)
		for y in (0.65, 0.90):
			b.box(0.21, y, 0.58, 0.02, "#6f7484")
		b.dot(0.5, 0.78, 0.06, 0.048, "#e0b868")
		b.star(0.5, 0.78, 0.045, "#8f6a52", 4, 0.35, 0.8)
		self.dim(b)

	def paint_ceiling(self, b):
		b.fill("#3c2f52")
		for x in np.linspace(0, 1, 5):
			b.box(x - 0.02, 0, 0.04, 1, "#584058")
		b.box(0, 0, 1, 0.09, "#32284a")

	def paint_floor(self, b):
		random = np.random.default_rng(6)
		b.fill("#988884")
		for row in range(50):
			for k in range(-1, 8):
				b.box((k + row * 0.37 % 1) / 8 + 0.0005, row / 50 + 0.0005, 0.124, 0.019, mix("#cfc0ae", "#b8a89c", random.random()))
		# An old round carpet, for the floor is all that one sees from above
		for r, colour in ((0.225, "#e8c888"), (0.218, "#8c5068"), (0.196, "#e8c888"), (0.192, "#5c6494"), (0.128, "#e8c888"), (0.124, "#b06c74")):
			b.dot(0.5, 0.5, r, r, colour)
		for k in range(48):
			q = np.pi * k / 24
			out = lambda r, turn=0: (0.5 + r * np.sin(q + turn), 0.5 + r * np.cos(q + turn))
			b.line([out(0.225), out(0.231)], "#e8c888", 0.002)	# fringe
			if k % 2:
				b.star(*out(0.207), 0.008, "#f0d8a0", 4, 0.4, turn=q)
			if k % 6 == 0:
				b.star(*out(0.160), 0.024, "#e8c888", 4, 0.36, turn=q)
		b.star(0.5, 0.5, 0.112, "#e8c888", 8, 0.48)
		b.star(0.5, 0.5, 0.070, "#f4e8d0", 4, 0.34)
		for k in range(260):	# straw from the crates
			q, r, a = random.random() * 6.28, random.uniform(0.27, 0.5), random.random() * 3.14
			x, y = 0.5 + r * np.sin(q), 0.5 + r * np.cos(q)
			b.line([(x, y), (x + 0.009 * np.cos(a), y + 0.009 * np.sin(a))], "#f0dc98", 0.001)
		b.tint("#c0a0b8")
		b.tint("#7c649c", lambda: b.stencil(edge_of(0.16, 0.42)))
		for x, y in ((0.2, 0.1), (0.4, 0.1), (0.6, 0.1), (0.8, 0.1)):	# below the lamps
			for u, v in ((x, y), (1 - x, 1 - y), (y, x), (1 - y, 1 - x)):
				b.shine(lambda: b.glow(u, v, 0.16, 0.16, "#ffa040", 0.7))
		b.shine(lambda: b.glow(0.5, 0.5, 0.34, 0.34, "#ffb060", 0.5))


class Classroom(Room):
	"""The great classroom with its desks pushed to the walls: blackboards, bookcases, tall windows."""

	def make(self, path):
		part, plain = self.atlas.part, self.atlas.plain
		self.wood = part(32, 32, lambda b: (b.fill("#d4a878"), [b.line([(0, y), (1, y + 0.04)], "#c09464", 0.04, 0.7) for y in (0.2, 0.5, 0.8)]))
		self.steel, pale, gold = plain("#7f8ca8"), plain("#f8f0e0"), plain("#e0b868")
		self.books = [plain(c) for c in ("#d8807c", "#7f9cd0", "#8cbc90")]
		green, clay, glass = plain("#8cc484"), plain("#d8946c"), plain("#fffbe8")
		globe = part(64, 32, lambda b: (b.fill("#8cc4e4"), [b.dot(k * 0.37 % 1, 0.25 + k * 0.61 % 0.5, 0.07, 0.12, "#b4d894") for k in range(8)]))
		self.shell([(0, 1, 2, 1, 0), (1, 1, 1, 1, 1), (0, 2, 0, 2, 0), (1, 0, 1, 0, 1)])
		self.posts(pale, 0.5)
		for side in range(4):
			self.box(self.at_wall(side, 0, 0.1, 6.7), (2 * HALF, 0.25, 0.5), pale, turn=90 * side)
			for k, along in enumerate(np.arange(-10.8, 11, 1.8)):
				if side > 0 or abs(along) > 5:
					self.desk(self.at_wall(side, along, 1.3 + 0.5 * (k % 2)), 90 * side + self.random.uniform(-9, 9), k + side)
			corner = self.at_wall(side, -13.4, 1.6)
			self.round(corner, [(0.35, 0), (0.52, 0.7), (0.58, 0.8), (0.0, 0.8)], clay, 10)
			for dx, y, r in ((0, 1.3, 0.65), (0.25, 1.95, 0.5), (-0.15, 2.45, 0.38)):
				self.puff(corner + [dx, y, 0], r, green, 0.9, 9)
			for along in (-6, 6):
				x, _, z = self.at_wall(side, along, 3.0)
				self.lamp(x, z, 5.2, glass, gold)
		# The teacher's end.
		self.box(self.at_wall(0, 0, 1.4), (8.4, 0.25, 2.8), self.wood)
		self.box(self.at_wall(0, -1.6, 2.0, 0.25), (2.0, 0.85, 0.8), self.wood)
		self.box(self.at_wall(0, -1.6, 2.0, 1.10), (2.2, 0.07, 0.95), pale)
		self.pile(self.at_wall(0, -2.1, 2.0, 1.17), 4)
		self.round(self.at_wall(0, 3.3, 1.8, 0.25), [(0.35, 0), (0.06, 0.15), (0.05, 0.9), (0.2, 1.0)], gold, 8)
		q = np.linspace(0, np.pi, 8)
		self.round(self.at_wall(0, 3.3, 1.8, 1.7), np.stack([0.52 * np.sin(q), -0.52 * np.cos(q)], -1), globe, 12)
		return self.save(path, self.paint_floor, self.cells(self.paint_bookcase, self.paint_window, self.paint_blackboard, self.paint_ceiling))

	def pile(self, at, count):
		for j in range(count):
			self.box(at + [0, 0.08 * j, 0], (0.42, 0.075, 0.30), self.books[(j + count) % 3], turn=self.random.uniform(-40, 40))

	def desk(self, at, turn, number):
		place = lambda *p: at + self.turned([p], turn)[0]
		self.box(place(0, 0.70, 0), (1.2, 0.07, 0.7), self.wood, turn=turn)
		self.box(place(0, 0.54, 0), (1.0, 0.16, 0.56), self.steel, turn=turn)
		self.box(place(0, 0.40, 0.65), (0.46, 0.05, 0.44), self.wood, turn=turn)
		self.box(place(0, 0.62, 0.86), (0.46, 0.24, 0.04), self.wood, turn=turn)
		for m in (1, -1):
			for x, z, h in ((0.52, 0.28, 0.7), (0.52, -0.28, 0.7), (0.2, 0.47, 0.4), (0.2, 0.84, 0.8)):
				self.spire(place(m * x, 0, z), 0.03, h, self.steel, 3, top=0.03)
		self.pile(place(0.2, 0.77, 0), number % 4)

	def paint_wall(self, b):
		b.fill("#efe6d2")
		b.fade("#cfc4d4", 0.35, 0.0, 0, 0.8)
		b.box(0, 0.83, 1, 0.17, "#a4bcb4")
		for k in range(5):
			b.box(0.02 + 0.2 * k, 0.865, 0.16, 0.10, "#b4cac0")
		b.box(0, 0.82, 1, 0.016, "#faf4e6")
		for k in range(10):	# bunting
			x = (k + 0.5) / 10
			y = 0.135 + 0.05 * np.sin(np.pi * x)
			b.poly([(x - 0.04, y), (x + 0.04, y), (x, y + 0.06)], ("#e8a8a8", "#f0d898", "#a8c4e4")[k % 3])

	def late(self, b):
		"""The sun has gone round to the windows: walls lie in its last light, or in violet shade."""
		b.tint("#e8b8a8")
		b.tint("#9a80b8", lambda: b.fade("#ffffff", 0.55, 0.0))
		b.tint("#b48cb0", lambda: b.fade("#ffffff", 0.80, 1.0))

	def paint_window(self, b):
		self.paint_wall(b)
		self.late(b)
		b.shine(lambda: b.glow(0.5, 0.55, 0.62, 0.52, "#ffb050", 0.75))
		for grow, colour in ((0.025, "#fff0d0"), (0.0, "#ffd488")):
			b.dot(0.5, 0.40, 0.24 + grow, 0.15 + grow * 0.8, colour)
			b.box(0.26 - grow, 0.40, 0.48 + 2 * grow, 0.40 + grow * 0.8, colour)
		b.c.save()
		b.c.rectangle(0.26, 0.40, 0.48, 0.40)
		b.c.clip()
		b.fade("#fff6c8", 0.30, 0.70)
		for x, y, r, colour in ((0.30, 0.80, 0.11, "#e8a878"), (0.48, 0.84, 0.10, "#e09a78"), (0.68, 0.78, 0.12, "#f0a890"), (0.60, 0.83, 0.08, "#e89888")):
			b.dot(x, y, r, r * 0.7, colour)
		b.glow(0.55, 0.52, 0.22, 0.18, "#ffffff", 1)
		b.c.restore()
		for x in (0.42, 0.58):
			b.box(x - 0.005, 0.25, 0.010, 0.55, "#fffaf0")
		for y in (0.40, 0.535, 0.67):
			b.box(0.26, y, 0.48, 0.008, "#fffaf0")
		for m in (1, -1):
			x = lambda d: 0.5 + m * d
			b.poly([(x(0.33), 0.24), (x(0.15), 0.24), (x(0.17), 0.42, x(0.24), 0.56, x(0.29), 0.62), (x(0.25), 0.82), (x(0.34), 0.82)], "#e08e80")
			for d in (0.21, 0.27):
				b.line([(x(d), 0.25), (x(d + 0.01), 0.42, x(0.29), 0.55, x(0.31), 0.62)], "#c47870", 0.007)
			b.line([(x(0.29), 0.62), (x(0.335), 0.61)], "#e8c878", 0.012)
		b.line([(0.15, 0.24), (0.85, 0.24)], "#d8b478", 0.010)

	def paint_bookcase(self, b):
		random = np.random.default_rng(8)
		self.paint_wall(b)
		b.box(0.12, 0.40, 0.76, 0.60, "#c8a078")
		b.box(0.10, 0.385, 0.80, 0.022, "#dab890")
		for y in np.arange(0.50, 0.99, 0.095):
			b.box(0.14, y - 0.08, 0.72, 0.08, "#94786c")
			x = 0.145
			while x < 0.83:
				w, h = random.uniform(0.012, 0.026), random.uniform(0.052, 0.074)
				if random.random() < 0.9:
					b.box(x, y - h, w, h, mix(("#d8807c", "#7f9cd0", "#8cbc90", "#e8c878", "#f0e4cc")[random.integers(5)], "#c0a890", 0.35))
					b.box(x, y - h * 0.8, w, 0.004, "#f4e8c8", 0.8)
				x += w + 0.002
		b.box(0.49, 0.40, 0.02, 0.6, "#c8a078")
		self.late(b)

	def paint_blackboard(self, b):
		self.paint_wall(b)
		b.box(0.07, 0.47, 0.86, 0.36, "#c8a078")
		b.box(0.085, 0.483, 0.83, 0.33, "#5f8478")
		b.glow(0.4, 0.62, 0.3, 0.12, "#ffffff", 0.10)
		chalk = lambda *points, colour="#f4f8ec": b.line(points, colour, 0.005, 0.85)
		# Today's lesson: a bell rings, a pudding wakes.
		chalk((0.14, 0.68), (0.18, 0.64, 0.15, 0.55, 0.22, 0.55), (0.29, 0.55, 0.26, 0.64, 0.30, 0.68), (0.14, 0.68), colour="#f8e8a0")
		b.dot(0.22, 0.695, 0.013, 0.010, "#f8e8a0")
		chalk((0.34, 0.62), (0.44, 0.62), (0.42, 0.605), (0.44, 0.62), (0.42, 0.635))
		chalk((0.48, 0.69), (0.51, 0.58), (0.59, 0.58), (0.62, 0.69), (0.48, 0.69), colour="#f8c8d0")
		for x in (0.53, 0.57):
			b.dot(x, 0.64, 0.005, 0.007, "#f4f8ec")
		for k, y in enumerate((0.54, 0.58, 0.62, 0.66, 0.74, 0.775)):
			chalk(*[(x, y + 0.004 * np.sin(x * 190 + k)) for x in np.linspace(0.68 if k < 4 else 0.14, 0.88 - 0.03 * (k % 3), 60)])
		b.dot(0.5, 0.35, 0.085, 0.068, "#d8b478")
		b.dot(0.5, 0.35, 0.072, 0.058, "#fffdf6")
		b.line([(0.465, 0.33), (0.5, 0.35), (0.535, 0.315)], "#5f6c98", 0.007)
		self.late(b)

	def paint_ceiling(self, b):
		b.fill("#c09cb0")
		for x in (0.05, 0.55):
			for y in (0.05, 0.55):
				b.box(x, y, 0.4, 0.4, "#a688b0")

	def paint_floor(self, b):
		random = np.random.default_rng(5)
		b.fill("#bc9c7c")
		n = 24
		for x in range(n):
			for y in range(n):
				for k in range(3):
					across, along = (k / 3 + 0.01, 0.315), (0.01, 0.98)
					(dx, w), (dy, h) = (across, along) if (x + y) % 2 else (along, across)
					b.box((x + dx) / n, (y + dy) / n, w / n, h / n, mix("#e4c8a0", "#d4b48c", random.random()))
		for half, colour in ((0.235, "#6c88c4"), (0.225, "#f4e0b0"), (0.220, "#5c7cc0"), (0.19, "#f4e0b0"), (0.187, "#8ca8dc")):
			b.box(0.5 - half, 0.5 - half, 2 * half, 2 * half, colour)
		for t in np.linspace(-0.205, 0.205, 15):
			for x, y in ((t, 0.205), (t, -0.205), (0.205, t), (-0.205, t)):
				b.star(0.5 + x, 0.5 + y, 0.009, "#e8dcbc", 4, 0.4)
		b.star(0.5, 0.5, 0.165, "#f4e8c8", 8, 0.5)
		b.star(0.5, 0.5, 0.115, "#e0a864", 8, 0.42, turn=np.pi / 8)
		b.star(0.5, 0.5, 0.07, "#5c7cc0", 4, 0.34)
		b.tint("#c4a0bc")
		def sunlight():	# far across the floor, from the west windows
			for bay in range(BAYS):
				for pane in range(3):
					for row in range(3):
						x, y = 0.03 + 0.19 * row, 0.045 + 0.2 * bay + 0.036 * pane + 0.055 * row
						b.poly([(x, y), (x + 0.18, y + 0.052), (x + 0.18, y + 0.084), (x, y + 0.032)], "#ffa83c", 0.80 - 0.16 * row)
		b.shine(sunlight)


class Library(Room):
	"""The library at night: books up to the ceiling, green reading lamps, and a moon that reads along."""

	def make(self, path):
		part, plain = self.atlas.part, self.atlas.plain
		grain = lambda c: lambda b: (b.fill(c), [b.line([(0, y), (1, y + 0.04)], dark(c, 0.3), 0.04, 0.7) for y in (0.2, 0.5, 0.8)])
		self.wood, oak = part(32, 32, grain("#a8684c")), part(32, 32, grain("#d09a68"))
		self.gold, shade, glass, paper = plain("#e8b860"), plain("#4fb488"), plain("#fff2c0"), plain("#f8ecd0")
		self.books = [plain(c) for c in ("#d0786c", "#7090c8", "#84b088", "#e0bc70")]
		spines = [part(128, 192, self.paint_spines(seed)) for seed in (1, 2)]
		drawers = part(96, 96, self.paint_drawers)
		self.shell([(0, 2, 1, 2, 0), (2, 0, 2, 0, 2), (0, 2, 0, 2, 0), (2, 0, 2, 0, 2)])
		self.posts(self.wood, 0.5)
		for side in range(4):
			turn = 90 * side
			self.box(self.at_wall(side, 0, 0.15, 6.6), (2 * HALF, 0.3, 0.5), self.wood, turn=turn)
			for k, along in enumerate((-12.2, -7.6, 7.6, 12.2) if side == 0 else (-12.2, -7.4, -2.5, 2.5, 7.4, 12.2)):
				if (k + side) % 3 == 2:	# a table to read at
					at = self.at_wall(side, along, 1.9)
					place = lambda x, y, z: at + self.turned([(x, y, z)], turn)[0]
					self.box(place(0, 0.72, 0), (2.6, 0.10, 1.2), oak, turn=turn)
					for x in (-1.0, 1.0):
						self.box(place(x, 0, 0), (0.24, 0.72, 0.9), self.wood, turn=turn)
					for x in (-0.75, 0.75):
						self.round(place(x, 0.82, -0.2), [(0.13, 0), (0.12, 0.04), (0.02, 0.06), (0.02, 0.42)], self.gold, 6)
						self.round(place(x, 1.16, -0.2), [(0.0, 0), (0.15, 0.0), (0.16, 0.05), (0.0, 0.06)], glass, 8, self.glow)
						self.round(place(x, 1.20, -0.2), [(0.27, 0), (0.22, 0.10), (0.06, 0.17), (0.0, 0.17)], shade, 8)
					self.pile(place(0.1, 0.82, 0.2), 3 + k % 3)
					self.box(place(-0.35, 0.82, 0.25), (0.36, 0.02, 0.28), paper, turn=turn + 12)
				else:	# a case of books that stands out from the wall, and drawers full of cards before it
					self.box(self.at_wall(side, along, 0.9), (3.0, 4.6, 1.0), self.wood, turn=turn, front=spines[(k + side) % 2])
					self.box(self.at_wall(side, along, 0.9, 4.6), (3.2, 0.18, 1.2), oak, turn=turn)
					if k % 2:
						self.box(self.at_wall(side, along - 0.6, 1.9), (1.2, 1.1, 0.7), oak, turn=turn, front=drawers)
						self.pile(self.at_wall(side, along - 0.6, 1.9, 1.1), 3)
					else:
						self.ladder(side, along + 0.7)
						self.pile(self.at_wall(side, along - 0.8, 2.0), 6)
			for along in (-9.8, 0.0, 9.8) if side else (-9.8, 9.8):
				x, _, z = self.at_wall(side, along, 3.0)
				self.lamp(x, z, 4.7, glass, self.gold)
		self.plate((0.35, 4.45, 0.03 - HALF), 0.42, plain("#f4f2ff"), mesh=self.glow)	# in the great window
		return self.save(path, self.paint_floor, self.cells(self.paint_case, self.paint_window, self.paint_gallery, self.paint_ceiling))

	def pile(self, at, count):
		for j in range(count):
			self.box(at + [0, 0.09 * j, 0], (0.46, 0.085, 0.33), self.books[(j + count) % 4], turn=self.random.uniform(-40, 40))

	def ladder(self, side, along):
		"""It leans on the case."""
		for step in range(9):
			self.box(self.at_wall(side, along, 1.95 - 0.06 * step, 0.35 + 0.45 * step), (0.62, 0.05, 0.09), self.gold, turn=90 * side)
			for x in (-0.32, 0.32):
				self.box(self.at_wall(side, along + x, 1.97 - 0.06 * step, 0.45 * step), (0.07, 0.47, 0.09), self.wood, turn=90 * side)

	@staticmethod
	def row_of_books(b, random, left, right, y, high):
		x = left
		while x < right - 0.03:
			w, h = random.uniform(0.020, 0.045) * min(1, right - left + 0.2), high * random.uniform(0.70, 0.98)
			colour = mix(("#d0685c", "#5f84c4", "#6fa678", "#e0b860", "#9a78b8", "#ecdcb8")[random.integers(6)], "#8a5a50", 0.25)
			if random.random() < 0.93:
				b.box(x, y - h, w, h, colour)
				b.box(x, y - h, w * 0.18, h, light(colour, 0.25))
				for at in (0.2, 0.78):
					b.box(x, y - h * at, w, high * 0.04, "#f0d088")
			x += w + 0.003

	def paint_spines(self, seed):
		def draw(b):
			random = np.random.default_rng(seed)
			b.fill("#a8684c")
			for row in range(6):
				y = 0.165 * (row + 1)
				b.box(0.05, y - 0.142, 0.90, 0.142, "#54343c")
				self.row_of_books(b, random, 0.06, 0.94, y, 0.132)
		return draw

	@staticmethod
	def paint_drawers(b):
		b.fill("#a8684c")
		for x in range(4):
			for y in range(4):
				b.box(0.04 + 0.235 * x, 0.04 + 0.235 * y, 0.215, 0.215, "#d8a470")
				b.box(0.085 + 0.235 * x, 0.08 + 0.235 * y, 0.125, 0.07, "#fff4d8")
				b.dot(0.147 + 0.235 * x, 0.20 + 0.235 * y, 0.018, 0.018, "#e8b860")

	def dim(self, b, moon=0.0):
		"""Night, with the lamps at the edges of the bay."""
		b.tint("#9a88b4")
		b.tint("#5c5490", lambda: b.fade("#ffffff", 0.42, 0.0))
		b.tint("#8f78a0", lambda: b.fade("#ffffff", 0.82, 1.0))
		for x in (0, 1):
			b.shine(lambda: (b.glow(x, 0.40, 0.50, 0.40, "#ffb050", 0.45 - 0.2 * moon), b.glow(x, 0.40, 0.22, 0.18, "#ffe0a0", 0.5)))

	def paint_wall(self, b):
		b.fill("#9ab0a0")
		for k in range(8):
			b.box(k / 8, 0, 0.06, 1, "#a4baa8")
		b.box(0, 0.80, 1, 0.20, "#a8684c")
		for k in range(4):
			b.box(0.02 + 0.25 * k, 0.84, 0.21, 0.13, "#bc7c5c")
		b.box(0, 0.79, 1, 0.018, "#d09a68")

	def paint_case(self, b):
		"""Two floors of books behind a brass rail."""
		random = np.random.default_rng(11)
		self.paint_wall(b)
		b.box(0.05, 0.10, 0.90, 0.90, "#a8684c")
		for y in np.linspace(0.215, 0.99, 8):
			b.box(0.08, y - 0.095, 0.84, 0.095, "#54343c")
			self.row_of_books(b, random, 0.085, 0.915, y, 0.088)
		b.box(0.48, 0.10, 0.04, 0.90, "#b87858")
		b.line([(0.0, 0.445), (1, 0.445)], "#e8b860", 0.014)
		self.dim(b)

	def paint_gallery(self, b):
		"""Portraits of librarians who have said \"hush\"."""
		random = np.random.default_rng(12)
		self.paint_wall(b)
		b.box(0.05, 0.50, 0.90, 0.50, "#a8684c")
		for y in (0.62, 0.745, 0.87, 0.99):
			b.box(0.08, y - 0.105, 0.84, 0.105, "#54343c")
			self.row_of_books(b, random, 0.085, 0.915, y, 0.096)
		b.box(0.03, 0.485, 0.94, 0.022, "#d09a68")
		for x, hair in ((0.27, "#d8d0d8"), (0.73, "#7a5060")):
			b.box(x - 0.125, 0.165, 0.25, 0.28, "#e8b860")
			b.box(x - 0.105, 0.182, 0.21, 0.246, "#4f6c80")
			b.c.save()
			b.c.rectangle(x - 0.105, 0.182, 0.21, 0.246)
			b.c.clip()
			b.dot(x, 0.43, 0.085, 0.075, "#6c4a68")
			b.c.restore()
			b.dot(x, 0.285, 0.056, 0.058, hair)
			b.dot(x, 0.225, 0.026, 0.022, hair)
			b.dot(x, 0.305, 0.042, 0.046, "#f4cca8")
			for m in (1, -1):
				b.dot(x + m * 0.017, 0.300, 0.012, 0.011, "#fff8e0")
				b.dot(x + m * 0.017, 0.300, 0.005, 0.007, "#4a3440")
			b.line([(x, 0.318), (x, 0.40)], "#f4cca8", 0.014)	# a finger on the lips
		self.dim(b)

	def paint_window(self, b):
		self.paint_wall(b)
		self.dim(b, 1.0)
		b.shine(lambda: b.glow(0.5, 0.45, 0.48, 0.46, "#5f7cff", 0.6))
		for grow, colour in ((0.028, "#d0a070"), (0.0, "#3450a8")):
			b.dot(0.5, 0.32, 0.27 + grow, 0.20 + grow * 0.8, colour)
			b.box(0.23 - grow, 0.32, 0.54 + 2 * grow, 0.46 + grow * 0.8, colour)
		b.c.save()
		b.c.rectangle(0.23, 0.12, 0.54, 0.66)
		b.c.clip()
		b.fade("#7c90e0", 0.40, 0.80, 0, 0.8)
		random = np.random.default_rng(3)
		for _ in range(40):
			x, y, r = random.uniform(0.25, 0.75), random.uniform(0.16, 0.62), random.uniform(0.002, 0.005)
			b.dot(x, y, r, r, "#e8ecff")
		b.glow(0.55, 0.39, 0.16, 0.16, "#dfe6ff", 0.6)
		for x, y, r in ((0.28, 0.80, 0.10), (0.46, 0.83, 0.09), (0.68, 0.79, 0.12)):
			b.dot(x, y, r, r * 0.7, "#3a4688")
		b.c.restore()
		for x in (0.41, 0.59):
			b.box(x - 0.006, 0.14, 0.012, 0.64, "#a8785c")
		for y in (0.32, 0.47, 0.62):
			b.box(0.23, y, 0.54, 0.009, "#a8785c")

	def paint_ceiling(self, b):
		b.fill("#3a3058")
		for x in np.linspace(0, 1, 5):
			b.box(x - 0.02, 0, 0.04, 1, "#5a4060")

	def paint_floor(self, b):
		random = np.random.default_rng(15)
		b.fill("#9c7460")
		for row in range(64):	# boards
			for k in range(-1, 7):
				b.box((k + row * 0.41 % 1) / 6 + 0.0005, row / 64 + 0.0005, 0.166, 0.0146, mix("#c89878", "#b08468", random.random()))
		for r, colour in ((0.245, "#e8c078"), (0.238, "#2f7860"), (0.215, "#e8c078"), (0.211, "#3f9474"), (0.150, "#e8c078"), (0.146, "#2f7860")):
			b.dot(0.5, 0.5, r, r, colour)
		for k in range(24):	# open books all round
			q = np.pi * k / 12
			x, y = 0.5 + 0.181 * np.sin(q), 0.5 + 0.181 * np.cos(q)
			for m in (1, -1):
				side = np.array([np.cos(q), -np.sin(q)]) * m * 0.014
				out = np.array([np.sin(q), np.cos(q)]) * 0.009
				b.poly([(x - out[0], y - out[1]), (x + side[0] - out[0] * 0.7, y + side[1] - out[1] * 0.7), (x + side[0] + out[0] * 1.3, y + side[1] + out[1] * 1.3), (x + out[0], y + out[1])], "#f4e4bc")
		b.star(0.5, 0.5, 0.125, "#e8c078", 8, 0.5)
		b.star(0.5, 0.5, 0.085, "#f8ecd0", 8, 0.42, turn=np.pi / 8)
		b.dot(0.5, 0.5, 0.030, 0.030, "#2f7860")
		for _ in range(60):	# cards that have lost their drawer
			q, r, a = random.random() * 6.28, random.uniform(0.27, 0.44), random.random() * 3.14
			x, y, u, v = 0.5 + r * np.sin(q), 0.5 + r * np.cos(q), np.cos(a), np.sin(a)
			b.poly([(x, y), (x + 0.013 * u, y + 0.013 * v), (x + 0.013 * u - 0.008 * v, y + 0.013 * v + 0.008 * u), (x - 0.008 * v, y + 0.008 * u)], "#f8ecd0")
		b.tint("#c8b0cc")
		b.tint("#6c64a4", lambda: b.stencil(edge_of(0.17, 0.44)))
		for x, y in ((0.17, 0.1), (0.5, 0.1), (0.83, 0.1)):	# below the lamps
			for u, v in ((x, y), (1 - x, 1 - y), (y, x), (1 - y, 1 - x)):
				b.shine(lambda: b.glow(u, v, 0.15, 0.15, "#ffb050", 0.6))
		b.shine(lambda: b.glow(0.5, 0.5, 0.34, 0.34, "#ffc880", 0.42))
