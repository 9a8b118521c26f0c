"""Writes a model as binary glTF 2.0: nodes, skins, meshes with blend shapes, pictures and clips in one file."""
import json
import struct
import numpy as np

FLOAT, USHORT, UINT, UBYTE = 5126, 5123, 5125, 5121
KINDS = {1: "SCALAR", 2: "VEC2", 3: "VEC3", 4: "VEC4", 16: "MAT4"}


class Glb:
	def __init__(self, extras=None, scale=1.0):
		self.scale = scale	# everything is written so many times as large as it was built
		self.data = bytearray()
		self.json = {"asset": {"version": "2.0", "generator": "Dravix model maker"}, "scene": 0,
			"scenes": [{"nodes": []}], "nodes": [], "meshes": [], "materials": [], "accessors": [], "bufferViews": []}
		if extras:
			self.json["scenes"][0]["extras"] = extras

	def _list(self, name, item):
		self.json.setdefault(name, []).append(item)
		return len(self.json[name]) - 1

	def _view(self, raw, target=None):
		self.data += b"\0" * (-len(self.data) % 4)
		view = {"buffer": 0, "byteOffset": len(self.data), "byteLength": len(raw)}
		if target:
			view["target"] = target
		self.data += raw
		return self._list("bufferViews", view)

	def numbers(self, values, kind=FLOAT, target=None, bounds=False):
		values = np.ascontiguousarray(values, {FLOAT: "<f4", USHORT: "<u2", UINT: "<u4", UBYTE: "u1"}[kind])
		width = 1 if values.ndim == 1 else values.shape[1]
		item = {"bufferView": self._view(values.tobytes(), target), "componentType": kind, "count": len(values), "type": KINDS[width]}
		if bounds:
			item["min"] = np.atleast_1d(values.min(axis=0)).astype(float).tolist()
			item["max"] = np.atleast_1d(values.max(axis=0)).astype(float).tolist()
		return self._list("accessors", item)

	def node(self, name, parent=None, translation=None, hidden=False, **more):
		node = {"name": name, **more}
		if hidden:
			node["extensions"] = {"KHR_node_visibility": {"visible": False}}
			self.json["extensionsUsed"] = ["KHR_node_visibility"]
		if translation is not None and np.any(np.abs(translation) > 1e-9):
			node["translation"] = [round(float(x) * self.scale, 6) for x in translation]
		k = self._list("nodes", node)
		if parent is None:
			self.json["scenes"][0]["nodes"].append(k)
		else:
			self.json["nodes"][parent].setdefault("children", []).append(k)
		return k

	def picture(self, name, png):
		image = self._list("images", {"name": name, "mimeType": "image/png", "bufferView": self._view(png)})
		if "samplers" not in self.json:
			self.json["samplers"] = [{"magFilter": 9729, "minFilter": 9987, "wrapS": 10497, "wrapT": 10497}]
		return self._list("textures", {"source": image, "sampler": 0})

	def material(self, name, texture=None, colour=(1, 1, 1, 1), extras=None, emissive=None, alpha=None, two_sided=False):
		base = {"baseColorFactor": [float(c) for c in colour], "metallicFactor": 0.0, "roughnessFactor": 0.9}
		if texture is not None:
			base["baseColorTexture"] = {"index": texture}
		item = {"name": name, "pbrMetallicRoughness": base}
		if emissive:
			item["emissiveFactor"] = [float(c) for c in emissive]
		if alpha:
			item["alphaMode"] = alpha
		if two_sided:
			item["doubleSided"] = True
		if extras:
			item["extras"] = extras
		return self._list("materials", item)

	def mesh(self, mesh, material):
		points, normals, uvs, weights, faces = mesh.joined()
		attributes = {
			"POSITION": self.numbers(points * self.scale, FLOAT, 34962, bounds=True),
			"NORMAL": self.numbers(normals, FLOAT, 34962),
			"TEXCOORD_0": self.numbers(uvs, FLOAT, 34962)}
		if mesh.bones > 1:
			order = np.argsort(-weights, axis=1)[:, :4]
			best = np.take_along_axis(weights, order, axis=1)
			best[best < 0.004] = 0
			best /= best.sum(axis=1, keepdims=True)
			best = best.astype("<f4")
			best[:, 0] += 1 - best.sum(axis=1)
			order[best == 0] = 0
			attributes["JOINTS_0"] = self.numbers(order, UBYTE, 34962)
			attributes["WEIGHTS_0"] = self.numbers(best, FLOAT, 34962)
		faces = faces.reshape(-1)
		primitive = {"attributes": attributes, "material": material,
			"indices": self.numbers(faces, USHORT if len(points) < 65535 else UINT, 34963)}
		item = {"name": mesh.name, "primitives": [primitive]}
		shapes = mesh.shape_offsets()
		if shapes:
			primitive["targets"] = [{"POSITION": self.numbers(o * self.scale, FLOAT, 34962, bounds=True)} for o in shapes.values()]
			item["weights"] = [0.0] * len(shapes)
			item["extras"] = {"targetNames": list(shapes)}
		return self._list("meshes", item)

	def skin(self, joints, points):
		matrices = np.tile(np.eye(4), (len(joints), 1, 1))
		matrices[:, 3, :3] = -np.asarray(points) * self.scale	# column after column, so the translation is the last row here
		return self._list("skins", {"joints": joints, "inverseBindMatrices": self.numbers(matrices.reshape(-1, 16))})

	def clip(self, name, tracks, extras):
		"""tracks: (node, path, times, values)"""
		clip = {"name": name, "channels": [], "samplers": [], "extras": extras}
		inputs = {}
		for node, path, times, values in tracks:
			values = values * self.scale if path == "translation" else values
			key = np.asarray(times, "<f4").tobytes()
			if key not in inputs:
				inputs[key] = self.numbers(times, FLOAT, bounds=True)
			clip["samplers"].append({"input": inputs[key], "output": self.numbers(values), "interpolation": "LINEAR"})
			clip["channels"].append({"sampler": len(clip["samplers"]) - 1, "target": {"node": node, "path": path}})
		return self._list("animations", clip)

	def clips(self):
		"""The extras of each clip by its name."""
		return {clip["name"]: clip["extras"] for clip in self.json["animations"]}

	def triangles(self):
		return sum(self.json["accessors"][p["indices"]]["count"] for mesh in self.json["meshes"] for p in mesh["primitives"]) // 3

	def save(self, path):
		self.data += b"\0" * (-len(self.data) % 4)
		self.json["buffers"] = [{"byteLength": len(self.data)}]
		text = json.dumps(self.json, separators=(",", ":")).encode()
		text += b" " * (-len(text) % 4)
		with open(path, "wb") as out:
			out.write(struct.pack("<III", 0x46546C67, 2, 28 + len(text) + len(self.data)))
			out.write(struct.pack("<II", len(text), 0x4E4F534A) + text)
			out.write(struct.pack("<II", len(self.data), 0x004E4942) + self.data)
