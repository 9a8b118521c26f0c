// The houses of a club without a server: places that are opened, pupils who are away for hours, and what they bring home.
#include "game/rules/Decks.h"
#include "game/rules/DepartmentLineUp.h"
#include "game/rules/Growth.h"
#include "game/rules/Levels.h"
#include "game/rules/School.h"
#include "game/state/ServerTime.h"
#include "tests/support/model/OfflineTest.h"

using enum eDepartmentState;

// Sends pupils to work in the houses of a club and collects what they earn. Every test starts with
// one opened place and no gold left. Send() starts the work, the clock has to run for kWork, and
// Collect() ends it; collecting earlier only calls the pupils back.
struct Departments : OfflineTest
{
	static constexpr int kSports = 101, kSecondPlace = 102, kCheering = 301;
	static constexpr int kWork = 4 * 3600; // of a new house

	Departments()
	{
		// Just the price of the first place, so the tests start with 0 gold.
		Stock().SetGoods(eGOODSTYPE::GOLD, 5000);
		// EXPECT, because ASSERT cannot be used in a constructor.
		EXPECT_EQ(Open(kSports), 0);
	}
	int Open(int place) { return Server().Proc_ReqDepartmentSlotOpen(*Tables().FindSchoolDepartmentSlot(place)); }
	const DepartmentSlotData& Place() { return *Info().DepartmentSlotList.Look(kSports); }
	const DepartmentData& Sports() { return *Info().DepartmentList.Look(static_cast<int>(eDepartmentType::Physical)); }
	const UnitData& Pupil() { return *Info().UnitList[0]; }
	int Send()
	{
		// The work is prepared in a copy, and only the request may change the place itself. The
		// play is looked up for the present level of the house, so Send() also works after it has
		// risen.
		DepartmentSlotData work = Place();
		work.DepartmentPlayID = FindDepartmentPlay(Info(), eDepartmentType::Physical, 1, Sports().Level)->ID;
		work.UIDList = { Pupil().UnitUID, Info().UnitList[1]->UnitUID };
		return Server().Proc_ReqDepartmentStart({ &work, 1 });
	}
	int Collect() { return Server().Proc_ReqDepartmentSlotEnd({ &Place(), 1 }); }
};

TEST_F(Departments, PlacesArePaidForOnceAndWaitForTheirLevel)
{
	EXPECT_EQ(Goods(eGOODSTYPE::GOLD), 0);
	// The whole account is compared, so a refused opening that still took gold or changed a place
	// would be noticed.
	const std::string before = DescribeAccount(Info());
	EXPECT_NE(Open(kSports), 0) << "open already";
	EXPECT_NE(Open(kSecondPlace), 0) << "for level 3";
	EXPECT_EQ(DescribeAccount(Info()), before);
}

TEST_F(Departments, PupilsAreAwayForTheirHoursAndPaidOnceAlsoAfterARestart)
{
	ASSERT_EQ(Send(), 0);
	EXPECT_NE(Send(), 0) << "they are busy";
	EXPECT_TRUE(Pupil().IsDepartmentEquipUnit(Info()));
	// One second before the end they are still away; at exactly four hours the work is complete.
	clock.Advance(kWork - 1);
	ExpectSurvivesCrash();
	EXPECT_EQ(GetDepartmentState(Info(), &Place()), Progress);
	EXPECT_EQ(Pupil().LockState(Info()), eUnitLockFlag::DepartmentDeck);
	clock.Advance(1);
	EXPECT_EQ(GetDepartmentState(Info(), &Place()), Complete);
	EXPECT_EQ(Pupil().LockState(Info()), eUnitLockFlag::DepartmentDone);

	// Read before collecting, while the place still names the work that is being paid.
	const SchoolDepartmentPlayRow& play = *Tables().FindSchoolDepartmentPlay(Place().DepartmentPlayID);
	const int64_t before = GetHaveCount(Info(), play.RewardType, play.RewardIndex);
	const int exp = Pupil().Exp;
	ASSERT_EQ(Collect(), 0);
	// The second attempt must be refused, or the same work would pay twice.
	EXPECT_NE(Collect(), 0);
	EXPECT_EQ(GetHaveCount(Info(), play.RewardType, play.RewardIndex) - before, play.RewardValue);
	EXPECT_EQ(Pupil().Exp - exp, play.UnitExp);
	EXPECT_EQ(Sports().Exp, play.DepartmentExp);
	EXPECT_EQ(Info().ExpList.size(), 2u);
	EXPECT_FALSE(Pupil().IsDepartmentEquipUnit(Info()));
	EXPECT_EQ(GetRestartableSlots(Info()).size(), 1u) << "the same line-up can go again";
	ExpectSurvivesCrash();
}

TEST_F(Departments, WhoeverIsCalledBackBringsNothing)
{
	ASSERT_EQ(Send(), 0);
	clock.Advance(kWork / 2);
	// Ending early is no error and returns 0, but it pays neither reward nor experience.
	ASSERT_EQ(Collect(), 0);
	EXPECT_TRUE(Info().RewardList.empty() && Info().ExpList.empty());
	EXPECT_EQ(Sports().Exp, 0);
	EXPECT_EQ(GetDepartmentState(Info(), &Place()), Wait);
}

TEST_F(Departments, RiseByWorkAndHelpTheWholeClub)
{
	Server().Proc_ReqSchoolCreate({}, "Bells", "B", eLANGUAGE::ENG, eJoinCondiType::Public, 1, "", "");
	const int total = Info().SchoolData->DepartmentTotalLevel[0];
	int visits = 0;
	for (; Sports().Level < 3; visits++)
	{
		// A failed ASSERT ends the test here, which also keeps the loop from running forever when
		// the house cannot rise.
		ASSERT_EQ(Send(), 0);
		clock.Advance(kDay);
		ASSERT_EQ(Collect(), 0);
	}
	EXPECT_LE(visits, 14) << "a visit a day must lead somewhere";
	// Two levels up in the player's house are two levels more in the sum of the club.
	EXPECT_EQ(Info().SchoolData->DepartmentTotalLevel[0], total + 2);
	Stock().SetGoods(eGOODSTYPE::SCHOOL, 200);
	EXPECT_EQ(Open(kSecondPlace), 0);
	Info().SchoolData->ExitSchool(Info());
	EXPECT_EQ(Send(), 0) << "the houses are the player's own";
}

TEST_F(Departments, AClockThatWasAheadKeepsNobodyAway)
{
	clock.Advance(365 * kDay);
	ASSERT_EQ(Send(), 0);
	// The end of the work now lies a year ahead. It has to be brought back to the present, so that
	// the usual four hours are enough.
	clock.Advance(-365 * kDay);
	Server().Proc_PassTime();
	clock.Advance(kWork);
	EXPECT_EQ(GetDepartmentState(Info(), &Place()), Complete);
}

TEST_F(Departments, FillingSparesWhomAnotherHouseNeedsAndPrefersWhoeverStillLearns)
{
	Stock().SetGoods(eGOODSTYPE::GOLD, 5000);
	Info().UnitList[0]->Grade = Info().UnitList[0]->Rarity; // like his copies
	ASSERT_EQ(Open(kCheering), 0);
	const SchoolDepartmentPlayRow& cheering = *FindDepartmentPlay(Info(), eDepartmentType::Cheering, 1, 1);
	const SchoolDepartmentPlayRow& sports = *FindDepartmentPlay(Info(), eDepartmentType::Physical, 1, 1);
	const DepartmentConditionData asked = GetDepartmentCondiList(cheering).at(0);
	// Adds a pupil who does or does not meet what the cheering house asks for, at level 1 or at
	// his level cap. Those who do not meet it are found by the same search and are thus copies of
	// one another.
	const auto add = [&](bool meets, bool learns) {
		const UnitRow& row = *Tables().FindUnit([&](const UnitRow& unit) {
			return static_cast<int>(unit.Rarity) >= 3 && (static_cast<int>(unit.AttributeType) == asked.Value) == meets;
		});
		return Info().GetUnitData(Stock().AddUnit(row.ID, learns ? 1 : GetUnitLevelCap(Info(), UnitData(Info(), row.ID).Grade)));
	};
	const UnitRef needed = add(true, true), done = add(false, false), first = add(false, true), second = add(false, true);
	const auto fill = [this](std::vector<UnitRef> pool, const SchoolDepartmentPlayRow& play) {
		std::vector<UnitRef> lineUp;
		AutoFillWork(Info(), lineUp, std::move(pool), play);
		return lineUp;
	};
	EXPECT_EQ(fill({ needed, done, first, second }, sports), (std::vector<UnitRef>{ first, second }));
	// Even one who has nothing left to learn goes before the one whom the cheering house needs.
	EXPECT_EQ(fill({ needed, done, first }, sports), (std::vector<UnitRef>{ first, done }));
	EXPECT_EQ(fill({ needed, first }, sports), (std::vector<UnitRef>{ first, needed })) << "no seat stays empty";
	// For the house that asks for him, the needed pupil comes first; the other seat goes to a
	// learner, not to the one at his cap.
	EXPECT_EQ(fill({ done, first, needed }, cheering), (std::vector<UnitRef>{ needed, first }));

	// Grades now tell the copies apart: the one of grade 5 goes, while the one of grade 4 stays at
	// home.
	Info().UnitList.Look(done->UnitUID)->Grade = 5;
	Info().UnitList.Look(first->UnitUID)->Grade = 4;
	EXPECT_EQ(fill({ first, second, done }, sports), (std::vector<UnitRef>{ done, second })) << "such a copy can raise others";
}

TEST_F(Departments, FillingSendsWhoeverCanUseTheExperienceAndKeepsMaterialAtHome)
{
	const SchoolDepartmentPlayRow& sports = *FindDepartmentPlay(Info(), eDepartmentType::Physical, 1, 1);
	Info().UnitList.clear();
	Info().DeckDataList.clear();
	DeckData team;
	team.DeckID = 1;
	const auto add = [&](int tableId, int grade, int level, bool isInTeam) {
		UnitData& unit = *Info().UnitList.Look(Stock().AddUnit(tableId, 1));
		unit.Grade = grade;
		unit.Level = level;
		// The experience has to fit the level that was set, or the room left for learning would be
		// reckoned wrongly.
		unit.Exp = GetExpFromLevel(Info(), GetUnitLevelGroup(Info(), unit), level);
		// The count of pupils in the team so far is the next free seat: 0 for the first, 1 for the
		// second.
		if (isInTeam)
			team.UnitUIDList[static_cast<size_t>(GetDeckUnitCnt(team))] = unit.UnitUID;
		return Info().GetUnitData(unit.UnitUID);
	};
	// The last two share table ID 13: one plays in the team, the other is a spare copy of him.
	const UnitRef newcomer = add(12, 5, 1, false), nearlyThere = add(7, 5, 49, true), beginner = add(1, 3, 1, false),
				  friends = add(13, 4, 19, true), copy = add(13, 5, 1, false);
	Info().DeckDataList.Add(team);
	const auto fill = [&](std::vector<UnitRef> pool) {
		std::vector<UnitRef> lineUp;
		AutoFillWork(Info(), lineUp, std::move(pool), sports);
		return lineUp;
	};
	EXPECT_EQ(fill({ newcomer, nearlyThere, copy, beginner, friends }), (std::vector{ friends, newcomer }));
	// The copy is passed over although the one he copies is not in this pool.
	EXPECT_EQ(fill({ newcomer, copy, nearlyThere }), (std::vector{ newcomer, nearlyThere }));
	const UnitRef done = add(2, 3, 30, false);
	EXPECT_EQ(fill({ done, copy, newcomer }), (std::vector{ newcomer, done })) << "an only one learns, a copy stays";
}

TEST_F(Departments, TheLongestWorkGrowsWithTheHouseUnlessAShorterOneWasChosen)
{
	const auto workLevel = [this] { return Tables().FindSchoolDepartmentPlay(Place().DepartmentPlayID)->DepartmentLv; };
	const auto rise = [this] {
		// Repeats the work that the place still holds until the level differs from the one at the
		// start. A failed ASSERT leaves the lambda and so ends the loop as well.
		for (const int level = Sports().Level; Sports().Level == level;)
		{
			DepartmentSlotData work = Place();
			ASSERT_EQ(Server().Proc_ReqDepartmentStart({ &work, 1 }), 0);
			clock.Advance(kDay);
			ASSERT_EQ(Collect(), 0);
		}
	};
	ASSERT_EQ(Send(), 0);
	clock.Advance(kDay);
	Restart();
	ASSERT_EQ(Collect(), 0);
	rise();
	// The place took on the work of level 2 by itself, since the one before was the longest the
	// house had.
	EXPECT_EQ(workLevel(), 2);
	SetIdleWorkLevel(Info(), 1);
	rise();
	// The house has risen once more, but the shorter work that was chosen stays.
	EXPECT_EQ(workLevel(), 1);
}
