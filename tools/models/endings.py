"""
How a victory shows: winners cheer, come to rest and cheer again. They are seen in a row, so each does it in her own time.
"""
import random
from habits import TEMPERS, hands, shifted
from motion import Clip, mirrored, pose

SEED = 32	# of those that were tried, the one with which pupils of the same temper differ most
DOWN_FOOT = dict(hip=(0.022, -0.010, 0), hip_turn=(2, 16, -5), knees=-0.2, right_foot=(-0.030, 0.015, -0.13), right_foot_turn=(42, 16, 0))


class Moments:
	"""Poses and faces one after another, with pauses of somebody's own."""

	def __init__(self, who, mood):
		self.chance, self.temper = random.Random(f"{who}{SEED}"), TEMPERS[mood]
		self.time, self.keys = 0.0, []

	def go(self, seconds, hold, p, face):
		self.time += seconds * self.temper.pace
		self.keys.append((self.time, p, face))
		if hold:
			self.time += hold * self.temper.pace * self.chance.uniform(0.7, 1.5)
			self.keys.append((self.time, p, face))

	def clip(self, name, **how):
		clip = Clip(name, round(self.time * 30) / 30, True, **how)
		for at, p, face in self.keys[:-1]:
			clip.key(at, p).face(at, **face)
		return clip


def tilted(p, channel, *more):
	return {channel: tuple(a + b for a, b in zip(p[channel], more))}


def win_idle(who, mood, cheer, rest, glad):
	"""From the cheer, which is also the last pose of the victory, to the weapon at rest and back."""
	feet = {name: value for name, value in cheer.items() if "foot" in name or name in ("hip", "hip_turn", "knees")}
	if cheer["right_foot"][1] > 0.1:	# nobody stands on one leg for long
		feet.update(DOWN_FOOT)
	ease = pose(rest, **feet, chest=tuple((a + b) / 2 for a, b in zip(rest["chest"], cheer["chest"])))
	side, other = shifted(ease)
	m = Moments(who, mood)
	temper, smile = m.temper, dict(MouthSmile02=1.1)
	laugh = dict(FaceSmile=1, MouthSmile=1)
	look = side * m.chance.choice((1, -1))

	m.go(0, 0.5, cheer, glad)
	times, lift = dict(lively=(3, 0.07), proud=(2, 0.035), shy=(1, 0.030), calm=(1, 0.022))[mood]
	for k in range(times):
		sway = (-1) ** k
		low = pose(cheer, **tilted(cheer, "hip", 0, -lift, 0), **tilted(cheer, "chest", 4, 0, 0))
		high = pose(cheer, **tilted(cheer, "hip", 0, lift, 0), **tilted(cheer, "chest", -5, 0, 4 * sway), **tilted(cheer, "head", -4, 0, 5 * sway))
		for hand in ("right", "left"):
			if cheer[hand][1] > 0.1:	# what is held up goes higher
				high = {**high, **tilted(cheer, hand, 0.03 * sway, 0.10, 0)}
		m.go(0.22, 0, low, glad)
		m.go(0.22, 0.10, high, glad)
	m.go(0.3, 0.6, cheer, glad)
	def rests():
		m.go(0.8, m.chance.uniform(0.3, 3), pose(other, head=(2, 0, -0.6 * temper.tilt)), smile)

	def looks():
		m.go(0.6, 1.1, pose(other, **tilted(other, "chest", 0, 0.3 * look * temper.look, 0), head=(temper.chin, look * temper.look, temper.tilt)), laugh if mood != "calm" else smile)

	def shows_temper():
		if mood == "lively":	# never quite still
			for k in range(4):
				m.go(0.35, 0.02, pose(ease, **tilted(ease, "hip", 0.024 * (-1) ** k, -0.006, 0), **tilted(ease, "chest", 0, 0, 6 * (-1) ** k), head=(-2, 0, 9 * (-1) ** k)), laugh)
		elif mood == "shy":
			m.go(0.7, 1.2, pose(ease, **tilted(ease, "chest", 4, 0, 0), head=(17, -5 * look, -5)), dict(FaceShy=0.8, MouthSmile=0.6))
		elif mood == "proud":
			m.go(0.6, 1.0, pose(ease, **tilted(ease, "chest", -6, 0, 0), head=(-9, -6 * look, 4)), dict(FaceSerious=0.3, MouthSmile=1.2))
		else:
			m.go(0.9, 1.3, pose(ease, **tilted(ease, "chest", 2, 0, 0), head=(9, -4 * look, 0)), dict(Blink=1, MouthSmile02=1))

	for act in m.chance.sample([rests, looks, shows_temper], 3):	# two of the same temper would else look like copies
		act()
	m.go(0.6, 0, cheer, glad)
	return m.clip("WinIdle")
