#pragma once

#include <memory>
#include <string>

/// A sound as it lies in its Ogg Vorbis file. Its length is known without any sound card.
class AudioClip
{
public:
	/// A damaged file costs one logged line with the name and is a clip of no length that plays nothing.
	AudioClip(std::string name, std::string file);

	const std::string& Name() const { return _name; }
	/// Seconds.
	float Length() const { return _length; }
	const std::string& File() const { return _file; }

private:
	std::string _name;
	std::string _file;
	float _length = 0;

public:
	/// Whatever the output makes of the file. Last, so first destroyed: it may still be reading the file.
	mutable std::shared_ptr<void> decoded;
};

using AudioClipPtr = std::shared_ptr<const AudioClip>;
