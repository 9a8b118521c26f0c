/// The battle's hold on the world's time scale: speed steps, pause and slow motion. Pause wins over both others, and after
/// Release the scale is 1 whatever else is called.
#pragma once

#include "engine/task/Task.h"

class BattleManager;

class BattleSpeed
{
public:
	explicit BattleSpeed(BattleManager& battle) : _battle(battle) {}

	/// An index into BattleConfig.BattleTimeScale.
	int CurSpeed() const { return _curSpeed; }
	/// A step that does not exist is step 0.
	void SetBattleTimeScale(int step);
	void AddBattleTimeScale() { SetBattleTimeScale(_curSpeed + 1); }
	float GetBattleTimeScale() const;
	/// For a director that runs at its own pace, until RefeshTimeScale.
	void OverrideTimeScale(float scale);
	/// Back to the chosen step.
	void RefeshTimeScale();

	void SetPause(bool pause);
	bool IsPaused() const { return _pause; }

	/// The slow motion of the final blow.
	void TimeSlow();
	void SetTimeSlowStage(bool allowed) { _isTimeSlowStage = allowed; }

	/// The battle is over.
	void Release();

private:
	void Apply() const;
	Task TimeSlowCor(float duration);

	BattleManager& _battle;
	int _curSpeed = 0;
	std::optional<float> _override;
	bool _pause = false;
	bool _isSlow = false;
	bool _isTimeSlowStage = true;
	bool _isReleased = false;
	TaskSlot _timeSlow;
};
