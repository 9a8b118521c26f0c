/*
 * Opens what the player meets on entering the lobby or goes to from there: login calendars and the
 * daily bonus, banners, arena, tower and web pages. ShowDailyUI waits for one calendar after
 * another before it shows the daily bonus, while ShowBannerUI waits only for its popup to open.
 * Arena and tower share EnterSeason, which checks that the content is unlocked before it looks at
 * the season.
 */
#include "game/ui/lobby/LobbyEntry.h"

#include "game/base/Session.h"
#include "game/rules/Store.h"
#include "game/rules/TimeTexts.h"
#include "game/rules/UnLock.h"
#include "game/screens/ShowUntilClosed.h"
#include "game/services/AnalyticsManager.h"
#include "game/state/AchieveData.h"
#include "game/state/ArenaData.h"
#include "game/state/ServerTime.h"
#include "game/state/TowerData.h"
#include "game/ui/common/Messages.h"
#include "game/ui/event/GuerrillaPopups.h"
#include "game/ui/lobby/banner/UIBannerPopup.h"
#include "game/ui/lobby/bonus/UIDailyLoginBonusPopup.h"
#include "game/ui/lobby/web/UIWebViewPopup.h"

// Gives group ids instead of pointers, since minutes may pass before a calendar's turn comes.
// ShowLoginCampaign looks each one up again and skips what is gone.
static std::vector<int> RunningLoginCampaigns(const GameInfo& info)
{
	std::vector<int> groups;
	for (const auto& campaign : info.GuerrillaLoginList)
		if (const GuerrillaLoginRow* row = campaign->TableData;
			row && row->UIType > 0 && IsServerTimeInRange(info, row->CkTimeID))
			groups.push_back(campaign->GroupID);
	return groups;
}

/// The popup stays open from one campaign to the next.
static Task ShowLoginCampaign(int groupId, bool isShowStamp)
{
	const auto campaign = GameInfo::Instance().GuerrillaLoginList.Find(groupId);
	if (!campaign || !campaign->TableData)
		co_return;
	// Shared between this task and the callback that the popup keeps, so the flag lives as long as
	// either needs it.
	const auto isClosed = std::make_shared<bool>();
	const TaskHandle opening = FManager::Instance().ShowUI<UIGuerrillaLoginPopup>(
		[=](UIGuerrillaLoginPopup& popup) { popup.SetData(*campaign, isShowStamp, [isClosed] { *isClosed = true; }); });
	co_await opening;
	AnalyticsManager::Instance().LogEvent(eAnalyticsLogEvent::LOBBY_03_LOGINBONUS, std::to_string(groupId), true);
	// The callback runs in place of closing, so the popup is still active when the flag is set.
	// The second condition ends the wait if the popup disappears in another way.
	co_await Until([&isClosed] { return *isClosed || !FManager::Instance().IsActiveUI<UIGuerrillaLoginPopup>(); });
}

Task ShowDailyUI(bool isShowStamp)
{
	const std::vector<int> campaigns = RunningLoginCampaigns(GameInfo::Instance());
	for (const int groupId : campaigns)
		co_await ShowLoginCampaign(groupId, isShowStamp);
	// Because the callback replaces closing, the popup is still open after the last campaign and
	// has to be hidden here, before the daily bonus appears.
	if (!campaigns.empty())
		FManager::Instance().HideUI<UIGuerrillaLoginPopup>();

	Task daily =
		ShowUntilClosed<UIDailyLoginBonusPopup>([isShowStamp](UIDailyLoginBonusPopup& popup) { popup.SetData(isShowStamp); });
	co_await daily;
}

TaskOf<bool> ShowBannerUI(int focusId)
{
	const std::vector<const BannerRow*> banners = GetLobbyBannerList(GameInfo::Instance());
	// False tells the caller that no popup was opened.
	if (banners.empty())
		co_return false;
	for (const BannerRow* banner : banners)
		AnalyticsManager::Instance().LogEvent(eAnalyticsLogEvent::LOBBY_04_PACKAGEBANNER, std::to_string(banner->ID), true);
	const TaskHandle opening =
		FManager::Instance().ShowUI<UIBannerPopup>([=](UIBannerPopup& popup) { popup.SetData(banners, focusId); });
	co_await opening;
	co_return true;
}

static void EnterSeason(eScreen screen, eArenaState state, const DateTime& nextStart)
{
	// The screen's enum name doubles as the content's name, so the two must stay equal.
	if (!IsCheckContentOpen(GameInfo::Instance(), EnumName(screen), true))
		return;
	// ARRANGE is the one state that keeps the player out.
	if (state != eArenaState::ARRANGE)
	{
		FManager::Instance().ShowUI(screen);
		return;
	}
	Session::Instance().ResetLobbyOpenUI(); // or the next season's first visit would go on to a battle by itself
	const GameInfo& info = GameInfo::Instance();
	// A start that is not in the future gives no time to wait for, so the message then leaves out
	// its second line.
	const bool isKnown = nextStart > GetCurrentServerTime(info);
	const std::string left = isKnown ? GetRemainTime(info, eTimeFormatStyle::MaxMinute, nextStart, false) : "";
	ShowToast(Text("OnAck_ArenaReset") + (isKnown ? "\n" + Text("UnLock_OpenCond_OpenTime", left) : ""));
}

void ShowArenaUI()
{
	const GameInfo& info = GameInfo::Instance();
	EnterSeason(eScreen::ArenaPopup, info.ArenaInfoData->GetArenaState(info), info.ServerData.ArenaNextSeasonStartTime);
}

void ShowTowerUI()
{
	const GameInfo& info = GameInfo::Instance();
	EnterSeason(eScreen::TowerPopup, info.TowerData->GetTowerState(info), info.ServerData.TowerNextSeasonStartTime);
}

static std::string_view WebTitleKey(eWebURLType type)
{
	switch (type)
	{
	case eWebURLType::Questions:
		return "Account_Questions";
	case eWebURLType::Terms:
		return "Account_Terms";
	case eWebURLType::Coupon:
		return "Account_Coupon";
	case eWebURLType::Notice:
	case eWebURLType::NoticeLobby:
		break;
	}
	// Both kinds of notice share this title, as does a value that no case names.
	return "Web_Title";
}

void ShowWebViewPopup(eWebURLType type)
{
	const std::string url = GameInfo::Instance().GetWebURL(type);
	// Without an address a message appears instead of an empty page.
	if (url.empty())
		return ShowToast(Text("UI_Empty"));
	FManager::Instance().ShowUI<UIWebViewPopup>([url, type](UIWebViewPopup& popup) { popup.SetData(url, WebTitleKey(type)); });
}
