"""
What a composer writes. A score is made of sections, each with its chords and with what everybody plays in it:

	s = Score("title", tempo=84, key="D")
	s.section("G | A/G | F#m7 | Bm7", "p < f")
	s.tune("flute", "B2 d2 f3 e | e3 c A4 | ...")
	s.hold("strings", 4, "G3", "E5")
	s.bass("basses", "1---5---")

Tunes are in ABC notation with an eighth as its unit: C is middle C, c an octave higher, C, lower; z is a rest, f3 lasts three
eighths, (3 begins a triplet, ^ and _ and = are accidentals, a dot makes a note short, and - ties it to the next. The key's
signature counts. A bar of the wrong length is an error, and so is a note that its player does not have.

A player with two parts gets a name for the second: "horns:answer". The level of a part, in dB beside the tune, is that of its
first call.
"""
import itertools
import re
import sys
from collections import defaultdict
from fractions import Fraction

import numpy as np
import orchestra
from orchestra import BLOCK, RATE, Note, key
from players import PLAYERS

CHORDS = {"": (0, 4, 7), "m": (0, 3, 7), "7": (0, 4, 7, 10), "maj7": (0, 4, 7, 11), "m7": (0, 3, 7, 10), "sus": (0, 5, 7), "6": (0, 4, 7, 9), "m6": (0, 3, 7, 9),
	"m7b5": (0, 3, 6, 10), "dim": (0, 3, 6), "add9": (0, 4, 7, 14), "m9": (0, 3, 10, 14)}
LETTERS = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}
MODES = {"": 0, "m": -3}
DYNAMICS = {"pp": -14, "p": -10.5, "mp": -7.5, "mf": -5, "f": -2.5, "ff": 0}		# dB
STROKES = {"X": 1.0, "x": 0.78, "o": 0.55}
LEAD = 200 * BLOCK / RATE		# seconds before the first beat, for those who have to begin early
TAIL = 5						# seconds in which the last tones die away


def tone(name):
	return (LETTERS[name[0]] + name.count("#") - name[1:].count("b")) % 12


class Chord:
	def __init__(self, name, begin, length):
		self.name, self.begin, self.length = name, begin, length		# in beats
		name, _, under = name.partition("/")
		root, kind = re.fullmatch(r"([A-G][#b]?)(.*)", name).groups()
		self.tones = [(tone(root) + k) % 12 for k in CHORDS[kind]]
		self.bass = tone(under or root)
		self.needed = {self.tones[1], self.tones[-1]} if len(self.tones) > 3 else set(self.tones)


class Section:
	def __init__(self, begin, beats, chords, dynamics):
		bars = [bar.split() for bar in chords.split("|")]
		self.begin, self.bars, self.end = begin, len(bars), begin + len(bars) * beats
		self.chords = [Chord(name, begin + (k + j / len(names)) * beats, beats / len(names)) for k, names in enumerate(bars) for j, name in enumerate(names)]
		words = dynamics.split()
		self.first, self.last = DYNAMICS[words[0]], DYNAMICS[words[-1]]
		self.tunes = []

	def chord(self, beat):
		return next(c for c in reversed(self.chords) if c.begin <= beat + 1e-6)


class Score:
	"""hall: seconds in which its sound dies; wet: how much of it is heard; rubato: how much the end of a section leans back."""

	def __init__(self, name, tempo, key="C", beats=4, loops=True, swing=0.0, rubato=0.0, hall=2.2, wet=0.35):
		self.name, self.tempo, self.beats, self.loops, self.swing, self.rubato, self.hall, self.wet = name, tempo, beats, loops, swing, rubato, hall, wet
		tonic, mode = re.fullmatch(r"([A-G][#b]?)(m?)", key).groups()
		sharps = "FCGDAEB".index(tonic[0]) - 1 + 7 * (tonic.count("#") - tonic.count("b")) + MODES[mode]
		order = "FCGDAEB" if sharps > 0 else "BEADGCF"
		self.signature = {letter: np.sign(sharps) * (order.index(letter) < abs(sharps)) for letter in order}
		self.scale = {(LETTERS[letter] + change) % 12 for letter, change in self.signature.items()}
		self.sections, self.parts, self.levels, self.voiced = [], defaultdict(list), {}, {}

	def section(self, chords, dynamics="mf"):
		"""Bars between |; two chords in a bar share it. Dynamics are one, or "p < f"."""
		self.now = Section(self.sections[-1].end if self.sections else 0, self.beats, chords, dynamics)
		self.sections.append(self.now)

	def add(self, part, begin, number, beats, strength, level):
		player = PLAYERS[part.split(":")[0]]
		if player.low and not key(player.low) <= number <= key(player.high):
			sys.exit(f"{self.name}: {part} cannot play the note {number} in beat {begin}, only {key(player.low)} to {key(player.high)}.")
		self.parts[part].append((float(begin), int(number), float(beats), strength))
		self.levels.setdefault(part, level)

	# ---- tunes --------------------------------------------------------------------------------------------------------

	def tune(self, part, abc, level=0, up=0):
		"""up: octaves. Returns the notes as (beat, number, beats), which harmony() and counter() listen to."""
		notes, at = [], Fraction(self.now.begin)
		for bar in filter(str.strip, abc.split("|")):
			start, changes, triplet = at, {}, 0
			for is_triplet, is_short, chord, single, length, tie in re.findall(r"(\(3)?(\.)?(?:\[([^\]]+)\]|([_^=]*[A-Ga-gz][,']*))(\d*/?\d*)(-?)", bar):
				triplet = 3 if is_triplet else triplet
				over, slash, under = length.partition("/")
				beats = Fraction(int(over or 1), int(under or (2 if slash else 1))) / 2 * (Fraction(2, 3) if triplet else 1)
				triplet = max(0, triplet - 1)
				for accidental, letter, octave in re.findall(r"([_^=]*)([A-Ga-g])([,']*)", chord or single):
					name = letter.upper()
					if accidental:
						changes[name] = accidental.count("^") - accidental.count("_")
					number = 60 + LETTERS[name] + changes.get(name, self.signature[name]) + 12 * (letter.islower() + octave.count("'") - octave.count(",") + up)
					tied = next((n for n in notes if n["tie"] and n["number"] == number and n["at"] + n["beats"] == at), None)
					if tied:
						tied["beats"], tied["tie"] = tied["beats"] + beats, tie
					else:
						notes.append(dict(at=at, number=number, beats=beats, tie=tie, share=0.5 if is_short else 0.97))
				at += beats
			if at - start != self.beats:
				sys.exit(f"{self.name}: the bar '{bar.strip()}' lasts {float((at - start) * 2):g} eighths.")
		middle = np.mean([n["number"] for n in notes])
		for n in notes:
			accent = 1.0 if n["at"] % self.beats == 0 else 0.95 if n["at"] % 1 == 0 else 0.88
			self.add(part, n["at"], n["number"], n["beats"] * Fraction(n["share"]), accent * (1 + 0.012 * np.clip(n["number"] - middle, -8, 8)), level)
		tune = [(float(n["at"]), int(n["number"]), float(n["beats"])) for n in notes]
		self.now.tunes.append(tune)
		return tune

	def harmony(self, part, tune, level=-4, high="C7"):
		"""A voice below the tune in its rhythm, mostly in thirds and sixths."""
		def fit(note, before, number):
			(beat, top, _), chord = note, self.now.chord(note[0])
			gap = top - number
			cost = {3: 0, 4: 0, 8: 0.5, 9: 0.5, 5: 3, 7: 4, 12: 5, 10: 5, 6: 5}.get(gap, 20 if gap < 13 else 8)
			cost += (0 if number % 12 in chord.tones else 3 if beat % 1 else 5) + (0 if number % 12 in self.scale | set(chord.tones) else 9)
			if before:
				(_, old_top, _), old = before
				cost += 0.5 * abs(number - old) + (8 if gap % 12 in (0, 7) and gap == old_top - old else 0)
			return cost
		for (beat, _, beats), number in self.cheapest(part, tune, fit, "C0", high):
			self.add(part, beat, number, beats * 0.97, 0.85 if beat % self.beats == 0 else 0.79, level)

	def counter(self, part, tune, low, high, level=-4):
		"""A voice of its own: it moves where the tune rests, by steps and against it, and has a chord's tone on each strong beat."""
		grid, at = [], self.now.begin
		while at < self.now.end - 1e-6:
			is_busy = sum(at < beat < at + 2 for beat, *_ in tune) >= 2
			length = min(2 if is_busy or at % self.beats % 2 else 1, self.now.end - at)
			grid.append((at, next((number for beat, number, beats in tune if beat <= at + 1e-6 < beat + beats), None), length))
			at += length
		middle = (key(low) + key(high)) / 2

		def fit(note, before, number):
			(beat, top, length), chord = note, self.now.chord(note[0])
			cost = 0.15 * abs(number - middle) + (0 if number % 12 in self.scale | set(chord.tones) else 10)
			cost += 0 if number % 12 in chord.tones else 2.5 if length == 1 and beat % 2 else 14
			if top:
				cost += {3: 0, 4: 0, 8: 0, 9: 0, 7: 1.5, 0: 3, 5: 2}.get((top - number) % 12, 7) + (6 if -2 <= top - number <= 2 else 0)
			if before:
				(_, old_top, _), old = before
				cost += {0: 3.5, 1: 0, 2: 0, 3: 1.2, 4: 1.6, 5: 2.2, 7: 3}.get(abs(number - old), 8)
				if old_top and top and old != number and old_top != top:
					cost += -1 if (top > old_top) != (number > old) else 0.8
					cost += 12 if (old_top - old) % 12 == (top - number) % 12 and (top - number) % 12 in (0, 7) else 0
			return cost
		held = None
		for (beat, _, beats), number in [*self.cheapest(part, grid, fit, low, high), ((None,) * 3, None)]:
			if held and held[1] == number and held[2] < 4:
				held[2] += beats
				continue
			if held:
				self.add(part, held[0], held[1], held[2] * 0.98, 0.85 if held[0] % self.beats == 0 else 0.79, level)
			held = [beat, number, beats]

	@staticmethod
	def cheapest(part, notes, fit, low, high):
		"""The way through all notes that costs least by fit(note, (note before, its number), number)."""
		player = PLAYERS[part.split(":")[0]]
		numbers = range(max(key(low), key(player.low)), min(key(high), key(player.high)) + 1)
		best = {number: (fit(notes[0], None, number), [number]) for number in numbers}
		for before, note in itertools.pairwise(notes):
			likely = sorted(best.items(), key=lambda x: x[1][0])[:12]
			best = {}
			for number in numbers:
				cost, way = min(((cost + fit(note, (before, old), number), way) for old, (cost, way) in likely), key=lambda x: x[0])
				best[number] = (cost, [*way, number])
		return zip(notes, min(best.values(), key=lambda x: x[0])[1])

	# ---- accompaniment ------------------------------------------------------------------------------------------------

	def voicings(self, part, voices, low, high):
		"""The section's chords so that each voice moves little, and no two of them, nor one and the bass, in parallel fifths or octaves."""
		def options(chord):
			pool = [k for k in range(key(low), key(high) + 1) if k % 12 in chord.tones]
			found = [c for c in itertools.combinations(pool, voices) if all(1 < b - a <= 12 for a, b in itertools.pairwise(c))]
			full = [c for c in found if len(chord.needed & {k % 12 for k in c}) >= min(voices, len(chord.needed))]
			return full or found

		def own(chord, keys):
			return 0.12 * abs(np.mean(keys) - (key(low) + key(high)) / 2) + 3 * (len(keys) - len({k % 12 for k in keys})) * (len(chord.tones) >= len(keys))

		def motion(old_chord, old, chord, new):
			cost = sum(abs(a - b) + 2 * (abs(a - b) > 4) for a, b in zip(old, new))
			if old_chord.name != chord.name:
				lines = [*zip(old, new), (old_chord.bass + 24, chord.bass + 24)]
				cost += 12 * sum(a != b and (a - c) % 12 == (b - d) % 12 and (a - c) % 12 in (0, 7) for (a, b), (c, d) in itertools.combinations(lines, 2))
			return cost
		before = self.voiced.get((part, voices))		# the end of the section before
		best = [(0, [before])] if before else [(0, [])]
		for chord in self.now.chords:
			step = []
			for keys in options(chord):
				cost, way = min(((cost + (motion(*way[-1], chord, keys) if way else 0), way) for cost, way in best), key=lambda x: x[0])
				step.append((cost + own(chord, keys), [*way, (chord, keys)]))
			best = step
		way = min(best, key=lambda x: x[0])[1][-len(self.now.chords):]
		self.voiced[part, voices] = way[-1]
		return way

	def marks(self, pattern, chord, unit):
		"""(beat, mark, beats) of a pattern that repeats through the section. A - holds the mark before it, a . is a rest."""
		steps = re.sub(r"[ |]", "", pattern)
		for k in range(round(chord.length / unit)):
			at = chord.begin + k * unit
			place = round((at - self.now.begin) / unit)
			if steps[place % len(steps)] in "-.":
				continue
			held = next((j for j in range(1, len(steps)) if steps[(place + j) % len(steps)] != "-"), len(steps))
			yield at, steps[place % len(steps)], min(held * unit, chord.begin + chord.length - at)

	def hold(self, part, voices=3, low="G3", high="E5", level=-7):
		"""Long chords. A voice that has the same tone in the next chord keeps it."""
		way = self.voicings(part, voices, low, high)
		for voice in range(voices):
			begin = self.now.begin
			for k, (chord, keys) in enumerate(way):
				end = chord.begin + chord.length
				if k + 1 == len(way) or way[k + 1][1][voice] != keys[voice] or end - begin >= 2 * self.beats:
					self.add(part, begin, keys[voice], (end - begin) * 0.985, 0.8, level)
					begin = end

	def figure(self, part, pattern, low="C3", high="C5", level=-8, unit=0.5, length=1.0, voices=4):
		"""Broken chords. The pattern names voices from 0 upwards; letters are accents, A for 0."""
		for chord, keys in self.voicings(part, voices, low, high):
			for at, mark, beats in self.marks(pattern, chord, unit):
				which = ord(mark) - ord("A") if mark.isupper() else int(mark)
				self.add(part, at, keys[which % voices] + 12 * (which // voices), beats * length, 0.94 if mark.isupper() else 0.78 if at % 1 else 0.85, level)

	def strokes(self, part, pattern, voices=3, low="G3", high="E5", level=-8, unit=0.5, length=0.8):
		"""Whole chords in a rhythm: X, x and o from loud to soft."""
		for chord, keys in self.voicings(part, voices, low, high):
			for at, mark, beats in self.marks(pattern, chord, unit):
				for number in keys:
					self.add(part, at, number, beats * length, 0.9 * STROKES[mark], level)

	def bass(self, part, pattern, low="E1", level=-5, unit=0.5, length=0.95):
		"""1 is the chord's bass, 3, 5 and 8 stand above it, and n leads to the next chord."""
		low, chords = key(low), self.now.chords
		for chord, following in zip(chords, [*chords[1:], chords[0]]):
			root = low + (chord.bass - low) % 12
			goal = low + (following.bass - low) % 12
			above = [(t - root) % 12 for t in chord.tones]
			steps = {"1": 0, "3": next((k for k in above if k in (3, 4)), 12), "5": next((k for k in above if k in (6, 7, 8)), 12), "8": 12,
				"n": min((goal + k - root for k in (-2, -1, 1, 2) if (goal + k) % 12 in self.scale and low <= goal + k != root), key=abs, default=0)}
			for at, mark, beats in self.marks(pattern, chord, unit):
				self.add(part, at, root + steps[mark], beats * length, 0.9 if at % self.beats == 0 else 0.81, level)

	def beat(self, part, pattern, level=-9, unit=0.25):
		"""For drums: X, x and o from loud to soft. The bars between | take turns."""
		bars = [re.sub(r"\s", "", bar) for bar in pattern.split("|")]
		for k in range(self.now.bars):
			for j, mark in enumerate(bars[k % len(bars)]):
				if mark in STROKES:
					self.add(part, self.now.begin + k * self.beats + j * unit, 0, 0.5, STROKES[mark], level)

	# ---- performance --------------------------------------------------------------------------------------------------

	def prepare(self):
		"""Works out when each beat falls: self.when(beat) in seconds, self.length in samples."""
		total = self.sections[-1].end * 8
		pace = np.ones(total)
		for section in self.sections:
			bar = self.beats * 8
			pace[section.end * 8 - bar:section.end * 8] += self.rubato * np.linspace(0, 1, bar) ** 2
		beats, clock = np.arange(total + 1) / 8, np.concatenate([[0], np.cumsum(pace) / 8]) * 60 / self.tempo
		# A round of the loop has to hold whole blocks of the synthesizer.
		self.length = round(clock[-1] * RATE / BLOCK) * BLOCK
		clock *= self.length / RATE / clock[-1]

		def when(beat):
			part = beat % 1
			swung = beat + self.swing * min(2 * part, 2 - 2 * part)
			return float(np.interp(swung, beats, clock)) + max(0, swung - total / 8) * 60 / self.tempo
		self.when = when
		self.dynamics = [(when(beat), level) for s in self.sections for beat, level in ((s.begin + 0.01, s.first), (s.end - 0.01, s.last))]

	def stems(self, samples):
		"""Each part alone, as loud as it was asked to be, whatever the recording's own level."""
		marks = list(zip(*self.dynamics))
		force = lambda t: 10 ** (np.interp(t, *marks) / 50)		# soft playing is also darker
		band = orchestra.Orchestra()
		for part in sorted(self.parts):
			name, chance, notes = part.split(":")[0], orchestra.random(self.name + part), []
			loose = 0.004 if isinstance(PLAYERS[name].manner, int) else 0.008		# seconds: nobody is exact
			for beat, number, beats, strength in self.parts[part]:
				at = self.when(beat)
				begin = LEAD + at + np.clip(chance.normal(0, loose), -0.02, 0.02)
				notes.append(Note(begin, number, self.when(beat + beats) - at, 104 * strength * force(at) + chance.normal(0, 3.5)))
			sound = orchestra.seated(band.play(name, notes, samples, lambda t: 94 * force(t - LEAD)), name)
			sound *= np.float32(10 ** ((self.levels[part] - 22 - orchestra.lufs(orchestra.loudness(sound, every=3))) / 20))
			yield name, sound

	def samples(self):
		self.prepare()
		n = round(LEAD * RATE) + self.length + TAIL * RATE
		dry, sent = np.zeros((2, n), np.float32), np.zeros((2, n), np.float32)
		for name, sound in self.stems(n):
			depth = PLAYERS[name].depth
			dry += sound * np.float32(1 - 0.35 * depth)
			sound *= np.float32((0.25 + depth) * self.wet)
			sent += sound
		sound = orchestra.room(sent, self.hall)
		sound[:, :n] += dry
		return self.mastered(self.cut(orchestra.balanced(sound)))

	def cut(self, sound):
		"""What rings on after the end of a loop belongs to its beginning, and who began early, to its end."""
		lead = round(LEAD * RATE)
		if not self.loops:
			heard = np.flatnonzero(np.abs(sound).max(0) > 0.002 * np.abs(sound).max())
			return sound[:, lead:heard[-1]]
		out, rest = sound[:, lead:lead + self.length].copy(), sound[:, lead + self.length:]
		out[:, :rest.shape[1]] += rest
		out[:, -lead:] += sound[:, :lead]
		return out

	def mastered(self, sound):
		"""Section by section as loud as its dynamics say, and all pieces equally loud. Blows and voices are heard above them."""
		power = orchestra.loudness(sound)
		times = np.arange(len(power)) / 10 + 0.05
		wanted = np.interp(times, *zip(*self.dynamics))
		points = []
		for (start, _), (end, _) in zip(self.dynamics[::2], self.dynamics[1::2]):
			here = (times >= start) & (times <= end)
			gain = np.mean(wanted[here]) - 10 * np.log10(np.mean(power[here]) + 1e-9)
			points += [(start + 0.5, gain), (end - 0.5, gain)]
		if self.loops:		# the end leads to the beginning
			middle = (points[0][1] + points[-1][1]) / 2
			points = [(0, middle), *points, (sound.shape[1] / RATE, middle)]
		gain = np.interp(times, *zip(*points))
		sound = sound * (10 ** (np.interp(np.arange(sound.shape[1]) / RATE, times, gain) / 20)).astype(np.float32)
		sound *= 10 ** (((-18 if self.loops else -13) - orchestra.lufs(orchestra.loudness(sound))) / 20)
		over = np.abs(sound) > 0.7		# the few highest peaks are rounded off
		sound[over] = np.sign(sound[over]) * (0.7 + 0.2 * np.tanh((np.abs(sound[over]) - 0.7) / 0.2))
		return sound
