/// The ports for tests without screens. Each is in place while it lives, and the youngest wins: a test derives from one
/// and overrides what it wants to watch.
#pragma once

#include "game/base/Application.h"
#include "game/base/CommonUI.h"
#include "game/base/Session.h"
#include "game/base/UISounds.h"
#include "game/rules/Ports.h"
#include "game/state/Connection.h"

/// Changes scenes at once.
struct TestApplication : Application
{
	void LoadScene(eSceneType scene, const std::string& = {}) override { SetSceneType(scene); }
	bool IsLoadingScene() const override { return false; }
};

struct NullCommonUI : CommonUI
{
	void ShowNetworkWait() override {}
	void HideNetworkWait() override {}
	void ShowBlock(eBlockType) override {}
	void HideBlock() override {}
	void SetLockHideBlock(bool) override {}
	void ShowSystemToast(const std::string&) override {}
	void ShowNotify(const std::string&) override {}
	void ShowSystemConfirm(const std::string&, Callback = {}) override {}
	void ShowSystemYesNo(const std::string&, const std::string&, Callback, Callback) override {}
	void ShowSystemQuit(const std::string&) override {}
	void ShowErrorMessage(const std::string&) override {}
	float ShowSceneChange(eBattleType) override { return 0; }
	void HideSceneChange() override {}
	bool IsShowCommonUI() const override { return false; }
};

/// Writes down every message and keeps the buttons of the last one, for the test to press.
struct RecordingCommonUI : NullCommonUI
{
	std::vector<std::string> messages;
	Callback yes;
	Callback no;
	bool isWaiting = false;
	bool isBlocked = false;

	void ShowNetworkWait() override { isWaiting = true; }
	void HideNetworkWait() override { isWaiting = false; }
	void ShowBlock(eBlockType) override { isBlocked = true; }
	void HideBlock() override { isBlocked = false; }
	void ShowSystemToast(const std::string& text) override { messages.push_back(text); }
	void ShowNotify(const std::string& text) override { messages.push_back(text); }
	void ShowErrorMessage(const std::string& text) override { messages.push_back(text); }
	void ShowSystemQuit(const std::string& text) override { ShowSystemConfirm(text); }
	void ShowSystemConfirm(const std::string& text, Callback confirmed = {}) override
	{
		ShowSystemYesNo({}, text, std::move(confirmed), {});
	}
	void ShowSystemYesNo(const std::string&, const std::string& text, Callback onYes, Callback onNo) override
	{
		messages.push_back(text);
		yes = std::move(onYes);
		no = std::move(onNo);
	}
	bool IsShowCommonUI() const override { return isWaiting || isBlocked; }
};

struct NullUISounds : UISounds
{
	void PlayUISnd(int) override {}
};

struct NullSession : Session
{
	eBattleType NextBattle() const override { return {}; }
	void ResetLobbyOpenUI() override {}
	void Disconnect() override {}
	void MoveToTitle() override {}
	void SaveAccount() override {}
	ReminderFacts Reminders() const override { return {}; }
};

struct NullConnection : Connection
{
	void Start(bool) override {}
	void DropRequests() override {}
	void LogOut() override {}
	void SaveLocalData() override {}
};

struct NullRulePorts : RulePorts
{
	void ShowToast(const std::string&) override {}
	void ShowMessage(const std::string&, const std::string&) override {}
	void ShowMessageThenLobby(const std::string&, const std::string&) override {}
	void AskConfirm(const std::string&, const std::string&, Action, Action = {}) override {}
	void OpenScreen(const ScreenRequest&) override {}
	void ShowRewards(const std::string&, const std::vector<RewardData>&) override {}
	void PlayUnitIntro(const std::vector<RewardData>&, Action done) override { done(); }
	eScreen TopScreen() const override { return {}; }
	eScreen ScreenBelow(eScreen) const override { return {}; }
	void TakePendingOrders(const PktMsgUserProdPack&) override {}
};

/// All of them. Declare it before the GameInfo, and before any port of the test's own.
struct NullPorts
{
	TestApplication app;
	RecordingCommonUI overlays;
	NullUISounds sounds;
	NullSession session;
	NullConnection connection;
	NullRulePorts rules;
};
