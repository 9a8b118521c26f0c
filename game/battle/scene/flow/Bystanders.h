/// Takes whoever a shot of an attack would cut off, or leave behind the HUD, out of the picture for as long as it lasts. Sits on
/// the battle's camera rig.
///
/// A shot that moves is judged as a whole when it begins: nobody appears or goes in full view. A boss stays as
/// long as it is behind the fight.
#pragma once

#include "engine/scene/Object.h"

class BattleUnit;
struct Lens;

/// Also its effects, and an enemy's HP bar.
void SetVisible(BattleUnit& unit, bool visible);

class Bystanders : public Component
{
public:
	/// The camera on its way through a shot that begins now. Whoever attacks meanwhile, and whoever is struck, stays.
	void StartShot(const std::vector<Lens>& shot);
	/// Brings everybody back.
	void EndShot();

protected:
	/// An attacker who runs back past the camera would fill the picture.
	void OnLateFrame() override;

private:
	void Hide(BattleUnit& unit);

	std::vector<Ref<BattleUnit>> _hidden;
	bool _isShot = false;
};
