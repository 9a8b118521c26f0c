/*
 * Connects addresses with the records that keep loaded assets alive. A load looks for a record
 * first, then picks the newest address, asks Assets and records the result under a group. The
 * records and catalogs live in the world's Assets, while this class holds only its active catalog,
 * the two paths and a start flag. Letting a record go is also what destroys a created object, so
 * code that ends a scene releases groups rather than single objects. The catalog must be applied
 * before loads, because NewestOf asks the catalogs.
 */
#include "game/services/AddressableMgr.h"

#include "engine/animation/Animation.h"
#include "engine/asset/Assets.h"
#include "engine/core/Text.h"
#include "engine/scene/Template.h"
#include "game/base/Application.h"
#include "game/core/AppMgr.h"
#include "game/services/GameContent.h"

#include <algorithm>

using enum eResourceLoadType;

// No slash is added after GetPath(), so that path has to bring its own. With "P/", LIVE and
// "1.2.0" the result is "P/live/GALAXY/1.2.0".
std::string AddressablePath::RemotePath()
{
	const Application& app = Application::Instance();
	return app.GetPath() + ToLower(EnumName(app.ServerType)) + "/GALAXY/" + app.BundleVersion;
}

AddressableMgr::AddressableMgr()
	: DownLoadLabelList{ "Shader", "Duplicate Asset Isolation", "UI_Prefab_Unit", "UI_Prefab_Slot", "UI_Prefab_Popup",
		  "UI_Common", "Effect_EP1", "Effect_FX_Resources_Ani", "Effect_FX_Resources_Fbx", "Effect_FX_Resources_Materials",
		  "Effect_FX_Resources_PostProcess", "Effect_FX_Resources_Textures", "Effect_Prefsbs_Bg", "Effect_Prefsbs_Boss",
		  "Effect_Prefsbs_Buff", "Effect_Prefsbs_Character", "Effect_Prefsbs_Common", "Effect_Prefsbs_Monster",
		  "Effect_Projectiles", "Effect_UI", "UIIcon", "SoundBGM", "SoundFxBattleVoice", "SoundFx", "SoundFxBattleCommon",
		  "SoundFxVoice", "SoundUI", "LocalBundle", "LocalUnit" }
{
}

std::vector<std::string> AddressableMgr::PlatformLabels()
{
	// Every platform type other than aos gets the iOS labels.
	if (Application::Instance().ConfigData._resLoadPlatformType == eResPlatform::aos)
		return { "UIIcon_AOS", "LocalUnit_AOS", "Temp_AOS" };
	return { "UIIcon_iOS", "LocalUnit_iOS", "Temp_iOS" };
}

void AddressableMgr::OnCreated()
{
	MonoSingleton::OnCreated();
	if (IsDuplicate())
		return;
	KeepAcrossScenes();
	GetWorld().Get<GameContent>();
}

void AddressableMgr::OnTeardown()
{
	// The groups belong to Assets, not to this object, so a duplicate that released them would
	// take the assets away from the real manager.
	if (!IsDuplicate())
	{
		ReleaseCatalog();
		// `Any` is skipped without force, hence the true.
		ReleaseAsset(true, { Lobby, Game, VN, Any });
	}
	MonoSingleton::OnTeardown();
}

// Start and catalog --------------------------------------------------------------------------------------------------

TaskOf<bool> AddressableMgr::InitAsync()
{
	if (!_binit && !GetAssets().Catalogs().empty())
		_binit = true; // somebody else was first, and what he has loaded stays
	if (!_binit && GetAssets().Initialize())
	{
		_binit = true;
		// Only a fresh start empties the groups; the branch above leaves them alone.
		Groups().ReleaseAll();
	}
	co_return _binit;
}

void AddressableMgr::Init(const Callback& callback)
{
	// The manager and callback are parameters, not captures: parameters are kept in the
	// coroutine's frame, whereas the lambda itself is gone after this statement.
	StartTask([](AddressableMgr& self, Callback callback) -> Task {
		if (co_await self.InitAsync() && callback)
			callback();
	}(*this, callback));
}

void AddressableMgr::ReleaseCatalog()
{
	if (_activeCatalog)
		GetAssets().RemoveCatalog(_activeCatalog);
	_activeCatalog = nullptr;
}

Task AddressableMgr::LoadAndApplyCatalog(std::string catalogPath, std::string hashPath)
{
	ReleaseCatalog();
	// Kept even if the load fails, because CheckUpdateCatalog asks for the same paths again. They
	// are copied here since the arguments are moved from below.
	_catalogPath = catalogPath;
	_hashPath = hashPath;
	const auto catalog = co_await GetAssets().LoadCatalog(std::move(catalogPath), std::move(hashPath));
	// The old catalog went before the load began, so a failure leaves none; GameContent and
	// Animation are then not dropped.
	if (!catalog)
		co_return;
	ReleaseCatalog(); // another call may have been quicker
	_activeCatalog = catalog;
	GetAssets().AddCatalog(catalog);
	GetAssets().ClearUnusedCache();
	GetWorld().Get<GameContent>().Drop();
	GetWorld().Get<Animation>().Drop();
}

// Lets go of the assets first and waits a frame, then clears the cache label by label. The catalog
// is still in place during that and goes last.
Task AddressableMgr::Release()
{
	co_await AppMgr::Instance().ReleaseAssets();
	co_await NextFrame();
	std::vector<std::string> labels = DownLoadLabelList;
	for (std::string& label : PlatformLabels())
		labels.push_back(std::move(label));
	for (const std::string& label : labels)
		GetAssets().ClearCache(label);
	ReleaseCatalog();
}

// Loading ------------------------------------------------------------------------------------------------------------

bool AddressableMgr::AddressableResourceExists(std::string_view key) const { return GetAssets().Has(key); }

// For "UI/Shop" it tries "Update/UI/Shop" first, and only then "UI/Shop" itself.
std::string AddressableMgr::NewestOf(std::string_view path) const
{
	std::string newer = GetUpdatePath(path);
	if (AddressableResourceExists(newer))
		return newer;
	return AddressableResourceExists(path) ? std::string(path) : std::string();
}

Asset AddressableMgr::FindLoaded(std::string_view path, eResourceLoadType loadType)
{
	const LoadGroups::Record* record = Groups().Find(path);
	if (record == nullptr)
		return {};
	// A story only borrows: a picture loaded for Lobby stays in Lobby when VN asks for it, so
	// releasing VN does not take it from the screen. The other way round, Lobby takes over what VN
	// had loaded.
	if (loadType != VN)
		Groups().Move(path, static_cast<int>(loadType));
	return record->assets.front();
}

Asset AddressableMgr::LoadAs(std::type_index type, std::string_view path, eResourceLoadType loadType)
{
	if (Asset found = FindLoaded(path, loadType))
		return found;
	const std::string address = NewestOf(path);
	Asset asset = address.empty() ? Asset() : GetAssets().LoadAs(type, address);
	// A failed load leaves no record, so the next call tries again.
	if (asset)
		AddDicAsset(address, loadType, asset);
	return asset;
}

TaskOf<Asset> AddressableMgr::LoadAsAsync(std::type_index type, std::string path, eResourceLoadType loadType)
{
	if (Asset found = FindLoaded(path, loadType))
		co_return found;
	std::string address = NewestOf(path);
	if (address.empty())
		co_return Asset();
	Asset asset = co_await GetAssets().LoadAsAsync(type, std::move(address));
	// Recorded under the address that was asked for, so FindLoaded hits next time even if the
	// "Update/" version was loaded.
	if (asset)
		AddDicAsset(path, loadType, asset);
	co_return asset;
}

Task AddressableMgr::LoadAssetAsync(std::string path)
{
	std::vector<Asset> assets = co_await GetAssets().LoadAll(NewestOf(path));
	// The whole vector is kept as a single asset under the key, so one release lets all of it go.
	if (!assets.empty())
		AddDicAsset(path, Any, std::make_shared<std::vector<Asset>>(std::move(assets)));
}

bool AddressableMgr::IsLoadedAsset(const std::vector<std::string>& paths) const
{
	// One loaded address is enough; an empty list gives false.
	return std::any_of(paths.begin(), paths.end(), [&](const std::string& path) { return Groups().Find(path) != nullptr; });
}

void AddressableMgr::ReleaseAsset(bool bForce, std::initializer_list<eResourceLoadType> groups)
{
	std::vector<int> released;
	// Without force, { Lobby, Any } releases Lobby alone.
	for (const eResourceLoadType group : groups)
		if (bForce || group != Any)
			released.push_back(static_cast<int>(group));
	Groups().Release(released);
}

// Objects ------------------------------------------------------------------------------------------------------------

static Object& Place(const Template& from, World& world, const Vec3& position, const Quat& rotation)
{
	Object& object = from.Build(world);
	object.SetPosition(position);
	object.SetRotation(rotation);
	return object;
}

// Builds a new object on each call, without looking for an earlier record. The pointer does not
// own the object: it is destroyed when the record's AssetInstance dies.
Object* AddressableMgr::CreateAsset(std::string_view path, const Vec3& position, const Quat& rotation, eResourceLoadType loadType)
{
	const auto from = GetAssets().Load<Template>(NewestOf(path));
	if (!from)
		return nullptr;
	Object& object = Place(*from, GetWorld(), position, rotation);
	AddDicAsset(path, loadType, std::make_shared<AssetInstance>(object));
	return &object;
}

// Takes its arguments by value, since it may be suspended after the caller's own are gone. The
// record is in `Any`, so it outlasts an unforced ReleaseAsset.
TaskOf<Object*> AddressableMgr::CreateAssetAsync(std::string path, Vec3 position, Quat rotation)
{
	const auto from = co_await GetAssets().LoadAsync<Template>(NewestOf(path));
	if (!from)
		co_return nullptr;
	Object& object = Place(*from, GetWorld(), position, rotation);
	AddDicAsset(path, Any, std::make_shared<AssetInstance>(object));
	co_return &object;
}

void AddressableMgr::ReleaseInstance(Object& object)
{
	// Searches by object, because a path does not tell which of several instances is meant. The
	// type is checked first, as groups hold other assets too.
	Groups().ReleaseIf(
		[&](const Asset& asset) { return asset.Is<AssetInstance>() && asset.As<AssetInstance>()->object == &object; });
}

void AddressableMgr::ReleaseAssetByPath(std::string_view path) { Groups().Release(path); }

void AddressableMgr::ReleaseAddressableAsset(std::vector<std::string>& paths, int count)
{
	// With { a, b, c } and a count of 2, a and b are released and { c } remains. A count of zero
	// or less does nothing.
	for (; count > 0 && !paths.empty(); count--)
	{
		ReleaseAssetByPath(paths.front());
		paths.erase(paths.begin());
	}
}

void AddressableMgr::AddDicAsset(std::string_view path, eResourceLoadType loadType, Asset asset)
{
	Groups().Add(path, static_cast<int>(loadType), std::move(asset));
}

// The braces make a list of one string, which picks the overload below instead of calling this one
// again.
int64_t AddressableMgr::GetDownloadSize(const std::string& path) { return GetDownloadSize(std::vector{ path }); }

int64_t AddressableMgr::GetDownloadSize(const std::vector<std::string>& paths)
{
	return static_cast<int64_t>(GetAssets().DownloadSize(paths));
}

std::string AddressableMgr::GetDownloadSizeByte(const std::string& path)
{
	return std::to_string(GetDownloadSize(path)) + " byte";
}

TaskOf<int64_t> AddressableMgr::GetDownloadSizeAsync(std::string path)
{
	return GetDownloadSizeAsync(std::vector{ std::move(path) });
}

std::string AddressableMgr::GetPlatformCachePath() const { return GetAssets().Bundles().Folder().string(); }

Assets& AddressableMgr::GetAssets() const { return GetWorld().Get<Assets>(); }

LoadGroups& AddressableMgr::Groups() const { return GetAssets().Groups(); }

void AddressableAutoRelease::OnTeardown()
{
	// Find instead of Instance, because the manager may already be gone when a scene is torn down.
	if (AddressableMgr* assets = AddressableMgr::Find())
		assets->ReleaseInstance(Owner());
}
