"""
Voices without words, so that they fit every language: a throat that hums, a mouth that shapes it, and the consonants of
lips, teeth and tongue. How somebody speaks follows from his temper.
"""
from collections import namedtuple
import numpy as np
import synth as s
from levels import finished
from synth import RATE

FRAME = 88		# samples between two looks at the mouth: 2 ms
FORMANTS = 5

# The resonances of the mouth for each vowel, in Hz for a grown woman. The fourth and fifth hardly move.
VOWELS = {"a": (860, 1450, 2850), "e": (560, 2050, 2800), "i": (330, 2500, 3200), "o": (520, 950, 2750), "u": (370, 1250, 2500)}
WIDTHS = np.array((80, 110, 160, 250, 300))

# Consonants. Each is a row of moments: seconds; voice, breath and hiss (0 to 1); the middle and width of the hiss; and the
# resonances, or None for those of the vowel that follows. A plosive shuts the mouth and bursts.
Sound = namedtuple("Sound", "seconds voice breath hiss middle width formants", defaults=(0, 0, 0, 3000, 1000, None))
CONSONANTS = {
	"": [], "h": [Sound(0.055, 0.05, 1.0)],
	"k": [Sound(0.045), Sound(0.014, 0, 0.2, 1.0, 2300, 700), Sound(0.030, 0.1, 0.8)],
	"t": [Sound(0.040), Sound(0.010, 0, 0.1, 1.0, 4700, 1800), Sound(0.022, 0.1, 0.7)],
	"p": [Sound(0.045, formants=(300, 800, 2300)), Sound(0.008, 0, 0.5, 0.8, 1000, 900), Sound(0.020, 0.1, 0.7)],
	"d": [Sound(0.035, 0.16, formants=(220, 1700, 2700)), Sound(0.007, 0.3, 0, 0.7, 4200, 1600)],
	"b": [Sound(0.040, 0.16, formants=(220, 850, 2300)), Sound(0.006, 0.4, 0, 0.4, 900, 800)],
	"s": [Sound(0.075, 0, 0, 0.75, 7300, 1900)], "sh": [Sound(0.080, 0, 0.1, 0.8, 3900, 1500)],
	"ch": [Sound(0.035), Sound(0.045, 0, 0.1, 0.9, 4100, 1500)], "f": [Sound(0.060, 0, 0.5, 0.25, 5500, 4000)],
	"m": [Sound(0.065, 0.42, formants=(260, 1050, 2200))], "n": [Sound(0.055, 0.42, formants=(260, 1600, 2600))],
	"y": [Sound(0.050, 0.75, formants=(300, 2450, 3150))], "w": [Sound(0.050, 0.7, formants=(310, 720, 2300))],
	"r": [Sound(0.024, 0.30, 0.05, formants=(370, 1500, 2100))]}

# press: how firmly the vocal cords close; breath: air beside the tone; range: how far the tune goes; pace: seconds for a
# syllable; onset and vowels: what comes to the lips; shake: how much the voice trembles; loud: dB beside the others.
Temper = namedtuple("Temper", "press breath range pace consonants vowels shake loud")
TEMPERS = {
	"proud": Temper(0.75, 0.05, 0.9, 0.130, "k t d r y".split() + [""], "aeoa", 0.004, 0),
	"shy": Temper(0.10, 0.45, 0.6, 0.145, "m n h f w".split(), "uiou", 0.012, -2.5),
	"calm": Temper(0.35, 0.15, 0.45, 0.165, "n r m y s".split(), "aoue", 0.003, -1),
	"clear": Temper(0.45, 0.03, 0.55, 0.155, "s t n k y".split() + [""], "iaea", 0.001, 0),
	"hearty": Temper(0.85, 0.08, 1.2, 0.115, "m b d w r h".split(), "aoua", 0.005, 1),
	"lively": Temper(0.60, 0.12, 1.5, 0.100, "p ch k y sh".split(), "aiei", 0.007, 0.5)}

# By portrait: the number in the tables, temper, pitch in Hz, and size of the mouth (a small one sounds brighter).
Speaker = namedtuple("Speaker", "id temper pitch size")
SPEAKERS = {
	"101_akane": Speaker(7, "proud", 330, 1.10),
	"120_vera": Speaker(25, "clear", 342, 1.07), "102_lumi": Speaker(19, "shy", 375, 1.17), "103_ren": Speaker(13, "calm", 178, 0.97), "104_mika": Speaker(15, "lively", 395, 1.18), "118_juno": Speaker(23, "hearty", 342, 1.13), "117_milo": Speaker(22, "calm", 252, 1.06),
	"105_sylva": Speaker(18, "calm", 300, 1.09),
	"114_nina": Speaker(5, "calm", 352, 1.15), "106_kai": Speaker(1, "proud", 215, 1.01), "113_haru": Speaker(4, "hearty", 236, 1.02), "107_yoru": Speaker(54, "calm", 318, 1.13), "108_gin": Speaker(21, "calm", 150, 0.92),
	"109_momo": Speaker(2, "shy", 410, 1.20),
	"116_suzu": Speaker(8, "proud", 385, 1.16), "110_toru": Speaker(3, "proud", 162, 0.94), "115_otto": Speaker(6, "calm", 138, 0.90), "111_noir": Speaker(49, "shy", 290, 1.08), "112_hana": Speaker(12, "lively", 430, 1.20), "119_enzo": Speaker(24, "lively", 262, 1.05)}


def smooth(track, seconds):
	n = max(1, int(seconds * RATE / FRAME)) | 1
	window = np.hanning(n + 2)[1:-1]
	padded = np.pad(track, [(n // 2, n // 2)] + [(0, 0)] * (track.ndim - 1), mode="edge")
	if track.ndim == 1:
		return np.convolve(padded, window / window.sum(), "valid")
	return np.stack([np.convolve(column, window / window.sum(), "valid") for column in padded.T], 1)


def resonance(f, formants):
	"""How strongly a mouth lets each frequency through. f, formants: one row for each moment."""
	out = np.ones_like(f)
	for k in range(FORMANTS):
		F, B = formants[:, k:k + 1], WIDTHS[k] * (1 + 0.15 * (formants[:, :1] > 700))
		top = F * F + B * B / 4
		out = out * top / np.sqrt(((f - F) ** 2 + B * B / 4) * ((f + F) ** 2 + B * B / 4))
	return out * np.exp(0.55 * np.minimum(f / 5000, 1.8) ** 2)	# for the resonances above the fifth


def speak(who, syllables, tune, name, press=0, breath=0, loud=None):
	"""
	syllables: (consonant, vowels, seconds); the mouth glides from vowel to vowel. tune: pitches over the whole course,
	against the speaker's own.
	"""
	temper = TEMPERS[who.temper]
	press, breath = np.clip(temper.press + press, 0, 1), temper.breath + breath
	random = s.random(name)
	rows = []		# voice, breath, hiss, middle, width, five resonances
	for consonant, vowels, length in syllables:
		def mouth(formants):
			return [*(F * who.size for F in formants), 3950 * who.size, 4900 * who.size]
		for sound in CONSONANTS[consonant]:
			row = [sound.voice, sound.breath, sound.hiss, sound.middle * who.size, sound.width, *mouth(sound.formants or VOWELS[vowels[0]])]
			rows += [row] * max(1, round(sound.seconds * RATE / FRAME))
		count = max(len(vowels), round(length * RATE / FRAME))
		for k in range(count):
			at = k / count * (len(vowels) - 1)
			a, b = VOWELS[vowels[int(at)]], VOWELS[vowels[min(int(at) + 1, len(vowels) - 1)]]
			glide = at % 1
			body = (1 - 0.25 * k / count)
			rows.append([body, breath * (0.35 + 0.3 * k / count), 0, 3000, 1000, *mouth([x + (y - x) * glide for x, y in zip(a, b)])])
	tracks = np.array(rows)
	fade = np.minimum(1, np.arange(len(tracks))[::-1] / (0.07 * RATE / FRAME))
	tracks[:, :3] *= fade[:, None]
	formants, voiced = smooth(tracks[:, 5:], 0.035), smooth(tracks[:, 0], 0.012)
	airs, hiss = smooth(tracks[:, 1], 0.008), smooth(tracks[:, 2], 0.004)
	out = tone(who, temper, press, tune, formants, voiced, random)
	out += noise(formants, airs * (0.22 + 0.5 * breath), hiss * 0.5, tracks[:, 3], tracks[:, 4], random)
	return brighten(out)


def brighten(x):
	"""As close as a microphone stands: what is above 2 kHz comes forward."""
	f = np.fft.rfftfreq(len(x), 1 / RATE)
	return np.fft.irfft(np.fft.rfft(x) * (1 + 1.6 / (1 + (3500 / np.maximum(f, 1)) ** 4)), len(x))


def tone(who, temper, press, tune, formants, voiced, random):
	"""The overtones of the vocal cords, each as loud as the mouth lets it through."""
	frames = len(formants)
	n = frames * FRAME
	t = np.linspace(0, 1, frames)
	drift = smooth(random.standard_normal(frames), 0.05) * temper.shake * 5 + smooth(random.standard_normal(frames), 0.006) * 0.006
	vibrato = 0.008 * np.sin(2 * np.pi * 5.6 * t * n / RATE) * np.clip(t * n / RATE * 4 - 1, 0, 1)
	f = who.pitch * np.interp(t, np.linspace(0, 1, len(tune)), tune) * (1 + drift + vibrato)
	overtones = np.arange(1, int(9500 / f.min()) + 1)
	frequencies = f[:, None] * overtones
	# Pressed cords close with a snap: their overtones fall off more slowly. Relaxed ones are nearly a pure tone.
	slope = (overtones ** -(1.3 - 0.8 * press))[None, :] * (1 + (0.9 - press) * (overtones == 1))
	gain = slope * resonance(frequencies, formants) * (frequencies < 9500) * (voiced * (1 + smooth(random.standard_normal(frames), 0.006) * 0.12))[:, None]
	at = np.arange(n) / FRAME
	phase = 2 * np.pi * np.cumsum(np.interp(at, np.arange(frames), f)) / RATE
	out = np.zeros(n)
	for k, h in enumerate(overtones):
		out += np.interp(at, np.arange(frames), gain[:, k]) * np.sin(h * phase)
	return out


def noise(formants, airs, hiss, middle, width, random):
	"""Breath through the mouth, and what hisses at the teeth."""
	frames, size = len(formants), 512
	n = frames * FRAME
	f = np.fft.rfftfreq(size, 1 / RATE)[None, :]
	hop = 2		# frames
	x = random.standard_normal(n + 2 * size)
	out = np.zeros(n + 2 * size)
	window = np.hanning(size)
	starts = np.arange(0, frames, hop)
	blocks = np.stack([x[k * FRAME:k * FRAME + size] for k in starts]) * window
	shape = airs[starts, None] * resonance(np.repeat(f, len(starts), 0), formants[starts]) * np.minimum(1, f / 900) / 2
	shape = shape + hiss[starts, None] * np.exp(-((f - middle[starts, None]) / width[starts, None]) ** 2) * 3
	for k, block in zip(starts, np.fft.irfft(np.fft.rfft(blocks) * shape, size)):
		out[k * FRAME:k * FRAME + size] += block
	return out[size // 2:size // 2 + n] * FRAME * hop / size


# ---- cries ----------------------------------------------------------------------------------------------------------

# By temper: syllables (consonant, vowels, seconds). Each cry has several takes, or one word would be heard all evening.
CRIES = {
	"proud": {"attack1": ("t ea .16", "h a .18", "y a .17"), "attack2": ("d oa .24", "s ei .26", "t o .2"), "skill": ("k a .10, d oa .5",), "hit1": ("k u .10", "n u .12"), "hit2": ("k ua .17", " ae .18"), "die": ("k ua .3,  ou .55",), "win": ("y oa .16, h a .12, h ae .34",)},
	"shy": {"attack1": ("h ei .17", "y a .16", "f u .16"), "attack2": ("m iea .26", "h ua .24", "n ea .24"), "skill": ("m u .16, m ia .5",), "hit1": ("h i .11", "m u .12"), "hit2": ("h ia .20", "w au .22"), "die": ("h ia .3, n uu .6",), "win": ("m ui .2, f u .12, f ui .3",)},
	"calm": {"attack1": ("s a .15", "h a .15", "s ei .16"), "attack2": ("n oa .24", "r ea .22", "s oa .23"), "skill": ("n a .18, r eo .5",), "hit1": ("n u .11", "h u .11"), "hit2": ("m ao .19", "n u .18"), "die": ("n ao .35, h uu .55",), "win": ("m u .16, n ao .42",)},
	"clear": {"attack1": ("s ia .16", "t i .15", "k ia .15"), "attack2": ("s iea .25", "t ia .24", "y iea .25"), "skill": ("s i .16, t ia .55",), "hit1": ("n i .10", "s u .10"), "hit2": ("n ia .18", "s iu .19"), "die": ("n ia .35, s iu .6",), "win": ("n i .16, t i .12, y ia .42",)},
	"hearty": {"attack1": ("h oa .17", "d a .16", "w a .18"), "attack2": ("d oa .25", "b ao .24", "r a .26"), "skill": ("h o .12, b oa .52",), "hit1": ("b u .11", "w o .12"), "hit2": ("b uo .20", "w ao .21"), "die": ("m ao .3, m uu .6",), "win": ("w a .13, h a .12, h a .12, h oa .4",)},
	"lively": {"attack1": ("ch a .13", "p ia .14", "y a .15"), "attack2": ("k ia .22", "ch ea .22", "y oi .22"), "skill": ("y a .12, p a .10, ch aia .5",), "hit1": ("p u .09", " a .12"), "hit2": ("k iau .2", " auo .2"), "die": ("w aua .35,  euu .55",), "win": ("y a .12, ch a .12, p ia .14, ch ia .4",)}}
TUNES = {"attack1": (0.95, 1.3, 1.05), "attack2": (1.0, 1.42, 1.35, 0.95), "skill": (0.92, 1.1, 1.48, 1.42, 1.05), "hit1": (1.35, 1.1, 0.85), "hit2": (1.5, 1.2, 0.85), "die": (1.45, 1.25, 1.0, 0.72), "win": (1.0, 1.25, 1.1, 1.45, 1.35)}
PRESS = {"attack1": 0.2, "attack2": 0.25, "skill": 0.3, "hit1": 0.1, "hit2": 0.1, "die": -0.1, "win": 0}


def read(text):
	"""Syllables of "k a .10, d oa .5"."""
	out = []
	for syllable in text.split(","):
		*consonant, vowels, length = syllable.split()
		out.append((consonant[0] if consonant else "", vowels, float(length)))
	return out


def cry(name, kind, text, take):
	who = SPEAKERS[name]
	temper = TEMPERS[who.temper]
	tune = [1 + (p - 1) * (0.6 + 0.5 * temper.range) * (1 + 0.05 * take) for p in TUNES[kind]]
	return speak(who, read(text), tune, f"{name}{kind}{take}", PRESS[kind], 0.1 if kind.startswith("hit") else 0)


def line(name, number):
	"""A sentence: syllables on a falling melody, with a pause for breath. Greetings ask, tell, laugh or are surprised."""
	who = SPEAKERS[name]
	temper = TEMPERS[who.temper]
	random = s.random(f"{name}{number}")
	count = round(random.uniform(0.75, 1.15) * (1.15 / temper.pace)) if name != "108_gin" else 2
	syllables, tune = [], []
	for k in range(count):
		is_last = k == count - 1
		length = temper.pace * random.uniform(0.75, 1.15) * (2.2 if is_last else 1)
		vowels = str(random.choice(list(temper.vowels + "aeiou"))) + (str(random.choice(list("aiou"))) if is_last or random.random() < 0.2 else "")
		syllables.append((str(random.choice(temper.consonants + ["n", "k", "r", "m"])), vowels, length * 0.72))
		if k == count // 2 and count > 5:	# a breath
			syllables.append(("h", "a", 0.01))
		accent = random.choice((-0.12, 0, 0, 0.16)) * temper.range
		tune.append(1.10 - 0.17 * k / count + accent)
	tune += [tune[-1] * (1 + (0.25 if number % 2 else -0.16) * (0.5 + 0.5 * temper.range))]
	return speak(who, syllables, tune, f"{name}{number}")


LOUDNESS = -10.0	# of a file's loudest tenth of a second
NAMES = [f"{name}/{sound}" for name, who in SPEAKERS.items() for sound in (*CRIES[who.temper], *(f"{who.id}_lobby_greeting{k}" for k in range(1, 5)), f"{who.id}_lobby_chargacha")]


def make(name):
	name, sound = name.split("/")
	temper = SPEAKERS[name].temper
	if sound in CRIES[temper]:
		takes = [cry(name, sound, text, take) for take, text in enumerate(CRIES[temper][sound])]
	else:
		takes = [line(name, 5 if sound.endswith("chargacha") else int(sound[-1]))]
	return finished(takes, LOUDNESS + TEMPERS[temper].loud, 0.08)
