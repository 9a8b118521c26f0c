/*
 * Computes which part of a texture a picture shows. GetScale starts from CoverUv, which fits the
 * texture to the mask without distortion, then adds zoom and flips; GetOffset centres the result.
 * ApplyTo turns both into a plain UV crop, or into a placement with rotation where a crop cannot
 * do it.
 */
#include "game/ui/common/widgets/MaskTextureData.h"

#include "game/rules/Pictures.h"
#include "game/ui/common/widgets/Fill.h"

static Vec2 SizeOf(const Texture& texture)
{
	return { static_cast<float>(texture.Width()), static_cast<float>(texture.Height()) };
}

Vec4 CoverUv(const Vec2& texture, const Vec2& widget, const Vec2& focus)
{
	if (texture.x <= 0 || texture.y <= 0 || widget.x <= 0 || widget.y <= 0)
		return { 0, 0, 1, 1 };
	// The larger ratio leaves no gap: a 200x100 texture on a 100x100 widget gets zoom 1 and shows
	// (0.5, 1) of itself, from x 0.25 at the middle focus.
	const float zoom = std::max(widget.x / texture.x, widget.y / texture.y);
	const Vec2 seen = widget / (texture * zoom);
	return { (1 - seen.x) * focus.x, (1 - seen.y) * focus.y, seen.x, seen.y };
}

Vec2 MaskTextureData::GetScale() const
{
	const Vec4 cover = CoverUv(SizeOf(*texture), SizeOf(*maskTexture));
	const auto sign = [this](FlipMode axis) { return (static_cast<int>(flipMode) & static_cast<int>(axis)) != 0 ? -1.0f : 1.0f; };
	return Vec2(cover.z * sign(FlipMode::X), cover.w * sign(FlipMode::Y)) / (scale > 0 ? scale : 1);
}

Vec2 MaskTextureData::GetOffset() const { return (1.0f - GetScale()) / 2.0f + offset; }

void MaskTextureData::ApplyTo(Picture& picture) const
{
	picture.SetTexture(IsAvailable() ? texture : nullptr);
	picture.SetMask(maskTexture);
	if (!IsAvailable())
		return;
	// A mirrored axis has a negative scale and starts at its far end, so the smaller corner and
	// the absolute size are taken.
	const Vec2 seen = glm::abs(GetScale()), start = glm::min(GetOffset(), GetOffset() + GetScale());
	const Vec2 end = start + seen;
	constexpr float kSlack = 0.001f;
	// A UV rectangle can neither rotate nor leave the texture without smearing its edge.
	if (rotation == 0 && std::min(start.x, start.y) > -kSlack && std::max(end.x, end.y) < 1 + kSlack)
	{
		picture.SetPlacement({});
		picture.SetUv({ start, seen });
		picture.SetFlip(static_cast<eFlip>(flipMode)); // the same bits
		return;
	}
	// Showing half the texture means drawing it at twice the widget's size; a flip makes the size
	// negative.
	const Vec2 size = picture.Size() / GetScale();
	picture.SetUv({ 0, 0, 1, 1 });
	picture.SetFlip(eFlip::None);
	picture.SetPlacement(Picture::Placement{ offset * size * Vec2(-1, 1), size, -rotation });
}

void ShowMasked(Picture& picture, std::string_view address, std::string_view mask)
{
	const MaskTextureData data{ LoadTexture(address), LoadTexture(GetMaskingTexture(mask)) };
	data.ApplyTo(picture);
}

void CoverPicture::OnLateFrame()
{
	Picture& picture = *Owner().Find<Picture>();
	if (picture.GetTexture())
		picture.SetUv(CoverUv(SizeOf(*picture.GetTexture()), picture.Size(), focus));
}
