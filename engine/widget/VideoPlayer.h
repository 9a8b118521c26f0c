#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/render/Video.h"
#include "engine/scene/Class.h"
#include "engine/scene/Object.h"
#include "engine/widget/Image.h"

class AudioSource;

/// Shows a film in a picture widget, in real time. It is heard through the AudioSource on the same object; without one it
/// stays silent. A film that is missing or damaged costs one logged line, and the picture stays as it is.
class VideoPlayer : public Component
{
	FIELDS(VideoPlayer, file, screen, loops, playsAtOnce)

public:
	std::string file;          // address of an .ogv file
	Picture* screen = nullptr; // null: the one on the same object
	bool loops = true;
	bool playsAtOnce = false; // whenever it is activated

	/// Goes on after a pause, else from the beginning.
	void Play();
	/// The present picture stays.
	void Pause();
	void Stop();
	bool IsPlaying() const { return _isPlaying; }
	float Time() const { return static_cast<float>(_time); }

private:
	void OnActivated() override;
	void OnDeactivated() override { Stop(); }
	void OnFrame() override;
	void Open();
	/// Null for silent films.
	AudioSource* Source() const;

	std::unique_ptr<Video> _video;
	AudioClipPtr _sound;
	TexturePtr _texture;
	std::string _openFile;
	double _time = 0;
	bool _isPlaying = false;
};
