#!/usr/bin/python3
"""
Renders the backgrounds of stories from the made places.

	backdrops.py MODEL_FOLDER CONTENT_FOLDER [view ...]

MODEL_FOLDER is content/models/source of a build. The results are committed, as the portraits are.
"""
import needs
import subprocess
import sys
import numpy as np
from PIL import Image, ImageFilter
from look import Model, Viewer

SIZE = (1280, 720)
# What each hour multiplies the picture with, at its top and at its bottom, and its sky. "Blue" has a deeper sky, before which white clothes stand out.
HOURS = {"Blue": ((0.90, 0.90, 1.0), (0.96, 0.92, 0.98), "sky_afternoon"), "": ((1.02, 1.01, 1.0), (1.0, 0.97, 0.95), "sky_noon"), "Dusk": ((0.80, 0.56, 0.70), (1.05, 0.72, 0.62), "sky_sunset"), "Night": ((0.24, 0.28, 0.58), (0.46, 0.48, 0.72), "sky_night")}
# The place, how far the camera has gone round it, the point that it looks at, its distance, and the hours wanted.
VIEWS = {
	"Yard": ("901_yard", 8, (0, 2.6, -6), 10, ("", "Dusk", "Night")),
	"Garden": ("901_yard", 80, (-4, 2.2, -2), 9, ("",)),
	"Terrace": ("902_terrace", 0, (0, 1.6, -2), 5.5, ("", "Dusk", "Night")),
	"Balcony": ("902_terrace", -25, (0.5, 1.55, -3), 5.5, ("Blue",)),	# behind a single pupil left of the middle: nothing but sky there
	"Storeroom": ("903_storeroom", 10, (0, 2.0, -8), 7, ("", "Night")),
	"Classroom": ("904_classroom", 12, (0, 2.0, -8), 7, ("", "Night")),
	"Library": ("907_library", 12, (0, 2.2, -8), 7, ("",)),
	"Kitchen": ("908_kitchen", 12, (0, 2.2, -8), 7, ("", "Night")),
	"Arena": ("905_arena", 0, (0, 2.4, -8), 9, ("",)),
	"Tower": ("906_tower", 0, (0, 2.8, -8), 9, ("",))}


OWN_SKIES = {("902_terrace", ""): "sky_afternoon", ("905_arena", ""): "sky_sunset", ("906_tower", ""): "sky_night"}
BLUE_SKY = np.array((0.62, 0.82, 1.0))
ROOMS = "903_storeroom", "904_classroom", "907_library", "908_kitchen"	# which have light of their own


def graded(picture, shines, hour, strength):
	"""Softer and paler than the figures in front of it, and darker towards the corners. Skies and lamps keep their colours."""
	y, x = np.meshgrid(np.linspace(0, 1, SIZE[1]), np.linspace(0, 1, SIZE[0]), indexing="ij")
	top, bottom = (1 + (np.array(c) - 1) * strength for c in HOURS[hour][:2])
	shine = BLUE_SKY if hour == "Blue" else 1
	pixels = np.asarray(picture, float) * np.where(shines[..., None], shine, top + (bottom - top) * y[..., None])
	soft = Image.fromarray(pixels.clip(0, 255).astype("u1")).filter(ImageFilter.GaussianBlur(1.6))
	pixels = np.asarray(soft, float) / 255
	pixels = pixels * 0.92 + pixels.mean(axis=2, keepdims=True) * 0.08
	pixels *= (1 - 0.45 * ((x - 0.5) ** 2 + (y - 0.45) ** 2))[..., None]
	return Image.fromarray((pixels.clip(0, 1) * 255).astype("u1"))


def main():
	if len(sys.argv) < 3:
		sys.exit(__doc__)
	models, content, *only = sys.argv[1:]
	viewer, loaded = Viewer(SIZE), {}

	def draw(view, *names, background):
		for name in names:
			loaded.setdefault(name, Model(f"{models}/{name}.glb"))
		_, turn, target, distance, _ = view
		return viewer.draw([(loaded[name], None, 0, {}, (0, 0, 0)) for name in names], target, distance, turn, -3, 40, background)

	for name in only or VIEWS:
		view = VIEWS[name]
		place = view[0]
		plain, behind = (np.asarray(draw(view, place, background=(k, k, k)), int) for k in (0, 1))
		differs = lambda picture: abs(np.asarray(picture, int) - plain).max(axis=2) > 12
		for hour in view[-1]:
			lamps = ["901_yard_lights"] if place == "901_yard" and hour else []
			shines = differs(Image.fromarray(behind.astype("u1"))) | differs(draw(view, place, *lamps, background=(0, 0, 0)))
			picture = draw(view, place, *lamps, OWN_SKIES.get((place, hour), HOURS[hour][2]), background=(0, 0, 0))
			path = f"{content}/Story/Background/{name}{hour}.png"
			graded(picture, shines, hour, 0.55 if place in ROOMS else 1).save(path)
			subprocess.run(["pngquant", "--force", "--strip", "--floyd=0.6", "--output", path, path], check=True)


if __name__ == "__main__":
	main()
