/*
 * Leads the player through the popups of the lobby and decides whether the arena, the tower and
 * web pages open. The daily flow shows the running login campaigns one by one and then the daily
 * bonus, and waits for each to be closed. The banner flow waits only until its popup is open.
 * Arena and tower share one check of unlock and season state, which the tower precedes with a
 * check of its own.
 */
#include "game/requests/flows/LobbyEntry.h"

#include "game/base/FLocalizeString.h"
#include "game/requests/RequestPorts.h"
#include "game/requests/flows/FlowPorts.h"
#include "game/rules/Ports.h"
#include "game/rules/Store.h"
#include "game/rules/UnLock.h"
#include "game/state/GameInfo.h"
#include "game/state/ServerTime.h"

// Returns ids and not pointers, so the result stays usable while the flow waits between popups,
// even if GuerrillaLoginList changes meanwhile.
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
	// The popup's callback may outlive this task, so the flag is shared and not a plain local
	// variable.
	const auto isClosed = std::make_shared<bool>();
	const OpenGuerrillaLogin popup{ groupId, isShowStamp, [isClosed] { *isClosed = true; } };
	co_await Flows().ShowScreen(popup);
	Flows().LogUniqueEvent(eAnalyticsLogEvent::LOBBY_03_LOGINBONUS, groupId);
	// The callback reports a normal close. The second test ends the wait when the popup is gone
	// without calling back or never opened, or the daily flow would hang here.
	co_await Until([&isClosed] { return *isClosed || !Screens().IsActiveUI(OpenGuerrillaLogin::screen); });
}

Task ShowDailyUI(bool isShowStamp)
{
	const std::vector<int> campaigns = RunningLoginCampaigns(GameInfo::Instance());
	for (const int groupId : campaigns)
		co_await ShowLoginCampaign(groupId, isShowStamp);
	if (!campaigns.empty())
		Screens().HideUI(OpenGuerrillaLogin::screen);

	const OpenDailyLoginBonus daily{ isShowStamp };
	co_await Flows().ShowScreen(daily);
	co_await Until([] { return !Screens().IsActiveUI(OpenDailyLoginBonus::screen); });
}

TaskOf<bool> ShowBannerUI(int focusId)
{
	const OpenBanners popup{ GetLobbyBannerList(GameInfo::Instance()), focusId };
	// False tells the caller that no popup was opened, so there is none to wait for.
	if (popup.banners.empty())
		co_return false;
	for (const BannerRow* banner : popup.banners)
		Flows().LogUniqueEvent(eAnalyticsLogEvent::LOBBY_04_PACKAGEBANNER, banner->ID);
	co_await Flows().ShowScreen(popup);
	co_return true;
}

static void EnterSeason(GameInfo& info, eScreen screen, eArenaState state)
{
	if (!IsCheckContentOpen(info, EnumName(screen), true))
		return;
	// Only ARRANGE keeps the player in the lobby, with a toast; in other states the screen opens.
	if (state != eArenaState::ARRANGE)
		return info.Ports.OpenScreen(screen);
	info.ResetLobbyOpenUI(); // or the next season's first visit would go on to a battle by itself
	info.Ports.ShowToast(info.Texts.GetText("OnAck_ArenaReset"));
}

void ShowArenaUI()
{
	GameInfo& info = GameInfo::Instance();
	EnterSeason(info, eScreen::ArenaPopup, info.ArenaInfoData.GetArenaState(info));
}

// Offline, a tower season exists only if the server data has an end time for it. With NetFlag set
// this is false, whatever that time holds.
bool IsTowerUnserved(const GameInfo& info) { return !info.NetFlag && !info.ServerData.TowerSeasonEndTime.IsSet(); }

void ShowTowerUI()
{
	GameInfo& info = GameInfo::Instance();
	if (IsTowerUnserved(info))
		return info.Ports.ShowToast(info.Texts.GetText("Tower_Offline"));
	EnterSeason(info, eScreen::TowerPopup, info.TowerData.GetTowerState(info));
}

void ShowWebViewPopup(eWebURLType type)
{
	const GameInfo& info = GameInfo::Instance();
	info.Ports.OpenScreen(OpenWebView{ info.GetWebURL(type) });
}
