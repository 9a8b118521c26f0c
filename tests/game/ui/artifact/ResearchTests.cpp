/*
 * Checks the two kinds of research, attributes and dispositions, both as rules and as popups. The
 * first test sets levels directly and asks the rules for caps and next steps; the others tap
 * through the screens and compare levels, stats, gold and items with what was shown before. Item
 * counts are chosen so that supplies run out at a known point, which makes a double payment or a
 * wrong price visible.
 */
#include "Coach.h"

#include "game/rules/ResearchPlans.h"
#include "game/state/ProgressData.h"
#include "game/ui/research/DispositionLevelUpPopups.h"
#include "game/ui/research/UIAttributeLevelUpPopup.h"
#include "game/ui/research/UIResearchPopup.h"

using enum eUnitAttributeType;

static constexpr int kMightLog = 107001, kMondayTimetable = 108001;

TEST(Research, SlotsClimbInStages)
{
	Coach coach;
	AttributeLevelData& levels = coach.Info().AttributeLevelList.FindOrAdd(1);
	levels.Type = 1;
	const struct
	{
		// The cap rises by 3 only when every slot has reached it. With the first at 3 and the
		// others at 2 it stays 3 and the first has to wait; once all are at 3 it becomes 6. At 12
		// there is no next step.
		int first, others, cap;
		bool firstMayClimb;
	} cases[] = { { 0, 0, 3, true }, { 2, 3, 3, true }, { 3, 2, 3, false }, { 3, 3, 6, true }, { 12, 12, 12, false } };
	for (const auto& [first, others, cap, firstMayClimb] : cases)
	{
		levels.LevelArr.fill(others);
		levels.LevelArr[0] = first;
		EXPECT_EQ(GetAttributeLevelCap(coach.Info(), Destruction), cap);
		EXPECT_EQ(GetAttributeStep(coach.Info(), Destruction, eAttributeOptSlot::HP).next != nullptr, firstMayClimb);
	}
}

TEST(Research, AllStatsOfAnElementAreTrainedTogether)
{
	constexpr int kPlenty = 1000;
	Coach coach(Coach::Rich().Item(kMightLog, kPlenty), "Lobby");
	coach.Open<UIAttributeLevelUpPopup>();
	coach.Tap("kTrainAllBtn");
	coach.Tap("kYesBtn");
	// The button going away marks the end of the training; until then the levels may still be
	// changing.
	coach.WaitUntil([&] { return !coach.Sees("kTrainAllBtn"); }, "all that the items allow");
	for (int slot = 0; slot < kAttributeSlots; slot++)
		EXPECT_GE(coach.Info().GetAttrLevel(Destruction, static_cast<eAttributeOptSlot>(slot)), 3) << slot;
	EXPECT_LT(coach.Items(kMightLog), kPlenty);
}

TEST(Research, GivesWhatItShowedAndADoubleTapPaysOnce)
{
	Coach coach(Coach::Rich().Item(kMightLog, 10).Item(kMondayTimetable, 15), "Lobby");
	GameInfo& info = coach.Info();
	// Picks the first unit in the table that fits the test, so no particular id is assumed.
	const auto pupilWhere = [&](auto test) { return coach.Recruit(info.GameTable->FindUnit(test)->ID); };
	const UnitRef mighty = pupilWhere([](const UnitRow& row) { return row.AttributeType == Destruction; });
	const UnitRef monday = pupilWhere([](const UnitRow& row) { return row.Disposition == eUnitDispositionType::Mon; });
	const int hp = mighty->GetTotalStats(info, eBattleStats::HP);

	coach.Tap("kResearchObj");
	coach.Tap("kAttrObj");
	coach.Tap("kAttriStatSlotArr");
	const std::string promised = coach.Read("kAttriLevelUpAfterValLabel");
	coach.Tap("AttributeLevelUpPopup/kLevelUpBtn");
	// Tapped again without a wait, this must not buy a second level: 10 logs become 6, the price
	// of one level, and the current value equals the one promised.
	coach.Tap("AttributeLevelUpPopup/kLevelUpBtn");
	coach.Wait(0.5f);
	EXPECT_EQ(coach.Read("kAttriLevelUpBeforeValLabel"), promised);
	EXPECT_EQ(coach.Items(kMightLog), 6);
	EXPECT_GT(mighty->GetTotalStats(info, eBattleStats::HP), hp);
	// With a pause between them both taps count: the first buys level 2 from the 6 logs left, the
	// second finds too few and only brings the message.
	for (int i = 0; i < 2; i++)
	{
		coach.Tap("AttributeLevelUpPopup/kLevelUpBtn");
		coach.Wait(0.5f);
	}
	EXPECT_TRUE(coach.SeesText(Text("OnAck_TypeResarchItemLack")));
	EXPECT_EQ(info.GetAttrLevel(Destruction, eAttributeOptSlot::HP), 2);
	coach.Back();

	const int atk = monday->GetTotalStats(info, eBattleStats::ATK);
	EXPECT_TRUE(coach.Sees("kDispObj/kNoticeObj"));
	coach.Tap("kDispObj");
	EXPECT_FALSE(coach.WaitFor("DispositionLevelUpPopup/Tue").FindBelow("kNoticeList")->IsActiveSelf()) << "no timetables";
	coach.Tap("DispositionLevelUpPopup/Mon");
	coach.WaitFor<UIDispositionLevelUpDetailPopup>();
	coach.TapText("1");
	for (int step = 1; step <= 2; step++)
	{
		// The price is taken off before the tap, because the button shows another step's price
		// afterwards.
		const int64_t gold = coach.Gold() - coach.ReadNumber("kUpgradeBtn/kTextLabel");
		coach.Tap("kUpgradeBtn");
		EXPECT_FALSE(coach.CanTap("kUpgradeBtn"));
		coach.Settle();
		EXPECT_EQ(coach.Gold(), gold);
		EXPECT_EQ(info.GetDispLevel(eUnitDispositionType::Mon, eDispositionOptSlot::Overpower), step);
	}
	EXPECT_GT(monday->GetTotalStats(info, eBattleStats::ATK), atk);
	coach.TapText("5"); // three steps on
	const int64_t gold = coach.Gold() - coach.ReadNumber("kUpgradeBtn/kTextLabel");
	coach.Tap("kUpgradeBtn");
	coach.Settle();
	EXPECT_EQ(coach.Gold(), gold);
	// The two single steps and the jump to 5 together use up exactly the 15 timetables.
	EXPECT_EQ(coach.Items(kMondayTimetable), 0);
	coach.Back();
	EXPECT_TRUE(coach.SeesText(Text("Disposition_UpgradeCnt", 5, 30)));
}

TEST(Research, RoadsMoveOnlyForAStepThatIsHidden)
{
	Coach coach(Account().Level(24).ClearedChapters(2).Goods(eGOODSTYPE::GOLD, 900'000).Item(kMondayTimetable, 99));
	coach.Open<UIDispositionLevelUpDetailPopup>();
	coach.Settle();
	// The x of a step button stands for how far its road has scrolled, so an equal x means that
	// the road has not moved.
	const auto place = [&coach] { return coach.WaitFor("kRoadList/StepBtn").Position().x; };
	const float before = place();
	for (const char* step : { "3", "5" })
	{
		coach.TapText(step);
		coach.Settle();
		EXPECT_EQ(place(), before) << step;
	}
	coach.TapText("1");
	// The place is checked before each purchase. Steps 1 to 5 are in view and leave the road
	// still; only after the fifth, when step 6 comes next, does it slide left.
	for (int step = 1; step <= 5; step++)
	{
		EXPECT_EQ(place(), before) << step;
		coach.Tap("kUpgradeBtn");
		coach.Settle();
	}
	EXPECT_LT(place(), before) << "the sixth was out of sight";
	EXPECT_EQ(coach.WaitFor("Road2/StepBtn").Position().x, before) << "each road stands at its own next step";
	coach.TakePicture("road-step");
}

TEST(Research, ALockedEntryStaysShut)
{
	// At level 4 the attribute entry must not open, while the forge on the same screen does, so
	// the tap itself is known to work there.
	Coach coach(Account().Level(4));
	coach.Open<UIResearchPopup>();
	coach.Tap("kAttrObj");
	coach.Settle();
	EXPECT_EQ(coach.Screen<UIAttributeLevelUpPopup>(), nullptr);
	coach.Tap("kForgeObj");
	coach.WaitForScreen(eScreen::ForgePopup);
}
