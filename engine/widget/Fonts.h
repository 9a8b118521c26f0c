#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct FT_FaceRec_;
struct FT_LibraryRec_;
struct hb_font_t;

/// The bitmap of one glyph: how much of each pixel it covers, rows from the top.
struct GlyphImage
{
	int width = 0;
	int height = 0;
	int left = 0; // from the pen to the first column
	int top = 0;  // from the baseline up to the first row
	std::vector<std::uint8_t> pixels;
};

/// One face of one font file, at any size.
class Font
{
public:
	Font(FT_LibraryRec_* library, const std::string& file, int face, std::uint8_t number);
	~Font();
	Font(const Font&) = delete;
	Font& operator=(const Font&) = delete;

	/// False when the file is missing or damaged; then it has no glyphs.
	bool IsOpen() const { return _face != nullptr; }
	bool Has(char32_t character) const;
	/// Shapes in units of 1/1000 of the font size, so one shaping serves all sizes.
	hb_font_t* Shaper() const { return _shaper; }
	static constexpr float kShapingUnits = 1000;
	std::uint8_t Number() const { return _number; }

	/// `shift` moves the glyph right by a part of a pixel. With an outline, the image is that of a glyph grown by that
	/// many pixels on all sides, to be drawn below the plain one.
	GlyphImage Render(std::uint32_t glyph, float pixelSize, float shift, float outline) const;

private:
	FT_FaceRec_* _face = nullptr;
	hb_font_t* _shaper = nullptr;
	std::uint8_t _number;
};

/// The fonts of one style in one language: the first that has a character draws it.
using FontChain = std::vector<const Font*>;

/// All fonts by name and language. Chinese, Japanese and Korean write the same character differently, so the language
/// decides which regional shapes a text gets.
class FontLibrary
{
public:
	/// Gives the path of a font file by its name; an empty path when there is none.
	using Finder = std::function<std::string(const std::string& file)>;

	explicit FontLibrary(Finder finder);
	~FontLibrary();

	/// Font files that the system has installed, by file name.
	static std::string FindInstalled(const std::string& file);
	/// The game's fonts from there: "Regular" and "Bold" in six languages.
	static std::unique_ptr<FontLibrary> MakeInstalled();

	struct Face
	{
		std::string file;
		int face = 0;
	};
	/// `language` is a code like "ko"; an empty one serves all languages without their own entry.
	void Declare(const std::string& name, const std::string& language, std::vector<Face> faces);

	/// Never empty: an unknown name gives the first font that was declared. Files are opened on first use.
	const FontChain& Get(std::string_view name, std::string_view language);

private:
	struct Entry
	{
		std::vector<Face> faces;
		FontChain chain;
	};
	const Font* Open(const Face& face);

	Finder _finder;
	FT_LibraryRec_* _library = nullptr;
	std::map<std::pair<std::string, int>, std::unique_ptr<Font>> _fonts;
	std::map<std::pair<std::string, std::string>, Entry, std::less<>> _entries;
	std::string _firstName;
	FontChain _none;
};
