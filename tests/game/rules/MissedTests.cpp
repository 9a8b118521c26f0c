/*
 * Checks which units a player would miss if a group left, and which others can be offered to join
 * that group. The first test spells out the reasons on a small, fixed set of units; the second
 * fills a storage at random and holds the two rules against each other, so that what OfferUnits
 * calls spare adds nothing to what FindMissedUnits reports. The verdict depends on the whole group
 * and on the use, not on one unit alone.
 */
#include "TestGame.h"
#include "game/rules/Locks.h"
#include "game/rules/Missed.h"

struct Missed : TestGame
{
	static constexpr eUnitUse kUses[] = { eUnitUse::Sale, eUnitUse::Level, eUnitUse::Grade, eUnitUse::Skill };

	UnitRef Own(int tableId, int grade, int level, bool isInTeam = false)
	{
		// A team refers to its members by UnitUID, so the unit has to exist before it can join
		// one.
		UnitData& unit = AddUnit(grade, level);
		unit.TableID = tableId;
		if (isInTeam)
			info.DeckDataList.Add().UnitUIDList[3] = unit.UnitUID;
		return info.GetUnitData(unit.UnitUID);
	}
};

TEST_F(Missed, ThoseWhoLeaveTogetherAreJudgedTogether)
{
	using enum eMissed;
	using enum eUnitUse;
	// The names must keep the order in which the units are created below. AddUnit numbers them
	// from 1, so UID - 1 gives the name back.
	enum Name
	{
		kMomo,
		kKai,
		kKai2,
		kTrainedKai,
		kGin,
		kBetterGin,
		kToru,
		kToruInTeam,
		kRen,
		kRen2
	};
	const UnitRef units[] = { Own(2, 3, 1), Own(1, 3, 1), Own(1, 3, 1), Own(1, 3, 5), Own(8, 3, 1), Own(8, 4, 1), Own(5, 3, 1),
		Own(5, 3, 1, true), Own(13, 4, 1), Own(13, 4, 1) };
	const struct
	{
		// A unit may go while a copy as good stays: Kai and his like can leave because the trained
		// one remains. If all three go, only the best of them is reported, as the last copy.
		std::vector<Name> leaving;
		eUnitUse use;
		std::vector<std::pair<Name, eMissed>> missed; // the strongest first
	} cases[] = {
		{ { kMomo }, Level, { { kMomo, LastCopy } } }, { { kKai, kKai2 }, Level, {} },
		{ { kKai }, Sale, { { kKai, RaisesGrades } } }, // Toru needs his like for a star
		{ { kKai, kTrainedKai }, Grade, { { kTrainedKai, Trained } } },
		{ { kKai, kKai2, kTrainedKai }, Skill, { { kTrainedKai, LastCopy } } }, { { kGin }, Level, {} },
		{ { kBetterGin }, Level, { { kBetterGin, BestCopy } } }, { { kToru }, Level, {} },
		{ { kToruInTeam }, Grade, { { kToruInTeam, InTeam } } }, { { kRen }, Sale, { { kRen, Precious } } },
		{ { kRen }, Grade, {} },       // the step wants just that grade
		{ { kBetterGin }, Grade, {} }, // whom nobody plays: he was raised for somebody's next star
	};
	for (const auto& c : cases)
	{
		std::vector<UnitRef> leaving;
		for (const Name name : c.leaving)
			leaving.push_back(units[name]);
		std::vector<std::pair<Name, eMissed>> missed;
		for (const MissedThing& found : FindMissedUnits(info, leaving, c.use))
			missed.emplace_back(static_cast<Name>(found.thing.UID - 1), found.reason);
		// The distance from the start of the array is the number of the case, since the cases have
		// no names.
		EXPECT_EQ(missed, c.missed) << &c - cases;
	}
}

TEST_F(Missed, NobodyMissesAnyOfThoseOffered)
{
	for (int i = 0; i < 200; i++)
	{
		// Every twentieth unit has grade 5 and plays in a team. Levels below 1 are raised to 1, so
		// five of seven random levels are 1 and most units are untrained.
		UnitData& unit = *info.UnitList.Look(Own(random.IntInclusive(1, 25), i % 20 == 0 ? 5 : random.IntInclusive(3, 5),
			std::max(random.IntInclusive(-3, 3), 1), i % 20 == 0)
												 ->UnitUID);
		unit.IsLock = i % 11 == 0;
	}
	// The chosen ones are taken without regard to locks or worth, so some may be missed already;
	// only what the offer adds matters.
	const std::vector<UnitRef> all = info.UnitList.Items(), chosen(all.begin(), all.begin() + 40);
	for (const eUnitUse use : kUses)
	{
		const UnitOffer offer = OfferUnits(info, all, chosen, use);
		std::vector<UnitRef> leaving = chosen;
		leaving.insert(leaving.end(), offer.spare.begin(), offer.spare.end());
		// Without a lower bound an empty offer would pass everything that follows.
		EXPECT_GT(offer.spare.size(), 10u);
		// Judged together with the chosen ones, the spare units must not raise the number of those
		// missed.
		EXPECT_EQ(FindMissedUnits(info, leaving, use).size(), FindMissedUnits(info, chosen, use).size());
		for (const std::vector<UnitRef>& list : { offer.spare, offer.missed })
			for (const UnitRef& unit : list)
				EXPECT_TRUE(!unit->IsLock && std::ranges::find(chosen, unit) == chosen.end());
		EXPECT_TRUE(std::ranges::is_sorted(offer.spare, {}, [](const UnitRef& unit) { return unit->Grade; }));
	}
}
