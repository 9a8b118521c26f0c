"""What all icons and illustrations are drawn with: colours, glyphs, and the few styles that make them one family."""

import colorsys
import json
import math
import os

GLYPHS_FILE = os.path.join(os.path.dirname(__file__), "glyphs.json")


def mix(first, second, share):
    a, b = (bytes.fromhex(color[1:]) for color in (first, second))
    return "#" + bytes(round(x + (y - x) * share) for x, y in zip(a, b)).hex()


def _turn(color, toward, saturation, value):
    h, s, v = colorsys.rgb_to_hsv(*(part / 255 for part in bytes.fromhex(color[1:])))
    h += max(-0.035, min(0.035, (toward - h + 0.5) % 1 - 0.5))
    return "#" + bytes(round(255 * part) for part in colorsys.hsv_to_rgb(h % 1, min(s * saturation, 1), min(v * value, 1))).hex()


def lit(color):
    """Highlights lean to yellow and shadows to violet, as a painter would have them."""
    return _turn(color, 0.15, 0.45, 1.25)


def shaded(color, value=0.74):
    return _turn(color, 0.72, 1.18, value)


class Glyphs:
    """Outlines on a grid of 512, by name."""

    def __init__(self, source=GLYPHS_FILE):
        with open(source) as file:
            self.paths = json.load(file)

    def __getitem__(self, name):
        if name not in self.paths:
            raise SystemExit(f"glyphs.json has no '{name}'. See add_glyphs.py.")
        return self.paths[name]


class Drawing:
    """One SVG file. Every method paints over what is there and returns the drawing."""

    def __init__(self, glyphs, width, height=None, border=None):
        self.glyphs, self.width, self.height, self.border = glyphs, width, height or width, border
        self.defs, self.body = [], []

    def define(self, tag, attributes, inner):
        name = f"d{len(self.defs)}"
        self.defs.append(f'<{tag} id="{name}" {attributes}>{inner}</{tag}>')
        return f"url(#{name})"

    @staticmethod
    def _stops(stops):
        """A stop is a colour, or (colour, opacity); they are spread evenly."""
        pairs = [(stop, 1) if isinstance(stop, str) else stop for stop in stops]
        return "".join(f'<stop offset="{i / (len(pairs) - 1):.3f}" stop-color="{color}" stop-opacity="{alpha}"/>'
                       for i, (color, alpha) in enumerate(pairs))

    def linear(self, *stops, to=(0, 1)):
        return self.define("linearGradient", f'x1="0" y1="0" x2="{to[0]}" y2="{to[1]}"', self._stops(stops))

    def radial(self, *stops):
        return self.define("radialGradient", "", self._stops(stops))

    def add(self, text):
        self.body.append(text)
        return self

    def box(self, fill, radius=0, inset=0, more=""):
        return self.add(f'<rect x="{inset}" y="{inset}" width="{self.width - 2 * inset}" height="{self.height - 2 * inset}" '
                        f'rx="{max(radius - inset, 0)}" fill="{fill}" {more}/>')

    def edge(self, paint, radius, thickness):
        return self.box("none", radius, thickness / 2, f'stroke="{paint}" stroke-width="{thickness}"')

    def disc(self, x, y, radius, fill, more=""):
        return self.add(f'<circle cx="{x:.1f}" cy="{y:.1f}" r="{radius:.1f}" fill="{fill}" {more}/>')

    def glow(self, x, y, radius, color, strength=0.7):
        return self.disc(x, y, radius, self.radial((color, strength), (color, strength * 0.3), (color, 0)))

    def polygon(self, points, fill, more=""):
        return self.add(f'<polygon points="{" ".join(f"{x:.1f},{y:.1f}" for x, y in points)}" fill="{fill}" {more}/>')

    def rays(self, x, y, length, color, opacity, count=12):
        for i in range(count):
            angles = ((i + part) * 2 * math.pi / count for part in (0.1, 0.55))
            self.polygon([(x, y)] + [(x + length * math.cos(a), y + length * math.sin(a)) for a in angles], color, f'opacity="{opacity}"')
        return self

    def sparkle(self, x, y, size, color="#ffffff", opacity=1):
        return self.add(f'<path transform="translate({x:.1f} {y:.1f}) scale({size:.2f})" fill="{color}" opacity="{opacity:.2f}" '
                        'd="M0-1Q.14-.14 1 0Q.14.14 0 1Q-.14.14-1 0Q-.14-.14 0-1z"/>')

    def glyph(self, name, x, y, size, fill, more="", turn=0):
        return self.add(f'<path transform="translate({x:.1f} {y:.1f}) rotate({turn}) scale({size / 512:.4f}) translate(-256 -256)" '
                        f'd="{self.glyphs[name]}" fill="{fill}" stroke-linejoin="round" {more}/>')

    def thing(self, name, x, y, size, color, turn=0):
        """A glyph as an object: a dark outline with some thickness below, lit from above."""
        ink = mix(shaded(color, 0.3), "#140f2a", 0.45)
        outline = f'stroke="{ink}" stroke-width="46"'
        self.glyph(name, x, y + size * 0.03, size, ink, outline, turn).glyph(name, x, y, size, ink, outline, turn)
        self.glyph(name, x, y, size, shaded(color, 0.55), f'stroke="{shaded(color, 0.55)}" stroke-width="16"', turn)
        return self.glyph(name, x, y, size, self.linear(lit(color), color, shaded(color, 0.86), to=(0.35, 1)), turn=turn)

    def emblem(self, name, x, y, size, color):
        """A light glyph on a ground of that colour."""
        ink = shaded(color, 0.42)
        self.glyph(name, x, y + size * 0.025, size, ink, f'stroke="{ink}" stroke-width="30" opacity="0.75"')
        return self.glyph(name, x, y, size, self.linear("#ffffff", "#ffffff", lit(color)))

    def plate(self, x, y, radius, color, corners=0, turn=0):
        """A medal: round, or with that many corners."""
        for scale, fill in ((1, shaded(color, 0.3)), (0.92, self.linear(lit(color), shaded(color))), (0.8, self.linear(color, shaded(color, 0.8)))):
            if not corners:
                self.disc(x, y, radius * scale, fill)
                continue
            angles = (math.radians(turn + i * 360 / corners) for i in range(corners))
            reach = radius * scale * 0.9
            self.polygon([(x + reach * math.sin(a), y - reach * math.cos(a)) for a in angles], fill,
                         f'stroke="{fill}" stroke-width="{radius * 0.2:.1f}" stroke-linejoin="round"')
        return self

    def letters(self, text, x, y, size, color):
        shape = (f'<text x="{x}" y="{y + size * 0.36:.1f}" font-family="Noto Sans" font-weight="bold" font-size="{size}" '
                 'text-anchor="middle" stroke-linejoin="round" %s>' + text + "</text>")
        self.add(shape % f'fill="none" stroke="{shaded(color, 0.3)}" stroke-width="{size * 0.2:.1f}"')
        return self.add(shape % f'fill="{self.linear("#ffffff", lit(color))}"')

    def clip(self, radius):
        """Rounds off all that was painted so far."""
        shape = self.define("clipPath", "", f'<rect width="{self.width}" height="{self.height}" rx="{radius}"/>')
        self.body = [f'<g clip-path="{shape}">', *self.body, "</g>"]
        return self

    def blur(self, amount):
        soft = self.define("filter", "", f'<feGaussianBlur stdDeviation="{amount}"/>')
        self.body += [f'<g filter="{soft}">', *self.body, "</g>"]  # over the sharp one, which fills the edges
        return self

    def save(self, folder, name):
        path = os.path.join(folder, name + ".svg")
        os.makedirs(os.path.dirname(path), exist_ok=True)
        border = f' data-border="{" ".join([str(self.border)] * 4)}"' if self.border else ""
        with open(path, "w") as file:
            file.write(f'<svg xmlns="http://www.w3.org/2000/svg" width="{self.width}" height="{self.height}" '
                       f'viewBox="0 0 {self.width} {self.height}"{border}>\n<defs>{"".join(self.defs)}</defs>\n'
                       + "\n".join(self.body) + "\n</svg>\n")
