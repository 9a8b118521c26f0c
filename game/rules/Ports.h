/// The rules of the game, and how they reach the screens.
///
/// How rules are written here: free functions, grouped in headers by subject (`UnitStats.h`, `ServerTime.h`), in no class.
/// The state comes first, as `const GameInfo& info`, or less where less will do: a row, a record, a number. A rule returns
/// its answer and changes nothing; what changes the account are the answers of the server, which GameInfo applies. Clock,
/// chance and settings are those of `info`. What the tables or the server get wrong gives "none", never a crash.
///
/// Some rules also tell the player why something cannot be done. They do it through the ports below, which the screens
/// implement and tests replace. Nothing here waits: what is opened shows later, and the rule has long returned. Scenes
/// are changed with Application::LoadScene, and waiting signs are those of CommonUI.
#pragma once

#include "game/base/Singleton.h"
#include "game/state/RewardData.h"
#include "schema/ScreenNameEnums.h"

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

struct PktMsgUserProdPack;
struct ScreenRequest;

class RulePorts : public Singleton<RulePorts>
{
public:
	using Action = std::function<void()>;

	RulePorts() = default;
	virtual ~RulePorts() = default;

	// Texts are in the player's language already

	virtual void ShowToast(const std::string& text) = 0;
	virtual void ShowMessage(const std::string& title, const std::string& text) = 0;
	/// Closing it returns to the main screen of the lobby, from any scene.
	virtual void ShowMessageThenLobby(const std::string& title, const std::string& text) = 0;
	/// Two buttons. `yes` runs after the message has closed.
	virtual void AskConfirm(const std::string& title, const std::string& text, Action yes, Action no = {}) = 0;

	/// Takes an eScreen, or one of the structs in ScreenRequest.h.
	virtual void OpenScreen(const ScreenRequest& request) = 0;
	virtual void ShowRewards(const std::string& title, const std::vector<RewardData>& rewards) = 0;
	/// `done` runs when all of them have introduced themselves.
	virtual void PlayUnitIntro(const std::vector<RewardData>& units, Action done) = 0;
	/// The screen on top; None if no screen is open.
	virtual eScreen TopScreen() const = 0;
	/// The topmost screen other than this one.
	virtual eScreen ScreenBelow(eScreen screen) const = 0;

	/// Purchases that were paid for and not delivered, as the login tells them.
	virtual void TakePendingOrders(const PktMsgUserProdPack& pack) = 0;
};
