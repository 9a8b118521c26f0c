/// A picture as the packer writes it and the renderer takes it: its pixels lie ready in the mapped bundle.
///
///     head    64 bytes: "DravixP1", width (4), height (4), zero (48)
///     pixels  red, green, blue, alpha, a byte each; alpha is not multiplied in; rows from the top
#pragma once

#include "engine/asset/Bundle.h"

#include <string>
#include <string_view>

struct PictureFile
{
	int width = 0, height = 0;
	AssetBytes pixels; // 4 bytes each

	static bool IsPicture(std::string_view file) { return file.starts_with("DravixP1"); }
	/// Throws an AssetError for anything that is no whole picture.
	static PictureFile Read(const AssetBytes& bytes);
	std::string Write() const;
};
