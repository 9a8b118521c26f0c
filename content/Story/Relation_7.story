# Kai and Haru: thirty puddings ran away, and one is missing.

SHOW
BGM_PLAY Sound/BGM/story_calm.ogg
BG_LOAD FADE_IN Story/Background/StoreroomNight time=0.6
CHAR_LOAD haru 113_haru/113_haru
CHAR_LOAD kai 106_kai/106_kai

CHAR_SET haru -1.1 body=VN01 face=Serious how=LEFT time=0.5
CHAR_SET kai 1.1 body=VN01 face=Calm how=RIGHT time=0.5
CHAR_TALK haru Serious VN03 voice=Sound/Fx/Voice/113_haru/4_lobby_greeting3.ogg
	ko 푸딩 서른 개가 도망쳤어. 돌아온 건 스물아홉 개. 두 번 셌어.
	ja プリンが三十個逃げた。戻ったのは二十九個。二回数えた。
	en Thirty puddings ran away. Twenty-nine are back. I counted twice.
	zh 三十个布丁逃走了，回来的是二十九个。我数了两遍。
	tw 三十個布丁逃走了，回來的是二十九個。我數了兩遍。
	es Se escaparon treinta flanes. Han vuelto veintinueve. Los he contado dos veces.
CHAR_TALK kai Surprise VN02
	ko 수수께끼군! 수비대가 조사할게. 아주 꼼꼼하게.
	ja 謎だな！　警備隊が調べよう。すみずみまで。
	en A mystery! The guard will look into it. Thoroughly.
	zh 真是个谜！卫队会调查的，彻彻底底地。
	tw 真是個謎！衛隊會調查的，徹徹底底地。
	es ¡Un misterio! La guardia lo investigará. A fondo.
MOVE_TO haru -0.5 time=0.5
CHAR_TALK haru Serious VN02
	ko 그 수비대 망토에 캐러멜이 묻었는데.
	ja その警備隊のマントに、カラメルがついてるけど。
	en The guard has caramel on his cape.
	zh 可卫队的披风上沾着焦糖。
	tw 可是衛隊的披風上沾著焦糖。
	es La guardia tiene caramelo en la capa.
CHAR_EMOTION kai emotion_shy
CHAR_TALK kai Shy VN04
	ko ……증거야. 보전하고 있었어.
	ja ……証拠だ。保全していたんだ。
	en …That's evidence. I was preserving it.
	zh ……这是证据。我在保全它。
	tw ……這是證據。我在保全它。
	es …Es una prueba. La estaba conservando.
CHAR_TALK haru Sad VN04
	ko 하나만 대답해. ……맛은 어땠어?
	ja ひとつだけ教えて。……味はどうだった？
	en Just tell me one thing. …How did it taste?
	zh 只回答我一个问题。……味道怎么样？
	tw 只回答我一個問題。……味道怎麼樣？
	es Dime solo una cosa. …¿Qué tal estaba?
CHAR_TALK kai Smile VN05
	ko 지금까지 체포한 것 중에 최고였어.
	ja 今まで逮捕した中で、最高だった。
	en The best I have ever arrested.
	zh 是我逮捕过的犯人里最好吃的。
	tw 是我逮捕過的犯人裡最好吃的。
	es El mejor que he detenido nunca.
EFF_PLAY joy Effect/Story/Sparkle at=-140,90,0
CHAR_TALK haru Smile LobbyAffirm,VN01 voice=Sound/Fx/Voice/113_haru/4_lobby_greeting2.ogg
	ko 그럼 내일은 서른한 개다. 하나는 수비대 몫이야.
	ja じゃあ、明日は三十一個だ。一個は警備隊の分。
	en Thirty-one tomorrow, then. One is for the guard.
	zh 那明天做三十一个。多的那个归卫队。
	tw 那明天做三十一個。多的那個歸衛隊。
	es Pues mañana, treinta y uno. Uno es para la guardia.

TALK_OUT
BGM_STOP time=0.8
EFF_STOP joy
GROUP_START
CHAR_FADE kai FADE_OUT time=0.4
CHAR_FADE haru FADE_OUT time=0.4
BG_LOAD FADE_OUT time=0.8
GROUP_END
CLOSE
