"""Nothing goes as planned: bassoon and clarinet trip over each other, and a woodblock keeps count."""
from score import Score

s = Score("story_funny", tempo=124, key="C", swing=0.1, hall=1.0, wet=0.28)
A = "C | Am | Dm7 | G7 | C | Am | Dm7 G7 | C"
B = "F | C | D7 | G7 | F | C/E | Dm7 G7 | C"
C = "Am | E7 | Am | E7 | Dm | Am | B7 | E7 G7"
FIRST = ".c .G .G .^F G2 .e z | .c .A .A .^G A2 .e z | .f .d .d .^c d2 .a z | .g .f .d .B G2 z2 | .c .G .G .^F G2 .g z | .e .c .c .B c2 .a z | a f d2 g f B2 | c2 .G .G c2 z2"
SECOND = "c'2 .a .a f4 | e2 .g .g c'4 | d'3 c' a2 ^f2 | g2 B2 d4 | a2 .f .f c4 | e2 g2 .c' .g e2 | f3 e d2 B2 | c4 z4"
THIRD = "a2 .e .e c2 A2 | B2 .e .e ^G4 | c2 .a .a e2 c2 | d2 .^g .g b4 | a2 .f .f d2 A2 | c2 .e .e a4 | ^f2 .^d .d b2 a2 | ^g4 =g4"


def plod(ticks=True):
	s.bass("pizzicato:bass", "1.5. 1.5.", "C2", -6, length=0.6)
	s.strokes("ukulele", ".x.x .x.x", 3, "G3", "E5", -9, length=0.5)
	if ticks:
		s.beat("woodblock", "x...x...x...x.x.", -17)
		s.beat("brushes", "....x.......x...", -17)


s.section("C | C | G7 | G7", "mf")
plod()
s.tune("bassoon", ".C, z z2 .E, z z2 | .G, z z2 .E, z z2 | .D, z z2 .F, z z2 | .B, .A, .G, .F, .E, .D, z2", -2, up=1)

s.section(A, "f")
s.tune("bassoon", FIRST, up=-1)
plod()

s.section(A, "f")
tune = s.tune("clarinet", FIRST)
s.counter("bassoon:under", tune, "C3", "C4", -4)
plod()

s.section(B, "f")
tune = s.tune("flute", SECOND)
s.harmony("clarinet:under", tune, -4)
s.hold("strings", 3, "G3", "E5", -13)
plod()

s.section(C, "pp < p")
tune = s.tune("pizzicato", THIRD)
s.counter("clarinet:answer", tune, "E3", "E4", -4)
plod(False)

s.section(A, "f")
s.tune("xylophone", FIRST, up=1)
s.tune("bassoon", FIRST, up=-1)
plod()

s.section(C, "mf < f")
tune = s.tune("clarinet", THIRD)
s.counter("muted trumpet", tune, "E5", "A5", -5)
plod()

s.section(B, "f")
tune = s.tune("clarinet", SECOND)
s.tune("piccolo", SECOND, -5, up=1)
s.counter("bassoon:under", tune, "C3", "C4", -4)
plod()

s.section("F | F#dim | C/G | A7 | Dm7 | G7 | C | C", "f > mp")
s.tune("muted trumpet", "c2 .A .A f2 a2 | ^f2 .c .c a4 | g2 .e .e c'2 g2 | ^c4 e4 | f3 e d2 a2 | g3 f d2 B2 | c2 .G .G c2 z2 | z4 .c z z2")
plod()
