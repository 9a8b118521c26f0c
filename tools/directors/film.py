"""Writes timelines and their templates: camera moves baked to keys, and objects that appear on cue."""
import math
import os
import random
from collections import defaultdict
from xml.sax.saxutils import quoteattr

import numpy as np

RATE = 30	# camera keys a second
SOUNDS = "Sound/Fx/Battle/Common/"


def text(value):
	if isinstance(value, str):
		return value
	if isinstance(value, bool):
		return str(value).lower()
	return " ".join(f"{round(float(v), 3) + 0:g}" for v in np.atleast_1d(value))


def element(tag, children=(), **attributes):
	"""A trailing "_" lets a Python keyword be an attribute."""
	head = tag + "".join(f" {name.rstrip('_')}={quoteattr(text(value))}" for name, value in attributes.items())
	inner = "".join("\t" + line + "\n" for child in children for line in child.splitlines())
	return f"<{head}>\n{inner}</{tag}>" if inner else f"<{head}/>"


def use(template, children=(), **attributes):
	return element("use", children, template=template, **attributes)


def vec(*numbers):
	return np.array(numbers, float)


def around(center, degrees, distance, height):
	"""A point on a circle about the center: 0 degrees is in front of a figure, 90 at +x. The height is above the floor."""
	angle = math.radians(degrees)
	return vec(center[0] + math.sin(angle) * distance, height, center[2] + math.cos(angle) * distance)


def smooth(t):
	return t * t * (3 - 2 * t)


def settle(t):
	"""Fast at first, and never quite still."""
	return 0.8 * (1 - (1 - t) ** 4) + 0.2 * t


def view(at, degrees, distance, height, fov=40, roll=0):
	"""A camera that circles what it looks at. Views blend by these numbers, so a move is an arc."""
	return vec(*at, degrees, distance, height, fov, roll)


class Film:
	def __init__(self):
		self.length = 0
		self.tracks = defaultdict(list)		# clips by kind, name and target
		self.keys = defaultdict(list)		# of the root's own clip, by target and property
		self.shots = defaultdict(list)		# by camera
		self.shakes = []
		self.objects = []

	def clip(self, kind, name, start, length, target=None, **says):
		self.tracks[kind, name, target].append((start, element("clip", start=start, length=length, **says)))

	def sound(self, time, name, volume=1):
		self.clip("audio", "Master_SE_Battle_Common", time, 0.2, sound=f"{SOUNDS}{name}.ogg", volume=volume)

	def voice(self, time, name):
		self.clip("audio", "Master_Voice", time, 0.2, sound=f"Sound/Fx/Voice/{name}.ogg")

	def show(self, target, start, length):
		self.clip("activation", target, start, length, target)

	def cue(self, time, template, length=1.4, **attributes):
		"""An effect that starts at that time."""
		name = f"Cue{len(self.tracks)}"
		self.show(name, time, length)
		self.objects.append(use(template, name=name, active=False, **attributes))

	def key(self, target, property, time, value, ease=""):
		self.keys[target, property].append((time, f"{text(time)}: {text(value)} {ease}".strip()))

	def shot(self, start, end, first, last, ease=settle, camera="Camera"):
		self.shots[camera].append((start, end, first, last, ease))
		self.length = max(self.length, end)

	def shake(self, time, power, length=0.4):
		self.shakes.append((time, power, length))

	def bake(self, camera, has_lens):
		chance = random.Random(1)
		for start, end, first, last, ease in self.shots[camera]:
			steps = max(round((end - start) * RATE), 1)
			for step in range(steps + 1):
				time = start + (end - start - 0.002) * step / steps
				*at, degrees, distance, height, fov, roll = first + (last - first) * ease(step / steps)
				eye = around(at, degrees, distance, height)
				pitch = math.degrees(math.atan2(height - at[1], distance))
				power = sum(p * (1 - (time - t) / l) ** 2 for t, p, l in self.shakes if t <= time < t + l)
				eye += vec(chance.uniform(-1, 1), (-1) ** step, chance.uniform(-1, 1)) * power
				hold = "Hold" if step == steps else ""		# a cut
				self.key(camera, "position", time, eye, hold)
				self.key(camera, "rotation", time, (pitch, degrees + 180, roll), hold)
				if has_lens:
					spread = math.tan(math.radians(fov / 2))
					self.key(camera, "fieldOfView", time, fov, hold)
					if has_lens == "framed":
						self.key(camera + "/Frame", "scale", time, (spread, spread, 1), hold)

	def timeline(self, lens, more_tracks=()):
		"""lens: False leaves the field of view alone; "framed" also keeps the camera's child "Frame" filling the picture."""
		for camera in self.shots:
			self.bake(camera, lens)
		targets = sorted({target for target, _ in self.keys})
		clips = []
		for k, target in enumerate(targets):
			self.clip("animation", f"Move{k}", 0, self.length, target, play=f"Move{k}")
			clips.append(element("clip", [element("track", property=property, ease="Linear", keys=", ".join(key for _, key in sorted(keys)))
				for (owner, property), keys in self.keys.items() if owner == target], name=f"Move{k}", length=self.length))
		tracks = [element(kind, [clip for _, clip in sorted(stretches)], name=name, **({"target": target} if target else {}))
			for (kind, name, target), stretches in self.tracks.items()]
		return element("timeline", [*tracks, *more_tracks, element("clips", clips)], length=self.length)


def write(folder, address, content):
	path = os.path.join(folder, address)
	os.makedirs(os.path.dirname(path), exist_ok=True)
	with open(path, "w") as out:
		out.write(content + "\n")
