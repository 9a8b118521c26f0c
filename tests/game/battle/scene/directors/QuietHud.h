/// Lets the battle wait for orders without any screen in the picture.
#pragma once

#include "game/battle/scene/flow/BattleHud.h"

// Answers each call of the battle at once, so that nothing in its flow waits for a screen. The
// effects that report a duration give 0 seconds, and the tasks end without ever suspending.
struct QuietHud : BattleHud
{
	// Installs itself, so making one is enough. It has to be there before the battle asks for its
	// HUD.
	QuietHud() { Install(); }
	virtual ~QuietHud() = default;

	void OnBattleInit() override {}
	void SetAutoStageBattle(bool) override {}
	void SetAutoSprite(eBattleAutoType) override {}
	void SetCamEffectIcon() override {}
	void VisibleTopBtns(bool) override {}
	void VisibleReplayRoot(bool) override {}
	void SetReplayCnt(int, int) override {}
	void SetWaveLabel(int, int) override {}
	float ShowRoundStartEffect(int, bool) override { return {}; }
	float ShowNextRoundEffect(int) override { return {}; }
	void ShowBossWarning(const std::string&) override {}
	void HideBossWarning(bool) override {}
	void StartBattleTimer(bool) override {}
	void StopBattleTimer() override {}
	float TimeDelta() const override { return {}; }
	void SetArenaTowerTurnLimit(int, int) override {}
	void SetTacticsTurn(int, int) override {}
	// The empty co_return makes this a coroutine that is finished as soon as it runs, so awaiting
	// it costs no time.
	Task ShowTurnLimitWarning(std::string) override { co_return; }
	void ShowTurnOrder() override {}
	void UpdateTurnOrder(bool) override {}
	void HideTurnOrder(bool) override {}
	void AutoTurnOrderDesc(bool) override {}
	void OnVisibleActionBtnList(bool, BattleUnit*) override {}
	void SetActionBtn(eBattleAction) override {}
	void SetRelationSkillBtnUnit(bool, float, BattleUnit*) override {}
	void ShowSkillNameUnit(BattleUnit&, eBattleAction) override {}
	void ShowTotalDmg(int) override {}
	void HideTotalDmg() override {}
	void PlayCutScene(bool) override {}
	// Null: there is no screen for an effect to hang on.
	Object* ScreenEffectRoot() override { return {}; }
	void SetGameEndUI() override {}
	Task ShowGameEndAnim(bool) override { co_return; }
};
