# Lesson 1-3: the hostages.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/Storeroom time=0.4
CHAR_LOAD toru 110_toru/110_toru
CHAR_LOAD momo 109_momo/109_momo

GROUP_START
CHAR_SET toru -1.1 body=VN01 face=Calm how=LEFT time=0.4
CHAR_SET momo 1.1 body=VN01 face=Calm how=RIGHT time=0.4
GROUP_END
CHAR_TALK toru Serious VN03
	ko 놈들이 과자를 안고 문을 잠갔어. 인질은 열두 개.
	ja あいつら、ビスケットを抱えて立てこもりました。人質は十二枚です。
	en They've locked themselves in with the biscuits. Twelve hostages.
	zh 它们抱着饼干把门锁上了。人质十二块。
	tw 它們抱著餅乾把門鎖上了。人質十二塊。
	es Se han encerrado con las galletas. Doce rehenes.
SE_PLAY Sound/Fx/Battle/Common/hit.ogg
SHAKE_BG BG 0.3 time=0.3
CHAR_TALK toru Sad VN04
	ko ……열한 개.
	ja ……十一枚。
	en …Eleven.
	zh ……十一块。
	tw ……十一塊。
	es …Once.
CHAR_TALK momo Panic VN02
	ko 서둘러요, 코치님! 반창고 가져왔어요! 우유도요!
	ja 急いで、コーチ！　ばんそうこう、持ってきました！　牛乳も！
	en Hurry, Coach! I've brought plasters! And milk!
	zh 教练，快！我带了创可贴！还有牛奶！
	tw 教練，快！我帶了OK繃！還有牛奶！
	es ¡Rápido, profe! ¡Traigo tiritas! ¡Y leche!

TALK_OUT
BGM_STOP time=0.5
GROUP_START
CHAR_FADE toru FADE_OUT time=0.3
CHAR_FADE momo FADE_OUT time=0.3
BG_LOAD FADE_OUT time=0.5
GROUP_END
CLOSE
