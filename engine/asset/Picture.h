/// A picture as the packer writes it and the renderer takes it: its pixels lie ready in the mapped bundle.
///
///     head    32 bytes: "DravixP1", width (4), height (4), number of parts (4), zero (12)
///     pixels  at 64: red, green, blue, alpha, a byte each; alpha is not multiplied in; rows from the top
///     parts   32 bytes each: x, y, width, height, and the border: left, right, top, bottom
///     names   of the parts: length (4) and text
#pragma once

#include "engine/asset/Bundle.h"

#include <string>
#include <string_view>
#include <vector>

/// A sprite in an atlas.
struct PicturePart
{
	std::string name;
	int x = 0, y = 0; // from the top left
	int width = 0, height = 0;
	/// What keeps its size when the sprite is stretched.
	int left = 0, right = 0, top = 0, bottom = 0;
};

struct Picture
{
	int width = 0, height = 0;
	AssetBytes pixels; // 4 bytes each
	std::vector<PicturePart> parts;

	/// None when there is no such part.
	const PicturePart* FindPart(std::string_view name) const;

	/// Throws an AssetError for anything that is no whole picture.
	static Picture Read(const AssetBytes& bytes);
	std::string Write() const;
};
