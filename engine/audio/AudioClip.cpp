/*
 * Makes a clip of the bytes of an Ogg Vorbis file and finds the length of one take from the heads
 * alone, without decoding. A file with no usable length is logged and emptied.
 */
#include "engine/audio/AudioClip.h"

#include "engine/audio/Takes.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <charconv>
#include <cstdint>
#include <cstring>
#include <string_view>

// Gives 0 when the value would reach beyond the end, which the callers treat as unknown.
template <class T>
static T ReadAt(std::string_view file, std::size_t place)
{
	T value = 0;
	if (place + sizeof value <= file.size())
		std::memcpy(&value, file.data() + place, sizeof value);
	return value;
}

/// The rate stands in the first page, the number of samples in the head of the last. 0 for anything but Ogg Vorbis.
static float MeasureLength(std::string_view file)
{
	constexpr std::string_view kPage = "OggS", kVorbis = "\x01vorbis";
	const std::size_t header = file.substr(0, 256).find(kVorbis), last = file.rfind(kPage);
	if (!file.starts_with(kPage) || header == std::string_view::npos)
		return 0;
	// The mark takes 7 bytes, the version 4 and the channels 1. In the page head, the position
	// follows 6 bytes. 96000 samples at 48000 give 2 seconds.
	const std::uint32_t rate = ReadAt<std::uint32_t>(file, header + 12);
	const std::int64_t samples = ReadAt<std::int64_t>(file, last + 6);
	return rate > 0 && samples > 0 ? static_cast<float>(static_cast<double>(samples) / rate) : 0;
}

/// A comment stands after its own length.
int CountTakes(std::string_view file)
{
	constexpr std::string_view kTakes = "TAKES=";
	constexpr std::size_t kLongestHead = 4096, kMostDigits = 2;
	const std::size_t comment = file.substr(0, kLongestHead).find(kTakes);
	if (comment == std::string_view::npos || comment < sizeof(std::uint32_t))
		return 1;
	const std::size_t length = ReadAt<std::uint32_t>(file, comment - sizeof(std::uint32_t)), begin = comment + kTakes.size();
	int takes = 0;
	// "TAKES=3" has length 7; only one or two digits are accepted.
	if (length > kTakes.size() && length <= kTakes.size() + kMostDigits)
		std::from_chars(file.data() + begin, file.data() + std::min(file.size(), comment + length), takes);
	// Never below 1, because the constructor divides by it: 6 seconds with 3 takes become 2.
	return std::max(takes, 1);
}

AudioClip::AudioClip(std::string name, std::string file)
	: _name(std::move(name)), _file(std::move(file)), _length(MeasureLength(_file) / static_cast<float>(CountTakes(_file)))
{
	if (_length <= 0)
	{
		Log::Error("Sound '" + _name + "' is no Ogg Vorbis file. It stays silent.");
		_file.clear();
	}
}
