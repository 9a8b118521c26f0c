"""Pictures of modes, chapters, banners, portals and guides: a landscape in one light, with portraits of figures before it."""

import base64
import json
import math
import os
import random

from art import Drawing, lit, mix, shaded
from icons import AURAS, BLUE, GOLD, GREEN, ORANGE, PINK, RED, SKY, SPRITE, TEAL, VIOLET, WEEKDAYS

# The sky from top to horizon, and the light of sun or moon.
LIGHTS = {
    "day": ("#3d8de8", "#8fd0ff", "#e6f7ff", "#fffbe0"), "spring": ("#4fb6d8", "#a9e6d4", "#fdf3c8", "#ffffff"),
    "dawn": ("#6d63d9", "#f29bc4", "#ffe0b3", "#fff6d6"), "sunset": ("#3b2a78", "#d9578a", "#ffb25e", "#ffe9a8"),
    "night": ("#0c1238", "#27358a", "#6a62c9", "#dfe6ff"), "deep": ("#07202f", "#0f5570", "#3fc1c9", "#d2fff6"),
    "ember": ("#2a0f2e", "#8c2740", "#f5793b", "#ffd9a0"), "magic": ("#1c0f45", "#6a2fb5", "#e77ad8", "#ffe3fb"),
}
WIDE, CARD, STRIP, THUMB, PAGE = (960, 540), (640, 480), (784, 244), (320, 180), (720, 320)

# A picture: light, landmark, and who stands in it, by the name of a portrait. "/Glad" chooses another form than the one that
# is ready to fight, and "~" shows it as in a mirror, so that a weapon points out of a group. Each form
# of a pupil is in three pictures at most, or players would know it by heart.
MODES = {1: ("day", "academy", "101_akane"), 2: ("ember", "storehouse", "104_mika"), 3: ("spring", "academy", "111_noir"),
         4: ("magic", "forest", "107_yoru"), 5: ("deep", "storehouse", "103_ren"), 6: ("night", "tower", "102_lumi"),
         7: ("sunset", "arena", "108_gin"), 8: ("ember", "tower", "110_toru")}
CHAPTERS = {
    "chapter_1": ("day", "academy", "201_pudding_2 201_pudding_3 201_pudding_1"), "chapter_2": ("sunset", "forest", "boss_312 202_dummy_3"),
    "chapter_3": ("night", "tower", "boss_301"), "chapter_4": ("deep", "academy", "boss_310 111_noir/Glad"), "chapter_5": ("ember", "storehouse", "boss_311 201_pudding_5"), "store_1": ("dawn", "storehouse", "201_pudding_4 109_momo/Cheer"),
    "store_2": ("ember", "storehouse", "202_dummy_4 104_mika/Greet"), "class_1": ("dawn", "arena", "101_akane"), "class_2": ("day", "arena", "106_kai"),
    "class_3": ("deep", "academy", "103_ren"), "class_4": ("spring", "forest", "105_sylva"), "class_5": ("sunset", "storehouse", "104_mika/Cheer"),
    "class_6": ("night", "academy", "107_yoru"), "class_7": ("magic", "forest", "109_momo/Rest"),
}
# The cards of the research hub and of the album, by the screens that they open.
DOORS = {"ForgePopup": ("sunset", "storehouse", "104_mika/Think"), "WeaponForgePopup": ("ember", "arena", "108_gin"),
         "AttributeLevelUpPopup": ("day", "arena", "110_toru/Think"), "DispositionLevelUpPopup": ("magic", "forest", "102_lumi/Think"),
         "BookUnitPopup": ("spring", "academy", "106_kai"), "BookWeaponPopup": ("deep", "arena", "107_yoru/Cheer"),
         "BookRelationPopup": ("dawn", "festival", "109_momo/Glad"), "BookScenarioRecordPopup": ("night", "tower", "111_noir")}
EPISODES = {1: ("day", "academy", "106_kai 109_momo/Rest 101_akane"), 2: ("night", "tower", "111_noir 107_yoru 102_lumi/Glad"),
            3: ("ember", "storehouse", "110_toru/Cheer 112_hana/Cheer 105_sylva/Cheer")}
PORTALS = {1: ("ember", "gate", "110_toru ~104_mika"), 2: ("deep", "gate", "103_ren 105_sylva/Glad 112_hana/Greet"),
           3: ("dawn", "gate", "107_yoru/Rest 111_noir/Rest 109_momo"), 4: ("magic", "gate", "108_gin/Rest ~102_lumi")}
FESTIVAL = ("sunset", "festival", "201_pudding_1 112_hana/Glad")
BANNERS = {"L/welcome": ("day", "academy", "106_kai/Glad 101_akane/Rest"), "L/BN_St_L_0": ("spring", "forest", "103_ren/Rest 112_hana/Greet"), "S/festival": FESTIVAL, "S/gate": ("magic", "gate", "108_gin/Rest 102_lumi/Glad"),
           "S/BN_Evtb_S_1": ("dawn", "festival", "201_pudding_2"), "L/BN_Evc_L_1": ("magic", "festival", "201_pudding_3 109_momo"),
           "L/BN_Evs_L_1": ("night", "festival", "201_pudding_1 105_sylva"), "L/BN_Evb_L_1": FESTIVAL}
OFFERS = {100003: ("spring", "academy", "101_akane/Offer", "whistle", SKY), 100011: ("dawn", "tower", "~112_hana/Offer", "present", GREEN),  # the steps' cards lie over the other hand
          100004: ("sunset", "festival", "106_kai/Offer", "cake-slice", PINK), 100021: ("day", "forest", "105_sylva/Offer", "school-bag", ORANGE),
          100020: ("deep", "storehouse", "111_noir/Offer", "card-pick", TEAL), 100005: ("magic", "academy", "109_momo/Offer", "calendar", SKY)}
SURPRISES = {1: ("sunset", "festival", "109_momo/Offer", "party-popper", PINK), 2: ("ember", "storehouse", "104_mika/Offer", "balloons", RED)}
# The strip above a shelf of the shop (0) or a stall of the market (2), by its sub type.
SHELVES = {"0_2": ("day", "academy", "109_momo/Rest"), "0_3": ("dawn", "tower", "112_hana/Offer"), "0_4": ("deep", "gate", "102_lumi/Greet"),
           "0_5": ("ember", "storehouse", "104_mika/Rest"), "0_8": ("magic", "tower", "111_noir/Rest"), "0_9": ("sunset", "storehouse", "106_kai/Greet"),
           "2_1": ("sunset", "festival", "104_mika/Offer"), "2_2": ("ember", "arena", "108_gin/Glad"), "2_3": ("magic", "gate", "107_yoru/Greet"),
           "2_4": ("deep", "storehouse", "103_ren/Greet"), "2_5": ("spring", "academy", "105_sylva"), "2_6": ("night", "tower", "110_toru/Glad")}
OTHERS = {"Icon/LoginReward/login_week": ("dawn", "academy", "109_momo/Cheer"), "Icon/LoginReward/GuerrillaLogin_1": ("night", "festival", "112_hana"),
          "Icon/LoginReward/GuerrillaLogin_2": ("magic", "academy", "109_momo/Greet"), "Temp/L/Missions": ("day", "academy", "106_kai/Glad"),
          "UI/BackGround/BGUnit_Shop": ("night", "storehouse"), "UI/BackGround/BGUnit_Market": ("night", "festival"),
          "Icon/Pass/pass_1": ("magic", "tower", "102_lumi")}
# Snapshots from the academy, for the time that a scene takes to load: the background of a story, and who is there.
SNAPSHOTS = {
    "akane": ("Arena", "101_akane/Cheer"), "lumi": ("Tower", "102_lumi/Rest"), "ren": ("Classroom", "103_ren/Glad"), "mika": ("Storeroom", "104_mika/Rest"),
    "sylva": ("Garden", "105_sylva/Rest"), "kai": ("Yard", "106_kai/Rest"), "yoru": ("YardNight", "107_yoru/Glad"), "gin": ("TerraceNight", "108_gin/Greet"),
    "momo": ("Terrace", "109_momo/Greet"), "toru": ("YardDusk", "110_toru/Rest"), "noir": ("ClassroomNight", "111_noir/Glad"), "hana": ("BalconyBlue", "112_hana/Rest"),
    "haru": ("Storeroom", "113_haru/Think 201_pudding_4"),
    "nina": ("StoreroomNight", "114_nina/Rest"),
    "otto": ("Garden", "115_otto/Glad"),
    "suzu": ("YardDusk", "116_suzu/Glad"),
    "milo": ("Tower", "117_milo/Rest"), "juno": ("Yard", "118_juno/Glad"), "enzo": ("YardNight", "119_enzo/Cheer"), "vera": ("BalconyBlue", "120_vera/Rest"),
    "pudding": ("Yard", "201_pudding_2 201_pudding_1"), "dummies": ("Arena", "202_dummy_2 202_dummy_3 202_dummy_1"), "guardian": ("Tower", "boss_301", 1.1),
}
THEMES = ("Terrace", "Yard")  # of the lobby, by the backgrounds of stories
DEPARTMENTS = {"Physical": ("day", "arena"), "Research": ("deep", "tower"), "Cheering": ("dawn", "festival"), "Planning": ("spring", "storehouse")}
# A page of the guide: who explains it, and the steps that they point at.
GUIDES = {
    "1_1_1": ("106_kai", GREEN, "wingfoot hourglass broadsword"), "1_1_2": ("101_akane", ORANGE, "saber-slash night-sleep sunset"),
    "1_1_3": ("109_momo", PINK, "hearts three-friends spiky-explosion"), "1_2_1": ("110_toru", SKY, "notebook cookie biceps"),
    "1_2_2": ("104_mika", TEAL, "crystal-shine emerald checked-shield"),
    "2_1_1": ("104_mika", ORANGE, "key wooden-crate crystal-cluster"), "2_2_1": ("101_akane", BLUE, "white-book crossed-swords round-star"),
    "2_3_1": ("112_hana", PINK, "calendar crossed-swords diamond-ring"), "2_4_1": ("103_ren", SKY, "target-dummy stopwatch rank-3"),
    "2_5_1": ("104_mika", GOLD, "powder anvil emerald"), "2_6_1": ("102_lumi", VIOLET, "checklist yin-yang biceps"),
    "2_7_1": ("108_gin", RED, "pencil-ruler flat-hammer broadsword"), "2_8_1": ("105_sylva", GREEN, "three-friends shaking-hands flying-flag"),
    "2_9_1": ("107_yoru", ORANGE, "checked-shield sword-clash trophy-cup"), "2_10_1": ("102_lumi", BLUE, "castle ringing-bell locked-chest"),
    "3_1_1": ("109_momo", GREEN, "notebook white-book biceps"), "3_1_2": ("106_kai", GOLD, "biceps star-medal party-popper"),
    "3_1_3": ("104_mika", TEAL, "emerald three-friends sparkles"), "3_1_4": ("105_sylva", BLUE, "white-book three-friends falling-star"),
    "3_2_1": ("107_yoru", VIOLET, "envelope magic-gate three-friends"),
    "3_2_2": ("102_lumi", SKY, "magic-gate hourglass falling-star"), "3_3_1": ("101_akane", ORANGE, "folded-paper secret-door party-popper"),
    "2_11_1": ("102_lumi", TEAL, "calendar drop biceps"),
}
ELEMENTS = (1, 2, 3)  # each beats the next one, and the last the first
EMOTES = {1: ("101_akane", "thumb-up", GREEN), 2: ("109_momo", "hearts", PINK), 3: ("106_kai", "sparkles", GOLD), 4: ("111_noir", "night-sleep", VIOLET),
          5: ("104_mika", "light-bulb", GOLD), 6: ("108_gin", "drop", SKY), 7: ("112_hana", "musical-notes", PINK), 8: ("103_ren", "check-mark", TEAL),
          21: ("102_lumi", "snowflake-2", SKY), 22: ("105_sylva", "clover", GREEN), 23: ("107_yoru", "moon", VIOLET), 24: ("110_toru", "biceps", ORANGE),
          25: ("101_akane", "fire", RED), 26: ("109_momo", "cake-slice", PINK), 27: ("106_kai", "trophy-cup", BLUE), 28: ("104_mika", "party-popper", TEAL),
          29: ("112_hana", "present", RED), 30: ("108_gin", "coffee-mug", ORANGE), 31: ("202_dummy_1", "knocked-out-stars", GOLD),
          100: ("201_pudding_1", "crown", GOLD)}


class Landscape:
    """Paints on a drawing from the back to the front. Places are shares of its height, so it fits every format."""

    def __init__(self, art, light, seed):
        self.art, self.unit, self.chance = art, art.height / 100, random.Random(seed)
        self.top, self.middle, self.horizon, self.sun = LIGHTS[light]
        self.is_dark = light not in ("day", "spring", "dawn")
        self.near = shaded(self.top, 0.6) if self.is_dark else mix(self.top, "#1f6b4f", 0.6)

    def far(self, share):
        return mix(self.near, mix(self.horizon, self.middle, 0.4), share)

    def paint(self, landmark, x):
        art, unit = self.art, self.unit
        art.box(art.linear(self.top, self.middle, self.horizon, self.horizon))
        art.glow(x + 26 * unit, 30 * unit, 70 * unit, self.sun, 0.55).disc(x + 26 * unit, 30 * unit, 9 * unit, self.sun)
        if self.is_dark:
            for _ in range(art.width * 30 // art.height):
                art.sparkle(self.chance.uniform(0, art.width), self.chance.uniform(0, 50) * unit, self.chance.uniform(0.4, 1.3) * unit, self.sun, self.chance.uniform(0.3, 1))
        self.clouds()
        self.hills(62, 7, self.far(0.75))
        self.hills(72, 4, self.far(0.55))
        art.add(f'<g transform="translate({x:.1f} {82 * unit:.1f}) scale({unit:.3f})">')
        LANDMARKS[landmark](self, self.far(0.3))
        art.add("</g>")
        self.hills(81, 1.5, art.linear(self.far(0.28), self.near))
        self.hills(95, 3, shaded(self.near, 0.8))

    def clouds(self):
        for _ in range(self.art.width * 3 // self.art.height):
            x, y, size = self.chance.uniform(0, self.art.width), self.chance.uniform(10, 50) * self.unit, self.chance.uniform(3, 6) * self.unit
            self.art.add(f'<path transform="translate({x:.1f} {y:.1f}) scale({size:.2f})" fill="{self.sun}" opacity="{0.1 if self.is_dark else 0.55}" '
                         'd="M-3 0a.7.7 0 0 1 .8-.8a1.2 1.2 0 0 1 2.2-.5a1 1 0 0 1 1.7.5a.9.9 0 0 1 1.4.8z"/>')

    def hills(self, level, height, fill):
        shift, width = self.chance.uniform(0, 9), self.art.width
        line = [(x, (level + height * (math.sin(x / self.unit / 23 + shift) + 0.4 * math.sin(x / self.unit / 9 + 2 * shift))) * self.unit)
                for x in range(0, width + 8, 8)]
        self.art.polygon(line + [(width, self.art.height), (0, self.art.height)], fill)

    # Landmarks stand on y = 0, and the picture is 100 high ----------------------------------------------------------

    def house(self, x, width, height, roof, color):
        left, right = x - width / 2, x + width / 2
        self.art.polygon([(left, 4), (left, -height), (right, -height), (right, 4)], color)
        self.art.polygon([(left - 1.5, -height), (x, -height - roof), (right + 1.5, -height)], shaded(color, 0.8))
        columns = max(int(width / 5), 1)
        for row in range(int((height - 4) / 8)):
            for column in range(columns):
                self.art.add(f'<rect x="{left + (column + 0.5) * width / columns - 1:.1f}" y="{-height + 3 + row * 8}" width="2" height="4" rx="1" '
                             f'fill="{self.sun}" opacity="{self.chance.choice((0.25, 0.6, 0.9))}"/>')

    def belfry(self, x, width, height, color):
        self.house(x, width, height, width * 1.1, color)
        self.art.disc(x, -height + width * 0.45, width * 0.4, shaded(color)).glyph("ringing-bell", x, -height + width * 0.45, width * 0.6, self.sun)

    def academy(self, color):
        for x, width, height, roof in ((-34, 12, 24, 10), (34, 12, 24, 10), (0, 58, 20, 7)):
            self.house(x, width, height, roof, color)
        self.belfry(0, 13, 44, mix(color, self.sun, 0.08))

    def tower(self, color):
        for x, width, height in ((-19, 14, 16), (18, 12, 26)):
            self.house(x, width, height, 8, color)
        self.belfry(0, 18, 58, mix(color, self.sun, 0.06))

    def storehouse(self, color):
        for x, width, height in ((-30, 24, 14), (28, 20, 20), (0, 36, 28)):
            self.house(x, width, height, 11, color)
        for x, y in ((-50, -3), (-42, -3), (-46, -10), (46, -3)):
            self.art.glyph("wooden-crate", x, y, 9, shaded(color, 0.8))

    def arena(self, color):
        for half, top in ((40, -32), (46, -17)):
            self.art.polygon([(-half, 4), (-half, top), (half, top), (half, 4)], color if half == 46 else shaded(color, 0.9))
            for x in range(-half + 6, half - 3, 8):
                self.art.add(f'<path d="M{x - 2} {top + 13}v-7a2.4 2.4 0 0 1 4.8 0v7z" fill="{self.sun}" opacity="0.55"/>')
        for x in range(-36, 40, 18):
            self.art.add(f'<path d="M{x}-32v-12h.6l8 2.5l-8 2.5v7z" fill="{shaded(color)}"/>')

    def forest(self, color):
        for x in (-62, 58, -44, 40, -12, 20, -28, 4):
            size = self.chance.uniform(0.8, 1.4)
            fill = shaded(color, self.chance.uniform(0.8, 1.1))
            for step in range(4):
                half, y = (13 - 2.6 * step) * size, 3 - 9 * step * size
                self.art.polygon([(x - half, y), (x, y - 16 * size), (x + half, y)], fill)

    def gate(self, color):
        self.art.glow(0, -34, 60, self.sun, 0.7).rays(0, -34, 140, self.sun, 0.07, 16)
        self.art.disc(0, -34, 32, self.art.radial("#ffffff", self.horizon, self.middle), f'stroke="{color}" stroke-width="7"')
        self.art.disc(0, -34, 32, "none", f'stroke="{self.sun}" stroke-width="1.6" stroke-dasharray="1 3 5 3"').sparkle(0, -34, 20)
        self.art.polygon([(-30, 4), (-22, -5), (22, -5), (30, 4)], color)

    def festival(self, color):
        self.academy(color)
        for start in (-150, -50, 50):
            self.art.add(f'<path d="M{start}-78q50 32 100 0" fill="none" stroke="{shaded(color)}" stroke-width="0.5"/>')
            for step in range(1, 10):
                x, y = start + step * 10, -76 + 0.64 * step * (10 - step)
                self.art.glow(x, y, 7, (GOLD, PINK, SKY)[step % 3]).disc(x, y, 2, lit((GOLD, PINK, SKY)[step % 3]))


with open(os.path.join(os.path.dirname(os.path.abspath(__file__)), "faces.json")) as file:
    FACES = json.load(file)  # made with the portraits, which say what the numbers mean
# The height of a pupil with a hat, in metres, and the share of it that lies above the face; from there to an open hand.
WITH_HAT, FACE_DOWN, OPEN_HAND = 1.916, 0.24, (-0.36, 0.25)

LANDMARKS = {name: getattr(Landscape, name) for name in ("academy", "tower", "storehouse", "arena", "forest", "gate", "festival")}


class Illustrations:
    def __init__(self, glyphs, content, icons):
        self.glyphs, self.content, self.icons = glyphs, content, icons

    def portrait(self, art, form, name, *box):
        return self.embed(art, f"Icon/Char/{form}/{name}", *box)

    def embed(self, art, address, x, y, width, height):
        with open(os.path.join(self.content, address + ".png"), "rb") as file:
            data = base64.b64encode(file.read()).decode()
        return art.add(f'<image x="{x:.0f}" y="{y:.0f}" width="{width:.0f}" height="{height:.0f}" href="data:image/png;base64,{data}"/>')

    def pupil(self, art, who, x, y, height):
        """Puts the face at x, y. Everybody is drawn to the same scale, in which somebody with a hat is `height` high."""
        name, _, form = who.strip("~").partition("/")
        across, down, metres, crown, top = FACES[name][form or "Full"]
        # Lower, if the picture's edge would cut off a hat. Weapons may run out where only a head and shoulders are seen.
        y = max(y, (top if height < art.height * 1.5 else crown) * height / WITH_HAT + art.height * 0.02)
        height *= metres / WITH_HAT
        x, y = round(x), y - down * height
        if not who.startswith("~"):
            return self.portrait(art, form or "Full", name, x - across * height * 0.75, y, height * 0.75, height)
        art.add(f'<g transform="translate({x} 0) scale(-1 1)">')
        return self.portrait(art, form or "Full", name, -across * height * 0.75, y, height * 0.75, height).add("</g>")

    @staticmethod
    def held(art, glyph, color, x, y, height, is_mirrored=False):
        """A thing on the open hand of a pupil in the form "Offer", whose face is at x, y."""
        x, y, size = x + (-1 if is_mirrored else 1) * OPEN_HAND[0] * height / WITH_HAT, y + OPEN_HAND[1] * height / WITH_HAT - height * 0.075, height * 0.16
        return art.glow(x, y, size, lit(color)).thing(glyph, x, y, size, color, -10)

    def cast(self, art, names, middle, zoom, above=0.1):
        """The last one stands in front. Pupils are cut off at the knee or the waist, puddings sit at the lower edge. A whole
        gang of them leaps, since a list's captions cover the ground. Of those in front the share `above` may stick out."""
        names = names.split()
        if len(names) == 3 and all("pudding" in name for name in names):
            return self.leap(art, names, middle)
        places = {1: (0,), 2: (-0.14, 0.1), 3: (-0.23, 0.23, 0)}[len(names)]
        for name, place in zip(names, places):
            is_pudding = "pudding" in name
            is_leaping = is_pudding and name != names[-1] and art.width < art.height * 2.5  # a poster's title covers the ground
            height = art.height * (0.72 if is_pudding else zoom) * (1 if name == names[-1] else 0.9)
            x, top = middle + place * art.height * zoom, art.height * (0.06 if name == names[-1] else 0.14) - height * above
            if "Rest" in FACES[name.strip("~").split("/")[0]]:  # a pupil
                self.pupil(art, name, x, top + height * FACE_DOWN, height)
                continue
            if is_leaping:
                self.ground(art, x, height)
            y = art.height * (0.78 if is_leaping else 1.02) - height if is_pudding else top
            self.portrait(art, "Full", name, x - height * 0.375, y, height * 0.75, height)
        return art

    @staticmethod
    def ground(art, x, height):
        """The shadow of somebody who leaps."""
        art.add(f'<ellipse cx="{x:.0f}" cy="{art.height * 0.9:.0f}" rx="{height * 0.3:.0f}" ry="{height * 0.06:.0f}" fill="#0a0d16" opacity="0.3"/>')

    def leap(self, art, names, middle):
        for name, place, lift in zip(names, (-0.28, 0.44, 0.08), (0.46, 0.42, 0.33)):  # off the corners, where a card says its episode and its name
            height, x = art.height * (0.60 if name == names[-1] else 0.46), middle + place * art.height
            self.ground(art, x, height)
            self.portrait(art, "Full", name, x - height * 0.375, art.height * (1 - lift) - height, height * 0.75, height)
        return art

    @staticmethod
    def place_and_zoom(art):
        shape = art.width / art.height
        return art.width * (0.5 if shape < 1.5 else 0.72 if shape < 2.5 else 0.78), 1.3 if shape < 2.5 else 2

    def scene(self, size, light, landmark, names=""):
        """Wide pictures keep their left half calm, for text."""
        art = Drawing(self.glyphs, *size)
        shape = art.width / art.height
        middle, zoom = self.place_and_zoom(art)
        is_behind = landmark == "gate" or not names
        Landscape(art, light, f"{light} {landmark} {names}").paint(landmark, art.width * 0.5 if not names else middle if is_behind else middle - art.height * 0.42)
        return self.cast(art, names, middle + (0 if is_behind or shape > 1.5 else art.width * 0.06), zoom) if names else art

    def snapshot(self, place, names, zoom=1.3):
        art = Drawing(self.glyphs, 480)
        width = art.height * 16 / 9
        self.embed(art, "Story/Background/" + place, (art.width - width) / 2, 0, width, art.height)
        return self.cast(art, names, art.width / 2, zoom).clip(42).edge("#f4f6ff", 42, 8)

    def strip(self, size, light, landmark, name):
        """A head for a list: somebody from the chest up, and the left half shaded for its name."""
        art = Drawing(self.glyphs, *size)
        Landscape(art, light, f"{light} {landmark} {name}").paint(landmark, art.width * 0.62)
        art.box(art.linear(("#0a0d16", 0.6), ("#0a0d16", 0.1), ("#0a0d16", 0), to=(1, 0)))
        return self.cast(art, name, art.width * 0.82, 2.5).clip(14)

    def offer(self, size, light, landmark, name, glyph, color):
        """With the thing on an open hand: on a page, the list of contents and the price cover the lower half."""
        art = self.scene(size, light, landmark, name)
        middle, zoom = self.place_and_zoom(art)
        return self.held(art, glyph, color, middle, art.height * (0.06 + zoom * (FACE_DOWN - 0.1)), art.height * zoom, name.startswith("~"))

    @staticmethod
    def under_words(art):
        """Shaded on the left, where a banner's white words stand."""
        return art.box(art.linear(*(("#0a0d16", alpha) for alpha in (0.6, 0.45, 0, 0, 0)), to=(1, 0)))

    def page(self, color):
        art = Drawing(self.glyphs, *PAGE)
        art.box(art.linear(shaded(color, 0.5), shaded(color, 0.22), to=(1, 1))).rays(120, 150, 800, "#ffffff", 0.04, 16)
        return art.glow(120, 150, 200, color)

    def guide(self, name, color, steps):
        art = self.page(color)
        for step, glyph in enumerate(steps.split()):
            x = 350 + step * 146
            art.plate(x, 160, 54, color).emblem(glyph, x, 160, 62, color)
            if step:
                art.polygon([(x - 81, 146), (x - 63, 160), (x - 81, 174)], lit(color))
        return self.cast(art, f"~{name}/Offer", 110, 1.6).clip(18)

    def signs(self, name, color):
        """Those on the left of a card and below, in the order in which the page names them."""
        art = self.page(color)
        for place, ((glyph, paint), corners) in enumerate(((self.icons.attribute(2), 0), (WEEKDAYS[3], 4), (AURAS["HP"], 5))):
            x = 296 + place * 114
            art.plate(x, 160, 46, paint, corners).emblem(glyph, x, 160, 48, paint)
        art.add('<rect x="592" y="114" width="92" height="92" rx="18" fill="#14182a" stroke="#4a9dff" stroke-width="7"/>')
        return self.cast(self.portrait(art, "MainSlot", "110_toru", 597, 119, 82, 82), f"~{name}/Offer", 110, 1.6).clip(18)

    def matches(self, name, color):
        """The signs that depend on the enemies."""
        art = self.page(color)
        art.disc(340, 160, 50, "#0a0d16").glyph("conversation", 340, 160, 62, "#c6ee3c")
        for x, turn, paint in ((490, -1, "#3fdc8c"), (630, 1, "#ff5d5d")):
            art.polygon([(x, 160 + turn * 34), (x + 42, 160 - turn * 30), (x - 42, 160 - turn * 30)], paint)
        return self.cast(art, f"~{name}/Offer", 110, 1.6).clip(18)

    def elements(self, name, color):
        """Who beats whom, as a circle in the colours of the elements."""
        art, middle, reach = self.page(color), (500, 172), 108
        for place, element in enumerate(ELEMENTS):
            glyph, paint = self.icons.attribute(element)
            angle = math.radians(120 * place - 90)
            x, y = middle[0] + reach * 1.15 * math.cos(angle), middle[1] + reach * math.sin(angle)
            art.plate(x, y, 50, paint).emblem(glyph, x, y, 56, paint)
            angle += math.radians(60)
            x, y, along = middle[0] + reach * 0.68 * math.cos(angle), middle[1] + reach * 0.56 * math.sin(angle), angle + math.radians(90)
            art.polygon([(x + size * math.cos(along + turn), y + size * math.sin(along + turn)) for size, turn in ((24, 0), (18, 2.5), (18, -2.5))], lit(GOLD))
        return self.cast(art, f"~{name}/Offer", 110, 1.6).clip(18)

    def all(self):
        for number, (light, landmark, name) in MODES.items():
            yield f"UI/BackGround/BGUnit_BattleMode_{number:02}B", self.scene(WIDE, light, landmark)
            yield f"Icon/GameMode/mode_{number}", self.scene(CARD, light, landmark, name)
        for name, picture in CHAPTERS.items():
            art = self.scene(CARD, *picture)
            if name.startswith("class"):
                glyph, color = WEEKDAYS[int(name[-1])]
                art.plate(96, 384, 68, color, 4).emblem(glyph, 96, 384, 70, color)
            yield "Icon/GameMode/" + name, art
        for name, picture in DOORS.items():
            yield "Icon/GameMode/" + name, self.scene(CARD, *picture)
        yield "Icon/GameMode/arena", self.scene(WIDE, *MODES[7][:2], MODES[7][2] + "/Glad")
        for number, picture in EPISODES.items():
            yield f"Icon/GameMode/episode_{number}", self.scene(WIDE, *picture)
            yield f"Icon/GameMode/episode_{number}_blur", self.scene(THUMB, *picture).blur(5)
        for number, (light, landmark, names) in PORTALS.items():
            yield f"UI/BackGround/portal_{number}_bg", self.scene(WIDE, light, landmark)
            yield f"UI/BackGround/portal_{number}_char", self.cast(Drawing(self.glyphs, 900, 720), names, 432, 1.06, above=0)
            yield SPRITE + f"portal_tab_{number}", self.scene((224, 72), light, landmark, names.split()[-1]).clip(10)
        for name, picture in BANNERS.items():
            is_strip = name.startswith("S/")
            art = self.under_words(self.scene(STRIP if is_strip else WIDE, *picture))
            yield "Temp/" + name, art.clip(24) if is_strip else art
        for product, picture in OFFERS.items():
            for place in ("Lo", "St"):
                yield f"Temp/L/BN_{place}_L_{product}", self.offer(WIDE, *picture)
                yield f"Temp/S/BN_{place}_S_{product}", self.under_words(self.offer(STRIP, *picture)).clip(24)
        for number, picture in SURPRISES.items():
            yield f"Temp/surprise_{number}", self.offer(WIDE, *picture)
        for shelf, picture in SHELVES.items():
            yield "Icon/Store/shelf_" + shelf, self.strip((992, 168), *picture)
        yield "Temp/S/Quests", self.strip((816, 120), "dawn", "academy", "112_hana")
        yield "Web/news", self.scene((900, 220), "day", "academy", "110_toru/Glad 104_mika/Glad 112_hana/Glad").clip(16)
        for address, picture in OTHERS.items():
            yield address, self.scene(WIDE, *picture)
        for name, picture in DEPARTMENTS.items():
            yield "UI/BackGround/BGUnit_School" + name, self.scene(WIDE, *picture)
        for name, picture in SNAPSHOTS.items():
            yield "Icon/Loading/" + name, self.snapshot(*picture)
        for place in THEMES:
            yield "Icon/LobbyTheme/" + place.lower(), self.embed(Drawing(self.glyphs, *THUMB), "Story/Background/" + place, 0, 0, *THUMB)
        for page, picture in GUIDES.items():
            yield "Icon/Guide/guide_" + page, self.guide(*picture)
        yield "Icon/Guide/guide_1_2_3", self.elements("111_noir", VIOLET)
        yield "Icon/Guide/guide_1_3_1", self.signs("101_akane", RED)
        yield "Icon/Guide/guide_1_3_2", self.matches("105_sylva", TEAL)
        for number, (name, glyph, color) in EMOTES.items():
            art = Drawing(self.glyphs, 128)
            self.portrait(art.box(art.radial(lit(color), color)), "MainSlot", name, 0, 0, 128, 128).clip(64).edge("#ffffff", 64, 5)
            yield f"Icon/Emoticon/emote_{number}", art.thing(glyph, 100, 98, 46, color, 10)
