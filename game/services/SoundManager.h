/// All that the game lets be heard: one source for each kind of sound, the player's volumes, and music that fades.
///
///     SoundManager::Instance().PlayUISnd(20);          by number in the sound table
///     SoundManager::Instance().PlayUIBgmByTID(1000);
///
/// A sound that is missing, or that comes too late because another one was asked for meanwhile, is not heard.
#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/scene/Singleton.h"
#include "game/base/UISounds.h"
#include "game/core/SceneParts.h"
#include "game/tables/SoundTable.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

struct sUserSoundData
{
	bool isSndOn = true;
	float volume = 1; // 0 to 1
};

/// A sound that is known by name.
struct sSoundInfo
{
	std::string name;
	AudioClipPtr clip; // none until it has been loaded
	eAudioMixerType mixerType = eAudioMixerType::NONE;
};

class SoundManager : public MonoSingleton<SoundManager>, public UISounds, public LeavesScene
{
	COMPONENT(SoundManager)

public:
	using MonoSingleton<SoundManager>::Instance;
	SoundManager();
	~SoundManager() override;

	/// Once; later calls do nothing.
	void Init();
	/// The numbers of sounds, once they have been downloaded.
	Task LoadTable();

	// Volumes ------------------------------------------------------------------------------------------------------------

	/// Heard at once, and not stored: that is up to the options.
	void SetAudioVolume(eSndType type, float volume, bool isSndOn);
	/// Back to the player's choice, after something else has changed the sources.
	void SetSaveAudioSoundData(eSndType type);
	/// With that of Master; 0 when either is off.
	float GetVolume(eSndType type) const;
	void SetDefaultAudioVolume(eSndType type);

	// Ways to be heard ---------------------------------------------------------------------------------------------------

	/// By the folder of the clip; the given one for all others.
	static eAudioMixerType GetPathToMixerType(std::string_view path, eAudioMixerType baseMixerType);
	/// None when the mixer has no such group.
	AudioGroup* GetAudioMixer(eAudioMixerType type) const;
	const std::map<eAudioMixerType, AudioGroup*>& AudioMixerDic() const { return _groups; }
	/// None before Init, and for kinds that have no source of their own.
	AudioSource* GetAudioSource(eSndType sndType, eAudioMixerType mixerType);

	// Sounds -------------------------------------------------------------------------------------------------------------

	/// A new load takes the place of one that is under way for the same channel.
	void LoadAudioClip(std::string path, eAudioMixerType channel, std::function<void(const AudioClipPtr&)> loaded);
	void AddAudioClipDic(const std::string& name, const std::string& path, eAudioMixerType baseMixerType);
	void PlaySnd(eSndType soundType, std::string_view name);
	void PlaySnd(
		eSndType soundType, const AudioClipPtr& clip, eAudioMixerType mixerType = eAudioMixerType::NONE, float delay = 0);
	void PlayUISnd(int tid) override;
	void StopSnd(eSndType sndType, eAudioMixerType mixerType);
	/// A loop that lies below everything else, in place of the one before. Without an address, silence.
	void PlayAmbience(const std::string& address);
	const std::string& Ambience() const { return _ambience; }

	// Music: new music, or a new stop, ends a fade that is still running -----------------------------------------------------

	void PlayUIBgmByTID(int tid) { PlayUIBgmByTIDFadeIn(tid, 0); }
	void PlayUIBgmByTIDFadeIn(int tid, float duration);
	/// By its path below "Sound/".
	void PlayBattleBgm(const std::string& path, bool isFadeIn);
	void PlayBGM(const AudioClipPtr& clip) { PlayBGMFadeIn(clip, 0); }
	void PlayBGMFadeIn(const AudioClipPtr& clip, float duration) { StartMusic(clip, eAudioMixerType::Master_BGM_UI, duration); }
	void StopBgm(bool isFadeOut);
	void PauseBgm();
	void ResumeBgm();
	/// The music that follows the next one to fade out.
	void RegisFadeOutAftertNextBGM(int tid, bool isFadeIn);

protected:
	void OnTeardown() override;
	/// The title's music goes on from whatever was heard before.
	void OnLeaveScene(eSceneType next) override;

private:
	void MakeSources();
	void LoadUserSoundData();
	void InitMixer();
	void Apply(eAudioMixerType source, eSndType type);
	const SoundRow* FindSound(int tid) const;
	void StartMusic(const AudioClipPtr& clip, eAudioMixerType group, float fadeIn);
	Task FadeOutMusic();
	void InterruptFadeOut();

	bool _isInit = false;
	std::shared_ptr<const SoundTable> _table;
	std::map<eAudioMixerType, AudioSource*> _sources;
	std::map<eAudioMixerType, AudioGroup*> _groups;
	std::map<eSndType, sUserSoundData> _userData;
	std::map<std::string, sSoundInfo, std::less<>> _named;
	std::string _ambience; // address
	int _bgmID = 0;
	int _nextBGMTID = 0;
	bool _nextBGMFadeIn = false;
	std::map<eAudioMixerType, TaskSlot> _loads; // by channel
	TaskSlot _fadeOut;
};
