"""Geometry of one material, collected from smooth grids, each vertex with its place in the picture and its bones."""
import numpy as np
from curves import unit


class Mesh:
	def __init__(self, name, material, bones=1, coarse=False):
		self.name, self.material, self.bones, self.coarse = name, material, bones, coarse
		self.points, self.normals, self.uvs, self.weights, self.faces = [], [], [], [], []
		self.shapes = {}	# name of a blend shape -> list of (first vertex, offsets)
		self.count = 0

	def add(self, points, faces, uvs, weights, normals=None):
		"""Adds loose geometry and returns the number of its first vertex."""
		points = np.asarray(points, float).reshape(-1, 3)
		first = self.count
		self.points.append(points)
		self.normals.append(_normals(points, faces) if normals is None else np.asarray(normals, float).reshape(-1, 3))
		self.uvs.append(np.asarray(uvs, float).reshape(-1, 2))
		weights = np.asarray(weights, float)
		self.weights.append(np.broadcast_to(weights, (len(points), self.bones)) if weights.ndim == 1 else weights.reshape(-1, self.bones))
		self.faces.append(np.asarray(faces) + first)
		self.count += len(points)
		return first

	def grid(self, points, weights, area=(0, 0, 1, 1), closed=True, out=None, normals=None, uvs=None, inside=False, mass=None):
		"""
		A skin over rows of points. Closed rows form a tube. The picture's area runs along the rows and from the
		first row to the last. The outside of an open sheet is told by a direction `out`, that of a tube is found. `inside` shows the other side.
		`mass` tells where a larger shape looks to which these points belong; the light sees more of that than of each piece.
		"""
		p = np.asarray(points, float)
		rows, cols = p.shape[:2]
		w = np.asarray(weights, float)
		if w.ndim == 2:	# one set of weights a row
			w = np.repeat(w[:, None], cols, axis=1)
		elif w.ndim == 1:
			w = np.broadcast_to(w, (rows, cols, len(w)))
		if closed:
			p = np.concatenate([p, p[:, :1]], axis=1)
			w = np.concatenate([w, w[:, :1]], axis=1)
			cols += 1
		if self.coarse and normals is None:
			# The far model leaves out every other line of a grid that has enough of them.
			r = _sparse(rows) if rows > 5 else np.arange(rows)
			q = _sparse(cols) if cols > 6 else np.arange(cols)
			if uvs is not None:
				uvs = np.asarray(uvs)[r][:, q]
			else:
				u0, v0, u1, v1 = area
				uvs = np.stack(np.meshgrid(np.linspace(u0, u1, cols)[q], np.linspace(v0, v1, rows)[r]), axis=-1)
			p, w, rows, cols = p[r][:, q], w[r][:, q], len(r), len(q)
			mass = mass if mass is None else mass[r][:, q]
		faces = grid_faces(rows, cols)
		flat = p.reshape(-1, 3)
		a, b, c = flat[faces[:, 0]], flat[faces[:, 1]], flat[faces[:, 2]]
		area_normals = np.cross(b - a, c - a)
		if closed and out is None:
			turned = np.einsum("ij,ij->", area_normals, a - flat.mean(axis=0)) < 0
		else:
			turned = out is not None and float(area_normals.sum(axis=0) @ np.asarray(out, float)) < 0
		if turned != inside:
			faces = faces[:, ::-1]
		keep = np.linalg.norm(area_normals, axis=1) > 1e-12
		if uvs is None:
			u0, v0, u1, v1 = area
			uu, vv = np.meshgrid(np.linspace(u0, u1, cols), np.linspace(v0, v1, rows))
			uvs = np.stack([uu, vv], axis=-1)
		if mass is not None:
			normals = unit(0.35 * _normals(flat, faces) + 0.65 * mass.reshape(-1, 3))
			faces = faces[keep]
		return self.add(flat, faces if normals is not None else faces[keep], uvs, w.reshape(-1, self.bones), normals)

	def shape(self, name, first, offsets):
		self.shapes.setdefault(name, []).append((first, np.asarray(offsets, float).reshape(-1, 3)))

	def joined(self):
		if not self.points:
			return None
		return (np.concatenate(self.points), np.concatenate(self.normals), np.concatenate(self.uvs),
			np.concatenate(self.weights), np.concatenate(self.faces))

	def shape_offsets(self):
		out = {}
		for name, pieces in self.shapes.items():
			total = np.zeros((self.count, 3))
			for first, offsets in pieces:
				total[first:first + len(offsets)] += offsets
			out[name] = total
		return out


def _sparse(count):
	return np.unique(np.round(np.linspace(0, count - 1, count // 2 + 1)).astype(int))


def grid_faces(rows, cols):
	i = (np.arange(rows - 1)[:, None] * cols + np.arange(cols - 1)).ravel()
	# Neighbours follow each other, so that the GPU's vertex cache still holds the corners that they share.
	return np.stack([i, i + cols, i + 1, i + 1, i + cols, i + cols + 1], 1).reshape(-1, 3)


def _normals(points, faces):
	"""Smooth normals; vertices at one place share one, so that seams and tips do not show."""
	keys = np.round(points * 1e5).astype(np.int64)
	_, same = np.unique(keys @ np.array([1, 1 << 20, 1 << 40]), return_inverse=True)
	a, b, c = (points[faces[:, k]] for k in range(3))
	n = np.cross(b - a, c - a)
	total = np.zeros((same.max() + 1, 3))
	for k in range(3):
		np.add.at(total, same[faces[:, k]], n)
	return unit(total)[same]


def frames(path, up):
	"""Side and outward directions along a path, so that a strand lies flat on what is under it."""
	path = np.asarray(path, float)
	along = unit(np.gradient(path, axis=0))
	up = np.broadcast_to(np.asarray(up, float), path.shape)
	side = unit(np.cross(up, along))
	return along, side, unit(np.cross(along, side))


def tube(path, width, depth=None, sides=8, up=(0, 0, 1), power=2.0, turn=0.0):
	"""Rows of points around a path: the shape of limbs, handles, ribbons and straps."""
	path = np.asarray(path, float)
	width = np.broadcast_to(np.asarray(width, float), len(path))
	depth = width if depth is None else np.broadcast_to(np.asarray(depth, float), len(path))
	_, side, out = frames(path, up)
	a = np.linspace(0, 2 * np.pi, sides, endpoint=False) + turn
	c, s = np.cos(a), np.sin(a)
	c, s = np.sign(c) * np.abs(c) ** (2 / power), np.sign(s) * np.abs(s) ** (2 / power)
	return path[:, None] + side[:, None] * (width[:, None] * s)[..., None] + out[:, None] * (depth[:, None] * c)[..., None]


def closed_ends(rows, start=True, end=True):
	"""Draws the first and last row together to a point, so that the tube has no holes."""
	parts = [rows]
	if start:
		parts.insert(0, np.repeat(rows[:1].mean(axis=1, keepdims=True), rows.shape[1], axis=1))
	if end:
		parts.append(np.repeat(rows[-1:].mean(axis=1, keepdims=True), rows.shape[1], axis=1))
	return np.concatenate(parts)


def slab(rows, out, thickness):
	"""Gives an open sheet a back and edges. Returns closed rows and the places of their columns in the picture."""
	rows = np.asarray(rows, float)
	along = np.gradient(rows, axis=0)
	across = np.gradient(rows, axis=1)
	n = unit(np.cross(along, across))
	if np.sum(n * out) < 0:
		n = -n
	back = rows - n * thickness
	ring = np.concatenate([rows, back[:, ::-1]], axis=1)
	middle = (rows + back) / 2
	ends = np.concatenate([middle, middle[:, ::-1]], axis=1)
	ring = np.concatenate([ends[:1], ring, ends[-1:]])
	u = np.linspace(0, 1, rows.shape[1])
	v = np.concatenate([[0], np.linspace(0, 1, len(rows)), [1]])
	uu, vv = np.meshgrid(np.concatenate([u, u[::-1], u[:1]]), v)
	return ring, np.stack([uu, vv], axis=-1)


def in_area(area, uvs):
	u0, v0, u1, v1 = area
	return np.array([u0, v0]) + uvs * np.array([u1 - u0, v1 - v0])


def cloud(mesh, gap=0.025):
	"""Points all over a mesh, about so far apart."""
	p, _, _, _, faces = mesh.joined()
	a, b, c = (p[faces[:, k]] for k in range(3))
	pieces = int(np.ceil(max(np.linalg.norm(b - a, axis=1).max(), np.linalg.norm(c - a, axis=1).max()) / gap))
	points = np.concatenate([a + (b - a) * i / pieces + (c - a) * j / pieces for i in range(pieces + 1) for j in range(pieces + 1 - i)])
	_, first = np.unique(np.round(points / gap).astype(int), axis=0, return_index=True)
	return points[first]
