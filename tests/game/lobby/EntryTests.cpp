// From the title into the lobby, and the entry sequence there: whatever the server does, the player can go on.
#include "LobbyPlayer.h"

#include "engine/asset/Assets.h"
#include "game/base/AutoLogin.h"
#include "game/protocol/GlobalMessages.h"
#include "game/protocol/LoginMessages.h"
#include "game/rules/Store.h"
#include "game/state/ServerTime.h"
#include "game/title/TitleUIManager.h"
#include "game/ui/common/UIMessageCountDownPopup.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/event/GuerrillaPopups.h"
#include "game/ui/lobby/LobbyEntry.h"
#include "game/ui/lobby/banner/UIBannerPopup.h"
#include "game/ui/lobby/bonus/UIDailyLoginBonusPopup.h"
#include "game/ui/lobby/main/LobbyEntrySequence.h"
#include "game/ui/shop/UIShopPopup.h"
#include "tests/support/game/OnlineSetup.h"
#include "tests/support/server/ScriptedServer.h"

#include <set>

/// Stands at the title, and plays against the scripted server.
struct OnlineTest : testing::Test
{
	void GoToLobby()
	{
		// Starts from the title, so a test that has been in the lobby must first be led back
		// there.
		player.Tap("kBtnStart");
		player.WaitFor<UIMainPopup>();
		DismissPopups(player);
	}
	// Counts from the last time the list of received requests was cleared.
	size_t Count(uint16_t id) const { return std::ranges::count(server.received, id, &ScriptedServer::Received::id); }
	/// The server's empty answers leave everything else due, too.
	void Enter()
	{
		// The changed table and the empty bonus date make these parts of the entry due again, as
		// often as a test wants to run it.
		player.Info().IsServerTableChange = true;
		player.Info().UserData.LoginBonusRecentDate = {};
		player.Screen<UIMainPopup>()->CheckLobbyEntry(true);
	}

	// Declared before the player, who is set up with it, so that it is there first and goes last.
	ScriptedServer server;
	Player player{ OnlineSetup(server, DateTime(2027, 3, 6, 12)) };
};
using SignIn = OnlineTest;
using NobodyIsLockedOut = OnlineTest;

TEST_F(SignIn, TouchLeadsOverTheServersIntoTheLobby)
{
	player.Tap("kBtnStart");
	// A second touch, made by a direct call because the button may not take another tap by then.
	// It must not send a second login.
	TitleUIManager::Instance()->OnClick_Start();
	player.WaitFor<UIMainPopup>();
	EXPECT_EQ(Count(LoginC2S::ReqAccountAuthLogin), 1u);
	EXPECT_EQ(player.Read("kAccountPanel/kNameLabel"), "Tester");
}

TEST(Entry, TheLobbyLoadsWhileTheCoverCloses)
{
	Player player({ .account = Account::Seasoned(), .scene = "Title" });
	player.Tap("kBtnStart");
	// Waits for the manager and not for the window, so that the single frame after it can show
	// whether the window needs longer.
	player.WaitUntil([] { return LobbyUIManager::Instance() != nullptr; }, "the lobby's scene");
	player.Step();
	ASSERT_TRUE(player.Sees("MainPopup")) << "it has waited for a load";
	ASSERT_NE(Stage().GetFirstModel(), nullptr);
	const LoadGroups::Record* model = player.GetWorld().Get<Assets>().Groups().Find(Stage().GetFirstModel()->AssetPath);
	ASSERT_NE(model, nullptr);
	EXPECT_EQ(model->group, static_cast<int>(eResourceLoadType::Lobby)) << "or it would stay in memory during battles";
}

TEST_F(SignIn, SavedLinkComesFirstAndItsRefusalGivesTheTouchBack)
{
	Save_AutoLoginData({ .linkId = "ABC123XYZ", .password = "Bell-secret" }, true);
	EXPECT_EQ(Load_AutoLoginData()->password, "Bell-secret");
	// The saved link is asked about before the ordinary login. Its refusal ends the attempt, which
	// is why no login request has been counted.
	server.Refuse(GlobalC2S::ReqGetUserInfoFromAccountLink, 110046);
	player.Tap("kBtnStart");
	player.WaitForText(Text("Msg_Not_Detecting_Account"));
	EXPECT_EQ(Count(LoginC2S::ReqAccountAuthLogin), 0u);
	player.Tap("SystemMessageUnit/kOkBtn");
	player.Settle();
	FManager::Instance().HideUI(eScreen::AccountCodePopup);

	// For an account of this kind the password is not kept: what was saved as "stale" is read back
	// empty.
	Save_AutoLoginData({ eAccountType::GOOGLE, "someone", "stale" }, true);
	EXPECT_EQ(Load_AutoLoginData()->password, "");
	// The link now leads to an account, and the same touch that failed before goes through to the
	// lobby.
	server.Answer(GlobalC2S::ReqGetUserInfoFromAccountLink, "{'uuid_': 77}");
	GoToLobby();
}

TEST_F(SignIn, ServerThatFallsSilentAfterTheLoginLeadsBackToTheTitle)
{
	// The login itself is answered, but nothing follows it, so the player waits for a server that
	// no longer speaks.
	server.On(LoginC2S::ReqAccountAuthLogin, [this] { server.Push(LoginS2C::AckLoginAndUserInfo, "{}"); });
	// The waits of this test have to outlast the time after which the game itself gives up.
	player.patience = 70;
	player.Tap("kBtnStart");
	player.Tap("SystemMessageUnit/kOkBtn");
	player.WaitUntil([this] { return player.CanTap("kBtnStart"); }, "the title");
}

TEST_F(NobodyIsLockedOut, WhenARequestOfTheEntryIsRefused)
{
	GoToLobby();
	// What the way from the title has asked for does not belong to the entry.
	server.received.clear();
	Enter();
	DismissPopups(player);
	std::set<uint16_t> requests;
	for (const ScriptedServer::Received& request : server.received)
		requests.insert(request.id);
	// The entry's requests are collected from a run and not listed here. The lower limit keeps the
	// loop from passing because it had almost nothing to refuse.
	ASSERT_GE(requests.size(), 4u);
	for (const uint16_t request : requests)
	{
		SCOPED_TRACE(request);
		server.Refuse(request, 110048);
		Enter();
		player.Wait(1);
		// A refusal may open a message, but the block over the input has to go without the
		// player's help, because he could not tap anything under it.
		player.WaitUntil([] { return !CommonUIManager::Instance().IsBlocked(); }, "the input block to go");
		DismissPopups(player);
		// Answers normally again, so that just one request is refused in each round.
		server.Answer(request, "{}");
	}
}

TEST_F(NobodyIsLockedOut, WhenTheServerFallsSilentDuringTheEntry)
{
	player.patience = 70;
	GoToLobby();
	server.Ignore(GlobalC2S::ReqReflashLoginBonus);
	Enter();
	// The silence must end in a message. Half a second later the block has to be gone, too, or its
	// button could not be tapped.
	player.WaitForText(Text("Msg_Network_Unstable"));
	player.Wait(0.5f);
	EXPECT_FALSE(CommonUIManager::Instance().IsBlocked()) << "the later checks wait for a server that is gone";

	// The server comes back before the message is closed, so that the second way into the lobby
	// can succeed.
	server.Answer(GlobalC2S::ReqReflashLoginBonus, "{}");
	player.Tap("SystemMessageUnit/kOkBtn");
	player.WaitUntil([this] { return player.CanTap("kBtnStart"); }, "the title");
	GoToLobby();
}

TEST_F(NobodyIsLockedOut, WhenTheEntryStartsTwiceOrTheSceneEnds)
{
	GoToLobby();
	// The second start and the end of the scene come 0 to 13 frames after an entry began, so that
	// they meet it at different points of its sequence.
	for (int frames = 0; frames < 14; ++frames)
	{
		SCOPED_TRACE(frames);
		Enter();
		player.Wait(frames * Player::kFrame);
		Enter();
		DismissPopups(player);
		Enter();
		player.Wait(frames * Player::kFrame);
		player.OpenScene("Lobby");
		DismissPopups(player);
	}
}

TEST(LobbyEntry, NoticesComeInTurnAndDropTheWayBack)
{
	Player player({ .account = Account::Seasoned(), .scene = "Lobby" });
	GameInfo& info = player.Info();
	info.RefundReductionList.emplace_back();
	info.RefundReductionList.back().Type = eREWARDTYPE::GOODS;
	// The same row in both lists: the first notice told is the one for refunds, the second the one
	// for cheating.
	info.CheatingReductionList = info.RefundReductionList;
	// A way back that was left over. The notices take precedence, and it must be gone when they
	// are through.
	info.LobbyOpenUI = eMoveToUI::ArenaMatching;
	info.UserData.AccountRwdFlag = 0;
	info.GameConfig.AccountRwdReviewStageID = 101001;
	const LobbyEntrySteps steps{
		.checked = [](bool, bool) {}, .isScreenAtRest = [] { return true; }, .reviewAddress = "https://shop"
	};
	FManager::Instance().StartTask(RunLobbyEntry(steps));
	for (const char* notice : { "Popup_GoodsDeduct_Msg_1000", "Popup_GoodsDeduct_Msg_2000" })
	{
		player.WaitForText(Text(notice));
		player.Tap("MessageCountDownPopup/kOkBtn");
	}
	player.WaitForText(Text("Popup_Review_Desc"));
	EXPECT_EQ(info.LobbyOpenUI, eMoveToUI::NONE);
	EXPECT_TRUE(info.RefundReductionList.empty() && info.CheatingReductionList.empty()) << "told only once";
	DismissPopups(player);

	// A further entry finds both lists empty and the review already asked for, so a second passes
	// without a message.
	player.Screen<UIMainPopup>()->CheckLobbyEntry(false);
	player.Wait(1);
	EXPECT_FALSE(player.Screen<UIMessagePopup>()) << "the review is asked for once";

	// Changed tables end the stay in the lobby: the message's button leads back to the title.
	info.IsChangeTable = true;
	player.Screen<UIMainPopup>()->CheckLobbyEntry(false);
	player.Tap("SystemMessageUnit/kOkBtn");
	player.WaitFor("kBtnStart");
}

/// As if he had been here before anything of what the lobby announces now.
static void ForgetNews(Player& player)
{
	const GameInfo& info = player.Info();
	// The list exists for this player but names nothing he has seen, so whatever is announced now
	// counts as news. Without any list, what is there at his first visit is taken as known.
	for (const char* list : { "SeenNotices", "SeenBanners" })
		info.Settings.Store().SetText(Format("{0}.{1}", list, info.UserData.UUID), "/");
}

TEST(Entry, ANewDayOpensItsBonusWithOneOfTheNewsAndNothingComesLater)
{
	Player player({ .account = Account::Seasoned(), .scene = "Lobby", .isGreeted = true });
	ForgetNews(player);
	player.Info().UserData.SuddenPackageNextTime = DateTime(2099, 1, 1); // no offer by chance
	// Closing the last window is what makes the lobby look for something to open. The four seconds
	// afterwards leave time for it to appear.
	const auto visitShop = [&player] {
		player.Open<UIShopPopup>();
		player.PressBack();
		player.WaitUntilGone<UIShopPopup>();
		player.Wait(4);
	};
	const auto comeBack = [&player, visitShop] {
		visitShop();
		EXPECT_EQ(player.TopScreen(), eScreen::MainPopup) << "right after the last window";
		// Neither the return at once nor the one after five minutes may open anything, as the
		// day's share has been shown.
		player.Sleep(TimeSpan::FromMinutes(5));
		visitShop();
	};
	const auto close = [&player](eScreen screen) {
		player.WaitUntil([&] { return player.TopScreen() == screen; }, EnumName(screen));
		player.Settle();
		player.Wait(2); // for the stamp
		player.PressBack();
		player.Wait(2);
	};
	// A day for each: first the notices, then the banners. On the third day no news is left, which
	// the lobby's own window stands for here.
	for (const eScreen news : { eScreen::WebViewPopup, eScreen::BannerPopup, eScreen::MainPopup })
	{
		close(eScreen::DailyLoginBonusPopup);
		if (news != eScreen::MainPopup)
			close(news);
		EXPECT_EQ(player.TopScreen(), eScreen::MainPopup) << "another one has opened";
		comeBack();
		EXPECT_EQ(player.TopScreen(), eScreen::MainPopup) << "in the middle of play";
		// The next day's bonus needs both the new date and a window that closes.
		player.Sleep(TimeSpan::FromDays(1));
		visitShop();
	}
}

TEST(Entry, PupilsGreetAfterTheNews)
{
	Player player({ .account = Account::Seasoned(), .scene = "Lobby", .isGreeted = true });
	ForgetNews(player);
	// One piece of news a day, so the second day shows the banner. The restart makes the pupil
	// greet again.
	for (const eScreen news : { eScreen::WebViewPopup, eScreen::BannerPopup })
	{
		for (const eScreen window : { eScreen::DailyLoginBonusPopup, news })
		{
			player.WaitUntil([&] { return player.TopScreen() == window; }, EnumName(window));
			player.Settle();
			player.Wait(2); // for the stamp
			// The greeting's text has to wait until nothing covers the pupil.
			EXPECT_FALSE(player.Sees("kCharVoiceDescLabel")) << "behind " << EnumName(window);
			player.PressBack();
		}
		player.WaitFor("kCharVoiceDescLabel");
		player.Sleep(TimeSpan::FromDays(1));
		player.Restart();
	}
}

TEST(Entry, WhatWasThereBeforeHimIsNoNews)
{
	// The news is not forgotten here, so this first visit takes it as known. On both days the
	// greeting follows the bonus directly.
	Player player({ .account = Account::Seasoned(), .scene = "Lobby", .isGreeted = true });
	for (int day = 0; day < 2; day++)
	{
		player.WaitFor("DailyLoginBonusPopup");
		player.Settle();
		player.Wait(2); // for the stamp
		player.PressBack();
		player.WaitFor("kCharVoiceDescLabel");
		EXPECT_EQ(player.TopScreen(), eScreen::MainPopup) << day;
		player.Sleep(TimeSpan::FromDays(1));
		player.Restart();
	}
}

TEST(Entry, NewsThatHeHasOpenedHimselfStayClosed)
{
	Player player({ .account = Account::Seasoned(), .scene = "Lobby", .isGreeted = true });
	ForgetNews(player);
	player.Info().UserData.SuddenPackageNextTime = DateTime(2099, 1, 1);
	player.WaitFor("DailyLoginBonusPopup");
	DismissPopups(player);
	// By opening the notices himself he has seen them, so the next day goes on to the banner
	// instead of showing them again.
	player.Tap("NoticeBtn");
	player.WaitFor("WebViewPopup");
	player.Settle();
	player.PressBack();
	player.Settle();
	player.Sleep(TimeSpan::FromDays(1));
	player.Open<UIShopPopup>();
	player.PressBack();
	player.WaitFor("DailyLoginBonusPopup");
	player.Settle();
	player.Wait(2);
	player.PressBack();
	player.WaitFor("BannerPopup");
}

TEST(Entry, WhatHasOpenedWithoutABattleIsAnnouncedAtTheNextStart)
{
	Player player({ .account = Account().Level(2), .scene = "Title" });
	const auto enter = [&player] {
		// With the date of today the daily bonus is not due and cannot get in front of the window
		// under test.
		player.Info().UserData.LoginBonusRecentDate = GetCurrentServerTime(player.Info());
		player.Tap("kBtnStart");
		player.WaitFor<UIMainPopup>();
		player.Wait(2);
	};
	enter();
	DismissPopups(player);
	// The level rises without a battle, so the lobby has not had its usual occasion to announce
	// what it opens. The next start has to find the difference by itself.
	player.Info().UserData.Level = 3; // and the game was closed before the way home
	player.Restart();
	enter();
	player.Tap("ContentsOpenPopup/kLaterBtn");
	player.Settle();
	player.Restart();
	enter();
	// Putting it off with the later button also counts as told.
	EXPECT_FALSE(player.Sees("ContentsOpenPopup"));
}

TEST(Entry, LoginBonusesAreShownOneAfterTheOther)
{
	Player player({ .account = Account::Seasoned() });
	GameInfo& info = player.Info();
	const GuerrillaLoginRow& login = *info.GameTable->FindGuerrillaLogin(1);
	const GuerrillaLoginRow& reward = *info.GameTable->FindGuerrillaLogin(2);
	// A copy, so that the table keeps its own row. With a type of 0 the campaign has no window and
	// must be passed over.
	GuerrillaLoginRow hidden = reward;
	hidden.UIType = 0;
	for (const GuerrillaLoginData& campaign : { GuerrillaLoginData{ 3, 1, &reward }, { 2, 1, &hidden }, { 1, 1, &login } })
		info.GuerrillaLoginList.Add(campaign);
	TaskScope tasks;
	tasks.Start(ShowDailyUI(true));
	// Three campaigns give two windows: the reward with its caption first, then the plain login.
	for (const bool isReward : { true, false })
	{
		player.WaitFor<UIGuerrillaLoginPopup>();
		EXPECT_EQ(player.Sees("kLoginCaptionObj"), isReward);
		player.Wait(2); // for the stamp
		player.PressBack();
	}
	player.WaitFor<UIDailyLoginBonusPopup>();
	EXPECT_FALSE(player.Screen<UIGuerrillaLoginPopup>());
	// The row of windows is one task that waits for each of them, so it is still running while the
	// daily bonus is open.
	EXPECT_FALSE(tasks.IsEmpty());
	player.Wait(2);
	player.PressBack();
	player.WaitUntil([&tasks] { return tasks.IsEmpty(); }, "the end of the row");

	// The lambda captures nothing, so the coroutine does not depend on it after the call.
	player.Await([]() -> Task { co_await ShowBannerUI(-1); }());
	EXPECT_TRUE(player.Screen<UIBannerPopup>());
	// From the highest order to the lowest. Banners of equal order may stand side by side.
	EXPECT_TRUE(std::ranges::is_sorted(GetLobbyBannerList(info), std::greater(), &BannerRow::Order));
}
