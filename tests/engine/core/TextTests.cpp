/*
 * Checks the text functions, mostly with tables of an input and its expected result: lengths,
 * encodings, normal form and case, character kinds, cutting, and the parsing of numbers. Broken
 * bytes and malformed numbers stand beside good input, because they too have fixed results. The
 * tests share no state, so their order does not matter.
 */
#include "engine/core/Text.h"

#include <gtest/gtest.h>

using namespace std::string_literals;

TEST(Text, Lengths)
{
	struct Case
	{
		const char* name;
		const char* text;
		int units, visible;
	};
	// Units are those of UTF-16. The family is three emoji of two units each with two joiners of
	// one unit between them, 3 * 2 + 2 = 8. The flag is two letters of two units each.
	const Case cases[] = {
		{ "empty", "", 0, 0 },
		{ "Latin", "abc", 3, 3 },
		{ "Korean", "한글", 2, 2 },
		{ "emoji take two units", "😀", 2, 1 },
		{ "a letter with a mark of its own", "e\u0301", 2, 1 },
		{ "a family of joined emoji", "👨‍👩‍👧", 8, 1 },
		{ "a flag", "🇰🇷", 4, 1 },
		{ "broken bytes count one each", "a\xFF\xC3", 3, 3 },
	};
	for (const Case& c : cases)
	{
		EXPECT_EQ(Utf16Length(c.text), c.units) << c.name;
		EXPECT_EQ(CountVisibleCharacters(c.text), c.visible) << c.name;
		EXPECT_EQ(ToUtf16(c.text).size(), static_cast<size_t>(c.units)) << c.name;
	}
	// The emoji fills the second and third unit. A cut after two units would split it, so it is
	// dropped whole and the result is shorter than allowed.
	EXPECT_EQ(CutToUtf16("a😀b", 2), "a") << "half an emoji is none";
	EXPECT_EQ(CutToUtf16("a😀b", 3), "a😀");
	EXPECT_EQ(CutToUtf16("abc", 99), "abc");
	EXPECT_EQ(CutToUtf16("abc", 0), "");
}

TEST(Text, EncodingsThereAndBack)
{
	for (const char* text : { "", "plain", "ñ 한글 漢字 😀", "\U0010FFFF\uE000" })
		EXPECT_EQ(ToUtf8(ToUtf16(text)), text);
	// The literal is in two parts because a hexadecimal escape takes every digit that follows:
	// written together, the b would become part of the number.
	EXPECT_EQ(ToUtf8(u"a\xD800"
					 u"b"),
		"a\uFFFDb")
		<< "half a pair";
	EXPECT_EQ(ToValidUtf8("a\xFFz"), "a\uFFFDz");
	// These three bytes would be U+D800. Each of them is replaced on its own.
	EXPECT_EQ(ToValidUtf8("\xED\xA0\x80"), "\uFFFD\uFFFD\uFFFD") << "encoded halves of pairs are not characters";
	// The first four bytes are a little-endian byte order mark and do not appear in the result.
	// Then 00 F6 01 00 reads as 0x1F600, the emoji. The s suffix keeps the zero bytes.
	EXPECT_EQ(FromUtf32Bytes("\xFF\xFE\0\0A\0\0\0\x00\xF6\x01\0"s), "A😀");
	// The number beyond Unicode gives one replacement character and the single byte left over at
	// the end gives another.
	EXPECT_EQ(FromUtf32Bytes("A\0\0\0\xFF\xFF\xFF\xFF\0"s), "A\uFFFD\uFFFD");
}

TEST(Text, NormalFormAndCase)
{
	EXPECT_EQ(ToNormalForm("e\u0301"), "é");
	EXPECT_EQ(ToNormalForm("\u1112\u1161\u11AB"), "한");
	EXPECT_EQ(ToNormalForm("a\xFF"), "a\uFFFD");
	EXPECT_EQ(ToLower("ÄBC Ω 한"), "äbc ω 한");
	EXPECT_EQ(ToUpper("añb é 한"), "AÑB É 한");
	EXPECT_TRUE(EqualsIgnoreCase("Straße É", "sTRAßE é"));
	EXPECT_FALSE(EqualsIgnoreCase("abc", "abcd"));
	EXPECT_TRUE(ContainsIgnoreCase("What a BADword!", "badWORD"));
}

TEST(Text, CharacterKinds)
{
	EXPECT_TRUE(IsControl(U'\n'));
	EXPECT_FALSE(IsControl(U' '));
	EXPECT_TRUE(IsOtherSymbol(U'😀'));
	EXPECT_FALSE(IsOtherSymbol(U'+'));
	struct Case
	{
		char32_t character;
		eScript script;
	};
	// Several of these sit on a border: ÿ is U+00FF, the last of its block, and Ā is U+0100. 힣 is
	// the last syllable, ㄱ is a single letter outside the syllables, and 0x110000 is one past the
	// last character.
	const Case cases[] = {
		{ U'a', eScript::BasicLatin },
		{ U'ÿ', eScript::Latin1Supplement },
		{ U'Ā', eScript::Other },
		{ U'あ', eScript::Hiragana },
		{ U'ア', eScript::Katakana },
		{ U'漢', eScript::CjkIdeographs },
		{ U'힣', eScript::HangulSyllables },
		{ U'ㄱ', eScript::Other },
		{ 0x110000, eScript::Other },
	};
	for (const Case& c : cases)
		EXPECT_EQ(ScriptOf(c.character), c.script) << static_cast<uint32_t>(c.character);
}

TEST(Text, Cutting)
{
	using Pieces = std::vector<std::string_view>;
	// There is one piece more than there are separators, so even an empty text gives one empty
	// piece.
	EXPECT_EQ(Split("1//3", '/'), (Pieces{ "1", "", "3" }));
	EXPECT_EQ(Split("", '/'), (Pieces{ "" }));
	EXPECT_EQ(Split("/", '/'), (Pieces{ "", "" }));
	EXPECT_EQ(Trim(" \t a b\r\n"), "a b");
	EXPECT_EQ(Trim("  "), "");
	EXPECT_EQ(Replace("a--b--", "--", "+"), "a+b+");
	EXPECT_EQ(Replace("abc", "", "+"), "abc");
	EXPECT_EQ(Join({ "a", "", "c" }, "/"), "a//c");
}

TEST(Text, WholeNumbers)
{
	struct Case
	{
		const char* text;
		bool valid;
		int value;
	};
	const Case cases[] = {
		{ "12", true, 12 },
		{ " -7\n", true, -7 },
		{ "+5", true, 5 },
		{ "2147483647", true, 2147483647 },
		{ "2147483648", false, 0 },
		{ "", false, 0 },
		{ "+", false, 0 },
		{ "+-5", false, 0 },
		{ "1 2", false, 0 },
		{ "12.0", false, 0 },
		{ "0x10", false, 0 },
	};
	for (const Case& c : cases)
	{
		// Starting from 99 shows that a failed parse sets the value to 0 instead of leaving it
		// alone.
		int value = 99;
		EXPECT_EQ(TryParseInt(c.text, value), c.valid) << c.text;
		EXPECT_EQ(value, c.value) << c.text;
		if (c.valid)
			EXPECT_EQ(ParseInt(c.text), c.value);
		else
			EXPECT_THROW(ParseInt(c.text), NumberError) << c.text;
	}
	EXPECT_EQ(ParseLong("-9223372036854775808"), std::numeric_limits<int64_t>::min());
	uint64_t large = 0;
	EXPECT_TRUE(TryParseUnsignedLong("18446744073709551615", large));
	EXPECT_FALSE(TryParseUnsignedLong("-1", large));

	int64_t whole = 0;
	// The notation may be a decimal as long as the value is whole.
	EXPECT_TRUE(TryParseWhole("12.0", whole) && whole == 12);
	EXPECT_TRUE(TryParseWhole("1e3", whole) && whole == 1000);
	EXPECT_FALSE(TryParseWhole("12.5", whole));
}

TEST(Text, Decimals)
{
	struct Case
	{
		const char* text;
		float value;
	};
	const Case cases[] = {
		{ "1.5", 1.5f },
		{ " -0.25 ", -0.25f },
		{ "+3", 3 },
		{ ".5", 0.5f },
		{ "5.", 5 },
		{ "1e3", 1000 },
		{ "-2E-2", -0.02f },
		{ "", 0 },
		{ "abc", 0 },
		{ "1,5", 0 },
		{ "1.5x", 0 },
		{ "nan", 0 },
		{ "inf", 0 },
		{ "1e999", 0 },
		{ "1e-999", 0 },
		{ "1e-50", 0 },
		{ "1e50", 0 },
	};
	for (const Case& c : cases)
		EXPECT_EQ(ParseFloat(c.text), c.value) << c.text;
	// ParseFloat gives 0 both for a tiny number and for an error. Only the return value here tells
	// 1e-50 from 1e50, which fits a double but not a float.
	float value = 0;
	EXPECT_TRUE(TryParseFloat("1e-50", value)) << "too small to hold is zero";
	EXPECT_FALSE(TryParseFloat("1e50", value)) << "too large to hold is an error";
	EXPECT_FALSE(TryParseFloat("1e999", value));
	EXPECT_EQ(ParseDouble("0.1"), 0.1);
}
