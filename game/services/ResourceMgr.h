/// The one way in which screens, figures, effects, sounds and battles get their assets. None means that there is no such
/// asset: the caller then shows nothing.
///
///     kIcon->SetTexture(ResourceMgr::Instance().LoadAsset<Texture>("Icon/Item/1.png", app.ResType()));
///
/// Assets come by address from the content catalog, by path from what is built in, or by name from the few bundles that
/// hold tables and settings.
#pragma once

#include "engine/asset/BundleManifest.h"
#include "engine/scene/Template.h"
#include "game/services/AddressableMgr.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

class Bundle;

class ResourceMgr : public MonoSingleton<ResourceMgr>
{
public:
	COMPONENT(ResourceMgr)

	// By address -----------------------------------------------------------------------------------------------------------

	template <class T>
	std::shared_ptr<T> LoadAsset(std::string_view path, eResourceLoadType loadType)
	{
		return AddressableMgr::Instance().LoadAsset<T>(path, loadType);
	}
	/// Ends with the task that awaits it.
	template <class T>
	TaskOf<std::shared_ptr<T>> LoadAssetAsync(std::string path, eResourceLoadType loadType)
	{
		return AddressableMgr::Instance().LoadAssetAsync<T>(std::move(path), loadType);
	}

	/// Makes objects of a template, at the top level of the open scene or below a parent.
	Object* CreateAsset(std::string_view path, eResourceLoadType loadType, Object* parent = nullptr);
	TaskOf<Object*> CreateAssetAsync(std::string path, eResourceLoadType loadType, Ref<Object> parent = {});
	/// The component of the new object. Without one the object stays all the same.
	template <class T>
	T* CreateAsset(std::string_view path, eResourceLoadType loadType, Object* parent = nullptr)
	{
		return FindIn<T>(CreateAsset(path, loadType, parent));
	}
	template <class T>
	TaskOf<T*> CreateAssetAsync(std::string path, eResourceLoadType loadType, Ref<Object> parent = {})
	{
		co_return FindIn<T>(co_await CreateAssetAsync(std::move(path), loadType, parent));
	}

	/// A copy; none while the game is quitting.
	Object* Instantiate(const Object& original) const { return _isQuitting ? nullptr : &original.Clone(); }
	template <class T>
	T* Instantiate(const Object& original) const
	{
		return FindIn<T>(Instantiate(original));
	}

	// Built in -------------------------------------------------------------------------------------------------------------

	/// By path without ending, and kept for the whole run.
	template <class T>
	std::shared_ptr<T> LoadResourceFromCache(const std::string& path)
	{
		return LoadResource(typeid(T), path).template As<T>();
	}
	/// A text file beside the game; empty when it cannot be read.
	std::string LoadStreamingAsset(std::string_view path) const;

	// By the name of a bundle ------------------------------------------------------------------------------------------------

	/// Fetches the list of these bundles, once for each version of the content. Until that has worked, none of them opens.
	Task LoadManifestAsync();
	bool HasManifest() const { return _manifest.has_value(); }
	/// Why the last of them did not arrive.
	eDownloadFault BundleFault() const { return _bundleFault; }
	/// The asset with the last name of the path: "game.asset" for "table/game.asset".
	template <class T>
	TaskOf<std::shared_ptr<T>> LoadAssetBundleAsync(std::string bundleName, std::string fullPath)
	{
		const auto bundle = co_await OpenBundle(std::move(bundleName));
		co_return bundle ? ReadFrom(*bundle, typeid(T), NameIn(fullPath)).template As<T>() : nullptr;
	}
	/// None when it cannot be had. It stays open until ReleaseAssetBundle.
	TaskOf<std::shared_ptr<const Bundle>> OpenBundle(std::string bundleName);
	void ReleaseAssetBundle();
	void Release();

	static std::string_view NameIn(std::string_view fullPath) { return fullPath.substr(fullPath.rfind('/') + 1); }

protected:
	void OnCreated() override;
	void OnAppQuit() override;

private:
	template <class T>
	static T* FindIn(Object* object)
	{
		return object != nullptr ? object->Find<T>() : nullptr;
	}
	Asset LoadResource(std::type_index type, const std::string& path);
	Asset ReadFrom(const Bundle& bundle, std::type_index type, std::string_view name);
	Assets& GetAssets() const;

	std::map<std::string, Asset> _resources;
	std::optional<BundleManifest> _manifest;
	std::string _manifestUrl;
	eDownloadFault _bundleFault = eDownloadFault::None;
	std::map<std::string, std::shared_ptr<const Bundle>> _bundles;
	bool _isQuitting = false;
};
