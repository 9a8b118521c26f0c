"""One picture for all parts of a figure; each part gets its own area and draws in a square from 0 to 1."""
import io
import math
import cairo
import numpy as np


def rgb(colour):
	if isinstance(colour, str):
		return tuple(int(colour[k:k + 2], 16) / 255 for k in (1, 3, 5))
	return tuple(colour[:3])


def mix(a, b, t):
	a, b = rgb(a), rgb(b)
	return tuple(x + (y - x) * t for x, y in zip(a, b))


def dark(colour, t=0.25, towards="#2a1f4a"):
	"""A shade leans towards violet instead of black, which keeps skin and cloth alive."""
	c = rgb(colour)
	tint = rgb(towards)
	return tuple(x * (1 - t) + x * tint[k] * t * 1.6 for k, x in enumerate(c))


def light(colour, t=0.3, towards="#fff6e8"):
	return mix(colour, towards, t)


class Brush:
	"""A cairo context with the few strokes that clothes and faces need."""

	def __init__(self, context):
		self.c = context

	def colour(self, colour, alpha=1.0):
		self.c.set_source_rgba(*rgb(colour), alpha)

	def fill(self, colour, alpha=1.0):
		self.colour(colour, alpha)
		self.c.paint()

	def fade(self, colour, y0, y1, a0=0.0, a1=1.0, x0=0, x1=0):
		g = cairo.LinearGradient(x0, y0, x1, y1)
		g.add_color_stop_rgba(0, *rgb(colour), a0)
		g.add_color_stop_rgba(1, *rgb(colour), a1)
		self.c.set_source(g)
		self.c.paint()

	def glow(self, x, y, rx, ry, colour, alpha=0.5, core=0.0):
		self.c.save()
		self.c.translate(x, y)
		self.c.scale(rx, ry)
		g = cairo.RadialGradient(0, 0, 0, 0, 0, 1)
		g.add_color_stop_rgba(0, *rgb(colour), alpha)
		g.add_color_stop_rgba(core, *rgb(colour), alpha)
		g.add_color_stop_rgba(1, *rgb(colour), 0)
		self.c.set_source(g)
		self.c.arc(0, 0, 1, 0, 2 * math.pi)
		self.c.fill()
		self.c.restore()

	def poly(self, points, colour, alpha=1.0):
		self.colour(colour, alpha)
		self.c.move_to(*points[0])
		for p in points[1:]:
			self.c.line_to(*p) if len(p) == 2 else self.c.curve_to(*p)
		self.c.close_path()
		self.c.fill()

	def line(self, points, colour, width, alpha=1.0):
		self.colour(colour, alpha)
		self.c.set_line_width(width)
		self.c.set_line_cap(cairo.LINE_CAP_ROUND)
		self.c.set_line_join(cairo.LINE_JOIN_ROUND)
		self.c.move_to(*points[0])
		for p in points[1:]:
			self.c.line_to(*p) if len(p) == 2 else self.c.curve_to(*p)
		self.c.stroke()

	def box(self, x, y, w, h, colour, alpha=1.0):
		self.colour(colour, alpha)
		self.c.rectangle(x, y, w, h)
		self.c.fill()

	def dot(self, x, y, rx, ry, colour, alpha=1.0):
		self.colour(colour, alpha)
		self.c.save()
		self.c.translate(x, y)
		self.c.scale(rx, ry)
		self.c.arc(0, 0, 1, 0, 2 * math.pi)
		self.c.restore()
		self.c.fill()

	def star(self, x, y, r, colour, points=5, inner=0.45, aspect=1.0, turn=0.0):
		path = []
		for k in range(points * 2):
			a = math.pi * k / points + turn
			q = r if k % 2 == 0 else r * inner
			path.append((x + q * math.sin(a), y - q * math.cos(a) * aspect))
		self.poly(path, colour)


	def tint(self, colour, draw=None):
		"""Takes light away, as shadows do: where `draw` paints in white, or everywhere."""
		self.c.push_group()
		self.fill("#ffffff")
		self.c.push_group()
		(draw or (lambda: self.fill("#ffffff")))()
		cover = self.c.pop_group()
		self.colour(colour)
		self.c.mask(cover)
		self.c.pop_group_to_source()
		self.c.set_operator(cairo.OPERATOR_MULTIPLY)
		self.c.paint()
		self.c.set_operator(cairo.OPERATOR_OVER)

	def shine(self, draw):
		"""What `draw` paints adds light."""
		self.c.push_group()
		draw()
		self.c.pop_group_to_source()
		self.c.set_operator(cairo.OPERATOR_SCREEN)
		self.c.paint()
		self.c.set_operator(cairo.OPERATOR_OVER)

	def stencil(self, cover, colour="#ffffff"):
		"""Paints over the whole square as much as `cover` says, rows of numbers from 0 to 1."""
		size = len(cover)
		stride = cairo.ImageSurface.format_stride_for_width(cairo.FORMAT_A8, size)
		raw = np.zeros((size, stride), np.uint8)
		raw[:, :size] = np.round(np.clip(cover, 0, 1) * 255)
		self.colour(colour)
		self.c.save()
		self.c.scale(1 / size, 1 / size)
		self.c.mask_surface(cairo.ImageSurface.create_for_data(bytearray(raw.tobytes()), cairo.FORMAT_A8, size, size, stride))
		self.c.restore()


def noise(random, width, height, cells, octaves=4, flat=1):
	"""Soft noise from 0 to 1 that repeats to the sides, so many times as wide as high."""
	total, weight, x, y = 0, 0, np.arange(width) / width, np.arange(height) / width * flat
	for octave in range(octaves):
		n = cells << octave
		grid = random.random((int(n * height / width * flat) + 3, n))
		a, b = x * n, y * n
		i, j = a.astype(int), b.astype(int)
		s, t = a - i, b - j
		s, t = s * s * (3 - 2 * s), (t * t * (3 - 2 * t))[:, None]
		rows = (grid[:, i % n] * (1 - s) + grid[:, (i + 1) % n] * s).astype("f4")
		low = rows[j]
		total, weight = total + (low + (rows[j + 1] - low) * t.astype("f4")) * (0.5 ** octave), weight + 0.5 ** octave
	return total / weight


def png_of(pixels):
	"""pixels: rows of red, green and blue, from 0 to 1."""
	height, width, _ = pixels.shape
	raw = np.zeros((height, width, 4), np.uint8)
	raw[..., 2::-1] = np.round(pixels * 255)
	out = io.BytesIO()
	cairo.ImageSurface.create_for_data(bytearray(raw.tobytes()), cairo.FORMAT_RGB24, width, height).write_to_png(out)
	return out.getvalue()


class Atlas:
	GAP = 3

	def __init__(self, size=1024, ground="#808080", fine=1):
		"""fine: pixels for each of a part's width and height; the picture grows with it."""
		self.fine = fine
		self.size = size = size * fine
		self.surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, size, size)
		self.x = self.y = self.row = 0
		context = cairo.Context(self.surface)
		context.set_source_rgb(*rgb(ground))
		context.paint()

	def part(self, width, height, draw):
		"""Draws one part and returns its area (u0, v0, u1, v1)."""
		gap = self.GAP
		width, height = round(width * self.fine), round(height * self.fine)
		if self.x + width + 2 * gap > self.size:
			self.x, self.y, self.row = 0, self.y + self.row, 0
		x, y = self.x + gap, self.y + gap
		if y + height + gap > self.size:
			raise ValueError("The picture is full: draw smaller parts.")
		self.x += width + 2 * gap
		self.row = max(self.row, height + 2 * gap)
		context = cairo.Context(self.surface)
		# The ground colour runs past the edge, or its neighbours would shine through at a distance.
		context.rectangle(x - gap, y - gap, width + 2 * gap, height + 2 * gap)
		context.clip()
		context.translate(x, y)
		context.scale(width, height)
		draw(Brush(context))
		s = self.size
		return ((x + 0.5) / s, (y + 0.5) / s, (x + width - 0.5) / s, (y + height - 0.5) / s)

	def plain(self, colour):
		return self.part(6, 6, lambda b: b.fill(colour))

	def png(self):
		out = io.BytesIO()
		opaque = cairo.ImageSurface(cairo.FORMAT_RGB24, self.size, self.size)
		context = cairo.Context(opaque)
		context.set_source_surface(self.surface)
		context.paint()
		opaque.write_to_png(out)
		return out.getvalue()

	def pixels(self):
		raw = np.frombuffer(self.surface.get_data(), np.uint8).reshape(self.size, self.size, 4)
		return raw[..., 2::-1]
