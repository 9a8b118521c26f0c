"""Defeat: a piano alone with its thoughts; towards the end the strings look up again."""
from score import Score

s = Score("lose", tempo=69, key="Am", hall=2.6, wet=0.35, rubato=0.12)
A = "Am | F/A | Dm/F | E/G# | Fmaj7 | C/E | Dm7 | E7"
B = "F | G | Em | Am | F | G | C | E7"
C = "Dm7 | Am/C | F | C | Bm7b5 | E7 | Am | E7"
FIRST = "e3 d c2 B2 | c3 B A4 | A2 f3 e d2 | B6 z2 | c3 d e2 a2 | g3 e c4 | d2 f2 e2 d2 | B4 ^G2 z2"
SECOND = "a4 f2 c2 | b4 g2 d2 | b3 a g2 e2 | a6 z2 | c2 f2 a2 c'2 | b2 d'2 g4 | e3 f g2 c2 | d4 ^g4"
THIRD = "D4 F2 A2 | A3 G E4 | F2 A2 c4 | G6 E2 | D2 F2 B4 | ^G4 B2 d2 | c3 B A4 | B6 z2"

s.section(A, "mf")
s.tune("piano", FIRST)
s.figure("soft piano", "0-1-2-1-", "A2", "C5", -6, length=1.6)

s.section(B, "f")
tune = s.tune("violins", SECOND)
s.counter("cello", tune, "C3", "D4", -4)
s.hold("strings", 3, "G3", "E5", -9)
s.figure("soft piano", "0121 2321", "A2", "C5", -6, length=1.6)

s.section(C, "mp")
tune = s.tune("cello:tune", THIRD)
s.hold("strings", 3, "G3", "E5", -11)
s.figure("harp", "0-1-2-1-", "A2", "C5", -6)

s.section(B, "p < f")
tune = s.tune("clarinet", SECOND)
s.counter("violins", tune, "A4", "A5", -5)
s.hold("strings", 3, "G3", "E5", -9)
s.figure("harp", "0121 2321", "A2", "C5", -6)

s.section(A, "p > pp")
tune = s.tune("oboe", FIRST)
s.counter("cello", tune, "C3", "D4", -4)
s.figure("soft piano", "0-1-2-1-", "A2", "C5", -6, length=1.6)
