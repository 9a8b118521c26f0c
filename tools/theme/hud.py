"""Bars, frames, cursors and switches of the battle HUD. Yields (address, drawing)."""

import math

from art import Drawing, lit, mix, shaded
from icons import GOLD, GREEN, ORANGE, RED, SPRITE

WHITE = "#ffffff"
SIDES = {"Ally": "#3db6f5", "Enemy": "#f04a4a"}


class Hud:
    def __init__(self, glyphs, colors):
        self.glyphs, self.colors = glyphs, colors

    def all(self):
        for family in (self.bars, self.frames, self.cursors, self.switches):
            yield from family()

    def blank(self, width, height=None, border=None):
        return Drawing(self.glyphs, width, height, border)

    def bars(self):
        for name, color in (("bar_hp", "#ff6a55"), ("bar_hploss", GOLD), ("hud_hp", "#5fe08a"), ("hud_hploss", RED), ("boss_hp", "#ff4b5c")):
            art = self.blank(8, 16)
            yield "UI/UITexture/" + name, art.box(art.linear(mix(color, WHITE, 0.45), color, shaded(color, 0.85)))
        ink = self.colors["ink"]
        yield SPRITE + "hud_well", self.blank(16, border=6).box(ink, 5, more='opacity="0.86"')
        art = self.blank(40, border=14)
        art.box(art.linear((self.colors["surface"], 0.8), (ink, 0.9)), 13)
        yield SPRITE + "hud_plate", art.edge(art.linear((WHITE, 0.3), (WHITE, 0.08)), 13, 1.5)
        art = self.blank(256, 16)
        yield SPRITE + "hud_band", art.box(art.linear(*((WHITE, alpha) for alpha in (0, 0.85, 1, 1, 1, 0.85, 0)), to=(1, 0)))

    def frames(self):
        for side, color in SIDES.items():
            art = self.blank(64)
            yield SPRITE + "frm_Turn_" + side, art.box(art.linear(shaded(color, 0.3), shaded(color, 0.75)), 14)
            art = self.blank(64)
            yield SPRITE + "frm_BattleIico" + ("" if side == "Ally" else "_Enemy"), art.edge(art.linear(lit(color), color), 14, 3.5)
        yield "UI/Mask/Mask_Turn", self.blank(128).box(WHITE, 26)
        for name, glyph, color in (("Player", "three-friends", SIDES["Ally"]), ("Enemy", "angry-eyes", SIDES["Enemy"])):
            yield SPRITE + "ico_" + name, self.blank(48).plate(24, 24, 24, color).emblem(glyph, 24, 24, 28, color)
        for number, name in enumerate(("Destruction", "Technique", "Agility", "Balance"), 1):
            color = self.colors["attribute" + name]
            glyph = ("fire", "cog", "feather", "yin-yang")[number - 1]
            yield SPRITE + f"Schoolboss_UnitType_{number}", self.blank(48).plate(24, 24, 24, color).emblem(glyph, 24, 24, 26, color)

    def cursors(self):
        def outlined(art, points, color):
            art.polygon(points, self.colors["ink"], f'stroke="{self.colors["ink"]}" stroke-width="7" stroke-linejoin="round"')
            return art.polygon(points, art.linear(lit(color), color), f'stroke="{color}" stroke-width="1.5" stroke-linejoin="round"')

        # Shape and colour both tell it: up and green, a diamond in yellow, down and red.
        up = [(17, 5), (30, 20), (22, 20), (22, 31), (12, 31), (12, 20), (4, 20)]
        yield SPRITE + "hud_cursor_strong", outlined(self.blank(34, 36), up, GREEN)
        yield SPRITE + "hud_cursor_weak", outlined(self.blank(34, 36), [(x, 36 - y) for x, y in up], RED)
        yield SPRITE + "hud_cursor_normal", outlined(self.blank(34, 36), [(17, 7), (27, 18), (17, 29), (7, 18)], GOLD)
        art = self.blank(32).plate(16, 16, 16, ORANGE)
        yield SPRITE + "hud_next", art.add(f'<path d="M9 10l6 6-6 6M17 10l6 6-6 6" fill="none" stroke="{WHITE}" stroke-width="3" '
                                           'stroke-linecap="round" stroke-linejoin="round"/>')
        # Wide and open, so that the target's face stays free.
        art = self.blank(160)
        for paint, width, opacity in (("#202020", 8, 0.5), (WHITE, 4, 1)):
            stroke = f'stroke="{paint}" stroke-width="{width}" opacity="{opacity}" stroke-linecap="round" stroke-linejoin="round"'
            art.disc(80, 80, 72, "none", f'{stroke} stroke-dasharray="{math.tau * 9:.1f} {math.tau * 9:.1f}" stroke-dashoffset="{math.tau * 4.5:.1f}"')
            for turn in range(45, 360, 90):
                art.add(f'<path transform="rotate({turn} 80 80)" d="M76 5h8l-4 9z" fill="{paint}" {stroke}/>')
        yield SPRITE + "hud_reticle", art
        art = self.blank(256)
        art.disc(128, 128, 104, art.radial((WHITE, 0), (WHITE, 0.05), (WHITE, 0.4)), f'stroke="{WHITE}" stroke-width="7"')
        yield "UI/UITexture/turn_ring", art.disc(128, 128, 120, "none", f'stroke="{WHITE}" stroke-width="6" stroke-linecap="round" '
                                                 f'stroke-dasharray="{math.tau * 12:.1f} {math.tau * 8:.1f}"')

    def switches(self):
        def lined(shape, color=WHITE, fill="none", art=None):
            return (art or self.blank(32)).add(f'<path d="{shape}" fill="{fill}" stroke="{color}" stroke-width="2.8" stroke-linecap="round" stroke-linejoin="round"/>')

        accent = self.colors["accent"]
        yield SPRITE + "ico_game_speed1", lined("M11 8l13 8-13 8z", fill=WHITE)
        yield SPRITE + "ico_game_speed2", lined("M4 9l10 7-10 7zM18 9l10 7-10 7z", accent, accent)
        yield SPRITE + "ico_game_speed3", lined("M2 10l7 6-7 6zM12 10l7 6-7 6zM22 10l7 6-7 6z", accent, accent)
        film = "M6 7h20a2 2 0 0 1 2 2v14a2 2 0 0 1-2 2H6a2 2 0 0 1-2-2V9a2 2 0 0 1 2-2z"
        yield SPRITE + "ico_CutScene_Skip", lined(film + "M10 7v18M22 7v18M4 16h6M22 16h6")
        yield SPRITE + "ico_CutScene_Skip_Action", lined("M9 13l5 3-5 3zM17 13l5 3-5 3z", accent, accent, lined(film, accent))
        yield SPRITE + "hud_camera", lined("M5 9h14a2 2 0 0 1 2 2v10a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2V11a2 2 0 0 1 2-2zM21 15l8-5v12l-8-5")
        yield SPRITE + "hud_camera_on", lined("M5 9h14a2 2 0 0 1 2 2v10a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2V11a2 2 0 0 1 2-2zM21 15l8-5v12l-8-5z", fill=WHITE)
        yield SPRITE + "hud_auto", lined("M6 14a10.2 10.2 0 0 1 19-3M26 5v6h-6M26 18a10.2 10.2 0 0 1-19 3M6 27v-6h6")
        art = self.blank(128)
        art.box(art.linear("#5b4a86", "#2b2447"), 24)
        yield "Icon/SkillIcon/100001", art.glyph("linked-rings", 64, 64, 88, "#8f7fc4")
