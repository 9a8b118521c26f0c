"""A guardian rises: low brass, a choir without words, and a step of half a tone that will not let go."""
from score import Score

s = Score("boss", tempo=135, key="Cm", hall=2.6, wet=0.33)
A = "Cm | Db | Cm | G | Cm | Db | Cm G | Cm"
B = "Ab | Bb | Cm | Gm | Ab | Fm | Dm7b5 | G7"
C = "Cm | Cm | Fm | Cm | Ab | Fm | Db | G7"
FIRST = "C3 G A2 G2 | _D3 F A4 | G3 F E2 C2 | D4 =B,4 | E2 G2 c3 B | A4 F2 _D2 | E2 G2 D2 =B,2 | C6 z2"
SECOND = "c'4 a2 e2 | d'4 b2 f2 | e'3 d' c'2 g2 | b6 g2 | a3 b c'2 e'2 | f'3 e' c'2 a2 | a2 f2 d2 f2 | g4 =b4"
THIRD = "G8 | e4 d2 c2 | c4 A2 F2 | G8 | c4 e2 c2 | A4 f4 | _d4 f2 a2 | g4 f2 d2"


def threat(drums=2):
	s.figure("bows", "A00A 00A0", "C3", "G4", -4, length=0.5, voices=3)
	s.bass("basses", "1-11 --11", "E1", -4, length=0.8)
	s.bass("tuba", "1--- ----", "E1", -7)
	if drums:
		s.beat("low taiko", "X.....X.....X...|X.....X.....X.xx", -4)
		s.beat("concert drum", "X...............", -6)
	if drums > 1:
		s.beat("taiko", "..x.x...x.x...x.|..x.x...x.x.XXXX", -8)
		s.beat("side drum", "....X.......X...|....X.......Xxxx", -10)
		s.beat("cymbals", "X...............|" + "|" * (s.now.bars - 2), -12)


s.section("Cm | Db | Cm | G", "mf < f")
threat(1)
s.tune("trombones", "C8 | _D8 | C8 | =B,8")
s.hold("choir", 3, "C3", "G4", -6)

s.section(A, "f")
tune = s.tune("trombones", FIRST)
s.tune("horns", FIRST, -4)
s.hold("choir", 3, "C3", "G4", -6)
threat()

s.section(A, "f")
tune = s.tune("trumpet", FIRST, up=1)
s.counter("violins:high", tune, "C6", "C7", -6)
s.harmony("trombones", tune, -4, high="A4")
threat()

s.section(B, "f < ff")
tune = s.tune("violins", SECOND)
s.tune("second violins", SECOND, -4, up=-1)
s.counter("horns:answer", tune, "C3", "D4", -3)
s.hold("choir", 3, "C3", "G4", -6)
threat()

s.section(C, "p < mf")
tune = s.tune("bassoon", THIRD, up=-1)
s.counter("clarinet", tune, "G4", "G5", -5)
s.hold("tremolo", 4, "C3", "G5", -6)
s.beat("low taiko", "X.....X.........")
s.beat("gong", "X...............|" + "|" * 6, -10)

s.section(C, "mf < f")
tune = s.tune("horns", THIRD, up=-1)
s.counter("violins:high", tune, "C5", "C6", -6)
s.hold("choir", 3, "C3", "G4", -6)
threat(1)

s.section(A, "ff")
tune = s.tune("trombones", FIRST)
s.tune("trumpet", FIRST, up=1)
s.counter("violins", tune, "C5", "C6", -4)
threat()

s.section(B, "ff")
tune = s.tune("violins", SECOND)
s.tune("trumpet", SECOND, up=-1)
s.counter("horns:answer", tune, "C3", "D4", -3)
s.hold("choir", 3, "C3", "G4", -6)
threat()

s.section("Fm | Cm | Db | Ab | Fm | G | G | G7", "f > mf")
tune = s.tune("violins", "a4 f2 c2 | g4 e2 c2 | f3 e _d2 A2 | c6 e2 | a3 g f2 c2 | =b4 g4 | d8 | f4 =B4")
s.counter("trombones", tune, "C3", "C4", -3)
threat()
