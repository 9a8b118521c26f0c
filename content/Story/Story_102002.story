# Lesson 2-2: first aid for straw.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/Classroom time=0.4
CHAR_LOAD momo 109_momo/109_momo
CHAR_LOAD dummy 202_dummy/202_dummy

GROUP_START
CHAR_SET momo -1.1 body=VN01 face=Calm how=LEFT time=0.4
CHAR_SET dummy 1.1 body=Idle01 how=RIGHT time=0.4
GROUP_END
CHAR_TALK momo Sad VN04
	ko 백 년이나 맞았다니…… 안 아파?
	ja 百年もたたかれて……痛くないの？
	en A hundred years of being hit… Doesn't it hurt?
	zh 被打了一百年……不疼吗？
	tw 被打了一百年……不痛嗎？
	es Cien años recibiendo golpes… ¿No te duele?
CHAR_TALK dummy
	ko 삐걱. 월요일만 아픔.
	ja ギシッ。痛イノハ、月曜ダケ。
	en Creak. Only on Mondays.
	zh 嘎吱。只有星期一疼。
	tw 嘎吱。只有星期一痛。
	es Crec. Solo los lunes.
CHAR_TALK momo Panic VN02
	ko 불쌍해라! 가만있어 봐, 책 읽어 줄게!
	ja じっとしてて！　本を読んであげる！
	en You poor thing! Hold still, I'll read to you!
	zh 别动！我念书给你听！
	tw 別動！我念書給你聽！
	es ¡Pobrecito! ¡Quieto, que te leo un poco!
CHAR_TALK dummy
	ko 삐걱. ……2장에서 붕대는 어떻게 됨?
	ja ギシッ。……第二章デ、包帯ハ、ドウナル？
	en Creak. …What happens to the bandage in chapter two?
	zh 嘎吱。……第二章里，绷带后来怎么样了？
	tw 嘎吱。……第二章裡，繃帶後來怎麼樣了？
	es Crec. …¿Y qué le pasa a la venda en el capítulo dos?

TALK_OUT
BGM_STOP time=0.5
GROUP_START
CHAR_FADE momo FADE_OUT time=0.3
CHAR_FADE dummy FADE_OUT time=0.3
BG_LOAD FADE_OUT time=0.5
GROUP_END
CLOSE
