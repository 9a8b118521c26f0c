"""The skeleton that all figures share: same names, same order, only the proportions differ."""
from dataclasses import dataclass, field
import numpy as np

SKIRT_CHAINS = 8
HAIR_CHAINS = ("BackL", "BackC", "BackR", "SideL", "SideR", "TailL", "TailR")
SIDES = (("L", 1.0), ("R", -1.0))	# the model looks along +z, so its left hand is on the side of +x


@dataclass
class Build:
	"""Proportions in metres for a figure of 1.56 m under the hair."""
	scale: float = 1.0
	shoulder: float = 0.118
	hip: float = 0.072
	bulk: float = 1.0		# thickness of limbs and trunk
	neck: float = 1.0
	chest: float = 1.0		# depth of the chest
	head: float = 1.0
	tail: tuple = ((0.0, 1.49, -0.12), (0.0, 1.30, -0.26))	# where the hair's tails hang, left one
	tail_end: tuple = (0.0, 0.85, -0.22)
	back_end: float = 0.95	# height of the tips of the long hair
	skirt_top: float = 0.93
	skirt_end: float = 0.60
	skirt_radius: tuple = (0.10, 0.19)
	heights: dict = field(default_factory=dict)


class Skeleton:
	def __init__(self):
		self.names, self.parents, self.points = [], [], []
		self.hip = np.array([0.125, 0.93, 0.01])	# where a hand rests on the left hip
		self.skirt = 0.0	# how far off the thighs its cloth is
		self.is_pupil = False

	def add(self, name, parent, point):
		self.names.append(name)
		self.parents.append(self.names.index(parent) if parent else -1)
		self.points.append(np.asarray(point, float))
		return name

	def index(self, name):
		return self.names.index(name)

	def at(self, name):
		return self.points[self.index(name)]

	def one(self, name):
		w = np.zeros(len(self.names))
		w[self.index(name)] = 1
		return w


	def blend(self, names, amounts):
		"""One set of weights for each row of amounts."""
		amounts = np.asarray(amounts, float)
		out = np.zeros(amounts.shape[:-1] + (len(self.names),))
		for k, name in enumerate(names):
			out[..., self.index(name)] += amounts[..., k]
		return out / out.sum(axis=-1, keepdims=True)

	def along(self, names, places, at, soft=0.5):
		"""
		Weights along a limb: `places` says where each joint sits, `at` where each row is. Around a joint the
		weight goes over softly, over the share `soft` of the shorter neighbour.
		"""
		places, at = np.asarray(places, float), np.asarray(at, float)
		amounts = np.zeros(at.shape + (len(names),))
		amounts[..., 0] = 1
		for k in range(1, len(names)):
			before = abs(places[k] - places[k - 1])
			after = abs(places[k + 1] - places[k]) if k + 1 < len(places) else before
			reach = soft * min(before, after)
			step = np.sign(places[-1] - places[0])
			s = np.clip(((at - places[k]) * step + reach) / max(2 * reach, 1e-6), 0, 1)
			s = s * s * (3 - 2 * s)
			amounts[..., k] = s
			amounts[..., :k] *= (1 - s)[..., None]
		return self.blend(names, amounts)


def make_skeleton(b):
	"""All joints stand in the rest pose with no turn of their own, so a joint's turn is simply the limb's turn."""
	s = Skeleton()
	s.add("Bip001", None, (0, 0.83, 0))
	s.add("Bip001 Pelvis", "Bip001", (0, 0.83, 0))
	s.add("Bip001 Spine", "Bip001 Pelvis", (0, 0.91, -0.005))
	s.add("Bip001 Spine1", "Bip001 Spine", (0, 1.00, -0.005))
	s.add("Bip001 Spine2", "Bip001 Spine1", (0, 1.09, -0.008))
	s.add("Bip001 Neck", "Bip001 Spine2", (0, 1.235, -0.012))
	s.add("Bip001 Head", "Bip001 Neck", (0, 1.305, 0.0))
	for tag, m in SIDES:
		s.add(f"Bip001 {tag} Clavicle", "Bip001 Spine2", (m * 0.025, 1.195, -0.005))
		shoulder = np.array([m * b.shoulder, 1.185, -0.010])
		down = np.array([m * np.sin(np.radians(38)), -np.cos(np.radians(38)), 0])
		s.add(f"Bip001 {tag} UpperArm", f"Bip001 {tag} Clavicle", shoulder)
		s.add(f"Bip001 {tag} Forearm", f"Bip001 {tag} UpperArm", shoulder + down * 0.215 + [0, 0, -0.004])
		s.add(f"Bip001 {tag} Hand", f"Bip001 {tag} Forearm", shoulder + down * 0.415)
		hand = s.at(f"Bip001 {tag} Hand")
		front = np.array([0, 0, 1.0])
		s.add(f"Bip001 Prop{1 if m < 0 else 2}", f"Bip001 {tag} Hand", hand + down * 0.048 + np.array([-m * 0.015, -0.011, 0]))
		s.add(f"Bip001 {tag} Finger0", f"Bip001 {tag} Hand", hand + down * 0.020 + front * 0.018)
		s.add(f"Bip001 {tag} Finger01", f"Bip001 {tag} Finger0", hand + down * 0.044 + front * 0.034)
		for k, z in (("1", 0.018), ("2", -0.006)):
			s.add(f"Bip001 {tag} Finger{k}", f"Bip001 {tag} Hand", hand + down * 0.062 + front * z)
			s.add(f"Bip001 {tag} Finger{k}1", f"Bip001 {tag} Finger{k}", hand + down * 0.094 + front * z)	# long enough to close round a shaft
	for tag, m in SIDES:
		s.add(f"Bip001 {tag} Thigh", "Bip001 Pelvis", (m * b.hip, 0.80, 0.0))
		s.add(f"Bip001 {tag} Calf", f"Bip001 {tag} Thigh", (m * (b.hip + 0.002), 0.435, 0.008))
		s.add(f"Bip001 {tag} Foot", f"Bip001 {tag} Calf", (m * (b.hip + 0.004), 0.078, -0.012))
		s.add(f"Bip001 {tag} Toe0", f"Bip001 {tag} Foot", (m * (b.hip + 0.006), 0.020, 0.085))
	for k in range(SKIRT_CHAINS):
		a = 2 * np.pi * (k + 0.5) / SKIRT_CHAINS
		x, z = np.sin(a), np.cos(a)
		top, end = b.skirt_radius
		middle = (top + end) / 2
		s.add(f"Bone_Skirt{k}", "Bip001 Pelvis", (x * top, b.skirt_top, z * top * 0.9))
		s.add(f"Bone_Skirt{k}1", f"Bone_Skirt{k}", (x * middle, (b.skirt_top + b.skirt_end) / 2, z * middle * 0.95))
	for tag, x in (("L", 0.06), ("C", 0.0), ("R", -0.06)):
		s.add(f"Bone_HairBack{tag}", "Bip001 Head", (x, 1.40, -0.115 + abs(x) * 0.4))
		s.add(f"Bone_HairBack{tag}1", f"Bone_HairBack{tag}", (x * 1.3, 1.40 + (b.back_end - 1.40) * 0.4, -0.135 + abs(x) * 0.4))
	for tag, m in SIDES:
		s.add(f"Bone_HairSide{tag}", "Bip001 Head", (m * 0.098, 1.42, 0.045))
	for tag, m in SIDES:
		(x0, y0, z0), (x1, y1, z1) = b.tail
		s.add(f"Bone_HairTail{tag}", "Bip001 Head", (m * x0, y0, z0))
		s.add(f"Bone_HairTail{tag}1", f"Bone_HairTail{tag}", (m * x1, y1, z1))
	s.add("Bone_cam", "Bip001 Spine2", (0, 1.20, 0))
	s.add("Bone_BottomRoot", None, (0, 0, 0))
	return s


def stretch(s, arms=1.0, legs=1.0, wide=0.0, apart=0.0):
	"""Other proportions for creatures: longer arms, shorter legs, shoulders and hips further out."""
	old = [p.copy() for p in s.points]
	drop = 0.72 * (1 - legs)
	low = {k for k, n in enumerate(s.names) if any(part in n for part in ("Thigh", "Calf", "Foot", "Toe0"))}
	for k, name in enumerate(s.names):
		if k not in low and name != "Bone_BottomRoot":
			s.points[k] = s.points[k] - [0, drop, 0]
	for tag, m in SIDES:
		for k in low:
			if f" {tag} " in s.names[k]:
				x, y, z = old[k]
				s.points[k] = np.array([x + m * apart, 0.078 + (y - 0.078) * legs if y > 0.078 else y, z])
		root = s.index(f"Bip001 {tag} UpperArm")
		for k, name in enumerate(s.names):
			if f" {tag} " in name and any(part in name for part in ("UpperArm", "Forearm", "Hand", "Finger")) or name == ("Bip001 Prop2" if m > 0 else "Bip001 Prop1"):
				s.points[k] = s.points[root] * 0 + (old[root] - [0, drop, 0] + [m * wide, 0, 0]) + (old[k] - old[root]) * arms
	return s
