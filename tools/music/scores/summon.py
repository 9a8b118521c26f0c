"""At the gate: a rush of harp and bells until it bursts, then wonder, as long as there is somebody to greet."""
from score import Score

# The gate bursts after 4.2 seconds: that is where the third bar begins.
s = Score("summon", tempo=114.3, key="E", hall=3.0, wet=0.4)
A = "E | F#/E | C#m7 | B | A | E/G# | F#m7 | B"
B = "A | B | G#m7 | C#m | F#m7 | G#m7 | A | B"
FIRST = "e2 g2 b4 | ^a4 f2 e2 | g2 e2 c4 | d6 z2 | c2 e2 a3 g | g4 e2 B2 | c2 f2 a2 c'2 | b6 z2"
SECOND = "e'4 c'2 a2 | d'4 b2 f2 | b3 a g2 d2 | e6 g2 | a2 g2 f2 c2 | b2 a2 g2 d2 | e2 a2 c'4 | b4 d'4"


def glitter(bells=True):
	s.figure("harp", "0123 4567", "E3", "E5", -6, unit=0.25)
	s.bass("basses", "1-------", "E1", -6)
	s.hold("choir", 3, "E3", "E5", -8)
	if bells:
		s.figure("celesta", "7654 3210", "E4", "E6", -11, voices=4)


s.section("C#m7 | B", "p < f")
s.figure("harp", "0123 4567 1234 5678", "E3", "E5", -6, unit=0.25)
s.hold("choir", 3, "E3", "E5", -8)
s.hold("tremolo", 4, "E3", "E5", -6)
s.beat("second cymbals", "|" + 8 * "o" + 16 * "x" + 8 * "X", -12, unit=0.125)
s.beat("concert drum", "x.......x.......|x...x...x.x.xxXX", -10)

s.section(A, "f")
tune = s.tune("violins", FIRST)
s.counter("horns", tune, "B2", "D#4", -4)
s.tune("glockenspiel", FIRST, -10, up=1)
s.beat("cymbals", "X...............|||||||", -11)
glitter(False)

s.section(B, "mf < f")
tune = s.tune("violins", SECOND)
s.harmony("second violins", tune, -5)
s.counter("horns", tune, "B2", "D#4", -4)
glitter()

s.section(A, "p < mp")
tune = s.tune("flute", FIRST)
s.counter("cello", tune, "E2", "D#4", -4)
glitter()

s.section(B, "mp < f")
tune = s.tune("flute", SECOND)
s.tune("violins", SECOND, up=-1)
s.counter("horns", tune, "B2", "D#4", -4)
glitter()

s.section(A, "f")
tune = s.tune("violins", FIRST)
s.tune("flute", FIRST)
s.harmony("horns:theme", tune, -4, high="E5")
s.beat("cymbals", "X...............|||||||")
glitter()

s.section(B, "f")
tune = s.tune("violins", SECOND)
s.harmony("second violins", tune, -5)
s.tune("flute", SECOND)
s.counter("horns", tune, "B2", "D#4", -4)
glitter()

s.section("A | B | C#m | E/G# | A | F#m7 | B | B", "mf > p")
tune = s.tune("celesta:tune", "c'4 a2 e2 | b4 f2 d2 | e2 g2 c'4 | b6 z2 | a4 e2 c2 | f4 a2 c'2 | b8- | b4 z4", -2)
s.counter("cello", tune, "E2", "D#4", -4)
glitter(False)
