#include "engine/widget/VideoPlayer.h"

#include "engine/core/Log.h"
#include "engine/widget/UIKit.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

void VideoPlayer::Open()
{
	if (_openFile == file)
		return;
	_openFile = file;
	_video = nullptr;
	_time = 0;
	try
	{
		std::optional<std::string> bytes = GetWorld().Get<UIKit>().ReadContent(file);
		if (!bytes)
			throw std::runtime_error("There is no such film.");
		_video = std::make_unique<Video>(std::move(*bytes));
		_texture = std::make_shared<Texture>(_video->Width(), _video->Height());
	}
	catch (const std::exception& error)
	{
		Log::Error(file + ": " + error.what());
	}
}

void VideoPlayer::Play()
{
	Open();
	Picture* shown = screen != nullptr ? screen : Owner().Find<Picture>();
	if (_video == nullptr || shown == nullptr || !IsActive())
		return;
	_isPlaying = true;
	_video->ShowAt(_time, *_texture);
	if (shown->GetTexture() != _texture)
		shown->SetTexture(_texture);
}

void VideoPlayer::Stop()
{
	_isPlaying = false;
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
	// After a hiccup it goes on where it was: catching up would cause the next one.
	_time += std::min(GetWorld().RealFrameTime(), 0.1f);
	if (_video->ShowAt(_time, *_texture))
		return;
	Stop();
	if (loops)
		Play();
}
