# Lesson 5-3: the automatic spoon.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/Classroom time=0.4
CHAR_LOAD mika 104_mika/104_mika
CHAR_LOAD ren 103_ren/103_ren

GROUP_START
CHAR_SET mika -1.1 body=VN01 face=Calm how=LEFT time=0.4
CHAR_SET ren 1.1 body=VN01 face=Calm how=RIGHT time=0.4
GROUP_END
CHAR_TALK mika Smile VN05
	ko 자동 숟가락 완성! 일 분에 마흔 숟갈!
	ja 全自動スプーン、完成！　一分間に四十口！
	en My automatic spoon is ready! Forty mouthfuls a minute!
	zh 全自动勺子做好啦！一分钟四十口！
	tw 全自動湯匙做好啦！一分鐘四十口！
	es ¡Mi cuchara automática está lista! ¡Cuarenta cucharadas por minuto!
CHAR_TALK ren Calm VN02
	ko 끄는 건 어떻게 하는데?
	ja 止めるときは？
	en And how do you switch it off?
	zh 那怎么关掉？
	tw 那怎麼關掉？
	es ¿Y cómo se apaga?
CHAR_TALK mika Surprise VN02
	ko ……더 빨리 먹으면?
	ja ……もっと速く食べる？
	en …You eat faster?
	zh ……吃得再快一点？
	tw ……吃得再快一點？
	es …¿Comiendo más deprisa?
SE_PLAY Sound/Fx/Battle/Common/splat.ogg
CHAR_SHAKE ren 1 time=0.5
CHAR_TALK ren Panic VN04
	ko 으읍.
	ja むぐ。
	en Mmmf.
	zh 唔唔。
	tw 唔唔。
	es Mmmf.

TALK_OUT
BGM_STOP time=0.5
GROUP_START
CHAR_FADE mika FADE_OUT time=0.3
CHAR_FADE ren FADE_OUT time=0.3
BG_LOAD FADE_OUT time=0.5
GROUP_END
CLOSE
