/*
 * Asks GetBOTarget which units an option would strike and compares their letters, in the order
 * returned, with an expected string. No action is played: a test sets stats, buffs, loaded dice or
 * earlier records on a Ring, and TargetsOf builds the option and passes on the sender and the aim.
 * An empty string means that nobody was found.
 */
#include "Ring.h"

#include "game/battle/model/engine/Targets.h"

using Kind = eBattleActionType;

static std::string TargetsOf(Ring& ring, const std::string& target, Fighter& sender, const BOAim& aim)
{
	std::string names;
	for (const Fighter* unit : GetBOTarget(ring.context, Option{ "Attack", 0, target }.Data(), sender, aim))
		names += NameOf(unit->BattleUnitID);
	return names;
}

// Writes the fall into the answer alone. The fighter itself still has its HP and isn't marked
// dead, unlike after Bury, so the search has to read the records to see it.
static void Fell(Ring& r, Fighter& unit) { r.Note(Kind::Damage, r.A, unit, 1000, 0); }

TEST(OptionTargets, RankedByAStat)
{
	// A letter's place is its rank, and without a number after the slash one unit is taken. HP is
	// ranked by its share of the maximum first: Y with 1000 of 2000 and Z with 500 of 1000 are
	// even, and the amount then puts Z before Y for the least and X's 80 percent before both for
	// the most. C's speed of 100 counts as 150 through SpdUp, ahead of Y's 120.
	const std::pair<const char*, const char*> cases[] = { { "HpLessAlly/All", "ACB" }, { "HpLessAllyOther", "C" },
		{ "HpLessEnemy/2", "ZY" }, { "HpLessAllUnit/3", "AZY" }, { "HpMoreAlly", "B" }, { "HpMoreAllyOther/All", "BC" },
		{ "HpMoreEnemy/2", "XY" }, { "AtkMoreAlly", "A" }, { "AtkMoreAllyOther", "C" }, { "AtkMoreEnemy/2", "YZ" },
		{ "AtkMoreAllUnit/2", "AY" }, { "DefMoreAlly/2", "BA" }, { "DefMoreAllyOther/2", "BC" }, { "DefMoreEnemy", "Z" },
		{ "DefMoreAllUnit/2", "ZB" }, { "SpdMoreAlly/2", "CA" }, { "SpdMoreAllyOther/2", "CB" }, { "SpdMoreEnemy", "Y" },
		{ "SpdMoreAllUnit/3", "CYA" }, { "TurnGaugeMoreAlly/All", "BCA" }, { "TurnGaugeMoreEnemy", "Z" },
		{ "AtkMoreAlly/0", "" } };
	Ring r;
	r.A.OriginStats = { 100, 900, 20, 110 };
	r.B.OriginStats = { 900, 100, 30, 100 };
	r.C.OriginStats = { 700, 200, 10, 100 };
	r.X.OriginStats = { 800, 300, 0, 90 };
	r.Y.OriginStats = { 1000, 500, 0, 120 };
	r.Z.OriginStats = { 1000, 500, 40, 90 };
	r.Y.MaxHp = 2000; // half of its HP, as Z after the hit, but more of them
	r.Note(Kind::Damage, r.A, r.Z, 1000, 500);
	r.Hold(r.C, eBuffType::SpdUp, 50);
	r.A.CurrentSpd = r.C.CurrentSpd = r.Z.CurrentSpd = 500; // the second pick starts from B, which is taken, so C wins the tie
	r.B.CurrentSpd = 900;
	for (const auto& [target, expected] : cases)
		EXPECT_EQ(TargetsOf(r, target, r.A, {}), expected) << target;
}

// clang-format off
TEST(OptionTargets, DrawnPickedOrRemembered)
{
	// Draws can be followed by hand. Over A, B, C a share of 0.9 is C, 0.5 is B and 0.1 is A; a
	// unit that is taken or not allowed costs a draw, so "Ally/2" with C picked passes over 0.9
	// and gets A from 0.1. Aggro of 10 each makes 30, drawn from 0 to 30: 10.5 / 31 gives 10,
	// still X, and 11.5 / 31 gives 11, which is Y. With the mark, 0.995 would still fall to X if
	// its 99999 counted.
	const struct
	{
		const char* name;
		const char* target;
		Preparation setup;
		// A pointer to a member, because the Ring of the case doesn't exist yet when the table is
		// built.
		Fighter Ring::*pick;
		const char* expected;
	} cases[] = {
		{ "self, even confused", "Self", [](Ring& r) { r.Hold(r.A, eBuffType::Confuse); }, &Ring::X, "A" },
		{ "the others, even dead", "SelfOther", [](Ring& r) { r.Bury(r.C); }, nullptr, "BC" },
		{ "the pick first, nobody twice", "Ally/2", [](Ring& r) { r.dice.next = { 0.9, 0.1 }; }, &Ring::C, "CA" },
		{ "a pick of the other side is ignored", "Ally", [](Ring& r) { r.dice.next = { 0.5 }; }, &Ring::X, "B" },
		{ "never the sender", "AllyOther/All", [](Ring& r) { r.dice.next = { 0.1, 0.9, 0.5 }; }, &Ring::B, "CB" },
		{ "a random ally ignores the pick", "AllyRnd", [](Ring& r) { r.dice.next = { 0.1 }; }, &Ring::C, "A" },
		{ "the dead, the pick first", "AllyDead/All", [](Ring& r) { r.Bury(r.B); r.Bury(r.C); r.Bury(r.X); }, &Ring::C, "CB" },
		{ "a living pick is not revived", "AllyDead", [](Ring& r) { r.Bury(r.C); }, &Ring::B, "C" },
		{ "the dead at random, the just fallen too", "AllyDeadRnd/All", [](Ring& r) { r.Bury(r.B); Fell(r, r.C); r.dice.next = { 0.9, 0.1 }; }, nullptr, "CB" },
		{ "by aggro: 10 of 30 is still the first", "Enemy", [](Ring& r) { r.dice.next = { 10.5 / 31 }; }, nullptr, "X" },
		{ "by aggro: 11 of 30 is the second", "Enemy", [](Ring& r) { r.dice.next = { 11.5 / 31 }; }, nullptr, "Y" },
		{ "a mark replaces the aggro", "EnemyRnd", [](Ring& r) { r.Hold(r.X, eBuffType::Target); r.X.Aggro = 99999; r.dice.next = { 0.995 }; }, &Ring::X, "Z" },
		{ "all the living", "Enemy/All", [](Ring& r) { Fell(r, r.X); }, &Ring::Z, "ZY" },
		{ "later waves are not there", "Enemy/All", [](Ring& r) { r.X.SetActive(false); r.Y.SetActive(false); }, nullptr, "Z" },
		{ "nobody left", "Enemy", [](Ring& r) { Fell(r, r.X); Fell(r, r.Y); Fell(r, r.Z); }, &Ring::X, "" },
		{ "stealth hides even the pick", "Enemy", [](Ring& r) { r.Hold(r.X, eBuffType::Stealth); r.Hold(r.Z, eBuffType::Stealth); }, &Ring::X, "Y" },
		{ "when all hide, the first", "Enemy", [](Ring& r) { for (Fighter* unit : r.field.EnemyUnitList) r.Hold(*unit, eBuffType::Stealth); }, &Ring::Z, "X" },
		{ "no hiding from two targets", "AtkMoreEnemy/2", [](Ring& r) { r.Hold(r.X, eBuffType::Stealth); }, nullptr, "XY" },
		{ "nor from a search by speed", "SpdMoreEnemy", [](Ring& r) { r.Hold(r.X, eBuffType::Stealth); }, nullptr, "X" },
		{ "nor from the provoked", "Enemy", [](Ring& r) { r.Hold(r.X, eBuffType::Stealth); r.Hold(r.A, eBuffType::Provocation); }, &Ring::X, "X" },
		{ "the confused hit their own", "Enemy/All", [](Ring& r) { r.Hold(r.A, eBuffType::Confuse); r.Bury(r.B); }, &Ring::X, "C" },
		{ "the last option's targets", "HitTargetList", [](Ring& r) { r.context.PrevTargetList = { &r.Z, &r.X }; Fell(r, r.Z); }, nullptr, "ZX" },
		{ "the other party, even dead", "HitTarget", [](Ring& r) { r.Bury(r.Y); }, &Ring::Y, "Y" },
		{ "its own attacker before a fellow's", "Attacker", [](Ring& r) { r.Note(Kind::ShieldDamage, r.Y, r.A); r.Note(Kind::Damage, r.Z, r.B, 9, 9); }, nullptr, "Y" },
		{ "else a fellow's", "Attacker", [](Ring& r) { r.Note(Kind::Damage, r.Z, r.B, 9, 9); }, nullptr, "Z" },
		{ "no attacker", "Attacker", AsItIs, &Ring::X, "" },
		{ "whose turn it is", "TurnOwnerUnit", [](Ring& r) { r.context.answer.CurrentGroup().CurActionUnitID = r.Y.BattleUnitID; }, nullptr, "Y" },
		{ "a named player", "UnitTID/103", AsItIs, nullptr, "C" },
		{ "never a named monster", "UnitTID/104", AsItIs, nullptr, "" },
	};
	for (const auto& test : cases)
	{
		Ring ring;
		test.setup(ring);
		EXPECT_EQ(TargetsOf(ring, test.target, ring.A, { test.pick ? &(ring.*test.pick) : nullptr }), test.expected) << test.name;
	}
}
// clang-format on

TEST(OptionTargets, TheFallenAreHitOnOnlyByJoinersOrForWantOfOthers)
{
	// X and Y have fallen in this action. A joiner still strikes the picked X, while the current
	// attacker turns to the living Z. Once Z is down too, the pick is struck again, where an aim
	// without either flag would find nobody.
	Ring r;
	Fell(r, r.X);
	Fell(r, r.Y);
	EXPECT_EQ(TargetsOf(r, "Enemy", r.A, { .pickUnit = &r.X, .isJoin = true }), "X");
	EXPECT_EQ(TargetsOf(r, "Enemy", r.A, { .pickUnit = &r.X, .isNowAtkTarget = true }), "Z");
	Fell(r, r.Z);
	EXPECT_EQ(TargetsOf(r, "Enemy", r.A, { .pickUnit = &r.X, .isNowAtkTarget = true }), "X");
	EXPECT_EQ(TargetsOf(r, "Enemy", r.A, { .isNowAtkTarget = true }), "Z");
}

// With equal stats the units come in list order. Seen from the boss, both sides are complete;
// SelfOther seen from Y, however, yields Z and leaves the boss out.
TEST(OptionTargets, ABossStandsOnTheMonstersSide)
{
	Ring r;
	r.MakeBoss(r.X);
	EXPECT_EQ(TargetsOf(r, "AtkMoreAlly/All", r.X, {}), "XYZ");
	EXPECT_EQ(TargetsOf(r, "AtkMoreEnemy/All", r.X, {}), "ABC");
	EXPECT_EQ(TargetsOf(r, "SelfOther", r.Y, {}), "Z");
}
