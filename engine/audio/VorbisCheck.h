#pragma once

#include <string_view>

/// Whether a decoder can make samples of this Ogg Vorbis file. The mixer goes on after the codec has refused the head of a
/// stream, and then divides by zero.
bool IsVorbisSound(std::string_view file);
