/*
 * Checks how experience turns into levels, and how account bonuses from many sources combine into
 * one value. Levels builds a short curve in the tables, and AccountOptions adds a handful of
 * options on top of it, because the ticket limits need both. A test puts a source into info or
 * tables and reads the total again, so the expected numbers within one test build on each other.
 * Options that raise something start from 0 and are added, while those that lower a price start
 * from a factor of 1 and are multiplied.
 */
#include "TestGame.h"
#include "game/rules/AccountOptions.h"
#include "game/rules/Levels.h"
#include "game/state/BookData.h"
#include "game/state/ProgressData.h"
#include "game/state/SchoolData.h"
#include "game/state/ShopData.h"
#include "game/state/TowerData.h"

// Levels --------------------------------------------------------------------------------------------------------------

struct Levels : TestGame
{
	static constexpr int kCurve = 5;

	// AccumExp is the total at which a level ends: level 1 at 100, level 2 at 300. The last level
	// has ReqExp -1 since nothing follows it. Both groups share these numbers, but accounts use
	// group 1 and stop at level 2.
	Levels()
	{
		info.GameConfig.AccountLevelUpGroup = 1;
		info.GameConfig.AccountMaxLevel = 2;
		for (const int group : { 1, kCurve })
		{
			tables->LevelUpTbLs.Add({ .Group = group, .Level = 1, .ReqExp = 100, .AccumExp = 100, .Value1 = 50 });
			tables->LevelUpTbLs.Add({ .Group = group, .Level = 2, .ReqExp = 200, .AccumExp = 300, .Value1 = 60 });
			tables->LevelUpTbLs.Add({ .Group = group, .Level = 3, .ReqExp = -1, .AccumExp = 300, .Value1 = 70 });
		}
	}
};

TEST_F(Levels, FromAllExperience)
{
	const struct
	{
		int exp;
		int level;
		int within;
		// The filled part of the level: 299 is 199 into level 2, which takes 200, hence 0.995. At
		// the last level there is nothing left to fill, so the gauge stays at 1 whatever lies
		// beyond 300.
		float gauge;
	} cases[] = {
		{ 0, 1, 0, 0 },
		{ 99, 1, 99, 0.99f },
		{ 100, 2, 0, 0 },
		{ 299, 2, 199, 0.995f },
		{ 300, 3, 0, 1 },
		{ 5000, 3, 4700, 1 },
	};
	for (const auto& c : cases)
	{
		EXPECT_EQ(GetCurrentLevel(info, kCurve, c.exp), c.level) << c.exp;
		EXPECT_EQ(GetCurrentExp(info, kCurve, c.exp), c.within) << c.exp;
		EXPECT_EQ(GetExpGauge(info, kCurve, c.level, c.exp), c.gauge) << c.exp;
	}
	// The last argument caps the level, which would be 3 otherwise.
	EXPECT_EQ(GetCurrentLevel(info, kCurve, 5000, 2), 2);
	EXPECT_EQ(GetCurrentLevel(info, 99, 5000), 1) << "no such curve";
	EXPECT_EQ(GetExpGauge(info, kCurve, 4, 5000), 0) << "no such level";
	// The gauge trusts the level it is given and is not clamped below: (50 - 100) / 200 = -0.25.
	EXPECT_EQ(GetExpGauge(info, kCurve, 2, 50), -0.25f) << "of another level";
}

TEST_F(Levels, WhereTheyBeginAndEnd)
{
	EXPECT_EQ(GetExpFromLevel(info, kCurve, 1), 0);
	EXPECT_EQ(GetExpFromLevel(info, kCurve, 3), 300);
	// A level outside the curve gives 0, the same as level 1, so 0 alone does not tell the two
	// apart.
	EXPECT_EQ(GetExpFromLevel(info, kCurve, 9), 0);
	EXPECT_EQ(GetMaxExp(info, kCurve), 300);
	// With a highest level given, the maximum is the total at which that level ends.
	EXPECT_EQ(GetMaxExp(info, kCurve, 1), 100);
	EXPECT_EQ(GetMaxLevel(info, kCurve), 3);
	EXPECT_EQ(GetMaxLevel(info, 1), 2) << "accounts stop earlier";
	EXPECT_EQ(GetAccountLevelExpGauge(info, 1, 25), 0.25f);
	// Level 2 is the last for accounts, so the gauge is full although the curve itself goes on to
	// level 3.
	EXPECT_EQ(GetAccountLevelExpGauge(info, 2, 150), 1);

	info.GameConfig.UnitLevelUpIDByGrade = { 0, kCurve };
	UnitData& unit = AddUnit();
	unit.Exp = 150;
	EXPECT_EQ(GetCurrentUnitEXP(info, unit), 50);
	// The list of curves has two entries, so grade 7 finds none and the experience comes back
	// whole. With a curve, 150 is 50 into level 2.
	unit.Grade = 7;
	EXPECT_EQ(GetCurrentUnitEXP(info, unit), 150) << "a grade without a curve";
}

// Bonuses -------------------------------------------------------------------------------------------------------------

/// Each source can give each option; the numbers of the options are those of the constants.
struct AccountOptions : Levels
{
	static constexpr int kGold = 1, kGoldOfStage3 = 2, kCheapAP = 3, kMoreAP = 4, kMoreArena = 5;
	// These lie an hour to each side of noon, so the tests need a game clock that stands between
	// them, on the day of the first check time below.
	const DateTime past = DateTime(2025, 5, 30, 11);
	const DateTime future = DateTime(2025, 5, 30, 13);

	AccountOptions()
	{
		// Condition 0 applies wherever the option is asked for; any other number only where the
		// same condition is asked for.
		tables->AccountOptions.Add({ .ID = kGold, .Type = "AOUp_Stage_Gold", .Condition = 0, .Value = 0.1f });
		tables->AccountOptions.Add({ .ID = kGoldOfStage3, .Type = "AOUp_Stage_Gold", .Condition = 3, .Value = 0.2f });
		tables->AccountOptions.Add({ .ID = kCheapAP, .Type = "AODn_Stage_APCost", .Condition = 0, .Value = 0.1f });
		tables->AccountOptions.Add({ .ID = kMoreAP, .Type = "AOUp_TicketRegen_MaxCnt", .Condition = 1, .Value = 2.9f });
		tables->AccountOptions.Add({ .ID = kMoreArena, .Type = "AOUp_TicketDaily_MaxCnt", .Condition = 3, .Value = 1 });
		// The times are year, month, day and hour in one string. The first row covers the day on
		// which the tests take place, the second the day after.
		tables->CheckTimes.Add({ .ID = 1, .StartTime = "2025053000", .EndTime = "2025053023" });
		tables->CheckTimes.Add({ .ID = 2, .StartTime = "2025053100", .EndTime = "2025053123" });
	}

	// The buff points to its row in the table, so the option has to be there before the buff is
	// added.
	void AddBuff(int option, const DateTime& end)
	{
		AccountBuffData& buff = info.AccountBuffList.Add();
		buff.TableID = option;
		buff.EndTime = end;
		buff.TableData = tables->FindAccountOption(option);
	}
	void AddPass(const MonthlyRow& row, const DateTime& end)
	{
		// The row goes in first because the pass looks it up by its ID below.
		tables->Monthlys.Add(row);
		MonthlyFeeData& pass = info.MonthlyFeeList.Add();
		pass.TableID = row.ID;
		pass.EndTime = end;
		pass.TableData = tables->FindMonthly(row.ID);
	}
	float Gold(int condition = 0) const { return GetAccountOptionValue(info, eAccountOptionType::AOUp_Stage_Gold, condition); }
	float APCost() const { return GetAccountOptionValue(info, eAccountOptionType::AODn_Stage_APCost, 0); }
};

TEST_F(AccountOptions, BuffsDoNotAddUp)
{
	EXPECT_EQ(Gold(), 0);
	// A price without any bonus has the factor 1, where a raised amount has 0.
	EXPECT_EQ(APCost(), 1);
	AddBuff(kGold, past);
	EXPECT_EQ(Gold(), 0);
	AddBuff(kGold, future);
	// The same option from a second buff counts once, so the sum stays at 0.1.
	AddBuff(kGold, future);
	AddBuff(kGoldOfStage3, future);
	EXPECT_EQ(Gold(), 0.1f);
	// Different options do add up: the general one and the one for condition 3.
	EXPECT_EQ(Gold(3), 0.1f + 0.2f);
	EXPECT_EQ(Gold(4), 0.1f);
}

TEST_F(AccountOptions, LowerPricesMultiply)
{
	AddBuff(kCheapAP, future);
	tables->GuerrillaCamps.Add({ .CkTimeID = 2, .AOTID = kCheapAP, .AOValue = 0.9f }); // tomorrow
	tables->GuerrillaCamps.Add({ .CkTimeID = 1, .AOTID = kCheapAP, .AOValue = 0.2f });
	tables->GuerrillaCamps.Add({ .CkTimeID = 1, .AOTID = kCheapAP, .AOValue = 0.5f });
	// The buff leaves 0.9 of the price and the first camp open today 0.8 of that, which makes
	// 0.72. The second camp of today with the same option no longer counts.
	EXPECT_FLOAT_EQ(APCost(), 0.72f);
}

TEST_F(AccountOptions, PassesAddUpWithinTheirSource)
{
	AddPass({ .ID = 1, .AOTIDList = "1/3", .AOValueList = "0.5/0.1" }, future);
	// The two lists are read in pairs: 0.2 for option 3, and "much" for option 1. Option 77 has
	// neither a value nor a row and must do no harm.
	AddPass({ .ID = 2, .AOTIDList = "3/1/77", .AOValueList = "0.2/much" }, future);
	AddPass({ .ID = 3, .AOTIDList = "3", .AOValueList = "0.9" }, past);
	// This gives the part taken off, not the factor. Both valid passes leave 0.9 * 0.8 = 0.72, so
	// 0.28 is off, and the expired one does not count.
	EXPECT_FLOAT_EQ(GetAccountOptionValue_Monthly(info, eAccountOptionType::AODn_Stage_APCost, 0), 0.28f);
	EXPECT_FLOAT_EQ(APCost(), 0.72f);
	EXPECT_EQ(Gold(), 0.5f) << "what is no number counts as 0";
}

TEST_F(AccountOptions, OfTheSchool)
{
	tables->SchoolDepartments.Add(
		{ .Type = eDepartmentType::Research, .AOTID = kGold, .TopLvEffectValue = 0.01f, .AddLvEffectValue = 0.001f });
	tables->SchoolLevels.Add({ .Level = 4, .AOTIDList = "1", .AOValueList = "0.1" });
	info.SchoolData->SchoolLevel = 4;
	// Research is the second entry; the 90s around it would show at once if another department
	// were read.
	info.SchoolData->DepartmentTopLevel = { 90, 4, 90, 90 };
	info.SchoolData->DepartmentTotalLevel = { 90, 10, 90, 90 };
	EXPECT_EQ(Gold(), 0) << "no member";
	info.UserData.SchoolUID = 1;
	// The department gives 4 * 0.01 for its top level and 10 * 0.001 for its total, 0.05 in all,
	// and the school level adds 0.1.
	EXPECT_FLOAT_EQ(Gold(), 0.15f);
	info.SchoolData->SchoolAccountOptionList.push_back(
		{ .TableID = kGold, .EndTime = future, .TableData = tables->FindAccountOption(kGold) });
	info.SchoolData->SchoolAccountOptionList.push_back(
		{ .TableID = kGold, .EndTime = past, .TableData = tables->FindAccountOption(kGold) });
	// Of the two buffs of the school only the one still running counts, which adds 0.1.
	EXPECT_FLOAT_EQ(Gold(), 0.25f);
}

TEST_F(AccountOptions, OfRelationsAndTheTower)
{
	tables->UnitRelations.Add({ .ID = 1, .Order = 1, .AOTIDList = "1", .AOValueList = "0.3" });
	tables->UnitRelations.Add({ .ID = 2, .Order = 2, .AOTIDList = "1", .AOValueList = "0.4" }); // not out yet
	// The relations keep pointers to the rows, so all rows are added before this loop.
	for (const UnitRelationRow& row : tables->UnitRelations)
	{
		RelationData& relation = info.RelationList.Add();
		relation.Id = row.ID;
		relation.Flag = true;
		relation.TableData = &row;
	}
	EXPECT_EQ(Gold(), 0.3f);

	for (const int floor : { 10, 20, 30 })
		tables->TowerEffects.Add({ .NeedFloor = floor, .AOTID = kGold, .AOValue = 0.25f });
	info.TowerData->Floor = 20;
	EXPECT_EQ(Gold(), 0.3f) << "the season is over";
	info.TowerData->UserEndTime = future;
	// Floor 20 has reached two of the three effects, 2 * 0.25, which come on top of the 0.3 of the
	// relation.
	EXPECT_FLOAT_EQ(Gold(), 0.8f);
}

TEST_F(AccountOptions, MoreTicketsInWholeNumbers)
{
	info.UserData.Level = 2;
	tables->Goodss.Add({ .ProductType = eREWARDTYPE::TICKET, .ProductIndex = 3, .Init = 5 });
	// The limit for AP is Value1 of the account's level, while other tickets start from Init of
	// their row.
	EXPECT_EQ(GetMaxTicket(info, eTICKETTYPE::AP), 60);
	AddBuff(kMoreAP, future);
	AddBuff(kMoreArena, future);
	// 60 + 2.9 is cut to 62, not rounded.
	EXPECT_EQ(GetMaxTicket(info, eTICKETTYPE::AP), 62);
	EXPECT_EQ(GetMaxTicket(info, eTICKETTYPE::ARENA_BATTLE), 6);
	EXPECT_EQ(GetMaxTicket(info, eTICKETTYPE::SCHOOL_RAID), 0) << "no such row";
	info.UserData.Level = 50;
	// Without a base there is no limit to raise, so the running buff does not count either.
	EXPECT_EQ(GetMaxTicket(info, eTICKETTYPE::AP), 0) << "no such level";
}

TEST_F(AccountOptions, OfABattle)
{
	using enum eAccountOptionType;
	// BonusValue is a set of weekdays, one bit each with Sunday as bit 0, so bit 5 is Friday.
	StageRow stage{ .StarGroupID = 8,
		.BonusType = eStageBonusType::DAY,
		.BonusValue = 1 << 5,
		.BonusAOTID = kGoldOfStage3,
		.BonusAOValue = 0.4f };
	tables->ChallengeRewards.Add({ .Group = 8, .SelectCnt = 2, .AOValue1 = 0.1f, .AOValue2 = 0.3f });
	EXPECT_EQ(GetChallengeOptionValue(info, AOUp_Stage_Gold, stage), 0);
	info.BattleOrder.SelectChallengeMissionList = { 1, 2 };
	// Two missions are chosen, which matches SelectCnt. AOValue2 then serves gold and AOValue1 the
	// experience of units; with none chosen there is no bonus.
	EXPECT_EQ(GetChallengeOptionValue(info, AOUp_Stage_Gold, stage), 0.3f);
	EXPECT_EQ(GetChallengeOptionValue(info, AOUp_Stage_UnitExp, stage), 0.1f);
	EXPECT_EQ(GetChallengeOptionValue(info, AOUp_Stage_RewardValue, stage), 0);

	const DateTime friday(2026, 3, 6, 23);
	EXPECT_EQ(GetStageBonusAccountOptionValue(info, AOUp_Stage_Gold, stage, friday), 0.4f);
	EXPECT_EQ(GetStageBonusAccountOptionValue(info, AOUp_Stage_UnitExp, stage, friday), 0);
	// An hour after 23:00 it is Saturday, whose bit is not set.
	EXPECT_EQ(GetStageBonusAccountOptionValue(info, AOUp_Stage_Gold, stage, friday.AddHours(1)), 0);
	stage.BonusValue = 0;
	EXPECT_EQ(GetStageBonusAccountOptionValue(info, AOUp_Stage_Gold, stage, friday.AddHours(1)), 0.4f) << "on all days";

	info.GameConfig.AutoBattleAOValueList = "0.2/0.3";
	// The place in the list decides the option: experience of units first, gold second. A list
	// that is too short gives 0.
	EXPECT_EQ(GetAutoBattleOptionValue(info, AOUp_Stage_Gold), 0.3f);
	EXPECT_EQ(GetAutoBattleOptionValue(info, AOUp_Stage_UnitExp), 0.2f);
	info.GameConfig.AutoBattleAOValueList = "0.2";
	EXPECT_EQ(GetAutoBattleOptionValue(info, AOUp_Stage_Gold), 0);
}

TEST_F(AccountOptions, InWords)
{
	EXPECT_EQ(GetAccountOptionValueString("AOUp_Stage_Gold", 0.15f), "15.0%");
	EXPECT_EQ(GetAccountOptionValueString("AOUp_Stage_Gold", 0.125f), "12.5%");
	// A count is written as it is, while shares become percentages with one decimal.
	EXPECT_EQ(GetAccountOptionValueString("AOUp_Stage_MultiMaxCnt", 2), "2");
	texts.Add({ { "AOUp_Stage_Gold_3_Desc", "{0} more gold" } });
	const AccountOptionRow& row = *tables->FindAccountOption(kGoldOfStage3);
	// The value 0 stands for the row's own value, here 0.2. The key of the text is made of the
	// type and the condition.
	EXPECT_EQ(GetAccountOptionDesc(info, row, 0), "20.0% more gold");
	EXPECT_EQ(GetAccountOptionDesc(info, row, 0.5f), "50.0% more gold");
	EXPECT_FALSE(IsUpAccountOption(eAccountOptionType::AODn_Equip_LvUpCost));
	EXPECT_TRUE(IsUpAccountOption(eAccountOptionType::None));
}
