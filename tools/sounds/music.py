"""The music, written note by note: for the title, the lobby, the battle, victory and defeat. Each ends where it begins."""
import numpy as np
import synth as s
from synth import RATE, pitch

CHORDS = {"": (0, 4, 7), "m": (0, 3, 7), "7": (0, 4, 7, 10), "maj7": (0, 4, 7, 11), "m7": (0, 3, 7, 10), "sus": (0, 5, 7), "6": (0, 4, 7, 9), "m7b5": (0, 3, 6, 10), "9": (0, 4, 10, 14), "add9": (0, 4, 7, 14), "m9": (0, 3, 10, 14)}


def chord(name, low=52):
	"""Frequencies of a chord, laid closely above the note `low` so that the hands need not jump."""
	root, kind = (name[:2], name[2:]) if name[1:2] in ("#", "b") else (name[:1], name[1:])
	base = round(12 * np.log2(pitch(root + "4") / 440)) + 69
	notes = sorted((base + k - low) % 12 + low for k in CHORDS[kind])
	return [440 * 2 ** ((n - 69) / 12) for n in notes], 440 * 2 ** (((base - 28) % 12 + 28 - 69) / 12)


class Score:
	"""A loop of bars; every note may ring over the end into the beginning."""

	def __init__(self, tempo, bars, beats=4):
		self.beat = 60 / tempo
		self.beats = beats
		self.n = int(round(bars * beats * self.beat * RATE))
		self.mix = np.zeros((2, self.n))
		self.made = {}

	def play(self, instrument, at, frequency, length, volume=0.3, pan=0.0):
		"""at and length in beats"""
		key = (instrument.__name__, round(frequency, 2), round(length, 3))
		if key not in self.made:
			self.made[key] = instrument(frequency, length * self.beat)
		sound = self.made[key]
		start = int(round(at * self.beat * RATE)) % self.n
		for side, share in ((0, np.cos((pan + 1) * np.pi / 4)), (1, np.sin((pan + 1) * np.pi / 4))):
			part, rest = sound[:self.n - start], sound[self.n - start:]
			self.mix[side, start:start + len(part)] += part * volume * share * 1.3
			self.mix[side, :len(rest)] += rest * volume * share * 1.3

	def tune(self, instrument, at, notes, volume=0.3, pan=0.0, up=0, legato=0.96):
		"""notes: "D5:1.5 E5:.5 -:1", lengths in beats. Strong beats are played a little stronger."""
		for note in notes.split():
			name, length = note.split(":")
			length = float(length)
			if name != "-":
				accent = 1.0 if at % self.beats == 0 else 0.94 if at % 1 == 0 else 0.86
				self.play(instrument, at, pitch(name) * 2 ** up, length * legato, volume * accent, pan)
			at += length
		return at

	def done(self, amount=0.28, length=2.0, peak=0.80):
		out = s.room(self.mix, length, amount, around=True)
		# Loud moments are rounded off rather than cut.
		out = s.level(out, 1.25)
		return s.level(np.tanh(out), peak)


def title():
	"""Wide and hopeful: strings and harp, the tune first on the flute, then sung by everybody."""
	m = Score(84, 24)
	a = ["Gmaj7", "A", "F#m7", "Bm7", "Gmaj7", "A", "Dadd9", "D"]
	b = ["Em7", "A7", "Dmaj7", "Bm7", "Em7", "F#7", "Bm", "Asus"]
	first = ("B4:1 D5:1 F#5:1.5 E5:.5 E5:1.5 C#5:.5 A4:2 A4:1 C#5:1 E5:1.5 D5:.5 D5:1.5 C#5:.5 B4:2 "
		"B4:1 D5:1 G5:1.5 F#5:.5 F#5:.5 E5:1 C#5:.5 E5:2 F#5:1.5 E5:.5 D5:1 A4:1 D5:3 -:1")
	second = ("G5:1.5 F#5:.5 E5:1 B4:1 G5:1 F#5:1 E5:1 C#5:1 F#5:1.5 E5:.5 D5:1 A4:1 F#5:1 E5:1 D5:2 "
		"E5:1 F#5:1 G5:1 B5:1 A#5:1.5 F#5:.5 C#5:2 D5:1 F#5:1 B5:2 A5:1.5 G5:.5 E5:2")
	third = ("B4:1 D5:1 F#5:1.5 E5:.5 E5:1.5 C#5:.5 A4:1 C#5:1 E5:1 C#5:1 A5:1.5 F#5:.5 F#5:1.5 E5:.5 D5:2 "
		"G5:1 A5:1 B5:1.5 A5:.5 A5:.5 G5:1 E5:.5 C#5:1 E5:1 F#5:1.5 E5:.5 D5:1 A4:1 D5:4")
	m.tune(s.flute, 0, first, 0.30, 0.12)
	m.tune(s.strings, 32, second, 0.27, -0.10)
	m.tune(s.flute, 32, second, 0.13, 0.2)
	m.tune(s.strings, 64, third, 0.26, -0.08)
	m.tune(s.flute, 64, third, 0.17, 0.15)
	m.tune(s.bells, 64, third, 0.06, 0.3, up=1)
	for bar, name in enumerate(a + b + a):
		notes, root = chord(name)
		at = bar * 4
		for k, f in enumerate(notes):
			m.play(s.pad, at, f, 4, 0.085, (-0.4, 0.0, 0.4, 0.2)[k])
			if bar >= 8:
				m.play(s.strings, at, f, 3.9, 0.050, (-0.5, 0.3, 0.5, -0.2)[k])
		m.play(s.bass, at, root, 2.4, 0.15)
		m.play(s.bass, at + 2.5, root, 1.4, 0.10)
		rise = [notes[0], notes[1], notes[2], notes[0] * 2, notes[1] * 2, notes[0] * 2, notes[2], notes[1]]
		for k, f in enumerate(rise):
			m.play(s.harp, at + k / 2, f, 0.5, 0.15 if k else 0.19, -0.35 + 0.08 * k)
		if bar >= 16:
			m.play(s.drum, at, 0, 1, 0.16)
			m.play(s.drum, at + 2.5, 0, 1, 0.09)
	for at in (32, 64):
		m.play(s.cymbal, at, 0, 1, 0.13)
	return m.done(0.34, 2.6)


def lobby():
	"""An afternoon on the terrace: electric piano, plucked bass, a light shaker, the tune on flute and bells."""
	m = Score(98, 24)
	a = ["Fmaj7", "Em7b5 A7", "Dm9", "Cm7 F7", "Bbmaj7", "Am7 D7", "Gm9", "C7"]
	b = ["Bbmaj7", "C7", "Am7", "Dm7", "Gm7", "C7", "Fmaj7", "F7"]
	first = ("A4:1 C5:.5 E5:1 D5:.5 C5:1 D5:.5 C5:.5 A#4:.5 G4:1 C#5:.5 E5:1 F5:1.5 E5:.5 D5:1 A4:1 A#4:1 G4:.5 A4:1 C5:.5 D#5:1 "
		"D5:1.5 C5:.5 D5:.5 F5:1.5 E5:1 C5:.5 A4:1 F#4:.5 A4:1 A#4:.5 D5:1 F5:.5 A5:1 G5:1 G5:1.5 E5:.5 C5:1 -:1")
	second = ("D5:.5 F5:1 A5:.5 G5:1 F5:1 E5:1.5 D5:.5 C5:2 C5:.5 E5:1 G5:.5 A5:1 G5:1 F5:1.5 E5:.5 D5:2 "
		"A#4:.5 D5:1 F5:.5 E5:1 D5:1 C5:.5 D5:.5 E5:.5 G5:1.5 A#5:1 A5:2 G5:.5 F5:.5 C5:1 F5:2 -:2")
	m.tune(s.flute, 0, first, 0.24, 0.15)
	m.tune(s.bells, 32, second, 0.17, 0.25)
	m.tune(s.flute, 32, second, 0.13, -0.05)
	m.tune(s.flute, 64, first, 0.19, 0.15)
	m.tune(s.harp, 64, first, 0.16, -0.25, up=0)
	for bar, names in enumerate(a + b + a):
		names = names.split()
		for half, name in enumerate(names):
			notes, root = chord(name, 53)
			at, room_ = bar * 4 + half * 2, 4 / len(names)
			strokes = ((0, 0.9), (1.5, 0.4), (2.5, 1.2)) if room_ == 4 else ((0, 0.9), (1.5, 0.4))
			for when, length in strokes:
				for k, f in enumerate(notes):
					m.play(s.piano, at + when + 0.012 * k, f, length, 0.105 if when else 0.12, -0.25 + 0.15 * k)
			line = ((0, 1, 1.4), (1.5, 1.5, 0.4), (2, 1.5, 1.3), (3.5, 1, 0.4)) if room_ == 4 else ((0, 1, 1.4), (1.5, 1.5, 0.4))
			for when, part, length in line:
				m.play(s.plucked_bass, at + when, root * part, length, 0.17)
		for k in range(8):
			m.play(s.shaker, bar * 4 + k / 2, 0, 0.5, 0.62 if k % 2 else 0.36, 0.35)
		for when in (1, 3):
			m.play(s.hat, bar * 4 + when, 0, 0.5, 0.36, -0.3)
		m.play(s.kick, bar * 4, 0, 1, 0.10)
		m.play(s.kick, bar * 4 + 2.5, 0, 1, 0.06)
	return m.done(0.20, 1.5)


def battle():
	"""Strings drive, brass calls, big drums answer."""
	m = Score(152, 32)
	a = ["Am", "F", "G", "Em", "Am", "F", "G", "Am"]
	b = ["F", "G", "Am", "C", "F", "G", "E", "E7"]
	call = ("A4:1.5 B4:.5 C5:1 E5:1 D5:1.5 C5:.5 A4:2 B4:1.5 C5:.5 D5:1 G5:1 E5:3 -:1 "
		"A4:1.5 B4:.5 C5:1 E5:1 F5:1.5 E5:.5 C5:2 D5:1 E5:1 D5:1 B4:1 A4:3 -:1")
	answer = ("A5:2 G5:1 F5:1 G5:1.5 F5:.5 D5:2 E5:1.5 D5:.5 C5:1 E5:1 G5:3 E5:1 "
		"F5:1.5 G5:.5 A5:2 B5:1.5 A5:.5 G5:2 G#5:2 E5:1 B4:1 E5:2 D5:1 B4:1")
	m.tune(s.brass, 32, call, 0.26, 0.1)
	m.tune(s.strings, 64, answer, 0.24, -0.15)
	m.tune(s.brass, 64, answer, 0.12, 0.15, up=-1)
	m.tune(s.brass, 96, call, 0.25, 0.1)
	m.tune(s.strings, 96, call, 0.20, -0.2, up=1)
	for bar, name in enumerate(a + a + b + a):
		notes, root = chord(name, 55)
		at = bar * 4
		figure = (0, 0, 1, 0, 2, 0, 1, 2)
		for k, which in enumerate(figure):
			m.play(s.staccato, at + k / 2, notes[which], 0.5, 0.19 if k % 4 == 0 else 0.14, -0.45)
			m.play(s.staccato, at + k / 2, notes[which] * 2, 0.5, 0.08, 0.45)
			m.play(s.bass, at + k / 2, root * (2 if k in (3, 7) else 1), 0.42, 0.13)
		for k, f in enumerate(notes):
			m.play(s.pad, at, f, 4, 0.055, (-0.3, 0.3, 0.0, 0.1)[k])
		for when in (0, 1.5, 2):
			m.play(s.kick, at + when, 0, 1, 0.21)
		if bar >= 4:
			for when in (1, 3):
				m.play(s.snare, at + when, 0, 1, 0.24, 0.05)
			for k in range(8):
				m.play(s.hat, at + k / 2, 0, 1, 0.30 if k % 2 else 0.18, 0.3)
		for when in ((0, 0.75, 1.5, 2.5, 3, 3.5) if bar % 4 == 3 else (0, 2.5)):
			m.play(s.drum, at + when, 0, 1, 0.12, -0.2)
		if bar % 8 == 7:
			for k in range(8):
				m.play(s.snare, at + 2 + k / 4, 0, 1, 0.08 + 0.018 * k, 0.05)
	for at in (0, 32, 64, 96):
		m.play(s.cymbal, at, 0, 1, 0.20, 0.2)
	return m.done(0.17, 1.5, 0.86)


def win():
	"""A fanfare, then a bright stroll while the rewards are counted."""
	m = Score(126, 12)
	fanfare = ("G4:.5 C5:.5 E5:.5 G5:1.5 E5:.5 G5:.5 A5:1.5 F5:.5 A5:1 C6:1 "
		"B5:1 G5:.5 A5:.5 B5:1 D6:1 C6:3 -:1")
	stroll = ("E5:1 G5:.5 E5:.5 D5:1 C5:1 D5:1.5 E5:.5 B4:2 C5:1 E5:.5 A5:.5 G5:1 E5:1 G5:3 -:1 "
		"A5:1 G5:.5 F5:.5 C5:1 F5:1 G5:1.5 E5:.5 C5:2 D5:1 F5:1 A5:1 F5:1 G5:2 D5:1 -:1")
	m.tune(s.brass, 0, fanfare, 0.28, 0.1, up=-1)
	m.tune(s.strings, 0, fanfare, 0.20, -0.2)
	m.tune(s.flute, 16, stroll, 0.24, 0.15)
	m.tune(s.bells, 16, stroll, 0.08, 0.3)
	for bar, name in enumerate(["C", "F", "G", "C", "C", "G", "Am", "Em", "F", "C", "Dm7", "G7"]):
		notes, root = chord(name, 55)
		at = bar * 4
		for k, f in enumerate(notes):
			m.play(s.pad, at, f, 4, 0.07, (-0.3, 0.3, 0.0, 0.1)[k])
		for k, which in enumerate((0, 1, 2, 1) * 2):
			m.play(s.harp, at + k / 2, notes[which], 0.5, 0.13, -0.35)
			m.play(s.shaker, at + k / 2, 0, 0.5, 0.5 if k % 2 else 0.3, 0.35)
		for when in (0, 2):
			m.play(s.bass, at + when, root * (1.5 if when else 1), 1.6, 0.14)
			m.play(s.drum if bar < 4 else s.kick, at + when, 0, 1, 0.13)
			m.play(s.snare, at + when + 1, 0, 1, 0.12, 0.05)
	for at in (0, 12):
		m.play(s.cymbal, at, 0, 1, 0.18, 0.2)
	return m.done(0.22, 1.8)


def lose():
	"""Slow and downcast, on piano and strings; the last bars look up again."""
	m = Score(66, 8)
	sigh = ("E5:1.5 D5:.5 C5:1 B4:1 C5:1.5 B4:.5 A4:2 A4:1 F5:1.5 E5:.5 D5:1 B4:3 -:1 "
		"C5:1.5 D5:.5 E5:1 A5:1 G5:1.5 E5:.5 C5:2 D5:1 F5:1 E5:1 D5:1 B4:2 G#4:1 -:1")
	m.tune(s.piano, 0, sigh, 0.26, 0.1)
	m.tune(s.strings, 0, sigh, 0.09, -0.2, up=-1)
	for bar, name in enumerate(["Am", "F", "Dm", "E", "Fmaj7", "C", "Dm7", "E7"]):
		notes, root = chord(name, 50)
		at = bar * 4
		for k, f in enumerate(notes):
			m.play(s.pad, at, f, 4, 0.07, (-0.4, 0.0, 0.4, 0.2)[k])
			m.play(s.harp, at + k, f, 1, 0.12, -0.3 + 0.15 * k)
		m.play(s.bass, at, root, 3.6, 0.12)
	return m.done(0.36, 2.6, 0.66)


MUSIC = {"title": title, "lobby": lobby, "battle": battle, "win": win, "lose": lose}
