/*
 * Checks filtering, sorting, pricing, main option growth, set bonuses and display texts of cores.
 * The fixture sets up eight core types, one for each part, and two sets, and Add puts cores into
 * info under running UIDs. Most expectations are lists of these UIDs, so the order in which a test
 * adds its cores is part of its meaning.
 */
#include "TestGame.h"
#include "game/rules/Artifacts.h"
#include "game/state/ProgressData.h"

struct CoreRules : TestGame
{
	CoreRules()
	{
		// ID and part are the same number, so Add can take a part. Part 1 points to set 99, which
		// is in no table, and parts 2 to 8 share set 4.
		for (int part = 1; part <= 8; part++)
			tables->Artifactss.Add({ .ID = part,
				.Parts = static_cast<eArtifactType>(part),
				.SetID = part == 1 ? 99 : 4,
				.BasePrice = 101,
				.MainOptID = 5 });
		// A set that requires 0 cores is there for the test of worn sets, where it must not give a
		// bonus.
		tables->ArtifactsSets.Add({ .ID = 2, .SetReqCnt = 0 });
		tables->ArtifactsSets.Add({ .ID = 4, .SetReqCnt = 2 });
	}

	ArtifactData& Add(int part, int grade = 1, int rarity = 1, int level = 0)
	{
		ArtifactData& core = info.ArtifactList.Add();
		// UIDs run 1, 2, 3 and so on, as long as a test removes no core.
		core.ArtifactUID = static_cast<int64_t>(info.ArtifactList.size());
		core.TableID = part;
		core.TableData = tables->FindArtifacts(part);
		core.SetType = static_cast<eArtifactSetType>(core.TableData->SetID);
		core.Grade = grade;
		core.Rarity = rarity;
		core.Level = level;
		return core;
	}

	using Uids = std::vector<int64_t>;
	static Uids UidsOf(const std::vector<ArtifactRef>& cores)
	{
		Uids uids;
		for (const ArtifactRef& core : cores)
			uids.push_back(core->ArtifactUID);
		return uids;
	}
	Uids Sorted(eArtifactSortType type, bool isAscending = false)
	{
		// Sorting works on a copy, so each call starts from the order of adding.
		std::vector<ArtifactRef> cores = info.ArtifactList.Items();
		SortArtifactList(type, cores, isAscending);
		return UidsOf(cores);
	}
	Uids Passed(const FilterData& filter) { return UidsOf(FilterArtifactList(info, info.ArtifactList.Items(), filter)); }
};

TEST_F(CoreRules, Filters)
{
	Add(1, 5, 2); // its set is in no table
	Add(2, 6, 3).SubOptList = { { 1, eArtifactsOptType::CRI_RATE }, { 9, eArtifactsOptType::HP } };
	Add(3, 6, 4).SubOptList = { { 0, eArtifactsOptType::CRI_RATE }, { 4, eArtifactsOptType::SPD_RATE } };
	const auto passed = [this](auto set) {
		FilterData filter;
		set(filter);
		return Passed(filter);
	};
	EXPECT_EQ(passed([](FilterData&) {}), (Uids{ 1, 2, 3 }));
	EXPECT_EQ(passed([](FilterData& f) { f.Grade() = eFilter::Filter_6; }), (Uids{ 2, 3 }));
	EXPECT_EQ(passed([](FilterData& f) { f.Rarity() = eFilter::Filter_2; }), (Uids{ 1 }));
	EXPECT_EQ(passed([](FilterData& f) { f.CorePartType() = eFilter::Filter_3; }), (Uids{ 3 }));
	// The filter number is a place in the set table, not a set ID: the second row has ID 4.
	EXPECT_EQ(passed([](FilterData& f) { f.CoreSetType() = eFilter::Filter_2; }), (Uids{ 2, 3 }))
		<< "the second set of the table";
	// Choosing All still drops core 1, whose set 99 is unknown. A filter left alone lets it pass.
	EXPECT_EQ(passed([](FilterData& f) { f.CoreSetType() = eFilter::All; }), (Uids{ 2, 3 }));
	EXPECT_EQ(passed([](FilterData& f) { f.CoreSubOption() = eFilter::Filter_5; }), (Uids{ 2 }));
	EXPECT_EQ(passed([](FilterData& f) { f.CoreSubOption() = eFilter::Filter_4; }), (Uids{ 3 }));
}

TEST_F(CoreRules, OrderWithAllTieBreaks)
{
	// Cores 2 and 5 differ only in their UID, and the newer one goes first when descending.
	// Ascending by grade turns the whole order round, tie breaks included.
	Add(3, 5, 2, 1);
	Add(2, 5, 2, 9);
	Add(2, 5, 3, 0);
	Add(2, 6, 1, 0);
	Add(2, 5, 2, 9);
	using enum eArtifactSortType;
	EXPECT_EQ(Sorted(Grade), (Uids{ 4, 3, 5, 2, 1 }));
	EXPECT_EQ(Sorted(Grade, true), (Uids{ 1, 2, 5, 3, 4 }));
	// The lower part comes first although the order is descending, so core 1 with part 3 is last.
	EXPECT_EQ(Sorted(PartType), (Uids{ 4, 3, 5, 2, 1 }));
	EXPECT_EQ(Sorted(Rarity), (Uids{ 3, 5, 2, 1, 4 }));
	EXPECT_EQ(Sorted(Upgrade), (Uids{ 5, 2, 1, 4, 3 }));
	EXPECT_EQ(Sorted(UID), (Uids{ 5, 4, 3, 2, 1 }));
	// This value names no order, and the list stays as it was.
	EXPECT_EQ(Sorted(_MAX_), (Uids{ 1, 2, 3, 4, 5 }));
}

TEST_F(CoreRules, Prices)
{
	GameConfig& config = info.GameConfig;
	// The price lists are indexed by grade, so the leading 0 fills the unused grade 0.
	config.ArtifactsLvUpCostBaseByGrade = { 0, 101 };
	config.ArtifactsLvUpCostAddInt = 0.5f;
	config.ArtifactsLvUpCostAddRoot = 0.25f;
	config.ArtifactsLvUpCostWeightAccessory = 1.75f;
	config.ArtifactsLvUpFixCostRate = 1.25f;
	config.ArtifactsLvUpRateByLevel = { 100, 50, 5 };
	// The price grows with the level that is passed in, while the chance is read at the core's own
	// level. At level 2 both additions make 101: 0.5 x 2 and 0.25 x 4. A guaranteed upgrade at 50
	// percent costs 101 x 2 x 1.25 = 252.5, cut to 252. A chance of 100, or a level past the end
	// of the rates, adds nothing.
	const struct
	{
		const char* name;
		int part;
		int ownLevel;
		int level;
		bool isGuaranteed;
		int expected;
	} cases[] = {
		{ "the base price", 1, 0, 0, false, 101 },
		{ "an accessory, cut to whole gold", 7, 0, 0, false, 176 },
		{ "from level 2: 101 + 101 + 101", 1, 2, 2, false, 303 },
		{ "what succeeds anyway", 1, 0, 0, true, 101 },
		{ "half the chance costs double and a quarter more", 1, 1, 0, true, 252 },
		{ "beyond the highest level", 1, 9, 0, true, 101 },
	};
	for (const auto& c : cases)
		EXPECT_EQ(GetArtifactLevelUpCost(info, Add(c.part, 1, 1, c.ownLevel), c.level, c.isGuaranteed), c.expected) << c.name;

	config.ArtifactsUnEquipPriceByGrade = { 0, 1001 };
	EXPECT_EQ(GetUnEquipCost(info, 1), 1001);
	EXPECT_EQ(GetUnEquipCost(info, 2), 0);
	config.ArtifactsSellPriceByGrade = { 0, 1.5f };
	config.ArtifactsSellPriceByRarity = { 0, 0, 2.5f };
	// 101 x 1.5 for the grade x 2.5 for the rarity, with the fraction dropped.
	EXPECT_EQ(GetArtifactSellPrice(info, Add(1, 1, 2)), 378); // 378.75

	// A bonus that takes a tenth off rounds up.
	tables->AccountOptions.Add({ .ID = 1, .Type = "AODn_Equip_UnEquipPrice", .Value = 0.1f });
	tables->AccountOptions.Add({ .ID = 2, .Type = "AODn_Equip_LvUpCost", .Value = 0.1f });
	for (const int id : { 1, 2 })
		info.AccountBuffList.Add({ id, DateTime(2025, 5, 31), tables->FindAccountOption(id) });
	// 1001 less a tenth is 900.9 and becomes 901. The upgrade below goes from 90.9 to 91.
	EXPECT_EQ(GetUnEquipCost(info, 1), 901);
	EXPECT_EQ(GetArtifactLevelUpCost(info, Add(1), 0, false), 91);
}

TEST_F(CoreRules, MainOptionGrowsToItsMaximum)
{
	// The row of grade 2 comes first, so a search that ignored the grade would return 1 or 2
	// instead of 50.
	tables->ArtifactsRndOpts.Add({ .Group = 5, .OptType = eArtifactsOptType::HP, .Grade = 2, .Min = 1, .Max = 2 });
	tables->ArtifactsRndOpts.Add({ .Group = 5, .OptType = eArtifactsOptType::HP, .Grade = 1, .Min = 50, .Max = 91 });
	info.GameConfig.ArtifactsOptSlotCntByLevel = { 0, 0, 1, 1 };
	info.GameConfig.ArtifactsLvUpMainOptAddWeight = 0.125f;
	ArtifactData& core = Add(2);
	EXPECT_EQ(GetArtifactLevelMainOptValue(info, core, 1), 0);
	core.MainOpt = { 33, eArtifactsOptType::HP };
	EXPECT_EQ(GetArtifactLevelMainOptValue(info, core, 0), 50);
	// The range 91 - 50 = 41 grows by an eighth per level: 41 x 0.125 x 3 = 15.375.
	EXPECT_EQ(GetArtifactLevelMainOptValue(info, core, 3), 65); // 15.375 more
	// Level 4 lies past the four entries of the slot list and takes the maximum, where the weight
	// alone would reach only 70.
	EXPECT_EQ(GetArtifactLevelMainOptValue(info, core, 4), 91);
	core.Grade = 3;
	EXPECT_EQ(GetArtifactLevelMainOptValue(info, core, 4), 33) << "no row: it keeps what it has";
}

TEST_F(CoreRules, SetsThatAreWornWhole)
{
	UnitData& unit = AddUnit();
	// The list is empty before, so the eight slots hold the UIDs 1 to 8.
	for (int part = 1; part <= 8; part++)
		unit.EquipArtifacts[static_cast<size_t>(part - 1)] = Add(part).ArtifactUID;
	SetUnitActiveArtifactSet(info, 99); // nobody
	SetUnitActiveArtifactSet(info, unit.UnitUID);
	// Parts 2 to 7 belong to it; the eighth never counts.
	EXPECT_EQ(GetUnitArtifactSetCount(info, eArtifactSetType::Speed, unit), 6);
	// Six cores of a set that needs two give three entries, one for each complete pair.
	EXPECT_EQ(unit.ActiveArtifactSetList, std::vector(3, eArtifactSetType::Speed));
	// Counting a plain list knows no slots, so part 8 is included here.
	EXPECT_EQ(GetUnitArtifactSetCount(eArtifactSetType::Speed, info.ArtifactList.Items()), 7);

	unit.EquipArtifacts[3] = 4711; // sold
	SetUnitActiveArtifactSet(info, unit);
	EXPECT_EQ(unit.ActiveArtifactSetList.size(), 2u) << "five cores make two pairs";
	// Offense is the set that requires 0 cores. Dividing by that number has to be avoided.
	for (ArtifactData& core : info.ArtifactList.Mutable())
		core.SetType = eArtifactSetType::Offense;
	SetUnitActiveArtifactSet(info, unit);
	EXPECT_TRUE(unit.ActiveArtifactSetList.empty()) << "a set that needs nothing gives nothing";
}

TEST_F(CoreRules, TextsAndPictures)
{
	texts.Add({ { "CRI_RATE", "Critical rate" } });
	// Option values are kept in tenths of a percent.
	const ArtifactOptData option{ 125, eArtifactsOptType::CRI_RATE };
	EXPECT_EQ(GetArtifactOptName(info, option), "Critical rate");
	EXPECT_EQ(GetArtifactOptValueStr(&option), "12.5%");
	EXPECT_EQ(GetArtifactOptValueStr(nullptr), "");
	EXPECT_EQ(GetArtifactSetTypeSprName(eArtifactSetType::Life), "EquipmentSet_Life");
	EXPECT_EQ(GetCorePartsSprName(eArtifactType::Ring), "ico_Core_Module_Alpha");
	EXPECT_EQ(GetCorePartsSprName(eArtifactType::NONE), "");
	EXPECT_EQ(GetArtifactDefaultSprName(eArtifactType::Pendant), "ico_Equipment_Acce2");
	EXPECT_EQ(GetArtifactDefaultSprName(eArtifactType::ArtifactALL), "");
}
