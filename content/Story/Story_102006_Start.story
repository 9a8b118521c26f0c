# Lesson 2-6: the head dummy has taken notes.

SHOW
BGM_PLAY Sound/BGM/story_tense.ogg
BG_LOAD FADE_IN Story/Background/Arena time=0.5
CHAR_LOAD headdummy 304_headdummy/304_headdummy
CHAR_LOAD akane 101_akane/101_akane
CHAR_LOAD kai 106_kai/106_kai

CHAR_SCALE headdummy 0.47
CHAR_SET headdummy 0.25 body=LobbyIdle01 how=HEIGHT
CHAR_FADE headdummy FADE_IN 0 time=0.6
SE_PLAY Sound/Fx/Battle/Common/quake.ogg
SHAKE_BG ALL 1 time=0.6
CHAR_SET akane -1.7 body=VN01 face=Calm how=LEFT time=0.5
CHAR_TALK headdummy
	ko 삐걱. 아카네. 1학년, 5월 3일. 한 대 때리고, 한 번 사과함.
	ja ギシッ。アカネ。一年生、五月三日。一発打ッテ、一回謝ッタ。
	en Creak. Akane. First year, third of May. One blow, one apology.
	zh 嘎吱。茜。一年级，五月三日。打了一下，道歉一次。
	tw 嘎吱。茜。一年級，五月三日。打了一下，道歉一次。
	es Crec. Akane. Primer curso, tres de mayo. Un golpe, una disculpa.
CHAR_TALK akane Shy VN04
	ko ……그걸 적어 두셨어요?
	ja ……書きとめていたんですか？
	en …You wrote that down?
	zh ……这你都记下来了？
	tw ……這你都記下來了？
	es …¿Lo apuntaste?
CHAR_TALK headdummy
	ko 삐걱. 백 년 치를 다 적었음. 오늘 돌려줌.
	ja ギシッ。百年分、全部書イタ。今日、返ス。
	en Creak. I wrote down a hundred years of them. Today I hand them back.
	zh 嘎吱。一百年的，全记了。今天奉还。
	tw 嘎吱。一百年的，全記了。今天奉還。
	es Crec. Apunté los de cien años. Hoy los devuelvo.
CHAR_SET kai 1.7 body=VN01 face=Calm how=RIGHT time=0.5
CHAR_TALK kai Panic VN04 voice=Sound/Fx/Voice/106_kai/1_lobby_greeting2.ogg
	ko 내 것도 있어?
	ja 僕の分もあるの？
	en Mine as well?
	zh 我的也有？
	tw 我的也有？
	es ¿Los míos también?
CHAR_TALK headdummy
	ko 삐걱. 너는 반 쪽임. 늘 빗나갔음.
	ja ギシッ。オ前ハ、半ページ。イツモ、外レタ。
	en Creak. You fill half a page. You always missed.
	zh 嘎吱。你只有半页。你总打不中。
	tw 嘎吱。你只有半頁。你總打不中。
	es Crec. Tú ocupas media página. Siempre fallabas.
CHAR_TALK headdummy
	ko 삐걱. 반격 자세일 때 때리면 바로 돌려줌. 그때는 다른 인형이 한가함.
	ja ギシッ。反撃ノ構エノ時ニ打ツト、スグ返ス。ソノ間ハ、ホカノ人形ヲ、打ツトイイ。
	en Creak. Hit me while I counter, and you get it back at once. The others are free just then.
	zh 嘎吱。我准备反击时打我，当场奉还。那时候，不如去打别的人偶。
	tw 嘎吱。我準備反擊時打我，當場奉還。那時候，不如去打別的人偶。
	es Crec. Si me pegáis mientras contraataco, lo devuelvo al momento. Los demás están libres.

TALK_OUT
BGM_STOP time=0.6
GROUP_START
CHAR_FADE headdummy FADE_OUT time=0.4
CHAR_FADE akane FADE_OUT time=0.4
CHAR_FADE kai FADE_OUT time=0.4
BG_LOAD FADE_OUT time=0.6
GROUP_END
CLOSE
