"""A defeat: a stroke of the gong, four steps down, and the lights go out."""
from score import Score

s = Score("defeat", tempo=92, key="Am", loops=False, hall=2.6, wet=0.35)
s.section("F E | Am", "f > p")
tune = s.tune("horns", "z2 c B A2 ^G2 | A8")
s.harmony("trombones", tune, -3, high="A4")
s.tune("cellos", "z2 F2 E4 | A,8", -4, up=-1)
s.hold("strings", 3, "A3", "E5", -7)
s.beat("concert drum", "X...x...X.......|X...............", -6)
s.beat("gong", "X...............|................", -8)
