/// How rules speak to the player: through the common dialogs, on the screens of the scene that is open.
#pragma once

#include "game/rules/Ports.h"

/// Screens that explain something which can be given: a unit, an item, what is in a box.
class ShowsReward
{
public:
	virtual void SetReward(const RewardData& reward) = 0;

protected:
	~ShowsReward() = default;
};

class ScreenPorts : public RulePorts
{
public:
	void ShowToast(const std::string& text) override;
	void ShowMessage(const std::string& title, const std::string& text) override;
	void ShowMessageThenLobby(const std::string& title, const std::string& text) override;
	void AskConfirm(const std::string& title, const std::string& text, Action yes, Action no = {}) override;
	void OpenScreen(std::string_view screen, int64_t value = 0) override;
	void OpenRewardInfo(std::string_view screen, const RewardData& reward) override;
	void ShowRewards(const std::string& title, const std::vector<RewardData>& rewards) override;
	void PlayUnitIntro(const std::vector<RewardData>& units, Action done) override;
	void TakePendingOrders(const PktMsgUserProdPack& pack) override;
	std::string TopScreen() const override;
	std::string ScreenBelow(std::string_view screen) const override;
};
