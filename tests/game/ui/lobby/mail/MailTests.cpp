/*
 * Takes mails through the mailbox screen and checks what reaches the player, what stays in the
 * list and which message explains it. The tests of the fixture write letters into the local
 * server's ledger, open the popup and tap as a player would; one test talks to a scripted server
 * instead. Letters are posted before the popup opens, so that they are there when it lists them.
 * Where rewards come up, their popup has to be closed before the mailbox can be used again.
 */
#include "game/protocol/LobbyMessages.h"
#include "game/rules/Goods.h"
#include "game/state/MailData.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/lobby/mail/UIMailPopup.h"
#include "tests/support/game/OnlineSetup.h"
#include "tests/support/server/ScriptedServer.h"

namespace
{

using enum eREWARDTYPE;

struct Mail : testing::Test
{
	// The mails that the account would bring along are removed, so the tests can count on exact
	// rows and sizes.
	Player player{ { .account = Account().With([](GameInfo& info) { info.MailList.clear(); }) } };

	static void Post(eREWARDTYPE type, int index, int value)
	{
		NetLocalSvr::Instance().GetLedger().AddMailData(eMailType::Event, 0, type, index, value);
	}
	void TakeRow(int index) { player.Tap(*player.Row("kMailListInstance", index).FindChild("GetBtn")); }
	// The introduction lies over the rewards, so it has to be gone before CloseRewards looks for
	// them.
	void MeetNewPupil()
	{
		player.Tap("kTouchBGBtn");
		player.WaitUntil([this] { return !player.Sees("kUnitNameLabel"); }, "the end of the introduction");
	}
	void CloseRewards()
	{
		player.WaitFor<UIRewardGetPopup>();
		player.PressBack();
		player.WaitUntilGone<UIRewardGetPopup>();
	}
	int64_t Gold() { return GetHaveCount(player.Info(), GOODS, 0); }
};

} // namespace

TEST_F(Mail, TakingTheLastOneLeavesTheEmptyMailboxAndTheRewardStays)
{
	const int64_t before = Gold();
	Post(GOODS, 0, 1200);
	player.Open<UIMailPopup>();
	EXPECT_EQ(player.Read("kMailCountLabel"), Text("Mail_RemainCount", 1));
	EXPECT_EQ(player.Read("MailPopup/kValueLabel"), "x1,200");
	TakeRow(0);
	CloseRewards();
	EXPECT_TRUE(player.Sees("kEmptyObj"));
	EXPECT_FALSE(player.CanTap("kGetAllBtn"));
	// After a restart the gold can no longer come from what the popup added to the old state.
	player.Restart();
	EXPECT_EQ(Gold(), before + 1200);
}

TEST_F(Mail, TakeAllGoesOnAfterTheFirstPage)
{
	const int64_t before = Gold();
	// Thirteen more than one page holds, so a single page's worth cannot empty the mailbox.
	const int letters = player.Info().GameConfig.PageMaxMailCnt + 13;
	for (int i = 0; i < letters; i++)
		Post(GOODS, 0, 10);
	player.Open<UIMailPopup>();
	player.Tap("kGetAllBtn");
	player.WaitFor<UIRewardGetPopup>();
	EXPECT_EQ(player.Read("RewardGetPopup/kRewardList/kCountLabel"), ToCount(letters * 10)) << "in one sum";
	CloseRewards();
	EXPECT_TRUE(player.Sees("kEmptyObj"));
	EXPECT_EQ(Gold(), before + letters * 10);
}

TEST(OnlineMail, TakeAllEndsThoughTheServerListsTakenMailsAgain)
{
	ScriptedServer server;
	Player player(OnlineSetup(server));
	SignInToLobby(player);
	// The mail is put into the client's list by hand. It stays there after being taken, which
	// would tempt a loop that runs until the list is empty.
	player.Info().MailList.Add({ .MailUID = 5, .ProductType = GOODS, .ProductValue = 10 });
	player.Open<UIMailPopup>();
	player.Tap("kGetAllBtn");
	// Long enough for a second request to show itself, if there were one.
	player.Wait(5);
	EXPECT_EQ(server.CountOf(LobbyC2S::ReqMailTakeProductList), 1);
}

TEST_F(Mail, TakeAllLeavesChoicesAndWhatWouldPassALimit)
{
	const int64_t limit = GetLimitCount(player.Info(), GOODS, 0);
	// Room for 150: the first 100 fit and leave 50, the second 100 would pass the limit by 50.
	// That letter and the choice are the two that stay.
	NetLocalSvr::Instance().GetLedger().SetGoods(eGOODSTYPE::GOLD, limit - 150);
	Post(SELECT, 8, 1);
	Post(GOODS, 0, 100);
	Post(GOODS, 0, 100);
	player.Open<UIMailPopup>();
	player.Tap("kGetAllBtn");
	CloseRewards();
	EXPECT_EQ(Gold(), limit - 50);
	player.Tap("kGetAllBtn");
	player.WaitForText(Text("Msg_Mail_AllGet_None"));
	EXPECT_EQ(player.Info().MailList.size(), 2u);
}

TEST_F(Mail, TakeAllFillsTheStorageButNoFurther)
{
	GameInfo& info = player.Info();
	Post(UNIT, 7, 1);
	Post(ARTIFACTCREATE, 664401101, 1);
	Post(UNIT, 12, 1);
	Post(ARTIFACTCREATE, 664401101, 1);
	// One free place of each kind for two letters of each kind, so one pupil and one artifact must
	// stay in the mailbox.
	info.UserData.MaxUnitSlot = static_cast<int>(info.UnitList.size()) + 1;
	info.UserData.MaxArtifactSlot = static_cast<int>(info.ArtifactList.size()) + 1;
	player.Open<UIMailPopup>();
	player.Tap("kGetAllBtn");
	MeetNewPupil();
	CloseRewards();
	player.WaitForText(Text("Msg_Mail_AllGet_Full"));
	EXPECT_EQ(info.MailList.size(), 2u);
	EXPECT_EQ(std::ssize(info.UnitList.Items()), info.UserData.MaxUnitSlot);
	EXPECT_EQ(std::ssize(info.ArtifactList.Items()), info.UserData.MaxArtifactSlot);
}

TEST_F(Mail, AChoiceStaysUntilOneIsPickedAndGivesThatOne)
{
	Post(SELECT, 8, 1);
	player.Open<UIMailPopup>();
	TakeRow(0);
	player.Tap("RewardSelectPopup/CloseBtn");
	// Closing the selection without a pick must not use up the mail.
	EXPECT_EQ(player.Info().MailList.size(), 1u);
	TakeRow(0);
	player.Tap(*player.Row("kRewardFList", 1).FindChild("kItemSlot"));
	player.Tap("RewardSelectPopup/kGetBtn");
	MeetNewPupil();
	player.WaitUntil([this] { return player.Sees("kEmptyObj"); }, "the empty mailbox");
	// Row 1 is the second offer. Checking that pupil 12 is absent would reveal a pick that is off
	// by one.
	EXPECT_TRUE(player.Info().CheckBook(UNIT, 13));
	EXPECT_FALSE(player.Info().CheckBook(UNIT, 12));
}

TEST_F(Mail, AnExpiredMailIsRefusedAndGoneAtTheNextVisit)
{
	const int64_t before = Gold();
	Post(GOODS, 0, 100);
	player.Open<UIMailPopup>();
	player.Sleep(TimeSpan::FromDays(31));
	player.Tap("kGetAllBtn");
	player.WaitForText(Text("OnAck_TimeRefreshDesc"));
	// Confirming the message closes the mailbox, too; the list is fresh when it is opened again.
	player.Tap("MessagePopup/kOkBtn");
	player.WaitUntilGone<UIMailPopup>();
	player.Open<UIMailPopup>();
	EXPECT_TRUE(player.Sees("kEmptyObj"));
	EXPECT_EQ(Gold(), before);
}

TEST_F(Mail, WhatANewerServerWritesReadsAsAParcel)
{
	Ledger& ledger = NetLocalSvr::Instance().GetLedger();
	ledger.AddMailData(eMailType::StringNumber, 9999, GOODS, 0, 1);
	// The cast makes a type from a bare number, as it would arrive from outside. Both rows must
	// fall back to the default text.
	ledger.AddMailData(static_cast<eMailType>(57), 3, GOODS, 0, 1);
	player.Open<UIMailPopup>();
	for (const int row : { 0, 1 })
		EXPECT_EQ(player.ReadAll(player.Row("kMailListInstance", row)).front(), Text("Mail_Reward_Msg_Default"));
}
