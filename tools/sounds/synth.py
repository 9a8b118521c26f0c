"""Tones, noises and a room, computed with numpy. Everything is an array of samples between -1 and 1."""
import zlib
import numpy as np

RATE = 44100
TABLE = 2048
_tables = {}


def seconds(length):
	return np.arange(int(length * RATE)) / RATE


def random(name):
	"""Chance that is the same in every run."""
	return np.random.default_rng(zlib.crc32(name.encode()))


def pitch(name):
	"""Frequency of a note such as F#4."""
	step = {"C": -9, "D": -7, "E": -5, "F": -4, "G": -2, "A": 0, "B": 2}[name[0]]
	step += name.count("#") - name[1:].count("b")
	return 440.0 * 2 ** ((step + 12 * (int(name[-1]) - 4)) / 12)


def wave(phase, slope, count, odd=False):
	"""A tone of `count` overtones that fall off with `slope`, read at the phase (in turns)."""
	key = (round(slope, 2), count, odd)
	if key not in _tables:
		x = 2 * np.pi * np.arange(TABLE) / TABLE
		table = sum(np.sin(k * x) / k ** slope for k in range(1, count + 1, 2 if odd else 1))
		_tables[key] = np.append(table, table[0]) / np.abs(table).max()
	at = (phase % 1.0) * TABLE
	low = at.astype(int)
	table = _tables[key]
	return table[low] + (table[low + 1] - table[low]) * (at - low)


def overtones(frequency, most):
	return int(max(1, min(most, 9000 / frequency)))


def envelope(n, attack, release, hold=None, decay=0.0):
	"""Rises, sinks exponentially by `decay` a second and is faded out at the end."""
	t = np.arange(n) / RATE
	e = np.minimum(1, t / max(attack, 1e-4)) * np.exp(-decay * t)
	out = int(release * RATE)
	if out > 0:
		out = min(out, n)
		e[-out:] *= 0.5 + 0.5 * np.cos(np.pi * np.arange(out) / out)
	return e


def filtered(x, low=0.0, high=20000.0, soft=0.35):
	"""Keeps what lies between two frequencies, with soft edges."""
	n = len(x)
	f = np.fft.rfftfreq(n, 1 / RATE)
	gain = np.ones_like(f)
	with np.errstate(divide="ignore"):
		octave = np.log2(np.maximum(f, 1e-3))
	if low > 0:
		gain *= 1 / (1 + np.exp(-(octave - np.log2(low)) / soft * 2))
	if high < 20000:
		gain *= 1 / (1 + np.exp((octave - np.log2(high)) / soft * 2))
	return np.fft.irfft(np.fft.rfft(x) * gain, n)


def noise(length, name, low=0.0, high=20000.0):
	x = filtered(random(name).standard_normal(int(length * RATE)), low, high)
	return x / max(np.abs(x).max(), 1e-6)


def sweep(length, start, end, curve=3.0):
	"""Phase of a tone that glides from one frequency to another."""
	t = np.linspace(0, 1, int(length * RATE))
	f = end + (start - end) * np.exp(-curve * t)
	return np.cumsum(f) / RATE


# ---- instruments: frequency, length in seconds -> samples ---------------------------------------------------------

def piano(f, length):
	"""Soft electric piano."""
	t = seconds(length + 0.9)
	tine = np.sin(2 * np.pi * f * 7 * t) * np.exp(-t * 11) * 0.20 * min(1, 500 / f)
	body = np.sin(2 * np.pi * f * t + (0.9 * np.exp(-t * 3.2) + 0.12) * np.sin(2 * np.pi * f * t))
	return (body + tine + 0.25 * np.sin(4 * np.pi * f * t) * np.exp(-4 * t)) * envelope(len(t), 0.004, 0.75, decay=1.2) * 0.55


def harp(f, length):
	t = seconds(max(length, 0.3) + 1.1)
	out = sum(np.sin(2 * np.pi * f * k * t + k) * np.exp(-t * (1.6 + 0.9 * k)) / k ** 1.25 for k in range(1, overtones(f, 9) + 1))
	return out * envelope(len(t), 0.002, 0.4) * 0.5


def bells(f, length):
	t = seconds(1.9)
	out = sum(a * np.sin(2 * np.pi * f * k * t) * np.exp(-t * d) for k, a, d in ((1, 1, 2.4), (2.76, 0.35, 5), (5.40, 0.16, 9), (0.5, 0.15, 3)) if f * k < 16000)
	return out * envelope(len(t), 0.001, 0.4) * 0.45


def _ensemble(f, length, attack, release, slope, most, vibrato=0.0035, voices=(-0.0035, 0.0, 0.0042)):
	t = seconds(length + release)
	out = 0
	for k, detune in enumerate(voices):
		shake = 1 + vibrato * np.sin(2 * np.pi * (5.1 + 0.3 * k) * t + k * 2) * np.minimum(1, t * 2.5)
		out = out + wave(np.cumsum(f * (1 + detune) * shake) / RATE + 0.31 * k, slope, overtones(f, most))
	return out / len(voices) * envelope(len(t), attack, release)


def strings(f, length):
	return _ensemble(f, length, 0.10, 0.28, 1.35, 14) * 0.8


def pad(f, length):
	return _ensemble(f, length, 0.45, 0.80, 1.9, 8, 0.002, (-0.005, 0.0, 0.006)) * 0.8


def staccato(f, length):
	"""Short strokes of the strings."""
	t = seconds(min(length, 0.20) + 0.12)
	return (wave(f * t, 1.2, overtones(f, 16)) + wave(f * 1.004 * t + 0.3, 1.2, overtones(f, 16))) * envelope(len(t), 0.012, 0.14, decay=5) * 0.55


def flute(f, length):
	t = seconds(length + 0.12)
	shake = 1 + 0.005 * np.sin(2 * np.pi * 5.3 * t) * np.clip(t * 2.5 - 0.4, 0, 1)
	phase = np.cumsum(f * shake) / RATE
	breath = random(f"breath{f:.0f}").standard_normal(len(t)) * 0.012
	return (np.sin(2 * np.pi * phase) + 0.22 * np.sin(4 * np.pi * phase) + 0.07 * np.sin(6 * np.pi * phase) + breath) * envelope(len(t), 0.055, 0.11) * 0.62


def brass(f, length):
	"""Opens up after the tongue's stroke."""
	t = seconds(length + 0.12)
	shake = 1 + 0.003 * np.sin(2 * np.pi * 5 * t) * np.clip(t * 3 - 0.6, 0, 1)
	out = 0
	for detune in (-0.002, 0.0025):
		phase = np.cumsum(f * (1 + detune) * shake) / RATE
		bright = (np.clip(t / 0.07, 0, 1) * np.exp(-t * 0.9))
		out = out + wave(phase, 2.0, overtones(f, 8)) * (1 - bright) + wave(phase, 0.95, overtones(f, 14)) * bright
	return out * envelope(len(t), 0.030, 0.11) * 0.42


def bass(f, length):
	t = seconds(length + 0.06)
	return (np.sin(2 * np.pi * f * t) + 0.45 * wave(f * t, 1.6, overtones(f, 8)) * np.exp(-t * 4)) * envelope(len(t), 0.006, 0.06, decay=1.2) * 0.75


def plucked_bass(f, length):
	t = seconds(min(length, 0.9) + 0.15)
	return (np.sin(2 * np.pi * f * t) + 0.4 * np.sin(4 * np.pi * f * t) * np.exp(-t * 7) + 0.15 * np.sin(6 * np.pi * f * t) * np.exp(-t * 12)) * envelope(len(t), 0.004, 0.12, decay=2.6) * 0.85


def kick(f=0, length=0):
	n = 0.34
	return np.sin(2 * np.pi * sweep(n, 150, 46, 9)) * envelope(int(n * RATE), 0.001, 0.1, decay=9) + 0.12 * noise(n, "kick", 1500, 6000) * envelope(int(n * RATE), 0.001, 0.05, decay=90)


def snare(f=0, length=0):
	n = 0.28
	e = int(n * RATE)
	return 0.55 * noise(n, "snare", 900, 9000) * envelope(e, 0.001, 0.1, decay=17) + 0.5 * np.sin(2 * np.pi * sweep(n, 240, 175, 8)) * envelope(e, 0.001, 0.1, decay=22)


def hat(f=0, length=0):
	return 0.34 * noise(0.09, "hat", 7000) * envelope(int(0.09 * RATE), 0.001, 0.02, decay=55)


def shaker(f=0, length=0):
	return 0.24 * noise(0.12, "shaker", 5000, 12000) * envelope(int(0.12 * RATE), 0.030, 0.05, decay=20)


def cymbal(f=0, length=0):
	n = 2.2
	return 0.40 * noise(n, "cymbal", 3500) * envelope(int(n * RATE), 0.002, 0.6, decay=2.4)


def drum(f=0, length=0):
	"""A large skin drum."""
	n = 0.7
	e = int(n * RATE)
	return np.sin(2 * np.pi * sweep(n, 130, 68, 7)) * envelope(e, 0.002, 0.2, decay=6) + 0.25 * noise(n, "drum", 150, 1200) * envelope(e, 0.001, 0.1, decay=26)


# ---- room ---------------------------------------------------------------------------------------------------------

def room(stereo, length=1.9, amount=0.25, dark=5200, around=False):
	"""
	Reverberation. With `around` the sound of the end rings on into the beginning, so a loop has no seam.
	"""
	n = int(length * RATE)
	t = np.arange(n) / RATE
	out = []
	total = stereo.shape[1] if around else stereo.shape[1] + n
	for side, channel in enumerate(stereo):
		tail = filtered(random(f"room{side}").standard_normal(n), 180, dark) * np.exp(-t * 6.2 / length) * np.minimum(1, t / 0.018)
		tail /= np.sqrt(np.sum(tail ** 2))
		wet = np.fft.irfft(np.fft.rfft(channel, total) * np.fft.rfft(tail, total), total)
		out.append(np.pad(channel, (0, total - len(channel))) + amount * wet)
	return np.array(out)


def level(x, peak=0.85):
	return x * (peak / max(np.abs(x).max(), 1e-6))


def loudness(x, window=0.2):
	"""How loud the loudest moment seems, in dB: ears hear less of the lows and more of what is above 2 kHz."""
	n = int(window * RATE)
	mono = np.pad(np.mean(x, axis=0), (0, n))
	f = np.maximum(np.fft.rfftfreq(len(mono), 1 / RATE), 1)
	heard = np.fft.irfft(np.fft.rfft(mono) / (1 + (38 / f) ** 2) * (1 + 0.585 / (1 + (1500 / f) ** 4)), len(mono))
	power = np.cumsum(heard ** 2)
	return 10 * np.log10(np.max(power[n:] - power[:-n]) / n + 1e-12)


def balanced(x, target, peak=0.85):
	"""As loud as the others of its kind. What is short and sharp stays below: its peaks set the limit."""
	x = level(x, peak)
	return x * min(1, 10 ** ((target - loudness(x)) / 20))
