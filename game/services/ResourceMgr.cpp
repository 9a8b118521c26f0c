/*
 * Builds objects from templates, keeps built-in assets by path, and opens bundles by name. Bundles
 * need an order of calls: LoadManifestAsync has to succeed before OpenBundle gives anything, even
 * a bundle that is open already. Opened bundles stay in _bundles until they are released, and a
 * failed download drops the list, so that it must be loaded again first.
 */
#include "game/services/ResourceMgr.h"

#include "engine/asset/Assets.h"
#include "engine/core/Log.h"
#include "game/base/Application.h"
#include "game/core/Host.h"

using enum eResourceLoadType;

void ResourceMgr::OnCreated()
{
	MonoSingleton::OnCreated();
	// A second instance must not outlive its scene beside the first.
	if (!IsDuplicate())
		KeepAcrossScenes();
}

void ResourceMgr::OnAppQuit()
{
	// From here on Instantiate makes no more copies.
	_isQuitting = true;
	Release();
	MonoSingleton::OnAppQuit();
}

void ResourceMgr::Release()
{
	_resources.clear();
	ReleaseAssetBundle();
}

Object* ResourceMgr::CreateAsset(std::string_view path, eResourceLoadType loadType, Object* parent)
{
	const auto from = LoadAsset<Template>(path, loadType);
	return from ? &from->Build(GetWorld(), parent) : nullptr;
}

TaskOf<Object*> ResourceMgr::CreateAssetAsync(std::string path, eResourceLoadType loadType, Ref<Object> parent)
{
	// Noted before the wait, since an empty parent afterwards can mean two things: none was asked
	// for, and the object goes to the top level, or it has gone meanwhile, and nothing is built.
	const bool hadParent = static_cast<bool>(parent);
	const auto from = co_await LoadAssetAsync<Template>(std::move(path), loadType);
	if (!from || (hadParent && !parent)) // nobody is left to show it
		co_return nullptr;
	co_return &from->Build(GetWorld(), parent.Get());
}

Asset ResourceMgr::LoadResource(std::type_index type, const std::string& path)
{
	// Assets are kept by path alone. The same path asked for as another type is read anew and
	// replaces the kept one; a failed read is not kept, so the next call tries again.
	if (const auto kept = _resources.find(path); kept != _resources.end() && kept->second.Type() == type)
		return kept->second;
	Asset resource = GetAssets().ReadBuiltIn(type, path);
	if (resource)
		_resources.insert_or_assign(path, resource);
	return resource;
}

Asset ResourceMgr::ReadFrom(const Bundle& bundle, std::type_index type, std::string_view name)
{
	return GetAssets().ReadAs(type, bundle, name);
}

/// Changes with every request, so that no cache on the way answers with something old.
static std::string Ticks(World& world) { return "?t=" + std::to_string(world.Get<Host>().GetClock().LocalNow().Ticks()); }

Task ResourceMgr::LoadManifestAsync()
{
	const std::string url =
		AddressablePath::RemotePath() + "/AssetBundles/" + std::string(EnumName(Application::GetActiveTarget()));
	_bundleFault = eDownloadFault::None;
	// Compared without the ticks, which would make every address a new one.
	if (_manifest && _manifestUrl == url)
		co_return;
	_manifest.reset(); // the server has gone over to another version meanwhile
	ReleaseAssetBundle();
	const HttpAnswer answer = co_await GetAssets().Get(url + Ticks(GetWorld()));
	try
	{
		// Thrown so that a failed request ends like an unreadable list: it is logged, and
		// HasManifest stays false.
		if (!answer.IsSuccess())
			throw AssetError(answer.error);
		_manifest = BundleManifest::Read(*Bundle::FromBytes(answer.body));
		_manifestUrl = url;
	}
	catch (const AssetError& error)
	{
		Log::Exception(error, "Loading the list of bundles from " + url);
	}
}

/// Bundles that come with the game have a list of their own: the server may be further than this installation.
static BundleInfo FindPackaged(const Assets& assets, const std::string& bundleName)
{
	const std::filesystem::path folder = assets.Folders().packaged / "AssetBundles" / EnumName(Application::GetActiveTarget());
	const auto list = Bundle::FromFile(folder / EnumName(Application::GetActiveTarget()));
	if (!list)
		throw AssetError("The list of the packaged bundles is missing.");
	// Copied, because the list read here is gone at the end of the statement.
	const BundleManifest::Version version = BundleManifest::Read(*list).bundles[bundleName];
	return { .name = bundleName, .hash = version.hash, .size = version.size, .packaged = folder / bundleName };
}

TaskOf<std::shared_ptr<const Bundle>> ResourceMgr::OpenBundle(std::string bundleName)
{
	if (!_manifest)
		co_return nullptr;
	if (const auto open = _bundles.find(bundleName); open != _bundles.end())
		co_return open->second;
	const auto version = _manifest->bundles.find(bundleName);
	if (version == _manifest->bundles.end())
		co_return nullptr;
	_bundleFault = eDownloadFault::None;
	try
	{
		BundleInfo info{ bundleName, version->second.hash, version->second.size };
		// The bundle comes either from the server or from the installation. FindPackaged can
		// throw, so the choice is made inside the try.
		if (Application::Instance().ConfigData._updateBundle)
			info.url = AddressablePath::RemotePath() + "/AssetBundles/" + bundleName + Ticks(GetWorld());
		else
			info = FindPackaged(GetAssets(), bundleName);
		const auto bundle = co_await GetAssets().OpenBundle(info);
		// Only FindPackaged fills in this path, so an empty one means that the bundle came by its
		// url.
		if (info.packaged.empty())
			GetAssets().NamedBundles().RemoveOthers(info);
		_bundles[bundleName] = bundle;
		co_return bundle;
	}
	catch (const DownloadError& error)
	{
		Log::Exception(error, "Opening the bundle " + bundleName);
		_bundleFault = error.fault;
		_manifest.reset(); // the list may be what is wrong: the next try looks at it anew
	}
	catch (const AssetError& error)
	{
		// Unlike a failed download, this leaves the fault at None and keeps the list.
		Log::Exception(error, "Opening the bundle " + bundleName);
	}
	co_return nullptr;
}

std::string ResourceMgr::LoadStreamingAsset(std::string_view path) const { return GetAssets().ReadPackagedText(path); }

// Whoever still holds a bundle keeps it; only the manager's own share ends here.
void ResourceMgr::ReleaseAssetBundle() { _bundles.clear(); }

Assets& ResourceMgr::GetAssets() const { return GetWorld().Get<Assets>(); }
