/*
 * Paints glyphs on request and keeps them on shared texture pages. Find looks in _slots first and
 * otherwise renders, places and uploads the glyph, as long as the frame's budget lasts. When the
 * last page is full, new glyphs get null until BeginFrame empties the atlas; pointers to slots
 * from before are then invalid.
 */
#include "engine/widget/GlyphAtlas.h"

#include <algorithm>
#include <cmath>

// Some 10 ms of painting; a full screen of ordinary text stays below it.
constexpr int kWorkOfFrame = 900'000;
constexpr std::size_t kMostPages = 8;

// Sizes and outlines count in quarters of a pixel, so 12.5 and 12.6 both become 50 and share one
// image.
static std::uint64_t KeyOf(const Font& font, std::uint32_t glyph, float pixelSize, int shift, float outline)
{
	const auto size = static_cast<std::uint64_t>(std::lround(pixelSize * 4));
	const auto grown = static_cast<std::uint64_t>(std::lround(outline * 4));
	return std::uint64_t(font.Number()) << 56 | std::uint64_t(shift) << 52 | grown << 40 | size << 20 | glyph;
}

const GlyphAtlas::Slot* GlyphAtlas::Find(const Font& font, std::uint32_t glyph, float pixelSize, int shift, float outline)
{
	const std::uint64_t key = KeyOf(font, glyph, pixelSize, shift, outline);
	if (const auto found = _slots.find(key); found != _slots.end())
		return &found->second;
	// The glyph that crosses the limit is still painted; the next new one waits. Known glyphs are
	// found even then.
	if (_work > kWorkOfFrame || _isFull)
		return nullptr;

	const GlyphImage image = font.Render(glyph, pixelSize, static_cast<float>(shift) / kShifts, outline);
	// A glyph costs something however small it is, and an outline paints every pixel many times.
	_work += 400 + image.width * image.height * (1 + static_cast<int>(outline * outline * 2));
	const Slot slot = Place(image);
	return _isFull ? nullptr : &_slots.emplace(key, slot).first->second;
}

GlyphAtlas::Slot GlyphAtlas::Place(const GlyphImage& image)
{
	Slot slot;
	slot.left = static_cast<std::int16_t>(image.left);
	slot.top = static_cast<std::int16_t>(image.top);
	// Blank glyphs and those too large for a page get a slot of zero size, which Find stores, so
	// they aren't rendered again.
	if (image.width == 0 || image.width >= kPageSize || image.height >= kPageSize)
		return slot;
	slot.width = static_cast<std::uint16_t>(image.width);
	slot.height = static_cast<std::uint16_t>(image.height);

	std::size_t page = 0;
	while (page < _pages.size() && !PlaceOn(_pages[page], image.width, image.height, slot))
		++page;
	if (page == _pages.size())
	{
		if (page == kMostPages)
		{
			_isFull = true;
			return slot;
		}
		_pages.push_back({ std::make_shared<Texture>(kPageSize, kPageSize, ePixelFormat::Red8), {}, 0 });
		_pages.back().texture->SetName("Glyphs " + std::to_string(page));
		// Can't fail: on an empty page, a size that passed the check above fits with its spare
		// pixel.
		PlaceOn(_pages.back(), image.width, image.height, slot);
	}
	slot.page = static_cast<std::uint16_t>(page);
	_pages[page].texture->SetPixels(slot.x, slot.y, image.width, image.height, image.pixels);
	return slot;
}

bool GlyphAtlas::PlaceOn(Sheet& page, int width, int height, Slot& slot)
{
	// One empty pixel between neighbours, or they would show at each other's edges.
	const int needed = width + 1;
	Shelf* best = nullptr;
	// Takes the lowest shelf that wastes little: a glyph 20 high may stand on one of 20 to 27.
	for (Shelf& shelf : page.shelves)
		if (shelf.height >= height && shelf.height <= height + height / 4 + 2 && shelf.used + needed <= kPageSize &&
			(best == nullptr || shelf.height < best->height))
			best = &shelf;
	if (best == nullptr)
	{
		if (page.used + height + 1 > kPageSize)
			return false;
		page.shelves.push_back({ page.used, height, 0 });
		page.used += height + 1;
		best = &page.shelves.back();
	}
	slot.x = static_cast<std::uint16_t>(best->used);
	slot.y = static_cast<std::uint16_t>(best->y);
	best->used += needed;
	return true;
}

bool GlyphAtlas::BeginFrame()
{
	_work = 0;
	if (!_isFull)
		return false;
	// Old pages live on as long as somebody still draws with them.
	_slots.clear();
	_pages.clear();
	_isFull = false;
	return true;
}
