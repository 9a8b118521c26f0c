# Lesson 4-4: an acorn, with interest.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/Storeroom time=0.4
CHAR_LOAD sylva 105_sylva/105_sylva
CHAR_LOAD ren 103_ren/103_ren

GROUP_START
CHAR_SET sylva -1.1 body=VN01 face=Calm how=LEFT time=0.4
CHAR_SET ren 1.1 body=VN01 face=Calm how=RIGHT time=0.4
GROUP_END
CHAR_TALK sylva Smile VN05
	ko 옛날에 정원한테 도토리를 하나 빌려줬거든. 오늘 갚으러 왔어.
	ja 昔、庭にどんぐりを一つ貸したの。今日、返しに来てくれた。
	en I once lent the garden an acorn. It has come to give it back.
	zh 我以前借给花园一颗橡子。今天它来还了。
	tw 我以前借給花園一顆橡子。今天它來還了。
	es Una vez le presté una bellota al jardín. Hoy ha venido a devolverla.
CHAR_TALK ren Calm VN02
	ko 도토리 하나라. 이자는?
	ja どんぐり一つか。利子は？
	en One acorn. And the interest?
	zh 一颗橡子。利息呢？
	tw 一顆橡子。利息呢？
	es Una bellota. ¿Y los intereses?
SE_PLAY Sound/Fx/Battle/Common/quake.ogg
SHAKE_BG ALL 0.8 time=0.6
CHAR_TALK ren Surprise VN04
	ko ……참나무네. 다 자란.
	ja ……樫の木だ。育ちきってる。
	en …That is an oak. A grown one.
	zh ……是棵橡树。已经长成了。
	tw ……是棵橡樹。已經長成了。
	es …Es un roble. De los grandes.
CHAR_TALK sylva Surprise VN05
	ko 정말 많이 컸구나!
	ja 大きくなったねえ！
	en Look how he has grown!
	zh 长这么高啦！
	tw 長這麼高啦！
	es ¡Cuánto ha crecido!

TALK_OUT
BGM_STOP time=0.5
GROUP_START
CHAR_FADE sylva FADE_OUT time=0.3
CHAR_FADE ren FADE_OUT time=0.3
BG_LOAD FADE_OUT time=0.5
GROUP_END
CLOSE
