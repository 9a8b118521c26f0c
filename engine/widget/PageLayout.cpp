/*
 * Lays out a web page for a fixed width with litehtml and paints it as textured squares.
 * PageLayout passes its work to Canvas, the container that the library calls back for fonts, text
 * widths, pictures, style sheets and elements. Load must run before anything else, because it
 * makes the document that the other calls use. Fill stores corner, scale and alpha, then lets the
 * library draw, and the callbacks add their squares to the caller's geometry. LinkAt plays a click
 * through the document and picks up the address that on_anchor_click leaves in _link.
 */
#include "engine/widget/PageLayout.h"

#include "engine/core/Text.h"
#include "engine/widget/ShallowHtml.h"
#include "engine/widget/TextLayout.h"
#include "engine/widget/UIKit.h"

#include <litehtml/litehtml.h>
// They need the one above.
#include <litehtml/el_anchor.h>
#include <litehtml/el_body.h>
#include <litehtml/el_div.h>
#include <litehtml/el_font.h>
#include <litehtml/el_para.h>
#include <litehtml/el_td.h>

#include <cmath>
#include <cstdlib>
#include <cstring>
#include <set>

// What every browser knows of the elements before a page says anything.
static const char* const elementStyles = R"(
html, body, div, p, h1, h2, h3, h4, h5, h6, ul, ol, dl, dt, dd, pre, blockquote, hr, form, header, footer, nav, main, section, article, aside, address, figure, figcaption, center { display: block }
head, script, style, title, meta, link, template, noscript, iframe { display: none }
html, body { height: auto !important; overflow: visible !important } /* pages made like an app would end below the first screen */
body { margin: 0; padding: 12px 16px }
p, ul, ol, dl, pre { margin: 10px 0 } blockquote, figure { margin: 10px 32px } dd { margin-left: 32px }
ul, ol { padding-left: 30px } li { display: list-item } ul { list-style-type: disc } ol { list-style-type: decimal } ul ul, ol ul { margin: 0 }
h1 { font-size: 2em; margin: 14px 0 } h2 { font-size: 1.5em; margin: 14px 0 } h3 { font-size: 1.2em; margin: 12px 0 } h4, h5, h6 { margin: 10px 0 }
h1, h2, h3, h4, h5, h6, b, strong, th, dt { font-weight: bold }
u, ins { text-decoration: underline } s, strike, del { text-decoration: line-through } a { text-decoration: underline; cursor: pointer }
small { font-size: 0.85em } big { font-size: 1.2em } sub { vertical-align: sub; font-size: 0.8em } sup { vertical-align: super; font-size: 0.8em }
pre { white-space: pre } center { text-align: center } hr { border-top: 1px solid #888; margin: 10px 0 }
table { display: table; border-collapse: separate; border-spacing: 2px } tr { display: table-row } td, th { display: table-cell; padding: 4px 8px; vertical-align: inherit }
thead { display: table-header-group } tbody { display: table-row-group; vertical-align: middle } tfoot { display: table-footer-group } caption { display: table-caption; text-align: center }
img, button, input { display: inline-block }
)";

/// The HTML library takes flexible boxes and grids for running text. So their parts stand below each other, as on a phone. And it
/// takes minutes for boxes in each other that are laid out as tables, so only the outer ones are.
template <class Tag>
struct Box : Tag
{
	using Tag::Tag;
	// The library reads its style values through this call, so changing the answer for "display"
	// changes the layout without touching the page's own styles.
	const char* get_style_property(const char* name, bool inherited, const char* missing) const override
	{
		const char* const value = Tag::get_style_property(name, inherited, missing);
		if (value == nullptr || std::string_view(name) != "display")
			return value;
		const std::string_view display = value;
		// The search for "table" also finds "inline-table", "table-row" and "table-cell", so deep
		// inside tables all of these turn into blocks.
		if (display.find("table") != std::string_view::npos && IsDeepInTables())
			return "block";
		return display == "flex" || display == "grid"              ? "block"
			: display == "inline-flex" || display == "inline-grid" ? "inline-block"
																   : value;
	}

private:
	// Counts the tables and cells above this element; rows and row groups do not count. Three
	// tables in each other, each with its cell, make 6, so a box inside the third cell that asks
	// for a table becomes a block.
	bool IsDeepInTables() const
	{
		constexpr int kDeepest = 6; // tables and cells
		int depth = 0;
		for (litehtml::element::ptr above = this->parent(); above != nullptr; above = above->parent())
		{
			const litehtml::style_display display = above->get_display();
			depth += display == litehtml::display_table || display == litehtml::display_inline_table ||
				display == litehtml::display_table_cell;
		}
		return depth >= kDeepest;
	}
};

/// The first colour of a CSS gradient; empty for anything else.
static std::string FirstColorOfGradient(std::string_view text)
{
	const std::size_t start = text.find("-gradient(");
	if (start == std::string_view::npos)
		return {};
	text.remove_prefix(start + std::strlen("-gradient("));
	// A search without a result gives npos, the largest value, so the minimum is the notation that
	// comes first, or npos if there is neither.
	const std::size_t color = std::min(text.find('#'), text.find("rgb"));
	if (color == std::string_view::npos)
		return {};
	text.remove_prefix(color);
	// A "#" colour ends before the next separator, or with the text. An "rgb" colour includes its
	// closing bracket; without one, npos + 1 is 0 and the result is empty.
	const std::size_t end = text[0] == '#' ? text.find_first_of(" ,)") : text.find(')') + 1;
	return std::string(text.substr(0, end));
}

/// Measures and paints for the HTML library. One unit of a page is one unit of the design.
class PageLayout::Canvas : public litehtml::document_container
{
public:
	Canvas(UIKit& kit, std::string address, int width, Source source)
		: _kit(kit), _address(std::move(address)), _width(width), _source(std::move(source))
	{
	}

	void Load(const std::string& html, const std::string& style)
	{
		// The caller's style follows the built-in rules, so it wins over them where both are
		// equally specific.
		_context.load_master_stylesheet((elementStyles + style).c_str());
		// The document keeps pointers to this canvas and to _context, and calls the canvas back
		// already while it is parsed and rendered.
		_document = litehtml::document::createFromUTF8(ToShallowHtml(ToValidUtf8(html)).c_str(), this, &_context);
		_document->render(_width);
	}
	int Height() const { return _document->height(); }
	std::optional<int> PlaceOf(const std::string& id) const { return PlaceBelow(*_document->root(), id); }

	bool Fill(WidgetGeometry& geometry, const Vec2& corner, float pixelsPerUnit, float alpha)
	{
		_geometry = &geometry;
		_corner = corner;
		_scale = pixelsPerUnit;
		_alpha = alpha;
		// Forgetting the last texture makes the first square begin a piece of its own, as this
		// geometry may be another one than last time.
		_shown = nullptr;
		_isComplete = true;
		// Drawn at 0, 0 and without a clip, so that the callbacks get plain page coordinates;
		// _corner is added only when squares are made.
		_document->draw(0, 0, 0, nullptr);
		return _isComplete;
	}

	// The library knows what was hit only after the mouse has moved there, hence the order over,
	// down, up. The click then reaches on_anchor_click, and where there is no link _link stays
	// empty. The areas to redraw, in changed, are not used.
	std::string LinkAt(const Vec2& place)
	{
		_link.clear();
		litehtml::position::vector changed;
		const int x = RoundToInt(place.x), y = RoundToInt(place.y);
		_document->on_mouse_over(x, y, x, y, changed);
		_document->on_lbutton_down(x, y, x, y, changed);
		_document->on_lbutton_up(x, y, x, y, changed);
		return std::exchange(_link, {});
	}

private:
	// Goes depth first, so of several elements with the same id the first in the page's order
	// wins. The empty default for missing attributes means that an empty id finds the first
	// element that lacks an id or a name, so usually the root.
	static std::optional<int> PlaceBelow(const litehtml::element& element, const std::string& id)
	{
		if (element.get_attr("id", "") == id || element.get_attr("name", "") == id)
			return element.get_placement().y;
		for (int i = 0; i < static_cast<int>(element.get_children_count()); i++)
			if (const std::optional<int> place = PlaceBelow(*element.get_child(i), id))
				return place;
		return std::nullopt;
	}

	// The library knows a face only as a number, which is the address of this struct.
	struct Face
	{
		const FontChain& fonts;
		float size;
		unsigned lines; // under, through or over the text
	};

	// Texts

	litehtml::uint_ptr create_font(const char* /*name*/, int size, int weight, litehtml::font_style /*style*/, unsigned lines,
		litehtml::font_metrics* metrics) override
	{
		// Font name and slant are ignored: a page chooses only the size and, from a weight of 600
		// up, the bold font.
		size = std::clamp(size, 1, 120); // pages may ask for anything
		const float height = static_cast<float>(size);
		metrics->height = RoundToInt(height * TextLayout::kLineHeight);
		metrics->descent = RoundToInt(height * TextLayout::kBaseline);
		// Taken as the remainder, so that ascent and descent add up to the height in spite of
		// rounding.
		metrics->ascent = metrics->height - metrics->descent;
		metrics->x_height = size / 2;
		// Each face has its own allocation, because the library keeps its address while the vector
		// grows and moves its elements.
		_faces.push_back(
			std::make_unique<Face>(Face{ _kit.Fonts().Get(weight >= 600 ? "Bold" : "Regular", _kit.Language()), height, lines }));
		return reinterpret_cast<litehtml::uint_ptr>(_faces.back().get());
	}
	// Faces stay in _faces until the canvas goes.
	void delete_font(litehtml::uint_ptr /*font*/) override {}
	ShapedText Shape(const char* text, const Face& face) const { return ShapedText(text, false, face.fonts, _kit.Language()); }
	int text_width(const char* text, litehtml::uint_ptr font) override
	{
		const Face& face = *reinterpret_cast<const Face*>(font);
		const ShapedText shaped = Shape(text, face);
		// Advances are fractions of the font size. They are rounded only once, as a sum: three
		// letters of 0.53 at size 20 are 31.8 and give 32, while rounding each to 11 would give
		// 33.
		float width = 0;
		for (const ShapedText::Glyph& glyph : shaped.Glyphs())
			width += glyph.advance * face.size;
		return RoundToInt(width);
	}
	void draw_text(litehtml::uint_ptr, const char* text, litehtml::uint_ptr font, litehtml::web_color ink,
		const litehtml::position& place) override
	{
		const Face& face = *reinterpret_cast<const Face*>(font);
		const std::uint32_t color = ColorOf(ink);
		// Uses the same share of the size as the descent in create_font, so the text is painted on
		// the line that the library measured with.
		const float baseline = static_cast<float>(place.bottom()) - std::round(face.size * TextLayout::kBaseline);
		const ShapedText shaped = Shape(text, face);
		TextStyle style;
		style.size = face.size;
		const TextLayout layout(shaped, style);
		// Takes out the layout's own first baseline and puts the page's in its place. Pages count
		// downwards and the geometry upwards, hence the minus.
		const Vec2 corner = _corner + Vec2(place.x, layout.Lines().front().baseline - baseline);
		layout.ForEachGlyph(shaped, style,
			[&](const ShapedText::Glyph& glyph, Vec2 pen) { PaintGlyph(glyph, corner + pen, face.size * _scale, color); });
		// At size 20 a line is 1 thick, at size 48 it is 3. The line through the text lies 0.3 of
		// the size above the baseline, which is 6 at size 20.
		const int thickness = std::max(RoundToInt(face.size / 16), 1), line = RoundToInt(baseline);
		if ((face.lines & litehtml::font_decoration_underline) != 0)
			PaintBox({ place.x, line + thickness, place.width, thickness }, color);
		if ((face.lines & litehtml::font_decoration_linethrough) != 0)
			PaintBox({ place.x, line - RoundToInt(face.size * 0.3f), place.width, thickness }, color);
	}
	void PaintGlyph(const ShapedText::Glyph& glyph, const Vec2& pen, float pixelSize, std::uint32_t color)
	{
		const GlyphAtlas::Slot* slot = _kit.Glyphs().Find(*glyph.font, glyph.glyph, pixelSize, 0, 0);
		// Must come before the return: a missing glyph makes Fill answer false, so that the caller
		// fills again. A glyph without width, such as a space, is found and merely has nothing to
		// paint.
		_isComplete &= slot != nullptr;
		if (slot == nullptr || slot->width == 0)
			return;
		Use(_kit.Glyphs().Page(slot->page), eCanvasEffect::Text);
		constexpr float page = GlyphAtlas::kPageSize;
		// Rounds the pen to whole pixels and then goes back to units. At scale 1.5 a pen at 10.3
		// is pixel 15.45, so 15; with a left of 1 the square begins at 16 / 1.5, about 10.67.
		const Vec2 corner = (glm::round(pen * _scale) + Vec2(slot->left, slot->top - slot->height)) / _scale;
		_geometry->AddSquare({ corner.x, corner.y, slot->width / _scale, slot->height / _scale },
			{ slot->x / page, slot->y / page, slot->width / page, slot->height / page }, color);
	}
	void draw_list_marker(litehtml::uint_ptr, const litehtml::list_marker& marker) override
	{
		// Discs, circles and squares all become a small square, a third of the marker's width and
		// at least 4. Other kinds, letters and Roman numerals too, are written as a number with a
		// dot.
		const int size = std::max(marker.pos.width / 3, 4);
		if (marker.marker_type < litehtml::list_style_type_armenian && marker.marker_type != litehtml::list_style_type_none)
			PaintBox({ marker.pos.x + size, marker.pos.y + (marker.pos.height - size) / 2, size, size }, ColorOf(marker.color));
		else if (marker.font != 0)
			draw_text(0, (std::to_string(marker.index) + ".").c_str(), marker.font, marker.color, marker.pos);
	}
	void transform_text(std::string& text, litehtml::text_transform how) override
	{
		if (how == litehtml::text_transform_uppercase)
			text = ToUpper(text);
		else if (how == litehtml::text_transform_lowercase)
			text = ToLower(text);
	}

	// Pictures and areas

	void Use(const TexturePtr& texture, eCanvasEffect effect)
	{
		// Neighbouring squares with the same texture share one piece. Only textures are compared,
		// so a texture has to come with the same effect throughout: glyph pages with Text, the
		// others with Picture.
		if (_shown != texture)
			_geometry->Begin(texture, effect);
		_shown = texture;
	}
	std::uint32_t ColorOf(const litehtml::web_color& color) const
	{
		return PackColor({ color.red / 255.0f, color.green / 255.0f, color.blue / 255.0f, color.alpha / 255.0f * _alpha });
	}
	Rect RectOf(const litehtml::position& box) const
	{
		// The page's y counts down from the corner, and a Rect starts at its lower edge. With the
		// corner at 100, a box at y 10 and 20 high starts at 70.
		return { _corner.x + static_cast<float>(box.x), _corner.y - static_cast<float>(box.bottom()),
			static_cast<float>(box.width), static_cast<float>(box.height) };
	}
	void PaintBox(const litehtml::position& box, std::uint32_t color)
	{
		// The top byte of a packed colour is its alpha. Borders of no width and backgrounds
		// without a colour end here and cost no piece.
		if (box.width <= 0 || box.height <= 0 || color >> 24 == 0)
			return;
		Use(Texture::White(), eCanvasEffect::Picture);
		_geometry->AddSquare(RectOf(box), { 0, 0, 1, 1 }, color);
	}
	TexturePtr PictureOf(const char* link, const char* base) const
	{
		// A link inside a style sheet counts from that sheet, which is the base; without a base it
		// counts from the page.
		return _source.picture(Resolve(base != nullptr && *base != 0 ? base : _address, link));
	}
	// The picture itself is not needed yet; the call lets the source know that the page wants it.
	void load_image(const char* link, const char* base, bool) override { PictureOf(link, base); }
	void get_image_size(const char* link, const char* base, litehtml::size& size) override
	{
		const TexturePtr picture = PictureOf(link, base);
		size.width = picture != nullptr ? picture->Width() : 0;
		size.height = picture != nullptr ? picture->Height() : 0;
	}
	void draw_background(litehtml::uint_ptr, const litehtml::background_paint& paint) override
	{
		// The root's colour covers the whole page, also where its own box is shorter or narrower.
		PaintBox(paint.is_root ? litehtml::position(0, 0, _width, Height()) : paint.clip_box, ColorOf(paint.color));
		const TexturePtr picture = paint.image.empty() ? nullptr : PictureOf(paint.image.c_str(), paint.baseurl.c_str());
		if (picture == nullptr || paint.image_size.width <= 0 || paint.image_size.height <= 0)
			return;
		const litehtml::position& clip = paint.clip_box;
		const Vec2 start(paint.position_x, paint.position_y), size(paint.image_size.width, paint.image_size.height);
		// Without repeating, only the part of the picture that lies inside the clip box is
		// painted.
		Vec2 from = glm::max(start, Vec2(clip.x, clip.y)), to = glm::min(start + size, Vec2(clip.right(), clip.bottom()));
		// Along a repeating direction the square fills the clip box, and the texture coordinates
		// below do the tiling.
		if (paint.repeat == litehtml::background_repeat_repeat || paint.repeat == litehtml::background_repeat_repeat_x)
			from.x = static_cast<float>(clip.x), to.x = static_cast<float>(clip.right());
		if (paint.repeat == litehtml::background_repeat_repeat || paint.repeat == litehtml::background_repeat_repeat_y)
			from.y = static_cast<float>(clip.y), to.y = static_cast<float>(clip.bottom());
		if (from.x >= to.x || from.y >= to.y)
			return;
		if (paint.repeat != litehtml::background_repeat_no_repeat)
			picture->SetRepeating(true);
		Use(picture, eCanvasEffect::Picture);
		// In picture sizes, counted from where the first picture starts. A picture 50 wide that
		// starts at 10 in a clip from 0 to 200 gives a corner of -0.2 and a part of 4, which needs
		// the repeating texture.
		const Vec2 corner = (from - start) / size, part = (to - from) / size;
		_geometry->AddSquare({ _corner.x + from.x, _corner.y - to.y, to.x - from.x, to.y - from.y },
			{ corner.x, corner.y, part.x, part.y }, ColorOf({ 255, 255, 255 }));
	}
	void draw_borders(litehtml::uint_ptr, const litehtml::borders& borders, const litehtml::position& box, bool) override
	{
		// Top and bottom take the full width, left and right only the height between them. So no
		// corner is painted twice, which would show with half-transparent colours.
		const int left = borders.left.width, right = borders.right.width, top = borders.top.width, bottom = borders.bottom.width;
		PaintBox({ box.x, box.y, box.width, top }, ColorOf(borders.top.color));
		PaintBox({ box.x, box.bottom() - bottom, box.width, bottom }, ColorOf(borders.bottom.color));
		PaintBox({ box.x, box.y + top, left, box.height - top - bottom }, ColorOf(borders.left.color));
		PaintBox({ box.right() - right, box.y + top, right, box.height - top - bottom }, ColorOf(borders.right.color));
	}
	void set_clip(const litehtml::position&, const litehtml::border_radiuses&, bool, bool) override {}
	void del_clip() override {}

	// The rest of what the library asks

	void on_anchor_click(const char* link, const litehtml::element::ptr&) override { _link = Resolve(_address, link); }
	// The new base may itself be relative, so it is resolved against the old one. Links resolved
	// later start from it.
	void set_base_url(const char* address) override { _address = Resolve(_address, address); }
	void import_css(std::string& text, const std::string& link, std::string& base) override
	{
		const std::string address = Resolve(base.empty() ? _address : base, link);
		// Two style sheets may import each other.
		constexpr std::size_t kMostSheets = 50;
		// The count is checked first, so the set stops growing at 50. A sheet that was imported
		// before, or one beyond the limit, comes back empty, which ends circles of imports.
		const bool isNew = _sheets.size() < kMostSheets && _sheets.insert(address).second;
		text = isNew ? ToShallowCss(_source.text(address)) : std::string();
		// Handed back so that links within this sheet count from the sheet's address.
		base = address;
	}
	// In whole numbers: 12 points are 16 pixels, 10 points are 13.
	int pt_to_px(int points) const override { return points * 4 / 3; }
	int get_default_font_size() const override { return 20; }
	const char* get_default_font_name() const override { return "Regular"; }
	void set_caption(const char*) override {}
	void link(const std::shared_ptr<litehtml::document>&, const litehtml::element::ptr&) override {}
	void set_cursor(const char*) override {}
	// The height of 720 is the same as in get_media_features, so both answers describe one screen.
	void get_client_rect(litehtml::position& client) const override { client = { 0, 0, _width, 720 }; }
	/// A cell that spans no more columns and rows than browsers allow: the library keeps a record of each.
	struct Cell : litehtml::el_td
	{
		using el_td::el_td;
		void set_attr(const char* name, const char* value) override
		{
			constexpr int kWidest = 1000;
			const bool isSpan = EqualsIgnoreCase(name, "colspan") || EqualsIgnoreCase(name, "rowspan");
			// Text that is no number reads as 0 and becomes 1; a span of 5000 becomes 1000. Other
			// attributes pass unchanged.
			el_td::set_attr(name, isSpan ? std::to_string(std::clamp(std::atoi(value), 1, kWidest)).c_str() : value);
		}
	};
	std::shared_ptr<litehtml::element> create_element(
		const char* name, const litehtml::string_map&, const std::shared_ptr<litehtml::document>& page) override
	{
		// The library has classes of its own for these, and they are no boxes.
		static constexpr std::string_view kOthers[] = { "base", "br", "img", "link", "script", "style", "table", "title", "tr" };
		const std::string_view tag = name;
		// Tags with a library class of their own must keep it as their base: a link made as a mere
		// html_tag would no longer report its clicks.
		if (tag == "td" || tag == "th")
			return std::make_shared<Cell>(page);
		if (tag == "div")
			return std::make_shared<Box<litehtml::el_div>>(page);
		if (tag == "body")
			return std::make_shared<Box<litehtml::el_body>>(page);
		if (tag == "p")
			return std::make_shared<Box<litehtml::el_para>>(page);
		if (tag == "a")
			return std::make_shared<Box<litehtml::el_anchor>>(page);
		if (tag == "font")
			return std::make_shared<Box<litehtml::el_font>>(page);
		// Null makes the library create its own element for the tag.
		return std::ranges::count(kOthers, tag) > 0 ? nullptr : std::make_shared<Box<litehtml::html_tag>>(page);
	}
	/// Asked for what is no name of a colour, and black without an answer.
	std::string resolve_color(const std::string& color) const override { return FirstColorOfGradient(color); }
	void get_media_features(litehtml::media_features& media) const override
	{
		media.type = litehtml::media_type_screen;
		media.width = media.device_width = _width;
		media.height = media.device_height = 720;
		media.color = 8;
		media.resolution = 96;
	}
	void get_language(std::string& language, std::string& culture) const override { language = culture = _kit.Language(); }

	UIKit& _kit;
	std::string _address;
	int _width;
	Source _source;
	std::vector<std::unique_ptr<Face>> _faces;
	std::set<std::string> _sheets; // that were imported
	// Members are destroyed from the last to the first, so the document goes before the context
	// and the faces that it points to.
	litehtml::context _context;
	litehtml::document::ptr _document;
	std::string _link; // just clicked

	WidgetGeometry* _geometry = nullptr;
	TexturePtr _shown; // of the present piece
	Vec2 _corner{ 0 };
	float _scale = 1;
	float _alpha = 1;
	bool _isComplete = true;
};

PageLayout::PageLayout(
	UIKit& kit, const std::string& html, std::string address, int width, const std::string& style, Source source)
	: _canvas(std::make_unique<Canvas>(kit, std::move(address), width, std::move(source)))
{
	// Needs the finished canvas, because parsing already calls back into it.
	_canvas->Load(html, style);
}

// Stands here because unique_ptr can delete a Canvas only where the class is complete.
PageLayout::~PageLayout() = default;

int PageLayout::Height() const { return _canvas->Height(); }

bool PageLayout::Fill(WidgetGeometry& geometry, const Vec2& corner, float pixelsPerUnit, float alpha)
{
	return _canvas->Fill(geometry, corner, pixelsPerUnit, alpha);
}

std::string PageLayout::LinkAt(const Vec2& place) { return _canvas->LinkAt(place); }

std::optional<int> PageLayout::PlaceOf(const std::string& id) const { return _canvas->PlaceOf(id); }

std::string PageLayout::Resolve(const std::string& page, const std::string& link)
{
	const std::size_t colon = link.find(':');
	// A colon before any slash, question mark or hash ends a scheme, as in "mailto:x"; in "a/b:c"
	// it is part of the path.
	if (colon != std::string::npos && colon < link.find_first_of("/?#"))
		return link; // whole in itself
	const std::size_t host = page.find("://") == std::string::npos ? 0 : page.find("://") + 3;
	const std::size_t path = std::min(page.find('/', host), page.size());
	if (link.starts_with("//"))
		return page.substr(0, host - 2) + link;
	if (link.starts_with('/'))
		return page.substr(0, path) + link;
	const std::string plain = page.substr(0, page.find_first_of("?#", path));
	if (link.empty() || link.front() == '#' || link.front() == '?')
		return plain + link;
	const std::size_t folder = plain.rfind('/');
	std::string result = (folder == std::string::npos || folder < path ? plain + "/" : plain.substr(0, folder + 1)) + link;
	// "a/b/../c" is "a/c", and never leads above the host.
	for (std::size_t up = result.find("/../", path); up != std::string::npos; up = result.find("/../", path))
	{
		const std::size_t folderAbove = up > path ? result.rfind('/', up - 1) : up;
		result.erase(folderAbove, up + 3 - folderAbove);
	}
	return result;
}
