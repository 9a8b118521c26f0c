/*
 * Carries a battle from one round into the next. NextRound plays the transition, advances the
 * model, readies the units and sets the state RoundDirection. RoundDirection stages the opening,
 * with a boss's intro or a camera path, then calls RoundDirectionEnded to settle the units and
 * StartRound to run the model's start effects and set the state TurnStart. The pieces that are
 * only shown go through Perform, so a failing one delays the round but does not stop it. The
 * temporary top view, the lights and the hidden enemies are shared state that the opening changes
 * on its way, so its steps depend on their order.
 */
#include "game/battle/scene/flow/RoundFlow.h"

#include "game/base/FLocalizeString.h"
#include "game/battle/scene/effects/EffectManager.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/flow/BattleTutorial.h"
#include "game/battle/scene/flow/Bystanders.h"
#include "game/battle/scene/flow/Perform.h"
#include "game/battle/scene/level/DravixBackground.h"
#include "game/battle/scene/level/StageLevel.h"
#include "game/battle/scene/units/BossUnit.h"
#include "game/battle/scene/units/UnitMotion.h"
#include "game/battle/scene/widgets/HUDResMgr.h"
#include "game/rules/BattleRules.h"
#include "game/screens/CommonUIManager.h"
#include "game/services/SoundManager.h"
#include "game/state/GameInfo.h"

using enum eBattleUnitType;

static constexpr float kRunInDistance = 5;
static constexpr float kExtraPathSeconds = 0.5f;

static Task Together(std::vector<Task> tasks) { co_await All(std::move(tasks)); }

// NextRound ---------------------------------------------------------------------------------------------------------------

Task RoundFlow::NextRound()
{
	const int round = _battle.Model().Field().CurRoundIdx;
	// The index counts from zero: with a last round of 3, index 3 throws and the message names
	// round 4.
	if (round >= _battle.GetLastRound())
		throw std::runtime_error("The battle has no round " + std::to_string(round + 1) + ".");
	if (_battle.IsRePlay())
		BattleHud::Tell(&BattleHud::VisibleReplayRoot, true);
	BattleHud::Tell(&BattleHud::OnVisibleActionBtnList, false, nullptr);
	BattleHud::Tell(&BattleHud::HideTurnOrder, false);
	BattleHud::Tell(&BattleHud::AutoTurnOrderDesc, false); // it is nobody's turn while a round opens

	const std::vector<int>& transitions = _battle.Level().NextRoundEffectIdxArr;
	// Entry 0 belongs to the change into the second round, so round 1 reads transitions[0]. With
	// two entries, round 3 gets no effect, no wait and no background update.
	if (round > 0 && round <= std::ssize(transitions))
	{
		BattleHud::Tell(&BattleHud::ShowNextRoundEffect, transitions[static_cast<size_t>(round - 1)]);
		co_await Seconds(GetBattleConfig().NextRoundEffectDiffVal);
		if (const DravixBackground* background = _battle.BackGroundObj())
			background->UpdateRoundObject(round);
	}
	// Set after the transition's wait, so the battle keeps the old index while the effect plays.
	_battle._curRoundIdx = round;
	BringInWave();
	_battle.SetQuestState(eBattleState::RoundDirection);
}

void RoundFlow::BringInWave() const
{
	// The model moves on first, because the loop reads from each fighter whether it takes part in
	// the new round.
	_battle._model->NextRound();
	for (BattleUnit* unit : _battle.Units().All())
	{
		if (!unit->GetFighter().IsActive())
		{
			unit->BattleEnd();
			unit->SetActive(false);
			continue;
		}
		if (unit->IsPlayer())
		{
			unit->HideAllBuffEffect();
			EffectManager::Instance().VisibleBuffEffect(*unit, false); // a recovery's light would stay where he stood
		}
		else
			unit->Reborn();
		unit->SyncStatus();
	}
}

// RoundDirection ----------------------------------------------------------------------------------------------------------

/// Holds the input block until it is cancelled, but not during a pause. One that was asked for just before the round opened
/// stops the intro's clock, and only a tap on its popup ends it.
static Task BlockUnlessPaused(const BattleSpeed& speed)
{
	// Dropping this handle releases the block. It is taken again in the first frame after a pause.
	std::shared_ptr<void> block;
	for (;;)
	{
		if (speed.IsPaused())
			block.reset();
		else if (!block)
			block = CommonUIManager::Instance().HoldBlock();
		co_await NextFrame();
	}
}

/// Takes the other enemies out of the picture for a while: its edge would cut them.
class AloneOnStage
{
public:
	AloneOnStage(const BattleUnit& boss, const std::vector<BattleUnit*>& units)
	{
		for (BattleUnit* unit : units)
			if (unit != &boss && !unit->IsPlayer())
			{
				SetVisible(*unit, false);
				_others.emplace_back(unit);
			}
	}
	~AloneOnStage()
	{
		for (const Ref<BattleUnit>& unit : _others)
			if (unit)
				SetVisible(*unit, true);
	}
	// The end of a copy would show the enemies while the original still wants them hidden.
	AloneOnStage(const AloneOnStage&) = delete;
	AloneOnStage& operator=(const AloneOnStage&) = delete;

private:
	std::vector<Ref<BattleUnit>> _others;
};

Task RoundFlow::RoundDirection()
{
	BattleView& view = _battle.View();
	if (_battle.BattleType() != eBattleType::QUEST_ARENA_TOWER)
		BattleHud::Tell(&BattleHud::SetWaveLabel, _battle.Layout(), _battle.GetLastRound());
	if (_battle.GetCurrentRoundIndex() == 0)
		PlayStageBGM();
	// The path is seen in the top view, with its own field of view, whichever view the player has chosen.
	view.StopCameraEffect();
	view.Rig().TempViewType = eDravixViewType::TopView;
	view.Rig().SetCameraTween(false);
	view.ShowAllUnit();
	view.VisibleLight(eBattleLightType::Unit); // the last round may have ended in a close-up
	view.RotateMainLight(nullptr);
	view.SetVisibleHPHUD(false, eCompareType::NotEqual, Player);
	DravixBackground* background = _battle.BackGroundObj();
	if (background != nullptr)
		background->ActiveGameStartObjectList();

	TaskSlot blocking; // no button is pressed behind an intro
	blocking.Start(BlockUnlessPaused(_battle.Speed()));
	// Allies are placed here, before any intro; their entries are awaited further down, together
	// with the camera path.
	std::vector<Task> entries = PlaceAllies();
	BossUnit* boss = _battle.Units().FindBoss();
	// Perform returns nothing, so the result comes back through this reference. If the intro fails
	// or overruns, it stays false and the round opens with the camera path instead.
	bool hadIntro = false;
	// Optional, so that the others can return at two moments: at once if no intro was played,
	// otherwise only after the background's effects and HideIntro.
	std::optional<AloneOnStage> alone;
	if (boss != nullptr)
	{
		alone.emplace(*boss, _battle.Units().All());
		co_await Perform(PlayBossIntro(*boss, hadIntro), "the boss's intro");
		if (!hadIntro)
			alone.reset();
	}
	_battle.Speed().RefeshTimeScale(); // an intro runs at its own pace, also one that has failed
	if (background != nullptr)
		co_await Perform(background->PlayRoundEffects(_battle.Layout()), "the background's round effect");
	if (boss != nullptr)
		boss->HideIntro();
	alone.reset();
	view.RotateMainLight(nullptr);
	view.VisibleLight(eBattleLightType::Unit);
	if (hadIntro)
		CutToActionView();
	else
		entries.push_back(PlayCameraPath());
	// Input is free from here on, while the entries and the camera path are still to be awaited.
	blocking.Cancel();
	co_await Perform(Together(std::move(entries)), "the round's opening");

	BattleHud* hud = BattleHud::Find();
	// Without a HUD the banner counts as 0 seconds and only the configured time is waited.
	const float banner = hud != nullptr ? hud->ShowRoundStartEffect(_battle.Layout(), _battle.GetLastRound() == 1) : 0;
	co_await Seconds(banner + GetBattleConfig().ShowRoundStartEffectTime);
	RoundDirectionEnded();
	co_await StartRound();
}

void RoundFlow::PlayStageBGM() const
{
	const BattleSetup& setup = _battle.Model().Setup();
	// An arena's music goes before the stage's; without an arena the setup must hold a stage.
	SoundManager::Instance().PlayBattleBgm(std::string(setup.arena ? setup.arena->BGM : setup.stage->BGM), true);
}

// The flag is written only once the intro has ended normally, so an exception leaves the caller's
// value as it was.
Task RoundFlow::PlayBossIntro(BossUnit& boss, bool& wasPlayed) const { wasPlayed = co_await boss.PlayIntro(); }

std::vector<Task> RoundFlow::PlaceAllies() const
{
	const StageLevel& level = _battle.Level();
	const eRoundDirectionType type = level.GetRoundAppearType(_battle.GetCurrentRoundIndex());
	std::vector<Task> entries;
	for (BattleUnit* ally : _battle.Units().AllyUnitList())
	{
		const Vec3 place = level.GetRoundPos(_battle.Layout(), Player, ally->PosIndex);
		ally->SetStartPos(place);
		ally->LookAtCenterPos(level.GetCenterPos(_battle.Layout(), Monster));
		// The dead are placed and turned like the others, but get no entry.
		if (ally->IsDead())
			continue;
		if (type == eRoundDirectionType::Run)
		{
			// Read after the turn towards the enemies' centre, so the run follows the new facing.
			// For a place at z = 10 and a facing along +z, the ally starts at z = 5 and runs to
			// 10.
			const Vec3 forward = ally->Owner().Forward();
			ally->SetPosition(place - forward * kRunInDistance);
			entries.push_back(ally->RoundMoveUnit(place, forward, GetBattleConfig().RoundStartRunAniTime));
		}
		else if (type == eRoundDirectionType::Appear)
			entries.push_back(ally->RoundAppearUnit());
	}
	return entries;
}

Task RoundFlow::PlayCameraPath() const
{
	const StageLevel& level = _battle.Level();
	const int round = _battle.GetCurrentRoundIndex();
	const Ref<DravixCameraPath> path =
		level.PlayCameraPath(round, level.PositionMgrDurList.at(static_cast<size_t>(round)) + kExtraPathSeconds);
	// A path that is null, or gone in the meantime, counts as finished and does not hold up the
	// round.
	co_await Until([&path] { return !path || !path->IsPlaying(); });
}

void RoundFlow::CutToActionView() const
{
	BattleView& view = _battle.View();
	_battle.Level().SetCameraPath(_battle.GetCurrentRoundIndex());
	UnitList team = _battle.Units().AllyUnitList();
	// The camera is placed for the last of the row, who must not be a fallen ally. If nobody is
	// left, the placement does nothing.
	std::erase_if(team, [](const BattleUnit* ally) { return ally->IsDead(); });
	// Ends the top view that RoundDirection has set, before the rig is asked which view to move
	// to.
	view.Rig().TempViewType = eDravixViewType::NONE;
	view.SetCameraActionUnits(team);
	view.Rig().TweenMove(view.Rig().GetViewType());
}

void RoundFlow::RoundDirectionEnded() const
{
	// In the first round an arena tower stops the timer and shows its turn limit; other battles
	// start the timer. Later rounds touch neither.
	if (_battle.GetCurrentRoundIndex() == 0 && _battle.BattleType() == eBattleType::QUEST_ARENA_TOWER)
	{
		BattleHud::Tell(&BattleHud::StopBattleTimer);
		BattleHud::Tell(
			&BattleHud::SetArenaTowerTurnLimit, _battle.Model().Field().BattleTurn, _battle.Model().Field().MaxTurn());
	}
	else if (_battle.GetCurrentRoundIndex() == 0)
		BattleHud::Tell(&BattleHud::StartBattleTimer, true);

	_battle._model->AddActiveUnit();
	for (BattleUnit* unit : _battle.Units().ActiveUnitList())
	{
		if (unit->IsActive())
			unit->PlayAni(eAnimation::Idle01);
		// The old gaze ends and the place is set before the unit turns, so that it faces its
		// opponents from where it will stand.
		unit->Motion().StopLookAt();
		unit->SetStartPos(_battle.Level().GetRoundPos(_battle.Layout(), unit->UnitType, unit->PosIndex));
		unit->LookAtOpponents();
	}
	// Synced before the bars are shown again.
	_battle.Units().SyncAll();
	_battle.View().SetVisibleHPHUD(true, eCompareType::None, None);
	BattleHud::Tell(&BattleHud::VisibleTopBtns, true);
}

/// Nobody has chosen them, and they may decide who begins.
static void NameSkills(const BattleStep& step, const BattleRoster& units)
{
	for (const AppliedGroup& group : step.groups)
		for (const QuestUnitActionData& record : group.data.QuestUnitActionList)
		{
			if (record.ActionType != eBattleActionType::UseSkillFlag)
				continue;
			// Records whose sender is not active or whose skill is not in the table are passed
			// over.
			BattleUnit* unit = units.GetActiveUnit(record.SenderID);
			const UnitSkillRow* skill = GameInfo::Instance().GameTable->FindUnitSkill(record.SkillId());
			if (unit && skill)
				HUDResMgr::Instance().ShowSkillTextEffect(*unit, skill->Icon, skill->Name);
		}
}

Task RoundFlow::StartRound() const
{
	using enum eBOCheckTimingType;
	BattleModel& model = *_battle._model;
	if (_battle.GetCurrentRoundIndex() == 0)
	{
		_battle.Report(eBOTiming_CalcStat, model.BattleStart()); // auras and line-up bonuses show nothing
		_battle.Units().SyncAll();
		// Leaves before the round's start effects and without setting TurnStart, so a tutorial
		// that takes the start has to carry the battle on itself.
		if (BattleTutorial::Find() && BattleTutorial::Find()->TakesBattleStart())
			co_return;
		const int maxTurn = model.Field().MaxTurn();
		// A limit of 0 shows no warning.
		if (_battle.BattleType() == eBattleType::QUEST_ARENA_TOWER && maxTurn > 0 && BattleHud::Find())
		{
			Task warning =
				BattleHud::Find()->ShowTurnLimitWarning(FLocalizeString::Instance().GetText("Battle_TurnLimit_Msg", maxTurn));
			co_await Perform(std::move(warning), "the turn limit's warning");
		}
	}
	BattleStep step = _battle.Report(eBOTiming_RoundStart, model.RoundStart());
	// Has to come before PlayStart, which the step is moved into.
	NameSkills(step, _battle.Units());
	const bool hasRecords = co_await _battle.Playback().PlayStart(std::move(step));
	// The extra pause is only for a start that had something to play.
	if (hasRecords)
		co_await Seconds(GetBattleConfig().ROUND_START_DELAY);
	_battle.SetQuestState(eBattleState::TurnStart);
}
