/*
 * Plays real-money purchases through the shop's screens against a scripted server and a local
 * store, and checks that a paid receipt is neither lost nor booked twice. Each row of kCases
 * breaks the exchange at some point and says what must remain; IsNeverLost then restarts the game
 * with an honest server and expects the rest to be delivered. The other tests cover offline play,
 * missing tokens, orders and events of other stores, birth dates and the legal notices. The store
 * is reached through the IAPManager singleton, so the tests and the game see the same purchases.
 */
#include "ShopPlayer.h"

#include "game/protocol/ShopRecords.h"
#include "game/requests/ServerErrors.h"
#include "game/screens/CommonUIManager.h"
#include "game/services/AppStore.h"
#include "game/title/TitleUIManager.h"
#include "game/ui/shop/IAPManager.h"
#include "game/ui/shop/OfferPopups.h"
#include "game/ui/shop/PaymentPopups.h"
#include "game/ui/shop/Shopping.h"
#include "game/ui/shop/UIShopPopup.h"

#include <set>

namespace
{
// A cast to a reference throws std::bad_cast when IAPManager holds some other store, so a wrong
// setup stops the test at once.
LocalAppStore& Store() { return dynamic_cast<LocalAppStore&>(IAPManager::Instance().Store()); }

/// A server that gives 100 gems for each receipt, once.
struct Till : ScriptedServer
{
	// Where the exchange breaks. TakeReceipt reads it at each request, so a case can change it
	// between two payments.
	enum class eMood
	{
		Honest,
		Refusing,
		OverLimit,
		Deaf, // the receipt never arrives
		Mute, // it is booked, but the answer is lost
	} mood = eMood::Honest;
	// Receipts credited so far. It lives in the Till and not in the game, so it survives the
	// player's restart, and as a set it counts a receipt sent twice only once.
	std::set<std::string> booked;

	Till()
	{
		On(ProductC2S::ReqStorePurchaseInApp, [this] { TakeReceipt(received.back().arguments); });
	}

	// The order of the checks is the point: Deaf and both refusals return before the insertion and
	// leave the receipt unbooked, while Mute gets past it and merely sends no answer. A receipt
	// sent again later is therefore new in the first cases and a duplicate in the last.
	void TakeReceipt(const std::string& request)
	{
		const auto refuse = [this](int error) { Push(GlobalS2C::NotiCommonErr, std::to_string(error)); };
		// Cuts the receipt out of the raw request, from "local-" up to the next quote. A request
		// without one makes substr throw std::out_of_range, as the position is then npos.
		const size_t at = request.find("local-");
		const std::string receipt = request.substr(at, request.find('"', at) - at);
		// A purchase consumed before the server has booked it could not be sent again after a
		// crash.
		if (!booked.contains(receipt)) // so the store must still have it
		{
			EXPECT_EQ(std::ranges::count(Store().Owned(), receipt, &StorePurchase::purchaseId), 1);
			EXPECT_EQ(Store().Owned().back().productId, GameInfo::Instance().GameTable->FindStore(100041)->AOS_ID.View());
		}
		if (mood == eMood::Deaf)
			return;
		if (mood == eMood::Refusing || mood == eMood::OverLimit)
			return refuse(mood == eMood::Refusing ? 111467 : 111404);
		// A receipt that is already booked adds no gems and is answered with 111437.
		// KilledBeforeTheAnswer gets here after its restart, and the store must be emptied all the
		// same.
		if (!booked.insert(receipt).second)
			return refuse(111437);
		// The answer carries the new total and not the increase: 100 after the first receipt, 200
		// after the second.
		if (mood == eMood::Honest)
			Push(ProductS2C::AckStorePurchaseInApp,
				"{'storeID_': 100041, 'products_': {'totalGoods_': [{'goods_': {'infos_': [{'type_': 1, 'val_': " +
					std::to_string(100 * booked.size()) + "}]}}]}}");
	}
};

void OpenGemShelf(Shopper& player)
{
	player.Tap("MainPopup/ShopBtn");
	player.TapText(Text("Store_Name_0_4"));
}

// Buys the first row of whatever shelf is open, so OpenGemShelf has to come first. It does not
// wait for an outcome.
void Pay(Shopper& player) { player.TapIn(player.Row("kLargeFList", 0), "BuyBtn"); }

// Returns once the server has the receipt, with the purchase still undecided. An earlier receipt
// would satisfy the wait too, so this suits only the first payment of a case.
void PayUnanswered(Shopper& player, Till& till)
{
	Pay(player);
	player.WaitUntil([&] { return till.CountOf(ProductC2S::ReqStorePurchaseInApp) > 0; }, "the receipt");
}

// Closes the error message as well, so that another payment can follow. The unused Till gives it
// the signature of MoneyCase::act.
void PayRefused(Shopper& player, Till&)
{
	Pay(player);
	player.Tap("SystemMessageUnit/kOkBtn");
}

struct MoneyCase
{
	// Becomes the end of the test's name through PrintTo, so it must be unique and made of
	// letters, digits or underscores.
	const char* name;
	Till::eMood mood;
	std::function<void(Shopper&, Till&)> act;
	// Receipts the server must have booked by the very end, after the restart.
	size_t paid;
	// Purchases the store still holds right after act, before the restart.
	size_t ownedAfterwards;
};
void PrintTo(const MoneyCase& each, std::ostream* out) { *out << each.name; }

using enum Till::eMood;
const MoneyCase kCases[] = {
	{ "Paid", Honest,
		[](Shopper& player, Till&) {
			EXPECT_EQ(player.Read("kLargeFList/0/kRealMoneyLabel"), "$0.99");
			// The second tap must not start a second payment: one receipt is booked and the gems
			// stand at 100, not 200.
			player.DoubleTap("kLargeFList/0/BuyBtn");
			player.WaitForText(Text("Msg_Store_PaySuccess"));
			EXPECT_EQ(player.Gems(), 100);
		},
		1, 0 },
	{ "Cancelled", Honest,
		[](Shopper& player, Till&) {
			// Neither result yields a receipt, so there is nothing to book and nothing for the
			// restart to deliver.
			Store().paymentResult = ePayment::Cancelled;
			Pay(player);
			player.WaitForText(Text("Msg_Store_PayCancel"));
			Store().paymentResult = ePayment::Disconnected;
			Pay(player);
			player.WaitForText(Text("Msg_Store_PayFail"));
		},
		0, 0 },
	{ "ReceiptRefused", Refusing, PayRefused, 1, 1 },
	{ "OverTheLimit", OverLimit, PayRefused, 1, 1 },
	{ "NoAnswer", Deaf,
		[](Shopper& player, Till& till) {
			PayUnanswered(player, till);
			// No answer will come, so the message appears only when the game itself gives up
			// waiting; the player has to be patient until then.
			player.patience = 120;
			player.Tap("SystemMessageUnit/kOkBtn");
			player.WaitUntil([] { return TitleUIManager::Instance() != nullptr; }, "the title");
			EXPECT_EQ(Store().Owned().size(), 1u);
			// Must change before the sign-in, which sends the kept receipt again. That delivery is
			// why nothing is owned afterwards.
			till.mood = Honest;
			player.SignIn();
		},
		1, 0 },
	{ "RefusedAgainAtTheLobbyStart", Refusing,
		[](Shopper& player, Till& till) {
			PayRefused(player, till);
			player.Info().MoveToTitle();
			player.Tap("TitlePopup/kBtnStart");
			player.Tap("SystemMessageUnit/kOkBtn");
			// One receipt from the shop and one sent again on the way to the lobby. The steps
			// after it show that a second refusal does not keep the player out of the lobby or the
			// shop.
			EXPECT_EQ(till.CountOf(ProductC2S::ReqStorePurchaseInApp), 2);
			DismissPopups(player);
			OpenGemShelf(player);
		},
		1, 1 },
	{ "NoAnswerAtTheLobbyStart", Refusing,
		[](Shopper& player, Till& till) {
			PayRefused(player, till);
			// The shop's refusal leaves a receipt to send again, and this time silence meets it.
			// The player must end up at a title that can be started anew, with the purchase still
			// owned.
			till.mood = Deaf;
			player.Info().MoveToTitle();
			player.Tap("TitlePopup/kBtnStart");
			player.patience = 120;
			player.Tap("SystemMessageUnit/kOkBtn");
			EXPECT_EQ(till.CountOf(ProductC2S::ReqStorePurchaseInApp), 2);
			player.WaitUntil([&] { return player.CanTap("TitlePopup/kBtnStart"); }, "the title");
		},
		1, 1 },
	{ "KilledBeforeTheServerKnew", Deaf, PayUnanswered, 1, 1 },
	{ "KilledBeforeTheAnswer", Mute, PayUnanswered, 1, 1 },
	{ "NotConsumed", Honest,
		[](Shopper& player, Till&) {
			// The server books the receipt but the store keeps the purchase. After the restart it
			// comes as a duplicate, so paid stays 1.
			Store().failsToConsume = true;
			Pay(player);
			player.WaitForText(Text("Msg_Store_PaySuccess"));
		},
		1, 1 },
	{ "TwoPending", Refusing,
		[](Shopper& player, Till& till) {
			PayRefused(player, till);
			// A refused purchase must not block or replace the next one: both stay owned, and the
			// restart delivers both.
			PayRefused(player, till);
		},
		2, 2 },
	{ "OneRefusedAndOnePaid", Refusing,
		[](Shopper& player, Till& till) {
			PayRefused(player, till);
			// Only the second purchase is settled here. The first stays with the store until the
			// restart, hence two paid but one owned.
			till.mood = Honest;
			Pay(player);
			player.WaitForText(Text("Msg_Store_PaySuccess"));
		},
		2, 1 },
};
} // namespace

using Money = testing::TestWithParam<MoneyCase>;

TEST_P(Money, IsNeverLost)
{
	const MoneyCase& each = GetParam();
	// Declared before the player, which keeps a pointer to it, so that it is destroyed after the
	// player.
	Till till;
	Shopper player(till);
	OpenGemShelf(player);
	till.mood = each.mood;
	each.act(player, till);
	EXPECT_EQ(Store().Owned().size(), each.ownedAfterwards);

	// Whatever the case left behind must now be delivered by an ordinary sign-in, with no visit to
	// the shop.
	till.mood = Honest;
	till.Release(eConnectKind{});
	player.Restart();
	player.SignIn();
	EXPECT_EQ(till.booked.size(), each.paid);
	EXPECT_TRUE(Store().Owned().empty());
	EXPECT_EQ(IAPManager::Instance().GetPendingListCount(), 0);
}
INSTANTIATE_TEST_SUITE_P(, Money, testing::ValuesIn(kCases), testing::PrintToStringParamName());

TEST(RealMoney, IsNeitherAskedForNorTakenOffline)
{
	Shopper player;
	player.Tap("MainPopup/kPassBtn");
	player.Tap("kPassUpgradeObj");
	player.Tap("PassUpgradePopup/kYesBtn");
	player.WaitForText(Text("Store_Buy_TCash_Lack", 900));
	EXPECT_EQ(player.Screen<UITCashLackPopup>(), nullptr) << "nothing there could be bought";
	player.PressBack();

	UIShopPopup& shop = player.Open<UIShopPopup>([](auto& popup) { popup.SetData(eStoreSubType::Shop_Cash); });
	// Shelves with nothing to sell offline must be missing from the tabs, not shown empty or with
	// a notice.
	for (const std::string& shelf : player.ReadAll(*player.Find("ShopPopup/kTabFList")))
	{
		player.TapText(shelf);
		player.Wait(0.5f);
		EXPECT_FALSE(player.SeesText(Text("UI_OnlineOnly")) || player.SeesText(Text("Store_Empty"))) << shelf;
	}
	shop.CloseUI();
	player.Settle();
	// Asks for the gem product directly, past the shelves, so the purchase itself has to refuse
	// while offline.
	player.Await(ShowShopBuyPopup(*player.Info().GameTable->FindStore(100041), {}));
	player.WaitForText(Text("Msg_Offline_NotForSale"));
	EXPECT_TRUE(Store().Owned().empty());
}

TEST(RealMoney, CoversMissingTokens)
{
	ScriptedServer server;
	Shopper player(server);
	player.Open<UITCashLackPopup>([](auto& popup) { popup.SetData(900); });
	EXPECT_EQ(player.Read("kAmountLabel"), "+1,000"); // the first product that covers them
	player.Tap("TCashLackPopup/ShopBtn");
	player.WaitFor<UIShopPopup>();
	EXPECT_EQ(player.Read("kShelfLabel"), Text("Store_Name_0_8"));
}

TEST(RealMoney, ThePCStoresOrdersStayUntilTheServerTakesThem)
{
	ScriptedServer server;
	Shopper player(server);
	PktMsgUserProdPack pack;
	auto& orders = pack.store_.emplace_back().inAppState_.infos_;
	orders.push_back({ .paymentID_ = { "p1" }, .storeItemID_ = { "dravix.gems.100" } });
	orders.push_back({ .storeItemID_ = { "dravix.gems.550" } }); // never paid
	// Only the order with a payment ID may be sent. The refusal must keep it, the first round then
	// delivers it, and the second finds nothing left: one refused and one accepted request make 2.
	IAPManager::Instance().SetPendingProduct(pack);
	server.Refuse(ProductC2S::ReqStorePurchaseInAppDMM, 111437);
	player.Await(IAPManager::Instance().Send_PendingOrderDMM());
	server.On(ProductC2S::ReqStorePurchaseInAppDMM, [&] { server.Push(ProductS2C::AckStorePurchaseInApp, "{}"); });
	for (int round = 0; round < 2; round++)
		player.Await(IAPManager::Instance().Send_PendingOrderDMM());
	EXPECT_EQ(server.CountOf(ProductC2S::ReqStorePurchaseInAppDMM), 2);
}

TEST(RealMoney, AStoreControllersEventsUnblockTheScreenAndItsOrdersReachTheServer)
{
	struct Controller : StoreController
	{
		std::vector<bool> fetches;
		void FetchPurchases(bool processPendingOrders) override { fetches.push_back(processPendingOrders); }
	} controller;
	ScriptedServer server;
	Shopper player(server);
	IAPManager& iap = IAPManager::Instance();
	// One order for two products, raised twice below, by "purchases" and by "pending".
	const StoreOrder order{ { "dravix.gems.100", "dravix.gems.550" }, "r1" };
	server.On(ProductC2S::ReqStorePurchaseInApp, [&] { server.Push(ProductS2C::AckStorePurchaseInApp, "{}"); });
	const struct
	{
		const char* name;
		std::function<void()> raise;
		std::string toast = {};
	} events[] = {
		{ "products", [&] { iap.OnProductsFetched(controller); } },
		{ "no products", [&] { iap.OnProductsFetchFailed(); } },
		{ "purchases", [&] { iap.OnPurchasesFetched({ order }); } },
		{ "confirmed", [&] { iap.OnPurchaseConfirmed(); } },
		{ "failed without a reason", [&] { iap.OnPurchaseFailed(ePurchaseFailure::Unknown); } },
		{ "failed", [&] { iap.OnPurchaseFailed(ePurchaseFailure::UserCancelled); }, "Msg_Store_PayCancel" },
		{ "disconnected", [&] { iap.OnStoreDisconnected(); }, "Msg_Store_PayFail" },
		{ "pending", [&] { iap.OnPurchasePending(order); }, "Msg_Store_PaySuccess" },
	};
	// The events without a toast come first, so a cancel message seen during one of them cannot be
	// left over from "failed".
	for (const auto& event : events)
	{
		SCOPED_TRACE(event.name);
		// Put up again for each event, so that none passes because an earlier one lifted the
		// block.
		CommonUIManager::Instance().ShowBlock(eBlockType::None);
		event.raise();
		player.Settle();
		if (!event.toast.empty())
			player.WaitForText(Text(event.toast));
		else
		{
			EXPECT_FALSE(player.SeesText(Text("Msg_Store_PayCancel")));
		}
	}
	// Over all eight events the controller is asked once for its purchases, and told not to
	// process pending orders itself.
	EXPECT_EQ(controller.fetches, std::vector{ false });
	// Has to be an ASSERT, since the search result below is dereferenced without a check. Raising
	// the order twice must still send one request.
	ASSERT_EQ(server.CountOf(ProductC2S::ReqStorePurchaseInApp), 1);
	const auto sent = std::ranges::find(server.received, ProductC2S::ReqStorePurchaseInApp, &ScriptedServer::Received::id);
	EXPECT_TRUE(sent->arguments.find("r1") != std::string::npos && sent->arguments.find("100041") != std::string::npos);
	EXPECT_EQ(iap.PendingOrders().size(), 2u);
	// Two entries are still waiting after that single request; sending them explicitly must clear
	// the list.
	player.Await(iap.Send_PendingOrder());
	EXPECT_TRUE(iap.PendingOrders().empty());

	iap.OnError_AckStorePurchaseInAppDMM(eZAVErr::SVR_STOR_INAPP_ERR_NOT_USE_SENDBOX);
	player.WaitForText(GetServerErrorText(111467));
}

TEST(BirthDate, IsADayOfTheCalendarUntilToday)
{
	const DateTime now(2026, 3, 6, 12);
	// Pairs on either side of each limit: 2000 was a leap year and 1900 was not, 1900-01-01 is the
	// earliest day accepted, and today still counts while tomorrow does not.
	const std::tuple<const char*, const char*, const char*, bool> dates[] = { { "2000", "2", "29", true },
		{ "1900", "2", "29", false }, { "1900", "1", "1", true }, { "1899", "12", "31", false }, { "2026", "3", "6", true },
		{ "2026", "3", "7", false }, { "2001", "13", "1", false }, { "2001", "", "1", false }, { "x", "1", "1", false } };
	for (const auto& [year, month, day, isValid] : dates)
		EXPECT_EQ(ParseBirthDate(year, month, day, now).has_value(), isValid) << year << "-" << month << "-" << day;
	// Dates are packed as year, month, day. On 2026-03-06 someone born on 2007-03-06 turns 19 and
	// is no minor, one born a day later still is. Zero, no date given, does not count as a minor.
	EXPECT_FALSE(IsMinor(20070306, now));
	EXPECT_TRUE(IsMinor(20070307, now));
	EXPECT_FALSE(IsMinor(0, now));
}

TEST(BirthDate, IsKeptOnlyOnceTheServerHasIt)
{
	ScriptedServer server;
	Shopper player(server);
	std::string outcome;
	player.Open<UIAgeVerificationPopup>(
		[&](auto& popup) { popup.SetCallback([&] { outcome += "ok"; }, [&] { outcome += "no"; }); });
	player.Type("kYear_Input", "2001");
	player.Type("kMonth_Input", "3");
	player.Type("kDay_Input", "5");
	// With the refusal the date must stay unset and the popup open, so the second attempt needs no
	// typing.
	server.Refuse(GlobalC2S::ReqUserPlatformInfoSet, 110048);
	player.Tap("AgeVerificationPopup/OkBtn");
	player.Tap("MessagePopup/kYesBtn");
	player.Tap("SystemMessageUnit/kOkBtn");
	EXPECT_EQ(player.Info().UserData.Birthday, 0u);
	server.Answer(GlobalC2S::ReqUserPlatformInfoSet, "{}");
	player.Tap("AgeVerificationPopup/OkBtn");
	player.Tap("MessagePopup/kYesBtn");
	player.WaitUntilGone<UIAgeVerificationPopup>();
	EXPECT_EQ(player.Info().UserData.Birthday, 20010305u);
	// Exact text, so a callback run on the refusal, run twice or run as "no" would show.
	EXPECT_EQ(outcome, "ok");
}

TEST(LegalNotices, HaveATabEach)
{
	Player player({ .account = Account() });
	UIShopPopup& shop = player.Open<UIShopPopup>([](auto& popup) { popup.SetData(eStoreSubType::Shop_Gold); });
	EXPECT_FALSE(player.Sees("kDMMLawBtn"));
	shop.Owner().FindChild("Content/kShelfRoot/kDMMLawBtn")->SetActive(true); // as the PC store has it
	player.Tap("kDMMLawBtn");
	// The text has to follow the chosen tab.
	player.Tap("Law2Btn");
	EXPECT_EQ(player.Read("kLawDesc_Lbl"), Text("Store_Law2_Desc"));
	player.Tap("kDMMLawObj/CloseBtn");
	EXPECT_FALSE(player.Sees("kDMMLawObj"));
}
