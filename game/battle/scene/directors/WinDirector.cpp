/*
 * Sets up and starts the victory scene on its root objects. The roots' places must be swapped
 * before the units are seated, because a unit copies its root's pose once and does not follow it
 * later. Play then starts the timeline, to which the companions have been bound by name.
 */
#include "game/battle/scene/directors/WinDirector.h"

#include "game/battle/scene/units/BattleUnit.h"
#include "game/screens/director/Director.h"

#include <numeric>

void WinDirector::Init() const
{
	if (Player() != nullptr)
		BindAudioTracks(*Player());
}

void WinDirector::ArrangeRoots(const std::vector<float>& reaches) const
{
	const std::size_t count = std::min(reaches.size(), kAllyRootTrList.empty() ? 0 : kAllyRootTrList.size() - 1);
	std::vector<std::size_t> companions(count);
	std::iota(companions.begin(), companions.end(), 0);
	// With reaches 0.2 and 0.9 the order is 1, 0, so root 2 gets the place with the largest x.
	// Equal reaches keep their order.
	std::ranges::stable_sort(companions, std::greater{}, [&](std::size_t k) { return reaches[k]; });

	// The poses are copied first, since the last loop overwrites the roots they come from.
	std::vector<std::pair<Vec3, Quat>> places;
	for (std::size_t k = 1; k <= count; ++k)
		places.emplace_back(kAllyRootTrList[k]->LocalPosition(), kAllyRootTrList[k]->LocalRotation());
	std::ranges::sort(places, std::greater{}, [](const auto& place) { return place.first.x; }); // they look at the camera
	for (std::size_t k = 0; k < count; ++k)
		kAllyRootTrList[companions[k] + 1]->SetLocalPose(places[k].first, places[k].second, Vec3(1));
}

void WinDirector::SetAllyUnitList(BattleUnit& lastActing, const std::vector<BattleUnit*>& allies) const
{
	if (kAllyRootTrList.empty())
		return;
	SetParentTransform(*kAllyRootTrList[0], lastActing);
	std::size_t root = 1;
	for (BattleUnit* ally : allies)
	{
		// Allies beyond the last root are skipped, so they are neither revived nor moved.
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
	// A model on the unit's own object is left alone, as zeroing it would undo the placement
	// above.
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
