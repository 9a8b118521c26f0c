# Lesson 2-5: a few words from the other side.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/Arena time=0.4
CHAR_LOAD dummy 202_dummy/202_dummy
CHAR_LOAD gin 108_gin/108_gin
CHAR_LOAD ren 103_ren/103_ren

GROUP_START
CHAR_SET dummy 0 body=Idle01 how=RIGHT time=0.4
CHAR_SET gin -1.5 body=VN01 face=Calm how=LEFT time=0.4
CHAR_SET ren 1.5 body=VN01 face=Calm how=RIGHT time=0.4
GROUP_END
CHAR_TALK dummy
	ko 삐걱. 시작하기 전에, 상대 팀의 한마디.
	ja ギシッ。始マル前ニ、相手カラ、一言。
	en Creak. Before we begin, a few words from the other side.
	zh 嘎吱。开始之前，请对方讲几句。
	tw 嘎吱。開始之前，請對方講幾句。
	es Crec. Antes de empezar, unas palabras del rival.
CHAR_TALK gin Serious VN03
	ko ……
	ja ……
	en ……
	zh ……
	tw ……
	es ……
CHAR_TALK ren Surprise VN02
	ko 평소보다 두 배는 길었어.
	ja いつもの倍はしゃべったな。
	en That was twice as long as usual.
	zh 比平时多说了一倍。
	tw 比平時多說了一倍。
	es El doble que de costumbre.
CHAR_TALK dummy
	ko 삐걱. 눈물 남. 짚에 안 좋음.
	ja ギシッ。泣ケル。ワラニ、悪イ。
	en Creak. We are in tears. It is bad for the straw.
	zh 嘎吱。听哭了。对稻草不好。
	tw 嘎吱。聽哭了。對稻草不好。
	es Crec. Se nos saltan las lágrimas. Es malo para la paja.

TALK_OUT
BGM_STOP time=0.5
GROUP_START
CHAR_FADE dummy FADE_OUT time=0.3
CHAR_FADE gin FADE_OUT time=0.3
CHAR_FADE ren FADE_OUT time=0.3
BG_LOAD FADE_OUT time=0.5
GROUP_END
CLOSE
