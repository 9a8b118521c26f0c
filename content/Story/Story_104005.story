# Lesson 4-5: in a whisper.

SHOW
BGM_PLAY Sound/BGM/story_calm.ogg
BG_LOAD FADE_IN Story/Background/Library time=0.4
CHAR_LOAD akane 101_akane/101_akane
CHAR_LOAD lumi 102_lumi/102_lumi

GROUP_START
CHAR_SET akane -1.1 body=VN01 face=Calm how=LEFT time=0.4
CHAR_SET lumi 1.1 body=VN01 face=Calm how=RIGHT time=0.4
GROUP_END
CHAR_TALK akane Serious VN03
	ko (저 문 뒤에 목록함이 있어요. 요란한 스킬은 다 들려요. 그러니 다들 소곤소곤 싸웁시다.)
	ja （あの扉の奥に、カード目録がいます。大技は全部聞かれます。みなさん、ひそひそ戦いましょう）
	en (The catalogue is behind that door, and it hears every loud skill. So we fight in a whisper.)
	zh （目录柜就在那扇门后面，大招它全都听得见。所以大家小声点打。）
	tw （目錄櫃就在那扇門後面，大招它全都聽得見。所以大家小聲點打。）
	es (El fichero está tras esa puerta y oye cualquier habilidad ruidosa. Así que pelearemos en susurros).
CHAR_TALK lumi Asleep
	ko 쿠울……
	ja すう……
	en Zzz…
	zh 呼……
	tw 呼……
	es Zzz…
CHAR_TALK akane Smile VN02
	ko (바로 그거예요. 루미처럼요.)
	ja （その調子です。ルミのように）
	en (Exactly. Like Lumi.)
	zh （没错，就像露米这样。）
	tw （沒錯，就像露米這樣。）
	es (Eso es. Como Lumi).
SHAKE_BG ALL 1 time=0.5 next=NONE
SE_PLAY Sound/Fx/Battle/Common/hit_heavy.ogg
CHAR_TALK lumi Surprise LobbyIdleRnd01,VN01
	ko 에, 에…… 에취이이!
	ja は、は……はーっくしょん！
	en Ah… ah… ACHOOO!
	zh 阿、阿……阿嚏——！
	tw 哈、哈……哈啾——！
	es Ah… ah… ¡ACHÍÍÍS!
CHAR_TALK akane Panic VN04
	ko ……들었어요.
	ja ……聞かれました。
	en …It heard that.
	zh ……它听见了。
	tw ……它聽見了。
	es …Lo ha oído.

TALK_OUT
BGM_STOP time=0.5
GROUP_START
CHAR_FADE akane FADE_OUT time=0.3
CHAR_FADE lumi FADE_OUT time=0.3
BG_LOAD FADE_OUT time=0.5
GROUP_END
CLOSE
