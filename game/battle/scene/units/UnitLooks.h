/// A battle unit's death and revival as the player sees them: the fall, the dissolve, and transparency.
#pragma once

#include "engine/task/Task.h"
#include "schema/AnimationEnums.h"

class BattleUnit;

class UnitLooks
{
public:
	explicit UnitLooks(BattleUnit& unit) : _unit(unit) {}

	void PlayAniEndDead(eAnimation aniType);
	void PlayDead();
	void PlayUnitDissolve(float duration);
	/// Whole and visible again. A fade that is still running ends, or it would switch the unit off later.
	void Reborn();
	void StopFade();
	bool IsFading() const { return _fade.IsRunning(); }
	bool IsDying() const { return _hasDied && IsFading(); }

	void SetUnitDissolve(float threshold) const;
	void SetAniEventAlpha(float alpha) const;
	void SetUnitMaterialsAlpha(float alpha) const;

private:
	void Bury();
	Task Fall(eAnimation aniType);
	Task CoUnitDeadAlphaFadeOut(float duration);

	BattleUnit& _unit;
	bool _hasDied = false;
	TaskSlot _fade;
};
