"""The title: a wide and hopeful tune, first on a flute over the harp, in the end sung by everybody."""
from score import Score

s = Score("title", tempo=84, key="D", rubato=0.12, hall=2.8, wet=0.42)
first = "B2 d2 f3 e | e3 c A4 | A2 c2 e3 d | d3 c B4 | B2 d2 g3 f | f e2 c e4 | f3 e d2 A2 | d6 z2"
last = "B2 d2 f3 e | e3 c A2 c2 | e2 c2 a3 f | f3 e d4 | g2 a2 b3 a | a g2 e c2 e2 | f3 e d2 A2 | d8"
THEME = "Gmaj7 | A | F#m7 | Bm7 | Gmaj7 | A | Dadd9 | D"

s.section("Dadd9 | Gmaj7 | Dadd9 | Asus A", "mf < f")
s.tune("celesta", "z2 a2 f2 d2 | z2 b2 f2 d2 | z2 a2 f2 e2 | z2 d2 c4", -3)
s.hold("strings", 3, "A3", "F#5", -6)
s.figure("harp", "01231321", "D3", "D5", -6)

s.section(THEME, "f")
tune = s.tune("flute", first)
s.hold("strings", 3, "G3", "D5", -9)
s.figure("harp", "01234321", "B2", "B4", -7)
s.bass("cellos:bass", "1-----5-", "C2", -8)

s.section(THEME, "f")
tune = s.tune("violins", first, 0)
s.counter("oboe", tune, "D4", "B4", -5)
s.hold("strings", 3, "G3", "D5", -9)
s.figure("harp", "0123 4543", "B2", "B4", -7)
s.bass("basses", "1-----5-", "E1", -7)
s.hold("horns:chords", 2, "D3", "D4", -11)

s.section("Em7 | A7 | Dmaj7 | Bm7 | Em7 | F#7 | Bm | Asus A", "f < ff")
tune = s.tune("violins", "g3 f e2 B2 | g2 f2 e2 c2 | f3 e d2 A2 | f2 e2 d4 | e2 f2 g2 b2 | ^a3 f c4 | d2 f2 b4 | a3 g e4")
s.harmony("second violins", tune, -5)
s.counter("horns", tune, "B2", "D4", -4)
s.hold("strings", 3, "G3", "D5", -9)
s.figure("harp", "01234543", "B2", "B4", -8)
s.bass("basses", "1---5-1-", "E1", -6)
s.beat("concert drum", "x.......|........", -14)

s.section("G | D/F# | Em7 | Bm | G | Em7 | Asus | A7", "pp < p")
tune = s.tune("clarinet", "d4 B2 A2 | f4 d2 A2 | g3 f e2 d2 | f4 z2 d2 | b4 a2 g2 | g2 f2 e2 d2 | e6 d2 | c4 e4", 0)
s.figure("soft piano", "0-2-3-2-", "D3", "D5", -4, length=2)
s.counter("cello", tune, "G2", "D4", -4)
s.hold("strings", 3, "G3", "D5", -12)

s.section(THEME, "ff")
tune = s.tune("violins", last, up=0)
s.tune("horns:theme", last, -5, up=-1)
s.tune("flute:high", last, -7, up=1)
s.counter("trombones", tune, "D3", "B3", -7)
s.hold("strings", 4, "G3", "F#5", -8)
s.hold("choir", 3, "G3", "D5", -11)
s.figure("harp", "01234543", "B2", "B4", -8)
s.bass("basses", "1---5-1-", "E1", -5)
s.beat("concert drum", "X.......x.......", -12)
s.beat("cymbals", "X...............|||||||", -13)

s.section("G | Gm6 | Dadd9 | D", "f > p")
s.tune("flute", "z2 d2 b3 a | _b4 g4 | a8- | a4 z4", 0)
s.hold("strings", 3, "G3", "F#5", -7)
s.figure("harp", "01234543", "B2", "B4", -7)
s.bass("cellos:bass", "1-------", "C2", -8)
