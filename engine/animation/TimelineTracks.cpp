#include "engine/animation/TimelineTracks.h"

#include "engine/animation/AnimationController.h"
#include "engine/animation/Rig.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/animation/VirtualCamera.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Log.h"

#include <cmath>

namespace
{

struct AnimationStretch
{
	FIELDS(AnimationStretch, play, file)

	std::string play; // name of the clip
	std::string file; // the .anim file that has it; else the timeline itself or the bound figure's controller
	Rig::Binding binding;
	bool isMissing = false;
};

/// Moves an object by clips. Between them it stays as the last one left it.
class AnimationTrack : public TimelineTrackOf<AnimationStretch>
{
	void Mix(std::span<Input> inputs, float time, bool /*playing*/) override
	{
		if (BoundObject() == nullptr)
			return;
		if (_rig == nullptr)
			_rig = std::make_unique<Rig>(*BoundObject());
		float total = 0;
		Input* last = nullptr; // the latest that is over
		for (Input& input : inputs)
		{
			Prepare(input.clip);
			total += input.weight;
			if (input.stretch->End() <= time)
				last = &input;
		}
		if (total == 0 && last != nullptr)
		{
			last->weight = total = 1;
			last->time = last->stretch->LocalTime(last->stretch->End());
		}
		if (total > 0)
			Blend(inputs, std::min(total, 1.0f));
	}

	void Prepare(AnimationStretch& stretch)
	{
		if (stretch.binding.clip != nullptr || stretch.isMissing)
			return;
		if (const ClipPtr clip = FindClip(stretch))
			stretch.binding = _rig->Bind(clip);
		else
		{
			stretch.isMissing = true;
			Log::Warning("Track '" + Name() + "' of the timeline on '" + Player().Owner().Path() + "' has no clip '" +
				stretch.play + "'.");
		}
	}

	ClipPtr FindClip(const AnimationStretch& stretch) const
	{
		const auto find = [&](const std::vector<ClipPtr>& clips) -> ClipPtr {
			for (const ClipPtr& clip : clips)
				if (clip->name == stretch.play)
					return clip;
			return nullptr;
		};
		if (!stretch.file.empty())
			return find(Player().GetWorld().Get<Animation>().Clips(stretch.file));
		if (const ClipPtr clip = find(Player().GetTimeline()->clips))
			return clip;
		const AnimationController* controller = BoundObject()->FindInTree<AnimationController>(true);
		return controller != nullptr && controller->GetController() != nullptr ? find(controller->GetController()->clips)
																			   : nullptr;
	}

	void Blend(std::span<Input> inputs, float total)
	{
		// What no clip covers comes from the object as it stands: a fade begins where its controller has it.
		Pose pose = _rig->Present();
		float sum = 0;
		for (const Input& input : inputs)
		{
			const ClipPtr& clip = input.clip.binding.clip;
			if (input.weight <= 0 || clip == nullptr)
				continue;
			Pose next = pose;
			_rig->Sample(
				input.clip.binding, clip->loops && clip->length > 0 ? std::fmod(input.time, clip->length) : input.time, next);
			// The first one is laid over the object for all of them; each further one takes its share from those before it.
			const float share = sum == 0 ? total : input.weight / (sum + input.weight);
			_rig->Blend(pose, next, share);
			sum += input.weight;
		}
		if (sum > 0)
			_rig->Apply(pose);
	}

	std::unique_ptr<Rig> _rig;
};

struct ActivationStretch
{
	static std::span<const Field> ReflectedFields() { return {}; }
};

/// Its object is active inside the clips and inactive outside.
class ActivationTrack : public TimelineTrackOf<ActivationStretch>
{
	void Mix(std::span<Input> inputs, float /*time*/, bool /*playing*/) override
	{
		bool active = false;
		for (const Input& input : inputs)
			active |= input.weight > 0;
		if (Object* object = BoundObject(); object != nullptr && object->IsActiveSelf() != active)
			object->SetActive(active);
	}
};

struct SoundStretch
{
	FIELDS(SoundStretch, sound, volume)

	std::string sound;
	float volume = 1;
	bool isHeard = false;
};

/// Plays sounds over the bound source.
class AudioTrack : public TimelineTrackOf<SoundStretch>
{
	void Mix(std::span<Input> inputs, float /*time*/, bool playing) override
	{
		AudioSource* source = Bound<AudioSource>();
		for (Input& input : inputs)
		{
			const bool inside = input.weight > 0;
			if (playing && source != nullptr && inside && !input.clip.isHeard)
				source->PlayOnce(source->GetWorld().Get<Audio>().Load(input.clip.sound), input.clip.volume);
			input.clip.isHeard = inside && (playing || input.clip.isHeard);
		}
	}
	void OnPaused(bool paused) override
	{
		if (AudioSource* source = Bound<AudioSource>())
			paused ? source->Pause() : source->Resume();
	}
};

struct CameraStretch
{
	FIELDS(CameraStretch, camera)

	std::string camera; // path of the virtual camera below the timeline's object
};

/// Chooses the virtual camera. Bound to nothing, it uses the brain of the main camera.
class CameraTrack : public TimelineTrackOf<CameraStretch>
{
	void Mix(std::span<Input> inputs, float /*time*/, bool /*playing*/) override
	{
		CameraBrain* brain = Bound<CameraBrain>();
		if (brain == nullptr)
			brain = Player().GetWorld().FindFirst<CameraBrain>();
		VirtualCamera* chosen[2] = {};
		float weights[2] = {};
		int count = 0;
		for (const Input& input : inputs)
			if (input.weight > 0 && count < 2)
				if (const Object* object = Player().Owner().FindChild(input.clip.camera))
				{
					chosen[count] = object->Find<VirtualCamera>();
					weights[count++] = input.weight;
				}
		if (brain != nullptr && chosen[0] != nullptr)
			brain->Choose(chosen[0], chosen[1], chosen[1] != nullptr ? weights[1] / (weights[0] + weights[1]) : 0);
	}
};

} // namespace

void EnterTimelineTracks()
{
	static const TimelineKind kinds[] = { TimelineKind::Of<AnimationTrack>("animation"),
		TimelineKind::Of<ActivationTrack>("activation"), TimelineKind::Of<AudioTrack>("audio"),
		TimelineKind::Of<CameraTrack>("camera") };
	static_cast<void>(kinds);
}
