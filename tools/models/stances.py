"""How each kind of fighter stands at rest and on guard, and how each temper shows in a free moment."""
from habits import ARMS_FOLDED, hand, hands
from motion import mirrored, pose

# Weapons at rest. The hand hangs, carries the shaft upright, or lays it on the shoulder.
HANGING = dict(right=(-0.50, -0.93, 0.06), right_grip=((-0.22, -0.55, 0.85), (-0.05, -0.9, -0.4)), right_fist=1)
UPRIGHT = dict(right=(-0.66, -0.52, 0.34), right_grip=((0.02, 1.0, 0.06), (0.35, 0.0, 1.0)), right_elbow=(-0.8, -0.7, -0.5), right_fist=1)
POLE = {**UPRIGHT, "right": (-0.66, -0.70, 0.28)}	# its end stands on the ground
SCYTHE = {**UPRIGHT, "right": (-0.56, -0.50, 0.38), "right_grip": ((-0.10, 1.0, -0.05), (0.9, 0.0, 0.3)), "right_roll": (-125,)}	# its blade arches over the head
SHOULDERED = dict(right=(-0.40, -0.36, 0.50), right_grip=((-0.08, 0.54, -0.83), (0.25, 0.75, 0.6)), right_roll=(-120,), right_elbow=(-0.7, -1.0, 0.1), right_fist=1)
FREE = dict(right=(-0.44, -0.93, 0.10), right_grip=((0.25, 0.0, 1.0), (0.05, -1.0, 0.1)), right_fist=0.16)
LEFT_FREE = dict(left=(0.44, -0.93, 0.10), left_fist=0.16)
LEFT_HANGING = dict(left_akimbo=(0,), left=(0.50, -0.93, 0.06), left_grip=((0.22, -0.55, 0.85), (0.05, -0.9, -0.4)), left_fist=1)
SHIELDED = dict(left_akimbo=(0,), left=(0.66, -0.62, 0.34), left_grip=((-0.1, 0.35, 1.0), (0.0, -1.0, 0.3)), left_elbow=(0.1, -0.3, -1), left_fist=1)	# an elbow further out would stick through the shield
BOW_DOWN = dict(left_akimbo=(0,), left=(0.50, -0.93, 0.10), left_grip=((0.25, -0.25, 1.0), (0.1, -1.0, -0.2)), left_fist=1)

# The weight is on one leg, and the shoulders lean against the hips.
STAND = pose(hip=(0.028, -0.014, 0), hip_turn=(0, 10, -6), chest=(0, -8, 9), head=(2, 4, -1),
	left_foot=(0.004, 0, -0.02), left_foot_turn=(0, 12, 0), right_foot=(-0.050, 0, 0.060), right_foot_turn=(0, -26, 0))

# The hand on the hip, both hands folded, hands behind the back: what the free hand does.
ON_HIP = dict(left=(0.42, -0.66, -0.02), left_elbow=(1, 0, -0.5), left_fist=(0.22,), left_akimbo=(1,))
TO_CHEST = dict(left=(0.04, -0.42, 0.36), left_grip=((-0.2, 0.9, 0.3), (-0.9, 0.2, 0.1)), left_elbow=(0.9, -0.8, 0), left_fist=0.55)
AT_STRAP = {**TO_CHEST, "left": (0.05, -0.27, 0.37), "left_fist": 0.8}	# of a bag
LIVELY = dict(left=(0.56, -0.72, 0.16), left_grip=((-0.4, 0.4, 0.8), (0.5, -0.7, 0.5)), left_elbow=(0.8, 0, -0.7), left_fist=0.2)

MOODS = {
	"calm": STAND,
	"proud": pose(STAND, hip=(-0.028, -0.014, 0), hip_turn=(-1, -12, 6), chest=(-4, 9, -9), head=(-1, 2, -2), right_foot=(-0.010, 0, -0.01), right_foot_turn=(0, -14, 0), left_foot=(0.062, 0, 0.055), left_foot_turn=(0, 28, 0)),
	"shy": pose(STAND, hip=(0.014, -0.012, 0), hip_turn=(2, 12, -4), chest=(5, -5, 6), head=(7, 5, 5), left_foot=(-0.016, 0, 0), left_foot_turn=(0, -4, 0), right_foot=(0.012, 0.006, -0.055), right_foot_turn=(20, 14, 0)),
	"lively": pose(STAND, hip=(0.034, -0.014, 0), hip_turn=(-3, 14, -8), chest=(-4, -11, 12), head=(0, 4, 5), left_foot=(0, 0, 0), left_foot_turn=(0, 18, 0), right_foot=(-0.070, 0.004, 0.070), right_foot_turn=(-4, -30, 0))}

# How a pupil in particular carries the weapon, and what the other hand does meanwhile. Close to the body: screens have
# slots and buttons on both sides, half a metre from the middle.
BLADE_ON_SHOULDER = dict(right=(-0.46, -0.42, 0.42), right_grip=((-0.10, 0.72, -0.62), (-0.20, 0.62, 0.80)), right_roll=(-70,), right_elbow=(-0.8, -1.0, -0.1), right_fist=1)
CARRIED = {
	"101_akane": {**BLADE_ON_SHOULDER, **ON_HIP},
	"120_vera": dict(right=(-0.82, -0.58, 0.30), right_grip=((-0.05, 1.0, 0.04), (0.35, 0.0, 1.0)), left=(0.10, -0.76, -0.34), left_grip=((0.6, 0.3, -0.6), (-0.7, -0.5, -0.1)), left_elbow=(1, 0, -0.6)),	# one hand behind the back, as at a reception
	"103_ren": dict(right=(-0.52, -0.20, 0.42), right_grip=((0.9, 0.1, -0.35), (-0.15, 1, -0.1)), right_elbow=(-0.6, -1, 0.1), right_fist=1),
	"104_mika": ON_HIP,
	"118_juno": dict(right=(-0.68, -0.78, 0.24), right_grip=((0.00, 1.0, 0.03), (0.35, 0.0, 1.0)), **ON_HIP),	# something to lean on
	"117_milo": dict(right=(-0.56, -0.90, 0.16), right_grip=((-0.02, 1.0, 0.04), (0.35, 0.0, 1.0)), right_elbow=(-0.8, -0.4, -0.8), right_fist=1,	# the hand points to twelve
		left=(0.52, -0.68, 0.40), left_grip=((-0.66, 0.25, 0.72), (-0.05, -0.98, 0.3)), left_elbow=(0.4, -0.3, -1)),
	"105_sylva": dict(left=(0.62, -0.52, 0.34), left_grip=((-0.10, 0.99, 0.05), (0.7, -0.1, 0.7)), left_elbow=(0.4, -1, -0.4), left_fist=1, **mirrored(ON_HIP)),
	"114_nina": {**AT_STRAP, "right_grip": ((-0.07, -0.94, 0.34), (-0.05, -0.9, -0.4))},	# a stick to lean on
	"113_haru": {**SHOULDERED, "right_grip": ((-0.16, 0.60, -0.78), (-0.20, -0.75, -0.60)), "right_roll": (60,), **ON_HIP},	# the egg looks up
	"107_yoru": dict(left=(0.30, -0.34, 0.52), left_grip=((-0.80, 0.50, 0.30), (-0.3, -0.2, 0.9)), left_elbow=(0.8, -0.9, 0), left_fist=1),
	"108_gin": ON_HIP,
	"116_suzu": dict(right=(-0.54, -0.50, 0.40), right_grip=((-0.16, 0.98, 0.06), (0.35, 0.0, 1.0)), right_elbow=(-0.8, -0.8, -0.4), right_fist=1, **ON_HIP),	# at attention, the globe beside the shoulder
	"110_toru": dict(right_grip=((-0.06, -0.80, 0.55), (-0.05, -0.9, -0.4))),
	"115_otto": dict(right=(-0.52, -0.90, 0.12), right_grip=((-0.10, -0.90, 0.42), (-0.9, 0.0, -0.3))),
	"112_hana": dict(right=(-0.26, -0.64, 0.48), right_grip=((0.10, 0.99, 0.10), (-0.95, 0.10, 0.2)), right_elbow=(-0.6, -1, 0), right_fist=1, left=(0.48, -0.90, 0.14), left_grip=((0.20, -0.95, 0.2), (-0.1, -0.2, 0.95)), left_fist=1),
	"119_enzo": {**UPRIGHT, "right": (-0.62, -0.60, 0.36), "right_grip": ((-0.18, 0.97, 0.10), (0.35, 0.0, 1.0)), **ON_HIP}}	# held off: his hair has learnt

HANDS_FOLDED = hands(((-0.17, -0.80, 0.37), (0.95, 0.31, 0.05), (0.77, -0.64, 0.1), (-1, 0, -0.5), 0.25), ((0.17, -0.80, 0.43), (-0.95, 0.31, 0.05), (-0.77, -0.64, 0.1), (1, 0, -0.5), 0.25))
AT_STRAPS = hands(((-0.24, -0.30, 0.32), (0.2, 0.9, 0.2), (0.80, 0.3, 0.3), (-1, -0.6, 0), 0.8))	# thumbs behind those of the apron
# And what the hands of some do without a weapon.
EASY = {"103_ren": ON_HIP, "105_sylva": HANDS_FOLDED, "114_nina": AT_STRAP, "107_yoru": {**mirrored(ON_HIP), **LEFT_FREE}, "108_gin": ARMS_FOLDED, "116_suzu": {**ON_HIP, **hand((-0.36, -0.26, 0.46), (0.2, 0.8, 0.5), (0.5, 0.7, 0.4), (-0.8, -1, 0), 0.6)}, "110_toru": {**ON_HIP, **mirrored(ON_HIP)}, "115_otto": AT_STRAPS, "120_vera": HANDS_FOLDED,
	"117_milo": hand((-0.12, -0.40, 0.40), (0.3, 0.6, 0.6), (0.7, 0.6, 0.3), (-1, -0.6, 0), 0.7)}	# on one of his watches

# ---- on guard ---------------------------------------------------------------------------------------------------

LEGS = dict(hip=(0.0, -0.088, 0.0), hip_turn=(8, 32, 0), left_foot=(0.050, 0, -0.200), left_foot_turn=(14, 48, 0),
	right_foot=(-0.035, 0, 0.195), right_foot_turn=(0, 4, 0), knees=0.10)
# The same legs with the left foot in front.
OTHER_LEGS = dict(hip=(0.0, -0.088, 0.0), hip_turn=(8, -32, 0), right_foot=(-0.050, 0, -0.200), right_foot_turn=(14, -48, 0),
	left_foot=(0.035, 0, 0.195), left_foot_turn=(0, -4, 0), knees=0.10)

SWORD = pose(chest=(6, -12, 0), head=(2, 4, 0), right=(-0.30, -0.52, 0.62), right_grip=((0.20, 0.62, 0.75), (0.25, -0.35, 0.8)), right_elbow=(-0.8, -0.8, -0.3), right_fist=1,
	left=(0.58, -0.58, -0.12), left_grip=((-0.2, 0.5, 0.8), (0.4, -0.7, 0.3)), left_elbow=(0.9, 0.1, -0.8), left_fist=0.55, **LEGS)
SHIELD = pose(SWORD, chest=(8, 10, 0), left=(0.16, -0.38, 0.60), left_grip=((-0.95, 0.15, 0.1), (-0.1, -0.8, 0.5)), left_elbow=(1, -0.5, 0), left_fist=1,
	right=(-0.56, -0.45, 0.22), right_grip=((0.25, 0.75, 0.55), (0.3, -0.4, 0.8)), **OTHER_LEGS)
HEAVY = pose(chest=(8, 6, 0), head=(2, 2, 0), right=(-0.16, -0.56, 0.58), right_grip=((-0.42, 0.78, 0.40), (0.35, 0.0, 0.9)), right_elbow=(-0.9, -0.6, -0.3), right_fist=1,
	both=1, both_at=-0.15, left_elbow=(0.9, -0.7, -0.2), left_fist=1, **OTHER_LEGS)
SPEAR = pose(chest=(6, -14, 0), head=(2, 4, 0), right=(-0.46, -0.66, -0.02), right_grip=((0.32, 0.16, 1.0), (0.1, -0.9, 0.3)), right_elbow=(-0.7, 0.1, -1), right_fist=1,
	both=1, both_at=0.34, left_elbow=(0.7, -0.9, 0), left_fist=1, **OTHER_LEGS)
DUAL = pose(chest=(14, -4, 0), head=(0, 2, 0), right=(-0.56, -0.44, 0.48), right_grip=((0.35, 0.50, 0.80), (0.5, -0.4, 0.6)), right_elbow=(-0.9, -0.5, -0.3), right_fist=1,
	left=(0.52, -0.20, 0.52), left_grip=((-0.45, 0.75, 0.50), (-0.3, -0.1, 0.9)), left_elbow=(0.9, -0.6, -0.2), left_fist=1, **{**LEGS, "hip": (0, -0.105, 0)})
GUNS = pose(chest=(2, -6, 0), head=(1, 4, 0), right=(-0.14, -0.10, 0.92), right_grip=((0.15, 1.0, 0.0), (0.12, 0, 1)), right_elbow=(-0.7, -0.8, 0), right_fist=0.95,
	left=(0.40, -0.42, 0.50), left_grip=((-0.3, 0.8, -0.4), (-0.1, 0.5, 0.9)), left_elbow=(0.8, -0.6, -0.5), left_fist=0.95, **LEGS)
BOW = pose(chest=(2, -16, 0), head=(1, 6, 0), left=(0.44, -0.55, 0.55), left_grip=((-0.35, 0.85, 0.15), (0.2, -0.1, 1)), left_elbow=(0.8, -0.5, -0.4), left_fist=1,
	right=(-0.30, -0.55, 0.35), right_grip=((0.2, 0.9, 0.2), (0.6, -0.2, 0.7)), right_elbow=(-0.9, -0.2, -0.6), right_fist=0.6, **OTHER_LEGS)
STAFF = pose(chest=(3, 6, 0), head=(2, 2, 0), right=(-0.50, -0.34, 0.46), right_grip=((0.22, 0.92, 0.32), (0.3, -0.2, 0.9)), right_elbow=(-0.8, -0.8, -0.3), right_fist=1,
	left=(0.30, -0.30, 0.60), left_grip=((-0.3, 0.9, -0.1), (-0.15, 0.35, 0.9)), left_elbow=(0.8, -0.9, 0), left_fist=0.15, **{**OTHER_LEGS, "hip": (0, -0.035, 0)})
BOOK = pose(STAFF, right=(-0.22, -0.46, 0.52), right_grip=((0.0, 1.0, 0.05), (0.5, 0.0, 0.9)), right_fist=0.2)

GUARDS = {"sword": SWORD, "shield": SHIELD, "heavy": HEAVY, "spear": SPEAR, "dual": DUAL, "guns": GUNS, "bow": BOW, "staff": STAFF, "book": BOOK}
AT_REST = {"sword": HANGING, "shield": {**HANGING, **SHIELDED}, "heavy": SHOULDERED, "spear": POLE, "dual": {**HANGING, **LEFT_HANGING}, "guns": {**HANGING, **LEFT_HANGING},
	"bow": {**FREE, **BOW_DOWN}, "staff": UPRIGHT, "book": dict(right=(-0.30, -0.50, 0.42), right_grip=((0.0, 1.0, 0.0), (0.5, 0.0, 0.9)), right_elbow=(-0.9, -0.8, 0), right_fist=0.2)}
FREE_HAND = {"calm": {}, "proud": ON_HIP, "shy": TO_CHEST, "lively": LIVELY}


def rest_pose(style, mood, who=""):
	"""A figure at rest with its weapon in hand."""
	held = {**LEFT_FREE, **FREE_HAND[mood], **(SCYTHE if style == "heavy" and mood == "shy" else AT_REST[style]), **CARRIED.get(who, {})}
	return pose(MOODS[mood], **held)


def free_pose(mood, who=""):
	"""A figure without its weapon, as in the lobby and in stories."""
	held = {**FREE, **LEFT_FREE, **FREE_HAND[mood]}
	if mood == "shy":	# both hands folded before the skirt
		held.update(HANDS_FOLDED)
	if mood == "lively":	# hands behind the back
		held.update(right=(-0.10, -0.74, -0.34), right_grip=((-0.6, 0.3, -0.6), (0.7, -0.5, -0.1)), right_elbow=(-1, 0, -0.6), left=(0.10, -0.76, -0.34), left_grip=((0.6, 0.3, -0.6), (-0.7, -0.5, -0.1)), left_elbow=(1, 0, -0.6))
	return pose(MOODS[mood], **{**held, **EASY.get(who, {})})
