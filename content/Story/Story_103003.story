# Lesson 3-3: the pillow's terms.

SHOW
BGM_PLAY Sound/BGM/story_calm.ogg
BG_LOAD FADE_IN Story/Background/TerraceNight time=0.4
CHAR_LOAD noir 111_noir/111_noir
CHAR_LOAD lumi 102_lumi/102_lumi

GROUP_START
CHAR_SET noir -1.1 body=VN01 face=Calm how=LEFT time=0.4
CHAR_SET lumi 1.1 body=VN01 face=Calm how=RIGHT time=0.4
GROUP_END
CHAR_TALK noir Serious VN02
	ko 루미, 베개가 조건을 보내왔어요. “첫째, 침 흘리지 말 것.”
	ja ルミ、枕から条件が届いています。「一つ、よだれを垂らさないこと」。
	en Your pillow has sent its terms, Lumi. “One: no dribbling.”
	zh 露米，枕头提条件了。“第一，不许流口水。”
	tw 露米，枕頭提條件了。「第一，不許流口水。」
	es Lumi, tu almohada pone condiciones. «Primera: no babear».
CHAR_TALK lumi Shy VN04
	ko 그건 별가루야.
	ja あれは星くずだよ。
	en That's stardust.
	zh 那是星尘。
	tw 那是星塵。
	es Es polvo de estrellas.
CHAR_TALK noir Calm VN01
	ko “둘째, 그건 별가루가 아님.”
	ja 「二つ、あれは星くずではない」。
	en “Two: it is not stardust.”
	zh “第二，那不是星尘。”
	tw 「第二，那不是星塵。」
	es «Segunda: no es polvo de estrellas».

TALK_OUT
BGM_STOP time=0.5
GROUP_START
CHAR_FADE noir FADE_OUT time=0.3
CHAR_FADE lumi FADE_OUT time=0.3
BG_LOAD FADE_OUT time=0.5
GROUP_END
CLOSE
