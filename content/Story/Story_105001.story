# Chapter 5, prologue: a recipe comes home, and the stove lights itself.

SHOW
BGM_PLAY Sound/BGM/story_calm.ogg
BG_LOAD FADE_IN Story/Background/KitchenNight time=0.6
CHAR_LOAD yoru 107_yoru/107_yoru
CHAR_LOAD toru 110_toru/110_toru
CHAR_LOAD kai 106_kai/106_kai
CHAR_LOAD stove 303_stove/303_stove
CHAR_LOAD cook 201_pudding/201_pudding_cook y=0.87

CHAR_TALK
	ko 한밤의 주방. 요리법 한 장이 집에 돌아왔다. 백 년 늦게.
	ja 真夜中の厨房。一枚のレシピが、うちに帰ってきた。百年遅れで。
	en The kitchen, at midnight. A recipe came home, a hundred years late.
	zh 午夜的厨房。一张食谱回家了，晚了一百年。
	tw 午夜的廚房。一張食譜回家了，晚了一百年。
	es La cocina, a medianoche. Una receta volvió a casa con cien años de retraso.
GROUP_START
CHAR_SET yoru -1.7 body=VN01 face=Calm how=LEFT time=0.5
CHAR_SET toru 1.7 body=VN01 face=Calm how=RIGHT time=0.5
GROUP_END
CHAR_TALK yoru Calm VN02 voice=Sound/Fx/Voice/107_yoru/54_lobby_greeting2.ogg
	ko 속달이야. 여기 사인할 사람?
	ja 速達だよ。サインは誰がくれるの？
	en Express delivery. Who signs for it?
	zh 加急件。谁来签收？
	tw 限時信。誰來簽收？
	es Correo urgente. ¿Quién firma?
CHAR_TALK toru Serious VN03
	ko 아무도. 주방은 열 시에 닫았어.
	ja 誰も。厨房は十時に閉めた。
	en Nobody. The kitchen closed at ten.
	zh 没人。厨房十点就关门了。
	tw 沒人。廚房十點就關門了。
	es Nadie. La cocina cerró a las diez.
BGM_PLAY Sound/BGM/story_tense.ogg
SE_PLAY Sound/Fx/Battle/Common/burn.ogg
SHAKE_BG BG 0.5 time=0.6
BG_LOAD CHANGE Story/Background/Kitchen way=CROSS time=0.5
CHAR_SCALE stove 0.52
CHAR_SET stove 0.25 how=HEIGHT
CHAR_FADE stove FADE_IN 0 time=0.6
CHAR_TALK stove
	ko 내가 하마. 물은 백 년 전부터 올려 뒀단다.
	ja わたしがするよ。お湯なら、百年前から沸かしてある。
	en I will, dear. I put the water on a hundred years ago.
	zh 我来签。水一百年前就烧上了。
	tw 我來簽。水一百年前就開始燒了。
	es Yo misma, cielo. Puse el agua hace cien años.
CHAR_TALK stove
	ko 어디 보자…… “점심에 늦은 적 있는 모두를 위한 수프.”
	ja どれどれ……「お昼に遅れたことのある、みんなのためのスープ」。
	en Let me see… “Soup for everybody who was ever late for lunch.”
	zh 我看看……“献给每一个午饭迟到过的人的汤。”
	tw 我看看……「獻給每一個午餐遲到過的人的湯。」
	es Veamos… «Sopa para todo el que alguna vez llegó tarde a comer».
CHAR_TALK toru Surprise VN02
	ko 백 년 치면…… 전교생인데.
	ja 百年分だと……全校生徒だぞ。
	en In a hundred years, that makes… everybody.
	zh 一百年算下来……那就是全校了。
	tw 一百年算下來……那就是全校了。
	es En cien años, eso son… todos.
CHAR_FADE yoru FADE_OUT time=0.3
BGM_PLAY Sound/BGM/story_funny.ogg
CHAR_SET kai -1.7 body=VN01 face=Surprise how=LEFT time=0.4
CHAR_TALK kai Panic VN05 voice=Sound/Fx/Voice/106_kai/1_lobby_greeting3.ogg
	ko 수프 냄새다! 저 늦었어요?
	ja スープのにおい！　遅刻ですか？
	en I smell soup! Am I late?
	zh 有汤的味道！我迟到了吗？
	tw 有湯的味道！我遲到了嗎？
	es ¡Huele a sopa! ¿Llego tarde?
CHAR_TALK stove
	ko 마흔한 번. 명단 맨 위에 있단다, 아가.
	ja 四十一回。名簿のいちばん上だよ、坊や。
	en Forty-one times. You are at the top of the list, dear.
	zh 四十一次。孩子，你排在名单第一个。
	tw 四十一次。孩子，你排在名單第一個。
	es Cuarenta y una veces. Encabezas la lista, cielo.
CHAR_EMOTION kai em_sweat
CHAR_TALK stove
	ko 그리고 코치님. 이렇게 말라서야. 배고프지?
	ja それからコーチ。こんなにやせて。おなかがすいたろう？
	en And you, Coach. Nothing but skin and bones. Hungry?
	zh 还有教练，瘦成这样。饿了吧？
	tw 還有教練，瘦成這樣。餓了吧？
	es Y tú, profe, en los huesos. ¿Hay hambre?
SEL_TALK full,small

BRANCH full
	ko 저녁은 먹었어요.
	ja 夕食は済ませました。
	en I've had my supper.
	zh 我吃过晚饭了。
	tw 我吃過晚餐了。
	es Ya he cenado.
CHAR_SHAKE stove 0.6 time=0.4
CHAR_TALK stove
	ko 그건 간식이었고.
	ja それは、おやつだよ。
	en That was a snack.
	zh 那叫点心。
	tw 那叫點心。
	es Eso era un tentempié.

BRANCH small
	ko 조금만 주세요.
	ja 少しだけください。
	en Just a small portion, please.
	zh 来一点点就好。
	tw 來一點點就好。
	es Una ración pequeña, por favor.
CHAR_TALK stove
	ko “조금”? 요리법에는 그런 말이 없구나.
	ja 「少し」？　レシピにそんな言葉はないねえ。
	en “Small”? That word is not in the recipe.
	zh “一点点”？食谱里没有这个词。
	tw 「一點點」？食譜裡沒有這個詞。
	es ¿«Pequeña»? Esa palabra no sale en la receta.
JOIN

CHAR_FADE stove FADE_OUT time=0.4
CHAR_SCALE cook 0.05
CHAR_SET cook 0 body=Idle01
SE_PLAY Sound/Fx/Battle/Common/splat.ogg
CHAR_SCALE cook 0.6 time=0.25
CHAR_TALK cook Smile terms=3
	ko 뿌잉!
	ja ぷるん！
	en Boing!
	zh 啵嘤！
	tw 啵嚶！
	es ¡Boing!
CHAR_TALK toru Calm VN01
	ko 푸딩들이 돌아왔어. 자원봉사래. 모자까지 썼네.
	ja プリンたちが帰ってきた。手伝うそうだ。帽子までかぶってる。
	en The puddings are back. As volunteers. They've got hats.
	zh 布丁们回来了。说是来当志愿者的，还戴了帽子。
	tw 布丁們回來了。說是來當志工的，還戴了帽子。
	es Han vuelto los flanes. De voluntarios. Llevan gorro.
CHAR_TALK kai Shy VN04
	ko 저 녀석, 왜 나만 쳐다보지? ……아, 바닐라 맛 친구구나.
	ja あいつ、なんで僕ばっかり見るんだ？　……あ、バニラ味の友だちか。
	en Why does that one keep looking at me? …Oh. A friend of the vanilla one.
	zh 那家伙干吗老盯着我？……啊，是香草味的朋友。
	tw 那傢伙幹嘛老盯著我？……啊，是香草味的朋友。
	es ¿Por qué ese no deja de mirarme? …Ah. Un amigo del de vainilla.
SE_PLAY Sound/Fx/Battle/Common/quake.ogg
SHAKE_BG ALL 0.8 time=0.6
CHAR_TALK toru Serious VN03
	ko 냄비가 끓습니다. 이대로면 아침엔 수프가 교문까지 옵니다. 모자 쓴 놈부터 막읍시다, 코치님.
	ja 鍋が沸きます。このままでは、朝にはスープが正門まで来ます。帽子のやつから止めましょう、コーチ。
	en It's coming to the boil. By breakfast the soup will be at the gate. Let's stop the ones in hats first, Coach.
	zh 锅要开了。照这样，早上汤就漫到大门口了。教练，先拦住戴帽子的。
	tw 鍋要開了。照這樣，早上湯就漫到大門口了。教練，先攔住戴帽子的。
	es Está a punto de hervir. A la hora del desayuno, la sopa llegará a la puerta. Primero, los del gorro, profe.

TALK_OUT
BGM_STOP time=0.8
GROUP_START
CHAR_FADE kai FADE_OUT time=0.4
CHAR_FADE toru FADE_OUT time=0.4
CHAR_FADE cook FADE_OUT time=0.4
BG_LOAD FADE_OUT time=0.8
GROUP_END
CLOSE
