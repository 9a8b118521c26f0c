/*
 * Keeps a list of the sounds at one source and counts their time itself, with or without an
 * output. Play and PlayOnce add to the list and ask for a voice at once; Update then moves the
 * fade and the times on, brings each voice up to date and drops what has reached its length. A
 * voice is only the audible side of an entry, so one that was refused is asked for again at the
 * time reached by then. While active, a source stands in Audio's list, where PlayOnce looks for
 * copies.
 */
#include "engine/audio/AudioSource.h"

#include <algorithm>
#include <cmath>

bool AudioSource::IsPlaying() const { return !_sounds.empty(); }

void AudioSource::SetClip(AudioClipPtr clip) { _clip = std::move(clip); }

const AudioClipPtr& AudioSource::Clip()
{
	if (_clip == nullptr && !file.empty())
		_clip = GetWorld().Get<Audio>().Load(file);
	return _clip;
}

AudioGroup* AudioSource::Group()
{
	if (_group == nullptr && !group.empty())
		_group = GetWorld().Get<Audio>().FindGroup(group);
	return _group;
}

float AudioSource::Loudness(const Sound& sound)
{
	const AudioGroup* own = Group();
	return mute ? 0 : volume * sound.loudness * (own != nullptr ? own->Gain() : 1);
}

void AudioSource::Play(float fromSeconds)
{
	// Only the former main sound ends, so there is at most one; single sounds play on.
	std::erase_if(_sounds, [](const Sound& sound) { return sound.isMain; });
	_paused = false;
	if (Clip() == nullptr || !IsActive())
		return;
	_sounds.push_back({ _clip, true, 1, std::max(fromSeconds, 0.0f) });
	UpdateVoice(_sounds.back());
}

void AudioSource::PlayOnce(AudioClipPtr clip, float loudness)
{
	if (clip == nullptr || !IsActive())
		return;
	// A blow on four pupils is one sound. Copies that start together are no richer, only so loud that they clip.
	constexpr float kMoment = 0.05f;
	for (const AudioSource* source : GetWorld().Get<Audio>()._sources)
		for (const Sound& sound : source->_sounds)
			if (!sound.isMain && sound.time < kMoment && sound.clip->Name() == clip->Name())
				return;
	// Ten levels gained in a second are ten copies of one jingle. The newest two are heard.
	const auto isCopy = [&](const Sound& sound) { return !sound.isMain && sound.clip->Name() == clip->Name(); };
	// New ones are added at the end, so the first one found is the oldest.
	if (std::count_if(_sounds.begin(), _sounds.end(), isCopy) > 1)
		_sounds.erase(std::find_if(_sounds.begin(), _sounds.end(), isCopy));
	_sounds.push_back({ std::move(clip), false, loudness });
	UpdateVoice(_sounds.back());
}

void AudioSource::Stop()
{
	_sounds.clear();
	_paused = false;
	// Cut short, a FadeOut still gives the old volume back; a plain FadeTo runs on.
	if (_fade.stops)
	{
		volume = _fade.from;
		_fade = {};
	}
}

float AudioSource::Time() const
{
	for (const Sound& sound : _sounds)
		if (sound.isMain)
			return sound.time;
	return 0;
}

void AudioSource::FadeTo(float target, float seconds, bool realTime)
{
	_fade = {};
	if (seconds <= 0)
		volume = target;
	else
		_fade = { volume, target, seconds, 0, realTime, false };
}

void AudioSource::FadeOut(float seconds, bool realTime)
{
	FadeTo(0, seconds, realTime);
	if (IsFading())
		_fade.stops = true;
	else
		Stop();
}

void AudioSource::UpdateFade(float gameSeconds, float realSeconds)
{
	if (!IsFading())
		return;
	_fade.passed += _fade.realTime ? realSeconds : gameSeconds;
	volume = Blend(_fade.from, _fade.to, _fade.passed / _fade.seconds);
	if (_fade.passed < _fade.seconds)
		return;
	// Stop takes the old volume from the fade, so the fade is cleared after it.
	if (_fade.stops)
		Stop();
	_fade = {};
}

void AudioSource::UpdateVoice(Sound& sound)
{
	AudioOutput* output = GetWorld().Get<Audio>()._output.get();
	if (output == nullptr)
		return;
	const bool loops = sound.isMain && loop;
	// A voice cannot unlearn its loop: its last round is a new voice.
	if (sound.voice == nullptr || sound.loops != loops)
	{
		// The old voice must end before the new one is asked for, or the sound card's one music
		// stream would still be busy.
		sound.voice = nullptr;
		sound.voice = output->Start(sound.clip, sound.time, loops, Loudness(sound));
		sound.loops = loops;
		sound.isPaused = false;
		if (sound.voice == nullptr)
			return;
	}
	sound.voice->SetVolume(Loudness(sound));
	if (sound.isPaused != _paused)
		sound.voice->SetPaused(_paused);
	sound.isPaused = _paused;
}

void AudioSource::Update(float gameSeconds, float realSeconds)
{
	UpdateFade(gameSeconds, realSeconds);
	for (Sound& sound : _sounds)
	{
		if (!_paused)
			sound.time += realSeconds;
		const float length = sound.clip->Length();
		// 10.4 seconds into a clip of 10 become 0.4. A length of 0 would make the time NaN, which
		// never counts as ended.
		if (sound.isMain && loop && length > 0)
			sound.time = std::fmod(sound.time, length);
		if (sound.time < length)
			UpdateVoice(sound);
	}
	std::erase_if(_sounds, [](const Sound& sound) { return sound.time >= sound.clip->Length(); });
}

void AudioSource::OnActivated()
{
	GetWorld().Get<Audio>()._sources.push_back(this);
	if (playsAtOnce)
		Play();
}

void AudioSource::OnDeactivated()
{
	_sounds.clear();
	std::erase(GetWorld().Get<Audio>()._sources, this);
}
