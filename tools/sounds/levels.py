"""How loud a finished sound is, and in which room."""
import numpy as np
import synth
from synth import RATE


def weighted(x):
	"""As ears hear it (ITU-R BS.1770)."""
	f = np.maximum(np.fft.rfftfreq(x.shape[-1], 1 / RATE), 1)
	return np.fft.irfft(np.fft.rfft(x) / (1 + (38 / f) ** 2) * (1 + 0.585 / (1 + (1500 / f) ** 4)), x.shape[-1])


def loudness(x, window=0.1):
	"""LUFS of the loudest tenth of a second. A mono sound comes out of both loudspeakers."""
	n = int(window * RATE)
	power = weighted(np.pad(np.atleast_2d(x), ((0, 0), (n, n)))) ** 2
	power = np.cumsum(power.sum(0) * (2 if x.ndim == 1 else 1))
	return 10 * np.log10(np.max(power[n:] - power[:-n]) / n + 1e-12) - 0.69


def levelled(x, target, peak=0.89):
	"""As loud as asked for. What is too sharp for that is pressed together, as a drum's recording would be."""
	x = x / np.abs(x).max()
	for _ in range(12):
		x = x * 10 ** ((target - loudness(x)) / 20)
		if np.abs(x).max() <= peak:
			return x
		x = peak * np.tanh(x / peak)
	return x * min(1, peak / np.abs(x).max())


def trimmed(sound):
	"""Without the last whisper of the room, which would only hold a player's channel."""
	loud = np.flatnonzero(np.abs(sound) > 0.003 * np.abs(sound).max())
	sound = sound[:loud[-1] + 1].copy()
	sound[-400:] *= np.linspace(1, 0, 400)
	return sound


def finished(takes, target, room=0.12):
	"""Takes of one sound, in the room that all sounds share, one after the other."""
	takes = [levelled(trimmed(synth.room(np.array([take]), 0.6, room)[0]), target) for take in takes]
	length = max(map(len, takes))
	return np.array([np.concatenate([np.pad(take, (0, length - len(take))) for take in takes])]), len(takes)
