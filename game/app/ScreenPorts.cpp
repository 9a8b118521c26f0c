/*
 * Answers requests from code that knows no screen by passing each one to whichever part of the
 * running game can show it. Popups, toasts and questions go to the message functions and FManager,
 * waiting signs, blocks and system messages to CommonUIManager, purchases to IAPManager, and the
 * login result to the title. Nothing is stored here: every call looks up its target anew, so an
 * answer reflects the scene open at that moment.
 */
#include "game/app/ScreenPorts.h"

#include "game/base/Formats.h"
#include "game/rules/Store.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/FManager.h"
#include "game/title/TitleUIManager.h"
#include "game/ui/artifact/UISlotBuyPopup.h"
#include "game/ui/common/Messages.h"
#include "game/ui/lobby/guide/UIGuidePopup.h"
#include "game/ui/shop/IAPManager.h"
#include "game/ui/shop/OfferPopups.h"

static CommonUIManager& Overlays() { return CommonUIManager::Instance(); }

// The leading :: is needed here and in the next functions: without it the name would find this
// very method, which would call itself without end.
void ScreenPorts::ShowToast(const std::string& text) { ::ShowToast(text); }

void ScreenPorts::ShowMessage(const std::string& title, const std::string& text, Callback closed)
{
	::ShowMessage(title, text, std::move(closed));
}

// The return to the lobby hangs on the message's callback, so it is not started by this call
// itself.
void ScreenPorts::ShowMessageThenLobby(const std::string& title, const std::string& text)
{
	::ShowMessage(title, text, [] { FManager::Instance().ReturnToLobby(); });
}

void ScreenPorts::AskConfirm(const std::string& title, const std::string& text, Callback yes, Callback no)
{
	::AskConfirm(title, text, std::move(yes), std::move(no));
}

void ScreenPorts::OfferTokens(int64_t lack)
{
	// The popup is only of use if the store has tokens to sell. Without such products a toast
	// names the missing amount instead.
	if (!HasProducts(GameInfo::Instance(), eStoreSubType::Shop_TCash))
		return ::ShowToast(Text("Store_Buy_TCash_Lack", ToCount(lack)));
	FManager::Instance().ShowUI<UITCashLackPopup>([lack](UITCashLackPopup& popup) { popup.SetData(lack); });
}

void ScreenPorts::OfferSlots(eSlotType slots)
{
	FManager::Instance().ShowUI<UISlotBuyPopup>([slots](UISlotBuyPopup& popup) { popup.SetData(slots); });
}

void ScreenPorts::ShowGuide(eScreen topic)
{
	// The guide takes its topic as text, so the screen's enum name is what selects the page.
	FManager::Instance().ShowUI<UIGuidePopup>([topic](UIGuidePopup& popup) { popup.SetData(EnumText(topic)); });
}

eScreen ScreenPorts::TopScreen() const
{
	// Find may give null, and a manager may have no active UI; both end as eScreen::None, so
	// callers need no check of their own.
	const FManager* manager = FManager::Find();
	const FComponent* top = manager ? manager->GetLastActiveUI() : nullptr;
	return top ? top->Screen() : eScreen::None;
}

bool ScreenPorts::IsActiveUI(eScreen screen) const
{
	const FManager* manager = FManager::Find();
	return manager && manager->IsActiveUI(screen);
}

void ScreenPorts::HideAll(eScreen downTo)
{
	if (FManager* manager = FManager::Find())
		manager->HideAll(downTo);
}

void ScreenPorts::OnPost_LoginSuccess()
{
	// Does nothing when there is no title to tell.
	if (TitleUIManager* title = TitleUIManager::Instance())
		title->OnPost_LoginSuccess();
}

void ScreenPorts::ShowNetworkWait() { Overlays().ShowNetworkWait(); }
void ScreenPorts::HideNetworkWait() { Overlays().HideNetworkWait(); }
void ScreenPorts::ShowBlock(eBlockType type) { Overlays().ShowBlock(type); }
void ScreenPorts::HideBlock() { Overlays().HideBlock(); }
void ScreenPorts::SetLockHideBlock(bool isLock) { Overlays().SetLockHideBlock(isLock); }
void ScreenPorts::ShowSystemToast(const std::string& text) { Overlays().ShowSystemToast(text); }
void ScreenPorts::ShowNotify(const std::string& text) { Overlays().ShowNotify(text); }
void ScreenPorts::ShowSystemQuit(const std::string& text) { Overlays().ShowSystemQuit(text); }
void ScreenPorts::ShowErrorMessage(const std::string& text) { Overlays().ShowErrorMessage(text); }
float ScreenPorts::ShowSceneChange(eBattleType battle) { return Overlays().ShowSceneChange(battle); }
void ScreenPorts::HideSceneChange() { Overlays().HideSceneChange(); }

void ScreenPorts::ShowSystemConfirm(const std::string& text, Callback confirmed)
{
	Overlays().ShowSystemConfirm(text, std::move(confirmed));
}

void ScreenPorts::ShowSystemYesNo(const std::string& title, const std::string& text, Callback yes, Callback no)
{
	Overlays().ShowSystemYesNo(title, text, std::move(yes), std::move(no));
}

void ScreenPorts::TakePendingOrders(const PktMsgUserProdPack& pack) { IAPManager::Instance().SetPendingProduct(pack); }
// A purchase counts as pending for as long as IAPManager reports that it is sending a receipt.
bool ScreenPorts::HasPendingPurchase() const { return IAPManager::Instance().IsSendingReceipt(); }
void ScreenPorts::AlreadyPending() { IAPManager::Instance().AlreadyPending(); }
