"""Skies by the hour. A dome stands round every place under the open sky; its picture runs round it twice."""
from dataclasses import dataclass

import numpy as np
from figure import toon
from glb import Glb
from mesh import Mesh, grid_faces
from paint import noise, png_of, rgb

WIDTH, HEIGHT = 2048, 1024
LOWEST, TURN = -9.0, 180.0	# degrees; where the picture ends below the horizon, and how far it reaches round


@dataclass
class Sky:
	title: str
	colours: tuple		# (elevation in degrees, colour), from the horizon up
	lit: str		# clouds, towards the sun and away from it
	shade: str
	sun: tuple = (-0.55, 0.65, 0.5)	# where the light on the clouds comes from: right, up, towards the viewer
	glow: tuple = ()	# (azimuth, elevation, colour, degrees) of the sun's or moon's haze
	disc: tuple = ()	# (azimuth, elevation, colour, degrees)
	clouds: tuple = ()	# (azimuth, elevation of the base, width, height) in degrees
	bands: float = 0.6	# how solid the long thin ones are
	stars: int = 0
	haze: float = 0.75	# how much of the horizon's colour lies over low clouds
	seed: int = 1


def rises(v):
	"""Elevation for a place in the picture, from its top down: most of it shows the low sky, which cameras see."""
	return LOWEST + (90 - LOWEST) * (1 - v) ** (1 / 0.6)


def falls(elevation):
	return 1 - ((elevation - LOWEST) / (90 - LOWEST)) ** 0.6


def step(low, high, x):
	t = np.clip((x - low) / (high - low), 0, 1)
	return t * t * (3 - 2 * t)


def paint(sky):
	random = np.random.default_rng(sky.seed)
	azimuth, elevation = (np.arange(WIDTH) + 0.5) * TURN / WIDTH, rises((np.arange(HEIGHT) + 0.5) / HEIGHT)
	heights, colours = [h for h, _ in sky.colours], np.array([rgb(c) for _, c in sky.colours])
	ground = np.stack([np.interp(elevation, heights, colours[:, k]) for k in range(3)], -1)
	picture = np.repeat(ground.astype("f4")[:, None], WIDTH, axis=1)
	narrow = np.cos(np.radians(elevation))[:, None]

	def away(at):
		"""Degrees from a place in the sky."""
		across = (azimuth[None] - at[0] + TURN / 2) % TURN - TURN / 2
		return np.hypot(across * narrow, elevation[:, None] - at[1])

	def lay(colour, alpha):
		picture[:] += (np.array(rgb(colour), "f4") - picture) * alpha.astype("f4")[..., None]

	for k in range(sky.stars):
		x, y = int(random.random() * WIDTH), int(falls(random.uniform(4, 70)) * HEIGHT)
		size = 1 + (random.random() > 0.93)
		picture[y:y + size, x:x + size] += (1 - picture[y:y + size, x:x + size]) * random.uniform(0.25, 0.95)
	for *at, colour, size in sky.glow:
		lay(colour, 0.85 * np.exp(-(away(at) / size) ** 1.4))
	for *at, colour, size in sky.disc:
		lay(colour, step(size + 0.1, size - 0.1, away(at)))

	fluff = noise(random, WIDTH, HEIGHT, 24, 5)
	# Long thin clouds, with the light on the side that is turned to the sun
	bands = noise(random, WIDTH, HEIGHT, 5, 6, 5) + 0.35 * (noise(random, WIDTH, HEIGHT, 3, 2) - 0.5)
	thick = step(0.52, 0.80, bands) * step(7, 16, elevation)[:, None] * step(80, 45, elevation)[:, None]
	edge = step(-0.10, 0.10, (bands - np.roll(bands, 10, 0)) * np.sign(-sky.sun[1]) + 0.02)
	lay(sky.shade, thick * (1 - edge) * sky.bands * 0.8)
	lay(sky.lit, thick * edge * sky.bands)

	light = np.array(sky.sun) / np.linalg.norm(sky.sun)
	for at, base, width, height in sorted(sky.clouds, key=lambda c: -c[1]):
		cloud(picture, sky, random, light, fluff, azimuth, elevation, at, base, width, height)
	# Haze over what stands low
	lay(sky.colours[0][1], (sky.haze * step(9, -1, elevation))[:, None] * np.ones(WIDTH))
	return picture.clip(0, 1)


def cloud(picture, sky, random, light, fluff, azimuth, elevation, at, base, width, height):
	"""A heap of balls on a flat ground, lit as one."""
	rows = np.flatnonzero((elevation > base - 2) & (elevation < base + height * 1.5))
	columns = np.arange(int((at - width * 0.8) / TURN * WIDTH), int((at + width * 0.8) / TURN * WIDTH))
	x = (columns + 0.5) * TURN / WIDTH - at
	y = elevation[rows] - base
	ragged = fluff[rows][:, columns % WIDTH] - 0.5
	depth = np.full((len(rows), len(columns)), -9.0)
	normal = np.zeros((*depth.shape, 3))
	cover = np.zeros(depth.shape)
	towers = [(random.uniform(-0.5, 0.5), random.uniform(0.16, 0.32), random.uniform(0.55, 1.0)) for _ in range(3)]
	balls = []
	for k in range(260):
		u = random.uniform(-1, 1)
		top = 0.24 * (1 - u * u) ** 0.6 + max(h * np.exp(-((u - c) / w) ** 2) for c, w, h in towers) * 0.76
		small = k / 260	# large ones first, then the small ones that fray their outline
		v = top * (random.uniform(0.1, 0.8) if small < 0.3 else random.uniform(0.7, 1.08))
		r = height * (0.24 - 0.17 * small ** 0.6) * random.uniform(0.7, 1.1) * (1 - 0.4 * abs(u))
		balls.append((u * width / 2 * (1 - 0.2 * v), max(v * height - r * 0.3, r * 0.3), random.uniform(-0.3, 0.3) * r, r))
	for bx, by, bz, r in balls:
		i, j = np.flatnonzero(abs(y - by) < r * 1.3), np.flatnonzero(abs(x - bx) < r * 1.3)
		if not len(i) or not len(j):
			continue
		part = np.ix_(i, j)
		dx, dy = (x[j] - bx)[None], (y[i] - by)[:, None]
		away = np.hypot(dx, dy) / r + ragged[part] * 0.8
		up = np.sqrt(np.clip(1 - away ** 2, 0, 1))
		cover[part] = np.maximum(cover[part], step(1.0, 0.86, away))
		nearer = (bz + r * up > depth[part]) & (away < 1)
		depth[part] = np.where(nearer, bz + r * up, depth[part])
		normal[part] = np.where(nearer[..., None], np.stack([dx / r + 0 * dy, dy / r + 0 * dx, up], -1), normal[part])
	# Balls melt into each other, and the whole heap is round, too.
	normal = 0.35 * soft(normal, 2) + 0.65 * soft(normal, max(int(height * 0.6), 3))
	normal += cover[..., None] * np.stack(np.broadcast_arrays(0.35 * x[None] / width, 0.5 * (y / height - 0.45)[:, None], 0.0), -1)
	normal /= np.linalg.norm(normal, axis=-1, keepdims=True) + 1e-6
	tall = np.clip(y / height, 0, 1)[:, None]
	lit = step(-0.1, 0.75, normal @ light + ragged * 0.7)
	colour = np.array(rgb(sky.shade)) + (np.array(rgb(sky.lit)) - np.array(rgb(sky.shade))) * lit[..., None]
	alpha = (cover * step(-0.05, 0.16, tall + ragged * 0.16 + 0.0 * x))[..., None]
	area = np.ix_(rows, columns % WIDTH)
	picture[area] += (colour - picture[area]) * alpha


def soft(a, reach):
	"""Two box blurs."""
	for axis in (0, 1, 0, 1):
		padded = np.concatenate([np.repeat(a.take([0], axis), reach + 1, axis), a, np.repeat(a.take([-1], axis), reach, axis)], axis)
		total = np.cumsum(padded, axis)
		n = a.shape[axis]
		a = (total.take(range(2 * reach + 1, 2 * reach + 1 + n), axis) - total.take(range(n), axis)) / (2 * reach + 1)
	return a


SKIES = {
	"sky_morning": Sky("Morning", ((-6, "#ffe9d2"), (0, "#ffe3c8"), (5, "#fbdccf"), (11, "#b4d8f6"), (22, "#78b9f3"), (40, "#4f98e8"), (90, "#3478d4")), "#fff8ee", "#c9c3e6",
		(-0.7, 0.35, 0.45), glow=((52, 7, "#fff3cf", 19),), clouds=((31, 7, 40, 13), (88, 8, 42, 13), (142, 8, 46, 15)), bands=0.5, seed=3),
	"sky_noon": Sky("Noon", ((-6, "#cfeaff"), (0, "#cbeaff"), (8, "#a5d9ff"), (20, "#6dbbfb"), (40, "#3f95ee"), (90, "#2469cf")), "#ffffff", "#a9c3ee",
		(-0.5, 0.75, 0.5), clouds=((18, 2, 44, 17), (58, 5, 22, 8), (88, 2, 30, 12), (128, 3, 46, 18), (165, 7, 20, 7)), bands=0.3, seed=8),
	"sky_afternoon": Sky("Afternoon", ((-6, "#e6eef0"), (0, "#e0edf2"), (4, "#bfe2f4"), (12, "#84c6f4"), (26, "#4c9fec"), (90, "#2768ca")), "#fffaf0", "#bcb4dc",
		(-0.75, 0.45, 0.4), glow=((40, 14, "#ffeebc", 7),), clouds=((12, 3, 36, 12), (62, 5, 24, 8), (102, 2, 44, 15), (148, 4, 30, 10)), bands=0.5, seed=14),
	"sky_sunset": Sky("Sunset", ((-6, "#ffc46a"), (0, "#ffc069"), (6, "#ffa061"), (14, "#f57f70"), (25, "#c0639a"), (42, "#6f50a8"), (90, "#2d2f7c")), "#ffd59a", "#b8608c",
		(-0.6, -0.15, 0.6), glow=((45, 6, "#fff0a8", 22),), disc=((45, 7, "#fffbe0", 2.2),), clouds=((84, 9, 40, 7), (128, 7, 46, 9)), bands=0.95, haze=0.3, seed=21),
	"sky_night": Sky("Night", ((-9, "#7fa0d0"), (0, "#7899cc"), (8, "#4a72b8"), (20, "#274a94"), (40, "#152c68"), (90, "#0a163a")), "#c4d8f6", "#3f5c9c",
		(0.4, 0.6, 0.3), glow=((50, 17, "#cfd8ff", 15),), disc=((50, 17, "#fffdf0", 3.2),), clouds=((24, 2, 40, 8), (80, 3, 36, 7), (118, 2, 44, 9), (160, 3, 30, 6)), bands=0.3, stars=900, seed=30)}


def lowered(picture, rows):
	"""The mean of what falls into each row: as fine as the picture is across, and quicker to load with the battle."""
	sums = np.concatenate([np.zeros_like(picture[:1], "f8"), np.cumsum(picture, axis=0, dtype="f8")])
	edges = np.linspace(0, len(picture), rows + 1)
	k = np.minimum(edges.astype(int), len(picture) - 1)
	reached = sums[k] + (edges - k)[:, None, None] * picture[k]
	return np.diff(reached, axis=0) * rows / len(picture)


def make_sky(path, name):
	sky = SKIES[name]
	glb = Glb({"name": name, "title": sky.title})
	picture = glb.picture(name, png_of(lowered(paint(sky), 640)))
	rows, sides = 17, 33
	v = np.linspace(0, 1, rows)
	q, a = np.radians(90 - rises(v))[:, None], np.linspace(-np.pi, np.pi, sides)[None]
	points = 180 * np.stack([np.sin(q) * np.sin(a), np.cos(q) + 0 * a, np.sin(q) * np.cos(a)], -1)
	uvs = np.stack(np.broadcast_arrays(np.linspace(0, 2, sides)[None], v[:, None]), -1)
	mesh = Mesh("sky", "Sky")
	mesh.add(points, grid_faces(rows, sides)[:, ::-1], uvs,	# seen from inside
		np.ones(1), -points / 180)
	material = glb.material("Sky", picture, extras=toon("Sky", (1, 1, 1), (0, 0, 0), _EnableOutline=0, _UseRim=0, _CastShadows=0, _Glow=1, shader="Unlit"))
	glb.node("sky", None, mesh=glb.mesh(mesh, material))
	glb.save(path)
	return sum(len(f) for f in mesh.faces)
