/// A request of the model to open a screen, with the data that the screen needs.
///
///     info.Ports.OpenScreen(eScreen::MailPopup);
///     info.Ports.OpenScreen(OpenTCashLack{ .lack = 70 });
///
/// To open another screen with data, add a struct to the lists here and in ScreenRequest.cpp, and an `Open` for it with its
/// feature, which calls the screen's SetData: see ScreenOpeners.h.
/// Screens open each other without this, by ShowUI<T>.
#pragma once

#include "game/state/RewardData.h"
#include "schema/ItemEnums.h"
#include "schema/ScreenEnums.h"
#include "schema/ScreenNameEnums.h"

#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <variant>
#include <vector>

struct BannerRow;
struct ContentOpenCondRow;
struct UnitRow;

struct OpenAPCharge
{
	static constexpr eScreen screen = eScreen::APChargePopup;
	eAPChargeMode mode;
};

struct OpenBanners
{
	static constexpr eScreen screen = eScreen::BannerPopup;
	std::vector<const BannerRow*> banners;
	int focusId; // -1 for the first
};

struct OpenBookUnitDetail
{
	static constexpr eScreen screen = eScreen::BookUnitDetailPopup;
	int unitId;
	std::vector<const UnitRow*> units; // to page through
};

struct OpenContentsOpen
{
	static constexpr eScreen screen = eScreen::ContentsOpenPopup;
	const ContentOpenCondRow* row;
};

/// The collection book's page of one weapon, alone in its list.
struct OpenBookWeaponDetail
{
	static constexpr eScreen screen = eScreen::BookWeaponDetailPopup;
	int weaponId;
};

struct OpenCoreLevelUp
{
	static constexpr eScreen screen = eScreen::CoreLevelUpPopup;
	int64_t artifactUid;
};

/// At the tab of the artifact's part, with it selected.
struct OpenEquipmentDetail
{
	static constexpr eScreen screen = eScreen::EquipmentDetailPopup;
	int64_t unitUid;
	int64_t artifactUid;
};

struct OpenRecruit
{
	static constexpr eScreen screen = eScreen::RecruitPopup;
	int pieceId;
};

/// The unit screen at its upgrade tab.
struct OpenUnitUpgrade
{
	static constexpr eScreen screen = eScreen::UnitPopup;
	int64_t unitUid;
};

struct OpenDailyLoginBonus
{
	static constexpr eScreen screen = eScreen::DailyLoginBonusPopup;
	bool isShowStamp;
};

struct OpenEvent
{
	static constexpr eScreen screen = eScreen::EventPopup;
	int eventId;
	bool isStoryTab; // else the box gacha
};

struct OpenGuerrillaLogin
{
	static constexpr eScreen screen = eScreen::GuerrillaLoginPopup;
	int groupId;
	bool isShowStamp;
	std::function<void()> onClose; // in place of closing: the next campaign may follow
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
	std::function<void()> onBought = {};
};

struct OpenPackageInfo
{
	static constexpr eScreen screen = eScreen::PackageInfoPopup;
	int storeId;
	std::function<void()> onBought = {};
};

struct OpenPackageSelect
{
	static constexpr eScreen screen = eScreen::PackageSelectPopup;
	int storeId;
	std::function<void()> onBought = {};
};

/// In its plain form: it offers the Random rows of a choice box. `onPick` gets the row's Value.
struct OpenRewardChoice
{
	static constexpr eScreen screen = eScreen::RewardSelectPopup;
	int groupId;
	std::function<void(int value)> onPick;
};

/// One of the popups that explain a reward.
struct OpenRewardInfo
{
	eScreen screen;
	RewardData reward;
};

/// In its shop form: it offers the Random rows of the product's group.
struct OpenRewardSelect
{
	static constexpr eScreen screen = eScreen::RewardSelectPopup;
	int storeId;
	std::function<void(int value)> onPick;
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

struct OpenTowerBattleInfo
{
	static constexpr eScreen screen = eScreen::TowerBattleInfoPopup;
	int stageId;
};

struct OpenWebView
{
	static constexpr eScreen screen = eScreen::WebViewPopup;
	std::string url;
};

template <class T>
concept ScreenToOpen = std::same_as<T, eScreen> || requires(const T& request)
{
	request.screen;
};

/// Any of them. What is done with the long list of kinds is compiled in ScreenRequest.cpp alone: many files make a request.
class ScreenRequest
{
public:
	using Kinds = std::variant<eScreen, OpenAPCharge, OpenBanners, OpenBookUnitDetail, OpenBookWeaponDetail, OpenContentsOpen,
		OpenCoreLevelUp, OpenEquipmentDetail, OpenRecruit, OpenUnitUpgrade, OpenDailyLoginBonus, OpenEvent, OpenGuerrillaLogin,
		OpenGuide, OpenItemBuy, OpenPackageInfo, OpenPackageSelect, OpenRewardChoice, OpenRewardInfo, OpenRewardSelect, OpenShop,
		OpenSlotBuy, OpenTCashLack, OpenTowerBattleInfo, OpenWebView>;

	template <ScreenToOpen T>
	ScreenRequest(T request);

	eScreen Screen() const;
	const Kinds& Get() const { return *_request; }

private:
	std::shared_ptr<const Kinds> _request;
};
