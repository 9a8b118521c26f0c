"""Victory: a bright stroll while the rewards are counted. It begins softly, for the fanfare still rings."""
from score import Score

s = Score("win", tempo=120, key="C", hall=1.5, wet=0.24)
A = "C | G | Am | Em | F | C | Dm7 | G7"
B = "F | G | Em7 | Am | F | G | C | G7"
C = "Am | Em | F | C | Dm7 | Am | F | G7"
FIRST = "e2 g e d2 c2 | d3 e B4 | c2 e a g2 e2 | g6 z2 | a2 g f c2 f2 | g3 e c4 | d2 f2 a2 f2 | g4 d2 z2"
SECOND = "c'3 a f2 a2 | b3 g d2 g2 | e2 g2 b3 a | a4 e4 | f2 a2 c'2 a2 | d'3 b g4 | e2 g2 c'4 | b4 g4"
THIRD = "a2 e2 c3 e | g3 e B4 | f2 a2 c'2 a2 | g4 e4 | d2 f2 a3 f | e3 c A4 | c2 f2 a2 c'2 | b4 d'2 z2"


def stroll(drums=True):
	s.figure("harp", "0121 2321", "G3", "G5", -8)
	s.bass("double bass", "1--1 5-5-", "E1", -5)
	s.hold("strings", 3, "G3", "E5", -11)
	if drums:
		s.beat("side drum", "x...x.oox...x.o.", -17)
		s.beat("tambourine", "....x.......x...", -18)


s.section("C | C | F/C | G7", "mp")
stroll(False)

s.section(A, "mf")
tune = s.tune("flute", FIRST)
s.tune("glockenspiel", FIRST, -11, up=1)
s.counter("clarinet", tune, "E4", "C5", -5)
stroll()

s.section(B, "mf < f")
tune = s.tune("violins", SECOND)
s.harmony("second violins", tune, -5)
s.counter("horns", tune, "C3", "D4", -5)
stroll()

s.section(A, "mp")
tune = s.tune("clarinet:tune", FIRST)
s.counter("oboe", tune, "E5", "D6", -6)
stroll()

s.section(B, "f")
tune = s.tune("trumpet", SECOND, up=-1)
s.tune("violins", SECOND)
s.counter("horns", tune, "C3", "D4", -5)
stroll()

s.section(C, "p")
tune = s.tune("oboe", THIRD)
s.counter("bassoon", tune, "C3", "C4", -5)
stroll(False)

s.section(C, "mp < f")
tune = s.tune("violins", THIRD)
s.harmony("clarinet", tune, -5)
s.counter("horns", tune, "C3", "D4", -5)
stroll()

s.section(A, "f")
tune = s.tune("violins", FIRST)
s.tune("flute", FIRST, -3)
s.harmony("second violins", tune, -5)
s.counter("horns", tune, "C3", "D4", -5)
stroll()

s.section("F | G7 | C | G7", "mf > mp")
s.tune("clarinet:tune", "a2 f2 c'3 a | b2 g2 d4 | e2 g2 c'4 | b6 z2")
stroll()
