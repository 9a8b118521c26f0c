# Chapter 4, prologue: it is so quiet that one can hear the books.

SHOW
BGM_PLAY Sound/BGM/story_calm.ogg
BG_LOAD FADE_IN Story/Background/YardNight time=0.8
CHAR_LOAD noir 111_noir/111_noir
CHAR_LOAD kai 106_kai/106_kai
CHAR_LOAD toru 110_toru/110_toru
CHAR_LOAD librarian 202_dummy/202_dummy_clever

CHAR_TALK
	ko 종이 잠들었다. 학원이 이렇게 조용한 건 삼백 년 만이다. 그래서 모두가 들었다. 도서관이 헛기침하는 소리를.
	ja 鐘は眠っている。学園がこんなに静かなのは、三百年ぶりだ。だから、みんなに聞こえた。図書館の咳払いが。
	en The bell was asleep. The academy had not been this quiet for three hundred years. So everybody heard the library clear its throat.
	zh 钟睡着了。学院已经三百年没这么安静过。所以大家都听见了：图书馆清了清嗓子。
	tw 鐘睡著了。學院已經三百年沒這麼安靜過。所以大家都聽見了：圖書館清了清喉嚨。
	es La campana dormía. Hacía trescientos años que no había tanto silencio en la academia. Por eso todos oyeron carraspear a la biblioteca.
BG_LOAD MOVE Story/Background/Library way=RIGHT_LEFT time=1.2
CHAR_SET noir -1.1 body=VN01 face=Smile
CHAR_TALK noir Smile VN05 voice=Sound/Fx/Voice/111_noir/49_lobby_greeting1.ogg terms=7
	ko 들리세요, 코치님? 책들이 속삭여요. 오늘 밤 [D6F54A]도서관[-] 연체료가 삼백 살이 돼요.
	ja 聞こえますか、コーチ。本がささやいています。今夜、[D6F54A]図書館[-]の延滞料が三百歳になるんです。
	en Can you hear it, Coach? The books are whispering. Tonight the [D6F54A]library[-] fines turn three hundred.
	zh 听见了吗，教练？书在说悄悄话。今晚，[D6F54A]图书馆[-]的罚款就满三百岁了。
	tw 聽見了嗎，教練？書在說悄悄話。今晚，[D6F54A]圖書館[-]的罰款就滿三百歲了。
	es ¿Lo oyes, profe? Los libros cuchichean. Esta noche las multas de la [D6F54A]biblioteca[-] cumplen trescientos años.
CHAR_SET kai 1.1 body=VN01 face=Surprise how=RIGHT time=0.4
CHAR_EMOTION kai em_sweat
CHAR_TALK kai Panic VN02 voice=Sound/Fx/Voice/106_kai/1_lobby_greeting1.ogg
	ko 코치님! 누아르가 웃고 있어요! 누구 불러올까요?
	ja コーチ！　ノワールが笑ってます！　誰か呼んできましょうか？
	en Coach! Noir is smiling! Shall I fetch somebody?
	zh 教练！诺瓦在笑！要不要去叫人？
	tw 教練！諾瓦在笑！要不要去叫人？
	es ¡Profe! ¡Noir está sonriendo! ¿Aviso a alguien?
CHAR_TALK noir Calm VN02
	ko 한 번이라도 빌려 간 건 오늘 밤 제 발로 돌아가요. 연필도, 사다리도, 학생도요.
	ja 一度でも貸し出されたものは、今夜ひとりでに帰ります。鉛筆も、はしごも、生徒も。
	en Whatever was once borrowed goes back by itself tonight. Pencils. Ladders. Pupils.
	zh 凡是借出去过的，今晚都会自己回去。铅笔、梯子、学员。
	tw 凡是借出去過的，今晚都會自己回去。鉛筆、梯子、學員。
	es Todo lo que alguna vez se prestó vuelve solo esta noche. Lápices. Escaleras. Estudiantes.
CHAR_EMOTION kai em_sweat off
CHAR_SET toru -0.1 body=VN01 face=Calm how=LEFT time=0.9
CHAR_TALK toru Calm voice=Sound/Fx/Voice/110_toru/3_lobby_greeting1.ogg
	ko 지난봄에 하나가 연극에 쓴다고 날 빌려 갔거든. 나무 역이었어. 지금 교문으로 돌아가는 중이야.
	ja 去年の春、ハナに芝居で借りられたんです。木の役でした。今、校門に帰るところです。
	en Hana borrowed me last spring, for a play. I was a tree. I'm on my way back to the gate.
	zh 去年春天小花排戏，把我借去演一棵树。现在我正被还回校门口。
	tw 去年春天小花排戲，把我借去演一棵樹。現在我正被還回校門口。
	es Hana me tomó prestado en primavera, para una obra. Hacía de árbol. Ahora vuelvo a la puerta.
MOVE_TO toru 4 time=1
CHAR_TALK kai Surprise VN02
	ko 발도 안 움직이는데요!
	ja 足が動いてませんよ！
	en He isn't even moving his feet!
	zh 他的脚根本没动！
	tw 他的腳根本沒動！
	es ¡Si ni siquiera mueve los pies!
CHAR_TALK noir Smile VN01
	ko 코치님은요? 빌리신 거 없어요?
	ja コーチは？　何か借りていませんか？
	en And you, Coach? Have you borrowed anything?
	zh 教练呢？有没有借过什么？
	tw 教練呢？有沒有借過什麼？
	es ¿Y tú, profe? ¿Tienes algo prestado?
SEL_TALK whistle,nothing

BRANCH whistle
	ko 호루라기뿐이야.
	ja 笛だけだよ。
	en Only the whistle.
	zh 只有哨子。
	tw 只有哨子。
	es Solo el silbato.
CHAR_TALK noir Smile VN02
	ko 3월까지였어요. 제가 눈감아 드렸죠. 과자 한 개 빚지신 거예요.
	ja 返却は三月でした。私が見逃しておきました。ビスケット一枚の貸しです。
	en It was due back in March. I looked the other way. That will be one biscuit.
	zh 三月就该还了。我替教练瞒着呢，欠我一块饼干。
	tw 三月就該還了。我替教練瞞著呢，欠我一塊餅乾。
	es Había que devolverlo en marzo. Hice la vista gorda. Me debes una galleta.

BRANCH nothing
	ko 난 아무것도 안 빌렸어.
	ja 何も借りてないよ。
	en I never borrow anything.
	zh 我从不借东西。
	tw 我從不借東西。
	es Yo nunca pido nada prestado.
SE_PLAY Sound/Fx/Battle/Common/step.ogg
CHAR_TALK noir Calm VN02
	ko 그럼 방금 걸어 나간 의자는 누구 거였을까요?
	ja では、たった今歩いて出ていった椅子は、どなたのでしょう？
	en Then whose chair was that, walking out just now?
	zh 那刚才自己走出去的椅子，是谁的呢？
	tw 那剛才自己走出去的椅子，是誰的呢？
	es Entonces, ¿de quién era la silla que acaba de salir andando?
JOIN

BGM_PLAY Sound/BGM/story_funny.ogg
CHAR_SET librarian 0 body=Idle01 how=RIGHT time=0.7
CHAR_TALK librarian
	ko 삐걱. 폐관 시간임. 책도 학생도 대출 불가임.
	ja ギシッ。閉館ノ時間。本モ、生徒モ、貸出デキナイ。
	en Creak. Closing time. No books may leave. Nor may any pupils.
	zh 嘎吱。闭馆时间。书和学员，概不外借。
	tw 嘎吱。閉館時間。書和學員，概不外借。
	es Crec. Hora de cierre. No salen ni libros ni estudiantes.
CHAR_TALK kai Angry VN03
	ko (각오해라!) ……이 정도면 조용해?
	ja （覚悟しろ！）……これくらい静かなら、いい？
	en (Stand and fight!) …Was that quiet enough?
	zh （受死吧！）……这样够小声吗？
	tw （受死吧！）……這樣夠小聲嗎？
	es (¡En guardia!) …¿Así de bajito vale?

TALK_OUT
BGM_STOP time=0.8
GROUP_START
CHAR_FADE noir FADE_OUT time=0.4
CHAR_FADE kai FADE_OUT time=0.4
CHAR_FADE librarian FADE_OUT time=0.4
BG_LOAD FADE_OUT time=0.8
GROUP_END
CLOSE
