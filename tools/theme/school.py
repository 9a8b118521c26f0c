"""Pictures of the school: its campus with a building for each department, the parts of its emblem, and its icons."""

import math
import random

from art import Drawing, lit, mix, shaded
from illustrations import FACES, WITH_HAT
from icons import BLUE, BRONZE, GOLD, GREEN, ORANGE, PAPER, PINK, RED, SILVER, SKY, SPRITE, TEAL, VIOLET

DEPARTMENTS = {"Physical": ("running-shoe", ORANGE), "Research": ("light-bulb", TEAL), "Cheering": ("megaphone", PINK), "Planning": ("checklist", GREEN)}
GRASS, PATH, WALL, GLASS = "#7cc66a", "#f0dfb8", "#fbf1dc", "#8fd8ff"

# Places on the map, as the screen's template has them: from its middle, y upwards.
PLAZA = (30, -70)
DOORS = ((20, 60), (-410, -50), (430, 70), (-160, -210), (290, -160))
PUPILS = {"101_akane": (-230, -40), "106_kai": (-565, -150), "102_lumi": (250, 10), "109_momo": (-345, -250), "104_mika": (490, -190), "201_pudding_1": (95, -175)}


def _star(points, depth):
    return "".join(f"{'L' if i else 'M'}{128 + (120 - i % 2 * depth) * math.sin(i * math.pi / points):.1f} "
                   f"{128 - (120 - i % 2 * depth) * math.cos(i * math.pi / points):.1f}" for i in range(2 * points)) + "z"


# An emblem's frame: outline, field, rim, and the glyph that a custom picture covers.
FRAMES = {
    "round": ("M128 12a116 116 0 1 0 .1 0z", BLUE, GOLD, "ringing-bell"),
    "shield": ("M128 10Q178 32 232 26V134Q232 212 128 248Q24 212 24 134V26Q78 32 128 10z", RED, GOLD, "crossed-swords"),
    "star": (_star(10, 20), VIOLET, GOLD, "round-star"), "hexagon": (_star(3, 0), TEAL, SILVER, "owl"),
    "banner": ("M28 14H228V204L128 246L28 204z", GREEN, BRONZE, "oak-leaf"), "flower": (_star(16, 12), PINK, SILVER, "cat"),
}
CHARACTERS = [name for name, forms in FACES.items() if "Rest" in forms]
MASK = 200  # pixels; the template shows it smaller, inside the frame
VIEW = (520, 400)  # the editing area of the emblem editor


class Isometric:
    """Blocks on a drawing. x runs to the lower right, y to the lower left, z upwards; paint from the back to the front."""

    def __init__(self, art, x, y):
        self.art, self.origin = art, (x, y)

    def at(self, x, y, z=0):
        return self.origin[0] + x - y, self.origin[1] + (x + y) / 2 - z

    def face(self, color, *corners):
        self.art.polygon([self.at(*corner) for corner in corners], color, f'stroke="{shaded(color, 0.62)}" stroke-width="1.2" stroke-linejoin="round"')

    def flat(self, color, x0, y0, x1, y1, z=0):
        self.face(color, (x0, y0, z), (x1, y0, z), (x1, y1, z), (x0, y1, z))

    def left(self, color, x0, x1, y, z0, z1):
        self.face(color, (x0, y, z0), (x1, y, z0), (x1, y, z1), (x0, y, z1))

    def right(self, color, x, y0, y1, z0, z1):
        self.face(color, (x, y0, z0), (x, y1, z0), (x, y1, z1), (x, y0, z1))

    def block(self, color, x0, y0, x1, y1, z0, z1):
        self.left(color, x0, x1, y1, z0, z1)
        self.right(mix(shaded(color, 0.84), "#6a70b8", 0.14), x1, y0, y1, z0, z1)
        self.flat(lit(color), x0, y0, x1, y1, z1)

    def lot(self, x, y, color=PATH):
        self.art.polygon([self.at(*corner) for corner in ((-x, -y), (x + 12, -y), (x + 12, y + 4), (-x, y + 4))], "#1d4a3a", 'opacity="0.22"')
        self.block(color, -x, -y, x, y, 0, 5)

    def house(self, x0, y0, x1, y1, height, wall=WALL):
        self.block(wall, x0, y0, x1, y1, 5, height)
        for z in range(16, int(height) - 16, 26):
            for x in self.spread(x0, x1):
                self.left(GLASS, x - 5, x + 5, y1, z, z + 15)
            for y in self.spread(y0, y1):
                self.right(shaded(GLASS, 0.85), x1, y - 5, y + 5, z, z + 15)

    @staticmethod
    def spread(start, end):
        count = max(int((end - start) / 19), 1)
        return [start + (i + 0.5) * (end - start) / count for i in range(count)]

    def gable(self, color, x0, y0, x1, y1, z, rise):
        middle = (y0 + y1) / 2
        self.face(shaded(color), (x0 - 4, y0 - 5, z - 2), (x1 + 4, y0 - 5, z - 2), (x1 + 4, middle, z + rise), (x0 - 4, middle, z + rise))
        self.face(shaded(WALL, 0.82), (x1, y0, z), (x1, y1, z), (x1, middle, z + rise - 2))
        for strip in range(4):
            (ya, za), (yb, zb) = ((middle + (y1 + 5 - middle) * s / 4, z + rise - (rise + 2) * s / 4) for s in (strip, strip + 1))
            self.face(mix(color, lit(color), 0.35 - strip * 0.1), (x0 - 4, ya, za), (x1 + 4, ya, za), (x1 + 4, yb, zb), (x0 - 4, yb, zb))

    def spire(self, color, x, y, half, z, rise):
        self.face(color, (x - half, y + half, z), (x + half, y + half, z), (x, y, z + rise))
        self.face(shaded(color), (x + half, y - half, z), (x + half, y + half, z), (x, y, z + rise))

    def flag(self, color, x, y, z, height):
        px, py = self.at(x, y, z + height)
        self.art.add(f'<path d="M{px} {py}v{height}" stroke="#5b5570" stroke-width="2.5"/>').polygon([(px, py), (px + 22, py + 7), (px, py + 14)], color)

    def sign(self, department, x, y, z):
        glyph, color = DEPARTMENTS[department]
        self.art.plate(*self.at(x, y, z), 19, color).emblem(glyph, *self.at(x, y, z), 21, color)


def tree(art, x, y, size, color):
    art.add(f'<ellipse cx="{x + size * 0.3:.0f}" cy="{y:.0f}" rx="{size:.0f}" ry="{size * 0.4:.0f}" fill="#1d4a3a" opacity="0.22"/>')
    art.add(f'<path d="M{x:.0f} {y:.0f}v{-size:.0f}" stroke="#7a5238" stroke-width="{size * 0.26:.0f}" stroke-linecap="round"/>')
    for dx, dy, radius, paint in ((-0.45, -1.1, 0.62, shaded(color, 0.84)), (0.45, -1.1, 0.62, shaded(color)), (0, -1.55, 0.72, color), (-0.2, -1.75, 0.34, mix(color, lit(color), 0.6))):
        art.disc(x + dx * size, y + dy * size, radius * size, paint)


class School:
    def __init__(self, glyphs, illustrations):
        self.glyphs, self.illustrations = glyphs, illustrations

    # Buildings ------------------------------------------------------------------------------------------------------

    def club(self, iso):
        iso.lot(98, 58)
        iso.house(-88, -44, 88, 26, 68)
        iso.gable(BLUE, -88, -44, 88, 26, 68, 30)
        iso.house(-22, 6, 22, 48, 124)
        iso.left("#8a5a3c", -16, 16, 48, 5, 36)
        iso.block(lit(WALL), -25, 3, 25, 51, 122, 128)
        iso.spire(BLUE, 0, 27, 25, 128, 58)
        iso.flag(GOLD, 0, 27, 186, 24)
        iso.art.plate(*iso.at(0, 48, 100), 19, GOLD).emblem("ringing-bell", *iso.at(0, 48, 100), 22, GOLD)

    def physical(self, iso):
        iso.lot(82, 72, "#e58a6a")
        for lane in (46, 56, 66):
            iso.flat("#ffffff", -78, lane, 78, lane + 1.5, 5)
        iso.house(-70, -62, 66, 30, 52)
        iso.left("#8a5a3c", -20, 16, 30, 5, 36)
        arc = [(-16 + 50 * math.cos(a * math.pi / 10), 51 + 36 * math.sin(a * math.pi / 10)) for a in range(10, -1, -1)]
        for i, ((ya, za), (yb, zb)) in enumerate(zip(arc, arc[1:])):
            iso.face(mix(ORANGE, lit(ORANGE), 0.5 - abs(i - 6) * 0.1), (-73, ya, za), (68, ya, za), (68, yb, zb), (-73, yb, zb))
        iso.face(shaded(WALL, 0.84), *((68, y, z) for y, z in arc))
        iso.sign("Physical", 68, -16, 64)
        iso.flag(ORANGE, 76, 40, 5, 62)

    def research(self, iso):
        iso.lot(76, 64, "#d5dcec")
        iso.house(-64, -52, 10, 22, 96, "#eef4ff")
        x, y = iso.at(-27, -15, 96)
        iso.art.add(f'<path d="M{x + 4} {y - 30}l44 -36" stroke="#565d84" stroke-width="15" stroke-linecap="round"/>')
        iso.art.add(f'<path d="M{x - 48} {y}a48 52 0 0 1 96 0a48 24 0 0 1 -96 0z" fill="{iso.art.linear(lit(TEAL), TEAL, shaded(TEAL), to=(1, 0.6))}" stroke="{shaded(TEAL, 0.55)}"/>')
        iso.art.add(f'<path d="M{x} {y - 52}q26 20 22 73" fill="none" stroke="{shaded(TEAL, 0.55)}" stroke-width="7"/>')
        iso.house(10, -40, 66, 44, 48, "#eef4ff")
        iso.block(TEAL, 7, -43, 69, 47, 48, 54)
        for y0 in (-34, -8, 18):
            iso.face("#3f5fb0", (20, y0, 66), (56, y0, 66), (56, y0 + 18, 56), (20, y0 + 18, 56))
        iso.left("#46628a", 24, 52, 44, 5, 36)
        iso.sign("Research", -27, 22, 66)

    def cheering(self, iso):
        iso.lot(76, 64)
        iso.block("#d9a066", -62, -50, 62, 36, 5, 22)
        iso.block("#d9a066", -20, 36, 20, 50, 5, 13)
        iso.block(VIOLET, -62, -50, -56, 0, 22, 92)
        for i in range(8):
            iso.left(PINK if i % 2 else shaded(PINK, 0.86), -56 + i * 14.7, -56 + (i + 1) * 14.7, -44, 22, 92)
        for x in (-58, 58):
            iso.block(WALL, x - 3, -8, x + 3, -2, 22, 90)
        for i in range(9):
            x0, x1, color = -66 + i * 14.7, -66 + (i + 1) * 14.7, "#ffffff" if i % 2 else PINK
            iso.face(color, (x0, -54, 108), (x1, -54, 108), (x1, 4, 94), (x0, 4, 94))
            iso.left(shaded(color, 0.9), x0, x1, 4, 85, 94)
        for x in (-48, 48):
            iso.block("#4a4766", x - 8, 16, x + 8, 30, 22, 48)
            iso.art.disc(*iso.at(x, 30, 35), 5, SILVER)
        iso.flag(GOLD, -64, -52, 108, 28), iso.flag(SKY, 64, -52, 108, 28)
        iso.sign("Cheering", 0, -24, 116)

    def planning(self, iso):
        iso.lot(60, 52)
        iso.house(-48, -40, 44, 28, 66)
        iso.left("#8a5a3c", -12, 10, 28, 5, 36)
        iso.gable("#4fae6a", -48, -40, 44, 28, 66, 32)
        iso.block("#c9705a", -30, -12, -16, 2, 92, 116)
        iso.sign("Planning", 44, -6, 74)
        tree(iso.art, *iso.at(-46, 44, 5), 17, GREEN)

    def buildings(self):
        for name in ("Club", *DEPARTMENTS):
            art = Drawing(self.glyphs, 540, 450).add('<g transform="scale(1.5)">')
            getattr(self, name.lower())(Isometric(art, 174, 208))
            yield "UI/School/building_" + name, art.add("</g>")

    def campus(self):
        """Large enough for the widest and the tallest screen, so that it never moves under the buildings."""
        art, chance = Drawing(self.glyphs, 1720, 1000), random.Random(7)
        place = lambda x, y: (860 + x, 500 - y)
        oval = lambda x, y, radius, fill: art.add(f'<ellipse cx="{x:.0f}" cy="{y:.0f}" rx="{radius:.0f}" ry="{radius / 2:.0f}" fill="{fill}"/>')
        art.box(art.linear(mix(GRASS, TEAL, 0.3), GRASS, shaded(GRASS, 0.9)))
        for _ in range(70):
            oval(chance.uniform(0, 1720), chance.uniform(0, 1000), chance.uniform(30, 110), chance.choice(("#ffffff10", "#1d6a3a12")))
        river = "M1130 1040Q1240 880 1480 800T1760 520"
        for color, width in ((PATH, 104), ("#56b7e8", 84), ("#7fd0f5", 44)):
            art.add(f'<path d="{river}" fill="none" stroke="{color}" stroke-width="{width}"/>')
        px, py = place(*PLAZA)
        for color, more in ((shaded(PATH, 0.86), 8), (PATH, 0)):
            for x, y in (place(*door) for door in (*DOORS, (40, -560), (-900, -160))):
                art.add(f'<path d="M{px} {py}Q{(px + x) / 2} {max(py, y) + 16} {x} {y}" fill="none" stroke="{color}" stroke-width="{34 + more}" stroke-linecap="round"/>')
            oval(px, py, 120 + more / 2, color)
        for dy, radius, color in ((4, 56, "#9aa3c0"), (-4, 56, "#e6ebf8"), (-4, 45, "#56b7e8"), (-6, 22, "#a8e4ff")):
            oval(px, py + dy, radius, color)
        art.add(f'<path d="M{px} {py - 6}v-34m0 0q-18 -14 -24 26m24 -26q18 -14 24 26" fill="none" stroke="#e9f9ff" stroke-width="5" stroke-linecap="round"/>')

        def is_free(x, y):
            is_inside = ((x - 860) / 650) ** 4 + ((y - 540) / 330) ** 4 < 1
            is_water = x > 1080 and abs((y - 800) + (x - 1480) * 0.66) < 110
            return not is_inside and not is_water and not (y > 700 and abs(x - 900) < 70)

        for _ in range(260):
            x, y = chance.uniform(0, 1720), chance.uniform(0, 1000)
            if abs(x - px) > 130 and x < 1300:
                art.disc(x, y, 2.6, chance.choice(("#ffffff", "#ffe98a", "#ffc2dc")), 'opacity="0.8"')
        spots = [(x, y) for x, y in ((chance.uniform(0, 1720), chance.uniform(20, 1050)) for _ in range(420)) if is_free(x, y)]
        spots += [place(*spot) for spot in ((-215, 110), (-180, 150), (225, 150), (245, 110), (580, -40), (-520, -270))]
        for x, y in sorted(spots, key=lambda spot: spot[1]):
            tree(art, x, y, chance.uniform(22, 34), chance.choice(("#4fae6a", "#3f9d66", "#5fbd62", "#3f9d66", "#ffb3d1")))
        for name, spot in PUPILS.items():
            x, y = place(*spot)
            height = 56 if "pudding" in name else 112
            oval(x, y - 4, 20, "#1d4a3a40")
            self.illustrations.portrait(art, "Full", name, x - height * 0.375, y - height, height * 0.75, height)
        return art

    # Emblems and icons ----------------------------------------------------------------------------------------------

    def emblems(self):
        for name, (shape, field, rim, glyph) in FRAMES.items():
            art = Drawing(self.glyphs, 256)
            art.add(f'<path d="{shape}" fill="{art.linear(field, shaded(field, 0.5))}"/>')
            for paint, width in ((shaded(rim, 0.3), 16), (art.linear(lit(rim), rim, shaded(rim)), 10)):
                art.add(f'<path d="{shape}" fill="none" stroke="{paint}" stroke-width="{width}" stroke-linejoin="round"/>')
            art.disc(128, 128, 85, shaded(field, 0.55), f'stroke="{rim}" stroke-width="5"')
            yield "Icon/School/frame_" + name, art.emblem(glyph, 128, 128, 116, field)
        for name, color in (("blue", BLUE), ("red", RED), ("green", GREEN)):
            art = Drawing(self.glyphs, 320)
            yield "Icon/School/back_" + name, art.box(art.radial(color, shaded(color, 0.55))).rays(160, 160, 240, "#ffffff", 0.14).clip(0)
        for light, landmark in (("day", "academy"), ("night", "tower"), ("dawn", "festival"), ("spring", "forest"), ("sunset", "arena")):
            yield "Icon/School/back_" + landmark, self.illustrations.scene((320, 280), light, landmark)
        for name, look in {"pudding": ("jelly", GOLD), "bell": ("ringing-bell", BRONZE), "cat": ("cat", PAPER), "dummy": ("target-dummy", ORANGE)}.items():
            yield "Icon/School/char_" + name, Drawing(self.glyphs, 256).thing(look[0], 128, 126, 150, look[1])
        for name in CHARACTERS:
            yield "Icon/School/char_" + name, self.bust(name)
        yield "UI/Mask/Mask3", Drawing(self.glyphs, MASK).disc(MASK / 2, MASK / 2, MASK / 2 - 1, "#ffffff")
        width, height = VIEW
        hole = f"M{width / 2} {(height - MASK) / 2}a{MASK / 2} {MASK / 2} 0 1 0 .1 0z"
        art = Drawing(self.glyphs, *VIEW).add(f'<path d="M0 0H{width}V{height}H0z{hole}" fill-rule="evenodd" fill="#06080f" opacity="0.66"/>')
        yield "UI/Mask/Mask3_Inverse", art.add(f'<path d="{hole}" fill="none" stroke="#ffffff" stroke-width="2" stroke-dasharray="8 6"/>')

    def bust(self, name):
        """Somebody whose whole head fits the mask, and who fades out below it instead of ending at a line."""
        art, height = Drawing(self.glyphs, 320), 700
        crown = FACES[name]["Rest"][3] * height / WITH_HAT
        fade = art.define("mask", "", f'<rect width="320" height="320" fill="{art.linear("#ffffff", "#ffffff", "#ffffff", "#000000")}"/>')
        art.add(f'<g mask="{fade}">')
        return self.illustrations.pupil(art, name + "/Rest", 160, (320 - MASK) / 2 + 9 + crown, height).add("</g>")

    def icons(self):
        for name, (glyph, color) in DEPARTMENTS.items():
            yield SPRITE + f"icoDepartment{name}_Big", Drawing(self.glyphs, 72).plate(36, 36, 35, color).emblem(glyph, 36, 36, 40, color)
            if name != "Planning":
                art = Drawing(self.glyphs, 192).glow(96, 96, 96, color).thing(glyph, 92, 92, 116, color)
                yield "Icon/Store/boost_" + name.lower(), art.thing("party-popper", 148, 146, 62, GOLD)
        yield "Icon/Store/boost_membership", Drawing(self.glyphs, 192).glow(96, 96, 96, GOLD).thing("piggy-bank", 92, 96, 120, PINK).thing("crown", 146, 48, 58, GOLD, 18)
        for name, color in (("On", GOLD), ("Off", "#6b7594")):
            yield SPRITE + "icoDepartmentBoost" + name, Drawing(self.glyphs, 56).thing("party-popper", 28, 27, 44, color)
        for place, color in enumerate((GOLD, SILVER, BRONZE), 1):
            yield SPRITE + f"school_medal_{place}", Drawing(self.glyphs, 56).plate(28, 28, 28, color, 6)

    def all(self):
        yield "UI/BackGround/BGUnit_SchoolMap", self.campus()
        yield from self.buildings()
        yield from self.emblems()
        yield from self.icons()
