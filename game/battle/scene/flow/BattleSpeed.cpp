/*
 * Keeps pause, slow motion, override and chosen step as separate state, and Apply derives the
 * world's time scale from them after a change, so that ending one brings back whichever lies
 * beneath it.
 */
#include "game/battle/scene/flow/BattleSpeed.h"

#include "game/battle/scene/flow/BattleManager.h"
#include "game/rules/BattleRules.h"
#include "game/state/GameInfo.h"

void BattleSpeed::Apply() const
{
	if (!_isReleased)
		_battle.GetWorld().SetTimeScale(_pause ? 0
				: _isSlow                      ? GetBattleConfig().Battle_Slow_TimeScale
											   : _override.value_or(GetBattleTimeScale()));
}

void BattleSpeed::SetBattleTimeScale(int step)
{
	// Stepping past the end wraps around: with three scales, step 3 becomes 0.
	_curSpeed = step >= 0 && step < std::ssize(GetBattleConfig().BattleTimeScale) ? step : 0;
	Apply();
}

float BattleSpeed::GetBattleTimeScale() const
{
	return GetBattleConfig().BattleTimeScale.empty() ? 1 : GetBattleConfig().BattleTimeScale[static_cast<size_t>(_curSpeed)];
}

void BattleSpeed::OverrideTimeScale(float scale)
{
	_override = scale;
	Apply();
}

void BattleSpeed::RefeshTimeScale()
{
	_override.reset();
	Apply();
}

void BattleSpeed::SetPause(bool pause)
{
	_pause = pause && !_isReleased;
	Apply();
}

void BattleSpeed::TimeSlow()
{
	BattleHud::Tell(&BattleHud::VisibleTopBtns, false);
	if (_isTimeSlowStage)
		_timeSlow.Start(TimeSlowCor(GetBattleConfig().Battle_Slow_Duration));
}

Task BattleSpeed::TimeSlowCor(float duration)
{
	_isSlow = true;
	Apply();
	// In real time, as the scale just set would otherwise stretch the wait.
	co_await RealSeconds(duration);
	_isSlow = false;
	Apply();
}

void BattleSpeed::Release()
{
	// Cancelling may leave `_isSlow` set, which no longer matters: Apply does nothing once
	// released.
	_timeSlow.Cancel();
	_pause = false;
	if (!std::exchange(_isReleased, true))
		_battle.GetWorld().SetTimeScale(1);
}
