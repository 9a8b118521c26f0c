/// The way from the start of the program to the player's first touch: version, server, data, terms, patch, login.
///
/// Each step starts the next one. Whatever goes wrong is told to the player, who tries again by touching the screen: the
/// title then shows "touch to start" while its state is VersionCheck, or the button that goes on where the patch stopped.
#pragma once

#include "engine/animation/TimelinePlayer.h"
#include "engine/asset/Assets.h"
#include "engine/audio/AudioClip.h"
#include "engine/render/Camera.h"
#include "game/base/AutoLogin.h"
#include "game/requests/Request.h"
#include "game/screens/FManager.h"
#include "game/title/DownloadProgress.h"
#include "game/title/UITitlePopup.h"
#include "game/ui/common/RequestScreens.h"
#include "game/ui/common/UIVideoPlayerUnit.h"
#include "schema/AppEnums.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

class TitleUIManager : public FManager, public SignsIn
{
	FIELDS(TitleUIManager, kAudioClipList, kBGMFadeInDuration, kTitleCutScene_AOS, kVideoPlayerUnit, kVideoMusic)

public:
	/// None in all other scenes.
	static TitleUIManager* Instance() { return dynamic_cast<TitleUIManager*>(FManager::Find()); }

	Task Init() override;
	/// The back key does nothing here.
	void OnEscape() override {}
	eTitleStateType TitleStateType() const { return _titleStateType; }
	void SetTitleState(eTitleStateType titleStateType) { _titleStateType = titleStateType; }
	UITitlePopup* TitlePopup() const { return _titlePopup.Get(); }
	bool CheckNetwork() const;
	/// Everything is done that can be done without the player.
	bool IsWaitingForTouch() const { return _titlePopup && _titlePopup->IsTouchWanted(); }

	// Sounds of the title, which are there before anything has been downloaded

	void PlaySound(eTitleSoundType titleSoundType, bool loop = false);

	// Touches

	void OnClick_Start();
	/// Goes on after the terms, or after a patch that ended early.
	void OnClick_Progress();
	/// Connects first where needed, and opens the screen for account codes.
	void OnClick_AccountConnect();

	// Login, in TitleLogin.cpp

	/// Signs in through that account, whatever is saved. Ignored while a login runs.
	void StartLoginWithAccount(AccountLink link) { StartLogin(std::move(link)); }
	/// For a PC store, once the server has answered whose account it is: signs in as a touch would.
	void OnSteamNetGetUserInfoFromAccountLink(const Reply& reply);
	/// What the player reads about a refused login or link.
	static std::string LoginErrorText(int result);
	/// After a login that has failed or was not begun.
	void Ready_StartToTouch();
	void OnPost_LoginSuccess() override;

protected:
	void OnSceneStart() override;

private:
	// Start
	void ChooseLanguage();
	Task AskLanguage();
	Task ShowTitle();

	// Checks, in TitleChecks.cpp
	bool HasSeenCutScene() const;
	Task VersionCheck();
	Task ServerCheck();
	TaskOf<std::string> ReadServerFile(std::string path);
	void ReadServerValues(std::string_view text);
	bool IsUpdateNeeded();
	bool IsUnderMaintenance();
	void ShowErrorAfterRestart(std::string_view textKey);
	void ShowServerError();
	void LetRestart();

	// Data and patch, in TitlePatch.cpp
	Task LatestDataCheck();
	TaskOf<bool> LoadData();
	const std::string& WhyNoData() const;
	Task CheckCatalog(std::string catalogName);
	void NextTermsOfUse();
	Task PatchCheck();
	TaskOf<bool> AssetLoadAndPatch();
	TaskOf<int64_t> MeasureDownload(std::vector<std::string> labels);
	TaskOf<bool> AskDownload(int64_t size);
	TaskOf<eDownloadFault> DownloadAll(std::vector<std::string> labels, int64_t size);
	void ShowProgress(const DownloadProgress& progress);
	void HideProgress();
	Task WaitForSkip();
	void ShowFilm();
	void HideFilm();
	Task WarmUpShaders();

	// Login, in TitleLogin.cpp
	TaskOf<Reply> ConnectServer();
	Task ConnectAccount();
	void StartLogin(std::optional<AccountLink> link);
	Task Login(std::optional<AccountLink> link);
	void OnError_LoginProcess(const Reply& reply);
	Task EnterGame();

	AudioClipPtr ClipOf(eTitleSoundType sound) const;
	void PlayMusic(const AudioClipPtr& clip) const;

	std::vector<std::string> kAudioClipList; // paths without ending, in the order of eTitleSoundType
	float kBGMFadeInDuration = 1.2f;
	Optional<TimelinePlayer> kTitleCutScene_AOS; // the checks wait until it has been seen

	Optional<UIVideoPlayerUnit> kVideoPlayerUnit; // runs while content is downloaded
	std::string kVideoMusic;                      // the film itself is silent
	Ref<Camera> _behindFilm;

	eTitleStateType _titleStateType = eTitleStateType::NONE;
	Ref<UITitlePopup> _titlePopup;
	bool _isTitleInit = false;
	bool _isFirstStart = false; // nobody has chosen a language yet
	bool _isServerChanged = false;
	struct ServerFile
	{
		int storeVersion = 0;
		bool isOpen = false;
		bool isLetIn = false; // this device may enter while the server is closed
		std::string storeUrl;
		std::string maintenanceStart, maintenanceEnd, maintenanceType;
	} _server;
	TaskSlot _patch; // starting it anew ends the last one
	TaskSlot _login; // runs from the touch until the scene ends or the login fails, and holds the input block
};
