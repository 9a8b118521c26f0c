/*
 * Lists visits to the shop, its buying popups, the pass, missions, quests and events. Selling,
 * ShopAt and EventAt build the visits that differ only in a number or a tab. The functions taking
 * a player write progress or offers into the account, and they run before the popup is filled, so
 * its callback can rely on them. Passes and events are first reset through the local server and
 * then given values of their own.
 */
#include "Sweep.h"

#include "game/localserver/NetLocalSvr.h"
#include "game/state/ServerTime.h"
#include "game/ui/event/GuerrillaPopups.h"
#include "game/ui/event/UIEventPopup.h"
#include "game/ui/mission/UIMissionPopup.h"
#include "game/ui/mission/UIQuestPopup.h"
#include "game/ui/shop/OfferPopups.h"
#include "game/ui/shop/UIMarketPopup.h"
#include "game/ui/shop/UIPassPopup.h"
#include "game/ui/shop/UIShopPopup.h"

using enum eStoreSubType;

// The row is followed unchecked, so the number must be in the store table. It is a reference into
// that table, not a copy.
static const StoreRow& Product(int id) { return *GameInfo::Instance().GameTable->FindStore(id); }

// Suits popups whose SetData takes a product and a handler; the handler stays empty, as nothing is
// bought here.
template <class Popup>
static ScreenVisit Selling(int id)
{
	return Visit<Popup>([id](Popup& popup) { popup.SetData(Product(id), {}); });
}

static ScreenVisit ShopAt(int id, const char* state)
{
	// The preset picks the shop page, and the state name keeps the visits to this one popup apart.
	return Visit<UIShopPopup>([id](UIShopPopup& shop) { shop.SetPreset(id); }).As(state);
}

/// Offline the shop doesn't list what is sold for money.
static void GoOnline(Player& player) { player.Info().NetFlag = true; }

static ScreenVisit EventAt(UIEventPopup::eTabType tab)
{
	// The event is prepared in this callback and not in Given, which stays free for what a single
	// tab needs, such as GoOnline for the Gacha tab.
	return Visit<UIEventPopup>([tab](UIEventPopup& hub) {
		// The reset comes before the progress is written, so it can't undo the values set below.
		NetLocalSvr::Instance().Proc_ReqEventReset(std::vector{ 1 });
		GameInfo& info = GameInfo::Mutable();
		// The group and its first entry are used unchecked, so both must be there after the reset.
		info.AchieveGroupInfoList.Look(1101)->AchieveGroupList[0].CurrentValue = 99;
		info.AddAchieveStepData(1102).Value = 140;
		hub.SetData(info.EventList.Find(1), tab);
	}).As(EnumText(tab));
}

// Resets pass 1 and puts the player partway through it, with 340 experience and a reward step of
// 1. The pass is followed unchecked, so it must be in the list once the reset is done.
static void StartPass(Player& player)
{
	NetLocalSvr::Instance().Proc_ReqPassReset(std::vector{ 1 });
	player.Info().PassList.Look(1)->Exp = 340;
	player.Info().PassList.Look(1)->NormalRewardStep = 1;
}

static void DoHomework(Player& player)
{
	// Held by reference, so the changes land in the account. The group needs at least three
	// entries, as places 0 and 2 are written; place 1 keeps its value.
	auto& quests = player.Info().AchieveGroupInfoList.Look(10)->AchieveGroupList;
	quests[0].CurrentValue = 3;
	quests[2].CurrentValue = 1;
	player.Info().AddAchieveStepData(11).Value = 3;
	player.Info().AddAchieveStepData(20).Step = 3;
	player.Info().AddAchieveStepData(21).Value = 2; // as many as have been rewarded
}

static void OfferSurprise(Player& player)
{
	player.Info().UserData.SuddenPackageTID = 600002;
	// Counted from the server's time, so the offer has two hours left when the popup opens.
	player.Info().UserData.SuddenPackageBuyEndTime = GetCurrentServerTime(player.Info()).AddHours(2);
}

static const Visits visits = {
	ShopAt(100003, "Special").Given(GoOnline),
	ShopAt(100011, "StepUp"),
	ShopAt(100021, "Select"),
	ShopAt(100004, "RankUp"),
	ShopAt(100005, "Login").Given(GoOnline),
	ShopAt(100001, "Daily"),
	ShopAt(100002, "Weekly"),
	ShopAt(100031, "Monthly").Given(GoOnline),
	ShopAt(100041, "Gems").Given(GoOnline),
	Visit<UIMarketPopup>(),
	Visit<UIMarketPopup>([](auto& market) { market.SetData(Market_Mileage); }).As("Mileage"),
	Visit<UIBuyConfirmPopup>(
		[](auto& popup) { popup.SetData(Text("Popup_CharSlotPlusAsk"), RewardData(eREWARDTYPE::GOODS, 1, 50), {}); }),
	Selling<UIItemBuyPopup>(201003),
	Selling<UIPackageInfoPopup>(100002),
	Selling<UIPackageInfoPopup>(100003).As("Banner"),
	Selling<UIPackageSelectPopup>(100021),
	Visit<UIStepUpPackInfoPopup>([](auto& popup) { popup.SetData(100011); }),
	Visit<UISurprisePackagePopup>().Given(OfferSurprise),
	Visit<UITCashLackPopup>([](auto& popup) { popup.SetData(900); }).Given(GoOnline),

	Visit<UIPassPopup>().Given(StartPass),
	Visit<UIPassPopup>().As("Missions").Given(StartPass).Then([](Player& player) { player.Tap("MissionTab"); }),
	Visit<UIPassPopup>().As("Top").Given([](Player& player) {
		// Has to come first, since it sets the experience to 340 and would undo the full amount
		// given below.
		StartPass(player);
		PassData& pass = *player.Info().PassList.Look(1);
		// Asks the pass for its maximum, so the visit still shows the top when the tables change.
		pass.Exp = pass.GetMaxExp(player.Info());
	}),
	Visit<UIPassPopup>().As("None"),
	Visit<UIPassUpgradePopup>([](auto& popup) {
		// The pass is there to be followed because StartPass has run by the time the popup is
		// filled.
		popup.SetData(*GameInfo::Instance().PassList.Look(1), Product(500001));
	}).Given(StartPass),
	Visit<UIPassLevelUpPopup>([](auto& popup) { popup.SetData(GameInfo::Instance().PassList.Find(1)); }).Given(StartPass),

	Visit<UIMissionPopup>().Given(DoHomework),
	Visit<UIQuestPopup>().Given(DoHomework),
	Visit<UIQuestPopup>().As("Done").Given([](Player& player) {
		// The reset comes before the marks, so it can't take them away again.
		NetLocalSvr::Instance().Proc_ReqEventReset(std::vector{ 1 });
		for (AchieveGroupData& quest : player.Info().AchieveGroupInfoList.Look(10)->AchieveGroupList)
			quest.bReward = true;
	}),

	EventAt(UIEventPopup::eTabType::Gacha).Given(GoOnline),
	EventAt(UIEventPopup::eTabType::Mission),
	EventAt(UIEventPopup::eTabType::Use),
	EventAt(UIEventPopup::eTabType::Story),
	EventAt(UIEventPopup::eTabType::Shop),
	Visit<UIEventGachaRewardListPopup>([](auto& popup) {
		// The same reset as in EventAt, but no progress is written, as the popup is given only the
		// event.
		NetLocalSvr::Instance().Proc_ReqEventReset(std::vector{ 1 });
		popup.SetData(GameInfo::Instance().EventList.Find(1));
	}),
	Visit<UIGuerrillaEventPopup>(),
	Visit<UIGuerrillaEventPopup>().As("NoMissions").Then([](Player& player) { player.Tap("MissionTab"); }),
	Visit<UIGuerrillaLoginPopup>([](auto& popup) {
		popup.SetData({ 2, 4, GameInfo::Instance().GameTable->FindGuerrillaLogin(2) }, false);
	}),
};
