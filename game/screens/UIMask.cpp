/*
 * Draws a dark rectangle with a hole as up to four plain bands around one square, which carries
 * the hole's picture.
 */
#include "game/screens/UIMask.h"

#include <algorithm>

static constexpr Rect kWholePicture{ 0, 0, 1, 1 };

void UIMask::SetMask(TexturePtr hole, const Vec2& size, const Vec2& place)
{
	const Rect next = hole ? Rect{ place.x - size.x / 2, place.y - size.y / 2, size.x, size.y } : Rect{};
	// Callers may repeat the same hole each frame; only a change makes the widget draw itself
	// again.
	if (hole == _hole && next == _place)
		return;
	_hole = std::move(hole);
	_place = next;
	MarkChanged();
}

void UIMask::Fill(WidgetGeometry& geometry, const Color& tint)
{
	const Rect all = LocalRect();
	const std::uint32_t color = PackColor(tint);
	const auto darken = [&](float left, float bottom, float right, float top) {
		if (left < right && bottom < top)
			geometry.AddSquare({ left, bottom, right - left, top - bottom }, kWholePicture, color);
	};
	geometry.Begin(Texture::White());
	if (!_hole)
		return darken(all.x, all.y, all.Right(), all.Top());
	// Around the hole, which may reach beyond the screen
	const float bottom = std::clamp(_place.y, all.y, all.Top());
	// With a widget from -640 to 640 and a hole from 500 to 700, the right band would run from 700
	// to 640, and darken leaves it out.
	const float top = std::clamp(_place.Top(), all.y, all.Top());
	darken(all.x, all.y, all.Right(), bottom);
	darken(all.x, top, all.Right(), all.Top());
	darken(all.x, bottom, _place.x, top);
	darken(_place.Right(), bottom, all.Right(), top);
	geometry.Begin(_hole);
	geometry.AddSquare(_place, kWholePicture, color);
}
