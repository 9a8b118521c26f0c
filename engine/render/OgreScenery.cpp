// Scenery that stands still. Where a CPU draws, a picture of it is kept with its depth, and further frames begin with a copy, as
// long as neither the camera nor anything solid before it moves. In a lobby that saves a fifth of the processor time. Since it is
// drawn only once, it is drawn finer than the screen, which smooths its edges.
#include "engine/render/OgrePainter.h"

#include <algorithm>

static constexpr int kStillFrames = 3; // a picture that has been the same for so long is kept

template <class T>
static void Append(std::string& description, const T& value)
{
	description.append(reinterpret_cast<const char*>(&value), sizeof(value));
}

/// All that decides how the solid things before the camera look. Empty if they may change by themselves, or with the light.
std::string OgrePainter::DescribeScenery(const Camera& camera)
{
	const bool hasExtra = std::ranges::any_of(_renderer.extraPasses,
		[](const auto& pass) { return pass->isOn && pass->texture.empty() && pass->event != ePassEvent::AfterTransparent; });
	if (!_antialiasing.IsSoftware() || camera.isOrthographic || !_scene || _canvas.target != _scene.get() || hasExtra ||
		_scene->Format() != ePixelFormat::Rgba8)
		return {};

	std::string description;
	_vertex.outlineSize = _vertex.hairWay = _vertex.hairDepth = Vec4(0); // left from other things
	Append(description, _pictureSize);
	Append(description, FigureScale(true));
	Append(description, _viewProjection);
	Append(description, camera.background);
	if (ShowsSky(camera))
	{
		const Sky& sky = _renderer.sky;
		for (const Color& color : { sky.top, sky.horizon, sky.bottom })
			Append(description, color);
		Append(description, sky.picture.get());
		Append(description, sky.turn);
	}
	for (const DrawItem& item : _list.items)
	{
		if (item.queue > 2500)
			break;
		if (item.mesh == nullptr || item.skin != nullptr || HasOutline(item))
			return {};
		const Surface& surface = _surfaces.Of(*item.material, _renderer.Globals());
		SetLight(item);
		SetMatrices(_viewProjection, item.matrix);
		SetCommon(surface, false);
		if ((SceneFeatures(item, surface) & Shadowed) != 0)
			return {};
		for (const TexturePtr& texture : surface.textures)
			if (texture != nullptr)
			{
				if (texture->IsRenderTarget())
					return {};
				Append(description, texture.get());
				Append(description, _gpu.VersionOf(*texture));
			}
		Append(description, _vertex);
		Append(description, _fragment);
		Append(description, item.mesh);
		Append(description, item.material);
		Append(description, surface.version);
		Append(description, surface.features);
		Append(description, item.firstIndex);
		Append(description, item.indexCount);
	}
	return description;
}

void OgrePainter::PaintScenery(const Camera& camera)
{
	const Canvas canvas = _canvas;
	const Vec2 size = _pictureSize;
	const float scale = FigureScale(true);
	RenderTarget& picture = KeepFine(_scenery.picture, size);
	RenderTarget& drawn = scale > 1 ? KeepFine(_finePicture, size * scale) : picture;
	Aim({ &drawn });
	_gpu.Clear(true, true, camera.background);
	PaintItems(0, 2500);
	if (ShowsSky(camera))
		PaintSky(camera);
	if (scale > 1)
	{
		drawn.SetSmooth(true);
		Aim({ &picture });
		_gpu.Clear(true, true, camera.background);
		Cover("SHRINK DEPTH", drawn, _finePicture.depth.get(), {}, { .cull = eCull::None });
	}
	picture.SetSmooth(false);
	Aim(canvas);
}

/// False if the scenery has to be drawn.
bool OgrePainter::PutScenery(const Camera& camera)
{
	std::string description = DescribeScenery(camera);
	if (description.empty())
		return false;
	if (description != _scenery.description)
	{
		_scenery.description = std::move(description);
		_scenery.frames = 0;
	}
	if (++_scenery.frames < kStillFrames)
		return false;
	if (_scenery.frames == kStillFrames)
		PaintScenery(camera);
	_gpu.Clear(false, true, {});
	Cover("DEPTH", *_scenery.picture.color, _scenery.picture.depth.get(), {}, { .cull = eCull::None });
	return true;
}
