/*
 * Stands in for the sound card: each Start adds an entry to a list the test holds, and the voice
 * it returns keeps that entry up to date until it is destroyed.
 */
#pragma once

#include "engine/audio/AudioOutput.h"

#include <string>
#include <vector>

/// Writes down what would be heard, for tests.
///	RecordingOutput::Record heard;
///	world.Get<Audio>().SetOutput(std::make_unique<RecordingOutput>(heard));
class RecordingOutput : public AudioOutput
{
public:
	struct Played
	{
		std::string clip;
		float time; // where in the clip it began
		bool loops;
		float volume; // as it is now
		bool isPaused = false;
		bool hasEnded = false;
	};
	using Record = std::vector<std::shared_ptr<Played>>;

	explicit RecordingOutput(Record& record) : _record(record) {}

	void Prepare(const AudioClipPtr& /*clip*/) override {}
	std::unique_ptr<Voice> Start(const AudioClipPtr& clip, float time, bool loops, float volume) override
	{
		// A sound whose loop is switched while it plays gets a new voice, and so a second entry.
		_record.push_back(std::make_shared<Played>(Played{ clip->Name(), time, loops, volume }));
		return std::make_unique<RecordedVoice>(_record.back());
	}

private:
	struct RecordedVoice : Voice
	{
		explicit RecordedVoice(std::shared_ptr<Played> record) : played(std::move(record)) {}
		// The entry is shared and outlives the voice, so a test can still read it.
		~RecordedVoice() override { played->hasEnded = true; }
		void SetVolume(float volume) override { played->volume = volume; }
		void SetPaused(bool paused) override { played->isPaused = paused; }
		std::shared_ptr<Played> played;
	};

	// Must live as long as this output.
	Record& _record;
};
