"""An afternoon on the terrace: electric piano, guitar, double bass and brushes; clarinet, vibraphone and flute take turns."""
from score import Score

s = Score("lobby", tempo=96, key="F", swing=0.07, hall=1.5, wet=0.3)
WAY = "Fmaj7 | Em7b5 A7 | Dm9 | Cm7 F7 | Bbmaj7 | Am7 D7 | Gm9 | C7"
BRIDGE = "Bbmaj7 | C7 | Am7 | Dm7 | Gm7 | C7 | Fmaj7 | F7"
FIRST = "A2 c e2 d c2 | d c B G2 ^c e2 | f3 e d2 A2 | B2 G A2 c _e2 | d3 c d f3 | e2 c A2 ^F A2 | B d2 f a2 g2 | g3 e c2 z2"
SECOND = "d f2 a g2 f2 | e3 d c4 | c e2 g a2 g2 | f3 e d4 | B d2 f e2 d2 | c d e g3 b2 | a4 g f c2 | f4 z4"


def rhythm(drums=True, keys=True):
	s.bass("double bass", "1--51-5n", "E1", -4)
	if keys:
		s.strokes("electric piano", "X--x-x-- X-.x--x-", 3, "A3", "F5", -8)
	if drums:
		s.beat("brushes", "....X...o...X..o", -15)
		s.beat("soft kick", "X.........x.....", -15)
		s.beat("shaker", "o.x.o.x.o.x.o.x.", -19)


s.section("Gm7 | C7 | Fmaj7 | C7sus C7".replace("C7sus", "Gm7"), "mf")
s.strokes("electric piano", "X--x-x-- X-.x--x-", 3, "A3", "F5", -8)
s.tune("vibraphone", "z2 d f a2 g2 | e6 z2 | z2 c e a2 g2 | f2 d2 e4", -2)
s.bass("double bass", "1---5---", "E1", -4)

s.section(WAY, "f")
s.tune("clarinet", FIRST)
s.figure("guitar", "0213 2132", "F3", "C5", -10)
rhythm()

s.section(WAY, "f")
tune = s.tune("vibraphone", FIRST)
s.counter("flute", tune, "F4", "F5", -4)
s.figure("guitar", "0213 2132", "F3", "C5", -10)
rhythm()

s.section(BRIDGE, "f")
tune = s.tune("flute", SECOND)
s.harmony("clarinet:under", tune, -5)
s.hold("strings", 3, "A3", "F5", -12)
rhythm()

s.section("Dm7 G7 | Cmaj7 | Cm7 F7 | Bbmaj7 | Bbm6 | Am7 D7 | Gm7 | Gm7 C7", "pp < p")
tune = s.tune("guitar:solo", "f2 d f2 g a2 | g6 e2 | _e2 c e2 f g2 | f6 d2 | _d2 f a2 g f2 | e2 c2 ^f4 | g2 f d2 B A2 | G4 c4")
s.counter("cello", tune, "C3", "C4", -5)
s.hold("strings", 3, "A3", "F5", -12)
rhythm(drums=False)
s.beat("shaker", "o.x.o.x.o.x.o.x.")

s.section(WAY, "mp < f")
tune = s.tune("flute", FIRST)
s.harmony("clarinet:under", tune, -5)
s.counter("cello", tune, "C3", "C4", -5)
s.figure("guitar", "0213 2132", "F3", "C5", -10)
rhythm()

s.section(BRIDGE, "ff")
tune = s.tune("clarinet", SECOND)
s.tune("vibraphone", SECOND)
s.counter("violins", tune, "C5", "C6", -6)
s.hold("strings", 3, "A3", "F5", -12)
rhythm()

s.section("Bbmaj7 | Bbm6 | Fmaj7 | Dm7 | Gm7 | C7 | Fmaj7 | Fmaj7", "f > mp")
s.tune("clarinet", "d4 f2 d2 | _d4 g2 f2 | e4 c2 A2 | d6 z2 | B2 d2 f2 a2 | g2 e2 d2 c2 | A8- | A4 z4")
s.figure("guitar", "0213 2132", "F3", "C5", -10)
rhythm(drums=False)
