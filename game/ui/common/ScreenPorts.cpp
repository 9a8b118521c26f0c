/*
 * Turns calls from rules and flows into popups, screens and service calls. Dialogs go through
 * FManager, with a lambda that fills the popup. Screen requests go through OpenAny, which picks
 * the Open overload for what the request holds; OpenScreen then lets the task run by itself, while
 * ShowScreen waits for it. Purchases and analytics are passed on to their managers.
 */
#include "game/ui/common/ScreenPorts.h"

#include "game/base/Application.h"
#include "game/rules/ScreenRequest.h"
#include "game/screens/FManager.h"
#include "game/screens/Widgets.h"
#include "game/services/AnalyticsManager.h"
#include "game/ui/common/ScreenOpeners.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/common/UIMessageToastPopup.h"
#include "game/ui/common/info/RewardInfo.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/rewards/UIRewardSelectPopup.h"
#include "game/ui/shop/IAPManager.h"
#include "game/ui/summon/GachaPlays.h"
#include "game/ui/tower/TowerPopups.h"

void ScreenPorts::ShowToast(const std::string& text)
{
	// The text is captured by value, so the lambda does not depend on how long the caller's string
	// lives.
	FManager::Instance().ShowUI<UIMessageToastPopup>([text](UIMessageToastPopup& toast) { toast.SetData(text); });
}

void ScreenPorts::ShowMessage(const std::string& title, const std::string& text)
{
	FManager::Instance().ShowUI<UIMessagePopup>([title, text](UIMessagePopup& popup) {
		popup.SetData(title, text);
		popup.SetConfirmButton(Text("Confirm"));
	});
}

static void ReturnToLobby() { FManager::Instance().ReturnToLobby(); }

void ScreenPorts::ShowMessageThenLobby(const std::string& title, const std::string& text)
{
	FManager::Instance().ShowUI<UIMessagePopup>([title, text](UIMessagePopup& popup) {
		// ReturnToLobby goes to the popup as well as to its button, so that the button is not the
		// only thing that knows the way back.
		popup.SetData(title, text, ReturnToLobby);
		popup.SetConfirmButton(Text("Confirm"), ReturnToLobby);
	});
}

void ScreenPorts::AskConfirm(const std::string& title, const std::string& text, Action yes, Action no)
{
	FManager::Instance().ShowUI<UIMessagePopup>([title, text, yes, no](UIMessagePopup& popup) {
		// `no` is handed over twice, for the popup itself and for its Cancel button. It is empty
		// when the caller leaves it out.
		popup.SetData(title, text, no);
		popup.SetYesNoButton(Text("Confirm"), Text("Cancel"), yes, no);
	});
}

// Completes the overload set for requests that are nothing but a screen id. It has to be declared
// before OpenAny.
static TaskHandle Open(eScreen screen) { return FManager::Instance().ShowUI(screen); }

TaskHandle Open(const OpenTowerBattleInfo& request) { return ShowTowerBattleInfo(request.stageId); }

TaskHandle Open(const OpenRewardInfo& request) { return ShowRewardInfoPopup(request); }

TaskHandle Open(const OpenRewardChoice& request)
{
	// The lambdas hold their own copy of the request, because the pick comes long after this
	// function has returned.
	return FManager::Instance().ShowUI<UIRewardSelectPopup>([request](UIRewardSelectPopup& popup) {
		popup.SetData(request.groupId, [request](const RewardData& choice) { request.onPick(static_cast<int>(choice.UID)); });
	});
}

TaskHandle Open(const OpenRewardSelect& request)
{
	const StoreRow* product = GameInfo::Instance().GameTable->FindStore(request.storeId);
	// An unknown store id opens nothing and gives back an empty handle.
	if (!product)
		return {};
	// Only the pointer to the store row is captured, so the row must stay in the table while the
	// popup can use it.
	return FManager::Instance().ShowUI<UIRewardSelectPopup>([product, onPick = request.onPick](UIRewardSelectPopup& popup) {
		popup.SetData_Shop(*product, [onPick](const RewardData& choice) { onPick(static_cast<int>(choice.UID)); });
	});
}

static TaskHandle OpenAny(const ScreenRequest& request)
{
	// Every alternative of the request needs an Open overload, so a new kind of request fails to
	// compile here until it has one.
	return std::visit([](const auto& each) { return Open(each); }, request.Get());
}

void ScreenPorts::OpenScreen(const ScreenRequest& request) { OpenAny(request); }

// The request is taken by value, since a coroutine keeps its parameters in its frame and a
// reference could outlive the caller's object.
Task ScreenPorts::ShowScreen(ScreenRequest request) { co_await OpenAny(request); }

void ScreenPorts::PlayGacha(eGachaScene scene)
{
	// Weapons have a scene of their own; the other values share the unit scene, which is told
	// whether it is for a single unit.
	if (scene == eGachaScene::Weapons)
		PlayGachaUnitWepon();
	else
		PlayGachaUnit(scene == eGachaScene::SingleUnit);
}

TaskOf<bool> ScreenPorts::BuyProductID(std::string productId) { return IAPManager::Instance().BuyProductID(productId); }

std::string ScreenPorts::GetProductPrice(const std::string& productId) const
{
	return IAPManager::Instance().GetProductPrice(productId);
}

void ScreenPorts::LogUniqueEvent(eAnalyticsLogEvent event, int id)
{
	// An id of 0 means that there is none and is logged as empty text, while 42 becomes "42".
	AnalyticsManager::Instance().LogEvent(event, id != 0 ? std::to_string(id) : "", true);
}

void ScreenPorts::ShowRewards(const std::string& title, const std::vector<RewardData>& rewards)
{
	FManager::Instance().ShowUI<UIRewardGetPopup>(
		[title, rewards](UIRewardGetPopup& popup) { popup.SetRewards(title, rewards); });
}

void ScreenPorts::PlayUnitIntro(const std::vector<RewardData>& units, Action done)
{
	::PlayUnitIntro(units, false, std::move(done));
}

void ScreenPorts::TakePendingOrders(const PktMsgUserProdPack& pack) { IAPManager::Instance().SetPendingProduct(pack); }

eScreen ScreenPorts::TopScreen() const { return ScreenBelow(eScreen::None); }

eScreen ScreenPorts::ScreenBelow(eScreen screen) const
{
	// Find is used instead of Instance because there may be no manager; the answer is then None,
	// as it is when no screen lies below.
	const FManager* manager = FManager::Find();
	const FComponent* below = manager ? manager->GetLastActiveUI(manager->GetActiveUI(screen)) : nullptr;
	return below ? below->Screen() : eScreen::None;
}
