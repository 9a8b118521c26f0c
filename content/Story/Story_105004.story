# Lesson 5-4: something rises over the terrace.

SHOW
BGM_PLAY Sound/BGM/story_calm.ogg
BG_LOAD FADE_IN Story/Background/TerraceNight time=0.4
CHAR_LOAD lumi 102_lumi/102_lumi
CHAR_LOAD sylva 105_sylva/105_sylva

GROUP_START
CHAR_SET lumi -1.1 body=VN01 face=Calm how=LEFT time=0.4
CHAR_SET sylva 1.1 body=VN01 face=Calm how=RIGHT time=0.4
GROUP_END
CHAR_TALK lumi Sad VN04
	ko 별이 하나도 안 보여…… 전부 김이야.
	ja 星がひとつも見えない……湯気ばっかり。
	en No stars tonight… Only steam.
	zh 一颗星星都看不见……全是蒸汽。
	tw 一顆星星都看不見……全是蒸氣。
	es Esta noche no hay estrellas… Solo vapor.
CHAR_TALK sylva Smile VN02
	ko 저기 하나 떴어. 크고 둥글어.
	ja あそこにひとつ出てる。大きくて、まるい。
	en There is one, coming up. Big and round.
	zh 那边升起来一颗。又大又圆。
	tw 那邊升起來一顆。又大又圓。
	es Ahí sale una. Grande y redonda.
CHAR_TALK lumi Surprise VN02
	ko 저건 만두야.
	ja あれは、おだんごだよ。
	en That's a dumpling.
	zh 那是丸子。
	tw 那是丸子。
	es Eso es una albóndiga.
CHAR_TALK sylva Calm VN01
	ko 도토리 9호라고 부르자. ……이쪽으로 온다.
	ja どんぐり九号って呼ぼう。……こっちに来る。
	en I'll call it Acorn the Ninth. …It's coming this way.
	zh 就叫它橡子九号吧。……它往这边来了。
	tw 就叫它橡子九號吧。……它往這邊來了。
	es La llamaré Bellota Novena. …Viene hacia aquí.

TALK_OUT
BGM_STOP time=0.5
GROUP_START
CHAR_FADE lumi FADE_OUT time=0.3
CHAR_FADE sylva FADE_OUT time=0.3
BG_LOAD FADE_OUT time=0.5
GROUP_END
CLOSE
