/// The banner of a summoned unit or weapon, as the overlay manager knows it. UIPortalEffectUnit implements it, among the
/// screens, because it shows a 3D weapon.
#pragma once

#include "engine/task/Task.h"
#include "game/screens/FUnit.h"

#include <functional>

struct UnitRow;
struct UnitWeaponRow;

class PortalEffect : public FUnit
{
public:
	/// The callback runs once: at a tap, or some seconds after the banner stands. The next banner and Hide drop it.
	virtual void ShowGachaEffect(const UnitRow& unit, bool bNew, std::function<void()> callBack) = 0;
	virtual void ShowWeaponEffect(const UnitWeaponRow& weapon, bool bNew, std::function<void()> callBack) = 0;
	virtual TaskHandle CreateWeapon(const UnitWeaponRow& weapon) = 0;
	virtual void Hide() = 0;
};
