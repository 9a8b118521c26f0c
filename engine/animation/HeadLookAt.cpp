/*
 * Lays a turn of head and neck over the pose of the clips. Each step takes back its last turn,
 * finds the wanted one in the figure's space, moves _turn a share towards it and writes both
 * bones.
 */
#include "engine/animation/HeadLookAt.h"

#include <algorithm>
#include <cmath>

void HeadLookAt::Move(float seconds) { Turn(1 - std::exp(-quickness * seconds)); }

void HeadLookAt::UpdateNow() { Turn(1); }

void HeadLookAt::Joint::Restore(Object& bone)
{
	// An unchanged rotation means no clip has moved the bone since; without this the turns would
	// pile up.
	if (bone.LocalRotation() == written)
		bone.SetLocalRotation(clip);
	clip = bone.LocalRotation();
}

void HeadLookAt::Joint::Write(Object& bone, const Quat& rotation)
{
	bone.SetRotation(rotation);
	written = bone.LocalRotation();
}

void HeadLookAt::Turn(float share)
{
	if (!head)
		head = Owner().FindBelow("Bip001 Head");
	if (!neck)
		neck = Owner().FindBelow("Bip001 Neck");
	if (!head)
		return;
	if (neck)
		_neck.Restore(*neck);
	_head.Restore(*head);
	const Quat figure = Owner().Rotation(), animated = head->Rotation();
	const Vec3 looks = glm::inverse(figure) * (animated * headForward);
	Quat wanted;
	if (target && weight > 0)
	{
		const Vec3 direction = Normalized(glm::inverse(figure) * (target->Position() - head->Position()));
		// With a limit of 65, a target at 130 degrees gets half the turn, and one beyond 147.5
		// none.
		const float angle = AngleBetween(looks, direction);
		// What stands behind the figure would wrench its neck from one shoulder to the other.
		if (direction != Vec3() && angle < 180 - widestAngle / 2)
			wanted = BlendSpherical(
				Quat(), TurnBetween(looks, direction), weight * std::min(1.0f, widestAngle / std::max(angle, 1.0f)));
	}
	_turn = BlendSpherical(_turn, wanted, share);
	if (std::abs(_turn.w) > 0.999999f)
		return;
	const Quat turn = figure * _turn * glm::inverse(figure);
	if (neck)
		_neck.Write(*neck, BlendSpherical(Quat(), turn, 0.4f) * neck->Rotation());
	// Uses the rotation read before the neck turned, so the neck's share is not added twice.
	_head.Write(*head, turn * animated);
}
