/*
 * Checks the damage formula, the landing rate of effects and the hit roll against numbers worked
 * out by hand. A table row changes a freshly built Ring through its setup, one engine function is
 * called with A acting on X, and the result is compared with the row. Without changes A deals 400,
 * so an expected value shows which factor was applied and whether factors add or multiply. Random
 * draws are queued in dice.next before the call, often just beside a threshold, so the side on
 * which a roll falls proves the rate.
 */
#include "Ring.h"

#include "game/battle/model/engine/Damage.h"
#include "game/battle/model/engine/Rolls.h"

using enum eBuffType;
using Kind = eBattleActionType;
using Stat = eBattleStats;

// Gives A and X different attributes and adds the table row for that pair. The two factors are
// separate: damage scales the blow (400 x 1.25 = 500), while accuracy scales the chance to land,
// so 100 with 0.5 becomes 50 and a draw of 0.51 misses. A row with accuracy 0 leaves the damage at
// 400 even though its damage factor is 2.
static void MatchUp(Ring& r, float accuracy, float damage)
{
	r.A.UnitAttributeType = eUnitAttributeType::Destruction;
	r.X.UnitAttributeType = eUnitAttributeType::Agility;
	r.table.UnitAttributes.Add({ r.A.UnitAttributeType, r.X.UnitAttributeType, accuracy, damage });
}

// Makes a critical hit certain unless X resists it. Both stats are in tenths of a percent.
static void AlwaysCritical(Ring& r)
{
	// This is 200 percent, so a resistance of 190 points still leaves 10, and a draw of 0.11 just
	// misses it.
	r.Stat(r.A, Stat::CRI_RATE) = 2000;
	// This adds 50 percent, turning 400 into 600. Critical damage options add to it before
	// multiplying: 50 + 75 - 25 = 100 percent gives 800.
	r.Stat(r.A, Stat::CRI_DMG) = 500;
}

// Replaces the stats from which A's first skill takes its damage. The text goes through
// ReadDamageBase, so the rows test the parser too: brackets, spaces and letter case make no
// difference, the first term is weighted by v3 and the second by v2. With 200 of 1000 HP left,
// "[ATK] / [CostHp]/def" gives 400 + 25% of 800 = 600, and the third term adds nothing.
static void SetBase(Ring& r, const char* text) { r.A.SkillParList[0].DmgBase = ReadDamageBase(text); }

// clang-format off
TEST(DamageFormula, EachStepGivesWhatWasWorkedOutByHand)
{
	// Sources of the same kind add up and different kinds multiply. Attack buffs of 50 and -25
	// give 400 x 1.25 = 500, not 450. Defence divides by its share of 5000: 1000 gives 400 x 5000
	// / 6000 = 333.3, cut to 333. The stat gap row caps the gap, not the bonus: 80 is cut to 50,
	// and 50 x 0.5 = 25 percent. In the relation row the unknown id 999 counts as zero attack, so
	// (400 + 800 + 0) / 3 = 400.
	const struct
	{
		const char* name;
		Preparation setup;
		int damage;
		// The kind is checked beside the damage because some rows give 400 either way: a critical
		// hit without bonus damage differs from a plain one in its kind alone. A critical hit also
		// hides the strong match-up's kind while keeping its factor, 400 x 1.25 x 1.5 = 750.
		Kind kind = Kind::Damage;
		Option attack = kAttack;
	} cases[] = {
		{ "plain", AsItIs, 400 },
		{ "defence halves at its constant", [](Ring& r) { r.Stat(r.X, Stat::DEF) = 5000; }, 200 },
		{ "rounded down", [](Ring& r) { r.Stat(r.X, Stat::DEF) = 1000; }, 333 },
		{ "up and down buffs both of the base", [](Ring& r) { r.Hold(r.A, AtkUp, 50); r.Hold(r.A, AtkDown, -25); }, 500 },
		{ "raid level's attack is buffed too", [](Ring& r) { r.A.AddStats[1] = 200; r.Hold(r.A, AtkUp, 50); }, 900 },
		{ "two terms", [](Ring& r) { SetBase(r, "[ATK] / [CostHp]/def"); r.A.SetHP(200); }, 600, Kind::Damage, { .function = "Attack", .v3 = 100, .v2 = 25 } },
		{ "one term ignores the second value", AsItIs, 400, Kind::Damage, { .function = "Attack", .v3 = 100, .v2 = 25 } },
		{ "hp and nowhp", [](Ring& r) { SetBase(r, "hp/nowhp"); r.A.SetHP(200); }, 1100, Kind::Damage, { .function = "Attack", .v3 = 100, .v2 = 50 } },
		{ "def and spd", [](Ring& r) { SetBase(r, "def/spd"); r.Stat(r.A, Stat::DEF) = 70; }, 120, Kind::Damage, { .function = "Attack", .v3 = 100, .v2 = 50 } },
		{ "unknown term", [](Ring& r) { SetBase(r, "luck"); }, 0 },
		{ "skill level", [](Ring& r) { r.SetSkillLevel(r.A, { 2, eSkillLevelUpType::Damage, 25 }); }, 500 },
		{ "strong", [](Ring& r) { MatchUp(r, 1, 1.25f); }, 500, Kind::StrongDamage },
		{ "weak", [](Ring& r) { MatchUp(r, 0.5f, 0.75f); }, 300, Kind::WeakDamage },
		{ "neutral row", [](Ring& r) { MatchUp(r, 0, 2); }, 400 },
		{ "a weak match-up halves the chance", [](Ring& r) { MatchUp(r, 0.5f, 1); r.dice.next = { 0.51 }; }, 0, Kind::DamageEVD, { .function = "Attack", .v3 = 100, .rate = 100 } },
		{ "the stunned cannot evade", [](Ring& r) { r.Stat(r.X, Stat::EVD) = 5000; r.Hold(r.X, Stun); }, 400, Kind::Damage, { .function = "Attack", .v3 = 100, .rate = 100 } },
		{ "critical keeps the attribute's factor", [](Ring& r) { AlwaysCritical(r); MatchUp(r, 1, 1.25f); }, 750, Kind::CriticalDamage },
		{ "equal resistance never crits", [](Ring& r) { AlwaysCritical(r); r.Stat(r.X, Stat::CRI_RES) = 2000; r.dice.next = { 0 }; }, 400 },
		{ "rate buffs are points", [](Ring& r) { r.Hold(r.A, CriRateUp, 30); r.Hold(r.A, CriDmgUp, 25); r.dice.next = { 0.29 }; }, 500, Kind::CriticalDamage },
		{ "critical rate option", [](Ring& r) { r.Give(r.A, "OnAttackCalc", { "CriRate", 30 }); r.dice.next = { 0.29 }; }, 400, Kind::CriticalDamage },
		{ "critical resistance option", [](Ring& r) { AlwaysCritical(r); r.Give(r.X, "OnHitCalc", { "CriRes", 190 }); r.dice.next = { 0.11 }; }, 400 },
		{ "critical rate by speed", [](Ring& r) { r.Give(r.A, "OnAttackCalc", { "CriRateBySpdRate", 50 }); r.dice.next = { 0.49 }; }, 400, Kind::CriticalDamage },
		{ "critical rate by resistance", [](Ring& r) { r.Stat(r.A, Stat::CRI_RES) = 400; r.Give(r.A, "OnAttackCalc", { "CriRateByCriRes", 50 }); r.dice.next = { 0.19 }; }, 400, Kind::CriticalDamage },
		{ "critical damage of both sides", [](Ring& r) { AlwaysCritical(r); r.Give(r.A, "OnAttackCalc", { "CriDmg", 75 }); r.Give(r.X, "OnHitCalc", { "CriDmg", -25 }); }, 800, Kind::CriticalDamage },
		{ "the three timings compound", [](Ring& r) {
			// Sums are kept per timing and then multiplied: 400 x 1.5 x 2 x 0.75 = 900. Adding all
			// three would give 125 percent and 900 as well, so the next row, with two options in
			// one timing, is what shows addition inside a timing: 50 + 50 gives 800.
			r.Give(r.A, { .function = "DmgRate/Normal", .v3 = 50, .timing = "OnActionCalc" });
			r.Give(r.A, "OnAttackCalc", { "DmgRate/Normal", 100 });
			r.Give(r.X, "OnHitCalc", { "DmgRate/Normal", -25 }); }, 900 },
		{ "one timing adds up", [](Ring& r) { r.Give(r.A, "OnAttackCalc", { "DmgRate/Normal", 50 }); r.Give(r.A, "OnAttackCalc", { "DmgRate/Normal", 50 }); }, 800 },
		{ "another skill's modifier", [](Ring& r) { r.Give(r.A, { .function = "DmgRate/Normal", .v3 = 50, .timing = "OnActionCalc", .skill = 2 }); }, 400 },
		{ "a modifier that misses its roll", [](Ring& r) { r.Give(r.A, "OnAttackCalc", { .function = "DmgRate/Normal", .v3 = 50, .rate = 50 }); r.dice.next = { 0.9, 0.6 }; }, 400 },
		{ "by lost HP", [](Ring& r) { r.X.SetHP(600); r.Give(r.A, "OnAttackCalc", { "DmgRate/CostHp", 25 }); }, 500 },
		{ "by maximum HP, scaled by a passive", [](Ring& r) { r.Give(r.X, "OnPassive", { "FixMaxHPByHPBaseDmg", 50 }); r.Give(r.A, "OnAttackCalc", { "DmgRate/MaxHp", 25 }); }, 525 },
		{ "by stacks, up to a limit", [](Ring& r) { for (int i = 0; i < 3; i++) r.Hold(r.X, Poison); r.Give(r.A, "OnAttackCalc", { .function = "DmgRateDeBuffCnt/Poison", .v3 = 25, .v2 = 2 }); }, 600 },
		{ "by turn, at a period's end", [](Ring& r) { r.field.BattleTurn = 7; r.Give(r.A, "OnAttackCalc", { .function = "DmgRateByTurn", .v3 = 25, .v1 = 2, .v2 = 3 }); }, 600 },
		{ "by turn, within a period", [](Ring& r) { r.field.BattleTurn = 6; r.Give(r.A, "OnAttackCalc", { .function = "DmgRateByTurn", .v3 = 25, .v1 = 2, .v2 = 3 }); }, 400 },
		{ "by turn, without a period", [](Ring& r) { r.Give(r.A, "OnAttackCalc", { "DmgRateByTurn", 25 }); }, 400 },
		{ "by a stat gap, up to a limit", [](Ring& r) { r.Stat(r.X, Stat::SPD) = 180; r.Give(r.A, "OnAttackCalc", { .function = "DmgRateByStatGap/SPD", .v3 = 0.5f, .v2 = 50 }); }, 500 },
		{ "by a debuff's value", [](Ring& r) { r.Hold(r.X, SpdDown, -50); r.Give(r.A, "OnAttackCalc", { "DmgRateDeBuffValue/SpdDown", 50 }); }, 500 },
		{ "half the defence's effect ignored", [](Ring& r) { r.Stat(r.X, Stat::DEF) = 5000; r.Give(r.A, "OnAttackCalc", { "DefPenetrate", 50 }); }, 300 },
		{ "strengthened after weakened", [](Ring& r) { r.Hold(r.X, Strengthen, 25); r.Hold(r.X, Weaken, 50); }, 450 },
		{ "never a heal", [](Ring& r) { r.Hold(r.X, Strengthen, 200); }, 0 },
		{ "frozen and marked", [](Ring& r) { r.Hold(r.X, Freeze, 150); r.Hold(r.X, Target, 25); }, 750 },
		{ "overcharge passes the first skill by", [](Ring& r) { r.Hold(r.A, OverCharge, 50); }, 400 },
		{ "overcharge", [](Ring& r) { r.Hold(r.A, OverCharge, 50); }, 600, Kind::Damage, { .function = "Attack", .v3 = 100, .skill = 2 } },
		{ "arena, turn 10: 401 x 0.65", [](Ring& r) { r.field.BattleType = eBattleType::QUEST_ARENA_BATTLE; r.field.BattleTurn = 10; r.Stat(r.A, Stat::ATK) = 401; }, 260 },
		{ "the top of the spread", [](Ring& r) { r.config.MaxDmgRndRatio = 1.25f; r.dice.next = { 0.5, 1 }; }, 500 },
		{ "the newest weak point", [](Ring& r) { r.X.WeakNessPoint = 25; r.Note(Kind::AddWeakPoint, r.A, r.X, 0, 0, 50); }, 600 },
		{ "no weak point yet", [](Ring& r) { r.Note(Kind::AddWeakPoint, r.A, r.X, 0, 0, 50); }, 400 },
		{ "a relation averages, has no attribute, and counts the absent", [](Ring& r) { MatchUp(r, 1, 2); r.Stat(r.B, Stat::ATK) = 800; r.Relate(r.A, { 101, 102, 999 }); }, 400 },
		{ "a relation averages modifiers", [](Ring& r) { r.Relate(r.A, { 101, 102 }); r.Give(r.B, "OnAttackCalc", { "DmgRate/Normal", 50 }); }, 500 },
		{ "QA: all critical, no spread", [](Ring& r) { r.config.MaxDmgRndRatio = 9; r.field.QA = { .isRandomDmg = false, .isNotCalcCritical = true }; }, 400, Kind::CriticalDamage },
	};
	for (const auto& test : cases)
	{
		SCOPED_TRACE(test.name);
		// A new Ring for each row keeps buffs, recorded actions and unused draws from leaking into
		// the next.
		Ring ring;
		// Done before the setup, so that a row could still choose another action.
		ring.A.SetCurrentAction(eBattleAction::Skill_1);
		test.setup(ring);
		QuestUnitActionData record;
		// The damage is returned and the kind is written into the record, so both have to be
		// compared.
		EXPECT_EQ(CalcDamage(ring.context, ring.A, ring.X, test.attack.Data(), record), test.damage);
		EXPECT_EQ(EnumText(record.ActionType), EnumText(test.kind));
	}
}

// Follows a base rate of 40 through GetBOBuffDebuffRate. The attribute and the skill level
// multiply, 40 x 0.5 x 1.5 = 30, and so do the giver's raise and the receiver's cut, 40 x 1.5 x
// 0.75 = 45. A cut of 150 percent stops at 0.01 and not at 0, because IsBOAccRate lets a rate of 0
// hit without a roll.
TEST(DamageFormula, LandingRates)
{
	const struct
	{
		const char* name;
		Preparation setup;
		const char* function;
		float rate;
	} cases[] = {
		{ "attribute and skill level", [](Ring& r) { MatchUp(r, 0.5f, 1); r.SetSkillLevel(r.A, { 2, eSkillLevelUpType::Per, 50 }); }, "AddDeBuff/Stun", 30 },
		{ "raised, then cut", [](Ring& r) { r.Give(r.A, "OnPassive", { "DeBuffGiveRateUp", 50 }); r.Give(r.X, "OnPassive", { "DeBuffTakeRateDown", 25 }); }, "AddDeBuff/Stun", 45 },
		{ "a full cut is no sure hit", [](Ring& r) { r.Give(r.X, "OnPassive", { "DeBuffTakeRateDown", 150 }); }, "AddDeBuff/Stun", 0.01f },
		{ "only debuffs are cut", [](Ring& r) { r.Give(r.X, "OnPassive", { "DeBuffTakeRateDown", 50 }); }, "TurnGaugeDown", 40 },
		{ "its amplifier triples", [](Ring& r) { r.Hold(r.X, BurnDmg); }, "AddDeBuff/Burn", 120 },
		{ "another amplifier does not", [](Ring& r) { r.Hold(r.X, BurnDmg); }, "AddDeBuff/Poison", 40 },
	};
	for (const auto& test : cases)
	{
		Ring ring;
		test.setup(ring);
		const BattleOptionData option = Option{ .function = test.function, .rate = 40 }.Data();
		EXPECT_FLOAT_EQ(GetBOBuffDebuffRate(ring.context, option, ring.A, ring.X), test.rate) << test.name;
	}
}
// clang-format on

TEST(DamageFormula, EvasionOverAccuracyLowersPositiveRatesOnly)
{
	// The evasion of 300 less the accuracy of 100 is 20 percent, which lowers 100 to 80; draws of
	// 0.79 and 0.81 lie on either side. A rate of -50 is rolled as a plain 50 that evasion does
	// not touch.
	const struct
	{
		float rate;
		double draw;
		bool hits;
	} cases[] = { { 100, 0.79, true }, { 100, 0.81, false }, { -50, 0.49, true }, { -50, 0.51, false }, { 0, 1, true } };
	for (const auto& test : cases)
	{
		Ring ring;
		ring.Stat(ring.X, Stat::EVD) = 300;
		ring.Stat(ring.A, Stat::ACC) = 100;
		ring.dice.next = { test.draw };
		EXPECT_EQ(IsBOAccRate(ring.context, test.rate, ring.A, eBattleAction::NONE, ring.X), test.hits) << test.rate;
		// A leftover draw means that no roll was made. This has to hold for rate 0 alone, since an
		// extra or missing roll would shift the draws of everything after it.
		EXPECT_EQ(ring.dice.next.empty(), test.rate != 0);
	}
}
