/*
 * Checks the question whether a group of units holds one the player should not lose by accident,
 * and the list of units that a button may pick for him. HasPrecious is first tried on hand-made
 * groups; then ListSpare fills groups from a random storage, and HasPrecious must find nothing in
 * them. Both judge the group as a whole, so two copies that could each go alone may not go
 * together.
 */
#include "TestGame.h"
#include "game/rules/Precious.h"

#include <algorithm>
#include <set>

struct Precious : TestGame
{
	UnitRef Own(int tableId, int grade, int level = 1)
	{
		UnitData& unit = AddUnit(grade, level);
		unit.TableID = tableId;
		return info.GetUnitData(unit.UnitUID);
	}
	// The member sits in the fourth place, so a search that stops at the first would miss him.
	void AddTeam(const UnitRef& member) { info.DeckDataList.Add().UnitUIDList[3] = member->UnitUID; }
};

TEST_F(Precious, ThoseWhoLeaveTogetherAreJudgedTogether)
{
	using enum eUnitUse;
	const UnitRef momo = Own(2, 3), kai = Own(1, 3), otherKai = Own(1, 3), trainedKai = Own(1, 3, 5), akane = Own(7, 5),
				  otherAkane = Own(7, 5), toru = Own(5, 3), toruInTeam = Own(5, 3);
	AddTeam(toruInTeam);
	const struct
	{
		std::vector<UnitRef> leaving;
		eUnitUse use;
		// A trained Kai is precious even though copies stay. Akane has grade 5 and may not be sold
		// or used up for levels, but may serve grades and skills as long as the other Akane
		// remains.
		bool hasPrecious;
	} cases[] = {
		{ {}, Sale, false },
		{ { momo }, Grade, true }, // the only one
		{ { kai, otherKai }, Sale, false },
		{ { kai, trainedKai }, Skill, true },
		{ { akane }, Sale, true },
		{ { akane }, Level, true },
		{ { akane }, Grade, false },
		{ { akane }, Skill, false },
		{ { akane, otherAkane }, Skill, true }, // none would stay
		{ { toru }, Level, false },
		{ { toruInTeam }, Grade, true },
	};
	for (const auto& c : cases)
		EXPECT_EQ(HasPrecious(info, c.leaving, c.use), c.hasPrecious) << &c - cases;
}

TEST_F(Precious, NobodyIsAmongThoseWhomAButtonMayTake)
{
	for (int i = 0; i < 200; i++)
	{
		const UnitRef unit = Own(random.IntInclusive(1, 25), random.IntInclusive(3, 5), std::max(random.IntInclusive(-3, 3), 1));
		// The lock is set after the unit was made, so it goes through the list and not through the
		// reference.
		info.UnitList.Look(unit->UnitUID)->IsLock = i % 11 == 0;
		if (i % 20 == 0)
			AddTeam(unit);
	}
	const std::vector<UnitRef> all = info.UnitList.Items();
	for (const eUnitUse use : { eUnitUse::Sale, eUnitUse::Level, eUnitUse::Grade, eUnitUse::Skill })
	{
		// The button is pressed twice, first with 100 units in view and then with all. The second
		// call is told what the first one took and must neither repeat it nor take the last copies
		// it left behind.
		const std::vector<UnitRef> first = ListSpare(info, std::span(all).first(100), {}, use);
		std::vector<UnitRef> leaving = first;
		for (const UnitRef& unit : ListSpare(info, all, first, use))
			leaving.push_back(unit);
		// Too few units would make the checks below meaningless.
		EXPECT_GT(leaving.size(), 20u);
		EXPECT_FALSE(HasPrecious(info, leaving, use));
		EXPECT_TRUE(std::ranges::none_of(leaving, [](const UnitRef& unit) { return unit->IsLock; }));
		// A set drops duplicates, so equal sizes mean that no unit was taken twice.
		EXPECT_EQ(std::set(leaving.begin(), leaving.end()).size(), leaving.size());
	}
}
