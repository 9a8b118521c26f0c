/*
 * Fights small battles on hand-made tables and checks set-up, choices, turns, rounds, replays and
 * stars. The fixture fills the tables, Prepare adds a stage and a deck, MakeBattleSetup turns info
 * into a set-up and BattleModel plays it. A test either steps through the phases with Open,
 * TurnStart and Act or leaves the whole fight to FightBattle. As info shares the tables, rows
 * added or settings changed during a test show in the next set-up made. Pupils have battle ids
 * from 5001 in a stage.
 */
#include "game/battle/model/BattleLog.h"
#include "tests/support/Errors.h"
#include "tests/support/model/BattleGame.h"

#include <gtest/gtest.h>

using enum eBattleAction;
using enum eBattleType;

/// Pupils 1 to 4 have speeds 140 to 110, an attack, two stronger ones and a revival; unit 9 is a slow monster. Nobody has
/// defence or luck, and at grade 6, level 60 the stats are the row's.
struct SmallBattle : testing::Test, BattleGame
{
	// Handles for writing; info points to the same objects, so rows added here reach it at once.
	std::shared_ptr<GameTable> tables = std::make_shared<GameTable>();
	std::shared_ptr<GameClientTable> client = std::make_shared<GameClientTable>();

	SmallBattle()
	{
		info.GameTable = tables;
		info.GameClientTable = client;
		BattleConfig& config = info.BattleConfig;
		// Equal bounds take the dice out of the damage. With attack 100 and no defence, a skill of
		// 300 per cent then deals 300.
		config.MinDmgRndRatio = config.MaxDmgRndRatio = 1;
		config.DpEqualStat = config.DpNotEqualStat = config.Attr_NotEqual_All_Stats = 0;
		config.RelationGaugeBOList = { 8 };
		// Skill 1 is free to use, while 2 and 3 cool down for three turns. They deal 100, 200 and
		// 300 per cent of the attack.
		for (int id = 1; id <= 3; id++)
			AddSkill(id, "eBOFunc_Attack", "eBOTarget_Enemy", static_cast<float>(id * 100), id == 1 ? 0 : 3);
		AddSkill(4, "eBOFunc_Resurrection", "eBOTarget_AllyDead", 50, 3);
		AddSkill(5, "eBOFunc_Attack", "eBOTarget_Enemy/all", 100, 0, 2);
		tables->BattleOptions.Add({ 7, "eBOTiming_CalcStat", "eBOFunc_HpRate", "eBOTarget_Self", "", "", 0, 0, 0, 0, 50 });
		tables->BattleOptions.Add(
			{ 8, "eBOTiming_PostActionAfter", "eBOFunc_RelationGaugeUp", "eBOTarget_Self", "", "", 1, 0, 0, 0, 50 });
		for (int id = 1; id <= 4; id++)
			AddUnit(id, 150 - id * 10, { 1, 2, 3, 4 });
		AddUnit(6, 100, { 1, 5, 3, 0 }); // its second skill needs two evolutions
		AddUnit(9, 50, { 1 });
		// The set-up test expects its fighter to carry TableId 12, the number in Icon, and not the
		// row's 301.
		tables->Bosss.Add({ .ID = 301,
			.Icon = "boss_0012",
			.ClassType = eClassType::Class_DEF,
			.HP = 300,
			.ATK = 1,
			.SPD = 100,
			.SkillID1 = 1,
			.SkillID2 = 2 });
		// The ban test depends on this tier: a minimum of 21 lies just above it.
		tables->ArenaPvPs.Add({ .TierID = 20 });
		tables->TacticsRewards.Add({ .RwdRank = 1, .BossHP = 250 });
		tables->TacticsRewards.Add({ .RwdRank = 2, .BossHP = 5000 });
		client->SchoolRaidBossLvs.Add({ 1, 0, 0 });
	}

	// Makes an option and a skill with the same id, linked by BOList. The two steps in SkillLevel
	// each take a turn off, so level 3 shortens a cool time of 3 to 1.
	void AddSkill(int id, const char* function, const char* target, float value, int coolTime, int evolution = 0)
	{
		tables->BattleOptions.Add({ id, "eBOTiming_Action", function, target, "", "", 0, 0, 0, 0, value });
		tables->UnitSkills.Add({ .ID = id,
			.Turn = coolTime,
			.SkillAtkCnt = 1,
			.SkillLevel = "t:1/t:1",
			.DmgBase = "atk",
			.BOList = std::to_string(id),
			.NeedEvolLv = evolution });
	}
	// Attribute and class follow from the id, and the target test counts on them: units 3 and 6
	// are attackers, unit 4 a defender, and unit 1's attribute 2 meets attribute 3 on unit 6.
	void AddUnit(int id, int speed, std::array<int, 4> skills)
	{
		tables->Units.Add({ .ID = id,
			.Rarity = eRarityType::Rarity_Legend,
			.AttributeType = eUnitAttributeType(id % 4 + 1),
			.ClassType = eClassType(id % 3 + 1),
			.HP = 1000,
			.ATK = 100,
			.SPD = speed,
			.SkillID1 = skills[0],
			.SkillID2 = skills[1],
			.SkillID3 = skills[2],
			.SkillID4 = skills[3] });
	}
	// An id of 0 stays in the team and stands for an empty slot.
	static std::vector<Pupil> Team(std::initializer_list<int> ids)
	{
		std::vector<Pupil> team;
		for (const int id : ids)
			team.push_back({ id, 60, 6 });
		return team;
	}
	/// Stage 1. Enemies are Unit rows or the boss, and their battle ids are -101, -102, -201 and so on.
	DeckData& Prepare(
		std::initializer_list<int> team, std::vector<std::vector<int>> waves, StageRow stage = { .Type = QUEST_CAMPAIGN })
	{
		stage.ID = 1;
		stage.Round = static_cast<int>(waves.size());
		stage.MaxNum = 4;
		tables->Stages.Add(stage);
		// Keys restart with each round at 101, 201 and so on, and the battle id is the negative
		// key. Ids above 300 are bosses.
		for (int round = 1; round <= stage.Round; round++)
			for (int key = round * 100; const int id : waves[static_cast<size_t>(round - 1)])
				tables->StageMonsters.Add({ .StageID = 1,
					.MonKeyID = ++key,
					.Round = round,
					.MonsterID = id,
					.IsBoss = id > 300,
					.Grade = 6,
					.Level = 60 });
		return PrepareStage(1, Team(team));
	}
	// The order for a battle's first round. It stops before TurnStart, which a test calls itself,
	// and later rounds leave out BattleStart.
	static void Open(BattleModel& model)
	{
		model.NextRound();
		model.AddActiveUnit();
		model.BattleStart();
		model.RoundStart();
	}
	// One turn from the commit to its end; TurnStart must have run. The step returned is
	// TurnEnd's, whose endFlag tells how the battle goes on.
	static BattleStep Act(BattleModel& model, eBattleAction action, int64_t pick = 0)
	{
		model.UnitActionBefore(action, pick);
		model.UnitAction();
		model.UnitActionAfter();
		return model.TurnEnd();
	}
	/// Tests bend fighters where the game would need a skill for it.
	static Fighter& Bend(const BattleModel& model, int64_t id) { return const_cast<Fighter&>(*model.FindFighter(id)); }
};

// Setting up ----------------------------------------------------------------------------------------------------------

TEST_F(SmallBattle, EmptySlotsAndLockedSkillsShiftNothing)
{
	Prepare({ 0, 6, 0, 1 }, { { 9, 9 }, { 301 } });
	info.UnitList[0]->SKillList[2].Level = 3;
	const BattleSetup setup = MakeBattleSetup(info);
	ASSERT_EQ(setup.allies.size(), 2u);
	// Unit 1 keeps deck position 3 but moves up to index 1, as the empty slots are left out.
	EXPECT_EQ(std::pair(setup.allies[1].DeckPos, setup.allies[1].PosIndex), std::pair(3, 1));
	const Fighter& young = setup.allies[0];
	EXPECT_EQ(young.GetUnitSkillParameter(Skill_3)->Skill_ID, 3);
	EXPECT_EQ(young.GetUnitSkillParameter(Skill_3)->Skill_CoolTime, 1) << "two levels take a turn off each";
	// Slot 2 holds skill 5, which needs two evolutions, so the unit falls back on skill 1 there.
	// Slot 3 must not move up.
	EXPECT_EQ(young.GetUnitSkillParameter(Skill_2)->Skill_ID, 1);
	// The boss is alone in the second wave, and PosIndex counts from 0 again in each wave.
	EXPECT_EQ(std::tuple(setup.enemies[2].TableId, setup.enemies[2].PosIndex, setup.enemies[2].MaxHp), std::tuple(12, 0, 300));
}

TEST_F(SmallBattle, ChallengeMissionsAreSelectedButImposedInTheTower)
{
	client->ChallengeMissions.Add({ .Group = 5, .SlotIdx = 1, .AddBOListEnemy = "7" });
	client->ChallengeMissions.Add({ .Group = 5, .SlotIdx = 2, .AddBOListAlly = "7", .SkillSlot = 2, .SkillID = 3 });
	Prepare({ 1 }, { { 9 }, { 301 } }, { .Type = QUEST_CHAL_CAM, .StarType = eStarType::PURPLE_STAR, .StarGroupID = 5 });
	info.BattleOrder.SelectChallengeMissionList = { 1 };
	// Builds a new model each time, because the battle type is read when the set-up is made.
	const auto outcome = [&] {
		BattleModel model(MakeBattleSetup(info), 1);
		Open(model);
		const Fighter& boss = *model.FindFighter(-201);
		return std::tuple(
			model.FindFighter(5001)->MaxHp, boss.MaxHp, boss.GetUnitSkillParameter(Skill_2)->Skill_ID, model.GetStars());
	};
	// Option 7 adds half the HP. Only mission 1 is selected, so the boss rises from 300 to 450
	// while the pupil stays at 1000. In the tower mission 2 holds as well: the pupil gets 1500 and
	// the boss skill 3 in its second slot.
	EXPECT_EQ(outcome(), std::tuple(1000, 450, 2, 1));
	info.BattleOrder.BattleType = QUEST_ARENA_TOWER;
	EXPECT_EQ(outcome(), std::tuple(1500, 450, 3, 1));
}

TEST_F(SmallBattle, TheArenaBansUnitsOnBothSides)
{
	PrepareArena(Team({ 1, 2 }), Team({ 2 }));
	info.ServerData.BanUnitIDList = { 2 };
	BattleModel model(MakeBattleSetup(info), 1);
	EXPECT_EQ(model.Setup().allies.size(), 1u);
	// The opponent's whole team is banned, so the battle is won on its first turn.
	EXPECT_EQ(FightBattle(model), eBattleEndFlag::BattleWin);
	EXPECT_EQ(model.Field().BattleTurn, 1);

	info.GameConfig.ArenaBanUnitTierMin = 21;
	EXPECT_EQ(MakeBattleSetup(info).enemies.size(), 1u);
}

TEST_F(SmallBattle, TheModeChoosesTheEnemies)
{
	Prepare({ 1 }, { { 9, 301 } }, { .Type = QUEST_SCHOOL_RAID });
	tables->StageMonsters.Add(
		{ .StageID = 1, .IsRoguelite = 1, .MonKeyID = 150, .Round = 1, .MonsterID = 9, .Grade = 6, .Level = 60 });
	info.BattleConfig.SchoolRaidBossHP = 7777;
	const BattleSetup raid = MakeBattleSetup(info);
	// The raid takes the roguelite row along with the two ordinary ones, and the boss's HP comes
	// from the config instead of its row. The roguelite mode takes that one row alone.
	ASSERT_EQ(raid.enemies.size(), 3u);
	EXPECT_EQ(std::pair(raid.enemies[1].UnitType, raid.enemies[1].MaxHp), std::pair(eBattleUnitType::RaidBoss, 7777));

	info.BattleOrder.BattleType = QUEST_ROGUELITE;
	const BattleSetup roguelite = MakeBattleSetup(info);
	ASSERT_EQ(roguelite.enemies.size(), 1u);
	EXPECT_EQ(roguelite.enemies[0].BattleUnitID, -150);
	EXPECT_EQ(roguelite.enemies[0].PosIndex, 0);
}

TEST_F(SmallBattle, BrokenSetupsEndWithAnError)
{
	// Errors have to be announced before the call that raises them.
	ExpectError("no Unit row 77");
	ExpectError("team is empty");
	Prepare({}, { { 9, 77 } });
	BattleModel alone(MakeBattleSetup(info), 1);
	EXPECT_FALSE(alone.Setup().IsPlayable());
	EXPECT_EQ(FightBattle(alone), eBattleEndFlag::BattleLose);

	ExpectError("no Stage row 2");
	ExpectError("nobody is left");
	info.BattleOrder.SelectStageTableId = 2;
	BattleModel nowhere(MakeBattleSetup(info), 1);
	EXPECT_EQ(FightBattle(nowhere), eBattleEndFlag::BattleLose);
}

// Choosing ------------------------------------------------------------------------------------------------------------

TEST_F(SmallBattle, WhoChoosesWhat)
{
	using enum eBattleAutoType;
	using enum eTurnChoice;
	Prepare({ 1, 2 }, { { 9 } });
	// The returned lambda captures by value, since it is called long after type and caster have
	// gone out of scope.
	const auto buff = [](eBuffType type, int64_t caster = -101) {
		return [=](Fighter& unit, Fighter&) { unit.BuffMgr.AddBuff({ .buffType = type, .casterID = caster }); };
	};
	const auto settings = [](UnitAutoSkillData setting) {
		return [=](Fighter& unit, Fighter&) { unit.SetUnitAutoSkillData(setting, {}, {}); };
	};
	const auto nothing = [](Fighter&, Fighter&) {};
	// FULL takes the highest ready skill, but skips the revival while nobody needs it. The true at
	// index 2 takes Skill_3 out, which leaves Skill_2. Sleep, confusion and provocation decide
	// even in a battle by hand, the last just as long as the provoker, here unit 55, is in the
	// field.
	const struct
	{
		const char* name;
		eBattleAutoType autoType;
		std::function<void(Fighter& unit, Fighter& ally)> prepare;
		TurnChoice expected;
	} cases[] = {
		{ "by hand", eBattleAutoType::NONE, nothing, { Ask } },
		{ "semi saves its skills", SEMI, nothing, { Act, Skill_1, -101 } },
		{ "the highest skill, but no revival", FULL, nothing, { Act, Skill_3, -101 } },
		{ "a revival when needed", FULL, [](Fighter&, Fighter& ally) { ally.SetHP(0); }, { Act, Skill_4, 0 } },
		{ "cooling down", FULL, [](Fighter& unit, Fighter&) { unit.SkillParList[2].Skill_Cur_CoolTime = 1; },
			{ Act, Skill_2, -101 } },
		{ "switched off", FULL, settings({ .SkillEnableList = { false, false, true } }), { Act, Skill_2, -101 } },
		{ "preferred", FULL, settings({ .FirstSkillNum = 2 }), { Act, Skill_2, -101 } },
		{ "the opening skill comes first", FULL, settings({ .RoundStartSkillNum = 1, .FirstSkillNum = 2 }),
			{ Act, Skill_1, -101 } },
		{ "shocked", FULL, buff(eBuffType::ElecShock), { Act, Skill_1, -101 } },
		{ "asleep", eBattleAutoType::NONE, buff(eBuffType::Sleep), { Pass } },
		{ "confused", eBattleAutoType::NONE, buff(eBuffType::Confuse), { Act, Skill_1, 0 } },
		{ "provoked", eBattleAutoType::NONE, buff(eBuffType::Provocation), { Act, Skill_1, -101 } },
		{ "the provoker has gone", eBattleAutoType::NONE, buff(eBuffType::Provocation, 55), { Ask } },
	};
	for (const auto& c : cases)
	{
		BattleModel model(MakeBattleSetup(info), 1);
		Open(model);
		// The turn goes to 5001, the fastest. prepare comes afterwards, so that Choose meets its
		// buffs as they were added.
		model.TurnStart();
		c.prepare(Bend(model, 5001), Bend(model, 5002));
		EXPECT_EQ(model.Choose(c.autoType), c.expected) << c.name;
	}
}

TEST_F(SmallBattle, TargetsFollowFocusAndPreferences)
{
	using enum eAutoBattleTargetType;
	Prepare({ 1 }, { { 3, 6, 4, 301 } }); // two attackers and two defenders
	tables->UnitAttributes.Add({ eUnitAttributeType(2), eUnitAttributeType(3), 1.15f, 1 });
	const struct
	{
		// Of the attackers -102 has 999 HP against 1000; of the defenders -103 has 1000 against
		// the boss's 300. No enemy is a supporter, so the second wish decides. -101 leads the
		// gauge with speed 120. A focus beats both wishes.
		eAutoBattleTargetType first, second;
		int64_t focus, expected;
	} cases[] = {
		{ AttackTypeFirst, LowestCurrentHp, 0, -102 },
		{ DefenseTypeFirst, HighestMaxHp, 0, -103 },
		{ SupportTypeFirst, BossFirst, 0, -104 },
		{ AdvantageElement, BossFirst, 0, -102 },
		{ HighestTurnGauge, BossFirst, 0, -101 },
		{ BossFirst, Default, -103, -103 },
	};
	for (const auto& c : cases)
	{
		BattleModel model(MakeBattleSetup(info), 1);
		Open(model);
		model.TurnStart();
		Bend(model, -102).SetHP(999);
		Bend(model, 5001).SetUnitAutoSkillData({}, c.first, c.second);
		EXPECT_EQ(model.Choose(eBattleAutoType::SEMI, c.focus), (TurnChoice{ eTurnChoice::Act, Skill_3, c.expected }))
			<< EnumName(c.first);
	}
}

// Turns and rounds ----------------------------------------------------------------------------------------------------

TEST_F(SmallBattle, ARoundLeavesItsDeadBehind)
{
	Prepare({ 1, 2 }, { { 9 }, { 301, 9 } });
	BattleModel model(MakeBattleSetup(info), 1);
	Open(model);
	const BattleField& field = model.Field();
	EXPECT_EQ(field.ActiveUnitList.size(), 3u);
	model.TurnStart();
	Bend(model, 5001).SetHP(500);
	Bend(model, 5001).BuffMgr.AddBuff({ .buffID = 99, .buffType = eBuffType::DefUp, .buffTurn = 5 });
	Bend(model, 5002).IsDead = true;
	// Skill_3 deals 300, so this is just enough for the round to end with the blow.
	Bend(model, -101).SetHP(300);
	model.UnitActionBefore(Skill_3, -101);
	EXPECT_TRUE(model.UnitActionBefore(Skill_2, -101).groups.empty()) << "the first commit holds";
	model.UnitAction();
	model.UnitActionAfter();
	EXPECT_EQ(model.TurnEnd().endFlag, eBattleEndFlag::NextRound);
	EXPECT_EQ(model.FindFighter(-101)->CurrentSpd, -100);

	model.NextRound();
	model.AddActiveUnit();
	model.RoundStart();
	const Fighter& survivor = *model.FindFighter(5001);
	// The survivor gains about 200 HP on the way to the next round. Turn count and buffs are
	// wiped, but the cool time of the skill just used goes on.
	EXPECT_NEAR(survivor.GetHP(), 700, 1);
	EXPECT_EQ(std::tuple(survivor.Turn, survivor.BuffMgr.BuffList().size(), survivor.SkillParList[2].Skill_Cur_CoolTime),
		std::tuple(0, 0u, 3));
	EXPECT_EQ(field.EnemyUnitList.size(), 2u);
	// A fallen pupil can still be looked up by id, but no longer takes part.
	EXPECT_FALSE(field.GetActiveUnit(5002)->IsActive());

	model.TurnStart();
	Bend(model, -201).SetHP(1);
	EXPECT_EQ(Act(model, Skill_1, -201).endFlag, eBattleEndFlag::BattleWin);
	EXPECT_TRUE(model.FindFighter(-202)->IsDead) << "a boss takes its minions with it";
	EXPECT_EQ(model.BattleReplayData().listBattleActionData.size(), 5u);
}

TEST_F(SmallBattle, ARelationSkillFillsUpAndIsSpentByBoth)
{
	tables->UnitRelations.Add({ .ID = 1, .UnitList = "1/2", .Order = 1, .RelationSkill = 5, .ChargeSPD = 1 });
	tables->UnitRelations.Add({ .ID = 2, .UnitList = "1/3", .Order = 2, .RelationSkill = 5 }); // not released yet
	Prepare({ 1, 2, 3 }, { { 9 } });
	BattleModel model(MakeBattleSetup(info), 1);
	Open(model);
	// Three ordinary turns are enough to fill the relation's gauge, and the next one finds it
	// ready.
	for (int turn = 0; turn < 3; turn++)
	{
		model.TurnStart();
		Act(model, Skill_1);
	}
	model.TurnStart();
	ASSERT_EQ(model.Choose(eBattleAutoType::FULL).action, Skill_Relation);
	// Both partners must be able to act, so a confused one makes the choice fall back on Skill_3.
	Bend(model, 5002).BuffMgr.AddBuff({ .buffType = eBuffType::Confuse });
	EXPECT_EQ(model.Choose(eBattleAutoType::FULL).action, Skill_3);
	model.UnitActionBefore(Skill_Relation);
	model.UnitAction();
	// The partner's gauge is emptied and his action set too, although it is not his turn.
	EXPECT_EQ(model.FindFighter(5002)->RelationGauge, 0);
	EXPECT_EQ(model.FindFighter(5002)->CurrentAction, Skill_Relation);
}

TEST_F(SmallBattle, SkillsTriggeredAtTheEdgesOfAnAction)
{
	tables->BattleOptions.Add({ 20, "eBOTiming_ActionBefore", "eBOFunc_ActionSkill/2", "eBOTarget_Self" });
	tables->BattleOptions.Add({ 21, "eBOTiming_OnBuff", "eBOFunc_ActionSkill/1", "eBOTarget_Self" });
	Prepare({ 1 }, { { 9 } });
	BattleModel model(MakeBattleSetup(info), 1);
	Open(model);
	Fighter& pupil = Bend(model, 5001);
	pupil.BattleOption.AddBattleOption(*tables, 20, 3);
	pupil.BattleOption.AddBattleOption(*tables, 21);
	// With one turn left and TurnEnded as its moment, the buff runs out inside TurnEnd. That
	// yields the shock, and the shock sets off option 21.
	pupil.BuffMgr.AddBuff(
		{ .buffID = 99, .buffType = eBuffType::OverCharge, .buffTurn = 1, .executeType = eBuffExcuteType::eBOTiming_TurnEnded });
	model.TurnStart();
	model.UnitActionBefore(Skill_3, -101);
	model.UnitAction();
	EXPECT_EQ(model.UnitActionAfter().groups.at(1).data.BattleAction, Skill_2) << "shown as the skill that dealt the blows";

	// The overcharge ends in a shock, which triggers the first skill.
	EXPECT_EQ(model.TurnEnd().endFlag, eBattleEndFlag::NextTurn);
	EXPECT_TRUE(pupil.BuffMgr.HasBuff(eBuffType::ElecShock));
	EXPECT_FALSE(pupil.BuffMgr.HasBuff(eBuffType::OverCharge));
}

TEST_F(SmallBattle, AReplayCannotAddRounds)
{
	Prepare({ 1 }, { { 9 }, { 9 } }, { .Type = QUEST_ARENA_TOWER, .MaxTurn = 99 });
	BattleModel live(MakeBattleSetup(info), 1);
	FightBattle(live);
	info.TowerReplayData = std::make_shared<ReplayData>(live.GetTowerReplay());
	info.BattleOrder.IsReplay = true;
	// The stage is a pointer to the table's row, so the copy with one round replaces it without
	// touching the table. Being declared before the model, the copy outlives it.
	BattleSetup setup = MakeBattleSetup(info);
	StageRow shorter = *setup.stage;
	shorter.Round = 1;
	setup.stage = &shorter;
	BattleModel watched(setup, 1);
	// The recording still holds a second round; the stage's count wins, and the battle stops
	// undecided in round 0.
	EXPECT_EQ(FightBattle(watched), eBattleEndFlag::NONE);
	EXPECT_EQ(watched.Field().CurRoundIdx, 0);
}

TEST_F(SmallBattle, TurnLimits)
{
	Prepare({ 1 }, { { 301 } }, { .Type = QUEST_TACTICS_ANALYSIS, .MaxTurn = 2 });
	BattleModel tactics(MakeBattleSetup(info), 1);
	// The first 300 break rank 1 with its 250 HP, and the 50 left over carry on into rank 2. With
	// the next 200 that makes 5000 - 50 - 200 = 4750.
	EXPECT_EQ(FightBattle(tactics), eBattleEndFlag::BattleWin);
	// The pupil gets two turns for the boss's two: 300 and 200 damage.
	EXPECT_EQ(std::tuple(tactics.Field().BattleTurn, tactics.Field().TacticsRaidLevel, tactics.Field().RaidTotalDamage),
		std::tuple(4, 2, 500));
	EXPECT_EQ(tactics.FindFighter(-101)->GetHP(), 4750);
	EXPECT_EQ(UnitStatus(*tactics.FindFighter(-101)).raidLevel, 2) << "the rank on the HUD";

	info.BattleOrder.BattleType = QUEST_ARENA_TOWER;
	BattleModel tower(MakeBattleSetup(info), 1);
	// Here the limit counts everybody's turns, so it is over after 2 instead of 4. Saving its
	// skills, the pupil deals 100 a turn, too little for the boss's 300 HP.
	EXPECT_EQ(FightBattle(tower, { .autoType = eBattleAutoType::SEMI }), eBattleEndFlag::BattleLose);
	EXPECT_EQ(tower.Field().BattleTurn, 2);
}

TEST_F(SmallBattle, StarsCountTheMissionsMet)
{
	client->StageMissions.Add({ .Group = 7, .CondiType = "SM_Con_StageClear" });
	client->StageMissions.Add({ .Group = 7, .CondiType = "SM_Con_UnitDieCnt", .CompareType = "LessEqual", .CondiValue = 1 });
	client->StageMissions.Add({ .Group = 7, .CondiType = "SM_Con_UnitNoDie", .CompareType = "GreaterEqual", .CondiValue = 4 });
	client->StageMissions.Add({ .Group = 7, .CondiType = "Nonsense" });
	client->StageMissions.Add({ .Group = 8, .CondiType = "SM_Con_StageClear" });
	Prepare({ 1, 2, 3, 4 }, { { 9 } }, { .Type = QUEST_CAMPAIGN, .StarType = eStarType::YELLOW_STAR, .StarGroupID = 7 });
	BattleModel model(MakeBattleSetup(info), 1);
	// With nobody dead three missions are met. The first death breaks the demand for four
	// survivors, the second the limit of one death. The unknown condition does not count, nor does
	// the row of group 8.
	for (int dead = 0; dead < 3; dead++)
	{
		EXPECT_EQ(model.GetStars(), 3 - dead);
		Bend(model, 5001 + dead).IsDead = true;
	}
	// Nobody has died, but a team of three cannot have four survivors.
	PrepareStage(1, Team({ 1, 2, 3 }));
	EXPECT_EQ(BattleModel(MakeBattleSetup(info), 1).GetStars(), 2);
}

TEST_F(SmallBattle, TheTutorialAndQAStepIn)
{
	Prepare({}, { { 9 } }, { .Type = QUEST_TUTORIAL });
	BattleModel model(MakeBattleSetup(info, std::array{ 1, 4 }), 1);
	model.NextRound();
	model.AddActiveUnit();
	model.BattleStart();
	// Unit 4 is slower than unit 1, so it goes first just because its gauge is filled by hand.
	model.SetTurnGauge(10001, 10000);
	model.TurnStart();
	ASSERT_EQ(model.Field().CurrentUnit->TableId, 4);

	model.QATestAddBuff(10001, 10000, eBuffType::AtkUp, 50, 5);
	model.QATestAddBuff(10001, -101, eBuffType::Poison, 5, 5);
	model.QATestClearBuff(10001, true);
	// Of the pupil's buffs the attack bonus survives the clearing. The poison went to the monster
	// and is not counted here.
	ASSERT_EQ(model.Field().CurrentUnit->BuffMgr.BuffList().size(), 1u);
	model.QA().isEnableDmg = false;
	Act(model, Skill_1);
	EXPECT_EQ(model.FindFighter(-101)->GetHP(), 1000);

	model.SetTurnGauge(10001, 10000);
	EXPECT_EQ(model.TurnEnd().endFlag, eBattleEndFlag::NextTurn);
	model.TurnStart();
	EXPECT_EQ(model.Field().CurrentUnit->Turn, 2);
}
