#pragma once

#include "engine/audio/AudioClip.h"

#include <memory>

/// Makes sounds heard. Who plays what, and for how long, is known to Audio alone, so a game without a sound card runs
/// exactly like one with it.
class AudioOutput
{
public:
	/// One playing sound.
	class Voice
	{
	public:
		virtual ~Voice() = default; // ends it
		/// 0 to 1.
		virtual void SetVolume(float volume) = 0;
		virtual void SetPaused(bool paused) = 0;
	};

	virtual ~AudioOutput() = default;
	/// Makes a clip ready, so that it starts without delay.
	virtual void Prepare(const AudioClipPtr& clip) = 0;
	/// Null when it cannot be heard, or not yet: then it is asked for again, with the time that has passed meanwhile.
	virtual std::unique_ptr<Voice> Start(const AudioClipPtr& clip, float time, bool loops, float volume) = 0;
	/// Whether headphones or the like have come or gone since the last call.
	virtual bool TakeDeviceChange() { return false; }
};

/// Plays through the sound card. Null where there is no card.
std::unique_ptr<AudioOutput> OpenSoundCard();
