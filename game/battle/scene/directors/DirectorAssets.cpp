/*
 * Brings the battle's timelines into the scene switched off, so that a director can be prepared
 * before anything of it runs, and holds two steps the directors share: standing on a unit's model,
 * and stopping the rig's shake once a virtual camera is done.
 */
#include "game/battle/scene/directors/DirectorAssets.h"

#include "engine/core/Log.h"
#include "game/base/Application.h"
#include "game/characters/camera/DravixCamera.h"
#include "game/characters/model/DravixUnit.h"
#include "game/services/ResourceMgr.h"

Object* CreateIfPresent(const std::string& address)
{
	if (!AddressableMgr::Instance().AddressableResourceExists(address))
		return nullptr;
	Object* instance = ResourceMgr::Instance().CreateAsset(address, Application::Instance().ResType());
	if (instance != nullptr)
		instance->SetActive(false);
	return instance;
}

void ReportDirectorWithout(const Object& instance, const ClassInfo& type)
{
	Log::Error("The template of '" + instance.Path() + "' has no " + type.Name() + ".");
}

void StandOnModel(Object& object, const DravixUnit& unit)
{
	// The unit's own root stands in while it has no model.
	const Object& model = unit.GetAniEvent() != nullptr ? unit.GetAniEvent()->Owner() : unit.Owner();
	object.SetPosition(model.Position());
	object.SetRotation(model.Rotation());
}

void ReturnCameraToRig()
{
	if (DravixCamera* rig = World::Current().FindFirst<DravixCamera>())
		rig->StopShake();
}
