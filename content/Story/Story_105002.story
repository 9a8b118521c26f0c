# Lesson 5-2: the queue.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/Yard time=0.4
CHAR_LOAD akane 101_akane/101_akane
CHAR_LOAD hana 112_hana/112_hana

GROUP_START
CHAR_SET akane -1.1 body=VN01 face=Calm how=LEFT time=0.4
CHAR_SET hana 1.1 body=VN01 face=Calm how=RIGHT time=0.4
GROUP_END
CHAR_TALK akane Serious VN03
	ko 수프 줄은 한 줄입니다! 새치기 금지! 맨 뒤가 누구죠?
	ja スープの列は一列です！　割り込み禁止！　最後尾はどなたですか？
	en One queue for the soup! No pushing in! Who is last?
	zh 领汤排成一队！不许插队！谁在最后？
	tw 領湯排成一隊！不許插隊！誰在最後？
	es ¡Una sola cola para la sopa! ¡Sin colarse! ¿Quién va al final?
CHAR_TALK hana Smile VN05
	ko 나! 반장 바로 뒤야.
	ja 私！　級長のすぐ後ろ。
	en Me! I'm right behind you.
	zh 我！就在班长后面。
	tw 我！就在班長後面。
	es ¡Yo! Voy justo detrás de ti.
CHAR_TALK akane Surprise VN02
	ko 그럼 맨 앞은요?
	ja では、先頭は？
	en And who is first?
	zh 那谁在最前面？
	tw 那誰在最前面？
	es ¿Y al principio?
CHAR_TALK hana Calm VN02
	ko 그것도 나. 줄이 학교를 한 바퀴 돌았거든.
	ja それも私。列が学園を一周しちゃったから。
	en Me again. The queue goes all the way round the school.
	zh 也是我。队伍绕了学校一圈。
	tw 也是我。隊伍繞了學校一圈。
	es También yo. La cola da la vuelta a la escuela.
CHAR_EMOTION akane em_sweat
CHAR_TALK akane Shy VN04
	ko ……제가 아침부터 제 뒤에 서 있었군요.
	ja ……朝から、自分の後ろに並んでいました。
	en …I have been standing behind myself since breakfast.
	zh ……我从早上起就一直排在自己后面。
	tw ……我從早上起就一直排在自己後面。
	es …Llevo desde el desayuno detrás de mí misma.

TALK_OUT
BGM_STOP time=0.5
GROUP_START
CHAR_FADE akane FADE_OUT time=0.3
CHAR_FADE hana FADE_OUT time=0.3
BG_LOAD FADE_OUT time=0.5
GROUP_END
CLOSE
