/*
 * Plays real battles through the on-screen controls and compares what the HUD shows with the state
 * of the battle behind it. Tests that need a hand on the controls build a HudPlayer, which returns
 * from its constructor at a pupil's first turn; the others drive a BattlePlayer themselves and
 * wait for the moment they need. A typical test taps a widget by name, waits for a condition, then
 * reads labels, positions or the BattleManager. Several settings live in singletons such as
 * FSaveData and Application, so they outlast a single battle. Some tests also take pictures at
 * settled moments.
 */
#include "tests/support/game/BattlePlayer.h"

#include "engine/render/Renderer.h"
#include "engine/widget/UIEvents.h"
#include "engine/widget/UIRoot.h"
#include "game/battle/scene/units/BossUnit.h"
#include "game/battle/scene/units/UnitWidgets.h"
#include "game/battle/scene/widgets/FloatingTexts.h"
#include "game/battle/scene/widgets/HUDResMgr.h"
#include "game/requests/SchoolRequests.h"
#include "game/screens/Widgets.h"
#include "game/state/ArenaData.h"
#include "game/ui/battle/hud/UIDravixPlayPopup.h"
#include "game/ui/battle/info/UIDravixPlayGuidePopup.h"
#include "game/ui/battle/pause/UIGamePausePopup.h"
#include "game/ui/battle/qa/UIQATestPopup.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/common/skills/UISkillDetailPopup.h"
#include "tests/support/game/Inspection.h"
#include "tests/support/game/Sight.h"

static constexpr int kFirstStage = 101001;
static constexpr int kBossStage = 101006;
static constexpr int kTowerFloor = 501001;
static constexpr int kRuledFloor = 501005;
static constexpr int kArena = 0;
static constexpr int kRaidStage = 900001;
static constexpr int kTacticsStage = 1000001;

namespace
{
// A battle led by hand: automatic play is off, so it stands still at a pupil's turn until the test
// taps something. Tests go from turn to turn with WaitForTurn.
class HudPlayer : public BattlePlayer
{
public:
	/// Ends at the first turn of a pupil.
	explicit HudPlayer(int stage = kFirstStage, int level = 5, bool isQA = false)
	{
		// The flag belongs to a process-wide singleton, so it is written on each construction,
		// false included. Otherwise the test of the QA panel would leave it on for the next
		// HudPlayer. It is set before Start so that the battle opens with it.
		Application::Instance().IsQA = isQA;
		Start(stage, { .level = level, .autoType = eBattleAutoType::NONE, .speed = 0 });
		WaitForTurn();
	}

	/// False if the battle ends first.
	bool WaitForTurn()
	{
		// The end of the battle counts too, because after the last blow no further turn comes and
		// the wait could not be met. Callers tell the two apart by the result.
		WaitUntil([] { return Battle().IsWaitingForChoice() || Battle().IsGameEnded(); }, "a pupil's turn");
		Wait(0.4f);
		return !Battle().IsGameEnded();
	}

	// Needs the battle screen to be open, since the pointer is dereferenced unchecked.
	UIDravixPlayPopup& Hud() { return *Screen<UIDravixPlayPopup>(); }
	// The index is the place in the grid. The tests use it as the index into the fighter's
	// SkillParList as well, so both must keep the same order.
	Object& SkillButton(size_t index) { return Find("DravixPlayPopup/kActionBtnGrid")->Child(index); }
	/// In the order in which they stand.
	static BattleUnit& Enemy(size_t index)
	{
		// The list is a copy sorted by PosIndex, so index 0 is the lowest position still in the
		// list, not a fixed enemy. With too few enemies, at() throws std::out_of_range.
		UnitList enemies = Battle().Units().GetBattleUnitList(eBattleUnitType::Monster);
		std::ranges::sort(enemies, {}, &BattleUnit::PosIndex);
		return *enemies.at(index);
	}

	// The offset is in viewport units, not pixels: { 0, 0.09f } moves the tap up by 9% of the
	// window's height, whatever its size.
	void TapUnit(const BattleUnit& unit, const Vec2& beside = {})
	{
		TapAt(Vec2(Camera::FindMain(GetWorld())->WorldToViewport(unit.HitPosGo->Position())) + beside);
	}
	std::vector<std::string> Floating() { return ReadAll(Hud().TextRoot()); }
};
} // namespace

TEST(HudPictures, ABossIsBeatenByHand)
{
	HudPlayer player(kBossStage, 20);
	player.TakePicture("hud-first-turn");
	EXPECT_EQ(player.Read("kWaveLb"), Text("Game_Round", 1, player.Battle().GetLastRound()));
	EXPECT_FALSE(player.Sees("kBossHpBar"));

	bool sawBoss = false;
	int turns = 0;
	// The constructor has already waited for the first turn, so the body runs before the first
	// call of WaitForTurn. The loop ends when that call reports the end of the battle.
	do
	{
		const BattleUnit& unit = *player.Battle().CurrentUnit();
		// Finding a UITurnUnit under the list yields its first entry, so this checks that the
		// acting unit heads the turn order.
		EXPECT_EQ(player.Find("kTurnOrderList")->Find<UITurnUnit>()->BattleUnitID(), unit.BattleUnitID);
		// The exchange runs only once the bar is in sight, and returns the old value: the picture
		// is taken at the first sight of the boss and at no later turn.
		if (player.Sees("kBossHpBar") && !std::exchange(sawBoss, true))
			player.TakePicture("hud-boss");

		// The last skill that is ready; the first is selected already.
		const auto& skills = unit.GetFighter().SkillParList;
		// Zero is the fallback if nothing else is ready. With skill 1 not ready, 2 ready and 3
		// passive, the loop ends with 2.
		size_t best = 0;
		for (size_t i = 1; i < skills.size(); i++)
			if (skills[i].IsReady() && skills[i].Skill_BtnType != eActionBtnType::Passive)
				best = i;
		player.Tap(player.SkillButton(best));
		// If the first tap has already acted, nothing is left to confirm. Otherwise a second tap
		// on the same button confirms it, provided the picker has taken that skill; if it has not,
		// button 0 is tapped so that the turn is still used.
		if (player.Battle().IsWaitingForChoice())
			player.Tap(player.SkillButton(player.Battle().Picker().PickingAction() == skills[best].ActionType ? best : 0));
		ASSERT_FALSE(player.Battle().IsWaitingForChoice());
		EXPECT_FALSE(player.Sees("kActionBtnRoot"));
		// Pictures are limited to the first eight turns. The counter is raised in the condition,
		// so the names run from hud-action-1 to hud-action-8.
		if (turns++ < 8)
		{
			// An action may pass without any text, so the next choice or the end of the battle
			// also ends the wait below.
			const auto isOver = [&] { return player.Battle().IsWaitingForChoice() || player.Battle().IsGameEnded(); };
			player.WaitUntil([&] { return !player.Floating().empty() || isOver(); }, "a floating text");
			player.Wait(0.2f);
			player.TakePicture("hud-action-" + std::to_string(turns));
		}
	} while (player.WaitForTurn());

	EXPECT_EQ(player.verdict, eBattleEndFlag::BattleWin);
	EXPECT_TRUE(sawBoss);
	EXPECT_GT(player.Hud().TimeDelta(), 10);
	player.WaitForText(Text("UI_Victory"));
	player.Wait(0.8f);
	player.TakePicture("hud-victory");
}

TEST(BattleHud, OneTapAimsAndTheNextStrikes)
{
	HudPlayer player;
	player.Tap(player.SkillButton(3)); // a passive: nothing to choose, but something to read
	player.WaitFor("SkillDetailPopup");
	player.Settle();
	player.PressBack();
	player.WaitUntil([&] { return !player.Sees("SkillDetailPopup"); }, "the battle");
	// Takes an enemy that is not marked yet, because a tap on the marked one would strike at once.
	// If enemy 0 bears the marker, enemy 1 is used.
	BattleUnit& target = player.Enemy(player.Enemy(0).IsVisibleMarker() ? 1 : 0);
	EXPECT_TRUE(target.IsVisibleCursor());
	player.TapUnit(target);
	player.Wait(0.3f);
	EXPECT_TRUE(target.IsVisibleMarker());
	// The first tap must have moved the aim without spending the turn; the second tap below needs
	// the choice to be still open.
	ASSERT_TRUE(player.Battle().IsWaitingForChoice());

	player.TapUnit(target, { 0, 0.09f }); // over his head, and still inside the reticle
	// Comparing with the maximum works because nobody has struck this enemy before.
	player.WaitUntil([&] { return target.GetHP() < target.GetMaxHp(); }, "the blow");
	EXPECT_FALSE(target.IsVisibleMarker() || target.IsVisibleCursor());
	EXPECT_FALSE(player.Floating().empty());
	EXPECT_TRUE(player.Sees("kTotalDmgAnimRoot"));
}

TEST(HudPictures, SwitchesChangeTheBattle)
{
	HudPlayer player(kBossStage);
	BattleManager& battle = player.Battle();
	player.Tap("BattleSpeedBtn");
	EXPECT_GT(player.GetWorld().TimeScale(), 2);
	// Drops the first three characters and reads the number after them, so a label "00:07" gives
	// 7. The difference below is meaningful only while the part that is cut off stays the same.
	const auto secondsShown = [&] { return std::stoi(player.Read("kBattleTimeLb").substr(3)); };
	const int before = secondsShown();
	player.Wait(5);
	// Five seconds of waiting should add about 12 to the clock, a speed of 2.4. The tolerance of 1
	// covers the rounding to whole seconds at both readings.
	EXPECT_NEAR(secondsShown(), before + 12, 1) << "The clock does not follow the battle's speed.";
	player.Tap("CutSceneBtn");
	EXPECT_EQ(battle.CutSceneType(), eBattleCutSceneType::SKIP);
	player.Tap("CamEffectBtn");
	EXPECT_FALSE(battle.View().IsSkillCameraEffect());
	EXPECT_EQ(player.Read("kDescLabel"), Text("Battle_ActionCamera_Off_Desc"));
	player.Wait(0.5f);
	player.TakePicture("hud-top-view");
	EXPECT_TRUE(battle.IsWaitingForChoice()) << "A tap on a switch went through to a figure.";

	// The button steps from NONE to SEMI and then to FULL. Only the second step takes the open
	// choice away from the player and hides the action buttons.
	player.Tap("kAutoBtn");
	EXPECT_EQ(battle.AutoType(), eBattleAutoType::SEMI);
	EXPECT_EQ(player.Read("kDescLabel"), Text("Battle_AutoSemi_Desc"));
	player.Tap("kAutoBtn");
	EXPECT_EQ(battle.AutoType(), eBattleAutoType::FULL);
	EXPECT_FALSE(battle.IsWaitingForChoice() || player.Sees("kActionBtnRoot"));
	EXPECT_EQ(player.Read("kAutoTurnActionLabel"), Text("Game_AllyTurn"));
	player.Wait(0.3f);
	EXPECT_EQ(player.Read("kDescLabel"), Text("Battle_AutoFull_Desc"));
	EXPECT_EQ(Inspect(player.Hud().Owner()), kNoFlaws);
	player.TakePicture("hud-auto");

	player.Tap("CamEffectBtn"); // in mid-action: for the next turn
	// The earlier tap had switched the camera effect off, so this one asks for it again. During an
	// action the wish is kept in ReserveViewType instead of being applied at once.
	EXPECT_EQ(battle.View().Rig().ReserveViewType, eDravixViewType::ActionView);

	player.Restart();
	// Read after the restart, so the value must come from the saved data and not from the battle
	// that has just been left.
	EXPECT_EQ(FSaveData::Instance().GetValueToInteger(eSAVETYPE::BATTLE_SPEED, 0), 1) << "forgotten with the battle";
}

TEST(BattleHud, ANarrowerWindowStillShowsTheWholeBattle)
{
	HudPlayer player;
	// Sets the view before reading, since each view has its own field of view. The same helper
	// serves before and after the resize, which makes the two pairs comparable.
	const auto seen = [&](eDravixViewType view) {
		player.Battle().View().SetViewType(view);
		return Camera::FindMain(player.GetWorld())->fieldOfView;
	};
	const float top = seen(eDravixViewType::TopView);
	const float action = seen(eDravixViewType::ActionView);
	player.Resize(1024, 768);
	// Both views are expected to widen by the same factor, so a field of view of 40 would become
	// 48.
	EXPECT_NEAR(seen(eDravixViewType::TopView), top * 1.2f, 0.01f);
	EXPECT_NEAR(seen(eDravixViewType::ActionView), action * 1.2f, 0.01f);
}

TEST(BattleHud, TheCameraMarkTellsTheViewInForce)
{
	BattlePlayer player;
	player.Start(101006, { .autoType = eBattleAutoType::FULL });
	const BattleManager& battle = player.Battle();
	for (const bool isPupils : { false, true }) // an enemy's turn is seen from above
	{
		// There may be no current unit between turns, so the null check has to come first.
		const auto isTurn = [&] { return battle.CurrentUnit() != nullptr && battle.CurrentUnit()->IsPlayer() == isPupils; };
		player.WaitUntil([&] { return isTurn() && player.Sees("CamEffectBtn"); }, "a turn");
		// One more step lets the HUD catch up with the turn that the battle has just begun.
		player.Step();
		EXPECT_EQ(player.Sees("kCamEffectOnObj"), isPupils);
	}
}

TEST(BattleHud, ACutSceneIsPlayedInFullOrCutShort)
{
	BattlePlayer player;
	constexpr int kOnceAlsoInFull = 2;
	// Setting 1 shortens the scene to between 1.3 and 1.8 seconds; 0 and 2 both play it for more
	// than 3. The pair tells the loop which of the two bounds to check.
	for (const auto& [setting, isCut] : { std::pair(0, false), std::pair(1, true), std::pair(kOnceAlsoInFull, false) })
	{
		// Preparing and entering are separate steps here, so that the setting is in the saved data
		// before the battle begins.
		player.Prepare(101006, { .team = { 12, 2, 7, 19 } });
		FSaveData::Instance().SetValue(eSAVETYPE::BATTLE_CUT_SCENE_SKIP, setting);
		player.Enter();
		player.WaitUntil([&] { return player.Sees("kCutSceneShield"); }, "a cut-scene");
		const double begin = player.GetWorld().RealTime();
		player.WaitUntil([&] { return !player.Sees("kCutSceneShield"); }, "its end");
		const double seconds = player.GetWorld().RealTime() - begin;
		EXPECT_TRUE(isCut ? 1.3 < seconds && seconds < 1.8 : seconds > 3) << seconds << " with the setting " << setting;
	}
}

TEST(BattleHud, ItsSwitchesWorkDuringACutScene)
{
	BattlePlayer player;
	player.Start(103006, { .level = 40 });
	player.WaitUntil([&] { return player.Sees("kCutSceneShield"); }, "a cut-scene");
	player.Wait(0.6f);
	const int speed = player.Battle().Speed().CurSpeed();
	player.Tap("BattleSpeedBtn");
	player.Tap("kAutoBtn");
	EXPECT_TRUE(player.Sees("kCutSceneShield")) << "it goes on";
	EXPECT_NE(player.Battle().Speed().CurSpeed(), speed);
	// Start was given no autoType, and a single tap must arrive at NONE. Together with the speed
	// above, this shows that both taps reached their buttons although the shield was up.
	EXPECT_EQ(player.Battle().AutoType(), eBattleAutoType::NONE);
	player.TakePicture("battle-switches-in-scene");
}

TEST(BattleHud, WhoeverHasSeenEnoughTurnsCutScenesOffInTheMiddleOfOne)
{
	BattlePlayer player;
	player.Start(103006, { .level = 40 });
	player.WaitUntil([&] { return player.Sees("kCutSceneShield"); }, "a cut-scene");
	player.Tap("CutSceneBtn");
	EXPECT_EQ(player.Battle().CutSceneType(), eBattleCutSceneType::SKIP);
	// Timing starts after the tap, so it measures what is left of the scene once the switch has
	// been thrown.
	const double begin = player.GetWorld().RealTime();
	player.WaitUntil([&] { return !player.Sees("kCutSceneShield"); }, "its end");
	EXPECT_LT(player.GetWorld().RealTime() - begin, 2); // of at least three
	EXPECT_TRUE(player.SeesText(Text("Battle_Cinematic_On_Desc")));
}

TEST(BattleHud, APlayerWhoIsCalledAwayPausesAtAnyMoment)
{
	BattlePlayer player;
	player.Start(103006, { .level = 40 });
	// Waits for the pause itself, so it can be called straight after the key or the button. The
	// detour to the enemy tab makes sure that the screen works when it is opened at an odd moment.
	const auto resume = [&] {
		player.WaitFor<UIGamePausePopup>();
		player.Tap("EnemyTab");
		player.Tap("ResumeBtn");
		player.WaitUntilGone<UIGamePausePopup>();
	};
	player.WaitForState(eBattleState::RoundDirection);
	player.WaitUntil([&] { return player.CanTap("PauseBtn"); }, "the button");
	player.PressBack(); // a tap would end automatic play
	player.WaitUntil([&] { return player.Screen<UIGamePausePopup>() != nullptr; }, "the pause once the round has opened");
	// Back was pressed while the round was opening, yet the pause must not appear in that state:
	// the wish is held until the opening is over.
	EXPECT_NE(player.Battle().GetQuestState(), eBattleState::RoundDirection);
	resume();
	// One scene is paused by the button and the next by the back key, since the two could differ
	// in whether they also skip the scene.
	for (const bool byKey : { false, true })
	{
		player.WaitUntil([&] { return player.Sees("kCutSceneShield"); }, "a cut-scene");
		player.Wait(0.8f); // from now on a tap would skip it
		if (byKey)
			player.PressBack();
		else
			player.Tap("PauseBtn");
		resume();
		EXPECT_TRUE(player.Sees("kCutSceneShield")) << "the pause has skipped the scene";
		// Without waiting for the end, the second pass would find the shield of this same scene
		// and not that of a new one.
		player.WaitUntil([&] { return !player.Sees("kCutSceneShield"); }, "its end");
	}
}

TEST(HpBars, FloatOverTheirEnemiesAndAreNeverEmptyWhileTheyLive)
{
	HudPlayer player;
	BattleUnit& enemy = player.Enemy(0);
	UIHpBar* bar = nullptr;
	// The bars are matched by their owner, as their order under the root says nothing about which
	// enemy they belong to.
	for (UIHpBar* found : player.Hud().HpBarRoot().FindAllInTree<UIHpBar>())
		if (found->OwnerUnit() == &enemy)
			bar = found;
	ASSERT_NE(bar, nullptr);
	const Vec2 screen = player.GetWorld().Get<Renderer>().ScreenSize();
	// Steps once so that the bar has followed the latest change, then returns its centre as a
	// share of the window. That makes it comparable with viewport coordinates at any resolution.
	const auto place = [&] {
		player.Step();
		return Vec2(player.GetWorld().Get<UIEvents>().PixelsOf(*bar->Owner().FindBelow("Back")->Find<Widget>()).Center()) /
			screen;
	};
	const Vec2 over = Vec2(Camera::FindMain(player.GetWorld())->WorldToViewport(enemy.HpBarGo->Position() + kUp * 0.3f));
	EXPECT_LT(glm::distance(place(), over), 0.02f);
	player.Battle().View().SetEnemiesHidden(true); // as while pupils help each other
	// Hidden bars are moved past the right edge, where x is greater than 1.
	EXPECT_GT(place().x, 1);
	player.Battle().View().SetEnemiesHidden(false);

	const ImageWidget& fill = *bar->Owner().FindBelow("EnemyHp")->Find<ImageWidget>();
	for (const int hp : { 1, 0, -5 }) // between two blows it counts down with rounded numbers
	{
		// Writes to the displayed values, not through a blow, so that the bar can be tested with
		// numbers the unit holds only in passing. At -5 the fill must still be above 0.02.
		enemy.shown.HP = hp;
		bar->SetSprHp(false);
		EXPECT_GT(fill.FillAmount(), 0.02f) << hp;
	}
	// Death is what empties the bar, not the number: the displayed HP has been -5 since the loop,
	// and the fill was still above its minimum then.
	enemy.shown.IsDead = true;
	bar->SetSprHp(true);
	EXPECT_EQ(fill.FillAmount(), 0);
}

TEST(BattleHud, ABattleThatBeginsOnAutoTellsEachKindOnce)
{
	using enum eBattleAutoType;
	BattlePlayer player;
	// The order matters, because what has been told is remembered from one battle to the next.
	// SEMI comes twice: the first battle explains it and the second must not.
	for (const auto& [type, hint] : { std::pair(NONE, ""), std::pair(SEMI, "Battle_AutoSemi_Desc"), std::pair(SEMI, ""),
			 std::pair(FULL, "Battle_AutoFull_Desc") })
	{
		player.Start(kBossStage, { .autoType = type });
		player.WaitUntil([&player] { return player.Sees("kAutoBtn"); }, "the switches");
		EXPECT_EQ(player.Sees("kPlayBtnDescUnit") ? player.Read("kDescLabel") : "", *hint ? Text(hint) : "");
		player.Restart();
	}
}

TEST(BattleHud, PauseStopsTheBattleAndLeavingLosesIt)
{
	HudPlayer player;
	player.Tap("PauseBtn");
	player.WaitFor<UIGamePausePopup>();
	// Taken once the pause is open and compared after the tour of its tabs and dialogs, so any
	// running on of the battle in between would show.
	const float clock = player.Hud().TimeDelta();
	player.Tap("EnemyTab");
	player.Tap(player.Row("kUnitList", 1));
	// Row 1 of the list must be the second enemy by PosIndex, the order in which Enemy counts.
	EXPECT_EQ(player.Read("GamePausePopup/kNameLabel"), GetFighterName(player.Enemy(1).GetFighter()));
	EXPECT_EQ(player.Find("GamePausePopup/Side")->LocalPosition().x, 0) << "the list stays where a quick second tap has met it";
	player.Tap("BuffInfoBtn");
	player.WaitFor("BuffInfoListPopup");
	player.Settle();
	player.PressBack();
	// Leaving asks first. Cancel returns to the pause, so the battle can still be resumed; the
	// second visit below confirms and counts as a stage not cleared.
	player.Tap("LeaveBtn");
	player.TapText(Text("Cancel"));
	EXPECT_EQ(player.Hud().TimeDelta(), clock);
	player.Tap("ResumeBtn");
	player.WaitUntilGone<UIGamePausePopup>();
	EXPECT_EQ(player.GetWorld().TimeScale(), 1);
	EXPECT_TRUE(player.Battle().IsWaitingForChoice());

	player.Tap("PauseBtn");
	player.Tap("LeaveBtn");
	player.TapText(Text("Confirm"));
	player.WaitForWhatFollows();
	EXPECT_FALSE(player.Info().BattleResultData.bStageClear);
}

TEST(BattleHud, ASkillForAlliesIsAimedAtTheirCards)
{
	HudPlayer player(101003, 10);
	// Returns the index of the first skill of the acting pupil that is ready, not passive and
	// aimed at all allies, or -1. It must be called anew each turn, because the unit and the
	// readiness of its skills change.
	const auto findCare = [&player] {
		const Fighter& fighter = player.Battle().CurrentUnit()->GetFighter();
		for (size_t i = 0; i < fighter.SkillParList.size(); i++)
			if (const auto& skill = fighter.SkillParList[i]; skill.IsReady() && skill.Skill_BtnType != eActionBtnType::Passive &&
				fighter.GetActionCursorType(skill.ActionType) == eActionCursorType::Cursor_AllyAll)
				return static_cast<int>(i);
		return -1;
	};
	// Plays ordinary turns until a pupil with such a skill is up. Each of these turns also checks
	// the opposite case, that a tap on a card does not act while an enemy is the target.
	while (findCare() < 0)
	{
		player.Tap("kAllyHpBarList/Touch"); // while an enemy is the target, it does nothing
		ASSERT_TRUE(player.Battle().IsWaitingForChoice());
		// The first skill is selected from the start, so one tap on its button is enough to use
		// it.
		player.Tap(player.SkillButton(0));
		ASSERT_TRUE(player.WaitForTurn());
	}
	player.Tap(player.SkillButton(static_cast<size_t>(findCare())));
	ASSERT_TRUE(player.Battle().IsWaitingForChoice());
	player.Tap("kAllyHpBarList/Touch");
	// The skill was merely selected before; the tap on the card is what carries it out and closes
	// the choice.
	EXPECT_FALSE(player.Battle().IsWaitingForChoice());
}

TEST(HudPictures, TheQAPanelGivesBuffsAndARelationSkill)
{
	HudPlayer player(kFirstStage, 5, true);
	player.Tap("StatBtn");
	player.WaitFor<UIQATestPopup>();
	player.Tap("AcceptBtn");
	player.WaitForText("TargetID를");
	UnitList units = player.Battle().Units().ActiveUnitList();
	const int64_t firstAlly = player.Battle().Units().GetActiveUnit(eBattleUnitType::Player, 0)->BattleUnitID;
	// The panel lists units by rising id, so the row of the first ally is the number of units with
	// a smaller id. With ids 4, 1 and 3 and the ally being 3, one id is smaller and the row is 1.
	const auto row =
		static_cast<int>(std::ranges::count_if(units, [&](BattleUnit* unit) { return unit->BattleUnitID < firstAlly; }));
	player.Tap(player.Row("kTargetList", row));
	player.Tap(player.Row("kCasterList", row));
	player.Type("kBuffTurnInputField", "3");
	player.Type("kBuffValueInputField", "200");
	for (const eBuffType type : { eBuffType::AtkUp, eBuffType::Shield })
	{
		// The list begins with HealTurn, so a buff's row is its distance from that value in the
		// enum.
		player.Tap(player.Row("kBuffList", static_cast<int>(type) - static_cast<int>(eBuffType::HealTurn)));
		player.Tap("AcceptBtn");
	}
	player.Tap("GaugeBtn");
	player.Tap("QATestPopup/CloseBtn");
	player.Wait(3);
	player.TakePicture("hud-buffs");
	EXPECT_TRUE(player.SeesText("(+")) << "The ally's bar does not show its shield.";

	player.Tap("PauseBtn");
	player.Tap("BuffTab");
	// One for each buff accepted above, AtkUp and Shield.
	EXPECT_EQ(player.Read("kBuffCntLabel"), "2");
	EXPECT_EQ(Inspect(player.Screen<UIGamePausePopup>()->Owner()), kNoFlaws);
	player.TakePicture("hud-pause-buffs");
	player.Tap("ResumeBtn");

	// As with the other skills, the first tap selects and the second one uses it; the check in
	// between proves that nothing was spent yet.
	player.Tap("kRelationSkillBtnUnit");
	EXPECT_EQ(player.Battle().Picker().PickingAction(), eBattleAction::Skill_Relation);
	player.Tap("kRelationSkillBtnUnit");
	player.WaitForText(Text("CTbl_Guide_SubGroupName_106"));
	player.Wait(0.4f);
	player.TakePicture("hud-relation");
	player.WaitUntil([&] { return !player.Sees("kCutSceneShield"); }, "the blow");
	const auto area = [&](const Object& object) { return player.GetWorld().Get<UIEvents>().PixelsOf(*object.Find<Widget>()); };
	// The last ally card and the first relation icon are the two nearest neighbours, so comparing
	// their edges in pixels is enough to show that the rows do not overlap.
	const Rect lastCard = area(*FindObjects(player.GetWorld(), "kAllyHpBarList/Plate").back());
	EXPECT_GT(area(*FindObjects(player.GetWorld(), "kRelationIconList").front()).x, lastCard.Right());
	ASSERT_TRUE(player.WaitForTurn());
	player.Tap("LogBtn");
	player.WaitForText("Total Damage");
	player.Tap("QABattleLogPopup/CloseBtn");

	player.Tap("StatBtn");
	player.Tap("LoseBtn");
	player.WaitForText(Text("UI_Defeat"));
	player.Wait(1.2f);
	player.TakePicture("hud-defeat");
}

TEST(HudPictures, TheTowerCountsTurnsInsteadOfTime)
{
	HudPlayer player(kTowerFloor, 20);
	const BattleField& field = player.Battle().Model().Field();
	// The current turn still counts as available, hence the + 1: in turn 16 of 20 there are 5
	// left.
	EXPECT_EQ(player.Read("kLimitTurnLabel"), std::to_string(field.MaxTurn() - field.BattleTurn + 1));
	EXPECT_FALSE(player.Sees("kBattleTimeLb") || player.Sees("kWaveLb"));
	player.TakePicture("hud-tower");

	const FLocalizeString& texts = FLocalizeString::Instance();
	// Before the first turn the formula would give 21, so the result must be held at the maximum
	// of 20. The colour changes between 5 turns left, which is white, and 4, which is red.
	EXPECT_EQ(GetTurnLimitText(0, 20), texts.GetColoredText(eTextColor::Text_White, 20));
	EXPECT_EQ(GetTurnLimitText(16, 20), texts.GetColoredText(eTextColor::Text_White, 5));
	EXPECT_EQ(GetTurnLimitText(17, 20), texts.GetColoredText(eTextColor::Text_Red, 4));
}

TEST(HudPictures, RaidBossesShowRankOrLevel)
{
	for (const bool isTactics : { true, false })
	{
		BattlePlayer player;
		// The player is new in each pass, so the school is created again before the raid is
		// entered.
		Send_ReqSchoolCreate({}, "Bell", "BL", eLANGUAGE::ENG, {}, 0, "", "");
		player.Start(isTactics ? kTacticsStage : kRaidStage, { .level = 30, .skipsCutScenes = true });
		// By the seventh turn the boss must have lost enough for the percentage to leave 100.
		player.WaitUntil([&] { return player.Battle().Model().Field().BattleTurn >= 7; }, "some turns");
		EXPECT_EQ(player.Sees("kTacticsObj"), isTactics);
		EXPECT_EQ(player.Sees("kBossLevelObj"), !isTactics);
		EXPECT_NE(player.Read("kHPPercentLabel"), "100%");
		player.TakePicture(isTactics ? "hud-tactics" : "hud-raid");
	}
}

TEST(BattleHud, NobodyStandsBehindItInAnyWindow)
{
	BattlePlayer player;
	// One pupil and four are both tried, because the camera and the row of cards have to suit the
	// smallest and the largest of these teams.
	for (const std::vector<int>& team : { std::vector{ 7 }, { 7, 19, 18, 54 } })
	{
		player.Start(103001, { .team = team, .autoType = eBattleAutoType::NONE });
		BattleManager& battle = player.Battle();
		player.WaitUntil([&] { return battle.IsWaitingForChoice(); }, "a pupil's turn");
		for (BattleUnit* unit : battle.Units().ActiveUnitList())
		{
			// A buff on each unit makes the bars show their buffs too, so they are measured with
			// that extra part in place.
			unit->shown.BuffMgr.AddBuff({ .buffType = eBuffType::AtkUp, .buffTurn = 2 });
			unit->UpdateBuffHUD();
		}
		for (const auto& [width, height] : { std::pair{ 1280, 720 }, { 1024, 768 }, { 1680, 720 } })
		{
			player.Resize(width, height);
			const Object& hud = player.Screen<UIDravixPlayPopup>()->Owner();
			const float lines = static_cast<float>(hud.FindAbove<UIRoot>()->ActiveHeight());
			// The UI has a height in its own units and a width that follows the window's shape:
			// with 720 lines, a window of 1024 x 768 gives 960 x 720.
			const Vec2 screen(lines * static_cast<float>(width) / static_cast<float>(height), lines);
			// Turns a world point into units of the UI measured from the middle of the screen, to
			// match the bounds taken relative to the HUD. On 960 x 720 the viewport point (0.75,
			// 0.5) becomes (240, 0).
			const auto placeOf = [&](const Vec3& point) {
				return (Vec2(Camera::FindMain(player.GetWorld())->WorldToViewport(point)) - 0.5f) * screen;
			};
			// Measures the free area anew for each view: right of the turn order, above the ally
			// cards and within the window. Enemy bars must also end below the row of buttons.
			const auto expectAllInSight = [&](const std::string& view) {
				SCOPED_TRACE(Format("{0} x {1}, {2} pupils, {3}", width, height, team.size(), view));
				player.Wait(0.2f);
				const float turnList = Widget::BoundsOf(*player.Find("kTurnOrder"), hud).highest.x;
				const float teamBars = Widget::BoundsOf(*player.Find("kAllyHpBarList/Plate"), hud).highest.y;
				const float buttons = Widget::BoundsOf(*player.Find("kAutoBtn"), hud).lowest.y;
				// The search covers the whole world, so bars without an owner and those of pupils
				// have to be left out.
				for (const UIHpBar* bar : player.GetWorld().FindAll<UIHpBar>())
					if (bar->OwnerUnit() && !bar->OwnerUnit()->IsPlayer())
					{
						EXPECT_LT(Widget::BoundsOf(bar->Owner(), hud).highest.y, buttons) << bar->OwnerUnit()->Owner().Name();
					}
				for (const BattleUnit* unit : battle.Units().ActiveUnitList())
				{
					const Vec2 feet = placeOf(unit->Position()), head = placeOf(unit->Position() + kUp * 1.7f);
					// A figure that the camera hides may stand anywhere, so its position is not
					// judged.
					if (unit->IsOnLayer(eLayer::HideUnit))
						continue;
					EXPECT_GT(feet.x, turnList) << unit->Owner().Name();
					EXPECT_GT(feet.y, teamBars) << unit->Owner().Name();
					EXPECT_LT(feet.x, screen.x / 2) << unit->Owner().Name();
					EXPECT_LT(head.y, screen.y / 2) << unit->Owner().Name();
				}
			};
			for (BattleUnit* acting : battle.Units().AllyUnitList())
			{
				battle.View().SetCameraActionUnit(acting);
				expectAllInSight("behind the pupil at " + std::to_string(acting->PosIndex));
			}
			battle.View().SetViewType(eDravixViewType::TopView);
			expectAllInSight("from above");
			// Leaves the view from above again before the next window size, whose first checks
			// look from behind the pupils.
			battle.View().SetViewType(eDravixViewType::ActionView);
		}
		// The same player starts the next battle, so the window gets its size back and this battle
		// is ended first.
		player.Resize(1280, 720);
		battle.ForceBattleEnd();
		player.Wait(1);
	}
}

TEST(HudPictures, TheTallestBossStandsBelowItsBarAndTellsItsWeaknesses)
{
	BattlePlayer player;
	Send_ReqSchoolCreate({}, "Bell", "BL", eLANGUAGE::ENG, {}, 0, "", "");
	player.Start(kRaidStage, { .team = { 7, 19, 21, 4 }, .autoType = eBattleAutoType::NONE });
	BattleManager& battle = player.Battle();
	player.WaitUntil([&] { return battle.IsWaitingForChoice(); }, "a pupil's turn");
	const UnitList units = battle.Units().ActiveUnitList();
	// Dereferenced twice, from iterator to pointer to unit, which needs a boss among the active
	// units. The reference is used until the end of the test.
	BattleUnit& boss = **std::ranges::find_if(units, &BattleUnit::IsBoss);
	for (BattleUnit* ally : battle.Units().AllyUnitList())
	{
		battle.View().SetCameraActionUnit(ally);
		player.Wait(0.5f);
		player.TakePicture("hud-raid-from-" + std::to_string(ally->PosIndex));
		// The highest point of the boss comes from its own height, so the check follows the
		// figure. It must stay below 86% of the window's height from each pupil's camera.
		const Vec3 crown = boss.Position() + kUp * boss.UnitInfo()->Height;
		EXPECT_LT(Camera::FindMain(player.GetWorld())->WorldToViewport(crown).y, 0.86f) << ally->PosIndex;
		EXPECT_TRUE(boss.IsVisibleCursor());
		const Object& hud = player.Screen<UIDravixPlayPopup>()->Owner();
		EXPECT_LT(Widget::BoundsOf(*player.Find("DravixPlayPopup/kCursorRoot"), hud).highest.y,
			Widget::BoundsOf(*player.Find("kBossHpBar/Skills"), hud).lowest.y)
			<< "the bar covers the cursor";
	}

	EXPECT_TRUE(player.Sees("kBossHpBar/kWeakDebuffObj")) << "before anything wears it down";
	battle.SetAuto();
	player.WaitUntil([&] { return player.Read("kBossHpBar/kWeakDebuffLabel") != "0"; }, "a debuff that does");
	// SetAuto moves on to the next mode instead of taking one, so it is repeated until play by
	// hand returns. Without that, the wait for a choice could not be relied on.
	while (battle.AutoType() != eBattleAutoType::NONE)
		battle.SetAuto();
	player.WaitUntil([&] { return battle.IsWaitingForChoice(); }, "a pupil's turn");
	player.TakePicture("hud-weakened");
	player.Tap("kBossHpBar/kWeakDebuffObj");
	player.Wait(0.3f);
	EXPECT_TRUE(player.CanTap("kWeakDebuffToolTip/kWeakDebuffSlotList"));
	player.TakePicture("hud-weaknesses");
	player.Tap("PauseBtn");
	player.Tap("EnemyTab");
	player.Settle();
	player.TakePicture("hud-pause-boss");
	EXPECT_TRUE(player.SeesText(GetFighterName(boss.GetFighter())));
	player.Tap("ResumeBtn");

	Object& compact = *CreateWidget("Battle/Hud/RaidBossBar", player.Screen<UIDravixPlayPopup>()->Owner());
	compact.SetActive(true);
	compact.Find<UIHpBarRaidBoss>()->Init(boss, true);
	// The compact bar is set up for the same boss as the full one, so both have to show the same
	// level.
	EXPECT_EQ(player.Read("kRaidBossLvLabel"), player.Read("kBossLevelLabel"));
	player.TakePicture("hud-compact-raid-bar");
}

TEST(BattleHud, ASkillThatNobodyHasChosenIsNamed)
{
	BattlePlayer player;
	player.Start(102006, { .team = { 7, 21, 19, 2 }, .level = 34, .skipsCutScenes = true });
	BattleManager& battle = player.Battle();
	// Holds the one name that should appear next. A second skill triggered before the first is
	// seen overwrites it, which leaves the list of seen names too short and fails the comparison
	// at the end.
	std::string awaited;
	std::vector<std::string> named, triggered;
	// Listens for skills at the start of a turn and after an action, the moments when they fire
	// without a choice. Groups without hits, actors no longer active and joint attacks are left
	// out.
	battle.OnStep = [&](eBOCheckTimingType timing, const BattleStep& step) {
		if (timing != eBOCheckTimingType::eBOTiming_TurnStart && timing != eBOCheckTimingType::eBOTiming_ActionAfter)
			return;
		for (const AppliedGroup& group : step.groups)
			if (const BattleUnit* actor = battle.Units().GetActiveUnit(group.data.CurActionUnitID);
				actor && !group.hits.empty() && step.joinType == eJoinAttackType::NONE)
				if (const auto* skill = actor->GetFighter().GetUnitSkillParameter(group.data.BattleAction))
					triggered.push_back(awaited = WithoutBracketedTags(Text(skill->Skill_TableData->Name)));
	};
	// Runs alongside the fight. The exchange clears the awaited name on sight, so a banner that
	// stays for a while is counted once.
	player.FightToTheEnd([&] {
		if (!awaited.empty() && player.SeesText(awaited))
			named.push_back(std::exchange(awaited, {}));
	});
	// Two empty lists would be equal, so the comparison proves something only if at least one
	// skill was triggered.
	ASSERT_FALSE(triggered.empty());
	EXPECT_EQ(named, triggered);
}

TEST(HudPictures, ThePauseScreenShowsAFloorsRules)
{
	HudPlayer player(kRuledFloor, 20);
	player.WaitFor("PauseBtn");
	player.PressBack();
	player.Tap("kStageIntoBtn");
	player.WaitFor("TowerBattleInfoPopup");
	player.Settle();
	player.TakePicture("hud-floor-rules");
	// Closes the rules alone; the pause beneath must still be there for the next tap.
	player.PressBack();
	player.Tap("ResumeBtn");
	player.WaitUntilGone<UIGamePausePopup>();
	EXPECT_EQ(player.GetWorld().TimeScale(), 1);
}

TEST(HudPictures, ARevengeIsCelebratedButItsReplayIsLeftWithoutAQuestion)
{
	BattlePlayer player({ .account = Account::Seasoned(), .scene = "Lobby" });
	player.Start(kArena, { .level = 60, .skipsCutScenes = true, .isRevenge = true });
	player.WaitForText(Text("Hud_Revenge"));
	player.WaitForWhatFollows();
	const int score = player.Info().ArenaInfoData->Score;

	// The order of the finished fight is reused with the replay flag set, and Enter goes in
	// without a new Start that would prepare another fight.
	player.Info().BattleOrder.IsReplay = true;
	player.Enter();
	player.WaitUntil([&] { return player.CanTap("PauseBtn") && player.Battle().CurrentUnit(); }, "the first turn");
	EXPECT_TRUE(player.Sees("kReplaySprRoot"));
	EXPECT_FALSE(player.Sees("kAutoBtn"));
	player.TakePicture("hud-replay");
	player.Tap("PauseBtn");
	// No confirmation is tapped here, unlike in an ordinary battle: a replay has nothing to lose,
	// so the button must lead straight back to the arena.
	player.Tap("LeaveBtn");
	player.WaitFor("ArenaPopup");
	EXPECT_EQ(player.GetWorld().TimeScale(), 1);
	EXPECT_EQ(player.Info().ArenaInfoData->Score, score);
}

TEST(HudPictures, TheCutInPassesAndTheWhiteOutStays)
{
	HudPlayer player;
	player.Hud().ShowFaceSkillEffect(
		player.Battle().CurrentUnit()->GetFighter().SkillParList[0].Skill_TableData->Icon.Str() + ".png");
	player.Wait(0.3f);
	const Widget& face = *player.Find("kFaceTex")->Find<Widget>();
	EXPECT_GT(face.FinalAlpha(), 0.5f);
	player.TakePicture("hud-cut-in");
	player.Wait(2);
	EXPECT_EQ(face.FinalAlpha(), 0);

	int calls = 0;
	// The two durations add up to 1.5 seconds. The callback must therefore be missing after 1.3
	// seconds and have come exactly once after 2.3, while the white itself stays.
	player.Hud().ScreenEffect().ShowWhiteScreen(0.5f, 1, [&] { calls++; });
	player.Wait(1.3f);
	EXPECT_EQ(calls, 0);
	player.Wait(1);
	EXPECT_EQ(calls, 1);
	EXPECT_EQ(player.Find("kWhiteTex")->Find<Widget>()->FinalAlpha(), 1);
}

TEST(BattleHud, TheGuideCallsBackOnce)
{
	HudPlayer player;
	int calls = 0;
	player.Open<UIDravixPlayGuidePopup>([&](auto& guide) { guide.SetData([&] { calls++; }); });
	player.Wait(0.5f);
	// The back key must not trigger the callback; the button below does, and the count shows that
	// closing does not call it a second time.
	player.PressBack();
	EXPECT_EQ(calls, 0);
	player.Tap("DravixPlayGuidePopup/CloseBtn");
	player.WaitUntilGone<UIDravixPlayGuidePopup>();
	EXPECT_EQ(calls, 1);
	EXPECT_TRUE(player.Battle().IsWaitingForChoice());
}

TEST(BattleHud, NamesTheSkillThatBringsATeamForward)
{
	BattlePlayer player;
	player.Start(102003, { .team = { 18, 7 }, .autoType = eBattleAutoType::NONE });
	// The wait is the whole check: the test passes as soon as the name is in sight.
	player.WaitForText(Text("Skill_1804_Name"));
}

TEST(FloatingTexts, ComeFromAFixedPoolAndTakeTurns)
{
	using enum eBattleActionType;
	using Texts = std::vector<std::string>;
	HudPlayer player;
	// Lets texts from the opening of the battle fade, as the comparisons below expect no others.
	player.Wait(2);
	HUDResMgr& texts = HUDResMgr::Instance();
	BattleUnit& unit = player.Enemy(0);

	// Gains get a plus sign and a thousands separator, a loss keeps its minus and zero has no
	// sign. For an evaded blow the word replaces the number, so the 70 must not appear.
	const std::tuple<int, eBattleActionType, std::string> cases[] = { { 1234, Recovery, "+1,234" }, { -50, Recovery, "-50" },
		{ 0, Recovery, "0" }, { 70, DamageEVD, Text("BattleAction_DamageEVD") } };
	for (const auto& [value, kind, text] : cases)
	{
		texts.ShowDamage(unit, value, kind);
		player.Step();
		EXPECT_EQ(player.Floating(), Texts{ text });
		// Longer than a text lives, so the next case finds the place empty.
		player.Wait(1.1f);
	}

	// With the last argument true, blows on the same unit are added up in one text: 100 and 50
	// give a single "150".
	texts.ShowDamage(unit, 100, Damage, true);
	texts.ShowDamage(unit, 50, Damage, true);
	player.Step();
	EXPECT_EQ(player.Floating(), Texts{ "150" });
	texts.HideAll();
	player.Wait(1.1f);
	player.Battle().View().SetSkillCutScene(true);
	texts.ShowDamage(unit, 100, Damage);
	texts.ShowBuffTextEffect(unit, eBuffType::Poison);
	// The scene ends before the step, so the check also shows that texts asked for during it are
	// dropped and not kept for later.
	player.Battle().View().SetSkillCutScene(false);
	player.Step();
	EXPECT_EQ(player.Floating(), Texts{}) << "A cut-scene has no texts.";

	// Forty requests in one frame exceed the pool, which shows 25 and must take the rest without
	// growing.
	for (int i = 0; i < 40; i++)
		texts.ShowDamage(unit, 1, Damage);
	player.Step();
	EXPECT_EQ(player.Floating().size(), 25U);
	player.Wait(1.1f);

	// Buff texts on one unit appear one after another: after 0.35 seconds two of the three are
	// out. HideAll must clear the one still waiting as well as those in sight.
	for (int i = 0; i < 3; i++)
		texts.ShowBuffTextEffect(unit, eBuffType::Poison);
	player.Wait(0.35f);
	EXPECT_EQ(player.Floating().size(), 2U);
	texts.HideAll();
	player.Wait(0.35f);
	EXPECT_EQ(player.Floating(), Texts{}) << "A text that was waiting has come after all.";

	BattleUnit& ally = *player.Battle().CurrentUnit();
	texts.ShowBuffTextEffect(ally, eBuffType::AtkUp);
	// The ally is hidden after the text was asked for, so hiding has to affect texts that already
	// exist.
	ally.SetUnitLayer(eLayer::HideUnit);
	player.Step();
	EXPECT_EQ(player.Floating(), Texts{}) << "A text floats over an ally whom the camera hides.";
}

TEST(HpBars, PercentNeverLiesAboutFullOrDead)
{
	// Near the ends the rounding is uneven: 999 of 1000 gives 99 because the unit is not unhurt,
	// and 1 of 1000 gives 1 because it still lives. Negative HP counts as 0. In the last case, HP
	// times 100 would not fit into 32 bits.
	const std::array<int, 3> cases[] = { { 1000, 1000, 100 }, { 999, 1000, 99 }, { 800, 1000, 80 }, { 1, 1000, 1 },
		{ 0, 1000, 0 }, { -30, 1000, 0 }, { 1'500'000'000, 2'000'000'000, 75 } };
	for (const auto& [hp, maxHp, percent] : cases)
	{
		EXPECT_EQ(GetHpPercent(hp, maxHp), percent) << hp;
	}
}

TEST(SkillBanner, DropsTagsFromNames)
{
	// Just the bracketed part goes, so the space after it stays.
	EXPECT_EQ(WithoutBracketedTags("[EX] Slash"), " Slash");
	// Several tags are removed from one name, but a bracket that is never closed is ordinary text
	// and remains.
	EXPECT_EQ(WithoutBracketedTags("[FF0000]Red[-] sky [open"), "Red sky [open");
}
