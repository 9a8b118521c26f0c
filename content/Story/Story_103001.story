# Chapter 3, prologue: the guardian cannot sleep.

SHOW
CHAR_LOAD lumi 102_lumi/102_lumi
CHAR_LOAD yoru 107_yoru/107_yoru
CHAR_LOAD guardian 301_bellguard/301_bellguard_sleepy
BGM_PLAY Sound/BGM/story_calm.ogg
CHAR_TALK
	ko 코치는 테라스에서 잠깐 눈을 붙였다. 정말 잠깐이었다.
	ja コーチはテラスで少しだけ目を閉じた。本当に少しだけ。
	en The coach had dozed off on the terrace. Only for a moment.
	zh 教练在露台上打了个盹。真的只是一小会儿。
	tw 教練在露臺上打了個盹。真的只是一小會兒。
	es Una cabezadita en la terraza. Solo un momento.
BG_LOAD ADD Story/Background/Terrace
GROUP_START
BG_LOAD CHANGE Story/Background/Terrace
CHAR_SET lumi -1.1 body=VN01 face=Calm
CHAR_SET yoru 1.1 body=VN02 face=Calm
EYE_EFFECT OPEN time=1.2
GROUP_END
CHAR_TALK yoru Smile voice=Sound/Fx/Voice/107_yoru/54_lobby_greeting1.ogg
	ko 코치, 속달이야. 보낸 이는 찻주전자. “살려 줘”래.
	ja コーチ、速達だよ。差出人はティーポット。「たすけて」だって。
	en Express letter, Coach. It's from the teapot. It says “help”.
	zh 教练，加急信。茶壶寄来的，上面写着“救命”。
	tw 教練，限時信。茶壺寄來的，上面寫著「救命」。
	es Carta urgente, profe. Es de la tetera. Dice «socorro».
SE_PLAY Sound/Fx/Battle/Common/bell.ogg
EFF_PLAY toll Effect/Story/Toll how=SCREEN_UP
SHAKE_BG BG 0.5 time=0.8
CHAR_TALK lumi Sad LobbyIdleRnd01,VN01 voice=Sound/Fx/Voice/102_lumi/19_lobby_greeting1.ogg
	ko 또 울렸어…… 이젠 베개까지 깨어나서 도망갔어.
	ja また鳴りました……とうとう枕まで起きて、逃げちゃいました。
	en There it goes again… Even my pillow has woken up and left me.
	zh 又响了……连我的枕头都醒过来跑掉了。
	tw 又響了……連我的枕頭都醒過來跑掉了。
	es Otra vez… Hasta mi almohada se ha despertado y me ha dejado.
CHAR_TALK lumi Serious VN02 terms=5,1
	ko 별들이 그러는데, [D6F54A]종탑[-]의 수호자가 하품할 때마다 종이 울린대.
	ja 星が言うには、[D6F54A]鐘塔[-]の番人があくびするたびに、鐘が鳴るそうです。
	en The stars say that the bell rings whenever the guardian of the [D6F54A]Bell Tower[-] yawns.
	zh 星星说，[D6F54A]钟楼[-]的守卫每打一次哈欠，钟就响一次。
	tw 星星說，[D6F54A]鐘樓[-]的守衛每打一次哈欠，鐘就響一次。
	es Las estrellas dicen que la campana suena cada vez que bosteza el guardián del [D6F54A]Campanario[-].
BGM_PLAY Sound/BGM/story_tense.ogg
BG_LOAD ROTATE Story/Background/Tower time=2
BG_INGAME_CAMERA 0,1.25,-10,0,0,0,40
CHAR_SCALE guardian 0.62
CHAR_SET guardian 0.25 how=HEIGHT
CHAR_FADE guardian FADE_IN 0 time=0.6
SE_PLAY Sound/Fx/Battle/Common/quake.ogg
SHAKE_BG ALL 1 time=0.7
CHAR_TALK guardian
	ko 후아아암. 양을 구백만 마리 셌다. 양들이 먼저 잠들었다.
	ja ふわああ。羊を九百万匹数えた。羊のほうが先に寝た。
	en Yaaawn. I have counted nine million sheep. The sheep fell asleep first.
	zh 哈啊——我数了九百万只羊。羊先睡着了。
	tw 哈啊——我數了九百萬隻羊。羊先睡著了。
	es Uaaah. He contado nueve millones de ovejas. Se durmieron ellas primero.
CHAR_SET yoru 1.7 body=VN01 face=Calm how=RIGHT time=0.5
CHAR_TALK yoru Smile VN05
	ko 실컷 놀아 주면 곯아떨어질 거야. 고양이는 그래. ……라고 들었어.
	ja たっぷり遊べば寝ちゃうよ。猫はそうだもん。……って聞いた。
	en Let's tire him out. It works on cats. …So I've heard.
	zh 陪他玩累了就会睡的。猫都是这样。……我听说的。
	tw 陪他玩累了就會睡的。貓都是這樣。……我聽說的。
	es Hay que cansarlo. Con los gatos funciona. …Eso me han dicho.
BG_LOAD MOVE Story/Background/Terrace way=LEFT_RIGHT time=1.2
GROUP_START
CHAR_SET lumi -1.1 body=VN01 face=Calm
CHAR_SET yoru 1.1 body=VN01 face=Calm
GROUP_END
CHAR_TALK yoru Serious VN03
	ko 하지만 찻주전자가 먼저야. 이 테라스에서 포위됐거든.
	ja でも、先にティーポットを助けよう。このテラスで囲まれてる。
	en But the teapot comes first. It's surrounded, right here on the terrace.
	zh 不过得先救茶壶。它就在这露台上，被包围了。
	tw 不過得先救茶壺。它就在這露臺上，被包圍了。
	es Pero primero, la tetera. La tienen rodeada, aquí mismo, en la terraza.

TALK_OUT
BGM_STOP time=0.8
GROUP_START
CHAR_FADE lumi FADE_OUT time=0.4
CHAR_FADE yoru FADE_OUT time=0.4
BG_LOAD FADE_OUT time=0.8
GROUP_END
CLOSE
