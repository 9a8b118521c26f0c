/*
 * Passes what requests want from the interface on to the open scene's FManager, and the rest to
 * the ports, IAPManager or AnalyticsManager. Calls that renew, hide or look up a screen use Find
 * and do nothing, or answer false, when there is no manager. ShowNotice goes through Instance
 * without such a test.
 */
#include "game/ui/common/RequestScreens.h"

#include "game/rules/Ports.h"
#include "game/rules/Rewards.h"
#include "game/screens/FManager.h"
#include "game/screens/Widgets.h"
#include "game/services/AnalyticsManager.h"
#include "game/state/GameInfo.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/shop/IAPManager.h"

bool RequestScreens::IsActiveUI(eScreen screen) const
{
	const FManager* manager = FManager::Find();
	return manager && manager->IsActiveUI(screen);
}

bool RequestScreens::IsTopUI(eScreen screen) const { return GameInfo::Instance().Ports.TopScreen() == screen; }

void RequestScreens::Renewal(eScreen screen)
{
	if (FManager* manager = FManager::Find())
		manager->Renewal(screen);
}

void RequestScreens::RenewalAll()
{
	if (FManager* manager = FManager::Find())
		manager->Renewal();
}

void RequestScreens::RenewalTopUI()
{
	if (FManager* manager = FManager::Find())
		manager->RenewalTopUI();
}

void RequestScreens::HideUI(eScreen screen)
{
	if (FManager* manager = FManager::Find())
		manager->HideUI(screen);
}

void RequestScreens::HideAll(eScreen downTo)
{
	if (FManager* manager = FManager::Find())
		manager->HideAll(downTo);
}

void RequestScreens::ShowNotice(const std::string& title, const std::string& text, std::function<void()> closed)
{
	FManager::Instance().ShowUI<UIMessagePopup>([title, text, closed](UIMessagePopup& popup) {
		// The same callback goes to the popup and to its button, to cover both ways of closing.
		popup.SetData(title, text, closed);
		popup.SetConfirmButton(Text("Confirm"), closed);
	});
}

void RequestScreens::ShowPurchasedRewards()
{
	GameInfo& info = GameInfo::Instance();
	// The exchange empties RewardList while handing it over, so these rewards are not shown again
	// with the next purchase.
	info.Ports.ShowRewards(Text("BuyEnd"), GetMergeRewardList(std::exchange(info.RewardList, {})));
}

void RequestScreens::OnPost_LoginSuccess()
{
	// Gives null both without a manager and for one that does not implement SignsIn, so in other
	// scenes the call does nothing.
	if (auto* title = dynamic_cast<SignsIn*>(FManager::Find()))
		title->OnPost_LoginSuccess();
}

bool RequestScreens::HasPendingPurchase() const { return IAPManager::Instance().IsSendingReceipt(); }
void RequestScreens::AlreadyPending() { IAPManager::Instance().AlreadyPending(); }

void RequestScreens::StageClearLogEvent(const StageRow& stage, bool isFirstClear)
{
	// A first clear sends two events, one with the stage row and one with its ID; a repeated clear
	// sends just the second.
	if (isFirstClear)
		AnalyticsManager::Instance().StageClearLogEvent(stage);
	AnalyticsManager::Instance().StageClearLogEvent(stage.ID);
}
