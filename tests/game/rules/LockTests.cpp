/*
 * Checks what keeps units and cores from being sold, which accessory places are still closed, and
 * which things deserve a warning first. The lock checks return whether nothing holds the thing and
 * otherwise show one message that joins all reasons. The other rules only return a value, so their
 * tests never look at ports.
 */
#include "TestGame.h"
#include "game/rules/Locks.h"

using Locks = TestGame;

TEST_F(Locks, NameTheirReasons)
{
	texts.Add({ { "No_Sale", "Not for sale: {0}." }, { "Sales_Unavailable_Msg", "Not for sale: {0}." },
		{ "Sales_Unavailable_Reason_UserLock", "locked" }, { "Sales_Unavailable_Reason_EquipArtifact", "wears cores" },
		{ "Sales_Unavailable_Reason_DepartmentDeck", "is away" }, { "Sales_Unavailable_Reason_UsingArtifact", "worn" } });
	const struct
	{
		// Each bit is a reason: 6 is 2 + 4, locked and wearing cores, and 18 is 2 + 16, locked and
		// away. A bit without a text still blocks the sale but adds nothing to the list.
		int flags;
		Shown shown;
	} cases[] = {
		{ 0, {} }, { 6, { "Not for sale: locked, wears cores." } }, { 18, { "Not for sale: locked, is away." } },
		{ 65, { "Not for sale: ." } }, // held by something newer than this version
	};
	for (const auto& c : cases)
	{
		EXPECT_EQ(IsCheckUnitLockState(info, static_cast<eUnitLockFlag>(c.flags), "No_Sale"), c.flags == 0);
		EXPECT_EQ(ports.Take(), c.shown) << c.flags;
	}
	EXPECT_TRUE(IsCheckArtifactSellLockState(info, eArtifactLockFlag::None));
	// The same bits mean other things for cores: 4 says that it is worn.
	EXPECT_FALSE(IsCheckArtifactSellLockState(info, static_cast<eArtifactLockFlag>(6)));
	EXPECT_EQ(ports.Take(), Shown{ "Not for sale: locked, worn." });
}

TEST_F(Locks, PlacesForAccessories)
{
	info.GameConfig.UnitRingSlotEvoLevel = 3;
	info.GameConfig.UnitPendantSlotEvoLevel = 5;
	// The answer is the evolution that opens the place, or -1 if it is open already.
	EXPECT_EQ(IsCheckArtifactSlotLock(info, 2, eArtifactType::Ring), 3);
	EXPECT_EQ(IsCheckArtifactSlotLock(info, 3, eArtifactType::Ring), -1);
	EXPECT_EQ(IsCheckArtifactSlotLock(info, 3, eArtifactType::Pendant), 5);
	EXPECT_EQ(IsCheckArtifactSlotLock(info, 0, eArtifactType::Helmet), -1);
}

TEST_F(Locks, WorthAWarning)
{
	const struct
	{
		int grade, evolution, level, skill;
		bool isValuable, isTrained;
	} units[] = {
		{ 3, 0, 1, 1, false, false },
		{ 3, 0, 2, 1, false, true },
		{ 3, 0, 1, 2, false, true },
		{ 3, 1, 1, 1, true, true },
		{ 4, 0, 1, 1, true, false },
	};
	for (const auto& c : units)
	{
		UnitData& unit = AddUnit(c.grade, c.level);
		unit.Evolution = c.evolution;
		unit.SKillList.resize(2);
		// Only the second skill is raised, so looking at the first alone would miss it. An
		// evolution makes a unit both valuable and trained, while grade 4 makes it valuable only.
		unit.SKillList[1].Level = c.skill;
		EXPECT_EQ(IsCheckValuableUnit(unit), c.isValuable) << c.grade << c.evolution << c.level << c.skill;
		EXPECT_EQ(IsCheckTrainedUnit(unit), c.isTrained) << c.grade << c.evolution << c.level << c.skill;
	}

	ArtifactData core;
	core.Grade = 5;
	core.Rarity = 2;
	EXPECT_FALSE(IsCheckValuableArtifact(core));
	// Grade 5 alone does not count; either a first level or rarity 3 tips the scales.
	core.Level = 1;
	EXPECT_TRUE(IsCheckValuableArtifact(core));
	core.Level = 0;
	core.Rarity = 3;
	EXPECT_TRUE(IsCheckValuableArtifact(core));
}
