/// The RequestPorts of the running game: answers and notices reach the screens of the scene that is open.
#pragma once

#include "game/requests/RequestPorts.h"

/// The manager of the scene in which the player signs in.
class SignsIn
{
public:
	/// The account is complete: goes on to the lobby or the tutorial.
	virtual void OnPost_LoginSuccess() = 0;

protected:
	~SignsIn() = default;
};

class RequestScreens : public RequestPorts
{
public:
	bool IsActiveUI(eScreen screen) const override;
	bool IsTopUI(eScreen screen) const override;
	void Renewal(eScreen screen) override;
	void RenewalAll() override;
	void RenewalTopUI() override;
	void HideUI(eScreen screen) override;
	void HideAll(eScreen downTo) override;
	void ShowNotice(const std::string& title, const std::string& text, std::function<void()> closed) override;
	void ShowPurchasedRewards() override;
	void OnPost_LoginSuccess() override;
	bool HasPendingPurchase() const override;
	void AlreadyPending() override;
	void StageClearLogEvent(const StageRow& stage, bool isFirstClear) override;
};
