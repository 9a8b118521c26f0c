#pragma once

#include "engine/core/Math.h"
#include "engine/render/Texture.h"

#include <cstdint>
#include <memory>
#include <span>

// The 2D kit's batches. A panel makes one canvas call for each run of neighbouring widgets with the same texture and
// effect, fills it when one of them changed, and otherwise leaves it alone: a still screen costs nothing.

struct CanvasVertex
{
	Vec3 position;                    // in the panel's own units
	Vec2 uv;                          // (0, 0) is the picture's top left corner
	std::uint32_t color = 0xffffffff; // RGBA, r in the lowest byte
	Vec2 mask{ 0 };                   // second picture coordinates, for effects that need them
};

enum class eCanvasEffect
{
	Picture,     // texture times colour
	Text,        // coverage from the texture's red channel, colour from the vertex
	TextOutline, // the texture holds distances, 0.5 at the glyph's edge; mask.x (0 to 0.45) makes glyphs that much wider: an
				 // outline is the same text drawn first, wider and in its own colour
	Masked, // alpha times that of a second texture, at the place `mask`
	Grey,   // without colour, for what is switched off
	Blur,   // what has been drawn below, out of focus
	Additive,
};

/// A clip rectangle in the panel's units, with edges that fade out.
struct CanvasClip
{
	bool enabled = false;
	Vec2 center{ 0 };
	Vec2 size{ 0 };
	Vec2 softness{ 0 };
};

/// One draw call of the 2D kit. Destroying it takes it off.
class CanvasCall
{
public:
	virtual ~CanvasCall() = default;

	/// Triangles, three indices each. The renderer copies them; calls that did not change keep theirs.
	virtual void SetGeometry(std::span<const CanvasVertex> vertices, std::span<const std::uint32_t> indices) = 0;
	virtual void SetPicture(const TexturePtr& texture, eCanvasEffect effect, const TexturePtr& mask = nullptr) = 0;
	virtual void SetClip(const CanvasClip& clip) = 0;
	/// The panel's pose in the world. Scrolling changes only this and the clip.
	virtual void SetMatrix(const Mat4& matrix) = 0;
	/// Multiplies every vertex colour: fading a panel rebuilds nothing.
	virtual void SetAlpha(float alpha) = 0;
	/// The render queue: drawn from low to high, together with the 3D renderers by the queues of their materials.
	virtual void SetQueue(int queue) = 0;
	/// Only cameras that draw this layer show it.
	virtual void SetLayer(int layer) = 0;
	virtual void SetVisible(bool visible) = 0;
};
