/// The part of the result screen that carries a run of repeated battles on: it counts down, tops up AP, lets waiting units step
/// in and starts the next battle, or says why the run stops. Hidden outside of a run.
#pragma once

#include "engine/widget/Button.h"
#include "engine/widget/Label.h"
#include "game/screens/FUnit.h"

class RepeatLoopPanel : public FUnit
{
	FIELDS(RepeatLoopPanel, kAutoBattleBtn, kAutoBattleValueLabel, kAutoBattleStateLabel, kAutoBattleCountDownLabel)
	OPERATIONS(RepeatLoopPanel, OnClick_AutoBattleBtn)

public:
	void SetAutoBattleUI();
	/// Once the result has been shown.
	void CheckCanStartAuto(bool stageFail);
	/// Opens the run's summary, whose closing leads to the lobby.
	void EndRun();

private:
	void OnDeactivated() override { _auto.Cancel(); }
	void OnClick_AutoBattleBtn() { EndRun(); }
	Task CountDown();
	/// False if the run cannot go on.
	TaskOf<bool> Send_AutoBattleStart();

	Button* kAutoBattleBtn = nullptr;
	Label *kAutoBattleValueLabel = nullptr, *kAutoBattleStateLabel = nullptr, *kAutoBattleCountDownLabel = nullptr;
	TaskSlot _auto;
};
