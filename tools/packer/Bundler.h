/// Puts converted assets into bundles and writes the catalog.
#pragma once

#include "tools/packer/Memory.h"
#include "tools/packer/Packing.h"

#include <atomic>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

/// Where an asset's packed content lies: under its address in a result, which is a bundle itself.
struct MadeAsset
{
	std::string result;
	const PackingRule* rule = nullptr;
	bool isBuiltInToo = false;
};
using MadeAssets = std::map<std::string, MadeAsset>;

struct MadeBundle
{
	std::string name;
	std::string hash;
	uint64_t size = 0;
	std::set<std::string> addresses;

	/// The key of its file among the results.
	std::string Key() const { return "bundle-" + hash; }
};

class Bundler
{
public:
	/// `mentions` are words by result; those that are addresses tell which bundles need each other.
	Bundler(const MadeAssets& assets, const std::map<std::string, std::vector<std::string>>& mentions, Memory& memory);

	const std::vector<MadeBundle>& Bundles() const { return _bundles; } // downloaded by label
	const std::vector<MadeBundle>& Named() const { return _named; }
	const MadeBundle& BuiltIn() const { return _builtIn; }
	size_t MadeCount() const { return _madeCount; }

	std::string Catalog(const std::vector<std::string>& labels) const;
	/// The manifest of the named bundles, a bundle itself.
	std::string Manifest() const;

private:
	MadeBundle Make(const std::string& name, std::set<std::string> addresses, bool byFileName);
	std::set<int> NeedsOf(int bundle) const;

	const MadeAssets& _assets;
	const std::map<std::string, std::vector<std::string>>& _mentions;
	Memory& _memory;
	std::vector<MadeBundle> _bundles, _named;
	MadeBundle _builtIn;
	std::map<std::string, int, std::less<>> _bundleOf; // by address
	std::atomic<size_t> _madeCount = 0;
};
