#include "game/ui/lobby/main/LobbyEntrySequence.h"

#include "engine/device/Input.h"
#include "game/base/FSaveData.h"
#include "game/core/Host.h"
#include "game/requests/AccountRequests.h"
#include "game/requests/GameConnection.h"
#include "game/requests/LobbyChecks.h"
#include "game/requests/StageRequests.h"
#include "game/rules/UnLock.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/ShowUntilClosed.h"
#include "game/services/AnalyticsManager.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/UIMessageCountDownPopup.h"
#include "game/ui/lobby/ContentNews.h"
#include "game/ui/lobby/LobbyEntry.h"
#include "game/ui/lobby/LobbyUIManager.h"
#include "game/ui/lobby/banner/UIBannerPopup.h"
#include "game/ui/lobby/main/LobbyNews.h"
#include "game/ui/lobby/main/MainRules.h"
#include "game/ui/tutorial/Tutorial.h"

#include <sstream>

static constexpr float kPause = 2.5f; // seconds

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

/// True if a new day's login bonus has come.
static TaskOf<bool> CheckNewDay()
{
	const bool isNewDay = co_await Check(LoginBonusCheck);
	GameInfo::Notes().IsServerTableChange |= isNewDay;
	co_return isNewDay;
}

/// Runs of repeated battles once gave the player's own team back at their end. One that an update has cut short still owes it.
static void BringTeamBack()
{
	constexpr std::string_view kTeam = "TeamBeforeRun";
	const GameInfo& info = GameInfo::Instance();
	Settings& store = info.Settings.Store();
	if (!store.Has(kTeam))
		return;
	std::istringstream text(store.GetText(kTeam));
	store.Delete(kTeam);
	DeckData team;
	text >> team.DeckID;
	for (int64_t& unit : team.UnitUIDList)
		text >> unit;
	if (!text || std::ranges::any_of(team.UnitUIDList, [&info](int64_t unit) { return unit != 0 && !info.GetUnitData(unit); }))
		return;
	std::vector<uint8_t> bytes;
	for (int byte = 0; text >> byte;)
		bytes.push_back(static_cast<uint8_t>(byte));
	team.DeckAutoSkill.SetAutoData(bytes);
	if (info.GetDeckData(team.DeckID))
		Send_ReqSetUnitDeck(team);
}

/// Behind the input block. The same answer.
static TaskOf<bool> SyncAccount(const LobbyEntrySteps& steps)
{
	const auto block = CommonUIManager::Instance().HoldBlock(eBlockType::Wait);
	if (!IsSessionOver())
		BringTeamBack();
	co_await Check(UserMarkCheck);
	const bool isShowPass = co_await Check(PassCheck);
	const bool isShowLogin = co_await CheckNewDay();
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
	Task popup = ShowUntilClosed<UIMessageCountDownPopup>([type](UIMessageCountDownPopup& opened) { opened.SetData(type); });
	co_await popup;
	co_return true;
}

/// What is new comes right behind the day's bonus: later the player is on his way somewhere.
static Task ShowNewDay()
{
	AnalyticsManager::Instance().LogEvent(eAnalyticsLogEvent::LOBBY_02_ENTER, "", true);
	GameInfo::Notes().ResetLobbyOpenUI();
	co_await ShowNewsBehind(ShowDailyUI(true));
}

Task GreetNewcomer()
{
	std::shared_ptr<void> block = CommonUIManager::Instance().HoldBlock(eBlockType::Wait);
	const bool isNewDay = co_await CheckNewDay();
	block.reset();
	if (isNewDay && !IsSessionOver())
		co_await ShowNewDay();
}

/// All that has opened, in one window, the newest first. Whoever closes it stays where he is.
static Task ShowContentsOpen(const GameInfo& info)
{
	std::vector<const ContentOpenCondRow*> opened = std::exchange(GameInfo::Notes().ContentsOpenList, {});
	std::ranges::stable_sort(opened, std::greater(), &ContentOpenCondRow::UserRank);
	for (const ContentOpenCondRow* content : opened)
		NoteAnnounced(info, *content);
	Task popup = ShowUntilClosed<UIContentsOpenPopup>([opened](UIContentsOpenPopup& window) { window.SetData(opened); });
	co_await popup;
}

/// The reward is the player's whatever the answer.
static void ShowReview(const std::string& address)
{
	Send_ReqAccountRwdTake(eAccountRwdFlag::ReviewEnable);
	AskConfirm(Text("NoticeTitle"), Text("Popup_Review_Desc"), [address] { World::Current().Get<Host>().OpenAddress(address); });
}

/// False if the player has touched anything: whoever comes by on his way elsewhere would find a window under his next tap.
static TaskOf<bool> HasPaused()
{
	World& world = World::Current();
	const double end = world.RealTime() + kPause;
	while (world.RealTime() < end)
	{
		co_await NextFrame();
		const FComponent* top = FManager::Find() ? FManager::Find()->GetLastActiveUI() : nullptr;
		if (world.Get<Input>().IsPointerDown() || !top || top->Screen() != eScreen::MainPopup)
			co_return false;
	}
	co_return true;
}

Task RunLobbyEntry(LobbyEntrySteps steps)
{
	using enum UIMessageCountDownPopup::eType;
	const GameInfo& info = GameInfo::Instance();
	if (std::exchange(GameInfo::Notes().IsChangeTable, false))
		co_return CommonUIManager::Instance().ShowSystemConfirm(
			Text("Msg_Data_Update_Required"), [] { GameInfo::Mutable().MoveToTitle(); });
	if (ResumeTutorial())
		co_return;

	const bool isShowLogin = co_await SyncAccount(steps);
	if (IsSessionOver())
		co_return;
	const bool isRefund = co_await ShowReduction(REFUND, !info.RefundReductionList.empty());
	const bool isPenalty = co_await ShowReduction(CHEAT, !info.CheatingReductionList.empty());
	if (isShowLogin)
	{
		co_await ShowNewDay();
		if (steps.greet && IsMainScreenOnTop())
			steps.greet();
		co_return;
	}
	if (isRefund || isPenalty)
		GameInfo::Notes().ResetLobbyOpenUI();
	// Whoever has chosen where to go after a battle does that first. What is new waits until he comes home.
	if (LobbyUIManager* lobby = LobbyUIManager::Instance(); lobby && info.LobbyOpenUI != eMoveToUI::NONE)
		co_return co_await lobby->StageToOpenLobby();
	if (!info.ContentsOpenList.empty())
		co_return co_await ShowContentsOpen(info);
	if (steps.greet)
		steps.greet();
	co_await Check(SurprisePackageCheck); // an offer has a button of its own
	if (steps.reviewAddress.empty() || !IsReviewDue(info))
		co_return;
	const bool hasPaused = co_await HasPaused();
	if (hasPaused && !IsSessionOver())
		ShowReview(steps.reviewAddress);
}

Task ShowAttendance()
{
	const bool isNewDay = co_await Check(LoginBonusCheck);
	if (IsSessionOver())
		co_return;
	if (isNewDay)
		co_await ShowNewsBehind(ShowDailyUI(true));
	else // whoever only looks is not sent to the shop each time
		co_await ShowDailyUI(false);
}
