#!/usr/bin/python3
"""
Draws made models with toon light and outlines, off screen, to judge them by eye.

	look.py out.png model.glb [clip@seconds ...] [--turn 0,35,90] [--head] [--shape FaceSmile=1,MouthA=1] [--size 300x420]

Each clip@seconds (or clip@all for eight moments) and each turn gives one picture of the sheet.
"""
import needs
import argparse
import io
import json
import math
import struct
import moderngl
import numpy as np
from PIL import Image, ImageDraw

VERTEX = """
#version 330
uniform mat4 view; uniform float hull; uniform float behind;
in vec3 p; in vec3 n; in vec2 t; out vec3 normal; out vec2 uv; out vec3 world;
void main() { normal = n; uv = t; world = p; gl_Position = view * vec4(p + n * hull, 1); gl_Position.z += (gl_Position.w - gl_Position.z) * behind / (gl_Position.w + behind); }
"""
FRAGMENT = """
#version 330
uniform sampler2D picture; uniform vec4 base; uniform vec3 shade; uniform vec3 line; uniform float hull; uniform vec3 eye; uniform float glow; uniform float edge; uniform float soft;
in vec3 normal; in vec2 uv; in vec3 world; out vec4 colour;
void main()
{
	vec4 c = texture(picture, uv) * base;
	if (hull > 0) { colour = vec4(c.rgb * line, 1); return; }
	vec3 n = normalize(normal);
	float l = dot(n, normalize(vec3(0.45, 0.75, 0.75)));
	float lit = smoothstep(0.12 - soft, 0.12 + soft, l);
	vec3 v = normalize(eye - world);
	float rim = smoothstep(0.62, 0.72, 1 - max(dot(n, v), 0)) * smoothstep(-0.1, 0.5, l) * 0.16 * edge;
	colour = vec4(mix(c.rgb * mix(shade, vec3(1), lit) + rim, c.rgb, glow), c.a);
}
"""


class Model:
	def __init__(self, path):
		raw = open(path, "rb").read()
		length = struct.unpack_from("<I", raw, 12)[0]
		self.json = json.loads(raw[20:20 + length])
		self.data = raw[28 + length:]
		self.nodes = self.json["nodes"]
		self.parent = [-1] * len(self.nodes)
		for k, node in enumerate(self.nodes):
			for child in node.get("children", []):
				self.parent[child] = k

	def read(self, k):
		a = self.json["accessors"][k]
		v = self.json["bufferViews"][a["bufferView"]]
		kind = {5126: "<f4", 5123: "<u2", 5125: "<u4", 5121: "u1"}[a["componentType"]]
		width = {"SCALAR": 1, "VEC2": 2, "VEC3": 3, "VEC4": 4, "MAT4": 16}[a["type"]]
		out = np.frombuffer(self.data, kind, a["count"] * width, v["byteOffset"] + a.get("byteOffset", 0))
		return out if width == 1 else out.reshape(-1, width)

	def pose(self, name=None, time=0.0):
		"""World matrices of all nodes and the blend-shape weights of their meshes at a moment of a clip."""
		trs = [[np.array(n.get("translation", (0, 0, 0.0))), np.array(n.get("rotation", (0, 0, 0, 1.0))), np.array(n.get("scale", (1, 1, 1.0)))] for n in self.nodes]
		shapes = {}
		for clip in self.json.get("animations", []):
			if clip["name"] != name:
				continue
			for channel in clip["channels"]:
				sampler = clip["samplers"][channel["sampler"]]
				t, values = self.read(sampler["input"]), self.read(sampler["output"])
				values = values.reshape(len(t), -1)
				i = int(np.clip(np.searchsorted(t, time) - 1, 0, max(len(t) - 2, 0)))
				j = min(i + 1, len(t) - 1)
				s = np.clip((time - t[i]) / max(t[j] - t[i], 1e-6), 0, 1)
				a, b = values[i], values[j]
				if channel["target"]["path"] == "rotation" and a @ b < 0:
					b = -b
				v = a * (1 - s) + b * s
				node, path = channel["target"]["node"], channel["target"]["path"]
				if path == "weights":
					shapes[node] = v
				else:
					trs[node][("translation", "rotation", "scale").index(path)] = v
		world = [None] * len(self.nodes)

		def matrix(k):
			if world[k] is None:
				t, r, s = trs[k]
				x, y, z, w = r / np.linalg.norm(r)
				m = np.eye(4)
				m[:3, :3] = np.array([[1 - 2 * (y * y + z * z), 2 * (x * y - z * w), 2 * (x * z + y * w)],
					[2 * (x * y + z * w), 1 - 2 * (x * x + z * z), 2 * (y * z - x * w)],
					[2 * (x * z - y * w), 2 * (y * z + x * w), 1 - 2 * (x * x + y * y)]]) * s
				m[:3, 3] = t
				world[k] = m if self.parent[k] < 0 else matrix(self.parent[k]) @ m
			return world[k]
		for k in range(len(self.nodes)):
			matrix(k)
		return world, shapes

	def posed(self, node, world, weights, wanted, own):
		"""Each primitive of a node's mesh with its points and normals; `wanted` overrides blend-shape weights by name."""
		mesh = self.json["meshes"][node["mesh"]]
		names = mesh.get("extras", {}).get("targetNames", [])
		weights = np.zeros(len(names)) if weights is None else np.array(weights, float)
		for name, value in wanted.items():
			if name in names:
				weights[names.index(name)] = value
		for primitive in mesh["primitives"]:
			at = primitive["attributes"]
			p, n = self.read(at["POSITION"]).astype(float), self.read(at["NORMAL"]).astype(float)
			for k, w in enumerate(weights):
				if w > 0.001:
					p = p + w * self.read(primitive["targets"][k]["POSITION"])
			if "skin" in node:
				skin = self.json["skins"][node["skin"]]
				inverse = self.read(skin["inverseBindMatrices"]).reshape(-1, 4, 4).transpose(0, 2, 1)
				joints = np.array([world[j] for j in skin["joints"]]) @ inverse
				m = np.einsum("vk,vkij->vij", self.read(at["WEIGHTS_0"]), joints[self.read(at["JOINTS_0"]).astype(int)])
			else:
				m = np.broadcast_to(own, (len(p), 4, 4))
			p = np.einsum("vij,vj->vi", m[:, :3, :3], p) + m[:, :3, 3]
			n = np.einsum("vij,vj->vi", m[:, :3, :3], n)
			yield primitive, p, n

	def png(self, texture):
		v = self.json["bufferViews"][self.json["images"][self.json["textures"][texture]["source"]]["bufferView"]]
		return self.data[v["byteOffset"]:v["byteOffset"] + v["byteLength"]]


class Viewer:
	def __init__(self, size, samples=4):
		self.size = size
		self.gl = moderngl.create_standalone_context(backend="egl")
		self.program = self.gl.program(vertex_shader=VERTEX, fragment_shader=FRAGMENT)
		self.drawn = self.gl.framebuffer([self.gl.renderbuffer(size, 4, samples=samples)], self.gl.depth_renderbuffer(size, samples=samples))
		self.flat = self.gl.framebuffer([self.gl.renderbuffer(size, 4)])
		self.gl.enable(moderngl.DEPTH_TEST | moderngl.CULL_FACE | moderngl.BLEND)
		self.white = self.gl.texture((1, 1), 4, b"\xff" * 4)
		self.textures = {}

	def texture(self, model, k):
		if (id(model), k) not in self.textures:
			picture = Image.open(io.BytesIO(model.png(k))).convert("RGBA")
			texture = self.gl.texture(picture.size, 4, picture.tobytes())
			texture.build_mipmaps()
			texture.anisotropy = 8
			self.textures[id(model), k] = texture
		return self.textures[id(model), k]

	def draw(self, scene, target, distance, turn=0.0, height=0.0, fov=20.0, background=(0.83, 0.87, 0.93), hidden=("emotion_", "em_")):
		"""scene: list of (model, clip, seconds, blend shapes, offset)"""
		self.drawn.use()
		self.gl.clear(*background, 1.0)
		a, h = math.radians(turn), math.radians(height)
		target = np.array(target, float)
		eye = target + distance * np.array([math.sin(a) * math.cos(h), math.sin(h), math.cos(a) * math.cos(h)])
		f = (target - eye) / distance
		right = np.cross(f, [0, 1, 0])
		right /= np.linalg.norm(right)
		look = np.eye(4)
		look[:3, :3] = right, np.cross(right, f), -f
		look[:3, 3] = -look[:3, :3] @ eye
		q = 1 / math.tan(math.radians(fov) / 2)
		near, far = distance * 0.05, max(distance * 30, 450)
		lens = np.array([[q * self.size[1] / self.size[0], 0, 0, 0], [0, q, 0, 0], [0, 0, (far + near) / (near - far), 2 * far * near / (near - far)], [0, 0, -1, 0]])
		self.program["view"].write((lens @ look).T.astype("f4").tobytes())
		self.program["eye"] = tuple(eye)
		for model, clip, time, wanted, offset in scene:
			world, shapes = model.pose(clip, time)
			for k, node in enumerate(model.nodes):
				if "mesh" not in node or node["name"].lower().startswith(hidden):
					continue
				self.mesh(model, node, world, shapes.get(k), wanted, np.asarray(offset, float), world[k], distance)
		self.gl.copy_framebuffer(self.flat, self.drawn)
		return Image.frombytes("RGBA", self.size, self.flat.read(components=4)).transpose(Image.FLIP_TOP_BOTTOM).convert("RGB")

	def mesh(self, model, node, world, weights, wanted, offset, own, distance):
		for primitive, p, n in model.posed(node, world, weights, wanted, own):
			p, at = p + offset, primitive["attributes"]
			uv = model.read(at["TEXCOORD_0"])
			faces = model.read(primitive["indices"]).astype("u4")
			buffer = self.gl.buffer(np.concatenate([p, n, uv], axis=1).astype("f4").tobytes())
			array = self.gl.vertex_array(self.program, [(buffer, "3f 3f 2f", "p", "n", "t")], self.gl.buffer(faces.tobytes()))
			material = model.json["materials"][primitive["material"]]
			pbr, extras = material["pbrMetallicRoughness"], material.get("extras", {})
			(self.texture(model, pbr["baseColorTexture"]["index"]) if "baseColorTexture" in pbr else self.white).use(0)
			self.program["base"] = tuple(pbr.get("baseColorFactor", (1, 1, 1, 1)))
			self.program["shade"] = tuple(extras.get("_SColor", (0.72, 0.68, 0.82))[:3])
			self.program["line"] = tuple(extras.get("_OutlineColor", (0.35, 0.28, 0.35))[:3])
			self.program["glow"] = float(extras.get("_Glow", 0))
			self.program["edge"] = float(extras.get("_UseRim", 1)) * extras.get("_RimColor", [1])[-1]
			self.program["soft"] = 0.45 if material["name"] == "Foliage" else 0.04	# a hard edge would cut through all tufts of a crown
			self.program["hull"], self.program["behind"] = 0.0, 0.0
			self.gl.cull_face = "back"
			if material.get("doubleSided"):
				self.gl.disable(moderngl.CULL_FACE)
			array.render()
			self.gl.enable(moderngl.CULL_FACE)
			if extras.get("_EnableOutline", 1) and material.get("alphaMode") != "BLEND":
				self.program["hull"], self.program["behind"] = extras.get("_OutlineWidth", 0.0022) * min(2.0, 0.35 + distance / 8), extras.get("_OutlineDepth", 0.0)
				self.gl.cull_face = "front"
				array.render()
			array.release()
			buffer.release()


def sheet(pictures, columns):
	w, h = pictures[0][1].size
	rows = -(-len(pictures) // columns)
	out = Image.new("RGB", (w * columns, h * rows), "white")
	pen = ImageDraw.Draw(out)
	for k, (title, picture) in enumerate(pictures):
		x, y = k % columns * w, k // columns * h
		out.paste(picture, (x, y))
		pen.text((x + 5, y + 4), title, fill=(40, 40, 60))
	return out


def main():
	p = argparse.ArgumentParser()
	p.add_argument("out")
	p.add_argument("items", nargs="+")
	p.add_argument("--turn", default="0")
	p.add_argument("--head", action="store_true")
	p.add_argument("--shape", default="")
	p.add_argument("--size", default="300x460")
	p.add_argument("--columns", type=int, default=0)
	p.add_argument("--aim", default="")
	p.add_argument("--distance", type=float, default=0)
	p.add_argument("--height", type=float, default=4)
	p.add_argument("--moments", type=int, default=8)
	p.add_argument("--fov", type=float, default=20)
	p.add_argument("--stage", default="", help="a place to stand in")
	p.add_argument("--row", type=float, default=0, help="all models in one picture, so many metres apart")
	a = p.parse_args()
	size = tuple(int(x) for x in a.size.split("x"))
	viewer, models, clips = Viewer(size), [], []
	for item in a.items:
		if item.endswith(".glb"):
			models.append((item, Model(item)))
		else:
			clips.append(item)
	target = [float(x) for x in a.aim.split(",")] if a.aim else ((0, 1.44, 0) if a.head else (0, 0.82, 0))
	distance = a.distance or (1.45 if a.head else 5.2)
	faces = [dict((s.split("=")[0], float(s.split("=")[1])) for s in group.split(",") if s) for group in a.shape.split("/")]
	pictures = []
	place = [(Model(a.stage), None, 0, {}, (0, 0, 0))] if a.stage else []
	if a.row:
		middle = (len(models) - 1) / 2
		for clip in clips or ["@0"]:
			name, time = clip.split("@")
			group = [(model, name, float(time), faces[0], ((k - middle) * a.row, 0, -0.25 * a.row * abs(k - middle))) for k, (_, model) in enumerate(models)]
			for turn in a.turn.split(","):
				pictures.append((clip, viewer.draw(place + group, target, distance, float(turn), a.height, a.fov)))
		models = []
	for path, model in models:
		moments = []
		for clip in clips or ["@0"]:
			name, time = clip.split("@") if "@" in clip else (clip, "all")
			if time == "all":
				found = [c for c in model.json.get("animations", []) if c["name"] == name]
				length = found[0]["extras"]["length"] if found else 0
				moments += [(name, length * k / (a.moments - 1)) for k in range(a.moments)]
			else:
				moments.append((name, float(time)))
		for name, time in moments:
			for face in faces:
				for turn in a.turn.split(","):
					title = f"{name} {time:.2f}" if name else (",".join(face) or path.split("/")[-1][:-4])
					pictures.append((title, viewer.draw(place + [(model, name, time, face, (0, 0, 0))], target, distance, float(turn), a.height, a.fov)))
	sheet(pictures, a.columns or min(len(pictures), 8)).save(a.out)


if __name__ == "__main__":
	main()
