# Chapter 1, prologue: the bell rings by itself, and the puddings get up.

SHOW
BGM_PLAY Sound/BGM/story_tense.ogg
BG_LOAD FADE_IN Story/Background/YardNight time=0.6
CHAR_LOAD kai 106_kai/106_kai
CHAR_LOAD toru 110_toru/110_toru
CHAR_LOAD pudding 201_pudding/201_pudding y=0.87

SE_PLAY Sound/Fx/Battle/Common/bell.ogg
EFF_PLAY toll Effect/Story/Toll how=SCREEN_UP
SHAKE_BG BG 0.5 time=0.8
CHAR_TALK terms=1
	ko 한밤중. 드라빅스 학원의 [D6F54A]오래된 종[-]이 저 혼자 울렸다.
	ja 真夜中。ドラヴィクス学園の[D6F54A]古い鐘[-]が、ひとりでに鳴った。
	en Midnight. The [D6F54A]Old Bell[-] of Dravix Academy rang all by itself.
	zh 午夜。德拉维克斯学院的[D6F54A]古钟[-]自己响了起来。
	tw 午夜。德拉維克斯學院的[D6F54A]古鐘[-]自己響了起來。
	es Medianoche. La [D6F54A]Vieja Campana[-] de la Academia Dravix sonó sola.
CHAR_SET kai -1.1 body=VN01 face=Calm how=LEFT time=0.5
CHAR_TALK kai Surprise VN02 voice=Sound/Fx/Voice/106_kai/1_lobby_greeting1.ogg
	ko 코치님, 들으셨어요? 드디어 영웅이 필요한 순간이에요! 망토는 벌써 둘렀고요!
	ja コーチ、聞きましたか？　ついに英雄の出番です！　マントはもう着けてます！
	en Coach, did you hear that? At last somebody needs a hero! I already have the cape on!
	zh 教练，听到了吗？终于需要英雄了！披风我都披好了！
	tw 教練，聽到了嗎？終於需要英雄了！披風我都披好了！
	es ¿Lo has oído, profe? ¡Por fin hace falta un héroe! ¡Ya llevo la capa puesta!
CHAR_SET toru 1.1 body=VN01 face=Calm how=RIGHT time=0.5
CHAR_TALK toru Serious VN03 voice=Sound/Fx/Voice/110_toru/3_lobby_greeting1.ogg
	ko 그거 입고 자잖아. 그보다 주방에서 뭔가 출렁거려.
	ja それ着て寝てるだろ。それより、厨房で何かがぷるぷるしてる。
	en You sleep in it. Anyway, something is wobbling in the kitchen.
	zh 你睡觉都披着它。话说，厨房里有东西在晃。
	tw 你睡覺都披著它。話說，廚房裡有東西在晃。
	es Duermes con ella. En fin, algo tiembla en la cocina.
BG_LOAD MOVE Story/Background/Storeroom way=RIGHT_LEFT time=1.2
GROUP_START
CHAR_SET kai -1.5 body=VN01 face=Surprise
CHAR_SET toru 1.5 body=VN01 face=Calm
GROUP_END
BGM_PLAY Sound/BGM/story_funny.ogg
CHAR_SCALE pudding 0.05
CHAR_SET pudding 0 body=Idle01
SE_PLAY Sound/Fx/Battle/Common/splat.ogg
CHAR_SCALE pudding 0.6 time=0.25
CHAR_TALK pudding Smile terms=3
	ko 뿌잉!
	ja ぷるん！
	en Boing!
	zh 啵嘤！
	tw 啵嚶！
	es ¡Boing!
CHAR_TALK toru Sad VN02
	ko 푸딩 서른 개를 식히고 있었는데. 접시가 서른 개 다 비었어.
	ja プリンを三十個冷やしてたんだ。皿が三十枚とも空っぽだ。
	en Thirty puddings were cooling here. Now there are thirty empty plates.
	zh 这里晾着三十个布丁。现在只剩三十个空盘子。
	tw 這裡晾著三十個布丁。現在只剩三十個空盤子。
	es Aquí se enfriaban treinta flanes. Ahora hay treinta platos vacíos.
SEL_TALK spear,spoon

BRANCH spear
	ko 카이, 창을 들어!
	ja カイ、槍を構えて！
	en Kai, raise your spear!
	zh 凯，举起长枪！
	tw 凱，舉起長槍！
	es ¡Kai, lanza en alto!
CHAR_WEAPON kai 106_kai/Weapon/Prefab/prf_weapon_106_01_R.prefab
CHAR_TALK kai Angry Idle01
	ko 디저트여, 각오해라! ……용을 상대로 연습할 땐 더 멋있었는데.
	ja デザートよ、覚悟しろ！　……練習したセリフとちょっと違うな。
	en Stand and fight, dessert! …That sounded better when I rehearsed it with a dragon.
	zh 受死吧，甜点！……排练的时候对手明明是龙。
	tw 受死吧，甜點！……排練的時候對手明明是龍。
	es ¡En guardia, postre! …Sonaba mejor cuando lo ensayé con un dragón.

BRANCH spoon
	ko 숟가락 있는 사람?
	ja 誰かスプーン持ってる？
	en Has anybody got a spoon?
	zh 谁有勺子？
	tw 誰有湯匙？
	es ¿Alguien tiene una cuchara?
CHAR_TALK toru Smile VN05
	ko 방패 뒤에 세 개 있습니다. 문지기는 늘 준비돼 있죠.
	ja 盾の裏に三本。門番はいつでも準備万端です。
	en Three, behind my shield. A gatekeeper is always prepared.
	zh 盾牌后面有三把。守门人嘛，有备无患。
	tw 盾牌後面有三把。守門人嘛，有備無患。
	es Tres, detrás del escudo. Un portero siempre va preparado.
JOIN

CHAR_SHAKE pudding 1 time=0.4
MOVE_TO pudding 4 time=0.5
CHAR_TALK kai Panic VN02
	ko 운동장으로 도망가요!
	ja 校庭に逃げました！
	en It's making for the yard!
	zh 它往训练场跑了！
	tw 它往訓練場跑了！
	es ¡Se va al patio!
BG_LOAD MOVE Story/Background/YardNight way=LEFT_RIGHT time=1.2
GROUP_START
CHAR_SET kai -1.1 body=VN01 face=Calm
CHAR_SET toru 1.1 body=VN01 face=Calm
GROUP_END
CHAR_TALK kai Smile VN05 terms=2
	ko 저기 있다! 코치님, 우리의 첫 [D6F54A]드라빅스[-] 경기예요!
	ja いました！　コーチと挑む、初めての[D6F54A]ドラヴィクス[-]です！
	en There it is! Our first round of [D6F54A]Dravix[-], Coach!
	zh 在那儿！教练，我们的第一场[D6F54A]德拉维克斯[-]，开打！
	tw 在那裡！教練，我們的第一場[D6F54A]德拉維克斯[-]，開打！
	es ¡Ahí está! ¡Nuestro primer combate de [D6F54A]Dravix[-], profe!

TALK_OUT
BGM_STOP time=0.8
GROUP_START
CHAR_FADE kai FADE_OUT time=0.4
CHAR_FADE toru FADE_OUT time=0.4
CHAR_FADE pudding FADE_OUT time=0.4
BG_LOAD FADE_OUT time=0.8
GROUP_END
CLOSE
