#pragma once

#include "engine/render/Antialiasing.h"
#include "engine/render/DrawList.h"
#include "engine/render/GpuClock.h"
#include "engine/render/OgreGpu.h"
#include "engine/render/OgreRenderer.h"
#include "engine/render/OgreSurface.h"
#include "engine/render/ShadowProjector.h"

/// Renders one frame: shadows, then every camera with the overlays of its stack, then post-processing.
class OgrePainter
{
public:
	OgrePainter(OgreRenderer& renderer, int width, int height);

	void Frame();
	void Clear(const RenderTarget& target, const Color& color);
	void Over(const RenderTarget& target, const Material& material);
	TexturePtr Read(const RenderTarget* target);
	void WarmUp(const std::vector<MaterialPtr>& materials);
	bool IsSoftware() const { return _antialiasing.IsSoftware(); }

private:
	// What a camera draws into: a texture or the window.
	struct Canvas
	{
		const RenderTarget* target = nullptr;
		Vec4 area{ 0, 0, 1, 1 };
		bool isForFigures = false; // with nothing behind them
	};

	// Cameras (OgrePainter.cpp)

	void Resize();
	void IntoTexture(Camera& camera);
	void BaseCamera(Camera& camera, const RenderTarget* target, std::span<Camera* const> guests = {});
	void PaintCamera(Camera& camera, const Canvas& canvas, bool clears);
	void Collect(Camera& camera);
	void ClearFor(const Camera& camera, eClearMode mode);
	void Aim(const Canvas& canvas);
	bool ShowsSky(const Camera& camera) const { return camera.clearMode == eClearMode::Sky && _renderer.sky.isVisible; }
	void PaintSky(const Camera& camera);
	float RenderScale(const Camera& camera) const;
	float FigureScale(bool isInScene) const;
	bool NeedsOwnPicture(const Camera& camera) const;
	bool SharesPicture(const Camera& host, const Camera& guest) const;
	bool IsBlank(const Camera& camera) const;
	bool HasBlur() const;
	void Rehearse(const Material& material);
	void Rehearse(const Surface& surface, unsigned features);

	// Items (OgreItems.cpp)

	void PaintItems(int firstQueue, int lastQueue);
	enum class eItemPass
	{
		Surface,
		Outline,
		Depth, // of the surface alone, without a pixel
	};
	void PaintItem(const DrawItem& item, eItemPass pass = eItemPass::Surface);
	static bool HasOutline(const DrawItem& item);
	void PaintWithOutline(const DrawItem& item);
	bool IsFading(const DrawItem& item);
	void HideInsides(const DrawItem& first);
	void PaintCanvas(const DrawItem& item);
	static bool TakesPart(const DrawItem& item, const ExtraPass& pass);
	void PaintExtra(ePassEvent event);
	const GpuGeometry& GeometryOf(const DrawItem& item);
	void SetMatrices(const Mat4& viewProjection, const Mat4& world);
	void SetLight(const DrawItem& item);
	void SetCommon(const Surface& surface, bool isOutline);
	void Draw(const DrawItem& item, const Surface& surface, unsigned features, const GpuState& state);
	bool IsFloor(const DrawItem& item) const;
	Vec4 ShadowedPart(const Bounds& bounds) const;
	unsigned SceneFeatures(const DrawItem& item, const Surface& surface) const;

	// Figures with a picture of their own (OgreFigures.cpp)

	struct FigureRun
	{
		std::span<const DrawItem> items;
		Vec4 part{ 0 };
	};
	void PaintFigures();
	const FigureRun* FiguresWith(const DrawItem& item) const;
	void PutFigures(const FigureRun& run);
	void PaintGuest(Camera& guest, const Vec2& size);
	Vec4 StartFigures(std::span<const DrawItem> items);
	void PutFigures(RenderTarget& picture, const Vec4& part, bool isFine);
	Vec4 PartOf(std::span<const DrawItem> items) const;
	struct FinePicture
	{
		RenderTargetPtr color;
		RenderTargetPtr depth;
	};
	bool HasFineFigures() const;
	RenderTarget& KeepFine(FinePicture& picture, const Vec2& size);
	void TakeFineFigures();
	void PaintBackdrop();
	void PaintFineFigures();
	std::uint32_t CoverFigures();

	// Scenery that stands still (OgreScenery.cpp)

	std::string DescribeScenery(const Camera& camera);
	void PaintScenery(const Camera& camera);
	bool PutScenery(const Camera& camera);

	// Hair's shadow on faces (OgreHairShadow.cpp)

	void PaintHairMask();
	void PaintHair(const RenderTarget& mask, const ExtraPass& pass, const Vec4& part);
	Vec4 PartWithFaces();
	void SetHairShadow(const Drawable& part);

	// Shadows (OgreShadows.cpp)

	void ShadowMap();
	void ShapesOfProjectors();
	void RefreshShapes();
	void PaintShape(const RenderTarget& shapes, ShadowProjector& projector, int index);
	void GroundShadows();
	void PaintOnGround(const Texture& shapes, const GpuGeometry& squares, std::uint32_t indexCount, float softness);
	void RehearseShadows();
	void PaintCasters(const std::vector<DrawItem>& casters, const Mat4& viewProjection, const GpuState& state);

	// Pictures (OgrePictures.cpp)

	using Values = std::vector<Vec4>;
	static const Shader& PictureShader();
	void Picture(const Canvas& into, const char* effect, const Texture& from, const Texture* second, const Values& values,
		const GpuState& state = kPlain);
	void Cover(const char* effect, const Texture& from, const Texture* second, const Values& values, const GpuState& state);
	void Whole(SurfaceProgram& program, const GpuState& state, const GpuGeometry& geometry, std::uint32_t indexCount);
	void Finish(const Canvas& into, RenderTarget& drawn, const Camera& camera, bool hasGuests);
	RenderTarget& SoftenEdges(RenderTarget& drawn);
	void Glow(RenderTarget& scene, const PostLook& look, bool hasGuests);
	void SoftenScreen();
	RenderTargetPtr& Keep(RenderTargetPtr& target, int width, int height, bool withDepth = false,
		ePixelFormat format = ePixelFormat::Rgba8, int samples = 1);

	static constexpr GpuState kPlain{ .cull = eCull::None, .testsDepth = false, .writesDepth = false };

	OgreRenderer& _renderer;
	OgreGpu _gpu;
	GpuClock _clock;
	OgreSurfaces _surfaces;
	GpuGeometry _dynamicGeometry;
	GpuGeometry _square;
	GpuGeometry _grid;
	Antialiasing _antialiasing{ _gpu.GpuName() };
	bool _hasScene = false; // this frame has a 3D picture
	int _width;
	int _height;
	double _frameSeconds = 0;

	// The camera at hand
	DrawList _list;
	Camera* _camera = nullptr;
	Mat4 _viewProjection{ 1 };
	VertexUniforms _vertex;
	FragmentUniforms _fragment;
	// The main light on the item at hand
	struct Sun
	{
		Vec3 way{ 0 }; // towards it
		Vec3 color{ 0 };
		float shadowStrength = 0;
	};
	Sun _sun;
	int _nearLightCount = 0;
	Vec2 _pictureSize{ 1 };
	Canvas _canvas;
	bool _isUpsideDown = false;
	bool _hasHairMask = false; // this camera sees hair that shades faces
	std::vector<FigureRun> _figureRuns;
	Vec4 _guestPart{ 0 };
	std::vector<DrawItem> _fineFigures; // which the list lacks

	struct Scenery
	{
		std::string description;
		int frames = 0; // for which it has been the same
		FinePicture picture;
	};
	Scenery _scenery;

	const Light* _shadowLight = nullptr;
	Mat4 _shadowMatrix{ 1 };
	Bounds _casters; // all that throw a shadow, with the softness around them
	RenderTargetPtr _shadowMap;
	RenderTargetPtr _shapes;
	RenderTargetPtr _shownShapes; // a copy, made as a frame begins
	bool _haveShapesChanged = false;
	struct Shape
	{
		const ShadowProjector* projector = nullptr;
		Vec3 center{ 0 }; // as seen from the target's place
		Vec3 across{ 0 }; // half of what the light sees, along its axes
		Vec3 upwards{ 0 };
		Vec3 light{ 0 };
		Vec4 picture{ 0 }; // its part of the common one
		std::size_t triangles = 0;
	};
	std::vector<Shape> _shadowShapes;
	std::vector<CanvasVertex> _groundVertices;
	std::vector<std::uint32_t> _groundIndices;
	int _shapeRows = 0;

	std::vector<RenderTargetPtr> _figurePictures; // one for each run
	RenderTargetPtr _guestPicture;                // figures before a scene, finer than it
	FinePicture _finePicture;                     // figures in the midst of a scene, likewise
	RenderTargetPtr _scene;                       // the 3D picture, where it is scaled or post-processed
	RenderTargetPtr _screen;                      // instead of the window where a widget blurs what lies below it
	RenderTargetPtr _softened;                    // the same with smooth edges, before it is enlarged
	RenderTargetPtr _glow;
	RenderTargetPtr _glowAside;
	RenderTargetPtr _soft;
	RenderTargetPtr _softAside;
	RenderTargetPtr _rehearsal; // what a warm-up draws into
	FinePicture _fineRehearsal;
	MeshPtr _rehearsalMesh = Mesh::Quad(1, 1);
};
