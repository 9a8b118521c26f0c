/*
 * Makes effects that stay hidden until PlayParticle, and starts or stops all particle systems in
 * an object's tree together.
 */
#include "game/screens/UIEffects.h"

#include "engine/render/ParticleSystem.h"
#include "game/base/Application.h"
#include "game/screens/UIAssets.h"

Object* CreateUIEffect(const std::string& effectName, Object& parent)
{
	return CreateUIObject("Effect/UI/" + effectName, Application::Instance().ResType(), parent);
}

Object* CreateParticle(const std::string& address, Object& parent)
{
	Object* effect = CreateUIObject(address, eResourceLoadType::Lobby, parent);
	// Drops the template's own turn, which BuildHidden keeps. CreateUIEffect leaves out this step.
	if (effect)
		effect->ResetLocalPose();
	return effect;
}

Object& CreateParticle(const Object& original, Object& parent)
{
	Object& copy = original.Clone(&parent);
	copy.SetActive(false);
	copy.ResetLocalPose();
	return copy;
}

void PlayParticle(Object& object)
{
	object.SetActive(true);
	for (ParticleSystem* particles : object.FindAllInTree<ParticleSystem>())
	{
		// Stopped first, so that an effect that is still running begins anew instead of going on.
		particles->Stop(true);
		particles->Play();
	}
}

void StopParticle(Object& object)
{
	for (ParticleSystem* particles : object.FindAllInTree<ParticleSystem>())
		particles->Stop(true);
	object.SetActive(false);
}
