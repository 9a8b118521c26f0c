"""What everybody does while nothing happens: weight goes from leg to leg, eyes wander, and each pupil has a habit."""
from dataclasses import dataclass
from motion import Clip, mirrored, pose


@dataclass
class Temper:
	pace: float		# of all that it does; above 1 it takes its time
	look: float		# how far it looks round, in degrees
	chin: float		# up below 0, down above
	tilt: float		# of the head, to the side


TEMPERS = {"calm": Temper(1.15, 30, -1, 2), "proud": Temper(1.0, 25, -5, 4), "shy": Temper(1.1, 17, 9, 8), "lively": Temper(0.8, 36, -3, 10)}


def hands(right, left=None):
	"""Both hands from (place, weapon direction, knuckles, elbow, fist) of the right one; without `left` it mirrors that."""
	def one(side, place, along, knuckles, elbow, fist):
		return {side: place, side + "_grip": (along, knuckles), side + "_elbow": elbow, side + "_fist": (fist,)}
	return {**one("right", *right), **(one("left", *left) if left else mirrored(one("right", *right)))}


def hand(*right):
	return {name: value for name, value in hands(right).items() if name.startswith("right")}


# The left forearm lies before the right one, a sleeve's width apart.
ARMS_FOLDED = hands(((0.10, -0.20, 0.34), (0.2, 0.8, 0.5), (0.95, 0.1, 0.1), (-1, -0.5, 0.2), 0.6), ((-0.18, -0.36, 0.54), (-0.2, 0.8, 0.5), (-0.95, 0.0, 0.1), (0.95, -0.2, 0.1), 0.6))

# Two fingers at the brim of a cap, and a look at the watch on the left wrist.
SALUTE = hand((-0.46, 0.42, 0.36), (0.2, 0.2, 0.9), (0.62, 0.75, 0.1), (-1, -0.3, 0), 0.12)
WATCH = dict(left=(-0.04, -0.16, 0.52), left_grip=((0.1, 0.6, 0.8), (-0.95, 0.15, 0.1)), left_elbow=(1, -0.6, 0.2), left_fist=(0.6,))

# By pupil: moments of (seconds until then, seconds held, changes of the pose, face).
HABITS = {
	"101_akane": (	# sees to her bow, then looks at the coach: ready
		(0.6, 1.3, dict(head=(17, 0, 0), chest=(3, 0, 0), **hands(((-0.10, -0.13, 0.40), (0.5, 0.4, 0.6), (0.7, 0.5, 0.4), (-1, -0.5, 0), 0.55))), dict(MouthSerious=0.6)),
		(0.5, 1.2, dict(hip=(-0.030, -0.006, 0), chest=(-8, 6, -5), head=(-7, 0, -6)), dict(FaceSerious=0.3, MouthSmile=0.7))),
	"120_vera": (	# makes sure that nobody looks, and wipes the cream from her lip
		(0.45, 0.5, dict(chest=(0, -6, 0), head=(2, -30, 2)), dict(FaceSerious=0.4, MouthSerious=0.3)),
		(0.35, 0.4, dict(chest=(0, 6, 0), head=(2, 28, -2)), dict(FaceSerious=0.4, MouthSerious=0.3)),
		(0.45, 0.9, dict(chest=(4, -3, 2), head=(9, -4, 6), **hand((-0.10, 0.02, 0.43), (0.6, 0.3, 0.5), (0.4, 0.9, -0.1), (-1, -0.8, 0), 0.7)), dict(Blink=1, MouthSmile02=1.2)),
		(0.5, 1.3, dict(chest=(-5, 0, -2), head=(-4, 0, -3)), dict(MouthSmile02=0.9))),
	"102_lumi": (	# tips her hat up, and there is a star
		(0.9, 2.2, dict(chest=(-7, 10, 3), head=(-19, 24, 6), **hand((-0.54, 0.50, 0.42), (0.3, 0.3, 0.9), (0.3, 0.9, 0.2), (-1, -0.4, 0), 0.5)), dict(FaceSurprise=0.4, MouthO=0.4)),
		(0.7, 0.8, dict(head=(9, 8, 9)), dict(FaceSmile=0.9, MouthSmile02=1))),
	"103_ren": (	# takes aim at the coach with a finger, and blows
		(0.35, 0.5, dict(chest=(0, 18, 0), head=(0, -2, 6), **hand((-0.44, -0.06, 0.92), (0.1, 1, 0.1), (0.2, 0, 1), (-0.8, -0.8, 0), 0.55)), dict(BlinkR=1, MouthSmile02=1)),
		(0.12, 0.25, dict(chest=(-3, 14, 0), head=(-3, -2, 7), **hand((-0.44, 0.12, 0.80), (0.1, 0.7, -0.7), (0.2, 0.7, 0.7), (-0.8, -0.8, 0), 0.55)), dict(BlinkR=1, MouthSmile02=1)),
		(0.45, 0.8, dict(head=(5, -12, 0), **hand((-0.24, -0.02, 0.50), (-0.5, 0.2, -0.8), (0.2, 1, 0.2), (-0.9, -0.8, 0), 0.55)), dict(FaceSerious=0.6, MouthU=0.7))),
	"104_mika": (	# a stretch that ends in two fists
		(0.5, 0.9, dict(hip=(0, 0.018, 0), hip_turn=(-4, 0, 0), chest=(-15, 0, 4), head=(-12, 0, 7), right_foot=(0, 0, 0), right_foot_turn=(24, 0, 0), left_foot=(0, 0, 0), left_foot_turn=(24, 0, 0),
			**hands(((-0.62, 0.84, 0.06), (0.5, 0.2, 0.9), (-0.35, 1, 0), (-1, -0.4, 0), 0.3))), dict(Blink=1, MouthO=0.9)),
		(0.35, 0.9, dict(hip=(0, -0.035, 0), chest=(-3, 0, -4), head=(-4, 0, -8), **hands(((-0.44, -0.24, 0.42), (0.2, 0.9, 0.2), (0.1, 0.9, 0.3), (-0.9, -0.8, -0.2), 1))), dict(FaceSmile=0.9, MouthSmile=1))),
	"118_juno": (	# takes the coach's measure with a thumb, finds it painted, and wipes it where it has always been wiped
		(0.5, 1.5, dict(chest=(-2, 14, 0), head=(0, -2, 9), **hand((-0.42, -0.02, 0.88), (0.1, 1, 0.1), (0.3, 0, 1), (-0.8, -0.8, 0), 0.9)), dict(BlinkL=1, MouthSmile02=0.8)),
		(0.45, 0.9, dict(chest=(3, -4, 2), head=(14, -12, 6), **hand((-0.30, -0.16, 0.52), (0.7, 0.4, -0.3), (0.1, 0.9, 0.2), (-0.9, -0.9, 0), 0.1)), dict(FaceSurprise=0.5, MouthO=0.6)),
		(0.35, 0.15, dict(chest=(3, 0, 4), head=(8, -4, 8), **hand((-0.24, -0.52, 0.36), (0.4, 0.3, 0.6), (0.5, -0.8, 0.1), (-1, -0.2, 0), 0.1)), dict(FaceSmile=0.6, MouthSmile=0.8)),
		(0.25, 1.0, dict(chest=(-6, 0, -4), head=(-5, 0, -8), **hand((-0.28, -0.80, 0.32), (0.4, 0.3, 0.6), (0.4, -0.9, 0.1), (-1, -0.2, 0), 0.1)), dict(FaceSmile=1, MouthSmile=1.2))),
	"117_milo": (	# asks one watch, then another; they do not agree, and he yawns
		(0.8, 1.4, dict(chest=(5, -4, 3), head=(24, -10, 6), **hand((-0.10, -0.34, 0.42), (0.3, 0.6, 0.6), (0.7, 0.6, 0.3), (-1, -0.6, 0), 0.7)), dict(MouthU=0.4)),
		(0.7, 1.3, dict(chest=(3, 6, -2), head=(17, 10, -4), **hand((-0.02, -0.06, 0.50), (0.9, 0.2, 0.3), (0.2, 0.95, 0.2), (-1, -0.5, 0), 0.8)), dict(FaceSerious=0.4, MouthSerious=0.4)),
		(1.2, 1.6, dict(chest=(-7, 0, 4), head=(-9, 0, 9), **hand((-0.09, -0.02, 0.43), (0.7, 0.2, 0.5), (0.4, 0.9, 0.1), (-1, -0.8, 0), 0.15)), dict(Blink=1, MouthO=1)),
		(0.8, 0.7, dict(head=(4, 0, 7)), dict(Blink=0.4, MouthSmile02=1))),
	"105_sylva": (	# a bird might like her finger
		(0.9, 2.0, dict(hip_turn=(0, 14, -3), chest=(-2, 12, 2), head=(-3, 32, 6), left=(0.62, 0.06, 0.66), left_grip=((-0.8, 0.2, 0.3), (0.4, 0.3, 0.9)), left_elbow=(0.7, -0.9, 0), left_fist=0.4), dict(MouthU=0.7)),
		(0.8, 0.9, dict(head=(2, 16, 9), left=(0.40, -0.20, 0.52), left_grip=((-0.8, 0.2, 0.3), (0.4, 0.3, 0.9)), left_elbow=(0.7, -0.9, 0), left_fist=0.4), dict(FaceSmile=0.8, MouthSmile02=1))),
	"114_nina": (	# the watch says that she is on time; she knew
		(0.45, 1.5, dict(chest=(3, 4, 0), head=(15, 8, 3), **WATCH), dict(FaceSerious=0.6, MouthSerious=0.4)),
		(0.3, 0.2, dict(chest=(0, 4, 0), head=(4, 4, 0), **WATCH), dict(Blink=1, MouthSmile02=0.8)),
		(0.4, 1.0, dict(chest=(-5, 0, -3), head=(-4, 0, -4), **SALUTE), dict(FaceSerious=0.2, MouthSmile02=1.3))),
	"106_kai": (	# the salute of the guard
		(0.35, 1.5, dict(hip=(0, 0.004, 0), hip_turn=(-2, 0, 0), chest=(-9, 0, 0), head=(-4, 0, 0), right_foot_turn=(0, -10, 0), left_foot=(0, 0, 0), left_foot_turn=(0, 10, 0),
			**hand((0.10, -0.26, 0.36), (0.2, 0.9, 0.2), (0.9, 0.1, 0.1), (-1, -0.4, 0), 1)), dict(FaceSerious=0.6, MouthSerious=0.5)),
		(0.4, 0.9, dict(chest=(-5, 8, -4), head=(-3, 0, -7), hip=(-0.028, -0.008, 0)), dict(FaceSmile=0.7, MouthSmile=1))),
	"113_haru": (	# tastes something, thinks it over, and pats his stomach
		(0.5, 0.5, dict(head=(-3, -8, 7), chest=(2, -4, 2), **hand((-0.16, 0.06, 0.46), (0.6, 0.3, 0.4), (0.5, 0.8, -0.2), (-0.8, -0.9, 0), 0.8)), dict(FaceSurprise=0.3, MouthO=0.8)),
		(0.35, 1.0, dict(head=(-10, 10, -9), chest=(-4, 2, -2), **hand((-0.30, -0.08, 0.52), (0.6, 0.3, 0.4), (0.5, 0.8, -0.2), (-0.8, -0.9, 0), 0.8)), dict(Blink=1, MouthU=0.5)),
		(0.4, 1.2, dict(hip=(0, -0.012, 0), chest=(-9, 0, 4), head=(-4, 0, 8), **hand((-0.03, -0.62, 0.38), (0.3, 0.5, 0.5), (0.92, -0.1, 0.1), (-1, -0.2, 0), 0.15)), dict(FaceSmile=1, MouthSmile=1.2))),
	"107_yoru": (	# washes behind an ear, and has been seen
		(0.6, 0.35, dict(chest=(3, -8, 6), head=(9, -4, 14), **hand((-0.36, 0.16, 0.34), (0.6, 0.4, 0.5), (0.2, 0.9, -0.2), (-1, -0.6, 0), 0.85)), dict(Blink=1, MouthSmile02=1)),
		(0.25, 0.1, dict(chest=(3, -8, 6), head=(13, -4, 17), **hand((-0.32, 0.04, 0.40), (0.6, 0.4, 0.5), (0.2, 0.9, 0.2), (-1, -0.6, 0), 0.85)), dict(Blink=1, MouthSmile02=1)),
		(0.25, 0.4, dict(chest=(3, -8, 6), head=(9, -4, 14), **hand((-0.36, 0.18, 0.32), (0.6, 0.4, 0.5), (0.2, 0.9, -0.2), (-1, -0.6, 0), 0.85)), dict(Blink=1, MouthSmile02=1)),
		(0.25, 1.1, dict(head=(-2, 6, 2), **hand((-0.40, -0.10, 0.42), (0.6, 0.4, 0.5), (0.2, 0.9, 0.2), (-1, -0.6, 0), 0.85)), dict(FaceSurprise=0.7, MouthSerious=0.6))),
	"108_gin": (	# arms folded, eyes shut; somebody is talking too much
		(0.9, 3.2, dict(chest=(-2, 0, 0), head=(8, 0, 0), **ARMS_FOLDED), dict(Blink=1, MouthSerious=0.8)),
		(0.5, 0.8, dict(head=(0, -16, -3), **ARMS_FOLDED), dict(FaceSerious=0.8, MouthSerious=1))),
	"109_momo": (	# hands to hot cheeks
		(0.5, 1.6, dict(chest=(5, 0, 5), head=(9, -5, 10), knees=-0.3, **hands(((-0.27, 0.02, 0.32), (0.3, 0.2, 0.6), (0.35, 0.9, -0.1), (-0.8, -1, 0.2), 0.15))), dict(FaceShy=1, MouthShy=0.8)),
		(0.5, 1.0, dict(head=(2, 0, -9), chest=(-2, 0, -4)), dict(FaceSmile=0.9, MouthSmile=0.8))),
	"116_suzu": (	# conducts a bar in four, and there is no excuse for the fifth beat
		(0.28, 0.16, dict(chest=(-2, 0, 0), head=(6, 0, 0), **hand((-0.30, -0.42, 0.50), (0.2, 0.8, 0.5), (0.5, 0.7, 0.4), (-0.9, -0.8, 0), 0.6)), dict(MouthSmile=0.8, MouthA=0.5)),
		(0.28, 0.16, dict(chest=(-2, 8, 0), head=(0, 8, 4), **hand((0.02, -0.16, 0.50), (0.2, 0.8, 0.5), (0.5, 0.7, 0.4), (-0.9, -0.8, 0), 0.6)), dict(MouthSmile=0.8, MouthU=0.5)),
		(0.28, 0.16, dict(chest=(-2, -8, 0), head=(0, -8, -4), **hand((-0.66, -0.10, 0.40), (0.2, 0.8, 0.5), (0.5, 0.7, 0.4), (-0.9, -0.8, 0), 0.6)), dict(MouthSmile=0.8, MouthA=0.4)),
		(0.28, 0.16, dict(chest=(-2, 0, 0), head=(-6, 0, 0), **hand((-0.68, 0.40, 0.30), (0.2, 0.8, 0.5), (0.5, 0.7, 0.4), (-0.9, -0.8, 0), 0.6)), dict(MouthSmile=0.8, MouthO=0.6)),
		(0.35, 1.0, dict(chest=(3, 4, 4), head=(6, 0, -9), **hand((-0.34, 0.02, 0.46), (0.3, 0.9, -0.2), (0.1, 0.9, 0.3), (-0.8, -1, 0), 0.75)), dict(BlinkL=1, MouthSmile=1.1))),
	"110_toru": (	# a thump on the breastplate: it holds
		(0.6, 0.1, dict(chest=(-4, -6, 4), head=(2, -8, -6), **hand((0.00, -0.25, 0.39), (0.2, 0.9, 0.2), (0.9, 0.1, 0.1), (-1, -0.6, 0), 1)), dict(FaceSmile=1, MouthSmile=1)),
		(0.25, 0.05, dict(chest=(-6, -8, 4), head=(-2, -8, -6), **hand((-0.16, -0.24, 0.60), (0.2, 0.9, 0.2), (0.8, 0.1, 0.4), (-1, -0.6, 0), 1)), dict(FaceSmile=1, MouthSmile=1)),
		(0.15, 1.1, dict(chest=(-3, -6, 4), head=(3, -8, -8), **hand((0.00, -0.25, 0.39), (0.2, 0.9, 0.2), (0.9, 0.1, 0.1), (-1, -0.6, 0), 1)), dict(FaceSmile=1, MouthSmile=1))),
	"115_otto": (	# has a word with the seedling in his pocket, and hears it out
		(0.9, 1.5, dict(chest=(6, 4, 2), head=(27, 14, 3), **hands(((-0.13, -0.40, 0.42), (0.1, 0.4, 0.9), (0.85, 0.45, 0.2), (-1, -0.6, 0), 0.3))), dict(MouthO=0.5)),
		(0.8, 1.7, dict(chest=(7, 4, 6), head=(20, 4, 17), **hands(((-0.13, -0.40, 0.42), (0.1, 0.4, 0.9), (0.85, 0.45, 0.2), (-1, -0.6, 0), 0.3))), dict(Blink=1, MouthSmile02=1)),
		(0.8, 1.0, dict(head=(5, -4, 7)), dict(FaceSmile=0.8, MouthSmile=0.8))),
	"111_noir": (	# pushes her glasses up, and yawns behind her hand
		(0.6, 0.7, dict(head=(6, 0, 3), **hand((-0.17, 0.06, 0.42), (0.5, 0.3, 0.7), (0.4, 0.9, 0.1), (-1, -0.8, 0), 0.45)), dict(FaceSerious=0.6, MouthSerious=0.7)),
		(1.4, 1.3, dict(chest=(-5, 0, 3), head=(-7, 0, 7), **hand((-0.09, -0.10, 0.42), (0.7, 0.2, 0.5), (0.4, 0.9, 0.1), (-1, -0.8, 0), 0.15)), dict(Blink=1, MouthO=1)),
		(0.9, 0.5, dict(head=(12, 0, 5)), dict(Blink=0.5, MouthShy=0.6))),
	"112_hana": (	# three steps of a dance
		(0.5, 0.3, dict(hip=(0.035, -0.008, 0), hip_turn=(0, 14, -7), chest=(-3, -6, 10), head=(0, 10, -8), **hands(((-0.70, 0.30, 0.34), (0.3, 0.5, 0.7), (-0.3, 0.9, 0.1), (-0.7, -0.8, 0), 0.1), ((0.20, -0.40, 0.52), (-0.6, 0.4, 0.6), (-0.9, -0.1, 0.3), (1, -0.5, 0), 0.1))), dict(FaceSmile=1, MouthSmile02=1)),
		(0.5, 0.3, dict(hip=(-0.035, -0.008, 0), hip_turn=(0, -14, 7), chest=(-3, 6, -10), head=(0, -10, 8), **hands(((-0.20, -0.40, 0.52), (0.6, 0.4, 0.6), (0.9, -0.1, 0.3), (-1, -0.5, 0), 0.1), ((0.70, 0.30, 0.34), (-0.3, 0.5, 0.7), (0.3, 0.9, 0.1), (0.7, -0.8, 0), 0.1))), dict(FaceSmile=1, MouthSmile02=1)),
		(0.5, 0.9, dict(hip=(0.030, -0.006, 0), hip_turn=(-3, 12, -6), chest=(-7, -6, 9), head=(-6, 2, 9), **hands(((-0.46, 0.74, 0.26), (0.4, 0.3, 0.8), (0.3, 0.9, 0.1), (-0.9, 0, 0), 0.1), ((0.62, 0.10, 0.42), (-0.3, 0.5, 0.7), (0.6, 0.7, 0.1), (0.7, -0.8, 0), 0.1))), dict(MouthSmile=1))),
	"119_enzo": (	# counts down, and something was missing; well, it went up
		(0.30, 0.20, dict(chest=(-3, 0, 2), head=(-2, 0, 3), **hand((-0.62, 0.16, 0.42), (0.2, 0.3, 0.9), (0.25, 0.95, 0.1), (-0.9, -0.8, 0), 0.05)), dict(MouthSmile=0.8, MouthA=0.5)),
		(0.22, 0.16, dict(chest=(-1, 0, 2), head=(5, 0, 3), **hand((-0.60, 0.04, 0.46), (0.2, 0.3, 0.9), (0.25, 0.95, 0.2), (-0.9, -0.8, 0), 0.35)), dict(MouthSmile=0.8, MouthU=0.5)),
		(0.22, 0.16, dict(chest=(-3, 0, 2), head=(-2, 0, 3), **hand((-0.62, 0.14, 0.42), (0.2, 0.3, 0.9), (0.25, 0.95, 0.1), (-0.9, -0.8, 0), 0.60)), dict(MouthSmile=0.8, MouthA=0.5)),
		(0.40, 1.10, dict(chest=(0, 0, -3), head=(-8, 14, -11), **hand((-0.58, 0.10, 0.42), (0.2, 0.3, 0.9), (0.25, 0.95, 0.1), (-0.9, -0.8, 0), 0.80)), dict(FaceSurprise=0.6, MouthO=0.5)),
		(0.40, 1.20, dict(chest=(-6, 0, 4), head=(4, 0, 9), **hand((-0.27, 0.56, -0.34), (0.53, -0.85, 0.0), (0.95, 0.25, -0.05), (-1, 0.5, 0.1), 0.2)), dict(FaceSmile=1, MouthSmile=1.2)))}

# What the face of each rests in.
AT_EASE = {"108_gin": dict(MouthSerious=0.5), "103_ren": dict(MouthSmile02=0.3), "111_noir": dict(MouthShy=0.3), "109_momo": dict(MouthSmile02=0.8), "116_suzu": dict(MouthSmile=0.55), "104_mika": dict(MouthSmile=0.45), "118_juno": dict(MouthSmile=0.45), "117_milo": dict(Blink=0.15, MouthSmile02=0.6)}


def shifted(base, amount=1.0):
	"""The same pose with the weight on the other leg, and to which side it went."""
	x, y, z = base["hip"]
	a, turn, tilt = base["hip_turn"]
	side = -1 if x > 0 else 1
	free = "right" if side > 0 else "left"
	towards = lambda old, new: tuple(p + (q - p) * amount for p, q in zip(old, new))
	return side, pose(base, hip=towards(base["hip"], (-x + side * 0.034, y - 0.010, z)), hip_turn=towards(base["hip_turn"], (a, turn * 0.3 - side * 5, -tilt - side * 4.5)),
		chest=towards(base["chest"], (base["chest"][0] + 1, base["chest"][1] * 0.4, -base["chest"][2] + side * 6)), head=towards(base["head"], (base["head"][0], base["head"][1] * 0.3, -base["head"][2])),
		**{free + "_foot": tuple(p + q for p, q in zip(base[free + "_foot"], (0, 0.004 * amount, -0.012 * amount))), free + "_foot_turn": (16 * amount, base[free + "_foot_turn"][1], 0)})


def waiting(name, who, mood, base, habit=True, weapon=True):
	"""A loop of some twenty seconds that begins and ends in the pose `base`."""
	temper, ease = TEMPERS[mood], AT_EASE.get(who, dict(MouthSmile02=0.7))
	moments, t = [], 0.0

	def go(seconds, hold, p, face=ease):
		nonlocal t
		t += seconds * temper.pace
		moments.append((t, p, face))
		t += hold * temper.pace
		moments.append((t, p, face))

	def add(p, name, *more):
		return {name: tuple(a + b for a, b in zip(p[name], more))}

	def look(p, share, down=0.0):
		return pose(p, **add(p, "chest", 1, 0.28 * share * temper.look, 0), head=(temper.chin + down, share * temper.look, temper.tilt * (1 if share > 0 else -0.6)))

	side, other = shifted(base)

	go(0, 1.2, base)
	go(0.9, 0.9, other)
	go(0.7, 1.3, look(other, side))
	go(0.8, 0.9, look(other, -0.7 * side, 4))
	go(0.9, 1.0, base)
	if habit and who in HABITS:
		for seconds, hold, changes, face in HABITS[who]:
			t += seconds
			p = pose(base, **changes)
			moments.append((t, p, face))
			t += hold
			moments.append((t, p, face))
		go(0.8, 1.2, base)
	go(0.8, 1.0, look(base, -side))
	if mood == "lively":	# never quite still
		for k in range(3):
			go(0.4, 0.05, pose(base, **add(base, "hip", 0.022 * (-1) ** k, -0.006, 0), **add(base, "chest", 0, 0, 5 * (-1) ** k), head=(0, 0, 8 * (-1) ** k)), dict(FaceSmile=0.8, MouthU=0.5))
	if mood == "shy":
		go(0.6, 1.2, pose(base, **add(base, "chest", 3, 0, 0), head=(17, -6, -5)), dict(FaceShy=0.7, MouthShy=0.6))
	go(0.9, 0.0, base)
	clip = Clip(name, round(t * 30) / 30, True, weapon=weapon)
	for at, p, face in moments[:-1]:
		clip.key(at, p)
		clip.face(at, **face)
	return clip
