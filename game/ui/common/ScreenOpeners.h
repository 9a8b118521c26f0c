/// Opens the screens that the model asks for with their data. Each function stands with its screen's feature.
#pragma once

#include "engine/task/Task.h"
#include "game/rules/ScreenRequest.h"

// Forms one overload set in which the type of the request picks the screen, so a caller holding
// any of these requests can write the same call. ScreenPorts.cpp relies on this when it visits a
// ScreenRequest: an alternative without a matching overload would not compile. The returned handle
// can be awaited, and it may be empty when the request names something that is not found.
TaskHandle Open(const OpenAPCharge& request);
TaskHandle Open(const OpenBanners& request);
TaskHandle Open(const OpenBookUnitDetail& request);
TaskHandle Open(const OpenBookWeaponDetail& request);
TaskHandle Open(const OpenContentsOpen& request);
TaskHandle Open(const OpenCoreLevelUp& request);
TaskHandle Open(const OpenDailyLoginBonus& request);
TaskHandle Open(const OpenEquipmentDetail& request);
TaskHandle Open(const OpenEvent& request);
TaskHandle Open(const OpenGuerrillaLogin& request);
TaskHandle Open(const OpenGuide& request);
TaskHandle Open(const OpenItemBuy& request);
TaskHandle Open(const OpenPackageInfo& request);
TaskHandle Open(const OpenPackageSelect& request);
TaskHandle Open(const OpenRecruit& request);
TaskHandle Open(const OpenRewardChoice& request);
TaskHandle Open(const OpenRewardInfo& request);
TaskHandle Open(const OpenRewardSelect& request);
TaskHandle Open(const OpenShop& request);
TaskHandle Open(const OpenSlotBuy& request);
TaskHandle Open(const OpenTCashLack& request);
TaskHandle Open(const OpenTowerBattleInfo& request);
TaskHandle Open(const OpenUnitUpgrade& request);
TaskHandle Open(const OpenWebView& request);
