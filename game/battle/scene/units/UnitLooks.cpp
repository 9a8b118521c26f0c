/*
 * Shows a unit's death as a fall and a dissolve, and undoes both on revival. PlayAniEndDead plays
 * a clip, buries the unit and dissolves it until it is switched off, while PlayDead leaves out the
 * fall. _hasDied keeps a death from being played twice until Reborn clears it. The fall and the
 * dissolve share the slot _fade.
 */
#include "game/battle/scene/units/UnitLooks.h"

#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/units/UnitMotion.h"
#include "game/battle/scene/units/UnitSounds.h"

static constexpr float kDeathFadeSeconds = 1;
static constexpr float kLyingSeconds = 0.8f;

void UnitLooks::PlayAniEndDead(eAnimation aniType)
{
	// Tests and sets the flag in one step, so a second call, or one after PlayDead, does nothing.
	if (std::exchange(_hasDied, true))
		return;
	_unit.UnitResCtrl().Clear();
	_unit.UnitResCtrl().StopHitAni();
	_fade.Start(Fall(aniType));
}

Task UnitLooks::Fall(eAnimation aniType)
{
	// The death clip begins upright: who has been struck to the ground must not get up for it.
	const bool isLying = _unit.CurrentAni() == eAnimation::AirBorneEnd && _unit.HasAni(eAnimation::DieIdle);
	if (isLying)
	{
		_unit.PlayAni(eAnimation::DieIdle);
		// DieIdle stands in for the death clip here, so the sound of aniType is asked for
		// separately.
		_unit.Sounds().PlayCommonSound(aniType);
	}
	const float length = isLying ? kLyingSeconds : _unit.PlayAni(aniType);
	if (AniEvent* model = _unit.GetAniEvent())
		model->ShowAttachedParticle(false);
	co_await Pause(length);
	Bury();
	co_await CoUnitDeadAlphaFadeOut(kDeathFadeSeconds);
}

void UnitLooks::Bury()
{
	_hasDied = true;
	_unit.HideAllBuffEffect();
	_unit.EnableCollider(false);
}

void UnitLooks::PlayDead()
{
	Bury();
	// During a fall the unit is buried at once, but the running task goes on to its own dissolve
	// instead of being started anew.
	if (!IsFading())
		PlayUnitDissolve(kDeathFadeSeconds);
}

void UnitLooks::PlayUnitDissolve(float duration) { _fade.Start(CoUnitDeadAlphaFadeOut(duration)); }

/// The dissolve cuts pixels out, so the materials stay opaque.
Task UnitLooks::CoUnitDeadAlphaFadeOut(float duration)
{
	if (!_unit.IsPlayer())
		_unit.VisibleHpBar(false);
	_unit.VisibleShadow(false);
	for (float elapsed = 0; elapsed < duration; elapsed += _unit.GetWorld().FrameTime())
	{
		SetUnitDissolve(elapsed / duration);
		co_await NextFrame();
	}
	// The loop ends below 1, so the full threshold is set here, also for a duration of 0.
	SetUnitDissolve(1);
	_unit.Owner().SetActive(false);
}

void UnitLooks::StopFade()
{
	// The cancel comes first, or a running fade could write its threshold over the 0.
	_fade.Cancel();
	SetUnitDissolve(0);
}

void UnitLooks::Reborn()
{
	StopFade();
	_hasDied = false;
	_unit.SetActive(true);
	_unit.EnableCollider(true);
	SetAniEventAlpha(1);
	SetUnitMaterialsAlpha(1);
	if (AniEvent* model = _unit.GetAniEvent())
	{
		model->ShowAttachedParticle(true);
		model->SetMuteSnd(false);
	}
}

// The model's list of materials includes those of its weapons and props.

void UnitLooks::SetUnitDissolve(float threshold) const
{
	if (const AniEvent* model = _unit.GetAniEvent())
		model->SetShaderFloat("_DissolveThreshold", threshold);
}

void UnitLooks::SetAniEventAlpha(float alpha) const
{
	if (const AniEvent* model = _unit.GetAniEvent())
		for (const char* property : { "_Color", "_OutlineColor", "_PartsColorR", "_PartsColorG", "_PartsColorB" })
			model->SetShaderAlpha(property, alpha);
	if (!_unit.IsPlayer())
		_unit.VisibleHpBar(alpha >= 1);
}

void UnitLooks::SetUnitMaterialsAlpha(float alpha) const
{
	_unit.VisibleShadow(alpha != 0);
	AniEvent* model = _unit.GetAniEvent();
	if (model == nullptr)
		return;
	// At 1 the original colours come back and the shader settings below are not touched. At 0 the
	// shadow and the outline go as well, while 0.5 keeps the shadow and leaves the outline's
	// setting alone.
	if (alpha == 1)
	{
		model->RestoreOriginalColor();
		return;
	}
	model->SetShaderFloat("_SurfaceType", 1);
	if (alpha == 0)
		model->SetShaderFloat("_EnableOutline", 0);
	model->SetOriginalAlphaRatio(alpha);
}
