/// The battle scene's top component: it owns the model, the figures and the state machine. Only the flow writes to the
/// model; it asks for one step, shows it, and then asks for the next.
///
///     Init, Load, CreateRound          BattleLoader
///     NextRound, RoundDirection        RoundFlow
///     TurnStart, Action, TurnEnd       TurnFlow, with TargetPicker and ActionPlayback
///     WinLoseCheck                     BattleEnding
///
/// Figures, effects and the HUD reach what they need through it: `BattleManager::Instance().View().PlayCamShake(...)`.
#pragma once

#include "engine/scene/Singleton.h"
#include "game/battle/model/BattleModel.h"
#include "game/battle/scene/flow/ActionPlayback.h"
#include "game/battle/scene/flow/BattleDirectors.h"
#include "game/battle/scene/flow/BattleHud.h"
#include "game/battle/scene/flow/BattleRoster.h"
#include "game/battle/scene/flow/BattleSpeed.h"
#include "game/battle/scene/flow/BattleView.h"
#include "game/battle/scene/flow/TargetPicker.h"
#include "game/core/SceneParts.h"

class BattleBridge;
class BattleEnding;
class BattleLoader;
class DravixBackground;
class RoundFlow;
class StageLevel;
class TurnFlow;

class BattleManager : public MonoSingleton<BattleManager>, public LeavesScene
{
	FIELDS(BattleManager, ActionFOV)

public:
	BattleManager();
	~BattleManager() override;

	// Its parts ----------------------------------------------------------------------------------------------------------

	BattleRoster& Units() { return _units; }
	BattleView& View() { return _view; }
	BattleSpeed& Speed() { return _speed; }
	ActionPlayback& Playback() { return _playback; }
	TargetPicker& Picker() { return _picker; }

	/// From the state Load on. It is ahead of the picture, except while a turn waits for a choice.
	const BattleModel& Model() const { return *_model; }
	bool HasModel() const { return _model != nullptr; }
	/// Exists whenever a figure does.
	StageLevel& Level() const;
	BattleDirectors& Directors() { return _directors; }
	/// Null if it could not be loaded.
	DravixBackground* BackGroundObj() const;

	// What is fought -------------------------------------------------------------------------------------------------------

	eBattleType BattleType() const;
	/// Null in the arena.
	const StageRow* Stage() const { return _model ? _model->Setup().stage : nullptr; }
	bool IsRePlay() const { return _model && _model->IsRePlay(); }
	/// The round on screen, from 0. The model moves on as soon as a round is won.
	int GetCurrentRoundIndex() const { return _curRoundIdx; }
	/// The index of that round's layout in the StageLevel.
	int Layout() const { return _curRoundIdx + 1; }
	int GetLastRound() const { return _model->Field().LastRound; }
	/// Null before the first turn.
	BattleUnit* CurrentUnit() const;
	/// Whether the unit's relation skill has all its partners; the gauge is not looked at.
	bool CheckActiveRelationSkill(const BattleUnit& sender) const;

	// The state machine ----------------------------------------------------------------------------------------------------

	/// Runs the state's step. Ignored for the current state, and once the battle has ended.
	void SetQuestState(eBattleState state);
	eBattleState GetQuestState() const { return _questState; }
	bool IsGameEnded() const { return _bisGameEnded; }
	/// The current unit's action buttons are up, and nothing has been committed.
	bool IsWaitingForChoice() const;
	/// Commits the turn's action; only the first call of a turn counts. `pickUnit` may be null.
	void EVENT_QuestAction(eBattleAction action, BattleUnit& unit, BattleUnit* pickUnit);
	/// Ends the battle and reports it; only the first call counts.
	void WinLoseCheck(bool cleared);
	/// Stops all work without a result.
	void ForceBattleEnd();

	// The player's switches ------------------------------------------------------------------------------------------------

	eBattleAutoType AutoType() const { return _autoType; }
	/// From off to half, to full and off again. Gives the new mode, which takes over a waiting turn.
	eBattleAutoType SetAuto();
	eBattleCutSceneType CutSceneType() const { return _cutSceneType; }
	/// Gives the new setting.
	eBattleCutSceneType ToggleCutSceneType();
	void SetPause(bool pause) { _speed.SetPause(pause); }
	/// Gives the battle up.
	void PauseGoToLobby();

	// Tutorial and QA. The QA calls do nothing unless the application is a QA build. -----------------------------------------

	void SetTurnGauge(const BattleUnit& unit, float gauge);
	void SortUnitWithSpeed();
	void SetUnitRelationSkillGauge(bool isAlly, std::span<const int> tableIds, int senderTableId, float gauge);
	void QATestPassPlayerTurn();
	void QATestWin();
	void QATestLose();
	void QATestAddBuff(const BattleUnit& target, const BattleUnit& caster, eBuffType type, float value, int turns);
	void QATestClearBuff(const BattleUnit& target, bool isDeBuff);
	void SetQASwitches(const QASwitches& switches);

	/// Called with each step as the model returns it, before it is shown: for the battle log.
	std::function<void(eBOCheckTimingType, const BattleStep&)> OnStep;
	/// The model's seed, drawn when the battle loads.
	uint64_t Seed() const { return _seed; }
	/// The action view's field of view, before the screen's ratio.
	float ActionFOV = 60;
	/// A developer's battle: its end sends no request and saves no setting.
	bool IsTestScene = false;

protected:
	void OnCreated() override;
	void OnFrame() override;
	void OnTeardown() override;
	void OnAppQuit() override;
	void OnLeaveScene(eSceneType next) override;

private:
	friend class BattleEnding;
	friend class BattleLoader;
	friend class RoundFlow;
	friend class TurnFlow;

	Task Begin();
	void LoadSettings();
	void SaveSettings();
	void ChangeAuto(eBattleAutoType type);
	void TakeOver();
	/// Makes `step` the state machine's one running task. An error in it aborts the battle.
	void Run(Task step);
	Task Guarded(Task step);
	/// Tells the player that the battle cannot go on, and returns to the lobby without a result.
	void Abort(std::string_view textKey);
	/// Stops the state machine and all that it has started.
	void Halt();
	/// Passes a step of the model on to OnStep.
	BattleStep Report(eBOCheckTimingType timing, BattleStep step) const;

	std::unique_ptr<BattleModel> _model;
	uint64_t _seed = 0;
	eBattleState _questState = eBattleState::NONE;
	int _curRoundIdx = 0;
	eBattleAutoType _autoType = eBattleAutoType::NONE;
	eBattleCutSceneType _cutSceneType = eBattleCutSceneType::FULL;
	bool _bisGameEnded = false;
	bool _pauseGoToLobby = false;
	Ref<Component> _level;
	Ref<Component> _background;

	BattleRoster _units{ *this };
	BattleDirectors _directors{ *this };
	BattleSpeed _speed{ *this };
	BattleView _view{ *this };
	ActionPlayback _playback{ *this };
	TargetPicker _picker{ *this };
	std::unique_ptr<RoundFlow> _rounds;
	std::unique_ptr<TurnFlow> _turns;
	std::unique_ptr<BattleEnding> _ending;
	std::unique_ptr<BattleLoader> _loader;
	std::unique_ptr<BattleBridge> _bridge;
	TaskSlot _action;
};
