"""The places around the skills' cut-scenes: one for each figure, in its colours, with nothing painted where the sky is."""
import os
import random
import sys

sys.path.append(os.path.dirname(os.path.dirname(os.path.abspath(__file__))))

from art import Drawing, mix, shaded
from directors.cast import STYLES
from illustrations import Landscape

WIDTH, HEIGHT = 1152, 432  # a quarter of the view all round
EDGE = 134  # half of the width, where a picture is 100 high


class Stage(Landscape):
    """Drawn around the middle of the ground, y = 0, in a picture that is 100 high."""

    def __init__(self, glyphs, name, style):
        self.art, self.unit, self.chance = Drawing(glyphs, WIDTH, HEIGHT), HEIGHT / 100, random.Random(name)
        main, self.sun, self.near = ("#" + color for color in (style.main, style.light, style.dark))
        self.top, self.middle, self.horizon = self.near, main, main

    def far(self, share):
        return mix(self.near, self.middle, share)

    def paint(self, place):
        art = self.art
        art.add(f'<g transform="translate({WIDTH / 2} {86 * self.unit:.1f}) scale({self.unit:.3f})">')
        getattr(self, place)()
        art.add("</g>")
        self.hills(89, 1.5, art.linear(self.far(0.12), self.near))
        return art

    # Pieces ----------------------------------------------------------------------------------------------------------

    def ridge(self, height, jag, share, step=9):
        """Far hills or rocks along the whole picture, alike at both ends."""
        count = 2 * EDGE // step
        tops = [height + self.chance.uniform(-jag, jag) for _ in range(count)]
        line = [(-EDGE + 2 * EDGE * i / count, -tops[i % count]) for i in range(count + 1)]
        self.art.polygon([(-EDGE, 20), *line, (EDGE, 20)], self.far(share))

    def orb(self, x, y, radius):
        self.art.glow(x, y, min(radius * 2.6, 86 + y), self.sun, 0.6).disc(x, y, radius, self.art.linear(self.sun, mix(self.sun, self.middle, 0.45)))

    def stars(self, count):
        for _ in range(count):
            self.art.sparkle(self.chance.uniform(-EDGE, EDGE), self.chance.uniform(-84, -20), self.chance.uniform(0.4, 1.6), self.sun, self.chance.uniform(0.3, 0.9))

    def spread(self, step):
        """Places from one end to the other, each a little off."""
        for i in range(int(2 * EDGE / step)):
            yield -EDGE + (i + 0.5) * step + self.chance.uniform(-0.2, 0.2) * step

    def at(self, x, y, scale, draw, *arguments):
        self.art.add(f'<g transform="translate({x} {y}) scale({scale})">')
        draw(*arguments)
        self.art.add("</g>")

    def window(self, x, width, height, rise):
        """Tall, pointed, and lit from behind."""
        half, top = width / 2, -rise - height
        self.art.add(f'<path d="M{x - half} {-rise}V{top + half}Q{x - half} {top - half * 0.4} {x} {top - half}Q{x + half} {top - half * 0.4} {x + half} {top + half}V{-rise}z" '
                     f'fill="{self.art.linear(self.sun, self.far(0.9))}" opacity="0.75"/>')
        for dx, dy, w, h in ((-0.5, -rise - height, 1, height), (-half, -rise - height * 0.35, width, 1), (-half, -rise - height * 0.7, width, 1)):
            self.art.add(f'<rect x="{x + dx}" y="{dy}" width="{w}" height="{h}" fill="{self.near}"/>')

    # Places ----------------------------------------------------------------------------------------------------------

    def sunset(self):
        self.orb(0, -34, 27)
        self.ridge(14, 3, 0.5)
        self.at(0, 0, 1.15, self.academy, self.far(0.22))
        for x in (-100, 96):
            self.at(x, 0, 1, self.house, 0, 30, 17, 9, self.far(0.3))

    def starfall(self):
        self.stars(110)
        for x, y in ((-92, -44), (66, -50), (-4, -60), (110, -66)):
            self.art.polygon([(x, y), (x + 34, y - 17), (x + 33, y - 18)], self.sun, 'opacity="0.8"').sparkle(x, y, 4, self.sun)
        self.art.add(f'<path transform="translate(-52 -40)" d="M6-15A16 16 0 1 0 16 6A13 13 0 1 1 6-15z" fill="{self.sun}"/>')
        self.ridge(14, 4, 0.45)
        for x, width, height in ((-104, 9, 26), (-24, 12, 30), (24, 10, 46), (44, 13, 34), (108, 10, 38)):
            self.house(x, width, height, 18, self.far(0.2))

    def gallery(self):
        """Where marksmen train."""
        for x in self.spread(24):
            self.art.add(f'<rect x="{x - 8}" y="{-self.chance.uniform(38, 66):.0f}" width="17" height="80" fill="{self.far(0.5)}"/>')
        for x in self.spread(33):
            y, radius = -self.chance.uniform(20, 40), self.chance.uniform(8, 13)
            self.art.add(f'<rect x="{x - 1}" y="{y}" width="2" height="60" fill="{self.near}"/>')
            for share, fill in ((1.12, self.near), (1, self.sun), (0.78, self.middle), (0.54, self.sun), (0.28, self.middle)):
                self.art.disc(x, y, radius * share, fill)

    def workshop(self):
        for x, y, size, share in ((-92, -40, 84, 0.5), (-20, -52, 66, 0.4), (40, -30, 92, 0.55), (112, -52, 70, 0.42)):
            self.art.glyph("cog", x, y, size, self.far(share)).disc(x, y, size * 0.1, self.sun)
        for x in self.spread(38):
            height = self.chance.uniform(12, 26)
            self.house(x, 26, height, 7, self.far(0.16))
            self.art.add(f'<rect x="{x + 6}" y="{-height - 18}" width="5" height="20" fill="{self.far(0.16)}"/>')

    def wood(self):
        self.orb(24, -50, 13)
        for scale, share, step in ((2.1, 0.5, 30), (1.5, 0.25, 23)):
            for x in self.spread(step):
                size = scale * self.chance.uniform(0.8, 1.15)
                for k in range(4):
                    half, y = (11 - 2.2 * k) * size, 3 - 8 * k * size
                    self.art.polygon([(x - half, y), (x, y - 14 * size), (x + half, y)], self.far(share + 0.03 * k))

    def castle(self):
        self.art.rays(0, -30, 150, self.sun, 0.16, 18)
        self.ridge(16, 3, 0.55)
        for x, width, height in ((-112, 18, 40), (-62, 20, 30), (-20, 16, 52), (20, 16, 52), (62, 20, 30), (112, 18, 40)):
            self.battlements(x, width, height, self.far(0.3))
            self.art.add(f'<path d="M{x}{-height - 4}v-17h.8l11 3.5l-11 3.5v10z" fill="{self.sun}"/>')
        self.battlements(0, 250, 20, self.far(0.2))

    def battlements(self, x, width, height, color):
        left = x - width / 2
        self.art.add(f'<rect x="{left}" y="{-height}" width="{width}" height="{height + 9}" fill="{color}"/>')
        for k in range(int(width / 5)):
            self.art.add(f'<rect x="{left + 5 * k}" y="{-height - 3.5}" width="3.2" height="4" fill="{color}"/>')

    def kitchen(self):
        """Where lunch is made for all: pans on a rail, and pots that steam."""
        self.art.add(f'<rect x="{-EDGE}" y="-76" width="{2 * EDGE}" height="2" fill="{self.far(0.2)}"/>')
        for x in self.spread(21):
            size, drop = self.chance.uniform(5, 9), self.chance.uniform(8, 16)
            self.art.add(f'<rect x="{x - 0.8}" y="-75" width="1.6" height="{drop}" fill="{self.far(0.35)}"/>')
            self.art.disc(x, -75 + drop + size, size, self.far(0.35)).disc(x, -75 + drop + size, size * 0.78, self.far(0.55))
        for x in self.spread(44):
            width, height = self.chance.uniform(24, 34), self.chance.uniform(16, 28)
            for k in (-1, 0, 1):
                y = -height - 8
                self.art.add(f'<path d="M{x + 7 * k} {y}q-5 -6 0 -12t0 -12" fill="none" stroke="{self.sun}" stroke-width="2.4" stroke-linecap="round" opacity="0.45"/>')
            self.art.add(f'<rect x="{x - width / 2}" y="{-height}" width="{width}" height="{height + 9}" rx="3" fill="{self.far(0.22)}"/>')
            self.art.add(f'<rect x="{x - width / 2 - 1.5}" y="{-height - 3}" width="{width + 3}" height="4" rx="2" fill="{self.far(0.42)}"/>')
            self.art.disc(x, -height - 4.5, 2.2, self.sun)
            for side in (-1, 1):
                self.art.add(f'<rect x="{x + side * (width / 2 + 2) - 2.5}" y="{-height + 5}" width="5" height="3" rx="1.5" fill="{self.far(0.42)}"/>')

    def rink(self):
        """The winter rink by night: firs under snow, a string of lamps, and the boards round the ice."""
        self.stars(60)
        self.orb(-44, -60, 12)
        self.ridge(34, 11, 0.6, 13)
        for scale, share, step in ((1.7, 0.42, 25), (1.15, 0.22, 21)):
            for x in self.spread(step):
                size = scale * self.chance.uniform(0.8, 1.15)
                for k in range(4):
                    half, y = (10 - 2.1 * k) * size, -4 - 7.5 * k * size
                    self.art.polygon([(x - half, y), (x, y - 13 * size), (x + half, y)], self.far(share))
                    self.art.polygon([(x - half * 0.62, y - 5 * size), (x, y - 13 * size), (x + half * 0.62, y - 5 * size), (x + half * 0.2, y - 7 * size), (x - half * 0.25, y - 6 * size)], self.sun, f'opacity="{0.5 + share:.2f}"')
        width = 2 * EDGE / 4
        for start in (-EDGE, -EDGE / 2, 0, EDGE / 2):
            self.art.add(f'<path d="M{start:.1f}-58q{width / 2:.1f} 26 {width:.1f} 0" fill="none" stroke="{self.near}" stroke-width="0.7"/>')
            for k in range(1, 8):
                x, y = start + width * k / 8, -57 + 52 * k / 8 * (1 - k / 8)
                self.art.glow(x, y, 7, "#ffe9a8", 0.7).disc(x, y, 1.9, "#fff6d8")
        board = mix(self.middle, self.sun, 0.55)
        self.art.add(f'<rect x="{-EDGE}" y="-13" width="{2 * EDGE}" height="24" fill="{board}"/><rect x="{-EDGE}" y="-14.5" width="{2 * EDGE}" height="3" fill="{self.sun}"/>'
                     f'<rect x="{-EDGE}" y="-3" width="{2 * EDGE}" height="2.4" fill="{self.near}"/>')
        for k in range(12):
            x = -EDGE + (k + 0.5) * 2 * EDGE / 12
            self.art.add(f'<rect x="{x - 11.6:.1f}" y="-12" width="0.9" height="20" fill="{self.far(0.6)}"/>').glyph("snowflake-2", x, -7.3, 6.5, self.far(0.45))

    def rooftops(self):
        self.stars(40)
        self.orb(0, -44, 25)
        for x in self.spread(29):
            self.house(x, 22, self.chance.uniform(10, 26), 13, self.far(0.4))
        self.at(0, 4, 1, self.house, 0, 44, 14, 16, self.near)
        self.art.glyph("cat", 0, -33, 17, self.near)

    def battlefield(self):
        """Swords that somebody has left in the rocks."""
        self.orb(34, -54, 17)
        self.ridge(32, 13, 0.5, 12)
        self.ridge(15, 8, 0.28, 8)
        for x in self.spread(38):
            size, turn = self.chance.uniform(0.9, 1.6), self.chance.choice((-1, 1)) * self.chance.uniform(12, 34)
            self.art.add(f'<g transform="translate({x:.1f} 3) rotate({turn:.0f}) scale({size:.2f})"><path fill="{self.far(0.6)}" d="M-3 4V-27H3V4z"/>'
                         f'<path fill="{mix(self.far(0.6), self.sun, 0.55)}" d="M0 4V-27H3V4z"/>'
                         f'<path fill="{self.near}" d="M-8-31L-7-26.5H7L8-31L1-29V-38A2 2 0 1 0-1-38V-29z"/></g>')

    def infirmary(self):
        """Clouds as soft as pillows."""
        for x, y, size in ((-100, -44, 20), (-54, -58, 13), (-14, -42, 26), (46, -56, 15), (92, -45, 23)):
            self.art.glow(x, y, size * 1.4, self.sun, 0.5).glyph("hearts", x, y, size, self.sun, 'opacity="0.9"')
        for low, share, step in ((-9, 0.9, 17), (-3, 0.65, 14), (4, 0.4, 11)):
            fill = mix(self.far(share), self.sun, 0.22)
            self.art.add(f'<rect x="{-EDGE}" y="{low}" width="{2 * EDGE}" height="20" fill="{fill}"/>')
            for x in (-EDGE, *self.spread(step), EDGE):
                self.art.disc(x, low, self.chance.uniform(0.7, 1.1) * step, fill)

    def parade(self):
        """A street on a holiday."""
        self.art.rays(0, -30, 150, self.sun, 0.18, 22)
        for x in self.spread(27):
            self.house(x, 24, self.chance.uniform(22, 40), 12, self.far(0.42))
        width = 2 * EDGE / 4
        for start in (-EDGE, -EDGE / 2, 0, EDGE / 2):
            self.art.add(f'<path d="M{start:.1f}-66q{width / 2:.1f} 30 {width:.1f} 0" fill="none" stroke="{self.near}" stroke-width="0.7"/>')
            for k in range(1, 10):
                x, y = start + width * k / 10, -66 + 60 * k / 10 * (1 - k / 10)
                self.art.polygon([(x - 2.6, y), (x + 2.6, y), (x, y + 8)], self.sun if k % 2 else self.near)
        for x in self.spread(36):
            self.art.add(f'<rect x="{x - 9:.1f}" y="-15" width="18" height="22" fill="{self.far(0.15)}"/>'
                         f'<path d="M{x - 9:.1f}-13l4.5 16l4.5-16l4.5 16l4.5-16" fill="none" stroke="{self.sun}" stroke-width="0.9"/>')
            self.art.add(f'<ellipse cx="{x:.1f}" cy="-15" rx="9" ry="2.6" fill="{self.sun}"/>')

    def greenhouse(self):
        """Arched ribs of glass, and what has grown up to them."""
        self.orb(-36, -52, 15)
        self.ridge(14, 4, 0.6)
        for x in (-EDGE, -67, 0, 67, EDGE):
            self.art.add(f'<path d="M{x - 33} 8V-38A33 36 0 0 1 {x + 33}-38V8z" fill="{self.sun}" opacity="0.16"/>')
            for half in (33, 17, 0.01):
                self.art.add(f'<path d="M{x - half} 8V-38A{half} 36 0 0 1 {x + half}-38V8" fill="none" stroke="{self.far(0.3)}" stroke-width="1.8"/>')
            for y in (-38, -16):
                self.art.add(f'<rect x="{x - 33}" y="{y}" width="66" height="1.6" fill="{self.far(0.3)}"/>')
        for x in self.spread(19):
            height = self.chance.uniform(14, 34)
            self.art.add(f'<rect x="{x - 0.7}" y="{-height}" width="1.4" height="{height + 8}" fill="{self.far(0.2)}"/>')
            for k in range(int(height / 7)):
                side, y = 1 if k % 2 else -1, -height + 7 * k
                self.art.add(f'<path d="M{x} {y + 5}Q{x + side * 4} {y - 5} {x + side * 12} {y - 3}Q{x + side * 8} {y + 6} {x} {y + 5}z" fill="{mix(self.far(0.55), self.sun, 0.25 * (k % 3) / 2)}"/>')

    def clockwork(self):
        """Behind the dial of the tower clock, which the sun shines through."""
        for x, y, size, share in ((-116, -58, 62, 0.42), (-70, -26, 78, 0.55), (72, -54, 74, 0.5), (114, -22, 58, 0.4)):
            self.art.glyph("cog", x, y, size, self.far(share)).disc(x, y, size * 0.09, self.sun)
        self.art.glow(0, -44, 52, self.sun, 0.5).disc(0, -44, 37, self.near).disc(0, -44, 33.5, self.art.linear("#fffaf0", self.sun))
        for degrees, start, end, width in (*((30 * k, 25 if k % 3 else 22, 31, 1.8 if k % 3 else 3.2) for k in range(12)), (-35, -5, 27, 2.2), (62, -4, 18, 3.4)):
            self.art.add(f'<rect x="{-width / 2}" y="{-end}" width="{width}" height="{end - start}" fill="{self.near}" transform="translate(0 -44) rotate({degrees})"/>')
        self.art.disc(0, -44, 3.4, self.near)
        for x, lean in ((-94, 9), (-42, -12), (44, 12), (93, -9)):
            self.art.add(f'<g transform="translate({x} -88) rotate({lean})"><rect x="-0.8" width="1.6" height="58" fill="{self.near}"/><circle cy="61" r="7" fill="{self.near}"/><circle cy="61" r="5" fill="{self.sun}"/></g>')
        self.art.add(f'<rect x="{-EDGE}" y="-7" width="{2 * EDGE}" height="16" fill="{self.far(0.16)}"/>')

    def gatehouse(self):
        self.battlements(0, 268, 34, self.far(0.5))
        for x in (-30, 30):
            self.battlements(x, 24, 66, self.far(0.26))
        self.battlements(0, 40, 50, self.far(0.36))
        self.art.add(f'<path d="M-15 8V-24A15 15 0 0 1 15-24V8z" fill="{self.sun}" opacity="0.85"/>')
        for x in range(-12, 13, 6):
            self.art.add(f'<rect x="{x - 0.8}" y="-38" width="1.6" height="46" fill="{self.near}"/>')
        for y in (-28, -19, -10, -1):
            self.art.add(f'<rect x="-15" y="{y}" width="30" height="1.6" fill="{self.near}"/>')
        for x in (-96, -66, 66, 96):
            self.art.add(f'<path d="M{x - 7}-27h14v22l-7-6l-7 6z" fill="{self.sun}" opacity="0.7"/>')

    def library(self):
        for x in (-67, 0, 67):
            self.window(x, 20, 60, 8)
        for left in (-EDGE, -54, 13, 80):
            right = min(left + 41, EDGE) if left > 0 or left == -54 else -80
            self.art.add(f'<rect x="{left}" y="-74" width="{right - left}" height="84" fill="{self.near}"/>')
            for shelf in range(6):
                x = left + 2.5
                while x < right - 4:
                    width, height = self.chance.uniform(1.6, 3.4), self.chance.uniform(7, 10.5)
                    fill = mix(self.far(self.chance.uniform(0.25, 0.8)), self.sun, self.chance.choice((0, 0, 0, 0.5)))
                    self.art.add(f'<rect x="{x:.1f}" y="{-61 + 12.6 * shelf - height:.1f}" width="{width:.1f}" height="{height:.1f}" fill="{fill}"/>')
                    x += width + 0.3

    def post_round(self):
        """The morning's letters are under way, and the clock strikes seven: five in this picture, whose back the camera sees."""
        self.ridge(15, 3, 0.6)
        for x in self.spread(27):
            self.house(x, 21, self.chance.uniform(9, 20), 9, self.far(0.45))
        self.art.add(f'<rect x="-9" y="-30" width="18" height="40" fill="{self.near}"/>').glow(0, -46, 40, self.sun, 0.5)
        for radius, fill in ((22, self.near), (19.5, self.sun), (17.5, "#fffaf0")):
            self.art.disc(0, -46, radius, fill)
        for degrees, start, end, width in (*((30 * k, 13.5, 16.5, 1.2) for k in range(12)), (0, -2, 13, 1.6), (150, -2, 9, 2.4)):
            self.art.add(f'<rect x="{-width / 2}" y="{-end}" width="{width}" height="{end - start}" fill="{self.near}" transform="translate(0 -46) rotate({degrees})"/>')
        for x in self.spread(17):
            if abs(x) > 28:
                y, size = -self.chance.uniform(32, 74), self.chance.uniform(7, 15)
                self.art.add(f'<g transform="translate({x:.1f} {y:.1f}) rotate({self.chance.uniform(-28, 28):.0f})">').glyph("envelope", 0, 0, size, "#fffaf0").add("</g>")

    def mural(self):
        """A wall of the school on which somebody has been given, or has taken, all the room there is."""
        pink, yellow, blue = "#ff3d8b", "#ffc21a", "#14c4d2"
        self.art.add(f'<rect x="{-EDGE}" y="-66" width="{2 * EDGE}" height="76" fill="{self.far(0.34)}"/>')
        for row in range(10):
            for k in range(23):
                x = -EDGE + 12 * k - 6 * (row % 2)
                self.art.add(f'<rect x="{max(x, -EDGE) + 0.4:.1f}" y="{-65.6 + 7.4 * row:.1f}" width="{min(11.2, EDGE - x, x + 11.2 + EDGE):.1f}" height="6.6" rx="0.8" fill="{self.far(self.chance.uniform(0.36, 0.48))}"/>')
        width = 2 * EDGE / 4
        for start in (-EDGE, -EDGE / 2, 0, EDGE / 2):  # a wave in three strokes, alike at both ends
            for lift, fill in ((0, pink), (8, yellow), (16, blue)):
                self.art.add(f'<path d="M{start:.1f} {lift - 34}q{width / 4:.1f} -30 {width / 2:.1f} 0t{width / 2:.1f} 0" fill="none" stroke="{fill}" stroke-width="8.4" stroke-linecap="round"/>')
        for x, y, size, fill in ((-100, -52, 9, yellow), (-34, -14, 7, pink), (34, -54, 8, blue), (100, -12, 8, yellow), (-66, -10, 6, "#fffaf0"), (68, -52, 6, "#fffaf0")):
            for k in range(9):
                turn = 40 * k
                self.art.add(f'<rect x="-1" y="{-size * 1.75:.1f}" width="2" height="{size * 0.5:.1f}" rx="1" fill="{fill}" transform="translate({x} {y}) rotate({turn})"/>')
            self.art.disc(x, y, size, fill)
        for x in self.spread(19):  # it is still wet
            fill = self.chance.choice((pink, yellow, blue))
            self.art.add(f'<rect x="{x:.1f}" y="-26" width="1.6" height="{self.chance.uniform(10, 26):.1f}" rx="0.8" fill="{fill}"/>')
        self.art.add(f'<rect x="{-EDGE}" y="-69" width="{2 * EDGE}" height="4" fill="{self.near}"/>')
        for x in (-82, 12, 88):
            for side in (-6, 6):
                self.art.add(f'<path d="M{x + side * 1.3:.1f} 8L{x + side:.1f}-58" stroke="{self.near}" stroke-width="1.8"/>')
            for k in range(7):
                self.art.add(f'<rect x="{x - 7}" y="{-52 + 9 * k}" width="14" height="1.6" fill="{self.near}"/>')

    def theatre(self):
        """Lanterns over the roofs of a fair."""
        self.ridge(14, 4, 0.5)
        for x in self.spread(38):
            self.art.polygon([(x - 19, -13), (x, -34), (x + 19, -13)], self.far(0.35)).polygon([(x - 6, -13), (x, -34), (x + 6, -13)], self.sun, 'opacity="0.55"')
            self.art.add(f'<rect x="{x - 17}" y="-13" width="34" height="22" fill="{self.far(0.2)}"/>')
        width = 2 * EDGE / 3
        for start in (-EDGE, -EDGE / 3, EDGE / 3):
            self.art.add(f'<path d="M{start:.1f}-62q{width / 2:.1f} 36 {width:.1f} 0" fill="none" stroke="{self.near}" stroke-width="0.7"/>')
            for k in range(1, 8):
                x, y = start + width * k / 8, -58 + 72 * k / 8 * (1 - k / 8)
                self.art.glow(x, y, 10, self.sun, 0.6).add(f'<ellipse cx="{x:.1f}" cy="{y:.1f}" rx="3.4" ry="4.2" fill="{self.sun}"/>')

    def fireworks(self):
        """The last minute of a festival, over the roofs."""
        self.stars(60)
        for x, y, size in ((-108, -56, 19), (-66, -66, 13), (-34, -50, 21), (8, -64, 16), (46, -52, 22), (82, -67, 13), (114, -48, 17)):
            self.art.glow(x, y, size * 1.5, self.sun, 0.5)
            self.art.add(f'<path d="M{x} {y + size}Q{x + 2} {(y + size) / 2:.1f} {x + 5} 0" fill="none" stroke="{self.sun}" stroke-width="0.8" opacity="0.4"/>')
            for ring, count, fill in ((1, 16, self.sun), (0.62, 12, mix(self.sun, "#ffffff", 0.6)), (0.3, 7, self.middle)):
                for k in range(count):
                    turn = 360 * k / count + 20 * ring
                    self.art.add(f'<g transform="translate({x} {y}) rotate({turn:.0f})"><path d="M-0.4 {-size * ring * 0.66:.1f}L0 {-size * ring:.1f}L0.4 {-size * ring * 0.66:.1f}z" fill="{fill}"/>'
                                 f'<circle cy="{-size * ring:.1f}" r="{0.7 + 0.4 * ring:.2f}" fill="{fill}"/></g>')
        for x in self.spread(25):
            self.house(x, 20, self.chance.uniform(8, 18), 10, self.far(0.2))

    def bells(self):
        for x in (-EDGE, -45, 45, EDGE):
            self.art.add(f'<rect x="{x - 9}" y="-90" width="18" height="100" fill="{self.far(0.22)}"/>')
        for x in (-90, 0, 90):
            self.art.glow(x, -44, 44, self.sun, 0.35).glyph("ringing-bell", x, -46, 62, self.far(0.45))
        self.art.add(f'<rect x="{-EDGE}" y="-84" width="{2 * EDGE}" height="7" fill="{self.near}"/>')

    def kitchen(self):
        """Pots and pans over a long range, and steam."""
        for x, y, size in ((-104, -56, 24), (-58, -64, 17), (-8, -54, 27), (44, -62, 19), (98, -55, 25)):
            self.art.glow(x, y, size * 1.3, self.sun, 0.3)
        self.art.add(f'<rect x="{-EDGE}" y="-76" width="{2 * EDGE}" height="3" fill="{self.near}"/>')
        for x in self.spread(24):
            drop, size = self.chance.uniform(4, 12), self.chance.uniform(6, 9)
            self.art.add(f'<path d="M{x:.1f}-73v{drop:.1f}" stroke="{self.near}" stroke-width="1.4"/>')
            self.art.disc(x, -73 + drop + size, size, self.far(0.45)).disc(x, -73 + drop + size, size * 0.78, self.far(0.62))
        for x in self.spread(36):
            width, height = self.chance.uniform(17, 25), self.chance.uniform(12, 20)
            fill = self.far(self.chance.uniform(0.4, 0.6))
            self.art.add(f'<rect x="{x - width / 2:.1f}" y="{-24 - height:.1f}" width="{width:.1f}" height="{height + 2:.1f}" rx="2.5" fill="{fill}"/>')
            self.art.add(f'<path d="M{x - width / 2 - 1.5:.1f} {-24 - height:.1f}q{width / 2 + 1.5:.1f}-9 {width + 3:.1f} 0z" fill="{mix(fill, self.sun, 0.3)}"/>').disc(x, -30 - height, 1.8, self.near)
        self.art.add(f'<rect x="{-EDGE}" y="-24" width="{2 * EDGE}" height="34" fill="{self.far(0.2)}"/><rect x="{-EDGE}" y="-25" width="{2 * EDGE}" height="3" fill="{self.near}"/>')
        for k in range(7):
            x = -EDGE + (k + 0.5) * 2 * EDGE / 7
            self.art.add(f'<rect x="{x - 12:.1f}" y="-17" width="24" height="15" rx="3" fill="{self.art.linear(self.sun, self.middle)}" opacity="0.85"/>')
            for bar in (-6, 0, 6):
                self.art.add(f'<rect x="{x + bar - 0.6:.1f}" y="-17" width="1.2" height="15" fill="{self.near}"/>')


class Stages:
    def __init__(self, glyphs):
        self.glyphs = glyphs

    def all(self):
        for name, style in STYLES.items():
            yield f"Director/Picture/Stage/{name}", Stage(self.glyphs, name, style).paint(style.place)
