# Chapter 1, epilogue: twenty-nine puddings are back.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/YardDusk time=0.6
CHAR_LOAD akane 101_akane/101_akane
CHAR_LOAD kai 106_kai/106_kai
CHAR_LOAD momo 109_momo/109_momo

CHAR_SET akane -1.5 body=VN01 face=Calm how=LEFT time=0.5
CHAR_SET momo 1.5 body=VN01 face=Calm how=RIGHT time=0.5
CHAR_TALK akane Serious VN03 voice=Sound/Fx/Voice/101_akane/7_lobby_greeting1.ogg
	ko 스물일곱, 스물여덟, 스물아홉. 하나가 모자라요.
	ja 二十七、二十八、二十九。一個足りません。
	en Twenty-seven, twenty-eight, twenty-nine. We are one pudding short.
	zh 二十七、二十八、二十九。少了一个。
	tw 二十七、二十八、二十九。少了一個。
	es Veintisiete, veintiocho, veintinueve. Falta un flan.
CHAR_SET kai 9 body=VN01 face=Calm
CHAR_FADE kai FADE_IN 0 time=0.4
CHAR_EMOTION kai em_sweat
CHAR_TALK kai Shy VN04
	ko 이상하네. 바닐라 맛 나는 그 녀석은 어디로 갔을까?
	ja おかしいな。あのバニラ味のやつ、どこへ行ったんだろう？
	en How strange. Wherever could the delicious vanilla one have gone?
	zh 真奇怪。那个很好吃的香草味去哪儿了呢？
	tw 真奇怪。那個很好吃的香草味去哪裡了呢？
	es Qué raro. ¿Adónde habrá ido el de vainilla, tan rico?
CHAR_TALK momo Surprise VN02 voice=Sound/Fx/Voice/109_momo/2_lobby_greeting2.ogg
	ko 카이, 다쳤어? 주머니에서 캐러멜이 흐르고 있어!
	ja カイ、けがしたの？　ポケットからカラメルが出てるよ！
	en Kai, are you hurt? Your pocket is bleeding caramel!
	zh 凯，你受伤了吗？口袋在流焦糖！
	tw 凱，你受傷了嗎？口袋在流焦糖！
	es Kai, ¿estás herido? ¡Te sale caramelo del bolsillo!
CHAR_EMOTION akane em_anger
CHAR_SHAKE_ON kai 0.005
CHAR_TALK kai Panic
	ko 증거를 보전한 거야! 아주 안전한 곳에!
	ja 証拠を保全したんだ！　とても安全な場所に！
	en I was securing the evidence! In a very safe place!
	zh 我是在保全证据！放在非常安全的地方！
	tw 我是在保全證據！放在非常安全的地方！
	es ¡Estaba poniendo la prueba a salvo! ¡En un sitio muy seguro!
CHAR_SHAKE_OFF kai
CHAR_EMOTION akane em_anger off
CHAR_TALK akane Shy VN04
	ko 규칙상 증거는…… 반장과 반씩 나누게 돼 있어요.
	ja 規則では、証拠は……級長と半分こです。
	en The rules say that evidence is… to be shared with the class captain.
	zh 按照规定，证据要……分给班长一半。
	tw 按照規定，證據要……分給班長一半。
	es Según el reglamento, las pruebas… se comparten con la delegada.
CHAR_EMOTION kai em_sweat off
CHAR_TALK akane Smile VN05
	ko 그리고 이건 코치님께 드릴게요. 반 모두가 쓴 초대장이에요. 캐러멜이 묻은 건 두 장뿐이에요.
	ja それと、これはコーチに。クラス全員で書いた招待状です。カラメルがついたのは二枚だけです。
	en And these are for you, Coach: letters of invitation from the whole class. Only two have caramel on them.
	zh 还有，这些是给教练的，全班一起写的邀请函。沾上焦糖的只有两张。
	tw 還有，這些是給教練的，全班一起寫的邀請函。沾上焦糖的只有兩張。
	es Y esto es para ti, profe: cartas de invitación de toda la clase. Solo dos tienen caramelo.
BGM_STOP time=0.6
SE_PLAY Sound/Fx/Battle/Common/draw.ogg
SHAKE_BG BG 0.4 time=0.5
BGM_PLAY Sound/BGM/story_tense.ogg
CHAR_TALK momo Panic VN04
	ko 저기…… 방금 연습 인형이 기지개 켜지 않았어?
	ja ねえ……今、練習人形がのびをしなかった？
	en Um… did that practice dummy just stretch?
	zh 那个……练习人偶刚才是不是伸了个懒腰？
	tw 那個……練習人偶剛才是不是伸了個懶腰？
	es Esto… ¿ese muñeco de prácticas acaba de desperezarse?

TALK_OUT
BGM_STOP time=0.8
GROUP_START
CHAR_FADE akane FADE_OUT time=0.4
CHAR_FADE kai FADE_OUT time=0.4
CHAR_FADE momo FADE_OUT time=0.4
BG_LOAD FADE_OUT time=0.8
GROUP_END
CLOSE
