"""Writes what the game spawns a figure from: its templates, controller, event files, weapons and props."""
import os
from dataclasses import dataclass
from events import event_file, sound_file
from movements import movements

PUPIL_HEIGHT = 1.62


@dataclass
class Layout:
	"""Measures of a model at scale 1, in metres."""
	height: float
	width: float		# radius of the body
	has_face: bool = True


class Bundle:
	"""The folder of one figure and of the variants that share its clips."""

	def __init__(self, root, name):
		self.folder, self.name = os.path.join(root, name), name

	def write(self, path, content):
		path = os.path.join(self.folder, path)
		os.makedirs(os.path.dirname(path), exist_ok=True)
		with open(path, "wb") as out:
			out.write(content if isinstance(content, bytes) else content.encode())

	def figure(self, model, layout, scale=1.0):
		"""The full and the reduced template. The anchors hang on the unit's root, which the scale does not reach."""
		height = layout.height * scale
		classes = "FigureView AniEvent UnitCustomInfo" + (" FaceController" if layout.has_face else "")
		fields = (f'scale="{scale:.3g}" receivesShadows="false" Height="{height:.3g}" Width="{layout.width * scale:.3g}" OffSet="0 {height / 2:.3g} 0" '
			f'HpBar="0 {height + 0.22:.3g} 0" HitPos="0 {height * 0.62:.3g} 0" BuffEffect="0 {height * 0.53:.3g} 0"')
		for name in (model, model + "_LOD1"):
			clips = "" if name == self.name else f' clips="Model/{self.name}.model"'
			self.write(name + ".prefab", f'<object name="{name}" class="{classes}" model="Model/{name}.model"{clips} {fields}/>\n')

	def events(self, name, clips, layout):
		states = "".join(f'\t\t<state name="{state}"/>\n' for state in clips)
		self.write(f"Anievent/{name}.prefab", f'<object name="{name}">\n{movements(self.name, clips, layout)}</object>\n')
		self.write(f"Anievent/{name}.controller", f'<controller>\n\t<layer name="Body" start="Idle01">\n{states}\t</layer>\n</controller>\n')
		self.write(f"Anievent/{name}.bytes", event_file(clips, layout.height / PUPIL_HEIGHT))
		self.write(f"Anievent/{name}_snd.bytes", sound_file(clips))

	def piece(self, folder, name, model, bone, slot):
		"""A weapon or prop. It has so few triangles that its reduced form shows the same model."""
		for file in (name, name + "_LOD1"):
			self.write(f"{folder}/Prefab/{file}.prefab", f'<object name="{name}" class="FigureView AttachObject" model="Model/{model}.model" '
				f'receivesShadows="false" kBoneName="{bone}" kSlotType="{slot}" kInitTrans="true"/>\n')
