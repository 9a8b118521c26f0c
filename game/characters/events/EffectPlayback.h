/// Starting, stopping and timing particle effects, for animation events, widgets and the battle's effect pools. An effect
/// is the root object of a template with any number of particle systems in it; the root need not carry one.
#pragma once

#include "engine/scene/World.h"

#include <functional>

/// Activates it and restarts its particle systems.
void StartEffect(Object& effect);
void SetEffectSpeed(Object& effect, float speed);
/// Seconds until the last particle of one round has died.
float EffectDuration(const Object& effect);
/// Deactivates it, and moves it under the parent if there is one.
void StopEffImmediate(Object& effect, Object* parent = nullptr);

/// Timed stops in game time, which go on whatever happens to whoever asked: `world.Get<EffectTimers>()`. The callback
/// also runs when the effect has been destroyed meanwhile; cancelling the handle drops stop and callback.
class EffectTimers : public Service
{
public:
	explicit EffectTimers(World&) {}

	TaskHandle RegisterStopEff(Object& effect, Object* parent, std::function<void()> ended = {});
	TaskHandle RegisterStopEffByDuration(Object& effect, Object* parent, float seconds, std::function<void()> ended = {});

private:
	TaskScope _timers;
};
