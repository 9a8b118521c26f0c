"""A bright morning in the yard: ukulele and marimba, a whistle and a recorder, clapping hands."""
from score import Score

s = Score("lobby_yard", tempo=112, key="G", hall=1.3, wet=0.3)
A = "G | G/B | Am7 | D7 | G | Em7 | C D7 | G"
B = "C | G/B | Am7 | G | C | D | C | D7"
C = "Em | Bm7 | C | G | Am7 | Em | A7 | Am7 D7"
FIRST = "d2 B G2 A B2 | d3 e d4 | e2 c A2 B c2 | B3 A A4 | d2 B G2 A B2 | d2 g2 f e d2 | e f g2 c2 A2 | G6 z2"
SECOND = "g2 f e2 d e2 | d3 B G4 | A2 B c2 B A2 | B4 d4 | g2 f e2 d e2 | f3 d a4 | g2 e c2 e g2 | f4 d4"
THIRD = "e4 B2 e2 | d3 c B4 | c2 e2 g3 e | d6 z2 | c2 e2 a3 g | g2 e2 B4 | ^c2 e2 g3 e | d8"


def strum(claps=True):
	s.strokes("ukulele", "X.xx.xx.", 3, "G3", "E5", -7, length=0.9)
	s.bass("double bass", "1-.5--1n" if claps else "1---5---", "E1", -5)
	if claps:
		s.beat("clap", "....x.......x...", -17)
		s.beat("tambourine", "o.o.x.o.o.o.x.oo", -19)


s.section("G | C | G | D7", "mf")
strum(False)
s.figure("marimba", "0213 0213", "G3", "G5", -5, length=0.6)

s.section(A, "f")
s.tune("whistle", FIRST, up=1)
strum()
s.figure("marimba", "0213 0213", "G3", "G5", -9, length=0.6)

s.section(A, "f")
tune = s.tune("recorder", FIRST)
s.counter("violin", tune, "G3", "B4", -5)
strum()
s.figure("marimba", "0213 0213", "G3", "G5", -9, length=0.6)

s.section(B, "f")
tune = s.tune("recorder", SECOND)
s.harmony("clarinet", tune, -4)
s.tune("glockenspiel", SECOND, -11, up=1)
strum()

s.section(C, "pp < p")
tune = s.tune("accordion", THIRD)
s.counter("cello", tune, "C3", "C4", -4)
s.figure("guitar", "0123 2123", "E3", "B4", -7)
s.bass("double bass", "1---5---", "E1", -5)

s.section(A, "mp < f")
tune = s.tune("violin:tune", FIRST)
s.harmony("recorder:under", tune, -5)
s.figure("marimba", "0213 0213", "G3", "G5", -9, length=0.6)
strum()

s.section(B, "ff")
tune = s.tune("whistle", SECOND, up=1)
s.harmony("clarinet", tune, -4, high="D6")
s.counter("accordion:answer", tune, "G4", "E5", -6)
s.figure("marimba", "0213 0213", "G3", "G5", -9, length=0.6)
strum()

s.section("Em | C | G/B | D | C | Am7 D7 | G | G", "f > mf")
tune = s.tune("recorder", "g4 e2 B2 | e4 g2 e2 | d4 B2 d2 | A6 z2 | e2 g2 e2 c2 | A2 c2 f4 | g8- | g4 z4")
s.counter("violin", tune, "G3", "B4", -5)
strum(False)
s.figure("marimba", "0213 0213", "G3", "G5", -9, length=0.6)
