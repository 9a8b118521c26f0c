/// The game's one owner of downloadable content: it knows where the running build's content lies, applies the catalog
/// from there, and keeps what was loaded until its scene is over.
///
/// An address may have a newer version below "Update/", which then takes its place.
#pragma once

#include "engine/asset/Asset.h"
#include "engine/asset/Download.h"
#include "engine/asset/LoadGroups.h"
#include "engine/scene/Singleton.h"
#include "schema/AppEnums.h"

#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Assets;
class Catalog;

/// Where the content of the running build lies on the patch server.
struct AddressablePath
{
	static std::string RemotePath();
};

/// An object that was made of a template; it is destroyed when its record is let go.
class AssetInstance
{
public:
	explicit AssetInstance(Object& object) : object(object) {}
	AssetInstance(const AssetInstance&) = delete;
	AssetInstance& operator=(const AssetInstance&) = delete;
	~AssetInstance()
	{
		if (object)
			object->Destroy();
	}

	const Ref<Object> object;
};

class AddressableMgr : public MonoSingleton<AddressableMgr>
{
public:
	COMPONENT(AddressableMgr)
	using Callback = std::function<void()>;

	// Start and catalog --------------------------------------------------------------------------------------------------

	TaskOf<bool> InitAsync();
	/// Calls back when all went well, and else never.
	void Init(const Callback& callback);
	bool bIsInit() const { return _binit; }
	/// Puts a catalog in the place of the last one. Quiet on failure: then there is no catalog.
	Task LoadAndApplyCatalog(std::string catalogPath, std::string hashPath);
	bool HasCatalog() const { return _activeCatalog != nullptr; }
	/// Deletes all that was downloaded, for a fresh patch.
	Task Release();
	/// The labels of the patch, without those of the platform.
	const std::vector<std::string> DownLoadLabelList;
	/// The three labels that only this kind of device downloads.
	static std::vector<std::string> PlatformLabels();

	static std::string GetUpdatePath(std::string_view path) { return std::string("Update/").append(path); }
	bool AddressableResourceExists(std::string_view key) const;
	/// The address to load: the newer version where there is one. Empty when no catalog has either.
	std::string NewestOf(std::string_view path) const;

	// Loading: none when there is no such asset ----------------------------------------------------------------------------

	/// What is loaded already. The address goes over to the group that asks, unless a story does.
	template <class T>
	std::shared_ptr<T> FindAsset(std::string_view path, eResourceLoadType loadType)
	{
		return FindLoaded(path, loadType).template As<T>();
	}
	template <class T>
	std::shared_ptr<T> LoadAsset(std::string_view path, eResourceLoadType loadType)
	{
		return LoadAs(typeid(T), path, loadType).template As<T>();
	}
	template <class T>
	TaskOf<std::shared_ptr<T>> LoadAssetAsync(std::string path, eResourceLoadType loadType)
	{
		const Asset asset = co_await LoadAsAsync(typeid(T), std::move(path), loadType);
		co_return asset.As<T>();
	}
	/// All that the key stands for, kept until everything is let go.
	Task LoadAssetAsync(std::string path);
	void AddDicAsset(std::string_view path, eResourceLoadType loadType, Asset asset);
	/// Whether the first of them that is known is loaded.
	bool IsLoadedAsset(const std::vector<std::string>& paths) const;
	const std::map<std::string, LoadGroups::Record, std::less<>>& DicAddressableInfo() const { return Groups().Records(); }

	/// What was loaded for `Any` goes only by force.
	void ReleaseAsset(bool bForce, std::initializer_list<eResourceLoadType> groups);
	void ReleaseAssetByPath(std::string_view path);
	/// Releases up to `count` from the front of the list, and removes them from it.
	void ReleaseAddressableAsset(std::vector<std::string>& paths, int count);

	// Objects ------------------------------------------------------------------------------------------------------------

	/// Makes an object of a template; it lasts as long as its record.
	Object* CreateAsset(std::string_view path, const Vec3& position, const Quat& rotation, eResourceLoadType loadType);
	TaskOf<Object*> CreateAssetAsync(std::string path, Vec3 position, Quat rotation);
	void ReleaseInstance(Object& object);

	// Sizes and downloads ------------------------------------------------------------------------------------------------

	/// Bytes that are still to be downloaded. An unknown key throws.
	int64_t GetDownloadSize(const std::string& path);
	int64_t GetDownloadSize(const std::vector<std::string>& paths);
	std::string GetDownloadSizeByte(const std::string& path);
	TaskOf<int64_t> GetDownloadSizeAsync(std::string path);
	TaskOf<int64_t> GetDownloadSizeAsync(std::vector<std::string> paths);
	Task DownloadDependenciesAsync(std::string path);
	/// Calls back when the download has ended, well or not; kDownloadHandle shows how far it is.
	void DownloadDependencies(const std::string& path, Callback callback);
	Download kDownloadHandle;

	// Upkeep ---------------------------------------------------------------------------------------------------------------

	/// Downloads everything that the catalogs know.
	Task AllAssetsCheck();
	/// Looks for a newer catalog, and asks the player before it downloads what is fixed.
	Task CheckUpdateCatalog(Callback callback);
	std::string GetPlatformCachePath() const;
	/// Deletes the folders of bundles that the catalog no longer has, on a worker thread.
	Task CleanOldCachePhysical(std::shared_ptr<const Catalog> catalog);
	/// A bundle's name as its folder in the cache begins with: "ui_common" for "UI_Common_3f2a.bundle".
	static std::string KeywordOf(std::string_view bundleFile);
	static int64_t GetDirectorySize(const std::string& folder);
	static void DeleteEmptySubDirectories(const std::string& folder);

	AddressableMgr();

protected:
	void OnCreated() override;
	void OnTeardown() override;

private:
	Assets& GetAssets() const;
	LoadGroups& Groups() const;
	Asset FindLoaded(std::string_view path, eResourceLoadType loadType);
	Asset LoadAs(std::type_index type, std::string_view path, eResourceLoadType loadType);
	TaskOf<Asset> LoadAsAsync(std::type_index type, std::string path, eResourceLoadType loadType);
	void ReleaseCatalog();

	bool _binit = false;
	std::shared_ptr<const Catalog> _activeCatalog;
	std::string _catalogPath, _hashPath;
};

/// For templates that are made with CreateAsset and end by themselves: their record goes with them.
class AddressableAutoRelease : public Component
{
	COMPONENT(AddressableAutoRelease)

protected:
	void OnTeardown() override;
};
