"""The whole school against one giant: a march that more and more of them join."""
from score import Score

s = Score("raid", tempo=120, key="Gm", hall=2.4, wet=0.3)
A = "Gm | Eb | Bb | F | Gm | Eb | Cm D | Gm"
B = "Eb | F | Gm | Bb | Eb | F | D | D7"
C = "Gm | Dm | Eb | Bb | Cm | Gm | A7 | D"
FIRST = "G2 B2 d3 c | B2 G2 e4 | d3 c B2 F2 | c6 A2 | G2 B2 d2 g2 | g3 f e2 B2 | e2 c2 d2 ^f2 | g6 z2"
SECOND = "g4 e2 b2 | a3 g f4 | g3 a b2 d'2 | d'6 b2 | b4 g2 e2 | c'4 a2 f2 | ^f2 a2 d'2 c'2 | a4 ^f4"
THIRD = "d6 B2 | A4 F2 D2 | E2 G2 B3 c | d6 z2 | c2 e2 g3 f | d4 B2 G2 | ^c2 =e2 a3 g | ^f4 d4"


def march(drums=2):
	s.strokes("bows", "X.xx x.xx X.xx xxxx", 3, "G3", "F5", -6, length=0.45)
	s.bass("basses", "1-.1 5-.1", "E1", -4)
	s.beat("side drum", "X..xx.x.X..xx.xx|X..xx.x.XxxxXxxx", -10)
	if drums:
		s.beat("concert drum", "X.......X.......", -6)
	if drums > 1:
		s.beat("low taiko", "X.....x.X.....x.|X.....x.X...X.X.", -6)
		s.beat("taiko", "....X.......X...", -7)
		s.beat("cymbals", "X...............|" + "|" * (s.now.bars - 2), -12)


s.section("Gm | Gm | Eb | D", "mf < f")
march(0)
s.tune("bassoon", "G,4 D4 | G,4 B,4 | E4 B,4 | D4 ^F4", -3)

s.section(A, "f")
tune = s.tune("horns", FIRST, up=-1)
s.hold("cellos", 1, "C3", "C4", -8)
march(1)

s.section(A, "f")
tune = s.tune("horns", FIRST, up=-1)
s.harmony("trombones", tune, -4, high="A4")
s.counter("violins:high", tune, "G5", "G6", -5)
march()

s.section(B, "f")
tune = s.tune("violins", SECOND)
s.tune("trumpet", SECOND, -3, up=-1)
s.counter("horns:answer", tune, "C3", "D4", -4)
march()

s.section(C, "p")
tune = s.tune("violas", THIRD)
s.counter("oboe", tune, "F5", "F6", -5)
s.hold("strings", 3, "D3", "D5", -8)
s.beat("concert drum", "X...............")

s.section(C, "p < f")
tune = s.tune("trumpet", THIRD)
s.counter("cellos:answer", tune, "D3", "B3", -4)
s.hold("choir", 3, "D3", "D5", -7)
march(1)

s.section(B, "f < ff")
tune = s.tune("violins", SECOND)
s.harmony("second violins", tune, -4)
s.tune("trumpet", SECOND, -3, up=-1)
s.hold("choir", 3, "D3", "D5", -7)
march()

s.section(A, "ff")
tune = s.tune("trumpet:lead", FIRST)
s.tune("violins", FIRST, up=1)
s.harmony("trombones", tune, -4, high="A4")
s.hold("choir", 3, "D3", "D5", -7)
march()

s.section("Eb | F | Gm | Gm | Eb | Cm | D | D", "f > p")
tune = s.tune("horns", "B4 G2 E2 | c4 A2 F2 | d6 B2 | G8 | B3 c B2 G2 | c4 G2 E2 | D8- | D4 ^F4")
s.counter("violins:high", tune, "D5", "D6", -5)
march(1)
