/*
 * Checks battle option conditions against a table of small battle setups. A row prepares a Ring,
 * then lists the condition texts that must hold in it and those that must fail. The test splits
 * these lists into words, turns each word into option data and judges it through CondTypeCheck,
 * once as a self condition and once as a condition on the other unit. The condition types tried
 * are gathered on the way, and a closing loop demands that the whole enum range was tried in both
 * directions.
 */
#include "Ring.h"

#include "game/battle/model/engine/Conditions.h"

#include <set>
#include <sstream>

using enum eBuffType;
using Kind = eBattleActionType;

namespace
{
/// Conditions about A against X, with spaces between them. The judged record is the last one, in hit 0.
struct Case
{
	const char* name;
	// Runs twice per row, on a new Ring for either list, so it must depend on nothing but the Ring
	// it gets. Order matters inside it: the record noted last is the one judged.
	Preparation setup;
	// Words are split at whitespace, and adjacent literals are joined by the compiler, so a list
	// continued on the next line needs a space before the closing quote, or two names fuse into
	// one. Rows sit on the edges: a gauge of 450 + 200 - 150 = 500 must satisfy both
	// LessTurnGauge/50 and MoreTurnGauge/50.
	const char* hold;
	// The near misses of the row. With 499 of 999 HP, half is 499.5 and counts as 499, so
	// LessHP/50 must fail while MoreHP/50 holds. With 90'000'000 HP, a product with 50 is
	// 4'500'000'000, more than a 32-bit int can hold, and MoreHP/50 must still fail.
	const char* fail;
};

// One record carries several flags at once, so a single hit must satisfy both FirstAtk and AllAtk,
// while LastAtk, AddAtk and NotAllAtk fail on it.
constexpr int kFirstForAll = RecordFlag(eBattleActionDmgType::FirstAttack) | RecordFlag(eBattleActionDmgType::AllAttack);
// AllAttack is left out on purpose of the row that uses it: NotAllHit must hold there next to
// LastHit and AddHit.
constexpr int kLastAdded = RecordFlag(eBattleActionDmgType::LastAttack) | RecordFlag(eBattleActionDmgType::AddAttack);

// Notes that a buff or debuff was given, with its type stored as the record's number; it does not
// make the receiver hold anything, which takes a separate Hold. Rows that do both with AtkUp show
// the difference in time: while the giving record is the judged one, HasBuff/AtkUp and
// HasNotBuff/AtkUp both fail, and once a later record follows, HasBuff/AtkUp holds.
void Cast(Ring& r, Fighter& caster, Fighter& receiver, eBuffType type, int buffId = 0)
{
	r.Note(Kind::AddBuffDebuff, caster, receiver, static_cast<int>(type), 2, 0, buffId);
}

/// One entry for each of the first `holders` units, and `more` for the first. A fourth unit changes sides for it.
void Poisoned(Ring& r, eBattleUnitType side, size_t holders, int more = 0)
{
	// The first unit of the list, A or X, is the one that collects the extra stacks. There are
	// four entries, so holders must not exceed 4.
	FighterList units =
		side == eBattleUnitType::Player ? FighterList{ &r.A, &r.B, &r.C, &r.Z } : FighterList{ &r.X, &r.Y, &r.Z, &r.C };
	for (size_t i = 0; i < holders; i++)
	{
		// Matters for the fourth holder: Z joins the players or C the monsters. With three holders
		// or fewer, both stay where they were.
		units[i]->UnitType = side;
		r.Hold(*units[i], Poison);
	}
	// The side ends up with holders + more entries: 3 holders and 2 more make 3 + 1 + 1 = 5,
	// enough for MoreCnt5. Zero adds nothing. As the extras all sit on the first unit, a row can
	// let X fall and expect EnemyHasBuffMoreCnt3 to fail while EnemyHasBuffUnitCnt2 still holds.
	while (more-- > 0)
		r.Hold(*units[0], Poison);
}

// Sides as seen from A, the judged unit: rows with kOwn expect the Ally conditions to hold, rows
// with kOther the Enemy ones.
constexpr auto kOwn = eBattleUnitType::Player;
constexpr auto kOther = eBattleUnitType::Monster;

// clang-format off
const Case kCases[] = {
	{ "nothing has happened", AsItIs,
		"StageMode/QUEST_CAMPAIGN IsNotHit IsNotBoss IsNotSolo IsAllyTurn IsDeckSlot/1 IsUnitTID/101 HasUnitTID/103 HasNotBuff/All HasNotDeBuff/All HasNotGroupBuff/AtkUp "
		"HasBuffLessCnt/0 HasDeBuffLessCnt/0 IsNotCoolTime/2 IsAllyDeadCnt/0 MoreTurn/0 MoreHP/100",
		"StageMode/QUEST_DUNGEON IsHit IsAttack IsBoss IsSolo IsEnemyTurn IsBossTurn IsDeckSlot/2 IsUnitTID/102 HasUnitTID/104 HasBuff/All HasDeBuff/Stun HasBuffMoreCnt/0 "
		"HasDeBuffMoreCnt/0 IsCoolTime/2 IsCoolTime/4 IsNotCoolTime/4 IsDead IsDie IsKill MoreTurn/1 IsActiveSKill IsJoinUseTarget HasAllGroupBuff/AtkUp IsSelfReceiveGroupBuff/AtkUp "
		"IsNotHit&&eBOCond_IsBoss Unheard" },
	{ "a challenge counts as its campaign", [](Ring& r) { r.stage.Type = eBattleType::QUEST_CHAL_CAM; }, "StageMode/QUEST_CAMPAIGN StageMode/QUEST_CHAL_CAM", "StageMode/QUEST_DUNGEON" },
	{ "the first skill", [](Ring& r) { r.Act(); }, "IsSkill/1 IsActiveSKill", "IsSkill IsSkill/2 IsPassiveSKill" },
	{ "a passive second skill", [](Ring& r) { r.A.SkillParList[1].Skill_BtnType = eActionBtnType::Passive; r.Act(eBattleAction::Skill_2); }, "IsSkill IsSkill/2 IsPassiveSKill IsCoolTime/2", "IsSkill/1 IsActiveSKill IsNotCoolTime/2" },
	{ "the relation skill", [](Ring& r) { r.Relate(r.A, { 101 }); }, "", "IsActiveSKill IsPassiveSKill" },
	{ "a join in a boss's turn", [](Ring& r) { r.MakeBoss(r.X); r.field.CurrentUnit = &r.X; ActionData& group = r.context.answer.CurrentGroup(); group.bIsJoin = true; group.CurActionUnitID = 1; }, "IsJoinUseTarget IsBossTurn IsEnemyTurn", "IsAllyTurn IsBoss" },
	{ "it killed with a critical hit on all", [](Ring& r) { r.Note(Kind::CriticalDamage, r.A, r.X, 500, 0, 500, kFirstForAll); },
		"IsAttack IsKill IsEnemyTeamDie IsEnemyDeadCnt/1 IsCriAtkMoreCntByAction/1 IsDmgTypeByJudge IsDmgTypeByJudge/CriAtk IsDmgTypeByJudge/AllAtk IsDmgTypeByJudge/FirstAtk",
		"IsHit IsHitOther IsDie IsAllyTeamDie IsEnemyDeadCnt/0 IsCriAtkMoreCntByAction/2 IsDmgTypeByJudge/CriHit IsDmgTypeByJudge/NotAllAtk IsDmgTypeByJudge/LastAtk IsDmgTypeByJudge/AddAtk IsDmgTypeByJudge/StrongAtk" },
	{ "it fell to a weak last hit", [](Ring& r) { r.Note(Kind::WeakDamage, r.X, r.A, 500, 0, 500, kLastAdded); },
		"IsHit IsDie IsAllyTeamDie IsAllyDeadCnt/1 IsBattleActionType/WeakDamage IsDmgTypeByJudge/WeakHit IsDmgTypeByJudge/NotAllHit IsDmgTypeByJudge/LastHit IsDmgTypeByJudge/AddHit",
		"IsNotHit IsHitOther IsDead IsAllyDeadCnt/0 IsEnemyTeamDie IsBattleActionType/Damage IsDmgTypeByJudge/WeakAtk IsDmgTypeByJudge/AllHit IsDmgTypeByJudge/FirstHit" },
	{ "a fellow's shield was hit", [](Ring& r) { r.Note(Kind::ShieldDamage, r.X, r.B, 500, 0); }, "IsHitOther IsNotHit", "IsAllyTeamDie" },
	{ "it evaded", [](Ring& r) { r.Note(Kind::DamageEVD, r.X, r.A); }, "IsNotHit IsBattleActionType/DamageEVD", "IsDmgTypeByJudge/EvdHit IsDmgTypeByTurn/EvdHit" },
	{ "the turn is longer than the action", [](Ring& r) { r.Note(Kind::StrongDamage, r.A, r.X, 9, 9); r.context.answer.OpenGroup(); r.Note(Kind::WeakDamage, r.A, r.X, 9, 9); r.Note(Kind::Damage, r.A, r.X, 9, 9); },
		"IsDmgTypeByTurn/StrongAtk IsDmgTypeByAction/WeakAtk", "IsDmgTypeByAction/StrongAtk IsDmgTypeByJudge/WeakAtk IsKill" },
	{ "alone", [](Ring& r) { r.Bury(r.B); r.Bury(r.C); }, "IsSolo HasUnitTID/102 IsAllyDeadCnt/0", "IsNotSolo" },
	{ "a dead boss", [](Ring& r) { r.Bury(r.A); r.A.IsBoss = true; }, "IsDead IsBoss", "IsNotBoss IsDie" },
	{ "who it is", [](Ring& r) { r.A.UnitAttributeType = r.B.UnitAttributeType = eUnitAttributeType::Agility; r.A.UnitDispositionType = eUnitDispositionType::Sun; },
		"IsUnitAttr/Agility IsNotUnitAttr/Balance IsUnitDisposition/Sun IsNotUnitDisposition/Mon IsUnitClass/NONE IsAllySameAttrMoreCnt/2",
		"IsUnitAttr/Balance IsNotUnitAttr/Agility IsUnitDisposition/Mon IsNotUnitDisposition/Sun IsNotUnitClass/NONE IsAllySameAttrMoreCnt/3 IsAllyUnitAttr/Agility" },
	{ "the odd one out is dead", [](Ring& r) { r.A.UnitAttributeType = r.B.UnitAttributeType = eUnitAttributeType::Agility; r.Bury(r.C); r.A.UnitClassType = eClassType{ 1 }; }, "IsAllyUnitAttr/Agility IsNotUnitClass/NONE", "IsUnitClass/NONE" },
	{ "half of 999 HP is 499", [](Ring& r) { r.A.MaxHp = 999; r.Note(Kind::Recovery, r.B, r.A, 1, 499); }, "MoreHP/50 LessHP/51", "LessHP/50 MoreHP/51" },
	{ "a boss's HP does not overflow", [](Ring& r) { r.A.MaxHp = 90'000'000; }, "LessHP/50", "MoreHP/50" },
	{ "the gauge with its records", [](Ring& r) { r.A.CurrentSpd = 450; r.Note(Kind::TurnSPDUp, r.A, r.A, 0, 0, 200); r.Note(Kind::TurnSPDDown, r.X, r.A, 0, 0, -150); }, "LessTurnGauge/50 MoreTurnGauge/50", "LessTurnGauge/49 MoreTurnGauge/51" },
	{ "stats without buffs", [](Ring& r) { r.A.MaxHp = 2000; r.Stat(r.X, eBattleStats::ATK) = 401; r.Hold(r.A, AtkUp, 50); }, "IsLessStatCompareUnit/ATK IsMoreStatCompareUnit/HP", "IsMoreStatCompareUnit/ATK IsLessStatCompareUnit/SPD IsMoreStatCompareUnit/SPD" },
	{ "it holds some", [](Ring& r) { r.Hold(r.A, AtkUp); r.Hold(r.A, Poison); r.Hold(r.A, Bleeding); r.Hold(r.Y, Stun); },
		"HasBuff/All HasBuff/AtkUp HasDeBuff/All HasDeBuff/Poison HasNotBuff/DefUp HasNotDeBuff/Stun HasGroupBuff/GroupDotDmg HasNotGroupBuff/GroupDmgBlock HasAllGroupBuff/GroupPoisonBleeding "
		"HasBuffLessCnt/1 HasBuffMoreCnt/1 HasDeBuffLessCnt/2 HasDeBuffMoreCnt/2 IsAllyHasBuff/AtkUp IsEnemyHasBuff/Stun",
		"HasNotBuff/All HasNotBuff/AtkUp HasNotDeBuff/All HasGroupBuff/GroupDmgBlock HasNotGroupBuff/GroupDotDmg HasAllGroupBuff/GroupDotDmg "
		"HasBuffLessCnt/0 HasBuffMoreCnt/2 HasDeBuffLessCnt/1 HasDeBuffMoreCnt/3 IsAllyHasBuff/Stun IsEnemyHasBuff/AtkUp" },
	{ "this very hit gave the buff", [](Ring& r) { r.Hold(r.A, AtkUp); Cast(r, r.B, r.A, AtkUp, 100); },
		"HasBuff/All IsAddBuffDebuff/AtkUp IsAllyUseBuff/All IsAllyUseBuff/AtkUp IsSelfReceiveBuff/All IsSelfReceiveGroupBuff/GroupAllBuff",
		"HasBuff/AtkUp HasNotBuff/AtkUp IsAddBuffDebuff/DefUp IsRemoveBuffDebuff/AtkUp IsAllyUseBuff/DefUp IsEnemyUseBuff/All IsAllyUseDeBuff/All IsSelfReceiveBuff/DefUp IsSelfReceiveDeBuff/All" },
	{ "an earlier hit gave it", [](Ring& r) { r.Hold(r.A, AtkUp); Cast(r, r.B, r.A, AtkUp, 100); r.context.answer.AddActionData({ 0, 1, 1, 4, {}, Kind::DamageEVD }); }, "HasBuff/AtkUp", "IsAddBuffDebuff/AtkUp" },
	{ "an enemy cast both kinds", [](Ring& r) { Cast(r, r.X, r.Y, DefUp); Cast(r, r.X, r.A, Stun); }, "IsEnemyUseBuff/DefUp IsEnemyUseDeBuff/All IsSelfReceiveDeBuff/Stun", "IsEnemyUseDeBuff/Sleep IsAllyUseDeBuff/Stun IsSelfReceiveBuff/All" },
	{ "an ally cast a debuff, and it lost a buff", [](Ring& r) { Cast(r, r.C, r.X, Stun); r.Note(Kind::RemoveBuffDebuff, r.X, r.A, static_cast<int>(Shield)); }, "IsAllyUseDeBuff/Stun IsRemoveBuffDebuff/Shield", "IsEnemyUseDeBuff/All" },
	{ "one ally, three stacks", [](Ring& r) { Poisoned(r, kOwn, 1, 2); }, "AllyHasBuffUnitCnt1/Poison AllyHasBuffMoreCnt3/Poison", "AllyHasBuffUnitCnt2/Poison AllyHasBuffMoreCnt4/Poison EnemyHasBuffUnitCnt1/Poison EnemyHasBuffMoreCnt3/Poison" },
	{ "two allies", [](Ring& r) { Poisoned(r, kOwn, 2); }, "AllyHasBuffUnitCnt2/Poison", "AllyHasBuffUnitCnt1/Poison AllyHasBuffUnitCnt3/Poison AllyHasBuffMoreCnt3/Poison" },
	{ "three allies, five stacks", [](Ring& r) { Poisoned(r, kOwn, 3, 2); }, "AllyHasBuffUnitCnt3/Poison AllyHasBuffMoreCnt5/Poison", "AllyHasBuffUnitCnt4/Poison" },
	{ "four allies", [](Ring& r) { Poisoned(r, kOwn, 4); }, "AllyHasBuffUnitCnt4/Poison AllyHasBuffMoreCnt4/Poison", "AllyHasBuffMoreCnt5/Poison" },
	{ "one enemy, three stacks", [](Ring& r) { Poisoned(r, kOther, 1, 2); }, "EnemyHasBuffUnitCnt1/Poison EnemyHasBuffMoreCnt3/Poison", "EnemyHasBuffUnitCnt2/Poison EnemyHasBuffMoreCnt4/Poison" },
	{ "two enemies, but the one with the stacks fell", [](Ring& r) { Poisoned(r, kOther, 2, 2); r.Note(Kind::Damage, r.A, r.X, 9, 0); }, "EnemyHasBuffUnitCnt2/Poison", "EnemyHasBuffUnitCnt3/Poison EnemyHasBuffMoreCnt3/Poison" },
	{ "three enemies, five stacks", [](Ring& r) { Poisoned(r, kOther, 3, 2); }, "EnemyHasBuffUnitCnt3/Poison EnemyHasBuffMoreCnt5/Poison", "EnemyHasBuffUnitCnt4/Poison" },
	{ "four enemies", [](Ring& r) { Poisoned(r, kOther, 4); }, "EnemyHasBuffUnitCnt4/Poison EnemyHasBuffMoreCnt4/Poison", "EnemyHasBuffMoreCnt5/Poison" },
};
// clang-format on
} // namespace

TEST(OptionConditions, EachHoldsAndFailsWhereItShould)
{
	// Pairs of a condition type and the result expected of it, not the result it gave. A type
	// needs a place in some hold list and in some fail list, or the loop at the end reports the
	// missing half.
	std::set<std::pair<eBOConditionType, bool>> seen;
	for (const Case& test : kCases)
		for (const bool holds : { true, false })
		{
			Ring ring;
			test.setup(ring);
			const QuestUnitActionData* last = ring.context.answer.FindLast([](const auto&) { return true; });
			// A setup may leave no record at all, and then a default one is judged.
			const QuestUnitActionData record = last ? *last : QuestUnitActionData();
			std::istringstream conditions(holds ? test.hold : test.fail);
			for (std::string text; conditions >> text;)
			{
				const BattleOptionData own = Option{ .function = "Attack", .self = text }.Data();
				// The same text in the other slot. The units are swapped in the call below, so the
				// condition is still about A against X and must give the same answer; a check that
				// looked at the wrong unit would differ here.
				const BattleOptionData target = Option{ .function = "Attack", .other = text }.Data();
				EXPECT_EQ(CondTypeCheck(ring.context, own, ring.A, ring.X, record), holds) << test.name << ": " << text;
				EXPECT_EQ(CondTypeCheck(ring.context, target, ring.X, ring.A, record), holds) << test.name << ": " << text;
				// Takes the last entry of the list, so a text joined with && counts for its final
				// condition alone: IsNotHit&&eBOCond_IsBoss is there to show that one failing part
				// fails the whole, since IsNotHit by itself holds in that row.
				seen.emplace(own.SelfCondiList.back().condiType, holds);
			}
		}
	// A misspelt name fails, too, and would prove nothing.
	for (int number = 1; number <= static_cast<int>(eBOConditionType::eBOCond_IsDeckSlot); number++)
		for (const bool holds : { true, false })
			EXPECT_TRUE(seen.contains({ eBOConditionType{ number }, holds }))
				<< EnumText(eBOConditionType{ number }) << " " << holds;
}
