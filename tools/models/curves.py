"""Curves through given points: every shape and every movement of the sample models is made of them."""
import numpy as np


def _slopes(t, v, periodic):
	"""Slopes that never overshoot a key (Fritsch and Carlson): a hand that stops at a key really rests there."""
	h = np.diff(t)[:, None]
	d = np.diff(v, axis=0) / h
	m = np.zeros_like(v)
	inner = np.zeros_like(d[1:])
	same = d[1:] * d[:-1] > 0
	w1, w2 = 2 * h[1:] + h[:-1], h[1:] + 2 * h[:-1]
	with np.errstate(divide="ignore", invalid="ignore"):
		mean = (w1 + w2) / (w1 / d[:-1] + w2 / d[1:])
	inner[same] = mean[same]
	m[1:-1] = inner
	if periodic:
		a, b = d[-1], d[0]
		ends = np.where(a * b > 0, 2 * a * b / np.where(a + b == 0, 1, a + b), 0)
		m[0] = m[-1] = ends
	return m


def through(t, v, at, periodic=False):
	"""Smooth curve through the values v at the places t, read at the places `at`."""
	t, v, at = np.asarray(t, float), np.asarray(v, float), np.asarray(at, float)
	flat = v.ndim == 1
	v = v[:, None] if flat else v
	if len(t) == 1:
		out = np.repeat(v, at.size, axis=0)
		return out[:, 0] if flat else out
	m = _slopes(t, v, periodic)
	shape, at = at.shape, at.ravel()
	i = np.clip(np.searchsorted(t, at, side="right") - 1, 0, len(t) - 2)
	h = t[i + 1] - t[i]
	s = np.clip((at - t[i]) / h, 0, 1)[:, None]
	h = h[:, None]
	out = ((1 + 2 * s) * (1 - s) ** 2 * v[i] + s * (1 - s) ** 2 * h * m[i]
		+ s * s * (3 - 2 * s) * v[i + 1] + s * s * (s - 1) * h * m[i + 1])
	return out[:, 0].reshape(shape) if flat else out


def table(rows, at):
	"""The same for a table whose first column holds the places; gives one array a column."""
	rows = np.asarray(rows, float)
	order = np.argsort(rows[:, 0])
	columns = through(rows[order, 0], rows[order, 1:], at).T
	return columns.reshape((-1,) + np.shape(at))


def bend(points, n):
	"""n points on a round curve through a few control points (Catmull and Rom)."""
	p = np.asarray(points, float)
	k = len(p)
	if k == 2:
		return p[0] + (p[1] - p[0]) * np.linspace(0, 1, n)[:, None]
	p = np.vstack([2 * p[0] - p[1], p, 2 * p[-1] - p[-2]])
	u = np.linspace(0, k - 1, n)
	i = np.minimum(u.astype(int), k - 2)
	s = (u - i)[:, None]
	a, b, c, d = p[i], p[i + 1], p[i + 2], p[i + 3]
	return 0.5 * (2 * b + (c - a) * s + (2 * a - 5 * b + 4 * c - d) * s ** 2 + (3 * b - a - 3 * c + d) * s ** 3)


def smooth(edge0, edge1, x):
	s = np.clip((np.asarray(x, float) - edge0) / (edge1 - edge0), 0, 1)
	return s * s * (3 - 2 * s)


def unit(v):
	v = np.asarray(v, float)
	return v / np.maximum(np.linalg.norm(v, axis=-1, keepdims=True), 1e-9)
