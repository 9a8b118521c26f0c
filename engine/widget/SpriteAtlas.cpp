/*
 * Reads an atlas index from XML into a map of sprites that share one texture. Areas are given in
 * pixels and kept as fractions of the texture; Cut turns them back into pixels.
 */
#include "engine/widget/SpriteAtlas.h"

#include "engine/scene/FieldType.h"

#include <pugixml.hpp>

#include <stdexcept>

TexturePtr SpriteSource::Cut() const
{
	// Rounded, because the fractions may not multiply back to whole pixels exactly.
	const Vec2 from = glm::round(Vec2(uv.x, uv.y) * texture->Size());
	const Vec2 pixels = glm::round(Vec2(uv.width, uv.height) * texture->Size());
	return texture->Cut(
		static_cast<int>(from.x), static_cast<int>(from.y), static_cast<int>(pixels.x), static_cast<int>(pixels.y));
}

SpriteAtlas::SpriteAtlas(std::string name, std::string_view index, TexturePtr texture) : _name(std::move(name))
{
	pugi::xml_document document;
	const pugi::xml_parse_result result = document.load_buffer(index.data(), index.size());
	const pugi::xml_node atlas = document.child("atlas");
	if (!result || !atlas)
		throw std::runtime_error("The index of atlas '" + _name + "' is damaged. Build the content again.");

	// Pixels for one unit. The lower bound keeps a scale of 0 from dividing by zero below.
	const float perUnit = std::max(atlas.attribute("scale").as_float(1), 0.01f);
	const Vec2 pixels = texture->Size();
	for (const pugi::xml_node sprite : atlas.children("sprite"))
	{
		Vec4 area;
		ReadField(area, sprite.attribute("area").value());
		SpriteSource source;
		source.texture = texture;
		source.uv = { area.x / pixels.x, area.y / pixels.y, area.z / pixels.x, area.w / pixels.y };
		if (const pugi::xml_attribute border = sprite.attribute("border"))
			ReadField(source.border, border.value());
		if (const pugi::xml_attribute bleed = sprite.attribute("bleed"))
			ReadField(source.bleed, bleed.value());
		// An area 88 pixels wide at scale 2, with a bleed of 2 on both sides, gives a width of 44
		// - 4 = 40.
		source.size = Vec2(area.z, area.w) / perUnit - Vec2(source.bleed.x + source.bleed.z, source.bleed.y + source.bleed.w);
		// Of two sprites with the same name, the first one stays.
		_sprites.emplace(sprite.attribute("name").value(), std::move(source));
	}
}

const SpriteSource* SpriteAtlas::Find(std::string_view sprite) const
{
	const auto found = _sprites.find(sprite);
	return found != _sprites.end() ? &found->second : nullptr;
}
