#pragma once

#include "engine/render/Canvas.h"

#include <vector>

/// The triangles of one widget with one texture and effect: quads of four corners each, in the order top left, top
/// right, bottom right, bottom left.
struct WidgetPiece
{
	TexturePtr texture;
	TexturePtr mask;
	eCanvasEffect effect = eCanvasEffect::Picture;
	std::vector<CanvasVertex> vertices;
};

/// What a widget looks like, in its own units. It keeps its memory from one filling to the next.
class WidgetGeometry
{
public:
	WidgetGeometry();
	~WidgetGeometry();

	void Clear() { _count = 0; }
	/// All that is added afterwards uses this picture.
	void Begin(const TexturePtr& texture, eCanvasEffect effect = eCanvasEffect::Picture, const TexturePtr& mask = nullptr);

	void AddSquare(const Rect& place, const Rect& uv, std::uint32_t color);
	/// Colours of the upper and the lower edge.
	void AddSquare(const Rect& place, const Rect& uv, std::uint32_t top, std::uint32_t bottom);
	void AddCorners(const CanvasVertex (&corners)[4]);

	std::span<WidgetPiece> Pieces();
	std::span<const WidgetPiece> Pieces() const;

private:
	std::vector<WidgetPiece> _pieces;
	std::size_t _count = 0;
};

inline std::uint32_t PackColor(const Color& color)
{
	const auto part = [](float value) { return static_cast<std::uint32_t>(Clamp01(value) * 255.0f + 0.5f); };
	return part(color.r) | part(color.g) << 8 | part(color.b) << 16 | part(color.a) << 24;
}
