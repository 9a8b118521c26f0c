# Lesson 3-5: nobody yawns.

SHOW
BGM_PLAY Sound/BGM/story_calm.ogg
BG_LOAD FADE_IN Story/Background/Tower time=0.4
CHAR_LOAD akane 101_akane/101_akane
CHAR_LOAD lumi 102_lumi/102_lumi

GROUP_START
CHAR_SET akane -1.1 body=VN01 face=Calm how=LEFT time=0.4
CHAR_SET lumi 1.1 body=VN01 face=Calm how=RIGHT time=0.4
GROUP_END
CHAR_TALK akane Serious VN03
	ko 여기서는 하품할 때마다 종이 울려요. 지금부터 하품 금지!
	ja ここでは、あくびをするたびに鐘が鳴ります。今から、あくび禁止です！
	en Up here, every yawn rings the bell. From now on, nobody yawns!
	zh 在这里，打一个哈欠钟就响一次。从现在起，禁止打哈欠！
	tw 在這裡，打一個哈欠鐘就響一次。從現在起，禁止打哈欠！
	es Aquí arriba, cada bostezo hace sonar la campana. ¡Desde ahora, prohibido bostezar!
CHAR_TALK lumi Asleep LobbyIdleRnd01,VN01
	ko 하아암…… 응, 안 할게.
	ja ふわああ……うん、しないよ。
	en Yaaawn… All right. I won't.
	zh 哈啊——……嗯，我不打。
	tw 哈啊——……嗯，我不打。
	es Uaaah… Vale. Yo no.
SE_PLAY Sound/Fx/Battle/Common/bell.ogg
SHAKE_BG BG 0.5 time=0.6
CHAR_TALK akane Panic VN04
	ko ……다들 루미를, 보지, 마…… 하아암……
	ja ……みなさん、ルミを、見ては……ふああ……いけま……
	en …Nobody. Look. At… yaaawn… her…
	zh ……大家，别……看……她……哈啊——
	tw ……大家，別……看……她……哈啊——
	es …Que nadie… la… uaaah… mire…

TALK_OUT
BGM_STOP time=0.5
GROUP_START
CHAR_FADE akane FADE_OUT time=0.3
CHAR_FADE lumi FADE_OUT time=0.3
BG_LOAD FADE_OUT time=0.5
GROUP_END
CLOSE
