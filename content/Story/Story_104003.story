# Lesson 4-3: half a horse.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/TerraceNight time=0.4
CHAR_LOAD yoru 107_yoru/107_yoru
CHAR_LOAD hana 112_hana/112_hana

GROUP_START
CHAR_SET yoru -1.1 body=VN01 face=Calm how=LEFT time=0.4
CHAR_SET hana 1.1 body=VN01 face=Calm how=RIGHT time=0.4
GROUP_END
CHAR_TALK yoru Calm VN02
	ko 독촉장 이백여섯 통이야. 전부 하나 앞으로.
	ja 督促状、二百六通。全部ハナあて。
	en Two hundred and six reminders. All of them for Hana.
	zh 两百零六封催还信，全是给小花的。
	tw 兩百零六封催還信，全是給小花的。
	es Doscientos seis avisos. Todos para Hana.
CHAR_TALK hana Surprise VN02
	ko 난 무대 의상밖에 안 빌렸는데!
	ja 借りたの、舞台の衣装だけだよ！
	en But I only ever borrow costumes!
	zh 我只借过戏服啊！
	tw 我只借過戲服啊！
	es ¡Pero si solo pido disfraces!
CHAR_TALK yoru Serious VN01
	ko “말 한 마리. 앞쪽 절반.”
	ja 「馬、一頭。前半分」。
	en “One horse. Front half.”
	zh “马一匹。前半截。”
	tw 「馬一匹。前半截。」
	es «Un caballo. Mitad delantera».
CHAR_TALK hana Shy VN04
	ko ……뒤쪽 절반은 아직 내 옷장에서 자.
	ja ……後ろ半分は、まだ私のクローゼットで寝てる。
	en …The back half is still asleep in my wardrobe.
	zh ……后半截还在我衣柜里睡觉。
	tw ……後半截還在我衣櫃裡睡覺。
	es …La trasera sigue dormida en mi armario.

TALK_OUT
BGM_STOP time=0.5
GROUP_START
CHAR_FADE yoru FADE_OUT time=0.3
CHAR_FADE hana FADE_OUT time=0.3
BG_LOAD FADE_OUT time=0.5
GROUP_END
CLOSE
