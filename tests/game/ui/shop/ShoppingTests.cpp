// What every screen that sells something calls.
#include "ShopPlayer.h"

#include "game/localserver/NetLocalSvr.h"
#include "game/ui/common/rewards/UIRewardSelectPopup.h"
#include "game/ui/lobby/charge/UIAPChargePopup.h"
#include "game/ui/shop/BuyPopups.h"
#include "game/ui/shop/Shopping.h"
#include "tests/support/model/OfflineTest.h"

// The task scope is declared last and so is destroyed first, while the player and the screens it
// drives still exist.
struct Shopping : testing::Test
{
	Player player{ { .account = Account() } };
	NetLocalSvr& server = NetLocalSvr::Instance();
	TaskScope tasks;

	const StoreRow& Product(int id) { return *player.Info().GameTable->FindStore(id); }
	int64_t Items(int id) { return GetHaveCount(player.Info(), eREWARDTYPE::ITEM, id); }
	// The lambda takes its references as parameters, since a coroutine keeps parameters in its own
	// frame but not captures. The result stays false until the purchase has run to its end.
	bool Buy(int id)
	{
		bool isBought = false;
		player.Await(
			[](const StoreRow& row, bool& result) -> Task { result = co_await BuyProduct_Shop(row, 1); }(Product(id), isBought));
		return isBought;
	}
};

TEST_F(Shopping, ARefusedPurchaseSaysWhyOnceAndTakesNothing)
{
	// Bought straight from the local server, so that the first case below finds this product sold
	// out.
	server.Proc_Purchase(Product(100004), 1, {});
	server.GetLedger().SetGoods(eGOODSTYPE::CASH, 10);
	player.Sleep(TimeSpan::FromDays(1));
	// Taken after the setup purchase, the cash change and the day's sleep, so that a difference at
	// the end can come from nothing but the refused attempts.
	const std::string before = DescribeAccount(player.Info());
	const std::pair<const char*, int> cases[] = { { "sold out", 100004 }, { "too dear", 100062 }, { "yesterday's offer", 200001 },
		{ "a boost without a school", 302001 }, { "for real money, without a server", 100041 } };
	for (const auto& [name, product] : cases)
	{
		SCOPED_TRACE(name);
		EXPECT_FALSE(Buy(product));
		player.Settle();
		EXPECT_TRUE(player.TopScreen() != eScreen::None || player.Sees("MessageToastPopup"));
		// Takes away one message. A second one underneath would now be on top and fail the next
		// check.
		FManager::Instance().HideUI(false);
		EXPECT_EQ(player.TopScreen(), eScreen::None) << "told twice";
		FManager::Instance().HideAll(eScreen::None);
	}
	EXPECT_EQ(DescribeAccount(player.Info()), before);
}

TEST_F(Shopping, AChoiceIsBoughtOnlyWhenItIsMade)
{
	int done = 0;
	const int64_t before = Items(104004);
	const auto choose = [&] { tasks.Start(ShowShopBuyPopup(Product(100020), [&done] { done++; })); };
	choose();
	player.WaitFor<UIRewardSelectPopup>();
	// Backing out has to end the waiting task too. The count is still 0 further down, which covers
	// this cancelled attempt as well.
	player.PressBack();
	player.WaitUntil([this] { return tasks.IsEmpty(); }, "the purchase to end");

	choose();
	player.Tap(*player.Row("kRewardFList", 1).FindBelow("kItemSlot"));
	EXPECT_EQ(done, 0);
	player.Tap("RewardSelectPopup/kBuyBtn");
	player.WaitUntil([&] { return done == 1; }, "the purchase");
	EXPECT_EQ(Items(104004), before + 2);
}

TEST_F(Shopping, MoreTicketsAreSold)
{
	ShowTicketBuyPopup(eTICKETTYPE::AP);
	player.WaitFor<UIAPChargePopup>();
	EXPECT_TRUE(player.Sees("kUseConfirmBtn")) << "there is food";
	player.Screen<UIAPChargePopup>()->CloseUI();
	player.WaitUntilGone<UIAPChargePopup>();

	// Without food the same call has to offer a purchase instead of a use.
	server.GetLedger().RemoveItem(120001, 99);
	ShowTicketBuyPopup(eTICKETTYPE::AP);
	player.WaitFor<UIAPChargePopup>();
	EXPECT_TRUE(player.Sees("kBuyYesBtn"));
	player.Screen<UIAPChargePopup>()->CloseUI();
	player.WaitUntilGone<UIAPChargePopup>();

	ShowTicketBuyPopup(eTICKETTYPE::SCHOOL_RAID); // none are sold
	player.Settle();
	EXPECT_EQ(player.TopScreen(), eScreen::None);

	const auto tickets = [this] {
		return GetHaveCount(player.Info(), eREWARDTYPE::TICKET, static_cast<int>(eTICKETTYPE::DISPOSITION));
	};
	const int64_t before = tickets();
	ShowTicketBuyPopup(eTICKETTYPE::DISPOSITION);
	player.Tap("ItemBuyPopup/kYesBtn");
	player.WaitFor<UIRewardGetPopup>();
	// The expected gain is read from the product's row, so the test follows the table.
	EXPECT_EQ(tickets(), before + Product(204003).ProductValue);
}
