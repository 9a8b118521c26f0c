"""Below the school, between crates: a marimba that never stops, low winds, drums in the dark."""
from score import Score

s = Score("battle_storeroom", tempo=128, key="F#m", hall=2.4, wet=0.35)
A = "F#m | F#m | D | C# | F#m | Bm | C#7 | F#m"
B = "A | E | Bm | F#m | D | A/C# | Bm | C#7"
C = "F#m | Gmaj7 | F#m | Gmaj7 | Em | Bm | C#7 | C#7"
FIRST = "F2 A2 c3 B | A2 G2 F4 | A2 d2 f3 e | ^e4 c4 | f3 e c2 A2 | B2 d2 f4 | ^e3 f g2 ^e2 | f6 z2"
SECOND = "e4 c2 A2 | B3 c G4 | d4 B2 F2 | A6 z2 | f3 e d2 A2 | e3 d c4 | d2 f2 b2 a2 | g4 ^e4"
THIRD = "c8 | =g4 f2 d2 | c4 F4 | B2 d2 f4 | =g4 e2 B2 | f4 d2 B2 | ^e2 f2 g2 b2 | g4 ^e4"


def below(drums=2):
	s.figure("marimba", "A012 0120", "F#3", "F#5", -5, voices=3, length=0.8)
	s.bass("basses", "1--1 --5-", "E1", -3, length=0.8)
	s.bass("bass guitar", "1--1 --5-", "E1", -8, length=0.8)
	if drums:
		s.beat("low taiko", "X.....X.......x.|X.....X...x...x.", -5)
		s.beat("shaker", "x.o.x.o.x.o.x.o.", -19)
	if drums > 1:
		s.beat("taiko", "....X.......X...|....X.......X.xx", -6)
		s.beat("rim", "..o...x...o...x.", -18)


s.section("F#m | F#m | Gmaj7 | C#7", "mp < mf")
below(1)
s.hold("tremolo", 3, "F#3", "F#5", -6)

s.section(A, "mf < f")
tune = s.tune("english horn", FIRST)
s.hold("voices", 3, "F#3", "D5", -10)
below()

s.section(A, "f")
tune = s.tune("violas", FIRST)
s.tune("horns", FIRST, -3, up=-1)
s.counter("bassoon", tune, "C#2", "C#4", -5)
s.strokes("bows", "X..x..x.", 3, "F#3", "F#5", -8, length=0.6)
below()

s.section(B, "f")
tune = s.tune("violins", SECOND, up=1)
s.harmony("second violins", tune, -4)
s.counter("horns:answer", tune, "C#3", "C#4", -4)
s.strokes("bows", "X..x..x.", 3, "F#3", "F#5", -8, length=0.6)
below()

s.section(C, "mp")
tune = s.tune("clarinet", THIRD)
s.counter("cello", tune, "C#2", "B3", -4)
s.figure("marimba", "A012 0120", "F#3", "F#5", -7, voices=3, length=0.8)
s.hold("tremolo", 3, "F#3", "F#5", -6)
s.beat("low taiko", "X...............|X.....X.........")

s.section(B, "mf < f")
tune = s.tune("horns:lead", SECOND, up=-1)
s.counter("violins:high", tune, "F#5", "F#6", -6)
s.hold("voices", 3, "F#3", "D5", -10)
below()

s.section(A, "f")
tune = s.tune("trumpet", FIRST)
s.harmony("trombones", tune, -4, high="B4")
s.strokes("bows", "X..x..x.", 3, "F#3", "F#5", -8, length=0.6)
below()

s.section(C, "f")
tune = s.tune("violins", THIRD, up=1)
s.tune("horns", THIRD, -3, up=-1)
s.hold("tremolo", 3, "F#3", "F#5", -6)
below()

s.section("Bm | E | A | D | Bm | C#7 | F#m | F#m", "f > mp")
tune = s.tune("english horn", "d3 c B2 f2 | g3 f e2 B2 | c4 e2 a2 | f6 z2 | f3 e d2 B2 | g2 f2 ^e2 c2 | F8- | F4 z4")
s.counter("cello", tune, "C#2", "B3", -4)
below(1)
