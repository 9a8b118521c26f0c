"""Short sounds: the click of a button, a blade through the air, a cry."""
import numpy as np
import synth as s
from synth import RATE, envelope, filtered, noise, pitch, seconds, sweep


def mixed(*parts):
	"""Lays (start in seconds, volume, samples) over each other."""
	n = max(int(at * RATE) + len(x) for at, _, x in parts)
	out = np.zeros(n)
	for at, volume, x in parts:
		k = int(at * RATE)
		out[k:k + len(x)] += volume * x
	return out


def notes(instrument, *steps, length=0.2):
	"""steps: (start, note, volume)"""
	return mixed(*[(at, volume, instrument(pitch(note), length)) for at, note, volume in steps])


def wooden(f, length=0.09):
	t = seconds(length)
	return (np.sin(2 * np.pi * f * t) + 0.5 * np.sin(2 * np.pi * f * 2.7 * t) * np.exp(-t * 90)) * envelope(len(t), 0.001, 0.02, decay=55)


# ---- buttons and windows ------------------------------------------------------------------------------------------

def click():
	return mixed((0, 0.8, wooden(1150, 0.07)), (0.004, 0.25, s.bells(pitch("E6"), 0.1)[:int(0.16 * RATE)] * envelope(int(0.16 * RATE), 0.001, 0.1, decay=18)))

def tab():
	return mixed((0, 0.7, wooden(820)), (0.035, 0.6, wooden(1240)))

def open_():
	return mixed((0, 0.30, noise(0.24, "open", 900, 6000) * envelope(int(0.24 * RATE), 0.12, 0.10)), (0.02, 0.5, notes(s.harp, (0, "A4", 0.7), (0.05, "E5", 0.8), (0.10, "A5", 0.7))))

def close():
	return mixed((0, 0.25, noise(0.20, "close", 600, 4000) * envelope(int(0.20 * RATE), 0.03, 0.15)), (0, 0.5, notes(s.harp, (0, "A5", 0.6), (0.05, "E5", 0.7), (0.10, "A4", 0.6), length=0.1)))

def confirm():
	return notes(s.bells, (0, "D5", 0.6), (0.07, "A5", 0.8), (0.14, "D6", 0.7))

def refuse():
	t = seconds(0.12)
	buzz = lambda f: s.wave(f * t, 1.8, 6) * envelope(len(t), 0.004, 0.04)
	return mixed((0, 0.6, buzz(233)), (0.13, 0.6, buzz(196)))

def fizzle():
	"""A work that comes to nothing."""
	sunk = notes(s.brass, (0, "E4", 0.6), (0.14, "D#4", 0.6), length=0.12)
	return mixed((0, 0.6, sunk), (0.28, 0.7, notes(s.brass, (0, "C4", 0.6), length=0.5)), (0.28, 0.6, s.drum()))

def reward():
	run = [(0.055 * k, n, 0.45 + 0.04 * k) for k, n in enumerate(("D5", "F#5", "A5", "D6", "F#6"))]
	return mixed((0, 1, notes(s.bells, *run)), (0.28, 0.5, notes(s.harp, (0, "D4", 0.7), (0, "A4", 0.7), (0, "D5", 0.8), (0, "F#5", 0.8), length=1.0)), (0.28, 0.10, noise(0.9, "glitter", 6000) * envelope(int(0.9 * RATE), 0.05, 0.6, decay=3)))

def level_up():
	return mixed((0, 0.7, notes(s.brass, (0, "G4", 0.6), (0.12, "C5", 0.7), (0.24, "E5", 0.8), length=0.12)), (0.36, 0.8, notes(s.brass, (0, "G5", 0.7), (0, "E5", 0.5), (0, "C5", 0.5), length=0.6)), (0.36, 0.5, notes(s.bells, (0, "C6", 0.7), (0.08, "G6", 0.6))))

def round_start():
	call = notes(s.brass, (0, "D4", 0.6), (0, "A4", 0.6), (0.13, "D4", 0.5), (0.13, "A4", 0.5), length=0.1)
	return mixed((0, 0.7, call), (0.26, 0.8, notes(s.brass, (0, "D5", 0.7), (0, "A4", 0.5), (0, "D4", 0.5), length=0.45)), (0.26, 0.8, s.drum()), (0.26, 0.2, s.cymbal()))

def count():
	return wooden(1800, 0.035) * 0.7


# ---- battle ---------------------------------------------------------------------------------------------------------

def swing(name="swing", length=0.26, low=500, high=5200):
	"""Air that is cut: the noise rises and falls in pitch as the blade passes."""
	n = int(length * RATE)
	t = np.linspace(0, 1, n)
	x = s.random(name).standard_normal(n)
	bands = [filtered(x, f * 0.75, f * 1.35) for f in np.geomspace(low, high, 5)]
	centre = 4 * np.exp(-((t - 0.52) / 0.22) ** 2)
	out = sum(b * np.exp(-((centre - k) / 0.9) ** 2) for k, b in enumerate(bands))
	return out * np.exp(-((t - 0.5) / 0.19) ** 2) * 0.8

def blow(name, weight=1.0, metal=0.0):
	"""A thud, a smack, and metal for blades."""
	n = 0.20 + 0.16 * weight
	thud = np.sin(2 * np.pi * sweep(n, 210 / weight ** 0.5, 58 / weight ** 0.3, 10)) * envelope(int(n * RATE), 0.001, 0.05, decay=13 / weight)
	smack = noise(0.12, name, 700, 5500) * envelope(int(0.12 * RATE), 0.001, 0.03, decay=38)
	parts = [(0, 0.9, thud), (0, 0.75, smack)]
	if metal:
		t = seconds(0.5)
		ring = sum(np.sin(2 * np.pi * f * t + k) * np.exp(-t * (9 + 2 * k)) / (k + 1) ** 0.5 for k, f in enumerate((1870, 2790, 4310, 5630, 7210)))
		parts.append((0.004, 0.16 * metal, ring * envelope(len(t), 0.001, 0.1)))
	return mixed(*parts)

def shot():
	return mixed((0, 0.9, noise(0.30, "shot", 300, 7000) * envelope(int(0.30 * RATE), 0.001, 0.1, decay=24)), (0, 0.8, np.sin(2 * np.pi * sweep(0.22, 900, 90, 12)) * envelope(int(0.22 * RATE), 0.001, 0.05, decay=16)))

def draw():
	t = seconds(0.42)
	creak = s.wave(np.cumsum(95 + 60 * t / 0.42 + 9 * np.sin(60 * t)) / RATE, 1.1, 18) * (0.5 + 0.5 * np.sin(2 * np.pi * 27 * t) ** 8)
	return filtered(creak, 300, 2600) * envelope(len(t), 0.08, 0.10) * 0.8

def bow():
	t = seconds(0.35)
	twang = s.wave(np.cumsum(150 + 40 * np.exp(-t * 30)) / RATE, 1.2, 14) * envelope(len(t), 0.001, 0.1, decay=15)
	return mixed((0, 0.8, twang), (0.01, 0.7, swing("arrow", 0.30, 1500, 7000)))

def charge():
	t = seconds(0.95)
	rise = sum(np.sin(2 * np.pi * np.cumsum(f * (1 + 0.5 * (t / 0.95) ** 2)) / RATE + k) for k, f in enumerate((440, 554.4, 659.3, 880))) / 4
	return (rise * (0.6 + 0.4 * np.sin(2 * np.pi * (6 + 10 * t) * t)) + 0.25 * noise(0.95, "charge", 4000)) * np.minimum(1, t / 0.7) ** 2 * envelope(len(t), 0.01, 0.06)

def cast():
	return mixed((0, 0.6, notes(s.bells, (0, "E6", 0.6), (0.03, "B5", 0.6), (0.07, "G#6", 0.5))), (0, 0.7, swing("cast", 0.5, 700, 7500)), (0.06, 0.5, np.sin(2 * np.pi * sweep(0.5, 520, 120, 5)) * envelope(int(0.5 * RATE), 0.01, 0.2, decay=6)))

def block():
	return blow("block", 0.7, 2.6)

def step(name="step"):
	return mixed((0, 0.6, noise(0.07, name, 200, 2400) * envelope(int(0.07 * RATE), 0.002, 0.03, decay=48)), (0, 0.5, np.sin(2 * np.pi * sweep(0.07, 150, 80)) * envelope(int(0.07 * RATE), 0.001, 0.02, decay=42)))

def fall():
	return mixed((0, 0.9, blow("fall", 1.6)), (0.10, 0.4, blow("fall2", 0.8)), (0.02, 0.25, noise(0.5, "dust", 400, 3500) * envelope(int(0.5 * RATE), 0.03, 0.3, decay=6)))

def splat():
	t = seconds(0.40)
	wet = np.sin(2 * np.pi * np.cumsum(260 + 190 * np.sin(2 * np.pi * 9 * t) * np.exp(-t * 7)) / RATE) * envelope(len(t), 0.004, 0.12, decay=9)
	return mixed((0, 0.8, wet), (0, 0.5, noise(0.22, "splat", 300, 3200) * envelope(int(0.22 * RATE), 0.002, 0.1, decay=20)))

def heal():
	return notes(s.bells, (0, "G5", 0.5), (0.09, "B5", 0.55), (0.18, "D6", 0.6), (0.27, "G6", 0.6))

def weaken():
	t = seconds(0.55)
	return s.wave(np.cumsum(392 * 2 ** (-t / 0.55)) / RATE, 1.7, 6) * (0.7 + 0.3 * np.sin(2 * np.pi * 11 * t)) * envelope(len(t), 0.02, 0.2) * 0.7

def quake():
	return mixed((0, 1, blow("quake", 3.2)), (0.03, 0.5, noise(1.1, "rubble", 60, 900) * envelope(int(1.1 * RATE), 0.02, 0.5, decay=4)))

def bell():
	"""The guardian's bell."""
	t = seconds(3.2)
	f = 196.0
	out = sum(a * np.sin(2 * np.pi * f * k * t + k) * np.exp(-t * d) for k, a, d in ((0.5, 0.5, 0.9), (1, 0.9, 1.1), (1.19, 0.6, 1.5), (1.5, 0.4, 1.9), (2, 0.7, 1.8), (2.74, 0.35, 3), (3.76, 0.25, 4.5), (5.4, 0.12, 7)))
	return out * envelope(len(t), 0.002, 0.8)


# ---- voices ---------------------------------------------------------------------------------------------------------

# The two or three strongest resonances of a mouth, with their widths, for each vowel.
VOWELS = {"a": ((900, 130), (1400, 150), (2900, 220)), "e": ((560, 100), (2150, 170), (2900, 220)), "i": ((340, 80), (2600, 180), (3300, 240)),
	"o": ((560, 100), (930, 120), (2800, 220)), "u": ((370, 80), (1150, 130), (2600, 220)), "m": ((260, 60), (1100, 300), (2300, 400))}
SPEAKERS = {"girl": (345, 1.17), "bright": (415, 1.24), "boy": (200, 1.02)}


def voice(speaker, tune, vowels, length, breath=0.0, press=0.0):
	"""
	A cry without words. tune: pitches over its course, against the speaker's own; vowels: the mouth's way.
	The overtones of the voice are weighted by the mouth's resonances, which glide from vowel to vowel.
	"""
	base, size = SPEAKERS[speaker]
	n = int(length * RATE)
	t = np.linspace(0, 1, n)
	shake = 1 + 0.006 * np.sin(2 * np.pi * 6 * t * length) + 0.004 * filtered(s.random(speaker + vowels).standard_normal(n), 2, 30) * 3
	f = base * np.interp(t, np.linspace(0, 1, len(tune)), tune) * shake
	phase = 2 * np.pi * np.cumsum(f) / RATE
	step_ = max(1, n // 160)
	at = t[::step_]
	slow = f[::step_]
	resonances = np.array([VOWELS[v] for v in vowels], float)
	k = np.linspace(0, 1, len(vowels)) if len(vowels) > 1 else np.array([0.0])
	way = np.array([[np.interp(at, k, resonances[:, r, c]) for c in range(2)] for r in range(3)])
	out = np.zeros(n)
	for h in range(1, 34):
		centre = h * slow
		if centre.min() > 7500:
			break
		gain = sum(w / (1 + ((centre - way[r, 0] * size) / (way[r, 1] * (1.2 + press))) ** 2) for r, w in enumerate((1.0, 0.62, 0.32))) / h ** (0.55 - 0.25 * press)
		out += np.interp(t, at, gain) * np.sin(h * phase)
	air = filtered(s.random(speaker + "air" + vowels).standard_normal(n), 1200, 7000)
	body = envelope(n, 0.018, 0.40 * length) * (0.75 + 0.25 * np.sin(np.pi * t))
	onset = np.exp(-((t * length - 0.022) / 0.020) ** 2)
	return out / np.abs(out).max() * body + air / np.abs(air).max() * (0.05 * body + (0.10 + breath) * onset)


CRIES = {
	"attack1": ((0.95, 1.25, 1.0), "ea", 0.26, 0.30, 0.6), "attack2": ((1.05, 1.40, 1.30, 0.95), "ia", 0.34, 0.10, 0.7), "skill": ((0.9, 1.15, 1.45, 1.40, 1.05), "eaa", 0.62, 0.25, 0.8),
	"hit1": ((1.35, 1.05, 0.85), "ua", 0.20, 0.20, 0.3), "hit2": ((1.5, 1.15, 0.9), "au", 0.26, 0.35, 0.3), "die": ((1.45, 1.25, 1.0, 0.75), "aou", 0.80, 0.30, 0.2),
	"win": ((1.0, 1.3, 1.12, 1.5), "ieai", 0.60, 0.10, 0.2), "turn": ((0.95, 1.2), "mi", 0.30, 0.02, 0.0)}


# The pupils' lobby lines, by portrait name: unit id, speaker, pitch against that speaker's, seconds for a syllable, syllables.
TALKERS = {
	"106_kai": (1, "boy", 1.18, 0.115, 9), "109_momo": (2, "bright", 1.02, 0.110, 9), "110_toru": (3, "boy", 0.80, 0.165, 6), "101_akane": (7, "girl", 1.00, 0.115, 9),
	"112_hana": (12, "bright", 1.08, 0.105, 10), "103_ren": (13, "boy", 0.92, 0.150, 7), "104_mika": (15, "girl", 1.12, 0.100, 10), "105_sylva": (18, "girl", 0.92, 0.150, 7),
	"102_lumi": (19, "bright", 0.92, 0.160, 6), "108_gin": (21, "boy", 0.86, 0.190, 2), "111_noir": (49, "girl", 0.84, 0.145, 7), "107_yoru": (54, "girl", 0.96, 0.135, 7)}


def chatter(name, line):
	"""A sentence without words, so that it fits every language: syllables on a falling melody, with a pause for breath."""
	_, speaker, pitch, pace, count = TALKERS[name]
	random = s.random(f"{name}{line}")
	syllables, at = [], 0.0
	for k in range(count):
		is_last = k == count - 1
		note = pitch * (1.10 - 0.16 * k / count) * random.choice((0.89, 1.0, 1.0, 1.12))
		end = (1.22 if line % 2 else 0.84) if is_last else random.uniform(0.95, 1.05)
		length = pace * (2.2 if is_last else random.uniform(0.9, 1.3))
		vowels = random.choice(("ma", "me", "mi", "mo", "a", "ia", "ue", "o"))
		syllables.append((at, random.uniform(0.7, 1.0), voice(speaker, (note, note * 1.03, note * end), str(vowels), length)))
		at += length * 0.95 + (pace if k == count // 3 else 0)
	return mixed(*syllables)


EFFECTS = {
	"ui/click": click, "ui/tab": tab, "ui/open": open_, "ui/close": close, "ui/confirm": confirm, "ui/refuse": refuse, "ui/fizzle": fizzle, "ui/reward": reward, "ui/levelup": level_up, "ui/count": count,
	"ui/round": round_start, "ui/wipe": lambda: swing("wipe", 0.8, 300, 4200),
	"battle/swing": swing, "battle/swing_heavy": lambda: swing("heavy", 0.42, 220, 2600), "battle/hit": lambda: blow("hit", 0.9), "battle/hit_blade": lambda: blow("blade", 0.8, 1.0),
	"battle/hit_heavy": lambda: blow("heavy", 1.9), "battle/shot": shot, "battle/draw": draw, "battle/bow": bow, "battle/charge": charge, "battle/cast": cast, "battle/block": block,
	"battle/step": step, "battle/land": lambda: mixed((0, 1, step("land")), (0, 0.7, blow("land", 1.1))), "battle/knee": lambda: blow("knee", 0.9) * 0.7, "battle/fall": fall, "battle/splat": splat,
	"battle/heal": heal, "battle/weaken": weaken, "battle/quake": quake, "battle/bell": bell}
for _who in SPEAKERS:
	for _cry, _how in CRIES.items():
		EFFECTS[f"voice/{_who}_{_cry}"] = lambda who=_who, how=_how: voice(who, *how)
for _name, (_id, *_) in TALKERS.items():
	for _line in range(1, 5):
		EFFECTS[f"voice/{_name}/{_id}_lobby_greeting{_line}"] = lambda name=_name, line=_line: chatter(name, line)
	EFFECTS[f"voice/{_name}/{_id}_lobby_chargacha"] = lambda name=_name: chatter(name, 5)
