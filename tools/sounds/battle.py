"""
The sounds of a battle. What is heard a thousand times has several takes, which the game plays in turn: they differ as two
strokes of one hand do, in their layers and not only in pitch.
"""
import numpy as np
import synth as s
from layers import ORCHESTRA_DRUMS, air, at_speed, drum, faded, mixed, note, recording, thud
from levels import finished
from synth import RATE, envelope, noise, seconds

HIT, SWING, STEP, SIGN = -5.0, -13.0, -20.0, -9.0	# LUFS of a file's loudest tenth of a second


def any_of(random, *names):
	"""One of the recordings, at a slightly different speed each time."""
	return recording(str(random.choice(names)), round(random.uniform(0.96, 1.05), 2))


BLADES = "default/default_dug_metal.1", "default/default_place_node_metal.1"
PLATES = "default/default_dug_metal.2", "default/default_place_node_metal.2"
STEEL = tuple(f"default/default_metal_footstep.{k}" for k in (1, 2, 3))
CHOPS = tuple(f"default/default_dig_choppy.{k}" for k in (1, 2, 3))
RUBBLE = tuple(f"default/default_gravel_dug.{k}" for k in (1, 2, 3))
GRAVEL = tuple(f"default/default_gravel_dig.{k}" for k in (1, 2))
SAND = tuple(f"default/default_sand_footstep.{k}" for k in (1, 2, 3))
SNOW = tuple(f"default/default_snow_footstep.{k}" for k in (1, 2, 3, 4, 5))
WATER = tuple(f"env_sounds/env_sounds_water.{k}" for k in (1, 2, 3, 4))


# ---- what a weapon sounds like when it strikes ----------------------------------------------------------------------

def sabre(r):
	"""Thin steel that rings."""
	return [(0, 1.0, faded(any_of(r, *BLADES), 0.42)), (0, 0.45, drum(40)), (0.006, 0.22, drum(81, ring=0.3))]

def shielded(r):
	"""A blade, and the rim of a shield behind it."""
	return [(0, 0.8, any_of(r, *STEEL)), (0.012, 0.7, faded(any_of(r, *BLADES), 0.25)), (0, 0.6, drum(65))]

def spade(r):
	"""Flat iron, and the earth that is still on it."""
	return [(0, 0.8, faded(any_of(r, *PLATES), 0.22)), (0.008, 0.9, any_of(r, *GRAVEL)), (0, 0.6, drum(76, 0.8)), (0.05, 0.4, any_of(r, *SAND))]

def staff(r):
	"""Light that bursts, on a little wood."""
	return [(0, 0.9, drum(84, 1.5, ring=0.5)), (0, 0.8, drum(76)), (0, 0.7, note((0, 8), int(r.choice((84, 86, 89))), 0.05)), (0, 0.5, faded(any_of(r, "tnt/tnt_ignite"), 0.18))]

def pistol(r):
	return [(0, 1.0, faded(note((0, 127), int(r.choice((62, 64, 66))), 0.3), 0.35)), (0, 0.8, drum(31, kit=ORCHESTRA_DRUMS)), (0.004, 0.5, drum(37))]

def hammer(r):
	"""Iron that lands flat, and the ground under it."""
	return [(0, 1.0, any_of(r, *PLATES)), (0, 0.7, any_of(r, *RUBBLE)), (0, 0.5, drum(36)), (0.03, 0.5, drum(41, ring=0.4))]

def bow(r):
	"""An arrow that sticks, and trembles."""
	t = seconds(0.3)
	shaft = np.sin(2 * np.pi * (310 + r.uniform(-15, 15)) * t) * (1 + 0.9 * np.sin(2 * np.pi * 38 * t)) * np.exp(-t * 16)
	return [(0, 1.0, any_of(r, *CHOPS)), (0, 0.5, drum(37)), (0.012, 0.3, shaft)]

def pan(r):
	"""Iron that calls to lunch, and what sizzles in it."""
	return [(0, 1.0, faded(drum(56, 0.62, ring=0.5), 0.5, 0.3)), (0, 0.7, any_of(r, *PLATES)), (0.004, 0.35, faded(drum(56, 0.93), 0.3, 0.2)), (0.03, 0.45, air(f"sizzle{r.integers(9)}", 0.4, 3500, 11000, 0.1, 0.5))]

def spear(r):
	"""A point that goes through something."""
	return [(0, 0.9, drum(39)), (0.004, 0.8, any_of(r, *CHOPS)), (0.03, 0.5, faded(any_of(r, "default/default_dig_snappy"), 0.2)), (0, 0.4, drum(67))]

def brush(r):
	"""A fat wet brush on a wall, and what flies off it."""
	return [(0, 1.0, any_of(r, *SNOW)), (0, 0.9, splash(r, 0.22)), (0, 0.7, drum(39, 0.8)), (0.010, 0.5, any_of(r, *CHOPS)), (0.07 + r.uniform(0, 0.02), 0.45, splash(r, 0.12))]

def dagger(r):
	"""Two quick cuts."""
	cut = faded(any_of(r, *GRAVEL), 0.07, 0.04)
	return [(0, 0.9, cut), (0, 0.7, drum(80)), (0.045 + r.uniform(0, 0.02), 1.0, cut), (0.045, 0.8, drum(33)), (0, 0.4, drum(38))]

def greatsword(r):
	return [(0, 0.9, faded(any_of(r, *BLADES), 0.5)), (0, 0.8, any_of(r, *PLATES)), (0.01, 0.6, faded(drum(52, ring=0.6), 0.4)), (0, 0.6, drum(41))]

def book(r):
	"""A heavy book, and what is written in it."""
	return [(0, 1.0, any_of(r, *SNOW)), (0, 0.9, drum(39)), (0, 0.5, drum(63)), (0.02, 0.5, note((0, 46), int(r.choice((81, 83, 86))), 0.1))]

def baton(r):
	"""A brass globe full of bells, and the snare drum that was waiting for it."""
	return [(0, 0.8, any_of(r, *STEEL)), (0, 0.9, drum(38, r.uniform(0.97, 1.03))), (0.012, 0.5, faded(note((0, 14), int(r.choice((79, 83, 86))), 0.1), 0.35)), (0.05, 0.5, drum(38, 1.1))]

def clock(r):
	"""Brass, and the quarter that it strikes."""
	return [(0, 0.9, any_of(r, *STEEL)), (0, 0.6, drum(76, 0.8)), (0.006, 0.6, faded(note((0, 14), int(r.choice((64, 67, 69))), 0.3), 0.45)), (0.05, 0.3, drum(77, 1.2))]

def skate(r):
	"""A long runner that bites, and the ice that it throws up."""
	return [(0, 0.9, faded(any_of(r, *BLADES), 0.35)), (0, 0.7, drum(81, 1.3, ring=0.4)), (0.012, 0.6, faded(any_of(r, "default/default_break_glass.1", "default/default_break_glass.2", "default/default_break_glass.3"), 0.22)), (0.02, 0.5, any_of(r, *SNOW))]

def scythe(r):
	"""A long edge that is drawn through."""
	return [(0, 0.9, faded(drum(58, ring=0.4), 0.35)), (0, 0.6, drum(30)), (0.03, 0.8, faded(any_of(r, *BLADES), 0.3)), (0, 0.5, faded(drum(74, 1.2), 0.3))]

def fan(r):
	"""Steel ribs that clap together."""
	return [(0, 1.0, drum(85)), (0.014, 0.7, drum(85, 1.08)), (0.028, 0.5, drum(85, 1.15)), (0, 0.6, drum(54)), (0, 0.5, drum(69))]

def sparkler(r):
	"""A hot wire, and a handful of sparks that go off one after the other."""
	sparks = [(0.03 + 0.032 * k + r.uniform(0, 0.018), 0.75 - 0.08 * k, faded(any_of(r, *GRAVEL), 0.035, 0.02)) for k in range(7)]
	return [(0, 0.8, any_of(r, *STEEL)), (0, 0.8, drum(76, 1.2)), (0, 0.5, drum(80, 1.2)), (0.01, 0.7, faded(any_of(r, "tnt/tnt_ignite"), 0.25)), *sparks]

def umbrella(r):
	"""A stick in wet cloth, and the snap of its clasp."""
	return [(0, 0.9, any_of(r, *CHOPS)), (0, 0.7, faded(any_of(r, *SNOW), 0.12)), (0, 0.5, drum(76, 0.9)), (0.05, 0.4, drum(85, 1.3))]

def pudding(r):
	"""Wet, and rather proud of it."""
	t = seconds(0.34)
	wet = np.sin(2 * np.pi * np.cumsum(280 + 200 * np.sin(2 * np.pi * (8 + r.uniform(0, 2)) * t) * np.exp(-t * 7)) / RATE) * envelope(len(t), 0.004, 0.1, decay=10)
	return [(0, 0.9, wet), (0, 0.8, splash(r, 0.25)), (0, 0.6, any_of(r, *SNOW))]

def straw(r):
	"""A training dummy."""
	return [(0, 1.0, any_of(r, *SAND)), (0, 0.9, any_of(r, *CHOPS)), (0, 0.4, drum(77))]

def bronze(r):
	"""The guardian's fist: a bell that hits back."""
	return [(0, 1.0, faded(note((0, 14), int(r.choice((48, 50))), 0.5), 0.6)), (0, 1.0, any_of(r, *PLATES)), (0, 0.9, any_of(r, *RUBBLE)), (0, 0.6, faded(any_of(r, "tnt/tnt_explode"), 0.4))]

def drawers(r):
	"""The catalogue's stamp: rubber on paper, oak behind it, and every drawer rattles."""
	rattle = [(0.05 + 0.028 * k + r.uniform(0, 0.008), 0.35 - 0.05 * k, drum(int(r.choice((75, 76, 77))), r.uniform(0.7, 0.9))) for k in range(5)]
	return [(0, 1.0, any_of(r, *CHOPS)), (0, 0.9, drum(41)), (0, 0.6, any_of(r, *SNOW)), (0.008, 0.5, drum(77, 0.6)), *rattle]

def ladle(r):
	"""An iron pan on a hard head, and what was in it."""
	return [(0, 1.0, any_of(r, *PLATES)), (0, 0.9, drum(56, 0.8, ring=0.5)), (0.01, 0.5, faded(drum(53, 1.2, ring=0.6), 0.35)), (0.02, 0.5, splash(r, 0.25))]

def pencil(r):
	"""The head dummy's pencil: a plank that has been sharpened, and straw that gives."""
	return [(0, 1.0, any_of(r, *CHOPS)), (0, 0.8, drum(76, 0.8)), (0.012, 0.5, drum(77, 0.7)), (0, 0.6, any_of(r, *SAND))]


# ---- and what its owner's attribute adds ----------------------------------------------------------------------------

def splash(r, length):
	water = any_of(r, *WATER)
	start = int(r.uniform(0.5, 4.5) * RATE)
	return water[start:start + int(length * RATE)] / np.abs(water[start:start + int(length * RATE)]).max() * envelope(int(length * RATE), 0.003, 0.05, decay=14)

def destruction(r):
	"""Fire."""
	return [(0, 0.16, faded(any_of(r, "tnt/tnt_explode"), 0.14, 0.1)), (0.015, 0.55, faded(any_of(r, "tnt/tnt_ignite"), 0.32, 0.25)), (0.01, 0.3, air(f"flame{r.integers(9)}", 0.3, 300, 1800, 0.3, 0.3))]

def technique(r):
	"""Clockwork: everything falls into its place."""
	tick = drum(75)
	return [(0, 0.5, tick), (0.035, 0.35, drum(75, 1.26)), (0.07, 0.28, drum(75, 1.5)), (0.0, 0.35, drum(34))]

def agility(r):
	"""Wind."""
	return [(0, 0.6, air(f"gust{r.integers(9)}", 0.28, 1100, 7500, 0.25, 0.25)), (0.01, 0.3, drum(82))]

def balance(r):
	"""Water, and a drop that sounds."""
	return [(0, 0.6, splash(r, 0.3)), (0.03, 0.35, note((0, 11), int(r.choice((79, 84, 86))), 0.1))]


OWNERS = {	# the weapon and the attribute of whoever strikes; the table EffectTbL names these sounds
	"101_akane": (sabre, destruction),
	"120_vera": (skate, agility), "102_lumi": (staff, balance), "103_ren": (pistol, technique), "104_mika": (hammer, destruction), "118_juno": (brush, balance), "117_milo": (clock, technique), "105_sylva": (bow, technique), "114_nina": (umbrella, agility), "106_kai": (spear, agility), "113_haru": (pan, destruction),
	"107_yoru": (dagger, agility), "108_gin": (greatsword, destruction), "109_momo": (book, balance), "116_suzu": (baton, destruction), "110_toru": (shielded, technique), "115_otto": (spade, balance), "111_noir": (scythe, balance), "112_hana": (fan, agility), "119_enzo": (sparkler, destruction),
	"201_pudding": (pudding, None), "202_dummy": (straw, None), "301_bellguard": (bronze, None), "302_catalogue": (drawers, None), "303_stove": (ladle, None), "304_headdummy": (pencil, None)}


def blow(weapon, attribute=None, weight=1.0):
	def take(r):
		parts = [(0, 0.5 * weight, thud(190 / weight ** 0.5, 60, 0.14 + 0.08 * weight, 18 / weight)), *weapon(r), *(attribute(r) if attribute else ())]
		out = mixed(*parts)
		return out - 0.5 * s.filtered(out, 0, 300)		# small loudspeakers have nothing down there
	return take


# ---- weapons in the air ---------------------------------------------------------------------------------------------

def swing(length, low, high, *more):
	"""more: (start, volume, what) of that weapon alone"""
	def take(r):
		body = air(f"swing{low}{high}{r.integers(99)}", length * r.uniform(0.92, 1.08), low, high, r.uniform(0.46, 0.56))
		return mixed((0, 1.0, body), *[(at, volume, what(r)) for at, volume, what in more])
	return take


def edge(r):
	"""The thin song of a blade."""
	return faded(any_of(r, *BLADES)[int(0.1 * RATE):], 0.25, 0.2)

def cloth(r):
	return faded(any_of(r, *SAND), 0.2, 0.1)

SWINGS = {
	"spade": swing(0.34, 300, 3000, (0.06, 0.3, cloth)),
	"minutehand": swing(0.36, 420, 4600, (0.04, 0.35, lambda r: drum(76)), (0.16, 0.25, lambda r: drum(77))),
	"sabre": swing(0.24, 900, 6500, (0.05, 0.25, edge)), "hammer": swing(0.42, 180, 2200, (0.05, 0.4, cloth)), "pan": swing(0.34, 240, 2800, (0.10, 0.2, lambda r: drum(56, 0.5))),
	"spear": swing(0.22, 700, 4200, (0, 0.3, lambda r: drum(70))),
	"brush": swing(0.34, 320, 3400, (0.08, 0.35, lambda r: splash(r, 0.2))),
	"dagger": swing(0.15, 1800, 9000), "greatsword": swing(0.46, 260, 3600, (0.12, 0.3, edge)), "scythe": swing(0.40, 420, 5200, (0.08, 0.25, lambda r: faded(drum(74, 0.9), 0.3))),
	"baton": swing(0.22, 800, 5200, (0.05, 0.35, lambda r: drum(54))),
	"fan": swing(0.26, 1300, 8000, (0.02, 0.5, lambda r: drum(69)), (0.09, 0.4, lambda r: drum(69, 1.1)))}


# ---- the rest -------------------------------------------------------------------------------------------------------

def shot(r):
	return mixed((0, 1.0, faded(note((0, 127), int(r.choice((67, 69, 71))), 0.3), 0.4)), (0, 0.6, faded(any_of(r, "tnt/tnt_explode"), 0.2)), (0, 0.6, drum(38)), (0.05, 0.2, drum(37)))

def draw(r):
	"""A bowstring that is bent."""
	return mixed((0, 1.0, faded(drum(74, 0.55), 0.42, 0.1)), (0.05, 0.35, air("string", 0.4, 400, 1500, 0.7)))

def bow_shot(r):
	t = seconds(0.3)
	twang = s.wave(np.cumsum(150 + 40 * np.exp(-t * 30)) / RATE, 1.2, 14) * envelope(len(t), 0.001, 0.1, decay=16)
	return mixed((0, 0.8, twang), (0, 0.5, note((0, 46), 45, 0.1)), (0.01, 0.9, air(f"arrow{r.integers(99)}", 0.3, 1500, 7500)))

def charge(r):
	"""Something gathers, and grows brighter."""
	t = seconds(0.95)
	rise = np.minimum(1, t / 0.75) ** 2 * envelope(len(t), 0.01, 0.08)
	chord = sum(np.resize(note((0, 99), key, 1.0, 100, 0.5)[:len(t)], len(t)) for key in (69, 73, 76, 81))
	return mixed((0, 0.8, chord / 4 * rise), (0, 0.6, air("charge", 0.95, 900, 8000, 0.85, 0.5)), *[(0.1 * k, 0.08 * k, drum(81, 1 + 0.05 * k, ring=0.2)) for k in range(1, 9)])

def cast(r):
	"""It is let go."""
	return mixed((0, 0.9, drum(84, 1.3, ring=0.8)), (0, 0.9, air(f"cast{r.integers(99)}", 0.45, 700, 7500, 0.3, 0.3)), *[(0.03 * k, 0.5, note((0, 8), key, 0.2)) for k, key in enumerate(("E6", "B5", "G#6"))])

def block(r):
	"""Steel on a shield."""
	return mixed((0, 1.0, any_of(r, *PLATES)), (0, 0.9, any_of(r, *STEEL)), (0.005, 0.6, faded(any_of(r, *BLADES), 0.45)), (0, 0.4, drum(53, ring=0.5)))

def step(r):
	return mixed((0, 1.0, faded(any_of(r, *GRAVEL, *SAND), 0.16, 0.06)), (0, 0.5, faded(any_of(r, *SNOW), 0.2)))

def land(r):
	return mixed((0, 0.9, any_of(r, *SNOW)), (0, 0.9, any_of(r, *RUBBLE)), (0, 0.7, thud(150, 55)), (0.03, 0.5, step(r)))

def knee(r):
	return mixed((0, 1.0, any_of(r, *SNOW)), (0, 0.6, any_of(r, *SAND)), (0, 0.4, thud(140, 70, 0.15)))

def fall(r):
	return mixed((0, 1.0, any_of(r, *SAND)), (0, 0.9, thud(130, 50, 0.3, 11)), (0.09, 0.8, any_of(r, *SNOW)), (0.02, 0.6, any_of(r, *RUBBLE)), (0.16, 0.3, any_of(r, *STEEL)))

def splat(r):
	return mixed((0, 0.9, blow(pudding)(r)), (0.07, 0.5, splash(r, 0.3)))

def heal(r):
	run = ("G5", "B5", "D6", "G6")
	return mixed((0, 0.35, drum(84, ring=1.0)), *[(0.08 * k, 0.8, note((0, 8), key, 0.3)) for k, key in enumerate(run)], *[(0.08 * k, 0.4, note((0, 46), key, 0.3)) for k, key in enumerate(run)])

def weaken(r):
	"""Everything sinks."""
	return mixed(*[(0.1 * k, 0.8, note((0, 70), key, 0.14, ring=0.3)) for k, key in enumerate(("G4", "F4", "C#4"))], (0, 0.5, faded(drum(58, 0.7), 0.5)), (0, 0.3, air("weaken", 0.5, 300, 2400, 0.2, 0.4)))

def burn(r):
	return mixed((0, 1.0, faded(any_of(r, "tnt/tnt_ignite"), 0.5, 0.3)), (0, 0.6, air(f"flame{r.integers(99)}", 0.45, 250, 2200, 0.3, 0.3)))

def freeze(r):
	"""Water that stops."""
	return mixed((0, 0.6, splash(r, 0.2)), (0.06, 0.9, drum(84, 1.8, ring=0.7)), (0.08, 0.5, drum(81, 1.3, ring=0.4)), (0.05, 0.5, drum(85)))

def shock(r):
	"""Sparks that jump."""
	snap = faded(any_of(r, "default/default_dig_snappy"), 0.06, 0.03)
	return mixed(*[(at + r.uniform(0, 0.015), volume, snap) for at, volume in ((0, 1.0), (0.06, 0.6), (0.10, 0.9), (0.17, 0.5))], (0, 0.5, faded(any_of(r, "tnt/tnt_ignite"), 0.25, 0.1)))

def shield(r):
	"""A dome of light closes."""
	return mixed((0, 0.8, note((0, 99), "A4", 0.4, 100, 0.5)), (0, 0.6, air("shield", 0.4, 500, 5000, 0.6, 0.4)), (0.2, 0.7, note((0, 11), "E5", 0.3)), (0.2, 0.4, drum(81, 0.9, ring=0.5)))

def quake(r):
	return mixed((0, 1.0, any_of(r, "tnt/tnt_explode")), (0.02, 0.8, any_of(r, *RUBBLE)), (0.10, 0.5, at_speed(any_of(r, *RUBBLE), 0.7)), (0.22, 0.35, at_speed(any_of(r, *GRAVEL), 0.7)), (0, 0.5, drum(36, kit=ORCHESTRA_DRUMS)))

def heavy(r):
	"""The weight that a critical blow adds to its own sound. Pressed together, so that both fit into one moment."""
	weight = blow(hammer, destruction, 1.8)(r)
	return np.tanh(3 * weight / np.abs(weight).max())

def dinner(r):
	"""A ladle round the inside of a triangle: everybody to the table."""
	return mixed(*[(0.085 * k + r.uniform(0, 0.006), 0.9 if k % 2 else 0.7, drum(81, 1.0 + 0.02 * (k % 2), ring=0.35)) for k in range(9)], (0.78, 1.0, drum(81, 1.0, ring=1.4)))

def boil(r):
	"""A lid that jumps, and soup on a hot stove."""
	return mixed((0, 0.8, drum(53, 0.9, ring=0.5)), (0.02, 0.9, splash(r, 0.5)), (0.08, 0.8, faded(any_of(r, "tnt/tnt_ignite"), 0.8, 0.5)), (0.1, 0.6, air(f"steam{r.integers(99)}", 0.9, 1800, 9000, 0.2, 0.5)))

def bell(r):
	"""The guardian's bell."""
	t = seconds(3.2)
	partials = sum(a * np.sin(2 * np.pi * 196 * k * t + k) * np.exp(-t * d) for k, a, d in ((0.5, 0.5, 0.9), (1, 0.9, 1.1), (1.19, 0.6, 1.5), (1.5, 0.4, 1.9), (2, 0.7, 1.8), (2.74, 0.35, 3), (3.76, 0.25, 4.5), (5.4, 0.12, 7)))
	return mixed((0, 0.4, partials * envelope(len(t), 0.002, 0.8)), (0, 0.8, note((0, 14), "G3", 2.0, 120, 1.2)), (0, 0.5, any_of(r, *PLATES)))


# Name: what it is, its loudness, its takes. What comes with a blow (the weight of a critical one, a shield, the ground, a fall)
# stays below it: at one moment, with a cry and the music, they must not reach full scale.
BATTLE = {
	**{"hit_" + name: (blow(weapon, attribute), HIT, 4) for name, (weapon, attribute) in OWNERS.items()},
	**{"swing_" + name: (how, SWING, 3) for name, how in SWINGS.items()},
	"hit": (blow(straw), HIT - 1, 4), "hit_heavy": (heavy, HIT - 1.5, 3), "swing": (swing(0.26, 500, 5200), SWING, 3), "swing_heavy": (swing(0.42, 220, 2600), SWING, 3),
	"shot": (shot, HIT - 3, 3), "draw": (draw, SWING, 2), "bow": (bow_shot, HIT - 5, 3), "charge": (charge, SIGN - 2, 1), "cast": (cast, SIGN - 4, 2), "block": (block, HIT - 5, 3),
	"step": (step, STEP, 4), "land": (land, SIGN - 2, 2), "knee": (knee, SIGN - 2, 1), "fall": (fall, SIGN - 2, 2), "splat": (splat, HIT - 3, 3),
	"burn": (burn, SIGN, 2), "freeze": (freeze, SIGN, 1), "shock": (shock, SIGN, 2), "shield": (shield, SIGN, 1),
	"heal": (heal, SIGN, 1), "weaken": (weaken, SIGN - 1, 1), "quake": (quake, HIT - 4, 2), "bell": (bell, HIT, 1), "dinner": (dinner, SIGN, 1), "boil": (boil, SIGN, 2)}

NAMES = list(BATTLE)


def make(name):
	how, loudness, takes = BATTLE[name]
	return finished([how(s.random(f"{name} {k}")) for k in range(takes)], loudness)
