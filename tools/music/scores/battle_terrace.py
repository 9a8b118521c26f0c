"""A duel at dusk on the terrace: a violin leads, with guitar, harpsichord and castanets."""
from score import Score

s = Score("battle_terrace", tempo=134, key="Dm", hall=1.6, wet=0.25)
A = "Dm | C | Bb | A | Dm | C | Bb A | Dm"
B = "F | C | Gm | Dm | Bb | F/A | Gm | A"
C = "Dm | Dm | Eb | Dm | Gm | Gm/Bb | A7 | A7"
FIRST = "d2 e f3 e d | e2 f g3 f e | f2 g a2 b a g | a6 z2 | d'3 a f2 a2 | c'3 g e2 g2 | b2 a g ^c2 e2 | d6 z2"
SECOND = "a4 c'2 a2 | g6 e2 | b4 a2 g2 | f6 z2 | d4 f2 b2 | a3 g f4 | g2 a2 b2 g2 | e4 ^c4"
THIRD = "A4 d2 f2 | e3 d A4 | G4 _e2 g2 | f6 z2 | b3 a g2 d2 | b2 g2 d'4 | ^c'3 b a2 g2 | e2 g2 a4"


def dance(drums=2):
	s.figure("guitar", "A-12 3-21", "D3", "D5", -8, length=0.9)
	s.bass("double bass", "1--1 5-1-", "E1", -3)
	s.strokes("harpsichord", "X--x --x-", 3, "A3", "F5", -12, length=0.6)
	s.beat("castanets", "X..xx.x.X...x.x.|X..xx.x.X.xxx.x.", -13)
	if drums:
		s.beat("conga", "X.....x.X.......|X.....x.X...x.x.", -10)
		s.beat("taiko", "X.......x.......", -8)
	if drums > 1:
		s.beat("side drum", "....X.......X.xx", -11)


s.section("Dm | A7 | Dm | A7", "mf < f")
dance(1)
s.strokes("bows", "X....... X..x..x.", 3, "A3", "F5", -5, length=0.6)

s.section(A, "f")
s.tune("violin", FIRST)
dance()

s.section(A, "f")
tune = s.tune("violins", FIRST)
s.counter("horns", tune, "D3", "D4", -4)
dance()

s.section(B, "f")
tune = s.tune("violins", SECOND)
s.harmony("second violins", tune, -4)
s.tune("trumpet", SECOND, -6, up=-1)
dance()

s.section(C, "mp")
tune = s.tune("english horn", THIRD, up=-1)
s.counter("cello", tune, "C2", "C4", -3)
s.figure("guitar", "A-12 3-21", "D3", "D5")
s.hold("tremolo", 3, "A3", "F5", -10)
s.beat("castanets", "X..xx.x.........|")

s.section(B, "mf < f")
tune = s.tune("trumpet:lead", SECOND, up=-1)
s.counter("violin", tune, "A4", "A5", -4)
dance()

s.section(A, "f < ff")
tune = s.tune("violins", FIRST)
s.harmony("second violins", tune, -4)
s.counter("horns", tune, "D3", "D4", -4)
s.strokes("bows", "X..x..x.", 3, "A3", "F5", -5, length=0.6)
dance()

s.section(C, "f")
tune = s.tune("violins", THIRD)
s.tune("horns:low", THIRD, -5, up=-1)
s.strokes("bows", "X..x..x.", 3, "A3", "F5", -5, length=0.6)
dance()

s.section("Gm | C7 | F | Bb | Gm | A7 | Dm | Dm", "f > mf")
tune = s.tune("violin", "d'3 c' b2 g2 | e'3 d' c'2 b2 | a4 f2 c'2 | d'6 z2 | b2 a2 g2 e2 | ^c3 d e2 g2 | f2 e2 d4- | d4 z4")
s.counter("horns", tune, "D3", "D4", -4)
dance()
