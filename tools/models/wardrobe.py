"""Clothes: cut from the body's surface, painted in the figure's picture, hung on the body's and the skirt's bones."""
from dataclasses import dataclass, replace
import numpy as np
from curves import bend, smooth, table, through, unit
from kinds import methods, pick
from mesh import closed_ends, frames, in_area, slab, tube
from paint import dark, light, mix, rgb
from skeleton import SIDES, SKIRT_CHAINS
from hair import on_head


@dataclass
class Outfit:
	main: str = "#27345f"		# jacket
	second: str = "#f4f0ea"		# cuffs, lining, collar
	trim: str = "#e0b050"		# piping, buttons, buckles
	accent: str = "#d23c46"		# ribbon or tie
	shirt: str = "#fbfaf6"
	skirt: str = "#27345f"
	leg: str = "#2b2634"		# socks or tights
	shoe: str = "#4a2e2a"
	odd: str = ""				# colour of the left shoe, when it differs
	top: str = "blazer"			# how the trunk is painted
	hem: float = 0.885			# lower edge of the jacket
	sleeves: str = "long"		# long, puff, short, wide, rolled
	collar: str = "fold"		# fold, sailor, stand, hood, fur, none
	neck: str = "ribbon"		# ribbon, tie, scarf, kerchief, brooch, bowtie, none
	bottom: str = "pleats"		# pleats, flare, shorts, trousers
	skirt_end: float = 0.565
	legs: str = "knee"			# bare, socks, knee, thigh, tights
	boots: float = 0.0			# height of the boots, 0 for shoes
	tails: float = 0.0			# lower edge of a long coat, 0 for none
	gloves: str = ""
	extras: tuple = ()			# capelet, cape, pauldron, belt, apron, beret, witch, toque, cap, ears, ribbons, glasses, pouch, headset, horns, halo, flower, headband, postcap, satchel, watch, shako, epaulettes, straw, bib, muffs, watches, furs, tiara


TOPS = ("blazer", "sailor", "hoodie", "coat", "vest", "armour", "kimono", "chef", "parade", "shirt", "frost", "smock", "festival")


class Wardrobe:
	def __init__(self, cloth, hair_mesh, body, outfit, skin, atlas):
		self.m, self.on_head, self.body, self.o, self.skin, self.atlas = cloth, hair_mesh, body, outfit, skin, atlas
		self.s = body.s
		self.head = self.s.one("Bip001 Head")
		o = outfit
		self.plain = {name: atlas.plain(getattr(o, name)) for name in ("main", "second", "trim", "accent", "shirt", "skirt", "shoe")}
		self.plain["dark"] = atlas.plain(dark(o.main, 0.45))
		self.trunk()
		self.arms()
		self.legs()
		pick("collar", o.collar, methods(self, "collar_"))()
		pick("neck", o.neck, methods(self, "neck_"))()
		if o.bottom in ("pleats", "flare"):
			self.skirt()
		if o.tails:
			self.coat_tails()
		for extra in o.extras:
			pick("extra", extra, methods(self, "extra_"))()

	# ---- helpers ----------------------------------------------------------------------------------------------

	def plate(self, rows, out, thickness, area, weights=None, mesh=None):
		"""A piece of firm cloth or metal with two sides and edges."""
		ring, uvs = slab(rows, out, thickness)
		w = self.body.trunk_weights(ring) if weights is None else weights(ring) if callable(weights) else weights
		(mesh or self.m).grid(ring, w, uvs=in_area(area, uvs))

	def on_trunk(self, places, lift, thickness, area, cols=5, rows=8):
		"""A strip laid on the trunk. places: (height, left edge, right edge) as angles in degrees."""
		h, a, b = np.array(places, float).T
		t, k = np.linspace(0, 1, rows), np.linspace(0, 1, len(h))
		y, a, b = through(k, h, t), through(k, a, t), through(k, b, t)
		angle = np.radians(a[:, None] + (b - a)[:, None] * np.linspace(0, 1, cols))
		points = self.body.trunk(angle, np.repeat(y[:, None], cols, 1), lift)
		middle = np.radians((a + b).mean() / 2)
		self.plate(points, np.array([np.sin(middle), 0, np.cos(middle)]), thickness, area)

	def skirt_weights(self, points, top, end):
		s = self.s
		angle = np.arctan2(points[..., 0], points[..., 2])
		k = (angle / (2 * np.pi) * SKIRT_CHAINS - 0.5) % SKIRT_CHAINS
		# Each point hangs on its three nearest chains, so that the hem swings in curves and not in straight pieces.
		nearest = np.floor(k + 0.5).astype(int)
		off = k + 0.5 - nearest
		shares = (0.5 * (1 - off) ** 2, 0.5 + off - off ** 2, 0.5 * off ** 2)
		t = (top - points[..., 1]) / max(top - end, 0.05)
		a, b = smooth(0.0, 0.30, t), smooth(0.30, 0.75, t)
		out = np.zeros(points.shape[:-1] + (len(s.names),))
		out += (1 - a)[..., None] * s.one("Bip001 Pelvis")
		for j in range(SKIRT_CHAINS):
			near = sum(np.where((nearest + step) % SKIRT_CHAINS == j, share, 0) for step, share in zip((-1, 0, 1), shares))
			out += (near * a * (1 - b))[..., None] * s.one(f"Bone_Skirt{j}") + (near * a * b)[..., None] * s.one(f"Bone_Skirt{j}1")
		return out

	# ---- trunk ------------------------------------------------------------------------------------------------

	def trunk(self):
		o = self.o
		area = self.atlas.part(400, 300, pick("top", o.top, {top: getattr(self, "paint_" + top) for top in TOPS}))
		hem = o.hem
		y = np.concatenate([[1.243, 1.234, 1.222], np.linspace(1.205, 0.95, 15), np.linspace(0.93, hem, 4) if hem < 0.92 else []])
		angle = np.linspace(-np.pi, np.pi, 28, endpoint=False)
		loose = {"hoodie": 0.016, "armour": 0.010}.get(o.top, 0.0065)
		flare = 0.032 if o.bottom in ("pleats", "flare") else 0.015	# the hem lies over the skirt
		lift = loose * smooth(1.24, 1.19, y) + 0.001 + flare * smooth(0.97, hem, y) * (hem < 0.92)
		points = self.body.trunk(angle[None], y[:, None], lift[:, None])
		weights = self.body.trunk_weights(points)
		v = (1.245 - y) / (1.245 - 0.80)
		u = np.linspace(0, 1, 29)
		uvs = np.stack(np.meshgrid(u, v), axis=-1)
		self.m.grid(points, weights, uvs=in_area(area, uvs))
		# Under the hem: shorts, which a kick may show.
		y = np.linspace(0.95, 0.735, 8)
		lift = through([0.735, 0.775, 0.815, 0.95], [-0.022, -0.012, 0.006, 0.010], y)[:, None]	# goes in between the legs, or it would look like pants over the trousers
		points = self.body.trunk(angle[None, ::2], y[:, None], lift if o.bottom in ("shorts", "trousers") else 0.002)
		under = self.plain["skirt"] if o.bottom in ("shorts", "trousers") else self.atlas.plain(dark(o.skirt, 0.4))
		if o.top == "chef":
			under = self.atlas.part(128, 40, lambda b: (b.fill(o.skirt), self.check(b, 14, 4)))
		self.m.grid(closed_ends(points, False, True), self.s.along(["Bip001 Pelvis", "Bip001 Spine"], [0.83, 0.95], np.concatenate([y, y[-1:]]), 0.5), under)

	@staticmethod
	def v_of(height):
		return (1.245 - height) / (1.245 - 0.80)

	def shading(self, b, colour):
		"""Soft folds and the shadow under the arms, the same for every top."""
		b.fade(dark(colour, 0.35), 0.55, 0.66, 0, 0.25)
		for x in (0.25, 0.75):
			b.glow(x, 0.30, 0.045, 0.30, dark(colour, 0.4), 0.45)
		for x, lean in ((0.36, 0.05), (0.64, -0.05), (0.15, 0.03), (0.85, -0.03)):
			b.line([(x, 0.60), (x + lean * 0.3, 0.55, x + lean * 0.6, 0.50, x + lean, 0.46)], dark(colour, 0.35), 0.008, 0.55)
			b.line([(x + 0.02, 0.66), (x + 0.02 + lean * 0.3, 0.62, x + lean * 0.6, 0.58, x + lean, 0.56)], dark(colour, 0.35), 0.006, 0.45)

	def paint_blazer(self, b):
		o = self.o
		b.fill(o.main)
		self.shading(b, o.main)
		b.poly([(0.43, -0.02), (0.57, -0.02), (0.512, 0.40), (0.488, 0.40)], o.shirt)
		b.poly([(0.43, -0.02), (0.57, -0.02), (0.56, 0.06), (0.44, 0.06)], dark(o.shirt, 0.25), 0.6)
		for m in (1, -1):
			lapel = [(0.5 + m * 0.062, -0.02), (0.5 + m * 0.125, -0.02), (0.5 + m * 0.120, 0.13), (0.5 + m * 0.095, 0.15), (0.5 + m * 0.112, 0.19), (0.5 + m * 0.012, 0.42), (0.5 + m * 0.010, 0.40)]
			b.poly(lapel, light(o.main, 0.10))
			b.line(lapel[1:6], o.trim, 0.007)
			b.line([(0.5 + m * 0.012, 0.42), (0.5 + m * 0.015, 0.78), (0.5 + m * 0.05, 1.0)], o.trim if m < 0 else dark(o.main, 0.5), 0.007)
			b.line([(0.5 + m * 0.115, 0.66), (0.5 + m * 0.185, 0.64)], o.trim, 0.012)
			for y in (0.47, 0.58, 0.69):
				b.dot(0.5 + m * 0.040, y, 0.0095, 0.0125, dark(o.trim, 0.4))
				b.dot(0.5 + m * 0.040, y - 0.002, 0.0080, 0.0105, o.trim)
		b.star(0.60, 0.27, 0.017, o.trim, 4, 0.4, 1.3)
		b.box(0, 0.955, 1, 0.02, o.trim)
		# The seam of the back runs where the picture's two edges meet.
		for x in (0.0, 1.0):
			b.line([(x, 0.10), (x, 0.95)], dark(o.main, 0.4), 0.006)
			b.box(x - 0.085, 0.63, 0.17, 0.045, light(o.main, 0.10) if sum(rgb(o.main)) < 1.5 else dark(o.main, 0.12))
			b.box(x - 0.085, 0.63, 0.17, 0.006, o.trim)
			b.box(x - 0.085, 0.669, 0.17, 0.006, o.trim)
		for x in (0.07, 0.93):
			b.dot(x, 0.652, 0.008, 0.011, o.trim)

	def paint_sailor(self, b):
		o = self.o
		b.fill(o.main)
		self.shading(b, o.main)
		b.poly([(0.44, -0.02), (0.56, -0.02), (0.505, 0.24), (0.495, 0.24)], o.second)
		b.line([(0.455, 0.07), (0.545, 0.07)], o.trim, 0.008)
		b.line([(0.5, 0.25), (0.5, 1.0)], dark(o.main, 0.35), 0.005, 0.7)
		b.box(0, 0.84, 1, 0.05, o.second)
		b.box(0, 0.862, 1, 0.008, o.trim)
		b.box(0, 0.90, 1, 0.10, mix(o.main, o.second, 0.2))

	def paint_hoodie(self, b):
		o = self.o
		b.fill(o.main)
		self.shading(b, o.main)
		b.poly([(0.42, -0.02), (0.58, -0.02), (0.52, 0.30), (0.48, 0.30)], o.shirt)
		b.box(0.18, 0.40, 0.64, 0.13, o.second)
		b.box(0.18, 0.39, 0.64, 0.012, o.trim)
		b.box(0.18, 0.53, 0.64, 0.012, o.trim)
		b.line([(0.5, 0.28), (0.5, 1)], o.trim, 0.010)
		for m in (1, -1):
			b.line([(0.5 + m * 0.035, 0.10), (0.5 + m * 0.045, 0.32)], o.second, 0.009)
			b.dot(0.5 + m * 0.045, 0.335, 0.010, 0.018, o.trim)
			b.poly([(0.5 + m * 0.05, 0.62), (0.5 + m * 0.13, 0.60), (0.5 + m * 0.20, 0.82), (0.5 + m * 0.05, 0.84)], dark(o.main, 0.16))
			b.line([(0.5 + m * 0.13, 0.60), (0.5 + m * 0.20, 0.82)], o.trim, 0.008)
		b.star(0.385, 0.465, 0.024, o.trim, 5, 0.5, 1.3)
		b.box(0, 0.93, 1, 0.07, o.second)

	def paint_coat(self, b):
		o = self.o
		b.fill(o.main)
		self.shading(b, o.main)
		b.poly([(0.43, -0.02), (0.57, -0.02), (0.535, 0.55), (0.54, 1.02), (0.46, 1.02), (0.465, 0.55)], o.shirt)
		b.poly([(0.445, 0.20), (0.555, 0.20), (0.54, 1.02), (0.46, 1.02)], o.second)
		for y in (0.28, 0.38, 0.48, 0.58):
			b.dot(0.5, y, 0.007, 0.009, o.trim)
		for m in (1, -1):
			lapel = [(0.5 + m * 0.065, -0.02), (0.5 + m * 0.15, -0.02), (0.5 + m * 0.155, 0.15), (0.5 + m * 0.055, 0.50), (0.5 + m * 0.035, 0.55)]
			b.poly(lapel, o.accent)
			b.line(lapel[1:], o.trim, 0.008)
			b.line([(0.5 + m * 0.035, 0.55), (0.5 + m * 0.04, 1.0)], o.trim, 0.010)
			for y in (0.56, 0.66):
				b.line([(0.5 + m * 0.055, y), (0.5 + m * 0.115, y)], o.trim, 0.012)
				b.dot(0.5 + m * 0.12, y, 0.010, 0.013, light(o.trim, 0.3))
		b.box(0, 0.70, 1, 0.075, dark(o.main, 0.5))
		b.box(0.475, 0.69, 0.05, 0.095, o.trim)
		b.box(0.487, 0.71, 0.026, 0.055, dark(o.main, 0.5))

	def paint_vest(self, b):
		o = self.o
		b.fill(o.shirt)
		self.shading(b, o.shirt)
		for x0, x1 in ((0.305, 0.49), (0.51, 0.695)):
			inner = x1 if x0 < 0.5 else x0
			outer = x0 if x0 < 0.5 else x1
			b.poly([(inner, 0.34), (0.5 + (inner - 0.5) * 6.5, -0.02), (outer, -0.02), (outer + (0.5 - outer) * 0.10, 0.20), (outer, 0.40), (outer, 0.90), (0.5 + (inner - 0.5) * 3, 1.0), (inner, 0.95)], o.main)
		b.box(0, 0.36, 0.31, 0.55, o.main)
		b.box(0.69, 0.36, 0.31, 0.55, o.main)
		b.poly([(0, -0.02), (0.22, -0.02), (0.20, 0.40), (0, 0.40)], o.main)
		b.poly([(1, -0.02), (0.78, -0.02), (0.80, 0.40), (1, 0.40)], o.main)
		b.line([(0.435, -0.02), (0.495, 0.34), (0.495, 0.95)], o.trim, 0.008)
		b.line([(0.565, -0.02), (0.505, 0.34), (0.505, 0.95)], o.trim, 0.008)
		for y in (0.42, 0.52, 0.62, 0.72):
			b.dot(0.520, y, 0.008, 0.010, o.trim)
		for m in (1, -1):
			b.line([(0.5 + m * 0.08, 0.62), (0.5 + m * 0.15, 0.61)], o.trim, 0.010)
		b.fade(dark(o.main, 0.4), 0.56, 0.70, 0, 0.3)

	def paint_armour(self, b):
		o = self.o
		b.fill(o.main)
		self.shading(b, o.main)
		b.poly([(0.28, 0.10), (0.40, 0.04), (0.60, 0.04), (0.72, 0.10), (0.70, 0.36), (0.58, 0.50), (0.5, 0.55), (0.42, 0.50), (0.30, 0.36)], o.second)
		b.poly([(0.33, 0.28), (0.5, 0.38), (0.67, 0.28), (0.68, 0.36), (0.58, 0.48), (0.5, 0.53), (0.42, 0.48), (0.32, 0.36)], dark(o.second, 0.28))
		b.line([(0.28, 0.10), (0.40, 0.04), (0.60, 0.04), (0.72, 0.10), (0.70, 0.36), (0.58, 0.50), (0.5, 0.55), (0.42, 0.50), (0.30, 0.36), (0.28, 0.10)], o.trim, 0.012)
		b.line([(0.5, 0.05), (0.5, 0.54)], dark(o.second, 0.4), 0.006)
		b.star(0.5, 0.20, 0.035, o.accent, 4, 0.4, 1.3)
		b.box(0.0, 0.08, 0.12, 0.42, o.second)
		b.box(0.88, 0.08, 0.12, 0.42, o.second)
		b.box(0, 0.62, 1, 0.08, dark(o.shoe, 0.1))
		b.box(0.47, 0.61, 0.06, 0.10, o.trim)
		b.box(0, 0.95, 1, 0.03, o.trim)

	def paint_kimono(self, b):
		o = self.o
		b.fill(o.main)
		self.shading(b, o.main)
		b.poly([(0.44, -0.02), (0.56, -0.02), (0.5, 0.20)], self.skin)
		b.line([(0.565, -0.02), (0.44, 0.42)], o.shirt, 0.050)
		b.line([(0.435, -0.02), (0.56, 0.42)], o.shirt, 0.050)
		b.line([(0.425, -0.02), (0.56, 0.45)], o.accent, 0.026)
		for x, y in ((0.30, 0.2), (0.72, 0.12), (0.66, 0.33), (0.10, 0.25), (0.90, 0.3), (0.20, 0.08)):
			b.star(x, y, 0.030, o.second, 5, 0.5, 1.3)
			b.dot(x, y, 0.006, 0.008, o.trim)
		b.box(0, 0.46, 1, 0.24, o.accent)
		b.box(0, 0.45, 1, 0.018, o.trim)
		b.box(0, 0.69, 1, 0.018, o.trim)
		b.box(0, 0.565, 1, 0.030, o.second)

	def burst(self, b, x, y, size, colour, aspect=1.0):
		"""A firework, painted on cloth."""
		for k in range(12):
			a, reach = np.pi * k / 6 + 0.2, size * (1.0 if k % 2 else 0.74)
			way = np.array([np.sin(a), -np.cos(a) * aspect])
			b.line([tuple([x, y] + way * reach * 0.30), tuple([x, y] + way * reach * 0.80)], colour, size * 0.085)
			b.dot(*([x, y] + way * reach), size * 0.085, size * 0.085 * aspect, light(colour, 0.35))

	def paint_festival(self, b):
		"""A short coat for holidays, open over a white shirt and held by a sash."""
		o = self.o
		b.fill(o.main)
		self.shading(b, o.main)
		for x, y, size, colour in ((0.0, 0.30, 0.135, o.trim), (1.0, 0.30, 0.135, o.trim), (0.135, 0.50, 0.055, o.second), (0.865, 0.50, 0.055, o.second), (0.30, 0.42, 0.060, o.second), (0.70, 0.22, 0.070, o.trim)):
			self.burst(b, x, y, size, colour, 1.33)
		b.poly([(0.425, -0.02), (0.575, -0.02), (0.522, 0.60), (0.478, 0.60)], o.shirt)
		for m in (1, -1):
			band = [(0.5 + m * 0.088, -0.02), (0.5 + m * 0.036, 0.60), (0.5 + m * 0.036, 1.02)]
			b.line(band, o.second, 0.040)
			b.line([(x + m * 0.022, y) for x, y in band], o.accent, 0.009)
		b.box(0, 0.60, 1, 0.125, o.accent)
		b.box(0, 0.598, 1, 0.014, o.trim)
		b.box(0, 0.713, 1, 0.014, o.trim)
		b.line([(0.30, 0.655), (0.70, 0.665)], dark(o.accent, 0.25), 0.010)
		b.box(0, 0.955, 1, 0.025, o.second)

	def paint_parade(self, b):
		"""Cords across the chest, each from button to button."""
		o = self.o
		b.fill(o.main)
		self.shading(b, o.main)
		b.poly([(0.41, -0.02), (0.59, -0.02), (0.545, 0.66), (0.455, 0.66)], o.second)
		for m in (1, -1):
			b.line([(0.5 + m * 0.090, -0.02), (0.5 + m * 0.045, 0.66)], o.trim, 0.010)
		for k, y in enumerate((0.10, 0.22, 0.34, 0.46, 0.58)):
			wide = 0.105 - 0.013 * k
			b.line([(0.5 - wide, y - 0.012), (0.5, y + 0.012), (0.5 + wide, y - 0.012)], dark(o.trim, 0.35), 0.024)
			b.line([(0.5 - wide, y - 0.016), (0.5, y + 0.008), (0.5 + wide, y - 0.016)], o.trim, 0.018)
			for x in (-wide, 0, wide):
				b.dot(0.5 + x, y - 0.012 + 0.020 * (x == 0), 0.0115, 0.0155, dark(o.trim, 0.4))
				b.dot(0.5 + x, y - 0.015 + 0.020 * (x == 0), 0.0095, 0.0125, light(o.trim, 0.35))
		for x in (0.0, 1.0):
			for m in (1, -1):
				b.line([(x + m * 0.10, 0.08), (x + m * 0.035, 0.66)], o.trim, 0.010)
		b.box(0, 0.66, 1, 0.075, o.second)
		b.box(0, 0.655, 1, 0.012, o.trim)
		b.box(0, 0.73, 1, 0.012, o.trim)
		b.box(0.470, 0.645, 0.06, 0.105, o.trim)
		b.box(0.484, 0.668, 0.032, 0.058, o.accent)
		b.box(0, 0.945, 1, 0.03, o.trim)

	def paint_chef(self, b):
		"""A cook's jacket: two rows of buttons, and one side folded over the other."""
		o = self.o
		b.fill(o.main)
		self.shading(b, o.main)
		b.line([(0.430, -0.02), (0.395, 0.16), (0.400, 1.0)], dark(o.main, 0.30), 0.012)
		b.line([(0.438, -0.02), (0.403, 0.16), (0.408, 1.0)], o.trim, 0.009)
		for x in (0.445, 0.560):
			for y in (0.17, 0.30, 0.43, 0.56):
				b.dot(x, y + 0.004, 0.0125, 0.0165, dark(o.accent, 0.45))
				b.dot(x, y, 0.0110, 0.0145, o.accent)
		b.box(0.61, 0.27, 0.085, 0.010, o.trim)
		b.line([(0.655, 0.27), (0.655, 0.20)], "#c8d2e0", 0.010)	# a spoon in the pocket
		b.dot(0.655, 0.195, 0.012, 0.020, "#c8d2e0")
		b.box(0, 0.955, 1, 0.02, o.trim)
		for x in (0.0, 1.0):
			b.line([(x, 0.10), (x, 0.95)], dark(o.main, 0.3), 0.006)

	def paint_shirt(self, b):
		"""With the apron's straps crossed on the back."""
		o = self.o
		b.fill(o.main)
		self.shading(b, o.main)
		b.box(0.488, 0, 0.024, 1, dark(o.main, 0.10))
		for y in (0.09, 0.19):
			b.dot(0.5, y, 0.008, 0.010, o.skirt)
		for x in (0.0, 1.0):
			for m in (1, -1):
				b.line([(x + m * 0.13, -0.02), (x - m * 0.10, 0.68)], o.accent, 0.040)

	def paint_smock(self, b):
		"""It hangs open over the bib of dungarees, and has met every wall of the school."""
		o = self.o
		b.fill(o.shirt)
		for y in np.arange(0.04, 0.40, 0.062):
			b.box(0.30, y, 0.40, 0.024, o.second)
		b.poly([(0.425, 0.26), (0.575, 0.26), (0.66, 1.02), (0.34, 1.02)], o.skirt)
		b.line([(0.34, 1.02), (0.425, 0.26), (0.575, 0.26), (0.66, 1.02)], light(o.skirt, 0.45), 0.009)
		b.box(0.458, 0.36, 0.084, 0.115, dark(o.skirt, 0.22))
		b.box(0.458, 0.36, 0.084, 0.014, o.trim)
		for m in (1, -1):
			b.line([(0.5 + m * 0.052, 0.28), (0.5 + m * 0.075, -0.02)], o.skirt, 0.030)
			b.dot(0.5 + m * 0.053, 0.285, 0.013, 0.018, o.trim)
			b.poly([(0.5 + m * 0.095, -0.02), (0.5 + m * 0.118, 0.30), (0.5 + m * 0.112, 0.62), (0.5 + m * 0.130, 1.02), (0.5 + m * 0.52, 1.02), (0.5 + m * 0.52, -0.02)], o.main)
			b.line([(0.5 + m * 0.095, -0.02), (0.5 + m * 0.118, 0.30), (0.5 + m * 0.112, 0.62), (0.5 + m * 0.130, 1.02)], o.accent, 0.013)
			b.box(0.5 + m * 0.185 - 0.045, 0.60, 0.09, 0.014, o.accent)
			for x, lean in ((0.14, 0.05), (0.36, 0.03)):
				b.line([(0.5 + m * x, 0.60), (0.5 + m * (x + lean * 0.6), 0.50), (0.5 + m * (x + lean), 0.46)], dark(o.main, 0.30), 0.008, 0.5)
		self.splashes(b, ((0.31, 0.34, 0.026, 0), (0.70, 0.20, 0.020, 1), (0.735, 0.46, 0.030, 2), (0.27, 0.74, 0.022, 1), (0.69, 0.80, 0.018, 0),
			(0.06, 0.36, 0.040, 0), (0.95, 0.62, 0.034, 1), (0.90, 0.24, 0.026, 2), (0.12, 0.78, 0.024, 2)), 1.35)

	def splashes(self, b, blots, tall=1.0):
		"""blots: (x, y, size, which pot); each has drops around it."""
		for x, y, size, pot in blots:
			colour = (self.o.accent, self.o.trim, self.o.second)[pot]
			b.dot(x, y, size, size * tall, colour)
			for k in range(6):
				a, far = 1.05 * k + 40 * x, size * (1.05 + 0.55 * ((3 * k + pot) % 4) / 3)
				b.dot(x + far * np.cos(a), y + far * np.sin(a) * tall, size * (0.36 - 0.05 * (k % 3)), size * (0.36 - 0.05 * (k % 3)) * tall, colour)

	def paint_frost(self, b):
		"""A captain's coat: two rows of buttons on a dark front, and a sash with a flake for a buckle."""
		o = self.o
		b.fill(o.main)
		self.shading(b, o.main)
		b.poly([(0.395, -0.02), (0.605, -0.02), (0.560, 0.64), (0.440, 0.64)], o.accent)
		b.line([(0.5, -0.02), (0.5, 0.64)], o.trim, 0.006, 0.8)
		for m in (1, -1):
			b.line([(0.5 + m * 0.105, -0.02), (0.5 + m * 0.060, 0.64)], o.second, 0.016)
			b.line([(0.5 + m * 0.120, -0.02), (0.5 + m * 0.072, 0.64)], o.trim, 0.007)
			for k, y in enumerate((0.22, 0.33, 0.44, 0.55)):
				x = 0.5 + m * (0.060 - 0.008 * k)
				b.dot(x, y + 0.003, 0.0105, 0.0140, dark(o.accent, 0.5))
				b.dot(x, y, 0.0095, 0.0125, light(o.trim, 0.55, "#ffffff"))
			b.line([(0.5 + m * 0.050, 0.76), (0.5 + m * 0.080, 1.0)], o.trim, 0.010)
		b.box(0, 0.640, 1, 0.110, o.accent)
		b.box(0, 0.632, 1, 0.014, o.trim)
		b.box(0, 0.744, 1, 0.014, o.trim)
		for turn in (0, 0.52):
			b.star(0.5, 0.695, 0.042, light(o.trim, 0.7, "#ffffff"), 6, 0.22, 1.3, turn)
		b.line([(0.0, 0.10), (0.0, 0.62)], dark(o.main, 0.3), 0.006)
		b.line([(1.0, 0.10), (1.0, 0.62)], dark(o.main, 0.3), 0.006)

	# ---- sleeves and hands ------------------------------------------------------------------------------------

	def arms(self):
		o, body = self.o, self.body
		thick = 1.10 if body.boy else 1.0
		skin = self.atlas.plain(self.skin)
		cloth = self.atlas.part(96, 128, self.paint_sleeve)
		for tag, m in SIDES:
			kind = o.sleeves
			if kind == "long":
				body.sleeve(self.m, tag, [-0.9, -0.3, 0.10, 0.5, 1.0, 1.5, 1.86], np.array([0.028, 0.0375, 0.0400, 0.0365, 0.0345, 0.0320, 0.0335]) * thick, cloth)
				self.cuff(tag, 1.72, 1.90, 0.0365 * thick, self.plain["second"])
			elif kind == "wide":
				body.sleeve(self.m, tag, [-0.9, -0.3, 0.10, 0.5, 1.0, 1.5, 1.92], np.array([0.030, 0.043, 0.045, 0.042, 0.045, 0.060, 0.078]) * thick, cloth, depth=np.array([0.030, 0.043, 0.045, 0.040, 0.038, 0.042, 0.046]))
				self.cuff(tag, 1.84, 1.97, 0.080, self.plain["accent"], depth=0.048, open_end=True)
			elif kind == "puff":
				body.sleeve(self.m, tag, [-0.9, -0.35, 0.05, 0.32, 0.58, 0.66], np.array([0.030, 0.046, 0.061, 0.060, 0.042, 0.036]) * thick, cloth)
				self.cuff(tag, 0.60, 0.74, 0.0385 * thick, self.plain["second"])
				body.sleeve(self.m, tag, [0.4, 1.0, 1.5, 1.86], np.array([0.030, 0.0285, 0.0265, 0.0225]), self.plain["shirt"] if not o.gloves else skin, cap=False)
			elif kind == "short":
				body.sleeve(self.m, tag, [-0.9, -0.3, 0.10, 0.45, 0.70], np.array([0.030, 0.041, 0.0440, 0.0430, 0.0440]) * thick, cloth)
				self.cuff(tag, 0.62, 0.74, 0.0455 * thick, self.plain["second"], open_end=True)
				body.sleeve(self.m, tag, [0.3, 0.6, 1.0, 1.3, 2.0], np.array([0.029, 0.0295, 0.0275, 0.0275, 0.0190]) * thick, skin, cap=False)
			elif kind == "rolled":
				body.sleeve(self.m, tag, [-0.9, -0.3, 0.10, 0.5, 1.0, 1.18], np.array([0.030, 0.042, 0.0445, 0.0395, 0.0385, 0.0390]) * thick, cloth)
				self.cuff(tag, 1.08, 1.28, 0.0420 * thick, self.plain["second"], open_end=True)
				body.sleeve(self.m, tag, [0.9, 1.3, 1.6, 2.0], np.array([0.0275, 0.0275, 0.0245, 0.0190]) * thick, skin, cap=False)
			if o.gloves:
				glove = self.atlas.plain(o.gloves)
				body.hand(self.m, tag, glove, 1.03 * thick)
				if kind in ("short", "rolled", "puff"):
					body.sleeve(self.m, tag, [1.45, 1.7, 2.02], np.array([0.0300, 0.0265, 0.0215]) * thick, glove, cap=False)
					self.cuff(tag, 1.40, 1.50, 0.0310 * thick, self.plain["trim"])
			else:
				body.hand(body.m, tag, skin, 1.0 * thick)
				body.sleeve(body.m, tag, [1.6, 2.02], np.array([0.0215, 0.0175]) * thick, skin, cap=False)

	def paint_sleeve(self, b):
		o = self.o
		colour = {"vest": o.shirt, "armour": o.main}.get(o.top, o.main)
		b.fill(colour)
		b.fade(dark(colour, 0.4), 0.25, 0.0, 0, 0.35)
		for y in (0.48, 0.545):	# folds in the crook of the arm
			b.poly([(0.36, y), (0.44, y + 0.012, 0.56, y + 0.012, 0.66, y - 0.010), (0.56, y + 0.030, 0.44, y + 0.030, 0.36, y)], dark(colour, 0.35), 0.45)
		if o.top == "hoodie":
			b.box(0.40, 0, 0.08, 1, o.second)
			b.box(0.52, 0, 0.08, 1, o.second)
		if o.top == "festival":
			self.burst(b, 0.28, 0.42, 0.20, o.trim, 0.75)
			self.burst(b, 0.78, 0.66, 0.15, o.second, 0.75)
		if o.top == "kimono":
			for x, y in ((0.2, 0.85), (0.6, 0.72), (0.85, 0.9), (0.45, 0.95)):
				b.star(x, y, 0.07, o.second, 5, 0.5, 0.8)

	def cuff(self, tag, start, end, width, area, depth=None, open_end=False):
		"""A band round the arm with a rim at both ends."""
		body = self.body
		t = np.array([start, start, (start + end) / 2, end, end, end - 0.02])
		rim = np.array([0.86, 1.0, 1.03, 1.05, 0.90, 0.70])
		path = body.arm_point(tag, t)
		d = width if depth is None else depth
		direction = unit(path[3] - path[0])
		rows = []
		for k in range(len(t)):
			a = np.linspace(0, 2 * np.pi, 12, endpoint=False)
			side = unit(np.cross([0, 0, 1.0], direction))
			rows.append(path[k] + side * (width * rim[k] * np.sin(a))[:, None] + np.array([0, 0, 1.0]) * (d * rim[k] * np.cos(a))[:, None])
		rows = np.array(rows)
		weights = body.arm_weights(tag, t)
		if open_end:
			self.m.grid(rows, weights, area)
		else:
			self.m.grid(closed_ends(rows, False, True), np.vstack([weights, weights[-1:]]), area)

	# ---- legs -------------------------------------------------------------------------------------------------

	def legs(self):
		o, body = self.o, self.body
		skin = self.skin
		if o.bottom == "trousers":
			area = self.atlas.part(96, 160, lambda b: self.paint_trousers(b))
		else:
			area = self.atlas.part(96, 256, lambda b: self.paint_leg(b, skin))
		sole = self.atlas.plain(dark(o.shoe, 0.55))
		shoe = self.atlas.part(64, 64, self.paint_shoe)
		for tag, m in SIDES:
			if o.odd:
				self.o = replace(o, shoe=o.odd if tag == "L" else o.shoe)
				shoe = self.atlas.part(64, 64, self.paint_shoe)
			if o.bottom == "trousers":
				end = max(o.boots - 0.03, 0.085)
				body.leg(self.m, tag, 0.835, end, area, lifts=[0.004, 0.010, 0.018 if not o.boots else 0.006])
			else:
				body.leg(self.m, tag, 0.835, 0.075, area, 0.0)
				if o.bottom == "shorts":
					self.shorts_leg(tag)
			body.shoe(self.m, tag, shoe, sole, chunky=1.10 if o.boots else 1.02)
			if o.boots:
				self.boot(tag)
			elif o.legs in ("knee", "thigh", "socks"):
				top = {"socks": 0.19, "knee": 0.385, "thigh": 0.60}[o.legs]
				self.ring_leg(tag, top, 0.016, 0.0035, self.atlas.plain(o.second if o.legs != "socks" else light(o.leg, 0.3)))

	def paint_leg(self, b, skin):
		"""From the hip (0) to the ankle (1)."""
		o = self.o
		def v(height):
			return (0.835 - height) / 0.76
		b.fill(skin)
		b.glow(0.5, v(0.44), 0.22, 0.040, "#ff9a8c", 0.30)
		b.fade(dark(skin, 0.25, "#c04a50"), v(0.66), v(0.74), 0, 0.5)
		top = {"bare": 0.0, "socks": 0.19, "knee": 0.385, "thigh": 0.60, "tights": 1.0}[o.legs]
		if top:
			b.box(0, v(top), 1, 1, o.leg)
			b.glow(0.5, v(0.60 if top > 0.5 else 0.27), 0.14, 0.18, light(o.leg, 0.35), 0.35)
		if o.legs in ("knee", "thigh"):
			b.box(0, v(top) + 0.022, 1, 0.010, o.accent)
		b.box(0, 0, 1, v(min(0.66, max(o.skirt_end + 0.02, 0.60))), dark(o.skirt, 0.4))	# shorts, as long as the skirt hides them: skills show her from below

	def check(self, b, across, down):
		for k in range(across):
			b.box((k + 0.25) / across, 0, 0.5 / across, 1, light(self.o.skirt, 0.55), 0.5)
		for k in range(down):
			b.box(0, (k + 0.25) / down, 1, 0.5 / down, light(self.o.skirt, 0.55), 0.5)

	def paint_trousers(self, b):
		o = self.o
		b.fill(o.skirt)
		if o.top == "chef":	# a kitchen's check
			self.check(b, 6, 14)
		b.line([(0.5, 0.0), (0.5, 1)], light(o.skirt, 0.15), 0.02, 0.7)
		for x, y, wide in ((0.42, 0.50, 0.13), (0.58, 0.545, 0.15), (0.44, 0.60, 0.12)):	# cloth gives softly at the knee: lines would look like scratches
			b.glow(x, y, wide, 0.016, dark(o.skirt, 0.30), 0.55)
		b.box(0.235, 0, 0.03, 1, o.trim, 0.9)
		b.box(0.735, 0, 0.03, 1, o.trim, 0.9)
		if o.top == "smock":
			self.splashes(b, ((0.42, 0.30, 0.040, 1), (0.60, 0.52, 0.050, 0), (0.38, 0.68, 0.032, 2), (0.90, 0.40, 0.045, 2), (0.10, 0.60, 0.045, 0)), 0.62)
			b.box(0, 0.86, 1, 0.14, light(o.skirt, 0.50))	# turned up

	def paint_shoe(self, b):
		o = self.o
		b.fill(o.shoe)
		b.glow(0.5, 0.72, 0.22, 0.16, light(o.shoe, 0.5), 0.6)
		b.box(0, 0.44, 1, 0.05, o.trim, 0.9)

	def ring_leg(self, tag, y, height, lift, area):
		body = self.body
		h = np.array([y + height / 2, y + height / 2, y - height / 2, y - height / 2])
		w = body.leg_width(h) + np.array([0.0, lift, lift, 0.0])
		self.m.grid(tube(body.leg_point(tag, h), w, w * 1.02, 12, turn=np.pi), body.leg_weights(tag, h), area)

	def shorts_leg(self, tag):
		body = self.body
		y = np.array([0.83, 0.79, 0.74, 0.70, 0.66, 0.655, 0.665])
		w = body.leg_width(y) + np.array([-0.010, 0.006, 0.013, 0.017, 0.021, 0.016, 0.002])
		area = self.atlas.part(64, 40, lambda b: (b.fill(self.o.skirt), b.box(0, 0.56, 1, 0.14, self.o.trim)))
		self.m.grid(tube(body.leg_point(tag, y), w, w, 12, turn=np.pi), body.leg_weights(tag, y), area)

	def boot(self, tag):
		o, body = self.o, self.body
		top = o.boots
		y = np.concatenate([[top - 0.012, top, top + 0.002], np.linspace(top - 0.012, 0.085, 9)])
		flare = 0.012 * smooth(0.25, 1.0, (y - 0.08) / (top - 0.08))
		w = body.leg_width(y) + 0.0065 + flare
		w[0] -= 0.014
		area = self.atlas.part(64, 96, self.paint_boot)
		self.m.grid(tube(body.leg_point(tag, y), w, w * 1.06, 12, turn=np.pi), body.leg_weights(tag, y), area)

	def paint_boot(self, b):
		o = self.o
		b.fill(o.shoe)
		b.glow(0.42, 0.55, 0.10, 0.30, light(o.shoe, 0.45), 0.45)
		b.box(0, 0.0, 1, 0.26, o.second)
		b.box(0, 0.24, 1, 0.035, o.trim)
		for y in (0.42, 0.56, 0.70, 0.84):
			b.line([(0.44, y), (0.56, y + 0.05)], o.trim, 0.022)
			b.line([(0.56, y), (0.44, y + 0.05)], o.trim, 0.022)
		b.box(0, 0.90, 1, 0.045, dark(o.shoe, 0.4))

	# ---- skirt and coat ---------------------------------------------------------------------------------------

	def skirt(self):
		o = self.o
		top, end = 0.935, o.skirt_end
		pleats = 16 if o.bottom == "pleats" else 9
		cols = pleats * (4 if o.bottom == "pleats" else 6)
		angle = np.linspace(-np.pi, np.pi, cols, endpoint=False)
		t = np.array([0, 0.10, 0.24, 0.42, 0.60, 0.80, 1.0])
		y = top + (end - top) * t
		hold = self.body.trunk(angle[None], np.maximum(y, 0.80)[:, None], 0.010)
		length = top - end
		out = through([0, 0.15, 0.5, 1.0], [0.0, 0.014, 0.042, 0.075 if o.bottom == "pleats" else 0.100], t) * (length / 0.33) ** 0.8
		direction = unit(hold * [1, 0, 1])
		if o.bottom == "pleats":
			fold = np.tile([0.0, 0.75, 1.0, 0.60], pleats) * 0.0110
		else:
			fold = 0.017 * np.cos(pleats * angle)
		points = hold + direction * (out[:, None] + fold[None] * smooth(0.02, 0.6, t)[:, None])[..., None]
		points[..., 1] = y[:, None] + (0.006 * np.cos(pleats * angle)[None] * t[:, None] if o.bottom == "flare" else 0)
		weights = self.skirt_weights(points, top, end)
		area = self.atlas.part(384, 208, lambda b: self.paint_skirt(b, pleats))
		self.m.grid(points, weights, area)
		low, coarse = slice(2, None), slice(None, None, 2)	# nobody looks further up, and there are no folds inside
		self.m.grid((points - direction * 0.006)[low, coarse], weights[low, coarse], self.atlas.plain(dark(o.skirt, 0.5)), inside=True)
		band = self.body.trunk(np.linspace(-np.pi, np.pi, 24, endpoint=False)[None], np.array([0.955, 0.952, 0.925, 0.922])[:, None], np.array([0.002, 0.013, 0.016, 0.004])[:, None])
		if o.hem >= 0.92:
			self.m.grid(band, self.body.trunk_weights(band), self.plain["trim"])

	def paint_skirt(self, b, pleats):
		o = self.o
		b.fill(o.skirt)
		for k in range(pleats):
			x = k / pleats
			if o.bottom == "pleats":
				b.poly([(x + 0.67 / pleats, 0.05), (x + 1 / pleats, 0.05), (x + 1 / pleats, 1), (x + 0.67 / pleats, 1)], dark(o.skirt, 0.40), 0.75)
				b.line([(x + 0.34 / pleats, 0.1), (x + 0.34 / pleats, 1)], light(o.skirt, 0.2), 0.003, 0.8)
		b.box(0, 0.83, 1, 0.045, o.trim)
		b.box(0, 0.90, 1, 0.018, o.trim)
		b.fade(dark(o.skirt, 0.4), 0.30, 0.0, 0, 0.7)

	def coat_tails(self):
		"""The long part of a coat: open in front, with a slit behind."""
		o = self.o
		top, end = 0.925, o.tails
		t = np.linspace(0, 1, 8)
		y = top + (end - top) * t
		for m in (1, -1):
			angle = m * np.radians(np.linspace(22, 178, 12))
			spread = angle[None] + m * np.radians(14) * t[:, None] * np.linspace(1, -0.1, 12)[None]
			hold = self.body.trunk(spread, np.maximum(y, 0.81)[:, None] + 0 * spread, 0.014)
			out = 0.125 * t ** 1.25 * ((top - end) / 0.45)
			direction = unit(hold * [1, 0, 1])
			ripple = 0.010 * np.cos(np.linspace(0, 4 * np.pi, 12))[None] * t[:, None]
			points = hold + direction * (out[:, None] + ripple)[..., None]
			points[..., 1] = y[:, None] - 0.03 * t[:, None] * np.linspace(-0.6, 1, 12)[None]
			area = self.atlas.part(128, 128, lambda b: self.paint_tails(b))
			weights = self.skirt_weights(points, top, end)
			self.m.grid(points, weights, area, closed=False, out=(m * 1.0, 0, -0.4))
			lining = self.atlas.plain(o.accent)
			self.m.grid(points - direction * 0.004, weights, lining, closed=False, out=(-m * 1.0, 0, 0.4))
			if "furs" in o.extras:
				fur = self.atlas.plain(o.second)
				for line, hold, up in ((points[-1], weights[-1], (0, 1, 0)), (points[1:, 0], weights[1:, 0], (m, 0, 0.5))):
					self.m.grid(closed_ends(tube(line, 0.021, None, 7, up=up)), np.concatenate([hold[:1], hold, hold[-1:]]), fur)

	def paint_tails(self, b):
		o = self.o
		b.fill(o.main)
		b.fade(dark(o.main, 0.4), 0.25, 0, 0, 0.4)
		if o.top == "frost":	# as if the night came up from the hem, and flakes with it
			b.fade(o.accent, 0.25, 0.85, 0, 1)
			for k in range(26):
				y = 0.96 - 0.70 * (k / 26) ** 1.4
				b.star((0.07 + 0.381 * k) % 0.9 + 0.05, y, 0.036 - 0.0009 * k, "#ffffff", 6, 0.25, 1.0, 0.3 * k)
			return
		for x in (0.3, 0.55, 0.8):
			b.line([(x, 0.2), (x + 0.02, 1)], dark(o.main, 0.4), 0.018, 0.55)
		if o.top == "festival":
			for x, y, size, colour in ((0.30, 0.55, 0.19, o.trim), (0.72, 0.44, 0.15, o.second)):
				self.burst(b, x, y, size, colour)
			b.box(0, 0.84, 1, 0.16, o.second)
			b.box(0, 0.82, 1, 0.03, o.accent)
			return
		b.line([(0.03, 0), (0.03, 0.97), (0.97, 0.97), (0.97, 0)], o.trim, 0.030)
		if o.top == "smock":	# somebody wipes her hands there
			self.splashes(b, ((0.20, 0.42, 0.060, 2), (0.34, 0.76, 0.045, 0), (0.62, 0.36, 0.070, 0), (0.78, 0.70, 0.055, 1), (0.50, 0.60, 0.030, 2)), 1.0)
			for k in range(4):
				b.line([(0.10 + 0.050 * k, 0.14 + 0.015 * (k % 2)), (0.115 + 0.050 * k, 0.27 + 0.020 * (k % 3))], o.accent, 0.034)

	# ---- collars ----------------------------------------------------------------------------------------------

	def neck_ring(self, heights, radii, area, centre=(0, -0.010), cols=20, gap=0.0, lean=0.0, weights=None, thickness=0.004):
		"""A collar round the neck, open in front by `gap` degrees; `lean` raises its back."""
		angle = np.radians(np.linspace(gap, 360 - gap, cols)) if gap else np.linspace(0, 2 * np.pi, cols, endpoint=False)
		h, r = np.asarray(heights, float)[:, None], np.asarray(radii, float)[:, None]
		x, z = r * np.sin(angle), r * 0.98 * np.cos(angle) + centre[1]
		points = np.stack([x + 0 * h, h + lean * (1 - np.cos(angle)) / 2 + 0 * x, z + 0 * h], axis=-1)
		w = self.s.along(["Bip001 Spine2", "Bip001 Neck"], [1.10, 1.26], points[..., 1], 0.4)
		if gap:
			ring, uvs = slab(points, unit(points - [0, 1.2, -0.01]).mean(axis=(0, 1)) + np.array([0, 0, -1.0]), thickness)
			n = np.concatenate([w, w[:, ::-1]], axis=1)
			self.m.grid(ring, np.concatenate([n[:1], n, n[-1:]]), uvs=in_area(area, uvs))
		else:
			self.m.grid(points, w, area)

	def collar_fold(self):
		self.neck_ring([1.222, 1.256, 1.262, 1.252, 1.226, 1.222], [0.040, 0.0395, 0.0420, 0.0475, 0.0600, 0.0540], self.plain["shirt"], lean=0.012)

	def collar_stand(self):
		self.neck_ring([1.210, 1.250, 1.282, 1.284, 1.25, 1.210], [0.050, 0.047, 0.056, 0.060, 0.054, 0.060], self.plain["main"], lean=0.022)
		self.neck_ring([1.283, 1.291, 1.283], [0.0545, 0.0580, 0.0615], self.plain["trim"], lean=0.022)

	def collar_fur(self):
		"""Fluffy tufts lie round the shoulders."""
		for k, a in enumerate(np.linspace(16, 344, 17)):
			r = np.radians(a)
			out = np.array([np.sin(r), 0, np.cos(r) * 0.8])
			rise = 0.020 * (1 - np.cos(r)) / 2
			path = np.array([[0, 1.238 + rise, -0.01], [0, 1.262 + rise, -0.01], [0, 1.235 + rise, -0.01], [0, 1.190 + rise, -0.01]]) + out * np.array([0.036, 0.062, 0.100, 0.112])[:, None]
			w = np.array([0.018, 0.028, 0.026, 0.020, 0.004])
			rows = closed_ends(tube(bend(path, 5), w, w * 0.75, 6, up=out + [0, 1, 0]))
			self.m.grid(rows, self.s.one("Bip001 Spine2"), self.plain["second"])

	def collar_sailor(self):
		o = self.o
		def paint(b):
			b.fill(o.second)
			b.line([(0.09, 0.0), (0.09, 0.90), (0.91, 0.90), (0.91, 0.0)], o.trim, 0.035)
			b.line([(0.16, 0.0), (0.16, 0.83), (0.84, 0.83), (0.84, 0.0)], o.trim, 0.018)
		area = self.atlas.part(80, 80, paint)
		self.on_trunk([(1.236, 130, 230), (1.205, 118, 242), (1.15, 124, 236), (1.085, 126, 234)], 0.0135, 0.004, area, cols=9)
		def paint_front(b):
			b.fill(o.second)
			b.line([(0.86, 0.0), (0.80, 1.0)], o.trim, 0.09)
		front = self.atlas.part(40, 64, paint_front)
		for m in (1, -1):
			self.on_trunk([(1.237, m * 30, m * 132), (1.210, m * 20, m * 112), (1.16, m * 11, m * 48), (1.115, m * 2, m * 12)], 0.0130, 0.004, front, cols=7)

	def collar_hood(self):
		"""A hood hangs down behind the neck."""
		o = self.o
		a = np.linspace(0, 2 * np.pi, 20, endpoint=False)
		back = (1 - np.cos(a)) / 2
		rows = []
		for r, h, drop in ((0.042, 1.222, 0.0), (0.054, 1.262, 0.004), (0.070, 1.268, -0.006), (0.088, 1.240, -0.030), (0.090, 1.200, -0.070), (0.070, 1.180, -0.075)):
			x = r * np.sin(a) * (1 + 0.10 * back)
			z = r * np.cos(a) * np.where(np.cos(a) > 0, 0.78, 1.22) - 0.012
			rows.append(np.stack([x, h + drop * back + 0.012 * back - 0.010 * (1 - back), z], -1))
		self.m.grid(np.array(rows), self.s.one("Bip001 Spine2"), self.atlas.part(64, 64, lambda b: (b.fill(o.main), b.box(0, 0, 1, 0.36, o.second), b.box(0, 0.34, 1, 0.05, o.trim))))

	def collar_none(self):
		pass

	# ---- at the neck ------------------------------------------------------------------------------------------

	def bow(self, centre, size, area, knot, bone, tails=1.0, mesh=None, out=(0, 0, 1.0), up=(0, 1.0, 0)):
		"""A tied ribbon with two loops and two ends."""
		mesh = mesh or self.m
		centre, out, up = np.asarray(centre, float), unit(out), np.asarray(up, float)
		side = unit(np.cross(up, out))
		up = np.cross(out, side)
		def at(x, y, z):
			return centre + size * (side * x + up * y + out * z)
		for m in (1, -1):
			path = bend([at(m * 0.05, 0, 0), at(m * 0.45, 0.12, 0.16), at(m * 0.95, 0.20, 0.04), at(m * 1.15, 0.10, -0.04)], 7)
			h = np.array([0.10, 0.24, 0.36, 0.44, 0.46, 0.40, 0.22]) * size
			mesh.grid(closed_ends(tube(path, np.array([0.05, 0.10, 0.13, 0.13, 0.11, 0.08, 0.04]) * size, h, 8, up=up)), bone, area)
			if tails:
				path = bend([at(m * 0.06, -0.05, 0.02), at(m * 0.28, -0.50 * tails, 0.10), at(m * 0.46, -1.25 * tails, 0.04)], 6)
				w = np.array([0.08, 0.15, 0.20, 0.23, 0.26, 0.27]) * size
				mesh.grid(closed_ends(tube(path, w, 0.035 * size, 6, up=out)), bone, area)
		ball = at(0, 0, 0.06)
		path = np.array([ball + up * size * q for q in (0.20, 0.15, 0.0, -0.15, -0.20)])
		mesh.grid(closed_ends(tube(path, np.array([0.08, 0.16, 0.19, 0.16, 0.08]) * size, np.array([0.08, 0.14, 0.17, 0.14, 0.08]) * size, 8, up=out)), bone, knot)

	def front_of_chest(self, y, lift=0.014):
		return self.body.trunk(0.0, y, lift)

	def neck_ribbon(self):
		self.bow(self.front_of_chest(1.190, 0.020), 0.058, self.plain["accent"], self.atlas.plain(dark(self.o.accent, 0.2)), self.s.one("Bip001 Spine2"))

	def neck_tie(self):
		area = self.atlas.part(32, 64, lambda b: (b.fill(self.o.accent), [b.line([(-0.1, y), (1.1, y + 0.12)], self.o.trim, 0.05) for y in (0.35, 0.55, 0.75)]))
		y = np.array([1.228, 1.212, 1.195, 1.12, 1.045, 1.015])
		half = np.array([0.010, 0.013, 0.008, 0.014, 0.018, 0.002])
		lift = np.array([0.012, 0.016, 0.012, 0.012, 0.011, 0.010])
		middle = self.body.trunk(0 * y, y, lift)
		rows = middle[:, None] + np.array([1.0, 0, 0]) * (half[:, None] * np.linspace(-1, 1, 4))[..., None]
		rows[:, 1:3, 2] += 0.004
		self.plate(rows, np.array([0, 0, 1.0]), 0.004, area)

	def neck_scarf(self):
		"""A thick scarf; its ends fly behind on the bones of the hair's tails."""
		o, s = self.o, self.s
		a = np.linspace(0, 2 * np.pi, 22, endpoint=False)
		area = self.atlas.part(96, 32, lambda b: (b.fill(o.accent), [b.line([(x, 0), (x + 0.05, 1)], dark(o.accent, 0.35), 0.012, 0.7) for x in np.linspace(0, 1, 12)]))
		for lift, r, turn in ((1.232, 0.066, 0.0), (1.262, 0.060, 2.0)):
			path = np.stack([r * np.sin(a), lift + 0.008 * np.sin(a * 2 + turn) + 0.012 * (1 - np.cos(a)) / 2, r * 0.95 * np.cos(a) - 0.008], -1)
			q = np.linspace(0, 2 * np.pi, 8, endpoint=False)
			out = unit(path - [0, lift, -0.008]) * [1, 0, 1]
			ring = path[:, None] + out[:, None] * (0.021 * np.cos(q))[None, :, None] + np.array([0, 1.0, 0]) * (0.023 * np.sin(q))[None, :, None]
			self.m.grid(np.concatenate([ring, ring[:1]]), s.along(["Bip001 Spine2", "Bip001 Neck"], [1.10, 1.27], np.full(23, lift), 0.4), area)
		stripes = self.atlas.part(32, 96, lambda b: (b.fill(o.accent), b.box(0, 0.86, 1, 0.05, o.trim), b.box(0, 0.78, 1, 0.05, o.trim)))
		for m, tag, length in ((1, "L", 0.46), (-1, "R", 0.38)):
			path = bend([(m * 0.020, 1.245, -0.075), (m * 0.040, 1.20, -0.125), (m * 0.060, 1.245 - length * 0.5, -0.165), (m * 0.075, 1.245 - length, -0.185)], 9)
			w = np.array([0.018, 0.028, 0.034, 0.037, 0.039, 0.041, 0.043, 0.044, 0.044])
			d = smooth(1.22, 1.245 - length, path[:, 1])
			weights = s.blend(["Bip001 Spine2", f"Bone_HairTail{tag}", f"Bone_HairTail{tag}1"], np.stack([(1 - d) ** 2, 2 * d * (1 - d), d * d], -1))
			self.m.grid(closed_ends(tube(path, w, 0.005, 8, up=(0, 0, -1))), np.vstack([weights[:1], weights, weights[-1:]]), stripes)

	def neck_kerchief(self):
		"""Rolled up and knotted in front."""
		o, s = self.o, self.s
		a = np.linspace(0, 2 * np.pi, 22, endpoint=False)
		path = np.stack([0.061 * np.sin(a), 1.246 + 0.016 * (1 - np.cos(a)) / 2, 0.060 * np.cos(a) - 0.008], -1)
		q = np.linspace(0, 2 * np.pi, 8, endpoint=False)
		out = unit(path - [0, 1.246, -0.008]) * [1, 0, 1]
		ring = path[:, None] + out[:, None] * (0.017 * np.cos(q))[None, :, None] + np.array([0, 1.0, 0]) * (0.019 * np.sin(q))[None, :, None]
		area = self.atlas.part(96, 24, lambda b: (b.fill(o.accent), [b.dot(x, y, 0.012, 0.09, o.second) for k, x in enumerate(np.linspace(0.03, 0.97, 16)) for y in ((0.3, 0.8) if k % 2 else (0.05, 0.55))]))
		self.m.grid(np.concatenate([ring, ring[:1]]), s.along(["Bip001 Spine2", "Bip001 Neck"], [1.10, 1.27], np.full(23, 1.246), 0.4), area)
		self.bow(self.front_of_chest(1.222, 0.030), 0.046, self.plain["accent"], self.atlas.plain(dark(o.accent, 0.2)), s.one("Bip001 Spine2"), 1.2)

	def neck_brooch(self):
		centre = self.front_of_chest(1.205, 0.010)
		for r, push, area in ((0.017, 0.000, "trim"), (0.012, 0.005, "accent")):
			path = np.array([centre + [0, 0, push + z] for z in (0, 0.003, 0.006)])
			self.m.grid(closed_ends(tube(path, np.array([r, r, r * 0.6]), None, 10, up=(0, 1, 0))), self.s.one("Bip001 Spine2"), self.plain[area])

	def neck_bowtie(self):
		"""Tied in the dark."""
		self.bow(self.front_of_chest(1.212, 0.026), 0.046, self.plain["accent"], self.atlas.plain(dark(self.o.accent, 0.25)), self.s.one("Bip001 Spine2"), 0, up=(0.24, 1.0, 0))

	def neck_none(self):
		pass

	# ---- extras -----------------------------------------------------------------------------------------------

	def extra_capelet(self):
		self.cape(end=1.03, gap=26, spread=0.060)

	def extra_cape(self):
		self.cape(end=0.46, gap=78, spread=0.10)

	def cape(self, end, gap, spread):
		o, s = self.o, self.s
		cols = 22
		angle = np.radians(np.linspace(gap, 360 - gap, cols))
		high = np.array([1.246, 1.226, 1.205, 1.180, 1.13])
		wide = np.array([0.050, 0.088, 0.122, 0.146, 0.160])
		deep = np.array([0.046, 0.066, 0.086, 0.100, 0.110])
		if end < 1.10:
			extra = np.linspace(1.09, end, 7 if end < 0.9 else 3)
			far = (1.13 - extra) / 0.6
			high = np.concatenate([high, extra])
			wide = np.concatenate([wide, 0.166 + spread * far])
			deep = np.concatenate([deep, 0.118 + spread * 1.5 * far])
		t = np.linspace(0, 1, len(high))[:, None]
		ripple = 1 + 0.05 * np.cos(angle * 9)[None] * t
		narrow = np.radians(gap) * 0.0
		x = wide[:, None] * np.sin(angle + narrow) * ripple
		z = deep[:, None] * np.cos(angle) * ripple - 0.012
		points = np.stack([x, high[:, None] + 0.010 * (1 - np.cos(angle))[None] * (1 - t), z], axis=-1)
		spine = s.one("Bip001 Spine2")
		w = np.zeros(points.shape[:2] + (len(s.names),)) + spine
		for tag, m in SIDES:
			share = 0.50 * smooth(0.05, 0.13, m * points[..., 0])
			w = w * (1 - share)[..., None] + share[..., None] * (0.45 * s.one(f"Bip001 {tag} UpperArm") + 0.55 * s.one(f"Bip001 {tag} Clavicle"))
		if end < 0.9:
			low = smooth(1.14, 0.84, points[..., 1])[..., None]
			w = w * (1 - low) + low * self.skirt_weights(points, 1.15, end)
		def paint(b):
			b.fill(o.accent if end < 0.9 else o.main)
			colour = o.accent if end < 0.9 else o.main
			for k in range(9):
				b.line([(k / 9 + 0.05, 0.35), (k / 9 + 0.05, 1.0)], dark(colour, 0.4), 0.016, 0.5)
			b.line([(0.012, 0), (0.012, 0.975), (0.988, 0.975), (0.988, 0)], o.trim, 0.028)
		area = self.atlas.part(192, 128, paint)
		self.m.grid(points, w, area, closed=False, out=(0, 0.3, -1))
		inner = points * np.array([0.975, 1, 0.975]) - [0, 0.003, 0]
		self.m.grid(inner, w, self.plain["second"], closed=False, out=(0, -0.3, 1))

	def extra_pauldron(self):
		"""Two overlapping plates that lie on the sleeve and turn with it."""
		o, body = self.o, self.body
		area = self.atlas.part(64, 48, lambda b: (b.fill(o.second), b.box(0, 0.80, 1, 0.2, o.trim), b.box(0, 0, 0.05, 1, o.trim), b.box(0.95, 0, 0.05, 1, o.trim), b.fade(dark(o.second, 0.4), 0.45, 0.8, 0, 0.5)))
		angle = np.radians(np.linspace(-112, 112, 11))
		for tag, m in SIDES:
			out = np.array([m * np.cos(np.radians(38)), np.sin(np.radians(38)), 0])
			for places, radii in (((0.16, 0.40, 0.62, 0.66), (0.050, 0.055, 0.059, 0.062)), ((-0.46, -0.30, -0.05, 0.20, 0.34, 0.38), (0.030, 0.052, 0.063, 0.065, 0.068, 0.071))):
				t = np.array(places)
				r = np.array(radii)[:, None, None] * (1.06 if body.boy else 1.0)
				round_off = 1 - 0.62 * np.abs(np.sin(angle / 2) / np.sin(angle[-1] / 2)) ** 3	# else the corners hang like icicles from a folded arm
				rows = body.arm_point(tag, t[0] + (t - t[0])[:, None] * round_off) + r * (out * np.cos(angle)[:, None] + np.array([0, 0, 1.0]) * np.sin(angle)[:, None])
				w = body.arm_weights(tag, t)
				self.plate(rows, out, 0.005, area, np.vstack([w[:1], w, w[-1:]]))

	def extra_belt(self):
		o = self.o
		angle = np.linspace(-np.pi, np.pi, 24, endpoint=False)
		# Over a jacket it holds the waist, otherwise it hangs slanting on the hip.
		waist = o.hem < 0.92 and o.bottom in ("pleats", "flare")
		y = np.array([0.905, 0.902, 0.872, 0.869]) + (0.072 if waist else 0)
		points = self.body.trunk(angle[None], y[:, None] + (0.006 if waist else 0.022) * np.sin(angle)[None], np.array([0.004, 0.016, 0.018, 0.004] if waist else [0.010, 0.030, 0.034, 0.014])[:, None])
		self.m.grid(points, self.body.trunk_weights(points) if waist else self.s.one("Bip001 Pelvis"), self.atlas.part(96, 16, lambda b: (b.fill(o.shoe), [b.dot(x, 0.5, 0.008, 0.12, o.trim) for x in np.linspace(0.02, 0.98, 24)])))
		self.box(self.body.trunk(0.0, 0.959 if waist else 0.887, 0.020 if waist else 0.036), (0.020, 0.018, 0.005), self.plain["trim"], self.s.one("Bip001 Pelvis"))

	def extra_apron(self):
		"""Tied round the hips; each half follows its thigh."""
		o, s = self.o, self.s
		top, end, cols = 0.955, 0.575, 17
		t = np.linspace(0, 1, 9)
		y = top + (end - top) * t
		angle = np.radians(np.linspace(-84, 84, cols))[None] * (1 - 0.10 * t[:, None])
		points = self.body.trunk(angle, np.maximum(y, 0.83)[:, None] + 0 * angle, (0.014 + 0.016 * smooth(0.96, 0.90, y))[:, None])
		out = unit(points * [1, 0, 1])
		points = points + out * (0.010 * smooth(0.1, 0.5, t)[:, None] + 0.006 * np.cos(4 * angle) * t[:, None])[..., None]
		points[..., 1] = y[:, None] + 0.030 * t[:, None] * np.abs(np.sin(angle)) ** 3

		def hold(p):
			low = smooth(0.93, 0.76, p[..., 1])
			left = smooth(-0.075, 0.075, p[..., 0])
			return s.blend(["Bip001 Pelvis", "Bip001 L Thigh", "Bip001 R Thigh"], np.stack([1 - low, low * left, low * (1 - left)], -1))

		def paint(b):
			b.fill(o.accent)
			b.fade(dark(o.accent, 0.35), 0.25, 0.0, 0, 0.6)
			for x in (0.20, 0.42, 0.60, 0.82):
				b.line([(x, 0.25), (x + 0.01, 1)], dark(o.accent, 0.30), 0.012, 0.5)
			b.box(0.30, 0.34, 0.40, 0.30, dark(o.accent, 0.12))
			b.box(0.30, 0.34, 0.40, 0.035, o.trim)
			b.box(0, 0.90, 1, 0.035, o.trim)

		self.plate(points, np.array([0, 0, 1.0]), 0.005, self.atlas.part(128, 96, paint), hold)
		a = np.linspace(-np.pi, np.pi, 24, endpoint=False)
		band = self.body.trunk(a[None], np.array([0.972, 0.968, 0.944, 0.940])[:, None], np.array([0.006, 0.024, 0.026, 0.010])[:, None])
		self.m.grid(band, self.body.trunk_weights(band), self.plain["accent"])
		self.bow(self.body.trunk(np.pi, 0.955, 0.030), 0.060, self.plain["accent"], self.atlas.plain(dark(o.accent, 0.2)), s.one("Bip001 Pelvis"), 1.2, out=(0, 0, -1))

	def extra_pouch(self):
		place = self.body.trunk(np.radians(-72), 0.86, 0.030)
		self.box(place, (0.018, 0.034, 0.036), self.plain["shoe"], self.s.one("Bip001 Pelvis"), round_by=0.5)
		self.box(place + [-0.012, 0.014, 0], (0.012, 0.022, 0.038), self.plain["second"], self.s.one("Bip001 Pelvis"), round_by=0.5)

	def box(self, centre, half, area, bone, round_by=0.35, mesh=None):
		"""A soft-edged block."""
		x, y, z = half
		a = np.linspace(0, 2 * np.pi, 12, endpoint=False)
		c, s = np.cos(a), np.sin(a)
		ring = np.stack([np.sign(s) * np.abs(s) ** round_by * x, 0 * a, np.sign(c) * np.abs(c) ** round_by * z], -1)
		rows = [np.asarray(centre) + ring * q + [0, h * y, 0] for q, h in ((0.80, 1.0), (1.0, 0.72), (1.0, -0.72), (0.80, -1.0))]
		(mesh or self.m).grid(closed_ends(np.array(rows)), bone, area)

	def extra_beret(self):
		o = self.o
		centre = np.array([0.014, 1.548, -0.020])
		a = np.linspace(0, 2 * np.pi, 20, endpoint=False)
		rows = []
		for r, h in ((0.098, -0.030), (0.118, -0.016), (0.142, 0.004), (0.140, 0.022), (0.110, 0.038), (0.055, 0.046), (0.012, 0.048)):
			ring = np.stack([r * np.sin(a), h + 0 * a, r * np.cos(a)], -1)
			ring[:, 1] += -0.28 * ring[:, 0] - 0.10 * ring[:, 2] * 0
			rows.append(centre + ring)
		area = self.atlas.part(96, 48, lambda b: (b.fill(o.main), b.box(0, 0, 1, 0.20, o.accent), b.box(0, 0.18, 1, 0.05, o.trim), b.fade(light(o.main, 0.4), 0.6, 1, 0, 0.4)))
		self.on_head.grid(closed_ends(np.array(rows)), self.head, area)
		self.box(centre + [-0.01, 0.052, 0], (0.006, 0.012, 0.006), self.plain["trim"], self.head, 1.0, self.on_head)

	def extra_witch(self):
		o = self.o
		centre = np.array([0.0, 1.535, -0.022])
		a = np.linspace(0, 2 * np.pi, 24, endpoint=False)
		rows = []
		def ring(r, h, lean=(0, 0), wave=0.0):
			p = np.stack([r * np.sin(a) + lean[0], h + wave * np.cos(2 * a) * r + 0 * a, r * 1.02 * np.cos(a) + lean[1]], -1)
			return centre + p
		for r, h, lean, wave in ((0.100, 0.004, (0, 0), 0.0), (0.235, -0.012, (0, 0), 0.10), (0.240, -0.004, (0, 0), 0.10), (0.128, 0.018, (0, 0), 0.04), (0.112, 0.045, (0, -0.002), 0), (0.088, 0.095, (0.004, -0.012), 0),
			(0.064, 0.145, (0.014, -0.030), 0), (0.044, 0.185, (0.032, -0.055), 0), (0.027, 0.208, (0.058, -0.085), 0), (0.012, 0.210, (0.085, -0.112), 0)):
			rows.append(ring(r, h, lean, wave))
		def paint(b):
			b.fill(o.main)
			b.box(0, 0.085, 1, 0.07, dark(o.main, 0.3))
			b.box(0, 0.14, 1, 0.07, o.trim)
			b.box(0, 0.36, 1, 0.13, o.accent)
			b.box(0, 0.49, 1, 0.025, o.trim)
			for x, y in ((0.1, 0.62), (0.45, 0.70), (0.72, 0.60), (0.3, 0.82), (0.9, 0.78), (0.55, 0.92)):
				b.star(x, y, 0.030, o.trim, 5, 0.45, 1.5)
		self.on_head.grid(closed_ends(np.array(rows)), self.head, self.atlas.part(160, 96, paint))
		self.bow(centre + [0.085, 0.050, 0.080], 0.042, self.plain["accent"], self.plain["trim"], self.head, 0.7, self.on_head, out=(0.7, 0.2, 0.7))

	def extra_toque(self):
		"""A cook's tall hat that has sunk to one side."""
		o = self.o
		centre = np.array([0, 1.540, -0.012])
		a = np.linspace(0, 2 * np.pi, 40, endpoint=False)
		rows = []
		for r, h, fold, lean in ((0.116, -0.040, 0, 0), (0.144, -0.046, 0, 0), (0.146, -0.020, 0, 0), (0.136, 0.034, 0, 0), (0.130, 0.042, 0, 0), (0.150, 0.064, 0.04, 0.004), (0.178, 0.102, 0.06, 0.014), (0.180, 0.140, 0.05, 0.026), (0.146, 0.172, 0.05, 0.036), (0.084, 0.184, 0.05, 0.040), (0.02, 0.178, 0, 0.042)):
			wide = r * (1 + fold * np.cos(10 * a))
			p = np.stack([wide * np.sin(a) + lean, h + 0 * a, wide * 1.02 * np.cos(a) - lean * 0.6], -1)
			p[:, 1] += -0.13 * p[:, 0] + 0.10 * p[:, 2]
			rows.append(centre + p)

		def paint(b):
			b.fill(o.second)
			for x in np.linspace(0.05, 0.95, 10):
				b.line([(x, 0.45), (x, 0.95)], dark(o.second, 0.30), 0.010, 0.6)
			b.box(0, 0.0, 1, 0.40, o.second)
			b.fade(dark(o.second, 0.35), 0.50, 0.40, 0, 0.7)
			b.box(0, 0.32, 1, 0.07, o.accent)

		self.on_head.grid(closed_ends(np.array(rows), False), self.head, self.atlas.part(160, 96, paint))

	def extra_cap(self):
		"""An officer's cap with a peak."""
		o = self.o
		centre = np.array([0, 1.545, -0.012])
		a = np.linspace(0, 2 * np.pi, 22, endpoint=False)
		rows = []
		for r, h in ((0.112, -0.020), (0.114, 0.012), (0.142, 0.040), (0.138, 0.052), (0.07, 0.056), (0.01, 0.054)):
			p = np.stack([r * np.sin(a), h + 0 * a, r * 1.03 * np.cos(a)], -1)
			p[:, 1] += 0.16 * p[:, 2]
			rows.append(centre + p)
		area = self.atlas.part(96, 48, lambda b: (b.fill(o.main), b.box(0, 0, 1, 0.24, dark(o.main, 0.4)), b.box(0, 0.23, 1, 0.04, o.trim), b.star(0.5, 0.33, 0.07, o.trim, 5, 0.45, 1.6)))
		self.on_head.grid(closed_ends(np.array(rows)), self.head, area)
		b = np.radians(np.linspace(-62, 62, 9))
		rows = np.array([centre + np.stack([r * np.sin(b), h - 0.030 * (r - 0.11) / 0.05 * np.cos(b) + 0.16 * r * np.cos(b) * 0.7, r * 1.05 * np.cos(b)], -1) for r, h in ((0.110, -0.010), (0.140, -0.016), (0.163, -0.022))])
		self.plate(rows, np.array([0, 1.0, 0.2]), 0.005, self.plain["dark"], lambda p: self.head, self.on_head)

	def extra_postcap(self):
		"""A soft cap worn at an angle; under its band sticks a letter."""
		o = self.o
		centre = np.array([0.006, 1.530, -0.014])
		a = np.linspace(0, 2 * np.pi, 24, endpoint=False)
		def tilted(p):
			return centre + np.stack([p[..., 0], p[..., 1] - 0.16 * p[..., 0] + 0.12 * p[..., 2], p[..., 2]], -1)
		rows = []
		for r, h in ((0.112, -0.030), (0.130, -0.026), (0.132, 0.006), (0.153, 0.030), (0.156, 0.048), (0.126, 0.066), (0.060, 0.074), (0.010, 0.075)):
			rows.append(tilted(np.stack([r * np.sin(a), h + 0 * a, r * 1.02 * np.cos(a)], -1)))
		def paint(b):
			b.fill(o.main)
			b.box(0, 0, 1, 0.335, o.accent)
			b.box(0, 0.315, 1, 0.035, o.trim)
			for x in np.linspace(0, 1, 9):
				b.line([(x, 0.40), (x, 1)], dark(o.main, 0.35), 0.006, 0.7)
		self.on_head.grid(closed_ends(np.array(rows)), self.head, self.atlas.part(128, 64, paint))
		self.ball_on_head(tilted(np.array([0.0, 0.078, 0.0])), 0.012, self.plain["trim"])
		b = np.radians(np.linspace(-58, 58, 9))
		rows = np.array([tilted(np.stack([r * np.sin(b), h - 0.020 * (r - 0.11) / 0.05 * np.cos(b), r * 1.04 * np.cos(b)], -1)) for r, h in ((0.124, -0.014), (0.152, -0.020), (0.176, -0.032))])
		self.plate(rows, np.array([0, 1.0, 0.2]), 0.006, self.plain["accent"], lambda p: self.head, self.on_head)
		# The badge is an envelope, and so is what sticks up beside it.
		envelope = lambda b: (b.fill(o.shirt), b.line([(0, 0), (0.5, 0.55), (1, 0)], dark(o.accent, 0.2), 0.07), b.dot(0.5, 0.55, 0.13, 0.18, o.main))
		for at, half, lean in ((0.0, (0.026, 0.017), 0.0), (-50.0, (0.040, 0.028), -0.35)):
			q = np.radians(at)
			out, side = np.array([np.sin(q), 0, np.cos(q)]), np.array([np.cos(q), 0, -np.sin(q)])
			x, y = np.meshgrid(np.array([-1, 1.0]) * half[0], np.array([1.0, -1]) * half[1])
			x, y = x * np.cos(lean) - y * np.sin(lean), x * np.sin(lean) + y * np.cos(lean)
			at_rim = out * (0.136 if at == 0 else 0.161) + [0, -0.006 if at == 0 else 0.048, 0]
			self.plate(tilted(at_rim + side * x[..., None] + np.array([0, 1.0, 0]) * y[..., None]), out, 0.003, self.atlas.part(48, 32, envelope), lambda p: self.head, self.on_head)

	def ball_on_head(self, centre, radius, area):
		self.box(centre, (radius, radius, radius), area, self.head, 1.0, self.on_head)

	def extra_satchel(self):
		"""A post bag on the left hip, on a strap over the other shoulder."""
		o = self.o
		leather, strap = self.atlas.plain(o.shoe), self.atlas.part(16, 96, lambda b: (b.fill(o.shoe), b.box(0.08, 0, 0.10, 1, o.trim), b.box(0.82, 0, 0.10, 1, o.trim)))
		lift = np.linspace(0.012, 0.034, 12)[:, None]
		for places in (((1.232, -46, -26), (1.16, -26, -8), (1.05, 14, 30), (0.93, 62, 76)), ((1.232, -150, -130), (1.16, -170, -152), (1.05, -212, -196), (0.93, -262, -246))):
			self.on_trunk(places, lift, 0.004, strap, rows=12)
		centre, bone = self.body.trunk(np.radians(100), 0.855, 0.085), self.s.one("Bip001 Pelvis")
		self.box(centre, (0.036, 0.070, 0.088), leather, bone, 0.5)
		for k, (y, z) in enumerate(((0.083, -0.030), (0.076, 0.022), (0.090, 0.046))):	# today's post
			self.box(centre + [-0.012 + 0.010 * k, y, z], (0.003, 0.030, 0.036), self.plain["shirt"], bone, 0.2)
		self.box(centre + [0.012, 0.026, 0], (0.032, 0.050, 0.092), self.plain["accent"], bone, 0.4)
		self.box(centre + [0.046, -0.014, 0], (0.004, 0.012, 0.014), self.plain["trim"], bone, 0.6)

	def extra_watch(self):
		"""On the left cuff, as large as a station clock's."""
		t = np.array([1.74, 1.745, 1.80, 1.855, 1.86])
		self.cuff("L", 1.755, 1.845, 0.0400, self.plain["shoe"])
		path = self.body.arm_point("L", t)
		along = unit(path[-1] - path[0])
		up = unit(np.cross(np.cross(along, [0, 1.0, 0]), along))
		rows = path[2] + up * np.array([0.034, 0.046, 0.049])[:, None]
		dial = self.atlas.part(24, 24, lambda b: (b.fill(self.o.trim), b.box(0, 0.62, 1, 0.38, self.o.shirt)))
		self.m.grid(closed_ends(tube(rows, np.array([0.025, 0.025, 0.016]), None, 12, up=along)), self.body.arm_weights("L", 1.80), dial)

	def extra_shako(self):
		"""The tall hat of a marching band, with a badge, a peak and a plume."""
		o = self.o
		centre = np.array([0, 1.545, -0.014])
		a = np.linspace(0, 2 * np.pi, 26, endpoint=False)
		def ring(r, h, push=0.0):
			p = np.stack([r * np.sin(a), h + 0 * a, r * 1.03 * np.cos(a) + push], -1)
			p[:, 1] += 0.12 * p[:, 2]
			return centre + p
		rows = [ring(*at) for at in ((0.112, -0.030), (0.1165, -0.026), (0.1145, 0.012), (0.1150, 0.052), (0.1210, 0.097), (0.1215, 0.104), (0.112, 0.107), (0.060, 0.104), (0.008, 0.103))]
		def paint(b):
			b.fill(o.second)
			b.box(0, 0, 1, 0.25, o.main)
			b.box(0, 0.245, 1, 0.03, o.trim)
			b.box(0, 0.50, 1, 0.13, o.main)
			b.box(0, 0.485, 1, 0.03, o.trim)
			b.box(0, 0.62, 1, 0.03, o.trim)
		self.on_head.grid(closed_ends(np.array(rows)), self.head, self.atlas.part(160, 96, paint))
		b = np.radians(np.linspace(-64, 64, 11))
		peak = np.array([centre + np.stack([r * np.sin(b), h - 0.55 * (r - 0.11) * np.cos(b) + 0.10 * r * np.cos(b), r * 1.05 * np.cos(b)], -1) for r, h in ((0.112, -0.018), (0.142, -0.021), (0.166, -0.027))])
		self.plate(peak, np.array([0, 1.0, 0.2]), 0.005, self.plain["dark"], lambda p: self.head, self.on_head)
		front = centre + [0, 0.050, 0.127]
		for r, push, area in ((0.034, 0.0, "trim"), (0.022, 0.006, "accent")):
			disc = np.array([front + [0, 0, push + z] for z in (-0.004, 0.003, 0.006)])
			self.on_head.grid(closed_ends(tube(disc, np.array([r, r, r * 0.6]), None, 12, up=(0, 1, 0))), self.head, self.plain[area])
		q = np.linspace(-1, 1, 17)	# a cord hangs from side to side
		cord = centre + np.stack([0.121 * np.sin(q * 1.45), 0.050 * q ** 2 + 0.012 * np.cos(q * 1.45) + 0.006, 0.124 * np.cos(q * 1.45)], -1)
		self.on_head.grid(closed_ends(tube(cord, 0.0048, None, 6, up=(0, 1, 0))), self.head, self.plain["trim"])
		# The plume: feathers round a quill, all of them bent a little back.
		root = centre + [0, 0.094, 0.112]
		plume = self.atlas.part(32, 64, lambda b: (b.fill(o.accent), b.fade(light(o.accent, 0.5), 0.45, 1.0, 0, 0.9), [b.line([(x, 0), (x, 1)], dark(o.accent, 0.3), 0.05, 0.4) for x in (0.2, 0.5, 0.8)]))
		for k in range(9):
			turn = 2 * np.pi * k / 8
			d = np.array([np.sin(turn), 0, np.cos(turn)]) * (k < 8)
			tip = root + [0, 0.140 + 0.020 * (k % 2) + 0.015 * (k == 8), -0.030] + d * 0.030
			path = bend([root + d * 0.006, root + [0, 0.055, 0.004] + d * 0.030, root + [0, 0.105, -0.008] + d * 0.038, tip], 8)
			self.on_head.grid(closed_ends(tube(path, np.array([0.008, 0.015, 0.020, 0.022, 0.021, 0.018, 0.011, 0.002]), None, 7, up=(0, 0, 1))), self.head, plume)
		self.box(root + [0, 0.004, 0], (0.018, 0.014, 0.018), self.plain["trim"], self.head, 1.0, self.on_head)

	def extra_epaulettes(self):
		"""Brushes of gold on the shoulders."""
		o, body = self.o, self.body
		def paint(b):
			b.fill(o.trim)
			for x in np.linspace(0.02, 0.98, 17):
				b.line([(x, 0.55), (x, 1)], dark(o.trim, 0.45), 0.016, 0.8)
			b.box(0, 0.48, 1, 0.07, light(o.trim, 0.5))
		area = self.atlas.part(96, 48, paint)
		angle = np.radians(np.linspace(-84, 84, 11))
		for tag, m in SIDES:
			out = np.array([m * np.cos(np.radians(48)), np.sin(np.radians(48)), 0])
			t = np.array((-0.52, -0.34, -0.10, 0.10, 0.22, 0.36))
			r = np.array((0.028, 0.050, 0.060, 0.063, 0.066, 0.070))[:, None, None]
			rows = body.arm_point(tag, t)[:, None] + r * (out * np.cos(angle)[:, None] + np.array([0, 0, 1.0]) * np.sin(angle)[:, None])
			w = (body.arm_weights(tag, t) + self.s.one(f"Bip001 {tag} Clavicle")) / 2	# with the sleeve alone, a raised arm would turn them under it
			self.plate(rows, out, 0.006, area, np.vstack([w[:1], w, w[-1:]]))

	def extra_straw(self):
		"""A straw hat, pushed back so that the sun reaches the face, with a sprig in its band."""
		o = self.o
		lean = np.radians(11)
		a = np.linspace(0, 2 * np.pi, 28, endpoint=False)
		def place(x, y, z):
			return np.stack([x + 0 * z, 1.526 + y * np.cos(lean) + z * np.sin(lean), -0.024 - y * np.sin(lean) + z * np.cos(lean)], -1)
		def ring(r, h, wave=0.0):
			return place(r * np.sin(a), h + wave * np.cos(2 * a + 0.4) + 0 * a, r * 1.04 * np.cos(a))
		rows = [ring(*p) for p in ((0.112, -0.004), (0.180, -0.010, 0.006), (0.246, -0.020, 0.016), (0.250, -0.014, 0.016), (0.184, 0.000, 0.006), (0.127, 0.008), (0.124, 0.022), (0.120, 0.046), (0.114, 0.078), (0.098, 0.096), (0.060, 0.102), (0.012, 0.100))]
		def paint(b):
			b.fill(o.trim)
			for k in range(22):	# plaited in rounds
				b.box(0, k / 22, 1, 0.013, dark(o.trim, 0.26) if k % 2 else light(o.trim, 0.35), 0.55)
			b.box(0, 0.0, 1, 0.15, dark(o.trim, 0.22), 0.6)
			b.box(0, 0.475, 1, 0.15, o.accent)
		self.on_head.grid(closed_ends(np.array(rows), False), self.head, self.atlas.part(160, 128, paint))
		leaf = self.atlas.part(24, 32, lambda b: (b.fill("#6fbf4f"), b.line([(0.5, 0), (0.5, 1)], "#c8f09a", 0.12)))
		for turn, long in ((-0.5, 0.075), (0.25, 0.095), (0.95, 0.070)):
			x, z = 0.122 * np.sin(0.85), 0.124 * np.cos(0.85)
			path = bend([place(np.float64(x + r * np.sin(turn) * 0.9), np.float64(0.028 + r * np.cos(turn)), np.float64(z + r * 0.25)) for r in (0.0, long * 0.5, long)], 7)
			self.on_head.grid(closed_ends(tube(path, np.array([0.004, 0.012, 0.017, 0.018, 0.014, 0.008, 0.001]), 0.003, 6, up=(0.75, 0.1, 0.66))), self.head, leaf)

	def extra_bib(self):
		"""A long apron with a bib, over trousers. Something grows in its pocket."""
		o = self.o
		def paint(b):
			b.fill(o.accent)
			b.fade(dark(o.accent, 0.35), 0.12, 0.0, 0, 0.5)
			b.line([(0.03, 0), (0.03, 0.97), (0.97, 0.97), (0.97, 0)], light(o.accent, 0.35), 0.022)
			for x in (0.22, 0.60):
				b.box(x, 0.24, 0.20, 0.30, dark(o.accent, 0.20))
				b.box(x, 0.24, 0.20, 0.035, o.trim)
		plain = self.atlas.plain(o.accent)
		bib = self.atlas.part(64, 64, lambda b: (b.fill(o.accent), b.line([(0.03, 1), (0.03, 0.03), (0.97, 0.03), (0.97, 1)], light(o.accent, 0.35), 0.045)))
		self.on_trunk([(1.135, -25, 25), (1.08, -30, 30), (1.00, -46, 46), (0.935, -66, 66)], 0.0145, 0.004, bib, cols=11, rows=9)
		for m in (1, -1):
			self.on_trunk([(1.236, m * 34, m * 58), (1.205, m * 26, m * 38), (1.165, m * 19, m * 27), (1.125, m * 17, m * 24)], 0.0125, 0.004, plain, cols=3)
		angle = np.linspace(-np.pi, np.pi, 24, endpoint=False)
		band = self.body.trunk(angle[None], np.array([0.958, 0.955, 0.930, 0.927])[:, None], np.array([0.004, 0.021, 0.024, 0.006])[:, None])
		self.m.grid(band, self.body.trunk_weights(band), self.plain["shoe"])
		# Each half of the long part goes with its thigh, or a bent knee would come through.
		top, end = 0.935, 0.53
		t = np.linspace(0, 1, 9)
		y = top + (end - top) * t
		angle = np.radians(np.linspace(-78, 78, 15))
		hold = self.body.trunk(angle[None], np.maximum(y, 0.81)[:, None], 0.021)
		out = unit(hold * [1, 0, 1])
		points = hold + out * (0.062 * t ** 1.2)[:, None, None] + out * (0.006 * np.cos(angle * 6)[None] * t[:, None])[..., None]
		points[..., 1] = y[:, None] + 0.020 * t[:, None] * (np.abs(angle) / angle.max())[None] ** 3
		share = smooth(-0.075, 0.075, points[..., 0])[..., None]
		left, right = (self.body.leg_weights(tag, np.maximum(y, 0.64))[:, None] for tag in "LR")
		weights = left * share + right * (1 - share)
		self.m.grid(points, weights, self.atlas.part(128, 128, paint), closed=False, out=(0, 0, 1))
		self.m.grid(points - out * 0.004, weights, self.atlas.plain(dark(o.accent, 0.35)), closed=False, out=(0, 0, -1))
		# The pocket on the chest, and who lives there.
		self.on_trunk([(1.075, 4, 30), (1.045, 4, 31), (1.010, 6, 31)], 0.0205, 0.006, self.atlas.part(32, 32, lambda b: (b.fill(dark(o.accent, 0.20)), b.box(0, 0, 1, 0.14, o.trim))), cols=4, rows=4)
		root = self.body.trunk(np.radians(17), 1.070, 0.017)
		bone = self.body.trunk_weights(root[None])[0]
		green = self.atlas.part(24, 32, lambda b: (b.fill("#6fbf4f"), b.line([(0.5, 0), (0.5, 1)], "#c8f09a", 0.14)))
		tip = root + [0.002, 0.056, 0.014]
		self.m.grid(closed_ends(tube(bend([root, root + [0, 0.028, 0.008], tip], 5), 0.0030, None, 6)), bone, green)
		for x, high in ((0.042, 0.024), (-0.040, 0.032)):
			path = bend([tip, tip + [x * 0.55, high, 0.006], tip + [x, high * 0.8, 0.010]], 7)
			self.m.grid(closed_ends(tube(path, np.array([0.002, 0.011, 0.018, 0.0195, 0.016, 0.009, 0.001]), 0.0025, 6, up=(0, 0.35, 1))), bone, green)

	def extra_muffs(self):
		"""Ear muffs, for whoever works beside a great bell. Nothing else gets through either."""
		a = np.radians(np.linspace(-90, 90, 17))
		path = np.stack([0.130 * np.sin(a), 1.405 + 0.192 * np.cos(a), -0.012 + 0 * a], -1)
		self.on_head.grid(closed_ends(tube(path, 0.011, 0.006, 6, up=unit(path - [0, 1.405, -0.012]))), self.head, self.plain["trim"])
		plush = self.atlas.part(48, 48, lambda b: (b.fill(self.o.second), b.fade(light(self.o.second, 0.35), 0.35, 0.75, 0, 0.7), [b.line([(x, 0), (x + 0.04, 1)], dark(self.o.second, 0.30), 0.012, 0.5) for x in np.linspace(0.04, 0.96, 12)]))
		for m in (1, -1):
			def along(*places):
				return np.array([[m * x, 1.402, -0.010] for x in places])
			self.on_head.grid(closed_ends(tube(along(0.104, 0.108, 0.118, 0.132, 0.146, 0.155, 0.159), np.array([0.030, 0.043, 0.052, 0.054, 0.048, 0.034, 0.016]), None, 16, up=(0, 1, 0))), self.head, plush)
			self.on_head.grid(closed_ends(tube(along(0.152, 0.162, 0.166), np.array([0.023, 0.023, 0.015]), None, 12, up=(0, 1, 0))), self.head, self.plain["trim"])

	def dial(self, centre, out, radius, hour, minute, weights):
		"""A watch that shows its face to `out`."""
		o, out = self.o, unit(out)
		side = unit(np.cross([0, 1.0, 0], out))
		up, a = np.cross(out, side), np.linspace(0, 2 * np.pi, 14, endpoint=False)

		def ring(r, lift):
			return centre + out * lift + radius * r * (side * np.cos(a)[:, None] + up * np.sin(a)[:, None])

		def paint(b):
			b.fill(o.shirt)
			for k in range(12):
				b.dot(0.5 + 0.38 * np.sin(np.pi / 6 * k), 0.5 - 0.38 * np.cos(np.pi / 6 * k), 0.035, 0.035, dark(o.main, 0.2))
			for turns, length, wide in ((hour / 12 + minute / 720, 0.22, 0.10), (minute / 60, 0.34, 0.065)):
				b.line([(0.5, 0.5), (0.5 + length * np.sin(2 * np.pi * turns), 0.5 - length * np.cos(2 * np.pi * turns))], dark(o.main, 0.5), wide)

		u0, v0, u1, v1 = self.atlas.part(32, 32, paint)
		face = np.array([ring(r, 0.0065) for r in (0.0, 0.84)])
		face = np.concatenate([face, face[:, :1]], axis=1)
		flat = (face - centre) / radius / 0.84 / 2
		self.m.grid(face, weights, closed=False, out=out, uvs=np.stack([u0 + (u1 - u0) * (0.5 + flat @ side), v0 + (v1 - v0) * (0.5 - flat @ up)], -1))
		self.m.grid(np.array([ring(*at) for at in ((0.80, 0.006), (0.90, 0.0095), (1.0, 0.006), (1.0, 0.0), (0.7, -0.002))]), weights, self.plain["trim"])

	def extra_watches(self):
		"""Five on chains over the waistcoat and two on the right arm, and no two of them agree."""
		body = self.body
		for degrees, y, radius, hour, minute, button in ((24, 1.055, 0.029, 4, 10, (2, 1.085)), (-25, 1.060, 0.025, 9, 40, (-3, 1.085)), (-19, 0.975, 0.032, 12, 0, (2, 1.010)), (30, 0.960, 0.026, 2, 50, (2, 1.010)), (-50, 0.925, 0.024, 7, 20, (-30, 0.990))):
			centre = body.trunk(np.radians(degrees), y, 0.017)
			bone = body.trunk_weights(centre[None])[0]
			self.dial(centre, [np.sin(np.radians(degrees)), 0, np.cos(np.radians(degrees))], radius, hour, minute, bone)
			t = np.linspace(0, 1, 9)	# the chain sags on its way to a button
			top = y + radius
			chain = body.trunk(np.radians(degrees + (button[0] - degrees) * t), top + (button[1] - top) * t - 0.030 * np.sin(np.pi * t), 0.0165 + 0.004 * np.sin(np.pi * t))
			self.m.grid(closed_ends(tube(chain, 0.0030, None, 5, up=(0, 0, 1))), body.trunk_weights(np.concatenate([chain[:1], chain, chain[-1:]])), self.plain["trim"])
		for at, width, hour, minute in ((1.42, 0.0325, 6, 30), (1.70, 0.0290, 10, 5)):
			t = np.array([at, at + 0.05, at + 0.10])
			self.cuff("R", at, at + 0.10, width, self.plain["shoe"])
			path = body.arm_point("R", t)
			along = unit(path[-1] - path[0])
			out = unit(np.array([0, 0, 1.0]) - along * along[2])
			self.dial(path[1] + out * width, out, 0.027, hour, minute, body.arm_weights("R", t[1:2])[0])

	def extra_pots(self):
		"""Three tins of paint hang from the belt, and a small brush holds each tail."""
		o = self.o
		bone, tin = self.s.one("Bip001 Pelvis"), self.atlas.plain("#d5dbe8")
		angle = np.linspace(-np.pi, np.pi, 24, endpoint=False)
		belt = self.body.trunk(angle[None], np.array([0.938, 0.935, 0.912, 0.909])[:, None] + 0.010 * np.sin(angle)[None], np.array([0.010, 0.026, 0.030, 0.012])[:, None])
		self.m.grid(belt, self.body.trunk_weights(belt), self.plain["trim"])
		a = np.linspace(0, 2 * np.pi, 14, endpoint=False)
		for k, colour in enumerate((o.accent, o.trim, o.second)):
			turn = -np.radians(34 + 31 * k)
			hook, centre = self.body.trunk(turn, 0.915, 0.034), self.body.trunk(turn, 0.842, 0.068)
			def label(b, colour=colour, k=k):
				b.fill("#d5dbe8")
				b.box(0, 0.34, 1, 0.40, colour)
				for x in (0.08, 0.30, 0.46, 0.71, 0.90):	# what ran over
					b.line([(x, 0), (x, 0.16 + 0.13 * ((k + int(9 * x)) % 3))], colour, 0.075)
			side = np.array([(0.0275, 0.031), (0.0300, 0.030), (0.0285, 0.024), (0.0285, -0.024), (0.0300, -0.030), (0.0200, -0.031)])
			rows = centre + np.stack([side[:, :1] * np.sin(a), side[:, 1:] + 0 * a, side[:, :1] * np.cos(a)], -1)
			self.m.grid(closed_ends(rows, False, True), bone, self.atlas.part(64, 32, label))
			wet = centre + np.stack([np.array([[0.027], [0.012]]) * np.sin(a), np.array([[0.030], [0.033]]) + 0 * a, np.array([[0.027], [0.012]]) * np.cos(a)], -1)
			self.m.grid(closed_ends(wet, False, True), bone, self.atlas.plain(colour), out=(0, 1, 0))
			out = unit(centre * [1, 0, 1])
			along = np.array([out[2], 0, -out[0]])
			wire = bend([centre + along * 0.029 + [0, 0.026, 0], hook + along * 0.014, hook - along * 0.014, centre - along * 0.029 + [0, 0.026, 0]], 9)
			self.m.grid(closed_ends(tube(wire, 0.0026, None, 5, up=tuple(out))), bone, tin)
		for m, colour in ((1, o.second), (-1, o.trim)):
			knot, d = np.array([m * 0.098, 1.524, -0.044]), unit(np.array([m * 0.42, 0.62, 0.34]))
			for start, end, width, area in ((-0.075, 0.050, (0.0036, 0.0052), self.plain["skirt"]), (0.048, 0.064, (0.0064, 0.0064), tin), (0.062, 0.102, (0.0066, 0.0105, 0.0075, 0.001), self.atlas.plain(colour))):
				path = knot + d * np.linspace(start, end, len(width))[:, None]
				self.on_head.grid(closed_ends(tube(path, np.array(width), None, 7, up=(0, 0, 1))), self.head, area)
			band = knot + unit(np.array([m * 0.9, 0.1, -0.1])) * np.array([-0.006, -0.004, 0.012, 0.014])[:, None]
			self.on_head.grid(closed_ends(tube(band, np.array([0.014, 0.020, 0.020, 0.014]), None, 12, up=(0, 1, 0))), self.head, self.plain["accent"])

	def extra_furs(self):
		"""White fur round the shoulders, the wrists and the boots; the coat's hem has its own."""
		o, s, body = self.o, self.s, self.body
		fur = self.atlas.part(24, 64, lambda b: (b.fill(o.second), b.fade("#8fb2e6", 0.50, 0.0, 0, 0.75)))
		for count, gap, lift, places in ((20, 24, 0.0, ((1.238, 0.060, 0.052), (1.232, 0.108, 0.082), (1.196, 0.150, 0.112), (1.140, 0.168, 0.124))),
				(17, 16, 0.010, ((1.246, 0.040, 0.040), (1.264, 0.078, 0.066), (1.236, 0.122, 0.094), (1.188, 0.142, 0.108)))):
			for k, a in enumerate(np.radians(np.linspace(gap, 360 - gap, count))):
				high, wide, deep = np.array(places).T
				way = np.stack([wide * np.sin(a), high + 0.018 * (1 - np.cos(a)) / 2 + lift, deep * np.cos(a) - 0.012], -1)
				way[-1, 1] -= 0.012 * (k % 2)
				out = unit(np.array([np.sin(a), 0.8, np.cos(a)]))
				w = np.array([0.018, 0.031, 0.034, 0.027, 0.003])
				rows = closed_ends(tube(bend(way, 5), w, w * 0.62, 6, up=out))
				m, tag = (1, "L") if np.sin(a) > 0 else (-1, "R")
				share = 0.50 * smooth(0.05, 0.13, m * rows[..., 0])[..., None]
				self.m.grid(rows, s.one("Bip001 Spine2") * (1 - share) + share * (0.45 * s.one(f"Bip001 {tag} UpperArm") + 0.55 * s.one(f"Bip001 {tag} Clavicle")), fur)
		puff = np.array([0.0, 0.017, 0.023, 0.017, 0.0])
		plain = self.plain["second"]
		for tag, m in SIDES:
			t = np.array([1.66, 1.69, 1.76, 1.83, 1.86])
			self.m.grid(tube(body.arm_point(tag, t), 0.033 + puff, None, 12), body.arm_weights(tag, t), plain)
			y = o.boots + np.array([0.034, 0.026, 0.0, -0.026, -0.034])
			w = body.leg_width(y) + 0.012 + puff
			self.m.grid(tube(body.leg_point(tag, y), w, w * 1.04, 12, turn=np.pi), body.leg_weights(tag, y), plain)
		centre = self.front_of_chest(1.168, 0.044)
		for turn in range(3):	# a crystal flake holds it
			q = np.pi / 3 * turn + np.pi / 6
			d = np.array([np.cos(q), np.sin(q), 0]) * 0.034
			self.m.grid(closed_ends(tube(np.array([centre - d, centre - d * 0.6, centre + d * 0.6, centre + d]), np.array([0.002, 0.0075, 0.0075, 0.002]), 0.006, 6, up=(0, 0, 1))), s.one("Bip001 Spine2"), self.plain["trim"])

	def extra_tiara(self):
		"""Ice that has grown into a crown: tall in the middle, and lower towards the ears."""
		o = self.o
		middle = np.array([0, 1.440, -0.006])
		def at(q, lift):
			"""On an arch over the head that leans forward; the angle counts from the top."""
			d = np.stack([np.sin(q), np.cos(q) * 0.82, np.cos(q) * 0.57], -1)
			return middle + d / np.sqrt(np.sum((d / [0.1045 + lift, 0.1200 + lift, 0.1080 + lift]) ** 2, axis=-1, keepdims=True)), d
		band, out = at(np.radians(np.linspace(-62, 62, 15)), 0.030)
		self.on_head.grid(closed_ends(tube(band, 0.0085, 0.0055, 6, up=out)), self.head, self.plain["trim"])
		ice = self.atlas.part(32, 64, lambda b: (b.fill("#6fc4ff"), b.fade("#ffffff", 0.35, 1.0, 0, 1), b.box(0, 0, 0.16, 1, "#ffffff", 0.8), b.box(0.5, 0, 0.16, 1, "#ffffff", 0.8)))
		for k in range(-5, 6):
			root, out = at(np.radians(11.5 * k), 0.026)
			high = (0.088, 0.046, 0.066, 0.032, 0.044, 0.024)[abs(k)]
			way = unit(out * [1, 0.7, 0.35] + [0, 0.75, 0])
			self.on_head.grid(closed_ends(tube(np.array([root, root + way * high * 0.35, root + way * high * 0.72, root + way * high]), np.array([0.0075, 0.0105, 0.0085, 0.0006]), None, 6, up=(0, 0, 1))), self.head, ice)

	def extra_ears(self):
		"""Cat ears on the hair."""
		o = self.o
		for m in (1, -1):
			root = np.array([m * 0.062, 1.545, -0.005])
			tip = root + [m * 0.034, 0.090, -0.006]
			path = bend([root, (root + tip) / 2 + [m * 0.008, 0, 0], tip], 6)
			w = np.array([0.040, 0.038, 0.032, 0.023, 0.013, 0.002])
			area = self.atlas.part(32, 32, lambda b: (b.fill(o.main), b.poly([(0.36, 0.0), (0.64, 0.0), (0.5, 0.85)], o.accent)))
			self.on_head.grid(closed_ends(tube(path, w, w * 0.45, 8, up=(0, 0, 1), turn=np.pi), True, True), self.head, area)

	def extra_ribbons(self):
		for m in (1, -1):
			self.bow((m * 0.088, 1.515, -0.055), 0.050, self.plain["accent"], self.plain["trim"], self.head, 1.0, self.on_head, out=(m * 0.9, 0.25, 0.25))

	def extra_headribbon(self):
		self.bow((0, 1.505, -0.138), 0.074, self.plain["accent"], self.plain["trim"], self.head, 1.1, self.on_head, out=(0, 0.25, -1))

	def extra_band(self):
		"""A hair band over the crown."""
		a = np.radians(np.linspace(-98, 98, 17))
		path = np.stack([0.1235 * np.sin(a), 1.438 + 0.1420 * np.cos(a), 0.020 + 0.012 * np.cos(a)], -1)
		self.on_head.grid(closed_ends(tube(path, 0.010, 0.005, 6, up=unit(path - [0, 1.438, 0.02]))), self.head, self.plain["accent"])

	def extra_headband(self):
		"""A cloth tied round the forehead, with its ends at the back."""
		a = np.linspace(0, 2 * np.pi, 21)[:-1]
		back = (1 - np.cos(a)) / 2
		def ring(lift, rise):
			return np.stack([(0.1010 + lift + 0.016 * back) * np.sin(a), 1.4790 + 0.012 * back + rise + 0 * a, (0.1010 + lift + 0.020 * back) * np.cos(a) - 0.004], -1)
		self.on_head.grid(np.array([ring(-0.004, 0.0115), ring(0.003, 0.0105), ring(0.0045, 0.0), ring(0.003, -0.0105), ring(-0.004, -0.0115)]), self.head, self.plain["accent"])
		for m in (1, -1):
			path = np.array([(0, 1.489, -0.124), (m * 0.014, 1.470, -0.142), (m * 0.028, 1.425, -0.150)])
			self.on_head.grid(closed_ends(tube(path, np.array([0.006, 0.011, 0.013]), 0.003, 6, up=(0, 0, -1))), self.head, self.plain["accent"])

	def extra_flower(self):
		o = self.o
		centre = np.array([0.098, 1.505, 0.045])
		out = unit(np.array([0.85, 0.25, 0.5]))
		side = unit(np.cross([0, 1, 0], out))
		up = np.cross(out, side)
		for k in range(5):
			a = 2 * np.pi * k / 5
			d = side * np.cos(a) + up * np.sin(a)
			path = np.array([centre, centre + d * 0.014 + out * 0.008, centre + d * 0.028 + out * 0.006, centre + d * 0.034])
			self.on_head.grid(closed_ends(tube(path, np.array([0.005, 0.013, 0.013, 0.004]), 0.004, 6, up=out)), self.head, self.plain["accent"])
		self.box(centre + out * 0.010, (0.007, 0.007, 0.007), self.plain["trim"], self.head, 1.0, self.on_head)

	def extra_rockets(self):
		"""Small ones in loops across the chest, three large ones on the back. One of them is a pencil."""
		o = self.o
		lift = np.linspace(0.010, 0.030, 12)[:, None]
		leather = self.atlas.part(16, 96, lambda b: (b.fill(o.shoe), [b.box(0, y, 1, 0.020, light(o.shoe, 0.35)) for y in np.linspace(0.08, 0.92, 12)]))
		for places in (((1.232, -46, -26), (1.16, -26, -8), (1.05, 14, 30), (0.96, 52, 66)), ((1.232, -150, -130), (1.16, -170, -152), (1.05, -212, -196), (0.96, -252, -238))):
			self.on_trunk(places, lift, 0.004, leather, rows=12)

		def rocket(root, along, size, width, stick, colour, cap):
			def paint(b):
				b.fill("#d8a868")
				b.box(0, 0.38, 1, 0.24, colour)
				b.box(0, 0.47, 1, 0.05, o.second)
				b.box(0, 0.62, 1, 0.40, cap)
			along = unit(np.array(along, float))
			path = root + along * np.array([-stick, -0.003, 0, size, size + 0.001, size + 2.6 * width])[:, None]
			rows = tube(path, np.array([0.18, 0.18, 1.0, 1.0, 1.35, 0.04]) * width + 0.0008, None, 9, up=(0.1, 0, 1))
			self.m.grid(closed_ends(rows), self.body.trunk_weights(root[None])[0], self.atlas.part(12, 64, paint))

		colours = ((o.trim, o.accent), (o.accent, o.trim), (o.second, o.accent), ("#8a5ad8", o.trim))
		for k, (y, turn) in enumerate(((1.170, -20), (1.122, -5), (1.076, 12), (1.030, 31))):
			rocket(self.body.trunk(np.radians(turn), y - 0.020, 0.030), (0.42, 0.9, 0.08), 0.036, 0.0105, 0.016, *colours[k])
		back = self.body.trunk(np.pi, 1.10, 0.045)
		for k, (x, y, lean) in enumerate(((0.004, 0.000, 0.40), (0.052, -0.012, 0.62), (0.098, -0.045, 0.86))):
			rocket(back + [x, y, 0], (lean, 1.0, -0.10), 0.185, 0.0265, 0.10, *colours[k])

	def extra_goggles(self):
		"""Pushed up into the hair. They were not there in time for the brows."""
		o = self.o
		a = np.linspace(-180, 180, 29)
		back = (1 - np.cos(np.radians(a))) / 2
		strap = on_head(a, 54 + 34 * back, 0.035 + 0.006 * back)
		out = unit(strap - [0, 1.44, -0.006])
		self.on_head.grid(tube(strap, 0.0125, 0.0045, 6, up=out), self.head, self.plain["shoe"])
		glass = self.atlas.part(32, 24, lambda b: (b.fill("#ff8a1e"), b.fade("#ffe08a", 0.45, 1.0, 0, 0.9), b.box(0.10, 0.0, 0.14, 1, "#ffffff", 0.55)))
		for m in (1, -1):
			centre, look = on_head(np.float64(m * 23.0), np.float64(54.0), np.float64(0.043)), unit(np.array([m * 0.30, 0.34, 1.0]))
			for places, widths, area in (((-0.018, 0.000, 0.010, 0.0135, 0.0140), (0.030, 0.0375, 0.0385, 0.0370, 0.0290), self.plain["trim"]), ((0.010, 0.0150, 0.0185), (0.0300, 0.0285, 0.0130), glass)):
				self.on_head.grid(closed_ends(tube(centre + look * np.array(places)[:, None], np.array(widths), None, 16, up=(0, 1, 0))), self.head, area)
		self.box(on_head(np.float64(0), np.float64(55.0), np.float64(0.044)), (0.012, 0.007, 0.007), self.plain["trim"], self.head, 0.6, self.on_head)

	def extra_glasses(self):
		frame = self.atlas.plain(self.o.accent)
		a = np.linspace(0, 2 * np.pi, 21)
		def front(x, y):
			return np.stack([x, y, 0.113 - 4.6 * x * x], -1)
		for m in (1, -1):
			self.on_head.grid(tube(front(m * 0.0455 + 0.0350 * np.cos(a), 1.3895 + 0.0290 * np.sin(a)), 0.0017, None, 5, up=(0, 0, 1)), self.head, frame)
			arm = np.array([[m * 0.0800, 1.395, 0.083], [m * 0.0930, 1.398, 0.055], [m * 0.0960, 1.400, 0.020]])
			self.on_head.grid(closed_ends(tube(arm, 0.0017, None, 5, up=(0, 1, 0))), self.head, frame)
		bridge = front(np.array([-0.0115, 0, 0.0115]), np.array([1.394, 1.398, 1.394]))
		self.on_head.grid(closed_ends(tube(bridge, 0.0017, None, 5)), self.head, frame)

	def extra_headset(self):
		a = np.radians(np.linspace(-90, 90, 15))
		path = np.stack([0.132 * np.sin(a), 1.405 + 0.182 * np.cos(a), -0.014 + 0 * a], -1)
		self.on_head.grid(closed_ends(tube(path, 0.010, 0.006, 6, up=(1, 0.3, 0))), self.head, self.plain["second"])
		for m in (1, -1):
			for x, r, area in ((0.112, 0.034, "dark"), (0.126, 0.036, "second"), (0.138, 0.026, "accent")):
				p = np.array([[m * (x - 0.006), 1.402, -0.012], [m * (x - 0.004), 1.402, -0.012], [m * (x + 0.006), 1.402, -0.012], [m * (x + 0.009), 1.402, -0.012]])
				self.on_head.grid(closed_ends(tube(p, np.array([r * 0.85, r, r, r * 0.8]), None, 12, up=(0, 1, 0))), self.head, self.plain[area])

	def extra_horns(self):
		for m in (1, -1):
			path = bend([(m * 0.066, 1.535, 0.030), (m * 0.098, 1.590, 0.035), (m * 0.118, 1.630, 0.010), (m * 0.108, 1.665, -0.020)], 9)
			w = np.linspace(0.019, 0.002, 9)
			self.on_head.grid(closed_ends(tube(path, w, None, 8, up=(0, 0, 1))), self.head, self.atlas.part(16, 48, lambda b: (b.fill(self.o.trim), [b.box(0, y, 1, 0.04, dark(self.o.trim, 0.4)) for y in np.linspace(0.1, 0.9, 8)])))
