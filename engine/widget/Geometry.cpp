/*
 * Collects a widget's quads in pieces, one for each Begin. Only the first _count pieces are in
 * use; the rest are left from earlier fillings, with memory that Begin takes up again.
 */
#include "engine/widget/Geometry.h"

WidgetGeometry::WidgetGeometry() = default;

WidgetGeometry::~WidgetGeometry() = default;

std::span<const WidgetPiece> WidgetGeometry::Pieces() const { return { _pieces.data(), _count }; }

std::span<WidgetPiece> WidgetGeometry::Pieces() { return { _pieces.data(), _count }; }

void WidgetGeometry::Begin(const TexturePtr& texture, eCanvasEffect effect, const TexturePtr& mask)
{
	if (_count == _pieces.size())
		_pieces.emplace_back();
	WidgetPiece& piece = _pieces[_count++];
	piece.texture = texture;
	piece.mask = mask;
	piece.effect = effect;
	// Empties what an earlier filling left but keeps the capacity.
	piece.vertices.clear();
}

void WidgetGeometry::AddSquare(const Rect& place, const Rect& uv, std::uint32_t color) { AddSquare(place, uv, color, color); }

// Pictures count from the top down, widgets from the bottom up.
void WidgetGeometry::AddSquare(const Rect& place, const Rect& uv, std::uint32_t top, std::uint32_t bottom)
{
	AddCorners({
		{ { place.x, place.Top(), 0 }, { uv.x, uv.y }, top },
		{ { place.Right(), place.Top(), 0 }, { uv.Right(), uv.y }, top },
		{ { place.Right(), place.y, 0 }, { uv.Right(), uv.Top() }, bottom },
		{ { place.x, place.y, 0 }, { uv.x, uv.Top() }, bottom },
	});
}

// Adds to the piece that the last Begin opened, so a Begin must come first after each Clear: with
// _count at 0 the index would wrap round.
void WidgetGeometry::AddCorners(const CanvasVertex (&corners)[4])
{
	std::vector<CanvasVertex>& vertices = _pieces[_count - 1].vertices;
	vertices.insert(vertices.end(), std::begin(corners), std::end(corners));
}
