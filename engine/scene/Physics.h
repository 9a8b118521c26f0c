#pragma once

#include "engine/scene/World.h"

#include <optional>
#include <vector>

/// A shape for raycasts and triggers. It follows the pose of its object; switched off or inactive it is not there.
class Collider : public Component
{
public:
	FIELDS(Collider, center, isTrigger)

	Vec3 center{ 0 };
	/// Reports who enters it: every component on both objects gets OnTriggerEnter.
	bool isTrigger = false;

protected:
	// Whoever replaces these calls them, too.
	void OnActivated() override;
	void OnDeactivated() override;

private:
	friend class Physics;
	virtual struct ColliderShape MakeShape() const = 0;
	std::uint32_t _place = 0; // in the list of Physics, while it is active
};

class BoxCollider : public Collider
{
public:
	FIELDS(BoxCollider, size)
	Vec3 size{ 1 };

private:
	ColliderShape MakeShape() const override;
};

class CapsuleCollider : public Collider
{
public:
	FIELDS(CapsuleCollider, radius, height, axis)
	float radius = 0.5f;
	float height = 2; // with both round ends
	int axis = 1;     // along x, y or z of the object: 0, 1, 2

private:
	ColliderShape MakeShape() const override;
};

/// A kinematic rigid body: its object and what is below it moves, by code alone and without gravity. Contacts are looked for only
/// where one of two has a body.
class KinematicBody : public Component
{
	COMPONENT(KinematicBody)
	void OnActivated() override;
	void OnDeactivated() override;
};

struct Ray
{
	Vec3 origin{ 0 };
	Vec3 direction{ kForward };
};

struct RayHit
{
	Collider* collider;
	float distance;
	Vec3 point;

	Object& Hit() const { return collider->Owner(); }
};

/// Raycasts, and contacts with triggers. Colliders of the UI serve raycasts only.
class Physics : public Service
{
public:
	explicit Physics(World& world);

	/// The nearest hit on these layers, however far away. A collider around the origin does not count.
	std::optional<RayHit> Cast(const Ray& ray, LayerMask layers = kAllLayers) const;
	/// All hits, nearest first.
	std::vector<RayHit> CastAll(const Ray& ray, LayerMask layers = kAllLayers) const;

	/// After each fixed step: contacts.
	void Run(ePhase phase) override;

private:
	friend class Collider;
	friend class KinematicBody;
	using Pair = std::pair<Collider*, Collider*>;

	void Leave(Collider& collider);
	void FindContacts(std::vector<Pair>& pairs) const;
	static void TellEntered(const Ref<Collider>& who, const Ref<Collider>& other);

	std::vector<Collider*> _colliders;
	std::vector<KinematicBody*> _bodies;
	std::vector<Pair> _touching; // in order
};
