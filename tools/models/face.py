"""The head: skin, eyes with lids that really close over them, brows, a mouth, and the blend shapes of all these."""
from dataclasses import dataclass
import numpy as np
from curves import bend, smooth, table, through, unit
from mesh import closed_ends, tube
from paint import dark, light, mix, png_of

CHIN = 1.298	# height of the chin in the rest pose

# height over the chin, half width, front, back, place of the widest point
HEAD = np.array([
	(0.004, 0.015, 0.0800, 0.0520, 0.066),
	(0.009, 0.033, 0.0885, 0.0260, 0.056),
	(0.019, 0.0515, 0.0930, 0.0000, 0.040),
	(0.034, 0.0695, 0.0950, -0.0260, 0.024),
	(0.052, 0.0830, 0.0958, -0.0520, 0.012),
	(0.075, 0.0930, 0.0958, -0.0760, 0.004),
	(0.100, 0.0975, 0.0945, -0.0940, 0.000),
	(0.130, 0.1010, 0.0965, -0.1070, -0.004),
	(0.160, 0.1020, 0.0985, -0.1110, -0.006),
	(0.190, 0.0965, 0.0920, -0.1060, -0.007),
	(0.215, 0.0840, 0.0770, -0.0930, -0.008),
	(0.238, 0.0610, 0.0530, -0.0700, -0.009),
	(0.253, 0.0340, 0.0250, -0.0420, -0.010),
	(0.260, 0.0040, -0.0060, -0.0140, -0.010)])
ROUND = 2.25	# above 2 the face is flatter in front than an egg


@dataclass
class FaceLook:
	skin: str = "#ffe3d2"
	eye: tuple = ("#2b3f8f", "#5fb4f0")	# iris above and below
	other: tuple = ()		# that of the right eye, when it differs
	lash: str = "#3a2530"
	brow: str = "#6b4a3a"
	eye_width: float = 0.0285
	eye_up: float = 0.0295
	eye_low: float = 0.0215
	eye_x: float = 0.0450
	eye_y: float = 0.0930
	tilt: float = 0.0015	# outer corner higher than the inner one
	peak: float = 0.0		# the eye is tallest towards its outer corner, or below 0 towards the inner one
	lid: float = 0.0		# share of the eye that a heavy lid covers
	brow_y: float = 0.0420
	brow_tilt: float = 0.0
	brow_thick: float = 0.0048
	brow_arch: float = 0.0050
	brow_long: float = 1.0	# short ones are round dots
	jaw: float = 0.0		# wider cheeks and jaw
	chin: float = 0.0		# square and strong, or below 0 pointed
	long: float = 0.0		# how much lower the chin lies, in metres: a child's is higher
	nose: float = 1.0
	lashes: float = 1.0
	mouth_y: float = 0.0300
	mouth: float = 0.0150		# half its width
	smile: float = 0.0016
	pupil: str = ""		# "star", "slit" or nothing
	mark: str = ""		# something small that is painted on a cheek or around the eyes


@dataclass
class Shape:
	"""The outline of somebody's own head."""
	rows: np.ndarray
	nose: float


def head_of(look):
	rows = HEAD.copy()
	low = np.exp(-((rows[:, 0] - 0.012) / 0.014) ** 2)
	rows[:, 1] *= 1 + look.jaw * np.exp(-((rows[:, 0] - 0.030) / 0.034) ** 2) + look.chin * low
	rows[:, 2] += 0.016 * look.chin * low
	rows[:, 0] -= look.long * np.clip(1 - rows[:, 0] / 0.085, 0, 1)
	return Shape(rows, look.nose)


def surface(x, y, lift, shape):
	"""A point of the face's front, x and y counted from the chin; features are laid on it."""
	w, front, _, middle = table(shape.rows, y)
	inside = np.clip(1 - np.abs(x / np.maximum(w, 1e-4)) ** ROUND, 0.02, 1)
	z = middle + (front - middle) * inside ** (1 / ROUND)
	nose = np.exp(-(x / 0.0065) ** 2 - ((y - 0.061) / np.where(y > 0.061, 0.020, 0.0065)) ** 2)
	return np.stack([x, y + CHIN, z + 0.0115 * shape.nose ** 0.5 * nose + lift], axis=-1)


def soft_normals(points):
	"""
	The light on a drawn face must not show every dent, so the whole head is lit like an egg. Lids and lashes get
	the same normals as the skin around them and cannot be told apart from it.
	"""
	p = points - [0, CHIN + 0.125, -0.004]
	n = unit(p / np.array([0.105, 0.140, 0.105]) ** 2)
	# The front looks forwards a little more than it is, which keeps the shadow off the cheeks.
	return unit(n + np.array([0, 0, 0.55]) * smooth(-0.1, 0.6, n[..., 2:]))


class Face:
	def __init__(self, mesh, mouth, skeleton, look, atlas):
		self.m, self.mouth_mesh, self.s, self.look, self.atlas = mesh, mouth, skeleton, look, atlas
		self.bone, self.shape = skeleton.one("Bip001 Head"), head_of(look)
		self.lash_area = atlas.plain(look.lash)
		self.skin_area = atlas.part(200, 200, self.paint_skin)
		self.head()
		self.ears()
		for side in (1, -1):
			self.eye(side)
			self.brow(side)
		self.mouth()

	# ---- skin -------------------------------------------------------------------------------------------------

	def paint_skin(self, b):
		"""The square shows the head from the front, 0.24 m wide, from under the chin to the crown."""
		look = self.look
		b.fill(look.skin)
		b.fade(dark(look.skin, 0.30, "#c04a50"), 0.52, 0.20, 0, 0.55)
		for x in (0.27, 0.73):
			b.glow(x, 0.735, 0.13, 0.065, "#ff7f78", 0.30)
		b.glow(0.5, 0.795, 0.024 * look.nose, 0.014 * look.nose, dark(look.skin, 0.6, "#b04048"), 0.9)
		b.glow(0.5, 0.765, 0.012, 0.020, "#ffffff", 0.55)
		b.glow(0.5, 0.935, 0.05, 0.012, dark(look.skin, 0.3, "#c04a50"), 0.35)
		if look.mark == "star":
			b.star(0.735, 0.745, 0.036, "#e8505a")
		if look.mark == "mole":
			b.dot(0.655, 0.815, 0.005, 0.005, "#6a3c34")
		if look.mark == "frost":	# a flake that never melts
			for k in range(6):
				c, s = np.cos(np.pi / 3 * k + np.pi / 6), np.sin(np.pi / 3 * k + np.pi / 6)
				at = lambda along, aside: (0.742 + along * c - aside * s, 0.752 + along * s + aside * c)
				b.line([at(0, 0), at(0.027, 0)], "#3f9cf0", 0.0060, 0.95)
				b.line([at(0.024, 0.009), at(0.015, 0), at(0.024, -0.009)], "#3f9cf0", 0.0048, 0.95)
		if look.mark == "scar":
			b.line([(0.70, 0.70), (0.76, 0.78)], dark(look.skin, 0.6, "#c04a50"), 0.010)
		if look.mark == "blush":
			for side in (-1, 1):
				b.glow(0.5 + side * 0.235, 0.805, 0.10, 0.045, "#ff6a80", 0.50)
				for x in (0.195, 0.230, 0.265):
					b.line([(0.5 + side * x + 0.008, 0.796), (0.5 + side * x - 0.008, 0.820)], "#f0607c", 0.007, 0.75)
		if look.mark == "liner":	# a dancer's paint at the outer corners
			for side in (-1, 1):
				b.line([(0.5 + side * x, y) for x, y in ((0.285, 0.668), (0.325, 0.635), (0.372, 0.575))], "#d8304c", 0.026, 0.9)
		if look.mark == "soot":	# the fuse was shorter than planned
			for x, y, wide, tall in ((0.268, 0.742, 0.050, 0.022), (0.232, 0.762, 0.034, 0.016), (0.716, 0.700, 0.026, 0.012)):
				b.glow(x, y, wide, tall, "#3a3036", 0.62)
			for x, y, to in ((0.244, 0.728, 0.286), (0.250, 0.748, 0.300), (0.240, 0.768, 0.276)):
				b.line([(x, y), (to, y - 0.012)], "#3a3036", 0.007, 0.60)
		if look.mark == "postmark":	# somebody has been stamped
			ink = lambda points: b.line(points, "#c8402f", 0.0065, 0.75)
			turn = np.linspace(0, 2 * np.pi, 17)
			for r in (0.026, 0.015):
				ink([(0.722 + r * np.cos(q), 0.748 + r * np.sin(q)) for q in turn])
			for y in (0.734, 0.748, 0.762):
				ink([(0.757 + 0.012 * k, y + 0.004 * (-1) ** k) for k in range(5)])
		if look.mark == "cog":	# the print of what he has slept on
			turn = np.linspace(0, 2 * np.pi, 41)
			b.line([(0.735 + r * np.cos(q), 0.752 + r * np.sin(q)) for q, r in zip(turn, 0.026 + 0.007 * (np.arange(41) // 2 % 2))], "#f0808a", 0.008, 0.8)
			b.dot(0.735, 0.752, 0.009, 0.009, "#f0808a", 0.8)
		if look.mark == "flour":	# from a hand that wiped the nose
			for x, y, wide, tall in ((0.715, 0.745, 0.050, 0.020), (0.755, 0.765, 0.034, 0.014), (0.505, 0.790, 0.030, 0.012)):
				b.glow(x, y, wide, tall, "#ffffff", 1.0)
				b.glow(x, y, wide * 0.6, tall * 0.6, "#ffffff", 1.0)
		if look.mark == "paint":	# three fingers that have been in three pots
			for k, colour in enumerate(("#ff3d8b", "#ffc21a", "#14c4d2")):
				b.line([(0.675 + 0.010 * k, 0.757 + 0.025 * k), (0.775 - 0.006 * k, 0.738 + 0.025 * k)], colour, 0.0185)
			b.dot(0.268, 0.752, 0.0095, 0.0090, "#14c4d2")
		if look.mark in ("plaster", "freckles"):
			for side in (-1, 1):
				for x, y in ((0.185, 0.735), (0.225, 0.755), (0.265, 0.735), (0.205, 0.772), (0.250, 0.775)):
					b.dot(0.5 + side * x, y, 0.0062, 0.0058, "#c8703c", 0.8)
		if look.mark == "plaster":
			b.line([(0.70, 0.755), (0.77, 0.725)], "#fff4e0", 0.034)
			b.line([(0.725, 0.744), (0.745, 0.736)], "#f0c890", 0.034)

	def shadow_map(self, size=512):
		"""
		How far the light may turn away from the front before a spot falls into shade, as (1 - cosine) / 2: in red for
		light from the figure's left, in green from its right. Laid out like the atlas. Seen from the side a drawn face
		keeps a bright cheek under the far eye, and the nose throws a small shadow. Eyes and lines darken last.
		"""
		pixels = np.full((size, size, 3), 0.62)
		edge = 2	# runs past the area, or its surroundings would shine through
		u0, v0, u1, v1 = (round(at * size) for at in self.skin_area)
		x, y = np.meshgrid(0.24 * (np.linspace(0, 1, u1 - u0) - 0.5), 0.26 * (1 - np.linspace(0, 1, v1 - v0)))
		normals = soft_normals(surface(x, y, 0, self.shape))
		turn = np.arctan2(normals[..., 0], normals[..., 2])
		for channel, side in enumerate((1, -1)):
			far = -side * x
			cheek = np.exp(-((far - 0.046) / 0.019) ** 2 - ((y - 0.064) / 0.015) ** 2)
			nose = np.exp(-((far - 0.012) / 0.008) ** 2 - ((y - 0.060) / 0.018) ** 2)
			limit = np.clip(np.pi / 2 + side * turn + 0.45 * cheek - 0.60 * nose, 0, np.pi)
			pixels[v0 - edge:v1 + edge, u0 - edge:u1 + edge, channel] = np.pad((1 - np.cos(limit)) / 2, edge, "edge")
		return png_of(pixels)

	def skin_uv(self, points):
		u0, v0, u1, v1 = self.skin_area
		u = np.clip(0.5 + points[..., 0] / 0.24, 0.01, 0.99)
		v = np.clip(1 - (points[..., 1] - CHIN + 0.0) / 0.26, 0.01, 0.99)
		u = np.where(points[..., 2] < 0, 0.5 + np.sign(points[..., 0]) * 0.47, u)
		return np.stack([u0 + (u1 - u0) * u, v0 + (v1 - v0) * v], axis=-1)

	def head(self):
		y = np.concatenate([np.linspace(self.shape.rows[0, 0], 0.05, 7), np.linspace(0.061, 0.20, 11), [0.215, 0.232, 0.246, 0.256, 0.26]])
		w, front, back, middle = table(self.shape.rows, y)
		# More points in front, where the features lie.
		a = np.linspace(-np.pi, np.pi, 30, endpoint=False)
		a = a - 0.35 * np.sin(a)
		c, s = np.cos(a), np.sin(a)
		x = w[:, None] * np.sign(s) * np.abs(s) ** (2 / ROUND)
		z = np.where(c > 0, middle[:, None] + (front - middle)[:, None] * np.abs(c) ** (2 / ROUND),
			middle[:, None] - (middle - back)[:, None] * np.abs(c) ** 0.95)
		points = np.stack([x, np.repeat(y[:, None], len(a), 1) + CHIN, z], axis=-1)
		on_face = surface(x, np.repeat(y[:, None], len(a), 1), 0, self.shape)
		points = np.where((c > 0.15)[None, :, None] & (y < 0.2)[:, None, None], on_face, points)
		points = closed_ends(points)
		full = np.concatenate([points, points[:, :1]], axis=1)
		first = self.m.grid(points, self.bone, closed=True, normals=soft_normals(full), uvs=self.skin_uv(full))
		# An open mouth takes the chin along.
		jaw = np.zeros_like(full)
		jaw[..., 1] = -0.006 * smooth(0.035, 0.005, full[..., 1] - CHIN) * smooth(0.0, 0.05, full[..., 2])
		self.m.shape("JawOpen", first, jaw)

	def ears(self):
		for m in (1, -1):
			path = bend([(m * 0.090, CHIN + 0.068, 0.002), (m * 0.102, CHIN + 0.082, -0.006),
				(m * 0.109, CHIN + 0.105, -0.014), (m * 0.101, CHIN + 0.122, -0.008)], 7)
			rows = tube(path, [0.006, 0.011, 0.014, 0.016, 0.017, 0.013, 0.004], 0.006, sides=8, up=(m, 0, 0.5))
			rows = closed_ends(rows)
			full = np.concatenate([rows, rows[:, :1]], axis=1)
			self.m.grid(rows, self.bone, uvs=self.skin_uv(full * [1, 1, 0] + [0, 0, 1]))

	# ---- eyes -------------------------------------------------------------------------------------------------

	def place(self, side, u, h, lift):
		"""From the eye's own measures to the face: u from the inner corner -1 to the outer 1, h in metres."""
		look = self.look
		x = side * (look.eye_x + look.eye_width * u)
		y = look.eye_y + h + look.tilt * u
		return surface(x, y, lift, self.shape)

	def upper(self, u):
		look = self.look
		high = through([-1.3, -1, -0.86, -0.5, 0, 0.42, 0.78, 0.95, 1.0, 1.4],
			[-0.5, -0.22, 0.36, 0.84, 1.0, 0.95, 0.66, 0.28, 0.08, -0.06], u - look.peak * np.clip(1 - u * u, 0, 1))
		if look.lid:	# flattened, with round corners
			high = -np.log(np.exp(-9 * high) + np.exp(-9 * (1 - look.lid))) / 9
		return look.eye_up * high

	def lower(self, u):
		return self.look.eye_low * through([-1.3, -1, -0.84, -0.5, 0, 0.45, 0.8, 1.0, 1.4],
			[-0.4, -0.29, -0.60, -0.90, -1.0, -0.93, -0.58, 0.10, 0.2], u)

	def closed(self, u):
		return self.look.eye_low * (-0.20 - 0.62 * (1 - u * u)) + 0.0015 * u

	def happy(self, u):
		return self.look.eye_low * (-0.45) + self.look.eye_up * 0.62 * (1 - np.abs(u) ** 2.2)

	def strip(self, side, low, high, lift, area, rows=2, u=None, shapes=None, mesh=None, skin=None):
		"""
		A band on the face between two height curves. `shapes` gives other curves for a blend shape. The band is
		laid anew on the face for each of them, so a closing lid slides over the eye instead of cutting through.
		Without an area it wears the skin that it lies on, or that between the two curves `skin`.
		"""
		def lay(low, high):
			t = np.linspace(0, 1, rows)[:, None]
			h = low[None] * (1 - t) + high[None] * t
			return self.place(side, np.broadcast_to(u, h.shape), h, lift)
		mesh = mesh or self.m
		base = lay(low, high)
		first = mesh.grid(base, self.bone, area, closed=False, out=(0, 0, 1), normals=soft_normals(base),
			uvs=self.skin_uv(lay(*skin) if skin else base) if area is None else None)
		for name, (a, b) in (shapes or {}).items():
			mesh.shape(name, first, lay(a, b) - base)
		return first

	def eye(self, side):
		look = self.look
		u = np.sin(np.linspace(-np.pi / 2, np.pi / 2, 17))
		up, low, shut, happy = self.upper(u), self.lower(u), self.closed(u), self.happy(u)
		wide = up + 0.0035 * (1 - u * u)
		narrow = up - 0.0060 * (1 - np.abs(u) ** 3)
		glare = up - 0.0075 * smooth(0.9, -0.7, u) * (1 - np.abs(u) ** 6)

		area = self.atlas.part(150, 150, lambda b: self.paint_eye(b, side))
		t = np.linspace(-0.02, 1.02, 8)[:, None]
		h = low[None] * (1 - t) + (up + 0.004 * (1 - u * u))[None] * t
		uu = np.broadcast_to(u, h.shape)
		top, bottom = look.eye_up * 1.18, -look.eye_low * 1.04
		x = 0.5 + side * uu * 0.49
		uvs = np.stack([area[0] + (area[2] - area[0]) * x, area[1] + (area[3] - area[1]) * np.clip((top - h) / (top - bottom), 0, 1)], -1)
		base = self.place(side, uu, h, 0.0009)
		first = self.m.grid(base, self.bone, closed=False, out=(0, 0, 1), normals=soft_normals(base), uvs=uvs)
		# Looking aside moves the picture inside the eye and leaves its rim in place.
		inside = (1 - np.abs(uu) ** 3) * np.sin(np.pi * np.clip(t, 0, 1)) ** 0.5
		for name, sign in (("left_eyes", 1), ("right_eyes", -1)):
			moved = self.place(side, uu + sign * side * 0.26 * inside, h, 0.0009)
			self.m.shape(name, first, moved - base)

		tag = "L" if side > 0 else "R"
		lid_top = up + 0.0055
		upper_shapes = {"Blink": (shut, lid_top), f"Blink{tag}": (shut, lid_top), "FaceSmile": (happy, lid_top),
			"FaceSerious": (narrow, lid_top), "FaceAngry": (glare, lid_top), "FaceSurprise": (wide, wide + 0.002),
			"FaceShy": (narrow, lid_top), "FacePanic": (wide, wide + 0.002)}
		# Shapes add up, and some expressions shut the eyes by nine tenths: closed lids overlap, or a sliver of the eye would show.
		over = 0.0034 * (1 - np.abs(u) ** 6)
		closing = ("Blink", f"Blink{tag}", "FaceSmile")
		self.strip(side, up, lid_top, 0.0018, None, 6, u, {name: (edge - over * (name in closing), top) for name, (edge, top) in upper_shapes.items()})
		# It wears the skin of the closed eye: stretched over it, a freckle beside the lid would be a stripe.
		self.strip(side, low - 0.003, low, 0.0018, None, 5, u, {name: (low - 0.003, upper_shapes[name][0] + over) for name in closing}, skin=(low + 0.003, up))

		# Lashes: a line that swells outwards and ends in a wing.
		v = np.concatenate([u, [1.08, 1.17, 1.27]])
		wing = np.clip(v - 0.97, 0, 1)
		def lash(curve):
			line = np.concatenate([curve, curve[-1] + np.array([0.0003, 0.0018, 0.0042]) * look.lashes])
			thick = (0.0032 + 0.0064 * smooth(-1.0, 0.30, v)) * smooth(0.31, 0.02, wing) * (0.6 + 0.4 * look.lashes)
			return line - 0.0006 * smooth(0.3, 0, wing), line + thick
		self.strip(side, *lash(up), 0.0024, self.lash_area, 2, v, {name: lash(pair[0]) for name, pair in upper_shapes.items()})
		# A short second lash under the wing gives the eye its sharp corner.
		if look.lashes > 0.5:
			w = np.array([0.80, 0.95, 1.10, 1.22])
			base_line = np.array([0.30, 0.10, -0.02, -0.02]) * look.eye_up
			thin = np.array([0.0016, 0.0020, 0.0012, 0.0])
			drop = shut[-1] - up[-3]
			gone = (base_line + drop, base_line + drop + thin * 0.3)
			self.strip(side, base_line, base_line + thin, 0.0023, self.lash_area, 2, w,
				{"Blink": gone, f"Blink{tag}": gone, "FaceSmile": gone})
		# The fold over the lid and the line under the eye.
		w = np.linspace(-0.62, 0.86, 9)
		fold = self.upper(w) + 0.0086 + 0.001 * w
		line = 0.0008 * (1 - (w / 0.9) ** 4).clip(0)
		fold_area = self.atlas.plain(mix(look.skin, look.lash, 0.55))
		lowered = fold - 0.010
		self.strip(side, fold, fold + line, 0.0021, fold_area, 2, w, {"Blink": (lowered, lowered + line * 0.5),
			f"Blink{tag}": (lowered, lowered + line * 0.5), "FaceSmile": (fold - 0.004, fold - 0.004 + line * 0.5)})
		w = np.linspace(0.0, 0.98, 7)
		under = self.lower(w) - 0.0004
		line = 0.0011 * np.sin(np.pi * np.linspace(0.08, 0.95, 7))
		raised = self.happy(w) - 0.002
		self.strip(side, under - line, under, 0.0022, fold_area, 2, w, {"FaceSmile": (raised, raised)})

	def paint_eye(self, b, side):
		look = self.look
		top, bottom = look.other if look.other and side < 0 else look.eye
		b.fill("#fdfbfb")
		cx, cy, rx, ry = 0.5 - side * 0.030, 0.53, 0.345, 0.475
		c = b.c
		c.save()
		c.translate(cx, cy)
		c.scale(rx, ry)
		c.arc(0, 0, 1, 0, 2 * np.pi)
		c.restore()
		c.save()
		c.clip()
		b.fill(mix(top, bottom, 0.45))
		b.fade(top, 0.62, 0.22, 0, 1)
		b.fade(dark(top, 0.55), 0.42, 0.08, 0, 0.95)
		b.glow(cx, cy + ry * 0.62, rx * 0.95, ry * 0.46, light(bottom, 0.25), 0.95, 0.25)
		b.glow(cx, cy + ry * 0.74, rx * 0.55, ry * 0.22, "#ffffff", 0.75, 0.1)
		for k in range(14):
			a = np.pi * (0.08 + 0.84 * k / 13)
			b.line([(cx + np.cos(a) * rx * 0.45, cy + np.sin(a) * ry * 0.45), (cx + np.cos(a) * rx * 0.9, cy + np.sin(a) * ry * 0.9)],
				light(bottom, 0.5), 0.008, 0.45)
		c.restore()
		c.save()
		c.translate(cx, cy)
		c.scale(rx, ry)
		c.arc(0, 0, 0.97, 0, 2 * np.pi)
		c.restore()
		b.colour(dark(top, 0.65), 0.95)
		c.set_line_width(0.030)
		c.stroke()
		if look.pupil == "slit":
			b.dot(cx, cy - 0.02, rx * 0.16, ry * 0.55, dark(top, 0.85))
		elif look.pupil == "star":
			b.dot(cx, cy - 0.01, rx * 0.40, ry * 0.40, dark(top, 0.8))
			b.star(cx, cy - 0.01, rx * 0.34, light(bottom, 0.55), aspect=1.2)
		else:
			b.dot(cx, cy - 0.02, rx * 0.38, ry * 0.40, dark(top, 0.85))
		# The lid throws a shadow on the eyeball; lights lie on the same side in both eyes.
		b.fade("#5a4a7a", 0.40, 0.12, 0, 0.55)
		b.dot(cx - rx * 0.42, cy - ry * 0.42, rx * 0.30, ry * 0.22, "#ffffff", 0.97)
		b.dot(cx + rx * 0.46, cy + ry * 0.34, rx * 0.14, ry * 0.11, "#ffffff", 0.92)
		b.dot(cx - rx * 0.60, cy + ry * 0.02, rx * 0.08, ry * 0.07, "#ffffff", 0.8)

	# ---- brows and mouth --------------------------------------------------------------------------------------

	def brow(self, side):
		look = self.look
		u = np.linspace(-0.85, -0.85 + 1.85 * look.brow_long, 9)
		t = np.linspace(0, 1, 9)
		line = look.brow_y + look.brow_arch * np.sin(np.pi * t ** 0.85) - 0.0030 * t - look.brow_tilt * (0.5 - t)
		thick = look.brow_thick * np.minimum(1, 2.6 * (1 - t)) * smooth(-0.15, 0.12, t)
		def moved(inner, outer):
			new = line + inner * (1 - t) + outer * t
			return new, new + thick
		area = self.atlas.plain(look.brow)
		self.strip(side, line, line + thick, 0.0020, area, 2, u, {
			"FaceAngry": moved(-0.0095, 0.0030), "FaceSerious": moved(-0.0055, 0.0), "FaceSurprise": moved(0.0070, 0.0060),
			"FaceShy": moved(0.0050, -0.0035), "FacePanic": moved(0.0090, -0.0020), "FaceSmile": moved(0.0025, 0.0035),
			"FaceSad": moved(0.0075, -0.0045)})

	def mouth(self):
		look, mesh = self.look, self.mouth_mesh
		u = np.sin(np.linspace(-np.pi / 2, np.pi / 2, 13))
		area = self.atlas.part(48, 48, self.paint_mouth)
		line_area = self.atlas.plain(dark(look.skin, 0.92, "#6a1e2e"))
		lip_area = self.atlas.plain(mix(look.skin, "#e0707a", 0.42))

		own = 1.15 * (look.mouth / 0.0150) ** 0.6	# large enough to be read from across a terrace
		def curves(width, corner, top, bottom, wave=0.0):
			middle, width = 1 - u * u, width * own
			ripple = wave * np.sin(u * 9) * middle
			return width, corner * u * u + top * middle + ripple, corner * u * u + bottom * middle ** 0.8 + ripple

		def lay(width, low, high, lift, rows):
			t = np.linspace(0, 1, rows)[:, None]
			h = low[None] * (1 - t) + high[None] * t
			return surface(np.broadcast_to(u * width, h.shape), look.mouth_y - 0.4 * look.long + h, lift, self.shape)

		base = curves(0.0150, look.smile, -0.0008, -0.0008)
		shapes = {
			"MouthA": curves(0.0125, 0.0010, 0.0035, -0.0110), "MouthI": curves(0.0150, 0.0012, 0.0018, -0.0034),
			"MouthU": curves(0.0058, 0.0, 0.0028, -0.0044), "MouthE": curves(0.0132, 0.0010, 0.0024, -0.0066),
			"MouthO": curves(0.0078, -0.0010, 0.0046, -0.0088), "MouthSmile": curves(0.0182, 0.0056, 0.0008, -0.0132),
			"MouthSmile02": curves(0.0150, 0.0046, -0.0016, -0.0016), "MouthAngry": curves(0.0128, -0.0030, 0.0026, -0.0055),
			"MouthSerious": curves(0.0120, -0.0008, 0.0004, 0.0004), "MouthShy": curves(0.0085, -0.0012, 0.0010, 0.0010, 0.0010),
			"MouthSurprise": curves(0.0066, -0.0006, 0.0048, -0.0062), "MouthPanic": curves(0.0150, -0.0030, 0.0020, -0.0072, 0.0009),
			"MouthSad": curves(0.0098, -0.0034, 0.0010, 0.0010)}
		taper = np.clip(1.35 * (1 - np.abs(u) ** 3), 0.12, 1)

		def parts(width, high, low):
			open_by = np.clip((high - low).max() / 0.004, 0, 1)
			line = (0.0034 if look.lashes > 0.5 else 0.0028) * (1 - 0.55 * open_by) * taper	# else an open mouth wears lipstick
			yield area, lay(width, low, high, 0.0014, 4)
			yield line_area, lay(width * 1.02, high - line * 0.3, high + line, 0.0019, 2)
			yield line_area, lay(width * 1.02, low - line * (0.4 + 0.4 * open_by), low + line * 0.3, 0.0018, 2)
			under = low.min() - 0.0048
			short = lay(width * 0.42, np.full_like(u, under) - 0.0008 * taper, np.full_like(u, under), 0.0016, 2)
			yield lip_area, short
		firsts, bases = [], []
		for part_area, points in parts(*base):
			firsts.append(mesh.grid(points, self.bone, part_area, closed=False, out=(0, 0, 1), normals=soft_normals(points)))
			bases.append(points)
		for name, shape in shapes.items():
			for first, start, (_, points) in zip(firsts, bases, parts(*shape)):
				mesh.shape(name, first, points - start)

	def paint_mouth(self, b):
		b.fill("#8c2f3e")
		b.fade("#4f1424", 0.7, 0.1, 0, 0.9)	# the first row is the lower lip
		b.glow(0.5, 0.12, 0.42, 0.42, "#f08a8c", 1.0, 0.6)
		b.box(0.18, 0.88, 0.64, 0.12, "#fff8f4")
