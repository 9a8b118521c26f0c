// Whatever option row the packer accepts works whenever its moment comes, and just once each time.
#include "game/battle/model/BattleDriver.h"
#include "game/rules/BattleOptions.h"
#include "tests/support/Errors.h"
#include "tests/support/model/BattleGame.h"

#include <gtest/gtest.h>

using enum eBattleActionType;

namespace
{
constexpr int64_t kOwner = 5001;

/// What a function must leave behind: a record of this type with this third value.
struct Effect
{
	const char* function;
	const char* target;
	float value;
	eBattleActionType type;
	float shown = 0;
};

/// Row 1 is a pupil who strikes for 100, heals and strengthens himself, and has the option under test. A monster strikes him,
/// misses him and weakens him.
struct Duel : BattleGame
{
	std::shared_ptr<GameTable> tables = std::make_shared<GameTable>();
	std::map<std::pair<eBattleActionType, float>, int> dealt, taken; // by and to the owner
	int turns = 0, actions = 0, joins = 0;

	Duel(const std::string& timing, const Effect& effect)
	{
		info.GameTable = tables;
		info.GameClientTable = std::make_shared<GameClientTable>();
		BattleConfig& config = info.BattleConfig;
		config.MinDmgRndRatio = config.MaxDmgRndRatio = 1;
		config.DpEqualStat = config.DpNotEqualStat = config.Attr_NotEqual_All_Stats = 0;
		config.AggroValueByClass = { 0, 1, 0 }; // whom the monster strikes
		Add(1, "eBOTiming_Action", "eBOFunc_Attack", "eBOTarget_Enemy", 100);
		Add(2, "eBOTiming_Action", "eBOFunc_Heal/MaxHp", "eBOTarget_Self", 0.01f);
		Add(3, "eBOTiming_Action", "eBOFunc_AddBuff/CriResUp", "eBOTarget_Self", 1);
		Add(4, "eBOTiming_Action", "eBOFunc_AddDeBuff/CriRateDown", "eBOTarget_Enemy", 2);
		Add(5, "eBOTiming_Action", "eBOFunc_Attack", "eBOTarget_Enemy", 200);
		Add(6, "eBOTiming_Action", "eBOFunc_Attack", "eBOTarget_Enemy", 50, 1); // nearly always misses
		Add(9, timing, effect.function, effect.target, effect.value);
		AddSkill(1, "1/2/3/9");
		AddSkill(2, "5");
		AddSkill(3, "1/4/6");
		AddUnit(1, timing == "eBOTiming_OnDie" ? 50 : 100000, 110, 1);
		AddUnit(2, 100000, 20, 2);
		AddUnit(3, 100000, 120, 3);
		tables->Stages.Add({ .ID = 1, .Type = eBattleType::QUEST_CAMPAIGN, .Round = 1, .MaxNum = 4 });
		tables->StageMonsters.Add({ .StageID = 1, .MonKeyID = 1, .Round = 1, .MonsterID = 3, .Grade = 6, .Level = 60 });
		PrepareStage(1, { { 1, 60, 6 }, { 2, 60, 6 } });
	}

	void Fight()
	{
		BattleModel model(MakeBattleSetup(info), 5);
		const auto count = [&](eBOCheckTimingType timing, const BattleStep& step) {
			turns += timing == eBOCheckTimingType::eBOTiming_TurnStart && model.Field().CurrentUnit->BattleUnitID == kOwner;
			actions += timing == eBOCheckTimingType::eBOTiming_Action;
			for (const AppliedGroup& group : step.groups)
			{
				joins += group.data.bIsJoin && !group.hits.empty();
				for (const auto* records : { &group.before, &group.hits, &group.after })
					for (const AppliedRecord& applied : *records)
					{
						const eBattleActionType type = applied.record.ActionType;
						const std::pair key(type == CriticalDamage ? Damage : type, applied.record.Value3);
						dealt[key] += applied.record.SenderID == kOwner;
						taken[key] += applied.record.ReceiverID == kOwner;
					}
			}
		};
		FightBattle(model,
			{ .autoType = eBattleAutoType::NONE,
				.maxTurns = 20,
				.ask =
					[](const BattleModel&) {
						return TurnChoice{ eTurnChoice::Act, eBattleAction::Skill_1, -1 };
					},
				.onStep = count });
	}

	/// How often the moment has come.
	int Moments(eBOCheckTimingType timing)
	{
		switch (timing)
		{
		case eBOCheckTimingType::eBOTiming_RoundStart:
			return 1;
		case eBOCheckTimingType::eBOTiming_EtcActionAfter:
			return actions;
		case eBOCheckTimingType::eBOTiming_OnAction:
		case eBOCheckTimingType::eBOTiming_OnAttack:
			return dealt[{ Damage, 100 }];
		case eBOCheckTimingType::eBOTiming_OnHit:
			return taken[{ Damage, 100 }] + taken[{ Damage, 50 }];
		case eBOCheckTimingType::eBOTiming_OnEvade:
			return taken[{ DamageEVD, 0 }];
		case eBOCheckTimingType::eBOTiming_OnDie:
			return 1;
		case eBOCheckTimingType::eBOTiming_OnHeal:
			return taken[{ Recovery, 10 }];
		case eBOCheckTimingType::eBOTiming_OnBuff:
			return taken[{ AddBuffDebuff, 1 }];
		case eBOCheckTimingType::eBOTiming_OnDeBuff:
			return taken[{ AddBuffDebuff, 2 }];
		default:
			return turns;
		}
	}

private:
	void Add(int id, const std::string& timing, const char* function, const char* target, float value, int rate = 0)
	{
		tables->BattleOptions.Add({ id, timing, function, target, "", "", 0, rate, 1, 2, value });
	}
	void AddSkill(int id, const char* options)
	{
		tables->UnitSkills.Add(
			{ .ID = id, .SkillAtkCnt = 1, .SkillAddAtkCnt = 1, .SkillLevel = "t:0", .DmgBase = "atk", .BOList = options });
	}
	void AddUnit(int id, int hp, int speed, int skill)
	{
		tables->Units.Add({ .ID = id,
			.Rarity = eRarityType::Rarity_Legend,
			.AttributeType = eUnitAttributeType(1),
			.ClassType = eClassType(id == 2 ? 2 : 1),
			.HP = hp,
			.ATK = 100,
			.SPD = speed,
			.SkillID1 = skill,
			.SkillID2 = id == 1 ? 2 : 0 });
	}
};
} // namespace

TEST(OptionTimings, WhatThePackerAcceptsWorksOnceEachTimeItsMomentComes)
{
	const float gauge = BattleConfig().TurnMaxGauge;
	const Effect effects[] = {
		{ "eBOFunc_Attack", "eBOTarget_Enemy", 37, Damage, 37 },
		{ "eBOFunc_AddAttack", "eBOTarget_Enemy", 37, Damage, 37 },
		{ "eBOFunc_ActionSkill/2", "eBOTarget_Self", 0, Damage, 200 },
		{ "eBOFunc_JoinUseSkill/eBOTarget_AllyOther", "eBOTarget_Self", 1, JoinSkill },
		{ "eBOFunc_Heal/MaxHp", "eBOTarget_Self", 0.02f, Recovery, 20 },
		{ "eBOFunc_AddBuff/AccUp", "eBOTarget_Self", 7, AddBuffDebuff, 7 },
		{ "eBOFunc_AddDeBuff/HealRateDown", "eBOTarget_Enemy", 8, AddBuffDebuff, 8 },
		{ "eBOFunc_TurnGaugeUp", "eBOTarget_Self", 1, TurnSPDUp, gauge * 0.01f },
		{ "eBOFunc_TurnGaugeDown", "eBOTarget_Enemy", 1, TurnSPDDown, gauge * -0.01f },
	};
	for (const EnumEntry& moment : IndexOf<eBOCheckTimingType>().Entries())
		for (const Effect& effect : effects)
		{
			const BattleOptionRow row{ 9, std::string(moment.name), effect.function, effect.target, "", "", 0, 0, 1, 2,
				effect.value };
			const bool isLate = moment.name == "eBOTiming_OnDie" && (effect.type == Recovery || effect.shown == 7);
			if (isLate || !CheckBattleOptionRow(row).empty()) // nothing helps the fallen any more
				continue;
			Duel duel(std::string(moment.name), effect);
			duel.Fight();
			const int moments = duel.Moments(static_cast<eBOCheckTimingType>(moment.value));
			EXPECT_GT(moments, 0) << moment.name;
			const int times = effect.type == JoinSkill ? duel.joins : duel.dealt[{ effect.type, effect.shown }];
			EXPECT_EQ(times, moments) << effect.function << " at " << moment.name;
			EXPECT_TRUE(CheckErrors()) << effect.function << " at " << moment.name;
		}
}
