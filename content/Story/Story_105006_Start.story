# Lesson 5-6: somebody has left a crust.

SHOW
BGM_PLAY Sound/BGM/story_tense.ogg
BG_LOAD FADE_IN Story/Background/Kitchen time=0.4
CHAR_LOAD stove 303_stove/303_stove
CHAR_LOAD kai 106_kai/106_kai
CHAR_LOAD momo 109_momo/109_momo

CHAR_SCALE stove 0.52
CHAR_SET stove 0.25 how=HEIGHT
CHAR_FADE stove FADE_IN 0 time=0.4
GROUP_START
CHAR_SET kai -1.7 body=VN01 face=Calm how=LEFT time=0.4
CHAR_SET momo 1.7 body=VN01 face=Calm how=RIGHT time=0.4
GROUP_END
CHAR_TALK stove
	ko 접시 사백 개가 깨끗한데, 하나에 빵 껍질이 남았구나.
	ja 四百枚のお皿はぴかぴか。なのに一枚だけ、パンの耳が残ってる。
	en Four hundred clean plates. And one with a crust on it.
	zh 四百个盘子都干干净净，只有一个剩了面包边。
	tw 四百個盤子都乾乾淨淨，只有一個剩了麵包邊。
	es Cuatrocientos platos limpios. Y uno con una corteza.
CHAR_TALK momo Panic VN02
	ko 카이, 얼른 먹어! 할머니, 저기 보세요! 배고픈 사람이에요!
	ja カイ、早く食べて！　ばあや、あっちを見て！　おなかをすかせた人が！
	en Kai, eat it, quick! Granny, look over there! Somebody hungry!
	zh 凯，快吃掉！婆婆，看那边！有人饿着肚子！
	tw 凱，快吃掉！婆婆，看那邊！有人餓著肚子！
	es ¡Kai, cómetela, rápido! ¡Abuela, mira allí! ¡Alguien con hambre!
CHAR_EMOTION kai em_sweat
CHAR_TALK kai Sad VN04
	ko 한 입도 더는…… 영웅도 배는 하나라고……
	ja もう一口も……英雄だって、おなかは一つなんだ……
	en Not another bite… Even a hero has only one stomach…
	zh 一口都吃不下了……英雄也只有一个肚子啊……
	tw 一口都吃不下了……英雄也只有一個肚子啊……
	es Ni un bocado más… Hasta un héroe tiene un solo estómago…
SE_PLAY Sound/Fx/Battle/Common/burn.ogg
SHAKE_BG ALL 0.8 time=0.6
CHAR_SHAKE stove 1 time=0.5
CHAR_TALK stove
	ko 남기는 건 안 돼. 운동하면 들어간단다. 자, 모두 일어서!
	ja お残しは許さないよ。体を動かせば入るもんさ。さあ、みんな立った立った！
	en No leftovers in my kitchen. A little exercise will make room. Up you get, all of you!
	zh 我的厨房里不许剩饭。动一动就吃得下了。来，都站起来！
	tw 我的廚房裡不許剩飯。動一動就吃得下了。來，都站起來！
	es En mi cocina no se deja nada. Con un poco de ejercicio se hace sitio. ¡Arriba todos!

TALK_OUT
BGM_STOP time=0.5
GROUP_START
CHAR_FADE stove FADE_OUT time=0.3
CHAR_FADE kai FADE_OUT time=0.3
CHAR_FADE momo FADE_OUT time=0.3
BG_LOAD FADE_OUT time=0.5
GROUP_END
CLOSE
