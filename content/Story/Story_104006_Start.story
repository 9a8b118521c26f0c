# Lesson 4-6: the catalogue asks for silence.

SHOW
BGM_PLAY Sound/BGM/story_tense.ogg
BG_LOAD FADE_IN Story/Background/Library time=0.5
CHAR_LOAD catalogue 302_catalogue/302_catalogue
CHAR_LOAD noir 111_noir/111_noir
CHAR_LOAD kai 106_kai/106_kai

CHAR_SCALE catalogue 0.5
CHAR_SET catalogue 0.25 body=LobbyIdle01 how=HEIGHT
CHAR_FADE catalogue FADE_IN 0 time=0.6
SE_PLAY Sound/Fx/Battle/Common/quake.ogg
SHAKE_BG ALL 1 time=0.6
CHAR_TALK catalogue
	ko 정숙. 이름. 학년. 변명.
	ja 静粛に。名前。学年。言い訳。
	en Silence. Name. Year. Excuse.
	zh 肃静。姓名。年级。借口。
	tw 肅靜。姓名。年級。藉口。
	es Silencio. Nombre. Curso. Excusa.
CHAR_SET noir -1.7 body=VN01 face=Shy how=LEFT time=0.5
CHAR_TALK noir Shy VN05 voice=Sound/Fx/Voice/111_noir/49_lobby_greeting2.ogg
	ko 목록함님…… 글을 읽게 된 날부터 존경해 왔어요.
	ja カード目録さん……字が読めるようになった日から、ずっと憧れていました。
	en The card catalogue… I have admired it ever since I could read.
	zh 是目录柜……从识字那天起，我就一直崇拜它。
	tw 是目錄櫃……從識字那天起，我就一直崇拜它。
	es El fichero… Lo admiro desde que aprendí a leer.
CHAR_TALK catalogue
	ko 누아르. 대출 사백열한 권, 반납 사백열한 권. 구십 쪽에 눈물 자국 하나.
	ja ノワール。貸出、四百十一冊。返却、四百十一冊。九十ページに、涙のあとが一つ。
	en Noir. Borrowed, four hundred and eleven. Returned, four hundred and eleven. One tear, on page ninety.
	zh 诺瓦。借书四百一十一本，还书四百一十一本。第九十页，泪痕一滴。
	tw 諾瓦。借書四百一十一本，還書四百一十一本。第九十頁，淚痕一滴。
	es Noir. Prestados, cuatrocientos once. Devueltos, cuatrocientos once. Una lágrima, página noventa.
CHAR_TALK noir Sad VN04
	ko ……강아지가 집에 돌아왔거든요.
	ja ……犬が、家に帰ってきたんです。
	en …The dog came home.
	zh ……小狗回家了。
	tw ……小狗回家了。
	es …El perro volvía a casa.
CHAR_SET kai 1.7 body=VN01 face=Calm how=RIGHT time=0.5
CHAR_TALK catalogue
	ko 카이. 한 권. 『조용히 하는 법』. 구 년 연체.
	ja カイ。一冊。『静かにする方法』。九年の延滞。
	en Kai. One book. “How to Be Quiet”. Nine years overdue.
	zh 凯。一本。《如何保持安静》。逾期九年。
	tw 凱。一本。《如何保持安靜》。逾期九年。
	es Kai. Un libro. «Cómo guardar silencio». Nueve años de retraso.
SHAKE_BG TALK 8 time=0.5 next=NONE
CHAR_TALK kai Panic VN05 voice=Sound/Fx/Voice/106_kai/1_lobby_greeting2.ogg
	ko 거의 다 읽었어요오오!
	ja もうすぐ読み終わりまーす！
	en I'VE NEARLY FINISHED IT!
	zh 我快看完啦——！
	tw 我快看完啦——！
	es ¡YA CASI LO ACABO!
CHAR_TALK catalogue
	ko 내가 정숙이라고 하면 정숙이다. 그때 떠들면 바로 내 차례다.
	ja 私が静粛にと言ったら、静粛だ。そこで騒げば、すぐ私の番になる。
	en When I call for silence, I mean it. Make a noise then, and it is my turn.
	zh 我说肃静，就是肃静。谁敢吵闹，马上就轮到我出手。
	tw 我說肅靜，就是肅靜。誰敢吵鬧，馬上就輪到我出手。
	es Cuando pido silencio, va en serio. Si alguien hace ruido, me toca a mí.

TALK_OUT
BGM_STOP time=0.6
GROUP_START
CHAR_FADE catalogue FADE_OUT time=0.4
CHAR_FADE noir FADE_OUT time=0.4
CHAR_FADE kai FADE_OUT time=0.4
BG_LOAD FADE_OUT time=0.6
GROUP_END
CLOSE
