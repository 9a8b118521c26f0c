/// How code that knows no screen speaks to the player: toasts, messages, the input block, and the few screens that rules open.
/// The running game implements it (`game/app/ScreenPorts.h`), and model tests replace it.
///
/// Nothing here waits: what is opened shows later, and the caller has long returned. Texts are in the player's language
/// already. Scenes are changed with Application::LoadScene.
#pragma once

#include "game/base/Singleton.h"
#include "schema/ItemEnums.h"
#include "schema/ScreenEnums.h"
#include "schema/ScreenNameEnums.h"
#include "schema/StageEnums.h"

#include <cstdint>
#include <functional>
#include <string>

class ScreenPort : public Singleton<ScreenPort>
{
public:
	using Callback = std::function<void()>;

	ScreenPort() = default;
	virtual ~ScreenPort() = default;

	// On the screens of the open scene

	virtual void ShowToast(const std::string& text) = 0;
	/// `closed` runs however the player closes it.
	virtual void ShowMessage(const std::string& title, const std::string& text, Callback closed = {}) = 0;
	/// Closing it returns to the main screen of the lobby, from any scene.
	virtual void ShowMessageThenLobby(const std::string& title, const std::string& text) = 0;
	/// Two buttons. `yes` runs after the message has closed.
	virtual void AskConfirm(const std::string& title, const std::string& text, Callback yes, Callback no = {}) = 0;

	/// Offers what covers so many missing tokens.
	virtual void OfferTokens(int64_t lack) = 0;
	/// Offers more room for units or artifacts.
	virtual void OfferSlots(eSlotType slots) = 0;
	/// The help page on a screen.
	virtual void ShowGuide(eScreen topic) = 0;

	/// The screen on top; None if no screen is open.
	virtual eScreen TopScreen() const = 0;
	virtual bool IsActiveUI(eScreen screen) const = 0;
	/// Closes everything above the screen.
	virtual void HideAll(eScreen downTo) = 0;
	/// The account is complete, and the title may go on to the lobby or the tutorial.
	virtual void OnPost_LoginSuccess() = 0;

	// Above the screens of all scenes, and while there are none

	virtual void ShowNetworkWait() = 0;
	virtual void HideNetworkWait() = 0;

	/// Blocks all input until HideBlock. One flag, no counter: showing it again changes only its look.
	virtual void ShowBlock(eBlockType type) = 0;
	/// Does nothing while the block is locked.
	virtual void HideBlock() = 0;
	virtual void SetLockHideBlock(bool isLock) = 0;

	virtual void ShowSystemToast(const std::string& text) = 0;
	virtual void ShowNotify(const std::string& text) = 0;
	virtual void ShowSystemConfirm(const std::string& text, Callback confirmed = {}) = 0;
	virtual void ShowSystemYesNo(const std::string& title, const std::string& text, Callback yes, Callback no) = 0;
	/// Its button ends the program.
	virtual void ShowSystemQuit(const std::string& text) = 0;
	/// For testers: an error with all that is known about it. Ignored while one is shown.
	virtual void ShowErrorMessage(const std::string& text) = 0;

	/// Covers the screen while scenes change, and gives the seconds until it does so completely.
	virtual float ShowSceneChange(eBattleType battle) = 0;
	virtual void HideSceneChange() = 0;
};

inline ScreenPort& Screens() { return ScreenPort::Instance(); }
