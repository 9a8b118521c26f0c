#!/usr/bin/python3
"""
Judges a recording of the game: which music is heard, how loud all is beside it, what clips, and where nothing is heard.

	build/dev/dravix --sound heard.wav      play, and quit
	tools/sounds/listen.py heard.wav [FROM TO]

FROM and TO are seconds. The music is found in the recording and taken out of it, so that blows and voices can be compared with
what plays below them. The tool looks for the game's sounds in build/dev, or else in build/release.
"""
import subprocess
import sys
from pathlib import Path

sys.path.insert(0, str(Path(__file__).resolve().parent.parent / "music"))
import numpy as np
from orchestra import RATE, lufs, loudness

BLOCK = 2 * RATE		# music is looked for in pieces of two seconds
COARSE = 8				# and first in every eighth sample
MOMENT = RATE // 10
BLOW = 6				# dB that a blow must have above the music
QUIETEST = 0.25			# of its file's loudness: anything below is not this blow


def recorded(path):
	raw = np.memmap(path, "<i2", "r", 44)
	return raw[:len(raw) // 2 * 2].reshape(-1, 2).T / np.float32(32768)


def decoded(path):
	raw = subprocess.run(["oggdec", "-Q", "-R", "-o", "-", str(path)], capture_output=True, check=True).stdout
	return np.frombuffer(raw, "<i2") / np.float32(32768)


def coarse(x):
	"""What is left of a sound below 2.7 kHz."""
	return x[:len(x) // COARSE * COARSE].reshape(-1, COARSE).mean(1)


class Piece:
	def __init__(self, path):
		self.name, self.sound = path.stem, decoded(path).reshape(-1, 2).T
		middle = coarse(self.sound.mean(0))
		self.power = np.mean(middle ** 2)
		self.size = 1 << (len(middle) + BLOCK // COARSE - 1).bit_length()
		self.spectrum = np.fft.rfft(np.resize(middle, len(middle) + BLOCK // COARSE), self.size)		# a loop goes on

	def part(self, at, length):
		return np.take(self.sound, np.arange(at, at + length), axis=1, mode="wrap")

	def find(self, block):
		"""How alike it is at its best place, and that place."""
		match = np.fft.irfft(self.spectrum * np.conj(np.fft.rfft(block, self.size)), self.size)
		at = int(match.argmax())
		return match[at] / np.sqrt(np.sum(block ** 2) * self.power * len(block) + 1e-12), at * COARSE

	def gain(self, block, at):
		"""How loud it plays there, and how much of the block it is."""
		part = self.part(at, block.shape[1])
		gain = np.sum(part * block) / (np.sum(part ** 2) + 1e-9)
		return gain, gain * np.sqrt(np.sum(part ** 2) / (np.sum(block ** 2) + 1e-9))

	def refine(self, block, at):
		return max(range(at - COARSE, at + COARSE + 1), key=lambda place: self.gain(block, place)[0])


def find_music(heard, pieces):
	"""The piece, its place and its gain in each block; None where there is none."""
	found, last = [], None
	for start in range(0, heard.shape[1] - BLOCK + 1, BLOCK):
		block, now = heard[:, start:start + BLOCK], None
		if last is not None:
			piece, at = last[0], (last[1] + BLOCK) % last[0].sound.shape[1]
			gain, share = piece.gain(block, at)
			if share > 0.08 and gain > 0.02:
				now = piece, at, gain
		if now is None and np.abs(block).max() > 0.003:
			(share, at), piece = max(((p.find(coarse(block.mean(0))), p) for p in pieces), key=lambda f: f[0][0])
			if share > 0.25:
				at = piece.refine(block, at)
				gain = piece.gain(block, at)[0]
				now = (piece, at, gain) if gain > 0.1 else None		# what is fainter is chance
		found.append(now)
		last = now
	return found


def without_music(heard, found):
	music = np.zeros_like(heard)
	for k, now in enumerate(found):
		if now is not None:
			piece, at, gain = now
			music[:, k * BLOCK:(k + 1) * BLOCK] = gain * piece.part(at, BLOCK)
	return music, heard - music


def clock(seconds):
	return f"{int(seconds) // 60}:{seconds % 60:04.1f}"


def moments(samples, gap):
	"""First and last of each group."""
	if len(samples):
		for group in np.split(samples, np.flatnonzero(np.diff(samples) > gap) + 1):
			yield group[0], group[-1]


def level(x):
	"""LUFS of each tenth of a second."""
	return 10 * np.log10(loudness(x, MOMENT / RATE) + 1e-12) - 0.691


def starts(effects, clips):
	"""When each of these sounds begins, by its first moments."""
	middle, moment = coarse(effects.mean(0)), MOMENT // COARSE
	size = 1 << (len(middle) + moment).bit_length()
	spectrum = np.fft.rfft(middle, size)
	power = np.cumsum(np.pad(middle ** 2, (1, moment)))
	local = power[moment:][:len(middle)] - power[:len(middle)]
	found = []
	for name, take in clips:
		take = coarse(take)
		match = np.fft.irfft(spectrum * np.conj(np.fft.rfft(take, size)), size)[:len(middle)]
		energy = np.sum(take ** 2)
		alike = match / np.sqrt(energy * local + 1e-9)
		for first, last in moments(np.flatnonzero((alike > 0.5) & (match > QUIETEST * energy)), moment):
			best = first + int(alike[first:last + 1].argmax())
			found.append((best * COARSE, alike[best], name))
	# Two takes of one sound are alike: the best one stays.
	found.sort(key=lambda f: -f[1])
	kept = []
	for at, alike, name in found:
		if all(abs(at - other) > MOMENT // 2 for other, _ in kept):
			kept.append((at, name))
	return sorted(kept)


def takes_of(path, length):
	sound = decoded(path)
	count = next((int(chr(c)) for c in path.read_bytes()[:4096].partition(b"TAKES=")[2][:1]), 1)
	for take in np.split(sound[:len(sound) // count * count], count):
		yield path.stem, take[:length]


def main():
	if len(sys.argv) not in (2, 4):
		sys.exit(__doc__)
	root = Path(__file__).resolve().parents[2] / "build"
	content = next((root / kind / "content" for kind in ("dev", "release") if (root / kind / "content/music").exists()), None)
	if content is None:
		sys.exit("The game's sounds are not made yet: cmake --build --preset dev --target content")
	begin, end = map(float, sys.argv[2:] or (0, 1e9))
	heard = np.array(recorded(sys.argv[1])[:, int(begin * RATE):int(min(end, 1e6) * RATE)])
	pieces = [Piece(path) for path in sorted((content / "music").glob("*.ogg"))]
	found = find_music(heard, pieces)
	music, effects = without_music(heard, found)
	names = [now[0].name if now else None for now in found]

	print("from     to       music               LUFS  all  loudest")
	edges = [0, *(k for k in range(1, len(names)) if names[k] != names[k - 1]), len(names)]
	for first, last in zip(edges, edges[1:]):
		part = slice(first * BLOCK, last * BLOCK)
		own = f"{lufs(loudness(music[:, part])):6.1f}" if names[first] else "     -"
		print(f"{clock(begin + first * 2):8} {clock(begin + last * 2):8} {names[first] or '-':16} {own} {lufs(loudness(heard[:, part])):6.1f} {level(heard[:, part]).max():6.1f}")

	print(f"\nThe highest sample is at {20 * np.log10(np.abs(heard).max() + 1e-9):.1f} dB of full scale.")
	clips = None
	for first, last in moments(np.flatnonzero((np.abs(heard) > 0.9999).any(0)), 0.3 * RATE):
		clips = clips or [clip for kind in ("battle", "ui", "voice") for path in sorted((content / "sounds/source" / kind).rglob("*.ogg")) for clip in takes_of(path, RATE // 2)]
		part = effects[:, max(0, first - 2 * MOMENT):last + 4 * MOMENT].mean(0)

		def likeness(clip):
			size = len(part) + len(clip)
			return np.fft.irfft(np.fft.rfft(part, size) * np.conj(np.fft.rfft(clip, size)), size).max() / np.sqrt(np.sum(clip ** 2) + 1e-9)
		print(f"{clock(begin + first / RATE)}  clips; loudest there: {max((likeness(clip), name) for name, clip in clips)[1]}")

	for first, last in moments(np.flatnonzero(level(heard) < -60), 1):
		if last - first >= 5:
			print(f"{clock(begin + first / 10)}  silent for {(last - first + 1) / 10:.1f} s")

	blows = starts(effects, [clip for path in sorted((content / "sounds/source/battle").glob("*.ogg")) for clip in takes_of(path, MOMENT)])
	above = []
	for at, name in blows:
		part = slice(at, at + 2 * MOMENT)
		if name.startswith("hit") and part.stop <= music.shape[1] and np.abs(music[:, part]).max() > 0:
			blow = max(loudness(effects[:, at + k * MOMENT // 4:at + k * MOMENT // 4 + MOMENT])[0] for k in range(5))
			above.append((10 * np.log10(blow / (loudness(music[:, part], 2 * MOMENT / RATE)[0] + 1e-12)), at, name))
	if above:
		strong = sum(a >= BLOW for a, _, _ in above)
		print(f"\n{len(above)} blows: {100 * strong / len(above):.0f} % are {BLOW} dB above the music of their moment, half of them {np.median([a for a, _, _ in above]):.0f} dB or more.")
		for a, at, name in above:
			if a < BLOW:
				print(f"{clock(begin + at / RATE)}  {name} stands {a:.1f} dB above the music")


if __name__ == "__main__":
	main()
