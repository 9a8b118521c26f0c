"""Copies glyphs into glyphs.json from icons.json of the npm package @iconify-json/game-icons.

    add_glyphs.py ICONS.json NAME...
"""

import json
import re
import sys

from art import GLYPHS_FILE


def main():
    with open(sys.argv[1]) as source, open(GLYPHS_FILE) as target:
        icons, glyphs = json.load(source)["icons"], json.load(target)
    for name in sys.argv[2:]:
        glyphs[name] = " ".join(re.findall(r' d="([^"]+)"', icons[name]["body"]))
    with open(GLYPHS_FILE, "w") as target:
        json.dump(glyphs, target, indent=0, sort_keys=True)


if __name__ == "__main__":
    main()
