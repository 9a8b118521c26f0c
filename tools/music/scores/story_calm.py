"""Two who talk in the evening: a piano, a cello, an oboe."""
from score import Score

s = Score("story_calm", tempo=72, key="Eb", rubato=0.15, hall=2.4, wet=0.35)
A = "Eb | Gm | Ab | Bb | Cm | Ab | Fm7 | Bb"
B = "Cm | Gm | Ab | Eb/G | Fm7 | Cm | F7 | Bb"
FIRST = "G4 B2 e2 | d6 B2 | c4 A2 e2 | f6 z2 | e4 c2 G2 | A3 B c2 e2 | c2 A2 F2 A2 | B6 z2"
SECOND = "e2 f2 g4 | d4 B4 | c2 e2 a3 g | g6 e2 | f2 a2 c'3 b | g4 e2 c2 | =a3 g f2 c2 | f2 e2 d4"


def piano(pattern="0-2-3-2-"):
	s.figure("soft piano", pattern, "D#3", "D#5", -3, length=1.6)


s.section(A, "mf")
s.tune("piano:tune", FIRST)
piano()

s.section(A, "mf < f")
tune = s.tune("cello", FIRST, up=-1)
s.hold("strings", 3, "G3", "D#5", -9)
piano("0123 2321")

s.section(B, "f")
tune = s.tune("oboe", SECOND)
s.counter("cello", tune, "C3", "D#4", -3)
s.hold("strings", 3, "G3", "D#5", -9)
s.bass("basses", "1-------", "E1", -8)
piano("0123 2321")

s.section(A, "f > p")
tune = s.tune("violins", FIRST, up=1)
s.harmony("violas", tune, -5)
s.hold("strings", 3, "G3", "D#5", -9)
s.bass("basses", "1-------", "E1", -8)
piano("0123 4321")

s.section("Cm | Ab | Eb/G | Bb | Ab | Eb/G | Fm7 Bb | Eb", "p > pp")
tune = s.tune("piano:tune", "c'4 g2 e2 | c4 e4 | B2 e2 g4 | f6 z2 | e2 c2 A4 | G4 B2 e2 | c2 A2 d2 B2 | e8")
s.counter("cello", tune, "C3", "D4", -3)
piano()
