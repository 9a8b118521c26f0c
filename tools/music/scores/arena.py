"""The arena: a rock band in front of the school's brass."""
from score import Score

s = Score("arena", tempo=132, key="Em", hall=1.4, wet=0.26)
A = "Em | Em | C | D | Em | G | D | Em"
B = "Am | D | G | C | Am | B7 | Em | B7"
C = "C | D | Em | Em | C | D | G | B7"
FIRST = "e2 .e .e g2 f e | d3 e B4 | c2 .c .c e2 d c | d2 f2 a4 | g2 .g .g b2 a g | d3 e g4 | a3 g f2 d2 | e6 z2"
SECOND = "c'3 b a2 e2 | f3 g a4 | b3 a g2 d2 | e6 g2 | a2 b2 c'2 a2 | b2 a2 f2 ^d2 | e2 g2 b4 | ^d4 f4"
THIRD = "g4 e4 | a4 f4 | b6 g2 | e8 | g4 c'4 | a4 d'4 | b4 g2 d2 | f4 b4"


def band(drums=2, guitar=True):
	s.bass("bass guitar", "1-11 1-15 1-11 1-1n", "E1", -3, length=0.8)
	if guitar:
		s.strokes("palm-muted guitar", "X.xx X.xx", 2, "E2", "E3", -6, length=0.6)
	if drums:
		s.beat("kick", "X.....x.X.......|X.....x.X..x....", -5)
		s.beat("snare", "....X.......X...|....X.......X..o", -5)
		s.beat("hat", "X.o.x.o.X.o.x.o.", -15)
	if drums > 1:
		s.beat("crash", "X...............|" + "|" * (s.now.bars - 2), -14)
		s.beat("taiko", "X.......X.......", -9)


def fill():
	s.beat("high tom", "|" * (s.now.bars - 1) + "........xxXX....", -11)
	s.beat("low tom", "|" * (s.now.bars - 1) + "............xxXX", -11)


s.section("Em | Em | C | D", "f")
band(1)
s.strokes("brass", "X....... X..x..x.", 3, "B3", "G5", -5, length=0.6)
fill()

s.section(A, "f")
s.tune("trumpet", FIRST)
s.strokes("distorted guitar", "X------- X---X---", 2, "E2", "G3", -11)
band()

s.section(A, "f")
tune = s.tune("violins", FIRST, up=1)
s.tune("horns", FIRST, -4, up=-1)
s.strokes("distorted guitar", "X------- X---X---", 2, "E2", "G3", -11)
band()
fill()

s.section(B, "f < ff")
tune = s.tune("violins", SECOND)
s.harmony("second violins", tune, -4)
s.counter("horns", tune, "C3", "E4", -4)
s.strokes("brass", "X..x..x.", 3, "B3", "G5", -5, length=0.6)
band()
fill()

s.section(C, "mp")
tune = s.tune("electric piano", THIRD)
s.counter("clarinet", tune, "E4", "E5", -4)
s.hold("strings", 3, "G3", "E5", -9)
band(1, False)

s.section(A, "mf < f")
tune = s.tune("distorted guitar:solo", FIRST)
s.hold("strings", 3, "G3", "E5", -9)
band()
fill()

s.section(C, "f")
tune = s.tune("trumpet", THIRD, up=-1)
s.counter("violins", tune, "G5", "G6", -4)
s.strokes("distorted guitar", "X------- X---X---", 2, "E2", "G3", -11)
band()
fill()

s.section(B, "ff")
tune = s.tune("trumpet", SECOND)
s.tune("violins", SECOND)
s.counter("horns", tune, "C3", "E4", -4)
s.strokes("brass", "X..x..x.", 3, "B3", "G5", -5, length=0.6)
band()
fill()

s.section("Am | C | D | Em | Am | C | B7 | B7", "f > mf")
tune = s.tune("trumpet", "a4 e2 c2 | g3 f e4 | f2 a2 d4 | B6 z2 | c2 e2 a4 | g2 e2 c4 | B8- | B4 ^d4")
s.counter("horns", tune, "C3", "E4", -4)
band()
fill()
