"""Hair of single shaped locks that lie on the head like tiles and end in points, over a cap that hides the skin."""
from dataclasses import dataclass
import numpy as np
from curves import bend, smooth, through, unit
from face import CHIN
from kinds import methods, pick
from mesh import closed_ends, frames
from paint import dark, light, mix

CENTRE = np.array([0, CHIN + 0.142, -0.006])
RADII = np.array([0.1045, 0.1200, 0.1080])


@dataclass
class HairLook:
	colour: str = "#c8403c"
	tip: str = ""			# colour of the tips, when they differ
	dip: tuple = (0.50, 0.92)	# where along a long lock that colour begins and is full: short hair ends at 0.4
	pots: tuple = ()			# colours of the tips of the left and of the right tail, when they differ from the others
	streak: str = ""		# a strand of another colour
	fringe: str = "parted"	# parted, straight, swept, curtain, wild, raised, cropped
	sides: float = 0.20		# length of the locks before the ears; 0 leaves the ears free
	back: str = "long"		# long, bob, bowl, short, spiky, none
	length: float = 0.42	# from the nape down
	tails: str = ""			# "", twin, pony, side, braid, plaits, buns, low
	volume: float = 1.0
	wave: float = 0.0
	ahoge: bool = False
	seed: int = 1
	ends: tuple = ()			# where the tails begin and end, the left one


def on_head(azimuth, angle, lift):
	"""
	A point on the hair's surface. The angle counts from the crown in degrees; past the widest place the hair
	falls straight down, and the angle goes on as a length (1 degree is about 2 mm).
	"""
	a, q = np.radians(azimuth), np.asarray(angle, float)
	over = np.minimum(q, 92.0)
	r = RADII + np.asarray(lift)[..., None]
	x = r[..., 0] * np.sin(np.radians(over)) * np.sin(a)
	z = r[..., 2] * np.sin(np.radians(over)) * np.cos(a)
	y = r[..., 1] * np.cos(np.radians(over)) - 0.002 * np.maximum(q - 92.0, 0)
	return CENTRE + np.stack([x, y, z], axis=-1)


class Hair:
	def __init__(self, mesh, skeleton, look, atlas):
		self.m, self.s, self.look = mesh, skeleton, look
		self.random = np.random.default_rng(look.seed)
		self.head = skeleton.one("Bip001 Head")
		self.area = atlas.part(128, 256, lambda b: self.paint(b, look.colour, look.tip))
		self.dipped = {chain: atlas.part(64, 256, lambda b, pot=pot: self.paint(b, look.colour, pot)) for chain, pot in zip(("tailL", "tailR"), look.pots)}
		self.brass = atlas.part(24, 24, lambda b: (b.fill("#f2bc4a"), b.glow(0.45, 0.4, 0.3, 0.5, "#fff2c0", 0.9))) if look.tails == "plaits" else None
		self.streak = atlas.part(64, 256, lambda b: self.paint(b, look.streak, "")) if look.streak else self.area
		self.cap()
		pick("fringe", look.fringe, methods(self, "fringe_"))()
		self.side_locks()
		if look.back != "none":
			pick("back", look.back, methods(self, "back_"))()
		if look.tails:
			pick("tails", look.tails, methods(self, "tails_"))()
		if look.ahoge:
			way = [(0.0, CHIN + 0.262, -0.01), (0.012, CHIN + 0.315, 0.015), (0.030, CHIN + 0.325, 0.060), (0.026, CHIN + 0.300, 0.085)]
			self.lock(way, 0.011, 0.004, up=(0, 1, -0.3), root=0.6, core=way)

	def paint(self, b, colour, tip):
		"""One lock from root (above) to tip; the band of light runs round the whole head."""
		b.fill(colour)
		b.fade(dark(colour, 0.34), 0.10, 0.0, 0, 0.8)
		if tip:
			b.fade(tip, *self.look.dip)
		else:
			b.fade(light(colour, 0.30, "#ffe9e0"), 0.62, 1.0, 0, 0.55)
		for k in range(9):
			x = (k + 0.5) / 9 + 0.03 * np.sin(k * 5.1)
			b.line([(x, 0.02), (x + 0.02 * np.sin(k * 3), 0.97)], dark(colour, 0.42) if k % 2 else light(colour, 0.25), 0.012, 0.30)
		shine = light(colour, 0.62)
		points = [(0.0, 0.255)]
		for k in range(8):
			x = k / 8
			points += [(x + 0.045, 0.262 - 0.03 * (k % 2)), (x + 0.0625, 0.225 - 0.022 * ((k * 3) % 4) / 3), (x + 0.125, 0.255)]
		points += [(1.0, 0.285)]
		for k in range(8):
			x = 1 - k / 8
			points += [(x - 0.05, 0.280), (x - 0.0625, 0.318 + 0.030 * ((k * 5) % 4) / 3), (x - 0.125, 0.285)]
		b.poly(points, shine, 0.50)

	def weights(self, points, chain):
		"""Locks follow the head at the root and their chain of bones towards the tip."""
		if chain is None:
			return self.head
		s = self.s
		y = points[..., 1]
		def drop(names, start, end):
			return smooth(start, end, y)
		if chain == "back":
			first, second = s.at("Bone_HairBackC")[1], s.at("Bone_HairBackC1")[1]
			x = np.clip(points[..., 0] / 0.07, -1, 1)
			a = smooth(first + 0.01, first - 0.10, y)
			b = smooth(second + 0.07, second - 0.09, y)
			across = np.stack([np.maximum(x, 0), 1 - np.abs(x), np.maximum(-x, 0)], -1)
			amounts = [1 - a] + [a * (1 - b) * across[..., k] for k in range(3)] + [a * b * across[..., k] for k in range(3)]
			names = ["Bip001 Head"] + ["Bone_HairBack" + t for t in "LCR"] + [f"Bone_HairBack{t}1" for t in "LCR"]
			return s.blend(names, np.stack(amounts, -1))
		if chain.startswith("side"):
			name = "Bone_HairSide" + chain[-1]
			a = smooth(s.at(name)[1] + 0.01, s.at(name)[1] - 0.16, y)
			return s.blend(["Bip001 Head", name], np.stack([1 - a, a], -1))
		tag = chain[-1]
		p0, p1 = s.at("Bone_HairTail" + tag), s.at(f"Bone_HairTail{tag}1")
		d = p1 - p0
		t = ((points - p0) @ d) / (d @ d)
		a, b = smooth(-0.1, 0.25, t), smooth(0.6, 1.5, t)
		return s.blend(["Bip001 Head", "Bone_HairTail" + tag, f"Bone_HairTail{tag}1"], np.stack([1 - a, a * (1 - b), a * b], -1))

	def lock(self, points, width, thick=0.010, up=None, chain=None, root=0.75, tip=0.0, rows=9, span=(0.0, 1.0), area=None, belly=0.45, core=None):
		"""
		One lock along a curve: `root` tells how wide it begins, `belly` where it is widest. `up` is the side that
		shows, by default away from the head. `span` is the stretch of the painted lock that it shows.
		The light takes locks for one mass, that around the head or around the line `core`.
		"""
		path = bend(points, rows)
		t = np.linspace(0, 1, rows)
		shape = through([0, belly, 0.82, 1.0], [root, 1.0, 0.50 + 0.3 * tip, max(tip, 0)], t)
		out = unit(path - CENTRE + [0, 0.02, 0]) * [1, 0.45, 1] if up is None else np.asarray(up, float)
		_, side, over = frames(path, out)
		profile = np.array([(-1, -0.20), (-0.60, 0.66), (0, 1.0), (0.60, 0.66), (1, -0.20)])
		rim = (side[:, None] * (profile[:, 0] * width)[None, :, None]
			+ over[:, None] * (profile[:, 1] * thick)[None, :, None])
		grid = path[:, None] + rim * shape[:, None, None]
		u0, v0, u1, v1 = area or self.dipped.get(chain, self.area)
		shift = self.random.random() * 0.5
		cols = np.array([0.0, 0.12, 0.25, 0.38, 0.5, 0.0]) + shift
		v = span[0] + (span[1] - span[0]) * t
		uvs = np.stack(np.broadcast_arrays((u0 + (u1 - u0) * cols)[None], (v0 + (v1 - v0) * v)[:, None]), -1)
		full = np.concatenate([grid, grid[:, :1]], axis=1)
		mass = full - CENTRE if core is None else full - bend(core, rows)[:, None]
		if core is None:
			mass = mass / RADII ** 2
			mass[..., 1] = np.maximum(mass[..., 1], 0)	# below its widest place the hair falls straight
		self.m.grid(grid, self.weights(grid, chain) if chain else self.head, uvs=uvs, mass=unit(mass))
		return full

	def fall(self, azimuths, angles, lifts, width, thick=0.010, chain=None, **more):
		"""A lock that follows the head: its way from the crown is given by directions, angles and lifts."""
		n = 7
		t = np.linspace(0, 1, n)
		k = np.linspace(0, 1, len(azimuths))
		path = on_head(through(k, azimuths, t), through(k, angles, t), through(k, lifts, t) * self.look.volume)
		span = more.pop("span", (min(angles) / 260, min(1.0, max(angles) / 260)))
		return self.lock(path, width, thick, chain=chain, span=span, **more)

	def cap(self):
		"""Closed skull cap; its front edge lies under the fringe."""
		azimuth = np.linspace(-180, 180, 25)[:-1]
		nape = 142 if self.look.back == "gather" else 152	# gathered hair that hung lower would look like a beard from below
		edge = through([0, 40, 72, 92, 120, 180], [50, 54, 72, 96, nape - 14, nape], np.abs(azimuth))
		t = np.linspace(0, 1, 9)[1:, None]
		# On the crown the cap fills the gap between the locks before and behind it, and follows the skull down to the nape.
		lift = 0.0045 + 0.004 * np.sin(np.pi * t) + 0.013 * smooth(50, 8, t * edge) - 0.048 * smooth(95, 150, t * edge)
		points = on_head(azimuth[None] + 0 * t, t * edge[None], lift)
		top = np.broadcast_to(on_head(np.zeros(1), np.zeros(1), np.full(1, 0.0175)), (1, len(azimuth), 3))
		u0, v0, u1, v1 = self.area
		grid = np.concatenate([top, points])
		vv = np.concatenate([np.zeros((1, len(azimuth))), t * edge[None]]) / 260
		uvs = np.stack([np.broadcast_to(np.linspace(u0, u1, len(azimuth) + 1), (len(grid), len(azimuth) + 1)),
			v0 + (v1 - v0) * np.concatenate([vv, vv[:, :1]], 1)], -1)
		self.m.grid(grid, self.head, closed=True, out=None, uvs=uvs)

	# ---- before the forehead ----------------------------------------------------------------------------------

	def fringe_of(self, locks, lift=0.022, root=0.45, thick=0.009):
		"""locks: (where it lies on the forehead, where its tip points, how far down, half width)"""
		for k, (a, tip, end, width) in enumerate(locks):
			height = lift + 0.004 * (k % 2)
			self.fall([a * 0.35, a * 0.85, a, tip], [11, 42, 70, end], [0.010, height, height, 0.011], width, thick, root=root, belly=0.55, rows=10)

	def fringe_parted(self):
		self.fringe_of(((-57, -66, 106, 0.021), (-38, -47, 98, 0.024), (-19, -12, 91, 0.019), (-4, -16, 94, 0.020), (14, 5, 90, 0.019), (31, 38, 97, 0.025), (52, 62, 106, 0.022)))
		self.fall([6, 18, 12], [14, 50, 86], [0.016, 0.031, 0.018], 0.010, 0.006, root=0.3)

	def fringe_straight(self):
		for k, a in enumerate(np.linspace(-58, 58, 7)):
			self.fall([a * 0.5, a * 0.9, a], [10, 50, 91 + 3 * (k % 2) + abs(a) * 0.12], [0.010, 0.022 + 0.003 * (k % 2), 0.012], 0.0215, 0.009, root=0.5, tip=0.50, belly=0.7)
		self.fall([3, 9, 7], [14, 50, 86], [0.016, 0.030, 0.017], 0.008, 0.005, root=0.3)

	def fringe_swept(self):
		for a, end, tip, w in ((-64, 108, -62, 0.020), (-44, 103, -30, 0.024), (-24, 94, 0, 0.027), (-2, 92, 25, 0.027), (20, 96, 48, 0.024), (44, 106, 66, 0.021)):
			self.fall([-32 + a * 0.2, a * 0.8 - 10, a - 2, tip], [14, 40, 66, end], [0.012, 0.028, 0.028, 0.013], w, 0.010, root=0.45, belly=0.52, rows=10)
		self.fall([-28, -14, 12], [20, 54, 90], [0.020, 0.036, 0.022], 0.012, 0.006, root=0.3)

	def fringe_curtain(self):
		for m in (1, -1):
			for a, tip, end, w in ((12, 30, 95, 0.021), (28, 50, 106, 0.024), (46, 66, 118, 0.022)):
				self.fall([m * 3, m * a, m * (a + 8), m * tip], [12, 40, 66, end], [0.012, 0.030, 0.029, 0.015], w, 0.010, root=0.4, belly=0.55, rows=10)
		self.fall([2, 6, 2], [16, 52, 88], [0.014, 0.027, 0.015], 0.012, 0.006, root=0.4)

	def fringe_wild(self):
		for k, (a, tip, end, w) in enumerate(((-64, -76, 108, 0.021), (-44, -34, 101, 0.025), (-22, -34, 90, 0.022), (-4, 10, 96, 0.025), (16, 4, 87, 0.018), (30, 44, 98, 0.025), (54, 46, 103, 0.022))):
			self.fall([a * 0.4, a * 0.8, a, tip], [12, 40, 64, end], [0.012, 0.032 + 0.007 * (k % 2), 0.034, 0.017], w, 0.010, root=0.4, belly=0.48, rows=10)

	def fringe_raised(self):
		"""Brushed up from the forehead, over which the foremost locks fall again."""
		for a, q, tip, width in ((-78, 46, (-0.096, 0.138, -0.050), 0.040), (82, 54, (0.156, 0.076, -0.056), 0.034), (180, 4, (0.018, 0.188, -0.090), 0.042),
				(-125, 34, (-0.092, 0.152, -0.120), 0.040), (125, 34, (0.108, 0.136, -0.120), 0.040), (180, 44, (-0.016, 0.110, -0.180), 0.042),
				(-112, 66, (-0.138, 0.052, -0.100), 0.036), (112, 66, (0.146, 0.034, -0.100), 0.036), (-152, 70, (-0.066, 0.040, -0.172), 0.040), (152, 70, (0.078, 0.026, -0.168), 0.040)):
			root, tip = on_head(a, q, np.float64(0.0)), CENTRE + tip
			out = unit(root - CENTRE)
			self.lock([root - out * 0.03, root + out * 0.012, (root + tip) / 2 + out * 0.016, tip], width, 0.026, up=[0, 0.3, 1] if abs(a) < 90 else [0, 0.3, -1], root=0.9, belly=0.30, tip=-0.6, rows=10, span=(0.10, 0.8))
		for a, tip, width in ((-60, (-0.072, 0.158, 0.004), 0.036), (-34, (-0.004, 0.190, 0.012), 0.040), (-2, (0.074, 0.212, 0.016), 0.044), (32, (0.136, 0.178, 0.004), 0.038), (60, (0.162, 0.122, -0.014), 0.030)):
			low, high, tip = on_head(a * 0.9, 66, np.float64(0.020)), on_head(a, 40, np.float64(0.036)), CENTRE + tip
			self.lock([low, high, (high + tip) / 2 + [0, 0.004, 0.012], tip], width, 0.018, up=[0, 0.4, 1], root=0.1, belly=0.45, tip=-0.4, rows=11, span=(0.30, 0.9))
		for a, tip, end, width in ((-60, -70, 108, 0.021), (-40, -52, 101, 0.025), (-19, -34, 95, 0.025), (2, -12, 91, 0.022), (27, 40, 94, 0.024), (50, 62, 104, 0.023), (-74, -80, 100, 0.024), (72, 78, 100, 0.024)):
			self.fall([a * 0.7 + 4, a * 0.9 + 3, a, tip], [24, 50, 74, end], [0.014, 0.028, 0.025, 0.012], width, 0.011, root=0.6, belly=0.50, rows=11, span=(0.10, 0.72))

	def fringe_blasted(self):
		"""As the last rocket has left it: away from where that was."""
		spikes = [(a, 40, 0.122 + 0.030 * (k % 2), 0.042) for k, a in enumerate((-62, -30, 2, 34, 64))]
		spikes += [(a, 16, 0.162 - 0.034 * (k % 2), 0.046) for k, a in enumerate((-20, 52, 124, 196, 268))]
		spikes += [(a, 58, 0.108 + 0.026 * (k % 2), 0.040) for k, a in enumerate((-96, 96, -130, 130, 180))]
		for k, (a, q, reach, width) in enumerate(spikes):
			root = on_head(a, q, np.float64(0.0))
			out = unit(root - CENTRE)
			tip = root + unit(out + [0.16 * (-1) ** k, 0.30, -0.22]) * reach
			self.lock([root - out * 0.030, root + out * 0.014, (root + tip) / 2 + out * 0.012, tip], width, 0.024, up=[0, 0.3, 1] if abs(a) < 90 else [0, 0.3, -1], root=0.9, belly=0.30, tip=-0.6, rows=10, span=(0.10, 0.76))
		for k, (a, tip, end, width) in enumerate(((-66, -84, 103, 0.022), (-46, -62, 93, 0.024), (-25, -40, 86, 0.024), (-4, -20, 90, 0.021), (15, 26, 84, 0.022), (36, 52, 91, 0.025), (59, 78, 101, 0.023))):
			self.fall([a * 0.5, a * 0.85, a, tip], [26, 48, 68, end], [0.010, 0.024 + 0.004 * (k % 2), 0.026, 0.022], width, 0.010, root=0.5, belly=0.45, rows=10, span=(0.12, 0.64))

	def fringe_cropped(self):
		"""Too short to fall into anybody's eyes."""
		for layer, (count, end, lift) in enumerate(((10, 71, 0.010), (8, 58, 0.017))):
			for k, a in enumerate(np.linspace(-70, 70, count)):
				self.fall([a * 0.5, a * 0.9, a, a + 5 * (-1) ** k], [8, 32, end - 16, end + 4 * (k % 2) + 22 * smooth(48, 72, abs(a))], [0.008, lift + 0.004, lift + 0.004, lift * 0.7], 0.0185, 0.009, root=0.6, belly=0.6, rows=8, span=(0.05, 0.5))

	def side_locks(self):
		"""They frame the face before the ears; longer ones rest on the chest."""
		length = 62 + self.look.sides / 0.002
		wave = self.look.wave
		for m, tag in ((1, "L"), (-1, "R")):
			if not self.look.sides:	# sideburns
				self.fall([m * 74, m * 84, m * 86, m * 82], [22, 60, 86, 104], [0.008, 0.012, 0.009, 0.003], 0.020, 0.008, root=0.5, rows=8, belly=0.5)
				continue
			self.fall([m * 40, m * 58, m * 63, m * (60 + 10 * wave), m * 56], [20, 60, 92, (96 + length) / 2 + 8, length], [0.010, 0.022, 0.020, 0.016 + 0.010 * wave, 0.012],
				0.0175, 0.010, chain="side" + tag, root=0.5, rows=11, belly=0.5)
			self.fall([m * 52, m * 72, m * 79, m * (78 - 10 * wave), m * 74], [20, 62, 96, (92 + length) / 2, length * 0.86], [0.010, 0.020, 0.022, 0.020 + 0.008 * wave, 0.015],
				0.0215, 0.011, chain="side" + tag, root=0.5, rows=11, belly=0.5, area=self.streak if m > 0 else None)
			self.fall([m * 74, m * 96, m * 98, m * 99], [22, 64, 100, min(length, 118)], [0.009, 0.017, 0.021, 0.014], 0.023, 0.011, root=0.5, rows=8, belly=0.5)

	# ---- the back ---------------------------------------------------------------------------------------------

	def back_long(self):
		length = 118 + self.look.length / 0.002
		wave = 9 * self.look.wave
		for layer, (count, reach, lift, start) in enumerate(((8, 1.0, 0.013, 30), (7, 0.84, 0.024, 14))):
			for k, a in enumerate(np.linspace(-82, 82, count)):
				turn = 180 - a
				end = (length - abs(a) * 0.45) * reach * (0.95 + 0.10 * self.random.random())
				swing = wave * (1 if k % 2 else -1)
				spread = 0.020 + 0.03 * self.look.length
				self.fall([turn + a * 0.45, turn, turn + swing, turn - swing, turn + a * 0.12], [start, 62, 108, (108 + end) / 2, end],
					[0.008, lift, lift + 0.004, lift + spread * 0.5, lift + spread * 0.35], 0.036 - 0.003 * layer, 0.013, chain="back", root=0.45, rows=13, belly=0.5, span=(0.05, 1))

	def back_bowl(self):
		"""As if a pudding mould had been put over it before the cut."""
		self.back_bob(136)

	def back_bob(self, low=160):
		for layer, (count, end, lift, start) in enumerate(((9, low, 0.012, 30), (8, low - 10, 0.024, 12))):
			for k, a in enumerate(np.linspace(-96, 96, count)):
				turn = 180 - a
				self.fall([turn + a * 0.4, turn, turn, turn + a * 0.05], [start, 60, 112, end + 6 * (k % 2)], [0.009, lift + 0.006, lift + 0.012, lift - 0.022],
					0.031, 0.012, chain=None, root=0.5, rows=10, belly=0.55, span=(0.05, 0.62))

	def back_short(self):
		for layer, (count, low, lift, start) in enumerate(((9, 156, 0.006, 40), (8, 132, 0.017, 22), (6, 92, 0.022, 6))):
			for k, a in enumerate(np.linspace(-98 + 8 * layer, 98 - 8 * layer, count)):
				turn = 180 - a
				end = low if self.look.sides else 0.9 * low - max(0.9 * low - 100, 0) * smooth(40, 82, abs(a))	# round free ears, and off the collar
				tuck = (0.012 if layer == 0 else 0.004) + 0.030 * smooth(100, 150, end)
				self.fall([turn + a * 0.4, turn, turn, turn + 6 * (-1) ** k], [start, (start + end) / 2 - 4, end - 18, end + 9 * (k % 2)], [0.008, lift + 0.005, lift + 0.004, lift - tuck],
					0.029, 0.009, root=0.5, rows=8, belly=0.45, span=(0.05, 0.55))

	def back_spiky(self):
		for layer, (count, end, lift, start) in enumerate(((9, 150, 0.004, 40), (8, 122, 0.012, 22), (7, 92, 0.014, -10))):
			for k, a in enumerate(np.linspace(-100 + 8 * layer, 100 - 8 * layer, count)):
				turn, lean = 180 - a, 10 * (-1) ** (k + layer)
				out = (0.004, 0.034, 0.048)[layer] * (0.45 + 1.0 * (abs(a) / 100) ** 2 + 0.2 * self.random.random())
				self.fall([turn + a * 0.4, turn, turn + lean * 0.3, turn + lean], [start, start * 0.5 + end * 0.5 - 4, end - 16, end + 6 * (k % 2)], [0.006, lift + 0.010, lift + 0.010 + out * 0.25, lift + out],
					0.036, 0.019, root=0.6, tip=-0.5, rows=10, belly=0.42, span=(0.05, 0.6))

	def back_gather(self):
		"""Combed up from the nape and the temples to the knots of the tails."""
		x, y, z = self.look.ends[0]
		knot = np.degrees(np.arctan2(abs(x), z))
		high = np.degrees(np.arccos(np.clip((y - CENTRE[1]) / (RADII[1] + 0.012), -1, 1)))
		both = self.look.tails in ("twin", "plaits")
		for layer, (count, low, lift) in enumerate(((15, 139, 0.004), (12, 122, 0.010))):
			for k, a in enumerate(np.linspace(99, 261, count)):
				goal = knot if a < 180 or not both else 360 - knot
				if not both and x == 0:
					goal = 180
				start = low - 34 * smooth(60, 100, abs(a - 180))
				self.fall([a, a * 0.72 + goal * 0.28, a * 0.3 + goal * 0.7, goal], [start, start * 0.62 + high * 0.38, start * 0.25 + high * 0.75, high], [lift - 0.046 * smooth(92, 150, start), lift + 0.002, lift + 0.008, 0.010],
					0.023, 0.009, root=0.30, tip=0.35, rows=8, belly=0.4, span=(0.62, 0.2))

	# ---- gathered hair ----------------------------------------------------------------------------------------

	def bundle(self, tag, start, end, bow, count=6, width=0.026, spread=0.030, rows=12, tip=0.0):
		"""A tail of several locks that leave one knot together and end apart."""
		start, end, bow = (np.asarray(p, float) for p in (start, end, bow))
		along = unit(end - start)
		side = unit(np.cross(along, [0.2, 0.1, 1.0]))
		other = np.cross(along, side)
		wave = self.look.wave
		for k in range(count):
			a = 2 * np.pi * k / count + 0.4
			off = side * np.cos(a) + other * np.sin(a)
			length = 0.84 + 0.16 * self.random.random() if k else 1.0
			middle = (start + end) / 2 + bow
			points = [start + off * 0.006, start * 0.80 + middle * 0.2 + off * spread * 0.75 + bow * 0.25, middle + off * spread * (1 + 0.25 * wave),
				start + (end - start) * length * 0.8 + bow * 0.5 + off * spread * (0.8 - 0.8 * wave), start + (end - start) * length + off * spread * 0.35]
			self.lock(points, width, 0.015, up=off, chain="tail" + tag, root=0.35, tip=tip, rows=rows, belly=0.42, span=(0.12, 1),
				core=[start, start * 0.80 + middle * 0.2 + bow * 0.25, middle, start * 0.2 + end * 0.8 + bow * 0.5, end])

	def tails_twin(self):
		for m, tag in ((1, "L"), (-1, "R")):
			(x, y, z), (ex, ey, ez) = self.look.ends[0], self.look.ends[1]
			self.bundle(tag, (m * x, y, z), (m * ex, ey, ez), (m * 0.055, 0.05, 0))

	def tails_pony(self):
		start, end = self.look.ends
		self.bundle("L", start, end, (0, 0.05, -0.075), count=8, width=0.030, spread=0.036)

	def tails_low(self):
		start, end = self.look.ends
		self.bundle("L", start, end, (0, 0.0, -0.02), count=6, width=0.0155, spread=0.011, tip=-0.5)

	def tails_side(self):
		start, end = self.look.ends
		self.bundle("L", start, end, (0.045, 0.03, 0.01), count=7, width=0.026, spread=0.030)

	def tails_braid(self):
		start, end = self.look.ends
		before = end[2] > 0	# it comes forward over the shoulder
		self.plait("L", start, end, (0.034, 0.012, 0.0) if before else (0, 0, -0.02), (0.4, 0.1, 1) if before else (0, 0.1, -1))

	def tails_tress(self):
		"""A long, thick plait that comes forward over the left shoulder and ends in fur."""
		start, end = (np.asarray(p, float) for p in self.look.ends)
		way = [start, (0.099, 1.292, 0.0), (0.0885, 1.243, 0.094), (0.071, 1.168, 0.125), (0.0585, 1.062, 0.102), end]
		last = self.plait("L", start, end, 0, (0.3, 0.1, 1), way, 18, 0.0275)
		for k in range(9):
			a = 2.4 * k
			off = np.array([np.sin(a), 0.5 - k / 8, np.cos(a)])
			self.lock([last, last + off * 0.022, last + off * 0.040 + [0, -0.010, 0]], 0.017, 0.014, up=off, chain="tailL", root=0.8, rows=5, area=self.streak, span=(0.4, 0.7), core=[last, last])

	def tails_plaits(self):
		"""One on each side, held by a jingle bell."""
		for m, tag in ((1, "L"), (-1, "R")):
			end = self.plait(tag, *(np.multiply(p, (m, 1, 1)) for p in self.look.ends), (m * 0.030, 0, 0))
			q, a = np.linspace(0, np.pi, 7)[:, None], np.linspace(0, 2 * np.pi, 10, endpoint=False)
			ball = end + 0.030 * np.stack([np.sin(q) * np.cos(a), np.cos(q) + 0 * a, np.sin(q) * np.sin(a)], -1)
			self.m.grid(ball, self.weights(ball, "tail" + tag), self.brass)

	def plait(self, tag, start, end, bow, up=(0, 0.1, -1), way=None, count=12, thick=0.024):
		"""Strands in beads that lean to the left and right in turn, and a loose end. Returns where that begins."""
		start, end = (np.asarray(p, float) for p in (start, end))
		path = bend(way or [start, start * 0.6 + end * 0.4 + bow, end], count + 1)
		for k in range(count):
			m = 1 if k % 2 else -1
			size = thick * (1 - 0.35 * k / count)
			a, b = path[k], path[k + 1]
			self.lock([a + [m * 0.016, 0.020, 0], a + [m * 0.020, 0.0, -0.004], b + [-m * 0.004, -0.004, -0.006], b + [-m * 0.012, -0.018, 0]],
				size, 0.018, up=up, chain="tail" + tag, root=0.35, tip=0.1, rows=6, span=(0.3, 0.62), core=[a, b])
		self.bundle(tag, path[-1], path[-1] + [0.0, -0.10, 0.01], (0, 0, 0), count=4, width=0.014, spread=0.012, rows=6)
		return path[-1]

	def tails_buns(self):
		for m in (1, -1):
			knot = np.array([m * 0.070, CHIN + 0.252, -0.030])
			for k in range(7):
				a = 2 * np.pi * k / 7
				off = np.array([np.cos(a), np.sin(a), 0])
				turn = np.array([-np.sin(a), np.cos(a), 0.0])
				self.lock([knot + off * 0.012 + [0, 0, 0.030], knot + off * 0.032 + turn * 0.012 + [0, 0, 0.016], knot + off * 0.036 + turn * 0.022 + [0, 0, -0.010], knot + off * 0.010 + turn * 0.02 + [0, 0, -0.034]],
					0.019, 0.012, up=off, root=0.5, tip=0.3, rows=7, span=(0.1, 0.5), core=[knot, knot])
