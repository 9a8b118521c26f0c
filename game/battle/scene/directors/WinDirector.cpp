#include "game/battle/scene/directors/WinDirector.h"

#include "game/battle/scene/units/BattleUnit.h"
#include "game/screens/director/Director.h"

void WinDirector::Init() const
{
	if (Player() != nullptr)
		BindAudioTracks(*Player());
}

void WinDirector::SetAllyUnitList(BattleUnit& lastActing, const std::vector<BattleUnit*>& allies) const
{
	if (kAllyRootTrList.empty())
		return;
	SetParentTransform(*kAllyRootTrList[0], lastActing);
	std::size_t root = 1;
	for (BattleUnit* ally : allies)
	{
		if (ally == &lastActing || root >= kAllyRootTrList.size())
			continue;
		ally->Reborn();
		SetParentTransform(*kAllyRootTrList[root], *ally);
		if (Player() != nullptr)
			Player()->Bind("Ally" + std::to_string(root), *ally);
		++root;
	}
}

void WinDirector::SetParentTransform(const Object& root, BattleUnit& unit)
{
	unit.SetPositionAndRotation(root.Position(), root.Rotation());
	if (const AniEvent* model = unit.GetAniEvent(); model != nullptr && &model->Owner() != &unit.Owner())
		model->Owner().SetLocalPosition(Vec3(0));
	unit.SetUnitDissolve(0);
	unit.PlayAni(eAnimation::Idle01);
}

float WinDirector::Play(Light* light) const
{
	if (Player() != nullptr)
		Player()->Play();
	if (light != nullptr)
	{
		light->Owner().SetParentLocally(kWinCamera);
		light->Owner().SetLocalPose(Vec3(1), FromEuler(kWinLightRot), Vec3(1));
	}
	return GetDuration();
}
