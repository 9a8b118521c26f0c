/*
 * Lists visits to the popups that many screens share: item, unit, weapon and core details,
 * rewards, selling and filters, together with the layout samples. Small helpers above the list
 * supply a unit, a core or a table row, or write rewards and experience into the account. The unit
 * and the table are looked up inside the callbacks, at the time a popup is filled, not when the
 * list is built.
 */
#include "Sweep.h"

#include "game/demo/LayoutSamples.h"
#include "game/ui/common/filter/UISortFilterPopup.h"
#include "game/ui/common/info/CoreInfoPopups.h"
#include "game/ui/common/info/ItemInfoPopups.h"
#include "game/ui/common/info/UIItemMergePopup.h"
#include "game/ui/common/info/UISellConfirmPopup.h"
#include "game/ui/common/info/UIUnitInfoPopup.h"
#include "game/ui/common/info/UIWeaponInfoPopup.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/rewards/UIRewardListPopup.h"
#include "game/ui/common/rewards/UIRewardSelectPopup.h"
#include "game/ui/common/rewards/UIRewardUnitExpPopup.h"
#include "game/ui/common/skills/UISkillDetailPopup.h"

using enum eREWARDTYPE;

// Puts one reward of each of four types side by side: goods, an item, a unit and a weapon. The
// large amount gives the number room to be long.
static void Reward(Player& player)
{
	player.Info().RewardList = { { GOODS, 0, 25'000 }, { ITEM, 101003, 4 }, { UNIT, 7, 1 }, { UNITWEAPON, 101, 1 } };
}

static const GameTable& Tables() { return *GameInfo::Instance().GameTable; }
// Takes the first unit without asking whether there is one, so the account must own at least one.
// Repeated calls give the same unit as long as the list isn't changed.
static UnitRef OwnedUnit() { return *GameInfo::Instance().UnitList.begin(); }

static void Train(Player& player)
{
	// The UID ties the entry to the owned unit, and its level is read from that same unit, so the
	// two can't disagree.
	player.Info().ExpList = { { eEXPType{}, OwnedUnit()->UnitUID, 1, 0, OwnedUnit()->Level, 900 } };
}

// Makes a new core on each call and doesn't put it into the account's own list, so the account
// needs no cores for these popups.
static ArtifactRef OwnedCore()
{
	GameInfo& info = GameInfo::Mutable();
	return std::make_shared<ArtifactData>(info, 77, 101, 8, 5, 5);
}

/// The buttons that these popups have over a growth screen.
static auto Reveal(const char* name)
{
	// Acts on the UI that was opened last, so it belongs in Then, when the popup is up. What
	// FindBelow returns is used unchecked, so the name must exist below that popup. The name is
	// kept as a pointer and has to be a literal or live as long.
	return [name](Player&) { FManager::Instance().GetLastActiveUI()->Owner().FindBelow(name)->SetActive(true); };
}

static auto Filter(UISortFilterPopup::eType type)
{
	// The type is captured by value for the later call. The lists and handlers after it stay
	// empty, so the popup starts with nothing chosen.
	return Visit<UISortFilterPopup>([type](auto& popup) { popup.SetData(type, {}, {}); });
}

static const Visits visits = {
	Visit<UIBuffInfoPopup>([](auto& popup) { popup.SetData(eBuffType::Provocation); }),
	Visit<UISkillDetailPopup>([](auto& popup) { popup.SetData(UnitSkillData(GameInfo::Instance(), 102, 101, 3), true); }),
	Visit<UIRewardGetPopup>().Given(Reward).Then([](Player& player) { player.Wait(1); }),
	Visit<UIRewardListPopup>([](auto& popup) {
		// This popup is given a single RANDOM reward and not a finished list of what is in it.
		popup.SetRandomTableData({ RANDOM, 311, 1 });
	}),
	Visit<UIRewardSelectPopup>([](auto& popup) { popup.SetData(9, {}); }),
	Visit<UIRewardUnitExpPopup>([](auto& popup) { popup.SetData("GetReward_Desc", {}); }).Given(Train).Then([](Player& player) {
		// Waits a second after the popup has opened, as the visit to UIRewardGetPopup does.
		player.Wait(1);
	}),
	Visit<UIItemInfoPopup>([](auto& popup) { popup.SetData(ITEM, 101003); }).Then(Reveal("kButtonRoot")),
	Visit<UIItemSimpleInfoPopup>([](auto& popup) { popup.SetData(TICKET, 1, 0); }),
	Visit<UIItemMergePopup>([](auto& popup) { popup.SetData(*Tables().FindItemTbL(101002)); }),
	Visit<UICoreInfoPopup>([](auto& popup) { popup.SetData(OwnedCore()); }).Then(Reveal("kBottomGrid")),
	Visit<UICoreCreateInfoPopup>([](auto& popup) { popup.SetData(*Tables().FindArtifactsCreate(1)); }),
	Visit<UISellConfirmPopup>([](auto& popup) { popup.SetData_Artifact({ OwnedCore() }, {}); }),
	Visit<UISellConfirmPopup>([](auto& popup) { popup.SetData_Unit({ OwnedUnit() }, {}); }).As("Units"),
	Visit<UIUnitInfoPopup>([](auto& popup) { popup.SetData_Unit(OwnedUnit()); }).Then(Reveal("kBottomGrid")),
	Visit<UIWeaponInfoPopup>([](auto& popup) { popup.SetData(*Tables().FindUnitWeapon(101)); }),
	Filter(UISortFilterPopup::eType::Inven_Unit),
	Filter(UISortFilterPopup::eType::Inven_Core).As("Cores"),
	Filter(UISortFilterPopup::eType::Create_Weapon).As("Weapons"),
	Visit<UIFigureSample>(),
	Visit<UIDetailSample>(),
	Visit<UICardsSample>(),
	Visit<UIGridSample>().Then([](Player& player) { player.TapText(Text("Filter_ALL")); }),
	Visit<UIGridSample>().As("Empty").Then([](Player& player) { player.Tap("EmptyTab"); }),
};
