/*
 * Opens a page by its name, with data that it would otherwise get on the way there. OpenScreen
 * splits a wish such as "BattleDetailPopup:101006" at the colon, and Open turns the name into an
 * eScreen. Pages in kWays are refused with a hint, those in kOpenings are filled by their own
 * function, and the others go to the lobby's manager. Refusals are thrown as std::runtime_error
 * and come back from OpenScreen as text, so an empty string means that nothing was refused.
 */
#include "game/app/Openings.h"

#include "engine/core/Format.h"
#include "engine/core/Suggest.h"
#include "engine/core/Text.h"
#include "game/rules/BookLists.h"
#include "game/rules/Store.h"
#include "game/state/ServerTime.h"
#include "game/ui/artifact/UICoreLevelUpPopup.h"
#include "game/ui/artifact/UIEquipmentDetailPopup.h"
#include "game/ui/autobattle/AutoSkillPopups.h"
#include "game/ui/autobattle/UIAutoBattleDetailPopup.h"
#include "game/ui/autobattle/UIAutoBattleUnitSelectPopup.h"
#include "game/ui/battle/info/BattleInfoPopups.h"
#include "game/ui/book/BookDetailPopups.h"
#include "game/ui/book/BookRelationPopups.h"
#include "game/ui/common/info/CoreInfoPopups.h"
#include "game/ui/common/info/ItemInfoPopups.h"
#include "game/ui/common/info/UIItemMergePopup.h"
#include "game/ui/common/info/UIUnitInfoPopup.h"
#include "game/ui/common/info/UIWeaponInfoPopup.h"
#include "game/ui/common/rewards/UIRewardListPopup.h"
#include "game/ui/common/rewards/UIRewardSelectPopup.h"
#include "game/ui/common/skills/UISkillDetailPopup.h"
#include "game/ui/event/EventBox.h"
#include "game/ui/event/GuerrillaPopups.h"
#include "game/ui/lobby/LobbyUIManager.h"
#include "game/ui/lobby/banner/UIBannerPopup.h"
#include "game/ui/lobby/guide/UIGuidePopup.h"
#include "game/ui/lobby/main/MainRules.h"
#include "game/ui/school/departments/UISchoolDepartmentDetailPopup.h"
#include "game/ui/shop/BuyPopups.h"
#include "game/ui/shop/OfferPopups.h"
#include "game/ui/stages/CampaignPopups.h"
#include "game/ui/stages/UIDungeonChallengeDetailPopup.h"
#include "game/ui/summon/PortalInfoPopups.h"
#include "game/ui/team/LinkSkillPopup.h"
#include "game/ui/team/UIBattleDetailPopup.h"
#include "game/ui/team/UIBattleRecommendPopup.h"
#include "game/ui/tower/TowerPopups.h"
#include "game/ui/unit/GrowthResults.h"
#include "game/ui/unit/UIUnitJoinPopup.h"
#include "game/ui/unit/UIUnitPopup.h"
#include "game/ui/unit/UIUnitViewPopup.h"
#include "game/ui/unit/UIWeaponForgePopup.h"
#include "schema/ScreenNameEnums.h"

#include <algorithm>

using enum eScreen;

namespace
{

const GameInfo& Info() { return GameInfo::Instance(); }
const GameTable& Tables() { return *Info().GameTable; }

// What a page is about ------------------------------------------------------------------------------------------------

int NumberOf(const auto& row) { return row.ID; }
// This sheet is addressed by PTID. A plain function is preferred to the template above, so Choose
// needs no case of its own for it.
int NumberOf(const ArtifactsCreateRow& row) { return row.PTID; }

/// The row with this number, or the last of the sheet for 0: that is what an author has just written.
template <class Row, class Fits>
const Row& Choose(const std::ranges::range auto& rows, int id, const Fits& fits)
{
	const Row* chosen = nullptr;
	std::vector<std::string> known;
	for (const Row& row : rows)
		if (fits(row))
		{
			// Collects fitting rows only, so the hint does not name a number that would be refused
			// again.
			known.push_back(std::to_string(NumberOf(row)));
			// With 0, each fitting row replaces the one before, which leaves the last: rows 3, 7
			// and 9 give 9 for 0 and 7 for 7, while 8 finds none. The loop goes on after a hit,
			// because the hint needs the whole list and it is not yet known whether one is needed.
			if (id == 0 || NumberOf(row) == id)
				chosen = &row;
		}
	if (!chosen)
		throw std::runtime_error(Format("It cannot show {0}. {1}", id, Suggest(std::to_string(id), known, "There are: ")));
	// Refers to the row in the sheet, not to a copy. The lambdas below capture it as `&row`, which
	// holds as long as the table does.
	return *chosen;
}

const UnitRow& Pupil(int id)
{
	// So 0 stands for the pupil with the highest BookIdx, wherever its row is in the sheet.
	if (id == 0) // they are not written one below the other
		id = std::ranges::max(GetBookUnits(Info()), {}, &UnitRow::BookIdx)->ID;
	return Choose<UnitRow>(Tables().Units, id, [](const UnitRow& row) { return row.BookIdx > 0; });
}

UnitRef Owned(int id)
{
	// Goes through Pupil first, so that 0 and a number outside the book are settled before the
	// account's units are searched by TableID.
	const int pupil = Pupil(id).ID;
	return *std::ranges::find(Info().UnitList, pupil, [](const UnitRef& unit) { return unit->TableID; });
}

const UnitWeaponRow& Weapon(int id)
{
	// Unlike for pupils, 0 goes by the order of the sheet here and not by BookIdx.
	return Choose<UnitWeaponRow>(Tables().UnitWeapons, id, [](const UnitWeaponRow& row) { return row.BookIdx > 0; });
}

const ItemTbLRow& Item(int id)
{
	return Choose<ItemTbLRow>(Tables().ItemTbLs, id, [](const ItemTbLRow&) { return true; });
}

const StoreRow& Offer(int id, eStoreUIType popup)
{
	// An offer for another popup counts as unknown, so a page is not filled with a row that is
	// meant for a different one.
	return Choose<StoreRow>(Tables().Stores, id, [popup](const StoreRow& row) { return row.UiType == popup; });
}

int Stage(int id, std::vector<eBattleType> types = { eBattleType::QUEST_CAMPAIGN })
{
	return Choose<StageRow>(Tables().Stages, id, [&](const StageRow& row) {
		// An empty list of types lets every stage through, as for BattleDetailPopup. Without the
		// argument only campaign stages pass.
		return types.empty() || std::ranges::count(types, row.Type) > 0;
	}).ID;
}

// Uses the default of Stage, so a plan can be had for campaign stages only.
PlanRef Plan(int stage) { return std::make_shared<BattlePlan>(MakeStagePlan(Info(), Stage(stage))); }

std::shared_ptr<const PortalData> Portal(int id)
{
	// A portal with an Order of 0 or less is refused, although it is in the sheet.
	const auto isListed = [](const PortalSummonRow& row) { return row.Order > 0; };
	return std::make_shared<PortalData>(Info(), Choose<PortalSummonRow>(Tables().PortalSummons, id, isListed));
}

/// Of those that the account has.
ArtifactRef Core() { return Info().ArtifactList[0]; }

// The pages -----------------------------------------------------------------------------------------------------------

template <class Screen>
void Show(std::function<void(Screen&)> setData)
{
	FManager::Instance().ShowUI<Screen>(std::move(setData));
}

// The kind of popup is a template argument because kOpenings holds plain function pointers, which
// have room for nothing but the number.
template <class Screen, eStoreUIType kPopup>
void Sell(int id)
{
	// The capture calls Offer before ShowUI is reached, so a wrong number throws while no page has
	// been opened yet. The openings below that capture a chosen row rely on the same order.
	Show<Screen>([&row = Offer(id, kPopup)](Screen& popup) { popup.SetData(row, {}); });
}

template <class Screen>
void ShowOwned(int id)
{
	Show<Screen>([unit = Owned(id)](Screen& popup) { popup.SetData(unit); });
}

// Pages that need data before they can show anything. The lambdas must capture nothing, else they
// would not turn into the pointer `open`; they fetch what they need by `id`. Of two entries for
// one screen, the first would count.
constexpr struct
{
	eScreen screen;
	void (*open)(int id);
} kOpenings[] = {
	// Pupils
	{ BookUnitDetailPopup, [](int id) { UIBookUnitDetailPopup::Open(Pupil(id).ID, GetBookUnits(Info())); } },
	{ UnitPopup,
		[](int id) {
			Show<UIUnitPopup>(
				[unit = Owned(id)](auto& page) { page.SetData(unit->UnitUID, UIUnitPopup::eTabType::Information); });
		} },
	{ UnitViewPopup, [](int id) { Show<UIUnitViewPopup>([&row = Pupil(id)](auto& page) { page.SetData(0, { &row }); }); } },
	{ UnitInfoPopup, [](int id) { Show<UIUnitInfoPopup>([unit = Owned(id)](auto& card) { card.SetData_Unit(unit); }); } },
	{ UnitJoinPopup, [](int id) { Show<UIUnitJoinPopup>([&row = Pupil(id)](auto& card) { card.SetData(row.ID); }); } },
	{ UnitStatusDetailPopup, ShowOwned<UIUnitStatusDetailPopup> },
	{ UnitGradeUpResultPopup, ShowOwned<UIUnitGradeUpResultPopup> },
	{ UnitEvolutionResultPopup, ShowOwned<UIUnitEvolutionResultPopup> },
	{ UnitLevelUpResultPopup,
		[](int id) { Show<UIUnitLevelUpResultPopup>([unit = Owned(id)](auto& page) { page.SetData(unit, 1); }); } },
	{ UnitSkillResultPopup,
		[](int id) {
			Show<UIUnitSkillResultPopup>(
				[unit = Owned(id)](auto& page) { page.SetData(0, unit->SKillList.at(0), unit->TableData); });
		} },
	{ SkillDetailPopup, [](int id) { UISkillDetailPopup::Open(Owned(id)->SKillList.at(0)); } },
	{ BookRelationDetailPopup,
		[](int id) {
			const auto all = [](const UnitRelationRow&) { return true; };
			const int relation = Choose<UnitRelationRow>(Tables().UnitRelations, id, all).ID;
			// The chosen row only settles the number; the page gets the account's own entry for
			// it.
			Show<UIBookRelationDetailPopup>([=](auto& page) { page.SetData(Info().RelationList.Find(relation)); });
		} },

	// Weapons, modules and items
	{ BookWeaponDetailPopup, [](int id) { UIBookWeaponDetailPopup::Open(Weapon(id).ID, GetBookWeapons(Info(), {})); } },
	{ WeaponForgePopup, [](int id) { Show<UIWeaponForgePopup>([&row = Weapon(id)](auto& page) { page.SetData(row.ID); }); } },
	{ WeaponInfoPopup, [](int id) { Show<UIWeaponInfoPopup>([&row = Weapon(id)](auto& card) { card.SetData(row); }); } },
	{ EquipmentDetailPopup,
		[](int id) {
			Show<UIEquipmentDetailPopup>([unit = Owned(id)](auto& page) { page.SetData(unit, eArtifactType::Weapon, nullptr); });
		} },
	{ CoreInfoPopup, [](int) { Show<UICoreInfoPopup>([](auto& card) { card.SetData(Core()); }); } },
	{ CoreLevelUpPopup, [](int) { UICoreLevelUpPopup::Open(Core()); } },
	{ CoreCreateInfoPopup,
		[](int id) {
			const auto all = [](const ArtifactsCreateRow&) { return true; };
			Show<UICoreCreateInfoPopup>(
				[&row = Choose<ArtifactsCreateRow>(Tables().ArtifactsCreates, id, all)](auto& card) { card.SetData(row); });
		} },
	{ ItemInfoPopup,
		[](int id) { Show<UIItemInfoPopup>([&row = Item(id)](auto& card) { card.SetData(eREWARDTYPE::ITEM, row.ID); }); } },
	{ ItemSimpleInfoPopup,
		[](int id) {
			Show<UIItemSimpleInfoPopup>([&row = Item(id)](auto& card) { card.SetData(eREWARDTYPE::ITEM, row.ID, 0); });
		} },
	{ ItemMergePopup,
		[](int id) {
			// Narrows the sheet to items with an ItemReqID, for 0 as well: the last item of all
			// may have none.
			const auto isMerged = [](const ItemTbLRow& row) { return row.ItemReqID > 0; };
			Show<UIItemMergePopup>(
				[&row = Choose<ItemTbLRow>(Tables().ItemTbLs, id, isMerged)](auto& page) { page.SetData(row); });
		} },

	// Offers, portals and events
	{ ItemBuyPopup, Sell<UIItemBuyPopup, eStoreUIType::ItemBuyPopup> },
	{ PackageInfoPopup, Sell<UIPackageInfoPopup, eStoreUIType::PackageBuyPopup> },
	{ PackageSelectPopup, Sell<UIPackageSelectPopup, eStoreUIType::PackageSelectPopup> },
	{ RewardSelectPopup,
		[](int id) {
			Show<UIRewardSelectPopup>(
				[&row = Offer(id, eStoreUIType::SelectPopup)](auto& popup) { popup.SetData_Shop(row, {}); });
		} },
	{ StepUpPackInfoPopup,
		[](int id) {
			// Fits rows whose UiGroup is their own ID: of rows 12 and 13, both in group 12, only
			// 12 can be asked for.
			const auto isFirst = [](const StoreRow& row) {
				return row.UiGroup == row.ID && row.StoreMainType == eStoreMainType::Shop;
			};
			Show<UIStepUpPackInfoPopup>(
				[&row = Choose<StoreRow>(Tables().Stores, id, isFirst)](auto& popup) { popup.SetData(row.ID); });
		} },
	{ SurprisePackagePopup,
		[](int id) {
			const auto isSurprise = [](const StoreRow& row) { return row.StoreMainType == eStoreMainType::Surprise; };
			UserData& user = GameInfo::Mutable().UserData;
			// This popup is shown without a SetData, so its offer is put into the account's state
			// beforehand. Choose comes before the assignment, so a wrong number leaves the state
			// as it was.
			user.SuddenPackageTID = Choose<StoreRow>(Tables().Stores, id, isSurprise).ID;
			// Set anew at each opening: at a server time of 10:00 the offer ends at 12:00.
			user.SuddenPackageBuyEndTime = GetCurrentServerTime(Info()).AddHours(2);
			FManager::Instance().ShowUI<UISurprisePackagePopup>();
		} },
	{ BannerPopup,
		[](int id) {
			Show<UIBannerPopup>([id](auto& popup) { popup.SetData(GetLobbyBannerList(Info()), id == 0 ? -1 : id); });
		} },
	{ ContentsOpenPopup,
		[](int) {
			const auto isNamed = [](const ContentOpenCondRow& row) { return !row.Name.empty(); };
			const std::vector<const ContentOpenCondRow*> rows = Info().GameClientTable->FindAllContentOpenCond(isNamed);
			Show<UIContentsOpenPopup>([rows](auto& popup) { popup.SetData(rows); });
		} },
	{ GuidePopup,
		[](int id) { // by SubGroupID; the topics that a page leads to
			// The number is compared with SubGroupID and not with the ID that Choose goes by. 0
			// lets through each row that has a Prefab.
			const auto isTopic = [id](const GuideRow& row) { return !row.Prefab.empty() && (id == 0 || row.SubGroupID == id); };
			const std::vector<const GuideRow*> topics = Info().GameClientTable->FindAllGuide(isTopic);
			if (topics.empty())
				throw std::runtime_error(Format("No page leads to a topic {0}: see Guide.", id));
			// The last topic is taken, as in Choose. `row` refers to the row of the table and not
			// to an element of `topics`, so it outlives that list.
			Show<UIGuidePopup>([&row = *topics.back()](auto& guide) { guide.SetData(row.Prefab.Str()); });
		} },
	{ PortalRatePopup, [](int id) { Show<UIPortalRatePopup>([portal = Portal(id)](auto& page) { page.SetData(portal); }); } },
	{ EventGachaRewardListPopup,
		[](int) {
			// The number has no say here. The event is looked for before ShowUI, so without one no
			// empty page opens.
			if (const auto event = FindRunningEvent(Info()))
				Show<UIEventGachaRewardListPopup>([event](auto& page) { page.SetData(event); });
			else
				throw std::runtime_error("No event runs today: see EventSet and its CheckTime.");
		} },
	{ GuerrillaLoginPopup,
		[](int id) {
			const auto all = [](const GuerrillaLoginRow&) { return true; };
			Show<UIGuerrillaLoginPopup>([&row = Choose<GuerrillaLoginRow>(Tables().GuerrillaLogins, id, all)](auto& page) {
				page.SetData({ row.ID, 1, &row }, false);
			});
		} },

	// Lessons
	{ BattleDetailPopup, [](int id) { Show<UIBattleDetailPopup>([id = Stage(id, {})](auto& page) { page.SetStageData(id); }); } },
	{ AutoBattleDetailPopup,
		[](int id) { Show<UIAutoBattleDetailPopup>([plan = Plan(id)](auto& page) { page.SetData(plan); }); } },
	{ AutoBattleSetupPopup, [](int id) { Show<UIAutoBattleSetupPopup>([plan = Plan(id)](auto& page) { page.SetData(plan); }); } },
	{ AutoBattleUnitSelectPopup,
		[](int id) { Show<UIAutoBattleUnitSelectPopup>([plan = Plan(id)](auto& page) { page.SetData(plan, {}); }); } },
	{ UnitLinkSkillSelectPopup,
		[](int id) { Show<UIUnitLinkSkillSelectPopup>([plan = Plan(id)](auto& page) { page.SetData(plan, {}); }); } },
	{ RewardListPopup, [](int id) { Show<UIRewardListPopup>([id = Stage(id)](auto& page) { page.SetStageData(id); }); } },
	{ CampaignEpisodeListPopup,
		[](int id) { Show<UICampaignEpisodeListPopup>([=](auto& page) { page.SetData(std::max(id, 1), {}); }); } },
	{ DungeonChallengeDetailPopup,
		[](int id) {
			Show<UIDungeonChallengeDetailPopup>(
				[id = Stage(id, { eBattleType::QUEST_CHAL_CAM })](auto& page) { page.SetData(id, {}); });
		} },
	{ TowerBattleInfoPopup,
		[](int id) {
			// Takes tower stages only. The number is checked in the capture, while the
			// StageInfoData is made when the page is filled.
			Show<UITowerBattleInfoPopup>(
				[id = Stage(id, { eBattleType::QUEST_ARENA_TOWER })](auto& page) { page.SetData(StageInfoData(Info(), id)); });
		} },
	{ BossDetailPopup,
		[](int id) {
			const auto all = [](const BossRow&) { return true; };
			Show<UIBossDetailPopup>([&row = Choose<BossRow>(Tables().Bosss, id, all)](auto& page) { page.SetData(row.ID); });
		} },
};

/// Pages that answer something, and would be empty without it.
constexpr struct
{
	const char* way;
	// An initializer_list only points to its elements. They last because kWays stands at namespace
	// scope and not in a function.
	std::initializer_list<eScreen> screens;
} kWays[] = {
	{ "It belongs to the title: start the game without --open.", { AccountCodePopup, LawPopup, LoadTipPopup, TitlePopup } },
	{ "It belongs to a battle: --stage 101001 leads there.",
		{ ArenaSchoolBattleResultPopup, AutoBattleResultPopup, BattleResultPopup, BattleSkipResultPopup, BattleStatisticsPopup,
			BossWarningPopup, BuffInfoListPopup, DravixPlayGuidePopup, DravixPlayPopup, GamePausePopup, GuideStageFailedPopup,
			QABattleLogPopup, QATestPopup, UserRankUpPopup } },
	{ "It belongs to a story: --story Story_101001 leads there.",
		{ StoryLogPopup, StoryOpenPopup, StoryPopup, StorySkipPopup, StoryWordPopup } },
	{ "It belongs to the arena: --open ArenaPopup, and fight there.",
		{ ArenaMatchingPopup, ArenaMatchingWaitPopup, ArenaNewSeasonPopup, ArenaRankingPopup, ArenaTierUpDownPopup } },
	{ "It belongs to the tower: --open TowerPopup, and climb there.",
		{ BattleViewConfirmPopup, TowerNewSeasonPopup, TowerRankingPopup } },
	{ "It belongs to a club: --open SchoolClubJoinCreatePopup, and found one.",
		{ RewardUnitExpPopup, SchoolChatPopup, SchoolClubPopup, SchoolDepartmentBoostPopup, SchoolDepartmentDetailPopup,
			SchoolDepartmentPopup, SchoolDepartmentTimeSetPopup, SchoolDonationPopup, SchoolInfoPopup, SchoolManagementPopup,
			SchoolMarkCustomPopup, SchoolMemberDetailPopup, SchoolMembershipPopup, SchoolMissionPopup, SchoolPlanningPopup,
			SchoolRaidInfoPopup, SchoolRaidNewSeasonPopup, SchoolRankBonusPopup } },
	{ "It says what another page gives it, such as OptionPopup.",
		{ ErrorMessagePopup, MessageCountDownPopup, MessagePopup, MessageToastPopup, MessageToastWarningPopup, WebViewPopup } },
	{ "--open InventoryPopup, and sell something, or tap the filter.", { SellConfirmPopup, SortFilterPopup } },
	{ "--open MailPopup, and take a letter.", { RewardGetPopup } },
	{ "--open EquipmentDetailPopup, and put on what another pupil wears, or what does not fit yet.",
		{ EquipmentChangePopup, EquipmentNotiPopup } },
	{ "--open AutoBattleSetupPopup, and tap the targets.", { AutoBattleTargetPopup } },
	{ "--open BattleDetailPopup:101006, and tap the advice.", { BattleRecommendPopup } },
	{ "--open BossDetailPopup, and tap a weakness.", { BuffInfoPopup } },
	{ "--open SlotBuyPopup, and buy a place.", { BuyConfirmPopup } },
	{ "--open UserProfilePopup, and rename yourself.", { InputFieldPopup } },
	{ "--open PassPopup, and tap its buttons.", { PassLevelUpPopup, PassUpgradePopup } },
	{ "--open PortalPopup:3, and tap a wish.", { PortalRateUpSelectPopup } },
	{ "--open PortalPopup, and invite somebody.", { PortalSummonResultPopup } },
};

/// These pages show their first tab for a number that they do not have.
void CheckTab(eScreen screen, int id)
{
	// The portal is made only for the exception that a wrong number causes, and is then dropped.
	// 0, which also stands for no number, is let through.
	if (screen == PortalPopup && id != 0)
		Portal(id);
	if (screen == ShopPopup && id != 0)
		Choose<StoreRow>(Tables().Stores, id, [](const StoreRow& row) { return row.StoreMainType == eStoreMainType::Shop; });
}

void Open(LobbyUIManager& lobby, const std::string& name, const std::string& about)
{
	eScreen screen{};
	// None is a value of the enum but no page, so it is refused like an unknown name.
	if (!TryEnumFromName(name, screen) || screen == eScreen::None)
	{
		std::vector<std::string> known;
		for (const EnumEntry& each : IndexOf<eScreen>().Entries().subspan(1))
			known.emplace_back(each.name);
		throw std::runtime_error("There is no such page. " + Suggest(name, known, "There are: "));
	}
	// Comes before the number is read, so such a page gets its hint whatever stands behind the
	// colon.
	for (const auto& [way, screens] : kWays)
		if (std::ranges::count(screens, screen) > 0)
			throw std::runtime_error(way);

	// Stays 0 without a number, so "ItemInfoPopup" and "ItemInfoPopup:0" both show the last item
	// of the sheet.
	int id = 0;
	const auto opening = std::ranges::find(kOpenings, screen, [](const auto& each) { return each.screen; });
	if (!about.empty() && !TryParseInt(about, id))
		throw std::runtime_error("Behind the colon stands a number, not '" + about + "'.");
	CheckTab(screen, id);
	// An entry in kOpenings goes before the lobby's own ways. A destination gets the text behind
	// the colon as it was written; for the remaining pages the number is read but not passed on.
	if (opening != std::end(kOpenings))
		opening->open(id);
	else if (LobbyUIManager::IsDestination(screen))
		lobby.DirectMoveUI(screen, about);
	else
		lobby.ShowUI(screen);
}

} // namespace

std::string OpenScreen(LobbyUIManager& lobby, const std::string& wish)
{
	// Without a colon, find gives npos, and substr then takes the whole wish.
	const std::string name = wish.substr(0, wish.find(':'));
	try
	{
		// In "BossDetailPopup:12" the name has 15 letters, so the rest starts at 16 and is "12". A
		// colon at the very end leaves an empty rest, the same as no number. Without a colon that
		// start would lie beyond the string and substr would throw, so this case is handled apart.
		Open(lobby, name, name == wish ? std::string() : wish.substr(name.size() + 1));
		return {};
	}
	catch (const std::runtime_error& fault)
	{
		return name + ": " + fault.what();
	}
}
