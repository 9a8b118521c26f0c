"""
How everybody poses for a portrait. The camera stands in front, so weapons show it their flat side. Pupils have seven
sittings: ready to fight, which is the one that all small pictures show; cheering, which is also how they win; glad of a
gain; at rest; with something to offer, which lies on the open hand; greeting; and thinking something over.
"""
from dataclasses import dataclass
from habits import ARMS_FOLDED, SALUTE, WATCH, hand, hands
from motion import Clip, mirrored, pose
from stances import AT_STRAP, AT_STRAPS, BLADE_ON_SHOULDER, HANDS_FOLDED, ON_HIP, SHOULDERED, TO_CHEST


@dataclass
class Sitting:
	pose: object			# a pupil's pose, or the name of a monster's clip
	face: dict				# blend shapes in close-ups
	glad: dict = None		# and in the large pictures, where they differ
	wind: tuple = (4.5, 1.5, -1.5)
	turn: float = 0			# of the camera, in degrees towards the sitter's left

	def clip(self, name):
		return Clip(name, 0.1, wind=self.wind).key(0, self.pose)


def left(**right_hand):
	"""What is said for the right hand, done by the left."""
	return mirrored({name: (value,) if isinstance(value, float) else value for name, value in right_hand.items()})


def left_of(both):
	return {name: value for name, value in both.items() if name.startswith("left")}


WIDE = pose(hip=(-0.030, -0.022, 0), hip_turn=(-2, 14, 6), chest=(-4, -4, -9), head=(3, 11, 5), right_fist=1,
	right_foot=(-0.030, 0, 0), right_foot_turn=(0, -12, 0), left_foot=(0.130, 0, 0.05), left_foot_turn=(8, 34, 0))
DEMURE = pose(hip=(0.022, -0.010, 0), hip_turn=(2, 16, -5), chest=(1, -4, 7), head=(5, 11, -8), right_fist=1, knees=-0.2,
	left_foot=(-0.020, 0, 0.02), left_foot_turn=(0, 4, 0), right_foot=(-0.030, 0.015, -0.13), right_foot_turn=(42, 16, 0))
KICK = pose(DEMURE, hip=(0.035, -0.006, 0), hip_turn=(5, 18, -7), chest=(-5, -6, 10), head=(2, 10, -9), knees=-0.45, right_foot=(-0.17, 0.27, -0.22), right_foot_turn=(75, 35, 0))
# A step towards somebody, and legs crossed at ease.
STEP = pose(WIDE, hip=(0.020, -0.030, 0.035), hip_turn=(-2, -10, -4), chest=(-5, 10, 6), left_foot=(0.030, 0, 0.17), left_foot_turn=(-6, 10, 0), right_foot=(0.010, 0.020, -0.17), right_foot_turn=(40, -12, 0))
CROSSED = pose(WIDE, hip=(-0.034, -0.010, 0), hip_turn=(0, 10, 5), right_foot=(-0.010, 0, 0), right_foot_turn=(0, -16, 0), left_foot=(-0.235, 0.012, 0.10), left_foot_turn=(30, 4, 0), knees=-0.1)
# On parade: one knee up, the back straight.
MARCH = pose(DEMURE, hip=(0.012, 0.0, 0), hip_turn=(-3, 16, 0), chest=(-8, -4, 2), head=(0, 8, -3), knees=-0.1, left_foot=(-0.030, 0, 0), left_foot_turn=(0, 8, 0), right_foot=(-0.010, 0.15, -0.04), right_foot_turn=(50, 6, 0))

BLADE_UP = dict(right=(-0.80, -0.40, 0.36), right_grip=((-0.34, 0.93, 0.1), (-0.8, -0.25, 0.5)), right_elbow=(-0.4, -1, -0.4))
BLADE_DOWN = dict(right=(-0.80, -0.76, 0.06), right_grip=((-0.72, -0.55, 0.4), (0.0, -0.9, -0.15)), right_elbow=(-0.6, 0, -1), right_fist=1.0)
SHAFT = dict(right=(-0.78, -0.44, 0.32), right_grip=((-0.24, 0.96, 0.04), (-0.6, -0.1, 0.8)), right_elbow=(-0.5, -1, -0.5))
# A pan on show, with what is in it.
EGG_UP = dict(right=(-0.76, -0.46, 0.34), right_grip=((-0.42, 0.90, 0.06), (0.12, 0.22, -0.95)), right_roll=(150,), right_elbow=(-0.5, -1, -0.4))
# The left hand on a plait that hangs over that shoulder.
AT_BRAID = {**TO_CHEST, "left": (0.34, -0.30, 0.50), "left_grip": ((-0.5, 0.75, 0.3), (-0.5, 0.2, 0.8)), "left_elbow": (0.9, -1, 0), "left_fist": 0.7}
WAVE = left(right=(-0.80, 0.02, 0.38), right_grip=((0.9, 0.4, 0.1), (-0.3, 0.95, 0.1)), right_elbow=(-0.5, -1, 0), right_fist=0.03)

SITTINGS = {
	"101_akane": Sitting(pose(WIDE, head=(4, 12, -3), right=(-0.62, -0.74, 0.30), right_grip=((-0.62, -0.76, 0.20), (-0.45, 0.35, 0.8)), right_elbow=(-0.9, -0.2, -0.6), **ON_HIP), dict(FaceSerious=0.4, MouthSmile=1.1), wind=(3, 0, -1)),
	"120_vera": Sitting(pose(CROSSED, head=(5, 12, -4), chest=(-3, -4, -5), **{**SHAFT, "right": (-0.80, -0.58, 0.28), "right_grip": ((-0.12, 0.99, 0.04), (-0.6, -0.1, 0.8))}, **AT_BRAID), dict(MouthSmile02=1.2), wind=(1.5, 0, -0.5)),
	"102_lumi": Sitting(pose(DEMURE, **SHAFT, **TO_CHEST), dict(FaceShy=0.45, MouthSmile02=1.1), dict(FaceShy=0.3, MouthSmile=0.7)),
	"103_ren": Sitting(pose(WIDE, right=(-0.66, -0.14, 0.40), right_grip=((0.9, 0.2, -0.3), (-0.2, 1, 0.1)), right_elbow=(-0.5, -1, 0.1),
		**left(right=(-0.66, -0.86, 0.10), right_grip=((-0.8, 0.1, 0.5), (-0.4, -0.9, 0.1)), right_fist=1.0)), dict(FaceSerious=0.7, MouthSmile02=0.8)),
	"104_mika": Sitting(pose(KICK, **{**SHOULDERED, "right_grip": ((-0.55, 0.70, -0.45), (0.5, 0.7, 0.5))}, **WAVE), dict(MouthSmile=1.35), dict(BlinkL=1, MouthSmile=1.35)),
	"118_juno": Sitting(pose(CROSSED, chest=(-5, -2, -6), head=(1, 11, 8), right=(-0.74, -0.64, 0.30), right_grip=((-0.20, 0.97, 0.04), (-0.6, -0.1, 0.8)), right_elbow=(-0.5, -1, -0.5), **ON_HIP), dict(MouthSmile=1.3), wind=(1, 1, -1)),
	"117_milo": Sitting(pose(CROSSED, chest=(-2, -4, -8), head=(5, 12, 11), right=(-0.74, -0.74, 0.28), right_grip=((-0.32, 0.94, 0.04), (-0.6, -0.1, 0.8)), right_elbow=(-0.5, -1, -0.5), right_fist=1,
		left=(0.56, -0.66, 0.46), left_grip=((-0.9, 0.2, 0.4), (-0.1, -0.95, 0.2)), left_elbow=(0.6, -0.3, -1), left_fist=1), dict(MouthSmile02=1.1), dict(MouthSmile02=1.4), wind=(2.5, 1, -1)),
	"105_sylva": Sitting(pose(DEMURE, **mirrored(TO_CHEST | dict(left_fist=(0.5,))),
		**left(right=(-0.90, -0.52, 0.30), right_grip=((-0.3, 0.95, 0.0), (-0.9, -0.3, 0.3)), right_elbow=(-0.3, -1, -0.5), right_fist=1.0)), dict(MouthSmile02=1.3), wind=(-5, 1, -2)),
	"114_nina": Sitting(pose(WIDE, head=(3, 12, -3), **BLADE_ON_SHOULDER, **AT_STRAP), dict(FaceSerious=0.5, MouthSmile02=1.1), wind=(1.5, 0, -0.5)),
	"106_kai": Sitting(pose(WIDE, **{**SHAFT, "right": (-0.80, -0.60, 0.28)}, **ON_HIP), dict(FaceSerious=0.3, MouthSmile=1.15), wind=(7, 2, -2)),
	"113_haru": Sitting(pose(WIDE, head=(0, 11, 7), **EGG_UP, **left(right=(-0.62, -0.24, 0.46), right_grip=((0.2, 0.9, 0.2), (-0.1, 0.3, 0.95)), right_elbow=(-0.5, -1, 0), right_fist=1.0)), dict(MouthSmile=1.35), dict(FaceSmile=0.9, MouthSmile=1.35), wind=(3, 2, -1)),
	"107_yoru": Sitting(pose(DEMURE, head=(7, 11, -6), right=(-0.66, -0.22, 0.48), right_grip=((-0.45, 0.88, 0.1), (-0.6, -0.2, 0.75)), right_elbow=(-0.6, -1, 0), **left(**BLADE_DOWN)),
		dict(FaceSerious=0.8, MouthSmile02=1.4), wind=(8, 3, -1)),
	"108_gin": Sitting(pose(WIDE, head=(6, 12, 2), **{**SHOULDERED, "right_grip": ((-0.38, 0.62, -0.68), (0.6, 0.7, 0.3))}, left=(0.52, -0.90, 0.06), left_fist=1), dict(FaceAngry=0.5, MouthSerious=1)),
	"109_momo": Sitting(pose(KICK, right=(-0.70, -0.50, 0.46), right_grip=((0.0, 0.85, 0.5), (-0.2, -0.5, 0.85)), right_elbow=(-0.4, -1, -0.3), right_fist=0.2, **WAVE),
		dict(MouthSmile=1.1), dict(BlinkR=1, MouthSmile=1.2), wind=(2, 3, -2)),
	"116_suzu": Sitting(pose(MARCH, right=(-0.74, -0.36, 0.36), right_grip=((-0.30, 0.95, 0.05), (-0.7, -0.2, 0.6)), right_elbow=(-0.5, -1, -0.4), **ON_HIP), dict(MouthSmile=1.1), dict(BlinkR=1, MouthSmile=1.25), wind=(3, 2, -1)),
	"110_toru": Sitting(pose(WIDE, **BLADE_UP, left=(0.52, -0.60, 0.50), left_grip=((-0.9, 0.2, 0.4), (-0.1, -0.95, 0.2)), left_elbow=(0.6, -0.3, -1), left_fist=1), dict(MouthSmile02=1.4), dict(MouthSmile=1.2)),
	"115_otto": Sitting(pose(WIDE, head=(4, 12, 9), right=(-0.84, -0.52, 0.30), right_grip=((-0.34, 0.93, 0.1), (-0.9, -0.3, 0.2)), right_elbow=(-0.4, -1, -0.4),
		left=(0.56, -0.66, 0.46), left_grip=((-0.9, 0.2, 0.4), (-0.1, -0.95, 0.2)), left_elbow=(0.6, -0.3, -1), left_fist=1), dict(MouthSmile02=1.3), dict(MouthSmile=0.8), wind=(4, 1, -1)),
	"111_noir": Sitting(pose(DEMURE, **{**SHAFT, "right_grip": ((-0.16, 0.97, -0.2), (0.9, 0.1, 0.3)), "right_roll": (-125,)}, **TO_CHEST), dict(FaceShy=0.85, MouthSmile02=0.5)),
	"112_hana": Sitting(pose(KICK, right=(-0.86, 0.22, 0.26), right_grip=((-0.45, 0.9, 0.0), (-0.9, -0.3, 0.1)), right_elbow=(-0.6, -1, 0),
		**left(right=(-0.84, -0.70, 0.18), right_grip=((-0.95, -0.2, 0.1), (0.0, -1, 0.05)), right_fist=1.0)), dict(MouthSmile=0.95), dict(BlinkL=1, MouthSmile=1.1)),
	"119_enzo": Sitting(pose(STEP, chest=(-7, 8, 6), head=(-1, 4, 7), right=(-0.80, -0.06, 0.34), right_grip=((-0.46, 0.88, 0.08), (-0.7, -0.3, 0.6)), right_elbow=(-0.6, -1, -0.1),
		left=(0.56, -0.10, 0.44), left_grip=((-0.2, 0.7, -0.6), (-0.2, 0.8, 0.5)), left_elbow=(0.6, -1, 0), left_fist=1), dict(MouthSmile=1.30), dict(BlinkR=1, MouthSmile=1.35), wind=(5, 3, -1)),
	"201_pudding": Sitting("Idle01", dict(MouthSmile=0.8), turn=-10),
	"202_dummy": Sitting("BattleIdle", {}, turn=-6),
	"301_bellguard": Sitting("Idle01", {}, turn=-6),
	"302_catalogue": Sitting("Idle01", {}, turn=-10),
	"303_stove": Sitting("Idle01", {}, turn=-10),
	"304_headdummy": Sitting("Idle01", {}, turn=-10)}

CHEERS = {
	"101_akane": Sitting(pose(WIDE, chest=(-8, -4, -10), head=(-5, 9, 5), right=(-0.66, 0.42, 0.28), right_grip=((-0.48, 0.87, 0.05), (-0.8, -0.35, 0.5)), right_elbow=(-0.9, -0.5, 0.1), **ON_HIP),
		dict(FaceSerious=0.2, MouthSmile=1.3), wind=(5, 2, -1)),
	"120_vera": Sitting(pose(WIDE, chest=(-5, -4, -6), head=(3, 10, 4), right=(-0.72, -0.06, 0.32), right_grip=((-0.26, 0.96, 0.04), (-0.6, -0.1, 0.8)), right_elbow=(-0.7, -1, 0), **TO_CHEST), dict(FaceSmile=0.8, MouthSmile02=1.5), wind=(1.5, 0, -0.5)),
	"102_lumi": Sitting(pose(DEMURE, chest=(-5, -4, 7), head=(-3, 10, -9), right=(-0.64, 0.16, 0.36), right_grip=((-0.16, 0.98, 0.04), (-0.6, -0.1, 0.8)), right_elbow=(-0.7, -0.9, 0),
		left=(0.20, 0.02, 0.36), left_grip=((-0.3, 0.2, 0.6), (-0.35, 0.9, -0.1)), left_elbow=(0.8, -1, 0.2), left_fist=0.3), dict(FaceSmile=1, MouthSmile=1), wind=(4, 3, -1)),
	"103_ren": Sitting(pose(WIDE, head=(2, 10, 8), right=(-0.74, 0.20, 0.34), right_grip=((0.9, 0.3, -0.3), (-0.35, 1, 0.1)), right_elbow=(-0.7, -0.9, 0.1),
		**left(right=(-0.80, -0.30, 0.36), right_grip=((0.2, 0.9, -0.2), (-0.9, 0.3, 0.2)), right_elbow=(-0.4, -1, -0.2), right_fist=1.0)), dict(BlinkL=1, MouthSmile=0.9)),
	"104_mika": Sitting(pose(KICK, hip=(0.02, 0.05, 0), chest=(-10, -4, 8), head=(-5, 8, -8), right=(-0.72, 0.54, 0.32), right_grip=((-0.62, 0.78, 0.06), (0.5, 0.3, 0.8)), right_elbow=(-0.9, -0.4, 0.2),
		left=(0.50, 0.72, 0.22), left_grip=((-0.2, 0.7, -0.6), (-0.2, 0.8, 0.5)), left_elbow=(0.9, -0.4, 0), left_fist=1), dict(FaceSmile=1, MouthSmile=1.35), wind=(2, -4, 0)),
	"118_juno": Sitting(pose(KICK, hip=(0.02, 0.03, 0), chest=(-10, -4, 8), head=(-5, 9, -8), right=(-0.72, 0.02, 0.32), right_grip=((0.10, 0.99, 0.04), (-0.6, -0.1, 0.8)), right_elbow=(-0.7, -1, 0),
		left=(0.66, 0.62, 0.22), left_grip=((-0.9, 0.4, 0.1), (0.15, 0.97, 0.1)), left_elbow=(0.9, -0.3, 0), left_fist=0.03), dict(FaceSmile=1, MouthSmile=1.4), wind=(2, 4, -1)),
	"117_milo": Sitting(pose(WIDE, chest=(-8, -4, -8), head=(-4, 10, 9), right=(-0.72, -0.22, 0.32), right_grip=((-0.30, 0.95, 0.04), (-0.6, -0.1, 0.8)), right_elbow=(-0.7, -1, 0), right_fist=1,
		left=(0.86, -0.06, 0.34), left_grip=((-0.9, 0.2, 0.4), (-0.1, -0.95, 0.2)), left_elbow=(0.6, -0.8, -0.4), left_fist=1), dict(FaceSmile=0.9, MouthSmile=1.0), wind=(3, 1, -1)),
	"105_sylva": Sitting(pose(DEMURE, chest=(-6, -4, 7), head=(-4, 8, -8), **hand((-0.02, -0.26, 0.36), (0.2, 0.9, 0.3), (0.9, 0.2, 0.1), (-0.9, -0.8, 0), 0.3),
		left=(0.62, 0.58, 0.26), left_grip=((0.26, 0.95, 0.0), (0.9, -0.3, 0.3)), left_elbow=(0.9, -0.3, 0), left_fist=1), dict(FaceSmile=0.9, MouthSmile=0.9), wind=(-6, 2, -2)),
	"114_nina": Sitting(pose(WIDE, chest=(-5, -4, -8), head=(0, 10, 4), right=(-0.66, 0.36, 0.30), right_grip=((-0.40, 0.91, 0.05), (-0.8, -0.35, 0.5)), right_elbow=(-0.8, -0.6, 0.1), **AT_STRAP), dict(BlinkR=1, MouthSmile02=1.4), wind=(1.5, 0, -0.5)),
	"106_kai": Sitting(pose(WIDE, chest=(-9, -4, -8), head=(-6, 10, 4), right=(-0.74, 0.00, 0.32), right_grip=((-0.24, 0.96, 0.04), (-0.6, -0.1, 0.8)), right_elbow=(-0.7, -1, 0),
		left=(-0.06, -0.26, 0.36), left_grip=((-0.2, 0.9, 0.2), (-0.9, 0.1, 0.1)), left_elbow=(1, -0.4, 0), left_fist=1), dict(MouthSmile=1.35), wind=(8, 3, -2)),
	"113_haru": Sitting(pose(WIDE, chest=(-10, -4, -9), head=(-6, 9, 6), right=(-0.74, 0.16, 0.30), right_grip=((-0.40, 0.90, 0.10), (0.10, 0.10, -0.95)), right_roll=150, right_elbow=(-0.9, -0.5, 0.1),
		left=(0.56, 0.62, 0.22), left_grip=((-0.2, 0.7, -0.6), (-0.2, 0.8, 0.5)), left_elbow=(0.9, -0.4, 0), left_fist=1), dict(FaceSmile=1, MouthSmile=1.4), wind=(3, 3, -1)),
	"107_yoru": Sitting(pose(DEMURE, chest=(-4, -6, 8), head=(4, 12, -9), right=(-0.50, 0.58, 0.30), right_grip=((-0.55, 0.82, 0.1), (-0.6, -0.4, 0.6)), right_elbow=(-0.9, -0.4, 0),
		**left(right=(-0.60, -0.22, 0.44), right_grip=((-0.50, 0.84, 0.1), (-0.6, -0.2, 0.75)), right_elbow=(-0.6, -1, 0), right_fist=1.0)), dict(BlinkL=1, MouthSmile=0.7), wind=(8, 3, -1)),
	"108_gin": Sitting(pose(WIDE, chest=(-3, -4, -5), head=(2, 10, -2), right=(-0.66, -0.10, 0.38), right_grip=((-0.58, 0.80, 0.06), (-0.75, -0.5, 0.5)), right_elbow=(-0.7, -0.9, 0),
		**ON_HIP), dict(MouthSmile02=1.2), wind=(7, 1, -2)),
	"109_momo": Sitting(pose(KICK, hip=(0.02, 0.04, 0), chest=(-8, -4, 8), head=(-4, 9, -9), right=(-0.62, -0.30, 0.36), right_grip=((0.0, 0.9, 0.4), (0.3, -0.2, 0.9)), right_elbow=(-1, -0.5, -0.5), right_fist=0.2,
		left=(0.56, 0.60, 0.24), left_grip=((-0.9, 0.4, 0.1), (0.15, 0.97, 0.1)), left_elbow=(0.9, -0.3, 0), left_fist=0.03), dict(FaceSmile=1, MouthSmile=1.2), wind=(1, -3, -1)),
	"116_suzu": Sitting(pose(MARCH, chest=(-11, -4, 4), head=(-7, 8, -5), right=(-0.62, 0.66, 0.22), right_grip=((0.22, 0.97, 0.05), (-0.7, 0.1, 0.7)), right_elbow=(-0.9, -0.2, 0.1), **ON_HIP), dict(FaceSmile=0.9, MouthSmile=1.3), wind=(3, -2, -1)),
	"110_toru": Sitting(pose(WIDE, chest=(-9, -4, -7), head=(-7, 9, 3), right=(-0.72, 0.14, 0.36), right_grip=((-0.42, 0.90, 0.05), (-0.8, -0.30, 0.5)), right_elbow=(-0.6, -1, 0),
		left=(0.62, -0.34, 0.48), left_grip=((-0.9, 0.2, 0.4), (-0.1, -0.95, 0.2)), left_elbow=(0.6, -0.3, -1), left_fist=1), dict(FaceSmile=0.8, MouthSmile=1.35), wind=(4, 1, -1)),
	"115_otto": Sitting(pose(WIDE, chest=(-6, -4, -5), head=(-3, 10, 8), right=(-0.66, -0.84, 0.16), right_grip=((-0.30, -0.90, 0.30), (-0.9, 0.2, -0.1)), right_elbow=(-0.6, 0, -1),
		left=(0.92, -0.16, 0.34), left_grip=((-0.9, 0.2, 0.4), (-0.1, -0.95, 0.2)), left_elbow=(0.6, -0.8, -0.4), left_fist=1), dict(FaceSmile=1, MouthSmile=1.0), wind=(4, 1, -1)),
	"111_noir": Sitting(pose(DEMURE, head=(3, 11, -10), right=(-0.76, -0.36, 0.32), right_grip=((-0.16, 0.97, -0.2), (0.9, 0.1, 0.3)), right_roll=-125, right_elbow=(-0.6, -1, -0.2),
		left=(0.30, 0.06, 0.40), left_grip=((-0.9, 0.2, 0.2), (0.15, 0.95, 0.1)), left_elbow=(0.8, -0.9, 0), left_fist=0.45), dict(FaceShy=0.5, MouthSmile=0.55), wind=(3, 1, -1)),
	"112_hana": Sitting(pose(KICK, chest=(-9, -4, 10), head=(-4, 10, -8), right=(-0.62, 0.62, 0.20), right_grip=((-0.45, 0.9, 0.0), (-0.9, -0.3, 0.1)), right_elbow=(-0.9, -0.2, 0),
		**left(right=(-0.80, 0.20, 0.26), right_grip=((-0.80, 0.55, 0.0), (-0.6, -0.8, 0.1)), right_elbow=(-0.6, -1, 0), right_fist=1.0)), dict(FaceSmile=1, MouthSmile=1.2), wind=(5, 3, -1)),
	"119_enzo": Sitting(pose(KICK, hip=(0.02, 0.05, 0), chest=(-11, -4, 8), head=(-7, 8, -7), right=(-0.66, 0.56, 0.24), right_grip=((-0.36, 0.93, 0.05), (-0.7, 0.1, 0.7)), right_elbow=(-0.9, -0.3, 0.1),
		left=(0.56, 0.62, 0.22), left_grip=((-0.2, 0.7, -0.6), (-0.2, 0.8, 0.5)), left_elbow=(0.9, -0.4, 0), left_fist=1), dict(FaceSmile=1, MouthSmile=1.4), wind=(3, -4, -1))}

# The upper arm hangs, for a raised one would push shoulder armour into the neck, and one that points at the camera looks cut off.
PAW = ((-0.60, -0.06, 0.42), (0.5, 0.3, -0.6), (0.05, 0.8, 0.5), (-0.5, -1, 0), 0.75)
BEHIND_BACK = dict(left=(0.10, -0.76, -0.34), left_grip=((0.6, 0.3, -0.6), (-0.7, -0.5, -0.1)), left_elbow=(1, 0, -0.6))
RESTS = {
	"101_akane": Sitting(pose(WIDE, head=(2, 10, 6), **mirrored(ON_HIP), **ON_HIP), dict(MouthSmile02=1.2), wind=(3, 0, -1)),
	"120_vera": Sitting(pose(CROSSED, head=(6, 11, 6), **hand((-0.03, -0.72, -0.34), (-0.6, 0.3, -0.6), (0.7, -0.5, -0.1), (-1, 0, -0.6), 0.4), **AT_BRAID), dict(Blink=0.25, MouthSmile02=1.1), wind=(1.5, 0, -0.5)),
	"102_lumi": Sitting(pose(DEMURE, chest=(-5, 6, 5), head=(-12, 20, -4), **hand((-0.54, 0.50, 0.42), (0.3, 0.3, 0.9), (0.3, 0.9, 0.2), (-1, -0.4, 0), 0.5), **TO_CHEST), dict(MouthSmile02=1.1)),
	"103_ren": Sitting(pose(WIDE, head=(4, 12, 6), **ARMS_FOLDED), dict(FaceSerious=0.4, MouthSmile02=0.8)),
	"104_mika": Sitting(pose(KICK, hip=(0.02, 0, 0), right_foot=(-0.03, 0.015, -0.13), right_foot_turn=(42, 16, 0), chest=(-13, -2, 6), head=(-9, 8, 7), **hands(((-0.27, 0.56, -0.34), (0.53, -0.85, 0.0), (0.95, 0.25, -0.05), (-1, 0.5, 0.1), 0.2))), dict(FaceSmile=1, MouthSmile=1.1)),
	"118_juno": Sitting(pose(STEP, chest=(9, 8, 5), head=(-9, 6, 10), **mirrored(BEHIND_BACK), **BEHIND_BACK), dict(MouthSmile=1.1), wind=(1, 2, -1)),	# a closer look at somebody's colours
	"117_milo": Sitting(pose(CROSSED, chest=(-3, -2, -5), head=(13, -4, 10), **hand((-0.20, -0.20, 0.46), (0.3, 0.6, 0.6), (0.7, 0.6, 0.3), (-0.9, -0.9, 0), 0.7), **ON_HIP), dict(MouthSmile02=1.1), wind=(2, 1, -1)),
	"105_sylva": Sitting(pose(DEMURE, chest=(-2, 4, 5), head=(0, 12, -8), **HANDS_FOLDED), dict(MouthSmile02=1.3), wind=(-4, 1, -2)),
	"114_nina": Sitting(pose(CROSSED, head=(12, -6, 4), **WATCH, **mirrored(ON_HIP)), dict(FaceSerious=0.4, MouthSmile02=0.7), wind=(1.5, 0, -0.5)),
	"106_kai": Sitting(pose(WIDE, head=(-2, 10, 5), chest=(-7, -2, -6), **hand((0.10, -0.26, 0.36), (0.2, 0.9, 0.2), (0.9, 0.1, 0.1), (-1, -0.4, 0), 1), **ON_HIP), dict(MouthSmile=1.1), wind=(7, 2, -2)),
	"113_haru": Sitting(pose(CROSSED, head=(0, 10, 8), chest=(-6, -2, -5), **hands(((-0.04, -0.62, 0.37), (0.3, 0.5, 0.5), (0.92, -0.1, 0.1), (-1, -0.2, 0), 0.15), ((0.27, 0.56, -0.34), (-0.53, -0.85, 0.0), (-0.95, 0.25, -0.05), (1, 0.5, 0.1), 0.2))), dict(FaceSmile=0.9, MouthSmile=1.1), wind=(3, 1, -1)),	# hungry again
	"107_yoru": Sitting(pose(DEMURE, head=(6, 10, -12), **hand(*PAW), **ON_HIP), dict(Blink=0.35, MouthSmile02=1.4), wind=(6, 2, -1)),
	"108_gin": Sitting(pose(WIDE, head=(8, 10, 3), **ARMS_FOLDED), dict(Blink=1, MouthSerious=0.8), wind=(6, 1, -2)),
	"109_momo": Sitting(pose(DEMURE, head=(5, 8, -10), **hands(((-0.27, 0.02, 0.32), (0.3, 0.2, 0.6), (0.35, 0.9, -0.1), (-0.8, -1, 0.2), 0.15))), dict(FaceShy=0.5, MouthSmile=0.8)),
	"116_suzu": Sitting(pose(CROSSED, head=(2, 10, 7), **hand((-0.40, -0.20, 0.46), (0.2, 0.8, 0.5), (0.5, 0.7, 0.4), (-0.8, -1, 0), 0.6), **ON_HIP), dict(Blink=1, MouthSmile=0.9), wind=(2, 0, -1)),
	"110_toru": Sitting(pose(WIDE, head=(0, 8, -7), **mirrored(ON_HIP), **ON_HIP), dict(FaceSmile=1, MouthSmile=1.2)),
	"115_otto": Sitting(pose(CROSSED, head=(3, 10, 9), **AT_STRAPS), dict(MouthSmile02=1.4), wind=(3, 1, -1)),
	"111_noir": Sitting(pose(DEMURE, head=(5, 10, -5), **hand((-0.17, 0.06, 0.42), (0.5, 0.3, 0.7), (0.4, 0.9, 0.1), (-1, -0.8, 0), 0.45), **BEHIND_BACK), dict(MouthSmile02=0.9)),
	"112_hana": Sitting(pose(DEMURE, chest=(-5, -6, 9), head=(0, 12, -9), **hand((-0.10, -0.74, -0.34), (-0.6, 0.3, -0.6), (0.7, -0.5, -0.1), (-1, 0, -0.6), 0.4), **BEHIND_BACK), dict(MouthSmile=1.0), wind=(5, 2, -1)),
	"119_enzo": Sitting(pose(CROSSED, chest=(-5, -2, -5), head=(5, 8, 9), **hand((-0.27, 0.56, -0.34), (0.53, -0.85, 0.0), (0.95, 0.25, -0.05), (-1, 0.5, 0.1), 0.2), **ON_HIP), dict(BlinkR=1, MouthSmile=1.0), wind=(4, 2, -1))}	# it won't happen again

# Against the light, where the pose of a fight would be no shape.
# Nothing but the outline tells who comes: the wind shows all of a ponytail.
ARRIVALS = {"101_akane": Sitting(pose(WIDE, **BLADE_UP, **ON_HIP), dict(MouthSmile=1.1), wind=(17, 5, -1)),
	"118_juno": Sitting(SITTINGS["118_juno"].pose, SITTINGS["118_juno"].face, wind=(17, 5, -1))}	# hanging, her bunches would hide the head

FISTS_UP = hands(((-0.44, -0.24, 0.42), (0.2, 0.9, 0.2), (0.1, 0.9, 0.3), (-0.9, -0.8, -0.2), 1))
PALMS_TOGETHER = hands(((-0.062, -0.34, 0.44), (0.06, 0.60, -0.77), (0.12, 0.97, 0.15), (-1, -0.7, 0), 0.08))
GLAD = {
	"101_akane": Sitting(pose(KICK, chest=(-8, -6, 8), head=(-3, 10, -7), **hands(((-0.52, 0.30, 0.36), (0.2, 0.4, -0.8), (0.05, 0.98, 0.1), (-0.8, -0.8, 0), 1), ((0.46, -0.46, 0.36), (-0.3, 0.5, 0.8), (0.2, 0.9, 0.3), (0.9, -0.8, -0.2), 1))), dict(BlinkL=1, MouthSmile=1.2), wind=(4, 1, -1)),
	"120_vera": Sitting(pose(DEMURE, chest=(2, -4, 5), head=(6, 9, -10), **hands(((-0.27, 0.02, 0.32), (0.3, 0.2, 0.6), (0.35, 0.9, -0.1), (-0.8, -1, 0.2), 0.15))), dict(FaceShy=0.7, FaceSmile=0.6, MouthSmile=0.9), wind=(1.5, 0, -0.5)),	# there is cream on it
	"102_lumi": Sitting(pose(DEMURE, chest=(-2, -4, 6), head=(0, 10, -9), **PALMS_TOGETHER), dict(FaceSmile=1, MouthSmile=0.8), wind=(3, 1, -1)),
	"103_ren": Sitting(pose(WIDE, head=(1, 10, 8), **hand((-0.50, 0.42, 0.24), (0.5, 0.2, 0.6), (0.5, 0.85, 0.1), (-1, -0.3, 0.1), 0.12), **ON_HIP), dict(BlinkL=1, MouthSmile02=1.3)),
	"104_mika": Sitting(pose(KICK, chest=(-6, -4, 8), head=(-4, 8, -8), **FISTS_UP), dict(FaceSmile=1, MouthSmile=1.35), wind=(2, -3, 0)),
	"118_juno": Sitting(pose(WIDE, chest=(-9, -4, -8), head=(-5, 9, 7), **hands(((-0.80, 0.24, 0.32), (0.3, 0.5, 0.7), (-0.5, 0.85, 0.1), (-0.7, -0.8, 0), 0.08))), dict(FaceSmile=1, MouthSmile=1.4), wind=(1, 3, -1)),	# room for everybody
	"117_milo": Sitting(pose(WIDE, chest=(-6, -4, -6), head=(-1, 10, 12), **hand((-0.50, 0.34, 0.26), (0.5, 0.2, 0.6), (0.5, 0.85, 0.1), (-1, -0.3, 0.1), 0.12), **BEHIND_BACK), dict(FaceSmile=0.9, MouthSmile=0.9), wind=(3, 1, -1)),	# scratches his head: was that today?
	"105_sylva": Sitting(pose(DEMURE, chest=(-2, -4, 6), head=(2, 8, -12), **hand((-0.26, 0.04, 0.34), (0.3, 0.2, 0.6), (0.30, 0.92, -0.1), (-0.8, -1, 0.2), 0.15), **TO_CHEST), dict(FaceSmile=1, MouthSmile02=1.4), wind=(-4, 1, -2)),
	"114_nina": Sitting(pose(WIDE, chest=(-5, -4, -6), head=(-1, 10, 4), **SALUTE, **AT_STRAP), dict(FaceSmile=0.8, MouthSmile=0.9), wind=(1.5, 0, -0.5)),
	"106_kai": Sitting(pose(WIDE, chest=(-8, -4, -8), head=(-6, 10, 4), **hand((-0.58, -0.02, 0.40), (0.3, 0.3, -0.8), (0.05, 0.97, 0.1), (-0.5, -1, 0), 1), **ON_HIP), dict(MouthSmile=1.35), wind=(7, 2, -2)),
	"113_haru": Sitting(pose(STEP, chest=(-8, 6, 6), head=(-5, 4, -7), **hands(((-0.58, 0.52, 0.26), (0.2, 0.4, -0.8), (0.05, 0.98, 0.1), (-0.9, -0.5, 0), 1))), dict(FaceSmile=1, MouthSmile=1.4), wind=(2, 2, -1)),
	"107_yoru": Sitting(pose(DEMURE, chest=(1, -6, 8), head=(5, 12, -12), **hands(PAW, ((0.58, -0.22, 0.44), (-0.5, 0.3, -0.6), (-0.05, 0.7, 0.7), (0.5, -1, 0), 0.75))), dict(FaceSmile=1, MouthSmile=0.6), wind=(7, 2, -1)),
	"108_gin": Sitting(pose(WIDE, head=(7, 14, 5), **hands(((-0.22, -0.08, 0.42), (0.5, 0.4, 0.6), (0.5, 0.8, 0.2), (-0.5, -1, 0), 0.55), ((-0.10, -0.50, 0.40), (-0.2, 0.7, 0.5), (-0.95, 0.0, 0.1), (0.8, -0.9, 0), 0.6))), dict(MouthSmile02=1.1), wind=(6, 1, -2)),
	"109_momo": Sitting(pose(KICK, chest=(-4, -4, 8), head=(0, 9, -10), **PALMS_TOGETHER), dict(FaceSmile=1, MouthSmile=1.2), wind=(1, -2, -1)),
	"116_suzu": Sitting(pose(MARCH, head=(-2, 9, -7), **hands(((-0.58, 0.34, 0.34), (0.2, 0.4, -0.8), (0.05, 0.98, 0.1), (-0.8, -0.8, 0), 1))), dict(FaceSmile=1, MouthSmile=1.3), wind=(2, -2, -1)),
	"110_toru": Sitting(pose(WIDE, chest=(-7, -4, -7), head=(-5, 9, 4), **hands(((-0.62, -0.18, 0.50), (0.0, 0.5, -0.8), (-0.4, 0.8, 0.4), (-0.6, -1, 0), 0.1))), dict(FaceSmile=1, MouthSmile=1.35), wind=(4, 1, -1)),
	"115_otto": Sitting(pose(WIDE, head=(6, 10, 8), **hand((-0.62, 0.40, 0.42), (0.3, 0.3, 0.9), (0.3, 0.9, 0.2), (-1, -0.4, 0), 0.5), **left_of(AT_STRAPS)), dict(FaceSmile=1, MouthSmile=1.0), wind=(3, 1, -1)),
	"111_noir": Sitting(pose(DEMURE, head=(4, 10, -8), **PALMS_TOGETHER), dict(FaceShy=0.6, MouthSmile=0.6), wind=(3, 1, -1)),
	"112_hana": Sitting(pose(KICK, chest=(-6, -6, 10), head=(-3, 10, -8), **hands(((-0.72, 0.24, 0.30), (0.3, 0.5, 0.7), (-0.3, 0.9, 0.1), (-0.7, -0.8, 0), 0.1), ((0.74, -0.10, 0.34), (-0.3, 0.5, 0.7), (0.8, 0.5, 0.1), (0.7, -0.8, 0), 0.1))), dict(BlinkL=1, MouthSmile=1.2), wind=(5, 2, -1)),
	"119_enzo": Sitting(pose(STEP, chest=(-9, 8, 6), head=(-5, 4, -7), **hands(((-0.62, 0.50, 0.28), (0.3, 0.5, 0.7), (-0.3, 0.9, 0.1), (-0.8, -0.6, 0), 0.03))), dict(FaceSmile=1, MouthSmile=1.4), wind=(3, 3, -1))}	# like what goes off above

OPEN_HAND = hand((-0.80, -0.16, 0.42), (-0.6, 0.1, -0.75), (-0.75, 0.15, 0.6), (-0.5, -1, -0.2), 0.1)
OFFERS = {
	"101_akane": Sitting(pose(WIDE, head=(2, 10, 6), **OPEN_HAND, **ON_HIP), dict(MouthSmile=1.1), wind=(3, 0, -1)),
	"120_vera": Sitting(pose(WIDE, chest=(2, -4, -5), head=(5, 10, 6), **OPEN_HAND, **BEHIND_BACK), dict(MouthSmile02=1.4), wind=(1.5, 0, -0.5)),
	"102_lumi": Sitting(pose(DEMURE, head=(3, 10, -8), **OPEN_HAND, **TO_CHEST), dict(MouthSmile=0.8)),
	"103_ren": Sitting(pose(WIDE, head=(4, 12, 6), **OPEN_HAND, **ON_HIP), dict(FaceSerious=0.4, MouthSmile02=1.1)),
	"104_mika": Sitting(pose(KICK, head=(0, 8, -8), **OPEN_HAND, **WAVE), dict(MouthSmile=1.35)),
	"118_juno": Sitting(pose(CROSSED, head=(0, 10, 8), **OPEN_HAND, **ON_HIP), dict(BlinkR=1, MouthSmile=1.3), wind=(1, 2, -1)),
	"117_milo": Sitting(pose(CROSSED, head=(4, 10, 10), **OPEN_HAND, **ON_HIP), dict(MouthSmile02=1.5), wind=(2.5, 1, -1)),
	"105_sylva": Sitting(pose(DEMURE, head=(2, 8, -8), **OPEN_HAND, **TO_CHEST), dict(MouthSmile02=1.4), wind=(-4, 1, -2)),
	"114_nina": Sitting(pose(STEP, head=(2, 6, 5), **OPEN_HAND, **AT_STRAP), dict(FaceSerious=0.3, MouthSmile02=1.2), wind=(1.5, 0, -0.5)),
	"106_kai": Sitting(pose(WIDE, chest=(-7, -4, -8), head=(-4, 10, 5), **OPEN_HAND, **ON_HIP), dict(MouthSmile=1.35), wind=(7, 2, -2)),
	"113_haru": Sitting(pose(STEP, chest=(-4, 8, 5), head=(0, 4, 6), **OPEN_HAND, **BEHIND_BACK), dict(FaceSmile=0.7, MouthSmile=1.3), wind=(3, 1, -1)),
	"107_yoru": Sitting(pose(DEMURE, head=(5, 12, -10), **OPEN_HAND, **ON_HIP), dict(FaceSerious=0.4, MouthSmile02=1.5), wind=(7, 2, -1)),
	"108_gin": Sitting(pose(WIDE, head=(6, 12, 3), **OPEN_HAND, left=(0.52, -0.90, 0.06), left_fist=0.6), dict(MouthSmile02=0.8), wind=(6, 1, -2)),
	"109_momo": Sitting(pose(KICK, head=(0, 9, -9), **OPEN_HAND, **TO_CHEST), dict(MouthSmile=1.1)),
	"116_suzu": Sitting(pose(WIDE, chest=(-7, -4, -8), head=(-1, 10, 6), **OPEN_HAND, **ON_HIP), dict(MouthSmile=1.2), wind=(2, 1, -1)),
	"110_toru": Sitting(pose(WIDE, head=(-1, 9, 4), **OPEN_HAND, **ON_HIP), dict(MouthSmile=1.2)),
	"115_otto": Sitting(pose(WIDE, head=(5, 10, 10), **OPEN_HAND, **left_of(AT_STRAPS)), dict(MouthSmile02=1.5), wind=(3, 1, -1)),
	"111_noir": Sitting(pose(DEMURE, head=(4, 10, -6), **OPEN_HAND, **TO_CHEST), dict(MouthSmile02=1.0)),
	"112_hana": Sitting(pose(KICK, head=(-2, 10, -8), **OPEN_HAND, **ON_HIP), dict(MouthSmile=1.1), wind=(5, 2, -1)),
	"119_enzo": Sitting(pose(STEP, chest=(-6, 8, 5), head=(-1, 4, 7), **OPEN_HAND, **ON_HIP), dict(MouthSmile=1.35), wind=(4, 2, -1))}

def waving(x, y, z=0.34):
	"""The open hand beside the head, its palm to whoever is greeted."""
	return hand((x, y, z), (0.9, 0.35, 0.1), (-0.25, 0.95, 0.1), (-0.8, -0.9, 0), 0.04)


GREETS = {
	"101_akane": Sitting(pose(STEP, head=(0, 6, 8), **waving(-0.66, 0.34), **BEHIND_BACK), dict(MouthSmile=1.25), wind=(5, 1, -1)),
	"120_vera": Sitting(pose(STEP, chest=(7, 8, 4), head=(9, 6, 5), **hand((-0.02, -0.36, 0.37), (0.3, 0.8, 0.3), (0.9, 0.2, 0.1), (-0.9, -0.8, 0), 0.1), **BEHIND_BACK), dict(MouthSmile02=1.4), wind=(1.5, 0, -0.5)),	# a bow, from a captain
	"102_lumi": Sitting(pose(DEMURE, head=(3, 10, -8), **waving(-0.56, 0.02, 0.40), **TO_CHEST), dict(FaceShy=0.3, MouthSmile=0.8)),
	"103_ren": Sitting(pose(WIDE, head=(3, 12, 6), **waving(-0.62, 0.10), **ON_HIP), dict(MouthSmile02=1.2)),
	"104_mika": Sitting(pose(KICK, chest=(-8, -4, 8), head=(-4, 8, -8), **waving(-0.60, 0.62, 0.22), **ON_HIP), dict(FaceSmile=1, MouthSmile=1.35), wind=(2, -3, 0)),
	"118_juno": Sitting(pose(STEP, chest=(-7, 8, 6), head=(-3, 5, 8), **waving(-0.72, 0.44, 0.28), **ON_HIP), dict(MouthSmile=1.35), wind=(1, 2, -1)),
	"117_milo": Sitting(pose(STEP, chest=(-3, 6, 5), head=(4, 8, 11), **waving(-0.62, -0.04, 0.40), **BEHIND_BACK), dict(Blink=0.25, MouthSmile02=1.5), wind=(2.5, 1, -1)),
	"105_sylva": Sitting(pose(DEMURE, head=(3, 8, -8), **waving(-0.58, 0.04, 0.40), **TO_CHEST), dict(MouthSmile02=1.4), wind=(-4, 1, -2)),
	"114_nina": Sitting(pose(STEP, head=(0, 6, 6), **SALUTE, **BEHIND_BACK), dict(MouthSmile02=1.4), wind=(1.5, 0, -0.5)),
	"106_kai": Sitting(pose(WIDE, chest=(-8, -4, -8), head=(-4, 10, 5), **waving(-0.74, 0.34), **ON_HIP), dict(MouthSmile=1.3), wind=(7, 2, -2)),
	"113_haru": Sitting(pose(STEP, chest=(-8, 8, 6), head=(-4, 4, 8), **waving(-0.66, 0.56, 0.24), **ON_HIP), dict(MouthSmile=1.4), wind=(3, 2, -1)),
	"107_yoru": Sitting(pose(DEMURE, head=(5, 12, -10), **waving(-0.56, 0.10, 0.38), **ON_HIP), dict(BlinkL=1, MouthSmile02=1.4), wind=(7, 2, -1)),
	"108_gin": Sitting(pose(WIDE, head=(5, 12, 3), **waving(-0.66, 0.06, 0.38), left=(0.52, -0.90, 0.06), left_fist=0.6), dict(MouthSmile02=1.1), wind=(6, 1, -2)),
	"109_momo": Sitting(pose(KICK, head=(0, 9, -9), **waving(-0.82, 0.22), **TO_CHEST), dict(MouthSmile=1.2), wind=(1, -2, -1)),
	"116_suzu": Sitting(pose(STEP, head=(-2, 6, 6), **hand((-0.42, 0.34, 0.26), (0.75, 0.5, 0.2), (0.55, 0.80, 0.1), (-1, -0.2, 0), 0.04), **ON_HIP), dict(MouthSmile=1.25), wind=(3, 1, -1)),	# a salute
	"110_toru": Sitting(pose(WIDE, head=(-2, 9, 5), **waving(-0.80, 0.24), **ON_HIP), dict(MouthSmile=1.35)),
	"115_otto": Sitting(pose(STEP, head=(3, 8, 10), **waving(-0.86, 0.02), **left_of(AT_STRAPS)), dict(FaceSmile=0.5, MouthSmile=0.9), wind=(3, 1, -1)),
	"111_noir": Sitting(pose(DEMURE, head=(5, 10, -7), **waving(-0.46, -0.06, 0.42), **BEHIND_BACK), dict(FaceShy=0.6, MouthSmile=0.5)),
	"112_hana": Sitting(pose(KICK, chest=(-6, -6, 9), head=(-2, 10, -9), **waving(-0.64, 0.48, 0.26), **BEHIND_BACK), dict(MouthSmile=1.2), wind=(5, 2, -1)),
	"119_enzo": Sitting(pose(WIDE, chest=(-9, -4, -8), head=(-4, 10, 6), **hands(((-0.68, 0.52, 0.24), (0.9, 0.35, 0.1), (-0.25, 0.95, 0.1), (-0.8, -0.9, 0), 0.04))), dict(MouthSmile=1.4), wind=(4, 3, -1))}	# with both arms, as he does everything

# A hand at the chin, and the other arm across under its elbow.
AT_CHIN = hands(((-0.20, -0.06, 0.42), (0.5, 0.4, 0.6), (0.5, 0.8, 0.2), (-0.5, -1, 0), 0.55), ((-0.10, -0.50, 0.40), (-0.2, 0.7, 0.5), (-0.95, 0.0, 0.1), (0.8, -0.9, 0), 0.6))
THOUGHTS = {
	"101_akane": Sitting(pose(CROSSED, head=(5, 14, 7), **AT_CHIN), dict(FaceSerious=0.5, MouthSmile02=0.8), wind=(3, 0, -1)),
	"120_vera": Sitting(pose(CROSSED, head=(3, 14, 7), **AT_CHIN), dict(FaceSerious=0.3, MouthSmile02=0.8), wind=(1.5, 0, -0.5)),
	"102_lumi": Sitting(pose(DEMURE, head=(-4, 16, -8), **AT_CHIN), dict(MouthSmile02=0.8)),
	"103_ren": Sitting(pose(WIDE, head=(6, 12, 5), **AT_CHIN), dict(FaceSerious=0.6, MouthSmile02=0.6)),
	"104_mika": Sitting(pose(DEMURE, head=(-2, 12, -12), **AT_CHIN), dict(BlinkL=1, MouthSmile=0.9), wind=(2, -1, 0)),
	"118_juno": Sitting(pose(CROSSED, head=(0, 14, 10), **AT_CHIN), dict(BlinkR=1, MouthSmile02=1.2), wind=(1, 1, -1)),
	"117_milo": Sitting(pose(CROSSED, head=(9, 12, 12), **AT_CHIN), dict(Blink=1, MouthSmile02=0.9), wind=(2, 1, -1)),	# or asleep
	"105_sylva": Sitting(pose(DEMURE, head=(4, 10, -9), **AT_CHIN), dict(MouthSmile02=1.1), wind=(-4, 1, -2)),
	"114_nina": Sitting(pose(CROSSED, head=(3, 14, 6), **AT_CHIN), dict(FaceSerious=0.6, MouthSerious=0.4), wind=(1.5, 0, -0.5)),
	"106_kai": Sitting(pose(WIDE, head=(2, 12, 8), **AT_CHIN), dict(FaceSerious=0.3, MouthSmile=0.7), wind=(7, 2, -2)),
	"113_haru": Sitting(pose(CROSSED, head=(-8, 14, -9), **AT_CHIN), dict(FaceSmile=0.4, MouthSmile02=1.2), wind=(2, 1, -1)),
	"107_yoru": Sitting(pose(DEMURE, head=(5, 12, -10), **AT_CHIN), dict(Blink=0.3, MouthSmile02=1.4), wind=(6, 2, -1)),
	"108_gin": Sitting(pose(WIDE, head=(9, 14, 3), **mirrored(BEHIND_BACK), **BEHIND_BACK), dict(FaceSerious=0.5, MouthSerious=0.6), wind=(6, 1, -2)),
	"109_momo": Sitting(pose(DEMURE, head=(-2, 12, -11), **AT_CHIN), dict(MouthSmile=0.7)),
	"116_suzu": Sitting(pose(CROSSED, head=(0, 14, 8), **AT_CHIN), dict(FaceSerious=0.3, MouthSmile=0.7), wind=(2, 0, -1)),
	"110_toru": Sitting(pose(WIDE, head=(4, 12, 8), **AT_CHIN), dict(FaceSerious=0.3, MouthSmile02=1.0)),
	"115_otto": Sitting(pose(CROSSED, head=(-5, 16, 9), **AT_CHIN), dict(MouthSmile02=0.9), wind=(3, 1, -1)),
	"111_noir": Sitting(pose(DEMURE, head=(6, 12, -8), **AT_CHIN), dict(FaceSerious=0.3, MouthSmile02=0.6)),
	"112_hana": Sitting(pose(KICK, head=(-3, 12, -11), **AT_CHIN), dict(MouthSmile=0.9), wind=(5, 2, -1)),
	"119_enzo": Sitting(pose(WIDE, head=(-9, 14, 9), **AT_CHIN), dict(FaceSurprise=0.3, MouthU=0.5), wind=(3, 1, -1))}	# eight, and then?
