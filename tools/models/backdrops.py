#!/usr/bin/env python3
"""
Renders the backgrounds of stories from the made places.

	backdrops.py MODEL_FOLDER CONTENT_FOLDER

MODEL_FOLDER is content/models/source of a build. The results are committed, as the portraits are. Needs python3-moderngl,
python3-pil and pngquant.
"""
import subprocess
import sys
import numpy as np
from PIL import Image, ImageFilter
from look import Model, Viewer

SIZE = (1280, 720)
# What each hour multiplies the picture with, at its top and at its bottom.
HOURS = {"": ((1.04, 1.03, 1.02), (0.98, 0.96, 0.96)), "Dusk": ((1.05, 0.74, 0.66), (0.92, 0.72, 0.72)), "Night": ((0.24, 0.28, 0.58), (0.46, 0.48, 0.72))}
# The place, how far the camera has gone round it, the point that it looks at, its distance, and the hours wanted.
VIEWS = {
	"Yard": ("901_yard", 8, (0, 2.6, -6), 10, ("", "Dusk", "Night")),
	"Garden": ("901_yard", 80, (-4, 2.2, -2), 9, ("",)),
	"Terrace": ("902_terrace", 0, (0, 1.6, -2), 5.5, ("", "Night")),
	"Storeroom": ("903_storeroom", 10, (0, 2.0, -8), 7, ("", "Night")),
	"Classroom": ("904_classroom", 12, (0, 2.0, -8), 7, ("", "Night")),
	"Arena": ("905_arena", 0, (0, 2.4, -8), 9, ("",)),
	"Tower": ("906_tower", 0, (0, 2.8, -8), 9, ("",))}


def graded(picture, hour):
	"""Softer and paler than the figures in front of it, and darker towards the corners."""
	pixels = np.asarray(picture.filter(ImageFilter.GaussianBlur(1.6)), float) / 255
	pixels = pixels * 0.88 + pixels.mean(axis=2, keepdims=True) * 0.12
	y, x = np.meshgrid(np.linspace(0, 1, SIZE[1]), np.linspace(0, 1, SIZE[0]), indexing="ij")
	top, bottom = map(np.array, HOURS[hour])
	pixels *= (top + (bottom - top) * y[..., None]) * (1 - 0.45 * ((x - 0.5) ** 2 + (y - 0.45) ** 2))[..., None]
	return Image.fromarray((pixels.clip(0, 1) * 255).astype("u1"))


def main():
	if len(sys.argv) != 3:
		sys.exit(__doc__)
	models, content = sys.argv[1:]
	viewer = Viewer(SIZE)
	places = {place: Model(f"{models}/{place}.glb") for place, *_ in VIEWS.values()}
	for name, (place, turn, target, distance, hours) in VIEWS.items():
		picture = viewer.draw([(places[place], None, 0, {}, (0, 0, 0))], target, distance, turn, -3, 40)
		for hour in hours:
			path = f"{content}/Story/Background/{name}{hour}.png"
			graded(picture, hour).save(path)
			subprocess.run(["pngquant", "--force", "--strip", "--floyd=0.6", "--output", path, path], check=True)


if __name__ == "__main__":
	main()
