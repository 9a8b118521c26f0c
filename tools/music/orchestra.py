"""
Recorded instruments, played by libfluidsynth from the soundfont MuseScore General.

	sound = played(("trumpet", 0, "G4", 0.2, 90), ("trumpet", 0.2, "C5", 1.0, 110))

Each note is: player, begin and length in seconds, strength from 1 to 127. Nobody plays the same note twice in the same way,
but every run gives the same samples.
"""
import ctypes
import subprocess
import sys
import zlib
from collections import namedtuple

import numpy as np
from players import PLAYERS

RATE, BLOCK = 44100, 64		# the synthesizer looks for new events once in a block
SOUNDFONT = "/usr/share/sounds/sf3/MuseScore_General_Full.sf3"


def random(name):
	"""Chance that is the same in every run."""
	return np.random.default_rng(zlib.crc32(name.encode()))


def key(note):
	"""Number of a note such as F#4, which is 66."""
	return 12 * int(note[-1]) + 12 + {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}[note[0]] + note.count("#") - note[1:].count("b")


Note = namedtuple("Note", "begin key length strength")		# seconds, number, seconds, 1 to 127


class Orchestra:
	def __init__(self):
		libc = ctypes.CDLL(None)
		for option in (-3, -1):		# M_MMAP_THRESHOLD, M_TRIM_THRESHOLD: keep the memory of one part for the next
			libc.mallopt(option, 1 << 30)
		self.lib = ctypes.CDLL("libfluidsynth.so.3")
		self.lib.new_fluid_settings.restype = self.lib.new_fluid_synth.restype = ctypes.c_void_p
		settings = ctypes.c_void_p(self.lib.new_fluid_settings())
		for name, value in {"polyphony": 512, "reverb.active": 0, "chorus.active": 0, "dynamic-sample-loading": 1}.items():
			self.lib.fluid_settings_setint(settings, b"synth." + name.encode(), value)
		self.synth = ctypes.c_void_p(self.lib.new_fluid_synth(settings))
		self.font = self.lib.fluid_synth_sfload(self.synth, SOUNDFONT.encode(), 1)
		if self.font < 0:
			sys.exit(f"There is no '{SOUNDFONT}'. Install the package musescore-general-soundfont.")

	def play(self, name, notes, samples, swell=None):
		"""What one player does, in stereo and without a room. swell(seconds) is the strength at which long tones are held."""
		player = PLAYERS[name]
		events = [(0, "cc", 0, 7, 100), (0, "cc", 0, 2, 100)]
		if player.manner == "holds":
			events += [(t * RATE, "cc", 0, 2, int(swell(t)) if swell else 90) for t in np.arange(0, samples / RATE, 0.1)]
		for note in sorted(notes):
			events += self.events(player, note, swell)
		self.lib.fluid_synth_program_select(self.synth, 0, self.font, player.bank, player.number)
		out = np.zeros((2, samples), np.float32)
		left, right = (side.ctypes.data_as(ctypes.c_void_p) for side in out)
		at = 0
		for when, call, *values in sorted(events, key=lambda e: e[0]) + [(samples, "all_sounds_off", -1)]:
			length = (min(int(when), samples) - at) // BLOCK * BLOCK
			if length > 0:
				self.lib.fluid_synth_write_float(self.synth, length, left, at, 1, right, at, 1)
				at += length
			getattr(self.lib, "fluid_synth_" + call)(self.synth, *values)
		return out

	@staticmethod
	def events(player, note, swell):
		begin, number, length, strength = note
		begin = max(0, begin - player.early)
		length += 1.2 if player.manner == "rings" else 0
		if player.manner == "sings":	# a longer tone grows and fades
			for t in np.arange(0, length, 0.03):
				share = t / length
				shape = 1 if length < 0.35 else 0.84 + 0.16 * np.sin(np.pi * min(1, share * 1.3)) - 0.6 * max(0, share - 0.82)
				yield (begin + t) * RATE, "cc", 0, 2, int(np.clip(strength * shape, 1, 127))
		if isinstance(player.manner, int):
			number = player.manner
		yield begin * RATE + 1, "noteon", 0, number, int(np.clip(strength, 1, 127))
		yield (begin + length) * RATE, "noteoff", 0, number


def played(*notes, ringing=2.0):
	"""A few notes of any players, without a room: (player, begin in seconds, note, length, strength). Drums need no note."""
	orchestra, parts = Orchestra(), {}
	for player, begin, note, length, strength in notes:
		parts.setdefault(player, []).append(Note(begin + 0.15, key(note) if note else 0, length, strength))
	samples = int((max(n[1] + n[3] for n in notes) + 0.15 + ringing) * RATE)
	return sum(seated(orchestra.play(player, part, samples), player) for player, part in parts.items())[:, int(0.15 * RATE):]


def seated(sound, name):
	"""Moves a player from the middle to his place."""
	angle = (1 + np.clip(1.4 * PLAYERS[name].side, -0.7, 0.7)) * np.pi / 4
	return sound * np.float32([[np.cos(angle)], [np.sin(angle)]]) * np.float32(2 ** 0.5)


# ---- room and loudness -----------------------------------------------------------------------------------------------

def convolved(channel, kernel):
	"""Longer than the channel by the kernel."""
	size = 1 << max(16, int(np.ceil(np.log2(4 * len(kernel)))))
	step, spectrum = size - len(kernel), np.fft.rfft(kernel, size)
	out = np.zeros(len(channel) + len(kernel), np.float32)
	for at in range(0, len(channel), step):
		answer = np.fft.irfft(np.fft.rfft(channel[at:at + step], size) * spectrum, size)[:len(out) - at]
		out[at:at + len(answer)] += answer
	return out


def room(sound, seconds):
	"""What a hall answers: dense, different on both sides, and its heights die first."""
	n = int(seconds * RATE)
	t = np.arange(n) / RATE
	f = np.maximum(np.fft.rfftfreq(n, 1 / RATE), 1)
	out = []
	for side, channel in enumerate(sound):
		noise, tail = np.fft.rfft(random(f"room {side}").standard_normal(n)), 0
		for low, high, life in ((90, 500, 1.0), (500, 2500, 0.85), (2500, 9000, 0.5)):
			band = noise / (1 + (low / f) ** 4) / (1 + (f / high) ** 4)
			tail = tail + np.fft.irfft(band, n) * np.exp(-6.9 * t / (seconds * life))
		tail *= np.clip((t - 0.012) / 0.02, 0, 1)
		out.append(convolved(channel, tail / np.sqrt(np.sum(tail ** 2))))
	return np.array(out)


# How strong each octave is in recorded orchestras, in dB of the whole, from 31 Hz upwards.
BALANCE = (-22, -10, -7, -7.5, -6, -8, -13, -19, -27, -35)


def balanced(sound):
	"""Brings the octaves halfway to how recorded orchestras balance them."""
	n = 8192
	count = sound.shape[1] // n
	power = (np.abs(np.fft.rfft(sound[:, :count * n].reshape(2, count, n)[:, ::4])) ** 2).mean((0, 1))
	f = np.fft.rfftfreq(n, 1 / RATE)
	centres = 31.25 * 2.0 ** np.arange(10)
	own = np.array([10 * np.log10(power[(f >= c / 2 ** 0.5) & (f < c * 2 ** 0.5)].sum() / power.sum() + 1e-7) for c in centres])
	gain = np.clip((np.array(BALANCE) - own) / 2, -4, 4)
	gain[0] = min(gain[0], 0)
	curve = 10 ** (np.interp(np.log2(np.maximum(f, 1)), np.log2(centres), gain) / 20)
	kernel = np.roll(np.fft.irfft(curve), n // 2) * np.hanning(n)
	return np.array([convolved(channel, kernel)[n // 2:n // 2 + sound.shape[1]] for channel in sound])


def loudness(sound, window=0.1, every=1):
	"""Power of each moment, or of every few, as ears weigh it (ITU-R BS.1770)."""
	n = int(window * RATE)
	f = np.maximum(np.fft.rfftfreq(n, 1 / RATE), 1)
	weight = 1 / (1 + (38 / f) ** 2) ** 2 * (1 + 0.585 / (1 + (1500 / f) ** 4)) ** 2
	weight[0] = 0
	count = sound.shape[1] // n
	power = np.zeros(-(-count // every))
	for channel in sound:
		power += (np.abs(np.fft.rfft(channel[:count * n].reshape(count, n)[::every])) ** 2 * weight).sum(1)
	return power * 2 / n ** 2


def lufs(power):
	"""Loudness of the moments that are not pauses."""
	level = lambda p: 10 * np.log10(np.mean(p) + 1e-12) - 0.691
	n = min(4, len(power))
	blocks = np.convolve(power, np.ones(n) / n, "valid")
	blocks = blocks[blocks > 10 ** ((-70 + 0.691) / 10)]
	if len(blocks) == 0:
		return -70.0
	return level(blocks[blocks > 10 ** ((level(blocks) - 10 + 0.691) / 10)])


def write(path, sound, quality=4):
	raw = (np.clip(sound.T, -1, 1) * 32767).astype("<i2").tobytes()
	name = path.replace("\\", "/").split("/")[-1]
	subprocess.run(["oggenc", "-Q", "-r", "-B", "16", "-C", str(len(sound)), "-R", str(RATE), "-q", str(quality),
		"--serial", str(zlib.crc32(name.encode()) & 0x7FFFFFFF), "-o", path, "-"], input=raw, check=True)
