/*
 * Turns addresses into hidden objects and textures. Templates are looked for among the loaded
 * assets first, under the address with \".prefab\", and then among the built-in resources under
 * the bare address. Whatever is found for an object goes through BuildHidden, which leaves it to
 * the caller to switch it on.
 */
#include "game/screens/UIAssets.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/task/Fault.h"
#include "game/base/Application.h"
#include "game/base/Utility.h"
#include "game/services/ResourceMgr.h"

static std::shared_ptr<const Template> FindBuiltIn(const std::string& address)
{
	return ResourceMgr::Instance().LoadResourceFromCache<Template>(address);
}

TaskOf<std::shared_ptr<const Template>> LoadUITemplate(std::string address, eResourceLoadType group)
{
	std::shared_ptr<const Template> found = co_await ResourceMgr::Instance().LoadAssetAsync<Template>(address + ".prefab", group);
	co_return found ? found : FindBuiltIn(address);
}

Object* CreateUIObject(const std::string& address, eResourceLoadType group, Object& parent)
{
	try
	{
		std::shared_ptr<const Template> found = ResourceMgr::Instance().LoadAsset<Template>(address + ".prefab", group);
		if (!found)
			found = FindBuiltIn(address);
		if (found)
			return &BuildHidden(*found, address, parent);
		Log::Error("There is no template '" + address + "'.");
	}
	catch (...)
	{
		// A fault while loading or building ends here too, so callers need to handle only a null
		// result.
		LogFault("Making '" + address + "'", nullptr, std::current_exception());
	}
	return nullptr;
}

TexturePtr LoadTexture(std::string_view address)
{
	if (address.empty())
		return nullptr;
	TexturePtr texture = ResourceMgr::Instance().LoadAsset<Texture>(address, Application::Instance().ResType());
	if (!texture)
		Log::Error(Format("There is no texture '{0}'.", address));
	return texture;
}

Object& BuildHidden(const Template& from, const std::string& address, Object& parent)
{
	// Built on a switched-off object, so that no hook runs before it stands in its place.
	struct Nursery
	{
		Object& object;
		// Runs on return, when the new object has already moved out, and also when Build throws,
		// so that nothing half made stays below the parent.
		~Nursery() { object.DestroyNow(); }
	} nursery{ parent.AddChild("Nursery") };
	nursery.object.SetActive(false);
	Object& made = from.Build(parent.GetWorld(), &nursery.object);
	made.SetName(std::string(GetNameFromPath(address)));
	// Before it moves: below an active parent it would otherwise come alive at once, with its
	// place not yet set.
	made.SetActive(false);
	made.SetParentLocally(&parent);
	made.SetLocalPose(Vec3(0), made.LocalRotation(), Vec3(1));
	return made;
}
