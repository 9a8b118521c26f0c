/// Fades pupils out whom the camera cuts off or leaves behind the HUD while others attack. Sits on the battle's camera rig.
#pragma once

#include "engine/scene/Object.h"

#include <map>

class BattleUnit;
class DravixCamera;

class Bystanders : public Component
{
protected:
	void OnLateFrame() override;

private:
	/// Whether the picture has changed at once, and not by a move.
	bool IsCut();
	void Fade(BattleUnit& pupil, bool visible, float step);

	std::map<int64_t, float> _alpha; // of those who are not fully visible
	Vec3 _lastPosition{ 0 };
	bool _isAttack = false; // by pupils
};
