"""
Turns key poses into joint turns. A pose says where hips, hands and feet are and where the weapon points; the limbs
follow from that. Hair and cloth are not posed at all: they swing after the body like small pendulums.
"""
import numpy as np
from curves import smooth, through, unit
from skeleton import HAIR_CHAINS, SKIRT_CHAINS

RATE = 30
LONG = 180	# frames

# Every channel of a pose with its rest value. Turns are (forwards, to the left, to the right side) in degrees.
REST = {
	"hip": (0, 0, 0), "hip_turn": (0, 0, 0), "chest": (0, 0, 0), "head": (0, 0, 0), "head_free": (0,),
	"right": (-0.46, -0.95, 0.08), "left": (0.46, -0.95, 0.08),
	"right_grip": ((0.25, 0.0, 1.0), (0.05, -1.0, 0.1)), "left_grip": ((-0.25, 0.0, 1.0), (-0.05, -1.0, 0.1)),
	"right_elbow": (-0.5, -0.2, -1.0), "left_elbow": (0.5, -0.2, -1.0),
	"right_foot": (0, 0, 0), "left_foot": (0, 0, 0), "right_foot_turn": (0, 0, 0), "left_foot_turn": (0, 0, 0),
	"knees": (0,), "feet_free": (0,), "right_fist": (0.35,), "left_fist": (0.35,), "both": (0,), "both_at": (-0.16,),
	"right_roll": (0,), "left_roll": (0,),	# turns the hand round what it holds, in degrees, so that its fingers show; the weapon stays as it is
	"right_akimbo": (0,), "left_akimbo": (0,)}	# how much the hand rests on the hip, whatever the body does

# The body leads and the ends of the limbs follow, in seconds.
LAG = {"hip": 0.0, "hip_turn": 0.0, "chest": 0.025, "right": 0.045, "left": 0.055, "right_grip": 0.065, "left_grip": 0.075, "head": 0.05}


def pose(base=None, **changes):
	"""A pose made from another one; a plain number stands for a channel with one value."""
	out = dict(base or REST)
	for name, value in changes.items():
		if name not in REST:
			raise KeyError(f"Unknown channel '{name}'. Channels: {', '.join(REST)}.")
		out[name] = (value,) if np.isscalar(value) else value
	# A hand that is put somewhere else leaves the hip, and a new grip has a turn of its own.
	for side in ("right", "left"):
		for cause, channel in ((side, side + "_akimbo"), (side + "_grip", side + "_roll")):
			if cause in changes and channel not in changes:
				out[channel] = REST[channel]
	return out


def mirrored(p):
	"""The same pose on the other side."""
	out = {}
	for name, value in p.items():
		other = name.replace("right", "#").replace("left", "right").replace("#", "left")
		if name.endswith("grip"):
			value = tuple((-v[0], v[1], v[2]) for v in value)
		elif name in ("hip_turn", "chest", "head") or name.endswith("foot_turn"):
			value = (value[0], -value[1], -value[2])
		elif name.endswith("roll"):
			value = (-value[0],)
		elif len(value) == 3:
			value = (-value[0], value[1], value[2])
		out[other] = value
	return out


class Clip:
	"""Key poses, faces and events of one movement."""

	def __init__(self, name, length, loop=False, wind=(0, 0, 0), lag=1.0, weapon=True):
		self.name, self.length, self.loop, self.wind, self.lag, self.weapon = name, length, loop, wind, lag, weapon
		self.turned = 0		# whole turns made so far: later poses go on from there instead of unwinding
		self.keys, self.faces, self.events, self.waves = [], [], [], []

	def key(self, time, p, **changes):
		p = pose(p, **changes)
		x, y, z = p["hip_turn"]
		self.keys.append((time, {**p, "hip_turn": (x, y + self.turned, z)}))
		return self

	def wave(self, channel, amount, times=1, phase=0.0):
		"""Adds a gentle swing that fits a whole number of times into the clip, such as breath."""
		self.waves.append((channel, np.asarray(amount, float), times, phase))
		return self

	def face(self, time, **weights):
		self.faces.append((time, weights))
		return self

	def event(self, time, kind, name=""):
		self.events.append({"time": round(time, 3), "kind": kind, "name": name})
		return self

	@property
	def frames(self):
		return int(round(self.length * RATE)) + 1

	def sample(self):
		"""All channels at all frames."""
		t = np.linspace(0, self.length, self.frames)
		times = np.array([k[0] for k in self.keys], float)
		out = {}
		for name in REST:
			values = [k[1][name] for k in self.keys]
			if name.endswith("grip"):
				values = _steady(np.array([quat(grip_frame(np.array(v[0], float), np.array(v[1], float), name.startswith("left"))) for v in values]))
			values = np.asarray(values, float)
			k, v = times, values
			if self.loop:
				if k[-1] < self.length - 1e-6:
					last = v[:1] if not name.endswith("grip") or v[-1] @ v[0] >= 0 else -v[:1]
					k, v = np.append(k, self.length), np.concatenate([v, last])
			elif k[-1] < self.length:
				k, v = np.append(k, self.length), np.concatenate([v, v[-1:]])
			lag = LAG.get(name, 0) * self.lag
			if self.loop:
				at = (t - lag) % self.length
				at[-1] = at[0]
			else:
				at = t - lag * np.clip(np.minimum(5 * t, 5 * (self.length - t)) / self.length, 0, 1)
			out[name] = through(k, v, at, self.loop) if len(k) > 1 else np.repeat(v, len(t), 0)
		for name, amount, times, phase in self.waves:
			out[name] = out[name] + amount * np.sin(2 * np.pi * (times * t / self.length + phase))[:, None]
		out["armed"] = np.full(len(t), self.weapon)
		out["ends"] = np.minimum(np.arange(len(t)), np.arange(len(t))[::-1])	# how many frames away they are
		return out


# ---- turning ----------------------------------------------------------------------------------------------------

def turn(degrees):
	"""Matrices from (forwards, left, side) angles."""
	x, y, z = np.radians(np.asarray(degrees, float)).T
	o, l = np.zeros_like(x), np.ones_like(x)
	rx = np.array([[l, o, o], [o, np.cos(x), -np.sin(x)], [o, np.sin(x), np.cos(x)]])
	ry = np.array([[np.cos(y), o, np.sin(y)], [o, l, o], [-np.sin(y), o, np.cos(y)]])
	rz = np.array([[np.cos(z), -np.sin(z), o], [np.sin(z), np.cos(z), o], [o, o, l]])
	return np.einsum("ijt,jkt,klt->til", ry, rx, rz)


def quat(m):
	"""x, y, z, w of matrices (..., 3, 3)."""
	m = np.asarray(m)
	t = np.stack([1 + m[..., 0, 0] - m[..., 1, 1] - m[..., 2, 2], 1 - m[..., 0, 0] + m[..., 1, 1] - m[..., 2, 2],
		1 - m[..., 0, 0] - m[..., 1, 1] + m[..., 2, 2], 1 + m[..., 0, 0] + m[..., 1, 1] + m[..., 2, 2]], -1)
	a, b, c = m[..., 2, 1] - m[..., 1, 2], m[..., 0, 2] - m[..., 2, 0], m[..., 1, 0] - m[..., 0, 1]
	d, e, f = m[..., 0, 1] + m[..., 1, 0], m[..., 0, 2] + m[..., 2, 0], m[..., 1, 2] + m[..., 2, 1]
	rows = np.stack([np.stack([t[..., 0], d, e, a], -1), np.stack([d, t[..., 1], f, b], -1),
		np.stack([e, f, t[..., 2], c], -1), np.stack([a, b, c, t[..., 3]], -1)], -2)
	best = np.argmax(t, axis=-1)
	return unit(np.take_along_axis(rows, best[..., None, None], axis=-2)[..., 0, :])


def matrix(q):
	x, y, z, w = np.moveaxis(unit(q), -1, 0)
	return np.stack([np.stack([1 - 2 * (y * y + z * z), 2 * (x * y - z * w), 2 * (x * z + y * w)], -1),
		np.stack([2 * (x * y + z * w), 1 - 2 * (x * x + z * z), 2 * (y * z - x * w)], -1),
		np.stack([2 * (x * z - y * w), 2 * (y * z + x * w), 1 - 2 * (x * x + y * y)], -1)], -2)


def _steady(q):
	"""A quaternion and its opposite are the same turn; along time they must not change over."""
	same = np.where(np.sum(q[1:] * q[:-1], -1, keepdims=True) < 0, -1.0, 1.0)
	return np.concatenate([q[:1], q[1:] * np.cumprod(same, axis=0)])


def between(a, b, share):
	"""Part of the way from one turning to another."""
	qa, qb = quat(a), quat(b)
	qb = np.where(np.sum(qa * qb, -1, keepdims=True) < 0, -qb, qb)
	return matrix(qa * (1 - share) + qb * share)


def basis(first, second):
	"""Axes from a main direction and one that shows where the second axis lies."""
	x = unit(first)
	y = unit(second - x * np.sum(second * x, -1, keepdims=True))
	return np.stack([x, y, np.cross(x, y)], -1)


def rest_hand(left):
	m = 1.0 if left else -1.0
	return np.array([m * np.sin(np.radians(38)), -np.cos(np.radians(38)), 0])


def grip_axes(left):
	"""Where a weapon points in the rest pose. It lies slantwise in the hand, as a handle does, and not square to the arm."""
	lean = np.radians(32)
	return np.array([0, 0, np.cos(lean)]) + rest_hand(left) * np.sin(lean)


def grip_frame(weapon, knuckles, left):
	return basis(weapon, knuckles) @ basis(grip_axes(left), rest_hand(left)).T


def swing(start, end):
	"""The shortest turn from one direction to another."""
	a, b = unit(start), unit(end)
	q = np.concatenate([np.cross(a, b), 1 + np.sum(a * b, -1, keepdims=True)], -1)
	return matrix(np.where(np.linalg.norm(q, axis=-1, keepdims=True) < 1e-4, [1.0, 0, 0, 0], q))


def apply(m, v):
	return np.einsum("...ij,...j->...i", m, v)


def eased(values, ends, most=3):
	"""Means over so many frames to both sides, or over those that are the same clip's."""
	sums = np.concatenate([np.zeros_like(values[:1]), np.cumsum(values, axis=0)])
	at, wide = np.arange(len(values)), np.minimum(ends, most)
	return (sums[at + wide + 1] - sums[at - wide]) / (2 * wide + 1)[:, None]


def limb(root, target, first, second, pole):
	"""Bends a limb of two bones so that it reaches the target; the joint between points towards the pole."""
	way = target - root
	far = np.linalg.norm(way, axis=-1, keepdims=True)
	d = way / np.maximum(far, 1e-6)
	far = np.clip(far, abs(first - second) * 1.05 + 1e-4, (first + second) * 0.9985)
	along = (first ** 2 - second ** 2 + far ** 2) / (2 * far)
	out = unit(pole - d * np.sum(pole * d, -1, keepdims=True))
	joint = root + d * along + out * np.sqrt(np.maximum(first ** 2 - along ** 2, 0))
	return joint, root + d * far, np.cross(d, out)


# ---- the body ---------------------------------------------------------------------------------------------------

class Poser:
	# What hands and weapons keep clear of: from one joint to another, how thick that is for a weapon, and for a palm.
	HEAD = (("skull", "skull", 0.186, 0.150), ("Bip001 Neck", "Bip001 Head", 0.065, 0.065))
	BODY = (*HEAD, ("Bip001 Spine", "Bip001 Spine2", 0.090, 0.100), ("Bip001 Pelvis", "Bip001 Spine", 0.105, 0.110),
		("Bip001 L Thigh", "Bip001 L Calf", 0.058, 0.072), ("Bip001 R Thigh", "Bip001 R Calf", 0.058, 0.072), ("Bip001 L Calf", "Bip001 L Foot", 0.045, 0.055), ("Bip001 R Calf", "Bip001 R Foot", 0.045, 0.055))

	def __init__(self, skeleton, weapons=None):
		"""`weapons` has points all over the weapon of a hand, "R" or "L", as it is held in the rest pose."""
		self.s = skeleton
		self.weapons = weapons or {}
		# Monsters are of all shapes: theirs only keep out of the ground.
		self.body = [(start, end, *(radius + (skeleton.skirt if "Thigh" in start else 0) for radius in thick)) for start, end, *thick in self.BODY] if skeleton.is_pupil else []
		self.rest = {n: p for n, p in zip(skeleton.names, skeleton.points)}
		# Hands are placed in lengths of an arm, counted from between the shoulders.
		joints = [self.rest["Bip001 L " + n] for n in ("UpperArm", "Forearm", "Hand")]
		self.reach = np.linalg.norm(joints[1] - joints[0]) + np.linalg.norm(joints[2] - joints[1])
		self.chest = joints[0] * [0, 1, 1]

	def solve(self, c):
		"""World turns of all joints and the place of the hips, for channels c at any number of frames."""
		rest, n = self.rest, len(c["hip"])
		turns, places = {}, {}
		hips = turn(c["hip_turn"])
		turns["Bip001"] = turns["Bip001 Pelvis"] = hips
		base = rest["Bip001"] + c["hip"]
		places["Bip001"] = places["Bip001 Pelvis"] = base
		parent = "Bip001 Pelvis"
		for name, share in (("Bip001 Spine", 0.28), ("Bip001 Spine1", 0.62), ("Bip001 Spine2", 1.0)):
			self.hang(places, turns, name, parent)
			turns[name] = hips @ turn(c["chest"] * share)
			parent = name
		chest = turns["Bip001 Spine2"]
		looked = turn(c["head"])
		head = between(looked, chest @ looked, np.clip(c["head_free"], 0, 1))
		turns["Bip001 Neck"], turns["Bip001 Head"] = between(chest, head, 0.45), head
		self.hang(places, turns, "Bip001 Neck", "Bip001 Spine2")
		self.hang(places, turns, "Bip001 Head", "Bip001 Neck")
		self.hang(places, turns, "Bone_cam", "Bip001 Spine2")
		turns["Bone_cam"] = chest
		middle = places["Bip001 Spine2"] + apply(chest, self.chest - rest["Bip001 Spine2"])
		self.hips, self.base = hips, base
		for tag, side, m in (("L", "left", 1.0), ("R", "right", -1.0)):
			self.leg(c, tag, side, m, hips, base, places, turns)
		self.places = {**places, "skull": places["Bip001 Head"] + apply(head, np.array([0, 0.159, -0.012]))}
		self.arm(c, "R", "right", chest, middle, places, turns, None)
		self.arm(c, "L", "left", chest, middle, places, turns, c["both"])
		turns["Bone_BottomRoot"] = np.broadcast_to(np.eye(3), (n, 3, 3))
		places["Bone_BottomRoot"] = np.zeros((n, 3))
		return places, turns

	def hang(self, places, turns, name, parent):
		places[name] = places[parent] + apply(turns[parent], self.rest[name] - self.rest[parent])

	def arm(self, c, tag, side, chest, middle, places, turns, both):
		rest, b = self.rest, f"Bip001 {tag} "
		left = tag == "L"
		m = 1.0 if left else -1.0
		aim = self.beside(c[side], m) if self.body else c[side]
		target = middle + apply(chest, aim * self.reach)
		hand = chest @ matrix(c[side + "_grip"])
		akimbo = np.clip(c[side + "_akimbo"], 0, 1)
		if akimbo.max() > 0:
			up, ahead = np.array([-m * 0.40, 0.76, 0.52]), np.array([-m * 0.42, -0.42, 0.80])
			hand = between(hand, self.hips @ grip_frame(up, ahead, left), akimbo)
			palm = rest_hand(left) * 0.046 + np.array([-m * np.cos(np.radians(38)), -np.sin(np.radians(38)), 0]) * 0.015
			spot = self.base + apply(self.hips, self.s.hip * [m, 1, 1] - rest["Bip001"]) - apply(hand, palm)
			target = target * (1 - akimbo) + spot * akimbo
		if both is not None and both.max() > 0:
			# The second hand takes the weapon where the first one holds it, a little further along.
			weapon = apply(turns["Bip001 R Hand"], grip_axes(False))
			grip = places["Bip001 Prop1"] + weapon * c["both_at"]
			reach = unit(grip - places["Bip001 Spine2"] - apply(chest, np.array([0.10, 0.08, 0])))
			held = basis(weapon, reach) @ basis(grip_axes(True), rest_hand(True)).T
			hand = between(hand, held, both)
			wrist = grip - apply(hand, rest["Bip001 Prop2"] - rest[b + "Hand"])
			target = target * (1 - both) + wrist * both
		held = hand
		for _ in range(8 if self.body else 0):
			push = self.outwards(np.stack([target + apply(hand, rest_hand(left) * reach) for reach in (0.04, 0.10)], 1), self.body, 1)
			target = target + push.mean(axis=1) * (1 - akimbo) * (1 if both is None else 1 - both)
		roll = np.radians(c[side + "_roll"]) / 2
		if roll.any():
			hand = hand @ matrix(np.concatenate([np.sin(roll) * grip_axes(left), np.cos(roll)], -1))
		# The shoulder goes along with a raised or outstretched hand.
		local = apply(np.swapaxes(chest, -1, -2), target - middle) / self.reach
		lift = 20 * smooth(-0.35, 0.9, local[:, 1]) - 3
		ahead = 16 * smooth(0.2, 1.0, local[:, 2]) - 10 * smooth(0.0, -0.6, local[:, 2])
		self.hang(places, turns, b + "Clavicle", "Bip001 Spine2")
		turns[b + "Clavicle"] = chest @ turn(np.stack([0 * lift, -m * ahead, m * lift], -1))
		self.hang(places, turns, b + "UpperArm", b + "Clavicle")
		shoulder = places[b + "UpperArm"]
		upper, lower = rest[b + "Forearm"] - rest[b + "UpperArm"], rest[b + "Hand"] - rest[b + "Forearm"]
		pole = apply(chest, c[side + "_elbow"])
		lengths = np.linalg.norm(upper), np.linalg.norm(lower)
		elbow, wrist, normal = limb(shoulder, target, *lengths, pole)
		prop = "Bip001 Prop2" if left else "Bip001 Prop1"
		if tag in self.weapons:
			moved, turned = self.clearance(self.weapons[tag], wrist + apply(hand, rest[prop] - rest[b + "Hand"]), held, c["armed"], c["ends"])
			hand, held = turned @ hand, turned @ held
			elbow, wrist, normal = limb(shoulder, wrist + moved, *lengths, pole)
		still = np.cross(unit(upper), np.array([0, 0, -1.0]))
		turns[b + "UpperArm"] = basis(elbow - shoulder, normal) @ basis(upper, still).T
		fore = basis(wrist - elbow, normal) @ basis(lower, still).T
		# The forearm shares the twist of the hand, so the wrist never looks wrung.
		q = quat(np.swapaxes(fore, -1, -2) @ hand)
		axis = unit(lower)
		twist = unit(np.concatenate([axis * np.sum(q[:, :3] * axis, -1, keepdims=True), q[:, 3:]], -1))
		twist = np.where(twist[:, 3:] < 0, -twist, twist)
		turns[b + "Forearm"] = fore @ matrix(twist * 0.55 + np.array([0, 0, 0, 0.45]))
		turns[b + "Hand"] = hand
		places[b + "Forearm"], places[b + "Hand"] = elbow, wrist
		self.hang(places, turns, prop, b + "Hand")
		turns[prop] = held
		self.fingers(c[side + "_fist"], b, m, hand, places, turns)

	@staticmethod
	def beside(aim, m):
		"""A hand goes round its owner on its way from the back to the front, not through."""
		x, y, z = aim.T
		within = np.sqrt(np.maximum(1 - (z / 0.31) ** 2, 0)) * smooth(-1.0, -0.8, y) * smooth(1.0, 0.8, y)
		least = -0.5 + 1.05 * within	# before the chest it may reach across
		return np.stack([m * np.maximum(m * x, least), y, z], -1)

	def outwards(self, points, body, kind, frames=slice(None)):
		"""How far points (frames, points, 3) are inside the body or the ground, as the way out. `kind` is 0 for a weapon and 1 for a hand."""
		push = np.zeros_like(points)
		push[..., 1] = np.maximum(-0.015 - points[..., 1], 0)	# the end of a staff may stand in the grass
		for start, end, *thick in body:
			if radius := thick[kind]:
				start, end = (self.places[name][frames][:, None] for name in (start, end))
				along = end - start
				share = np.clip(np.sum((points - start) * along, -1, keepdims=True) / np.maximum(np.sum(along * along, -1, keepdims=True), 1e-9), 0, 1)
				away = points - start - along * share
				far = np.linalg.norm(away, axis=-1, keepdims=True)
				push += away * (np.maximum(radius - far, 0) / np.maximum(far, 1e-6))
		return push

	def clearance(self, weapon, grip, held, armed, ends):
		"""How far a hand goes out of the way, and how it turns, so that its weapon touches neither its owner nor the ground. At the ends of a clip it depends on nothing but the pose, so clips still fit together."""
		moved, turned = self.cleared(weapon, grip, held, armed, self.body)
		# A leg is thin: what swings across it would jump from one side to the other.
		moved, turned = eased(moved, ends), matrix(eased(quat(turned), ends))
		more, further = self.cleared(weapon, grip + moved, turned @ held, armed, self.body[:len(self.HEAD)])
		return moved + more, further @ turned

	def cleared(self, weapon, grip, held, armed, body):
		moved, turned = np.zeros_like(grip), np.broadcast_to(np.eye(3), held.shape).copy()
		left = np.flatnonzero(armed)
		for _ in range(32):
			lever = np.einsum("fij,pj->fpi", turned[left] @ held[left], weapon)
			push = self.outwards((grip + moved)[left][:, None] + lever, body, 0, left)
			deep = np.linalg.norm(push, axis=-1, keepdims=True)
			near = deep.max(axis=(1, 2)) > 0.001
			if not near.any():
				break
			left, lever, push, deep = left[near], lever[near], push[near], deep[near]
			# Far from the hand a turn is the smaller change, near it a shift. The deepest points count most, but all do, or the weapon would jerk.
			about = np.cross(lever, push / np.maximum(deep, 1e-6)) * 40
			about *= smooth(0.3, 0.6, np.linalg.norm(about, axis=-1, keepdims=True) / (40 * np.linalg.norm(lever, axis=-1, keepdims=True) + 1e-6))	# what stands upright is lifted, not toppled
			weight = 1.5 * deep ** 2 / np.sum(deep ** 2, axis=1, keepdims=True) / (1 + np.sum(about * about, -1, keepdims=True) / 40)
			moved[left] += np.sum(weight * push, axis=1)
			half = np.sum(weight * deep * about, axis=1) / 2
			turned[left] = matrix(np.concatenate([half, np.ones((len(half), 1))], -1)) @ turned[left]
		return moved, turned

	def fingers(self, fist, b, m, hand, places, turns):
		down = rest_hand(m > 0)
		palm = np.array([-m * np.cos(np.radians(38)), -np.sin(np.radians(38)), 0])
		axis = np.cross(down, palm)
		def curl(degrees, about):
			half = np.radians(degrees) / 2
			return matrix(np.concatenate([np.sin(half) * about, np.cos(half)], -1))
		for k, more in (("1", 0.92), ("2", 1.0)):
			first, second = b + "Finger" + k, b + "Finger" + k + "1"
			self.hang(places, turns, first, b + "Hand")
			turns[first] = hand @ curl(66 * more * fist, axis)
			self.hang(places, turns, second, first)
			turns[second] = hand @ curl(168 * more * fist, axis)
		thumb = unit(np.cross(self.rest[b + "Finger01"] - self.rest[b + "Finger0"], palm))
		self.hang(places, turns, b + "Finger0", b + "Hand")
		turns[b + "Finger0"] = hand @ curl(60 * fist, thumb)
		self.hang(places, turns, b + "Finger01", b + "Finger0")
		# Its end lies across the handle and meets the fingers.
		turns[b + "Finger01"] = hand @ curl(38 * fist, np.cross([0, 0, 1.0], down)) @ curl(24 * fist, thumb)

	def leg(self, c, tag, side, m, hips, base, places, turns):
		rest, b = self.rest, f"Bip001 {tag} "
		free = np.clip(c["feet_free"], 0, 1)
		foot = turn(c[side + "_foot_turn"])
		ball = rest[b + "Toe0"] * [1, 1, 1]
		# A raised heel turns about the ball of the foot, not about the ankle.
		up = np.clip(c[side + "_foot_turn"][:, :1], 0, 90)
		pivot = apply(foot, rest[b + "Foot"] - ball) + ball
		ankle = np.where(up > 0, pivot, rest[b + "Foot"] + 0 * pivot) + c[side + "_foot"]
		carried = base + apply(hips, rest[b + "Foot"] + c[side + "_foot"] - rest["Bip001"])
		ankle = ankle * (1 - free) + carried * free
		foot = between(foot, hips @ foot, free)
		if self.body:	# of pupils, whose soles are alike
			sole = np.array([[x, 0, z] for x in (-0.035, 0.035) for z in (-0.06, 0.125)]) - rest[b + "Foot"] * [0, 1, 0]
			ankle[:, 1] = np.maximum(ankle[:, 1], -np.einsum("fj,pj->fp", foot[:, 1], sole).min(1) - 0.01)
		self.hang(places, turns, b + "Thigh", "Bip001 Pelvis")
		hip = places[b + "Thigh"]
		ahead = hips[..., :, 2] * 0.5 + foot[..., :, 2] * [1, 0, 1] * 0.7 * (1 - free) + hips[..., :, 2] * free
		pole = ahead + hips[..., :, 0] * (m * 0.10 + m * c["knees"]) + np.array([0, 0.35, 0])	# knees of a sitting figure point up
		thigh, calf = rest[b + "Calf"] - rest[b + "Thigh"], rest[b + "Foot"] - rest[b + "Calf"]
		knee, end, normal = limb(hip, ankle, np.linalg.norm(thigh), np.linalg.norm(calf), pole)
		still = np.cross(unit(thigh), np.array([0, 0, 1.0]))
		turns[b + "Thigh"] = basis(knee - hip, normal) @ basis(thigh, still).T
		turns[b + "Calf"] = basis(end - knee, normal) @ basis(calf, still).T
		turns[b + "Foot"] = foot
		places[b + "Calf"], places[b + "Foot"] = knee, end
		self.hang(places, turns, b + "Toe0", b + "Foot")
		flat = c[side + "_foot_turn"].copy()
		flat[:, 0] = np.where(flat[:, 0] > 0, flat[:, 0] * 0.25, flat[:, 0])
		turns[b + "Toe0"] = between(turn(flat), foot, free)


# ---- hair and cloth ---------------------------------------------------------------------------------------------

class Pendulums:
	"""All soft chains of all clips, stepped together."""
	def __init__(self, skeleton, skirt=True):
		s = self.s = skeleton
		self.first, self.second = [], []
		rows = []
		for tag in HAIR_CHAINS:
			name = "Bone_Hair" + tag
			two = name + "1" in s.names
			rows.append((name, name + "1" if two else None, "Bip001 Head"))
		for k in range(SKIRT_CHAINS):
			rows.append((f"Bone_Skirt{k}", f"Bone_Skirt{k}1", "Bip001 Pelvis"))
		self.rows = rows
		self.skirt = np.array([r[0].startswith("Bone_Skirt") for r in rows])
		at = s.at
		self.offset = np.array([at(a) - at(p) for a, _, p in rows])
		self.bone0 = np.array([at(b) - at(a) if b else np.array([0, -0.13, 0.0]) for a, b, _ in rows])
		self.bone1 = np.array([(at(b) - at(a)) * (1.0 if a.startswith("Bone_Skirt") else 1.3) if b else np.array([0, -0.05, 0.0]) for a, b, _ in rows])
		self.stiff0 = np.where(self.skirt, 0.20, 0.15)
		self.stiff1 = np.where(self.skirt, 0.12, 0.08)
		self.damp = np.where(self.skirt, 0.80, 0.84)
		# However wild the movement, cloth and hair keep within these angles of where they would hang.
		beside = np.array(["HairSide" in r[0] for r in rows])	# the locks before the ears would fly across the face
		self.most0 = np.tan(np.radians(np.where(self.skirt, 26, np.where(beside, 13, 38))))
		self.most1 = np.tan(np.radians(np.where(self.skirt, 30, 42)))

	def run(self, clips, solved):
		"""Returns for each clip the world turns of both bones of every chain."""
		count, steps = len(clips), 0
		warm = 45
		orders = []
		for clip, (places, turns) in zip(clips, solved):
			n = clip.frames
			orders.append(np.concatenate([np.arange(n - 1)] * (1 + -(-2 * warm // max(n - 1, 1))) + [np.arange(n)]) if clip.loop else np.concatenate([np.zeros(warm, int), np.arange(n)]))
		steps = max(map(len, orders))
		orders = [np.concatenate([np.repeat(o[:1], steps - len(o)) if not c.loop else o[:c.frames - 1][np.arange(-(steps - len(o)), 0) % (c.frames - 1)], o]) for c, o in zip(clips, orders)]
		def gather(pick):
			return np.stack([pick(places, turns)[o] for o, (places, turns) in zip(orders, solved)])
		parents = [r[2] for r in self.rows]
		place = np.stack([gather(lambda p, t, n=n: p[n]) for n in ("Bip001 Head", "Bip001 Pelvis")], 2)
		turned = np.stack([gather(lambda p, t, n=n: t[n]) for n in ("Bip001 Head", "Bip001 Pelvis")], 2)
		which = np.array([0 if p.endswith("Head") else 1 for p in parents])
		body = np.stack([gather(lambda p, t, n=n: p[n]) for n in ("Bip001 L Thigh", "Bip001 L Calf", "Bip001 L Foot", "Bip001 R Thigh", "Bip001 R Calf", "Bip001 R Foot", "Bip001 Spine", "Bip001 Neck")], 2)
		wind = np.array([c.wind for c in clips], float)[:, None] * np.where(self.skirt, 0.6, 1.0)[:, None]
		h = 1 / RATE
		x0 = x1 = v0 = v1 = None
		out0 = np.zeros((count, steps, len(self.rows), 3, 3))
		out1 = np.zeros_like(out0)
		length0, length1 = (np.linalg.norm(b, axis=-1)[None, :, None] for b in (self.bone0, self.bone1))
		for i in range(steps):
			p, r, b = place[:, i][:, which], turned[:, i][:, which], body[:, i]
			root = p + apply(r, self.offset[None])
			goal0 = root + apply(r, self.lifted(r, b))
			if x0 is None:
				x0, x1 = goal0.copy(), goal0 + apply(r, self.bone1[None])
				v0, v1 = np.zeros_like(x0), np.zeros_like(x0)
			x0, v0 = self.step(x0, v0, root, goal0, length0, self.stiff0, self.most0, wind, h, b)
			swung = swing(apply(r, self.bone0[None]), x0 - root) @ r
			# The hem hangs down from whatever holds the cloth up; hair goes on in its own direction.
			goal1 = x0 + apply(np.where(self.skirt[:, None, None], r, swung), self.bone1[None])
			x1, v1 = self.step(x1, v1, x0, goal1, length1, self.stiff1, self.most1, wind, h, b)
			out0[:, i], out1[:, i] = swung, swing(apply(swung, self.bone1[None]), x1 - x0) @ swung
		result = []
		for k, clip in enumerate(clips):
			n = clip.frames
			a, b = quat(out0[k, -n:]), quat(out1[k, -n:])
			result.append((self.close(a, clip.loop), self.close(b, clip.loop)))
		return result

	@staticmethod
	def close(q, loop):
		"""Joins the end of a loop to its beginning."""
		if loop:
			ends = np.where(np.sum(q[-1] * q[0], -1, keepdims=True) < 0, -q[0], q[0])
			gap = ends - q[-1]
			n = min(8, len(q) - 1)
			signs = np.sign(np.sum(q[-n:] * q[-1:], -1, keepdims=True))
			q = q.copy()
			q[-n:] += signs * gap * np.linspace(1 / n, 1, n)[:, None, None] ** 2
		return matrix(q)

	def lifted(self, r, body):
		"""A raised thigh lifts the part of the skirt that lies on it."""
		bones = np.broadcast_to(self.bone0, (len(r),) + self.bone0.shape).copy()
		k = self.skirt
		out = unit(self.offset[k] * [1, 0, 1])
		length = np.linalg.norm(self.bone0[k], axis=-1)
		angle = np.arccos(np.clip(-self.bone0[k, 1] / length, -1, 1)) + np.zeros((len(r), k.sum()))
		for hip, knee, m in ((0, 1, 1.0), (3, 4, -1.0)):
			leg = unit(np.einsum("cji,cj->ci", r[:, np.argmax(k)], body[:, knee] - body[:, hip]))
			lean = np.arcsin(np.clip(leg @ out.T, 0, 0.99)) * smooth(-1.0, 0.25, out[:, 0] * m)
			angle = np.maximum(angle, lean + 0.16 * smooth(0.1, 0.5, lean))
		bones[:, k] = (out * np.sin(angle)[..., None] - np.array([0, 1.0, 0]) * np.cos(angle)[..., None]) * length[:, None]
		return bones

	def step(self, x, v, root, goal, length, stiff, most, wind, h, body):
		force = (goal - x) * (430 * stiff)[None, :, None] + wind + np.array([0, -1.2, 0])
		v = v * self.damp[None, :, None] + force * h
		speed = np.linalg.norm(v, axis=-1, keepdims=True)
		v = v * np.minimum(1, 6 / np.maximum(speed, 1e-6))
		new = root + unit(x + v * h - root) * length
		off = new - goal
		far = np.linalg.norm(off, axis=-1, keepdims=True)
		new = goal + off * np.minimum(1, most[None, :, None] * length / np.maximum(far, 1e-6))
		new = root + unit(self.outside(new, body) - root) * length
		return new, (new - x) / h

	def outside(self, x, body):
		"""Keeps cloth off the legs and long hair off the back."""
		k = self.skirt
		for part, limbs in ((k, ((0, 1, 0.104), (1, 2, 0.078), (3, 4, 0.104), (4, 5, 0.078))), (~k, ((6, 7, 0.120),))):
			y = x[:, part]
			for a, b, radius in limbs:
				p, d = body[:, a, None], (body[:, b] - body[:, a])[:, None]
				away = y - p
				t = np.clip(np.einsum("cki,cki->ck", away, d + 0 * away) / np.einsum("cki,cki->ck", d, d), 0, 1)
				away = away - d * t[..., None]
				far = np.sqrt(np.einsum("cki,cki->ck", away, away))
				y = y + away * (np.maximum(radius - far, 0) / np.maximum(far, 1e-5))[..., None]
			x[:, part] = y
		x[..., 1] = np.maximum(x[..., 1], 0.012)	# and off the ground
		return x


# ---- into the file ----------------------------------------------------------------------------------------------

def thinned(values, tolerance):
	"""
	For each track (frames, tracks, numbers) the frames that are worth a key: straight lines between them give the
	others as well. One frame is enough for a track that rests.
	"""
	n, count = values.shape[:2]
	keep = [np.arange(n)] * count
	open_ = np.ones(count, bool)
	still = np.abs(values - values[:1]).max(axis=(0, 2)) < tolerance
	for k in np.flatnonzero(still):
		keep[k] = np.zeros(1, int)
	open_ &= ~still
	for step in (6, 4, 3, 2):
		frames = np.unique(np.append(np.arange(0, n, step), n - 1))
		left = np.clip(np.searchsorted(frames, np.arange(n), side="right") - 1, 0, len(frames) - 2) if len(frames) > 1 else None
		if left is None or not open_.any():
			continue
		a, b = frames[left], frames[left + 1]
		share = ((np.arange(n) - a) / (b - a))[:, None, None]
		part = values[:, open_]
		fits = np.abs(part[a] * (1 - share) + part[b] * share - part).max(axis=(0, 2)) < tolerance
		for k in np.flatnonzero(open_)[fits]:
			keep[k] = frames
			open_[k] = False
	return keep


class Animator:
	"""Solves all clips of one figure and writes them."""

	def __init__(self, skeleton):
		self.s = skeleton

	def write(self, clips, glb, joints, faces, weapons=(), shapes=None):
		"""`shapes`: points on the weapons that keep clear of the head, see Poser."""
		s = self.s
		channels = [c.sample() for c in clips]
		starts = np.cumsum([0] + [c.frames for c in clips])
		places, turns = Poser(s, shapes).solve({n: np.concatenate([c[n] for c in channels]) for n in channels[0]})
		solved = [({n: p[a:b] for n, p in places.items()}, {n: t[a:b] for n, t in turns.items()}) for a, b in zip(starts, starts[1:])]
		soft = Pendulums(s)
		# Clips that swing together take as many steps as the longest of them, so the long ones go by themselves.
		swung = [None] * len(clips)
		for group in ([k for k, c in enumerate(clips) if (c.frames > LONG) == is_long] for is_long in (False, True)):
			for k, result in zip(group, soft.run([clips[k] for k in group], [solved[k] for k in group]) if group else ()):
				swung[k] = result
		for k, (a, b, _) in enumerate(soft.rows):
			turns[a] = np.concatenate([first[:, k] for first, _ in swung])
			if b:
				turns[b] = np.concatenate([second[:, k] for _, second in swung])
		world = np.stack([turns[n] for n in s.names], axis=1)
		parents = np.array(s.parents)
		above = np.where((parents >= 0)[:, None, None], world[:, parents], np.eye(3))
		local = quat(np.swapaxes(above, -1, -2) @ world)
		for clip, a, b in zip(clips, starts, starts[1:]):
			times = np.linspace(0, clip.length, clip.frames)
			q = _steady(local[a:b])
			q = q * np.where(q[:1, :, 3:] < 0, -1.0, 1.0)
			tracks = []
			for k, keep in enumerate(thinned(q, 0.0016)):
				if len(keep) > 1 or q[0, k, 3] < 0.99999:
					tracks.append((joints[k], "rotation", times[keep], q[keep, k]))
			moved = places["Bip001"][a:b]
			keep = thinned(moved[:, None], 0.0006)[0]
			tracks.append((joints[0], "translation", times[keep], moved[keep]))
			tracks += self.faces(clip, faces, glb)
			if not clip.weapon:
				tracks += [(node, "scale", times[:1], np.full((1, 3), 0.001)) for node in weapons]
			glb.clip(clip.name, tracks, {"length": round(clip.length, 4), "loop": clip.loop, "showWeapon": clip.weapon, "frameRate": RATE, "events": sorted(clip.events, key=lambda e: e["time"])})

	@staticmethod
	def faces(clip, faces, glb):
		"""Blend shapes of the face and the mouth; names that a mesh lacks belong to the other one."""
		if not clip.faces:
			return []
		keys = sorted(clip.faces, key=lambda k: k[0])
		if keys[0][0] > 0:
			keys.insert(0, (0.0, keys[-1][1] if clip.loop else keys[0][1]))
		if keys[-1][0] < clip.length:
			keys.append((clip.length, keys[0][1] if clip.loop else keys[-1][1]))
		tracks = []
		times = np.array([k[0] for k in keys])
		for node in faces:
			names = glb.json["meshes"][glb.json["nodes"][node]["mesh"]]["extras"]["targetNames"]
			values = np.array([[k[1].get(n, 0.0) for n in names] for k in keys], float)
			if values.any():
				tracks.append((node, "weights", times, values.reshape(-1)))
		return tracks
