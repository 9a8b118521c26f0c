/// Small components for scene and model templates: rotators, camera helpers, a flickering light, a receiver of clip events.
#pragma once

#include "engine/core/Random.h"
#include "engine/render/Camera.h"

#include <functional>

/// Spins its object about its own up axis.
class FanRotator : public Component
{
	FIELDS(FanRotator, speed)

	void OnFrame() override;

	float speed = 90; // degrees a second
};

/// Swings its object between plus and minus `rotateAngle` in the world, once every `interval` seconds.
class IntervalAxisRotate : public Component
{
	FIELDS(IntervalAxisRotate, rotateAngle, interval)

	void OnFrame() override;

	Vec3 rotateAngle{ 0 };
	float interval = 2;
	float _time = 0;
};

/// Copies one camera's field of view to another.
class SyncTargetCamera : public Component
{
public:
	FIELDS(SyncTargetCamera, targetCamera, syncCamera)

	Ref<Camera> targetCamera;
	Ref<Camera> syncCamera;

protected:
	void OnFrame() override;
};

/// Pins the render order of the camera on its object.
class PipelineCameraDepth : public Component
{
	FIELDS(PipelineCameraDepth, depth)

	void OnCreated() override { OnFrame(); }
	void OnFrame() override;

	int depth = 0;
};

/// Toggles the light on its object at random intervals.
class FlickeringLight : public Component
{
	FIELDS(FlickeringLight, minWaitTime, maxWaitTime)

	void OnActivated() override { StartRoutine(Flicker()); }
	Task Flicker();

	float minWaitTime = 0;
	float maxWaitTime = 0;
	Random _random = Random::FromDevice();
};

/// Turns the events of a clip into callbacks, which get the event's argument.
class AnimationEvent : public Component
{
public:
	OPERATIONS(AnimationEvent, Func01, Func02, Func03, Func04, Func05)

	using Callback = std::function<void(const std::string&)>;
	Callback OnFunc01, OnFunc02, OnFunc03, OnFunc04, OnFunc05;

private:
	static void Tell(const Callback& callback, const std::string& argument)
	{
		if (callback)
			callback(argument);
	}
	void Func01(std::string argument) { Tell(OnFunc01, argument); }
	void Func02(std::string argument) { Tell(OnFunc02, argument); }
	void Func03(std::string argument) { Tell(OnFunc03, argument); }
	void Func04(std::string argument) { Tell(OnFunc04, argument); }
	void Func05(std::string argument) { Tell(OnFunc05, argument); }
};
