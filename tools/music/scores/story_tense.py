"""Somebody is coming who should not be here: a low clarinet, a heartbeat, strings that tremble."""
from score import Score

s = Score("story_tense", tempo=88, key="Dm", hall=2.8, wet=0.4)
A = "Dm | Dm | Bb | Dm | Gm | Dm/F | Edim | A"
B = "Bb | C | Dm | Dm | Gm | Edim | A | A7"
FIRST = "A6 B A | G2 F2 D4 | F4 B2 A2 | A8 | d4 B2 G2 | A4 F2 D2 | E2 G2 B2 A2 | ^C8"
SECOND = "d4 f2 d2 | e4 c2 G2 | f3 e d2 A2 | A8 | B2 d2 g4 | g2 e2 B4 | A4 ^c4 | e4 g4"


def dread(heart=True):
	s.hold("tremolo", 3, "D3", "F4", -7)
	if heart:
		s.beat("concert drum", "X..x............", -8)
		s.bass("pizzicato:bass", "1..1 ....", "D2", -7)


s.section("Dm | Dm | Gm/D | Dm", "mf")
dread()
s.tune("piano", "z4 a4 | z8 | z4 b4 | z4 a4", -3)

s.section(A, "f")
s.tune("clarinet", FIRST)
dread()

s.section(A, "f")
tune = s.tune("bassoon", FIRST, up=-1)
s.counter("flute", tune, "D4", "D5", -5)
s.figure("harp", "0..2 ..1.", "D3", "D5", -7)
dread()

s.section(B, "f")
tune = s.tune("violas", SECOND)
s.counter("cellos", tune, "D2", "D4", -4)
s.strokes("bows", "xxxx xxxx", 3, "D3", "D5", -9, length=0.5)
s.beat("taiko", "X.......x.x.....", -10)
dread()

s.section(B, "ff")
tune = s.tune("violins", SECOND, up=1)
s.harmony("violas:under", tune, -5, high="E6")
s.counter("horns", tune, "D3", "D4", -4)
s.strokes("bows", "xxxx xxxx", 3, "D3", "D5", -9, length=0.5)
s.beat("taiko", "X.......x.x.....", -10)
dread()

s.section("Dm | Ebmaj7 | Dm | Gm | Bb | Gm | A | A", "p > pp")
tune = s.tune("english horn", "d6 A2 | _e4 d2 G2 | F8 | B4 G4 | f4 d2 B2 | d2 B2 G4 | E8 | ^C8")
s.figure("harp", "0..2 ..1.", "D3", "D5", -7)
dread()
s.section("Dm | Dm", "pp")
dread()
