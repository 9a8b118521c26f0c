"""Buttons, windows, rewards and everything else that a screen says. The tunes are played by recorded instruments."""
import synth as s
from layers import ORCHESTRA_DRUMS, air, at_speed, drum, faded, mixed, note, recording
from levels import finished

CLICK, WINDOW, TUNE = -16.0, -14.0, -8.0	# LUFS of a file's loudest tenth of a second

CELESTA, GLOCKENSPIEL, VIBRAPHONE, MARIMBA, HARP, TRUMPET, HORNS, STRINGS, CHOIR, BASSOON, TIMPANI = (
	(0, 8), (0, 9), (0, 11), (0, 12), (0, 46), (0, 56), (0, 60), (0, 49), (0, 52), (0, 70), (0, 47))


def tune(player, *steps, length=0.2, ring=1.2):
	"""steps: (start, note, volume)"""
	return mixed(*[(at, volume, note(player, key, length, int(70 + 50 * volume), ring)) for at, key, volume in steps])


def chord(player, keys, length, ring=1.2):
	return tune(player, *[(0.012 * k, key, 0.7) for k, key in enumerate(keys)], length=length, ring=ring)


def click():
	return mixed((0, 1.0, drum(76, 1.1, ring=0.1)), (0.002, 0.35, faded(note(MARIMBA, "E6", 0.05), 0.12)))

def tab():
	return mixed((0, 0.8, drum(77, 1.0, ring=0.1)), (0.035, 0.8, drum(76, 1.0, ring=0.1)))

def open_():
	return mixed((0, 0.5, air("open", 0.24, 900, 6000, 0.6)), (0.02, 0.9, tune(HARP, (0, "A4", 0.7), (0.05, "E5", 0.8), (0.10, "A5", 0.7))))

def close():
	return mixed((0, 0.4, air("close", 0.20, 600, 4000, 0.3)), (0, 0.9, tune(HARP, (0, "A5", 0.6), (0.05, "E5", 0.7), (0.10, "A4", 0.6), length=0.1)))

def confirm():
	return tune(GLOCKENSPIEL, (0, "D6", 0.6), (0.07, "A6", 0.8), (0.14, "D7", 0.6))

def refuse():
	"""Two dull knocks."""
	return mixed((0, 0.9, tune(BASSOON, (0, "A#3", 0.7), (0.13, "G3", 0.7), length=0.08, ring=0.1)), (0, 0.8, drum(64, ring=0.2)), (0.13, 0.9, drum(64, 0.9, ring=0.2)))

def fizzle():
	"""A work that comes to nothing."""
	sunk = tune(TRUMPET, (0, "E4", 0.6), (0.16, "D#4", 0.6), length=0.12, ring=0.2)
	return mixed((0, 0.8, sunk), (0.32, 0.9, tune(BASSOON, (0, "C4", 0.7), length=0.5, ring=0.3)), (0.32, 0.5, faded(recording("default/default_item_smoke"), 0.6, 0.3)), (0.32, 0.5, drum(64, 0.8)))

def reward():
	run = [(0.055 * k, n, 0.5 + 0.05 * k) for k, n in enumerate(("D5", "F#5", "A5", "D6", "F#6"))]
	return mixed((0, 0.9, tune(CELESTA, *run)), (0.28, 0.7, chord(HARP, ("D4", "A4", "D5", "F#5"), 0.9)), (0.28, 0.35, drum(84, ring=1.2)), (0.28, 0.3, chord(STRINGS, ("D4", "A4"), 0.6, 0.6)))

def level_up():
	"""Three steps up, and there."""
	steps = tune(TRUMPET, (0, "G4", 0.6), (0.12, "C5", 0.7), (0.24, "E5", 0.8), length=0.1, ring=0.2)
	return mixed((0, 0.8, steps), (0.36, 0.9, chord(TRUMPET, ("C5", "E5", "G5"), 0.55, 0.4)), (0.36, 0.5, tune(GLOCKENSPIEL, (0, "C6", 0.7), (0.08, "G6", 0.6))), (0.36, 0.5, tune(TIMPANI, (0, "C3", 0.8))))

def star():
	"""A star lands in its place."""
	return mixed((0, 0.9, tune(GLOCKENSPIEL, (0, "G6", 0.9))), (0, 0.6, tune(CELESTA, (0.03, "B6", 0.6), (0.06, "D7", 0.5))), (0, 0.5, drum(81, ring=0.8)), (0, 0.5, drum(76, ring=0.1)))

def forge():
	"""The hammer, twice, and a new piece shines."""
	strike = recording("default/default_dug_metal.1")
	return mixed((0, 0.9, faded(strike, 0.3)), (0.22, 1.0, strike), (0.22, 0.5, recording("default/default_place_node_metal.2")), (0.42, 0.8, tune(CELESTA, (0, "E6", 0.6), (0.07, "G#6", 0.7), (0.14, "B6", 0.8))))

def grown():
	"""What comes after a battle: somebody has learned something."""
	return tune(VIBRAPHONE, (0, "C5", 0.6), (0.10, "E5", 0.6), (0.20, "A5", 0.7), (0.34, "G5", 0.8), length=0.3)

def rank_up():
	"""A banner goes up: horns, drums and a cymbal."""
	call = tune(HORNS, (0, "G4", 0.7), (0.18, "G4", 0.6), (0.27, "C5", 0.8), length=0.14, ring=0.2)
	return mixed((0, 0.8, call), (0.45, 1.0, chord(HORNS, ("C4", "G4", "C5", "E5"), 1.0, 0.6)), (0.45, 0.7, chord(TRUMPET, ("E5", "G5"), 0.9, 0.5)), (0.45, 0.6, drum(57, ring=1.5)),
		*[(at, 0.7, tune(TIMPANI, (0, key, 0.8))) for at, key in ((0, "G2"), (0.45, "C3"), (0.62, "G2"), (0.79, "C3"))])

def rank_down():
	return mixed((0, 0.9, tune(HORNS, (0, "E4", 0.6), (0.3, "D4", 0.6), length=0.25, ring=0.3)), (0.6, 0.9, chord(STRINGS, ("A3", "C4", "E4"), 0.9, 0.7)), (0.6, 0.5, tune(TIMPANI, (0, "A2", 0.5))))

def new_pupil():
	"""A door opens, and somebody new says hello."""
	rise = [(0.07 * k, n, 0.55) for k, n in enumerate(("C5", "E5", "G5", "B5", "D6"))]
	return mixed((0, 0.8, tune(HARP, *rise)), (0.38, 0.8, chord(STRINGS, ("C4", "G4", "E5"), 1.1, 0.8)), (0.38, 0.8, tune(GLOCKENSPIEL, (0, "G6", 0.8), (0.16, "E6", 0.6), (0.32, "C7", 0.7))), (0.38, 0.3, drum(84, ring=1.2)))

def summon():
	"""Something answers from the other side."""
	return mixed((0, 0.9, chord(CHOIR, ("D4", "A4", "E5"), 1.1, 0.8)), (0, 0.6, tune(HARP, *[(0.06 * k, n, 0.5) for k, n in enumerate(("D4", "A4", "D5", "E5", "A5", "D6"))])), (0, 0.4, drum(84, ring=1.4)), (0, 0.5, drum(36, kit=ORCHESTRA_DRUMS)))

def summon_rare():
	return mixed((0, 0.9, tune(CELESTA, (0, "A5", 0.7), (0.09, "D6", 0.8))), (0.09, 0.6, chord(HARP, ("D4", "A4", "D5"), 0.8)))

def summon_epic():
	return mixed((0, 0.8, tune(CELESTA, (0, "A5", 0.6), (0.08, "D6", 0.7), (0.16, "F#6", 0.8))), (0.16, 0.8, chord(STRINGS, ("D4", "A4", "F#5"), 0.9, 0.7)), (0.16, 0.6, chord(HORNS, ("D4", "A4"), 0.8, 0.5)), (0.16, 0.4, drum(84, ring=1.2)))

def summon_legend():
	"""Everybody plays."""
	run = [(0.06 * k, n, 0.6) for k, n in enumerate(("D5", "F#5", "A5", "C#6", "D6", "F#6"))]
	return mixed((0, 0.7, tune(CELESTA, *run)), (0.36, 1.0, chord(TRUMPET, ("D5", "F#5", "A5"), 1.2, 0.6)), (0.36, 0.9, chord(HORNS, ("D4", "A4", "D5"), 1.3, 0.6)), (0.36, 0.7, chord(CHOIR, ("D5", "F#5"), 1.3, 0.8)),
		(0.36, 0.7, drum(57, ring=1.8)), (0.36, 0.8, tune(TIMPANI, (0, "D3", 0.9), (0.16, "A2", 0.7), (0.32, "D3", 0.9))))

def round_start():
	call = tune(TRUMPET, (0, "D4", 0.6), (0, "A4", 0.6), (0.13, "D4", 0.5), (0.13, "A4", 0.5), length=0.09, ring=0.15)
	return mixed((0, 0.8, call), (0.26, 0.9, chord(TRUMPET, ("D4", "A4", "D5"), 0.4, 0.4)), (0.26, 0.8, drum(36, kit=ORCHESTRA_DRUMS)), (0, 0.5, drum(38, kit=ORCHESTRA_DRUMS)), (0.13, 0.5, drum(38, kit=ORCHESTRA_DRUMS)), (0.26, 0.4, drum(57, ring=1.2)))

def count():
	return drum(76, 1.5, ring=0.06)

def card():
	"""A card that is turned."""
	return mixed((0, 1.0, faded(recording("default/default_dig_snappy"), 0.16, 0.08)), (0.09, 0.5, drum(39, ring=0.1)), (0.09, 0.3, note(CELESTA, "A6", 0.05)))

def curtain():
	"""The cover before the next scene: cloth, and air."""
	return mixed((0, 1.0, air("curtain", 0.7, 300, 3600, 0.45, 0.3)), (0.1, 0.5, at_speed(recording("default/default_sand_footstep.1"), 0.5)))


INTERFACE = {
	"click": (click, CLICK), "tab": (tab, CLICK), "open": (open_, WINDOW), "close": (close, WINDOW), "confirm": (confirm, WINDOW + 1), "refuse": (refuse, WINDOW + 1), "count": (count, CLICK - 3), "card": (card, WINDOW),
	"wipe": (curtain, WINDOW), "curtain": (curtain, WINDOW - 3), "round": (round_start, TUNE), "fizzle": (fizzle, TUNE), "reward": (reward, TUNE), "levelup": (level_up, TUNE - 2), "star": (star, TUNE - 1), "forge": (forge, TUNE),
	"grown": (grown, TUNE - 1), "rankup": (rank_up, TUNE), "rankdown": (rank_down, TUNE - 1), "newpupil": (new_pupil, TUNE), "summon": (summon, TUNE), "summon_rare": (summon_rare, TUNE), "summon_epic": (summon_epic, TUNE), "summon_legend": (summon_legend, TUNE + 1)}

NAMES = list(INTERFACE)


def make(name):
	how, loudness = INTERFACE[name]
	return finished([how()], loudness, 0.08)
