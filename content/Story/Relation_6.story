# Momo, Lumi and Noir: the midnight reading circle.

SHOW
BGM_PLAY Sound/BGM/story_calm.ogg
BG_LOAD FADE_IN Story/Background/Library time=0.6
CHAR_LOAD momo 109_momo/109_momo
CHAR_LOAD lumi 102_lumi/102_lumi
CHAR_LOAD noir 111_noir/111_noir

CHAR_SET noir 9 body=VN01 face=Calm
CHAR_FADE noir FADE_IN 0 time=0.4
CHAR_SET momo -1.5 body=VN01 face=Calm how=LEFT time=0.5
CHAR_SET lumi 1.5 body=VN01 face=Calm how=RIGHT time=0.5
LIGHT_ROT -35,0,0 time=0.8
CHAR_TALK noir Serious VN02 voice=Sound/Fx/Voice/111_noir/49_lobby_greeting2.ogg
	ko 오늘은 제가 아는 가장 무서운 이야기예요. “그는 책장 귀퉁이를…… 접었다.”
	ja 今夜は私の知る一番こわい話です。「彼はページの角を……折った」。
	en Tonight, the most frightening tale I know. “He took the corner of the page… and folded it.”
	zh 今晚要讲的，是我知道的最恐怖的故事。“他把书页的一角……折了起来。”
	tw 今晚要講的，是我知道的最恐怖的故事。「他把書頁的一角……折了起來。」
	es Hoy, el cuento más terrorífico que conozco. «Tomó la esquina de la página… y la dobló».
CHAR_SHAKE_ON momo 0.005
CHAR_TALK momo Panic VN04 voice=Sound/Fx/Voice/109_momo/2_lobby_greeting4.ogg
	ko 너무해! 그 책은 살았어? 붕대는 감아 줬어?
	ja ひどい！　その本、助かったの？　包帯は巻いてもらえた？
	en How awful! Did the book live? Did anybody bandage it?
	zh 太过分了！那本书活下来了吗？有人给它包扎吗？
	tw 太過分了！那本書活下來了嗎？有人給它包紮嗎？
	es ¡Qué horror! ¿Sobrevivió el libro? ¿Alguien lo vendó?
CHAR_SHAKE_OFF momo
LIGHT_ROT 20,24,0 time=0.5
CHAR_STATE listen=momo stand=noir,lumi order=FIXED
EFF_PLAY nap Effect/Story/Sleep at=450,170,0
CHAR_TALK lumi Asleep VN01
	ko 음냐…… 좋은 책이야. 푹신하고……
	ja むにゃ……いい本だね。ふかふかで……
	en Mmh… It's a good book. Very soft…
	zh 唔嗯……真是本好书。软软的……
	tw 唔嗯……真是本好書。軟軟的……
	es Mmm… Es un buen libro. Muy blandito…
CHAR_TALK momo Surprise VN02
	ko 누아르, 루미가 초판본을 베고 자! 낫은 안 돼!
	ja ノワール、ルミが初版本を枕にしてる！　鎌はだめだよ！
	en Noir, she's asleep on your first edition! Please, not the scythe!
	zh 诺瓦，她枕着你的初版书睡着了！别拿镰刀！
	tw 諾瓦，她枕著你的初版書睡著了！別拿鐮刀！
	es ¡Noir, se ha dormido sobre tu primera edición! ¡La guadaña no, por favor!
CHAR_EMOTION noir emotion_shy
CHAR_TALK noir Smile VN04
	ko ……아침까지 대출한 걸로 하죠. 담요도 같이요.
	ja ……朝まで貸し出しということにします。毛布もいっしょに。
	en …I shall enter it as a loan until morning. Along with my blanket.
	zh ……就算借给她到早上吧。连同我的毯子。
	tw ……就算借給她到早上吧。連同我的毯子。
	es …Lo anotaré como préstamo hasta mañana. Junto con mi manta.
EFF_STOP nap
TALK_OUT
BGM_STOP time=0.8
GROUP_START
EYE_EFFECT CLOSE time=1.2
CHAR_FACE_LOAD momo Smile time=0.3
GROUP_END
CLOSE
