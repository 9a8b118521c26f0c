# Lesson 1-6: the last puddings have a tall friend.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/YardDusk time=0.5
CHAR_LOAD guardian 301_bellguard/301_bellguard_sleepy
CHAR_LOAD akane 101_akane/101_akane
CHAR_LOAD kai 106_kai/106_kai

CHAR_SET akane -1.7 body=VN01 face=Calm how=LEFT time=0.5
CHAR_TALK akane Serious VN03
	ko 남은 푸딩은 셋이에요. 저기 저…… 아주 큰 가로등 뒤에 숨었어요.
	ja 残るプリンは三つです。あの……とても大きな街灯の後ろに隠れています。
	en Three puddings to go. They are hiding behind that… very tall lamp post.
	zh 还剩三个布丁。它们躲在那根……特别高的路灯后面。
	tw 還剩三個布丁。它們躲在那根……特別高的路燈後面。
	es Faltan tres flanes. Se esconden detrás de esa… farola tan alta.
BGM_PLAY Sound/BGM/story_tense.ogg
CHAR_SCALE guardian 0.62
CHAR_SET guardian 0.25 how=HEIGHT
CHAR_FADE guardian FADE_IN 0 time=0.6
SE_PLAY Sound/Fx/Battle/Common/quake.ogg
SHAKE_BG ALL 1 time=0.6
CHAR_TALK guardian
	ko 후아아암. 나는 가로등이 아니다. 누가 종을 울렸나?
	ja ふわああ。街灯ではない。鐘を鳴らしたのは誰だ。
	en Yaaawn. I am no lamp post. Who rang the bell?
	zh 哈啊——我不是路灯。是谁敲的钟？
	tw 哈啊——我不是路燈。是誰敲的鐘？
	es Uaaah. No soy una farola. ¿Quién ha tocado la campana?
CHAR_SET kai 1.7 body=VN01 face=Calm how=RIGHT time=0.5
CHAR_TALK kai Panic VN04
	ko 나 아니야! ……이번엔.
	ja 僕じゃないよ！……今回は。
	en It wasn't me! …This time.
	zh 不是我！……这次不是。
	tw 不是我！……這次不是。
	es ¡Yo no he sido! …Esta vez.
CHAR_TALK guardian
	ko 다들 그렇게 말한다. 그럼 밝혀질 때까지 아무도 못 잔다.
	ja 皆そう言う。では、わかるまで誰も寝てはならん。
	en They all say that. Then nobody sleeps until I have found out.
	zh 谁都这么说。那么，查清楚之前，谁也不许睡。
	tw 誰都這麼說。那麼，查清楚之前，誰也不許睡。
	es Todos dicen lo mismo. Pues hasta que lo averigüe, aquí no duerme nadie.
CHAR_EMOTION akane em_sweat
CHAR_TALK akane Shy VN04
	ko 코치님…… 방금 야간 수업이 생긴 것 같아요.
	ja コーチ……どうやら私たち、夜間クラスになったようです。
	en Coach… I believe we have just become an evening class.
	zh 教练……看来今晚得加一节晚课了。
	tw 教練……看來今晚得加一節晚課了。
	es Profe… Me parece que acabamos de convertirnos en clase nocturna.

TALK_OUT
BGM_STOP time=0.6
GROUP_START
CHAR_FADE guardian FADE_OUT time=0.4
CHAR_FADE akane FADE_OUT time=0.4
CHAR_FADE kai FADE_OUT time=0.4
BG_LOAD FADE_OUT time=0.6
GROUP_END
CLOSE
