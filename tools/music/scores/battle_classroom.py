"""A lesson that fights back: bassoon, clarinet and plucked strings chase each other between the desks."""
from score import Score

s = Score("battle_classroom", tempo=144, key="Cm", hall=1.2, wet=0.2)
A = "Cm | Cm | G7 | Cm | Fm | Cm/Eb | D7 G7 | Cm"
B = "Eb | Bb | Ab | Eb | Fm | Cm | D7 | G"
C = "Ab | Fm | Db | G7 | Ab | Fm | Dm7b5 | G7"
FIRST = ".c .c .G .c .e .d c2 | .g .f .e .d .e .c G2 | .=B .B .G .B .d .f d2 | e3 d c4 | .f .f .c .f .a .g f2 | .g .e .c .e g4 | ^f3 =a d2 =B2 | c6 z2"
SECOND = "b3 a g2 e2 | f3 e d4 | c2 e2 a2 c'2 | b6 z2 | a3 g f2 c2 | e3 d c2 G2 | ^f2 =a2 c'2 =a2 | g4 =b4"
THIRD = "e4 c2 A2 | f4 c4 | _d4 f2 a2 | g6 f2 | e2 c2 A2 c2 | f2 a2 c'4 | a3 f d2 f2 | =b4 g4"


def desks(drums=2):
	s.figure("pizzicato", "A.1. 2.1.", "C3", "G4", -6, voices=3, length=0.7)
	s.bass("basses", "1... 5...", "E1", -5, length=0.7)
	s.strokes("pizzicato:high", ".x.x .x.x", 3, "G3", "D#5", -9, length=0.6)
	s.beat("woodblock", "X...x...X...x.x.", -17)
	if drums:
		s.beat("side drum", "x.oox...x.oox.o.|x.oox...x.ooxxxx", -11)
		s.beat("concert drum", "X.......x.......", -9)
	if drums > 1:
		s.beat("tambourine", "....x.......x...", -19)


s.section("Cm | Cm | G7 | G7", "mp < f")
desks(1)
s.tune("xylophone", ".c .c .G .c z4 | z4 .e .d .c .G | .=B .B .G .B z4 | z4 .f .d .=B .G", -3, up=1)

s.section(A, "mf")
s.tune("clarinet", FIRST)
s.hold("strings", 3, "G3", "D5", -13)
desks()

s.section(A, "f")
tune = s.tune("violins", FIRST, up=1)
s.counter("bassoon", tune, "C3", "C4", -4)
s.tune("xylophone", FIRST, -9, up=1)
desks()

s.section(B, "f")
tune = s.tune("violins", SECOND)
s.harmony("clarinet:under", tune, -5)
s.counter("horns", tune, "C3", "D4", -5)
desks()

s.section(C, "mp")
tune = s.tune("bassoon:lead", THIRD, up=-1)
s.counter("flute", tune, "C5", "C6", -4)
s.figure("pizzicato", "A.1. 2.1.", "C3", "G4", -6, voices=3, length=0.7)
s.beat("woodblock", "X...x...X...x.x.")

s.section(A, "mf < f")
tune = s.tune("trumpet", FIRST)
s.counter("violas", tune, "C3", "B4", -4)
desks()

s.section(C, "f")
tune = s.tune("violins", THIRD, up=1)
s.harmony("second violins", tune, -4)
s.counter("horns", tune, "C3", "D4", -5)
desks()

s.section(B, "f < ff")
tune = s.tune("trumpet", SECOND)
s.tune("violins:high", SECOND, -5)
s.counter("bassoon", tune, "C3", "C4", -4)
desks()

s.section(A, "ff")
tune = s.tune("violins", FIRST, up=1)
s.harmony("clarinet:under", tune, -5)
s.counter("horns", tune, "C3", "D4", -5)
desks()

s.section("Ab | Eb/G | Fm | Cm/Eb | Dm7b5 | G7 | Cm | Cm", "mf > mp")
s.tune("clarinet", "c'4 a2 e2 | b4 g2 e2 | a3 g f2 c2 | g3 f e4 | d2 f2 a4 | g2 f2 d2 =B2 | c2 .G .G c2 z2 | z8")
desks(1)
