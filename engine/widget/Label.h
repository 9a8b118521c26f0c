#pragma once

#include "engine/widget/TextLayout.h"
#include "engine/widget/Widget.h"

enum class eOverflow
{
	Shrink,       // smaller letters, until all of it fits
	Clamp,        // what does not fit is left out
	Ellipsis,     // the same, ending in "…"
	ResizeHeight, // the label grows and shrinks with its lines
	ResizeFreely, // and with their width, up to the maximum
};
ENUM_NAMES(eOverflow, Shrink, Clamp, Ellipsis, ResizeHeight, ResizeFreely)

enum class eTextEffect
{
	None,
	Shadow,
	Outline,
};
ENUM_NAMES(eTextEffect, None, Shadow, Outline)

/// Text in any of the game's languages. Sizes are right at once: after SetText, Height() is that of the new text.
class Label : public Widget
{
public:
	FIELDS(Label, text, key, font, fontSize, language, align, overflow, maxLines, maxWidth, spacing, plain, effect, effectColor,
		effectDistance, gradientTop, gradientBottom)

	const std::string& Text() const { return text; }
	void SetText(std::string_view newText);
	/// Shows one of the game's texts by its key, also after the player has chosen another language.
	void SetKey(std::string_view newKey);
	const std::string& Key() const { return key; }
	/// As the player reads it, without markup.
	const std::string& PlainText() const { return Shaped().Plain(); }

	/// A name from the font table: "Regular", "Bold".
	const std::string& Font() const { return font; }
	void SetFont(std::string newFont) { Change(font, std::move(newFont)); }
	/// Empty: the game's. Otherwise this label keeps its own, for the names of languages and the like.
	const std::string& Language() const { return language; }
	void SetLanguage(std::string newLanguage) { Change(language, std::move(newLanguage)); }
	int FontSize() const { return fontSize; }
	void SetFontSize(int newSize) { Change(fontSize, newSize); }
	eTextAlign Align() const { return align; }
	void SetAlign(eTextAlign newAlign) { Change(align, newAlign); }
	eOverflow Overflow() const { return overflow; }
	void SetOverflow(eOverflow newOverflow) { Change(overflow, newOverflow); }
	/// Between letters and between lines.
	const Vec2& Spacing() const { return spacing; }
	/// Plain labels show brackets as they are: for everything that players wrote.
	bool IsPlain() const { return plain; }
	void SetPlain(bool newPlain) { Change(plain, newPlain); }

	void SetEffect(eTextEffect newEffect) { Change(effect, newEffect); }
	void SetEffectColor(const Color& newColor) { Change(effectColor, newColor); }
	void SetGradient(const Color& top, const Color& bottom);

	Vec2 Size() const override;
	/// What the text itself takes up.
	Vec2 PrintedSize() const;
	/// And where, in its object's own space.
	Rect PrintedRect() const;
	/// The size that the letters have after shrinking.
	int PrintedFontSize() const;
	/// Whether all of it can be read.
	bool IsComplete() const { return Layout().IsComplete(); }

	/// Middle of the left edge of the character at a byte of the plain text, in the label's space, and back.
	Vec2 CaretAt(std::size_t place) const;
	std::size_t PlaceAt(const Vec2& point) const;
	/// Of any text in this label's font and size, in one line.
	float WidthOf(std::string_view line) const;
	float LineHeight() const { return static_cast<float>(ShownFontSize()) * TextLayout::kLineHeight + spacing.y; }

	/// Fonts or the language have changed.
	void Reshape();
	/// The game's texts have changed.
	void ReadKey();

protected:
	void Fill(WidgetGeometry& geometry, const Color& tint) override;
	bool NeedsPixelScale() const override { return true; }
	void OnLoaded() override;
	void OnActivated() override;

private:
	class Painter;

	template <class T>
	void Change(T& field, T value)
	{
		if (field == value)
			return;
		field = std::move(value);
		Reshape();
	}
	const ShapedText& Shaped() const;
	const TextLayout& Layout() const;
	const std::string& ShownLanguage() const;
	int ShownFontSize() const;
	TextStyle MakeStyle() const;
	/// Upper left corner of the text, in the label's space.
	Vec2 TextOrigin() const;

	std::string text;
	std::string key; // then the text is the game's, not the template's
	std::string font = "Regular";
	std::string language;
	int fontSize = 22;
	eTextAlign align = eTextAlign::Auto;
	eOverflow overflow = eOverflow::Shrink;
	int maxLines = 0;
	int maxWidth = 0;
	Vec2 spacing{ 0 };
	bool plain = false;
	eTextEffect effect = eTextEffect::None;
	Color effectColor{ 0, 0, 0, 0.5f };
	float effectDistance = 2;
	Color gradientTop;
	Color gradientBottom;

	// Made when somebody asks.
	mutable ShapedText _shaped;
	mutable TextLayout _layout;
	mutable TextStyle _style;
	mutable bool _shapedIsOld = true;
	mutable bool _layoutIsOld = true;
	mutable Vec2 _layoutSize{ 0 }; // the widget's size that the layout was made for
	std::string _shownLanguage;
	int _shownTexts = 0;
};
