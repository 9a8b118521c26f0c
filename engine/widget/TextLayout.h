#pragma once

#include "engine/core/EnumNames.h"
#include "engine/core/Math.h"
#include "engine/widget/Fonts.h"

#include <string>
#include <string_view>
#include <vector>

enum class eTextAlign
{
	Auto, // a label's pivot decides
	Left,
	Center,
	Right,
	Justified,
};
ENUM_NAMES(eTextAlign, Auto, Left, Center, Right, Justified)

/// A text with its markup read and its glyphs chosen. It knows nothing of sizes or widths, so a label that only changes
/// those does not shape again.
///
/// Markup: "[RRGGBB]" or "[RRGGBBAA]" begins a colour and "[-]" ends it; they nest. Between "[c]" and "[/c]" those colours
/// stand as written, elsewhere the label's own colour tints them. Any other bracket is text.
class ShapedText
{
public:
	struct Glyph
	{
		const Font* font = nullptr;
		std::uint32_t glyph = 0;
		std::uint32_t place = 0; // of its first byte in Plain()
		float advance = 0;       // all in parts of the font size
		Vec2 offset{ 0 };
		bool isBlank = false;
		bool isDense = false;     // square scripts stand on whole pixels; letters may stand between
		bool breakBefore = false; // a line may end before this glyph
		bool newLine = false;     // and here it must
		bool isLeftward = false;  // stands left of the letter before it, as in Arabic and Hebrew
	};
	struct Paint
	{
		std::uint32_t place; // from this byte on
		Color color;
		bool isOwn; // not tinted by the label
	};

	ShapedText() = default;
	ShapedText(std::string_view text, bool markup, const FontChain& fonts, std::string_view language);

	/// Without markup, as the player reads it.
	const std::string& Plain() const { return _plain; }
	/// In the order in which they are read.
	const std::vector<Glyph>& Glyphs() const { return _glyphs; }
	const std::vector<Paint>& Paints() const { return _paints; }

	/// A text without its markup.
	static std::string Strip(std::string_view text);

private:
	void ReadMarkup(std::string_view text);
	void Shape(const FontChain& fonts, std::string_view language);
	void ShapeRun(const Font& font, std::size_t begin, std::size_t end, std::string_view language);
	void MarkBreaks(std::string_view language);

	std::string _plain;
	std::vector<Glyph> _glyphs;
	std::vector<Paint> _paints;
};

struct TextStyle
{
	float size = 24;
	float width = 0;  // lines are wrapped at this width; 0 means never
	float height = 0; // lines beyond this height are left out; 0 means none are
	int maxLines = 0;
	eTextAlign align = eTextAlign::Left;
	Vec2 spacing{ 0 };     // added between glyphs and between lines
	bool ellipsis = false; // what does not fit ends in "…"
};

/// Where each glyph of a text stands. Lines are all equally high, whatever fonts they need, so a translation never
/// moves a screen's lines about.
class TextLayout
{
public:
	/// Height of a line, and of its baseline above the lower edge, in parts of the font size.
	static constexpr float kLineHeight = 1.25f;
	static constexpr float kBaseline = 0.255f;

	struct Line
	{
		std::uint32_t first = 0; // glyphs of the text, the end not included
		std::uint32_t end = 0;
		float left = 0;
		float width = 0;
		float stretch = 0;  // added to each blank of a justified line
		float baseline = 0; // below the upper edge
	};

	TextLayout() = default;
	TextLayout(const ShapedText& text, const TextStyle& style);

	/// What the text really takes up; alignment happens within the style's width.
	Vec2 Size() const { return _size; }
	const std::vector<Line>& Lines() const { return _lines; }
	/// Whether all of the text found room.
	bool IsComplete() const { return _complete; }
	/// The last line ends in an ellipsis, which takes this part of the font size.
	bool HasEllipsis() const { return _ellipsis; }
	static constexpr float kEllipsisWidth = 0.9f;
	/// Some word was longer than its line.
	bool HasBrokenWord() const { return _brokenWord; }

	/// Calls `use(glyph, position)` with the pen position of each visible glyph, x from the left and y up from the upper edge.
	template <class Use>
	void ForEachGlyph(const ShapedText& text, const TextStyle& style, Use&& use) const
	{
		for (const Line& line : _lines)
		{
			float x = line.left;
			for (std::uint32_t i = line.first; i < line.end; ++i)
			{
				const ShapedText::Glyph& glyph = text.Glyphs()[i];
				if (!glyph.isBlank)
					use(glyph, Vec2(_places.empty() ? x : _places[i], -line.baseline) + glyph.offset * style.size);
				x += Advance(glyph, style) + (glyph.isBlank ? line.stretch : 0);
			}
		}
	}
	/// Pen position before the character at that byte, and back.
	Vec2 CaretAt(const ShapedText& text, const TextStyle& style, std::size_t place) const;
	std::size_t PlaceAt(const ShapedText& text, const TextStyle& style, Vec2 point) const;

	static float Advance(const ShapedText::Glyph& glyph, const TextStyle& style)
	{
		return glyph.newLine ? 0 : glyph.advance * style.size + style.spacing.x;
	}

private:
	/// Where the caret may stand: before this byte.
	struct CaretStop
	{
		std::size_t place;
		float x;
	};

	void Wrap(const ShapedText& text, const TextStyle& style);
	void CutLines(const ShapedText& text, const TextStyle& style);
	void Align(const ShapedText& text, const TextStyle& style);
	void EndLine(const ShapedText& text, const TextStyle& style, std::uint32_t first, std::uint32_t end);
	void PlaceLeftwardLetters(const ShapedText& text, const TextStyle& style);
	std::vector<CaretStop> FindCaretStops(const ShapedText& text, const TextStyle& style, const Line& line) const;

	std::vector<Line> _lines;
	std::vector<float> _places; // the left edge of each glyph; empty where all follow each other to the right
	Vec2 _size{ 0 };
	bool _complete = true;
	bool _ellipsis = false;
	bool _brokenWord = false;
};
