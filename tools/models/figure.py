"""Puts one figure together: skeleton, head, hair, body, clothes, weapon, clips, all in one file."""
from dataclasses import dataclass, field
import numpy as np
import props
from body import Body
from curves import unit
from face import CHIN, Face, FaceLook
from glb import Glb
from hair import Hair, HairLook
from mesh import Mesh, closed_ends, cloud, tube
from motion import Animator, grip_axes, quat, rest_hand
from paint import Atlas, dark, light, rgb
from skeleton import SIDES, Build, make_skeleton
from wardrobe import Outfit, Wardrobe
from weapons import Weapon, WeaponLook


@dataclass
class Character:
	name: str
	title: str
	face: FaceLook = field(default_factory=FaceLook)
	hair: HairLook = field(default_factory=HairLook)
	outfit: Outfit = field(default_factory=Outfit)
	weapon: WeaponLook = field(default_factory=WeaponLook)
	second: WeaponLook = None	# in the left hand
	boy: bool = False
	scale: float = 1.0
	bulk: float = 1.0
	neck: float = 1.0			# its width
	head: float = 1.18			# size of the head against the body
	style: str = "sword"		# how it fights
	mood: str = "calm"			# how it stands
	skills: dict = None			# by place, those that differ from its style's
	prop: tuple = None			# a function of props.py, and the figure's ID in Unit.csv, which names the file


def toon(name, shade, outline, width=0.0022, **more):
	return {"shader": "DravixToon", "_HColor": [1, 1, 1, 1], "_SColor": [*shade, 1], "_OutlineColor": [*outline, 1], "_OutlineWidth": width,
		"_EnableOutline": 1, "_RampThreshold": 0.5, "_RampSmoothing": 0.08, "_UseRim": 1, "_RimColor": [1, 0.98, 0.94, 1], **more}


def rim_for(cloth):
	"""Dark cloth would be one mass without a strong light along its edges."""
	dark = float(np.clip(0.62 - max(rgb(cloth)), 0, 0.5)) * 2
	return [1 + 1.3 * dark, 0.98 + 1.5 * dark, 0.94 + 2.4 * dark, 1]


def hand_frame(tag):
	"""The grip's turn in the rest pose: the blade leaves at the thumb, the edge looks along the knuckles."""
	z = grip_axes(tag == "L")
	down = rest_hand(tag == "L")
	y = unit(z * (down @ z) - down)
	return np.stack([np.cross(y, z), y, z], axis=1)


def emotions(skeleton, atlas, head):
	"""Small signs beside the face that stories switch on: blush, a drop of sweat, anger."""
	from face import surface, soft_normals
	bone = skeleton.one("Bip001 Head")
	shy = Mesh("emotion_shy", "Sign", len(skeleton.names))
	area = atlas.plain("#f0606c")
	for m in (1, -1):
		for k in range(4):
			x = m * (0.044 + 0.0075 * k)
			t = np.linspace(0, 1, 4)
			line = np.stack([surface(x + m * 0.004 * t + w, 0.060 + 0.010 * t, 0.002, head) for w in (-0.0011, 0.0011)], axis=1)
			shy.grid(line, bone, area, closed=False, out=(0, 0, 1), normals=soft_normals(line))
	sweat = Mesh("em_sweat", "Sign", len(skeleton.names))
	path = np.array([(0.092, CHIN + 0.190, 0.075), (0.094, CHIN + 0.180, 0.078), (0.096, CHIN + 0.166, 0.082), (0.097, CHIN + 0.156, 0.084)])
	sweat.grid(closed_ends(tube(path, np.array([0.001, 0.005, 0.009, 0.006]), None, 8)), bone, atlas.plain("#9fdcff"))
	anger = Mesh("em_anger", "Sign", len(skeleton.names))
	for k in range(4):
		a = np.pi / 2 * k + 0.4
		c = np.array([0.088, CHIN + 0.205, 0.098])
		def at(r, q):
			return c + [r * np.cos(a + q), r * np.sin(a + q), 0.0]
		anger.grid(closed_ends(tube(np.array([at(0.024, 0.30), at(0.010, 0.62), at(0.010, 0.95), at(0.024, 1.27)]), 0.0028, None, 5)), bone, atlas.plain("#e0303c"))
	return [shy, sweat, anger]


def grow_head(s, size, meshes):
	"""The head is built in natural size; a drawn figure wears a larger one."""
	pivot = s.at("Bip001 Head") * [0, 1, 0]
	for mesh in meshes:
		mesh.points = [pivot + (p - pivot) * size for p in mesh.points]
		mesh.shapes = {name: [(first, offsets * size) for first, offsets in pieces] for name, pieces in mesh.shapes.items()}
	for k, name in enumerate(s.names):
		if name.startswith("Bone_Hair"):
			s.points[k] = pivot + (s.points[k] - pivot) * size


def make_figure(who, path, clips=(), coarse=False):
	hair, outfit = who.hair, who.outfit
	build = Build(bulk=who.bulk, neck=who.neck, shoulder=0.132 if who.boy else 0.116, hip=0.066 if who.boy else 0.070)
	if hair.ends:
		start, end = (np.asarray(p, float) for p in hair.ends)
		build.tail = (tuple(start), tuple(start * 0.55 + end * 0.45))
	elif outfit.neck == "scarf":
		build.tail = ((0.030, 1.235, -0.09), (0.050, 1.06, -0.15))
	build.back_end = {"long": 1.31 - hair.length, "bob": 1.24}.get(hair.back, 1.28)
	build.skirt_end = outfit.tails or (outfit.skirt_end if outfit.bottom in ("pleats", "flare") else 0.62)
	if "cape" in outfit.extras:
		build.skirt_end = min(build.skirt_end, 0.52)
	s = make_skeleton(build)
	s.is_pupil = True
	s.skirt = 0.035 if outfit.bottom in ("pleats", "flare") else 0.0
	count = len(s.names)
	atlas = Atlas(1024, who.face.skin)
	face, mouth = Mesh("face", "Face", count), Mesh("face_mouth", "Face", count)
	strands, skin, cloth, worn = (Mesh(name, material, count, coarse) for name, material in (("hair", "Hair"), ("skin", "Skin"), ("cloth", "Cloth"), ("headwear", "Cloth")))
	head = Face(face, mouth, s, who.face, atlas)
	Hair(strands, s, hair, atlas)
	body = Body(skin, s, build, who.boy)
	s.hip = body.trunk(np.radians(76), 0.945, 0.022)
	body.neck(atlas.part(32, 48, lambda b: (b.fill(who.face.skin), b.fade(dark(who.face.skin, 0.32, "#c04a50"), 0.35, 0.62, 0, 0.8))))
	Wardrobe(cloth, worn, body, outfit, who.face.skin, atlas)
	signs = emotions(s, atlas, head.shape)

	grow_head(s, who.head, (face, mouth, strands, worn, *signs))

	glb = Glb({"name": who.name, "title": who.title, "style": who.style}, who.scale)
	picture = glb.picture(who.name + "_base", atlas.png())
	glb.picture(who.name + "_shadow", head.shadow_map())
	warm = dark(who.face.skin, 0.7, "#5c2c34")
	materials = {
		"Face": glb.material("Face", picture, extras=toon("Face", (1, 0.86, 0.84), warm, 0.0016, keywords=["_SDFSHADOWMAP"],
			_ShadowMap=f"#{who.name}_shadow", _LdotFL=[1, 0, 0, 0], _RimColor=[1, 0.98, 0.94, 0])),	# lit like an egg, it would be all rim from behind
		"Skin": glb.material("Skin", picture, extras=toon("Skin", (1, 0.86, 0.84), warm, 0.0018)),
		"Hair": glb.material("Hair", picture, extras=toon("Hair", (0.76, 0.66, 0.82), dark(hair.colour, 0.62, "#4a2438"), _RimColor=[1, 0.98, 0.94, 0.35], _OutlineDepth=0.014,	# a line around the hair, not around every strand
			_IsFrontHair=1)),	# all of it, for one draw call: what lies behind the face does not shade it
		"Cloth": glb.material("Cloth", picture, extras=toon("Cloth", (0.70, 0.68, 0.84), (0.34, 0.28, 0.38), _RimColor=rim_for(outfit.main))),
		"Sign": glb.material("Sign", picture, extras=toon("Sign", (1, 1, 1), (0.5, 0.3, 0.3), _EnableOutline=0))}
	joints, skinned = add_bones(glb, s)
	nodes = {}
	for mesh in (face, mouth, strands, skin, cloth, worn, *signs):
		if mesh.count:
			nodes[mesh.name] = glb.node(mesh.name, None, mesh=glb.mesh(mesh, materials[mesh.material]), skin=skinned, hidden=mesh in signs)
	weapons, shapes = [], {}
	for tag, prop, look in (("R", "Bip001 Prop1", who.weapon), ("L", "Bip001 Prop2", who.second)):
		if look:
			shapes[tag] = cloud(Weapon(look).mesh) @ hand_frame(tag).T
			weapons.append(add_weapon(glb, look, f"weapon_{tag}", joints[s.index(prop)], hand_frame(tag)))
	glb.node("Bone_Weapon_Effect", weapons[0])
	if clips:
		Animator(s).write(clips, glb, joints, [nodes["face"], nodes["face_mouth"]], weapons, shapes)
	glb.save(path)
	return glb


def add_bones(glb, s):
	"""The skeleton stands at the top of the model, where the game looks for it; "Bone_BottomRoot" never moves."""
	joints = []
	for name, parent, point in zip(s.names, s.parents, s.points):
		joints.append(glb.node(name, None if parent < 0 else joints[parent], point if parent < 0 else point - s.points[parent]))
	moving = s.names.index("Bone_BottomRoot")
	return joints, glb.skin(joints[:moving], s.points[:moving])


def make_weapon(look, path, name, scale=1.0):
	"""A weapon of its own: put it without any turn or shift under the node weapon_R or weapon_L of a figure."""
	glb = Glb({"name": name}, scale)
	add_weapon(glb, look, name)
	glb.save(path)


def add_weapon(glb, look, name, parent=None, turn=None):
	weapon = Weapon(look, name)
	picture = glb.picture(name + "_base", weapon.atlas.png())
	material = glb.material("Weapon", picture, extras=toon("Weapon", (0.66, 0.66, 0.84), (0.30, 0.28, 0.40)))
	more = {} if turn is None else {"rotation": [float(v) for v in quat(turn)]}
	return glb.node(name, parent, mesh=glb.mesh(weapon.mesh, material), **more)


def make_prop(name, path, scale):
	"""A prop of its own, for the pelvis."""
	glb, atlas, mesh = Glb({"name": name}, scale), Atlas(64), Mesh(name, "Prop")
	getattr(props, name)(props.Kit(mesh, atlas, np.ones(1), (0, 0, 0)), None)
	material = glb.material("Prop", glb.picture(name + "_base", atlas.png()), extras=toon("Prop", (0.66, 0.66, 0.84), (0.30, 0.28, 0.40)))
	glb.node(name, None, mesh=glb.mesh(mesh, material))
	glb.save(path)
