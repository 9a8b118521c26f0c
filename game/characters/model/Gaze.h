/// Lets a standing figure look about: at the pointer while that moves, or for a while at somebody. Else its head does what
/// the clips do. Only idle clips are interrupted.
#pragma once

#include "engine/core/Random.h"
#include "engine/render/Camera.h"

class HeadLookAt;

class Gaze : public Component
{
public:
	FIELDS(Gaze, curiosity)

	/// For so many seconds, and the pointer has to wait.
	void Glance(Object& at, float seconds);
	bool IsFree() const { return _glanceLeft <= 0 && _pointerLeft <= 0; }
	Object* Head() const { return _head.Get(); }

	float curiosity = 2.5f; // seconds for which a pointer that rests is still interesting

protected:
	void OnActivated() override;
	void OnFrame() override;

private:
	bool StandsAbout() const;
	/// False without a camera, or if the pointer is too far away.
	bool FollowPointer();

	Ref<Object> _head;
	Ref<HeadLookAt> _neck;
	Ref<Object> _glance;
	Ref<Object> _spot; // where the pointer is, a little in front of the figure
	Vec2 _lastPointer{ 0 };
	float _pointerLeft = 0;
	float _glanceLeft = 0;
};

/// Lets the figures below its object, and those that it has invited, notice each other. They need a Gaze.
class Company : public Component
{
public:
	COMPONENT(Company)

	/// All others look at whoever speaks or acts.
	void Watch(const Object& figure, float seconds) const;
	/// Gives that model a Gaze which ignores the pointer.
	void Invite(Object& model);

protected:
	void OnFrame() override;

private:
	std::vector<Gaze*> Members() const;

	std::vector<Ref<Gaze>> _guests;
	float _untilGlance = 3;
	Random _random = Random::FromDevice();
};
