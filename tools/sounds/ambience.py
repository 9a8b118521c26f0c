"""What a place sounds like when nobody does anything. Each piece is a loop without a seam."""
import numpy as np
import synth as s
from layers import at_speed, drum, faded, note, recording
from levels import weighted
from synth import RATE

LENGTH = 18		# seconds; a longer one would be taken for music, of which the sound card plays one at a time
LOUDNESS = -32.0	# LUFS of the whole


class Place:
	"""Lays sounds into a stereo loop; what rings on over its end is heard at its beginning."""

	def __init__(self, name):
		self.random = s.random("ambience " + name)
		self.n = LENGTH * RATE
		self.out = np.zeros((2, self.n))

	def bed(self, low, high, volume, sway=0.4, pace=3):
		"""Wind, or the air of a room: noise that swells a few times in the loop."""
		f = np.fft.rfftfreq(self.n, 1 / RATE)
		shape = 1 / (1 + (low / np.maximum(f, 1)) ** 2) / (1 + (f / high) ** 2)
		t = 2 * np.pi * np.arange(self.n) / self.n
		waves = [(k, self.random.uniform(0, 7), self.random.uniform(0.3, 1)) for k in range(1, pace * 2)]
		swell = sum(a * np.sin(k * t + p) for k, p, a in waves)
		for side in (0, 1):
			x = np.fft.irfft(np.fft.rfft(self.random.standard_normal(self.n)) * shape, self.n)
			self.out[side] += 0.3 * volume * x / x.std() * np.exp(sway * np.roll(swell, side * 9000) / np.abs(swell).max() * 2)
		return self

	def stream(self, recordings, volume, speed=1.0, pan=0.0):
		"""Recordings that flow into each other."""
		blend = RATE
		at = 0
		while at < self.n:
			x = at_speed(recording(str(self.random.choice(recordings))), speed)
			ends = np.minimum(1, np.minimum(np.arange(len(x)), np.arange(len(x))[::-1]) / blend) ** 0.5
			self.lay(at, x * ends, volume, pan)
			at += len(x) - blend
		return self

	def lay(self, at, x, volume, pan=0.0):
		where = (int(at) + np.arange(len(x))) % self.n
		for side, gain in ((0, np.sqrt(0.5 - pan / 2)), (1, np.sqrt(0.5 + pan / 2))):
			np.add.at(self.out[side], where, volume * gain * x)

	def now_and_then(self, count, make, volume, far=0.5):
		"""make: a sound for a random generator"""
		for k in range(count):
			self.lay((k + self.random.uniform(0.1, 0.9)) / count * self.n, make(self.random), volume * self.random.uniform(far, 1), self.random.uniform(-0.8, 0.8))
		return self

	def done(self):
		out = s.room(self.out, 1.2, 0.25, around=True)
		return out * 10 ** ((LOUDNESS - 10 * np.log10((weighted(out) ** 2).sum(0).mean()) + 0.69) / 20)


def bird(r):
	"""A few whistled notes, each bird with its own."""
	base, notes = r.uniform(2400, 4600), []
	for _ in range(r.integers(2, 6)):
		t = s.seconds(r.uniform(0.05, 0.13))
		f = base * (1 + r.uniform(-0.2, 0.25) * t / t[-1] + 0.05 * np.sin(2 * np.pi * r.uniform(18, 40) * t))
		notes += [np.sin(2 * np.pi * np.cumsum(f) / RATE) * np.hanning(len(t)), np.zeros(int(r.uniform(0.03, 0.11) * RATE))]
	return np.concatenate(notes)

def cricket(r):
	t = s.seconds(r.uniform(1.2, 2.4))
	f = r.uniform(4100, 4900)
	return np.sin(2 * np.pi * f * t) * np.clip(np.sin(2 * np.pi * 27 * t), 0, 1) * (np.sin(2 * np.pi * r.uniform(1.8, 2.3) * t) > -0.2) * np.hanning(len(t)) ** 0.3

def leaf(r):
	return faded(at_speed(recording(f"default/default_sand_footstep.{r.integers(1, 4)}"), r.uniform(0.5, 0.8)), 0.4, 0.2)

def creak(r):
	return faded(drum(74, r.uniform(0.28, 0.4), ring=0.6), 1.2, 0.5)

def drop(r):
	return faded(drum(76, r.uniform(1.1, 1.6), ring=0.2), 0.15)

def crackle(r):
	"""A log that gives way."""
	out = np.zeros(int(0.5 * RATE))
	for at in r.uniform(0, 0.4, r.integers(2, 7)):
		snap = r.normal(0, 1, int(r.uniform(0.002, 0.010) * RATE))
		start = int(at * RATE)
		out[start:start + len(snap)] += snap * np.hanning(len(snap)) * r.uniform(0.2, 1)
	return out

def whisper(r):
	"""A book that has something to say."""
	parts = []
	for _ in range(r.integers(4, 10)):
		low = r.uniform(900, 2600)
		x = s.filtered(r.standard_normal(int(r.uniform(0.06, 0.19) * RATE)), low, low * r.uniform(1.6, 2.6))
		parts += [x / np.abs(x).max() * np.hanning(len(x)) * r.uniform(0.4, 1), np.zeros(int(r.uniform(0.01, 0.07) * RATE))]
	return np.concatenate(parts)

def murmur(r):
	"""People, far away."""
	crowd = faded(note((0, 126), int(r.integers(52, 60)), 2.5, 90, 0.8), 3.2, 1.2)
	return crowd * np.minimum(1, np.arange(len(crowd)) / RATE)

def far_bell(r):
	return note((0, 14), "G3", 2.0, 60, 3.0)

def clock(place):
	for k in range(LENGTH):
		place.lay(k * RATE, drum(76 if k % 2 else 77, 1.6, ring=0.05), 0.10, 0.4)
	return place


WATER = [f"env_sounds/env_sounds_water.{k}" for k in (1, 2, 3, 4)]
RUMBLE = ["env_sounds/env_sounds_lava.1", "env_sounds/env_sounds_lava.2"]

# By the names of the backgrounds of stories; battles name theirs in their template.
AMBIENCE = {
	"Yard": lambda p: p.bed(150, 900, 0.05).now_and_then(16, bird, 0.06).now_and_then(9, leaf, 0.05),
	"YardDusk": lambda p: p.bed(140, 800, 0.05).now_and_then(6, bird, 0.04).now_and_then(7, cricket, 0.02).now_and_then(1, far_bell, 0.08),
	"YardNight": lambda p: p.bed(120, 600, 0.05).now_and_then(16, cricket, 0.035).now_and_then(5, leaf, 0.04),
	"Terrace": lambda p: p.bed(200, 1400, 0.07, 0.7, 4).now_and_then(8, bird, 0.04).now_and_then(10, leaf, 0.05),
	"TerraceDusk": lambda p: p.bed(190, 1200, 0.07, 0.7, 4).now_and_then(5, bird, 0.04).now_and_then(5, cricket, 0.02).now_and_then(6, leaf, 0.05),
	"TerraceNight": lambda p: p.bed(180, 1100, 0.07, 0.7, 4).now_and_then(9, cricket, 0.03),
	"Garden": lambda p: p.bed(150, 900, 0.03).stream(WATER, 0.12, 0.95, -0.3).now_and_then(20, bird, 0.06),
	"Classroom": lambda p: clock(p.bed(90, 420, 0.05, 0.2)).now_and_then(6, bird, 0.015).now_and_then(3, creak, 0.03),
	"ClassroomNight": lambda p: clock(p.bed(80, 350, 0.05, 0.2)).now_and_then(5, cricket, 0.008).now_and_then(3, creak, 0.03),
	"Storeroom": lambda p: p.bed(70, 380, 0.06, 0.3).now_and_then(7, drop, 0.05).now_and_then(6, creak, 0.05),
	"StoreroomNight": lambda p: p.bed(60, 300, 0.06, 0.3).now_and_then(11, drop, 0.05).now_and_then(4, creak, 0.06),
	"Library": lambda p: clock(p.bed(70, 340, 0.045, 0.2)).now_and_then(12, whisper, 0.035, 0.4).now_and_then(6, leaf, 0.05).now_and_then(4, creak, 0.03),
	"Kitchen": lambda p: p.bed(70, 380, 0.05, 0.3).stream(RUMBLE, 0.08).stream(WATER, 0.035).now_and_then(40, crackle, 0.07).now_and_then(3, creak, 0.04),
	"KitchenNight": lambda p: clock(p.bed(60, 300, 0.05, 0.3)).now_and_then(11, drop, 0.05).now_and_then(10, crackle, 0.03),
	"Arena": lambda p: p.bed(150, 1000, 0.05, 0.5).now_and_then(14, murmur, 0.10),
	"Tower": lambda p: p.bed(250, 1800, 0.08, 0.9, 5).stream(RUMBLE, 0.10).now_and_then(2, far_bell, 0.04)}


NAMES = list(AMBIENCE)


def make(name):
	return AMBIENCE[name](Place(name)).done(), 1
