/*
 * Plays the shop and the market through their screens and checks prices, limits, restocking and
 * rewards. A typical test notes what the player owns, buys through the popups, closes the rewards
 * with TakeRewards and compares the difference. Most run offline on a seasoned account; a
 * ScriptedServer steps in where an answer has to be dictated or refused. Time is moved with Sleep,
 * which lets limits and offers run out within a test.
 */
#include "ShopPlayer.h"

#include "game/base/Formats.h"
#include "game/rules/Store.h"
#include "game/services/AnalyticsManager.h"
#include "game/services/AnalyticsService.h"
#include "game/state/ItemData.h"
#include "game/state/ServerTime.h"
#include "game/state/ShopData.h"
#include "game/ui/event/GuerrillaPopups.h"
#include "game/ui/shop/OfferPopups.h"
#include "game/ui/shop/UIMarketPopup.h"
#include "game/ui/shop/UIShopPopup.h"

// The amounts are fixed because several tests compare the gems with exactly 20,000.
static Account Rich() { return Account::Seasoned().Goods(eGOODSTYPE::CASH, 20'000).Goods(eGOODSTYPE::GOLD, 900'000); }

/// What the open popup's button asks for.
static std::string PriceIn(Shopper& player, const std::string& popup) { return player.Read(popup + "/kYesBtn/kTextLabel"); }

TEST(Shop, TakesThePriceItShowsOnceAndRestocksAtMidnight)
{
	struct Recording : LocalAnalytics
	{
		std::vector<std::string> events;
		void Send(const AnalyticsEvent& event) override { events.push_back(event.name); }
	};
	Shopper player(Rich());
	auto service = std::make_unique<Recording>();
	// Taken before the move: the manager then owns the object, but its address stays the same.
	const Recording& analytics = *service;
	AnalyticsManager::Instance().SetService(std::move(service));
	player.Await(AnalyticsManager::Instance().Initialize());

	player.Tap("MainPopup/ShopBtn"); // to the daily packs, since one of them is free
	player.TapIn(player.Row("kLargeFList", 2), "BuyBtn");
	const int64_t gems = player.Gems(), invitations = player.Items(117001);
	// Read before buying, so that the charge is compared with what the player was shown.
	const std::string shown = PriceIn(player, "PackageInfoPopup");
	// The second tap must buy nothing: one price, one invitation and one SHOP_BUY event are
	// expected.
	player.DoubleTap("PackageInfoPopup/kYesBtn");
	player.TakeRewards();
	EXPECT_EQ(ToCount(gems - player.Gems()), shown);
	EXPECT_EQ(player.Items(117001), invitations + 1);
	EXPECT_EQ(analytics.events, (std::vector<std::string>{ "SHOP_OPEN", "SHOP_BUY" }));

	EXPECT_TRUE(player.Sees("kLargeFList/2/kLockObj"));
	// A sold-out package can still be looked at, only without its button to buy.
	player.TapIn(player.Row("kLargeFList", 2), "BuyBtn");
	player.WaitFor<UIPackageInfoPopup>();
	EXPECT_FALSE(player.Sees("PackageInfoPopup/kYesBtn"));
	player.Sleep(TimeSpan::FromDays(1));
	// The restock must also close the popup that was left open, as it shows the state of the day
	// before.
	player.WaitUntilGone<UIPackageInfoPopup>();
	EXPECT_FALSE(player.Sees("kLargeFList/2/kLockObj"));
}

TEST(Shop, LeadsThroughTheStepsOfAPackageAndFillsAPickPackage)
{
	Shopper player(Rich());
	player.Tap("MainPopup/ShopBtn");
	player.TapText(Text("Store_Name_0_1")); // what is sold only online comes last
	player.Tap("kFullSlotList/RatesBtn");
	player.WaitForText("60.0%");
	player.Tap("kRateToggle");
	player.WaitUntil([&] { return !player.SeesText("60.0%"); }, "amounts in place of rates");
	player.Tap("StepUpPackInfoPopup/OkBtn");
	const int64_t gold = player.Gold();
	// The marks come in the order of the steps: the paid one first, then the free one it unlocks,
	// which is claimed without a confirmation.
	for (const char* mark : { "kPayMarkObj", "kFreeMarkObj" })
	{
		player.WaitFor(mark);
		const bool isFree = mark == std::string_view("kFreeMarkObj");
		EXPECT_EQ(player.SeesText(Text("UI_Claim")), isFree);
		player.Tap("kFullSlotList/BuyBtn");
		if (!isFree) // a gift needs no question
			player.Tap("PackageInfoPopup/kYesBtn");
		player.TakeRewards();
	}
	// The sum over both steps.
	EXPECT_EQ(player.Gold(), gold + 20'000);

	player.Tap("kFullArrowRightObj");
	player.Wait(1);
	player.Tap("kFullSlotList/BuyBtn");
	player.Tap("kPackageInfoFList/0/kRewardList");
	// With only the first row tapped the package is turned down. The popup stays open, and tapping
	// the second row completes the choice, so both rewards arrive below.
	player.Tap("PackageSelectPopup/kYesBtn");
	player.WaitForText(Text("Store_SelectPackage_Err_NotSelected"));
	player.Tap("MessagePopup/kOkBtn");
	player.Tap("kPackageInfoFList/1/kRewardList");
	const int64_t notes = player.Items(101003), plans = player.Items(115001);
	player.Tap("PackageSelectPopup/kYesBtn");
	player.TakeRewards();
	EXPECT_EQ(player.Items(101003), notes + 3);
	EXPECT_EQ(player.Items(115001), plans + 1);
}

TEST(Shop, AFullStorageKeepsTheGemsAndAFreeOneOpensTheCrate)
{
	Shopper player(Rich());
	// Leaves room for a single artifact and remembers the real limit, which is put back below.
	const int room = std::exchange(player.Info().UserData.MaxArtifactSlot, 1);
	const size_t cores = player.Info().ArtifactList.size();
	player.Tap("MainPopup/ShopBtn");
	player.TapText(Text("Store_Name_0_5"));
	player.TapIn(player.Row("kLargeFList", 2), "BuyBtn");
	player.Tap("PackageInfoPopup/kYesBtn");
	// The refusal lies over the package popup, so closing it leads back there and the purchase can
	// be tried again without reopening.
	player.Tap("MessagePopup/CloseBtn");
	EXPECT_EQ(player.Gems(), 20'000);
	player.Info().UserData.MaxArtifactSlot = room;
	player.Tap("PackageInfoPopup/kYesBtn");
	player.TakeRewards();
	EXPECT_EQ(player.Info().ArtifactList.size(), cores + 1);
}

TEST(Shop, ASurpriseOpensNothingButMarksItsButtonInTheLobby)
{
	Shopper player;
	// The rate and the cleared time let an offer come up during the test.
	player.Info().GameConfig.StoreSuddenRate = 10'000;
	player.Info().UserData.SuddenPackageNextTime = {};
	player.Tap("RecruitBtn");
	// Time for a popup to intrude on the recruit page, which must stay on top. The same is checked
	// in the lobby.
	player.Wait(3);
	EXPECT_EQ(player.TopScreen(), eScreen::RecruitPopup);
	player.PressBack();
	player.Wait(4);
	EXPECT_EQ(player.TopScreen(), eScreen::MainPopup);
	EXPECT_TRUE(player.Sees("kSurprisePackageNoticeObj"));
	player.Tap("kSurprisePackageBtn");
	player.WaitFor<UISurprisePackagePopup>();
	player.PressBack();
	player.Wait(2);
	// Looking at the offer clears the mark but not the button, since nothing was bought.
	EXPECT_TRUE(player.Sees("kSurprisePackageBtn"));
	EXPECT_FALSE(player.Sees("kSurprisePackageNoticeObj"));
}

TEST(Shop, TheSurprisePackageIsSoldOnce)
{
	Shopper player(Rich());
	UserData& user = player.Info().UserData;
	user.SuddenPackageTID = 600001;
	// The offer is put in place by hand, with ten minutes left, so the test does not depend on a
	// draw.
	user.SuddenPackageBuyEndTime = GetCurrentServerTime(player.Info()).AddSeconds(600);
	player.Open<UISurprisePackagePopup>();
	player.Tap("SurprisePackagePopup/kYesBtn");
	player.WaitFor<UIBuyConfirmPopup>();
	// The first button only asks; the gems go once the confirmation is accepted.
	EXPECT_EQ(player.Gems(), 20'000);
	player.Tap("BuyConfirmPopup/OkBtn");
	player.TakeRewards();
	EXPECT_LE(user.SuddenPackageBuyEndTime, GetCurrentServerTime(player.Info())) << "the lobby's button goes";
	player.Open<UISurprisePackagePopup>();
	EXPECT_FALSE(player.CanTap("SurprisePackagePopup/kYesBtn"));
	// Charged once: 20,000 - 60 = 19,940.
	EXPECT_EQ(player.Gems(), 20'000 - 60);
}

TEST(Shop, ACalendarOpensOnceBoughtAndAMonthlyCardCountsDown)
{
	ScriptedServer server;
	Shopper player(server);
	GameInfo& info = player.Info();
	// The scripted account brings no gems, so they are set directly.
	info.UserData.Goods[static_cast<size_t>(eGOODSTYPE::CASH)] = 1000;
	info.MonthlyFeeList.Add({ .EndTime = GetCurrentServerTime(info).AddDays(3), .TableID = 2 });
	// The answer holds the login calendar that must open after the purchase. It comes half a
	// second late, so the screen has to cope with waiting.
	server.Answer(
		ProductC2S::ReqStorePurchase, "{'products_': {'pack_': [{'grlLogin_': {'infos_': [{'tid_': 2, 'val_': 6}]}}]}}", 0.5f);
	player.Open<UIShopPopup>([](auto& shop) { shop.SetPreset(100005); });
	player.Tap("kFullSlotList/BuyBtn");
	player.Tap("PackageInfoPopup/kYesBtn");
	player.WaitFor("GuerrillaLoginPopup/kStampObj");
	player.Wait(1.5f);
	player.Tap("GuerrillaLoginPopup/CloseBtn");
	player.WaitUntilGone<UIGuerrillaLoginPopup>();

	player.TapText(Text("Store_Name_0_3"));
	// The card added above has TableID 2 and is found in row 1; row 0 was not bought and must show
	// no time.
	EXPECT_EQ(player.Read("kMonthlyFList/1/kPurchasedLabel"), GetTimeLeft(info.MonthlyFeeList[0]->EndTime));
	EXPECT_FALSE(player.Sees("kMonthlyFList/0/kPurchasedLabel"));
	player.Wait(0.5f);
	player.TakePicture("shop-monthly-card");
}

TEST(Market, EmptiesAShelfInOneGo)
{
	Shopper player;
	GameInfo& info = player.Info();
	player.Open<UIMarketPopup>();
	// Added up before buying, because the purchase uses up the remaining counts that each price is
	// multiplied by.
	int price = 0;
	for (const StoreRow* row : GetShelf(info, eStoreMainType::Market, eStoreSubType::Market_Gold))
		price += GetOffer(info, *row).price * GetLimitedCnt(info, row->ID);
	const int64_t gold = player.Gold();
	player.Tap("kBuyAllBtn");
	player.Tap("BuyConfirmPopup/OkBtn");
	player.TakeRewards();
	EXPECT_EQ(player.Gold(), gold - price);
	EXPECT_FALSE(player.Sees("kBuyAllBtn"));
	for (const StoreRow* row : GetShelf(info, eStoreMainType::Market, eStoreSubType::Market_Gold))
		EXPECT_TRUE(IsSoldOut(info, *row)) << row->ID;
}

TEST(Market, SellsTheDrawnOfferAndRefillsOnce)
{
	Shopper player(Rich());
	player.Tap("MainPopup/MarketBtn");
	// Nothing has been bought yet, so there is nothing to refill and the reset is refused without
	// a charge.
	player.Tap("ResetBtn");
	player.WaitForText(Text("Market_ClearCnt_Err_NotBuy"));

	// A copy, since the reset further down renews the offers while these values are still
	// compared.
	const MarketSlotData offer = *player.Info().ServerData.RandomMarketList.Look(200001);
	const int64_t gold = player.Gold(), owned = player.Items(offer.RewardIndex);
	EXPECT_EQ(player.Read("kMarketFList/0/BuyBtn/kTextLabel"), ToCount(offer.Price));
	player.TapIn(player.Row("kMarketFList", 0), "BuyBtn");
	EXPECT_EQ(PriceIn(player, "ItemBuyPopup"), ToCount(offer.Price));
	EXPECT_EQ(player.Read("ItemBuyPopup/kOwnedLabel"), Text("HaveCnt", ToCount(owned)));
	player.Tap("ItemBuyPopup/kYesBtn");
	player.TakeRewards();
	EXPECT_EQ(player.Gold(), gold - offer.Price);
	EXPECT_EQ(player.Items(offer.RewardIndex), owned + offer.RewardValue);
	EXPECT_TRUE(player.Sees("kMarketFList/0/kLockObj"));

	player.Tap("ResetBtn");
	// A double tap must refill and charge once.
	player.DoubleTap("MarketBuyResetPopup/YesBtn");
	player.WaitForText(Text("OnAck_GetMarketList"));
	EXPECT_FALSE(player.Sees("kMarketFList/0/kLockObj"));
	EXPECT_EQ(player.Gems(), 20'000 - player.Info().GameConfig.MarketClearPurchaseGemValue);
	player.Settle();
	// The day's only refill is used up, so this one is refused although the gems would suffice.
	player.Tap("ResetBtn");
	player.WaitForText(Text("Market_ClearCnt_Err_Limit"));

	player.Sleep(TimeSpan::FromDays(1));
	player.Wait(1.5f);
	// After a day the offers must have been renewed with the market still open.
	EXPECT_GT(player.Info().ServerData.RandomMarketList[0]->ResetTime, GetCurrentServerTime(player.Info()));
}

TEST(Market, AQuantityCountsAgainstTheLimit)
{
	Shopper player(Rich().Item(106001, 1000));
	const int64_t medals = player.Items(106001);
	player.Tap("MainPopup/MarketBtn");
	player.TapText(Text("Store_Name_2_2"));
	// One costs 60 medals and five may be bought. The first round takes 2 for 120; in the second,
	// plus ten stops at the 3 that are left, for 180. Together that is 300.
	for (const auto& [button, price] : { std::pair{ "kPlusBtn", "120" }, { "kPlusTenBtn", "180" } }) // two of five, then the rest
	{
		player.TapIn(player.Row("kMarketFList", 0), "BuyBtn");
		player.Tap(button);
		EXPECT_EQ(PriceIn(player, "ItemBuyPopup"), price);
		player.Tap("ItemBuyPopup/kYesBtn");
		player.TakeRewards();
	}
	EXPECT_EQ(player.Items(106001), medals - 300);
	EXPECT_TRUE(player.Sees("kMarketFList/0/kLockObj"));
}

TEST(Market, AQuantityStopsAtThePurse)
{
	Shopper player(Rich());
	// Enough for two at 60 each, but not for a third at 180.
	player.Info().ItemList.Look(106001)->Count = 130;
	player.Tap("MainPopup/MarketBtn");
	player.TapText(Text("Store_Name_2_2"));
	player.TapIn(player.Row("kMarketFList", 0), "BuyBtn");
	player.Tap("kPlusTenBtn");
	EXPECT_EQ(PriceIn(player, "ItemBuyPopup"), "120"); // not the 300 of all five
}

TEST(Market, OffersThatRanOutBehindAnotherPageAreRenewed)
{
	Player player({ .account = Account::Seasoned() });
	player.Open<UIMarketPopup>();
	FManager::Instance().ShowUI(eScreen::InventoryPopup);
	player.Settle();
	// The offers run out while the inventory covers the market, so the market has to notice when
	// it comes back.
	player.Sleep(TimeSpan::FromHours(25));
	player.PressBack();
	player.WaitFor<UIMarketPopup>();
	const GameInfo& info = player.Info();
	// An empty list would let the loop below pass without checking anything.
	ASSERT_FALSE(info.ServerData.RandomMarketList.empty());
	for (const auto& slot : info.ServerData.RandomMarketList)
	{
		EXPECT_GT(slot->ResetTime, GetCurrentServerTime(info));
	}
}

TEST(Market, StaysShutWhenItsOffersCannotBeRenewed)
{
	ScriptedServer server;
	Shopper player(server);
	// An expired offer makes the market ask for new ones, and the refusal must close it instead of
	// showing old goods.
	player.Info().ServerData.RandomMarketList.Add().TableID = 200001; // long expired
	server.Refuse(ProductC2S::ReqGetStoreList, 110048);
	player.Tap("MainPopup/MarketBtn");
	player.Tap("SystemMessageUnit/kOkBtn");
	player.WaitUntilGone<UIMarketPopup>();
	DismissPopups(player);

	// The refusal is still in force, yet a list with no offers at all must not keep the market
	// shut: it opens on another shelf.
	player.Info().ServerData.RandomMarketList.clear();
	player.Tap("MainPopup/MarketBtn");
	player.WaitFor<UIMarketPopup>();
	EXPECT_EQ(player.Read("kShelfLabel"), Text("Store_Name_2_4")); // no offers, no gold stall
}
