"""
What sounds are made of: recordings of real things, notes of recorded instruments, air that is computed, and the means to
lay them over each other.
"""
import ctypes
import functools
import re
import subprocess
import numpy as np
import synth
from synth import RATE

# From the Debian package minetest-data. All of these are CC0; others of that package are not. See content/CREDITS.md.
RECORDINGS = "/usr/share/games/minetest/games/minetest_game/mods/"
# From musescore-general-soundfont, MIT.
SOUNDFONT = "/usr/share/sounds/sf3/MuseScore_General_Full.sf3"
BLOCK = 64		# a note begins with the next block of the synthesizer, so that is where each is written
DRUMS, ORCHESTRA_DRUMS = (128, 0), (128, 48)


def mixed(*parts):
	"""Lays (start in seconds, volume, samples) over each other. Stereo parts make a stereo sound."""
	n = max(int(at * RATE) + x.shape[-1] for at, _, x in parts)
	is_stereo = any(x.ndim == 2 for _, _, x in parts)
	out = np.zeros((2, n) if is_stereo else n)
	for at, volume, x in parts:
		k = int(at * RATE)
		out[..., k:k + x.shape[-1]] += volume * x
	return out


def faded(x, seconds, out=0.05):
	"""The first seconds only."""
	x = x[..., :int(seconds * RATE)].copy()
	n = min(int(out * RATE), x.shape[-1])
	x[..., -n:] *= np.linspace(1, 0, n) ** 2
	return x


@functools.lru_cache(None)
def recording(name, speed=1.0):
	"""As it was recorded, its loudest sample at 1. name: "tnt/tnt_explode"."""
	mod, name = name.split("/")
	path = f"{RECORDINGS}{mod}/sounds/{name}.ogg"
	rate = int(re.search(r"Rate: (\d+)", subprocess.run(["ogginfo", path], capture_output=True, text=True, check=True).stdout)[1])
	raw = subprocess.run(["oggdec", "-Q", "-R", "-o", "-", path], capture_output=True, check=True).stdout
	x = np.frombuffer(raw, "<i2") / 32768.0		# all are mono
	x = at_speed(x, speed * rate / RATE)
	return x / np.abs(x).max()


def at_speed(x, speed):
	if speed == 1:
		return x
	return np.interp(np.arange(int(len(x) / speed)) * speed, np.arange(len(x)), x)


class Instruments:
	"""The recorded instruments, played one note at a time."""

	def __init__(self):
		self.lib = ctypes.CDLL("libfluidsynth.so.3")
		self.lib.new_fluid_settings.restype = self.lib.new_fluid_synth.restype = ctypes.c_void_p
		settings = ctypes.c_void_p(self.lib.new_fluid_settings())
		for key, value in {"midi-channels": 64, "reverb.active": 0, "chorus.active": 0, "dynamic-sample-loading": 1}.items():
			self.lib.fluid_settings_setint(settings, b"synth." + key.encode(), value)
		self.synth = ctypes.c_void_p(self.lib.new_fluid_synth(settings))
		self.channels = {}		# an instrument that no channel holds is unloaded, and loading one may take seconds
		self.font = self.lib.fluid_synth_sfload(self.synth, SOUNDFONT.encode(), 1)
		if self.font < 0:
			raise FileNotFoundError(SOUNDFONT)

	def note(self, sound, key, seconds, strength, ring):
		if sound not in self.channels:
			self.channels[sound] = len(self.channels)
			self.lib.fluid_synth_program_select(self.synth, self.channels[sound], self.font, *sound)
		channel = self.channels[sound]
		self.lib.fluid_synth_all_sounds_off(self.synth, -1)
		held, length = (int(t * RATE / BLOCK) * BLOCK for t in (seconds, seconds + ring))
		out = np.zeros((2, length), np.float32)
		left, right = (side.ctypes.data_as(ctypes.c_void_p) for side in out)
		self.lib.fluid_synth_noteon(self.synth, channel, key, strength)
		self.lib.fluid_synth_write_float(self.synth, held, left, 0, 1, right, 0, 1)
		self.lib.fluid_synth_noteoff(self.synth, channel, key)
		self.lib.fluid_synth_write_float(self.synth, length - held, left, held, 1, right, held, 1)
		return out.mean(0).astype(float)


INSTRUMENTS = Instruments()	# with the module, and so once for all processes that are forked later


@functools.lru_cache(None)
def note(sound, key, seconds=0.3, strength=100, ring=1.0):
	"""A note of a recorded instrument, its loudest sample at 1. sound: bank and number; key: a number, or "F#4"."""
	if isinstance(key, str):
		key = round(69 + 12 * np.log2(synth.pitch(key) / 440))
	x = INSTRUMENTS.note(sound, key, seconds, strength, ring)
	return x / max(np.abs(x).max(), 1e-6)


def drum(key, speed=1.0, kit=DRUMS, ring=0.8):
	return at_speed(note(kit, key, 0.1, 120, ring), speed)


def air(name, length, low, high, swell=0.5, sharp=0.2):
	"""Air that is cut: the noise rises and falls in pitch as the blade passes."""
	n = int(length * RATE)
	t = np.linspace(0, 1, n)
	x = synth.random(name).standard_normal(n)
	bands = [synth.filtered(x, f * 0.75, f * 1.35) for f in np.geomspace(low, high, 5)]
	centre = 4 * np.exp(-((t - swell) / 0.22) ** 2)
	out = sum(b * np.exp(-((centre - k) / 0.9) ** 2) for k, b in enumerate(bands)) * np.exp(-((t - swell) / sharp) ** 2)
	return out / np.abs(out).max()


def thud(start, end, length=0.2, decay=16):
	"""The weight below a blow."""
	return np.sin(2 * np.pi * synth.sweep(length, start, end, 10)) * synth.envelope(int(length * RATE), 0.001, 0.04, decay=decay)
