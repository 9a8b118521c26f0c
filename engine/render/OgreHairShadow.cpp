// The soft shadow that hair throws on the face behind it. Hair is drawn into a mask, and faces look there a little further
// towards the light. The mask holds depths, so that hair on the far side of the head shades nothing.
#include "engine/render/OgrePainter.h"

#include <algorithm>

// Metres of a figure in its natural size
static constexpr float kReach = 0.024f;
static constexpr float kSoftness = 0.0012f;
static constexpr float kDepthRange = 2;

static float ScaleOf(const Drawable& part) { return std::max(std::abs(part.Owner().Scale().x), 0.0001f); }

/// For faces and for hair: where a face looks, and how both measure their depth.
void OgrePainter::SetHairShadow(const Drawable& part)
{
	const float scale = ScaleOf(part);
	const Vec3 light = _sun.way;
	// Only across the picture, and always from above: light from below would lift the shadow into the fringe.
	const Vec3 way = _list.right * glm::dot(light, _list.right) * 0.5f + _list.up * std::max(glm::dot(light, _list.up), 0.6f);
	const Vec4 shift = _viewProjection * Vec4(way * kReach * scale, 0);
	const Vec4 soft = _viewProjection * Vec4((_list.right + _list.up) * kSoftness * scale, 0);
	// The mask is upside down, as textures are.
	_vertex.hairWay = Vec4(Vec2(shift), std::abs(soft.x), std::abs(soft.y) * (_isUpsideDown ? 1.0f : -1.0f));
	const float range = kDepthRange * scale;
	_vertex.hairDepth =
		_camera->isOrthographic ? Vec4(1 / (_camera->ProjectionMatrix()[2][2] * range), 0, 0, 0) : Vec4(0, 1 / range, 0, 0);
}

/// The part of the picture (left, bottom, right and top, from 0 to 1) in which faces look for hair; empty without any.
Vec4 OgrePainter::PartWithFaces()
{
	Vec2 low(1), high(0);
	for (const DrawItem& item : _list.items)
	{
		if (item.owner == nullptr || (_surfaces.Of(*item.material, _renderer.Globals()).features & HairShadow) == 0)
			continue;
		const Bounds face = item.owner->WorldBounds();
		const Vec3 spare(2 * (kReach + kSoftness) * ScaleOf(*item.owner));
		for (int corner = 0; corner < 8; ++corner)
		{
			const Vec3 share(corner & 1, corner >> 1 & 1, corner >> 2);
			const Vec3 seen = _camera->WorldToViewport(glm::mix(face.lowest - spare, face.highest + spare, share));
			if (seen.z < _camera->nearClip)
				return { 0, 0, 1, 1 };
			low = glm::min(low, Vec2(seen));
			high = glm::max(high, Vec2(seen));
		}
	}
	return glm::clamp(Vec4(low, high), Vec4(0), Vec4(1));
}

void OgrePainter::PaintHairMask()
{
	_hasHairMask = false;
	for (const std::shared_ptr<ExtraPass>& pass : _renderer.extraPasses)
	{
		const auto takesPart = [&](const DrawItem& item) { return TakesPart(item, *pass); };
		if (!pass->isOn || pass->texture.empty() || std::ranges::none_of(_list.items, takesPart))
			continue;
		RenderTargetPtr mask = std::dynamic_pointer_cast<RenderTarget>(_renderer.Globals().GetTexture(pass->texture));
		Keep(mask, _width, _height, true, ePixelFormat::Red16); // one size, so that cameras can share it
		mask->SetSmooth(false);
		if (_renderer.Globals().GetTexture(pass->texture) != mask)
			_renderer.SetGlobalTexture(pass->texture, mask);
		// Even if nothing is drawn there: a target that is made only when somebody reads it unbinds that one's own.
		_gpu.SetTarget(mask.get());
		const Vec4 part = PartWithFaces();
		_hasHairMask = part.x < part.z && part.y < part.w;
		if (_hasHairMask)
			PaintHair(*mask, *pass, part);
		_gpu.SetTarget(_canvas.target, _canvas.area);
	}
}

/// Leaves alone what no face looks up, because software rendering pays for every pixel.
void OgrePainter::PaintHair(const RenderTarget& mask, const ExtraPass& pass, const Vec4& part)
{
	static const Shader shader{ "HairMask", {}, {} };
	_gpu.SetTarget(&mask, { part.x, part.y, part.z - part.x, part.w - part.y });
	_gpu.Clear(true, true, { 0, 0, 0, 1 });
	_gpu.SetTarget(&mask);
	_gpu.SetScissor(Vec4(part.x, 1 - part.w, part.z, 1 - part.y) * 2.0f - 1.0f);
	const Mat4 seen = _viewProjection;
	if (!_isUpsideDown)
		for (int column = 0; column < 4; ++column)
			_viewProjection[column].y *= -1;
	SurfaceProgram& program = _surfaces.Program(shader, 0);
	for (const DrawItem& item : _list.items)
	{
		if (!TakesPart(item, pass))
			continue;
		const GpuGeometry& geometry = GeometryOf(item);
		_gpu.Use(*program.gpu);
		SetMatrices(_viewProjection, item.matrix);
		SetHairShadow(*item.owner);
		_gpu.SetUniforms(*program.gpu, _vertex);
		_gpu.SetState({});
		_gpu.Draw(geometry, item.firstIndex, item.indexCount);
	}
	_gpu.SetScissor({ -1, -1, 1, 1 });
	_viewProjection = seen;
}
