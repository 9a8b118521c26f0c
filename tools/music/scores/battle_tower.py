"""Up the tower, floor after floor: everything climbs, and bells ring above the strings."""
from score import Score

s = Score("battle_tower", tempo=151, key="Bm", hall=2.6, wet=0.33)
A = "Bm | G | A | F#m | G | Em | F# | Bm"
B = "D | A | Em | Bm | G | D/F# | Em | F#"
C = "G | A | Bm | Bm | G | A | D | F#7"
FIRST = "B2 c2 d2 f2 | g4 d4 | e2 f2 a2 c'2 | a2 f2 c4 | b4 g2 d2 | e3 f g2 b2 | ^a4 c'4 | b6 z2"
SECOND = "f4 a2 d'2 | c'3 b a4 | g2 b2 e'2 d'2 | b6 f2 | d'4 b2 g2 | a4 f2 d2 | e2 g2 b2 g2 | ^a4 c'4"
THIRD = "d2 d2 g4 | c2 c2 a4 | d2 f2 b4 | f6 z2 | b3 a g2 d2 | c'3 b a2 e2 | f2 a2 d'4 | c'4 ^a4"


def climb(drums=2):
	s.figure("bows", "A123 4567", "B2", "C5", -4, length=0.6)
	s.bass("basses", "1--- 1-5-", "E1", -4)
	s.bass("cellos:bass", "1-11 1-11", "C2", -6, length=0.6)
	if drums:
		s.beat("concert drum", "X.......x.......", -7)
		s.beat("taiko", "X.....x...x.....|X.....x...x.x.x.", -7)
	if drums > 1:
		s.beat("side drum", "....X..o....X...|....X..o....X.xx", -10)


s.section("Bm | G | Em | F#7", "mf < f")
climb(1)
s.tune("tubular bells", "B4 F4 | d4 B4 | e4 B4 | c4 F4", -5)

s.section(A, "f")
tune = s.tune("horns", FIRST, up=-1)
s.hold("strings", 3, "F#3", "F#5", -10)
climb()

s.section(A, "f")
tune = s.tune("violins", FIRST)
s.harmony("second violins", tune, -4)
s.counter("trombones", tune, "B2", "B3", -5)
climb()

s.section(B, "f < ff")
tune = s.tune("violins", SECOND)
s.tune("trumpet", SECOND, -4, up=-1)
s.counter("horns:answer", tune, "B2", "D4", -4)
climb()

s.section(C, "mp")
tune = s.tune("flute", THIRD)
s.figure("harp", "0123 4567", "B2", "C5", -4)
s.hold("organ", 3, "F#3", "F#5", -8)
s.counter("cello", tune, "D2", "B3", -4)
s.beat("concert drum", "X...............")

s.section(A, "mp < f")
tune = s.tune("clarinet", FIRST)
s.counter("horns:answer", tune, "B2", "D4", -4)
s.figure("harp", "0123 4567", "B2", "C5", -4)
climb(1)

s.section(C, "f")
tune = s.tune("trumpet:lead", THIRD, up=-1)
s.counter("violins:high", tune, "F#5", "D6", -5)
s.hold("organ", 3, "F#3", "F#5", -8)
climb()

s.section(B, "ff")
tune = s.tune("violins", SECOND)
s.harmony("second violins", tune, -4)
s.tune("horns", SECOND, -3, up=-1)
s.hold("choir", 3, "F#3", "D5", -9)
climb()

s.section(A, "f")
tune = s.tune("violins", FIRST)
s.tune("trumpet", FIRST, -4, up=-1)
s.counter("trombones", tune, "B2", "B3", -5)
climb()

s.section("G | A | Bm | D | G | Em | F#7 | F#7", "f > mf")
tune = s.tune("horns", "d4 B2 G2 | e4 c2 A2 | f3 e d2 B2 | a6 f2 | b4 g2 d2 | g3 f e2 B2 | c8- | c4 ^A4", up=-1)
s.tune("tubular bells", "z8 | z8 | z8 | F8 | d8 | B8 | F8 | z8")
climb(1)
