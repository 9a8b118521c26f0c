// Turns a destination into open screens: the links of banners, missions and acquisitions, and the way back from a battle.
#include "game/state/AchieveData.h"
#include "game/ui/lobby/LobbyUIManager.h"

#include "engine/core/Text.h"
#include "game/rules/BookLists.h"
#include "game/rules/UnLock.h"
#include "game/ui/book/BookDetailPopups.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/TakesPreset.h"
#include "game/ui/event/UIEventPopup.h"
#include "game/ui/lobby/LobbyEntry.h"
#include "game/ui/lobby/main/MainRules.h"
#include "game/ui/school/club/ClubPopups.h"

using enum eScreen;

// A screen that links open through the table below. If `preset` holds a value, the screen is
// opened by ShowWithPreset and has to derive from TakesPreset; if not, it is opened plainly and
// the link's own text is ignored.
struct Destination
{
	eScreen screen;
	std::optional<int> preset = {}; // where the link has no number; none for a screen that takes none
};

// Searched by screen, so one row for each is enough. Arena, tower, event and the three school
// pages are absent because DirectMoveUI deals with them before it looks here.
static constexpr Destination kDestinations[] = {
	{ AttributeLevelUpPopup, static_cast<int>(eUnitAttributeType::Destruction) },
	{ DungeonStageListPopup, 1 },                            // chapter
	{ ForgePopup, static_cast<int>(eArtifactType::Weapon) }, // and a module's weekday
	{ InventoryPopup, static_cast<int>(eInventoryTabType::Unit) },
	{ MarketPopup, static_cast<int>(eStoreSubType::Market_Gold) },
	{ OptionPopup, static_cast<int>(eOptionTabType::Graphics) },
	{ PortalPopup, -1 }, // portal id
	{ RecruitPopup, 0 }, // unit id
	{ ShopPopup, -1 },   // store id
	{ UnitPopup, 0 },    // page, from the pupil's data to the skills
	{ BattleModePopup },
	{ BookPopup },
	{ BulkGradeUpPopup },
	{ CampaignStageListPopup },
	{ DispositionDungeonPopup },
	{ DispositionLevelUpPopup },
	{ DungeonChapterPopup },
	{ MissionPopup },
	{ PassPopup },
	{ QuestPopup },
	{ ResearchPopup },
	{ SchoolPopup },
	{ TacticsAnalysisPopup },
	{ WeaponForgePopup },
};

// Hands over the number in the setup function, by way of a cast to TakesPreset. For a screen
// without that base the number is dropped and an error logged.
static TaskHandle ShowWithPreset(FManager& manager, eScreen screen, int preset)
{
	return manager.ShowUIWith(screen, [preset](FComponent& opened) {
		if (auto* taker = dynamic_cast<TakesPreset*>(&opened))
			taker->SetPreset(preset);
		else
			Log::Error(opened.Class().Name() + " is opened with a preset, so it has to derive from TakesPreset.");
	});
}

// Matches on GroupID, so what callers pass as an acquisition id is the number of a group. Null if
// no row belongs to it.
static const AcquisitionRow* FindAcquisition(int groupId)
{
	return GameInfo::Instance().GameClientTable->FindAcquisition(
		[groupId](const AcquisitionRow& row) { return row.GroupID == groupId; });
}

bool LobbyUIManager::IsDestination(eScreen screen)
{
	// Arena, tower and event have branches of their own in DirectMoveUI and no row in the table,
	// so they are named here.
	return screen == ArenaPopup || screen == TowerPopup || screen == EventPopup ||
		std::ranges::count(kDestinations, screen, &Destination::screen) > 0;
}

void LobbyUIManager::DirectMoveUI(const BannerRow& banner)
{
	// The acquisition takes precedence, and the store counts only if no acquisition row is found.
	// A banner with StoreID 120 and no acquisition opens the shop with the preset "120"; one with
	// neither leads nowhere.
	if (FindAcquisition(banner.AcquisitionID))
		DirectMoveUI(banner.AcquisitionID);
	else if (GameInfo::Instance().GameTable->FindStore(banner.StoreID))
		DirectMoveUI(ShopPopup, std::to_string(banner.StoreID));
}

void LobbyUIManager::DirectMoveUI(int acquisitionID)
{
	// Value1 is the screen and Value2 its preset. An unknown group is ignored.
	if (const AcquisitionRow* row = FindAcquisition(acquisitionID))
		DirectMoveUI(row->Value1, row->Value2);
}

void LobbyUIManager::DirectMoveUI(eScreen screen, std::string_view preset)
{
	const GameInfo& info = GameInfo::Instance();
	// Comes before every branch, so that the screens with special openers are subject to the same
	// lock as those in the table.
	if (!IsCheckContentOpen(info, EnumName(screen), true))
		return;
	if (screen == ArenaPopup)
		return ShowArenaUI();
	if (screen == TowerPopup)
		return ShowTowerUI();
	if (screen == EventPopup)
		return ShowRunningEvent(info);
	// These pages are shown by the club popup. If it is not open, the call starts over with
	// SchoolPopup, which then has to pass its own lock check.
	if (screen == SchoolChatPopup || screen == SchoolDonationPopup || screen == SchoolRaidInfoPopup)
	{
		UISchoolClubPopup* club = GetActiveUI<UISchoolClubPopup>();    // whose missions lead there
		club ? club->ShowPage(screen) : DirectMoveUI(SchoolPopup, {}); // if clubs are open yet
		return;
	}
	const Destination* destination = std::ranges::find(kDestinations, screen, &Destination::screen);
	if (destination == std::end(kDestinations))
		return ShowToast(Text("ReadyMsg"));
	// The row decides whether a number is passed at all, the link only which one. For
	// DungeonStageListPopup "3" gives chapter 3, while an empty or unreadable preset gives the
	// row's chapter 1.
	if (int number = 0; destination->preset)
		ShowWithPreset(*this, screen, TryParseInt(preset, number) ? number : *destination->preset);
	else
		ShowUI(screen);
}

// The way back -------------------------------------------------------------------------------------------------------

/// The screens that the player came through, from below. The last opens before the player's eyes.
static std::vector<eScreen> WayBack(eMoveToUI target)
{
	// Built at the first call and kept. Arena and ArenaMatching share a way, as do Tower and
	// Tower_NextFloor; StageToOpenLobby tells them apart only when it decides whether to reset the
	// target.
	static const std::map<eMoveToUI, std::vector<eScreen>> kWays = {
		{ eMoveToUI::CampaignStageList, { BattleModePopup, CampaignStageListPopup } },
		{ eMoveToUI::DungeonStageList, { BattleModePopup, DungeonChapterPopup, DungeonStageListPopup } },
		{ eMoveToUI::DispositionStageList, { BattleModePopup, DispositionDungeonPopup, DispositionStageListPopup } },
		{ eMoveToUI::Arena, { ArenaPopup } },
		{ eMoveToUI::ArenaMatching, { ArenaPopup } },
		{ eMoveToUI::SchoolRaid, { SchoolPopup, SchoolClubPopup, SchoolRaidInfoPopup } },
		{ eMoveToUI::Tactics, { BattleModePopup, TacticsAnalysisPopup } },
		{ eMoveToUI::Tower, { BattleModePopup, TowerPopup } },
		{ eMoveToUI::Tower_NextFloor, { BattleModePopup, TowerPopup } },
		{ eMoveToUI::BookRelation, { BookPopup, BookRelationPopup } },
		{ eMoveToUI::EventStory, { EventPopup } },
		{ eMoveToUI::BookUnitDetail, { BookPopup, BookUnitPopup, BookUnitDetailPopup } },
	};
	if (target == eMoveToUI::SchoolRaid && !GameInfo::Instance().UserData.IsJoin()) // expelled during the battle
		return {};
	// A target without an entry gives an empty way, and the player simply stays on the main
	// screen.
	const auto found = kWays.find(target);
	return found == kWays.end() ? std::vector<eScreen>() : found->second;
}

// Opens the top screen of the way with the data it needs. The openers of arena and tower return
// nothing to await, so for these two the task ends without knowing whether the screen is there
// yet.
static Task OpenLast(FManager& manager, eScreen screen)
{
	const GameInfo& info = GameInfo::Instance();
	// Read for its chapter only. If the id has no row, the two stage lists open at chapter 1.
	const StageRow* stage = info.GameTable->FindStage(info.LobbyOpenStageTableID);
	if (screen == ArenaPopup)
		ShowArenaUI();
	else if (screen == TowerPopup)
		ShowTowerUI();
	else if (screen == DungeonStageListPopup || screen == DispositionStageListPopup)
		co_await ShowWithPreset(manager, screen, stage ? stage->Chapter : 1);
	else if (screen == EventPopup)
	{
		// Without a running event nothing is opened.
		if (const auto event = FindRunningEvent(info))
			manager.ShowUI<UIEventPopup>([event](UIEventPopup& hub) { hub.SetData(event, UIEventPopup::eTabType::Story); });
	}
	else if (screen == BookUnitDetailPopup)
	{
		// An empty list has no front to show, so the way then ends at the book screens beneath.
		if (info.SkillPreviewTIDList.empty())
			co_return;
		co_await UIBookUnitDetailPopup::Open(info.SkillPreviewTIDList.front(), GetBookUnits(info));
	}
	else
		co_await manager.ShowUI(screen);
	// Comes after the await above, so that the rewards are opened over the relation screen and not
	// under it.
	if (screen == BookRelationPopup && !info.RewardList.empty())
		manager.ShowUI(RewardGetPopup);
}

Task LobbyUIManager::StageToOpenLobby()
{
	const GameInfo& info = GameInfo::Instance();
	const eMoveToUI target = info.LobbyOpenUI;
	// The stage is noted before the first screen opens, so it is already in place when the lists
	// are built.
	if (target == eMoveToUI::CampaignStageList)
		GameInfo::Notes().LastCampaignStageTableID = info.LobbyOpenStageTableID;
	else if (target == eMoveToUI::DungeonStageList)
		GameInfo::Notes().LastDungeonStageTableID = info.LobbyOpenStageTableID;
	else if (target == eMoveToUI::DispositionStageList)
		GameInfo::Notes().LastDispositionStageTableID = info.LobbyOpenStageTableID;

	const std::vector<eScreen> way = WayBack(target);
	// Each screen is awaited before the next one starts, which stacks them in the listed order.
	// The last is recognised by its value, so a way must not contain its last screen twice.
	for (const eScreen screen : way)
	{
		if (screen == way.back())
			co_await OpenLast(*this, screen);
		else
			co_await ShowUI(screen, false);
	}
	// Not earlier: OpenLast takes the unit for BookUnitDetailPopup from this list.
	GameInfo::Notes().SkillPreviewTIDList.clear();
	// These two are left to their screen, which goes on to the next battle.
	const bool goesOn = target == eMoveToUI::ArenaMatching || target == eMoveToUI::Tower_NextFloor;
	if (!goesOn)
		GameInfo::Notes().ResetLobbyOpenUI();
}
