# Lesson 2-4: an arrow that has settled down.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/Yard time=0.4
CHAR_LOAD sylva 105_sylva/105_sylva
CHAR_LOAD dummy 202_dummy/202_dummy

GROUP_START
CHAR_SET sylva -1.1 body=VN01 face=Calm how=LEFT time=0.4
CHAR_SET dummy 1.1 body=Idle01 how=RIGHT time=0.4
GROUP_END
CHAR_TALK sylva Surprise VN02
	ko 도토리 3호! 여기 있었구나. 집에 가자.
	ja どんぐり三号！　ここにいたの。おうちに帰ろう。
	en Acorn the Third! There you are! Time to come home.
	zh 橡子三号！原来你在这儿。回家吧。
	tw 橡子三號！原來你在這裡。回家吧。
	es ¡Bellota Tercera! ¡Conque estabas aquí! Vamos a casa.
CHAR_TALK dummy
	ko 삐걱. 십일 년째 내 어깨에 박혀 삶.
	ja ギシッ。十一年、コノ肩ニ、刺サッテ暮ラス。
	en Creak. He has stuck with me for eleven years.
	zh 嘎吱。它扎根在我肩上，十一年了。
	tw 嘎吱。它扎根在我肩上，十一年了。
	es Crec. Lleva once años clavada a mi lado.
CHAR_TALK sylva Sad VN04
	ko ……행복하대?
	ja ……幸せそう？
	en …Is he happy?
	zh ……它幸福吗？
	tw ……它幸福嗎？
	es …¿Es feliz?
CHAR_TALK dummy
	ko 삐걱. 전망이 좋다고 함.
	ja ギシッ。眺メガイイ、ト言ッテイル。
	en Creak. He likes the view.
	zh 嘎吱。它说风景不错。
	tw 嘎吱。它說風景不錯。
	es Crec. Dice que le gustan las vistas.

TALK_OUT
BGM_STOP time=0.5
GROUP_START
CHAR_FADE sylva FADE_OUT time=0.3
CHAR_FADE dummy FADE_OUT time=0.3
BG_LOAD FADE_OUT time=0.5
GROUP_END
CLOSE
