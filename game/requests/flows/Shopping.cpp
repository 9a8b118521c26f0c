/*
 * Sells store offers, opens the fitting purchase popups and runs portal summons. A purchase passes
 * the offer check first and then takes one of two ways: real money goes to the purchase service,
 * everything else through the payment check, the store request and the intro of new units. Popups
 * with their own buy button get the callback handed over, while the other kinds are bought here
 * and call it after success.
 */
#include "game/requests/flows/Shopping.h"

#include "game/base/CommonUI.h"
#include "game/requests/PortalRequests.h"
#include "game/requests/RequestPorts.h"
#include "game/requests/StoreRequests.h"
#include "game/requests/flows/FlowPorts.h"
#include "game/requests/flows/LobbyChecks.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Goods.h"
#include "game/rules/Ports.h"
#include "game/rules/Rewards.h"
#include "game/rules/Store.h"
#include "game/state/GameInfo.h"

std::string GetStoreRealMoneyPrice(const StoreRow& row) { return Flows().GetProductPrice(GetIAPProductID(row)); }

// `row` is a reference that is used across waits, so the row has to outlive the task; `picks` is
// copied into it.
TaskOf<bool> BuyProduct_Shop(const StoreRow& row, int count, std::vector<int> picks)
{
	const GameInfo& info = GameInfo::Instance();
	if (!IsCheckStoreOffer(info, row, count))
		co_return false;
	if (IsRealMoney(row))
	{
		// Without AOS_ID the flow ends before the purchase service is asked.
		if (row.AOS_ID.empty())
			co_return false;
		co_return co_await Flows().BuyProductID(GetIAPProductID(row));
	}
	if (!IsCheckStorePayment(info, row, count))
		co_return false;
	const Reply reply = co_await Send_ReqStorePurchase(row, count, picks);
	if (!reply)
		co_return false;
	co_await ItemPurchaseAsyncTask();
	co_return true;
}

Task ItemPurchaseAsyncTask()
{
	const GameInfo& info = GameInfo::Instance();
	// PlayUnitIntro reports its end through a callback, and the answer turns that into something a
	// task can wait for.
	Answer<bool> introduced;
	PlayUnitIntro(info, info.RewardList, [introduced]() mutable { introduced.Set(true); });
	co_await introduced;
}

/// Null if the player closes the popup without a choice.
static TaskOf<std::optional<int>> AskPick(int storeId)
{
	const auto pick = std::make_shared<std::optional<int>>();
	const OpenRewardSelect popup{ .storeId = storeId, .onPick = [pick](int value) { *pick = value; } };
	co_await Flows().ShowScreen(popup);
	// This asks whether a value is present, not what it is, so a pick of 0 counts as a choice. The
	// second test covers a popup that closes without one.
	co_await Until([&pick] { return *pick || !Screens().IsActiveUI(OpenRewardSelect::screen); });
	co_return *pick;
}

Task ShowShopBuyPopup(const StoreRow& row, std::function<void()> onDone)
{
	RulePorts& ports = GameInfo::Instance().Ports;
	std::vector<int> picks;
	// The first three kinds leave the purchase to the screen they open, so the task ends there.
	// SelectPopup and None go on to the purchase below, the former only with a pick.
	switch (row.UiType)
	{
	case eStoreUIType::ItemBuyPopup:
		co_return ports.OpenScreen(OpenItemBuy{ row.ID, onDone });
	case eStoreUIType::PackageBuyPopup:
		co_return ports.OpenScreen(OpenPackageInfo{ row.ID, onDone });
	case eStoreUIType::PackageSelectPopup:
		co_return ports.OpenScreen(OpenPackageSelect{ row.ID, onDone });
	case eStoreUIType::SelectPopup:
	{
		const std::optional<int> pick = co_await AskPick(row.ID);
		if (!pick)
			co_return;
		picks.push_back(*pick);
		break;
	}
	case eStoreUIType::None:
		break;
	}
	if (row.UiType != eStoreUIType::None && picks.empty()) // a popup of an unknown kind must not sell without asking
		co_return;
	const bool isBought = co_await BuyProduct_Shop(row, 1, picks);
	if (isBought && onDone)
		onDone();
}

static void ShowBoughtTickets()
{
	Screens().RenewalTopUI();
	Screens().RenewalAll();
	CommonUI::Instance().HideBlock();
	Screens().ShowPurchasedRewards();
}

void ShowTicketBuyPopup(eTICKETTYPE type)
{
	const GameInfo& info = GameInfo::Instance();
	if (type == eTICKETTYPE::AP)
	{
		const ItemTbLRow* food = info.GameTable->FindItemTbL(eITEMTYPE::TicketCharge);
		// A missing table row and an empty stock both lead to the Buy mode.
		const bool hasFood = food && GetHaveCount(info, eREWARDTYPE::ITEM, food->ID) > 0;
		info.Ports.OpenScreen(OpenAPCharge{ hasFood ? eAPChargeMode::Use : eAPChargeMode::Buy });
	}
	else if (const StoreRow* row = info.GameTable->FindStore(ValueAt(info.GameConfig.TicketStoreIDList, static_cast<int>(type))))
		info.Ports.OpenScreen(OpenItemBuy{ row->ID, ShowBoughtTickets });
}

TaskOf<bool> ShowSurprisePackageCheck()
{
	// The caller learns whether the package was due, and gets the answer only after its popup has
	// opened.
	const bool isDue = co_await SurprisePackageCheck();
	if (isDue)
		co_await Flows().ShowScreen(eScreen::SurprisePackagePopup);
	co_return isDue;
}

// The shared pointer is copied into the task, so the portal stays alive while the request is under
// way, even if the lists drop it.
TaskOf<bool> PortalSummon(std::shared_ptr<const PortalData> portal, int count, int selectCostIndex)
{
	// The cut scene shows PortalResultData, so it is set up for this portal and count before the
	// request goes out.
	GameInfo::Instance().PortalResultData.Init(portal, count);
	const Reply reply = co_await Send_ReqPortalSummon(portal->PortalID, count, selectCostIndex);
	if (!reply)
		co_return false;
	// The player may summon again from the result popup, which must not stay open over the next
	// cut scene.
	Screens().HideUI(eScreen::PortalSummonResultPopup);
	// Weapons have one scene for any count; units have a separate one for exactly 1.
	if (portal->TableData->RewardType == eREWARDTYPE::UNITWEAPON)
		Flows().PlayGacha(eGachaScene::Weapons);
	else
		Flows().PlayGacha(count == 1 ? eGachaScene::SingleUnit : eGachaScene::ManyUnits);
	co_return true;
}
