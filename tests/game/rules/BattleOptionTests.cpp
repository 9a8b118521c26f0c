/*
 * Checks how the text cells of a battle option row become typed data, and what is then read from
 * those options for the skill display. CreateBattleOptionData splits a cell at slashes, and
 * conditions also at a double ampersand, and the first part decides how the value after it is
 * understood. The later tests put rows into the tables and ask which buffs and units a skill
 * refers to.
 */
#include "TestGame.h"
#include "game/rules/BattleOptions.h"

using BattleOptions = TestGame;

TEST_F(BattleOptions, FunctionsReadTheirOwnValues)
{
	using enum eBOFuncType;
	// The same place in the cell may hold a plain number, a buff, a stat or the name of another
	// enum, depending on the function. A missing or unreadable number gives 0. An unknown function
	// becomes None but keeps its 3, and the 5 behind Poison does not reach this value.
	const struct
	{
		const char* cell;
		eBOFuncType function;
		int value;
	} cases[] = {
		{ "eBOFunc_Attack", eBOFunc_Attack, 0 },
		{ "eBOFunc_Heal/CostHp", eBOFunc_Heal, 3 },
		{ "eBOFunc_AddBuff/Shield", eBOFunc_AddBuff, 20 },
		{ "eBOFunc_ImmuneDotDmg/Poison/5", eBOFunc_ImmuneDotDmg, 29 },
		{ "eBOFunc_DmgRate/NowHp", eBOFunc_DmgRate, 4 },
		{ "eBOFunc_DmgRateByStatGap/SPD", eBOFunc_DmgRateByStatGap, 3 },
		{ "eBOFunc_CoolTimeTurn/2", eBOFunc_CoolTimeTurn, 2 },
		{ "eBOFunc_CoolTimeTurn/All", eBOFunc_CoolTimeTurn, 200 },
		{ "eBOFunc_JoinUseSkill/eBOTarget_Enemy", eBOFunc_JoinUseSkill, 7 },
		{ "eBOFunc_ImmuneSkill/eBOFunc_AddTurn", eBOFunc_ImmuneSkill, 7 },
		{ "eBOFunc_AddTurn/3", eBOFunc_AddTurn, 3 },
		{ "eBOFunc_AddTurn/three", eBOFunc_AddTurn, 0 },
		{ "eBOFunc_Nonsense/3", None, 3 },
	};
	for (const auto& c : cases)
	{
		const BattleOptionData option = CreateBattleOptionData({ .BOFuncType = c.cell });
		EXPECT_EQ(option.BOFuncType, c.function) << c.cell;
		EXPECT_EQ(option.BOFuncTypeValue, c.value) << c.cell;
	}
}

TEST_F(BattleOptions, TargetsAndTheirNumber)
{
	// Without a number one target is meant. All becomes 100, in upper or lower case.
	const std::pair<const char*, int> cases[] = {
		{ "eBOTarget_Enemy", 1 },
		{ "eBOTarget_Enemy/All", 100 },
		{ "eBOTarget_Enemy/all", 100 },
		{ "eBOTarget_Enemy/3", 3 },
	};
	for (const auto& [cell, count] : cases)
	{
		const BattleOptionData option = CreateBattleOptionData({ .BOTarType = cell });
		EXPECT_EQ(option.BOTargetType, eBOTargetType::eBOTarget_Enemy) << cell;
		EXPECT_EQ(option.BOTargetValue, count) << cell;
	}
}

TEST_F(BattleOptions, ConditionsReadTheirOwnValues)
{
	using enum eBOConditionType;
	// Conditions keep the order of the cell, and one without a value gets 0. The same rule as for
	// functions applies: 30 is read as a number, while a mode, a class or a buff turns into its
	// enum number. The flag for the cool time is set by 2 as well as by 1.
	const BattleOptionData option = CreateBattleOptionData({
		.ID = 9,
		.CheckTimingType = "eBOTiming_OnHit",
		.BOSelfCondType = "eBOCond_StageMode/QUEST_ARENA_BATTLE&&eBOCond_HasBuff&&eBOCond_LessHP/30",
		.BOTarCondType = "eBOCond_IsUnitClass/Class_DEF&&eBOCond_IsDmgTypeByTurn/CriAtk&&eBOCond_EnemyHasBuffMoreCnt5/Stun",
		.BOIgnoreCoolTime = 2,
		.BOFuncRate = 75,
		.BOFuncValue3 = 1.5f,
	});
	EXPECT_EQ(option.BO_TableID, 9);
	EXPECT_EQ(option.BOCheckTimingType, eBOCheckTimingType::eBOTiming_OnHit);
	EXPECT_EQ(option.SelfCondiList,
		(std::vector<BOCondiTypeData>{ { eBOCond_StageMode, 4 }, { eBOCond_HasBuff, 0 }, { eBOCond_LessHP, 30 } }));
	EXPECT_EQ(option.TargetCondiList,
		(std::vector<BOCondiTypeData>{ { eBOCond_IsUnitClass, 2 }, { eBOCond_IsDmgTypeByTurn, 11 },
			{ eBOCond_EnemyHasBuffMoreCnt5, static_cast<int>(eBuffType::Stun) } }));
	EXPECT_EQ(option.BOFuncRate, 75);
	EXPECT_EQ(option.BOFuncValue3, 1.5f);
	EXPECT_TRUE(option.BOIgnoreCoolTime);
}

TEST_F(BattleOptions, AccurateAttackersAreNotResistedMoreOften)
{
	// For an immunity, only a rate above zero is reported as a fault. Zero and negative rates
	// pass, for both ways of writing an immunity.
	for (const char* immunity : { "eBOFunc_ImmuneDeBuff/Stun", "eBOFunc_ImmuneSkill/eBOFunc_TurnGaugeDown" })
		for (const auto& [rate, faults] : { std::pair(60, 1u), std::pair(-60, 0u), std::pair(0, 0u) })
			EXPECT_EQ(
				CheckBattleOptionRow({ .CheckTimingType = "eBOTiming_OnPassive", .BOFuncType = immunity, .BOFuncRate = rate })
					.size(),
				faults)
				<< immunity << " at " << rate;
}

TEST_F(BattleOptions, BuffsThatASkillIsAbout)
{
	// ShieldHp and ShieldAtk both count as Shield, which is listed once.
	tables->BattleOptions.Add({ .ID = 1,
		.BOFuncType = "eBOFunc_AddBuff/ShieldHp",
		.BOSelfCondType = "eBOCond_HasBuff/ShieldAtk&&eBOCond_HasDeBuff/Stun" });
	// Healing, a buff group and a buff that an ally uses add nothing to the list.
	tables->BattleOptions.Add({ .ID = 2,
		.BOFuncType = "eBOFunc_Heal/MaxHp",
		.BOTarCondType = "eBOCond_HasGroupBuff/GroupAllBuff&&eBOCond_IsAllyUseBuff/AtkUp" });
	tables->BattleOptions.Add(
		{ .ID = 3, .BOFuncType = "eBOFunc_AddDeBuff/Poison", .BOTarCondType = "eBOCond_HasNotDeBuff/Stun" });
	// 99 has no row and is passed over. The result follows the order of these IDs.
	const int ids[] = { 1, 99, 2, 3 };
	EXPECT_EQ(GetSkillBuffTypeList(info, ids), (std::vector{ eBuffType::Shield, eBuffType::Stun, eBuffType::Poison }));
	// Unlike the list for a skill, this one keeps duplicates.
	EXPECT_EQ(GetBossWeakDebuffList({ .WeakDebuff = "Stun/Stun" }), (std::vector{ eBuffType::Stun, eBuffType::Stun }));
	EXPECT_TRUE(GetBossWeakDebuffList({}).empty());
}

TEST_F(BattleOptions, UnitsThatASkillWorksWith)
{
	for (const int id : { 12, 13, 14 })
		tables->Units.Add({ .ID = id });
	// Option 4 has no row and must be skipped.
	tables->UnitSkills.Add({ .ID = 1201, .BOList = "1/2/3/4" });
	tables->BattleOptions.Add(
		{ .ID = 1, .BOSelfCondType = "eBOCond_IsUnitTID/13&&eBOCond_HasBuff/Stun", .BOTarCondType = "eBOCond_HasUnitTID/12" });
	tables->BattleOptions.Add(
		{ .ID = 2, .BOSelfCondType = "eBOCond_HasBuff/Stun&&eBOCond_IsUnitTID/14", .BOTarCondType = "eBOCond_HasUnitTID/13" });
	tables->BattleOptions.Add({ .ID = 3, .BOSelfCondType = "eBOCond_HasUnitTID/99", .BOTarCondType = "eBOCond_HasUnitTID" });
	// 13 is named by two options but returned once. 14 stands only in a second condition, 99 is no
	// known unit and one cell gives no ID, so none of them appears.
	EXPECT_EQ(GetSkillCharEffectList(info, { info, 1201, 0, 1 }), std::vector<const UnitRow*>{ tables->FindUnit(13) });
}
