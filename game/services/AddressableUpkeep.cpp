// Sizes, downloads and the care of what lies on the device.
#include "game/services/AddressableMgr.h"

#include "engine/asset/Assets.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "game/base/FLocalizeString.h"
#include "game/ports/ScreenPort.h"

#include <algorithm>
#include <filesystem>
#include <set>

// The list is taken by value so that it lives as long as the task.
TaskOf<int64_t> AddressableMgr::GetDownloadSizeAsync(std::vector<std::string> paths)
{
	co_return static_cast<int64_t>(co_await GetAssets().DownloadSizeAsync(std::move(paths)));
}

Task AddressableMgr::DownloadDependenciesAsync(std::string path)
{
	const Download download = GetAssets().Fetch(std::vector{ std::move(path) });
	// Ends when the download does, whether it went well or not.
	co_await Until([&] { return download.IsDone(); });
}

void AddressableMgr::DownloadDependencies(const std::string& path, Callback callback)
{
	// The member is for showing progress; the task waits on its own copy, so a second call that
	// replaces the member does not disturb the first wait.
	kDownloadHandle = GetAssets().Fetch(std::vector{ path });
	StartTask([](Download download, Callback callback) -> Task {
		co_await Until([&] { return download.IsDone(); });
		if (callback)
			callback();
	}(kDownloadHandle, std::move(callback)));
}

Task AddressableMgr::AllAssetsCheck()
{
	std::vector<AssetLocation> all;
	// An address that two catalogs have is listed twice.
	for (const auto& catalog : GetAssets().Catalogs())
		for (const std::string_view address : catalog->Addresses())
			all.push_back(*catalog->Find(address));
	const Download download = GetAssets().Fetch(all);
	while (!download.IsDone())
		co_await Seconds(1);
}

Task AddressableMgr::CheckUpdateCatalog(Callback callback)
{
	const auto done = [&] {
		if (callback)
			callback();
	};
	const HttpAnswer hash = co_await GetAssets().Get(_hashPath);
	// Nothing to do without an active catalog, without an answer, or if the server's hash is that
	// of the active one.
	if (!_activeCatalog || !hash.IsSuccess() || Trim(hash.body) == _activeCatalog->Hash())
		co_return done();
	co_await LoadAndApplyCatalog(_catalogPath, _hashPath);
	constexpr const char* kFixed = "FixBundle";
	// The key is checked first because asking the size of an unknown one throws. Zero then ends
	// the check below.
	const int64_t size = AddressableResourceExists(kFixed) ? co_await GetDownloadSizeAsync(std::string(kFixed)) : 0;
	if (size < 1)
		co_return done();
	Screens().ShowSystemYesNo(FLocalizeString::Instance().GetText("NoticeTitle"), std::to_string(size) + " byte",
		[self = Ref<AddressableMgr>(this), callback] {
			if (self)
				self->DownloadDependencies("FixBundle", callback);
		},
		{});
}

// "x/UI_Common_3f2a.bundle" loses its folder, its extension and the part after the last
// underscore, and becomes "ui_common". A name without an underscore, or with its only one in
// front, stays whole.
std::string AddressableMgr::KeywordOf(std::string_view bundleFile)
{
	std::string_view name = bundleFile.substr(bundleFile.rfind('/') + 1);
	name = name.substr(0, name.rfind('.'));
	if (const size_t line = name.rfind('_'); line != std::string_view::npos && line > 0)
		name = name.substr(0, line);
	return ToLower(name);
}

// Keeps each folder whose name contains a keyword anywhere, so an older "ui_common_11aa" also
// stays while the catalog has some "UI_Common" bundle. Plain files and links are left alone.
static void DeleteStrangers(const std::filesystem::path& cache, const std::set<std::string>& keywords)
{
	std::error_code ignored; // a folder that cannot be deleted now is deleted another time
	// Collected first, because deleting while the iterator runs would change the directory under
	// it.
	std::vector<std::filesystem::path> strangers;
	for (const auto& entry : std::filesystem::directory_iterator(cache, ignored))
	{
		const std::string name = ToLower(entry.path().filename().string());
		const bool isKnown = std::any_of(keywords.begin(), keywords.end(),
			[&](const std::string& keyword) { return name.find(keyword) != std::string::npos; });
		if (!isKnown && entry.is_directory(ignored) && !entry.is_symlink(ignored))
			strangers.push_back(entry.path());
	}
	for (const std::filesystem::path& folder : strangers)
		std::filesystem::remove_all(folder, ignored); // follows no links
	AddressableMgr::DeleteEmptySubDirectories(cache);
}

Task AddressableMgr::CleanOldCachePhysical(std::shared_ptr<const Catalog> catalog)
{
	const std::filesystem::path cache = GetPlatformCachePath();
	std::set<std::string> keywords;
	// A null catalog counts as one without bundles. The set merges bundles that share a keyword.
	for (const BundleInfo& bundle : catalog ? catalog->Bundles() : std::vector<BundleInfo>())
		keywords.insert(KeywordOf(Replace(bundle.url, "%20", " ")));
	// A catalog without bundles would be a mistake, and must not cost the player all that he has downloaded.
	if (keywords.empty() || cache.empty())
		co_return;
	// Copies both values, so the worker touches nothing of the manager.
	const auto clean = [cache, keywords] { DeleteStrangers(cache, keywords); };
	co_await InWorker(clean);
}

// Adds up the files at every depth. A folder that cannot be opened counts as 0.
int64_t AddressableMgr::GetDirectorySize(const std::string& folder)
{
	std::error_code ignored;
	int64_t size = 0;
	for (std::filesystem::recursive_directory_iterator at(folder, ignored), end; at != end; at.increment(ignored))
		if (at->is_regular_file(ignored))
			size += static_cast<int64_t>(at->file_size(ignored));
	return size;
}

// Goes to the bottom first: in a/b/c without files, c goes, which empties b, and then a. The
// folder passed in stays.
void AddressableMgr::DeleteEmptySubDirectories(const std::string& folder)
{
	std::error_code ignored;
	std::vector<std::filesystem::path> below;
	for (const auto& entry : std::filesystem::directory_iterator(folder, ignored))
		if (entry.is_directory(ignored) && !entry.is_symlink(ignored))
			below.push_back(entry.path());
	for (const std::filesystem::path& child : below)
	{
		DeleteEmptySubDirectories(child);
		std::filesystem::remove(child, ignored); // only an empty one goes
	}
}
