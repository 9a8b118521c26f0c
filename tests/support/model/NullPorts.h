/// The ports for tests without screens. Each is in place while it lives, and the youngest wins: a test derives from one
/// and overrides what it wants to watch.
#pragma once

#include "game/base/Application.h"
#include "game/base/Session.h"
#include "game/base/UISounds.h"
#include "game/ports/ScreenPort.h"
#include "game/ports/StorePort.h"
#include "game/state/Connection.h"

#include <algorithm>
#include <vector>

/// Changes scenes at once.
struct TestApplication : Application
{
	// The new scene type is set before the call returns and IsLoadingScene stays false, so code
	// that waits for a load can go on in the same step.
	void LoadScene(eSceneType scene, const std::string& = {}) override { SetSceneType(scene); }
	bool IsLoadingScene() const override { return false; }
};

// Drops each request, callbacks included: a question asked here gets no answer, so whatever hangs
// on its yes or no does not happen. Use RecordingScreens where the test has to answer.
struct NullScreens : ScreenPort
{
	void ShowToast(const std::string&) override {}
	void ShowMessage(const std::string&, const std::string&, Callback = {}) override {}
	void ShowMessageThenLobby(const std::string&, const std::string&) override {}
	void AskConfirm(const std::string&, const std::string&, Callback, Callback = {}) override {}
	void OfferTokens(int64_t) override {}
	void OfferSlots(eSlotType) override {}
	void ShowGuide(eScreen) override {}
	eScreen TopScreen() const override { return {}; }
	bool IsActiveUI(eScreen) const override { return false; }
	void HideAll(eScreen) override {}
	void OnPost_LoginSuccess() override {}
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
};

/// Writes down what is asked of the screens, and keeps the buttons of the last question for the test to press.
struct RecordingScreens : NullScreens
{
	// The test fills this itself. Nothing here opens or closes a screen, so the list stays the
	// same even after HideAll.
	std::vector<eScreen> open; // from the bottom up
	// Toasts, notices, errors and questions all land here in the order they came. Where a call has
	// two strings, only the second is kept.
	std::vector<std::string> messages;
	std::vector<std::string> calls; // "HideAll ArenaPopup"
	// Both buttons belong to the latest question and may be empty, as after ShowSystemQuit, so a
	// test should press only what the question really offered.
	Callback yes;
	Callback no;
	// A flag and not a count: two ShowNetworkWait calls and one HideNetworkWait leave it false.
	// isBlocked works the same way.
	bool isWaiting = false;
	bool isBlocked = false;

	void ShowToast(const std::string& text) override { messages.push_back(text); }
	// The callback is dropped and does not go to `yes`, so a message leaves the buttons of an
	// earlier question as they were.
	void ShowMessage(const std::string&, const std::string& text, Callback = {}) override { messages.push_back(text); }
	void ShowMessageThenLobby(const std::string&, const std::string& text) override { messages.push_back(text); }
	void AskConfirm(const std::string&, const std::string& text, Callback onYes, Callback onNo = {}) override
	{
		Ask(text, std::move(onYes), std::move(onNo));
	}
	// The check for an empty list is needed because back() on an empty vector is undefined.
	eScreen TopScreen() const override { return open.empty() ? eScreen::None : open.back(); }
	bool IsActiveUI(eScreen screen) const override { return std::ranges::count(open, screen) != 0; }
	void HideAll(eScreen downTo) override { Note("HideAll", downTo); }
	void OnPost_LoginSuccess() override { calls.push_back("OnPost_LoginSuccess"); }
	void ShowNetworkWait() override { isWaiting = true; }
	void HideNetworkWait() override { isWaiting = false; }
	void ShowBlock(eBlockType) override { isBlocked = true; }
	void HideBlock() override { isBlocked = false; }
	void ShowSystemToast(const std::string& text) override { messages.push_back(text); }
	void ShowNotify(const std::string& text) override { messages.push_back(text); }
	void ShowErrorMessage(const std::string& text) override { messages.push_back(text); }
	// Asked with two empty callbacks, which also clears the buttons of the question before.
	void ShowSystemQuit(const std::string& text) override { Ask(text, {}, {}); }
	void ShowSystemConfirm(const std::string& text, Callback confirmed = {}) override { Ask(text, std::move(confirmed), {}); }
	void ShowSystemYesNo(const std::string&, const std::string& text, Callback onYes, Callback onNo) override
	{
		Ask(text, std::move(onYes), std::move(onNo));
	}

private:
	// Writes down only calls that would have had something to close. With ArenaPopup in `open`,
	// HideAll(eScreen::ArenaPopup) adds "HideAll ArenaPopup"; without it nothing is added.
	void Note(const std::string& call, eScreen screen)
	{
		if (IsActiveUI(screen))
			calls.push_back(call + " " + EnumText(screen));
	}
	// Replaces both callbacks together, so a test cannot press a button left over from an older
	// question.
	void Ask(const std::string& text, Callback onYes, Callback onNo)
	{
		messages.push_back(text);
		yes = std::move(onYes);
		no = std::move(onNo);
	}
};

// Counts only the AlreadyPending calls; pending orders that are handed over leave no trace, and no
// purchase is ever reported as pending.
struct RecordingStore : StorePort
{
	int delivered = 0;

	void TakePendingOrders(const PktMsgUserProdPack&) override {}
	bool HasPendingPurchase() const override { return false; }
	void AlreadyPending() override { delivered++; }
};

struct NullUISounds : UISounds
{
	void PlayUISnd(int) override {}
};

// Reports no connection and default values for the next battle and the reminders, whatever was
// called before.
struct NullSession : Session
{
	eBattleType NextBattle() const override { return {}; }
	void ResetLobbyOpenUI() override {}
	bool IsConnected() const override { return false; }
	void Disconnect() override {}
	void MoveToTitle() override {}
	void SaveAccount() override {}
	ReminderFacts Reminders() const override { return {}; }
};

// Start does not bring it up: IsUp stays false, so code under test sees a client that is offline
// throughout.
struct NullConnection : Connection
{
	void Start() override {}
	bool IsUp() const override { return false; }
	void DropRequests() override {}
	void LogOut() override {}
	void SaveLocalData() override {}
};

/// All of them. Declare it before the GameInfo, and before any port of the test's own.
struct NullPorts
{
	// Only the screens and the store keep a record, which a test can read from here without a port
	// of its own.
	TestApplication app;
	RecordingScreens screens;
	RecordingStore store;
	NullUISounds sounds;
	NullSession session;
	NullConnection connection;
};
