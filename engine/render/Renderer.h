#pragma once

#include "engine/render/Camera.h"
#include "engine/render/Canvas.h"
#include "engine/render/Drawable.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/PostEffects.h"
#include "engine/render/Quality.h"
#include "engine/scene/World.h"

#include <functional>
#include <string>
#include <vector>

class CanvasCallData;
class ShadowProjector;

/// The skybox, ambient light and fog.
struct Sky
{
	Color top{ 0.30f, 0.52f, 0.86f, 1 };
	Color horizon{ 0.80f, 0.89f, 0.97f, 1 };
	Color bottom{ 0.55f, 0.58f, 0.66f, 1 };
	TexturePtr picture;    // all around (width twice the height) instead of the colours
	float turn = 0;        // degrees
	bool isVisible = true; // else cameras that clear with the sky use their background colour
	Color ambient{ 0.50f, 0.52f, 0.58f, 1 };
	Color fog{ 0.80f, 0.89f, 0.97f, 1 };
	float fogStart = 0;
	float fogEnd = 0; // 0: no fog
};

/// When an extra pass draws.
enum class ePassEvent
{
	BeforeOpaque = 250,
	AfterOpaque = 300,
	AfterTransparent = 500,
};

/// Draws renderers once more with another pass of their shader, optionally into a texture that materials can read by name.
struct ExtraPass
{
	ePassEvent event = ePassEvent::BeforeOpaque;
	std::string pass; // of materials that have it and have not switched it off
	int firstQueue = 0;
	int lastQueue = 2500;
	unsigned layers = ~0u;
	std::string texture; // global name of a mask for hair, made before the picture; empty: into the picture itself
	bool isOn = true;
};

struct FrameTimes
{
	float total = 0;     // milliseconds
	float processor = 0; // spent on preparing and sending
	float gpu = 0;       // spent by the GPU on an earlier frame; 0 without one
};

/// Draws the world, once a frame, through all its cameras. This class knows everything that can be known without a
/// GPU (sizes, lists, settings, what a canvas holds) and draws nothing, so tests use it as it is:
/// `world.Get<Renderer>()`. OgreRenderer draws.
class Renderer : public Service
{
public:
	explicit Renderer(World& world);
	~Renderer() override;

	/// The 2D kit's way in.
	std::unique_ptr<CanvasCall> MakeCanvasCall();

	// The screen

	int ScreenWidth() const { return _width; }
	int ScreenHeight() const { return _height; }
	Vec2 ScreenSize() const { return { _width, _height }; }
	/// The window calls it. A test may, too.
	void SetScreenSize(int width, int height);

	// Quality

	static constexpr int kQualityLevels = 4;
	/// 0 to 3; makes that level's record the active one.
	void SetQualityLevel(int level);
	int QualityLevel() const { return _qualityLevel; }
	Quality& QualityOf(int level) { return _levels[level]; }
	const Quality& ActiveQuality() const { return _quality; }
	void SetActiveQuality(const Quality& quality) { _quality = quality; }
	/// Dynamic resolution: 1 is the render scale of the active quality, 0 half the size of the screen. Only for what cameras
	/// draw on the screen, since textures may be kept.
	void SetDynamicResolution(float share) { _dynamicResolution = share; }
	float RenderScale() const;

	// What all materials share

	Sky sky;
	void SetGlobalTexture(const std::string& name, TexturePtr texture) { _globals.SetTexture(name, std::move(texture)); }
	void SetGlobalKeyword(const std::string& keyword, bool on) { _globals.SetKeyword(keyword, on); }
	const Material& Globals() const { return _globals; }

	/// Others may add, change and remove entries between frames.
	std::vector<std::shared_ptr<ExtraPass>> extraPasses;
	/// Called before anything of a frame is drawn, and before each camera.
	std::vector<std::function<void()>> beforeFrame;
	std::vector<std::function<void(Camera&)>> beforeCamera;

	/// Gives the picture with an address, for components that templates describe. Whoever reads the game's files sets it.
	std::function<TexturePtr(const std::string& address)> loadPicture;

	// At once, outside the frame. Without a GPU the pictures stay empty.

	virtual void Clear(RenderTarget& /*target*/, const Color& /*color*/ = { 0, 0, 0, 0 }) {}
	/// A full-screen pass over the target with a material.
	virtual void DrawOver(RenderTarget& /*target*/, const Material& /*material*/) {}
	virtual TexturePtr Read(const RenderTarget& target);
	/// The screen as it was last drawn.
	virtual TexturePtr ReadScreen();
	/// Writes the screen as a PNG file. False when the file cannot be written.
	bool SaveScreenshot(const std::string& path);
	/// Compiles shaders and uploads textures, so that nothing stutters when they are first seen.
	virtual void WarmUp(const std::vector<MaterialPtr>& /*materials*/) {}

	virtual bool IsDrawing() const { return false; }
	/// Whether a CPU draws. It pays for every move of a camera: scenery that stands still is drawn only once, and with smooth
	/// edges.
	virtual bool IsSoftware() const { return false; }
	const FrameTimes& Times() const { return _times; }
	std::uint64_t FrameCount() const { return _frame; }

	void Run(ePhase phase) override;

	// Who is there. Components enter and leave by themselves.

	const std::vector<Drawable*>& Drawables() const { return _drawables; }
	const std::vector<Camera*>& Cameras() const { return _cameras; }
	const std::vector<Light*>& Lights() const { return _lights; }
	const std::vector<CanvasCallData*>& CanvasCalls() const { return _canvasCalls; }
	/// What all active PostEffects on these layers make together.
	PostLook CombinedPostLook(unsigned layers = ~0u) const;

protected:
	friend class Drawable;
	friend class Camera;
	friend class Light;
	friend class PostEffects;
	friend class ShadowProjector;
	friend class CanvasCallData;
	friend class OgrePainter;

	virtual void DrawFrame() {}

	World& _world;
	std::vector<Drawable*> _drawables;
	std::vector<Camera*> _cameras;
	std::vector<Light*> _lights;
	std::vector<PostEffects*> _postEffects;
	std::vector<ShadowProjector*> _projectors;
	std::vector<CanvasCallData*> _canvasCalls;
	Material _globals;
	FrameTimes _times;

private:
	int _width = 1280;
	int _height = 720;
	Quality _levels[kQualityLevels];
	Quality _quality;
	int _qualityLevel = 2;
	float _dynamicResolution = 1;
	std::uint64_t _frame = 0;
};
