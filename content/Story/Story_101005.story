# Lesson 1-5: a new pupil at the back.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/Classroom time=0.4
CHAR_LOAD akane 101_akane/101_akane
CHAR_LOAD pudding 201_pudding/201_pudding y=0.87

CHAR_SET akane -1.1 body=VN01 face=Calm how=LEFT time=0.4
CHAR_TALK akane Serious VN03
	ko 교실에는 학생만 앉을 수 있어요! ……네, 맨 뒤에 손 든 분?
	ja 教室に座れるのは生徒だけです！　……はい、いちばん後ろで手を挙げている方？
	en Pupils only in this classroom! …Yes, you at the back, with your hand up?
	zh 教室里只能坐学员！……好，最后一排举手的那位？
	tw 教室裡只能坐學員！……好，最後一排舉手的那位？
	es ¡En el aula, solo estudiantes! …¿Sí, al fondo, con la mano levantada?
CHAR_SCALE pudding 0.05
CHAR_SET pudding 1.3 body=Idle01
SE_PLAY Sound/Fx/Battle/Common/splat.ogg
CHAR_SCALE pudding 0.6 time=0.25
CHAR_TALK pudding Smile
	ko 뿌잉.
	ja ぷるん。
	en Boing.
	zh 啵嘤。
	tw 啵嚶。
	es Boing.
CHAR_EMOTION akane em_sweat
CHAR_TALK akane Surprise VN04
	ko ……정답이에요. 어쩌죠, 코치님. 이번 주에 나온 대답 중에 제일 훌륭해요.
	ja ……正解です。どうしましょう、コーチ。今週でいちばん立派な答えです。
	en …Correct. I'm so sorry, Coach. That is the best answer we've had all week.
	zh ……答对了。怎么办，教练，这是本周最好的回答。
	tw ……答對了。怎麼辦，教練，這是本週最好的回答。
	es …Correcto. Lo siento, profe: es la mejor respuesta de toda la semana.

TALK_OUT
BGM_STOP time=0.5
GROUP_START
CHAR_FADE akane FADE_OUT time=0.3
CHAR_FADE pudding FADE_OUT time=0.3
BG_LOAD FADE_OUT time=0.5
GROUP_END
CLOSE
