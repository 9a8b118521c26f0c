#include "game/ui/common/ScreenPorts.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "game/base/Application.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/common/UIMessageToastPopup.h"
#include "game/ui/framework/FManager.h"
#include "game/ui/framework/Widgets.h"

void ScreenPorts::ShowToast(const std::string& text)
{
	FManager::Instance().ShowUI<UIMessageToastPopup>([text](UIMessageToastPopup& toast) { toast.SetData(text); });
}

void ScreenPorts::ShowMessage(const std::string& title, const std::string& text)
{
	FManager::Instance().ShowUI<UIMessagePopup>([title, text](UIMessagePopup& popup) {
		popup.SetData(title, text);
		popup.SetConfirmButton(Text("Confirm"));
	});
}

static void ReturnToLobby()
{
	if (Application::Instance().SceneType != eSceneType::Lobby)
		return Application::Instance().LoadScene(eSceneType::Lobby, "Lobby");
	FManager::Instance().HideAll("UIMainPopup");
}

void ScreenPorts::ShowMessageThenLobby(const std::string& title, const std::string& text)
{
	FManager::Instance().ShowUI<UIMessagePopup>([title, text](UIMessagePopup& popup) {
		popup.SetData(title, text, ReturnToLobby);
		popup.SetConfirmButton(Text("Confirm"), ReturnToLobby);
	});
}

void ScreenPorts::AskConfirm(const std::string& title, const std::string& text, Action yes, Action no)
{
	FManager::Instance().ShowUI<UIMessagePopup>([title, text, yes, no](UIMessagePopup& popup) {
		popup.SetData(title, text, no);
		popup.SetYesNoButton(Text("Confirm"), Text("Cancel"), yes, no);
	});
}

void ScreenPorts::OpenScreen(std::string_view screen, int64_t value)
{
	FManager::Instance().ShowUI(screen, [value](FComponent& opened) { opened.SetValue(value); });
}

void ScreenPorts::OpenRewardInfo(std::string_view screen, const RewardData& reward)
{
	FManager::Instance().ShowUI(screen, [reward](ShowsReward& opened) { opened.SetReward(reward); });
}

void ScreenPorts::ShowRewards(const std::string& title, const std::vector<RewardData>& /*rewards*/)
{
	Log::Error("No screen shows the rewards of '" + title + "'.");
}

// No cut scene introduces a unit yet, so the introduction is over at once.
void ScreenPorts::PlayUnitIntro(const std::vector<RewardData>& /*units*/, Action done) { done(); }

// Nothing can be bought with money yet, so no order can be pending.
void ScreenPorts::TakePendingOrders(const PktMsgUserProdPack& /*pack*/) {}

std::string ScreenPorts::TopScreen() const { return ScreenBelow({}); }

std::string ScreenPorts::ScreenBelow(std::string_view screen) const
{
	const FManager* manager = FManager::Find();
	if (!manager)
		return {};
	const FComponent* own = screen.empty() ? nullptr : manager->GetActiveUI(Replace(screen, "UI", ""));
	const FComponent* below = manager->GetLastActiveUI(own);
	return below ? below->Class().Name() : std::string();
}
