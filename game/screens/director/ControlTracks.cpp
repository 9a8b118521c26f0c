// Timeline tracks that drive the game's services. The battle adds <unit>, in UnitCtrlTrack.cpp.
//
//	<sound name="Music"> <clip start="0" length="8" SndType="BGM" kAudioClip="Sound/BGM/title.ogg"/> </sound>
//	<caption name="Words"> <clip start="1" length="2" kCaptionKey="Prologue_1"/> </caption>
//	<volume name="Glow" target="Look"> <clip start="2" length="1" fadeOut="0.5" Intensity="2" TintColor="000000"/> </volume>

#include "engine/animation/TimelinePlayer.h"
#include "engine/core/Log.h"
#include "engine/render/PostEffects.h"
#include "game/base/Application.h"
#include "game/screens/CommonUIManager.h"
#include "game/services/ResourceMgr.h"
#include "game/services/SoundManager.h"

namespace
{

/// A track whose clips switch something on when they are entered, and off when they are left or the play is cut short.
template <class Clip>
class SwitchingTrack : public TimelineTrackOf<Clip>
{
protected:
	using typename TimelineTrackOf<Clip>::Input;

	virtual void Enter(const Clip& clip) = 0;
	virtual void Leave(const Clip& clip) = 0;

	void Mix(std::span<Input> inputs, float /*time*/, bool /*playing*/) override
	{
		// Leaving comes first: of two clips that touch, the old one must not switch the new one off.
		for (Input& input : inputs)
			if (input.weight <= 0 && std::exchange(input.clip.bPlayFlag, false))
				Leave(input.clip);
		for (Input& input : inputs)
			if (input.weight > 0 && !std::exchange(input.clip.bPlayFlag, true))
				Enter(input.clip);
	}
	void OnStopped() override
	{
		for (Input& input : this->Inputs())
			if (std::exchange(input.clip.bPlayFlag, false))
				Leave(input.clip);
	}
};

struct SoundPlayCtrlClip
{
	FIELDS(SoundPlayCtrlClip, SndType, kAudioClip)

	eSndType SndType = eSndType::NONE;
	std::string kAudioClip; // address
	bool bPlayFlag = false;
};

class SoundPlayCtrlTrack : public SwitchingTrack<SoundPlayCtrlClip>
{
	void Mix(std::span<Input> inputs, float time, bool playing) override
	{
		if (playing)
			SwitchingTrack::Mix(inputs, time, playing);
	}
	void Enter(const SoundPlayCtrlClip& clip) override
	{
		if (clip.SndType == eSndType::NONE)
			return;
		const AudioClipPtr sound =
			ResourceMgr::Instance().LoadAsset<AudioClip>(clip.kAudioClip, Application::Instance().ResType());
		if (!sound)
			Log::Error("There is no sound '" + clip.kAudioClip + "' for the track '" + Name() + "'.");
		else if (clip.SndType == eSndType::BGM)
			SoundManager::Instance().PlayBGM(sound);
		else
			SoundManager::Instance().PlaySnd(clip.SndType, sound);
	}
	void Leave(const SoundPlayCtrlClip& clip) override
	{
		if (SoundManager* sounds = SoundManager::Find(); sounds != nullptr && clip.SndType == eSndType::BGM)
			sounds->StopSnd(eSndType::BGM, eAudioMixerType::NONE);
	}
};

struct CaptionCtrlClip
{
	FIELDS(CaptionCtrlClip, kCaptionKey)

	std::string kCaptionKey;
	bool bPlayFlag = false;
};

class CaptionCtrlTrack : public SwitchingTrack<CaptionCtrlClip>
{
	void Enter(const CaptionCtrlClip& clip) override { CommonUIManager::Instance().ShowCaption(clip.kCaptionKey); }
	void Leave(const CaptionCtrlClip&) override
	{
		if (CommonUIManager* overlays = CommonUIManager::Find())
			overlays->HideCaption();
	}
};

struct VolumeCtrlClip
{
	FIELDS(VolumeCtrlClip, Intensity, TintColor)

	float Intensity = 0;
	Color TintColor; // added to white
};

/// Blends the bloom of the bound PostEffects. Between clips it stays as it was left.
class VolumeCtrlTrack : public TimelineTrackOf<VolumeCtrlClip>
{
	void Mix(std::span<Input> inputs, float /*time*/, bool /*playing*/) override
	{
		float total = 0, intensity = 0;
		Vec4 tint(1);
		for (const Input& input : inputs)
		{
			const Color& color = input.clip.TintColor;
			total += input.weight;
			intensity += input.weight * input.clip.Intensity;
			tint += input.weight * Vec4(color.r, color.g, color.b, color.a);
		}
		PostEffects* volume = Bound<PostEffects>();
		if (volume == nullptr || total <= 0)
			return;
		volume->bloomIntensity = 1 - total + intensity;
		volume->bloomTint = { tint.x, tint.y, tint.z, tint.w };
		volume->overridesIntensity = volume->overridesTint = volume->overridesThreshold = true;
	}
};

[[maybe_unused]] const TimelineKind kKinds[] = { TimelineKind::Of<SoundPlayCtrlTrack>("sound"),
	TimelineKind::Of<CaptionCtrlTrack>("caption"), TimelineKind::Of<VolumeCtrlTrack>("volume") };

} // namespace
