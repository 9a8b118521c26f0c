/*
 * Checks the numbers and texts that are derived for units: growth by level and grade, evolutions,
 * battle power, weekday training, skill lists and auras. The fixture holds one unit row itself and
 * puts the rates and evolution rows into the game's data, so tests can hand the row straight to
 * the rules. The rates are exact binary fractions, so expected values can be worked out by hand.
 */
#include "TestGame.h"
#include "game/rules/UnitSkills.h"
#include "game/rules/UnitStats.h"
#include "game/state/ProgressData.h"

struct UnitStatRules : TestGame
{
	static constexpr int kEvolution = 7;
	const UnitRow row{ .ID = 1,
		.Rarity = eRarityType::Rarity_Uncommon,
		.EvolStatID = kEvolution,
		.HP = 1001,
		.ATK = 200,
		.DEF = 100,
		.SPD = 110,
		.CRATE = 150,
		.CDMG = 500,
		.CRES = 20,
		.ACC = 30,
		.EVD = 40,
		.SkillID1 = 11,
		.SkillID3 = 13 };

	UnitStatRules()
	{
		// A grade uses the entry at its number minus 1: min is the factor at level 1, and gap is
		// added for each further level. Level 5 of grade 2 makes 1001 * (1 + 4 * 0.25) = 2002. A
		// grade outside the list gives 0.
		info.StatusRateMin = { 0.5f, 1 };
		info.StatusRateGap = { 0.125f, 0.25f };
		tables->UnitEvolStats.Add({ .ID = kEvolution, .Level = 1, .HP = 20, .EVD = 1 });
		tables->UnitEvolStats.Add({ .ID = kEvolution, .Level = 2, .HP = 30, .SPD = 5 });
		tables->UnitEvolStats.Add({ .ID = 8, .Level = 1, .HP = 999 });
	}
};

TEST_F(UnitStatRules, GrowWithLevelAndGrade)
{
	const struct
	{
		const char* name;
		int level;
		int grade;
		int expected;
	} cases[] = {
		{ "half a point is cut off", 1, 1, 500 },
		{ "each level adds as much", 3, 1, 750 }, // 500.5 + 250.25
		{ "the next grade begins higher", 1, 2, 1001 },
		{ "and gains more", 5, 2, 2002 },
		{ "no such grade", 5, 3, 0 },
		{ "no grade", 5, 0, 0 },
	};
	for (const auto& c : cases)
		EXPECT_EQ(GetUnitStats(info, row.HP, c.level, c.grade), c.expected) << c.name;
}

TEST_F(UnitStatRules, EvolutionsAddUp)
{
	const auto hp = [&](int evolution, int group = kEvolution) { return GetEvoStats(info, eBattleStats::HP, evolution, group); };
	EXPECT_EQ(hp(0), 0);
	EXPECT_EQ(hp(1), 20);
	// The rows of group 7 add up to the asked level, 20 + 30 = 50, and levels beyond the last row
	// add nothing. The 999 of group 8 must stay out.
	EXPECT_EQ(hp(9), 50);
	EXPECT_EQ(hp(2, 0), 0);
	EXPECT_EQ(GetEvoStats(info, eBattleStats::_MAX_, 2, kEvolution), 0);
	EXPECT_EQ(GetEvoUpStats(info, kEvolution, 2), (std::vector{ eBattleStats::HP, eBattleStats::SPD }));
	EXPECT_TRUE(GetEvoUpStats(info, kEvolution, 3).empty());
}

TEST_F(UnitStatRules, OfUnitsThatNobodyOwns)
{
	// The uncommon row takes the second rate, 1, so HP is 1001 + 20 from the first evolution. The
	// monster below has grade 1: its HP is 500 + 50, and ATK and DEF are halved. The other
	// statistics don't follow the grade and change by evolution alone, as SPD 110 + 5.
	EXPECT_EQ(GetUnitStat(info, row, 1, 1), (BattleStats{ 1021, 200, 100, 110, 150, 500, 20, 30, 41 }))
		<< "with the grade of its rarity";
	EXPECT_EQ(GetMonsterStat(info, row, { .Grade = 1, .Evol = 2, .Level = 1 }),
		(BattleStats{ 550, 100, 50, 115, 150, 500, 20, 30, 41 }));
	EXPECT_EQ(GetBaseStats(info, eBattleStats::_MAX_, row, 1, 1), 0);
	tables->Bosss.Add({ .ID = 3, .HP = 9, .ATK = 8, .DEF = 7, .SPD = 6, .CRATE = 5, .CDMG = 4, .CRES = 3, .ACC = 2, .EVD = 1 });
	EXPECT_EQ(GetBossStat(info, 3), (BattleStats{ 9, 8, 7, 6, 5, 4, 3, 2, 1 }));
	EXPECT_FALSE(GetBossStat(info, 4));
}

TEST_F(UnitStatRules, Power)
{
	// Weighted, the statistics are 120, 720, 120, 1.25, 0.15, 0.5, 0.003, 0.006 and 0.08:
	// (960 + 720 * 0.075 + 240 * 0.003 + 720 * 0.006 + 240 * 0.08) * 1.25 = 1297.8
	const BattleStats stats{ 1000, 200, 100, 100, 150, 500, 20, 30, 40 };
	EXPECT_NEAR(GetUnitPower(info, stats, 1, 0), 1297.8f, 0.001f);
	EXPECT_NEAR(GetUnitPower(info, stats, 5, 4), 1297.8f * 1.05f * 1.12f, 0.001f) << "four skill levels of a legend";
	EXPECT_EQ(GetUnitPower(info, {}, 5, 4), 0);
	EXPECT_EQ(GetUnitPower(info, stats, 99, 4), 0);
}

TEST_F(UnitStatRules, TrainingOfWeekdays)
{
	const auto add = [this](int slot, int level, const char* types, const char* values) {
		tables->UnitDispositionStats.Add({ .Disposition = eUnitDispositionType::Tue,
			.DispositionSlot = static_cast<eDispositionOptSlot>(slot),
			.SlotLevel = level,
			.OptType = types,
			.OptValue = values });
	};
	add(0, 1, "1/4", "11/5");
	add(0, 2, "1", "100");
	add(0, 3, "1", "1000");
	add(1, 1, "4/2", "6/9");
	// Slot 0 has reached level 2, slot 1 level 1 and slot 2 nothing, so the 1000 of level 3 must
	// not be counted.
	info.DispositionLevelList.Add({ 2, { 2, 1, 0 } });

	const auto text = [&](int slot, int disposition = 2) {
		std::string text;
		for (const ArtifactOptData& option : GetDispositionAllStats(info, disposition, slot))
			text += EnumText(option.OptType) + " " + std::to_string(option.OptValue) + ";";
		return text;
	};
	// Slot 3 takes the slots together: HP is 11 + 100 and SPD 5 + 6. Types keep the order in which
	// they are first met, so ATK from slot 1 comes last.
	EXPECT_EQ(text(3), "HP 111;SPD 11;ATK 9;");
	EXPECT_EQ(text(1), "SPD 6;ATK 9;");
	EXPECT_EQ(text(2), "");
	EXPECT_EQ(text(3, 4), "");
	EXPECT_EQ(GetDispositionStats(std::array{ &tables->UnitDispositionStats[0] }).size(), 2u);
	EXPECT_EQ(GetConvertUnitAttriOptType(0), eArtifactsOptType::HP_RATE);
	EXPECT_EQ(GetConvertUnitAttriOptType(7), eArtifactsOptType::EVD);
	EXPECT_EQ(GetConvertUnitAttriOptType(8), eArtifactsOptType::NONE);
}

TEST_F(UnitStatRules, Texts)
{
	// Rates are held in tenths of a percent, so 125 reads 12.5. Plain values get thousands
	// separators, and 0 gets no plus sign.
	EXPECT_EQ(GetStatString(eArtifactsOptType::CRI_RATE, 125, true), "+12.5%");
	EXPECT_EQ(GetStatString(eArtifactsOptType::HP, 1200, true), "+1,200");
	EXPECT_EQ(GetStatString(eArtifactsOptType::HP, 0, true), "0");
	EXPECT_EQ(GetStatString(eBattleStats::SPD, 1200, false), "1,200");
	EXPECT_EQ(GetStatString(eBattleStats::EVD, 1234, false), "123.4%");
	texts.Add({ { "SkillToolTip_SklLv_Turn", "{0} turns" } });
	EXPECT_EQ(GetSkillLevelText(info, { 2, eSkillLevelUpType::Turn, 1.5f }), "1.5 turns");
	EXPECT_EQ(GetSkillLevelText(info, { 2, eSkillLevelUpType::NONE, 1.5f }), "");
}

TEST_F(UnitStatRules, SkillsTakeTheLevelOfTheirPlace)
{
	const auto levels = [](const std::vector<UnitSkillData>& skills) {
		std::vector<std::pair<int, int>> list;
		for (const UnitSkillData& skill : skills)
			list.emplace_back(skill.TableID, skill.Level);
		return list;
	};
	using List = std::vector<std::pair<int, int>>;
	// The row has no second skill, but the third still takes the level at its own place, 5 and not
	// 4. A level missing from the list counts as 1.
	EXPECT_EQ(levels(GetUnitSkillList(info, row, 0, { 3, 4, 5 })), (List{ { 11, 3 }, { 13, 5 } }));
	EXPECT_EQ(levels(GetUnitSkillList(info, row, 0, { 3 })), (List{ { 11, 3 }, { 13, 1 } }));
	EXPECT_EQ(levels(GetBossSkillList(info, { .SkillID2 = 5, .SkillID8 = 6 }, 7)), (List{ { 5, 7 }, { 6, 7 } }));
}

TEST_F(UnitStatRules, WhereAurasWork)
{
	using enum eBattleType;
	const struct
	{
		const char* aura;
		eBattleType battle;
		bool expected;
	} cases[] = {
		{ "10,quest_all,x,y", QUEST_ARENA_TOWER, true },
		{ "10,QUEST_CAMPAIGN,x,y", QUEST_CAMPAIGN, true },
		{ "10,QUEST_CAMPAIGN,x,y", QUEST_CHAL_CAM, true },
		{ "10,QUEST_CAMPAIGN,x,y", QUEST_CHAL_DUN, false },
		{ "10,QUEST_CHAL_CAM,x,y", QUEST_CAMPAIGN, false },
		{ "10,QUEST_DUNGEON,x,y", QUEST_CHAL_DUN, true },
		{ "10,quest_dungeon,x,y", QUEST_DUNGEON, false },
		{ "10", QUEST_TUTORIAL, false },
	};
	int id = 1;
	for (const auto& c : cases)
	{
		// The second field of AuraInfo names the battle. A normal campaign or dungeon covers its
		// challenge form too, but not the other way round. The case of the name matters for
		// quest_dungeon, and an aura without a second field works nowhere.
		tables->UnitSkills.Add({ .ID = id, .AuraInfo = c.aura });
		EXPECT_EQ(GetAuraSkillActive(info, id++, c.battle), c.expected) << c.aura << " in " << EnumName(c.battle);
	}
	EXPECT_FALSE(GetAuraSkillActive(info, 99, QUEST_CAMPAIGN));
	EXPECT_EQ(GetWeakAttributeType(eUnitAttributeType::Agility), eUnitAttributeType::Technique);
	EXPECT_EQ(GetWeakAttributeType(eUnitAttributeType::NONE), eUnitAttributeType::NONE);
}
