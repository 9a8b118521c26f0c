#pragma once

#include "engine/animation/Animation.h"

/// A look-at constraint: turns a figure's head and neck towards something, on top of what its clips do, and no further than a
/// neck can.
class HeadLookAt : public Mover
{
public:
	FIELDS(HeadLookAt, head, neck, target, weight, headForward, widestAngle, quickness, ignoresTimeScale)

	HeadLookAt() : Mover(eMoveStage::Following) {}

	Ref<Object> head; // a missing one is looked for by name below this object: "Bip001 Head", "Bip001 Neck"
	Ref<Object> neck;
	Ref<Object> target; // without one the head goes back to its clips
	float weight = 1;
	Vec3 headForward{ 0, 0, 1 }; // where the face looks, in the head's own space
	float widestAngle = 65;      // degrees away from where the clips look
	float quickness = 8;         // shares of the remaining way for each second

	/// At once, without waiting for the eyes to wander.
	void UpdateNow();

protected:
	void Move(float seconds) override;

private:
	/// A bone that clips move and this component turns on top of that.
	struct Joint
	{
		Quat clip;    // its local turn as the clips have it
		Quat written; // as this component left it
		/// Takes back what was written, unless a clip has done so already.
		void Restore(Object& bone);
		void Write(Object& bone, const Quat& rotation);
	};
	void Turn(float share);

	Quat _turn; // in the figure's space, so that the figure may turn under it
	Joint _head;
	Joint _neck;
};
