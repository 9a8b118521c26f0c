"""The small illustrations of popups, under UI/Window: each is drawn in the size in which its template shows it."""

import base64
import os
import random

from art import Drawing, lit, shaded
from icons import BLUE, GOLD, GREEN, ORANGE, PINK, RED, SKY, TEAL, VIOLET

HOST_WIDTH, RADIUS, INK = 256, 14, "#0a0d16"

# A card at the left of a window: its height, the place, the pupil, who is off duty if no other form is named, and the thing that the window is about.
HOSTS = {
    "terms": (448, "Yard", "105_sylva/Think", "scroll-unfurled", GOLD), "language": (358, "Classroom", "102_lumi/Greet", "conversation", SKY),
    "input": (288, "Classroom", "111_noir/Think", "fountain-pen", VIOLET), "birthday": (308, "Terrace", "109_momo/Glad", "cake-slice", PINK),
    "buy": (268, "Storeroom", "104_mika", "coins", GOLD), "sell": (308, "Storeroom", "103_ren/Offer", "two-coins", GOLD),
    "refund": (288, "Classroom", "105_sylva/Think", "checklist", ORANGE), "energy": (368, "Garden", "106_kai", "power-lightning", GREEN),
    "history": (512, "Tower", "107_yoru/Glad", "love-letter", PINK), "album": (508, "Terrace", "109_momo/Think", "white-book", SKY),
    "graduation": (508, "Garden", "111_noir/Glad", "graduate-cap", GOLD), "targets": (428, "Arena", "103_ren", "bullseye", RED),
    "about": (348, "Terrace", "112_hana", "three-friends", PINK),
    "club": (528, "Garden", "105_sylva", "flying-flag", GREEN), "work": (328, "Classroom", "105_sylva/Glad", "hourglass", TEAL),
    "room": (344, "Yard", "110_toru", "key", GOLD), "bonuses": (508, "YardDusk", "104_mika/Glad", "party-popper", ORANGE),
    "effects": (472, "Yard", "108_gin/Glad", "biceps", ORANGE), "glossary": (268, "Classroom", "111_noir/Think", "spell-book", VIOLET),
    "rules": (348, "Tower", "108_gin", "ringing-bell", BLUE), "pass": (408, "TerraceNight", "107_yoru", "ticket", VIOLET),
    "wishes": (512, "Tower", "102_lumi/Glad", "falling-star", PINK),
}
# A strip across a window, with the pupil at its right end.
BANNERS = {
    "prizes": ((744, 168), "Storeroom", "106_kai/Offer", "open-treasure-chest", GOLD), "choice": ((744, 168), "Terrace", "102_lumi/Offer", "present", PINK),
    "merge": ((704, 232), "Storeroom", "104_mika/Glad", "anvil", ORANGE), "replay": ((644, 208), "Tower", "102_lumi/Greet", "eye-target", SKY),
    "study": ((432, 288), "Classroom", "103_ren/Rest", None, GOLD), "pack": ((784, 136), "Terrace", "109_momo/Think", None, PINK), "goods": ((784, 220), "Storeroom", "104_mika/Greet", None, GOLD), "cards": ((848, 428), "YardNight", "107_yoru/Think", None, VIOLET),
}
# A pudding that brings a message.
MESSENGERS = {"notice": ((184, 228), "201_pudding_4", "ringing-bell", TEAL), "error": ((256, 368), "201_pudding_2", "unplugged", RED),
	"fault": ((256, 288), "201_pudding_2", "unplugged", RED)}
# A lit stage for an item, and a place for a figure that the code chooses.
SPOTLIGHTS = {"item": ((208, 224), BLUE), "core": ((208, 264), VIOLET), "small": ((168, 168), BLUE)}
STAGES = {"advice": ((320, 488), "Classroom", BLUE), "study": ((324, 480), "Classroom", GOLD), "best": ((384, 536), "Arena", GOLD), "champion": ((344, 488), "Arena", GOLD), "dressing": ((256, 336), "Classroom", BLUE), "pupil": ((944, 508), "Yard", BLUE),
          "mail": ((312, 536), "Terrace", BLUE), "boss": ((464, 488), "StoreroomNight", RED), "episodes": ((1176, 548), "Terrace", BLUE)}


class Windows:
    def __init__(self, glyphs, illustrations):
        self.glyphs, self.illustrations = glyphs, illustrations

    def place(self, size, name, color):
        """A background of the stories, out of focus and tinted, so that a figure stands out from it."""
        art = Drawing(self.glyphs, *size)
        with open(os.path.join(self.illustrations.content, "Story/Background", name + ".png"), "rb") as file:
            data = base64.b64encode(file.read()).decode()
        height = max(art.height, art.width * 9 / 16) * 1.1
        width = height * 16 / 9
        soft = art.define("filter", "", '<feGaussianBlur stdDeviation="1.4"/><feColorMatrix type="saturate" values="1.35"/>')
        art.add(f'<image x="{(art.width - width) / 2:.0f}" y="{(art.height - height) * 0.35:.0f}" width="{width:.0f}" height="{height:.0f}" '
                f'filter="{soft}" href="data:image/png;base64,{data}"/>')
        return art.box(art.linear((shaded(color, 0.6), 0.3), (shaded(color, 0.5), 0.35), (shaded(color, 0.3), 0.8)))

    def pupil(self, art, who, x, y, height):
        """Puts the face at x, y."""
        art.glow(x, y + height * 0.05, height * 0.22, "#ffffff", 0.45)
        return self.illustrations.pupil(art, who, x, y, height)

    @staticmethod
    def sparkles(art, color, count, left=12):
        chance = random.Random(art.width * art.height)
        for _ in range(count):
            art.sparkle(chance.uniform(left, art.width - 12), chance.uniform(12, art.height * 0.8), chance.uniform(3, 8), lit(color), chance.uniform(0.4, 0.9))
        return art

    @staticmethod
    def framed(art):
        return art.clip(RADIUS).edge(art.linear(("#ffffff", 0.35), ("#ffffff", 0.1)), RADIUS, 1.5)

    def host(self, height, place, name, glyph, color):
        art = self.sparkles(self.place((HOST_WIDTH, height), place, color), color, 7)
        self.pupil(art, name if "/" in name else name + "/Rest", HOST_WIDTH * 0.52, 40 + height * 0.2, 480 + height * 0.62)
        art.box(art.linear(*((shaded(color, 0.2), alpha) for alpha in (0, 0, 0, 0.1, 0.85))))
        x, y = HOST_WIDTH - 48, height - 48
        return self.framed(art.glow(x, y, 64, lit(color), 0.5).plate(x, y, 37, color).emblem(glyph, x, y, 42, color))

    def banner(self, size, place, name, glyph, color):
        art = self.place(size, place, color)
        art.box(art.linear((INK, 0.85), (INK, 0.7), (INK, 0.15), (INK, 0), to=(1, 0)))
        x, y, tall = art.width - max(96, art.height * 0.42), art.height * 0.22 + 40, 300 + art.height * 1.2
        self.pupil(self.sparkles(art, color, 8, art.width * 0.6), name, x, y, tall)
        if name.endswith("/Offer"):
            self.illustrations.held(art, glyph, color, x, y, tall)
        elif glyph:
            art.glow(x - 128, art.height - 60, 90, lit(color), 0.6).thing(glyph, x - 128, art.height - 60, 88, color, -8)
        return self.framed(art)

    def spotlight(self, size, color):
        art = Drawing(self.glyphs, *size)
        x, y = art.width / 2, art.height * 0.45
        art.box(art.linear(shaded(color, 0.5), shaded(color, 0.2))).rays(x, y, 400, "#ffffff", 0.06, 14).glow(x, y, art.width * 0.7, color)
        return self.sparkles(art, color, 9)

    def messenger(self, size, name, glyph, color):
        art = self.spotlight(size, color)
        width = art.width * 0.8
        self.illustrations.portrait(art, "Full", name, art.width * 0.06, art.height * 0.52 - width * 0.68, width, width / 0.75)
        return self.framed(art.thing(glyph, art.width * 0.78, art.height - art.width * 0.23, art.width * 0.3, GOLD, 12))

    def opened(self):
        art = self.place((744, 280), "Garden", GOLD).rays(372, 140, 600, "#ffffff", 0.1, 16)
        self.pupil(self.pupil(self.sparkles(art, GOLD, 16), "104_mika/Cheer", 150, 96, 620), "109_momo", 596, 92, 600)
        return self.framed(art.glow(372, 140, 170, "#ffffff", 0.8).thing("star-key", 372, 140, 150, GOLD))

    def rival(self):
        """The player's side, and the shadow of whoever will be found."""
        art = self.place((744, 280), "Arena", BLUE)
        art.polygon([(0, 0), (412, 0), (332, 280), (0, 280)], shaded(BLUE, 0.6), 'opacity="0.6"')
        art.polygon([(412, 0), (744, 0), (744, 280), (332, 280)], shaded(RED, 0.7), 'opacity="0.75"')
        art.add('<path d="M412 0L332 280" stroke="#ffffff" stroke-width="4" opacity="0.8"/>')
        self.pupil(art, "106_kai/Cheer", 170, 104, 640)
        shadow = art.define("filter", "", '<feColorMatrix values="0 0 0 0 0.012  0 0 0 0 0.004  0 0 0 0 0.015  0 0 0 1 0"/>')
        self.pupil(art.add(f'<g filter="{shadow}">'), "110_toru", 584, 92, 640).add("</g>")
        return self.framed(art.letters("?", 584, 88, 64, RED))

    def all(self):
        for name, picture in HOSTS.items():
            yield "UI/Window/host_" + name, self.host(*picture)
        for name, picture in BANNERS.items():
            yield "UI/Window/banner_" + name, self.banner(*picture)
        for name, picture in MESSENGERS.items():
            yield "UI/Window/messenger_" + name, self.messenger(*picture)
        for name, picture in SPOTLIGHTS.items():
            yield "UI/Window/spotlight_" + name, self.framed(self.spotlight(*picture))
        for name, picture in STAGES.items():
            yield "UI/Window/stage_" + name, self.framed(self.place(*picture))
        yield "UI/Window/banner_opened", self.opened()
        yield "UI/Window/banner_rival", self.rival()
