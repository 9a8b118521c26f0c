# The Pudding Festival, part 2: the ambassador is missing.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/YardDusk time=0.6
CHAR_LOAD toru 110_toru/110_toru
CHAR_LOAD kai 106_kai/106_kai
CHAR_LOAD pudding 201_pudding/201_pudding y=0.87

CHAR_SET kai -1.5 body=VN01 face=Calm how=LEFT time=0.5
CHAR_SET toru 1.5 body=VN01 face=Calm how=RIGHT time=0.5
CHAR_TALK toru Serious VN03 voice=Sound/Fx/Voice/110_toru/3_lobby_greeting3.ogg terms=6
	ko 폐회식인데 대사님이 없어졌어. 카이.
	ja 閉会式なのに大使がいない。カイ。
	en It's time for the closing ceremony and the ambassador is missing. Kai.
	zh 闭幕式到了，大使却不见了。凯。
	tw 閉幕式到了，大使卻不見了。凱。
	es Toca la clausura y el embajador ha desaparecido. Kai.
CHAR_EMOTION kai em_sweat
CHAR_TALK kai Panic VN02 voice=Sound/Fx/Voice/106_kai/1_lobby_greeting4.ogg
	ko 왜 날 봐? 이번엔 진짜 아니야! 하루 종일 당근만 먹었다고!
	ja なんで僕を見るの？　今回は本当に違う！　一日中にんじんしか食べてない！
	en Why look at me? It really wasn't me this time! I've had nothing but carrots all day!
	zh 看我干嘛？这次真的不是我！我一整天只吃了胡萝卜！
	tw 看我幹嘛？這次真的不是我！我一整天只吃了紅蘿蔔！
	es ¿Por qué me miras? ¡Esta vez no he sido yo! ¡Llevo todo el día a zanahorias!
CHAR_SHAKE kai 0.6 time=0.4
CHAR_TALK toru Surprise VN02
	ko 네 망토, 코 고는데.
	ja お前のマント、いびきかいてるぞ。
	en Your cape is snoring.
	zh 你的披风在打呼噜。
	tw 你的披風在打呼。
	es Tu capa está roncando.
CHAR_EMOTION kai em_sweat off
CHAR_SCALE pudding 0.05
CHAR_SET pudding 0 body=Idle01
SE_PLAY Sound/Fx/Battle/Common/splat.ogg
CHAR_SCALE pudding 0.6 time=0.25
CHAR_TALK pudding Smile
	ko 뿌이잉…… 뿌잉.
	ja ぷるぅん……ぷるん。
	en Boooing… boing.
	zh 啵——嘤……啵嘤。
	tw 啵——嚶……啵嚶。
	es Boooing… boing.
CHAR_TALK toru Smile LobbyAffirm,VN01
	ko 학원에서 제일 안전한 곳 같았대. 영웅의 망토라서.
	ja 学園で一番安全な場所だと思ったそうだ。英雄のマントだから。
	en He says that it looked like the safest place in the academy. A hero's cape.
	zh 他说，英雄的披风，应该是全学院最安全的地方。
	tw 他說，英雄的披風，應該是全學院最安全的地方。
	es Dice que le pareció el lugar más seguro de la academia. La capa de un héroe.
BG_LOAD CHANGE Story/Background/YardNight way=CROSS time=1.2
CHAR_EMOTION kai emotion_shy
CHAR_TALK kai Shy VN05
	ko 영웅……! 결심했어. 다시는 푸딩을 안 먹을 거야. 자정까지는.
	ja 英雄……！　決めた。もう二度とプリンは食べない。真夜中までは。
	en A hero…! That settles it. I shall never eat pudding again. Until midnight.
	zh 英雄……！我决定了，再也不吃布丁！……到今晚十二点为止。
	tw 英雄……！我決定了，再也不吃布丁！……到今晚十二點為止。
	es ¡Un héroe…! Decidido: no volveré a comer flan. Hasta medianoche.

TALK_OUT
BGM_STOP time=0.8
GROUP_START
CHAR_FADE toru FADE_OUT time=0.4
CHAR_FADE kai FADE_OUT time=0.4
CHAR_FADE pudding FADE_OUT time=0.4
BG_LOAD FADE_OUT time=0.8
GROUP_END
CLOSE
