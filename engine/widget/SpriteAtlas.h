#pragma once

#include "engine/render/Texture.h"

#include <map>
#include <string>
#include <string_view>

/// A part of a picture, and how it is cut. Lengths are in units of the design; a picture may hold several pixels for one.
struct SpriteSource
{
	TexturePtr texture;
	Rect uv{ 0, 0, 1, 1 };
	Vec2 size{ 0 };
	/// Left, bottom, right, top: edges that keep their width when the sprite is drawn sliced (9-slice).
	Vec4 border{ 0 };
	/// How far it reaches beyond its widget on the same sides: shadows and glows take no part in the layout.
	Vec4 bleed{ 0 };

	/// As a picture of its own, for those who draw whole pictures.
	TexturePtr Cut() const;
};

/// A sprite atlas: many small pictures in one texture, so that a whole screen is drawn in a few calls.
class SpriteAtlas
{
public:
	SpriteAtlas() = default;
	/// Reads the index that the atlas builder writes. Throws a std::runtime_error that says what is wrong.
	SpriteAtlas(std::string name, std::string_view index, TexturePtr texture);

	const std::string& Name() const { return _name; }
	const SpriteSource* Find(std::string_view sprite) const;

private:
	std::string _name;
	std::map<std::string, SpriteSource, std::less<>> _sprites;
};
