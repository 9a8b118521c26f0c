#include "engine/render/OgrePainter.h"

#include <algorithm>
#include <cmath>

constexpr int kShadowMapSize = 1024;
constexpr int kShapesWidth = 1024;
constexpr int kShapesHeight = 512;

static const Shader& ShapeShader()
{
	static const Shader shader{ "Shape", {}, {} };
	return shader;
}

static bool Casts(const Drawable& drawable)
{
	return drawable.castsShadow && drawable.SharedMaterial() != nullptr && drawable.SharedMaterial()->HasPass("ShadowCaster");
}

/// Looks along the light: right, up and forward are its axes, and `reach` is half of what it sees.
static Mat4 LightMatrix(const Quat& rotation, const Vec3& center, float reach, float depth, bool upsideDown)
{
	const Vec3 right = rotation * kRight / reach, up = rotation * kUp / (upsideDown ? -reach : reach), forward = rotation * kForward / depth;
	Mat4 matrix(1);
	for (int column = 0; column < 3; ++column)
		matrix[column] = Vec4(right[column], up[column], forward[column], 0);
	matrix[3] = Vec4(-glm::dot(right, center), -glm::dot(up, center), -glm::dot(forward, center), 1);
	return matrix;
}

void OgrePainter::PaintCasters(const std::vector<DrawItem>& casters, const Mat4& viewProjection)
{
	SurfaceProgram& program = _surfaces.Program(ShapeShader(), 0);
	for (const DrawItem& item : casters)
	{
		if (!item.material->HasPass("ShadowCaster") || item.material->GetFloat("_DissolveThreshold") > 0.5f)
			continue;
		const CardGeometry& geometry = GeometryOf(item);
		_card.Use(*program.card);
		SetPlace(viewProjection, item.matrix);
		_card.SetValues(*program.card->vertexValues, program.card->place, _place.data(), _place.size());
		// Thin cloth throws a shadow from either side.
		_card.SetState({ .cull = 0 });
		_card.Draw(geometry, item.firstIndex, item.indexCount);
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

	// Whole steps in size and place: else the edges would crawl whenever somebody breathes.
	const float reach = std::ceil(glm::length(all.Size()) * 0.5f + 0.5f);
	const Quat rotation = _shadowLight->Owner().Rotation();
	const float step = 2 * reach / kShadowMapSize * 16;
	Vec3 center = glm::inverse(rotation) * all.Center();
	center = rotation * (glm::round(center / step) * step);

	const RenderTarget& map = *Keep(_shadowMap, kShadowMapSize, kShadowMapSize, false, ePixelFormat::Depth);
	_card.SetTarget(&map);
	_card.Clear(false, true, {});
	_shadowMatrix = LightMatrix(rotation, center, reach, reach + 10, _card.IsUpsideDown());
	PaintCasters(_list.items, _shadowMatrix);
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
		if (projectors[i]->TakeDirty() || isNew || _shadowShapes[i].projector != projectors[i])
			PaintShape(shapes, *projectors[i], static_cast<int>(i));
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

	const Quat rotation = FromEuler(projector.euler);
	shape.center = bounds.Center();
	shape.light = rotation * kForward;
	const Vec3 half = bounds.Size() * 0.5f;
	const Vec3 right = rotation * kRight, up = rotation * kUp;
	shape.reach = std::max(glm::dot(glm::abs(right), half), glm::dot(glm::abs(up), half)) * 1.08f + 0.05f;
	shape.right = right;
	shape.up = up;
	shape.ground = projector.groundHeight + (projector.followsTarget ? projector.Target().Position().y : 0);

	const float width = 0.5f / static_cast<float>(_shapeRows), height = 1.0f / static_cast<float>(_shapeRows);
	const int column = index % (_shapeRows * 2), row = index / (_shapeRows * 2);
	shape.picture = { static_cast<float>(column) * width, static_cast<float>(row) * height, width, height };
	_card.SetTarget(&shapes, { shape.picture.x, 1 - shape.picture.y - height, width, height });
	_card.Clear(true, false, { 0, 0, 0, 0 });
	PaintCasters(_list.items, LightMatrix(rotation, shape.center, shape.reach, glm::length(half) + 1, _card.IsUpsideDown()));
}

void OgrePainter::GroundShadows()
{
	static const Shader shader{ "GroundShadow", { { "_MainTex", ePropertyKind::Texture } }, {} };
	static const std::uint32_t indices[] = { 0, 1, 2, 0, 2, 3 };
	for (const Shape& shape : _shadowShapes)
	{
		// Light that comes from the side or from below throws nothing on the ground.
		if (shape.projector == nullptr || shape.reach == 0 || shape.light.y > -0.05f || !_camera->Draws(shape.projector->Target().Layer()))
			continue;
		CanvasVertex corners[4];
		const Vec2 signs[4] = { { -1, -1 }, { -1, 1 }, { 1, 1 }, { 1, -1 } };
		Bounds bounds;
		for (int i = 0; i < 4; ++i)
		{
			const Vec3 corner = shape.center + (shape.right * signs[i].x + shape.up * signs[i].y) * shape.reach;
			corners[i].position = corner + shape.light * ((shape.ground + 0.01f - corner.y) / shape.light.y);
			bounds.Add(corners[i].position);
		}
		if (!_camera->Sees(bounds))
			continue;
		_card.SetLoose(_groundShadow, corners, indices);

		SurfaceProgram& program = _surfaces.Program(shader, SurfaceParts);
		_card.Use(*program.card);
		_card.SetPicture(0, *_shapes);
		// From a place in the world to one in the shape's picture: along the light, the way there does not matter.
		const Vec3 across = shape.right / (2 * shape.reach), upwards = shape.up / (-2 * shape.reach);
		const Color& color = shape.projector->color;
		const Vec4 values[] = { Vec4(across, 0.5f - glm::dot(across, shape.center)), Vec4(upwards, 0.5f - glm::dot(upwards, shape.center)),
			{ color.r, color.g, color.b, color.a }, Vec4(0.014f * shape.projector->softness), shape.picture };
		SetPlace(_viewProjection, Mat4(1));
		_place[12] = Vec4(1, 1, 0, 0);
		_card.SetValues(*program.card->vertexValues, program.card->place, _place.data(), _place.size());
		_card.SetValues(*program.card->fragmentValues, program.card->frame, _frame.data(), _frame.size());
		_card.SetValues(*program.card->fragmentValues, program.card->material, values, std::size(values));
		_card.SetState({ .source = 5, .target = 10, .cull = 0, .writesDepth = false, .bias = 2 });
		_card.Draw(_groundShadow, 0, 6);
	}
}
