#include "game/characters/events/EffectPlayback.h"

#include "engine/render/ParticleSystem.h"

void StartEffect(Object& effect)
{
	effect.SetActive(false);
	effect.SetActive(true);
	for (ParticleSystem* system : effect.FindAllInTree<ParticleSystem>())
		if (!system->IsPlaying())
			system->Play(false);
}

void SetEffectSpeed(Object& effect, float speed)
{
	for (ParticleSystem* system : effect.FindAllInTree<ParticleSystem>(true))
		system->simulationSpeed = speed;
}

float EffectDuration(const Object& effect)
{
	float longest = 0;
	for (const ParticleSystem* system : effect.FindAllInTree<ParticleSystem>(true))
		longest = std::max(longest, system->startDelay + system->duration + (system->loops ? 0 : system->lifetime.y));
	return longest;
}

void StopEffImmediate(Object& effect, Object* parent)
{
	effect.SetActive(false);
	if (parent != nullptr)
		effect.SetParent(parent);
}

static Task StopAfter(Ref<Object> effect, Ref<Object> parent, float seconds, std::function<void()> ended)
{
	co_await Seconds(seconds);
	if (effect)
		StopEffImmediate(*effect, parent.Get());
	if (ended)
		ended();
}

TaskHandle EffectTimers::RegisterStopEff(Object& effect, Object* parent, std::function<void()> ended)
{
	return RegisterStopEffByDuration(effect, parent, EffectDuration(effect), std::move(ended));
}

TaskHandle EffectTimers::RegisterStopEffByDuration(Object& effect, Object* parent, float seconds, std::function<void()> ended)
{
	return _timers.Start(StopAfter(effect, parent, seconds, std::move(ended)));
}
