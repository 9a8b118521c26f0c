#pragma once

#include "engine/audio/AudioOutput.h"
#include "engine/scene/World.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

class AudioSource;

/// A mixer group: its sources share one volume. Groups form a tree, and each is as loud as all above it allow.
struct AudioGroup
{
	std::string path; // "Master/SE/UI"
	AudioGroup* parent = nullptr;
	float decibels = 0; // 0 changes nothing, -80 is silence

	/// Factor of the loudness, with that of the groups above.
	float Gain() const;
};

/// All that is heard. Sounds play and end in the same way whether or not there is a sound card.
class Audio : public Service
{
public:
	/// Gives the clip with an address, or null.
	using Loader = std::function<AudioClipPtr(const std::string& address)>;

	explicit Audio(World& world);
	~Audio() override;

	/// Looks for a sound card; without one the game goes on in silence. Tests hand in an output of their own.
	void Open();
	void SetOutput(std::unique_ptr<AudioOutput> output);
	/// Called when headphones or the like have come or gone.
	std::function<void()> onOutputChanged;
	/// Starts the output anew; what plays goes on where it was.
	void ResetOutput();

	// Clips

	/// Where sounds come from that templates and timelines name.
	void SetLoader(Loader loader);
	/// Null, after one logged line, when there is no such sound.
	AudioClipPtr Load(const std::string& address) const;
	/// Of the bytes of an Ogg Vorbis file, ready to be heard.
	std::shared_ptr<AudioClip> MakeClip(std::string name, std::string file);

	// Groups

	/// Makes the group with all above it when they are missing.
	AudioGroup& MakeGroup(const std::string& path);
	/// The first whose path is this or ends with it; null when there is none.
	AudioGroup* FindGroup(std::string_view path);
	/// By the last name of the path: "BGM" for "Master/BGM". False when there is no such group.
	bool SetDecibels(std::string_view group, float decibels);

	void Run(ePhase phase) override;

private:
	friend class AudioSource;

	World& _world;
	std::unique_ptr<AudioOutput> _output;
	Loader _loader;
	std::vector<std::weak_ptr<AudioClip>> _clips;
	std::vector<std::unique_ptr<AudioGroup>> _groups;
	std::vector<AudioSource*> _sources;
};
