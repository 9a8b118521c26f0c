# Lesson 1-4: the trap.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/Storeroom time=0.4
CHAR_LOAD mika 104_mika/104_mika
CHAR_LOAD ren 103_ren/103_ren
CHAR_LOAD kai 106_kai/106_kai

GROUP_START
CHAR_SET mika -1.5 body=VN01 face=Calm how=LEFT time=0.4
CHAR_SET ren 1.5 body=VN01 face=Calm how=RIGHT time=0.4
GROUP_END
CHAR_TALK mika Smile VN05
	ko 푸딩 덫, 대성공! 미끼는 체리였어!
	ja プリン捕獲機、大成功！　エサはさくらんぼ！
	en My pudding trap works! I baited it with a cherry!
	zh 布丁陷阱，大成功！诱饵是樱桃！
	tw 布丁陷阱，大成功！誘餌是櫻桃！
	es ¡Mi trampa para flanes funciona! ¡De cebo puse una cereza!
CHAR_TALK ren Calm VN02
	ko 그래서, 뭐가 잡혔는데?
	ja で、何が捕まった？
	en And what have you caught?
	zh 那抓到什么了？
	tw 那抓到什麼了？
	es ¿Y qué ha caído?
CHAR_SET kai 9 body=VN04 face=Shy
CHAR_FADE kai FADE_IN 0 time=0.4
CHAR_EMOTION kai em_sweat
CHAR_TALK kai Shy VN04
	ko ……정말 맛있어 보이는 체리였어.
	ja ……ものすごくおいしそうなさくらんぼだったんだ。
	en …It was a very convincing cherry.
	zh ……那颗樱桃实在太诱人了。
	tw ……那顆櫻桃實在太誘人了。
	es …Era una cereza muy convincente.

TALK_OUT
BGM_STOP time=0.5
GROUP_START
CHAR_FADE mika FADE_OUT time=0.3
CHAR_FADE ren FADE_OUT time=0.3
CHAR_FADE kai FADE_OUT time=0.3
BG_LOAD FADE_OUT time=0.5
GROUP_END
CLOSE
