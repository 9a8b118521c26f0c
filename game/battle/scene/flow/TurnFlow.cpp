/*
 * Runs the turns of a battle as coroutines: TurnStart shows what the start of a turn brings and
 * hands over the choice, Commit starts PlayAction, and TurnEnd leads to the next turn, the next
 * round or the result. In each phase the model computes first and yields a BattleStep that is
 * played back afterwards, so the figures lag behind the rules and have to be waited for.
 * _isCanAuto opens the choice late in TurnStart, and Commit closes it. Where a step is moved into
 * its playback, whatever is needed later must be read from it beforehand.
 */
#include "game/battle/scene/flow/TurnFlow.h"

#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/flow/BattleTutorial.h"
#include "game/battle/scene/flow/Perform.h"
#include "game/battle/scene/units/BossUnit.h"
#include "game/battle/scene/units/UnitAction.h"
#include "game/battle/scene/widgets/HUDResMgr.h"
#include "game/rules/BattleRules.h"
#include "game/state/GameInfo.h"

using enum eBOCheckTimingType;

static constexpr float kAlmostOver = 0.9f; // of a clip
static constexpr float kGathered = 0.45f;  // of a turn start's clip: the rest plays on while the player chooses
static constexpr float kHurry = 1.6f;
static constexpr float kLandingFrames = 8;
static constexpr float kRecovery = 0.8f; // until the next round's wipe

static bool IsInPlace(const BattleUnit* unit)
{
	// The dead count as in place; otherwise a wait for everybody could hang on a body.
	return unit->IsDead() || (!unit->Action().IsAway() && !unit->UnitResCtrl().IsPlayMoveEvt());
}

/// Somebody whom a blow has thrown down needs a second or two to get up.
static bool IsGettingUp(const BattleUnit& unit)
{
	using enum eAnimation;
	static constexpr eAnimation kThrows[] = { KnockBack, Down, AirBorne };
	return !IsInPlace(&unit) || std::ranges::count(kThrows, unit.CurrentAni()) > 0;
}

/// Plays the current clip faster for as long as somebody waits for it.
class Hurry
{
public:
	explicit Hurry(AniEvent& animation) : _animation(&animation) { animation.SetAniSpeed(kHurry); }
	// Sets the speed to 1, not to what it was before, whichever way the coroutine leaves the
	// scope.
	~Hurry()
	{
		if (_animation)
			_animation->SetAniSpeed(1);
	}
	Hurry(const Hurry&) = delete;
	Hurry& operator=(const Hurry&) = delete;

private:
	Ref<AniEvent> _animation;
};

/// Lets a flinch or the like play out. Whoever lies on the ground gets up in a hurry.
static Task ComeToRest(BattleUnit& unit)
{
	AniEvent* animation = unit.GetAniEvent();
	co_await Until([&] { return IsInPlace(&unit); });
	if (animation == nullptr || unit.IsDead() || unit.IsActing() || unit.CurrentAni() == unit.GetIdleAnim())
		co_return;
	const Hurry hurry(*animation);
	co_await Until([&] {
		// A clip of 2 seconds is let go at 1.8, which at 1.6 times the speed takes about 1.1
		// seconds from its beginning. Reaching idle or having no clip ends the wait earlier.
		return unit.CurrentAni() == unit.GetIdleAnim() || !animation->curAniClip() || animation->normalizedTime() >= kAlmostOver;
	});
	unit.PlayIdleAni();
}

static void ResumeAnimations(const BattleRoster& units)
{
	for (const BattleUnit* unit : units.ActiveUnitList())
		if (AniEvent* animation = unit->GetAniEvent())
			animation->Resume();
}

/// The rest after a round does nothing for the unhurt.
static bool ChangesAnybody(const BattleStep& step)
{
	const auto changes = [](const AppliedRecord& applied) {
		// A recovery from 500 to 500 HP counts as nothing, one from 450 to 500 as a change. A
		// record of any other type counts, whatever its HP.
		return applied.record.ActionType != eBattleActionType::Recovery || applied.record.BeforeHP() != applied.record.AfterHP();
	};
	return std::ranges::any_of(step.groups, [&](const AppliedGroup& group) {
		return std::ranges::any_of(group.before, changes) || std::ranges::any_of(group.hits, changes) ||
			std::ranges::any_of(group.after, changes);
	});
}

// TurnStart ---------------------------------------------------------------------------------------------------------------

Task TurnFlow::TurnStart()
{
	// Until this is true again, IsWaitingForChoice gives false and the action buttons do nothing.
	_isCanAuto = false;
	if (BattleTutorial::Find() && BattleTutorial::Find()->TakesTurnStart())
		co_return;
	BattleModel& model = *_battle._model;
	BattleStep step = _battle.Report(eBOTiming_TurnStart, model.TurnStart());
	const bool isCutShort = step.endFlag != eBattleEndFlag::NONE;
	// Both numbers are one less than the model's: position 3 in a list of 10 shows as 2 of 9. The
	// cast comes before the subtraction, so an empty list gives -1 and not a huge unsigned value.
	if (_battle.IsRePlay())
		BattleHud::Tell(&BattleHud::SetReplayCnt, model.ReplayPosition() - 1,
			static_cast<int>(model.BattleReplayData().listBattleActionData.size()) - 1);

	BattleUnit* unit = _battle.CurrentUnit();
	double start = _battle.GetWorld().GameTime();
	if (unit != nullptr)
	{
		const bool hasOnlyRecords = step.groups.size() == 1 && !step.groups.front().before.empty();
		PresentTurn(*unit);
		co_await Perform(ShowTurnStartRecords(*unit, step), "a turn's start");
		// Without the new start, PlayTurnStartAni could find its delay already used up and skip
		// it.
		if (hasOnlyRecords && !IsAsked(*unit))
			start = _battle.GetWorld().GameTime(); // the player reads them before the next blow
	}
	else // a replay does not know who passed
	{
		_battle.Playback().ShowStep(step);
		co_await NextFrame();
	}
	_battle.Units().SyncAll();
	ShowCounters();

	if (isCutShort)
	{
		// The model still goes through its ActionAfter phase, though no action was chosen, and the
		// turn moves on to TurnEnd without a choice.
		co_await Perform(_battle.Playback().WaitForTheFallen(), "a death");
		co_await _battle.Playback().BO_Action_After(_battle.Report(eBOTiming_ActionAfter, model.UnitActionAfter()));
		co_return _battle.SetQuestState(eBattleState::TurnEnd);
	}
	if (unit != nullptr && !unit->IsDead() && (unit->IsPlayer() || !model.Field().IsPreview()))
		co_await PlayTurnStartAni(*unit, start);
	// Has to come before HandOver, or a press on the buttons it shows would be ignored.
	_isCanAuto = true;
	CheckRelationSkillSlotUI();
	if (!BattleTutorial::Find() || !BattleTutorial::Find()->TakesChoice())
		HandOver();
}

void TurnFlow::PresentTurn(BattleUnit& unit) const
{
	// This can run twice in one turn, because ShowTurnStartRecords calls it again after triggered
	// actions; whatever is added here must bear repeating.
	BattleView& view = _battle.View();
	unit.shown.CurrentSpd = 0;
	if (IsInPlace(&unit))
		unit.UnitResCtrl().Clear();
	view.VisibleLight(eBattleLightType::Unit);
	view.SetVisibleHPHUD(true, eCompareType::NotEqual, eBattleUnitType::Player);
	AimCamera(unit);
	for (const BattleUnit* other : _battle.Units().ActiveUnitList())
		if (other->IsDead() && !other->IsPlayer())
			other->VisibleHpBar(false); // it may still be falling
	_battle.Units().SetTurnOrder(true);
	CheckRelationSkillSlotUI();
	BattleHud::Tell(&BattleHud::HideTotalDmg);
	BattleHud::Tell(&BattleHud::VisibleTopBtns, true); // a revival may have followed a final blow
	if (!_battle.IsRePlay())                           // whose gauges stand still: it does not know who comes next
		BattleHud::Tell(&BattleHud::ShowTurnOrder);
	BattleHud::Tell(&BattleHud::AutoTurnOrderDesc, _battle.AutoType() != eBattleAutoType::NONE);
}

void TurnFlow::AimCamera(BattleUnit& unit) const
{
	BattleView& view = _battle.View();
	DravixCamera& rig = view.Rig();
	rig.TempViewType = eDravixViewType::NONE;
	rig.SetFollowBone(nullptr);
	view.EndSkillPaths();
	rig.SetSkillPath(false);
	// Read before the reset, because the camera below depends on it: on an enemy's turn a newly
	// chosen view replaces the look round, while a player's unit gets the camera either way.
	const bool isNewView = rig.ReserveViewType != eDravixViewType::NONE;
	if (isNewView)
		rig.ResetReserveViewType();
	if (unit.IsPlayer())
		view.SetCameraActionUnit(&unit);
	else if (isNewView) // the player sees at once what he has chosen
		view.SetCameraActionUnit(view.DisplayUnit());
	else
		view.PlaySkillCameraEffect(unit, { eSkillCameraType::LOOK_ROUND });
	BattleHud::Tell(&BattleHud::SetCamEffectIcon);
}

void TurnFlow::CheckRelationSkillSlotUI() const
{
	BattleUnit* unit = _battle.CurrentUnit();
	if (unit == nullptr || !unit->IsPlayer())
		return;
	const bool hasRelation = unit->GetFighter().RelationTableID > 0;
	BattleHud::Tell(&BattleHud::SetRelationSkillBtnUnit, hasRelation, unit->shown.RelationGauge, hasRelation ? unit : nullptr);
}

void TurnFlow::ShowCounters() const
{
	const BattleField& field = _battle.Model().Field();
	if (field.BattleType == eBattleType::QUEST_ARENA_TOWER)
		BattleHud::Tell(&BattleHud::SetArenaTowerTurnLimit, field.BattleTurn, field.MaxTurn());
	const auto boss = std::ranges::find_if(field.ActiveUnitList, &Fighter::IsBoss);
	// This mode shows the boss's own turn count, not the field's, and nothing if no boss is found.
	if (field.BattleType == eBattleType::QUEST_TACTICS_ANALYSIS && boss != field.ActiveUnitList.end())
		BattleHud::Tell(&BattleHud::SetTacticsTurn, (*boss)->Turn, field.MaxTurn());
}

bool TurnFlow::IsAsked(const BattleUnit& unit) const
{
	return unit.IsPlayer() && _battle.AutoType() == eBattleAutoType::NONE && !_battle.IsRePlay();
}

Task TurnFlow::ShowTurnStartRecords(BattleUnit& unit, BattleStep step) const
{
	const bool hasActions = step.groups.size() > 1;
	// When this holds, both calls to ComeToRest are left out. Triggered actions need the unit at
	// rest first, so they rule it out.
	const bool getsUp = IsGettingUp(unit) && IsAsked(unit) && !hasActions; // while the player chooses
	if (!getsUp)
		co_await ComeToRest(unit);
	const bool isCutShort = step.endFlag != eBattleEndFlag::NONE;
	const bool hasRecords = co_await _battle.Playback().PlayStart(std::move(step));
	if (!hasRecords)
		co_return;
	if (hasActions && !unit.IsDead())
		PresentTurn(unit); // who was triggered has taken the camera along
	if (isCutShort)        // or the turn's start leaves time enough to read them
		co_await Seconds(GetBattleConfig().NEXT_TURN_DELAY);
	if (!getsUp)
		co_await ComeToRest(unit);
}

Task TurnFlow::PlayTurnStartAni(BattleUnit& unit, double start) const
{
	if (_battle.View().IsSkillCameraEffect())
		for (const BattleUnit* other : _battle.Units().ActiveUnitList())
			if (!other->IsDead() && IsInPlace(other))
				other->LookAtOpponents();
	ResumeAnimations(_battle.Units());
	float wait = GetBattleConfig().NEXT_TURN_DELAY;
	if (!IsAsked(unit) && _battle.GetWorld().GameTime() > start + wait)
		co_return; // whoever has only just recovered from a blow strikes back at once
	if (!IsGettingUp(unit) && !IsUnitNotControl(unit.shown.BuffMgr) && unit.HasAni(eAnimation::TurnStart))
	{
		unit.PlayAniEndAni(
			eAnimation::TurnStart, unit.HasAni(eAnimation::BattleIdle) ? eAnimation::BattleIdle : eAnimation::Idle01);
		// A share of the clip replaces the usual delay: a clip of 2 seconds gives a wait of 0.9.
		wait = unit.GetAniEvent()->GetAniLength(eAnimation::TurnStart) * kGathered;
	}
	// The player's wait counts from `start`: with start at 10, a wait of 0.9 and the clock at
	// 10.6, 0.3 seconds are left. Other turns wait the full time from now.
	if (IsAsked(unit))
		co_await Until([&] { return _battle.GetWorld().GameTime() >= start + wait; }); // a flinch has taken its share
	else
		co_await Seconds(wait);
}

// The choice --------------------------------------------------------------------------------------------------------------

bool TurnFlow::IsWaitingForChoice() const { return _isCanAuto && _battle.GetQuestState() == eBattleState::TurnStart; }

void TurnFlow::HandOver()
{
	const BattleUnit* focus = _battle.Picker().FocusTarget();
	// Without a HUD there are no buttons to press, so the model is asked to choose as in full
	// automatic play. Below, an id of 0 stands for no focus.
	const eBattleAutoType autoType = BattleHud::Find() ? _battle.AutoType() : eBattleAutoType::FULL;
	const TurnChoice choice = _battle._model->Choose(autoType, focus != nullptr ? focus->BattleUnitID : 0);
	// A choice made by the model drops whatever the player had begun to pick.
	if (choice.kind != eTurnChoice::Ask)
		_battle.Picker().PickUpSelectEnded();
	switch (choice.kind)
	{
	case eTurnChoice::Act:
		return Commit(choice.action, *_battle.CurrentUnit(), choice.pickId);
	case eTurnChoice::Pass:
		return _battle.SetQuestState(eBattleState::TurnEnd);
	case eTurnChoice::Won:
		return _battle.WinLoseCheck(true);
	case eTurnChoice::Ask:
		return BattleHud::Tell(&BattleHud::OnVisibleActionBtnList, true, _battle.CurrentUnit());
	}
}

// Action ------------------------------------------------------------------------------------------------------------------

void TurnFlow::Commit(eBattleAction action, BattleUnit& unit, int64_t pickId)
{
	// A second choice in the same turn is dropped. The state changes below before the coroutine is
	// started, so a later call finds Action here; the model's committed action is a further bar.
	const bool hasCommitted = _battle.GetQuestState() == eBattleState::Action;
	if (_battle.IsGameEnded() || hasCommitted || _battle.Model().CommittedAction() != eBattleAction::NONE)
		return;
	_isCanAuto = false;
	_battle.SetQuestState(eBattleState::Action);
	_battle.Run(PlayAction(action, unit, pickId));
}

Task TurnFlow::PlayAction(eBattleAction action, BattleUnit& unit, int64_t pickId) const
{
	BattleModel& model = *_battle._model;
	// No action starts while somebody living is still away or being moved.
	co_await Perform(EveryoneInPlace(), "the way back");
	unit.UnitResCtrl().Clear(); // it may still be gathering strength
	// Each Report takes the model through one phase, and the next phase waits until that one has
	// been played. The three must keep this order, or the figures would show results before their
	// cause.
	BattleStep before = _battle.Report(eBOTiming_ActionBefore, model.UnitActionBefore(action, pickId, unit.BattleUnitID));
	// The model may have put the basic attack in the place of a locked skill.
	if (unit.GetFighter().GetUnitSkillParameter(model.CommittedAction()))
		BattleHud::Tell(&BattleHud::ShowSkillNameUnit, unit, model.CommittedAction());
	ActionPlayback& playback = _battle.Playback();
	co_await playback.BO_Action_Before(std::move(before));
	co_await playback.BO_Action(_battle.Report(eBOTiming_Action, model.UnitAction()));
	co_await playback.BO_Action_After(_battle.Report(eBOTiming_ActionAfter, model.UnitActionAfter()));
	_battle.SetQuestState(eBattleState::TurnEnd);
}

// TurnEnd -----------------------------------------------------------------------------------------------------------------

Task TurnFlow::TurnEnd()
{
	using enum eBattleEndFlag;
	BattleStep step = _battle.Report(eBOTiming_TurnEnded, _battle._model->TurnEnd());
	const eBattleEndFlag flag = step.endFlag;
	const bool isRoundOver = flag == NextRound || flag == BattleWin || flag == BattleLose;
	BossUnit* boss = _battle.Units().FindBoss();
	// A boss for whom HasDie is false, or who is dead when the battle is lost, takes the ordinary
	// path through WaitForTheFallen.
	const bool isBossFalling = boss != nullptr && boss->IsDead() && boss->HasDie() && (flag == NextRound || flag == BattleWin);
	if (isBossFalling || flag == BattleLose || step.isTurnLimit)
		co_await Perform(_battle.Playback().EveryoneBack(), "the way back");
	// The turn limit leads straight to the result: the step's records are not shown, and any flag
	// but BattleWin is passed on as false.
	if (step.isTurnLimit)
		co_return _battle.WinLoseCheck(flag == BattleWin);
	// In live play NONE simply leads to the next turn; in a replay it ends in Abort.
	if (flag == NONE && _battle.IsRePlay())
		co_return _battle.Abort("Battle_ReplayBroken_Desc");

	if (!isRoundOver)
	{
		// PlayTurnStartAni may have left the unit in BattleIdle, which would otherwise go on after
		// its turn.
		if (BattleUnit* unit = _battle.CurrentUnit(); unit != nullptr && unit->CurrentAni() == eAnimation::BattleIdle)
			unit->PlayIdleAni();
		_battle.Playback().ShowStep(std::move(step));
		co_await Perform(UNIT_TurnEnded(), "a turn's end");
		co_return _battle.SetQuestState(eBattleState::TurnStart);
	}

	_battle.Units().SetTurnOrder(false);
	if (isBossFalling)
		co_await Perform(PlayBossDeath(*boss, flag == BattleWin), "the boss's death");
	else
	{
		co_await Perform(UNIT_TurnEnded(), "a turn's end");
		co_await Perform(_battle.Playback().WaitForTheFallen(), "a death");
	}
	// A finished battle leaves here with the step unshown; only a next round goes on to the
	// recovery.
	if (flag != NextRound)
		co_return _battle.WinLoseCheck(flag == BattleWin);
	// Must be asked before the step is moved. An unhurt team skips the camera shot and the 0.8
	// seconds of ShowRecovery, but its step is still shown.
	if (ChangesAnybody(step))
		co_await Perform(ShowRecovery(std::move(step)), "the survivors' recovery");
	else
		_battle.Playback().ShowStep(std::move(step));
	_battle.SetQuestState(eBattleState::NextRound);
}

/// Nobody is left to look at but the team, from where its enemies stood.
Task TurnFlow::ShowRecovery(BattleStep step) const
{
	// The last living ally in the list carries the camera shot; if nobody lives, the shot is left
	// out and the step is shown all the same.
	BattleUnit* survivor = nullptr;
	for (BattleUnit* ally : _battle.Units().AllyUnitList())
		if (!ally->IsDead())
		{
			ally->Action().EndBackMove();
			survivor = ally;
		}
	if (survivor != nullptr)
		_battle.View().PlaySkillCameraEffect(*survivor, { eSkillCameraType::LOOK_FRONT_CENTER });
	co_await NextFrame(); // the numbers look for room in the new picture
	_battle.Playback().ShowStep(std::move(step));
	co_await Seconds(kRecovery);
}

Task TurnFlow::UNIT_TurnEnded() const
{
	if (_battle.View().IsCameraEffect())
		co_await Until([this] { return !_battle.View().IsCameraEffect(); });
	const UnitList units = _battle.Units().ActiveUnitList();
	ResumeAnimations(_battle.Units());
	for (const BattleUnit* unit : units)
	{
		// The dead stay as they are, and a move event that is still running is left to finish by
		// itself.
		UnitActionResponseCtrl& reaction = unit->UnitResCtrl();
		if (unit->IsDead() || reaction.IsPlayMoveEvt())
			continue;
		// Being airborne is tested first, so a unit in both states lands over 8 frames and its
		// knockback isn't ended separately.
		if (reaction.IsAirBorne())
			reaction.EndAirBorne(kLandingFrames, eAnimation::AirBorneEnd, eAnimation::Idle01);
		else if (reaction.isKnockBack())
			reaction.EndKnockBack(0, eAnimation::KnockBackEnd, eAnimation::Idle01);
	}
	co_await Seconds(GetBattleConfig().NEXT_TURN_DELAY);
}

Task TurnFlow::EveryoneInPlace() const
{
	// The roster is read anew at each check, so the wait follows units that join or leave it
	// meanwhile.
	co_await Until([this] { return std::ranges::all_of(_battle.Units().ActiveUnitList(), IsInPlace); });
}

Task TurnFlow::PlayBossDeath(BossUnit& boss, bool endsBattle) const
{
	_battle.View().StopCameraEffect();
	_battle.View().VisibleLight(eBattleLightType::Unit);
	_battle.View().ShowAllUnit();
	HUDResMgr::Instance().Show(false);
	BattleHud::Tell(&BattleHud::HideTotalDmg);
	if (endsBattle)
		BattleHud::Tell(&BattleHud::SetGameEndUI);
	else
		BattleHud::Tell(&BattleHud::PlayCutScene, true);
	co_await boss.PlayDie();
	boss.HideDie();
	// After the last fight the HUD stays hidden. Before a next round the code below has to undo
	// both Show(false) and PlayCutScene, or the round would begin without its HUD.
	if (endsBattle)
		co_return;
	if (boss.IsActive())
		boss.PlayDead();
	HUDResMgr::Instance().Show(true);
	BattleHud::Tell(&BattleHud::PlayCutScene, false);
}
