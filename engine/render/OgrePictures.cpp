/*
 * Runs the passes that cover a whole target: finishing a camera's picture, bloom, blur, and
 * clearing, overpainting or reading a target. Control narrows from Picture, which picks the
 * target, to Cover, which picks a program by its effect words and binds up to two textures, to
 * Whole, which draws the square. The passes share the _vertex uniforms and keep their intermediate
 * pictures in members that Keep makes anew when they no longer fit. Clear, Over and Read open and
 * close a GPU frame of their own; the others do not.
 */
#include "engine/render/OgrePainter.h"

const Shader& OgrePainter::PictureShader()
{
	static const Shader shader{ "Picture", { { "_MainTex", ePropertyKind::Texture }, { "_MaskTex", ePropertyKind::Texture } },
		{} };
	return shader;
}

// Works on the caller's own slot: a target that fits is reused, another one is replaced, and the
// slot itself is returned. withDepth counts only when a target is made and is not compared, so
// each slot has to be asked for with the same value throughout.
RenderTargetPtr& OgrePainter::Keep(
	RenderTargetPtr& target, int width, int height, bool withDepth, ePixelFormat format, int samples)
{
	// Callers divide sizes by 4, so a picture 3 pixels wide would ask for 0. At least 1 keeps the
	// target valid and 1.0f / Size() finite.
	width = std::max(width, 1);
	height = std::max(height, 1);
	if (target == nullptr || target->Width() != width || target->Height() != height || target->Samples() != samples ||
		target->Format() != format)
		target = std::make_shared<RenderTarget>(width, height, withDepth, format, samples);
	return target;
}

void OgrePainter::Whole(SurfaceProgram& program, const GpuState& state, const GpuGeometry& geometry, std::uint32_t indexCount)
{
	_vertex.toScreen = Mat4(1);
	// Flips the square where the GPU's pictures stand on their head. The changed _vertex stays
	// behind, so later draws have to set their own matrices and colour.
	_vertex.toScreen[1].y = _gpu.IsUpsideDown() ? -1.0f : 1.0f;
	_vertex.surfaceColor = Vec4(1);
	_gpu.SetUniforms(*program.gpu, _vertex);
	_gpu.SetState(state);
	_gpu.Draw(geometry, 0, indexCount);
}

void OgrePainter::Picture(const Canvas& into, const char* effect, const Texture& from, const Texture* second,
	const Values& values, const GpuState& state)
{
	_gpu.SetTarget(into.target, into.area);
	Cover(effect, from, second, values, state);
}

// Draws into whatever target is set already, which lets PaintScenery and PutScenery use it between
// other draws.
void OgrePainter::Cover(
	const char* effect, const Texture& from, const Texture* second, const Values& values, const GpuState& state)
{
	SurfaceProgram& program = _surfaces.Program(PictureShader(), WholePicture, effect);
	_gpu.Use(*program.gpu);
	// Property 0 is _MainTex and gets the first picture; the others get the second. Without a
	// second one they get the first too, so no unit keeps a texture from an earlier draw.
	for (std::size_t unit = 0; unit < program.properties.size(); ++unit)
		_gpu.SetPicture(static_cast<int>(unit), program.properties[unit] == 0 || second == nullptr ? from : *second);
	// Has to come before Whole, which sends _vertex to the GPU. The list must not be longer than
	// _vertex.values.
	std::copy(values.begin(), values.end(), _vertex.values);
	Whole(program, state, _square, 6);
}

/// Saturation, contrast and filter in one go: the rows of a matrix for a colour and 1.
static std::array<Vec4, 3> ColorMatrix(const PostLook& look)
{
	const Vec3 grey(0.30f, 0.59f, 0.11f);
	const Vec3 filter(look.filter.r, look.filter.g, look.filter.b);
	std::array<Vec4, 3> rows;
	for (int i = 0; i < 3; ++i)
	{
		// At saturation 0 each row is the grey weights, which add up to 1, so white stays white;
		// at 1 only the row's own channel is left. Contrast turns about 0.5: with 2 a channel
		// becomes 2x - 0.5, which leaves 0.5 where it was. The filter scales the offset as well,
		// so it acts last.
		Vec3 row = grey * (1 - look.saturation);
		row[i] += look.saturation;
		rows[static_cast<std::size_t>(i)] = Vec4(row * look.contrast, 0.5f * (1 - look.contrast)) * filter[i];
	}
	return rows;
}

// The result lives in _softened and holds until the next call. It has the size and format of the
// drawn picture, so Finish can go on with either.
RenderTarget& OgrePainter::SoftenEdges(RenderTarget& drawn)
{
	RenderTarget& softened = *Keep(_softened, drawn.Width(), drawn.Height(), false, drawn.Format());
	drawn.SetSmooth(false);
	Picture({ &softened }, "SOFT_EDGES", drawn, nullptr, {});
	return softened;
}

void OgrePainter::Finish(const Canvas& into, RenderTarget& drawn, const Camera& camera, bool hasGuests)
{
	const Quality& quality = _renderer.ActiveQuality();
	const bool withEffects = camera.hasPostEffects && quality.postEffects;
	const Vec2 pixel = 1.0f / drawn.Size();
	const float renderScale = RenderScale(camera);
	// Only a camera that draws to the screen is enlarged here; one with a target of its own is
	// not, whatever its scale.
	const bool isEnlarged = renderScale < 1 && camera.Target() == nullptr;
	// Stairs grow with the picture, so they have to go before, whatever the player's choice. There are fewer pixels then, too.
	RenderTarget& scene = isEnlarged && drawn.Samples() == 1 ? SoftenEdges(drawn) : drawn;
	// An enlarged picture is left out because it was either softened above or is multisampled. At
	// full size, 4 samples wanted and 1 drawn means softening within the last pass.
	const bool softensEdges = quality.samples > drawn.Samples() && !isEnlarged;
	// Sharpening suits multisampled pictures. In others it would bring the stairs back, as blocks.
	const bool isSharp = isEnlarged && drawn.Samples() > 1 && quality.upscaling == eUpscaling::Sharp;
	// Pixel on pixel needs no filtering, which costs more than all the rest.
	const bool isScaled = renderScale != 1;
	scene.SetSmooth(isScaled);
	if (!withEffects && !isSharp)
		return Picture(into, softensEdges ? "SOFT_EDGES" : "", scene, nullptr, {});

	const PostLook look = withEffects ? _renderer.CombinedPostLook(camera.effectLayers)
									  : PostLook{ .bloomIntensity = 0, .saturation = 1, .contrast = 1, .vignette = 0 };
	const bool glows = look.bloomIntensity > 0;
	if (glows)
		Glow(scene, look, hasGuests);

	// Glow has switched smoothing on to shrink the scene, so it is set again for the last pass.
	scene.SetSmooth(isScaled);
	const std::array<Vec4, 3> rows = ColorMatrix(look);
	std::string effect = isSharp ? "FINISH SHARP" : softensEdges ? "FINISH SOFT_EDGES" : "FINISH";
	effect += glows ? " GLOW" : "";
	effect += hasGuests ? " GUESTS" : "";
	// _glow is null until something has glowed; Cover then binds the scene in its place. Without
	// the word GLOW it may also hold the bloom of an earlier frame.
	Picture(into, effect.c_str(), scene, _glow.get(), { rows[0], rows[1], rows[2], Vec4(pixel, 0.6f, look.vignette) });
}

/// Bloom, at a quarter of the size. Each pass reads the one before, so in software rendering each waits for all threads.
void OgrePainter::Glow(RenderTarget& scene, const PostLook& look, bool hasGuests)
{
	const int width = scene.Width() / 4, height = scene.Height() / 4;
	// The two targets take turns, since a pass cannot read the picture it writes. With five passes
	// the result ends in _glow, where Finish looks for it.
	const RenderTarget& glow = *Keep(_glow, width, height);
	const RenderTarget& aside = *Keep(_glowAside, width, height);
	const Vec2 step = 1.0f / glow.Size();
	scene.SetSmooth(true);
	Picture({ &glow }, hasGuests ? "BRIGHT_PARTS GUESTS" : "BRIGHT_PARTS", scene, nullptr,
		{ Vec4(look.bloomThreshold, 1.0f / scene.Size(), 0) });
	Picture({ &aside }, "SOFTEN", glow, nullptr, { Vec4(step.x, 0, 0, 0) });
	Picture({ &glow }, "SOFTEN", aside, nullptr, { Vec4(0, step.y, 0, 0) });
	// The second round reaches 2.2 times as far, which widens the glow without more samples in a
	// pass. The tint comes with the very last pass, so it is applied once.
	Picture({ &aside }, "SOFTEN", glow, nullptr, { Vec4(step.x * 2.2f, 0, 0, 0) });
	const Vec3 tint = Vec3(look.bloomTint.r, look.bloomTint.g, look.bloomTint.b) * look.bloomIntensity;
	Picture({ &glow }, "SOFTEN LAST", aside, nullptr, { Vec4(0, step.y * 2.2f, 0, 0), Vec4(tint, 0) });
}

// Leaves a blurred quarter-size copy of the screen picture in _soft. It does nothing unless
// _screen is what is being drawn to.
void OgrePainter::SoftenScreen()
{
	if (_screen == nullptr || _canvas.target != _screen.get())
		return;
	// Each Picture call moves the GPU to another target, so the canvas is remembered and set again
	// at the end, and drawing goes on where it was.
	const Canvas canvas = _canvas;
	const int width = _width / 4, height = _height / 4;
	const RenderTarget& soft = *Keep(_soft, width, height);
	const RenderTarget& aside = *Keep(_softAside, width, height);
	const Vec2 step = 1.0f / soft.Size();
	Picture({ &soft }, "", *_screen, nullptr, {});
	for (const float width : { 1.0f, 1.8f, 2.6f })
	{
		Picture({ &aside }, "SOFTEN", soft, nullptr, { Vec4(step.x * width, 0, 0, 0) });
		Picture({ &soft }, "SOFTEN", aside, nullptr, { Vec4(0, step.y * width, 0, 0) });
	}
	_gpu.SetTarget(canvas.target, canvas.area);
}

void OgrePainter::Clear(const RenderTarget& target, const Color& color)
{
	_gpu.BeginFrame();
	_gpu.SetTarget(&target);
	_gpu.Clear(true, target.HasDepth(), color);
	_gpu.EndFrame();
}

void OgrePainter::Over(const RenderTarget& target, const Material& material)
{
	_gpu.BeginFrame();
	_gpu.SetTarget(&target);
	const Surface& surface = _surfaces.Of(material, _renderer.Globals());
	// Asks for WholePicture alone, not for the surface's features, so all materials of a shader
	// share one program here.
	SurfaceProgram& program = _surfaces.Program(material.GetShader(), WholePicture);
	_surfaces.Use(program, surface, _renderer.Globals());
	// Replaces what was there: masks are cut out of the picture, not laid over the old one.
	Whole(program, kPlain, _square, 6);
	_gpu.FinishTarget(target);
	target.isPremultiplied = false;
	_gpu.EndFrame();
}

// A null target means the screen, with the painter's own size. Every call makes a new texture.
TexturePtr OgrePainter::Read(const RenderTarget* target)
{
	auto picture =
		std::make_shared<Texture>(target != nullptr ? target->Width() : _width, target != nullptr ? target->Height() : _height);
	_gpu.BeginFrame();
	_gpu.Read(target, *picture);
	_gpu.EndFrame();
	return picture;
}
