// The sample game, played: every stage ends, replays hold, and what docs/sample-game.md says of the balance stays true.
#include "game/battle/model/BattleLog.h"
#include "game/rules/BattleRules.h"
#include "tests/support/model/BattleGame.h"

#include <gtest/gtest.h>

#include <set>

using enum eBattleEndFlag;
using enum eBattleType;

enum
{
	kKai = 1,
	kMomo = 2,
	kToru = 3,
	kAkane = 7,
	kHana = 12,
	kRen = 13,
	kMika = 15,
	kSylva = 18,
	kLumi = 19,
	kGin = 21,
	kNoir = 49,
	kYoru = 54
};
constexpr int kPupils[] = { kKai, kMomo, kToru, kAkane, kHana, kRen, kMika, kSylva, kLumi, kGin, kNoir, kYoru };

struct SampleBattles : testing::Test, BattleGame
{
	SampleBattles() { LoadSample(); }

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

	struct Results
	{
		int winPercent;
		int turns; // on average
	};
	/// Of the battle that is prepared.
	Results Play(int battles = 20)
	{
		const BattleSetup setup = MakeBattleSetup(info);
		int wins = 0, turns = 0;
		for (int seed = 0; seed < battles; seed++)
		{
			BattleModel model(setup, static_cast<uint64_t>(seed));
			wins += FightBattle(model) == BattleWin;
			turns += model.Field().BattleTurn;
		}
		return { wins * 100 / battles, turns / battles };
	}
	Results Play(int stageId, const std::vector<Pupil>& team, int battles = 20)
	{
		PrepareStage(stageId, team);
		return Play(battles);
	}
	std::string Log() { return DescribeBattle(MakeBattleSetup(info), 0); }

	/// The verdict, and all hits in the order applied.
	static std::pair<eBattleEndFlag, std::vector<QuestUnitActionData>> Blows(BattleModel& model)
	{
		std::vector<QuestUnitActionData> blows;
		const eBattleEndFlag end = FightBattle(model, { .onStep = [&](eBOCheckTimingType, const BattleStep& step) {
			for (const AppliedGroup& group : step.groups)
				for (const AppliedRecord& hit : group.hits)
					blows.push_back(hit.record);
		} });
		return { end, blows };
	}
};

TEST_F(SampleBattles, EveryStageIsFoughtToItsEnd)
{
	info.SelectChallengeMissionList = { 1, 4 };
	for (size_t next = 0; const StageRow& stage : info.GameTable->Stages)
		for (const Pupil growth : { Pupil{ 0, 10 }, Pupil{ 0, 60, 6, 5, 5 } })
		{
			const auto pupil = [&](size_t offset) { return kPupils[(next + offset) % std::size(kPupils)]; };
			PrepareStage(stage.ID, Team({ pupil(0), pupil(1), pupil(5), pupil(7) }, growth));
			info.SkillPreviewTIDList = { pupil(0), pupil(1) };
			next++;
			BattleModel model(MakeBattleSetup(info), next);
			// The preview goes on until the player leaves it.
			const FightOptions options{ .maxTurns = stage.Type == QUEST_PREVIEW ? 30 : 400 };
			const bool hasEnded = FightBattle(model, options) != NONE;
			ASSERT_EQ(hasEnded, stage.Type != QUEST_PREVIEW) << "Stage " << stage.ID << "\n" << DescribeBattle(MakeBattleSetup(info), next, options);
			if (stage.Type == QUEST_PREVIEW)
				for (const Fighter* unit : model.Field().ActiveUnitList)
				{
					EXPECT_EQ(unit->GetHP(), unit->MaxHp);
				}
		}
}

TEST_F(SampleBattles, AReplayShowsTheSameBlowsAndVerdict)
{
	const auto team = Team({ kAkane, kGin, kLumi, kSylva }, { 0, 45, 5, 3 });
	for (uint64_t seed = 0; seed < 12; seed++)
	{
		info.IsReplay = false;
		const bool isArena = seed % 2 == 0;
		if (isArena)
			PrepareArena(team, Team({ kToru, kKai, kNoir, kYoru }, { 0, 45, 5, 3 }));
		else
			PrepareStage(seed % 4 == 1 ? 501040 : 102006, team); // the latter has several rounds
		BattleModel live(MakeBattleSetup(info), seed);
		const auto expected = Blows(live);

		ReplayData recorded = live.GetTowerReplay();
		recorded.ArenaBeforeTier = info.ArenaInfoData.Tier;
		recorded.EnemyUnitInfo = *info.ArenaInfoData.MatchTeamInfo;
		info.ArenaReplayData = info.TowerReplayData = ReplayData::FromBytes(info, recorded.ToBytes());
		info.BattleType = isArena ? QUEST_ARENA_BATTLE : QUEST_ARENA_TOWER;
		info.IsReplay = true;
		BattleModel watched(MakeBattleSetup(info), 999);
		EXPECT_TRUE(Blows(watched) == expected) << seed << "\n" << Log();
		EXPECT_EQ(watched.Field().BattleTurn, live.Field().BattleTurn);
		for (const Fighter* unit : live.Field().ActiveUnitList)
			EXPECT_EQ(watched.FindFighter(unit->BattleUnitID)->IsDead, unit->IsDead) << seed << "\n" << Log();

		info.TowerReplayData->listBattleActionData.resize(seed);
		BattleModel cutShort(MakeBattleSetup(info), 0);
		EXPECT_EQ(FightBattle(cutShort), NONE);
	}
}

TEST_F(SampleBattles, ThePupilsUseTheirTricks)
{
	std::set<std::string> seen;
	const auto watch = [&](eBOCheckTimingType, const BattleStep& step) {
		seen.insert("join " + std::string(EnumName(step.joinType)));
		for (const AppliedGroup& group : step.groups)
		{
			if (group.hits.empty())
				continue;
			if (group.data.GroupID > 0 && !group.data.bIsJoin)
				seen.insert(group.data.CurActionUnitID == step.groups[0].data.CurActionUnitID ? "triggered skill" : "counter");
			seen.emplace(EnumName(group.data.BattleAction));
			for (const AppliedRecord& hit : group.hits)
			{
				const QuestUnitActionData& record = hit.record;
				seen.emplace(EnumName(record.ActionType));
				const bool isBlow = IsDamageActionData(record.ActionType, false);
				if (isBlow && (record.AtkTypeBitFlag() >> static_cast<int>(eBattleActionDmgType::AddAttack) & 1))
					seen.insert("extra attack");
				if (isBlow && record.ActionID > 3 && record.ReceiverID != group.data.MainTargetID)
					seen.insert("changed target");
			}
		}
	};
	for (uint64_t seed = 0; seed < 15; seed++)
	{
		const int* four = kPupils + seed % 3 * 4;
		PrepareStage(103005, Team({ four[0], four[1], four[2], four[3] }, { 0, 40, 5 }));
		BattleModel model(MakeBattleSetup(info), seed);
		FightBattle(model, { .onStep = watch });
	}
	for (const char* trick : { "join ActionAfter", "join ActionLast", "join Action", "triggered skill", "counter", "extra attack",
			 "changed target", "AllyProtected", "ReflectDamage", "Skill_Relation" })
		EXPECT_TRUE(seen.contains(trick)) << trick;
}

// TUNING
TEST_F(SampleBattles, Tune)
{
	const int lv[] = { 1, 4, 7, 9, 11, 13, 16, 19, 22, 25, 28, 30, 32, 34, 36, 38, 40, 40 };
	for (int i = 0; i < 18; i++)
	{
		const int stage = 101001 + i / 6 * 1000 + i % 6;
		printf("%d", stage);
		const int l = lv[i], g = l > 30 ? 4 : 0;
		for (auto team : { Team({ 1, 3, 0, 0 }, { 0, l, g }), Team({ 1, 3, 2, 18 }, { 0, l, g }), Team({ 1, 3, 13, 2 }, { 0, l, g }), Team({ 7, 3, 13, 2 }, { 0, l }),
				 Team({ 7, 21, 54, 2 }, { 0, l }), Team({ 1, 3, 13, 2 }, { 0, 50, 5, 2, 3 }) })
		{
			auto r = Play(stage, team);
			printf("  %3d%% %3dt", r.winPercent, r.turns);
		}
		puts("");
	}
	for (int level : { 40, 45, 50 })
	{
		for (auto ids : { std::array{ 54, 12, 1, 2 }, std::array{ 13, 18, 3, 2 }, std::array{ 7, 21, 15, 2 }, std::array{ 49, 19, 3, 2 } })
		{
			auto r = Play(103006, Team(ids, { 0, level, 5, 2, 3 }));
			printf("  %3d%% %3dt", r.winPercent, r.turns);
		}
		printf(" last at %d\n", level);
	}
	for (int stage : { 900001, 1000001, 1000002, 1, 501001, 501010, 501020, 501030, 501040, 501050, 603001, 701003, 301004 })
	{
		printf("%d", stage);
		for (Pupil growth : { Pupil{ 0, 10 }, Pupil{ 0, 30 }, Pupil{ 0, 50, 5, 3, 3 }, Pupil{ 0, 60, 6, 5, 5 } })
		{
			auto r = Play(stage, Team({ 7, 3, 13, 2 }, growth), 10);
			BattleModel m(MakeBattleSetup(info), 1);
			FightBattle(m);
			printf("  %3d%% %3dt %7d", r.winPercent, r.turns, m.Field().RaidTotalDamage);
		}
		puts("");
	}
	std::map<int, std::pair<int, int>> score;
	int turns = 0;
	for (int n = 0; n < 600; n++)
	{
		std::vector<int> p(std::begin(kPupils), std::end(kPupils));
		random.Shuffle(p);
		PrepareArena(Team({ p[0], p[1], p[2], p[3] }, { 0, 60, 6, 5, 5 }), Team({ p[4], p[5], p[6], p[7] }, { 0, 60, 6, 5, 5 }));
		BattleModel m(MakeBattleSetup(info), n);
		bool won = FightBattle(m) == BattleWin;
		turns += m.Field().BattleTurn;
		for (int i = 0; i < 8; i++)
			score[p[i]].first += won == (i < 4), score[p[i]].second++;
	}
	for (auto [id, s] : score)
		printf("%d:%d%% ", id, s.first * 100 / s.second);
	printf("turns %d\n", turns / 600);
}
