#include "engine/audio/SoundRecorder.h"

#include "engine/audio/SoundFormat.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <cerrno>
#include <cmath>
#include <csignal>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <poll.h>
#include <stdexcept>
#include <string>
#include <unistd.h>

static constexpr int kChannels = 2;

static void Write(std::FILE* file, const void* bytes, std::size_t count)
{
	if (std::fwrite(bytes, 1, count, file) != count)
		throw std::runtime_error(std::string("The recording cannot be written: ") + std::strerror(errno));
}

/// Without lengths, as of a stream: the recording is whole even if the game is killed.
static void WriteHeader(std::FILE* file)
{
	struct
	{
		char riff[4] = { 'R', 'I', 'F', 'F' };
		std::uint32_t size = 0xFFFFFFFF;
		char wave[8] = { 'W', 'A', 'V', 'E', 'f', 'm', 't', ' ' };
		std::uint32_t formatSize = 16;
		std::uint16_t isPcm = 1, channels = kChannels;
		std::uint32_t rate = kSoundRate, bytesPerSecond = kSoundRate * kBytesPerSample;
		std::uint16_t bytesPerSample = kBytesPerSample, bits = 8 * kBytesPerSample / kChannels;
		char data[4] = { 'd', 'a', 't', 'a' };
		std::uint32_t dataSize = 0xFFFFFFFF;
	} const header;
	static_assert(sizeof header == 44);
	Write(file, &header, sizeof header);
}

SoundRecorder::SoundRecorder(const std::filesystem::path& file) : _file(std::fopen(file.c_str(), "wb"))
{
	if (_file != nullptr)
	{
		std::setvbuf(_file.get(), nullptr, _IONBF, 0); // or a full disk would be noticed too late
		WriteHeader(_file.get());
	}
	int ends[2];
	if (_file == nullptr || pipe2(ends, O_CLOEXEC) != 0)
		throw std::runtime_error("The recording " + file.string() + " cannot be written: " + std::strerror(errno));
	_door = ends[0];
	_card = ends[1];
	// SDL's card for files writes into a pipe that holds one buffer. So it waits until a frame takes what it has played.
	fcntl(_card, F_SETPIPE_SZ, kSoundBuffer * kBytesPerSample);
	setenv("SDL_AUDIODRIVER", "disk", 1);
	setenv("SDL_DISKAUDIOFILE", ("/proc/self/fd/" + std::to_string(_card)).c_str(), 1);
	setenv("SDL_DISKAUDIODELAY", "0", 1);
	std::signal(SIGPIPE, SIG_IGN);
}

SoundRecorder::~SoundRecorder()
{
	close(_door); // first, or the card would wait for ever to be heard
	close(_card);
}

void SoundRecorder::Take(float seconds)
{
	constexpr int kPatience = 1000; // milliseconds
	_owed += static_cast<double>(seconds) * kSoundRate;
	char heard[kSoundBuffer * kBytesPerSample];
	for (auto left = static_cast<std::size_t>(_owed) * kBytesPerSample; left > 0;)
	{
		pollfd door = { _door, POLLIN, 0 };
		const ssize_t count = poll(&door, 1, kPatience) == 1 ? read(_door, heard, std::min(left, sizeof heard)) : 0;
		if (count <= 0)
		{
			Log::Error("The sound card plays nothing that could be recorded.");
			break;
		}
		Write(_file.get(), heard, static_cast<std::size_t>(count));
		left -= static_cast<std::size_t>(count);
	}
	_owed -= std::floor(_owed);
}
