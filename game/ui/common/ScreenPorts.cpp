#include "game/ui/common/ScreenPorts.h"

#include "engine/core/Log.h"
#include "game/base/Application.h"
#include "game/rules/ScreenRequest.h"
#include "game/services/AnalyticsManager.h"
#include "game/ui/artifact/UICoreLevelUpPopup.h"
#include "game/ui/artifact/UIEquipmentDetailPopup.h"
#include "game/ui/artifact/UISlotBuyPopup.h"
#include "game/ui/book/BookDetailPopups.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/common/UIMessageToastPopup.h"
#include "game/ui/common/info/RewardInfo.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/rewards/UIRewardSelectPopup.h"
#include "game/ui/event/GuerrillaPopups.h"
#include "game/ui/event/UIEventPopup.h"
#include "game/ui/framework/FManager.h"
#include "game/ui/framework/Widgets.h"
#include "game/ui/lobby/banner/UIBannerPopup.h"
#include "game/ui/lobby/bonus/UIDailyLoginBonusPopup.h"
#include "game/ui/lobby/charge/UIAPChargePopup.h"
#include "game/ui/lobby/guide/UIGuidePopup.h"
#include "game/ui/lobby/web/UIWebViewPopup.h"
#include "game/ui/shop/IAPManager.h"
#include "game/ui/shop/OfferPopups.h"
#include "game/ui/shop/UIShopPopup.h"
#include "game/ui/summon/GachaPlays.h"
#include "game/ui/summon/UIRecruitPopup.h"
#include "game/ui/tower/TowerPopups.h"
#include "game/ui/unit/UIUnitPopup.h"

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
	FManager::Instance().HideAll(eScreen::MainPopup);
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

static TaskHandle Open(eScreen screen) { return FManager::Instance().ShowUI(screen); }

static TaskHandle Open(const OpenWebView& request)
{
	return FManager::Instance().ShowUI<UIWebViewPopup>([request](UIWebViewPopup& popup) { popup.SetData(request.url); });
}

static TaskHandle Open(const OpenTowerBattleInfo& request) { return ShowTowerBattleInfo(request.stageId); }

static TaskHandle Open(const OpenRewardInfo& request) { return ShowRewardInfoPopup(request); }

static TaskHandle Open(const OpenRecruit& request)
{
	return FManager::Instance().ShowUI<UIRecruitPopup>([request](UIRecruitPopup& popup) { popup.SetData(request.pieceId); });
}

static TaskHandle Open(const OpenRewardChoice& request)
{
	return FManager::Instance().ShowUI<UIRewardSelectPopup>([request](UIRewardSelectPopup& popup) {
		popup.SetData(request.groupId, [request](const RewardData& choice) { request.onPick(static_cast<int>(choice.UID)); });
	});
}

static TaskHandle Open(const OpenRewardSelect& request)
{
	const StoreRow* product = GameInfo::Instance().GameTable->FindStore(request.storeId);
	if (!product)
		return {};
	return FManager::Instance().ShowUI<UIRewardSelectPopup>([product, onPick = request.onPick](UIRewardSelectPopup& popup) {
		popup.SetData_Shop(*product, [onPick](const RewardData& choice) { onPick(static_cast<int>(choice.UID)); });
	});
}

static TaskHandle Open(const OpenUnitUpgrade& request)
{
	return FManager::Instance().ShowUI<UIUnitPopup>(
		[request](UIUnitPopup& screen) { screen.SetData(request.unitUid, UIUnitPopup::eTabType::Upgrade); });
}

static TaskHandle Open(const OpenShop& request)
{
	return FManager::Instance().ShowUI<UIShopPopup>([request](UIShopPopup& shop) { shop.SetData(request.tab); });
}

template <class Popup>
static TaskHandle OpenProduct(int storeId, const std::function<void()>& onBought)
{
	const StoreRow* product = GameInfo::Instance().GameTable->FindStore(storeId);
	if (!product)
		return {};
	return FManager::Instance().ShowUI<Popup>([product, onBought](Popup& popup) { popup.SetData(*product, onBought); });
}

static TaskHandle Open(const OpenItemBuy& request) { return OpenProduct<UIItemBuyPopup>(request.storeId, request.onBought); }

static TaskHandle Open(const OpenPackageInfo& request)
{
	return OpenProduct<UIPackageInfoPopup>(request.storeId, request.onBought);
}

static TaskHandle Open(const OpenPackageSelect& request)
{
	return OpenProduct<UIPackageSelectPopup>(request.storeId, request.onBought);
}

static TaskHandle Open(const OpenTCashLack& request)
{
	return FManager::Instance().ShowUI<UITCashLackPopup>([request](UITCashLackPopup& popup) { popup.SetData(request.lack); });
}

static TaskHandle Open(const OpenEvent& request)
{
	const EventRef event = GameInfo::Instance().EventList.Find(request.eventId);
	if (!event || !event->TableData)
		return {};
	const auto tab = request.isStoryTab ? UIEventPopup::eTabType::Story : UIEventPopup::eTabType::Gacha;
	return FManager::Instance().ShowUI<UIEventPopup>([event, tab](UIEventPopup& hub) { hub.SetData(event, tab); });
}

static TaskHandle Open(const OpenGuerrillaLogin& request)
{
	const auto bonus = GameInfo::Instance().GuerrillaLoginList.Find(request.groupId);
	if (!bonus || !bonus->TableData)
		return {};
	return FManager::Instance().ShowUI<UIGuerrillaLoginPopup>(
		[bonus, request](UIGuerrillaLoginPopup& popup) { popup.SetData(*bonus, request.isShowStamp, request.onClose); });
}

static TaskHandle Open(const OpenAPCharge& request)
{
	return FManager::Instance().ShowUI<UIAPChargePopup>([request](UIAPChargePopup& popup) { popup.SetData(request.mode); });
}

static TaskHandle Open(const OpenBanners& request)
{
	return FManager::Instance().ShowUI<UIBannerPopup>(
		[request](UIBannerPopup& popup) { popup.SetData(request.banners, request.focusId); });
}

static TaskHandle Open(const OpenBookUnitDetail& request) { return UIBookUnitDetailPopup::Open(request.unitId, request.units); }

static TaskHandle Open(const OpenBookWeaponDetail& request) { return UIBookWeaponDetailPopup::Open(request.weaponId, {}); }

static TaskHandle Open(const OpenCoreLevelUp& request)
{
	return UICoreLevelUpPopup::Open(GameInfo::Instance().GetArtifactData(request.artifactUid));
}

static TaskHandle Open(const OpenEquipmentDetail& request)
{
	const UnitRef unit = GameInfo::Instance().GetUnitData(request.unitUid);
	const ArtifactRef artifact = GameInfo::Instance().GetArtifactData(request.artifactUid);
	if (!unit || !unit->TableData)
		return {};
	const eArtifactType part = artifact && artifact->TableData ? artifact->TableData->Parts : eArtifactType::NONE;
	return FManager::Instance().ShowUI<UIEquipmentDetailPopup>(
		[=](UIEquipmentDetailPopup& popup) { popup.SetData(unit, part, artifact); });
}

static TaskHandle Open(const OpenSlotBuy& request)
{
	return FManager::Instance().ShowUI<UISlotBuyPopup>([request](UISlotBuyPopup& popup) { popup.SetData(request.slots); });
}

static TaskHandle Open(const OpenContentsOpen& request)
{
	return FManager::Instance().ShowUI<UIContentsOpenPopup>(
		[request](UIContentsOpenPopup& popup) { popup.SetData(*request.row); });
}

static TaskHandle Open(const OpenDailyLoginBonus& request)
{
	return FManager::Instance().ShowUI<UIDailyLoginBonusPopup>(
		[request](UIDailyLoginBonusPopup& popup) { popup.SetData(request.isShowStamp); });
}

static TaskHandle Open(const OpenGuide& request)
{
	return FManager::Instance().ShowUI<UIGuidePopup>([request](UIGuidePopup& popup) { popup.SetData(EnumText(request.topic)); });
}

static TaskHandle OpenAny(const ScreenRequest& request)
{
	return std::visit([](const auto& each) { return Open(each); }, request);
}

void ScreenPorts::OpenScreen(const ScreenRequest& request) { OpenAny(request); }

Task ScreenPorts::ShowScreen(ScreenRequest request) { co_await OpenAny(request); }

void ScreenPorts::PlayGacha(eGachaScene scene)
{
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
	const FManager* manager = FManager::Find();
	const FComponent* below = manager ? manager->GetLastActiveUI(manager->GetActiveUI(screen)) : nullptr;
	return below ? below->Screen() : eScreen::None;
}
