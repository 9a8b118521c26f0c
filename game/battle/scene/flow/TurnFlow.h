/// The battle's states TurnStart, Action and TurnEnd: one unit's turn, from the camera's cut to it until everybody is at
/// rest again. A replay takes the same way; its model answers from the recording.
#pragma once

#include "engine/task/Task.h"
#include "game/battle/model/BattleStep.h"

class BattleManager;
class BattleUnit;
class BossUnit;

class TurnFlow
{
public:
	explicit TurnFlow(BattleManager& battle) : _battle(battle) {}

	Task TurnStart();
	Task TurnEnd();

	/// Gives the turn to the player, to automatic play or to the enemy's AI.
	void HandOver();
	bool IsWaitingForChoice() const;
	/// Only the first call of a turn counts. `pickId` 0 lets the engine draw the targets.
	void Commit(eBattleAction action, BattleUnit& unit, int64_t pickId);
	/// Shows the current ally's relation gauge on the HUD's button.
	void CheckRelationSkillSlotUI() const;

private:
	void PresentTurn(BattleUnit& unit) const;
	void AimCamera(BattleUnit& unit) const;
	void ShowCounters() const;
	/// Whether its choice is the player's.
	bool IsAsked(const BattleUnit& unit) const;
	Task ShowTurnStartRecords(BattleUnit& unit, BattleStep step) const;
	/// Ends while the clip still plays. `start` is the game time at which the turn began.
	Task PlayTurnStartAni(BattleUnit& unit, double start) const;
	Task PlayAction(eBattleAction action, BattleUnit& unit, int64_t pickId) const;
	Task ShowRecovery(BattleStep step) const;
	Task UNIT_TurnEnded() const;
	/// Nobody acts before the last attacker is back, and whom he has thrown stands again.
	Task EveryoneInPlace() const;
	Task PlayBossDeath(BossUnit& boss, bool endsBattle) const;

	BattleManager& _battle;
	bool _isCanAuto = false; // the turn has been handed over, and nobody has committed yet
};
