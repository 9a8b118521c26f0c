"""
Draws the film that runs while the game downloads: chalk on the academy's blackboard.

	blackboard.py FILM_WRITER FILM.ogv
"""
import subprocess
import sys

import cairo
import numpy as np

WIDTH, HEIGHT, RATE = 640, 360, 12
CHALK, YELLOW, PINK, BLUE, GREEN = (0.95, 0.95, 0.90), (0.98, 0.90, 0.45), (0.98, 0.66, 0.72), (0.62, 0.82, 0.98), (0.66, 0.92, 0.62)
chance = np.random.default_rng(7)


# ---- strokes: points a pixel apart ----------------------------------------------------------------------------------

def path(*points):
	"""Straight lines."""
	points = np.array(points, float)
	length = np.concatenate([[0], np.cumsum(np.hypot(*np.diff(points, axis=0).T))])
	at = np.arange(0, length[-1], 1.0)
	return np.stack([np.interp(at, length, points[:, k]) for k in (0, 1)], 1)

def curve(*points):
	"""Softly through all points."""
	p = np.array([points[0], *points, points[-1]], float)
	t = np.linspace(0, 1, 16, endpoint=False)[:, None]
	parts = [0.5 * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t ** 2 + (3 * b - a - 3 * c + d) * t ** 3) for a, b, c, d in zip(p, p[1:], p[2:], p[3:])]
	return path(*np.concatenate(parts), points[-1])

def round_(x, y, rx, ry=None, start=0.0, end=1.0):
	angle = 2 * np.pi * np.linspace(start, end, 40)
	return path(*np.stack([x + rx * np.sin(angle), y - (ry or rx) * np.cos(angle)], 1))

def star(x, y, r):
	angle = np.pi * (np.arange(6) * 0.8)
	return path(*np.stack([x + r * np.sin(angle), y - r * np.cos(angle)], 1))


# ---- what is drawn: (colour, stroke) in the order of the hand -----------------------------------------------------------

def academy():
	yield CHALK, curve((60, 272), (140, 262), (230, 268), (330, 261), (430, 267), (580, 262))
	for side in (-1, 1):
		yield CHALK, path((320 + 26 * side, 264), (320 + 26 * side, 172))
		yield CHALK, path((320 + 26 * side, 212), (320 + 122 * side, 212), (320 + 122 * side, 265))
		yield PINK, path((320 + 26 * side, 194), (320 + 108 * side, 194), (320 + 130 * side, 212))
	yield PINK, path((286, 174), (320, 140), (354, 174), (286, 174))
	yield YELLOW, curve((309, 200), (311, 186), (320, 181), (329, 186), (331, 200), (308, 200))
	yield YELLOW, round_(320, 204, 2.5)
	yield CHALK, path((309, 264), (309, 240), (320, 231), (331, 240), (331, 264))
	for x in (216, 244, 272, 364, 392, 420):
		yield BLUE, path((x - 6, 244), (x - 6, 226), (x + 6, 226), (x + 6, 244), (x - 6, 244))
	for x in (110, 530):
		yield GREEN, curve((x, 266), (x - 26, 250), (x - 16, 226), (x, 212), (x + 16, 226), (x + 26, 250), (x, 266))
		yield CHALK, path((x, 266), (x, 242))
	yield YELLOW, round_(508, 168, 15)
	for k in range(8):
		way = np.array([np.sin(k * np.pi / 4), np.cos(k * np.pi / 4)])
		yield YELLOW, path((508, 168) + way * 21, (508, 168) + way * 29)
	yield CHALK, curve((110, 184), (104, 170), (120, 166), (130, 156), (146, 164), (160, 168), (158, 184), (110, 184))

def pudding(x, size, color):
	yield color, curve((x - 40 * size, 264), (x - 34 * size, 264 - 44 * size), (x - 18 * size, 264 - 66 * size), (x, 264 - 72 * size),
		(x + 18 * size, 264 - 66 * size), (x + 34 * size, 264 - 44 * size), (x + 40 * size, 264))
	yield color, curve((x - 40 * size, 264), (x, 264 + 6 * size), (x + 40 * size, 264))
	yield YELLOW, curve((x - 27 * size, 264 - 54 * size), (x - 14 * size, 264 - 44 * size), (x - 4 * size, 264 - 54 * size),
		(x + 10 * size, 264 - 42 * size), (x + 27 * size, 264 - 54 * size))
	for side in (-1, 1):
		yield CHALK, round_(x + 12 * side * size, 264 - 27 * size, 3 * size, 5 * size)
		yield PINK, path((x + 22 * side * size, 264 - 17 * size), (x + 27 * side * size, 264 - 17 * size))
	yield CHALK, curve((x - 7 * size, 264 - 16 * size), (x, 264 - 10 * size), (x + 7 * size, 264 - 16 * size))

def pupil(x, hair, color, tool):
	yield CHALK, round_(x, 186, 15, 16)
	yield hair, curve((x - 17, 196), (x - 20, 178), (x - 8, 165), (x + 8, 165), (x + 20, 178), (x + 17, 196))
	yield hair, curve((x - 14, 182), (x - 4, 176), (x + 3, 182), (x + 13, 177))
	yield CHALK, path((x - 5, 187), (x - 5, 190))
	yield CHALK, path((x + 5, 187), (x + 5, 190))
	yield CHALK, curve((x - 4, 195), (x, 197), (x + 4, 195))
	yield color, path((x - 8, 204), (x - 15, 238), (x + 15, 238), (x + 8, 204), (x - 8, 204))
	yield CHALK, path((x - 6, 238), (x - 7, 262), (x - 12, 263))
	yield CHALK, path((x + 6, 238), (x + 7, 262), (x + 12, 263))
	yield CHALK, path((x - 9, 210), (x - 22, 226))
	yield CHALK, path((x + 9, 210), (x + 24, 204))
	yield from tool(x + 24, 204)

def training():
	yield CHALK, curve((60, 268), (240, 270), (420, 267), (580, 269))
	yield from pupil(120, PINK, BLUE, lambda x, y: [(YELLOW, path((x - 4, y + 8), (x + 20, y - 40))), (YELLOW, path((x - 4, y - 6), (x + 9, y + 1)))])
	yield from pupil(208, BLUE, PINK, lambda x, y: [(GREEN, path((x, y + 30), (x, y - 32))), (GREEN, star(x, y - 42, 9))])
	yield from pupil(296, YELLOW, GREEN, lambda x, y: [(CHALK, curve((x - 4, y - 28), (x + 13, y - 14), (x + 13, y + 14), (x - 4, y + 28))), (CHALK, path((x - 4, y - 28), (x - 4, y + 28)))])
	yield from pudding(436, 1.25, CHALK)
	yield from pudding(540, 0.7, PINK)
	for x, y in ((372, 176), (388, 160), (360, 156)):
		yield YELLOW, star(x, y, 7)

def bell():
	yield YELLOW, curve((262, 238), (276, 226), (282, 196), (290, 168), (320, 154), (350, 168), (358, 196), (364, 226), (378, 238))
	yield YELLOW, curve((262, 238), (320, 250), (378, 238))
	yield YELLOW, round_(320, 148, 6)
	yield CHALK, round_(320, 254, 8)
	yield PINK, curve((284, 212), (320, 220), (356, 212))
	for side in (-1, 1):
		for k, r in enumerate((84, 108, 132)):
			yield BLUE, curve((320 + side * r, 176 - 6 * k), (320 + side * (r + 10), 200), (320 + side * r, 224 + 6 * k))
		x = 320 + 196 * side
		yield CHALK, path((x, 232), (x, 190), (x + 26, 182), (x + 26, 224))
		yield CHALK, round_(x - 7, 233, 7, 5)
		yield CHALK, round_(x + 19, 225, 7, 5)
		yield GREEN, star(320 + 246 * side, 176, 10)
		yield PINK, curve((320 + 236 * side, 248), (320 + 226 * side, 234), (320 + 236 * side, 230), (320 + 240 * side, 236), (320 + 244 * side, 230), (320 + 254 * side, 234), (320 + 236 * side, 252))


# ---- the board --------------------------------------------------------------------------------------------------------

def make_board():
	y, x = np.mgrid[0:HEIGHT, 0:WIDTH]
	light = 1.12 - 0.55 * (((x - 320) / 420) ** 2 + ((y - 170) / 300) ** 2)
	coarse = chance.standard_normal((HEIGHT // 40 + 2, WIDTH // 40 + 2))
	ax, ay = x / 40, y / 40
	ix, iy, fx, fy = ax.astype(int), ay.astype(int), ax % 1, ay % 1
	smear = (coarse[iy, ix] * (1 - fx) + coarse[iy, ix + 1] * fx) * (1 - fy) + (coarse[iy + 1, ix] * (1 - fx) + coarse[iy + 1, ix + 1] * fx) * fy
	return np.stack([np.clip(light + 0.05 * smear, 0.3, 1.3) * c for c in (0.105, 0.235, 0.215)], 2)


class Chalk:
	"""What is on the board: colour, and how thick it lies."""

	def __init__(self):
		self.surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, WIDTH, HEIGHT)
		self.pen = cairo.Context(self.surface)

	def draw(self, color, points):
		# Chalk leaves grains, not a line.
		for x, y in points:
			for _ in range(3):
				self.pen.set_source_rgba(*color, chance.uniform(0.2, 0.75))
				self.pen.arc(x + chance.normal(0, 0.65), y + chance.normal(0, 0.65), chance.uniform(0.5, 1.05), 0, 7)
				self.pen.fill()

	def wipe(self, x):
		"""The sponge takes most of it."""
		self.pen.save()
		self.pen.set_operator(cairo.OPERATOR_DEST_OUT)
		self.pen.set_source_rgba(0, 0, 0, 0.62)
		self.pen.rectangle(x - 70, 0, 70, HEIGHT)
		self.pen.fill()
		self.pen.restore()

	def over(self, board):
		pixels = np.frombuffer(self.surface.get_data(), np.uint8).reshape(HEIGHT, WIDTH, 4).astype(float) / 255
		return board * (1 - pixels[:, :, 3:]) + pixels[:, :, 2::-1]


def write(film, picture):
	"""As planes: brightness, and the two of colour at half the size."""
	r, g, b = (np.clip(picture[:, :, k], 0, 1) for k in range(3))
	half = lambda plane: plane.reshape(HEIGHT // 2, 2, WIDTH // 2, 2).mean((1, 3))
	planes = (16 + 65.5 * r + 128.6 * g + 25 * b, half(128 - 37.8 * r - 74.2 * g + 112 * b), half(128 + 112 * r - 93.8 * g - 18.2 * b))
	for plane in planes:
		film.write(plane.round().astype(np.uint8).tobytes())


def draw(film):
	board, chalk = make_board(), Chalk()
	for drawing, seconds in ((academy, 4.5), (training, 6.5), (bell, 3.5)):
		strokes = list(drawing())
		total = sum(len(points) for _, points in strokes)
		frames, drawn = int(seconds * RATE), 0
		for frame in range(frames):
			wanted, before = total * (frame + 1) // frames, 0
			for color, points in strokes:
				chalk.draw(color, points[max(0, drawn - before):max(0, wanted - before)])
				before += len(points)
			drawn = wanted
			write(film, chalk.over(board))
		for _ in range(int(1.5 * RATE)):
			write(film, chalk.over(board))
		for step in range(RATE):
			for way in (0.33, 0.66, 1.0):
				chalk.wipe((step + way) * (WIDTH + 70) / RATE)
			write(film, chalk.over(board))
		chalk = Chalk()


writer = subprocess.Popen([sys.argv[1], sys.argv[2], str(WIDTH), str(HEIGHT), str(RATE)], stdin=subprocess.PIPE)
draw(writer.stdin)
writer.stdin.close()
sys.exit(writer.wait())
