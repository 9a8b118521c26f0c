#pragma once

#include <cstdio>
#include <filesystem>
#include <memory>

/// Writes what the sound card would play into a WAV file, in the game's own time: a busy machine leaves no gaps in it.
/// Make it before Audio opens the card.
class SoundRecorder
{
public:
	/// Throws a std::runtime_error if the file cannot be written.
	explicit SoundRecorder(const std::filesystem::path& file);
	~SoundRecorder();
	SoundRecorder(const SoundRecorder&) = delete;
	SoundRecorder& operator=(const SoundRecorder&) = delete;

	/// What is heard during a frame. Call it once after each. Throws like the constructor.
	void Take(float seconds);

private:
	struct CloseFile
	{
		void operator()(std::FILE* file) const { std::fclose(file); }
	};

	std::unique_ptr<std::FILE, CloseFile> _file;
	int _card = -1, _door = -1; // both ends of the pipe
	double _owed = 0;           // samples
};
