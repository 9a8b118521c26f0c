# Chapter 4, epilogue: one loan is left over.

SHOW
BGM_PLAY Sound/BGM/story_funny.ogg
BG_LOAD FADE_IN Story/Background/Library time=0.6
CHAR_LOAD catalogue 302_catalogue/302_catalogue
CHAR_LOAD momo 109_momo/109_momo
CHAR_LOAD noir 111_noir/111_noir
CHAR_LOAD toru 110_toru/110_toru

CHAR_SCALE catalogue 0.5
CHAR_SET catalogue 0.25 body=LobbyIdle01 how=HEIGHT
CHAR_FADE catalogue FADE_IN 0 time=0.6
CHAR_TALK catalogue
	ko 삼백 년 치 연체료다. 현금을 받는다. 과자도 받는다.
	ja 三百年分の延滞料だ。現金で受け取る。ビスケットでもいい。
	en Three hundred years of fines. I accept coins. I also accept biscuits.
	zh 三百年的罚款。收现金。饼干也收。
	tw 三百年的罰款。收現金。餅乾也收。
	es Trescientos años de multas. Acepto monedas. También galletas.
CHAR_SET momo 1.7 body=VN01 face=Smile how=RIGHT time=0.5
CHAR_TALK momo Smile VN05 voice=Sound/Fx/Voice/109_momo/2_lobby_greeting1.ogg
	ko 열두 개 있어요! 반창고도요!
	ja 十二枚あります！　ばんそうこうも！
	en I have twelve! And a plaster!
	zh 我有十二块！还有创可贴！
	tw 我有十二塊！還有OK繃！
	es ¡Tengo doce! ¡Y una tirita!
SE_PLAY Sound/Fx/Battle/Common/hit_302_catalogue.ogg
SHAKE_BG BG 0.4 time=0.3
CHAR_TALK catalogue
	ko 완납. 카드에 부스러기를 흘리지 말 것.
	ja 完済。カードに食べこぼしは禁止。
	en Paid in full. No crumbs on the cards.
	zh 已付清。卡片上不许掉饼干屑。
	tw 已付清。卡片上不許掉餅乾屑。
	es Pagado. Nada de migas en las fichas.
CHAR_SET noir -1.7 body=VN01 face=Calm how=LEFT time=0.5
CHAR_TALK catalogue
	ko 누아르. 오늘부터 목요일에는 도장을 맡긴다.
	ja ノワール。今日から、木曜日のはんこを任せる。
	en Noir. From today, the stamp is yours on Thursdays.
	zh 诺瓦。从今天起，每周四，印章归你。
	tw 諾瓦。從今天起，每週四，印章歸你。
	es Noir. Desde hoy, los jueves, el sello es tuyo.
CHAR_TALK noir Shy VN05 voice=Sound/Fx/Voice/111_noir/49_lobby_greeting1.ogg
	ko ……잠깐만 둘이 있게 해 주세요. 저랑 도장이랑요.
	ja ……少しだけ、二人きりにしてください。私と、はんこを。
	en …May we have a moment alone? The stamp and I.
	zh ……能让我们单独待一会儿吗？我和印章。
	tw ……能讓我們單獨待一會兒嗎？我和印章。
	es …¿Nos dejáis un momento a solas? Al sello y a mí.
CHAR_TALK catalogue
	ko 코치 앞으로 온 초대장 다섯 장. 엉뚱한 서랍에 있었다. 이런 일은 처음이다.
	ja コーチあての招待状が五通。違う引き出しに入っていた。こんなことは初めてだ。
	en Five letters of invitation for the coach. They were in the wrong drawer. That has never happened before.
	zh 给教练的五封邀请函。放错了抽屉。这种事从没发生过。
	tw 給教練的五封邀請函。放錯了抽屜。這種事從沒發生過。
	es Cinco cartas de invitación para ti, profe. Estaban en el cajón equivocado. Nunca había pasado.
BGM_STOP time=0.6
SE_PLAY Sound/Fx/Battle/Common/draw.ogg
BGM_PLAY Sound/BGM/story_tense.ogg
CHAR_TALK catalogue
	ko 그 뒤에 이것이 있었다. 아무도 기억하지 못하는 대출이다.
	ja その奥に、これがあった。誰も覚えていない貸出だ。
	en And this was behind them. A loan that nobody remembers.
	zh 后面还夹着这个。一笔谁都不记得的借阅。
	tw 後面還夾著這個。一筆誰都不記得的借閱。
	es Y detrás estaba esto. Un préstamo que nadie recuerda.
CHAR_TALK noir Serious VN02
	ko “요리법 한 장. 백 년 전까지 주방에 반납.” 빌린 사람 이름이 없어요.
	ja 「レシピ、一枚。厨房へ返却。期限は百年前」。借りた人の名前がありません。
	en “One recipe. Due back in the kitchen a hundred years ago.” There is no name on the card.
	zh “食谱一张。一百年前应归还厨房。”没有写借的人是谁。
	tw 「食譜一張。一百年前應歸還廚房。」沒有寫借的人是誰。
	es «Una receta. A devolver en la cocina hace cien años». No pone ningún nombre.
CHAR_FADE momo FADE_OUT time=0.3
CHAR_SET toru 1.7 body=VN01 face=Calm how=RIGHT time=0.5
CHAR_TALK toru Serious VN02 voice=Sound/Fx/Voice/110_toru/3_lobby_greeting1.ogg
	ko 주방은 내가 밤마다 잠가. 안에는 아무도 없어.
	ja 厨房は毎晩、鍵をかけてる。中には誰もいない。
	en I lock the kitchen every night. There is nobody in there.
	zh 厨房每晚都是我锁的。里面没有人。
	tw 廚房每晚都是我鎖的。裡面沒有人。
	es La cocina la cierro yo cada noche. Dentro no hay nadie.
SE_PLAY Sound/Fx/Battle/Common/splat.ogg 0.6
EFF_PLAY what Effect/Story/Question at=330,190,0
CHAR_TALK toru Surprise VN04
	ko ……그런데 왜 수프 냄새가 나지?
	ja ……じゃあ、なんでスープの匂いがするんだ？
	en …So why can I smell soup?
	zh ……那怎么会有汤的香味？
	tw ……那怎麼會有湯的香味？
	es …Entonces, ¿por qué huele a sopa?
EFF_STOP what

TALK_OUT
BGM_STOP time=0.8
GROUP_START
CHAR_FADE catalogue FADE_OUT time=0.4
CHAR_FADE noir FADE_OUT time=0.4
CHAR_FADE toru FADE_OUT time=0.4
BG_LOAD FADE_OUT time=0.8
GROUP_END
CLOSE
