"""
Renders posed models for print rather than for speed: supersampled, with a shadow map, a coloured rim light, and
outlines whose width is given in pixels. The camera looks along -z, so models are turned instead.
"""
import io
from dataclasses import dataclass
import moderngl
import numpy as np
from PIL import Image, ImageFilter
from paint import rgb

SUPERSAMPLE = 3
SHADOW_MAP = 1536
KEY_LIGHT = np.array([-0.42, 0.50, 0.76])

VERTEX = """
#version 330
uniform mat4 view; uniform float hull; uniform float behind;
in vec3 p; in vec3 n; in vec2 t; out vec3 normal; out vec2 uv; out vec3 world;
void main() { normal = n; uv = t; world = p; gl_Position = view * vec4(p + n * hull - vec3(0, 0, hull * 1.5 + behind), 1); }
"""
FRAGMENT = """
#version 330
uniform sampler2D picture; uniform sampler2D depths; uniform mat4 lightView; uniform vec3 key;
uniform vec3 shade; uniform vec3 line; uniform vec3 back; uniform float hull; uniform float glow; uniform float gloss; uniform float skin; uniform float narrow; uniform float bias; uniform bool backlit; uniform float folds;
uniform bool isDepthPass;
in vec3 normal; in vec2 uv; in vec3 world; out vec4 colour;
void main()
{
	if (isDepthPass) { colour = vec4(1); return; }
	vec3 c = texture(picture, uv, -0.5).rgb;
	if (hull > 0) { colour = vec4(c * line * 0.85, 1); return; }
	c += vec3(0.10, 0.10, 0.13) * pow(1 - max(c.r, max(c.g, c.b)), 2) * (1 - skin); // black cloth would vanish on a dark panel
	vec3 n = normalize(normal);
	if (backlit) // the light around the silhouette comes later; how far a fold catches it goes into the upper half of alpha
	{
		float fold = max(smoothstep(0.45, 0.95, dot(n, normalize(vec3(0.92, 0.25, -0.30)))), smoothstep(0.55, 0.95, dot(n, normalize(vec3(-0.90, 0.35, -0.30)))));
		colour = vec4(c, 0.5 + 0.5 * fold * folds);
		return;
	}
	vec3 s = (lightView * vec4(world + n * bias, 1)).xyz * 0.5 + 0.5;
	float open = 0;
	for (int k = 0; k < 4; ++k)
		open += 0.25 * step(s.z - 0.001, texture(depths, s.xy + vec2(k / 2 - 0.5, k % 2 - 0.5) * 0.001).r);
	float facing = dot(n, key);
	float lit = smoothstep(0.20 - 0.12 * skin, 0.27 - 0.02 * skin, facing) * open;
	vec3 tone = mix(shade * mix(1.0, 0.88, (1 - skin) * smoothstep(0.0, -0.5, facing)), vec3(1.03, 1.01, 0.99), lit);
	vec3 result = c * tone * mix(0.93 + 0.09 * facing, 1.0, skin);
	result += (1 - result) * (0.25 + c * 0.6) * gloss * lit * smoothstep(0.955, 0.975, dot(n, normalize(key + vec3(0, 0.15, 0.7))));
	float rim = smoothstep(0.70 + narrow, 0.80 + narrow, dot(n, normalize(vec3(0.85, 0.30, -0.15))));
	result += (1 - result) * back * rim * (0.50 - 0.25 * skin);
	colour = vec4(mix(result, c, glow), 1);
}
"""


@dataclass
class Part:
	name: str
	points: np.ndarray
	normals: np.ndarray
	uvs: np.ndarray
	faces: np.ndarray
	material: dict
	png: bytes


def turned(yaw, pitch):
	"""Turns a model as if the camera had gone round it and up, in degrees."""
	a, b = np.radians(-yaw), np.radians(pitch)
	return np.array([[1, 0, 0], [0, np.cos(b), -np.sin(b)], [0, np.sin(b), np.cos(b)]]) @ np.array([[np.cos(a), 0, np.sin(a)], [0, 1, 0], [-np.sin(a), 0, np.cos(a)]])


def rolled(degrees):
	"""Turns a model anticlockwise in the picture."""
	c, s = np.cos(np.radians(degrees)), np.sin(np.radians(degrees))
	return np.array([[c, -s, 0], [s, c, 0], [0, 0, 1]])


def parts_of(model, world, face, view):
	"""The visible meshes in a pose; `face` gives the weights of blend shapes."""
	parts = []
	for k, node in enumerate(model.nodes):
		if "mesh" not in node or "extensions" in node:
			continue
		for primitive, points, normals in model.posed(node, world, None, face, world[k]):
			material = model.json["materials"][primitive["material"]]
			parts.append(Part(node["name"], points @ view.T, normals @ view.T, model.read(primitive["attributes"]["TEXCOORD_0"]),
				model.read(primitive["indices"]).astype("u4"), material, model.png(material["pbrMetallicRoughness"]["baseColorTexture"]["index"])))
	return parts


def box_view(axes, middle, half):
	"""An orthographic projection of the box around `middle`."""
	m = np.eye(4)
	m[:3, :3] = axes / np.asarray(half)[:, None] * np.array([1, 1, -1.0])[:, None]
	m[:3, 3] = -m[:3, :3] @ middle
	return m.T.astype("f4").tobytes()


def depths(solid, most):
	"""How many pixels each one lies inside of the silhouette, up to `most`."""
	left, depth = np.pad(solid, 1), np.zeros(solid.shape, "u1")
	for k in range(most):
		depth += left[1:-1, 1:-1]
		near = left[1:-1, 1:-1] & left[:-2, 1:-1] & left[2:, 1:-1] & left[1:-1, :-2] & left[1:-1, 2:]
		if k % 2:	# so that distances grow in circles rather than in diamonds
			near &= left[:-2, :-2] & left[:-2, 2:] & left[2:, :-2] & left[2:, 2:]
		left = np.pad(near, 1)
	return depth


def rimmed(picture, width):
	"""
	A dark figure with white light on its silhouette, `width` pixels deep. Its face stays hidden: who comes is not told yet.
	Thin parts, such as blades and ribbons, keep a dark core: all white they would look transparent before a light.
	"""
	pixels = np.asarray(picture, float) / 255
	solid = pixels[..., 3] > 0.25
	# Pinholes between strands would each get a bright edge of their own.
	filled = Image.fromarray((solid * 255).astype("u1"))
	for kind in [ImageFilter.MaxFilter(5)] * 6 + [ImageFilter.MinFilter(5)] * 6:
		filled = filled.filter(kind)
	depth = depths(np.asarray(filled) > 0, round(width * 2.5))
	small = Image.fromarray(depth).reduce(3)
	for _ in range(round(width * 0.8)):
		small = small.filter(ImageFilter.MaxFilter(3))
	thickness = np.asarray(small.resize(picture.size), float)
	share = depth / np.clip(thickness * 0.42, 2.0, width)
	down, right = np.gradient(np.asarray(Image.fromarray((solid * 255).astype("u1")).filter(ImageFilter.GaussianBlur(width * 2)), float))
	from_above = 0.75 + 0.25 * down / (np.hypot(down, right) + 1e-6)	# below, the line is thinner, but as bright
	edge, glow = np.clip((from_above - share) * 4, 0, 1), np.clip(2.6 - share, 0, 1) * from_above
	fold = np.clip(pixels[..., 3] * 2 - 1, 0, 1)
	lit = 0.02 + 0.10 * fold + 0.16 * glow ** 2
	lit = (lit + (1 - lit) * edge)[..., None].repeat(3, axis=2)
	return Image.fromarray((np.dstack([np.clip(lit, 0, 1), solid]) * 255).astype("u1"), "RGBA")


class Studio:
	def __init__(self):
		self.gl = moderngl.create_standalone_context(backend="egl")
		self.gl.enable(moderngl.DEPTH_TEST | moderngl.CULL_FACE)
		self.program = self.gl.program(vertex_shader=VERTEX, fragment_shader=FRAGMENT)
		self.depths = self.gl.depth_texture((SHADOW_MAP, SHADOW_MAP))
		self.depths.compare_func = ""
		self.depths.filter = (moderngl.NEAREST, moderngl.NEAREST)
		self.shadow_target = self.gl.framebuffer(depth_attachment=self.depths)
		self.textures, self.targets = {}, {}

	def texture(self, png):
		if png not in self.textures:
			picture = Image.open(io.BytesIO(png)).convert("RGB")
			self.textures[png] = self.gl.texture(picture.size, 3, picture.tobytes())
			self.textures[png].build_mipmaps(max_level=2)	# smaller ones would mix the atlas's neighbours
		return self.textures[png]

	def shoot(self, parts, size, middle, height, colour, line, backlit=False):
		"""
		A transparent picture that shows `height` metres around `middle`; `line` is the outline's width in pixels.
		`backlit` gives a dark figure with white edges.
		"""
		gl, program = self.gl, self.program
		buffers = [(gl.buffer(np.concatenate([p.points, p.normals, p.uvs], axis=1).astype("f4").tobytes()), gl.buffer(p.faces.tobytes())) for p in parts]
		arrays = [gl.vertex_array(program, [(vertices, "3f 3f 2f", "p", "n", "t")], indices) for vertices, indices in buffers]

		key = KEY_LIGHT / np.linalg.norm(KEY_LIGHT)
		side = np.cross([0, 1.0, 0], key)
		side /= np.linalg.norm(side)
		reach = 0.75 * height * max(1, size[0] / size[1])
		light_view = box_view(np.array([side, np.cross(key, side), key]), middle, (reach, reach, 3))
		self.shadow_target.use()
		self.shadow_target.clear()
		program["view"].write(light_view)
		program["hull"], program["behind"], program["isDepthPass"], gl.cull_face = 0.0, 0.0, True, "back"
		for part, array in zip(parts, arrays):
			# A hat's brim or a raised weapon would put the whole face in the shade.
			if not part.name.startswith(("face", "headwear", "weapon", "hat")):
				array.render()

		large = (size[0] * SUPERSAMPLE, size[1] * SUPERSAMPLE)
		if large not in self.targets:
			self.targets[large] = gl.simple_framebuffer(large)
		target = self.targets[large]
		target.use()
		target.clear(0.14, 0.10, 0.18, 0)
		self.depths.use(1)
		program["view"].write(box_view(np.eye(3), middle, (height / 2 * size[0] / size[1], height / 2, 4)))
		program["lightView"].write(light_view)
		program["isDepthPass"], program["depths"], program["key"], program["bias"] = False, 1, tuple(key), 0.003 + reach * 0.004
		program["backlit"] = backlit
		program["back"] = tuple(0.35 + 0.65 * v for v in rgb(colour))
		for part, array in zip(parts, arrays):
			kind, values = part.material["name"], part.material["extras"]
			self.texture(part.png).use(0)
			program["shade"], program["line"] = tuple(values["_SColor"][:3]), tuple(values["_OutlineColor"][:3])
			program["glow"], program["skin"] = float(values.get("_Glow", 0)), float(kind in ("Face", "Skin"))
			program["folds"], program["narrow"] = float(kind == "Body"), 0.16 * (kind == "Hair")	# lit as one mass, half of it would be rim
			program["gloss"] = {"Hair": 0.4, "Weapon": 0.7, "Body": 0.3}.get(kind, 0.0)
			program["hull"], program["behind"], gl.cull_face = 0.0, 0.0, "back"
			array.render()
			if values["_EnableOutline"] and not backlit:
				program["hull"], gl.cull_face = line * (0.6 if kind in ("Face", "Hair") else 0.8) * height / size[1], "front"
				program["behind"] = values.get("_OutlineDepth", 0.0)
				array.render()
		picture = Image.frombytes("RGBA", large, target.read(components=4)).transpose(Image.FLIP_TOP_BOTTOM)
		for thing in arrays + [b for pair in buffers for b in pair]:
			thing.release()

		if backlit:
			picture = rimmed(picture, 5 * SUPERSAMPLE * size[1] / 768)

		# A heavier line around the silhouette, as an inker would draw it.
		inked = Image.new("RGBA", large, (255, 255, 255) if backlit else (40, 28, 52))
		inked.putalpha(picture.getchannel("A").filter(ImageFilter.GaussianBlur(line * SUPERSAMPLE * 0.45)).point(lambda a: min(255, a * 7)))
		inked.alpha_composite(picture)
		return inked.resize(size, Image.LANCZOS)
