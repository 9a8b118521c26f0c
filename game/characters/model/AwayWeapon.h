/// The trigger on a battle unit's weapon collider: an opposing unit that is flagged to give way steps aside from it.
#pragma once

#include "engine/scene/Physics.h"

/// What a weapon's trigger asks of the units involved. No rule flags a unit to give way, so none implements it.
class StepsAside
{
public:
	virtual bool IsDead() const = 0;
	/// Flagged to give way, and not moving away already.
	virtual bool WantsToStepAside() const = 0;
	virtual void AwayMove(const Vec3& point, float seconds) = 0;

protected:
	~StepsAside() = default;
};

class AwayWeapon : public Component
{
public:
	/// Makes the collider on its object a disabled trigger with the unit's tag. `sideStep` is the distance in metres.
	void InitAwayWeapon(Object& unit, float sideStep);
	void SetColliderEnable(bool enable) const;

protected:
	void OnTriggerEnter(Collider& other) override;

private:
	Ref<Object> _unit;
	float _sideStep = 0;
};
