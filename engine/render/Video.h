#pragma once

#include "engine/render/Texture.h"

#include <memory>
#include <string>

/// A film, read from an Ogg Theora file. It runs forward only, and starts anew.
class Video
{
public:
	/// Throws a std::runtime_error when the file is something else.
	explicit Video(std::string file);
	~Video();

	int Width() const;
	int Height() const;
	/// Puts the picture of that moment into a texture of the film's size. False when the film is over; its last picture stays.
	bool ShowAt(double seconds, Texture& texture);
	void Rewind();
	/// What is heard with it, as an Ogg Vorbis file of its own. Empty for a silent film.
	std::string Sound() const;

private:
	class Decoder;

	std::string _file;
	std::unique_ptr<Decoder> _decoder;
	bool _isNew = true; // the present picture has not been shown yet
};
