/*
 * Checks how units are filtered, ordered and priced, and how decks are judged. The fixture's
 * constructor fills the unit table with four small rows, and Add puts units of those rows into
 * info.UnitList. The expected lists name units by uid, which is their order of adding, so an extra
 * Add ahead of others shifts them. Prices and colours follow from the GameConfig numbers that a
 * test sets just before the call.
 */
#include "TestGame.h"
#include "game/rules/Decks.h"
#include "game/rules/UnitLists.h"
#include "game/rules/UnitValues.h"
#include "game/state/ArenaData.h"
#include "game/state/ItemData.h"

/// Units by their weekday, element, class and rarity; uids count from 1.
struct UnitLists : TestGame
{
	// Rows 1 to 4 get the rarities 3, 2, 3, 2 and the classes 2, 3, 1, 2, while weekday and
	// element equal the row's number. The filter and sort tests count on these repeats.
	UnitLists()
	{
		for (int id = 1; id <= 4; id++)
			tables->Units.Add({ .ID = id,
				.Disposition = static_cast<eUnitDispositionType>(id),
				.Rarity = static_cast<eRarityType>(2 + id % 2),
				.AttributeType = static_cast<eUnitAttributeType>(id),
				.ClassType = static_cast<eClassType>(1 + id % 3),
				.BuyPrice = 1001 });
	}

	// Rarity is the unit's own copy of the row's value, so it is set after SetUnitTable has tied
	// the unit to its row. A number without a row, such as 99, leaves TableData null and the
	// rarity 0.
	UnitData& Add(int tableId, int grade = 1, int level = 1)
	{
		UnitData& unit = AddUnit(grade, level);
		unit.SetUnitTable(info, unit.UnitUID, tableId);
		unit.Rarity = unit.TableData ? static_cast<int>(unit.TableData->Rarity) : 0;
		return unit;
	}

	using Uids = std::vector<int64_t>;
	static Uids UidsOf(const std::vector<UnitRef>& units)
	{
		Uids uids;
		for (const UnitRef& unit : units)
			uids.push_back(unit->UnitUID);
		return uids;
	}
	Uids Sorted(eUnitSortType type, bool isAscending = false)
	{
		std::vector<UnitRef> units = info.UnitList.Items();
		SortUnitList(info, type, units, isAscending);
		return UidsOf(units);
	}
};

TEST_F(UnitLists, Filters)
{
	Add(1, 1);
	Add(2, 5);
	Add(3, 5);
	Add(99, 5); // not in the tables
	const auto passed = [this](auto set) {
		FilterData filter;
		set(filter);
		return UidsOf(FilterUnitList(info.UnitList.Items(), filter));
	};
	EXPECT_EQ(passed([](FilterData&) {}), (Uids{ 1, 2, 3, 4 }));
	EXPECT_EQ(passed([](FilterData& f) { f.Grade() = eFilter::Filter_5; }), (Uids{ 2, 3, 4 }));
	EXPECT_EQ(passed([](FilterData& f) { f.Rarity() = eFilter::Filter_3; }), (Uids{ 1, 3 }));
	EXPECT_EQ(passed([](FilterData& f) {
		f.Grade() = eFilter::Filter_5;
		f.Attribute() = static_cast<eFilter>(2 + 8); // 1 and 3
	}),
		(Uids{ 3 }));
	EXPECT_EQ(passed([](FilterData& f) { f.Disposition() = eFilter::Filter_2; }), (Uids{ 2 }));
	EXPECT_EQ(passed([](FilterData& f) { f.Class() = eFilter::Filter_2; }), (Uids{ 1 }));

	FilterData filter;
	filter.Class() = eFilter::Filter_2;
	// The class lets rows 1 and 4 through. The grade is passed over for table rows, or the result
	// would be empty.
	filter.Grade() = eFilter::Filter_6; // rows have no grade
	const auto rows = tables->Units.All([](const UnitRow&) { return true; });
	EXPECT_EQ(FilterUnitList(rows, filter).size(), 2u);
}

TEST_F(UnitLists, OrderWithAllTieBreaks)
{
	Add(1, 3, 10); // rarity 3
	Add(3, 3, 10); // rarity 3
	Add(3, 4, 5);
	Add(2, 4, 5); // rarity 2
	Add(3, 4, 5);
	using enum eUnitSortType;
	// Units 3, 4 and 5 lead with grade 4. The higher rarity puts 5 and 3 before 4, and the higher
	// uid puts 5 before 3. Ascending turns the whole order round, tie breaks included.
	EXPECT_EQ(Sorted(Grade), (Uids{ 5, 3, 4, 2, 1 }));
	EXPECT_EQ(Sorted(Grade, true), (Uids{ 1, 2, 4, 3, 5 }));
	EXPECT_EQ(Sorted(Rarity), (Uids{ 5, 3, 2, 1, 4 }));
	EXPECT_EQ(Sorted(Level), (Uids{ 2, 1, 5, 3, 4 }));
	EXPECT_EQ(Sorted(UID), (Uids{ 5, 4, 3, 2, 1 }));
	EXPECT_EQ(Sorted(_MAX_), (Uids{ 1, 2, 3, 4, 5 }));
	// Without statistics all have the power 0, and the grade decides.
	EXPECT_EQ(Sorted(BattlePower, true), (Uids{ 1, 2, 4, 3, 5 }));
	EXPECT_EQ(info.UnitList[0]->TempSortPower, 0);
}

TEST_F(UnitLists, WhatUnitsAreWorth)
{
	tables->ItemTbLs.Add({ .ID = 7, .TypeValue = 2, .Value1 = 10, .Value2 = 15 });
	AddItem(7, 9);
	info.ItemList[0]->TableData = tables->FindItemTbL(7);
	MaterialSlotData item(info.ItemList[0]);
	item.SelCount = 3;
	// The third argument equals the row's TypeValue 2, so the 3 chosen pieces count Value2: 3 * 15
	// = 45. With 1 they count Value1: 3 * 10 = 30.
	EXPECT_EQ(GetUnitMaterialExp(info, item, 2), 45);
	EXPECT_EQ(GetUnitMaterialExp(info, item, 1), 30);
	EXPECT_EQ(GetUnitMaterialExp(info, item, 2, 0), 0);

	UnitData& unit = Add(1, 6);
	unit.Exp = 1004;
	info.GameConfig.UnitLevelUpExpByGrade = { 0, 1, 2, 3, 4, 5, 6000 };
	info.GameConfig.UnitLevelUpExpMatWeigth = 0.25f;
	// A unit gives the amount of its grade plus a share of its own experience: 6000 + 1004 * 0.25
	// = 6251.
	EXPECT_EQ(GetUnitMaterialExp(info, MaterialSlotData(info.UnitList[0]), 1), 6251);

	info.GameConfig.UnitSellPriceByGrade = { 0, 0, 0, 0, 0, 0, 1.5f };
	info.GameConfig.UnitBuyToSellRatio = 0.5f;
	EXPECT_EQ(GetUnitSellPrice(info, unit), 750);
	info.GameConfig.UnitSellPriceByGrade = { 0, 1 }; // shorter than the grades go
	// Grade 6 has no entry now, and the price comes out as with a factor of 1: 1001 * 0.5 = 500.5,
	// cut to 500.
	EXPECT_EQ(GetUnitSellPrice(info, unit), 500);
	info.GameConfig.UnitMaxGrade = 6;
	info.GameConfig.UnitSellGetItemCnt = 100;
	Add(1, 5);
	EXPECT_EQ(GetUnitSellHonor(info, *info.UnitList[1]), 0);
	EXPECT_EQ(GetUnitSellTotalHonor(info, info.UnitList.Items()), 100);
}

// Decks ---------------------------------------------------------------------------------------------------------------

TEST_F(UnitLists, WeekdaysOfATeam)
{
	// Uids 1 to 4 share weekday 1, and uids 5, 6 and 7 have the weekdays 2, 3 and 4. The flag is 1
	// when the whole team agrees, 2 when no two members do, and 0 for a mix or when one of the
	// first teamSize places has no known unit.
	for (const int tableId : { 1, 1, 1, 1, 2, 3, 4 })
		Add(tableId);
	const struct
	{
		const char* name;
		std::array<int64_t, 4> uids;
		int teamSize;
		int expected;
	} cases[] = {
		{ "all alike", { 1, 2, 3, 4 }, 4, 1 },
		{ "one differs", { 1, 2, 3, 5 }, 4, 0 },
		{ "all differ", { 1, 5, 6, 7 }, 4, 2 },
		{ "an empty place", { 1, 2, 3, 0 }, 4, 0 },
		{ "a smaller team", { 1, 2, 3, 0 }, 3, 1 },
		{ "a unit that was sold", { 1, 2, 3, 77 }, 4, 0 },
	};
	for (const auto& c : cases)
	{
		DeckData deck;
		deck.UnitUIDList = c.uids;
		EXPECT_EQ(GetDeckDispositionFlag(info, deck, c.teamSize), c.expected) << c.name;
	}

	info.GameConfig.ArenaPvPUnitCnt = 2;
	std::vector<ArenaUnitInfoData> opponents(3);
	EXPECT_EQ(GetArenaMatchDispositionFlag(info, {}), 0);
	opponents[0].UnitTableID = 1;
	opponents[2].UnitTableID = 2;
	EXPECT_EQ(GetArenaMatchDispositionFlag(info, opponents), 2);
	opponents[2].UnitTableID = 99;
	EXPECT_EQ(GetArenaMatchDispositionFlag(info, opponents), 0);

	info.GameConfig.UnitDispositionColor = { { 0.5f, 0, 0, 1 }, { 0, 1, 0, 1 } };
	// Equal arguments give the second colour and unequal ones the first. Two zeros get the first
	// as well, although they are equal.
	EXPECT_EQ(GetLeaderDispositionColor(info, 1, 1), Color(0, 1, 0, 1));
	EXPECT_EQ(GetLeaderDispositionColor(info, 1, 2), Color(0.5f, 0, 0, 1));
	EXPECT_EQ(GetLeaderDispositionColor(info, 0, 0), Color(0.5f, 0, 0, 1));
}

TEST_F(UnitLists, Decks)
{
	EXPECT_FALSE(IsDeckEquipCheck(nullptr));
	EXPECT_EQ(GetDeckPower(info, nullptr), 0);
	DeckData& deck = info.DeckDataList.Add();
	deck.DeckID = 3;
	EXPECT_FALSE(IsDeckEquipCheck(&deck));
	deck.UnitUIDList = { 0, 5, 6, 7 };
	EXPECT_TRUE(IsDeckEquipCheck(&deck));
	EXPECT_EQ(GetDeckUnitCnt(deck), 3);
	EXPECT_EQ(GetDeckPower(info, &deck), 0) << "of units that are gone";

	// The limit counts places and not units: the first two places stay, one of them empty, and the
	// rest become 0.
	EXPECT_EQ(GetDeckListByMaxCnt(info, 3, 2).UnitUIDList, (std::array<int64_t, 4>{ 0, 5, 0, 0 }));
	EXPECT_EQ(GetDeckListByMaxCnt(info, 3, 9), deck);
	const DeckData fresh = GetDeckListByMaxCnt(info, 4, 2);
	EXPECT_EQ(fresh.DeckID, 4);
	EXPECT_EQ(GetDeckUnitCnt(fresh), 0);
}

TEST_F(UnitLists, ATeamHasThePowerOfItsMembersWhateverItsMix)
{
	info.StatusRateMin = { 1 };
	info.StatusRateGap = { 0 };
	tables->Units.Add({ .ID = 9, .Rarity = eRarityType::Rarity_Common, .ATK = 1000, .SPD = 100 });
	for (int i = 0; i < 4; i++)
		Add(9);
	const int power = info.UnitList[0]->GetUnitPower(info);
	// Without this check a power of 0 would satisfy the comparison below, as 4 * 0 is 0 too.
	EXPECT_GT(power, 0);
	const DeckData deck{ .UnitUIDList = { 1, 2, 3, 4 } };
	EXPECT_EQ(GetDeckPower(info, &deck), 4 * power);
}
