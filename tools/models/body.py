"""Trunk, limbs, hands and feet. Clothes ask here where the body's surface lies and how it moves."""
import numpy as np
from curves import bend, smooth, table, through, unit
from mesh import closed_ends, tube
from skeleton import SIDES

# height, half width, front, back
GIRL = np.array([
	(0.735, 0.060, 0.050, -0.060), (0.770, 0.100, 0.072, -0.088), (0.810, 0.111, 0.077, -0.096), (0.860, 0.106, 0.075, -0.090),
	(0.920, 0.089, 0.070, -0.072), (0.980, 0.079, 0.066, -0.062), (1.035, 0.085, 0.073, -0.064), (1.080, 0.094, 0.086, -0.070),
	(1.115, 0.099, 0.089, -0.074), (1.150, 0.104, 0.078, -0.076), (1.180, 0.106, 0.062, -0.072), (1.205, 0.092, 0.048, -0.062),
	(1.225, 0.058, 0.038, -0.052), (1.245, 0.036, 0.028, -0.044)])
BOY = np.array([
	(0.735, 0.060, 0.050, -0.060), (0.770, 0.094, 0.070, -0.082), (0.810, 0.102, 0.074, -0.088), (0.860, 0.100, 0.073, -0.083),
	(0.920, 0.094, 0.072, -0.074), (0.980, 0.092, 0.071, -0.068), (1.035, 0.099, 0.075, -0.070), (1.080, 0.108, 0.079, -0.076),
	(1.115, 0.114, 0.079, -0.080), (1.150, 0.119, 0.074, -0.082), (1.180, 0.122, 0.063, -0.078), (1.205, 0.106, 0.050, -0.066),
	(1.225, 0.066, 0.040, -0.055), (1.245, 0.041, 0.031, -0.047)])


class Body:
	def __init__(self, skin_mesh, skeleton, build, boy=False):
		self.m, self.s, self.build, self.boy = skin_mesh, skeleton, build, boy
		self.shape = BOY if boy else GIRL
		self.spine = ["Bip001 Pelvis", "Bip001 Spine", "Bip001 Spine1", "Bip001 Spine2"]
		self.joints = [skeleton.at(n)[1] for n in self.spine]

	def trunk(self, angle, y, lift=0.0):
		"""A point on the trunk: the angle is 0 in front and grows towards the left hand."""
		angle, y = np.broadcast_arrays(np.asarray(angle, float), np.asarray(y, float))
		w, front, back = table(self.shape, y)
		lift = np.asarray(lift, float)
		w, front, back = (w * self.build.bulk + lift), front * self.build.chest + lift, -back + lift
		c, s = np.cos(angle), np.sin(angle)
		x = w * np.sign(s) * np.abs(s) ** (2 / 2.35)
		z = np.where(c > 0, front, back) * np.sign(c) * np.abs(c) ** (2 / 2.2)
		return np.stack([x, y, z], axis=-1)

	def trunk_weights(self, points):
		s = self.s
		w = s.along(self.spine, self.joints, points[..., 1], 0.7)
		for tag, m in SIDES:
			share = 0.55 * smooth(0.055, 0.115, m * points[..., 0]) * smooth(1.12, 1.18, points[..., 1])
			w = w * (1 - share)[..., None] + share[..., None] * s.one(f"Bip001 {tag} Clavicle")
		return w

	def limb(self, tag, kind):
		s = self.s
		names = {"arm": ["Clavicle", "UpperArm", "Forearm", "Hand"], "leg": ["Thigh", "Calf", "Foot"]}[kind]
		names = [f"Bip001 {tag} {n}" for n in names]
		return (names, [s.at(n) for n in names])

	def arm_point(self, tag, t):
		"""Along the arm: 0 at the shoulder joint, 1 at the elbow, 2 at the wrist; below 0 into the trunk."""
		_, (_, a, b, c) = self.limb(tag, "arm")
		t = np.asarray(t, float)[..., None]
		inward = a + np.array([-np.sign(a[0]) * 0.050, 0.006, 0])
		return np.where(t < 0, a + (inward - a) * -t, np.where(t < 1, a + (b - a) * t, b + (c - b) * (t - 1)))

	def arm_weights(self, tag, t):
		names, _ = self.limb(tag, "arm")
		return self.s.along(names, [-1.0, -0.02, 1.0, 2.0], t, 0.32)

	def sleeve(self, mesh, tag, places, widths, area, sides=12, depth=None, cap=True, soft=True):
		t = np.linspace(places[0], places[-1], 4 * (len(places) - 1) + 1) if soft else np.asarray(places, float)
		w = through(places, widths, t)
		d = w if depth is None else through(places, depth, t)
		path = self.arm_point(tag, t)
		rows = tube(path, w, d, sides, up=(0, 0, 1), turn=np.pi)
		weights = self.arm_weights(tag, t)
		if cap:
			rows, weights = closed_ends(rows, True, False), np.vstack([weights[:1], weights])
		mesh.grid(rows, weights, area)

	def leg_point(self, tag, y):
		_, (a, b, c) = self.limb(tag, "leg")
		y = np.asarray(y, float)
		x = np.interp(y, [c[1], b[1], a[1]], [c[0], b[0], a[0]])
		x = x * (1 - 0.20 * smooth(0.62, 0.80, y))	# the thighs come together below the hips, whose outline they go on with
		z = np.interp(y, [c[1], b[1], a[1]], [c[2], b[2] - 0.002, a[2] - 0.004])
		return np.stack([x, y, z - 0.010 * np.exp(-((y - 0.31) / 0.07) ** 2)], axis=-1)

	def leg_width(self, y):
		shape = [(0.07, 0.0300), (0.10, 0.0285), (0.15, 0.0315), (0.22, 0.0405), (0.30, 0.0465), (0.36, 0.0450), (0.42, 0.0430),
			(0.47, 0.0455), (0.56, 0.0535), (0.66, 0.0605), (0.74, 0.0610), (0.80, 0.0540), (0.84, 0.0430)]
		return table(shape, y)[0] * self.build.bulk * (1.04 if self.boy else 1.0)

	def leg_weights(self, tag, y):
		names, _ = self.limb(tag, "leg")
		return self.s.along(["Bip001 Pelvis"] + names, [0.93, 0.80, 0.435, 0.078], y, 0.32)

	def leg(self, mesh, tag, top, bottom, area, lift=0.0, sides=12, rows=15, lifts=None, depth=1.0):
		y = np.linspace(top, bottom, rows)
		w = self.leg_width(y) + (lift if lifts is None else through([0, 0.5, 1], lifts, np.linspace(0, 1, rows)))
		rows = tube(self.leg_point(tag, y), w, w * 1.02 * depth, sides, up=(0, 0, 1), turn=np.pi)
		mesh.grid(rows, self.leg_weights(tag, y), area)

	def neck(self, area):
		y = np.linspace(1.19, 1.345, 7)
		w = through([1.19, 1.23, 1.28, 1.345], [0.046, 0.0335, 0.0300, 0.0330], y) * self.build.neck
		path = np.stack([0 * y, y, through([1.19, 1.26, 1.345], [-0.012, -0.012, 0.002], y)], axis=-1)
		rows = tube(path, w, w * 1.02, 12, turn=np.pi)
		self.m.grid(rows, self.s.along(["Bip001 Spine2", "Bip001 Neck", "Bip001 Head"], [1.10, 1.235, 1.305], y, 0.45), area)

	def hand(self, mesh, tag, area, size=1.0):
		s = self.s
		m = 1 if tag == "L" else -1
		wrist = s.at(f"Bip001 {tag} Hand")
		d = unit(wrist - s.at(f"Bip001 {tag} Forearm"))
		front = np.array([0, 0, 1.0])
		palm = unit(np.cross(d, front)) * (-m)	# towards the body
		if palm[0] * m > 0:
			palm = -palm

		def at(along, across, inside):
			return wrist + size * (d * along + front * across + palm * inside)

		def limb(path, width, weights, sides, depth=None, power=2.0):
			rows = tube(path, np.array(width) * size, depth and np.array(depth) * size, sides, up=palm, power=power)
			mesh.grid(closed_ends(rows, False), np.vstack([weights, weights[-1:]]), area)	# it begins inside something else

		# It begins inside the sleeve, where it goes with the forearm: a bent wrist shows no gap.
		along = np.array([-0.044, -0.026, -0.010, 0.004, 0.020, 0.038, 0.054, 0.065, 0.070])
		share = smooth(-0.030, 0.008, along)
		limb(np.array([at(t, 0.0, 0.004 * smooth(0, 0.07, t)) for t in along]), [0.0150, 0.0150, 0.0152, 0.0170, 0.0225, 0.0268, 0.0272, 0.0245, 0.0180],
			s.blend([f"Bip001 {tag} Forearm", f"Bip001 {tag} Hand"], np.stack([1 - share, share], -1)), 10,
			[0.0140, 0.0138, 0.0132, 0.0132, 0.0142, 0.0142, 0.0124, 0.0100, 0.0060], 2.5)
		t = np.array([0, 0.22, 0.40, 0.56, 0.74, 0.91, 1.0])
		for k, (z, start, length) in enumerate(((0.0196, 0.055, 0.067), (0.0066, 0.057, 0.074), (-0.0066, 0.056, 0.069), (-0.0192, 0.053, 0.058))):
			bone = f"Bip001 {tag} Finger{'1' if k == 0 else '2'}"
			path = np.array([at(start + length * q, z * (1 + 0.05 * q), 0.001 + (0.010 + 0.003 * k) * q ** 2) for q in t])
			bent = smooth(0.40, 0.62, t)
			limb(path, np.array([0.0076, 0.0080, 0.0076, 0.0077, 0.0071, 0.0056, 0.0026]) * (0.94 if k == 3 else 1), s.blend([bone, bone + "1"], np.stack([1 - bent, bent], -1)), 7)
		bone = f"Bip001 {tag} Finger0"
		path = bend([at(0.008, 0.010, 0.004), at(0.028, 0.026, 0.009), at(0.048, 0.036, 0.013), at(0.067, 0.040, 0.015)], len(t))
		bent = smooth(0.42, 0.66, t)
		limb(path, [0.0112, 0.0121, 0.0102, 0.0088, 0.0085, 0.0066, 0.0030], s.blend([bone, bone + "1"], np.stack([1 - bent, bent], -1)), 7)

	def shoe(self, mesh, tag, area, sole, heel=0.018, chunky=1.0):
		"""A shoe with its sole; the toes bend where the toe joint is."""
		s = self.s
		ankle = s.at(f"Bip001 {tag} Foot")
		m = 1 if tag == "L" else -1
		toe = s.at(f"Bip001 {tag} Toe0")[2]

		def rows_of(places):
			z, half, low, high = np.array(places).T
			x = ankle[0] + m * (0.004 + 0.05 * np.maximum(z, 0) * 0.35)
			a = np.linspace(0, 2 * np.pi, 12, endpoint=False)
			c, r = np.cos(a), np.sin(a)
			px = x[:, None] + half[:, None] * np.sign(r) * np.abs(r) ** 0.8
			py = ((low + high) / 2)[:, None] + ((high - low) / 2)[:, None] * np.sign(c) * np.abs(c) ** 0.8
			return closed_ends(np.stack([px, py, np.repeat(z[:, None], 12, 1)], axis=-1)), z
		k = chunky
		upper, z = rows_of([(-0.058, 0.012 * k, heel, 0.060), (-0.050, 0.024 * k, heel, 0.088), (-0.030, 0.030 * k, heel * 0.9, 0.100), (0.000, 0.031 * k, heel * 0.7, 0.100),
			(0.030, 0.032 * k, 0.012, 0.080), (0.060, 0.036 * k, 0.010, 0.062), (0.088, 0.037 * k, 0.010, 0.052), (0.112, 0.031 * k, 0.011, 0.044), (0.128, 0.018 * k, 0.013, 0.034)])
		def weights(z):
			w = s.along([f"Bip001 {tag} Foot", f"Bip001 {tag} Toe0"], [-0.02, toe], z, 0.25)
			return np.vstack([w[:1], w, w[-1:]])
		mesh.grid(upper, weights(z), area)
		under, z = rows_of([(-0.064, 0.014 * k, 0.0, heel + 0.006), (-0.055, 0.026 * k, 0.0, heel + 0.007), (-0.028, 0.032 * k, 0.0, heel + 0.006), (0.000, 0.030 * k, heel * 0.35, heel * 0.9 + 0.005),
			(0.035, 0.034 * k, 0.0, 0.017), (0.085, 0.040 * k, 0.0, 0.016), (0.116, 0.034 * k, 0.002, 0.017), (0.134, 0.019 * k, 0.004, 0.018)])
		mesh.grid(under, weights(z), sole)
