/// Photos of web pages. The game's own pictures are packed PNG files: see Texture::FromPng.
#pragma once

#include "engine/render/Texture.h"

#include <cstdint>
#include <string_view>

bool IsJpeg(std::string_view file);
/// As its head promises, before anything is unpacked; 0 if it has none.
std::uint64_t CountJpegPixels(std::string_view file);
/// Damaged bytes give the stand-in picture and one logged line with the name; never null.
TexturePtr ReadJpeg(std::string_view file, const std::string& name);
