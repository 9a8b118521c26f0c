/// The running game's answer to code that knows no screen: shows what it asks for on the screens of the open scene.
#pragma once

#include "game/ports/ScreenPort.h"
#include "game/ports/StorePort.h"

// Joins the screen and the store interface in one object. It has no data members, so it keeps
// nothing between calls and nothing in it must be reset when the scene changes.
class ScreenPorts : public ScreenPort, public StorePort
{
public:
	void ShowToast(const std::string& text) override;
	// Default arguments are chosen by the type a call is made through, not by the override that
	// runs. Calls through the base class use the defaults written there, so keep both in step.
	void ShowMessage(const std::string& title, const std::string& text, Callback closed = {}) override;
	void ShowMessageThenLobby(const std::string& title, const std::string& text) override;
	void AskConfirm(const std::string& title, const std::string& text, Callback yes, Callback no = {}) override;
	void OfferTokens(int64_t lack) override;
	void OfferSlots(eSlotType slots) override;
	void ShowGuide(eScreen topic) override;
	eScreen TopScreen() const override;
	bool IsActiveUI(eScreen screen) const override;
	void HideAll(eScreen downTo) override;
	void OnPost_LoginSuccess() override;

	void ShowNetworkWait() override;
	void HideNetworkWait() override;
	void ShowBlock(eBlockType type) override;
	void HideBlock() override;
	void SetLockHideBlock(bool isLock) override;
	void ShowSystemToast(const std::string& text) override;
	void ShowNotify(const std::string& text) override;
	void ShowSystemConfirm(const std::string& text, Callback confirmed = {}) override;
	// Unlike AskConfirm, this declaration gives neither callback a default: a caller through this
	// class has to pass both, even if one is empty.
	void ShowSystemYesNo(const std::string& title, const std::string& text, Callback yes, Callback no) override;
	void ShowSystemQuit(const std::string& text) override;
	void ShowErrorMessage(const std::string& text) override;
	float ShowSceneChange(eBattleType battle) override;
	void HideSceneChange() override;

	void TakePendingOrders(const PktMsgUserProdPack& pack) override;
	bool HasPendingPurchase() const override;
	void AlreadyPending() override;
};
