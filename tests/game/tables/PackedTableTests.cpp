/*
 * Tests that a table survives being packed into bytes and opened again, and that unfit bytes are
 * refused with a TableError. PackSample makes the file that most of the tests share; they read it,
 * cut it or damage it. Look-ups must give the same rows as before packing, including the first of
 * several with one key.
 */
#include "game/tables/GameClientTable.h"
#include "game/tables/GameTable.h"
#include "game/tables/PackedTable.h"

#include <gtest/gtest.h>

#include <random>

static std::vector<std::byte> PackSample()
{
	GameTable table;
	// The IDs run from 3 to 120 in steps of three, which leaves gaps for look-ups that must fail.
	for (int id = 1; id <= 40; ++id)
		table.Units.Add({ .ID = id * 3, .Name = "Unit_" + std::to_string(id), .Scale = 1.5f, .HP = id });
	// MonsterID is the number of rows before the new one, so it records the order: stage 7 gets 0,
	// 1 and 3, stage 3 gets 2.
	for (const int stage : { 7, 7, 3, 7 })
		table.StageMonsters.Add({ .StageID = stage, .MonsterID = static_cast<int>(table.StageMonsters.size()) });
	table.SchoolDepartmentPlays.Add({ .ID = 300, .Time = 60 });
	return PackTable(table);
}

TEST(PackedTable, KeepsRowsOrderAndKeys)
{
	const std::vector<std::byte> file = PackSample();
	const auto table = OpenTable<GameTable>(file, "sample");
	ASSERT_EQ(table->Units.size(), 40u);
	for (int id = 1; id <= 40; ++id)
	{
		const UnitRow* unit = table->FindUnit(id * 3);
		// Compares addresses, so the key must lead to the row in the list itself. ID 12, for
		// example, is the row at index 3.
		ASSERT_EQ(unit, &table->Units[static_cast<size_t>(id) - 1]);
		EXPECT_EQ(unit->Name, "Unit_" + std::to_string(id));
		EXPECT_EQ(unit->HP, id);
	}
	// 4 lies between the keys 3 and 6, so a search that settled for the nearest key would fail
	// here.
	EXPECT_EQ(table->FindUnit(4), nullptr);
	EXPECT_EQ(table->FindStageMonster(7)->MonsterID, 0);
	EXPECT_EQ(table->FindStageMonster(3)->MonsterID, 2);
	EXPECT_EQ(table->FindSchoolDepartmentPlay(300)->Time, 60);
	EXPECT_EQ(table->FindBoss(1), nullptr);

	const UnitRow copy = table->Units[5]; // texts follow a copied row
	EXPECT_EQ(copy.Name, "Unit_6");
	// Packing the opened table again gives the same bytes, so nothing was lost and equal tables
	// make equal files.
	EXPECT_EQ(PackTable(*table), file);
}

TEST(PackedTable, FindsTextKeys)
{
	GameClientTable table;
	// MainValue is the row's position. ShopPopup stands at 0 and 2, and the look-up below must
	// give 0.
	for (const char* name : { "ShopPopup", "Default", "ShopPopup", "" })
		table.TopStates.Add({ .Prefab = name, .MainValue = static_cast<int>(table.TopStates.size()) });
	const std::vector<std::byte> file = PackTable(table);
	const auto packed = OpenTable<GameClientTable>(file, "sample");
	EXPECT_EQ(packed->FindTopState("ShopPopup")->MainValue, 0);
	EXPECT_EQ(packed->FindTopState("Default")->MainValue, 1);
	EXPECT_EQ(packed->FindTopState("")->MainValue, 3);
	EXPECT_EQ(packed->FindTopState("shoppopup"), nullptr);
}

TEST(PackedTable, RefusesFilesOfAnotherKind)
{
	const std::vector<std::byte> file = PackSample();
	struct Case
	{
		const char* name;
		std::vector<std::byte> file;
		const char* problem;
	};
	std::vector<std::byte> cut(file.begin(), file.end() - 1);
	// As long as the real file, so its length cannot give it away and the content has to.
	std::vector<std::byte> stranger(file.size(), std::byte{ 'x' });
	const Case cases[] = {
		{ "empty", {}, "cut short" },
		{ "one byte short", cut, "cut short" },
		{ "something else", stranger, "no packed table" },
		{ "another table", PackTable(GameClientTable()), "cut short" },
	};
	for (const Case& c : cases)
		try
		{
			// Has to throw; if it returns, the next line records the failure under the case's
			// name.
			OpenTable<GameTable>(c.file, "sample");
			ADD_FAILURE() << c.name;
		}
		catch (const TableError& error)
		{
			EXPECT_NE(std::string(error.what()).find(c.problem), std::string::npos) << c.name << ": " << error.what();
		}
	EXPECT_THROW(OpenTable<GameTable>("/no/such/file"), TableError);
}

// A damaged file is refused, or at least nothing in it leads outside: the sanitizers watch.
TEST(PackedTable, DamagedFilesLeadNowhere)
{
	const std::vector<std::byte> sound = PackSample();
	// The fixed seed gives the same damage in each run, so a failure can be repeated.
	std::mt19937 random(1);
	int refused = 0;
	for (int round = 0; round < 3000; ++round)
	{
		std::vector<std::byte> file = sound;
		// Odd rounds change three bytes anywhere in the file, even rounds three among its first
		// 2000. The sample must therefore be at least that long.
		for (int damage = 0; damage < 3; ++damage)
			file[round % 2 ? random() % file.size() : random() % 2000] = static_cast<std::byte>(random());
		try
		{
			// Damage may go unnoticed here, so a file that opens is read through: the texts of its
			// units, then keys from 0 to 129, which cover the sample's 3 to 120 and the gaps
			// between.
			const auto table = OpenTable<GameTable>(file, "damaged");
			size_t letters = 0;
			for (const UnitRow& row : table->Units)
				letters += row.Name.Str().size() + row.Icon.Str().size();
			for (int key = 0; key < 130; ++key)
				letters += table->FindUnit(key) != nullptr;
			// A damaged length that was believed could add up to far more than the small sample
			// holds.
			EXPECT_LT(letters, 1'000'000u);
		}
		catch (const TableError&)
		{
			++refused;
		}
	}
	// Keeps the test from passing when damage is hardly ever noticed: of 3000 rounds more than 100
	// must be refused.
	EXPECT_GT(refused, 100);
}
