# Kai and Toru: rice balls and night watch.

SHOW
BGM_PLAY Sound/BGM/story_calm.ogg
BG_LOAD FADE_IN Story/Background/YardNight time=0.6
CHAR_LOAD kai 106_kai/106_kai
CHAR_LOAD toru 110_toru/110_toru

CHAR_SET toru 1.1 body=VN01 face=Calm how=RIGHT time=0.5
CHAR_SET kai -1.1 body=VN01 face=Calm how=LEFT time=0.5
CHAR_TALK kai Serious VN03 voice=Sound/Fx/Voice/106_kai/1_lobby_greeting3.ogg
	ko 야간 경비 세 시간째. 영웅은 춥지도 배고프지도 않아.
	ja 夜警三時間目。英雄は寒くないし、腹も減らない。
	en Third hour of the night watch. A hero feels neither cold nor hunger.
	zh 夜巡第三个小时。英雄既不怕冷，也不会饿。
	tw 夜巡第三個小時。英雄既不怕冷，也不會餓。
	es Tercera hora de guardia. Un héroe no siente frío ni hambre.
SE_PLAY Sound/Fx/Battle/Common/quake.ogg
CHAR_SHAKE kai 0.8 time=0.6
CHAR_TALK toru Surprise VN02
	ko 방금 그거, 용이야?
	ja 今の、ドラゴンか？
	en Was that a dragon?
	zh 刚才那是龙吗？
	tw 剛才那是龍嗎？
	es ¿Eso ha sido un dragón?
CHAR_EMOTION kai emotion_shy
CHAR_TALK kai Shy VN04
	ko ……응. 아주 가까이 있어.
	ja ……うん。すごく近くにいる。
	en …Yes. It's very close.
	zh ……对。离得非常近。
	tw ……對。離得非常近。
	es …Sí. Está muy cerca.
MOVE_TO toru 0.5 time=0.5
CHAR_TALK toru Smile VN02 voice=Sound/Fx/Voice/110_toru/3_lobby_greeting2.ogg
	ko 그럼 이 주먹밥을 용한테 전해 줘. 매일 밤 하나씩 더 만들거든.
	ja じゃあこのおにぎりを渡してくれ。毎晩、一個多く握ってるんだ。
	en Then give it this rice ball. I make an extra one every night.
	zh 那把这个饭团交给它吧。我每晚都会多捏一个。
	tw 那把這個飯糰交給它吧。我每晚都會多捏一個。
	es Pues dale esta bola de arroz. Cada noche hago una de más.
EFF_PLAY joy Effect/Story/Sparkle at=-280,90,0
CHAR_TALK kai Smile VN05
	ko 토루…… 용이 그러는데, 네가 진짜 영웅이래.
	ja トオル……ドラゴンが言ってる。本物の英雄は君だって。
	en Toru… the dragon says that you're the real hero here.
	zh 彻……龙说，你才是真正的英雄。
	tw 徹……龍說，你才是真正的英雄。
	es Toru… el dragón dice que el verdadero héroe eres tú.
CHAR_TALK toru Smile LobbyAffirm,VN01
	ko 용한테 꼭꼭 씹어 먹으라고 해.
	ja よく噛んで食べろって伝えてくれ。
	en Tell the dragon to chew.
	zh 告诉龙，要细嚼慢咽。
	tw 告訴龍，要細嚼慢嚥。
	es Dile al dragón que mastique.

TALK_OUT
BGM_STOP time=0.8
EFF_STOP joy
GROUP_START
CHAR_FADE kai FADE_OUT time=0.4
CHAR_FADE toru FADE_OUT time=0.4
BG_LOAD FADE_OUT time=0.8
GROUP_END
CLOSE
