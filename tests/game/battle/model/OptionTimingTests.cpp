// Whatever option row the packer accepts does what it says whenever its moment comes, and just once each time.
#include "game/battle/model/BattleDriver.h"
#include "game/rules/BattleOptions.h"
#include "game/rules/BattleRules.h"
#include "tests/support/Errors.h"
#include "tests/support/model/BattleGame.h"

#include <gtest/gtest.h>
#include <sstream>

using enum eBattleActionType;

namespace
{
// Large enough to survive every blow, and round enough for shares to be read off: 0.01 per cent is
// 10, 25 per cent is 25000.
constexpr int kHealthy = 100000;

/// The option under test, and the record that it must leave behind: what, on whom, and with which numbers. Numbers may be left
/// out at the end, and "*" stands for a buff drawn at random.
struct Effect
{
	const char* function;
	const char* target;
	float value;
	const char* record;
	// Names of timings without their prefix, separated by spaces, at which the option is not
	// tried.
	const char* notAt = ""; // when there is nothing for it to do
};

/// Row 1 is a pupil who strikes for 100, heals and strengthens himself, and has the option under test. A monster strikes him,
/// misses him and weakens him. Before each turn all are as healthy as at first and hold the same buffs, and one ally has fallen.
struct Duel : BattleGame
{
	std::shared_ptr<GameTable> tables = std::make_shared<GameTable>();
	std::vector<std::string> log;
	// Steps of the Action timing, and join groups that brought hits. The log has no line for
	// either.
	int actions = 0, joins = 0;
	bool isFatal;
	bool isAura;
	bool isCritical;

	// The constructor fights the whole battle, so a Duel is finished once it exists and its
	// methods just read the log. A critical value above 0 also gives the monster a shield.
	explicit Duel(const BattleOptionRow& option, int critical = 0)
		: isFatal(option.CheckTimingType == "eBOTiming_OnDie"), isAura(option.CheckTimingType == "eBOTiming_CalcAura"),
		  isCritical(critical > 0)
	{
		info.GameTable = tables;
		info.GameClientTable = std::make_shared<GameClientTable>();
		BattleConfig& config = info.BattleConfig;
		config.MinDmgRndRatio = config.MaxDmgRndRatio = 1;
		config.DpEqualStat = config.DpNotEqualStat = config.Attr_NotEqual_All_Stats = 0;
		// Among the pupils the owner alone is of class 1, so all the weight is on him.
		config.AggroValueByClass = { 0, 1, 0 }; // whom the monster strikes
		// The numbers are chosen to tell the sources apart in the log. The owner strikes for 100,
		// his second skill for 200 and the ally for 25, which leaves 37 to an attack under test.
		Add(1, "eBOFunc_Attack", "eBOTarget_Enemy", 100);
		Add(2, "eBOFunc_Heal/MaxHp", "eBOTarget_Self", 0.01f);
		Add(3, "eBOFunc_AddBuff/CriResUp", "eBOTarget_Self", 1);
		Add(4, "eBOFunc_AddDeBuff/CriRateDown", "eBOTarget_Enemy", 2, -100);
		Add(5, "eBOFunc_Attack", "eBOTarget_Enemy", 200);
		Add(6, "eBOFunc_Attack", "eBOTarget_Enemy", 50, 1); // always misses him
		Add(7, "eBOFunc_AddDeBuff/Restraint", "eBOTarget_Enemy", 1, -50);
		Add(8, "eBOFunc_Attack", "eBOTarget_Enemy", 25);
		tables->BattleOptions.Add(option);
		// Option 9 is the one under test. An aura option sits in skill 5, which AddUnit gives the
		// owner as his aura; otherwise it is part of his first skill.
		AddSkill(1, isAura ? "1/2/3/7" : "1/2/3/7/9");
		AddSkill(2, "5");
		AddSkill(3, "1/4/6");
		AddSkill(4, "8", 6);
		AddSkill(6, "8");
		AddSkill(5, "9");
		// With 50 HP the owner falls to the monster's first blow of 100, which is how OnDie comes
		// about. The monster is faster and moves before him.
		AddUnit(1, isFatal ? 50 : kHealthy, 110, 1, 2, critical);
		AddUnit(2, kHealthy, 20, 6, 4, critical);
		AddUnit(3, kHealthy, 120, 3, 0, critical);
		tables->Stages.Add({ .ID = 1, .Type = eBattleType::QUEST_CAMPAIGN, .Round = 1, .MaxNum = 4 });
		tables->StageMonsters.Add({ .StageID = 1, .MonKeyID = 1, .Round = 1, .MonsterID = 3, .Grade = 6, .Level = 60 });
		// Unit 2 stands there twice: deck position 1 is the ally and 2 the fallen one.
		PrepareStage(1, { { 1, 60, 6 }, { 2, 60, 6 }, { 2, 60, 6 } });
		Fight();
	}

	int Count(std::string_view record) const
	{
		// Without a "*" the record must end where a number ends: "Damage monster 37" fits that
		// line or one going on with a space, but not "Damage monster 370". At the very end
		// line[size] is the null character, which passes the test too. With a "*" the parts before
		// and after it must both fit.
		const std::string_view start = record.substr(0, record.find('*'));
		const std::string_view end = start.size() < record.size() ? record.substr(start.size() + 1) : "";
		return static_cast<int>(std::ranges::count_if(log, [&](const std::string& line) {
			return line.starts_with(start) && line.ends_with(end) && (!end.empty() || line[start.size()] <= ' ');
		}));
	}

	/// Whoever was given an extra turn has the next one.
	bool PromisedTurnsCome() const
	{
		// The first turn after an AddTurn line redeems the promise, and exchange clears it
		// whoever's turn that is. A promise at the end of the log, with no turn after it, is not
		// held against the battle.
		bool isPromised = false;
		for (const std::string& line : log)
			if (line.starts_with("AddTurn"))
				isPromised = true;
			else if (line.starts_with("Turn ") && std::exchange(isPromised, false) && line != "Turn ally")
				return false;
		return true;
	}

	/// How often the moment has come.
	int Moments(eBOCheckTimingType timing) const
	{
		// Moments are read from traces of the basic options, not from the option under test.
		// OnHit, for instance, has come as often as the monster's blow of 100 struck the owner.
		// Timings without a case of their own come once in each of his turns.
		switch (timing)
		{
		case eBOCheckTimingType::eBOTiming_CalcAura:
		case eBOCheckTimingType::eBOTiming_CalcStat:
		case eBOCheckTimingType::eBOTiming_RoundStart:
		case eBOCheckTimingType::eBOTiming_OnDie:
			return 1;
		case eBOCheckTimingType::eBOTiming_EtcActionAfter:
			return actions;
		case eBOCheckTimingType::eBOTiming_OnAction:
		case eBOCheckTimingType::eBOTiming_OnAttack:
			return Count("Damage monster 100");
		case eBOCheckTimingType::eBOTiming_OnHit:
			return Count("Damage owner 100");
		case eBOCheckTimingType::eBOTiming_OnEvade:
			return Count("DamageEVD owner");
		case eBOCheckTimingType::eBOTiming_OnHeal:
			return Count("Recovery owner 10");
		case eBOCheckTimingType::eBOTiming_OnBuff:
			return Count("AddBuffDebuff owner CriResUp 2 1");
		case eBOCheckTimingType::eBOTiming_OnDeBuff:
			return Count("AddBuffDebuff owner CriRateDown 2 2");
		default:
			return Count("Turn owner");
		}
	}

private:
	void Fight()
	{
		// The fixed seed makes two duels roll alike, which the comparison of whole logs depends
		// on.
		BattleModel model(MakeBattleSetup(info), 5);
		// Writes the turn's line before the step's records, so the log reads in the order of play.
		// PromisedTurnsCome relies on that.
		const auto onStep = [&](eBOCheckTimingType timing, const BattleStep& step) {
			if (timing == eBOCheckTimingType::eBOTiming_TurnStart)
				log.push_back("Turn " + NameOf(*model.Field().CurrentUnit));
			// The comparison adds 1 when it is true, and so does the one for joins.
			actions += timing == eBOCheckTimingType::eBOTiming_Action;
			for (const AppliedGroup& group : step.groups)
			{
				joins += group.data.bIsJoin && !group.hits.empty();
				for (const auto* records : { &group.before, &group.hits, &group.after })
					for (const AppliedRecord& applied : *records)
						log.push_back(Describe(model, applied.record));
			}
			if (timing == eBOCheckTimingType::eBOTiming_CalcStat || timing == eBOCheckTimingType::eBOTiming_TurnEnded)
				Arrange(model);
		};
		// With autoType NONE the pupils' turns come to ask, which has them use Skill_1 on -1, the
		// monster with key 1. The cap ends a fight that nobody can win, as all are healed after
		// each turn.
		FightBattle(model,
			{ .autoType = eBattleAutoType::NONE,
				.maxTurns = 20,
				.ask =
					[](const BattleModel&) {
						return TurnChoice{ eTurnChoice::Act, eBattleAction::Skill_1, -1 };
					},
				.onStep = onStep });
	}

	static std::string NameOf(const Fighter& unit)
	{
		// Goes by deck position, since the ally and the fallen one share a table id.
		static constexpr const char* kPupils[] = { "owner", "ally", "fallen" };
		return unit.IsPlayer() ? kPupils[unit.DeckPos] : "monster";
	}

	static std::string Describe(const BattleModel& model, const QuestUnitActionData& record)
	{
		const eBattleActionType type = record.ActionType;
		std::ostringstream text;
		// A critical blow is written as plain Damage, so that counts do not hinge on the dice.
		text << EnumText(type == CriticalDamage ? Damage : type) << ' ' << NameOf(*model.FindFighter(record.ReceiverID)) << ' ';
		const bool isBuff = type == AddBuffDebuff || type == RemoveBuffDebuff || type == BuffTurnValue || type == BuffValueExcute;
		if (isBuff)
			text << EnumText(static_cast<eBuffType>(record.BuffType())) << ' ';
		else if (type == SkillCoolTimeClear || type == SkillCoolTimeUp)
			text << record.SkillSlotIdx() << ' ';
		// For damage and healing Value2 is the HP afterwards, which depends on what came before,
		// so it is left out. For a buff it is the turns: "AddBuffDebuff owner CriResUp 2 1" means
		// two turns of value 1.
		if (isBuff || !(IsDamageActionData(type, true) || type == Recovery || type == Resurrection))
			text << record.Value2 << ' ';
		text << record.Value3;
		return text.str();
	}

	// Runs after CalcStat and after each turn, so an effect finds the same state every time and
	// its numbers repeat.
	void Arrange(const BattleModel& model) const
	{
		for (Fighter* unit : model.Field().ActiveUnitList)
		{
			const std::string name = NameOf(*unit);
			// One id per type, cast by the holder himself. The 5 turns plus the option's 2 give
			// the 7 that the BuffTurn rows expect.
			const auto hold = [&](eBuffType type, float value) {
				unit->BuffMgr.AddBuff({ 1000000 + static_cast<int>(type), type, unit->BattleUnitID, unit->TableId, 5, value,
					GetBuffExecuteType(type) });
			};
			unit->BuffMgr.ClearAllBuff();
			if (name == "monster")
			{
				// One buff, one debuff and one damage over time, so that options which clear,
				// copy, prolong or strengthen have something to work on. 11 doubled gives the
				// expected 22, and -14 gives -28.
				hold(eBuffType::CriDmgUp, 11);
				hold(eBuffType::CriDmgDown, -14);
				hold(eBuffType::Poison, 0.0155f);
				if (isCritical)
					hold(eBuffType::Shield, 120);
			}
			else if (name == "owner")
			{
				// These are what the BuffCopySelf and DeBuffCopySelf rows hand to the monster.
				hold(eBuffType::EvdUp, 12);
				hold(eBuffType::AccDown, -13);
				hold(eBuffType::Burn, 0.017f);
			}
			unit->RelationGauge = 0;
			unit->RelationChargeSPD = 1;
			if (name == "ally")
				unit->SkillParList[1].Skill_Cur_CoolTime = 3;
			// The fallen one dies again even if just revived, so a revival finds him each time. In
			// the OnDie duel a dead owner stays dead, which is why that moment counts once.
			unit->IsDead = name == "fallen" || (isFatal && unit->IsDead);
			// Must follow the line above, whose result it uses. In the OnDie duel the owner's HP
			// is then left as it is, so that he is not healed out of his death.
			unit->SetActive(!unit->IsDead);
			if (!isFatal || name != "owner")
				unit->SetHP(unit->IsDead ? 0 : unit->MaxHp);
		}
	}

	void Add(int id, const char* function, const char* target, float value, int rate = 0)
	{
		tables->BattleOptions.Add({ id, "eBOTiming_Action", function, target, "", "", 0, rate, 1, 2, value });
	}
	void AddSkill(int id, const char* options, int coolTime = 0)
	{
		tables->UnitSkills.Add({ .ID = id,
			.Turn = coolTime,
			.SkillAtkCnt = 1,
			.SkillAddAtkCnt = 1,
			.SkillLevel = "t:0",
			.DmgBase = "atk",
			.BOList = options });
	}
	// Pupils have attack 200, halved by the monster's defence, and the monster has 100 against
	// none, so both strike for 100. The owner's stats also give the expected shares, such as 25
	// per cent of 200 = 50 and half of speed 110 = 55.
	void AddUnit(int id, int hp, int speed, int skill, int secondSkill, int critical)
	{
		tables->Units.Add({ .ID = id,
			.Rarity = eRarityType::Rarity_Legend,
			.AttributeType = eUnitAttributeType(1),
			.ClassType = eClassType(id == 2 ? 2 : 1),
			.HP = hp,
			.ATK = id == 3 ? 100 : 200,
			.DEF = id == 3 ? static_cast<int>(info.BattleConfig.DEFENCE_VALUE) : 0, // halves what strikes the monster
			.SPD = speed,
			.CRATE = critical,
			.CDMG = critical,
			.CRES = id == 1 ? 40 : 0,
			.EVD = id == 1 ? 1000 : 0,
			.SkillAuraID = isAura && id == 1 ? 5 : 0,
			.SkillID1 = skill,
			.SkillID2 = secondSkill });
	}
};

BattleOptionRow RowOf(const Effect& effect, std::string_view timing)
{
	// Id 9 must match the skill lists in Duel, and 2 is the number of turns that the expected
	// records show.
	return { 9, std::string(timing), effect.function, effect.target, "", "", 0, 0, 1, 2, effect.value };
}
/// Options of these timings leave no records of their own: they change the numbers of others.
bool IsForNumbers(const EnumEntry& moment)
{
	// Relies on the order of the enumerators: everything from OnPassive to OnHitCalc counts as one
	// block.
	const auto timing = static_cast<eBOCheckTimingType>(moment.value);
	return eBOCheckTimingType::eBOTiming_OnPassive <= timing && timing <= eBOCheckTimingType::eBOTiming_OnHitCalc;
}
} // namespace

// Fights a duel for each pair of timing and effect that CheckBattleOptionRow accepts and compares
// how often the effect's record appears with how often the moment came. Too few means an option
// was missed, too many that it ran twice.
TEST(OptionTimings, WhatThePackerAcceptsWorksOnceEachTimeItsMomentComes)
{
	// Nobody heals or strengthens the fallen, and they have nothing left to share.
	static constexpr Effect kEffects[] = {
		{ "eBOFunc_Attack", "eBOTarget_Enemy", 37, "Damage monster 37" },
		{ "eBOFunc_AddAttack", "eBOTarget_Enemy", 37, "Damage monster 37" },
		{ "eBOFunc_ActionSkill/2", "eBOTarget_Self", 0, "Damage monster 200" },
		{ "eBOFunc_JoinUseSkill/eBOTarget_AllyOther", "eBOTarget_Self", 1, "JoinSkill" },
		{ "eBOFunc_Heal/MaxHp", "eBOTarget_Self", 0.02f, "Recovery owner 20", "OnDie" },
		{ "eBOFunc_HealSender/MaxHp", "eBOTarget_UnitTID/2", 0.03f, "Recovery ally 30", "OnDie" },
		{ "eBOFunc_DmgDrainHp", "eBOTarget_Self", 50, "Recovery owner 50",
			"RoundStart TurnStart ActionBefore OnHit OnEvade OnDeBuff OnDie EtcActionAfter" }, // he has dealt no damage yet
		{ "eBOFunc_Resurrection", "eBOTarget_AllyDead", 25, "Resurrection fallen 25000" },
		{ "eBOFunc_SetHp", "eBOTarget_UnitTID/2", 50, "SetHp ally 50000" },
		{ "eBOFunc_AddTurn", "eBOTarget_UnitTID/2", 0, "AddTurn ally 10000" },
		{ "eBOFunc_TurnGaugeUp", "eBOTarget_Self", 1, "TurnSPDUp owner 0 10" },
		{ "eBOFunc_TurnGaugeDown", "eBOTarget_Enemy", 1, "TurnSPDDown monster 0 -10" },
		{ "eBOFunc_TurnGaugeDrain", "eBOTarget_Enemy", 1, "TurnSPDUp owner" },
		{ "eBOFunc_CoolTimeClear/2", "eBOTarget_UnitTID/2", 0, "SkillCoolTimeClear ally 1" },
		{ "eBOFunc_CoolTimeTurn/2", "eBOTarget_UnitTID/2", 0, "SkillCoolTimeUp ally 1 2" },
		{ "eBOFunc_RelationGaugeUp", "eBOTarget_Self", 3, "RelationGaugeUp owner 0 30" },
		{ "eBOFunc_RelationGaugeUpByTurn", "eBOTarget_Self", 4, "RelationGaugeUp owner 0 40" },
		{ "eBOFunc_AddBuff/AccUp", "eBOTarget_Self", 7, "AddBuffDebuff owner AccUp 2 7", "OnDie" },
		{ "eBOFunc_AddDeBuff/HealRateDown", "eBOTarget_Enemy", 8, "AddBuffDebuff monster HealRateDown 2 8" },
		{ "eBOFunc_RndAddGroupBuff/GroupDmgBlock", "eBOTarget_UnitTID/2", 9, "AddBuffDebuff ally * 2 9" },
		{ "eBOFunc_RndAddGroupDeBuff/GroupUnitNotControl", "eBOTarget_UnitTID/2", 9, "AddBuffDebuff ally * 2 9" },
		{ "eBOFunc_BuffClear/CriDmgUp", "eBOTarget_Enemy", 0, "RemoveBuffDebuff monster CriDmgUp" },
		{ "eBOFunc_DeBuffClear/CriDmgDown", "eBOTarget_Enemy", 0, "RemoveBuffDebuff monster CriDmgDown" },
		{ "eBOFunc_AllBuffGroupClear/GroupAllBuff", "eBOTarget_Enemy", 0, "RemoveBuffDebuff monster CriDmgUp" },
		{ "eBOFunc_AllDeBuffGroupClear/GroupDotDmg", "eBOTarget_Enemy", 0, "RemoveBuffDebuff monster Poison" },
		{ "eBOFunc_BuffTurn/CriDmgUp", "eBOTarget_Enemy", 0, "BuffTurnValue monster CriDmgUp 7 11" },
		{ "eBOFunc_DeBuffTurn/CriDmgDown", "eBOTarget_Enemy", 0, "BuffTurnValue monster CriDmgDown 7 -14" },
		{ "eBOFunc_AllBuffGroupTurn/GroupAllBuff", "eBOTarget_Enemy", 0, "BuffTurnValue monster CriDmgUp 7 11" },
		{ "eBOFunc_AllDeBuffGroupTurn/GroupAllDeBuff", "eBOTarget_Enemy", 0, "BuffTurnValue monster CriDmgDown 7 -14" },
		{ "eBOFunc_BuffValue/CriDmgUp", "eBOTarget_Enemy", 100, "BuffValueExcute monster CriDmgUp 5 22" },
		{ "eBOFunc_DeBuffValue/CriDmgDown", "eBOTarget_Enemy", 100, "BuffValueExcute monster CriDmgDown 5 -28" },
		{ "eBOFunc_BuffSnatch/CriDmgUp", "eBOTarget_Enemy", 0, "AddBuffDebuff owner CriDmgUp 5 11", "OnDie" },
		{ "eBOFunc_BuffCopy/CriDmgUp", "eBOTarget_Enemy", 0, "AddBuffDebuff owner CriDmgUp 5 11", "OnDie" },
		{ "eBOFunc_DeBuffCopy/CriDmgDown", "eBOTarget_Enemy", 0, "AddBuffDebuff owner CriDmgDown 5 -14", "OnDie" },
		{ "eBOFunc_BuffCopySelf/EvdUp", "eBOTarget_Enemy", 0, "AddBuffDebuff monster EvdUp 5 12", "OnDie" },
		{ "eBOFunc_DeBuffCopySelf/AccDown", "eBOTarget_Enemy", 0, "AddBuffDebuff monster AccDown 5 -13", "OnDie" },
		{ "eBOFunc_DotBuffBurst/Poison", "eBOTarget_Enemy", 100, "Damage monster 30" },
		{ "eBOFunc_HpRate", "eBOTarget_Self", 25, "HpUp owner 25000" },
		{ "eBOFunc_AtkRate", "eBOTarget_Self", 25, "AtkUp owner 50" },
		{ "eBOFunc_DefRate", "eBOTarget_Enemy", 25, "DefUp monster 1250" },
		{ "eBOFunc_SpdRate", "eBOTarget_Self", 50, "SpdUp owner 55" },
		{ "eBOFunc_CriRate", "eBOTarget_Self", 1, "CriRateUp owner 10" },
		{ "eBOFunc_CriDmg", "eBOTarget_Self", 2, "CriDmgUp owner 20" },
		{ "eBOFunc_CriRes", "eBOTarget_Self", 3, "CriResUp owner 30" },
		{ "eBOFunc_Acc", "eBOTarget_Self", 4, "AccUp owner 40" },
		{ "eBOFunc_Evd", "eBOTarget_Self", 5, "EvdUp owner 50" },
		{ "eBOFunc_CriRateBySpdRate", "eBOTarget_Self", 0.5f, "CriRateUp owner 5500" },
		{ "eBOFunc_CriRateByCriRes", "eBOTarget_Self", 0.5f, "CriRateUp owner 2000" },
		{ "eBOFunc_RelationGaugeRate", "eBOTarget_Self", 6, "RelationGaugeUpRate owner 0 6" },
		{ "eBOFunc_RelationGaugeSet", "eBOTarget_Self", 7, "RelationGaugeFix owner 0 70" },
	};
	for (const EnumEntry& moment : IndexOf<eBOCheckTimingType>().Entries())
		for (const Effect& effect : kEffects)
		{
			const std::string_view record = effect.record;
			const BattleOptionRow row = RowOf(effect, moment.name);
			// The spaces on both sides make it a match of whole words, so Action is not found
			// within ActionBefore.
			const std::string name = ' ' + std::string(moment.name.substr(moment.name.find('_') + 1)) + ' ';
			const bool isIdle = (' ' + std::string(effect.notAt) + ' ').find(name) != std::string::npos;
			if (isIdle || IsForNumbers(moment) || !CheckBattleOptionRow(row).empty())
				continue;
			const Duel duel(row);
			const int moments = duel.Moments(static_cast<eBOCheckTimingType>(moment.value));
			// Without this a moment that never came would pass unnoticed, as 0 times equals 0
			// moments.
			EXPECT_GT(moments, 0) << moment.name;
			// A JoinSkill record just announces the join. Counting groups with hits shows that the
			// joiner really struck.
			const int times = record == "JoinSkill" ? duel.joins : duel.Count(effect.record);
			EXPECT_EQ(times, moments) << effect.function << " at " << moment.name;
			EXPECT_TRUE(duel.PromisedTurnsCome()) << moment.name;
			EXPECT_TRUE(CheckErrors()) << effect.function << " at " << moment.name;
		}
}

TEST(OptionTimings, TargetsThatThePackerAcceptsAreFound)
{
	// These follow from what has happened before, if anything has.
	const auto mayBeNobody = [](std::string_view target) {
		return target == "eBOTarget_HitTargetList" || target == "eBOTarget_Attacker" || target == "eBOTarget_TurnOwnerUnit";
	};
	for (const EnumEntry& moment : IndexOf<eBOCheckTimingType>().Entries())
		for (const EnumEntry& entry : IndexOf<eBOTargetType>().Entries())
		{
			// UnitTID needs a table id; 2 is that of the ally and the fallen one.
			const std::string target = std::string(entry.name) + (entry.name == "eBOTarget_UnitTID" ? "/2" : "");
			const BattleOptionRow row = RowOf({ "eBOFunc_TurnGaugeUp", target.c_str(), 1, "" }, moment.name);
			if (mayBeNobody(entry.name) || IsForNumbers(moment) || !CheckBattleOptionRow(row).empty())
				continue;
			const Duel duel(row);
			// At least as often, not exactly, because one target type may reach several units. The
			// "*" lets any receiver count.
			EXPECT_GE(duel.Count("TurnSPDUp *0 10"), duel.Moments(static_cast<eBOCheckTimingType>(moment.value)))
				<< target << " at " << moment.name;
		}
}

TEST(OptionTimings, WhatThePackerAcceptsChangesTheNumbers)
{
	// No record is given, because these options show in other records' numbers or in what is
	// missing from the log.
	static constexpr Effect kEffects[] = {
		{ "eBOFunc_ForceKill", "eBOTarget_Enemy", 0 },
		{ "eBOFunc_DmgRate/Normal", "eBOTarget_Enemy", 50 },
		{ "eBOFunc_DmgRate/MaxHp", "eBOTarget_Enemy", 50 },
		{ "eBOFunc_DmgRateDeBuffCnt/CriDmgDown", "eBOTarget_Enemy", 50 },
		{ "eBOFunc_DmgRateDeBuffValue/CriDmgDown", "eBOTarget_Enemy", 50 },
		{ "eBOFunc_DmgRateByTurn", "eBOTarget_Enemy", 50 },
		{ "eBOFunc_DmgRateByStatGap/DEF", "eBOTarget_Enemy", 50 },
		{ "eBOFunc_DefPenetrate", "eBOTarget_Enemy", 50 },
		{ "eBOFunc_ShieldPenetrate", "eBOTarget_Enemy", 50 },
		{ "eBOFunc_HealRate", "eBOTarget_Enemy", 50 },
		{ "eBOFunc_CriRate", "eBOTarget_Enemy", 50 },
		{ "eBOFunc_CriDmg", "eBOTarget_Enemy", 50 },
		{ "eBOFunc_CriRes", "eBOTarget_Enemy", 50 },
		{ "eBOFunc_CriRateBySpdRate", "eBOTarget_Enemy", 50 },
		{ "eBOFunc_CriRateByCriRes", "eBOTarget_Enemy", 5000 },
		{ "eBOFunc_FixMaxDmgByOneShot", "eBOTarget_Enemy", 0.05f },
		{ "eBOFunc_FixMaxHPByHPBaseDmg", "eBOTarget_Self", 50 },
		{ "eBOFunc_ImmuneDeBuff/All", "eBOTarget_Self", 0 },
		{ "eBOFunc_ImmuneSkill/eBOFunc_AddDeBuff", "eBOTarget_Self", 0 },
		{ "eBOFunc_ImmuneDotDmg/Burn", "eBOTarget_Self", 0 },
		{ "eBOFunc_DeBuffGiveRateUp", "eBOTarget_Self", 100 },
		{ "eBOFunc_DeBuffTakeRateDown", "eBOTarget_Self", 100 },
	};
	// Goes to every unit as critical rate and damage, so that blows turn critical often enough for
	// options on them to show, and it brings the monster's shield for ShieldPenetrate.
	constexpr int kOften = 500;
	// The yardstick has an option 9 as well, but with a rate of 0, so it differs from the other
	// duels in that row alone.
	const Duel plain(RowOf({ "eBOFunc_DmgRate/Normal", "eBOTarget_Enemy", 0 }, "eBOTiming_OnHitCalc"), kOften);
	for (const EnumEntry& moment : IndexOf<eBOCheckTimingType>().Entries())
		for (const Effect& effect : kEffects)
		{
			const BattleOptionRow row = RowOf(effect, moment.name);
			if (IsForNumbers(moment) && CheckBattleOptionRow(row).empty())
			{
				// Proves that the option changed something, not that the new numbers are the right
				// ones.
				EXPECT_NE(Duel(row, kOften).log, plain.log) << effect.function << " at " << moment.name;
			}
		}
}
