#include "engine/render/OgrePainter.h"

#include "engine/render/CanvasCallData.h"
#include "engine/render/Ribbon.h"

#include <algorithm>
#include <chrono>
#include <utility>

OgrePainter::OgrePainter(OgreRenderer& renderer, int width, int height)
	: _renderer(renderer), _gpu(width, height), _surfaces(_gpu), _dynamicGeometry(_gpu), _square(_gpu), _grid(_gpu),
	  _width(width), _height(height)
{
	const CanvasVertex corners[4] = { { { -1, -1, 0 }, { 0, 1 } }, { { -1, 1, 0 }, { 0, 0 } }, { { 1, 1, 0 }, { 1, 0 } },
		{ { 1, -1, 0 }, { 1, 1 } } };
	const std::uint32_t indices[6] = { 0, 1, 2, 0, 2, 3 };
	_gpu.SetDynamicGeometry(_square, corners, indices);
}

void OgrePainter::Resize()
{
	if (_width == _renderer.ScreenWidth() && _height == _renderer.ScreenHeight())
		return;
	_width = _renderer.ScreenWidth();
	_height = _renderer.ScreenHeight();
	_gpu.ResizeWindow(_width, _height);
}

static double Milliseconds()
{
	return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

void OgrePainter::Frame()
{
	const double start = Milliseconds();
	Resize();
	_antialiasing.Measure(std::exchange(_hasScene, false) ? _clock.Milliseconds() : 0);
	_gpu.BeginFrame();
	_clock.Begin();
	ShadowMap();
	ShapesOfProjectors();

	std::vector<Camera*> cameras = _renderer.Cameras();
	std::stable_sort(cameras.begin(), cameras.end(), [](const Camera* a, const Camera* b) { return a->order < b->order; });
	// Textures first: the screen may show them.
	for (Camera* camera : cameras)
		if (!camera->isOverlay && camera->Target() != nullptr)
			IntoTexture(*camera);
	std::erase_if(cameras, [](const Camera* camera) { return camera->isOverlay || camera->Target() != nullptr; });

	// The window cannot be read while it is drawn, so a picture stands in for it where something looks through frosted glass.
	const RenderTarget* screen = HasBlur() ? Keep(_screen, _width, _height, true).get() : nullptr;
	const bool isCovered = std::any_of(cameras.begin(), cameras.end(),
		[](const Camera* camera) { return camera->clearMode <= eClearMode::Color && camera->viewport == Vec4(0, 0, 1, 1); });
	if (!isCovered)
	{
		_gpu.SetTarget(screen);
		_gpu.Clear(true, true, { 0, 0, 0, 1 });
	}
	for (auto host = cameras.begin(); host != cameras.end();)
	{
		const auto next =
			std::find_if_not(host + 1, cameras.end(), [&](const Camera* guest) { return SharesPicture(**host, *guest); });
		BaseCamera(**host, screen, { host + 1, next });
		host = next;
	}
	if (screen != nullptr)
		Picture({}, "", *screen, nullptr, {});
	RefreshShapes();
	_clock.End();
	_gpu.EndFrame();

	const double end = Milliseconds();
	_renderer._times = { static_cast<float>(_frameSeconds > 0 ? end - _frameSeconds : end - start),
		static_cast<float>(end - start), _clock.Milliseconds() };
	_frameSeconds = end;
}

void OgrePainter::IntoTexture(Camera& camera)
{
	const RenderTarget& target = *camera.Target();
	BaseCamera(camera, &target);
	_gpu.FinishTarget(target);
	target.isPremultiplied = true;
}

bool OgrePainter::HasBlur() const
{
	const auto& calls = _renderer.CanvasCalls();
	return std::any_of(calls.begin(), calls.end(),
		[](const CanvasCallData* call) { return call->visible && call->alpha > 0 && call->effect == eCanvasEffect::Blur; });
}

float OgrePainter::RenderScale(const Camera& camera) const
{
	const Quality& quality = _renderer.ActiveQuality();
	if (camera.Target() != nullptr)
		return quality.renderScale;
	return _renderer.RenderScale() * Blend(1.0f, _antialiasing.Supersampling(quality, _height), _renderer._dynamicResolution);
}

float OgrePainter::FigureScale(bool isInScene) const
{
	const float finest = _antialiasing.FigureScale(_renderer.ActiveQuality(), _height, isInScene);
	// Edges that a slow machine enlarges with the scene have to be smooth. On pages and in stories figures are seen from near.
	return isInScene ? finest : Blend(std::min(1.5f, finest), finest, _renderer._dynamicResolution);
}

bool OgrePainter::NeedsOwnPicture(const Camera& camera) const
{
	const Quality& quality = _renderer.ActiveQuality();
	return (camera.hasPostEffects && quality.postEffects) ||
		(!camera.isOrthographic && (RenderScale(camera) != 1 || quality.samples > 1) && !IsBlank(camera));
}

/// It only clears the screen, as behind a page of widgets: there is no edge to smooth and nothing to scale.
bool OgrePainter::IsBlank(const Camera& camera) const
{
	const auto isDrawn = [&](const Drawable* drawable) { return camera.Draws(drawable->Owner().Layer()); };
	const auto isShown = [&](const CanvasCallData* call) { return call->visible && camera.Draws(call->layer); };
	return camera.clearMode == eClearMode::Color && camera.Stack().empty() &&
		std::ranges::none_of(_renderer.Drawables(), isDrawn) && std::ranges::none_of(_renderer.CanvasCalls(), isShown);
}

/// A 3D camera that draws over the one before it does so in that one's render target: one full-screen pass finishes both.
bool OgrePainter::SharesPicture(const Camera& host, const Camera& guest) const
{
	return guest.clearMode == eClearMode::Depth && !guest.isOrthographic && !host.isOrthographic && !guest.hasPostEffects &&
		guest.viewport == host.viewport && host.Stack().empty() && guest.Stack().empty() &&
		(NeedsOwnPicture(host) || NeedsOwnPicture(guest));
}

void OgrePainter::BaseCamera(Camera& camera, const RenderTarget* target, std::span<Camera* const> guests)
{
	const Canvas canvas{ target, camera.viewport };
	std::vector<Camera*> stack = camera.Stack();
	std::erase_if(stack, [](const Camera* overlay) { return !overlay->IsActive(); });
	if (guests.empty() && !NeedsOwnPicture(camera))
	{
		PaintCamera(camera, canvas, true);
		for (Camera* overlay : stack)
			PaintCamera(*overlay, canvas, false);
		return;
	}

	_hasScene |= !camera.isOrthographic && camera.Target() == nullptr;
	const Quality& quality = _renderer.ActiveQuality();
	const Vec2 whole = camera.PictureSize() * Vec2(camera.viewport.z, camera.viewport.w), size = whole * RenderScale(camera);
	const bool isCoarse = RenderScale(camera) < 1 && _antialiasing.Samples(quality) == 1;
	const bool hasFineGuest = guests.size() == 1 && (HasFineFigures() || isCoarse);
	RenderTarget& scene = *Keep(_scene, RoundToInt(size.x), RoundToInt(size.y), true,
		quality.hdr ? ePixelFormat::RgbaHalf : ePixelFormat::Rgba8, _antialiasing.Samples(quality));
	PaintCamera(camera, { &scene }, true);
	// Overlays that want the effects, too, come before them; the 2D kit stays as it was drawn.
	const auto plain = std::find_if(stack.begin(), stack.end(), [](const Camera* overlay) { return !overlay->hasPostEffects; });
	for (auto overlay = stack.begin(); overlay != plain; ++overlay)
		PaintCamera(**overlay, { &scene }, false);
	if (hasFineGuest)
	{
		// Shadows are soft, and need no fine picture.
		_camera = guests.front();
		Aim({ &scene });
		GroundShadows();
		// After the scene, whose pixels other threads paint while this one sets up the figures' many triangles.
		_gpu.StartWork();
		// Dynamic resolution spares them: a soft background suits figures, but their own faces and lines would suffer.
		const float chosen = quality.renderScale;
		const float finest = chosen * FigureScale(true);
		PaintGuest(*guests.front(), whole * Blend(std::min(chosen, 1.0f), finest, _renderer._dynamicResolution));
		guests = {};
	}
	// The guests are spared the host's effects: the alpha channel keeps how much of each pixel is still the host's.
	_gpu.SetErasesAlpha(camera.hasPostEffects && quality.postEffects);
	for (Camera* guest : guests)
	{
		_gpu.StartWork();
		PaintCamera(*guest, { &scene }, false);
	}
	_gpu.SetErasesAlpha(false);
	_gpu.FinishTarget(scene);
	Finish(canvas, scene, camera, !guests.empty());
	if (hasFineGuest)
		PutFigures(*_guestPicture, _guestPart, true);
	for (auto overlay = plain; overlay != stack.end(); ++overlay)
		PaintCamera(**overlay, canvas, false);
}

void OgrePainter::ClearFor(const Camera& camera, eClearMode mode)
{
	if (_canvas.isForFigures)
	{
		_guestPart = StartFigures(_list.items);
		return;
	}
	// On the screen the 2D kit alone never looks at the depth.
	const bool needsDepth = !camera.isOrthographic ||
		std::any_of(_list.items.begin(), _list.items.end(), [](const DrawItem& item) { return item.canvas == nullptr; });
	const bool hidden = mode == eClearMode::Sky && !_renderer.sky.isVisible;
	if (mode == eClearMode::Color || hidden)
		_gpu.Clear(true, needsDepth, camera.background);
	else if (mode == eClearMode::Sky || (mode == eClearMode::Depth && needsDepth))
		_gpu.Clear(false, true, {});
}

/// Points the camera at hand into a texture or the window.
void OgrePainter::Aim(const Canvas& canvas)
{
	_gpu.SetTarget(canvas.target, canvas.area);

	const Vec2 whole = canvas.target != nullptr ? canvas.target->Size() : _renderer.ScreenSize();
	_pictureSize = whole * Vec2(canvas.area.z, canvas.area.w);
	_canvas = canvas;
	_isUpsideDown = _gpu.IsUpsideDown();
	const float turn = _isUpsideDown ? -1.0f : 1.0f;
	_viewProjection = _camera->ProjectionMatrix() * _camera->ViewMatrix();
	for (int column = 0; column < 4; ++column)
		_viewProjection[column].y *= turn;
	_vertex.eye = _camera->Owner().Position();
	// Pixels are counted from the bottom of the window, but from the top of a texture.
	_fragment = { .screenUv = { 1 / whole.x, -turn / whole.y, turn > 0 ? 1.0f : 0.0f, 0 } };
}

void OgrePainter::PaintCamera(Camera& camera, const Canvas& canvas, bool clears)
{
	for (std::size_t i = 0; i < _renderer.beforeCamera.size(); ++i)
		_renderer.beforeCamera[i](camera);
	_camera = &camera;
	Collect(camera);
	Aim(canvas);

	PaintHairMask(); // before the clear: leaving a picture that has been begun costs software rendering a copy of it
	PaintFigures();
	TakeFineFigures();
	if (!clears || !PutScenery(camera))
	{
		ClearFor(camera, clears ? camera.clearMode : eClearMode::Depth);
		PaintExtra(ePassEvent::BeforeOpaque);
		PaintItems(0, 2500);
		PaintExtra(ePassEvent::AfterOpaque);
		if (clears && ShowsSky(camera))
			PaintSky(camera);
	}
	if (!camera.isOrthographic && !canvas.isForFigures)
		GroundShadows();
	PaintFineFigures();
	PaintItems(2501, 1 << 30);
	PaintExtra(ePassEvent::AfterTransparent);
	_camera = nullptr;
}

void OgrePainter::Collect(Camera& camera)
{
	_list.Begin(camera);
	for (Drawable* drawable : _renderer.Drawables())
		if (camera.Draws(drawable->Owner().Layer()) && camera.Sees(drawable->WorldBounds()))
			drawable->Draw(_list);
	for (const CanvasCallData* call : _renderer.CanvasCalls())
		if (call->visible && call->alpha > 0 && camera.Draws(call->layer))
			_list.AddCanvas(*call);
	_list.Sort();
	if (!_list.vertices.empty())
		_gpu.SetDynamicGeometry(_dynamicGeometry, _list.vertices, _list.indices);
}

void OgrePainter::PaintSky(const Camera& camera)
{
	static const Shader shader{ "Sky", { { "_MainTex", ePropertyKind::Texture } }, {} };
	const Sky& sky = _renderer.sky;
	const float height = camera.isOrthographic ? 0.001f : 1 / camera.ProjectionMatrix()[1][1];
	const Vec3 up = _list.up * height, right = _list.right * height * camera.Aspect();
	constexpr GpuState state{ .cull = eCull::None, .writesDepth = false };
	if (sky.picture != nullptr)
	{
		SurfaceProgram& program = _surfaces.Program(shader, WholePicture | Farthest, "PICTURE");
		_vertex.values[0] = Vec4(right, 0);
		_vertex.values[1] = Vec4(up, 0);
		_vertex.values[2] = Vec4(_list.forward, sky.turn / 360);
		_gpu.Use(*program.gpu);
		_gpu.SetPicture(0, *sky.picture);
		return Whole(program, state, _square, 6);
	}

	constexpr int columns = 6, rows = 40;
	std::vector<CanvasVertex> vertices;
	std::vector<std::uint32_t> indices;
	for (int i = 0; i < (columns + 1) * (rows + 1); ++i)
	{
		const int column = i % (columns + 1), row = i / (columns + 1);
		const Vec2 spot(static_cast<float>(column) * 2 / columns - 1, static_cast<float>(row) * 2 / rows - 1);
		const float rise = Normalized(_list.forward + right * spot.x + up * spot.y).y;
		const Color color =
			rise > 0 ? Blend(sky.horizon, sky.top, 1.25f * rise / (rise + 0.25f)) : Blend(sky.horizon, sky.bottom, -rise * 4);
		vertices.push_back({ Vec3(spot, 0), Vec2(0), PackColor(color) });
		const auto corner = static_cast<std::uint32_t>(i);
		if (column < columns && row < rows)
			for (const std::uint32_t index :
				{ corner, corner + columns + 1, corner + columns + 2, corner, corner + columns + 2, corner + 1 })
				indices.push_back(index);
	}
	_gpu.SetDynamicGeometry(_grid, vertices, indices);
	SurfaceProgram& program = _surfaces.Program(shader, WholePicture | Farthest | Colored);
	_gpu.Use(*program.gpu);
	Whole(program, state, _grid, static_cast<std::uint32_t>(indices.size()));
}

void OgrePainter::WarmUp(const std::vector<MaterialPtr>& materials)
{
	_gpu.BeginFrame();
	_gpu.SetTarget(Keep(_rehearsal, 1, 1, true).get());
	for (const MaterialPtr& material : materials)
		if (material != nullptr)
			Rehearse(*material);
	if (HasFineFigures())
	{
		_gpu.SetTarget(&KeepFine(_fineRehearsal, Vec2(1)));
		for (const MaterialPtr& material : materials)
			if (material != nullptr && material->HasPass("Outline"))
				Rehearse(*material);
	}
	RehearseShadows();
	_gpu.EndFrame();
}

void OgrePainter::Rehearse(const Material& material)
{
	if (OgreSurfaces::PaintsPictures(material.GetShader()))
	{
		_surfaces.Program(material.GetShader(), WholePicture);
		return;
	}
	const Surface& surface = _surfaces.Of(material, _renderer.Globals());
	const unsigned features = surface.features | (surface.IsLit() && _renderer.sky.fogEnd > 0 ? unsigned(Fog) : 0u);
	Rehearse(surface, features); // with a shadow map, for floors outside of all shadows
	if (surface.IsLit() && _shadowLight != nullptr)
		Rehearse(surface, features | Shadowed);
	if (material.HasPass("Outline"))
		Rehearse(surface, OutlineFeatures(surface.features));
}

/// Drivers finish a program only when it first draws, for the textures and the blending that it then meets.
void OgrePainter::Rehearse(const Surface& surface, unsigned features)
{
	SurfaceProgram& program = _surfaces.Program(*surface.shader, features);
	if ((features & Textured) == 0) // a bare material stands for its shader, not for anything that will be drawn
		return;
	_surfaces.Use(program, surface, _renderer.Globals());
	_gpu.SetState(surface.state);
	_gpu.Draw((features & SurfaceParts) != 0 ? _gpu.GeometryOf(*_rehearsalMesh) : _square, 0, 3);
}
