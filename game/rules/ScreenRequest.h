/// A request of the model to open a screen, with the data that the screen needs.
///
///     info.Ports.OpenScreen(eScreen::MailPopup);
///     info.Ports.OpenScreen(OpenTCashLack{ .lack = 70 });
///
/// To open another screen with data, add a struct here and an `Open` for it in ScreenPorts.cpp, which calls the screen's SetData.
/// Screens open each other without this, by ShowUI<T>.
#pragma once

#include "game/state/RewardData.h"
#include "schema/ItemEnums.h"
#include "schema/ScreenEnums.h"
#include "schema/ScreenNameEnums.h"

#include <cstdint>
#include <variant>

struct OpenAPCharge
{
	static constexpr eScreen screen = eScreen::APChargePopup;
	eAPChargeMode mode;
};

struct OpenGuide
{
	static constexpr eScreen screen = eScreen::GuidePopup;
	eScreen topic; // the screen to explain
};

struct OpenItemBuy
{
	static constexpr eScreen screen = eScreen::ItemBuyPopup;
	int storeId;
};

/// One of the popups that explain a reward.
struct OpenRewardInfo
{
	eScreen screen;
	RewardData reward;
};

struct OpenShop
{
	static constexpr eScreen screen = eScreen::ShopPopup;
	eStoreSubType tab;
};

struct OpenSlotBuy
{
	static constexpr eScreen screen = eScreen::SlotBuyPopup;
	eSlotType slots;
};

struct OpenTCashLack
{
	static constexpr eScreen screen = eScreen::TCashLackPopup;
	int64_t lack;
};

/// A struct, not an alias, so that the ports can declare it without this header.
struct ScreenRequest
	: std::variant<eScreen, OpenAPCharge, OpenGuide, OpenItemBuy, OpenRewardInfo, OpenShop, OpenSlotBuy, OpenTCashLack>
{
	using variant::variant;

	eScreen Screen() const;
};
