/*
 * Runs a battle as a state machine and joins its parts: model, figures, view, playback and the
 * flows for loading, rounds, turns and ending. SetQuestState turns a state into a task, Run starts
 * it in one shared slot, and Guarded turns an exception into Abort. Once _bisGameEnded is set,
 * states, taps and further endings are refused, so the closing paths set it before they halt
 * anything. The player's switches are loaded before the battle loads and saved when it ends;
 * tutorial and QA calls change the model first and then bring the figures or the playback up to
 * date.
 */
#include "game/battle/scene/flow/BattleManager.h"

#include "engine/device/Input.h"
#include "engine/task/Fault.h"
#include "engine/widget/UIEvents.h"
#include "game/base/Application.h"
#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/battle/scene/flow/BattleBridge.h"
#include "game/battle/scene/flow/BattleEnding.h"
#include "game/battle/scene/flow/BattleLoader.h"
#include "game/battle/scene/flow/RoundFlow.h"
#include "game/battle/scene/flow/TurnFlow.h"
#include "game/battle/scene/level/DravixBackground.h"
#include "game/battle/scene/level/StageLevel.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/ports/ScreenPort.h"
#include "game/rules/UnLock.h"
#include "game/state/GameInfo.h"

// The parts receive the manager while it is still being constructed, so their constructors may
// keep the reference but not use it.
BattleManager::BattleManager()
	: _rounds(std::make_unique<RoundFlow>(*this)), _turns(std::make_unique<TurnFlow>(*this)),
	  _ending(std::make_unique<BattleEnding>(*this)), _loader(std::make_unique<BattleLoader>(*this))
{
}

// Defined here, where the parts' headers are included: unique_ptr needs complete types to delete
// them.
BattleManager::~BattleManager() = default;

void BattleManager::OnCreated()
{
	MonoSingleton::OnCreated();
	// A duplicate of the singleton gets no bridge.
	if (!IsDuplicate())
		_bridge = std::make_unique<BattleBridge>(*this);
}

void BattleManager::OnLeaveScene(eSceneType)
{
	// Set before the halt, so that nothing can start another state from here on.
	_bisGameEnded = true;
	Halt();
	_speed.Release();
}

void BattleManager::OnTeardown()
{
	// The speed may already have been released by the ending or by leaving the scene, so Release
	// has to bear repetition.
	_speed.Release();
	MonoSingleton::OnTeardown();
}

/// Whoever closes the game in the middle of a battle finds his speed and view again.
void BattleManager::OnAppQuit()
{
	// A battle that ended through WinLoseCheck has saved already.
	if (!_bisGameEnded && _loader->IsLoaded())
		SaveSettings();
	MonoSingleton::OnAppQuit();
}

void BattleManager::OnFrame()
{
	const Input& input = GetWorld().Get<Input>();
	if (!input.PointerWentDown() || _speed.IsPaused() || _bisGameEnded || !_model)
		return;
	if (_questState == eBattleState::RoundDirection)
		TakeOver();
	// The tap that ended automatic play still reaches the picker.
	_picker.OnTap(input.PointerPosition());
}

/// A tap while a round opens ends automatic play. But a run goes on, and a replay has no player.
void BattleManager::TakeOver()
{
	if (_autoType == eBattleAutoType::NONE || IsRePlay() || GameInfo::Instance().AutoBattleData.RunAutoBattle)
		return;
	ChangeAuto(eBattleAutoType::NONE);
	BattleHud::Tell(&BattleHud::SetAutoSprite, _autoType);
}

// Needs a level, so callers that can run before or during loading must check _level first, as Halt
// does.
StageLevel& BattleManager::Level() const { return static_cast<StageLevel&>(*_level); }

DravixBackground* BattleManager::BackGroundObj() const { return static_cast<DravixBackground*>(_background.Get()); }

eBattleType BattleManager::BattleType() const
{
	// Until the loader has made the model, the order for the battle answers; LoadSettings relies
	// on this.
	return _model ? _model->Setup().battleType : GameInfo::Instance().BattleOrder.BattleType;
}

BattleUnit* BattleManager::CurrentUnit() const { return _model ? _units.Of(_model->Field().CurrentUnit) : nullptr; }

bool BattleManager::CheckActiveRelationSkill(const BattleUnit& sender) const
{
	return _model->Field().CheckActiveRelationSkill(sender.GetFighter());
}

// The state machine -------------------------------------------------------------------------------------------------------

void BattleManager::SetQuestState(eBattleState state)
{
	using enum eBattleState;
	// Asking for the current state again does not restart its step.
	if (_bisGameEnded || state == _questState)
		return;
	_questState = state;
	switch (state)
	{
	case Init:
		return Run(Begin());
	case Load:
		return Run(_loader->Load());
	case CreateRound:
		// Passes straight on, so the battle never rests in this state.
		return SetQuestState(NextRound);
	case NextRound:
		return Run(_rounds->NextRound());
	case RoundDirection:
		return Run(_rounds->RoundDirection());
	case TurnStart:
		return Run(_turns->TurnStart());
	case TurnEnd:
		return Run(_turns->TurnEnd());
	case NONE:
	case SortUnitWithSpeed:
	case Action: // its step is started by the commit
	case MissionCheck:
	case WinLoseCheck:
		return;
	}
}

Task BattleManager::Begin()
{
	// The view comes before the settings, which write the chosen view type into its camera rig.
	_view.Init();
	LoadSettings();
	SetQuestState(eBattleState::Load);
	co_return;
}

// All steps share this slot, so the single Cancel in Halt stops whichever is running.
void BattleManager::Run(Task step) { _action.Start(Guarded(std::move(step))); }

Task BattleManager::Guarded(Task step)
{
	try
	{
		co_await step;
	}
	catch (...)
	{
		// Logged before Abort, which overwrites the state named here.
		LogFault("The battle's step " + EnumText(_questState), this, std::current_exception());
		Abort(IsRePlay() ? "Battle_ReplayBroken_Desc" : "Battle_Aborted_Desc");
	}
}

// Hands the step back unchanged, so that a call can be wrapped around it on its way to the
// playback or elsewhere.
BattleStep BattleManager::Report(eBOCheckTimingType timing, BattleStep step) const
{
	if (OnStep)
		OnStep(timing, step);
	return step;
}

bool BattleManager::IsWaitingForChoice() const { return !_bisGameEnded && _turns->IsWaitingForChoice(); }

void BattleManager::EVENT_QuestAction(eBattleAction action, BattleUnit& unit, BattleUnit* pickUnit)
{
	// Without a picked unit the id is 0.
	_turns->Commit(action, unit, pickUnit != nullptr ? pickUnit->BattleUnitID : 0);
}

void BattleManager::Halt()
{
	// The step goes first, so that it cannot start new playback or camera work while these are
	// being stopped.
	_action.Cancel();
	_playback.Stop();
	_view.StopCameraEffect();
	// A battle can be halted before its level exists, for example when loading fails.
	if (_level)
		Level().StopCameraPath();
}

void BattleManager::ForceBattleEnd()
{
	Halt();
	_picker.PickUpSelectEnded();
}

void BattleManager::WinLoseCheck(bool cleared)
{
	if (_bisGameEnded || !_loader->IsLoaded())
		return;
	// Blocks a second ending and any further state. That is why the ending below is started
	// through Run and not through SetQuestState, which would now refuse.
	_bisGameEnded = true;
	// Clears the shared slot before the ending takes it.
	ForceBattleEnd();
	_speed.Release();
	SaveSettings();
	Run(_ending->End(cleared));
}

void BattleManager::PauseGoToLobby()
{
	if (_bisGameEnded || !_loader->IsLoaded())
		return;
	// Must be set before WinLoseCheck, since BattleEnding reads it to skip the sequence. Giving up
	// counts as a defeat.
	_pauseGoToLobby = true;
	for (BattleUnit* unit : _units.All())
	{
		unit->BattleEnd();
		if (AniEvent* animation = unit->GetAniEvent())
			animation->Pause();
	}
	WinLoseCheck(false);
}

void BattleManager::Abort(std::string_view textKey)
{
	// Can come at any time, even during loading or from the ending itself, so it does not check
	// for an earlier end. Settings are not saved here.
	_bisGameEnded = true;
	_questState = eBattleState::WinLoseCheck; // which also ends the loading
	Halt();
	_speed.Release();
	BattleHud::Tell(&BattleHud::SetGameEndUI);
	// A repeated automatic run ends with the broken battle.
	GameInfo::Notes().AutoBattleData.RunAutoBattle = false;
	const FLocalizeString& texts = FLocalizeString::Instance();
	if (IsTestScene)
		Screens().ShowMessage(texts.GetText("Battle_Aborted_Title"), texts.GetText(textKey));
	else
		Screens().ShowMessageThenLobby(texts.GetText("Battle_Aborted_Title"), texts.GetText(textKey));
}

// The player's switches ---------------------------------------------------------------------------------------------------

/// Arena and tower share a choice of their own.
static bool IsRanked(eBattleType battle)
{
	return battle == eBattleType::QUEST_ARENA_BATTLE || battle == eBattleType::QUEST_ARENA_TOWER;
}

void BattleManager::LoadSettings()
{
	using enum eSAVETYPE;
	const GameInfo& info = GameInfo::Instance();
	// The tutorial and a developer's battle start from the defaults.
	FSaveData* saved = IsTestScene || IsTutorial(info) ? nullptr : &FSaveData::Instance();
	// Without saved data each setting takes its given default.
	const auto read = [&](eSAVETYPE key, int missing) { return saved ? saved->GetValueToInteger(key, missing) : missing; };

	const bool isRepeated = info.AutoBattleData.RunAutoBattle;
	// A repeated run has a key of its own and defaults to FULL; a preview ignores what is saved
	// and takes 0; ranked and other battles have separate keys and default to 0.
	const int autoType = isRepeated                  ? read(REPEATED_BATTLE_AUTO_MODE, static_cast<int>(eBattleAutoType::FULL))
		: BattleType() == eBattleType::QUEST_PREVIEW ? 0
													 : read(IsRanked(BattleType()) ? ARENA_BATTLE_AUTO : BATTLE_AUTO, 0);
	// Keeps a stored number within the known modes: 9 becomes FULL and -1 becomes 0.
	_autoType = static_cast<eBattleAutoType>(std::clamp(autoType, 0, static_cast<int>(eBattleAutoType::FULL)));
	// A 2 was written by a former third setting, which also was "in full".
	_cutSceneType = read(BATTLE_CUT_SCENE_SKIP, 0) == 1 ? eBattleCutSceneType::SKIP : eBattleCutSceneType::FULL;
	_speed.SetBattleTimeScale(read(BATTLE_SPEED, 0));
	_view.Rig().SetViewType(read(CAM_EFFECT, 1) != 0 ? eDravixViewType::ActionView : eDravixViewType::TopView);

	// Told only now, when speed, view, cut-scenes and auto mode are all set.
	BattleHud::Tell(&BattleHud::OnBattleInit);
	if (isRepeated)
		BattleHud::Tell(&BattleHud::SetAutoStageBattle, info.AutoBattleData.RegistCancel);
	BattleHud::Tell(&BattleHud::SetAutoSprite, _autoType);
}

void BattleManager::SaveSettings()
{
	using enum eSAVETYPE;
	// A replay starts from the player's settings, but changes made in it are not kept.
	if (IsTestScene || IsRePlay())
		return;
	FSaveData& saved = FSaveData::Instance();
	const DravixCamera& rig = _view.Rig();
	// A view that is reserved but not yet in force counts as the player's choice. The auto mode is
	// missing below because ChangeAuto saves it at once.
	const eDravixViewType chosen = rig.ReserveViewType != eDravixViewType::NONE ? rig.ReserveViewType : rig.ViewType;
	saved.SetValue(CAM_EFFECT, chosen == eDravixViewType::ActionView);
	saved.SetValue(BATTLE_SPEED, _speed.CurSpeed());
	saved.SetValue(BATTLE_CUT_SCENE_SKIP, static_cast<int>(_cutSceneType));
}

// Makes a task of the plain call, so that Run can guard it like any other step.
static Task TakeWaitingTurn(TurnFlow& turns) { co_return turns.HandOver(); }

/// For the player's next battles.
static void RememberAuto(eBattleType battle, eBattleAutoType type)
{
	if (IsRanked(battle))
		FSaveData::Instance().SetValue(eSAVETYPE::ARENA_BATTLE_AUTO, static_cast<int>(type));
	else if (!GameInfo::Instance().AutoBattleData.RunAutoBattle && battle != eBattleType::QUEST_PREVIEW)
		FSaveData::Instance().SetValue(eSAVETYPE::BATTLE_AUTO, static_cast<int>(type));
}

eBattleAutoType BattleManager::SetAuto()
{
	using enum eBattleAutoType;
	// Goes round in the order NONE, SEMI, FULL and back to NONE.
	ChangeAuto(_autoType == NONE ? SEMI : _autoType == SEMI ? FULL : NONE);
	// A turn already waiting for the player is handed over at once; otherwise the battle would go
	// on waiting for a choice.
	if (_autoType != NONE && IsWaitingForChoice())
		Run(TakeWaitingTurn(*_turns));
	BattleHud::Tell(&BattleHud::AutoTurnOrderDesc, _autoType != NONE);
	return _autoType;
}

void BattleManager::ChangeAuto(eBattleAutoType type)
{
	_autoType = type;
	if (!IsTestScene && !IsRePlay())
		RememberAuto(BattleType(), type);
}

eBattleCutSceneType BattleManager::ToggleCutSceneType()
{
	// Changes only the running battle; SaveSettings writes it later.
	return _cutSceneType = _cutSceneType == eBattleCutSceneType::FULL ? eBattleCutSceneType::SKIP : eBattleCutSceneType::FULL;
}

// Tutorial and QA ---------------------------------------------------------------------------------------------------------

void BattleManager::SetTurnGauge(const BattleUnit& unit, float gauge)
{
	_model->SetTurnGauge(unit.BattleUnitID, gauge);
	_units.SyncAll();
}

void BattleManager::SortUnitWithSpeed()
{
	_model->SortUnitWithSpeed();
	_units.SyncAll();
}

void BattleManager::SetUnitRelationSkillGauge(bool isAlly, std::span<const int> tableIds, int senderTableId, float gauge)
{
	_model->SetUnitRelationSkillGauge(isAlly, tableIds, senderTableId, gauge);
	_units.SyncAll();
	// This gauge also shows on the relation skill's button, which SyncAll does not cover.
	_turns->CheckRelationSkillSlotUI();
}

static bool IsQA() { return Application::Instance().IsQA; }

void BattleManager::QATestPassPlayerTurn()
{
	if (!IsQA() || !IsWaitingForChoice())
		return;
	// The open selection is closed before the turn ends without an action.
	_picker.PickUpSelectEnded();
	SetQuestState(eBattleState::TurnEnd);
}

void BattleManager::QATestWin()
{
	// Takes the same way as a real victory, with its request and result.
	if (IsQA())
		WinLoseCheck(true);
}

void BattleManager::QATestLose()
{
	if (IsQA())
		WinLoseCheck(false);
}

void BattleManager::QATestAddBuff(const BattleUnit& target, const BattleUnit& caster, eBuffType type, float value, int turns)
{
	// Allowed only while the player is choosing, when no step of a turn is being played that this
	// one could disturb.
	if (IsQA() && IsWaitingForChoice())
		_playback.ShowStep(_model->QATestAddBuff(target.BattleUnitID, caster.BattleUnitID, type, value, turns));
}

void BattleManager::QATestClearBuff(const BattleUnit& target, bool isDeBuff)
{
	if (IsQA() && IsWaitingForChoice())
		_playback.ShowStep(_model->QATestClearBuff(target.BattleUnitID, isDeBuff));
}

void BattleManager::SetQASwitches(const QASwitches& switches)
{
	// The switches live in the model, so before it exists they are dropped.
	if (IsQA() && _model)
		_model->QA() = switches;
}
