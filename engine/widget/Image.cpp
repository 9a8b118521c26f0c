/*
 * Turns images into coloured, textured quads. Fill asks FindSource for the texture, its part and
 * its borders, widens the widget's rectangle by the bleed, opens one piece of geometry and picks a
 * way to fill it. The quads pass through Painter, which mirrors and colours them and, in Add, cuts
 * them to the filled share. Sprite finds its source in an atlas and Picture in a texture of its
 * own; a Picture with a placement takes a separate path that clips a turned rectangle to the
 * widget.
 */
#include "engine/widget/Image.h"

#include "engine/core/Log.h"
#include "engine/widget/UIKit.h"

#include <algorithm>
#include <cmath>

/// Cuts, colours and mirrors the squares of one image on their way into the geometry.
class ImageWidget::Painter
{
public:
	Painter(const ImageWidget& image, WidgetGeometry& geometry, const Rect& outer, const Color& tint)
		: _geometry(geometry), _outer(outer), _visible(outer), _flip(image.flip), _top(PackColor(tint * image.gradientTop)),
		  _bottom(PackColor(tint * image.gradientBottom)), _topColor(tint * image.gradientTop),
		  _bottomColor(tint * image.gradientBottom)
	{
		// Radial directions come after Vertical in the enum and leave _visible whole, because
		// FillRadial cuts its own shape.
		if (image.amount >= 1 || image.fill > eFillDirection::Vertical)
			return;
		const bool isAcross = image.fill == eFillDirection::Horizontal;
		float& start = isAcross ? _visible.x : _visible.y;
		float& length = isAcross ? _visible.width : _visible.height;
		// Needs the full length, so it comes before the shrinking: 200 wide at amount 0.25 shows
		// the first 50 units, or inverted the 50 that start at 150.
		if (image.invert)
			start += length * (1 - image.amount);
		length *= image.amount;
	}

	const Rect& Outer() const { return _outer; }

	void Add(const Rect& place, const Rect& uv)
	{
		if (place.width <= 0 || place.height <= 0)
			return;
		const float left = std::max(place.x, _visible.x);
		const float right = std::min(place.Right(), _visible.Right());
		const float bottom = std::max(place.y, _visible.y);
		const float top = std::min(place.Top(), _visible.Top());
		if (left >= right || bottom >= top)
			return;
		// Measured on the uncut square, so that a cut hides part of the picture instead of
		// squeezing it.
		const Vec2 perUnit(uv.width / place.width, uv.height / place.height);
		AddCorners({ { left, top }, { right, top }, { right, bottom }, { left, bottom } },
			[&](Vec2 point) { return Vec2(uv.x + (point.x - place.x) * perUnit.x, uv.y + (place.Top() - point.y) * perUnit.y); });
	}

	template <class UvAt>
	void AddCorners(const Vec2 (&corners)[4], const UvAt& uvAt)
	{
		CanvasVertex vertices[4];
		for (int i = 0; i < 4; ++i)
		{
			Vec2 point = corners[i];
			// Read before the point is mirrored, so the picture turns over, and with it the side
			// from which a fill grows. With an outer rectangle from 10 to 110, a point at 30 moves
			// to 90.
			vertices[i].uv = uvAt(point);
			if (flip(eFlip::Horizontal))
				point.x = _outer.x + _outer.Right() - point.x;
			if (flip(eFlip::Vertical))
				point.y = _outer.y + _outer.Top() - point.y;
			vertices[i].position = Vec3(point, 0);
			// Colour and mask go by the final point: a flip leaves the gradient and the mask
			// upright, and all squares of one image share them.
			vertices[i].color = ColorAt(point.y);
			vertices[i].mask = { (point.x - _outer.x) / _outer.width, (_outer.Top() - point.y) / _outer.height };
		}
		_geometry.AddCorners(vertices);
	}

private:
	bool flip(eFlip direction) const { return _flip == direction || _flip == eFlip::Both; }
	std::uint32_t ColorAt(float y) const
	{
		if (_top == _bottom || y >= _outer.Top())
			return _top;
		return y <= _outer.y ? _bottom : PackColor(Blend(_bottomColor, _topColor, (y - _outer.y) / _outer.height));
	}

	WidgetGeometry& _geometry;
	Rect _outer;
	Rect _visible;
	eFlip _flip;
	std::uint32_t _top;
	std::uint32_t _bottom;
	Color _topColor;
	Color _bottomColor;
};

void ImageWidget::SetGradient(const Color& top, const Color& bottom)
{
	Change(gradientTop, top);
	Change(gradientBottom, bottom);
}

Vec2 ImageWidget::PictureSize() const
{
	SpriteSource source;
	return FindSource(source) ? source.size : Vec2(0);
}

void ImageWidget::TakePictureSize()
{
	if (const Vec2 own = PictureSize(); own.x > 0)
		SetSize(RoundToInt(own.x), RoundToInt(own.y));
}

void ImageWidget::TakeFirstSize()
{
	// A size that is already set stays; only a widget without one takes that of its picture.
	if (size == Vec2(0))
		TakePictureSize();
}

void ImageWidget::OnLoaded()
{
	Widget::OnLoaded();
	TakeFirstSize();
}

void ImageWidget::Fill(WidgetGeometry& geometry, const Color& tint)
{
	SpriteSource source;
	if (!FindSource(source) || amount <= 0)
		return;
	Rect outer = LocalRect();
	// A bleed belongs to the edges: where they are stretched, so is it.
	const bool isSliced = source.border != Vec4(0) && (type == eImageType::Sliced || type == eImageType::Auto);
	// A sprite 100 wide with a bleed of 4, drawn 200 wide, gets a bleed of 8; a sliced one keeps
	// 4.
	Vec2 stretch(1);
	if (!isSliced && source.size.x > 0 && source.size.y > 0)
		stretch = outer.Size() / source.size;
	outer.x -= source.bleed.x * stretch.x;
	outer.y -= source.bleed.y * stretch.y;
	outer.width += (source.bleed.x + source.bleed.z) * stretch.x;
	outer.height += (source.bleed.y + source.bleed.w) * stretch.y;
	if (outer.width <= 0 || outer.height <= 0)
		return;

	geometry.Begin(source.texture, Effect(), Mask());
	Painter painter(*this, geometry, outer, tint);
	// A radial fill that isn't complete goes before slicing and tiling and stretches the whole
	// picture. At amount 1 it would show everything, so the type decides again.
	if (fill >= eFillDirection::Radial90 && amount < 1)
		FillRadial(painter, source);
	else if (isSliced)
		FillSliced(painter, source);
	else if (type == eImageType::Tiled)
		FillTiled(painter, source);
	else
		painter.Add(outer, source.uv);
}

void ImageWidget::FillSliced(Painter& painter, const SpriteSource& source) const
{
	const Rect& outer = painter.Outer();
	const Vec2 full = source.size + Vec2(source.bleed.x + source.bleed.z, source.bleed.y + source.bleed.w);
	// Too small for its edges: they give way together, and the corners stay round.
	const float room = std::min({ 1.0f, outer.width / std::max(source.border.x + source.border.z, 1.0f),
		outer.height / std::max(source.border.y + source.border.w, 1.0f) });
	// Two borders of 20 in a width of 30 give a room of 0.75, if the height allows as much: each
	// becomes 15, and the upper and lower ones shrink by the same factor.
	const Vec4 border = source.border * room;

	const float x[4] = { outer.x, outer.x + border.x, outer.Right() - border.z, outer.Right() };
	const float y[4] = { outer.Top(), outer.Top() - border.w, outer.y + border.y, outer.y };
	// The shares use the unshrunk borders: a corner that gives way is drawn smaller, not cut off.
	// They are parts of the size with its bleed, because the uv covers that too.
	const float u[4] = { source.uv.x, source.uv.x + source.border.x / full.x * source.uv.width,
		source.uv.Right() - source.border.z / full.x * source.uv.width, source.uv.Right() };
	const float v[4] = { source.uv.y, source.uv.y + source.border.w / full.y * source.uv.height,
		source.uv.Top() - source.border.y / full.y * source.uv.height, source.uv.Top() };
	for (int row = 0; row < 3; ++row)
		for (int column = 0; column < 3; ++column)
			if (!hollow || row != 1 || column != 1)
				painter.Add({ x[column], y[row + 1], x[column + 1] - x[column], y[row] - y[row + 1] },
					{ u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row] });
}

void ImageWidget::FillTiled(Painter& painter, const SpriteSource& source) const
{
	const Rect& outer = painter.Outer();
	const Vec2 tile = glm::max(source.size, outer.Size() / 128.0f); // a tiny picture must not become a million squares
	for (float y = outer.Top(); y > outer.y; y -= tile.y)
		for (float x = outer.x; x < outer.Right(); x += tile.x)
		{
			// The last column and row show only the share that still fits: tiles of 100 in a width
			// of 250 end with half a tile and half of its uv.
			const Vec2 part = glm::min(Vec2(outer.Right() - x, y - outer.y) / tile, Vec2(1));
			painter.Add({ x, y - tile.y * part.y, tile.x * part.x, tile.y * part.y },
				{ source.uv.x, source.uv.y, source.uv.width * part.x, source.uv.height * part.y });
		}
}

/// Where a ray from the hub meets the edge of the unit square. Degrees count clockwise from the top.
static Vec2 EdgeAt(Vec2 hub, float degrees)
{
	const Vec2 ray(std::sin(ToRadians(degrees)), std::cos(ToRadians(degrees)));
	float reach = 1e9f;
	// The nearer of the two sides that the ray heads for stops it. An axis along which it hardly
	// moves is left out, or the division would blow up.
	for (int axis = 0; axis < 2; ++axis)
		if (std::abs(ray[axis]) > 1e-6f)
			reach = std::min(reach, ((ray[axis] > 0 ? 1 : 0) - hub[axis]) / ray[axis]);
	return hub + ray * std::max(reach, 0.0f);
}

void ImageWidget::FillRadial(Painter& painter, const SpriteSource& source) const
{
	// Angles are those of the square before it is stretched, so a quarter always ends in a corner.
	const Vec2 hub = fill == eFillDirection::Radial360 ? Vec2(0.5f) : fill == eFillDirection::Radial180 ? Vec2(0.5f, 0) : Vec2(0);
	const float start = fill == eFillDirection::Radial180 ? -90.0f : 0.0f;
	const float sweep = fill == eFillDirection::Radial360 ? 360.0f : fill == eFillDirection::Radial180 ? 180.0f : 90.0f;
	// Inverted, the end of the sweep stays instead of its start: a quarter of 360 degrees runs
	// from 270 to 360.
	const float from = invert ? start + sweep * (1 - amount) : start;
	const float to = invert ? start + sweep : start + sweep * amount;

	// The shape is a fan of triangles around the hub, with a stop at each corner it passes, as a
	// straight edge between two sides would cut the corner off. Half of a full circle stops at 0,
	// 45, 135 and 180 and makes three triangles. Corners left of the hub have negative angles, so
	// each is also tried a turn later.
	std::vector<float> stops{ from, to };
	for (const Vec2& corner : { Vec2(0, 0), Vec2(1, 0), Vec2(0, 1), Vec2(1, 1) })
	{
		const Vec2 ray = corner - hub;
		const float angle = ToDegrees(std::atan2(ray.x, ray.y));
		for (const float turned : { angle, angle + 360 })
			if (turned > from && turned < to)
				stops.push_back(turned);
	}
	std::sort(stops.begin(), stops.end());

	const Rect& outer = painter.Outer();
	const auto place = [&](Vec2 share) { return Vec2(outer.x, outer.y) + share * outer.Size(); };
	for (std::size_t i = 0; i + 1 < stops.size(); ++i)
	{
		const Vec2 middle = place(hub);
		const Vec2 second = place(EdgeAt(hub, stops[i + 1]));
		// The geometry takes four corners at a time, so the last is repeated to make a triangle.
		painter.AddCorners({ middle, place(EdgeAt(hub, stops[i])), second, second }, [&](Vec2 point) {
			return Vec2(source.uv.x + (point.x - outer.x) / outer.width * source.uv.width,
				source.uv.y + (outer.Top() - point.y) / outer.height * source.uv.height);
		});
	}
}

void Sprite::SetAtlas(std::string newAtlas)
{
	Change(atlas, newAtlas);
	// Lets FindSource report a missing sprite once more; otherwise it stays silent after the first
	// error instead of logging at each Fill.
	_warned = false;
}

void Sprite::SetSprite(std::string_view newSprite)
{
	if (sprite == newSprite)
		return;
	sprite = newSprite;
	_warned = false;
	// Comes after the new name is stored, because the size is looked up by it.
	TakeFirstSize();
	MarkChanged();
}

bool Sprite::FindSource(SpriteSource& source) const
{
	if (sprite.empty())
		return false;
	const SpriteAtlas* found = Kit().FindAtlas(atlas);
	const SpriteSource* own = found != nullptr ? found->Find(sprite) : nullptr;
	if (own != nullptr)
		source = *own;
	else if (!std::exchange(_warned, true))
		Log::Error(Owner().Path() + ": atlas '" + atlas + "' has no sprite '" + sprite + "'.");
	return own != nullptr;
}

void Picture::SetTexture(TexturePtr texture)
{
	path.clear();
	Change(_texture, texture);
	TakeFirstSize();
}

void Picture::SetPath(const std::string& newPath)
{
	SetTexture(newPath.empty() ? nullptr : Kit().LoadPicture(newPath));
	// Set last, because SetTexture clears it.
	path = newPath;
}

void Picture::SetMask(TexturePtr mask) { Change(_mask, mask); }

void Picture::OnLoaded()
{
	// Passes a copy: SetTexture empties path while SetPath still needs the name it was given.
	if (!path.empty())
		SetPath(std::string(path));
	ImageWidget::OnLoaded();
}

void Picture::OnCloned(const Component& original)
{
	Widget::OnCloned(original);
	const Picture& from = static_cast<const Picture&>(original);
	// The clone shares the texture and the mask with the original; their pixels aren't copied.
	_texture = from._texture;
	_mask = from._mask;
	_placement = from._placement;
}

/// What is left of a convex outline on the side of a line where `depth` is not negative.
template <class Depth>
static std::vector<Vec2> CutOutline(const std::vector<Vec2>& outline, const Depth& depth)
{
	std::vector<Vec2> kept;
	for (std::size_t i = 0; i < outline.size(); ++i)
	{
		const Vec2 from = outline[i];
		const Vec2 to = outline[(i + 1) % outline.size()];
		if (depth(from) >= 0)
			kept.push_back(from);
		// The edge crosses the line, so the crossing becomes a corner: with depths of 3 and -1 it
		// lies three quarters of the way along.
		if ((depth(from) >= 0) != (depth(to) >= 0))
			kept.push_back(from + (to - from) * (depth(from) / (depth(from) - depth(to))));
	}
	return kept;
}

void Picture::Fill(WidgetGeometry& geometry, const Color& tint)
{
	if (!_placement)
		return ImageWidget::Fill(geometry, tint);
	const Rect outer = LocalRect();
	if (_texture == nullptr || _placement->size.x == 0 || _placement->size.y == 0 || outer.width <= 0 || outer.height <= 0)
		return;

	const Vec2 center = Vec2(outer.x, outer.y) + outer.Size() / 2.0f + _placement->center;
	const Vec2 right(std::cos(_placement->angle), std::sin(_placement->angle));
	const Vec2 down(right.y, -right.x);
	// Gives the point's place in the turned picture, from 0 to 1 rightwards and downwards.
	// Unturned and 200 by 100 in size, a point 50 right of the centre and 25 above it gives 0.75
	// and 0.25.
	const auto shareAt = [&](Vec2 point) {
		return Vec2(glm::dot(point - center, right), glm::dot(point - center, down)) / _placement->size + 0.5f;
	};
	std::vector<Vec2> outline{ { outer.x, outer.Top() }, { outer.Right(), outer.Top() }, { outer.Right(), outer.y },
		{ outer.x, outer.y } };
	// Two cuts on each axis keep the shares between 0 and 1, which leaves the overlap of widget
	// and picture, or nothing.
	for (const int axis : { 0, 1 })
	{
		outline = CutOutline(outline, [&](Vec2 point) { return shareAt(point)[axis]; });
		outline = CutOutline(outline, [&](Vec2 point) { return 1 - shareAt(point)[axis]; });
	}

	geometry.Begin(_texture, Effect(), Mask());
	Painter painter(*this, geometry, outer, tint);
	// Fans out from the first corner, two triangles to a quad. Five corners give 0, 1, 2, 3 and
	// then 0, 3, 4, 4, where the repeated corner fills up the quad; with fewer than three nothing
	// is drawn.
	for (std::size_t i = 1; i + 1 < outline.size(); i += 2)
		painter.AddCorners({ outline[0], outline[i], outline[i + 1], outline[std::min(i + 2, outline.size() - 1)] },
			[&](Vec2 point) { return Vec2(uv.x, uv.y) + shareAt(point) * Vec2(uv.z, uv.w); });
}

bool Picture::FindSource(SpriteSource& source) const
{
	if (_texture == nullptr)
		return false;
	source.texture = _texture;
	source.uv = { uv.x, uv.y, uv.z, uv.w };
	// A negative uv size mirrors the picture but must not make its size negative: 512 pixels at
	// -0.5 are 256.
	source.size = _texture->Size() * Vec2(std::abs(uv.z), std::abs(uv.w));
	return true;
}

void MaskedPicture::OnLoaded()
{
	Picture::OnLoaded();
	if (!mask.empty())
		SetMask(Kit().LoadPicture(mask));
}

bool Blur::FindSource(SpriteSource& source) const
{
	// It needs no picture: each point of a white texture is alike, so the default uv will do.
	source.texture = Texture::White();
	source.size = Vec2(1);
	return true;
}

// An empty placement brings back the ordinary ways of filling.
void Picture::SetPlacement(const std::optional<Placement>& placement) { Change(_placement, placement); }
