/*
 * Finds assets by address in content catalogs, fetches the bundles they lie in and turns their
 * bytes into objects with the reader entered for the type. A load asks Alive for an object still
 * in use, then goes through LocateAsset and the bundle store to Make and Remember. `_loaded` holds
 * weak pointers, so it shares assets without keeping them, and it is emptied when the catalogs
 * change. Run drives the transfers once per frame. Bundles opened by name have a store of their
 * own, and what comes with the game is found without a catalog.
 */
#include "engine/asset/Assets.h"

#include "engine/asset/PictureFile.h"
#include "engine/core/Codecs.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"

#include <algorithm>
#include <chrono>
#include <set>
#include <thread>

namespace
{

std::string_view WithoutEnding(std::string_view path)
{
	// Only a dot in the last part of the path counts: "BG/Hall.png" becomes "BG/Hall", while
	// "v1.2/Hall" stays whole.
	const size_t dot = path.rfind('.');
	return dot == std::string_view::npos || path.find('/', dot) != std::string_view::npos ? path : path.substr(0, dot);
}

/// "BG/Hall.png[Night]" is a part of the file "BG/Hall.png"; whoever reads it sees the whole address.
std::string_view FileOf(std::string_view address)
{
	return address.ends_with(']') ? address.substr(0, address.rfind('[')) : address;
}

/// The folder that an address of a file lies in.
std::string FolderOf(std::string_view url)
{
	// The query goes first, as it may hold slashes of its own: "a/catalog.json?x=b/c" gives "a".
	url = url.substr(0, url.find('?'));
	return std::string(url.substr(0, url.rfind('/')));
}

std::filesystem::path Below(const std::filesystem::path& folder, const char* name)
{
	// An empty folder means that there is none. Joined with a name it would become a relative path
	// in the working directory.
	return folder.empty() ? folder : folder / name;
}

constexpr double kLowPriorityTime = 0.002; // seconds of each frame

// A steady clock, so that setting the system's time does not disturb the measuring.
double GetSeconds() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

/// What must be whole before an asset is read: its own bundle, and those that it needs and that may have to be downloaded.
/// A packaged one could not be replaced anyway, so it is not hashed until something is read from it.
std::vector<const BundleInfo*> NeededToRead(const AssetLocation& location)
{
	// The asset's own bundle stands first in the list and stays in it even when it is packaged.
	std::vector<const BundleInfo*> needed = location.bundles;
	std::erase_if(
		needed, [&](const BundleInfo* bundle) { return bundle != location.bundles.front() && !bundle->packaged.empty(); });
	return needed;
}

/// Nullopt while something of it has to be downloaded. For worker threads.
std::optional<AssetBytes> ReadIfHere(BundleStore& store, const AssetLocation& location)
{
	if (!store.Missing(NeededToRead(location)).empty())
		return std::nullopt;
	const auto bundle = store.Find(*location.bundles.front());
	return bundle ? std::optional(bundle->Read(location.address)) : std::nullopt;
}

} // namespace

Assets::Assets(World& world, AssetFolders folders)
	: _folders(std::move(folders)),
	  _bundles(std::make_shared<BundleStore>(_http, Below(_folders.cache, "Shared"), _folders.patience)),
	  _namedBundles(std::make_shared<BundleStore>(_http, Below(_folders.cache, "Named"), _folders.patience))
{
	// Has no endings of its own: it is what TypeOf falls back on, and what reads any file as it
	// is.
	AddReader<AssetBytes>({}, [](const AssetFile& file) { return std::make_shared<AssetBytes>(file.bytes); });
	AddReader<std::string>({ ".txt", ".json", ".csv", ".xml" },
		[](const AssetFile& file) { return std::make_shared<std::string>(file.bytes.View()); });
	AddReader<PictureFile>(
		{ ".png" }, [](const AssetFile& file) { return std::make_shared<PictureFile>(PictureFile::Read(file.bytes)); });
	world.Enter(ePhase::Input, *this);
}

Assets::~Assets()
{
	// Worker tasks share these stores and may outlive this object, so letting go of the pointers
	// here would not end the stores.
	_bundles->Close();
	_namedBundles->Close();
}

void Assets::Run(ePhase)
{
	// A new frame has its whole time for low-priority loads again.
	_loadingTime = 0;
	_http.Poll();
	_bundles->Poll();
	_namedBundles->Poll();
}

void Assets::FinishTransfers()
{
	// Blocks until everything is idle. No frame runs meanwhile, so it has to call Run itself; the
	// short sleep keeps it from using up a processor core.
	while (!_http.IsIdle() || !_bundles->IsIdle() || !_namedBundles->IsIdle())
	{
		Run(ePhase::Input);
		std::this_thread::sleep_for(std::chrono::microseconds(200));
	}
}

TaskOf<HttpAnswer> Assets::Get(std::string url)
{
	Answer<HttpAnswer> answer;
	HttpRequest request;
	request.url = std::move(url);
	request.silence = _folders.patience.silence;
	// The handle lives in the coroutine's frame, so it is held until the answer is there and goes
	// when the task is dropped.
	const HttpHandle running = _http.Send(std::move(request), [answer](const HttpAnswer& received) { answer.Set(received); });
	co_return co_await answer;
}

// Catalogs -----------------------------------------------------------------------------------------------------------

bool Assets::Initialize()
{
	// Without a packaged folder there is nothing to read, which counts as done. After a failure
	// the flag stays false, and the next call tries again.
	if (_isInitialized || _folders.packaged.empty())
		return _isInitialized = true;
	try
	{
		const std::filesystem::path folder = _folders.packaged / "Addressables";
		const auto json = MappedFile::Open(folder / "catalog.json");
		if (!json)
			throw AssetError("The catalog " + (folder / "catalog.json").string() + " is missing.");
		AddCatalog(Catalog::Parse(json->View(), {}, folder));
		_isInitialized = true;
	}
	catch (const std::exception& error)
	{
		Log::Exception(error, "Reading the packaged content");
	}
	return _isInitialized;
}

/// The catalog is kept for the next start. A disk that is full or broken does not matter: it is in memory anyway.
template <class Act>
static void WithKeptCatalogs(const std::filesystem::path& cache, const Act& act)
{
	try
	{
		// Without a cache folder `act` is not called at all: nothing is found, and nothing is
		// written.
		if (!cache.empty())
			act(Files(cache / "Catalogs"));
	}
	catch (const FileError& error)
	{
		Log::Exception(error, "Keeping the content catalog");
	}
}

TaskOf<std::shared_ptr<const Catalog>> Assets::LoadCatalog(std::string url, std::string hashUrl)
{
	try
	{
		// The short hash is asked for first. If the kept catalog still matches it, the long one
		// need not be downloaded.
		const HttpAnswer hashAnswer = co_await Get(hashUrl);
		const std::string hash(Trim(hashAnswer.body));
		if (!hashAnswer.IsSuccess())
			throw AssetError("The hash of the content catalog cannot be loaded: " + hashAnswer.error + ".");
		// The hash also serves as the name of the kept file, so nothing but 64 lowercase hex
		// digits is accepted.
		if (hash.size() != 64 || hash.find_first_not_of("0123456789abcdef") != std::string::npos)
			throw AssetError("The hash of the content catalog is no SHA-256.");
		std::optional<std::string> json;
		WithKeptCatalogs(_folders.cache, [&](const Files& kept) { json = kept.Read(hash); });
		// What was kept is hashed again, since the file may have suffered on the disk since it was
		// written.
		if (!json || Sha256(*json) != hash)
		{
			HttpAnswer answer = co_await Get(url);
			if (!answer.IsSuccess())
				throw AssetError("The content catalog cannot be loaded: " + answer.error + ".");
			if (Sha256(answer.body) != hash)
				throw AssetError("The content catalog is damaged, or being changed right now.");
			json = std::move(answer.body);
			WithKeptCatalogs(_folders.cache, [&](const Files& kept) {
				// One catalog is kept at a time: all others go before the new one is written, also
				// those from another url.
				for (const FileEntry& old : kept.List())
					kept.Delete(old.name);
				kept.Write(hash, *json);
			});
		}
		// Named before it is awaited: GCC 12 destroys a closure twice that is made within a co_await.
		const auto parse = [json = std::move(*json), place = FolderOf(url)] { return Catalog::Parse(json, place); };
		co_return co_await InWorker(parse);
	}
	catch (const AssetError& error)
	{
		Log::Exception(error, "Loading " + url);
	}
	co_return nullptr;
}

void Assets::AddCatalog(std::shared_ptr<const Catalog> catalog)
{
	_loaded.clear(); // the same address may mean something newer now
	_catalogs.push_back(std::move(catalog));
}

void Assets::RemoveCatalog(const std::shared_ptr<const Catalog>& catalog)
{
	// Objects in use live on with their holders, but the next load of their address reads anew.
	_loaded.clear();
	std::erase(_catalogs, catalog);
}

void Assets::RemoveAllCatalogs()
{
	_loaded.clear();
	_catalogs.clear();
}

bool Assets::Has(std::string_view key) const
{
	return std::any_of(_catalogs.begin(), _catalogs.end(), [&](const auto& catalog) { return catalog->Has(FileOf(key)); });
}

std::vector<AssetLocation> Assets::Locate(std::string_view key) const
{
	// A key may stand for several assets, so the finds of all catalogs are gathered, in the order
	// in which these were added.
	std::vector<AssetLocation> locations;
	for (const auto& catalog : _catalogs)
		for (AssetLocation& location : catalog->Locate(FileOf(key)))
			locations.push_back(std::move(location));
	return locations;
}

std::optional<AssetLocation> Assets::LocateAsset(std::string_view address) const
{
	// The first catalog that knows the address wins, so the order of AddCatalog matters.
	for (const auto& catalog : _catalogs)
		if (auto location = catalog->Find(FileOf(address)))
			return location;
	return std::nullopt;
}

std::vector<AssetLocation> Assets::LocateAll(const std::vector<std::string>& keys) const
{
	std::vector<AssetLocation> locations;
	for (const std::string& key : keys)
	{
		// One unknown key fails the whole call before anything is fetched or measured.
		if (!Has(key))
			throw AssetError("No content catalog knows '" + key + "'.");
		for (AssetLocation& location : Locate(key))
			locations.push_back(std::move(location));
	}
	return locations;
}

std::vector<const BundleInfo*> Assets::BundlesOf(const std::vector<AssetLocation>& locations)
{
	std::vector<const BundleInfo*> bundles;
	// The set finds duplicates and the vector keeps the order of first sight: assets with bundles
	// A, C and B, C give A, C, B.
	std::set<const BundleInfo*> seen;
	for (const AssetLocation& location : locations)
		for (const BundleInfo* bundle : location.bundles)
			if (seen.insert(bundle).second)
				bundles.push_back(bundle);
	return bundles;
}

// Downloads ----------------------------------------------------------------------------------------------------------

uint64_t Assets::DownloadSize(const std::vector<std::string>& keys) { return DownloadSize(LocateAll(keys)); }

uint64_t Assets::DownloadSize(const std::vector<AssetLocation>& locations)
{
	// A bundle that several assets share is counted once, and one that is already here not at all.
	return _bundles->SizeOf(_bundles->Missing(BundlesOf(locations)));
}

TaskOf<uint64_t> Assets::DownloadSizeAsync(std::vector<std::string> keys)
{
	// LocateAll runs at the call itself, so an unknown key throws there, and the worker never
	// touches the catalogs. It gets the store as a shared pointer, as it may outlast this object.
	return InWorker(
		[bundles = _bundles, locations = LocateAll(keys)] { return bundles->SizeOf(bundles->Missing(BundlesOf(locations))); });
}

Download Assets::Fetch(const std::vector<std::string>& keys) { return Fetch(LocateAll(keys)); }

Download Assets::Fetch(const std::vector<AssetLocation>& locations) { return _bundles->Fetch(BundlesOf(locations)); }

void Assets::ClearCache(std::string_view key)
{
	// Whole bundles go, so other assets in them have to be downloaded again too. An unknown key is
	// no error here, unlike in Fetch.
	for (const BundleInfo* bundle : BundlesOf(Locate(key)))
		_bundles->Remove(*bundle);
}

void Assets::ClearUnusedCache()
{
	// Used is what any catalog lists, so the catalogs have to be added before this is called.
	// Bundles opened by name are left alone.
	std::vector<const BundleInfo*> used;
	for (const auto& catalog : _catalogs)
		for (const BundleInfo& bundle : catalog->Bundles())
			used.push_back(&bundle);
	_bundles->RemoveAllBut(used);
}

void Assets::ClearWholeCache()
{
	_bundles->RemoveAll();
	_namedBundles->RemoveAll();
}

// Loading ------------------------------------------------------------------------------------------------------------

std::type_index Assets::TypeOf(std::string_view address) const
{
	const std::string_view file = FileOf(address);
	// The ending is looked up with its dot and without a part: "BG/Hall.png[Night]" gives ".png".
	const auto type = _types.find(file.substr(WithoutEnding(file).size()));
	return type != _types.end() ? type->second : std::type_index(typeid(AssetBytes));
}

Asset Assets::Alive(std::type_index type, std::string_view address) const
{
	// The type belongs to the key, so one address can be in use as bytes and as a picture at once.
	// An object that has been freed meanwhile comes back as an empty asset.
	const auto loaded = _loaded.find({ type, std::string(address) });
	return loaded != _loaded.end() ? Asset(type, loaded->second.lock()) : Asset();
}

Asset Assets::Make(std::type_index type, const AssetFile& file) const
{
	// A type without a reader is a mistake in the program and throws. A file that its reader
	// rejects is only logged, and the caller gets an empty asset.
	const auto reader = _readers.find(type);
	if (reader == _readers.end())
		throw AssetError("Nobody has said how to read '" + file.address + "' as " + type.name() + ". Call Assets::AddReader.");
	try
	{
		return reader->second(file);
	}
	catch (const std::exception& error)
	{
		Log::Exception(error, "Loading " + file.address);
		return {};
	}
}

Asset Assets::Remember(std::string_view address, Asset asset)
{
	// A failed load is not remembered, so the next one tries again.
	if (asset)
		_loaded[{ asset.Type(), std::string(address) }] = asset.Object();
	if (_loaded.size() > _loadedLimit)
	{
		std::erase_if(_loaded, [](const auto& loaded) { return loaded.second.expired(); });
		// Freed entries are swept out only when the list has outgrown its limit. If 600 remain,
		// the next sweep comes after 2200, so the cost per load stays small however many are
		// alive.
		_loadedLimit = _loaded.size() * 2 + 1000;
	}
	return asset;
}

Asset Assets::LoadAs(std::type_index type, std::string_view address)
{
	if (Asset alive = Alive(type, address))
		return alive;
	const auto location = LocateAsset(address);
	if (!location)
		return {};
	// Only what is missing is held back while offline; content that is already here is still read.
	const std::vector<const BundleInfo*> missing = _bundles->Missing(NeededToRead(*location));
	// A list of fifty icons must not wait fifty times for a server that does not answer.
	if (!missing.empty() && (!_loadsDownload || GetSeconds() < _offlineUntil))
		return {};
	const Download download = _bundles->Fetch(missing);
	// Waits here for the download, so the caller stands still meanwhile; LoadAsAsync does not.
	Finish(download);
	// For the next ten seconds loads that need a download give up at once.
	if (download.Fault() == eDownloadFault::NoConnection)
		_offlineUntil = GetSeconds() + 10;
	const auto bundle = download.IsSuccess() ? _bundles->Find(*location->bundles.front()) : nullptr;
	return bundle ? Remember(address, ReadAs(type, *bundle, address)) : Asset();
}

TaskOf<Asset> Assets::LoadAsAsync(std::type_index type, std::string address)
{
	if (Asset alive = Alive(type, address))
		co_return alive;
	const auto location = LocateAsset(address);
	if (!location)
		co_return Asset();
	// Takes copies, because the worker may still run when this task or the whole object is gone.
	const auto read = [bundles = _bundles, location = *location] { return ReadIfHere(*bundles, location); };
	std::optional<AssetBytes> bytes;
	try
	{
		// The first try reads what is here without asking for a download. Nothing comes back if a
		// needed bundle is missing, and then the same closure is run again after the fetch.
		bytes = co_await InWorker(read);
		if (!bytes && _loadsDownload)
		{
			const Download download = _bundles->Fetch(NeededToRead(*location));
			co_await Until([&] { return download.IsDone(); });
			if (download.IsSuccess())
				bytes = co_await InWorker(read);
		}
	}
	catch (const AssetError& error)
	{
		Log::Exception(error, "Loading " + address);
	}
	if (!bytes)
		co_return Asset();
	// The time is tested before the work, so one asset may exceed it: after one of 5 ms the others
	// wait until Run sets the sum back to 0. The priority is looked at again in each frame, so
	// raising it frees those that wait.
	while (_priority == eLoadingPriority::Low && _loadingTime > kLowPriorityTime)
		co_await NextFrame();
	if (Asset alive = Alive(type, address)) // somebody else was quicker
		co_return alive;
	const double start = GetSeconds();
	const Asset asset = Remember(address, Make(type, { address, *bytes }));
	// Loads of normal priority count too, and so leave less of the frame to the low ones.
	_loadingTime += GetSeconds() - start;
	co_return asset;
}

TaskOf<std::vector<Asset>> Assets::LoadAll(std::string key)
{
	std::vector<TaskOf<Asset>> loads;
	for (const AssetLocation& location : Locate(key))
		loads.push_back(LoadAnyAsync(std::string(location.address)));
	std::vector<Asset> assets = co_await All(std::move(loads));
	// Failed loads are dropped, so the list may be shorter than that of the locations, and
	// positions in the two need not match.
	std::erase_if(assets, [](const Asset& asset) { return !asset; });
	co_return assets;
}

Asset Assets::ReadAs(std::type_index type, const Bundle& bundle, std::string_view name)
{
	AssetFile file{ std::string(name), {} };
	try
	{
		// A file that the bundle does not have gives an empty asset without a message; one that
		// cannot be read is logged.
		if (!bundle.Has(FileOf(name)))
			return {};
		file.bytes = bundle.Read(FileOf(name));
	}
	catch (const AssetError& error)
	{
		Log::Exception(error, "Loading " + file.address);
		return {};
	}
	return Make(type, file);
}

const Asset* Assets::Held(std::type_index type, std::string_view address, int group)
{
	const LoadGroups::Record* record = _groups.Find(address);
	if (record == nullptr)
		return nullptr;
	const auto held =
		std::find_if(record->assets.begin(), record->assets.end(), [&](const Asset& asset) { return asset.Type() == type; });
	if (held == record->assets.end())
		return nullptr;
	// Asking for a held asset moves it to the group that wants it now. `held` is used after this,
	// so Move has to leave the record's assets where they are.
	_groups.Move(address, group);
	return &*held;
}

const Asset& Assets::Hold(std::string_view address, int group, const Asset& asset)
{
	// An empty asset is passed through but not entered, so Held will not offer a failure as a
	// find.
	if (asset)
		_groups.Add(address, group, asset);
	return asset;
}

// What comes with the game -------------------------------------------------------------------------------------------

void Assets::OpenResources()
{
	// Opened at first need. If that fails `_resources` stays null, and a later call tries again.
	if (!_resources && !_folders.packaged.empty())
	{
		try
		{
			_resources = Bundle::FromFile(_folders.packaged / "Resources.bundle");
		}
		catch (const std::exception& error)
		{
			Log::Exception(error, "Reading what comes with the game");
		}
		// Built-in assets are asked for without their ending: "UI/Icon.png" is found as "UI/Icon".
		for (size_t i = 0; _resources && i < _resources->Count(); ++i)
			_resourceNames.emplace(WithoutEnding(_resources->Name(i)), _resources->Name(i));
	}
}

Asset Assets::ReadBuiltIn(std::type_index type, std::string_view path)
{
	OpenResources();
	const auto name = _resourceNames.find(path);
	if (name == _resourceNames.end())
		return {};
	if (Asset alive = Alive(type, name->second))
		return alive;
	// The bundle is there at this point, since names are entered only after it was opened.
	return Remember(name->second, ReadAs(type, *_resources, name->second));
}

std::optional<std::string> Assets::ReadFile(std::string_view address)
{
	const std::optional<AssetBytes> bytes = ReadBytes(address);
	return bytes ? std::optional<std::string>(bytes->View()) : std::nullopt;
}

std::optional<AssetBytes> Assets::ReadBytes(std::string_view address)
{
	// Catalogs come before the built-in bundle, so downloaded content can take the place of a
	// built-in file with the same address.
	if (const auto bytes = Load<AssetBytes>(address))
		return *bytes;
	OpenResources();
	// Here the name needs its ending, unlike in ReadBuiltIn.
	if (!_resources || !_resources->Has(address))
		return std::nullopt;
	const Asset asset = ReadAs(typeid(AssetBytes), *_resources, address);
	return asset ? std::optional(*asset.As<AssetBytes>()) : std::nullopt;
}

std::string Assets::ReadPackagedText(std::string_view path) const
{
	try
	{
		// A missing file and one that cannot be read both give an empty text; only the second is
		// logged.
		if (!_folders.packaged.empty())
			return Files(_folders.packaged).Read(path).value_or("");
	}
	catch (const FileError& error)
	{
		Log::Exception(error, "Reading a packaged text");
	}
	return {};
}

// Bundles by name ----------------------------------------------------------------------------------------------------

TaskOf<std::shared_ptr<const Bundle>> Assets::OpenBundle(BundleInfo bundle)
{
	// Looks in a worker, so that checking a large bundle does not hold up the frame.
	const auto find = [bundles = _namedBundles, bundle] { return bundles->Find(bundle); };
	if (auto found = co_await InWorker(find))
		co_return found;
	// A packaged bundle has no server to come from, so there is no second try.
	if (!bundle.packaged.empty())
		throw AssetError("The packaged bundle " + bundle.name + " is missing or damaged.");
	// The store gets a pointer to the parameter, which lives in the coroutine's frame and so stays
	// valid during the wait below.
	const Download download = _namedBundles->Fetch({ &bundle });
	co_await Until([&] { return download.IsDone(); });
	if (!download.IsSuccess())
		throw DownloadError(download.Fault(), "The bundle " + bundle.name + " cannot be loaded: " + download.Error() + ".");
	co_return _namedBundles->Find(bundle);
}
