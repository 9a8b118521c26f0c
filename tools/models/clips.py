"""The movements of the figures, by the names of the states that play them."""
import endings
import numpy as np
from events import SWUNG
from habits import ARMS_FOLDED, hands, shifted, waiting
from kinds import pick
from motion import REST, Clip, mirrored, pose
from sittings import CHEERS
from stances import AT_REST, GUARDS, ON_HIP, SHIELDED, free_pose, rest_pose

# A body that lies or floats carries its feet and head along instead of leaving them on the ground.
ADRIFT = dict(feet_free=1, head_free=1, both=0)

# By style: the method of Moves and its arguments for skills 1 to 4 and the joint attack. A figure replaces those whose
# hits differ from its rows in UnitSkill.csv; the packer compares the two.
_BLADE = (("combo", "right"), ("combo", "left", "right", "thrust"), ("slam", 1), ("whirl", 1), ("combo", "up"))
_MAGIC = (("spell", 1), ("spell", 3), ("spell", 1, True, 0.8, True), ("spell", 4, True, 0.9), ("spell", 1, True))
SKILLS = {
	"sword": _BLADE, "shield": _BLADE, "staff": _MAGIC, "book": _MAGIC,
	"heavy": (("combo", "down"), ("combo", "right", "left"), ("whirl", 2, "down"), ("slam", 1), ("combo", "up")),
	"spear": (("combo", "thrust"), ("combo", "thrust", "left", "thrust"), ("slam", 1), ("whirl", 1), ("combo", "thrust")),
	"dual": (("combo", "right", "right"), ("combo", "right", "right", "up", "down"), ("slam", 2), ("whirl", 2), ("combo", "left")),
	"guns": (("shots", 1), ("shots", 4, 0.15), ("shots", 3, 0.17, True), ("shots", 6, 0.12), ("shots", 1, 0.3, True)),
	"bow": (("arrows", 1), ("arrows", 3, False, 0.26), ("arrows", 1, True), ("arrows", 1, False, 0.80), ("arrows", 1))}

MOVEMENTS = ("combo", "whirl", "slam", "shots", "arrows", "spell", "rally")


def blend(a, b, share):
	"""Between two poses, or past the second one with a share above 1; hands keep the grip of the second."""
	out = {}
	for name in REST:
		x, y = a[name], b[name]
		out[name] = y if name.endswith("grip") else tuple(p + (q - p) * share for p, q in zip(x, y))
	return out


def blink(clip, *times, **also):
	for t in times:
		clip.face(t - 0.07, **also).face(t, **{**also, "Blink": 1}).face(t + 0.04, **{**also, "Blink": 1}).face(t + 0.14, **also)
	return clip


class Moves:
	def __init__(self, style, mood, weight=1.0, own_skills=None, weapon="", who="", cheer=None):
		self.own_skills, self.weapon, self.who, self.cheer = own_skills or {}, weapon, who, cheer	# a monster has neither habits nor a portrait that cheers
		self.glad = cheer.face if cheer else dict(MouthSmile02=1)
		self.style, self.mood, self.weight = style, mood, weight	# heavy weapons take longer
		self.guard, self.rest, self.free = pick("style", style, GUARDS), rest_pose(style, mood, who), free_pose(mood, who)

	# ---- standing ---------------------------------------------------------------------------------------------

	def breathe(self, clip, times, amount=1.0):
		clip.wave("chest", (1.7 * amount, 0, 0), times).wave("hip", (0, 0.0030 * amount, 0), times, 0.05).wave("head", (-1.0 * amount, 0, 0), times, -0.08)
		return clip.wave("right", (0, 0.016 * amount, 0.005), times, -0.09).wave("left", (0, 0.016 * amount, 0.006), times, -0.12)

	def idle(self, name="Idle01", base=None, **more):
		"""Weight goes slowly from one leg to the other while the chest breathes."""
		base = base or self.rest
		c = Clip(name, 4.4, True, **more)
		x, y, z = base["hip"]
		tilt = base["chest"]
		c.key(0, base).key(2.3, base, hip=(x * 0.55, y - 0.004, z + 0.004), hip_turn=(base["hip_turn"][0] + 0.6, base["hip_turn"][1] + 3, base["hip_turn"][2] * 0.6),
			chest=(tilt[0] + 1, tilt[1] - 2, tilt[2] * 0.7), head=(base["head"][0] - 1, base["head"][1] - 7, base["head"][2] * 0.3))
		return blink(self.breathe(c, 2), 1.4, 3.3, 3.55)

	def listen(self, name, base, **more):
		"""Holds a bearing, but not like a statue."""
		side, other = shifted(base, 0.6)
		x, y, z = base["head"]
		c = Clip(name, 7.6, True, **more).key(0, base).key(1.6, base).key(2.7, other).key(4.4, other, head=(x - 2, y + 6 * side, z + 3 * side)).key(5.4, base, head=(x + 2, y - 5 * side, z - 2 * side)).key(6.6, base)
		return blink(self.breathe(c, 3), 1.4, 3.9, 6.1)

	def wait(self, name, base, **more):
		c = waiting(name, self.who, self.mood, base, **more)
		return self.breathe(c, round(c.length / 2.6))

	def battle_idle(self, name="BattleIdle"):
		c = Clip(name, 1.6, True)
		c.key(0, self.guard).key(0.8, self.guard, hip_turn=(self.guard["hip_turn"][0] + 1, self.guard["hip_turn"][1] + 3, 0))
		c.wave("hip", (0.0, 0.011, 0.004), 2).wave("chest", (2.2, 1.0, 0), 2, -0.10).wave("head", (-1.0, 0, 0), 2, -0.1)
		c.wave("right", (0.0, 0.034, 0.010), 2, -0.17).wave("left", (0.0, 0.040, -0.010), 2, -0.20)
		return blink(c, 0.9, FaceSerious=0.4)

	def turn_start(self):
		"""Its turn: a short gathering of strength."""
		g = self.guard
		c = Clip("TurnStart", 1.1)
		low = pose(g, hip=(0, g["hip"][1] - 0.050, 0.01), chest=(g["chest"][0] + 10, g["chest"][1], 0), head=(8, 0, 0))
		high = pose(g, hip=(0, g["hip"][1] + 0.030, 0.02), chest=(g["chest"][0] - 9, g["chest"][1], 0), head=(-4, 0, 0))
		c.key(0, g).key(0.24, low).key(0.48, high).key(0.66, blend(high, g, 0.4)).key(1.1, g).event(0.34, "Effect", "ready")
		# The player may choose after a third of the clip, and a great skill opens with a close-up of its beginning.
		cry = dict(proud=dict(FaceAngry=0.8, MouthSmile=1), lively=dict(FaceAngry=0.4, MouthSmile=1.1), calm=dict(FaceAngry=1, MouthSerious=1), shy=dict(FaceAngry=1, MouthA=1.2))[self.mood]
		if self.who == "105_sylva":	# with her gentle eyes a tight mouth would sulk
			cry = dict(FaceAngry=0.8, MouthA=1.1)
		return c.face(0, **cry).face(0.90, **cry).face(1.1, FaceSerious=0.4)

	def buff_response(self):
		g = self.guard
		c = Clip("BuffResponse", 0.9)
		up = pose(g, hip=(0, g["hip"][1] + 0.045, 0), chest=(-8, g["chest"][1], 0), head=(-8, 0, 0), left=(0.62, -0.30, 0.30), left_elbow=(0.8, -0.9, -0.2), both=0)
		c.key(0, g).key(0.14, pose(g, hip=(0, g["hip"][1] - 0.03, 0))).key(0.38, up).key(0.55, blend(up, g, 0.15)).key(0.9, g)
		return c.face(0, FaceSerious=0.3).face(0.35, FaceSurprise=0.7, MouthSmile=0.6).face(0.9, FaceSerious=0.4)

	# ---- going ------------------------------------------------------------------------------------------------

	def running_arms(self, sway):
		"""The free arm swings; the weapon trails behind or is carried."""
		pump = dict(left=(0.42 - 0.12 * sway, -0.52 + 0.12 * sway, 0.10 + 0.44 * sway), left_grip=((-0.3, 0.8, 0.3), (0, -0.2, 1)), left_elbow=(0.6, -0.5, -0.9), left_fist=0.85)
		trail = dict(right=(-0.62, -0.60, -0.42 - 0.10 * sway), right_grip=((-0.35, -0.15, -0.95), (-0.45, -0.8, 0.1)), right_elbow=(-0.7, 0.2, -0.8))
		if self.style in ("heavy", "spear", "staff"):
			trail = dict(right=(-0.52, -0.46, 0.30 - 0.08 * sway), right_grip=((-0.25, 0.42, -0.88), (0.25, 0.75, 0.6)), right_elbow=(-0.7, -1.0, 0.1))
		if self.style in ("dual", "guns"):
			pump = dict(left=(0.62, -0.58, -0.46 + 0.10 * sway), left_grip=((0.35, -0.15, -0.95), (0.45, -0.8, 0.1)), left_elbow=(0.7, 0.2, -0.8), left_fist=1)
		if self.style in ("bow", "shield"):
			pump = dict(left=(0.50, -0.50, 0.28 + 0.16 * sway), left_grip=((-0.5, 0.3, 0.9), (0, -0.8, 0.5)), left_elbow=(0.8, -0.3, -0.7), left_fist=1)
			if self.style == "bow":
				trail = dict(right=(-0.42 - 0.12 * sway, -0.52 - 0.12 * sway, 0.10 - 0.44 * sway), right_grip=((0.3, 0.8, 0.3), (0, -0.2, 1)), right_elbow=(-0.6, -0.5, -0.9))
		if self.style == "book":
			trail = dict(right=(-0.20, -0.50, 0.46), right_grip=((0.0, 1.0, 0.1), (0.6, 0.0, 0.8)), right_elbow=(-0.9, -0.6, 0))
		return {**trail, **pump, "both": 0}

	def run(self, name="Run", length=0.58, stride=1.0, lean=1.0):
		"""Two steps: feet roll from heel to toe and are thrown up behind."""
		c = Clip(name, length, True, wind=(0, 0.8, -7.5), lag=0.5)
		n = 12

		def foot(q):
			q %= 1.0
			if q < 0.36:
				s = q / 0.36
				return (0.34 - 0.72 * s) * stride, 0.0, np.interp(s, [0, 0.2, 0.6, 1], [-18, 0, 8, 50])
			s = (q - 0.36) / 0.64
			lift = 0.32 * np.sin(np.pi * min(1, s * 1.12) ** 0.8) ** 1.2
			return (-0.38 + 0.72 * (0.5 - 0.5 * np.cos(np.pi * s))) * stride, lift, np.interp(s, [0, 0.25, 0.7, 1], [58, 82, 10, -18])
		for k in range(n):
			p = k / n
			a, b = foot(p), foot(p + 0.5)
			sway = np.cos(2 * np.pi * p)	# +1 when the right foot is in front
			bounce = -0.060 - 0.030 * np.cos(4 * np.pi * (p - 0.09))
			c.key(length * p, self.guard, hip=(0.010 * np.sin(2 * np.pi * (p - 0.05)), bounce, 0.0), hip_turn=(17 * lean, 13 * sway, 3 * np.sin(2 * np.pi * p)), chest=(12 * lean, -25 * sway - 6, 0), head=(4, 0, 0),
				right_foot=(0.040, a[1], a[0]), right_foot_turn=(a[2], 0, 0), left_foot=(-0.040, b[1], b[0]), left_foot_turn=(b[2], 0, 0), knees=0, **self.running_arms(sway))
		c.event(0.02, "Foot", "R").event(0.02 + length / 2, "Foot", "L")
		return c.face(0, FaceSerious=0.5)

	def run_stop(self):
		"""Heels dig in, the body swings over them and settles."""
		g = self.guard
		c = Clip("RunStop", 0.70, wind=(0, 0, -1))
		brake = pose(g, hip=(0, -0.13, -0.06), hip_turn=(-14, 18, 0), chest=(4, -4, 0), head=(4, 0, 0), right_foot=(-0.02, 0, 0.30), right_foot_turn=(-14, 4, 0), left_foot=(0.04, 0, -0.02), left_foot_turn=(10, 40, 0), **self.running_arms(0.3))
		over = pose(g, hip=(0, -0.10, 0.03), hip_turn=(12, g["hip_turn"][1], 0), chest=(12, g["chest"][1], 0))
		c.key(0, brake, hip_turn=(10, 8, 0), hip=(0, -0.07, 0)).key(0.12, brake).key(0.26, blend(brake, over, 0.35)).key(0.42, over).key(0.70, g)
		return c.event(0.05, "Foot", "R").event(0.12, "Effect", "dust").face(0, FaceSerious=0.5)

	def dash(self, name, back=False):
		"""A long low leap over the ground, held as a loop."""
		c = Clip(name, 0.5, True, wind=(0, 0.5, 7 if back else -10))
		if back:
			p = pose(self.guard, hip=(0, -0.06, 0), hip_turn=(14, 10, 0), chest=(10, -8, 0), right_foot=(0, 0.10, 0.22), right_foot_turn=(20, 0, 0), left_foot=(0, 0.05, 0.02), left_foot_turn=(35, 0, 0))
		else:
			p = pose(self.guard, hip=(0, -0.10, 0), hip_turn=(38, 8, 0), chest=(10, -14, 0), head=(2, 0, 0), right_foot=(0, 0.20, 0.24), right_foot_turn=(5, 0, 0), left_foot=(0, 0.12, -0.46), left_foot_turn=(75, 0, 0), **self.running_arms(0.6))
		return c.key(0, p).wave("hip", (0, 0.008, 0), 1).wave("chest", (2, 0, 0), 1, 0.2).face(0, FaceSerious=0.7)

	def dash_start(self, name, back=False):
		c = Clip(name, 0.24)
		crouch = pose(self.guard, hip=(0, -0.17, 0.02 if back else -0.03), hip_turn=(18, 20, 0), chest=(14, 0, 0))
		p = self.dash("", back).keys[0][1]
		return c.key(0, self.guard).key(0.11, crouch).key(0.24, p).event(0.12, "Effect", "dust").face(0, FaceSerious=0.7)

	def dash_end(self, name, back=False):
		c = Clip(name, 0.42)
		low = pose(self.guard, hip=(0, -0.18, -0.02 if not back else 0.02), hip_turn=(10, 26, 0), chest=(16, -4, 0))
		p = self.dash("", back).keys[0][1]
		return c.key(0, p).key(0.12, low).key(0.42, self.guard).event(0.10, "Foot", "R").event(0.10, "Effect", "dust").face(0, FaceSerious=0.6)

	# ---- being hit --------------------------------------------------------------------------------------------

	def flinch(self, name, length=0.55, hip=(0, 0, 0), hip_turn=(0, 0, 0), chest=(0, 0, 0), head=(0, 0, 0), arms=1.0, ahead=-0.20):
		"""
		The blow has already landed when the clip begins, for the battle may freeze any of its first moments: it
		starts near the strongest pose, springs back past the guard and settles.
		"""
		g = self.guard
		def add(a, b):
			return tuple(x + y for x, y in zip(a, b))
		left = (0.16 * arms, 0.20 * arms, ahead * arms)
		if self.style == "shield":	# beside a head that is thrown back, and above the knees of who is doubled over
			left = (0.20, 0.36, 0.20) if ahead > 0 else (0.16 * arms, -0.12 * arms, 0)
		struck = pose(g, hip=add(g["hip"], hip), hip_turn=add(g["hip_turn"], hip_turn), chest=add(g["chest"], chest), head=head, both=g["both"][0],
			left=add(g["left"], left), right=add(g["right"], (-0.16 * arms, 0.14 * arms, ahead * arms)))
		c = Clip(name, length, lag=1.3)
		c.key(0, blend(g, struck, 0.72)).key(0.07, struck).key(0.20, blend(g, struck, 0.78)).key(0.40, blend(g, struck, -0.10)).key(length, g)
		return c.face(0, Blink=0.9, FaceSad=0.8, MouthPanic=1).face(0.22, Blink=0.7, FaceSad=0.8, MouthAngry=0.8).face(0.42, FaceAngry=0.5, MouthSerious=0.5).face(length, FaceSerious=0.4)

	def flinches(self):
		yield self.flinch("HitS01", hip=(0, -0.02, -0.06), hip_turn=(-10, -8, 0), chest=(-20, 0, 0), head=(-14, 6, 0))
		yield self.flinch("HitS02", hip=(0.05, -0.03, -0.03), hip_turn=(-4, 18, -8), chest=(-4, 26, -12), head=(-2, 30, -14))
		yield self.flinch("HitS03", hip=(-0.05, -0.03, -0.03), hip_turn=(-4, -18, 8), chest=(-4, -26, 12), head=(-2, -30, 14))
		yield self.flinch("HitS04", hip=(0, -0.07, -0.09), hip_turn=(12, 0, 0), chest=(34, 0, 0), head=(26, 0, 0), ahead=0.16)
		yield self.flinch("SlashL", 0.65, hip=(-0.06, -0.04, -0.04), hip_turn=(-8, -30, 12), chest=(-8, -30, 16), head=(-6, -34, 18), arms=1.4)
		yield self.flinch("SlashR", 0.65, hip=(0.06, -0.04, -0.04), hip_turn=(-8, 30, -12), chest=(-8, 30, -16), head=(-6, 34, -18), arms=1.4)

	PAIN = dict(Blink=0.9, FaceSad=1, MouthPanic=1)

	def pushed(self):
		"""Sliding backwards, doubled over the blow."""
		return pose(self.guard, hip=(0, -0.14, -0.12), hip_turn=(22, 6, 0), chest=(28, 0, 0), head=(10, 0, 0), right_foot=(-0.04, 0, 0.22), right_foot_turn=(-12, -8, 0), left_foot=(0.05, 0, 0.02), left_foot_turn=(-8, 20, 0), both=0,
			right=(-0.40, -0.35, 0.70), right_elbow=(-0.9, -0.3, 0), left=(0.36, -0.02, 0.80) if self.style == "shield" else (0.42, -0.40, 0.72), left_elbow=(0.9, -0.3, 0), left_fist=0.4)

	def knock_backs(self):
		g, p = self.guard, self.pushed()
		yield Clip("KnockBackStart", 0.24).key(0, blend(g, p, 0.5)).key(0.10, blend(g, p, 1.15)).key(0.24, p).event(0.04, "Effect", "dust").face(0, **self.PAIN)
		yield Clip("KnockBackIdle", 0.5, True, wind=(0, 0.5, 6)).key(0, p).wave("hip", (0.004, 0.008, 0), 2).wave("chest", (3, 0, 1), 2, 0.2).wave("right", (0, 0.03, 0.02), 2, 0.4).wave("left", (0, 0.03, 0.02), 2, 0.3).face(0, **self.PAIN)
		yield Clip("KnockBackHit", 0.30).key(0, blend(g, p, 1.25)).key(0.08, pose(p, hip=(0, -0.20, -0.15), chest=(44, 0, 0), head=(30, 0, 0), right=(-0.50, -0.02, 0.78), left=(0.40, 0.24, 0.78) if self.style == "shield" else (0.50, 0.04, 0.78))).key(0.30, p).face(0, **self.PAIN)
		kneel = pose(p, hip=(0, -0.26, -0.04), chest=(18, 0, 0), head=(16, 0, 0), left_foot=(0.03, 0, -0.22), left_foot_turn=(55, 10, 0))
		yield Clip("KnockBackEnd", 0.75).key(0, p).key(0.22, kneel).key(0.42, blend(kneel, g, 0.25)).key(0.75, g).event(0.18, "Foot", "L").face(0, **self.PAIN).face(0.4, FaceAngry=0.7, MouthAngry=0.7).face(0.75, FaceSerious=0.4)
		yield (Clip("KnockBack", 1.15, wind=(0, 0, 1)).key(0, blend(g, p, 0.5)).key(0.10, blend(g, p, 1.15)).key(0.34, p).key(0.55, kneel).key(0.78, blend(kneel, g, 0.25)).key(1.15, g)
			.event(0.05, "Effect", "dust").face(0, **self.PAIN).face(0.6, FaceAngry=0.7, MouthAngry=0.7).face(1.15, FaceSerious=0.4))

	def floating(self):
		"""Thrown into the air: back down and turned aside, knees together, arms trailing."""
		return pose(self.guard, **ADRIFT, hip=(0, 0.04, 0), hip_turn=(-58, 78, 6), chest=(-14, -8, 0), head=(-6, -30, 0), right_foot=(0.045, 0.20, -0.10), right_foot_turn=(35, 0, 0), left_foot=(-0.045, 0.12, -0.02), left_foot_turn=(35, 0, 0), knees=-0.15,
			right=(-0.72, 0.30, 0.36), right_elbow=(-0.5, -0.8, -0.3), left=(0.80, 0.20, 0.30), left_elbow=(0.5, -0.8, -0.3), left_fist=0.3)

	def lying(self):
		"""On the back, seen from the side, knees together and a little drawn up, the weapon hand flung out."""
		return pose(self.guard, **ADRIFT, hip=(0, -0.715, 0.05), hip_turn=(-88, 78, 0), chest=(-3, 6, 0), head=(4, -24, 0), right_foot=(0.050, 0.16, 0.035), right_foot_turn=(28, 0, 0), left_foot=(-0.050, 0.05, 0.01), left_foot_turn=(18, 0, 0), knees=-0.1,
			right=(-1.16, -0.20, -0.08), right_grip=((-0.5, 0.85, 0.0), (-0.9, -0.4, 0.0)), right_elbow=(-0.2, -1, 0.0), left=(0.80, -0.80, -0.06), left_grip=((0.3, 0.5, 0.3), (0.6, -0.8, 0)), left_elbow=(0.7, 0.4, 0.1), left_fist=0.3)

	def get_up(self, c, t):
		"""From the ground over a crouch to the guard."""
		g = self.guard
		roll = pose(self.lying(), hip=(0, -0.62, 0.0), hip_turn=(0, 60, 0), chest=(24, -20, 0), head=(10, 10, 0), head_free=0, feet_free=0.3, right_foot=(0.10, 0, 0.16), right_foot_turn=(20, 60, 0), left_foot=(0.04, 0, 0.10), left_foot_turn=(20, 60, 0),
			right=(-0.55, -0.80, -0.20), left=(0.55, -0.85, -0.25))
		crouch = pose(g, hip=(0, -0.42, -0.04), hip_turn=(10, 34, 0), chest=(22, -10, 0), head=(6, 0, 0), right_foot=(0.0, 0, 0.16), right_foot_turn=(0, 10, 0), left_foot=(0.0, 0, -0.26), left_foot_turn=(62, 24, 0), knees=0)
		c.key(t + 0.30, roll).key(t + 0.58, crouch).key(t + 0.95, g)
		return c.face(t + 0.2, FaceSad=0.5, MouthAngry=0.4).face(t + 0.6, FaceAngry=0.7, MouthAngry=0.6).face(t + 0.95, FaceSerious=0.4)

	def air_bornes(self):
		g, f, lie = self.guard, self.floating(), self.lying()
		yield Clip("AirBorneStart", 0.34, wind=(0, -4, 0)).key(0, blend(g, f, 0.30)).key(0.12, blend(g, f, 0.75), hip_turn=(-40, 52, 8)).key(0.34, f).face(0, **self.PAIN)
		yield (Clip("AirBorneIdle", 1.0, True, wind=(0, 2.5, 0)).key(0, f).wave("hip", (0, 0.012, 0), 1).wave("hip_turn", (4, 0, 3), 1, 0.1).wave("right", (0.04, 0.06, 0.03), 1, 0.3).wave("left", (0.04, -0.06, 0.03), 1, 0.45)
			.wave("right_foot", (0, 0.02, 0.03), 1, 0.5).wave("left_foot", (0, 0.02, -0.03), 1, 0.6).face(0, **self.PAIN))
		folded = pose(f, hip=(0, 0.12, 0), hip_turn=(-44, 78, 0), chest=(26, 0, 0), head=(10, 0, 0), right_foot=(0.04, 0.32, 0.12), left_foot=(-0.04, 0.28, 0.06), right=(-0.60, -0.10, 0.74), left=(0.62, -0.10, 0.74))
		yield Clip("AirBorneHit", 0.38).key(0, blend(f, folded, 0.7)).key(0.08, folded).key(0.38, f).face(0, **self.PAIN)
		bounce = pose(lie, hip=(0, -0.60, 0.05), hip_turn=(-78, 78, 0), right_foot=(0.04, 0.20, 0.08), left_foot=(-0.04, 0.12, 0.06))
		c = Clip("AirBorneEnd", 1.75).key(0, f).key(0.16, lie, hip=(0, -0.700, 0.03)).key(0.28, bounce).key(0.42, lie).key(0.72, lie)
		yield self.get_up(c.event(0.16, "Effect", "dust").event(0.16, "Sound", "fall").face(0, **self.PAIN), 0.80)
		c = Clip("AirBorne", 2.20).key(0, blend(g, f, 0.35)).key(0.28, f, hip=(0, 0.55, 0)).key(0.42, f, hip=(0, 0.58, 0)).key(0.66, lie).key(0.78, bounce).key(0.92, lie).key(1.15, lie)
		yield self.get_up(c.event(0.66, "Effect", "dust").event(0.66, "Sound", "fall").face(0, **self.PAIN), 1.25)
		c = Clip("DownStart", 0.34).key(0, blend(g, lie, 0.5), hip=(0, -0.40, 0)).key(0.13, lie).key(0.24, bounce).key(0.34, f)
		yield c.event(0.12, "Effect", "dust").event(0.12, "Sound", "fall").face(0, **self.PAIN)
		c = Clip("Down", 1.95).key(0, blend(g, lie, 0.30)).key(0.22, lie).key(0.34, bounce).key(0.48, lie).key(0.85, lie)
		yield self.get_up(c.event(0.22, "Effect", "dust").event(0.22, "Sound", "fall").face(0, **self.PAIN), 1.0)

	def evade(self):
		"""A quick lean and hop out of the blow's way."""
		g = self.guard
		c = Clip("Evade", 0.75)
		away = pose(g, hip=(0.16, -0.13, -0.10), hip_turn=(-12, g["hip_turn"][1] * 0.4, -20), chest=(-10, -14, -12), head=(0, 4, 6), left_foot=(0.20, 0, -0.10), left_foot_turn=(0, 40, 0), right_foot=(0.06, 0.05, 0.06), right_foot_turn=(26, 0, 0), both=g["both"][0])
		c.key(0, g).key(0.16, away).key(0.34, blend(g, away, 0.95)).key(0.75, g).event(0.05, "Effect", "dust")
		return c.face(0, FaceSerious=0.5).face(0.16, FaceSurprise=0.5, MouthSmile02=0.6).face(0.75, FaceSerious=0.4)

	def block(self):
		"""The weapon goes up crosswise, the blow runs through the arms."""
		g = self.guard
		hands = dict(right=(-0.20, -0.02, 0.62), right_grip=((0.75, 0.65, 0.1), (0.2, 0.1, 0.95)), right_elbow=(-0.9, -0.8, 0), left=(0.26, 0.02, 0.62), left_grip=((-0.3, 0.9, 0.0), (0.2, 0.3, 0.9)), left_elbow=(0.9, -0.8, 0), left_fist=0.3)
		if self.style == "dual":
			hands = {**hands, "right": (-0.30, -0.16, 0.78), "left": (0.40, -0.14, 0.80)}
		if self.style == "shield":
			hands = dict(left=(0.04, -0.12, 0.66), left_grip=((-0.95, 0.15, 0.1), (-0.1, -0.8, 0.5)))
		p = pose(g, hip=(0, -0.12, -0.05), hip_turn=(8, g["hip_turn"][1], 0), chest=(4, 0, 0), head=(10, 0, 0), **hands, **({} if not g["both"][0] else {"both": 1}))
		c = Clip("DmgBlock", 0.65).key(0, blend(g, p, 0.6)).key(0.08, p).key(0.15, p, hip=(0, -0.15, -0.10), chest=(12, 0, 0)).key(0.34, p).key(0.65, g)
		return c.event(0.08, "Effect", "block").face(0, FaceAngry=0.7, MouthAngry=0.7).face(0.65, FaceSerious=0.4)

	def die(self):
		"""Knees give way, then the body sinks aside."""
		g = self.guard
		kneel = pose(g, hip=(0, -0.42, -0.02), hip_turn=(6, 10, 0), chest=(24, 0, 0), head=(30, 0, 0), both=0, right_foot=(-0.02, 0.0, -0.20), right_foot_turn=(62, -4, 0), left_foot=(0.02, 0.0, -0.24), left_foot_turn=(62, 6, 0),
			right=(-0.72, -0.66, 0.30), left=(0.70, -0.68, 0.30), left_fist=0.3)
		if self.style == "shield":
			kneel = pose(kneel, **SHIELDED)
		down = self.down_pose()
		sink = pose(blend(kneel, down, 0.5), right=(-0.45, -0.25, 0.95), right_grip=down["right_grip"])	# the weapon comes round in front of the knees
		c = Clip("Die", 1.7).key(0, g).key(0.12, blend(g, kneel, 0.20), chest=(-12, 0, 0), head=(-12, 0, 0)).key(0.50, kneel).key(0.72, kneel, chest=(30, 0, 6)).key(0.90, sink).key(1.08, down, hip=(0.04, -0.72, 0)).key(1.18, down, hip=(0.04, -0.70, 0)).key(1.32, down).key(1.7, down)
		c.event(0.48, "Sound", "knee").event(1.06, "Sound", "fall").event(1.06, "Effect", "dust")
		return c.face(0, **self.PAIN).face(0.6, Blink=0.4, FaceSad=1, MouthSad=1).face(1.1, Blink=1, FaceSad=0.6, MouthSad=0.5).face(1.7, Blink=1, FaceSad=0.4)

	def down_pose(self):
		"""Lying on the left side, knees drawn up, an arm under the head."""
		grip = ((0.05, 1, -0.15 if self.weapon == "scythe" else 0.1), (0.9, 0, 0.3)) if self.weapon in ("staff", "scythe") else ((0.3, 0.3, 0.9), (0.8, -0.5, 0.2))	# a long shaft lies before the body
		return pose(self.guard, **ADRIFT, hip=(0.04, -0.725, 0), hip_turn=(8, 0, -86), chest=(16, 0, 4), head=(12, 0, 6), right_foot=(0.02, 0.28, -0.10), right_foot_turn=(35, 0, 0), left_foot=(0.0, 0.20, -0.04), left_foot_turn=(35, 0, 0),
			right=(-0.05, -0.52, 0.76 if self.weapon == "scythe" else 0.60), right_grip=grip, right_elbow=(-0.8, -0.6, 0.2), left=(0.22, 0.35, 0.60), left_grip=((0.2, 0.9, 0.2), (-0.4, 0.6, 0.7)), left_elbow=(0.2, -0.6, 0.9), left_fist=0.3)

	def die_idle(self):
		return Clip("DieIdle", 3.0, True).key(0, self.down_pose()).wave("chest", (1.5, 0, 0), 1).face(0, Blink=1, FaceSad=0.4)

	def stun(self):
		"""The head circles, the knees are soft."""
		g = self.guard
		armed = self.style in ("dual", "guns", "bow")
		left = SHIELDED if self.style == "shield" else dict(left=(0.44, -0.92, 0.26), left_grip=REST["left_grip"], left_fist=1 if armed else 0.2)
		p = pose(g, hip=(0, -0.07, 0), hip_turn=(4, 4, 0), chest=(14, 0, 0), head=(16, 0, 0), both=0, right_foot=(0.0, 0, 0.05), right_foot_turn=(0, 14, 0), left_foot=(0.0, 0, -0.02), left_foot_turn=(0, -12, 0),
			right=(-0.46, -0.92, 0.24), right_grip=((-0.22, -0.55, 0.85), (-0.05, -0.9, -0.4)), **left)
		c = Clip("Stun", 2.0, True, lag=2).key(0, p)
		c.wave("hip", (0.030, 0.010, 0), 1).wave("hip", (0, 0, 0.018), 1, 0.25).wave("chest", (0, 0, 7), 1, -0.1).wave("chest", (6, 0, 0), 1, 0.15).wave("head", (0, 0, 15), 1, -0.2).wave("head", (11, 0, 0), 1, 0.05)
		return c.wave("left", (0.06, 0, 0.05), 1, -0.3).wave("right", (0.05, 0, 0.05), 1, -0.35).face(0, FacePanic=1, Blink=0.45, MouthPanic=0.7)

	def sleep(self):
		"""Sitting on the ground, arms round the knees, nodding."""
		p = pose(self.guard, hip=(0, -0.715, -0.10), hip_turn=(-6, 0, 0), chest=(34, 0, 4), head=(38, 6, 10), both=0, right_foot=(0.035, 0, 0.30), right_foot_turn=(0, 2, 0), left_foot=(-0.035, 0, 0.33), left_foot_turn=(0, -2, 0), knees=-0.22,
			right=(-0.08, -0.62, 0.72), right_grip=((0.3, 0.7, 0.5), (0.9, -0.3, 0.3)), right_elbow=(-1, -0.3, 0), right_fist=0.5, left=(0.10, -0.68, 0.70), left_grip=((-0.3, 0.7, 0.5), (-0.9, -0.3, 0.3)), left_elbow=(1, -0.3, 0), left_fist=0.5)
		c = Clip("Sleep", 3.6, True, weapon=False).key(0, p).key(2.4, p, head=(46, 8, 14), chest=(37, 0, 5)).key(2.75, p, head=(33, 4, 8))
		return c.wave("chest", (2.2, 0, 0), 1, 0.1).face(0, Blink=1, MouthShy=0.2).face(1.8, Blink=1, MouthO=0.35)

	# ---- fighting ---------------------------------------------------------------------------------------------

	def blow(self, kind, other=False):
		"""Wind-up, hit and follow-through of one blow; `other` strikes with the left hand."""
		g = self.guard
		two = {"both": 1} if g["both"][0] else {}
		back = dict(left=(0.62, -0.42, -0.30), left_grip=((-0.2, 0.5, 0.8), (0.4, -0.7, 0.3)), left_elbow=(0.9, 0.2, -0.8)) if self.style != "shield" else {}
		if kind == "right":		# from the right to the left
			a = pose(g, hip=(-0.02, -0.085, -0.05), hip_turn=(0, -24, 0), chest=(0, -36, 4), head=(2, 6, 0), left_foot=(0.02, 0, 0.08), left_foot_turn=(0, 6, 0), right_foot=(-0.04, 0, -0.12), right_foot_turn=(0, -44, 0),
				right=(-0.62, 0.16, -0.26), right_grip=((-0.25, 0.70, -0.65), (-0.75, 0.5, 0.4)), right_elbow=(-0.9, 0.1, -0.4), left=(0.25, -0.15, 0.68), left_elbow=(0.9, -0.5, 0))
			b = pose(g, hip=(0.02, -0.125, 0.10), hip_turn=(12, 28, 0), chest=(10, 16, -3), head=(4, 0, 0), left_foot=(0.03, 0, -0.22), left_foot_turn=(40, 26, 0), right_foot=(-0.02, 0, 0.28), right_foot_turn=(0, 2, 0),
				right=(-0.58, -0.12, 0.74), right_grip=((-0.50, 0.20, 0.84), (0.75, -0.2, 0.6)), right_elbow=(-0.7, -0.6, 0), **back)
			c = pose(b, hip=(0.03, -0.135, 0.12), hip_turn=(14, 46, 0), chest=(12, 34, -5), right=(0.40, -0.36, 0.60), right_grip=((0.85, -0.25, -0.25), (0.3, -0.5, 0.7)))
		elif kind == "left":	# backhand, from the left to the right
			a = pose(g, hip=(0.02, -0.10, -0.01), hip_turn=(4, 44, 0), chest=(6, 36, -2), head=(2, 2, 0), left_foot=(0.03, 0, -0.12), left_foot_turn=(20, 40, 0), right_foot=(-0.02, 0, 0.12), right_foot_turn=(0, 10, 0),
				right=(0.34, -0.06, 0.44), right_grip=((0.70, 0.55, -0.45), (0.6, 0.1, 0.6)), right_elbow=(-0.4, -0.9, 0.4), left=(0.30, -0.50, 0.20), left_elbow=(0.9, 0, -0.6))
			b = pose(g, hip=(-0.01, -0.12, 0.10), hip_turn=(10, 6, 0), chest=(8, -12, 3), head=(4, 0, 0), left_foot=(0.04, 0, -0.18), left_foot_turn=(38, 30, 0), right_foot=(-0.03, 0, 0.28), right_foot_turn=(0, -4, 0),
				right=(-0.28, -0.14, 0.88), right_grip=((0.15, 0.12, 0.97), (-0.75, -0.25, 0.5)), right_elbow=(-0.7, -0.7, 0), **back)
			c = pose(b, hip=(-0.03, -0.12, 0.10), hip_turn=(10, -14, 0), chest=(8, -34, 6), right=(-0.84, -0.20, 0.42), right_grip=((-0.85, 0.10, 0.10), (-0.5, -0.3, 0.6)))
		elif kind == "down":	# over the head
			a = pose(g, hip=(0, -0.02, -0.05), hip_turn=(-12, 4, 0), chest=(-18, -8, 0), head=(0, 0, 0), left_foot=(0.02, 0, 0.06), left_foot_turn=(0, 10, 0), right_foot=(-0.02, 0, -0.10), right_foot_turn=(20, -20, 0),
				right=(-0.20, 0.62, 0.10), right_grip=((0.0, 0.45, -0.90), (0.0, 0.9, 0.45)), right_elbow=(-0.9, 0.2, 0.6), left=(0.40, 0.10, 0.55), left_elbow=(0.9, -0.4, 0))
			b = pose(g, hip=(0, -0.17, 0.12), hip_turn=(20, 8, 0), chest=(22, 4, 0), head=(-2, 0, 0), left_foot=(0.03, 0, -0.22), left_foot_turn=(42, 16, 0), right_foot=(-0.02, 0, 0.30), right_foot_turn=(0, 0, 0),
				right=(-0.10, -0.16, 0.90), right_grip=((0.0, 0.30, 0.95), (0.0, -0.95, 0.3)), right_elbow=(-0.8, -0.6, 0), **back)
			c = pose(b, hip=(0, -0.21, 0.12), hip_turn=(24, 8, 0), chest=(30, 6, 0), right=(-0.04, -0.62, 0.66), right_grip=((0.05, 0.41, 0.91), (0.0, -0.9, 0.4)))
		elif kind == "up":		# from below
			a = pose(g, hip=(0, -0.20, -0.02), hip_turn=(16, -16, 0), chest=(26, -22, 0), head=(-6, 6, 0), right=(-0.62, -0.74, -0.10), right_grip=((-0.35, -0.62, -0.6), (-0.2, -0.6, 0.75)), right_elbow=(-0.8, 0.2, -0.6), left=(0.30, -0.30, 0.60), left_elbow=(0.9, -0.5, 0))
			b = pose(g, hip=(0, -0.05, 0.10), hip_turn=(0, 18, 0), chest=(-4, 10, 0), head=(2, 0, 0), left_foot=(0.03, 0, -0.20), left_foot_turn=(45, 26, 0), right_foot=(-0.02, 0, 0.26), right_foot_turn=(0, 0, 0),
				right=(-0.40, -0.02, 0.82), right_grip=((-0.32, 0.30, 0.9), (0.2, 0.9, -0.1)), right_elbow=(-0.8, -0.6, 0), **back)
			c = pose(b, hip=(0.01, 0.02, 0.12), hip_turn=(-10, 26, 0), chest=(-16, 18, 0), head=(-6, 0, 0), right=(0.10, 0.66, 0.42), right_grip=((0.35, 0.80, -0.4), (0.2, 0.5, 0.8)))
		elif kind == "thrust":
			a = pose(g, hip=(-0.01, -0.10, -0.09), hip_turn=(0, -20, 0), chest=(2, -34, 0), head=(2, 6, 0), left_foot=(0.02, 0, 0.10), left_foot_turn=(0, 6, 0), right_foot=(-0.04, 0, -0.14), right_foot_turn=(0, -40, 0),
				right=(-0.52, -0.28, -0.20), right_grip=((0.42, 0.12, 0.9), (0.4, -0.6, 0.5)), right_elbow=(-0.6, 0.1, -1), left=(0.30, -0.16, 0.74), left_elbow=(0.9, -0.4, 0))
			b = pose(g, hip=(0, -0.17, 0.18), hip_turn=(16, 42, 0), chest=(8, 14, 0), head=(2, 0, 0), left_foot=(0.04, 0, -0.28), left_foot_turn=(48, 34, 0), right_foot=(-0.02, 0, 0.36), right_foot_turn=(0, 0, 0),
				right=(-0.95, 0.04, 0.56), right_grip=((-0.80, 0.06, 0.60), (-0.2, -0.9, 0.4)), right_elbow=(-0.6, -0.8, -0.3), **back)
			c = pose(b, hip=(0, -0.18, 0.20), right=(-0.98, 0.05, 0.58))
		if kind == "down" and self.style in ("heavy", "spear"):	# higher, or the shaft would go through the head
			a = pose(a, right=(-0.16, 0.97, 0.16), right_grip=((0.0, 0.35, -0.94), (0.0, 0.94, 0.35)))
		if self.style == "spear" and kind == "thrust":	# both hands push the shaft; the left foot leads
			a = pose(g, hip=(0, -0.10, -0.08), hip_turn=(2, -48, 0), chest=(2, -16, 0), head=(2, 4, 0), right=(-0.62, -0.42, -0.10), right_grip=((0.60, 0.10, 0.80), (0.1, -0.9, 0.3)))
			b = pose(g, hip=(0, -0.18, 0.16), hip_turn=(16, -14, 0), chest=(10, 6, 0), head=(2, 0, 0), right_foot=(-0.04, 0, -0.30), right_foot_turn=(48, -30, 0), left_foot=(0.02, 0, 0.36), left_foot_turn=(0, 0, 0),
				right=(-0.30, -0.34, 0.52), right_grip=((0.16, 0.46, 0.90), (0.1, -0.9, 0.4)))
			c = pose(b, hip=(0, -0.19, 0.18), right=(-0.30, -0.32, 0.58))
		poses = [pose(p, **two) for p in (a, b, c)]
		if other:
			poses = [mirrored(p) for p in poses]
		return poses

	def sweep(self, clip, t, other=False):
		"""The blade is fast from here on, and draws a ribbon through the air."""
		return clip.event(t, "Effect", f"{self.weapon}_{'L' if other else 'R'}") if self.weapon in SWUNG else clip

	def swish(self):
		return "swing_" + self.weapon if self.weapon in SWUNG else "swing"

	def strike(self, clip, t, kind, other=False, ready=0.24, fast=0.10, rest=0.14, effect="slash", strong=1.0):
		"""Adds one blow to a clip and returns the time at which the next one may begin."""
		a, b, c = self.blow(kind, other)
		ready, fast, rest = ready * self.weight, fast * (0.6 + 0.4 * self.weight), rest * self.weight
		clip.key(t + ready * 0.72, a).key(t + ready, blend(b, a, 1.06)).key(t + ready + fast, b).key(t + ready + fast + 0.07, c).key(t + ready + fast + 0.07 + rest, blend(b, c, 1.05))
		hit = t + ready + fast * 0.85
		self.sweep(clip, t + ready * 0.9, other).event(t + ready, "Sound", self.swish()).event(t + ready + fast * 0.3, "Effect", effect).event(hit, "Attack", kind)
		if strong > 1:
			clip.event(hit, "CameraShakeing", "Default")
		clip.face(t + ready * 0.7, FaceSerious=0.9).face(hit, FaceAngry=1, MouthA=0.9).face(hit + 0.2, FaceAngry=0.8, MouthAngry=0.4)
		return t + ready + fast + 0.07 + rest

	def finish(self, clip, t, after=0.42):
		"""Back to the guard; the clip ends there."""
		after *= 0.7 + 0.3 * self.weight
		clip.key(t + after, self.guard)
		clip.length = round((t + after) * 30) / 30
		clip.keys[-1] = (clip.length, clip.keys[-1][1])
		clip.face(clip.length, FaceSerious=0.4)
		return clip

	def combo(self, name, *kinds, quick=0.8):
		"""One blow after another; later ones need less time."""
		c = Clip(name, 9).key(0, self.guard)
		t = 0.0
		for k, kind in enumerate(kinds):
			other = self.style == "dual" and k % 2 == 1
			t = self.strike(c, t, kind, other, ready=0.24 if k == 0 else 0.24 * quick, rest=0.05 if k < len(kinds) - 1 else 0.16, strong=1 if k < len(kinds) - 1 else 2)
		return self.finish(c, t)

	def whirl(self, name, turns=1, end="right"):
		"""A leaping turn with the weapon outstretched, then a last blow."""
		g = self.guard
		c = Clip(name, 9, wind=(0, 0.5, 0)).key(0, g)
		a, b, _ = self.blow("right")
		low = pose(a, hip=(0, -0.20, -0.03), chest=(14, -36, 0))
		w = 0.6 + 0.4 * self.weight
		c.key(0.26 * w, low)
		out = pose(g, hip=(0, 0.10, 0.03), hip_turn=(10, 60, 0), chest=(4, 20, 0), head=(0, 20, 0), feet_free=1, head_free=1, right=(-0.72, -0.10, 0.72), right_grip=((-0.65, 0.0, 0.8), (0.6, -0.5, 0.5)), right_elbow=(-0.6, -0.8, 0),
			right_foot=(-0.03, 0.10, 0.08), right_foot_turn=(30, 0, 0), left_foot=(0.04, 0.20, -0.10), left_foot_turn=(40, 0, 0), **({} if g["both"][0] else dict(left=(0.85, -0.15, 0.40), left_elbow=(0.6, -0.8, 0))))
		if self.style == "spear":	# long shafts lie across, or they would go through the chest
			out = pose(out, right=(-0.50, -0.16, 0.66), right_grip=((0.95, 0.05, 0.30), (0.2, -0.9, 0.3)))
		elif self.weapon == "scythe":
			out = pose(out, right=(-0.55, -0.10, 0.80), right_grip=((-0.95, 0.0, 0.25), (0.3, -0.5, 0.8)))
		t = 0.26 * w
		for k in range(turns):
			c.key(t + 0.13 * w, out, hip_turn=(10, 90 + 360 * k, 0)).key(t + 0.26 * w, out, hip_turn=(10, 230 + 360 * k, 0), hip=(0, 0.13, 0.03))
			self.sweep(c, t)
			c.event(t + 0.08 * w, "Sound", self.swish()).event(t + 0.08 * w, "Effect", "whirl").event(t + 0.17 * w, "Attack", "whirl")
			t += 0.32 * w
		c.face(0.2, FaceSerious=0.9).face(0.5, FaceAngry=0.9, MouthA=0.8)
		c.turned = 360 * turns
		t = self.strike(c, t, end, ready=0.16, strong=2)
		return self.finish(c, t)

	def slam(self, name, hits=1):
		"""A high leap that ends in a blow from above."""
		g = self.guard
		c = Clip(name, 9, wind=(0, 0, -1)).key(0, g)
		up, hit, past = self.blow("down")
		w = 0.6 + 0.4 * self.weight
		crouch = pose(g, hip=(0, -0.27, -0.04), hip_turn=(18, 0, 0), chest=(26, 0, 0), head=(-8, 0, 0), right=(-0.42, -0.70, 0.10), right_grip=((-0.3, -0.3, -0.85), (-0.2, -0.9, 0.2)), right_elbow=(-0.8, 0.3, -0.6))
		air = pose(up, feet_free=1, head_free=0, hip=(0, 0.50, 0.10), hip_turn=(-16, 0, 0), chest=(-24, 0, 0), right_foot=(-0.02, 0.30, -0.22), right_foot_turn=(40, 0, 0), left_foot=(0.02, 0.36, -0.05), left_foot_turn=(25, 0, 0))
		c.key(0.30 * w, crouch).key(0.30 * w + 0.20, air, hip=(0, 0.42, 0.06)).key(0.30 * w + 0.38, air, hip=(0, 0.54, 0.12))
		land = 0.30 * w + 0.54
		c.key(land, past, hip=(0, -0.30, 0.14), hip_turn=(28, 6, 0), chest=(30, 4, 0)).key(land + 0.22, past, hip=(0, -0.27, 0.14), hip_turn=(26, 6, 0))
		self.sweep(c, land - 0.14).event(0.30 * w, "Effect", "dust").event(land - 0.08, "Sound", self.swish())
		for k in range(hits):
			c.event(land + 0.10 * k, "Attack", "slam")
		c.event(land, "Effect", "quake").event(land, "Sound", "quake").event(land, "CameraShakeing", "Axis_Y")
		c.face(0.2, FaceSerious=0.9).face(land - 0.1, FaceAngry=1, MouthA=1).face(land + 0.3, FaceAngry=0.8, MouthAngry=0.5)
		return self.finish(c, land + 0.30, 0.55)

	def shots(self, name, count, gap=0.20, leap=False):
		"""Pistols fire in turn; each shot kicks the hand up."""
		g = self.guard
		c = Clip(name, 9).key(0, g)
		aim = dict(right=(-0.16, -0.02, 1.06), right_grip=((0.1, 1.0, 0.0), (0.05, 0, 1)), right_elbow=(-0.7, -0.8, 0), left=(0.16, -0.02, 1.02), left_grip=((-0.1, 1.0, 0.0), (-0.05, 0, 1)), left_elbow=(0.7, -0.8, 0), left_fist=0.95)
		ready = pose(g, hip=(0, -0.10, 0.02), hip_turn=(6, 6, 0), chest=(4, -4, 0), **aim)
		t = 0.24
		if leap:
			up = pose(ready, feet_free=1, hip=(0, 0.52, 0), hip_turn=(24, 0, 0), right_foot=(-0.02, 0.30, -0.12), right_foot_turn=(45, 0, 0), left_foot=(0.03, 0.16, -0.28), left_foot_turn=(60, 0, 0), right=(-0.16, -0.28, 1.0), right_grip=((0.1, 0.9, 0.4), (0.05, -0.4, 0.9)), left=(0.16, -0.28, 1.0), left_grip=((-0.1, 0.9, 0.4), (-0.05, -0.4, 0.9)))
			c.key(0.2, g, hip=(0, -0.24, 0), chest=(20, 0, 0)).event(0.2, "Effect", "dust")
			t, ready = 0.46, up
		c.key(t, ready)
		for k in range(count):
			side = "right" if k % 2 == 0 else "left"
			x, y, z = ready[side]
			w, d = ready[side + "_grip"]
			kick = {side: (x, y + 0.16, z - 0.16), side + "_grip": ((w[0], 0.8, w[2] - 0.6), (d[0], d[1] + 0.6, 0.8))}
			turn = 8 if side == "right" else -8
			c.event(t + 0.05, "Projectile", "shot_" + side[0].upper()).event(t + 0.05, "Effect", "muzzle_" + side[0].upper()).event(t + 0.05, "Sound", "shot")
			c.key(t + 0.045, ready).key(t + 0.10, ready, chest=(-3, -turn, 0), hip=(ready["hip"][0], ready["hip"][1], ready["hip"][2] - 0.012), **kick).key(t + gap, ready, hip=(ready["hip"][0], ready["hip"][1] + (0.02 if leap else 0), ready["hip"][2]))
			t += gap
		c.face(0.15, FaceSerious=1).face(t, FaceSerious=1, MouthSerious=1)
		if leap:
			c.key(t + 0.20, g, hip=(0, -0.22, 0), chest=(22, 0, 0)).event(t + 0.16, "Effect", "dust")
			t += 0.22
		return self.finish(c, t)

	def arrows(self, name, count=1, high=False, long=0.34):
		"""Nock, draw, hold the breath, let fly."""
		g = self.guard
		c = Clip(name, 9).key(0, g)
		rise = 0.5 if high else 0.0
		legs = dict(hip=(0, -0.07, 0), hip_turn=(2 - 8 * rise, -52, 0), chest=(-14 * rise, -24, 0), head=(2 - 26 * rise, 2, 0))
		bow = dict(left=(0.98, 0.10 + 0.5 * rise, 0.50), left_grip=((-0.25, 0.95 - 0.4 * rise, -0.1 - 0.5 * rise), (0.8, 0.45 * rise, 0.6)), left_elbow=(0.3, -1, -0.2), left_fist=1)
		nock = pose(g, **legs, **bow, right=(0.42, 0.02 + 0.2 * rise, 0.52), right_grip=((-0.1, 1.0, 0.0), (0.9, 0.0, 0.45)), right_elbow=(-0.7, 0.1, 0.5), right_fist=0.75)
		drawn = pose(nock, right=(-0.20, 0.08 - 0.1 * rise, 0.34), right_elbow=(-1, 0.3, -0.1), right_fist=0.9)
		loose = pose(drawn, right=(-0.52, 0.02, 0.18), right_fist=0.1, left=(1.02, 0.06 + 0.5 * rise, 0.52), chest=(legs["chest"][0], -28, 0))
		t = 0.20
		for k in range(count):
			pull = long if k == 0 else long * 0.55
			c.key(t, nock).key(t + pull, drawn).key(t + pull + 0.12, drawn, right=(drawn["right"][0] - 0.02, drawn["right"][1], drawn["right"][2])).key(t + pull + 0.17, loose)
			hit = t + pull + 0.14
			c.event(t, "Sound", "draw").event(hit, "Projectile", "arrow").event(hit, "Sound", "bow").event(hit, "Effect", "loose")
			t = t + pull + 0.30
		c.key(t, loose)
		c.face(0.2, FaceSerious=1, BlinkR=0.0).face(t - 0.3, FaceSerious=1, MouthSerious=1)
		return self.finish(c, t)

	def spell(self, name, hits=1, high=False, long=0.55, helps=False):
		"""The staff gathers light and throws it, or sheds it on friends."""
		g = self.guard
		c = Clip(name, 9, wind=(0, 1.5, 0)).key(0, g)
		if high:	# and clear of a hat's brim
			gather = pose(g, hip=(0, 0.015, 0), hip_turn=(-5, -8, 0), chest=(-10, 0, 0), head=(-12, 0, 0), right=(-0.82, 0.40, 0.38), right_grip=((-0.18, 1.0, 0.08), (0.1, 0.4, 0.9)), right_elbow=(-0.7, -0.8, 0), left=(0.62, 0.30, 0.50), left_grip=((-0.2, 0.8, -0.4), (0.3, 0.8, 0.5)), left_elbow=(0.8, -0.8, 0), left_fist=0.05,
				right_foot=(-0.01, 0, -0.04), right_foot_turn=(30, -10, 0), left_foot=(0.01, 0, 0.04), left_foot_turn=(30, 6, 0))
			throw = pose(g, hip=(0, -0.10, 0.06), hip_turn=(14, -10, 0), chest=(16, -4, 0), head=(0, 0, 0), right=(-0.24, -0.10, 0.88), right_grip=((0.15, 0.60, 0.80), (0.1, -0.8, 0.6)), left=(0.40, 0.00, 0.88), left_grip=((-0.3, 0.9, -0.2), (0, 0.35, 0.95)), left_elbow=(0.8, -0.8, 0), left_fist=0.05)
		else:
			gather = pose(g, hip=(0, -0.06, -0.06), hip_turn=(-2, -44, 0), chest=(0, -18, 0), head=(2, 4, 0), right=(-0.66, -0.20, 0.05), right_grip=((-0.05, 0.98, -0.20), (0.3, 0.2, 0.9)), right_elbow=(-0.8, -0.3, -0.8), left=(0.26, -0.06, 0.80), left_grip=((-0.3, 0.9, -0.2), (0, 0.35, 0.95)), left_elbow=(0.8, -0.8, 0), left_fist=0.05)
			throw = pose(g, hip=(0, -0.11, 0.10), hip_turn=(12, 16, 0), chest=(8, 18, 0), head=(2, 0, 0), right=(-0.14, -0.04, 0.98), right_grip=((0.20, 0.62, 0.80), (0.2, -0.7, 0.6)), left=(0.64, -0.36, -0.10), left_grip=((-0.2, 0.5, 0.8), (0.4, -0.7, 0.3)), left_elbow=(0.9, 0.2, -0.8), left_fist=0.1)
		if self.style == "book":
			upright = dict(right_grip=((0.0, 1.0, 0.05), (0.5, 0.0, 0.9)), right=(-0.20, -0.52, 0.54))
			gather, throw = pose(gather, **upright), pose(throw, **upright, left=(0.24, 0.02, 1.0), left_grip=((-0.3, 0.9, -0.2), (0, 0.35, 0.95)), left_elbow=(0.8, -0.8, 0))
		elif helps:	# friends are seen from the front, where a staff that points at them would hide its bearer
			throw = pose(throw, hip_turn=(6, -10, 0), chest=(8, -4, 0), **AT_REST[self.style])
		c.key(0.30, gather).key(0.30 + long * 0.5, blend(g, gather, 1.05)).key(0.30 + long, gather)
		c.event(0.28, "Effect", "gather").event(0.28, "Sound", "charge")
		t = 0.30 + long + 0.13
		c.key(t, throw).key(t + 0.10, blend(gather, throw, 1.06))
		missile = "book" if self.style == "book" else "spell"
		for k in range(hits):
			at = t - 0.03 + 0.14 * k
			c.event(at, *(("Attack", "support") if helps else ("Projectile", missile))).event(at, "Effect", "rally" if helps else "cast").event(at, "Sound", "cast")
		t += 0.14 * hits + 0.14
		c.key(t, throw)
		c.face(0.25, Blink=1, MouthSerious=0.5).face(0.30 + long - 0.08, Blink=1, MouthU=0.6).face(0.30 + long + 0.08, **(dict(MouthSmile=1) if helps else dict(FaceAngry=0.5, MouthA=0.9))).face(t, FaceSerious=0.8)
		if self.weapon == "sparkler":	# fireworks instead of stars
			own = {"gather": "kindle", "cast": "fizz", "spell": "rocket"}
			for event in c.events:
				if event["kind"] != "Sound":
					event["name"] = own.get(event["name"], event["name"])
		return self.finish(c, t, 0.5)

	def rally(self, name, long=0.3):
		"""Helps friends without magic: a deep breath, then the weapon goes up."""
		g = self.guard
		low = pose(g, hip=(0, -0.16, 0), chest=(18, g["chest"][1], 0), head=(14, 0, 0))
		up = Moves(self.style, "proud").win_pose()
		t = 0.25 + long + 0.18
		c = Clip(name, 9, wind=(0, 2, 0)).key(0, g).key(0.25, low).key(0.25 + long, blend(g, low, 1.1)).key(t, blend(low, up, 1.04)).key(t + 0.45, up)
		c.event(0.2, "Sound", "charge").event(t - 0.04, "Effect", "rally").event(t, "Attack", "support")
		c.face(0.25, Blink=1, MouthSerious=0.5).face(0.25 + long, Blink=1).face(t, FaceSerious=0.5, MouthSmile=1)
		return self.finish(c, t + 0.45)

	def skills(self):
		"""Four skills and the joint attack. The first three have a second form with one hit more, for extra attacks."""
		plans = {**dict(enumerate(SKILLS[self.style], 1)), **self.own_skills}
		kinds = {kind: getattr(self, kind) for kind in MOVEMENTS}
		for place, (kind, *how) in plans.items():
			name = f"QuestSkill{place}" if place < 5 else "RelationSkill"
			clip = pick("movement", kind, kinds)(name, *how)
			yield clip
			if place < 4 and all(e["name"] != "support" for e in clip.events):
				yield kinds[kind](name + "_1", *(["right", *how] if kind == "combo" else [how[0] + 1, *how[1:]]))

	# ---- greetings and victories ------------------------------------------------------------------------------

	def appear(self):
		"""Drops in from above and rises into the guard."""
		g = self.guard
		fall = pose(g, feet_free=1, hip=(0, 0.75, 0), hip_turn=(10, g["hip_turn"][1], 0), chest=(4, 0, 0), right_foot=(-0.02, 0.20, 0.02), right_foot_turn=(35, 0, 0), left_foot=(0.02, 0.10, -0.08), left_foot_turn=(45, 0, 0), both=0, right=(-0.80, 0.10, 0.10), left=(0.85, 0.14, 0.10), right_elbow=(-0.6, -0.8, -0.2), left_elbow=(0.6, -0.8, -0.2))
		land = pose(g, hip=(0, -0.38, -0.02), hip_turn=(20, g["hip_turn"][1] * 0.6, 0), chest=(26, 0, 0), head=(20, 0, 0), left_foot_turn=(48, 30, 0), both=0, left=(0.36, -0.92, 0.60), left_fist=0.1)
		c = Clip("Appear", 1.3, wind=(0, 3, 0)).key(0, fall).key(0.26, land, hip=(0, -0.30, -0.02)).key(0.36, land).key(0.66, land, head=(4, 0, 0)).key(1.02, blend(land, g, 1.06)).key(1.3, g)
		c.event(0.24, "Effect", "dust").event(0.24, "Sound", "land").event(0.25, "CameraShakeing", "Axis_Y")
		return c.face(0, FaceSerious=0.6).face(0.4, Blink=0.8).face(0.75, FaceAngry=0.4, MouthSmile02=1).face(1.3, FaceSerious=0.4)

	def win_pose(self):
		if self.cheer:	# as in the picture of it
			return self.cheer.pose
		p = {
			"proud": dict(hip=(-0.018, -0.010, 0), hip_turn=(-2, -10, 4), chest=(-6, 6, -6), head=(-3, 4, -7), right=(-0.46, 0.76, 0.26), right_grip=((0.25, 0.9, 0.15), (-0.6, 0.5, 0.5)), right_elbow=(-0.9, -0.2, 0.1),
				**ON_HIP),
			"lively": dict(hip=(0.02, 0.0, 0), hip_turn=(-4, 14, -6), chest=(-8, -8, 8), head=(-4, 4, 9), left=(0.40, 0.34, 0.40), left_grip=((-0.2, 0.7, -0.6), (-0.2, 0.8, 0.5)), left_elbow=(0.9, -0.8, 0), left_fist=0.0,
				right_foot=(-0.02, 0.10, -0.12), right_foot_turn=(60, 0, 0)),
			"shy": dict(hip=(0, -0.012, 0), hip_turn=(1, 6, -2), chest=(4, -4, 2), head=(4, 5, 8), left=(0.08, -0.30, 0.40), left_grip=((-0.2, 0.9, 0.3), (-0.9, 0.2, 0.1)), left_elbow=(0.9, -0.8, 0), left_fist=0.6, left_foot=(-0.012, 0, 0), left_foot_turn=(0, -10, 0), right_foot=(0.01, 0, 0.0), right_foot_turn=(0, 12, 0)),
			"calm": dict(hip=(0.012, -0.006, 0), hip_turn=(-1, 18, -3), chest=(-3, -14, 4), head=(0, 6, 2), **ON_HIP)}[self.mood]
		if self.style in ("shield", "dual", "guns", "bow"):	# that hand is not free
			p = {k: v for k, v in p.items() if not k.startswith("left") or "foot" in k}
		if self.style == "bow":
			p = {k: v for k, v in p.items() if not k.startswith("right") or "foot" in k}
			p.update(left=(0.50, 0.70, 0.30), left_grip=((0.2, 0.95, 0.1), (0.4, 0.1, 0.9)), left_elbow=(0.9, -0.3, 0.1))
		return pose(self.rest, **p)

	def win(self):
		"""A flourish with the weapon, a small hop for the lively, then the pose that is held."""
		g, end = self.guard, self.win_pose()
		c = Clip("Win", 2.0)
		low = pose(g, hip=(0, -0.12, 0), hip_turn=(10, 20, 0), chest=(16, 10, 0), both=0, right=(0.16, -0.60, 0.52), right_grip=((0.7, -0.5, 0.4), (0.3, -0.6, 0.7)), left=(0.4, -0.7, 0.2))
		if self.weapon == "scythe":	# it stays upright, or its shaft would come back through the head
			g = self.rest
			low = pose(g, hip=low["hip"], hip_turn=(6, g["hip_turn"][1], 0), chest=(14, 0, 0), head=(12, 0, 0))
		hop = 0.10 if self.mood == "lively" else 0.006
		c.key(0, g).key(0.32, low).key(0.62, end, hip=(end["hip"][0], hop, 0), feet_free=1 if hop > 0.05 else 0).key(0.88, blend(low, end, 1.04)).key(1.10, end).key(2.0, end)
		c.event(0.40, "Sound", self.swish()).event(0.9, "Effect", "sparkle")
		glad = self.glad
		return c.face(0.3, FaceSerious=0.5).face(0.7, MouthSmile=0.7).face(0.95, **glad).face(2.0, **glad)

	def win_idle(self):
		glad = {name: weight for name, weight in self.glad.items() if not name.startswith("Blink")}
		c = endings.win_idle(self.who, self.mood, self.win_pose(), self.rest, glad)
		return self.breathe(c, round(c.length / 2.2))

	def weapon_change(self):
		"""Looks the weapon over: beside the face, with its flat side to whoever looks on."""
		x, _, z = self.rest["hip_turn"]
		show = pose(self.rest, both=0, hip_turn=(x, -6, z), chest=(2, -4, 0), head=(6, -14, 4))
		if self.weapon == "greatsword":	# raised it would leave the screen: it stays on the shoulder, upright for a camera that stands to the side
			show = pose(show, right_grip=((0.06, 0.58, -0.80), self.rest["right_grip"][1]), right_roll=self.rest["right_roll"])
		elif self.weapon != "scythe" and self.style in ("sword", "shield", "heavy", "dual"):	# the others hold theirs well already
			show = pose(show, right=(-0.62, -0.36, 0.44), right_grip=((-0.06, 0.99, 0.10), (-0.85, -0.25, 0.4)), right_elbow=(-0.6, -1, -0.2))
		x, y, z = show["right"]
		c = Clip("WeaponChange", 1.5).key(0, self.rest).key(0.40, show).key(0.95, {**show, "right": (x, y + 0.09, z), "head": (2, -18, 6)}).key(1.5, show)
		yield c.event(0.2, "Effect", "sparkle").face(0.4, MouthSmile02=0.8).face(1.5, MouthSmile02=0.8)
		c = self.listen("WeaponChangeIdle", show)
		c.faces = []
		yield blink(c, 1.4, 3.3, MouthSmile02=0.8)

	def greet(self):
		"""Turns to whoever looks, with the weapon in hand, and comes to rest."""
		r, side = self.rest, 1 if self.rest["hip"][0] > 0 else -1
		lift = dict(lively=0.035, proud=0.012, shy=0.004, calm=0.006)[self.mood]
		away = pose(r, hip_turn=(2, r["hip_turn"][1] + 24 * side, 0), chest=(5, 16 * side, 0), head=(8, 30 * side, 0))
		up = pose(r, hip=(r["hip"][0], lift, 0), chest=(r["chest"][0] - 6, *r["chest"][1:]), head=(-6, 0, -7 * side))
		nod = pose(r, hip=(r["hip"][0], -0.022, 0), chest=(r["chest"][0] + 5, *r["chest"][1:]), head=(11, 0, -4 * side))
		c = Clip("D_IdleRnd01", 1.9).key(0, away).key(0.16, away).key(0.58, up).key(0.95, nod).key(1.35, r, head=(-2, 0, -3 * side)).key(1.9, r)
		glad = dict(shy=dict(FaceShy=0.5, MouthSmile02=1.2), calm=dict(MouthSmile02=1.2)).get(self.mood, dict(MouthSmile=1))
		return c.face(0, MouthSmile02=0.4).face(0.5, **glad).face(1.3, **glad).face(1.9, MouthSmile02=0.7)

	def lobby(self):
		f = self.free
		yield self.wait("LobbyIdle01", f, weapon=False)
		stretch = pose(f, hip=(0, 0.02, 0), hip_turn=(-4, 0, 0), chest=(-14, 0, 3), head=(-12, 0, 6), right=(-0.64, 0.84, 0.06), right_grip=((0.5, 0.2, 0.9), (-0.35, 1, 0)), right_elbow=(-1, -0.4, 0), left=(0.70, 0.82, 0.06), left_grip=((-0.5, 0.2, 0.9), (0.35, 1, 0)), left_elbow=(1, -0.4, 0),
			right_foot=(0, 0, 0), right_foot_turn=(24, 0, 0), left_foot=(0, 0, 0), left_foot_turn=(24, 0, 0))
		if self.who == "102_lumi":	# under the brim of her hat
			stretch = pose(stretch, **hands(((-0.92, 0.16, 0.16), (0.3, 0.2, 0.9), (-0.9, 0.4, 0.1), (-0.5, -0.9, -0.2), 0.3)))
		c = Clip("LobbyIdleRnd01", 3.0, weapon=False).key(0, f).key(0.4, f, chest=(8, 0, 0)).key(1.0, stretch).key(1.7, stretch, chest=(-17, 0, -5), head=(-14, 0, -8)).key(2.3, blend(stretch, f, 0.9)).key(3.0, f)
		yield c.face(0, MouthSmile02=0.5).face(0.9, Blink=1, MouthO=0.9).face(1.7, Blink=1, MouthO=0.8).face(2.3, FaceSmile=0.9, MouthSmile02=1).face(3.0, MouthSmile02=0.7)
		aside = lambda m: pose(f, chest=(2, 14 * m, 0), head=(-2, 34 * m, 5 * m))
		c = Clip("LobbyIdleRnd02", 3.4, weapon=False).key(0, f).key(0.6, aside(1)).key(1.3, aside(1)).key(2.0, aside(-1)).key(2.7, aside(-1)).key(3.4, f)
		yield c.face(0, MouthSmile02=0.7).face(0.6, MouthU=0.5).face(1.55, MouthU=0.5).face(1.65, Blink=1).face(1.8, FaceSurprise=0.4, MouthO=0.4).face(3.4, MouthSmile02=0.7)
		sway = lambda m: pose(f, hip=(0.03 * m, -0.012, 0), hip_turn=(0, 6 * m, -5 * m), chest=(0, -4 * m, 7 * m), head=(0, 0, 9 * m))
		c = Clip("LobbyIdleRnd03", 3.0, weapon=False).key(0, f)
		for k in range(4):
			c.key(0.5 + 0.6 * k, sway((-1) ** k))
		yield c.key(3.0, f).face(0, MouthSmile02=0.7).face(0.5, FaceSmile=1, MouthU=0.7).face(2.3, FaceSmile=1, MouthSmile02=1).face(3.0, MouthSmile02=0.7)
		wave = pose(f, chest=(-2, 4, -5), head=(2, 2, -8), right=(-0.62, 0.34, 0.44), right_grip=((0.2, 0.5, 0.9), (-0.1, 1, 0.1)), right_elbow=(-0.8, -0.9, 0), right_fist=0.05)
		c = Clip("LobbyAppear", 2.2, weapon=False).key(0, f, hip=(0, -0.02, 0), chest=(6, 0, 0)).key(0.40, wave)
		for k in range(4):
			c.key(0.62 + 0.20 * k, wave, right=(-0.62 + (0.14 if k % 2 else -0.14), 0.34, 0.44), right_grip=((0.2, 0.5, 0.9), (0.35 if k % 2 else -0.5, 1, 0.1)))
		yield c.key(1.6, wave).key(2.2, f).face(0, MouthSmile02=0.6).face(0.4, FaceSmile=1, MouthSmile=1).face(1.5, FaceSmile=1, MouthSmile=1).face(2.2, MouthSmile02=0.7)
		nod = pose(f, chest=(6, 0, 0), head=(16, 0, 3), right=(-0.20, -0.20, 0.52), right_grip=((0.1, 0.9, 0.3), (0.4, 0.5, 0.7)), right_elbow=(-0.9, -0.9, 0), right_fist=1)
		c = Clip("LobbyAffirm", 1.4, weapon=False).key(0, f).key(0.25, nod, head=(-6, 0, 3)).key(0.48, nod).key(0.72, nod, head=(0, 0, 4)).key(1.4, f)
		yield c.face(0.2, MouthSmile=0.9).face(0.9, FaceSmile=0.9, MouthSmile=1).face(1.4, MouthSmile02=0.7)

	def stories(self):
		"""Five bearings for talk: plain, explaining, stern, abashed, delighted. Faces are left to the story."""
		f = self.free
		bearings = {
			"VN01": f,
			"VN02": pose(f, chest=(2, -6, 3), head=(2, 0, 5), right=(-0.66, -0.24, 0.46), right_grip=((0.55, 0.75, 0.3), (-0.75, 0.6, 0.25)), right_elbow=(-0.6, -1, 0), right_fist=0.12),
			"VN03": pose(f, chest=(-3, 0, 0), head=(4, 0, 0), **ARMS_FOLDED),
			"VN04": pose(f, hip_turn=(3, 12, -2), chest=(9, 6, 4), head=(14, 14, 8), right=(-0.04, -0.80, 0.38), right_grip=((0.4, 0.5, 0.8), (0.8, -0.7, 0.1)), right_elbow=(-1, 0, -0.5), left=(0.05, -0.78, 0.42), left_grip=((-0.4, 0.5, 0.8), (-0.8, -0.7, 0.1)), left_elbow=(1, 0, -0.5), left_foot_turn=(0, -14, 0), right_foot_turn=(0, 14, 0)),
			"VN05": pose(f, hip=(0, 0.012, 0), chest=(-8, 0, 0), head=(-4, 0, 6), right=(-0.22, -0.16, 0.50), right_grip=((0.2, 0.9, 0.2), (0.5, 0.6, 0.5)), right_elbow=(-1, -0.7, 0), right_fist=0.9, left=(0.22, -0.16, 0.50), left_grip=((-0.2, 0.9, 0.2), (-0.5, 0.6, 0.5)), left_elbow=(1, -0.7, 0), left_fist=0.9, right_foot_turn=(22, 0, 0), left_foot_turn=(22, 0, 0))}
		for name, p in bearings.items():
			c = self.listen(name, p, weapon=False)
			c.faces = []
			yield blink(c, 1.4, 3.3)

	def all(self):
		yield self.wait("Idle01", self.rest, habit=False)
		yield self.greet()
		yield self.battle_idle()
		yield self.turn_start()
		yield self.buff_response()
		yield self.run()
		yield self.run_stop()
		for back in (False, True):
			b = "Back" if back else ""
			yield self.dash_start(b + "DashStart", back)
			yield self.dash(b + "Dash", back)
			yield self.dash_end(b + "DashEnd", back)
		yield self.dash("RelationDash")
		yield self.dash("RelationBackDash", True)
		yield from self.flinches()
		yield from self.knock_backs()
		yield from self.air_bornes()
		yield self.evade()
		yield self.block()
		yield self.die()
		yield self.die_idle()
		yield self.stun()
		yield self.sleep()
		yield from self.skills()
		yield self.appear()
		yield self.win()
		yield self.win_idle()
		yield from self.weapon_change()
		yield from self.lobby()
		yield from self.stories()


def all_clips(who):
	weight = {"heavy": 1.35, "spear": 1.1, "dual": 0.85}.get(who.style, 1.0)
	return list(Moves(who.style, who.mood, weight, who.skills, who.weapon and who.weapon.kind, who.name, CHEERS.get(who.name)).all())
