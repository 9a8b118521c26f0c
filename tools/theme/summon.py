"""Pictures of the summon: the night, the gate, what flies into it and the cards that come out. White ones are tinted in the scene."""

import math
import random

from art import Drawing, lit, mix, shaded
from icons import BLUE, GOLD, PAPER, PINK, SILVER, SPRITE, VIOLET, WEEKDAYS
from illustrations import LANDMARKS, Landscape

SCENE = "Director/Picture/"
CARDS = {0: "#7f8db5", 3: BLUE, 4: VIOLET, 5: "#ffb02e"}  # by rarity; 0 does not tell yet
STONE, WHITE = "#4b5390", "#ffffff"


def on_circle(x, y, radius, degrees):
    return x + radius * math.sin(math.radians(degrees)), y - radius * math.cos(math.radians(degrees))


class Summon:
    def __init__(self, glyphs):
        self.glyphs = glyphs

    def sky(self, *colors):
        art = Drawing(self.glyphs, 384, 256)
        art.box(art.linear(*colors))
        return art.glow(140, 110, 80, colors[-2], 0.3).glow(250, 80, 70, colors[-3], 0.45)

    def skyline(self, light, landmark):
        art = Drawing(self.glyphs, 2048, 768)
        land = Landscape(art, light, landmark)
        land.unit = 5
        land.hills(70, 6, land.far(0.5))
        for x, name, scale in ((130, "forest", 3.2), (1918, "forest", 3.2), (640, landmark, 4.6), (1410, "tower", 4.4)):
            art.add(f'<g transform="translate({x} 410) scale({scale})">')
            LANDMARKS[name](land, land.far(0.18))
            art.add("</g>")
        land.hills(82, 1, art.linear(land.far(0.12), shaded(land.near, 0.6), shaded(land.near, 0.4)))
        return art

    def gate(self):
        """Its opening has a radius of 300 around the middle, and it stands on y = 960."""
        art, ink = Drawing(self.glyphs, 1024), shaded(STONE, 0.35)
        outline, gold = f'stroke="{ink}" stroke-width="6" stroke-linejoin="round"', art.linear(lit(GOLD), GOLD, shaded(GOLD))
        for side in (-1, 1):
            art.polygon([(512 + side * x, y) for x, y in ((150, 900), (250, 690), (400, 600), (440, 470), (470, 640), (400, 900))],
                        art.linear(STONE, shaded(STONE, 0.6)), outline)
        for degrees in range(-75, 76, 25):
            reach = 500 if degrees == 0 else 455 if degrees % 50 == 0 else 428
            art.polygon([on_circle(512, 512, radius, degrees + turn) for radius, turn in ((370, -5), (reach, 0), (370, 5))], gold, outline)
        art.disc(512, 512, 342, "none", f'stroke="{ink}" stroke-width="96"')
        art.disc(512, 512, 342, "none", f'stroke="{art.linear(mix(STONE, WHITE, 0.25), STONE, shaded(STONE, 0.7))}" stroke-width="84"')
        for degrees in range(15, 360, 30):
            art.polygon([on_circle(512, 512, radius, degrees) for radius in (302, 382)], "none", f'stroke="{ink}" stroke-width="4"')
        for radius, width in ((304, 10), (380, 7)):
            art.disc(512, 512, radius, "none", f'stroke="{gold}" stroke-width="{width}"')
        for place, (glyph, _) in enumerate(WEEKDAYS.values()):
            art.glyph(glyph, *on_circle(512, 512, 342, (30, 60, 90, -90, -60, -30, 0)[place]), 46, lit(GOLD))
        for step, half in enumerate((300, 380, 470)):
            top = 852 + step * 36
            art.polygon([(512 - half, top), (512 + half, top), (512 + half + 8, top + 36), (512 - half - 8, top + 36)],
                        art.linear(mix(STONE, WHITE, 0.2), shaded(STONE, 0.6)), outline)
        return art.plate(512, 112, 52, GOLD, 4).emblem("ringing-bell", 512, 112, 50, GOLD)

    def vortex(self):
        art = Drawing(self.glyphs, 512)
        for arm in range(0, 360, 40):
            edges = [[on_circle(256, 256, 254 * t / 24, arm + 200 * t / 24 + width * math.sin(math.pi * t / 26)) for t in range(25)] for width in (0, 20)]
            art.polygon(edges[0] + edges[1][::-1], WHITE, f'opacity="{0.55 if arm % 80 else 0.3}"')
        return art.glow(256, 256, 190, WHITE, 1)

    def runes(self):
        art, names = Drawing(self.glyphs, 768), [glyph for glyph, _ in WEEKDAYS.values()]
        for radius, more in ((378, 'stroke-width="5"'), (366, 'stroke-width="6" stroke-dasharray="3 13"'), (306, 'stroke-width="3"')):
            art.disc(384, 384, radius, "none", f'stroke="{WHITE}" {more}')
        for place in range(14):
            degrees = place * 360 / 14
            art.glyph(names[place % 7], *on_circle(384, 384, 334, degrees), 40, WHITE, turn=degrees)
            art.sparkle(*on_circle(384, 384, 334, degrees + 180 / 14), 12)
        return art

    def cracks(self):
        art, chance = Drawing(self.glyphs, 512), random.Random(3)
        rays = [[on_circle(256, 256, radius, degrees + chance.uniform(-11, 11)) for radius in (12, 70, 135, 195, 252)] for degrees in range(0, 360, 33)]
        pairs = [(ray[ring], other[ring]) for ray, other in zip(rays, rays[1:]) for ring in (1, 2, 3) if chance.random() < 0.6]
        for line in rays + pairs:
            art.add(f'<polyline points="{" ".join(f"{x:.0f},{y:.0f}" for x, y in line)}" fill="none" stroke="{WHITE}" stroke-width="4"/>')
        return art

    def moon(self, color, is_full):
        art = Drawing(self.glyphs, 512).glow(256, 256, 256, color, 0.8 if is_full else 0.4)
        if not is_full:
            return art.add(f'<path d="M286 161a100 100 0 1 0 55 148a88 88 0 0 1-55-148z" fill="{lit(color)}"/>')
        art.disc(256, 256, 120, art.linear("#fffbe6", lit(color), color, to=(1, 1)))
        for x, y, radius in ((216, 214, 22), (296, 280, 30), (228, 310, 14), (300, 196, 11)):
            art.disc(x, y, radius, color, 'opacity="0.35"')
        return art

    def card(self, width, height, color):
        art, x, y, radius = Drawing(self.glyphs, width, height), width / 2, height / 2, width * 0.36
        art.box(art.linear(shaded(color, 0.8), shaded(color, 0.42), shaded(color, 0.7), to=(0.5, 1)))
        art.rays(x, y, height, WHITE, 0.07, 16).glow(x, y, width * 0.75, lit(color), 0.75).clip(22)
        art.edge(art.linear(WHITE, lit(color), color, lit(color)), 22, 8).box("none", 30, 18, f'stroke="{lit(color)}" stroke-width="2"')
        art.disc(x, y, radius, "none", f'stroke="{lit(color)}" stroke-width="4" stroke-dasharray="3 9"')
        for side in (-1, 1):
            art.sparkle(x, y + side * height * 0.36, 22, lit(color))
        return art.plate(x, y, radius * 0.86, color, 4).emblem("ringing-bell", x, y, radius * 0.8, color)

    def present(self, is_lid):
        art = Drawing(self.glyphs, 512)
        outline = f'stroke="{shaded(PINK, 0.3)}" stroke-width="8" stroke-linejoin="round"'
        left, top, height = (66, 170, 80) if is_lid else (96, 230, 250)
        if is_lid:
            for side in (-1, 1):
                art.add(f'<path transform="translate(256 172) scale({side} 1)" d="M0 0C30-130 170-130 140-40C125 0 50 0 0 0z" fill="{art.linear(lit(GOLD), GOLD)}" {outline}/>')
        art.add(f'<rect x="{left}" y="{top}" width="{512 - 2 * left}" height="{height}" rx="14" fill="{art.linear(lit(PINK), PINK, shaded(PINK), to=(0.6, 1))}" {outline}/>')
        art.add(f'<rect x="220" y="{top}" width="72" height="{height}" fill="{art.linear(lit(GOLD), GOLD, shaded(GOLD))}" {outline}/>')
        return art if is_lid else art.sparkle(156, 320, 24).sparkle(356, 400, 30).sparkle(170, 420, 14)

    def all(self):
        def thing(glyph, color, size=256):
            return Drawing(self.glyphs, size).thing(glyph, size / 2, size / 2, size * 0.84, color)

        yield SCENE + "sky_night", self.sky("#060820", "#0c1238", "#1c2670", "#5a48b8", "#e77ad8")
        yield SCENE + "sky_ember", self.sky("#12061a", "#2a0f2e", "#5a1a3c", "#c04a3c", "#ffb25e")
        yield SCENE + "skyline_night", self.skyline("night", "academy")
        yield SCENE + "skyline_ember", self.skyline("ember", "storehouse")
        for part in (self.gate, self.vortex, self.runes, self.cracks):
            yield SCENE + part.__name__, part()
        yield SCENE + "moon_full", self.moon(GOLD, True)
        yield SCENE + "moon_thin", self.moon("#9fb8ff", False)
        yield SCENE + "letter", thing("love-letter", PAPER)
        yield SCENE + "key", thing("key", GOLD)
        yield SCENE + "arms", thing("swords-emblem", SILVER, 512)
        yield SCENE + "present", self.present(False)
        yield SCENE + "present_lid", self.present(True)
        for rarity, color in CARDS.items():
            yield SCENE + f"card_{rarity}", self.card(256, 384, color)
            if rarity:
                yield f"UI/UITexture/PortalCard_{rarity}", self.card(224, 720, color)
        for rarity, color in enumerate((SILVER, "#4fcb8a", BLUE, VIOLET, CARDS[5]), 1):
            art = Drawing(self.glyphs, 200, 48, border=14)
            yield SPRITE + f"frmPortalBg_{rarity}", art.box(art.linear(shaded(color, 0.7), "#161b2c", "#161b2c", to=(1, 0)), 12).edge(color, 12, 1.5)
        for day, (glyph, color) in WEEKDAYS.items():
            yield f"UI/UITexture/UnitDisPosition_{day}_Big", Drawing(self.glyphs, 192).plate(96, 96, 92, color, 4).emblem(glyph, 96, 96, 92, color)
        yield SPRITE + "ico_DisPosition_Other", Drawing(self.glyphs, 56).plate(28, 28, 27, VIOLET, 4).emblem("calendar", 28, 28, 28, VIOLET)
        yield SPRITE + "UnitDisPosition_none_s", Drawing(self.glyphs, 56).plate(28, 28, 27, STONE, 4).emblem("interdiction", 28, 28, 28, STONE)
