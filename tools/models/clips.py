"""The movements of the figures, by the names of the states that play them."""
import numpy as np
from motion import REST, Clip, mirrored, pose


def rest_arms(weapon="down"):
	"""A hand with a weapon hangs so that the blade points past the leg."""
	return dict(right=(-0.50, -0.92, 0.06), right_grip=((-0.22, -0.55, 0.85), (-0.05, -0.9, -0.4)), right_fist=0.95)


STAND = pose(hip=(0.014, -0.008, 0), hip_turn=(0, 6, -2.5), chest=(1, -5, 4), head=(2, 3, 2),
	left=(0.44, -0.93, 0.10), left_fist=0.38, left_foot=(0.0, 0, -0.01), left_foot_turn=(0, 12, 0),
	right_foot=(-0.030, 0, 0.035), right_foot_turn=(0, -16, 0), **rest_arms())

GUARD = pose(hip=(0.0, -0.060, 0.0), hip_turn=(6, 32, 0), chest=(6, -12, 0), head=(2, 4, 0),
	left_foot=(0.045, 0, -0.160), left_foot_turn=(8, 52, 0), right_foot=(-0.03, 0, 0.150), right_foot_turn=(0, 4, 0), knees=0.15,
	right=(-0.30, -0.52, 0.62), right_grip=((0.20, 0.62, 0.75), (0.25, -0.35, 0.8)), right_elbow=(-0.8, -0.8, -0.3), right_fist=1,
	left=(0.58, -0.58, -0.12), left_grip=((-0.2, 0.5, 0.8), (0.4, -0.7, 0.3)), left_elbow=(0.9, 0.1, -0.8), left_fist=0.55)


def blink(clip, *times, **also):
	for t in times:
		clip.face(t - 0.07, **also).face(t, **{**also, "Blink": 1}).face(t + 0.04, **{**also, "Blink": 1}).face(t + 0.14, **also)
	return clip


def idle():
	c = Clip("Idle01", 4.0, True)
	c.key(0, STAND).key(2.0, STAND, hip=(0.018, -0.012, 0.0), head=(1, -2, 0), chest=(2, -3, 5))
	c.wave("chest", (1.6, 0, 0), 2).wave("hip", (0, 0.0030, 0), 2, 0.05).wave("right", (0.006, 0.016, 0.006), 2, -0.08).wave("left", (-0.006, 0.016, 0.008), 2, -0.10)
	return blink(c, 1.3, 3.1)


def battle_idle():
	c = Clip("BattleIdle", 1.6, True)
	c.key(0, GUARD)
	c.wave("hip", (0.0, 0.011, 0.004), 2).wave("chest", (2.2, 1.0, 0), 2, -0.10).wave("right", (0.0, 0.035, 0.010), 2, -0.17).wave("left", (0.0, 0.040, -0.010), 2, -0.20).wave("head", (-1.0, 0, 0), 2, -0.1)
	return blink(c, 0.9, FaceSerious=0.4)


def run():
	"""Two steps; feet roll from heel to toe and are thrown up behind."""
	c = Clip("Run", 0.60, True, wind=(0, 0.8, -7.5), lag=0.6)
	n = 12
	for k in range(n):
		p = k / n
		def foot(q):
			q %= 1.0
			if q < 0.36:
				s = q / 0.36
				return (0.30 - 0.62 * s, 0.0, np.interp(s, [0, 0.2, 0.6, 1], [-18, 0, 6, 48]))
			s = (q - 0.36) / 0.64
			lift = 0.30 * np.sin(np.pi * min(1, s * 1.15) ** 0.8) ** 1.2
			return (-0.32 + 0.62 * (0.5 - 0.5 * np.cos(np.pi * s)), lift, np.interp(s, [0, 0.25, 0.7, 1], [55, 78, 10, -18]))
		a, b = foot(p), foot(p + 0.5)
		sway = np.cos(2 * np.pi * p)	# +1 when the right foot is in front
		bounce = -0.055 - 0.026 * np.cos(4 * np.pi * (p - 0.09))
		c.key(0.60 * p, GUARD, hip=(0.010 * np.sin(2 * np.pi * (p - 0.05)), bounce, 0.0), hip_turn=(15, 12 * sway, 3 * np.sin(2 * np.pi * p)), chest=(9, -24 * sway - 8, 0), head=(4, 0, 0),
			right_foot=(0.035, a[1], a[0]), right_foot_turn=(a[2], 0, 0), left_foot=(-0.035, b[1], b[0]), left_foot_turn=(b[2], 0, 0), knees=0,
			right=(-0.62, -0.60, -0.42 - 0.10 * sway), right_grip=((-0.35, -0.15, -0.95), (-0.45, -0.8, 0.1)), right_elbow=(-0.7, 0.2, -0.8),
			left=(0.40 - 0.12 * sway, -0.52 + 0.12 * sway, 0.10 + 0.44 * sway), left_grip=((-0.3, 0.8, 0.3), (0, -0.2, 1)), left_elbow=(0.6, -0.5, -0.9), left_fist=0.8)
	c.event(0.02, "foot", "R").event(0.32, "foot", "L")
	return c.face(0, FaceSerious=0.5)


def slash_right():
	c = Clip("SlashR", 0.95)
	wind_up = pose(GUARD, hip=(-0.02, -0.085, -0.045), hip_turn=(0, -22, 0), chest=(0, -34, 4), head=(2, 6, 0), left_foot=(0.03, 0, -0.02), left_foot_turn=(0, 10, 0), right_foot=(-0.05, 0, -0.05), right_foot_turn=(0, -40, 0),
		right=(-0.62, 0.20, -0.30), right_grip=((-0.10, 0.75, -0.65), (-0.75, 0.5, 0.4)), right_elbow=(-0.9, 0.1, -0.4), left=(0.25, -0.15, 0.68), left_elbow=(0.9, -0.5, 0))
	hit = pose(GUARD, hip=(0.02, -0.115, 0.10), hip_turn=(12, 28, 0), chest=(10, 16, -3), head=(4, 0, 0), left_foot=(0.04, 0, -0.20), left_foot_turn=(38, 30, 0), right_foot=(-0.02, 0, 0.26), right_foot_turn=(0, 2, 0),
		right=(-0.10, -0.10, 0.92), right_grip=((0.30, 0.10, 0.95), (0.9, -0.2, 0.3)), right_elbow=(-0.7, -0.6, 0), left=(0.62, -0.42, -0.30), left_elbow=(0.9, 0.2, -0.8))
	past = pose(hit, hip=(0.03, -0.125, 0.12), hip_turn=(14, 44, 0), chest=(12, 34, -5), right=(0.42, -0.38, 0.62), right_grip=((0.85, -0.35, -0.30), (0.3, -0.5, 0.7)), left=(0.60, -0.50, -0.42))
	c.key(0, GUARD).key(0.24, wind_up).key(0.30, wind_up, right=(-0.66, 0.22, -0.36)).key(0.40, hit).key(0.50, past).key(0.62, past, right=(0.44, -0.42, 0.56)).key(0.95, GUARD)
	c.event(0.30, "swing").event(0.38, "effect", "slash").event(0.40, "attack")
	return c.face(0.2, FaceSerious=0.8).face(0.36, FaceAngry=0.9, MouthA=0.8).face(0.6, FaceAngry=0.6, MouthAngry=0.4).face(0.95, FaceSerious=0.4)


def win():
	c = Clip("Win", 2.2)
	end = pose(STAND, hip=(-0.018, -0.010, 0), hip_turn=(-2, -10, 4), chest=(-5, 6, -6), head=(-2, 4, -7), right=(-0.46, 0.72, 0.30), right_grip=((0.25, 0.9, 0.15), (-0.6, 0.5, 0.5)), right_elbow=(-0.9, -0.2, 0.1),
		left=(0.40, -0.62, -0.02), left_grip=((0.0, 0.3, -1), (-0.9, -0.3, 0)), left_elbow=(1, 0, -0.5), left_fist=0.9, left_foot=(0.02, 0, 0.02), right_foot=(-0.03, 0, 0.0))
	low = pose(GUARD, hip=(0, -0.11, 0), hip_turn=(10, 20, 0), chest=(16, 10, 0), right=(0.20, -0.62, 0.50), right_grip=((0.7, -0.6, 0.3), (0.3, -0.6, 0.7)), left=(0.4, -0.7, 0.2))
	c.key(0, GUARD).key(0.35, low).key(0.72, end, right=(-0.48, 0.80, 0.25), hip=(-0.018, 0.004, 0)).key(0.92, end).key(1.6, end, chest=(-4, 6, -5)).key(2.2, end)
	return c.face(0.4, FaceSerious=0.4).face(0.75, MouthSmile=0.9).face(1.0, FaceSmile=1, MouthSmile=1).face(2.2, FaceSmile=1, MouthSmile=1)


def all_clips(who):
	return [idle(), battle_idle(), run(), slash_right(), win()]
