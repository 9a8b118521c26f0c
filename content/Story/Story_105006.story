# Chapter 5, epilogue: everybody is fed, and the last guest comes.

SHOW
BGM_PLAY Sound/BGM/story_calm.ogg
BG_LOAD FADE_IN Story/Background/Kitchen time=0.6
CHAR_LOAD stove 303_stove/303_stove
CHAR_LOAD akane 101_akane/101_akane
CHAR_LOAD gin 108_gin/108_gin
CHAR_LOAD momo 109_momo/109_momo
CHAR_LOAD toru 110_toru/110_toru

CHAR_TALK
	ko 화덕 할머니가 앉았다. 백 년 만에 처음으로.
	ja かまどばあやが腰を下ろした。百年ぶりに。
	en Granny Stove sat down. It was the first time in a hundred years.
	zh 炉灶婆婆坐了下来。一百年来头一次。
	tw 爐灶婆婆坐了下來。一百年來頭一次。
	es La Abuela Fogón se sentó. Por primera vez en cien años.
CHAR_SCALE stove 0.58
CHAR_SET stove 0.62 how=HEIGHT
CHAR_SET stove 0 body=DieIdle
CHAR_FADE stove FADE_IN 0 time=0.6
CHAR_SET akane -1.7 body=VN01 face=Calm how=LEFT time=0.5
CHAR_TALK akane Smile VN05 voice=Sound/Fx/Voice/101_akane/7_lobby_greeting3.ogg
	ko 접시 사백한 개, 설거지 끝! 남긴 음식, 없음!
	ja お皿四百一枚、洗い終わりました！　お残し、なし！
	en Four hundred and one plates, washed and dried! Leftovers: none!
	zh 四百零一个盘子，全部洗完！剩饭：没有！
	tw 四百零一個盤子，全部洗完！剩飯：沒有！
	es ¡Cuatrocientos un platos, lavados y secos! Sobras: ¡ninguna!
CHAR_TALK stove
	ko 그래서, 코치님. 맛은 어땠니?
	ja それで、コーチ。お味はどうだった？
	en And, Coach? How was it?
	zh 那么，教练，味道怎么样？
	tw 那麼，教練，味道怎麼樣？
	es ¿Y bien, profe? ¿Qué tal estaba?
SEL_TALK more,salt,gin

BRANCH more
	ko 한 그릇 더요.
	ja おかわり。
	en Seconds, please.
	zh 再来一碗。
	tw 再來一碗。
	es Repito.
CHAR_TALK akane Panic VN04
	ko 코치님! 방금 다 닦았는데요!
	ja コーチ！　今、拭き終わったところです！
	en Coach! I have only just dried them!
	zh 教练！我刚擦干净！
	tw 教練！我剛擦乾淨！
	es ¡Profe! ¡Acabo de secarlos!

BRANCH salt
	ko 소금이 조금 모자라요.
	ja 塩が少し足りません。
	en It could do with some salt.
	zh 淡了点。
	tw 有點淡。
	es Le falta un poco de sal.
BGM_STOP time=0.2
DELAY 0.8
CHAR_TALK stove
	ko ……백 년 만에, 드디어 맛을 아는 사람이 왔구나.
	ja ……百年かかって、やっと味のわかる人が来たねえ。
	en …A hundred years, and at last somebody who can taste.
	zh ……一百年了，总算来了个懂味道的人。
	tw ……一百年了，總算來了個懂味道的人。
	es …Cien años, y por fin alguien con paladar.

BRANCH gin
	ko 긴한테 물어보세요.
	ja ギンに聞いてください。
	en Ask Gin.
	zh 问问银吧。
	tw 問問銀吧。
	es Pregunta a Gin.
CHAR_SET gin 1.7 body=VN01 face=Calm how=RIGHT time=0.5
CHAR_TALK gin Smile VN01
	ko ……
	ja ……
	en ……
	zh ……
	tw ……
	es ……
CHAR_TALK stove
	ko 어머, 말도 참 예쁘게 하네.
	ja おやまあ、口がうまいこと。
	en Flatterer.
	zh 哎哟，嘴真甜。
	tw 哎喲，嘴真甜。
	es Zalamero.
CHAR_FADE gin FADE_OUT time=0.3
JOIN

BGM_PLAY Sound/BGM/story_calm.ogg
CHAR_TALK stove
	ko 이건 싸 줄 테니 가져가렴. 초대장이란다. 하나는 샌드위치고.
	ja これは包んでおいたから、持ってお帰り。招待状だよ。一つはサンドイッチ。
	en I've wrapped these for you to take home. They are invitations. One is a sandwich.
	zh 这些给你包好了，带回去吧。是邀请函。其中一个是三明治。
	tw 這些給你包好了，帶回去吧。是邀請函。其中一個是三明治。
	es Te he envuelto esto para llevar. Son invitaciones. Una es un bocadillo.
CHAR_FADE akane FADE_OUT time=0.4
CHAR_SET momo -1.7 body=VN01 face=Calm how=LEFT time=0.5
CHAR_SET toru 1.7 body=VN01 face=Calm how=RIGHT time=0.5
CHAR_TALK momo Surprise VN02 voice=Sound/Fx/Voice/109_momo/2_lobby_greeting2.ogg
	ko 어? 자리가 하나 아직 차려져 있어요. 의자가 제 키보다 커요……
	ja あれ？　まだ一人分、席が用意してあります。椅子が私の背より高い……
	en Oh? One place is still laid. And the chair is taller than I am…
	zh 咦？还有一个位子摆着餐具。椅子比我还高……
	tw 咦？還有一個位子擺著餐具。椅子比我還高……
	es ¿Eh? Queda un sitio puesto. Y la silla es más alta que yo…
BGM_PLAY Sound/BGM/story_tense.ogg
CHAR_TALK stove
	ko 그 애는 늦은 게 아니야. 아직 안 온 거지.
	ja あの子は遅刻じゃないよ。まだ来ていないだけさ。
	en That one isn't late, dear. That one hasn't come yet.
	zh 那孩子不是迟到，只是还没来。
	tw 那孩子不是遲到，只是還沒來。
	es Ese no llega tarde, cielo. Es que aún no ha venido.
SE_PLAY Sound/Fx/Battle/Common/quake.ogg
SHAKE_BG ALL 0.6 time=0.5
CHAR_TALK toru Calm VN01
	ko 누가 교문을 두드려. 내가 나갈게.
	ja 誰かが正門をノックしてる。俺が出る。
	en Somebody is knocking at the gate. I'll go.
	zh 有人敲大门。我去开。
	tw 有人敲大門。我去開。
	es Llaman a la puerta principal. Voy yo.
CHAR_TALK toru Surprise VN02
	ko ……이상하네. 교문은 높이가 육 미터인데, 소리가 그 위에서 났어.
	ja ……おかしいな。門の高さは六メートル。音は、その上からした。
	en …That's odd. The gate is six metres high. The knock came from above it.
	zh ……奇怪。大门有六米高，声音却是从上面传来的。
	tw ……奇怪。大門有六公尺高，聲音卻是從上面傳來的。
	es …Qué raro. La puerta mide seis metros, y el golpe ha sonado más arriba.
CHAR_TALK stove
	ko 이제 다 모였네. 머리 조심하라고 전해 주렴.
	ja これで全員そろったね。頭に気をつけるよう、言っておやり。
	en Then that's everybody. Tell him to mind his head.
	zh 这下人齐了。叫他小心别撞到头。
	tw 這下人齊了。叫他小心別撞到頭。
	es Pues ya estamos todos. Dile que cuidado con la cabeza.
SE_PLAY Sound/Fx/Battle/Common/quake.ogg
SHAKE_BG ALL 0.6 time=0.5
BGM_PLAY Sound/BGM/story_calm.ogg
CHAR_TALK momo Smile VN01
	ko 삽으로 드시고 계세요…… 아주 얌전하게요.
	ja シャベルで食べてます……とってもお行儀よく。
	en He is eating with a shovel… Very politely.
	zh 他在用铲子吃饭……吃得可斯文了。
	tw 他在用鏟子吃飯……吃得很斯文呢。
	es Come con una pala… Con muy buenos modales.
CHAR_FADE stove FADE_OUT time=0.6
CHAR_TALK
	ko 마지막 의자까지 찼다. 그날 밤 화덕 할머니는 불을 끄고, 점심때까지 푹 잤다.
	ja 最後の椅子も埋まった。その夜、かまどばあやは火を落とし、昼までぐっすり眠った。
	en The last chair was taken. That night Granny Stove put out the fire, and slept until noon.
	zh 最后一把椅子也坐上了人。那天夜里，炉灶婆婆熄了火，一觉睡到中午。
	tw 最後一把椅子也坐上了人。那天夜裡，爐灶婆婆熄了火，一覺睡到中午。
	es La última silla quedó ocupada. Esa noche, la Abuela Fogón apagó el fuego y durmió hasta el mediodía.
CHAR_TALK momo Surprise VN02
	ko 그럼…… 아침밥은 누가 해요?
	ja じゃあ……朝ごはんは誰が作るんですか？
	en Then… who is making breakfast?
	zh 那……早饭谁来做？
	tw 那……早餐誰來做？
	es Entonces… ¿quién hace el desayuno?
CHAR_TALK toru Calm VN01
	ko 코치님. 접시가 사백두 개입니다.
	ja コーチ。四百二人分です。
	en Coach. Four hundred and two plates.
	zh 教练。四百零二份。
	tw 教練。四百零二份。
	es Profe. Cuatrocientos dos platos.

TALK_OUT
BGM_STOP time=0.8
GROUP_START
CHAR_FADE momo FADE_OUT time=0.4
CHAR_FADE toru FADE_OUT time=0.4
BG_LOAD FADE_OUT time=0.8
GROUP_END
CLOSE
