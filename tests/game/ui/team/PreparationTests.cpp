#include "engine/widget/UIKit.h"
#include "game/base/Formats.h"
#include "game/battle/model/BattleDriver.h"
#include "game/battle/model/BattleModel.h"
#include "game/battle/model/BattleSetup.h"
#include "game/battle/model/Odds.h"
#include "game/battle/model/TeamAdvice.h"
#include "game/requests/ArenaRequests.h"
#include "game/requests/StageRequests.h"
#include "game/rules/Arena.h"
#include "game/rules/ArtifactPlans.h"
#include "game/rules/Decks.h"
#include "game/rules/RepeatRules.h"
#include "game/rules/StageEnemies.h"
#include "game/state/ItemData.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/info/UIUnitInfoPopup.h"
#include "game/ui/team/BattleLaunch.h"
#include "game/ui/team/UIBattleRecommendPopup.h"
#include "tests/support/game/TeamPlayer.h"

#include <gtest/gtest.h>

using enum eBattleStartCheckType;

static constexpr int kLesson = 101001, kGuardian = 101006, kAdvisingMomo = 103006, kStoreroom = 202001, kRaid = 900001,
					 kTactics = 1000001, kFloor = 501001;

static void Field(TeamPlayer& player, BattlePlan& plan, const std::vector<int>& tableIds)
{
	std::vector<UnitRef> units;
	for (const int id : tableIds)
		units.push_back(player.Unit(id));
	SetDeckUnits(plan, units);
}

static std::vector<int> TeamOf(const BattlePlan& plan)
{
	std::vector<int> ids;
	for (int slot = 0; slot < DeckData::kPlaces; slot++)
	{
		const UnitRef unit = plan.UnitAt(GameInfo::Instance(), slot);
		ids.push_back(unit ? unit->TableID : 0);
	}
	return ids;
}

static void Ban(GameInfo& info, int tableId)
{
	info.ArenaInfoData->Tier = info.GameConfig.ArenaBanUnitTierMin;
	info.ServerData.BanUnitIDList = { tableId };
}

// None and Fail_RogThemeReset are results that no check gives.
TEST(StartChecks, EachResultIsMetAndExplained)
{
	constexpr int kArena = 0;
	const struct
	{
		eBattleStartCheckType result;
		int stage;
		const char* told; // text key; empty where the battle starts, or where the text names a thing
		void (*given)(GameInfo& info, BattlePlan& plan) = [](GameInfo&, BattlePlan&) {};
	} cases[] = {
		{ Success_Stage, kLesson, "" },
		{ Success_Arena, kArena, "" },
		{ Success_RogLite, kLesson, "",
			[](GameInfo&, BattlePlan& plan) {
				static StageRow row;
				row = *plan.Row();
				row.Type = eBattleType::QUEST_ROGUELITE;
				plan.stage->stageTable = &row;
			} },
		{ Success_SchoolRaid, kRaid, "" },
		{ Success_Tactics, kTactics, "" },
		{ Success_ArenaTower, kFloor, "" },
		{ Fail_NeedTicket, kLesson, "", [](GameInfo& info, BattlePlan&) { info.UserData.Ticket[1] = 4; } },
		{ Fail_UnitSlotMax, kLesson, "", [](GameInfo& info, BattlePlan&) { info.UserData.MaxUnitSlot = 2; } },
		{ Fail_CoreSlotMax, kLesson, "", [](GameInfo& info, BattlePlan&) { info.UserData.MaxArtifactSlot = 2; } },
		{ Fail_DeckEmpty, kLesson, "Deck_Error_Empty", [](GameInfo&, BattlePlan& plan) { SetDeckUnits(plan, {}); } },
		{ Fail_StageLimit, kLesson, "",
			[](GameInfo&, BattlePlan& plan) {
				plan.stage->LimitCheckDic = { { static_cast<int>(eStageLimitType::Attribute), 1 } };
			} },
		{ Fail_DayLimit, kRaid, "School_BattleTimeOverDesc",
			[](GameInfo& info, BattlePlan&) { info.ServerData.SchoolRaidEndTime = GetCurrentServerTime(info).AddMinutes(-1); } },
		{ Fail_StageMultipleMaxOver, kLesson, "OnAck_TimeRefreshDesc", [](GameInfo&, BattlePlan& plan) { plan.multiple = 9; } },
		{ Warning_DayBonus, kStoreroom, "Msg_Ask_BonusDayOfWeek" },
		{ Fail_ArenaBanUnit, kArena, "OnAck_AttackBanChar", [](GameInfo& info, BattlePlan&) { Ban(info, 1); } },
		{ Fail_DayLimit, kRaid, "School_BattleTimeOverDesc",
			[](GameInfo& info, BattlePlan&) { info.ServerData.SchoolRaidStageTableID = kRaid + 1; } },
		{ Warning_RaidTimeLimit, kRaid, "School_BattleLimitTimeDesc",
			[](GameInfo& info, BattlePlan&) { info.ServerData.SchoolRaidEndTime = GetCurrentServerTime(info).AddMinutes(1); } },
		{ Fail_Tactic_TimeOut, kTactics, "OnAck_TimeRefreshDesc",
			[](GameInfo& info, BattlePlan&) { info.ServerData.TacticsAnalysisStageTableID = 0; } },
		{ Fail_ArenaTowerTimeOut, kFloor, "OnAck_TimeRefreshDesc",
			[](GameInfo& info, BattlePlan&) { info.ServerData.TowerSeasonEndTime = {}; } },
		{ Fail_ArenaTowerStageEnter, kFloor + 2, "OnAck_TimeRefreshDesc" },
		{ Fail_ArenaTowerChapter, kFloor, "OnAck_TimeRefreshDesc",
			[](GameInfo& info, BattlePlan&) { info.ServerData.TowerChapter = 2; } },
		{ Fail_ArenaTowerStageLimit, kFloor + 4, "OnAck_TowerRestrictionsFailed" },
	};
	TeamPlayer player;
	GameInfo& info = player.Info();
	ServerData& server = info.ServerData;
	server.SchoolRaidEndTime = server.TacticsAnalysisEndTime = server.TowerSeasonEndTime =
		GetCurrentServerTime(info).AddMinutes(999);
	server.TacticsAnalysisStageTableID = kTactics;
	server.SchoolRaidStageTableID = kRaid;
	server.TowerChapter = 1;
	const ServerData serverBefore = server;
	const UserData userBefore = info.UserData;
	for (const auto& c : cases)
	{
		SCOPED_TRACE(EnumText(c.result));
		BattlePlan plan =
			c.stage == kArena ? MakeArenaPlan(info, eBattleSettingType::ARENA_ATTACK) : MakeStagePlan(info, c.stage);
		Field(player, plan, { 1, 3 });
		c.given(info, plan);
		const eBattleStartCheckType result = StartTypeChecker(info, plan);
		EXPECT_EQ(result, c.result);
		bool hasStarted = false;
		if (!ConfirmStart(plan, result, [&] { hasStarted = true; }))
			StageStartFailed(info, plan, result);
		EXPECT_EQ(hasStarted, c.result <= Success_ArenaTower);
		if (*c.told)
			player.WaitForText(Text(c.told));
		else if (!hasStarted)
			player.WaitUntil(
				[&] { return player.TopScreen() != eScreen::None || player.Sees("MessageToastPopup"); }, "an explanation");
		player.Settle();
		FManager::Instance().HideAll(eScreen::None);
		player.Settle();
		server = serverBefore;
		info.UserData = userBefore;
	}
}

TEST(Deck, RefusesDoublesAFifthAndTheBanned)
{
	TeamPlayer player({ .account = Account::Seasoned().Unit(7, 20) });
	GameInfo& info = player.Info();
	BattlePlan plan = MakeArenaPlan(info, eBattleSettingType::ARENA_ATTACK);
	Field(player, plan, { 7, 2, 3, 18 });
	EXPECT_EQ(ToggleDeckUnit(info, plan, *player.Unit(19)), std::nullopt);
	player.WaitForText(Text("OnAck_TeamSetNotice"));

	Ban(info, 2);
	EXPECT_EQ(ToggleDeckUnit(info, plan, *player.Unit(2)), kNoSlot);
	EXPECT_EQ(ToggleDeckUnit(info, plan, *player.Unit(2)), std::nullopt);
	for (const UnitRef& unit : info.UnitList)
		if (unit->TableID == 7 && unit != player.Unit(7))
		{
			EXPECT_EQ(ToggleDeckUnit(info, plan, *unit), std::nullopt);
		}
	EXPECT_EQ(ToggleDeckUnit(info, plan, *player.Unit(19)), 1);
	EXPECT_EQ(TeamOf(plan), (std::vector{ 7, 19, 3, 18 }));
	EXPECT_EQ(ListPickerUnits(info, plan, {}, true).shown.back()->TableID, 2);
}

TEST(Deck, ReplacesWhoeverIsBannedSinceHeWasChosen)
{
	TeamPlayer player({ .account = Account().Unit(2, 60).Unit(3, 40).Unit(7, 40).Unit(13, 40).Unit(54, 30) });
	GameInfo& info = player.Info();
	Ban(info, 2);
	for (const eBattleSettingType setting : { eBattleSettingType::ARENA_ATTACK, eBattleSettingType::ARENA_DEFENCE })
	{
		BattlePlan plan = MakeArenaPlan(info, setting);
		Field(player, plan, { 2, 3, 7, 13 });
		EXPECT_TRUE(HasStrongerTeam(info, plan));
		ChooseBestTeam(info, plan, ListPickerUnits(info, plan, {}, true).eligible);
		EXPECT_EQ(GetDeckUnitCnt(plan.deck), 4);
		EXPECT_TRUE(MayField(info, plan));
	}
}

TEST(Deck, AutoFillHeedsAdvice)
{
	TeamPlayer player({ .account = Account().Unit(3, 30).Unit(13, 30).Unit(54, 30).Unit(12, 30).Unit(2, 40) });
	const GameInfo& info = player.Info();
	BattlePlan plan = MakeStagePlan(info, kAdvisingMomo);
	SetDeckUnits(plan, {});
	BattlePlan withoutAdvice = plan;
	withoutAdvice.recommended.clear();
	for (const auto& [way, isIn] : { std::pair(&withoutAdvice, 0), std::pair(&plan, 1) })
	{
		AutoFillDeck(info, *way, ListPickerUnits(info, plan, {}, true).eligible);
		EXPECT_EQ(std::ranges::count(TeamOf(*way), 2), isIn);
		EXPECT_FALSE(HasFallenBehind(info, *way)) << "what has just been filled is the strongest";
	}
}

TEST(Deck, AutoFillKeepsToLimitsAndSlots)
{
	TeamPlayer player;
	const GameInfo& info = player.Info();
	BattlePlan plan = MakeStagePlan(info, kAdvisingMomo);
	plan.maxCount = 3;
	Field(player, plan, { 3 });
	player.Info().UnitList.Look(player.Unit(2)->UnitUID)->Level = 10;
	AutoFillDeck(info, plan, ListPickerUnits(info, plan, {}, true).eligible);
	EXPECT_EQ(std::ranges::count(TeamOf(plan), 2), 0) << "advice does not make a beginner strong";
	EXPECT_EQ(GetDeckUnitCnt(plan.deck), 3);

	SetDeckUnits(plan, {});
	plan.stage->LimitCheckDic = { { static_cast<int>(eStageLimitType::Attribute),
		static_cast<int>(eUnitAttributeType::Destruction) } };
	AutoFillDeck(info, plan, ListPickerUnits(info, plan, {}, true).eligible);
	std::vector<int> team = TeamOf(plan);
	std::ranges::sort(team);
	EXPECT_EQ(team, (std::vector{ 0, 7, 21, 24 }));

	// A minimum of one kind leaves the other places to whoever comes first.
	const auto fillWith = [&](StageLimits limits) {
		SetDeckUnits(plan, {});
		plan.maxCount = 4;
		plan.stage->LimitCheckDic = std::move(limits);
		AutoFillDeck(info, plan, ListPickerUnits(info, plan, {}, true).eligible);
		EXPECT_TRUE(IsCheckStageLimitStartDeck(info, plan.deck, plan.Limits(), false));
		return TeamOf(plan);
	};
	const std::vector<int> best = fillWith({});
	std::vector<int> guarded = fillWith({ { static_cast<int>(eStageLimitType::Deck_Class_DEF), 2 } });
	EXPECT_EQ(std::ranges::count(guarded, 0), 0);
	std::erase_if(guarded, [&](int id) { return std::ranges::count(best, id) > 0; });
	EXPECT_LE(guarded.size(), 2u);
}

TEST(Deck, AutoFillBringsADefenderWhoKeepsUp)
{
	TeamPlayer player;
	GameInfo& info = player.Info();
	constexpr int kAttackers[] = { 5, 13, 21, 54 }, kDefender = 3; // no five of them earn another bonus
	info.UnitList.RemoveAll(
		[&](const UnitData& unit) { return unit.TableID != kDefender && std::ranges::count(kAttackers, unit.TableID) == 0; });
	for (const auto& [level, isIn] : { std::pair(40, true), std::pair(5, false) })
	{
		for (UnitData& unit : info.UnitList.Mutable())
			unit.Level = unit.TableID == kDefender ? level : 40;
		BattlePlan plan = MakeStagePlan(info, kLesson);
		SetDeckUnits(plan, {});
		AutoFillDeck(info, plan, ListPickerUnits(info, plan, {}, true).eligible);
		EXPECT_EQ(std::ranges::count(TeamOf(plan), kDefender), isIn) << level;
	}
}

TEST(Deck, AutoFillLeavesNoBetterExchange)
{
	// Haru's weekday earns a bonus at once, but Mika and Momo together earn more.
	TeamPlayer player({ .account = Account().Unit(54, 9).Unit(13, 8).Unit(15, 9).Unit(12, 1).Unit(2, 11).Unit(4, 1) });
	const GameInfo& info = player.Info();
	BattlePlan plan = MakeStagePlan(info, kLesson);
	SetDeckUnits(plan, {});
	AutoFillDeck(info, plan, ListPickerUnits(info, plan, {}, true).eligible);
	const int power = GetDeckPower(info, &plan.deck);
	for (int slot = 0; slot < DeckData::kPlaces; slot++)
		for (const UnitRef& unit : info.UnitList)
			if (std::ranges::count(TeamOf(plan), unit->TableID) == 0)
			{
				DeckData other = plan.deck;
				other.ChangeUnit(slot, unit->UnitUID);
				EXPECT_LE(GetDeckPower(info, &other), power) << unit->TableID << " at " << slot;
			}
}

TEST(Deck, AutoFillAndStrongestKnowTheElements)
{
	// All enemies there are of Craft, which beats Agility. Might beats Craft.
	constexpr int kCraft = 102004, kMight = 15;
	for (const auto& [level, isIn] : { std::pair(18, true), std::pair(1, false) }) // a beginner would only fall
	{
		SCOPED_TRACE(level);
		TeamPlayer player(
			{ .account = Account().Unit(54, 40).Unit(13, 24).Unit(12, 28).Unit(1, 23).Unit(kMight, level).Unit(2, 1) });
		const GameInfo& info = player.Info();
		BattlePlan plan = MakeStagePlan(info, kCraft);
		Field(player, plan, { 54, 13, 12, 1 });
		EXPECT_EQ(HasFallenBehind(info, plan), isIn);
		EXPECT_EQ(StrengthenDeck(info, plan), isIn);
		EXPECT_EQ(std::ranges::count(TeamOf(plan), kMight), isIn);
		EXPECT_FALSE(StrengthenDeck(info, plan));
	}
}

TEST(Deck, OfAutoFillPrefersStrongNewcomersWhileEverybodyIsNew)
{
	constexpr int kSecondLesson = 101002, kLegend = 19;
	TeamPlayer player({ .account = Account().Unit(54, 6).Unit(13, 5).Unit(kLegend, 1).Unit(15, 5).Unit(1, 10).Unit(6, 8) });
	BattlePlan plan = MakeStagePlan(player.Info(), kSecondLesson);
	SetDeckUnits(plan, {});
	AutoFillDeck(player.Info(), plan, ListPickerUnits(player.Info(), plan, {}, true).eligible);
	EXPECT_EQ(std::ranges::count(TeamOf(plan), kLegend), 1);
}

TEST(Deck, IsAdvisedToTrainWhoeverHasTheMissingElement)
{
	constexpr int kMostOfBalance = 105001, kOfBalance = 49;
	TeamPlayer player({ .account = Account().Unit(7, 30).Unit(21, 30).Unit(12, 30).Unit(54, 30).Unit(kOfBalance) });
	BattlePlan plan = MakeStagePlan(player.Info(), kMostOfBalance);
	Field(player, plan, { 7, 21, 12, 54 });
	const TeamAdvice advice = GetTeamAdvice(player.Info(), plan);
	EXPECT_EQ(
		advice.text, Text("Defeat_BestElement", Text(EnumText(eUnitAttributeType::Balance)) + " (" + Text("Unit_49_Name") + ")"));
	ASSERT_FALSE(advice.pupils.empty());
	EXPECT_EQ(advice.pupils.front()->TableID, kOfBalance);
}

TEST(Deck, TrialFightsTellWhoseTrainingWouldHelp)
{
	constexpr int kClose = 104003, kKai = 1, kNoir = 49;
	TeamPlayer player({ .account = Account().Unit(7, 46).Unit(54, 46).Unit(13, 46).Unit(15, 46).Unit(kNoir) });
	BattlePlan plan = MakeStagePlan(player.Info(), kClose);
	Field(player, plan, { 7, 54, 13, 15 });
	const auto helps = [&](int unit, int level) {
		UnitData trained = *player.Unit(unit);
		trained.Level = level;
		return WouldHelp(player.Info(), plan, trained);
	};
	EXPECT_TRUE(helps(kNoir, 50));
	EXPECT_FALSE(helps(kNoir, 1));
	EXPECT_FALSE(helps(kKai, 30));
}

TEST(Deck, IsToldWhatHelpsThoseAtADisadvantageAndLedThere)
{
	constexpr int kMostOfCraft = 104004, kMika = 15; // of Might, as is one of the team
	TeamPlayer player({ .account = Account().Unit(49, 50).Unit(21, 38).Unit(54, 40).Unit(12, 40).Unit(21, 1).Unit(kMika, 14) });
	BattlePlan plan = MakeStagePlan(player.Info(), kMostOfCraft);
	Field(player, plan, { 49, 21, 54, 12 });
	const TeamAdvice advice = GetTeamAdvice(player.Info(), plan);
	EXPECT_EQ(advice.text,
		Text("Defeat_BestElement", Text(EnumText(eUnitAttributeType::Destruction)) + " (" + Text("Unit_15_Name") + ")") + "\n" +
			Text("Defeat_WeakPupils", Text("Unit_54_Name") + ", " + Text("Unit_12_Name")));
	EXPECT_EQ(advice.pupils.front()->TableID, kMika);
}

TEST(Deck, IsAdvisedToFindCoresOnceTheNotesAreUsedUp)
{
	constexpr int kNotes = 101002, kHard = 104004;
	for (const auto& [notes, cure] : { std::pair(50, TeamAdvice::eCure::Levels), std::pair(0, TeamAdvice::eCure::Cores) })
	{
		TeamPlayer player(
			{ .account = Account().Level(9).ClearedChapters(3).Unit(49, 50).Unit(21, 24).Unit(54, 31).Unit(1, 31).Unit(12, 31) });
		player.Info().ArtifactList.clear();
		player.Info().ItemList.clear();
		if (notes > 0)
			player.Info().ItemList.Add(ItemData(player.Info(), kNotes)).Count = notes;
		BattlePlan plan = MakeStagePlan(player.Info(), kHard);
		Field(player, plan, { 49, 21, 54, 1 });
		EXPECT_EQ(GetTeamAdvice(player.Info(), plan).cure, cure);
		player.Info().UnitList.Remove(player.Unit(21)->UnitUID); // or he should come along
		Field(player, plan, { 49, 54, 1, 12 });                  // no beginners
		EXPECT_EQ(GetTeamAdvice(player.Info(), plan).cure == TeamAdvice::eCure::Cores, notes == 0);

		const auto namesTheWorkshop = [&] {
			return GetTeamAdvice(player.Info(), plan).text.find(Text("Defeat_ForgeCores", 1)) != std::string::npos;
		};
		EXPECT_FALSE(namesTheWorkshop());
		const GameTable& tables = *player.Info().GameTable;
		for (const ItemNeed& need : GetItemNeeds(*tables.FindItemReqList(tables.Forges[0].ItemReqID)))
			if (need.id > 0)
				player.Info().ItemList.Add(ItemData(player.Info(), need.id)).Count = need.count;
		EXPECT_EQ(namesTheWorkshop(), notes == 0);
	}
}

TEST(Deck, WhereOnlyTwoLevelsAreLeftCoresAreNearer)
{
	constexpr int kNotes = 101002, kHard = 104005, kBare = 1;
	TeamPlayer player(
		{ .account = Account().Level(9).ClearedChapters(3).Unit(49, 50).Unit(21, 48).Unit(54, 40).Unit(kBare, 30) });
	player.Info().ItemList.Add(ItemData(player.Info(), kNotes)).Count = 50;
	BattlePlan plan = MakeStagePlan(player.Info(), kHard);
	Field(player, plan, { 49, 21, 54, kBare });
	EXPECT_EQ(GetTeamAdvice(player.Info(), plan).cure, TeamAdvice::eCure::Cores);
}

TEST(Deck, TheLeaderStaysInTheBestTeam)
{
	TeamPlayer player;
	BattlePlan plan = MakeStagePlan(player.Info(), kLesson);
	Field(player, plan, { 19, 21, 49 });
	ASSERT_TRUE(GetLeaderSkill(player.Info(), plan));
	ASSERT_TRUE(StrengthenDeck(player.Info(), plan));
	EXPECT_EQ(TeamOf(plan).size(), 4u);
	EXPECT_EQ(TeamOf(plan).front(), 19);
}

TEST(Deck, GivesUpABondOnlyForMuch)
{
	constexpr int kOther = 2;
	for (const auto& [level, isIn] : { std::pair(23, false), std::pair(40, true) })
	{
		TeamPlayer player({ .account = Account().Unit(1, 30).Unit(4, 30).Unit(12, 40).Unit(54, 40).Unit(kOther, level) });
		BattlePlan plan = MakeStagePlan(player.Info(), kLesson);
		Field(player, plan, { 1, 4, 12, 54 }); // the first two are friends
		EXPECT_EQ(StrengthenDeck(player.Info(), plan), isIn);
		EXPECT_EQ(std::ranges::count(TeamOf(plan), kOther), isIn);
	}
}

TEST(Deck, IsAsSmallAsAStarWantsItIfThatCanWin)
{
	constexpr int kSmallTeamLesson = 103001;
	for (const auto& [level, size] : { std::pair(60, 3), std::pair(12, 4) })
	{
		SCOPED_TRACE(level);
		TeamPlayer player({ .account = Account().Unit(3, level).Unit(7, level).Unit(13, level).Unit(54, level).Unit(1, 1) });
		GameInfo& info = player.Info();
		BattlePlan plan = MakeStagePlan(info, kSmallTeamLesson);
		const auto fill = [&] { ChooseBestTeam(info, plan, ListPickerUnits(info, plan, {}, true).eligible); };
		EXPECT_EQ(IsStarWithinReach(info, plan), size == 3);
		fill();
		EXPECT_EQ(GetDeckUnitCnt(plan.deck), size);

		Field(player, plan, { 3, 7, 13, 54 });
		EXPECT_EQ(HasStrongerTeam(info, plan), size == 3);
		fill();
		EXPECT_EQ(GetDeckUnitCnt(plan.deck), size);
		EXPECT_FALSE(HasStrongerTeam(info, plan));

		Field(player, plan, { 7 }); // who stays
		fill();
		EXPECT_EQ(GetDeckUnitCnt(plan.deck), size);

		Field(player, plan, { 3, 7, 1 }); // chosen for the star
		EXPECT_EQ(CountFreePlaces(info, plan), 0);
		EXPECT_EQ(GetTeamAdvice(info, plan).text.starts_with(Text("Deck_StarLater", 3)), size == 4);
		fill();
		EXPECT_EQ(GetDeckUnitCnt(plan.deck), size) << "four where three can't win it";

		Field(player, plan, { 3, 7, 13 });
		info.StageClearList.Add(StageClearData(info, kSmallTeamLesson, 3));
		EXPECT_EQ(CountFreePlaces(info, plan), 1) << "the star is won";
	}
}

TEST(Deck, IsSmallForTheLastStarThoughOthersHaveMorePower)
{
	constexpr int kSmallTeamLesson = 104002, kAkane = 7, kGin = 21, kVera = 25, kNoir = 49, kYoru = 54;
	TeamPlayer player({ .account = Account().Unit(kAkane, 45).Unit(kVera, 58).Unit(kNoir, 30).Unit(kYoru, 37).Unit(kGin, 28) });
	GameInfo& info = player.Info();
	const auto choose = [&] {
		BattlePlan plan = MakeStagePlan(info, kSmallTeamLesson);
		Field(player, plan, { kNoir, kAkane, kVera, kYoru });
		ChooseBestTeam(info, plan, ListPickerUnits(info, plan, {}, true).eligible);
		std::vector<int> team = TeamOf(plan);
		std::erase(team, 0);
		std::ranges::sort(team);
		return team;
	};
	EXPECT_EQ(choose().size(), 4) << "that star can wait";
	info.StageClearList.Add(StageClearData(info, kSmallTeamLesson, 2));
	EXPECT_EQ(choose(), (std::vector{ kAkane, kGin, kVera })) << "he has come back for it";
}

TEST(Deck, PrefersWhoSuitsTheEnemiesWhereTheStrongestLose)
{
	constexpr int kFloor = 501008;
	TeamPlayer player(
		{ .account = Account().Level(20).Unit(7, 40).Unit(13, 40).Unit(49, 40).Unit(54, 40).Unit(19, 40).Unit(18, 1) });
	const GameInfo& info = player.Info();
	const std::vector<UnitRef> everybody = info.UnitList.Items();
	BattlePlan strongest = MakeStagePlan(info, kFloor), best = strongest;
	AutoFillDeck(info, strongest, everybody);
	ChooseBestTeam(info, best, everybody);
	EXPECT_LT(GetOdds(info, best), GetOdds(info, strongest));
	EXPECT_FALSE(HasStrongerTeam(info, best));
	const std::optional<Trials> trials = CompareWithStronger(info, best);
	ASSERT_TRUE(trials);
	EXPECT_GT(trials->own.wins, trials->stronger.wins);
	EXPECT_FALSE(CompareWithStronger(info, strongest));
	const DeckData chosen = best.deck;
	ChooseBestTeam(info, best, everybody);
	EXPECT_EQ(best.deck, chosen) << "one tap is enough";
}

static double MeasureDamage(const GameInfo& info, const BattlePlan& plan)
{
	constexpr int kFights = 100, kOtherLuck = 5000;
	const BattleSetup setup = MakeBattleSetup(info, plan);
	double damage = 0;
	for (int fight = 0; fight < kFights; fight++)
	{
		BattleModel battle(setup, kOtherLuck + fight);
		FightBattle(battle, { .maxTurns = 100 });
		damage += battle.Field().RaidTotalDamage;
	}
	return damage / kFights;
}

TEST(Deck, AgainstGiantsTheDamageCounts)
{
	constexpr int kGiant = 900001;
	TeamPlayer player(
		{ .account = Account().Level(20).Unit(7, 50).Unit(13, 50).Unit(49, 50).Unit(54, 50).Unit(15, 40).Unit(25, 50) });
	const GameInfo& info = player.Info();
	BattlePlan strongest = MakeStagePlan(info, kGiant);
	SetDeckUnits(strongest, {});
	AutoFillDeck(info, strongest, info.UnitList.Items());
	BattlePlan best = strongest;
	ChooseBestTeam(info, best, info.UnitList.Items());
	EXPECT_GT(MeasureDamage(info, best), 1.05 * MeasureDamage(info, strongest));
	EXPECT_FALSE(HasStrongerTeam(info, best));
}

TEST(Deck, OfEachModeIsItsOwn)
{
	TeamPlayer player;
	const auto plan = [&](int stage) {
		return stage > 0 ? MakeStagePlan(player.Info(), stage) : MakeArenaPlan(player.Info(), eBattleSettingType::ARENA_ATTACK);
	};
	constexpr int kArena = 0;
	const std::pair<int, std::vector<int>> teams[] = { { kLesson, { 7, 3, 12, 13 } }, { kStoreroom, { 54, 0, 0, 0 } },
		{ kFloor, { 1, 3, 12, 13 } }, { kArena, { 54, 7, 12, 13 } } };
	for (const auto& [stage, team] : teams)
	{
		EXPECT_EQ(GetDeckUnitCnt(plan(stage).deck), 0);
		BattlePlan first = plan(stage);
		Field(player, first, team);
		Send_ReqSetUnitDeck(first.deck);
	}
	player.Restart();
	for (const auto& [stage, team] : teams)
		EXPECT_EQ(TeamOf(plan(stage)), team);
	player.Info().UnitList.Remove(player.Unit(7)->UnitUID);
	EXPECT_EQ(TeamOf(plan(kArena)), (std::vector{ 54, 0, 12, 13 })) << "whoever has left leaves a free place";
}

TEST(Deck, EarnsBonusesByAttributesAndBonds)
{
	TeamPlayer player;
	const GameInfo& info = player.Info();
	BattlePlan plan = MakeStagePlan(info, kLesson);
	const struct
	{
		std::vector<int> team;
		int slots;
		const char* sprite;
	} cases[] = { { {}, 4, "UnitType_None" }, { { 7, 3, 1, 2 }, 4, "UnitType_5_All" }, { { 2, 19, 1, 3 }, 4, "UnitType_4_2" },
		{ { 1, 12, 54 }, 4, "UnitType_None" }, { { 1, 12, 54 }, 3, "UnitType_3_All" }, { { 7, 3, 1 }, 3, "UnitType_5_All" },
		{ { 2, 19, 49 }, 4, "UnitType_4_3" } };
	for (const auto& c : cases)
	{
		plan.maxCount = c.slots;
		Field(player, plan, c.team);
		EXPECT_EQ(GetTypeBonus(info, plan).sprite, c.sprite);
	}
	EXPECT_EQ(GetRelationPartners(info, plan)[1], (std::vector{ 2, 49 }));
	Field(player, plan, { 2, 19, 7 });
	EXPECT_TRUE(GetRelationPartners(info, plan)[1].empty());

	const std::vector<RelationChoice> bonds = ListRelationChoices(info, plan);
	EXPECT_TRUE(CheckEnableSelectBtn(info, plan, bonds[1]));
	Field(player, plan, { 2, 19, 7, 3 });
	AddTogether(info, plan, bonds[1].unitList);
	EXPECT_FALSE(CheckEnableSelectBtn(info, plan, bonds[1])) << "the weakest made room";
	EXPECT_EQ(GetDeckUnitCnt(plan.deck), 4);
	Field(player, plan, { 1, 3, 49, 7 });
	AddTogether(info, plan, bonds[3].unitList);
	EXPECT_EQ(TeamOf(plan), (std::vector{ 1, 3, 12, 18 })) << "a bond holds weaker friends together";
}

TEST(Preparation, SaysWhatAnExchangeCostsTheWholeTeam)
{
	TeamPlayer player({ .account = Account().ClearedChapters(1).Unit(7, 9).Unit(3, 9).Unit(1, 9).Unit(2, 9).Unit(12, 30) });
	const BattlePlan& plan = player.Prepare(kLesson);
	const auto tap = [&player](int pupil) {
		for (int row = 0; row < 5; row++)
			if (player.Row("kUnitFList", row).Find<UICharListSlot>()->Unit->TableID == pupil)
				return player.Tap(player.Row("kUnitFList", row));
	};
	for (const int pupil : { 7, 3, 1, 2 }) // one of each element
		tap(pupil);
	ASSERT_EQ(TeamOf(plan), (std::vector{ 7, 3, 1, 2 }));
	tap(2);
	tap(12);
	player.WaitForText("Bonus for elements");
}

TEST(Preparation, TapsBuildATeamThatIsDroppedOnLeaving)
{
	TeamPlayer player;
	const BattlePlan& plan = player.Prepare(kGuardian);
	player.Tap("kStageStartBtn");
	player.WaitForText(Text("Deck_Error_Empty"));
	player.Tap("kAllyCharSlotList");
	player.WaitForText(Text("Deck_ChooseBelow"));
	player.Tap(player.Row("kUnitFList", 1));
	player.Tap("RelationBtn");
	player.Tap("kRelationFList/kAutoSetBtn");
	EXPECT_EQ(TeamOf(plan), (std::vector{ 13, 1, 3, 0 }));
	player.Tap("kAllyCharSlotList");
	EXPECT_EQ(TeamOf(plan), (std::vector{ 0, 1, 3, 0 }));
	player.Tap("UnitLinkSkillSelectPopup/CloseBtn");

	player.Tap("kRecommendBtn");
	player.Tap("TeamTab");
	player.Tap("kTeamSetBtn");
	player.Tap("kYesBtn");
	EXPECT_EQ(TeamOf(plan), (std::vector{ 15, 13, 54, 49 }));
	player.Drag("kAllyCharSlotList", { 312, 0 }); // to the third place
	EXPECT_EQ(TeamOf(plan), (std::vector{ 54, 13, 15, 49 }));
	player.Drag("kAllyCharSlotList", { 0, -250 });
	EXPECT_EQ(TeamOf(plan), (std::vector{ 54, 13, 15, 49 })) << "let go beside the team";
	EXPECT_EQ(player.Read("kAllyTeamPowerLabel"), ToCount(GetDeckPower(player.Info(), &plan.deck)));

	for (const char* const pupil : { "kUnitFList/0", "kAllyCharSlotList" }) // the way to their cores and training
	{
		player.Hold(pupil, 2);
		player.WaitFor("UnitPopup");
		player.PressBack();
	}
	EXPECT_EQ(TeamOf(plan), (std::vector{ 54, 13, 15, 49 }));
	player.Tap("BattleDetailPopup/BackBtn");
	player.WaitUntilGone<UIBattleDetailPopup>();
	EXPECT_EQ(GetDeckUnitCnt(player.Prepare(kGuardian).deck), 0);
}

TEST(Deck, IsLedByWhoeverHasAnAuraForTheMode)
{
	constexpr int kGin = 21, kAkane = 7; // his aura has no effect in the story
	TeamPlayer player({ .account = Account().Unit(kGin, 40).Unit(kAkane) });
	const BattlePlan& plan = player.Prepare(kLesson);
	player.Tap("kAutoSetBtn");
	player.Settle();
	EXPECT_EQ(plan.UnitAt(player.Info(), 0)->TableID, kAkane);
}

TEST(Preparation, AdviceThatIsFollowedIsOfferedNoMore)
{
	constexpr int kAdvisingRenAndYoru = 101005;
	TeamPlayer player({ .account = Account().Unit(13, 40).Unit(54, 40) });
	player.Prepare(kAdvisingRenAndYoru);
	player.Tap("kRecommendBtn");
	player.WaitForText(Text("Team_Joins"));
	EXPECT_FALSE(player.Sees("kTacticsObj")) << "without a boss it is only about whom to bring";
	player.Settle();
	player.PressBack();
	player.WaitUntilGone<UIBattleRecommendPopup>();
	player.Tap("kAutoSetBtn");
	player.Settle();
	EXPECT_FALSE(player.Sees("kRecommendBtn"));
}

TEST(Preparation, NobodyIsAdvisedWhomTheBestTeamWouldSendAway)
{
	TeamPlayer player;
	const GameInfo& info = player.Info();
	const BattlePlan& plan = player.Prepare(kRaid);
	player.Tap("kAutoSetBtn");
	player.Settle();
	const std::vector<const UnitData*> team = GetDeckUnits(info, plan.deck);
	for (const UnitRef& unit : ListPickerUnits(info, plan, {}, true).eligible)
	{
		const bool isIn = std::ranges::count(team, unit->TableID, &UnitData::TableID) > 0;
		EXPECT_FALSE(!isIn && IsWorthTakingAlong(info, plan, unit)) << unit->TableID;
	}
}

TEST(Preparation, AdviceTellsWhoIsMissingOrUntrainedAndLeadsToTraining)
{
	constexpr int kUntrained = 15;
	TeamPlayer player({ .account = Account().Unit(21, 16).Unit(54, 15).Unit(12, 15).Unit(7, 15).Unit(kUntrained) });
	const BattlePlan& plan = player.Prepare(kGuardian);
	player.Tap("kAutoSetBtn");
	player.Tap("kRecommendBtn");
	player.WaitForText(Text("Team_TrainFirst"));
	EXPECT_TRUE(player.SeesText(Text("Team_NotOwned")));
	player.Tap("kRecommendUnitSlotList");
	player.WaitFor("UnitPopup");
	player.Settle();
	EXPECT_EQ(player.Read("UnitPopup/kBottomRoot/kNameLabel"), Text("Unit_15_Name"));
	player.Info().UnitList.Look(player.Unit(kUntrained)->UnitUID)->Level = 45;
	player.PressBack();
	player.Settle();
	EXPECT_TRUE(player.Sees("BattleRecommendPopup"));
	EXPECT_EQ(player.Read("kRecommendUnitSlotList/kStateLabel"), Text("Team_Joins"));
	player.TakePicture("advice-ready");
	player.Tap("kRecommendUnitSlotList");
	player.WaitUntilGone<UIBattleRecommendPopup>();
	EXPECT_TRUE(std::ranges::count(TeamOf(plan), kUntrained) > 0);
	EXPECT_EQ(GetDeckUnitCnt(plan.deck), 4);
}

TEST(Preparation, AdvisedTeamsTakeOthersInThePlaceOfTheMissingAndTheUntrained)
{
	constexpr int kBeginner = 54;
	TeamPlayer player({ .account = Account().Unit(15, 40).Unit(13, 40).Unit(kBeginner).Unit(4, 40).Unit(7, 40) });
	const BattlePlan& plan = player.Prepare(kGuardian);
	player.Tap("kRecommendBtn");
	player.Tap("TeamTab");
	player.WaitForText(Text("Team_StandIn", Text("Unit_4_Name")));
	player.TakePicture("advised-team");
	player.Tap("kTeamSetBtn");
	player.Tap("kYesBtn");
	player.Settle();
	EXPECT_EQ(GetDeckUnitCnt(plan.deck), 4);
	for (const int id : { 4, 7, 13, 15 })
		EXPECT_EQ(std::ranges::count(TeamOf(plan), id), 1);
}

TEST(Preparation, AFullTeamGivesWayToAStrongerOneInOneTap)
{
	TeamPlayer player;
	const BattlePlan& plan = player.Prepare(kLesson);
	player.Tap("kAutoSetBtn");
	const DeckData best = plan.deck;
	player.Tap("kAutoSetBtn");
	player.WaitForText(Text("Deck_IsStrongest"));
	EXPECT_EQ(plan.deck.UnitUIDList, best.UnitUIDList);
	EXPECT_FALSE(player.Sees("kStrongerObj"));

	player.Tap(player.Row("kUnitFList", 0));
	player.Tap(player.Row("kUnitFList", 7));
	EXPECT_NE(plan.deck.UnitUIDList, best.UnitUIDList);
	EXPECT_FALSE(player.Sees("kStrongerObj")) << "this team wins as well";
	player.Tap("kAutoSetBtn");
	player.Settle();
	EXPECT_EQ(GetDeckPower(player.Info(), &plan.deck), GetDeckPower(player.Info(), &best));
}

TEST(Preparation, AStrongerTeamNamesTheBondThatItLacks)
{
	TeamPlayer player({ .account = Account().Unit(1, 20).Unit(3, 20).Unit(7, 40).Unit(13, 40).Unit(12, 40).Unit(22, 40) });
	const BattlePlan& plan = player.Prepare(kLesson);
	player.Tap("RelationBtn");
	player.Tap("kRelationFList/kAutoSetBtn");
	player.Tap("UnitLinkSkillSelectPopup/CloseBtn");
	const std::vector<int> bond = TeamOf(plan);
	player.Tap("kAutoSetBtn"); // fills the rest
	player.Settle();
	player.Tap("kAutoSetBtn");
	player.WaitForText(
		Text("Deck_LostBond", Text(player.Unit(bond[0])->TableData->Name) + " · " + Text(player.Unit(bond[1])->TableData->Name)));
	player.TakePicture("team-lost-bond");
}

TEST(Preparation, LosesPowerOnlyForAGain)
{
	constexpr int kMika = 15, kYoru = 54; // whom the lessons recommend
	constexpr int kEnzo = 24;
	const struct
	{
		int lesson;
		Account account;
		std::vector<int> team;
		bool isChanged;
	} cases[] = {
		{ 102002, Account().Unit(21, 26).Unit(49, 19).Unit(54, 23).Unit(13, 20).Unit(kMika, 10), { 21, 49, 54, 13 }, true },
		{ 102001, Account().Unit(13, 18).Unit(19, 12).Unit(49, 13).Unit(15, 19).Unit(kYoru, 7), { 13, 19, 49, 15 }, false },
		{ 104003, Account().ClearedChapters(4).Unit(25, 64).Unit(21, 34).Unit(7, 54).Unit(49, 22).Unit(kEnzo, 1),
			{ 25, 21, 7, 49 }, false }, // a beginner would win a few battles more
	};
	for (const auto& [lesson, account, team, isChanged] : cases)
	{
		SCOPED_TRACE(lesson);
		TeamPlayer player({ .account = account });
		DeckData own;
		own.DeckID = player.Info().GameTable->FindStage(lesson)->DeckID;
		for (size_t place = 0; const int id : team)
			own.UnitUIDList.at(place++) = player.Unit(id)->UnitUID;
		NetLocalSvr::Instance().Proc_ReqSetUnitDeck(own);
		const BattlePlan& plan = player.Prepare(lesson);
		player.Tap("kAutoSetBtn");
		if (isChanged) // who came for whom, and for what
			player.WaitForText(Text("Deck_Exchange", Text("Unit_15_Name"), Text("Unit_13_Name")));
		player.Settle();
		EXPECT_EQ(plan.deck != own, isChanged);
	}
}

TEST(Preparation, AutomaticPlayIsSavedWithTheDeck)
{
	TeamPlayer player({ .account = Account::Seasoned() });
	const BattlePlan& plan = player.Prepare(kLesson);
	player.Tap("kAutoSetBtn");
	player.Tap("AutoBattleSetUpBtn");
	player.Tap("RoundStartBtn");
	player.Tap("TargetBtn");
	for (const char* target : { "BossFirst", "LowestCurrentHp", "HighestMaxHp", "BossFirst" })
		player.TapText(Text(std::string("BattleAI_AtkPrio_") + target));
	player.Tap("AutoBattleTargetPopup/SaveBtn");
	EXPECT_EQ(plan.deck.DeckAutoSkill, DeckAutoSkillData());
	player.Tap("AutoBattleSetupPopup/SaveBtn");
	const DeckAutoSkillData& saved = player.Info().GetDeckData(plan.deck.DeckID)->DeckAutoSkill;
	EXPECT_EQ(saved, plan.deck.DeckAutoSkill);
	EXPECT_EQ(saved.FirstTarget, eAutoBattleTargetType::LowestCurrentHp);
	EXPECT_EQ(saved.SecondTarget, eAutoBattleTargetType::Default);
	EXPECT_EQ(saved.UnitAutoSkillList[0].RoundStartSkillNum, 1);
}

TEST(Preparation, ShowsThePowerOfTheEnemies)
{
	TeamPlayer player;
	const GameInfo& info = player.Info();
	const auto stagePower = [&info](int stage) { return ToCount(GetStageBattlePower(info, *info.GameTable->FindStage(stage))); };
	for (const auto& [stage, power] : { std::pair{ kLesson, stagePower(kLesson) }, { kGuardian, stagePower(kGuardian) },
			 { kRaid, ToCount(GetBossPower(info, StageInfoData(info, kRaid).BossID)) },
			 { kFloor, Text("Tower_BossHP_Incalculable") } })
	{
		player.Prepare(stage);
		player.Settle();
		EXPECT_EQ(player.Read("kEnemyTeamPowerLabel"), power) << stage;
	}
	player.Tap("kEnemyCharSlotList");
	player.WaitFor<UIUnitInfoPopup>();
	EXPECT_EQ(player.Read("UnitInfoPopup/kPowerLabel"), Text("Tower_BossHP_Incalculable"));
}

TEST(Preparation, ADefenceWithABannedUnitIsNotSaved)
{
	TeamPlayer player;
	GameInfo& info = player.Info();
	const BattlePlan& plan =
		player.Open<UIBattleDetailPopup>([](auto& screen) { screen.SetArenaData(eBattleSettingType::ARENA_DEFENCE); }).Plan();
	Ban(info, TeamOf(plan)[0]);
	player.Tap("kArenaSaveBtn");
	player.WaitForText(Text("OnAck_DefenceBanCharSave"));
	player.Tap("kOkBtn");
	EXPECT_TRUE(IsChangeDeck(info, plan.deck));
	player.Tap("kAllyCharSlotList");
	player.Tap("kArenaSaveBtn");
	EXPECT_FALSE(IsChangeDeck(info, plan.deck));
}

TEST(Preparation, ARematchCostsGoldAndShowsTheNewOpponent)
{
	TeamPlayer player;
	GameInfo& info = player.Info();
	Send_ReqGetArenaUserInfo();
	Send_ReqArenaEnemySearch(nullptr, false);
	player.Open<UIBattleDetailPopup>([](auto& screen) { screen.SetArenaData(eBattleSettingType::ARENA_ATTACK); });
	EXPECT_FALSE(player.CanTap("kArenaRematchingBtn")) << "the second half of a double tap would pay for it";
	const std::string first = player.Read("kEnemyArenaNameLabel");
	const int64_t gold = info.UserData.Goods[0];
	player.Tap("kArenaRematchingBtn");
	player.WaitFor("ArenaMatchingWaitPopup");
	player.WaitUntil([&] { return player.Read("kEnemyArenaNameLabel") != first; }, "another opponent");
	EXPECT_EQ(info.UserData.Goods[0], gold - GetCurrentArenaTier(info)->MatchPriceValue);
}

TEST(Preparation, AnArenaMatchIsNotStartedWithAFreePlaceByMistake)
{
	TeamPlayer player;
	Send_ReqGetArenaUserInfo();
	Send_ReqArenaEnemySearch(nullptr, false);
	const int64_t tickets = player.Tickets(eTICKETTYPE::ARENA_BATTLE);
	player.Open<UIBattleDetailPopup>([](auto& screen) { screen.SetArenaData(eBattleSettingType::ARENA_ATTACK); });
	player.Tap("kAutoSetBtn");
	player.Tap("kAllyCharSlotList"); // takes one out
	player.Tap("kArenaStartBtn");
	player.WaitForText(Text("Deck_Ask_FreePlaces", 1));
	player.TakePicture("free-place");
	player.Tap("kNoBtn");
	player.Wait(1);
	EXPECT_EQ(player.Tickets(eTICKETTYPE::ARENA_BATTLE), tickets);
	player.Tap("kAutoSetBtn");
	player.Tap("kArenaStartBtn");
	player.WaitForBattle();
}

TEST(AutomaticSkills, ASparedSkillIsNeverAChosenOne)
{
	using enum eIconType;
	UnitAutoSkillData settings;
	ToggleAutoSkill(settings, 1, RoundStart);
	ToggleAutoSkill(settings, 1, First);
	ToggleAutoSkill(settings, 1, NotUse);
	EXPECT_EQ(settings, (UnitAutoSkillData{ 0, 0, { false, true, false } }));
	ToggleAutoSkill(settings, 1, First);
	EXPECT_EQ(settings, (UnitAutoSkillData{ 0, 2, {} }));
	ToggleAutoSkill(settings, 1, First);
	EXPECT_EQ(settings, UnitAutoSkillData());
}
