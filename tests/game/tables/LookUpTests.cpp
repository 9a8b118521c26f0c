/*
 * Tests the look-ups of tables that are filled row by row in memory: by key, by several columns,
 * by a condition and by text. They give pointers to the rows in the table, or null where nothing
 * fits. The last test finds enumerations and their members by name.
 */
#include "game/tables/GameClientTable.h"
#include "game/tables/GameTable.h"
#include "schema/BattleEnums.h"
#include "schema/Enumerations.h"

#include <gtest/gtest.h>

TEST(LookUps, KeyGivesTheFirstRowOfAGroup)
{
	GameTable table;
	EXPECT_EQ(table.FindStageMonster(7), nullptr);
	table.StageMonsters.Add({ .StageID = 3, .MonsterID = 1 });
	table.StageMonsters.Add({ .StageID = 7, .MonsterID = 2 });
	table.StageMonsters.Add({ .StageID = 7, .MonsterID = 3 });

	ASSERT_NE(table.FindStageMonster(7), nullptr);
	// Two rows share key 7; the one added first wins, which is monster 2 and not 3.
	EXPECT_EQ(table.FindStageMonster(7)->MonsterID, 2);
	const auto ofStage7 = table.FindAllStageMonster(7);
	ASSERT_EQ(ofStage7.size(), 2u);
	EXPECT_EQ(ofStage7[1]->MonsterID, 3);
	// Compares addresses: the condition leads to the same row as the key does, not to a copy.
	EXPECT_EQ(table.FindStageMonster([](const StageMonsterRow& row) { return row.MonsterID == 3; }), ofStage7[1]);
	EXPECT_EQ(table.FindStageMonster([](const StageMonsterRow&) { return false; }), nullptr);
}

TEST(LookUps, OtherColumnsMustAllFit)
{
	GameClientTable table;
	table.StageChapters.Add({ .ID = 1, .Type = eBattleType::QUEST_CAMPAIGN, .Chapter = 2 });
	table.StageChapters.Add({ .ID = 2, .Type = eBattleType::QUEST_DUNGEON, .Chapter = 1 });
	table.StageChapters.Add({ .ID = 3, .Type = eBattleType::QUEST_DUNGEON, .Chapter = 2 });
	// Row 1 shares the chapter and row 2 the type, but just row 3 has both.
	EXPECT_EQ(table.FindStageChapter(eBattleType::QUEST_DUNGEON, 2), table.FindStageChapter(3));
	// Both values occur in the table, though never in the same row, so there is no match.
	EXPECT_EQ(table.FindStageChapter(eBattleType::QUEST_CAMPAIGN, 1), nullptr);
	EXPECT_EQ(table.FindAllStageChapter(eBattleType::QUEST_DUNGEON, 1).size(), 1u);
}

TEST(LookUps, TextKeysTellCasesApart)
{
	GameClientTable table;
	table.TopStates.Add({ .Prefab = "ShopPopup", .MainValue = 1 });
	EXPECT_EQ(table.FindTopState("shoppopup"), nullptr);
	ASSERT_NE(table.FindTopState("ShopPopup"), nullptr);
	EXPECT_EQ(table.FindTopState("ShopPopup")->MainValue, 1);
}

TEST(LookUps, RowsStayWhereTheyAreWhenAListGrows)
{
	GameTable table;
	table.Units.Add({ .ID = 1, .Name = "Unit_1_Name" });
	const UnitRow* first = table.FindUnit(1);
	// The pointer is taken before 998 more rows are added. Storage that moved its rows when
	// growing would leave it dangling, and code that holds on to rows would break.
	for (int id = 2; id < 1000; ++id)
		table.Units.Add({ .ID = id });
	EXPECT_EQ(first->Name, "Unit_1_Name");
	EXPECT_EQ(table.FindUnit(1)->Name, "Unit_1_Name");
	EXPECT_EQ(table.Units.size(), 999u);
}

TEST(Enumerations, AreFoundByTheirName)
{
	ASSERT_NE(FindEnumeration("eBuffType"), nullptr);
	EXPECT_EQ(FindEnumeration("eBuffType")->FindName("Stun")->value, static_cast<int64_t>(eBuffType::Stun));
	EXPECT_EQ(FindEnumeration("eNothing"), nullptr);
}
