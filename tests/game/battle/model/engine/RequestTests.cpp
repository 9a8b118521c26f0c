/*
 * Sends requests to the battle engine on a hand-made ring of six fighters and compares the
 * answered records, written as one line of text, with the expected line. A step sends its requests
 * in battle order: turn start, then the action through Act, then after-action or turn end. These
 * share one answer, so the records of the action are still there when a later request returns. The
 * engine writes damage into the answer and leaves the fighter's HP alone, so a new turn start
 * finds a wounded unit at its old HP.
 */
#include "Ring.h"

#include "tests/support/Errors.h"

using enum eBuffType;

static constexpr eBattleAction kFirst = eBattleAction::Skill_1;

/// "0F 0F 1L": each record's hit number, with F for a first, L for a last, + for an additional hit and * for one on all.
static std::string HitNumbers(const BattleActionData& answer)
{
	using Bit = eBattleActionDmgType;
	std::string text;
	for (const QuestUnitActionData& record : answer.ActionList[0].QuestUnitActionList)
	{
		text += (text.empty() ? "" : " ") + std::to_string(record.ActionID);
		// Signs are added in this order, and to damage records only: a hit that is first, last and
		// on all reads 0FL*, while an AddTurn stays a bare number.
		for (const auto& [bit, sign] :
			{ std::pair{ Bit::FirstAttack, 'F' }, { Bit::LastAttack, 'L' }, { Bit::AddAttack, '+' }, { Bit::AllAttack, '*' } })
			if (IsDamageActionData(record.ActionType, true) && record.AtkTypeBitFlag() & RecordFlag(bit))
				text += sign;
	}
	return text;
}

// The answer of Act can be dropped, because the after-action request returns the action's records
// together with those that followed.
static std::string WholeAction(Ring& r)
{
	r.Act();
	return Describe(r.engine.Proc_ReqUnitActionAfter(kFirst, r.A, &r.X));
}

// clang-format off
TEST(EngineRequests, HitsAreNumbered)
{
	// Three hits are 0 to 2, two additional ones go on with 3 and 4, and the AddTurn after them
	// keeps 4. With changesTarget at 0 a second Attack starts again at 0; with 1 it goes on at 3,
	// and the 2 and -1 written in the options give way to the skill's three hits. An attack on all
	// makes one record for each enemy under the same number.
	const struct
	{
		int changesTarget;
		std::vector<Option> options;
		const char* numbers;
	} cases[] = {
		{ 0, { { "Attack", 1 }, { "AddAttack", 1 }, { "AddTurn" } }, "0F 1 2L 3+ 4+ 4" },
		{ 0, { { "Attack/1", 1 }, { "Attack", 1 } }, "0FL 0F 1 2L" },
		{ 0, { { "Attack/2", 1, "Enemy/All" } }, "0FL* 0FL* 0FL* 1FL* 1FL* 1FL*" },
		{ 1, { { "Attack/2", 1 }, { "Attack/-1", 1 } }, "0F 1 2L 3F 4 5L" },
		{ 0, { { .function = "AddTurn", .timing = "ActionBefore" }, { "Attack/1", 1 }, { .function = "AddAttack/1", .timing = "ActionLast" } }, "0 0FL" },
	};
	for (const auto& test : cases)
	{
		Ring r;
		BattleUnitSkillParameter& skill = r.A.SkillParList[0];
		skill.Skill_AttackCount = 3;
		skill.Skill_AddAttackCount = 2;
		skill.Skill_ChangeTarget = test.changesTarget;
		for (const Option& option : test.options)
			r.Give(r.A, option);
		EXPECT_EQ(HitNumbers(r.Act()), test.numbers);
	}
}

struct StepCase
{
	const char* name;
	Preparation setup;
	const char* records;
};

// The step and the setup are plain function pointers, so their lambdas can't capture; helpers they
// share have to be static. A new Ring for each case keeps buffs, cool-times and records out of the
// next one.
static void Check(std::string (*step)(Ring&), std::initializer_list<StepCase> cases)
{
	for (const StepCase& test : cases)
	{
		Ring ring;
		test.setup(ring);
		EXPECT_EQ(step(ring), test.records) << test.name;
	}
}

// Leaves attributes as the one source of bonuses: MaxNum comes down to the three allies present
// and DpEqualStat is 0. The shares differ, so the result tells which rule fired: 0.5 gives 500 HP
// and 200 ATK, 0.25 gives 250 and 100.
static void SetAttributes(Ring& r, eUnitAttributeType a, eUnitAttributeType b, eUnitAttributeType c)
{
	r.stage.MaxNum = 3;
	r.config.DpEqualStat = 0;
	r.config.Attr_NotEqual_All_Stats = 0.5f;
	r.config.Attr_Balance_Equal_2 = 0.25f;
	r.config.Attr_Equal_All_Stats = 1;
	std::tie(r.A.UnitAttributeType, r.B.UnitAttributeType, r.C.UnitAttributeType) = std::tuple(a, b, c);
}

TEST(EngineRequests, BattleStart)
{
	using Attribute = eUnitAttributeType;
	// All six get the aura, so a record for A alone shows that the engine chose the leader, not
	// that nobody else had one.
	static const Preparation auras = [](Ring& r) {
		for (Fighter* unit : r.field.ActiveUnitList)
		{
			unit->AuraSkillID = 7;
			r.Give(*unit, { .function = "AtkRate", .v3 = 25, .target = "Self", .timing = "CalcAura", .skill = 7 });
		}
	};
	Check([](Ring& r) { return Describe(r.engine.Proc_ReqBattleStart()); }, {
		{ "only the leader's aura, then everybody's stats, unresisted", [](Ring& r) { auras(r); r.Give(r.Z, "CalcStat", { .function = "Evd", .v3 = 1, .target = "Self", .rate = -1 }); }, "AtkUp A 400 100, EvdUp Z 0 10" },
		{ "both leaders in the arena", [](Ring& r) { auras(r); r.field.BattleType = eBattleType::QUEST_ARENA_BATTLE; }, "AtkUp A 400 100, AtkUp X 400 100" },
		{ "one disposition", [](Ring& r) { r.stage.MaxNum = 2; r.field.AllyUnitList.pop_back(); r.config.Attr_Equal_All_Stats = 0; }, "HpUp A 1000 250, AtkUp A 400 100, HpUp B 1000 250, AtkUp B 400 100" },
		{ "different attributes", [](Ring& r) { SetAttributes(r, Attribute::Agility, Attribute::Balance, Attribute::Technique); }, "HpUp A 1000 500, AtkUp A 400 200, HpUp B 1000 500, AtkUp B 400 200, HpUp C 1000 500, AtkUp C 400 200" },
		{ "two of balance", [](Ring& r) { SetAttributes(r, Attribute::Agility, Attribute::Balance, Attribute::Balance); }, "HpUp A 1000 250, AtkUp A 400 100, HpUp B 1000 250, AtkUp B 400 100, HpUp C 1000 250, AtkUp C 400 100" },
		{ "two of another", [](Ring& r) { SetAttributes(r, Attribute::Agility, Attribute::Agility, Attribute::Balance); }, "" },
	});
}

TEST(EngineRequests, TurnStart)
{
	// In the first case Poison takes 25 percent of 1000, doubled to 500 by PoisonDmg; Burn takes
	// half of the 500 left; HealTurn's 500 is halved by HealRateDown. Expiry comes last, so Poison
	// still hurts in its final turn. In the cases of death and of lonely confusion the AddTurn
	// must leave no record, as the turn ends without it.
	Check([](Ring& r) { return Describe(r.engine.Proc_ReqTurnStart(r.A)); }, {
		{ "ticks, amplified, then expiry", [](Ring& r) { r.Hold(r.A, Poison, 25, 1); r.Hold(r.A, PoisonDmg, 100); r.Hold(r.A, Burn, 50); r.Hold(r.A, HealTurn, 50, 9999); r.Hold(r.A, HealRateDown, 50); },
			"Damage A 1000 500 500, BuffDataExecute A Poison 0 25, Damage A 500 250 250, BuffDataExecute A Burn 1 50, Recovery A 250 500 250, BuffDataExecute A HealTurn 9999 50, RemoveBuffDebuff A Poison" },
		{ "only bleeding passes the shield", [](Ring& r) { r.Hold(r.A, Shield, 500); r.Hold(r.A, Bleeding, 80); r.Hold(r.A, BleedingDmg, 25); r.Hold(r.A, Poison, 25); },
			"Damage A 1000 900 100, BuffDataExecute A Bleeding 1 80, ShieldDamage A 500 250 250, BuffDataExecute A Poison 1 25" },
		{ "immune, but counting down", [](Ring& r) { r.Hold(r.A, Burn, 50); r.Give(r.A, "OnPassive", { "ImmuneDotDmg/Burn" }); }, "BuffDataExecute A Burn 1 50" },
		{ "absorbed by living casters", [](Ring& r) { r.X.SetHP(100); r.Hold(r.A, Absorb, 25, 2, &r.X); r.Hold(r.A, Absorb, 25, 2, &r.Y); r.Bury(r.Y); }, "Recovery X 100 350 250" },
		{ "its options", [](Ring& r) { r.Give(r.A, { .function = "TurnGaugeUp", .v3 = 25, .target = "Self", .timing = "TurnStart", .skill = 2 }); }, "UseSkillFlag - 2, TurnSPDUp A 0 0 250" },
		{ "a condition that fails costs no cool-time", [](Ring& r) { r.Give(r.A, { .function = "TurnGaugeUp", .v3 = 25, .target = "Self", .timing = "TurnStart", .self = "LessHP/30", .skill = 2 }); }, "" },
		{ "a skill goes off first, once", [](Ring& r) { r.Give(r.A, { "Attack", 25, "Enemy/All" }); r.Give(r.A, { .function = "ActionSkill/1", .target = "Self", .timing = "TurnStart", .skill = 2 }); }, "UseSkillFlag - 2 | Damage Z 1000 900 100, Damage Y 1000 900 100, Damage X 1000 900 100" },
		{ "dead of poison", [](Ring& r) { r.Hold(r.A, Poison, 100); r.Give(r.A, "TurnStart", { "AddTurn" }); }, "Damage A 1000 0 1000, BuffDataExecute A Poison 1 100, RemoveBuffDebuff A Poison, TurnStart_Die_To_End" },
		{ "confused and alone", [](Ring& r) { r.Hold(r.A, Confuse); r.Bury(r.B); r.Bury(r.C); r.Give(r.A, "TurnStart", { "AddTurn" }); }, "TurnStartToEnd" },
		{ "confused in company", [](Ring& r) { r.Hold(r.A, Confuse); r.Bury(r.B); }, "" },
	});
}

TEST(EngineRequests, AfterTheAction)
{
	// Each hit is 25 percent of 400, and the counter is half of X's plain 400. A holds CountAttack
	// too; otherwise its silence after the counter would prove nothing.
	static const Preparation counter = [](Ring& r) { r.Give(r.A, { "Attack/2", 25 }); r.Give(r.X, kAttack); r.Hold(r.X, CountAttack, 50); r.Hold(r.A, CountAttack, 50); };
	// The three timings are given in reverse, so their order in the result can't come from the
	// order of giving. Where all enemies count as dead, Y and Z are in fact alive: the fall of the
	// boss X decides for its side.
	Check(WholeAction, {
		{ "one counter for two hits, and none for the counter", counter, "Damage X 1000 900 100, Damage X 900 800 100 | Damage A 1000 800 200" },
		{ "a last hit triggers a skill once", [](Ring& r) { r.Give(r.A, kAttack); r.Give(r.A, { .function = "Attack", .v3 = 25, .skill = 2 }); r.Give(r.A, "OnActionLast", { "ActionSkill/2", 0, "Self" }); },
			"Damage X 1000 600 400 | UseSkillFlag - 2, Damage X 600 500 100" },
		{ "the provoked do not counter", [](Ring& r) { counter(r); r.Hold(r.X, Provocation); }, "Damage X 1000 900 100, Damage X 900 800 100" },
		{ "the three timings in order", [](Ring& r) { r.Give(r.Y, "EtcActionAfter", { "AddTurn", 0, "Self" }); r.Give(r.A, "PostActionAfter", { "TurnGaugeUp", 25 }); r.Give(r.A, { .function = "TurnGaugeDown", .v3 = 25, .timing = "ActionAfter" }); },
			"TurnSPDDown X 0 0 -250, TurnSPDUp X 0 0 250, AddTurn Y 0 10000" },
		{ "not for a skill that is cooling down", [](Ring& r) { r.A.SkillParList[1].Skill_Cur_CoolTime = 2; r.Give(r.A, { .function = "AddTurn", .timing = "PostActionAfter", .skill = 2 }); }, "" },
		{ "not when all enemies are dead", [](Ring& r) { r.MakeBoss(r.X); r.Bury(r.X); r.Give(r.A, "PostActionAfter", { "AddTurn", 0, "Self" }); }, "" },
		{ "the dead only if they wait for it", [](Ring& r) { r.Bury(r.Y); r.Bury(r.Z); r.Give(r.Y, "EtcActionAfter", { "Resurrection", 50, "Self" }); r.Give(r.Z, "EtcActionAfter", { .function = "Resurrection", .v3 = 50, .target = "Self", .self = "IsDead" }); },
			"Resurrection Z 0 500 500" },
	});
}

TEST(EngineRequests, TurnEnd)
{
	static const Preparation cleared = [](Ring& r) { for (Fighter* unit : r.field.EnemyUnitList) r.Bury(*unit); };
	// The whole turn is needed: DefUp was there at its start and drops from 2 to 1, while AtkUp,
	// added during the action, keeps its 1. The revived B gets 500, a quarter of its 2000, as A's
	// 250 is a quarter of 1000. When both sides are down it is a loss, and a victory counts before
	// the tower's turn limit does.
	Check([](Ring& r) { r.engine.Proc_ReqTurnStart(r.A); r.Act(); return Describe(r.engine.Proc_ReqTurnEnd(r.A)); }, {
		{ "a fresh buff keeps its turns", [](Ring& r) { r.Hold(r.A, DefUp, 5); r.Give(r.A, { .function = "AddBuff/AtkUp", .v3 = 5, .target = "Self", .v2 = 1 }); }, "AddBuffDebuff A AtkUp 1 5, BuffDataExecute A DefUp 1 5, NextTurn" },
		{ "overcharge leaves a shock", [](Ring& r) { r.Hold(r.A, OverCharge, 50, 1); }, "BuffDataExecute A OverCharge 0 50, AddBuffDebuff A ElecShock 2, RemoveBuffDebuff A OverCharge, NextTurn" },
		{ "a blood bond revives its caster", [](Ring& r) { r.A.SetHP(250); r.B.MaxHp = 2000; r.Bury(r.B); r.Hold(r.A, BloodBond, 0, 1, &r.B); }, "BuffDataExecute A BloodBond, Resurrection B 0 500 500, RemoveBuffDebuff A BloodBond, NextTurn" },
		{ "won", cleared, "BattleWin" },
		{ "a round won heals the living", [](Ring& r) { cleared(r); r.field.LastRound = 2; r.config.RoundRecoveryHPPer = 25; r.A.SetHP(100); r.Bury(r.C); }, "Recovery A 100 350 250, Recovery B 1000 1000 250, NextRound" },
		{ "nobody left is a loss", [](Ring& r) { cleared(r); for (Fighter* unit : r.field.AllyUnitList) r.Bury(*unit); }, "BattleLose" },
		{ "in the tower's last turn, too", [](Ring& r) { cleared(r); r.field.BattleType = eBattleType::QUEST_ARENA_TOWER; r.field.BattleTurn = r.stage.MaxTurn = 9; }, "BattleWin" },
		{ "after which it is lost", [](Ring& r) { r.field.BattleType = eBattleType::QUEST_ARENA_TOWER; r.field.BattleTurn = r.stage.MaxTurn = 9; }, "BattleLose" },
		{ "a floor without a limit", [](Ring& r) { r.field.BattleType = eBattleType::QUEST_ARENA_TOWER; r.field.BattleTurn = 9; }, "NextTurn" },
		{ "with a boss its side is down", [](Ring& r) { r.MakeBoss(r.X); r.Bury(r.X); }, "BattleWin" },
	});
}

// X fights level 1 with the HP it already has, so the rows start at level 2. They end at level 3,
// whatever lastLevel says.
static void MakeTactics(Ring& r, int lastLevel)
{
	r.field.BattleType = eBattleType::QUEST_TACTICS_ANALYSIS;
	r.field.TacticsRaidLevel = 1;
	r.field.TacticsRaidMaxLevel = lastLevel;
	r.MakeBoss(r.X, eBattleUnitType::TacticsRaidBoss);
	r.table.TacticsRewards.Add({ .RwdRank = 2, .BossHP = 100 });
	r.table.TacticsRewards.Add({ .RwdRank = 3, .BossHP = 600 });
}

TEST(EngineRequests, TheTacticsBossCarriesItsWoundsIntoTheNextLevels)
{
	// Each hit is 400. From 200 HP the first leaves -200; level 2 adds 100 and level 3 adds 600,
	// which makes 500. With level 2 on top, -200 climbs by 100 to -100, then to 0, and one more
	// step to 100, since the boss must not stay at 0.
	Check([](Ring& r) { r.Give(r.A, { "Attack/2", 100 }); return Describe(r.Act()); }, {
		{ "over two levels, and on from there", [](Ring& r) { MakeTactics(r, 3); r.X.SetHP(200); }, "Damage X 200 -200 400, SetMaxHp X 500 600, Damage X 500 100 400" },
		{ "the top level repeats and never stops at 0", [](Ring& r) { MakeTactics(r, 2); r.X.SetHP(600); }, "Damage X 600 200 400, Damage X 200 -200 400, SetMaxHp X 100 100" },
	});
}
// clang-format on

TEST(EngineRequests, AMissingTacticsLevelIsAnErrorNotAHang)
{
	Ring r;
	MakeTactics(r, 9);
	r.Give(r.A, { "Attack", 1000 });
	// From -3000, levels 2 and 3 bring the boss only to -2300, and level 4 has no row. It then
	// gets its old maximum of 1000 in full.
	ExpectError("No TacticsReward row");
	EXPECT_EQ(Describe(r.Act()), "Damage X 1000 -3000 4000, SetMaxHp X 1000 1000");
}

TEST(EngineRequests, OptionsWithoutEndAreCutShortAndTheBattleGoesOn)
{
	// In the first loop A is no boss, so two billion hits fail their condition. In the second,
	// attacks of 0 kill nobody, so all six go on answering hits with three attacks on all enemies.
	const Preparation loops[] = {
		[](Ring& r) { r.Give(r.A, { .function = "Attack/2000000000", .self = "IsBoss" }); },
		[](Ring& r) {
			r.Give(r.A, { "Attack", 0 });
			for (Fighter* unit : r.field.ActiveUnitList)
				for (int i = 0; i < 3; i++)
					r.Give(*unit, "OnHit", { "Attack", 0, "Enemy/All" });
		},
	};
	ExpectError("without end");
	for (const Preparation loop : loops)
	{
		Ring r;
		loop(r);
		r.Give(r.A, "PostActionAfter", { "AddTurn", 0, "Self" });
		r.Act();
		EXPECT_TRUE(r.context.guard.IsTripped());
		EXPECT_TRUE(Describe(r.engine.Proc_ReqUnitActionAfter(kFirst, r.A, &r.X)).ends_with("AddTurn A 0 10000"));
	}
}

TEST(EngineRequests, NoReactionTriggersItself)
{
	// Each reaction does the very thing that triggers it. A negative heal still counts as a heal:
	// -10 percent takes A from 1000 to 900, and the reaction's -5 percent takes it to 850, once.
	const Option reactions[] = { { .function = "Attack", .v3 = 25, .timing = "OnAttack" },
		{ .function = "Attack", .v3 = 25, .timing = "OnAction" },
		{ .function = "Heal/MaxHp", .v3 = -5, .target = "Self", .timing = "OnHeal" } };
	for (const Option& reaction : reactions)
	{
		Ring r;
		r.Give(r.A, reaction.function == "Attack" ? kAttack : Option{ "Heal/MaxHp", -10, "Self" });
		r.Give(r.A, reaction);
		EXPECT_EQ(Describe(r.Act()),
			reaction.function == "Attack" ? "Damage X 1000 600 400, Damage X 600 500 100"
										  : "Recovery A 1000 900 -100, Recovery A 900 850 -50")
			<< reaction.timing;
	}
}

TEST(EngineRequests, EachOptionAfterAnActionCountsOnce)
{
	for (const char* timing : { "PostActionAfter", "EtcActionAfter" })
	{
		Ring r;
		r.Give(r.A, kAttack);
		r.Give(r.A, { .function = "TurnGaugeUp", .v3 = 10, .target = "Self", .timing = timing });
		r.Give(r.A, { .function = "TurnGaugeUp", .v3 = 20, .target = "Self", .timing = timing });
		r.Act();
		// The hit belongs to the expected end: a repeated gauge record would come between and fail
		// the comparison.
		EXPECT_TRUE(Describe(r.engine.Proc_ReqUnitActionAfter(kFirst, r.A, &r.X))
						.ends_with("Damage X 1000 600 400, TurnSPDUp A 0 0 100, TurnSPDUp A 0 0 200"))
			<< timing;
	}
}

TEST(EngineRequests, CoolTimesCountDownOnlyForWhoIsFree)
{
	// Using Skill_2 sets its cool-time to 3; the turn start then takes one off, unless A is
	// stunned or restrained.
	for (const auto& [buff, left] : { std::pair{ AtkUp, 2 }, { Stun, 3 }, { Restraint, 3 } })
	{
		Ring r;
		r.Act(eBattleAction::Skill_2);
		r.Hold(r.A, buff);
		r.engine.Proc_ReqTurnStart(r.A);
		EXPECT_EQ(r.A.SkillParList[1].Skill_Cur_CoolTime, left) << EnumText(buff);
	}
}

TEST(EngineRequests, AReactionStartsItsCoolTimeAndLastsForThatAction)
{
	Ring r;
	r.Give(r.A, { "Attack/2", 25 });
	// X's skill 2 has a cool-time of 3. It starts with the first hit, yet the second hit of the
	// same action is still answered.
	r.Give(r.X, { .function = "TurnGaugeUp", .v3 = 25, .target = "Self", .timing = "OnHit", .skill = 2 });
	EXPECT_EQ(Describe(r.Act()),
		"Damage X 1000 900 100, UseSkillFlag - 2, TurnSPDUp X 0 0 250, Damage X 900 800 100, UseSkillFlag - 2, TurnSPDUp X 0 0 "
		"250");
	r.engine.Proc_ReqTurnStart(r.A);
	EXPECT_EQ(Describe(r.Act()), "Damage X 1000 900 100, Damage X 900 800 100");
}

TEST(EngineRequests, RecordsNameTheirCauseAndAProtectorSharesTheNumber)
{
	Ring r;
	r.Give(r.A, { "Attack/2", 25 });
	// Y takes a share of each hit in a damage record of its own, with the same index and hit
	// number as X's. The AddTurn of the second hit reads { 3, 2, 1 }: index 3, caused by 2, in hit
	// 1. No cause is -1.
	r.Hold(r.X, AllyProtection, 50, 2, &r.Y);
	r.Give(r.X, "OnHit", { "AddTurn", 0, "Self" });
	std::vector<std::array<int, 3>> numbers; // index, cause, hit
	for (const QuestUnitActionData& record : r.Act().ActionList[0].QuestUnitActionList)
	{
		numbers.push_back({ record.Index, record.ExecuteIndex, record.ActionID });
		EXPECT_EQ(record.CheckTimingType, eBOCheckTimingType::eBOTiming_Action);
	}
	EXPECT_EQ(numbers, (decltype(numbers){ { 0, -1, 0 }, { 0, -1, 0 }, { 1, 0, 0 }, { 2, -1, 1 }, { 2, -1, 1 }, { 3, 2, 1 } }));
}

TEST(EngineRequests, TheDeadNeitherProtectNorProvoke)
{
	Ring r;
	// 250 percent of 400 is exactly X's 1000 HP. The buffs X cast end with it although they have
	// turns left; C's came from the living Z and stays.
	r.Give(r.A, { "Attack", 250 });
	r.Hold(r.Y, AllyProtection, 50, 2, &r.X);
	r.Hold(r.B, Provocation, 0, 2, &r.X);
	r.Hold(r.C, Provocation, 0, 2, &r.Z);
	EXPECT_TRUE(WholeAction(r).ends_with(", RemoveBuffDebuff Y AllyProtection"));
	EXPECT_FALSE(r.B.BuffMgr.HasBuff(Provocation));
	EXPECT_TRUE(r.C.BuffMgr.HasBuff(Provocation));
}

TEST(EngineRequests, RelationMembersReactAndShareTheReflection)
{
	Ring r;
	// Members go by table id: 101 is A and 102 is B. The option needs skill 9 to belong to the
	// relation skill. Half of the 400 damage is reflected, and the two split these 200.
	r.Relate(r.A, { 101, 102 });
	r.Give(r.A, { .function = "Attack", .v3 = 100, .skill = 9 });
	r.Give(r.B, "OnAttack", { "AddTurn", 0, "Self" });
	r.Hold(r.X, DmgReflect, 50);
	const BattleActionData& answer = r.Act(eBattleAction::Skill_Relation);
	EXPECT_EQ(Describe(answer),
		"UseSkillFlag - 9, Damage X 1000 600 400, AddTurn B 0 10000, ReflectDamage A 1000 900 100, ReflectDamage B 1000 900 100");
	EXPECT_TRUE(answer.ActionList[0].IsUseRelationSkill);
	EXPECT_EQ(answer.ActionList[0].MainTargetID, r.X.BattleUnitID);
}

TEST(EngineRequests, AnExtraTurnStopsTheOtherGauges)
{
	for (const bool hasExtraTurn : { false, true })
	{
		Ring r;
		if (hasExtraTurn)
			r.Give(r.A, { "AddTurn", 0, "Self" });
		r.Act();
		r.engine.Proc_ReqTurnEnd(r.A);
		EXPECT_EQ(r.X.CurrentSpd, hasExtraTurn ? 0 : 1000);
	}
}

TEST(EngineRequests, LastRoundsBuffsDoNotRefuseThoseOfTheNext)
{
	Ring r;
	// The turn start lets the engine work with the 90 before the list is cleared. Were it still
	// remembered, the weaker 10 could be refused.
	r.Hold(r.A, AtkUp, 90);
	r.engine.Proc_ReqTurnStart(r.A);
	r.A.BuffMgr.ClearAllBuff();
	r.Give(r.A, "RoundStart", { .function = "AddBuff/AtkUp", .v3 = 10, .target = "Self", .v2 = 2 });
	EXPECT_EQ(Describe(r.engine.Proc_ReqRoundStart()), "AddBuffDebuff A AtkUp 2 10");
}

TEST(EngineRequests, QAButtonsGiveAndTakeBuffs)
{
	Ring r;
	r.Hold(r.X, AtkUp, 5);
	r.Hold(r.X, Stun);
	EXPECT_EQ(Describe(r.engine.QATestAddBuff(4, 1, AtkUp, 9, 3)), "RemoveBuffDebuff X AtkUp, AddBuffDebuff X AtkUp 3 9");
	EXPECT_EQ(Describe(r.engine.QATestAddBuff(4, 1, All, 9, 3)), "");
	EXPECT_EQ(Describe(r.engine.QATestClearBuff(4, true)), "RemoveBuffDebuff X Stun");
	r.field.CurrentUnit = &r.X;
	EXPECT_EQ(Describe(r.engine.QATestClearBuff(4, false)), "");
}
