/*
 * Holds the sound output, the tree of mixer groups and the clips it has made, and updates the
 * sources in each run. A change of output first takes voices and decoded sound away from sources
 * and clips. The clips are held weakly, so this list keeps none of them alive.
 */
#include "engine/audio/Audio.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Log.h"

#include <cmath>

float AudioGroup::Gain() const
{
	// Every 20 decibels are a factor of ten: -20 gives 0.1. At -80 the formula would still give
	// 0.0001, so silence is a case of its own.
	const float own = decibels <= -80 ? 0 : std::pow(10.0f, decibels / 20);
	return parent != nullptr ? own * parent->Gain() : own;
}

Audio::Audio(World& world) : _world(world) { world.Enter(ePhase::Tasks, *this); }

Audio::~Audio() { SetOutput(nullptr); }

void Audio::SetLoader(Loader loader) { _loader = std::move(loader); }

void Audio::Open() { SetOutput(OpenSoundCard()); }

void Audio::ResetOutput()
{
	SetOutput(nullptr); // while the old one is open, the new one would only be the same card again
	Open();
}

void Audio::SetOutput(std::unique_ptr<AudioOutput> output)
{
	// Voices end before the output that they belong to; the next frame starts them on the new one.
	for (AudioSource* source : _sources)
		for (AudioSource::Sound& sound : source->_sounds)
			sound.voice = nullptr;
	for (const std::weak_ptr<AudioClip>& known : _clips)
		if (const std::shared_ptr<AudioClip> clip = known.lock())
			clip->decoded = nullptr;
	_output = nullptr;
	_output = std::move(output);
}

AudioClipPtr Audio::Load(const std::string& address) const
{
	const AudioClipPtr clip = _loader ? _loader(address) : nullptr;
	if (clip == nullptr)
		Log::Error("There is no sound '" + address + "'.");
	return clip;
}

std::shared_ptr<AudioClip> Audio::MakeClip(std::string name, std::string file)
{
	const std::shared_ptr<AudioClip> clip = std::make_shared<AudioClip>(std::move(name), std::move(file));
	// Clears out clips that have ended, so that the list does not grow with each new one.
	std::erase_if(_clips, [](const std::weak_ptr<AudioClip>& known) { return known.expired(); });
	_clips.push_back(clip);
	if (_output != nullptr)
		_output->Prepare(clip);
	return clip;
}

AudioGroup& Audio::MakeGroup(const std::string& path)
{
	for (const auto& group : _groups)
		if (group->path == path)
			return *group;
	const std::size_t slash = path.rfind('/');
	// "Master/SE/UI" first makes "Master/SE", which makes "Master". The groups lie behind
	// unique_ptr, so pointers to parents stay valid while the list grows.
	AudioGroup* parent = slash != std::string::npos ? &MakeGroup(path.substr(0, slash)) : nullptr;
	_groups.push_back(std::make_unique<AudioGroup>(AudioGroup{ path, parent }));
	return *_groups.back();
}

AudioGroup* Audio::FindGroup(std::string_view path)
{
	for (const auto& group : _groups)
	{
		const std::string_view known = group->path;
		// "BGM" fits "Master/BGM" but not "Master/OldBGM", as a slash must stand before it. Equal
		// sizes are tested first, since there is no character before the start.
		if (known.ends_with(path) && (known.size() == path.size() || known[known.size() - path.size() - 1] == '/'))
			return group.get();
	}
	return nullptr;
}

bool Audio::SetDecibels(std::string_view name, float decibels)
{
	AudioGroup* group = FindGroup(name);
	if (group != nullptr)
		group->decibels = decibels;
	return group != nullptr;
}

void Audio::Run(ePhase /*phase*/)
{
	// Comes before the updates, so that they already meet a new output if the handler sets one.
	if (_output != nullptr && _output->TakeDeviceChange() && onOutputChanged)
		onOutputChanged();
	for (AudioSource* source : _sources)
		source->Update(_world.FrameTime(), _world.RealFrameTime());
}
