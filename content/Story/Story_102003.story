# Lesson 2-3: marks for footwork.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/Yard time=0.4
CHAR_LOAD dummy 202_dummy/202_dummy
CHAR_LOAD hana 112_hana/112_hana

GROUP_START
CHAR_SET dummy 1.1 body=Idle01 how=RIGHT time=0.4
CHAR_SET hana -1.1 body=VN01 face=Calm how=LEFT time=0.4
GROUP_END
CHAR_TALK dummy
	ko 삐걱. 자세, 구 점. 발놀림, 사 점.
	ja ギシッ。姿勢、九点。足サバキ、四点。
	en Creak. Style, nine. Footwork, four.
	zh 嘎吱。姿势，九分。步法，四分。
	tw 嘎吱。姿勢，九分。步法，四分。
	es Crec. Estilo, nueve. Pies, cuatro.
CHAR_TALK hana Surprise VN02
	ko 사 점? 나 무용수인데?
	ja 四点？　私、踊り子なのに？
	en Four? I'm a dancer!
	zh 四分？我可是跳舞的！
	tw 四分？我可是跳舞的！
	es ¿Cuatro? ¡Si soy bailarina!
CHAR_TALK dummy
	ko 삐걱. 민들레를 밟았음.
	ja ギシッ。タンポポヲ、踏ンダ。
	en Creak. You trod on a dandelion.
	zh 嘎吱。你踩到蒲公英了。
	tw 嘎吱。你踩到蒲公英了。
	es Crec. Has pisado un diente de león.
CHAR_TALK hana Shy VN04
	ko ……사과하고 올게. 춤으로. 좀 길어.
	ja ……謝ってくる。踊りで。ちょっと長いよ。
	en …I'll go and apologise. In a dance. It's rather a long one.
	zh ……我去跳支舞道歉。会有点久。
	tw ……我去跳支舞道歉。會有點久。
	es …Voy a pedirle perdón. Bailando. Es un baile largo.

TALK_OUT
BGM_STOP time=0.5
GROUP_START
CHAR_FADE dummy FADE_OUT time=0.3
CHAR_FADE hana FADE_OUT time=0.3
BG_LOAD FADE_OUT time=0.5
GROUP_END
CLOSE
