/*
 * Builds screen requests and tells which screen each one opens. The constructor moves the data of
 * any kind into a shared, constant variant, so copies of a request share one object, and Screen()
 * visits it to read the screen from whichever kind it holds.
 */
#include "game/rules/ScreenRequest.h"

// A bare eScreen has no `screen` member to read, so it needs its own overload. OpenRewardInfo
// carries its screen per object, which is why the other one reads it through the request.
static eScreen ScreenOf(eScreen screen) { return screen; }
static eScreen ScreenOf(const auto& request) { return request.screen; }

eScreen ScreenRequest::Screen() const
{
	return std::visit([](const auto& request) { return ScreenOf(request); }, *_request);
}

template <ScreenToOpen T>
ScreenRequest::ScreenRequest(T request) : _request(std::make_shared<const Kinds>(std::move(request)))
{
}

// The constructor's body is visible in this file only. A kind that is in the variant but not in
// this list compiles where it is used and then fails to link.
template ScreenRequest::ScreenRequest(eScreen);
template ScreenRequest::ScreenRequest(OpenAPCharge);
template ScreenRequest::ScreenRequest(OpenBanners);
template ScreenRequest::ScreenRequest(OpenBookUnitDetail);
template ScreenRequest::ScreenRequest(OpenBookWeaponDetail);
template ScreenRequest::ScreenRequest(OpenContentsOpen);
template ScreenRequest::ScreenRequest(OpenCoreLevelUp);
template ScreenRequest::ScreenRequest(OpenEquipmentDetail);
template ScreenRequest::ScreenRequest(OpenRecruit);
template ScreenRequest::ScreenRequest(OpenUnitUpgrade);
template ScreenRequest::ScreenRequest(OpenDailyLoginBonus);
template ScreenRequest::ScreenRequest(OpenEvent);
template ScreenRequest::ScreenRequest(OpenGuerrillaLogin);
template ScreenRequest::ScreenRequest(OpenGuide);
template ScreenRequest::ScreenRequest(OpenItemBuy);
template ScreenRequest::ScreenRequest(OpenPackageInfo);
template ScreenRequest::ScreenRequest(OpenPackageSelect);
template ScreenRequest::ScreenRequest(OpenRewardChoice);
template ScreenRequest::ScreenRequest(OpenRewardInfo);
template ScreenRequest::ScreenRequest(OpenRewardSelect);
template ScreenRequest::ScreenRequest(OpenShop);
template ScreenRequest::ScreenRequest(OpenSlotBuy);
template ScreenRequest::ScreenRequest(OpenTCashLack);
template ScreenRequest::ScreenRequest(OpenTowerBattleInfo);
template ScreenRequest::ScreenRequest(OpenWebView);
