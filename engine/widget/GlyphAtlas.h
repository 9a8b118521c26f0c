#pragma once

#include "engine/render/Texture.h"
#include "engine/widget/Fonts.h"

#include <unordered_map>
#include <vector>

/// A texture atlas of all glyphs on the screen, shared by all labels. Glyphs are rasterized when somebody first
/// asks for them, but only so many in a frame: a page full of new Chinese characters fills up over two or three frames
/// instead of holding up one.
class GlyphAtlas
{
public:
	static constexpr int kPageSize = 1024;

	struct Slot
	{
		std::uint16_t page = 0;
		std::uint16_t x = 0;
		std::uint16_t y = 0;
		std::uint16_t width = 0; // 0: nothing to see
		std::uint16_t height = 0;
		std::int16_t left = 0;
		std::int16_t top = 0;
	};

	/// How many parts of a pixel a glyph may stand between two.
	static constexpr int kShifts = 4;

	/// Null when this frame has drawn enough already: ask again in the next. `shift` counts in quarters of a pixel.
	const Slot* Find(const Font& font, std::uint32_t glyph, float pixelSize, int shift, float outline);
	const TexturePtr& Page(std::size_t index) const { return _pages[index].texture; }

	/// Gives the new frame its share of work. True when the atlas was full and began anew: all labels must ask again.
	bool BeginFrame();

private:
	// Glyphs stand on shelves from top to bottom; each shelf is as high as its first glyph.
	struct Shelf
	{
		int y = 0;
		int height = 0;
		int used = 0;
	};
	struct Sheet
	{
		TexturePtr texture;
		std::vector<Shelf> shelves;
		int used = 0;
	};
	Slot Place(const GlyphImage& image);
	static bool PlaceOn(Sheet& page, int width, int height, Slot& slot);

	std::unordered_map<std::uint64_t, Slot> _slots;
	std::vector<Sheet> _pages;
	int _work = 0; // pixels that this frame has painted
	bool _isFull = false;
};
