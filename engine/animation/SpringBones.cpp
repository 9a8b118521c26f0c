#include "engine/animation/SpringBones.h"

#include <algorithm>
#include <cmath>

SpringBones::SpringBones() : Mover(eMoveStage::Swinging) {}

void SpringBones::AddTo(Object& figure)
{
	figure.Add<SpringBones>();
	SpringBones& skirt = figure.Add<SpringBones>();
	skirt.names = { "Bone_Skirt" };
	skirt.stiffness = 160;
	skirt.drag = 9;
	skirt.gravity = 0;
	skirt.widestAngle = 9;
}

void SpringBones::OnActivated()
{
	Mover::OnActivated();
	Reset();
}

void SpringBones::Reset() { _isStill = true; }

bool SpringBones::Swings(const Object& bone) const
{
	return std::any_of(names.begin(), names.end(), [&](const std::string& name) { return bone.Name().starts_with(name); });
}

void SpringBones::Rebind()
{
	_strands.clear();
	_own.clear();
	Owner().Visit([&](Object& object) {
		if (Swings(object))
		{
			const bool hasNext = object.ChildCount() > 0 && Swings(object.Child(0));
			// The end of a chain goes on the way it came.
			Vec3 end = hasNext ? object.Child(0).LocalPosition() : Normalized(object.LocalPosition()) * tipLength;
			if (!hasNext && object.Parent() != nullptr && !Swings(*object.Parent()))
				end = { 0, -tipLength, 0 };
			if (const float length = glm::length(end); length > 1e-4f)
				_strands.push_back({ object, end, length, object.LocalRotation(), object.LocalRotation(), {}, {} });
		}
		for (const auto& component : object.Components())
			if (SpringCollider* collider = dynamic_cast<SpringCollider*>(component.get()))
				_own.emplace_back(collider);
		return true;
	});
	_isBound = true;
	Reset();
}

void SpringBones::Move(float seconds)
{
	if (!std::exchange(_isBound, true))
		Rebind();
	const Vec3 place = Owner().Position();
	const Vec3 moved = place - _place;
	_place = place;
	// Nothing runs that fast: the figure was put somewhere else.
	if (glm::length(moved) > std::max(0.5f, 20 * seconds))
		_isStill = true;
	for (Strand& strand : _strands)
		Step(strand, seconds, moved);
	_isStill = false;
}

void SpringBones::KeepOut(const Ref<SpringCollider>& body, Vec3& tip) const
{
	const SpringCollider* collider = body.Get();
	if (collider == nullptr || !collider->IsActive())
		return;
	const Object& object = collider->Owner();
	const Vec3 start = object.ToWorld(collider->start), line = object.ToWorld(collider->end) - start;
	const float square = glm::dot(line, line);
	const Vec3 nearest = start + line * (square > 0 ? Clamp01(glm::dot(tip - start, line) / square) : 0);
	const Vec3 away = tip - nearest;
	const float distance = glm::length(away), least = collider->radius * object.Scale().x + radius;
	if (distance < least && distance > 1e-5f)
		tip = nearest + away * (least / distance);
}

void SpringBones::Step(Strand& strand, float seconds, const Vec3& carried)
{
	Object* bone = strand.bone.Get();
	if (bone == nullptr)
		return;
	// Where no clip has written since the last frame, the bone still has what it got here.
	if (bone->LocalRotation() != strand.written)
		strand.rest = bone->LocalRotation();
	else
		bone->SetLocalRotation(strand.rest);

	const Vec3 root = bone->Position(), wanted = bone->ToWorld(strand.end);
	const float length = glm::distance(root, wanted);
	if (_isStill)
	{
		strand.tip = wanted;
		strand.velocity = Vec3(0);
	}
	else
	{
		// Half of the figure's own way is given for free: else a run would blow everything straight back.
		strand.tip += carried * 0.5f;
		// An implicit spring stays calm however long the frame is.
		const Vec3 force = (wanted - strand.tip) * stiffness + Vec3(0, -gravity, 0);
		strand.velocity = (strand.velocity + force * seconds) / (1 + drag * seconds + stiffness * seconds * seconds);
		const Vec3 before = strand.tip;
		strand.tip += strand.velocity * seconds;
		const Vec3 straight = Normalized(wanted - root), leaning = Normalized(strand.tip - root);
		// The nearer it comes to its widest angle, the harder it goes: a bone that hits a wall would show it.
		const float angle = AngleBetween(straight, leaning);
		const float soft = widestAngle * std::tanh(angle / std::max(widestAngle, 0.1f));
		strand.tip =
			root + BlendSpherical(Quat(), TurnBetween(straight, leaning), angle > 0.01f ? soft / angle : 1) * straight * length;
		for (const Ref<SpringCollider>& body : _own)
			KeepOut(body, strand.tip);
		for (const Ref<SpringCollider>& body : colliders)
			KeepOut(body, strand.tip);
		if (const Vec3 direction = Normalized(strand.tip - root); direction != Vec3())
			strand.tip = root + direction * length;
		if (seconds > 0)
			strand.velocity = (strand.tip - before) / seconds;
	}
	const Quat turn = TurnBetween(wanted - root, strand.tip - root);
	bone->SetRotation(turn * bone->Rotation());
	strand.written = bone->LocalRotation();
}
