/*
 * Checks how text becomes glyphs and glyphs become lines, without a world or a screen. A
 * ShapedText holds the plain text and its glyphs for one language, and a TextLayout breaks these
 * into lines for a style. Both the shaped text and the style are passed again when glyphs or
 * carets are asked for, and must be the ones the layout was made with. Positions in the text are
 * bytes of UTF-8, and y falls from line to line.
 */
#include "engine/core/Text.h"
#include "engine/widget/TextLayout.h"

#include <gtest/gtest.h>

// The fonts are loaded at the first call and shared by all tests after it.
static FontLibrary& Fonts()
{
	static const std::unique_ptr<FontLibrary> fonts = FontLibrary::MakeInstalled();
	return *fonts;
}

// Lays the text out at size 20 and gives its plain form back with a '|' wherever a new line
// starts.
static std::string LinesOf(const char* language, const char* text, float width, eTextAlign align = eTextAlign::Left)
{
	const ShapedText shaped(text, true, Fonts().Get("Regular", language), language);
	TextStyle style;
	style.size = 20;
	style.width = width;
	style.align = align;
	const TextLayout layout(shaped, style);
	std::string lines;
	for (const TextLayout::Line& line : layout.Lines())
	{
		// Lines count in glyphs, and each glyph knows its byte in the plain text. The end of the
		// last line is one past the last glyph, for which the text's length stands in.
		const auto place = [&](std::uint32_t glyph) {
			return glyph < shaped.Glyphs().size() ? shaped.Glyphs()[glyph].place : shaped.Plain().size();
		};
		lines += (lines.empty() ? "" : "|") + shaped.Plain().substr(place(line.first), place(line.end) - place(line.first));
	}
	return lines;
}

TEST(Texts, BreakIntoLines)
{
	struct Case
	{
		const char* name;
		const char* language;
		const char* text;
		float width;
		const char* expected;
	};
	// Full letters are 20 wide, so 80 holds four of them. いろはに would fill such a line, but the
	// comma may not start the next one, so に goes down with it. A space at a break stays on the
	// upper line, while a written line end belongs to neither. Markup is taken out only where it
	// is understood: [x] and [abc] stay as text.
	const Case cases[] = {
		{ "English between words", "en", "The quick brown fox", 100, "The quick |brown fox" },
		{ "a word longer than the line", "en", "Donaudampfschiff", 80, "Donaud|ampfsc|hiff" },
		{ "Korean between words, not syllables", "ko", "다람쥐 헌 쳇바퀴에", 100, "다람쥐 헌 |쳇바퀴에" },
		{ "Japanese keeps the comma on its line", "ja", "いろはに、ほへと", 80, "いろは|に、|ほへと" },
		{ "Japanese between phrases", "ja", "新任コーチパック", 140, "新任|コーチパック" },
		{ "hiragana with their noun", "ja", "オンラインでのみ開きます。", 180, "オンラインでのみ|開きます。" },
		{ "a noun with the foreign word in it", "ja", "あの抹茶プリン", 120, "あの|抹茶プリン" },
		{ "a written gap", "ja", "ステップ\u200bギフト", 120, "ステップ\u200b|ギフト" },
		{ "no letter alone on the last line", "ja", "手を挙げている方？", 165, "手を|挙げている方？" },
		{ "a number with its unit", "ja", "最大100回まで", 100, "最大|100回まで" },
		{ "a polite prefix with its noun", "ja", "こちらへ、お客さん", 120, "こちらへ、|お客さん" },
		{ "a phrase longer than the line", "ja", "ステップギフト", 80, "ステップ|ギフト" },
		{ "Chinese anywhere", "zh-Hans", "天地玄黄宇宙", 80, "天地玄黄|宇宙" },
		{ "Chinese strands no letter", "zh-Hant", "造成三倍的傷害。", 120, "造成三倍的|傷害。" },
		{ "a pause with the sentence that it opens", "en", "Come in! …There.", 100, "Come in! |…There." },
		{ "a pause within Chinese", "zh-Hans", "别摇！……看，都起立了。", 100, "别摇！|……看，都|起立了。" },
		{ "written line ends", "en", "one\n\ntwo", 500, "one||two" },
		{ "markup takes no room", "en", "[ff0000]a[-] b [x] [c][00ff0080]c[-][/c]", 500, "a b [x] c" },
		{ "colour words of no known length stay", "en", "[abc] [12345]", 500, "[abc] [12345]" },
	};
	for (const Case& c : cases)
		EXPECT_EQ(LinesOf(c.language, c.text, c.width), c.expected) << c.name;
}

TEST(Texts, NoWordIsForgottenBelowCentredLines)
{
	const char* const text = "So let's be tougher, too.";
	EXPECT_EQ(LinesOf("en", text, 210), "So let's be tougher, |too.");
	// Centred lines are evened out, so "tougher," goes down to keep "too." company, though it
	// would fit above.
	EXPECT_EQ(LinesOf("en", text, 210, eTextAlign::Center), "So let's be |tougher, too.");
	EXPECT_EQ(LinesOf("en", "one\n\ntwo", 500, eTextAlign::Center), "one||two");
}

TEST(Texts, PhrasesGiveWayWhereRoomIsShort)
{
	const char* const text = "今は効果がかかっていません。";
	const ShapedText shaped(text, true, Fonts().Get("Regular", "ja"), "ja");
	TextStyle style;
	style.size = 20;
	style.width = 160;
	// The 14 letters are 280 wide and could fill two lines of 160, but breaking only between
	// phrases takes three.
	EXPECT_EQ(TextLayout(shaped, style).Lines().size(), 3u) << LinesOf("ja", text, style.width);
	// Room for two lines of 25. Now a phrase may be split, which does not count as a broken word,
	// and the text fits at its full size.
	style.height = 50;
	const TextLayout layout(shaped, style);
	EXPECT_EQ(layout.Lines().size(), 2u);
	EXPECT_TRUE(layout.IsComplete() && !layout.HasBrokenWord()) << "a label would shrink it";
}

TEST(Texts, RegionsHaveTheirOwnShapes)
{
	const char* const languages[] = { "ja", "ko", "zh-Hans", "zh-Hant" };
	std::vector<std::uint32_t> shapes;
	// The same character is shaped once for each language, and the number of its glyph tells which
	// drawing was chosen.
	for (const char* language : languages)
		shapes.push_back(ShapedText("骨", true, Fonts().Get("Regular", language), language).Glyphs().at(0).glyph);
	EXPECT_NE(shapes[0], shapes[2]);
	EXPECT_NE(shapes[2], shapes[3]);
}

TEST(Texts, ShowNamesInAnyScript)
{
	for (const char* name : { "Nguyễn", "Дмитрий", "Ελένη", "สมชาย", "राम", "سلام", "שלום",
			 "\U0001F600\U0001F9D1\u200D\U0001F3EB\U0001F1F0\u2764\uFE0F\U0001F44D\U0001F3FD" })
		for (const char* language : { "en", "ja" })
		{
			const ShapedText shaped(name, false, Fonts().Get("Bold", language), language);
			// Glyph 0 is the box that a font shows for a missing letter. Joiners and variation
			// marks must not leave one either.
			for (const ShapedText::Glyph& glyph : shaped.Glyphs())
				EXPECT_NE(glyph.glyph, 0u) << name << " has a box in " << language;
		}
}

TEST(Texts, LinesOfArabicAreReadFromTheTop)
{
	for (const char* text : { "שלום לכולם ערב טוב", "مساء الخير يا أصدقاء" })
	{
		const ShapedText shaped(text, false, Fonts().Get("Regular", "en"), "en");
		TextStyle style;
		style.size = 20;
		style.width = 80;
		const TextLayout layout(shaped, style);
		// With one line only, the order of lines would not be tested.
		ASSERT_GT(layout.Lines().size(), 1u) << text;
		std::vector<std::pair<float, float>> seen; // how far down a letter stands, and how far left
		// Marks without advance are left out, and a glyph's own offset is taken back out of its
		// place. Rounding makes all letters of a line equally far down, so the pairs are sorted
		// only if upper lines come first and each line runs from right to left.
		layout.ForEachGlyph(shaped, style, [&](const ShapedText::Glyph& glyph, Vec2 pen) {
			if (glyph.advance > 0)
				seen.emplace_back(std::round(-pen.y + glyph.offset.y * style.size), -pen.x + glyph.offset.x * style.size);
		});
		EXPECT_TRUE(std::ranges::is_sorted(seen)) << text;
	}
}

TEST(Texts, StayOnTheirLinesWhateverTheyHold)
{
	const auto repeat = [](std::string_view text, int count) {
		std::string all;
		for (int i = 0; i < count; ++i)
			all += text;
		return all;
	};
	const std::pair<const char*, std::string> texts[] = {
		{ "the line breaker's end mark", "a\uFFFFb" },
		{ "flags", "\U0001F1F0\U0001F1F7 a\U0001F1E6b\U0001F1FF" },
		{ "accents above", "Z" + repeat("\u0301", 250) },
		{ "accents below", "a" + repeat("\u0323", 250) },
		{ "accents of all kinds", "o" + repeat("\u0302\u0334\u0489\u20E3", 60) },
		{ "accents on nothing", repeat("\u0300", 250) },
	};
	for (const auto& [name, text] : texts)
	{
		const ShapedText shaped(text, false, Fonts().Get("Regular", "en"), "en");
		// Nothing may be dropped or replaced, or a caret's byte would point elsewhere in the
		// original text.
		EXPECT_EQ(shaped.Plain().size(), text.size()) << name << ": carets stand between bytes";
		for (const ShapedText::Glyph& glyph : shaped.Glyphs())
			EXPECT_LE(std::abs(glyph.offset.y), 0.5f) << name;
	}
	// An ordinary pair of accents keeps both its glyphs: the bound on the offsets is not reached
	// by leaving accents out.
	EXPECT_EQ(ShapedText("q\u0302\u0301", false, Fonts().Get("Regular", "en"), "en").Glyphs().size(), 3u);
}

TEST(Texts, HoldAnyLetter)
{
	// In all languages, since the line breaker has a table for each.
	std::string all;
	// Every code up to 0x2FFFF, and above that only each 97th to save time. It starts at 1, so
	// there is no zero in the text.
	for (char32_t c = 1; c <= 0x10FFFF; c += c < 0x30000 ? 1 : 97)
		AppendCharacter(all, c);
	// The chain holds no fonts, so this is about getting through the text for each language, not
	// about its glyphs.
	for (const char* language : { "en", "ko", "ja", "zh-Hans", "zh-Hant", "es" })
		EXPECT_FALSE(ShapedText(all, false, FontChain(), language).Plain().empty());
}

TEST(Texts, CaretFindsItsPlace)
{
	// A Korean letter takes three bytes: 다 starts at 7 after the space, the line end is at 13 and
	// "abc" starts at 14.
	const ShapedText shaped("가나 다라\nabc", false, Fonts().Get("Regular", "ko"), "ko");
	TextStyle style;
	style.size = 20;
	style.width = 60;
	const TextLayout layout(shaped, style);
	// The end of a wrapped line and the start of the next are one place; the caret stands at the start.
	for (const std::size_t place : { 0, 3, 7, 10, 13, 14, 15, 17 })
	{
		const Vec2 caret = layout.CaretAt(shaped, style, place);
		// The point lies a little to the right of the caret and above its foot, inside the line.
		EXPECT_EQ(layout.PlaceAt(shaped, style, caret + Vec2(1, 5)), place) << place;
	}
}

TEST(Texts, CaretFollowsLettersThatRunToTheLeft)
{
	TextStyle style;
	style.size = 20;
	const auto caretIn = [&style](std::string_view text, std::size_t place) {
		const ShapedText shaped(text, false, Fonts().Get("Regular", "en"), "en");
		const TextLayout layout(shaped, style);
		const float x = layout.CaretAt(shaped, style, place).x;
		// The x is compared and not the place, since two places can share one x where directions
		// meet. At -5 the point is inside the first line.
		EXPECT_EQ(layout.CaretAt(shaped, style, layout.PlaceAt(shaped, style, { x, -5 })).x, x) << text << " at " << place;
		return x;
	};
	for (const std::string text : { "ש", "שלום", "سلام" })
	{
		EXPECT_EQ(caretIn(text, text.size()), 0) << text << ": the next letter will stand on the left";
		// These letters take two bytes each, so every step is the start of a letter.
		for (std::size_t place = 0; place < text.size(); place += 2)
			EXPECT_GT(caretIn(text, place), 0) << text << " at " << place;
	}
	EXPECT_GT(caretIn("ab שלום", 1), 0);
	// The Hebrew word starts at byte 3 on the right and ends at 11 on the left. So from the left
	// come byte 1 between "a" and "b", then the end at 11, then byte 5 after the first Hebrew
	// letter.
	EXPECT_LT(caretIn("ab שלום", 1), caretIn("ab שלום", 11));
	EXPECT_LT(caretIn("ab שלום", 11), caretIn("ab שלום", 5));
}
