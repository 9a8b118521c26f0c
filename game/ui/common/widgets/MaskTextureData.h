/// Masked pictures: a portrait or an icon cut to the outline of a mask texture, and pictures that cover their widget.
#pragma once

#include "engine/render/Texture.h"
#include "engine/widget/Image.h"

#include <string_view>

enum class FlipMode
{
	None = 0,
	X = 1,
	Y = 2,
};

/// The UV rectangle of a texture that covers a widget without distortion. `focus` is the point that stays, from the top left.
Vec4 CoverUv(const Vec2& texture, const Vec2& widget, const Vec2& focus = Vec2(0.5f));

/// How a texture stands inside a mask. The widget's shader applies the mask, so a fill makes no copy and no render texture.
struct MaskTextureData
{
	TexturePtr texture;
	TexturePtr maskTexture;
	Vec2 offset{ 0 }; // moves the UV rectangle
	float scale = 1;  // zoom; 0 counts as 1
	FlipMode flipMode = FlipMode::None;
	float rotation = 0; // radians, clockwise around the texture's middle

	bool IsAvailable() const { return texture && maskTexture; }
	/// The corner at which the UV rectangle starts, and its size: negative along a mirrored axis. Both need IsAvailable.
	Vec2 GetOffset() const;
	Vec2 GetScale() const;
	/// Shows nothing unless it IsAvailable.
	void ApplyTo(Picture& picture) const;
};

/// Loads both; `mask` is a name in UI/Mask.
void ShowMasked(Picture& picture, std::string_view address, std::string_view mask);

/// Crops the Picture on its object so that it covers the widget at any aspect ratio: backdrops, cards, banners.
class CoverPicture : public Component
{
	FIELDS(CoverPicture, focus)

private:
	void OnLateFrame() override;

	Vec2 focus{ 0.5f };
};
