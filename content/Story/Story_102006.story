# Chapter 2, epilogue: whose writing is that?

SHOW
BGM_PLAY Sound/BGM/story_calm.ogg
BG_LOAD FADE_IN Story/Background/Arena time=0.6
CHAR_LOAD headdummy 304_headdummy/304_headdummy
CHAR_LOAD mika 104_mika/104_mika
CHAR_LOAD noir 111_noir/111_noir

CHAR_SCALE headdummy 0.47
CHAR_SET headdummy 0.25 body=LobbyIdle01 how=HEIGHT
CHAR_FADE headdummy FADE_IN 0 time=0.6
CHAR_TALK headdummy terms=4
	ko 삐걱. 좋은 휴일이었음. 백 년 뒤에 또 부탁함.
	ja ギシッ。イイ休日ダッタ。百年後ニ、マタ頼ム。
	en Creak. A lovely day off. Same time next century.
	zh 嘎吱。假期很愉快。一百年后再见。
	tw 嘎吱。假期很愉快。一百年後再見。
	es Crec. Un día libre estupendo. Repetimos el siglo que viene.
CHAR_TALK headdummy
	ko 삐걱. 이 초대장은 코치 몫임. 쓸 시간이 백 년 있었음.
	ja ギシッ。コノ招待状ハ、コーチノ分。書ク時間ハ、百年アッタ。
	en Creak. These invitations are for the coach. We had a hundred years to write them.
	zh 嘎吱。这些邀请函给教练。我们写了一百年。
	tw 嘎吱。這些邀請函給教練。我們寫了一百年。
	es Crec. Estas invitaciones son para ti, profe. Tuvimos un siglo para escribirlas.
CHAR_TALK headdummy
	ko 삐걱. 시간표는 내 글씨 아님. 나는 연필만 씀.
	ja ギシッ。時間割ハ、私ノ字デハナイ。私ハ、鉛筆シカ使ワナイ。
	en Creak. The timetable is not my writing. I only use pencil.
	zh 嘎吱。课程表不是我写的。我只用铅笔。
	tw 嘎吱。課程表不是我寫的。我只用鉛筆。
	es Crec. El horario no lo escribí yo. Solo uso lápiz.
CHAR_SET headdummy 0.72 how=HEIGHT time=0.2
CHAR_SET headdummy 0 body=DieIdle
SE_PLAY Sound/Fx/Battle/Common/fall.ogg
EFF_PLAY nap Effect/Story/Sleep at=90,160,0 time=0.8
CHAR_SET mika -1.5 body=VN01 face=Calm how=LEFT time=0.5
CHAR_TALK mika Smile VN05 voice=Sound/Fx/Voice/104_mika/15_lobby_greeting1.ogg
	ko 잠들었다! 자는 동안 바퀴 달아 줘도 돼?
	ja 寝ちゃった！　今のうちに車輪つけていい？
	en It's asleep! Can I give it wheels while it isn't looking?
	zh 睡着了！我能趁现在给它装上轮子吗？
	tw 睡著了！我能趁現在給它裝上輪子嗎？
	es ¡Se ha dormido! ¿Le pongo ruedas ahora que no mira?
EFF_STOP nap
CHAR_FADE headdummy FADE_OUT time=0.5
MOVE_TO mika -1.1 time=0.3
BGM_PLAY Sound/BGM/story_tense.ogg
CHAR_SET noir 9 body=VN01 face=Calm
CHAR_FADE noir FADE_IN 1.1 time=0.4
CHAR_TALK noir Serious VN03 voice=Sound/Fx/Voice/111_noir/49_lobby_greeting1.ogg
	ko 쉿. 이 시간표 글씨, 본 적 있어요. 연체 도서 대출 카드에서.
	ja しっ。この時間割の字、見覚えがあります。延滞図書の貸出カードで。
	en Hush. I know the writing on this timetable. It is on an overdue library card.
	zh 嘘。课程表上的字迹我见过。在一张逾期的借书卡上。
	tw 噓。課程表上的字跡我見過。在一張逾期的借書卡上。
	es Chist. Conozco la letra de este horario. Está en una ficha de préstamo vencida.
EFF_PLAY what Effect/Story/Question at=-190,190,0
CHAR_TALK mika Surprise VN02
	ko 얼마나 연체됐는데?
	ja どれくらい延滞してるの？
	en How overdue?
	zh 逾期多久了？
	tw 逾期多久了？
	es ¿De hace mucho?
EFF_STOP what
SET_WEAPON noir 111_noir/Weapon/Prefab/prf_weapon_111_01_R.prefab bones=weapon_R
LIGHT_ROT -30,0,0 time=0.6
CHAR_TALK noir Smile Idle01 terms=5
	ko 삼백 년. 제목은 『잠 잘 자는 법』. 주소는 [D6F54A]종탑[-]이에요.
	ja 三百年。題名は『よく眠る方法』。住所は[D6F54A]鐘塔[-]です。
	en Three hundred years. “How to Fall Asleep”. The address is the [D6F54A]Bell Tower[-].
	zh 三百年。书名是《如何入睡》。地址是[D6F54A]钟楼[-]。
	tw 三百年。書名是《如何入睡》。地址是[D6F54A]鐘樓[-]。
	es Trescientos años. «Cómo conciliar el sueño». La dirección es el [D6F54A]Campanario[-].
CHAR_EMOTION mika em_sweat
CHAR_TALK mika Panic VN04
	ko 그 낫, 높은 책장용 맞지……?
	ja その鎌、高い棚用だよね……？
	en That scythe is only for the top shelf… right?
	zh 那把镰刀只是用来够高处书架的……对吧？
	tw 那把鐮刀只是用來搆高處書架的……對吧？
	es Esa guadaña es solo para el estante de arriba… ¿verdad?

TALK_OUT
BGM_STOP time=0.8
GROUP_START
CHAR_FADE mika FADE_OUT time=0.4
CHAR_FADE noir FADE_OUT time=0.4
BG_LOAD FADE_OUT time=0.8
GROUP_END
CLOSE
