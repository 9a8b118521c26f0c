/*
 * Turns text into glyphs and glyphs into lines. ShapedText reads the markup, has HarfBuzz shape
 * runs of one font, and marks where lines may break; none of this depends on a TextStyle.
 * TextLayout then wraps, cuts and aligns the glyphs for one style, and translates between places
 * in the text and caret positions. Everything is tied together by `place`, the byte in the plain
 * text where a glyph's character begins. A layout does not keep the text, so CaretAt and PlaceAt
 * need the same text and style that it was made with.
 */
#include "engine/widget/TextLayout.h"

#include "engine/core/Text.h"

#include <hb.h>
#include <linebreak.h>

#include <algorithm>
#include <cmath>

// The range includes the Hangul syllables; FindGaps has to exclude them itself.
static bool IsSquare(char32_t c) { return c >= 0x2e80 && c < 0xfe00; }

static bool IsHangul(char32_t c) { return ScriptOf(c) == eScript::HangulSyllables; }

ShapedText::ShapedText(std::string_view text, bool markup, const FontChain& fonts, std::string_view language)
{
	if (markup)
		ReadMarkup(text);
	else
		_plain = ToValidUtf8(text);
	// The order matters: Shape reads `_plain`, and MarkBreaks sets its marks on the glyphs that
	// Shape made.
	Shape(fonts, language);
	MarkBreaks(language);
}

// A colour in brackets applies until "[-]" takes it back, and colours can be nested. "[c]" and
// "[/c]" switch a flag that is independent of them. Each of these tags adds a paint that holds
// from its place in the plain text on; other brackets stay in the text.
void ShapedText::ReadMarkup(std::string_view text)
{
	std::vector<Color> colors;
	bool isOwn = false;
	const auto paint = [&] {
		_paints.push_back({ static_cast<std::uint32_t>(_plain.size()), colors.empty() ? Color() : colors.back(), isOwn });
	};
	const std::string valid = ToValidUtf8(text);
	std::string_view rest = valid;
	while (!rest.empty())
	{
		// Without a "]" the tag stays empty, as it does for "[]", and the bracket is treated as
		// text.
		const std::size_t end = rest.front() == '[' ? rest.find(']') : std::string_view::npos;
		const std::string_view tag = end != std::string_view::npos ? rest.substr(1, end - 1) : std::string_view();
		Color color;
		if (tag == "-")
		{
			if (!colors.empty())
				colors.pop_back();
		}
		else if (tag == "c" || tag == "/c")
			isOwn = tag == "c";
		else if (!tag.empty() && tag.front() != '#' && Color::TryFromHex(tag, color))
			colors.push_back(color);
		else
		{
			// Searching from 1 takes at least one character, so a "[" that begins no tag cannot
			// stop the loop.
			const std::size_t next = std::min(rest.find('[', 1), rest.size());
			_plain += rest.substr(0, next);
			rest.remove_prefix(next);
			continue;
		}
		paint();
		rest.remove_prefix(end + 1);
	}
}

std::string ShapedText::Strip(std::string_view text)
{
	ShapedText shaped;
	shaped.ReadMarkup(text);
	// A member is not moved on return by itself; without std::move the string would be copied.
	return std::move(shaped._plain);
}

/// Marks that change or join the character before them must not leave its font.
static bool Joins(char32_t c) { return c == 0x200d || (c >= 0x300 && c < 0x370) || (c >= 0xfe00 && c < 0xfe10); }

/// The fonts have emoji without colours, and would show a box beside the hand.
static bool IsSkinTone(char32_t c) { return c >= 0x1f3fb && c <= 0x1f3ff; }

// Splits the text into runs of one font and shapes them one by one. Line ends become blank glyphs
// of their own, without a font. With no fonts there are no glyphs, but the plain text remains.
void ShapedText::Shape(const FontChain& fonts, std::string_view language)
{
	if (fonts.empty())
		return;
	_glyphs.reserve(_plain.size());
	// The first font of the chain that has the character wins. If none has it, the first font has
	// to stand in.
	const auto fontFor = [&](char32_t c) {
		for (const Font* font : fonts)
			if (font->Has(c))
				return font;
		return fonts.front();
	};
	const Font* font = nullptr;
	std::size_t begin = 0;
	const auto endRun = [&](std::size_t end) {
		if (font != nullptr)
			ShapeRun(*font, begin, end, language);
		font = nullptr;
	};
	std::string_view rest = _plain;
	while (!rest.empty())
	{
		const std::size_t place = _plain.size() - rest.size();
		const char32_t c = TakeCharacter(rest);
		if (c == '\n')
		{
			endRun(place);
			Glyph end;
			end.place = static_cast<std::uint32_t>(place);
			end.isBlank = end.newLine = true;
			_glyphs.push_back(end);
			continue;
		}
		// Gets no glyph. The run ends before it, and the next character begins a new one.
		if (IsSkinTone(c))
		{
			endRun(place);
			continue;
		}
		// A space stays in the current run if the font has it; otherwise a text in a fallback font
		// would be split at its spaces.
		const Font* own = font != nullptr && (Joins(c) || (c == ' ' && font->Has(c))) ? font : fontFor(c);
		if (own == font)
			continue;
		endRun(place);
		font = own;
		begin = place;
	}
	endRun(_plain.size());
}

void ShapedText::ShapeRun(const Font& font, std::size_t begin, std::size_t end, std::string_view language)
{
	if (!font.IsOpen())
		return;
	// One buffer serves all calls, so texts must not be shaped on two threads at once.
	static hb_buffer_t* const buffer = hb_buffer_create();
	hb_buffer_clear_contents(buffer);
	// HarfBuzz gets the whole text and the range to shape: it can see the letters around the run,
	// and its clusters are places in `_plain`, not in the run.
	hb_buffer_add_utf8(
		buffer, _plain.data(), static_cast<int>(_plain.size()), static_cast<unsigned>(begin), static_cast<int>(end - begin));
	hb_buffer_guess_segment_properties(buffer); // Arabic and Hebrew names run from right to left
	// Set after the guess, which fills in a language too.
	if (!language.empty())
		hb_buffer_set_language(buffer, hb_language_from_string(language.data(), static_cast<int>(language.size())));
	hb_shape(font.Shaper(), buffer, nullptr, 0);
	const bool isLeftward = hb_buffer_get_direction(buffer) == HB_DIRECTION_RTL;
	// Runs from right to left come out in the order of the screen. Turned around, they follow the
	// text like all others, as wrapping needs it; PlaceLeftwardLetters arranges them for the
	// screen again.
	if (isLeftward)
		hb_buffer_reverse(buffer);

	unsigned count = 0;
	const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
	const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
	for (unsigned i = 0; i < count; ++i)
	{
		// A cluster is named by its first character, which decides for all its glyphs whether they
		// are blank or dense.
		std::string_view rest = std::string_view(_plain).substr(infos[i].cluster);
		const char32_t c = TakeCharacter(rest);
		// Accents can be stacked without end, and would paint over other people's lines.
		constexpr float kHighestMark = 0.5f, kLowestMark = -0.35f;
		const float rise = static_cast<float>(positions[i].y_offset) / Font::kShapingUnits;
		if (positions[i].x_advance == 0 && (rise > kHighestMark || rise < kLowestMark))
			continue;
		Glyph glyph;
		glyph.font = &font;
		// After shaping, this field holds the glyph's index in the font, no longer a character.
		glyph.glyph = infos[i].codepoint;
		glyph.place = infos[i].cluster;
		glyph.advance = static_cast<float>(positions[i].x_advance) / Font::kShapingUnits;
		glyph.offset = Vec2(positions[i].x_offset, positions[i].y_offset) / Font::kShapingUnits;
		glyph.isBlank = c == ' ' || c == 0x3000 || c == 0xa0 || c == '\t' || c == '\r';
		glyph.isDense = IsSquare(c);
		glyph.isLeftward = isLeftward;
		_glyphs.push_back(glyph);
	}
}

/// The line breaker aborts at U+FFFF, which it takes for its own end mark, and at the letters of flags, which its table does not
/// know. Others of the same length stand in for them.
static std::string ToBreakable(std::string text)
{
	static constexpr std::pair<std::string_view, std::string_view> kStandIns[] = {
		{ "\xEF\xBF\xBF", "\xEF\xBF\xBD" },
		{ "\xF0\x9F\x87", "\xF0\x9F\x98" },
	};
	for (const auto& [letter, standIn] : kStandIns)
		for (std::size_t at = text.find(letter); at != std::string::npos; at = text.find(letter, at))
			text.replace(at, letter.size(), standIn);
	return text;
}

/// "Wait! …Now go." A pause that opens a sentence keeps to its first word, as an opening bracket of the same length does.
static std::string HoldOpeningPauses(std::string text)
{
	static constexpr std::string_view kPause = "…", kBracket = "「";
	static constexpr std::string_view kBefore[] = { " ", "\n", "!", "?", "！", "？", "。", kBracket };
	const auto opensSentence = [](std::string_view before) {
		return before.empty() || std::ranges::any_of(kBefore, [&](std::string_view mark) { return before.ends_with(mark); });
	};
	for (std::size_t at = text.find(kPause); at != std::string::npos; at = text.find(kPause, at + kPause.size()))
	{
		// Skips a whole row of pauses to see what follows. In "……Now" the first becomes a bracket,
		// and since a bracket is among the marks in kBefore, the second does too. A pause before a
		// space, a line end or the end of the text stays as it is.
		const std::size_t end = std::min(text.find_first_not_of(kPause, at), text.size());
		if (end < text.size() && text[end] != ' ' && text[end] != '\n' && opensSentence(std::string_view(text).substr(0, at)))
			text.replace(at, kPause.size(), kBracket);
	}
	return text;
}

/// For each byte of the text, whether a line may end after it by the rules of its script alone.
static std::vector<char> FindBreaks(const std::string& plain, const std::string& language)
{
	// The tables of the line breaker are set up once, at the first call.
	static const bool ready = (init_linebreak(), true);
	std::vector<char> breaks(ready ? plain.size() : 0);
	const std::string text = HoldOpeningPauses(ToBreakable(plain));
	// The result for a character stands at its last byte, so breaks[place - 1] tells whether a
	// line may begin at `place`.
	set_linebreaks_utf8(reinterpret_cast<const utf8_t*>(text.data()), text.size(), language.c_str(), breaks.data());
	return breaks;
}

/// Whether a noun is half foreign there, as "matcha pudding" or "boss fight" is. Only a long one has to part.
static bool IsSeam(char32_t left, char32_t right)
{
	const eScript before = ScriptOf(left), after = ScriptOf(right);
	return (before == eScript::CjkIdeographs && after == eScript::Katakana) ||
		(before == eScript::Katakana && after == eScript::CjkIdeographs);
}

/// Korean is read in words, and Japanese in phrases: a noun with the hiragana that follow it. Chinese may break anywhere.
static bool SplitsPhrase(char32_t left, char32_t right, bool isJapanese)
{
	// True keeps the two together. In 私は猫が好き the hiragana stay with the noun before them, and a
	// noun after hiragana begins a new phrase: 私は, 猫が, 好き.
	const eScript before = ScriptOf(left), after = ScriptOf(right);
	if (before == eScript::HangulSyllables && after == eScript::HangulSyllables)
		return true;
	if (!isJapanese)
		return false;
	const bool isDigit = left >= '0' && left <= '9';
	const bool isPoliteStart = left == U'お' || left == U'ご';
	const bool isClosing = left == U'」' || left == U'』' || left == U'）';
	// Hiragana also follow a closing bracket, so that a particle does not begin a line after a
	// quotation.
	if (after == eScript::Hiragana)
		return isClosing || (before != eScript::Other && left != ' ');
	// A noun is held by a digit or a polite prefix before it, by more of its own script, and
	// across a seam.
	const bool isNoun = after == eScript::CjkIdeographs || after == eScript::Katakana;
	return isNoun && (isDigit || isPoliteStart || before == after || IsSeam(left, right));
}

void ShapedText::MarkBreaks(std::string_view language)
{
	if (_plain.empty())
		return;
	const std::vector<char> breaks = FindBreaks(_plain, std::string(language));
	const bool isJapanese = language == "ja", isChinese = language.starts_with("zh");
	const auto letterAt = [this](std::uint32_t place) {
		std::string_view rest = std::string_view(_plain).substr(place);
		return TakeCharacter(rest);
	};
	std::uint32_t before = 0;
	Glyph* last = nullptr; // where the last line of a paragraph could begin at the latest
	// Takes back the last possible break of a paragraph if it stands before an ideograph. In
	// Japanese this happens only if at most two glyphs would follow, as its last phrase may be
	// long enough to stand alone.
	const auto endParagraph = [&](const Glyph* end) {
		constexpr std::ptrdiff_t kLetterAndMark = 2;
		const bool isShort = last != nullptr && end - last <= kLetterAndMark;
		// One letter alone on the last line looks lost.
		if ((isChinese || (isJapanese && isShort)) && last != nullptr &&
			ScriptOf(letterAt(last->place)) == eScript::CjkIdeographs)
			last->breakBefore = false;
		last = nullptr;
	};
	// Glyphs of one cluster share their place, and no break is set between them. The first
	// character has no byte before it to look up, and needs no break.
	for (Glyph& glyph : _glyphs)
	{
		if (glyph.newLine)
			endParagraph(&glyph);
		else if (glyph.place != before && glyph.place > 0 && breaks[glyph.place - 1] == LINEBREAK_ALLOWBREAK)
		{
			glyph.breakBefore = !SplitsPhrase(letterAt(before), letterAt(glyph.place), isJapanese);
			if (glyph.breakBefore)
				last = &glyph;
		}
		before = glyph.place;
	}
	// The last paragraph has no line end that would close it.
	endParagraph(_glyphs.data() + _glyphs.size());
}

/// Where a line may end before a glyph once phrases no longer matter.
enum class eGap : std::uint8_t
{
	None,
	Letters,
	Seam, // rather here
};

/// One for each glyph. Empty where nothing would change.
static std::vector<eGap> FindGaps(const ShapedText& text)
{
	const std::vector<ShapedText::Glyph>& glyphs = text.Glyphs();
	if (std::none_of(glyphs.begin(), glyphs.end(), [](const ShapedText::Glyph& glyph) { return glyph.isDense; }))
		return {};
	// Without a language, and without the phrase rules of MarkBreaks, this gives more places than
	// `breakBefore` does.
	const std::vector<char> breaks = FindBreaks(text.Plain(), "");
	std::vector<eGap> gaps(glyphs.size());
	char32_t before = 0;
	for (std::size_t i = 0; i < glyphs.size(); ++i)
	{
		const std::uint32_t place = glyphs[i].place;
		std::string_view rest = std::string_view(text.Plain()).substr(place);
		const char32_t letter = TakeCharacter(rest);
		// Korean words are not opened up here: they part only where nothing else is left.
		if (glyphs[i].isDense && place > 0 && breaks[place - 1] == LINEBREAK_ALLOWBREAK && !IsHangul(letter))
			gaps[i] = IsSeam(before, letter) ? eGap::Seam : eGap::Letters;
		before = letter;
	}
	return gaps;
}

TextLayout::TextLayout(const ShapedText& text, const TextStyle& style)
{
	// Each step builds on the one before: the cut needs the lines, the alignment their final
	// widths, and the leftward letters the left edges and stretched blanks.
	Wrap(text, style);
	CutLines(text, style);
	Align(text, style);
	PlaceLeftwardLetters(text, style);
}

struct Wrapped
{
	std::vector<std::pair<std::uint32_t, std::uint32_t>> lines; // glyphs, the end not included
	int brokenPhrases = 0;
	bool brokenWord = false;
};

/// The gaps are for phrases that are longer than their line, or, if `everywhere`, for all.
static Wrapped FindLines(const ShapedText& text, const TextStyle& style, const std::vector<eGap>& gaps, bool everywhere)
{
	// Fills lines greedily. The last place of each kind is remembered as a glyph index, and counts
	// only while it lies behind the start of the current line.
	Wrapped wrapped;
	const std::vector<ShapedText::Glyph>& glyphs = text.Glyphs();
	const std::uint32_t count = static_cast<std::uint32_t>(glyphs.size());
	std::uint32_t first = 0;
	std::uint32_t lastBreak = 0;
	std::uint32_t lastSeam = 0;
	std::uint32_t lastGap = 0;
	float x = 0;
	for (std::uint32_t i = 0; i < count; ++i)
	{
		const ShapedText::Glyph& glyph = glyphs[i];
		if (glyph.newLine)
		{
			// The line end belongs to no line, but `end` points at it. Align and CaretAt tell by
			// this whether a line was ended or wrapped.
			wrapped.lines.emplace_back(first, i);
			first = lastBreak = i + 1;
			x = 0;
			continue;
		}
		if (!gaps.empty() && gaps[i] != eGap::None)
			(gaps[i] == eGap::Seam ? lastSeam : lastGap) = i;
		if (glyph.breakBefore || (everywhere && std::max(lastSeam, lastGap) == i))
			lastBreak = i;
		const float advance = TextLayout::Advance(glyph, style);
		// A blank may hang over the edge: nobody sees it.
		if (style.width > 0 && !glyph.isBlank && i > first && x + advance - style.spacing.x > style.width + 0.01f)
		{
			// Where no word ends, the line ends between two characters.
			std::uint32_t next = lastBreak > first ? lastBreak : lastSeam > first ? lastSeam : lastGap;
			// Counts lines that had to end without a regular break, whether at a seam, at a gap or
			// within a word. Balance must not raise this number.
			wrapped.brokenPhrases += lastBreak <= first;
			if (next <= first)
			{
				next = i;
				wrapped.brokenWord = true;
			}
			// Goes back to the first glyph of a cluster, so that a letter and its accents stay on
			// one line. At least one glyph remains, or the loop would not get on.
			while (next > first + 1 && glyphs[next].place == glyphs[next - 1].place)
				--next;
			wrapped.lines.emplace_back(first, next);
			first = lastBreak = next;
			x = 0;
			// The glyphs after the break move to the new line and are measured again. If "aaa bbb"
			// has 10 for each glyph and a width of 50, the second b goes over: the line ends
			// before glyph 4, and the new one starts with x = 10 for the first b.
			for (std::uint32_t k = first; k < i; ++k)
				x += TextLayout::Advance(glyphs[k], style);
		}
		x += advance;
	}
	// Added even if it is empty: an empty text has one line, and so has the end of a text after
	// its last line end.
	wrapped.lines.emplace_back(first, count);
	return wrapped;
}

static float WidthOf(const ShapedText& text, const TextStyle& style, const std::pair<std::uint32_t, std::uint32_t>& line)
{
	float width = 0;
	for (std::uint32_t i = line.first; i < line.second; ++i)
		width += TextLayout::Advance(text.Glyphs()[i], style);
	return width;
}

/// Makes centred lines about equally long if the last one is short: a word alone there looks forgotten.
static void Balance(Wrapped& wrapped, const ShapedText& text, TextStyle style, const std::vector<eGap>& gaps, bool everywhere)
{
	constexpr float kShort = 0.5f;
	// Left alone if a word is broken already, if there is just one line, or if the last one fills
	// more than half of the width.
	if (wrapped.brokenWord || wrapped.lines.size() < 2 || WidthOf(text, style, wrapped.lines.back()) > kShort * style.width)
		return;
	constexpr int kSteps = 5; // to the narrowest width that needs no more lines
	// Halves the range between a width that is probably too narrow and one that works. For two
	// lines in 300 it starts with 150 to 300 and tries 225 first; after five steps the range is
	// below 5. The style is a copy, so the caller still aligns in the full width.
	float narrow = style.width / static_cast<float>(wrapped.lines.size()), wide = style.width;
	for (int i = 0; i < kSteps; i++)
	{
		style.width = (narrow + wide) / 2;
		Wrapped other = FindLines(text, style, gaps, everywhere);
		const bool isWorse =
			other.lines.size() > wrapped.lines.size() || other.brokenPhrases > wrapped.brokenPhrases || other.brokenWord;
		(isWorse ? narrow : wide) = style.width;
		if (!isWorse)
			wrapped = std::move(other);
	}
}

/// How many lines the style has room for.
static std::size_t CountFitting(const TextStyle& style)
{
	std::size_t fitting = style.maxLines > 0 ? static_cast<std::size_t>(style.maxLines) : SIZE_MAX;
	if (style.height > 0)
	{
		const float lineHeight = style.size * TextLayout::kLineHeight;
		// The last line needs no spacing below it, so one is added to the height. With lines of
		// 20, a spacing of 4 and a height of 70, this is 74 / 24, so 3 lines, which take 68.
		const int room = FloorToInt((style.height + style.spacing.y + 0.01f) / (lineHeight + style.spacing.y));
		// One line is kept even if the box is too low for it.
		fitting = std::min(fitting, static_cast<std::size_t>(std::max(room, 1)));
	}
	return fitting;
}

void TextLayout::Wrap(const ShapedText& text, const TextStyle& style)
{
	const std::vector<eGap> gaps = style.width > 0 ? FindGaps(text) : std::vector<eGap>();
	Wrapped wrapped = FindLines(text, style, gaps, false);
	// Small print is harder to read than a phrase on two lines.
	const bool everywhere = !gaps.empty() && wrapped.lines.size() > CountFitting(style);
	if (everywhere)
		wrapped = FindLines(text, style, gaps, true);
	// Text that will be cut is not balanced: narrower lines would show less of it.
	if (style.align == eTextAlign::Center && style.width > 0 && wrapped.lines.size() <= CountFitting(style))
		Balance(wrapped, text, style, gaps, everywhere);
	_brokenWord = wrapped.brokenWord;
	for (const auto& [first, end] : wrapped.lines)
		EndLine(text, style, first, end);
}

void TextLayout::EndLine(const ShapedText& text, const TextStyle& style, std::uint32_t first, std::uint32_t end)
{
	const std::vector<ShapedText::Glyph>& glyphs = text.Glyphs();
	Line line{ first, end };
	// Blanks at the end stay in the line but do not count in its width; otherwise centred and
	// right-aligned lines would be shifted.
	std::uint32_t seen = end;
	while (seen > first && glyphs[seen - 1].isBlank)
		--seen;
	for (std::uint32_t i = first; i < seen; ++i)
		line.width += Advance(glyphs[i], style);
	// The advance includes the spacing after a letter, which the last one does not need.
	if (seen > first)
		line.width -= style.spacing.x;
	_lines.push_back(line);
}

void TextLayout::CutLines(const ShapedText& text, const TextStyle& style)
{
	const std::size_t fitting = std::min(_lines.size(), CountFitting(style));
	// A single line may be a little higher than its box: only its letters must fit.
	_complete = fitting == _lines.size() && (style.height <= 0 || style.size <= style.height);
	_lines.resize(fitting);
	if (style.width > 0)
		_complete = _complete &&
			std::all_of(_lines.begin(), _lines.end(), [&](const Line& line) { return line.width <= style.width + 0.01f; });
	// The ellipsis comes not only after dropped lines, but also if a kept line is too wide or the
	// letters are too high.
	if (_complete || !style.ellipsis || _lines.empty())
		return;

	Line& last = _lines.back();
	const std::vector<ShapedText::Glyph>& glyphs = text.Glyphs();
	// Without a width, the last line makes room for the ellipsis within its own length.
	const float room = (style.width > 0 ? style.width : last.width) - style.size * kEllipsisWidth;
	last.width = 0;
	std::uint32_t end = last.first;
	while (end < last.end && last.width + Advance(glyphs[end], style) <= room)
		last.width += Advance(glyphs[end++], style);
	// Blanks before the ellipsis go, so that it follows the last word directly.
	while (end > last.first && glyphs[end - 1].isBlank)
		last.width -= Advance(glyphs[--end], style);
	last.end = end;
	last.width += style.size * kEllipsisWidth;
	_ellipsis = true;
}

void TextLayout::Align(const ShapedText& text, const TextStyle& style)
{
	const float lineHeight = style.size * kLineHeight;
	for (std::size_t i = 0; i < _lines.size(); ++i)
	{
		Line& line = _lines[i];
		// Measured downwards from the top of the text; CaretAt turns the sign for a y that points
		// up.
		line.baseline = static_cast<float>(i) * (lineHeight + style.spacing.y) + lineHeight - style.size * kBaseline;
		_size.x = std::max(_size.x, line.width);
	}
	_size.y = static_cast<float>(_lines.size()) * (lineHeight + style.spacing.y) - (_lines.empty() ? 0 : style.spacing.y);

	const float width = style.width > 0 ? style.width : _size.x;
	for (std::size_t i = 0; i < _lines.size(); ++i)
	{
		Line& line = _lines[i];
		// Negative for a line that is too wide: centred it sticks out on both sides, right-aligned
		// on the left.
		const float room = width - line.width;
		if (style.align == eTextAlign::Center)
			line.left = room / 2;
		else if (style.align == eTextAlign::Right)
			line.left = room;
		else if (style.align == eTextAlign::Justified && i + 1 < _lines.size() && !text.Glyphs()[line.end].newLine)
		{
			// The last line and those before a line end keep their normal blanks. A blank at the
			// very end is not counted, as it hangs over the edge. A room of 12 with 3 blanks adds
			// 4 to each.
			int blanks = 0;
			for (std::uint32_t k = line.first; k + 1 < line.end; ++k)
				blanks += text.Glyphs()[k].isBlank;
			line.stretch = blanks > 0 ? std::max(room, 0.0f) / static_cast<float>(blanks) : 0;
		}
	}
}

void TextLayout::PlaceLeftwardLetters(const ShapedText& text, const TextStyle& style)
{
	const std::vector<ShapedText::Glyph>& glyphs = text.Glyphs();
	// `_places` stays empty then, and FindCaretStops adds up the advances instead.
	if (std::ranges::none_of(glyphs, &ShapedText::Glyph::isLeftward))
		return;
	_places.resize(glyphs.size());
	for (const Line& line : _lines)
	{
		float x = line.left;
		const auto place = [&](std::uint32_t i) {
			_places[i] = x;
			x += Advance(glyphs[i], style) + (glyphs[i].isBlank ? line.stretch : 0);
		};
		for (std::uint32_t first = line.first, next; first < line.end; first = next)
		{
			// Finds the leftward run that begins here and places it from its last glyph to its
			// first: glyphs 4, 5, 6 stand as 6, 5, 4. If there is no run, one ordinary glyph is
			// placed, which also moves the loop on.
			for (next = first; next < line.end && glyphs[next].isLeftward;)
				++next;
			for (std::uint32_t i = next; i > first; --i)
				place(i - 1);
			if (next == first)
				place(next++);
		}
	}
}

/// In the order of the text, the line's end included.
std::vector<TextLayout::CaretStop> TextLayout::FindCaretStops(
	const ShapedText& text, const TextStyle& style, const Line& line) const
{
	const std::vector<ShapedText::Glyph>& glyphs = text.Glyphs();
	std::vector<CaretStop> stops;
	float x = line.left;
	float end = x;
	for (std::uint32_t i = line.first; i < line.end; ++i)
	{
		const float width = Advance(glyphs[i], style) + (glyphs[i].isBlank ? line.stretch : 0);
		const float left = _places.empty() ? x : _places[i];
		// One stop for each cluster, at the side where reading begins: the left edge, or the right
		// one for leftward letters.
		if (i == line.first || glyphs[i].place != glyphs[i - 1].place)
			stops.push_back({ glyphs[i].place, glyphs[i].isLeftward ? left + width : left });
		end = glyphs[i].isLeftward ? left : left + width;
		x += width;
	}
	// The final stop belongs to the first glyph behind the line, or to the end of the text.
	stops.push_back({ line.end < glyphs.size() ? glyphs[line.end].place : text.Plain().size(), end });
	return stops;
}

Vec2 TextLayout::CaretAt(const ShapedText& text, const TextStyle& style, std::size_t place) const
{
	Vec2 caret{ 0 };
	for (const Line& line : _lines)
	{
		const std::vector<CaretStop> stops = FindCaretStops(text, style, line);
		// Where a line is wrapped, the caret stands at the start of the next.
		const bool isWrapped = line.end < text.Glyphs().size() && !text.Glyphs()[line.end].newLine;
		for (const CaretStop& stop : stops)
		{
			caret = { stop.x, -line.baseline };
			// Takes the first stop at or behind the place, so a place within a cluster goes to the
			// next stop. A place behind all stops gets the last one that was looked at.
			if (stop.place >= place && !(isWrapped && &stop == &stops.back()))
				return caret;
		}
	}
	return caret;
}

std::size_t TextLayout::PlaceAt(const ShapedText& text, const TextStyle& style, Vec2 point) const
{
	if (_lines.empty())
		return 0;
	const float pitch = style.size * kLineHeight + style.spacing.y;
	// Rows above and below the text count as the first and the last. With a pitch of 24, y = -50
	// lies in row 2, counted from 0.
	const int row = std::clamp(FloorToInt(-point.y / pitch), 0, static_cast<int>(_lines.size()) - 1);
	const std::vector<CaretStop> stops = FindCaretStops(text, style, _lines[static_cast<std::size_t>(row)]);
	// There is at least the stop at the line's end, so an element is always found. Halfway between
	// two stops, the one earlier in the text wins.
	return std::ranges::min_element(stops, {}, [&](const CaretStop& stop) { return std::abs(stop.x - point.x); })->place;
}
