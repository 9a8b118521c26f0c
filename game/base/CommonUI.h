/// The overlays above all screens, as rules and requests need them: waiting signs, the block that keeps fingers off, and
/// messages. The screens put theirs in place; without them nothing shows, which suits tests and the offline server.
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

	virtual void ShowNetworkWait() {}
	virtual void HideNetworkWait() {}

	/// Keeps every touch away until HideBlock. One flag, no counter: showing it again changes only its look.
	virtual void ShowBlock(eBlockType /*type*/) {}
	/// Does nothing while the block is locked.
	virtual void HideBlock() {}
	virtual void SetLockHideBlock(bool /*isLock*/) {}

	// Texts are in the player's language already

	virtual void ShowSystemToast(const std::string& /*text*/) {}
	virtual void ShowNotify(const std::string& /*text*/) {}
	virtual void ShowSystemConfirm(const std::string& /*text*/, Callback /*confirmed*/ = {}) {}
	virtual void ShowSystemYesNo(const std::string& /*title*/, const std::string& /*text*/, Callback /*yes*/, Callback /*no*/) {}
	/// Its button ends the program.
	virtual void ShowSystemQuit(const std::string& /*text*/) {}
	/// For testers: an error with all that is known about it. Ignored while one is shown.
	virtual void ShowErrorMessage(const std::string& /*text*/) {}

	/// Covers the screen while scenes change, and gives the seconds until it does so completely.
	virtual float ShowSceneChange(eBattleType /*battle*/) { return 0; }
	virtual void HideSceneChange() {}

	/// Whether any of them keeps the player from the screens below.
	virtual bool IsShowCommonUI() const { return false; }
};
