/// The first scene: its screen, music and film, and the way from the start of the program to the player's first touch. Each step
/// has a class of its own: TitleChecks, TitlePatch, TitleLogin.
///
/// Whatever goes wrong is told to the player, who tries again by touching the screen: the title then shows "touch to start"
/// while its state is VersionCheck, or the button that goes on where the patch stopped.
#pragma once

#include "engine/animation/TimelinePlayer.h"
#include "engine/audio/AudioClip.h"
#include "engine/render/Camera.h"
#include "game/screens/FManager.h"
#include "game/title/TitleChecks.h"
#include "game/title/TitleLogin.h"
#include "game/title/TitlePatch.h"
#include "game/title/UITitlePopup.h"
#include "game/ui/common/UIVideoPlayerUnit.h"
#include "schema/AppEnums.h"

#include <optional>
#include <string>
#include <vector>

class TitleUIManager : public FManager
{
	FIELDS(TitleUIManager, kAudioClipList, kBGMFadeInDuration, kTitleCutScene_AOS, kVideoPlayerUnit, kVideoMusic)

public:
	/// None in all other scenes.
	static TitleUIManager* Instance() { return dynamic_cast<TitleUIManager*>(FManager::Find()); }

	Task Init() override;
	/// The back key only leaves the accounts: everything else here wants an answer.
	void OnEscape() override;
	eTitleStateType TitleStateType() const { return _titleStateType; }
	void SetTitleState(eTitleStateType titleStateType) { _titleStateType = titleStateType; }
	/// Null until it is shown for the first time.
	UITitlePopup* TitlePopup() const { return _titlePopup.Get(); }
	bool CheckNetwork() const;
	/// Everything is done that can be done without the player.
	bool IsWaitingForTouch() const { return _titlePopup && _titlePopup->IsTouchWanted(); }

	// What the steps show

	Task ShowTitle();
	UITitlePopup& Popup() const { return *_titlePopup; }
	/// After a login that has failed or was not begun.
	void Ready_StartToTouch();
	/// Runs while content is downloaded.
	void ShowFilm();
	/// Whoever enjoys the film may see it to its end.
	Task WaitForSkip();
	void HideFilm();
	/// Sounds of the title, which are there before anything has been downloaded.
	void PlaySound(eTitleSoundType titleSoundType, bool loop = false);

	// Touches

	void OnClick_Start();
	/// Goes on after the terms, or after a patch that ended early.
	void OnClick_Progress();
	/// Asks for the language again, and then for the terms.
	void OnClick_Language();
	/// Connects first where needed, and opens the screen for account codes.
	void OnClick_AccountConnect();

	// Login

	/// Signs in through that account, whatever is saved. Ignored while a login runs.
	void StartLoginWithAccount(AccountLink link) { StartLogin(std::move(link)); }
	/// Leaves the account of this device, if it has one, for a new one.
	void StartLoginWithNewAccount();
	/// For a PC store, once the server has answered whose account it is: signs in as a touch would.
	void OnSteamNetGetUserInfoFromAccountLink(const Reply& reply);
	void OnPost_LoginSuccess() { _login.Finish(); }

protected:
	void OnSceneStart() override;

private:
	void ChooseLanguage();
	Task AskLanguage();
	bool HasSeenCutScene() const;
	/// All steps up to the touch that signs in.
	Task Begin();
	void StartLogin(std::optional<AccountLink> link);
	bool CanLogIn() const;

	AudioClipPtr ClipOf(eTitleSoundType sound) const;
	void PlayMusic(const AudioClipPtr& clip) const;

	std::vector<std::string> kAudioClipList; // paths without ending, in the order of eTitleSoundType
	float kBGMFadeInDuration = 1.2f;
	Optional<TimelinePlayer> kTitleCutScene_AOS; // the checks wait until it has been seen

	Optional<UIVideoPlayerUnit> kVideoPlayerUnit;
	std::string kVideoMusic; // the film itself is silent
	Ref<Camera> _behindFilm;

	eTitleStateType _titleStateType = eTitleStateType::NONE;
	Ref<UITitlePopup> _titlePopup;
	bool _isTitleInit = false;
	bool _asksLanguage = false; // nobody has chosen one yet, or the player wants another

	TitleChecks _checks{ *this };
	TitlePatch _patch{ *this };
	TitleLogin _login{ *this };
};
