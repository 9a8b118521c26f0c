/*
 * Covers the way from an empty team to a started battle: the start checks, the rules of the deck,
 * and the preparation screen that puts both to use. The rule tests build a BattlePlan and call the
 * functions on it directly, while the screen tests tap and then read the plan that the open screen
 * is editing. Field and TeamOf translate between plans and lists of table IDs, so that teams can
 * be written and compared as plain numbers. Decks, tickets and gold live on the player's account,
 * so steps within a test build on one another.
 */
#include "game/base/Formats.h"
#include "game/requests/ArenaRequests.h"
#include "game/requests/StageRequests.h"
#include "game/rules/Arena.h"
#include "game/rules/Decks.h"
#include "game/rules/RepeatRules.h"
#include "game/rules/StageEnemies.h"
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
	// The units are handed over together, so they replace the former team instead of joining it.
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
		// A free place counts as 0, so the list keeps its length and shows gaps: 54, 0, 12, 13 is
		// a team whose second place is free.
		ids.push_back(unit ? unit->TableID : 0);
	}
	return ids;
}

static void Ban(GameInfo& info, int tableId)
{
	// The list of banned units counts from a certain tier upwards, so both have to be set for the
	// ban to work.
	info.ArenaInfoData->Tier = info.GameConfig.ArenaBanUnitTierMin;
	info.ServerData.BanUnitIDList = { tableId };
}

// None and Fail_RogThemeReset are results that no check gives.
TEST(StartChecks, EachResultIsMetAndExplained)
{
	// No stage has the ID 0, so it can stand for the arena in the table.
	constexpr int kArena = 0;
	const struct
	{
		eBattleStartCheckType result;
		int stage;
		const char* told; // text key; empty where the battle starts, or where the text names a thing
		// Spoils one condition just before the check. The default changes nothing, for cases where
		// the stage alone decides the result.
		void (*given)(GameInfo& info, BattlePlan& plan) = [](GameInfo&, BattlePlan&) {};
	} cases[] = {
		{ Success_Stage, kLesson, "" },
		{ Success_Arena, kArena, "" },
		{ Success_RogLite, kLesson, "",
			[](GameInfo&, BattlePlan& plan) {
				// The plan keeps a pointer to this row after the function has returned, hence
				// static. Changing a copy leaves the row in the game's table as it was for the
				// cases that follow.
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
	// Deadlines far ahead and matching stages let the timed modes pass, so that a case fails for
	// the one thing it changes.
	server.SchoolRaidEndTime = server.TacticsAnalysisEndTime = server.TowerSeasonEndTime =
		GetCurrentServerTime(info).AddMinutes(999);
	server.TacticsAnalysisStageTableID = kTactics;
	server.SchoolRaidStageTableID = kRaid;
	server.TowerChapter = 1;
	// Both are put back after each case. The arena tier that Ban sets is not among them, so an
	// arena case added after the ban would start in that tier.
	const ServerData serverBefore = server;
	const UserData userBefore = info.UserData;
	for (const auto& c : cases)
	{
		SCOPED_TRACE(EnumText(c.result));
		BattlePlan plan =
			c.stage == kArena ? MakeArenaPlan(info, eBattleSettingType::ARENA_ATTACK) : MakeStagePlan(info, c.stage);
		// The team is set before the case does its part, because the case for an empty deck has to
		// clear it again.
		Field(player, plan, { 1, 3 });
		c.given(info, plan);
		const eBattleStartCheckType result = StartTypeChecker(info, plan);
		EXPECT_EQ(result, c.result);
		bool hasStarted = false;
		// A false return means that nothing was asked or started, and StageStartFailed has to
		// explain why. A warning asks first, so it doesn't run the callback by itself.
		if (!ConfirmStart(result, [&] { hasStarted = true; }))
			StageStartFailed(info, plan, result);
		// This relies on the order of the enum: the successes come before the failures and
		// warnings, and Success_ArenaTower is the last of them.
		EXPECT_EQ(hasStarted, c.result <= Success_ArenaTower);
		if (*c.told)
			player.WaitForText(Text(c.told));
		else if (!hasStarted)
			player.WaitUntil(
				[&] { return player.TopScreen() != eScreen::None || player.Sees("MessageToastPopup"); }, "an explanation");
		player.Settle();
		// Popups left open would satisfy the wait for an explanation in the next case, even if
		// that case showed nothing.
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
	// The result tells three outcomes apart: the slot a unit was put in, kNoSlot when it was taken
	// out, and nullopt when it was refused. Here four units fill the team, so a fifth is refused.
	EXPECT_EQ(ToggleDeckUnit(info, plan, *player.Unit(19)), std::nullopt);
	player.WaitForText(Text("OnAck_TeamSetNotice"));

	Ban(info, 2);
	// A banned unit that is already in the team can still be taken out, but it can't come back.
	EXPECT_EQ(ToggleDeckUnit(info, plan, *player.Unit(2)), kNoSlot);
	EXPECT_EQ(ToggleDeckUnit(info, plan, *player.Unit(2)), std::nullopt);
	// Unit 2 has left slot 1 free, so another copy of 7 is refused for being a double and not for
	// want of room.
	for (const UnitRef& unit : info.UnitList)
		if (unit->TableID == 7 && unit != player.Unit(7))
		{
			EXPECT_EQ(ToggleDeckUnit(info, plan, *unit), std::nullopt);
		}
	// The newcomer takes the gap at slot 1, and the others stay where they are.
	EXPECT_EQ(ToggleDeckUnit(info, plan, *player.Unit(19)), 1);
	EXPECT_EQ(TeamOf(plan), (std::vector{ 7, 19, 3, 18 }));
	// The banned unit is still shown to the player, but at the end of the list.
	EXPECT_EQ(ListPickerUnits(info, plan, {}, true).shown.back()->TableID, 2);
}

TEST(Deck, FillsItsFreePlacesWithTheFirstOfTheList)
{
	TeamPlayer player;
	const GameInfo& info = player.Info();
	BattlePlan plan = MakeStagePlan(info, kAdvisingMomo);
	const auto list = [&] { return ListPickerUnits(info, plan, {}, true).eligible; };
	const auto fillWith = [&](StageLimits limits) {
		Field(player, plan, { 3 });
		plan.stage->LimitCheckDic = std::move(limits);
		// The list is drawn up anew after the deck and limits have changed, since both belong to
		// the plan it is made from.
		AutoFillDeck(info, plan, list());
		EXPECT_TRUE(IsCheckStageLimitStartDeck(info, plan.deck, plan.Limits(), false));
		return TeamOf(plan);
	};
	// Works out the expected team independently: 3 is already placed, then units follow in list
	// order, skipping table IDs that are present, until the plan's places are full.
	std::vector<int> first{ 3 };
	for (const UnitRef& unit : list())
		if (std::ranges::count(first, unit->TableID) == 0 && std::ssize(first) < plan.maxCount)
			first.push_back(unit->TableID);
	EXPECT_EQ(fillWith({}), first);
	EXPECT_EQ(std::vector(first.begin() + 1, first.begin() + 3), (std::vector{ 54, 2 })) << "the recommended come first";

	plan.maxCount = 3;
	// With three places the fourth stays free, so a team of 3, 54, 2 and one more becomes 3, 54,
	// 2, 0.
	first.back() = 0;
	EXPECT_EQ(fillWith({}), first);

	// A minimum of one kind leaves the other places to whoever comes first.
	plan.maxCount = 4;
	const auto isDefender = [&](int id) { return info.GameTable->FindUnit(id)->ClassType == eClassType::Class_DEF; };
	for (const int least : { 2, 3 })
	{
		const std::vector<int> team = fillWith({ { static_cast<int>(eStageLimitType::Deck_Class_DEF), least } });
		// The count has to be exact: when two defenders are required, filling the team must not
		// bring in a third.
		EXPECT_EQ(std::ranges::count_if(team, isDefender), least);
		EXPECT_EQ(team[1], 54);
	}
}

TEST(Deck, OfEachModeIsItsOwn)
{
	TeamPlayer player;
	const auto plan = [&](int stage) {
		return stage > 0 ? MakeStagePlan(player.Info(), stage) : MakeArenaPlan(player.Info(), eBattleSettingType::ARENA_ATTACK);
	};
	constexpr int kArena = 0;
	const std::pair<int, std::vector<int>> teams[] = { { kLesson, { 7, 3, 12, 13 } }, { kStoreroom, { 54, 1, 3, 7 } },
		{ kFloor, { 1, 3, 12, 13 } }, { kArena, { 54, 7, 12, 13 } } };
	for (const auto& [stage, team] : teams)
	{
		// Each mode has to start empty although the teams before it in the table have been saved,
		// which would fail if two modes shared a deck.
		EXPECT_EQ(GetDeckUnitCnt(plan(stage).deck), 0);
		BattlePlan first = plan(stage);
		Field(player, first, team);
		Send_ReqSetUnitDeck(first.deck);
	}
	// Reading the decks after a restart shows that they were stored and not merely remembered by
	// the plans.
	player.Restart();
	for (const auto& [stage, team] : teams)
		EXPECT_EQ(TeamOf(plan(stage)), team);
	// The saved deck still refers to the removed unit; its place reads as 0, and the others don't
	// move up.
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
		// The number of places matters as well as the units: 1, 12 and 54 earn nothing with four
		// places, but UnitType_3_All with three.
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
	// This builds on the last case of the loop, which leaves 2, 19 and 49 in the team. Index 1 is
	// the place of 19, whose partners are the other two.
	EXPECT_EQ(GetRelationPartners(info, plan)[1], (std::vector{ 2, 49 }));
	// Without 49 the bond is broken, and 19 has no partners even though 2 is still there.
	Field(player, plan, { 2, 19, 7 });
	EXPECT_TRUE(GetRelationPartners(info, plan)[1].empty());

	const std::vector<RelationChoice> bonds = ListRelationChoices(info, plan);
	// Three of four places are taken, so the missing partner still fits. The same choice is tested
	// again below with a full team.
	EXPECT_TRUE(CheckEnableSelectBtn(info, plan, bonds[1]));
	Field(player, plan, { 2, 19, 7, 3 });
	EXPECT_FALSE(CheckEnableSelectBtn(info, plan, bonds[1])) << "one is missing, and no place is free";
}

TEST(Preparation, TapsBuildATeamThatIsDroppedOnLeaving)
{
	TeamPlayer player;
	// The reference is to the plan of the open screen, so it follows the taps without being
	// fetched again.
	const BattlePlan& plan = player.Prepare(kGuardian);
	player.Tap("kStageStartBtn");
	player.WaitForText(Text("Deck_Error_Empty"));
	player.Tap(player.Row("kUnitFList", 1));
	player.Tap("RelationBtn");
	player.Tap("kRelationFList/kAutoSetBtn");
	EXPECT_EQ(TeamOf(plan), (std::vector{ 13, 1, 3, 0 }));
	// Tapping the list by its name reaches its first place. Unit 13 leaves, and 1 and 3 keep their
	// places.
	player.Tap("kAllyCharSlotList");
	EXPECT_EQ(TeamOf(plan), (std::vector{ 0, 1, 3, 0 }));
	player.Tap("UnitLinkSkillSelectPopup/CloseBtn");

	player.Tap("kRecommendBtn");
	player.Tap("TeamTab");
	player.Tap("kTeamSetBtn");
	player.Tap("kYesBtn");
	// The recommended team replaces the one built by hand, including 1 and 3.
	EXPECT_EQ(TeamOf(plan), (std::vector{ 15, 13, 54, 2 }));
	player.Drag("kAllyCharSlotList", { 312, 0 }); // to the third place
	// Dropping a unit on an occupied place swaps the two: 15 and 54 change places, while 13 and 2
	// stay.
	EXPECT_EQ(TeamOf(plan), (std::vector{ 54, 13, 15, 2 }));
	player.Drag("kAllyCharSlotList", { 0, -250 });
	EXPECT_EQ(TeamOf(plan), (std::vector{ 54, 13, 15, 2 })) << "let go beside the team";
	EXPECT_EQ(player.Read("kAllyTeamPowerLabel"), ToCount(GetDeckPower(player.Info(), &plan.deck)));

	for (const auto& [pupil, page] : { std::pair{ "kUnitFList/0", "UnitPopup" }, { "kAllyCharSlotList", "UnitInfoPopup" } })
	{
		// A long press opens the unit's page. It must not count as a tap as well, which would add
		// or remove the unit; the team is compared after both.
		player.Hold(pupil, 2);
		player.WaitFor(page);
		player.Settle();
		player.PressBack();
	}
	EXPECT_EQ(TeamOf(plan), (std::vector{ 54, 13, 15, 2 }));
	player.Tap("BattleDetailPopup/BackBtn");
	player.WaitUntilGone<UIBattleDetailPopup>();
	// The team was not saved, so opening the same stage again has to give an empty deck.
	EXPECT_EQ(GetDeckUnitCnt(player.Prepare(kGuardian).deck), 0);
}

TEST(Preparation, AdviceIsWhatIsWrittenForTheLesson)
{
	constexpr int kMissing = 13;
	// Unit 13 of the advised team is not owned, 2 is owned at levels 1 and 5, and 7 has the
	// highest level without being advised.
	TeamPlayer player({ .account = Account().Unit(15, 3).Unit(54, 1).Unit(2, 1).Unit(2, 5).Unit(7, 40) });
	const BattlePlan& plan = player.Prepare(kGuardian);
	player.Tap("kRecommendBtn");
	player.WaitForText(Text("StageCharRec_101006_1_1"));
	player.Tap("kRecommendUnitSlotList");
	player.WaitFor<UIUnitInfoPopup>();
	player.Settle();
	player.PressBack();
	player.WaitUntilGone<UIUnitInfoPopup>();
	player.Tap("TeamTab");
	player.WaitForText(Text("StageCharRec_101006_2_0"));
	EXPECT_FALSE(player.Sees("kDescArrow"));
	player.TakePicture("advised-team");
	player.Tap("kTeamSetBtn");
	player.WaitForText(Text("StageRecPick_TeamSet_NotOwnedChar"));
	player.Tap("kYesBtn");
	player.WaitUntilGone<UIBattleRecommendPopup>();
	// The advised team is 15, 13, 54, 2. The units after the missing one move up, so the free
	// place is at the end.
	EXPECT_EQ(TeamOf(plan), (std::vector{ 15, 54, 2, 0 })) << "without " << kMissing;
	EXPECT_EQ(plan.UnitAt(player.Info(), 2)->Level, 5) << "the better copy";
}

TEST(Preparation, AutomaticPlayIsSavedWithTheDeck)
{
	TeamPlayer player({ .account = Account::Seasoned() });
	const BattlePlan& plan = player.Prepare(kLesson);
	player.Tap("kAutoSetBtn");
	player.Tap("AutoBattleSetUpBtn");
	player.Tap("RoundStartBtn");
	player.Tap("TargetBtn");
	// The first two taps fill both places and the third finds none free. The fourth takes
	// BossFirst out again, so LowestCurrentHp moves up to first and the second returns to Default.
	for (const char* target : { "BossFirst", "LowestCurrentHp", "HighestMaxHp", "BossFirst" })
		player.TapText(Text(std::string("BattleAI_AtkPrio_") + target));
	player.Tap("AutoBattleTargetPopup/SaveBtn");
	// Saving in the target popup merely hands the choice back to the setup popup; the deck changes
	// when that one is saved too.
	EXPECT_EQ(plan.deck.DeckAutoSkill, DeckAutoSkillData());
	player.Tap("AutoBattleSetupPopup/SaveBtn");
	const DeckAutoSkillData& saved = player.Info().GetDeckData(plan.deck.DeckID)->DeckAutoSkill;
	EXPECT_EQ(saved, plan.deck.DeckAutoSkill);
	EXPECT_EQ(saved.FirstTarget, eAutoBattleTargetType::LowestCurrentHp);
	EXPECT_EQ(saved.SecondTarget, eAutoBattleTargetType::Default);
	// Skills are stored counting from 1, with 0 for none, so this is the first skill of the unit
	// in the first place.
	EXPECT_EQ(saved.UnitAutoSkillList[0].RoundStartSkillNum, 1);
}

TEST(Preparation, ShowsThePowerOfTheEnemies)
{
	TeamPlayer player;
	const GameInfo& info = player.Info();
	const auto stagePower = [&info](int stage) { return ToCount(GetStageBattlePower(info, *info.GameTable->FindStage(stage))); };
	// Three sources are compared: the power of a lesson's enemies, that of the raid's boss, and a
	// fixed text for the tower, whose boss has no power to show. The floor comes last because the
	// popup below is opened from its screen.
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
	player.Tap("kAutoSetBtn");
	// The ban comes after the automatic choice, so that the team already contains the unit when it
	// is saved.
	Ban(info, TeamOf(plan)[0]);
	player.Tap("kArenaSaveBtn");
	player.WaitForText(Text("OnAck_DefenceBanCharSave"));
	player.Tap("kOkBtn");
	// The refused save has left the deck on the account different from the one on the screen.
	// Taking the banned unit out of the first place lets the next save go through.
	EXPECT_TRUE(IsChangeDeck(info, plan.deck));
	player.Tap("kAllyCharSlotList");
	player.Tap("kArenaSaveBtn");
	EXPECT_FALSE(IsChangeDeck(info, plan.deck));
}

TEST(Preparation, ARematchCostsGoldAndShowsTheNewOpponent)
{
	TeamPlayer player;
	GameInfo& info = player.Info();
	// The screen shows an opponent from the start, so the arena data and a first opponent are
	// requested before it opens.
	Send_ReqGetArenaUserInfo();
	Send_ReqArenaEnemySearch(nullptr, false);
	player.Open<UIBattleDetailPopup>([](auto& screen) { screen.SetArenaData(eBattleSettingType::ARENA_ATTACK); });
	EXPECT_FALSE(player.CanTap("kArenaRematchingBtn")) << "the second half of a double tap would pay for it";
	// The name and the gold are noted before the search, as the new opponent and the payment are
	// both measured against them.
	const std::string first = player.Read("kEnemyArenaNameLabel");
	const int64_t gold = info.UserData.Goods[0];
	player.Tap("kArenaRematchingBtn");
	player.WaitFor("ArenaMatchingWaitPopup");
	player.WaitUntil([&] { return player.Read("kEnemyArenaNameLabel") != first; }, "another opponent");
	EXPECT_EQ(info.UserData.Goods[0], gold - GetCurrentArenaTier(info)->MatchPriceValue);
}

TEST(AutomaticSkills, ASparedSkillIsNeverAChosenOne)
{
	using enum eIconType;
	UnitAutoSkillData settings;
	// Skills are passed counting from 0 but stored counting from 1: skill 1 is kept as 2, while
	// its spared mark is at index 1.
	ToggleAutoSkill(settings, 1, RoundStart);
	ToggleAutoSkill(settings, 1, First);
	// Sparing the skill clears both of its earlier choices, leaving 0, 0 and the mark.
	ToggleAutoSkill(settings, 1, NotUse);
	EXPECT_EQ(settings, (UnitAutoSkillData{ 0, 0, { false, true, false } }));
	// Choosing it as first removes the mark, and choosing it once more takes the choice back,
	// which leaves the defaults.
	ToggleAutoSkill(settings, 1, First);
	EXPECT_EQ(settings, (UnitAutoSkillData{ 0, 2, {} }));
	ToggleAutoSkill(settings, 1, First);
	EXPECT_EQ(settings, UnitAutoSkillData());
}
