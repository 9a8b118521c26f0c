"""In the yard: strings drive, a trumpet calls, big drums answer."""
from score import Score

s = Score("battle", tempo=150, key="Am", hall=1.7, wet=0.25)
A = "Am | F | G | Em | Am | F | G | Am"
B = "F | G | Am | C | F | G | E | E7"
CALL = "A3 B c2 e2 | d3 c A4 | B3 c d2 g2 | e6 z2 | A3 B c2 e2 | f3 e c4 | d2 e2 d2 B2 | A6 z2"
ANSWER = "a4 g2 f2 | g3 f d4 | e3 d c2 e2 | g6 e2 | f3 g a4 | b3 a g4 | ^g4 e2 B2 | e4 d2 B2"
LOW = "e4 c2 A2 | f6 e2 | d4 B2 G2 | c6 B2 | A2 c2 e2 a2 | a3 g f4 | e2 f2 ^g4 | b6 z2"


def drive(drums=2, bows=-5):
	s.figure("bows", "A010 2012", "A3", "A5", bows, length=0.55, voices=3)
	s.bass("cellos:bass", "1-11 1-15", "C2", -5, length=0.7)
	s.bass("basses", "1--- 1---", "E1", -5)
	if drums:
		s.beat("taiko", "X.....x.x.......|X.....x.x...x.x.", -6)
	if drums > 1:
		s.beat("kick", "X.......X.x.....", -8)
		s.beat("snare", "....X.......X...|....X.......X..o", -8)
		s.beat("hat", "x.o.x.o.x.o.x.o.", -17)


def roll():
	s.beat("side drum", "|" * (s.now.bars - 1) + "........ooooxxXX", -9)


s.section("Am | Am | F | G", "mf < f")
drive(1)
s.strokes("brass", "X....... X....... X....... X..x..x.", 3, "A3", "E5", -6, length=0.6)
roll()

s.section(A, "f")
tune = s.tune("trumpet", CALL)
s.hold("horns", 2, "E3", "C4", -10)
drive()
roll()

s.section(A, "f")
tune = s.tune("violins", CALL, up=1)
s.counter("horns:answer", tune, "C3", "E4", -3)
s.hold("strings", 3, "A3", "E5", -11)
drive()
roll()

s.section(B, "f < ff")
tune = s.tune("violins", ANSWER)
s.harmony("second violins", tune, -4)
s.tune("trumpet", ANSWER, up=-1)
s.strokes("brass", "X..x..x.", 3, "A3", "E5", -8, length=0.6)
drive()
roll()

s.section("Am | Dm/A | Am | E/G# | F | Dm | E | E7", "mp")
tune = s.tune("clarinet", "e4 c2 A2 | f6 d2 | e4 A2 c2 | B6 z2 | c3 d f2 a2 | a3 f d4 | e3 f ^g2 b2 | b4 z4")
s.counter("cello", tune, "E2", "C4", -3)
s.figure("pizzicato", "A010 2010", "A3", "E5", -6, length=0.6, voices=3)
s.hold("tremolo", 3, "A3", "E5", -9)
s.beat("low taiko", "X.......|X.....x.", -8)

s.section("F | G | Em | Am | F | G | Am | E7", "mf < f")
tune = s.tune("horns:answer", "c4 A2 F2 | B4 G2 D2 | G4 B2 E2 | A6 z2 | c3 d c2 A2 | d3 e d2 B2 | e4 c2 A2 | ^G4 B4")
s.counter("violins:high", tune, "E5", "E6", -4)
drive(1)
roll()

s.section(A, "f")
tune = s.tune("trumpet", CALL)
s.harmony("trombones", tune, -4, high="A4")
s.hold("strings", 3, "A3", "E5", -11)
drive()
roll()

s.section("Dm | Am | Bb | F | Dm | Am/E | E | E7", "f")
tune = s.tune("violins", "a4 f2 d2 | e3 f e2 c2 | d3 e f2 _b2 | a6 f2 | d'4 a2 f2 | c'3 b a2 e2 | ^g3 a b2 ^g2 | e6 z2")
s.counter("horns:answer", tune, "C3", "E4", -3)
s.strokes("brass", "X..x..x.", 3, "A3", "E5", -8, length=0.6)
drive()
roll()

s.section(B, "f < ff")
tune = s.tune("violins", ANSWER)
s.tune("trumpet", ANSWER, up=-1)
s.hold("choir", 3, "A3", "E5", -9)
s.strokes("brass", "X..x..x.", 3, "A3", "E5", -8, length=0.6)
drive()
roll()

s.section("Am | F | G | Em | F | G | Am | Am", "ff > mf")
tune = s.tune("trumpet", "e6 c2 | f6 A2 | d6 B2 | g4 e4 | f3 e c2 A2 | d3 c B2 G2 | A8- | A4 z4")
s.harmony("trombones", tune, -4, high="A4")
s.hold("strings", 3, "A3", "E5", -11)
drive()
