#pragma once

#include "engine/audio/Audio.h"

/// Something that sounds: music, a voice, a place where effects play over each other.
class AudioSource : public Component
{
public:
	FIELDS(AudioSource, file, group, loop, volume, mute, playsAtOnce)

	// What it plays next

	void SetClip(AudioClipPtr clip);
	/// The clip of `file` unless another one was set; null without either.
	const AudioClipPtr& Clip();
	void SetGroup(AudioGroup* group) { _group = group; }
	AudioGroup* Group();

	std::string file;
	std::string group; // path, used until SetGroup
	bool loop = false; // taken away while it plays: the present round is the last
	float volume = 1;
	bool mute = false;
	bool playsAtOnce = false; // whenever it is activated

	// Playing

	/// Its clip from the start, or from somewhere inside.
	void Play(float fromSeconds = 0);
	/// Over whatever else plays here.
	void PlayOnce(AudioClipPtr clip, float loudness = 1);
	/// Everything that plays here.
	void Stop();
	void Pause() { _paused = true; }
	void Resume() { _paused = false; }
	bool IsPaused() const { return _paused; }
	/// Also true while it is paused.
	bool IsPlaying() const;
	/// Seconds into its clip; 0 when that does not play.
	float Time() const;

	/// Changes the volume evenly. A new fade takes the place of an old one.
	void FadeTo(float volume, float seconds, bool realTime = false);
	/// Fades to silence, stops, and has its old volume again.
	void FadeOut(float seconds, bool realTime = false);
	bool IsFading() const { return _fade.seconds > 0; }

protected:
	void OnActivated() override;
	void OnDeactivated() override;

private:
	friend class Audio;

	struct Sound
	{
		AudioClipPtr clip;
		bool isMain; // the source's own clip, not a single sound over it
		float loudness = 1;
		float time = 0;
		std::unique_ptr<AudioOutput::Voice> voice;
		bool loops = false; // as the voice was told
		bool isPaused = false;
	};
	struct Fade
	{
		float from = 0, to = 0, seconds = 0, passed = 0;
		bool realTime = false;
		bool stops = false;
	};

	void Update(float gameSeconds, float realSeconds);
	void UpdateFade(float gameSeconds, float realSeconds);
	void UpdateVoice(Sound& sound);
	float Loudness(const Sound& sound);

	AudioClipPtr _clip;
	AudioGroup* _group = nullptr;
	std::vector<Sound> _sounds;
	Fade _fade;
	bool _paused = false;
};
