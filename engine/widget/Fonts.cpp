/*
 * Opens font files through FreeType, which paints glyphs, and HarfBuzz, which shapes text, and
 * lines them up in chains by style and language. Declare only notes the wanted faces; Get looks up
 * an entry and opens its faces on the first request. A file and face is opened once, however many
 * chains hold it. Render gives the coverage of a single glyph, grown where an outline is wanted.
 */
#include "engine/widget/Fonts.h"

#include "engine/core/Log.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <hb-ot.h>
#include <hb.h>

#include <algorithm>
#include <cmath>
#include <filesystem>

Font::Font(FT_LibraryRec_* library, const std::string& file, int face, std::uint8_t number) : _number(number)
{
	if (FT_New_Face(library, file.c_str(), face, &_face) != 0)
	{
		_face = nullptr;
		return;
	}
	// HarfBuzz reads the tables itself: its advances are exact, while FreeType's are rounded at small sizes.
	hb_blob_t* blob = hb_blob_create_from_file(file.c_str());
	// HarfBuzz counts references: the face holds the blob and the font holds the face, so both can
	// be released below while _shaper lives on.
	hb_face_t* tables = hb_face_create(blob, static_cast<unsigned>(face));
	_shaper = hb_font_create(tables);
	hb_ot_font_set_funcs(_shaper);
	// An advance of 500 thus means 10 pixels at size 20.
	hb_font_set_scale(_shaper, static_cast<int>(kShapingUnits), static_cast<int>(kShapingUnits));
	hb_face_destroy(tables);
	hb_blob_destroy(blob);
}

Font::~Font()
{
	if (_shaper != nullptr)
		hb_font_destroy(_shaper);
	if (_face != nullptr)
		FT_Done_Face(_face);
}

bool Font::Has(char32_t character) const
{
	hb_codepoint_t glyph = 0;
	return _shaper != nullptr && hb_font_get_nominal_glyph(_shaper, character, &glyph);
}

/// Grows an image: each pixel takes the strongest one within the radius, fading over the last pixel.
static GlyphImage Grow(const GlyphImage& image, float radius)
{
	// A radius of 1.5 gives a reach of 2: the image gets 4 pixels wider and higher, and its first
	// row stands 2 further above the baseline.
	const int reach = static_cast<int>(std::ceil(radius));
	GlyphImage grown{ image.width + 2 * reach, image.height + 2 * reach, image.left - reach, image.top + reach, {} };
	grown.pixels.resize(static_cast<std::size_t>(grown.width) * grown.height);

	for (int dy = -reach; dy <= reach; ++dy)
		for (int dx = -reach; dx <= reach; ++dx)
		{
			const float distance = std::sqrt(static_cast<float>(dx * dx + dy * dy));
			// Counts to 256, so that a full weight keeps the pixel's value after the shift by 8.
			// With radius 2, a distance of 1 weighs 256, of 2 weighs 128, and from 2.5 on nothing.
			const int weight = static_cast<int>(256 * std::clamp(radius + 0.5f - distance, 0.0f, 1.0f));
			if (weight == 0)
				continue;
			for (int y = 0; y < image.height; ++y)
			{
				const std::uint8_t* from = &image.pixels[static_cast<std::size_t>(y) * image.width];
				std::uint8_t* to = &grown.pixels[static_cast<std::size_t>(y + reach + dy) * grown.width + reach + dx];
				for (int x = 0; x < image.width; ++x)
					to[x] = std::max(to[x], static_cast<std::uint8_t>(from[x] * weight >> 8));
			}
		}
	return grown;
}

GlyphImage Font::Render(std::uint32_t glyph, float pixelSize, float shift, float outline) const
{
	GlyphImage image;
	// FreeType counts in 1/64 of a point, and at 72 dots per inch a point is a pixel: 12.5 becomes
	// 800.
	if (_face == nullptr || FT_Set_Char_Size(_face, 0, static_cast<FT_F26Dot6>(std::lround(pixelSize * 64)), 72, 72) != 0)
		return image;
	// Light hinting sharpens horizontal strokes and leaves the widths alone.
	if (FT_Load_Glyph(_face, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0)
		return image;
	FT_GlyphSlot slot = _face->glyph;
	if (slot->format != FT_GLYPH_FORMAT_OUTLINE)
		return image;
	// The outline moves before it is painted, so a shift of 0.25, or 16 units, changes the
	// coverage of the pixels.
	FT_Outline_Translate(&slot->outline, std::lround(shift * 64), 0);
	if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0)
		return image;

	const FT_Bitmap& bitmap = slot->bitmap;
	image = { static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows), slot->bitmap_left, slot->bitmap_top, {} };
	image.pixels.resize(static_cast<std::size_t>(image.width) * image.height);
	// Row by row, because pitch, the step between rows in FreeType's buffer, may differ from the
	// width.
	for (int y = 0; y < image.height; ++y)
		std::copy_n(bitmap.buffer + static_cast<std::ptrdiff_t>(y) * bitmap.pitch, image.width,
			image.pixels.begin() + static_cast<std::ptrdiff_t>(y) * image.width);
	return outline > 0 && image.width > 0 ? Grow(image, outline) : image;
}

FontLibrary::FontLibrary(Finder finder) : _finder(std::move(finder)) { FT_Init_FreeType(&_library); }

FontLibrary::~FontLibrary()
{
	// Each font must close its face while the library is open; left to the members' own
	// destruction, that would come too late.
	_fonts.clear();
	FT_Done_FreeType(_library);
}

std::string FontLibrary::FindInstalled(const std::string& file)
{
	// The folders are walked once, on the first call, so fonts installed later aren't found. The
	// first path found for a name stays: /usr/share/fonts comes before /usr/local/share/fonts.
	static const std::map<std::string, std::string> installed = [] {
		std::map<std::string, std::string> found;
		std::error_code error;
		for (const char* folder : { "/usr/share/fonts", "/usr/local/share/fonts" })
			for (std::filesystem::recursive_directory_iterator it(folder, error), end; !error && it != end; it.increment(error))
				found.emplace(it->path().filename(), it->path());
		return found;
	}();
	const auto place = installed.find(file);
	return place != installed.end() ? place->second : std::string();
}

std::unique_ptr<FontLibrary> FontLibrary::MakeInstalled()
{
	// One file holds all regional shapes; each language names its own face. Letters of the other languages follow.
	static constexpr std::pair<const char*, int> regions[] = { { "ja", 0 }, { "ko", 1 }, { "zh-Hans", 2 }, { "zh-Hant", 3 } };
	auto fonts = std::make_unique<FontLibrary>(&FindInstalled);
	for (const std::string name : { "Regular", "Bold" })
	{
		// Players write in more scripts than the game speaks, and with emoji.
		const auto withOthers = [&name](std::vector<Face> faces) {
			for (const char* script : { "Arabic", "Devanagari", "Hebrew", "Thai" })
				faces.push_back({ std::string("NotoSans") + script + "-" + name + ".ttf" });
			faces.push_back({ "Symbola_hint.ttf" });
			return faces;
		};
		const std::string square = "NotoSansCJK-" + name + ".ttc";
		const Face latin{ "NotoSans-" + name + ".ttf" };
		const Face symbols{ "NotoSansSymbols2-Regular.ttf" };
		fonts->Declare(name, "", withOthers({ latin, { square, 1 }, symbols }));
		for (const auto& [language, face] : regions)
			fonts->Declare(name, language, withOthers({ { square, face }, latin, symbols }));
	}
	return fonts;
}

void FontLibrary::Declare(const std::string& name, const std::string& language, std::vector<Face> faces)
{
	if (_firstName.empty())
		_firstName = name;
	_entries[{ name, language }] = { std::move(faces), {} };
}

// Tries the language's own entry, then the one for all languages, then both again for the first
// declared name. The repeated call can't go round once more: where the first name has no entry
// either, it returns _none.
const FontChain& FontLibrary::Get(std::string_view name, std::string_view language)
{
	auto place = _entries.find(std::pair(std::string(name), std::string(language)));
	if (place == _entries.end())
		place = _entries.find(std::pair(std::string(name), std::string()));
	if (place == _entries.end())
		return name == _firstName ? _none : Get(_firstName, language);

	Entry& entry = place->second;
	if (entry.chain.empty())
		for (const Face& face : entry.faces)
			entry.chain.push_back(Open(face));
	return entry.chain;
}

const Font* FontLibrary::Open(const Face& face)
{
	// A font that fails to open stays in the map, so its error is logged once and its file isn't
	// tried again.
	std::unique_ptr<Font>& font = _fonts[{ face.file, face.face }];
	if (font == nullptr)
	{
		// The new entry is already in the map, so numbers begin at 1; the glyph atlas tells fonts
		// apart by them.
		font = std::make_unique<Font>(_library, _finder(face.file), face.face, static_cast<std::uint8_t>(_fonts.size()));
		if (!font->IsOpen())
			Log::Error("Font '" + face.file + "' is missing or damaged; its texts stay without glyphs.");
	}
	return font.get();
}
