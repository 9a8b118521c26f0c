/// The battle HUD as the battle scene sees it. The HUD screen implements it and installs itself while it is open; the
/// player's choices come back through BattleManager. A battle without a HUD plays automatically.
#pragma once

#include "engine/task/Task.h"
#include "game/base/Port.h"
#include "schema/BattleEnums.h"

class BattleUnit;
class Object;

class BattleHud : public Port<BattleHud>
{
public:
	/// Calls the HUD if there is one: `BattleHud::Tell(&BattleHud::VisibleTopBtns, true)`.
	template <class Call, class... Arguments>
	static void Tell(Call call, Arguments&&... arguments)
	{
		if (BattleHud* hud = Find())
			(hud->*call)(std::forward<Arguments>(arguments)...);
	}

	// Set-up and modes

	/// The saved settings are in force: auto mode, speed, view, cut-scenes. No figure exists yet.
	virtual void OnBattleInit() = 0;
	virtual void SetAutoStageBattle(bool isCancelRegistered) = 0;
	virtual void SetAutoSprite(eBattleAutoType type) = 0;
	virtual void SetCamEffectIcon() = 0;
	virtual void VisibleTopBtns(bool visible) = 0;
	virtual void VisibleReplayRoot(bool visible) = 0;
	virtual void SetReplayCnt(int now, int max) = 0;

	// Rounds

	virtual void SetWaveLabel(int now, int max) = 0;
	/// Both give their length in seconds.
	virtual float ShowRoundStartEffect(int round, bool isSingleRound) = 0;
	virtual float ShowNextRoundEffect(int effectIndex) = 0;
	virtual void ShowBossWarning(const std::string& name) = 0;
	virtual void HideBossWarning(bool animate) = 0;
	virtual void StartBattleTimer(bool reset) = 0;
	virtual void StopBattleTimer() = 0;
	/// The battle timer in seconds of game time: the clear time.
	virtual float TimeDelta() const = 0;
	virtual void SetArenaTowerTurnLimit(int turn, int maxTurn) = 0;
	virtual void SetTacticsTurn(int turn, int maxTurn) = 0;
	/// Ends when the warning toast has closed.
	virtual Task ShowTurnLimitWarning(std::string text) = 0;

	// Turns

	/// Slides the turn bar in if it is hidden, else animates it to the new order.
	virtual void ShowTurnOrder() = 0;
	virtual void UpdateTurnOrder(bool animate) = 0;
	virtual void HideTurnOrder(bool animate) = 0;
	virtual void AutoTurnOrderDesc(bool isAuto) = 0;
	/// Showing them selects Skill_1. `unit` is null for hiding.
	virtual void OnVisibleActionBtnList(bool visible, BattleUnit* unit) = 0;
	virtual void SetRelationSkillBtnUnit(bool visible, float gauge, BattleUnit* owner) = 0;
	virtual void ShowSkillNameUnit(BattleUnit& unit, eBattleAction action) = 0;

	// Actions

	virtual void ShowTotalDmg(int addDamage) = 0;
	virtual void HideTotalDmg() = 0;
	virtual void PlayCutScene(bool isStarting) = 0;
	/// The parent of full-screen effects.
	virtual Object* ScreenEffectRoot() = 0;

	// The end

	virtual void SetGameEndUI() = 0;
	/// The victory or defeat banner; ends with it.
	virtual Task ShowGameEndAnim(bool isWin) = 0;

protected:
	~BattleHud() = default;
};
