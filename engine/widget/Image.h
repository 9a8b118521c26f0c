#pragma once

#include "engine/widget/SpriteAtlas.h"
#include "engine/widget/Widget.h"

#include <optional>

enum class eImageType
{
	Auto,   // sliced where the picture has edges, else simple
	Simple, // stretched
	Sliced, // edges keep their width, only the middle is stretched
	Tiled,  // repeated
	Filled, // only a part of it is shown
};
ENUM_NAMES(eImageType, Auto, Simple, Sliced, Tiled, Filled)

enum class eFillDirection
{
	Horizontal,
	Vertical,
	Radial90,  // around the bottom left corner
	Radial180, // around the middle of the lower edge
	Radial360, // around the centre, clockwise from the top
};
ENUM_NAMES(eFillDirection, Horizontal, Vertical, Radial90, Radial180, Radial360)

enum class eFlip
{
	None,
	Horizontal,
	Vertical,
	Both,
};
ENUM_NAMES(eFlip, None, Horizontal, Vertical, Both)

/// Base of the widgets that show a rectangle of a texture: stretched, 9-sliced, tiled or partly filled.
class ImageWidget : public Widget
{
public:
	FIELDS(ImageWidget, type, fill, amount, invert, flip, hollow, gradientTop, gradientBottom)

	eImageType Type() const { return type; }
	void SetType(eImageType newType) { Change(type, newType); }
	void SetFillDirection(eFillDirection newFill) { Change(fill, newFill); }
	/// 0 shows nothing, 1 all of it. Straight directions also cut sliced and tiled images.
	float FillAmount() const { return amount; }
	void SetFillAmount(float newAmount) { Change(amount, Clamp01(newAmount)); }
	void SetInvert(bool newInvert) { Change(invert, newInvert); }
	eFlip Flip() const { return flip; }
	void SetFlip(eFlip newFlip) { Change(flip, newFlip); }
	/// Multiplied with the widget's colour, from the upper edge to the lower.
	void SetGradient(const Color& top, const Color& bottom);

	ImageWidget() { size = Vec2(0); } // that of the picture, until somebody sets another

	/// The picture's own size, in units of the design; (0, 0) without one.
	Vec2 PictureSize() const;
	void TakePictureSize();

protected:
	class Painter;

	/// What to draw; false for nothing.
	virtual bool FindSource(SpriteSource& source) const = 0;
	virtual eCanvasEffect Effect() const { return eCanvasEffect::Picture; }
	virtual TexturePtr Mask() const { return nullptr; }
	void Fill(WidgetGeometry& geometry, const Color& tint) override;
	void OnLoaded() override;
	/// The first picture gives the widget its size.
	void TakeFirstSize();

	template <class T>
	void Change(T& field, const T& value)
	{
		if (field == value)
			return;
		field = value;
		MarkChanged();
	}

	eImageType type = eImageType::Auto;
	eFillDirection fill = eFillDirection::Horizontal;
	float amount = 1;
	bool invert = false;
	eFlip flip = eFlip::None;
	bool hollow = false; // sliced images without their middle
	Color gradientTop;
	Color gradientBottom;

private:
	void FillSliced(Painter& painter, const SpriteSource& source) const;
	void FillTiled(Painter& painter, const SpriteSource& source) const;
	void FillRadial(Painter& painter, const SpriteSource& source) const;
};

/// A sprite of an atlas, by name. An empty or unknown name shows nothing.
class Sprite : public ImageWidget
{
	FIELDS(Sprite, atlas, sprite)

public:
	const std::string& AtlasName() const { return atlas; }
	void SetAtlas(std::string newAtlas);
	const std::string& SpriteName() const { return sprite; }
	void SetSprite(std::string_view newSprite);

protected:
	bool FindSource(SpriteSource& source) const override;

private:
	std::string atlas = "Theme";
	std::string sprite;
	mutable bool _warned = false; // of a sprite that does not exist
};

/// A picture of its own: a texture, a render target, a part of either.
class Picture : public ImageWidget
{
	FIELDS(Picture, path, uv)

public:
	const TexturePtr& GetTexture() const { return _texture; }
	void SetTexture(TexturePtr texture);
	/// Loads it from the game's content.
	void SetPath(const std::string& newPath);
	/// Left, top, width and height as shares of the picture.
	void SetUv(const Vec4& newUv) { Change(uv, newUv); }

	/// Shows only what the mask covers, whatever the picture's size: alpha times the mask's alpha.
	void SetMask(TexturePtr mask);

	/// Where the picture lies in a widget that it does not simply fill. The widget's edges cut it, and the mask stays in place.
	struct Placement
	{
		Vec2 center{ 0 }; // from the widget's middle, in its units
		Vec2 size{ 0 };   // a negative side mirrors
		float angle = 0;  // radians against the clock, around `center`

		bool operator==(const Placement&) const = default;
	};
	void SetPlacement(const std::optional<Placement>& placement);

protected:
	void Fill(WidgetGeometry& geometry, const Color& tint) override;
	bool FindSource(SpriteSource& source) const override;
	eCanvasEffect Effect() const override { return _mask != nullptr ? eCanvasEffect::Masked : eCanvasEffect::Picture; }
	TexturePtr Mask() const override { return _mask; }
	void OnLoaded() override;
	void OnCloned(const Component& original) override;

private:
	std::string path;
	Vec4 uv{ 0, 0, 1, 1 };
	TexturePtr _texture;
	TexturePtr _mask;
	std::optional<Placement> _placement;
};

/// A picture that only shows where its mask picture does.
class MaskedPicture : public Picture
{
	FIELDS(MaskedPicture, mask)

protected:
	void OnLoaded() override;

private:
	std::string mask; // path of the mask
};

/// What lies below it, out of focus, tinted by its colour: behind popups.
class Blur : public ImageWidget
{
	COMPONENT(Blur)

protected:
	bool FindSource(SpriteSource& source) const override;
	eCanvasEffect Effect() const override { return eCanvasEffect::Blur; }
};
