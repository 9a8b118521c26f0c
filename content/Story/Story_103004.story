# Lesson 3-4: counting the stairs.

SHOW
BGM_PLAY Sound/BGM/story_calm.ogg
BG_LOAD FADE_IN Story/Background/Tower time=0.4
CHAR_LOAD kai 106_kai/106_kai
CHAR_LOAD toru 110_toru/110_toru

GROUP_START
CHAR_SET kai -1.1 body=VN01 face=Calm how=LEFT time=0.4
CHAR_SET toru 1.1 body=VN01 face=Calm how=RIGHT time=0.4
GROUP_END
CHAR_EMOTION kai em_sweat
CHAR_TALK kai Smile VN05
	ko 헉, 헉…… 계단, 삼백열두 개!
	ja はあ、はあ……階段、三百十二段！
	en Phew… Three hundred and twelve stairs!
	zh 呼、呼……台阶，三百一十二级！
	tw 呼、呼……樓梯，三百一十二階！
	es Uf… ¡Trescientos doce escalones!
CHAR_TALK toru Calm VN02
	ko 삼백열한 개야. 하나는 지쳤길래 내가 업고 왔어.
	ja 三百十一段だ。一段は疲れてたから、背負ってきた。
	en Three hundred and eleven. One was tired, so I'm carrying it.
	zh 三百一十一级。有一级累了，我背着呢。
	tw 三百一十一階。有一階累了，我背著呢。
	es Trescientos once. Uno estaba cansado y lo llevo a cuestas.
CHAR_TALK kai Panic VN04
	ko ……어쩐지 뒤에 구멍이 있더라.
	ja ……それで後ろに穴が空いてたのか。
	en …So that's why there is a hole behind us.
	zh ……难怪后面有个洞。
	tw ……難怪後面有個洞。
	es …Ah. Por eso hay un agujero ahí detrás.

TALK_OUT
BGM_STOP time=0.5
GROUP_START
CHAR_FADE kai FADE_OUT time=0.3
CHAR_FADE toru FADE_OUT time=0.3
BG_LOAD FADE_OUT time=0.5
GROUP_END
CLOSE
