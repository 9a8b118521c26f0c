/*
 * Turns a weapon's collider into a trigger that makes an opponent step aside. InitAwayWeapon must
 * come first, since a contact without a living wielder is ignored, and it leaves the collider off
 * until SetColliderEnable(true). Each contact then checks both units before the struck one is
 * turned and moved.
 */
#include "game/characters/model/AwayWeapon.h"

static constexpr float kStepSeconds = 0.3f;

void AwayWeapon::InitAwayWeapon(Object& unit, float sideStep)
{
	_unit = unit;
	_sideStep = sideStep;
	if (Collider* collider = Owner().Find<Collider>())
	{
		collider->SetEnabled(false);
		collider->isTrigger = true;
		Owner().SetTag(unit.Tag());
	}
}

void AwayWeapon::SetColliderEnable(bool enable) const
{
	if (Collider* collider = Owner().Find<Collider>())
		collider->SetEnabled(enable);
}

void AwayWeapon::OnTriggerEnter(Collider& other)
{
	Object& struck = other.Owner();
	const StepsAside* wielder = _unit ? _unit->Find<StepsAside>() : nullptr;
	if (wielder == nullptr || wielder->IsDead())
		return;
	const bool isOpponent = struck.Tag() != _unit->Tag() && (struck.Tag() == "Player" || struck.Tag() == "Enemy");
	StepsAside* unit = isOpponent && struck.Name() != _unit->Name() ? struck.Find<StepsAside>() : nullptr;
	if (unit == nullptr || unit->IsDead() || !unit->WantsToStepAside())
		return;
	const Vec3 weapon = Owner().ToWorld(Owner().LocalPosition());
	Vec3 nearer = (weapon + struck.Right() * _sideStep) * Vec3(1, 0, 1);
	Vec3 farther = (weapon - struck.Right() * _sideStep) * Vec3(1, 0, 1);
	// The struck unit goes to the closer spot and faces the other. With the weapon at x 0, a step
	// of 2 and the unit at x 1 facing along z, the spots are 2 and -2 at distances 1 and 3, so it
	// moves to 2.
	if (glm::distance(struck.Position(), nearer) > glm::distance(struck.Position(), farther))
		std::swap(nearer, farther);
	struck.LookAt(farther);
	unit->AwayMove(nearer, kStepSeconds);
}
