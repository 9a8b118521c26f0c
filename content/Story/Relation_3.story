# Lumi and Yoru: after dark.

SHOW
BGM_PLAY Sound/BGM/story_calm.ogg
BG_LOAD FADE_IN Story/Background/TerraceDusk time=0.6
CHAR_LOAD lumi 102_lumi/102_lumi
CHAR_LOAD yoru 107_yoru/107_yoru

CHAR_SET lumi 9 body=VN01 face=Calm
CHAR_FADE lumi FADE_IN -1.1 time=0.4
CHAR_TALK lumi Calm LobbyIdleRnd01,VN01 voice=Sound/Fx/Voice/102_lumi/19_lobby_greeting2.ogg
	ko 좋은 아침…… 어, 해가 지네. 딱 맞게 일어났다.
	ja おはよう……あ、日が沈む。ちょうどいい時間に起きた。
	en Good morning… Oh, the sun is setting. I got up just in time.
	zh 早上好……啊，太阳要下山了。起得正是时候。
	tw 早安……啊，太陽要下山了。起得正是時候。
	es Buenos días… Ah, se pone el sol. Me he levantado justo a tiempo.
BG_LOAD CHANGE Story/Background/TerraceNight way=CROSS time=1.5
CHAR_SET yoru 1.1 body=VN01 face=Calm how=RIGHT time=0.5
CHAR_TALK yoru Smile VN02 voice=Sound/Fx/Voice/107_yoru/54_lobby_greeting2.ogg
	ko 루미 앞으로 편지. 보낸 이는 오늘도 ‘별’이야.
	ja ルミに手紙。差出人は今日も「星」だよ。
	en A letter for Lumi. From “the stars” again.
	zh 露米的信。今天的寄信人也是“星星”。
	tw 露米的信。今天的寄信人也是「星星」。
	es Carta para Lumi. Otra vez de «las estrellas».
CHAR_TALK lumi Smile VN02
	ko “담요를 덮을 것. 그리고 배달부에게 코코아를 줄 것.” 별들은 참 자상해.
	ja 「毛布をかけること。配達員にココアをあげること」。星ってやさしいね。
	en “Wear a blanket. And give the messenger some cocoa.” The stars are so thoughtful.
	zh “盖好毯子。再给信使一杯可可。”星星真体贴。
	tw 「蓋好毯子。再給信使一杯可可。」星星真體貼。
	es «Abrígate. Y dale cacao a la mensajera». Qué atentas son las estrellas.
CHAR_TALK lumi Calm VN01
	ko 그런데 서명이 늘 고양이 발자국이더라.
	ja でも、サインがいつも猫の足あとなんだよね。
	en Funny how they always sign with a paw print.
	zh 不过，签名怎么总是猫爪印呢。
	tw 不過，簽名怎麼總是貓爪印呢。
	es Qué curioso que siempre firmen con una huella de gato.
CHAR_EMOTION yoru emotion_shy
CHAR_SHAKE yoru 0.6 time=0.3
CHAR_TALK yoru Panic VN04
	ko 사, 사자자리겠지! 큰 고양이잖아!
	ja し、しし座でしょ！　大きい猫だし！
	en Th-that'll be Leo! He's a big cat!
	zh 那、那是狮子座吧！它也是大猫嘛！
	tw 那、那是獅子座吧！它也是大貓嘛！
	es ¡S-será Leo! ¡Es un gato grande!
CHAR_TALK lumi Smile VN05
	ko 그렇구나. 사자자리 몫으로 마시멜로 두 개 넣어 뒀어.
	ja そっか。しし座さんのぶん、マシュマロ二つ入れておいたよ。
	en Of course. I've put in two marshmallows, the way Leo likes it.
	zh 原来如此。我给狮子座放了两颗棉花糖哦。
	tw 原來如此。我給獅子座放了兩顆棉花糖哦。
	es Claro. He puesto dos nubes de azúcar, como le gusta a Leo.
# The view rises to the sky.
CHAR_YAXIS -2
CHAR_TALK
	ko 그날 밤 별들은 아무 말도 하지 않았다. 코코아를 마시느라 바빴다.
	ja その夜、星は何も言わなかった。ココアを飲むのに忙しかったのだ。
	en The stars had nothing more to say that night. They were busy with their cocoa.
	zh 那一晚，星星没再说话。它正忙着喝可可。
	tw 那一晚，星星沒再說話。它正忙著喝可可。
	es Esa noche las estrellas no dijeron más. Estaban ocupadas con su cacao.

TALK_OUT
BGM_STOP time=0.8
GROUP_START
CHAR_FADE lumi FADE_OUT time=0.4
CHAR_FADE yoru FADE_OUT time=0.4
BG_LOAD FADE_OUT time=0.8
GROUP_END
CLOSE
