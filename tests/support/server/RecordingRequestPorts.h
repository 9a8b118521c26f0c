/// Writes down what handlers ask of the screens.
#pragma once

#include "game/requests/RequestPorts.h"

#include <algorithm>
#include <vector>

// Stands in for the screens while request handlers run. A test fills open and hasPendingPurchase,
// which answer the handlers' questions, and afterwards reads in calls, in order, what was asked
// for. Requests change nothing in open: after HideUI the screen still counts as open until the
// test removes it.
struct RecordingRequestPorts : RequestPorts
{
	std::vector<eScreen> open;      // from the bottom up
	std::vector<std::string> calls; // "Renewal ArenaPopup"
	bool hasPendingPurchase = false;

	bool IsActiveUI(eScreen screen) const override { return std::ranges::count(open, screen) != 0; }
	bool IsTopUI(eScreen screen) const override { return !open.empty() && open.back() == screen; }
	void Renewal(eScreen screen) override { Note("Renewal", screen); }
	void RenewalAll() override { calls.push_back("RenewalAll"); }
	void RenewalTopUI() override { calls.push_back("RenewalTopUI"); }
	void HideUI(eScreen screen) override { Note("HideUI", screen); }
	void HideAll(eScreen downTo) override { Note("HideAll", downTo); }
	void ShowNotice(const std::string&, const std::string& text, std::function<void()>) override { calls.push_back(text); }
	void ShowPurchasedRewards() override { calls.push_back("ShowPurchasedRewards"); }
	void OnPost_LoginSuccess() override { calls.push_back("OnPost_LoginSuccess"); }
	bool HasPendingPurchase() const override { return hasPendingPurchase; }
	void AlreadyPending() override { calls.push_back("AlreadyPending"); }
	void StageClearLogEvent(const StageRow&, bool isFirstClear) override
	{
		calls.push_back(isFirstClear ? "first clear" : "clear");
	}

private:
	void Note(const std::string& call, eScreen screen)
	{
		// A request for a screen that is not in open leaves no entry, so a missing one may mean
		// that the test never put the screen there.
		if (IsActiveUI(screen))
			calls.push_back(call + " " + std::string(EnumName(screen)));
	}
};
