# Lesson 1-2: the charge.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/Yard time=0.4
CHAR_LOAD kai 106_kai/106_kai
CHAR_LOAD toru 110_toru/110_toru
CHAR_LOAD pudding 201_pudding/201_pudding y=0.87

CHAR_TALK
	ko 다음 날 아침. 푸딩 하나가 아직도 산책 중이었다.
	ja 翌朝。プリンがひとつ、まだ散歩中だった。
	en The next morning. One pudding was still out for a walk.
	zh 第二天早上。有一只布丁还在外面散步。
	tw 第二天早上。有一隻布丁還在外面散步。
	es A la mañana siguiente, un flan seguía de paseo.
CHAR_SCALE pudding 0.6
GROUP_START
CHAR_SET kai -1.5 body=VN01 face=Calm how=LEFT time=0.4
CHAR_SET toru 1.5 body=VN01 face=Calm how=RIGHT time=0.4
CHAR_SET pudding 0 body=Idle01 how=RIGHT time=0.4
GROUP_END
CHAR_TALK kai Angry VN03
	ko 꼼짝 마! 죄목은…… 토루, 죄목이 뭐지?
	ja 御用だ！　罪状は……トオル、罪状は何だ？
	en Halt! You are charged with… Toru, what is the charge?
	zh 不许动！你的罪名是……彻，罪名是什么来着？
	tw 不許動！你的罪名是……徹，罪名是什麼來著？
	es ¡Alto ahí! Se te acusa de… Toru, ¿de qué se le acusa?
CHAR_TALK toru Serious VN02
	ko 허락 없이 식탁을 떠난 죄.
	ja 許可なく食卓を離れた罪だ。
	en Leaving the table without permission.
	zh 未经允许，擅自离席。
	tw 未經允許，擅自離席。
	es De levantarse de la mesa sin permiso.
CHAR_TALK kai Surprise VN02
	ko 도망가면?
	ja 逃げたら？
	en And if it runs?
	zh 要是它脚底抹油呢？
	tw 要是它腳底抹油呢？
	es ¿Y si se nos escurre?
CHAR_TALK toru Calm VN01
	ko 그럼 덜 굳은 거지.
	ja 冷やし方が足りなかったってことだ。
	en Then it should have had longer in the fridge.
	zh 那是焦糖放多了。
	tw 那是焦糖放太多了。
	es Pues es que le faltaba nevera.

TALK_OUT
BGM_STOP time=0.5
GROUP_START
CHAR_FADE kai FADE_OUT time=0.3
CHAR_FADE toru FADE_OUT time=0.3
CHAR_FADE pudding FADE_OUT time=0.3
BG_LOAD FADE_OUT time=0.5
GROUP_END
CLOSE
