/*
 * Checks which words players may enter and how foreign text is kept from changing a label. In the
 * table of cases IsCheckInputWord gives its verdict and ports.Take tells what the player was
 * shown. The two must agree: nothing shown means accepted, unless the last argument switches the
 * messages off.
 */
#include "TestGame.h"
#include "game/rules/Words.h"

struct Words : TestGame
{
	Words()
	{
		texts.Add({ { "TextChange_Error_Empty", "Write something" }, { "TextChange_Error_Length", "At most {0}" },
			{ "TextChange_Error_WrongWord", "Not allowed:" } });
		// The empty entry has to be skipped, since every text contains it and nothing would pass.
		info.CommandCheckList = { "", "Goblin", "trôl" };
	}
};

TEST_F(Words, InNamesAndTexts)
{
	const struct
	{
		const char* text;
		bool isName;
		Shown shown;
	} cases[] = {
		{ "Ada99", true, {} }, { "é한글かなカナ漢字", true, {} }, { "", true, { "Write something" } }, { "", false, {} },
		{ "ten letter", false, {} }, { "eleven more", false, { "At most 10" } },
		{ "seven\U0001F600\U0001F600", false, {} }, // each counts twice
		{ "seven.\U0001F600\U0001F600\U0001F600", false, { "At most 10" } },
		{ "A da", true, { "Not allowed:\nWrite something" } }, { "Ada!?", true, { "Not allowed:\n!" } }, { "Ada!?", false, {} },
		{ "\u00A0\u00AD", true, { "Not allowed:\n\u00A0" } }, // nobody would see it
		{ "Ada\U0001F600", true, { "Not allowed:\n\U0001F600" } }, { "hobGOBLINs", true, { "Not allowed:\ngoblin" } },
		{ "TRO\u0302L", false, { "Not allowed:\ntrôl" } }, // written as letter and accent
	};
	// A space would be invisible as the reported character, so for "A da" the message for empty
	// input takes its place.
	for (const auto& c : cases)
	{
		EXPECT_EQ(IsCheckInputWord(info, c.text, 10, c.isName, true), c.shown.empty()) << c.text;
		EXPECT_EQ(ports.Take(), c.shown) << c.text;
	}
	EXPECT_FALSE(IsCheckInputWord(info, "", 10, true, false));
	EXPECT_EQ(ports.Take(), Shown()) << "nobody asked why";
}

TEST_F(Words, Codes)
{
	EXPECT_TRUE(CheckRegularExpressions(""));
	EXPECT_TRUE(CheckRegularExpressions("aZ09"));
	for (const char* wrong : { "a b", "é", "a-b", "a\n" })
		EXPECT_FALSE(CheckRegularExpressions(wrong)) << wrong;
}

TEST_F(Words, OfOthersCannotColourALabel)
{
	EXPECT_EQ(GetNeutralizeString("[FF0000]Hi[-] <b>"), "［FF0000］Hi［-］ ＜b＞");
	EXPECT_EQ(GetNeutralizeString("a\x01\n\xFF\uFFFD\u0085b"), "ab");
	EXPECT_EQ(GetNeutralizeString(""), "");
	// The filter returns the character itself, or 0 to refuse it. A bracket may be typed, although
	// GetNeutralizeString replaces it.
	EXPECT_EQ(GetInputFieldFilteredChar("", 0, U'['), U'[');
	EXPECT_EQ(GetInputFieldFilteredChar("", 0, U'\t'), 0u);
	EXPECT_EQ(GetInputFieldFilteredChar("", 0, U'☃'), 0u);
}
