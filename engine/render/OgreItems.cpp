#include "engine/render/OgrePainter.h"

#include "engine/render/CanvasCallData.h"

#include <algorithm>

static Vec4 Of(const Color& color, float strength, float last)
{
	return { color.r * strength, color.g * strength, color.b * strength, last };
}

void OgrePainter::SetPlace(const Mat4& viewProjection, const Mat4& world)
{
	std::copy_n(&viewProjection[0], 4, &_place[0]);
	std::copy_n(&world[0], 4, &_place[4]);
}

const CardGeometry& OgrePainter::GeometryOf(const DrawItem& item)
{
	if (item.skin != nullptr)
	{
		item.skin->UpdateSkin();
		return _card.GeometryOf(*item.mesh, *item.skin);
	}
	return item.mesh != nullptr ? _card.GeometryOf(*item.mesh) : _loose;
}

void OgrePainter::SetLight(const DrawItem& item)
{
	const unsigned lightLayers = item.owner != nullptr ? item.owner->lightLayers : ~0u;
	const int layer = item.owner != nullptr ? item.owner->Owner().Layer() : 0;
	const Light* main = nullptr;
	const Light* near[4] = {};
	int count = 0;
	const int most = std::min(_renderer.ActiveQuality().lightsPerObject, 4);
	for (const Light* light : _renderer.Lights())
	{
		if ((light->lightLayers & lightLayers) == 0 || (light->cullingMask >> layer & 1) == 0)
			continue;
		if (light->kind == eLightKind::Directional)
			main = main == nullptr || light == _shadowLight ? light : main;
		else if (count < most)
			near[count++] = light;
	}
	const Sky& sky = _renderer.sky;
	// Without any light there is still something to see.
	_frame[1] = main != nullptr ? Vec4(-main->Owner().Forward(), main == _shadowLight ? main->shadowStrength : 0) : Vec4(0, 1, 0, 0);
	_frame[2] = main != nullptr ? Of(main->color, main->intensity, 0) : Vec4(0);
	_frame[3] = Of(sky.ambient, 1, 0);
	_frame[4] = Vec4(sky.fog.r, sky.fog.g, sky.fog.b, _frame[4].w);
	_frame[5].x = sky.fogStart;
	_frame[5].y = 1 / std::max(sky.fogEnd - sky.fogStart, 0.001f);
	for (int i = 0; i < 4; ++i)
	{
		const Light* light = near[i];
		_frame[6 + 2 * i] = light != nullptr ? Vec4(light->Owner().Position(), 1 / std::max(light->range * light->range, 0.0001f)) : Vec4(0, 0, 0, 1);
		_frame[7 + 2 * i] = light != nullptr ? Of(light->color, light->intensity, 0) : Vec4(0);
	}
	_frame[14].x = static_cast<float>(count);
}

unsigned OgrePainter::SceneFeatures(const DrawItem& item, const Surface& surface) const
{
	unsigned features = 0;
	if ((surface.features & SurfaceParts) == 0)
		return features;
	if (_renderer.sky.fogEnd > 0 && !_camera->isOrthographic)
		features |= Fog;
	const bool isLit = surface.shader->name != "Unlit";
	if (isLit && _shadowLight != nullptr && _frame[1].w > 0 && (item.owner == nullptr || item.owner->receivesShadows))
		features |= Shadowed;
	if (isLit && _frame[14].x > 0)
		features |= NearLights;
	return features;
}

void OgrePainter::PaintItem(const DrawItem& item, const char* pass)
{
	if (item.canvas != nullptr)
		return PaintCanvas(item);
	const Surface& surface = _surfaces.Of(*item.material, _renderer.Globals());
	const bool isOutline = pass != nullptr;
	CardState state = surface.state;
	unsigned features = surface.features;
	const CardGeometry& geometry = GeometryOf(item);
	if ((features & SurfaceParts) != 0)
		SetLight(item);
	if (isOutline)
	{
		// Only the far side shows, a little larger than the figure itself.
		state.cull = 1;
		features = (features & (SurfaceParts | Cutout | DissolveAway | PartsColor | Textured)) | OutlinePass;
		const float pixels = item.material->GetFloat("_OutlineWidth") * _camera->ProjectionMatrix()[1][1] * _pictureSize.y * 0.5f;
		_place[13] = Vec4(2.0f / _pictureSize, pixels, std::max(_pictureSize.y / 720, 0.5f));
	}
	else
		features |= SceneFeatures(item, surface);
	if (item.mesh != nullptr && item.mesh->HasColors())
		features |= Colored;

	SurfaceProgram& program = _surfaces.Program(*surface.shader, features);
	_surfaces.Use(program, surface, _renderer.Globals());
	SetPlace(_viewProjection, item.matrix);
	std::copy_n(&_shadowMatrix[0], 4, &_place[8]);
	_place[12] = surface.mainPicture;
	_place[14] = _frame[1];
	_card.SetValues(*program.card->vertexValues, program.card->place, _place.data(), _place.size());
	_card.SetValues(*program.card->fragmentValues, program.card->frame, _frame.data(), _frame.size());
	_card.SetState(state);
	_card.Draw(geometry, item.firstIndex, item.indexCount);
}

static bool HasOutline(const DrawItem& item)
{
	// Through the holes of a figure that dissolves, the far side of its outline would show.
	if (item.material == nullptr || !item.material->HasPass("Outline") || item.material->GetFloat("_DissolveThreshold") > 0)
		return false;
	for (const char* flag : { "_EnableOutline", "_UseOutline", "_OUTLINE" })
		if (item.material->GetFloat(flag) < 0.5f)
			return false;
	return true;
}

void OgrePainter::PaintItems(int firstQueue, int lastQueue)
{
	const bool isSolid = lastQueue <= 2500;
	for (const DrawItem& item : _list.items)
	{
		if (item.queue < firstQueue || item.queue > lastQueue)
			continue;
		PaintItem(item, nullptr);
		if (!isSolid && HasOutline(item))
			PaintItem(item, "Outline");
	}
	// Behind solid things most of an outline is hidden already, and costs nothing.
	for (const DrawItem& item : _list.items)
		if (isSolid && item.queue >= firstQueue && item.queue <= lastQueue && HasOutline(item))
			PaintItem(item, "Outline");
}

void OgrePainter::PaintExtra(ePassEvent event)
{
	static const Shader shape{ "Shape", {}, {} };
	for (const std::shared_ptr<ExtraPass>& pass : _renderer.extraPasses)
	{
		if (!pass->isOn || pass->event != event)
			continue;
		RenderTargetPtr own;
		if (!pass->texture.empty())
		{
			own = std::dynamic_pointer_cast<RenderTarget>(_renderer.Globals().GetTexture(pass->texture));
			Keep(own, RoundToInt(_pictureSize.x), RoundToInt(_pictureSize.y), true, ePixelFormat::Red16);
			own->SetSmooth(false);
			if (_renderer.Globals().GetTexture(pass->texture) != own)
				_renderer.SetGlobalTexture(pass->texture, own);
		}
		const Canvas canvas = _canvas;
		const Mat4 seen = _viewProjection;
		if (own != nullptr)
		{
			_card.SetTarget(own.get());
			_card.Clear(true, true, { 0, 0, 0, 1 });
			if (!_isUpsideDown)
				for (int column = 0; column < 4; ++column)
					_viewProjection[column].y *= -1;
		}
		for (const DrawItem& item : _list.items)
		{
			if (item.owner == nullptr || item.queue < pass->firstQueue || item.queue > pass->lastQueue || (pass->layers >> item.owner->Owner().Layer() & 1) == 0 ||
				!item.material->HasPass(pass->pass))
				continue;
			if (own == nullptr)
			{
				PaintItem(item, pass->pass == "Outline" ? "Outline" : nullptr);
				continue;
			}
			SurfaceProgram& program = _surfaces.Program(shape, 0);
			const CardGeometry& geometry = GeometryOf(item);
			_card.Use(*program.card);
			SetPlace(_viewProjection, item.matrix);
			_card.SetValues(*program.card->vertexValues, program.card->place, _place.data(), _place.size());
			_card.SetState({});
			_card.Draw(geometry, item.firstIndex, item.indexCount);
		}
		if (own != nullptr)
		{
			_viewProjection = seen;
			_card.SetTarget(canvas.target, canvas.area);
		}
	}
}

void OgrePainter::PaintCanvas(const DrawItem& item)
{
	static const Shader shader{ "Canvas", { { "_MainTex", ePropertyKind::Texture }, { "_MaskTex", ePropertyKind::Texture } }, {} };
	const CanvasCallData& call = *item.canvas;
	static const char* const effects[] = { "", "TEXT", "TEXT_OUTLINE", "MASKED", "GREY", "BLURRED", "" };
	static const char* const fadedEffects[] = { "FADED", "TEXT FADED", "TEXT_OUTLINE FADED", "MASKED FADED", "GREY FADED", "BLURRED FADED", "FADED" };
	const char* effect = effects[static_cast<int>(call.effect)];
	unsigned features = Colored | (call.clip.enabled ? unsigned(Clipped) : 0u);
	CardState state{ .source = 5, .target = 10, .cull = 0, .testsDepth = false, .writesDepth = false };
	if (call.effect == eCanvasEffect::TextOutline || call.effect == eCanvasEffect::Masked)
		features |= SecondUv;
	if (call.effect == eCanvasEffect::Additive)
		state.target = 1;
	if (call.texture != nullptr && call.texture->isFaded)
	{
		features |= FadedPicture;
		state.source = 1;
	}
	if (call.effect == eCanvasEffect::Blur)
		SoftenScreen();

	if (call.alpha < 1 && !call.clip.enabled)
		effect = fadedEffects[static_cast<int>(call.effect)];
	SurfaceProgram& program = _surfaces.Program(shader, features, effect);
	_card.Use(*program.card);
	for (std::size_t unit = 0; unit < program.properties.size(); ++unit)
	{
		const TexturePtr& texture = program.properties[unit] == 0 ? call.texture : call.mask;
		const Texture* picture = call.effect == eCanvasEffect::Blur && _soft != nullptr ? _soft.get() : texture.get();
		_card.SetPicture(static_cast<int>(unit), picture != nullptr ? *picture : *Texture::White());
	}
	const CanvasClip& clip = call.clip;
	const Vec2 half = glm::max(clip.size * 0.5f, Vec2(0.0001f));
	const Vec4 values[] = { Vec4(call.alpha, 0, 0, 0), Vec4(clip.center, 1.0f / half), Vec4(half / glm::max(clip.softness, Vec2(0.25f)), 0, 0) };
	_card.SetValues(*program.card->fragmentValues, program.card->material, values, std::size(values));
	SetPlace(_viewProjection, call.matrix);
	_place[12] = Vec4(1, 1, 0, 0);
	_card.SetValues(*program.card->vertexValues, program.card->place, _place.data(), _place.size());
	_card.SetValues(*program.card->fragmentValues, program.card->frame, _frame.data(), _frame.size());
	_card.SetState(state);
	_card.Draw(_card.GeometryOf(call), 0, item.indexCount);
}
