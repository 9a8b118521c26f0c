# Hana and Sylva: a picnic in the woods.

SHOW
BGM_PLAY Sound/BGM/story_calm.ogg
BG_LOAD FADE_IN Story/Background/Garden time=0.6
CHAR_LOAD hana 112_hana/112_hana
CHAR_LOAD sylva 105_sylva/105_sylva

CHAR_SET hana -1.1 body=VN01 face=Calm how=LEFT time=0.5
CHAR_TALK hana Smile VN05 voice=Sound/Fx/Voice/112_hana/12_lobby_greeting1.ogg
	ko 돗자리 다 폈어! 춤추면서 하니까 두 시간밖에 안 걸렸어.
	ja シート敷けたよ！　踊りながらだから、たったの二時間！
	en The picnic blanket is laid! I danced while I did it, so it only took two hours.
	zh 野餐垫铺好啦！边跳舞边铺，只花了两个小时。
	tw 野餐墊鋪好啦！邊跳舞邊鋪，只花了兩個小時。
	es ¡Ya está el mantel! Lo he puesto bailando, así que solo he tardado dos horas.
CHAR_SET sylva 1.1 body=VN01 face=Calm how=RIGHT time=0.5
CHAR_TALK sylva Sad VN04 voice=Sound/Fx/Voice/105_sylva/18_lobby_greeting1.ogg
	ko 아직 못 먹어. 도토리 7호가 안 돌아왔어. 화살인데, 겁이 많아.
	ja まだ食べられない。どんぐり七号が帰ってこないの。矢なんだけど、こわがりで。
	en I can't eat yet. Acorn the Seventh hasn't come home. He's an arrow, and he's shy.
	zh 还不能吃。橡子七号没回来。它是一支箭，胆子很小。
	tw 還不能吃。橡子七號沒回來。它是一支箭，膽子很小。
	es Aún no puedo comer. Bellota Séptima no ha vuelto. Es una flecha, y es tímida.
SEL_TALK dance,basket

BRANCH dance
	ko 하나, 바람을 일으켜 봐.
	ja ハナ、風を起こしてみて。
	en Hana, dance up a breeze.
	zh 小花，跳支舞扇点风吧。
	tw 小花，跳支舞搧點風吧。
	es Hana, levanta algo de viento.
SE_PLAY Sound/Fx/Battle/Common/swing.ogg
CHAR_ROT hana 540 time=0.8
CHAR_ROT hana 180
CHAR_TALK hana Surprise VN02
	ko 나무에서 떨어졌어! 3호랑 5호도 같이!
	ja 木から落ちてきた！　三号と五号もいっしょ！
	en He's dropped out of the tree! With the Third and the Fifth!
	zh 从树上掉下来了！三号和五号也在！
	tw 從樹上掉下來了！三號和五號也在！
	es ¡Se ha caído del árbol! ¡Con la Tercera y la Quinta!

BRANCH basket
	ko 저 경단 꼬치, 깃털이 달렸는데?
	ja その団子の串、羽がついてない？
	en Why has that dumpling skewer got feathers?
	zh 那根丸子签上怎么有羽毛？
	tw 那根丸子籤上怎麼有羽毛？
	es ¿Por qué tiene plumas esa brocheta?
CHAR_EMOTION hana em_sweat
CHAR_TALK hana Shy VN04
	ko 어쩐지 꼬치가 날아와서 편하다 했어.
	ja どうりで。串が飛んできて便利だと思った。
	en I did think it was handy, a skewer flying in like that.
	zh 我还想呢，签子自己飞过来可真方便。
	tw 我還想呢，籤子自己飛過來可真方便。
	es Ya decía yo que era muy práctico que llegara volando.
CHAR_EMOTION hana em_sweat off
JOIN

EFF_PLAY joy Effect/Story/Sparkle at=280,90,0
CHAR_TALK sylva Smile VN05 voice=Sound/Fx/Voice/105_sylva/18_lobby_greeting2.ogg
	ko 7호! 먼저 소풍 와 있었구나. 이제 다 모였다. 잘 먹겠습니다!
	ja 七号！　先にピクニックに来てたんだね。これで全員。いただきます！
	en Seventh! You came to the picnic ahead of me. Now we're all here. Let's eat!
	zh 七号！原来你先来野餐了。这下到齐了，开动吧！
	tw 七號！原來你先來野餐了。這下到齊了，開動吧！
	es ¡Séptima! Has llegado a la merienda antes que yo. Ya estamos todos. ¡A comer!
CHAR_TALK hana Smile LobbyAffirm,VN01
	ko 잠깐, 차부터 따를게. 짧은 춤이야. 해 지기 전엔 끝나!
	ja 待って、先にお茶をいれるね。短い踊りだから、日暮れまでには終わるよ！
	en Wait, I'll just pour the tea. It's a short dance. We'll be done by sunset!
	zh 等等，我先倒茶。这支舞很短，日落前就能跳完！
	tw 等等，我先倒茶。這支舞很短，日落前就能跳完！
	es Espera, que sirvo el té. Es un baile corto. ¡Acabamos antes del anochecer!

TALK_OUT
BGM_STOP time=0.8
EFF_STOP joy
GROUP_START
CHAR_FADE hana FADE_OUT time=0.4
CHAR_FADE sylva FADE_OUT time=0.4
BG_LOAD FADE_OUT time=0.8
GROUP_END
CLOSE
