# Chapter 3, epilogue: Gin sings.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/Tower time=0.6
CHAR_LOAD guardian 301_bellguard/301_bellguard_sleepy
CHAR_LOAD momo 109_momo/109_momo
CHAR_LOAD gin 108_gin/108_gin
CHAR_LOAD kai 106_kai/106_kai

CHAR_SCALE guardian 0.62
CHAR_SET guardian 0.25 how=HEIGHT
CHAR_FADE guardian FADE_IN 0 time=0.6
CHAR_TALK
	ko 수호자의 불빛이 촛불처럼 꺼졌다. 그는 더듬더듬 잠모자를 찾아 썼다.
	ja 番人の火は、ろうそくのように消えた。番人は手さぐりで、ナイトキャップをかぶった。
	en The guardian's fire went out like a candle. He felt for his nightcap, and put it on.
	zh 守卫身上的火像蜡烛一样熄了。他摸到睡帽，戴在头上。
	tw 守衛身上的火像蠟燭一樣熄了。他摸到睡帽，戴在頭上。
	es El fuego del guardián se apagó como una vela. Buscó a tientas su gorro de dormir y se lo puso.
CHAR_TALK guardian
	ko 피곤하다. 그런데 자장가가 없다. 삼백 년째 없다.
	ja 疲れた。だが子守歌がない。三百年、ずっとない。
	en I am tired now. But there is no lullaby. There has been none for three hundred years.
	zh 我累了。可是没有摇篮曲。三百年没人唱过了。
	tw 我累了。可是沒有搖籃曲。三百年沒人唱過了。
	es Ya estoy cansado. Pero no hay nana. Hace trescientos años que no la hay.
SEL_TALK kai,momo,me

BRANCH kai
	ko 카이, 불러 봐.
	ja カイ、歌って。
	en Kai, you sing.
	zh 凯，你来唱。
	tw 凱，你來唱。
	es Canta tú, Kai.
CHAR_SET kai -1.7 body=VN01 face=Calm how=LEFT time=0.5
SHAKE_BG TALK 8 time=0.5 next=NONE
CHAR_TALK kai Angry VN05 voice=Sound/Fx/Voice/106_kai/1_lobby_greeting2.ogg
	ko 잘 자라아! 돌겨어억!
	ja ねんねんころりー！　突撃ーっ！
	en HUSH, LITTLE GUARDIAN! CHAAARGE!
	zh 快快睡吧——！冲啊——！
	tw 快快睡吧——！衝啊——！
	es ¡DUÉRMETE, NIÑO! ¡A LA CARGA!
CHAR_FADE kai FADE_OUT time=0.3

BRANCH momo
	ko 모모, 책 읽어 줘.
	ja モモ、本を読んであげて。
	en Momo, read to him.
	zh 桃桃，给他念书吧。
	tw 桃桃，給他念書吧。
	es Momo, léele algo.
CHAR_SET momo -1.7 body=VN01 face=Calm how=LEFT time=0.5
CHAR_TALK momo Sad VN04 voice=Sound/Fx/Voice/109_momo/2_lobby_greeting1.ogg
	ko “제1장, 주사기.” ……못 읽겠어, 너무 무서워!
	ja 「第一章、注射器」……だめ、こわくて読めない！
	en “Chapter one: the syringe.” …I can't, it's too scary!
	zh “第一章，注射器。”……不行，太可怕了！
	tw 「第一章，注射器。」……不行，太可怕了！
	es «Capítulo uno: la jeringuilla». …¡No puedo, da mucho miedo!
CHAR_FADE momo FADE_OUT time=0.3

BRANCH me
	ko 내가 부를게.
	ja 私が歌おう。
	en I'll sing.
	zh 我来唱。
	tw 我來唱。
	es Canto yo.
CHAR_TALK guardian
	ko ……고맙다. 이제 잠이 완전히 깼다.
	ja ……ありがとう。すっかり目が覚めた。
	en …Thank you. Now I am wide awake.
	zh ……谢谢。现在我彻底清醒了。
	tw ……謝謝。現在我徹底清醒了。
	es …Gracias. Ahora estoy del todo despierto.
JOIN

TALK_OUT
BGM_STOP time=1
CHAR_SET gin 1.7 body=VN01 face=Calm how=RIGHT time=0.5
CHAR_FACE_LOAD gin "Blink 100, MouthO 40" time=0.5
SE_PLAY Sound/Fx/Battle/Common/heal.ogg 0.7 how=FADE_IN repeat=LOOP time=1 next=TIME
EFF_PLAY song Effect/Story/Sparkle at=400,120,0
CHAR_TALK gin
	ko ……♪
	ja ……♪
	en ……♪
	zh ……♪
	tw ……♪
	es ……♪
SE_STOP FADE_OUT time=0.6
EFF_STOP song
EFF_PLAY nap Effect/Story/Sleep at=110,190,0
POST_COLOR 0.8,0.8,1
CHAR_TALK
	ko 가사는 “……”뿐이었다. 수호자는 2절이 끝나기도 전에 잠들었다.
	ja 歌詞は「……」だけだった。番人は二番の途中で眠りに落ちた。
	en The words were only “……”. The guardian was asleep before the second verse.
	zh 歌词只有“……”。还没唱到第二段，守卫就睡着了。
	tw 歌詞只有「……」。還沒唱到第二段，守衛就睡著了。
	es La letra era solo «……». El guardián se durmió antes de la segunda estrofa.
EFF_STOP nap
BG_LOAD COLOR Story/Background/Yard flash=1,0.97,0.88 time=1.6
BGM_PLAY Sound/BGM/story_calm.ogg
CHAR_SET kai -1.1 body=VN01 face=Calm how=LEFT time=0.5
CHAR_SET momo 1.1 body=VN01 face=Calm how=RIGHT time=0.5
CHAR_TALK momo Smile VN05 voice=Sound/Fx/Voice/109_momo/2_lobby_greeting3.ogg
	ko 조용하네요! 수고하셨어요, 코치님. 이제 아무것도 안 깨어나요.
	ja 静かですね！　おつかれさまでした、コーチ。もう何も起きてきませんよ。
	en It's so quiet! Well done, Coach. Nothing is going to wake up now.
	zh 好安静！辛苦了，教练。再也不会有东西醒过来了。
	tw 好安靜！辛苦了，教練。再也不會有東西醒過來了。
	es ¡Qué silencio! Buen trabajo, profe. Ya no se despertará nada.
CHAR_TALK momo Surprise VN02
	ko 참, 수호자 잠모자 밑에 “도전” 초대장이 있었어요. 전부 코치님 이름이 적혀 있어요!
	ja そうだ、番人のナイトキャップの下にこれが。「挑戦」への招待状です。全部にコーチの名前が書いてあります！
	en Oh, and these were under his nightcap: invitations to the Challenge, with your name on every one!
	zh 对了，守卫的睡帽下面有这个。是“挑战”的邀请函，每张都写着教练的名字！
	tw 對了，守衛的睡帽下面有這個。是「挑戰」的邀請函，每張都寫著教練的名字！
	es ¡Ah, y esto estaba bajo su gorro de dormir! Son invitaciones al Desafío, ¡todas con tu nombre!
CHAR_TALK kai Smile VN02
	ko 그럼 점심 종 치러 갈게요! ……왜 다들 그렇게 봐요?
	ja じゃあ昼の鐘を鳴らしてきます！　……あれ、なんでみんな、そんな顔を？
	en Great, I'll go and ring the bell for lunch! …Why is everybody looking at me?
	zh 那我去敲午饭钟啦！……大家怎么都这样看着我？
	tw 那我去敲午餐鐘啦！……大家怎麼都這樣看著我？
	es ¡Genial, voy a tocar la campana para comer! …¿Por qué me miráis así?
CHAR_TALK momo Smile VN04
	ko 끝! ……누가 또 종을 치기 전까지는요.
	ja おしまい！　……次に誰かが鐘を鳴らすまでは。
	en The end! …Until somebody rings a bell again.
	zh 剧终！……直到又有人去敲钟为止。
	tw 劇終！……直到又有人去敲鐘為止。
	es ¡Fin! …Hasta que alguien vuelva a tocar una campana.

TALK_OUT
BGM_STOP time=0.8
GROUP_START
CHAR_FADE momo FADE_OUT time=0.4
CHAR_FADE kai FADE_OUT time=0.4
BG_LOAD FADE_OUT time=0.8
GROUP_END
CLOSE
