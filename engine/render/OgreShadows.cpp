#include "engine/render/OgrePainter.h"
#include "engine/render/Ribbon.h"

#include <algorithm>
#include <cmath>

constexpr int kShadowMapSize = 512; // coarse enough to be soft
constexpr int kShapesWidth = 512;
constexpr int kShapesHeight = 256;
constexpr int kShapeTurns = 3;                         // each shape is drawn anew in one frame of so many
constexpr std::size_t kShapeTrianglesPerFrame = 40000; // a figure or two need not take turns

static const Shader& ShapeShader()
{
	static const Shader shader{ "Shape", {}, {} };
	return shader;
}

static bool Casts(const Drawable& drawable)
{
	return drawable.castsShadow && drawable.SharedMaterial() != nullptr && drawable.SharedMaterial()->HasPass("ShadowCaster");
}

/// Looks along the light at a box with these half sizes.
static Mat4 LightMatrix(const Quat& rotation, const Vec3& center, const Vec3& half, bool upsideDown)
{
	const Vec3 rows[] = { rotation * kRight / half.x, rotation * kUp / (upsideDown ? -half.y : half.y),
		rotation * kForward / half.z };
	Mat4 matrix(1);
	for (int row = 0; row < 3; ++row)
	{
		for (int column = 0; column < 3; ++column)
			matrix[column][row] = rows[row][column];
		matrix[3][row] = -glm::dot(rows[row], center);
	}
	return matrix;
}

void OgrePainter::PaintCasters(const std::vector<DrawItem>& casters, const Mat4& viewProjection, const GpuState& state)
{
	SurfaceProgram& program = _surfaces.Program(ShapeShader(), 0);
	for (const DrawItem& item : casters)
	{
		if (!item.material->HasPass("ShadowCaster") || item.material->GetFloat("_DissolveThreshold") > 0.5f)
			continue;
		const GpuGeometry& geometry = GeometryOf(item);
		_gpu.Use(*program.gpu);
		SetMatrices(viewProjection, item.matrix);
		_gpu.SetUniforms(*program.gpu, _vertex);
		_gpu.SetState(state);
		_gpu.Draw(geometry, item.firstIndex, item.indexCount);
	}
}

void OgrePainter::ShadowMap()
{
	_shadowLight = nullptr;
	const float farthest = _renderer.ActiveQuality().shadowDistance;
	const Camera* camera = Camera::FindMain(_renderer._world);
	if (farthest <= 0 || camera == nullptr)
		return;
	for (const Light* light : _renderer.Lights())
		if (light->castsShadows && light->kind == eLightKind::Directional && _shadowLight == nullptr)
			_shadowLight = light;
	if (_shadowLight == nullptr)
		return;

	Bounds all;
	_list.Begin(*camera);
	for (Drawable* drawable : _renderer.Drawables())
	{
		const int layer = drawable->Owner().Layer();
		if (!Casts(*drawable) || !camera->Draws(layer) || (_shadowLight->cullingMask >> layer & 1) == 0)
			continue;
		const Bounds bounds = drawable->WorldBounds();
		const float size = glm::length(bounds.Size()) * 0.5f;
		// The ground and other large things receive shadows; their own would only make everybody else's coarse.
		if (size > farthest || glm::distance(bounds.Center(), camera->Owner().Position()) - size > farthest)
			continue;
		all.Add(bounds);
		drawable->Draw(_list);
	}
	if (all.IsEmpty())
	{
		_shadowLight = nullptr;
		return;
	}

	const Vec3 rim(0.05f + 0.005f * glm::length(all.Size()));
	_casters = { all.lowest - rim, all.highest + rim };
	// Texel snapping: whole steps in size and place, else the edges would crawl whenever somebody breathes.
	const float reach = std::ceil(glm::length(all.Size()) * 0.5f + 0.5f);
	const Quat rotation = _shadowLight->Owner().Rotation();
	const float step = 2 * reach / kShadowMapSize * 8;
	Vec3 center = glm::inverse(rotation) * all.Center();
	center = rotation * (glm::round(center / step) * step);

	const RenderTarget& map = *Keep(_shadowMap, kShadowMapSize, kShadowMapSize, false, ePixelFormat::Depth);
	_gpu.SetTarget(&map);
	_gpu.Clear(false, true, {});
	_shadowMatrix = LightMatrix(rotation, center, { reach, reach, reach + 10 }, _gpu.IsUpsideDown());
	PaintCasters(_list.items, _shadowMatrix, { .cull = eCull::None }); // thin cloth throws a shadow from either side
	_renderer.SetGlobalTexture("shadowMap", _shadowMap);
}

void OgrePainter::ShapesOfProjectors()
{
	const auto& projectors = _renderer._projectors;
	if (projectors.empty())
	{
		_shadowShapes.clear();
		return;
	}
	const RenderTarget& shapes = *Keep(_shapes, kShapesWidth, kShapesHeight, false, ePixelFormat::Red8);
	// Two rows of large shapes; with more figures twice as many rows of half the size, and so on.
	int rows = 2;
	while (rows * rows * 2 < static_cast<int>(projectors.size()))
		rows *= 2;
	const bool isNew = rows != _shapeRows || _shadowShapes.size() != projectors.size();
	_shapeRows = rows;
	_shadowShapes.resize(projectors.size());
	for (std::size_t i = 0; i < projectors.size(); ++i)
		if (isNew || _shadowShapes[i].projector != projectors[i])
			PaintShape(shapes, *projectors[i], static_cast<int>(i));
	// Software rendering waits for all its threads before it reads a recent render target. Now they are idle; later they are not.
	if (std::exchange(_haveShapesChanged, false))
		_gpu.Copy(shapes, *Keep(_shownShapes, kShapesWidth, kShapesHeight, false, ePixelFormat::Red8));
}

/// For the next frame: soft shapes may be a moment old, as long as they go where their figure goes.
void OgrePainter::RefreshShapes()
{
	const auto& projectors = _renderer._projectors;
	std::size_t triangles = 0;
	for (const Shape& shape : _shadowShapes)
		triangles += shape.triangles;
	const std::size_t turns = projectors.size() < kShapeTurns && triangles < kShapeTrianglesPerFrame ? 1 : kShapeTurns;
	for (std::size_t i = 0; i < std::min(projectors.size(), _shadowShapes.size()); ++i)
		if ((i % turns == _renderer.FrameCount() % turns || _shadowShapes[i].triangles == 0) && projectors[i]->TakeDirty())
			PaintShape(*_shapes, *projectors[i], static_cast<int>(i));
}

void OgrePainter::PaintShape(const RenderTarget& shapes, ShadowProjector& projector, int index)
{
	Shape& shape = _shadowShapes[static_cast<std::size_t>(index)];
	shape = { .projector = &projector };
	static std::vector<DrawItem> casters;
	casters.clear();
	Bounds bounds;
	const Camera* camera = _renderer.Cameras().empty() ? nullptr : _renderer.Cameras().front();
	if (camera == nullptr)
		return;
	_list.Begin(*camera);
	for (Drawable* drawable : projector.Target().FindAllInTree<Drawable>())
		if (drawable->IsActive() && Casts(*drawable) && (projector.ignoredLayers >> drawable->Owner().Layer() & 1) == 0)
		{
			bounds.Add(drawable->WorldBounds());
			drawable->Draw(_list);
		}
	if (bounds.IsEmpty())
		return;

	for (const DrawItem& item : _list.items)
		shape.triangles += item.indexCount / 3;
	const Quat rotation = FromEuler(projector.euler);
	const Vec3 half = bounds.Size() * 0.5f;
	const auto reach = [&](const Vec3& axis) { return glm::dot(glm::abs(rotation * axis), half) * 1.06f + 0.05f; };
	const Vec3 box(reach(kRight), reach(kUp), reach(kForward));
	shape.center = bounds.Center() - projector.Target().Position();
	shape.across = rotation * kRight * box.x;
	shape.upwards = rotation * kUp * box.y;
	shape.light = rotation * kForward;

	const float width = 0.5f / static_cast<float>(_shapeRows), height = 1.0f / static_cast<float>(_shapeRows);
	const int column = index % (_shapeRows * 2), row = index / (_shapeRows * 2);
	shape.picture = { static_cast<float>(column) * width, static_cast<float>(row) * height, width, height };
	_gpu.SetTarget(&shapes, { shape.picture.x, 1 - shape.picture.y - height, width, height });
	_gpu.Clear(true, false, { 0, 0, 0, 0 });
	PaintCasters(_list.items, LightMatrix(rotation, bounds.Center(), box, _gpu.IsUpsideDown()), {});
	_haveShapesChanged = true;
}

/// Where the corners of the shape's picture meet the ground, along the light.
static void Project(
	const Vec3& center, const Vec3& across, const Vec3& upwards, const Vec3& light, float ground, CanvasVertex (&corners)[4])
{
	const Vec2 signs[4] = { { -1, -1 }, { -1, 1 }, { 1, 1 }, { 1, -1 } };
	for (int i = 0; i < 4; ++i)
	{
		const Vec3 corner = center + across * signs[i].x + upwards * signs[i].y;
		corners[i].position = corner + light * ((ground - corner.y) / light.y);
		corners[i].uv = Vec2(signs[i].x, -signs[i].y) * 0.5f + 0.5f;
	}
}

void OgrePainter::GroundShadows()
{
	_groundVertices.clear();
	_groundIndices.clear();
	float softness = 1;
	for (const Shape& shape : _shadowShapes)
	{
		// Light that comes from the side or from below throws nothing on the ground.
		if (shape.projector == nullptr || shape.light.y > -0.05f || !_camera->Draws(shape.projector->Target().Layer()))
			continue;
		const ShadowProjector& projector = *shape.projector;
		const Vec3 place = projector.Target().Position();
		CanvasVertex corners[4];
		const float ground = projector.groundHeight + (projector.followsTarget ? place.y : 0) + 0.012f;
		Project(place + shape.center, shape.across, shape.upwards, shape.light, ground, corners);
		// A little inside of its part, or the neighbours would show at the edges.
		const Vec2 pixel(1.5f / kShapesWidth, 1.5f / kShapesHeight);
		const auto first = static_cast<std::uint32_t>(_groundVertices.size());
		for (CanvasVertex& corner : corners)
		{
			corner.uv = Vec2(shape.picture.x, shape.picture.y) + pixel +
				corner.uv * (Vec2(shape.picture.z, shape.picture.w) - pixel * 2.0f);
			corner.color = PackColor(projector.color);
			_groundVertices.push_back(corner);
		}
		for (const std::uint32_t index : { 0, 1, 2, 0, 2, 3 })
			_groundIndices.push_back(first + index);
		softness = projector.softness;
	}
	if (_groundVertices.empty() || _shownShapes == nullptr)
		return;
	_gpu.SetDynamicGeometry(_grid, _groundVertices, _groundIndices);
	PaintOnGround(*_shownShapes, _grid, static_cast<std::uint32_t>(_groundIndices.size()), softness);
}

void OgrePainter::PaintOnGround(const Texture& shapes, const GpuGeometry& squares, std::uint32_t indexCount, float softness)
{
	static const Shader shader{ "GroundShadow", { { "_MainTex", ePropertyKind::Texture } }, {} };
	SurfaceProgram& program = _surfaces.Program(shader, Colored);
	_gpu.Use(*program.gpu);
	_gpu.SetPicture(0, shapes);
	SetMatrices(_viewProjection, Mat4(1));
	_vertex.mainPicture = Vec4(1, 1, 0, 0);
	_vertex.surfaceColor = Vec4(1);
	_vertex.values[0] = Vec4(softness / kShapesWidth, softness / kShapesHeight, 0, 0);
	_gpu.SetUniforms(*program.gpu, _vertex);
	_gpu.SetState({ .source = eBlend::SourceAlpha,
		.target = eBlend::OneMinusSourceAlpha,
		.cull = eCull::None,
		.writesDepth = false,
		.bias = 2 });
	_gpu.Draw(squares, 0, indexCount);
}

/// The two programs of projected shadows, which no material names. One with each warm-up, so that no frame pays for both.
void OgrePainter::RehearseShadows()
{
	if (_shownShapes != nullptr)
		return;
	if (_shapes == nullptr)
	{
		_gpu.SetTarget(Keep(_shapes, kShapesWidth, kShapesHeight, false, ePixelFormat::Red8).get());
		_gpu.Use(*_surfaces.Program(ShapeShader(), 0).gpu);
		_gpu.SetState({});
		_gpu.Draw(_gpu.GeometryOf(*_rehearsalMesh), 0, 3);
		return;
	}
	PaintOnGround(*Keep(_shownShapes, kShapesWidth, kShapesHeight, false, ePixelFormat::Red8), _square, 3, 1);
}
