/// Base component of the timeline cut-scenes that play over the screens: summons, introductions, prologues. It sits beside
/// a TimelinePlayer, adapts the cameras to the device, binds the audio tracks, and plays, loops, pauses and ends the
/// timeline. DirectorUIManager loads and caches them. The battle's own timelines do not derive from it.
#pragma once

#include "engine/animation/TimelinePlayer.h"
#include "engine/animation/VirtualCamera.h"
#include "engine/render/Light.h"

#include <functional>

/// Binds every audio track that is named like a mixer group, such as "Master_SE_UI", to the sound manager's source for it.
void BindAudioTracks(TimelinePlayer& player);
/// By how much cameras widen their vertical field of view on narrow screens.
float ScreenFieldOfViewRatio();

class Director : public Component
{
public:
	struct sVirtualCameraInfo
	{
		FIELDS(sVirtualCameraInfo, vCam)

		Ref<VirtualCamera> vCam;
		Vec3 originalVitualCameraLocalPos{ 0 };
		Quat originalVitualCameraLocalRot;
		float originalFieldOfView = 0;
		float PrevFOV = 0; // as the director last wrote it
	};
	FIELDS(Director, StartFrame, EndFrame, PauseGameBGM, loopStartTime, loopEndTime, forceQuit, CharLight,
		ChangeAllLayerToDirector, m_listVirtualCamInfo)

	/// A play-once cut-scene is running; the back key does nothing meanwhile.
	inline static bool IsPlaying = false;

	/// Once; later calls end at once.
	virtual Task Init();
	virtual void Play();
	/// Ends it once for each play. One that holds its last frame stays visible until Hide.
	void End();
	void StopDirector();
	void ForceQuit();
	void Hide() const { Owner().SetActive(false); }
	void Pause() { SetPaused(true); }
	void Resume() { SetPaused(false); }
	bool isPause() const { return _isPause; }
	bool isEnd() const { return _isEnd; }

	/// Forward only.
	void SetTime(float seconds) const;
	float GetTime() const { return Player() != nullptr ? Player()->Time() : 0; }
	float GetDuration() const { return Player() != nullptr ? Player()->Duration() : 0; }
	/// The section repeats until a tap or EndLoop.
	void SetLoop(float start, float end);
	void EndLoop();
	/// The first panel below it.
	void ActiveCanvas(bool show) const;

	// Each runs once and is then forgotten.
	void SetCallbackOnStart(std::function<void()> callback) { _onStart = std::move(callback); }
	void SetCallbackOnEnd(std::function<void()> callback) { _onEnd = std::move(callback); }
	void SetCallbackOnEndLoopOnce(std::function<void()> callback) { _onEndLoopOnce = std::move(callback); }

	float StartFrame = 0; // at 60 to the second
	float EndFrame = 0;
	bool PauseGameBGM = false; // outside title and lobby
	float loopStartTime = 0;
	float loopEndTime = 0;
	bool forceQuit = false; // a tap ends it
	Ref<Light> CharLight;
	bool ChangeAllLayerToDirector = false;
	std::vector<sVirtualCameraInfo> m_listVirtualCamInfo; // adapted to the screen, and restored at the end

protected:
	TimelinePlayer* Player() const { return Owner().Find<TimelinePlayer>(); }
	/// Watches for the loop's and the timeline's end.
	virtual Task EndDirector();

	void OnLoaded() override;
	void OnFrame() override;
	void OnLateFrame() override;
	void OnTeardown() override { IsPlaying = false; }

private:
	void SetPaused(bool paused);

	bool _isInit = false;
	bool _isPause = false;
	bool _isEnd = false;
	bool _loopSection = false;
	std::function<void()> _onStart;
	std::function<void()> _onEnd;
	std::function<void()> _onEndLoopOnce;
	TaskSlot _directorCr;
};
