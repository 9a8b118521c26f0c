# Lesson 4-2: a screwdriver comes home.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/YardNight time=0.4
CHAR_LOAD mika 104_mika/104_mika
CHAR_LOAD gin 108_gin/108_gin

GROUP_START
CHAR_SET mika -1.1 body=VN01 face=Calm how=LEFT time=0.4
CHAR_SET gin 1.1 body=VN01 face=Calm how=RIGHT time=0.4
GROUP_END
CHAR_TALK mika Smile VN05
	ko 내 드라이버들이 다 돌아오고 있어! 긴, 이건 네가 두 해나 갖고 있었네!
	ja ドライバーがみんな帰ってきた！　ギン、これ、二年も借りっぱなしだよ！
	en All my screwdrivers are coming home! Gin, you've had this one for two years!
	zh 我的螺丝刀都回来了！银，这把你借了两年！
	tw 我的螺絲起子都回來了！銀，這把你借了兩年！
	es ¡Vuelven todos mis destornilladores! ¡Gin, este lo tenías tú desde hace dos años!
CHAR_TALK gin Serious VN03
	ko ……
	ja ……
	en ……
	zh ……
	tw ……
	es ……
CHAR_TALK mika Surprise VN02
	ko 어디에 썼는데?
	ja 何に使ってたの？
	en What did you use it for?
	zh 你拿它干什么了？
	tw 你拿它做什麼了？
	es ¿Para qué lo usabas?
CHAR_TALK gin Shy VN04
	ko ……카레.
	ja ……カレー。
	en …Curry.
	zh ……咖喱。
	tw ……咖哩。
	es …Curry.

TALK_OUT
BGM_STOP time=0.5
GROUP_START
CHAR_FADE mika FADE_OUT time=0.3
CHAR_FADE gin FADE_OUT time=0.3
BG_LOAD FADE_OUT time=0.5
GROUP_END
CLOSE
