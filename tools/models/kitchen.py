"""The academy's kitchen: it closes at ten, but nobody has told the ranges."""
import numpy as np
from paint import Atlas, dark, light, mix
from rooms import HALF, HEIGHT, Room, edge_of


class Kitchen(Room):
	"""Midnight between the ranges: copper, firelight, plates up to the window, and the moon in it."""

	def make(self, path):
		self.atlas = Atlas(512, "#c8c0b0")
		part, plain = self.atlas.part, self.atlas.plain
		grain = lambda c: lambda b: (b.fill(c), [b.line([(0, y), (1, y + 0.04)], dark(c, 0.3), 0.04, 0.7) for y in (0.2, 0.5, 0.8)])
		self.wood, self.oak = part(32, 32, grain("#8a5a50")), part(32, 32, grain("#e0b07c"))
		self.copper, self.hood, self.pan = part(48, 32, self.paint_copper), part(64, 64, self.paint_hood), part(64, 64, self.paint_pan)
		self.iron, self.steel, self.brass, self.trim = plain("#4c4660"), plain("#8f88a4"), plain("#e8b860"), plain("#c09464")
		self.white, self.red = plain("#f8f0e4"), plain("#d0605c")
		self.plates = part(32, 64, lambda b: (b.fill("#fbf4ea"), [b.box(0, y, 1, 0.03, "#8fa0c8") for y in np.linspace(0.02, 0.98, 14)]))
		self.ovens, self.fire = part(192, 48, self.paint_ovens), part(48, 32, self.paint_fire)
		self.doors, self.basins = part(128, 40, self.paint_doors), part(128, 48, self.paint_basins)
		self.onion, self.garlic, self.herb, self.bread = plain("#e8a854"), plain("#f4e4dc"), plain("#7cb070"), plain("#d89858")
		self.shell([(2, 0, 1, 0, 2), (1, 2, 0, 2, 1), (2, 0, 1, 0, 2), (1, 2, 0, 2, 1)])
		self.posts(self.wood, 0.5)
		glass = plain("#fff0b8")
		for side in range(4):
			self.box(self.at_wall(side, 0, 0.15, 6.6), (2 * HALF, 0.3, 0.5), self.wood, turn=90 * side)
			for along, kind in ((-11.4, self.table), (-6, self.range), (0, self.sink), (6, self.range), (11.4, self.table)) if side % 2 == 0 else ((-6, self.table), (0, self.range), (6, self.table)):
				kind(side, along)
			for along in (-9, 9) if side % 2 else (-9, -3, 3, 9):
				x, _, z = self.at_wall(side, along, 2.4)
				self.lamp(x, z, 4.6, glass, self.copper)
		self.plate((0.45, 4.65, 0.03 - HALF), 0.46, plain("#f4f2ff"), mesh=self.glow)	# there is one moon, so only one of the windows shows it
		return self.save(path, self.paint_floor, self.cells(self.paint_niche, self.paint_window, self.paint_dresser, self.paint_ceiling))

	# ---- furniture --------------------------------------------------------------------------------------------

	def range(self, side, along):
		"""With a fire behind each of its doors, and a hood up to the ceiling."""
		at, turn = lambda dx, out, y=0.0: self.at_wall(side, along + dx, out, y), 90 * side
		self.box(at(0, 1.0), (4.0, 0.94, 1.4), self.iron, turn=turn, front=self.ovens)
		self.box(at(0, 1.0, 0.94), (4.2, 0.10, 1.55), self.steel, turn=turn)
		self.box(at(0, 1.86, 0.80), (4.0, 0.05, 0.05), self.brass, turn=turn)
		for x in (-1.3, 0, 1.3):
			self.box(at(x, 1.70, 0.26), (0.72, 0.34, 0.05), self.fire, turn=turn, mesh=self.glow)
		for x, size, area in ((-1.3, 1.0, self.copper), (0.1, 1.3, self.red if side % 2 else self.steel), (1.4, 0.85, self.white)):
			self.pot(at(x, 1.0, 1.04), size, area, turn)
		low, high, bottom, top = (2.2, 2.0), (0.9, 0.9), 3.3, HEIGHT
		ring = lambda size, y: [at(-size[0], 0, y), at(-size[0], size[1], y), at(size[0], size[1], y), at(size[0], 0, y)]
		a, b = ring(low, bottom + 0.3), ring(high, top)
		self.quads([[a[k], a[k + 1], b[k + 1], b[k]] for k in range(3)], self.hood)
		self.quads([ring(low, bottom)], self.wood)	# its underside
		self.box(at(0, low[1] / 2, bottom), (2 * low[0] + 0.1, 0.3, low[1] + 0.1), self.trim, turn=turn)

	def pot(self, at, size, area, turn):
		self.round(at, np.array([(0.36, 0), (0.40, 0.50), (0.44, 0.54), (0.07, 0.64), (0.07, 0.74)]) * size, area, 8)
		self.box(at + [0, 0.38 * size, 0], np.array((1.02, 0.06, 0.12)) * size, self.brass, turn=turn)

	def sink(self, side, along):
		"""Four hundred plates, and one more."""
		at, turn = lambda dx, out, y=0.0: self.at_wall(side, along + dx, out, y), 90 * side
		self.box(at(0, 0.9), (3.4, 0.84, 1.2), self.wood, turn=turn, front=self.doors)
		self.box(at(0, 0.9, 0.84), (3.6, 0.18, 1.35), self.white, top=self.basins, turn=turn)
		for x in (-0.62, 0.62):
			self.box(at(x, 0.45, 1.02), (0.08, 0.55, 0.08), self.brass, turn=turn)
			self.box(at(x, 0.62, 1.52), (0.08, 0.08, 0.42), self.brass, turn=turn)
			self.box(at(x, 0.80, 1.42), (0.08, 0.12, 0.08), self.brass, turn=turn)
		for x, out, y, high in ((-1.5, 0.9, 1.02, 0.9), (1.5, 1.0, 1.02, 0.6), (-2.25, 1.0, 0, 1.5), (2.3, 0.9, 0, 1.9), (2.35, 1.6, 0, 0.8)):
			self.round(at(x, out, y), [(0.20, 0), (0.29, 0.03), (0.29, high), (0.0, high)], self.plates, 10)

	def table(self, side, along):
		"""To work at, below a rail of pans, onions and herbs."""
		at, turn = lambda dx, out, y=0.0: self.at_wall(side, along + dx, out, y), 90 * side
		self.box(at(0, 1.7, 0.82), (3.6, 0.16, 1.3), self.oak, turn=turn)
		self.box(at(0, 1.7, 0.22), (3.3, 0.07, 1.1), self.wood, turn=turn)
		for x in (-1.6, 1.6):
			for out in (1.2, 2.2):
				self.box(at(x, out), (0.18, 0.82, 0.18), self.wood, turn=turn)
		self.pot(at(-0.5, 1.7, 0.29), 0.7, self.copper, turn)
		self.round(at(-1.1, 1.6, 0.98), [(0.16, 0), (0.42, 0.32), (0.0, 0.26)], self.white, 9)
		self.box(at(0.1, 1.8, 0.98), (0.95, 0.05, 0.6), self.wood, turn=turn + 8)
		for x, out in ((-0.1, 1.75), (0.3, 1.9)):
			self.round(at(x, out, 1.03), [(0.18, 0), (0.15, 0.14), (0.0, 0.20)], self.bread, 7)
		for x, out in ((1.0, 1.5), (1.25, 1.8)):
			self.bulb(at(x, out, 0.98), 1.2, self.red)
		rail = 3.9
		self.box(at(0, 1.2, rail), (4.2, 0.07, 0.07), self.brass, turn=turn)
		for x in (-2.0, 2.0):
			self.box(at(x, 1.2, rail), (0.04, HEIGHT - rail, 0.04), self.iron, turn=turn)
		for x, size in ((-1.7, 0.46), (-0.65, 0.38), (1.05, 0.42)):
			self.box(at(x, 1.18, rail - 0.55), (0.08, 0.55, 0.03), self.iron, turn=turn)
			self.plate(at(x, 1.2, rail - 0.5 - size), size, self.pan, turn, sides=12)
		for k in range(4):
			self.bulb(at(0.2 + 0.05 * (k % 2), 1.2, rail - 0.4 - 0.25 * k), 1.25, self.garlic if (side + int(along > 0)) % 2 else self.onion)
		self.round(at(1.8, 1.2, rail - 0.95), [(0.0, 0), (0.22, 0.10), (0.04, 0.70), (0.10, 0.95)], self.herb, 6)

	def bulb(self, at, size, area):
		self.round(at, np.array([(0.0, 0), (0.14, 0.09), (0.0, 0.26)]) * size, area, 5)

	# ---- pictures of the furniture ----------------------------------------------------------------------------

	@staticmethod
	def paint_copper(b):
		b.fill("#d8845c")
		b.fade("#8a4854", 0.5, 1.0, 0, 0.6)
		for x, w, colour in ((0.12, 0.10, "#f8c090"), (0.60, 0.06, "#f0ac7c")):
			b.box(x, 0, w, 1, colour, 0.7)

	@staticmethod
	def paint_hood(b):
		"""Duller than whoever stands before it, and lost in the dark above."""
		b.fill("#a8706c")
		b.box(0.14, 0, 0.07, 1, "#c08c80", 0.7)
		b.fade("#4c3c60", 0.75, 0.0, 0, 0.8)
		b.fade("#e09870", 0.80, 1.0, 0, 0.5)

	@staticmethod
	def paint_pan(b):
		b.fill("#b0604c")
		for r, colour in ((0.47, "#f0b080"), (0.42, "#c87050"), (0.36, "#dc8c60")):
			b.dot(0.5, 0.5, r, r, colour)
		b.line([(0.30, 0.46), (0.32, 0.34, 0.40, 0.28, 0.50, 0.27)], "#ffe0b8", 0.05)

	@staticmethod
	def paint_ovens(b):
		b.fill("#4c4660")
		for x in (0.175, 0.5, 0.825):
			b.box(x - 0.135, 0.12, 0.27, 0.78, "#686080")
			b.box(x - 0.115, 0.20, 0.23, 0.62, "#3a3450")

	@staticmethod
	def paint_fire(b):
		b.fill("#e8642c")
		for x, y, r in ((0.15, 0.35, 0.16), (0.42, 0.15, 0.20), (0.70, 0.30, 0.18), (0.92, 0.45, 0.12)):
			b.poly([(x - r, 1), (x - r, 0.6), (x, y), (x + r, 0.6), (x + r, 1)], "#ffb048")
			b.poly([(x - r * 0.5, 1), (x - r * 0.5, 0.8), (x, y + 0.3), (x + r * 0.5, 0.8), (x + r * 0.5, 1)], "#fff0a8")
		for x in (0.25, 0.5, 0.75):
			b.box(x - 0.02, 0, 0.04, 1, "#4c4660")

	@staticmethod
	def paint_doors(b):
		b.fill("#4f8490")
		for k in range(4):
			b.box(0.02 + 0.245 * k, 0.08, 0.225, 0.80, "#6ca4ac")
			b.dot(0.20 + 0.245 * k if k % 2 == 0 else 0.065 + 0.245 * k, 0.45, 0.012, 0.04, "#e8b860")

	@staticmethod
	def paint_basins(b):
		b.fill("#f8f0e4")
		for x in (0.17, 0.52):
			b.box(x, 0.25, 0.31, 0.60, "#a8b4d0")
			b.box(x + 0.015, 0.32, 0.28, 0.50, "#8cc4dc")
			for k in range(5):
				b.dot(x + 0.05 + 0.05 * k, 0.45 + 0.2 * (k % 2), 0.024, 0.06, "#ffffff")

	# ---- walls, ceiling and floor -----------------------------------------------------------------------------

	def paint_wall(self, b):
		random = np.random.default_rng(21)
		b.fill("#ecd4b0")
		b.box(0, 0.54, 1, 0.46, "#b4c8c4")
		for row in range(6):
			for k in range(12):
				b.box(k / 12 + 0.003, 0.585 + row * 0.068, 0.077, 0.063, mix("#f0f0e4", "#d4e4dc", random.random()))
		b.box(0, 0.535, 1, 0.045, "#4f8f98")
		for k in range(12):
			b.star((k + 0.5) / 12, 0.5575, 0.020, "#f4e0b0", 4, 0.4, 0.8)

	def dim(self, b, moon=0.0):
		"""Night, with lamps at the edges of the bay and the fires below."""
		b.tint("#a088ac")
		b.tint("#5c4c88", lambda: b.fade("#ffffff", 0.40, 0.0))
		b.tint("#a07c98", lambda: b.fade("#ffffff", 0.80, 1.0))
		for x in (0, 1):
			b.shine(lambda: (b.glow(x, 0.39, 0.50, 0.40, "#ff9c48", 0.45 - 0.2 * moon), b.glow(x, 0.39, 0.22, 0.18, "#ffd890", 0.5)))

	def paint_niche(self, b):
		"""Bricks behind a range, lit from below."""
		random = np.random.default_rng(22)
		self.paint_wall(b)
		b.c.save()
		b.c.rectangle(0.10, 0, 0.80, 1)
		b.c.clip()
		b.fill("#a87060")
		for row in range(26):
			for k in range(-1, 8):
				b.box((k + 0.5 * (row % 2)) / 7 + 0.004, row / 26 + 0.003, 0.134, 0.032, mix("#d09880", "#b87c6c", random.random()))
		b.c.restore()
		self.dim(b)
		b.shine(lambda: (b.glow(0.5, 0.88, 0.46, 0.36, "#ff7a2c", 0.85), b.glow(0.5, 0.90, 0.28, 0.18, "#ffc870", 0.7)))
		for x in (0.29, 0.52, 0.73):	# steam
			for k in range(9):
				b.glow(x + 0.035 * np.sin(0.9 * k + 9 * x), 0.79 - 0.03 * k, 0.035 + 0.006 * k, 0.035, "#fff0e4", 0.26 - 0.026 * k)

	def paint_window(self, b):
		self.paint_wall(b)
		self.dim(b, 1.0)
		b.shine(lambda: b.glow(0.5, 0.42, 0.48, 0.44, "#5f7cff", 0.6))
		for grow, colour in ((0.03, "#f0e0c8"), (0.0, "#3450a8")):
			b.box(0.20 - grow, 0.17 - grow * 0.8, 0.60 + 2 * grow, 0.56 + grow * 1.6, colour)
		b.c.save()
		b.c.rectangle(0.20, 0.17, 0.60, 0.56)
		b.c.clip()
		b.fade("#7c90e0", 0.38, 0.74, 0, 0.8)
		random = np.random.default_rng(3)
		for _ in range(36):
			x, y, r = random.uniform(0.22, 0.78), random.uniform(0.19, 0.58), random.uniform(0.002, 0.005)
			b.dot(x, y, r, r, "#e8ecff")
		b.glow(0.575, 0.38, 0.17, 0.16, "#dfe6ff", 0.6)
		for x, y, r in ((0.26, 0.76, 0.11), (0.46, 0.79, 0.10), (0.70, 0.75, 0.13)):
			b.dot(x, y, r, r * 0.7, "#3a4688")
		b.c.restore()
		for x in (0.40, 0.60):
			b.box(x - 0.007, 0.17, 0.014, 0.56, "#e0cbb4")
		for y in (0.355, 0.54):
			b.box(0.20, y, 0.60, 0.011, "#e0cbb4")
		for x, r in ((0.27, 0.030), (0.36, 0.024), (0.68, 0.032)):	# basil on the sill
			b.box(x - 0.022, 0.695, 0.044, 0.036, "#c07058")
			b.dot(x, 0.675, r, r, "#5c9468")

	def paint_dresser(self, b):
		"""Plates, pots and jars up to the ceiling."""
		self.paint_wall(b)
		b.box(0.07, 0.22, 0.86, 0.78, "#4f8490")
		b.box(0.04, 0.20, 0.92, 0.028, "#6ca4ac")
		for row, y in enumerate((0.375, 0.53, 0.685, 0.84, 0.99)):
			b.box(0.10, y - 0.135, 0.80, 0.135, "#35546c")
			for k in range(6):
				x = 0.17 + 0.132 * k
				if row in (0, 2):
					for r, colour in ((0.060, "#c4ccd4"), (0.044, "#7c98b8"), (0.036, "#c4ccd4")):
						b.dot(x, y - 0.8 * 0.060, r, r * 0.8, colour)
				elif (k + row) % 3:
					colour = mix(("#d8845c", "#e8c878", "#d0706c", "#a8c4a0")[(k * 3 + row) % 4], "#4f7084", 0.35)
					b.box(x - 0.042, y - 0.075, 0.084, 0.075, colour)
					b.box(x - 0.050, y - 0.085, 0.100, 0.014, light(colour, 0.25))
					b.dot(x, y - 0.092, 0.010, 0.010, "#c8b088")
				else:
					b.dot(x, y - 0.036, 0.050, 0.045, "#b4b8b0")
					b.box(x - 0.028, y - 0.098, 0.056, 0.024, "#94706c")
			b.box(0.08, y, 0.84, 0.014, "#6ca4ac")
		self.dim(b)

	def paint_ceiling(self, b):
		b.fill("#40304c")
		for x in np.linspace(0, 1, 5):
			b.box(x - 0.02, 0, 0.04, 1, "#604454")

	def paint_floor(self, b):
		random = np.random.default_rng(23)
		b.fill("#a89c9c")
		n = 30
		def tiles(pale, deep):
			for x in range(n):
				for y in range(n):
					a, c = pale if (x + y) % 2 else deep
					b.box((x + 0.025) / n, (y + 0.025) / n, 0.95 / n, 0.95 / n, mix(a, c, random.random()))
		tiles(("#f4ecdc", "#ece0d0"), ("#a8c4c4", "#98b8bc"))
		# In the middle lies the plate of the house: the same tiles, glazed in its colours
		for r, (pale, deep) in ((0.245, (("#8cb8c0", "#80b0b8"), ("#78a8b4", "#70a0ac"))), (0.222, (("#fffaf0", "#f8f0e4"), ("#ece4d8", "#e4dcd0")))):
			b.c.save()
			b.c.arc(0.5, 0.5, r, 0, 2 * np.pi)
			b.c.clip()
			b.fill("#c4b8b4")
			tiles(pale, deep)
			b.c.restore()
		for k in range(16):
			q = np.pi * k / 8
			b.star(0.5 + 0.190 * np.sin(q), 0.5 + 0.190 * np.cos(q), 0.019 if k % 2 else 0.012, "#e0a888" if k % 2 else "#8cb8c0", 4, 0.4, turn=q)
		for radius, colour in ((0.158, "#8cb8c0"), (0.152, "#fbf4e8")):
			b.dot(0.5, 0.5, radius, radius, colour)
		b.star(0.5, 0.5, 0.140, "#f0d4a8", 8, 0.52)
		b.star(0.5, 0.5, 0.095, "#fffaf0", 8, 0.50, turn=np.pi / 8)
		b.star(0.5, 0.5, 0.050, "#a8c8cc", 4, 0.36)
		for k in range(-7, 8):	# the joints run on through the picture
			at, half = 0.5 + k / n, np.sqrt(0.24 ** 2 - (k / n) ** 2)
			b.line([(at, 0.5 - half), (at, 0.5 + half)], "#b8a8a8", 0.0018, 0.8)
			b.line([(0.5 - half, at), (0.5 + half, at)], "#b8a8a8", 0.0018, 0.8)
		b.tint("#ccc4d8")
		b.tint("#70609c", lambda: b.stencil(edge_of(0.19, 0.46)))
		for u, v in ((0.3, 0.10), (0.7, 0.10), (0.3, 0.90), (0.7, 0.90), (0.10, 0.5), (0.90, 0.5)):	# before the fires
			b.shine(lambda: b.glow(u, v, 0.17, 0.17, "#ff8c3c", 0.8))
		b.shine(lambda: b.glow(0.5, 0.5, 0.34, 0.34, "#ffdcb8", 0.25))
