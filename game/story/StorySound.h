/// A story's music, sound effects and voices, on the game's own audio sources. Volumes are factors of the player's.
#pragma once

#include "engine/audio/AudioSource.h"
#include "game/story/Commands.h"

class StorySound
{
public:
	/// Takes the sources over: the scene's music stops.
	void Begin();
	/// Silences the story and restores the player's volumes. With `resumesMusic` the scene's music starts again.
	void ResetSound(bool resumesMusic);
	/// The ambience of a background: the sound of the same name, if there is one.
	void EnterPlace(const std::string& background);

	/// These two are false when the clip is missing.
	bool SetBGMData(const VN_BGM& command);
	bool SetSEData(const VN_SE& command);
	/// Ends the effect's fade and loop. The present pass is heard to the end, unless the command silences it.
	void StopSE(const VN_SE& command);
	/// Stops the last voice. Voices are silent until a music command gives them a volume.
	void PlayVoice(const std::string& path);
	/// Effects and voices; the music plays on.
	void SetPaused(bool isPaused);

private:
	Task FadeSound(eSndType type, float from, float to, float seconds);

	float _voiceGoalVolume = 0;
	bool _isEffectFadeDetached = false;
	AudioClipPtr _sceneMusic;
	std::string _sceneAmbience;
	TaskSlot _musicFade;
	TaskSlot _effectFade;
};

/// Plays a line's voice again, for the backlog; also while the story is paused.
void ReplayVoice(const std::string& path);
