/*
 * Plays a film by moving _time on in each frame and having the Video paint that moment into a
 * texture, which the picture widget shows. Play opens the file when it has changed, Pause keeps
 * the time, and Stop goes back to zero.
 */
#include "engine/widget/VideoPlayer.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Log.h"
#include "engine/widget/UIKit.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

void VideoPlayer::Open()
{
	if (_openFile == file)
		return;
	// Noted before loading, so that a film that fails is not read and logged again at each Play
	// until `file` changes.
	_openFile = file;
	_video = nullptr;
	_sound = nullptr;
	_time = 0;
	try
	{
		std::optional<std::string> bytes = GetWorld().Get<UIKit>().ReadContent(file);
		if (!bytes)
			throw std::runtime_error("There is no such film.");
		_video = std::make_unique<Video>(std::move(*bytes));
		_texture = std::make_shared<Texture>(_video->Width(), _video->Height());
		if (std::string sound = _video->Sound(); !sound.empty())
			_sound = GetWorld().Get<Audio>().MakeClip(file, std::move(sound));
	}
	catch (const std::exception& error)
	{
		Log::Error(file + ": " + error.what());
	}
}

AudioSource* VideoPlayer::Source() const { return _sound != nullptr ? Owner().Find<AudioSource>() : nullptr; }

void VideoPlayer::Play()
{
	if (_isPlaying && _openFile == file)
		return;
	Open();
	Picture* shown = screen != nullptr ? screen : Owner().Find<Picture>();
	if (_video == nullptr || shown == nullptr || !IsActive())
		return;
	_isPlaying = true;
	_video->ShowAt(_time, *_texture);
	if (shown->GetTexture() != _texture)
		shown->SetTexture(_texture);
	if (AudioSource* source = Source())
	{
		source->SetClip(_sound);
		source->Play(static_cast<float>(_time));
	}
}

void VideoPlayer::Pause()
{
	_isPlaying = false;
	if (AudioSource* source = Source())
		source->Stop();
}

void VideoPlayer::Stop()
{
	Pause();
	if (std::exchange(_time, 0) > 0)
		_video->Rewind();
}

void VideoPlayer::OnActivated()
{
	if (playsAtOnce)
		Play();
}

void VideoPlayer::OnFrame()
{
	if (!_isPlaying)
		return;
	// The ear notices a pause that the eye forgives, so the sound leads. A silent film goes on where it was after a hiccup:
	// catching up would cause the next one.
	const AudioSource* source = Source();
	// The sound's time counts only when it is ahead, so the film never runs backwards. Otherwise a
	// frame adds 0.1 seconds at most, even if it took 0.5.
	_time = source != nullptr && source->Time() > _time ? source->Time() : _time + std::min(GetWorld().RealFrameTime(), 0.1f);
	if (_video->ShowAt(_time, *_texture))
		return;
	// Stop has to come first: it clears _isPlaying, without which Play would return at once, and
	// sets the time to zero.
	Stop();
	if (loops)
		Play();
}
