"""They have come: a warm welcome while the new faces are looked at."""
from score import Score

s = Score("arrival", tempo=96, key="A", hall=1.8, wet=0.28, rubato=0.05)
A = "A | E/G# | F#m7 | D | Bm7 | E7 | A/C# Bm7 | A"
B = "D | E | C#m7 | F#m | Bm7 | E7 | D | E"
FIRST = "e2 a2 c'3 b | b2 g2 e4 | a2 f2 c3 e | d4 f2 a2 | d'3 c' b2 f2 | g2 b2 d'4 | c'2 a2 f2 b2 | a6 z2"
SECOND = "f4 a2 d'2 | b3 a g4 | e2 g2 b2 c'2 | a6 z2 | d2 f2 b2 a2 | g2 e2 b4 | a2 f2 d2 f2 | g4 b4"


def welcome(drums=True):
	s.figure("guitar", "0213 2132", "A2", "B4", -7)
	s.bass("double bass", "1--1 5---", "E1", -5)
	s.hold("strings", 3, "A3", "E5", -11)
	if drums:
		s.beat("brushes", "....x.......x..o", -17)
		s.beat("shaker", "o.x.o.x.o.x.o.x.", -20)


s.section(A, "f")
tune = s.tune("flute", FIRST)
s.tune("glockenspiel", FIRST, -11, up=1)
s.counter("cello", tune, "E2", "E4", -5)
welcome()

s.section(B, "f")
tune = s.tune("violins", SECOND)
s.harmony("clarinet", tune, -4)
welcome()

s.section(A, "p")
tune = s.tune("piano", FIRST)
s.counter("oboe", tune, "C4", "C5", -5)
welcome(False)

s.section(B, "p < f")
tune = s.tune("clarinet", SECOND)
s.counter("violins", tune, "A5", "A6", -5)
welcome()

s.section(A, "ff")
tune = s.tune("violins", FIRST)
s.tune("flute", FIRST, -4)
s.harmony("clarinet", tune, -4)
s.counter("horns", tune, "A2", "E4", -5)
welcome()

s.section("D | A/C# | Bm7 | A | D | E7 | A | A", "mf > pp")
tune = s.tune("flute", "A4 d2 f2 | a3 g e4 | d2 B2 f2 d2 | c6 z2 | f2 a2 d'4 | b2 g2 e4 | a8- | a4 z4")
s.counter("cello", tune, "E2", "E4", -5)
welcome(False)
