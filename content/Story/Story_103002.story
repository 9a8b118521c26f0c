# Lesson 3-2: the teapot writes again.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/Terrace time=0.4
CHAR_LOAD yoru 107_yoru/107_yoru
CHAR_LOAD akane 101_akane/101_akane

GROUP_START
CHAR_SET yoru 1.1 body=VN01 face=Calm how=RIGHT time=0.4
CHAR_SET akane -1.1 body=VN01 face=Calm how=LEFT time=0.4
GROUP_END
CHAR_TALK yoru Calm VN02
	ko 찻주전자한테서 또 편지야. “당장 올 것. 우유 지참.”
	ja ティーポットからまた手紙。「すぐ来て。牛乳も」だって。
	en Another letter from the teapot. “Come at once. Bring milk.”
	zh 茶壶又来信了。“速来，带牛奶。”
	tw 茶壺又來信了。「速來，帶牛奶。」
	es Otra carta de la tetera. «Venid enseguida. Traed leche».
CHAR_TALK akane Panic VN02
	ko 위험한 상황인가요?
	ja 危険な状況ですか？
	en Is it in danger?
	zh 它有危险吗？
	tw 它有危險嗎？
	es ¿Está en peligro?
CHAR_TALK yoru Smile VN01
	ko 네 시야.
	ja 三時だよ。
	en It's four o'clock.
	zh 三点了。
	tw 三點了。
	es Son las cinco.
CHAR_SHAKE akane 0.6 time=0.3
CHAR_TALK akane Surprise VN05
	ko ……전원, 뛰어요!
	ja ……全員、走ります！
	en …Everybody, run!
	zh ……全体，跑步前进！
	tw ……全體，跑步前進！
	es …¡Todos, a correr!

TALK_OUT
BGM_STOP time=0.5
GROUP_START
CHAR_FADE yoru FADE_OUT time=0.3
CHAR_FADE akane FADE_OUT time=0.3
BG_LOAD FADE_OUT time=0.5
GROUP_END
CLOSE
