/*
 * Runs the flows that sit between screens and requests, and checks what they show, what they send
 * and when they stop. A flow is either finished in one go, or started and then stepped by hand so
 * that the test can act as the player in between. The player's part is played by calling a
 * callback of the last shown screen or by clearing the open screens. Results are read from the
 * account and from the recording ports.
 */
#include "FlowTest.h"
#include "game/requests/flows/LobbyChecks.h"
#include "game/requests/flows/LobbyEntry.h"
#include "game/requests/flows/Shopping.h"

using Flow = FlowTest;

TEST_F(Flow, TheLoginBonusIsDueTwoSecondsAfterMidnight)
{
	EXPECT_TRUE(Finish(LoginBonusCheck()));
	// One second past midnight is still too early. Advancing by 1 reaches 00:00:02, when the
	// second bonus is granted and the count becomes 2.
	clock.SetUtc(DateTime(2027, 3, 2, 0, 0, 1));
	EXPECT_FALSE(Finish(LoginBonusCheck()));
	clock.Advance(1);
	EXPECT_TRUE(Finish(LoginBonusCheck()));
	EXPECT_EQ(Info().UserData.LoginBonusGroupCnt, 2);
}

TEST_F(Flow, ChecksAskOnlyForWhatIsStale)
{
	const int portrait = Info().UserData.UserMainCharID;
	EXPECT_FALSE(Finish(UserMarkCheck()));
	// An invalid portrait makes the check ask, and the answer restores the former one.
	Info().UserData.UserMainCharID = -4;
	EXPECT_TRUE(Finish(UserMarkCheck()));
	EXPECT_EQ(Info().UserData.UserMainCharID, portrait);

	EXPECT_TRUE(Finish(PassCheck()));
	// Progress made in between has to survive a repeated check, which must not reset the pass.
	Info().PassList[0]->Exp = 300;
	EXPECT_TRUE(Finish(PassCheck()));
	EXPECT_EQ(Info().PassList[0]->Exp, 300);

	// One second past its time, a single mail is enough to make the list stale.
	Info().MailList[0]->RemainTime = clock.LocalNow().AddSeconds(-1);
	EXPECT_TRUE(Finish(MailCheck()));
	EXPECT_EQ(Info().MailMaxCount, std::ssize(Info().MailList));
	EXPECT_GT(Info().MailList[0]->RemainTime, clock.LocalNow());

	Info().IsServerTableChange = true;
	// The limit is still a minute away, so the guerrilla check has nothing to ask for. The table
	// check also returns false, yet clears its flag.
	Info().GuerrilaLimitList = { clock.LocalNow().AddMinutes(1) };
	EXPECT_FALSE(Finish(ServerTableChangeCheck()));
	EXPECT_FALSE(Info().IsServerTableChange);
	EXPECT_FALSE(Finish(GuerrillaMailCheck()));
}

TEST_F(Flow, ThePostLoginSyncReadsTheSchoolAndHandsOverToTheTitle)
{
	Server().Proc_ReqSchoolCreate({}, "Bells", "B", eLANGUAGE::ENG, eJoinCondiType::Public, 1, "", "");
	ports.app.SceneType = eSceneType::Title;
	Finish(CheckRecvNotiUserLoginChangeData());
	EXPECT_FALSE(Info().SchoolData.SchoolAchieveGroupList.empty());
	EXPECT_EQ(screens.calls, std::vector<std::string>{ "OnPost_LoginSuccess" });

	screens.calls.clear();
	tasks.Start(CheckRecvNotiUserLoginChangeData());
	// The account is released while the flow waits. It must then end quietly, without reporting a
	// successful login.
	Info().Release(); // back to the title while it waits
	Step(30);
	EXPECT_TRUE(tasks.IsEmpty());
	EXPECT_TRUE(screens.calls.empty());
}

TEST_F(Flow, ARefusedPurchaseSaysWhyOnceAndTakesNothing)
{
	// Sets up the refusals: one purchase uses up 100004, 10 gems are too few for 100062, and a
	// day's advance outdates 200001. The snapshot follows, so it covers only the refused attempts.
	Server().Proc_Purchase(Product(100004), 1, {});
	Stock().SetGoods(eGOODSTYPE::CASH, 10);
	clock.Advance(kDay);
	const std::string before = DescribeAccount(Info());
	const std::pair<const char*, int> cases[] = { { "sold out", 100004 }, { "too dear", 100062 }, { "yesterday's offer", 200001 },
		{ "a boost without a school", 302001 } };
	for (const auto& [name, product] : cases)
	{
		rules.told.clear();
		EXPECT_FALSE(Finish(BuyProduct_Shop(Product(product), 1))) << name;
		EXPECT_EQ(rules.told.size(), 1u) << name;
	}
	// This product is ordered from the platform store by its store ID. The port declines, so the
	// account must stay unchanged.
	EXPECT_FALSE(Finish(BuyProduct_Shop(Product(100041), 1)));
	EXPECT_EQ(flows.ordered, std::vector{ Product(100041).AOS_ID.Str() });
	EXPECT_EQ(DescribeAccount(Info()), before);
}

TEST_F(Flow, AChoiceIsBoughtOnlyWhenItIsMade)
{
	int done = 0;
	tasks.Start(ShowShopBuyPopup(Product(100020), [&done] { done++; }));
	// Closing the popup without a pick ends the flow and buys nothing. The count of 1 further down
	// confirms that this first round never called back.
	screens.open.clear();
	Step();
	EXPECT_TRUE(tasks.IsEmpty());

	tasks.Start(ShowShopBuyPopup(Product(100020), [&done] { done++; }));
	std::get<OpenRewardSelect>(flows.shown.back().Get()).onPick(2);
	screens.open.clear();
	Step();
	EXPECT_EQ(done, 1);
	EXPECT_EQ(Items(104004), 2);
}

TEST_F(Flow, MoreTicketsAreSold)
{
	ShowTicketBuyPopup(eTICKETTYPE::AP);
	// Without food left, the same popup must offer buying instead of using.
	Stock().RemoveItem(120001, 99);
	ShowTicketBuyPopup(eTICKETTYPE::AP);
	ShowTicketBuyPopup(eTICKETTYPE::DISPOSITION);
	ShowTicketBuyPopup(eTICKETTYPE::SCHOOL_RAID); // none are sold
	ASSERT_EQ(rules.opened.size(), 3u);
	EXPECT_EQ(std::get<OpenAPCharge>(rules.opened[0].Get()).mode, eAPChargeMode::Use);
	EXPECT_EQ(std::get<OpenAPCharge>(rules.opened[1].Get()).mode, eAPChargeMode::Buy);
	EXPECT_EQ(std::get<OpenItemBuy>(rules.opened[2].Get()).storeId, 204003);
	std::get<OpenItemBuy>(rules.opened[2].Get()).onBought();
	EXPECT_EQ(screens.calls.back(), "ShowPurchasedRewards");
}

TEST_F(Flow, OnlyASummonThatSucceededPlaysItsCutScene)
{
	const auto portal = [this](int id) { return std::make_shared<PortalData>(Info(), *Tables().FindPortalSummon(id)); };
	// A summon of zero is refused and leaves no cut scene, so just two are recorded for the three
	// calls.
	EXPECT_FALSE(Finish(PortalSummon(portal(2), 0, 0)));
	EXPECT_TRUE(Finish(PortalSummon(portal(2), 1, 0)));
	EXPECT_TRUE(Finish(PortalSummon(portal(1), 10, 1)));
	EXPECT_EQ(flows.cutScenes, (std::vector{ eGachaScene::SingleUnit, eGachaScene::Weapons }));
	EXPECT_EQ(Info().PortalResultData.RewardList.size(), 10u);
}

TEST_F(Flow, LoginBonusesAreShownOneAfterTheOther)
{
	// Type 0 marks a bonus that is not shown: of groups 3, 2 and 1, only 3 and 1 appear, in list
	// order.
	const GuerrillaLoginRow shownRow{ .UIType = 7 }, hiddenRow{ .UIType = 0 };
	Info().GuerrillaLoginList.Add({ 3, 1, &shownRow });
	Info().GuerrillaLoginList.Add({ 2, 1, &hiddenRow });
	Info().GuerrillaLoginList.Add({ 1, 1, &shownRow });
	tasks.Start(ShowDailyUI(true));
	for (const int group : { 3, 1 })
	{
		Step();
		const OpenGuerrillaLogin popup = std::get<OpenGuerrillaLogin>(flows.shown.back().Get());
		EXPECT_EQ(popup.groupId, group);
		// The next popup appears only after this one is closed.
		popup.onClose();
	}
	Step();
	EXPECT_EQ(flows.shown.back().Screen(), eScreen::DailyLoginBonusPopup);
	// The daily popup is the last, and the flow keeps waiting until it is closed too.
	EXPECT_FALSE(tasks.IsEmpty());
	screens.open.clear();
	Step();
	EXPECT_TRUE(tasks.IsEmpty());

	EXPECT_TRUE(Finish(ShowBannerUI(-1)));
	EXPECT_TRUE(
		std::ranges::is_sorted(std::get<OpenBanners>(flows.shown.back().Get()).banners, std::greater(), &BannerRow::Order));
}
