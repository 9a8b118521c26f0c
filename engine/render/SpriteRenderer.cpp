/*
 * Draws a picture as a flat rectangle, in the plane of its object or turned to the camera. Draw
 * works out four corners in the world from Size, the texture coordinates and the colour, and hands
 * them to the DrawList.
 */
#include "engine/render/SpriteRenderer.h"

#include "engine/render/DrawList.h"

constexpr float kPixelsPerUnit = 100;

std::uint32_t PackColor(const Color& color)
{
	// Adding 0.5 rounds, as the cast cuts off: 0.5 becomes 128. Clamping keeps a value above 1
	// from spilling into the next colour's byte.
	const auto part = [](float value) { return static_cast<std::uint32_t>(Clamp01(value) * 255 + 0.5f); };
	return part(color.r) | part(color.g) << 8 | part(color.b) << 16 | part(color.a) << 24;
}

void SpriteRenderer::SetTexture(TexturePtr texture) { _texture = std::move(texture); }

void SpriteRenderer::OnLoaded()
{
	if (!picture.empty())
		SetTexture(LoadPicture(picture));
}

Vec2 SpriteRenderer::Size() const
{
	// Both sides must be positive to count. Otherwise the shown part of the picture decides: 200
	// by 100 pixels make 2 by 1 units.
	if (size.x > 0 && size.y > 0)
		return size;
	return _texture != nullptr ? _texture->Size() * Vec2(_uv.width, _uv.height) / kPixelsPerUnit : Vec2(1);
}

Bounds SpriteRenderer::WorldBounds() const
{
	const Vec2 half = Size() * 0.5f;
	// Turned to the camera, the width may point along any direction, so the box is as deep as it
	// is wide.
	const float depth = facesCamera ? half.x : 0;
	return Bounds{ { -half.x, -half.y, -depth }, { half.x, half.y, depth } }.Moved(Owner().WorldMatrix());
}

MaterialPtr SpriteRenderer::MakeMaterial() const
{
	if (_texture == nullptr)
		return nullptr;
	const auto material = std::make_shared<Material>("Sprite", Owner().Name());
	material->SetTexture("_MainTex", _texture); // for a warm-up, which comes before the first drawing
	return material;
}

void SpriteRenderer::Draw(DrawList& list)
{
	if (MaterialCount() == 0)
		return;
	if (Material& material = *SharedMaterial(); _texture != nullptr && material.GetTexture("_MainTex") != _texture)
		OwnMaterial()->SetTexture("_MainTex", _texture);

	const Mat4& matrix = Owner().WorldMatrix();
	const Vec3 center = Owner().Position();
	const Vec3 scale = Owner().Scale();
	const Vec2 half = Size() * 0.5f;
	// The camera's axes carry no size, so the object's scale is multiplied in and its rotation
	// ignored. The matrix columns already hold both.
	const Vec3 across = (facesCamera ? list.right * scale.x : Vec3(matrix[0])) * half.x;
	const Vec3 upwards = (facesCamera ? list.up * scale.y : Vec3(matrix[1])) * half.y;
	// Flipping swaps texture coordinates and leaves the corners in place: edges 0.25 and 0.75
	// become 0.75 and 0.25.
	const float left = flipX ? _uv.Right() : _uv.x, right = flipX ? _uv.x : _uv.Right();
	const float top = flipY ? _uv.Top() : _uv.y, bottom = flipY ? _uv.y : _uv.Top();
	const std::uint32_t shade = PackColor(color);
	const CanvasVertex corners[4] = {
		{ center - across - upwards, { left, bottom }, shade },
		{ center - across + upwards, { left, top }, shade },
		{ center + across + upwards, { right, top }, shade },
		{ center + across - upwards, { right, bottom }, shade },
	};
	list.AddSquares(*this, *SharedMaterial(), corners, center);
}

void SpriteRenderer::OnCloned(const Component& original)
{
	Drawable::OnCloned(original);
	const auto& other = static_cast<const SpriteRenderer&>(original);
	_texture = other._texture;
	_uv = other._uv;
}
