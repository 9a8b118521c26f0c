#pragma once

#include "engine/animation/Animation.h"

/// A sphere or, with an end, a capsule that hair and cloth do not enter: heads, thighs, arms.
class SpringCollider : public Component
{
public:
	FIELDS(SpringCollider, radius, start, end)

	float radius = 0.08f;
	Vec3 start{ 0 }; // in its object's own space
	Vec3 end{ 0 };
};

/// Bone physics: lets hair, skirts and tails swing after the figure. Clips lead them; this adds weight and spring.
class SpringBones : public Mover
{
public:
	FIELDS(SpringBones, names, stiffness, drag, gravity, widestAngle, radius, tipLength, colliders, ignoresTimeScale)

	SpringBones();

	/// Gives a figure with the usual bones its two: loose hair, and a skirt that stays where a skirt should.
	static void AddTo(Object& figure);

	std::vector<std::string> names{ "Bone_Hair" }; // every bone below this object whose name begins so
	float stiffness = 70;                          // how strongly it returns to where the clips have it
	float drag = 6;                                // how soon it comes to rest
	float gravity = 1;                             // metres per second and second, downwards
	float widestAngle = 28;                        // degrees that a bone may lean away from its clip
	float radius = 0.02f;                          // of the strands, against colliders
	float tipLength = 0.12f;                       // from the last bone of a chain to its end

	std::vector<Ref<SpringCollider>> colliders; // beside those below this object: of a seat, say

	/// Takes all bones and colliders below this object again, after some were added.
	void Rebind();
	/// Hangs still, as after a jump to another place. Done by itself when the figure leaps.
	void Reset();

protected:
	void Move(float seconds) override;
	void OnActivated() override;

private:
	struct Strand
	{
		Ref<Object> bone;
		Vec3 end;     // of the strand, in the bone's own space
		float length; // in the bone's own space
		Quat rest;    // the bone's local turn while no clip moves it
		Quat written; // what this component gave it last
		Vec3 tip;     // in the world
		Vec3 velocity;
	};

	bool Swings(const Object& bone) const;
	void Step(Strand& strand, float seconds, const Vec3& carried);
	void KeepOut(const Ref<SpringCollider>& body, Vec3& tip) const;

	std::vector<Strand> _strands;          // parents first
	std::vector<Ref<SpringCollider>> _own; // colliders below this object
	Vec3 _place;
	bool _isBound = false;
	bool _isStill = true; // the tips have no places yet
};
