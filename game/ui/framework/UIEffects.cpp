/*
 * Creates effects below a parent object, and starts or stops all particle systems of an object's
 * tree together, showing or hiding the object with them.
 */
#include "game/ui/framework/UIEffects.h"

#include "engine/render/ParticleSystem.h"
#include "game/base/Application.h"
#include "game/ui/framework/UIAssets.h"

Object* CreateUIEffect(const std::string& effectName, Object& parent)
{
	return CreateUIObject("Effect/UI/" + effectName, Application::Instance().ResType(), parent);
}

Object* CreateParticle(const std::string& address, Object& parent)
{
	return CreateUIObject(address, eResourceLoadType::Lobby, parent);
}

void PlayParticle(Object& object)
{
	object.SetActive(true);
	for (ParticleSystem* particles : object.FindAllInTree<ParticleSystem>())
	{
		// Stopped first, so that an effect that is still running starts over.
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
