"""Draws the icons and illustrations of the sample game as SVG files, each under its address.

    make_pictures.py CONTENT FOLDER
"""

import itertools
import os
import sys

sys.path.append(os.path.dirname(os.path.dirname(os.path.abspath(__file__))))

from slips import told  # before the tables
from art import Glyphs
from frames import read_colors
from hud import Hud
from icons import Icons
from illustrations import Illustrations
from school import School
from stages import Stages
from summon import Summon
from windows import Windows


def main():
    content, folder = sys.argv[1:]
    glyphs, colors = Glyphs(), read_colors(os.path.join(content, "Theme.xml"))
    icons = Icons(glyphs, colors)
    illustrations = Illustrations(glyphs, content, icons)
    painters = (Summon(glyphs), icons, Hud(glyphs, colors), illustrations, School(glyphs, illustrations), Windows(glyphs, illustrations), Stages(glyphs))
    for address, drawing in itertools.chain.from_iterable(painter.all() for painter in painters):
        drawing.save(folder, address)


if __name__ == "__main__":
    told(main)
