/// What answer and notice handlers ask of the screens and of the services beside them. The game implements it, tests replace it.
#pragma once

#include "game/base/Singleton.h"
#include "schema/ScreenNameEnums.h"

#include <functional>
#include <string>

struct StageRow;

class RequestPorts : public Singleton<RequestPorts>
{
public:
	RequestPorts() = default;
	virtual ~RequestPorts() = default;

	// Screens. While no scene has any, none is shown and there is nothing to redraw.

	virtual bool IsActiveUI(eScreen screen) const = 0;
	virtual bool IsTopUI(eScreen screen) const = 0;
	/// Redraws the screen if it is shown.
	virtual void Renewal(eScreen screen) = 0;
	virtual void RenewalAll() = 0;
	/// Redraws the currency bars.
	virtual void RenewalTopUI() = 0;
	virtual void HideUI(eScreen screen) = 0;
	/// Closes everything above the screen.
	virtual void HideAll(eScreen downTo) = 0;
	/// A message with one button. `closed` runs however the player closes it.
	virtual void ShowNotice(const std::string& title, const std::string& text, std::function<void()> closed) = 0;
	/// Shows `RewardList` as something that was bought, equal rewards merged.
	virtual void ShowPurchasedRewards() = 0;
	/// The account is complete, and the title may go on to the lobby or the tutorial.
	virtual void OnPost_LoginSuccess() = 0;

	// In-app purchases

	/// Whether an order was paid for at the app store and has not been delivered.
	virtual bool HasPendingPurchase() const = 0;
	/// The server has delivered that order already.
	virtual void AlreadyPending() = 0;

	// Analytics

	virtual void StageClearLogEvent(const StageRow& stage, bool isFirstClear) = 0;
};

inline RequestPorts& Screens() { return RequestPorts::Instance(); }
