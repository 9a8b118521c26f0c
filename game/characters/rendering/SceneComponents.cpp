/*
 * Moves and adjusts the object, light or cameras of small components frame by frame, and toggles a
 * light from a routine that waits between switches.
 */
#include "game/characters/rendering/SceneComponents.h"

#include "engine/render/Light.h"
#include "engine/scene/World.h"

void FanRotator::OnFrame() { Owner().Turn(kUp, speed * GetWorld().FrameTime()); }

void IntervalAxisRotate::OnFrame()
{
	if (interval <= 0)
		return;
	_time = std::fmod(_time + GetWorld().FrameTime(), interval);
	Owner().SetRotation(FromEuler(rotateAngle * std::sin(2 * kPi * _time / interval)));
}

void SyncTargetCamera::OnFrame()
{
	if (targetCamera && syncCamera)
		syncCamera->fieldOfView = targetCamera->fieldOfView;
}

void PipelineCameraDepth::OnFrame()
{
	if (Camera* camera = Owner().Find<Camera>())
		camera->order = depth;
}

Task FlickeringLight::Flicker()
{
	const Ref<Light> light = Owner().Find<Light>();
	while (light)
	{
		// The floor of one millisecond keeps the routine waiting between switches even when both
		// times are 0.
		co_await Seconds(std::max(_random.Float(minWaitTime, maxWaitTime), 0.001f));
		if (light)
			light->SetEnabled(!light->IsEnabled());
	}
}
