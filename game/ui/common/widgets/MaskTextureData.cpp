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
	const float zoom = std::max(widget.x / texture.x, widget.y / texture.y);
	const Vec2 seen = widget / (texture * zoom);
	return { (1 - seen.x) * focus.x, (1 - seen.y) * focus.y, seen.x, seen.y };
}

void MaskTextureData::ApplyTo(Picture& picture) const
{
	picture.SetTexture(IsAvailable() ? texture : nullptr);
	picture.SetMask(maskTexture);
	if (!IsAvailable())
		return;
	const Vec4 cover = CoverUv(SizeOf(*texture), SizeOf(*maskTexture));
	const Vec2 seen = Vec2(cover.z, cover.w) / (scale > 0 ? scale : 1);
	picture.SetUv({ (1 - seen.x) / 2 + offset.x, (1 - seen.y) / 2 + offset.y, seen.x, seen.y });
	picture.SetFlip(static_cast<eFlip>(flipMode)); // the same bits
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
