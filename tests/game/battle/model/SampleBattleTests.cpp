// The sample game, played: every stage ends, replays hold, and what docs/sample-game.md says of the balance stays true.
#include "engine/core/EnumNames.h"
#include "game/battle/model/BattleLog.h"
#include "game/battle/model/BattleSetup.h"
#include "game/battle/model/TurnChoice.h"
#include "game/rules/Arena.h"
#include "game/rules/BattleRules.h"
#include "game/rules/DeckEditing.h"
#include "game/rules/Decks.h"
#include "game/rules/StageEnemies.h"
#include "tests/support/model/BattleGame.h"

#include <gtest/gtest.h>

#include <numeric>
#include <ranges>
#include <set>

using enum eBattleEndFlag;
using enum eBattleType;

// Ids of the sample game's units, in a plain enum so that they convert to int wherever a table id
// is wanted.
enum
{
	kKai = 1,
	kMomo = 2,
	kToru = 3,
	kHaru = 4,
	kNina = 5,
	kOtto = 6,
	kAkane = 7,
	kSuzu = 8,
	kHana = 12,
	kRen = 13,
	kMika = 15,
	kSylva = 18,
	kLumi = 19,
	kGin = 21,
	kNoir = 49,
	kYoru = 54
};
// The order matters: ThePupilsUseTheirTricks cuts the list into four teams of four neighbours, and
// EveryStageIsFoughtToItsEnd walks round it. Another pupil changes who fights together, and a
// total that isn't a multiple of four leaves some out of the tricks.
constexpr int kPupils[] = { kKai, kMomo, kToru, kAkane, kHana, kRen, kMika, kSylva, kLumi, kGin, kNoir, kYoru, kHaru, kNina,
	kOtto, kSuzu };

// GoogleTest makes a new fixture for each test, so whatever a test changes in info or random is
// gone before the next one.
struct SampleBattles : testing::Test, BattleGame
{
	SampleBattles() { LoadSample(); }

	// The id inside growth is overwritten for each member, which is why callers write 0 there.
	static std::vector<Pupil> Team(std::array<int, 4> ids, Pupil growth)
	{
		std::vector<Pupil> team;
		for (const int id : ids)
		{
			growth.tableId = id;
			team.push_back(growth);
		}
		return team;
	}

	// FirstRules(3) gives 1, 2, 3, and FirstRules(0) an empty list, which means no rules.
	static std::vector<int> FirstRules(int count)
	{
		std::vector<int> rules(static_cast<size_t>(count));
		std::iota(rules.begin(), rules.end(), 1);
		return rules;
	}

	struct Results
	{
		int winPercent;
		int turns;  // on average
		int health; // of the whole team, in percent
	};
	// The seeds run from 0, so two calls with the same arguments on the same data fight the same
	// battles. Lost battles count towards turns and health as well. The stage stays prepared
	// afterwards, and so Log() in a failure message describes the stage just played.
	Results Play(int stageId, const std::vector<Pupil>& team, int battles = 20)
	{
		PrepareStage(stageId, team);
		const BattleSetup setup = MakeBattleSetup(info);
		int wins = 0, turns = 0, health = 0;
		for (int seed = 0; seed < battles; seed++)
		{
			BattleModel model(setup, static_cast<uint64_t>(seed));
			wins += FightBattle(model) == BattleWin;
			turns += model.Field().BattleTurn;
			for (const Fighter* ally : model.Field().AllyUnitList)
				health += ally->IsDead ? 0 : ally->GetHP() * 100 / ally->MaxHp;
		}
		// All divisions round down. If four pupils survive 20 battles with half their HP, health
		// has grown to 20 * 4 * 50 = 4000, which gives 4000 / 20 / 4 = 50. With 20 battles,
		// winPercent moves in steps of 5.
		return { wins * 100 / battles, turns / battles, health / battles / static_cast<int>(team.size()) };
	}
	/// Four pupils by chance, or fewer where four have more power already, who have grown evenly until they have this power.
	std::vector<Pupil> MixedTeam(int stageId, int power)
	{
		// Who is drawn depends on the fixture's random, which moves on with each call. A test that
		// wants the same teams again must reset it first.
		std::vector<int> pupils(std::begin(kPupils), std::end(kPupils));
		random.Shuffle(pupils);
		std::vector<Pupil> team(4);
		// Each step raises one pupil by one level, beginning with the last place: after step 1 the
		// fourth is at level 2 and the others still at 1. At step 236 all have reached 60. Two
		// late stages follow at 240 and 244, and step 244 gives { id, 60, 6, 5, 5 }, the full
		// growth that other tests write out.
		const auto grow = [&](int steps) {
			for (size_t place = 0; place < team.size(); place++)
			{
				const int level = std::min(1 + (steps + static_cast<int>(place)) / 4, 60);
				const int rarity = static_cast<int>(info.GameTable->FindUnit(pupils[place])->Rarity);
				const int late = std::clamp((steps - 236) / 4, 0, 2);
				team[place] = { pupils[place], level, std::max(rarity, (level + 9) / 10), level / 20 + late,
					1 + level / 20 + late / 2 };
			}
			// Power is measured on a deck that is really prepared, so each trial also changes
			// info.
			return GetDeckPower(info, &PrepareStage(stageId, team));
		};
		// Even at level 1 four pupils may be too strong for a small power. The last one always
		// stays, however strong.
		while (team.size() > 1 && grow(0) > power)
			team.pop_back();
		// A binary search for the first step that reaches the power; it relies on power not
		// falling as steps rise. If even 244 isn't enough the search ends at 245, which the clamps
		// turn into the same team as 244. The outer call is needed because the last trial of the
		// search may have left another team behind.
		grow(*std::ranges::partition_point(std::views::iota(0, 245), [&](int steps) { return grow(steps) < power; }));
		return team;
	}
	struct Tally
	{
		int wins = 0;
		int stars = 0;
	};
	/// How teams of this power do when they fight in one way, and how the same teams do in the other.
	std::pair<Tally, Tally> Compare(int stageId, int power, uint64_t battles, const FightOptions& one, const FightOptions& other)
	{
		// Both ways are fought with the same setup and seed, so a difference between the tallies
		// comes from the options and not from luck with teams or dice.
		std::pair<Tally, Tally> tallies;
		for (uint64_t seed = 0; seed < battles; seed++)
		{
			PrepareStage(stageId, MixedTeam(stageId, power));
			const BattleSetup setup = MakeBattleSetup(info);
			const auto fight = [&](const FightOptions& options, Tally& tally) {
				BattleModel model(setup, seed);
				// Stars are counted for won battles only.
				if (FightBattle(model, options) != BattleWin)
					return;
				tally.wins++;
				tally.stars += model.GetStars();
			};
			fight(one, tallies.first);
			fight(other, tallies.second);
		}
		return tallies;
	}
	/// The most pupils with whom the stage gives all its stars, or 0 if their number doesn't matter.
	int GetStarTeamLimit(const StageRow& stage) const
	{
		// The limit is kept as one of the missions in the stage's star group: the one whose
		// condition is SM_Con_UnitNoDie compared by LessEqual. Without such a mission the answer
		// is 0.
		const StageMissionRow* mission = info.GameClientTable->FindStageMission([&stage](const StageMissionRow& row) {
			return row.Group == stage.StarGroupID &&
				EnumFromName<eStageClearCondition>(row.CondiType) == eStageClearCondition::SM_Con_UnitNoDie &&
				EnumFromName<eCompareType>(row.CompareType) == eCompareType::LessEqual;
		});
		return mission ? mission->CondiValue : 0;
	}
	/// With which teams win two or three battles of four.
	int ClosePower(int stageId) const { return GetStageBattlePower(info, *info.GameTable->FindStage(stageId)) * 10 / 11; }
	// Describes the battle with seed 0 for whatever info holds at the moment, which needn't be the
	// battle that failed. It is called where a message is streamed into an assertion, and so only
	// on failure.
	std::string Log() { return DescribeBattle(MakeBattleSetup(info), 0); }

	/// The verdict, and all hits in the order applied.
	static std::pair<eBattleEndFlag, std::vector<QuestUnitActionData>> Blows(BattleModel& model)
	{
		// Takes the hits alone; what groups apply before and after them is left out.
		std::vector<QuestUnitActionData> blows;
		const eBattleEndFlag end = FightBattle(model, { .onStep = [&](eBOCheckTimingType, const BattleStep& step) {
			for (const AppliedGroup& group : step.groups)
				for (const AppliedRecord& hit : group.hits)
					blows.push_back(hit.record);
		} });
		return { end, blows };
	}
};

// Each stage is fought by a weak and by a fully grown team, and the choice of pupils moves on by
// one with each fight, so all 16 get their turn.
TEST_F(SampleBattles, EveryStageIsFoughtToItsEnd)
{
	info.BattleOrder.SelectChallengeMissionList = { 1, 4 };
	for (size_t next = 0; const StageRow& stage : info.GameTable->Stages)
		for (const Pupil growth : { Pupil{ 0, 10 }, Pupil{ 0, 60, 6, 5, 5 } })
		{
			// The offsets 0, 1, 5 and 7 stay different modulo 16, so no pupil stands twice in a
			// team.
			const auto pupil = [&](size_t offset) { return kPupils[(next + offset) % std::size(kPupils)]; };
			PrepareStage(stage.ID, Team({ pupil(0), pupil(1), pupil(5), pupil(7) }, growth));
			info.SkillPreviewTIDList = { pupil(0), pupil(1) };
			// Must follow the last use of pupil, which reads next by reference. From here on the
			// number serves as the seed, for the model as well as for the description.
			next++;
			BattleModel model(MakeBattleSetup(info), next);
			const bool isEndless = stage.Type == QUEST_PREVIEW; // until the player leaves it
			const FightOptions options{ .maxTurns = isEndless ? 10 : 400 };
			const bool hasEnded = FightBattle(model, options) != NONE;
			// The two must differ: a preview has to be running still after its 10 turns, and any
			// other stage has to be over within 400.
			ASSERT_NE(hasEnded, isEndless) << "Stage " << stage.ID << "\n"
										   << DescribeBattle(MakeBattleSetup(info), next, options);
			if (stage.Type == QUEST_PREVIEW)
				for (const Fighter* unit : model.Field().ActiveUnitList)
				{
					// A preview must leave nobody hurt, neither pupils nor enemies.
					EXPECT_EQ(unit->GetHP(), unit->MaxHp);
				}
		}
}

// The cases go in pairs around a limit: stage 702003 is lost in the first week and won in the
// third, and fully grown pupils win it with 3 rules but not with 9.
TEST_F(SampleBattles, ChallengesGiveAMonthSomethingToBeat)
{
	constexpr Pupil kFirstWeek{ 0, 50, 5, 2, 3 }, kThirdWeek{ 0, 60, 6, 3, 4 }, kGrownUp{ 0, 60, 6, 5, 5 };
	const struct
	{
		int stage;
		int rules;
		Pupil growth;
		bool isWon;
	} cases[] = { { 601001, 3, kFirstWeek, true }, { 602001, 9, kFirstWeek, false }, { 702003, 0, kFirstWeek, false },
		{ 702003, 0, kThirdWeek, true }, { 702002, 9, kThirdWeek, false }, { 702003, 3, kGrownUp, true },
		{ 702003, 9, kGrownUp, false } }; // which wants cores, too
	for (const auto& each : cases)
	{
		info.BattleOrder.SelectChallengeMissionList = FirstRules(each.rules);
		// More than 50 percent of ten battles means at least six wins; five count as not won.
		EXPECT_EQ(Play(each.stage, Team({ kGin, kLumi, kHana, kAkane }, each.growth), 10).winPercent > 50, each.isWon)
			<< each.stage << " with " << each.rules << " rules at level " << each.growth.level;
	}
}

TEST_F(SampleBattles, AReplayShowsTheSameBlowsAndVerdict)
{
	// Team and opponents repeat after twelve seeds, so 24 fight each mixture at least twice.
	for (uint64_t seed = 0; seed < 24; seed++)
	{
		const bool isBleeding = seed % 4 > 1; // those whom this team strikes lose HP as their turns begin
		const auto team = isBleeding ? Team({ kMika, kYoru, kHaru, kRen }, { 0, 55, 5, 3 })
									 : Team({ kAkane, kGin, kLumi, kSylva }, { 0, 45, 5, 3 });
		// The round before has left this set, and the live battle must not be taken from a record.
		info.BattleOrder.IsReplay = false;
		const bool isArena = seed % 2 == 0;
		if (isArena)
			PrepareArena(team, Team({ kToru, kKai, kNoir, kYoru }, { 0, 45, 5, 3 }));
		else
			// One round; several; and a boss who strikes as soon as his turn starts.
			PrepareStage(std::array{ 501040, 102006, 603001 }[seed / 2 % 3], team);
		BattleModel live(MakeBattleSetup(info), seed);
		const auto expected = Blows(live);

		// The replay takes the way through bytes, so the test covers what survives saving and not
		// just the object in memory. Tier and opponents are added by hand before that.
		ReplayData recorded = live.GetTowerReplay();
		recorded.ArenaBeforeTier = info.ArenaInfoData->Tier;
		recorded.EnemyUnitInfo = *info.ArenaInfoData->MatchTeamInfo;
		info.ArenaReplayData = info.TowerReplayData = ReplayData::FromBytes(info, recorded.ToBytes());
		info.BattleOrder.BattleType = isArena ? QUEST_ARENA_BATTLE : QUEST_ARENA_TOWER;
		info.BattleOrder.IsReplay = true;
		// A seed other than the live one: if the watched battle rolled its own dice anywhere, its
		// blows would soon differ.
		BattleModel watched(MakeBattleSetup(info), 999);
		EXPECT_TRUE(Blows(watched) == expected) << seed << "\n" << Log();
		EXPECT_EQ(watched.Field().BattleTurn, live.Field().BattleTurn);
		// Equal blows aren't enough, since HP also changes outside the hits, as with the bleeding
		// team. So the final HP of each unit is compared, too.
		for (const Fighter* unit : live.Field().ActiveUnitList)
			EXPECT_EQ(watched.FindFighter(unit->BattleUnitID)->GetHP(), unit->GetHP()) << seed << "\n" << Log();

		// Keeps the first 0 to 4 turns. A record that breaks off before the verdict must stop
		// without one and not invent it. This works for arena battles as well, because both
		// replays were set to the same record.
		info.TowerReplayData->listBattleActionData.resize(seed % 5);
		BattleModel cutShort(MakeBattleSetup(info), 0);
		EXPECT_EQ(FightBattle(cutShort), NONE);
	}
}

TEST_F(SampleBattles, AMatchGivenUpAtAnyTimeCanBeWatchedToItsEnd)
{
	// With joint attacks and counters, which come after the turn's own records.
	PrepareArena(Team({ kLumi, kSylva, kGin, kToru }, { 0, 45, 5, 3 }), Team({ kLumi, kKai, kNoir, kToru }, { 0, 45, 5, 3 }));
	BattleModel live(MakeBattleSetup(info), 3);
	FightBattle(live);
	ReplayData recorded = live.GetTowerReplay(); // with the team
	recorded.ArenaBeforeTier = info.ArenaInfoData->Tier;
	recorded.EnemyUnitInfo = *info.ArenaInfoData->MatchTeamInfo;
	// Whoever gives up has lost, however the battle went when it was fought to its end.
	recorded.IsWinFlag = false;
	info.BattleOrder.IsReplay = true;
	// Tries each possible moment, from before the first answer to just before the last. The
	// complete record isn't among them.
	for (size_t answers = 0; answers < recorded.listBattleActionData.size(); answers++)
	{
		// Each length is cut from a fresh clone, so that closing one replay leaves the record
		// whole for the next.
		info.ArenaReplayData = recorded.Clone();
		info.ArenaReplayData->listBattleActionData.resize(answers);
		CloseArenaReplay(*info.ArenaReplayData);
		BattleModel watched(MakeBattleSetup(info), 0);
		EXPECT_EQ(FightBattle(watched), BattleLose) << answers;
	}
}

TEST_F(SampleBattles, AServerMayNumberPupilsAsItLikes)
{
	const auto team = Team({ kAkane, kGin, kLumi, kSylva }, { 0, 45, 5, 3 });
	// Stage 0 is used here for the arena, which has no stage of its own.
	for (const int stageId : { 0, 102006 })
	{
		std::vector<std::string> courses;
		for (const int64_t firstUid : { 5001, 1, 101, 201 })
		{
			if (stageId == 0)
				PrepareArena(team, Team({ kToru, kKai, kNoir, kYoru }, { 0, 45, 5, 3 }));
			else
				PrepareStage(stageId, team);
			// The deck refers to its pupils by this number, so both places must change together.
			// Slots and the unit list are in the same order here, that of the team.
			for (size_t slot = 0; slot < team.size(); slot++)
				info.DeckDataList[0]->UnitUIDList[slot] = info.UnitList[slot]->UnitUID = firstUid + static_cast<int64_t>(slot);
			BattleModel model(MakeBattleSetup(info), 1);
			// The course holds kinds and amounts of the blows but no ids, since those may rightly
			// differ with the numbering.
			std::string& course = courses.emplace_back();
			for (const QuestUnitActionData& blow : Blows(model).second)
				course +=
					EnumText(blow.ActionType) + " " + std::to_string(blow.Value1) + " " + std::to_string(blow.Value2) + "\n";
		}
		// All courses must equal the first, and so each other.
		EXPECT_EQ(std::ranges::count(courses, courses[0]), std::ssize(courses)) << stageId;
	}
}

TEST_F(SampleBattles, ThePupilsUseTheirTricks)
{
	std::set<std::string> seen;
	// Notes by name whatever happens in any of the battles; the list at the end then asks for each
	// trick once. It doesn't matter who showed it or when.
	const auto watch = [&](eBOCheckTimingType, const BattleStep& step) {
		seen.insert("join " + std::string(EnumName(step.joinType)));
		for (const AppliedGroup& group : step.groups)
		{
			if (group.hits.empty())
				continue;
			// A later group that isn't a joint attack either belongs to the unit that opened the
			// step, and is a triggered skill, or to somebody else, and is a counter.
			if (group.data.GroupID > 0 && !group.data.bIsJoin)
				seen.insert(group.data.CurActionUnitID == step.groups[0].data.CurActionUnitID ? "triggered skill" : "counter");
			seen.emplace(EnumName(group.data.BattleAction));
			for (const AppliedRecord& hit : group.hits)
			{
				const QuestUnitActionData& record = hit.record;
				seen.emplace(EnumName(record.ActionType));
				const bool isBlow = IsDamageActionData(record.ActionType, false);
				// The shift binds more tightly than the &, so this reads the single bit whose
				// number is AddAttack.
				if (isBlow && (record.AtkTypeBitFlag() >> static_cast<int>(eBattleActionDmgType::AddAttack) & 1))
					seen.insert("extra attack");
				if (isBlow && record.ActionID > 3 && record.ReceiverID != group.data.MainTargetID)
					seen.insert("changed target");
			}
		}
	};
	for (uint64_t seed = 0; seed < 90; seed++)
	{
		// Team and stage both follow from the seed: the first and third four fight at 102006, the
		// second and fourth at 103006, each 22 or 23 times.
		const int* four = kPupils + seed % 4 * 4;
		PrepareStage(seed % 2 ? 103006 : 102006, Team({ four[0], four[1], four[2], four[3] }, { 0, 40, 5 }));
		BattleModel model(MakeBattleSetup(info), seed);
		FightBattle(model, { .onStep = watch });
	}
	for (const char* trick : { "join ActionAfter", "join ActionLast", "join Action", "triggered skill", "counter", "extra attack",
			 "changed target", "AllyProtected", "ReflectDamage", "Skill_Relation" })
		EXPECT_TRUE(seen.contains(trick)) << trick;
}

// The balance ---------------------------------------------------------------------------------------------------------

static FightOptions ByHand(std::function<TurnChoice(const BattleModel&)> ask)
{
	// With the automatic choice off, the turns of the player's side are decided by the given
	// function. The tests below let it change a few choices and leave the others to ChooseTurn.
	return { .autoType = eBattleAutoType::NONE, .ask = std::move(ask) };
}

/// The levels that a player has before each lesson of the story, who has fought each earlier one once and spent the gifts.
constexpr int kStoryLevels[3][6] = { { 1, 8, 10, 13, 17, 20 }, { 20, 24, 26, 27, 28, 30 }, { 32, 34, 36, 38, 40, 40 } };
/// Without a legend: whom the letters bring, and who is drawn most often.
constexpr std::array<int, 4> kFirstTeam{ kYoru, kRen, kMika, kMomo };

// Chapters and lessons count from 0 here and from 1 in the ids: Lesson(0, 0) is 101001 and
// Lesson(2, 5) is 103006.
static int Lesson(int chapter, int lesson) { return 101001 + chapter * 1000 + lesson; }

TEST_F(SampleBattles, TheGuidesFirstShowHitsEverybody)
{
	info.BattleOrder = { .BattleType = QUEST_TUTORIAL, .SelectStageTableId = 1 };
	const BattleSetup setup = MakeBattleSetup(info, info.GameConfig.Tutorial_Unit_TableIDList);
	for (uint64_t seed = 0; seed < 50; seed++)
	{
		BattleModel model(setup, seed);
		// The engine's steps are called one by one in the order a battle needs them, up to a
		// single action. The gauge is filled before TurnStart, so that the first ally has the
		// turn.
		model.NextRound();
		model.AddActiveUnit();
		model.BattleStart();
		model.SetTurnGauge(setup.allies[0].BattleUnitID, 20000);
		model.TurnStart();
		model.UnitActionBefore(eBattleAction::Skill_3);
		model.UnitAction();
		// Holds for each seed and each enemy; a single miss in 50 shows fails the test.
		for (const Fighter* enemy : model.Field().EnemyUnitList)
			ASSERT_LT(enemy->GetHP(), enemy->MaxHp) << enemy->TableId << ", seed " << seed;
	}
}

TEST_F(SampleBattles, TheFirstChapterGrowsHarderAndItsGuardianAsksForTraining)
{
	// Indexed by lesson. The first entry isn't read, since the first lesson is fought by two
	// pupils, above.
	constexpr int kUntrained[] = { 1, 1, 2, 3, 5, 6 };                                      // by what their battles gave alone
	EXPECT_GE(Play(Lesson(0, 0), Team({ kKai, kToru }, { 0, 1 })).winPercent, 90) << Log(); // before the first summons
	int before = 100;
	for (int lesson = 1; lesson < 6; lesson++)
	{
		const Results untrained = Play(Lesson(0, lesson), Team(kFirstTeam, { 0, kUntrained[lesson] }), 100);
		// The health left to an untrained team may stay equal from lesson to lesson but must not
		// rise. A hundred battles keep chance from upsetting the order.
		EXPECT_LE(untrained.health, before) << lesson << "\n" << Log();
		before = untrained.health;
		// The guardian in the last lesson turns the demand round: untrained teams must lose at
		// least half of their battles, while the trained team below still wins 90 percent.
		if (lesson < 5)
			EXPECT_GE(untrained.winPercent, 80) << lesson << "\n" << Log();
		else
			EXPECT_LE(untrained.winPercent, 50) << Log();
		EXPECT_GE(Play(Lesson(0, lesson), Team(kFirstTeam, { 0, kStoryLevels[0][lesson] })).winPercent, 90) << lesson << "\n"
																											<< Log();
	}
}

TEST_F(SampleBattles, TheSecondChapterIsWonByTrainingAndNotByLuck)
{
	constexpr std::array<int, 4> kDrawnWithLuck{ kAkane, kHana, kRen, kMika }, kByLetter{ kHana, kMika, kRen, kYoru },
		kUnlucky{ kMika, kRen, kNina, kMomo };
	// Each of the three teams must get through at the story's levels, and none may win the last
	// lesson more than 40 times in a hundred at level 10.
	for (const auto& team : { kDrawnWithLuck, kByLetter, kUnlucky })
	{
		for (int lesson = 0; lesson < 6; lesson++)
			EXPECT_GE(Play(Lesson(1, lesson), Team(team, { 0, kStoryLevels[1][lesson] })).winPercent, 65) << lesson << "\n"
																										  << Log();
		EXPECT_LE(Play(Lesson(1, 5), Team(team, { 0, 10 })).winPercent, 40) << Log(); // whom only their battles have taught
	}
}

TEST_F(SampleBattles, AStarForASmallTeamIsAQuestionOfWhomToTakeAlong)
{
	constexpr std::array<int, 4> kWithoutHealer{ kMika, kRen, kNina, kMomo };
	int lessons = 0;
	for (const StageRow& stage : info.GameTable->Stages)
	{
		const int limit = GetStarTeamLimit(stage);
		if (limit == 0)
			continue;
		// Counted so that the test can't pass by finding no stage with such a star.
		lessons++;
		const bool isLate = stage.ID > Lesson(2, 2); // when pupils have risen in grade
		const Pupil growth{ 0, isLate || limit == 2 ? 50 : 40, isLate ? 5 : 0 };
		for (const auto& four : { kFirstTeam, kWithoutHealer })
		{
			std::vector<int> stars; // of a hundred battles, by who comes along
			// Each number from 0 to 15 is a choice among the four, one bit for each place: 5 keeps
			// places 0 and 2. With a limit of 2 there are six such teams, with 3 there are four.
			// The limit must lie between 1 and 4, or no team is left to compare.
			for (unsigned chosen = 0; chosen < 16; chosen++)
			{
				if (std::popcount(chosen) != limit)
					continue;
				auto team = Team(four, growth);
				// Runs from the back, so that erasing a pupil doesn't move those still to be
				// looked at.
				for (size_t place = 4; place-- > 0;)
					if ((chosen >> place & 1) == 0)
						team.erase(team.begin() + static_cast<ptrdiff_t>(place));
				PrepareStage(stage.ID, team);
				const BattleSetup setup = MakeBattleSetup(info);
				int all = 0;
				for (uint64_t seed = 0; seed < 50; seed++)
				{
					BattleModel model(setup, seed);
					// A win with fewer stars counts for nothing here.
					all += FightBattle(model) == BattleWin && model.GetStars() == stage.StarMaxCnt;
				}
				// Fifty battles, doubled to a percentage.
				stars.push_back(all * 2);
			}
			EXPECT_GE(std::ranges::max(stars), 40) << stage.ID << " is out of reach\n" << Log();
			// The choice must matter: if the best team gets all stars in 60 of 100 battles, the
			// worst may do so in 30 at most.
			EXPECT_LE(std::ranges::min(stars), std::ranges::max(stars) / 2) << stage.ID << " is won by anybody\n" << Log();
		}
	}
	EXPECT_GT(lessons, 0);
}

TEST_F(SampleBattles, SuggestedPowerRisesThroughTheStory)
{
	// Follows NextStage from the first lesson until it names no stage, so the order is the
	// player's and not that of the table.
	int before = 0, levelBefore = 0;
	for (const StageRow* stage = info.GameTable->FindStage(Lesson(0, 0)); stage;
		 stage = info.GameTable->FindStage(stage->NextStage))
	{
		const int power = GetStageBattlePower(info, *stage);
		EXPECT_GT(power, before) << stage->ID;
		// After a boss the earlier power stays in force. The boss must exceed it, and so must the
		// next chapter's first lesson, but that lesson needn't exceed the boss.
		if (!GetStageTopMonsterList(info, *stage).front()->IsBoss) // who may be stronger than the next chapter's first enemies
			before = power;
		const int level = GetStageTopMonsterList(info, *stage).front()->Level; // which the list of lessons shows
		EXPECT_GT(level, levelBefore) << stage->ID;
		levelBefore = level;
	}
}

TEST_F(SampleBattles, SuggestedPowerMostlyWinsAndTwoThirdsOfItDoesNot)
{
	int stages = 0, atSuggested = 0;
	for (const StageRow& stage : info.GameTable->Stages)
		for (const int rules : { 0, 9 })
		{
			const bool isChallenge = stage.Type == QUEST_CHAL_CAM || stage.Type == QUEST_CHAL_DUN;
			const bool isStudied = stage.Type == QUEST_DISPOSITION && stage.Chapter == 1; // the other weekdays are alike
			const bool isPlain = stage.Type == QUEST_CAMPAIGN || stage.Type == QUEST_DUNGEON || stage.Type == QUEST_ARENA_TOWER;
			// Challenges are measured without rules and with nine, all others without rules only.
			// Of the modes that are neither plain nor challenges, just the first chapter of
			// QUEST_DISPOSITION is fought.
			if (!isChallenge && (rules > 0 || (!isPlain && !isStudied)))
				continue;
			info.BattleOrder.SelectChallengeMissionList = FirstRules(rules);
			const int suggested = GetStageBattlePower(info, stage, info.BattleOrder.SelectChallengeMissionList);
			const auto winPercent = [&](int power) {
				constexpr int kTeams = 40;
				// The same stage draws the same pupils for both powers, so the two results differ
				// by growth and not by who came along.
				random = Random(static_cast<uint64_t>(stage.ID)); // whatever is fought before
				int sum = 0;
				// Each of the 40 teams fights once, with seed 0, and gives 100 or 0; their mean is
				// the percentage.
				for (int team = 0; team < kTeams; team++)
					sum += Play(stage.ID, MixedTeam(stage.ID, power), 1).winPercent;
				return sum / kTeams;
			};
			if (suggested < 100'000) // or it takes cores
			{
				const int wins = winPercent(suggested);
				EXPECT_GE(wins, 50) << stage.ID << " with " << rules << " rules, " << suggested;
				atSuggested += wins;
				stages++;
			}
			// Or a single newcomer has it. In the tower elements decide more.
			if (suggested > 9'000 && stage.Type != QUEST_ARENA_TOWER)
			{
				// For a suggestion of 12,000 this fights at 8,000. Small suggestions are left out
				// because MixedTeam keeps at least one pupil, who may already be stronger than two
				// thirds.
				EXPECT_LT(winPercent(suggested * 2 / 3), 50) << stage.ID << " with " << rules << " rules, " << suggested;
			}
		}
	// Each stage may go down to 50 percent, but the average over all of them must reach 80.
	EXPECT_GE(atSuggested / stages, 80);
}

TEST_F(SampleBattles, ALessonLastsTenToTwentyFiveTurns)
{
	// The comparison becomes the first index: 1 in the first chapter and 0 in the others. The
	// sixth lesson, with the guardian, isn't measured in any of them.
	for (int chapter = 0; chapter < 3; chapter++)
		for (int lesson = chapter == 0; lesson < 5; lesson++) // two pupils fight the very first
		{
			const Pupil growth{ 0, kStoryLevels[chapter][lesson], chapter == 2 ? 5 : 0 };
			const Results results = Play(Lesson(chapter, lesson), Team(kFirstTeam, growth), 10);
			EXPECT_TRUE(results.winPercent >= 90 && results.turns >= 10 && results.turns <= 25)
				<< Lesson(chapter, lesson) << ": " << results.winPercent << "% won, in " << results.turns << " turns\n"
				<< Log();
		}
}

// Growth and attribute are tested apart: the same team climbs from at most 20 percent at level 20
// to at least 40 at level 30, while another team at level 30 stays at 10 or below.
TEST_F(SampleBattles, TheLastLessonNeedsGrowthAndTheRightAttribute)
{
	const std::array<int, 4> agile{ kYoru, kHana, kKai, kMomo };
	const Pupil grown{ 0, 35, 5, 2, 3 };
	EXPECT_LE(Play(103006, Team(agile, { 0, 20 })).winPercent, 20) << Log();
	EXPECT_GE(Play(103006, Team(agile, grown)).winPercent, 80) << Log();
	EXPECT_GE(Play(103006, Team(agile, { 0, 30 })).winPercent, 40) << Log();
	EXPECT_LE(Play(103006, Team({ kRen, kSylva, kToru, kMomo }, { 0, 30 })).winPercent, 10) << Log();
}

TEST_F(SampleBattles, TheThirdChapterRewardsWhoeverLooks)
{
	enum
	{
		kCaptain = 916, // spurs the others on
		kHost = 917,    // heals them
		kPorter = 919,  // strikes hard when left alone
		kYawner = 920   // sends whoever hits it to sleep, as long as it yawns
	};
	// The yawner is to be avoided while it is strengthened, the others while they sleep.
	const auto isLeftAlone = [](const Fighter& unit) {
		return unit.BuffMgr.HasBuff(unit.TableId == kYawner ? eBuffType::Strengthen : eBuffType::Sleep);
	};
	const auto look = [&](const BattleModel& model) {
		const BattleField& field = model.Field();
		// Tuples compare from the left and false comes before true, so the smallest rank is the
		// best target: first whoever needn't be left alone, then the urgent three, then the lowest
		// HP. A sleeping host with 100 HP thus comes after a common enemy who is awake with 900.
		const auto rank = [&](const Fighter& unit) {
			const bool isUrgent = unit.TableId == kCaptain || unit.TableId == kHost || unit.TableId == kPorter;
			return std::tuple(isLeftAlone(unit), !isUrgent, unit.GetHP());
		};
		const Fighter* target = nullptr;
		for (const Fighter* unit : field.ActiveUnitList)
			if (!unit->IsPlayer() && unit->IsAlive() && (!target || rank(*unit) < rank(*target)))
				target = unit;
		return ChooseTurn(field, *field.CurrentUnit, eBattleAutoType::FULL, target);
	};
	for (int lesson = 0; lesson < 5; lesson++)
	{
		const int stageId = Lesson(2, lesson);
		// The power is chosen so that the automatic team wins often but not always, which leaves
		// room for a careful player to gain stars.
		const auto [careful, automatic] = Compare(stageId, ClosePower(stageId), 160, ByHand(look), {});
		EXPECT_GT(careful.stars, automatic.stars + 5) << stageId << "\n" << Log();
	}
}

TEST_F(SampleBattles, TheHeadDummyFallsToWhoeverTurnsToTheOthersWhileItCounters)
{
	constexpr int kHeadDummy = 102006;
	const auto dodge = [](const BattleModel& model) {
		const BattleField& field = model.Field();
		const Fighter *guardian = nullptr, *other = nullptr;
		// Sorts the living enemies into the guardian and one other; of several others the last in
		// the list remains.
		for (const Fighter* unit : field.ActiveUnitList)
			if (!unit->IsPlayer() && unit->IsAlive())
				(unit->IsBoss ? guardian : other) = unit;
		// Asks for both, so once the guardian stands alone it is attacked even while it counters.
		// It also makes sure that other can be used below.
		const bool isCountering = guardian && other && guardian->BuffMgr.HasBuff({ eBuffType::CountAttack });
		const TurnChoice choice = ChooseTurn(field, *field.CurrentUnit, eBattleAutoType::FULL, isCountering ? other : guardian);
		const bool hitsAll = choice.kind == eTurnChoice::Act &&
			field.CurrentUnit->GetActionCursorType(choice.action) == eActionCursorType::Cursor_EnemyAll;
		// A skill that hits all enemies would strike the guardian whatever the target, so it gives
		// way to the first skill, aimed at the other.
		return isCountering && hitsAll ? TurnChoice{ eTurnChoice::Act, eBattleAction::Skill_1, other->BattleUnitID } : choice;
	};
	const auto [careful, automatic] = Compare(kHeadDummy, ClosePower(kHeadDummy) * 9 / 10, 200, ByHand(dodge), {});
	EXPECT_GT(careful.wins, automatic.wins + 5) << Log();
}

TEST_F(SampleBattles, ItPaysToWhisperWhileTheCatalogueListens)
{
	constexpr int kCatalogue = 104006;
	const auto whisper = [](const BattleModel& model) {
		const BattleField& field = model.Field();
		// While a boss carries AccUp, each pupil keeps to the first skill; otherwise both sides of
		// the comparison choose alike.
		const bool isListening = std::ranges::any_of(field.ActiveUnitList,
			[](const Fighter* unit) { return unit->IsBoss && unit->BuffMgr.HasBuff({ eBuffType::AccUp }); });
		return isListening ? TurnChoice{ eTurnChoice::Act, eBattleAction::Skill_1 }
						   : ChooseTurn(field, *field.CurrentUnit, eBattleAutoType::FULL, nullptr);
	};
	const auto [quiet, loud] = Compare(kCatalogue, ClosePower(kCatalogue) * 9 / 10, 120, ByHand(whisper), {});
	EXPECT_GT(quiet.wins, loud.wins + 5) << Log();
}

TEST_F(SampleBattles, TheStoveFallsToWhoeverTurnsToHerHelpersFirst)
{
	constexpr int kStove = 105006;
	const auto aimingAt = [](bool helpersFirst) {
		return [=](const BattleModel& model) {
			const BattleField& field = model.Field();
			const Fighter* target = nullptr;
			// The first living enemy is taken, and after that each one of the wanted kind replaces
			// it. With helpersFirst a helper wins over the stove, and the stove is aimed at once
			// no helper is left; without it the stove always wins.
			for (const Fighter* unit : field.ActiveUnitList)
				if (!unit->IsPlayer() && unit->IsAlive() && (!target || unit->IsBoss != helpersFirst))
					target = unit;
			return ChooseTurn(field, *field.CurrentUnit, eBattleAutoType::FULL, target);
		};
	};
	const auto [patient, hasty] =
		Compare(kStove, ClosePower(kStove) * 9 / 10, 80, ByHand(aimingAt(true)), ByHand(aimingAt(false)));
	EXPECT_GT(patient.wins, hasty.wins + 5) << Log();
}

TEST_F(SampleBattles, TheClubsGuardiansAreEquallyHardAndEachHasAnElementOfItsOwn)
{
	const auto raids = info.GameTable->FindAllStage([](const StageRow& row) { return row.Type == QUEST_SCHOOL_RAID; });
	// A set keeps equal elements once, so it is as large as the number of raids only if no two
	// guardians share one.
	std::set<eUnitAttributeType> elements;
	for (const StageRow* raid : raids)
		elements.insert(
			info.GameTable->FindBoss(info.GameTable->FindAllStageMonster(raid->ID).front()->MonsterID)->AttributeType);
	EXPECT_EQ(elements.size(), raids.size());

	for (const Pupil growth : { Pupil{ 0, 25, 4, 1 }, Pupil{ 0, 45, 5, 2, 3 }, Pupil{ 0, 60, 6, 3, 4 } })
	{
		std::map<int, float> damage;
		std::vector<int> pupils(std::begin(kPupils), std::end(kPupils));
		for (uint64_t seed = 0; seed < 100; seed++)
		{
			// Shuffled once for each seed and not for each raid, so all guardians face the same
			// teams.
			random.Shuffle(pupils);
			for (const StageRow* raid : raids)
			{
				PrepareStage(raid->ID, Team({ pupils[0], pupils[1], pupils[2], pupils[3] }, growth));
				BattleModel model(MakeBattleSetup(info), seed);
				FightBattle(model);
				damage[raid->ID] += static_cast<float>(model.Field().RaidTotalDamage);
			}
		}
		// Measured against the first raid, whose own ratio is 1. Each may lie between 0.8 and 1.2.
		for (const StageRow* raid : raids)
			EXPECT_NEAR(damage[raid->ID] / damage[raids.front()->ID], 1, 0.2f) << raid->ID << " at level " << growth.level;
	}
}

TEST_F(SampleBattles, ItPaysToTakeOtherPupilsToEachOfTheClubsGuardians)
{
	const auto raids = info.GameTable->FindAllStage([](const StageRow& row) { return row.Type == QUEST_SCHOOL_RAID; });
	for (const StageRow* raid : raids)
	{
		// Each guardian is fought by the pairs advised for all of them, and the pair advised for
		// itself must do the most damage. The other two members and the growth stay the same, so
		// the pair makes the difference.
		std::map<int, int> damage; // by the guardian for whom the pupils are advised
		for (const StageRow* other : raids)
		{
			const std::vector<int> advised = GetRecommendedIds(MakeStagePlan(info, other->ID).recommended, eRecType::Unit);
			ASSERT_EQ(advised.size(), 2u);
			PrepareStage(raid->ID, Team({ advised[0], advised[1], kLumi, kToru }, { 0, 45, 5, 2, 3 }));
			const BattleSetup setup = MakeBattleSetup(info);
			for (uint64_t seed = 0; seed < 40; seed++)
			{
				BattleModel model(setup, seed);
				FightBattle(model);
				// Divided before it is added, so the sum is an average over the 40 battles that
				// never grows beyond one battle's size.
				damage[other->ID] += model.Field().RaidTotalDamage / 40;
			}
		}
		const auto best = std::ranges::max_element(damage, {}, [](const auto& entry) { return entry.second; });
		EXPECT_EQ(best->first, raid->ID) << best->second << " instead of " << damage[raid->ID];
	}
}

TEST_F(SampleBattles, NoPupilIsUselessAndNoneIsAMust)
{
	std::map<int, int> wins, battles;
	std::vector<int> pupils(std::begin(kPupils), std::end(kPupils));
	const Pupil grown{ 0, 60, 6, 5, 5 };
	for (uint64_t seed = 0; seed < 400; seed++)
	{
		// The first eight fight and the others rest, so nobody meets himself. In 400 battles each
		// pupil comes to about 200.
		random.Shuffle(pupils);
		PrepareArena(Team({ pupils[0], pupils[1], pupils[2], pupils[3] }, grown),
			Team({ pupils[4], pupils[5], pupils[6], pupils[7] }, grown));
		BattleModel model(MakeBattleSetup(info), seed);
		const bool hasWon = FightBattle(model) == BattleWin;
		for (size_t place = 0; place < 8; place++)
		{
			// Places 0 to 3 are credited when the first team wins, places 4 to 7 when it doesn't,
			// so a battle without a verdict would count for the second team.
			wins[pupils[place]] += hasWon == (place < 4);
			battles[pupils[place]]++;
		}
	}
	// Each pupil's share of wins must lie between 35 and 65 percent.
	for (const int pupil : kPupils)
		EXPECT_NEAR(wins[pupil] * 100 / battles[pupil], 50, 15) << "Pupil " << pupil;
}
