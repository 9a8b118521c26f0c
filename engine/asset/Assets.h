/// Everything that is loaded by address, from wherever it comes: content that a patch server or a folder offers, and
/// what is packaged with the game.
///
///     std::shared_ptr<Texture> icon = assets.Load<Texture>("Icon/Item/1.png");              // null when missing
///     std::shared_ptr<Sound> music = co_await assets.LoadAsync<Sound>("Sound/BGM/1.ogg");   // without a hitch
///
/// An asset lives as long as somebody holds it. With a group given, the group holds it, too.
#pragma once

#include "engine/asset/Asset.h"
#include "engine/asset/BundleStore.h"
#include "engine/asset/Catalog.h"
#include "engine/asset/LoadGroups.h"
#include "engine/scene/World.h"

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

/// What a reader makes an asset of.
struct AssetFile
{
	std::string address;
	AssetBytes bytes;
};

struct AssetFolders
{
	/// Comes with the game: "Resources.bundle", "Addressables/catalog.json", and plain files.
	std::filesystem::path packaged;
	/// Where downloads are kept. Without it nothing can be downloaded.
	std::filesystem::path cache;
	DownloadPatience patience = {};
};

/// How much of each frame may go into finishing what was loaded in the background.
enum class eLoadingPriority
{
	Low, // a little, so that animations run smoothly meanwhile
	High // whatever has arrived
};

class Assets : public Service
{
public:
	explicit Assets(World& world) : Assets(world, {}) {}
	Assets(World& world, AssetFolders folders);
	~Assets() override;
	const AssetFolders& Folders() const { return _folders; }

	// Types --------------------------------------------------------------------------------------------------------------

	/// How assets of a type are deserialized, on the main thread. Addresses with one of the endings are of this type
	/// for whoever does not say which one he wants. A reader throws when the bytes are wrong; the load then gives null.
	template <class T>
	void AddReader(const std::vector<std::string>& endings, std::function<std::shared_ptr<T>(const AssetFile&)> reader)
	{
		_readers[typeid(T)] = [reader = std::move(reader)](const AssetFile& file) { return Asset(reader(file)); };
		for (const std::string& ending : endings)
			_types.insert_or_assign(ending, std::type_index(typeid(T)));
	}

	// Catalogs -----------------------------------------------------------------------------------------------------------

	/// Takes up the catalog that comes with the game. False when it cannot be read; without packaged content all is well.
	bool Initialize();
	/// Loads a catalog, and checks it against the hash that lies beside it. Null when that fails; the log says why.
	TaskOf<std::shared_ptr<const Catalog>> LoadCatalog(std::string url, std::string hashUrl);
	void AddCatalog(std::shared_ptr<const Catalog> catalog);
	void RemoveCatalog(const std::shared_ptr<const Catalog>& catalog);
	void RemoveAllCatalogs();
	const std::vector<std::shared_ptr<const Catalog>>& Catalogs() const { return _catalogs; }

	/// Whether any catalog knows the address or label.
	bool Has(std::string_view key) const;
	/// The asset at the address, or all that carry the label.
	std::vector<AssetLocation> Locate(std::string_view key) const;

	// Downloads ----------------------------------------------------------------------------------------------------------

	/// Bytes that are not here yet. A key that no catalog knows throws an AssetError.
	uint64_t DownloadSize(const std::vector<std::string>& keys);
	uint64_t DownloadSize(const std::vector<AssetLocation>& locations);
	TaskOf<uint64_t> DownloadSizeAsync(std::vector<std::string> keys);
	[[nodiscard]] Download Fetch(const std::vector<std::string>& keys);
	[[nodiscard]] Download Fetch(const std::vector<AssetLocation>& locations);
	/// Blocks until it is done.
	void Finish(const Download& download) { _bundles->Finish(download); }

	/// Whether a load may download the bundles that it needs, as it does at first. Where it may not, it gives null for what is
	/// not here. `Fetch` always downloads.
	void LetLoadsDownload(bool isAllowed) { _loadsDownload = isAllowed; }

	/// Blocks until no request or download is under way. Whoever steps the clock by hand calls it before each frame, so that
	/// the clock cannot outrun a server.
	void FinishTransfers();

	/// The downloaded bundles of a key, all that no catalog names any more, or all.
	void ClearCache(std::string_view key);
	void ClearUnusedCache();
	void ClearWholeCache();
	BundleStore& Bundles() { return *_bundles; }

	// Loading ------------------------------------------------------------------------------------------------------------

	/// Null when no catalog has the address or when it cannot be loaded. Downloads first what is missing, and blocks
	/// meanwhile; when the server does not answer, such loads give null for the next ten seconds.
	template <class T>
	std::shared_ptr<T> Load(std::string_view address)
	{
		return LoadAs(typeid(T), address).template As<T>();
	}
	template <class T>
	TaskOf<std::shared_ptr<T>> LoadAsync(std::string address)
	{
		const Asset asset = co_await LoadAsAsync(typeid(T), std::move(address));
		co_return asset.As<T>();
	}
	/// The same, and keeps it for the group.
	template <class T>
	std::shared_ptr<T> Load(std::string_view address, int group)
	{
		if (const Asset* held = Held(typeid(T), address, group))
			return held->As<T>();
		return Hold(address, group, LoadAs(typeid(T), address)).template As<T>();
	}
	template <class T>
	TaskOf<std::shared_ptr<T>> LoadAsync(std::string address, int group)
	{
		if (const Asset* held = Held(typeid(T), address, group))
			co_return held->As<T>();
		const Asset asset = co_await LoadAsAsync(typeid(T), address);
		co_return Hold(address, group, asset).template As<T>();
	}
	/// In the type that the address's ending stands for.
	TaskOf<Asset> LoadAnyAsync(std::string address) { return LoadAsAsync(TypeOf(address), std::move(address)); }
	/// All that carry a label, without those that could not be loaded.
	TaskOf<std::vector<Asset>> LoadAll(std::string key);
	void SetLoadingPriority(eLoadingPriority priority) { _priority = priority; }
	eLoadingPriority LoadingPriority() const { return _priority; }
	LoadGroups& Groups() { return _groups; }
	const LoadGroups& Groups() const { return _groups; }

	// What comes with the game ---------------------------------------------------------------------------------------------

	/// By path without ending: "Font/KOR". Null when there is no such resource.
	template <class T>
	std::shared_ptr<T> LoadBuiltIn(std::string_view path)
	{
		return ReadBuiltIn(typeid(T), path).template As<T>();
	}
	/// The bytes of any content, downloaded or built in; nullopt when there is no such file. For parts of the engine that take
	/// their files through a function.
	std::optional<std::string> ReadFile(std::string_view address);
	/// The same without a copy.
	std::optional<AssetBytes> ReadBytes(std::string_view address);
	/// A text file in the packaged folder; empty when it cannot be read.
	std::string ReadPackagedText(std::string_view path) const;

	// Bundles by name ------------------------------------------------------------------------------------------------------

	/// Gives a bundle of a manifest, downloaded only when this very version is not here. Throws an AssetError on failure; a
	/// DownloadError when it did not arrive.
	TaskOf<std::shared_ptr<const Bundle>> OpenBundle(BundleInfo bundle);
	/// An asset in an open bundle; null when there is no such name.
	template <class T>
	std::shared_ptr<T> Read(const Bundle& bundle, std::string_view name)
	{
		return ReadAs(typeid(T), bundle, name).template As<T>();
	}
	BundleStore& NamedBundles() { return *_namedBundles; }
	TaskOf<HttpAnswer> Get(std::string url);

	// For a type that is known only at run time ----------------------------------------------------------------------------

	Asset LoadAs(std::type_index type, std::string_view address);
	TaskOf<Asset> LoadAsAsync(std::type_index type, std::string address);
	Asset ReadAs(std::type_index type, const Bundle& bundle, std::string_view name);
	Asset ReadBuiltIn(std::type_index type, std::string_view path);

	void Run(ePhase phase) override;

private:
	using Reader = std::function<Asset(const AssetFile&)>;

	std::type_index TypeOf(std::string_view address) const;
	std::vector<AssetLocation> LocateAll(const std::vector<std::string>& keys) const;
	static std::vector<const BundleInfo*> BundlesOf(const std::vector<AssetLocation>& locations);
	std::optional<AssetLocation> LocateAsset(std::string_view address) const;
	Asset Alive(std::type_index type, std::string_view address) const;
	void OpenResources();
	Asset Make(std::type_index type, const AssetFile& file) const;
	Asset Remember(std::string_view address, Asset asset);
	const Asset* Held(std::type_index type, std::string_view address, int group);
	const Asset& Hold(std::string_view address, int group, const Asset& asset);

	AssetFolders _folders;
	Http _http;
	// Shared with worker threads that may outlive us by a moment.
	std::shared_ptr<BundleStore> _bundles, _namedBundles;
	std::vector<std::shared_ptr<const Catalog>> _catalogs;
	bool _isInitialized = false;
	bool _loadsDownload = true;
	eLoadingPriority _priority = eLoadingPriority::High;
	double _loadingTime = 0;  // seconds of this frame
	double _offlineUntil = 0; // until then, loads that must be over at once do without the server

	std::map<std::type_index, Reader> _readers;
	std::map<std::string, std::type_index, std::less<>> _types; // by ending
	/// What is alive, so that nothing is in memory twice.
	std::map<std::pair<std::type_index, std::string>, std::weak_ptr<void>> _loaded;
	size_t _loadedLimit = 1000; // then the dead ones are swept out
	LoadGroups _groups;

	std::shared_ptr<const Bundle> _resources;
	std::map<std::string, std::string, std::less<>> _resourceNames; // full name by path without ending
};
