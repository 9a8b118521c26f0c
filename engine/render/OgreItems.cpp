#include "engine/render/OgrePainter.h"

#include "engine/render/CanvasCallData.h"

#include <algorithm>

static Vec3 ColorOf(const Light& light) { return Vec3(light.color.r, light.color.g, light.color.b) * light.intensity; }

void OgrePainter::SetMatrices(const Mat4& viewProjection, const Mat4& world)
{
	_vertex.toScreen = viewProjection * world;
	_vertex.world = world;
}

const GpuGeometry& OgrePainter::GeometryOf(const DrawItem& item)
{
	if (item.skin != nullptr)
	{
		item.skin->UpdateSkin();
		return _gpu.GeometryOf(*item.mesh, *item.skin);
	}
	return item.mesh != nullptr ? _gpu.GeometryOf(*item.mesh) : _dynamicGeometry;
}

void OgrePainter::SetLight(const DrawItem& item)
{
	const unsigned lightLayers = item.owner != nullptr ? item.owner->lightLayers : ~0u;
	const int layer = item.owner != nullptr ? item.owner->Owner().Layer() : 0;
	const Light* main = nullptr;
	const Light* near[4] = {};
	_nearLightCount = 0;
	const int most = std::min(_renderer.ActiveQuality().lightsPerObject, 4);
	for (const Light* light : _renderer.Lights())
	{
		if ((light->lightLayers & lightLayers) == 0 || (light->cullingMask >> layer & 1) == 0)
			continue;
		if (light->kind == eLightKind::Directional)
			main = main == nullptr || light == _shadowLight ? light : main;
		else if (_nearLightCount < most)
			near[_nearLightCount++] = light;
	}
	_sun = { .way = kUp }; // without any light there is still something to see
	if (main != nullptr)
		_sun = { -main->Owner().Forward(), ColorOf(*main), main == _shadowLight ? main->shadowStrength : 0 };
	_fragment.lightColor = Vec4(_sun.color, 0);
	for (int i = 0; i < 4; ++i)
	{
		_fragment.nearLights[i] = {};
		if (const Light* light = near[i])
			_fragment.nearLights[i] = { Vec4(light->Owner().Position(), 1 / std::max(light->range * light->range, 0.0001f)),
				Vec4(ColorOf(*light), 0) };
	}
}

/// What all pixels of an item have in common.
void OgrePainter::SetCommon(const Surface& surface, bool isOutline)
{
	const Sky& sky = _renderer.sky;
	const Vec3 light = _sun.color, ambient(sky.ambient.r, sky.ambient.g, sky.ambient.b);
	_vertex.shadowMatrix = _shadowMatrix;
	_vertex.mainPicture = surface.mainPicture;
	_vertex.surfaceColor = surface.color;
	_vertex.lightWay = Vec4(_sun.way, 1 / std::max(sky.fogEnd - sky.fogStart, 0.001f));
	_vertex.fog = Vec4(sky.fog.r, sky.fog.g, sky.fog.b, sky.fogStart);
	auto& values = _vertex.values;
	if (isOutline)
	{
		// A line that is thinner than a pixel would break up into dots. In a small picture it gets paler instead.
		values[0] = Vec4(Vec3(surface.outline) * (0.5f + 0.5f * light), std::min(_pictureSize.y / 720, 1.0f));
		values[1] = Vec4(surface.outlineDepth, 0, 0, 0);
	}
	else if (surface.shader->name == "DravixToon")
	{
		values[0] = surface.tones[0] * Vec4(light * 0.62f + ambient * 0.38f, 1);
		values[1] = surface.tones[1] * Vec4(light * 0.84f + ambient * 0.20f, 1);
		values[2] = surface.tones[2] * Vec4(light, 1);
		values[3] = surface.tones[3] + Vec4(0, _sun.shadowStrength, 0, 0);
	}
	else
	{
		values[0] = Vec4(ambient, 0);
		values[1] = Vec4(light, _sun.shadowStrength);
	}
}

unsigned OgrePainter::SceneFeatures(const DrawItem& item, const Surface& surface) const
{
	unsigned features = 0;
	if (!surface.IsLit())
		return features;
	if (_renderer.sky.fogEnd > 0 && !_camera->isOrthographic)
		features |= Fog;
	if (_shadowLight != nullptr && _sun.shadowStrength > 0 && (item.owner == nullptr || item.owner->receivesShadows))
		features |= Shadowed;
	if (_nearLightCount > 0)
		features |= NearLights;
	return features;
}

void OgrePainter::PaintItem(const DrawItem& item, eItemPass pass)
{
	if (item.canvas != nullptr)
		return PaintCanvas(item);
	const Surface& surface = _surfaces.Of(*item.material, _renderer.Globals());
	const bool isOutline = pass == eItemPass::Outline;
	GpuState state = surface.state;
	state.writesColor = pass != eItemPass::Depth;
	unsigned features = surface.features;
	if ((features & SurfaceParts) != 0)
		SetLight(item);
	if (isOutline)
	{
		// An inverted hull: only back faces, a little larger than the figure itself.
		state.cull = eCull::Front;
		features = OutlineFeatures(features);
		const float pixels = item.material->GetFloat("_OutlineWidth") * _camera->ProjectionMatrix()[1][1] * _pictureSize.y * 0.5f;
		// Without multisampling a line of one pixel and a half would be now one and now two wide, which looks dotted.
		const float fewest = std::max(_pictureSize.y / 720, 1.0f);
		const bool isSampled = _antialiasing.Samples(_renderer.ActiveQuality()) > 1;
		_vertex.outlineSize = Vec4(2.0f / _pictureSize, pixels, isSampled ? fewest : std::ceil(fewest));
	}
	else
		features |= SceneFeatures(item, surface);
	if (item.mesh != nullptr && item.mesh->HasColors())
		features |= Colored;

	SetMatrices(_viewProjection, item.matrix);
	SetCommon(surface, isOutline);
	if (!_hasHairMask)
		features &= ~HairShadow;
	else if ((features & HairShadow) != 0)
		SetHairShadow(*item.owner);
	if ((features & Shadowed) == 0 || !IsFloor(item))
		return Draw(item, surface, features, state);

	// Most of a floor lies outside of every shadow, and looking for one there would be the dearest part of the whole picture.
	const Vec4 part = ShadowedPart(item.mesh->LocalBounds().Moved(item.matrix));
	const Vec4 parts[] = { part, { -1, -1, 1, part.y }, { -1, part.w, 1, 1 }, { -1, part.y, part.x, part.w },
		{ part.z, part.y, 1, part.w } };
	for (const Vec4& each : parts)
		if (each.x < each.z && each.y < each.w)
		{
			_gpu.SetScissor(each);
			Draw(item, surface, &each == parts ? features : features & ~Shadowed, state);
		}
	_gpu.SetScissor({ -1, -1, 1, 1 });
}

void OgrePainter::Draw(const DrawItem& item, const Surface& surface, unsigned features, const GpuState& state)
{
	SurfaceProgram& program = _surfaces.Program(*surface.shader, features);
	_surfaces.Use(program, surface, _renderer.Globals());
	_gpu.SetUniforms(*program.gpu, _vertex);
	_gpu.SetUniforms(*program.gpu, _fragment);
	_gpu.SetState(state);
	_gpu.Draw(GeometryOf(item), item.firstIndex, item.indexCount);
}

/// Much wider than all that throws shadows, and simple enough to be drawn in pieces.
bool OgrePainter::IsFloor(const DrawItem& item) const
{
	if (item.mesh == nullptr || item.skin != nullptr || item.indexCount > 3000)
		return false;
	const Vec3 size = item.mesh->LocalBounds().Moved(item.matrix).Size(), casters = _casters.Size();
	return size.x > 2 * casters.x && size.z > 2 * casters.z;
}

/// The part of the picture (left, bottom, right and top, from -1 to 1) outside of which no shadow falls on what is in there.
Vec4 OgrePainter::ShadowedPart(const Bounds& bounds) const
{
	constexpr Vec4 all(-1, -1, 1, 1);
	const Vec3 light = _shadowLight->Owner().Forward();
	if (light.y > -0.05f)
		return all;
	const float top = std::min(bounds.highest.y, _casters.highest.y), bottom = std::min(bounds.lowest.y, top);
	Vec4 part(1, 1, -1, -1);
	const auto add = [&](const Vec3& point) {
		const Vec4 seen = _viewProjection * Vec4(point, 1);
		if (seen.w < 0.01f)
			return false;
		part = Vec4(glm::min(Vec2(part), Vec2(seen) / seen.w), glm::max(Vec2(part.z, part.w), Vec2(seen) / seen.w));
		return true;
	};
	// Between top and bottom, shadows stay within what these points enclose.
	for (int corner = 0; corner < 8; ++corner)
		for (const float height : { bottom, top })
		{
			const Vec3 start((corner & 1 ? _casters.highest : _casters.lowest).x,
				(corner & 2 ? _casters.highest : _casters.lowest).y, (corner & 4 ? _casters.highest : _casters.lowest).z);
			const Vec3 end = start + light * std::max((height - start.y) / light.y, 0.0f);
			if (!add({ start.x, height, start.z }) || !add({ end.x, height, end.z }))
				return all;
		}
	return glm::clamp(part, Vec4(-1), Vec4(1));
}

bool OgrePainter::HasOutline(const DrawItem& item)
{
	// Through the holes of a figure that dissolves, the far side of its outline would show.
	if (item.material == nullptr || !item.material->HasPass("Outline") || item.material->GetFloat("_DissolveThreshold") > 0)
		return false;
	for (const char* flag : { "_EnableOutline", "_UseOutline", "_OUTLINE" })
		if (item.material->GetFloat(flag) < 0.5f)
			return false;
	return true;
}

bool OgrePainter::IsFading(const DrawItem& item)
{
	if (item.material == nullptr || !item.material->IsTransparent())
		return false;
	const Surface& surface = _surfaces.Of(*item.material, _renderer.Globals());
	return surface.state.writesDepth && surface.color.w < 1;
}

/// The parts of a fading figure are painted from back to front, so they would show through each other. With all their depths
/// there before the first of them, only the nearest surface is painted.
void OgrePainter::HideInsides(const DrawItem& first)
{
	for (const DrawItem* item = &first; item != _list.items.data() + _list.items.size() && IsFading(*item); ++item)
		PaintItem(*item, eItemPass::Depth);
}

void OgrePainter::PaintWithOutline(const DrawItem& item)
{
	if (IsFading(item) && (&item == _list.items.data() || !IsFading(*(&item - 1))))
		HideInsides(item);
	PaintItem(item);
	if (HasOutline(item))
		PaintItem(item, eItemPass::Outline);
}

void OgrePainter::PaintItems(int firstQueue, int lastQueue)
{
	const bool isSolid = lastQueue <= 2500;
	// After the sky, which goes by the depths that a picture of figures lacks.
	if (!isSolid && !_figureRuns.empty() && _figureRuns.front().items.front().queue < firstQueue)
		PutFigures(_figureRuns.front());
	for (const DrawItem& item : _list.items)
	{
		if (item.queue < firstQueue || item.queue > lastQueue)
			continue;
		if (const FigureRun* run = FiguresWith(item))
		{
			if (!isSolid && &item == run->items.data())
				PutFigures(*run);
		}
		else if (isSolid)
			PaintItem(item);
		else
			PaintWithOutline(item);
	}
	// Most of the pixels are decided now. In software rendering other threads paint them while this one goes on.
	if (isSolid && !_camera->isOrthographic)
		_gpu.StartWork();
	// Behind solid things most of an outline is hidden already, and costs nothing.
	for (const DrawItem& item : _list.items)
		if (isSolid && item.queue >= firstQueue && item.queue <= lastQueue && HasOutline(item) && FiguresWith(item) == nullptr)
			PaintItem(item, eItemPass::Outline);
}

/// Whether that extra pass draws the item once more.
bool OgrePainter::TakesPart(const DrawItem& item, const ExtraPass& pass)
{
	return item.owner != nullptr && item.queue >= pass.firstQueue && item.queue <= pass.lastQueue &&
		(pass.layers >> item.owner->Owner().Layer() & 1) != 0 && item.material->HasPass(pass.pass);
}

void OgrePainter::PaintExtra(ePassEvent event)
{
	for (const std::shared_ptr<ExtraPass>& pass : _renderer.extraPasses)
		if (pass->isOn && pass->event == event && pass->texture.empty())
			for (const DrawItem& item : _list.items)
				if (TakesPart(item, *pass))
					PaintItem(item, pass->pass == "Outline" ? eItemPass::Outline : eItemPass::Surface);
}

/// The scissor rectangle (left, bottom, right and top, from -1 to 1) around a panel's clip, with two pixels to spare.
static Vec4 ScissorOf(const CanvasClip& clip, const Mat4& toScreen, const Vec2& pictureSize)
{
	Vec2 low(1), high(-1);
	for (const Vec2& corner : { Vec2(-1, -1), Vec2(-1, 1), Vec2(1, 1), Vec2(1, -1) })
	{
		const Vec2 seen(toScreen * Vec4(clip.center + clip.size * corner * 0.5f, 0, 1));
		low = glm::min(low, seen);
		high = glm::max(high, seen);
	}
	const Vec2 spare = 4.0f / pictureSize;
	return glm::clamp(Vec4(low - spare, high + spare), Vec4(-1), Vec4(1));
}

void OgrePainter::PaintCanvas(const DrawItem& item)
{
	static const Shader shader{ "Canvas", { { "_MainTex", ePropertyKind::Texture }, { "_MaskTex", ePropertyKind::Texture } },
		{} };
	const CanvasCallData& call = *item.canvas;
	static const char* const effects[] = { "", "TEXT", "TEXT_OUTLINE", "MASKED", "GREY", "BLURRED", "" };
	unsigned features = Colored | (call.clip.enabled ? unsigned(Clipped) : 0u);
	// On the screen only the order counts; a text in the world hides behind what is nearer, but not in the wall that it is on.
	const bool isInWorld = !_camera->isOrthographic;
	GpuState state{ .source = eBlend::SourceAlpha,
		.target = eBlend::OneMinusSourceAlpha,
		.cull = eCull::None,
		.testsDepth = isInWorld,
		.writesDepth = false,
		.bias = isInWorld ? 2.0f : 0.0f };
	if (call.effect == eCanvasEffect::TextOutline || call.effect == eCanvasEffect::Masked)
		features |= SecondUv;
	if (call.effect == eCanvasEffect::Additive)
		state.target = eBlend::One;
	if (call.texture != nullptr && call.texture->isPremultiplied)
	{
		features |= Premultiplied;
		state.source = eBlend::One;
	}
	if (call.effect == eCanvasEffect::Blur)
		SoftenScreen();

	SurfaceProgram& program = _surfaces.Program(shader, features, effects[static_cast<int>(call.effect)]);
	_gpu.Use(*program.gpu);
	for (std::size_t unit = 0; unit < program.properties.size(); ++unit)
	{
		const TexturePtr& texture = program.properties[unit] == 0 ? call.texture : call.mask;
		const Texture* picture = call.effect == eCanvasEffect::Blur && _soft != nullptr ? _soft.get() : texture.get();
		_gpu.SetPicture(static_cast<int>(unit), picture != nullptr ? *picture : *Texture::White());
	}
	const CanvasClip& clip = call.clip;
	const Vec2 half = glm::max(clip.size * 0.5f, Vec2(0.0001f));
	SetMatrices(_viewProjection, call.matrix);
	_vertex.mainPicture = Vec4(1, 1, 0, 0);
	_vertex.surfaceColor = Vec4(1, 1, 1, call.alpha);
	_vertex.values[0] = Vec4(clip.center, 1.0f / half);
	_vertex.values[1] = Vec4(half / glm::max(clip.softness, Vec2(0.25f)), 0, 0);
	_gpu.SetUniforms(*program.gpu, _vertex);
	_gpu.SetUniforms(*program.gpu, _fragment);
	_gpu.SetState(state);
	// The shader only makes what lies outside of the clip transparent, and a list may hold many times what it shows.
	const bool hasScissor = clip.enabled && !isInWorld;
	if (hasScissor)
		_gpu.SetScissor(ScissorOf(clip, _viewProjection * call.matrix, _pictureSize));
	_gpu.Draw(_gpu.GeometryOf(call), 0, item.indexCount);
	if (hasScissor)
		_gpu.SetScissor({ -1, -1, 1, 1 });
}
