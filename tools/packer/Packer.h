/// Makes the tree that a patch server serves, and what is packaged with the game, out of the content folders:
///
///     packaged/                                     comes with the game
///         Resources.bundle                          built-in resources
///         Addressables/catalog.json, …              the same content as below, for a game that does not patch
///         AssetBundles/Android/Android, system, …   bundles by name, and their manifest
///     patch/                                        what a server shows, or the game reads from this folder
///         version.json, live/server.json, …         from the content folder "patch"
///         live/GALAXY/0.0.1/Addressables/…          for each server.json, in the version that it names
///         live/GALAXY/0.0.1/AssetBundles/…
///         none/GALAXY/…                             for a game that is told to stay offline
///
/// Only what has changed is made anew. After a fault the old tree stays as it was.
#pragma once

#include "tools/packer/Bundler.h"
#include "tools/packer/Converter.h"
#include "tools/packer/Memory.h"
#include "tools/packer/Tree.h"

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

struct PackedAssets;
class Sheets;

struct ContentFolder
{
	std::filesystem::path folder;
	std::string prefix; // of all its addresses: empty, or "Model/"
};

class Packer
{
public:
	Packer(std::vector<ContentFolder> sources, const std::filesystem::path& target);

	/// False when there were faults.
	bool Run();

	const Faults& Problems() const { return _faults; }
	/// What is odd in the content, also when nothing has changed since it was packed. A line each.
	const std::string& Warnings() const { return _warnings; }
	/// One line on what was done.
	const std::string& Summary() const { return _summary; }

private:
	void FindSources();
	std::string Fingerprint() const;
	void ReadPacking();
	void FindJobs();
	void ConvertAll();
	void Convert(const Converter& converter, const Job& job, const std::string& key);
	void TakeResult(const std::string& key, const Job& job);
	PackedAssets Assets();
	/// For checks that take their time: not again if all that they look at is as it was when they found no fault.
	void CheckUnlessKnown(const std::string& name, const std::string& looksAt, const std::function<void(Faults&)>& check);
	void CheckReferences(const Sheets* sheets);
	void CheckGame(const Sheets* sheets);
	void CheckServerFiles();
	void PlanTree(const Bundler& bundler);
	void PlanContent(const Bundler& bundler, const std::string& folder, const std::string& catalogName, const std::string& named);

	std::vector<ContentFolder> _folders;
	Files _target;
	Memory _memory;
	Faults _faults;
	std::string _summary, _warnings;

	std::vector<std::unique_ptr<Converter>> _converters;
	std::vector<SourceFile> _sources; // by path
	std::vector<const SourceFile*> _serverFiles;
	std::map<std::string, std::string> _versions; // of the content that each server shows
	Packing _packing;
	std::vector<std::pair<const Converter*, Job>> _jobs;
	MadeAssets _assets;
	bool _missesPictures = false;                              // for some could not be made
	std::map<std::string, std::vector<std::string>> _mentions; // by result
	size_t _convertedCount = 0;
	Tree _tree;
};
