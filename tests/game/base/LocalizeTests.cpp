/*
 * Checks how a key becomes the text on the screen: the column of the language, references to other
 * texts, formatted arguments, Korean particles, and the bracketed places in descriptions of
 * skills, sets and lessons. The tests fill string tables in memory and compare the results with
 * their colour tags. Where places name skills or units, the rule tables are handed over with
 * UseTables before a text is asked for.
 */
#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/tables/GameTable.h"
#include "game/tables/StringTable.h"
#include "game/tables/TitleStringTable.h"
#include "schema/UnitEnums.h"
#include "tests/support/Errors.h"

#include <gtest/gtest.h>

/// The game's texts, loaded: the same in every language.
struct Texts : FLocalizeString
{
	// The first cell of a row is the key, the other six are the languages. The rows have to be in
	// the table before InitLocalize reads it.
	explicit Texts(std::initializer_list<std::pair<const char*, const char*>> texts)
	{
		for (const auto& [key, text] : texts)
			table.Strings.Add({ key, text, text, text, text, text, text });
		InitLocalize(eLANGUAGE::ENG, &table);
	}
	// Kept as a member, so the table handed to InitLocalize lives as long as the texts.
	StringTable table;
};

TEST(Localize, EachLanguageHasItsColumnAndLaterRowsWin)
{
	// The title's texts are loaded first and the game's on top. "Start" is in both and ends with
	// the game's text; "Quit" is in the title's table alone, and the game's "Go to [&Quit]" still
	// finds it.
	TitleStringTable title;
	title.Strings.Add({ "Start", "시작", "スタート", "Start", "开始", "開始", "Empezar" });
	title.Strings.Add({ "Quit", "종료", "終了", "Quit", "退出", "退出", "Salir" });
	StringTable game;
	// Two rows with one key: the second wins, so Korean gives "K" and not "k".
	game.Strings.Add({ "Start", "k", "j", "e", "s", "t", "p" });
	game.Strings.Add({ "Start", "K", "J", "Go to [&Quit]", "S", "T", "P" });

	FLocalizeString texts;
	EXPECT_EQ(texts.GetText("Start"), "[c][FF0000][E]Start[-][/c]") << "before any load";
	const struct
	{
		eLANGUAGE language;
		const char* title;
		const char* game;
		const char* atlas;
	} cases[] = {
		{ eLANGUAGE::KOR, "시작", "K", "Icon-Item" },
		{ eLANGUAGE::JPN, "スタート", "J", "Icon-Item-JPN" },
		{ eLANGUAGE::ENG, "Start", "Go to Quit", "Icon-Item-ENG" },
		{ eLANGUAGE::CHS, "开始", "S", "Icon-Item-CHS" },
		{ eLANGUAGE::CHT, "開始", "T", "Icon-Item-CHT" },
		{ eLANGUAGE::ESP, "Empezar", "P", "Icon-Item-ESP" },
	};
	// One object goes through all languages. From the second round on, loading the title has to
	// replace the game's "Start" of the round before. The atlas is asked for with a Japanese
	// suffix, which has to be exchanged, or dropped for Korean.
	for (const auto& c : cases)
	{
		EXPECT_TRUE(texts.InitLocalize_Title(c.language, &title));
		EXPECT_EQ(texts.GetText("Start"), c.title);
		texts.InitLocalize(c.language, &game);
		EXPECT_EQ(texts.GetText("Start"), c.game);
		EXPECT_EQ(texts.GetAtlasName("Icon-Item-JPN"), c.atlas);
	}
	// A missing table is reported with false, and the texts of the last round are gone afterwards.
	EXPECT_FALSE(texts.InitLocalize_Title(eLANGUAGE::ENG, nullptr));
	EXPECT_EQ(texts.GetText_Label("Start"), "");

	// SaveLanguage is not told where to write: it uses the newest FSaveData, so this one has to
	// exist before the call. The default of 0 below cannot be mistaken for the stored 2.
	FSaveData saved;
	texts.SaveLanguage();
	EXPECT_EQ(saved.GetValueToInteger(eSAVETYPE::LANGUAGE, 0), 2);
}

TEST(Localize, TextsReferToOthers)
{
	AllowErrors("There is no text");
	// "1" becomes "12[&3]" and then "123", as references inside an inserted text are followed too.
	// A reference that is broken by a new line or never closed stays as it is.
	const Texts texts{ { "1", "1[&2]" }, { "2", "2[&3]" }, { "3", "3" }, { "Both", "[&3] and [&2]" }, { "Lost", "a [&No] b" },
		{ "Empty", "[&]" }, { "Broken", "[&3\n] [&3" }, { "Loop", "x[&Loop]" }, { "Flood", "[&Flood][&Flood]" } };
	// Takes the place of a reference that never ends. "Loop" begins with one x, each of 10,000
	// replacements adds another, and the error follows the 10,001st.
	const std::string error = "[c][FF0000][E]ERROR[-][/c]";
	const std::pair<const char*, std::string> cases[] = {
		{ "1", "123" },
		{ "Both", "3 and 23" },
		{ "Lost", "a [c][FF0000][E]No[-][/c] b" },
		{ "Empty", "[FF0000][ErrStr][-]" },
		{ "Broken", "[&3\n] [&3" },
		{ "Loop", std::string(10001, 'x') + error },
	};
	for (const auto& [key, expected] : cases)
		EXPECT_EQ(texts.GetText(key), expected) << key;
	// Each replacement turns one reference into two, so the text could grow without end. Only its
	// length is checked, which has to stay below 2,097,152.
	EXPECT_LT(texts.GetText("Flood").size(), 2u << 20);
}

TEST(Localize, LookUps)
{
	AllowErrors("There is no text");
	ExpectError("{0} {5}");
	const Texts texts{ { "Lack", "{0} of {1:#,##0}" }, { "Broken", "{0} {5}" }, { "Blank", "" },
		{ "Text_Red", "[FF0000]{0}[-]" } };
	// An empty key gives an empty text, but with arguments it is marked as an error. A key whose
	// text is blank counts as missing and is shown itself, except in a label, which stays empty.
	EXPECT_EQ(texts.GetText(""), "");
	EXPECT_EQ(texts.GetText("", 1), "[c][FF0000][E][-][/c]");
	EXPECT_EQ(texts.GetText("Blank"), "[c][FF0000][E]Blank[-][/c]");
	EXPECT_EQ(texts.GetText("Blank", 1), "[c][FF0000][E]Blank[-][/c]");
	EXPECT_EQ(texts.GetText_Label("Blank"), "");
	EXPECT_EQ(texts.GetText("Lack", "Gold", 12345), "Gold of 12,345");
	// One argument cannot fill {5}. The text then comes back wholly unfilled, even where {0} could
	// have been, and the error is logged.
	EXPECT_EQ(texts.GetText("Broken", 1), "{0} {5}");
	EXPECT_EQ(texts.GetColoredText(eTextColor::Text_Red, 7), "[FF0000]7[-]");
	// NONE has no text to look up, so the value stands alone.
	EXPECT_EQ(texts.GetColoredText(eTextColor::NONE, 1.5f), "1.5");
}

TEST(Localize, KoreanParticlesFollowTheName)
{
	StringTable table;
	const auto add = [&table](const char* key, const char* text) {
		table.Strings.Add({ key, text, text, text, text, text, text });
	};
	add("Came", "{0}이(가) 왔어요");
	add("Met", "{0}({1})을(를) 만났어요");
	add("Quoted", "‘{0}’은(는) {1}(으)로");
	FLocalizeString texts;
	texts.InitLocalize(eLANGUAGE::KOR, &table);
	// The last sound of the name chooses: 루미 ends in a vowel and takes 가, 긴 ends in a consonant
	// and takes 이. Digits and Latin letters go by how they are read: 100 is 백, the 5 is 오. Colour
	// tags are passed over. Where the sound cannot be told, as for 月 or an empty name, both forms
	// stay.
	const std::pair<const char*, const char*> names[] = {
		{ "루미", "루미가 왔어요" },
		{ "긴", "긴이 왔어요" },
		{ "[D6F54A]긴[-]", "[D6F54A]긴[-]이 왔어요" },
		{ "100", "100이 왔어요" },
		{ "Lv.5", "Lv.5가 왔어요" },
		{ "Sam", "Sam이 왔어요" },
		{ "月", "月이(가) 왔어요" },
		{ "", "이(가) 왔어요" },
	};
	for (const auto& [name, expected] : names)
		EXPECT_EQ(texts.GetText("Came", name), expected);
	// The bracketed part is passed over: 를 follows the vowel of 루미, where 전설 would have asked for
	// 을.
	EXPECT_EQ(texts.GetText("Met", "루미", "전설"), "루미(전설)를 만났어요");
	// 교실 ends in ㄹ, which takes 로 like a vowel; 식당 in the next line ends in another consonant and
	// takes 으로.
	EXPECT_EQ(texts.GetText("Quoted", "노을 가르기", "교실"), "‘노을 가르기’는 교실로");
	EXPECT_EQ(texts.GetText("Quoted", "종", "식당"), "‘종’은 식당으로");
	texts.InitLocalize(eLANGUAGE::JPN, &table);
	EXPECT_EQ(texts.GetText("Came", "루미"), "루미이(가) 왔어요") << "other languages are left alone";
}

/// Rules with one skill, three battle options and one unit.
struct Descriptions : testing::Test
{
	// Skill 101 sets no numbers of hits, and the two units hold the same skills in opposite order,
	// so a mix-up shows in the text.
	Descriptions()
	{
		tables.UnitSkills.Add({ .ID = 100, .Name = "Slash", .SkillAtkCnt = 3, .SkillAddAtkCnt = 1 });
		tables.UnitSkills.Add({ .ID = 101, .Name = "Rain" });
		tables.BattleOptions.Add(
			{ .ID = 7, .BOFuncRate = -1500, .BOFuncValue1 = -30, .BOFuncValue2 = 12, .BOFuncValue3 = 1234.56f });
		tables.Units.Add({ .ID = 1, .Name = "Ann", .SkillID1 = 100, .SkillID2 = 101 });
		tables.Units.Add({ .ID = 2, .Name = "Bo", .SkillID1 = 101, .SkillID2 = 100 });
	}
	GameTable tables;
};

TEST_F(Descriptions, PlacesOfSkills)
{
	// A and AD read the two hit counts of a skill, R and V1 to V3 the numbers of a battle option.
	// The sign is dropped, so -1500 becomes "1,500", and 1234.56 is rounded to "1,234.6". Spaces
	// around the ID are allowed. A bad number, an unknown ID and an unknown type each leave their
	// own mark, while lower case and an unclosed bracket are plain text.
	const std::pair<const char*, const char*> cases[] = {
		{ "Hits [A:100] times", "Hits 3 times" },
		{ "[AD: 100 ]", "1" },
		{ "[R:7]", "1,500" },
		{ "[V1:7] [V2:7] [V3:7]", "30 12 1,234.6" },
		{ "[A:x]", "[FF0000][ErrStr_ID_Format]x[-]" },
		{ "[R:9999]", "[FF0000][ErrStr]9999[-]" },
		{ "[Q:7]", "[FF0000][ErrStr_Type]Q[-]" },
		{ "[FF0000]red[-] [a:1] [A:1", "[FF0000]red[-] [a:1] [A:1" },
	};
	for (const auto& [text, expected] : cases)
	{
		Texts texts{ { "Desc", text } };
		texts.UseTables(&tables);
		EXPECT_EQ(texts.GetText_SkillDesc("Desc"), std::string("[c]") + expected + "[/c]");
		// Half of 255 is rounded up to 128, hence the 80 in FF8000.
		EXPECT_EQ(texts.GetText_SkillDesc("Desc", Color{ 1, 0.5f, 0 }), std::string("[c][FF8000]") + expected + "[-][/c]");
	}
}

TEST_F(Descriptions, Auras)
{
	const Texts texts{ { "Aura", "{1} +{0}% {2} {3}" }, { "AuraValue", "{0:0.0}" }, { "Aura_Info_All", "Everyone" },
		{ "Aura_Info_ATK", "attack" }, { "Aura_Info_Arena", "in the arena" } };
	// AuraInfo lists the value, who, what and where, for {0} to {3} in this order; the text may
	// use them in another. The words are looked up with "Aura_Info_" before them, so All becomes
	// "Everyone".
	UnitSkillRow skill{ .Desc = "Aura", .SkillBtnType = eActionBtnType::Aura, .AuraInfo = "12.5,All,ATK,Arena" };
	EXPECT_EQ(texts.GetText_UnitSkillDesc(skill), "Everyone +12.5% attack in the arena");
	skill.AuraInfo = "oops,All";
	ExpectError("There is no text 'Aura_Info_'");
	// "oops" is no number and counts as 0.0. The last two parts are missing and leave error marks,
	// so only the first 15 characters are compared.
	EXPECT_EQ(texts.GetText_UnitSkillDesc(skill).substr(0, 15), "Everyone +0.0% ");
	// For a skill that is no aura the places stay unfilled, even though AuraInfo is still set.
	skill.SkillBtnType = eActionBtnType::Active;
	EXPECT_EQ(texts.GetText_UnitSkillDesc(skill), "[c]{1} +{0}% {2} {3}[/c]");
}

TEST_F(Descriptions, SetsOfArtifacts)
{
	const Texts texts{ { "Set", "ATK {0}, HP {1}%" } };
	// The values belong to the types by position. Type 11 shows a tenth of its value, 125 as 12.5,
	// and type 2 the value itself. A type without a value leaves an error mark in its place.
	const struct
	{
		const char* types;
		const char* values;
		const char* expected;
	} cases[] = {
		{ "2/11", "50/125", "[c]ATK 50, HP 12.5%[/c]" },
		{ "", "", "[c]ATK {0}, HP {1}%[/c]" },
		{ "2/11", "50", "[c]ATK 50, HP [FF0000][ErrStr_ID_Format][-]%[/c]" },
	};
	for (const auto& c : cases)
		EXPECT_EQ(texts.GetText_ArtifactsSetDesc({ .Desc = "Set", .SetOptType = c.types, .SetOptValue = c.values }), c.expected);
}

TEST_F(Descriptions, TutorialNamesUnitsAndTheirSkills)
{
	Texts texts{ { "Ann", "Anna" }, { "Bo", "Bob" }, { "Slash", "Slash!" }, { "Rain", "Rain!" },
		{ "T", "[U2] uses [S1], [U1] [S2]" }, { "Wrong", "[U0] [U3] [U1] [S9]" } };
	texts.UseTables(&tables);
	// [U1] and [U2] count from 1 through this list: the second is unit 2, whose Name "Bo" is
	// itself a key for "Bob". Outside the Stage nothing is filled in, and numbers without a match,
	// such as [U0] and [U3], stay as written.
	const int units[] = { 1, 2 };
	EXPECT_EQ(texts.GetText_Tutorial("T", eSceneType::Stage, units), "Bob uses Rain!, Anna Slash!");
	EXPECT_EQ(texts.GetText_Tutorial("T", eSceneType::Lobby, units), "[U2] uses [S1], [U1] [S2]");
	EXPECT_EQ(texts.GetText_Tutorial("Wrong", eSceneType::Stage, units), "[U0] [U3] Anna [S9]");
}
