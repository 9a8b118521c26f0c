"""Draws the icons and illustrations of the sample game as SVG files, each under its address.

    make_pictures.py CONTENT FOLDER
"""

import itertools
import os
import sys

from art import Glyphs
from frames import read_colors
from hud import Hud
from icons import Icons
from illustrations import Illustrations
from school import School
from summon import Summon


def main():
    content, folder = sys.argv[1:]
    glyphs, colors = Glyphs(), read_colors(os.path.join(content, "Theme.xml"))
    for address, drawing in itertools.chain(Summon(glyphs).all(), Icons(glyphs, colors).all(), Hud(glyphs, colors).all(), Illustrations(glyphs, content).all()):
        drawing.save(folder, address)
    for address, drawing in School(glyphs, Illustrations(glyphs, content)).all():
        drawing.save(folder, address)


if __name__ == "__main__":
    main()
