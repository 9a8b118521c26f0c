# The Pudding Festival, part 1: the truce.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/Garden time=0.6
CHAR_LOAD hana 112_hana/112_hana
CHAR_LOAD akane 101_akane/101_akane
CHAR_LOAD pudding 201_pudding/201_pudding y=0.87

CHAR_SET hana -1.5 body=VN01 face=Calm how=LEFT time=0.5
CHAR_TALK hana Smile LobbyAppear,VN05 voice=Sound/Fx/Voice/112_hana/12_lobby_greeting2.ogg terms=6
	ko [D6F54A]푸딩 축제[-]에 오신 걸 환영해요, 코치님! 오늘은 서로 잡아먹지 않는 날이에요.
	ja [D6F54A]プリン祭り[-]へようこそ、コーチ！　今日は、食べるのも食べられるのもお休みですよ。
	en Welcome to the [D6F54A]Pudding Festival[-], Coach! Today nobody eats anybody.
	zh 欢迎来到[D6F54A]布丁庆典[-]，教练！今天谁也不吃谁。
	tw 歡迎來到[D6F54A]布丁慶典[-]，教練！今天誰也不吃誰。
	es ¡Llega la [D6F54A]Fiesta del Flan[-], profe! Hoy nadie se come a nadie.
CHAR_SCALE pudding 0.05
CHAR_SET pudding 0 body=Idle01
SE_PLAY Sound/Fx/Battle/Common/splat.ogg
CHAR_SCALE pudding 0.6 time=0.25
CHAR_TALK pudding Smile terms=3
	ko 뿌잉, 뿌잉. 뿌잉!
	ja ぷるん、ぷるん。ぷるん！
	en Boing, boing. Boing!
	zh 啵嘤，啵嘤。啵嘤！
	tw 啵嚶，啵嚶。啵嚶！
	es Boing, boing. ¡Boing!
CHAR_SET akane 1.5 body=VN01 face=Calm how=RIGHT time=0.5
CHAR_TALK akane Serious VN03 voice=Sound/Fx/Voice/101_akane/7_lobby_greeting4.ogg
	ko 대사님이 평화를 바라신대요. 그리고…… 바닐라 향이 참 좋으시네요.
	ja 大使は平和をお望みです。それに……とてもいいバニラの香りがします。
	en The ambassador hopes for peace. The ambassador also… smells wonderfully of vanilla.
	zh 大使爱好和平。而且大使……身上的香草味真好闻。
	tw 大使愛好和平。而且大使……身上的香草味真好聞。
	es El embajador desea la paz. El embajador, además… huele de maravilla a vainilla.
MOVE_TO akane 1.1 time=0.8
CHAR_SHAKE_ON pudding 0.006
SEL_TALK spoon,dance

BRANCH spoon
	ko 아카네, 숟가락 내려놔.
	ja アカネ、スプーンを置いて。
	en Akane, put the spoon down.
	zh 茜，把勺子放下。
	tw 茜，把湯匙放下。
	es Akane, suelta la cuchara.
CHAR_EMOTION akane emotion_shy
CHAR_TALK akane Shy VN04
	ko 이, 이건 의장용 숟가락이에요!
	ja こ、これは儀礼用のスプーンです！
	en I-it is a ceremonial spoon!
	zh 这、这是礼仪用的勺子！
	tw 這、這是禮儀用的湯匙！
	es ¡E-es una cuchara ceremonial!

BRANCH dance
	ko 하나, 지금이야. 춤춰!
	ja ハナ、今だ。踊って！
	en Hana, quick: the opening dance!
	zh 小花，快，跳开场舞！
	tw 小花，快，跳開場舞！
	es ¡Hana, rápido, el baile inaugural!
CHAR_ROT hana 540 time=0.8
CHAR_ROT hana 180
CHAR_TALK akane Surprise VN01
	ko 앗. 제가 방금 뭘 하려고 했죠?
	ja はっ。私、今なにをしようと？
	en Oh! What was I about to do?
	zh 啊！我刚才想干什么？
	tw 啊！我剛才想幹什麼？
	es ¡Oh! ¿Qué iba a hacer yo?
JOIN

CHAR_SHAKE_OFF pudding
MOVE_TO akane 1.5 time=0.3
CHAR_TALK hana Smile VN02
	ko 휴전 사 분째예요. 벌써 신기록이에요!
	ja 休戦して四分。もう新記録です！
	en Four minutes of peace. That's a new record already!
	zh 休战四分钟了。已经是新纪录啦！
	tw 休戰四分鐘了。已經是新紀錄啦！
	es Cuatro minutos de paz. ¡Ya es un récord!

TALK_OUT
BGM_STOP time=0.8
GROUP_START
CHAR_FADE hana FADE_OUT time=0.4
CHAR_FADE akane FADE_OUT time=0.4
CHAR_FADE pudding FADE_OUT time=0.4
BG_LOAD FADE_OUT time=0.8
GROUP_END
CLOSE
