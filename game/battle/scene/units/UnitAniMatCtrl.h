/// Two tables that a battle unit's root may carry, both looked up whenever it plays a state: material curves, and the states
/// in which the camera rides on its bone.
#pragma once

#include "engine/core/Curve.h"
#include "engine/scene/Object.h"
#include "schema/AnimationEnums.h"
#include "schema/BattleEnums.h"

#include <map>

class AniEvent;

/// One material property that runs from a start to an end value over a state's length.
struct cAniCurveInfo
{
	FIELDS(cAniCurveInfo, CtrlType, TargetMatName, TargetProperty, StartValue, EndValue, StartColor, EndColor, StartHDRColor,
		EndHDRColor, AniCurve)

	eAniMatCtrlType CtrlType = eAniMatCtrlType::Float;
	std::string TargetMatName;
	std::string TargetProperty;
	float StartValue = 0;
	float EndValue = 0;
	Color StartColor;
	Color EndColor;
	Color StartHDRColor;
	Color EndHDRColor;
	Curve AniCurve = Curve::Linear(0, 0, 1, 1);
};

struct cAniMateralInfo
{
	FIELDS(cAniMateralInfo, AniType, MatInfoList)

	eAnimation AniType = eAnimation::None;
	std::vector<cAniCurveInfo> MatInfoList;
};

class UnitAniMatCtrl : public Component
{
public:
	FIELDS(UnitAniMatCtrl, kAniMatList)

	std::vector<cAniMateralInfo> kAniMatList;

	/// Restarts that state's curves; those of other states run on.
	void PlayAni(const AniEvent& model, eAnimation aniType, float duration);

private:
	std::map<const cAniCurveInfo*, TaskHandle> _running;
};

class UnitActionEffectComp : public Component
{
public:
	struct cActionEffect
	{
		FIELDS(cActionEffect, kActionType, kFollowAnimType)

		eBattleAction kActionType = eBattleAction::Skill_1;
		std::vector<eAnimation> kFollowAnimType;
	};

	FIELDS(UnitActionEffectComp, kActionEffect)

	std::vector<cActionEffect> kActionEffect;

	/// Only an action's first entry counts.
	bool IsCameraEffect(eBattleAction action, eAnimation aniType) const;
};
