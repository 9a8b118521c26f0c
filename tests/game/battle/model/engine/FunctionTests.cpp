/*
 * Plays whole actions and compares the text of what they recorded with the expected text, so both
 * the numbers and the order of effects are fixed. Check builds a Ring for a case, applies its
 * setup, gives the options to A, lets A act and describes the records. The tests go by families of
 * option functions, and many cases place two or three options in a row to show what an earlier one
 * leaves for a later one. Helpers hold the buff mixture and the cool times that several cases
 * share.
 */
#include "Ring.h"

using enum eBuffType;
using Stat = eBattleStats;

namespace
{
/// A's first skill has these options and is used on X.
struct Case
{
	const char* name;
	// Runs before the options are given, so it can prepare units, buffs, reactions and queued
	// draws.
	Preparation setup;
	// The order counts: bleeding given before the attack leaves nothing, while after a hit of 400
	// it holds 25 percent of that, 100.
	std::vector<Option> options;
	// Records are separated by commas, and a bar starts the list of a joiner or a triggered skill.
	// A damage record reads HP before, HP after, amount, so "Damage X 1000 600 400" is a plain
	// hit. Zeros at the end are left out, but zeros between values stay. An empty text expects no
	// record at all, which is how refusals without a message are tested.
	const char* records;
};

// Compares the complete text, so an additional record fails a case just as a missing one does.
// Cases share nothing, because each has its own Ring.
void Check(std::initializer_list<Case> cases)
{
	for (const Case& test : cases)
	{
		SCOPED_TRACE(test.name);
		Ring ring;
		test.setup(ring);
		for (const Option& option : test.options)
			ring.Give(ring.A, option);
		EXPECT_EQ(Describe(ring.Act()), test.records);
	}
}

// A turn count that marks a buff as permanent. Clearing, shortening and lengthening pass such a
// buff by, and its value changes only when v1 is 1. Death and revival remove it all the same.
constexpr int kForGood = 9999;
// Two full hits, not one hit split in two: X goes from 1000 to 600 and then to 200.
const Option kTwoHits{ "Attack/2", 100 };

// Puts the duration into v2, where the buff functions read it. Other functions use the same field
// for a count or a change of turns, so a negative value shortens a buff or a cool time.
Option Timed(std::string function, float value, int turns, std::string target = "Enemy")
{
	return { .function = std::move(function), .v3 = value, .target = std::move(target), .v2 = turns };
}

// Gives X one example of each way a buff can answer to clearing, copying and changing turns. The
// order of holding matters, since the expected records list the buffs in it.
void HoldAMixture(Ring& r)
{
	// With one turn left, shortening by one brings it to 0 and removes it, while DefUp goes from 3
	// to 2 and stays.
	r.Hold(r.X, AtkUp, 25, 1);
	r.Hold(r.X, DefUp, 50, 3);
	// Permanent, so "clear all buffs" must leave it out of the records.
	r.Hold(r.X, SpdUp, 25, kForGood);
	r.Hold(r.X, Poison, 25, 1);
	r.Hold(r.X, Stun, 0, 2);
	// Stays through the clearing of all buffs and of all debuffs, and is not copied with the
	// debuffs either.
	r.Hold(r.X, Dispositionboss, 0, 2);
}

// Leaves one skill ready and one cooling down. Indices start at 0 while options count skills from
// 1, so "CoolTimeClear/3" is recorded as skill 2. The full times follow from raising both by 5:
// the records show 3 and 2, so they stop at 3 and 4.
void CoolDown(Ring& r)
{
	r.X.SkillParList[1].Skill_Cur_CoolTime = 0;
	r.X.SkillParList[2].Skill_Cur_CoolTime = 2;
}
} // namespace

// clang-format off
TEST(OptionFunctions, Attacks)
{
	// Hits go on after a death: from 300 HP the first leaves -100 and the second -500, yet the
	// buffs are removed and OnDie runs just once, between them. A reflection stops at 1 HP, so 200
	// against 50 leaves 1, but it does not lift an attacker whom a counterattack has already
	// brought to -50. FixMaxDmgByOneShot takes its value as a number when v2 is 1 and as a
	// percentage otherwise, so 25 allows 250.
	Check({
		{ "hits see each other", AsItIs, { kTwoHits, { "AddAttack/1", 25 } }, "Damage X 1000 600 400, Damage X 600 200 400, Damage X 200 100 100" },
		{ "evaded: only its own reaction", [](Ring& r) { r.dice.next = { 0.9 }; r.Hold(r.X, DmgReflect, 50); r.Give(r.X, "OnEvade", { "Attack", 25, "Attacker" }); r.Give(r.X, "OnHit", { "AddTurn", 0, "Self" }); },
			{ { .function = "Attack", .v3 = 100, .rate = 50 } }, "DamageEVD X, Damage A 1000 900 100" },
		{ "reactions in their order", [](Ring& r) {
			// The hit of 400 feeds two of these: BloodMark heals the attacker by 25 percent, 100,
			// and the reflection returns 50 percent, 200. The heal comes first, so A goes from 500
			// to 600 and then to 400.
			r.Hold(r.X, DmgReflect, 50); r.Hold(r.X, Sleep); r.Hold(r.X, BloodMark, 25); r.A.SetHP(500);
			// The different gauge values tell the sources apart in the records: A's own OnAction
			// option gives 250, OnAttack then 500, and X's OnHit 750, after the sleep has ended
			// and before the reflection.
			r.Give(r.X, "OnHit", { "TurnGaugeUp", 75, "Self" }); r.Give(r.A, "OnAttack", { "TurnGaugeUp", 50, "Self" }); },
			{ kAttack, { .function = "TurnGaugeUp", .v3 = 25, .target = "Self", .timing = "OnAction" } },
			"Damage X 1000 600 400, TurnSPDUp A 0 0 250, TurnSPDUp A 0 0 500, Recovery A 500 600 100, RemoveBuffDebuff X Sleep, TurnSPDUp X 0 0 750, ReflectDamage A 600 400 200" },
		{ "death takes all buffs and is mourned once", [](Ring& r) { r.X.SetHP(300); r.Hold(r.X, DmgReflect, 50, kForGood); r.Give(r.X, "OnDie", { "TurnGaugeDown", 25, "HitTarget" }); },
			{ kTwoHits }, "Damage X 300 -100 400, RemoveBuffDebuff X DmgReflect, TurnSPDDown A 0 0 -250, Damage X -100 -500 400" },
		{ "a boss takes the others along", [](Ring& r) { r.MakeBoss(r.X); r.X.SetHP(1); r.Bury(r.Z); }, { kAttack, { "AddAttack/1", 100, "HpMoreEnemy" } }, "Damage X 1 -399 400, BossKill Y, BossKill Y" },
		{ "a raid boss keeps its buffs", [](Ring& r) { r.MakeBoss(r.X, eBattleUnitType::RaidBoss); r.X.SetHP(1); r.Hold(r.X, AtkUp); }, { kAttack }, "Damage X 1 -399 400" },
		{ "a cap by number", [](Ring& r) { r.Give(r.X, "OnHitCalc", { .function = "FixMaxDmgByOneShot", .v3 = 70, .v2 = 1 }); }, { kAttack }, "Damage X 1000 930 70" },
		{ "a cap by percent", [](Ring& r) { r.Give(r.X, "OnHitCalc", { "FixMaxDmgByOneShot", 25 }); }, { kAttack }, "Damage X 1000 750 250" },
		{ "a forced kill passes blocks", [](Ring& r) { r.Hold(r.X, DmgBlock); r.Give(r.A, "OnAttackCalc", { "ForceKill" }); }, { kAttack }, "Damage X 1000 0 1000, RemoveBuffDebuff X DmgBlock" },
		{ "but spares bosses", [](Ring& r) { r.MakeBoss(r.X); r.Give(r.A, "OnAttackCalc", { "ForceKill" }); }, { kAttack }, "Damage X 1000 600 400" },
		{ "a reflection never kills", [](Ring& r) { r.A.SetHP(50); r.Hold(r.X, DmgReflect, 50); }, { kAttack }, "Damage X 1000 600 400, ReflectDamage A 50 1 200" },
		{ "nor revives", [](Ring& r) { r.A.SetHP(50); r.Hold(r.X, DmgReflect, 50); r.Give(r.X, "OnHit", { "Attack", 25, "Attacker" }); }, { kAttack },
			"Damage X 1000 600 400, Damage A 50 -50 100, ReflectDamage A -50 -50 200" },
		{ "the preview costs no HP", [](Ring& r) { r.field.BattleType = eBattleType::QUEST_PREVIEW; }, { kTwoHits }, "Damage X 1000 1000 400, Damage X 1000 1000 400" },
		{ "immune to attacks", [](Ring& r) { r.Give(r.X, "OnPassive", { "ImmuneSkill/eBOFunc_Attack" }); }, { kAttack, { "AddAttack/1", 25 } }, "Damage X 1000 900 100" },
	});
}

// Follows one blow through what can stand before X's HP. A protector takes its share first: 25
// percent of 400 is 100 for Y and 300 for X, and once Y has fallen X takes the full 400. The
// protector is the unit that gave the buff, which is why Y is passed as the last argument and why
// a buff from X itself has no effect.
TEST(OptionFunctions, BlocksProtectorsAndShields)
{
	// A shield of 500 keeps 100 after the first hit, and the second passes 300 on to HP. A shield
	// of exactly 400 breaks and leaves a damage record of zero, while one of 400.5 is recorded as
	// 0 but still holds, so the boss must not count as dead. A reflection is worked out from the
	// whole blow, even if a shield took all of it. Full blocks come before counted ones, so the
	// count is not used up.
	Check({
		{ "a full block spares the count", [](Ring& r) { r.Hold(r.X, DmgBlock); r.Hold(r.X, DmgBlockCount, 1); r.Hold(r.X, DmgReflect, 50); }, { kAttack }, "DmgBlock X 1000 1000" },
		{ "a count of two", [](Ring& r) { r.Hold(r.X, DmgBlockCount, 2); }, { { "Attack/3", 100 } },
			"DmgBlock X 1000 1000, UpdateBuffValue X 2 1, DmgBlock X 1000 1000, RemoveBuffDebuff X DmgBlockCount, Damage X 1000 600 400" },
		{ "a shield holds, then breaks", [](Ring& r) { r.Hold(r.X, Shield, 500); }, { kTwoHits },
			"ShieldDamage X 500 100 400, ShieldDamage X 1000 0 100, RemoveBuffDebuff X Shield, Damage X 1000 700 300" },
		{ "an equal blow breaks it", [](Ring& r) { r.Hold(r.X, Shield, 400); }, { kAttack }, "ShieldDamage X 1000 0 400, RemoveBuffDebuff X Shield, Damage X 1000 1000" },
		{ "half a point of shield left is no death", [](Ring& r) { r.MakeBoss(r.X); r.Hold(r.X, Shield, 400.5f); }, { kAttack }, "ShieldDamage X 400 0 400" },
		{ "a new shield is whole though the last one broke", [](Ring& r) { r.Hold(r.X, Shield, 400); }, { kAttack, Timed("AddBuff/Shield", 50, 2), { "AddAttack/1", 100 } },
			"ShieldDamage X 1000 0 400, RemoveBuffDebuff X Shield, Damage X 1000 1000, AddBuffDebuff X Shield 2 500, ShieldDamage X 500 100 400" },
		{ "penetration", [](Ring& r) { r.Hold(r.X, Shield, 500); r.Give(r.A, "OnAttackCalc", { "ShieldPenetrate", 100 }); }, { kAttack }, "Damage X 1000 600 400" },
		{ "an absorbed hit is reflected whole, into a shield", [](Ring& r) { r.Hold(r.X, Shield, 500); r.Hold(r.X, DmgReflect, 50); r.Hold(r.A, Shield, 300); }, { kAttack },
			"ShieldDamage X 500 100 400, ReflectShieldDamage A 300 100 200" },
		{ "immortal", [](Ring& r) { r.X.SetHP(100); r.Hold(r.X, Athanasia); r.Hold(r.X, Shield, 100); }, { kTwoHits },
			"ShieldDamage X 100 0 100, RemoveBuffDebuff X Shield, Damage X 100 1 300, Damage X 1 1 400" },
		{ "a protector shares until it falls", [](Ring& r) { r.Y.SetHP(100); r.Hold(r.X, AllyProtection, 25, 2, &r.Y); }, { kTwoHits },
			"AllyProtected Y 100 0 100, Damage X 1000 700 300, Damage X 700 300 400" },
		{ "through its own block and shield", [](Ring& r) { r.Hold(r.Y, DmgBlockCount, 1); r.Hold(r.Y, Shield, 150); r.Hold(r.X, AllyProtection, 25, 2, &r.Y); }, { kTwoHits },
			"DmgBlockAllyProtected Y 1000 1000, RemoveBuffDebuff Y DmgBlockCount, Damage X 1000 700 300, AllyProtectedShield Y 150 50 100, Damage X 700 400 300" },
		{ "nobody protects itself", [](Ring& r) { r.Hold(r.X, AllyProtection, 25); }, { kAttack }, "Damage X 1000 600 400" },
	});
}

// Covers healing, drain, revival and setting HP. A heal is lowered first and then raised: half of
// 1000 is 500, HealRateDown makes it 250, the skill level doubles it to 500 and HealRate brings it
// to 750. A negative heal is a cost and skips the lowering.
TEST(OptionFunctions, Heals)
{
	// Unequal HP on both sides shows whose values are used: 25 percent of the maximum is 250 for X
	// but 500 for A.
	const Preparation hurt = [](Ring& r) { r.X.SetHP(200); r.A.MaxHp = 2000; r.A.SetHP(400); };
	// NowHp looks at the HP from before the action: the second heal gives 100, half of the
	// original 200, although X already has 450. CostHp looks at the present: X then lacks 450 of
	// 1000 and gets 225. With 950 HP a heal of 250 leaves a surplus of 200, which becomes a shield
	// of 70, whereas a drain beyond the maximum is simply lost. A drain without earlier damage
	// records nothing.
	Check({
		{ "the receiver's bases", hurt, { { "Heal/MaxHp", 25 }, { "Heal/NowHp", 50 }, { "Heal/CostHp", 50 } }, "Recovery X 200 450 250, Recovery X 450 550 100, Recovery X 550 775 225" },
		{ "the sender's bases", hurt, { { "HealSender/MaxHp", 25 }, { "HealSender/NowHp", 25 }, { "HealSender/CostHp", 50 } }, "Recovery X 200 700 500, Recovery X 700 800 100, Recovery X 800 900 100" },
		{ "lowered, then raised by level and option", [](Ring& r) { r.X.SetHP(1); r.Hold(r.X, HealRateDown, 50); r.SetSkillLevel(r.A, { 2, eSkillLevelUpType::Heal, 100 }); r.Give(r.X, "OnHitCalc", { "HealRate", 50 }); },
			{ { "Heal/MaxHp", 50 } }, "Recovery X 1 751 750" },
		{ "a cost is not lowered", [](Ring& r) { r.Hold(r.X, HealRateDown, 50); }, { { "Heal/MaxHp", -25 } }, "Recovery X 1000 750 -250" },
		{ "the surplus becomes a shield", [](Ring& r) { r.X.SetHP(950); r.Give(r.X, "OnHeal", { "AddTurn", 0, "Self" }); }, { { "Heal/MaxHp", 25 } },
			"Recovery X 950 1000 250, AddBuffDebuff X Shield 2 70, AddTurn X 0 10000" },
		{ "drain, without a shield", [](Ring& r) { r.A.SetHP(900); }, { kAttack, { "DmgDrainHp", 50, "Self" } }, "Damage X 1000 600 400, Recovery A 900 1000 200" },
		{ "nothing to drain", AsItIs, { { "DmgDrainHp", 50, "Self" } }, "" },
		{ "revival clears even the permanent", [](Ring& r) { r.Bury(r.B); r.Hold(r.B, AtkUp, 1, kForGood); r.Hold(r.B, Stun); }, { { "Resurrection", 25, "AllyDead" } },
			"RemoveBuffDebuff B Stun, RemoveBuffDebuff B AtkUp, Resurrection B 0 250 250" },
		{ "set HP", AsItIs, { { "SetHp", 50 }, kAttack }, "SetHp X 0 500, Damage X 500 100 400" },
	});
}

// Covers when a buff is accepted, replaced or refused, and how its value is fixed on the way in.
// The skill level scales both signs, so 20 becomes 30 and -20 becomes -30, and limits then hold:
// -150 becomes -99 for attack and -95 becomes -90 for speed. HealRateDown is stored as a positive
// number, so -120 ends as 99.
TEST(OptionFunctions, AddingBuffs)
{
	// Held at 30 for the default two turns. A newcomer of 20 is refused although it lasts five
	// turns, so strength counts before duration, except that a permanent buff of 5 replaces it and
	// then withstands 90.
	const Preparation holdsAtkUp = [](Ring& r) { r.Hold(r.X, AtkUp, 30); };
	// Replacing is recorded as a removal followed by an addition. Poison is the exception that
	// stacks: with nine held, the tenth is added and the eleventh refused. A block is recorded
	// when it stops a buff, but v1 = 1 passes it. Provocation on oneself and protection for an
	// enemy are refused silently, as is a group name that is no group. When the draw of 0.6 misses
	// a rate of 50, the weak point is still recorded before the resistance.
	Check({
		{ "with skill level and reaction", [](Ring& r) { r.SetSkillLevel(r.A, { 2, eSkillLevelUpType::Buff, 50 }); r.Give(r.X, "OnBuff", { "AddTurn", 0, "Self" }); r.Give(r.X, "OnDeBuff", { "TurnGaugeUp", 25, "Self" }); },
			{ Timed("AddBuff/AtkUp", 20, 2), Timed("AddDeBuff/DefDown", -20, 1) }, "AddBuffDebuff X AtkUp 2 30, AddTurn X 0 10000, AddBuffDebuff X DefDown 1 -30, TurnSPDUp X 0 0 250" },
		{ "four shields are one type", [](Ring& r) { r.Stat(r.A, Stat::DEF) = 200; r.A.MaxHp = 2000; },
			{ Timed("AddBuff/ShieldDef", 50, 1), Timed("AddBuff/ShieldAtk", 50, 1), Timed("AddBuff/ShieldHp", 50, 1), Timed("AddBuff/Shield", 50, 1) },
			"AddBuffDebuff X Shield 1 100, RemoveBuffDebuff X Shield, AddBuffDebuff X Shield 1 200, RemoveBuffDebuff X Shield, AddBuffDebuff X Shield 1 1000" },
		{ "a weaker one is refused", holdsAtkUp, { Timed("AddBuff/AtkUp", 20, 5) }, "" },
		{ "an equal one renews, once", holdsAtkUp, { Timed("AddBuff/AtkUp", 30, 5), Timed("AddBuff/AtkUp", 30, 6) }, "RemoveBuffDebuff X AtkUp, AddBuffDebuff X AtkUp 5 30" },
		{ "permanent beats strong", holdsAtkUp, { Timed("AddBuff/AtkUp", 5, kForGood), Timed("AddBuff/AtkUp", 90, 2) }, "RemoveBuffDebuff X AtkUp, AddBuffDebuff X AtkUp 9999 5" },
		{ "poison stacks up to the limit of all", [](Ring& r) { for (int i = 0; i < 9; i++) r.Hold(r.X, Poison); }, { Timed("AddDeBuff/Poison", 5, 2), Timed("AddDeBuff/Poison", 6, 2) }, "AddBuffDebuff X Poison 2 5" },
		{ "limits", AsItIs, { Timed("AddDeBuff/AtkDown", -150, 1), Timed("AddDeBuff/SpdDown", -95, 1), Timed("AddDeBuff/HealRateDown", -120, 1) },
			"AddBuffDebuff X AtkDown 1 -99, AddBuffDebuff X SpdDown 1 -90, AddBuffDebuff X HealRateDown 1 99" },
		{ "sides", AsItIs, { Timed("AddDeBuff/Provocation", 0, 1, "Self"), Timed("AddBuff/AllyProtection", 30, 1), Timed("AddDeBuff/Provocation", 0, 1), Timed("AddBuff/AllyProtection", 30, 1, "UnitTID/102") },
			"AddBuffDebuff X Provocation 1, AddBuffDebuff B AllyProtection 1 30" },
		{ "blocks, and what passes them", [](Ring& r) { r.Hold(r.X, BuffBlock); r.Hold(r.X, DeBuffBlock); },
			{ Timed("AddBuff/AtkUp", 5, 1), Timed("AddDeBuff/Stun", 0, 1), { .function = "AddDeBuff/Stun", .v1 = 1, .v2 = 1 } }, "BuffBlock X, DeBuffBlock X, AddBuffDebuff X Stun 1" },
		{ "not on the fallen", [](Ring& r) { r.X.SetHP(400); }, { kAttack, Timed("AddDeBuff/Stun", 0, 1, "HitTargetList") }, "Damage X 400 0 400" },
		{ "bleeding needs a hit", AsItIs, { Timed("AddDeBuff/Bleeding", 25, 2), kAttack, Timed("AddDeBuff/Bleeding", 25, 2) }, "Damage X 1000 600 400, AddBuffDebuff X Bleeding 2 100" },
		{ "from groups", [](Ring& r) { r.dice.next = { 0.9, 0.5 }; }, { Timed("RndAddGroupBuff/GroupDmgBlock", 1, 1), Timed("RndAddGroupDeBuff/GroupUnitNotControl", 0, 1), Timed("RndAddGroupBuff/AtkUp", 1, 1) },
			"AddBuffDebuff X DmgBlockCount 1 1, AddBuffDebuff X Freeze 1" },
		{ "resisted, but the weak point grows", [](Ring& r) { r.X.WeakBuffList = { Stun }; r.dice.next = { 0.6 }; }, { { .function = "AddDeBuff/Stun", .v2 = 1, .rate = 50 }, Timed("AddDeBuff/Stun", 0, 1) },
			"AddWeakPoint X 0 0 5, AddDebuff_RES X, AddWeakPoint X 0 0 15, AddBuffDebuff X Stun 1" },
		{ "immune to a group", [](Ring& r) { r.Give(r.X, "OnPassive", { "ImmuneDeBuff/GroupAllActionControl" }); }, { Timed("AddDeBuff/Confuse", 0, 1), Timed("AddDeBuff/Burn", 5, 1) }, "AddBuffDebuff X Burn 1 5" },
		{ "never immune to itself", [](Ring& r) { r.Give(r.A, "OnPassive", { "ImmuneDeBuff/All" }); }, { Timed("AddDeBuff/Burn", 5, 1, "Self") }, "AddBuffDebuff A Burn 1 5" },
	});
}

// Changes buffs that are already there. The mode is in v2 for values: 1 adds and 2 multiplies, so
// 25 + 15 = 40 and then 40 x 1.5 = 60. The limits from adding still hold, and -50 doubled stops at
// -90.
TEST(OptionFunctions, ChangingBuffs)
{
	// BloodBond is held here to show that it is not copied along with AtkUp; the snatching case
	// shows that it cannot be taken either.
	const Preparation ownMixture = [](Ring& r) { r.Hold(r.A, AtkUp, 25); r.Hold(r.A, BloodBond); r.Hold(r.A, Burn, 5); };
	// Naming a type ignores the kind when clearing, so BuffClear removes Stun, but not when
	// copying, where BuffCopy/Stun does nothing. Snatching removes the buff from X even if A
	// cannot take it: A's AtkUp of 90 refuses the 25, which is then gone. A burst deals the
	// remaining turns at once, up to v2 of them: 25 percent of 1000 HP at half strength is 125,
	// twice is 250, and the stack of 50 has one turn left, also 250.
	Check({
		{ "clear all buffs", HoldAMixture, { { "BuffClear/All" } }, "RemoveBuffDebuff X AtkUp, RemoveBuffDebuff X DefUp" },
		{ "clear all debuffs", HoldAMixture, { { "DeBuffClear/All" } }, "RemoveBuffDebuff X Poison, RemoveBuffDebuff X Stun" },
		{ "clear at random, each once", [](Ring& r) { HoldAMixture(r); r.dice.next = { 0.9, 0.9, 0.1 }; }, { { "BuffClear/Rnd", 5 } }, "RemoveBuffDebuff X DefUp, RemoveBuffDebuff X AtkUp" },
		{ "clear a type of either kind", HoldAMixture, { { "BuffClear/Stun" }, { "BuffClear/Rnd", 0 } }, "RemoveBuffDebuff X Stun" },
		{ "clear groups", HoldAMixture, { { "AllDeBuffGroupClear/GroupDotDmg" }, { "AllBuffGroupClear/GroupAllBuff" } }, "RemoveBuffDebuff X Poison, RemoveBuffDebuff X AtkUp, RemoveBuffDebuff X DefUp" },
		{ "shorten", HoldAMixture, { Timed("BuffTurn/All", 0, -1) }, "BuffTurnValue X AtkUp 0 25, RemoveBuffDebuff X AtkUp, BuffTurnValue X DefUp 2 50" },
		{ "lengthen", HoldAMixture, { Timed("DeBuffTurn/Stun", 0, 1), Timed("AllDeBuffGroupTurn/GroupUnitNotControl", 0, 2), Timed("AllBuffGroupTurn/GroupAllBuff", 0, 1) },
			"BuffTurnValue X Stun 3, BuffTurnValue X Stun 5, BuffTurnValue X AtkUp 2 25, BuffTurnValue X DefUp 4 50" },
		{ "add to a value, then multiply", HoldAMixture, { { .function = "BuffValue/AtkUp", .v3 = 15, .v2 = 1 }, { .function = "BuffValue/AtkUp", .v3 = 50, .v2 = 2 } }, "BuffValueExcute X AtkUp 1 40, BuffValueExcute X AtkUp 1 60" },
		{ "a permanent value only on request", HoldAMixture, { { .function = "BuffValue/SpdUp", .v3 = 1, .v2 = 1 }, { .function = "BuffValue/SpdUp", .v3 = 5, .v1 = 1, .v2 = 1 } }, "BuffValueExcute X SpdUp 9999 30" },
		{ "values keep their limit", [](Ring& r) { r.Hold(r.X, SpdDown, -50); }, { { .function = "DeBuffValue/SpdDown", .v3 = 100, .v2 = 2 } }, "BuffValueExcute X SpdDown 2 -90" },
		{ "snatch loses what the thief cannot hold", [](Ring& r) { HoldAMixture(r); r.Hold(r.X, BloodBond); r.Hold(r.A, AtkUp, 90); }, { { "BuffSnatch/All" } },
			"RemoveBuffDebuff X AtkUp, RemoveBuffDebuff X DefUp, AddBuffDebuff A DefUp 3 50" },
		{ "copy from the receiver", HoldAMixture, { { "BuffCopy/DefUp" }, { "BuffCopy/Stun" }, { "DeBuffCopy/All" } }, "AddBuffDebuff A DefUp 3 50, AddBuffDebuff A Poison 1 25, AddBuffDebuff A Stun 2" },
		{ "copy to the receiver", ownMixture, { { "BuffCopySelf/All" }, { "DeBuffCopySelf/Rnd", 1 } }, "AddBuffDebuff X AtkUp 2 25, AddBuffDebuff X Burn 2 5" },
		{ "burst: two of three turns at half strength", [](Ring& r) { r.Hold(r.X, Poison, 25, 3); r.Hold(r.X, Poison, 50, 1); }, { Timed("DotBuffBurst/Poison", 50, 2) }, "Damage X 1000 750 250, Damage X 750 500 250" },
		{ "a burst that fells a boss", [](Ring& r) { r.MakeBoss(r.X); r.Hold(r.X, Bleeding, 400, 3); }, { { "DotBuffBurst/Bleeding" } }, "Damage X 1000 -200 1200, BossKill Y, BossKill Z" },
	});
}

// Covers effects on values other than HP and buffs. A full gauge is 1000, so 25 percent is 250. A
// drain of 50 percent asks for 500 but takes no more than the 350 that X has, and from a gauge
// below zero it takes 0, so A neither gains nor loses.
TEST(OptionFunctions, GaugesCoolTimesAndStats)
{
	// HpRate works from present HP, 50 percent of 600 being 300, while the record starts with the
	// maximum. Point stats are stored in tenths, so 1 becomes 10. A relation gain of 10 is 100
	// points, x 1.5 for the rate and x 2 for the charge speed, which lifts the gauge from 10 to
	// 310; by turn, a cool time of 1 doubles that to 600 and gives 910. A random clear may draw a
	// ready skill, and the draw is then spent without effect.
	Check({
		{ "a drain takes what there is", [](Ring& r) { r.X.CurrentSpd = 100; }, { { "TurnGaugeUp", 25 }, { "TurnGaugeDrain", 50 } }, "TurnSPDUp X 0 0 250, TurnSPDDown X 0 0 -350, TurnSPDUp A 0 0 350" },
		{ "and never gives", AsItIs, { { "TurnGaugeDown", 25 }, { "TurnGaugeDrain", 50 } }, "TurnSPDDown X 0 0 -250, TurnSPDDown X, TurnSPDUp A" },
		{ "clear only what cools down", CoolDown, { { "CoolTimeClear/All" }, { "CoolTimeClear/2" }, { "CoolTimeClear/3" }, { "CoolTimeClear/4" }, { "CoolTimeClear/0" } }, "SkillCoolTimeClear X 2, SkillCoolTimeClear X 2" },
		{ "a ready skill wastes a draw", [](Ring& r) { CoolDown(r); r.dice.next = { 0.1 }; }, { { "CoolTimeClear/Rnd", 1 } }, "" },
		{ "down to 0 at most", CoolDown, { Timed("CoolTimeTurn/All", 0, -5), Timed("CoolTimeTurn/3", 0, -1) }, "SkillCoolTimeDown X 2 -2" },
		{ "up to the full time at most", CoolDown, { Timed("CoolTimeTurn/All", 0, 5) }, "SkillCoolTimeUp X 1 3, SkillCoolTimeUp X 2 2" },
		{ "percent stats", [](Ring& r) { r.X.SetHP(600); r.Stat(r.X, Stat::DEF) = 80; }, { { "HpRate", 50 }, { "AtkRate", 25 }, { "DefRate", 25 }, { "SpdRate", 50 } }, "HpUp X 1000 300, AtkUp X 400 100, DefUp X 80 20, SpdUp X 100 50" },
		{ "point stats", AsItIs, { { "CriRate", 1 }, { "CriDmg", 2 }, { "CriRes", 3 }, { "Acc", 4 }, { "Evd", 5 } }, "CriRateUp X 0 10, CriDmgUp X 0 20, CriResUp X 0 30, AccUp X 0 40, EvdUp X 0 50" },
		{ "critical rate from other stats", [](Ring& r) { r.Stat(r.X, Stat::CRI_RES) = 4; }, { { "CriRateBySpdRate", 0.5f }, { "CriRateByCriRes", 0.5f } }, "CriRateUp X 0 5000, CriRateUp X 0 200" },
		{ "the relation gauge adds up", [](Ring& r) { r.X.RelationGauge = 10; r.X.RelationGaugeUpRate = 50; r.X.RelationChargeSPD = 2; r.A.SkillParList[0].Skill_CoolTime = 1; },
			{ { "RelationGaugeUp", 10 }, { "RelationGaugeUpByTurn", 10 } }, "RelationGaugeUp X 0 0 310, RelationGaugeUp X 0 0 910" },
		{ "its rate and its start", AsItIs, { { "RelationGaugeRate", 20 }, { "RelationGaugeSet", 25 } }, "RelationGaugeUpRate X 0 0 20, RelationGaugeFix X 0 0 250" },
		{ "a function without an effect can still be resisted", [](Ring& r) { r.dice.next = { 0.9, 0.1 }; }, { { .function = "DmgMaxHpDown", .rate = 50 }, { .function = "DmgAddShield", .rate = 50 } }, "AddDebuff_RES X" },
	});
}

// Covers actions that start further actions. Joiners and triggered skills run after the main skill
// and see its result, so X falls from 600 to 200 and then to -200 as B and C join.
TEST(OptionFunctions, JoinsAndTriggeredSkills)
{
	// B has a similar option in the first case, yet no second call appears, which keeps joiners
	// from calling one another without end.
	const Option join{ .function = "JoinUseSkill/eBOTarget_SelfOther", .v3 = 1, .target = "Self", .v1 = 2, .timing = "JoinSkill" };
	// Bound to the second skill, so its damage of 200 appears only if that skill is really
	// triggered.
	const Option second{ .function = "Attack", .v3 = 50, .skill = 2 };
	// One turn left is enough to stop the trigger, unless the option sets ignoresCoolTime.
	const Preparation cooling = [](Ring& r) { r.A.SkillParList[1].Skill_Cur_CoolTime = 1; };
	// Where a join or a trigger is refused, the expected text ends after the first hit: there is
	// no bar and no message of the refusal.
	Check({
		{ "joiners hit the main target and call nobody", [](Ring& r) { r.Give(r.B, kAttack); r.Give(r.B, { "JoinUseSkill/eBOTarget_SelfOther", 1, "Self" }); r.Give(r.C, kAttack); },
			{ kAttack, join }, "Damage X 1000 600 400, JoinSkill A 2 2 | Damage X 600 200 400 | Damage X 200 -200 400" },
		{ "neither the stunned nor the dead join", [](Ring& r) { r.Give(r.B, kAttack); r.Give(r.C, kAttack); r.Hold(r.B, Stun); r.Bury(r.C); }, { kAttack, join }, "Damage X 1000 600 400" },
		{ "the provoked call nobody", [](Ring& r) { r.Hold(r.A, Provocation); }, { kAttack, join }, "Damage X 1000 600 400" },
		{ "a triggered skill", AsItIs, { kAttack, { "ActionSkill/2", 0, "Self" }, second }, "Damage X 1000 600 400 | UseSkillFlag - 2, Damage X 600 400 200" },
		{ "not while it cools down", cooling, { kAttack, { "ActionSkill/2", 0, "Self" }, second }, "Damage X 1000 600 400" },
		{ "unless that is ignored", cooling, { kAttack, { .function = "ActionSkill/2", .target = "Self", .ignoresCoolTime = true }, second }, "Damage X 1000 600 400 | UseSkillFlag - 2, Damage X 600 400 200" },
		{ "not while blocked", [](Ring& r) { r.Hold(r.A, ActiveSkillBlock); }, { kAttack, { "ActionSkill/2", 0, "Self" }, second }, "Damage X 1000 600 400" },
	});
}
// clang-format on
