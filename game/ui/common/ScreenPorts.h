/// How rules and flows speak to the player: through the common dialogs, on the screens of the scene that is open.
#pragma once

#include "game/requests/flows/FlowPorts.h"
#include "game/rules/Ports.h"

// Serves two interfaces with one object, so that rules and flows reach the same dialogs without
// knowing the screen classes. It has no fields of its own: each call goes on to a manager or a
// free function.
class ScreenPorts : public RulePorts, public FlowPorts
{
public:
	void ShowToast(const std::string& text) override;
	void ShowMessage(const std::string& title, const std::string& text) override;
	void ShowMessageThenLobby(const std::string& title, const std::string& text) override;
	// Without `no`, refusing has no callback of its own.
	void AskConfirm(const std::string& title, const std::string& text, Action yes, Action no = {}) override;
	void OpenScreen(const ScreenRequest& request) override;
	void ShowRewards(const std::string& title, const std::vector<RewardData>& rewards) override;
	void PlayUnitIntro(const std::vector<RewardData>& units, Action done) override;
	void TakePendingOrders(const PktMsgUserProdPack& pack) override;
	eScreen TopScreen() const override;
	eScreen ScreenBelow(eScreen screen) const override;

	// Unlike OpenScreen, this gives the caller a task that ends when the opened screen's task
	// does.
	Task ShowScreen(ScreenRequest request) override;
	void PlayGacha(eGachaScene scene) override;
	TaskOf<bool> BuyProductID(std::string productId) override;
	std::string GetProductPrice(const std::string& productId) const override;
	void LogUniqueEvent(eAnalyticsLogEvent event, int id) override;
};
