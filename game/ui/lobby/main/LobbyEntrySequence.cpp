#include "game/ui/lobby/main/LobbyEntrySequence.h"

#include "game/core/Host.h"
#include "game/requests/AccountRequests.h"
#include "game/requests/GameConnection.h"
#include "game/requests/RequestPorts.h"
#include "game/requests/flows/FlowPorts.h"
#include "game/requests/flows/LobbyChecks.h"
#include "game/requests/flows/LobbyEntry.h"
#include "game/rules/UnLock.h"
#include "game/screens/CommonUIManager.h"
#include "game/ui/common/UIMessageCountDownPopup.h"
#include "game/ui/lobby/LobbyUIManager.h"
#include "game/ui/lobby/main/MainRules.h"
#include "game/ui/tutorial/Tutorial.h"

static constexpr int kAllBanners = -1;

static Task UntilClosed(eScreen screen)
{
	co_await Until([screen] { return !Screens().IsActiveUI(screen); });
}

static Task ShowUntilClosed(ScreenRequest request)
{
	co_await Flows().ShowScreen(request);
	co_await UntilClosed(request.Screen());
}

/// A time-out or a fatal error is taking the player to the title. A request sent now would wait for a server that is gone.
static bool IsSessionOver()
{
	const GameInfo& info = GameInfo::Instance();
	return !info.IsLoggedIn() || (info.NetFlag && !GameConnection::Current().HasSession());
}

/// False without asking, once the session is over.
static TaskOf<bool> Check(TaskOf<bool> (*check)())
{
	if (IsSessionOver())
		co_return false;
	co_return co_await check();
}

/// Behind the input block. True if a new day's login bonus has come.
static TaskOf<bool> SyncAccount(const LobbyEntrySteps& steps)
{
	GameInfo& info = GameInfo::Instance();
	const auto block = CommonUIManager::Instance().HoldBlock(eBlockType::Wait);
	co_await Check(UserMarkCheck);
	const bool isShowPass = co_await Check(PassCheck);
	const bool isShowLogin = co_await Check(LoginBonusCheck);
	info.IsServerTableChange |= isShowLogin;
	const bool isEvent = co_await Check(EventCheck);
	if (!IsSessionOver())
		co_await SchoolInfoCheck();
	co_await Check(GuerrillaMailCheck);
	co_await Check(ServerTableChangeCheck);
	co_await Check(ServerHotTimeMissionCheck);
	if (IsSessionOver())
		co_return false;
	steps.checked(isShowPass, isEvent);
	co_await Until([&steps] { return steps.isScreenAtRest(); });
	co_return isShowLogin;
}

/// True if something was taken back.
static TaskOf<bool> ShowReduction(UIMessageCountDownPopup::eType type, bool isDue)
{
	if (!isDue)
		co_return false;
	const auto setData = [type](UIMessageCountDownPopup& popup) { popup.SetData(type); };
	co_await FManager::Instance().ShowUI<UIMessageCountDownPopup>(setData);
	co_await UntilClosed(eScreen::MessageCountDownPopup);
	co_return true;
}

static Task ShowNewDay(GameInfo& info)
{
	Flows().LogUniqueEvent(eAnalyticsLogEvent::LOBBY_02_ENTER, 0);
	co_await ShowDailyUI(true);
	info.ShowFocusBannerID = kAllBanners;
	const OpenWebView notices{ info.GetWebURL(eWebURLType::NoticeLobby) };
	co_await ShowUntilClosed(notices);
}

/// One with a tutorial ends the row; the rest wait for the next entry.
static Task ShowContentsOpen(GameInfo& info)
{
	while (!info.ContentsOpenList.empty())
	{
		const OpenContentsOpen opened{ info.ContentsOpenList.front() };
		info.ContentsOpenList.erase(info.ContentsOpenList.begin());
		co_await ShowUntilClosed(opened);
		if (const auto step = static_cast<int>(opened.row->TutorialID);
			step > 0 && PlayTutorial(static_cast<eTutorialStep>(step)))
			co_return;
	}
}

/// The reward is the player's whatever the answer.
static void ShowReview(const GameInfo& info, const std::string& address)
{
	Send_ReqAccountRwdTake(eAccountRwdFlag::ReviewEnable).Then(FManager::Instance(), [](const Reply&) {
		Screens().RenewalTopUI();
	});
	info.Ports.AskConfirm(
		Text("NoticeTitle"), Text("Popup_Review_Desc"), [address] { World::Current().Get<Host>().OpenAddress(address); });
}

/// At most one of them for an entry.
static Task Advertise(GameInfo& info, std::string reviewAddress)
{
	if (info.ShowFocusBannerID != 0)
	{
		const bool isShown = co_await ShowBannerUI(info.ShowFocusBannerID);
		if (isShown)
		{
			info.ShowFocusBannerID = 0;
			co_return;
		}
	}
	const bool isOffered = co_await Check(SurprisePackageCheck);
	if (isOffered)
		co_return co_await Flows().ShowScreen(eScreen::SurprisePackagePopup);
	if (IsReviewDue(info) && !IsSessionOver())
		ShowReview(info, reviewAddress);
}

Task RunLobbyEntry(LobbyEntrySteps steps)
{
	using enum UIMessageCountDownPopup::eType;
	GameInfo& info = GameInfo::Instance();
	if (std::exchange(info.IsChangeTable, false))
		co_return CommonUIManager::Instance().ShowSystemConfirm(
			Text("Msg_Data_Update_Required"), [&info] { info.MoveToTitle(); });
	if (ResumeTutorial())
		co_return;

	const bool isShowLogin = co_await SyncAccount(steps);
	if (IsSessionOver())
		co_return;
	const bool isRefund = co_await ShowReduction(REFUND, !info.RefundReductionList.empty());
	const bool isPenalty = co_await ShowReduction(CHEAT, !info.CheatingReductionList.empty());
	if (isShowLogin)
		co_await ShowNewDay(info);
	if (!info.ContentsOpenList.empty())
		co_return co_await ShowContentsOpen(info);

	if (isRefund || isPenalty || isShowLogin)
		info.ResetLobbyOpenUI();
	if (LobbyUIManager* lobby = LobbyUIManager::Instance(); lobby && info.LobbyOpenUI != eMoveToUI::NONE)
		co_return co_await lobby->StageToOpenLobby();
	if (steps.greet)
		steps.greet();
	co_await Advertise(info, steps.reviewAddress);
}

Task ShowAttendance()
{
	const bool isNewDay = co_await Check(LoginBonusCheck);
	if (IsSessionOver())
		co_return;
	co_await ShowDailyUI(isNewDay);
	co_await ShowBannerUI(kAllBanners);
}
