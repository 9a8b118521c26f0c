/*
 * Fights whole battles in their scene and checks them against the same battle fought by the model
 * alone, against the result that was reported and against what the picture shows meanwhile. A test
 * brings a battle up with Start, or with Prepare and Enter when it has to change the account or
 * the tables in between. FightToTheEnd then calls the test's own check while the fight runs, and
 * WaitForWhatFollows goes on past the result. The QA flag, the saved settings and the notes belong
 * to singletons, so a test that depends on them sets them itself.
 */
#include "tests/support/game/BattlePlayer.h"

#include "engine/animation/TimelinePlayer.h"
#include "engine/device/Input.h"
#include "engine/render/Camera.h"
#include "engine/widget/UIEvents.h"
#include "game/battle/scene/effects/EffectManager.h"
#include "game/battle/scene/flow/PictureFrame.h"
#include "game/battle/scene/units/BossUnit.h"
#include "game/battle/scene/units/UnitAction.h"
#include "game/battle/scene/widgets/FloatingTexts.h"
#include "game/battle/scene/widgets/UIHpBar.h"
#include "game/battle/scene/widgets/WidgetHost.h"
#include "game/protocol/StageMessages.h"
#include "game/requests/SchoolRequests.h"
#include "game/screens/CommonUIManager.h"
#include "game/state/TowerData.h"
#include "game/ui/lobby/main/UIMainPopup.h"
#include "tests/support/game/OnlineSetup.h"
#include "tests/support/server/ScriptedServer.h"

#include <set>
#include <sys/mman.h>
#include <unistd.h>

using enum eBattleEndFlag;

static constexpr int kFirstStage = 101001;
static constexpr int kBossStage = 101006, kSecondBossStage = 102006;
static constexpr int kHardStage = 103006;
static constexpr int kTowerFloor = 501001;
static constexpr int kHighFloor = 501050;
// Given to Start where the other modes give the id of a stage.
static constexpr int kArena = 0;
// One unit at level 1, meant to lose; the options below are meant to win.
static const BattleOptions kHopeless{ .team = { 18 }, .level = 1, .evolution = 0 };
static const BattleOptions kOverwhelming{ .level = 60, .evolution = 5, .skipsCutScenes = true };

/// The battle that is about to be shown, fought without a scene. Call it right after Start.
static std::string FightWithoutScene(BattlePlayer& player)
{
	// The same setup and seed as the scene's battle, so both must take the same steps. Once the
	// fight has gone on, the player's information may no longer be what the scene started from.
	BattleModel model(MakeBattleSetup(player.Info()), player.Battle().Seed());
	std::string log;
	FightBattle(model,
		{ .onStep = [&](eBOCheckTimingType timing, const BattleStep& step) { log += DescribeStep(model, timing, step); } });
	return log;
}

/// Replaces a cell of a loaded table, which is a private, read-only mapping of its file.
static void Overwrite(const TableText& cell, const char* text)
{
	const uintptr_t address = reinterpret_cast<uintptr_t>(&cell);
	// mprotect wants the start of a page. With pages of 4096, address 10000 lies 1808 into its
	// page, which starts at 8192. The length runs from there to the end of the cell, so a cell
	// that reaches into the next page is covered too.
	const uintptr_t page = address - address % static_cast<uintptr_t>(sysconf(_SC_PAGESIZE));
	// On failure this returns from Overwrite alone; the test goes on and is marked as failed.
	ASSERT_EQ(mprotect(reinterpret_cast<void*>(page), address + sizeof(cell) - page, PROT_READ | PROT_WRITE), 0);
	// The mapping is private, so the write stays in this process and the file keeps its text.
	const_cast<TableText&>(cell) = text;
}

// The picture never changes the result ------------------------------------------------------------------------------------

struct Showing
{
	const char* name;
	BattleOptions options;
	std::function<void(BattleManager&)> change = [](BattleManager&) {};
};

// Nothing happens on a blow any more, so the HP on display has to be put right without the events.
static void RemoveHitEvents(BattleManager& battle)
{
	for (const BattleUnit* unit : battle.Units().All())
		unit->GetAniEvent()->OnAniEvent = [](const sEvent&) {};
}

static void RepeatHitEvents(BattleManager& battle)
{
	// The capture takes the old handler before the assignment replaces it; calling the member from
	// inside would call this lambda again.
	for (const BattleUnit* unit : battle.Units().All())
		unit->GetAniEvent()->OnAniEvent = [once = unit->GetAniEvent()->OnAniEvent](const sEvent& event) {
			once(event);
			once(event);
		};
}

class ThePicture : public testing::TestWithParam<Showing>
{
};

// Fights once without the scene and once with it, under a change to the display, and compares the
// logs of steps. In between, the enemies' HP on display is compared with the model's at the end of
// each action.
TEST_P(ThePicture, NeverChangesTheResult)
{
	BattlePlayer player;
	BattleOptions options = GetParam().options;
	options.team = { 7, 21, 19, 54 };
	options.level = 20;
	player.Start(kHardStage, options);
	const std::string expected = FightWithoutScene(player);
	// A fight without a joint skill would leave the most involved actions untested.
	ASSERT_NE(expected.find("Skill_Relation"), std::string::npos) << "The fight is too short to show much.";
	GetParam().change(player.Battle());

	eBattleState last = eBattleState::NONE;
	player.FightToTheEnd([&] {
		const eBattleState state = player.Battle().GetQuestState();
		// The exchange runs on each call, so the check falls on the one call that first sees
		// TurnEnd after Action. By then all hits of the action must have been shown.
		if (std::exchange(last, state) == eBattleState::Action && state == eBattleState::TurnEnd)
			for (const BattleUnit* unit : player.Battle().Units().GetBattleUnitList(eBattleUnitType::Monster))
			{
				// The HP on display may fall below zero and is compared as zero.
				EXPECT_EQ(std::max(0, unit->GetHP()), unit->GetFighter().GetHP());
			}
	});
	EXPECT_EQ(player.log, expected);
}

INSTANTIATE_TEST_SUITE_P(Battle, ThePicture,
	testing::Values(Showing{ "Slow", { .speed = 0 } },
		Showing{ "FastTopViewSkipped", { .skipsCutScenes = true, .isActionView = false } },
		Showing{ "NoHitEvents", {}, RemoveHitEvents }, Showing{ "TwiceTheHitEvents", {}, RepeatHitEvents }),
	[](const auto& row) { return row.param.name; });

// Follows each joint attack through three timings. The Action step names who takes part, the calls
// during the fight note who is seen acting, and ActionAfter compares the two sets. At the next
// ActionBefore all of them must be back at their start.
TEST(JoinAttack, EveryoneStrikesAndGoesBackAsWithoutAScene)
{
	BattlePlayer player;
	player.Start(kBossStage, { .team = { 19, 18, 3 }, .level = 40, .skipsCutScenes = true }); // one calls each kind
	const std::string expected = FightWithoutScene(player);
	BattleManager& battle = player.Battle();
	std::set<eJoinAttackType> kinds;
	std::set<int64_t> called, seenActing, back;
	// Keeps the handler that was there and calls it first, since it writes the log that is
	// compared at the end.
	battle.OnStep = [&, log = battle.OnStep](eBOCheckTimingType timing, const BattleStep& step) {
		log(timing, step);
		// More than one group in a step means that others have joined in.
		if (timing == eBOCheckTimingType::eBOTiming_Action && step.groups.size() > 1)
		{
			kinds.insert(step.joinType);
			for (const AppliedGroup& group : step.groups)
				called.insert(group.data.CurActionUnitID);
		}
		else if (timing == eBOCheckTimingType::eBOTiming_ActionAfter && !called.empty())
		{
			// Both sets are emptied here, ready for the next joint attack.
			EXPECT_EQ(std::exchange(seenActing, {}), called);
			back = std::exchange(called, {});
		}
		else if (timing == eBOCheckTimingType::eBOTiming_ActionBefore)
			for (const int64_t id : std::exchange(back, {}))
			{
				// Compared exactly: a unit that is merely near its place has not come back.
				EXPECT_EQ(battle.Units().GetActiveUnit(id)->Position(), battle.Units().GetActiveUnit(id)->StartPos);
			}
	};
	player.FightToTheEnd([&] {
		for (const int64_t id : called)
			if (battle.Units().GetActiveUnit(id)->IsActing())
				seenActing.insert(id);
	});
	// The team must have shown both kinds of joint attack, or part of the test would have proved
	// nothing.
	EXPECT_EQ(kinds, (std::set{ eJoinAttackType::ActionLast, eJoinAttackType::Action }));
	EXPECT_EQ(player.log, expected);
}

// Turns -------------------------------------------------------------------------------------------------------------------

TEST(TurnStart, WhoDiesOfPoisonHasFallenBeforeTheTurnGoesOn)
{
	BattlePlayer player;
	player.Start(kHardStage, { .level = 1, .autoType = eBattleAutoType::NONE });
	BattleManager& battle = player.Battle();
	player.WaitUntil([&] { return battle.IsWaitingForChoice(); }, "a pupil's turn");
	Application::Instance().IsQA = true;
	for (const BattleUnit* enemy : battle.Units().GetBattleUnitList(eBattleUnitType::Monster))
		battle.QATestAddBuff(*enemy, *enemy, eBuffType::Poison, 100, 5);
	while (battle.AutoType() != eBattleAutoType::SEMI) // all skills would end the round before an enemy's turn
		battle.SetAuto();
	const BattleUnit* fallen = nullptr;
	player.WaitUntil(
		[&] {
			// Set anew on each check, so after the wait it holds the unit whose turn it was when
			// the condition came true.
			fallen = battle.CurrentUnit();
			return battle.GetQuestState() == eBattleState::TurnStart && !fallen->IsPlayer() && fallen->IsDead();
		},
		"an enemy's death");
	player.WaitForState(eBattleState::TurnEnd);
	// Either the unit is already gone, or at least 80 % of its animation has played.
	EXPECT_TRUE(!fallen->IsActive() || fallen->GetAniEvent()->normalizedTime() >= 0.8f);
}

// Reserves a change of view during an action and expects it at the next start of a turn. The loop
// goes on until a pupil's turn and an enemy's have both been seen, which is when the set holds
// both true and false.
TEST(TurnStart, ShowsTheReservedViewWhoeverActs)
{
	BattlePlayer player;
	player.Start(kHardStage, { .level = 1, .skipsCutScenes = true });
	DravixCamera& rig = player.Battle().View().Rig();
	for (std::set<bool> seen; seen.size() < 2;)
	{
		player.WaitForState(eBattleState::Action);
		// The view is set to the top first, so that the reserved one is certain to be a change.
		rig.ViewType = eDravixViewType::TopView;
		rig.SetReserveViewType();
		player.WaitForState(eBattleState::TurnStart);
		EXPECT_EQ(rig.GetViewType(), eDravixViewType::ActionView);
		seen.insert(player.Battle().CurrentUnit()->IsPlayer());
	}
}

// Modes -------------------------------------------------------------------------------------------------------------------

struct Mode
{
	const char* name;
	int stage;
	bool isWon;
	std::function<bool(const GameInfo&)> wasReported;
};

// A stage id above 0 tells a reported result from a blank one; without it, a blank result would
// pass for a loss.
static bool StageWon(const GameInfo& info) { return info.BattleResultData.StageID > 0 && info.BattleResultData.bStageClear; }
static bool StageLost(const GameInfo& info) { return info.BattleResultData.StageID > 0 && !info.BattleResultData.bStageClear; }

/// Taps the last skill that is ready, and again to use it on the marked target. Gives the number of turns taken so.
static int FightByTaps(BattlePlayer& player, bool onlyAttacks)
{
	const BattleManager& battle = player.Battle();
	// The buttons stand in the order of SkillParList, so one index serves both.
	const auto tapSkill = [&](size_t index) { player.Tap(player.Find("DravixPlayPopup/kActionBtnGrid")->Child(index)); };
	for (int turns = 0;; turns++)
	{
		player.WaitUntil([&] { return battle.IsWaitingForChoice() || battle.IsGameEnded(); }, "a pupil's turn");
		if (battle.IsGameEnded())
			return turns;
		// Gives the buttons and the HP bars time to settle.
		player.Wait(0.4f);
		player.ExpectBarsLevelWithModel();
		const auto& skills = battle.CurrentUnit()->GetFighter().SkillParList;
		// Index 0 is the plain attack and the fallback. If 1 and 2 are ready and 3 is passive, the
		// loop ends with 2.
		size_t best = 0;
		for (size_t i = 1; i < skills.size() && !onlyAttacks; i++)
			if (skills[i].IsReady() && skills[i].Skill_BtnType != eActionBtnType::Passive)
				best = i;
		// The first tap uses a skill that is already selected and otherwise just selects it. Only
		// if the battle is still waiting does a second tap follow.
		tapSkill(best);
		if (battle.IsWaitingForChoice()) // a sealed skill is not selected, and the attack still is
			tapSkill(player.Battle().Picker().PickingAction() == skills[best].ActionType ? best : 0);
		// Two taps must have ended the turn; failing here beats tapping on without end.
		if (battle.IsWaitingForChoice())
			player.Fail("The taps have not ended the turn.");
	}
}

class EveryMode : public testing::TestWithParam<Mode>
{
protected:
	// Checks the verdict and the report first, then goes on to the screens after the battle, where
	// a refused report would show its message.
	void ExpectTheVerdictReported(BattlePlayer& player) const
	{
		EXPECT_EQ(player.verdict, GetParam().isWon ? BattleWin : BattleLose);
		EXPECT_TRUE(GetParam().wasReported(player.Info()));
		player.WaitForWhatFollows();
		EXPECT_FALSE(player.SeesText("could not be recorded"));
	}
};

TEST_P(EveryMode, IsFoughtAndReported)
{
	BattlePlayer player;
	// The options decide the outcome: the strong team is sent where the mode expects a win, the
	// hopeless one where it expects a loss.
	player.Start(GetParam().stage, GetParam().isWon ? kOverwhelming : kHopeless);
	player.FightToTheEnd();
	ExpectTheVerdictReported(player);
}

TEST_P(EveryMode, IsFoughtByTapsAndReported)
{
	BattlePlayer player;
	BattleOptions options = GetParam().isWon ? kOverwhelming : kHopeless;
	if (GetParam().stage == kHighFloor)
		options.team = { 54 }; // fast enough to have a turn before its pupils
	options.autoType = eBattleAutoType::NONE;
	player.Start(GetParam().stage, options);
	// The hopeless team uses plain attacks alone. A count above 0 shows that a pupil had a turn
	// before the battle was over.
	EXPECT_GT(FightByTaps(player, !GetParam().isWon), 0);
	ExpectTheVerdictReported(player);
}

// Each mode names the place where its result must turn up. The arena fills ArenaResultData and
// must leave a replay too, tactics gives a rank, and the others fill BattleResultData.
INSTANTIATE_TEST_SUITE_P(Battle, EveryMode,
	testing::Values(
		Mode{ "Campaign", kFirstStage, true, [](const GameInfo& info) { return info.BattleResultData.StarCount == 3; } },
		Mode{ "CampaignLost", kHardStage, false, StageLost }, Mode{ "Terrace", 103001, true, StageWon },
		Mode{ "Dungeon", 201001, true, StageWon }, Mode{ "DungeonLost", 201003, false, StageLost },
		Mode{ "Disposition", 301001, true, StageWon }, Mode{ "DispositionLost", 301004, false, StageLost },
		Mode{ "Challenge", 601001, true, StageWon }, Mode{ "ChallengeLost", 603001, false, StageLost },
		Mode{ "ChallengeDungeon", 701001, true, StageWon }, Mode{ "ChallengeDungeonLost", 701003, false, StageLost },
		Mode{
			"Arena", kArena, true, [](const GameInfo& info) { return info.ArenaResultData->bWinLose && info.ArenaReplayData; } },
		Mode{ "ArenaLost", kArena, false,
			[](const GameInfo& info) { return !info.ArenaResultData->bWinLose && info.ArenaReplayData; } },
		Mode{ "TowerOutOfSeason", kTowerFloor, true, StageWon }, Mode{ "TowerLost", kHighFloor, false, StageLost },
		Mode{ "Tactics", 1000001, true, [](const GameInfo& info) { return info.TacticsAnalysisData->RwdRank > 0; } }),
	[](const auto& row) { return row.param.name; });

// The first stage and the tower keep their choices apart. Without a saved one the stage starts at
// NONE, and SetAuto then goes round from NONE to SEMI, FULL and NONE again. The last SEMI must
// still be there when the battle is entered again.
TEST(AutoPlay, LessonsAndRankedBattlesRememberAChoiceEach)
{
	using enum eBattleAutoType;
	BattlePlayer player;
	FSaveData& saved = FSaveData::Instance();
	player.Prepare(kFirstStage);
	saved.DeleteKey(eSAVETYPE::BATTLE_AUTO);
	player.Enter();
	EXPECT_EQ(player.Battle().AutoType(), NONE) << "it is on in the arena";
	for (const eBattleAutoType next : { SEMI, FULL, NONE, SEMI })
		EXPECT_EQ(player.Battle().SetAuto(), next);
	player.Enter();
	EXPECT_EQ(player.Battle().AutoType(), SEMI);
	player.Prepare(kTowerFloor);
	// Saves NONE for the ordinary battles. The tower must start at FULL all the same, so it cannot
	// be reading this key.
	saved.SetValue(eSAVETYPE::BATTLE_AUTO, static_cast<int>(NONE));
	player.Enter();
	EXPECT_EQ(player.Battle().AutoType(), FULL);
}

// A tap while the round opens must stop the automatic play but not the opening. In a run of
// automatic battles the tap changes nothing, so FULL stays.
TEST(AutoPlay, EndsByATapWhileARoundOpens)
{
	using enum eBattleAutoType;
	for (const auto& [isRun, left] : { std::pair(false, NONE), std::pair(true, FULL) })
	{
		BattlePlayer player;
		player.Prepare(kFirstStage);
		GameInfo::Notes().AutoBattleData.RunAutoBattle = isRun;
		player.Enter();
		player.WaitForState(eBattleState::RoundDirection);
		player.TapAt({ 0.5f, 0.5f });
		EXPECT_EQ(player.Battle().GetQuestState(), eBattleState::RoundDirection);
		EXPECT_EQ(player.Battle().AutoType(), left);
		// The notes outlast this player, and a run left on would reach the tests that follow.
		GameInfo::Notes().AutoBattleData.RunAutoBattle = false;
	}
}

// Loses to the boss of a tactics battle, once played automatically and once by taps. The loss has
// to be reported like any other although the turn limit was not reached.
TEST(Tactics, IsLostByWhoFallsBeforeTheTurnLimit)
{
	for (const eBattleAutoType autoType : { eBattleAutoType::FULL, eBattleAutoType::NONE })
	{
		SCOPED_TRACE(EnumText(autoType));
		BattlePlayer player;
		player.Prepare(1000001, { .team = { 54 }, .level = 1, .evolution = 0, .autoType = autoType });
		for (UnitData& unit : player.Info().UnitList.Mutable())
			unit.Grade = 1; // its boss hits too softly for any other
		player.Enter();
		// Returns when the battle is over; FightToTheEnd then has the ending left.
		if (autoType == eBattleAutoType::NONE)
			FightByTaps(player, true);
		player.FightToTheEnd();
		EXPECT_EQ(player.verdict, BattleLose);
		EXPECT_EQ(player.Info().BattleResultData.StageID, 1000001);
		player.WaitForWhatFollows();
		EXPECT_FALSE(player.SeesText("could not be recorded"));
	}
}

// The total on display may only grow, and what it shows last must be what is reported.
TEST(SchoolRaid, ReportsTheDamageThatWasShown)
{
	BattlePlayer player;
	Send_ReqSchoolCreate({}, "Bell", "BL", eLANGUAGE::ENG, {}, 0, "", "");
	// Emptied so that an entry found later can only come from this battle.
	player.Info().SchoolData->RankingList.clear();
	player.Start(900001, { .level = 10, .skipsCutScenes = true });
	int shown = 0;
	player.FightToTheEnd([&] {
		const int total = player.Battle().Playback().RaidTotalDamage();
		// The exchange hands over the last total and keeps the new one, so after the fight shown
		// holds the final figure.
		EXPECT_GE(total, std::exchange(shown, total));
	});
	const SchoolData& school = *player.Info().SchoolData;
	EXPECT_GT(shown, 0);
	// Exactly one entry: the damage is neither lost nor reported twice.
	EXPECT_EQ(std::ranges::count(school.RankingList, shown, &SchoolRaidUserData::RaidDmg), 1);
	player.WaitForWhatFollows();
}

TEST(SchoolRaid, IsFoughtByTaps)
{
	BattlePlayer player;
	Send_ReqSchoolCreate({}, "Bell", "BL", eLANGUAGE::ENG, {}, 0, "", "");
	player.Info().SchoolData->RankingList.clear();
	player.Start(900001, { .team = { 54 }, .level = 10, .autoType = eBattleAutoType::NONE, .skipsCutScenes = true });
	EXPECT_GT(FightByTaps(player, true), 0);
	// The taps have ended with the battle, so this is the final total.
	const int damage = player.Battle().Playback().RaidTotalDamage();
	EXPECT_GT(damage, 0);
	EXPECT_EQ(std::ranges::count(player.Info().SchoolData->RankingList, damage, &SchoolRaidUserData::RaidDmg), 1);
	player.WaitForWhatFollows();
}

// The end -----------------------------------------------------------------------------------------------------------------

TEST(BattleEnding, GoesOnToItsResultWhateverIsTapped)
{
	for (const bool isWon : { true, false })
	{
		BattlePlayer player;
		player.Start(kFirstStage, { .skipsCutScenes = true });
		player.WaitForState(eBattleState::TurnStart);
		player.Battle().WinLoseCheck(isWon);
		for (int tap = 0; tap < 2; tap++)
		{
			player.Wait(0.7f);
			player.TapAt({ 0.5f, 0.5f });
		}
		EXPECT_FALSE(FManager::Instance().IsActiveUI(eScreen::BattleResultPopup)) << isWon;
		// After a win the enemies have left the picture by now; after a loss they are still there.
		EXPECT_EQ(player.Battle().Units().GetBattleUnitList(eBattleUnitType::Monster).front()->IsActive(), !isWon);
		player.WaitForWhatFollows();
	}
}

TEST(BattleEnding, AChaptersLastSceneComesBeforeItsBanner)
{
	constexpr int kWithAStory = 101006;
	BattlePlayer player;
	// With no stage cleared yet, this win is the first one here, and the story is due.
	player.Info().StageClearList.clear();
	player.Start(kWithAStory, { .skipsCutScenes = true });
	player.WaitForState(eBattleState::TurnStart);
	player.Battle().WinLoseCheck(true);
	player.WaitUntil([] { return FManager::Instance().IsActiveUI(eScreen::StoryPopup); }, "the story");
	// When the story opens, the banner must not have been shown.
	EXPECT_FALSE(player.Sees("kWinAnim"));
}

// Replays -----------------------------------------------------------------------------------------------------------------

static std::shared_ptr<ReplayData> RecordArenaBattle(BattlePlayer& player)
{
	player.Start(kArena, { .skipsCutScenes = true });
	player.FightToTheEnd();
	player.WaitForWhatFollows();
	if (!player.Info().ArenaReplayData)
		player.Fail("The battle has left no replay.");
	return player.Info().ArenaReplayData->Clone();
}

static void Watch(BattlePlayer& player, std::shared_ptr<ReplayData> replay)
{
	// The last battle may still be loading the scene that follows it, and a new one cannot be
	// entered until that is done.
	player.WaitUntil([] { return !Application::Instance().IsLoadingScene(); }, "the last scene");
	player.Info().ArenaReplayData = std::move(replay);
	player.Info().BattleOrder = { .BattleType = eBattleType::QUEST_ARENA_BATTLE, .IsReplay = true };
	// Cleared so that the verdict of the recorded battle cannot pass for that of the replay.
	player.verdict = NONE;
	player.Enter();
	player.FightToTheEnd();
	player.WaitForWhatFollows();
}

// The replay must reach the same verdict, and since it is not reported, the score must stay where
// the battle left it.
TEST(BattleReplay, EndsAsTheBattleDidAndIsNotReported)
{
	BattlePlayer player;
	const auto replay = RecordArenaBattle(player);
	const eBattleEndFlag verdict = player.verdict;
	const int score = player.Info().ArenaInfoData->Score;
	Watch(player, replay);
	EXPECT_EQ(player.verdict, verdict);
	EXPECT_EQ(player.Info().ArenaInfoData->Score, score);
}

TEST(BattleReplay, OfABoutGivenUpInItsFirstTurnEndsInDefeat)
{
	BattlePlayer player;
	player.Start(kArena, { .skipsCutScenes = true });
	// The first current unit marks the first turn, so at the time of giving up there is next to
	// nothing in the replay.
	player.WaitUntil([] { return BattlePlayer::Battle().CurrentUnit() != nullptr; }, "the first turn");
	player.Battle().PauseGoToLobby();
	player.WaitForWhatFollows();
	Watch(player, player.Info().ArenaReplayData->Clone());
	EXPECT_EQ(player.verdict, eBattleEndFlag::BattleLose);
	EXPECT_FALSE(FManager::Instance().IsActiveUI(eScreen::MessagePopup)) << "It was said to be damaged.";
}

// Sends a tower replay through bytes and back before it is watched. The season is set before
// Start, because it decides where the result goes.
TEST(BattleReplay, OfTheTowerTravelsAsBytes)
{
	BattlePlayer player;
	GameInfo& info = player.Info();
	info.TowerData->UserEndTime = info.ServerData.TowerSeasonEndTime = DateTime(2027, 1, 1);
	player.Start(kTowerFloor, { .level = 10 });
	player.FightToTheEnd();
	EXPECT_EQ(info.BattleResultData.StageID, 0); // in season, the tower has a request of its own
	// Taken straight from the model, so the test does not depend on what the account would have
	// stored.
	info.TowerReplayData = ReplayData::FromBytes(info, player.Battle().Model().GetTowerReplay().ToBytes());
	player.WaitForWhatFollows();

	player.WaitUntil([] { return !Application::Instance().IsLoadingScene(); }, "the last scene");
	info.BattleOrder = { .BattleType = eBattleType::QUEST_ARENA_TOWER, .IsReplay = true };
	player.verdict = NONE;
	player.Enter();
	player.FightToTheEnd();
	EXPECT_EQ(player.verdict, BattleWin);
}

// Damages the same intact replay in five ways. Whatever is wrong with it, the scene must come to
// an end and the score must not move.
TEST(BattleReplay, ADamagedOneEnds)
{
	// Changes a copy of each answer and puts that in its place, because the answers are held by
	// shared pointers and the intact replay may hold the same ones.
	const auto changeGroups = [](ReplayData& replay, void (*change)(ActionData&)) {
		for (auto& answer : replay.listBattleActionData)
		{
			auto copy = std::make_shared<BattleActionData>(*answer);
			std::ranges::for_each(copy->ActionList, change);
			answer = copy;
		}
	};
	// "cut off" keeps the first four answers. The last two leave the number of answers as it is
	// but name a unit that does not take part, or a skill in place of the one that was used.
	const std::pair<const char*, std::function<void(ReplayData&)>> damages[] = {
		{ "cut off", [](ReplayData& replay) { replay.listBattleActionData.resize(4); } },
		{ "empty", [](ReplayData& replay) { replay.listBattleActionData.clear(); } },
		{ "no team", [](ReplayData& replay) { replay.AllyUnitInfo.clear(); } },
		{ "strangers",
			[&](ReplayData& replay) { changeGroups(replay, [](ActionData& group) { group.CurActionUnitID = 77777; }); } },
		{ "unknown skills",
			[&](ReplayData& replay) {
				changeGroups(replay, [](ActionData& group) { group.BattleAction = eBattleAction::Skill_Relation; });
			} },
	};
	AllowErrors("team");
	BattlePlayer player;
	const auto intact = RecordArenaBattle(player);
	const int score = player.Info().ArenaInfoData->Score;
	for (const auto& [name, damage] : damages)
	{
		SCOPED_TRACE(name);
		const auto replay = intact->Clone();
		damage(*replay);
		Watch(player, replay);
		EXPECT_EQ(player.Info().ArenaInfoData->Score, score);
		// Checked after each replay, so that an unexpected error shows up under the name of its
		// case.
		CheckErrors();
	}
}

// No battle hangs ---------------------------------------------------------------------------------------------------------

struct MissingAsset
{
	const char* name;
	const char* error;
	bool goesOn;
	std::function<void(const GameTable&)> remove;
	int stage = kFirstStage;
	std::function<void(BattleManager&)> removeLoaded = [](BattleManager&) {}; // what no table names
};

static void LoseProjectiles(BattleManager& battle)
{
	// Asks for a projectile that cannot be had; the events below then send each shot by its name.
	EffectManager::Instance().LoadProjectile("Nowhere/Nowhere.prefab", 0);
	// Each handler gets its event by value, so the new names are in its own copy and the unit's
	// event data stays whole.
	for (const BattleUnit* unit : battle.Units().All())
		unit->GetAniEvent()->OnAniEvent = [play = unit->GetAniEvent()->OnAniEvent](sEvent event) {
			for (sProjectileInfo& projectile : event.projectiles)
				projectile.projectileName = "Nowhere";
			play(event);
		};
}

static void LoseBossTimelines(const GameTable& table)
{
	for (const StageMonsterRow& monster : table.StageMonsters)
	{
		Overwrite(monster.BossIntro, "Nowhere");
		Overwrite(monster.BossDie, "Nowhere");
	}
}

/// The directors' templates are there, but their timelines are not.
static void LoseTimelineFiles(BattleManager& battle)
{
	// The flag takes in the objects that are switched off, as a director waiting for its cue may
	// be.
	for (TimelinePlayer* player : battle.GetWorld().FindAll<TimelinePlayer>(true))
		player->SetTimeline(nullptr);
}

class WithoutAnAsset : public testing::TestWithParam<MissingAsset>
{
};

// Removes one asset, lets the battle run and checks both outcomes. If it goes on it must be won
// and recorded; if not, the player must be told, and there is no win.
TEST_P(WithoutAnAsset, NoBattleHangs)
{
	AllowErrors(GetParam().error);
	BattlePlayer player;
	player.Prepare(GetParam().stage, { .level = GetParam().stage == kFirstStage ? 10 : 25 });
	// The tables have to change between Prepare and Enter: entering is what reads them.
	GetParam().remove(*player.Info().GameTable);
	player.Enter();
	GetParam().removeLoaded(player.Battle());
	player.FightToTheEnd();
	player.WaitForWhatFollows();
	EXPECT_EQ(StageWon(player.Info()), GetParam().goesOn);
	if (!GetParam().goesOn)
		player.WaitForText("The battle cannot go on");
}

// Losing the level or its rounds ends the battle, because there is nothing to fight in. The other
// losses cost a picture or a sound, and the fight has to be won without them.
INSTANTIATE_TEST_SUITE_P(Battle, WithoutAnAsset,
	testing::Values(MissingAsset{ "Level", "Nowhere", false,
						[](const GameTable& table) { Overwrite(table.FindStage(kFirstStage)->LevelPB, "Nowhere"); } },
		MissingAsset{ "Rounds", "Yard_1", false,
			[](const GameTable& table) { Overwrite(table.FindStage(kFirstStage)->LevelPB, "Yard_1"); } },
		MissingAsset{ "Background", "Nowhere", true,
			[](const GameTable& table) { Overwrite(table.FindStage(kFirstStage)->BackgroundScene, "Nowhere"); } },
		MissingAsset{ "Music", "Nowhere", true,
			[](const GameTable& table) { Overwrite(table.FindStage(kFirstStage)->BGM, "Nowhere.ogg"); } },
		MissingAsset{ "EffectsAndSounds", "Nowhere", true,
			[](const GameTable&) {
				for (const EffectTbLRow& effect : GameInfo::Instance().GameClientTable->EffectTbLs)
				{
					Overwrite(effect.EffectPrefab, "Effect/Nowhere");
					Overwrite(effect.Sound, "Sound/Nowhere.ogg");
				}
			} },
		MissingAsset{ "Models", "Nowhere", true,
			[](const GameTable& table) {
				for (const UnitRow& unit : table.Units)
					Overwrite(unit.Model, "Nowhere/Nowhere");
			} },
		MissingAsset{ "Projectiles", "Nowhere", true, [](const GameTable&) {}, kFirstStage, LoseProjectiles },
		MissingAsset{ "BossTimelines", "Nowhere", true, LoseBossTimelines, kBossStage },
		MissingAsset{ "TimelineFiles", "Nowhere", true, [](const GameTable&) {}, kBossStage, LoseTimelineFiles },
		MissingAsset{ "EventFiles", "Nowhere", true,
			[](const GameTable& table) {
				for (const UnitRow& unit : table.Units)
					Overwrite(unit.AniEvent, "Nowhere");
			} }),
	[](const auto& row) { return row.param.name; });

// Pauses, speeds up and switches modes at random while the battle runs. The seed is fixed, so the
// draws are the same in each run.
TEST(NoBattleHangs, WhateverIsSwitchedInWhichState)
{
	BattlePlayer player;
	player.Start(kBossStage, { .level = 20 });
	Random chance(7);
	player.FightToTheEnd([&] {
		BattleManager& battle = player.Battle();
		// While paused the range is far narrower, so that case 0, which resumes, comes up soon.
		// With 60 the battle would stand still for long stretches.
		switch (chance.Range(0, battle.Speed().IsPaused() ? 4 : 60))
		{
		case 0:
			battle.SetPause(!battle.Speed().IsPaused());
			break;
		case 1:
			battle.Speed().AddBattleTimeScale();
			break;
		case 2:
			battle.SetAuto();
			break;
		case 3:
			battle.ToggleCutSceneType();
			battle.View().Rig().SetReserveViewType();
			break;
		default:
			break;
		}
		// The world's time must stand still exactly while the battle is paused, whatever was
		// switched in between.
		EXPECT_EQ(player.GetWorld().TimeScale() == 0, battle.Speed().IsPaused());
	});
	player.WaitForWhatFollows();
}

// A large boss either is left out of the picture or has the camera clear of him.
TEST(BattleView, AGuardianDoesNotFillThePictureOfPupilsWhoHelp)
{
	BattlePlayer player;
	player.Start(kSecondBossStage, { .team = { 1, 3, 13, 54 }, .level = 14, .speed = 0, .skipsCutScenes = true });
	int hidden = 0;
	player.FightToTheEnd([&] {
		const Camera& camera = *Camera::FindMain(player.GetWorld());
		const bool drawsPupils = camera.cullingMask & MaskOf(eLayer::Player);
		// A camera that does not draw the pupils belongs to some other view and is not judged.
		if (!drawsPupils || player.Battle().GetQuestState() != eBattleState::Action)
			return;
		const bool drawsEnemies = camera.cullingMask & MaskOf(eLayer::Enemy);
		hidden += !drawsEnemies;
		if (const BossUnit* boss = player.Battle().Units().FindBoss(); boss && drawsEnemies && !boss->IsDead())
		{
			// Measured across the ground alone: a camera high above him would otherwise count as
			// far away.
			const Vec3 apart = camera.Owner().Position() - boss->Position();
			EXPECT_GT(std::hypot(apart.x, apart.z), 1) << "The camera stands inside the guardian.";
		}
	});
	// At some time the enemies must have been left out, or that half of the rule was never tried.
	EXPECT_GT(hidden, 0);
}

TEST(BattleView, WhoeverJoinsInIsInThePictureAtOnce)
{
	BattlePlayer player;
	player.Start(kBossStage, { .team = { 7, 12, 19, 18 }, .level = 20, .speed = 0, .skipsCutScenes = true });
	int joined = 0;
	std::set<const BattleUnit*> away;
	player.FightToTheEnd([&] {
		for (const BattleUnit* pupil : player.Battle().Units().AllyUnitList())
			if (!pupil->Action().IsAway())
				away.erase(pupil);
			else if (away.insert(pupil).second && pupil != player.Battle().CurrentUnit())
			{
				joined++;
				EXPECT_TRUE(IsWhole(Lens::Of(*Camera::FindMain(player.GetWorld())), FigureOf(*pupil))) << pupil->TableId;
			}
	});
	EXPECT_GT(joined, 0);
}

// The pair is the stage and the team that is sent there.
class Guardian : public testing::TestWithParam<std::pair<int, std::vector<int>>>
{
};

INSTANTIATE_TEST_SUITE_P(WithHelpers, Guardian,
	testing::Values(std::pair(kBossStage, std::vector{ 7, 19, 18, 54 }), std::pair(kSecondBossStage, std::vector{ 3, 7, 4, 6 })));

// When a pupil who is out of place strikes a helper, the living boss must not be on the layer of
// hidden units.
TEST_P(Guardian, StaysWhileHisHelperIsStruck)
{
	const auto& [stage, team] = GetParam();
	BattlePlayer player;
	player.Start(stage, { .team = team, .level = 25, .speed = 0, .skipsCutScenes = true });
	int seen = 0;
	player.FightToTheEnd([&] {
		for (const BattleUnit* pupil : player.Battle().Units().AllyUnitList())
			for (const BattleUnit* struck : pupil->Action().Struck())
				if (const BossUnit* boss = player.Battle().Units().FindBoss();
					boss && pupil->Action().IsAway() && !struck->IsBoss && !boss->IsDead())
				{
					seen++;
					EXPECT_FALSE(boss->IsOnLayer(eLayer::HideUnit)) << pupil->TableId << " strikes " << struck->TableId;
				}
	});
	// Without one such blow the check above would never have run.
	EXPECT_GT(seen, 0);
}

// Seen from above, no idle ally may stand on the line from the camera to an enemy who is being
// hit.
TEST(BattleView, NobodyWaitsBeforeWhomABlowStrikes)
{
	constexpr float kBody = 0.3f; // metres to either side
	BattlePlayer player;
	player.Start(kBossStage, { .team = { 19, 21, 49, 54 }, .speed = 0, .skipsCutScenes = true });
	int seen = 0;
	player.FightToTheEnd([&] {
		const Vec3 eye = Camera::FindMain(player.GetWorld())->Owner().Position();
		const UnitList& units = player.Battle().Units().ActiveUnitList();
		for (const BattleUnit* enemy : units)
			for (const BattleUnit* ally : units)
			{
				// Judges pairs of an enemy whose hit animation is playing and an ally who is in
				// the picture without acting. The rest are skipped.
				if (enemy->IsPlayer() || !enemy->UnitResCtrl().IsHitAniPlaying() || !ally->IsPlayer() || !ally->IsDrawn() ||
					ally->IsOnLayer(eLayer::HideUnit) || ally->IsActing())
					continue;
				seen++;
				const Vec3 way = (enemy->Position() - eye) * Vec3(1, 0, 1), toAlly = (ally->Position() - eye) * Vec3(1, 0, 1);
				// How far along the line the ally stands, from 0 at the camera to 1 at the enemy.
				// With the enemy 10 m ahead and an ally 4 m ahead and 0.2 m aside, share is 0.4
				// and the distance 0.2, less than kBody, so she hides him.
				const float share = dot(toAlly, way) / dot(way, way);
				EXPECT_FALSE(0 < share && share < 1 && glm::length(toAlly - way * share) < kBody)
					<< ally->TableId << " hides " << enemy->TableId;
			}
	});
	EXPECT_GT(seen, 0);
}

// Leaves through the pause at five different moments. Each must report a loss once, and nothing
// that happens afterwards may report again.
TEST(NoBattleHangs, LeavingReportsOneLoss)
{
	using enum eBattleState;
	const std::pair<eBattleState, float> moments[] = { { RoundDirection, 0.2f }, { TurnStart, 0 }, { Action, 0.5f },
		{ TurnEnd, 0 }, { NextRound, 0 } };
	BattlePlayer player;
	for (const auto& [state, seconds] : moments)
	{
		SCOPED_TRACE(EnumText(state));
		player.Start(kFirstStage);
		player.WaitForState(state);
		player.Wait(seconds);
		// Blanked so that the loss below can only come from this leaving.
		player.Info().BattleResultData.Init();
		player.Battle().SetPause(true);
		player.Battle().PauseGoToLobby();
		EXPECT_TRUE(StageLost(player.Info()));

		// Blanked again: a win decided after leaving must not be reported, so the stage id has to
		// stay 0.
		player.Info().BattleResultData.Init();
		player.Battle().WinLoseCheck(true);
		player.Battle().SetPause(false); // as the pause popup does when it closes
		player.WaitForWhatFollows();
		EXPECT_EQ(player.Info().BattleResultData.StageID, 0);
		CheckErrors();
	}
}

// The input is blocked during the intro, freed while the battle is paused so that the pause can be
// used, and blocked again afterwards. Leaving in the middle must free it for good.
TEST(NoBattleHangs, ABossIntroBlocksTheInputButNotItsPauseOrItsEnd)
{
	BattlePlayer player;
	player.Start(kBossStage, { .skipsCutScenes = true });
	const auto isBlocked = [] { return CommonUIManager::Instance().IsBlocked(); };
	// The boss comes in the last round, so the wait is for its layout.
	player.WaitUntil([&] { return player.Battle().Layout() == player.Battle().GetLastRound(); }, "the boss's round");
	player.WaitForState(eBattleState::RoundDirection);
	player.Wait(0.3f);
	EXPECT_TRUE(isBlocked());
	for (const bool isPaused : { true, false })
	{
		player.Battle().SetPause(isPaused);
		player.Wait(0.1f);
		EXPECT_EQ(isBlocked(), !isPaused);
	}
	player.Battle().PauseGoToLobby();
	player.WaitForWhatFollows();
	player.Settle();
	EXPECT_FALSE(isBlocked());
}

// Where there is nothing to win, leaving must still not end in a message about a result that could
// not be recorded.
TEST(NoBattleHangs, InModesWithoutAReward)
{
	BattlePlayer player;
	for (const int stage : { 1000001, 990001 }) // tactics below the first rank, and the skill preview
	{
		SCOPED_TRACE(stage);
		player.Start(stage);
		player.WaitForState(eBattleState::TurnStart);
		player.Battle().PauseGoToLobby();
		player.WaitForWhatFollows();
		EXPECT_FALSE(player.SeesText("could not be recorded"));
	}
}

// The fight is won, but its report is refused. The player is told, the time scale is back at 1,
// and the music of victory stays silent.
TEST(NoBattleHangs, ARefusedResultIsToldAndNotCelebrated)
{
	BattlePlayer player;
	player.Start(kFirstStage);
	player.Info().DeckDataList.clear(); // the server no longer knows who fought
	player.FightToTheEnd();
	player.WaitForText("could not be recorded");
	EXPECT_EQ(player.GetWorld().TimeScale(), 1);
	EXPECT_FALSE(player.HasHeard("BGM/win"));
}

// Wins against a server that leaves the result unanswered. After the message is confirmed the game
// returns to its title with the normal speed, and the result has been sent once.
TEST(NoBattleHangs, AnUnansweredResultLeadsToTheTitle)
{
	ScriptedServer server;
	BattlePlayer player(OnlineSetup(server));
	player.Tap("kBtnStart");
	player.WaitFor<UIMainPopup>();
	player.Info().UnitList.Add(UnitData(player.Info(), 7)).UnitUID = 1;
	DeckData deck;
	// The deck needs the id that the stage names, and its first slot the id given to the unit
	// above, or the battle would have nobody to send.
	deck.DeckID = player.Info().GameTable->FindStage(kFirstStage)->DeckID;
	deck.UnitUIDList[0] = 1;
	player.Info().DeckDataList.clear();
	player.Info().DeckDataList.Add(deck);
	player.Info().BattleOrder.BattleType = eBattleType::QUEST_CAMPAIGN;
	player.Info().BattleOrder.SelectStageTableId = kFirstStage;
	// Set before the battle can end, so that the one request meets silence.
	server.Ignore(StageC2S::ReqStageEnd);
	player.Enter();
	player.WaitForState(eBattleState::TurnStart);
	// Raises the speed, so that a time scale of 1 at the end shows that it was put back.
	player.Battle().Speed().AddBattleTimeScale();
	player.Battle().WinLoseCheck(true);
	player.Tap("SystemMessageUnit/kOkBtn");
	player.WaitFor("kBtnStart");
	EXPECT_EQ(server.CountOf(StageC2S::ReqStageEnd), 1);
	EXPECT_EQ(player.GetWorld().TimeScale(), 1);
	EXPECT_FALSE(player.HasHeard("BGM/win"));
}

// QA and developers -------------------------------------------------------------------------------------------------------

TEST(BattleQA, DoesNothingOutsideQA)
{
	BattlePlayer player;
	player.Start(kFirstStage);
	Application::Instance().IsQA = false;
	player.Battle().QATestWin();
	player.Battle().QATestLose();
	player.Battle().SetQASwitches({ .isSuperDmg = true });
	EXPECT_FALSE(player.Battle().IsGameEnded());
	// Read from the model's field, where a switch that had got through would show.
	EXPECT_FALSE(player.Battle().Model().Field().QA.isSuperDmg);

	Application::Instance().IsQA = true;
	player.Battle().QATestWin();
	EXPECT_TRUE(StageWon(player.Info()));
}
