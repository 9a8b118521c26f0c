/*
 * Feeds hand-written battle records to the record player and checks what they do to four fighters.
 * Apply sends a single record straight to one unit, while Open and Write build an answer of action
 * groups that PlayAction and then PlayActionAfter play back. Both ways number their records from
 * the shared index, which is what the order checks compare. Fighters keep their state from one
 * record to the next, so the steps within a test build on each other.
 */
#include "game/battle/model/RecordPlayer.h"
#include "tests/support/model/BattleGame.h"

#include <gtest/gtest.h>

#include <climits>
#include <deque>

using enum eBattleActionType;

constexpr auto kActionBefore = eBOCheckTimingType::eBOTiming_ActionBefore;
constexpr auto kAction = eBOCheckTimingType::eBOTiming_Action;
constexpr auto kActionLast = eBOCheckTimingType::eBOTiming_ActionLast;
constexpr auto kJoinSkill = eBOCheckTimingType::eBOTiming_JoinSkill;
constexpr auto kActionAfter = eBOCheckTimingType::eBOTiming_ActionAfter;
constexpr auto kPostActionAfter = eBOCheckTimingType::eBOTiming_PostActionAfter;

/// Allies 1 and 2 and monsters 11 and 12, each with 1000 HP.
struct AppliedRecords : testing::Test, BattleGame
{
	BattleField field{ *info.GameTable, info.GameConfig, info.BattleConfig, random };
	RecordPlayer player{ info, field };
	// A deque because emplace_back leaves references to its elements valid. The four references
	// below and the pointers in the field's lists all rely on that.
	std::deque<Fighter> fighters;
	// These initialisers call Add, which uses info, field and fighters, so they must stay declared
	// after those members.
	Fighter &ally = Add(1), &partner = Add(2), &enemy = Add(11), &other = Add(12);
	BattleActionData answer;
	int index = 0;

	// Ids below 10 become players on the ally side, the others monsters. MaxHp is assigned while
	// SetHP's argument is evaluated, so it is already 1000 when SetHP runs.
	Fighter& Add(int id)
	{
		Fighter& unit = fighters.emplace_back(info.BattleConfig);
		unit.BattleUnitID = unit.TableId = id;
		unit.UnitType = id < 10 ? eBattleUnitType::Player : eBattleUnitType::Monster;
		unit.SetHP(unit.MaxHp = 1000);
		(id < 10 ? field.AllyUnitList : field.EnemyUnitList).push_back(&unit);
		field.ActiveUnitList.push_back(&unit);
		return unit;
	}
	// The record comes from unit 1 as part of hit 0. What v4 means depends on the kind: damage
	// flags for a blow, the buff's id for a buff. isLast marks the unit's final record of the
	// action.
	AppliedRecord Apply(Fighter& unit, eBattleActionType kind, int v1, int v2, float v3, int v4 = 0, bool isLast = false)
	{
		return ApplyRecord(info, field, unit, { index++, 0, 1, unit.BattleUnitID, kAction, kind, v1, v2, v3, v4 }, { isLast });
	}
	// A joinSender other than 0 makes the group a join sent by that unit. The main target is 11
	// whatever the records say.
	void Open(int64_t actor, int64_t joinSender = 0)
	{
		ActionData& group = answer.ActionList.emplace_back(static_cast<int>(answer.ActionList.size()));
		group.CurActionUnitID = actor;
		group.MainTargetID = 11;
		group.BattleAction = eBattleAction::Skill_1;
		group.bIsJoin = joinSender != 0;
		group.JoinSenderID = joinSender;
	}
	// Adds to the group opened last, so Open must come first: back() on an empty list is
	// undefined. The group's actor becomes the sender.
	void Write(eBOCheckTimingType timing, int hit, int64_t receiver, eBattleActionType kind, int v1, int v2, float v3)
	{
		ActionData& group = answer.ActionList.back();
		group.QuestUnitActionList.emplace_back(index++, hit, group.CurActionUnitID, receiver, timing, kind, v1, v2, v3);
	}
	/// "0 2!": the records' Index in the order applied, with a mark on the last ones.
	static std::string Order(const std::vector<AppliedRecord>& records)
	{
		std::string text;
		for (const AppliedRecord& applied : records)
			text += (text.empty() ? "" : " ") + std::to_string(applied.record.Index) + (applied.actionLast ? "!" : "");
		return text;
	}
};

// The blow of 499.2 counts as 500. A shield of 300 takes 300 and leaves 200 for HP, so 800 remain;
// one of 1500 keeps 1000. The kind shown follows from what the shield really did, not from the
// record's kind. Flag bits 2 and 6 both bypass the shield.
TEST_F(AppliedRecords, AShieldTakesWhatItCan)
{
	const struct
	{
		const char* name;
		float shield;
		eBattleActionType kind;
		int flags;
		eBattleActionType shown;
		int toShield, hp;
		float shieldLeft;
	} cases[] = {
		{ "it breaks", 300, CriticalDamage, 0, CriticalDamage, 300, 800, 0 },
		{ "it holds", 1500, Damage, 0, ShieldDamage, 500, 1000, 1000 },
		{ "it is just used up", 500, Damage, 0, Damage, 500, 1000, 0 },
		{ "the engine thought it stronger", 300, ShieldDamage, 0, Damage, 300, 800, 0 },
		{ "pierced", 1500, Damage, 1 << 2, Damage, 0, 500, 1500 },
		{ "a forced kill", 1500, Damage, 1 << 6, Damage, 0, 500, 1500 },
	};
	for (const auto& c : cases)
	{
		SCOPED_TRACE(c.name);
		enemy.SetHP(1000);
		enemy.BuffMgr.ClearAllBuff();
		enemy.BuffMgr.AddBuff({ .buffID = 4, .buffType = eBuffType::Shield, .buffTurn = 2, .buffValue = c.shield });
		const AppliedRecord applied = Apply(enemy, c.kind, 0, 0, 499.2f, c.flags);
		EXPECT_EQ(applied.shownKind, c.shown);
		EXPECT_EQ(applied.toShield, c.toShield);
		EXPECT_EQ(applied.after.HP, c.hp);
		EXPECT_EQ(applied.after.BuffMgr.GetShieldBuffValue(), c.shieldLeft);
		EXPECT_EQ(applied.shieldBroke, c.shieldLeft == 0);
	}
}

TEST_F(AppliedRecords, DeathWaitsForTheLastHit)
{
	for (Fighter* unit : { &enemy, &other })
	{
		// Value2 is the HP that the engine reckons with afterwards, Value3 the damage. Until the
		// last record HP may sink below zero, here 1000 - 1200 = -200, without a death.
		Apply(*unit, Damage, 1000, 1, 1200);
		EXPECT_EQ(unit->GetHP(), -200);
		EXPECT_FALSE(unit->IsDead);
	}
	EXPECT_TRUE(Apply(enemy, Damage, 1, 0, 100, 0, true).after.IsDead);
	// The miss carries no damage, so the 1 HP comes from Value2 of the earlier Damage record.
	EXPECT_EQ(Apply(other, DamageEVD, 0, 0, 0, 0, true).after.HP, 1) << "the engine's number holds";

	Apply(ally, ReflectDamage, 1000, 1, 5000);
	EXPECT_EQ(ally.GetHP(), 1);
	Apply(partner, AllyProtected, 1000, 0, 1000);
	EXPECT_TRUE(partner.IsDead) << "a protector falls at once";

	Apply(other, BossKill, 0, 0, 0, 0, true);
	EXPECT_TRUE(other.IsDead) << "although its earlier record gives it 1 HP";
	// The enemy died above and is now inactive too. SetHp must undo both as well as set the HP.
	enemy.SetActive(false);
	Apply(enemy, SetHp, 0, 250, 0, 0, true);
	EXPECT_TRUE(!enemy.IsDead && enemy.IsActive() && enemy.GetHP() == 250);
}

TEST_F(AppliedRecords, AShieldsFractionKillsNobody)
{
	// Both are immortal at 1 HP. The shield's 185.1 are 186 rounded up, of which it takes 185.
	for (const auto& [unit, absorbed, blow] :
		{ std::tuple(&enemy, ShieldDamage, Damage), std::tuple(&other, AllyProtectedShield, AllyProtected) })
	{
		unit->SetHP(1);
		unit->BuffMgr.AddBuff({ .buffID = 4, .buffType = eBuffType::Shield, .buffTurn = 2, .buffValue = 185.1f });
		// The odd point, 186 - 185, would bring a unit with 1 HP down to 0 if it counted. Both
		// records are marked last, so either could settle the unit's death.
		Apply(*unit, absorbed, 1, 0, 185.1f, 0, true);
		Apply(*unit, blow, 1, 1, 214.9f, 0, true);
		EXPECT_EQ(std::pair(unit->IsDead, unit->GetHP()), std::pair(false, 1)) << EnumName(blow);
	}
}

TEST_F(AppliedRecords, NoNumberBreaksTheBoundsOfHp)
{
	EXPECT_EQ(Apply(ally, SetHp, 0, 3000, 0, 0, true).after.HP, 1000);
	EXPECT_EQ(Apply(partner, Resurrection, 0, 3000, 3000).after.HP, 1000);
	EXPECT_EQ(Apply(enemy, Recovery, 1000, -500, -1500, 0, true).after.HP, 0);

	// Raising 1000 by -1500 stops at 1, not -500. The next raise, 1 + INT_MAX, does not fit an int
	// and must stay at INT_MAX.
	const auto raise = [&](int amount) { return SetActionData(field, other, { 0, 0, 0, 12, kAction, HpUp, 0, amount }).after; };
	EXPECT_EQ(raise(-1500).MaxHp, 1);
	EXPECT_EQ(other.GetHP(), 1);
	EXPECT_EQ(raise(INT_MAX).MaxHp, INT_MAX);
}

TEST_F(AppliedRecords, BuffsGaugesAndCoolTimesFollow)
{
	ally.OriginStats = { 1000, 1000, 0, 100, 15 };
	ally.SkillParList.resize(2);
	Apply(ally, AddBuffDebuff, static_cast<int>(eBuffType::AtkUp), 2, 20, 1);
	// The buff already held keeps its value: 1000 + 20% - 30% = 900, where 50% would give 1200.
	Apply(ally, AddBuffDebuff, static_cast<int>(eBuffType::AtkUp), 2, 50, 1); // the same id
	Apply(ally, AddBuffDebuff, static_cast<int>(eBuffType::AtkDown), 2, -30, 2);
	Apply(ally, AddBuffDebuff, static_cast<int>(eBuffType::CriRateUp), 2, 2, 3);
	EXPECT_EQ(ally.GetAtk(), 900);
	EXPECT_EQ(ally.GetCriRate(), 35);
	Apply(ally, RemoveBuffDebuff, 0, 0, 0, 2);
	// Changes the value and leaves the turns alone: without the -30%, 40% makes 1400, and the 7 is
	// not taken over. BuffDataExecute below does set the turns.
	Apply(ally, BuffValueExcute, 0, 7, 40, 1);
	EXPECT_EQ(ally.GetAtk(), 1400);
	EXPECT_EQ(ally.BuffMgr.GetBuff(1)->buffTurn, 2);
	Apply(ally, BuffDataExecute, 0, 1, 40, 1);
	EXPECT_EQ(ally.BuffMgr.GetBuff(1)->buffTurn, 1);

	ally.CurrentSpd = 300;
	EXPECT_EQ(Apply(ally, TurnSPDDown, 0, 0, -500).after.CurrentSpd, 0);
	EXPECT_EQ(Apply(ally, SkillCoolTimeUp, 1, 3, 0).after.coolTimes[1], 3);
	Apply(ally, SkillCoolTimeClear, 2, 0, 0); // no such slot
	EXPECT_EQ(Apply(ally, SkillCoolTimeClear, 1, 0, 0).after.coolTimes[1], 0);

	// The gauge belongs to the whole relation, so a record on the ally also fills the partner's.
	// Id 99 is nobody in the field and must be skipped. In a preview the gauge is full whatever
	// the record says.
	ally.RelationUnitIDList = { 1, 2, 99 };
	Apply(ally, RelationGaugeUp, 0, 0, 340);
	EXPECT_EQ(partner.RelationGauge, 340);
	field.BattleType = eBattleType::QUEST_PREVIEW;
	EXPECT_EQ(Apply(ally, RelationGaugeUp, 0, 0, 0).after.RelationGauge, 1000);
}

TEST_F(AppliedRecords, ARaidBossGainsLevelsInsteadOfDying)
{
	const auto client = std::make_shared<GameClientTable>();
	client->SchoolRaidBossLvs.Add({ 1, 0, 0 });
	client->SchoolRaidBossLvs.Add({ 3, 1.25f, 0 });
	client->SchoolRaidBossLvs.Add({ 4, 2, 0 });
	info.GameClientTable = client;
	enemy.UnitType = eBattleUnitType::RaidBoss;
	enemy.OriginStats[1] = 801;
	const struct
	{
		// Each 1000 HP lost is a level. 2500 uses up two bars and half of the third: level 3 with
		// 500 HP. Its rate of 1.25 adds 1001.25 attack, rounded up to 1002. Level 9 has no row, so
		// the last one, with rate 2, still holds.
		float damage;
		int level, hp, attack;
	} blows[] = { { 2500, 3, 500, 801 + 1002 }, { 500, 4, 1000, 801 * 3 }, { 5100, 9, 900, 801 * 3 } };
	for (const auto& blow : blows)
	{
		player.AllClearApplyData();
		const UnitStatus after = Apply(enemy, Damage, enemy.GetHP(), 0, blow.damage, 0, true).after;
		EXPECT_EQ(std::tuple(after.IsDead, after.raidLevel, after.HP, enemy.GetAtk()),
			std::tuple(false, blow.level, blow.hp, blow.attack));
	}
	EXPECT_EQ(field.RaidTotalDamage, 8100);
}

TEST_F(AppliedRecords, HitsGoByTheirNumberAndActionLastComesBehindThem)
{
	Open(1);
	Write(kAction, 0, 11, Damage, 1000, 900, 100);
	Write(kAction, 1, 11, Damage, 900, 800, 100);
	Write(kActionLast, 0, 2, Recovery, 1000, 1000, 5);
	Write(kAction, 0, 12, Damage, 1000, 900, 100);
	Write(kAction, 1, 77, Damage, 0, 0, 100); // not in this round
	Write(kPostActionAfter, 1, 1, TurnSPDUp, 0, 0, 50);
	const AppliedGroup group = player.PlayAction(answer).groups.at(0);
	// Hit 0 comes first on both targets, then hit 1, then the ActionLast record, although that was
	// written third. Record 4 drops out with its unknown receiver. The mark falls on each
	// receiver's last record.
	EXPECT_EQ(Order(group.hits), "0 3! 1! 2!");
	// The ActionLast record was written with hit 0 but counts towards the final hit.
	EXPECT_EQ(group.HitOf(group.hits.back()), 1);
	EXPECT_EQ(Order(player.PlayActionAfter(answer).groups.at(0).after), "5!");
}

TEST_F(AppliedRecords, EachRecordOfAJoinCountsOnce)
{
	for (const eJoinAttackType kind : { eJoinAttackType::ActionAfter, eJoinAttackType::ActionLast, eJoinAttackType::Action })
	{
		SCOPED_TRACE(EnumName(kind));
		// The three kinds share the fighters, so the answer, the numbering, the enemy's life and
		// the partner's gauge start afresh.
		answer.Clear();
		index = 0;
		enemy.Reborn(0);
		partner.CurrentSpd = 0;
		Open(1);
		Write(kAction, 0, 11, Damage, 1000, 0, 1000);
		Write(kAction, 0, 11, AddDebuff_RES, 0, 0, 0);
		Write(kJoinSkill, 0, 1, JoinSkill, static_cast<int>(kind), 1, 0);
		Open(2, 1);
		Write(kActionBefore, 0, 2, TurnSPDUp, 0, 0, 1);
		Write(kAction, 0, 11, Damage, 0, 0, 300);
		Write(kActionAfter, 0, 2, TurnSPDUp, 0, 0, 10);

		const BattleStep action = player.PlayAction(answer);
		const bool isAtOnce = kind != eJoinAttackType::ActionAfter;
		EXPECT_EQ(Order(action.groups.at(0).hits), "0 1") << "the target stands for the joiner's blow";
		EXPECT_EQ(action.groups.size(), isAtOnce ? 2u : 1u);
		EXPECT_EQ(enemy.IsDead, isAtOnce);
		// A join already played with the action has no hits left here, or its records would count
		// twice. The gauge of 1 + 10 = 11 checks the same for the records around the blow.
		EXPECT_EQ(Order(player.PlayActionAfter(answer).groups.at(1).hits), isAtOnce ? "" : "4!");
		EXPECT_TRUE(enemy.IsDead);
		EXPECT_EQ(partner.CurrentSpd, 11);
	}
}

TEST_F(AppliedRecords, AnImmortalTargetSurvivesAJoinerWhoMisses)
{
	Open(1);
	// This takes the enemy to -500, and the miss in the other group is the last record. The 1 HP
	// noted here has to last until then.
	Write(kAction, 0, 11, Damage, 1000, 1, 1500);
	Write(kJoinSkill, 0, 1, JoinSkill, static_cast<int>(eJoinAttackType::ActionAfter), 1, 0);
	Open(2, 1);
	Write(kAction, 0, 11, DamageEVD, 0, 0, 0);
	player.PlayAction(answer);
	player.PlayActionAfter(answer);
	EXPECT_EQ(std::pair(enemy.IsDead, enemy.GetHP()), std::pair(false, 1));
}
