"""Draws the frames, buttons and bars of the theme as SVG files, from the colours in the theme file.

    frames.py THEME.xml FOLDER
"""

import os
import sys
import xml.etree.ElementTree as ElementTree


def read_colors(theme):
    return {value.get("name"): "#" + value.get("is")[:6] for value in ElementTree.parse(theme).getroot().iter("value")}


class Frames:
    def __init__(self, theme, folder):
        self.colors = read_colors(theme)
        self.folder = folder
        os.makedirs(folder, exist_ok=True)

    def __getitem__(self, name):
        return self.colors.get(name, name)

    def write(self, name, width, height, body, border=None, bleed=None, defs=""):
        """Width and height are those of the widget; a bleed comes on top, from the left, bottom, right and top."""
        left, bottom, right, top = bleed or (0, 0, 0, 0)
        extra = ""
        if border:
            extra += ' data-border="%g %g %g %g"' % tuple(edge + more for edge, more in zip(border, bleed or (0,) * 4))
        if bleed:
            extra += ' data-bleed="%g %g %g %g"' % tuple(bleed)
        whole_width, whole_height = width + left + right, height + bottom + top
        with open(os.path.join(self.folder, name + ".svg"), "w") as file:
            file.write(
                f'<svg xmlns="http://www.w3.org/2000/svg" width="{whole_width}" height="{whole_height}" '
                f'viewBox="{-left} {-top} {whole_width} {whole_height}"{extra}>\n<defs>{defs}</defs>\n{body}\n</svg>\n')

    # Pieces ---------------------------------------------------------------------------------------------------------

    def gradient(self, name, *stops, across=False):
        """Stops are (place, colour, opacity)."""
        end = 'x2="1" y2="0"' if across else 'x2="0" y2="1"'
        inner = "".join(f'<stop offset="{place}" stop-color="{self[color]}" stop-opacity="{alpha}"/>' for place, color, alpha in stops)
        return f'<linearGradient id="{name}" x1="0" y1="0" {end}>{inner}</linearGradient>'

    @staticmethod
    def blur(name, amount):
        return f'<filter id="{name}" x="-60%" y="-60%" width="220%" height="220%"><feGaussianBlur stdDeviation="{amount}"/></filter>'

    @staticmethod
    def box(x, y, width, height, radius, fill, more=""):
        return f'<rect x="{x}" y="{y}" width="{width}" height="{height}" rx="{radius}" fill="{fill}" {more}/>'

    def edge(self, width, height, radius, paint, thickness=1.5):
        """A line just inside the shape."""
        half = thickness / 2
        return self.box(half, half, width - thickness, height - thickness, radius - half, "none",
                        f'stroke="{paint}" stroke-width="{thickness}"')

    # Frames ---------------------------------------------------------------------------------------------------------

    def surface(self, name, size, radius, top, bottom, shadow=0, light=0.13, edge="#ffffff"):
        defs = (self.gradient("fill", (0, top, 1), (1, bottom, 1)) + self.gradient("edge", (0, edge, light), (0.5, edge, light * 0.35), (1, edge, light * 0.25))
                + self.blur("soft", max(shadow, 1) * 0.42))
        body = ""
        if shadow:
            body += self.box(shadow * 0.12, shadow * 0.4, size - shadow * 0.24, size - shadow * 0.1, radius, "#02040a", 'opacity="0.6" filter="url(#soft)"')
        body += self.box(0, 0, size, size, radius, "url(#fill)") + self.edge(size, size, radius, "url(#edge)")
        border = radius + 4
        bleed = (shadow, shadow * 1.5, shadow, shadow) if shadow else None
        self.write(name, size, size, body, (border,) * 4, bleed, defs)

    def frames(self):
        self.surface("popup", 96, 22, "#242c44", "#161b2b", shadow=28, light=0.2)
        self.surface("panel", 72, 16, "#1d2436", "#151a29", shadow=14, light=0.12)
        self.surface("card", 56, 12, "#293250", "#20273d", light=0.13)
        self.surface("tooltip", 56, 10, "#3a4564", "#2c3550", shadow=12, light=0.25)
        self.surface("dropdown", 64, 14, "#2b3450", "#222a41", shadow=18, light=0.22)

        # The head of a window: light from above, and the slant of the house's mark. Only its middle stretches.
        defs = (self.gradient("fade", (0, "#5b74e6", 0.42), (0.55, "#5b74e6", 0.13), (1, "#5b74e6", 0))
                + self.gradient("slant", (0, "#ffffff", 0.13), (0.75, "#ffffff", 0))
                + self.gradient("lip", (0, "accent", 0), (0.15, "accent", 1), (1, "accent", 0), across=True))
        body = '<path d="M0 96V22A22 22 0 0 1 22 0H518a22 22 0 0 1 22 22V96z" fill="url(#fade)"/><rect x="16" width="240" height="2" fill="url(#lip)"/>'
        body += "".join(f'<path d="M{x} 1h{width}l-26 95h-{width}z" fill="url(#slant)"/>' for x, width in ((334, 6), (350, 16), (376, 64)))
        self.write("popup_head", 540, 96, body, (260, 0, 240, 0), None, defs)

        # Chosen: an accent line with a glow around it.
        defs = self.gradient("fill", (0, "#39451f", 1), (1, "#252d33", 1)) + self.blur("soft", 4)
        body = (self.box(0, 0, 56, 56, 12, "none", f'stroke="{self["accent"]}" stroke-width="4" opacity="0.55" filter="url(#soft)"')
                + self.box(0, 0, 56, 56, 12, "url(#fill)") + self.edge(56, 56, 12, self["accent"], 2.5))
        self.write("card_selected", 56, 56, body, (16,) * 4, (10,) * 4, defs)

        # Sunk into the surface: dark above, a last light below.
        defs = self.gradient("fill", (0, "#090c15", 1), (1, "#0f1320", 1)) + self.gradient("edge", (0, "#000000", 0.6), (0.7, "#ffffff", 0.05), (1, "#ffffff", 0.16))
        self.write("inset", 48, 48, self.box(0, 0, 48, 48, 12, "url(#fill)", 'opacity="0.85"') + self.edge(48, 48, 12, "url(#edge)"), (15,) * 4, None, defs)
        self.write("inset_focused", 48, 48, self.box(0, 0, 48, 48, 12, "url(#fill)", 'opacity="0.95"') + self.edge(48, 48, 12, self["accent"], 2), (15,) * 4, None, defs)
        self.write("dropdown_highlight", 40, 40, self.box(0, 0, 40, 40, 9, "#ffffff", 'opacity="0.12"'), (12,) * 4)

        defs = self.gradient("fade", (0, "#ffffff", 0), (0.12, "#ffffff", 0.28), (0.88, "#ffffff", 0.28), (1, "#ffffff", 0), across=True)
        self.write("line", 200, 2, '<rect width="200" height="2" fill="url(#fade)"/>', None, None, defs)
        defs = self.gradient("fade", (0, "#000000", 0), (1, "#000000", 1))
        self.write("fade", 8, 64, '<rect width="8" height="64" fill="url(#fade)"/>', None, None, defs)
        self.write("white", 8, 8, '<rect width="8" height="8" fill="#fff"/>')
        self.write("round", 32, 32, self.box(0, 0, 32, 32, 10, "#fff"), (12,) * 4)
        self.write("circle", 64, 64, '<circle cx="32" cy="32" r="32" fill="#fff"/>')

        # White, to be tinted: an outline, and light that rises from the lower edge of a card.
        self.write("outline", 56, 56, self.edge(56, 56, 14, "#ffffff", 3), (18,) * 4)
        defs = self.gradient("fade", (0, "#ffffff", 0), (0.35, "#ffffff", 0.12), (1, "#ffffff", 1))
        self.write("rise", 32, 96, '<path d="M0 0H32V82a14 14 0 0 1-14 14H14a14 14 0 0 1-14-14z" fill="url(#fade)"/>', (15, 16, 15, 0), None, defs)
        defs = self.gradient("fade", (0, "#05070d", 0.9), (1, "#05070d", 0))
        self.write("top_shade", 8, 110, '<rect width="8" height="110" fill="url(#fade)"/>', None, None, defs)
        defs = self.gradient("fade", (0, "#05070d", 0), (0.2, "#05070d", 0.85), (0.8, "#05070d", 0.85), (1, "#05070d", 0), across=True)
        self.write("toast", 400, 64, '<rect width="400" height="64" fill="url(#fade)"/>', None, None, defs)

        # The mark of the house: a slanted bar before every title.
        self.write("accent_bar", 14, 30, f'<path d="M6 0h8L8 30H0z" fill="{self["accent"]}"/>')
        self.write("stripes", 32, 32, '<path d="M16 0H32L0 32V16zM32 16V32H16z" fill="#fff" opacity="0.035"/>')
        defs = '<radialGradient id="light"><stop offset="0" stop-color="#fff" stop-opacity="1"/><stop offset="0.4" stop-color="#fff" stop-opacity="0.42"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient>'
        self.write("glow", 96, 96, '<circle cx="48" cy="48" r="48" fill="url(#light)"/>', None, None, defs)

    # Buttons --------------------------------------------------------------------------------------------------------

    def button(self, name, top, bottom, lip, light=0.35, glow=None):
        """A face with a light upper edge on a darker lip, as if it could be pushed in."""
        width, height, radius = 72, 60, 14
        defs = (self.gradient("fill", (0, top, 1), (1, bottom, 1)) + self.gradient("edge", (0, "#ffffff", light), (0.4, "#ffffff", light * 0.15), (1, "#ffffff", 0))
                + self.blur("soft", 5))
        body = self.box(3, 8, width - 6, height - 2, radius, glow or "#02040a", f'opacity="{0.5 if glow else 0.5}" filter="url(#soft)"')
        body += self.box(0, 0, width, height, radius, self[lip]) + self.box(0, 0, width, height - 4, radius, "url(#fill)")
        body += self.edge(width, height - 4, radius, "url(#edge)", 2)
        self.write(name, width, height, body, (radius + 4, radius + 8, radius + 4, radius + 4), (12, 18, 12, 10), defs)

    def buttons(self):
        self.button("button_primary", "#e9ff78", "#c3ec35", "#7fa516", light=0.75, glow="#5f7d10")
        self.button("button_secondary", "#46537a", "#354061", "#232b45")
        self.button("button_danger", "#ff7c8a", "#ee4458", "#a02337", light=0.5)
        defs = self.gradient("edge", (0, "#ffffff", 0.42), (1, "#ffffff", 0.22))
        self.write("button_ghost", 56, 56, self.box(0, 0, 56, 56, 14, "#ffffff", 'opacity="0.05"') + self.edge(56, 56, 14, "url(#edge)", 1.8), (18,) * 4, None, defs)

        defs = self.gradient("fill", (0, "#3b466a", 1), (1, "#2a334f", 1)) + self.gradient("edge", (0, "#ffffff", 0.3), (1, "#ffffff", 0.04))
        face = self.box(0, 0, 56, 56, 16, "url(#fill)") + self.edge(56, 56, 16, "url(#edge)")
        self.write("button_icon", 56, 56, face, (20,) * 4, None, defs)
        cross = '<path d="M16 16L32 32M32 16L16 32" stroke="#fff" stroke-width="4" stroke-linecap="round"/>'
        self.write("button_close", 48, 48, '<circle cx="24" cy="24" r="23" fill="url(#fill)"/><circle cx="24" cy="24" r="22.2" fill="none" stroke="url(#edge)" stroke-width="1.6"/>' + cross, None, None, defs)
        arrow = '<path d="M31 13L20 24L31 35" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round" stroke-linejoin="round"/>'
        self.write("button_back", 56, 48, self.box(0, 0, 56, 48, 14, "url(#fill)") + self.edge(56, 48, 14, "url(#edge)") + arrow, None, None, defs)

        self.write("tab", 48, 52, self.box(0, 0, 48, 52, 12, "#ffffff", 'opacity="0.045"'), (14,) * 4)
        defs = self.gradient("fill", (0, "accent", 0.05), (1, "accent", 0.26))
        body = self.box(0, 0, 48, 52, 12, "url(#fill)") + self.box(10, 48, 28, 4, 2, self["accent"])
        self.write("tab_selected", 48, 52, body, (14,) * 4, None, defs)

    # Small things ---------------------------------------------------------------------------------------------------

    def marks(self):
        self.write("check_box", 34, 34, self.box(0, 0, 34, 34, 9, "#0b0f1a") + self.edge(34, 34, 9, "#5b688c", 2))
        tick = f'<path d="M9 17.5L15 23.5L26 11.5" fill="none" stroke="{self["onAccent"]}" stroke-width="4.2" stroke-linecap="round" stroke-linejoin="round"/>'
        self.write("check_mark", 34, 34, self.box(0, 0, 34, 34, 9, self["accent"]) + tick)
        self.write("tick", 34, 34, tick.replace(self["onAccent"], "#fff"))
        self.write("radio", 34, 34, '<circle cx="17" cy="17" r="16" fill="#0b0f1a" stroke="#5b688c" stroke-width="2"/>')
        self.write("radio_mark", 34, 34, f'<circle cx="17" cy="17" r="16" fill="#0b0f1a" stroke="{self["accent"]}" stroke-width="2"/><circle cx="17" cy="17" r="8.5" fill="{self["accent"]}"/>')
        self.write("switch_off", 64, 34, self.box(0, 0, 64, 34, 17, "#0b0f1a") + self.edge(64, 34, 17, "#4b5777", 2))
        self.write("switch_on", 64, 34, self.box(0, 0, 64, 34, 17, self["accent"]))
        defs = self.blur("soft", 1.6)
        self.write("knob", 26, 26, '<circle cx="13" cy="15" r="12.4" fill="#000" opacity="0.5" filter="url(#soft)"/><circle cx="13" cy="13" r="13" fill="#fff"/>', None, (5, 6, 5, 4), defs)

        self.write("bar_back", 20, 10, self.box(0, 0, 20, 10, 5, "#080b13") + self.edge(20, 10, 5, "#3a4564", 1), (5, 4, 5, 4))
        defs = self.gradient("fill", (0, "#e9ff78", 1), (1, "#b9e32c", 1))
        self.write("bar_fill", 20, 10, self.box(0, 0, 20, 10, 5, "url(#fill)"), (5, 4, 5, 4), None, defs)
        self.write("gauge_back", 32, 22, self.box(0, 0, 32, 22, 7, "#080b13") + self.edge(32, 22, 7, "#3a4564", 1.2), (9,) * 4)
        defs = self.gradient("fill", (0, "#ffffff", 1), (0.48, "#e4e8f2", 1), (0.5, "#c9d0e0", 1), (1, "#d9deea", 1))
        # As long as a gauge: a filled sprite is stretched whole, not sliced, and a short one would get pointed ends.
        self.write("gauge_fill", 320, 18, self.box(0, 0, 320, 18, 5, "url(#fill)"), (7,) * 4, None, defs)
        self.write("scroll_back", 8, 24, self.box(0, 0, 8, 24, 4, "#ffffff", 'opacity="0.06"'), (4,) * 4)
        self.write("scroll_bar", 8, 24, self.box(0, 0, 8, 24, 4, "#8c99bd"), (4,) * 4)

        self.write("badge", 16, 16, f'<circle cx="8" cy="8" r="8" fill="{self["bad"]}"/><circle cx="8" cy="8" r="7.2" fill="none" stroke="#fff" stroke-opacity="0.35" stroke-width="1.4"/>')
        self.write("chip", 40, 34, self.box(0, 0, 40, 34, 17, "#05070d", 'opacity="0.8"') + self.edge(40, 34, 17, "#56627f", 1), (17, 16, 17, 16))
        self.write("ring", 96, 96, '<circle cx="48" cy="48" r="42" fill="none" stroke="#fff" stroke-width="10"/>')
        self.write("chevron", 20, 20, '<path d="M4 7L10 13L16 7" fill="none" stroke="#fff" stroke-width="3.2" stroke-linecap="round" stroke-linejoin="round"/>')
        self.write("plus", 24, 24, '<path d="M12 4V20M4 12H20" stroke="#fff" stroke-width="4" stroke-linecap="round"/>')
        self.write("minus", 24, 24, '<path d="M4 12H20" stroke="#fff" stroke-width="4" stroke-linecap="round"/>')
        self.write("star", 28, 28, '<path d="M14 1.5l3.7 8 8.8 1-6.5 6 1.7 8.7L14 20.9l-7.7 4.3L8 16.5l-6.5-6 8.8-1z" fill="#fff" stroke="#fff" stroke-width="1.6" stroke-linejoin="round"/>')
        self.write("diamond", 20, 20, '<path d="M10 1L19 10L10 19L1 10z" fill="#fff"/>')

    def slots(self):
        """Frames of items: the rarer, the warmer and the brighter their light from below."""
        for rarity in ("Common", "Uncommon", "Rare", "Epic", "Legend", "Boss"):
            color = self["rarity" + rarity]
            strength = {"Common": 0.35, "Uncommon": 0.5, "Rare": 0.6, "Epic": 0.72, "Legend": 0.85, "Boss": 0.8}[rarity]
            defs = (self.gradient("fill", (0, "#1d2438", 1), (1, "#171c2c", 1)) + self.gradient("light", (0, color, 0.04), (0.45, color, strength * 0.35), (1, color, strength))
                    + self.gradient("edge", (0, color, 0.55), (1, color, 1)))
            body = self.box(0, 0, 96, 96, 14, "url(#fill)") + self.box(0, 0, 96, 96, 14, "url(#light)") + self.edge(96, 96, 14, "url(#edge)", 2.5)
            if rarity in ("Epic", "Legend", "Boss"):
                body += f'<path d="M2 20V14Q2 2 14 2H34z" fill="{color}"/>'
            self.write("slot_" + rarity, 96, 96, body, None, None, defs)
        self.write("slot_empty", 96, 96, self.box(0, 0, 96, 96, 14, "#0b0f1a", 'opacity="0.7"')
                   + self.box(2, 2, 92, 92, 12, "none", 'stroke="#3a4564" stroke-width="2" stroke-dasharray="7 6"'))


def main():
    frames = Frames(sys.argv[1], sys.argv[2])
    frames.frames()
    frames.buttons()
    frames.marks()
    frames.slots()


if __name__ == "__main__":
    main()
