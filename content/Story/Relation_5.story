# Ren and Mika: quality control.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/Storeroom time=0.6
CHAR_LOAD ren 103_ren/103_ren
CHAR_LOAD mika 104_mika/104_mika

CHAR_SET ren -1.1 body=VN01 face=Calm how=LEFT time=0.5
CHAR_SET mika 1.1 body=VN01 face=Calm how=RIGHT time=0.5
CHAR_TALK mika Smile VN05 voice=Sound/Fx/Voice/104_mika/15_lobby_greeting2.ogg
	ko 렌! 네 반짇고리 고쳐 놨어!
	ja レン！　裁縫箱、直しといたよ！
	en Ren! I've repaired your sewing kit!
	zh 莲！我把你的针线盒修好啦！
	tw 蓮！我把你的針線盒修好啦！
	es ¡Ren! ¡Te he arreglado el costurero!
CHAR_EMOTION ren em_sweat
CHAR_TALK ren Serious VN03 voice=Sound/Fx/Voice/103_ren/13_lobby_greeting2.ogg
	ko 고장 안 났었는데. 왜 째깍거리지?
	ja 壊れてなかったぞ。なんでカチカチ言ってる？
	en It wasn't broken. Why is it ticking?
	zh 它本来就没坏。怎么还滴答响了？
	tw 它本來就沒壞。怎麼還滴答響了？
	es No estaba roto. ¿Por qué hace tictac?
CHAR_TALK mika Calm VN02
	ko 일 초에 단추 사백 개를 달거든. 품질 검사 부탁해!
	ja 一秒でボタンを四百個つけるんだ。品質検査よろしく！
	en It sews on four hundred buttons a second. You're quality control!
	zh 它一秒能钉四百颗扣子。质检就交给你了！
	tw 它一秒能縫四百顆釦子。品管就交給你了！
	es Cose cuatrocientos botones por segundo. ¡Tú eres el control de calidad!
SE_PLAY Sound/Fx/Battle/Common/hit_heavy.ogg
EFF_PLAY bang Effect/Story/Bang at=0,20,0
SHAKE_BG ALL 1.5 time=0.4
BG_COLOR 1,0.96,0.85 how=FADE time=0.2
GROUP_START
CHAR_FACE_LOAD ren Surprise
CHAR_FACE_LOAD mika Panic
GROUP_END
BG_LOAD CHANGE Story/Background/Storeroom way=CROSS time=0.8
CHAR_TALK mika Sad VN04
	ko ……문에 달았네. 창문에도. 우리 소매끼리도.
	ja ……ドアにボタンがついた。窓にも。あたしたちの袖も、つながってる。
	en …It has buttoned the door. And the window. And your sleeve to mine.
	zh ……门被扣上了。窗户也是。还有我们俩的袖子。
	tw ……門被扣上了。窗戶也是。還有我們倆的袖子。
	es …Ha abotonado la puerta. Y la ventana. Y tu manga a la mía.
GROUP_START
MOVE_TO ren -0.55 time=0.3
MOVE_TO mika 0.55 time=0.3
GROUP_END
CHAR_EMOTION ren em_sweat off
CHAR_TALK ren Smile LobbyAffirm,VN01
	ko 바늘땀은 완벽해. 합격. 가위는 문 밖에 있지만.
	ja 縫い目は完璧だ。合格。はさみはドアの向こうだけどな。
	en The stitching is perfect. Passed. Pity the scissors are outside.
	zh 针脚很完美。合格。可惜剪刀在门外。
	tw 針腳很完美。合格。可惜剪刀在門外。
	es Las puntadas son perfectas. Aprobado. Lástima que las tijeras estén fuera.

TALK_OUT
BGM_STOP time=0.8
GROUP_START
CHAR_FADE ren FADE_OUT time=0.4
CHAR_FADE mika FADE_OUT time=0.4
BG_LOAD FADE_OUT time=0.8
GROUP_END
CLOSE
