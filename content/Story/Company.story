# Who can speak in any story, with the portrait that the backlog shows, and the faces that a line can ask for.

FACE Calm "MouthSmile02 60"
FACE Smile "FaceSmile 100, MouthSmile 80"
FACE Angry "FaceAngry 100, MouthAngry 80"
FACE Sad "FaceSad 100, MouthSad 80"
FACE Shy "FaceShy 100, MouthShy 80"
FACE Panic "FacePanic 100, MouthPanic 80"
FACE Serious "FaceSerious 100, MouthSerious 80"
FACE Surprise "FaceSurprise 100, MouthSurprise 70"
FACE Asleep "Blink 100, MouthSmile02 60"

SPEAKER kai Icon/Char/MainSlot/106_kai
	ko 카이
	ja カイ
	en Kai
	zh 凯
	tw 凱
	es Kai
SPEAKER haru Icon/Char/MainSlot/113_haru
	ko 하루
	ja ハル
	en Haru
	zh 阿春
	tw 阿春
	es Haru
SPEAKER momo Icon/Char/MainSlot/109_momo
	ko 모모
	ja モモ
	en Momo
	zh 桃桃
	tw 桃桃
	es Momo
SPEAKER suzu Icon/Char/MainSlot/116_suzu
	ko 스즈
	ja スズ
	en Suzu
	zh 小铃
	tw 小鈴
	es Suzu
SPEAKER toru Icon/Char/MainSlot/110_toru
	ko 토루
	ja トオル
	en Toru
	zh 彻
	tw 徹
	es Toru
SPEAKER otto Icon/Char/MainSlot/115_otto
	ko 오토
	ja オットー
	en Otto
	zh 奥托
	tw 奧托
	es Otto
SPEAKER akane Icon/Char/MainSlot/101_akane
	ko 아카네
	ja アカネ
	en Akane
	zh 茜
	tw 茜
	es Akane
SPEAKER vera Icon/Char/MainSlot/120_vera
	ko 베라
	ja ヴェラ
	en Vera
	zh 薇拉
	tw 薇拉
	es Vera
SPEAKER hana Icon/Char/MainSlot/112_hana
	ko 하나
	ja ハナ
	en Hana
	zh 小花
	tw 小花
	es Hana
SPEAKER enzo Icon/Char/MainSlot/119_enzo
	ko 엔조
	ja エンツォ
	en Enzo
	zh 恩佐
	tw 恩佐
	es Enzo
SPEAKER ren Icon/Char/MainSlot/103_ren
	ko 렌
	ja レン
	en Ren
	zh 莲
	tw 蓮
	es Ren
SPEAKER mika Icon/Char/MainSlot/104_mika
	ko 미카
	ja ミカ
	en Mika
	zh 米卡
	tw 米卡
	es Mika
SPEAKER juno Icon/Char/MainSlot/118_juno
	ko 주노
	ja ジュノ
	en Juno
	zh 朱诺
	tw 朱諾
	es Juno
SPEAKER milo Icon/Char/MainSlot/117_milo
	ko 마일로
	ja マイロ
	en Milo
	zh 米洛
	tw 米洛
	es Milo
SPEAKER sylva Icon/Char/MainSlot/105_sylva
	ko 실바
	ja シルヴァ
	en Sylva
	zh 希尔瓦
	tw 希爾瓦
	es Sylva
SPEAKER nina Icon/Char/MainSlot/114_nina
	ko 니나
	ja ニナ
	en Nina
	zh 妮娜
	tw 妮娜
	es Nina
SPEAKER lumi Icon/Char/MainSlot/102_lumi
	ko 루미
	ja ルミ
	en Lumi
	zh 露米
	tw 露米
	es Lumi
SPEAKER gin Icon/Char/MainSlot/108_gin
	ko 긴
	ja ギン
	en Gin
	zh 银
	tw 銀
	es Gin
SPEAKER noir Icon/Char/MainSlot/111_noir
	ko 누아르
	ja ノワール
	en Noir
	zh 诺瓦
	tw 諾瓦
	es Noir
SPEAKER yoru Icon/Char/MainSlot/107_yoru
	ko 요루
	ja ヨル
	en Yoru
	zh 小夜
	tw 小夜
	es Yoru
SPEAKER pudding Icon/Char/MainSlot/201_pudding_4
	ko 푸딩
	ja プリン
	en Pudding
	zh 布丁
	tw 布丁
	es Flan
SPEAKER cook Icon/Char/MainSlot/201_pudding_5
	ko 푸딩
	ja プリン
	en Pudding
	zh 布丁
	tw 布丁
	es Flan
SPEAKER dummy Icon/Char/MainSlot/202_dummy_4
	ko 연습 인형
	ja 練習人形
	en Dummy
	zh 练习人偶
	tw 練習人偶
	es Muñeco
SPEAKER headdummy Icon/Char/MainSlot/boss_312
	ko 수석 인형
	ja 首席人形
	en Head Dummy
	zh 首席人偶
	tw 首席人偶
	es Muñeco decano
SPEAKER librarian Icon/Char/MainSlot/202_dummy_2
	ko 연습 인형
	ja 練習人形
	en Dummy
	zh 练习人偶
	tw 練習人偶
	es Muñeco
SPEAKER guardian Icon/Char/MainSlot/boss_301
	ko 수호자
	ja 番人
	en Guardian
	zh 守卫
	tw 守衛
	es Guardián
SPEAKER catalogue Icon/Char/MainSlot/boss_310
	ko 목록함
	ja カード目録
	en Catalogue
	zh 目录柜
	tw 目錄櫃
	es Fichero
SPEAKER stove Icon/Char/MainSlot/boss_311
	ko 화덕 할머니
	ja かまどばあや
	en Granny Stove
	zh 炉灶婆婆
	tw 爐灶婆婆
	es Abuela Fogón
