/*
 * Turns request structs into popups: each overload passes ShowUI a setup function that hands the
 * request's data to the popup through SetData. Requests that name an event or a bonus group by id
 * are looked up in GameInfo first, and an empty handle comes back if the record or its table row
 * is missing.
 */
#include "game/screens/FManager.h"
#include "game/ui/common/ScreenOpeners.h"
#include "game/ui/event/GuerrillaPopups.h"
#include "game/ui/event/UIEventPopup.h"
#include "game/ui/lobby/banner/UIBannerPopup.h"
#include "game/ui/lobby/bonus/UIDailyLoginBonusPopup.h"
#include "game/ui/lobby/guide/UIGuidePopup.h"
#include "game/ui/lobby/web/UIWebViewPopup.h"

TaskHandle Open(const OpenBanners& request)
{
	return FManager::Instance().ShowUI<UIBannerPopup>(
		[request](UIBannerPopup& popup) { popup.SetData(request.banners, request.focusId); });
}

TaskHandle Open(const OpenContentsOpen& request)
{
	// The list behind `row` needs at least one entry, because SetData takes its front as the
	// content to present.
	return FManager::Instance().ShowUI<UIContentsOpenPopup>(
		[request](UIContentsOpenPopup& popup) { popup.SetData(*request.row); });
}

TaskHandle Open(const OpenDailyLoginBonus& request)
{
	return FManager::Instance().ShowUI<UIDailyLoginBonusPopup>(
		[request](UIDailyLoginBonusPopup& popup) { popup.SetData(request.isShowStamp); });
}

TaskHandle Open(const OpenEvent& request)
{
	const EventRef event = GameInfo::Instance().EventList.Find(request.eventId);
	if (!event || !event->TableData)
		return {};
	// There are just two outcomes: whatever is not asked for as story opens on the gacha tab.
	const auto tab = request.isStoryTab ? UIEventPopup::eTabType::Story : UIEventPopup::eTabType::Gacha;
	return FManager::Instance().ShowUI<UIEventPopup>([event, tab](UIEventPopup& hub) { hub.SetData(event, tab); });
}

TaskHandle Open(const OpenGuerrillaLogin& request)
{
	const auto bonus = GameInfo::Instance().GuerrillaLoginList.Find(request.groupId);
	// The setup function below dereferences `bonus`, so a missing one has to end here.
	if (!bonus || !bonus->TableData)
		return {};
	return FManager::Instance().ShowUI<UIGuerrillaLoginPopup>(
		[bonus, request](UIGuerrillaLoginPopup& popup) { popup.SetData(*bonus, request.isShowStamp, request.onClose); });
}

TaskHandle Open(const OpenGuide& request)
{
	return FManager::Instance().ShowUI<UIGuidePopup>([request](UIGuidePopup& popup) { popup.SetData(EnumText(request.topic)); });
}

TaskHandle Open(const OpenWebView& request)
{
	return FManager::Instance().ShowUI<UIWebViewPopup>([request](UIWebViewPopup& popup) { popup.SetData(request.url); });
}
