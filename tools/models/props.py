"""What figures wear or carry besides clothes and weapons. Each function puts one prop on a mesh, around a given point."""
import numpy as np
from curves import bend
from mesh import closed_ends, tube
from paint import dark, light


class Kit:
	"""Rigid shapes on one bone, placed from an origin; each colour is painted once."""

	def __init__(self, mesh, atlas, weights, origin):
		self.mesh, self.atlas, self.weights, self.origin, self.areas = mesh, atlas, weights, np.asarray(origin, float), {}

	def paint(self, colour):
		if callable(colour):
			return self.atlas.part(48, 48, colour)
		if colour not in self.areas:
			self.areas[colour] = self.atlas.plain(colour)
		return self.areas[colour]

	def rod(self, points, width, colour, depth=None, up=(0, 0, 1), rows=None, sides=8):
		path = np.asarray(points, float) if rows is None else bend(points, rows)
		spread = lambda v: np.interp(np.linspace(0, 1, len(path)), np.linspace(0, 1, np.size(v)), np.atleast_1d(v))
		self.mesh.grid(closed_ends(tube(path + self.origin, spread(width), None if depth is None else spread(depth), sides, up=up)), self.weights, self.paint(colour))

	def lathe(self, centre, profile, colour, sides=16):
		"""profile: (radius, height) from the top down."""
		r, h = np.array(profile, float).T
		a = np.linspace(-np.pi, np.pi, sides, endpoint=False)
		rows = np.stack([r[:, None] * np.sin(a), h[:, None] + 0 * a, r[:, None] * np.cos(a)], -1)
		self.mesh.grid(closed_ends(rows + self.origin + centre), self.weights, self.paint(colour))

	def ball(self, centre, radius, colour, tall=1.0):
		q = np.linspace(0.15, np.pi - 0.15, 8)
		self.lathe(centre, np.stack([radius * np.sin(q), radius * tall * np.cos(q)], -1), colour, 12)

	def ring(self, centre, radius, width, colour, flat=False):
		"""Upright and facing forwards, or lying flat."""
		a = np.linspace(0, 2 * np.pi, 19)
		path = np.stack([np.cos(a), 0 * a, np.sin(a)] if flat else [np.cos(a), np.sin(a), 0 * a], -1) * radius + centre
		self.rod(path, width, colour, up=(0, 1, 0) if flat else (0, 0, 1), sides=6)


# ---- on a pudding, from its top ---------------------------------------------------------------------------------

def strawberry(k, look):
	for j in range(7):
		a = 2 * np.pi * j / 7
		k.ball((0.095 * np.sin(a), 0.012, 0.095 * np.cos(a)), 0.055, "#fffaf4", 0.85)
	seeds = lambda b: (b.fill("#ee3048"), b.fade("#ff8a80", 0.5, 1.0, 0, 0.6), [b.dot((x + 0.5 * (y % 2)) / 9, 0.25 + 0.14 * y, 0.012, 0.025, "#ffe9a0") for x in range(9) for y in range(5)])
	k.lathe((0, 0.04, 0), [(0.012, 0.20), (0.045, 0.175), (0.078, 0.12), (0.094, 0.06), (0.082, 0.015), (0.04, 0.0)], seeds)
	for m in (1, -1):
		k.rod([(m * 0.05, 0.05, -0.03), (m * 0.13, 0.10, -0.03), (m * 0.20, 0.11, -0.02)], [0.008, 0.040, 0.002], "#58b458", 0.006, rows=7)


def cup(k, look):
	k.lathe((0, 0, 0), [(0.16, 0.030), (0.165, 0.022), (0.09, -0.005)], "#fffaf4")
	china = lambda b: (b.fill("#fffaf4"), b.box(0, 0.46, 1, 0.14, "#3f66c0"))
	k.lathe((0, 0.025, 0), [(0.098, 0.130), (0.108, 0.142), (0.110, 0.125), (0.104, 0.08), (0.085, 0.03), (0.05, 0.0)], china)
	k.lathe((0, 0.025, 0), [(0.098, 0.137), (0.098, 0.128)], "#5a3420")
	k.ring((0.128, 0.10, 0), 0.040, 0.011, "#fffaf4")
	k.rod([(-0.02, 0.15, 0), (-0.09, 0.27, -0.01)], 0.008, "#e8b850")
	k.ball((-0.10, 0.285, -0.01), 0.022, "#e8b850", 1.3)


def skewer(k, look):
	k.rod([(-0.02, -0.03, 0), (0.16, 0.36, 0)], 0.007, "#d8b070")
	for t, colour in ((0.26, "#8fd070"), (0.52, "#fffaf0"), (0.78, "#ffa8c0")):
		k.ball((-0.02 + 0.18 * t, -0.03 + 0.39 * t, 0), 0.060, colour)
	k.rod([(-0.02, 0.0, 0.02), (-0.10, 0.10, 0.03), (-0.22, 0.14, 0.03)], [0.006, 0.050, 0.002], "#4fa850", 0.006, rows=8)


def toque(k, look):
	"""A cook's hat, and a neckerchief's colour round it."""
	k.lathe((0, -0.01, 0), [(0.118, 0.110), (0.122, 0.100), (0.124, 0.02), (0.118, 0.0)], "#fffaf4")
	k.ring((0, 0.018, 0), 0.126, 0.014, look.sauce, flat=True)
	for j in range(8):
		a = 2 * np.pi * j / 8
		k.ball((0.085 * np.sin(a), 0.150, 0.085 * np.cos(a)), 0.072, "#fffaf4", 0.95)
	k.ball((0, 0.185, 0), 0.105, "#fffaf4", 0.8)


def embers(k, look):
	"""Flames out of the sauce, and a tray of burnt crumbs."""
	fire = lambda b: (b.fill("#ff4a1e"), b.fade("#ffe25a", 0.8, 0.1))
	k.lathe((0, 0, 0), [(0.15, 0.030), (0.165, 0.018), (0.10, -0.005)], "#4a2a22")
	for x, z, size in ((0, 0, 1.1), (0.075, 0.03, 0.75), (-0.08, 0.02, 0.85), (0.02, -0.07, 0.8)):
		k.rod(np.array([(0, 0, 0), (0.025, 0.09, 0), (-0.015, 0.18, 0), (0.02, 0.28, 0)]) * size + (x, 0.01, z), np.array([0.035, 0.058, 0.028, 0.002]) * size, fire, rows=10)


# ---- on a dummy, from the middle of its head --------------------------------------------------------------------

def horns(k, look):
	k.lathe((0, 0, 0), [(0.02, 0.165), (0.08, 0.150), (0.125, 0.105), (0.142, 0.055)], look.tin)
	k.ring((0, 0.058, 0), 0.140, 0.015, "#e8b850", flat=True)
	for m in (1, -1):
		k.rod([(m * 0.11, 0.10, 0), (m * 0.21, 0.13, 0.01), (m * 0.245, 0.22, 0.02), (m * 0.20, 0.31, 0.03)], [0.042, 0.036, 0.022, 0.002], "#fff2d8", rows=9)
		k.rod([(m * 0.028, 0.018, 0.130), (m * 0.105, 0.046, 0.092)], 0.010, "#3a2a28")


def spectacles(k, look):
	for m in (1, -1):
		k.ring((m * 0.070, 0.0, 0.128), 0.054, 0.007, "#b8862c")
	k.rod([(-0.018, 0.008, 0.134), (0.018, 0.008, 0.134)], 0.006, "#b8862c")
	k.lathe((0, 0, -0.01), [(0.12, 0.098), (0.235, 0.074), (0.235, 0.066), (0.12, 0.070)], look.tin)
	k.rod([(0, 0.08, -0.01), (0, 0.20, -0.015), (0.03, 0.32, -0.02), (0.13, 0.37, -0.02)], [0.125, 0.080, 0.040, 0.004], look.tin, rows=10, sides=12)
	k.ring((0, 0.112, -0.01), 0.114, 0.015, look.mark, flat=True)
	k.ball((0.14, 0.35, -0.02), 0.024, look.mark)


def bandana(k, look):
	k.lathe((0, 0, 0), [(0.02, 0.142), (0.075, 0.124), (0.118, 0.085), (0.135, 0.045)], look.tin)
	k.ring((0, 0.050, 0), 0.130, 0.014, "#fff2d8", flat=True)
	for rise in (0.06, -0.07):
		k.rod([(0.11, 0.05, -0.06), (0.20, 0.05 + rise * 0.3, -0.10), (0.31, 0.04 + rise, -0.12)], [0.012, 0.036, 0.003], look.tin, 0.006, rows=7)
	k.rod([(-0.11, 0.06, 0.05), (-0.16, 0.19, 0.02), (-0.15, 0.34, -0.05)], [0.006, 0.038, 0.002], "#ffd23c", 0.005, rows=8)


def cushions(k, look):
	"""Three, tied on with a ribbon."""
	for j, (colour, radius) in enumerate((("#ffd23c", 0.200), (look.mark, 0.182), ("#f0648a", 0.162))):
		y = 0.135 + 0.088 * j
		k.ball((0.012 * (-1) ** j, y, 0), radius, colour, 0.30)
		k.ring((0.012 * (-1) ** j, y, 0), radius * 0.985, 0.009, "#fffaf0", flat=True)
	for m in (1, -1):
		k.rod([(0, 0.345, 0), (m * 0.16, 0.29, 0), (m * 0.175, 0.13, 0), (m * 0.120, -0.06, 0.02), (0, -0.135, 0.05)], 0.011, "#fffaf0", rows=14)
		k.rod([(0, 0.350, 0), (m * 0.05, 0.41, 0), (m * 0.11, 0.37, 0)], [0.010, 0.036, 0.006], "#fffaf0", 0.010, rows=8)


def plasters(k, look):
	"""A frown, a bump, and a plaster for every blow that it remembers."""
	k.lathe((0, 0, 0), [(0.02, 0.140), (0.075, 0.124), (0.118, 0.085), (0.132, 0.050)], look.tin)
	k.ball((0.045, 0.165, 0.02), 0.058, "#ff8a80", 1.1)
	for x, y, z, d in ((0.045, 0.222, 0.045, 1), (-0.085, -0.035, 0.102, 1), (0.085, -0.060, 0.095, -1)):
		for m in (d, -d):
			k.rod([(x - 0.034, y - 0.022 * m, z), (x + 0.034, y + 0.022 * m, z + 0.004)], 0.013, "#ffe0b8", 0.006)
	for m in (1, -1):
		k.rod([(m * 0.022, 0.016, 0.132), (m * 0.105, 0.058, 0.092)], 0.013, "#3a2a28")


# ---- on a guardian: from the middle of its head, or of its back -------------------------------------------------

def nightcap(k, look):
	stripes = lambda b: (b.fill("#fff8f0"), [b.box(0, y, 1, 0.11, "#5f78d8") for y in (0.08, 0.30, 0.52, 0.74)])
	k.rod([(0, 0.06, 0), (0.01, 0.19, -0.01), (0.10, 0.29, 0), (0.22, 0.25, 0.03), (0.26, 0.14, 0.05)], [0.120, 0.088, 0.055, 0.030, 0.010], stripes, rows=13, sides=12)
	k.ring((0, 0.072, 0), 0.112, 0.028, "#fff8f0", flat=True)
	k.ball((0.262, 0.11, 0.05), 0.046, "#ffe27a")


def alarm(k, look):
	for m in (1, -1):
		k.rod([(m * 0.05, 0.07, 0), (m * 0.11, 0.16, 0)], 0.014, "#8a8fa0")
		k.lathe((m * 0.125, 0.14, 0), [(0.02, 0.085), (0.060, 0.068), (0.088, 0.030), (0.098, 0.0)], "#f0c03c")
		k.ball((m * 0.125, 0.235, 0), 0.017, "#e0503c")
	k.rod([(-0.125, 0.23, 0), (-0.08, 0.31, 0), (0.08, 0.31, 0), (0.125, 0.23, 0)], 0.009, "#8a8fa0", rows=10)
	k.rod([(0, 0.09, 0), (0, 0.20, 0)], 0.008, "#8a8fa0")
	k.ball((0, 0.21, 0), 0.024, "#e0503c")


def flames(k, look):
	fire = lambda b: (b.fill("#ff4a1e"), b.fade("#ffe25a", 0.8, 0.1))
	for x, y, size in ((0, 0.07, 1.25), (0.06, 0.06, 0.85), (-0.06, 0.06, 0.95), (0.27, -0.16, 1.1), (0.34, -0.19, 0.75), (-0.27, -0.16, 1.1), (-0.34, -0.19, 0.75)):
		k.rod(np.array([(0, 0, 0), (0.025, 0.09, 0), (-0.015, 0.18, 0), (0.02, 0.28, 0)]) * size + (x, y, -0.05), np.array([0.035, 0.058, 0.028, 0.002]) * size, fire, rows=10)


def aerial(k, look):
	for m in (1, -1):
		k.ring((m * 0.046, 0.010, 0.118), 0.036, 0.010, look.brass)
		k.ball((m * 0.118, 0.0, 0), 0.040, look.brass)
	k.rod([(0, 0.09, 0), (0, 0.34, 0)], 0.008, "#8a8fa0")
	for y, r in ((0.18, 0.075), (0.24, 0.052)):
		k.ring((0, y, 0), r, 0.009, look.brass, flat=True)
	k.ball((0, 0.35, 0), 0.038, look.glow)


def wings(k, look):
	shard = lambda b: (b.fill(look.moss), b.fade(look.glow, 0.35, 1.0))
	for m in (1, -1):
		for degrees, length in ((24, 0.62), (46, 0.78), (68, 0.70), (90, 0.52)):
			d = np.array([m * np.sin(np.radians(degrees)), np.cos(np.radians(degrees)), -0.15])
			k.rod([d * length * t + (m * 0.08, -0.22, -0.24) for t in (0.1, 0.4, 0.7, 1)], [0.015, 0.050, 0.066, 0.002], shard, 0.012, sides=4)


def halo(k, look):
	centre = np.array([0, 0.04, -0.20])
	k.ring(centre, 0.31, 0.020, look.brass)
	for j in range(-4, 5):
		d = np.array([np.sin(j * 0.4), np.cos(j * 0.4), 0])
		k.rod([centre + d * r for r in (0.31, 0.36, 0.52 - 0.08 * (j % 2))], [0.014, 0.034, 0.002], look.moss if j % 2 else light(look.brass), 0.012, sides=4)


# ---- on a pupil, from the pelvis --------------------------------------------------------------------------------

def spanner(k, look):
	k.ring((-0.118, 0.075, -0.075), 0.014, 0.004, "#e8b850")
	k.rod([(-0.120, 0.065, -0.078), (-0.150, -0.06, -0.095)], 0.011, "#c8d2e0", 0.005)
	for m in (1, -1):
		k.rod([(-0.150, -0.055, -0.095), (-0.155 + m * 0.022, -0.075, -0.096), (-0.160 + m * 0.016, -0.105, -0.098)], [0.010, 0.010, 0.004], "#c8d2e0", 0.005, rows=5)
