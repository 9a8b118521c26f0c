/*
 * Moves material properties along authored curves while a state plays, and tells whether the
 * camera follows a given state of an action. PlayAni picks the entries of the state and starts one
 * routine for each curve whose material the model has. Each routine writes a blended value per
 * fixed step until the duration is over.
 */
#include "game/battle/scene/units/UnitAniMatCtrl.h"

#include "engine/scene/World.h"
#include "game/characters/events/AniEvent.h"

static void Write(Material& material, const cAniCurveInfo& curve, float progress)
{
	const float weight = Clamp01(curve.AniCurve.At(progress));
	switch (curve.CtrlType)
	{
	case eAniMatCtrlType::Float:
		return material.SetFloat(curve.TargetProperty, Blend(curve.StartValue, curve.EndValue, weight));
	case eAniMatCtrlType::Color:
		return material.SetColor(curve.TargetProperty, Blend(curve.StartColor, curve.EndColor, weight));
	case eAniMatCtrlType::HDR_Color:
		return material.SetColor(curve.TargetProperty, Blend(curve.StartHDRColor, curve.EndHDRColor, weight));
	}
}

static Task PlayCr(MaterialPtr material, const cAniCurveInfo& curve, float duration)
{
	for (float elapsed = 0; elapsed < duration; elapsed += World::kFixedStep)
	{
		Write(*material, curve, elapsed / duration);
		co_await FixedStep();
	}
	// The loop stops short of a progress of 1, so the end value is written here. With a duration
	// of 0 this is the sole write, and nothing is divided by zero.
	Write(*material, curve, 1);
}

void UnitAniMatCtrl::PlayAni(const AniEvent& model, eAnimation aniType, float duration)
{
	for (const cAniMateralInfo& entry : kAniMatList)
		if (entry.AniType == aniType && aniType != eAnimation::None)
			for (const cAniCurveInfo& curve : entry.MatInfoList)
				if (MaterialPtr material = model.GetMaterialByName(curve.TargetMatName))
				{
					// Stops an earlier run that would write the same property. Both this key and
					// the routine's reference point into kAniMatList, so the list must not change
					// while curves run.
					_running[&curve].Stop();
					_running[&curve] = StartRoutine(PlayCr(std::move(material), curve, duration));
				}
}

bool UnitActionEffectComp::IsCameraEffect(eBattleAction action, eAnimation aniType) const
{
	const auto entry = std::ranges::find(kActionEffect, action, &cActionEffect::kActionType);
	return entry != kActionEffect.end() && std::ranges::count(entry->kFollowAnimType, aniType) > 0;
}
