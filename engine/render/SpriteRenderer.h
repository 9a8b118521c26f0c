#pragma once

#include "engine/render/Drawable.h"

/// A sprite in the world. Pictures count 100 pixels for one unit, with the object at their centre.
class SpriteRenderer : public Drawable
{
public:
	FIELDS(SpriteRenderer, picture, color, flipX, flipY, facesCamera, size)

	Bounds WorldBounds() const override;
	void Draw(DrawList& list) override;
	const TexturePtr& GetTexture() const { return _texture; }
	void SetTexture(TexturePtr texture);
	/// The part of the texture that is shown; all of it unless somebody says otherwise.
	void SetUv(const Rect& uv) { _uv = uv; }
	/// Width and height in units.
	Vec2 Size() const;

	std::string picture; // its address, for templates
	Color color;
	bool flipX = false;
	bool flipY = false;
	bool facesCamera = false; // a billboard, like a name above a head
	Vec2 size{ 0 };           // 0: taken from the picture

protected:
	void OnLoaded() override;
	void OnCloned(const Component& original) override;
	MaterialPtr MakeMaterial() const override;

private:
	TexturePtr _texture;
	Rect _uv{ 0, 0, 1, 1 };
};
