/*
 * Plays battles by hand and checks the marks, the picker and the model behind them. The fixture
 * starts a stage with automatic play off and waits until the battle asks for a choice; a test then
 * taps an enemy on the screen, or calls the picker directly, and waits for the next turn. A tap on
 * an unmarked enemy marks it and a tap on the marked one strikes, so a turn takes one or two taps.
 * The wait also returns at the end of the battle, which is why the loops keep asking IsGameEnded.
 */
#include "tests/support/game/BattlePlayer.h"

namespace
{

struct Picking : testing::Test
{
	BattlePlayer player;

	void Start(int stage, BattleOptions options = {})
	{
		// Overrides what the caller passed, since automatic play would take the turns the tests
		// want to tap.
		options.autoType = eBattleAutoType::NONE;
		player.Start(stage, options);
		WaitForTurn();
	}

	BattleManager& Battle() { return player.Battle(); }

	void WaitForTurn()
	{
		player.WaitUntil([this] { return Battle().IsWaitingForChoice() || Battle().IsGameEnded(); }, "a turn");
		player.Step();
	}

	/// The living one that stands furthest to the right, where no ally covers it.
	BattleUnit& Enemy()
	{
		// The lowest PosIndex is the place furthest to the right. The result is dereferenced, so
		// at least one enemy must still be in the turn order.
		UnitList enemies = Battle().Units().TurnOrder();
		std::erase_if(enemies, std::mem_fn(&BattleUnit::IsPlayer));
		return **std::ranges::min_element(enemies, {}, &BattleUnit::PosIndex);
	}

	void Tap(const BattleUnit& unit)
	{
		// Aims half a unit above the position, at the body instead of the ground under it.
		player.TapAt(Vec2(Battle().View().Rig().kMainCamera->WorldToViewport(unit.Position() + kUp * 0.5f)));
	}
};

} // namespace

TEST_F(Picking, TheFirstTapMarksAndTheSecondStrikes)
{
	Start(101003, { .level = 1 });
	const UnitList enemies = Battle().Units().GetBattleUnitList(eBattleUnitType::Monster);
	// One enemy is marked from the start and a tap on that one would strike at once, so the test
	// needs one without a mark.
	const BattleUnit& other = **std::ranges::find_if_not(enemies, &BattleUnit::IsVisibleMarker);
	Tap(other);
	EXPECT_TRUE(other.IsVisibleMarker());
	EXPECT_TRUE(Battle().IsWaitingForChoice());
	Tap(other);
	EXPECT_FALSE(Battle().IsWaitingForChoice());
	EXPECT_TRUE(player.HasHeard("UI/tab"));
	EXPECT_EQ(Battle().Model().Field().PickUnit, &other.GetFighter());
}

TEST_F(Picking, TheMarkStaysUntilItsEnemyIsGone)
{
	Start(101003, { .level = 1 });
	const auto living = [this] {
		UnitList enemies = Battle().Units().TurnOrder();
		std::erase_if(enemies, [](const BattleUnit* unit) { return unit->IsPlayer() || unit->IsDead(); });
		return enemies;
	};
	EXPECT_TRUE(living().front()->IsVisibleMarker());
	BattleUnit& other = *living().back();
	Tap(other);
	std::set<int64_t> actors;
	// Ends when three different units have acted or the target has fallen; the check after it
	// makes sure that the mark outlived a change of actor.
	while (actors.size() < 3 && !other.IsDead())
	{
		EXPECT_TRUE(other.IsVisibleMarker());
		actors.insert(Battle().CurrentUnit()->BattleUnitID);
		Battle().Picker().ShowActionCursor(eBattleAction::Skill_1, *Battle().CurrentUnit());
		WaitForTurn();
		ASSERT_FALSE(Battle().IsGameEnded());
	}
	EXPECT_GT(actors.size(), 1U);

	const UnitList left = living();
	BattleUnit& hidden = **std::ranges::find_if(left, &BattleUnit::IsVisibleMarker);
	// The buff goes into the shown state alone. The mark must then move on to another enemy
	// instead of vanishing, hence the count of one below.
	hidden.shown.BuffMgr.AddBuff({ .buffType = eBuffType::Stealth });
	Battle().Picker().PickUpSelectEnded();
	Battle().Picker().ShowActionCursor(eBattleAction::Skill_1, *Battle().CurrentUnit());
	EXPECT_FALSE(hidden.IsVisibleMarker());
	EXPECT_EQ(std::ranges::count_if(left, std::mem_fn(&BattleUnit::IsVisibleMarker)), 1);
}

TEST_F(Picking, AMarkedAllyLeavesTheTargetsLayer)
{
	using enum eActionCursorType;
	Start(101003);
	const auto healing = [this] {
		for (const BattleUnitSkillParameter& skill : Battle().CurrentUnit()->GetFighter().SkillParList)
			if (skill.IsReady() && Battle().CurrentUnit()->GetFighter().GetActionCursorType(skill.ActionType) == Cursor_AllyAll)
				return skill.ActionType;
		return eBattleAction::NONE;
	};
	// Fights on with plain blows until the unit whose turn it is has a ready skill for all allies.
	while (healing() == eBattleAction::NONE)
	{
		for (int tap = 0; tap < 2 && Battle().IsWaitingForChoice(); tap++)
			Tap(Enemy());
		WaitForTurn();
		ASSERT_FALSE(Battle().IsGameEnded());
	}
	const eBattleAction heal = healing();
	// The first request shows whom the skill will reach, the second carries it out.
	Battle().Picker().ShowActionCursor(heal, *Battle().CurrentUnit());
	Battle().Picker().ShowActionCursor(heal, *Battle().CurrentUnit());
	ASSERT_FALSE(Battle().IsWaitingForChoice());
	for (const BattleUnit* ally : Battle().Units().AllyUnitList())
		EXPECT_FALSE(ally->IsOnLayer(eLayer::TargetPlayer)) << "its heal would go unseen";
}

TEST_F(Picking, RingsLieOnWhomTheSkillWillReach)
{
	Start(1000001, { .team = { 12, 2, 8, 6 } });
	int compared = 0;
	for (int turn = 0; turn < 12 && !Battle().IsGameEnded(); turn++)
	{
		eBattleAction action = eBattleAction::Skill_1;
		// The loop does not stop at a match, so the last ready skill that has targets wins and
		// Skill_1 remains the fallback.
		for (const BattleUnitSkillParameter& skill : Battle().CurrentUnit()->GetFighter().SkillParList)
			if (skill.IsReady() && !Battle().Model().GetRankedTargets(skill.ActionType).empty())
				action = skill.ActionType;
		Battle().Picker().ShowActionCursor(action, *Battle().CurrentUnit());
		std::set<int64_t> ringed, reached;
		for (const BattleUnit* unit : Battle().Units().ActiveUnitList())
			if (unit->IsVisibleMarker())
				ringed.insert(unit->BattleUnitID);
		Battle().OnStep = [&](eBOCheckTimingType timing, const BattleStep& step) {
			// Once the first action step with hits has filled the set, later action steps are left
			// out of the comparison.
			if (timing == eBOCheckTimingType::eBOTiming_Action && reached.empty())
				for (const AppliedRecord& applied : step.groups.front().hits)
					reached.insert(applied.record.ReceiverID);
		};
		Battle().Picker().ShowActionCursor(action, *Battle().CurrentUnit());
		WaitForTurn();
		// Turns with Skill_1 just carry the battle forward; the count at the end demands three
		// real comparisons.
		if (action == eBattleAction::Skill_1)
			continue;
		EXPECT_EQ(ringed, reached) << EnumText(action);
		compared++;
	}
	EXPECT_GE(compared, 3);
}

TEST_F(Picking, ABlowThrowsPupilsDownAndTheyGetUpAgain)
{
	Start(101003);
	const UnitList pupils = Battle().Units().AllyUnitList();
	for (const auto& [blow, fall] : { std::pair(eAniEvent_HitAniType::Down, eAnimation::Down),
			 std::pair(eAniEvent_HitAniType::AirBone, eAnimation::AirBorne) })
	{
		// Nobody is the attacker here: the reaction is played directly, so the fall can be checked
		// without a turn.
		for (const BattleUnit* pupil : pupils)
			pupil->UnitResCtrl().PlayHitAni(eBattleActionType::Damage, 0, blow, 0);
		player.Wait(0.6f);
		for (const BattleUnit* pupil : pupils)
		{
			EXPECT_EQ(pupil->CurrentAni(), fall) << pupil->Owner().Name();
			EXPECT_EQ(pupil->Position(), pupil->StartPos) << pupil->Owner().Name();
		}
		player.Wait(2.5f);
		for (const BattleUnit* pupil : pupils)
		{
			EXPECT_EQ(pupil->CurrentAni(), pupil->GetIdleAnim()) << pupil->Owner().Name();
		}
	}
}

TEST_F(Picking, TapsDoNothingWhilePaused)
{
	Start(101001);
	Battle().SetPause(true);
	// In a running battle these two taps would have struck.
	Tap(Enemy());
	Tap(Enemy());
	EXPECT_TRUE(Battle().IsWaitingForChoice());
}

TEST_F(Picking, ABattleIsWonByTapsAsWithoutAScene)
{
	Start(101001, { .level = 5, .isActionView = false });
	// The same setup and seed let a battle without a scene repeat this one, provided it gets the
	// same choices.
	BattleModel model(MakeBattleSetup(player.Info()), Battle().Seed());
	std::deque<TurnChoice> choices;
	while (!Battle().IsGameEnded())
	{
		player.ExpectBarsLevelWithModel();
		// Noted before the taps, because the strike may change which enemy stands furthest to the
		// right.
		choices.push_back({ eTurnChoice::Act, eBattleAction::Skill_1, Enemy().BattleUnitID });
		for (int tap = 0; tap < 2 && Battle().IsWaitingForChoice(); tap++)
			Tap(Enemy());
		ASSERT_FALSE(Battle().IsWaitingForChoice());
		WaitForTurn();
	}
	EXPECT_EQ(player.verdict, eBattleEndFlag::BattleWin);

	std::string log;
	const auto ask = [&](const BattleModel&) {
		// at() throws if the second battle asks for more choices than the first one made.
		const TurnChoice choice = choices.at(0);
		choices.pop_front();
		return choice;
	};
	FightBattle(
		model, { .autoType = eBattleAutoType::NONE, .ask = ask, .onStep = [&](eBOCheckTimingType timing, const BattleStep& step) {
					log += DescribeStep(model, timing, step);
				} });
	EXPECT_EQ(player.log, log);
}

TEST_F(Picking, ABattleIsLostByTaps)
{
	Start(103006, { .team = { 7, 19 }, .level = 1, .evolution = 0 });
	ASSERT_FALSE(Battle().IsGameEnded());
	while (!Battle().IsGameEnded())
	{
		for (int tap = 0; tap < 2 && Battle().IsWaitingForChoice(); tap++)
			Tap(Enemy());
		ASSERT_FALSE(Battle().IsWaitingForChoice());
		WaitForTurn();
	}
	EXPECT_EQ(player.verdict, eBattleEndFlag::BattleLose);
	player.WaitForWhatFollows();
	EXPECT_EQ(player.Info().BattleResultData.StageID, 103006);
	EXPECT_FALSE(player.Info().BattleResultData.bStageClear);
}

TEST_F(Picking, AFaultInATappedTurnEndsTheBattleWithAMessage)
{
	Start(101001);
	// Has to be announced before the fault occurs.
	ExpectError("a broken step");
	Battle().OnStep = [](eBOCheckTimingType, const BattleStep&) { throw std::runtime_error("a broken step"); };
	for (int tap = 0; tap < 2 && Battle().IsWaitingForChoice(); tap++)
		Tap(Enemy());
	player.WaitForText("The battle cannot go on");
	EXPECT_EQ(player.GetWorld().TimeScale(), 1);
}

TEST_F(Picking, AutomaticPlayTakesTheWaitingTurnAndFollowsTheFocus)
{
	Start(101003, { .level = 1, .isActionView = false });
	Battle().SetAuto();
	EXPECT_FALSE(Battle().IsWaitingForChoice());
	player.WaitForState(eBattleState::TurnStart);
	const BattleUnit& focus = Enemy();
	// In automatic play a single tap sets the focus, and no second one is needed to confirm it.
	Tap(focus);
	EXPECT_EQ(Battle().Picker().FocusTarget(), &focus);
	player.TakePicture("battle-focus");
	EXPECT_TRUE(player.Sees("AutoPick"));
	player.WaitUntil([&] { return focus.IsDead(); }, "the focus to fall");
	player.Step();
	EXPECT_FALSE(player.Sees("AutoPick"));
}
