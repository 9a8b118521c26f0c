/// The victory scene: stands the allies on its roots, plays its timeline, and holds the last frame under the result screen.
/// Tracks named "Ally1", "Ally2" and so on are bound to the companions on those roots.
#pragma once

#include "engine/animation/TimelinePlayer.h"
#include "engine/render/Light.h"

class BattleUnit;

class WinDirector : public Component
{
public:
	FIELDS(WinDirector, kWinCamera, kAllyRootTrList, kWinLightRot, kReach)

	/// Binds the audio tracks.
	void Init() const;
	/// Swaps the companions' roots: whose weapon reaches far to the left stands on the left, where it covers nobody's face.
	/// `reaches` has each companion's `kReach`.
	void ArrangeRoots(const std::vector<float>& reaches) const;
	/// The hero takes root 0, the others follow in order and are revived. Only figures change, never the model.
	void SetAllyUnitList(BattleUnit& lastActing, const std::vector<BattleUnit*>& allies) const;
	static void SetParentTransform(const Object& root, BattleUnit& unit);
	/// Hangs the light, which may be null, on the camera. Gives the timeline's seconds.
	float Play(Light* light) const;
	float GetDuration() const { return Player() != nullptr ? Player()->Duration() : 0; }

	Object* kWinCamera = nullptr;
	std::vector<Object*> kAllyRootTrList;
	Vec3 kWinLightRot{ 0 };
	/// Of the pupil whose victory this is: how far the weapon reaches to the left of the picture, or below 0 to the right.
	float kReach = 0;

private:
	TimelinePlayer* Player() const { return Owner().Find<TimelinePlayer>(); }
};
