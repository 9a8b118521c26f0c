/*
 * Leads the content through one run: find and hash the sources, sort them into jobs, convert what
 * has no stored result, check everything, then plan and write the tree. Faults are collected in
 * `_faults` instead of ending the run at the first, and writing starts only when there are none.
 * Results travel between the steps as keys into `_memory`; `_assets` says which result holds an
 * address. The steps depend on their order, as each fills members that later ones read.
 */
#include "tools/packer/Packer.h"

#include "tools/packer/ContentCheck.h"
#include "tools/packer/GameChecks.h"
#include "tools/packer/ServerFiles.h"
#include "tools/packer/StoryCompiler.h"
#include "tools/packer/TemplateCheck.h"

#include "engine/asset/Bundle.h"
#include "engine/asset/Catalog.h"
#include "engine/asset/CatalogWriter.h"
#include "engine/core/Codecs.h"
#include "engine/core/Parallel.h"
#include "engine/core/Text.h"

#include <algorithm>
#include <atomic>

namespace
{

constexpr const char* kPackingList = "packing.xml";
constexpr std::string_view kServerFolder = "patch/";
/// Stands beside the assets in each result. No address looks like that.
constexpr const char* kMentions = "?mentions";
/// In notes, which have a line each.
constexpr std::string_view kLineEnd = "\x1e";

/// Notes for people, and what editors and systems leave behind.
bool IsForPeople(std::string_view path)
{
	// Only the last part of the path is judged. Without a slash, npos + 1 is 0 and the whole path
	// is the name.
	const std::string_view name = path.substr(path.rfind('/') + 1);
	return name.starts_with('.') || name.ends_with('~') || name.ends_with(".md") || name == "CMakeLists.txt" ||
		name.ends_with(".stamp") || name == "Thumbs.db";
}

// CheckReferences puts the results with these endings into the digest of the animation check. If
// that check comes to read another kind of file, its ending belongs here too, or an old pass would
// outlive a change.
bool IsAnimation(std::string_view path)
{
	return path.ends_with(".anim") || path.ends_with(".model") || path.ends_with(".controller") || path.ends_with(".timeline");
}

bool IsPicture(std::string_view path) { return path.ends_with(".png") || path.ends_with(".svg"); }

/// The sheets, not the packed tables: those wait until all tables are right. Null for a content without any.
std::unique_ptr<Sheets> ReadSheets(const std::vector<SourceFile>& sources)
{
	// Two steps up from a sheet lies its content folder: "content/tables/A.xml" gives "content".
	// This counts on the sheet lying directly in "tables".
	const auto sheet = std::ranges::find_if(sources, [](const SourceFile& source) { return source.path.starts_with("tables/"); });
	return sheet == sources.end() ? nullptr : std::make_unique<Sheets>(sheet->place.parent_path().parent_path());
}

} // namespace

// Memory keeps a reference to `_target` and reads its index from there at once, so `_target` has
// to be declared before `_memory`.
Packer::Packer(std::vector<ContentFolder> sources, const std::filesystem::path& target)
	: _folders(std::move(sources)), _target(target), _memory(_target), _converters(AllConverters())
{
}

bool Packer::Run()
{
	FindSources();
	const std::string fingerprint = Fingerprint();
	// A fingerprint is noted only after a run without faults, so a match also means that the
	// checks passed. The tree is tested as well, for it may have changed while the sources did
	// not.
	if (_memory.notes["fingerprint"] == fingerprint && Tree::IsWhole(_target, _memory.notes["tree"]))
	{
		_warnings = Replace(_memory.notes["warnings"], kLineEnd, "\n");
		_summary = "Nothing has changed.";
		return true;
	}
	ReadPacking();
	FindJobs();
	ConvertAll();
	const std::unique_ptr<Sheets> sheets = ReadSheets(_sources);
	CheckReferences(sheets.get());
	CheckGame(sheets.get());
	CheckServerFiles();
	_warnings = _faults.WarningsToText();
	if (_faults.Count() == 0)
	{
		const Bundler bundler(_assets, _mentions, _memory);
		PlanTree(bundler);
		// Counted again, because planning can add faults of its own.
		if (_faults.Count() == 0)
		{
			const size_t written = _tree.WriteTo(_target);
			// Noted after the writing: if that throws, the saved index still has the old notes,
			// and the next run does not take the new tree for finished.
			_memory.notes["fingerprint"] = fingerprint;
			_memory.notes["tree"] = _tree.List();
			_memory.notes["warnings"] = Replace(_warnings, "\n", kLineEnd);
			// Deletes the results that nobody asked for in this run, so it has to come after all
			// steps that use results.
			_memory.Save();
			_summary = std::to_string(_sources.size()) + " files: converted " + std::to_string(_convertedCount) + ", made " +
				std::to_string(bundler.MadeCount()) + " bundles, wrote " + std::to_string(written) + " files.";
			return true;
		}
	}
	// Without it the next run goes the whole way, even if the content is put back as it was.
	_memory.notes.erase("fingerprint");
	_memory.SaveResults();
	_summary = std::to_string(_faults.Count()) + (_faults.Count() == 1 ? " fault" : " faults") +
		" in the content. The packed tree stays as it was.";
	return false;
}

void Packer::FindSources()
{
	struct Found
	{
		uint64_t size;
		int64_t time;
	};
	// Runs parallel to `_sources`: found[i] belongs to _sources[i] until the sorting below.
	std::vector<Found> found;
	for (const ContentFolder& folder : _folders)
		for (const auto& entry : std::filesystem::recursive_directory_iterator(
				 folder.folder, std::filesystem::directory_options::follow_directory_symlink))
		{
			const std::string path = folder.prefix + entry.path().lexically_relative(folder.folder).generic_string();
			if (!entry.is_regular_file() || IsForPeople(path))
				continue;
			_sources.push_back({ path, entry.path(), {} });
			found.push_back({ entry.file_size(), entry.last_write_time().time_since_epoch().count() });
		}
	// Each call writes only its own source. HashOf reads what no longer changes, and SetHash
	// locks.
	ForEachInParallel(_sources.size(), [&](size_t i) {
		SourceFile& source = _sources[i];
		const auto [size, time] = found[i];
		const auto known = _memory.HashOf(source.path, size, time);
		source.hash = known ? *known : DigestOfFile(eDigest::Sha256, source.place);
		_memory.SetHash(source.path, size, time, source.hash);
	});
	// Only now, since `found` goes by the old positions. Folders are listed in no fixed order,
	// while the fingerprint and the jobs need one; sorting also puts equal paths side by side for
	// the next loop.
	std::sort(_sources.begin(), _sources.end(), [](const SourceFile& a, const SourceFile& b) { return a.path < b.path; });
	for (size_t i = 1; i < _sources.size(); ++i)
		if (_sources[i].path == _sources[i - 1].path)
			_faults.Add({ _sources[i].path },
				"There are two of these: " + _sources[i - 1].place.string() + " and " + _sources[i].place.string() + ".");
}

std::string Packer::Fingerprint() const
{
	// New classes, checks or converters change the fingerprint too, so content that stayed the
	// same is then looked at again. The packing list needs no mention here, being one of the
	// sources.
	std::string all = ClassList() + ChecksVersion();
	for (const auto& converter : _converters)
		all += converter->Version() + "\n";
	for (const SourceFile& source : _sources)
		all += source.path + "\n" + source.hash + "\n";
	return Sha256(all);
}

void Packer::ReadPacking()
{
	const auto list =
		std::find_if(_sources.begin(), _sources.end(), [](const SourceFile& source) { return source.path == kPackingList; });
	// Run goes on after this fault, so that the others show in the same run.
	if (list == _sources.end())
		return _faults.Add(
			{ kPackingList }, "The packing list is missing. Write one that says which contents go into which bundle.");
	_packing = Packing::Read(list->Read(), list->path, _faults);
}

void Packer::FindJobs()
{
	// Files for which one converter gives the same job name are converted together. They stay in
	// path order, as `_sources` is sorted.
	std::map<std::pair<const Converter*, std::string>, std::vector<const SourceFile*>> jobs;
	// Jobs and `_serverFiles` keep pointers into `_sources`, which must not grow or be sorted from
	// here on.
	for (const SourceFile& source : _sources)
	{
		if (source.path == kPackingList || _packing.IsIgnored(source.path))
			continue;
		if (source.path.starts_with(kServerFolder))
		{
			_serverFiles.push_back(&source);
			continue;
		}
		const Converter* taker = nullptr;
		std::string name;
		// The first converter that gives a name takes the file, so their order decides when two
		// would accept it.
		for (const auto& converter : _converters)
			if (name = converter->JobOf(source.path); !name.empty())
			{
				taker = converter.get();
				break;
			}
		if (taker == nullptr)
			_faults.Add({ source.path },
				"Nobody knows what to do with a file '" + std::string(EndingOf(source.path)) + "'. Convert or delete it.");
		else
			jobs[{ taker, name }].push_back(&source);
	}
	for (auto& [key, files] : jobs)
	{
		// The first file in path order speaks for the whole job.
		const std::string settings = key.first->SettingsOf(files.front()->path, _packing);
		_jobs.push_back({ key.first, { key.second, std::move(files), settings } });
	}
}

void Packer::ConvertAll()
{
	std::vector<std::string> keys(_jobs.size());
	std::atomic<size_t> converted = 0;
	ForEachInParallel(_jobs.size(), [&](size_t i) {
		const auto& [converter, job] = _jobs[i];
		// All that decides the result goes into its key: converter version, settings, and the path
		// and hash of each file. A change to one of them gives another key, and the result under
		// the old one stays untouched until Save drops it.
		std::string recipe = converter->Version() + "\n" + job.settings + "\n";
		for (const SourceFile* file : job.files)
			recipe += file->path + "\n" + file->hash + "\n";
		keys[i] = "asset-" + Sha256(recipe);
		// Also marks the result as used, so that Save keeps it though nothing is converted.
		if (_memory.Has(keys[i]))
			return;
		++converted;
		Convert(*converter, job, keys[i]);
	});
	_convertedCount = converted;
	// After the parallel part and one by one, because TakeResult fills shared maps without a lock.
	for (size_t i = 0; i < _jobs.size(); ++i)
		TakeResult(keys[i], _jobs[i].second);
}

void Packer::Convert(const Converter& converter, const Job& job, const std::string& key)
{
	Faults faults; // a result with faults is not kept, so that they show again next time
	Converted converted;
	// Converters may simply throw, as Image does for a broken picture. It becomes a fault of the
	// job's first file, and the other jobs go on.
	try
	{
		converted = converter.Convert(job, faults);
	}
	catch (const std::exception& error)
	{
		faults.Add({ job.files.front()->path }, error.what());
	}
	if (faults.Count() > 0)
		return _faults.Take(faults);
	BundleWriter result;
	for (const auto& [address, content] : converted.assets)
		if (converted.usedInPlace)
			result.Add(address, PackedContent{ content, content.size(), false });
		else
			result.Add(address, content);
	// Stored with the assets, so that a later run knows the mentions without converting again.
	result.Add(kMentions, Join(converted.mentions, "\n"));
	_memory.Write(key, result.Finish());
}

// Enters what a stored result holds into `_assets` and `_mentions`, no matter whether this run or
// an earlier one made it.
void Packer::TakeResult(const std::string& key, const Job& job)
{
	const auto result = Bundle::FromFile(_memory.Result(key));
	if (!result)
	{
		// The job had faults, so nothing was written. The checks are told when pictures are among
		// what is missing.
		_missesPictures |= std::ranges::any_of(job.files, [](const SourceFile* file) { return IsPicture(file->path); });
		return;
	}
	for (size_t i = 0; i < result->Count(); ++i)
	{
		const std::string address(result->Name(i));
		if (address == kMentions)
		{
			const AssetBytes words = result->Read(kMentions);
			ForEachPiece(words.View(), '\n', [&](std::string_view word) { _mentions[key].emplace_back(word); });
			continue;
		}
		// An address without a rule is entered all the same, with null, so that the checks do not
		// call it missing too. PlanTree follows the rule unasked, which holds because it is not
		// reached after a fault.
		const PackingRule* rule = _packing.Find(address);
		if (rule == nullptr)
			_faults.Add({ job.files.front()->path },
				"No line of " + std::string(kPackingList) + " fits '" + address +
					"'. Add one, such as <bundle name=\"…\" labels=\"…\" files=\"" + address.substr(0, address.find('/')) +
					"/**\"/>.");
		// The first result keeps the address; emplace does not replace it.
		if (const auto [other, isNew] = _assets.emplace(address, MadeAsset{ key, rule, _packing.IsCopied(address) }); !isNew)
			_faults.Add(
				{ job.files.front()->path }, "Another file gives the address '" + address + "' as well. Rename one of them.");
	}
}

PackedAssets Packer::Assets()
{
	// Both functions hold `this`, so they must not outlive the packer. `read` throws
	// std::out_of_range for an unknown address: ask `has` first.
	return { [this](const std::string& address) { return _assets.contains(address); },
		[this](const std::string& address) {
			// Copied into a string, as the bundle is gone at the end of this statement.
			return std::string(Bundle::FromFile(_memory.Result(_assets.at(address).result))->Read(address).View());
		} };
}

void Packer::CheckUnlessKnown(const std::string& name, const std::string& looksAt, const std::function<void(Faults&)>& check)
{
	// Stays valid while the check runs, for a std::map does not move its entries.
	std::string& passed = _memory.notes["passed " + name];
	const std::string digest = Sha256(looksAt);
	if (passed == digest)
		return;
	Faults found;
	check(found);
	// SaveResults writes notes too, so a check that passed is not repeated while faults elsewhere
	// are being mended. Found faults clear the note, and the check runs again next time.
	passed = found.Count() == 0 ? digest : "";
	_faults.Take(found);
}

void Packer::CheckReferences(const Sheets* sheets)
{
	KnownContent known;
	known.missesPictures = _missesPictures;
	for (const auto& [address, asset] : _assets)
	{
		known.files.insert(address);
		if (address.ends_with(".png"))
			known.pictures.insert(address);
		// Sprites are known only from inside the atlas, so its converted form is read here.
		if (address.ends_with(".atlas"))
			known.AddAtlas(Bundle::FromFile(_memory.Result(asset.result))->Read(address).View());
	}
	if (sheets)
		for (const StringRow& row : sheets->Texts().Strings)
			known.texts.insert(row.ID.Str());
	// These strings must cover everything that the two checks below look at. Whatever is left out
	// can change without the check running again.
	std::string names = ChecksVersion(), templates = ClassList() + (known.missesPictures ? "!" : ""), animations;
	for (const auto* each : { &known.files, &known.sprites, &known.texts })
		for (const std::string& name : *each)
			names += name + "\n";
	// Templates are checked from their sources, so the source hash counts; animations are checked
	// as converted, so below it is the key of the result.
	for (const SourceFile& source : _sources)
		if (source.path.ends_with(".prefab") || source.path.ends_with(".xml"))
			templates += source.path + source.hash;
	for (const auto& [address, asset] : _assets)
		if (IsAnimation(address))
			animations += address + asset.result;
	CheckUnlessKnown("templates", names + templates, [&](Faults& faults) { CheckTemplates(_sources, known, faults); });
	CheckUnlessKnown("animations", names + animations, [&](Faults& faults) { CheckAnimations(known, Assets().read, faults); });
	// This and the checks below it run each time and add straight to `_faults`.
	CheckStories(_sources, known, sheets, Assets(), _faults);
	if (sheets)
		CheckFilesOfTables(*sheets, known, _faults);
	CheckScreens(known, _faults);
}

void Packer::CheckGame(const Sheets* sheets)
{
	// Game checks on incomplete tables would only add faults that follow from the first ones.
	if (!sheets || !sheets->AreWhole())
		return;
	const PackedAssets assets = Assets();
	CheckFigures(sheets->Game(), assets, _faults);
	const CheckedContent content{ *sheets, assets, TemplatesOf(_sources) };
	// A further check needs the same signature to stand in this list.
	for (const auto check : { &CheckStages, &CheckShops, &CheckPupils, &CheckTexts })
		check(content, _faults);
}

void Packer::CheckServerFiles()
{
	for (const SourceFile* file : _serverFiles)
	{
		// "patch/live/server.json" gives three steps, and the middle one, "live", names the
		// server.
		const std::vector<std::string_view> steps = Split(file->path, '/');
		if (file->path == "patch/version.json")
			CheckVersionFile(*file, _faults);
		else if (steps.size() != 3 || steps[2] != "server.json")
			_faults.Add({ file->path },
				"A patch server has a version.json and a folder with a server.json for each kind of "
				"server. Move this file elsewhere.");
		else if (const auto version = CheckServerFile(*file, _faults))
			_versions[std::string(steps[1])] = *version;
	}
}

// Plans one complete copy of the content below `folder`: the catalog with its hash, the bundles
// under names made from their hash, and the named ones with their manifest. Called once for each
// place that the game may load from; the bundle files themselves come from the stored results each
// time.
void Packer::PlanContent(
	const Bundler& bundler, const std::string& folder, const std::string& catalogName, const std::string& named)
{
	const std::string catalog = bundler.Catalog(_packing.Labels());
	Catalog::Parse(catalog, "file://"); // what the game could not read must not get there
	_tree.Add(folder + "/Addressables/" + catalogName + ".json", catalog);
	_tree.Add(folder + "/Addressables/" + catalogName + ".hash", Sha256(catalog));
	for (const MadeBundle& bundle : bundler.Bundles())
		_tree.AddFile(folder + "/Addressables/" + CatalogWriter::FileOf(bundle.name, bundle.hash), _memory.Result(bundle.Key()));
	for (const MadeBundle& bundle : bundler.Named())
		_tree.AddFile(folder + named + bundle.name, _memory.Result(bundle.Key()));
	_tree.Add(folder + named + "Android", bundler.Manifest());
}

void Packer::PlanTree(const Bundler& bundler)
{
	try
	{
		PlanContent(bundler, "packaged", "catalog", "/AssetBundles/Android/");
		_tree.AddFile("packaged/Resources.bundle", _memory.Result(bundler.BuiltIn().Key()));
		// Only these two destinations lie in the tree as single files, unpacked under their own
		// address.
		for (const auto& [address, asset] : _assets)
			if (const eDestination where = asset.rule->destination; where == eDestination::Plain || where == eDestination::Served)
				_tree.Add((where == eDestination::Plain ? "packaged/" : "patch/") + address,
					std::string(Bundle::FromFile(_memory.Result(asset.result))->Read(address).View()));

		// Offline there is no version, so the folder has none and the catalog's name ends after
		// the underscore.
		PlanContent(bundler, "patch/none/GALAXY", "catalog_", "/AssetBundles/");
	}
	catch (const AssetError& error)
	{
		_faults.Add({ kPackingList }, error.what());
	}
	// With version 0.0.1 in patch/live/server.json, the catalog becomes
	// patch/live/GALAXY/0.0.1/Addressables/catalog_0.0.1.json.
	for (const auto& [server, version] : _versions)
		PlanContent(bundler, "patch/" + server + "/GALAXY/" + version, "catalog_" + version, "/AssetBundles/");
	// Their paths begin with "patch/" already, so they keep them in the tree.
	for (const SourceFile* file : _serverFiles)
		_tree.Add(file->path, file->Read());
}
