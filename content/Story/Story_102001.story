# Chapter 2, prologue: the dummies have read the timetable.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/Classroom time=0.6
CHAR_LOAD akane 101_akane/101_akane
CHAR_LOAD ren 103_ren/103_ren
CHAR_LOAD dummy 202_dummy/202_dummy

CHAR_SET akane -1.5 body=VN01 face=Calm how=LEFT time=0.5
CHAR_TALK akane Smile LobbyAppear,VN01 voice=Sound/Fx/Voice/101_akane/7_lobby_greeting2.ogg
	ko 좋은 아침이에요, 코치님. 1교시는 인형 치기. 백 년째 똑같죠.
	ja おはようございます、コーチ。一時間目は人形打ち。百年間ずっと同じです。
	en Good morning, Coach. First period is dummy practice, as it has been for a hundred years.
	zh 早上好，教练。第一节是打人偶，一百年来都没变过。
	tw 早安，教練。第一節是打人偶，一百年來都沒變過。
	es Buenos días, profe. A primera hora toca golpear muñecos, como desde hace cien años.
CHAR_SET dummy 0 body=Idle01 how=RIGHT time=0.7
CHAR_TALK dummy terms=4
	ko 삐걱. 이의 있음. 오늘은 우리가 칠 차례임.
	ja ギシッ。異議アリ。今日ハ、ワレワレガ打ツ番。
	en Creak. Objection. Today it is our turn.
	zh 嘎吱。反对。今天轮到我们打。
	tw 嘎吱。反對。今天輪到我們打。
	es Crec. Protesto. Hoy nos toca a nosotros.
CHAR_SET ren 1.5 body=VN01 face=Calm how=RIGHT time=0.5
CHAR_TALK ren Calm VN02 voice=Sound/Fx/Voice/103_ren/13_lobby_greeting1.ogg
	ko 말을 하네. 게다가 단추가 떨어졌어. 가만있어 봐, 꿰매 줄게.
	ja しゃべった。しかもボタンが取れてる。じっとしてろ、縫ってやる。
	en It talks. And it has a loose button. Hold still, I'll sew that on.
	zh 它会说话。而且扣子松了。别动，我给你缝上。
	tw 它會說話。而且釦子鬆了。別動，我給你縫上。
	es Habla. Y tiene un botón flojo. Quieto, que te lo coso.
CHAR_TALK akane Serious VN03
	ko 말도 안 돼요. 시간표에는 분명히……
	ja ありえません。時間割にはちゃんと……
	en Nonsense. The timetable clearly says…
	zh 胡说。课程表上明明写着……
	tw 胡說。課程表上明明寫著……
	es Tonterías. El horario dice claramente…
TALK_OUT
CHAR_ROT akane 20 time=0.4
DELAY 0.7
CHAR_ROT akane 180 time=0.3
TALK_IN
CHAR_EMOTION akane em_sweat
CHAR_TALK akane Surprise VN04
	ko ……‘인형들 차례’. 정말 그렇게 적혀 있어요.
	ja ……「人形の番」。本当にそう書いてあります。
	en …“The dummies' turn.” It really does say so.
	zh ……“轮到人偶”。还真是这么写的。
	tw ……「輪到人偶」。還真是這麼寫的。
	es …«Turno de los muñecos». Pues sí que lo dice.
SEL_TALK stand,duck

BRANCH stand
	ko 시간표는 시간표지.
	ja 時間割は時間割だ。
	en A timetable is a timetable.
	zh 课程表就是课程表。
	tw 課程表就是課程表。
	es El horario es el horario.
CHAR_TALK akane Smile VN05
	ko 역시 코치님이세요! 전원, 제시간에 맞으러 갑니다!
	ja さすがコーチ！　全員、時間厳守で打たれましょう！
	en Well said, Coach! Everybody, be hit punctually!
	zh 说得好，教练！全体准时挨打！
	tw 說得好，教練！全體準時挨打！
	es ¡Bien dicho, profe! ¡Todos a recibir golpes con puntualidad!

BRANCH duck
	ko 피하면 안 된다고는 안 적혀 있지?
	ja よけるな、とは書いてないよね？
	en Does it say that we can't hit back?
	zh 上面没说不能还手吧？
	tw 上面沒說不能還手吧？
	es ¿Dice que no podamos defendernos?
CHAR_TALK ren Smile LobbyAffirm,VN01
	ko 안 적혀 있네요. 단추는 피해서 쏠게요.
	ja 書いてませんね。ボタンはよけて撃ちます。
	en It does not. I'll mind the buttons.
	zh 没说。我会避开扣子的。
	tw 沒說。我會避開釦子的。
	es No lo dice. Tendré cuidado con los botones.
JOIN

CHAR_SET dummy 0 body=Win,WinIdle
CHAR_TALK dummy
	ko 삐걱! 준비 운동 백 년 했음.
	ja ギシッ！　準備運動、百年シタ。
	en Creak! We have been warming up for a century.
	zh 嘎吱！我们已经热身一百年了。
	tw 嘎吱！我們已經熱身一百年了。
	es ¡Crec! Llevamos un siglo calentando.

TALK_OUT
BGM_STOP time=0.8
GROUP_START
CHAR_FADE akane FADE_OUT time=0.4
CHAR_FADE ren FADE_OUT time=0.4
CHAR_FADE dummy FADE_OUT time=0.4
BG_LOAD FADE_OUT time=0.8
GROUP_END
CLOSE
