/// The overlays above all screens, as rules and requests need them: waiting signs, the block that keeps fingers off, and
/// messages. The screens put theirs in place.
#pragma once

#include "game/base/Singleton.h"
#include "schema/ScreenEnums.h"
#include "schema/StageEnums.h"

#include <functional>
#include <string>

class CommonUI : public Singleton<CommonUI>
{
public:
	using Callback = std::function<void()>;

	CommonUI() = default;
	virtual ~CommonUI() = default;

	virtual void ShowNetworkWait() = 0;
	virtual void HideNetworkWait() = 0;

	/// Keeps every touch away until HideBlock. One flag, no counter: showing it again changes only its look.
	virtual void ShowBlock(eBlockType type) = 0;
	/// Does nothing while the block is locked.
	virtual void HideBlock() = 0;
	virtual void SetLockHideBlock(bool isLock) = 0;

	// Texts are in the player's language already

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

	/// Whether any of them keeps the player from the screens below.
	virtual bool IsShowCommonUI() const = 0;
};
