# Lesson 5-5: today the dummies serve.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/Arena time=0.4
CHAR_LOAD dummy 202_dummy/202_dummy
CHAR_LOAD noir 111_noir/111_noir
CHAR_LOAD gin 108_gin/108_gin

GROUP_START
CHAR_SET dummy 0 body=Idle01 how=RIGHT time=0.4
CHAR_SET noir -1.5 body=VN01 face=Calm how=LEFT time=0.4
CHAR_SET gin 1.5 body=VN01 face=Calm how=RIGHT time=0.4
GROUP_END
CHAR_TALK dummy
	ko 삐걱. 어서 오세요. 오늘은 우리가 나르는 날임.
	ja ギシッ。イラッシャイマセ。今日ハ、ワレワレガ運ブ番。
	en Creak. Good evening. Today it is our turn to serve.
	zh 嘎吱。欢迎光临。今天轮到我们上菜。
	tw 嘎吱。歡迎光臨。今天輪到我們上菜。
	es Crec. Buenas noches. Hoy nos toca servir.
CHAR_TALK noir Serious VN02
	ko 메뉴가 삼백 쪽이네요. 다 읽었어요. 전부 “수프”예요.
	ja メニューが三百ページ。全部読みました。全部「スープ」です。
	en The menu has three hundred pages. I have read them all. They all say “soup”.
	zh 菜单有三百页。我全看完了，每一页都写着“汤”。
	tw 菜單有三百頁。我全看完了，每一頁都寫著「湯」。
	es La carta tiene trescientas páginas. Las he leído. En todas pone «sopa».
CHAR_TALK gin Serious VN03
	ko ……
	ja ……
	en ……
	zh ……
	tw ……
	es ……
CHAR_TALK dummy
	ko 삐걱. 탁월한 선택임.
	ja ギシッ。オ目ガ高イ。
	en Creak. An excellent choice.
	zh 嘎吱。您真有眼光。
	tw 嘎吱。您真有眼光。
	es Crec. Excelente elección.

TALK_OUT
BGM_STOP time=0.5
GROUP_START
CHAR_FADE dummy FADE_OUT time=0.3
CHAR_FADE noir FADE_OUT time=0.3
CHAR_FADE gin FADE_OUT time=0.3
BG_LOAD FADE_OUT time=0.5
GROUP_END
CLOSE
