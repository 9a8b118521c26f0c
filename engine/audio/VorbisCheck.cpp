/*
 * Opens a file held in memory with vorbisfile, whose callbacks read through Reader, and decodes
 * one block of it as a trial.
 */
#include "engine/audio/VorbisCheck.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>

namespace
{

struct Reader
{
	std::string_view file;
	std::size_t at = 0;

	static std::size_t Read(void* out, std::size_t size, std::size_t count, void* self)
	{
		Reader& reader = *static_cast<Reader*>(self);
		// At the end of the file this is 0, which tells the library that no more comes.
		const std::size_t length = std::min(size * count, reader.file.size() - reader.at);
		std::memcpy(out, reader.file.data() + reader.at, length);
		reader.at += length;
		return length / std::max<std::size_t>(size, 1);
	}
	static int Seek(void* self, ogg_int64_t offset, int from)
	{
		Reader& reader = *static_cast<Reader*>(self);
		const std::size_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? reader.at : reader.file.size();
		const ogg_int64_t target = static_cast<ogg_int64_t>(start) + offset;
		// The end itself is allowed: vorbisfile seeks there to learn the size.
		if (target < 0 || target > static_cast<ogg_int64_t>(reader.file.size()))
			return -1;
		reader.at = static_cast<std::size_t>(target);
		return 0;
	}
	static long Tell(void* self) { return static_cast<long>(static_cast<Reader*>(self)->at); }
};

} // namespace

bool IsVorbisSound(std::string_view file)
{
	Reader reader{ file };
	OggVorbis_File sound;
	// No close callback, since the bytes belong to the caller. A failed open has cleaned up
	// already, so ov_clear is only for success.
	if (ov_open_callbacks(&reader, &sound, nullptr, 0, { &Reader::Read, &Reader::Seek, nullptr, &Reader::Tell }) != 0)
		return false;
	// Only the first stream is tried, so there must be no other.
	char samples[4096];
	int stream = 0;
	// 0 means the end and is accepted; errors are negative.
	const bool isSound = ov_streams(&sound) == 1 && ov_read(&sound, samples, sizeof samples, 0, 2, 1, &stream) >= 0;
	ov_clear(&sound);
	return isSound;
}
