/*
 * Plays a story's music, effects and voices on the sources that the SoundManager hands out, which
 * the rest of the game uses too. Begin remembers the scene's music and ambience; ResetSound
 * silences the story and can start both again. In between, a music or effect command cancels the
 * running fade of its source before it sets a volume, because a fade writes the volume anew in
 * each frame. A music command also stores the volume that later voices get.
 */
#include "game/story/StorySound.h"

#include "engine/asset/Assets.h"
#include "engine/core/Log.h"
#include "game/base/Application.h"
#include "game/base/Utility.h"
#include "game/services/ResourceMgr.h"
#include "game/services/SoundManager.h"
#include "game/story/StoryUnits.h"

static constexpr float kDefaultFade = 1;
static constexpr float kSceneMusicFade = 0.6f;

static AudioSource& SourceOf(eSndType type)
{
	return *SoundManager::Instance().GetAudioSource(
		type, type == eSndType::BGM ? eAudioMixerType::Master_BGM_UI : eAudioMixerType::Master_SE_UI);
}

// The factor is a share of the player's setting: 0.5 at a setting of 0.8 gives 0.4.
static void SetVolume(eSndType type, float factor)
{
	SourceOf(type).FadeTo(SoundManager::Instance().GetVolume(type) * Clamp01(factor), 0);
}

static AudioClipPtr LoadClip(const std::string& path)
{
	AudioClipPtr clip = ResourceMgr::Instance().LoadAsset<AudioClip>(path, Application::Instance().ResType());
	if (!clip)
		Log::Error("There is no sound '" + path + "'.");
	return clip;
}

// Stops before it loads, so a missing clip leaves silence and not the previous sound. Resume is
// needed because SetPaused may still hold the source, as when the backlog replays a voice.
static bool PlayOn(eSndType type, const std::string& path)
{
	AudioSource& source = SourceOf(type);
	source.Stop();
	const AudioClipPtr clip = LoadClip(path);
	if (!clip)
		return false;
	source.SetClip(clip);
	source.Resume();
	source.Play();
	return true;
}

void ReplayVoice(const std::string& path) { PlayOn(eSndType::Voice, path); }

void StorySound::Begin()
{
	AudioSource& music = SourceOf(eSndType::BGM);
	// Null when no music was playing; ResetSound then starts none.
	_sceneMusic = music.IsPlaying() ? music.Clip() : nullptr;
	music.Stop();
	_sceneAmbience = SoundManager::Instance().Ambience();
	SoundManager::Instance().PlayAmbience({});
	_voiceGoalVolume = 0;
}

void StorySound::EnterPlace(const std::string& background)
{
	const std::string address = "Sound/Fx/Battle/Ambience/" + std::string(GetNameFromPath(background)) + ".ogg";
	SoundManager::Instance().PlayAmbience(World::Current().Get<Assets>().Has(address) ? address : "");
}

void StorySound::ResetSound(bool resumesMusic)
{
	// Cancelled even when the game quits: a fade's next frame would ask for the SoundManager
	// again.
	_musicFade.Cancel();
	_effectFade.Cancel();
	const AudioClipPtr sceneMusic = std::exchange(_sceneMusic, nullptr);
	if (SoundManager::Find() == nullptr) // the game is quitting
		return;
	for (const eSndType type : { eSndType::BGM, eSndType::SE, eSndType::Voice })
	{
		AudioSource& source = SourceOf(type);
		source.Stop();
		// A popup may have left effects and voices paused.
		source.Resume();
		source.loop = type == eSndType::BGM;
	}
	SoundManager::Instance().SetSaveAudioSoundData(eSndType::Master);
	SoundManager::Instance().PlayAmbience(resumesMusic ? _sceneAmbience : "");
	if (resumesMusic && sceneMusic)
		SoundManager::Instance().PlayBGMFadeIn(sceneMusic, kSceneMusicFade);
}

bool StorySound::SetBGMData(const VN_BGM& command)
{
	_voiceGoalVolume = command.TalkVolume;
	if (command.Play)
	{
		const AudioClipPtr clip = LoadClip(command.SoundPath);
		// Leaves the present music and its fade as they are.
		if (!clip)
			return false;
		SoundManager::Instance().PlayBGM(clip); // which also ends the last scene's fade-out
		SourceOf(eSndType::BGM).loop = command.Loop;
	}
	_musicFade.Cancel();
	// FadeSound expects a share of the player's volume: with a setting of 0.8 and the source at
	// 0.2 the fade-out starts from 0.25. A setting of 0 must not become a divisor.
	const float loudest = SoundManager::Instance().GetVolume(eSndType::BGM);
	if (command.Type == eVNProduction::FADE_OUT) // from where it stands, or quiet music would jump up first
		_musicFade.Start(FadeSound(eSndType::BGM, loudest > 0 ? SourceOf(eSndType::BGM).volume / loudest : 0, 0, command.Time));
	else if (!command.Play)
		SourceOf(eSndType::BGM).Stop();
	else if (command.Type == eVNProduction::FADE_IN)
		_musicFade.Start(FadeSound(eSndType::BGM, 0, command.Volume, command.Time));
	else
		SetVolume(eSndType::BGM, command.Volume);
	return true;
}

bool StorySound::SetSEData(const VN_SE& command)
{
	_effectFade.Cancel();
	// A fade-out cut short has not reached the line that restores the volume.
	SetVolume(eSndType::SE, 1);
	_isEffectFadeDetached = command.IsDetached();
	if (command.Play && !PlayOn(eSndType::SE, command.SoundPath))
		return false;
	SourceOf(eSndType::SE).loop = command.Loop;
	if (command.Play && command.Type == eVNProduction::FADE_IN)
		_effectFade.Start(FadeSound(eSndType::SE, 0, command.Volume, command.Time));
	else if (!command.Play && command.Type == eVNProduction::FADE_OUT)
		_effectFade.Start(FadeSound(eSndType::SE, 1, 0, command.Time));
	else if (!command.Play)
		SourceOf(eSndType::SE).Stop();
	return true;
}

void StorySound::StopSE(const VN_SE& command)
{
	if (!_isEffectFadeDetached)
		_effectFade.Cancel();
	SourceOf(eSndType::SE).loop = false;
	// A detached fade may still be running. It then keeps control of the volume, and a fade-out
	// stops the source itself.
	if (!_effectFade.IsRunning())
	{
		if (!command.Play) // a tap has cut its fade short
			SourceOf(eSndType::SE).Stop();
		SetVolume(eSndType::SE, 1);
	}
	SetVolume(eSndType::Voice, _voiceGoalVolume);
}

Task StorySound::FadeSound(eSndType type, float from, float to, float seconds)
{
	co_await Animate(seconds > 0 ? seconds : kDefaultFade, [&](float share) { SetVolume(type, Blend(from, to, share)); });
	// Music that has faded to 0 is not stopped here; it runs on unheard.
	if (type != eSndType::SE || to > 0)
		co_return;
	SourceOf(type).Stop();
	SetVolume(type, 1); // buttons click through the same source
}

void StorySound::PlayVoice(const std::string& path)
{
	// An empty path never reaches PlayOn, yet a line without a voice must still end the previous
	// one.
	SourceOf(eSndType::Voice).Stop();
	if (!path.empty() && PlayOn(eSndType::Voice, path))
		SetVolume(eSndType::Voice, _voiceGoalVolume);
}

void StorySound::SetPaused(bool isPaused)
{
	for (const eSndType type : { eSndType::SE, eSndType::Voice })
		isPaused ? SourceOf(type).Pause() : SourceOf(type).Resume();
}
