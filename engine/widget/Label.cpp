/*
 * Turns a text, or the text found for a key, into glyphs, lays them out in the label's box and
 * paints them as textured squares. The work is done late and kept: Reshape only marks the shaped
 * text and the layout as old, and Shaped and Layout renew them when somebody asks. Layout also
 * sets `_style`, including the font size that was finally chosen, so code that reads `_style` or
 * `_layout` directly must call Layout first. Fill paints an effect layer below the text, and tries
 * again later while glyphs are missing.
 */
#include "engine/widget/Label.h"

#include "engine/core/Log.h"
#include "engine/widget/UIKit.h"

#include <cmath>

// Shrinking stops here, even if the text still does not fit.
constexpr int kSmallestFont = 8;

/// Only for labels that show: others may be made before their texts are loaded.
static void CheckKey(const Label& label)
{
	if (!label.Key().empty() && label.Text().empty())
		Log::Error(label.Owner().Path() + ": there is no text '" + label.Key() + "'.");
}

void Label::SetText(std::string_view newText)
{
	// Also when the text is the same: with its key left, a change of language would replace it.
	key.clear();
	if (text == newText)
		return;
	text = newText;
	Reshape();
}

void Label::SetKey(std::string_view newKey)
{
	key = newKey;
	ReadKey();
	// An inactive label is checked in OnActivated instead.
	if (IsActive())
		CheckKey(*this);
}

void Label::ReadKey()
{
	// Noted even without a key, so that OnActivated asks again only after the texts have changed.
	_shownTexts = Kit().TextsVersion();
	if (key.empty())
		return;
	std::string found = Kit().FindText(key);
	if (text == found)
		return;
	text = std::move(found);
	Reshape();
}

void Label::SetGradient(const Color& top, const Color& bottom)
{
	gradientTop = top;
	gradientBottom = bottom;
	MarkChanged();
}

void Label::Reshape()
{
	// A new size needs no call of this, as Layout compares it itself.
	_shapedIsOld = _layoutIsOld = true;
	MarkChanged();
}

void Label::OnLoaded()
{
	Widget::OnLoaded();
	ReadKey();
	// ReadKey reshapes only if the text differs, which is not enough after loading.
	Reshape();
}

void Label::OnActivated()
{
	// The player may have chosen another language meanwhile.
	if (_shownTexts != Kit().TextsVersion())
		ReadKey();
	CheckKey(*this);
	// `_shownLanguage` is the one of the last Fill. Even an unchanged text must be shaped again,
	// since the font depends on the language.
	if (_shownLanguage != ShownLanguage())
		Reshape();
	Widget::OnActivated();
}

const std::string& Label::ShownLanguage() const { return language.empty() ? Kit().Language() : language; }

// The extra size applies only to labels that follow the language of the kit. With a font size of 3
// and an extra of -5 the result is 1.
int Label::ShownFontSize() const { return language.empty() ? std::max(fontSize + Kit().ExtraFontSize(), 1) : fontSize; }

const ShapedText& Label::Shaped() const
{
	if (!_shapedIsOld)
		return _shaped;
	_shapedIsOld = false;
	const std::string& shown = ShownLanguage();
	// Does not depend on the font size, so Layout can try many sizes with the same glyphs.
	_shaped = ShapedText(text, !plain, Kit().Fonts().Get(font, shown), shown);
	return _shaped;
}

TextStyle Label::MakeStyle() const
{
	TextStyle style;
	style.size = static_cast<float>(ShownFontSize());
	style.maxLines = maxLines;
	style.spacing = spacing;
	style.ellipsis = overflow == eOverflow::Ellipsis;
	// Reads the field `size` and not Size(), which itself needs the layout for the resizing kinds.
	style.width = overflow == eOverflow::ResizeFreely ? static_cast<float>(maxWidth) : size.x;
	// Relies on the order of eOverflow: ResizeHeight and whatever follows it get the height 0.
	style.height = overflow >= eOverflow::ResizeHeight ? 0 : size.y;
	style.align = align;
	if (align == eTextAlign::Auto)
	{
		// Auto takes the side of the pivot: 0 is left, 1 is right, anything between is centred.
		const float side = PlaceOf(pivot).x;
		style.align = side == 0 ? eTextAlign::Left : side == 1 ? eTextAlign::Right : eTextAlign::Center;
	}
	return style;
}

const TextLayout& Label::Layout() const
{
	if (!_layoutIsOld && _layoutSize == size)
		return _layout;
	_layoutIsOld = false;
	_layoutSize = size;
	_style = MakeStyle();
	const ShapedText& shaped = Shaped();
	_layout = TextLayout(shaped, _style);
	if (overflow != eOverflow::Shrink)
		return _layout;

	// A broken word counts as too large, even if all of the text has room.
	const auto fits = [&] { return _layout.IsComplete() && !_layout.HasBrokenWord(); };
	int tooLarge = ShownFontSize();
	int good = kSmallestFont;
	if (fits() || tooLarge <= good)
		return _layout;
	// `tooLarge` is known not to fit, `good` fits or is the smallest. From 20: 14 fits, 17 does
	// not, 15 fits, 16 does not, so 15 remains.
	while (good + 1 < tooLarge)
	{
		const int middle = (good + tooLarge) / 2;
		_style.size = static_cast<float>(middle);
		_layout = TextLayout(shaped, _style);
		(fits() ? good : tooLarge) = middle;
	}
	// The last size tried may have been one that was too large, so the layout is made once more.
	_style.size = static_cast<float>(good);
	_layout = TextLayout(shaped, _style);
	return _layout;
}

Vec2 Label::Size() const
{
	// Rounded up, so that the box is not smaller than its text.
	if (overflow == eOverflow::ResizeHeight)
		return { size.x, std::ceil(Layout().Size().y) };
	if (overflow == eOverflow::ResizeFreely)
		return glm::ceil(Layout().Size());
	return size;
}

Vec2 Label::PrintedSize() const { return Layout().Size(); }

Rect Label::PrintedRect() const
{
	// PrintedSize brings `_style` up to date for the lines below. In a width of 100, a text of 40
	// starts at 30 when centred and at 60 when aligned to the right.
	const Vec2 printed = PrintedSize(), origin = TextOrigin();
	const float room = _style.width > 0 ? _style.width - printed.x : 0;
	const float left = _style.align == eTextAlign::Center ? room / 2 : _style.align == eTextAlign::Right ? room : 0;
	return { origin.x + left, origin.y - printed.y, printed.x, printed.y };
}

int Label::PrintedFontSize() const
{
	// Called for its effect on `_style`, whose size may be smaller than the one asked for.
	Layout();
	return static_cast<int>(_style.size);
}

Vec2 Label::TextOrigin() const
{
	const Rect rect = LocalRect();
	// The upper left corner of the layout. Spare height is shared out by the pivot: with 20 to
	// spare, the text starts 0, 10 or 20 below the upper edge for a pivot at the top, middle or
	// bottom.
	const float room = rect.height - Layout().Size().y;
	// A freely resizing label is laid out in its maximum width but is only as wide as its text:
	// with 200 against 80 and a central pivot, the origin lies 60 left of the box, which centred
	// lines make up for.
	const float left = _style.width > 0 ? rect.x + (rect.width - _style.width) * PlaceOf(pivot).x : rect.x;
	return { left, rect.Top() - room * (1 - PlaceOf(pivot).y) };
}

Vec2 Label::CaretAt(std::size_t place) const
{
	const TextLayout& layout = Layout();
	const Vec2 pen = layout.CaretAt(Shaped(), _style, place);
	// Moves the point from the pen to the middle of the line, on which InputField centres its
	// bars.
	return TextOrigin() + pen + Vec2(0, _style.size * (TextLayout::kLineHeight / 2 - TextLayout::kBaseline));
}

std::size_t Label::PlaceAt(const Vec2& point) const
{
	const TextLayout& layout = Layout();
	// The way back from CaretAt: a point in the label's own units to a byte of its text.
	return layout.PlaceAt(Shaped(), _style, point - TextOrigin());
}

float Label::WidthOf(std::string_view line) const
{
	const std::string& shown = ShownLanguage();
	// Shapes the line anew on each call, so long texts are costly to measure. Uses the size before
	// any shrinking, and counts the spacing after the last glyph too.
	const ShapedText shaped(line, !plain, Kit().Fonts().Get(font, shown), shown);
	float width = 0;
	for (const ShapedText::Glyph& glyph : shaped.Glyphs())
		width += glyph.advance * static_cast<float>(ShownFontSize()) + spacing.x;
	return width;
}

/// Puts glyphs on the pixels of the screen.
class Label::Painter
{
public:
	// Reads `_style`, so the layout must be up to date before a painter is made.
	Painter(const Label& label, WidgetGeometry& geometry, const Color& tint)
		: _label(label), _geometry(geometry), _tint(tint), _glyphs(label.Kit().Glyphs()), _scale(label.PixelScale()),
		  _pixelSize(label._style.size * _scale), _origin(label.TextOrigin())
	{
	}

	/// One layer of the text, below those that follow.
	void PaintLayer(const Color* color, Vec2 shift, float outline)
	{
		_color = color;
		_shift = shift;
		_outline = outline;
		std::size_t paint = 0;
		const std::vector<ShapedText::Paint>& paints = _label.Shaped().Paints();
		_label._layout.ForEachGlyph(_label.Shaped(), _label._style, [&](const ShapedText::Glyph& glyph, Vec2 pen) {
			// A paint holds from its place to the next one: with paints at 0 and 5, the glyph at 3
			// gets the first. A glyph before the first paint gets none.
			while (paint < paints.size() && paints[paint].place <= glyph.place)
				++paint;
			PaintGlyph(glyph, pen, paint > 0 ? &paints[paint - 1] : nullptr);
		});
		if (_label._layout.HasEllipsis())
			PaintEllipsis();
	}

	/// Some glyphs were not painted yet.
	bool IsMissingGlyphs() const { return _isMissingGlyphs; }

private:
	void PaintEllipsis()
	{
		const std::string& language = _label.ShownLanguage();
		// The dots are not part of the label's text, so they are shaped here and put at the end of
		// the last line.
		const ShapedText dots("…", false, _label.Kit().Fonts().Get(_label.font, language), language);
		const TextLayout::Line& last = _label._layout.Lines().back();
		const float left = last.left + last.width - _label._style.size * TextLayout::kEllipsisWidth;
		for (const ShapedText::Glyph& glyph : dots.Glyphs())
			PaintGlyph(glyph, { left, -last.baseline }, nullptr);
	}

	void PaintGlyph(const ShapedText::Glyph& glyph, Vec2 pen, const ShapedText::Paint* paint)
	{
		Vec2 pixel = (_origin + pen + _shift) * _scale;
		int between = 0;
		if (!glyph.isDense && _pixelSize < 40)
		{
			// Small glyphs are placed on fractions of a pixel. If kShifts were 4, 10.3 would
			// become 41 quarters: pixel 10 and shift 1. Rounding down keeps the shift positive
			// left of zero as well.
			const float place = std::round(pixel.x * GlyphAtlas::kShifts);
			pixel.x = std::floor(place / GlyphAtlas::kShifts);
			between = static_cast<int>(place - pixel.x * GlyphAtlas::kShifts);
		}
		pixel = glm::round(pixel);
		const GlyphAtlas::Slot* slot = _glyphs.Find(*glyph.font, glyph.glyph, _pixelSize, between, _outline);
		if (slot == nullptr)
		{
			// Goes on with the other glyphs, so that they are all asked for in the same pass.
			_isMissingGlyphs = true;
			return;
		}
		if (slot->width == 0)
			return;

		const TexturePtr& page = _glyphs.Page(slot->page);
		// A new batch only when the page changes; `_page` outlives a layer, so the next one can
		// continue the batch.
		if (_page != page)
			_geometry.Begin(page, eCanvasEffect::Text);
		_page = page;
		constexpr float pageSize = GlyphAtlas::kPageSize;
		// Slots are measured in pixels, so dividing by the scale gives the units of the widget.
		const Vec2 corner = (pixel + Vec2(slot->left, slot->top - slot->height)) / _scale;
		const Rect place{ corner.x, corner.y, slot->width / _scale, slot->height / _scale };
		const Rect uv{ slot->x / pageSize, slot->y / pageSize, slot->width / pageSize, slot->height / pageSize };
		AddSquare(place, uv, ColorOf(paint));
	}

	Color ColorOf(const ShapedText::Paint* paint) const
	{
		// The alpha of a paint also applies to the effect layer, so a faded word has an equally
		// faded outline or shadow.
		const float alpha = _tint.a * (paint != nullptr ? paint->color.a : 1);
		if (_color != nullptr)
			return { _color->r, _color->g, _color->b, _color->a * alpha };
		// A paint with its own colour ignores the tint except for its alpha, which is set below.
		Color color = paint == nullptr ? _tint : paint->isOwn ? paint->color : paint->color * _tint;
		color.a = alpha;
		return color;
	}

	/// Each line runs through the whole gradient.
	void AddSquare(const Rect& place, const Rect& uv, const Color& color)
	{
		if (_color != nullptr || (_label.gradientTop == Color() && _label.gradientBottom == Color()))
		{
			_geometry.AddSquare(place, uv, PackColor(color));
			return;
		}
		const float lineHeight = _label._style.size * TextLayout::kLineHeight;
		const float pitch = lineHeight + _label._style.spacing.y;
		const float line = std::floor((_origin.y - place.y - place.height / 2) / pitch);
		// The gradient covers the part from 18 to 82 percent of the line's height, measured from
		// above.
		const float top = _origin.y - line * pitch - lineHeight * 0.18f;
		const auto at = [&](float y) {
			return PackColor(color * Blend(_label.gradientTop, _label.gradientBottom, (top - y) / (lineHeight * 0.64f)));
		};
		_geometry.AddSquare(place, uv, at(place.Top()), at(place.y));
	}

	const Label& _label;
	WidgetGeometry& _geometry;
	Color _tint;
	GlyphAtlas& _glyphs;
	float _scale;
	float _pixelSize;
	Vec2 _origin;

	const Color* _color = nullptr; // of this layer; null: the text's own
	Vec2 _shift{ 0 };
	float _outline = 0;
	TexturePtr _page;
	bool _isMissingGlyphs = false;
};

void Label::Fill(WidgetGeometry& geometry, const Color& tint)
{
	// Remembered for OnActivated, which compares it with the language of that time.
	_shownLanguage = ShownLanguage();
	Layout();
	Painter painter(*this, geometry, tint);
	// Effects come first, as later layers cover them. The outline is given in pixels, while the
	// shadow's shift is in units and scaled with the glyph's position.
	if (effect == eTextEffect::Outline)
		painter.PaintLayer(&effectColor, Vec2(0), effectDistance * PixelScale());
	else if (effect == eTextEffect::Shadow)
		painter.PaintLayer(&effectColor, Vec2(effectDistance / 2, -effectDistance), 0);
	painter.PaintLayer(nullptr, Vec2(0), 0);
	if (!painter.IsMissingGlyphs())
		return;
	// A frame without this text is less odd than half a word.
	geometry.Clear();
	// Marked again, so that the text gets another try once its glyphs may be there.
	MarkChanged();
}
