# Akane and Gin: the captain and "……".

SHOW
BGM_PLAY Sound/BGM/story_calm.ogg
BG_LOAD FADE_IN Story/Background/Classroom time=0.6
CHAR_LOAD akane 101_akane/101_akane
CHAR_LOAD gin 108_gin/108_gin

CHAR_SET akane -1.1 body=VN01 face=Calm how=LEFT time=0.5
CHAR_SET gin 9 body=VN01 face=Calm
CHAR_FADE gin FADE_IN 1.1 time=0.4
CHAR_TALK akane Serious VN03 voice=Sound/Fx/Voice/101_akane/7_lobby_greeting3.ogg
	ko 긴, 출석을 부르면 “네”라고 대답하는 게 규칙이에요.
	ja ギン、出席を取られたら「はい」と答えるのが規則です。
	en Gin, the rule is that you answer the roll call with “here”.
	zh 银，点名的时候要回答“到”，这是规定。
	tw 銀，點名的時候要回答「到」，這是規定。
	es Gin, la norma es responder «presente» cuando paso lista.
CHAR_TALK gin Calm
	ko ……
	ja ……
	en ……
	zh ……
	tw ……
	es ……
NONE
CHAR_TALK akane Surprise VN02
	ko 네? 제가 어제 점심도 거르고 일한 걸 봤다고요?
	ja え？　昨日、私がお昼を抜いて働いていたのを見た？
	en What? You saw me work through lunch yesterday?
	zh 什么？你看到我昨天没吃午饭一直在忙？
	tw 什麼？你看到我昨天沒吃午餐一直在忙？
	es ¿Qué? ¿Que ayer me viste trabajar sin parar ni a comer?
CHAR_TALK gin Serious LobbyAffirm,VN01
	ko ……
	ja ……
	en ……
	zh ……
	tw ……
	es ……
CHAR_EMOTION akane emotion_shy
CHAR_TALK akane Shy VN04
	ko 그래서 새벽부터 급식 줄을 맡아 뒀다고요? 그, 그렇게 길게 말 안 해도 돼요!
	ja それで夜明けから給食の列に並んでくれた？　そ、そんなに長々と言わなくていいです！
	en And you've kept my place in the lunch queue since dawn? Y-you needn't go on about it!
	zh 所以你天一亮就替我排队打饭？不、不用说这么多啦！
	tw 所以你天一亮就替我排隊領午餐？不、不用說這麼多啦！
	es ¿Y me guardas sitio en la cola del comedor desde el alba? ¡N-no hace falta tanto discurso!
CHAR_TALK_S gin
	en Put aside: Gin must not say more than one word.
CHAR_TALK gin Smile voice=Sound/Fx/Voice/108_gin/21_lobby_greeting1.ogg
	ko ……카레.
	ja ……カレー。
	en …Curry.
	zh ……咖喱。
	tw ……咖哩。
	es …Curry.
CHAR_TALK akane Smile VN05
	ko 출석으로 인정할게요. 뛰어요!
	ja 出席と認めます。走りますよ！
	en I'll count that as “here”. Run!
	zh 就算你答“到”了。快跑！
	tw 就算你答「到」了。快跑！
	es Lo cuento como «presente». ¡Corre!
MOVE_TO akane 4 time=0.4
MOVE_TO gin 4 time=0.6

TALK_OUT
BGM_STOP time=0.8
GROUP_START
CHAR_FADE akane FADE_OUT time=0.4
CHAR_FADE gin FADE_OUT time=0.4
BG_LOAD FADE_OUT time=0.8
GROUP_END
CLOSE
