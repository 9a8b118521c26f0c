/// The root of the running game. Once awake it has fixed everything that holds for the whole run: the beat of the frames,
/// the picture's quality and size, the platform. From then on it changes scenes, and reacts when the game rests or ends.
///
/// It lives as long as the world. Put a Host with a window into the world before the first use.
#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Log.h"
#include "engine/render/Quality.h"
#include "engine/scene/Singleton.h"
#include "game/base/Application.h"
#include "game/core/Host.h"

#include <exception>
#include <string>

class AppMgr : public MonoSingleton<AppMgr>, public Application
{
public:
	using MonoSingleton<AppMgr>::Instance;

	// Scenes -------------------------------------------------------------------------------------------------------------

	/// Covers the screen, changes the scene, and uncovers it when the new one is ready. While a change is running, one to the
	/// title waits for it, and any other is ignored.
	void LoadScene(eSceneType scene, const std::string& name = {}) override;
	bool IsLoadingScene() const override { return _isLoadingScene; }
	/// The latest change, for whoever wants to wait for its end.
	const TaskHandle& SceneChange() const { return _change; }
	/// Lets go of everything that scenes have loaded.
	Task ReleaseAssets();
	std::string TitleScene;

	// Picture ------------------------------------------------------------------------------------------------------------

	/// Puts the player's saved choice in force.
	void SetQualityLevel();
	void SetQualityPipelineSettings(int level);
	/// Only the main camera has effects over the whole picture, and only if the player wants them.
	void ApplyPostprecessingWithAllCamera();
	static void SetAntiAliasingMSAA(Quality& quality, bool on) { quality.samples = on ? 2 : 1; }
	static void SetLighting(Quality& quality, int level);
	bool IsFSR = false; // the device can sharpen a picture that it enlarges

	// Screen -------------------------------------------------------------------------------------------------------------

	/// Takes the measure of the screen, then sets the resolution.
	void SetResolution();
	/// 1280 pixels wide, in the screen's own shape.
	void InitScreenResolution();
	void SetMultiTouch(bool allowed);
	int DeviceWidth = 0; // in native pixels
	int DeviceHeight = 0;
	float ScreenRatio = 1;      // width by height
	float FieldOfViewRatio = 0; // cameras see that much more from bottom to top, so that narrow screens show enough
	bool IsWideScreen = false;

	// Errors for testers -------------------------------------------------------------------------------------------------

	/// From now on, errors show on the screen of a QA build.
	void SetEvent_ErrorMessageEvent();
	void RemoveEvent_ErrorMessageEvent();
	bool IsShowErrorMsg = true;

	/// Remembers what is still marked as new and, offline, the whole account.
	void SaveNotiList();

protected:
	void OnCreated() override;
	void OnAppPause(bool paused) override;
	void OnAppQuit() override;

private:
	class Cover;

	Host& GetHost() const { return GetWorld().Get<Host>(); }
	void GetConfig();
	void SpareWeakDevice();
	void ReadScreen();
	void HandleProcess(const std::string& text);

	Task Load(eSceneType scene, std::string name);
	void TellLeaving(eSceneType next);
	Task ChangeScene(eSceneType scene, std::string name);
	Task PrepareScene();
	void Recover(eSceneType scene, const std::exception_ptr& error);
	void OnRest();
	void OnResume();

	LogSubscription _errorHook;
	bool _addedErrorEvent = false;
	DateTime _checkTime; // when the game began to rest
	bool _isLoadingScene = false;
	TaskHandle _change;
};
