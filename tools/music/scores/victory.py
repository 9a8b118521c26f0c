"""The fanfare of a victory. Drums first, while the battle's music fades; then to C, where the stroll begins."""
from score import Score

s = Score("victory", tempo=126, key="C", loops=False, hall=2.0, wet=0.3)
s.section("Ab | Bb C | C", "f < ff")
tune = s.tune("trumpet", "z4 (3ccc _e2 | (3ddd f2 g4- | g8")
s.harmony("horns", tune, -3, high="E5")
s.tune("trombones", "z4 _A4 | _B4 c4- | c8", -3, up=-1)
s.tune("violins", "z4 _e4 | f4 [eg]4- | [eg]8", -5, up=1)
s.tune("basses", "z4 _A4 | _B4 c4- | c8", -5, up=-3)
s.beat("concert drum", "X.......X...X...|X...X.xxX.......|x...............", -6)
s.beat("side drum", "XxxxXxxxX.xxX...|X.xxXXXXX.......|................", -9)
s.beat("cymbals", "X...............|........X.......|................", -8)
s.tune("glockenspiel", "z8 | z4 c' g' e' g' | c''4 z4", -9)
